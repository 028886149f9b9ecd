/*
 * Copies the rows of the session's table variables into memory on construction and writes them
 * back in restore. The object has to be built before the rollback, because the constructor reads
 * the live tables. On the way back the rows pass through the session's kept map, under a number
 * that the INSERT names.
 */
#include "engine/session/variable_tables.h"

#include "engine/definitions/table_texts.h"
#include "engine/session/session.h"

#include <sqlite3.h>

namespace engine {

VariableTables::VariableTables(ServerSession& session) : m_session(session) {
    for (const std::shared_ptr<const Table>& table : session.catalogue->temporaries()) {
        if (table->system || !table->isVariable()) continue;
        std::string columns;
        // Computed columns are left out here and so from the INSERT in restore; count is the width
        // of a kept row.
        std::size_t count = 0;
        for (const TableColumn& column : table->columns)
            if (!column.computed) columns += (count++ ? ", " : "") + quotedName(column.name);
        auto rows = std::make_shared<RowSet>(count);
        sqlite3_stmt* reading = nullptr;
        const std::string sql = "SELECT " + columns + " FROM " + table->sqlName;
        if (sqlite3_prepare_v2(session.db, sql.c_str(), -1, &reading, nullptr) == SQLITE_OK)
            while (sqlite3_step(reading) == SQLITE_ROW)
                for (std::size_t i = 0; i < count; ++i) rows->add(sqlite3_column_value(reading, static_cast<int>(i)), false);
        sqlite3_finalize(reading);
        m_kept.push_back({table, std::move(columns), std::move(rows)});
    }
}

void VariableTables::restore() {
    for (const Kept& kept : m_kept) {
        Statement known(m_session.db, "SELECT 1 FROM temp.sqlite_schema WHERE name = ?");
        const bool isThere = known.bind(1, physicalName(*kept.table)).step();
        // Ends the read of the schema before the table is changed.
        known.reset();
        if (isThere) {
            execute(m_session.db, "DELETE FROM " + kept.table->sqlName);
        } else {
            // A table declared inside the undone transaction is gone from SQLite, so it is built
            // again with its indexes.
            execute(m_session.db, tableText(*kept.table, kept.table->sqlName, *m_session.catalogue));
            for (const Key& key : kept.table->keys) createIndex(m_session.db, *kept.table, key);
        }
        const int number = ++m_session.keptNumber;
        m_session.kept.emplace(number, kept.rows);
        std::string numbers;
        // Two columns give "c1, c2", matching the order of kept.columns.
        for (std::size_t i = 1; i <= kept.rows->columns(); ++i) numbers += (i > 1 ? ", c" : "c") + std::to_string(i);
        execute(m_session.db, "INSERT INTO " + kept.table->sqlName + "(" + kept.columns + ") SELECT " + numbers + " FROM rows_of('kept', " +
                                  std::to_string(number) + ")");
        m_session.kept.erase(number);
    }
}

} // namespace engine
