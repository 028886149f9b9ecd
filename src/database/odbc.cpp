/*
 * Wraps the ODBC calls for diagnostics, the shared environment and driver information, and
 * prepares values for connection texts. Failures come back as empty results rather than
 * exceptions.
 */
#include "database/odbc.h"

namespace odbc {

void Handle::takeNotices(Notices& into) const {
    if (!handle_) return;
    // ODBC counts diagnostic records from 1; the loop ends at the first number that yields none.
    for (SQLSMALLINT number = 1;; ++number) {
        SQLCHAR state[6] = "";
        SQLINTEGER native = 0;
        SQLSMALLINT length = 0;
        std::string text(1024, '\0');
        SQLRETURN code = SQLGetDiagRec(type_, handle_, number, state, &native, reinterpret_cast<SQLCHAR*>(text.data()),
                                       SQLSMALLINT(text.size()), &length);
        // The length leaves out the closing zero, so 1023 characters just fit. From 1024 on the
        // text was cut, and the same record is read again with room for length + 1.
        if (SQL_SUCCEEDED(code) && length >= int(text.size())) {
            text.resize(length + 1);
            code = SQLGetDiagRec(type_, handle_, number, state, &native, reinterpret_cast<SQLCHAR*>(text.data()), SQLSMALLINT(text.size()),
                                 &length);
        }
        if (!SQL_SUCCEEDED(code)) return;
        text.resize(std::min<std::size_t>(length, text.size()));
        into.push_back({reinterpret_cast<char*>(state), int(native), std::move(text)});
    }
}

SQLHANDLE environment() {
    // Never freed: a login that was given up may still run when the program ends.
    static const SQLHANDLE handle = [] {
        SQLHANDLE made = nullptr;
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &made);
        SQLSetEnvAttr(made, SQL_ATTR_ODBC_VERSION, SQLPOINTER(SQL_OV_ODBC3), 0);
        return made;
    }();
    return handle;
}

std::string info(SQLHDBC connection, SQLUSMALLINT what) {
    char text[512] = "";
    SQLSMALLINT length = 0;
    if (!SQL_SUCCEEDED(SQLGetInfo(connection, what, text, sizeof text, &length))) return {};
    return text;
}

std::string quoted(const std::string& value) {
    std::string result = "{";
    for (char c : value) {
        result += c;
        // A closing brace inside the value would end it early, so it is doubled: a}b becomes
        // {a}}b}.
        if (c == '}') result += c;
    }
    return result + "}";
}

} // namespace odbc
