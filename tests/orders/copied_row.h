#pragma once

#include "database/database.h"

#include <QStringList>

// What a copy has lost of its order, but for what begins anew.
inline std::string Lost(const QString& one, const QString& other, const QString& anew) {
    const ResultSet rows = db1.Query(QString("SELECT * FROM OrderMaster WHERE Order_ID IN ('%1', '%2') ORDER BY Order_ID").arg(one, other));
    QStringList columns;
    for (int column = 0; column < rows.columnCount(); ++column)
        if (rows.value(0, column) != rows.value(1, column) && !anew.contains(rows.column(column).name)) columns += rows.column(column).name;
    return columns.join(", ").toStdString();
}
