/*
 * Keeps the definitions of tables, modules and types in SQLite tables of the same database and
 * turns them into in-memory objects on demand. Lookups go through caches keyed by the lowercased
 * name, and a miss reads the rows, parses any stored source text and caches the result. Writes go
 * straight to the database and do not touch the caches, so a changed definition shows up in
 * lookups only after the caches are dropped. Lists of column names are stored as one string in
 * which a control character ends each name.
 */
#include "engine/catalogue/catalogue.h"

#include "engine/catalogue/system_procedures.h"
#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <sqlite3.h>

#include <algorithm>
#include <unordered_set>

namespace engine {
// Names stored in a list must not contain this character, since splitNames would cut them in two
// there.
static constexpr char separator = '\x1f';

// The separator also follows the last name, so {"a", "b"} becomes a, separator, b, separator. That
// keeps an empty list (empty string) distinct from a list holding one empty name (a single
// separator).
std::string joinedNames(const std::vector<std::string>& parts) {
    std::string result;
    for (const std::string& part : parts) (result += part) += separator;
    return result;
}

// Reverses joinedNames. With "a", separator, "b", separator, the first pass takes [0, 1) and moves
// to 2, the second takes [2, 3) and moves to 4, which is the size, so no empty name is added at
// the end. Text without a final separator also works, because min turns npos into the text size.
std::vector<std::string> splitNames(const std::string& text) {
    std::vector<std::string> result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = std::min(text.find(separator, at), text.size());
        result.push_back(text.substr(at, end - at));
        at = end + 1;
    }
    return result;
}

// Builds the expressions from their source texts, so both texts must be filled in first. An empty
// text leaves its expression as it was rather than clearing it.
void TableColumn::readTexts() {
    if (!defaultText.empty()) defaultValue = parseExpression(defaultText, {});
    if (!computedText.empty()) computed = parseExpression(computedText, {});
}

// Returns the zero-based index of the first column that matches regardless of case, or -1. Callers
// must test for a negative result, as 0 is a valid column.
int Table::find(std::string_view column) const {
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (equalsNoCase(columns[i].name, column)) return static_cast<int>(i);
    return -1;
}

// IF NOT EXISTS makes this harmless on a database that already has these tables, but it also means
// that a column added here does not reach an existing table. The column order of sys_column and
// sys_key matters, because save inserts into them by position.
void Catalogue::create() {
    execute(m_database, R"(
        CREATE TABLE IF NOT EXISTS sys_object(id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT COLLATE NOCASE UNIQUE,
            kind TEXT, parent INTEGER, created TEXT DEFAULT (strftime('%Y-%m-%d %H:%M:%f', 'now', 'localtime')),
            text TEXT, flags INTEGER);
        CREATE TABLE IF NOT EXISTS sys_column(object INTEGER, position INTEGER, name TEXT, type INTEGER, user_type TEXT,
            nullable INTEGER, identity INTEGER, seed INTEGER, increment INTEGER, default_text TEXT, default_name TEXT,
            computed TEXT, mask TEXT DEFAULT '', PRIMARY KEY(object, position)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_key(object INTEGER, position INTEGER, name TEXT, kind INTEGER, columns TEXT,
            target TEXT, target_columns TEXT, on_delete TEXT, on_update TEXT, text TEXT, disabled INTEGER,
            PRIMARY KEY(object, position)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_type(name TEXT COLLATE NOCASE PRIMARY KEY, type INTEGER, nullable INTEGER);
        CREATE TABLE IF NOT EXISTS sys_login(name TEXT COLLATE NOCASE PRIMARY KEY, password TEXT, administrator INTEGER,
            disabled INTEGER DEFAULT 0, created TEXT DEFAULT (strftime('%Y-%m-%d %H:%M:%f', 'now', 'localtime')));
        CREATE TABLE IF NOT EXISTS sys_user(id INTEGER PRIMARY KEY, name TEXT COLLATE NOCASE UNIQUE,
            login TEXT COLLATE NOCASE);
        CREATE TABLE IF NOT EXISTS sys_member(role TEXT COLLATE NOCASE, user TEXT COLLATE NOCASE,
            PRIMARY KEY(role, user)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_grant(object TEXT COLLATE NOCASE, action TEXT, role TEXT COLLATE NOCASE,
            PRIMARY KEY(object, action, role)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sys_filter(object INTEGER, policy TEXT COLLATE NOCASE, function TEXT, columns TEXT,
            active INTEGER);
        CREATE TABLE IF NOT EXISTS sys_fulltext(object INTEGER PRIMARY KEY, columns TEXT, key TEXT);
    )");
}

// Tables, modules and types already handed out stay alive through their shared pointers. Temporary
// tables are kept, since they live in m_temporary and not in these caches.
void Catalogue::forget() {
    ++m_version;
    m_tables.clear();
    m_modules.clear();
    m_types.clear();
}

// Returns null for a name that is not a user table, and does not cache that miss. The table enters
// the cache only at the very end, so an exception on the way leaves no half-read entry behind.
std::shared_ptr<Table> Catalogue::load(const std::string& name) {
    const std::string key = lower(name);
    if (const auto it = m_tables.find(key); it != m_tables.end()) return it->second;
    Statement object(m_database, "SELECT id, name FROM sys_object WHERE name = ? AND kind = 'U'");
    object.bind(1, name);
    if (!object.step()) return nullptr;
    auto table = std::make_shared<Table>();
    table->id = object.integer(0);
    table->name = object.text(1);
    // Uses the name as stored, not as the caller spelled it, since the lookup ignores case.
    table->sqlName = "main." + quotedName(table->name);
    object.reset();
    Statement columns(m_database, "SELECT name, type, user_type, nullable, identity, seed, increment, default_text, default_name, "
                                  "computed, mask FROM sys_column WHERE object = ? ORDER BY position");
    columns.bind(1, table->id);
    while (columns.step()) {
        TableColumn& column = table->columns.emplace_back();
        column.name = columns.text(0);
        column.type = unpackType(columns.integer(1));
        // The packed number is unpacked first and the user type's name is set on the result,
        // because that assignment replaces the whole type.
        column.type.userType = columns.text(2);
        column.nullable = columns.integer(3);
        column.identity = columns.integer(4);
        column.seed = columns.integer(5);
        column.increment = columns.integer(6);
        column.defaultText = columns.text(7);
        column.defaultName = columns.text(8);
        column.computedText = columns.text(9);
        column.mask = columns.text(10);
        column.readTexts();
        // The column has already been appended, so its index is the size less one: for the third
        // column, 3 - 1 = 2.
        if (column.identity) table->identity = static_cast<int>(table->columns.size()) - 1;
    }
    // Keys are read after the columns because the check below looks up each key column in the
    // finished list.
    Statement keys(m_database, "SELECT kind, name, columns, target, target_columns, on_delete, on_update, text, "
                               "disabled FROM sys_key WHERE object = ? ORDER BY position");
    keys.bind(1, table->id);
    while (keys.step()) {
        Key& k = table->keys.emplace_back();
        k.kind = static_cast<Key::Kind>(keys.integer(0));
        k.name = keys.text(1);
        k.columns = splitNames(keys.text(2));
        k.target = keys.text(3);
        k.targetColumns = splitNames(keys.text(4));
        k.onDelete = keys.text(5);
        k.onUpdate = keys.text(6);
        k.text = keys.text(7);
        k.disabled = keys.integer(8);
        // Every column a key names must exist in the table, and only a check constraint may name
        // none. Refusing the table here spares later code from handling an index of -1.
        const auto isGone = [&](const std::string& column) { return table->find(column) < 0; };
        if (std::ranges::any_of(k.columns, isGone) || (k.columns.empty() && k.kind != Key::Kind::Check))
            throw failure(824, "The database file is damaged: " + k.name + " of " + table->name + " has unknown columns.");
    }
    // NOT binds more loosely than & in SQLite, so this skips triggers whose flags contain bit 4:
    // flags 5 is left out, flags 3 is kept. Ordering by the autoincrement id gives creation order.
    Statement triggers(m_database, "SELECT name FROM sys_object WHERE parent = ? AND kind = 'TR' AND NOT flags & 4 ORDER BY id");
    triggers.bind(1, table->id);
    while (triggers.step()) table->triggers.push_back(triggers.text(0));
    Statement words(m_database, "SELECT columns, key FROM sys_fulltext WHERE object = ?");
    words.bind(1, table->id);
    if (words.step()) {
        table->fullText = splitNames(words.text(0));
        table->fullTextKey = words.text(1);
    }
    table->filters = filtersOf(*table);
    m_tables.emplace(key, table);
    return table;
}

// Needs only the table's id. Inactive filters are left out, and rowid order keeps the sequence
// stable between loads.
std::vector<RowFilter> Catalogue::filtersOf(const Table& table) {
    std::vector<RowFilter> filters;
    Statement found(m_database, "SELECT function, columns FROM sys_filter WHERE object = ? AND active ORDER BY rowid");
    found.bind(1, table.id);
    while (found.step()) filters.push_back({found.text(0), splitNames(found.text(1))});
    return filters;
}

// Resolves a name in order: temporary tables, then user tables, then system tables. A temporary
// name that is not found gives null and never falls through to the stored tables.
std::shared_ptr<const Table> Catalogue::table(const Name& name) {
    if (name.temporary()) {
        // Searching from the back lets a later entry hide an earlier one of the same name.
        for (auto it = m_temporary.rbegin(); it != m_temporary.rend(); ++it)
            if (equalsNoCase((*it)->name, name.object)) return *it;
        return nullptr;
    }
    // These two names are also looked up among the temporary tables although they are not
    // temporary names. Without a match there they are treated like any other table name.
    if (!m_temporary.empty() && (equalsNoCase(name.object, "inserted") || equalsNoCase(name.object, "deleted")))
        for (auto it = m_temporary.rbegin(); it != m_temporary.rend(); ++it)
            if (equalsNoCase((*it)->name, name.object)) return *it;
    const std::string key = lower(name.object);
    if (const auto it = m_tables.find(key); it != m_tables.end() && (!it->second || !it->second->system)) return it->second;
    if (std::shared_ptr<Table> found = load(name.object)) return found;
    return systemTable(name);
}

// Returns an empty string when no object has the name, which newObject uses as its test for a free
// name.
std::string Catalogue::kindOf(const std::string& name) {
    Statement object(m_database, "SELECT kind FROM sys_object WHERE name = ?");
    object.bind(1, name);
    return object.step() ? object.text(0) : std::string();
}

// An object stored in the database takes precedence over a built-in system procedure of the same
// name. A name that matches neither is cached as null, so it stays unknown until forget is called,
// even if such an object is created meanwhile.
std::shared_ptr<const Module> Catalogue::module(const std::string& name) {
    const std::string key = lower(name);
    if (const auto it = m_modules.find(key); it != m_modules.end()) return it->second;
    Statement object(m_database, "SELECT text, flags FROM sys_object WHERE name = ? AND kind <> 'U'");
    object.bind(1, name);
    std::shared_ptr<Module> module;
    if (object.step()) {
        const std::int64_t flags = object.integer(1);
        // Bit 2 feeds the first option and bit 1 the second, so flags 1 gives {false, true} and
        // flags 2 gives {true, false}.
        module = parseModule(object.text(0), {(flags & 2) != 0, (flags & 1) != 0});
    } else if (const std::string text = systemProcedureText(name); !text.empty()) {
        module = parseModule(text, {});
    }
    if (module) {
        for (std::size_t i = 0; i < module->parameters.size(); ++i) {
            ModuleParameter& parameter = module->parameters[i];
            resolveDeclared(parameter.type, parameter.typeName);
            // Parameters take the first slots of the program's variables in the same order, so the
            // resolved type has to be copied to the variable with the same index.
            module->program->variables[i].type = parameter.type;
        }
        resolveDeclared(module->returns, module->returnsTypeName);
        if (module->program) module->program->returns = module->returns;
    }
    m_modules.emplace(key, module);
    return module;
}

// Unknown names are cached as null too, so a type added to sys_type after a failed lookup is found
// only once forget has run.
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

// An empty type name means a built-in type and leaves it unchanged. Otherwise the whole type is
// replaced, including any length it had.
void Catalogue::resolve(DataType& type, const std::string& typeName) {
    if (typeName.empty()) return;
    const std::shared_ptr<const UserType> known = this->type(typeName);
    if (!known) throw failure(2715, "Column, parameter, or variable: Cannot find data type " + typeName + ".");
    type = known->type;
}

void Catalogue::resolveDeclared(DataType& type, const std::string& typeName) {
    resolve(type, typeName);
    // A text or binary type declared without a length gets length 1. This must follow resolve,
    // which may bring in a type with a length of its own.
    if ((type.isText() || type.isBinary()) && type.length == 0) type.length = 1;
}

// Names are unique across all kinds, so a procedure cannot share a table's name. Checking first
// reports error 2714 instead of a failure of the UNIQUE constraint.
std::int64_t Catalogue::newObject(const std::string& name, const std::string& kind, std::int64_t parent, const std::string& text,
                                  int flags) {
    if (!kindOf(name).empty()) throw failure(2714, "There is already an object named '" + name + "' in the database.", 6);
    Statement insert(m_database, "INSERT INTO sys_object(name, kind, parent, text, flags) VALUES(?, ?, ?, ?, ?)");
    insert.bind(1, name).bind(2, kind).bind(3, parent).bind(4, text).bind(5, flags).step();
    // The id column is an INTEGER PRIMARY KEY and so is the rowid. The value must be read before
    // another insert on this connection changes it.
    return sqlite3_last_insert_rowid(m_database);
}

// Replaces all column and key rows of a table whose id is already set. The sys_object row,
// triggers, filters and full-text entry are not written here.
void Catalogue::save(const Table& table) {
    // The old rows must go first, since the new ones reuse the same (object, position) primary
    // keys.
    for (const char* sql : {"DELETE FROM sys_column WHERE object = ?", "DELETE FROM sys_key WHERE object = ?"})
        Statement(m_database, sql).bind(1, table.id).step();
    Statement insertColumn(m_database, "INSERT INTO sys_column VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
    int position = 0;
    // Positions are numbered afresh from 1, so removing the second of three columns leaves 1 and
    // 2. Their order is what load sorts by, and so decides each column's index.
    for (const TableColumn& column : table.columns) {
        insertColumn.bind(1, table.id).bind(2, ++position).bind(3, column.name).bind(4, packType(column.type));
        insertColumn.bind(5, column.type.userType).bind(6, column.nullable).bind(7, column.identity);
        insertColumn.bind(8, column.seed).bind(9, column.increment).bind(10, column.defaultText);
        insertColumn.bind(11, column.defaultName).bind(12, column.computedText).bind(13, column.mask).step();
    }
    Statement insertKey(m_database, "INSERT INTO sys_key VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)");
    // Keys have their own numbering, separate from the columns.
    position = 0;
    for (const Key& key : table.keys) {
        insertKey.bind(1, table.id).bind(2, ++position).bind(3, key.name).bind(4, static_cast<int>(key.kind));
        insertKey.bind(5, joinedNames(key.columns)).bind(6, key.target).bind(7, joinedNames(key.targetColumns));
        insertKey.bind(8, key.onDelete).bind(9, key.onUpdate).bind(10, key.text).bind(11, key.disabled).step();
    }
}

} // namespace engine
