/*
 * Drops indexes, tables, types and modules, stores module definitions with their parameters or
 * view columns, and answers questions about the foreign keys between tables. The sys_ tables in
 * m_database are the shared state: rows there are tied together by object id, while keys refer to
 * their target table by name. Changes to stored objects are followed by forget(), and tables are
 * changed through a copy because the catalogue hands them out as const.
 */
#include "engine/catalogue/catalogue.h"
#include "engine/definitions/table_definitions.h"
#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/translator/full_text.h"
#include "engine/values/type_rules.h"

#include <unordered_set>

namespace engine {
namespace {

Error missing(const std::string& verb, const std::string& kind, const std::string& name) {
    return failure(
        3701, "Cannot " + verb + " the " + lower(kind) + " '" + name + "', because it does not exist or you do not have permission.", 5);
}

} // namespace

// The schema part of the name holds the table, so Orders.IX_Date means index IX_Date on Orders.
// Only plain and unique indexes match; the name of a primary key or constraint ends in the same
// error as an unknown one, or in silence with ifExists.
void Catalogue::dropIndex(const Name& index, bool ifExists) {
    Name owner;
    owner.object = index.schema;
    const std::shared_ptr<const Table> old = owner.empty() ? nullptr : table(owner);
    if (old && !old->system) {
        auto copy = std::make_shared<Table>(*old);
        for (auto key = copy->keys.begin(); key != copy->keys.end(); ++key)
            if (equalsNoCase(key->name, index.object) && (key->kind == Key::Kind::Index || key->kind == Key::Kind::UniqueIndex)) {
                // The SQLite index goes first because key points into copy->keys and is invalid
                // after the erase, which is also why the loop must be left by returning.
                engine::dropIndex(m_database, *copy, *key);
                copy->keys.erase(key);
                // A foreign key may have relied on the dropped index, since createIndex removes a
                // reference's own index when a new one starts with the same column.
                createReferenceIndexes(m_database, *copy);
                save(*copy);
                forget();
                return;
            }
    }
    if (!ifExists) throw missing("drop", "index", index.schema + "." + index.object);
}

// Keys of the table that point to itself do not count, so a self-referencing table can still be
// dropped.
bool Catalogue::isReferenced(const Table& table) {
    Statement users(m_database, "SELECT 1 FROM sys_key WHERE kind = ? AND target = ? COLLATE NOCASE AND object <> ?");
    return users.bind(1, static_cast<int>(Key::Kind::Foreign)).bind(2, table.name).bind(3, table.id).step();
}

// Follows ON UPDATE CASCADE from the table to its dependants and tells whether a SET action hangs
// on any table reached. If B cascades from A and C has SET NULL towards B, the walk from A
// collects A and B, and C's key makes the answer true. UNION drops repeated names, which ends the
// walk when keys form a circle.
bool Catalogue::isForgotten(const Table& table) {
    Statement users(m_database, "WITH RECURSIVE followed(name) AS (VALUES(?) UNION SELECT o.name FROM followed f JOIN sys_key k ON "
                                "k.target = f.name COLLATE NOCASE AND k.on_update = 'CASCADE' JOIN sys_object o ON o.id = k.object) "
                                "SELECT 1 FROM followed f JOIN sys_key k ON k.target = f.name COLLATE NOCASE AND k.on_update LIKE 'SET %'");
    return users.bind(1, table.name).step();
}

// Tells whether a new deleting key from table to parent would give a second path or a circle. The
// set starts with the table itself and collects all tables above it whose deletes reach it. With C
// already below A, and B below A, a new key from C to B finds B, then A again, and returns true. A
// key to the table itself is found at once.
bool Catalogue::isReachedTwice(const Table& table, const std::string& parent) {
    std::unordered_set<std::string> causes{table.name};
    const auto add = [&](const std::string& name) {
        Statement above(m_database,
                        "WITH RECURSIVE above(name) AS (VALUES(?1) UNION SELECT k.target FROM above a JOIN sys_object o USING (name) "
                        "JOIN sys_key k ON k.object = o.id AND k.on_delete <> '') SELECT name FROM above");
        above.bind(1, name);
        // The insert stands before the || so that it runs for each row, even after a repeat was
        // seen.
        bool known = false;
        while (above.step()) known = !causes.insert(above.text(0)).second || known;
        return known;
    };
    // These calls only fill the set; their results are dropped, and the answer comes from the new
    // parent alone.
    for (const Key& key : table.keys)
        if (!key.onDelete.empty()) add(key.target);
    return add(parent);
}

// Tables and types have their own branches; what remains is a module, and a kind other than
// PROCEDURE, VIEW or FUNCTION is taken as a trigger.
void Catalogue::drop(const std::string& kind, const Name& name, bool ifExists) {
    if (kind == "TABLE") {
        const std::shared_ptr<const Table> old = table(name);
        if (!old || old->system) {
            if (ifExists) return;
            throw missing("drop", kind, name.object);
        }
        // Temporary tables leave here, before the reference check and the sys_ deletes.
        if (old->temporary) {
            dropTemporary(old);
            return;
        }
        if (isReferenced(*old))
            throw failure(3726, "Could not drop object '" + name.object + "' because it is referenced by a FOREIGN KEY constraint.");
        execute(m_database, "DROP TABLE " + old->sqlName);
        // SQLite drops the triggers together with their table, but the full-text table is separate
        // and has to be removed by name.
        if (!old->fullText.empty()) execute(m_database, "DROP TABLE IF EXISTS main." + wordsOf(old->name));
        // The last statement also deletes objects whose parent is this table, which is how its
        // triggers go with it.
        for (const char* sql : {"DELETE FROM sys_column WHERE object = ?", "DELETE FROM sys_key WHERE object = ?",
                                "DELETE FROM sys_fulltext WHERE object = ?", "DELETE FROM sys_filter WHERE object = ?",
                                "DELETE FROM sys_object WHERE ?1 IN (id, parent)"})
            Statement(m_database, sql).bind(1, old->id).step();
        forget();
        return;
    }
    if (kind == "TYPE") {
        if (type(name.object)) {
            Statement(m_database, "DELETE FROM sys_type WHERE name = ?").bind(1, name.object).step();
            forget();
        } else if (!ifExists) {
            throw missing("drop", kind, name.object);
        }
        return;
    }
    const std::string found = kindOf(name.object);
    const bool fits = kind == "PROCEDURE"  ? found == "P"
                      : kind == "VIEW"     ? found == "V"
                      : kind == "FUNCTION" ? found == "FN" || found == "IF"
                                           : found == "TR";
    // A name that exists with another kind counts as missing, so DROP VIEW cannot remove a
    // procedure.
    if (!fits) {
        if (ifExists) return;
        throw missing("drop", kind, name.object);
    }
    // The columns must go first, since their object id is looked up in the sys_object row that the
    // next statement deletes.
    Statement(m_database, "DELETE FROM sys_column WHERE object = (SELECT id FROM sys_object WHERE name = ?)").bind(1, name.object).step();
    Statement(m_database, "DELETE FROM sys_object WHERE name = ?").bind(1, name.object).step();
    forget();
}

// With flag set, an existing module of the same kind is overwritten in place; otherwise a new
// object is made, unless target is 1, which demands that the module exists.
void Catalogue::createModule(const Step& definition, bool ansiNulls, bool quotedIdentifier) {
    const std::string kind = definition.word == "PROCEDURE" ? "P"
                             : definition.word == "VIEW"    ? "V"
                             : definition.word == "TRIGGER" ? "TR"
                                                            : "FN";
    std::string text = definition.text;
    // Bit 1 holds ansiNulls and bit 2 quotedIdentifier, so both together give 3.
    const int flags = (ansiNulls ? 1 : 0) | (quotedIdentifier ? 2 : 0);
    std::int64_t parent = 0;
    if (kind == "TR") {
        const std::shared_ptr<const Table> owner = table(definition.names.at(0));
        if (!owner || owner->system)
            throw failure(8197, "The object '" + definition.names.at(0).object + "' does not exist or is invalid for this operation.");
        parent = owner->id;
    }
    const std::string existing = kindOf(definition.name.object);
    if (definition.flag && !existing.empty()) {
        if (existing != kind)
            throw failure(2010, "Cannot perform alter on '" + definition.name.object + "' because it is an incompatible object type.");
        // An update keeps the object's id, so rows tied to that id stay attached.
        Statement(m_database, "UPDATE sys_object SET text = ?, flags = ?, parent = ? WHERE name = ?")
            .bind(1, text)
            .bind(2, flags)
            .bind(3, parent)
            .bind(4, definition.name.object)
            .step();
    } else {
        if (definition.target == 1) throw failure(208, "Invalid object name '" + definition.name.object + "'.", 6);
        newObject(definition.name.object, kind, parent, text, flags);
    }
    forget();
    // The parameters come from the module looked up again after forget(), not from the step. Views
    // and triggers have none to save.
    if (kind == "P" || kind == "FN") saveParameters(*module(definition.name.object));
}

// The object, without the columns that were listed for it.
static std::int64_t withoutColumns(sqlite3* database, const std::string& name) {
    Statement object(database, "SELECT id FROM sys_object WHERE name = ?");
    object.bind(1, name).step();
    // The object must be stored already, as this id serves both the delete and the rows the caller
    // inserts next.
    const std::int64_t id = object.integer(0);
    Statement(database, "DELETE FROM sys_column WHERE object = ?").bind(1, id).step();
    return id;
}

// Parameters are listed among the columns, as SYSCOLUMNS has them: increment says whether it gives a value back, seed
// whether it may be left out.
void Catalogue::saveParameters(const Module& module) {
    const std::int64_t id = withoutColumns(m_database, module.name.object);
    Statement insert(m_database, "INSERT INTO sys_column VALUES(?, ?, ?, ?, ?, 1, 0, ?, ?, '', '', '', '')");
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

void Catalogue::saveColumns(const std::string& view, const std::vector<Column>& columns) {
    const std::int64_t id = withoutColumns(m_database, view);
    Statement insert(m_database, "INSERT INTO sys_column VALUES(?, ?, ?, ?, ?, ?, 0, 1, 1, '', '', '', '')");
    int position = 0;
    // A column of unknown type is listed as INT, so that each row carries a usable type.
    for (const Column& column : columns)
        insert.bind(1, id)
            .bind(2, ++position)
            .bind(3, column.name)
            .bind(4, packType(column.type.type == Type::Unknown ? DataType{Type::Int} : column.type))
            .bind(5, column.type.userType)
            .bind(6, column.nullable)
            .step();
}

// The type arrives as a single column definition and goes through columnOf like a table column.
// The nullability saved here is what columnOf later gives to columns of this type that state none
// themselves.
void Catalogue::createType(const Step& definition) {
    if (type(definition.name.object))
        throw failure(219, "The type '" + definition.name.object + "' already exists, or you do not have permission to create it.");
    const TableColumn column = columnOf(definition.definitions.at(0), *this);
    Statement(m_database, "INSERT INTO sys_type VALUES(?, ?, ?)")
        .bind(1, definition.name.object)
        .bind(2, packType(column.type))
        .bind(3, column.nullable)
        .step();
    forget();
}

} // namespace engine
