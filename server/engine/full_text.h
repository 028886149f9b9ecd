#pragma once

#include <string>
#include <string_view>

namespace engine {

// A condition of CONTAINS (or, if `free`, of FREETEXT) in the words of FTS5. Throws Error 7619, 7630, 7645.
std::string wordsQuery(std::string_view condition, std::string_view columns, bool free);

} // namespace engine
