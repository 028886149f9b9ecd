/*
 * Carries out INSERT, UPDATE, DELETE and TRUNCATE, fires the triggers of the changed table and
 * feeds INSERT ... EXEC. For a table with triggers, change() opens a Unit, sets up a Capturing,
 * runs the statement, lets fire() run the triggers over the captured images and then finishes the
 * unit. Values for UPDATE's variables are read before the change and assigned after the unit has
 * succeeded. An error that a trigger merely raised is held back until the change is complete,
 * while other errors leave at once and the unit undoes the work.
 */
#include "engine/errors.h"
#include "engine/runner.h"
#include "engine/unit.h"

#include <sqlite3.h>

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Step::Kind;

namespace {

const char* verbOf(Kind kind) { return kind == Kind::Insert ? "INSERT" : kind == Kind::Update ? "UPDATE" : "DELETE"; }

// Has the rows that a statement changes written down for the triggers of their table.
class Capturing {
public:
    // The level is the number of open captures plus one: 1 for the outermost change, 2 for a
    // change made by its trigger. Each level has images of its own. m_level must stay declared
    // before m_images, which is built from it.
    Capturing(ServerSession& session, Kind kind, const Compiled& change)
        : m_session(session), m_table(change.target), m_level(static_cast<int>(session.captures.size()) + 1),
          m_images(captureTables(session, change.target).images(m_level)) {
        ServerSession::Capture& capture = session.captures.emplace_back();
        capture.table = lower(m_table->name);
        capture.level = m_level;
        // An UPDATE lists the columns it sets; for an INSERT every column counts as updated.
        for (const int at : change.updated) capture.updated.push_back(m_table->columns[at].name);
        if (kind == Kind::Insert)
            for (const TableColumn& column : m_table->columns) capture.updated.push_back(column.name);
    }
    Capturing(const Capturing&) = delete;
    Capturing& operator=(const Capturing&) = delete;
    ~Capturing() {
        m_session.captures.pop_back();
        const auto kept = m_session.captureTables.find(lower(m_table->name)); // gone after a rollback
        if (kept != m_session.captureTables.end()) kept->second.clear(m_level);
    }
    const CaptureTables::Images& images() const { return m_images; }

    // With its table name empty, the innermost capture matches no table while the triggers run.
    // Captures opened meanwhile have closed again when the destructor puts the name back, so
    // back() is the same one.
    struct Pause {
        explicit Pause(ServerSession& s) : session(s), table(std::exchange(s.captures.back().table, {})) {}
        ~Pause() { session.captures.back().table = table; }
        ServerSession& session;
        const std::string table;
    };

private:
    ServerSession& m_session;
    const std::shared_ptr<const Table> m_table;
    const int m_level;
    const CaptureTables::Images m_images;
};

} // namespace

// Gives the first error that a trigger raised; others end the statement. The images are its own: a trigger that
// changes the same table makes further levels of them.
std::optional<Error> Runner::fire(std::shared_ptr<const Table> table, Step::Kind kind, CaptureTables::Images images,
                                  std::int64_t count) {
    Catalogue& catalogue = *m_session.catalogue;
    std::optional<Error> raised;
    for (const std::string& name : table->triggers) {
        // A trigger that already stands anywhere in the chain is passed over, so triggers that set
        // off one another cannot go round without end.
        const std::shared_ptr<const Module> module = catalogue.module(name);
        if (!module ||
            std::find(m_session.triggers.begin(), m_session.triggers.end(), name) != m_session.triggers.end())
            continue;
        if (!(kind == Kind::Insert ? module->onInsert : kind == Kind::Update ? module->onUpdate : module->onDelete))
            continue;
        // The images become temporary tables for this trigger alone. Leave is declared before the
        // runner, so it drops them after the runner has ended, also when an error leaves the loop.
        const std::size_t before = catalogue.temporaryCount();
        catalogue.addTemporary(images.inserted);
        catalogue.addTemporary(images.deleted);
        m_session.triggers.push_back(name);
        struct Leave {
            ServerSession& session;
            std::size_t before;
            ~Leave() {
                session.triggers.pop_back();
                session.catalogue->dropTemporaryFrom(before);
            }
        } leave{m_session, before};
        // Set anew for each trigger, as the statements of the one before have changed it.
        m_session.facts.rowCount = count;
        Runner runner(m_session, Place::Trigger);
        Frame& frame = runner.push(module->program, {});
        frame.ownsTemporaries = true;
        // Copied before the two settings below change, so that it holds the caller's.
        frame.restore = m_session.facts;
        m_session.facts.ansiNulls = module->ansiNulls;
        m_session.facts.xactAbort = true;
        // A raised error does not end the trigger: the first is remembered and runToEnd goes on
        // from where it stopped. Any other error leaves fire at once.
        while (true) {
            try {
                runner.runToEnd();
                break;
            } catch (const Error& error) {
                if (!error.message.raised) throw;
                if (!raised) raised = error;
            }
        }
        if (!m_session.captureTables.contains(lower(table->name)))
            break; // it has rolled back what the others react to
    }
    return raised;
}

void Runner::truncate(const Step& step) {
    const std::shared_ptr<const Table> table = m_session.catalogue->table(step.name);
    if (!table || table->system)
        throw failure(4701, "Cannot find the object \"" + step.name.object +
                                "\" because it does not exist or you do not have permissions.");
    if (m_session.catalogue->isReferenced(*table))
        throw failure(4712, "Cannot truncate table '" + table->name +
                                "' because it is being referenced by a FOREIGN KEY constraint.");
    m_session.beforeChange();
    if (sqlite3_exec(m_session.db, ("DELETE FROM " + table->sqlName).c_str(), nullptr, nullptr, nullptr) !=
        SQLITE_OK) {
        // Exists only to tell errorOf which table the failed DELETE was for.
        Compiled context;
        context.target = table;
        throw m_session.errorOf(&context, "DELETE");
    }
    // SQLite gives the next row seq plus 1, so a seed of 1 is stored as 0 and numbering starts
    // over at 1.
    if (table->identity >= 0) {
        // Takes the bare name out of the quoted one: for main."Orders" the point is at 4, the name
        // starts at 6, and pop_back drops the closing quote.
        const std::size_t point = table->sqlName.find('.');
        std::string plain = table->sqlName.substr(point + 2);
        plain.pop_back();
        Statement(m_session.db,
                  "UPDATE " + table->sqlName.substr(0, point) + ".sqlite_sequence SET seq = ? WHERE name = ?")
            .bind(1, table->columns[table->identity].seed - 1)
            .bind(2, plain)
            .step();
    }
}

// What the variables of UPDATE ... SET @x = ... take, from the rows as they were.
void Runner::readFirst(const std::shared_ptr<Compiled>& change, Frame& frame) {
    // A copy without an owner: the statement itself lives in the change.
    Running reading(m_session, std::shared_ptr<Compiled>(change, change->before.get()), frame);
    // Each row replaces the one before, so the last row decides. Without rows m_pending stays
    // empty and the variables keep their values.
    m_pending.clear();
    while (reading.step()) {
        m_pending.clear();
        for (std::size_t i = 0; i < change->before->variables.size(); ++i)
            m_pending.push_back(reading.value(static_cast<int>(i)));
    }
}

std::optional<Batch::Result> Runner::change(Step& step, Frame& frame) {
    SessionFacts& facts = m_session.facts;
    if (!step.word.empty()) throw failure(50000, "WHERE CURRENT OF is not supported.");
    if (step.kind == Kind::Truncate) {
        truncate(step);
        return std::nullopt;
    }
    if (step.source) {
        m_count = facts.rowCount = insertFromProcedure(step, frame);
        return m_session.facts.noCount ? std::nullopt : std::optional(Batch::Result::Count);
    }
    const std::shared_ptr<Compiled> change = compiled(frame, step.compiled, [&] {
        TranslatorOptions options = m_session.translatorOptions();
        options.identityInsert =
            !m_session.identityInsert.empty() && equalsNoCase(m_session.identityInsert, step.name.object);
        return translateChange(step, *frame.program, *m_session.catalogue, options);
    });
    if (change->readsLocks) m_session.sweep();
    const Table& table = *change->target;
    // The caller reads the rows of OUTPUT later, so this way returns before the count and the
    // identity are taken below.
    if (change->returning) {
        if (!table.triggers.empty())
            throw failure(334,
                          "The target table '" + table.name +
                              "' of the DML statement cannot have any enabled triggers if the statement contains an "
                              "OUTPUT clause without INTO clause.");
        m_session.beforeChange();
        m_rows = std::make_unique<RunnerRows>(m_session, Running(m_session, change, frame), 0);
        return Batch::Result::Rows;
    }
    if (m_session.rowLimit > 0) throw failure(50000, "SET ROWCOUNT limits SELECT only; use TOP.");
    const bool fires = !table.triggers.empty();
    std::optional<Unit> unit;
    // SQLite undoes a single failed statement by itself. A unit is needed when triggers or a
    // reading before the change belong to it as well; it calls beforeChange on its own.
    if (fires || change->before)
        unit.emplace(m_session);
    else
        m_session.beforeChange();
    if (change->before) readFirst(change, frame);
    std::optional<Capturing> capturing; // ends before the unit, as a rollback undoes what it kept
    if (fires) capturing.emplace(m_session, step.kind, *change);
    std::int64_t count = 0;
    std::optional<Error> raised;
    {
        // The block ends the run before the triggers fire, which frees the shared statement for
        // them. The count is taken here because their changes would replace it.
        Running running(m_session, change, frame);
        while (running.step(verbOf(step.kind))) {
        }
        count = sqlite3_changes64(m_session.db);
    }
    // Without a new row SQLite would still tell the number of some earlier INSERT.
    if (step.kind == Kind::Insert && table.identity >= 0 && count > 0) {
        facts.identity = m_session.lastIdentity = sqlite3_last_insert_rowid(m_session.db);
        facts.identityKnown = m_session.lastIdentityKnown = true;
    }
    if (fires) {
        // The triggers' inserts set both numbers, but only facts gets its own back. If this INSERT
        // made row 12 and a trigger then row 900 elsewhere, facts.identity is 12 and lastIdentity
        // 900.
        const std::int64_t identity = facts.identity;
        const bool known = facts.identityKnown;
        const Capturing::Pause pause(m_session); // the triggers' own changes are others'
        raised = fire(change->target, step.kind, capturing->images(), count);
        facts.identity = identity;
        facts.identityKnown = known;
    }
    if (unit) {
        try {
            unit->finish();
        } catch (Error& error) { // the trigger has rolled back
            // The error is caught by reference, so the plain throw below sends on the changed one:
            // what the trigger raised tells more than the ended transaction.
            if (raised) error = std::move(*raised);
            error.message.ends = true;
            throw;
        }
    }
    // Assigned only now, so that a change that failed or was rolled back leaves the variables as
    // they were.
    if (change->before && !m_pending.empty()) {
        for (std::size_t i = 0; i < m_pending.size(); ++i)
            assign(frame, change->before->variables[i], std::move(m_pending[i]), change->before->columns[i].type);
        m_pending.clear();
    }
    facts.rowCount = m_count = count;
    // Thrown after the unit has finished: the change stands although its trigger raised an error.
    if (raised) throw *raised;
    return m_session.facts.noCount || !m_session.triggers.empty() ? std::nullopt
                                                                  : std::optional(Batch::Result::Count);
}

// INSERT ... EXEC: the rows of every result of the procedure.
std::int64_t Runner::insertFromProcedure(Step& step, Frame& frame) {
    Runner runner(m_session, Place::Procedure);
    // A program without steps stands in for the caller. It has copies of the caller's variables
    // and literals, from which the procedure's arguments are taken.
    auto caller = std::make_shared<Program>();
    caller->variables = frame.program->variables;
    caller->literals = frame.program->literals;
    caller->fixed = frame.program->fixed;
    Frame& outer = runner.push(caller, frame.literals);
    outer.variables = frame.variables;
    outer.at = 1;
    runner.execute(*step.source, outer);
    std::vector<std::vector<Value>> rows;
    std::vector<Column> columns;
    std::optional<Error> failed; // the first error that the procedure has outlived
    // Gathers all rows before the first is inserted, so the procedure never reads rows that this
    // INSERT adds. An error ends the loop only when no frame is left to go on with.
    while (true) {
        Batch::Result result = Batch::Result::Done;
        try {
            result = runner.next();
        } catch (const Error& error) {
            if (!runner.top()) throw;
            if (!failed) failed = error;
            continue;
        }
        if (result == Batch::Result::Done) break;
        if (result != Batch::Result::Rows) continue;
        columns = runner.rows().columns();
        while (runner.rows().next()) {
            std::vector<Value>& row = rows.emplace_back();
            for (std::size_t i = 0; i < columns.size(); ++i) row.push_back(runner.rows().value(static_cast<int>(i)));
        }
    }
    // Brings back what the procedure has written to the caller's variables, even if it returned no
    // rows.
    if (runner.finished) frame.variables = runner.finished->variables;
    if (rows.empty() && failed) throw *failed;
    if (rows.empty()) return 0;
    // The same INSERT with variables for its values, run once for each row.
    auto program = std::make_shared<Program>();
    Step& insert = program->steps.emplace_back();
    insert.kind = Kind::Insert;
    insert.name = step.name;
    insert.columns = step.columns;
    std::vector<ExpressionPtr>& values = insert.rows.emplace_back();
    // Two columns give the variables @0 and @1, typed as in the result, and a single row of values
    // that refers to them by index.
    for (std::size_t i = 0; i < columns.size(); ++i) {
        program->variables.push_back({"@" + std::to_string(i), columns[i].type, {}});
        ExpressionPtr value = std::make_unique<Expression>();
        value->kind = Expression::Kind::Variable;
        value->index = static_cast<int>(i);
        values.push_back(std::move(value));
    }
    // One unit around all rows: if the third of five fails, the first two go as well.
    Unit unit(m_session);
    // Keeps the single inserts from reporting counts; the old setting must come back on both ways
    // out.
    const bool quiet = std::exchange(m_session.facts.noCount, true);
    for (std::vector<Value>& row : rows) {
        Runner writer(m_session);
        // Moving a row out empties that row but leaves the size of rows, which is the count
        // returned.
        writer.push(program, {}).variables = std::move(row);
        try {
            writer.runToEnd();
        } catch (...) {
            m_session.facts.noCount = quiet;
            throw;
        }
    }
    m_session.facts.noCount = quiet;
    unit.finish();
    // Rows that came before or after the error are kept; it is reported once they are in.
    if (failed) throw *failed;
    return static_cast<std::int64_t>(rows.size());
}

} // namespace engine
