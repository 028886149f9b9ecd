#pragma once

#include <QString>

class PageDocument;
class QPrinter;

// Puts finished pages on paper or into a file. They tell the user what went wrong and then give false.
bool printPages(const PageDocument& document, const QString& jobName); // on the default printer
bool writePdf(const PageDocument& document, const QString& file, const QString& title);

bool printPages(const PageDocument& document, QPrinter& printer); // the pages that it is set up for; tells nothing
