#pragma once

#include <string>
#include <string_view>

// How texts compare: without regard to case and trailing blanks, accents count. Texts are UTF-8.

namespace engine {

// The indexes of every database lie in this order. In another one older files would no longer find their rows.
int compareText(std::string_view a, std::string_view b);
inline bool equalText(std::string_view a, std::string_view b) { return compareText(a, b) == 0; }

// LIKE with %, _, [a-f], [^a-f] and an escape character (0: none).
bool likeText(std::string_view text, std::string_view pattern, char32_t escape = 0);

std::string upperText(std::string_view text);
std::string lowerText(std::string_view text);
std::string unaccentedText(std::string_view text); // in lower case

// One character of UTF-8; a damaged byte counts as itself.
char32_t nextCharacter(const char*& at, const char* end);
void appendCharacter(std::string& text, char32_t character);
std::size_t characterCount(std::string_view text);
// Where the character with this number begins (0-based), or the end.
std::size_t characterOffset(std::string_view text, std::size_t number);
bool isAscii(std::string_view text);
std::string_view trimmedText(std::string_view text); // blanks, tabs and line ends at both ends go

} // namespace engine
