#pragma once

#include <string>
#include <string_view>

struct sqlite3;

namespace engine {

// Full-text search over SQLite's FTS5: a table's words lie in a table beside it and are kept by triggers of SQLite.
std::string wordsOf(const std::string& table); // "Table.words", quoted

// A condition of CONTAINS (or, if `free`, of FREETEXT) in the words of FTS5. Throws Error 7619, 7630, 7645.
std::string wordsQuery(std::string_view condition, std::string_view columns, bool free);

std::string formsOf(std::string_view word); // any form of it, in the words of FTS5

void registerWordBreaker(sqlite3* database);
int signsBehind(std::string_view text, std::size_t end); // how many "+" and "#" belong to the word that ends there

} // namespace engine
