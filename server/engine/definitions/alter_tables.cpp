/*
 * Carries out ALTER TABLE. Catalogue::alterTable copies the table's description, and one helper,
 * chosen by the word of the statement, changes the copy together with the table in SQLite. At the
 * end the copy is saved to the catalogue and the cache is forgotten, or, for a table of the
 * session, the copy takes the old one's place in memory. Helpers throw on the first error, which
 * leaves the cached description as it was; they start no transaction and roll nothing back, so SQL
 * that has already run is the caller's to undo.
 */
#include "engine/definitions/table_definitions.h"
#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/translator/translator.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <sqlite3.h>

#include <algorithm>

namespace engine {
namespace {

// Adds the columns one by one, to SQLite's table and to the description. A computed column exists
// only in the description.
void addColumns(sqlite3* database, Table& table, const Step& change, Catalogue& catalogue) {
    for (const ColumnDefinition& definition : change.definitions) {
        if (table.find(definition.name) >= 0)
            throw failure(2705,
                          "Column names in each table must be unique. Column name '" + definition.name + "' in table '" + table.name +
                              "' is specified more than once.",
                          4);
        TableColumn column = columnOf(definition, catalogue);
        if (column.identity) throw failure(50000, "An identity column can't be added to an existing table.");
        if (column.computed) {
            // The table already holds the columns added before this one in the same statement, so
            // the expression may use them.
            column.type = typeOfExpression(*column.computed, table, catalogue);
            table.columns.push_back(std::move(column));
            continue;
        }
        // Only name and affinity are given, without NOT NULL, which SQLite refuses here unless
        // there is a default other than NULL. Rows that exist get NULL at first; the steps below
        // fill them or see that there are none.
        execute(database, "ALTER TABLE " + table.sqlName + " ADD COLUMN " + quotedName(column.name) + " " + affinityOf(column.type));
        // A nullable column with a DEFAULT leaves existing rows NULL unless the statement asks for
        // them to be filled.
        if (column.defaultValue && (!column.nullable || definition.fills)) {
            execute(database, "UPDATE " + table.sqlName + " SET " + quotedName(column.name) + " = " +
                                  storedText(*column.defaultValue, column.type, catalogue));
        } else if (!column.nullable) {
            // Without a DEFAULT there is nothing to put into existing rows, so a NOT NULL column
            // can only be added to an empty table.
            Statement any(database, "SELECT 1 FROM " + table.sqlName + " LIMIT 1");
            if (any.step())
                throw failure(4901, "ALTER TABLE only allows columns to be added that can contain nulls, or have a "
                                    "DEFAULT definition specified. Column '" +
                                        column.name + "' cannot be added to non-empty table '" + table.name + "'.");
        }
        table.columns.push_back(std::move(column));
    }
}

// Gives keys.end() if there is none. The iterator is no longer valid once a key is added or
// removed.
std::vector<Key>::iterator keyNamed(Table& table, const std::string& name) {
    return std::ranges::find_if(table.keys, [&](const Key& key) { return equalsNoCase(key.name, name); });
}

// Also runs for an ADD that brings only columns: the loops then do nothing, but a permanent table
// is still rewritten to its new definition.
void addConstraints(sqlite3* database, Table& table, const Step& change, Catalogue& catalogue) {
    // Keys from this index on are the new ones; only they get an index and are checked against the
    // rows.
    const std::size_t first = table.keys.size();
    for (const Constraint& constraint : change.constraints) {
        if (constraint.kind == Constraint::Kind::Default) {
            const int at = table.find(constraint.columns.at(0));
            if (at < 0)
                throw failure(1752, "Column '" + constraint.columns.at(0) + "' in table '" + table.name +
                                        "' is invalid for creating a default constraint.");
            // A DEFAULT belongs to its column and is no Key. It concerns later inserts, so
            // existing rows aren't touched.
            table.columns[at].defaultText = constraint.text;
            table.columns[at].defaultName = constraint.name;
            continue;
        }
        if (!constraint.name.empty() && keyNamed(table, constraint.name) != table.keys.end())
            throw failure(2714, "There is already an object named '" + constraint.name + "' in the database.", 5);
        addKey(table, constraint, catalogue);
    }
    if (!table.temporary) rewriteTable(database, table, catalogue);
    for (std::size_t i = first; i < table.keys.size(); ++i) {
        const Key& key = table.keys[i];
        createIndex(database, table, key);
        if (key.kind == Key::Kind::Foreign) {
            Statement check(database, "SELECT 1 FROM pragma_foreign_key_check(" + quotedText(table.name) + ") LIMIT 1");
            if (check.step())
                throw failure(547, "The ALTER TABLE statement conflicted with the FOREIGN KEY constraint \"" + key.name +
                                       "\". The conflict occurred in table \"dbo." + key.target + "\".");
        } else if (key.kind == Key::Kind::Check) {
            // Looks for one row that breaks the condition. Where the condition is NULL, its NOT is
            // NULL too and the row passes, as SQL wants it: with CHECK (Price > 0) a Price of NULL
            // is allowed.
            Statement check(database, "SELECT 1 FROM " + table.sqlName + " WHERE NOT (" +
                                          checkText(*parseExpression(key.text, {}), table, catalogue) + ") LIMIT 1");
            if (check.step())
                throw failure(547, "The ALTER TABLE statement conflicted with the CHECK constraint \"" + key.name +
                                       "\". The conflict occurred in table \"dbo." + table.name + "\".");
        }
    }
}

// The name of the column's DEFAULT.
std::string defaultOf(const Table& table, const TableColumn& column) {
    // Empty for a column without a DEFAULT, which dropColumns takes as free to go. The made-up
    // form, such as DF__Orders__Price, must stay the same as DEFAULT_NAME in system_tables.cpp.
    if (column.defaultText.empty()) return {};
    return column.defaultName.empty() ? "DF__" + table.name + "__" + column.name : column.defaultName;
}

Error inUse(const std::string& by, const std::string& column) {
    return failure(5074, "The object '" + by + "' is dependent on column '" + column + "'.");
}

// Any Key that lists the column holds it, a plain index as well as a constraint.
void checkFree(const Table& table, const std::string& name) {
    for (const Key& key : table.keys)
        if (std::ranges::any_of(key.columns, [&](const std::string& column) { return equalsNoCase(column, name); }))
            throw inUse(key.name, name);
}

void dropColumns(sqlite3* database, Table& table, const Step& change) {
    for (const std::string& name : change.columns) {
        const int at = table.find(name);
        // With the flag set, a missing column is passed over instead of being an error.
        if (at < 0 && change.flag) continue;
        if (at < 0)
            throw failure(4924,
                          "ALTER TABLE DROP COLUMN failed because column '" + name + "' does not exist in table '" + table.name + "'.");
        checkFree(table, name);
        if (const std::string used = defaultOf(table, table.columns[at]); !used.empty()) throw inUse(used, name);
        // A computed column was never added to SQLite's table, so there is nothing to drop there.
        if (!table.columns[at].computed) execute(database, "ALTER TABLE " + table.sqlName + " DROP COLUMN " + quotedName(name));
        table.columns.erase(table.columns.begin() + at);
        // The identity is kept as an index, and erasing shifts those behind it: with the identity
        // at 2, dropping column 0 moves it to 1. If the identity column itself went, -1 remains.
        table.identity = -1;
        for (std::size_t i = 0; i < table.columns.size(); ++i)
            if (table.columns[i].identity) table.identity = static_cast<int>(i);
    }
}

void dropConstraints(sqlite3* database, Table& table, const Step& change, Catalogue& catalogue) {
    for (const std::string& name : change.columns) {
        const auto key = keyNamed(table, name);
        // A DEFAULT is found by its made-up name too, and goes before a key of the same name.
        const auto column =
            std::ranges::find_if(table.columns, [&](const TableColumn& c) { return equalsNoCase(defaultOf(table, c), name); });
        if (column != table.columns.end()) {
            column->defaultName.clear();
            column->defaultText.clear();
        } else if (key != table.keys.end()) {
            // The index goes first, because erasing the key ends the life of what the iterator
            // points to.
            dropIndex(database, table, *key);
            table.keys.erase(key);
        } else if (!change.flag) {
            throw failure(3728, "'" + name + "' is not a constraint.");
        }
    }
    // Once for all names, after the description has lost them all.
    rewriteTable(database, table, catalogue);
    createReferenceIndexes(database, table);
}

// The reference points into table.columns and holds only as long as no column is added or removed.
TableColumn& alteredColumn(Table& table, const Step& change) {
    const std::string& name = change.definitions.at(0).name;
    const int at = table.find(name);
    if (at < 0)
        throw failure(4924, "ALTER TABLE ALTER COLUMN failed because column '" + name + "' does not exist in table '" + table.name + "'.");
    return table.columns[at];
}

// Takes over type, nullability and, if one is given, the mask; the column's default and identity
// stay. The reference is used again after rewriteTable, which therefore must not add or remove
// columns.
void alterColumn(sqlite3* database, Table& table, const Step& change, Catalogue& catalogue) {
    TableColumn& target = alteredColumn(table, change);
    TableColumn column = columnOf(change.definitions[0], catalogue);
    if (!column.mask.empty()) target.mask = column.mask;
    // Kept for the conversion at the end, which needs the old type to read the stored values.
    const DataType before = target.type;
    target.type = column.type;
    target.nullable = column.nullable;
    if (!column.nullable) {
        Statement empty(database, "SELECT 1 FROM " + table.sqlName + " WHERE " + quotedName(target.name) + " IS NULL LIMIT 1");
        if (empty.step())
            throw failure(515, "Cannot insert the value NULL into column '" + target.name + "', table 'dbo." + table.name +
                                   "'; column does not allow nulls. UPDATE fails.");
    }
    rewriteTable(database, table, catalogue);
    // Converts the values only after the rewrite: a column that still had integer affinity would
    // turn a text '12' back into a number. store() takes the new type first, then the old one. If
    // only the nullability changed, the packed types are equal and the rows are left alone.
    if (packType(before) != packType(target.type))
        execute(database, "UPDATE " + table.sqlName + " SET " + quotedName(target.name) + " = store(" + quotedText(typeText(target.type)) +
                              ", " + quotedText(typeText(before)) + ", " + quotedName(target.name) + ")");
}

void switchConstraints(sqlite3* database, Table& table, const Step& change, Catalogue& catalogue) {
    // An empty list of names means all of the table's CHECK and foreign key constraints. Other
    // kinds can't be switched and keep their state.
    for (Key& key : table.keys)
        if ((key.kind == Key::Kind::Check || key.kind == Key::Kind::Foreign) &&
            (change.columns.empty() || std::ranges::any_of(change.columns, [&](const auto& name) { return equalsNoCase(name, key.name); })))
            key.disabled = change.word == "NOCHECK";
    rewriteTable(database, table, catalogue);
}

void switchTriggers(sqlite3* database, const Table& table, const Step& change) {
    // Bit 4 of flags means disabled, which sys.triggers shows as is_disabled: flags of 1 become 5
    // and go back to 1. Any word but DISABLE enables.
    const std::string set = std::string("UPDATE sys_object SET flags = flags ") + (change.word == "DISABLE" ? "| 4" : "& ~4") +
                            " WHERE kind = 'TR' AND parent = ?";
    if (change.columns.empty()) Statement(database, set).bind(1, table.id).step();
    for (const std::string& name : change.columns) {
        Statement(database, set + " AND name = ?").bind(1, table.id).bind(2, name).step();
        // SQLite counts each row that the WHERE finds, even if its value stays the same, so
        // disabling a trigger twice is no error, while an unknown name is.
        if (sqlite3_changes(database) == 0)
            throw failure(4920, "ALTER TABLE failed because trigger '" + name + "' on table '" + table.name + "' does not exist.");
    }
}

} // namespace

void Catalogue::alterTable(const Step& change) {
    const std::shared_ptr<const Table> old = table(change.name);
    if (!old || old->system)
        throw failure(4902,
                      "Cannot find the object \"" + change.name.object + "\" because it does not exist or you do not have permissions.");
    // The old description is shared and const, and others may still hold it, so changes go into a
    // copy.
    const auto copy = std::make_shared<Table>(*old);
    if (copy->temporary && !change.constraints.empty())
        throw failure(50000, "Constraints can't be added to a temporary table after it was made.");
    if (change.word == "ADD") {
        // Columns come first, so that constraints in the same statement can name them.
        addColumns(m_database, *copy, change, *this);
        addConstraints(m_database, *copy, change, *this);
    } else if (change.word == "DROP COLUMN") {
        dropColumns(m_database, *copy, change);
    } else if (change.word == "DROP CONSTRAINT") {
        dropConstraints(m_database, *copy, change, *this);
    } else if (change.word == "ALTER COLUMN") {
        alterColumn(m_database, *copy, change, *this);
    } else if (change.word == "ADD MASKED") {
        // A column that is part of a key or an index can't be masked. alteredColumn runs first and
        // throws if there is no such column.
        checkFree(*copy, alteredColumn(*copy, change).name);
        alteredColumn(*copy, change).mask = change.definitions[0].mask;
    } else if (change.word == "CHECK" || change.word == "NOCHECK") {
        switchConstraints(m_database, *copy, change, *this);
    } else {
        switchTriggers(m_database, *copy, change);
    }
    if (copy->temporary) {
        // The table no longer matches the definition it was made from.
        copy->shape.clear();
        *std::ranges::find(m_temporary, old) = copy;
        // Nothing is saved for a table of the session, so forget() isn't called; the new version
        // is what shows that the definitions have changed.
        ++m_version;
        return;
    }
    // Saved first, so that what is read again after forget() is the new state.
    save(*copy);
    forget();
}

} // namespace engine
