/*
 * Sets up, per session and table, the temporary SQLite tables and triggers that record changed
 * rows, and the views of them that stand for inserted and deleted. captureTables finds or builds
 * the entry for a table, whose constructor runs prepare and then compiles the two clearing
 * statements. When a statement changes rows, the triggers file them under the number that
 * capture_level gives at that moment. images(level) hands out the pair of Table objects that read
 * back that number's rows, and clear(level) deletes them. Levels count from 1.
 */
#include "engine/capture_tables.h"

#include "engine/session.h"

#include <utility>

namespace engine {
namespace {

std::string columnList(const Table& table, const char* prefix) {
    std::string result;
    for (const TableColumn& column : table.columns)
        if (!column.computed) result += (result.empty() ? "" : ", ") + std::string(prefix) + quotedName(column.name);
    return result;
}

// Triggers of SQLite write the rows before and after a change into tables of the session, as far as
// capture_level says that somebody waits for them.
void prepare(ServerSession& session, const Table& table) {
    // Tables left by an earlier entry are kept if their column names still match the list built
    // here, such as level|id|total; otherwise both tables and the three triggers go and are made
    // again. Computed columns are left out throughout, as SQLite does not store them.
    Statement known(session.db, "SELECT 1 FROM temp.sqlite_schema WHERE name = ?");
    const std::string inserted = "inserted." + table.name, deleted = "deleted." + table.name;
    known.bind(1, inserted);
    if (known.step()) {
        // An unfinished read would keep SQLite from dropping tables below, so both queries are
        // reset before anything is changed.
        known.reset();
        Statement columns(session.db, "SELECT group_concat(name, '|') FROM pragma_table_info(?)");
        columns.bind(1, inserted);
        columns.step();
        std::string now = "level";
        for (const TableColumn& column : table.columns)
            if (!column.computed) now += "|" + column.name;
        if (columns.text(0) == now) return;
        columns.reset();
        engine::execute(session.db,
                        "DROP TABLE temp." + quotedName(inserted) + "; DROP TABLE temp." + quotedName(deleted));
        for (const char* event : {"insert", "update", "delete"})
            engine::execute(session.db, "DROP TRIGGER IF EXISTS temp." + quotedName(table.name + "." + event));
    }
    known.reset();
    std::string definitions;
    for (const TableColumn& column : table.columns)
        if (!column.computed)
            definitions += ", " + quotedName(column.name) + (column.type.isText() ? " TEXT COLLATE SQLSERVER" : "");
    const std::string level = "capture_level(" + quotedText(lower(table.name)) + ")";
    // The target bears no schema, since SQLite refuses qualified names in an INSERT inside a
    // trigger. An update calls this twice, for NEW and for OLD.
    const auto keep = [&](const std::string& into, const char* image) {
        return "INSERT INTO " + quotedName(into) + " VALUES(" + level + ", " + columnList(table, image) + "); ";
    };
    const auto trigger = [&](const std::string& event, const std::string& body) {
        return "CREATE TEMP TRIGGER " + quotedName(table.name + "." + lower(event)) + " AFTER " + event +
               " ON main." + quotedName(table.name) + " WHEN " + level + " > 0 BEGIN " + body + "END; ";
    };
    engine::execute(session.db, "CREATE TEMP TABLE " + quotedName(inserted) + "(level" + definitions + "); " +
                                    "CREATE TEMP TABLE " + quotedName(deleted) + "(level" + definitions + "); " +
                                    trigger("INSERT", keep(inserted, "NEW.")) +
                                    trigger("UPDATE", keep(inserted, "NEW.") + keep(deleted, "OLD.")) +
                                    trigger("DELETE", keep(deleted, "OLD.")));
}

std::shared_ptr<const Table> imageOf(const Table& table, const std::string& image, int level) {
    auto rows = std::make_shared<Table>(table);
    rows->name = image;
    rows->sqlName = "(SELECT " + columnList(table, "") + " FROM temp." + quotedName(image + "." + table.name) +
                    " WHERE level = " + std::to_string(level) + ")";
    // As a system table the image can't be altered, and Catalogue::dropTemporary takes it off its
    // list without running DROP TABLE on the subquery in sqlName.
    rows->temporary = rows->system = true;
    rows->identity = -1;
    rows->triggers.clear();
    return rows;
}

std::string clearing(const Table& table, const std::string& image) {
    return "DELETE FROM temp." + quotedName(image + "." + table.name) + " WHERE level = ?";
}

} // namespace

CaptureTables::CaptureTables(ServerSession& session, std::shared_ptr<const Table> table) : m_table(std::move(table)) {
    prepare(session, *m_table);
    m_clearInserted = Statement(session.db, clearing(*m_table, "inserted"));
    m_clearDeleted = Statement(session.db, clearing(*m_table, "deleted"));
}

const CaptureTables::Images& CaptureTables::images(int level) {
    // The flag is lowered before clear runs, because clear raises it again on failure.
    if (std::exchange(m_leftOver, false)) clear(level);
    // With one level present, images(3) adds levels 2 and 3. A reference returned earlier may
    // dangle once the vector grows.
    while (static_cast<int>(m_levels.size()) < level) {
        const int next = static_cast<int>(m_levels.size()) + 1;
        m_levels.push_back({imageOf(*m_table, "inserted", next), imageOf(*m_table, "deleted", next)});
    }
    return m_levels[level - 1];
}

void CaptureTables::clear(int level) noexcept {
    try {
        m_clearInserted.bind(1, level).step();
        m_clearDeleted.bind(1, level).step();
    } catch (const Error&) {
        m_leftOver = true;
    }
}

CaptureTables& captureTables(ServerSession& session, const std::shared_ptr<const Table>& table) {
    const std::string key = lower(table->name);
    auto it = session.captureTables.find(key);
    // The pointers are compared, not the names: a changed definition is a new Table object, and
    // its entry must be built anew.
    if (it != session.captureTables.end() && it->second.table() == table) return it->second;
    if (it != session.captureTables.end()) session.captureTables.erase(it);
    return session.captureTables.emplace(key, CaptureTables(session, table)).first->second;
}

} // namespace engine
