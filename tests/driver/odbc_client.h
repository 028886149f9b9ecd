/*
 * Turns the C interface of ODBC into two owning objects, so that a test can run a text and compare
 * all that came back as one string. The connection frees its handles in its destructor and keeps
 * the return code and messages of its connect attempt. Both objects convert to their raw handles,
 * which lets a test call the plain API beside them. A statement has to be destroyed before its
 * connection, which disconnects when it goes.
 */
#pragma once

#include <sql.h>
#include <sqlext.h>

#include <string>
#include <vector>

// A small ODBC program: connects, runs texts and shows their results as texts.

class OdbcConnection {
public:
    explicit OdbcConnection(const std::string& connectText, SQLULEN version = SQL_OV_ODBC3) {
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment_);
        // The version has to be set before a connection handle can be allocated, and travels as
        // the pointer's own value, not as an address.
        SQLSetEnvAttr(environment_, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(version), 0);
        SQLAllocHandle(SQL_HANDLE_DBC, environment_, &handle_);
        result = SQLDriverConnect(handle_, nullptr, text(connectText), SQL_NTS, nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT);
        // Nothing is thrown on failure: the caller looks at result and messages, which a
        // successful connect may fill as well.
        messages = messagesOf(SQL_HANDLE_DBC, handle_);
    }
    ~OdbcConnection() {
        SQLDisconnect(handle_);
        SQLFreeHandle(SQL_HANDLE_DBC, handle_);
        SQLFreeHandle(SQL_HANDLE_ENV, environment_);
    }
    OdbcConnection(const OdbcConnection&) = delete;
    OdbcConnection& operator=(const OdbcConnection&) = delete;

    operator SQLHDBC() const { return handle_; }
    SQLHENV environment() const { return environment_; }

    // "28000 18456 text" for each message.
    static std::vector<std::string> messagesOf(SQLSMALLINT kind, SQLHANDLE handle) {
        std::vector<std::string> all;
        SQLCHAR state[6], message[2048];
        SQLINTEGER native = 0;
        SQLSMALLINT length = 0;
        // Diagnostic records count from 1, and the first number without a record ends the loop.
        for (SQLSMALLINT i = 1; SQL_SUCCEEDED(SQLGetDiagRec(kind, handle, i, state, &native, message, sizeof message, &length)); ++i)
            all.push_back(std::string(reinterpret_cast<char*>(state)) + ' ' + std::to_string(native) + ' ' +
                          reinterpret_cast<char*>(message));
        return all;
    }
    // ODBC takes its input texts as non-const. The pointer is good only while the string lives.
    static SQLCHAR* text(const std::string& text) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str())); }

    SQLRETURN result = SQL_ERROR;
    std::vector<std::string> messages;

private:
    SQLHENV environment_ = nullptr;
    SQLHDBC handle_ = nullptr;
};

class OdbcStatement {
public:
    explicit OdbcStatement(const OdbcConnection& connection) { SQLAllocHandle(SQL_HANDLE_STMT, connection, &handle_); }
    ~OdbcStatement() { SQLFreeHandle(SQL_HANDLE_STMT, handle_); }
    OdbcStatement(const OdbcStatement&) = delete;
    OdbcStatement& operator=(const OdbcStatement&) = delete;

    operator SQLHSTMT() const { return handle_; }

    SQLRETURN run(const std::string& sql) { return SQLExecDirect(handle_, OdbcConnection::text(sql), SQL_NTS); }

    // Everything that a text gives: "a|b\n" for each row, "(3)\n" for a count, messages, "--\n" between results.
    std::string all(const std::string& sql) {
        std::string answer = shown(run(sql));
        for (SQLRETURN code; (code = SQLMoreResults(handle_)) != SQL_NO_DATA;) {
            answer += "--\n" + shown(code);
            // An error alone doesn't end the loop, as later statements may still give results.
            // Past 10000 characters it does, so a repeating error can't go on forever.
            if (code == SQL_ERROR && answer.size() > 10000) break;
        }
        return answer;
    }
    std::string rest() {
        std::string answer;
        SQLSMALLINT columns = 0;
        SQLNumResultCols(handle_, &columns);
        while (SQL_SUCCEEDED(SQLFetch(handle_))) {
            for (SQLUSMALLINT i = 1; i <= columns; ++i) answer += (i > 1 ? "|" : "") + value(i);
            answer += '\n';
        }
        return answer;
    }
    std::string value(SQLUSMALLINT column) {
        char buffer[4096];
        SQLLEN length = 0;
        // A value longer than the buffer still counts as success and arrives cut to 4095
        // characters.
        if (!SQL_SUCCEEDED(SQLGetData(handle_, column, SQL_C_CHAR, buffer, sizeof buffer, &length))) return "?";
        return length == SQL_NULL_DATA ? "NULL" : buffer;
    }
    std::vector<std::string> messages() const { return OdbcConnection::messagesOf(SQL_HANDLE_STMT, handle_); }

private:
    std::string shown(SQLRETURN code) {
        std::string answer;
        // The state takes five characters and a space, so the search from 6 finds the end of the
        // number. The bracketed prefixes before the text are dropped.
        if (code != SQL_SUCCESS)
            for (const std::string& message : messages())
                answer += message.substr(0, message.find(' ', 6)) + message.substr(message.rfind(']') + 1) + '\n';
        SQLSMALLINT columns = 0;
        SQLLEN count = -1;
        if (code == SQL_ERROR) return answer;
        SQLNumResultCols(handle_, &columns);
        // No columns means no rows to fetch, only a count, and -1 stands for none.
        if (columns) return answer + rest();
        SQLRowCount(handle_, &count);
        return count < 0 ? answer : answer + "(" + std::to_string(count) + ")\n";
    }

    SQLHSTMT handle_ = nullptr;
};
