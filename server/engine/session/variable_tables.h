#pragma once

#include "engine/session/row_set.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class ServerSession;
struct Table;

// Keeps what the tables in variables hold while SQLite undoes a transaction: it would undo them too.
class VariableTables {
public:
    explicit VariableTables(ServerSession& session);
    void restore();

private:
    struct Kept {
        std::shared_ptr<const Table> table;
        std::string columns;
        std::shared_ptr<RowSet> rows;
    };
    ServerSession& m_session;
    std::vector<Kept> m_kept;
};

} // namespace engine
