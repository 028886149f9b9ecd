/*
 * Turns the tokens of a batch into one flat list of steps in m_program, where control flow is
 * expressed as jumps to step indexes. batch() is the entry: it registers the parameters, lets
 * statements() call statement() until the input ends, then resolves the GOTO targets and hands
 * over the program. statement() picks a reader by the first word; IF, WHILE and BEGIN call back
 * into statement() or statements() for what they enclose. Jumps whose target is still unknown are
 * remembered by index and filled in once the target step's position is known. m_at is the shared
 * read position, and here() gives the index the next step will get.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

#include <algorithm>
#include <string_view>
#include <unordered_set>
#include <utility>

namespace engine {

using Kind = Step::Kind;

// Takes the line from the current token, so call it before reading past the keyword or set the
// line afterwards. Code that parses nested statements keeps the step's index rather than this
// reference, as further steps may move the earlier ones.
Step& Parser::add(Step::Kind kind) {
    Step& step = m_program->steps.emplace_back();
    step.kind = kind;
    step.line = token().line;
    return step;
}

// Parameters become the first variables added, in order. Those without a name are numbered as
// markers, and a missing @ is put in front: the names "", "id", "" give ?1, @id, ?2.
std::shared_ptr<Program> Parser::batch(const std::vector<Parameter>& parameters) {
    int marker = 0;
    for (const Parameter& parameter : parameters) {
        std::string name = parameter.name.empty() ? "?" + std::to_string(++marker) : parameter.name;
        if (name[0] != '@' && name[0] != '?') name.insert(0, "@");
        // The index is the size before the push, and the lowered key must be made before the name
        // is moved away. With a repeated name the first index stays in the map, though the second
        // still takes its place in the list.
        m_variables.emplace(lower(name), static_cast<int>(m_program->variables.size()));
        m_program->variables.push_back({std::move(name), parameter.type, {}});
    }
    m_program->ansiNulls = m_options.ansiNulls;
    // Leading semicolons go first, so that the test for a bare procedure name sees the first real
    // word.
    while (acceptSymbol(";")) {
    }
    if (m_program->procedure.empty() && isIdentifier() && !isSymbol(":", 1) && !is("THROW") &&
        !is("TRIGGER", 1)) // a procedure may be called by its name alone at the start
        execute(false);
    statements(false);
    std::unordered_set<std::string> made; // a batch knows a #table once, whatever runs of it
    for (const Step& step : m_program->steps) {
        // Looks at the steps in text order without regard to branches: CREATE TABLE #t in both
        // arms of an IF fails with 2714, and SELECT INTO #t counts as making the table too.
        const Name* name = step.kind == Kind::CreateTable ? &step.name : step.kind == Kind::Select ? &step.query->into : nullptr;
        if (name && name->temporary() && name->object[0] == '#' && !made.insert(lower(name->object)).second)
            throw failure(2714, "There is already an object named '" + name->object + "' in the database.", 6);
    }
    // Runs after everything is read, because a GOTO may name a label further down. Labels and
    // references are both lowered, so their case does not matter.
    for (const auto& [step, label] : m_gotos) {
        const auto it = m_labels.find(label);
        if (it == m_labels.end())
            throw failure(133, "A GOTO statement references the label '" + label +
                                   "' but the label has not been "
                                   "declared.");
        m_program->steps[step].target = it->second;
    }
    m_program->markers = m_markers;
    // The literals are moved out, which leaves the parser without them once batch() returns.
    m_program->literals = std::move(m_literals);
    return m_program;
}

// Says of the steps of a statement whether it locks what it reads; those inside it have said it themselves.
struct Parser::Locks {
    Parser& parser;
    // Remembers where the statement's steps begin and clears the flag while keeping the enclosing
    // statement's value. On the way out the destructor marks the steps if the flag was raised,
    // then restores that value. A flag raised in a nested statement therefore marks only that
    // statement's steps, while one raised by the enclosing statement itself covers its whole run,
    // nested steps included.
    const int first = parser.here();
    const bool outer = std::exchange(parser.m_locks, false);
    ~Locks() {
        for (int at = first; parser.m_locks && at < parser.here(); ++at) parser.m_program->steps[at].locks = true;
        parser.m_locks = outer;
    }
};

// SELECT, and WITH before any statement that may have it.
void Parser::selectStatement() {
    // Taken before the query is read, since add() runs afterwards and would record the line of the
    // token that follows the query.
    const int line = token().line;
    QueryPtr with;
    if (accept("WITH")) {
        with = std::make_unique<Query>();
        with->with = commons();
        if (is("INSERT") || is("UPDATE") || is("DELETE")) {
            is("INSERT") ? insert() : is("UPDATE") ? update() : deletion();
            // The common tables were read before the statement they belong to, so they are
            // attached afterwards; this relies on the statement leaving its own step last in the
            // list.
            m_program->steps.back().with = std::move(with);
            return;
        }
    }
    QueryPtr parsed = query();
    if (with) parsed->with = std::move(with->with);
    Step& step = add(Kind::Select);
    step.query = std::move(parsed);
    step.line = line;
}

void Parser::statement() {
    const Depth depth(*this);
    const Locks locks{*this};
    while (acceptSymbol(";")) {
    }
    if (isSymbol("{")) {
        callEscape();
        return;
    }
    if (isSymbol("(") && (is("SELECT", 1) || isSymbol("(", 1))) {
        Step& step = add(Kind::Select);
        step.query = query();
        return;
    }
    // Words that lead straight to one reader without arguments. Those needing a second look, an
    // argument or only a few lines are handled in the chain below.
    static constexpr struct {
        std::string_view word;
        void (Parser::*read)();
    } statements[] = {{"INSERT", &Parser::insert},
                      {"UPDATE", &Parser::update},
                      {"DELETE", &Parser::deletion},
                      {"IF", &Parser::ifStatement},
                      {"WHILE", &Parser::whileStatement},
                      {"BEGIN", &Parser::beginStatement},
                      {"DECLARE", &Parser::declare},
                      {"SET", &Parser::set},
                      {"RETURN", &Parser::returnStatement},
                      {"RAISERROR", &Parser::raiseError},
                      {"DROP", &Parser::drop},
                      {"ENABLE", &Parser::switchTriggers},
                      {"DISABLE", &Parser::switchTriggers},
                      {"GRANT", &Parser::permission},
                      {"DENY", &Parser::permission},
                      {"REVOKE", &Parser::permission},
                      {"BACKUP", &Parser::backup},
                      {"DBCC", &Parser::consistencyCheck},
                      {"OPEN", &Parser::cursorStatement},
                      {"FETCH", &Parser::cursorStatement},
                      {"CLOSE", &Parser::cursorStatement},
                      {"DEALLOCATE", &Parser::cursorStatement}};
    const std::string& first = word();
    if (const auto known = std::ranges::find(statements, first, [](const auto& one) { return one.word; }); known != std::end(statements)) {
        (this->*known->read)();
    } else if (first == "SELECT" || (first == "WITH" && isIdentifier(1))) {
        selectStatement();
    } else if (first == "EXEC" || first == "EXECUTE") {
        execute(true);
    } else if (first == "COMMIT" || first == "ROLLBACK" || first == "SAVE") {
        transaction(std::string(first));
    } else if (first == "CREATE" || first == "ALTER") {
        create(first == "ALTER");
    } else if (first == "PRINT") {
        Step& step = add(Kind::Print);
        ++m_at;
        step.expression = expression();
    } else if (first == "THROW") {
        Step& step = add(Kind::Throw);
        ++m_at;
        // A THROW without arguments leaves the list empty; the end of input, a semicolon or an END
        // shows that none follow.
        if (!atEnd() && !isSymbol(";") && !is("END")) {
            do step.expressions.push_back(sum());
            while (acceptSymbol(","));
        }
    } else if (first == "BREAK" || first == "CONTINUE") {
        if (m_loops.empty()) throw failure(135, "Cannot use a " + first + " statement outside the scope of a WHILE statement.");
        const bool breaks = first == "BREAK";
        Step& step = add(Kind::Jump);
        ++m_at;
        // The end of the loop is not known yet, so BREAK leaves its step's index for
        // whileStatement() to fill in. CONTINUE can aim at once at the start, where the condition
        // is tested again.
        if (breaks)
            m_loops.back().breaks.push_back(here() - 1);
        else
            step.target = m_loops.back().start;
    } else if (first == "GOTO") {
        add(Kind::Jump);
        ++m_at;
        // The jump has just been added, so its index is here() - 1; batch() sets its target.
        m_gotos.emplace_back(here() - 1, lower(identifier()));
    } else if (first == "TRUNCATE") {
        Step& step = add(Kind::Truncate);
        ++m_at;
        expect("TABLE");
        step.name = name();
    } else if (first == "USE") {
        Step& step = add(Kind::Use);
        ++m_at;
        step.word = identifier();
    } else if (first == "RESTORE") {
        throw failure(50000, "RESTORE is not supported: end all programs that use the database, copy the backup beside it, remove the "
                             "files whose names begin with the database's own and '-', and give the copy the database's name.");
    } else if (first == "WAITFOR") {
        Step& step = add(Kind::WaitFor);
        ++m_at;
        // True for DELAY, false for TIME; the flag is read before accept() moves past the word.
        step.flag = is("DELAY");
        if (!accept("DELAY")) expect("TIME");
        step.expression = primary();
    } else if (first == "CHECKPOINT") {
        add(Kind::Checkpoint);
        ++m_at;
    } else if (first == "RECONFIGURE") {
        add(Kind::Nothing);
        ++m_at;
        if (is("WITH") && is("OVERRIDE", 1)) m_at += 2;
    } else if (isIdentifier() && isSymbol(":", 1)) { // a label
        // A label makes no step of its own but stands for the index of the next one: after three
        // steps it is 3. At the very end of a batch that equals the number of steps.
        m_labels[lower(identifier())] = here();
        ++m_at;
    } else {
        refuse();
    }
}

void Parser::returnStatement() {
    const int line = token().line;
    ++m_at;
    // The step that reads the table must come before the Return step, or the function would end
    // without giving its rows.
    if (!m_returnTable.empty()) giveTable();
    ExpressionPtr value;
    // A value is optional, so only a token that can begin one starts an expression. RETURN
    // followed by SELECT, for example, is a bare RETURN and the SELECT is left for the next
    // statement.
    const Token& next = token();
    if (next.kind == Token::Kind::Literal || next.kind == Token::Kind::Variable || next.kind == Token::Kind::Marker || isSymbol("(") ||
        isSymbol("-") || isIdentifier() || is("CASE") || is("NULL") || is("CONVERT") || is("COALESCE") || is("LEFT") || is("RIGHT") ||
        is("NULLIF"))
        value = expression();
    Step& step = add(Kind::Return);
    step.line = line;
    step.expression = std::move(value);
}

// A function that returns a table ends by reading it.
void Parser::giveTable() {
    // Builds by hand the query SELECT * FROM the return table, without going through the tokens.
    auto rows = std::make_unique<Query>();
    rows->items.emplace_back().expression = make(Expression::Kind::Star);
    rows->from.push_back(std::make_unique<Source>());
    rows->from.back()->name.object = m_returnTable;
    add(Kind::Select).query = std::move(rows);
}

// With an empty list, IF a PRINT 1 ELSE PRINT 2 gives: 0 JumpUnless to 3, 1 Print, 2 Jump to 4, 3
// Print. Without ELSE there is no second jump, and the first one goes just past the branch.
void Parser::ifStatement() {
    const int jump = here();
    add(Kind::JumpUnless);
    ++m_at;
    m_program->steps[jump].expression = expression();
    statement();
    while (isSymbol(";") && is("ELSE", 1)) ++m_at;
    // A semicolon directly before ELSE has been passed over by now, so it does not part the ELSE
    // from its IF.
    if (accept("ELSE")) {
        const int over = here();
        add(Kind::Jump);
        m_program->steps[jump].target = here();
        statement();
        m_program->steps[over].target = here();
    } else {
        m_program->steps[jump].target = here();
    }
}

// Starting at index 5, WHILE a PRINT 1 gives: 5 JumpUnless to 8, 6 Print, 7 Jump to 5. A BREAK in
// the body also goes to 8.
void Parser::whileStatement() {
    const int start = here();
    add(Kind::JumpUnless);
    ++m_at;
    m_program->steps[start].expression = expression();
    // The stack keeps the innermost loop at the back, so BREAK and CONTINUE in nested loops find
    // their own. It must be popped after the body, or a later BREAK outside the loop would be
    // accepted.
    m_loops.push_back({start, {}});
    statement();
    add(Kind::Jump).target = start;
    for (const int step : m_loops.back().breaks) m_program->steps[step].target = here();
    m_loops.pop_back();
    m_program->steps[start].target = here();
}

// Reads up to and past END for a block, otherwise to the end of input, and returns how many
// statements it met; lone semicolons are not counted.
int Parser::statements(bool block) {
    int count = 0;
    while (block ? !is("END") : !atEnd()) {
        if (atEnd()) refuse();
        if (acceptSymbol(";")) continue;
        // True when a statement came before and no semicolon closed it. PRINT 1 THROW is refused
        // for this reason, while PRINT 1; THROW is accepted; a WITH that begins a common table
        // expression is held to the same rule.
        const bool follows = count++ > 0 && !isSymbol(";", -1);
        if (follows && is("THROW")) refuse();
        if (follows && is("WITH") && (is("AS", 2) || isSymbol("(", 2)))
            throw failure(319, "Incorrect syntax near the keyword 'with'. If this statement is a common table expression, the previous "
                               "statement must be terminated with a semicolon.");
        statement();
    }
    if (block) ++m_at;
    return count;
}

void Parser::beginStatement() {
    ++m_at;
    if (is("TRAN") || is("TRANSACTION") || (is("DISTRIBUTED") && (is("TRAN", 1) || is("TRANSACTION", 1)))) {
        accept("DISTRIBUTED");
        Step& step = add(Kind::Begin);
        ++m_at;
        if (token().kind == Token::Kind::Variable)
            step.expression = primary();
        else if (isIdentifier())
            step.word = identifier();
        return;
    }
    // With two steps in TRY and one in CATCH, starting at 0: begin is 0, end is 2, where the Jump
    // over the handler stands, the handler is 3, EndCatch is 4, and the Jump goes to 5.
    if (accept("TRY")) {
        Program::Try range;
        range.begin = here();
        statements(true);
        expect("TRY");
        while (acceptSymbol(";")) {
        }
        range.end = here();
        const int over = here();
        add(Kind::Jump);
        expect("BEGIN");
        expect("CATCH");
        range.handler = here();
        // Added only after the TRY body is read, so the range of a TRY nested in that body stands
        // earlier in the list than the range around it.
        m_program->tries.push_back(range);
        statements(true);
        expect("CATCH");
        add(Kind::EndCatch);
        m_program->steps[over].target = here();
        return;
    }
    if (statements(true) == 0) {
        // statements() has already passed END; stepping back makes the refusal point at it, since
        // a block must hold at least one statement.
        --m_at;
        refuse();
    }
}

void Parser::transaction(std::string_view verb) {
    Step& step = add(verb == "COMMIT" ? Kind::Commit : verb == "SAVE" ? Kind::Save : Kind::Rollback);
    ++m_at;
    // A name may follow TRAN or TRANSACTION, as a variable or a plain word, but not WORK, which is
    // optional.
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
        // The flag tells this older form, a number with an optional text, from the one in
        // parentheses.
        step.flag = true;
        step.expressions.push_back(primary());
        if (token().kind == Token::Kind::Literal || token().kind == Token::Kind::Variable) step.expressions.push_back(primary());
        return;
    }
    expectSymbol("(");
    do step.expressions.push_back(sum());
    while (acceptSymbol(","));
    expectSymbol(")");
    if (accept("WITH")) {
        do {
            // These options are checked and passed over; nothing in the step records them.
            if (is("NOWAIT") || is("SETERROR") || is("LOG"))
                ++m_at;
            else
                refuse();
        } while (acceptSymbol(","));
    }
}

} // namespace engine
