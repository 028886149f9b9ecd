#pragma once

#include "engine/parser/tree.h"
#include "engine/session/row_set.h"

#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace engine {

class ServerSession;
struct Compiled;
struct Table;

// What a statement has changed, for triggers and OUTPUT: row by row, the old and the new.
struct Changes {
    std::shared_ptr<RowSet> inserted, deleted;
    std::vector<std::string> updated; // the columns that it names
};

// A table whose rows go or change with those of another, by a foreign key, and that has triggers.
struct Cascade {
    std::shared_ptr<const Table> table;
    Step::Kind kind;
    std::vector<std::string> columns; // of the foreign key
    std::vector<std::string> causes;  // the columns of the other table that an UPDATE must name
};

// What a session knows of a table with triggers: their tables inserted and deleted, and what a change draws after it.
struct Images {
    std::shared_ptr<const Table> of, inserted, deleted;
    std::vector<Cascade> cascades;
};
const Images& imagesOf(ServerSession& session, const std::shared_ptr<const Table>& table);
std::vector<Cascade> cascadesOf(ServerSession& session, Step::Kind kind, const Compiled& change);

// Lets the tables inserted and deleted be seen.
class Seeing {
public:
    Seeing(ServerSession& session, const std::shared_ptr<const Table>& table, const std::shared_ptr<const Changes>& changes);
    Seeing(const Seeing&) = delete;
    Seeing& operator=(const Seeing&) = delete;
    ~Seeing();

private:
    ServerSession& m_session;
    const std::shared_ptr<const Changes> m_before;
    std::vector<std::shared_ptr<const Table>> m_images;
};

// Keeps what is changed during its life in the table of a statement and in those that follow it.
class Capture {
public:
    struct Watched {
        std::shared_ptr<const Table> table;
        Step::Kind kind;
        std::shared_ptr<Changes> changes;
        std::string name;
        std::vector<bool> real; // columns that SQLite may keep as integers all the same
    };

    Capture(ServerSession& session, Step::Kind kind, const Compiled& change, const std::vector<Cascade>& cascades);
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;
    ~Capture();
    std::vector<Watched> end(); // the statement's own table comes first

private:
    void watch(const std::shared_ptr<const Table>& table, Step::Kind kind, std::vector<std::string> updated);
    void stop();
    static void keep(void* session, sqlite3* database, int operation, const char* schema, const char* table, long long before,
                     long long after);

    ServerSession& m_session;
    Capture* const m_outer;
    std::vector<Watched> m_watched;
    bool m_ended = false;
    int m_failed = 0; // why a row could not be kept: a code of SQLite
};

} // namespace engine
