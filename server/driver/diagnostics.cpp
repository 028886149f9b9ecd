/*
 * Collects diagnostics on a handle and hands them out to the program. Engine messages and the
 * driver's own errors enter through the two add overloads, which build a record with a state, a
 * prefixed text and a severity, and the severity decides what stands first. Programs read the
 * records by a number that starts at 1, either whole or field by field. Reading leaves the list
 * unchanged, so a record can be read again.
 */
#include "driver/handles.h"
#include "driver/texts.h"

#include <algorithm>

namespace driver {

namespace {

// The prefix tells which layer speaks: the longer one below marks what the engine said, this one
// the driver's own errors.
constexpr const char* driverSource = "[Calvane][ODBC SQL Server Driver]";
constexpr const char* serverSource = "[Calvane][ODBC SQL Server Driver][SQL Server]";

// Reports trouble through the return value alone, since a new diagnostic would change the very
// list being read. A number past the end gives SQL_NO_DATA, so a program can count up from 1 until
// that comes.
template <class Character>
SQLRETURN diagnosticRecord(SQLHANDLE handle, SQLSMALLINT number, Character* state, SQLINTEGER* native, Character* text, SQLSMALLINT room,
                           SQLSMALLINT* length) {
    if (!handle) return SQL_INVALID_HANDLE;
    const auto& all = as<Handle>(handle).diagnostics;
    if (number < 1 || room < 0) return SQL_ERROR;
    if (static_cast<std::size_t>(number) > all.size()) return SQL_NO_DATA;
    const Diagnostic& one = all[static_cast<std::size_t>(number) - 1];
    // Five characters of state and the closing null make 6.
    if (state) textTo<SQLSMALLINT>(one.state, state, 6, nullptr);
    if (native) *native = one.native;
    return textTo(one.text, text, room, length) ? SQL_SUCCESS_WITH_INFO : SQL_SUCCESS;
}

template <class Character>
SQLRETURN diagnosticField(SQLHANDLE handle, SQLSMALLINT number, SQLSMALLINT field, void* value, SQLSMALLINT room, SQLSMALLINT* length) {
    if (!handle) return SQL_INVALID_HANDLE;
    const Handle& object = as<Handle>(handle);
    // The type of the fact decides how many bytes are written, hence the casts below; the length
    // is left alone for numbers.
    const auto put = [&](auto fact) {
        if (value) std::memcpy(value, &fact, sizeof fact);
        return SQLRETURN(SQL_SUCCESS);
    };
    // Room and length count bytes here but characters in SQLGetDiagRec, hence textToBytes in place
    // of textTo.
    const auto tell = [&](std::string_view text) {
        return SQLRETURN(textToBytes(text, static_cast<Character*>(value), room, length) ? SQL_SUCCESS_WITH_INFO : SQL_SUCCESS);
    };
    switch (field) {
    case SQL_DIAG_NUMBER: return put(static_cast<SQLINTEGER>(object.diagnostics.size()));
    case SQL_DIAG_RETURNCODE: return put(object.last);
    case SQL_DIAG_ROW_COUNT:
    // The kind is tested before the downcast, because only a statement has a count.
    case SQL_DIAG_CURSOR_ROW_COUNT: return put(object.kind() == SQL_HANDLE_STMT ? static_cast<const Statement&>(object).count : SQLLEN(0));
    case SQL_DIAG_DYNAMIC_FUNCTION: return tell("");
    case SQL_DIAG_DYNAMIC_FUNCTION_CODE: return put(SQLINTEGER(SQL_DIAG_UNKNOWN_STATEMENT));
    default: break;
    }
    // With two records, 0 gives SQL_ERROR and 3 gives SQL_NO_DATA.
    if (number < 1 || static_cast<std::size_t>(number) > object.diagnostics.size()) return number < 1 ? SQL_ERROR : SQL_NO_DATA;
    const Diagnostic& one = object.diagnostics[static_cast<std::size_t>(number) - 1];
    // Field numbers beyond those of ODBC itself, under which SQL Server drivers give out these
    // details of a message.
    constexpr SQLSMALLINT serverState = -1150, severity = -1151, serverName = -1152, procedure = -1153, line = -1154;
    switch (field) {
    case SQL_DIAG_SQLSTATE: return tell(one.state);
    case SQL_DIAG_NATIVE: return put(SQLINTEGER(one.native));
    case SQL_DIAG_MESSAGE_TEXT: return tell(one.text);
    case SQL_DIAG_CLASS_ORIGIN: return tell(one.state.starts_with("IM") ? "ODBC 3.0" : "ISO 9075");
    // HY states have their class from the ISO standard but their subclasses from ODBC, so HY010
    // answers differently here than above.
    case SQL_DIAG_SUBCLASS_ORIGIN: return tell(one.state.starts_with("HY") || one.state.starts_with("IM") ? "ODBC 3.0" : "ISO 9075");
    case SQL_DIAG_CONNECTION_NAME: return tell("");
    case serverName:
    case SQL_DIAG_SERVER_NAME: return tell("(local)");
    case SQL_DIAG_ROW_NUMBER: return put(one.row);
    case SQL_DIAG_COLUMN_NUMBER: return put(static_cast<SQLINTEGER>(one.column));
    case serverState: return put(SQLINTEGER(one.message.state));
    case severity: return put(SQLINTEGER(one.message.severity));
    case procedure: return tell(one.message.procedure);
    case line: return put(static_cast<SQLUSMALLINT>(one.message.line));
    default: return SQL_ERROR;
    }
}

} // namespace

void Handle::add(const engine::Message& message) {
    Diagnostic one;
    const bool informs = message.severity <= 10;
    // A five-character state is taken as it is. Without one, severity 16 with number 208 becomes
    // 42000, the same with number 0 becomes HY000, and severity 10 becomes 01000.
    one.state = message.sqlState.size() == 5 ? message.sqlState : informs ? "01000" : message.number ? "42000" : "HY000";
    one.native = message.number;
    one.text = serverSource + message.text;
    one.message = message;
    // Errors keep their own order: error A, a notice, then error B gives A, B, notice. With no
    // notice in the list the search also ends at the end.
    auto place = diagnostics.end();
    if (!informs) // errors stand before what only informs
        place = std::ranges::find_if(diagnostics, [](const Diagnostic& d) { return d.message.severity <= 10; });
    diagnostics.insert(place, std::move(one));
}

// The severity is derived from the state, 10 for the 01 class and 16 for the rest, because later
// sorting goes by severity. The record is appended without looking for its place.
void Handle::add(const char* state, std::string text) {
    Diagnostic one;
    one.state = state;
    one.text = driverSource + std::move(text);
    one.message.severity = one.state.starts_with("01") ? 10 : 16;
    diagnostics.push_back(std::move(one));
}

} // namespace driver

extern "C" {

// The handle type is ignored, since the handle knows its own kind.
SQLRETURN SQL_API SQLGetDiagRec(SQLSMALLINT, SQLHANDLE handle, SQLSMALLINT number, SQLCHAR* state, SQLINTEGER* native, SQLCHAR* text,
                                SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::diagnosticRecord(handle, number, state, native, text, room, length);
}

SQLRETURN SQL_API SQLGetDiagRecW(SQLSMALLINT, SQLHANDLE handle, SQLSMALLINT number, SQLWCHAR* state, SQLINTEGER* native, SQLWCHAR* text,
                                 SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::diagnosticRecord(handle, number, state, native, text, room, length);
}

// The character type is named explicitly because it cannot be deduced from an untyped value.
SQLRETURN SQL_API SQLGetDiagField(SQLSMALLINT, SQLHANDLE handle, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLSMALLINT room,
                                  SQLSMALLINT* length) {
    return driver::diagnosticField<SQLCHAR>(handle, number, field, value, room, length);
}

SQLRETURN SQL_API SQLGetDiagFieldW(SQLSMALLINT, SQLHANDLE handle, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLSMALLINT room,
                                   SQLSMALLINT* length) {
    return driver::diagnosticField<SQLWCHAR>(handle, number, field, value, room, length);
}

} // extern "C"
