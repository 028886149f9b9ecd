/*
 * Scans the text of a statement for parameter markers and for the form of a call that returns a
 * value. Both work on the characters alone, without a parser.
 */
#include "driver/markers.h"

#include <algorithm>
#include <cstring>

namespace driver {

int countMarkers(std::string_view sql) {
    if (sql.empty() || !std::memchr(sql.data(), '?', sql.size())) return 0;
    int count = 0;
    const auto skipTo = [&](std::size_t from, std::string_view end) {
        // Gives the index of the ending's last character, or of the text's last character if the
        // ending is missing; the loop's ++i then steps past it.
        return std::min(sql.find(end, from), sql.size() - end.size()) + end.size() - 1;
    };
    for (std::size_t i = 0; i < sql.size(); ++i) {
        switch (sql[i]) {
        case '?': ++count; break;
        // A doubled quote needs no care: 'it''s' reads as two texts side by side.
        case '\'': i = skipTo(i + 1, "'"); break;
        case '"': i = skipTo(i + 1, "\""); break;
        case '[': i = skipTo(i + 1, "]"); break;
        case '-':
            if (sql.substr(i).starts_with("--")) i = skipTo(i, "\n");
            break;
        case '/':
            if (sql.substr(i).starts_with("/*")) i = skipTo(i + 2, "*/");
            break;
        default: break;
        }
    }
    return count;
}

bool returnsValue(std::string_view sql) {
    const std::size_t open = sql.find_first_not_of(" \t\r\n");
    if (open == std::string_view::npos || sql[open] != '{') return false;
    const std::size_t marker = sql.find_first_not_of(" \t\r\n", open + 1);
    return marker != std::string_view::npos && sql[marker] == '?';
}

} // namespace driver
