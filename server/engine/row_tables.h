#pragma once

#include "engine/row_set.h"
#include "engine/tree.h"

#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace engine {

class ServerSession;
struct Compiled;
struct Table;

// Queries read rows of the server's own through one function of SQLite:
//   rows_of('inserted'), rows_of('deleted')  what the statement has changed whose trigger runs
//   rows_of('kept', n)                       a result that was put aside
//   rows_of('call', 'function', ...)         what a function of several statements returns
//   rows_of('split', text, separator)        the parts of a text: STRING_SPLIT
//   rows_of('query', 'SELECT ...', ...)      a query that depends on the row beside it: APPLY
// The columns are called c1, c2 ..., and n is the row's number.
void registerRowTables(ServerSession& session);

inline constexpr int mostRowColumns = 1000;

// What a statement has changed, for triggers and OUTPUT: row by row, the old and the new.
struct Changes {
    std::shared_ptr<RowSet> inserted, deleted;
    std::vector<std::string> updated; // the columns that it names
};

// Keeps what is changed in a table during its life.
class Capture {
public:
    Capture(ServerSession& session, Step::Kind kind, const Compiled& change);
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;
    ~Capture();
    std::shared_ptr<const Changes> end();

private:
    void stop();
    static void keep(void* session, sqlite3* database, int operation, const char* schema, const char* table,
                     long long before, long long after);

    ServerSession& m_session;
    Capture* const m_outer;
    std::string m_name;
    std::vector<bool> m_real; // columns that SQLite may keep as integers all the same
    std::shared_ptr<Changes> m_changes;
    bool m_ended = false, m_failed = false;
};

// The tables inserted and deleted of a trigger on this table.
struct Images {
    std::shared_ptr<const Table> of, inserted, deleted;
};
const Images& imagesOf(ServerSession& session, const std::shared_ptr<const Table>& table);

// Puts a result aside and gives the table under which a query finds it.
std::shared_ptr<const Table> keptTable(ServerSession& session, const std::vector<Column>& columns,
                                       std::shared_ptr<const RowSet> rows);

} // namespace engine
