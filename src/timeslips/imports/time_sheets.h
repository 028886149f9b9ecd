#pragma once

#include <QString>

// Customers send their time sheets in their own workbooks and files; layouts.tsv tells how each is read. Writes what
// they hold as an interchange file beside the given one, and gives its name: the given one where nothing has to be
// converted, an empty one when the user has stopped it. Throws a std::runtime_error whose text is for the user.
QString ConvertTimeSheet(const QString& file);
