#pragma once

#include <QString>

class PageDocument;

// Puts finished pages on paper or into a file. Both tell the user what went wrong and then give false.
bool printPages(const PageDocument& document, const QString& jobName); // on the default printer
bool writePdf(const PageDocument& document, const QString& file, const QString& title);
