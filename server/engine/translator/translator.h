#pragma once

#include "engine/catalogue/catalogue.h"
#include "engine/parser/tree.h"

#include <memory>
#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

struct Binding { // where the value of a parameter of SQLite's statement comes from
    enum class Source : std::uint8_t { Literal, Variable, Global, Constant };
    Source source = Source::Constant;
    int index = -1;
    std::string name; // of a global variable
    Value constant;
    DataType from, to;
    bool converts = false;
    bool stores = false; // into a column: a text that is too long is an error
};

// A statement in SQLite's words.
struct Compiled {
    ~Compiled();

    std::string sql;
    std::vector<Binding> bindings;
    std::vector<Column> columns;
    std::vector<int> variables;          // SELECT @x = ..., a column each
    std::shared_ptr<const Table> target; // of INSERT, UPDATE and DELETE
    std::unique_ptr<Compiled> before;    // UPDATE ... SET @x = ...: reads the values first
    std::shared_ptr<Compiled> after;     // UPDATE in two steps: gives the keys that were put aside
    std::unique_ptr<Step> table;         // SELECT ... INTO: the table that it makes
    std::string rows;                    // and the query that fills it
    std::vector<int> updated;            // columns that an UPDATE names
    bool accumulates = false;            // SELECT @x = @x + ...: each row sees what the last one left
    bool counts = false;                 // UPDATE ... SET @x = column = ...: likewise

    struct Used {
        Name name;
        std::shared_ptr<const Table> table;
        std::shared_ptr<const Module> module;
        bool freely = false; // a view or function reads it, whose owner may, or nobody does
    };
    std::vector<Used> used;
    std::uint64_t version = 0;
    int options = 0;
    std::string allowedTo; // the user whose permission was looked at last

    sqlite3_stmt* statement = nullptr;
    bool busy = false;
};

struct TranslatorOptions {
    bool ansiNulls = true;
    bool concatNullYieldsNull = true;
    bool identityInsert = false;
    bool putsKeysAside = false; // an UPDATE in two steps
    std::string database;
    int packed() const { return ansiNulls | concatNullYieldsNull << 1 | identityInsert << 2; }
};

std::shared_ptr<Compiled> translateSelect(const Query& query, Program& program, Catalogue& catalogue, const TranslatorOptions& options);
std::shared_ptr<Compiled> translateCursor(const Query& query, Program& program, Catalogue& catalogue,
                                          const TranslatorOptions& options); // its target is what it can change
std::shared_ptr<Compiled> translateValue(const Expression& value, const DataType& type, Program& program, Catalogue& catalogue,
                                         const TranslatorOptions& options);
std::shared_ptr<Compiled> translateCondition(const Expression& condition, Program& program, Catalogue& catalogue,
                                             const TranslatorOptions& options);
// INSERT, UPDATE and DELETE.
std::shared_ptr<Compiled> translateChange(const Step& step, Program& program, Catalogue& catalogue, const TranslatorOptions& options);

std::string nextIdentity(const std::string& sqlName, std::int64_t increment);

// For the text of a table in SQLite, without parameters.
std::string checkText(const Expression& check, const Table& table, Catalogue& catalogue);
std::string storedText(const Expression& value, const DataType& type, Catalogue& catalogue);
DataType typeOfExpression(const Expression& value, const Table& table, Catalogue& catalogue);

} // namespace engine
