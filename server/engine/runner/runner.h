/*
 * Runs programs as a stack of frames and hands their results to the caller one at a time. A
 * program is pushed as a Frame, its variables are filled in, and next() is then called until it
 * gives Done; after Rows, the result is read through rows(). Each statement is a shared Compiled
 * whose values a Running binds and steps, and RunnerRows reads typed columns from it. Results that
 * must outlast their statement are copied into a KeptResult.
 */
#pragma once

#include "engine/session/session.h"

#include <deque>
#include <forward_list>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct sqlite3_stmt;

namespace engine {

// A statement of SQLite with its values bound, ready to be stepped.
class Running {
public:
    Running(ServerSession& session, std::shared_ptr<Compiled> compiled, Frame& frame);
    // Can be moved so that RunnerRows may take one by value; without assignment, a Running never
    // changes its statement for another.
    Running(Running&& other) noexcept;
    Running& operator=(Running&&) = delete;
    ~Running();
    // Gives true for each row. A change that returns no rows must be stepped as well, so store()
    // loops with an empty body until this gives false.
    bool step(const char* verb = nullptr); // throws Error
    sqlite3_stmt* statement() const { return m_statement; }
    Value value(int column) const;
    const Compiled& compiled() const { return *m_compiled; }

private:
    void bind(Frame& frame);
    void release();

    ServerSession* m_session;
    // Keeps the statement and its columns alive while this runs, even if the step's own slot is
    // given a new one.
    std::shared_ptr<Compiled> m_compiled;
    sqlite3_stmt* m_statement = nullptr;
    bool m_shared = false;           // the compiled statement's own
    // A list and not a vector, because its elements stay at their addresses when more are added or
    // when the Running is moved.
    std::forward_list<Value> m_kept; // made for this run; SQLite reads them where they are
};

class RunnerRows : public Rows {
public:
    RunnerRows(Running running, std::int64_t limit);
    const std::vector<Column>& columns() const override { return m_running.compiled().columns; }
    bool next() override;
    bool isNull(int column) const override;
    std::int64_t integer(int column) const override;
    double number(int column) const override;
    std::string_view text(int column) const override;
    std::string_view bytes(int column) const override;
    Value value(int column) const { return m_running.value(column); }
    std::int64_t count() const { return m_count; }

private:
    Running m_running;
    sqlite3_stmt* m_statement;
    std::int64_t m_count = 0, m_limit;
    bool m_first = true, m_any = false, m_done = false;
    std::vector<std::uint8_t> m_ways; // how each column becomes a text
    // text() is const and gives only a view, so a text made by conversion needs a place that
    // outlives the call.
    mutable std::vector<std::string> m_texts;
};

// A result held in memory, so that its statement can end before anyone reads the rows. Building
// one from RunnerRows uses up the rows that were left there.
struct KeptResult {
    KeptResult(std::vector<Column> c, std::shared_ptr<RowSet> r) : columns(std::move(c)), rows(std::move(r)) {}
    explicit KeptResult(RunnerRows& given);
    std::vector<Column> columns;
    std::shared_ptr<RowSet> rows;
};

class Runner {
public:
    // What runs inside a statement of another runner leaves errors to that one.
    enum class Place : std::uint8_t { Batch, Trigger, Procedure, Function };
    explicit Runner(ServerSession& session, Place place = Place::Batch) : m_session(session), m_place(place) {}
    ~Runner();

    // The caller fills the variables and flags of the frame it gets back before it calls next().
    Frame& push(std::shared_ptr<Program> program, std::vector<Literal> literals);
    // An error thrown from here need not be the end of the run: fire() and insertFromProcedure()
    // call it again after one that is marked as raised.
    Batch::Result next();
    void runToEnd(); // results are dropped
    RunnerRows& rows() { return *m_rows; }
    std::int64_t count() const { return m_count; }
    Frame* top() { return m_frames.empty() ? nullptr : m_frames.back().get(); }
    // Outlives the run so that its outcome can be fetched: callUserFunction() takes the returned
    // value from it, insertFromProcedure() the variables.
    std::unique_ptr<Frame> finished; // the first frame, once it is done

private:
    std::optional<Batch::Result> step(Step& step, Frame& frame);
    void pop();
    void leave(); // as pop, at the end of a text
    void abort();
    void handle(const Error& error, Frame& frame, std::size_t at);
    bool isCaughtOutside() const;

    // What make builds is left in kept. store() passes the step's own slot, while
    // updateInTwoSteps() passes a local one whose statement is dropped after use.
    std::shared_ptr<Compiled> compiled(Frame& frame, std::shared_ptr<Compiled>& kept,
                                       const std::function<std::shared_ptr<Compiled>()>& make);
    Value evaluate(const Expression& expression, const DataType& type, Frame& frame);
    bool holds(Step& step, Frame& frame);
    void assign(Frame& frame, int variable, Value value, const DataType& from);

    std::optional<Batch::Result> select(Step& step, Frame& frame);
    std::optional<Batch::Result> change(Step& step, Frame& frame);
    void store(Step& step, Frame& frame);
    using Change = std::function<std::vector<Capture::Watched>(const std::shared_ptr<Compiled>&)>;
    std::vector<Capture::Watched> updateInTwoSteps(Step& step, Frame& frame, const Error& duplicate, const Change& run);
    void truncate(const Step& step);
    void mayDo(const std::string& action, const std::string& object, const Frame& frame) const;
    void readFirst(const std::shared_ptr<Compiled>& change, Frame& frame);
    std::int64_t insertFromProcedure(Step& step, Frame& frame);
    std::optional<Error> fire(const std::shared_ptr<const Table>& table, Step::Kind kind, const std::shared_ptr<const Changes>& changes,
                              std::int64_t count);
    void report(Step& step, Frame& frame, const std::shared_ptr<const Table>& table, const std::shared_ptr<const Changes>& changes);
    Batch::Result showWaiting();
    void execute(Step& step, Frame& frame);
    void executeText(const std::string& text, std::vector<Parameter> parameters);
    void executeDeclared(const Step& step, Frame& frame);
    void call(const Module& module, Step& step, Frame& frame);
    bool systemProcedure(const std::string& name, const Step& step, Frame& frame);
    void raise(Step& step, Frame& frame);
    [[noreturn]] void throwError(Step& step, Frame& frame);
    void waitFor(const Step& step, Frame& frame);
    void option(Step& step, Frame& frame);
    std::optional<Batch::Result> cursor(Step& step, Frame& frame);
    void open(Cursor& cursor);
    std::optional<Batch::Result> fetch(Cursor& cursor, Step& step, Frame& frame);
    void createTable(const Step& definition, const Frame& frame);
    void checkModule(const Module& module);
    void define(Step& step, Frame& frame);
    void selectInto(Step& step, Frame& frame);
    void login(Step& step, Frame& frame);
    void backUp(Step& step, Frame& frame);
    void checkDatabase(const Step& step, Frame& frame);

    ServerSession& m_session;
    const Place m_place;
    // Held by pointer, so that a Frame& in the hands of a running step stays good when that step
    // pushes another frame and the vector grows.
    std::vector<std::unique_ptr<Frame>> m_frames;
    std::unique_ptr<RunnerRows> m_rows;
    std::int64_t m_count = 0;
    // Filled by readFirst() before the change and assigned by store() after it, so an UPDATE that
    // fails leaves these variables alone.
    std::vector<Value> m_pending;     // what UPDATE ... SET @x = ... has read
    std::deque<KeptResult> m_waiting; // what triggers and OUTPUT have given, to be read before the statement's count
    // Set by change() when waiting results go out first and the statement still owes its count.
    bool m_countWaits = false;
};

void registerCalls(ServerSession& session); // of users' functions, from inside a query
std::shared_ptr<const RowSet> callTableFunction(ServerSession& session, const Module& module, std::vector<Value> arguments);

} // namespace engine
