/*
 * Parses queries by recursive descent into a tree of Query and Source nodes. query() reads WITH,
 * then queryTerm(), intersection() and querySpecification() handle set operators from the loosest
 * to the tightest, down to select(). From there fromList() and source() build the joins, and a
 * source in parentheses leads back to query(). The methods share the cursor m_at; where a form
 * cannot be told from its first token, they look ahead or compare positions. Locking hints are
 * gathered in m_locks across the sources.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

#include <array>
#include <unordered_set>
#include <utility>

namespace engine {

// The caller has taken WITH already. Each body goes through query(), so it may have its own WITH
// and ORDER BY; columns stays empty when no list is written.
std::vector<Query::Common> Parser::commons() {
    std::vector<Query::Common> with;
    do {
        Query::Common common;
        common.name = identifier();
        if (isSymbol("(")) common.columns = columnList();
        expect("AS");
        expectSymbol("(");
        common.query = query();
        expectSymbol(")");
        with.push_back(std::move(common));
    } while (acceptSymbol(","));
    return with;
}

QueryPtr Parser::query() {
    const Depth depth(*this);
    std::vector<Query::Common> with;
    if (accept("WITH")) with = commons();
    QueryPtr result = queryTerm();
    orderBy(*result);
    // Attached to the root once it exists, so with a UNION the common tables belong to the whole
    // and not to its first SELECT.
    result->with = std::move(with);
    return result;
}

// Operators of equal rank group from the left: a UNION b EXCEPT c becomes (a UNION b) EXCEPT c.
QueryPtr Parser::queryTerm() {
    QueryPtr left = intersection();
    for (int length = 0; is("UNION") || is("EXCEPT"); ++length) {
        // The chain grows in a loop, but each round makes the tree one level deeper, so it has a
        // limit of its own. 201 operators pass and the next one is refused.
        if (length > 200)
            throw failure(191, "Some part of your SQL statement is nested too deeply. Rewrite the query or break it up "
                               "into smaller queries.");
        Query::Set set = Query::Set::Except;
        if (accept("UNION"))
            set = accept("ALL") ? Query::Set::UnionAll : Query::Set::Union;
        else
            ++m_at;
        // The right side is a whole intersection(), so a UNION b INTERSECT c becomes a UNION (b
        // INTERSECT c).
        left = joined(std::move(left), set, intersection());
    }
    return left;
}

QueryPtr Parser::intersection() { // binds tighter than the others
    QueryPtr left = querySpecification();
    for (int length = 0; length < 200 && accept("INTERSECT"); ++length)
        left = joined(std::move(left), Query::Set::Intersect, querySpecification());
    return left;
}

QueryPtr Parser::joined(QueryPtr left, Query::Set set, QueryPtr right) {
    auto result = std::make_unique<Query>();
    result->line = left->line;
    result->set = set;
    // Must come before left is moved away below, as does the line number, since both are read
    // through left.
    result->into = std::exchange(left->into, {}); // INTO stands in the first SELECT and means the whole
    result->left = std::move(left);
    result->right = std::move(right);
    return result;
}

// Parentheses may hold a set operation with its own ORDER BY, but no WITH, because they lead to
// queryTerm() and not to query().
QueryPtr Parser::querySpecification() {
    if (!acceptSymbol("(")) return select();
    const Depth depth(*this);
    QueryPtr result = queryTerm();
    orderBy(*result);
    expectSymbol(")");
    return result;
}

// Reads all that may trail a query: ORDER BY with OFFSET and FETCH, the FOR forms and OPTION. Each
// part is optional, but OFFSET is looked for only after ORDER BY, and FETCH only after OFFSET.
void Parser::orderBy(Query& query) {
    if (accept("ORDER")) {
        expect("BY");
        do {
            Order order;
            if (token().kind == Token::Kind::Literal && (isSymbol(",", 1) || !isSymbol("+", 1))) {
                // a column number shapes the query
                order.expression = make(Expression::Kind::Constant);
                // The type is read first, because constantValue() moves the cursor past the
                // literal.
                order.expression->type = m_literals[token().literal].type;
                order.expression->value = constantValue();
            } else {
                order.expression = sum();
            }
            order.descending = accept("DESC");
            if (!order.descending) accept("ASC");
            query.order.push_back(std::move(order));
        } while (acceptSymbol(","));
        if (accept("OFFSET")) {
            query.offset = sum();
            if (!accept("ROWS")) expect("ROW");
            if (accept("FETCH")) {
                if (!accept("NEXT")) expect("FIRST");
                query.fetch = sum();
                if (!accept("ROWS")) expect("ROW");
                expect("ONLY");
            }
        }
    }
    if (is("FOR") && is("BROWSE", 1)) m_at += 2;
    if (is("FOR") && is("XML", 1)) xml(query);
    if (is("FOR") && is("JSON", 1)) throw failure(50000, "FOR JSON is not supported by the embedded server.");
    if (!is("OPTION")) return;
    ++m_at;
    // Looks through the options up to the first closing parenthesis without moving the cursor.
    for (int ahead = 1; !isSymbol(")", ahead) && token(ahead).kind != Token::Kind::End; ++ahead)
        if (is("MAXRECURSION", ahead)) {
            // Jumps to the number and back: in OPTION (MAXRECURSION 100) the cursor is on the
            // parenthesis and ahead is 1, so it moves two tokens to 100, reads it and returns. The
            // other options are skipped below.
            const std::size_t start = std::exchange(m_at, m_at + static_cast<std::size_t>(ahead) + 1);
            query.recursion = static_cast<int>(constantInteger());
            m_at = start;
        }
    skipParentheses();
}

void Parser::xml(Query& query) {
    m_at += 2;
    if (!accept("PATH")) throw failure(50000, "FOR XML " + word() + " is not supported; use FOR XML PATH.");
    query.xml = std::make_unique<Query::Xml>();
    // Reads an optional name in parentheses, which must be a string: PATH alone gives row,
    // PATH('item') gives item.
    const auto name = [&](std::string otherwise) {
        if (!acceptSymbol("(")) return otherwise;
        const Value given = constantValue();
        if (!std::holds_alternative<std::string>(given)) refuse();
        expectSymbol(")");
        return std::get<std::string>(given);
    };
    query.xml->row = name("row");
    while (acceptSymbol(",")) {
        if (accept("TYPE")) {
            query.xml->typed = true;
        } else {
            expect("ROOT");
            query.xml->root = name("root");
        }
    }
}

// Takes a name or a string, with or without AS. A word with a colon after it is left alone, as it
// is the label of a next statement. After AS an alias is required; otherwise the result is empty.
std::string Parser::aliasOrNothing() {
    const bool as = accept("AS");
    if (isIdentifier() && !isSymbol(":", 1)) return identifier();
    if (token().kind == Token::Kind::Literal && std::holds_alternative<std::string>(m_literals[token().literal].value))
        return std::get<std::string>(constantValue());
    if (as) refuse();
    return {};
}

ExpressionPtr Parser::oneValue() {
    const std::size_t at = m_at;
    ExpressionPtr result = expression();
    if (result->kind != Expression::Kind::Star) return result;
    // Goes back to the start of the expression, so that refuse() is called at the star and not
    // after it. It must not return, as no value follows.
    m_at = at;
    refuse();
}

// Tries the special forms before the plain expression, because @v = 1 or Total = 1 would otherwise
// begin like an ordinary expression. Names starting with @@ are not assigned to.
Item Parser::item() {
    Item result;
    const bool named = isSymbol("=", 1);
    if (named && token().kind == Token::Kind::Variable && !source(token()).starts_with("@@")) {
        result.variable = variable(source(token()));
        m_at += 2;
        result.expression = oneValue();
        return result;
    }
    if (token().kind == Token::Kind::Variable && compound(1) != Expression::Kind::Null) {
        result.variable = variable(source(token()));
        // For @n += 2, primary() reads @n again as the left operand and combined() builds the
        // value from it and what follows.
        result.expression = combined(primary());
        return result;
    }
    if (named && (isIdentifier() || token().kind == Token::Kind::Literal)) { // Name = expression
        if (isIdentifier()) {
            result.alias = identifier();
        } else {
            const Value value = constantValue();
            if (!std::holds_alternative<std::string>(value)) {
                // constantValue() has passed the literal, so one step back puts the refusal on it.
                --m_at;
                refuse();
            }
            result.alias = std::get<std::string>(value);
        }
        ++m_at;
        result.expression = oneValue();
        return result;
    }
    if (is("IDENTITY") && isSymbol("(", 1)) { // IDENTITY(int, 1, 1): SELECT ... INTO numbers its rows
        m_at += 2;
        result.expression = make(Expression::Kind::Convert);
        result.expression->type = type(result.expression->name);
        // The column has a type but no value yet, hence a NULL converted to that type.
        // IDENTITY(int, 10, 5) gives seed 10 and increment 5; IDENTITY(int) leaves the seed as
        // made and counts by 1.
        result.expression->arguments.push_back(make(Expression::Kind::Null));
        result.increment = 1;
        if (acceptSymbol(",")) {
            result.seed = constantInteger();
            expectSymbol(",");
            result.increment = constantInteger();
        }
        expectSymbol(")");
        result.alias = aliasOrNothing();
        return result;
    }
    result.expression = expression();
    if (result.expression->kind != Expression::Kind::Star) result.alias = aliasOrNothing();
    return result;
}

QueryPtr Parser::select() {
    auto result = std::make_unique<Query>();
    result->line = token().line;
    expect("SELECT");
    if (accept("DISTINCT"))
        result->distinct = true;
    else
        accept("ALL");
    if (accept("TOP")) {
        if (acceptSymbol("(")) {
            result->top = expression();
            expectSymbol(")");
        } else {
            // Without parentheses only a primary is read: in TOP 10 * FROM t a full expression
            // would take the star for a multiplication.
            result->top = primary();
        }
        result->topPercent = accept("PERCENT");
        if (is("WITH") && is("TIES", 1)) {
            m_at += 2;
            result->topTies = true;
        }
    }
    do result->items.push_back(item());
    while (acceptSymbol(","));
    if (accept("INTO")) result->into = name();
    if (accept("FROM")) result->from = fromList();
    if (accept("WHERE")) result->where = expression();
    if (accept("GROUP")) {
        expect("BY");
        do result->group.push_back(sum());
        while (acceptSymbol(","));
    }
    if (accept("HAVING")) result->having = expression();
    return result;
}

// Each entry holds a whole tree of joins: FROM a, b JOIN c ON ... gives two entries, a and the
// join.
std::vector<std::unique_ptr<Source>> Parser::fromList() {
    std::vector<std::unique_ptr<Source>> result;
    do result.push_back(source());
    while (acceptSymbol(","));
    return result;
}

void Parser::hints() {
    static const std::unordered_set<std::string> known{
        "NOLOCK",  "READUNCOMMITTED", "READCOMMITTED", "REPEATABLEREAD", "SERIALIZABLE", "HOLDLOCK", "ROWLOCK",      "PAGLOCK",
        "TABLOCK", "TABLOCKX",        "UPDLOCK",       "XLOCK",          "READPAST",     "NOWAIT",   "FASTFIRSTROW", "INDEX"};
    while (true) {
        const int open = is("WITH") ? 1 : 0;
        // The first word in the parentheses decides, so t (NOLOCK) is a hint while the arguments
        // of f(1) stay unread. Callers rely on the cursor not moving when there is no hint.
        if (!isSymbol("(", open) || !known.contains(word(open + 1))) return;
        m_at += open;
        const std::size_t first = m_at;
        skipParentheses();
        // Only the hints that ask for update or exclusive locks are recorded. The flag is added to
        // and never cleared here, so one such source marks it for the rest of the parse.
        for (std::size_t at = first; at < m_at; ++at)
            m_locks |= m_words[at] == "UPDLOCK" || m_words[at] == "XLOCK" || m_words[at] == "TABLOCKX";
    }
}

// (SELECT ...) t, (VALUES (1), (2)) t(x), or joins; the opening parenthesis is taken already.
std::unique_ptr<Source> Parser::sourceInParentheses() {
    auto result = std::make_unique<Source>();
    if (accept("VALUES")) { // (VALUES (1), (2)) t(x)
        result->kind = Source::Kind::Derived;
        do {
            expectSymbol("(");
            auto row = std::make_unique<Query>();
            do {
                row->items.emplace_back().expression = expression();
                // The number is the size after adding, so each row names its values column1,
                // column2 and so on.
                row->items.back().alias = "column" + std::to_string(row->items.size());
            } while (acceptSymbol(","));
            expectSymbol(")");
            // Rows become a chain of UNION ALL: (1), (2), (3) is read as ((1) UNION ALL (2)) UNION
            // ALL (3).
            result->query = result->query ? joined(std::move(result->query), Query::Set::UnionAll, std::move(row)) : std::move(row);
        } while (acceptSymbol(","));
        expectSymbol(")");
        result->alias = aliasOrNothing();
        if (isSymbol("(")) result->columnNames = columnList();
        return result;
    }
    // The last case is a set operation whose first part has its own parentheses, as in ((SELECT 1)
    // UNION SELECT 2) t. Anything else is taken as a join.
    if (is("SELECT") || is("WITH") || (isSymbol("(") && is("SELECT", 1))) {
        result->kind = Source::Kind::Derived;
        result->query = query();
        expectSymbol(")");
        result->alias = aliasOrNothing();
        if (result->alias.empty()) refuse();
        if (isSymbol("(")) result->columnNames = columnList();
        return result;
    }
    result = source();
    expectSymbol(")");
    return result;
}

// Reads CONTAINSTABLE or FREETEXTTABLE as a function source. The arguments have fixed places: the
// table, a star or column marker, the search text and, if given, the row limit. The names of the
// columns searched go to columnNames, and the marker itself carries none.
std::unique_ptr<Source> Parser::textSearch() {
    auto result = std::make_unique<Source>();
    result->kind = Source::Kind::Function;
    result->name.object = lower(word());
    m_at += 2;
    result->arguments.push_back(make(Expression::Kind::Null)); // carries the table's name
    result->arguments.back()->qualifier = name();
    expectSymbol(",");
    if (acceptSymbol("*")) {
        result->arguments.push_back(make(Expression::Kind::Star));
    } else if (isSymbol("(")) {
        ++m_at;
        do result->columnNames.push_back(identifier());
        while (acceptSymbol(","));
        expectSymbol(")");
        result->arguments.push_back(make(Expression::Kind::Column));
    } else {
        result->columnNames.push_back(identifier());
        result->arguments.push_back(make(Expression::Kind::Column));
    }
    expectSymbol(",");
    result->arguments.push_back(sum());
    if (acceptSymbol(",")) result->arguments.push_back(sum()); // the best n rows
    expectSymbol(")");
    result->alias = aliasOrNothing();
    return result;
}

std::unique_ptr<Source> Parser::sourceItem() {
    const Depth depth(*this);
    auto result = std::make_unique<Source>();
    if (acceptSymbol("(")) return sourceInParentheses();
    if (isSymbol("{") && is("OJ", 1)) { // how ODBC writes an outer join
        m_at += 2;
        result = source();
        expectSymbol("}");
        return result;
    }
    if ((is("CONTAINSTABLE") || is("FREETEXTTABLE")) && isSymbol("(", 1)) return textSearch();
    result->name = name();
    if (isSymbol("(") && !is("NOLOCK", 1) && !is("INDEX", 1)) {
        const std::size_t before = m_at;
        hints();
        // hints() took nothing, so the parenthesis opens the arguments of a function.
        if (m_at == before) { // a function that gives a table
            ++m_at;
            result->kind = Source::Kind::Function;
            if (!acceptSymbol(")")) {
                do result->arguments.push_back(expression());
                while (acceptSymbol(","));
                expectSymbol(")");
            }
        }
    }
    // Hints may stand before or after the alias, so they are looked for here and again at the end.
    hints();
    if (accept("AS"))
        result->alias = identifier();
    else if (isIdentifier() && !isSymbol(":", 1))
        result->alias = identifier();
    // Must precede the last hints(): for f(1) AS x(a, b) the parenthesis lists columns, while
    // after a plain table it can only open hints.
    if (result->kind == Source::Kind::Function && isSymbol("(")) result->columnNames = columnList();
    hints();
    return result;
}

// Gives Inner also when no join word stands here, and leaves JOIN unread, so the caller must check
// that JOIN follows.
Source::Join Parser::joinWord() {
    static constexpr std::array outer{std::pair{"LEFT", Source::Join::Left}, std::pair{"RIGHT", Source::Join::Right},
                                      std::pair{"FULL", Source::Join::Full}};
    for (const auto& [word, join] : outer)
        if (accept(word)) {
            accept("OUTER");
            return join;
        }
    accept("INNER");
    return Source::Join::Inner;
}

std::unique_ptr<Source> Parser::source() {
    std::unique_ptr<Source> left = sourceItem();
    // Joins group from the left, one level deeper each round, hence the limit: 63 joins in a row
    // return, the 64th ends in the error below.
    for (int length = 0; length < 64; ++length) {
        const std::size_t start = m_at;
        auto joined = std::make_unique<Source>();
        joined->kind = Source::Kind::Join;
        joined->applies = (is("CROSS") || is("OUTER")) && is("APPLY", 1);
        if (joined->applies) {
            // APPLY takes no ON. OUTER APPLY is kept as a left join and CROSS APPLY as a cross
            // join, with applies telling them from ordinary joins.
            joined->join = is("CROSS") ? Source::Join::Cross : Source::Join::Left;
            m_at += 2;
        } else {
            joined->join = accept("CROSS") ? Source::Join::Cross : joinWord();
            if (is("HASH") || is("LOOP") || is("MERGE")) ++m_at;
            if (!accept("JOIN")) {
                // Without JOIN, an unmoved cursor means the source has ended; a moved one means a
                // join word such as LEFT was read with nothing to join. left may be moved only
                // after this test, as it is returned here.
                if (m_at != start) refuse();
                return left;
            }
        }
        joined->left = std::move(left);
        joined->right = sourceItem();
        if (!joined->applies && joined->join != Source::Join::Cross) {
            // For a JOIN b JOIN c ON x ON y, right is b when JOIN is met instead of ON. The inner
            // join of b and c takes x and becomes the new right, and y is left for the outer join.
            while (!is("ON")) { // a JOIN b JOIN c ON ... ON ...
                auto nested = std::make_unique<Source>();
                nested->kind = Source::Kind::Join;
                nested->join = joinWord();
                expect("JOIN");
                nested->left = std::move(joined->right);
                nested->right = sourceItem();
                expect("ON");
                nested->on = expression();
                joined->right = std::move(nested);
            }
            expect("ON");
            joined->on = expression();
        }
        left = std::move(joined);
    }
    throw failure(191, "Some part of your SQL statement is nested too deeply. Rewrite the query or break it up into "
                       "smaller queries.");
}

} // namespace engine
