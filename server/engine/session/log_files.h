#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

struct sqlite3;

namespace engine {

// Who may open the database may open what lies beside it, also when root or a colleague was there first.
void giveTo(const std::string& ownersOfDatabase, const std::string& file);

// SQLite's log beside a database, with the log's index. What was saved last stands there alone, until it goes into the
// database's file. All connections of one process share an index, so they must never have different logs.
class LogFiles {
public:
    // For a connection that hasn't read anything yet. Throws where this process still uses removed ones.
    static std::shared_ptr<LogFiles> of(const std::string& database, sqlite3* db);
    void opened(); // a connection has made them, or found them

    enum class State { Whole, Removed, Replaced };
    State state(sqlite3* db) const; // Replaced: others have begun without what these hold

private:
    using Numbers = std::pair<std::uint64_t, std::uint64_t>;
    explicit LogFiles(std::string database) : m_database(std::move(database)) {}
    Numbers now() const;

    std::string m_database;
    Numbers m_numbers;
};

} // namespace engine
