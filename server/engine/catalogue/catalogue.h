#pragma once

#include "engine/parser/tree.h"
#include "engine/sqlite_statement.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct sqlite3;

namespace engine {

struct TableColumn {
    std::string name;
    DataType type;
    bool nullable = true;
    bool identity = false;
    std::int64_t seed = 1, increment = 1;
    std::string defaultText, defaultName, computedText;
    std::string mask;                                   // what those see who lack UNMASK
    std::shared_ptr<Expression> defaultValue, computed; // read from their texts
    void readTexts();
};

struct Key { // an index or a constraint
    enum class Kind : std::uint8_t { Primary, Unique, Index, UniqueIndex, Foreign, Check };
    Kind kind = Kind::Index;
    std::string name;
    std::vector<std::string> columns;
    std::string target; // of a foreign key
    std::vector<std::string> targetColumns;
    std::string onDelete, onUpdate, text;
    bool disabled = false;
};

// Several names in one column of the catalogue.
std::string joinedNames(const std::vector<std::string>& names);
std::vector<std::string> splitNames(const std::string& text);

struct RowFilter { // of a security policy: a function of these columns says which rows a login sees
    std::string function;
    std::vector<std::string> columns;
};

struct Table {
    std::int64_t id = 0;
    std::string name;
    std::string sqlName; // how SQLite knows it: "Orders", temp."#t", or a query in parentheses for a system table
    std::vector<TableColumn> columns;
    std::vector<Key> keys;
    std::vector<std::string> triggers;
    std::vector<RowFilter> filters;
    std::vector<std::string> fullText; // the columns of its full-text index
    std::string fullTextKey;           // the column that CONTAINSTABLE gives as KEY
    int identity = -1;
    bool temporary = false;
    bool system = false;
    bool numbered = false; // its columns are c1, c2 ...
    int scope = 0;         // the text that it goes with, when it is one of the session's
    std::string shape;     // of a table of the session: its definition, as long as nothing has changed it

    int find(std::string_view column) const; // -1: none
    bool isVariable() const { return name[0] == '@'; }
};

struct UserType {
    std::string name;
    DataType type;
    bool nullable = true;
};

// Which objects the database has. They lie in tables of the same file (sys_object, sys_column, ...), are read when
// first used and are forgotten when any process changes them.
class Catalogue {
public:
    explicit Catalogue(sqlite3* database) : m_database(database) {}

    void create(); // in a new file
    void forget(); // something has changed, here or in another process
    std::uint64_t version() const { return m_version; }

    std::shared_ptr<const Table> table(const Name& name); // nothing: there is none
    std::shared_ptr<const Module> module(const std::string& name);
    std::shared_ptr<const UserType> type(const std::string& name);
    std::string kindOf(const std::string& name); // 'U', 'V', 'P', 'FN', 'IF', 'TR' or empty

    void resolve(DataType& type, const std::string& typeName);         // a user's name for one; throws Error 2715
    void resolveDeclared(DataType& type, const std::string& typeName); // the same, with the length 1 where none is given

    void createTable(const Step& definition);
    void alterTable(const Step& change);
    void createIndex(const Step& definition);
    void dropIndex(const Name& index, bool ifExists);
    bool isReferenced(const Table& table);                              // by a foreign key of another table
    bool isForgotten(const Table& table);                               // by rows whose foreign key is emptied when its keys change
    bool isReachedTwice(const Table& table, const std::string& parent); // by one deletion, if its rows went with the parent's
    void drop(const std::string& kind, const Name& name, bool ifExists);
    void createModule(const Step& definition, bool ansiNulls, bool quotedIdentifier);
    void saveColumns(const std::string& view, const std::vector<Column>& columns); // for who asks the catalogue
    void createType(const Step& definition);
    void fullText(const Step& change);
    void securityPolicy(const Step& change);

    // Tables of the session: #name and @name. The last one made hides earlier ones.
    std::shared_ptr<const Table> addTemporary(const Step& definition, int scope);
    void addTemporary(std::shared_ptr<const Table> table) {
        m_temporary.push_back(std::move(table));
        ++m_version;
    }
    void dropTemporary(const std::shared_ptr<const Table>& table);
    void endScope(int scope);               // drops its tables
    void makeReady(const Module& function); // its own tables, before a query runs that calls it
    using Temporaries = std::vector<std::shared_ptr<const Table>>;
    const Temporaries& temporaries() const { return m_temporary; }
    void afterRollback(bool definitions, const Temporaries* before);

private:
    std::shared_ptr<Table> load(const std::string& name);
    std::shared_ptr<Table> define(const Step& definition);
    void save(const Table& table);
    std::vector<RowFilter> filtersOf(const Table& table);
    void createIndexes(const Table& table);
    std::int64_t newObject(const std::string& name, const std::string& kind, std::int64_t parent, const std::string& text, int flags);
    void saveParameters(const Module& module);
    void release(const std::shared_ptr<const Table>& table);

    sqlite3* m_database;
    std::uint64_t m_version = 1;
    std::unordered_map<std::string, std::shared_ptr<Table>> m_tables;
    std::unordered_map<std::string, std::shared_ptr<Module>> m_modules;
    std::unordered_map<std::string, std::shared_ptr<UserType>> m_types;
    Temporaries m_temporary;
    Temporaries m_free; // empty ones that wait for their next use
};

// SYSOBJECTS, master..sysdatabases and their kin, as queries over the catalogue; nothing for another name.
std::shared_ptr<Table> systemTable(const Name& name);

} // namespace engine
