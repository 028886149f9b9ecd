#pragma once

#include <QList>
#include <QString>
#include <QStringList>

// One worksheet as texts, from its first used row and column on: numbers without their format, dates and times in the
// house's way, errors blank.
struct Sheet {
    QString name;
    QList<QStringList> rows; // only as long as there is something in them
    int columnCount = 0;

    int rowCount() const { return int(rows.size()); }
    QString text(int column, int row) const { return rows.value(row).value(column); }
};

// Reads a worksheet of an .xlsx or .xls file: the named one, or without a name the one that was open when the file
// was saved. Throws a std::runtime_error whose text is for the user.
Sheet readSheet(const QString& file, const QString& name = {});
