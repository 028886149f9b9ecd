/*
 * Runs the steps of a program and of the procedures and texts that it calls. Each has a frame on
 * m_frames, innermost last; next() takes the innermost one's steps through step() until there are
 * rows or a count to give, and leaves a frame when its steps are over. Values come from
 * evaluate(), and compiled() keeps translations for reuse. An error goes to handle(), which sends
 * a frame to its CATCH or throws to the caller. The session's facts and its list of frames are
 * shared with other runners.
 */
#include "engine/runner/runner.h"

#include "engine/errors.h"
#include "engine/session/permissions.h"
#include "engine/values/conversions.h"
#include "engine/values/moment.h"
#include "engine/values/type_rules.h"

#include <sqlite3.h>

#include <algorithm>
#include <thread>
#include <utility>

namespace engine {

using Kind = Step::Kind;

namespace {

// These doom an open transaction even without XACT_ABORT.
bool endsBatch(int number) { return number == 245 || number == 241 || number == 242 || number == 1205; }
bool isUnknownName(int number) { return number == 207 || number == 208 || number == 209 || number == 4104; }
// Without a CATCH these end the innermost frame only, so that its caller goes on behind the call.
bool endsModule(int number) { return number == 102 || number == 156 || isUnknownName(number); }

} // namespace

Runner::~Runner() {
    // The rows go first: they hold a Running that was made with a frame, and abort() gives up the
    // frames.
    m_rows.reset();
    abort();
}

// Outputs and return target are cleared, so that pop() hands nothing from a text that failed to
// its caller.
void Runner::abort() {
    m_waiting.clear();
    m_countWaits = false;
    while (!m_frames.empty()) {
        m_frames.back()->outputs.clear();
        m_frames.back()->returnTo = -1;
        pop();
    }
}

Frame& Runner::push(std::shared_ptr<Program> program, std::vector<Literal> literals) {
    // The session's list also has the frames of other runners, so the nesting is limited over all
    // of them together.
    if (m_session.frames.size() >= 64)
        throw failure(217, "Maximum stored procedure, function, trigger, or view nesting level exceeded (limit 32).");
    auto frame = std::make_unique<Frame>();
    frame->variables.resize(program->variables.size());
    program->added.clear();
    frame->program = std::move(program);
    frame->literals = std::move(literals);
    frame->scope = ++m_session.lastScope;
    // A mark: caught errors below it belong to callers. pop() cuts the list back to it, and
    // EndCatch takes nothing from below it.
    frame->catches = m_session.caught.size();
    m_session.frames.push_back(frame.get());
    m_frames.push_back(std::move(frame));
    return *m_frames.back();
}

// Leaves the innermost frame: its tables go, its output values reach the caller.
void Runner::pop() {
    // Out of the lists, but alive until pop() ends, since the outputs are still read from it.
    std::unique_ptr<Frame> frame = std::move(m_frames.back());
    m_frames.pop_back();
    std::erase(m_session.frames, frame.get());
    m_session.caught.resize(std::min(m_session.caught.size(), frame->catches));
    m_session.catalogue->endScope(frame->scope);
    if (frame->restore) static_cast<SessionOptions&>(m_session.facts) = *frame->restore;
    // No caller is left. The frame is kept for whoever wants its variables, as a batch does for
    // its output parameters.
    if (m_frames.empty()) {
        finished = std::move(frame);
        return;
    }
    Frame& caller = *m_frames.back();
    for (const auto& [own, callers] : frame->outputs) assign(caller, callers, frame->variables[own], frame->program->variables[own].type);
    if (frame->returnTo >= 0) {
        // A negative number of transactions marks a text. A procedure that returned no value gives
        // 0.
        const std::int64_t plain = frame->transactions < 0 ? m_session.facts.error : 0; // a text gives its last error
        assign(caller, frame->returnTo, frame->returned.index() == 0 ? Value(plain) : frame->returned, {Type::Int});
    }
}

// The numbers are read before pop(), which gives up the frame, and the error is thrown after it,
// so that it belongs to the caller's step. A procedure called with 0 open transactions and left
// with 1 gives error 266, unless XACT_ABORT is on.
void Runner::leave() {
    const int before = m_frames.back()->transactions, now = m_session.facts.transactionCount;
    const bool matches = before < 0 || before == now || m_session.facts.xactAbort;
    pop();
    if (!matches)
        throw failure(266, "Transaction count after EXECUTE indicates a mismatching number of BEGIN and COMMIT "
                           "statements. Previous count = " +
                               std::to_string(before) + ", current count = " + std::to_string(now) + ".");
}

// A null is not converted, but the pair of types must be allowed for it too.
void Runner::assign(Frame& frame, int variable, Value value, const DataType& from) {
    const DataType& type = frame.program->variables[variable].type;
    checkImplicit(from, type);
    if (value.index() != 0 && type.type != Type::Unknown) value = convert(std::move(value), from, type);
    frame.variables[variable] = std::move(value);
}

namespace {

// A range takes in begin and leaves out end. The first that fits wins, so inner ranges must stand
// before outer ones in tries.
const Program::Try* tryAround(const Program& program, std::size_t step) {
    const auto at = static_cast<int>(step);
    const auto found = std::ranges::find_if(program.tries, [&](const Program::Try& range) { return at >= range.begin && at < range.end; });
    return found == program.tries.end() ? nullptr : &*found;
}

} // namespace

// Whether a text that waits for this one has a TRY around its step.
bool Runner::isCaughtOutside() const {
    return std::ranges::any_of(m_session.frames, [&](const Frame* frame) {
        const bool own = std::ranges::any_of(m_frames, [&](const std::unique_ptr<Frame>& candidate) { return candidate.get() == frame; });
        // at already points behind the running step, and 0 means that the frame has not begun.
        return !own && frame->at > 0 && tryAround(*frame->program, frame->at - 1);
    });
}

void Runner::handle(const Error& error, Frame& frame, std::size_t at) {
    Error located = error;
    Message& message = located.message;
    // Only gaps are filled: a line or procedure that the error already carries stays.
    if (message.line == 0 && at < frame.program->steps.size()) message.line = frame.program->steps[at].line;
    if (message.procedure.empty()) message.procedure = frame.program->procedure;
    m_session.facts.error = message.number;
    if (m_session.cancelled || message.isStop()) { // nothing goes on after a cancel
        if (m_session.hasLostTransaction()) m_session.rollback();
        abort();
        throw located;
    }
    if (m_place == Place::Function) { // the statement that called it fails
        abort();
        throw located;
    }
    // These undo the transaction, or leave it to a CATCH that can do nothing else with it.
    const bool undoes = (m_session.facts.xactAbort && !message.raised) || endsBatch(message.number) || m_session.hasLostTransaction();
    message.ends = message.ends || undoes || message.severity >= 20;
    if (undoes && m_session.inTransaction()) m_session.doomed = true;
    // The innermost TRY around the step, in this frame or one that called it.
    for (std::size_t level = m_frames.size(); level-- > 0;) {
        Frame& candidate = *m_frames[level];
        const bool innermost = level + 1 == m_frames.size();
        // A name that is not found shows before the text's own TRY begins: only callers catch it.
        if (innermost && isUnknownName(message.number)) continue;
        const Program::Try* const range = tryAround(*candidate.program, innermost ? at : candidate.at - 1);
        if (!range) continue;
        // The inner frames must go before the error is put on caught: pop() would cut it off
        // again.
        while (m_frames.size() > level + 1) {
            m_frames.back()->outputs.clear();
            m_frames.back()->returnTo = -1;
            pop();
        }
        message.ends = false;
        m_session.caught.push_back(message);
        candidate.at = static_cast<std::size_t>(range->handler);
        return;
    }
    if (message.ends) {
        // If a runner further out has a TRY, the doomed transaction stays, so that its CATCH still
        // finds it.
        if (undoes && m_session.inTransaction() && !isCaughtOutside()) m_session.rollback();
        abort();
    } else if (endsModule(message.number)) {
        pop();
    }
    // Without an abort the remaining frames stay, and the following call of next() goes on behind
    // the failed step.
    throw located;
}

Batch::Result Runner::next() {
    if (m_rows) { // what nobody read still counts, if anything follows that may ask for it
        const bool isLast = m_frames.size() == 1 && m_frames.back()->at >= m_frames.back()->program->steps.size();
        while (!isLast && m_rows->next()) {
        }
        if (!m_countWaits) m_session.facts.rowCount = m_rows->count();
        m_rows.reset();
    }
    if (!m_waiting.empty() && !m_frames.empty()) return showWaiting();
    if (std::exchange(m_countWaits, false)) return Batch::Result::Count;
    while (!m_frames.empty()) {
        Frame& frame = *m_frames.back();
        // Moved on before the step runs, so that a jump can overwrite it and an error leaves the
        // frame at the following step.
        const std::size_t at = frame.at++;
        try {
            if (at >= frame.program->steps.size()) {
                leave();
                continue;
            }
            m_session.checkStop();
            // Equal sizes mean that no other runner has frames here: only the outermost one begins
            // a step for the session.
            if (m_session.frames.size() == m_frames.size()) m_session.stepBegins();
            if (const auto result = step(frame.program->steps[at], frame)) return *result;
        } catch (const Error& error) {
            if (m_frames.empty()) throw;                  // the last one could not be left
            const std::size_t next = m_frames.back()->at; // of the caller, when the procedure was left already
            // If leave() threw, the failed step is the caller's call, one before its at: with at =
            // 5 it is step 4.
            handle(error, *m_frames.back(), m_frames.back().get() == &frame ? at : next - (next > 0));
        }
    }
    return Batch::Result::Done;
}

void Runner::runToEnd() {
    while (next() != Batch::Result::Done) {
    }
}

// Gives a translation that fits the present options and catalogue. The kept one serves while both
// are the same; if only the catalogue has changed, the tables and modules that it uses are
// compared one by one.
std::shared_ptr<Compiled> Runner::compiled(Frame& frame, std::shared_ptr<Compiled>& kept,
                                           const std::function<std::shared_ptr<Compiled>()>& make) {
    Catalogue& catalogue = *m_session.catalogue;
    const int options = m_session.translatorOptions().packed();
    if (kept && kept->options == options) {
        if (kept->version == catalogue.version()) return kept;
        const auto unchanged = [&](const Compiled::Used& used) {
            if (used.module) return catalogue.module(used.name.object) == used.module;
            const std::shared_ptr<const Table> now = catalogue.table(used.name);
            if (now == used.table) return true;
            // A temporary table that was dropped and made again is another object, but the
            // translation still holds if its SQL name, columns and triggers are the same.
            if (!now || !now->temporary || now->sqlName != used.table->sqlName || now->columns.size() != used.table->columns.size() ||
                now->triggers != used.table->triggers)
                return false;
            return std::equal(
                now->columns.begin(), now->columns.end(), used.table->columns.begin(), [](const TableColumn& a, const TableColumn& b) {
                    return a.name == b.name && a.type == b.type && a.defaultText == b.defaultText && a.computedText == b.computedText;
                });
        };
        if (std::ranges::all_of(kept->used, unchanged)) {
            // So that the next use passes the short test above.
            kept->version = catalogue.version();
            return kept;
        }
    }
    frame.program->take(frame.literals);
    std::shared_ptr<Compiled> fresh = make();
    frame.program->dropLong();
    // Statements of a module skip this check, and a kept translation is not checked again.
    if (!frame.isModule) Permissions(m_session).checkReading(*fresh);
    fresh->options = options;
    fresh->version = catalogue.version();
    // A busy one stays in kept, and the new one serves this call alone.
    if (!kept || !kept->busy) kept = fresh;
    return fresh;
}

// Nulls, constants, literals and variables are converted here without a statement; the rest is
// translated and run by SQLite for one value. No row gives null.
Value Runner::evaluate(const Expression& expression, const DataType& type, Frame& frame) {
    const auto given = [&](const Value& value, const DataType& from) {
        checkImplicit(from, type);
        return type.type == Type::Unknown || value.index() == 0 ? value : convert(value, from, type);
    };
    switch (expression.kind) {
    case Expression::Kind::Null: return {};
    case Expression::Kind::Constant: return given(expression.value, expression.type);
    case Expression::Kind::Literal: return given(frame.literals[expression.index].value, frame.literals[expression.index].type);
    case Expression::Kind::Variable: return given(frame.variables[expression.index], frame.program->variables[expression.index].type);
    default: break;
    }
    Running running(
        m_session,
        compiled(frame, expression.compiled,
                 [&] { return translateValue(expression, type, *frame.program, *m_session.catalogue, m_session.translatorOptions()); }),
        frame);
    return running.step() ? running.value(0) : Value();
}

bool Runner::holds(Step& step, Frame& frame) {
    Running running(
        m_session,
        compiled(frame, step.compiled,
                 [&] { return translateCondition(*step.expression, *frame.program, *m_session.catalogue, m_session.translatorOptions()); }),
        frame);
    // SQLite reads null as 0, so an unknown condition counts as false, and JumpUnless jumps.
    return running.step() && sqlite3_column_int(running.statement(), 0) != 0;
}

std::optional<Batch::Result> Runner::select(Step& step, Frame& frame) {
    if (!step.query->into.empty()) {
        define(step, frame);
        m_count = m_session.facts.rowCount;
        return m_session.facts.noCount ? std::nullopt : std::optional(Batch::Result::Count);
    }
    std::shared_ptr<Compiled> query = compiled(frame, step.compiled, [&] {
        return translateSelect(*step.query, *frame.program, *m_session.catalogue, m_session.translatorOptions());
    });
    Running running(m_session, query, frame);
    if (query->variables.empty()) {
        // The statement stays open in m_rows for the caller to read, until next() is called again.
        m_rows = std::make_unique<RunnerRows>(std::move(running), m_session.rowLimit);
        m_session.facts.error = 0;
        return Batch::Result::Rows;
    }
    // Before the first row, so that a forbidden pair of types fails even when there are no rows.
    for (std::size_t i = 0; i < query->variables.size(); ++i)
        checkImplicit(query->columns[i].type, frame.program->variables[query->variables[i]].type);
    std::vector<Value> last;
    std::int64_t count = 0;
    while (running.step()) {
        ++count;
        last.clear();
        for (std::size_t i = 0; i < query->variables.size(); ++i) last.push_back(running.value(static_cast<int>(i)));
        // With accumulates the variables change after each row. Otherwise only the last row
        // counts: 1, 2, 3 leaves 3 and a row count of 3, and no rows leave the variables as they
        // were.
        if (query->accumulates)
            for (std::size_t i = 0; i < last.size(); ++i) assign(frame, query->variables[i], last[i], query->columns[i].type);
    }
    if (count > 0 && !query->accumulates)
        for (std::size_t i = 0; i < last.size(); ++i) assign(frame, query->variables[i], std::move(last[i]), query->columns[i].type);
    m_session.facts.rowCount = count;
    return std::nullopt;
}

void Runner::waitFor(const Step& step, Frame& frame) {
    if (!step.flag) throw failure(50000, "WAITFOR TIME is not supported.");
    const std::string text = textIn(evaluate(*step.expression, {Type::VarChar, 30}, frame));
    Moment delay;
    if (readMoment(text, delay) != DateFault::None)
        throw failure(148, "Incorrect time syntax in time string '" + text + "' used with WAITFOR.");
    // The time of day is the length of the delay: '00:00:02' waits 2000 ms. Sleeping in pieces of
    // 10 ms lets checkStop() end it early, and the steady clock ignores changes of the system
    // time.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(delay.timeOfDay());
    for (; std::chrono::steady_clock::now() < end; m_session.checkStop()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
}

// A result goes out through next(); an empty one means that next() goes on with whatever step the
// innermost frame's at names.
std::optional<Batch::Result> Runner::step(Step& step, Frame& frame) {
    SessionFacts& facts = m_session.facts;
    if (step.locks) m_session.beforeChange(); // SQLite locks the whole file
    // Reached only when the step has not thrown, so the number that handle() stores stays for the
    // following step to read.
    const auto done = [&](std::optional<Batch::Result> result = {}) {
        facts.error = 0;
        return result;
    };
    const auto uncounted = [&] { // @@ROWCOUNT forgets what was before
        facts.rowCount = 0;
        return done();
    };
    switch (step.kind) {
    case Kind::Nothing:
    case Kind::Checkpoint: return done();
    case Kind::Statistics: {
        const std::shared_ptr<const Table> table = m_session.catalogue->table(step.name);
        if (!table || table->system) throw failure(208, "Invalid object name '" + step.name.object + "'.");
        m_session.beforeChange();
        engine::execute(m_session.db, "ANALYZE " + table->sqlName);
        return done();
    }
    // A jump leaves error and rowCount alone, so the step that it leads to still sees them.
    case Kind::Jump: frame.at = static_cast<std::size_t>(step.target); return std::nullopt;
    case Kind::JumpUnless: {
        if (!holds(step, frame)) frame.at = static_cast<std::size_t>(step.target);
        return uncounted();
    }
    case Kind::Select: return done(select(step, frame));
    case Kind::Insert:
    case Kind::Update:
    case Kind::Delete:
    case Kind::Truncate: return done(change(step, frame));
    case Kind::Declare: {
        // The type is settled when the step runs, and before evaluate(), which converts the value
        // to it.
        VariableDefinition& variable = frame.program->variables[step.variable];
        m_session.catalogue->resolveDeclared(variable.type, variable.typeName);
        if (step.expression) {
            frame.variables[step.variable] = evaluate(*step.expression, variable.type, frame);
            facts.rowCount = 1;
        }
        return done();
    }
    case Kind::Set:
        frame.variables[step.variable] = evaluate(*step.expression, frame.program->variables[step.variable].type, frame);
        facts.rowCount = 1;
        return done();
    case Kind::Return:
        // Before leave(), which gives up the frame: nothing here may use it after that.
        if (step.expression) frame.returned = evaluate(*step.expression, frame.program->returns, frame);
        leave();
        return std::nullopt;
    case Kind::EndCatch:
        if (m_session.caught.size() > frame.catches) m_session.caught.pop_back();
        return std::nullopt;
    case Kind::Execute:
    case Kind::ExecuteText: execute(step, frame); return std::nullopt;
    case Kind::Print:
        m_session.say({.severity = 0,
                       .sqlState = "01000",
                       .text = textIn(evaluate(*step.expression, {Type::VarChar, 8000}, frame)),
                       .procedure = frame.program->procedure,
                       .line = step.line});
        return uncounted();
    case Kind::RaiseError:
        facts.rowCount = 0;
        raise(step, frame);
        return std::nullopt;
    case Kind::Throw: throwError(step, frame);
    case Kind::WaitFor: waitFor(step, frame); return done();
    case Kind::Commit: m_session.commit(); return uncounted();
    case Kind::Begin:
    case Kind::Rollback:
    case Kind::Save: {
        std::string name = step.word;
        if (step.expression) {
            // An expression can give the name; if its value is null, step.word stays.
            const Value value = evaluate(*step.expression, {Type::VarChar, 128}, frame);
            if (const auto* text = std::get_if<std::string>(&value)) name = *text;
        }
        if (step.kind == Kind::Rollback && m_place == Place::Procedure)
            throw failure(3915, "Cannot use the ROLLBACK statement within an INSERT-EXEC statement.");
        if (step.kind == Kind::Begin) {
            m_session.beginUnseen();
            m_session.begin(name);
        } else if (step.kind == Kind::Save)
            m_session.save(name);
        else
            m_session.rollback(name);
        return uncounted();
    }
    case Kind::Option: option(step, frame); return uncounted();
    case Kind::Use: {
        // Nothing is switched: facts.database stays as it is, and the four system names are
        // accepted beside it.
        const bool known = equalsNoCase(step.word, facts.database) || equalsNoCase(step.word, "master") ||
                           equalsNoCase(step.word, "tempdb") || equalsNoCase(step.word, "msdb") || equalsNoCase(step.word, "model");
        if (!known)
            throw failure(911, "Database '" + step.word +
                                   "' does not exist. Make sure that the name is entered "
                                   "correctly.");
        m_session.say({.number = 5701, .severity = 0, .sqlState = "01000", .text = "Changed database context to '" + step.word + "'."});
        return uncounted();
    }
    case Kind::DeclareCursor:
    case Kind::OpenCursor:
    case Kind::FetchCursor:
    case Kind::CloseCursor:
    case Kind::DeallocateCursor: return done(cursor(step, frame));
    case Kind::Login: login(step, frame); return done();
    case Kind::Backup: backUp(step, frame); return uncounted();
    case Kind::CheckDatabase: checkDatabase(step, frame); return uncounted();
    // Every kind without a case of its own goes to define(), so a new one that needs other
    // handling must get a case above.
    default: define(step, frame); return done();
    }
}

} // namespace engine
