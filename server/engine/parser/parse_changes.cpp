#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

using Kind = Step::Kind;

// How many rows an UPDATE or DELETE changes.
void Parser::limit(Step& step) {
    if (accept("TOP")) {
        expectSymbol("(");
        step.expressions.push_back(expression());
        expectSymbol(")");
    }
}

// Which ones.
void Parser::choice(Step& step) {
    if (accept("FROM")) step.from = fromList();
    if (accept("WHERE")) step.expression = expression();
}

void Parser::insert() {
    Step step{.kind = Kind::Insert, .line = token().line};
    ++m_at;
    accept("INTO");
    step.name = name();
    hints();
    if (isSymbol("(") && !is("SELECT", 1) && !isSymbol("(", 1)) {
        ++m_at;
        do {
            std::string column = identifier();
            if (acceptSymbol(".")) column = identifier();
            step.columns.push_back(std::move(column));
        } while (acceptSymbol(","));
        expectSymbol(")");
    }
    if (accept("DEFAULT")) {
        expect("VALUES");
        step.flag = true;
    } else if (accept("VALUES")) {
        do {
            expectSymbol("(");
            std::vector<ExpressionPtr>& row = step.rows.emplace_back();
            do row.push_back(expression());
            while (acceptSymbol(","));
            expectSymbol(")");
        } while (acceptSymbol(","));
    } else if (is("EXEC") || is("EXECUTE")) {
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
        if (token().kind == Token::Kind::Variable) throw failure(50000, "An UPDATE sets columns only; a SELECT sets variables.");
        Assignment& assignment = step.assignments.emplace_back();
        assignment.column = name().object;
        if (acceptSymbol("=")) {
            assignment.value = expression();
        } else {
            ExpressionPtr old = make(Expression::Kind::Column);
            old->name = assignment.column;
            old->changed = true;
            assignment.value = combined(std::move(old));
        }
    } while (acceptSymbol(","));
    choice(step);
    m_program->steps.push_back(std::move(step));
}

void Parser::deletion() {
    Step step{.kind = Kind::Delete, .line = token().line};
    ++m_at;
    limit(step);
    accept("FROM");
    step.name = name();
    hints();
    choice(step);
    m_program->steps.push_back(std::move(step));
}

} // namespace engine
