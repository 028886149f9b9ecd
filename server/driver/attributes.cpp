/*
 * Stores what an application sets on its ODBC handles and reads it back. The exported functions
 * only choose the character type and pass on to a setter or getter, which works through guarded in
 * a lambda on the object behind the handle. Statement settings are spread over the statement
 * itself, its current application descriptors (row, parameters) and its own rowFacts and
 * parameterFacts, so a getter must look where the setter wrote. Setters accept attributes they
 * don't know; the getters for connections and statements refuse them with HY092.
 */
#include "driver/handles.h"
#include "driver/texts.h"

#include <algorithm>

// Attributes of environments, connections and statements.

namespace driver {

namespace {

constexpr SQLINTEGER integratedSecurity = 1203; // SQL Server's own

// ODBC passes whole numbers inside the pointer argument itself, so the pointer is converted and
// not followed.
SQLULEN numberFrom(SQLPOINTER value) { return reinterpret_cast<SQLULEN>(value); }

// The type of the value decides how many bytes land in the caller's memory, so a caller must pass
// exactly the type ODBC sets for the attribute: SQLUINTEGER writes 4 bytes, SQLULEN 8 on a 64-bit
// system. A null target skips the write but the length is still reported.
template <class T>
SQLRETURN put(SQLPOINTER to, T value, SQLINTEGER* length) {
    if (to) std::memcpy(to, &value, sizeof value);
    if (length) *length = sizeof value;
    return SQL_SUCCESS;
}

// Character matters only for the catalogue name; the other attributes are numbers and work the
// same for both versions.
template <class Character>
SQLRETURN setConnection(SQLHANDLE handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER length) {
    return guarded<Connection>(handle, [&](Connection& c) {
        switch (attribute) {
        case SQL_ATTR_AUTOCOMMIT:
            // Any value but SQL_AUTOCOMMIT_OFF turns it on. The field is kept even without a
            // session; an open session is told at once.
            c.autocommit = numberFrom(value) != SQL_AUTOCOMMIT_OFF;
            if (c.session) c.session->setAutocommit(c.autocommit);
            break;
        // This and the next two are only stored here; an open session isn't told of a change.
        case SQL_ATTR_LOGIN_TIMEOUT: c.loginTimeout = static_cast<SQLUINTEGER>(numberFrom(value)); break;
        case SQL_ATTR_TXN_ISOLATION: c.isolation = static_cast<SQLUINTEGER>(numberFrom(value)); break;
        case SQL_ATTR_ACCESS_MODE: c.accessMode = static_cast<SQLUINTEGER>(numberFrom(value)); break;
        case SQL_ATTR_CURRENT_CATALOG: {
            // The length of a text attribute is in bytes, and textFrom is given characters: 12
            // bytes of two-byte SQLWCHAR make 6. Negative values such as SQL_NTS are marks, not
            // lengths, and must not be divided.
            const std::string name =
                textFrom(static_cast<const Character*>(value), length < 0 ? length : length / SQLINTEGER(sizeof(Character)));
            if (!c.session) break; // the connect text names the database
            const auto batch = c.session->run("USE [" + name + "]");
            // The results are read through to Done and dropped, since USE has none to show.
            while (batch->next() != engine::Batch::Result::Done) {
            }
            break;
        }
        case integratedSecurity: c.login.trusted = numberFrom(value) != 0; break;
        default: break; // what has no meaning for a server on the same machine is accepted
        }
        return SQLRETURN(SQL_SUCCESS);
    });
}

template <class Character>
SQLRETURN getConnection(SQLHANDLE handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER room, SQLINTEGER* length) {
    return guarded<Connection>(handle, [&](Connection& c) {
        switch (attribute) {
        case SQL_ATTR_AUTOCOMMIT: return put(value, SQLUINTEGER(c.autocommit), length);
        case SQL_ATTR_LOGIN_TIMEOUT: return put(value, c.loginTimeout, length);
        case SQL_ATTR_TXN_ISOLATION: return put(value, c.isolation, length);
        case SQL_ATTR_ACCESS_MODE: return put(value, c.accessMode, length);
        // Tells only whether there is a session object; nothing is sent to find out.
        case SQL_ATTR_CONNECTION_DEAD: return put(value, SQLUINTEGER(c.session ? SQL_CD_FALSE : SQL_CD_TRUE), length);
        case SQL_ATTR_CONNECTION_TIMEOUT: return put(value, SQLUINTEGER(0), length);
        case SQL_ATTR_PACKET_SIZE: return put(value, SQLUINTEGER(4096), length);
        // Unlike its neighbours this one is a SQLULEN in ODBC, hence the wider type.
        case SQL_ATTR_ASYNC_ENABLE: return put(value, SQLULEN(SQL_ASYNC_ENABLE_OFF), length);
        case SQL_ATTR_METADATA_ID: return put(value, SQLUINTEGER(SQL_FALSE), length);
        case integratedSecurity: return put(value, SQLUINTEGER(c.login.trusted), length);
        case SQL_ATTR_CURRENT_CATALOG:
            // room is in bytes. When textToBytes answers true the caller gets
            // SQL_SUCCESS_WITH_INFO, the ODBC sign of a cut text. The cast is needed because the
            // lambda's returns must agree on one type.
            return SQLRETURN(textToBytes(c.session ? c.session->database() : "", static_cast<Character*>(value), room, length)
                                 ? SQL_SUCCESS_WITH_INFO
                                 : SQL_SUCCESS);
        // A setter can ignore what it doesn't know, but here there would be no value to hand out.
        default: return c.fail("HY092", "Invalid attribute/option identifier");
        }
    });
}

// A value is stored, accepted with a warning that another one holds, or refused. Numbers and
// addresses both arrive in value, and the attribute tells which it is.
SQLRETURN setStatement(SQLHANDLE handle, SQLINTEGER attribute, SQLPOINTER value) {
    return guarded<Statement>(handle, [&](Statement& s) {
        const SQLULEN number = numberFrom(value);
        // 01S02 is the ODBC state for a value replaced by a similar one. The returned code makes
        // the application look for that record.
        const auto changed = [&](const char* what) {
            s.add("01S02", std::string("Option value changed: ") + what);
            return SQLRETURN(SQL_SUCCESS_WITH_INFO);
        };
        switch (attribute) {
        case SQL_ATTR_QUERY_TIMEOUT: s.timeout = number; break;
        case SQL_ATTR_MAX_ROWS: s.maxRows = number; break;
        case SQL_ATTR_MAX_LENGTH:
            // 0 means no limit and passes silently. Any other length gets the warning and isn't
            // stored, so getStatement goes on answering 0.
            if (number) return changed("values come whole");
            break;
        case SQL_ATTR_NOSCAN: s.noScan = number; break;
        case SQL_ATTR_ASYNC_ENABLE: s.async = number; break; // each call ends before it returns, which is allowed
        case SQL_ATTR_METADATA_ID: s.metadataId = number; break;
        case SQL_ATTR_RETRIEVE_DATA: s.retrieveData = number; break;
        case SQL_ATTR_USE_BOOKMARKS:
            if (number != SQL_UB_OFF) return s.fail("HYC00", "Optional feature not implemented");
            break;
        case SQL_ATTR_KEYSET_SIZE:
        case SQL_ATTR_SIMULATE_CURSOR:
        case SQL_ATTR_ENABLE_AUTO_IPD: break;
        case SQL_ATTR_CURSOR_TYPE:
            // Two kinds exist: a keyset or dynamic cursor becomes static with a warning, while
            // static and forward-only are taken as asked.
            s.cursorType = number == SQL_CURSOR_FORWARD_ONLY ? SQL_CURSOR_FORWARD_ONLY : SQL_CURSOR_STATIC;
            if (s.cursorType != number) return changed("the cursor is static");
            break;
        // Shares cursorType with the attribute above, so whichever is set last decides what both
        // report.
        case SQL_ATTR_CURSOR_SCROLLABLE: s.cursorType = number == SQL_SCROLLABLE ? SQL_CURSOR_STATIC : SQL_CURSOR_FORWARD_ONLY; break;
        case SQL_ATTR_CURSOR_SENSITIVITY: break;
        case SQL_ATTR_CONCURRENCY:
            if (number != SQL_CONCUR_READ_ONLY) return changed("rows are read only");
            break;
        case SQL_ATTR_ROW_ARRAY_SIZE:
        // Both names set one field. 0 is raised to 1, so the size is at least one row.
        case SQL_ROWSET_SIZE: s.row->arraySize = std::max<SQLULEN>(number, 1); break;
        // Goes to the descriptor in use now, which may belong to the application; other statements
        // using that descriptor see the change.
        case SQL_ATTR_ROW_BIND_TYPE: s.row->bindType = number; break;
        case SQL_ATTR_ROW_BIND_OFFSET_PTR: s.row->offset = static_cast<SQLLEN*>(value); break;
        case SQL_ATTR_ROW_OPERATION_PTR: s.row->operations = static_cast<SQLUSMALLINT*>(value); break;
        // The status and count pointers go to rowFacts, which stays with the statement when the
        // application changes its row descriptor.
        case SQL_ATTR_ROW_STATUS_PTR: s.rowFacts.status = static_cast<SQLUSMALLINT*>(value); break;
        case SQL_ATTR_ROWS_FETCHED_PTR: s.rowFacts.processed = static_cast<SQLULEN*>(value); break;
        case SQL_ATTR_PARAMSET_SIZE: s.parameters->arraySize = std::max<SQLULEN>(number, 1); break;
        case SQL_ATTR_PARAM_BIND_TYPE: s.parameters->bindType = number; break;
        case SQL_ATTR_PARAM_BIND_OFFSET_PTR: s.parameters->offset = static_cast<SQLLEN*>(value); break;
        case SQL_ATTR_PARAM_OPERATION_PTR: s.parameters->operations = static_cast<SQLUSMALLINT*>(value); break;
        case SQL_ATTR_PARAM_STATUS_PTR: s.parameterFacts.status = static_cast<SQLUSMALLINT*>(value); break;
        case SQL_ATTR_PARAMS_PROCESSED_PTR: s.parameterFacts.processed = static_cast<SQLULEN*>(value); break;
        // Null brings back the statement's own descriptor. Only the pointer moves: sizes and
        // offsets set earlier stay in the old descriptor and aren't copied.
        case SQL_ATTR_APP_ROW_DESC: s.row = value ? &as<Descriptor>(value) : &s.ownRow; break;
        case SQL_ATTR_APP_PARAM_DESC: s.parameters = value ? &as<Descriptor>(value) : &s.ownParameters; break;
        default: break; // SQL Server's own options for its cursors
        }
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN getStatement(SQLHANDLE handle, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER* length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        // The step to Handle* must come before the address turns into an untyped handle, since
        // afterwards it can't be adjusted from the derived object to its base.
        const auto descriptor = [&](Descriptor& d) { return put(value, static_cast<SQLHANDLE>(static_cast<Handle*>(&d)), length); };
        // Numbers are written as SQLULEN, so the caller's variable must be that wide.
        const auto number = [&](SQLULEN n) { return put(value, n, length); };
        const auto pointer = [&](void* p) { return put(value, p, length); };
        switch (attribute) {
        case SQL_ATTR_APP_ROW_DESC: return descriptor(*s.row);
        case SQL_ATTR_APP_PARAM_DESC: return descriptor(*s.parameters);
        case SQL_ATTR_IMP_ROW_DESC: return descriptor(s.rowFacts);
        case SQL_ATTR_IMP_PARAM_DESC: return descriptor(s.parameterFacts);
        case SQL_ATTR_QUERY_TIMEOUT: return number(s.timeout);
        case SQL_ATTR_MAX_ROWS: return number(s.maxRows);
        case SQL_ATTR_NOSCAN: return number(s.noScan);
        case SQL_ATTR_ASYNC_ENABLE: return number(s.async);
        case SQL_ATTR_METADATA_ID: return number(s.metadataId);
        case SQL_ATTR_RETRIEVE_DATA: return number(s.retrieveData);
        case SQL_ATTR_USE_BOOKMARKS: return number(SQL_UB_OFF);
        case SQL_ATTR_CURSOR_TYPE: return number(s.cursorType);
        // Derived from cursorType, so it agrees with the answer for the cursor type.
        case SQL_ATTR_CURSOR_SCROLLABLE: return number(s.cursorType == SQL_CURSOR_STATIC ? SQL_SCROLLABLE : SQL_NONSCROLLABLE);
        case SQL_ATTR_CURSOR_SENSITIVITY: return number(SQL_INSENSITIVE);
        case SQL_ATTR_CONCURRENCY: return number(SQL_CONCUR_READ_ONLY);
        // Off a row the answer is 0, the ODBC value for an unknown row number.
        case SQL_ATTR_ROW_NUMBER: return number(s.onRow ? s.rowNumber : 0);
        case SQL_ATTR_ROW_ARRAY_SIZE:
        case SQL_ROWSET_SIZE: return number(s.row->arraySize);
        case SQL_ATTR_ROW_BIND_TYPE: return number(s.row->bindType);
        case SQL_ATTR_ROW_BIND_OFFSET_PTR: return pointer(s.row->offset);
        case SQL_ATTR_ROW_OPERATION_PTR: return pointer(s.row->operations);
        case SQL_ATTR_ROW_STATUS_PTR: return pointer(s.rowFacts.status);
        case SQL_ATTR_ROWS_FETCHED_PTR: return pointer(s.rowFacts.processed);
        case SQL_ATTR_PARAMSET_SIZE: return number(s.parameters->arraySize);
        case SQL_ATTR_PARAM_BIND_TYPE: return number(s.parameters->bindType);
        case SQL_ATTR_PARAM_BIND_OFFSET_PTR: return pointer(s.parameters->offset);
        case SQL_ATTR_PARAM_OPERATION_PTR: return pointer(s.parameters->operations);
        case SQL_ATTR_PARAM_STATUS_PTR: return pointer(s.parameterFacts.status);
        case SQL_ATTR_PARAMS_PROCESSED_PTR: return pointer(s.parameterFacts.processed);
        // The setter keeps nothing for these four, so the answer is fixed.
        case SQL_ATTR_MAX_LENGTH:
        case SQL_ATTR_KEYSET_SIZE:
        case SQL_ATTR_ENABLE_AUTO_IPD:
        case SQL_ATTR_SIMULATE_CURSOR: return number(0);
        default: return s.fail("HY092", "Invalid attribute/option identifier");
        }
    });
}

} // namespace

} // namespace driver

extern "C" {

SQLRETURN SQL_API SQLSetEnvAttr(SQLHENV environment, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER) {
    return driver::guarded<driver::Environment>(environment, [&](driver::Environment& e) {
        // Only the version is kept. The catalogue functions use it to choose the type codes they
        // report, so it affects more than this handle.
        if (attribute == SQL_ATTR_ODBC_VERSION) e.version = static_cast<SQLINTEGER>(driver::numberFrom(value));
        return SQLRETURN(SQL_SUCCESS);
    });
}
SQLRETURN SQL_API SQLGetEnvAttr(SQLHENV environment, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER, SQLINTEGER* length) {
    return driver::guarded<driver::Environment>(environment, [&](driver::Environment& e) {
        switch (attribute) {
        case SQL_ATTR_ODBC_VERSION: return driver::put(value, e.version, length);
        case SQL_ATTR_OUTPUT_NTS: return driver::put(value, SQLINTEGER(SQL_TRUE), length);
        // Unknown attributes read as 0 here instead of failing.
        default: return driver::put(value, SQLINTEGER(0), length);
        }
    });
}

// The pointer is untyped, so the character type has to be named; it tells setConnection how to
// read a catalogue name.
SQLRETURN SQL_API SQLSetConnectAttr(SQLHDBC connection, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER length) {
    return driver::setConnection<SQLCHAR>(connection, attribute, value, length);
}
SQLRETURN SQL_API SQLSetConnectAttrW(SQLHDBC connection, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER length) {
    return driver::setConnection<SQLWCHAR>(connection, attribute, value, length);
}
SQLRETURN SQL_API SQLGetConnectAttr(SQLHDBC connection, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER room, SQLINTEGER* length) {
    return driver::getConnection<SQLCHAR>(connection, attribute, value, room, length);
}
SQLRETURN SQL_API SQLGetConnectAttrW(SQLHDBC connection, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER room, SQLINTEGER* length) {
    return driver::getConnection<SQLWCHAR>(connection, attribute, value, room, length);
}

SQLRETURN SQL_API SQLSetStmtAttr(SQLHSTMT statement, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER) {
    return driver::setStatement(statement, attribute, value);
}
// No statement attribute handled here is a text, so both versions share one function and the
// length is ignored.
SQLRETURN SQL_API SQLSetStmtAttrW(SQLHSTMT statement, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER) {
    return driver::setStatement(statement, attribute, value);
}
SQLRETURN SQL_API SQLGetStmtAttr(SQLHSTMT statement, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER, SQLINTEGER* length) {
    return driver::getStatement(statement, attribute, value, length);
}
SQLRETURN SQL_API SQLGetStmtAttrW(SQLHSTMT statement, SQLINTEGER attribute, SQLPOINTER value, SQLINTEGER, SQLINTEGER* length) {
    return driver::getStatement(statement, attribute, value, length);
}

} // extern "C"
