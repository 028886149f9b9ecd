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

// A value on its way into a column.
struct Cell {
    Cell(std::nullptr_t) {}
    Cell(const char* text) : value(std::string(text)), type(engine::Type::VarChar) {}
    Cell(std::string text) : value(std::move(text)), type(engine::Type::VarChar) {}
    Cell(int number) : value(std::int64_t(number)), type(engine::Type::Int) {}
    Cell(bool flag) : value(std::int64_t(flag)), type(engine::Type::Bit) {}
    Cell(double number) : value(number), type(engine::Type::Float) {}
    Cell(Moment moment);

    engine::Value value;
    engine::Type type = engine::Type::VarChar;
};

struct Field {
    const char* column;
    Cell cell;
};

class Database {
public:
    Database(const std::string& file, const std::string& user, const std::string& password);

    void run(const std::string& text);
    void insert(const char* table, std::initializer_list<Field> fields);

    // Many rows of a table that has triggers: they are gathered and go in together, so the triggers run once.
    void gather(const char* table, std::initializer_list<Field> fields);
    void insertGathered();

    std::vector<std::vector<std::string>> rows(const std::string& text);
    std::string newKey(const char* sequence); // eight characters, counted here and handed over by saveKeys()
    int newNumber(const char* sequence);
    void saveKeys();

private:
    void insertInto(const std::string& table, std::initializer_list<Field> fields);

    std::unique_ptr<engine::Session> m_session;
    std::map<std::string, std::string> m_gathered; // the columns of each gathered table
    std::map<std::string, int> m_keys;
    std::map<std::string, int> m_numbers;
};

} // namespace demo
