#pragma once

#include "engine/catalogue/catalogue.h"
#include "engine/functions/session_facts.h"
#include "engine/session/row_set.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

struct Cursor { // reads all its rows when it is opened
    std::shared_ptr<Program> program;
    Step* declaration = nullptr;
    std::vector<Value> variables; // as they were when it was declared
    std::vector<Literal> literals;
    std::vector<Column> columns;
    std::shared_ptr<RowSet> rows;
    std::shared_ptr<const Table> base; // the table that WHERE CURRENT OF changes; the last column names its row
    bool open = false;
    std::int64_t at = -1;
    bool isOnRow() const { return open && at >= 0 && at < static_cast<std::int64_t>(rows->size()); }
};

struct Frame { // a batch, procedure, function or trigger that runs
    std::shared_ptr<Program> program;
    std::size_t at = 0;
    std::vector<Value> variables;
    std::vector<Literal> literals;
    int scope = 0;           // its variables that are tables go with it
    bool ownsTables = false; // so do its #tables, unless it is a batch
    std::size_t catches = 0;
    std::vector<std::pair<int, int>> outputs; // own variable, the caller's
    int returnTo = -1;                        // the caller's variable
    Value returned;
    int transactions = -1; // open ones when the procedure began; -1: it is none
    bool isModule = false; // it may do more than who calls it; a text that it runs may not
    std::optional<SessionOptions> restore;
    std::unordered_map<std::string, Cursor> cursors;
};

} // namespace engine
