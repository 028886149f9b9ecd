#pragma once

#include <QString>

#include <functional>

class PageDocument;
class QPrinter;

// Puts finished pages on paper or into a file. They tell the user what went wrong and then give false. `goesOn` is asked
// before each page; once it says no, nothing is printed, and EAbort ends the work.
bool printPages(const PageDocument& document, const QString& jobName, const std::function<bool()>& goesOn = {}); // on the default printer
bool writePdf(const PageDocument& document, const QString& file, const QString& title);

bool printPages(const PageDocument& document, QPrinter& printer,
                const std::function<bool()>& goesOn = {}); // the pages that it is set up for; tells nothing
