#pragma once

#include "engine/catalogue.h"
#include "engine/sqlite_statement.h"

#include <memory>
#include <vector>

namespace engine {

class ServerSession;

// Where a session keeps the rows that a statement changes, for the triggers of their table: inserted and deleted. A
// trigger may change the same table again, so each level has its own rows.
class CaptureTables {
public:
    struct Images {
        std::shared_ptr<const Table> inserted, deleted;
    };

    CaptureTables(ServerSession& session, std::shared_ptr<const Table> table);
    const std::shared_ptr<const Table>& table() const { return m_table; }
    const Images& images(int level);
    void clear(int level) noexcept;

private:
    std::shared_ptr<const Table> m_table;
    std::vector<Images> m_levels;
    bool m_leftOver = false; // rows of a level that could not be cleared
    Statement m_clearInserted, m_clearDeleted;
};

// Those of a table, made when its first statement needs them.
CaptureTables& captureTables(ServerSession& session, const std::shared_ptr<const Table>& table);

} // namespace engine
