#pragma once

#include "driver/kept_rows.h"
#include "driver/values.h"
#include "engine/engine.h"

#include <atomic>
#include <memory>
#include <sql.h>
#include <sqlext.h>
#include <string>
#include <vector>

// What stands behind ODBC's handles.

namespace driver {

struct Diagnostic {
    std::string state;
    int native = 0;
    std::string text; // with its bracketed sources
    engine::Message message;
    SQLLEN row = SQL_NO_ROW_NUMBER;
    SQLLEN column = SQL_NO_COLUMN_NUMBER;
};

class Handle {
public:
    explicit Handle(SQLSMALLINT kind) : kind_(kind) {}
    virtual ~Handle() = default;

    SQLSMALLINT kind() const { return kind_; }
    void clear() { diagnostics.clear(); }
    void add(const engine::Message& message);      // from the server
    void add(const char* state, std::string text); // from the driver itself
    SQLRETURN fail(const char* state, std::string text) {
        add(state, std::move(text));
        return SQL_ERROR;
    }

    std::vector<Diagnostic> diagnostics;
    SQLRETURN last = SQL_SUCCESS;

private:
    SQLSMALLINT kind_;
};

struct Environment : Handle {
    Environment() : Handle(SQL_HANDLE_ENV) {}
    SQLINTEGER version = SQL_OV_ODBC3;
    std::vector<struct Connection*> connections;
};

// One column or parameter as the program described it.
struct Binding {
    SQLSMALLINT cType = SQL_C_DEFAULT;
    void* data = nullptr;
    SQLLEN room = 0;
    SQLLEN* length = nullptr;
    SQLLEN* indicator = nullptr;
    SQLSMALLINT direction = SQL_PARAM_INPUT;
    SQLSMALLINT sqlType = SQL_VARCHAR;
    SQLULEN size = 0;
    SQLSMALLINT digits = 0;
    bool bound = false;
};

struct Descriptor : Handle {
    enum class Role : std::uint8_t { Application, RowFacts, ParameterFacts };
    explicit Descriptor(Role r, struct Statement* owner = nullptr) : Handle(SQL_HANDLE_DESC), role(r), statement(owner) {}

    Binding& at(SQLUSMALLINT number) { // from 1; 0 is the bookmark
        if (bindings.size() <= number) bindings.resize(number + 1u);
        return bindings[number];
    }

    Role role;
    Statement* statement; // of an implicit descriptor
    std::vector<Binding> bindings;
    SQLULEN arraySize = 1;
    SQLULEN bindType = SQL_BIND_BY_COLUMN;
    SQLLEN* offset = nullptr;
    SQLUSMALLINT* status = nullptr;
    SQLULEN* processed = nullptr;
    SQLUSMALLINT* operations = nullptr;
};

struct Connection : Handle {
    explicit Connection(Environment& e) : Handle(SQL_HANDLE_DBC), environment(e) {}

    Environment& environment;
    std::unique_ptr<engine::Session> session;
    std::vector<Statement*> statements;
    engine::Login login;
    std::string source, server;
    SQLUINTEGER loginTimeout = 15;
    SQLUINTEGER isolation = SQL_TXN_READ_COMMITTED;
    SQLUINTEGER accessMode = SQL_MODE_READ_WRITE;
    bool autocommit = true;
};

struct Statement : Handle {
    explicit Statement(Connection& c) : Handle(SQL_HANDLE_STMT), connection(c) {}

    Connection& connection;

    Descriptor ownRow{Descriptor::Role::Application, this}, ownParameters{Descriptor::Role::Application, this};
    Descriptor rowFacts{Descriptor::Role::RowFacts, this}, parameterFacts{Descriptor::Role::ParameterFacts, this};
    Descriptor* row = &ownRow;
    Descriptor* parameters = &ownParameters;

    std::string text; // prepared
    bool prepared = false;
    std::vector<engine::Column> described; // of the prepared text, until it runs
    bool isDescribed = false;

    std::unique_ptr<engine::Batch> batch;
    std::unique_ptr<KeptRows> kept; // the catalogue's answers, and what a static cursor scrolls in
    engine::Rows* rows = nullptr;   // the result that is open
    const std::vector<engine::Column>* columns = nullptr;
    struct Event { // a result that the text has reached, with what the server said up to there
        engine::Batch::Result result = engine::Batch::Result::Done;
        bool failed = false;
        SQLLEN count = -1;
        std::vector<Diagnostic> said;
    };
    std::vector<Event> events; // the text runs on until rows wait to be read, as it does on a server
    std::size_t eventAt = 0;
    SQLLEN count = -1;
    bool onRow = false;
    SQLULEN rowNumber = 0; // of the first row of the array, from 1
    SQLULEN fetched = 0;   // rows in the array
    SQLULEN rowsRead = 0;
    bool beforeFirst = false;
    SQLUSMALLINT reading = 0; // the column that SQLGetData reads, and how far
    Progress progress;

    // Data at execution: the parameter that waits, and what has come.
    std::vector<engine::Parameter> sending;
    std::vector<SQLUSMALLINT> waiting;
    std::size_t waitingAt = 0;
    bool waitingStarted = false, sentNull = false, sentAny = false;
    std::string sent;
    std::string waitingText;

    SQLULEN timeout = 0;
    SQLULEN cursorType = SQL_CURSOR_FORWARD_ONLY;
    SQLULEN maxRows = 0;
    SQLULEN noScan = SQL_NOSCAN_OFF, metadataId = SQL_FALSE, async = SQL_ASYNC_ENABLE_OFF, retrieveData = SQL_RD_ON;
    std::string cursorName;

    std::atomic<bool> running = false; // there is something that SQLCancel can end

    // Runs a text and stops at its first result.
    SQLRETURN run(std::string_view sql, std::vector<engine::Parameter> values);
    SQLRETURN runWithParameters(const std::string& sql);
    SQLRETURN moreResults();
    void close();                              // lets the rest of the text run, as it does on a server, and drops the result
    void show(std::unique_ptr<KeptRows> rows); // the catalogue's way to answer

private:
    void runAhead();
    SQLRETURN takeEvent();
    bool giveOutputs();
    void drop();
    SQLRETURN runOnce(const std::string& sql, SQLULEN set);
};

struct Running {
    explicit Running(Statement& s) : statement(s) { statement.running = true; }
    ~Running() { statement.running = false; }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;
    Statement& statement;
};

template <class T>
T& as(SQLHANDLE handle) {
    return *static_cast<T*>(static_cast<Handle*>(handle));
}

// Every entry point passes here: old diagnostics go, and no exception leaves the driver.
template <class T, class Work>
SQLRETURN guarded(SQLHANDLE handle, Work work) {
    if (!handle) return SQL_INVALID_HANDLE;
    T& object = as<T>(handle);
    object.clear();
    SQLRETURN result = SQL_ERROR;
    try {
        result = work(object);
    } catch (const engine::Error& error) {
        object.add(error.message);
    } catch (const std::bad_alloc&) {
        object.add("HY001", "Memory allocation error");
    } catch (const std::exception& fault) {
        object.add("HY000", fault.what());
    }
    object.last = result;
    return result;
}

} // namespace driver
