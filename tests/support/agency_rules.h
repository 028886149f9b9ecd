#pragma once

#include "database/database.h"
#include "support/files.h"

// What schema/agency.sql says against this agency: subject, fault, how often, an example.
inline QStringList BrokenRules() {
    QStringList faults;
    for (const QByteArray& text : testFileContent("schema/agency.sql").replace("\nGO\n", "\f").split('\f'))
        for (const ResultSet& set : db1.QueryAll(QString::fromUtf8(text)))
            if (set.columnCount() == 4) faults = set.joinedRows(", "); // only the last statement answers
    return faults;
}
