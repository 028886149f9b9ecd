/*
 * Cuts RTF source into tokens, one for each call of next(), until a token of kind End says that
 * nothing is left. Names, text and binary bytes are views into the source and not copies, so its
 * bytes must outlive the tokens. The only state that changes is the read position, which moveTo()
 * can set back to a token's begin.
 */
#include "platform/rich_text/rtf_tokens.h"

#include <algorithm>

namespace rtf {

static bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
static bool isDigit(char c) { return c >= '0' && c <= '9'; }

static int hexDigit(char c) {
    if (isDigit(c)) return c - '0';
    c |= 0x20;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

Token Tokens::next() {
    while (at_ < source_.size() && (source_[at_] == '\r' || source_[at_] == '\n' || source_[at_] == '\0')) ++at_;
    Token token;
    token.begin = qsizetype(at_);
    if (at_ >= source_.size()) return token;
    switch (source_[at_]) {
    case '{':
        ++at_;
        token.kind = Token::Open;
        return token;
    case '}':
        ++at_;
        token.kind = Token::Close;
        return token;
    case '\\': ++at_; return controlWord(token);
    default: break;
    }
    const size_t begin = at_;
    // Where nothing is found the result is npos, and the minimum turns that into the end of the
    // source.
    at_ = std::min(source_.find_first_of(std::string_view("{}\\\r\n\0", 6), at_), source_.size());
    token.kind = Token::Text;
    token.text = source_.substr(begin, at_ - begin);
    return token;
}

Token Tokens::controlWord(Token token) {
    token.kind = Token::Word;
    if (at_ >= source_.size()) return token;
    const size_t begin = at_;
    if (!isLetter(source_[at_])) {
        ++at_;
        token.text = source_.substr(begin, 1);
        // \'e9 gives 14 * 16 + 9 = 233. Without two hex digits the token stays a Word, and the
        // characters after the quote are read next.
        if (token.text == "'" && at_ + 1 < source_.size()) {
            const int high = hexDigit(source_[at_]), low = hexDigit(source_[at_ + 1]);
            if (high >= 0 && low >= 0) {
                at_ += 2;
                token.kind = Token::Byte;
                token.value = high * 16 + low;
            }
        }
        return token;
    }
    while (at_ < source_.size() && isLetter(source_[at_])) ++at_;
    token.text = source_.substr(begin, at_ - begin);
    const bool negative = at_ + 1 < source_.size() && source_[at_] == '-' && isDigit(source_[at_ + 1]);
    if (negative) ++at_;
    long long value = 0;
    while (at_ < source_.size() && isDigit(source_[at_])) {
        // Capping at every digit keeps the product from overflowing and the result within an int,
        // also when negated.
        value = std::min(value * 10 + (source_[at_++] - '0'), 2'000'000'000LL);
        token.hasValue = true;
    }
    token.value = int(negative ? -value : value);
    if (at_ < source_.size() && source_[at_] == ' ') ++at_;
    if (token.text == "bin" && token.value > 0) {
        // Raw bytes may hold braces and backslashes, so they are taken by count, cut to what is
        // left.
        const size_t length = std::min(size_t(token.value), source_.size() - at_);
        token.kind = Token::Binary;
        token.text = source_.substr(at_, length);
        at_ += length;
    }
    return token;
}

} // namespace rtf
