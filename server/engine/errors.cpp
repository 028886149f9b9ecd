/*
 * Builds the engine's errors from SQL Server's numbers. A single table gives severity and SQLSTATE
 * for the numbers it lists, and any other number falls back to 16 and "42000". failure and
 * syntaxError return the Error and leave the throwing to the caller.
 */
#include "engine/errors.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

struct Known {
    int number;
    int severity;
    const char* sqlState;
};

// The entries are in no strict order, so find goes through them one by one; a new one may stand
// anywhere, but of two with the same number the first counts. The size follows from the list.
constexpr std::array known{
    Known{102, 15, "42000"},   Known{105, 15, "42000"},   Known{113, 15, "42000"},  Known{127, 15, "42000"},  Known{134, 15, "42000"},
    Known{137, 15, "42000"},   Known{156, 15, "42000"},   Known{191, 15, "42000"},  Known{195, 15, "42000"},  Known{201, 16, "42000"},
    Known{207, 16, "42S22"},   Known{208, 16, "42S02"},   Known{209, 16, "42000"},  Known{213, 16, "21S01"},  Known{220, 16, "22003"},
    Known{229, 14, "42000"},   Known{241, 16, "22007"},   Known{242, 16, "22007"},  Known{245, 16, "22018"},  Known{512, 16, "21000"},
    Known{515, 16, "23000"},   Known{544, 16, "23000"},   Known{547, 16, "23000"},  Known{1205, 13, "40001"}, Known{1222, 16, "HYT00"},
    Known{1913, 16, "42S11"},  Known{2601, 14, "23000"},  Known{2627, 14, "23000"}, Known{2705, 16, "42S21"}, Known{2714, 16, "42S01"},
    Known{2812, 16, "42000"},  Known{3621, 0, "01000"},   Known{3701, 11, "42S02"}, Known{4060, 11, "08004"}, Known{5701, 0, "01000"},
    Known{5703, 0, "01000"},   Known{7601, 16, "42000"},  Known{8115, 16, "22003"}, Known{8134, 16, "22012"}, Known{8152, 16, "22001"},
    Known{15151, 16, "42000"}, Known{18456, 14, "28000"}, Known{110, 15, "21S01"},  Known{109, 15, "21S01"},  Known{120, 15, "21S01"},
    Known{121, 15, "21S01"},   Known{248, 16, "22003"},   Known{232, 16, "22003"},  Known{535, 16, "22003"},  Known{517, 16, "22007"},
};

// The pointer leads into the constant table and stays valid; null means the number is not listed.
const Known* find(int number) {
    const auto it = std::ranges::find_if(known, [number](const Known& k) { return k.number == number; });
    return it == known.end() ? nullptr : &*it;
}

} // namespace

// 547 gives "23000"; 1919, which is not listed, gives "42000".
std::string sqlStateOf(int number) {
    const Known* k = find(number);
    return k ? k->sqlState : "42000";
}

int severityOf(int number) {
    const Known* k = find(number);
    return k ? k->severity : 16;
}

Error failure(int number, std::string text, int state) {
    return Error(
        {.number = number, .severity = severityOf(number), .state = state, .sqlState = sqlStateOf(number), .text = std::move(text)});
}

// At most 128 bytes of the text are quoted, so a long statement does not fill the message. The
// line is set afterwards, as failure takes none.
Error syntaxError(std::string_view near, int line) {
    Error error = failure(102, "Incorrect syntax near '" + std::string(near.substr(0, 128)) + "'.");
    error.message.line = line;
    return error;
}

} // namespace engine
