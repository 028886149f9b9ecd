#pragma once

#include <QString>

#include <functional>

class PageDocument;

bool PrintPaper(const PageDocument& document, const QString& title); // on the usual printer, page by page, until he stops it

// Shows a paper in a window of its own while it is drawn: the first pages can be read at once. Print there prints it.
void ShowPaper(const QString& caption, const std::function<bool(PageDocument&)>& draw, // false: cancelled
               std::function<void(const PageDocument&)> print);

// A report can also be exported from there, by who has the right to it.
void ShowReport(const QString& caption, const std::function<bool(PageDocument&)>& draw, std::function<void(const PageDocument&)> print);
bool MayExportReports();
