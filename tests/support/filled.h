#pragma once

#include "core/code_lists.h"
#include "core/sql.h"
#include "database/database.h"

#include <QDate>
#include <QMap>
#include <QRegularExpression>

// Where the agency has left a column empty, it gets a value that tells it from the others: its name, another date or number, or one of its
// codes. `columns` are those that somebody reads, in small letters, each with the format in which it is shown; `sql` names their tables.
// What refers to another record stays as it is.
inline void FillIn(const QString& sql, QMap<QString, QString> columns) {
    static const QRegularExpression source("\\b(?:FROM|JOIN) (\\w+)"), key("(Key|_ID)$"), several("^[+/]");
    QSet<QString> tables;
    for (const auto& table : source.globalMatch(sql)) tables.insert(table.captured(1));
    const ResultSet all = db1.Query("SELECT C.TABLE_NAME, COLUMN_NAME, DATA_TYPE, ISNULL(CHARACTER_MAXIMUM_LENGTH, 0) FROM "
                                    "INFORMATION_SCHEMA.COLUMNS C JOIN INFORMATION_SCHEMA.TABLES T ON T.TABLE_NAME = C.TABLE_NAME "
                                    "WHERE TABLE_TYPE = 'BASE TABLE' ORDER BY C.TABLE_NAME, COLUMN_NAME");
    QMap<QString, QStringList> filled;
    for (int row = 0; row < all.rowCount(); ++row) {
        const QString table = all.value(row, 0), column = all.value(row, 1), type = all.value(row, 2);
        if (!tables.contains(table) || !columns.contains(column.toLower()) || key.match(column).hasMatch()) continue;
        const QString format = columns[column.toLower()].remove(several);
        const auto& codes = IOS(format).codes;
        const int width = all.value(row, 3).toInt();
        if (type.contains("date"))
            filled[table] += QString("%1 = ISNULL(%1, '%2')").arg(column, QDate(2020, 1, 1).addDays(row).toString("yyyyMMdd"));
        else if (!type.contains("char"))
            filled[table] += QString("%1 = ISNULL(NULLIF(%1, 0), %2)").arg(column).arg(type == "bit" ? row % 2 : row % 90 + 10);
        else
            filled[table] += QString("%1 = ISNULL(NULLIF(%1, ''), %2)")
                                 .arg(column, QuotedStr(!codes.empty()      ? codes[std::size_t(row) % codes.size()].code
                                                        : format == "phone" ? QString("312555%1").arg(row + 1000)
                                                        : format == "month" ? "052015"
                                                                            : column.left(width > 0 ? width : -1)));
    }
    for (const auto& [table, values] : filled.asKeyValueRange()) db1.Execute("UPDATE " + table + " SET " + values.join(", "));
}
