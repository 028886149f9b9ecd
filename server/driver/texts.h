#pragma once

#include <cstddef>
#include <cstring>
#include <sql.h>
#include <sqlext.h>
#include <string>
#include <string_view>

// Texts between the program and the driver, narrow (UTF-8) and wide (UTF-16). Inside the driver all is UTF-8.

namespace driver {

std::u16string toWide(std::string_view text);
std::string toNarrow(const SQLWCHAR* text, std::size_t length);
// How much of the text fits without cutting a character in two.
std::size_t wholeCharacters(std::string_view text, std::size_t room);

// Some programs count the terminator, which is no part of the text.
inline std::string textFrom(const SQLCHAR* text, SQLLEN length) {
    if (!text) return {};
    const auto* start = reinterpret_cast<const char*>(text);
    if (length < 0) return start;
    while (length && !start[length - 1]) --length;
    return {start, static_cast<std::size_t>(length)};
}

inline std::string textFrom(const SQLWCHAR* text, SQLLEN length) {
    if (!text) return {};
    if (length < 0)
        for (length = 0; text[length];) ++length;
    while (length && !text[length - 1]) --length;
    return toNarrow(text, static_cast<std::size_t>(length));
}

// Copies a text out with its terminator; room and length in units of Character. True when it was cut.
template <class Length>
bool textTo(std::string_view text, SQLCHAR* to, SQLLEN room, Length* length) {
    if (length) *length = static_cast<Length>(text.size());
    if (!to || room <= 0) return to && !text.empty();
    const std::size_t fits = wholeCharacters(text, static_cast<std::size_t>(room) - 1);
    std::memcpy(to, text.data(), fits);
    to[fits] = 0;
    return fits < text.size();
}

template <class Length>
bool textTo(std::string_view text, SQLWCHAR* to, SQLLEN room, Length* length) {
    const std::u16string wide = toWide(text);
    if (length) *length = static_cast<Length>(wide.size());
    if (!to || room <= 0) return to && !wide.empty();
    const std::size_t fits = wide.size() < static_cast<std::size_t>(room) ? wide.size() : static_cast<std::size_t>(room) - 1;
    std::memcpy(to, wide.data(), fits * sizeof(SQLWCHAR));
    to[fits] = 0;
    return fits < wide.size();
}

// The same where ODBC counts room and length in bytes.
template <class Character, class Length>
bool textToBytes(std::string_view text, Character* to, SQLLEN room, Length* length) {
    const bool cut = textTo(text, to, room / static_cast<SQLLEN>(sizeof(Character)), length);
    if (length) *length = static_cast<Length>(*length * static_cast<Length>(sizeof(Character)));
    return cut;
}

} // namespace driver
