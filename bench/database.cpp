/*
 * Sets the embedded server, reached through the ODBC driver manager, against SQLite's own
 * functions on the same database file, in four pairs of tasks. One Server object opens both
 * connections and fills the tables on first use; the tasks share its handles as well as the
 * counters for keys and names, so they must run one after another. The reporter keeps the median
 * of each task, and main divides the medians of a pair, prints the ratio and turns a missed limit
 * or a failed run into exit code 1.
 */
#include "tests/support/test_database.h"

#include <benchmark/benchmark.h>
#include <sql.h>
#include <sqlext.h>
#include <sqlite3.h>

#include <cstring>
#include <fstream>
#include <iostream>
#include <map>
#include <string>

// The embedded server through the driver manager beside the same work with SQLite's own functions on the same file.
// At the end it tells how many times the plain time the server takes, and what is allowed.

namespace {

constexpr int rowCount = 100'000;
constexpr const char* columns = "ID, FirstName, LastName, City, Phone, Born, Hired, Wage, Hours, Notes";

struct Server {
    Server() {
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
        // The ODBC version has to be set on the environment before a connection can be allocated
        // from it.
        SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
        SQLAllocHandle(SQL_HANDLE_DBC, environment, &connection);
        std::string text = file.trustedText();
        check(SQLDriverConnect(connection, nullptr, reinterpret_cast<SQLCHAR*>(text.data()), SQL_NTS, nullptr, 0, nullptr,
                               SQL_DRIVER_NOPROMPT));
        SQLAllocHandle(SQL_HANDLE_STMT, connection, &statement);
        run("CREATE TABLE Person(ID int NOT NULL PRIMARY KEY, FirstName varchar(20), LastName varchar(30), City "
            "varchar(30), Phone char(12), "
            "Born datetime, Hired datetime, Wage money, Hours float, Notes varchar(200))");
        // One transaction for all the inserts; otherwise each of the 100,000 would be committed by
        // itself.
        run("BEGIN TRANSACTION");
        for (int i = 1; i <= rowCount; ++i) run(insertOf(i));
        run("COMMIT");
        // Two equal tables, one for each side: the server's trigger sits on Watched, SQLite's on
        // Watched2, so neither side's updates set off the other's trigger. updateOf() names the
        // keys 1 to 1000, hence the 1000 rows.
        for (const char* table : {"Watched", "Watched2"}) {
            run(std::string("CREATE TABLE ") + table + "(ID int NOT NULL PRIMARY KEY, Name varchar(30), City varchar(30))");
            run(std::string("CREATE TABLE ") + table + "Log(ID int, Text varchar(100))");
            run(std::string("INSERT INTO ") + table + " SELECT TOP 1000 ID, FirstName, City FROM Person");
        }
        // The trigger works on the whole set of changed rows: inserted holds the new ones and
        // deleted the old ones, paired by ID. Only rows whose name really changed are logged.
        run("CREATE TRIGGER Watch ON Watched AFTER UPDATE AS BEGIN SET NOCOUNT ON INSERT INTO WatchedLog(ID, Text) "
            "SELECT N.ID, O.Name + ' is now ' + N.Name FROM inserted N JOIN deleted O ON O.ID = N.ID WHERE N.Name <> "
            "O.Name END");
        if (sqlite3_open(file.file().c_str(), &plain) != SQLITE_OK) std::abort();
        sqlite3_exec(plain, "PRAGMA synchronous = FULL", nullptr, nullptr, nullptr); // as the server has it
        // The file's own definitions name this collation; the comparison itself must not slow the plain work down.
        sqlite3_create_collation(plain, "SQLSERVER", SQLITE_UTF8, nullptr, [](void*, int a, const void* x, int b, const void* y) {
            // Compares the bytes both texts have, then the lengths: for "Ann" and "Anna" the first
            // three bytes are equal and 3 - 4 puts the shorter one first.
            const int order = std::memcmp(x, y, static_cast<std::size_t>(std::min(a, b)));
            return order ? order : a - b;
        });
        // A temporary trigger belongs to this connection alone and is not written to the file, so
        // the server never meets it. The WHEN clause does what the WHERE does in the server's
        // trigger.
        sqlite3_exec(plain,
                     "CREATE TEMP TRIGGER Watch AFTER UPDATE ON main.Watched2 WHEN NEW.Name <> OLD.Name BEGIN INSERT "
                     "INTO Watched2Log(ID, Text) VALUES(NEW.ID, OLD.Name || ' is now ' || NEW.Name); END",
                     nullptr, nullptr, nullptr);
    }

    // Both sides insert this very text, so they parse and store the same. The number i is the
    // primary key and must not have been used before.
    static std::string insertOf(int i) {
        const std::string number = std::to_string(i);
        return "INSERT INTO Person(" + std::string(columns) + ") VALUES(" + number + ", 'Anna" + number +
               "', 'Miller', 'Springfield', '555-010-1234', " +
               "'1980-05-17 00:00:00.000', '2020-01-31 08:30:00.000', 17.25, 37.5, 'Speaks French; drives a "
               "fork-lift truck.')";
    }

    // Only SQL_ERROR ends the program; success with information and "no data" pass. The message
    // comes from the statement once there is one, and from the connection before that, which is
    // why statement starts as null. Exit code 2 keeps a broken setup apart from a missed limit,
    // which gives 1.
    void check(SQLRETURN code) const {
        if (code != SQL_ERROR) return;
        SQLCHAR state[6], text[1000] = "";
        SQLGetDiagRec(statement ? SQL_HANDLE_STMT : SQL_HANDLE_DBC, statement ? statement : connection, 1, state, nullptr, text,
                      sizeof text, nullptr);
        std::cerr << text << '\n';
        std::exit(2);
    }
    void run(const std::string& text) {
        check(SQLExecDirect(statement, reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str())), SQL_NTS));
        // Closes a cursor the text may have opened, but keeps the statement for the next call;
        // without an open cursor this does nothing.
        SQLFreeStmt(statement, SQL_CLOSE);
    }

    TestDatabase file{TestDatabase::Content::Empty};
    SQLHENV environment = nullptr;
    SQLHDBC connection = nullptr;
    SQLHSTMT statement = nullptr;
    sqlite3* plain = nullptr;
};

// The first call builds and fills everything. Most tasks call this inside their timed loop, so the
// order in main matters: fetchServer comes first and calls it before its loop starts.
Server& server() {
    static Server one;
    return one;
}

// Linux gives memory here in pages: the whole size first, then what is resident. The caller counts
// a page as 4 kB.
long residentPages() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident;
}

void fetchServer(benchmark::State& state) {
    const SQLHSTMT statement = server().statement;
    constexpr SQLULEN size = 100;
    // 256 characters hold the longest column, Notes with its 200, and the closing null.
    static char texts[10][size][256];
    static SQLLEN lengths[10][size];
    SQLULEN fetched = 0;
    long grown = 0;
    for (auto _ : state) {
        SQLSetStmtAttr(statement, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(size), 0);
        SQLSetStmtAttr(statement, SQL_ATTR_ROWS_FETCHED_PTR, &fetched, 0);
        for (SQLUSMALLINT i = 0; i < 10; ++i)
            SQLBindCol(statement, static_cast<SQLUSMALLINT>(i + 1), SQL_C_CHAR, texts[i], sizeof texts[i][0], lengths[i]);
        const std::string text = std::string("SELECT ") + columns + " FROM Person";
        server().check(SQLExecDirect(statement, reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str())), SQL_NTS));
        std::int64_t bytes = 0, rows = 0;
        long pages = 0;
        while (SQL_SUCCEEDED(SQLFetch(statement))) {
            for (SQLULEN row = 0; row < fetched; ++row) bytes += lengths[1][row];
            rows += static_cast<std::int64_t>(fetched);
            // The memory in use after 1000 rows is the base for the growth. The block size must
            // divide 1000: blocks of 300 would step from 900 to 1200, pages would stay 0, and all
            // resident memory would count as growth.
            if (rows == 1000) pages = residentPages();
        }
        grown = std::max(grown, residentPages() - pages);
        // More rows than rowCount are no error, since the insert tasks add to the same table.
        if (rows < rowCount) state.SkipWithError("rows are missing");
        benchmark::DoNotOptimize(bytes);
        SQLFreeStmt(statement, SQL_CLOSE);
        // The other tasks use the same statement. Closing the cursor leaves the bindings and
        // attributes in force, so they are put back here: fetched is a local variable the driver
        // must not write to later, and the lookup by key expects blocks of one row.
        SQLFreeStmt(statement, SQL_UNBIND);
        SQLSetStmtAttr(statement, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(1), 0);
        SQLSetStmtAttr(statement, SQL_ATTR_ROWS_FETCHED_PTR, nullptr, 0);
    }
    state.counters["grown_kB"] = static_cast<double>(grown * 4);
    // 1024 kB are 256 pages, so the task fails from the 257th on. A client or server that gathered
    // the whole result before handing it out would show up here.
    if (grown * 4 > 1024) state.SkipWithError("memory grows with the number of rows");
}

void fetchSqlite(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(server().plain, (std::string("SELECT ") + columns + " FROM Person").c_str(), -1, &statement, nullptr);
        std::int64_t bytes = 0;
        while (sqlite3_step(statement) == SQLITE_ROW)
            for (int i = 0; i < 10; ++i) {
                // The text is asked for before its length, because this call may convert a number
                // or a date to text, and the length must be that of the text.
                benchmark::DoNotOptimize(sqlite3_column_text(statement, i));
                bytes += sqlite3_column_bytes(statement, i);
            }
        benchmark::DoNotOptimize(bytes);
        sqlite3_finalize(statement);
    }
}

// Walks through the keys in scattered order. 7919 has no factor in common with 100,000, so every
// key comes up once before one repeats: the first is 7920, and the thirteenth wraps round, 102,947
// becoming 2,947 and thus key 2948. The counter is shared, so SQLite goes on where the server
// stopped.
std::string keyText() {
    static int key = 0;
    key = (key + 7919) % rowCount;
    return "SELECT FirstName, LastName, City FROM Person WHERE ID = " + std::to_string(key + 1);
}

void keyServer(benchmark::State& state) {
    const SQLHSTMT statement = server().statement;
    char text[100];
    SQLLEN length = 0;
    for (auto _ : state) {
        const std::string sql = keyText();
        SQLExecDirect(statement, reinterpret_cast<SQLCHAR*>(const_cast<char*>(sql.c_str())), SQL_NTS);
        // A statement that failed to run is caught here as well, for then the fetch cannot
        // succeed.
        if (SQLFetch(statement) != SQL_SUCCESS) state.SkipWithError("no row");
        for (SQLUSMALLINT i = 1; i <= 3; ++i) SQLGetData(statement, i, SQL_C_CHAR, text, sizeof text, &length);
        SQLFreeStmt(statement, SQL_CLOSE);
    }
}

// The text is prepared anew for each key, because the server too gets a new text each time and has
// to parse it.
void keySqlite(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(server().plain, keyText().c_str(), -1, &statement, nullptr);
        if (sqlite3_step(statement) != SQLITE_ROW) state.SkipWithError("no row");
        for (int i = 0; i < 3; ++i) benchmark::DoNotOptimize(sqlite3_column_text(statement, i));
        sqlite3_finalize(statement);
    }
}

// The last key given out. Both insert tasks and all their repetitions draw from it, starting at
// 100,001; a counter of their own would make them collide on the primary key.
int nextKey = rowCount;

void insertServer(benchmark::State& state) {
    for (auto _ : state) {
        // The commit lies within the timed loop, so the cost of writing to disk is spread over
        // 1000 inserts on both sides.
        server().run("BEGIN TRANSACTION");
        for (int i = 0; i < 1000; ++i) server().run(Server::insertOf(++nextKey));
        server().run("COMMIT TRANSACTION");
    }
}

void insertSqlite(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_exec(server().plain, "BEGIN", nullptr, nullptr, nullptr);
        for (int i = 0; i < 1000; ++i)
            if (sqlite3_exec(server().plain, Server::insertOf(++nextKey).c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
                state.SkipWithError(sqlite3_errmsg(server().plain));
        sqlite3_exec(server().plain, "COMMIT", nullptr, nullptr, nullptr);
    }
}

// The number in the name rises with each call and is never set back. Were the same names written
// again, the triggers would find no change and log nothing. For the key, i = 0 gives 1 and i = 999
// gives 1000.
std::string updateOf(const char* table, int i) {
    static int turn = 0;
    return std::string("UPDATE ") + table + " SET Name = 'Anna" + std::to_string(++turn) + "' WHERE ID = " + std::to_string(i % 1000 + 1);
}

void triggerServer(benchmark::State& state) {
    for (auto _ : state) {
        server().run("BEGIN TRANSACTION");
        for (int i = 0; i < 1000; ++i) server().run(updateOf("Watched", i));
        server().run("COMMIT TRANSACTION");
    }
}

void triggerSqlite(benchmark::State& state) {
    for (auto _ : state) {
        sqlite3_exec(server().plain, "BEGIN", nullptr, nullptr, nullptr);
        for (int i = 0; i < 1000; ++i)
            if (sqlite3_exec(server().plain, updateOf("Watched2", i).c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
                state.SkipWithError(sqlite3_errmsg(server().plain));
        sqlite3_exec(server().plain, "COMMIT", nullptr, nullptr, nullptr);
    }
}

// Keeps the times, to set each pair side by side at the end.
class Pairs : public benchmark::ConsoleReporter {
public:
    // Of the repetitions only the median is kept, so a single slow one does not decide.
    // function_name is the name as registered, without the suffixes for minimum time and
    // repetitions that the full name carries; main looks the times up by it.
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
            if (run.error_occurred)
                failed = true;
            else if (run.aggregate_name == "median")
                times[run.run_name.function_name] = run.GetAdjustedRealTime();
    }
    std::map<std::string, double> times;
    bool failed = false;
};

} // namespace

int main(int count, char** words) {
    struct Pair {
        const char* name;
        void (*ours)(benchmark::State&);
        void (*plain)(benchmark::State&);
        double limit;
    };
    // The limit is the highest allowed ratio of the server's median to SQLite's.
    constexpr Pair pairs[] = {{"100,000 rows as text", fetchServer, fetchSqlite, 1.5},
                              {"one row by key", keyServer, keySqlite, 3},
                              {"1,000 inserts", insertServer, insertSqlite, 3},
                              {"1,000 updates with a trigger", triggerServer, triggerSqlite, 3}};
    for (const Pair& pair : pairs)
        for (const bool ours : {true, false})
            benchmark::RegisterBenchmark((std::string(pair.name) + (ours ? ", server" : ", SQLite")).c_str(), ours ? pair.ours : pair.plain)
                ->Unit(benchmark::kMicrosecond)
                ->MinTime(0.1)
                ->Repetitions(5)
                ->ReportAggregatesOnly();
    benchmark::Initialize(&count, words);
    Pairs reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    bool good = !reporter.failed;
    for (const Pair& pair : pairs) {
        // A task that did not run, for instance because of a filter on the command line, has no
        // entry and yields 0 here. Without a time for SQLite the pair is passed over, as there is
        // nothing to divide by.
        const double ours = reporter.times[std::string(pair.name) + ", server"],
                     plain = reporter.times[std::string(pair.name) + ", SQLite"];
        if (plain <= 0) continue;
        // With 300 microseconds against 120 the ratio is 2.5, which passes a limit of 3. One pair
        // over its limit makes good false for the rest.
        good &= ours / plain <= pair.limit;
        std::cout << pair.name << ": " << ours / plain << " times SQLite's time, at most " << pair.limit << '\n';
    }
    return good ? 0 : 1;
}
