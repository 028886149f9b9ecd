/*
 * Answers how long a text or how large a number a column takes, from the column types the server
 * reports. Results are kept per table, under the trimmed name in small letters, so LengthsQuestion
 * and find must shape the name alike.
 */
#include "database/column_lengths.h"

#include "database/database.h"

#include <QHash>
#include <cmath>
#include <sqlext.h>

static QHash<QString, ResultSet>& knownTables() {
    static QString source;
    static QHash<QString, ResultSet> tables;
    // Another data source may have other columns, so everything known is dropped.
    if (source != db1.DataSource()) tables.clear();
    source = db1.DataSource();
    return tables;
}

// The condition is never true: no rows come back, only the columns.
static QString question(const QString& table) { return QString("SELECT * FROM %1 WHERE 1 = 0").arg(table); }

static const ResultSet& columnsOf(const QString& table) {
    QHash<QString, ResultSet>& tables = knownTables();
    const auto known = tables.constFind(table);
    if (known != tables.constEnd()) return *known;
    const QuietErrors quiet;
    try {
        return *tables.insert(table, db1.Query(question(table)));
    } catch (const ESQLError&) { // the save will tell
        // A failure is kept as an empty result, so the table isn't asked again and its limits are
        // 0.
        return *tables.insert(table, {});
    }
}

QString LengthsQuestion(const QString& table) {
    const QString name = table.trimmed().toLower();
    return name.isEmpty() || knownTables().contains(name) ? QString() : question(name);
}

static ResultSet::Column find(const QString& table, const QString& column) {
    if (table.isEmpty() || column.isEmpty() || !db1.Active()) return {};
    const ResultSet& columns = columnsOf(table.trimmed().toLower());
    const int index = columns.indexOf(column);
    return index < 0 ? ResultSet::Column{} : columns.column(index);
}

int TextLength(const QString& table, const QString& column) {
    const ResultSet::Column found = find(table, column);
    return found.type == SQL_CHAR || found.type == SQL_VARCHAR ? found.size : 0;
}

double NumberLimit(const QString& table, const QString& column) {
    const ResultSet::Column found = find(table, column);
    switch (found.type) {
    case SQL_TINYINT: return 1 << 8;
    case SQL_SMALLINT: return 1 << 15;
    case SQL_INTEGER: return 1LL << 31;
    case SQL_DECIMAL:
    // The digits before the point count: size 9 with 2 decimals gives 10^7, so numbers stay below
    // 10,000,000.
    case SQL_NUMERIC: return std::pow(10, found.size - found.decimals);
    default: return 0;
    }
}
