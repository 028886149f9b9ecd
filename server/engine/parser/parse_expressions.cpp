/*
 * Reads expressions by recursive descent and returns trees whose nodes own their operands. The
 * loosest operators are read first: expression() takes OR, conjunction() AND, negation() NOT,
 * predicate() the comparisons, then come sum(), product(), unary() and primary(). Each level asks
 * the next for its operands, and parentheses lead from primary() back to expression(). Reading
 * moves m_at forward, and a method leaves it on the first token that it doesn't use. The Depth
 * objects span the nested calls wherever the recursion can return to itself.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"
#include "engine/values/conversions.h"

#include <algorithm>
#include <array>
#include <unordered_map>
#include <unordered_set>

namespace engine {

using Kind = Expression::Kind;

// The line comes from the current token, so a node should be made before its first token is
// passed.
ExpressionPtr Parser::make(Kind kind) const {
    auto result = std::make_unique<Expression>();
    result->kind = kind;
    result->line = token().line;
    return result;
}

// For nodes that begin with a token of their own: the node is made first and gets that token's
// line, then the token is passed.
ExpressionPtr Parser::taken(Kind kind) {
    ExpressionPtr result = make(kind);
    ++m_at;
    return result;
}

// A run of ORs becomes one flat node: a OR b OR c has three arguments. A single operand is
// returned as it is, without a node around it.
ExpressionPtr Parser::expression() {
    const Depth depth(*this);
    ExpressionPtr left = conjunction();
    if (!is("OR")) return left;
    auto result = make(Kind::Or);
    result->arguments.push_back(std::move(left));
    while (accept("OR")) result->arguments.push_back(conjunction());
    return result;
}

// Read below OR, so that a OR b AND c becomes Or(a, And(b, c)).
ExpressionPtr Parser::conjunction() {
    ExpressionPtr left = negation();
    if (!is("AND")) return left;
    auto result = make(Kind::And);
    result->arguments.push_back(std::move(left));
    while (accept("AND")) result->arguments.push_back(negation());
    return result;
}

// NOT covers a whole predicate but no AND: NOT a = 1 AND b = 2 becomes And(Not(a = 1), b = 2). It
// calls itself, so NOT NOT a nests.
ExpressionPtr Parser::negation() {
    if (!is("NOT")) return predicate();
    const Depth depth(*this);
    auto result = taken(Kind::Not);
    result->arguments.push_back(negation());
    return result;
}

// The comparison that comes next, or Null.
Kind Parser::comparison() const {
    static constexpr std::array comparisons{
        std::pair{"=", Kind::Equal},      std::pair{"<>", Kind::NotEqual},     std::pair{"!=", Kind::NotEqual},
        std::pair{"<=", Kind::LessEqual}, std::pair{">=", Kind::GreaterEqual}, std::pair{"<", Kind::Less},
        std::pair{">", Kind::Greater},    std::pair{"!<", Kind::GreaterEqual}, std::pair{"!>", Kind::LessEqual}};
    if (token().kind == Token::Kind::Symbol)
        for (const auto& [symbol, kind] : comparisons)
            if (isSymbol(symbol)) return kind;
    return Kind::Null;
}

// The current token must be the operator. For a > ALL (SELECT ...) the node's kind becomes All and
// Greater moves to its comparison field; SOME is the same as ANY.
ExpressionPtr Parser::compared(Kind comparison, ExpressionPtr left) {
    auto result = taken(comparison);
    result->arguments.push_back(std::move(left));
    if (!is("ANY") && !is("SOME") && !is("ALL")) {
        result->arguments.push_back(sum());
        return result;
    }
    result->kind = is("ALL") ? Kind::All : Kind::Any;
    result->comparison = comparison;
    ++m_at;
    expectSymbol("(");
    result->query = query();
    expectSymbol(")");
    return result;
}

ExpressionPtr Parser::predicate() {
    if (is("EXISTS")) {
        auto result = taken(Kind::Exists);
        expectSymbol("(");
        result->query = query();
        expectSymbol(")");
        return result;
    }
    // What is read so far becomes the left operand of the next predicate, until none follows.
    ExpressionPtr left = sum();
    while (true) {
        if (const Kind kind = comparison(); kind != Kind::Null) {
            left = compared(kind, std::move(left));
            continue;
        }
        if (is("IS")) {
            ++m_at;
            const bool negated = accept("NOT");
            expect("NULL");
            auto result = make(negated ? Kind::IsNotNull : Kind::IsNull);
            result->arguments.push_back(std::move(left));
            left = std::move(result);
            continue;
        }
        // NOT is taken only if LIKE, IN or BETWEEN is next. Otherwise it stays unread and the loop
        // ends.
        const bool negated = is("NOT") && (is("LIKE", 1) || is("IN", 1) || is("BETWEEN", 1));
        if (negated) ++m_at;
        // accept() passes the keyword as it finds it. With Null nothing was consumed, and the
        // caller goes on at the same token.
        const Kind kind = accept("LIKE") ? Kind::Like : accept("BETWEEN") ? Kind::Between : accept("IN") ? Kind::InList : Kind::Null;
        if (kind == Kind::Null) return left;
        auto result = make(kind);
        result->negated = negated;
        result->arguments.push_back(std::move(left));
        if (kind == Kind::InList) {
            expectSymbol("(");
            // A query may stand in further parentheses. In a list the tested value is arguments[0]
            // and the candidates follow from index 1.
            if (is("SELECT") || (isSymbol("(") && is("SELECT", 1))) {
                result->kind = Kind::InQuery;
                result->query = query();
            } else {
                do result->arguments.push_back(sum());
                while (acceptSymbol(","));
            }
            expectSymbol(")");
        } else {
            result->arguments.push_back(sum());
        }
        // This AND belongs to BETWEEN. The bounds are read by sum(), which stops at it, and it is
        // used up before conjunction() can take it for its own. The arguments are value, lower and
        // upper bound.
        if (kind == Kind::Between) {
            expect("AND");
            result->arguments.push_back(sum());
        } else if (kind == Kind::Like) {
            const bool odbc = isSymbol("{") && is("ESCAPE", 1); // LIKE '100!%' {escape '!'}
            if (odbc) ++m_at;
            // The escape character is an optional third argument after value and pattern; the ODBC
            // form in braces gives the same tree.
            if (accept("ESCAPE")) result->arguments.push_back(sum());
            if (odbc) expectSymbol("}");
        }
        left = std::move(result);
    }
}

// Finds the operator of a compound assignment some tokens ahead without moving, or gives Null.
Kind Parser::compound(int ahead) const {
    static constexpr std::array operations{std::pair{"+=", Kind::Add},    std::pair{"-=", Kind::Subtract}, std::pair{"*=", Kind::Multiply},
                                           std::pair{"/=", Kind::Divide}, std::pair{"%=", Kind::Modulo},   std::pair{"&=", Kind::BitAnd},
                                           std::pair{"|=", Kind::BitOr},  std::pair{"^=", Kind::BitXor}};
    for (const auto& [symbol, kind] : operations)
        if (isSymbol(symbol, ahead)) return kind;
    return Kind::Null;
}

// The whole right side is read before the operator applies: x -= 2 + 3 becomes Subtract(x, Add(2,
// 3)). A token that is no compound operator is refused.
ExpressionPtr Parser::combined(ExpressionPtr old) {
    const Kind kind = compound();
    if (kind == Kind::Null) refuse();
    auto result = taken(kind);
    result->arguments.push_back(std::move(old));
    result->arguments.push_back(expression());
    return result;
}

// Operators of one rank, from the left to the right.
ExpressionPtr Parser::chain(std::initializer_list<std::pair<const char*, Kind>> operators, ExpressionPtr (Parser::*operand)()) {
    // The loop groups from the left: 10 - 4 - 3 becomes Subtract(Subtract(10, 4), 3), which is 3.
    // Grouping from the right would give 9.
    ExpressionPtr left = (this->*operand)();
    for (int length = 0;; ++length) {
        const auto found = std::ranges::find_if(operators, [&](const auto& candidate) { return isSymbol(candidate.first); });
        if (found == operators.end()) return left;
        // The tree gets one level deeper with every operator although the parser itself doesn't
        // recurse here. 901 operators pass and the next one is an error, which bounds the depth
        // for whatever walks the tree later.
        if (length > 900)
            throw failure(191, "Some part of your SQL statement is nested too deeply. Rewrite the query or break it "
                               "up into smaller queries.");
        auto result = taken(found->second);
        result->arguments.push_back(std::move(left));
        result->arguments.push_back((this->*operand)());
        left = std::move(result);
    }
}

// The bit operators share the rank of plus and minus, as in T-SQL: 1 + 2 & 3 is (1 + 2) & 3, thus
// 3.
ExpressionPtr Parser::sum() {
    const Depth depth(*this);
    return chain({{"+", Kind::Add}, {"-", Kind::Subtract}, {"&", Kind::BitAnd}, {"|", Kind::BitOr}, {"^", Kind::BitXor}}, &Parser::product);
}

// Being the operand of sum(), it binds tighter: 2 + 3 * 4 becomes Add(2, Multiply(3, 4)).
ExpressionPtr Parser::product() { return chain({{"*", Kind::Multiply}, {"/", Kind::Divide}, {"%", Kind::Modulo}}, &Parser::unary); }

// A sign covers just the operand behind it, so -a * b multiplies Minus(a) by b. A plus sign leaves
// no node.
ExpressionPtr Parser::unary() {
    if (isSymbol("-") || isSymbol("~")) {
        const Depth depth(*this);
        auto result = taken(isSymbol("-") ? Kind::Minus : Kind::BitNot);
        result->arguments.push_back(unary());
        return result;
    }
    if (acceptSymbol("+")) {
        const Depth depth(*this);
        return unary();
    }
    ExpressionPtr result = primary();
    // COLLATE binds tighter than a sign: -a COLLATE c becomes Minus(Collate(a)).
    while (is("COLLATE")) {
        auto collated = taken(Kind::Collate);
        collated->name = identifier();
        collated->arguments.push_back(std::move(result));
        result = std::move(collated);
    }
    return result;
}

// Gives the index of a declared variable. Names are looked up in lower case, so @A and @a are one.
// Parameter markers live in the same map as ?1, ?2 and so on, and must have been entered there
// before they are read.
int Parser::variable(std::string_view name) {
    const auto it = m_variables.find(lower(name));
    if (it == m_variables.end()) {
        Error error = failure(137, "Must declare the scalar variable \"" + std::string(name) + "\".");
        error.message.line = token().line;
        throw error;
    }
    return it->second;
}

// {fn CONVERT(Units, SQL_INTEGER)}: the type comes last, and has a name of its own.
ExpressionPtr Parser::odbcConversion() {
    static const std::unordered_map<std::string, const char*> types{{"SQL_BIGINT", "bigint"},       {"SQL_BIT", "bit"},
                                                                    {"SQL_CHAR", "char(30)"},       {"SQL_DATE", "date"},
                                                                    {"SQL_DECIMAL", "decimal"},     {"SQL_DOUBLE", "float"},
                                                                    {"SQL_FLOAT", "float"},         {"SQL_INTEGER", "int"},
                                                                    {"SQL_LONGVARCHAR", "text"},    {"SQL_NUMERIC", "decimal"},
                                                                    {"SQL_REAL", "real"},           {"SQL_SMALLINT", "smallint"},
                                                                    {"SQL_TIME", "time"},           {"SQL_TIMESTAMP", "datetime"},
                                                                    {"SQL_TINYINT", "tinyint"},     {"SQL_TYPE_DATE", "date"},
                                                                    {"SQL_TYPE_TIME", "time"},      {"SQL_TYPE_TIMESTAMP", "datetime"},
                                                                    {"SQL_VARCHAR", "varchar(30)"}, {"SQL_WVARCHAR", "nvarchar(30)"}};
    auto result = make(Kind::Convert);
    result->arguments.push_back(expression());
    expectSymbol(",");
    const auto known = types.find(upper(identifier()));
    if (known == types.end()) refuse();
    // The result is used without a test, so each text in the table must be one that typeFromText()
    // knows.
    result->type = *typeFromText(known->second);
    expectSymbol(")");
    return result;
}

ExpressionPtr Parser::escape() {
    expectSymbol("{");
    if (accept("FN")) {
        const bool converts = is("CONVERT"), replaces = isIdentifier() && upper(word()) == "IFNULL";
        // The function's name and its opening parenthesis are passed, since both odbcConversion()
        // and call() begin with the first argument. Other functions are read as ordinary
        // expressions.
        if (converts || replaces) m_at += 2;
        ExpressionPtr result = converts ? odbcConversion() : replaces ? call("isnull", {}) : expression();
        expectSymbol("}");
        return result;
    }
    if (!is("D") && !is("T") && !is("TS")) refuse();
    auto result = make(Kind::Constant);
    result->type.type = is("D") || is("TS") ? Type::DateTime : Type::Time;
    ++m_at;
    const Value value = constantValue();
    // The text between the quotes is passed on as it stands; whether it is a valid date or time
    // isn't checked here.
    if (const auto* text = std::get_if<std::string>(&value)) result->value = *text;
    result->type = {Type::VarChar, 30};
    expectSymbol("}");
    return result;
}

ExpressionPtr Parser::primary() {
    const Token& t = token();
    switch (t.kind) {
    case Token::Kind::Literal: {
        // With m_keepLiterals the tree holds only the literal's number, so that one translation
        // can serve texts with other values. Otherwise the value itself is copied in. The type is
        // set in both cases.
        auto result = make(m_keepLiterals ? Kind::Literal : Kind::Constant);
        if (m_keepLiterals)
            result->index = t.literal;
        else
            result->value = m_literals[t.literal].value;
        result->type = m_literals[t.literal].type;
        ++m_at;
        return result;
    }
    case Token::Kind::Marker: {
        auto result = taken(Kind::Variable);
        // Markers are numbered in the order of reading, so operands must be read from left to
        // right and once only.
        result->index = variable("?" + std::to_string(++m_markers));
        return result;
    }
    case Token::Kind::Variable: {
        const std::string_view name = source(t);
        auto result = make(Kind::Variable);
        // Names with two at signs aren't looked up among the declared variables; they are carried
        // by name in upper case.
        if (name.starts_with("@@")) {
            result->kind = Kind::Global;
            result->name = upper(name);
        } else {
            result->index = variable(name);
        }
        ++m_at;
        return result;
    }
    case Token::Kind::Symbol:
        if (isSymbol("{")) return escape();
        if (isSymbol("*")) return taken(Kind::Star); // COUNT(*)
        if (acceptSymbol("(")) {
            // SELECT or WITH makes it a scalar subquery. Anything else is plain grouping, which
            // leaves no node because the tree already shows it.
            if (is("SELECT") || is("WITH")) {
                auto result = make(Kind::Scalar);
                result->query = query();
                expectSymbol(")");
                return isSymbol(".") && is("VALUE", 1) ? xmlValue(std::move(result)) : std::move(result);
            }
            ExpressionPtr result = expression();
            expectSymbol(")");
            return result;
        }
        refuse();
    case Token::Kind::End: refuse();
    default: break;
    }
    // A quoted name such as [user] is no Word token and goes straight to columnOrCall(), so it can
    // name a column.
    if (t.kind == Token::Kind::Word)
        if (ExpressionPtr result = reservedWord()) return result;
    return columnOrCall();
}

// What begins with a word that no column can bear.
ExpressionPtr Parser::reservedWord() {
    // If nothing here fits, no token has been consumed and null is returned, so that
    // columnOrCall() can start at the same one.
    if (is("NULL")) return taken(Kind::Null);
    if (is("CASE")) return caseExpression();
    if (is("DEFAULT")) return taken(Kind::Default);
    static const std::unordered_set<std::string> niladic{"CURRENT_TIMESTAMP", "CURRENT_USER", "SESSION_USER", "SYSTEM_USER", "USER"};
    if (niladic.contains(word())) {
        auto result = make(Kind::Call);
        // CURRENT_TIMESTAMP becomes a call of getdate, the others calls of their own names in
        // lower case. An empty pair of parentheses may follow.
        result->name = is("CURRENT_TIMESTAMP") ? "getdate" : lower(word());
        ++m_at;
        if (acceptSymbol("(")) expectSymbol(")");
        return result;
    }
    static const std::unordered_set<std::string> reservedFunctions{"LEFT",     "RIGHT",    "COALESCE", "NULLIF",     "CONVERT",
                                                                   "CONTAINS", "FREETEXT", "UPDATE",   "TRY_CONVERT"};
    // Only the parenthesis makes these words functions: LEFT may also begin a join, and UPDATE a
    // statement. It is passed along with the name, as call() expects.
    if (isSymbol("(", 1) && reservedFunctions.contains(word())) {
        std::string name = lower(word());
        m_at += 2;
        return call(std::move(name), {});
    }
    return nullptr;
}

ExpressionPtr Parser::columnOrCall() {
    if (!isIdentifier()) refuse();
    auto result = make(Kind::Column);
    Name full;
    full.object = identifier();
    while (isSymbol(".")) {
        ++m_at;
        // The parts move up by one at each point: for a.b.c, database ends as a, schema as b and
        // object as c.
        full.database = std::move(full.schema);
        full.schema = std::move(full.object);
        full.object.clear();
        // In d..t the part between the points stays empty and is moved up like any other, which
        // gives database d, no schema and object t.
        if (isSymbol(".")) continue;
        if (acceptSymbol("*")) {
            result->kind = Kind::Star;
            // In t.* the last name read is the table, which now stands in schema, and its own
            // schema stands in database.
            result->qualifier.object = full.schema;
            result->qualifier.schema = full.database;
            return result;
        }
        if (token().kind == Token::Kind::Word) // reserved words may follow a point
            full.object = source(m_tokens[m_at++]);
        else
            full.object = identifier();
    }
    if (acceptSymbol("(")) {
        Name schema;
        schema.schema = full.schema;
        // A name without a schema is put in lower case, because call() compares it with lower-case
        // names. One with a schema keeps its spelling.
        return call(full.schema.empty() ? lower(full.object) : full.object, std::move(schema));
    }
    result->name = std::move(full.object);
    // The fields shift by one for a column: dbo.t.a has the name a, and its qualifier is table t
    // in schema dbo.
    result->qualifier.object = std::move(full.schema);
    result->qualifier.schema = std::move(full.database);
    return result;
}

ExpressionPtr Parser::caseExpression() {
    const Depth depth(*this);
    auto result = make(Kind::Case);
    expect("CASE");
    if (!is("WHEN")) {
        // The arguments lie in one list: the operand if there is one, pairs of WHEN and THEN, then
        // ELSE. CASE x WHEN 1 THEN 2 ELSE 3 END gives x, 1, 2, 3, and the two flags tell how to
        // read the ends.
        result->hasOperand = true;
        result->arguments.push_back(expression());
    }
    while (accept("WHEN")) {
        result->arguments.push_back(expression());
        expect("THEN");
        result->arguments.push_back(expression());
    }
    // Without a WHEN there is at most the operand, so fewer than two arguments means that no
    // branch was found.
    if (result->arguments.size() < 2) refuse();
    if (accept("ELSE")) {
        result->hasElse = true;
        result->arguments.push_back(expression());
    }
    expect("END");
    return result;
}

// The opening parenthesis is taken already.
ExpressionPtr Parser::call(std::string name, Name schema) {
    const Depth depth(*this);
    auto result = make(Kind::Call);
    result->qualifier = std::move(schema);
    // The functions with a syntax of their own are recognised only without a schema;
    // dbo.convert(...) is an ordinary call.
    if (result->qualifier.schema.empty()) {
        if (name == "cast" || name == "try_cast") {
            result->kind = Kind::Convert;
            result->tryOnly = name == "try_cast";
            result->arguments.push_back(expression());
            expect("AS");
            result->type = type(result->name);
            expectSymbol(")");
            return result;
        }
        if (name == "convert" || name == "try_convert") {
            result->kind = Kind::Convert;
            result->tryOnly = name == "try_convert";
            result->type = type(result->name);
            expectSymbol(",");
            // CONVERT names the type first and CAST last, yet both end as a Convert node with the
            // value in arguments[0]. A style follows as arguments[1].
            result->arguments.push_back(expression());
            if (acceptSymbol(",")) result->arguments.push_back(expression());
            expectSymbol(")");
            return result;
        }
        if (name == "contains" || name == "freetext") {
            result->kind = Kind::Contains;
            result->name = name;
            const bool several = acceptSymbol("(");
            // One column, or several in parentheses, come first. The search condition is added
            // after them and is therefore the last argument.
            do result->arguments.push_back(primary());
            while (several && acceptSymbol(","));
            if (several) expectSymbol(")");
            expectSymbol(",");
            result->arguments.push_back(sum());
            if (acceptSymbol(",")) { // LANGUAGE n
                expect("LANGUAGE");
                ++m_at;
            }
            expectSymbol(")");
            return result;
        }
        static const std::unordered_set<std::string> dateFunctions{"dateadd", "datediff", "datediff_big", "datepart", "datename"};
        if (dateFunctions.contains(name)) {
            // The date part is a bare word that would otherwise be read as a column. It becomes a
            // constant in lower case: DATEPART(DAY, d) has the arguments 'day' and d. Its comma is
            // taken here because the loop below starts with an argument.
            if (token().kind != Token::Kind::Word) refuse();
            auto part = make(Kind::Constant);
            part->value = lower(word());
            part->type = {Type::VarChar, 12};
            ++m_at;
            result->arguments.push_back(std::move(part));
            expectSymbol(",");
        }
    }
    result->name = std::move(name);
    if (accept("DISTINCT"))
        result->distinct = true;
    else
        accept("ALL");
    // The closing parenthesis is tried first, so that a call without arguments, such as GETDATE(),
    // passes.
    if (!acceptSymbol(")")) {
        do result->arguments.push_back(expression());
        while (acceptSymbol(","));
        expectSymbol(")");
    }
    if (accept("WITHIN")) {
        expect("GROUP");
        expectSymbol("(");
        // The order of WITHIN GROUP goes into the same list as that of OVER.
        ordering(*result);
        expectSymbol(")");
    }
    if (accept("OVER")) over(*result);
    return result;
}

// Appends pairs of an expression and whether it descends. ASC is read but not stored, being the
// default.
void Parser::ordering(Expression& call) {
    expect("ORDER");
    expect("BY");
    do {
        ExpressionPtr by = sum();
        const bool descending = accept("DESC");
        if (!descending) accept("ASC");
        call.order.emplace_back(std::move(by), descending);
    } while (acceptSymbol(","));
}

// Returns one bound of a window frame in a fixed spelling, such as "2 PRECEDING", whatever case
// and blanks the text had. The number must be a constant.
std::string Parser::frameEdge() {
    std::string edge;
    if (accept("CURRENT")) {
        expect("ROW");
        return "CURRENT ROW";
    }
    edge = accept("UNBOUNDED") ? "UNBOUNDED" : std::to_string(constantInteger());
    if (accept("PRECEDING")) return edge + " PRECEDING";
    expect("FOLLOWING");
    return edge + " FOLLOWING";
}

void Parser::over(Expression& call) {
    // Set even for empty parentheses, since OVER () has neither partition nor order to show that
    // it was there.
    call.over = true;
    expectSymbol("(");
    if (accept("PARTITION")) {
        expect("BY");
        do call.partition.push_back(sum());
        while (acceptSymbol(","));
    }
    if (is("ORDER")) ordering(call);
    if (is("ROWS") || is("RANGE")) {
        call.frame = word() + " ";
        ++m_at;
        // ROWS BETWEEN 2 PRECEDING AND CURRENT ROW is rebuilt with both edges; the short form ROWS
        // 2 PRECEDING has one. The first frameEdge() has to finish before AND is expected.
        if (accept("BETWEEN")) {
            call.frame += "BETWEEN " + frameEdge() + " AND ";
            expect("AND");
        }
        call.frame += frameEdge();
    }
    expectSymbol(")");
}

// (SELECT ... FOR XML PATH(''), TYPE).value('.', 'varchar(max)'): the text itself
ExpressionPtr Parser::xmlValue(ExpressionPtr scalar) {
    // primary() has already seen the point and VALUE, and both are passed here. The scalar it
    // hands over holds a query, which the checks below depend on.
    m_at += 2;
    expectSymbol("(");
    const Value path = constantValue();
    expectSymbol(",");
    const Value type = constantValue();
    expectSymbol(")");
    const auto* text = std::get_if<std::string>(&path);
    const auto* wanted = std::get_if<std::string>(&type);
    static const std::unordered_set<std::string> known{".", "(.)[1]", "text()[1]", "(text())[1]", "./text()[1]", "(./text())[1]"};
    // The xml part is tested for null before its typed flag is read. A path or type that is no
    // text gives a null pointer and is turned away in the same place.
    if (!scalar->query->xml || !scalar->query->xml->typed || !text || !wanted || !known.contains(*text))
        throw failure(50000, "value() is supported for the whole text of a query FOR XML PATH, TYPE only.");
    const std::optional<DataType> target = typeFromText(*wanted);
    if (!target) throw failure(243, "Type " + *wanted + " is not a defined system type.");
    // The query is marked to give plain text, and the Convert node around it brings that text to
    // the type asked for.
    scalar->query->xml->plain = true;
    ExpressionPtr result = make(Kind::Convert);
    result->type = *target;
    result->arguments.push_back(std::move(scalar));
    return result;
}

} // namespace engine
