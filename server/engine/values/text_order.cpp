/*
 * Compares and searches UTF-8 text without regard to case, and converts, trims and measures it.
 * Beyond ASCII the functions walk the text with nextCharacter, which moves the caller's pointer,
 * and map characters through lower, upper or base. compareText works on bytes while both texts are
 * ASCII and hands the rest to compareRest at the first other byte; the two must order ASCII alike.
 * likeText runs matches, which goes back to the last % when a character doesn't fit. No state is
 * kept between calls.
 */
#include "engine/values/text_order.h"

#include <array>
#include <cstdint>
#include <cstring>

namespace engine {

namespace {

constexpr std::array<unsigned char, 256> lowerBytes = [] {
    std::array<unsigned char, 256> table{};
    for (int i = 0; i < 256; ++i) table[i] = static_cast<unsigned char>(i >= 'A' && i <= 'Z' ? i + 32 : i);
    return table;
}();

// Covers Latin up to 0x17F, basic Greek and Cyrillic; other characters come back unchanged. From
// 0x100 on capital and small letter are neighbours, with the capital even (0x100 gives 0x101)
// except in the ranges of oddIsUpper (0x139 gives 0x13A). A change here also changes the order
// that compareText gives.
char32_t lower(char32_t c) {
    if (c < 0x80) return lowerBytes[c];
    if (c < 0x100) return c >= 0xC0 && c <= 0xDE && c != 0xD7 ? c + 32 : c;
    if (c < 0x180) {
        if (c == 0x178) return 0xFF;
        const bool oddIsUpper = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
        if (c == 0x130 || c == 0x131 || c == 0x138 || c == 0x149 || c == 0x17F) return c;
        return oddIsUpper ? (c & 1 ? c + 1 : c) : (c | 1);
    }
    if ((c >= 0x391 && c <= 0x3A9) || (c >= 0x410 && c <= 0x42F)) return c + 32;
    if (c >= 0x400 && c <= 0x40F) return c + 80;
    return c;
}

char32_t upper(char32_t c) {
    if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
    if (c < 0x100) return c >= 0xE0 && c <= 0xFE && c != 0xF7 ? c - 32 : c == 0xFF ? 0x178 : c;
    // Asks lower for the pair instead of repeating its exceptions: 0x101 becomes 0x100 because
    // lower(0x100) is 0x101, while 0x131 stays, as lower(0x130) isn't 0x131.
    if (c < 0x180) return lower(c) == c && c > 0x100 && lower(c - 1) == c ? c - 1 : c;
    if ((c >= 0x3B1 && c <= 0x3C9 && c != 0x3C2) || (c >= 0x430 && c <= 0x44F)) return c - 32;
    if (c >= 0x450 && c <= 0x45F) return c - 80;
    return c;
}

// The letter without its accent, so that names sort as in a telephone book.
char32_t base(char32_t c) {
    c = lower(c);
    if (c < 0xE0 || c > 0x17F) return c;
    // One letter for each character from 0xE0 to 0xFF, by position. It is read as unsigned, since
    // a signed char would turn 0xF7 into a huge number.
    static constexpr char latin[] = "aaaaaaaceeeeiiiidnooooo\xF7ouuuuyty";
    if (c <= 0xFF) return static_cast<unsigned char>(latin[c - 0xE0]);
    struct Range {
        char32_t last;
        char letter;
    };
    // An entry reaches from behind the one before it to its last character, so they must stay in
    // ascending order: for 0x119 the first end not below it is 0x11B, which gives 'e'.
    static constexpr Range extended[] = {{0x105, 'a'}, {0x10D, 'c'}, {0x111, 'd'}, {0x11B, 'e'}, {0x123, 'g'}, {0x127, 'h'}, {0x133, 'i'},
                                         {0x135, 'j'}, {0x138, 'k'}, {0x142, 'l'}, {0x14B, 'n'}, {0x153, 'o'}, {0x159, 'r'}, {0x161, 's'},
                                         {0x167, 't'}, {0x173, 'u'}, {0x175, 'w'}, {0x178, 'y'}, {0x17E, 'z'}, {0x17F, 's'}};
    for (const Range& range : extended)
        if (c <= range.last) return static_cast<unsigned char>(range.letter);
    return c;
}

// The first difference between base letters decides. The first accent difference is only
// remembered and counts if the bases are equal to the end, so "résumé" comes behind "resume" but
// before "resumf". Case alone leaves accents at 0. The shorter text is filled up with blanks, so
// trailing blanks make no difference.
int compareRest(const char* a, const char* endA, const char* b, const char* endB) {
    int accents = 0;
    while (a < endA || b < endB) {
        const char32_t x = a < endA ? nextCharacter(a, endA) : ' ';
        const char32_t y = b < endB ? nextCharacter(b, endB) : ' ';
        if (x == y) continue;
        const char32_t baseX = base(x), baseY = base(y);
        if (baseX != baseY) return baseX < baseY ? -1 : 1;
        const char32_t lowerX = lower(x), lowerY = lower(y);
        if (!accents && lowerX != lowerY) accents = lowerX < lowerY ? -1 : 1;
    }
    return accents;
}

// Tells how the rest of the longer text compares with blanks; control characters sort below a
// blank.
int blanksFrom(const char* at, const char* end) {
    for (; at < end; ++at)
        if (*at != ' ') return static_cast<unsigned char>(*at) < ' ' ? -1 : 1;
    return 0;
}

struct Pattern {
    const char* at;
    const char* end;
    char32_t escape;
};

// Reads a set behind its "[" and tells whether the character is in it; false in `closed` for a set without "]".
bool inSet(Pattern& pattern, char32_t c, bool& closed) {
    const char* at = pattern.at;
    const char* const end = pattern.end;
    const bool negated = at < end && *at == '^';
    if (negated) ++at;
    bool found = false;
    closed = false;
    while (at < end) {
        if (*at == ']') {
            ++at;
            closed = true;
            break;
        }
        // The loop goes on after a hit, because pattern.at must end up behind the "]". An escaped
        // character is taken as it is, so even a "]" can be a member.
        char32_t from = nextCharacter(at, end);
        if (pattern.escape && from == pattern.escape && at < end) from = nextCharacter(at, end);
        char32_t to = from;
        // A "-" right before the "]" is a member and no range: [a-] holds a and -.
        if (at + 1 < end && *at == '-' && at[1] != ']') {
            ++at;
            to = nextCharacter(at, end);
            if (pattern.escape && to == pattern.escape && at < end) to = nextCharacter(at, end);
        }
        const auto isUpTo = [](char32_t a, char32_t b) { // as they are sorted: é between e and f
            const char32_t x = base(lower(a)), y = base(lower(b));
            return x < y || (x == y && lower(a) <= lower(b));
        };
        // A range holds what sorts between its ends or has a number between them. [e-f] takes é by
        // the first rule, [A-z] takes _ by the second.
        found |= from == to ? lower(from) == lower(c) : (isUpTo(from, c) && isUpTo(c, to)) || (from <= c && c <= to);
    }
    if (closed) pattern.at = at;
    return found != negated;
}

// Only the last % has to be remembered: whatever an earlier one could take in addition, the last
// can take too. "%bd" on "abcbd" fails at a, then at c behind the first b, then at c itself, and
// fits from the second b on.
bool matches(const char* text, const char* textEnd, Pattern pattern) {
    const char* retryText = nullptr;
    const char* retryPattern = nullptr;
    for (;;) {
        bool same = false;
        if (pattern.at == pattern.end) {
            // Trailing blanks of the text don't count, those of the pattern do: 'abc ' is like
            // 'abc', but not the other way round.
            if (blanksFrom(text, textEnd) == 0) return true;
        } else {
            const char* const before = pattern.at;
            char32_t p = nextCharacter(pattern.at, pattern.end);
            bool literal = false;
            if (pattern.escape && p == pattern.escape && pattern.at < pattern.end) {
                p = nextCharacter(pattern.at, pattern.end);
                literal = true;
            }
            if (p == '%' && !literal) {
                while (pattern.at < pattern.end && *pattern.at == '%') ++pattern.at;
                if (pattern.at == pattern.end) return true;
                retryText = text;
                retryPattern = pattern.at;
                continue;
            }
            if (text < textEnd) {
                const char32_t c = nextCharacter(text, textEnd);
                if (literal)
                    same = lower(p) == lower(c);
                else if (p == '_')
                    same = true;
                else if (p == '[') {
                    bool closed = false;
                    same = inSet(pattern, c, closed) && closed;
                } else
                    same = p == c || lower(p) == lower(c);
            }
            if (same) continue;
            pattern.at = before;
        }
        if (!retryText || retryText >= textEnd) return false;
        // The % takes one more character and the pattern behind it starts over. It has to be a
        // whole character, or _ could meet half of one.
        nextCharacter(retryText, textEnd);
        text = retryText;
        pattern.at = retryPattern;
    }
}

template <class Change>
std::string changed(std::string_view text, Change change) {
    std::string result;
    result.reserve(text.size());
    const char* at = text.data();
    const char* const end = at + text.size();
    while (at < end) {
        if (static_cast<signed char>(*at) >= 0)
            result += static_cast<char>(change(static_cast<unsigned char>(*at++)));
        else
            appendCharacter(result, change(nextCharacter(at, end)));
    }
    return result;
}

} // namespace

int compareText(std::string_view a, std::string_view b) {
    const char* x = a.data();
    const char* y = b.data();
    const char* const endX = x + a.size();
    const char* const endY = y + b.size();
    while (x < endX && y < endY) {
        const unsigned char c = static_cast<unsigned char>(*x), d = static_cast<unsigned char>(*y);
        // Everything before this place was equal apart from case, so compareRest can start here.
        if ((c | d) & 0x80) return compareRest(x, endX, y, endY);
        if (c != d) {
            const int difference = lowerBytes[c] - lowerBytes[d];
            if (difference) return difference;
        }
        ++x;
        ++y;
    }
    return x < endX ? blanksFrom(x, endX) : y < endY ? -blanksFrom(y, endY) : 0;
}

bool likeText(std::string_view text, std::string_view pattern, char32_t escape) {
    return matches(text.data(), text.data() + text.size(), {pattern.data(), pattern.data() + pattern.size(), escape});
}

std::string upperText(std::string_view text) { return changed(text, upper); }

std::string lowerText(std::string_view text) { return changed(text, lower); }
std::string unaccentedText(std::string_view text) { return changed(text, base); }

// Needs at < end and moves on by at least one byte, so loops over it come to an end. A byte that
// can't begin a character or lacks its followers is returned alone, and the next call starts right
// behind it. For C3 A9, 0xC3 & 0x1F is 3, and 3 << 6 | 0x29 is 0xE9.
char32_t nextCharacter(const char*& at, const char* end) {
    const auto first = static_cast<unsigned char>(*at++);
    if (first < 0xC2 || first > 0xF4) return first;
    const int more = first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
    if (end - at < more) return first;
    char32_t c = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(at[i]);
        if ((next & 0xC0) != 0x80) return first;
        c = c << 6 | (next & 0x3F);
    }
    at += more;
    return c;
}

void appendCharacter(std::string& text, char32_t c) {
    if (c < 0x80)
        text += static_cast<char>(c);
    else if (c < 0x800) {
        text += static_cast<char>(0xC0 | c >> 6);
        text += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        text += static_cast<char>(0xE0 | c >> 12);
        text += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        text += static_cast<char>(0xF0 | c >> 18);
        text += static_cast<char>(0x80 | (c >> 12 & 0x3F));
        text += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (c & 0x3F));
    }
}

bool isAscii(std::string_view text) {
    const char* at = text.data();
    std::size_t left = text.size();
    for (; left >= 8; at += 8, left -= 8) {
        std::uint64_t eight;
        std::memcpy(&eight, at, 8);
        if (eight & 0x8080808080808080u) return false;
    }
    for (; left; --left)
        if (*at++ & 0x80) return false;
    return true;
}

// The result points into the given text, so it must not outlive it. A text of nothing but blanks
// gives an empty view.
std::string_view trimmedText(std::string_view text) {
    const std::size_t start = text.find_first_not_of(" \t\r\n");
    return start == std::string_view::npos ? std::string_view() : text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
}

std::size_t characterCount(std::string_view text) {
    if (isAscii(text)) return text.size();
    std::size_t count = 0;
    const char* at = text.data();
    for (const char* const end = at + text.size(); at < end; ++count) nextCharacter(at, end);
    return count;
}

// No character is shorter than a byte, so a number from the size on lies past the end, and behind
// `number` ASCII bytes the offset is the number itself. Otherwise it walks: character 2 of "aéb"
// begins at byte 3.
std::size_t characterOffset(std::string_view text, std::size_t number) {
    if (number >= text.size()) return text.size();
    if (isAscii(text.substr(0, number))) return number;
    const char* at = text.data();
    for (const char* const end = at + text.size(); number && at < end; --number) nextCharacter(at, end);
    return static_cast<std::size_t>(at - text.data());
}

} // namespace engine
