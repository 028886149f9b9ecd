/*
 * Turns the connection's last SQLite error into an Error with SQL Server's number and wording.
 * errorOf sorts by the extended code and finds the column or key in SQLite's message. Foreign keys
 * take a longer way: foreignKeyError gathers the candidates with referencesAround and, unless
 * there is exactly one, lets brokenOne repeat the statement inside a savepoint. errorOf must run
 * before anything else uses the connection, since later calls replace the code and message it
 * reads.
 */
#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/session/session.h"

#include <sqlite3.h>

#include <algorithm>
#include <optional>

// What SQLite says when a constraint is broken, told as SQL Server tells it.

namespace engine {
namespace {

struct Reference {
    // Of a key with several columns only the first is kept. parentColumn stays empty for keys
    // found from the parent's side, where the message names the child's column instead.
    std::string name, child, column, parent, parentColumn;
    bool followsDelete = false; // so it never stands in the way of one
};

std::vector<Reference> referencesAround(ServerSession& session, const Table& table, bool ofChild, bool ofParent) {
    std::vector<Reference> result;
    for (const Key& key : table.keys)
        if (ofChild && key.kind == Key::Kind::Foreign)
            result.push_back({key.name, table.name, key.columns.at(0), key.target, key.targetColumns.at(0)});
    Statement users(session.db, "SELECT k.name, o.name, k.columns, k.on_delete <> '' FROM sys_key k JOIN sys_object o ON o.id = k.object "
                                "WHERE k.kind = ? AND k.target = ? COLLATE NOCASE");
    users.bind(1, static_cast<int>(Key::Kind::Foreign)).bind(2, table.name);
    // ofParent is tested first, so the query doesn't run when it isn't wanted. Column names are
    // joined by \x1f: "a\x1fb" gives "a", and a single name is taken whole.
    while (ofParent && users.step())
        result.push_back(
            {users.text(0), users.text(1), users.text(2).substr(0, users.text(2).find('\x1f')), table.name, {}, users.integer(3) != 0});
    return result;
}

// SQLite does not say which foreign key it was. The statement runs once more without their check, the rows that hang
// in the air are looked up, and all is undone.
std::optional<Reference> brokenOne(ServerSession& session, const Compiled& compiled, const std::vector<Reference>& all, bool byDelete) {
    if (!compiled.statement) return std::nullopt;
    // A reset keeps the bound parameters, so the second run uses the same values.
    sqlite3_reset(compiled.statement);
    // Deferred, a broken key no longer stops the statement, so its rows stay in place long enough
    // to be found.
    execute(session.db, "SAVEPOINT broken; PRAGMA defer_foreign_keys = ON");
    while (sqlite3_step(compiled.statement) == SQLITE_ROW) {
    }
    sqlite3_reset(compiled.statement);
    std::optional<Reference> result;
    std::string last;
    for (const Reference& reference : all) {
        // One check covers all keys of a child, so neighbouring references of the same child are
        // checked once.
        if (result || reference.child == last || (byDelete && reference.followsDelete)) continue;
        last = reference.child;
        // The check gives only the number of the key; the list turns it into a first column and a
        // parent, the pair by which the candidates are compared.
        Statement broken(session.db, "SELECT l.\"from\", c.parent FROM pragma_foreign_key_check(?1) c JOIN "
                                     "pragma_foreign_key_list(?1) l ON l.id = c.fkid AND l.seq = 0 LIMIT 1");
        if (!broken.bind(1, reference.child).step()) continue;
        for (const Reference& candidate : all)
            if (!result && candidate.child == reference.child && equalsNoCase(candidate.column, broken.text(0)) &&
                equalsNoCase(candidate.parent, broken.text(1)))
                result = candidate;
    }
    // ROLLBACK TO leaves the savepoint open, hence the RELEASE. Deferring ends last, when no row
    // hangs any more.
    execute(session.db, "ROLLBACK TO broken; RELEASE broken; PRAGMA defer_foreign_keys = OFF");
    return result;
}

} // namespace

Error ServerSession::foreignKeyError(const Compiled& compiled, const std::string& verb) {
    const Table& table = *compiled.target;
    // A DELETE can't break the table's own keys, and an INSERT can't break those that point at it;
    // an UPDATE can do both.
    const std::vector<Reference> all = referencesAround(*this, table, verb != "DELETE", verb != "INSERT");
    std::optional<Reference> broken;
    if (all.size() == 1)
        broken = all[0];
    else
        broken = brokenOne(*this, compiled, all, verb == "DELETE");
    const std::string start = "The " + verb + " statement conflicted with ";
    if (!broken) return failure(547, start + "a FOREIGN KEY constraint around the table \"dbo." + table.name + "\".");
    // The message names the other side. An INSERT into orders with an unknown customer reports
    // FOREIGN KEY and the table customers; a DELETE from customers reports REFERENCE and the table
    // orders.
    const bool isChild = broken->child == table.name && verb != "DELETE";
    return failure(547, start + "the " + (isChild ? "FOREIGN KEY" : "REFERENCE") + " constraint \"" + broken->name +
                            "\". The conflict occurred in database \"" + facts.database + "\", table \"dbo." +
                            (isChild ? broken->parent : broken->child) + "\", column '" +
                            (isChild ? broken->parentColumn : broken->column) + "'.");
}

Error ServerSession::errorOf(const Compiled* compiled, const char* verb) {
    const int code = sqlite3_extended_errcode(db);
    // Copied, because SQLite may overwrite its own text at the next call.
    const std::string text = sqlite3_errmsg(db);
    if (text == "integer overflow") return failure(8115, "Arithmetic overflow error converting expression to data type bigint.");
    if ((code & 0xff) == SQLITE_INTERRUPT) return stopped();
    if ((code & 0xff) != SQLITE_CONSTRAINT || !compiled || !compiled->target) return sqliteError(db);
    const Table& table = *compiled->target;
    // What follows the colon: "UNIQUE constraint failed: t.a, t.b" gives "t.a, t.b".
    const std::string subject = text.substr(std::min(text.find(": ") + 2, text.size()));
    const std::string where = "The conflict occurred in database \"" + facts.database + "\", table \"dbo.";
    const std::string statement = std::string("The ") + verb + " statement conflicted with the ";
    if (code == SQLITE_CONSTRAINT_NOTNULL)
        return failure(515,
                       "Cannot insert the value NULL into column '" + subject.substr(subject.rfind('.') + 1) + "', table '" +
                           facts.database + ".dbo." + table.name + "'; column does not allow nulls. " + verb + " fails.",
                       2);
    if (code == SQLITE_CONSTRAINT_CHECK)
        return failure(547, statement + "CHECK constraint \"" + subject + "\". " + where + table.name + "\".");
    if (code == SQLITE_CONSTRAINT_FOREIGNKEY) return foreignKeyError(*compiled, verb);
    for (const Key& key : table.keys) {
        std::string columns;
        for (const std::string& column : key.columns) columns += (columns.empty() ? "" : ", ") + physicalName(table) + "." + column;
        // SQLite lists the columns of a plain key, but gives only the index name when the index is
        // on an expression; the first test recognises the key by that name.
        const bool hit = subject.find("." + key.name + ".null'") != std::string::npos || equalsNoCase(columns, subject);
        // An ordinary index may have the same columns as a unique one, but can't cause a
        // duplicate.
        if (!hit || key.kind == Key::Kind::Foreign || key.kind == Key::Kind::Check || key.kind == Key::Kind::Index) continue;
        if (key.kind == Key::Kind::UniqueIndex)
            return failure(2601,
                           "Cannot insert duplicate key row in object 'dbo." + table.name + "' with unique index '" + key.name + "'.");
        return failure(2627, std::string("Violation of ") + (key.kind == Key::Kind::Primary ? "PRIMARY KEY" : "UNIQUE KEY") +
                                 " constraint '" + key.name + "'. Cannot insert duplicate key in object 'dbo." + table.name + "'.");
    }
    // No key matched, so the error goes out without a constraint name.
    return failure(2627, "Violation of UNIQUE KEY constraint. Cannot insert duplicate key in object 'dbo." + table.name + "'.");
}

} // namespace engine
