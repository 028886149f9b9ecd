/*
 * Builds or removes the full-text index of a table: an FTS5 table that reads its content from the
 * indexed table, and three triggers that pass on later changes. Creation checks the key and the
 * columns first, then runs one script and records the index in sys_fulltext. Either path ends in
 * forget(), after the catalogue rows have changed.
 */
#include "engine/catalogue/catalogue.h"
#include "engine/errors.h"
#include "engine/translator/full_text.h"

namespace engine {

void Catalogue::fullText(const Step& change) {
    const std::shared_ptr<const Table> table = this->table(change.name);
    if (!table || table->system || table->temporary)
        throw failure(1088,
                      "Cannot find the object \"" + change.name.object + "\" because it does not exist or you do not have permissions.");
    const std::string words = wordsOf(table->name);
    const auto trigger = [&](const char* event) { return "main." + quotedName(table->name + ".words." + event); };
    if (change.word == "DROP") {
        // The IF EXISTS forms let a table without an index pass through here without an error.
        for (const char* event : {"insert", "update", "delete"}) execute(m_database, "DROP TRIGGER IF EXISTS " + trigger(event));
        execute(m_database, "DROP TABLE IF EXISTS main." + words);
        Statement(m_database, "DELETE FROM sys_fulltext WHERE object = ?").bind(1, table->id).step();
        forget();
        return;
    }
    if (!table->fullText.empty())
        throw failure(7652, "A full-text index for table or indexed view '" + table->name + "' has already been created.");
    std::string key, columns, old, fresh, list;
    // The key must be an index over exactly one column; a matching name over two columns leaves
    // key empty and fails below.
    for (const Key& candidate : table->keys)
        if (equalsNoCase(candidate.name, change.text) && candidate.columns.size() == 1) key = candidate.columns[0];
    if (key.empty()) throw failure(7653, "'" + change.text + "' is not a valid index to enforce a full-text search key.");
    for (const std::string& name : change.columns) {
        const int at = table->find(name);
        if (at < 0) throw failure(207, "Invalid column name '" + name + "'.");
        const std::string column = quotedName(table->columns[at].name);
        columns += (columns.empty() ? "" : ", ") + column;
        old += ", old." + column;
        fresh += ", new." + column;
        // Every name is followed by the separator, the last one too: Title and Body give
        // Title\x1fBody\x1f.
        list += table->columns[at].name + '\x1f';
    }
    const std::string add = "INSERT INTO " + words + "(rowid, " + columns + ") VALUES(new._rowid_" + fresh + "); ";
    // FTS5 keeps no copy of the content, so its delete command must be handed the old values to
    // find the words to remove.
    const std::string remove =
        "INSERT INTO " + words + "(" + words + ", rowid, " + columns + ") VALUES('delete', old._rowid_" + old + "); ";
    const std::string on = " ON " + quotedName(table->name) + " BEGIN ";
    // The update trigger removes before it adds, and the closing rebuild indexes the rows already
    // in the table.
    execute(m_database, "CREATE VIRTUAL TABLE main." + words + " USING fts5(" + columns + ", content=" + quotedText(table->name) +
                            ", tokenize='words remove_diacritics 2'); " + "CREATE TRIGGER " + trigger("insert") + " AFTER INSERT" + on +
                            add + "END; CREATE TRIGGER " + trigger("delete") + " AFTER DELETE" + on + remove + "END; CREATE TRIGGER " +
                            trigger("update") + " AFTER UPDATE OF " + columns + on + remove + add + "END; INSERT INTO main." + words + "(" +
                            words + ") VALUES('rebuild')");
    Statement(m_database, "INSERT INTO sys_fulltext VALUES(?, ?, ?)").bind(1, table->id).bind(2, list).bind(3, key).step();
    forget();
}

} // namespace engine
