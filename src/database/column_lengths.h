#pragma once

#include <QString>

// How many characters a text column takes. 0: it takes any number of them, or holds no text, or doesn't exist. A table
// is asked once in a session.
QString LengthsQuestion(const QString& table); // that it will be asked with; empty once that is done
int TextLength(const QString& table, const QString& column);
double NumberLimit(const QString& table, const QString& column); // what its numbers stay below; 0: it holds none, or doesn't exist
