/*
 * Checks which rows, counts and SQL Server error numbers the engine gives for Transact-SQL texts.
 * Many tests hand check a preparing script and a table of texts with their answers; those texts
 * share one session, so later cases see the tables, rows and options that earlier ones left and
 * can't be moved freely. Tests that need several batches to prepare, other logins or a look into
 * the file open a Server of their own. A text may hold several statements, whose answers follow
 * one another in order.
 */
#include "server.h"

#include <sqlite3.h>

namespace {

// Three employees cover what the queries turn on: two in Chicago, one without a branch, and no one
// in Milwaukee. Their pay of 12.5, 20 and 7.25 gives each a rank of its own. The char(8) key is
// padded with blanks, which Full_Name trims to get 'Jones (2)'. Active is left to its default of
// 1. The constraints are there for the changes that must break them; other numbers of rows or
// amounts would alter many answers below.
constexpr const char* people = R"(
    CREATE TABLE Branch (Branch_ID varchar(6) NOT NULL PRIMARY KEY, Name varchar(30))
    CREATE TABLE Employee (
        Employee_ID char(8) NOT NULL PRIMARY KEY, Last_Name varchar(20) NOT NULL, Branch_ID varchar(6) REFERENCES Branch,
        Pay money DEFAULT 10, Hired datetime, Active bit NOT NULL DEFAULT 1, Full_Name AS Last_Name + ' (' + RTRIM(Employee_ID) + ')',
        CHECK (Pay >= 0))
    INSERT Branch VALUES ('CHI', 'Chicago') INSERT Branch VALUES ('MKE', 'Milwaukee')
    INSERT INTO Employee (Employee_ID, Last_Name, Branch_ID, Pay, Hired) VALUES ('1', 'Smith', 'CHI', 12.5, '01/31/2024'), ('2', 'Jones', 'CHI', 20, '2/1/2024'), ('3', 'Brown', NULL, 7.25, NULL))";

} // namespace

// These cases only read, so unlike those of other tables they don't depend on one another. Text
// compares without regard to case and trailing blanks: 'a' and 'A ' are one row of a UNION, and
// 'SMITH  ' finds Smith. A padded key keeps its blanks when joined to text, so '3' comes out with
// seven of them before the dot. When a number meets a text, the text is converted: UNION of 1 and
// '2' works, of 1 and 'x' gives error 245.
TEST(Statements, Selects) {
    // Some answers worked out: TOP 50 PERCENT of three rows is 1.5, rounded up to the two lowest
    // paid. The average of 12.5 and 20 is 16.25, shown with the four decimals of money, and 20 / 3
    // as money is cut to 6.6666, not rounded. INTERSECT binds before UNION, so 2 INTERSECT 3 is
    // empty and only 1 remains. A tinyint can't hold 1 - 2, hence error 8115. Division by zero
    // takes the whole row with it, so the last case repeats the sums without it.
    check(people,
          {
              {"SELECT Last_Name FROM Employee WHERE Employee_ID = '1'", "Smith"},
              {"SELECT Last_Name FROM Employee WHERE Last_Name = 'SMITH  ' AND Hired = '1/31/2024'", "Smith"},
              {"SELECT e.Last_Name, b.Name FROM Employee e, Branch b WHERE e.Branch_ID = b.Branch_ID ORDER BY 1 DESC",
               "Smith|Chicago; Jones|Chicago"},
              {"SELECT e.Last_Name, b.Name FROM Employee e (NOLOCK) LEFT OUTER JOIN Branch b WITH (NOLOCK) ON "
               "e.Branch_ID = b.Branch_ID ORDER BY e.Last_Name",
               "Brown|NULL; Jones|Chicago; Smith|Chicago"},
              {"SELECT b.Branch_ID, COUNT(*) N, SUM(Pay), AVG(Pay), MAX(Last_Name) FROM Branch b INNER JOIN Employee "
               "e ON e.Branch_ID = b.Branch_ID GROUP BY b.Branch_ID",
               "CHI|2|32.5000|16.2500|Smith"},
              {"SELECT Last_Name, COUNT(*) FROM Employee", "error 8120"},
              {"SELECT LEFT(Last_Name, 1) + 'x', COUNT(*) FROM Employee GROUP BY LEFT(Last_Name, 1) ORDER BY "
               "LEFT(Last_Name, 1)",
               "Bx|1; Jx|1; Sx|1"},
              {"SELECT TOP 50 PERCENT Last_Name FROM Employee ORDER BY Pay", "Brown; Smith"},
              {"SELECT TOP 1 Last_Name FROM Employee ORDER BY Pay DESC", "Jones"},
              {"SELECT DISTINCT(Branch_ID), 0, NULL FROM Employee WHERE Branch_ID IS NOT NULL", "CHI|0|NULL"},
              {"SELECT Who = Last_Name FROM Employee WHERE Last_Name LIKE '[A-C]%'", "Brown"},
              {"SELECT Full_Name FROM Employee WHERE Full_Name LIKE '%(2)'", "Jones (2)"},
              {"SELECT Last_Name FROM Employee WHERE Branch_ID IN (SELECT Branch_ID FROM Branch WHERE Name LIKE "
               "'chi%') AND Pay BETWEEN 15 AND 25",
               "Jones"},
              {"SELECT Last_Name FROM Employee WHERE Branch_ID NOT IN ('MKE') AND Pay = (SELECT MAX(Pay) FROM "
               "Employee)",
               "Jones"},
              {"SELECT Last_Name FROM Employee WHERE Pay = (SELECT Pay FROM Employee)", "error 512"},
              {"SELECT COUNT(*) FROM (SELECT 'a' X UNION SELECT 'A ' UNION ALL SELECT 'b') T", "2"},
              {"SELECT 1 UNION SELECT '2'", "1; 2"},
              {"SELECT 1 UNION SELECT 2 INTERSECT SELECT 3", "1"},
              {"(SELECT 1 UNION SELECT 2) EXCEPT SELECT 2", "1"},
              {"SELECT 1 UNION SELECT 'x'", "error 245"},
              {"SELECT T.Total FROM (SELECT COUNT(*) Total FROM Employee) T", "3"},
              {"SELECT SUM(x) FROM (VALUES (1), (2)) AS t(x)", "3"},
              {"WITH Paid AS (SELECT Last_Name, Pay FROM Employee WHERE Pay > 10) SELECT COUNT(*) FROM Paid", "2"},
              {"SELECT CASE Last_Name WHEN 'smith' THEN 1 ELSE 2 END, CASE WHEN Pay > 15 THEN 'high' END FROM "
               "Employee ORDER BY Employee_ID",
               "1|NULL; 2|high; 2|NULL"},
              {"SELECT Last_Name FROM Employee E WHERE EXISTS (SELECT * FROM Branch WHERE Branch_ID = E.Branch_ID) "
               "AND NOT Active = 0 ORDER BY Last_Name",
               "Jones; Smith"},
              {"SELECT COUNT(DISTINCT Branch_ID), COUNT(DISTINCT(Active)) FROM Employee", "1|1"},
              {"SELECT ROW_NUMBER() OVER (ORDER BY Pay DESC), Last_Name FROM Employee ORDER BY 1", "1|Jones; 2|Smith; 3|Brown"},
              {"SELECT Last_Name FROM (SELECT Last_Name FROM Employee ORDER BY Pay) T", "error 1033"},
              {"SELECT Last_Name FROM Employee WHERE COUNT(*) > 1", "error 147"},
              {"SELECT SUM(X) FROM (SELECT 2147483647 X UNION ALL SELECT 1) T", "error 8115"},
              {"SELECT CAST(1 AS tinyint) - CAST(2 AS tinyint)", "error 8115"},
              {"SELECT CAST(CAST(1234567 AS float) AS varchar), DATALENGTH(N'ab')", "1.23457e+006|4"},
              {"SELECT Nope FROM Employee", "error 207"},
              {"SELECT * FROM Nope", "error 208"},
              {"SELECT x.Last_Name FROM Employee", "error 4104"},
              {"SELECT Branch_ID FROM Employee, Branch", "error 209"},
              {"SELECT Last_Name FROM Employee WHERE", "error 156"},
              {"SELECT Last_Name FROM Employee ORDER BY 5", "error 108"},
              {"SELECT DISTINCT Last_Name FROM Employee ORDER BY Pay", "error 145"},
              {"SELECT Hired + 1, DATEDIFF(day, Hired, '2/2/2024'), CONVERT(VARCHAR(10), Hired, 101) FROM Employee "
               "WHERE Employee_ID = 1",
               "2024-02-01 00:00:00.000|2|01/31/2024"},
              {"SELECT Employee_ID + '.' FROM Employee WHERE Employee_ID = '3'", "3       ."},
              {"SELECT Pay / 3, Pay * 2, 7 / 2, 7 / 2.0, 7 % 4, 5 / 0 FROM Employee WHERE Employee_ID = '2'", "error 8134"},
              {"SELECT Pay / 3, Pay * 2, 7 / 2, 7 / 2.0, 7 % 4 FROM Employee WHERE Employee_ID = '2'", "6.6666|40.0000|3|3.500000|3"},
          });
}

// The keys are char(6) and char(10), so equal names are padded to different lengths and would not
// match if their stored texts were compared as they are.
TEST(Statements, Joins) {
    // CHI has one row in B, MKE two and GRB none. A condition within ON keeps the left row: CHI
    // has only M = 10, so M > 10 leaves it with NULL instead of dropping it. A query used as a
    // value may give one row at most: M < 30 leaves MKE just its 20, while without that condition
    // MKE's two rows raise error 512. No row at all gives NULL, as for GRB.
    check("CREATE TABLE A (K char(6), N int) CREATE TABLE B (K char(10), M int) INSERT A VALUES ('CHI', 1), ('MKE', "
          "2), "
          "('GRB', 3) INSERT B VALUES ('CHI', 10), ('MKE', 20), ('MKE', 30)",
          {
              {"SELECT N, M FROM A JOIN B ON A.K = B.K ORDER BY M", "1|10; 2|20; 2|30"}, // of other lengths
              {"SELECT N, M FROM A LEFT JOIN B ON A.K = B.K AND M > 10 ORDER BY N, M", "1|NULL; 2|20; 2|30; 3|NULL"},
              {"SELECT N, (SELECT A.N FROM B WHERE B.K = A.K AND M < 30) FROM A ORDER BY N", "1|1; 2|2; 3|NULL"},
              {"SELECT (SELECT A.N FROM B WHERE B.K = A.K) FROM A", "error 512"},
          });
}

// A text asks for more than the server can do, but never for more than it has.
TEST(Statements, LongAndDeepOnes) {
    const Server server;
    const auto session = server.open();
    // Wraps a text depth times: 1 with "NULLIF(" and ", 2)" at depth 2 becomes SELECT
    // NULLIF(NULLIF(1, 2), 2). With an empty before it makes a chain of operators instead.
    const auto nested = [](std::string text, int depth, const std::string& before, const std::string& after) {
        for (int i = 0; i < depth; ++i) text = before + text + after;
        return "SELECT " + text;
    };
    // A long chain of additions must still be worked out: 1 and 800 times 1 more.
    EXPECT_EQ(answer(*session, nested("1", 800, "", " + 1")), "801");
    // The bracket of LEN is closed behind the whole chain, so LEN measures 'a' and 800 times 'b'.
    EXPECT_EQ(answer(*session, nested("LEN('a'", 800, "", " + 'b'") + ")"), "801");
    // Exclusive or with 2 undoes itself every second time: 1, 3, 1 and so on. After 20 times, an
    // even number, 1 is back.
    EXPECT_EQ(answer(*session, nested("1", 20, "", " ^ 2")), "1");
    // 500 of these are refused though 800 additions pass, so the limit isn't one on the number of
    // operators alone. The refusal must come as an error of the statement; the session goes on
    // with the next line.
    EXPECT_EQ(answer(*session, nested("1", 500, "", " ^ 2")), "error 191");
    // Sixty levels are too many for either kind of value, but the number of the error depends on
    // the innermost one: 191 for a number, 8623 for a text.
    EXPECT_EQ(answer(*session, nested("1", 60, "NULLIF(", ", 2)")), "error 191");
    EXPECT_EQ(answer(*session, nested("'a'", 60, "NULLIF(", ", 2)")), "error 8623");
}

// The first cases are refused and must leave the tables as they were; the later ones build on each
// other's rows. With ANSI_WARNINGS OFF the nine-digit key is cut to fit instead of raising error
// 8152, and the row 'Long' is deleted again before the count of 3. INSERT INTO Branch SELECT FROM
// Branch must not read the rows it adds: two become four. After the raise by 1 Smith has 13.5 and
// Jones 21, so Pay > 15 deletes Jones alone. With two aliases of Employee the target is unclear
// (error 8154); with one of them unaliased it is that one.
TEST(Statements, Changes) {
    // Assignments to variables run along with the rows: from 5, @V = V = @V + 1 writes 6, 7 and 8
    // and ends at 8. @Old = V takes the value before the change, 6, while the row gets 7. OUTPUT
    // sees both sides, 7 and 14. IDENTITY in SELECT INTO numbers in the order of ORDER BY, so the
    // highest K gets 5. A product is cut to the type of its column: 7 * 1.5 is stored as 10 and 1
    // * 1.5 as 1. TRUNCATE gives no count and sets the identity back to 100.
    check(people,
          {
              {"INSERT Employee (Employee_ID, Last_Name) VALUES ('1', 'Twice')", "error 2627"},
              {"INSERT Employee (Employee_ID, Last_Name) VALUES ('9', NULL)", "error 515"},
              {"INSERT Employee (Employee_ID, Last_Name, Branch_ID) VALUES ('9', 'Lost', 'XXX')", "error 547"},
              {"INSERT Employee (Employee_ID, Last_Name, Pay) VALUES ('9', 'Poor', -1)", "error 547"},
              {"INSERT Employee (Employee_ID, Last_Name) VALUES ('123456789', 'Long')", "error 8152"},
              {"SET ANSI_WARNINGS OFF INSERT Employee (Employee_ID, Last_Name) VALUES ('123456789', 'Long') SET "
               "ANSI_WARNINGS ON",
               "(1)"},
              {"INSERT Employee (Employee_ID) VALUES ('7', 'x')", "error 110"},
              {"INSERT Branch VALUES ('X')", "error 213"},
              {"INSERT Employee (Employee_ID, Last_Name, Full_Name) VALUES ('7', 'x', 'y')", "error 271"},
              {"DELETE Branch WHERE Branch_ID = 'CHI'", "error 547"},
              {"DELETE Employee WHERE Last_Name = 'long' SELECT COUNT(*) FROM Employee", "(1) / 3"},
              {"INSERT INTO Branch SELECT 'A' + Branch_ID, NULL FROM Branch SELECT COUNT(*) FROM Branch", "(2) / 4"},
              {"UPDATE Employee SET Pay = Pay + 1, Last_Name = UPPER(Last_Name) WHERE Branch_ID = 'chi' SELECT "
               "@@ROWCOUNT",
               "(2) / 2"},
              {"UPDATE E SET Last_Name = B.Name FROM Employee E INNER JOIN Branch B ON B.Branch_ID = E.Branch_ID "
               "WHERE E.Employee_ID = '1'",
               "(1)"},
              {"UPDATE Employee SET Last_Name = RTRIM(Last_Name) + '!' FROM Branch B WHERE Employee.Branch_ID = "
               "B.Branch_ID",
               "(2)"},
              {"SELECT Last_Name FROM Employee ORDER BY Employee_ID", "Chicago!; JONES!; Brown"},
              {"DELETE Employee FROM Branch B WHERE Employee.Branch_ID = B.Branch_ID AND Employee.Pay > 15", "(1)"},
              {"UPDATE Employee SET Pay = B.Pay FROM Employee A, Employee B WHERE A.Employee_ID > B.Employee_ID", "error 8154"},
              {"UPDATE Employee SET Pay = B.Pay FROM Employee, Employee B WHERE Employee.Employee_ID > B.Employee_ID AND 1 = 0", "(0)"},
              {"DELETE FROM Employee FROM Employee E, Branch B WHERE E.Branch_ID = B.Branch_ID", "(1)"},
              {"CREATE TABLE N (K int PRIMARY KEY, V int) INSERT N VALUES (1, 3), (2, 2), (3, 1) UPDATE N SET V = "
               "(SELECT COUNT(*) FROM N O WHERE O.V <= N.V) * 10 SELECT V FROM N ORDER BY K",
               "(3) / (3) / 30; 20; 10"},
              {"DECLARE @V smallint SET @V = 5 UPDATE N SET @V = V = @V + 1 SELECT @V SELECT V FROM N ORDER BY K", "(3) / 8 / 6; 7; 8"},
              {"DECLARE @Old int UPDATE N SET V = V + 1, @Old = V WHERE K = 1 SELECT @Old, V FROM N WHERE K = 1", "(1) / 6|7"},
              {"UPDATE N SET V = V * 2 OUTPUT inserted.K, deleted.V, inserted.V + 0 FROM N JOIN (SELECT 1 X) S ON S.X "
               "< "
               "N.K",
               "2|7|14; 3|8|16 / (2)"},
              {"DECLARE @O TABLE (K int) DELETE N OUTPUT deleted.K INTO @O WHERE K > 1 SELECT * FROM @O", "(2) / 2; 3"},
              {"INSERT N OUTPUT inserted.* VALUES (7, 1), (8, 2)", "7|1; 8|2 / (2)"},
              {"TRUNCATE TABLE Employee SELECT COUNT(*) FROM Employee", "0"},
              {"CREATE TABLE S (A int IDENTITY(100, 10), B int) INSERT S VALUES (1), (2) INSERT S SELECT 3 SELECT A, B FROM S TRUNCATE "
               "TABLE S "
               "INSERT S (B) VALUES (4) SELECT A, @@IDENTITY FROM S",
               "(2) / (1) / 100|1; 110|2; 120|3 / (1) / 100|100"},
              {"SELECT IDENTITY(int, 5, 1) AS Place, K INTO #P FROM N ORDER BY K DESC SELECT Place, K FROM #P", "(3) / 5|8; 6|7; 7|1"},
              {"SELECT IDENTITY(int, 5, 5) AS Place INTO #Q FROM N SELECT * FROM #Q SELECT IDENTITY(int, 1, 1)",
               "(3) / 5; 10; 15 / error 177"},
              {"UPDATE N SET V *= 1.5, K -= 1 SELECT K, V FROM N", "(3) / 0|10; 6|1; 7|3"},
              {"UPDATE A SET V += B.V FROM N A JOIN N B ON B.K = A.K AND B.K = 6 SELECT V FROM N", "(1) / 10; 2; 3"},
              {"UPDATE Employee SET Employee_ID = 'x', Employee_ID = 'y'", "error 264"},
          });
}

// Whether keys are given twice shows when all rows have changed.
TEST(Statements, KeysThatMove) {
    check("CREATE TABLE Number (N int PRIMARY KEY) INSERT Number VALUES (1), (2), (3), (4), (5), (6), (7) "
          "CREATE TABLE T (P int, Line int REFERENCES Number CHECK (Line BETWEEN 1 AND 9), Place varchar(9) UNIQUE, V timestamp, "
          "PRIMARY KEY (P, Line)) "
          "CREATE TABLE Log (What varchar(30)) "
          "INSERT T (P, Line, Place) VALUES (1, 1, 'a'), (1, 2, 'b'), (1, 3, NULL), (2, 1, 'd') "
          "EXECUTE ('CREATE TRIGGER Logs ON T FOR UPDATE AS INSERT Log SELECT STR(d.Line, 1) + STR(i.Line, 2) FROM deleted d JOIN inserted "
          "i ON i.Place = d.Place')",
          {
              {"UPDATE T SET Line = Line + 1 WHERE P = 1 SELECT P, Line, Place FROM T", "(3) / 1|2|a; 1|3|b; 1|4|NULL; 2|1|d"},
              {"SELECT What FROM Log", "1 2; 2 3"},
              {"UPDATE T SET Line = 7 - Line WHERE Line > 2 SELECT P, Line, Place FROM T", "(2) / 1|2|a; 1|4|b; 1|3|NULL; 2|1|d"},
              {"UPDATE T SET Place = CASE Place WHEN 'a' THEN 'b' WHEN 'b' THEN NULL ELSE 'a' END WHERE P = 1 SELECT P, Line, Place FROM T",
               "(3) / 1|2|b; 1|4|NULL; 1|3|a; 2|1|d"},
              {"DECLARE @N int SET @N = 1 UPDATE T SET @N = Line = @N + 1 WHERE P = 1 SELECT @N, MAX(Line) FROM T", "(3) / 4|4"},
              {"BEGIN TRAN UPDATE T SET Line = 3 WHERE P = 1 UPDATE T SET P = 1, Line = 5 - Line SELECT @@TRANCOUNT COMMIT",
               "error 2627 / (4) / 1"},
              {"UPDATE T SET P = 1, Line = Line + 1 WHERE Line < 4", "error 2627"},
              {"UPDATE T SET Line = Line - 1", "error 547"},
              {"UPDATE T SET Line = Line + 4", "error 547"}, // the CHECK would let them
              {"UPDATE T SET Line = Line + 1, Place = Place UPDATE T SET Line = Line - 1", "(4) / (4)"},
              {"SELECT P, Line, Place FROM T SELECT COUNT(*) FROM Log", "1|3|b; 1|2|NULL; 1|1|a; 1|4|d / 16"},
              {"CREATE TABLE O (K int PRIMARY KEY, U int UNIQUE) INSERT O VALUES (1, 9), (2, 8) UPDATE O SET K = K + 1 OUTPUT deleted.U, "
               "inserted.U, inserted.K WHERE U > 0",
               "(2) / 8|8|3; 9|9|2 / (2)"}, // found by U, not in the order of the rows
              {"CREATE TABLE A (K money PRIMARY KEY) CREATE TABLE B (K money REFERENCES A ON UPDATE CASCADE CHECK (K < 9), N int, "
               "PRIMARY KEY (K, N)) INSERT A VALUES (1), (2) INSERT B VALUES (1, 1), (1, 2), (2, 1) EXECUTE ('CREATE TRIGGER Follows ON B "
               "FOR UPDATE AS INSERT Log SELECT STR(i.K, 1) + STR(i.N, 2) FROM inserted i') DELETE Log",
               "(2) / (3) / (16)"},
              {"UPDATE A SET K = 3 - K SELECT * FROM B ORDER BY K, N SELECT What FROM Log ORDER BY What",
               "(2) / 1.0000|1; 2.0000|1; 2.0000|2 / 1 1; 2 1; 2 2"},
              {"UPDATE A SET K = 10 - K", "error 547"},
              {"ALTER TABLE B DROP CONSTRAINT PK__B CREATE TABLE C (K money REFERENCES A ON UPDATE SET NULL) UPDATE A SET K = 3 - K",
               "error 2627"},
          });
}

// A row of C has two parents, and P has children in two tables, so it isn't enough to learn that
// some reference was broken: programs look for the name in the message.
TEST(Statements, ErrorsNameTheConstraint) {
    const Server server;
    const auto session = server.open();
    // P holds 1 and 2, Q holds 1. C uses P's 1, D uses P's 2, so each change below breaks exactly
    // one constraint.
    answer(*session, "CREATE TABLE P (K int CONSTRAINT PK_P PRIMARY KEY) CREATE TABLE Q (K int PRIMARY KEY) "
                     "CREATE TABLE C (A int CONSTRAINT FK_A REFERENCES P, B int CONSTRAINT FK_B REFERENCES Q) "
                     "CREATE TABLE D (A int CONSTRAINT FK_D REFERENCES P) INSERT P VALUES (1), (2) INSERT Q VALUES (1) "
                     "INSERT C VALUES (1, 1) INSERT D VALUES (2)");
    // Asks for the words of the error, as the number 547 is the same for them all, and looks for
    // the name right behind the opening quote, such as constraint "FK_B.
    const auto names = [&](const char* text, const char* constraint) {
        const std::string said = answer(*session, text, true);
        EXPECT_NE(said.find(std::string("constraint \"") + constraint), std::string::npos) << said;
    };
    // A = 1 exists in P, B = 9 is missing in Q; the next line turns it round.
    names("INSERT C VALUES (1, 9)", "FK_B");
    names("INSERT C VALUES (9, 1)", "FK_A");
    // Row 2 of P is used by D alone, row 1 by C alone, so the child table decides which name
    // appears.
    names("DELETE P WHERE K = 2", "FK_D");
    // Within a transaction too the error has to name the constraint, and the change must not be
    // stored by the COMMIT that follows.
    names("BEGIN TRAN UPDATE P SET K = 7 WHERE K = 1 COMMIT", "FK_A");
    // Nothing got through: C still has its single row, and the highest K is 2, not 7.
    EXPECT_EQ(answer(*session, "SELECT COUNT(*) FROM C SELECT MAX(K) FROM P"), "1 / 2");
}

// Temporary tables last from text to text within the session, table variables only for their
// batch. A table made within EXEC ends with it, so #Inner and #Own are unknown outside (error
// 208). While it exists, an inner #U hides the outer one: the SELECT inside finds no row and
// leaves no trace in the answer, and the outer #U still counts 2. The other way round, EXEC may
// drop a table of its caller.
TEST(Statements, TablesOfTheSession) {
    check(
        "CREATE TABLE T (A int, B varchar(5)) INSERT T VALUES (1, 'one'), (2, 'two')",
        {
            {"CREATE TABLE #T (A int, N int IDENTITY) INSERT #T (A) SELECT A FROM T SELECT * FROM #T", "(2) / 1|1; 2|2"},
            {"SELECT N FROM #T ORDER BY A DESC", "2; 1"},
            {"IF OBJECT_ID('tempdb..#T') IS NOT NULL DROP TABLE #T", ""},
            {"SELECT * FROM #T", "error 208"},
            {"SELECT A, B + '!' AS C INTO #U FROM T UNION SELECT 3, 'x' SELECT * FROM #U ORDER BY A", "(3) / 1|one!; 2|two!; 3|x"},
            {"CREATE TABLE N (K int PRIMARY KEY, V int NOT NULL) INSERT N VALUES (1, 5) "
             "SELECT T.A, N.V INTO #L FROM T LEFT JOIN N ON N.K = T.A SELECT * FROM #L ORDER BY A",
             "(1) / (2) / 1|5; 2|NULL"},
            {"DECLARE @T TABLE (K int PRIMARY KEY, V varchar(3)) INSERT @T VALUES (5, 'abc') SELECT V FROM @T t "
             "WHERE t.K = 5",
             "(1) / abc"},
            {"UPDATE #U SET C = B FROM #U a INNER JOIN T tbl ON tbl.A = a.A DELETE #U FROM T WHERE #U.A = T.A AND "
             "T.B = 'one' SELECT C FROM #U ORDER BY A",
             "(2) / (1) / two; x"},
            {"EXEC ('CREATE TABLE #Inner (A int) INSERT #Inner VALUES (1)') SELECT * FROM #Inner", "(1) / error 208"},
            {"EXEC ('CREATE TABLE #U (Own int) SELECT * FROM #U') SELECT COUNT(*) FROM #U EXEC ('DROP TABLE #U CREATE TABLE #Own (A int)')",
             "2"},
            {"SELECT * FROM #Own", "error 208"},
            {"CREATE TABLE #Once (A int)", ""},
            {"SELECT 1 AS A INTO #Once", "error 2714"},
            {"DECLARE @I int = 0 WHILE @I < 2 BEGIN DECLARE @V TABLE (A int) INSERT @V VALUES (1) SET @I += 1 END SELECT COUNT(*) FROM @V",
             "(1) / (1) / 2"},
            {"DECLARE @V TABLE (A int) DECLARE @V TABLE (A int)", "error 134"},
            {"CREATE TABLE #I (K int IDENTITY, A int) BEGIN TRAN INSERT #I VALUES (1) ROLLBACK INSERT #I VALUES (2) SELECT K FROM #I",
             "(1) / (1) / 2"},
        });
}

// Covers procedures, functions and views: how arguments are passed and checked, what comes back
// through OUTPUT and RETURN, how far calls may nest, and what becomes of an INSERT whose rows come
// from EXEC when that fails.
TEST(Statements, Procedures) {
    const Server server;
    const auto session = server.open();
    // Each text is a batch of its own, because the body of a procedure reaches to the end of its
    // batch. Broken must be accepted although Missing doesn't exist; the table is looked for only
    // when the procedure runs. Deep calls itself with one less each time and tells its level at 0.
    for (const char* text : {
             "CREATE TABLE T (A int, B varchar(5)) INSERT T VALUES (1, 'one'), (2, 'two')",
             "CREATE PROCEDURE Find @B varchar(5), @Other int = 5, @Found int = NULL OUTPUT AS\nSET NOCOUNT "
             "ON\nSELECT @Found = A + @Other FROM T WHERE B = @B\nIF @Found IS NULL RETURN 1\nSELECT @B",
             "CREATE PROC Own AS SELECT OBJECT_NAME(@@PROCID)",
             "CREATE PROC Rows AS SELECT A, B FROM T INSERT T VALUES (3, 'three') SELECT COUNT(*), 'rows' FROM T "
             "DELETE T WHERE A = 3",
             "CREATE PROC Broken AS SELECT 1 SELECT * FROM Missing SELECT 2",
             "CREATE PROC Deep @N int AS IF @N > 0 BEGIN DECLARE @M int SET @M = @N - 1 EXEC Deep @M END ELSE SELECT "
             "@@NESTLEVEL",
             "CREATE FUNCTION dbo.fmt_name (@A int, @B varchar(5)) RETURNS varchar(20) AS BEGIN DECLARE @R "
             "varchar(20) SET @R = CONVERT(varchar(5), @A) IF @B <> '' SET @R = @R + ' ' + @B RETURN @R END",
             "CREATE FUNCTION Above (@A int) RETURNS TABLE AS RETURN (SELECT B FROM T WHERE A > @A)",
             "CREATE VIEW Named AS SELECT A, dbo.fmt_name(A, B) AS Name FROM T",
         })
        EXPECT_TRUE(answer(*session, text, true).find("error") == std::string::npos) << answer(*session, text, true);
    // Find 'two' gives 2 + 5 = 7. In the second call @F goes in as 7 and no row matches, so @Found
    // keeps 7, isn't NULL, and the result is 0 instead of 1. Deep 5 runs for 5, 4, 3, 2, 1 and 0,
    // which is level 6. An INSERT from EXEC is all or nothing: if the text fails, even the row 8
    // it inserted itself is gone. sp_executesql returns the error of its last statement, so 8134
    // stays, but 0 follows when a good SELECT comes after the RAISERROR. Later cases use the
    // changed Find, then miss it.
    for (const Case& c : std::initializer_list<Case>{
             {"Find one", "one"},
             {"FIND 'one' , 7", "one"},
             {"EXEC Find two SELECT 5", "two / 5"},
             {"DECLARE @F int, @R int EXECUTE @R = Find 'two', @Found = @F OUTPUT SELECT @F, @R EXEC @R = Find "
              "'none', 1, @F OUT SELECT @F, @R",
              "two / 7|0 / none / 7|0"},
             {"EXEC Find", "error 201"},
             {"EXEC Find 'a', 1, 2, 3", "error 8144"},
             {"EXEC Find 'a', x", "error 8114"},
             {"EXEC Find @Nope = 1", "error 8145"},
             {"EXEC Nowhere 1", "error 2812"},
             {"Own", "Own"},
             {"Rows", "1|one; 2|two / (1) / 3|rows / (1)"},
             {"CREATE TABLE #R (A int, B varchar(5)) INSERT #R EXEC Rows SELECT COUNT(*) FROM #R", "(3) / 3"},
             {"INSERT T EXEC ('INSERT T VALUES (8, ''log'') SELECT 9, ''a'' SELECT 9') SELECT COUNT(*), @@TRANCOUNT FROM T",
              "error 213 / 2|0"},
             {"INSERT T EXEC ('SELECT 9, ''a'' SELECT 1 / 0') SELECT COUNT(*) FROM T", "error 8134 / 2"},
             {"BEGIN TRAN INSERT T EXEC ('SELECT 9, ''a'' ROLLBACK') SELECT COUNT(*), @@TRANCOUNT FROM T COMMIT", "error 3915 / 2|1"},
             {"EXEC Broken SELECT 3", "1 / error 208 / 3"},
             {"EXEC Deep 5", "6"},
             {"EXEC Deep 100", "error 217"},
             {"SELECT dbo.fmt_name(A, B) FROM T SELECT Name FROM Named WHERE A = 2", "1 one; 2 two / 2 two"},
             {"SELECT B FROM dbo.Above(1)", "two"},
             {"DECLARE @S varchar(50) SET @S = 'SELECT B FROM T WHERE A = ' EXEC (@S + '2')", "two"},
             {"DECLARE @N int EXEC sp_executesql N'SELECT @N = COUNT(*) FROM T WHERE A > @A', N'@A int, @N int "
              "OUTPUT', 1, @N OUTPUT SELECT @N",
              "1"},
             {"DECLARE @R int EXEC @R = sp_executesql N'SELECT 7' SELECT @R", "7 / 0"},
             {"DECLARE @R int EXEC @R = sp_executesql N'INSERT T SELECT * FROM T WHERE A = 1 / 0' SELECT @R", "error 8134 / 8134"},
             {"DECLARE @R int EXEC @R = sp_executesql N'RAISERROR(''no'', 16, 1) SELECT 7' SELECT @R", "error 50000 / 7 / 0"},
             {"ALTER PROCEDURE Find AS SELECT 'new'", ""},
             {"Find", "new"},
             {"DROP PROCEDURE Find EXEC Find", "error 2812"},
             {"CREATE PROCEDURE Bad AS SELEC 1", "error 102"},
         })
        EXPECT_EQ(answer(*session, c.text), c.answer) << c.text;
}

// The old type text may be searched with LIKE, cut with SUBSTRING and tested for NULL, but
// whatever has to compare, sort or group its values is refused, each with its own error number.
TEST(Statements, LongTextsAreSearchedNotCompared) {
    // UNION has to compare rows to drop the repeated ones and so is refused, while UNION ALL only
    // appends and passes. The last case has no long text in it: a derived table may not have two
    // columns of one name, even if nobody asks for either.
    check("CREATE TABLE T (X text, F bit) INSERT T VALUES ('abc', 1)",
          {
              {"SELECT F FROM T WHERE X LIKE 'a%' AND X IS NOT NULL AND SUBSTRING(X, 2, 1) = 'b'", "1"},
              {"SELECT F FROM T WHERE X = 'abc'", "error 402"},
              {"SELECT F FROM T WHERE X IN ('abc')", "error 402"},
              {"SELECT X + 'd' FROM T", "error 402"},
              {"SELECT LEN(X) FROM T", "error 8116"},
              {"SELECT MAX(X) FROM T", "error 8117"},
              {"SELECT DISTINCT X FROM T", "error 421"},
              {"SELECT X FROM T ORDER BY 1", "error 306"},
              {"SELECT COUNT(*) FROM T GROUP BY X", "error 306"},
              {"SELECT X FROM T UNION SELECT 'a'", "error 5335"},
              {"SELECT X FROM T UNION ALL SELECT 'a'", "abc; a"},
              {"SELECT * FROM (SELECT 1 A, 2 A) T", "error 8156"},
          });
}

// What an error stops depends on its kind. Division by zero ends its statement and 'on' still
// comes; a failed conversion in WHERE 'a' = 1 ends the batch. CATCH doesn't get a missing table of
// its own level, but does when EXEC runs the text a level below. RAISERROR with severity 10 is a
// message, no error, so it leaves @@ERROR at 0 and isn't in the answer. THROW ends the batch,
// RAISERROR with 16 lets it go on. Constructs that the engine doesn't offer, such as PIVOT, give
// error 50000 instead of a wrong result.
TEST(Statements, Flow) {
    // The loop appends 1, skips 2, appends 3 and leaves at 4, hence 13|4. @@ERROR and @@ROWCOUNT
    // speak of the statement just before, and reading them is a statement too: 50000 is followed
    // by 0, and the 2 rows of the UNION by 1. An assignment from several rows runs once for each,
    // so @S collects 'ab'. In the last case casting 'abc' to a date would fail, so ISDATE has to
    // decide before the cast is tried.
    check("CREATE TABLE T (A int NOT NULL)",
          {
              {"DECLARE @I int, @S varchar(20) SELECT @I = 0, @S = '' WHILE @I < 5 BEGIN SET @I = @I + 1 IF @I = 2 "
               "CONTINUE IF @I = 4 BREAK SET @S = @S + CONVERT(varchar, @I) END SELECT @S, @I",
               "13|4"},
              {"IF EXISTS (SELECT * FROM T) SELECT 1 ELSE SELECT 2", "2"},
              {"IF (@@TRANCOUNT > 0) BEGIN COMMIT TRANSACTION END ELSE BEGIN SELECT 'none' END", "none"},
              {"GOTO Last SELECT 1 Last: SELECT 2", "2"},
              {"BEGIN TRY INSERT T VALUES (NULL) SELECT 'no' END TRY BEGIN CATCH SELECT ERROR_NUMBER() END CATCH "
               "SELECT ERROR_NUMBER()",
               "515 / NULL"},
              {"BEGIN TRY RAISERROR('Bad %s %d', 16, 3, 'thing', 7) END TRY BEGIN CATCH SELECT ERROR_MESSAGE(), "
               "ERROR_STATE() END CATCH",
               "Bad thing 7|3"},
              {"BEGIN TRY SELECT * FROM Nowhere END TRY BEGIN CATCH SELECT 'not here' END CATCH", "error 208"},
              {"BEGIN TRY EXEC ('SELECT * FROM Nowhere') END TRY BEGIN CATCH SELECT ERROR_PROCEDURE() END CATCH", "NULL"},
              {"BEGIN TRY EXEC ('SELECT 1/0') END TRY BEGIN CATCH THROW END CATCH", "error 8134"},
              {"RAISERROR('x', 16, 1) SELECT @@ERROR SELECT @@ERROR", "error 50000 / 50000 / 0"},
              {"RAISERROR('only told', 10, 1) SELECT @@ERROR", "0"},
              {"SELECT 1/0 SELECT 'on'", "error 8134 / on"},
              {"SELECT 1 WHERE 'a' = 1 SELECT 'on'", "error 245"},
              {"DECLARE C CURSOR FOR SELECT 1 UNION SELECT 2 DECLARE @A int, @S int SET @S = 0 OPEN C FETCH NEXT "
               "FROM C INTO @A WHILE @@FETCH_STATUS = 0 BEGIN SET @S = @S + @A FETCH NEXT FROM C INTO @A END CLOSE C "
               "DEALLOCATE C SELECT @S",
               "3"},
              {"SELECT @Nope", "error 137"},
              {"SELECT * FROM T PIVOT (SUM(A) FOR A IN ([1])) P", "error 50000"},
              {"SELECT A FROM T GROUP BY A WITH ROLLUP", "error 50000"},
              {"SELECT FORMAT(1, 'N')", "error 50000"},
              {"DECLARE @A int SELECT @A = * FROM T", "error 102"},
              {"THROW 50001, 'gone', 3 SELECT 'no'", "error 50001"},
              {"BEGIN TRY EXEC ('THROW 50001, ''x'', 3') END TRY BEGIN CATCH SELECT ERROR_STATE() END CATCH SELECT 1", "3 / 1"},
              {"DECLARE @A int DECLARE @A int", "error 134"},
              {"DECLARE @S varchar(100) SET @S = '' SELECT @S = @S + X FROM (SELECT 'a' X UNION SELECT 'b') T SELECT "
               "@S",
               "ab"},
              {"DECLARE @T tinyint SET @T = 300", "error 220"},
              {"DECLARE @A int SELECT 1 UNION SELECT 2 SELECT @@ROWCOUNT SELECT @@ROWCOUNT SET @A = 7 SELECT @A, @@ROWCOUNT",
               "1; 2 / 2 / 1 / 7|1"},
              {"SELECT 1 UNION SELECT 2 SET NOCOUNT OFF SELECT @@ROWCOUNT", "1; 2 / 0"},
              {"SELECT CONVERT(varchar(9), 777) + CONVERT(varchar(9), @@TRANCOUNT) + CONVERT(varchar(12), @@TEXTSIZE)", "77702147483647"},
              {"SELECT 2147483647 + 1", "error 8115"},
              {"BEGIN SELECT 1", "error 102"},
              {"DECLARE @D varchar(9) = 'abc' IF ISDATE(@D) = 1 AND CAST(@D AS datetime) > 0 OR ISDATE(@D) = 0 OR @D > 5 SELECT 'told'",
               "told"},
          });
}

// Texts that differ in their literals share one translation, but where a literal shapes it.
TEST(Statements, SharedTranslations) {
    // Neighbouring cases differ in a literal only, and in this order the second would show a
    // translation wrongly taken from the first. LEFT(B, 2) makes one group of both rows, LEFT(B,
    // 3) two. ORDER BY 1 and ORDER BY 2 name different columns, and varchar(2) cuts 'abc' where
    // varchar(3) keeps 'abd' whole. The literals 'x' and 'longer' are plain values and must come
    // out as given, even if the text around them is shared.
    check("CREATE TABLE T (A int, B varchar(9)) INSERT T VALUES (1, 'abc'), (2, 'abd')",
          {
              {"IF 1 = 2 SELECT LEFT(B, 1), COUNT(*) FROM T GROUP BY LEFT(B, 1)", ""},
              {"IF 1 = 1 SELECT LEFT(B, 2), COUNT(*) FROM T GROUP BY LEFT(B, 2)", "ab|2"},
              {"IF 1 = 1 SELECT LEFT(B, 3), COUNT(*) FROM T GROUP BY LEFT(B, 3)", "abc|1; abd|1"},
              {"SELECT A, B FROM T ORDER BY 1 DESC", "2|abd; 1|abc"},
              {"SELECT A, B FROM T ORDER BY 2", "1|abc; 2|abd"},
              {"SELECT TOP 1 A FROM T WHERE B > 'a'", "1"},
              {"SELECT TOP 2 A FROM T WHERE B > 'abc'", "2"},
              {"SELECT CONVERT(varchar(2), B) + '1' FROM T WHERE A = 1", "ab1"},
              {"SELECT CONVERT(varchar(3), B) + '22' FROM T WHERE A = 2", "abd22"},
              {"SELECT 'x' AS Name WHERE 1 = 1", "x"},
              {"SELECT 'longer' AS Name WHERE 1 = 1", "longer"},
          });
}

// An inner COMMIT only lowers @@TRANCOUNT, from 2 to 1; the ROLLBACK then undoes the rows of both
// levels. A duplicate key fails alone, so 5 and 6 are stored beside 1. With XACT_ABORT ON the same
// error undoes the transaction and ends the batch: 7 is gone, 8 is never tried, and the count
// stays 3. ROLLBACK takes the name of the outermost transaction only; the name of an inner one is
// error 6401.
TEST(Statements, Transactions) {
    // A failed conversion within TRY leaves a transaction that can only be rolled back:
    // XACT_STATE() is -1, and a batch that ends without doing so gets error 3998. Temporary tables
    // follow a rollback, table variables keep their rows. Identity numbers are never handed back:
    // after 1 and 2 are undone come 3, an undone 4, and 5. Only TRUNCATE or a new table starts
    // again at 1, even if a rolled back transaction has drawn numbers just before.
    check(
        "CREATE TABLE T (A int PRIMARY KEY)",
        {
            {"COMMIT", "error 3902"},
            {"ROLLBACK TRAN", "error 3903"},
            {"BEGIN TRAN INSERT T VALUES (1) BEGIN TRAN INSERT T VALUES (2) COMMIT SELECT @@TRANCOUNT ROLLBACK "
             "SELECT @@TRANCOUNT, COUNT(*) FROM T",
             "(1) / (1) / 1 / 0|0"},
            {"BEGIN TRAN INSERT T VALUES (1) SAVE TRAN Here INSERT T VALUES (2) ROLLBACK TRAN Here COMMIT SELECT A "
             "FROM T",
             "(1) / (1) / 1"},
            {"BEGIN TRAN INSERT T VALUES (5) INSERT T VALUES (1) INSERT T VALUES (6) COMMIT SELECT COUNT(*) FROM T",
             "(1) / error 2627 / (1) / 3"},
            {"DECLARE @N varchar(9) SET @N = 'Name' BEGIN TRAN @N BEGIN TRAN Other ROLLBACK TRAN Other ROLLBACK TRAN @N SELECT @@TRANCOUNT",
             "error 6401 / 0"},
            {"SET XACT_ABORT ON BEGIN TRAN INSERT T VALUES (7) INSERT T VALUES (1) INSERT T VALUES (8) COMMIT", "(1) / error 2627"},
            {"SELECT COUNT(*), @@TRANCOUNT FROM T", "3|0"},
            {"BEGIN TRAN EXEC ('CREATE TABLE #G (A int) INSERT T VALUES (50)') ROLLBACK CREATE TABLE #G (A int) "
             "SELECT COUNT(*) FROM #G",
             "(1) / 0"},
            {"BEGIN TRY BEGIN TRAN SELECT @@SPID WHERE 'a' = 1 END TRY BEGIN CATCH SELECT XACT_STATE() ROLLBACK "
             "END CATCH",
             "-1"},
            {"BEGIN TRAN CREATE TABLE U (A int) ROLLBACK SELECT * FROM U", "error 208"},
            {"CREATE PROC Opens AS BEGIN TRAN", ""},
            {"SET XACT_ABORT OFF EXEC Opens SELECT @@TRANCOUNT ROLLBACK", "error 266 / 1"},
            {"CREATE TABLE #A (A int) INSERT #A VALUES (1) BEGIN TRAN DROP TABLE #A ROLLBACK SELECT A FROM #A", "(1) / 1"},
            {"DECLARE @V TABLE (A int) BEGIN TRAN INSERT @V VALUES (1) ROLLBACK SELECT A FROM @V", "(1) / 1"},
            {"CREATE TABLE I (K int IDENTITY, A int UNIQUE) BEGIN TRAN INSERT I VALUES (1), (2) ROLLBACK INSERT I VALUES (3) BEGIN TRAN "
             "SAVE "
             "TRAN S INSERT I VALUES (4) ROLLBACK TRAN S INSERT I VALUES (5) COMMIT SELECT K, A, @@IDENTITY FROM I",
             "(2) / (1) / (1) / (1) / 3|3|5; 5|5|5"},
            {"BEGIN TRAN INSERT I VALUES (6) ROLLBACK TRUNCATE TABLE I INSERT I VALUES (7) SELECT K FROM I", "(1) / (1) / 1"},
            {"BEGIN TRAN INSERT I VALUES (8) ROLLBACK DROP TABLE I CREATE TABLE I (K int IDENTITY, A int) INSERT I VALUES (9) SELECT K "
             "FROM I",
             "(1) / (1) / 1"},
            {"BEGIN TRAN BEGIN TRY SELECT 1 WHERE 'a' = 1 END TRY BEGIN CATCH SELECT 'caught' END CATCH", "caught / error 3998"},
        });
}

// Three triggers on one table change it, refuse changes and keep a log, so both their order and
// their effect on each other can be read from the log.
TEST(Statements, Triggers) {
    const Server server;
    const auto session = server.open();
    // CREATE TRIGGER needs a batch of its own. T_Log changes T itself, but only if B was in the
    // statement; its update sets Changed alone, which UPDATE(B) tells apart. T_Guard undoes the
    // deletion of row 1. T_Last was made last and writes after T_Log.
    for (const char* text : {
             "CREATE TABLE T (A int, B varchar(9), Changed int DEFAULT 0) CREATE TABLE Log (What varchar(30), N int "
             "IDENTITY)",
             "CREATE TRIGGER T_Log ON T AFTER INSERT, UPDATE, DELETE AS SET NOCOUNT ON INSERT Log (What) SELECT 'new "
             "' + B FROM inserted INSERT Log (What) SELECT 'old ' + B FROM deleted IF UPDATE(B) UPDATE T SET Changed "
             "= T.Changed + 1 FROM T, inserted I WHERE T.A = I.A",
             "CREATE TRIGGER T_Guard ON T FOR DELETE AS IF EXISTS (SELECT * FROM deleted WHERE A = 1) BEGIN "
             "RAISERROR('not this one', 16, 1) ROLLBACK TRAN END",
             "CREATE TRIGGER T_Last ON T FOR UPDATE, DELETE AS SET NOCOUNT ON INSERT Log (What) SELECT 'gone ' + B "
             "FROM "
             "deleted",
         })
        EXPECT_EQ(answer(*session, text, true), "");
    // Row 2 gets Changed = 1 by the insert and 2 when B changes; changing A leaves it at 2. An
    // insert logs 'new one; new two', then T_Log's own update calls T_Last, which adds 'gone one;
    // gone two'. When B becomes 'three', that inner call comes first with the value already
    // changed, so 'gone three' stands before 'gone two'. What was logged while deleting row 1 is
    // missing, because the ROLLBACK in T_Guard took it back together with the deletion, and the
    // batch ended there.
    for (const Case& c : std::initializer_list<Case>{
             {"INSERT T (A, B) VALUES (1, 'one'), (2, 'two')", "(2)"},
             {"UPDATE T SET B = 'three' WHERE A = 2", "(1)"},
             {"UPDATE T SET A = 3 WHERE A = 2", "(1)"},
             {"SELECT A, B, Changed FROM T", "1|one|1; 3|three|2"},
             {"DELETE T WHERE A = 3", "(1)"},
             {"DELETE T WHERE A = 1 SELECT 1", "error 50000"},
             {"SET NOCOUNT ON CREATE TABLE U (K int) INSERT U VALUES (1), (2) SET NOCOUNT OFF", ""},
             {"CREATE TRIGGER U_Shows ON U FOR UPDATE AS SELECT I.K, D.K FROM inserted I, deleted D WHERE I.K > 8 IF "
              "EXISTS (SELECT * FROM inserted WHERE K = 0) SELECT 1 / K FROM inserted",
              ""},
             {"UPDATE U SET K = 9 WHERE K = 1", "9|1 / (1)"}, // what a trigger selects comes before the count
             {"ALTER TABLE U DISABLE TRIGGER ALL UPDATE U SET K = 9 WHERE K = 9 SELECT is_disabled FROM sys.triggers WHERE name = "
              "'U_Shows'",
              "(1) / 1"},
             {"ENABLE TRIGGER U_Shows ON U UPDATE U SET K = 9 WHERE K = 9 DISABLE TRIGGER U_Show ON U", "9|9 / (1) / error 4920"},
             {"BEGIN TRAN UPDATE U SET K = 5 WHERE K = 2 UPDATE U SET K = 0 WHERE K = 9 SELECT 'never'",
              "(1) / error 8134"}, // its errors undo the transaction and end the batch
             {"SELECT @@TRANCOUNT, K FROM U", "0|9; 0|2"},
             {"SELECT COUNT(*) FROM T SELECT What FROM Log ORDER BY N",
              "1 / new one; new two; gone one; gone two; new three; old two; gone three; gone two; new three; old "
              "three; gone three; old three; gone three"},
         })
        EXPECT_EQ(answer(*session, c.text), c.answer) << c.text;
}

// What goes or changes with a row of another table calls its triggers too, those of the children first.
TEST(Statements, TriggersOnCascades) {
    const Server server;
    const auto session = server.open();
    // The first text switches the counts off for the whole session, so the answer at the end holds
    // just the log. Deleting from A takes rows of B along, and these set B_K in C to NULL. OfB
    // would log 'never' if UPDATE(K) were true: the cascade changes A_K only, so it must not be.
    for (const char* text : {"SET NOCOUNT ON CREATE TABLE Log (What varchar(30), N int IDENTITY) CREATE TABLE A (K int PRIMARY KEY) "
                             "CREATE TABLE B "
                             "(K int PRIMARY KEY, A_K int REFERENCES A ON DELETE CASCADE ON UPDATE CASCADE) CREATE TABLE C (K int, B_K "
                             "int "
                             "REFERENCES B ON DELETE SET NULL) INSERT A VALUES (1), (2) INSERT B VALUES (10, 1), (12, 2) INSERT C "
                             "VALUES (100, 10)",
                             "CREATE TRIGGER OfA ON A AFTER DELETE AS INSERT Log (What) SELECT 'A gone' FROM deleted",
                             "CREATE TRIGGER OfB ON B AFTER DELETE, UPDATE AS INSERT Log (What) SELECT 'B ' + CASE WHEN EXISTS (SELECT "
                             "* FROM "
                             "inserted) THEN 'moved' ELSE 'gone' END FROM deleted IF UPDATE(K) INSERT Log (What) VALUES ('never')",
                             "CREATE TRIGGER OfC ON C AFTER UPDATE AS IF UPDATE(B_K) INSERT Log (What) SELECT 'C alone' FROM inserted "
                             "WHERE B_K IS "
                             "NULL"})
        EXPECT_EQ(answer(*session, text, true), "");
    // Deleting 1 from A deletes row 10 of B, which empties B_K of row 100 in C; the log has them
    // from the bottom up. Changing the remaining key 2 to 3 changes A_K in row 12 of B, so OfB
    // sees inserted rows and logs 'moved'. OfC is not called by that, as no K of B has changed.
    EXPECT_EQ(answer(*session, "DELETE A WHERE K = 1 UPDATE A SET K = 3 SELECT What FROM Log ORDER BY N"),
              "C alone; B gone; A gone; B moved");
}

// A trigger's change of its own table doesn't call the trigger again, but the others of the table, and these may.
TEST(Statements, TriggersThatCallOneAnother) {
    const Server server;
    const auto session = server.open();
    // TA stops when it is already running further up, TB has no such guard. They can be called by
    // each other's updates but not directly by their own.
    for (const char* text :
         {"SET NOCOUNT ON CREATE TABLE T (K int, A int, B int) INSERT T VALUES (1, 0, 0)",
          "CREATE TRIGGER TA ON T AFTER UPDATE AS IF TRIGGER_NESTLEVEL(OBJECT_ID('TA')) > 1 RETURN UPDATE T SET A = A + 1",
          "CREATE TRIGGER TB ON T AFTER UPDATE AS UPDATE T SET B = B + 1"})
        EXPECT_EQ(answer(*session, text, true), "");
    // TA sets A to 1, which calls TB: B is 1, and the TA called from there returns. Then the
    // statement's own TB sets B to 2 and calls TA, which now runs as the only one: A is 2, TB
    // follows with B at 3, and the last TA returns. Outside a trigger the level is 0.
    EXPECT_EQ(answer(*session, "UPDATE T SET K = 2 SELECT K, A, B, TRIGGER_NESTLEVEL() FROM T"), "2|2|3|0");
    // Without the guard each calls the other again and again, until the limit on nesting ends it
    // with error 217.
    EXPECT_EQ(answer(*session, "ALTER TRIGGER TA ON T AFTER UPDATE AS UPDATE T SET A = A + 1", true), "");
    EXPECT_EQ(answer(*session, "UPDATE T SET K = 3"), "error 217");
}

// The SET options stay on for the cases that follow, so the first two cases must run before the
// third, which switches them off: there NULL equals nothing and makes any concatenation NULL.
TEST(Statements, Options) {
    // With ANSI_NULLS OFF a comparison with NULL finds the row whose A is NULL, and <> finds the
    // other; the same holds for variables that are NULL, so @A <> @B is true for NULL and 1, and
    // @A <> @A is not. NOT IN with both values finds none, which shows as the trailing " / ". With
    // the other option off, NULL counts as empty text: 'a' + NULL + 'b' is 'ab'. ROWCOUNT 1 cuts
    // the first result, and 0 lifts the limit again.
    check("CREATE TABLE T (A varchar(5), B int) INSERT T VALUES ('x', 1), (NULL, 2)",
          {
              {"SELECT B FROM T WHERE A = NULL", ""},
              {"SELECT 'a' + NULL", "NULL"},
              {"SET ANSI_NULLS OFF SET CONCAT_NULL_YIELDS_NULL OFF", ""},
              {"SELECT B FROM T WHERE A = NULL SELECT B FROM T WHERE A <> NULL", "2 / 1"},
              {"DECLARE @A varchar(5) SELECT B FROM T WHERE A = @A SET @A = 'x' SELECT B FROM T WHERE A = @A", "2 / 1"},
              {"SELECT B FROM T WHERE A IN ('x', NULL) SELECT B FROM T WHERE A NOT IN ('x', NULL)", "1; 2 / "},
              {"DECLARE @A int, @B int SET @B = 1 IF @A <> @B SELECT 'other' IF @A <> @A SELECT 'never'", "other"},
              {"SELECT 'a' + A + 'b' FROM T", "axb; ab"},
              {"SET ROWCOUNT 1 SELECT B FROM T SET ROWCOUNT 0 SELECT B FROM T", "1 / 1; 2"},
              {"SET NOCOUNT ON INSERT T VALUES ('y', 3)", ""},
              {"SET NONSENSE ON", "error 195"},
          });
}

// Each change of the table has to respect the rows that are there. A new NOT NULL column fills
// them with its default of 7, after which a CHECK of C > 10 is refused. B can't become a datetime
// while it holds 'x', nor get a unique index while both rows hold the same 'x'. After B = A they
// are '5' and '100', so the index is made and a second '5' is refused. A unique index takes one
// NULL, not two.
TEST(Statements, Definitions) {
    // The key counts from 100; giving a value for it needs IDENTITY_INSERT. A column with a
    // default can't be dropped before its default, which is a constraint of its own. E's has a
    // generated name, so the text looks it up in the catalogue and drops both constraints and
    // columns in one statement; IF EXISTS then passes over what is already gone. A table that
    // another refers to can't be truncated, even while Child has no rows. T itself can be dropped
    // only once Child is gone.
    check(
        "CREATE TABLE T (A int IDENTITY(100, 1) PRIMARY KEY, B varchar(5))",
        {
            {"INSERT T VALUES ('x') SELECT @@IDENTITY, SCOPE_IDENTITY(), IDENT_CURRENT('T')", "(1) / 100|100|100"},
            {"INSERT T (A, B) VALUES (5, 'x')", "error 544"},
            {"SET IDENTITY_INSERT T ON INSERT T (A, B) VALUES (5, 'x') SET IDENTITY_INSERT T OFF SELECT A FROM T", "(1) / 5; 100"},
            {"ALTER TABLE T ADD C int NOT NULL DEFAULT 7, D money SELECT * FROM T", "5|x|7|NULL; 100|x|7|NULL"},
            {"ALTER TABLE T ADD CONSTRAINT CK CHECK (C > 10)", "error 547"},
            {"ALTER TABLE T ALTER COLUMN C varchar(10) SELECT C + '!' FROM T", "7!; 7!"},
            {"ALTER TABLE T DROP COLUMN D SELECT * FROM T WHERE A = 5", "5|x|7"},
            {"ALTER TABLE T ALTER COLUMN B datetime", "error 241"},
            {"ALTER TABLE T ADD E int DEFAULT 3, F int CONSTRAINT DF_F DEFAULT 4 ALTER TABLE T DROP COLUMN E", "error 5074"},
            {"DECLARE @D sysname SELECT @D = D.name FROM sys.default_constraints D JOIN sys.columns C ON C.default_object_id = D.object_id "
             "WHERE D.parent_object_id = OBJECT_ID('T') AND C.name = 'E' EXECUTE ('ALTER TABLE T DROP CONSTRAINT ' + @D + ', DF_F, COLUMN "
             "E, F') ALTER TABLE T DROP COLUMN IF EXISTS F ALTER TABLE T DROP CONSTRAINT IF EXISTS DF_F SELECT TOP 1 * FROM T",
             "5|x|7"},
            {"CREATE UNIQUE INDEX I ON T (B)", "error 1505"},
            {"UPDATE T SET B = A CREATE UNIQUE INDEX I ON T (B) INSERT T (B) VALUES ('5')", "(2) / error 2601"},
            {"INSERT T (B) VALUES (NULL) INSERT T (B) VALUES (NULL)", "(1) / error 2601"},
            {"CREATE TABLE Child (A int REFERENCES T) TRUNCATE TABLE T", "error 4712"},
            {"SELECT C.CONSTRAINT_TYPE, K.COLUMN_NAME FROM INFORMATION_SCHEMA.TABLE_CONSTRAINTS C JOIN INFORMATION_SCHEMA.KEY_COLUMN_USAGE "
             "K ON K.CONSTRAINT_NAME = C.CONSTRAINT_NAME ORDER BY 1 SELECT I.name, C.name FROM sys.indexes I JOIN sys.index_columns IC ON "
             "IC.object_id = I.object_id AND IC.index_id = I.index_id JOIN sys.columns C ON C.object_id = I.object_id AND C.column_id = "
             "IC.column_id WHERE I.is_primary_key = 0",
             "FOREIGN KEY|A; PRIMARY KEY|A / I|B"},
            {"DROP TABLE Child DROP INDEX T.I CREATE TABLE T (A int)", "error 2714"},
            {"DROP TABLE T DROP TABLE T", "error 3701"},
            {"CREATE TYPE YESNO FROM tinyint NOT NULL CREATE TABLE Y (F YESNO) INSERT Y VALUES (1) SELECT F FROM Y", "(1) / 1"},
            {"CREATE TABLE Z (F Unknown)", "error 2715"},
        });
}

// Else deleting a parent reads all rows that may belong to it.
TEST(Statements, ReferencesKeepAnIndex) {
    const Server server;
    const auto session = server.open();
    // Asks SQLite itself, over a connection of its own beside the session, for the names of the
    // indexes that belong to Child, each followed by a blank.
    const auto indexes = [&] {
        sqlite3* file = nullptr;
        std::string names;
        const auto add = [](void* all, int, char** values, char**) {
            *static_cast<std::string*>(all) += std::string(values[0]) + " ";
            // Anything but 0 would make sqlite3_exec stop after the first name.
            return 0;
        };
        sqlite3_open(server.file().c_str(), &file);
        sqlite3_exec(file, "SELECT name FROM sqlite_schema WHERE name LIKE 'Child.%' ORDER BY 1", add, &names, nullptr);
        sqlite3_close(file);
        return names;
    };
    // The columns of U begin with A, the column of the reference, so this index can also find the
    // children of a parent.
    answer(*session, "CREATE TABLE Parent (A int IDENTITY PRIMARY KEY) "
                     "CREATE TABLE Child (A int CONSTRAINT FK REFERENCES Parent, B int, CONSTRAINT U UNIQUE (A, B))");
    // So there is no Child.FK yet; a second index on the same column would only slow down each
    // change.
    EXPECT_EQ(indexes(), "Child.U Child.U.null ");
    answer(*session, "ALTER TABLE Child DROP CONSTRAINT U");
    // When U goes, the reference would be left without an index, and one named after the
    // constraint takes its place.
    EXPECT_EQ(indexes(), "Child.FK ");
    answer(*session, "CREATE INDEX I ON Child (A)");
    // An index that the user makes on A replaces it again, and dropping that one in turn brings it
    // back.
    EXPECT_EQ(indexes(), "Child.I ");
    answer(*session, "DROP INDEX Child.I");
    EXPECT_EQ(indexes(), "Child.FK ");
}

// Programs ask the catalogue about their own tables, through the old names such as sysobjects as
// well as sys.objects and INFORMATION_SCHEMA. Names are found without regard to case, with or
// without brackets and owner. The fifth case drops T, so from there on U and its one column are
// all that is listed.
TEST(Statements, Catalogue) {
    // The types of a view's columns are worked out from its expressions: 1.5 is numeric, and char
    // plus text is varchar. A view is checked when it is made, so an unknown column fails at once.
    // A procedure that reads a catalogue column which the engine doesn't have can still be
    // created, and fails only when it is run. USE master is accepted, and the error comes from the
    // second USE. The catalogue can be read but not written, hence error 259.
    check("CREATE TABLE T (A int, B varchar(5)) CREATE TABLE U (C char(3) PRIMARY KEY)",
          {
              {"SELECT Name FROM SYSOBJECTS WHERE Type = 'U' ORDER BY 1", "T; U"},
              {"SELECT c.name, t.name, c.length FROM syscolumns c, systypes t WHERE c.id = OBJECT_ID('dbo.T') AND "
               "t.xusertype = c.xusertype ORDER BY colid",
               "A|int|4; B|varchar|5"},
              {"SELECT COUNT(*) FROM master..sysdatabases WHERE name = 'MASTER'", "1"},
              {"SELECT COUNT(*) FROM master..sysprocesses WHERE spid = @@SPID", "1"},
              {"IF EXISTS (SELECT * FROM sys.objects WHERE object_id = OBJECT_ID(N'[dbo].[T]') AND type IN (N'U')) "
               "DROP TABLE [dbo].[T] SELECT OBJECT_ID('T')",
               "NULL"},
              {"SELECT COLUMN_NAME, DATA_TYPE, CHARACTER_MAXIMUM_LENGTH FROM INFORMATION_SCHEMA.COLUMNS", "C|char|3"},
              {"CREATE VIEW V AS SELECT A.C, 1.5 AS N, A.C + 'x' AS Long FROM U A", ""},
              {"SELECT COLUMN_NAME, DATA_TYPE FROM INFORMATION_SCHEMA.COLUMNS C JOIN INFORMATION_SCHEMA.VIEWS V ON V.TABLE_NAME = "
               "C.TABLE_NAME ORDER BY ORDINAL_POSITION",
               "C|char; N|numeric; Long|varchar"},
              {"DROP VIEW V SELECT COUNT(*) FROM sys.columns", "1"},
              {"CREATE VIEW V AS SELECT Nowhere FROM U", "error 207"},
              {"USE master USE nowhere", "error 911"},
              {"UPDATE sysobjects SET name = 'x'", "error 259"},
              {"CREATE PROCEDURE Later AS SELECT type_desc FROM sys.triggers", ""}, // a server has it
              {"EXECUTE Later", "error 50000"},
              {"SELECT * FROM other..T", "error 208"},
          });
}

// A broken definition of a system table shows only when somebody reads it. This reads every column
// of each one in the list, and looks for errors alone, not at what the rows say.
TEST(Statements, EverySystemTableAnswers) {
    const Server server;
    const auto session = server.open();
    // The database holds no objects of the test's own, so none of their names can bring the word
    // "error" into an answer.
    for (const char* name : {"sysobjects",
                             "sys.objects",
                             "sys.tables",
                             "sys.procedures",
                             "sys.views",
                             "syscolumns",
                             "sys.columns",
                             "systypes",
                             "sysindexes",
                             "sys.indexes",
                             "sys.index_columns",
                             "sys.foreign_keys",
                             "syscomments",
                             "sys.sql_modules",
                             "sysusers",
                             "master..syslogins",
                             "sys.sql_logins",
                             "master..sysdatabases",
                             "sys.databases",
                             "sys.database_files",
                             "master..sysprocesses",
                             "INFORMATION_SCHEMA.TABLES",
                             "INFORMATION_SCHEMA.COLUMNS",
                             "INFORMATION_SCHEMA.TABLE_CONSTRAINTS",
                             "INFORMATION_SCHEMA.VIEWS",
                             "INFORMATION_SCHEMA.PARAMETERS",
                             "INFORMATION_SCHEMA.ROUTINES"})
        EXPECT_EQ(answer(*session, std::string("SELECT * FROM ") + name, true).find("error"), std::string::npos) << name;
}

// Searching needs a full-text index, which in turn needs the name of a unique key. Once there, it
// has to follow the table: rows 3 and 4 are found right after they were added, and after the
// update of row 1 its new word counts.
TEST(Statements, FullText) {
    // CONTAINS takes words as they are: 'weld*' finds 'welder' in row 1, and C++ and C# keep their
    // signs, while 'audit##' is found as 'audit'. FORMSOF(INFLECTIONAL) and FREETEXT also take
    // other forms of a word: 'weld' finds 'welding' and 'typed' finds 'typing' in row 2, but
    // 'welder' in row 1 is another word and isn't found. FREETEXT passes over words like 'the'; a
    // CONTAINS of nothing else is error 7619. The keys in the answers are char(8) and keep their
    // blanks.
    check(
        "CREATE TABLE Resume (Employee_ID char(8) NOT NULL CONSTRAINT PK_Resume PRIMARY KEY, Resume_Text text) "
        "INSERT Resume VALUES ('1', 'Senior welder and machine operator'), ('2', 'Office clerk, typing, welding "
        "basics')",
        {
            {"SELECT Employee_ID FROM Resume WHERE CONTAINS(Resume_Text, 'welder')", "error 7601"},
            {"CREATE FULLTEXT INDEX ON Resume (Resume_Text) KEY INDEX PK_Resume", ""},
            {"SELECT Employee_ID FROM Resume WHERE CONTAINS(Resume_Text, 'welder')", "1       "},
            {"INSERT Resume VALUES ('3', 'C++, c#; vitamin C') SELECT COUNT(*) FROM Resume WHERE "
             "CONTAINS(Resume_Text, "
             "'\"C++\" AND C#')",
             "(1) / 1"},
            {"INSERT Resume VALUES ('4', 'audit## ') SELECT COUNT(*) FROM Resume WHERE CONTAINS(*, 'audit')", "(1) / 1"},
            {"SELECT COUNT(*) FROM Resume WHERE FREETEXT(*, 'the and audits of an audit')", "1"},
            {"SELECT Employee_ID FROM Resume WHERE FREETEXT(*, 'clerks machinery') OR FREETEXT(*, 'operators') ORDER BY 1",
             "1       ; 2       "},
            {"SELECT Employee_ID FROM Resume WHERE CONTAINS(*, 'FORMSOF(INFLECTIONAL, weld, \"typed\")')", "2       "},
            {"SELECT COUNT(*) FROM Resume WHERE CONTAINS(*, '\"weld*\" AND NOT clerk')", "1"},
            {"SELECT [KEY] FROM CONTAINSTABLE(Resume, *, '\"machine operator\" or \"typing\"') ORDER BY [KEY] DESC", "2       ; 1       "},
            {"UPDATE Resume SET Resume_Text = 'pilot' WHERE Employee_ID = '1' SELECT COUNT(*) FROM Resume WHERE "
             "CONTAINS(Resume_Text, 'welder OR pilot')",
             "(1) / 1"},
            {"SELECT 1 FROM Resume WHERE CONTAINS(Resume_Text, 'the')", "error 7619"},
            {"SELECT 1 FROM Resume WHERE CONTAINS(Resume_Text, 'welder AND (')", "error 7630"},
        });
}

// A login lets somebody connect, a user lets that login into the database. ann gets both, bob only
// the first.
TEST(Statements, Logins) {
    const Server server;
    const auto owner = server.open();
    EXPECT_EQ(answer(*owner,
                     "EXEC sp_addlogin 'ann', 'secret' EXEC sp_adduser 'ann', 'ann', 'CALVANE_USER' CREATE LOGIN bob "
                     "WITH PASSWORD = 'b', CHECK_POLICY = OFF",
                     true),
              "");
    // Opens a new session each time, so it shows what is stored now. Gives the login and user
    // name, or just the number of the error that opening threw.
    const auto login = [&](const char* user, const char* password) {
        engine::Login l;
        l.file = server.file();
        l.user = user;
        l.password = password;
        try {
            return answer(*engine::Session::open(l), "SELECT SYSTEM_USER, USER");
        } catch (const engine::Error& error) {
            return std::to_string(error.message.number);
        }
    };
    EXPECT_EQ(login("ann", "wrong"), "18456");
    // The name is found without regard to case and comes back as it was created; the wrong
    // password in the line before fails as it should.
    EXPECT_EQ(login("ANN", "secret"), "ann|ann");
    EXPECT_EQ(login("bob", "b"), "4060"); // no user of this database
    // The owner may set a password without knowing the old one, so NULL is enough here. ann
    // herself must give the right one, as shown further down.
    EXPECT_EQ(answer(*owner, "sp_password NULL, 'new', 'ann'"), "");
    EXPECT_EQ(login("ann", "new"), "ann|ann");
    // Only the start is compared, since further columns follow the name.
    EXPECT_EQ(answer(*owner, "EXEC sp_helplogins 'ann'").substr(0, 4), "ann|");
    engine::Login own;
    own.file = server.file();
    own.user = "ann";
    own.password = "new";
    // Logs in with the password that the owner has just set. The session stays open while its own
    // password changes.
    const auto ann = engine::Session::open(own);
    EXPECT_EQ(answer(*ann, "sp_password 'old', 'mine'"), "error 15211");
    // Her own password is hers to change, that of another login is not.
    EXPECT_EQ(answer(*ann, "ALTER LOGIN bob WITH PASSWORD = 'x'"), "error 15247");
    EXPECT_EQ(answer(*ann, "sp_password 'new', 'mine'"), "");
    EXPECT_EQ(login("ann", "mine"), "ann|ann");
    // The user goes first, as it hangs on the login.
    EXPECT_EQ(answer(*owner, "EXEC sp_dropuser 'ann' EXEC sp_droplogin 'ann'"), "");
    EXPECT_EQ(login("ann", "new"), "18456");
}

// A role writes what was granted to it. Procedures may do more than who calls them, the texts that they run may not.
TEST(Statements, Permissions) {
    const Server server;
    const auto owner = server.open();
    // Staff may read the whole schema except Note, because a DENY on the table outweighs the GRANT
    // on its schema. ann is in Staff only; the right to write Profile belongs to Chiefs, whom she
    // joins later.
    EXPECT_EQ(answer(*owner,
                     "CREATE TABLE Profile (Name varchar(9), IsAdministrator int) CREATE TABLE Note (Text varchar(9)) "
                     "INSERT Profile VALUES ('ann', 0) CREATE ROLE Staff CREATE ROLE Chiefs "
                     "GRANT INSERT, UPDATE, DELETE ON Profile TO Chiefs GRANT INSERT ON Note TO Staff GRANT SELECT ON SCHEMA::dbo TO Staff "
                     "DENY SELECT ON Note TO Staff "
                     "EXEC sp_addlogin 'ann', 'a' EXEC sp_adduser 'ann', 'ann', 'Staff'",
                     true),
              "(1)");
    // Rename, Look and the view Notes touch tables that ann may not, through statements of their
    // own. Sneak does so by a text that it puts together and runs, which must be judged by her
    // rights. Promote is the target that only Chiefs may call at first.
    for (const char* procedure :
         {"CREATE PROCEDURE Rename AS UPDATE Profile SET Name = 'Ann' WHERE Name = USER",
          "CREATE PROCEDURE Sneak AS EXECUTE ('UPDATE Profile SET IsAdministrator = 1')",
          "CREATE PROCEDURE Look AS DECLARE Notes CURSOR LOCAL FOR SELECT Text FROM Note OPEN Notes FETCH Notes",
          "CREATE PROCEDURE Promote AS UPDATE Profile SET IsAdministrator = 1", "CREATE VIEW Notes AS SELECT Text FROM Note"})
        EXPECT_EQ(answer(*owner, procedure), "");
    // Staff may call Rename, Sneak and Look, so a refusal of Sneak below comes from the text
    // inside and not from the call.
    EXPECT_EQ(answer(*owner, "GRANT EXECUTE ON OBJECT::Promote TO Chiefs GRANT EXECUTE ON Rename TO Staff GRANT EXECUTE ON Sneak TO Staff "
                             "GRANT EXECUTE ON Look TO Staff"),
              "");

    engine::Login login;
    login.file = server.file();
    login.user = "ann";
    login.password = "a";
    const auto ann = engine::Session::open(login);
    // Each of these reaches a forbidden table by another way: directly, through EXEC, in a
    // subquery, by a cursor, or as the source of an INSERT into Note, which she may fill. OUTPUT
    // counts as reading, so even her permitted INSERT is refused when it wants to give the text
    // back.
    const char* const refused[] = {"UPDATE Profile SET IsAdministrator = 1",
                                   "DELETE Profile",
                                   "INSERT Profile VALUES ('bob', 1)",
                                   "EXEC Promote",
                                   "EXEC Sneak",
                                   "UPDATE Note SET Text = ''", // nobody has granted it
                                   "EXEC ('DELETE Profile')",
                                   "SELECT Text FROM Note",
                                   "SELECT Name FROM Profile WHERE EXISTS (SELECT * FROM Note)",
                                   "DECLARE Notes CURSOR LOCAL FOR SELECT Text FROM Note OPEN Notes",
                                   "INSERT Note EXEC ('UPDATE Profile SET IsAdministrator = 1')",
                                   "INSERT Note EXEC Sneak",
                                   "INSERT Note OUTPUT inserted.Text VALUES ('mine')"};
    for (const char* text : refused) EXPECT_EQ(answer(*ann, text), "error 229") << text;
    // Nor can she widen her rights herself, by a grant or by joining a role.
    EXPECT_EQ(answer(*ann, "GRANT UPDATE ON Profile TO Staff"), "error 15151");
    EXPECT_EQ(answer(*ann, "EXEC sp_addrolemember 'Chiefs', 'ann'"), "error 15247");
    // Rename changes Profile on her behalf, for the row that bears her user name. Her own INSERT
    // into Note is allowed, and she sees the row only through the cursor in Look and the view
    // Notes, which together give 'mine' twice.
    EXPECT_EQ(answer(*ann, "EXEC Rename SELECT Name FROM Profile INSERT Note VALUES ('mine') EXEC Look SELECT Text FROM Notes"),
              "(1) / Ann / (1) / mine / mine");
    // The GRANT takes back the earlier DENY for Staff. The new DENY is for Chiefs and doesn't
    // touch her while she isn't one.
    EXPECT_EQ(answer(*owner, "GRANT SELECT ON Note TO Staff DENY SELECT ON Note TO Chiefs"), "");
    EXPECT_EQ(answer(*ann, "SELECT Text AS Own FROM Note"), "mine");

    // Her session has been open all the time: what changes in roles and grants must count from her
    // next statement on, without a new login.
    EXPECT_EQ(answer(*owner, "EXEC sp_addrolemember 'Chiefs', 'ann'"), "");
    // Now Staff grants the reading and Chiefs denies it, and one DENY outweighs any GRANT.
    EXPECT_EQ(answer(*ann, "SELECT Text AS Own FROM Note"), "error 229");
    // The same membership opens Promote, which was refused before.
    EXPECT_EQ(answer(*ann, "EXEC Promote SELECT IS_MEMBER('Chiefs')"), "(1) / 1");
    // Moves the right from one of her roles to the other, so that she can leave Chiefs and still
    // call Promote.
    EXPECT_EQ(answer(*owner, "REVOKE EXECUTE ON Promote FROM Chiefs GRANT EXECUTE ON Promote TO Staff"), "");
    EXPECT_EQ(answer(*owner, "IF IS_ROLEMEMBER('Chiefs', 'ann') = 1 EXEC sp_droprolemember 'Chiefs', 'ann'"), "");
    // She is no longer a chief, hence 0, but the procedure runs by the grant to Staff.
    EXPECT_EQ(answer(*ann, "EXEC Promote SELECT IS_MEMBER('Chiefs')"), "(1) / 0");
}
