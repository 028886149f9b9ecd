#pragma once

#include "engine/types.h"

#include <optional>
#include <string_view>
#include <vector>

struct sqlite3;

// T-SQL's scalar functions, conversions and text comparison, as functions and a collation of SQLite.

namespace engine {

struct SessionFacts; // what GETDATE's neighbours need to know of the session: see session_facts.h

// Registers the collation SQLSERVER and every scalar function under its T-SQL name in lower case
// (`datediff` with the part as a text: datediff('day', a, b)).
void registerFunctions(sqlite3* database, SessionFacts& facts);

// The type a call gives; nothing for a name that is no built-in function.
std::optional<DataType> functionType(std::string_view name, const std::vector<DataType>& arguments);

} // namespace engine
