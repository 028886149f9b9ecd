#pragma once

#include <QString>

class ResultSet;

// Keeps the rows of a report as a dBASE III table, which spreadsheets and other programs of the office open. Throws
// when the file can't be written.
void WriteExtractTable(const QString& file, const ResultSet& rows);
