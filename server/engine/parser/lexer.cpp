/*
 * Cuts T-SQL text into tokens and turns literals into typed values. Lexer::next() skips blanks and
 * comments, chooses by the first one or two characters, and leaves longer forms to quoted() and
 * number(). A token holds offsets into the text and its starting line; the value of a literal goes
 * into m_literals and the token keeps its index. m_at and m_line move forward together, so code
 * that passes over a newline has to count it. shapeOf() runs the same lexer to replace literals in
 * a text by marks of their type.
 */
#include "engine/parser/lexer.h"

#include "engine/errors.h"
#include "engine/values/conversions.h"
#include "engine/values/text_order.h"

#include <charconv>

namespace engine {
namespace {

bool isLetter(char c) {
    // Bytes from 0x80 up count as letters, which keeps UTF-8 characters whole inside a word. # and
    // @ let the names of temporary tables and variables be read as one word.
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '#' || c == '@' || static_cast<unsigned char>(c) >= 0x80;
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isWordPart(char c) { return isLetter(c) || isDigit(c) || c == '$'; }
char lowerOf(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
char upperOf(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

} // namespace

// Only A to Z are folded, here and in upper() and lower(); other characters have to match byte for
// byte.
bool equalsNoCase(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (lowerOf(a[i]) != lowerOf(b[i])) return false;
    return true;
}

std::string upper(std::string_view text) {
    std::string result(text);
    for (char& c : result) c = upperOf(c);
    return result;
}

std::string lower(std::string_view text) {
    std::string result(text);
    for (char& c : result) c = lowerOf(c);
    return result;
}

// Removes the quotes or brackets, and an N in front of a quote, and halves doubled closing marks.
// Text that is not quoted comes back unchanged.
std::string unquote(std::string_view token) {
    if (!token.empty() && (token.front() == 'N' || token.front() == 'n') && token.size() > 1 && token[1] == '\'') token.remove_prefix(1);
    if (token.size() < 2 || (token.front() != '\'' && token.front() != '"' && token.front() != '[')) return std::string(token);
    const char close = token.front() == '[' ? ']' : token.front();
    token = token.substr(1, token.size() - 2);
    std::string result;
    result.reserve(token.size());
    while (true) {
        const auto mark = token.find(close);
        if (mark == std::string_view::npos) return result.append(token);
        // One closing mark is copied and its twin skipped: in it''s the mark is found at 2, it' is
        // appended, four characters are removed and s remains, giving it's. The min keeps the cut
        // within the text.
        result.append(token.substr(0, mark + 1));
        token.remove_prefix(std::min(mark + 2, token.size()));
    }
}

void Lexer::skipBlanks() {
    while (m_at < m_text.size()) {
        const char c = m_text[m_at];
        if (c == '\n') {
            ++m_line;
            ++m_at;
        } else if (static_cast<unsigned char>(c) <= ' ') {
            // none
            ++m_at;
        } else if (c == '\xC2' && m_at + 1 < m_text.size() && m_text[m_at + 1] == '\xA0') {
            // The two bytes are a no-break space in UTF-8. Left alone, the first would count as a
            // letter and begin a word.
            m_at += 2;
        } else if (c == '-' && m_at + 1 < m_text.size() && m_text[m_at + 1] == '-') {
            // Stops on the newline itself so that the next round counts the line. The min turns a
            // failed search into the end of the text.
            m_at = std::min(m_text.find('\n', m_at), m_text.size());
        } else if (c == '/' && m_at + 1 < m_text.size() && m_text[m_at + 1] == '*') {
            int depth = 0;
            do {
                if (m_at + 1 >= m_text.size()) throw failure(113, "Missing end comment mark '*/'.");
                if (m_text[m_at] == '/' && m_text[m_at + 1] == '*') {
                    ++depth;
                    m_at += 2;
                } else if (m_text[m_at] == '*' && m_text[m_at + 1] == '/') {
                    --depth;
                    m_at += 2;
                } else {
                    m_line += m_text[m_at] == '\n';
                    ++m_at;
                }
            } while (depth > 0);
        } else {
            return;
        }
    }
}

// Expects token.begin at the opening mark and finds the matching end. A doubled closing mark is
// content and the search goes on behind it.
Token Lexer::quoted(Token token, char close) {
    std::size_t at = token.begin + 1;
    while (true) {
        at = m_text.find(close, at);
        if (at == std::string_view::npos) {
            Error error = failure(105, "Unclosed quotation mark after the character string '" +
                                           std::string(m_text.substr(token.begin + 1, 100)) + "'.");
            // The error reports the line where the quote opened, as the end of the text would say
            // little.
            error.message.line = token.line;
            throw error;
        }
        if (at + 1 >= m_text.size() || m_text[at + 1] != close) break;
        at += 2;
    }
    // Newlines inside the quotes are counted for the tokens that follow; token.line stays at the
    // opening line.
    for (std::size_t i = m_at; i < at; ++i) m_line += m_text[i] == '\n';
    m_at = at + 1;
    token.end = static_cast<std::uint32_t>(m_at);
    return token;
}

Token Lexer::number(Token token) {
    Literal literal;
    if (m_text[m_at] == '0' && m_at + 1 < m_text.size() && lowerOf(m_text[m_at + 1]) == 'x') {
        m_at += 2;
        const std::size_t first = m_at;
        while (m_at < m_text.size() && hexDigit(m_text[m_at]) >= 0) ++m_at;
        Blob bytes;
        std::size_t at = first;
        // 0xABC becomes the bytes 0A and BC. After the odd digit an even number is left, so the
        // pairs below cannot run past the end.
        if ((m_at - first) % 2) // an odd first digit stands alone
            bytes.push_back(static_cast<std::uint8_t>(hexDigit(m_text[at++])));
        for (; at < m_at; at += 2) bytes.push_back(static_cast<std::uint8_t>(hexDigit(m_text[at]) * 16 + hexDigit(m_text[at + 1])));
        literal.type = {Type::VarBinary, static_cast<int>(bytes.size())};
        literal.value = std::move(bytes);
    } else {
        std::size_t end = m_at;
        int whole = 0, scale = 0;
        bool point = false, exponent = false;
        for (; end < m_text.size(); ++end) {
            const char c = m_text[end];
            if (isDigit(c)) {
                ++(point ? scale : whole);
            } else if (c == '.' && !point) {
                point = true;
            } else {
                break;
            }
        }
        if (end < m_text.size() && lowerOf(m_text[end]) == 'e') {
            std::size_t next = end + 1;
            if (next < m_text.size() && (m_text[next] == '+' || m_text[next] == '-')) ++next;
            // An e counts as an exponent only if a digit follows, perhaps after a sign. Otherwise
            // end stays before it and the letter begins the next token.
            if (next < m_text.size() && isDigit(m_text[next])) {
                exponent = true;
                for (end = next; end < m_text.size() && isDigit(m_text[end]);) ++end;
            }
        }
        const char* first = m_text.data() + m_at;
        const char* last = m_text.data() + end;
        std::int64_t integer = 0;
        // Digits alone become an integer: 2147483647 is an Int, and 2147483648 is a Decimal of
        // precision 10. A number too large for 64 bits fails here and goes on as a floating point
        // value.
        if (!point && !exponent && std::from_chars(first, last, integer).ec == std::errc()) {
            literal.value = integer;
            literal.type.type = integer <= 0x7fffffff ? Type::Int : Type::Decimal;
            if (literal.type.type == Type::Decimal) literal.type.precision = whole;
        } else {
            const std::string text(first, last);
            double value = 0;
            if (std::from_chars(first, last, value).ec != std::errc())
                throw failure(168, "The floating point value '" + text + "' is out of the range of computer representation (8 bytes).");
            // 1e3 is a Float. 12.50 has two digits on either side of the point and becomes a
            // Decimal of precision 4 and scale 2; 1234567890.12 takes the last branch, with
            // precision 12 and scale 2.
            if (exponent)
                literal.type.type = Type::Float;
            else if (whole < 10) // as many decimals as are kept
                literal.type = {Type::Decimal, 0, std::max(std::min(whole + scale, 16), 1), std::min(scale, 16 - whole)};
            else
                literal.type = {Type::Decimal, 0, std::min(whole + scale, 38), std::min(scale, 38)};
            if (literal.type.type == Type::Decimal && whole >= 10)
                convert(text, {Type::VarChar, static_cast<int>(text.size())},
                        literal.type); // refuses too many digits
            literal.value = value;
        }
        m_at = end;
    }
    token.kind = Token::Kind::Literal;
    token.end = static_cast<std::uint32_t>(m_at);
    // The index is the size before the push, so it names the literal added on the next line.
    token.literal = static_cast<int>(m_literals.size());
    m_literals.push_back(std::move(literal));
    return token;
}

Token Lexer::next() {
    skipBlanks();
    Token token;
    token.begin = token.end = static_cast<std::uint32_t>(m_at);
    token.line = m_line;
    // At the end the token goes back empty with its default kind, which callers such as shapeOf()
    // see as End.
    if (m_at >= m_text.size()) return token;
    const char c = m_text[m_at];
    const char after = m_at + 1 < m_text.size() ? m_text[m_at + 1] : '\0';
    const bool national = (c == 'N' || c == 'n') && after == '\'';
    if (c == '\'' || national || (c == '"' && !m_quotedIdentifier)) {
        Token inner = token;
        // quoted() needs to start at the quote itself, so the inner token leaves out the N, while
        // the outer one keeps it in its range.
        inner.begin += national;
        m_at += national;
        token.end = quoted(inner, m_text[m_at]).end;
        token.kind = Token::Kind::Literal;
        token.literal = static_cast<int>(m_literals.size());
        std::string text = unquote(m_text.substr(inner.begin, token.end - inner.begin));
        const int length = static_cast<int>(characterCount(text));
        const int most = national ? 4000 : 8000;
        // The length counts characters, not bytes. Above 4000 for N'...' or 8000 otherwise, the
        // type becomes the Max form.
        m_literals.push_back({Value(std::move(text)), {national ? Type::NVarChar : Type::VarChar, length > most ? DataType::Max : length}});
        return token;
    }
    if (isLetter(c)) {
        while (m_at < m_text.size() && isWordPart(m_text[m_at])) ++m_at;
        token.kind = c == '@' ? Token::Kind::Variable : Token::Kind::Word;
    } else if (c == '"' || c == '[') {
        token.kind = Token::Kind::Quoted;
        return quoted(token, c == '[' ? ']' : '"');
    } else if (isDigit(c) || (c == '.' && isDigit(after))) {
        return number(token);
    } else if (c == '$' && (isDigit(after) || after == '.')) { // money
        ++m_at;
        token = number(token);
        Literal& literal = m_literals.back();
        // An amount without decimals was read as an integer; it is made a double so that $5 and
        // $5.00 hold the same kind of value.
        if (const auto* integer = std::get_if<std::int64_t>(&literal.value)) literal.value = static_cast<double>(*integer);
        literal.type = {Type::Money};
        return token;
    } else {
        token.kind = c == '?' ? Token::Kind::Marker : Token::Kind::Symbol;
        // Longer operators have to be recognised first, or <= would come out as two tokens.
        const bool two = ((c == '<' || c == '>' || c == '!') && after == '=') || (c == '<' && after == '>') ||
                         (c == '!' && (after == '<' || after == '>')) ||
                         (after == '=' && (c == '+' || c == '-' || c == '*' || c == '/' || c == '%' || c == '&' || c == '|' || c == '^'));
        m_at += two ? 2 : 1;
    }
    token.end = static_cast<std::uint32_t>(m_at);
    return token;
}

// Gives the text with each literal replaced by a short mark and hands the values over separately.
// a = 5 and a = 7 share one shape; blanks and comments are copied as they stand, so a different
// spacing gives a different shape.
std::string shapeOf(std::string_view text, bool quotedIdentifier, std::vector<Literal>& literals) {
    std::string shape;
    shape.reserve(text.size());
    Lexer lexer(text, quotedIdentifier);
    std::size_t copied = 0;
    while (true) {
        const Token token = lexer.next();
        if (token.kind == Token::Kind::End) break;
        if (token.kind != Token::Kind::Literal) continue;
        shape.append(text.substr(copied, token.begin - copied));
        const DataType& type = lexer.literals().back().type;
        // Adding 1 keeps a type numbered 0 from putting a null character into the shape. Of a
        // Decimal the scale is marked too, but lengths and precision are left out.
        shape.push_back(static_cast<char>(1 + static_cast<int>(type.type)));
        if (type.type == Type::Decimal) shape.push_back(static_cast<char>('0' + type.scale));
        if (const auto* text = std::get_if<std::string>(&lexer.literals().back().value)) // LIKE looks in an index or not
            shape.push_back(!text->empty() && std::string_view("%_[").find((*text)[0]) != std::string_view::npos ? '%' : 'a');
        shape.push_back('\x7f');
        // The next copy starts behind this literal, so its own text never enters the shape.
        copied = token.end;
    }
    shape.append(text.substr(copied));
    literals = std::move(lexer.literals());
    return shape;
}

} // namespace engine
