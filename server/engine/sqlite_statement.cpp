/*
 * Wraps the SQLite calls behind the engine's small queries. Statement prepares, binds and steps
 * one query, execute runs SQL text without reading rows, and both turn a failure into an Error
 * through sqliteError. The quoting helpers at the end make names and texts fit to be joined into
 * SQL.
 */
#include "engine/sqlite_statement.h"

#include "engine/errors.h"
#include "engine/functions/functions.h"

#include <cerrno>
#include <sqlite3.h>

namespace engine {

Error sqliteError(sqlite3* database) {
    const int code = sqlite3_errcode(database);
    const std::string text = sqlite3_errmsg(database);
    // Messages are looked at before most codes, because failures of functions and of the parser
    // are told apart by their text.
    if (const auto message = functionError(text)) return Error(*message);
    static constexpr std::string_view wrongCount = "wrong number of arguments to function ";
    // Cuts the prefix and the last two characters, so "wrong number of arguments to function
    // left()" leaves "left".
    if (text.starts_with(wrongCount))
        return failure(174, "The " + text.substr(wrongCount.size(), text.size() - wrongCount.size() - 2) +
                                " function requires another number of arguments.");
    if (text == "parser stack overflow" || text.starts_with("Expression tree is too large"))
        return failure(191, "Some part of your SQL statement is nested too deeply. Rewrite the query or break it up "
                            "into smaller queries.");
    if (code == SQLITE_IOERR_SHMMAP) // network folders that no list of their names knows
        return failure(5110, "The database is in a folder whose files several programs can't use together. Keep it on this computer's "
                             "own disk; for several computers the office needs a SQL Server.");
    // The low byte of an extended code is its primary code. Lack of space can also come as an I/O
    // error, so ENOSPC from the system turns that into SQLITE_FULL.
    const bool isFull = (code & 0xff) == SQLITE_IOERR && sqlite3_system_errno(database) == ENOSPC;
    switch (isFull ? SQLITE_FULL : code & 0xff) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED: return failure(1222, "Lock request time out period exceeded.");
    case SQLITE_INTERRUPT: return failure(0, "Operation canceled");
    case SQLITE_FULL: return failure(1105, "Could not allocate space for the database because the disk is full.");
    case SQLITE_READONLY: return failure(3906, "Failed to update the database because its file or folder is read-only.");
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: return failure(824, "The database file is damaged. Bring back its last good backup. (" + text + ")");
    case SQLITE_ABORT:
        return failure(3980, "The request failed to run because the batch is aborted, this can be caused by abort signal sent from "
                             "client, or another request is running in the same session, which makes the session busy.");
    case SQLITE_TOOBIG: return failure(8152, "String or binary data would be truncated.");
    case SQLITE_MISMATCH: // LIMIT takes nothing else
        return failure(1060, "The number of rows provided for a TOP or FETCH clauses row count parameter must be an "
                             "integer.");
    default: return failure(50000, "The database could not run this statement: " + text);
    }
}

// A failed prepare leaves m_statement null, so nothing leaks although the destructor doesn't run
// after the throw.
Statement::Statement(sqlite3* database, std::string_view sql) : m_database(database) {
    if (sqlite3_prepare_v3(database, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT, &m_statement, nullptr) !=
        SQLITE_OK)
        throw sqliteError(database);
}

Statement::~Statement() { sqlite3_finalize(m_statement); }

Statement& Statement::bind(int at, std::int64_t value) {
    sqlite3_bind_int64(m_statement, at, value);
    return *this;
}

// SQLITE_TRANSIENT makes SQLite copy the bytes, so the view may end before the step.
Statement& Statement::bind(int at, std::string_view value) {
    sqlite3_bind_text(m_statement, at, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
    return *this;
}

bool Statement::step() {
    const int code = sqlite3_step(m_statement);
    if (code == SQLITE_ROW) return true;
    if (code == SQLITE_DONE) {
        // The reset ends the statement's read and lets it be bound and run again; the bound values
        // stay.
        sqlite3_reset(m_statement);
        return false;
    }
    // The error is read first, because the reset could change what the connection reports.
    const Error error = sqliteError(m_database);
    sqlite3_reset(m_statement);
    throw error;
}

void Statement::reset() { sqlite3_reset(m_statement); }
std::int64_t Statement::integer(int column) const { return sqlite3_column_int64(m_statement, column); }

std::string Statement::text(int column) const {
    // The text is fetched before its length, since the fetch may convert the value and change its
    // byte count. NULL comes back as an empty string, just like an empty text.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    return text ? std::string(text, sqlite3_column_bytes(m_statement, column)) : std::string();
}

void execute(sqlite3* database, const std::string& sql) {
    if (sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) throw sqliteError(database);
}

namespace {

// Doubles each mark inside the text, so a"b with the mark " becomes "a""b".
std::string between(std::string_view text, char mark) {
    std::string result(1, mark);
    for (const char c : text) {
        result += c;
        if (c == mark) result += c;
    }
    return result += mark;
}

} // namespace

std::string quotedName(std::string_view name) { return between(name, '"'); }
std::string quotedText(std::string_view text) { return between(text, '\''); }

} // namespace engine
