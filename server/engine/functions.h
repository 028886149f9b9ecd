#pragma once

#include "engine/engine.h"

#include <optional>
#include <string_view>
#include <vector>

struct sqlite3;

// T-SQL's scalar functions, conversions and text comparison, as functions and a collation of SQLite.

namespace engine {

struct SessionFacts; // what GETDATE's neighbours need to know of the session: see session_facts.h

// Registers the collation SQLSERVER and every scalar function under its T-SQL name in lower case
// (`datediff` with the part as a text: datediff('day', a, b)).
// Numbers and dates reach the text functions as texts already, converted as SQL Server does.
// The engine itself translates CASE, ISNULL, COALESCE, NULLIF, CAST, CONVERT, LIKE, the aggregates and the operators,
// and registers what it needs for them on the two functions below.
void registerFunctions(sqlite3* database, SessionFacts& facts);

// The type a call gives; nothing for a name that is no built-in function.
std::optional<DataType> functionType(std::string_view name, const std::vector<DataType>& arguments);

// CONVERT and every implicit conversion. Throws Error 245, 241, 242, 8114, 8115, 529 ...; cuts texts that are too long
// (storing checks the length before) and pads Char and Binary to their length.
Value convert(const Value& value, const DataType& from, const DataType& to, int style, const SessionFacts& facts);

// Whether a text matches LIKE's pattern (%, _, [a-f], [^x]), without regard to case. PATINDEX uses it as well.
bool isLike(std::string_view text, std::string_view pattern, char escape = 0);

// A Decimal, Money, Float or Real as the driver shows it: money "12.5000", decimal(9,2) "3.10", float "0.1".
std::string_view showNumber(double value, const DataType& type, char (&buffer)[64]);

} // namespace engine
