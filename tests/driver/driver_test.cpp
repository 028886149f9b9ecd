/*
 * Drives an ODBC driver through the plain ODBC C interface against an SQL Server kind of database
 * and compares results, lengths, states and messages. A test gets a new database, one connection
 * and one statement from the fixture; most then create the table Thing, send text through the
 * statement, and read back either by raw ODBC calls or as one string of rows, counts and messages.
 * Attributes and bindings stay on the statement from one text to the next, so the order of calls
 * within a test matters. Where a second view of the data is needed, a test opens another
 * connection to the same database.
 */
#include "driver/odbc_client.h"
#include "support/files.h"
#include "support/test_database.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstring>
#include <thread>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// IDENTITY numbers the rows 1 to 3 in this order, and the tests count on it: 1 is First, 2 has
// neither price nor picture, 3 has a negative price. New rows are therefore found by Thing_ID > 3.
// The date has its month first, as 31 can only be a day.
constexpr const char* things = R"(
    CREATE TABLE Thing(Thing_ID int IDENTITY NOT NULL PRIMARY KEY, Name varchar(20) NOT NULL, Price money NULL,
                       Since datetime NULL, Weight float NULL, Active bit NOT NULL DEFAULT 1, Picture image NULL, Notes text NULL)
    INSERT Thing(Name, Price, Since, Weight, Picture) VALUES('First', 12.5, '1/31/2024 14:30', 0.25, 0x00FF10)
    INSERT Thing(Name, Active) VALUES('Second', 0)
    INSERT Thing(Name, Price) VALUES('Third', -1))";

class Driver : public testing::Test {
protected:
    // Members are built in the order of their declaration, so the database exists before its text
    // is asked for, and the connection before the statement. They go in reverse order, the
    // database last.
    Driver() : connection(database.trustedText()), statement(connection) {}

    // Only SQL_ERROR counts as failure. A failed ASSERT leaves just this function, so the calling
    // test would go on without the table.
    void makeThings() { ASSERT_NE(statement.run(things), SQL_ERROR) << statement.messages().front(); }

    TestDatabase database{TestDatabase::Content::Empty};
    OdbcConnection connection;
    OdbcStatement statement;
};

TEST_F(Driver, TellsWhatProgramsDemandOfSqlServer) {
    ASSERT_TRUE(SQL_SUCCEEDED(connection.result)) << connection.messages.front();
    // A connection that succeeds still brings two messages, the change of database and the change
    // of language, in this order. That is why the result is tested with SQL_SUCCEEDED, which also
    // accepts SQL_SUCCESS_WITH_INFO.
    EXPECT_THAT(connection.messages, ElementsAre(StartsWith("01000 5701"), StartsWith("01000 5703")));
    const auto info = [&](SQLUSMALLINT what) {
        // The text starts empty, so a call that writes nothing gives "" and fails the comparisons
        // below.
        char text[256] = "";
        SQLGetInfo(connection, what, text, sizeof text, nullptr);
        return std::string(text);
    };
    // Versions are compared as text. This works because their parts are padded with zeros: "08.00"
    // is above "07.00.0961", while a bare "10" would sort below "7".
    EXPECT_GE(info(SQL_ODBC_VER), "03.50");
    EXPECT_GE(info(SQL_DRIVER_VER), "03.60.0319");
    EXPECT_GE(info(SQL_DBMS_VER), "07.00.0961");
    EXPECT_EQ(info(SQL_DBMS_NAME), "Microsoft SQL Server");
    EXPECT_EQ(info(SQL_DATABASE_NAME), database.source());
    // Starts at a value other than the expected 1, so the comparison shows that the driver has
    // written here.
    SQLUINTEGER trusted = 7;
    EXPECT_EQ(SQLGetConnectAttr(connection, 1203, &trusted, sizeof trusted, nullptr), SQL_SUCCESS);
    EXPECT_EQ(trusted, 1u);
}

TEST_F(Driver, LetsInWhoKnowsThePassword) {
    statement.run("EXEC sp_addlogin 'anna', 'a;b}c'");
    statement.run("EXEC sp_grantdbaccess 'anna'");
    const std::string source = "DSN=" + database.source();
    // The password holds both a semicolon and a closing brace. Braces keep the semicolon from
    // ending the value, and a brace inside them is doubled, so {a;b}}c} stands for a;b}c.
    EXPECT_TRUE(SQL_SUCCEEDED(OdbcConnection(source + ";UID=anna;PWD={a;b}}c};APP=test;").result));
    const OdbcConnection wrong(source + ";UID=anna;PWD=guess;");
    EXPECT_EQ(wrong.result, SQL_ERROR);
    EXPECT_THAT(wrong.messages, ElementsAre("28000 18456 [Calvane][ODBC SQL Server Driver][SQL Server]Login failed for user 'anna'."));
    SQLHDBC elsewhere = nullptr;
    // A bare handle in the environment of the open connection, since this call needs its own small
    // answer buffer. Four bytes can't hold the completed connection text, yet the failure to
    // connect must win over the mere warning about a cut answer.
    SQLAllocHandle(SQL_HANDLE_DBC, connection.environment(), &elsewhere);
    SQLCHAR answer[4];
    SQLSMALLINT length = 0;
    EXPECT_EQ(SQLDriverConnect(elsewhere, nullptr, OdbcConnection::text(source + ";SERVER=elsewhere"), SQL_NTS, answer, sizeof answer,
                               &length, SQL_DRIVER_NOPROMPT),
              SQL_ERROR)
        << "also when the answer is cut off";
    // It was never connected, so it can be freed without SQLDisconnect.
    SQLFreeHandle(SQL_HANDLE_DBC, elsewhere);
}

TEST_F(Driver, GivesEveryResultAndMessageOfAText) {
    makeThings();
    // In the string from all(), "--" stands between results, a count of changed rows is in
    // parentheses, and a message starts with its state and number. Only First costs more than 0,
    // as -1 and NULL don't; the UPDATE changes all 3 rows; the last row has the count 3 and the
    // highest price, 12.5 with the four decimals of money.
    EXPECT_EQ(statement.all("SELECT Name FROM Thing WHERE Price > 0; UPDATE Thing SET Active = 0 PRINT 'half way' "
                            "SELECT COUNT(*), MAX(Price) FROM Thing"),
              "First\n--\n(3)\n--\n01000 0half way\n3|12.5000\n");
    EXPECT_THAT(statement.all("SELECT Nothing FROM Thing"), StartsWith("42S22 207Invalid column name"));
    EXPECT_THAT(statement.all("INSERT Thing(Name) VALUES(NULL)"), StartsWith("23000 515"));
    // By the rules of ODBC 3, a DELETE that finds no row is neither a success nor an error.
    EXPECT_EQ(statement.run("DELETE Thing WHERE Thing_ID = 99"), SQL_NO_DATA);
}

TEST_F(Driver, GivesValuesInTheTypesAskedFor) {
    makeThings();
    ASSERT_EQ(statement.run("SELECT Thing_ID, Price, Since, Weight, Active, Picture, Name, Notes FROM Thing WHERE Thing_ID = 1"),
              SQL_SUCCESS);
    ASSERT_EQ(SQLFetch(statement), SQL_SUCCESS);
    SQLINTEGER number = 0;
    SQLSMALLINT small = 0;
    double real = 0;
    SQL_TIMESTAMP_STRUCT stamp{};
    SQL_NUMERIC_STRUCT numeric{};
    SQLWCHAR wide[10] = {};
    SQLLEN length = 0;
    // The columns are read out of order, 1, 5, 4, 2, 3, 7, which the driver has to allow. A room
    // of 0 does no harm for numbers, because ODBC ignores it for types of fixed size.
    EXPECT_EQ(SQLGetData(statement, 1, SQL_C_LONG, &number, 0, &length), SQL_SUCCESS);
    EXPECT_EQ(SQLGetData(statement, 5, SQL_C_SHORT, &small, 0, &length), SQL_SUCCESS);
    EXPECT_EQ(SQLGetData(statement, 4, SQL_C_DOUBLE, &real, 0, &length), SQL_SUCCESS);
    EXPECT_EQ(SQLGetData(statement, 2, SQL_C_NUMERIC, &numeric, sizeof numeric, &length), SQL_SUCCESS);
    EXPECT_EQ(SQLGetData(statement, 3, SQL_C_TYPE_TIMESTAMP, &stamp, sizeof stamp, &length), SQL_SUCCESS);
    EXPECT_EQ(SQLGetData(statement, 7, SQL_C_WCHAR, wide, sizeof wide, &length), SQL_SUCCESS);
    EXPECT_EQ(number, 1);
    EXPECT_EQ(small, 1);
    EXPECT_EQ(real, 0.25);
    // The number is stored with its lowest byte first and without its decimal point. 12.5 with
    // scale 4 is 125000, which is 72 + 232 * 256 + 1 * 65536.
    EXPECT_EQ(numeric.val[0] + numeric.val[1] * 256 + numeric.val[2] * 65536, 125000);
    EXPECT_EQ(numeric.scale, 4);
    // Day 31 and hour 14 in one number: 31 * 100 + 14.
    EXPECT_EQ(stamp.day * 100 + stamp.hour, 3114);
    // The length belongs to the last read, the name: five characters of two bytes, without the
    // terminator. Another read placed in between would change it.
    EXPECT_EQ(length, 10);
    EXPECT_EQ(wide[4], 't');
    EXPECT_EQ(statement.value(6), "00FF10");
    EXPECT_EQ(statement.value(8), "NULL");
    // Column 4 has been read as a double already; asking for another type reads it again. Losing
    // the fraction is a warning, whereas a picture can't become a number at all and gives 07006
    // below.
    EXPECT_EQ(SQLGetData(statement, 4, SQL_C_LONG, &number, 0, &length), SQL_SUCCESS_WITH_INFO) << "0.25 is no whole number";
    EXPECT_EQ(SQLGetData(statement, 6, SQL_C_LONG, &number, 0, &length), SQL_ERROR);
    EXPECT_THAT(statement.messages(), ElementsAre(StartsWith("07006")));
}

TEST_F(Driver, ReadsAndWritesLongValuesInPieces) {
    makeThings();
    // The numbers in the text are their own byte positions ("0é,4é,8é,12é,17é,"), so a piece that
    // is lost, doubled or swapped shows. The text ends at 5006 bytes. As é takes two bytes in
    // UTF-8, pieces can also end in the middle of a character.
    const std::string text = [] {
        std::string long_;
        while (long_.size() < 5000) long_ += std::to_string(long_.size()) + "é,";
        return long_;
    }();
    // 0x81 alone is not valid UTF-8, so bytes that were treated as text on their way would not
    // come back the same.
    const std::string bytes(3000, '\x81');
    // Both lengths say that the value comes later. The first announces 2048 bytes although 5006
    // follow, so the driver has to go by what arrives.
    SQLLEN textLater = SQL_LEN_DATA_AT_EXEC(2048), bytesLater = SQL_DATA_AT_EXEC, idLength = 0;
    SQLINTEGER id = 2;
    // For values sent later the pointer is not read as data. SQLParamData hands it back as the
    // token, so the address of the string object itself is bound, and the loop below turns it back
    // into a string.
    SQLBindParameter(statement, 1, SQL_PARAM_INPUT, SQL_C_CHAR, SQL_LONGVARCHAR, 0, 0, const_cast<std::string*>(&text), 2048, &textLater);
    SQLBindParameter(statement, 2, SQL_PARAM_INPUT, SQL_C_BINARY, SQL_LONGVARBINARY, 0, 0, const_cast<std::string*>(&bytes), 2048,
                     &bytesLater);
    SQLBindParameter(statement, 3, SQL_PARAM_INPUT, SQL_C_LONG, SQL_INTEGER, 0, 0, &id, 0, &idLength);
    ASSERT_EQ(statement.run("UPDATE Thing SET Notes = ?, Picture = ? WHERE Thing_ID = ?"), SQL_NEED_DATA);
    SQLPOINTER token = nullptr;
    SQLRETURN code;
    // The first call names the first value to send. A later call ends the value just sent and
    // names the next one; after the last value it runs the UPDATE and returns its result, which
    // ends the loop.
    while ((code = SQLParamData(statement, &token)) == SQL_NEED_DATA) {
        const auto& value = *static_cast<std::string*>(token);
        // The text goes in pieces of 2048, 2048 and 910 bytes, the picture in 2048 and 952.
        for (std::size_t at = 0; at < value.size(); at += 2048)
            ASSERT_EQ(SQLPutData(statement, const_cast<char*>(value.data()) + at,
                                 static_cast<SQLLEN>(std::min<std::size_t>(2048, value.size() - at))),
                      SQL_SUCCESS);
    }
    ASSERT_EQ(code, SQL_SUCCESS) << statement.messages().front();

    ASSERT_EQ(statement.run("SELECT Notes, Picture FROM Thing WHERE Thing_ID = 2"), SQL_SUCCESS);
    ASSERT_EQ(SQLFetch(statement), SQL_SUCCESS);
    std::string read;
    char piece[2048];
    SQLLEN length = 0;
    // With no room nothing is consumed: the call tells the whole length, and the loop below still
    // starts at the first byte.
    EXPECT_EQ(SQLGetData(statement, 1, SQL_C_CHAR, piece, 0, &length), SQL_SUCCESS_WITH_INFO);
    EXPECT_EQ(length, static_cast<SQLLEN>(text.size()));
    // The length is what was left before the call, so it exceeds the buffer until the last piece,
    // and min() gives what was really stored, less the terminator. The pieces are 2047, 2047 and
    // 912 bytes; the second ends between the two bytes of the é at 4093. SQL_NO_DATA ends the
    // loop.
    while (SQL_SUCCEEDED(SQLGetData(statement, 1, SQL_C_CHAR, piece, sizeof piece, &length)))
        read.append(piece, std::min<std::size_t>(static_cast<std::size_t>(length), sizeof piece - 1));
    EXPECT_EQ(read, text);
    read.clear();
    // Bytes get no terminator, so a piece fills the whole buffer here.
    while (SQL_SUCCEEDED(SQLGetData(statement, 2, SQL_C_BINARY, piece, sizeof piece, &length)))
        read.append(piece, std::min<std::size_t>(static_cast<std::size_t>(length), sizeof piece));
    EXPECT_EQ(read, bytes);
    // In another type it begins anew.
    EXPECT_EQ(SQLGetData(statement, 1, SQL_C_WCHAR, piece, sizeof piece, &length), SQL_SUCCESS_WITH_INFO);
    // Goes on in the same type. The two reads take 1023 characters each of 4263, so both report
    // that more is left.
    EXPECT_EQ(SQLGetData(statement, 1, SQL_C_WCHAR, piece, sizeof piece, &length), SQL_SUCCESS_WITH_INFO);
    // Back to bytes, and from the start once more: "0é," is four bytes and the terminator the
    // fifth. The length is that of the whole text again, not of a rest.
    EXPECT_EQ(SQLGetData(statement, 1, SQL_C_CHAR, piece, 5, &length), SQL_SUCCESS_WITH_INFO);
    EXPECT_STREQ(piece, "0é,");
    EXPECT_EQ(length, static_cast<SQLLEN>(text.size()));
}

TEST_F(Driver, FillsArraysOfRows) {
    // Gives the numbers 1 to 25. The CASE has no ELSE, so b is NULL for the odd ones.
    statement.run("CREATE TABLE N(a int, b varchar(10)) DECLARE @i int SET @i = 1 "
                  "WHILE @i <= 25 BEGIN INSERT N VALUES(@i, CASE WHEN @i % 2 = 0 THEN 'even' END) SET @i = @i + 1 END");
    constexpr SQLULEN size = 10;
    SQLINTEGER numbers[size];
    char texts[size][4]; // one character too short
    SQLLEN numberLengths[size], textLengths[size];
    SQLUSMALLINT status[size];
    SQLULEN fetched = 0;
    // ODBC takes whole numbers for attributes in the pointer argument itself, hence the cast. The
    // next two attributes are real addresses, which the driver writes to at every fetch.
    SQLSetStmtAttr(statement, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(size), 0);
    SQLSetStmtAttr(statement, SQL_ATTR_ROWS_FETCHED_PTR, &fetched, 0);
    SQLSetStmtAttr(statement, SQL_ATTR_ROW_STATUS_PTR, status, 0);
    // Binding is by column: the value of row n lies n elements into its array, and the size given
    // for the texts, 4, is also the step from one to the next.
    SQLBindCol(statement, 1, SQL_C_LONG, numbers, 0, numberLengths);
    SQLBindCol(statement, 2, SQL_C_CHAR, texts, sizeof texts[0], textLengths);
    ASSERT_EQ(statement.run("SELECT a, b FROM N ORDER BY a"), SQL_SUCCESS);
    EXPECT_EQ(SQLFetch(statement), SQL_SUCCESS_WITH_INFO);
    EXPECT_EQ(fetched, 10u);
    EXPECT_EQ(numbers[9], 10);
    EXPECT_EQ(textLengths[8], SQL_NULL_DATA);
    // The length is that of the whole 'even', though only "eve" and its terminator fit. The cut
    // makes this row, and with it the whole fetch, a success with info.
    EXPECT_EQ(textLengths[9], 4);
    EXPECT_STREQ(texts[9], "eve");
    EXPECT_EQ(status[9], SQL_ROW_SUCCESS_WITH_INFO);
    SQLFetch(statement);
    // The second fetch brought 11 to 20, so this one finds only 21 to 25. Places after the fifth
    // have no row, which only the status and the count tell.
    EXPECT_EQ(SQLFetch(statement), SQL_SUCCESS_WITH_INFO);
    EXPECT_EQ(fetched, 5u);
    EXPECT_EQ(numbers[4], 25);
    EXPECT_EQ(status[5], SQL_ROW_NOROW);
    EXPECT_EQ(SQLFetch(statement), SQL_NO_DATA);
}

// Some programs bind one field after the other, or all at once.
TEST_F(Driver, BindsByDescriptors) {
    makeThings();
    SQLINTEGER id = 0;
    char name[4] = "";
    SQLLEN lengths[2] = {};
    SQLHDESC rows = nullptr, facts = nullptr;
    SQLGetStmtAttr(statement, SQL_ATTR_APP_ROW_DESC, &rows, 0, nullptr);
    // The address comes last on purpose. Setting a field such as the type unbinds the record in
    // ODBC, so an address set earlier would be lost.
    SQLSetDescField(rows, 1, SQL_DESC_CONCISE_TYPE, reinterpret_cast<SQLPOINTER>(SQL_C_LONG), 0);
    SQLSetDescField(rows, 1, SQL_DESC_OCTET_LENGTH_PTR, &lengths[0], 0);
    SQLSetDescField(rows, 1, SQL_DESC_DATA_PTR, &id, 0);
    // Binds the second column in one call; length and NULL indicator share one variable, as with
    // SQLBindCol.
    SQLSetDescRec(rows, 2, SQL_C_CHAR, 0, sizeof name, 0, 0, name, &lengths[1], &lengths[1]);
    SQLSMALLINT count = 0;
    SQLLEN room = 0;
    // Record 0 is the header. Nobody has set its count; it follows from the highest record bound.
    SQLGetDescField(rows, 0, SQL_DESC_COUNT, &count, 0, nullptr);
    SQLGetDescField(rows, 2, SQL_DESC_OCTET_LENGTH, &room, 0, nullptr);
    EXPECT_EQ(std::pair(count, room), std::pair(SQLSMALLINT(2), SQLLEN(sizeof name)));

    EXPECT_EQ(statement.run("SELECT Thing_ID, Name FROM Thing WHERE Thing_ID = 2"), SQL_SUCCESS);
    EXPECT_EQ(SQLFetch(statement), SQL_SUCCESS_WITH_INFO) << "its name is cut off";
    EXPECT_EQ(id, 2);
    EXPECT_STREQ(name, "Sec");
    // Four bytes for the int, and the six of 'Second' although only three were stored.
    EXPECT_THAT(lengths, ElementsAre(4, 6));
    // This descriptor is filled by the driver with facts about the result, while the one above
    // holds what the program wants.
    SQLGetStmtAttr(statement, SQL_ATTR_IMP_ROW_DESC, &facts, 0, nullptr);
    char column[20] = "";
    SQLSMALLINT type = 0;
    SQLGetDescField(facts, 2, SQL_DESC_NAME, column, sizeof column, nullptr);
    SQLGetDescField(facts, 2, SQL_DESC_CONCISE_TYPE, &type, 0, nullptr);
    EXPECT_STREQ(column, "Name");
    EXPECT_EQ(type, SQL_VARCHAR);
}

TEST_F(Driver, CallsProceduresWithParameters) {
    statement.run("CREATE PROCEDURE Twice @in int, @out int OUTPUT, @word varchar(10) OUTPUT AS SET NOCOUNT ON "
                  "SET @out = @in * 2 SET @word = @word + '!' RETURN 7");
    SQLINTEGER result = 0, in = 21, out = 0;
    char word[11] = "yes";
    // The third value goes in as NULL and has to come back as a number, so the driver must replace
    // the length as well. The fourth goes in as terminated text and comes back with its real
    // length.
    SQLLEN lengths[4] = {0, 0, SQL_NULL_DATA, SQL_NTS};
    // The first marker stands before the = and receives the value of RETURN, so the procedure's
    // own parameters start at the second.
    SQLBindParameter(statement, 1, SQL_PARAM_OUTPUT, SQL_C_LONG, SQL_INTEGER, 4, 0, &result, 4, &lengths[0]);
    SQLBindParameter(statement, 2, SQL_PARAM_INPUT, SQL_C_LONG, SQL_INTEGER, 4, 0, &in, 4, &lengths[1]);
    SQLBindParameter(statement, 3, SQL_PARAM_INPUT_OUTPUT, SQL_C_LONG, SQL_INTEGER, 4, 0, &out, 4, &lengths[2]);
    SQLBindParameter(statement, 4, SQL_PARAM_INPUT_OUTPUT, SQL_C_CHAR, SQL_VARCHAR, 10, 0, word, sizeof word, &lengths[3]);
    ASSERT_EQ(statement.run("{ ?=CALL Twice ( ? , ? , ? ) }"), SQL_SUCCESS) << statement.messages().front();
    EXPECT_EQ(result, 7);
    EXPECT_EQ(out, 42);
    EXPECT_STREQ(word, "yes!");
    EXPECT_EQ(lengths[3], 4);

    // Without this the four old bindings would stay on the statement, while the next call has one
    // marker.
    SQLFreeStmt(statement, SQL_RESET_PARAMS);
    statement.run("CREATE PROCEDURE Word @word varchar(10) OUTPUT AS SET @word = 'text'");
    SQLGUID unique{};
    // The procedure runs well, but 'text' can't be turned into a GUID. The failure arises only
    // when the output is stored, and still has to reach the caller.
    SQLBindParameter(statement, 1, SQL_PARAM_OUTPUT, SQL_C_GUID, SQL_VARCHAR, 10, 0, &unique, sizeof unique, &lengths[0]);
    EXPECT_EQ(statement.run("{ CALL Word ( ? ) }"), SQL_ERROR);
    EXPECT_THAT(statement.messages(), ElementsAre(StartsWith("22018")));
}

TEST_F(Driver, RunsAPreparedTextForEachSetOfParameters) {
    makeThings();
    char names[3][10] = {"ant", "bee", "cow"};
    SQLLEN lengths[3] = {SQL_NTS, SQL_NTS, SQL_NTS};
    ASSERT_EQ(SQLPrepare(statement, OdbcConnection::text("INSERT Thing(Name) VALUES(?)"), SQL_NTS), SQL_SUCCESS);
    SQLSMALLINT parameters = 0;
    EXPECT_EQ(SQLNumParams(statement, &parameters), SQL_SUCCESS);
    EXPECT_EQ(parameters, 1);
    SQLSetStmtAttr(statement, SQL_ATTR_PARAMSET_SIZE, reinterpret_cast<SQLPOINTER>(3), 0);
    SQLBindParameter(statement, 1, SQL_PARAM_INPUT, SQL_C_CHAR, SQL_VARCHAR, 20, 0, names, sizeof names[0], lengths);
    EXPECT_EQ(SQLExecute(statement), SQL_SUCCESS);
    SQLLEN changed = 0;
    // The count is the sum over all three sets, not that of the last one.
    SQLRowCount(statement, &changed);
    EXPECT_EQ(changed, 3);
    // The number of sets stays on the statement; with 3 the queries below would run three times.
    SQLSetStmtAttr(statement, SQL_ATTR_PARAMSET_SIZE, reinterpret_cast<SQLPOINTER>(1), 0);
    EXPECT_EQ(statement.all("SELECT Name FROM Thing WHERE Thing_ID > 3"), "ant\nbee\ncow\n");
    // The binding has stayed too, and with one set the marker takes the first name.
    EXPECT_EQ(statement.all("SELECT ?"), "ant\n");
}

TEST_F(Driver, TellsWhenASetOfParametersFails) {
    makeThings();
    // The second name has 27 characters. It fits the parameter, declared with 30, but not the
    // column of 20, so it is the server that refuses it.
    char names[3][30] = {"ant", "much longer than the column", "cow"};
    SQLLEN lengths[3] = {SQL_NTS, SQL_NTS, SQL_NTS};
    const auto insert = [&] {
        SQLSetStmtAttr(statement, SQL_ATTR_PARAMSET_SIZE, reinterpret_cast<SQLPOINTER>(3), 0);
        SQLBindParameter(statement, 1, SQL_PARAM_INPUT, SQL_C_CHAR, SQL_VARCHAR, 30, 0, names, sizeof names[0], lengths);
        const SQLRETURN result = statement.run("INSERT Thing(Name) VALUES(?)");
        // Read before the next attribute is set, because a further ODBC call on a handle discards
        // its messages.
        EXPECT_THAT(statement.messages().front(), StartsWith("22001 8152"));
        SQLSetStmtAttr(statement, SQL_ATTR_PARAMSET_SIZE, reinterpret_cast<SQLPOINTER>(1), 0);
        return result;
    };
    EXPECT_EQ(insert(), SQL_ERROR); // and nothing is stored, as nobody could tell what
    EXPECT_EQ(statement.all("SELECT Name FROM Thing WHERE Thing_ID > 3"), "");
    SQLUSMALLINT status[3] = {};
    // With this array the program can tell which set has failed, so the other two are kept and the
    // result is only a warning.
    SQLSetStmtAttr(statement, SQL_ATTR_PARAM_STATUS_PTR, status, 0);
    EXPECT_EQ(insert(), SQL_SUCCESS_WITH_INFO);
    EXPECT_THAT(status, ElementsAre(SQL_PARAM_SUCCESS, SQL_PARAM_ERROR, SQL_PARAM_SUCCESS));
    // Takes the local array away from the driver, which would otherwise write to it when the next
    // text runs.
    SQLSetStmtAttr(statement, SQL_ATTR_PARAM_STATUS_PTR, nullptr, 0);
    EXPECT_EQ(statement.all("SELECT Name FROM Thing WHERE Thing_ID > 3"), "ant\ncow\n");
}

TEST_F(Driver, DescribesAPreparedTextBeforeItRuns) {
    makeThings();
    ASSERT_EQ(SQLPrepare(statement, OdbcConnection::text("SELECT Name, Price AS Cost, Since FROM Thing"), SQL_NTS), SQL_SUCCESS);
    SQLSMALLINT columns = 0, type = 0, digits = 0, nullable = 0;
    SQLULEN size = 0;
    SQLCHAR name[20];
    // Nothing has run yet, so the driver has to find out the columns from the prepared text.
    EXPECT_EQ(SQLNumResultCols(statement, &columns), SQL_SUCCESS);
    EXPECT_EQ(columns, 3);
    EXPECT_EQ(SQLDescribeCol(statement, 2, name, sizeof name, nullptr, &type, &size, &digits, &nullable), SQL_SUCCESS);
    EXPECT_STREQ(reinterpret_cast<char*>(name), "Cost");
    EXPECT_EQ(type, SQL_DECIMAL);
    EXPECT_EQ(size, 19u);
    EXPECT_EQ(digits, 4);
    char typeName[20] = "";
    // ODBC has no type for money and calls it a decimal of 19 digits, 4 of them after the point.
    // Only the type's name tells the difference.
    SQLColAttribute(statement, 2, SQL_DESC_TYPE_NAME, typeName, sizeof typeName, nullptr, nullptr);
    EXPECT_STREQ(typeName, "money");

    // What a parameter has to be, for programs that bind none without asking.
    statement.run("CREATE PROCEDURE Price @Name varchar(20), @Price money AS SELECT @Price");
    const auto markers = [&](const char* text) {
        std::string all;
        EXPECT_EQ(SQLPrepare(statement, OdbcConnection::text(text), SQL_NTS), SQL_SUCCESS);
        // Asks for parameter 1, 2 and so on until the driver refuses, so a wrong number of markers
        // changes the string as well. For a varchar(20) the entry is "12(20) ".
        for (SQLUSMALLINT i = 1; SQL_SUCCEEDED(SQLDescribeParam(statement, i, &type, &size, &digits, &nullable)); ++i)
            all += std::to_string(type) + "(" + std::to_string(size) + ") ";
        return all;
    };
    const auto known = [](SQLSMALLINT type, int size) { return std::to_string(type) + "(" + std::to_string(size) + ") "; };
    EXPECT_EQ(markers("SELECT Name FROM Thing WHERE Name = ? AND Price > ?"), known(SQL_VARCHAR, 20) + known(SQL_DECIMAL, 19));
    EXPECT_EQ(markers("UPDATE Thing SET Name = ? WHERE Thing_ID = ?"), known(SQL_VARCHAR, 20) + known(SQL_INTEGER, 10));
    EXPECT_EQ(markers("{call Price(?, ?)}"), known(SQL_VARCHAR, 20) + known(SQL_DECIMAL, 19));
    // The order is that of the markers, not that in which the procedure declares its parameters.
    EXPECT_EQ(markers("EXECUTE Price @Price = ?, @Name = ?"), known(SQL_DECIMAL, 19) + known(SQL_VARCHAR, 20));
    // Nothing here tells a type, so the longest ordinary varchar is the answer. For varchar(max)
    // below, the size 0 means without limit.
    EXPECT_EQ(markers("SELECT ?"), known(SQL_VARCHAR, 8000));
    EXPECT_EQ(markers("SELECT Nope FROM Thing WHERE Thing_ID = ?"), known(SQL_VARCHAR, 8000)); // its run names what is wrong
    EXPECT_EQ(markers("SELECT Name FROM Thing WHERE CAST(Name AS varchar(max)) = ?"), known(SQL_VARCHAR, 0));
}

TEST_F(Driver, ScrollsInAStaticCursor) {
    makeThings();
    OdbcStatement scroller(connection);
    // The kind of cursor has to be set before the text runs.
    SQLSetStmtAttr(scroller, SQL_ATTR_CURSOR_TYPE, reinterpret_cast<SQLPOINTER>(SQL_CURSOR_STATIC), 0);
    ASSERT_EQ(scroller.run("SELECT Thing_ID FROM Thing ORDER BY 1"), SQL_SUCCESS);
    struct Move {
        SQLSMALLINT orientation;
        SQLLEN offset;
        const char* value;
    };
    // The moves build on each other. Going back from row 1 leaves the cursor before the first row,
    // so NEXT gives 1; going on from row 3 leaves it behind the last, so PRIOR gives 3. A negative
    // ABSOLUTE counts from the end: -3 of three rows is the first.
    for (const auto& [orientation, offset, value] : std::vector<Move>{{SQL_FETCH_LAST, 0, "3"},
                                                                      {SQL_FETCH_PRIOR, 0, "2"},
                                                                      {SQL_FETCH_FIRST, 0, "1"},
                                                                      {SQL_FETCH_PRIOR, 0, nullptr},
                                                                      {SQL_FETCH_NEXT, 0, "1"},
                                                                      {SQL_FETCH_ABSOLUTE, 2, "2"},
                                                                      {SQL_FETCH_RELATIVE, 1, "3"},
                                                                      {SQL_FETCH_NEXT, 0, nullptr},
                                                                      {SQL_FETCH_PRIOR, 0, "3"},
                                                                      {SQL_FETCH_ABSOLUTE, -3, "1"}}) {
        const SQLRETURN code = SQLFetchScroll(scroller, orientation, offset);
        EXPECT_EQ(code == SQL_NO_DATA ? "none" : scroller.value(1), value ? value : "none") << orientation;
    }
}

// Programs read what they need of the whole answers.
TEST_F(Driver, KnowsTheCatalogue) {
    // Sent one by one, since a view, procedure or function must be the first statement of its
    // batch. The type comes before the procedure that uses it, and Thing before Part, which refers
    // to it.
    for (const char* text :
         {"CREATE TYPE QORD_YESNO FROM tinyint",
          "CREATE TABLE Thing(Thing_ID int IDENTITY NOT NULL PRIMARY KEY, Name varchar(20) NOT NULL, Price money NULL, Since datetime "
          "NULL, Weight float NULL, Share decimal(9, 4), Active bit NOT NULL DEFAULT 1, Picture image NULL, Notes text NULL, Changed "
          "timestamp)",
          "CREATE TABLE Part(Thing_ID int NOT NULL REFERENCES Thing(Thing_ID) ON DELETE CASCADE, Part_No smallint NOT NULL, Code "
          "char(3) NULL DEFAULT 'ABC', CONSTRAINT PK_Part PRIMARY KEY(Thing_ID, Part_No))",
          "CREATE INDEX Codes ON Part(Code)", "CREATE UNIQUE INDEX Names ON Thing(Name, Since)",
          "CREATE VIEW Names AS SELECT Name, Weight FROM Thing",
          "CREATE PROCEDURE Use_Thing @Thing_ID int, @Used QORD_YESNO, @At datetime, @Picture image, @Name varchar(20) OUTPUT AS SELECT 1",
          "CREATE FUNCTION Half(@Of decimal(9, 2)) RETURNS money AS BEGIN RETURN @Of / 2 END"})
        ASSERT_NE(statement.run(text), SQL_ERROR) << statement.messages().front();
    std::string all;
    // The catalogue call has already run when this starts, as it is an argument. Its columns are
    // written with names and types, then its rows; closing the cursor frees the statement for the
    // next call.
    const auto show = [&](const char* what, SQLRETURN code) {
        ASSERT_EQ(code, SQL_SUCCESS) << what << (statement.messages().empty() ? "" : statement.messages().front());
        all += std::string("=== ") + what + '\n';
        SQLSMALLINT columns = 0, type = 0;
        SQLNumResultCols(statement, &columns);
        for (SQLSMALLINT i = 1; i <= columns; ++i) {
            SQLCHAR name[40];
            SQLDescribeCol(statement, static_cast<SQLUSMALLINT>(i), name, sizeof name, nullptr, &type, nullptr, nullptr, nullptr);
            all += (i > 1 ? "|" : "") + std::string(reinterpret_cast<char*>(name)) + ' ' + std::to_string(type);
        }
        all += '\n' + statement.rest();
        SQLFreeStmt(statement, SQL_CLOSE);
    };
    // ODBC declares these texts as changeable though it only reads them, hence the cast.
    const auto name = [](const char* text) { return reinterpret_cast<SQLCHAR*>(const_cast<char*>(text)); };
    SQLHSTMT const s = statement;
    constexpr SQLSMALLINT end = SQL_NTS;
    show("all tables", SQLTables(s, nullptr, 0, nullptr, 0, name("%"), end, nullptr, 0));
    show("views", SQLTables(s, nullptr, 0, nullptr, 0, nullptr, 0, name("'VIEW'"), end));
    // A null pointer means no restriction, but an empty text is a value of its own. With "%" in
    // one place and "" in the others, SQLTables lists the kinds, databases or owners instead of
    // tables.
    show("kinds of tables", SQLTables(s, name(""), end, name(""), end, name(""), end, name("%"), end));
    show("databases", SQLTables(s, name("%"), end, name(""), end, name(""), end, nullptr, 0));
    show("owners", SQLTables(s, name(""), end, name("%"), end, name(""), end, nullptr, 0));
    show("columns of all", SQLColumns(s, nullptr, 0, nullptr, 0, name("%"), end, nullptr, 0));
    // The backslash makes the underscore a plain character; by itself it would match any one
    // character.
    show("one column", SQLColumns(s, nullptr, 0, nullptr, 0, name("part"), end, name("Part\\_%"), end));
    show("primary key", SQLPrimaryKeys(s, nullptr, 0, nullptr, 0, name("Part"), end));
    // Given the table with the key, the call lists those that refer to it; given the other table,
    // as in the next line, it lists what that one refers to.
    show("who refers to it", SQLForeignKeys(s, nullptr, 0, nullptr, 0, name("Thing"), end, nullptr, 0, nullptr, 0, nullptr, 0));
    show("what it refers to", SQLForeignKeys(s, nullptr, 0, nullptr, 0, nullptr, 0, nullptr, 0, nullptr, 0, name("Part"), end));
    show("indexes", SQLStatistics(s, nullptr, 0, nullptr, 0, name("Part"), end, SQL_INDEX_ALL, SQL_QUICK));
    show("unique indexes", SQLStatistics(s, nullptr, 0, nullptr, 0, name("Thing"), end, SQL_INDEX_UNIQUE, SQL_QUICK));
    show("best key", SQLSpecialColumns(s, SQL_BEST_ROWID, nullptr, 0, nullptr, 0, name("Thing"), end, SQL_SCOPE_SESSION, SQL_NULLABLE));
    show("version", SQLSpecialColumns(s, SQL_ROWVER, nullptr, 0, nullptr, 0, name("Thing"), end, SQL_SCOPE_SESSION, SQL_NULLABLE));
    show("procedures", SQLProcedures(s, nullptr, 0, nullptr, 0, name("%"), end));
    show("their parameters", SQLProcedureColumns(s, nullptr, 0, nullptr, 0, name("%"), end, nullptr, 0));
    show("types", SQLGetTypeInfo(s, SQL_ALL_TYPES));
    show("types of moments", SQLGetTypeInfo(s, SQL_TYPE_TIMESTAMP));
    all += "=== columns of an answer\n";
    // Thing has no rows in this test; the description of the columns doesn't need any.
    statement.run(
        "SELECT *, CAST(1 AS bigint) Big, CAST(1 AS real) Real, CAST(1 AS tinyint) Tiny, CAST(1 AS smallmoney) Small, CAST('1/1/2024' "
        "AS smalldatetime) Minute, CAST('1/1/2024' AS date) Day, CAST('1:00' AS time) Time, CAST('' AS nvarchar(9)) Wide, "
        "CAST('' AS nchar(9)) Fixed, CAST(0x00 AS varbinary(9)) Bytes, NEWID() Unique_ID FROM Thing");
    SQLSMALLINT count = 0;
    SQLNumResultCols(statement, &count);
    for (SQLUSMALLINT i = 1; i <= count; ++i) {
        char text[40] = "";
        SQLColAttribute(statement, i, SQL_DESC_NAME, text, sizeof text, nullptr, nullptr);
        all += text;
        SQLColAttribute(statement, i, SQL_DESC_TYPE_NAME, text, sizeof text, nullptr, nullptr);
        all += std::string("|") + text;
        for (const SQLUSMALLINT fact :
             {SQL_DESC_CONCISE_TYPE, SQL_DESC_LENGTH, SQL_DESC_DISPLAY_SIZE, SQL_DESC_OCTET_LENGTH, SQL_DESC_PRECISION, SQL_DESC_SCALE,
              SQL_DESC_NULLABLE, SQL_DESC_UNSIGNED, SQL_DESC_AUTO_UNIQUE_VALUE}) {
            SQLLEN number = 0;
            // Facts that are numbers come through the last pointer, those that are text through
            // the buffer, as above.
            SQLColAttribute(statement, i, fact, nullptr, 0, nullptr, &number);
            all += '|' + std::to_string(number);
        }
        all += '\n';
    }
    // The stored text has to hold for a database of any name. The search starts from the front
    // each time and ends when no name is left.
    for (std::size_t at; (at = all.find(database.source())) != all.npos;) all.replace(at, database.source().size(), "Here");
    EXPECT_EQ(all, testFileContent("driver/catalogue.txt").toStdString());
}

TEST_F(Driver, EndsALongTextWhenAskedOrWhenItsTimeIsOver) {
    makeThings();
    // The DELETE is the sign for the other thread that the text is running. @i goes from 1 to 1000
    // and round again, so the loop neither ends nor overflows.
    const std::string forever = "SET NOCOUNT ON DELETE Thing DECLARE @i int SET @i = 0 WHILE @i >= 0 SET @i = @i % 1000 + 1";
    std::thread other([&] {
        OdbcConnection second(database.trustedText());
        OdbcStatement reader(second);
        while (reader.all("SELECT COUNT(*) FROM Thing") != "0\n") std::this_thread::yield();
        // Cancels only after the table is seen empty, as an earlier call could come before the
        // text runs. SQLCancel may be called from another thread while the statement is busy.
        SQLCancel(statement);
    });
    EXPECT_THAT(statement.all(forever), StartsWith("HY008"));
    // The thread uses the statement, so it has to be done before the statement gets its next text.
    other.join();
    SQLSetStmtAttr(statement, SQL_ATTR_QUERY_TIMEOUT, reinterpret_cast<SQLPOINTER>(1), 0);
    EXPECT_THAT(statement.all(forever), StartsWith("HYT00"));
    // These loops keep sending messages, errors or counts, so the time has to be watched while
    // answers arrive, too. The state comes after that output, hence HasSubstr instead of
    // StartsWith.
    for (const char* loop : {"WHILE 1 = 1 PRINT 'on and on'", "WHILE 1 = 1 SELECT 1 / 0", "WHILE 1 = 1 UPDATE #Nothing SET a = 1",
                             "WHILE 1 = 1 RAISERROR('no', 16, 1)"})
        EXPECT_THAT(statement.all(std::string("CREATE TABLE #Nothing(a int) ") + loop), HasSubstr("HYT00")) << loop;
    // The connection and the statement are still usable after being stopped.
    EXPECT_EQ(statement.all("SELECT 1"), "1\n");
}

TEST_F(Driver, KeepsATransactionUntilItEnds) {
    makeThings();
    OdbcConnection other(database.trustedText());
    OdbcStatement reader(other);
    // From here on the first statement opens a transaction, which lasts until SQLEndTran.
    SQLSetConnectAttr(connection, SQL_ATTR_AUTOCOMMIT, reinterpret_cast<SQLPOINTER>(SQL_AUTOCOMMIT_OFF), 0);
    statement.run("DELETE Thing");
    // The other connection neither waits for the open DELETE nor sees it: it gets the 3 rows last
    // committed.
    EXPECT_EQ(reader.all("SELECT COUNT(*) FROM Thing"), "3\n");
    EXPECT_EQ(SQLEndTran(SQL_HANDLE_DBC, connection, SQL_ROLLBACK), SQL_SUCCESS);
    EXPECT_EQ(statement.all("SELECT COUNT(*) FROM Thing"), "3\n");
    // Also what a trigger follows, and what a procedure has committed for itself.
    reader.run("CREATE TRIGGER Follows ON Thing FOR UPDATE AS SELECT 1 WHERE 1 = 2");
    reader.run("CREATE PROCEDURE Empties AS BEGIN TRAN DELETE Thing COMMIT");
    statement.run("UPDATE Thing SET Name = 'x'");
    EXPECT_EQ(reader.all("SELECT COUNT(*) FROM Thing WHERE Name = 'x'"), "0\n");
    SQLEndTran(SQL_HANDLE_DBC, connection, SQL_ROLLBACK);
    // The procedure's COMMIT closes only its own BEGIN TRAN within the transaction already open.
    // So the reader still finds 3 rows, and the rollback brings them back here.
    EXPECT_EQ(statement.all("EXEC Empties"), "(3)\n");
    EXPECT_EQ(reader.all("SELECT COUNT(*) FROM Thing"), "3\n");
    SQLEndTran(SQL_HANDLE_DBC, connection, SQL_ROLLBACK);
    statement.run("DELETE Thing WHERE Thing_ID = 1");
    // Only this commit makes a change visible to the reader: one of three rows is gone.
    EXPECT_EQ(SQLEndTran(SQL_HANDLE_DBC, connection, SQL_COMMIT), SQL_SUCCESS);
    EXPECT_EQ(reader.all("SELECT COUNT(*) FROM Thing"), "2\n");
}

} // namespace
