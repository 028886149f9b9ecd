#pragma once

#include <sql.h>
#include <sqlext.h>

#include <string>
#include <utility>
#include <vector>

// The few ODBC calls that everything here is made of. Only the .cpp files of this folder include it.
namespace odbc {

// What the driver says beside a result.
struct Notice {
    std::string state; // five characters
    int number = 0;    // the server's own
    std::string text;  // with the bracketed sources before it
};
using Notices = std::vector<Notice>;

class Handle {
public:
    Handle() = default;
    Handle(SQLSMALLINT type, SQLHANDLE parent) : type_(type) {
        if (!SQL_SUCCEEDED(SQLAllocHandle(type, parent, &handle_))) handle_ = nullptr;
    }
    ~Handle() { free(); }
    Handle(Handle&& other) noexcept : type_(other.type_), handle_(std::exchange(other.handle_, nullptr)) {}
    Handle& operator=(Handle&& other) noexcept {
        free();
        type_ = other.type_;
        handle_ = std::exchange(other.handle_, nullptr);
        return *this;
    }
    void free() {
        if (handle_ && type_ == SQL_HANDLE_DBC) SQLDisconnect(handle_); // an open one isn't freed
        if (handle_) SQLFreeHandle(type_, std::exchange(handle_, nullptr));
    }
    operator SQLHANDLE() const { return handle_; }
    void takeNotices(Notices& into) const; // those of the last call

private:
    SQLSMALLINT type_ = 0;
    SQLHANDLE handle_ = nullptr;
};

SQLHANDLE environment(); // one for the process
std::string info(SQLHDBC connection, SQLUSMALLINT what);
std::string quoted(const std::string& value); // in braces, for a connection text

} // namespace odbc
