/*
 * Keeps the definitions of tables, modules, types and indexes in sys_ tables inside the SQLite
 * database, and keeps SQLite's own schema in step with them. Lookups read a definition once, parse
 * it and share it from a cache under its lower-case name. A change works on a fresh Table or a
 * copy, runs the matching SQL, writes the rows with save and ends in changed, which empties the
 * caches so that the next lookup reads the new state. Temporary tables have no rows in the sys_
 * tables: they live in m_temporary, where the newest of a name wins.
 */
#include "engine/catalogue.h"

#include "engine/conversions.h"
#include "engine/errors.h"
#include "engine/parser.h"
#include "engine/system_procedures.h"
#include "engine/translator.h"
#include "engine/type_rules.h"

#include <sqlite3.h>

#include <algorithm>
#include <unordered_set>

namespace engine {
namespace {

// Parts the column names that sys_key and sys_fulltext hold in one text field, so a name must not
// contain this character.
constexpr char separator = '\x1f';

// The separator follows the last part too, which split depends on. An empty list gives an empty
// text, and split turns that back into an empty list.
std::string join(const std::vector<std::string>& parts) {
    std::string result;
    for (const std::string& part : parts) (result += part) += separator;
    return result;
}

// The text must be empty or end with the separator, as join leaves it. For the names a and bc the
// text has five characters: at goes from 0 to 2 to 5, and 5 is the size, which ends the loop.
std::vector<std::string> split(const std::string& text) {
    std::vector<std::string> result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = text.find(separator, at);
        result.push_back(text.substr(at, end - at));
        at = end + 1;
    }
    return result;
}

std::string columnNames(const std::vector<std::string>& columns) {
    std::string result;
    for (const std::string& column : columns) result += (result.empty() ? "" : ", ") + quotedName(column);
    return result;
}

// A decimal without digits behind the point is kept as INTEGER, one with them as REAL:
// decimal(10,0) against decimal(10,2). What is neither number nor binary becomes text. SQLSERVER
// is not one of SQLite's built-in collations, so it has to be registered on the connection before
// such a column is used.
std::string affinityOf(const DataType& type) {
    if (type.isInteger()) return "INTEGER";
    if (type.isNumber()) return type.type == Type::Decimal && type.scale == 0 ? "INTEGER" : "REAL";
    return type.isBinary() ? "BLOB" : "TEXT COLLATE SQLSERVER";
}

ParserOptions textOptions() { return {}; }

// Derives the parsed forms from the texts, which are what gets stored. Since computed is set from
// computedText alone, a column counts as computed exactly when that text is not empty.
void readTexts(TableColumn& column) {
    if (!column.defaultText.empty()) column.defaultValue = parseExpression(column.defaultText, textOptions());
    if (!column.computedText.empty()) column.computed = parseExpression(column.computedText, textOptions());
}

Error missing(const std::string& verb, const std::string& kind, const std::string& name) {
    return failure(3701,
                   "Cannot " + verb + " the " + lower(kind) + " '" + name +
                       "', because it does not exist or you do not have permission.",
                   5);
}

} // namespace

// Gives the position in columns, or -1. Positions shift when a column is dropped, so one must not
// be kept across such a change.
int Table::find(std::string_view column) const {
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (equalsNoCase(columns[i].name, column)) return static_cast<int>(i);
    return -1;
}

// May be run on a database that has the tables already, as each statement says IF NOT EXISTS.
// Names in sys_object are unique without regard to case and across kinds, so a view can't share
// its name with a table. The order of the fields in sys_column, sys_key and sys_type matters: the
// inserts further down name no columns.
void Catalogue::create() {
    execute(m_database, R"(
        CREATE TABLE IF NOT EXISTS sys_object(id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT COLLATE NOCASE UNIQUE,
            kind TEXT, parent INTEGER, created TEXT DEFAULT (strftime('%Y-%m-%d %H:%M:%f', 'now', 'localtime')),
            text TEXT, flags INTEGER);
        CREATE TABLE IF NOT EXISTS sys_column(object INTEGER, position INTEGER, name TEXT, type INTEGER, user_type TEXT,
            nullable INTEGER, identity INTEGER, seed INTEGER, increment INTEGER, default_text TEXT, default_name TEXT,
            computed TEXT, PRIMARY KEY(object, position)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_key(object INTEGER, position INTEGER, name TEXT, kind INTEGER, columns TEXT,
            target TEXT, target_columns TEXT, on_delete TEXT, on_update TEXT, text TEXT, disabled INTEGER,
            PRIMARY KEY(object, position)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_type(name TEXT COLLATE NOCASE PRIMARY KEY, type INTEGER, nullable INTEGER);
        CREATE TABLE IF NOT EXISTS sys_login(name TEXT COLLATE NOCASE PRIMARY KEY, password TEXT, administrator INTEGER,
            disabled INTEGER DEFAULT 0, created TEXT DEFAULT (strftime('%Y-%m-%d %H:%M:%f', 'now', 'localtime')));
        CREATE TABLE IF NOT EXISTS sys_user(id INTEGER PRIMARY KEY, name TEXT COLLATE NOCASE UNIQUE,
            login TEXT COLLATE NOCASE, role TEXT);
        CREATE TABLE IF NOT EXISTS sys_fulltext(object INTEGER PRIMARY KEY, columns TEXT, key TEXT);
    )");
}

// Also drops the entries that record a name as absent, which would otherwise hide an object made
// since. Callers that still hold a shared pointer keep the old definition alive and unchanged.
void Catalogue::forget() {
    ++m_version;
    m_tables.clear();
    m_modules.clear();
    m_types.clear();
}

void Catalogue::changed() { forget(); }

// Reads a permanent table from its sys_ rows, or answers from the cache. An unknown name gives
// null and leaves no entry in the cache here.
std::shared_ptr<Table> Catalogue::load(const std::string& name) {
    const std::string key = lower(name);
    if (const auto it = m_tables.find(key); it != m_tables.end()) return it->second;
    Statement object(m_database, "SELECT id, name FROM sys_object WHERE name = ? AND kind = 'U'");
    object.bind(1, name);
    if (!object.step()) return nullptr;
    auto table = std::make_shared<Table>();
    table->id = object.integer(0);
    table->name = object.text(1);
    table->sqlName = "main." + quotedName(table->name);
    object.reset();
    Statement columns(
        m_database, "SELECT name, type, user_type, nullable, identity, seed, increment, default_text, default_name, "
                    "computed FROM sys_column WHERE object = ? ORDER BY position");
    columns.bind(1, table->id);
    while (columns.step()) {
        TableColumn& column = table->columns.emplace_back();
        column.name = columns.text(0);
        // The packed number holds the type itself; the name of a user type lies beside it and has
        // to be put back afterwards, because unpackType yields a whole new DataType.
        column.type = unpackType(columns.integer(1));
        column.type.userType = columns.text(2);
        column.nullable = columns.integer(3);
        column.identity = columns.integer(4);
        column.seed = columns.integer(5);
        column.increment = columns.integer(6);
        column.defaultText = columns.text(7);
        column.defaultName = columns.text(8);
        column.computedText = columns.text(9);
        readTexts(column);
        if (column.identity) table->identity = static_cast<int>(table->columns.size()) - 1;
    }
    Statement keys(m_database, "SELECT kind, name, columns, target, target_columns, on_delete, on_update, text, "
                               "disabled FROM sys_key WHERE object = ? ORDER BY position");
    keys.bind(1, table->id);
    while (keys.step()) {
        Key& k = table->keys.emplace_back();
        // The number of the enumerator is what save has written, so changing the order of
        // Key::Kind would change the meaning of stored keys.
        k.kind = static_cast<Key::Kind>(keys.integer(0));
        k.name = keys.text(1);
        k.columns = split(keys.text(2));
        k.target = keys.text(3);
        k.targetColumns = split(keys.text(4));
        k.onDelete = keys.text(5);
        k.onUpdate = keys.text(6);
        k.text = keys.text(7);
        k.disabled = keys.integer(8);
    }
    Statement triggers(m_database, "SELECT name FROM sys_object WHERE parent = ? AND kind = 'TR' ORDER BY id");
    triggers.bind(1, table->id);
    while (triggers.step()) table->triggers.push_back(triggers.text(0));
    Statement words(m_database, "SELECT columns, key FROM sys_fulltext WHERE object = ?");
    words.bind(1, table->id);
    if (words.step()) {
        table->fullText = split(words.text(0));
        table->fullTextKey = words.text(1);
    }
    // Entered last: if an expression above fails to parse, the exception leaves no half-filled
    // table in the cache.
    m_tables.emplace(key, table);
    return table;
}

// Looks in a fixed order: a temporary name among the temporary tables alone, then inserted and
// deleted among them as well, then the stored tables and last the system tables. A stored table
// therefore hides a system table of the same name.
std::shared_ptr<const Table> Catalogue::table(const Name& name) {
    if (name.temporary()) {
        for (auto it = m_temporary.rbegin(); it != m_temporary.rend(); ++it)
            if (equalsNoCase((*it)->name, name.object)) return *it;
        return nullptr;
    }
    // The images of a trigger's rows bear these plain names without the mark of a temporary table.
    // Searching from the back finds the innermost ones when triggers are nested. Without a match
    // the name is looked up like any other.
    if (!m_temporary.empty() && (equalsNoCase(name.object, "inserted") || equalsNoCase(name.object, "deleted")))
        for (auto it = m_temporary.rbegin(); it != m_temporary.rend(); ++it)
            if (equalsNoCase((*it)->name, name.object)) return *it;
    const std::string key = lower(name.object);
    if (const auto it = m_tables.find(key); it != m_tables.end() && (!it->second || !it->second->system))
        return it->second;
    if (std::shared_ptr<Table> found = load(name.object)) return found;
    return systemTable(name);
}

// Gives U for a table, P for a procedure, V for a view, TR for a trigger, FN or IF for a function,
// and an empty text if the name is free.
std::string Catalogue::kindOf(const std::string& name) {
    Statement object(m_database, "SELECT kind FROM sys_object WHERE name = ?");
    object.bind(1, name);
    return object.step() ? object.text(0) : std::string();
}

// A module in the database goes before a system procedure of the same name. A name that belongs to
// neither is cached as null, so asking again costs no query until forget runs.
std::shared_ptr<const Module> Catalogue::module(const std::string& name) {
    const std::string key = lower(name);
    if (const auto it = m_modules.find(key); it != m_modules.end()) return it->second;
    Statement object(m_database, "SELECT text, flags FROM sys_object WHERE name = ? AND kind <> 'U'");
    object.bind(1, name);
    std::shared_ptr<Module> module;
    if (object.step()) {
        const std::int64_t flags = object.integer(1);
        // The bits are those createModule sets: 1 for ANSI nulls, 2 for quoted identifiers. The
        // parser's options take them the other way round, so flags of 2 give {true, false}.
        module = parseModule(object.text(0), {(flags & 2) != 0, (flags & 1) != 0});
    } else if (const std::string text = systemProcedureText(name); !text.empty()) {
        module = parseModule(text, {});
    }
    if (module) {
        // Parameters are the first variables of the program, in the same order, so one index
        // serves both lists. A type given by name is known only now, and it has to reach the
        // variable as well as the parameter.
        for (std::size_t i = 0; i < module->parameters.size(); ++i) {
            ModuleParameter& parameter = module->parameters[i];
            resolve(parameter.type, parameter.typeName);
            module->program->variables[i].type = parameter.type;
        }
        resolve(module->returns, module->returnsTypeName);
        if (module->program) module->program->returns = module->returns;
    }
    m_modules.emplace(key, module);
    return module;
}

// Absent types are cached as null too. The type carries its own name in userType, which is how a
// column declared with it still knows that name after only the packed type has been copied.
std::shared_ptr<const UserType> Catalogue::type(const std::string& name) {
    const std::string key = lower(name);
    if (const auto it = m_types.find(key); it != m_types.end()) return it->second;
    Statement query(m_database, "SELECT name, type, nullable FROM sys_type WHERE name = ?");
    query.bind(1, name);
    std::shared_ptr<UserType> type;
    if (query.step()) {
        type = std::make_shared<UserType>();
        type->name = query.text(0);
        type->type = unpackType(query.integer(1));
        type->type.userType = type->name;
        type->nullable = query.integer(2);
    }
    m_types.emplace(key, type);
    return type;
}

// An empty name means a built-in type, which the parser has filled in already, and leaves it
// untouched. The call needs this-> because the parameter hides the method type.
void Catalogue::resolve(DataType& type, const std::string& typeName) {
    if (typeName.empty()) return;
    const std::shared_ptr<const UserType> known = this->type(typeName);
    if (!known) throw failure(2715, "Column, parameter, or variable: Cannot find data type " + typeName + ".");
    type = known->type;
}

// Enters a name that must still be free among tables, modules and triggers alike, and gives its
// id. That id is the rowid of the last insert on this connection, so nothing may be inserted
// between the step and the reading of it.
std::int64_t Catalogue::newObject(const std::string& name, const std::string& kind, std::int64_t parent,
                                  const std::string& text, int flags) {
    if (!kindOf(name).empty())
        throw failure(2714, "There is already an object named '" + name + "' in the database.", 6);
    Statement insert(m_database, "INSERT INTO sys_object(name, kind, parent, text, flags) VALUES(?, ?, ?, ?, ?)");
    insert.bind(1, name).bind(2, kind).bind(3, parent).bind(4, text).bind(5, flags).step();
    return sqlite3_last_insert_rowid(m_database);
}

namespace {

// A constraint nobody named gets a name made of what it is and where, such as PK__Orders.
std::string keyName(const Constraint& constraint, const Table& table) {
    if (!constraint.name.empty()) return constraint.name;
    std::string name = constraint.kind == Constraint::Kind::Primary   ? "PK__"
                       : constraint.kind == Constraint::Kind::Unique  ? "UQ__"
                       : constraint.kind == Constraint::Kind::Foreign ? "FK__"
                                                                      : "CK__";
    name += table.name;
    // A primary key needs no columns in its name, as a table has at most one. A unique key over a
    // and b of Orders becomes UQ__Orders__a__b. A check also gets a number, one more than the keys
    // so far, so the third key of Orders ends in __3.
    if (constraint.kind != Constraint::Kind::Primary) {
        for (const std::string& column : constraint.columns) name += "__" + column;
        if (constraint.kind == Constraint::Kind::Check) name += "__" + std::to_string(table.keys.size() + 1);
    }
    return name;
}

// Checks a constraint against the table and appends it as a key; it runs no SQL. The table is
// changed in place, so callers pass one that nobody else shares yet.
void addKey(Table& table, const Constraint& constraint, Catalogue& catalogue) {
    Key key;
    key.name = keyName(constraint, table);
    key.columns = constraint.columns;
    for (std::string& column : key.columns) {
        const int at = table.find(column);
        if (at < 0) throw failure(1911, "Column name '" + column + "' does not exist in the target table or view.");
        // Takes over the spelling of the table, so that later texts and stored lists use one form
        // of the name whatever the statement wrote.
        column = table.columns[at].name;
    }
    key.text = constraint.text;
    switch (constraint.kind) {
    case Constraint::Kind::Primary:
        key.kind = Key::Kind::Primary;
        for (const Key& other : table.keys)
            if (other.kind == Key::Kind::Primary)
                throw failure(1779, "Table '" + table.name + "' already has a primary key defined on it.");
        // A primary key makes its columns NOT NULL even if they were declared otherwise. This must
        // happen before createText runs, which reads the flag.
        for (const std::string& column : key.columns) table.columns[table.find(column)].nullable = false;
        break;
    case Constraint::Kind::Unique: key.kind = Key::Kind::Unique; break;
    case Constraint::Kind::Check: key.kind = Key::Kind::Check; break;
    case Constraint::Kind::Foreign: {
        // Foreign keys of temporary tables are accepted and dropped without a word: no key is
        // appended and the target is not looked up.
        if (table.temporary) return;
        key.kind = Key::Kind::Foreign;
        // A table that refers to itself is not in the catalogue while it is being defined, and in
        // ALTER TABLE the catalogue has the old state. The table at hand is used instead, with the
        // keys added to it so far, so its primary key must come first in the list.
        const bool itself = equalsNoCase(constraint.target.object, table.name);
        const std::shared_ptr<const Table> other = itself ? nullptr : catalogue.table(constraint.target);
        if (!itself && (!other || other->system))
            throw failure(1767, "Foreign key '" + key.name + "' references invalid table '" +
                                    constraint.target.object + "'.");
        const Table& target = itself ? table : *other;
        key.target = target.name;
        key.targetColumns = constraint.targetColumns;
        bool known = false;
        // Primary keys, unique constraints and unique indexes can be the target. If the statement
        // names no target columns, those of the primary key are taken.
        for (const Key& candidate : target.keys) {
            if (candidate.kind == Key::Kind::Foreign || candidate.kind == Key::Kind::Check ||
                candidate.kind == Key::Kind::Index)
                continue;
            if (key.targetColumns.empty() && candidate.kind == Key::Kind::Primary)
                key.targetColumns = candidate.columns;
            // The order of the columns doesn't matter: REFERENCES T(b, a) fits a key over (a, b).
            // Lists of different length don't match.
            known = known || std::is_permutation(candidate.columns.begin(), candidate.columns.end(),
                                                 key.targetColumns.begin(), key.targetColumns.end(), equalsNoCase);
        }
        if (!known)
            throw failure(1776, "There are no primary or candidate keys in the referenced table '" + target.name +
                                    "' that match the referencing column list in the foreign key '" + key.name +
                                    "'.");
        // Still needed after the search above, which doesn't look at the referencing side: one
        // column that refers to a table with a primary key of two gets this far when the target
        // columns were left out.
        if (key.targetColumns.size() != key.columns.size())
            throw failure(8139, "Number of referencing columns in foreign key differs from number of referenced "
                                "columns, table '" +
                                    table.name + "'.");
        key.onDelete = constraint.onDelete;
        key.onUpdate = constraint.onUpdate;
        break;
    }
    // A default belongs to its column and is not a key, so nothing is appended.
    case Constraint::Kind::Default: return;
    }
    table.keys.push_back(std::move(key));
}

// Turns a parsed definition into a table column. A user type replaces the type as a whole, and its
// nullability counts unless the statement gave one itself.
TableColumn columnOf(const ColumnDefinition& definition, Catalogue& catalogue) {
    TableColumn column;
    column.name = definition.name;
    column.type = definition.type;
    column.nullable = definition.nullable;
    if (!definition.typeName.empty()) {
        const std::shared_ptr<const UserType> type = catalogue.type(definition.typeName);
        if (!type)
            throw failure(2715,
                          "Column, parameter, or variable #1: Cannot find data type " + definition.typeName + ".");
        column.type = type->type;
        if (!definition.nullableGiven) column.nullable = type->nullable;
    }
    // A text or binary type without a length has one of 1 here, so varchar means varchar(1).
    if ((column.type.isText() || column.type.isBinary()) && column.type.length == 0) column.type.length = 1;
    column.identity = definition.identity;
    column.seed = definition.seed;
    column.increment = definition.increment;
    column.defaultText = definition.defaultText;
    column.defaultName = definition.defaultName;
    column.computedText = definition.computedText;
    // SQLite's AUTOINCREMENT counts up by one, so another step can't be kept.
    if (column.identity && column.increment != 1)
        throw failure(2749, "Identity column '" + column.name + "' must have an increment of 1.");
    readTexts(column);
    return column;
}

} // namespace

// Builds the table in memory and checks it; SQLite's schema is not touched, so a failure here
// leaves nothing to undo. The id is still missing, and sqlName points to main until addTemporary
// gives another one.
std::shared_ptr<Table> Catalogue::define(const Step& definition) {
    auto table = std::make_shared<Table>();
    table->name = definition.name.object;
    table->temporary = definition.name.temporary();
    table->sqlName = "main." + quotedName(table->name);
    for (const ColumnDefinition& column : definition.definitions) {
        if (table->find(column.name) >= 0)
            throw failure(2705, "Column names in each table must be unique. Column name '" + column.name +
                                    "' in table '" + table->name + "' is specified more than once.");
        table->columns.push_back(columnOf(column, *this));
        if (column.identity) {
            if (table->identity >= 0)
                throw failure(2744, "Multiple identity columns specified for table '" + table->name +
                                        "'. Only one identity column per table is allowed.");
            table->identity = static_cast<int>(table->columns.size()) - 1;
        }
    }
    // Constraints come after the last column, because addKey looks their columns up by name.
    for (const Constraint& constraint : definition.constraints) addKey(*table, constraint, *this);
    // The type of a computed column follows from its expression, which may name columns that are
    // defined further on, so it is worked out once the list is complete.
    for (TableColumn& column : table->columns)
        if (column.computed) column.type = typeOfExpression(*column.computed, *table, *this);
    return table;
}

// Writes the SQLite form of a table. Computed columns are left out, and so are defaults, which
// live in the catalogue. Primary and unique keys are not in the text either: createIndexOf makes
// indexes for them. The name is a parameter because rewrite needs it without a schema.
std::string Catalogue::createText(const Table& table, const std::string& sqlName) const {
    std::string sql = "CREATE TABLE " + sqlName + "(";
    bool first = true;
    const auto comma = [&] {
        if (!first) sql += ", ";
        first = false;
    };
    for (const TableColumn& column : table.columns) {
        if (column.computed) continue;
        comma();
        sql += quotedName(column.name) + " ";
        // The identity column becomes SQLite's rowid, whether or not the definition calls it the
        // primary key. SQLite allows this on one column, which fits the limit that define sets.
        if (column.identity)
            sql += "INTEGER PRIMARY KEY AUTOINCREMENT";
        else
            sql += affinityOf(column.type) + (column.nullable ? "" : " NOT NULL");
    }
    for (const Key& key : table.keys) {
        // This is how NOCHECK works: a disabled key stays in the catalogue but is missing from the
        // text, so SQLite doesn't enforce it.
        if (key.disabled) continue;
        if (key.kind == Key::Kind::Check) {
            comma();
            // The check is kept in the language of the program's statements and translated anew
            // each time the text is written, against the columns the table has then.
            sql += "CONSTRAINT " + quotedName(key.name) + " CHECK(" +
                   checkText(*parseExpression(key.text, textOptions()), table, const_cast<Catalogue&>(*this)) + ")";
        } else if (key.kind == Key::Kind::Foreign) {
            comma();
            sql += "CONSTRAINT " + quotedName(key.name) + " FOREIGN KEY(" + columnNames(key.columns) +
                   ") REFERENCES " + quotedName(key.target) + "(" + columnNames(key.targetColumns) + ")";
            if (!key.onDelete.empty()) sql += " ON DELETE " + key.onDelete;
            if (!key.onUpdate.empty()) sql += " ON UPDATE " + key.onUpdate;
        }
    }
    return sql + ")";
}

namespace {

// SQLite's indexes of a table lie beside it under one more name, as index names are unique there and not here.
std::string indexName(const Table& table, const Key& key) { return table.name + "." + key.name; }

// Makes what SQLite needs for one key: nothing for a check, a plain index for a foreign key or an
// ordinary index, and one or two unique indexes for the rest.
void createIndexOf(sqlite3* database, const Table& table, const Key& key) {
    const bool foreign = key.kind == Key::Kind::Foreign;
    if (key.kind == Key::Kind::Check) return;
    // The identity column is the rowid, which SQLite already keeps unique and finds without an
    // index.
    if (table.identity >= 0 && key.columns.size() == 1 &&
        equalsNoCase(key.columns[0], table.columns[table.identity].name))
        return;  // the row's own number
    if (foreign) // so that deleting a parent needs no full read; another index may serve
        for (const Key& other : table.keys)
            if (other.kind != Key::Kind::Foreign && other.kind != Key::Kind::Check && !other.columns.empty() &&
                equalsNoCase(other.columns[0], key.columns[0]))
                return;
    // CREATE INDEX takes the schema before the name of the index and wants the table without one.
    // main."Orders" is therefore cut after its point into main. and "Orders".
    const std::size_t point = table.sqlName.find('.');
    const std::string schema = table.sqlName.substr(0, point + 1);
    const std::string target = table.sqlName.substr(point + 1);
    // A temporary table may bear a number in SQLite, such as #t.2, so its index is named after
    // that form with the quotes cut off. With table.name the indexes of two tables called #t would
    // collide.
    const std::string name =
        table.temporary ? target.substr(1, target.size() - 2) + "." + key.name : indexName(table, key);
    const bool unique = !foreign && key.kind != Key::Kind::Index;
    const auto create = [&](const std::string& sql) {
        if (sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK) return;
        // The low byte is the primary result code: the extended code 2067 for a broken UNIQUE
        // gives 2067 & 0xff = 19, which is SQLITE_CONSTRAINT. Other errors are passed on as they
        // are.
        if ((sqlite3_errcode(database) & 0xff) != SQLITE_CONSTRAINT) throw sqliteError(database);
        throw failure(1505, "The CREATE UNIQUE INDEX statement terminated because a duplicate key was found for the "
                            "object name 'dbo." +
                                table.name + "' and the index name '" + key.name + "'.");
    };
    create(std::string("CREATE ") + (unique ? "UNIQUE " : "") + "INDEX " + schema + quotedName(name) + " ON " +
           target + "(" + columnNames(key.columns) + ")");
    // The unique index is also what lets SQLite accept these columns as the target of a foreign
    // key, as the text of the table declares no key but the identity.
    if (!unique) return;
    std::string values, empty; // SQL Server takes one NULL as equal to another
    for (const std::string& column : key.columns) {
        // SQLite lets NULLs repeat in a unique index, so a second one covers the rows that have a
        // NULL in the key, with x'00' in its place. For a key over a and b where b may be NULL,
        // two rows (1, NULL) pass the first index, but both are (1, x'00') in the second, which
        // refuses the later one. Without a nullable column it isn't made.
        values += (values.empty() ? "" : ", ") + ("ifnull(" + quotedName(column) + ", x'00')");
        if (table.columns[table.find(column)].nullable)
            empty += (empty.empty() ? "" : " OR ") + quotedName(column) + " IS NULL";
    }
    if (!empty.empty())
        create("CREATE UNIQUE INDEX " + schema + quotedName(name + ".null") + " ON " + target + "(" + values +
               ") WHERE " + empty);
}

} // namespace

void Catalogue::createIndexes(const Table& table) {
    for (const Key& key : table.keys) createIndexOf(m_database, table, key);
}

// Replaces the stored columns and keys of the table by those given, so the id must be set.
// Positions are numbered anew from 1 and keep the order of the lists, which load restores. The
// entry in sys_object, the triggers and the full-text columns are not touched.
void Catalogue::save(const Table& table) {
    for (const char* sql : {"DELETE FROM sys_column WHERE object = ?", "DELETE FROM sys_key WHERE object = ?"})
        Statement(m_database, sql).bind(1, table.id).step();
    Statement insertColumn(m_database, "INSERT INTO sys_column VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
    int position = 0;
    for (const TableColumn& column : table.columns) {
        // The values go by position and must follow the order of the fields in sys_column.
        insertColumn.bind(1, table.id).bind(2, ++position).bind(3, column.name).bind(4, packType(column.type));
        insertColumn.bind(5, column.type.userType).bind(6, column.nullable).bind(7, column.identity);
        insertColumn.bind(8, column.seed).bind(9, column.increment).bind(10, column.defaultText);
        insertColumn.bind(11, column.defaultName).bind(12, column.computedText).step();
    }
    Statement insertKey(m_database, "INSERT INTO sys_key VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
    position = 0;
    for (const Key& key : table.keys) {
        insertKey.bind(1, table.id).bind(2, ++position).bind(3, key.name).bind(4, static_cast<int>(key.kind));
        insertKey.bind(5, join(key.columns)).bind(6, key.target).bind(7, join(key.targetColumns));
        insertKey.bind(8, key.onDelete).bind(9, key.onUpdate).bind(10, key.text).bind(11, key.disabled).step();
    }
}

// The steps depend on each other: define checks everything it can first, newObject refuses a taken
// name and yields the id that save needs, and the indexes need the table to be there. changed
// comes last, so that a lookup made afterwards reads the finished rows.
void Catalogue::createTable(const Step& definition) {
    if (definition.name.temporary()) {
        addTemporary(definition);
        return;
    }
    std::shared_ptr<Table> table = define(definition);
    table->id = newObject(table->name, "U", 0, {}, 0);
    execute(m_database, createText(*table, table->sqlName));
    // SQLite gives out one more than the number in sqlite_sequence: a seed of 100 is stored as 99,
    // and the first row gets 100. The sequence table exists by now, because creating a table with
    // AUTOINCREMENT makes it.
    if (table->identity >= 0 && table->columns[table->identity].seed != 1)
        Statement(m_database, "INSERT INTO main.sqlite_sequence(name, seq) VALUES(?, ?)")
            .bind(1, table->name)
            .bind(2, table->columns[table->identity].seed - 1)
            .step();
    createIndexes(*table);
    save(*table);
    changed();
}

std::shared_ptr<const Table> Catalogue::addTemporary(const Step& definition) {
    std::shared_ptr<Table> table = define(definition);
    // A name that is free again is used again, so that translations of the same procedure stay good.
    std::string name = table->name;
    // Compares the names in SQLite, not those of the program, since several entries may share the
    // latter.
    const auto used = [&](const std::string& candidate) {
        return std::any_of(m_temporary.begin(), m_temporary.end(),
                           [&](const auto& other) { return other->sqlName == "temp." + quotedName(candidate); });
    };
    // While one #t exists, the next becomes #t.2 and then #t.3. The Table keeps the name #t, and a
    // lookup finds the newest.
    for (int number = 2; used(name); ++number) name = table->name + "." + std::to_string(number);
    table->sqlName = "temp." + quotedName(name);
    execute(m_database, createText(*table, table->sqlName));
    if (table->identity >= 0 && table->columns[table->identity].seed != 1)
        Statement(m_database, "INSERT INTO temp.sqlite_sequence(name, seq) VALUES(?, ?)")
            .bind(1, name)
            .bind(2, table->columns[table->identity].seed - 1)
            .step();
    createIndexes(*table);
    addTemporary(table);
    return table;
}

// A table that is not on the list is ignored. For a system table just the entry goes, as its
// sqlName may be a subquery and not a table that could be dropped. The caches stay, because stored
// definitions don't change here.
void Catalogue::dropTemporary(const std::shared_ptr<const Table>& table) {
    const auto it = std::find(m_temporary.begin(), m_temporary.end(), table);
    if (it == m_temporary.end()) return;
    if (!table->system) execute(m_database, "DROP TABLE IF EXISTS " + table->sqlName);
    m_temporary.erase(it);
    ++m_version;
}

// Takes the newest away until first entries are left, so a caller can note the size of the list
// and later return to it. The pointer is copied for each call because dropTemporary takes a
// reference, and its erase would destroy the very element referred to.
void Catalogue::dropTemporaryFrom(std::size_t first) {
    while (m_temporary.size() > first) dropTemporary(std::shared_ptr<const Table>(m_temporary.back()));
}

// Brings the list of temporary tables back in line with SQLite after a rollback. With definitions
// set, the cached permanent ones are thrown away too, since their rows may have changed back.
void Catalogue::afterRollback(bool definitions) {
    if (definitions) forget();
    // Tables of the session made since are gone, and dropped ones are back.
    std::unordered_set<std::string> present;
    Statement names(m_database,
                    "SELECT name FROM temp.sqlite_schema WHERE type = 'table' AND substr(name, 1, 1) IN ('#', '@')");
    while (names.step()) present.insert("temp." + quotedName(names.text(0)));
    std::erase_if(m_temporary, [&](const std::shared_ptr<const Table>& table) {
        // A table that is found is taken out of present, so what remains there has no entry on the
        // list. If a rollback undid the making of #a and the dropping of #b, the entry of #a goes
        // here and #b is left over. System tables are kept without being looked up.
        const bool gone = !table->system && present.erase(table->sqlName) == 0;
        m_version += gone;
        return gone;
    });
    // Nothing on the list refers to these any more, so they are dropped a second time to free
    // their names.
    for (const std::string& dropped : present) execute(m_database, "DROP TABLE " + dropped);
}

// Constraints and nullability lie in SQLite's text of the table alone; the rows stay as they are.
void Catalogue::rewrite(const Table& table) {
    // The text must describe the columns in the order in which the rows hold them, because SQLite
    // reads the stored rows by it. Callers therefore run ADD COLUMN or DROP COLUMN first. The
    // table must lie in main.
    Statement version(m_database, "PRAGMA main.schema_version");
    version.step();
    const std::int64_t number = version.integer(0);
    version.reset();
    execute(m_database, "PRAGMA writable_schema = ON");
    try {
        Statement(m_database, "UPDATE main.sqlite_schema SET sql = ? WHERE type = 'table' AND name = ?")
            .bind(1, createText(table, quotedName(table.name)))
            .bind(2, table.name)
            .step();
        // The higher number tells other connections and prepared statements that their view of the
        // schema is out of date.
        execute(m_database, "PRAGMA main.schema_version = " + std::to_string(number + 1));
    } catch (...) {
        // RESET, unlike OFF, also makes this connection read its schema again. It runs on failure
        // as well, so that the schema doesn't stay writable.
        execute(m_database, "PRAGMA writable_schema = RESET");
        throw;
    }
    execute(m_database, "PRAGMA writable_schema = RESET");
}

// Works on a copy, so holders of the old definition don't see it change, and puts the copy in
// place at the end. Each branch brings SQLite's table in line itself; the shared end then saves
// the definition.
void Catalogue::alterTable(const Step& change) {
    const std::shared_ptr<const Table> old = table(change.name);
    if (!old || old->system)
        throw failure(4902, "Cannot find the object \"" + change.name.object +
                                "\" because it does not exist or you do not have permissions.");
    auto changedTable = std::make_shared<Table>(*old);
    Table& table = *changedTable;
    if (table.temporary && !change.constraints.empty())
        throw failure(50000, "Constraints can't be added to a temporary table after it was made.");
    const auto namedKey = [&](const std::string& name) {
        return std::find_if(table.keys.begin(), table.keys.end(),
                            [&](const Key& key) { return equalsNoCase(key.name, name); });
    };
    if (change.word == "ADD") {
        for (const ColumnDefinition& definition : change.definitions) {
            if (table.find(definition.name) >= 0)
                throw failure(2705,
                              "Column names in each table must be unique. Column name '" + definition.name +
                                  "' in table '" + table.name + "' is specified more than once.",
                              4);
            TableColumn column = columnOf(definition, *this);
            if (column.identity) throw failure(50000, "An identity column can't be added to an existing table.");
            // SQLite has no column for a computed one, so it exists in the definition alone.
            if (column.computed) {
                column.type = typeOfExpression(*column.computed, table, *this);
                table.columns.push_back(std::move(column));
                continue;
            }
            // Added without NOT NULL, which SQLite would refuse for a column that has no default.
            // The rewrite below writes it into the text of a permanent table, once the rows have
            // been filled.
            execute(m_database, "ALTER TABLE " + table.sqlName + " ADD COLUMN " + quotedName(column.name) + " " +
                                    affinityOf(column.type));
            // Existing rows get the default if the column can't be NULL or the statement asks for
            // it; otherwise they stay NULL. storedText is given the column's type, so the value is
            // written in the form that type is kept in.
            if (column.defaultValue && (!column.nullable || definition.fills)) {
                execute(m_database, "UPDATE " + table.sqlName + " SET " + quotedName(column.name) + " = " +
                                        storedText(*column.defaultValue, column.type, *this));
            } else if (!column.nullable) {
                // Without a default a NOT NULL column can be added only while the table has no
                // rows.
                Statement any(m_database, "SELECT 1 FROM " + table.sqlName + " LIMIT 1");
                if (any.step())
                    throw failure(4901,
                                  "ALTER TABLE only allows columns to be added that can contain nulls, or have a "
                                  "DEFAULT definition specified. Column '" +
                                      column.name + "' cannot be added to non-empty table '" + table.name + "'.");
            }
            table.columns.push_back(std::move(column));
        }
        // Keys from this position on are new. The loop at the end makes indexes and tests the rows
        // for these alone.
        const std::size_t first = table.keys.size();
        for (const Constraint& constraint : change.constraints) {
            if (constraint.kind == Constraint::Kind::Default) {
                const int at = table.find(constraint.columns.at(0));
                if (at < 0)
                    throw failure(1752, "Column '" + constraint.columns.at(0) + "' in table '" + table.name +
                                            "' is invalid for creating a default constraint.");
                // Just the text is set. The parsed value comes into being when the saved table is
                // loaded again.
                table.columns[at].defaultText = constraint.text;
                table.columns[at].defaultName = constraint.name;
                continue;
            }
            if (!constraint.name.empty() && namedKey(constraint.name) != table.keys.end())
                throw failure(2714, "There is already an object named '" + constraint.name + "' in the database.", 5);
            addKey(table, constraint, *this);
        }
        if (!table.temporary) rewrite(table);
        for (std::size_t i = first; i < table.keys.size(); ++i) {
            const Key& key = table.keys[i];
            createIndexOf(m_database, table, key);
            if (key.kind == Key::Kind::Foreign) {
                Statement check(m_database,
                                "SELECT 1 FROM pragma_foreign_key_check(" + quotedText(table.name) + ") LIMIT 1");
                if (check.step())
                    throw failure(547, "The ALTER TABLE statement conflicted with the FOREIGN KEY constraint \"" +
                                           key.name + "\". The conflict occurred in table \"dbo." + key.target +
                                           "\".");
            } else if (key.kind == Key::Kind::Check) {
                // A check that gives NULL counts as met: NOT NULL is NULL again, so WHERE doesn't
                // pick that row. Rewriting the schema tests no rows, which is why the query is
                // needed.
                Statement check(m_database, "SELECT 1 FROM " + table.sqlName + " WHERE NOT (" +
                                                checkText(*parseExpression(key.text, textOptions()), table, *this) +
                                                ") LIMIT 1");
                if (check.step())
                    throw failure(547, "The ALTER TABLE statement conflicted with the CHECK constraint \"" +
                                           key.name + "\". The conflict occurred in table \"dbo." + table.name +
                                           "\".");
            }
        }
    } else if (change.word == "DROP COLUMN") {
        for (const std::string& name : change.columns) {
            const int at = table.find(name);
            if (at < 0)
                throw failure(4924, "ALTER TABLE DROP COLUMN failed because column '" + name +
                                        "' does not exist in table '" + table.name + "'.");
            // A column that a key still uses is refused, so the names in the remaining keys stay
            // valid. The key has to be dropped first.
            for (const Key& key : table.keys)
                if (std::any_of(key.columns.begin(), key.columns.end(),
                                [&](const std::string& column) { return equalsNoCase(column, name); }))
                    throw failure(5074, "The object '" + key.name + "' is dependent on column '" + name + "'.");
            if (!table.columns[at].computed)
                execute(m_database, "ALTER TABLE " + table.sqlName + " DROP COLUMN " + quotedName(name));
            table.columns.erase(table.columns.begin() + at);
            // Erasing a column moves those behind it: with the identity at position 2, dropping
            // position 0 puts it at 1. Dropping the identity itself leaves -1.
            table.identity = -1;
            for (std::size_t i = 0; i < table.columns.size(); ++i)
                if (table.columns[i].identity) table.identity = static_cast<int>(i);
        }
    } else if (change.word == "DROP CONSTRAINT") {
        for (const std::string& name : change.columns) {
            const auto key = namedKey(name);
            const auto column = std::find_if(table.columns.begin(), table.columns.end(), [&](const TableColumn& c) {
                return !c.defaultName.empty() && equalsNoCase(c.defaultName, name);
            });
            // Defaults are searched before keys. Removing one needs no index dropped, as it lives
            // in the catalogue alone.
            if (column != table.columns.end()) {
                column->defaultName.clear();
                column->defaultText.clear();
            } else if (key != table.keys.end()) {
                // Both names are built from the key, so they are needed before it is erased. The
                // second belongs to the index for rows with NULL; IF EXISTS covers keys that have
                // one index or none.
                execute(m_database, "DROP INDEX IF EXISTS main." + quotedName(indexName(table, *key)));
                execute(m_database, "DROP INDEX IF EXISTS main." + quotedName(indexName(table, *key) + ".null"));
                table.keys.erase(key);
            } else {
                throw failure(3728, "'" + name + "' is not a constraint.");
            }
        }
        // Takes checks and foreign keys out of SQLite's text; for the other kinds dropping the
        // index was enough.
        rewrite(table);
    } else if (change.word == "ALTER COLUMN") {
        const ColumnDefinition& definition = change.definitions.at(0);
        const int at = table.find(definition.name);
        if (at < 0)
            throw failure(4924, "ALTER TABLE ALTER COLUMN failed because column '" + definition.name +
                                    "' does not exist in table '" + table.name + "'.");
        TableColumn column = columnOf(definition, *this);
        TableColumn& target = table.columns[at];
        // Kept because store needs the old type to read the values, and target is overwritten
        // next.
        const DataType before = target.type;
        target.type = column.type;
        target.nullable = column.nullable;
        // SQLite doesn't test existing rows when its text is rewritten, so NULLs have to be found
        // beforehand.
        if (!column.nullable) {
            Statement empty(m_database, "SELECT 1 FROM " + table.sqlName + " WHERE " + quotedName(target.name) +
                                            " IS NULL LIMIT 1");
            if (empty.step())
                throw failure(515, "Cannot insert the value NULL into column '" + target.name + "', table 'dbo." +
                                       table.name + "'; column does not allow nulls. UPDATE fails.");
        }
        // The new text must be in force before the values are converted. Under the old INTEGER
        // affinity a converted '12' would be turned back into the number 12 on its way into the
        // column.
        rewrite(table);
        // A change of nullability alone leaves the packed type equal and spares the pass over the
        // rows.
        if (packType(before) != packType(target.type))
            execute(m_database, "UPDATE " + table.sqlName + " SET " + quotedName(target.name) + " = store(" +
                                    quotedText(typeText(target.type)) + ", " + quotedText(typeText(before)) + ", " +
                                    quotedName(target.name) + ")");
    } else if (change.word == "CHECK" || change.word == "NOCHECK") {
        // Without names the switch applies to every check and foreign key of the table. Primary
        // and unique keys can't be switched, as their indexes are not part of the text that is
        // rewritten.
        for (Key& key : table.keys)
            if ((key.kind == Key::Kind::Check || key.kind == Key::Kind::Foreign) &&
                (change.columns.empty() ||
                 std::any_of(change.columns.begin(), change.columns.end(),
                             [&](const auto& name) { return equalsNoCase(name, key.name); })))
                key.disabled = change.word == "NOCHECK";
        rewrite(table);
    } else {
        throw failure(50000, "ALTER TABLE ... " + change.word + " is not supported.");
    }
    // A temporary table has no rows in the sys_ tables, so the new definition takes the place of
    // the old in the list. Keeping the position matters, because later entries hide earlier ones
    // and dropTemporaryFrom counts from the front.
    if (table.temporary) {
        *std::find(m_temporary.begin(), m_temporary.end(), old) = changedTable;
        ++m_version;
        return;
    }
    save(table);
    changed();
}

// An index is kept as a key of its table, so making one saves the whole table again. Its name has
// to be unique within the table only, since indexName puts the table's name before it.
void Catalogue::createIndex(const Step& definition) {
    const std::shared_ptr<const Table> old = table(definition.name);
    if (!old || old->system)
        throw failure(1088, "Cannot find the object \"" + definition.name.object +
                                "\" because it does not exist or you do not have permissions.");
    auto copy = std::make_shared<Table>(*old);
    for (const Key& key : copy->keys)
        if (equalsNoCase(key.name, definition.word))
            throw failure(1913, "The operation failed because an index or statistics with name '" + definition.word +
                                    "' already exists on table '" + copy->name + "'.");
    Key key;
    key.kind = definition.flag ? Key::Kind::UniqueIndex : Key::Kind::Index;
    key.name = definition.word;
    key.columns = definition.columns;
    for (std::string& column : key.columns) {
        const int at = copy->find(column);
        if (at < 0) throw failure(1911, "Column name '" + column + "' does not exist in the target table or view.");
        // Computed columns don't exist in SQLite's table, so an index can't name them.
        if (copy->columns[at].computed)
            throw failure(50000, "An index over the computed column '" + column + "' is not supported.");
        column = copy->columns[at].name;
    }
    if (!definition.text.empty()) throw failure(50000, "Filtered indexes are not supported.");
    // Runs before the key is recorded: if the rows hold duplicates, it throws and the definition
    // stays as it was.
    createIndexOf(m_database, *copy, key);
    copy->keys.push_back(std::move(key));
    if (copy->temporary) {
        *std::find(m_temporary.begin(), m_temporary.end(), old) = copy;
        return;
    }
    save(*copy);
    changed();
}

// The table stands where a schema would: DROP INDEX Orders.IX_Date arrives with Orders in schema
// and IX_Date in object. Primary keys and unique constraints are passed over here; they go through
// ALTER TABLE DROP CONSTRAINT.
void Catalogue::dropIndex(const Name& index, bool ifExists) {
    Name owner;
    owner.object = index.schema;
    const std::shared_ptr<const Table> old = owner.empty() ? nullptr : table(owner);
    if (old && !old->system) {
        auto copy = std::make_shared<Table>(*old);
        for (auto key = copy->keys.begin(); key != copy->keys.end(); ++key)
            if (equalsNoCase(key->name, index.object) &&
                (key->kind == Key::Kind::Index || key->kind == Key::Kind::UniqueIndex)) {
                execute(m_database, "DROP INDEX IF EXISTS main." + quotedName(indexName(*copy, *key)));
                execute(m_database, "DROP INDEX IF EXISTS main." + quotedName(indexName(*copy, *key) + ".null"));
                copy->keys.erase(key);
                save(*copy);
                changed();
                // The loop can't go on after the erase, which has made its iterator invalid.
                return;
            }
    }
    if (!ifExists) throw missing("drop", "index", index.schema + "." + index.object);
}

// Tables and types have branches of their own; what is left is a module, whose stored kind must
// fit the word of the statement. With ifExists a missing object is passed over in silence, and so
// is a module of another kind.
void Catalogue::drop(const std::string& kind, const Name& name, bool ifExists) {
    if (kind == "TABLE") {
        const std::shared_ptr<const Table> old = table(name);
        if (!old || old->system) {
            if (ifExists) return;
            throw missing("drop", kind, name.object);
        }
        if (old->temporary) {
            dropTemporary(old);
            return;
        }
        // Foreign keys in other tables block the drop. The table's own are left out of the search,
        // so one that refers to itself can be dropped.
        Statement users(m_database, "SELECT o.name FROM sys_key k JOIN sys_object o ON o.id = k.object "
                                    "WHERE k.kind = ? AND k.target = ? COLLATE NOCASE AND k.object <> ?");
        users.bind(1, static_cast<int>(Key::Kind::Foreign)).bind(2, old->name).bind(3, old->id);
        if (users.step())
            throw failure(3726, "Could not drop object '" + name.object +
                                    "' because it is referenced by a FOREIGN KEY constraint.");
        // SQLite removes the indexes along with the table, so they need no statements here. The
        // table of the full-text words is a separate one and does.
        execute(m_database, "DROP TABLE " + old->sqlName);
        if (!old->fullText.empty())
            execute(m_database, "DROP TABLE IF EXISTS main." + quotedName(old->name + ".words"));
        // The last statement matches the id against two fields, which removes the table and the
        // triggers whose parent it is. Foreign keys of the table go with its rows in sys_key.
        for (const char* sql :
             {"DELETE FROM sys_column WHERE object = ?", "DELETE FROM sys_key WHERE object = ?",
              "DELETE FROM sys_fulltext WHERE object = ?", "DELETE FROM sys_object WHERE ?1 IN (id, parent)"})
            Statement(m_database, sql).bind(1, old->id).step();
        changed();
        return;
    }
    if (kind == "TYPE") {
        if (type(name.object)) {
            // Columns that use the type are not looked for: they hold a packed copy of it and can
            // be read without the entry.
            Statement(m_database, "DELETE FROM sys_type WHERE name = ?").bind(1, name.object).step();
            changed();
        } else if (!ifExists) {
            throw missing("drop", kind, name.object);
        }
        return;
    }
    const std::string found = kindOf(name.object);
    // DROP FUNCTION fits two stored kinds. A word other than the three tested is taken as TRIGGER.
    const bool fits = kind == "PROCEDURE"  ? found == "P"
                      : kind == "VIEW"     ? found == "V"
                      : kind == "FUNCTION" ? found == "FN" || found == "IF"
                                           : found == "TR";
    if (!fits) {
        if (ifExists) return;
        throw missing("drop", kind, name.object);
    }
    // The parameters go first, because the id is found through the row in sys_object that the next
    // statement deletes.
    Statement(m_database, "DELETE FROM sys_column WHERE object = (SELECT id FROM sys_object WHERE name = ?)")
        .bind(1, name.object)
        .step();
    Statement(m_database, "DELETE FROM sys_object WHERE name = ?").bind(1, name.object).step();
    changed();
}

// Stores the text of a procedure, view, trigger or function, either over an existing one or as a
// new object. The two settings in force are saved with it, since module has to parse the text
// under the same ones later.
void Catalogue::createModule(const Step& definition, bool ansiNulls, bool quotedIdentifier) {
    const std::string kind = definition.word == "PROCEDURE" ? "P"
                             : definition.word == "VIEW"    ? "V"
                             : definition.word == "TRIGGER" ? "TR"
                                                            : "FN";
    std::string text = definition.text;
    const int flags = (ansiNulls ? 1 : 0) | (quotedIdentifier ? 2 : 0);
    std::int64_t parent = 0;
    // A trigger records its table as parent; load finds it that way, and dropping the table
    // removes it.
    if (kind == "TR") {
        const std::shared_ptr<const Table> owner = table(definition.names.at(0));
        if (!owner || owner->system)
            throw failure(8197, "The object '" + definition.names.at(0).object +
                                    "' does not exist or is invalid for this operation.");
        parent = owner->id;
    }
    const std::string existing = kindOf(definition.name.object);
    // With the flag set, an existing object of the same kind is overwritten in its row, so it
    // keeps its id and its date of creation. Without the flag the name goes to newObject, which
    // refuses one that is taken.
    if (definition.flag && !existing.empty()) {
        if (existing != kind)
            throw failure(2010, "Cannot perform alter on '" + definition.name.object +
                                    "' because it is an incompatible object type.");
        Statement(m_database, "UPDATE sys_object SET text = ?, flags = ?, parent = ? WHERE name = ?")
            .bind(1, text)
            .bind(2, flags)
            .bind(3, parent)
            .bind(4, definition.name.object)
            .step();
    } else {
        // A target of 1 calls for an object that is already there, so with nothing to replace it
        // fails and doesn't create one.
        if (definition.target == 1) throw failure(208, "Invalid object name '" + definition.name.object + "'.", 6);
        newObject(definition.name.object, kind, parent, text, flags);
    }
    // Must precede the call of module, which would otherwise answer from the cache with the old
    // text or with the note that the name is absent.
    changed();
    if (kind == "P" || kind == "FN") saveParameters(*module(definition.name.object));
}

// Parameters are listed among the columns, as SYSCOLUMNS has them: increment says whether it gives a value back, seed
// whether it may be left out.
void Catalogue::saveParameters(const Module& module) {
    Statement object(m_database, "SELECT id FROM sys_object WHERE name = ?");
    object.bind(1, module.name.object).step();
    const std::int64_t id = object.integer(0);
    // The new text may have fewer parameters than the old, so the former rows are cleared first.
    // The object has to be in sys_object by now, as its id is read without a test.
    Statement(m_database, "DELETE FROM sys_column WHERE object = ?").bind(1, id).step();
    Statement insert(m_database, "INSERT INTO sys_column VALUES(?, ?, ?, ?, ?, 1, 0, ?, ?, '', '', '')");
    int position = 0;
    for (const ModuleParameter& parameter : module.parameters)
        insert.bind(1, id)
            .bind(2, ++position)
            .bind(3, parameter.name)
            .bind(4, packType(parameter.type))
            .bind(5, parameter.type.userType)
            .bind(6, parameter.hasDefault)
            .bind(7, parameter.output)
            .step();
}

// The definition goes through columnOf like that of a column, so a length left out becomes 1 and a
// type based on another user type takes over what that one stands for. The packed result is
// stored, which makes the new type independent of the one it came from.
void Catalogue::createType(const Step& definition) {
    if (type(definition.name.object))
        throw failure(219, "The type '" + definition.name.object +
                               "' already exists, or you do not have permission to create it.");
    const TableColumn column = columnOf(definition.definitions.at(0), *this);
    Statement(m_database, "INSERT INTO sys_type VALUES(?, ?, ?)")
        .bind(1, definition.name.object)
        .bind(2, packType(column.type))
        .bind(3, column.nullable)
        .step();
    changed();
}

} // namespace engine
