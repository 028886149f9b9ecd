/*
 * Implements SQL functions that work on text as SQLite callbacks and registers them by name. A
 * callback reads its arguments, computes a view or a string and hands it to SQLite, mostly through
 * give; one that returns without a result leaves SQLite's default, which is NULL. Text positions
 * come in as characters while string views count bytes, so characterOffset and characterCount
 * convert between the two. The cutting and searching is shared in part and findText, and
 * addTextFunctions ties the callbacks to their names and argument counts.
 */
#include "engine/errors.h"
#include "engine/functions/function_support.h"
#include "engine/functions/functions.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

// Positions are counted in characters from 1.

namespace engine {

namespace {

// Takes off spaces but no tabs or line ends, and returns a view into the same bytes, so the result
// lives no longer than the argument.
std::string_view withoutEnd(std::string_view text) {
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

std::string_view withoutStart(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    return text;
}

// Characters `start` (from 0) and `length` on; both may lie outside.
std::string_view part(std::string_view text, std::int64_t start, std::int64_t length) {
    if (start < 0) {
        // Places before the text use up length without giving characters: start -2 with length 4
        // becomes start 0 with length 2.
        length += start;
        start = 0;
    }
    // This has to come before the casts below, where a negative length would turn into a huge
    // unsigned one.
    if (length <= 0) return {};
    // From here on the offsets are bytes. substr throws for an offset behind the end, so this
    // relies on characterOffset staying within the text.
    const std::size_t from = characterOffset(text, static_cast<std::size_t>(start));
    const std::string_view rest = text.substr(from);
    return rest.substr(0, characterOffset(rest, static_cast<std::size_t>(length)));
}

// It does not return, so a callback may take the length as zero or more after its check.
[[noreturn]] void failLength(const char* function) {
    throw failure(537, std::string("Invalid length parameter passed to the ") + function + " function.");
}

// The next place where `wanted` stands, without regard to case; compared byte by byte, which is enough for ASCII and
// exact for the rest.
std::size_t findText(std::string_view text, std::string_view wanted, std::size_t from) {
    // Only A to Z are folded; the bytes of other characters must match exactly.
    const auto same = [](char a, char b) {
        const auto lowered = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
        return lowered(a) == lowered(b);
    };
    // An empty `wanted` counts as not found. The loop in replace depends on this, since it moves
    // on by the size of `wanted` and would otherwise stand still.
    if (wanted.empty() || from > text.size()) return std::string_view::npos;
    const auto found = std::search(text.begin() + static_cast<std::ptrdiff_t>(from), text.end(), wanted.begin(), wanted.end(), same);
    // Both `from` and the result are byte offsets into the whole text, so callers convert them to
    // character positions themselves.
    return found == text.end() ? std::string_view::npos : static_cast<std::size_t>(found - text.begin());
}

// Spaces at the end do not count: 'ab  ' has length 2.
void len(sqlite3_context* c, int, sqlite3_value** v) { give(c, static_cast<std::int64_t>(characterCount(withoutEnd(textOf(v[0]))))); }
void dataLength(sqlite3_context* c, int, sqlite3_value** v) {
    switch (sqlite3_value_type(v[0])) {
    // The answer for numbers follows from the storage class and not from the value, so 1 and
    // 1000000 both give 4.
    case SQLITE_INTEGER: return give(c, 4);
    case SQLITE_FLOAT: return give(c, 8);
    case SQLITE_BLOB: return give(c, sqlite3_value_bytes(v[0]));
    default: give(c, static_cast<std::int64_t>(characterCount(textOf(v[0]))));
    }
}
void upper(sqlite3_context* c, int, sqlite3_value** v) { give(c, std::string_view(upperText(textOf(v[0])))); }
void lower(sqlite3_context* c, int, sqlite3_value** v) { give(c, std::string_view(lowerText(textOf(v[0])))); }
void unaccented(sqlite3_context* c, int, sqlite3_value** v) { give(c, std::string_view(unaccentedText(textOf(v[0])))); }
void ltrim(sqlite3_context* c, int, sqlite3_value** v) { give(c, withoutStart(textOf(v[0]))); }
void rtrim(sqlite3_context* c, int, sqlite3_value** v) { give(c, withoutEnd(textOf(v[0]))); }
void trim(sqlite3_context* c, int, sqlite3_value** v) { give(c, withoutStart(withoutEnd(textOf(v[0])))); }

void left(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t length = integerOf(v[1]);
    if (length < 0) failLength("left");
    give(c, part(textOf(v[0]), 0, length));
}
void right(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t length = integerOf(v[1]);
    if (length < 0) failLength("right");
    const std::string_view text = textOf(v[0]);
    const auto all = static_cast<std::int64_t>(characterCount(text));
    // The text is cut from the front by characters: 5 characters with length 2 start at offset 3.
    // A length beyond the text starts at 0 and gives all of it.
    give(c, part(text, std::max<std::int64_t>(all - length, 0), length));
}
void substring(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t start = integerOf(v[1]), length = integerOf(v[2]);
    if (length < 0) failLength("substring");
    if (sqlite3_value_type(v[0]) == SQLITE_BLOB) {
        const std::int64_t size = sqlite3_value_bytes(v[0]);
        const std::int64_t from = std::clamp<std::int64_t>(start - 1, 0, size);
        // Blobs are cut by bytes. With 6 bytes, start 5 and length 4, `from` is 4 and `to` is held
        // at 6, which leaves two bytes. `to` cannot fall below `from`, so a start behind the end
        // gives an empty blob.
        const std::int64_t to = std::clamp<std::int64_t>(length > size ? size : start - 1 + length, from, size);
        const auto* bytes = static_cast<const char*>(sqlite3_value_blob(v[0]));
        // SQLite hands out a null pointer for an empty blob, and passing that on would make the
        // result NULL instead of empty. SQLITE_TRANSIENT makes SQLite copy the bytes before the
        // call returns.
        return sqlite3_result_blob64(c, bytes ? bytes + from : "", static_cast<sqlite3_uint64>(to - from), SQLITE_TRANSIENT);
    }
    give(c, part(textOf(v[0]), start - 1, length));
}
void charIndex(sqlite3_context* c, int count, sqlite3_value** v) {
    const std::string_view wanted = textOf(v[0]), text = textOf(v[1]);
    // A start of 0 or less searches from the first character, as 1 does.
    const std::int64_t start = count > 2 ? std::max<std::int64_t>(integerOf(v[2]) - 1, 0) : 0;
    const std::size_t found = findText(text, wanted, characterOffset(text, static_cast<std::size_t>(start)));
    // The byte offset is turned back into characters: in 'été' the 't' stands at byte 2 with one
    // character before it, so the answer is 2. 0 means not found.
    give(c, found == std::string_view::npos ? std::int64_t(0) : static_cast<std::int64_t>(characterCount(text.substr(0, found))) + 1);
}
void patIndex(sqlite3_context* c, int, sqlite3_value** v) {
    std::string_view pattern = textOf(v[0]);
    const std::string_view text = textOf(v[1]);
    // Without a leading % the pattern must match from the first character on, so the answer can
    // only be 1 or 0.
    if (pattern.empty() || pattern.front() != '%') return give(c, static_cast<int>(likeText(text, pattern)));
    while (!pattern.empty() && pattern.front() == '%') pattern.remove_prefix(1);
    const char* at = text.data();
    const char* const end = at + text.size();
    // With the leading % gone, the rest of the pattern is tried at one character after another,
    // and the first match wins: '%cd%' in 'abcde' becomes 'cd%' and matches at 3. The empty rest
    // at the end is tried too, hence <=.
    for (std::int64_t position = 1; at <= end; ++position) {
        if (likeText({at, static_cast<std::size_t>(end - at)}, pattern))
            return give(c, at == end && !pattern.empty() ? std::int64_t(0) : position);
        // Stops before nextCharacter would read past the end.
        if (at == end) break;
        nextCharacter(at, end);
    }
    give(c, 0);
}
void replace(sqlite3_context* c, int, sqlite3_value** v) {
    const std::string_view text = textOf(v[0]), wanted = textOf(v[1]), other = textOf(v[2]);
    std::size_t found = findText(text, wanted, 0);
    if (found == std::string_view::npos) return give(c, text);
    std::string result;
    std::size_t from = 0;
    // The search goes on behind the piece just replaced, so inserted text is not searched again:
    // replacing 'a' by 'aa' in 'aba' gives 'aabaa' and ends.
    for (; found != std::string_view::npos; found = findText(text, wanted, from)) {
        result.append(text, from, found - from).append(other);
        from = found + wanted.size();
    }
    give(c, std::string_view(result.append(text, from)));
}
void stuff(sqlite3_context* c, int, sqlite3_value** v) {
    for (int i = 0; i < 3; ++i) // a NULL to put in only takes away
        if (sqlite3_value_type(v[i]) == SQLITE_NULL) return;
    const std::string_view text = textOf(v[0]);
    const std::int64_t start = integerOf(v[1]), length = integerOf(v[2]);
    // A start outside the text or a negative length gives NULL. A start directly behind the last
    // character is outside as well, so nothing can be appended this way.
    if (start < 1 || length < 0 || start > static_cast<std::int64_t>(characterCount(text))) return;
    const std::size_t from = characterOffset(text, static_cast<std::size_t>(start - 1));
    const std::string_view rest = text.substr(from);
    std::string result(text.substr(0, from));
    // The view `rest` begins at the start position, and its first `length` characters are dropped:
    // 'abcde' with start 2, length 3 and 'X' gives 'aXe'.
    result.append(textOf(v[3])).append(rest.substr(characterOffset(rest, static_cast<std::size_t>(length))));
    give(c, std::string_view(result));
}
template <std::size_t longest>
void replicate(sqlite3_context* c, int, sqlite3_value** v) {
    const std::string_view text = textOf(v[0]);
    const std::int64_t times = integerOf(v[1]);
    if (times < 0) return;
    std::string result;
    // Stops as soon as the limit is reached, whatever `times` says. The test for empty text keeps
    // a large count from running without adding anything.
    for (std::int64_t i = 0; i < times && result.size() < longest && !text.empty(); ++i) result += text;
    // The last copy may run over the limit: 3 bytes repeated towards 8000 stop at 8001 and are cut
    // back. A single copy stays whole however long it is.
    if (result.size() > longest && times > 1) result.resize(longest);
    give(c, std::string_view(result));
}
void space(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t length = integerOf(v[0]);
    if (length >= 0) give(c, std::string_view(std::string(static_cast<std::size_t>(std::min<std::int64_t>(length, 8000)), ' ')));
}
void withoutZeros(sqlite3_context* c, int, sqlite3_value** v) {
    // The pointer is fetched before the size because fetching may convert the value, and the size
    // must describe the converted bytes.
    const auto* const bytes = static_cast<const char*>(sqlite3_value_blob(v[0]));
    auto size = static_cast<std::size_t>(sqlite3_value_bytes(v[0]));
    while (size > 0 && bytes[size - 1] == 0) --size;
    sqlite3_result_blob64(c, size ? bytes : "", size, SQLITE_TRANSIENT);
}
void reverse(sqlite3_context* c, int, sqlite3_value** v) {
    const std::string_view text = textOf(v[0]);
    // Reversing bytes is right for ASCII only; for other text the result is thrown away and built
    // again by whole characters.
    std::string result(text.rbegin(), text.rend());
    if (!isAscii(text)) { // each character keeps the order of its bytes
        result.clear();
        const char* const end = text.data() + text.size();
        for (const char* at = text.data(); at < end;) {
            const char* const start = at;
            nextCharacter(at, end);
            result.insert(0, start, static_cast<std::size_t>(at - start));
        }
    }
    give(c, std::string_view(result));
}
void ascii(sqlite3_context* c, int, sqlite3_value** v) {
    const std::string_view text = textOf(v[0]);
    // There is no first character to give a code for, so the answer is NULL.
    if (text.empty()) return;
    const char* at = text.data();
    give(c, static_cast<std::int64_t>(nextCharacter(at, at + text.size())));
}
template <std::int64_t last>
void character(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t code = integerOf(v[0]);
    // `last` is the highest code the registered name accepts; codes outside 0 to `last` give NULL.
    if (code < 0 || code > last) return;
    std::string text;
    appendCharacter(text, static_cast<char32_t>(code));
    give(c, std::string_view(text));
}
void concat(sqlite3_context* c, int count, sqlite3_value** v) {
    std::string result;
    for (int i = 0; i < count; ++i) result += textOf(v[i]);
    give(c, std::string_view(result));
}
void concatWith(sqlite3_context* c, int count, sqlite3_value** v) {
    std::string result;
    bool any = false;
    for (int i = 1; i < count; ++i) {
        if (sqlite3_value_type(v[i]) == SQLITE_NULL) continue;
        // exchange returns the old flag, so the separator comes before the second and later
        // pieces. A flag is used instead of testing `result`, because an empty first piece counts
        // too: '-' with '' and 'a' gives '-a'.
        if (std::exchange(any, true)) result += textOf(v[0]);
        result += textOf(v[i]);
    }
    give(c, std::string_view(result));
}
void quoteName(sqlite3_context* c, int count, sqlite3_value** v) {
    const std::string_view text = textOf(v[0]), mark = count > 1 ? textOf(v[1]) : "[";
    static constexpr std::array<const char*, 7> pairs = {"[]", "()", "<>", "{}", "''", "\"\"", "``"};
    // Either character of a pair selects it, so ']' works like '['. Only the first character of
    // the mark is looked at, and an empty mark means brackets.
    const auto* const pair = std::ranges::find_if(pairs, [&](const std::string_view marks) {
        return mark.empty() ? marks[0] == '[' : marks.find(mark[0]) != std::string_view::npos;
    });
    if (pair == pairs.end() || characterCount(text) > 128) return;
    std::string result(1, (*pair)[0]);
    for (const char character : text) {
        result += character;
        // Doubling the closing character keeps it from ending the name early: 'a]b' becomes
        // '[a]]b]'.
        if (character == (*pair)[1]) result += character;
    }
    give(c, std::string_view(result += (*pair)[1]));
}
void str(sqlite3_context* c, int count, sqlite3_value** v) {
    const std::int64_t width = count > 1 ? integerOf(v[1]) : 10;
    const int decimals = count > 2 ? static_cast<int>(std::clamp<std::int64_t>(integerOf(v[2]), 0, 16)) : 0;
    if (width < 1 || width > 8000) return;
    const DataType type{Type::Decimal, 0, 38, decimals};
    char buffer[64];
    std::string text(showNumber(roundedTo(numberOf(v[0]), decimals), type, buffer));
    const auto size = static_cast<std::size_t>(width);
    // Length of the part before the point, sign included; without a point find gives npos, and min
    // turns that into the full length.
    const std::size_t whole = std::min(text.find('.'), text.size());
    // If the whole part does not fit, stars fill the width instead of a shortened and thus wrong
    // number: 12345 in width 3 gives '***'.
    if (whole > size) return give(c, std::string_view(std::string(size, '*')));
    // Decimals give way to the width: 123.456 in width 6 has room for 6 - 3 - 1 = 2 of them. The
    // original number is used again, so it is not rounded twice.
    if (text.size() > size)
        text = std::string(showNumber(numberOf(v[0]), {Type::Decimal, 0, 38, std::max(static_cast<int>(size - whole) - 1, 0)}, buffer));
    give(c, std::string_view(text.insert(0, size - std::min(size, text.size()), ' ')));
}

// Keeps the first letter and adds up to three codes; places left over stay '0', so 'a' gives
// 'A000'. Text that does not begin with a letter gives '0000', and the first other character ends
// the word.
std::array<char, 4> soundOf(std::string_view text) {
    static constexpr char codes[] = "01230120022455012623010202"; // a to z; 0 for what is not spoken
    std::array<char, 4> result = {'0', '0', '0', '0'};
    std::size_t length = 0;
    char last = 0;
    for (const char c : text) {
        const char letter = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
        if (letter < 'A' || letter > 'Z') break;
        const char code = codes[letter - 'A'];
        if (!length)
            result[length++] = letter;
        else if (code != '0' && code != last)
            result[length++] = code;
        if (length == result.size()) break;
        // Remembering the code, that of the first letter included, drops a neighbour that sounds
        // the same. H and W leave it alone, so equal codes on both sides of them count once.
        if (letter != 'H' && letter != 'W') last = code;
    }
    return result;
}
void soundex(sqlite3_context* c, int, sqlite3_value** v) {
    const auto sound = soundOf(withoutStart(textOf(v[0])));
    give(c, std::string_view(sound.data(), sound.size()));
}
void difference(sqlite3_context* c, int, sqlite3_value** v) {
    const auto a = soundOf(withoutStart(textOf(v[0]))), b = soundOf(withoutStart(textOf(v[1])));
    int same = 0;
    // Counts the places where both codes agree, from 0 for none to 4 for the same sound.
    for (std::size_t i = 0; i < a.size(); ++i) same += a[i] == b[i];
    give(c, same);
}
void parseName(sqlite3_context* c, int, sqlite3_value** v) {
    std::string_view text = textOf(v[0]);
    // Pieces are counted from the right: for piece 2 of 'a.b.c' one round leaves 'a.b', and the
    // text after its last dot is 'b'. Too few pieces give NULL.
    for (std::int64_t piece = integerOf(v[1]); piece > 1; --piece) {
        const std::size_t dot = text.rfind('.');
        if (dot == std::string_view::npos) return;
        text = text.substr(0, dot);
    }
    // Without a dot rfind gives npos, and adding 1 wraps to 0, so nothing is removed.
    text.remove_prefix(text.rfind('.') + 1);
    if (text.size() > 1 && text.front() == '[') text = text.substr(1, text.size() - 2);
    if (!text.empty()) give(c, text);
}

} // namespace

void addTextFunctions(sqlite3* database, SessionFacts& facts) {
    // SQLite tells functions apart by name and argument count, so optional arguments need an entry
    // for each count; -1 stands for any number. The lenient entries deal with NULL arguments in
    // their own code.
    static constexpr Function functions[] = {
        {"len", 1, strict<len>},
        {"datalength", 1, strict<dataLength>},
        {"upper", 1, strict<upper>},
        {"lower", 1, strict<lower>},
        {"unaccented", 1, strict<unaccented>},
        {"ltrim", 1, strict<ltrim>},
        {"rtrim", 1, strict<rtrim>},
        {"trim", 1, strict<trim>},
        {"left", 2, strict<left>},
        {"right", 2, strict<right>},
        {"substring", 3, strict<substring>},
        {"charindex", 2, strict<charIndex>},
        {"charindex", 3, strict<charIndex>},
        {"patindex", 2, strict<patIndex>},
        {"replace", 3, strict<replace>},
        {"stuff", 4, lenient<stuff>},
        {"replicate", 2, strict<replicate<8000>>},
        {"replicate_max", 2, strict<replicate<100'000'000>>},
        {"space", 1, strict<space>},
        {"reverse", 1, strict<reverse>},
        {"without_zeros", 1, strict<withoutZeros>},
        {"ascii", 1, strict<ascii>},
        {"unicode", 1, strict<ascii>},
        {"char", 1, strict<character<0xFF>>},
        {"nchar", 1, strict<character<0xFFFF>>},
        {"concat", -1, lenient<concat>},
        {"concat_ws", -1, lenient<concatWith>},
        {"quotename", 1, strict<quoteName>},
        {"quotename", 2, strict<quoteName>},
        {"str", 1, strict<str>},
        {"str", 2, strict<str>},
        {"str", 3, strict<str>},
        {"soundex", 1, strict<soundex>},
        {"difference", 2, strict<difference>},
        {"parsename", 2, strict<parseName>},
        {"ucase", 1, strict<upper>},
        {"lcase", 1, strict<lower>},
        {"length", 1, strict<len>},
        {"locate", 2, strict<charIndex>},
        {"locate", 3, strict<charIndex>},
    };
    addFunctions(database, facts, functions, std::size(functions));
}

} // namespace engine
