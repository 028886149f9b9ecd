/*
 * Carries out the steps that change data, with their triggers, cascades and OUTPUT. change() sends
 * TRUNCATE its own way and the rest through store(), which runs the statement, captures the
 * changed rows where something needs them, reports them, fires triggers and then finishes the unit
 * that holds it all together. INSERT ... EXEC first collects the procedure's results and then
 * stores each one as an ordinary INSERT. Rows from triggers and OUTPUT gather in m_waiting and go
 * out before the count.
 */
#include "engine/at_end.h"
#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/runner/row_tables.h"
#include "engine/runner/runner.h"
#include "engine/runner/unit.h"
#include "engine/session/permissions.h"
#include "engine/session/session_functions.h"

#include <sqlite3.h>

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Step::Kind;

namespace {

const char* verbOf(Kind kind) { return kind == Kind::Insert ? "INSERT" : kind == Kind::Update ? "UPDATE" : "DELETE"; }

} // namespace

KeptResult::KeptResult(RunnerRows& given) : columns(given.columns()), rows(std::make_shared<RowSet>(given.columns().size())) {
    // Values are added row after row: with three columns, the fourth one added is the first of the
    // second row.
    while (given.next())
        for (std::size_t i = 0; i < columns.size(); ++i) rows->add(given.value(static_cast<int>(i)));
}

// Makes a table of the kept rows and selects from it, so that the caller reads them like any other
// result. Two columns give SELECT c1, c2 FROM that table; the names and types to show come from
// the kept columns. There must be a result waiting and a frame on the stack.
Batch::Result Runner::showWaiting() {
    const KeptResult result = std::move(m_waiting.front());
    m_waiting.pop_front();
    const std::shared_ptr<const Table> table = keptTable(m_session, result.columns, result.rows);
    auto query = std::make_shared<Compiled>();
    for (std::size_t i = 1; i <= result.columns.size(); ++i) query->sql += (i > 1 ? ", c" : "SELECT c") + std::to_string(i);
    query->sql += " FROM " + table->sqlName;
    query->columns = result.columns;
    m_rows = std::make_unique<RunnerRows>(Running(m_session, query, *m_frames.back()), 0);
    m_session.kept.erase(m_session.keptNumber); // the statement holds it now
    return Batch::Result::Rows;
}

// Gives the first error that a trigger raised; others end the statement.
std::optional<Error> Runner::fire(const std::shared_ptr<const Table>& table, Step::Kind kind, const std::shared_ptr<const Changes>& changes,
                                  std::int64_t count) {
    std::optional<Error> raised;
    for (const std::string& name : table->triggers) {
        const std::shared_ptr<const Module> module = m_session.catalogue->module(name);
        // Only a trigger that would directly call itself is skipped. If A changes a table whose
        // trigger B changes A's table again, B is last on the stack and A runs once more.
        if (!module || (!m_session.triggers.empty() && m_session.triggers.back() == name)) continue; // others may call it again
        if (!(kind == Kind::Insert ? module->onInsert : kind == Kind::Update ? module->onUpdate : module->onDelete)) continue;
        const Seeing seeing(m_session, table, changes);
        m_session.triggers.push_back(name);
        const AtEnd leave{[&] { m_session.triggers.pop_back(); }};
        // Set anew for each trigger, since the one before may have changed it, and before the copy
        // into restore.
        m_session.facts.rowCount = count;
        Runner runner(m_session, Place::Trigger);
        Frame& frame = runner.push(module->program, {});
        frame.isModule = frame.ownsTables = true;
        frame.restore = m_session.facts;
        m_session.enter(*module);
        // Comes after the copy into restore, which therefore still holds the setting from outside
        // the trigger.
        m_session.facts.xactAbort = true;
        for (bool on = true; on;) {
            try {
                const Batch::Result result = runner.next();
                on = result != Batch::Result::Done;
                if (result == Batch::Result::Rows) m_waiting.emplace_back(runner.rows());
            } catch (const Error& error) {
                // After a raised error the trigger goes on with its next step, and only the first
                // is remembered. Any other error leaves at once, and the destructors take the name
                // off the stack.
                if (!error.message.raised) throw;
                if (!raised) raised = error;
            }
        }
        if (!m_session.inTransaction()) break; // it has rolled back what the others react to
    }
    return raised;
}

// OUTPUT: the rows that its query finds go to the caller or into a table.
void Runner::report(Step& step, Frame& frame, const std::shared_ptr<const Table>& table, const std::shared_ptr<const Changes>& changes) {
    const Seeing seeing(m_session, table, changes);
    if (step.kind == Kind::Insert) {
        // The INSERT into the OUTPUT table goes through store() as well and may give an identity
        // of its own, which must not hide that of the statement being reported.
        const SessionFacts before = m_session.facts;
        store(step, frame);
        m_session.facts.identity = before.identity;
        m_session.facts.identityKnown = before.identityKnown;
        return;
    }
    RunnerRows rows(
        Running(m_session,
                compiled(frame, step.compiled,
                         [&] { return translateSelect(*step.query, *frame.program, *m_session.catalogue, m_session.translatorOptions()); }),
                frame),
        0);
    // Read to the end here, because the query sees the changed rows only while seeing lives.
    m_waiting.emplace_back(rows);
}

void Runner::mayDo(const std::string& action, const std::string& object, const Frame& frame) const {
    // Inside a module nothing is asked: the right to EXECUTE a procedure was checked at the call
    // and covers what its statements do.
    if (!frame.isModule) Permissions(m_session).check(action, object);
}

void Runner::truncate(const Step& step) {
    const std::shared_ptr<const Table> table = m_session.catalogue->table(step.name);
    if (!table || table->system)
        throw failure(4701,
                      "Cannot find the object \"" + step.name.object + "\" because it does not exist or you do not have permissions.");
    if (m_session.catalogue->isReferenced(*table))
        throw failure(4712, "Cannot truncate table '" + table->name + "' because it is being referenced by a FOREIGN KEY constraint.");
    if (!table->temporary) Permissions(m_session).checkDefinition(step); // it asks neither triggers nor policies
    m_session.beforeChange();
    // Goes straight to SQLite and not through store(), so no rows are captured and no trigger
    // fires. Deleting rows does not set the identity back, which is why that follows as a step of
    // its own.
    if (sqlite3_exec(m_session.db, ("DELETE FROM " + table->sqlName).c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) {
        Compiled context;
        context.target = table;
        throw m_session.errorOf(&context, "DELETE");
    }
    restartIdentity(m_session.db, *table);
}

// What the variables of UPDATE ... SET @x = ... take, from the rows as they were.
void Runner::readFirst(const std::shared_ptr<Compiled>& change, Frame& frame) {
    // A copy without an owner: the statement itself lives in the change.
    Running reading(m_session, std::shared_ptr<Compiled>(change, change->before.get()), frame);
    // Cleared again for each row, so the last row wins: SET @x = id over rows 1, 2 and 3 gives 3.
    // If no row is found the list stays empty, and store() leaves the variables as they are.
    m_pending.clear();
    while (reading.step()) {
        m_pending.clear();
        for (std::size_t i = 0; i < change->before->variables.size(); ++i) m_pending.push_back(reading.value(static_cast<int>(i)));
    }
}

std::optional<Batch::Result> Runner::change(Step& step, Frame& frame) {
    if (step.kind == Kind::Truncate) {
        truncate(step);
        return std::nullopt;
    }
    if (step.source)
        m_count = insertFromProcedure(step, frame);
    else
        store(step, frame);
    m_session.facts.rowCount = m_count;
    // A statement inside a trigger shows no count; only the outer one does.
    const bool counts = !m_session.facts.noCount && m_session.triggers.empty();
    if (m_waiting.empty()) return counts ? std::optional(Batch::Result::Count) : std::nullopt;
    // The first waiting result goes out now, and the flag remembers whether a count has to follow.
    m_countWaits = counts;
    return showWaiting();
}

// The rows as they are once those keys have come back, in the order of what they were.
static std::shared_ptr<RowSet> withKeys(const ServerSession& session, const Capture::Watched& watched) {
    const RowSet& rows = *watched.changes->inserted;
    auto result = std::make_shared<RowSet>(rows.columns());
    for (std::size_t row = 0; row < rows.size(); ++row)
        for (std::size_t column = 0; column < rows.columns(); ++column) {
            Value value = rows.value(row, column);
            // keyAside() gives the real key for a value that was put aside and null for any other,
            // which is then kept.
            if (const Value* key = keyAside(session, value)) value = *key;
            const auto* integer = std::get_if<std::int64_t>(&value);
            // A key can come back as an integer though its column is real, so 5 becomes 5.0 there.
            result->add(integer && watched.real[column] ? Value(static_cast<double>(*integer)) : value);
        }
    return result;
}

// SQLite looks for duplicate keys row by row, and SET K = K + 1 meets the next row's. So the rows first leave theirs, with
// those that follow them, and what a CHECK or a foreign key says of them counts when they have the new ones.
std::vector<Capture::Watched> Runner::updateInTwoSteps(Step& step, Frame& frame, const Error& duplicate, const Change& run) {
    // Take keys 1 and 2 with K = K + 1: done directly, 1 becomes 2 and meets the second row. Here
    // both rows first leave their keys, and then leaving->after gives them 2 and 3. The caller
    // must hold a Unit, since a failure in the second half has to undo the first. The local slot
    // leaves the plain statement in step.compiled, so that is tried first the next time.
    std::shared_ptr<Compiled> leaving;
    compiled(frame, leaving, [&] {
        TranslatorOptions options = m_session.translatorOptions();
        options.putsKeysAside = true;
        return translateChange(step, *frame.program, *m_session.catalogue, options);
    });
    // Without a second statement nothing could bring the keys back, so the duplicate stands as
    // first reported.
    if (!leaving->after || m_session.catalogue->isForgotten(*leaving->target)) throw duplicate;
    // An earlier attempt that threw did not reach the clearing at the end, and its keys must not
    // mix with these.
    m_session.keysAside.clear();
    const AtEnd strictly{[&] {
        sqlite3_exec(m_session.db, "PRAGMA ignore_check_constraints = OFF; PRAGMA defer_foreign_keys = OFF", nullptr, nullptr, nullptr);
    }};
    engine::execute(m_session.db, "PRAGMA ignore_check_constraints = ON; PRAGMA defer_foreign_keys = ON");
    std::vector<Capture::Watched> changes = run(leaving);
    // Checks come back before the second half, because the values it writes are the final ones.
    // Foreign keys stay deferred, as they can only hold once all rows have their new keys.
    engine::execute(m_session.db, "PRAGMA ignore_check_constraints = OFF");
    Running returning(m_session, leaving->after, frame);
    while (returning.step("UPDATE")) {
    }
    int broken = 0, most = 0;
    // Deferred violations would otherwise show only at COMMIT. SQLite reports a value other than
    // zero here while any is unresolved, so the error can still belong to this UPDATE.
    sqlite3_db_status(m_session.db, SQLITE_DBSTATUS_DEFERRED_FKS, &broken, &most, 0);
    if (broken) throw m_session.foreignKeyError(*leaving->after, "UPDATE");
    // The capture ran during the first half and holds the keys of that moment; triggers and OUTPUT
    // must see the final ones.
    for (const Capture::Watched& watched : changes) watched.changes->inserted = withKeys(m_session, watched);
    m_session.keysAside.clear();
    return changes;
}

// Runs an INSERT, UPDATE or DELETE with all that belongs to it.
void Runner::store(Step& step, Frame& frame) {
    SessionFacts& facts = m_session.facts;
    const std::shared_ptr<Compiled> change = compiled(frame, step.compiled, [&] {
        TranslatorOptions options = m_session.translatorOptions();
        options.identityInsert = !m_session.identityInsert.empty() && equalsNoCase(m_session.identityInsert, step.name.object);
        return translateChange(step, *frame.program, *m_session.catalogue, options);
    });
    // The user who passed the check is remembered in the statement, so running it again asks only
    // after the user has changed. Temporary tables need no permission.
    if (change->allowedTo != m_session.facts.user && !change->target->temporary) {
        mayDo(verbOf(step.kind), change->target->name, frame);
        change->allowedTo = m_session.facts.user;
    }
    const Table& table = *change->target;
    if (step.report && step.report->kind == Kind::Select && !table.triggers.empty())
        throw failure(334, "The target table '" + table.name +
                               "' of the DML statement cannot have any enabled triggers if the statement contains an "
                               "OUTPUT clause without INTO clause.");
    if (m_session.rowLimit > 0) throw failure(50000, "SET ROWCOUNT limits SELECT only; use TOP.");
    const std::vector<Cascade> cascades = cascadesOf(m_session, step.kind, *change);
    const bool fires = !table.triggers.empty() || !cascades.empty();
    // A plain change is a single SQLite statement, which takes effect whole or not at all. Once
    // triggers, cascades, variables or OUTPUT add more statements, a Unit is needed to undo them
    // together.
    std::optional<Unit> unit;
    if (fires || change->before || step.report)
        unit.emplace(m_session);
    else
        m_session.beforeChange();
    // Must come before the change, which overwrites the values to be read.
    if (change->before) readFirst(change, frame);
    std::int64_t count = 0;
    m_session.identities.erase(table.sqlName);
    // Runs the plain statement or the first half of a two-step update. Each call makes a new
    // Capture, so rows seen by a failed attempt are dropped with it. The count is taken right
    // after the last step, before another statement replaces it; SQLite leaves out rows changed by
    // foreign key actions.
    const Change run = [&](const std::shared_ptr<Compiled>& part) {
        std::optional<Capture> capture;
        if (fires || step.report) capture.emplace(m_session, step.kind, *change, cascades);
        Running running(m_session, part, frame);
        while (running.step(verbOf(step.kind))) {
        }
        count = sqlite3_changes64(m_session.db);
        return capture ? capture->end() : std::vector<Capture::Watched>();
    };
    std::vector<Capture::Watched> changes;
    // Such a statement changes variables while it runs. If SET @n = @n + 1 starts at 0 and fails
    // on the third row, a second attempt must begin at 0 again.
    const std::vector<Value> variables = change->counts ? frame.variables : std::vector<Value>();
    try {
        changes = run(change);
    } catch (const Error& error) {
        // 2627 and 2601 are duplicates in a constraint and in a unique index. Only an UPDATE can
        // meet keys that its own later rows are about to leave, so only that is tried again.
        if (step.kind != Kind::Update || (error.message.number != 2627 && error.message.number != 2601)) throw;
        if (change->counts) frame.variables = variables;
        if (!unit) unit.emplace(m_session);
        changes = updateInTwoSteps(step, frame, error, run);
    }
    // With no row inserted, SQLite would still give the rowid of an older INSERT, hence the test
    // of count.
    if (step.kind == Kind::Insert && table.identity >= 0 && count > 0) {
        facts.identity = m_session.lastIdentity = sqlite3_last_insert_rowid(m_session.db);
        facts.identityKnown = m_session.lastIdentityKnown = true;
        m_session.identityGiven(table, facts.identity);
    }
    // The first entry is the target's own change and any cascades follow it. OUTPUT is read before
    // the triggers can change anything further.
    if (step.report) report(*step.report, frame, change->target, changes.front().changes);
    std::optional<Error> raised;
    if (fires) {
        // Inserts made by triggers overwrite the identity in the facts, so the statement's own is
        // put back after them. The session's lastIdentity is left as the triggers set it.
        const std::int64_t identity = facts.identity;
        const bool known = facts.identityKnown;
        // Going backwards fires the triggers of cascaded tables first and those of the target
        // last. The loop stops once a trigger has rolled the transaction back.
        for (auto watched = changes.rbegin(); watched != changes.rend() && m_session.inTransaction(); ++watched) {
            const bool own = std::next(watched) == changes.rend();
            const auto rows = static_cast<std::int64_t>(std::max(watched->changes->inserted->size(), watched->changes->deleted->size()));
            // The target's triggers fire even when no row has changed, those of a cascaded table
            // only for rows. A cascade that deleted four rows has 0 inserted and 4 deleted, so the
            // larger number counts.
            if (!own && rows == 0) continue;
            std::optional<Error> said = fire(watched->table, watched->kind, watched->changes, own ? count : rows);
            if (!raised) raised = std::move(said);
        }
        facts.identity = identity;
        facts.identityKnown = known;
    }
    if (unit) {
        try {
            unit->finish();
        } catch (Error& error) { // the trigger has rolled back
            // The trigger's own error tells more than the one about the lost transaction. The
            // caught object is changed in place, and that is what throw passes on.
            if (raised) error = std::move(*raised);
            error.message.ends = true;
            throw;
        }
    }
    if (change->before && !m_pending.empty()) {
        for (std::size_t i = 0; i < m_pending.size(); ++i)
            assign(frame, change->before->variables[i], std::move(m_pending[i]), change->before->columns[i].type);
        m_pending.clear();
    }
    // Set last, because storing OUTPUT rows and running triggers have both written to these
    // meanwhile.
    facts.rowCount = m_count = count;
    // Thrown after the unit is finished, so an error that the trigger outlived is reported while
    // the change stays.
    if (raised) throw *raised;
}

// INSERT ... EXEC: the rows of every result of the procedure. When it fails, what the procedure has changed goes too.
std::int64_t Runner::insertFromProcedure(Step& step, Frame& frame) {
    if (m_session.insertsResults) throw failure(8164, "An INSERT EXEC statement cannot be nested.");
    m_session.insertsResults = true;
    const AtEnd inserted{[&] { m_session.insertsResults = false; }};
    Unit unit(m_session, true);
    Runner runner(m_session, Place::Procedure);
    // The procedure's arguments are evaluated in this frame and its OUTPUT values return to it, so
    // it gets copies of the caller's variables and literals. The program has no steps of its own;
    // once the procedure is done, the frame ends as finished and its variables go back to the
    // caller.
    auto caller = std::make_shared<Program>();
    caller->variables = frame.program->variables;
    caller->literals = frame.program->literals;
    caller->fixed = frame.program->fixed;
    Frame& outer = runner.push(caller, frame.literals);
    outer.variables = frame.variables;
    outer.at = 1;
    outer.isModule = frame.isModule;
    runner.execute(*step.source, outer);
    std::vector<KeptResult> results;
    std::optional<Error> failed; // the first error that the procedure has outlived
    for (bool on = true; on;) {
        try {
            const Batch::Result result = runner.next();
            on = result != Batch::Result::Done;
            if (result == Batch::Result::Rows) results.emplace_back(runner.rows());
        } catch (const Error& error) {
            // Goes on only if the procedure survived the error. With no frame left, or with an
            // error that was not raised, it is thrown on and the unit is left unfinished.
            if (!runner.top() || !error.message.raised) throw;
            if (!failed) failed = error;
        }
    }
    if (runner.finished) frame.variables = runner.finished->variables;
    std::int64_t count = 0;
    // Nothing is inserted until the procedure has ended, so it never meets its own results in the
    // target table.
    for (const KeptResult& result : results) {
        const std::shared_ptr<const Table> rows = keptTable(m_session, result.columns, result.rows);
        m_session.catalogue->addTemporary(rows);
        // The number is copied now, because store() may keep further tables and move keptNumber
        // on.
        const AtEnd drop{[&, number = m_session.keptNumber] {
            m_session.catalogue->dropTemporary(rows);
            m_session.kept.erase(number);
        }};
        // Built by hand as INSERT INTO the target SELECT * FROM the kept rows, so that
        // permissions, identity and triggers are handled as for any INSERT.
        Step insert{.kind = Kind::Insert, .name = step.name, .query = std::make_unique<Query>(), .columns = step.columns};
        insert.query->items.emplace_back().expression = std::make_unique<Expression>();
        insert.query->items.back().expression->kind = Expression::Kind::Star;
        insert.query->from.push_back(std::make_unique<Source>());
        insert.query->from.back()->name.object = rows->name;
        store(insert, frame);
        // store() sets m_count anew for each result: results of 2 and 3 rows give 5.
        count += m_count;
    }
    unit.finish();
    if (failed) throw *failed;
    return count;
}

} // namespace engine
