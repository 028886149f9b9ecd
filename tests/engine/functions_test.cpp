/*
 * Checks the T-SQL functions that the engine adds to SQLite, by calling them straight from SQLite
 * expressions with no server around them. For each test the fixture opens a database in memory and
 * registers the functions together with the facts of a session. Tables of expressions and expected
 * texts then go through one helper, which turns a value, a NULL or an error into a string. Many
 * cases join several results with ||, so one expected text holds them all. The last test needs no
 * database: it calls the functions that show numbers and dates directly.
 */
#include "engine/functions/functions.h"
#include "engine/functions/session_facts.h"
#include "engine/values/conversions.h"
#include "engine/values/text_order.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <string>
#include <vector>

namespace {

using namespace engine;

// Every test gets its own connection and facts. The functions see later changes to facts, as the
// test with ansiWarnings shows, so facts has to live as long as the connection; TearDown closes
// that before the members go.
class Functions : public testing::Test {
protected:
    void SetUp() override {
        // If this fails, the test body is skipped but TearDown still runs; sqlite3_close takes a
        // null handle without harm.
        ASSERT_EQ(sqlite3_open(":memory:", &database), SQLITE_OK);
        facts.login = "demo";
        facts.database = "Calvane";
        registerFunctions(database, facts);
    }
    void TearDown() override { sqlite3_close(database); }

    // The value as a text; "NULL"; or "error 245" and its text.
    std::string answer(const std::string& expression) {
        sqlite3_stmt* statement = nullptr;
        std::string result;
        // A text that SQLite can't compile gives its plain message, without "error" and a number.
        // There is no statement to finalize then.
        if (sqlite3_prepare_v2(database, ("SELECT " + expression).c_str(), -1, &statement, nullptr) != SQLITE_OK)
            return sqlite3_errmsg(database);
        if (sqlite3_step(statement) == SQLITE_ROW) {
            // SQLite owns this text and frees it with the statement, so it is copied into result
            // before sqlite3_finalize. An SQL NULL and the text 'NULL' look the same to a case.
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
            result = text ? text : "NULL";
        } else if (const auto message = functionError(sqlite3_errmsg(database)))
            result = "error " + std::to_string(message->number) + ": " + message->text;
        else
            result = sqlite3_errmsg(database);
        // An open statement would keep sqlite3_close from closing the database.
        sqlite3_finalize(statement);
        return result;
    }

    struct Case {
        const char* expression;
        const char* expected;
    };
    void check(const std::vector<Case>& cases) {
        // EXPECT lets the remaining cases run after a failure, and the expression tells which one
        // it was.
        for (const auto& [expression, expected] : cases) EXPECT_EQ(answer(expression), expected) << expression;
    }

    sqlite3* database = nullptr;
    SessionFacts facts;
};

// The target type comes first, then the type of the source, the value and perhaps a style. Losing
// digits depends on the source: the float -1.9 is cut to -1, while the money 1.5 is rounded to 2.
// Too long a text is cut by convert but refused by store with error 8152, unless only blanks are
// lost. A number that does not fit its varchar becomes "*".
TEST_F(Functions, ConvertBetweenTypes) {
    // Decimals are limited by what a double can hold. Near 123456789012345.67 its steps are 1/64,
    // fine enough for two places; near 12345678901234.567 they are 1/512, too coarse for three,
    // and that value is refused. Binary values have the high byte first, so 258 is 00000102. A
    // uniqueidentifier has the bytes of its first three groups turned round: 6F9619FF becomes
    // FF19966F, and the last two groups stay as they are.
    check({
        {"convert('varchar(10)', 'money', 1234.5)", "1234.50"},
        {"convert('varchar(13)', 'money', -1234567.891, 1)", "-1,234,567.89"},
        {"convert('varchar(20)', 'money', 1234567.8911, 2)", "1234567.8911"},
        {"convert('varchar', 'decimal(9,3)', 1.5)", "1.500"},
        {"convert('varchar(20)', 'float', 1234567.0)", "1.23457e+006"},
        {"convert('varchar(2)', 'int', 123)", "*"},
        {"convert('varchar(2)', 'varchar', 'abc')", "ab"},
        {"'[' || convert('char(5)', 'varchar', 'abc') || ']'", "[abc  ]"},
        {"store('varchar(3)', 'varchar', 'abc   ')", "abc"},
        {"store('varchar(3)', 'varchar', 'abcd')", "error 8152: String or binary data would be truncated."},
        {"convert('int', 'varchar', ' 42 ')", "42"},
        {"convert('int', 'varchar', '')", "0"},
        {"convert('int', 'varchar', 'x1')", "error 245: Conversion failed when converting the varchar value 'x1' to data type int."},
        {"convert('int', 'varchar', '1.5')", "error 245: Conversion failed when converting the varchar value '1.5' to data type int."},
        {"convert('int', 'varchar', '3000000000')",
         "error 248: The conversion of the varchar value '3000000000' overflowed an int column."},
        {"convert('tinyint', 'int', 300)", "error 220: Arithmetic overflow error for data type tinyint, value = 300."},
        {"convert('int', 'float', -1.9)", "-1"},
        {"convert('int', 'money', 1.5)", "2"},
        {"convert('money', 'varchar', '$1,234.56789')", "1234.5679"},
        {"convert('money', 'varchar', '-$5')", "-5.0"},
        {"convert('money', 'varchar', 'five')", "error 235: Cannot convert a char value to money. The char value has incorrect syntax."},
        {"convert('decimal(5,2)', 'varchar', '1.005')", "1.01"},
        {"convert('decimal(5,2)', 'int', 1000)", "error 8115: Arithmetic overflow error converting expression to data type numeric."},
        {"convert('decimal(20,2)', 'varchar', '12345678901234567.89')",
         "error 50000: The embedded server keeps no decimal numbers of more than 15 digits before the point: they "
         "would "
         "lose their last ones."},
        {"round(99999999999.9998, 4)", "99999999999.9998"},
        {"convert('varchar(40)', 'decimal(38,20)', convert('decimal(38,20)', 'varchar', '3.14'))", "3.14000000000000000000"},
        {"convert('varchar(40)', 'decimal(17,2)', convert('decimal(17,2)', 'varchar', '123456789012345.67'))", "123456789012345.67"},
        {"convert('decimal(17,3)', 'varchar', '12345678901234.567')",
         "error 50000: The embedded server keeps 15 digits of a decimal number; 12345678901234.567 has more."},
        {"convert('decimal(5,2)', 'varchar', '')", "error 8114: Error converting data type varchar to numeric."},
        {"convert('bit', 'int', -7)", "1"},
        {"convert('bit', 'varchar', 'FALSE')", "0"},
        {"hex(convert('binary(4)', 'int', 258))", "00000102"},
        {"convert('int', 'varbinary(4)', x'FFFFFFFF')", "-1"},
        {"convert('varchar(10)', 'varbinary(4)', x'00AB', 1)", "0x00AB"},
        {"convert('uniqueidentifier', 'varchar', '{6f9619ff-8b86-d011-b42d-00c04fc964ff}')", "6F9619FF-8B86-D011-B42D-00C04FC964FF"},
        {"hex(convert('binary(16)', 'uniqueidentifier', '6F9619FF-8B86-D011-B42D-00C04FC964FF'))", "FF19966F868B11D0B42D00C04FC964FF"},
        {"convert('int', 'int', NULL)", "NULL"},
    });
}

// Error 242 is for a date that can be read but does not exist or is out of range, such as month 31
// or the year 1752, as datetime begins with 1753. Error 241 is for a text that is no date at all,
// and "1/2" without a year counts as that.
TEST_F(Functions, ReadDatesMonthFirst) {
    struct Date {
        const char* text;
        const char* stored;
    };
    // Two-digit years up to 49 belong to 2000 and those from 50 to 1900. A time alone, or an empty
    // text, falls on 1900-01-01. Fractions are rounded to 1/300 of a second: .129 is 38.7 of
    // these, so 39, which is written .130.
    for (const auto& [text, stored] : std::vector<Date>{
             {"01/31/2024", "2024-01-31 00:00:00.000"},
             {"1/2/49", "2049-01-02 00:00:00.000"},
             {"1-2-50", "1950-01-02 00:00:00.000"},
             {"2024-02-29", "2024-02-29 00:00:00.000"},
             {"20240229 13:05", "2024-02-29 13:05:00.000"},
             {"2024-02-29T13:05:07.129", "2024-02-29 13:05:07.130"},
             {"01/31/2024 12:30 AM", "2024-01-31 00:30:00.000"},
             {"1/31/2024 2:05:06PM", "2024-01-31 14:05:06.000"},
             {"Jan 31 2024  2:05PM", "2024-01-31 14:05:00.000"},
             {"January 31, 2024", "2024-01-31 00:00:00.000"},
             {"31-Jan-24", "2024-01-31 00:00:00.000"},
             {"14:35", "1900-01-01 14:35:00.000"},
             {"", "1900-01-01 00:00:00.000"},
             {"12/31/9999 23:59:59.997", "9999-12-31 23:59:59.997"},
             {"02/30/2024", "error 242: The conversion of a varchar data type to a datetime data type resulted in an "
                            "out-of-range value."},
             {"31/01/2024", "error 242: The conversion of a varchar data type to a datetime data type resulted in an "
                            "out-of-range value."},
             {"12/31/1752", "error 242: The conversion of a varchar data type to a datetime data type resulted in an "
                            "out-of-range value."},
             {"soon", "error 241: Conversion failed when converting date and/or time from character string."},
             {"1/2", "error 241: Conversion failed when converting date and/or time from character string."},
         })
        EXPECT_EQ(answer("convert('datetime', 'varchar', '" + std::string(text) + "')"), stored) << text;
    // Style 103 puts the day first, so the text refused above is now good. smalldatetime rounds to
    // the minute, 10:29:30 to 10:30, and a date keeps a time of midnight in its stored form. An
    // empty text converts to a date, yet isdate gives 0 for it.
    check({
        {"convert('datetime', 'varchar', '31/01/2024', 103)", "2024-01-31 00:00:00.000"},
        {"convert('smalldatetime', 'varchar', '1/31/2024 10:29:30')", "2024-01-31 10:30:00.000"},
        {"convert('date', 'datetime', '2024-01-31 10:29:30.000')", "2024-01-31 00:00:00.000"},
        {"convert('datetime', 'int', 1)", "1900-01-02 00:00:00.000"},
        {"isdate('2/30/2024') || isdate('2/28/2024') || isdate('')", "010"},
    });
}

TEST_F(Functions, WriteDatesInStyles) {
    struct Style {
        int number;
        const char* text;
    };
    // One moment goes through all styles; its single-digit day and its hour after noon show the
    // padding and the clock. Styles 0 and 109 fill up with blanks and use AM and PM, the others
    // with zeros and 24 hours. Style 109 has a colon before the milliseconds, 121 and 126 a point.
    // The longest result has 26 characters, so varchar(30) cuts none.
    for (const auto& [number, text] : std::vector<Style>{{0, "Mar  5 2024  4:07PM"},
                                                         {1, "03/05/24"},
                                                         {101, "03/05/2024"},
                                                         {103, "05/03/2024"},
                                                         {107, "Mar 05, 2024"},
                                                         {108, "16:07:09"},
                                                         {109, "Mar  5 2024  4:07:09:123PM"},
                                                         {112, "20240305"},
                                                         {120, "2024-03-05 16:07:09"},
                                                         {121, "2024-03-05 16:07:09.123"},
                                                         {126, "2024-03-05T16:07:09.123"}})
        EXPECT_EQ(answer("convert('varchar(30)', 'datetime', '2024-03-05 16:07:09.123', " + std::to_string(number) + ")"), text);
    // The ten characters of style 101 just fill a varchar(10).
    EXPECT_EQ(answer("convert('varchar(10)', 'datetime', '2024-03-05 16:07:09.123', 101)"), "03/05/2024");
}

// datediff counts the borders crossed, not the time gone by: two minutes around midnight are one
// day, and December 31 to January 1 is one year.
TEST_F(Functions, CountWithDates) {
    // dateadd falls back to the last day of a shorter month, so January 31 plus a month is
    // February 29 in 2024. Weeks begin on Sunday and week 1 holds January 1, which puts Sunday,
    // January 7, 2024 in week 2; the ISO week has its own rule. The two getdate calls may fall on
    // either side of a second, hence less than 2 and not 0.
    check({
        {"dateadd('month', 1, '01/31/2024')", "2024-02-29 00:00:00.000"},
        {"dateadd('yy', -1, '2024-02-29 10:00:00.000')", "2023-02-28 10:00:00.000"},
        {"dateadd('mi', -1, '01/01/2024')", "2023-12-31 23:59:00.000"},
        {"dateadd('year', 9000, '01/01/2024')", "error 517: Adding a value to a 'datetime' column caused an overflow."},
        {"datediff('day', '2024-01-01 23:59:00.000', '2024-01-02 00:01:00.000')", "1"},
        {"datediff('year', '12/31/2023', '01/01/2024')", "1"},
        {"datediff('week', '2024-03-02', '2024-03-03')", "1"}, // Saturday to Sunday
        {"datepart('dw', '2024-03-03')", "1"},
        {"datepart('week', '2024-01-07')", "2"},
        {"datepart('iso_week', '2021-01-03')", "53"},
        {"datename('month', '2024-03-03') || ' ' || datename('weekday', '2024-03-03')", "March Sunday"},
        {"month('02/03/2024') || day('02/03/2024') || year('02/03/2024')", "232024"},
        {"abs(datediff('second', getdate(), getdate())) < 2", "1"},
    });
}

// Lengths and positions count characters, not bytes, so "né " has length 2: the accent adds
// nothing and the trailing blank is left out. "left" and "right" are quoted because they are also
// SQL keywords for joins.
TEST_F(Functions, WorkOnTexts) {
    // substring from 0 for 3 covers the places 0, 1 and 2, and as there is no place 0 it gives
    // "ab". "4110" is 4, 11 and 0: the second search starts at 5 and finds the later "lo". stuff
    // gives NULL when it starts past the end, but with NULL as the new text it just removes. str
    // fills up to its width, 10 if none is given, and writes stars if the number is too long.
    check({
        {"len('ab  ') || len('') || len('né ')", "202"},
        {"\"left\"('héllo', 2) || \"right\"('héllo', 9)", "héhéllo"},
        {"substring('abcdef', 0, 3) || '|' || substring('abcdef', 5, 9)", "ab|ef"},
        {"charindex('LO', 'Hello, hello') || charindex('lo', 'Hello, hello', 5) || charindex('x', 'abc')", "4110"},
        {"patindex('%[0-9]%', 'ab7c') || patindex('%x%', 'abc') || patindex('ab%', 'abc')", "301"},
        {"replace('aXbxc', 'x', '--')", "a--b--c"},
        {"stuff('abcdef', 2, 3, 'XY')", "aXYef"},
        {"stuff('abc', 9, 1, 'X') || 'x'", "NULL"},
        {"stuff('abcdef', 2, 3, NULL)", "aef"},
        {"str(12.345, 8, 2) || str(7) || str(12345, 3)", "   12.35         7***"},
        {"soundex('Robert') || soundex('Rupert') || soundex('Tymczak') || difference('Smith', 'Smythe')", "R163R163T5224"},
        {"concat('a', NULL, 1)", "a1"},
        {"upper('straßé') || lower('ÀB')", "STRAßÉàb"},
        {"rtrim(ltrim('  a b ')) || '|' || replicate('ab', 2) || reverse('abc') || space(1) || '|'", "a b|ababcba |"},
        {"\"left\"('a', -1)", "error 537: Invalid length parameter passed to the left function."},
        {"quotename('a]b') || char(65) || ascii('a')", "[a]]b]A97"},
    });
}

// round takes halves away from zero, -2.5 to -3.0, and cuts when its third argument is 1. divide
// stays whole for two whole numbers, 7 by 2 being 3, and modulo has the sign of the first number.
TEST_F(Functions, Calculate) {
    // The long text of the fifth case is 2.0, -2.0, -1, 1024 and 9.0 in a row.
    check({
        {"round(1.005, 2) || '|' || round(-2.5, 0) || '|' || round(1250, -2) || '|' || round(9.99, 1, 1)", "1.01|-3.0|1300|9.9"},
        {"divide(7, 2) || '|' || divide(7.0, 2) || '|' || modulo(-7, 2)", "3|3.5|-1"},
        {"divide(1, 0)", "error 8134: Divide by zero error encountered."},
        {"ceiling(1.2) || floor(-1.2) || sign(-3) || power(2, 10) || square(3)", "2.0-2.0-110249.0"},
        {"isnumeric('$ 1,000') || isnumeric('1e5') || isnumeric('abc') || isnumeric('1 2') || isnumeric('') || isnumeric(NULL)", "110000"},
        {"sqrt(-1)", "error 3623: An invalid floating point operation occurred."},
    });
    // Changed after the functions were registered: divide has to look at the setting when it is
    // called, and then gives NULL instead of error 8134.
    facts.ansiWarnings = false;
    EXPECT_EQ(answer("divide(1, 0)"), "NULL");
}

// pwdencrypt gives another result each time, so only pwdcompare can tell whether a password fits,
// and it minds upper and lower case. newid must give a new value for each call even within one
// expression. The hash of 'abc' is fixed by its standard and can be compared whole.
TEST_F(Functions, KnowTheSession) {
    check({
        {"system_user() || ' ' || db_name() || ' ' || db_name(1) || db_id('CALVANE')", "demo Calvane master5"},
        {"pwdcompare('secret', pwdencrypt('secret')) || pwdcompare('Secret', pwdencrypt('secret'))", "10"},
        {"pwdencrypt('a') = pwdencrypt('a')", "0"},
        {"hex(hashbytes('sha2_256', 'abc'))", "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD"},
        {"newid() = newid()", "0"},
        {"len(newid())", "36"},
    });
}

// Equality ignores case and trailing blanks, but not leading blanks or accents. For the order, "é"
// still stands with "e", so 'élan' comes before 'Fox'.
TEST_F(Functions, CompareWithoutCaseAndTrailingBlanks) {
    // LIKE needs no COLLATE to ignore case. Trailing blanks are forgiven in the value but count in
    // the pattern, so 'abc' is not LIKE 'abc '. A bracket that is not closed matches nothing here,
    // and "_" takes one character even if that has two bytes.
    check({
        {"'Smith  ' = 'SMITH' COLLATE SQLSERVER", "1"},
        {"' a' = 'a' COLLATE SQLSERVER", "0"},
        {"'É' = 'é' COLLATE SQLSERVER", "1"},
        {"'e' = 'é' COLLATE SQLSERVER", "0"},
        {"'élan' < 'Fox' COLLATE SQLSERVER", "1"},
        {"'a' < 'a.' COLLATE SQLSERVER", "1"},
        {"'Smith' LIKE 'sm%'", "1"},
        {"'12-A' LIKE '[0-9][0-9]-%'", "1"},
        {"'1x-A' LIKE '[0-9][^0-9]-_'", "1"},
        {"'50%' LIKE '50!%' ESCAPE '!'", "1"},
        {"'505' LIKE '50!%' ESCAPE '!'", "0"},
        {"'a_b' LIKE 'a[_]b' AND NOT 'axb' LIKE 'a[_]b'", "1"},
        {"'abc   ' LIKE 'abc'", "1"},
        {"'abc' LIKE 'abc '", "0"},
        {"'aXbXc' LIKE '%x%c'", "1"},
        {"'abc' LIKE '[a-'", "0"},
        {"'né' LIKE 'N_'", "1"},
    });
}

TEST(ShownText, IsThatOfTheServersDriver) {
    // One buffer serves all cases, so each result is compared before the next call.
    char buffer[64];
    struct Case {
        DataType type;
        double value;
        const char* text;
    };
    // Money is shown with four places here, where convert to varchar gives two. A negative value
    // that rounds to zero loses its sign. A decimal follows its scale, the last number in its
    // type: with 2, -1234.567 becomes -1234.57. A float keeps at least one place, so 40 is "40.0",
    // and 1e20 is shown with an exponent while 1e10 is not.
    for (const auto& [type, value, text] : std::vector<Case>{{{Type::Money}, 12.5, "12.5000"},
                                                             {{Type::Money}, -0.00001, "0.0000"},
                                                             {{Type::Money}, 922337203685477.0, "922337203685477.0000"},
                                                             {{Type::Decimal, 0, 9, 2}, -1234.567, "-1234.57"},
                                                             {{Type::Decimal, 0, 38, 0}, 1e20, "100000000000000000000"},
                                                             {{Type::Float}, 0.1, "0.1"},
                                                             {{Type::Float}, 40, "40.0"},
                                                             {{Type::Float}, 1e10, "10000000000.0"},
                                                             {{Type::Float}, 1e20, "1e+20"},
                                                             {{Type::Real}, 0.1, "0.1"}})
        EXPECT_EQ(showNumber(value, type, buffer), text);
    // A date is stored with a time of midnight, which must not be shown.
    EXPECT_EQ(showDate("2024-01-31 00:00:00.000", {Type::Date}), "2024-01-31");
}

} // namespace
