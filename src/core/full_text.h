#pragma once

#include <QString>

// Full-text search drops "+" and words of one letter. So that C and C++ can be found, they are stored and searched
// under other names: résumés and biographies go through RTFasTXT, search criteria through the other two.
QString RTFasTXT(const QString& text);
QString ReplaceCAndCPlusPlus(const QString& text);
QString ReplaceCAndCPlusPlusInCriteria(const QString& text);
QString ReplaceCPlusPlusWithMoreDetails(const QString& criteria);
