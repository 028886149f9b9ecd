#pragma once

#include "engine/session/row_set.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class ServerSession;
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

// Puts a result aside and gives the table under which a query finds it.
std::shared_ptr<const Table> keptTable(ServerSession& session, const std::vector<Column>& columns, std::shared_ptr<const RowSet> rows);

} // namespace engine
