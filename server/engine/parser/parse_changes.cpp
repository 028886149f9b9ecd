/*
 * Reads INSERT, UPDATE and DELETE, and UPDATE STATISTICS beside them, into steps of m_program. The
 * three changes share helpers that fill parts of the same Step: limit() for TOP, output() for the
 * OUTPUT clause and choice() for FROM and WHERE. The helpers run in the order in which the clauses
 * stand in the text. The step's kind must be set before output(), which decides by it which row
 * images can be seen.
 */
#include "engine/parser/parser_core.h"

namespace engine {

using Kind = Step::Kind;

// OUTPUT inserted.x, deleted.y [INTO table]: a query over the tables that triggers see.
void Parser::output(Step& step) {
    // Without the clause step.report stays null.
    if (!accept("OUTPUT")) return;
    const auto image = [](const char* name) {
        auto source = std::make_unique<Source>();
        source->name.object = name;
        return source;
    };
    auto report = std::make_unique<Step>();
    report->kind = Kind::Select;
    report->line = token().line;
    report->query = std::make_unique<Query>();
    do report->query->items.push_back(item());
    while (acceptSymbol(","));
    if (accept("INTO")) {
        // With INTO the report is itself an INSERT, fed by the query just read; without it, a
        // SELECT that returns rows.
        report->kind = Kind::Insert;
        report->name = name();
        if (isSymbol("(")) report->columns = columnList();
    }
    // A DELETE has only old rows to show and an INSERT only new ones. An UPDATE has both, so its
    // source joins inserted on the left with deleted on the right.
    std::unique_ptr<Source> changed = image(step.kind == Kind::Delete ? "deleted" : "inserted");
    if (step.kind == Kind::Update) {
        auto pairs = std::make_unique<Source>();
        pairs->kind = Source::Kind::Join;
        pairs->join = Source::Join::Pairs;
        pairs->left = std::move(changed);
        pairs->right = image("deleted");
        changed = std::move(pairs);
    }
    report->query->from.push_back(std::move(changed));
    step.report = std::move(report);
}

// How many rows an UPDATE or DELETE changes.
void Parser::limit(Step& step) {
    if (accept("TOP")) {
        expectSymbol("(");
        // The count is an expression and may hold variables. It is the first entry of
        // step.expressions.
        step.expressions.push_back(expression());
        expectSymbol(")");
    }
}

// Which ones.
void Parser::choice(Step& step) {
    if (accept("FROM")) step.from = fromList();
    if (accept("WHERE")) {
        // WHERE CURRENT OF c puts the cursor's name in step.word, in lower case, and leaves
        // step.expression null.
        if (accept("CURRENT")) {
            expect("OF");
            step.word = lower(identifier());
        } else {
            step.expression = expression();
        }
    }
}

void Parser::insert() {
    Step step{.kind = Kind::Insert, .line = token().line};
    ++m_at;
    accept("INTO");
    step.name = name();
    hints();
    // INSERT t (SELECT ...) and INSERT t ((SELECT ...)) open a query and not a column list, which
    // the token after the parenthesis shows.
    if (isSymbol("(") && !is("SELECT", 1) && !isSymbol("(", 1)) {
        ++m_at;
        do {
            std::string column = identifier();
            // For t.a only the column a is kept.
            if (acceptSymbol(".")) column = identifier();
            step.columns.push_back(std::move(column));
        } while (acceptSymbol(","));
        expectSymbol(")");
    }
    output(step);
    if (accept("DEFAULT")) {
        expect("VALUES");
        step.flag = true;
    } else if (accept("VALUES")) {
        do {
            expectSymbol("(");
            // The reference holds while the row is read, because step.rows grows only when the
            // next row begins.
            std::vector<ExpressionPtr>& row = step.rows.emplace_back();
            do row.push_back(expression());
            while (acceptSymbol(","));
            expectSymbol(")");
        } while (acceptSymbol(","));
    } else if (is("EXEC") || is("EXECUTE")) {
        // execute() appends its step to the program. It is moved out and removed again, so that
        // the call becomes the source of this INSERT instead of a statement of its own.
        execute(true);
        step.source = std::make_unique<Step>(std::move(m_program->steps.back()));
        m_program->steps.pop_back();
    } else {
        step.query = query();
    }
    m_program->steps.push_back(std::move(step));
}

void Parser::update() {
    Step step{.kind = Kind::Update, .line = token().line};
    ++m_at;
    if (accept("STATISTICS")) {
        step.kind = Kind::Statistics;
        step.name = name();
        // After the table comes a list in parentheses or one name. An identifier with a colon
        // behind it is a label of the next statement and is left alone.
        if (isSymbol("("))
            skipParentheses();
        else if (isIdentifier() && !isSymbol(":", 1))
            identifier();
        if (accept("WITH")) {
            do ++m_at;
            while (acceptSymbol(","));
        }
        m_program->steps.push_back(std::move(step));
        return;
    }
    limit(step);
    step.name = name();
    hints();
    expect("SET");
    do {
        Assignment assignment;
        if (token().kind == Token::Kind::Variable) {
            assignment.variable = variable(source(token()));
            ++m_at;
            expectSymbol("=");
            // SET @x = a = b + 1 fills variable, column and value. In SET @x = a + 1 no second
            // equals sign follows, so a belongs to the expression.
            if (isIdentifier() && isSymbol("=", 1)) { // @x = column = expression
                assignment.column = identifier();
                ++m_at;
            }
            assignment.value = expression();
        } else {
            Name column = name();
            assignment.column = column.object;
            if (acceptSymbol("=")) {
                assignment.value = expression();
            } else {
                // For a += 2 the old column becomes the left operand, giving Add(a, 2). combined()
                // reads the operator itself, so it must still be the current token.
                ExpressionPtr old = make(Expression::Kind::Column);
                old->name = assignment.column;
                old->changed = true;
                assignment.value = combined(std::move(old));
            }
        }
        step.assignments.push_back(std::move(assignment));
    } while (acceptSymbol(","));
    // OUTPUT stands before FROM and WHERE, so choice() has to come second.
    output(step);
    choice(step);
    m_program->steps.push_back(std::move(step));
}

// DELETE FROM t FROM t JOIN u has two FROMs: the first, optional one leads to the target, and
// choice() reads the second as the source.
void Parser::deletion() {
    Step step{.kind = Kind::Delete, .line = token().line};
    ++m_at;
    limit(step);
    accept("FROM");
    step.name = name();
    hints();
    output(step);
    choice(step);
    m_program->steps.push_back(std::move(step));
}

} // namespace engine
