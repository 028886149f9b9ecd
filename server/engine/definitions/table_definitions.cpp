/*
 * Turns parsed definitions into Table objects and creates the matching SQLite tables and indexes.
 * define() takes the columns through columnOf, then the constraints through addKey, and types
 * computed columns last; createTable then writes the result to SQLite and the catalogue.
 * createIndex instead extends a copy of an existing table, which replaces the old one only after
 * SQLite has accepted the index.
 */
#include "engine/definitions/table_definitions.h"

#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/sqlite_statement.h"
#include "engine/translator/translator.h"

#include <sqlite3.h>

#include <algorithm>

namespace engine {
namespace {

// A constraint nobody named gets a name made of what it is and where, such as PK__Orders.
std::string keyName(const Constraint& constraint, const Table& table) {
    if (!constraint.name.empty()) return constraint.name;
    std::string name = constraint.kind == Constraint::Kind::Primary   ? "PK__"
                       : constraint.kind == Constraint::Kind::Unique  ? "UQ__"
                       : constraint.kind == Constraint::Kind::Foreign ? "FK__"
                                                                      : "CK__";
    name += table.name;
    if (constraint.kind != Constraint::Kind::Primary) {
        for (const std::string& column : constraint.columns) name += "__" + column;
        // Checks also get a number, because two of them may name the same columns or none: the
        // third key of Orders, a check without columns, becomes CK__Orders__3.
        if (constraint.kind == Constraint::Kind::Check) name += "__" + std::to_string(table.keys.size() + 1);
    }
    return name;
}

} // namespace

// Checks one constraint and appends it to table.keys. Nothing is appended when it throws, nor for
// a default or a foreign key on a temporary table.
void addKey(Table& table, const Constraint& constraint, Catalogue& catalogue) {
    Key key{.name = keyName(constraint, table), .columns = constraint.columns};
    // Names are replaced by the table's own spelling, so the stored key does not depend on how the
    // statement wrote them.
    for (std::string& column : key.columns) {
        const int at = table.find(column);
        if (at < 0) throw failure(1911, "Column name '" + column + "' does not exist in the target table or view.");
        column = table.columns[at].name;
    }
    key.text = constraint.text;
    switch (constraint.kind) {
    case Constraint::Kind::Primary:
        key.kind = Key::Kind::Primary;
        for (const Key& other : table.keys)
            if (other.kind == Key::Kind::Primary)
                throw failure(1779, "Table '" + table.name + "' already has a primary key defined on it.");
        // Primary key columns become NOT NULL even when they were declared nullable.
        for (const std::string& column : key.columns) table.columns[table.find(column)].nullable = false;
        break;
    case Constraint::Kind::Unique: key.kind = Key::Kind::Unique; break;
    case Constraint::Kind::Check: key.kind = Key::Kind::Check; break;
    case Constraint::Kind::Foreign: {
        // Foreign keys on temporary tables are accepted and ignored, as SQL Server does.
        if (table.temporary) return;
        key.kind = Key::Kind::Foreign;
        // A table that refers to itself may not be in the catalogue yet, so its keys are read from
        // the object being built. The primary or unique key it refers to must therefore have been
        // added before.
        const bool itself = equalsNoCase(constraint.target.object, table.name);
        const std::shared_ptr<const Table> other = itself ? nullptr : catalogue.table(constraint.target);
        if (!itself && (!other || other->system))
            throw failure(1767, "Foreign key '" + key.name + "' references invalid table '" + constraint.target.object + "'.");
        const Table& target = itself ? table : *other;
        key.target = target.name;
        key.targetColumns = constraint.targetColumns;
        bool known = false;
        for (const Key& candidate : target.keys) {
            // Only primary keys, unique constraints and unique indexes can be the target of a
            // reference.
            if (candidate.kind == Key::Kind::Foreign || candidate.kind == Key::Kind::Check || candidate.kind == Key::Kind::Index) continue;
            // Without listed columns the reference means the primary key, which must be filled in
            // before the comparison below. The order of the columns is free there: a reference to
            // (B, A) matches a key over (A, B), but not one over A alone.
            if (key.targetColumns.empty() && candidate.kind == Key::Kind::Primary) key.targetColumns = candidate.columns;
            known = known || std::is_permutation(candidate.columns.begin(), candidate.columns.end(), key.targetColumns.begin(),
                                                 key.targetColumns.end(), equalsNoCase);
        }
        if (!known)
            throw failure(1776, "There are no primary or candidate keys in the referenced table '" + target.name +
                                    "' that match the referencing column list in the foreign key '" + key.name + "'.");
        // The loop below reads both lists by the same position, so their lengths must agree first.
        if (key.targetColumns.size() != key.columns.size())
            throw failure(8139, "Number of referencing columns in foreign key differs from number of referenced "
                                "columns, table '" +
                                    table.name + "'.");
        // Columns are paired as written, and only the base types are compared.
        for (std::size_t i = 0; i < key.columns.size(); ++i)
            if (table.columns[table.find(key.columns[i])].type.type != target.columns[target.find(key.targetColumns[i])].type.type)
                throw failure(1778, "Column '" + target.name + "." + key.targetColumns[i] +
                                        "' is not the same data type as referencing column '" + table.name + "." + key.columns[i] +
                                        "' in foreign key '" + key.name + "'.");
        // The new key must not be in table.keys yet, or isReachedTwice would count its path as an
        // existing one. A self-reference with a delete action always fails here.
        if (!constraint.onDelete.empty() && catalogue.isReachedTwice(table, target.name))
            throw failure(1785, "Introducing FOREIGN KEY constraint '" + key.name + "' on table '" + table.name +
                                    "' may cause cycles or multiple cascade paths. Specify ON DELETE NO ACTION or ON UPDATE NO ACTION, or "
                                    "modify other FOREIGN KEY constraints.");
        key.onDelete = constraint.onDelete;
        key.onUpdate = constraint.onUpdate;
        break;
    }
    case Constraint::Kind::Default: return;
    }
    table.keys.push_back(std::move(key));
}

// Makes a table column from its parsed form; createType uses it too, for the type behind a
// user-defined name.
TableColumn columnOf(const ColumnDefinition& definition, Catalogue& catalogue) {
    TableColumn column{.name = definition.name, .type = definition.type, .nullable = definition.nullable};
    catalogue.resolveDeclared(column.type, definition.typeName);
    // A column that says neither NULL nor NOT NULL takes the nullability of its user-defined type.
    if (!definition.typeName.empty() && !definition.nullableGiven) column.nullable = catalogue.type(definition.typeName)->nullable;
    column.identity = definition.identity;
    column.seed = definition.seed;
    column.increment = definition.increment;
    column.defaultText = definition.defaultText;
    column.defaultName = definition.defaultName;
    column.computedText = definition.computedText;
    column.mask = definition.mask;
    // An increment of 0 is refused here as well, not only negative ones.
    if (column.identity && column.increment < 1)
        throw failure(50000, "The identity column '" + column.name + "' counts downwards, which is not supported.");
    // This has to follow the assignments above, since it works on the texts they set.
    column.readTexts();
    return column;
}

// Builds the table in memory only; no statement is run for it here, and the caller gives it an id.
std::shared_ptr<Table> Catalogue::define(const Step& definition) {
    auto table = std::make_shared<Table>();
    table->name = definition.name.object;
    table->temporary = definition.name.temporary();
    table->sqlName = "main." + quotedName(table->name);
    for (const ColumnDefinition& column : definition.definitions) {
        // The test comes before the column is added, otherwise each column would find itself.
        if (table->find(column.name) >= 0)
            throw failure(2705, "Column names in each table must be unique. Column name '" + column.name + "' in table '" + table->name +
                                    "' is specified more than once.");
        table->columns.push_back(columnOf(column, *this));
        if (column.identity) {
            if (table->identity >= 0)
                throw failure(2744, "Multiple identity columns specified for table '" + table->name +
                                        "'. Only one identity column per table is allowed.");
            // Holds the position in columns, so an identity in the third column gives 2; a
            // negative value means there is none.
            table->identity = static_cast<int>(table->columns.size()) - 1;
        }
    }
    for (const Constraint& constraint : definition.constraints) addKey(*table, constraint, *this);
    // Computed columns wait until all columns are known, because an expression may use one
    // declared after it: Total AS Price * Quantity can stand before Quantity.
    for (TableColumn& column : table->columns)
        if (column.computed) column.type = typeOfExpression(*column.computed, *table, *this);
    return table;
}

void Catalogue::createIndexes(const Table& table) {
    // The engine:: prefix selects the free function; without it the name would find the member of
    // Catalogue.
    for (const Key& key : table.keys) engine::createIndex(m_database, table, key);
}

// The id must be set before save(), and the SQLite table must exist before its indexes are made.
void Catalogue::createTable(const Step& definition) {
    std::shared_ptr<Table> table = define(definition);
    table->id = newObject(table->name, "U", 0, {}, 0);
    execute(m_database, tableText(*table, table->sqlName, *this));
    restartIdentity(m_database, *table);
    createIndexes(*table);
    save(*table);
    forget();
}

// Adds an index to a stored or temporary table. The checks and changes work on a copy, so a
// failure leaves the table that others hold as it was.
void Catalogue::createIndex(const Step& definition) {
    const std::shared_ptr<const Table> old = table(definition.name);
    if (!old || old->system)
        throw failure(1088, "Cannot find the object \"" + definition.name.object +
                                "\" because it does not exist or you do not have permissions.");
    auto copy = std::make_shared<Table>(*old);
    // The name is compared with all keys of the table, so an index cannot share a name with a
    // constraint either.
    for (const Key& key : copy->keys)
        if (equalsNoCase(key.name, definition.word))
            throw failure(1913, "The operation failed because an index or statistics with name '" + definition.word +
                                    "' already exists on table '" + copy->name + "'.");
    Key key{.kind = definition.flag ? Key::Kind::UniqueIndex : Key::Kind::Index, .name = definition.word, .columns = definition.columns};
    for (std::string& column : key.columns) {
        const int at = copy->find(column);
        if (at < 0) throw failure(1911, "Column name '" + column + "' does not exist in the target table or view.");
        if (copy->columns[at].computed) throw failure(50000, "An index over the computed column '" + column + "' is not supported.");
        column = copy->columns[at].name;
    }
    if (!definition.text.empty()) throw failure(50000, "Filtered indexes are not supported.");
    engine::createIndex(m_database, *copy, key);
    // An index that starts with the reference's first column also serves lookups by that column:
    // one over (CustomerId, Day) replaces the separate index for a key on CustomerId. Only the
    // first columns are compared.
    for (const Key& other : copy->keys) // a reference needs no index of its own any more
        if (other.kind == Key::Kind::Foreign && equalsNoCase(other.columns[0], key.columns[0]) && !copy->temporary)
            engine::dropIndex(m_database, *copy, other);
    copy->keys.push_back(std::move(key));
    // A temporary table lives in m_temporary, not in the sys_ tables, so the copy takes the old
    // one's place there. The search compares pointers and relies on old being the very object in
    // that list.
    if (copy->temporary) {
        copy->shape.clear();
        *std::ranges::find(m_temporary, old) = copy;
        return;
    }
    save(*copy);
    forget();
}

} // namespace engine
