/*
 * Lets outside clients work against a real database: isql, Python's pyodbc, Qt's QODBC plug-in and
 * a command from the build itself. For each test the fixture makes an empty database, a login and
 * a table. The command-line clients run through a shell and are judged by the text they print,
 * while Qt's driver is loaded into the test process.
 */
#include "driver/odbc_client.h"
#include "support/test_database.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlIndex>
#include <QSqlQuery>
#include <QVariant>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdio>

// Programs that know nothing of this server must work with it as they are.

namespace {

using testing::HasSubstr;

// Runs a shell command and returns what it wrote, errors included. The parentheses make 2>&1 hold
// for a whole pipeline and not just for its last part. The exit code is dropped, so a failure
// shows only in the text.
std::string outputOf(const std::string& command) {
    std::string output;
    std::array<char, 4096> piece{};
#ifdef __SANITIZE_ADDRESS__ // the driver then needs what a foreign program doesn't bring along
    // Exported inside the same parentheses, so that each program of a pipeline inherits it.
    const std::string before = "export LD_PRELOAD=$(gcc -print-file-name=libasan.so):$(gcc -print-file-name=libstdc++.so); ";
#else
    const std::string before;
#endif
    FILE* const pipe = popen(("(" + before + command + ") 2>&1").c_str(), "r");
    while (const std::size_t length = std::fread(piece.data(), 1, piece.size(), pipe)) output.append(piece.data(), length);
    pclose(pipe);
    return output;
}

class Programs : public testing::Test {
protected:
    // The database member is initialised before this body runs, though it is declared below. The
    // connection ends with the constructor, before the test's own client connects.
    Programs() {
        OdbcConnection connection(database.trustedText());
        OdbcStatement statement(connection);
        statement.all("EXEC sp_addlogin 'demo', 'demo' EXEC sp_grantdbaccess 'demo'");
        statement.all("CREATE TABLE Thing(Thing_ID int IDENTITY PRIMARY KEY, Name nvarchar(20), Price money, Since "
                      "datetime, Picture varbinary(max)) GRANT INSERT, UPDATE, DELETE ON Thing TO PUBLIC");
    }
    TestDatabase database{TestDatabase::Content::Empty};
};

TEST_F(Programs, Isql) {
    // Batch mode leaves out prompts and decoration, and columns are divided by '|'. An insert that
    // works therefore prints nothing at all.
    const std::string isql = "isql -b -d'|' '" + database.source() + "' demo demo";
    EXPECT_EQ(outputOf("echo \"INSERT Thing(Name, Price) VALUES('Zoé', 2)\" | " + isql), "");
    EXPECT_THAT(outputOf("echo 'SELECT Name, Price FROM Thing' | " + isql), HasSubstr("Zoé|2.0000"));
    // Only with -v does isql print the message of an error.
    EXPECT_THAT(outputOf("echo 'SELECT * FROM Nowhere' | " + isql + " -v"), HasSubstr("Invalid object name 'Nowhere'."));
}

TEST_F(Programs, PythonsPyodbc) {
    // A failed assert prints a traceback, so the single word "good" proves every step. The picture
    // has 18000 bytes, the rollback must take back three rows, and "zo%" has to find "Zoé"
    // regardless of case.
    const std::string script = R"py(
import datetime, decimal, pyodbc, sys
connection = pyodbc.connect("DSN=" + sys.argv[1] + ";UID=demo;PWD=demo")
cursor = connection.cursor()
insert = "INSERT Thing(Name, Price, Since, Picture) VALUES(?, ?, ?, ?)"
cursor.execute(insert, "Zo\u00e9 \u20ac", decimal.Decimal("12.5"), datetime.datetime(2024, 1, 31, 14, 5), b"\x00\xff" * 9000)
cursor.executemany(insert, [(None, None, None, None), ("two", 2, None, None)])
connection.rollback()
assert cursor.execute("SELECT COUNT(*) FROM Thing").fetchval() == 0
cursor.execute(insert, "Zo\u00e9 \u20ac", decimal.Decimal("12.5"), datetime.datetime(2024, 1, 31, 14, 5), b"\x00\xff" * 9000)
connection.commit()
row = cursor.execute("SELECT Name, Price, Since, Picture FROM Thing WHERE Name LIKE ?", "zo%").fetchone()
assert row.Name == "Zo\u00e9 \u20ac" and row.Price == decimal.Decimal("12.5") and row.Since == datetime.datetime(2024, 1, 31, 14, 5), row
assert bytes(row.Picture) == b"\x00\xff" * 9000
assert [column.column_name for column in cursor.columns("Thing")][:2] == ["Thing_ID", "Name"]
try:
    cursor.execute("SELECT 1 FROM Nowhere")
except pyodbc.Error as error:
    assert error.args[0] == "42S02", error
print("good")
)py";
    const std::string file = database.file() + ".py";
    // The temporary stream closes at the end of this statement, so the script is complete before
    // Python starts.
    std::ofstream(file) << script;
    EXPECT_EQ(outputOf("/usr/bin/python3 '" + file + "' '" + database.source() + "'"), "good\n");
}

TEST_F(Programs, QtsPlugIn) {
    int count = 0;
    // Qt needs an application object to load its driver plug-ins, and keeps a reference to count.
    QCoreApplication application(count, nullptr);
    {
        // The block ends the query and the connection object before removeDatabase(), which
        // demands that neither is in use.
        QSqlDatabase qt = QSqlDatabase::addDatabase("QODBC");
        qt.setDatabaseName(QString::fromStdString(database.source()));
        ASSERT_TRUE(qt.open("demo", "demo")) << qt.lastError().text().toStdString();
        QSqlQuery query(qt);
        ASSERT_TRUE(query.prepare("INSERT Thing(Name, Price, Since) VALUES(?, ?, ?)"));
        const QDateTime since(QDate(2024, 1, 31), QTime(14, 5));
        // One prepared statement runs twice. After each exec() binding starts again at the first
        // placeholder, and Adam gets the identity 2.
        for (const char* name : {"Zoé", "Adam"}) {
            query.addBindValue(QString::fromUtf8(name));
            query.addBindValue(12.5);
            query.addBindValue(since);
            ASSERT_TRUE(query.exec()) << query.lastError().text().toStdString();
        }
        EXPECT_EQ(query.lastInsertId().toInt(), 2);
        ASSERT_TRUE(query.exec("SELECT Name, Price, Since, Thing_ID FROM Thing ORDER BY Name"));
        // Going to the last row and back needs a cursor that scrolls. By name the order is Adam,
        // Zoé.
        ASSERT_TRUE(query.last());
        EXPECT_EQ(query.value(0).toString(), QString::fromUtf8("Zoé"));
        EXPECT_EQ(query.value(1).toDouble(), 12.5);
        EXPECT_EQ(query.value(2).toDateTime(), since);
        ASSERT_TRUE(query.previous());
        EXPECT_EQ(query.value("Name").toString(), "Adam");
        EXPECT_TRUE(qt.tables().contains("Thing"));
        EXPECT_EQ(qt.primaryIndex("Thing").fieldName(0), "Thing_ID");
        EXPECT_FALSE(query.exec("SELECT 1 FROM Nowhere"));
        EXPECT_EQ(query.lastError().nativeErrorCode(), "208");
    }
    QSqlDatabase::removeDatabase(QSqlDatabase::defaultConnection);
}

TEST_F(Programs, OurOwnCommand) {
    const std::string command = (TestDatabase::build() / "server/command/calvane-sql").string() + " -c '" + database.connectText() + "' ";
    EXPECT_EQ(outputOf(command + "\"INSERT Thing(Name) VALUES('a') PRINT 'said' SELECT Name, Price FROM Thing\""),
              "(1 row changed)\nsaid\nName  Price\n----  -----\na     NULL\n(1 row)\n\n");
    // The final "-" makes the command read its text from the pipe, where "go" divides batches in
    // either case.
    EXPECT_THAT(outputOf("printf 'SELECT 1\\ngo\\nSELECT 1/0\\nGO\\n' | " + command + "-"),
                HasSubstr("Error 8134 (22012): Divide by zero"));
}

} // namespace
