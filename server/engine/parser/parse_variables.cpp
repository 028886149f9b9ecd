/*
 * Parses the statements that deal with variables, session options and cursors: DECLARE, SET, and
 * OPEN, FETCH, CLOSE and DEALLOCATE. Each method moves the shared position m_at over its tokens
 * and appends steps to m_program. A scalar variable gets an index into m_program->variables, and
 * m_variables maps its lower-case name to that index, which later steps use in place of the name.
 * Cursors are known by lower-case name alone, and both DECLARE and SET @c = CURSOR end up in
 * declareCursor().
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

#include <algorithm>

namespace engine {

using Kind = Step::Kind;

void Parser::declare() {
    ++m_at;
    if (isIdentifier() && (is("CURSOR", 1) || is("INSENSITIVE", 1) || is("SCROLL", 1))) {
        declareCursor(lower(identifier()));
        return;
    }
    do {
        if (token().kind != Token::Kind::Variable) refuse();
        std::string variableName(source(token()));
        ++m_at;
        accept("AS");
        // A cursor variable gets no index, only an empty step. The continue goes to the loop's
        // test, which takes the comma before the next variable.
        if (accept("CURSOR")) { // SET gives it its query
            add(Kind::Nothing);
            continue;
        }
        // Table variables are not in m_variables. Their only trace is the CreateTable step that
        // bears their name, so a duplicate has to be sought in both places.
        const auto isTable = [&](const Step& step) {
            return step.kind == Kind::CreateTable && equalsNoCase(step.name.object, variableName);
        };
        if (m_variables.contains(lower(variableName)) || std::ranges::any_of(m_program->steps, isTable))
            throw failure(134, "The variable name '" + variableName +
                                   "' has already been declared. Variable names "
                                   "must be unique within a query batch or stored procedure.");
        if (accept("TABLE")) {
            Step& step = add(Kind::CreateTable);
            step.name.object = std::move(variableName);
            tableElements(step);
            continue;
        }
        VariableDefinition definition;
        definition.name = variableName;
        definition.type = type(definition.typeName);
        ExpressionPtr value;
        // The initial value is read before the name is registered, so the variable is not yet in
        // m_variables while its own initializer is parsed. The index is the size before push_back:
        // with two variables present, the third gets 2.
        if (acceptSymbol("=")) value = expression();
        const int index = static_cast<int>(m_program->variables.size());
        m_variables.emplace(lower(variableName), index);
        m_program->variables.push_back(std::move(definition));
        Step& step = add(Kind::Declare);
        step.variable = index;
        step.expression = std::move(value);
    } while (acceptSymbol(","));
}

void Parser::declareCursor(std::string name) {
    Step step;
    step.kind = Kind::DeclareCursor;
    step.line = token().line;
    step.word = std::move(name);
    // The flag marks a cursor that is held in a variable or declared LOCAL; "c CURSOR LOCAL FOR"
    // sets it through the loop below.
    step.flag = step.word[0] == '@';
    while (!accept("FOR")) {
        // CURSOR is reserved and so needs its own test, while the other options pass as plain
        // identifiers. The end of the text is neither, which ends the loop with an error.
        if (!is("CURSOR") && !isIdentifier()) refuse();
        step.flag = step.flag || is("LOCAL");
        ++m_at;
    }
    step.query = query();
    // The FOR READ ONLY or FOR UPDATE OF clause is checked for syntax, but nothing of it is kept
    // in the step.
    if (accept("FOR")) {
        if (accept("READ"))
            expect("ONLY");
        else {
            expect("UPDATE");
            if (accept("OF")) do
                    identifier();
                while (acceptSymbol(","));
        }
    }
    m_program->steps.push_back(std::move(step));
}

void Parser::set() {
    ++m_at;
    if (token().kind == Token::Kind::Variable && isSymbol("=", 1) && is("CURSOR", 2)) {
        std::string name = lower(source(token()));
        // Skips the variable and "=" but stops at CURSOR, which the loop in declareCursor() takes.
        m_at += 2;
        declareCursor(std::move(name));
        return;
    }
    if (token().kind == Token::Kind::Variable) {
        const int target = variable(source(token()));
        // primary() takes the variable's token and yields its present value as the left operand,
        // so that SET @n += 2 can be built from it. A plain "=" leaves this operand unused.
        ExpressionPtr old = primary();
        ExpressionPtr value = acceptSymbol("=") ? expression() : combined(std::move(old));
        Step& step = add(Kind::Set);
        step.variable = target;
        step.expression = std::move(value);
        return;
    }
    Step& step = add(Kind::Option);
    option(step);
}

void Parser::option(Step& step) {
    if (accept("TRANSACTION")) { // ISOLATION LEVEL ...
        expect("ISOLATION");
        expect("LEVEL");
        step.word = "ISOLATION";
        // The level is checked but not stored; the step says only ISOLATION.
        if (accept("READ") || accept("REPEATABLE")) {
            if (!accept("COMMITTED") && !accept("UNCOMMITTED")) expect("READ");
        } else if (!accept("SERIALIZABLE")) {
            expect("SNAPSHOT");
        }
        return;
    }
    if (accept("IDENTITY_INSERT")) {
        step.word = "IDENTITY_INSERT";
        step.name = name();
    } else if (accept("STATISTICS")) {
        step.word = "STATISTICS";
        ++m_at;
    } else {
        do {
            // Tests for a bare word and not isIdentifier(), because option names such as ROWCOUNT
            // and TEXTSIZE are reserved. Several names share one setting: "ANSI_NULLS,
            // QUOTED_IDENTIFIER ON" gives the word "ANSI_NULLS,QUOTED_IDENTIFIER" with the flag
            // set.
            if (token().kind != Token::Kind::Word) refuse();
            if (!step.word.empty()) step.word += ',';
            step.word += word();
            ++m_at;
        } while (acceptSymbol(","));
    }
    if (accept("ON")) {
        step.flag = true;
    } else if (!accept("OFF")) {
        if (isIdentifier()) { // SET DATEFORMAT mdy, SET LANGUAGE us_english
            step.text = identifier();
        } else {
            // A negative value becomes a Minus node around its operand, so LOCK_TIMEOUT -1 is
            // Minus over 1.
            const bool minus = acceptSymbol("-");
            step.expression = primary();
            if (minus) {
                auto negative = make(Expression::Kind::Minus);
                negative->arguments.push_back(std::move(step.expression));
                step.expression = std::move(negative);
            }
        }
    }
}

void Parser::cursorStatement() {
    Step step;
    step.line = token().line;
    const std::string verb = word();
    ++m_at;
    if (verb == "FETCH") {
        step.kind = Kind::FetchCursor;
        if (is("NEXT") || is("FIRST") || is("LAST") || is("PRIOR")) {
            step.text = word();
            ++m_at;
        } else if (is("ABSOLUTE") || is("RELATIVE")) {
            step.text = word();
            ++m_at;
            step.expression = unary();
        } else {
            step.text = "NEXT";
        }
        accept("FROM");
    } else {
        step.kind = verb == "OPEN" ? Kind::OpenCursor : verb == "CLOSE" ? Kind::CloseCursor : Kind::DeallocateCursor;
    }
    // GLOBAL is a prefix only where an identifier follows; otherwise it is itself the cursor's
    // name.
    if (is("GLOBAL") && isIdentifier(1)) ++m_at;
    // Lower case here must match the lower case used when the cursor was declared.
    step.word = lower(token().kind == Token::Kind::Variable ? std::string(source(m_tokens[m_at++])) : identifier());
    if (verb == "FETCH" && accept("INTO")) {
        do {
            if (token().kind != Token::Kind::Variable) refuse();
            step.variables.push_back(variable(source(token())));
            ++m_at;
        } while (acceptSymbol(","));
    }
    m_program->steps.push_back(std::move(step));
}

} // namespace engine
