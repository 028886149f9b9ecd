#include "database/column_lengths.h"

#include "database/database.h"

#include <QHash>
#include <sql.h>

static QHash<QString, ResultSet>& knownTables() {
    static QString source;
    static QHash<QString, ResultSet> tables;
    if (source != db1.DataSource()) tables.clear();
    source = db1.DataSource();
    return tables;
}

static QString question(const QString& table) { return QString("SELECT * FROM %1 WHERE 1 = 0").arg(table); }

static const ResultSet& columnsOf(const QString& table) {
    QHash<QString, ResultSet>& tables = knownTables();
    const auto known = tables.constFind(table);
    if (known != tables.constEnd()) return *known;
    const QuietErrors quiet;
    try {
        return *tables.insert(table, db1.Query(question(table)));
    } catch (const ESQLError&) { // the save will tell
        return *tables.insert(table, {});
    }
}

QString LengthsQuestion(const QString& table) {
    const QString name = table.trimmed().toLower();
    return name.isEmpty() || knownTables().contains(name) ? QString() : question(name);
}

int TextLength(const QString& table, const QString& column) {
    if (table.isEmpty() || column.isEmpty() || !db1.Active()) return 0;
    const ResultSet& columns = columnsOf(table.trimmed().toLower());
    const int index = columns.indexOf(column);
    if (index < 0) return 0;
    const int type = columns.column(index).type;
    return type == SQL_CHAR || type == SQL_VARCHAR ? columns.column(index).size : 0;
}
