#pragma once

#include "database/result_set.h"

// Writes one line a row, its values joined by the delimiter. Between commas they stand in quotes, with their own doubled.
// Tells the user when the file can't be written; an old one then stays as it is.
bool WriteRows(const ResultSet& set, const QString& fileName, QChar delimiter);
