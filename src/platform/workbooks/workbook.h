#pragma once

#include <QList>
#include <QString>
#include <QStringList>

// One worksheet as texts, from its first used row and column on: numbers without their format but with its leading
// zeros (00012345), dates and times in the house's way, spans of time as hours and minutes (37:30), errors blank.
struct Sheet {
    QString name;
    QList<QStringList> rows; // only as long as there is something in them
    int columnCount = 0;
    int firstRow = 0, firstColumn = 0; // where in the worksheet they begin

    int rowCount() const { return int(rows.size()); }
    QString text(int column, int row) const { return rows.value(row).value(column); }
};

// Reads a worksheet of an .xlsx or .xls file: the named one, or without a name the one that was open when the file
// was saved. Throws a std::runtime_error whose text is for the user.
Sheet readSheet(const QString& file, const QString& name = {});

// A text file of lines whose values stand between commas, in quotes where they hold one. Nothing is converted.
Sheet readSeparatedText(const QString& file);

QStringList readTextLines(const QString& file); // of another text file
