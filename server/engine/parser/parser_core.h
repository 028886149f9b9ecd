#pragma once

#include "engine/parser/parser.h"

#include <string>
#include <unordered_map>

namespace engine {

// Its parts lie in the files parse_*.cpp.
class Parser {
public:
    Parser(std::string_view text, const ParserOptions& options, bool keepLiterals);

    std::shared_ptr<Program> batch(const std::vector<Parameter>& parameters);
    std::shared_ptr<Module> module();
    ExpressionPtr expression(); // conditions too
    bool atEnd() const { return m_tokens[m_at].kind == Token::Kind::End; }
    [[noreturn]] void refuse() const;

private:
    friend struct Depth;

    // tokens
    const Token& token(int ahead = 0) const;
    const std::string& word(int ahead = 0) const; // in upper case; empty for what is no word
    std::string_view source(const Token& token) const;
    bool is(std::string_view word, int ahead = 0) const { return this->word(ahead) == word; }
    bool isSymbol(std::string_view symbol, int ahead = 0) const;
    bool accept(std::string_view word);
    bool acceptSymbol(std::string_view symbol);
    void expect(std::string_view word);
    void expectSymbol(std::string_view symbol);
    bool isIdentifier(int ahead = 0) const;
    std::string identifier();
    Name name();           // also #t and @t
    Value constantValue(); // a literal that shapes the statement
    std::int64_t constantInteger();
    std::string textFrom(std::uint32_t begin) const; // up to the last token taken
    void skipParentheses();

    // expressions
    ExpressionPtr make(Expression::Kind kind) const;
    ExpressionPtr taken(Expression::Kind kind); // and goes on to the next token
    ExpressionPtr conjunction();
    ExpressionPtr negation();
    Expression::Kind comparison() const;
    ExpressionPtr compared(Expression::Kind comparison, ExpressionPtr left);
    ExpressionPtr predicate();
    ExpressionPtr chain(std::initializer_list<std::pair<const char*, Expression::Kind>> operators, ExpressionPtr (Parser::*operand)());
    ExpressionPtr sum();
    ExpressionPtr product();
    ExpressionPtr unary();
    ExpressionPtr primary();
    ExpressionPtr reservedWord();
    ExpressionPtr columnOrCall();
    ExpressionPtr call(std::string name, Name schema);
    void ordering(Expression& call); // ORDER BY in OVER and WITHIN GROUP
    void over(Expression& call);
    std::string frameEdge();
    ExpressionPtr xmlValue(ExpressionPtr query);
    ExpressionPtr caseExpression();
    ExpressionPtr escape();
    ExpressionPtr odbcConversion(); // {fn ...}, {d '...'}, {ts '...'}
    int variable(std::string_view name);

    // queries
    QueryPtr query(); // with ORDER BY
    std::vector<Query::Common> commons();
    void xml(Query& query);
    QueryPtr queryTerm();
    QueryPtr intersection();
    QueryPtr querySpecification();
    static QueryPtr joined(QueryPtr left, Query::Set set, QueryPtr right);
    QueryPtr select();
    void orderBy(Query& query);
    Item item();
    ExpressionPtr oneValue();                       // no star
    Expression::Kind compound(int ahead = 0) const; // the operation of += and the like, or Null
    ExpressionPtr combined(ExpressionPtr old);
    std::unique_ptr<Source> source();
    std::unique_ptr<Source> sourceItem();
    std::unique_ptr<Source> sourceInParentheses();
    std::unique_ptr<Source> textSearch(); // CONTAINSTABLE, FREETEXTTABLE
    Source::Join joinWord();              // LEFT OUTER and the like; Inner where nothing is said
    std::vector<std::unique_ptr<Source>> fromList();
    void hints();
    std::string aliasOrNothing();

    // statements
    struct Locks;
    void statement();
    Step& add(Step::Kind kind);
    int here() const { return static_cast<int>(m_program->steps.size()); }
    void giveTable();
    void selectStatement();
    void ifStatement();
    void whileStatement();
    void beginStatement();
    int statements(bool block); // to its END, or to that of the text; how many there are
    void returnStatement();
    void declare();
    void set();
    void option(Step& step);
    void execute(bool word);
    void callEscape();
    void arguments(Step& step, bool parenthesised);
    void insert();
    void update();
    void deletion();
    void transaction(std::string_view verb);
    void raiseError();
    void cursorStatement();
    void declareCursor(std::string name);
    void output(Step& step);
    void limit(Step& step);
    void choice(Step& step);

    // definitions
    void create(bool alter);
    void createTable();
    void alterTable();
    void switchTriggers();
    void tableElements(Step& step);
    void mask(ColumnDefinition& column);
    void columnDefinition(Step& step);
    bool constraint(Step& step, const std::string& column);
    void keyConstraint(Constraint& result, const std::string& column); // PRIMARY KEY, UNIQUE
    void foreignKey(Constraint& result, const std::string& column);
    std::string referentialAction();
    void drop();
    bool acceptIfExists();
    void createIndex(bool unique);
    void fullText(std::string_view verb);
    void loginStatement(std::string_view verb);
    void permission();
    void securityPolicy();
    void backup();
    void consistencyCheck();
    std::vector<std::string> columnList();
    DataType type(std::string& userType);
    std::string expressionText();
    ModuleParameter parameter();
    void parameters(Module& module);
    void moduleOptions(Module& module);
    void view(Module& view);
    void triggerHead(Module& trigger);
    bool functionHead(Module& function);
    void checkFunction() const;
    void endOfText();

    std::string_view m_text;
    ParserOptions m_options;
    bool m_keepLiterals; // literals stay numbered; otherwise each becomes a constant
    std::vector<Token> m_tokens;
    std::vector<std::string> m_words;
    std::vector<Literal> m_literals;
    std::size_t m_at = 0;
    int m_depth = 0;
    std::shared_ptr<Program> m_program;
    std::unordered_map<std::string, int> m_variables;
    struct Loop {
        int start;
        std::vector<int> breaks;
    };
    std::vector<Loop> m_loops;
    std::unordered_map<std::string, int> m_labels;
    std::vector<std::pair<int, std::string>> m_gotos;
    int m_markers = 0;
    std::string m_returnTable; // of a function of several statements
    bool m_locks = false;      // a hint of the statement that is read
};

struct Depth { // keeps nested texts from exhausting the stack
    explicit Depth(Parser& parser);
    ~Depth() { --m_parser.m_depth; }
    Parser& m_parser;
};

bool isReserved(const std::string& upperWord);

} // namespace engine
