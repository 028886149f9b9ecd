#include "engine/definitions/table_texts.h"
#include "engine/errors.h"

#include <sqlite3.h>

#include <algorithm>
#include <unordered_set>

// Tables of the session: #name and @name. SQLite reads its whole schema again when a table is made or dropped, and
// drops none while a query runs, so that an empty one waits for the next that is defined alike.

namespace engine {

static bool does(sqlite3* database, const char* what, const Table& table) {
    return sqlite3_exec(database, (what + table.sqlName).c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
}

std::shared_ptr<const Table> Catalogue::addTemporary(const Step& definition, int scope) {
    std::shared_ptr<Table> table = define(definition);
    table->scope = scope;
    table->shape = tableText(*table, quotedName(table->name), *this);
    for (const Key& key : table->keys) // CHECKs stand in the table's text
        for (const std::string& column : key.columns) table->shape += std::to_string(static_cast<int>(key.kind)) + key.name + "." + column;
    const auto free = std::ranges::find_if(m_free, [&](const std::shared_ptr<const Table>& t) { return t->shape == table->shape; });
    if (free != m_free.end()) {
        table->sqlName = (*free)->sqlName;
        m_free.erase(free);
    } else {
        std::string name;
        const auto isTaken = [&](const std::shared_ptr<const Table>& other) { return other->sqlName == table->sqlName; };
        int number = 1;
        do {
            name = table->name + (number > 1 ? "." + std::to_string(number) : "");
            table->sqlName = "temp." + quotedName(name);
            ++number;
        } while (std::ranges::any_of(m_temporary, isTaken) || std::ranges::any_of(m_free, isTaken));
        // Which nobody has needed for the longest time go with the same change of the schema.
        while (m_free.size() > 100 && does(m_database, "DROP TABLE ", *m_free.front())) m_free.erase(m_free.begin());
        execute(m_database, tableText(*table, table->sqlName, *this));
        createIndexes(*table);
    }
    restartIdentity(m_database, *table);
    addTemporary(table);
    return table;
}

void Catalogue::release(const std::shared_ptr<const Table>& table) {
    if (table->system) return;
    if (table->shape.empty() && does(m_database, "DROP TABLE ", *table)) return; // changed since it was made
    m_free.push_back(table);
    if (!table->shape.empty() && does(m_database, "DELETE FROM ", *table)) return;
    const auto unusable = std::make_shared<Table>(*table);
    unusable->shape.clear();
    m_free.back() = unusable;
}

void Catalogue::dropTemporary(const std::shared_ptr<const Table>& table) {
    // From the end: a trigger that changes its own table sees the same images one level deeper.
    const auto it = std::find(m_temporary.rbegin(), m_temporary.rend(), table);
    if (it == m_temporary.rend()) return;
    const std::shared_ptr<const Table> dropped = *it;
    m_temporary.erase(std::next(it).base());
    ++m_version;
    release(dropped);
}

void Catalogue::endScope(int scope) {
    for (std::size_t i = m_temporary.size(); i-- > 0;)
        if (m_temporary[i]->scope == scope) dropTemporary(m_temporary[i]);
}

// SQLite ends a query that has still to open a table when another is made meanwhile. So they are made now, and wait.
void Catalogue::makeReady(const Module& function) {
    if (!function.program) return;
    for (const Step& step : function.program->steps)
        if (step.kind == Step::Kind::CreateTable) addTemporary(step, -1);
    endScope(-1);
}

// SQLite has undone what happened since `before` was noted: #tables made since are gone and dropped ones are back.
// Variables stay, as do the tables that a trigger sees.
void Catalogue::afterRollback(bool definitions, const Temporaries* before) {
    if (definitions) forget();
    ++m_version;
    const auto stays = [](const std::shared_ptr<const Table>& table) { return table->system || table->isVariable(); };
    const auto has = [](const Temporaries& tables, const std::shared_ptr<const Table>& table) {
        return std::ranges::find(tables, table) != tables.end();
    };
    if (before) {
        Temporaries now;
        for (const auto& table : *before)
            if (!stays(table) || has(m_temporary, table)) now.push_back(table);
        for (const auto& table : m_temporary)
            if (stays(table) && !has(now, table)) now.push_back(table);
        m_temporary = std::move(now);
    }
    std::unordered_set<std::string> present;
    Statement names(m_database, "SELECT name FROM temp.sqlite_schema WHERE type = 'table' AND substr(name, 1, 1) IN ('#', '@')");
    while (names.step()) present.insert("temp." + quotedName(names.text(0)));
    std::erase_if(m_temporary, [&](const std::shared_ptr<const Table>& table) {
        return !table->system && present.erase(table->sqlName) == 0 && !table->isVariable();
    });
    std::erase_if(m_free, [&](const std::shared_ptr<const Table>& table) {
        const bool usable = present.erase(table->sqlName) > 0 && !table->shape.empty();
        if (usable) execute(m_database, "DELETE FROM " + table->sqlName);
        return !usable;
    });
    for (const std::string& unknown : present) sqlite3_exec(m_database, ("DROP TABLE " + unknown).c_str(), nullptr, nullptr, nullptr);
}

} // namespace engine
