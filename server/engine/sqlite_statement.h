#pragma once

#include "engine/engine.h"

#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

// SQLite's own error as SQL Server's: constraints, busy files, interrupted work.
Error sqliteError(sqlite3* database);

class Statement { // for the engine's own small queries
public:
    Statement(sqlite3* database, std::string_view sql);
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;
    ~Statement();

    Statement& bind(int at, std::int64_t value);
    Statement& bind(int at, std::string_view value);
    bool step(); // whether there is a row; throws Error
    void reset();
    std::int64_t integer(int column) const;
    std::string text(int column) const;

private:
    sqlite3* m_database = nullptr;
    sqlite3_stmt* m_statement = nullptr;
};

void execute(sqlite3* database, const std::string& sql); // throws Error

std::string quotedName(std::string_view name); // "name"
std::string quotedText(std::string_view text); // 'text'

} // namespace engine
