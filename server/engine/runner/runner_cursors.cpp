/*
 * Carries out the cursor statements on cursors kept by name in the frame or the session. Declaring
 * only notes the query with its program, variables and literals. Opening runs that query to its
 * end and keeps the rows, and fetching moves a position over them. A cursor must be open before a
 * fetch or a close, and a closed one keeps its entry, so it can be opened again.
 */
#include "engine/errors.h"
#include "engine/runner/runner.h"

#include <sqlite3.h>

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Step::Kind;

std::optional<Batch::Result> Runner::cursor(Step& step, Frame& frame) {
    if (step.kind == Kind::DeclareCursor) {
        auto& place = step.flag ? frame.cursors : m_session.cursors;
        // A name that starts with @ may be declared again and replaces its entry; other names may
        // not.
        if (place.contains(step.word) && step.word[0] != '@')
            throw failure(16915, "A cursor with the name '" + step.word + "' already exists.");
        place[step.word] = {frame.program, &step, frame.variables, frame.literals};
        return std::nullopt;
    }
    Cursor* const cursor = m_session.cursor(step.word);
    if (!cursor) throw failure(16916, "A cursor with the name '" + step.word + "' does not exist.");
    m_session.facts.rowCount = 0;
    if (step.kind == Kind::FetchCursor) return fetch(*cursor, step, frame);
    if (step.kind == Kind::OpenCursor) {
        open(*cursor);
    } else if (step.kind == Kind::CloseCursor) {
        if (!cursor->open) throw failure(16917, "Cursor is not open.");
        cursor->open = false;
        cursor->rows.reset();
    } else if (frame.cursors.erase(step.word) == 0) {
        // The frame's own cursor goes first; only when it has none of this name is the session's
        // removed.
        m_session.cursors.erase(step.word);
    }
    return std::nullopt;
}

void Runner::open(Cursor& cursor) {
    if (cursor.open) throw failure(16905, "The cursor is already open.");
    // The query runs with the variables of the place that declared the cursor, not of the one that
    // opens it.
    Frame declared{.program = cursor.program,
                   .variables = cursor.variables,
                   .literals = cursor.literals,
                   .isModule = !cursor.program->procedure.empty()};
    Step& declaration = *cursor.declaration;
    Running running(
        m_session,
        compiled(declared, declaration.compiled,
                 [&] { return translateCursor(*declaration.query, *cursor.program, *m_session.catalogue, m_session.translatorOptions()); }),
        declared);
    cursor.columns = running.compiled().columns;
    cursor.base = running.compiled().target;
    // With a base table each row carries one value behind its columns: three columns make four
    // values. A fetch hands out the columns only.
    const std::size_t count = cursor.columns.size() + (cursor.base ? 1 : 0);
    cursor.rows = std::make_shared<RowSet>(count);
    while (running.step())
        for (std::size_t i = 0; i < count; ++i) cursor.rows->add(running.value(static_cast<int>(i)));
    // Set only after the last row is in, so a query that fails leaves the cursor closed.
    cursor.open = true;
    cursor.at = -1;
    m_session.cursorRows = static_cast<std::int64_t>(cursor.rows->size());
}

std::optional<Batch::Result> Runner::fetch(Cursor& cursor, Step& step, Frame& frame) {
    if (!cursor.open) throw failure(16917, "Cursor is not open.");
    const auto count = static_cast<std::int64_t>(cursor.rows->size());
    std::int64_t wanted = 0;
    if (step.expression) {
        const Value value = evaluate(*step.expression, {Type::BigInt}, frame);
        if (const auto* number = std::get_if<std::int64_t>(&value)) wanted = *number;
    }
    // Positions count from 0. With five rows, ABSOLUTE 2 gives 1, ABSOLUTE -1 gives 4 and ABSOLUTE
    // 0 gives -1. A null offset counts as 0.
    const std::int64_t to = step.text == "FIRST"      ? 0
                            : step.text == "LAST"     ? count - 1
                            : step.text == "PRIOR"    ? cursor.at - 1
                            : step.text == "RELATIVE" ? cursor.at + wanted
                            : step.text == "ABSOLUTE" ? (wanted > 0   ? wanted - 1
                                                         : wanted < 0 ? count + wanted
                                                                      : -1)
                                                      : cursor.at + 1;
    // Both -1 and count lie outside the rows, so PRIOR after running off the end lands on the last
    // row.
    cursor.at = std::clamp<std::int64_t>(to, -1, count);
    m_session.fetchStatus = cursor.isOnRow() ? 0 : -1;
    m_session.facts.rowCount = cursor.isOnRow();
    // At -1 this wraps to a huge number, so both loops below ask isOnRow before they use it.
    const auto row = static_cast<std::size_t>(cursor.at);
    if (step.variables.empty()) { // the row is a result
        auto rows = std::make_shared<RowSet>(cursor.columns.size());
        for (std::size_t i = 0; cursor.isOnRow() && i < cursor.columns.size(); ++i) rows->add(cursor.rows->value(row, i));
        m_waiting.emplace_back(cursor.columns, std::move(rows));
        return showWaiting();
    }
    if (step.variables.size() != cursor.columns.size())
        throw failure(16924, "Cursorfetch: The number of variables declared in the INTO list must match that of "
                             "selected columns.");
    // Off the rows nothing is assigned, and the variables keep their old values.
    for (std::size_t i = 0; cursor.isOnRow() && i < cursor.columns.size(); ++i)
        assign(frame, step.variables[i], cursor.rows->value(row, i), cursor.columns[i].type);
    return std::nullopt;
}

} // namespace engine
