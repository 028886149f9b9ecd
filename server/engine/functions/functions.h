#pragma once

#include "engine/engine.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

// T-SQL's scalar functions, conversions and text comparison, as functions and a collation of SQLite.

namespace engine {

struct SessionFacts; // what GETDATE's neighbours need to know of the session: see session_facts.h

// Registers the collation SQLSERVER, LIKE, and every scalar function under its T-SQL name in lower case
// (`datediff` with the part as a text: datediff('day', a, b); write "left" and "right" in double quotes).
// Numbers and dates reach the text functions as texts already, converted as SQL Server does: see readsText.
// Beside T-SQL's own names there are
//   convert(to, from, value [, style])   CAST and CONVERT; types as texts: convert('varchar(10)', 'money', x)
//   store(to, from, value)               the same into a column: a text that is too long is an error
//   divide(a, b), modulo(a, b)           with error 8134 for 0; whole numbers give a whole number
//   round_money(x, decimals)             for sums and products of money and decimal
void registerFunctions(sqlite3* database, SessionFacts& facts);

// The type a call gives; nothing for a name that is no built-in function.
std::optional<DataType> functionType(std::string_view name, const std::vector<DataType>& arguments);

// True where a function reads that argument (from 0) as a text: a money, float or date given there needs a convert().
bool readsText(std::string_view name, int argument);

// A function's error travels through SQLite as a text, in which number and state are found again.
std::string errorText(const Message& message);
std::optional<Message> functionError(std::string_view sqliteText);

std::string hashedPassword(std::string_view password);
bool passwordMatches(std::string_view password, std::string_view hash);

} // namespace engine
