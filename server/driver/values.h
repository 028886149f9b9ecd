#pragma once

#include "engine/engine.h"

#include <sql.h>
#include <sqlext.h>
#include <string>

// Values between the program's buffers and the engine.

namespace driver {

enum class Outcome : std::uint8_t {
    Whole,
    Cut,         // 01004: the buffer holds a part
    Rounded,     // 01S07: digits behind the point or a time of day were lost
    NoMore,      // the value has been read to its end before
    NoIndicator, // 22002: NULL, and nowhere to say so
    TooLarge,    // 22003
    NotANumber,  // 22018
    Impossible,  // 07006: these two types have nothing in common
};

struct Buffer {
    SQLSMALLINT type = SQL_C_CHAR; // never SQL_C_DEFAULT
    void* data = nullptr;
    SQLLEN room = 0; // in bytes
    SQLLEN* length = nullptr;
    SQLLEN* indicator = nullptr;
};

// How far a value has been read in pieces.
struct Progress {
    SQLSMALLINT type = 0; // the program's; in another one it begins anew
    std::size_t offset = 0;
    bool done = false;
    std::string changed; // the value in the program's form, made once
    bool made = false;
};

// Puts the current row's column into the buffer; with `progress` the next piece of it.
Outcome writeColumn(const engine::Rows& rows, int column, const engine::DataType& type, const Buffer& buffer, Progress* progress = nullptr);

// The value in the buffer, as the engine keeps the given type. `length` is what the program said: bytes or SQL_NTS.
engine::Value readValue(SQLSMALLINT cType, const void* data, SQLLEN length, const engine::DataType& type);
std::size_t sizeOfType(SQLSMALLINT cType); // 0 for what has no fixed size

} // namespace driver
