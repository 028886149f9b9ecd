/*
 * Splits a text into tokens once and gives the grammar methods their means to walk over them. The
 * constructor fills m_tokens and the parallel m_words, and m_at is the position that all methods
 * share. The accept methods move on only when they match, the expect methods call refuse() when
 * they don't, and refuse() always throws. The parse functions at the end build a Parser for one
 * text and run it. Program's methods swap literal values, so that a parsed program can serve
 * another text.
 */
#include "engine/parser/parser_core.h"

#include "engine/errors.h"

#include <iterator>
#include <sstream>
#include <unordered_set>

namespace engine {
namespace {

// These two are returned by reference for positions past the last token, so callers can look ahead
// without checking the length.
const Token endToken;
const std::string noWord;

} // namespace

// Both own a std::unique_ptr<Query>, and Query is only declared where they are defined. Their
// destructors have to be defined where Query is complete.
Expression::~Expression() = default;
Source::~Source() = default;

// Literals are matched by position, and fixed must be at least as long as literals. Fixed ones
// keep their value because it shaped the program.
void Program::take(const std::vector<Literal>& current) {
    for (std::size_t i = 0; i < literals.size() && i < current.size(); ++i)
        if (!fixed[i]) literals[i].value = current[i].value;
}

// Clears strings of more than 1000 bytes: 1000 stays, 1001 goes. take() has to supply the values
// again before the program is next used. Fixed literals stay, as take() would not restore them.
void Program::dropLong() {
    for (std::size_t i = 0; i < literals.size(); ++i)
        if (const auto* text = std::get_if<std::string>(&literals[i].value); text && text->size() > 1000 && !fixed[i])
            literals[i].value = {};
}

// Expects upper case, since the lookup is exact. The set is built on the first call and kept.
bool isReserved(const std::string& word) {
    static const std::unordered_set<std::string> words = [] {
        // Each piece of the text must end with a space, or its last word would merge with the
        // first word of the next piece.
        std::istringstream all("ADD ALL ALTER AND ANY AS ASC AUTHORIZATION BACKUP BEGIN BETWEEN BREAK BROWSE BULK BY CASCADE CASE "
                               "CHECK CHECKPOINT CLOSE CLUSTERED COALESCE COLLATE COLUMN COMMIT COMPUTE CONSTRAINT CONTAINS "
                               "CONTAINSTABLE CONTINUE CONVERT CREATE CROSS CURRENT CURRENT_DATE CURRENT_TIME CURRENT_TIMESTAMP "
                               "CURRENT_USER CURSOR DATABASE DBCC DEALLOCATE DECLARE DEFAULT DELETE DENY DESC DISK DISTINCT "
                               "DISTRIBUTED DOUBLE DROP DUMP ELSE END ERRLVL ESCAPE EXCEPT EXEC EXECUTE EXISTS EXIT EXTERNAL FETCH "
                               "FILE FILLFACTOR FOR FOREIGN FREETEXT FREETEXTTABLE FROM FULL FUNCTION GOTO GRANT GROUP HAVING "
                               "HOLDLOCK IDENTITY IDENTITYCOL IDENTITY_INSERT IF IN INDEX INNER INSERT INTERSECT INTO IS JOIN KEY "
                               "KILL LEFT LIKE LINENO LOAD MERGE NATIONAL NOCHECK NONCLUSTERED NOT NULL NULLIF OF OFF OFFSETS ON "
                               "OPEN OPENDATASOURCE OPENQUERY OPENROWSET OPENXML OPTION OR ORDER OUTER OVER PERCENT PIVOT PLAN "
                               "PRECISION PRIMARY PRINT PROC PROCEDURE PUBLIC RAISERROR READ READTEXT RECONFIGURE REFERENCES "
                               "REPLICATION RESTORE RESTRICT RETURN REVERT REVOKE RIGHT ROLLBACK ROWCOUNT ROWGUIDCOL RULE SAVE "
                               "SCHEMA SECURITYAUDIT SELECT SESSION_USER SET SETUSER SHUTDOWN SOME STATISTICS SYSTEM_USER TABLE "
                               "TABLESAMPLE TEXTSIZE THEN TO TOP TRAN TRANSACTION TRIGGER TRUNCATE TRY_CONVERT TSEQUAL UNION UNIQUE "
                               "UNPIVOT UPDATE UPDATETEXT USE USER VALUES VARYING VIEW WAITFOR WHEN WHERE WHILE WITH WITHIN "
                               "WRITETEXT ");
        return std::unordered_set<std::string>(std::istream_iterator<std::string>(all), {});
    }();
    return words.contains(word);
}

// Allows 250 levels and throws at the 251st. The destructor does not run for an object whose
// constructor throws, so the count is taken back by hand first.
Depth::Depth(Parser& parser) : m_parser(parser) {
    if (++parser.m_depth > 250) {
        --parser.m_depth;
        throw failure(191, "Some part of your SQL statement is nested too deeply. Rewrite the query or break it up "
                           "into smaller queries.");
    }
}

// Only a view of the text is kept, so the text must outlive the parser. The End token is stored
// too, which gives atEnd() an element to look at. Tokens that are not bare words get an empty
// entry in m_words, so a quoted [select] never matches a keyword.
Parser::Parser(std::string_view text, const ParserOptions& options, bool keepLiterals)
    : m_text(text), m_options(options), m_keepLiterals(keepLiterals), m_program(std::make_shared<Program>()) {
    Lexer lexer(text, options.quotedIdentifier);
    do {
        m_tokens.push_back(lexer.next());
        m_words.push_back(m_tokens.back().kind == Token::Kind::Word ? upper(source(m_tokens.back())) : std::string());
    } while (m_tokens.back().kind != Token::Kind::End);
    m_literals = std::move(lexer.literals());
    m_program->fixed.resize(m_literals.size());
}

const Token& Parser::token(int ahead) const { return m_at + ahead < m_tokens.size() ? m_tokens[m_at + ahead] : endToken; }

const std::string& Parser::word(int ahead) const { return m_at + ahead < m_words.size() ? m_words[m_at + ahead] : noWord; }

std::string_view Parser::source(const Token& token) const { return m_text.substr(token.begin, token.end - token.begin); }

bool Parser::isSymbol(std::string_view symbol, int ahead) const {
    const Token& t = token(ahead);
    return t.kind == Token::Kind::Symbol && source(t) == symbol;
}

// The word must be given in upper case, as m_words holds upper case.
bool Parser::accept(std::string_view word) {
    if (!is(word)) return false;
    ++m_at;
    return true;
}

bool Parser::acceptSymbol(std::string_view symbol) {
    if (!isSymbol(symbol)) return false;
    ++m_at;
    return true;
}

void Parser::expect(std::string_view word) {
    if (!accept(word)) refuse();
}

void Parser::expectSymbol(std::string_view symbol) {
    if (!acceptSymbol(symbol)) refuse();
}

void Parser::refuse() const {
    const Token& t = token();
    // At the end of the text the last real token is reported instead: "SELECT 1 +" complains near
    // "+".
    const Token& shown = t.kind == Token::Kind::End && m_at > 0 ? m_tokens[m_at - 1] : t;
    // Comes before the test for reserved words, because PIVOT, MERGE and others here are reserved
    // and would otherwise be reported as plain syntax errors.
    for (const char* missing : {"PIVOT", "UNPIVOT", "ROLLUP", "CUBE", "SETS", "MERGE", "TABLESAMPLE", "OPENQUERY", "OPENROWSET"})
        if (shown.kind == Token::Kind::Word && equalsNoCase(source(shown), missing))
            throw failure(50000, std::string(missing) + " is not supported by the embedded server.");
    if (shown.kind == Token::Kind::Word && isReserved(upper(source(shown)))) {
        Error error = failure(156, "Incorrect syntax near the keyword '" + std::string(source(shown)) + "'.");
        error.message.line = shown.line;
        throw error;
    }
    throw syntaxError(shown.kind == Token::Kind::Literal ? unquote(source(shown)) : source(shown), shown.line);
}

// Quoting lifts the ban on reserved words: [order] is an identifier, a bare order is not.
bool Parser::isIdentifier(int ahead) const {
    const Token& t = token(ahead);
    return t.kind == Token::Kind::Quoted || (t.kind == Token::Kind::Word && !isReserved(word(ahead)));
}

std::string Parser::identifier() {
    if (!isIdentifier()) refuse();
    return unquote(source(m_tokens[m_at++]));
}

Name Parser::name() {
    Name result;
    result.line = token().line;
    if (token().kind == Token::Kind::Variable) {
        result.object = source(m_tokens[m_at++]);
        return result;
    }
    result.object = identifier();
    // Each dot shifts the parts one place to the left. For a.b.c, the first dot gives schema a and
    // object b, the second database a, schema b and object c. A fourth part pushes the server's
    // name out. In db..t the object stays empty at the second dot, which leaves the schema empty.
    // After a dot even a reserved word is taken as a name.
    while (isSymbol(".")) {
        ++m_at;
        result.database = std::move(result.schema);
        result.schema = std::move(result.object);
        result.object.clear();
        if (!isSymbol(".")) result.object = token().kind == Token::Kind::Word ? unquote(source(m_tokens[m_at++])) : identifier();
    }
    return result;
}

// Marks the literal as fixed, so take() will not replace a value on which the shape of the
// statement depends.
Value Parser::constantValue() {
    const Token& t = token();
    if (t.kind != Token::Kind::Literal) refuse();
    m_program->fixed[t.literal] = true;
    ++m_at;
    return m_literals[t.literal].value;
}

std::int64_t Parser::constantInteger() {
    const bool minus = acceptSymbol("-");
    const Value value = constantValue();
    const auto* integer = std::get_if<std::int64_t>(&value);
    if (!integer) {
        // constantValue() has already moved on; stepping back makes the error name the literal and
        // not the token after it.
        --m_at;
        refuse();
    }
    return minus ? -*integer : *integer;
}

// Ends with the last token taken, so blanks after it are left out. begin must not lie beyond that
// end, because the length is an unsigned difference.
std::string Parser::textFrom(std::uint32_t begin) const {
    return m_at == 0 ? std::string() : std::string(m_text.substr(begin, m_tokens[m_at - 1].end - begin));
}

void Parser::skipParentheses() {
    expectSymbol("(");
    for (int depth = 1; depth > 0; ++m_at) {
        if (atEnd()) refuse();
        // Adds 1 for "(", takes 1 for ")" and leaves other tokens at 0. For "(a(b)c)" the depth
        // goes 1, 2, 1, 0, and the loop's increment still steps over the last parenthesis.
        depth += isSymbol("(") - isSymbol(")");
    }
}

std::shared_ptr<Expression> parseExpression(std::string_view text, const ParserOptions& options) {
    Parser parser(text, options, false);
    std::shared_ptr<Expression> result = parser.expression();
    // Without this, "1 2" would pass as the expression 1 and the rest would go unnoticed.
    if (!parser.atEnd()) parser.refuse();
    return result;
}

// Literals stay numbered here, which is what lets take() put in the values of another text. The
// other two entry points turn them into constants.
std::shared_ptr<Program> parseBatch(std::string_view text, const ParserOptions& options, const std::vector<Parameter>& parameters) {
    return Parser(text, options, true).batch(parameters);
}

std::shared_ptr<Module> parseModule(std::string_view text, const ParserOptions& options) { return Parser(text, options, false).module(); }

} // namespace engine
