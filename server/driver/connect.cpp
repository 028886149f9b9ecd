/*
 * Makes and frees the ODBC handles, opens and closes sessions, and ends transactions. An
 * environment lists its connections and a connection lists its statements; allocating enters a
 * handle in its parent's list and freeing takes it out, so the lists must match the living
 * handles. Both ways of connecting gather their settings in a ConnectText and meet in open. A
 * statement can be made only while the connection has a session, and disconnecting deletes the
 * statements before the session goes.
 */
#include "driver/connect_text.h"
#include "driver/handles.h"
#include "driver/texts.h"

#include <algorithm>

// Handles, connecting and transactions.

namespace driver {

namespace {

// Turns the object into a Handle pointer before it becomes a void pointer. SQLFreeHandle casts
// back to Handle, which is valid only if the same type went in.
SQLHANDLE handleOf(Handle* object) { return object; }

// Carries out a connection once all settings are gathered: refuses other computers, fills the
// login, opens the session and leaves the messages a client of SQL Server expects. Success is
// always reported with info, because those messages are waiting.
SQLRETURN open(Connection& c, const ConnectText& text) {
    c.source = text.value("DSN");
    c.server = text.value("SERVER");
    if (!isThisComputer(c.server))
        return c.fail("08001", "This driver only opens databases on this computer. Choose a driver for SQL Server to "
                               "reach " +
                                   c.server + ".");
    c.login.user = text.value("UID");
    c.login.password = text.value("PWD");
    c.login.application = text.value("APP");
    c.login.host = text.value("WSID");
    // The text can switch trusted login on but not off: if it was already set on the connection,
    // it stays.
    c.login.trusted = isYes(text.value("TRUSTED_CONNECTION")) || c.login.trusted;
    c.login.file = databaseFile(text.value("DATABASE"));
    if (c.login.host.empty()) c.login.host = hostName();
    c.session = engine::Session::open(c.login);
    // The password is needed only to open the session. It is overwritten first, since clear alone
    // sets the length to zero and leaves the characters in the buffer.
    std::fill(c.login.password.begin(), c.login.password.end(), '\0');
    c.login.password.clear();
    // Autocommit may be turned off before there is a session; the wish is kept on the connection
    // and passed on here.
    if (!c.autocommit) c.session->setAutocommit(false);
    // The session's own messages go in ahead of the two notes below.
    for (const engine::Message& message : c.session->takeMessages()) c.add(message);
    const auto note = [&](int number, std::string text) { c.add({number, 0, 1, "01000", std::move(text)}); };
    note(5701, "Changed database context to '" + c.session->database() + "'.");
    note(5703, "Changed language setting to us_english.");
    return SQL_SUCCESS_WITH_INFO;
}

template <class Character>
SQLRETURN connect(SQLHANDLE handle, const Character* source, SQLSMALLINT sourceLength, const Character* user, SQLSMALLINT userLength,
                  const Character* password, SQLSMALLINT passwordLength) {
    return guarded<Connection>(handle, [&](Connection& c) {
        ConnectText text;
        text.set("DSN", textFrom(source, sourceLength));
        // A null pointer must add nothing. ConnectText gives the first entry for a key, so an
        // empty UID entered here would hide the one in odbc.ini. For the same reason addSource
        // comes last: what the caller passes wins over the data source.
        if (user) text.set("UID", textFrom(user, userLength));
        if (password) text.set("PWD", textFrom(password, passwordLength));
        text.addSource();
        return open(c, text);
    });
}

template <class Character>
SQLRETURN driverConnect(SQLHANDLE handle, const Character* in, SQLSMALLINT inLength, Character* out, SQLSMALLINT room,
                        SQLSMALLINT* length) {
    return guarded<Connection>(handle, [&](Connection& c) {
        ConnectText text(textFrom(in, inLength));
        // Taken before addSource, so that settings read from the data source, a password among
        // them, do not go back to the caller.
        const std::string asked = text.whole();
        text.addSource();
        const SQLRETURN result = open(c, text);
        // The text is written out even if open failed, but a cut text changes the result only
        // after a success; an error is returned as it is.
        return textTo(asked, out, room, length) && SQL_SUCCEEDED(result) ? SQLRETURN(SQL_SUCCESS_WITH_INFO) : result;
    });
}

// Closes the statements first, so no cursor stays open across the end of the transaction. Any
// value other than SQL_COMMIT rolls back.
SQLRETURN endTransaction(Connection& c, SQLSMALLINT how) {
    if (!c.session) return c.fail("08003", "Connection not open");
    for (Statement* statement : c.statements) statement->close();
    c.session->endTransaction(how == SQL_COMMIT);
    return SQL_SUCCESS;
}

} // namespace

} // namespace driver

using driver::as;
using driver::Connection;
using driver::Environment;
using driver::guarded;
using driver::Handle;
using driver::Statement;

extern "C" {

// The new object belongs to the caller until SQLFreeHandle, except that SQLDisconnect deletes
// statements itself. Environments and descriptors are entered in no list.
SQLRETURN SQL_API SQLAllocHandle(SQLSMALLINT kind, SQLHANDLE parent, SQLHANDLE* result) {
    switch (kind) {
    case SQL_HANDLE_ENV: *result = driver::handleOf(new Environment); return SQL_SUCCESS;
    case SQL_HANDLE_DBC:
        return guarded<Environment>(parent, [&](Environment& environment) {
            auto* const connection = new Connection(environment);
            environment.connections.push_back(connection);
            *result = driver::handleOf(connection);
            return SQLRETURN(SQL_SUCCESS);
        });
    case SQL_HANDLE_STMT:
        return guarded<Connection>(parent, [&](Connection& connection) {
            if (!connection.session) return connection.fail("08003", "Connection not open");
            auto* const statement = new Statement(connection);
            connection.statements.push_back(statement);
            *result = driver::handleOf(statement);
            return SQLRETURN(SQL_SUCCESS);
        });
    case SQL_HANDLE_DESC: *result = driver::handleOf(new driver::Descriptor(driver::Descriptor::Role::Application)); return SQL_SUCCESS;
    default: return SQL_ERROR;
    }
}

// A statement or connection leaves its parent's list before it is deleted; otherwise SQLEndTran or
// SQLDisconnect would later follow a dangling pointer.
SQLRETURN SQL_API SQLFreeHandle(SQLSMALLINT kind, SQLHANDLE handle) {
    if (!handle) return SQL_INVALID_HANDLE;
    if (kind == SQL_HANDLE_STMT) {
        auto& statement = as<Statement>(handle);
        statement.close();
        std::erase(statement.connection.statements, &statement);
    } else if (kind == SQL_HANDLE_DBC)
        std::erase(as<Connection>(handle).environment.connections, &as<Connection>(handle));
    // Deletes through the base class, whatever the kind, which requires a virtual destructor in
    // Handle.
    delete static_cast<Handle*>(handle);
    return SQL_SUCCESS;
}

SQLRETURN SQL_API SQLConnect(SQLHDBC connection, SQLCHAR* source, SQLSMALLINT sourceLength, SQLCHAR* user, SQLSMALLINT userLength,
                             SQLCHAR* password, SQLSMALLINT passwordLength) {
    return driver::connect(connection, source, sourceLength, user, userLength, password, passwordLength);
}
SQLRETURN SQL_API SQLConnectW(SQLHDBC connection, SQLWCHAR* source, SQLSMALLINT sourceLength, SQLWCHAR* user, SQLSMALLINT userLength,
                              SQLWCHAR* password, SQLSMALLINT passwordLength) {
    return driver::connect(connection, source, sourceLength, user, userLength, password, passwordLength);
}

// The window handle and the completion mode are not used, so no dialog appears and the text must
// hold all that is needed.
SQLRETURN SQL_API SQLDriverConnect(SQLHDBC connection, SQLHWND, SQLCHAR* in, SQLSMALLINT inLength, SQLCHAR* out, SQLSMALLINT room,
                                   SQLSMALLINT* length, SQLUSMALLINT) {
    return driver::driverConnect(connection, in, inLength, out, room, length);
}
SQLRETURN SQL_API SQLDriverConnectW(SQLHDBC connection, SQLHWND, SQLWCHAR* in, SQLSMALLINT inLength, SQLWCHAR* out, SQLSMALLINT room,
                                    SQLSMALLINT* length, SQLUSMALLINT) {
    return driver::driverConnect(connection, in, inLength, out, room, length);
}

// Statement handles the application still holds are invalid after this. The connection itself
// stays and can be opened again.
SQLRETURN SQL_API SQLDisconnect(SQLHDBC connection) {
    return guarded<Connection>(connection, [](Connection& c) {
        for (Statement* statement : c.statements) {
            statement->close();
            delete statement;
        }
        c.statements.clear();
        c.session.reset();
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Ends the transaction of one connection, or for an environment those of all its connections.
SQLRETURN SQL_API SQLEndTran(SQLSMALLINT kind, SQLHANDLE handle, SQLSMALLINT how) {
    if (kind == SQL_HANDLE_DBC) return guarded<Connection>(handle, [&](Connection& c) { return driver::endTransaction(c, how); });
    return guarded<Environment>(handle, [&](Environment& e) {
        SQLRETURN result = SQL_SUCCESS;
        // Connections that are not open are skipped, as they would count as errors. A failure is
        // remembered, but the remaining connections still get their turn.
        for (Connection* connection : e.connections)
            if (connection->session && driver::endTransaction(*connection, how) == SQL_ERROR) result = SQL_ERROR;
        return result;
    });
}

} // extern "C"
