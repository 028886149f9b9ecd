#pragma once

#include "engine/values/types.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// The embedded SQL Server, as its ODBC driver sees it: open a session, run a text, take its results one by one.

namespace engine {

// What the server says beside its results: errors, PRINT texts, notes such as 5701 (changed database context).
struct Message {
    int number = 0;    // SQL Server's own: 208, 547, 2627, ...
    int severity = 16; // up to 10 it informs, above it is an error
    int state = 1;
    std::string sqlState; // five characters, "42S02"
    std::string text;     // without bracketed sources, which the driver puts before it
    std::string procedure;
    int line = 0;
    bool raised = false; // by RAISERROR, which lets what follows go on
    bool ends = false;   // nothing of the batch runs any more: THROW, or an error in a trigger

    bool isStop() const { return number == 0 && (sqlState == "HY008" || sqlState == "HYT00"); } // cancelled, time over
};

struct Error : std::exception {
    explicit Error(Message m) : message(std::move(m)) {}
    const char* what() const noexcept override { return message.text.c_str(); }
    Message message;
};

struct Column {
    std::string name;
    DataType type;
    bool nullable = true;
    bool identity = false;
    bool computed = false;
    std::string table; // where it comes from, when it comes from a table
    std::string baseColumn;
};

using Blob = std::vector<std::uint8_t>;
using Value = std::variant<std::monostate, std::int64_t, double, std::string, Blob>; // in the forms of types.h

struct Parameter {
    enum class Direction : std::uint8_t { In, InOut, Out, Return };
    std::string name; // empty for a marker
    DataType type;
    Direction direction = Direction::In;
    Value value;
};

// The rows of one SELECT, read as they are asked for. Texts stay valid until the next row.
class Rows {
public:
    virtual ~Rows() = default;
    virtual const std::vector<Column>& columns() const = 0;
    virtual bool next() = 0; // throws Error
    virtual bool isNull(int column) const = 0;
    virtual std::int64_t integer(int column) const = 0;
    virtual double number(int column) const = 0;
    virtual std::string_view text(int column) const = 0; // as SQL Server's driver gives it: money "12.5000", bit "1"
    virtual std::string_view bytes(int column) const = 0;
};

// A text that runs. It stops at each result, so rows are never gathered in memory.
class Batch {
public:
    enum class Result : std::uint8_t { Rows, Count, Done };

    virtual ~Batch() = default; // what has not run yet does not run
    virtual Result next() = 0;  // throws Error; a later next() goes on where SQL Server would
    virtual Rows& rows() = 0;
    virtual std::int64_t count() const = 0;
    virtual const std::vector<Parameter>& parameters() const = 0; // with the output values once Done
};

struct Login {
    std::string file; // the database
    std::string user;
    std::string password;
    std::string application;
    std::string host;
    bool trusted = false; // the user of the operating system, without a password
};

struct Table;  // see catalogue.h
struct Module; // see tree.h

class Session {
public:
    static std::unique_ptr<Session> open(const Login& login); // throws Error 18456 for a wrong login
    virtual ~Session() = default;                             // rolls back, drops its temporary tables, frees its number

    // The text may hold markers (?) and the escapes {call name(?, ?)}, {? = call name(?)}, {d ''}, {ts ''} and {fn
    // ...}. Parameters without a name belong to the markers in their order; those with one are variables of the text.
    virtual std::unique_ptr<Batch> run(std::string_view text, std::vector<Parameter> parameters = {}) = 0;
    virtual std::vector<Column> describe(std::string_view text) = 0;          // the columns of the first result, without running
    virtual std::vector<DataType> describeMarkers(std::string_view text) = 0; // by what they meet there; else a text
    virtual std::vector<Message> takeMessages() = 0;                          // what was said since the last call
    virtual void cancel() = 0;                                                // from any thread; the batch ends with an Error
    virtual void setTimeout(int seconds) = 0;                                 // for each batch; 0: none
    virtual void setAutocommit(bool on) = 0;
    virtual void endTransaction(bool commit) = 0;
    virtual bool inTransaction() const = 0;
    virtual int number() const = 0;  // @@SPID
    virtual bool isOpen() const = 0; // false once the file was moved away, or another took its place
    virtual const std::string& database() const = 0;

    // What the catalogue knows of a table, and of a view, procedure or function; nothing when there is none.
    virtual std::shared_ptr<const Table> table(const std::string& name) = 0;
    virtual std::shared_ptr<const Module> module(const std::string& name) = 0;
};

} // namespace engine
