/*
 * Turns a table of the catalogue into SQLite's SQL: one CREATE TABLE text for its stored columns,
 * CHECKs and foreign keys, and separate indexes for its other keys. The text serves twice, to make
 * a table and, through rewriteTable, to replace the stored definition of one that exists.
 * createIndex works key by key and skips a key that something else already serves, so
 * createReferenceIndexes has to run again after an index is dropped. Names come in two forms:
 * table.name is the T-SQL name, table.sqlName the quoted SQLite name with its schema before the
 * first dot.
 */
#include "engine/definitions/table_texts.h"

#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/sqlite_statement.h"
#include "engine/translator/translator.h"

#include <sqlite3.h>

#include <algorithm>

namespace engine {
namespace {

std::string columnNames(const std::vector<std::string>& columns) {
    std::string result;
    for (const std::string& column : columns) result += (result.empty() ? "" : ", ") + quotedName(column);
    return result;
}

} // namespace

// Integers are asked for first, so only the other numbers reach the test of the scale:
// decimal(9,0) is kept as INTEGER, decimal(9,2) as REAL. Texts carry the collation here, so
// comparisons and indexes on the column follow it without naming it again.
std::string affinityOf(const DataType& type) {
    if (type.isInteger()) return "INTEGER";
    if (type.isNumber()) return type.type == Type::Decimal && type.scale == 0 ? "INTEGER" : "REAL";
    return type.isBinary() ? "BLOB" : "TEXT COLLATE SQLSERVER";
}

// The name comes as an argument because callers need different ones: the plain quoted name for
// SQLite's stored text, or one with its schema for a table being made.
std::string tableText(const Table& table, const std::string& sqlName, Catalogue& catalogue) {
    std::string sql = "CREATE TABLE " + sqlName + "(";
    bool first = true;
    const auto comma = [&] {
        if (!first) sql += ", ";
        first = false;
    };
    for (const TableColumn& column : table.columns) {
        // A computed column has no place in SQLite's table, so positions in table.columns may
        // differ from those in SQLite.
        if (column.computed) continue;
        comma();
        sql += quotedName(column.name) + " ";
        // SQLite makes a column the row's own number only if its type is exactly INTEGER, and
        // AUTOINCREMENT is what keeps a row for the table in sqlite_sequence, which
        // restartIdentity sets.
        if (column.identity)
            sql += "INTEGER PRIMARY KEY AUTOINCREMENT";
        else
            sql += affinityOf(column.type) + (column.nullable ? "" : " NOT NULL");
    }
    // Only CHECKs and foreign keys become part of the text; primary and unique keys are left to
    // createIndex. A disabled key is left out, so switching one on or off means writing the text
    // anew.
    for (const Key& key : table.keys) {
        if (key.disabled) continue;
        if (key.kind == Key::Kind::Check) {
            comma();
            sql += "CONSTRAINT " + quotedName(key.name) + " CHECK(" + checkText(*parseExpression(key.text, {}), table, catalogue) + ")";
        } else if (key.kind == Key::Kind::Foreign) {
            comma();
            sql += "CONSTRAINT " + quotedName(key.name) + " FOREIGN KEY(" + columnNames(key.columns) + ") REFERENCES " +
                   quotedName(key.target) + "(" + columnNames(key.targetColumns) + ")";
            if (!key.onDelete.empty()) sql += " ON DELETE " + key.onDelete;
            if (!key.onUpdate.empty()) sql += " ON UPDATE " + key.onUpdate;
        }
    }
    return sql + ")";
}

// Constraints and nullability lie in SQLite's text of the table alone; the rows stay as they are.
void rewriteTable(sqlite3* database, const Table& table, Catalogue& catalogue) {
    // The number is read and the statement reset before anything is written, so that no open read
    // stands in the way of the change.
    Statement version(database, "PRAGMA main.schema_version");
    version.step();
    const std::int64_t number = version.integer(0);
    version.reset();
    // SQLite refuses an UPDATE of its schema table unless this is on.
    execute(database, "PRAGMA writable_schema = ON");
    try {
        Statement(database, "UPDATE main.sqlite_schema SET sql = ? WHERE type = 'table' AND name = ?")
            .bind(1, tableText(table, quotedName(table.name), catalogue))
            .bind(2, table.name)
            .step();
        // A new number, say 42 after 41, tells other connections and prepared statements that the
        // schema they hold is out of date.
        execute(database, "PRAGMA main.schema_version = " + std::to_string(number + 1));
    } catch (...) {
        // RESET switches writing off and also makes this connection read its schema again; it is
        // needed on failure too, or the schema table would stay writable.
        execute(database, "PRAGMA writable_schema = RESET");
        throw;
    }
    execute(database, "PRAGMA writable_schema = RESET");
}

// The first dot ends the schema, so later ones belong to the name: temp."#a.2" gives #a.2. Without
// a dot, find gives npos, npos + 1 wraps to 0 and the whole name is taken.
std::string physicalName(const Table& table) { return unquote(table.sqlName.substr(table.sqlName.find('.') + 1)); }

void restartIdentity(sqlite3* database, const Table& table) {
    if (table.identity < 0) return;
    const std::string numbers = table.sqlName.substr(0, table.sqlName.find('.')) + ".sqlite_sequence", name = physicalName(table);
    const TableColumn& column = table.columns[table.identity];
    // The row is deleted and inserted rather than updated, because SQLite makes it only with the
    // first insert into the table and it may not be there yet.
    Statement(database, "DELETE FROM " + numbers + " WHERE name = ?").bind(1, name).step();
    // seq is the last number given, so it is set one step before the seed: seed 100 with increment
    // 10 stores 90.
    Statement(database, "INSERT INTO " + numbers + "(name, seq) VALUES(?, ?)").bind(1, name).bind(2, column.seed - column.increment).step();
}

// SQLite's indexes of a table lie beside it under one more name, as index names are unique there and not here.
static std::string indexName(const Table& table, const Key& key) { return table.name + "." + key.name; }

void dropIndex(sqlite3* database, const Table& table, const Key& key) {
    // The second name exists only for a unique key with a column that may be NULL, hence IF
    // EXISTS.
    for (const char* part : {"", ".null"}) execute(database, "DROP INDEX IF EXISTS main." + quotedName(indexName(table, key) + part));
}

// Makes the index behind a key, or none if the key needs none. Every column of the key must be in
// the table, as its position is used unchecked.
void createIndex(sqlite3* database, const Table& table, const Key& key) {
    const bool foreign = key.kind == Key::Kind::Foreign;
    if (key.kind == Key::Kind::Check) return;
    for (const std::string& column : key.columns)
        if (const DataType& type = table.columns[table.find(column)].type; type.isLong() || type.length == DataType::Max)
            throw failure(1919, "Column '" + column + "' in table '" + table.name +
                                    "' is of a type that is invalid for use as a key column in an index.");
    if (table.identity >= 0 && key.columns.size() == 1 && equalsNoCase(key.columns[0], table.columns[table.identity].name))
        return;  // the row's own number
    if (foreign) // so that deleting a parent needs no full read; another index may serve
        for (const Key& other : table.keys)
            if (other.kind != Key::Kind::Foreign && other.kind != Key::Kind::Check && !other.columns.empty() &&
                equalsNoCase(other.columns[0], key.columns[0]))
                return;
    const std::size_t point = table.sqlName.find('.');
    const std::string schema = table.sqlName.substr(0, point + 1);
    const std::string target = table.sqlName.substr(point + 1);
    // Several temporary tables may share one T-SQL name, so their indexes are named after the
    // physical one: temp."#a.2" with key k gives #a.2.k.
    const std::string name = table.temporary ? target.substr(1, target.size() - 2) + "." + key.name : indexName(table, key);
    const bool unique = !foreign && key.kind != Key::Kind::Index;
    const auto create = [&](const std::string& sql) {
        if (sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK) return;
        // The low byte is the primary code: 2067, a broken UNIQUE, becomes 19, SQLITE_CONSTRAINT.
        // Other failures keep SQLite's own error.
        if ((sqlite3_errcode(database) & 0xff) != SQLITE_CONSTRAINT) throw sqliteError(database);
        throw failure(1505, "The CREATE UNIQUE INDEX statement terminated because a duplicate key was found for the "
                            "object name 'dbo." +
                                table.name + "' and the index name '" + key.name + "'.");
    };
    // SQLite wants the schema before the index's name and none before the table's. IF NOT EXISTS
    // lets a reference's index be asked for again, as createReferenceIndexes does.
    create(std::string("CREATE ") + (unique ? "UNIQUE " : "") + "INDEX " + (foreign ? "IF NOT EXISTS " : "") + schema + quotedName(name) +
           " ON " + target + "(" + columnNames(key.columns) + ")");
    if (!unique) return;
    std::string values, empty; // SQL Server takes one NULL as equal to another
    for (const std::string& column : key.columns) {
        // SQLite's unique index lets (1, NULL) in twice. The second index sees both as (1, x'00')
        // and refuses the later one; its WHERE limits it to rows with a NULL, as the first index
        // already covers the others.
        values += (values.empty() ? "" : ", ") + ("ifnull(" + quotedName(column) + ", x'00')");
        if (table.columns[table.find(column)].nullable) empty += (empty.empty() ? "" : " OR ") + quotedName(column) + " IS NULL";
    }
    if (!empty.empty())
        create("CREATE UNIQUE INDEX " + schema + quotedName(name + ".null") + " ON " + target + "(" + values + ") WHERE " + empty);
}

void createReferenceIndexes(sqlite3* database, const Table& table) {
    for (const Key& key : table.keys)
        if (key.kind == Key::Kind::Foreign) createIndex(database, table, key);
}

} // namespace engine
