/*
 * Creates and drops the session's temporary tables and, after a rollback, brings SQLite's temp
 * schema and the list m_temporary back in step. m_version moves on when a table leaves the list.
 */
#include "engine/errors.h"
#include "engine/sqlite_statement.h"
#include "engine/table_texts.h"

#include <sqlite3.h>

#include <algorithm>
#include <unordered_set>

namespace engine {

std::shared_ptr<const Table> Catalogue::addTemporary(const Step& definition) {
    std::shared_ptr<Table> table = define(definition);
    // A name that is free again is used again, so that translations of the same procedure stay good.
    std::string name = table->name;
    const auto used = [&](const std::string& candidate) {
        return std::any_of(m_temporary.begin(), m_temporary.end(),
                           [&](const auto& other) { return other->sqlName == "temp." + quotedName(candidate); });
    };
    // With #t in use the next table gets #t.2, then #t.3; a number freed by a dropped table is
    // taken first.
    for (int number = 2; used(name); ++number) name = table->name + "." + std::to_string(number);
    table->sqlName = "temp." + quotedName(name);
    execute(m_database, tableText(*table, table->sqlName, *this));
    // SQLite hands out seq + 1, so a seed of 100 is stored as 99. A seed of 1 is where SQLite
    // starts anyway.
    if (table->identity >= 0 && table->columns[table->identity].seed != 1)
        Statement(m_database, "INSERT INTO temp.sqlite_sequence(name, seq) VALUES(?, ?)")
            .bind(1, name)
            .bind(2, table->columns[table->identity].seed - 1)
            .step();
    createIndexes(*table);
    addTemporary(table);
    return table;
}

void Catalogue::dropTemporary(const std::shared_ptr<const Table>& table) {
    const auto it = std::find(m_temporary.begin(), m_temporary.end(), table);
    if (it == m_temporary.end()) return;
    // System tables only leave the list; nothing is dropped in SQLite.
    if (!table->system) execute(m_database, "DROP TABLE IF EXISTS " + table->sqlName);
    m_temporary.erase(it);
    ++m_version;
}

// Drops from the newest back until first tables remain. The copied pointer keeps each table alive
// while its own entry is erased.
void Catalogue::dropTemporaryFrom(std::size_t first) {
    while (m_temporary.size() > first) dropTemporary(std::shared_ptr<const Table>(m_temporary.back()));
}

void Catalogue::afterRollback(bool definitions) {
    if (definitions) forget();
    // Tables of the session made since are gone, and dropped ones are back.
    std::unordered_set<std::string> present;
    Statement names(m_database,
                    "SELECT name FROM temp.sqlite_schema WHERE type = 'table' AND substr(name, 1, 1) IN ('#', '@')");
    while (names.step()) present.insert("temp." + quotedName(names.text(0)));
    // Erasing each match from present leaves there just the tables that SQLite has but the list
    // doesn't; these are dropped below.
    std::erase_if(m_temporary, [&](const std::shared_ptr<const Table>& table) {
        const bool gone = !table->system && present.erase(table->sqlName) == 0;
        m_version += gone;
        return gone;
    });
    for (const std::string& dropped : present) execute(m_database, "DROP TABLE " + dropped);
}

} // namespace engine
