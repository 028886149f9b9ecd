#pragma once

#include "database/result_set.h"

// Writes one line a row, its values joined by the delimiter. Between commas they stand in quotes, with their own doubled.
// Tells the user when the file can't be written; an old one then stays as it is.
enum class ExportFor { Programs, People };
bool WriteRows(const ResultSet& set, const QString& fileName, QChar delimiter, ExportFor reader = ExportFor::Programs);

// As people open it in their spreadsheet: a name that begins with "=" must not be reckoned there.
QString SpreadsheetText(const QString& value);
QByteArray SpreadsheetFile(const QString& lines); // with the mark by which it knows how names like Łódź are written
