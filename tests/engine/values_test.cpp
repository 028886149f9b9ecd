/*
 * Runs short SQL scripts through check, which takes a setup script and a list of pairs, each a
 * statement and its expected answer as text. In an answer | parts the columns, a semicolon the
 * rows and a slash the result sets. A failure shows as error and its number, after any result sets
 * that came before it. Three tests fill a table T of their own, and the one on conversions passes
 * an empty setup.
 */
#include "server.h"

// Groups, dates, texts and conversions as statements see them, each with the answer that SQL Server gives.

TEST(Values, Groups) {
    // The four rows are chosen for their NULLs: COUNT(V) and the sums skip them, so AVG(V) is 35 /
    // 3, cut to 11.6666, while AVG(K) is 10 / 4 in whole numbers, so 2. A NULL V is not above 8,
    // so the CASE counts it under 'little'. With no row left, an aggregate without GROUP BY still
    // gives one row, but with GROUP BY it gives none. In the DISTINCT query 'A ' keeps its own row
    // and its blank, because its N differs from that of 'a'.
    check("CREATE TABLE T (K int, G varchar(5), V money, N varchar(5)) INSERT T VALUES (1, 'a', 10, 'x'), (2, 'A ', "
          "20, NULL), "
          "(3, 'b', 5, 'y'), (4, NULL, NULL, 'x')",
          {
              {"SELECT G, COUNT(*), COUNT(V), SUM(V), MIN(K) FROM T GROUP BY G ORDER BY MIN(K)",
               "a|2|2|30.0000|1; b|1|1|5.0000|3; NULL|1|0|NULL|4"}, // case and blanks at the end don't count
              {"SELECT COUNT(DISTINCT G), COUNT(DISTINCT N), COUNT(G) FROM T", "2|2|3"},
              {"SELECT AVG(K), AVG(K * 1.0), AVG(V), SUM(K) / 4 FROM T", "2|2.500000|11.6666|2"},
              {"SELECT K % 2, MAX(N) FROM T GROUP BY K % 2 HAVING COUNT(*) > 1 ORDER BY 1", "0|x; 1|y"},
              {"SELECT SUM(V), COUNT(*), MAX(K) FROM T WHERE K > 9", "NULL|0|NULL"},
              {"SELECT G FROM T WHERE K > 9 GROUP BY G", ""},
              {"SELECT COUNT(*) FROM T HAVING COUNT(*) > 9", ""},
              {"SELECT CASE WHEN V > 8 THEN 'much' ELSE 'little' END, COUNT(*) FROM T GROUP BY CASE WHEN V > 8 THEN "
               "'much' "
               "ELSE 'little' END ORDER BY 2, 1",
               "little|2; much|2"},
              {"SELECT G + 'x', COUNT(*) FROM T WHERE G IS NOT NULL GROUP BY G", "ax|2; bx|1"},
              {"SELECT K, COUNT(*) FROM T GROUP BY G", "error 8120"},
              {"SELECT G FROM T GROUP BY G ORDER BY K", "error 8120"},
              {"SELECT SUM(COUNT(*)) FROM T GROUP BY G", "error 130"},
              {"SELECT SUM(N) FROM T", "error 8117"},
              {"SELECT (SELECT SUM(V) FROM T I WHERE I.K <= O.K) FROM T O", "10.0000; 30.0000; 35.0000; 35.0000"},
              {"SELECT DISTINCT G, N FROM T ORDER BY N, G", "A |NULL; NULL|x; a|x; b|y"},
          });
}

// One moment is stored in three types to show their precision: datetime works in steps of 1/300
// second, so .998 becomes .997, smalldatetime rounds 13:45:30 up to 13:46, and date drops the
// time. The 29th of February was a Thursday, which is weekday 5 when weeks start on Sunday and 4
// after SET DATEFIRST 1; that script sets 7 again at its end, so later ones don't depend on it.
TEST(Values, Dates) {
    // DATEDIFF counts the borders crossed, not the time passed, so 2/28 23:59 to the next
    // afternoon is 1 day. DATEADD falls back to the last day a month has: a year after 2/29/2024
    // is 2/28/2025. Adding 0.0001 of a day is 8.64 seconds, which takes D from 13:45:59.997 to
    // 13:46:08.637 but is rounded away in S. The count in milliseconds needs DATEDIFF_BIG, as
    // 45349 days times 86400000 is far beyond an int.
    check("CREATE TABLE T (D datetime, S smalldatetime, A date) INSERT T VALUES ('2/29/2024 13:45:59.998', '2/29/2024 "
          "13:45:30', '2/29/2024 13:45')",
          {
              {"SELECT * FROM T", "2024-02-29 13:45:59.997|2024-02-29 13:46:00|2024-02-29"},
              {"SELECT {fn CONVERT(D, SQL_VARCHAR)}, {fn IFNULL(NULL, A)} FROM T WHERE 'a%' LIKE 'a!%' {escape '!'}",
               "Feb 29 2024  1:45PM|2024-02-29"},
              {"SELECT DATEADD(mcs, 2000, S) FROM T SELECT DATEADD(mcs, 500, S) FROM T", "2024-02-29 13:46:00 / error 50000"},
              {"SELECT D + 1, D - 0.5, A FROM T", "2024-03-01 13:45:59.997|2024-02-29 01:45:59.997|2024-02-29"},
              {"SELECT DATEADD(year, 1, D), DATEADD(month, -1, D), DATEADD(wk, 1, S), DATEADD(day, 1, A) FROM T",
               "2025-02-28 13:45:59.997|2024-01-29 13:45:59.997|2024-03-07 13:46:00|2024-03-01"},
              {"SELECT DATEDIFF(day, '2/28/2024 23:59', D), DATEDIFF(month, '1/31/2024', D), DATEDIFF(hour, '2/29/2024 "
               "12:59', "
               "D), DATEDIFF(year, '12/31/2023', D) FROM T",
               "1|1|1|1"},
              {"SELECT DATENAME(month, D), DATENAME(weekday, D), DATEPART(weekday, D), DATEPART(quarter, D), "
               "DATEPART(week, "
               "D), DATEPART(dayofyear, D) FROM T",
               "February|Thursday|5|1|9|60"},
              {"SET DATEFIRST 1 SELECT DATEPART(weekday, D) FROM T SET DATEFIRST 7", "4"},
              {"SELECT CONVERT(varchar(20), D, 100), CONVERT(char(10), D, 101), CONVERT(varchar, D, 120), "
               "CONVERT(varchar, D, "
               "108) FROM T",
               "Feb 29 2024  1:45PM|02/29/2024|2024-02-29 13:45:59|13:45:59"},
              {"SELECT CONVERT(varchar, D, 126), CONVERT(varchar, D, 127) FROM T", "2024-02-29T13:45:59.997|2024-02-29T13:45:59.997"},
              {"SELECT DATEADD(day, DATEDIFF(day, 0, D), 0), DATEADD(month, DATEDIFF(month, 0, D) + 1, -1) FROM T",
               "2024-02-29 00:00:00.000|2024-02-29 00:00:00.000"},
              {"SELECT YEAR(D) * 100 + MONTH(D), DAY(EOMONTH(D, 1)), ISDATE('2/30/2024'), ISDATE('2024-02-28') FROM T", "202402|31|0|1"},
              {"SELECT COUNT(*) FROM T WHERE D BETWEEN '2/29/2024' AND '3/1/2024' AND A = '20240229' AND D > A", "1"},
              {"SELECT CAST('' AS datetime), CAST(0 AS datetime), CAST('12:30' AS datetime)",
               "1900-01-01 00:00:00.000|1900-01-01 00:00:00.000|1900-01-01 12:30:00.000"},
              {"SELECT CAST('2/30/2024' AS datetime)", "error 242"},
              {"SELECT CAST('soon' AS datetime)", "error 241"},
              {"SELECT DATEADD(year, 9000, D) FROM T", "error 517"},
              {"SELECT DATEPART(fortnight, D) FROM T", "error 155"},
              {"SELECT DATEADD(mi, 15, A) FROM T", "error 9810"},
              {"SELECT CAST('6:00:01.5' AS time), CAST(CAST('6:00' AS time) AS varchar(20)), CAST(CAST('6:00:01.6' AS time(0)) AS "
               "varchar(20)), CONVERT(varchar(9), CAST('16:05' AS time), 100), CONVERT(varchar(20), A, 100) FROM T",
               "06:00:01.5000000|06:00:00.0000000|06:00:02|4:05PM|Feb 29 2024"},
              {"SELECT CAST('2/29/2024 1:02:03.004' AS datetime2(3)), CONVERT(varchar(30), DATEADD(day, 1, CAST('2/28/2024 1:02:03.004' AS "
               "datetime2))), DATEADD(minute, 1, CAST('23:59:30' AS time(0)))",
               "2024-02-29 01:02:03.004|2024-02-29 01:02:03.0040000|00:00:30"},
              {"SELECT CAST('2/29/2024 1:02:03.0041' AS datetime)", "error 241"},
              {"SELECT CAST('1:02:03.0041' AS time)", "error 50000"}, // SQL Server keeps seven decimals
              {"SELECT S + 0.0001, D + 0.0001 FROM T", "2024-02-29 13:46:00|2024-02-29 13:46:08.637"},
              {"DECLARE @S varchar(9) = 'abc' SELECT CASE WHEN ISDATE(@S) = 1 THEN CAST(@S AS datetime) END, CASE WHEN ISDATE('abc') = 1 "
               "THEN "
               "CAST('abc' AS datetime) END, IIF(ISNUMERIC(@S) = 1, @S + 1, 0)",
               "NULL|NULL|0"}, // what isn't chosen isn't converted
              {"SELECT A + 1 FROM T", "error 206"},
              {"SELECT D - A FROM T", "error 402"},
              {"SELECT DATEDIFF_BIG(ms, 0, '2/29/2024'), DATEDIFF(day, 0, CURRENT_TIMESTAMP) - DATEDIFF(day, 0, GETDATE())",
               "3918153600000|0"},
          });
}

TEST(Values, Texts) {
    // The same two letters are stored as char, varchar and nvarchar: char(5) is filled up to five
    // bytes, varchar keeps its one blank, and nvarchar takes two bytes a letter, hence 5, 3 and 4,
    // while LEN leaves out blanks at the end. SUBSTRING from 0 for 2 covers places 0 and 1, so
    // only 'a' comes back. Too long a text fails in an UPDATE of a column but is cut silently in a
    // variable. In the C++ literals a hex escape swallows hex digits that follow it, so a letter
    // from a to f must not come right after one.
    check(
        "CREATE TABLE T (C char(5), V varchar(5), N nvarchar(5)) INSERT T VALUES ('ab', 'ab ', N'ab')",
        {
            {"SELECT C + '|', V + '|', LEN(C), LEN(V), DATALENGTH(C), DATALENGTH(V), DATALENGTH(N) FROM T", "ab   ||ab ||2|2|5|3|4"},
            {"SELECT COUNT(*) FROM T WHERE C = V AND V = N AND C = 'AB' AND N LIKE 'a_'", "1"},
            {"SELECT COUNT(*) FROM T WHERE C LIKE 'ab' OR V LIKE '%b'", "1"},
            {"SELECT LEFT('abc', 5), RIGHT('abc', 2), SUBSTRING('abc', 2, 9), SUBSTRING('abc', 0, 2), "
             "SUBSTRING('abc', 5, 1)",
             "abc|bc|bc|a|"},
            {"SELECT CHARINDEX('b', 'abcb', 3), CHARINDEX('x', 'abc'), PATINDEX('%[0-9]%', 'ab7')", "4|0|3"},
            {"SELECT PATINDEX('[a-z]%', '\xC3\x89mile'), PATINDEX('[a-e]%', '\xC3\x89mile'), PATINDEX('[f-z]%', '\xC3\x89mile')", "1|0|0"},
            {"SELECT REPLACE('aXa', 'x', ''), STUFF('abcd', 2, 2, 'Z'), STUFF('abcd', 2, 2, NULL), REVERSE('abc'), "
             "REPLICATE('ab', 2)",
             "aa|aZd|ad|cba|abab"},
            {"SELECT UPPER('aB'), LOWER('aB'), LTRIM(' a '), '[' + RTRIM(' a ') + ']', SPACE(2) + 'x'", "AB|ab|a |[ a]|  x"},
            {"SELECT 'a' + NULL, ISNULL(NULL, 'b') + 'c', CONCAT('a', NULL, 1), CONCAT_WS('-', 'a', NULL, 'b')", "NULL|bc|a1|a-b"},
            {"SELECT STR(3.456, 6, 2), STR(12), ASCII('A'), CHAR(66), QUOTENAME('a]b')", "  3.46|        12|65|B|[a]]b]"},
            {"SELECT QUOTENAME('a)b', '('), QUOTENAME('a', '>'), QUOTENAME('it''s', ''''), QUOTENAME('a', 'x')", "(a))b)|<a>|'it''s'|NULL"},
            {"SELECT ISNULL(V, 'x'), COALESCE(NULL, V) FROM T SELECT ISNULL(CAST(NULL AS varchar(2)), 'longer')", "ab |ab  / lo"},
            {"SELECT 'It''s', N'\xC3\xA9', LEN(N'\xC3\xA9t\xC3\xA9'), UPPER('\xC3\xA9')", "It's|\xC3\xA9|3|\xC3\x89"},
            {"SELECT value FROM STRING_SPLIT('a,,b', ',')", "a; ; b"},
            {"SELECT LEFT('abc', -1)", "error 537"},
            {"UPDATE T SET V = 'abcdef'", "error 8152"},
            {"DECLARE @V varchar(3) SET @V = 'abcdef' SELECT @V", "abc"},
        });
}

TEST(Values, Conversions) {
    // The type of the operands decides the result: a number beside a text turns the text into a
    // number, so '5' + 1 is 6 but '5' + '1' is 51, and POWER(2, -1) is 0 because its base is an
    // int. Casting to int cuts the decimal 2.7 to 2 but rounds the money $2.7 to 3. Error numbers
    // depend on the target too: unreadable text gives 245 for int and 8114 for decimal, and 300
    // gives 220 for tinyint. A CASE has one type for its branches, so a chosen 1 shows as 1.0.
    check("", {
                  {"SELECT '5' + 1, '5' + '1', 1 + 1.5, 5 / 2, 5 / 2.0, 5 % 3, -5 / 2", "6|51|2.5|2|2.500000|2|-2"},
                  {"SELECT CAST(2.7 AS int), CAST($2.7 AS int), CAST('2' AS int), CAST(-2.5 AS decimal(5, 0)), "
                   "ROUND(2.5, 0)",
                   "2|3|2|-3|3.0"},
                  {"SELECT CAST(1 AS varchar(5)) + 'x', CAST(1.50 AS varchar(5)), CAST($1234.567 AS varchar(10)), "
                   "CONVERT(varchar, "
                   "$1234.567, 1)",
                   "1x|1.50|1234.57|1,234.57"},
                  {"SELECT CAST(123 AS varchar(2)), CAST('abc' AS char(5)) + '|', CAST(5 AS bit), CAST('true' AS bit)", "*|abc  ||1|1"},
                  {"SELECT 1 WHERE 1 = '1' SELECT 2 WHERE 1.0 = '1' SELECT 3 WHERE '01' = 1", "1 / 2 / 3"},
                  {"SELECT CASE WHEN 1 = 1 THEN 1 ELSE 2.5 END, COALESCE(NULL, 1, $2)", "1.0|1.0000"},
                  {"SELECT TRY_CAST('x' AS int), TRY_CONVERT(int, '5'), ISNUMERIC('1e5'), ISNUMERIC('x')", "NULL|5|1|0"},
                  {"SELECT POWER(CAST(4 AS float), 0.5), POWER(CAST(2 AS float), -1), POWER(2, -1), RADIANS(CAST(180 AS float))",
                   "2.0|0.5|0|3.141592653589793"},
                  {"SELECT ISNUMERIC('-'), CAST('-' AS money), RADIANS(180), DEGREES(CAST(0.5 AS float))", "1|0.0000|3|28.64788975654116"},
                  {"SELECT CAST(0x41 AS varchar(5)), CAST('AB' AS varbinary(5)), CONVERT(int, 0x0100), "
                   "CONVERT(varchar(9), 0x1F, 1)",
                   "A|4142|256|0x1F"},
                  {"SELECT CAST(10 AS decimal(9, 2)) / 3, CAST(1 AS money) / 3, CAST(1 AS float) / 4", "3.333333|0.3333|0.25"},
                  {"SELECT CAST('x' AS int)", "error 245"},
                  {"SELECT CAST('1.5' AS int)", "error 245"},
                  {"SELECT CAST('x' AS decimal(5, 2))", "error 8114"},
                  {"SELECT CAST(300 AS tinyint)", "error 220"},
                  {"SELECT CAST(1000 AS decimal(5, 2))", "error 8115"},
                  {"SELECT CAST(3000000000 AS int)", "error 8115"},
                  {"SELECT 1 / 0", "error 8134"},
                  {"SELECT 'a' - 1", "error 245"},
                  {"SELECT '5' * '2'", "error 8117"},
                  {"SELECT CAST('12345678901234.567' AS decimal(17, 3))", "error 50000"}, // SQL Server keeps 38 digits
              });
}
