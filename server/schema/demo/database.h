#pragma once

#include "engine/engine.h"

#include <chrono>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

namespace demo {

using Moment = std::chrono::sys_seconds;
using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;

std::string dateText(Moment moment); // mm/dd/yyyy
inline Moment midnight(Moment moment) { return std::chrono::floor<days>(moment); }

// A value on its way into a column.
struct Cell {
    Cell(std::nullptr_t) {}
    Cell(const char* text) : value(std::string(text)), type(engine::Type::VarChar) {}
    Cell(std::string text) : value(std::move(text)), type(engine::Type::VarChar) {}
    Cell(std::string_view text) : Cell(std::string(text)) {}
    Cell(int number) : value(std::int64_t(number)), type(engine::Type::Int) {}
    Cell(bool flag) : value(std::int64_t(flag)), type(engine::Type::Bit) {}
    Cell(double number) : value(number), type(engine::Type::Float) {}
    Cell(Moment moment);
    Cell(engine::Blob bytes) : value(std::move(bytes)), type(engine::Type::VarBinary) {}

    engine::Value value;
    engine::Type type = engine::Type::VarChar;
};

// Without a text or a record: NULL.
inline Cell orNull(std::string_view text) { return text.empty() ? Cell(nullptr) : Cell(text); }
inline Cell orNull(const char* text) { return text ? Cell(text) : Cell(nullptr); }
Cell keyOf(const auto* record) { return record ? Cell(record->id) : Cell(nullptr); }

struct Field {
    const char* column;
    Cell cell;
};

class Database {
public:
    Database(const std::string& file, const std::string& user, const std::string& password);

    void run(const std::string& text, std::vector<engine::Parameter> parameters = {});

    // Rows are gathered and go in together, so that triggers run once. The first row of a table decides its columns,
    // and tables are filled in the order of their first rows. History waits for the end, since it tells of all
    // others.
    void gather(const char* table, std::initializer_list<Field> fields);
    void insertGathered(bool isEnd = false);

    std::vector<std::vector<std::string>> rows(const std::string& text);
    // The next keys and numbers. They are counted here; the server hears of them before rows go in, since it takes
    // keys of its own while it stores them.
    std::string newKey(const char* sequence); // eight characters
    int newNumber(const char* sequence);

private:
    std::unique_ptr<engine::Session> m_session;
    struct Gathered {
        std::string table, columns;
    };
    std::vector<Gathered> m_gathered;
    int next(const char* column, const char* sequence);
    void saveKeys();
    std::map<std::pair<std::string, std::string>, int> m_last; // by column and sequence
};

} // namespace demo
