#pragma once

#include "engine/engine.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Token {
    enum class Kind : std::uint8_t { Word, Quoted, Variable, Literal, Marker, Symbol, End };
    Kind kind = Kind::End;
    std::uint32_t begin = 0, end = 0; // where it stands in the text
    int line = 1;
    int literal = -1; // which of the text's literals
};

struct Literal {
    Value value;
    DataType type;
};

// Reads T-SQL token by token. Literals are numbered in their order, so that two texts which differ only in
// them share one translation.
class Lexer {
public:
    Lexer(std::string_view text, bool quotedIdentifier) : m_text(text), m_quotedIdentifier(quotedIdentifier) {}

    Token next(); // throws Error 102, 105, 113
    std::vector<Literal>& literals() { return m_literals; }

private:
    void skipBlanks();
    Token number(Token token);
    Token quoted(Token token, char close);

    std::string_view m_text;
    std::size_t m_at = 0;
    int m_line = 1;
    bool m_quotedIdentifier;
    std::vector<Literal> m_literals;
};

// The text with a mark in the place of each literal. Blanks and comments stay as they are.
std::string shapeOf(std::string_view text, bool quotedIdentifier, std::vector<Literal>& literals);

// A text between quotes or brackets without them, its doubled closing marks single.
std::string unquote(std::string_view token);

bool equalsNoCase(std::string_view a, std::string_view b);
std::string upper(std::string_view text);
std::string lower(std::string_view text);

} // namespace engine
