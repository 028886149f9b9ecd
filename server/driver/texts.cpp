/*
 * Converts between UTF-8 and UTF-16 and finds where a UTF-8 text can be cut. Characters beyond
 * U+FFFF take two units in UTF-16, so the two conversions split and join such pairs.
 */
#include "driver/texts.h"

#include "engine/values/text_order.h"

namespace driver {

std::u16string toWide(std::string_view text) {
    std::u16string wide;
    wide.reserve(text.size());
    const char* at = text.data();
    const char* const end = at + text.size();
    while (at < end) {
        const char32_t c = engine::nextCharacter(at, end);
        if (c < 0x10000)
            wide += static_cast<char16_t>(c);
        else {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction: U+1F600 gives 0xD83D
            // and 0xDE00.
            wide += static_cast<char16_t>(0xD7C0 + (c >> 10));
            wide += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
        }
    }
    return wide;
}

std::string toNarrow(const SQLWCHAR* text, std::size_t length) {
    std::string narrow;
    narrow.reserve(length);
    for (std::size_t i = 0; i < length; ++i) {
        char32_t c = text[i];
        // Half a pair on its own is not joined and is passed on as it stands.
        if (c >= 0xD800 && c < 0xDC00 && i + 1 < length && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
            c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00u);
        engine::appendCharacter(narrow, c);
    }
    return narrow;
}

std::size_t wholeCharacters(std::string_view text, std::size_t room) {
    if (text.size() <= room) return text.size();
    // Steps back from a continuation byte to the start of its character: "aé" with room 2 gives 1.
    std::size_t end = room;
    while (end && room - end < 3 && (text[end] & 0xC0) == 0x80) --end;
    // After three steps still no start: this is not UTF-8, so the cut stays at room.
    return (text[end] & 0xC0) == 0x80 ? room : end;
}

} // namespace driver
