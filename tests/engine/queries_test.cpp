/*
 * Runs batches of T-SQL and compares the text of each answer, in which rows are parted by "; ",
 * columns by "|" and results by " / ", changed rows show as "(2)" and a failure as its error
 * number. Most tests hand a setup text and a list of cases to check; those that need several setup
 * batches or a second server open their sessions themselves. Cases of one list share their
 * database and run in order, so a row, view or cursor left by one can be what the next relies on.
 */
#include "server.h"

// What a SELECT can do beyond tables and joins, each with the answer that SQL Server gives.

namespace {

// The rows are chosen for their edges: 2 and 4 earn the same, so ties show; Ann has no boss, which
// puts a NULL into comparisons; the bosses form a tree three levels deep; and the name D&E has a
// character that XML must escape. Changing a row changes the expected answers of many tests.
constexpr const char* people = "CREATE TABLE P (K int, Boss int, Team char(1), Pay int, Name varchar(10)) INSERT P "
                               "VALUES (1, NULL, 'a', 50, 'Ann'), (2, 1, 'a', 30, 'Bo'), (3, 1, 'b', 40, 'Cy'), "
                               "(4, 2, 'b', 30, 'D&E')";

} // namespace

// An ORDER BY without a frame sums up to the current row and its equals, so both rows with pay 30
// show 60. ROWS counts single rows instead. AVG over int drops the fraction: for K = 3 it is (30 +
// 40 + 30) / 3 = 33.
TEST(Queries, Windows) {
    // LEAD with offset 2 and default 0 gives 40 and 30, then 0 where no row is left, while LAG
    // without a default gives NULL. LAST_VALUE needs the frame spelled out, or it would stop at
    // the current row and give Ann for Ann. Windows are worked out after GROUP BY, so the counts 2
    // and 2 add up to 4. The last case overflows because a sum of ints stays an int.
    check(people,
          {
              {"SELECT K, SUM(Pay) OVER (ORDER BY K ROWS UNBOUNDED PRECEDING) FROM P", "1|50; 2|80; 3|120; 4|150"},
              {"SELECT K, SUM(Pay) OVER (PARTITION BY Team ORDER BY K) FROM P", "1|50; 2|80; 3|40; 4|70"},
              {"SELECT Pay, SUM(Pay) OVER (ORDER BY Pay) FROM P", "30|60; 30|60; 40|100; 50|150"}, // equals together
              {"SELECT K, AVG(Pay) OVER (ORDER BY K ROWS BETWEEN 1 PRECEDING AND 1 FOLLOWING) FROM P", "1|40; 2|40; 3|33; 4|35"},
              {"SELECT K, LAG(Pay) OVER (ORDER BY K), LEAD(Pay, 2, 0) OVER (ORDER BY K) FROM P", "1|NULL|40; 2|50|30; 3|30|0; 4|40|0"},
              {"SELECT K, RANK() OVER (ORDER BY Pay), DENSE_RANK() OVER (ORDER BY Pay), NTILE(2) OVER (ORDER BY K) "
               "FROM P ORDER BY K",
               "1|4|3|1; 2|1|1|1; 3|3|2|2; 4|1|1|2"},
              {"SELECT FIRST_VALUE(Name) OVER (ORDER BY Pay DESC), LAST_VALUE(Name) OVER (ORDER BY K ROWS BETWEEN "
               "UNBOUNDED PRECEDING AND UNBOUNDED FOLLOWING) FROM P WHERE K < 3",
               "Ann|Bo; Ann|Bo"},
              {"SELECT Team, SUM(COUNT(*)) OVER (ORDER BY Team) FROM P GROUP BY Team", "a|2; b|4"},
              {"SELECT Team, K FROM (SELECT *, ROW_NUMBER() OVER (PARTITION BY Team ORDER BY Pay) R FROM P) T WHERE R "
               "= 1",
               "a|2; b|4"},
              {"SELECT RANK() OVER (PARTITION BY K) FROM P", "error 4112"},
              {"SELECT LAG(K) OVER (ORDER BY K ROWS UNBOUNDED PRECEDING) FROM P", "error 10752"},
              {"SELECT SUM(K) OVER (ROWS UNBOUNDED PRECEDING) FROM P", "error 10756"},
              {"SELECT SUM(X) OVER (ORDER BY X) FROM (VALUES (2147483647), (1)) T(X)", "error 8115"},
          });
}

// FOR XML turns & into &amp;, and only TYPE with .value() turns it back, so the same name appears
// both ways here. Where no row matches, the result is NULL and not an empty text, as for Cy, who
// is nobody's boss. PATH leaves out the element of a NULL column, so Ann has no Boss.
TEST(Queries, JoinedTexts) {
    // In the case with @S the variable grows row by row in the order asked for. It starts as NULL,
    // and NULL + ',' is NULL, so ISNULL leaves no comma in front. STRING_AGG over varchar(n) may
    // not pass 8000 bytes, and four times 5000 does.
    check(people, {
                      {"SELECT Team, STRING_AGG(Name, ', ') WITHIN GROUP (ORDER BY K DESC) FROM P GROUP BY Team", "a|Bo, Ann; b|D&E, Cy"},
                      {"SELECT STUFF((SELECT ', ' + Name FROM P ORDER BY K DESC FOR XML PATH('')), 1, 2, '')", "D&amp;E, Cy, Bo, Ann"},
                      {"SELECT Boss.Name, (SELECT '/' + Name FROM P WHERE Boss = Boss.K ORDER BY K FOR XML PATH(''), "
                       "TYPE).value('.', 'varchar(max)') FROM P Boss WHERE K < 4",
                       "Ann|/Bo/Cy; Bo|/D&E; Cy|NULL"},
                      {"SELECT K AS Id, Boss, Name FROM P WHERE K IN (1, 4) FOR XML PATH('One'), ROOT('All')",
                       "<All><One><Id>1</Id><Name>Ann</Name></One><One><Id>4</Id><Boss>2</Boss><Name>D&amp;E</Name></"
                       "One></All>"},
                      {"SELECT Name AS [data()] FROM P WHERE K < 4 FOR XML PATH('')", "Ann Bo Cy"},
                      {"SELECT K FROM P FOR XML AUTO", "error 50000"},
                      {"DECLARE @S varchar(99) SELECT @S = ISNULL(@S + ',', '') + Name FROM P ORDER BY Pay DESC, K "
                       "DESC SELECT @S",
                       "Ann,Cy,D&E,Bo"},
                      {"SELECT STRING_AGG(REPLICATE('x', 5000), '') FROM P", "error 9829"},
                  });
}

// The recursive part reads the rows of the round before until a round adds none. Its column types
// must equal those of the first part, hence the CASTs to varchar(99); Name + 'x' is longer than
// Name and gives 240. The default limit is 100 rounds: counting to 101 takes the first row and 100
// rounds and just fits, while MAXRECURSION 0 lifts the limit.
TEST(Queries, CommonTables) {
    // From the DELETE on, the cases build on each other. Pay 30 occurs at K = 2 and K = 4, so R >
    // 1 removes 4, and the UPDATE then finds just two rows above 1. Changes through a common table
    // or a view land in P under the real column names, Money being Pay and Who being Name.
    check(people,
          {
              {"WITH T AS (SELECT K, 0 Depth, CAST(Name AS varchar(99)) Way FROM P WHERE Boss IS NULL UNION ALL SELECT "
               "P.K, T.Depth + 1, CAST(T.Way + '/' + P.Name AS varchar(99)) FROM P JOIN T ON P.Boss = T.K) SELECT K, "
               "Depth, Way FROM T ORDER BY K",
               "1|0|Ann; 2|1|Ann/Bo; 3|1|Ann/Cy; 4|2|Ann/Bo/D&E"},
              {"WITH D(Day, N) AS (SELECT CAST('2/28/2024' AS datetime), 1 UNION ALL SELECT Day + 1, N * 2 FROM D "
               "WHERE N < 4) SELECT CONVERT(char(5), Day, 101), N FROM D",
               "02/28|1; 02/29|2; 03/01|4"},
              {"WITH R AS (SELECT 1 N UNION ALL SELECT N + 1 FROM R WHERE N < 101) SELECT COUNT(*) FROM R", "101"},
              {"WITH R AS (SELECT 1 N UNION ALL SELECT N + 1 FROM R) SELECT COUNT(*) FROM R", "error 530"},
              {"WITH R AS (SELECT 1 N UNION ALL SELECT N + 1 FROM R WHERE N < 500) SELECT COUNT(*) FROM R OPTION "
               "(MAXRECURSION 0)",
               "500"},
              {"WITH R AS (SELECT Name FROM P WHERE K = 1 UNION ALL SELECT Name + 'x' FROM R) SELECT * FROM R", "error 240"},
              {"WITH R AS (SELECT * FROM R) SELECT * FROM R", "error 252"},
              {"WITH C AS (SELECT *, ROW_NUMBER() OVER (PARTITION BY Pay ORDER BY K) R FROM P) DELETE C WHERE R > 1 "
               "SELECT K FROM P",
               "(1) / 1; 2; 3"},
              {"WITH C AS (SELECT Pay AS Money FROM P WHERE K > 1) UPDATE C SET Money = Money + 1 SELECT Pay FROM P", "(2) / 50; 31; 41"},
              {"WITH N AS (SELECT 9 AS K) INSERT P (K) SELECT K FROM N SELECT MAX(K) FROM P", "(1) / 9"},
              {"EXECUTE ('CREATE VIEW V AS SELECT K AS Number, Name AS Who FROM P WHERE K > 4') INSERT V (Number, Who) VALUES (8, 'Eve') "
               "UPDATE V SET Who = 'Ivy' WHERE Number = 8 SELECT Name FROM P WHERE K = 8",
               "(1) / (1) / Ivy"},
          });
}

// WITH TIES goes on while rows equal the last one in the whole ORDER BY key. Thus TOP 1 by Pay
// gives 2 and 4, but TOP 2 by Team and Pay ends at 40, since the next row is of another team.
// Without an ORDER BY there is nothing to tie on, hence 1062.
TEST(Queries, TiesAndQuantifiers) {
    // ALL over no rows is true, so all four rows count there. ANY asks for one match: above 30 is
    // enough against the pays 40 and 30 of team b. In the HAVING both teams have two rows, but the
    // highest pay of b is 40, which is not above 40.
    check(people,
          {
              {"SELECT TOP 1 WITH TIES K FROM P ORDER BY Pay", "2; 4"},
              {"SELECT TOP 2 WITH TIES Pay FROM P ORDER BY Team DESC, Pay", "30; 40"},
              {"SELECT TOP 1 WITH TIES K FROM P", "error 1062"},
              {"SELECT K FROM P WHERE Pay >= ALL (SELECT Pay FROM P)", "1"},
              {"SELECT K FROM P WHERE Pay > ANY (SELECT Pay FROM P WHERE Team = 'b')", "1; 3"},
              {"SELECT K FROM P WHERE K > ALL (SELECT Boss FROM P)", ""}, // a NULL leaves it open
              {"SELECT COUNT(*) FROM P WHERE K > ALL (SELECT K FROM P WHERE 1 = 2)", "4"},
              {"SELECT Team, COUNT(*) FROM P GROUP BY Team HAVING COUNT(*) >= ALL (SELECT 2) AND MAX(Pay) > ANY (SELECT 40)", "a|2"},
          });
}

// A subquery in the select list sees the outer row, but a derived table after a comma doesn't see
// its neighbour, hence 207. An aggregate over an outer column belongs to the outer group: for team
// a, SUM(O.Pay) is 80, so the answer is 81, and AVG(O.Pay) is 40, below which two rows of P lie.
TEST(Queries, WhatAQueryInsideAnotherSees) {
    // Text compares without regard to case, so 'abc' finds 'ABC', and the NULL in the first branch
    // must take the text type of the second. In the {oj} case K > 2 stands in the ON, so it limits
    // the matches of B and not the rows of A.
    check(people, {
                      {"SELECT K, (SELECT MAX(N) FROM (VALUES (Pay), (K * 15)) V(N)) FROM P", "1|50; 2|30; 3|45; 4|60"},
                      {"SELECT V.N FROM P, (SELECT Pay AS N) V", "error 207"},
                      {"SELECT Team, (SELECT SUM(O.Pay) + 1), (SELECT COUNT(*) FROM P WHERE Pay < AVG(O.Pay)) FROM P O GROUP BY Team",
                       "a|81|2; b|71|2"},
                      {"SELECT SUM((SELECT 1)) FROM P", "error 130"},
                      {"SELECT X FROM (SELECT NULL X UNION ALL SELECT 'ABC') Q WHERE X = 'abc'", "ABC"},
                      {"SELECT DISTINCT LEFT(Name, 1) FROM P ORDER BY LEFT(Name, 1) DESC", "D; C; B; A"},
                      {"SELECT A.Name, B.Name FROM P A JOIN P B ON B.Boss = A.K ORDER BY Name", "error 209"},
                      {"SELECT A.K, B.K FROM {oj P A LEFT OUTER JOIN P B ON B.Boss = A.K AND B.K > 2} WHERE A.K < 3", "1|3; 2|4"},
                  });
}

// An office's server takes none of these, so nothing may come to rely on them here.
TEST(Queries, RefuseWhatAServerRefuses) {
    // Type errors must come from compiling, since P is empty when they are asked for. Many
    // refusals have a close neighbour that passes. A missing column in a known table is refused at
    // CREATE, while a missing table, as in Early, is put off until the run. Order matters: the
    // failed ALTER must leave the old Told, whose own INSERT EXECUTE then causes 8164. Near the
    // end, More and Most are added although their batches fail at the next statement, and the last
    // case needs both; its EXECUTE compiles after Last exists.
    check(
        "CREATE TABLE P (K int IDENTITY PRIMARY KEY, Name varchar(9), Pay money, Born date, Seen datetime, Data varbinary(9)) CREATE TABLE "
        "J (K int PRIMARY KEY, P int REFERENCES P ON DELETE CASCADE) EXECUTE ('CREATE PROCEDURE Told AS DECLARE @T TABLE (A int) "
        "INSERT @T EXECUTE (''SELECT 1'')') EXECUTE ('CREATE FUNCTION dbo.Shown (@Text varchar(9)) RETURNS varchar(9) AS BEGIN RETURN "
        "@Text END')",
        {
            {"DECLARE @T varchar(9) SELECT @T = Pay FROM P", "error 257"},
            {"DECLARE @T varchar(9), @M money = 5 SET @T = @M", "error 257"},
            {"SELECT dbo.Shown(Pay) FROM P", "error 257"},
            {"INSERT P (Name) SELECT Pay FROM P", "error 257"},
            {"UPDATE P SET Pay = Seen", "error 257"},
            {"UPDATE P SET Data = Name", "error 257"},
            {"SELECT K FROM P WHERE Born > 5", "error 206"},
            {"INSERT P (Name, Born) VALUES ('a', 0)", "error 206"},
            {"UPDATE P SET Data = CONVERT(varbinary(9), Name), Pay = Name, Seen = 0, Name = Seen", "(0)"},
            {"SELECT *, Name FROM P ORDER BY Name", "error 209"},
            {"SELECT *, Name FROM P ORDER BY P.Name", ""},
            {"SELECT Name, Pay FROM P ORDER BY Name, 1", "error 169"},
            {"SELECT P.K FROM P, J INNER JOIN P Q ON Q.K = P.K", "error 4104"},
            {"SELECT P.K FROM P, J INNER JOIN P Q ON Q.K = J.P", ""},
            {"IF 1 = 1 SELECT 1 AS A INTO #T ELSE SELECT 2 AS A INTO #T", "error 2714"},
            {"SELECT K, Name INTO #P FROM P INSERT #P (K, Name) VALUES (1, 'a')", "(0) / error 544"},
            {"SELECT K + 0 AS K, Name INTO #Q FROM P INSERT #Q (K, Name) VALUES (1, 'a')", "(0) / (1)"},
            {"SELECT K INTO #K FROM P INSERT #K VALUES (1)", "(0) / error 213"},
            {"SELECT CONVERT(date, K) FROM P", "error 529"},
            {"SELECT ISNULL(Name, Pay) FROM P", "error 257"},
            {"SELECT CASE WHEN K = 1 THEN Born ELSE 0 END FROM P", "error 206"},
            {"CREATE PROCEDURE Wrong AS SELECT Nope FROM P", "error 207"},
            {"ALTER PROCEDURE Told AS DECLARE @T TABLE (A int) INSERT @T SELECT Nope FROM P", "error 207"},
            {"CREATE TRIGGER Wrong ON J FOR DELETE AS IF EXISTS (SELECT * FROM deleted WHERE Name = '') RETURN", "error 207"},
            {"CREATE TRIGGER Wrong ON J FOR UPDATE AS IF UPDATE(Nope) RETURN", "error 207"}, // it would never do anything
            {"CREATE FUNCTION Wrong () RETURNS TABLE AS RETURN SELECT Nope FROM P", "error 207"},
            {"CREATE PROCEDURE Wrong AS DELETE J OUTPUT deleted.Nope", "error 207"},
            {"CREATE PROCEDURE Wrong AS SELECT Name, COUNT(*) FROM P", "error 8120"},
            {"CREATE VIEW Named AS SELECT K, Name FROM P", ""},
            {"UPDATE Named SET Pay = 1", "error 207"}, // no column of the view
            {"CREATE PROCEDURE Early AS SELECT Nope FROM P JOIN Later ON Later.K = P.K", ""},
            {"EXECUTE Wrong", "error 2812"},
            {"SELECT CONVERT(bit, 1) + CONVERT(bit, 1)", "error 8117"},
            {"SELECT SUBSTRING(K, 1, 2) FROM P", "error 8116"},
            {"DECLARE @A int WITH T AS (SELECT 1 AS N) SELECT N FROM T", "error 319"},
            {"DECLARE @A int; WITH T AS (SELECT 1 AS N) SELECT N FROM T", "1"},
            {"BEGIN TRY RAISERROR('x', 16, 1) END TRY BEGIN CATCH PRINT 'x' THROW END CATCH", "error 102"},
            {"EXECUTE sp_executesql @stmt = N'SELECT 1', N''", "error 119"},
            {"CREATE TABLE #T (A int) INSERT #T EXECUTE Told", "error 8164"},
            {"DECLARE @A int CREATE VIEW V AS SELECT 1 AS A", "error 111"},
            {"CREATE FUNCTION F () RETURNS int AS BEGIN SELECT 1 RETURN 1 END", "error 444"},
            {"CREATE FUNCTION F () RETURNS int AS BEGIN DELETE J RETURN 1 END", "error 443"},
            {"CREATE FUNCTION F () RETURNS int AS BEGIN EXECUTE Told RETURN 1 END", "error 557"},
            {"CREATE FUNCTION F () RETURNS float AS BEGIN RETURN RAND() END", "error 443"},
            {"CREATE FUNCTION F () RETURNS int AS BEGIN RETURN (SELECT MAX(A) FROM #T) END", "error 2772"},
            {"INSERT P (Name, Pay) VALUES (5, 1), ('x', 2)", "error 245"},
            {"INSERT P (Name, Pay) VALUES ('5', 1), ('x', 2)", "(2)"},
            {"INSERT P (Name, Pay) VALUES (GETDATE(), 1), ('x', 2)", "error 241"},
            {"CREATE FUNCTION F () RETURNS int AS BEGIN IF 1 = 1 RETURN 1 ELSE RETURN 2 END", "error 455"},
            {"CREATE TABLE T (A varchar(max) UNIQUE)", "error 1919"},
            {"CREATE TABLE T (A bigint REFERENCES P)", "error 1778"},
            {"CREATE TABLE T (A int REFERENCES P ON DELETE CASCADE, B int REFERENCES J ON DELETE CASCADE)", "error 1785"},
            {"CREATE TABLE T (A int REFERENCES P, B int REFERENCES J ON DELETE CASCADE)", ""},
            {"ALTER TABLE J ALTER COLUMN P ADD MASKED WITH (FUNCTION = 'default()')", "error 5074"},
            {"ALTER TABLE J ADD More int UPDATE J SET More = 1", "error 207"},
            {"ALTER TABLE J ADD Most int SELECT K FROM J WHERE Most = 1", "error 207"},
            {"ALTER TABLE J ADD Last int EXECUTE ('UPDATE J SET Last = More, Most = 1')", "(0)"},
        });
}

// Covers functions made of one SELECT, such as Above, and those that fill a declared table, such
// as Steps, alone, joined and applied to each outer row. Functions must be created in batches of
// their own, so this test runs its setup itself.
TEST(Queries, FunctionsThatReturnTables) {
    const Server server;
    const auto session = server.open();
    // Steps leaves its loop at 3 whatever @To says, keeping the rows made so far; that is why
    // Total gives 6, which is 1 + 2 + 3, for both 3 and 4. The check looks for the word "error"
    // rather than an empty answer because the first batch inserts rows and may report their count.
    for (const std::string& text :
         {std::string(people),
          std::string("CREATE FUNCTION Above (@Pay int, @Most int = 9) RETURNS TABLE AS RETURN (SELECT K, Name FROM P WHERE "
                      "Pay > @Pay AND K < @Most)"),
          std::string("CREATE FUNCTION Steps (@To int, @Word varchar(5)) RETURNS @Rows TABLE (N int PRIMARY KEY, T "
                      "varchar(9), M money) AS BEGIN DECLARE @I int SET @I = 0 WHILE @I < @To BEGIN SET @I = @I + 1 "
                      "INSERT @Rows VALUES (@I, @Word + CONVERT(varchar, @I), @I / 2.0) IF @I = 3 RETURN END RETURN "
                      "END"),
          std::string("CREATE FUNCTION Alone (@N int) RETURNS @Rows TABLE (N int) AS BEGIN INSERT @Rows VALUES (@N) RETURN END"),
          std::string("CREATE FUNCTION Total (@K int) RETURNS int AS BEGIN DECLARE @T TABLE (N int) INSERT @T SELECT N "
                      "FROM dbo.Steps(@K, '') RETURN (SELECT SUM(N) FROM @T) END")})
        EXPECT_EQ(answer(*session, text, true).find("error"), std::string::npos);
    // CROSS APPLY drops an outer row for which the function gives nothing, so Ann with pay 50 is
    // absent, while OUTER APPLY keeps it with NULL, as for Steps(-1). The long NOT IN excludes no
    // row, since K ends at 4; the counts come from B.K <= P.K and must be worked out anew for each
    // outer row. A default has to be asked for with DEFAULT, so leaving out the argument is error
    // 313.
    for (const Case& c : std::initializer_list<Case>{
             {"SELECT Name FROM dbo.Above(30, DEFAULT)", "Ann; Cy"},
             {"SELECT * FROM dbo.Steps(9, 'a') WHERE N > 1", "2|a2|1.0000; 3|a3|1.5000"},
             {"SELECT N FROM dbo.Alone(7) UNION ALL SELECT K FROM P", "7; 1; 2; 3; 4"},
             {"SELECT P.K, S.T FROM P LEFT JOIN dbo.Steps(2, 'x') S ON S.N = P.K", "1|x1; 2|x2; 3|NULL; 4|NULL"},
             {"SELECT P.K, A.Name FROM P CROSS APPLY dbo.Above(P.Pay, 9) A ORDER BY 1, 2", "2|Ann; 2|Cy; 3|Ann; 4|Ann; 4|Cy"},
             {"SELECT P.K, S.N FROM P OUTER APPLY dbo.Steps(P.K - 2, Name) S", "1|NULL; 2|NULL; 3|1; 4|1; 4|2"},
             {"SELECT K, dbo.Total(K) FROM P", "1|1; 2|3; 3|6; 4|6"},
             {"SELECT P.K, X.Name FROM P OUTER APPLY (SELECT TOP 1 Name FROM P B WHERE B.Boss = P.K ORDER BY K DESC) "
              "X",
              "1|Cy; 2|D&E; 3|NULL; 4|NULL"},
             {"SELECT P.K, X.N FROM P CROSS APPLY (SELECT COUNT(*) AS N FROM P B WHERE B.K <= P.K AND B.K NOT IN (11, 12, "
              "13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27)) X",
              "1|1; 2|2; 3|3; 4|4"},
             {"SELECT K, V.W, V.X FROM P CROSS APPLY (VALUES ('pay', Pay), ('key', K)) V(W, X) WHERE K = 4", "4|pay|30; 4|key|4"},
             {"SELECT * FROM dbo.Above(1)", "error 313"},
             {"SELECT * FROM dbo.Total(1)", "error 208"}})
        EXPECT_EQ(answer(*session, c.text), c.answer) << c.text;
}

// LIKE looks in an index when its pattern begins with letters, and finds all that it finds without one.
TEST(Queries, LikeByIndex) {
    // Each name tests an edge of an index range: another case, the empty text, an accented
    // capital, a tab after the prefix, inner spaces, NULL, a name just past 'smi' and an
    // underscore that is a plain character.
    const char* const names = "INSERT T VALUES (1, 'Smith'), (2, 'SMI'), (3, ''), (4, '\xC3\x89lan'), (5, 'smi' + CHAR(9)), (6, 'smi  x'), "
                              "(7, NULL), (8, 'Smz'), (9, 's_i')";
    const Server server;
    const auto plain = server.open();
    answer(*plain, std::string("CREATE TABLE T (K int, N varchar(20)) ") + names);
    // A second server holds the same rows under the same table name, so one query text serves both
    // and the index is the only difference.
    const Server other;
    const auto indexed = other.open();
    answer(*indexed, std::string("CREATE TABLE T (K int, N varchar(20)) CREATE INDEX I ON T (N) ") + names);
    // Some patterns offer no fixed beginning, such as '%i%' and '' + '%', and others just a short
    // one before a wildcard, such as 's[m-n]i%'. In 's[_]i' the brackets make the underscore
    // literal, so it finds row 9 alone.
    for (const char* pattern :
         {"'smi%'", "'SMI'", "'s%'", "'\xC3\xA9%'", "''", "'%i%'", "'s[m-n]i%'", "'s[_]i'", "'s' + '%'", "'' + '%'", "'smi ' + '%'"}) {
        const std::string text = std::string("SELECT K FROM T WHERE N LIKE ") + pattern + " ORDER BY K";
        EXPECT_EQ(answer(*indexed, text), answer(*plain, text)) << pattern;
        // Here the pattern is known only when the query runs, so any range has to be worked out
        // from the variable. RTRIM also changes the meaning: 'smi ' becomes 'smi%' and finds four
        // rows, while the fixed 'smi ' + '%' above keeps its space and finds only row 6.
        const std::string variable =
            std::string("DECLARE @P varchar(20) SET @P = ") + pattern + " SELECT K FROM T WHERE N LIKE RTRIM(@P) + '%' ORDER BY K";
        EXPECT_EQ(answer(*indexed, variable), answer(*plain, variable)) << pattern;
    }
    // The comparisons above would also hold if both sides were wrong alike, so one answer is
    // fixed. Row 5 matters most: a tab can sort before the spaces with which shorter text is
    // padded, so a range that starts at 'smi' itself could miss it.
    EXPECT_EQ(answer(*indexed, "SELECT K FROM T WHERE N LIKE 'smi%' ORDER BY K"), "1; 2; 5; 6");
}

// The operator ~ depends on the type: 1 turns to 0 as a bit, 5 to 250 as a tinyint and to -6 as an
// int. Binary values are equal when they differ only in zero bytes at the end, so 0x01 equals
// 0x0100 but not 0x0101. The empty third result still takes its place after the last slash.
TEST(Queries, BitsAndBytes) {
    // Next to text, bytes are read as characters, so 0x41 + 'b' is "Ab", and next to a number as a
    // number. LEFT makes text of them, but SUBSTRING keeps them binary, hence A and 41. A varchar
    // parameter declared without a length holds one character, so 'abc' arrives as "a".
    check("", {
                  {"SELECT ~CAST(1 AS bit), ~CAST(0 AS bit), ~CAST(5 AS tinyint), ~5, 5 ^ 3, 5 | 3, 5 & 3", "0|1|250|-6|6|7|1"},
                  {"SELECT 1 WHERE 0x01 = 0x0100 SELECT 2 WHERE 0x = 0x00 SELECT 3 WHERE 0x01 = 0x0101", "1 / 2 / "},
                  {"SELECT '<' + CHAR(0x41) + '>', ABS(0x10), 0x10 * 2, POWER(0x2, 3), REPLICATE('a', 0x3)", "<A>|16|32|8|aaa"},
                  {"SELECT 0x41 + 'b', 'b' + 0x41, UPPER(0x61), LEFT(0x4142, 1), SUBSTRING(0x4142, 1, 1)", "Ab|bA|A|A|41"},
                  {"EXEC sp_executesql N'SELECT @A', N'@A varchar', 'abc'", "a"},
                  {"EXEC sp_executesql N'SELECT @A', N'@A int', DEFAULT", "error 8178"},
              });
}

TEST(Queries, Cursors) {
    const Server server;
    const auto session = server.open();
    answer(*session, people);
    // Down calls itself inside its own loop, so C must be LOCAL, or the inner DECLARE would meet
    // the outer cursor of that name. @@FETCH_STATUS belongs to the whole session, and the inner
    // call leaves it at the end of its rows; the FETCH after EXEC sets it again before WHILE reads
    // it.
    answer(*session, "CREATE PROC Down @K int AS DECLARE C CURSOR LOCAL FOR SELECT K FROM P WHERE Boss = @K SET @K = 0 DECLARE "
                     "@One int OPEN C FETCH C INTO @One WHILE @@FETCH_STATUS = 0 BEGIN SELECT @One EXEC Down @One FETCH "
                     "NEXT FROM C INTO @One END");
    // C is not LOCAL in these batches and outlives them. The second case leaves it on row 3, which
    // the third renames and deletes through CURRENT OF before it frees the name. The cursor over
    // MAX(K) has no single row behind it and can't be used to delete. It still exists afterwards,
    // so declaring C again fails, and once closed it can't be fetched from.
    for (const Case& c : std::initializer_list<Case>{
             {"EXEC Down 1", "2 / 4 / 3"}, // each call has its own, with the variables of its declaration
             {"DECLARE C SCROLL CURSOR FOR SELECT K, Name FROM P OPEN C FETCH LAST FROM C FETCH PRIOR FROM C FETCH "
              "ABSOLUTE 1 FROM C FETCH RELATIVE 2 FROM C",
              "4|D&E / 3|Cy / 1|Ann / 3|Cy"},
             {"UPDATE P SET Name = 'Now' WHERE CURRENT OF C DELETE P WHERE Name = 'Now' DEALLOCATE C", "(1) / (1)"},
             {"DECLARE C CURSOR FOR SELECT MAX(K) FROM P OPEN C FETCH C DELETE P WHERE CURRENT OF C", "4 / error 16929"},
             {"DECLARE C CURSOR FOR SELECT 1", "error 16915"},
             {"CLOSE C FETCH C", "error 16917"},
             {"FETCH Other", "error 16916"}})
        EXPECT_EQ(answer(*session, c.text), c.answer) << c.text;
}
