/*
 * Turns the tokens of a T-SQL batch into a flat list of steps in m_program. batch() registers the
 * parameters and calls statement() until the text ends; statement() picks a parsing method by the
 * first word, and blocks, IF and WHILE come back to it for their bodies. Nesting does not survive
 * in the result: control flow becomes Jump and JumpUnless steps whose targets are indexes into the
 * list. A target that lies ahead is filled in once its position is known, by the same method for
 * IF, WHILE and TRY, and by batch() for GOTO. The shared state is the read position m_at, the step
 * list, and the tables of variables, labels and loops.
 */
#include "engine/errors.h"
#include "engine/parser_core.h"

#include <algorithm>

namespace engine {

using Kind = Step::Kind;

// Takes the line from the current token, so a caller that wants the line of the statement's first
// word has to call this before moving m_at. Use the returned reference before another step can be
// added, because growing the list may move its elements.
Step& Parser::add(Step::Kind kind) {
    Step& step = m_program->steps.emplace_back();
    step.kind = kind;
    step.line = token().line;
    return step;
}

// Parameters take the first variable slots in the order given, ahead of anything the text
// declares. GOTO targets are settled last, when all labels have been seen.
std::shared_ptr<Program> Parser::batch(const std::vector<Parameter>& parameters) {
    int marker = 0;
    for (const Parameter& parameter : parameters) {
        // Unnamed parameters are numbered among themselves: the names "", "id", "" become ?1, @id,
        // ?2. The same "?n" names are looked up when a marker is met in the text.
        std::string name = parameter.name.empty() ? "?" + std::to_string(++marker) : parameter.name;
        if (name[0] != '@' && name[0] != '?') name.insert(0, "@");
        // The index is the size before the push below, and the lowercase key has to be made while
        // name still holds its text, since the next line moves it away.
        m_variables.emplace(lower(name), static_cast<int>(m_program->variables.size()));
        m_program->variables.push_back({std::move(name), parameter.type, {}});
    }
    m_program->ansiNulls = m_options.ansiNulls;
    while (acceptSymbol(";")) {
    }
    // A label such as again: also begins with an identifier, so the colon test leaves it to
    // statement().
    if (m_program->procedure.empty() && isIdentifier() &&
        !isSymbol(":", 1)) // a procedure may be called by its name alone at the start
        execute(false);
    while (!atEnd()) {
        if (acceptSymbol(";")) continue;
        statement();
    }
    // Labels are looked up only now so that a GOTO may jump forward. Both sides were lowercased
    // when stored, which makes the match ignore case. A label at the very end gives an index one
    // past the last step.
    for (const auto& [step, label] : m_gotos) {
        const auto it = m_labels.find(label);
        if (it == m_labels.end())
            throw failure(133, "A GOTO statement references the label '" + label +
                                   "' but the label has not been "
                                   "declared.");
        m_program->steps[step].target = it->second;
    }
    m_program->markers = m_markers;
    m_program->literals = std::move(m_literals);
    return m_program;
}

// Parses one statement and appends its steps. Leading semicolons are skipped, but one after the
// statement is left for the caller, which ifStatement() needs in order to look for ELSE behind it.
void Parser::statement() {
    const Depth depth(*this);
    while (acceptSymbol(";")) {
    }
    if (isSymbol("{")) {
        callEscape();
        return;
    }
    // A query may be wrapped in parentheses, as in (SELECT 1) or ((SELECT 1)). Only these two
    // openings are let through; a parenthesis before anything else ends in refuse().
    if (isSymbol("(") && (is("SELECT", 1) || isSymbol("(", 1))) {
        Step& step = add(Kind::Select);
        step.query = query();
        return;
    }
    const std::string& first = word();
    if (first == "SELECT" || (first == "WITH" && isIdentifier(1))) {
        const std::size_t at = m_at;
        if (first == "WITH") { // common tables may stand before INSERT, UPDATE and DELETE in T-SQL; only SELECT here
            QueryPtr parsed = query();
            add(Kind::Select).query = std::move(parsed);
        } else {
            QueryPtr parsed = query();
            Step& step = add(Kind::Select);
            step.query = std::move(parsed);
            // add() ran after the query was parsed and took the line of the token behind it, so
            // the line of the SELECT word is put back.
            step.line = m_tokens[at].line;
        }
    } else if (first == "INSERT") {
        insert();
    } else if (first == "UPDATE") {
        update();
    } else if (first == "DELETE") {
        deletion();
    } else if (first == "IF") {
        ifStatement();
    } else if (first == "WHILE") {
        whileStatement();
    } else if (first == "BEGIN") {
        beginStatement();
    } else if (first == "DECLARE") {
        declare();
    } else if (first == "SET") {
        set();
    } else if (first == "EXEC" || first == "EXECUTE") {
        execute(true);
    } else if (first == "COMMIT" || first == "ROLLBACK" || first == "SAVE") {
        // The verb is handed over as a copy because transaction() receives only a view and moves
        // m_at; the temporary lives until the call returns.
        transaction(std::string(first));
    } else if (first == "RETURN") {
        // The line is saved now because the token after RETURN, or after its value, may stand on a
        // later line.
        const int line = token().line;
        ++m_at;
        ExpressionPtr value;
        // The value is optional and nothing separates it from the next statement, so the next
        // token decides: RETURN (1) has a value, while RETURN followed by END or SELECT has none
        // and leaves expression null.
        const Token& next = token();
        if (next.kind == Token::Kind::Literal || next.kind == Token::Kind::Variable ||
            next.kind == Token::Kind::Marker || isSymbol("(") || isSymbol("-") || isIdentifier() || is("CASE") ||
            is("NULL") || is("CONVERT") || is("COALESCE") || is("LEFT") || is("RIGHT") || is("NULLIF"))
            value = expression();
        Step& step = add(Kind::Return);
        step.line = line;
        step.expression = std::move(value);
    } else if (first == "PRINT") {
        Step& step = add(Kind::Print);
        ++m_at;
        step.expression = expression();
    } else if (first == "RAISERROR") {
        raiseError();
    } else if (first == "THROW") {
        Step& step = add(Kind::Throw);
        ++m_at;
        // THROW alone leaves the expressions empty, which tells the rethrowing form from the one
        // with arguments.
        if (!atEnd() && !isSymbol(";") && !is("END")) {
            do step.expressions.push_back(sum());
            while (acceptSymbol(","));
        }
    } else if (first == "BREAK" || first == "CONTINUE") {
        if (m_loops.empty())
            throw failure(135, "Cannot use a " + first + " statement outside the scope of a WHILE statement.");
        const bool breaks = first == "BREAK";
        Step& step = add(Kind::Jump);
        ++m_at;
        // The end of the loop is not known yet, so the index of the jump just added, here() - 1,
        // is kept for whileStatement() to fill in. CONTINUE can be settled at once, since start is
        // the loop's own JumpUnless step and jumping there tests the condition again.
        if (breaks)
            m_loops.back().breaks.push_back(here() - 1);
        else
            step.target = m_loops.back().start;
    } else if (first == "GOTO") {
        add(Kind::Jump);
        ++m_at;
        // Only the index of the new jump and the lowercase label are noted; batch() sets the
        // target.
        m_gotos.emplace_back(here() - 1, lower(identifier()));
    } else if (first == "CREATE") {
        create(false);
    } else if (first == "ALTER") {
        create(true);
    } else if (first == "DROP") {
        drop();
    } else if (first == "TRUNCATE") {
        Step& step = add(Kind::Truncate);
        ++m_at;
        expect("TABLE");
        step.name = name();
    } else if (first == "USE") {
        Step& step = add(Kind::Use);
        ++m_at;
        step.word = identifier();
    } else if (first == "GRANT" || first == "REVOKE" || first == "DENY") {
        permission();
    } else if (first == "WAITFOR") {
        Step& step = add(Kind::WaitFor);
        ++m_at;
        // The flag is true for DELAY and false for TIME. It has to be read before accept() moves
        // past the word.
        step.flag = is("DELAY");
        if (!accept("DELAY")) expect("TIME");
        step.expression = primary();
    } else if (first == "OPEN" || first == "FETCH" || first == "CLOSE" || first == "DEALLOCATE") {
        cursorStatement();
    } else if (first == "CHECKPOINT") {
        add(Kind::Checkpoint);
        ++m_at;
    } else if (first == "RECONFIGURE") {
        add(Kind::Nothing);
        ++m_at;
        if (is("WITH") && is("OVERRIDE", 1)) m_at += 2;
    } else if (isIdentifier() && isSymbol(":", 1)) { // a label
        // A label adds no step of its own. It stands for the index of whichever step is added
        // next.
        m_labels[lower(identifier())] = here();
        ++m_at;
    } else {
        refuse();
    }
}

// With the condition at step 4, a body of two steps and an ELSE of one, the body is 5 and 6, step
// 7 jumps over the ELSE, and the ELSE is 8. Step 4 then targets 8 and step 7 targets 9. Without
// ELSE there is no step 7 and step 4 targets the step after the body.
void Parser::ifStatement() {
    const int jump = here();
    add(Kind::JumpUnless);
    ++m_at;
    // The step is reached by its index and not by a kept reference, because the bodies parsed
    // later add steps.
    m_program->steps[jump].expression = expression();
    statementOrBlock();
    while (isSymbol(";") && is("ELSE", 1)) ++m_at;
    // Semicolons directly before ELSE have been passed over by now, so IF @a = 1 PRINT 'x'; ELSE
    // PRINT 'y' remains one statement.
    if (accept("ELSE")) {
        const int over = here();
        add(Kind::Jump);
        m_program->steps[jump].target = here();
        statementOrBlock();
        m_program->steps[over].target = here();
    } else {
        m_program->steps[jump].target = here();
    }
}

// With the condition at step 10 and a body of three steps, 11 to 13, step 14 jumps back to 10, and
// a false condition or a BREAK goes to 15.
void Parser::whileStatement() {
    const int start = here();
    add(Kind::JumpUnless);
    ++m_at;
    m_program->steps[start].expression = expression();
    // The innermost loop is at the back of m_loops, which is where BREAK and CONTINUE look. The
    // entry has to stay until the breaks below have been given their target.
    m_loops.push_back({start, {}});
    statementOrBlock();
    add(Kind::Jump).target = start;
    // This runs after the jump back has been added, so here() lies outside the loop; any earlier
    // and a BREAK would land on that jump and start the loop again.
    for (const int step : m_loops.back().breaks) m_program->steps[step].target = here();
    m_loops.pop_back();
    m_program->steps[start].target = here();
}

// BEGIN opens a transaction, a TRY with its CATCH, or a plain block, told apart by the next word.
// A plain block adds no steps of its own, only those of its statements.
void Parser::beginStatement() {
    ++m_at;
    if (is("TRAN") || is("TRANSACTION") || (is("DISTRIBUTED") && (is("TRAN", 1) || is("TRANSACTION", 1)))) {
        accept("DISTRIBUTED");
        Step& step = add(Kind::Begin);
        ++m_at;
        if (token().kind == Token::Kind::Variable)
            ++m_at;
        else if (isIdentifier())
            step.word = identifier();
        return;
    }
    if (accept("TRY")) {
        // Two steps in the TRY and one in the CATCH, starting at 0, give begin 0, end 2, handler
        // 3. Step 2 is the jump over the handler, step 4 is EndCatch, and the jump targets 5.
        Program::Try range;
        range.begin = here();
        while (!is("END")) {
            // Without this test a block lacking its END would never leave the loop.
            if (atEnd()) refuse();
            if (!acceptSymbol(";")) statement();
        }
        ++m_at;
        expect("TRY");
        while (acceptSymbol(";")) {
        }
        range.end = here();
        const int over = here();
        add(Kind::Jump);
        expect("BEGIN");
        expect("CATCH");
        range.handler = here();
        // The range is stored after its body was parsed, so a TRY nested in that body comes
        // earlier in the list. Taking the first range that holds a step therefore finds the
        // innermost one.
        m_program->tries.push_back(range);
        while (!is("END")) {
            if (atEnd()) refuse();
            if (!acceptSymbol(";")) statement();
        }
        ++m_at;
        expect("CATCH");
        // Closes the handler. The jump that ends the TRY body goes past this step, so it is
        // reached only by way of the CATCH.
        add(Kind::EndCatch);
        m_program->steps[over].target = here();
        return;
    }
    bool any = false;
    while (!is("END")) {
        if (atEnd()) refuse();
        if (acceptSymbol(";")) continue;
        statement();
        any = true;
    }
    // BEGIN END without a statement is refused, and semicolons alone do not count as one. TRY and
    // CATCH bodies may be empty.
    if (!any) refuse();
    ++m_at;
}

// Handles DECLARE for cursors, table variables and ordinary variables. The last two may be mixed
// in one list separated by commas, with one step added for each entry.
void Parser::declare() {
    ++m_at;
    // A cursor's name has no @ and is recognised by the word behind it.
    if (isIdentifier() && (is("CURSOR", 1) || is("INSENSITIVE", 1) || is("SCROLL", 1))) {
        std::string cursor = lower(identifier());
        // Words between the name and FOR are passed over. Anything that is neither an identifier
        // nor CURSOR is refused, which also stops the loop at the end of the text.
        while (!accept("FOR")) {
            if (!is("CURSOR") && !isIdentifier()) refuse();
            ++m_at;
        }
        QueryPtr parsed = query();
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
        Step& step = add(Kind::DeclareCursor);
        step.word = std::move(cursor);
        step.query = std::move(parsed);
        return;
    }
    do {
        if (token().kind != Token::Kind::Variable) refuse();
        std::string variableName(source(token()));
        ++m_at;
        accept("AS");
        if (accept("TABLE")) {
            Step& step = add(Kind::CreateTable);
            // A table variable becomes an ordinary CreateTable step that keeps the @ in its name.
            // It gets no entry in m_variables.
            step.name.object = std::move(variableName);
            tableElements(step);
            // In a do loop, continue goes to the condition, so the comma is still tested and
            // consumed.
            continue;
        }
        if (m_variables.contains(lower(variableName)))
            throw failure(134, "The variable name '" + variableName +
                                   "' has already been declared. Variable names "
                                   "must be unique within a query batch or stored procedure.");
        VariableDefinition definition;
        definition.name = variableName;
        definition.type = type(definition.typeName);
        ExpressionPtr value;
        // The initial value is parsed before the name is registered below, so the variable is not
        // yet known inside its own initial value.
        if (acceptSymbol("=")) value = expression();
        const int index = static_cast<int>(m_program->variables.size());
        m_variables.emplace(lower(variableName), index);
        m_program->variables.push_back(std::move(definition));
        Step& step = add(Kind::Declare);
        step.variable = index;
        step.expression = std::move(value);
    } while (acceptSymbol(","));
}

void Parser::set() {
    ++m_at;
    if (token().kind == Token::Kind::Variable) {
        // The target is looked up without moving; primary() then consumes the same token and
        // yields the variable's old value, which the compound operators need and a plain = drops.
        const int target = variable(source(token()));
        ExpressionPtr old = primary();
        ExpressionPtr value;
        if (acceptSymbol("=")) {
            value = expression();
        } else {
            using Operator = Expression::Kind;
            Operator kind = Operator::Add;
            if (isSymbol("-="))
                kind = Operator::Subtract;
            else if (isSymbol("*="))
                kind = Operator::Multiply;
            else if (isSymbol("/="))
                kind = Operator::Divide;
            else if (!isSymbol("+="))
                refuse();
            // SET @x -= 2 + 3 becomes Subtract(@x, 2 + 3). The right side is one argument of its
            // own, so 10 gives 5 and not 11. The old value has to be pushed first, since
            // subtraction and division depend on the order.
            value = make(kind);
            ++m_at;
            value->arguments.push_back(std::move(old));
            value->arguments.push_back(expression());
        }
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
        if (accept("READ") || accept("REPEATABLE")) {
            if (!accept("COMMITTED") && !accept("UNCOMMITTED")) expect("READ");
        } else if (!accept("SERIALIZABLE")) {
            expect("SNAPSHOT");
        }
        // A level is followed by neither ON nor OFF, so the part below has to be left out.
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
            if (token().kind != Token::Kind::Word) refuse();
            // Several options can share one ON or OFF: SET ANSI_NULLS, ANSI_WARNINGS ON gives the
            // word ANSI_NULLS,ANSI_WARNINGS and a single flag.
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
            // The sign is taken apart from the number, so SET LOCK_TIMEOUT -1 is stored as Minus
            // applied to 1.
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

// Reads the arguments for both EXEC and the call escape. In parentheses an argument is a full
// expression; without them it is a single value, a bare word or DEFAULT.
void Parser::arguments(Step& step, bool parenthesised) {
    const auto startsArgument = [this] {
        const Token& t = token();
        // An opening brace may begin an escaped value such as a date, or the next statement when
        // CALL or ? follows. Only the first counts as an argument.
        return t.kind == Token::Kind::Literal || t.kind == Token::Kind::Variable || t.kind == Token::Kind::Marker ||
               isIdentifier() || isSymbol("-") || isSymbol("+") || is("NULL") || is("DEFAULT") ||
               (isSymbol("{") && !is("CALL", 1) && !isSymbol("?", 1));
    };
    // EXEC p SELECT 1 has no arguments although more text follows, so without parentheses the
    // token must be one that can start a value. In parentheses, anything except the closing one is
    // taken as an argument.
    if (!startsArgument() && !(parenthesised && !isSymbol(")"))) return;
    do {
        Argument argument;
        if (token().kind == Token::Kind::Variable && isSymbol("=", 1)) {
            argument.name = source(token());
            m_at += 2;
        }
        if (parenthesised) {
            argument.value = expression();
        } else if (accept("DEFAULT")) {
            argument.isDefault = true;
        } else if (isIdentifier() || (token().kind == Token::Kind::Word && !is("NULL"))) { // a bare word is a text
            // EXEC p Orders passes 'Orders' as VarChar(6). NULL is also a Word token, so it is
            // kept out of this branch and goes to unary() as a value.
            argument.value = make(Expression::Kind::Constant);
            argument.value->value = unquote(source(token()));
            argument.value->type = {Type::VarChar, static_cast<int>(token().end - token().begin)};
            ++m_at;
        } else {
            argument.value = unary();
        }
        if (accept("OUTPUT") || accept("OUT")) argument.output = true;
        step.arguments.push_back(std::move(argument));
    } while (acceptSymbol(","));
}

// word says whether EXEC or EXECUTE stands in front; batch() passes false for a procedure called
// by name alone. Exactly one step is appended on success, which insert() relies on.
void Parser::execute(bool word) {
    const int line = token().line;
    if (word) ++m_at;
    Step step;
    step.line = line;
    step.kind = Kind::Execute;
    if (word && acceptSymbol("(")) { // EXEC ('text' + @x)
        step.kind = Kind::ExecuteText;
        step.expression = expression();
        expectSymbol(")");
        if (is("AS") && (is("USER", 1) || is("LOGIN", 1))) {
            // Passes over AS, USER or LOGIN, and the equals sign; the name that follows must be a
            // constant.
            m_at += 3;
            constantValue();
        }
        m_program->steps.push_back(std::move(step));
        return;
    }
    if (token().kind == Token::Kind::Marker && isSymbol("=", 1)) {
        // Markers are numbered in the order they are met, so the counter has to go up here, before
        // the arguments are read.
        step.variable = variable("?" + std::to_string(++m_markers));
        m_at += 2;
    } else if (token().kind == Token::Kind::Variable) {
        // The variable may receive the return status or hold the procedure's name, and only the
        // next token tells which.
        const int index = variable(source(token()));
        ++m_at;
        if (acceptSymbol("="))
            step.variable = index;
        else { // EXEC @procedure
            // The token has already been consumed, so the expression is built by hand from the
            // index and not by primary().
            step.expression = make(Expression::Kind::Variable);
            step.expression->index = index;
        }
    }
    if (!step.expression) {
        if (token().kind == Token::Kind::Variable) {
            step.expression = primary();
        } else {
            step.name = name();
        }
    }
    // EXEC p;2 selects a numbered procedure, while in EXEC p; SELECT 1 the semicolon ends the
    // statement. If no literal follows, m_at goes back to the semicolon, which starts no argument,
    // so arguments() then reads none.
    if (acceptSymbol(";")) { // the procedure's number
        if (token().kind == Token::Kind::Literal)
            constantInteger();
        else
            --m_at;
    }
    arguments(step, false);
    if (is("WITH") && is("RECOMPILE", 1)) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

// Parses the ODBC form { ? = CALL name (...) }, in which the result marker and the parentheses are
// optional. It yields the same Execute step as EXEC, with flag set when parentheses were given.
void Parser::callEscape() {
    Step step;
    step.line = token().line;
    step.kind = Kind::Execute;
    expectSymbol("{");
    if (token().kind == Token::Kind::Marker) {
        step.variable = variable("?" + std::to_string(++m_markers));
        ++m_at;
        expectSymbol("=");
    }
    expect("CALL");
    step.name = name();
    if (acceptSymbol(";")) constantInteger();
    if (acceptSymbol("(")) {
        arguments(step, true);
        step.flag = true;
        // An argument that is just a variable can take a value back, so it is marked as output; a
        // constant or a computed value cannot. The value is there for each argument because
        // parentheses make arguments() read an expression.
        for (Argument& argument : step.arguments) // the caller's directions decide
            argument.output = argument.value->kind == Expression::Kind::Variable;
        expectSymbol(")");
    }
    expectSymbol("}");
    m_program->steps.push_back(std::move(step));
}

// Without the clause step.output stays empty. The callers place this where the clause may stand:
// before the source rows in INSERT, after the assignments in UPDATE and after the target in
// DELETE.
void Parser::output(Step& step) {
    if (!accept("OUTPUT")) return;
    do step.output.push_back(item());
    while (acceptSymbol(","));
}

void Parser::insert() {
    Step step;
    step.kind = Kind::Insert;
    step.line = token().line;
    ++m_at;
    accept("INTO");
    step.name = name();
    hints();
    // The parenthesis may open a column list or a query, as in INSERT t (SELECT 1), so the token
    // behind it decides.
    if (isSymbol("(") && !is("SELECT", 1) && !isSymbol("(", 1)) {
        ++m_at;
        do {
            std::string column = identifier();
            // For a qualified column such as t.a only the last part is kept.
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
            std::vector<ExpressionPtr>& row = step.rows.emplace_back();
            do row.push_back(expression());
            while (acceptSymbol(","));
            expectSymbol(")");
        } while (acceptSymbol(","));
    } else if (is("EXEC") || is("EXECUTE")) {
        execute(true);
        // execute() has appended its step to the program, where it would run as a statement of its
        // own. It is moved into the INSERT as the source of its rows and removed from the list.
        step.source = std::make_unique<Step>(std::move(m_program->steps.back()));
        m_program->steps.pop_back();
    } else {
        step.query = query();
    }
    m_program->steps.push_back(std::move(step));
}

void Parser::update() {
    Step step;
    step.kind = Kind::Update;
    step.line = token().line;
    ++m_at;
    // UPDATE STATISTICS shares only its first word with the data statement, so it is finished here
    // with its own kind.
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
    // The row limit goes into expressions, as it does in deletion(); the list is empty when there
    // is no TOP.
    if (accept("TOP")) {
        expectSymbol("(");
        step.expressions.push_back(expression());
        expectSymbol(")");
    }
    step.name = name();
    hints();
    expect("SET");
    do {
        Assignment assignment;
        if (token().kind == Token::Kind::Variable) {
            assignment.variable = variable(source(token()));
            ++m_at;
            expectSymbol("=");
            // After @x = the pair of an identifier and a second = marks the form that sets a
            // column and a variable together. A lone identifier is the start of an expression.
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
                const bool plus = isSymbol("+=");
                if (!plus && !isSymbol("-=")) refuse();
                // qty += 5 is stored as qty = Add(qty, 5), with the old column value as the first
                // argument because Subtract depends on the order.
                assignment.value = make(plus ? Expression::Kind::Add : Expression::Kind::Subtract);
                ++m_at;
                ExpressionPtr old = make(Expression::Kind::Column);
                old->name = assignment.column;
                assignment.value->arguments.push_back(std::move(old));
                assignment.value->arguments.push_back(expression());
            }
        }
        step.assignments.push_back(std::move(assignment));
    } while (acceptSymbol(","));
    output(step);
    if (accept("FROM")) step.from = fromList();
    if (accept("WHERE")) {
        if (accept("CURRENT")) {
            expect("OF");
            // A positioned update names its cursor here in lowercase, as declare() stored it, and
            // leaves expression null.
            step.word = lower(identifier());
        } else {
            step.expression = expression();
        }
    }
    m_program->steps.push_back(std::move(step));
}

void Parser::deletion() {
    Step step;
    step.kind = Kind::Delete;
    step.line = token().line;
    ++m_at;
    if (accept("TOP")) {
        expectSymbol("(");
        step.expressions.push_back(expression());
        expectSymbol(")");
    }
    // The first FROM is optional and belongs to the target; a second one further down brings in
    // the joined tables, as in DELETE FROM o FROM orders o.
    accept("FROM");
    step.name = name();
    hints();
    output(step);
    if (accept("FROM")) step.from = fromList();
    if (accept("WHERE")) {
        if (accept("CURRENT")) {
            expect("OF");
            step.word = lower(identifier());
        } else {
            step.expression = expression();
        }
    }
    m_program->steps.push_back(std::move(step));
}

void Parser::transaction(std::string_view verb) {
    Step& step = add(verb == "COMMIT" ? Kind::Commit : verb == "SAVE" ? Kind::Save : Kind::Rollback);
    ++m_at;
    // A name is looked for only after TRAN or TRANSACTION. After a bare COMMIT the next word
    // already belongs to the following statement.
    if (accept("TRAN") || accept("TRANSACTION")) {
        if (token().kind == Token::Kind::Variable)
            step.expression = primary();
        else if (isIdentifier())
            step.word = identifier();
    } else {
        accept("WORK");
    }
}

void Parser::raiseError() {
    Step& step = add(Kind::RaiseError);
    ++m_at;
    if (token().kind == Token::Kind::Literal && !isSymbol("(")) { // RAISERROR 50001 'text'
        // The flag marks the old form without parentheses, whose number and optional text are held
        // in expressions.
        step.flag = true;
        step.expressions.push_back(primary());
        if (token().kind == Token::Kind::Literal || token().kind == Token::Kind::Variable)
            step.expressions.push_back(primary());
        return;
    }
    expectSymbol("(");
    do step.expressions.push_back(sum());
    while (acceptSymbol(","));
    expectSymbol(")");
    if (accept("WITH")) {
        do {
            if (is("NOWAIT") || is("SETERROR") || is("LOG"))
                ++m_at;
            else
                refuse();
        } while (acceptSymbol(","));
    }
}

void Parser::cursorStatement() {
    Step step;
    step.line = token().line;
    // A copy is kept because the verb is needed again for INTO after m_at has moved on.
    const std::string verb = word();
    ++m_at;
    if (verb == "FETCH") {
        step.kind = Kind::FetchCursor;
        if (is("NEXT") || is("FIRST") || is("LAST") || is("PRIOR")) {
            step.text = word();
            ++m_at;
        } else {
            step.text = "NEXT";
        }
        accept("FROM");
    } else {
        step.kind = verb == "OPEN" ? Kind::OpenCursor : verb == "CLOSE" ? Kind::CloseCursor : Kind::DeallocateCursor;
    }
    // GLOBAL is skipped only when another identifier follows, so a cursor that is itself named
    // global can still be used.
    if (is("GLOBAL") && isIdentifier(1)) ++m_at;
    step.word = lower(identifier());
    if (verb == "FETCH" && accept("INTO")) {
        do {
            if (token().kind != Token::Kind::Variable) refuse();
            // The variables keep the order of the list, and anything but a variable is refused.
            step.variables.push_back(variable(source(token())));
            ++m_at;
        } while (acceptSymbol(","));
    }
    m_program->steps.push_back(std::move(step));
}

} // namespace engine
