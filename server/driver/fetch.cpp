/*
 * Serves the ODBC calls that read an open result. Binding only records where the program wants its
 * values; a fetch turns those records into targets, places a scrollable result, then reads row
 * after row and writes the bound columns. SQLGetData and SQLSetPos work on the rowset that the
 * last fetch left, through rowNumber, fetched, onRow and reading in the Statement, so a fetch must
 * have found a row before they can answer. Except when a statement is dropped, the work runs
 * inside guarded, which turns exceptions into diagnostics.
 */
#include "driver/handles.h"
#include "driver/sql_types.h"

#include <algorithm>
#include <utility>

// Rows and their values: bound columns, arrays of rows, long values in pieces.

namespace driver {

namespace {

// The default takes in whatever no case names, so a new outcome reads as 07006 until it gets its
// own case. Whole and NoMore don't reach this switch, because report returns first.
std::pair<const char*, const char*> stateAndText(Outcome outcome) {
    switch (outcome) {
    case Outcome::Cut: return {"01004", "String data, right truncated"};
    case Outcome::Rounded: return {"01S07", "Fractional truncation"};
    case Outcome::NoIndicator: return {"22002", "Indicator variable required but not supplied"};
    case Outcome::TooLarge: return {"22003", "Numeric value out of range"};
    case Outcome::NotANumber: return {"22018", "Invalid character value for cast specification"};
    default: return {"07006", "Restricted data type attribute violation"};
    }
}

// Only cut and rounded values are warnings; the other outcomes that get a diagnostic are errors.
// Row and column go onto the record that add has just appended, so nothing may add another in
// between.
SQLRETURN report(Statement& s, Outcome outcome, SQLLEN row, SQLLEN column) {
    if (outcome == Outcome::Whole) return SQL_SUCCESS;
    if (outcome == Outcome::NoMore) return SQL_NO_DATA;
    const auto [state, text] = stateAndText(outcome);
    s.add(state, text);
    s.diagnostics.back().row = row;
    s.diagnostics.back().column = column;
    return outcome == Outcome::Cut || outcome == Outcome::Rounded ? SQL_SUCCESS_WITH_INFO : SQL_ERROR;
}

// A bound column, made ready for all rows of the array.
struct Target {
    // Counts from 0, so 1 is added again wherever a diagnostic names the column.
    int column;
    const engine::DataType* type;
    Buffer buffer;
    SQLLEN dataStep, lengthStep;
};

std::vector<Target> targetsOf(const Statement& s) {
    std::vector<Target> targets;
    const Descriptor& row = *s.row;
    // Read through its pointer at each fetch, so a program can shift its buffers without binding
    // again. The offset is in bytes and moves data, length and indicator alike; null pointers stay
    // null.
    const SQLLEN offset = row.offset ? *row.offset : 0;
    const auto moved = [&]<class T>(T* at) { return at ? reinterpret_cast<T*>(reinterpret_cast<char*>(at) + offset) : nullptr; };
    // A program may bind more columns than this result has; the surplus is passed over.
    for (std::size_t i = 1; i < row.bindings.size() && i <= s.columns->size(); ++i) {
        const Binding& binding = row.bindings[i];
        if (!binding.bound) continue;
        const engine::DataType& type = (*s.columns)[i - 1].type;
        Target target{static_cast<int>(i - 1), &type};
        target.buffer.type = binding.cType == SQL_C_DEFAULT ? defaultCType(factsOf(type).sqlType) : binding.cType;
        target.buffer.data = binding.data ? moved(static_cast<char*>(binding.data)) : nullptr;
        target.buffer.room = binding.room;
        target.buffer.length = moved(binding.length);
        target.buffer.indicator = moved(binding.indicator);
        const std::size_t fixed = sizeOfType(target.buffer.type);
        // With row-wise binding the step is the size of the program's row structure, for data and
        // lengths alike. Otherwise each column has its own array: a 4-byte type steps by 4, and a
        // type without a fixed size steps by its room, say 50.
        target.dataStep = static_cast<SQLLEN>(row.bindType ? row.bindType : fixed ? fixed : static_cast<std::size_t>(binding.room));
        target.lengthStep = static_cast<SQLLEN>(row.bindType ? row.bindType : sizeof(SQLLEN));
        targets.push_back(target);
    }
    return targets;
}

// Works on the fetch's own copies, so the program's bindings keep pointing at the first row and
// the next fetch starts there again.
void advance(Target& target) {
    const auto step = [](auto*& at, SQLLEN by) {
        if (at) at = reinterpret_cast<std::remove_reference_t<decltype(at)>>(reinterpret_cast<char*>(at) + by);
    };
    char* data = static_cast<char*>(target.buffer.data);
    step(data, target.dataStep);
    target.buffer.data = data;
    step(target.buffer.length, target.lengthStep);
    step(target.buffer.indicator, target.lengthStep);
}

// Moves a scrollable result so that the next row read is the first of the rowset asked for.
bool scroll(Statement& s, SQLSMALLINT orientation, SQLLEN offset) {
    if (!s.kept) return orientation == SQL_FETCH_NEXT;
    const auto all = s.kept->size();
    const auto rowset = static_cast<std::int64_t>(s.row->arraySize);
    const auto first = static_cast<std::int64_t>(s.rowNumber) - 1; // of the rowset before; -1: none yet
    std::int64_t start = 0;
    switch (orientation) {
    // After rows 11 to 20, first is 10 and fetched is 10, so the start is 20, the 21st row. It
    // steps by the rows really fetched, as the array size may have been changed since.
    case SQL_FETCH_NEXT: start = first < 0 ? s.kept->position() + 1 : first + static_cast<std::int64_t>(s.fetched); break;
    case SQL_FETCH_PRIOR: start = first < 0 ? s.kept->position() - rowset : first - rowset; break;
    case SQL_FETCH_FIRST: start = 0; break;
    // With 25 rows and a rowset of 10 the start is 15, which reads rows 16 to 25. A result shorter
    // than the rowset starts at 0.
    case SQL_FETCH_LAST: start = std::max<std::int64_t>(all - rowset, 0); break;
    // Offset 5 gives start 4, the fifth row, and -1 gives the last one. 0 leads before the first
    // row, as does a negative offset larger than the result.
    case SQL_FETCH_ABSOLUTE: start = offset > 0 ? offset - 1 : offset < 0 ? all + offset : -1; break;
    case SQL_FETCH_RELATIVE: start = std::max<std::int64_t>(first, -1) + offset; break;
    default: return false;
    }
    // Stops one row short, because fetch calls next before it reads.
    s.kept->seek(start < 0 ? -2 : start - 1);
    if (start < 0) { // before the first row: nothing to read there
        s.rowNumber = 0;
        s.beforeFirst = true;
    }
    return true;
}

SQLRETURN fetch(Statement& s, SQLSMALLINT orientation, SQLLEN offset, SQLULEN* fetchedTo, SQLUSMALLINT* status) {
    if (!s.rows) return s.fail("24000", "Invalid cursor state");
    const Running mark(s);
    s.beforeFirst = false;
    if (!scroll(s, orientation, offset)) return s.fail("HY106", "Fetch type out of range");
    // A value half read by SQLGetData belongs to the old row, so its progress is dropped.
    s.reading = 0;
    s.progress = {};
    const SQLULEN wanted = std::max<SQLULEN>(s.row->arraySize, 1);
    std::vector<Target> targets = s.retrieveData ? targetsOf(s) : std::vector<Target>();
    SQLRETURN result = SQL_SUCCESS;
    SQLULEN fetched = 0;
    if (fetchedTo) *fetchedTo = 0;
    // Stays false if no row arrives, and SQLGetData then answers 24000.
    s.onRow = false;
    for (; fetched < wanted; ++fetched) {
        // The limit is tested before next, so no row beyond maxRows is taken. Kept rows are
        // exempt: scrolling back reads the same rows again, and rowsRead counts them each time.
        if (s.beforeFirst || (s.maxRows && s.rowsRead >= s.maxRows && !s.kept) || !s.rows->next()) break;
        ++s.rowsRead;
        SQLUSMALLINT fate = SQL_ROW_SUCCESS;
        for (Target& target : targets) {
            const Outcome outcome = writeColumn(*s.rows, target.column, *target.type, target.buffer);
            if (outcome != Outcome::Whole) {
                const SQLRETURN one = report(s, outcome, static_cast<SQLLEN>(fetched + 1), target.column + 1);
                fate = one == SQL_ERROR || fate == SQL_ROW_ERROR ? SQL_ROW_ERROR : SQL_ROW_SUCCESS_WITH_INFO;
                // An error fails the call only when a single row was asked for. In an array it
                // marks its row, and the call returns SQL_SUCCESS_WITH_INFO.
                result = one == SQL_ERROR && wanted == 1 ? SQL_ERROR : result == SQL_ERROR ? result : SQL_SUCCESS_WITH_INFO;
            }
            if (wanted > 1) advance(target);
        }
        if (status) status[fetched] = fate;
    }
    if (status) std::fill(status + fetched, status + wanted, SQLUSMALLINT(SQL_ROW_NOROW));
    if (fetchedTo) *fetchedTo = fetched;
    if (!fetched) {
        // One past the end, so that SQL_FETCH_PRIOR can step back: with 25 rows first becomes 25,
        // and a rowset of 10 starts at 15.
        if (!s.beforeFirst && s.kept) s.rowNumber = static_cast<SQLULEN>(s.kept->size()) + 1;
        s.fetched = 0;
        return SQL_NO_DATA;
    }
    s.onRow = true;
    // The position counts from 0 and stands on the last row read: after rows 21 to 30 it is 29,
    // and 29 + 2 - 10 gives 21. A forward-only result adds the size of the rowset before, or 1 if
    // there was none.
    s.rowNumber = s.kept ? static_cast<SQLULEN>(s.kept->position()) + 2 - fetched : s.rowNumber + std::max<SQLULEN>(s.fetched, 1);
    s.fetched = fetched;
    // Moving back doesn't disturb the next fetch, since scroll counts from rowNumber once a rowset
    // has been read.
    if (s.kept && fetched > 1) // SQLGetData reads the first row of the array
        s.kept->seek(static_cast<std::int64_t>(s.rowNumber) - 1);
    return result;
}

} // namespace

} // namespace driver

using driver::guarded;
using driver::Statement;

extern "C" {

SQLRETURN SQL_API SQLFetch(SQLHSTMT statement) {
    return guarded<Statement>(statement,
                              [](Statement& s) { return driver::fetch(s, SQL_FETCH_NEXT, 0, s.rowFacts.processed, s.rowFacts.status); });
}

SQLRETURN SQL_API SQLFetchScroll(SQLHSTMT statement, SQLSMALLINT orientation, SQLLEN offset) {
    return guarded<Statement>(statement,
                              [&](Statement& s) { return driver::fetch(s, orientation, offset, s.rowFacts.processed, s.rowFacts.status); });
}

// Reports through its own arguments instead of the descriptor's pointers, but takes the rowset
// size from the same arraySize.
SQLRETURN SQL_API SQLExtendedFetch(SQLHSTMT statement, SQLUSMALLINT orientation, SQLLEN offset, SQLULEN* count, SQLUSMALLINT* status) {
    return guarded<Statement>(statement,
                              [&](Statement& s) { return driver::fetch(s, static_cast<SQLSMALLINT>(orientation), offset, count, status); });
}

SQLRETURN SQL_API SQLSetPos(SQLHSTMT statement, SQLSETPOSIROW row, SQLUSMALLINT operation, SQLUSMALLINT) {
    return guarded<Statement>(statement, [&](Statement& s) {
        // A forward-only result can't step back, so it accepts only the last row fetched, where it
        // already stands.
        if (operation != SQL_POSITION || row < 1 || row > s.fetched || (!s.kept && row != s.fetched))
            return s.fail("HYC00", "Optional feature not implemented");
        // With rowNumber 21, row 3 seeks to 22, which is the 23rd row.
        if (s.kept) s.kept->seek(static_cast<std::int64_t>(s.rowNumber + row) - 2);
        s.reading = 0;
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLGetData(SQLHSTMT statement, SQLUSMALLINT column, SQLSMALLINT type, SQLPOINTER data, SQLLEN room, SQLLEN* length) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (!s.rows || !s.onRow) return s.fail("24000", "Invalid cursor state");
        if (column < 1 || column > s.columns->size()) return s.fail("07009", "Invalid descriptor index");
        const engine::DataType& columnType = (*s.columns)[column - 1u].type;
        if (type == SQL_C_DEFAULT || type == SQL_ARD_TYPE) type = driver::defaultCType(driver::factsOf(columnType).sqlType);
        // The same column and type go on where the last piece ended; a change of either starts the
        // value over. The default type is resolved first, so that it compares equal to the same
        // type named outright.
        if (s.reading != column || s.progress.type != type) {
            s.reading = column;
            s.progress = {type};
        }
        const driver::Buffer buffer{type, data, room, length, length};
        return driver::report(s, driver::writeColumn(*s.rows, column - 1, columnType, buffer, &s.progress),
                              static_cast<SQLLEN>(s.rowNumber), column);
    });
}

SQLRETURN SQL_API SQLBindCol(SQLHSTMT statement, SQLUSMALLINT column, SQLSMALLINT type, SQLPOINTER data, SQLLEN room, SQLLEN* length) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (column < 1) return s.fail("07009", "Invalid descriptor index");
        driver::Binding& binding = s.row->at(column);
        binding = {};
        // Null for both pointers leaves the cleared binding, which unbinds the column. There is no
        // upper check on the number, as binding may come before any result is open.
        if (data || length) {
            binding.cType = type;
            binding.data = data;
            binding.room = room;
            binding.length = binding.indicator = length;
            binding.bound = true;
        }
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLRowCount(SQLHSTMT statement, SQLLEN* count) {
    return guarded<Statement>(statement, [&](Statement& s) {
        // Kept rows can be counted while they are open; otherwise the statement's own count is
        // given, which begins as -1.
        if (count) *count = s.kept && s.rows ? s.kept->size() : s.count;
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLCloseCursor(SQLHSTMT statement) {
    return guarded<Statement>(statement, [](Statement& s) {
        if (!s.rows) return s.fail("24000", "Invalid cursor state");
        s.close();
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLFreeStmt(SQLHSTMT statement, SQLUSMALLINT what) {
    // Has to stay outside guarded, which writes the result into the statement after the work is
    // done, when the handle would already be gone.
    if (what == SQL_DROP) return SQLFreeHandle(SQL_HANDLE_STMT, statement);
    return guarded<Statement>(statement, [&](Statement& s) {
        switch (what) {
        case SQL_CLOSE: s.close(); break;
        case SQL_UNBIND: s.row->bindings.clear(); break;
        case SQL_RESET_PARAMS: s.parameters->bindings.clear(); break;
        default: return s.fail("HY092", "Invalid attribute/option identifier");
        }
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // extern "C"
