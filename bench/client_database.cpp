/*
 * Times one SELECT of 100,000 rows in three ways: through a plain ODBC loop on a connection of its
 * own, through db1 as a counted result, and through db1 as a joined string list. All three read
 * one table, made and filled on the first call of server(). Each benchmark makes that call ahead
 * of its timed loop, so the filling stays out of the measured time.
 */
#include "database/database.h"

#include <benchmark/benchmark.h>
#include <sql.h>
#include <sqlext.h>

#include "tests/support/test_database.h"

// 100,000 rows of ten columns: what the client makes of them, beside the bare loop over ODBC.

static constexpr char Select[] = "SELECT * FROM Rows";

static TestDatabase& server() {
    static TestDatabase database;
    static const bool filled = [] {
        db1.FRunClientConnect = false;
        db1.DSNConnect(QString::fromStdString(database.source()), "sa", "demo");
        db1.Execute("CREATE TABLE Rows (ID int, Name varchar(40), Street varchar(50), Pay float, State char(2), Kind int, "
                    "Title varchar(60), Phone varchar(20), Since datetime, City varchar(50))");
        db1.Execute("INSERT INTO Rows VALUES (1, 'Marcus Smith', '418 Linden Street', 12.5, 'IL', 3, "
                    "'Warehouse and assembly, second shift', '(555) 014-2111', '03/04/2005 14:35', 'Springfield')");
        // Each pass copies the rows already there, so 17 passes suffice: 1, 2, 4 and so on up to
        // 65,536, where min(65536, 34464) copies only the 34,464 still wanted. Adding the present
        // count to ID keeps the numbers distinct.
        for (int rows = 1; rows < 100000; rows *= 2)
            db1.Execute(QString("INSERT INTO Rows SELECT TOP %1 ID + %2, Name, Street, Pay + ID, State, Kind, Title, "
                                "Phone, Since, City FROM Rows")
                            .arg(std::min(rows, 100000 - rows))
                            .arg(rows));
        return true;
    }();
    (void)filled;
    return database;
}

static void bareLoop(benchmark::State& state) {
    const std::string text = server().connectText();
    SQLHENV environment;
    SQLHDBC connection;
    SQLAllocHandle(SQL_HANDLE_ENV, nullptr, &environment);
    SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, SQLPOINTER(SQL_OV_ODBC3), 0);
    SQLAllocHandle(SQL_HANDLE_DBC, environment, &connection);
    SQLDriverConnect(connection, nullptr, (SQLCHAR*)text.c_str(), SQL_NTS, nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT);
    constexpr int Rows = 100, Width = 128;
    // Bound by column: row r of column i lands in values[i][r], and Width is both the room for a
    // text and the step to the next row.
    static char values[10][Rows][Width];
    static SQLLEN lengths[10][Rows];
    for (auto _ : state) {
        SQLHSTMT statement;
        SQLULEN fetched = 0, rows = 0;
        SQLAllocHandle(SQL_HANDLE_STMT, connection, &statement);
        SQLSetStmtAttr(statement, SQL_ATTR_ROW_ARRAY_SIZE, SQLPOINTER(Rows), 0);
        SQLSetStmtAttr(statement, SQL_ATTR_ROWS_FETCHED_PTR, &fetched, 0);
        SQLExecDirect(statement, (SQLCHAR*)Select, SQL_NTS);
        for (int i = 0; i < 10; ++i) SQLBindCol(statement, SQLUSMALLINT(i + 1), SQL_C_CHAR, values[i], Width, lengths[i]);
        while (SQL_SUCCEEDED(SQLFetch(statement))) rows += fetched;
        if (rows != 100000) state.SkipWithError("rows are missing");
        // The statement holds the address of fetched, which lives for one iteration only, so it is
        // freed here and made anew.
        SQLFreeHandle(SQL_HANDLE_STMT, statement);
    }
    SQLDisconnect(connection);
    SQLFreeHandle(SQL_HANDLE_DBC, connection);
    SQLFreeHandle(SQL_HANDLE_ENV, environment);
}
BENCHMARK(bareLoop)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

// What a list holds: its rows in one block, decoded when they are shown.
static void resultSet(benchmark::State& state) {
    server();
    for (auto _ : state)
        if (db1.Query(Select).rowCount() != 100000) state.SkipWithError("rows are missing");
}
BENCHMARK(resultSet)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

static void stringList(benchmark::State& state) {
    server();
    for (auto _ : state) {
        const QStringList list = db1.Query(Select).joinedRows("\t");
        benchmark::DoNotOptimize(list);
    }
}
BENCHMARK(stringList)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

BENCHMARK_MAIN();
