/*
 * Checks row filters, column masks and the right to change definitions by using one database both
 * as its owner and as lesser logins. Branches builds the tables, predicates, procedures and policy
 * in the owner's session, and login opens further sessions on the same file, so what one session
 * changes the others read. Tests send batches through answer and compare the text that comes back:
 * rows are parted by "; ", columns by "|" and results by " / ", changed rows show as "(2)" and a
 * failure as its error number. Cases in a list run in order, and some rest on what earlier ones
 * left.
 */
#include "server.h"

using engine::Session;

namespace {

// Ann of the branch CHI and Bob of SCH, who each see their own people and those without a branch.
struct Branches : Server {
    std::unique_ptr<Session> owner = open();
    // IsMine returns a row, and so lets the tested row through, when the user is dbo, the branch
    // is NULL or Mine pairs it with ORIGINAL_LOGIN(). That leaves Ann with persons 1 and 4, and
    // Bob with 2, 3 and 4. Skill holds no branch, so IsPersonMine finds it by way of Person.
    // EXECUTE AS OWNER makes USER_NAME() dbo, which opens every row, while ORIGINAL_LOGIN() still
    // names the caller.
    Branches() {
        // Without this the INSERT batch below would answer with row counts, and the comparison
        // with an empty text would fail.
        answer(*owner, "SET NOCOUNT ON");
        // SQL Server wants each CREATE FUNCTION, VIEW, PROCEDURE or TRIGGER alone in its batch,
        // hence the list. Its order follows the dependencies: IsPersonMine calls IsMine, and the
        // policy names both. The policy says SCHEMABINDING = OFF because IsPersonMine is not bound
        // to the schema.
        for (const char* text :
             {"CREATE TABLE Person (ID int PRIMARY KEY, Name varchar(20), Branch varchar(6), Boss int REFERENCES Person) "
              "CREATE TABLE Skill (Person int REFERENCES Person ON DELETE CASCADE, Name varchar(20)) CREATE TABLE Log (Line varchar(60)) "
              "CREATE TABLE Mine (Login varchar(20), Branch varchar(6))",
              "CREATE FUNCTION dbo.IsMine (@Branch varchar(6)) RETURNS TABLE WITH SCHEMABINDING AS RETURN SELECT 1 AS Mine "
              "WHERE USER_NAME() = 'dbo' OR @Branch IS NULL OR @Branch IN (SELECT Branch FROM dbo.Mine WHERE Login = ORIGINAL_LOGIN())",
              "CREATE FUNCTION dbo.IsPersonMine (@Person int) RETURNS TABLE AS RETURN SELECT 1 AS Mine FROM dbo.Person P "
              "WHERE P.ID = @Person AND EXISTS (SELECT * FROM dbo.IsMine(P.Branch))",
              "CREATE VIEW People AS SELECT ID, Name, Branch FROM Person",
              "CREATE FUNCTION dbo.HowMany () RETURNS int WITH EXECUTE AS OWNER AS BEGIN RETURN (SELECT COUNT(*) FROM Person) END",
              "CREATE PROCEDURE Everybody WITH EXECUTE AS OWNER AS SELECT COUNT(*), SYSTEM_USER, dbo.HowMany(), ORIGINAL_LOGIN() FROM "
              "Person",
              "CREATE PROCEDURE Visible AS SELECT COUNT(*), SYSTEM_USER, dbo.HowMany(), ORIGINAL_LOGIN() FROM Person",
              "CREATE TRIGGER Person_Log ON Person WITH EXECUTE AS OWNER AFTER UPDATE AS INSERT INTO Log SELECT COUNT(*) FROM Person",
              "INSERT INTO Person VALUES (1, 'Ann', 'CHI', NULL), (2, 'Bob', 'SCH', 1), (3, 'Cleo', 'SCH', 1), (4, 'Dan', NULL, 2) "
              "INSERT INTO Skill VALUES (1, 'lifts'), (2, 'types'), (3, 'sings') INSERT INTO Mine VALUES ('Ann', 'CHI'), ('Bob', 'SCH')",
              "CREATE SECURITY POLICY Branch ADD FILTER PREDICATE dbo.IsMine(Branch) ON dbo.Person, "
              "ADD FILTER PREDICATE dbo.IsPersonMine(Person) ON dbo.Skill WITH (STATE = ON, SCHEMABINDING = OFF)",
              "EXECUTE sp_addlogin 'Ann', 'a' EXECUTE sp_addlogin 'Bob', 'b' EXECUTE sp_adduser 'Ann' EXECUTE sp_adduser 'Bob' "
              "GRANT UPDATE, DELETE ON Person TO PUBLIC GRANT DELETE ON Skill TO PUBLIC GRANT EXECUTE ON Visible TO PUBLIC "
              "GRANT EXECUTE ON Everybody TO PUBLIC"}) {
            const std::string said = answer(*owner, text, true);
            EXPECT_EQ(said, "") << text;
        }
    }
    std::unique_ptr<Session> login(const char* user, const char* password) const {
        return Session::open({.file = file(), .user = user, .password = password});
    }
};

} // namespace

// The filter has to work on each table before it is joined. Dan's boss is Bob, whom Ann can't see,
// so the LEFT JOIN keeps Dan with NULL; filtering afterwards would lose him. Likewise the FULL
// JOIN must not bring up the skills of 2 and 3 as unmatched rows.
TEST(Policies, ShowALoginItsOwnRowsWhereverTheyAreRead) {
    const Branches branches;
    const auto ann = branches.login("Ann", "a");
    // Visible counts 2 as Ann, but HowMany inside it runs as the owner and counts 4. The Log holds
    // three lines because three UPDATE statements fired the trigger, the one that touched no row
    // among them; the DELETEs don't fire it.
    for (const Case& c : std::initializer_list<Case>{
             {"SELECT ID FROM Person ORDER BY 1", "1; 4"},
             {"SELECT ID FROM dbo.Person P WHERE ID = 2 OR ID = 1", "1"},
             {"SELECT Name FROM People ORDER BY ID", "Ann; Dan"},
             {"SELECT COUNT(*) FROM Person, Skill WHERE Person = ID", "1"},
             {"SELECT Name FROM Skill", "lifts"},
             {"SELECT P.Name, B.Name FROM Person P LEFT JOIN Person B ON B.ID = P.Boss ORDER BY 1", "Ann|NULL; Dan|NULL"},
             {"SELECT P.Name, S.Name FROM Skill S RIGHT JOIN Person P ON S.Person = P.ID ORDER BY 1", "Ann|lifts; Dan|NULL"},
             {"SELECT P.Name, S.Name FROM Person P FULL JOIN Skill S ON S.Person = P.ID ORDER BY 1", "Ann|lifts; Dan|NULL"},
             {"SELECT P.Name, X.Name FROM Person P CROSS APPLY (SELECT Name FROM Skill WHERE Person = P.ID) X", "Ann|lifts"},
             {"WITH W AS (SELECT Name FROM Person) SELECT Name FROM W UNION SELECT Name FROM Skill", "Ann; Dan; lifts"},
             {"SELECT CASE WHEN EXISTS (SELECT * FROM Person WHERE ID = 2) THEN 1 ELSE 0 END, (SELECT MAX(ID) FROM Person)", "0|4"},
             {"EXECUTE Visible", "2|Ann|4|Ann"},
             {"EXECUTE Everybody", "4|sa|4|Ann"},
             {"SELECT USER_NAME(), SYSTEM_USER", "Ann|Ann"},
             {"UPDATE Person SET Name = UPPER(Name)", "(2)"},
             {"UPDATE Person SET Name = S.Name FROM Person P, Skill S WHERE S.Person = P.ID", "(1)"},
             {"UPDATE People SET Name = 'x' WHERE ID = 3 DELETE FROM Person WHERE ID = 3 DELETE TOP (5) FROM Skill WHERE Person = 2",
              "(0) / (0) / (0)"},
             {"SELECT * FROM Log", "4; 4; 4"}, // what triggers count is whole
         })
        EXPECT_EQ(answer(*ann, c.text), c.answer) << c.text;
    // Ann's UPPER reached only the rows she sees, so Dan, whom both see, is now in capitals while
    // Bob and Cleo are unchanged.
    EXPECT_EQ(answer(*branches.login("Bob", "b"), "SELECT Name FROM Person ORDER BY ID"), "Bob; Cleo; DAN");
    // Still four, so Ann's DELETE of person 3 really removed nothing rather than just reporting
    // zero.
    EXPECT_EQ(answer(*branches.owner, "SELECT COUNT(*) FROM Person"), "4");

    // A change of the policy reaches those who are logged in, and only its owner may make one.
    EXPECT_EQ(answer(*ann, "ALTER SECURITY POLICY Branch WITH (STATE = OFF)"), "error 1088");
    // Ann's session stays open through all that follows and repeats one query text, so its 4, 2
    // and 4 show that each run goes by the policy's present state.
    EXPECT_EQ(answer(*branches.owner, "ALTER SECURITY POLICY Branch WITH (STATE = OFF)"), "");
    EXPECT_EQ(answer(*ann, "SELECT COUNT(*) FROM Person"), "4");
    EXPECT_EQ(answer(*branches.owner, "ALTER SECURITY POLICY Branch WITH (STATE = ON)"), "");
    EXPECT_EQ(answer(*ann, "SELECT COUNT(*) FROM Person"), "2");
    // The second DROP finds nothing and stays silent thanks to IF EXISTS.
    EXPECT_EQ(answer(*branches.owner, "DROP SECURITY POLICY Branch DROP SECURITY POLICY IF EXISTS Branch"), "");
    EXPECT_EQ(answer(*ann, "SELECT COUNT(*) FROM Person"), "4");
}

// Creating things, or altering a view, fails with 262, while touching the owner's existing tables
// fails with 1088. Temporary tables and table variables belong to the session and stay free to
// use; the copy into #T still passes the filter, hence "(2)".
TEST(Policies, LeaveDefinitionsToTheOwner) {
    const Branches branches;
    const auto ann = branches.login("Ann", "a");
    for (const Case& c : std::initializer_list<Case>{
             {"CREATE TABLE T (A int)", "error 262"},
             {"SELECT * INTO T FROM Person", "error 262"},
             {"CREATE PROCEDURE P AS DELETE FROM Person", "error 262"},
             {"ALTER VIEW People AS SELECT 1 AS A", "error 262"},
             {"ALTER TABLE Person ADD X int", "error 1088"},
             {"DROP TABLE Log", "error 1088"},
             {"TRUNCATE TABLE Skill", "error 1088"}, // though she may delete what she sees of it
             {"CREATE INDEX I ON Person (Name)", "error 1088"},
             {"SELECT * INTO #T FROM Person CREATE INDEX I ON #T (Name) ALTER TABLE #T ADD X int TRUNCATE TABLE #T DROP TABLE #T", "(2)"},
             {"DECLARE @T TABLE (A int) INSERT INTO @T VALUES (1) SELECT * FROM @T", "(1) / 1"},
         })
        EXPECT_EQ(answer(*ann, c.text), c.answer) << c.text;
}

// A column selected as it is gets its own mask: partial keeps the last four of '078051120', giving
// "***-**-1120", while '12' is too short and shows the padding alone. Any expression over it gives
// "xxxx" instead. NULL stays NULL, and conditions compare the real value, so Ann still finds the
// row by its full number.
TEST(Policies, MaskWhatALoginMayNotSee) {
    const Branches branches;
    // Wage gets its mask after the rows are in, so masks must cover values already stored. Bob may
    // see through them by way of the role Payers, not by a grant of his own.
    for (const char* text :
         {"CREATE TABLE Paid (ID int, Number varchar(11) MASKED WITH (FUNCTION = 'partial(0, \"***-**-\", 4)') CHECK (Number NOT LIKE "
          "'%*%'), Wage money)",
          "INSERT INTO Paid VALUES (1, '078051120', 20), (2, NULL, NULL), (3, '12', 5)",
          "ALTER TABLE Paid ALTER COLUMN Wage ADD MASKED WITH (FUNCTION = 'default()')",
          "CREATE VIEW Payroll AS SELECT ID, Number FROM Paid",
          "CREATE FUNCTION dbo.LastDigits (@ID int) RETURNS varchar(4) WITH EXECUTE AS OWNER AS "
          "BEGIN RETURN (SELECT RIGHT(Number, 4) FROM Paid WHERE ID = @ID) END",
          "CREATE PROCEDURE Pay WITH EXECUTE AS OWNER AS SELECT Number FROM Paid WHERE ID = 1",
          "CREATE PROCEDURE Look AS SELECT Number FROM Paid WHERE ID = 1",
          "CREATE ROLE Payers GRANT UNMASK TO Payers EXECUTE sp_addrolemember 'Payers', 'Bob' GRANT UPDATE, INSERT ON Paid TO PUBLIC "
          "GRANT EXECUTE ON Pay TO PUBLIC GRANT EXECUTE ON Look TO PUBLIC"}) {
        const std::string said = answer(*branches.owner, text, true);
        EXPECT_EQ(said, "") << text;
    }
    const auto ann = branches.login("Ann", "a"), bob = branches.login("Bob", "b");
    // Once masked, a value stays so in variables, #T, OUTPUT and XML. Look runs as the caller and
    // masks, Pay and LastDigits run as the owner and don't. The INSERT stands last because Bob's
    // adds a row that the counts above would include. Ann's fails the CHECK against '*', as she
    // can write only the masked text she read.
    const struct {
        const char *text, *ann, *bob;
    } cases[] = {
        {"SELECT * FROM Paid ORDER BY ID", "1|***-**-1120|0.0000; 2|NULL|NULL; 3|***-**-|0.0000",
         "1|078051120|20.0000; 2|NULL|NULL; 3|12|5.0000"},
        {"SELECT P.Number AS N FROM Paid P WHERE P.Number = '078051120' ORDER BY P.Number", "***-**-1120", "078051120"},
        {"SELECT RTRIM(Number) + '.', LEFT(Number, 2) FROM Paid WHERE ID = 1", "xxxx|xxxx", "078051120.|07"},
        {"SELECT MAX(Number) FROM Paid", "xxxx", "12"},
        {"SELECT Number FROM Payroll WHERE ID = 1 UNION SELECT Number FROM (SELECT Number FROM Paid WHERE ID = 1) X", "***-**-1120",
         "078051120"},
        {"SELECT (SELECT Number FROM Paid WHERE ID = 1), (SELECT COUNT(*) FROM Paid WHERE Number > '')", "***-**-1120|2", "078051120|2"},
        {"DECLARE @N varchar(11) SELECT @N = Number FROM Paid WHERE ID = 1 SELECT @N", "***-**-1120", "078051120"},
        {"SET NOCOUNT ON SELECT * INTO #T FROM Paid WHERE ID = 1 SELECT Number FROM #T", "***-**-1120", "078051120"},
        {"SET NOCOUNT ON UPDATE Paid SET ID = ID OUTPUT inserted.Number, deleted.Number WHERE ID = 1", "***-**-1120|***-**-1120",
         "078051120|078051120"},
        {"SELECT Number AS [N] FROM Paid WHERE ID = 1 FOR XML PATH('')", "<N>***-**-1120</N>", "<N>078051120</N>"},
        {"EXECUTE Look", "***-**-1120", "078051120"},
        {"EXECUTE Pay", "078051120", "078051120"},
        {"SELECT dbo.LastDigits(1)", "1120", "1120"},
        {"INSERT INTO Paid (Number) SELECT Number FROM Paid WHERE ID = 1", "error 547", ""},
    };
    // Both run each case in one lasting session, so the SET NOCOUNT ON of an earlier case still
    // holds at the end, which is why Bob's INSERT answers with nothing instead of "(1)".
    for (const auto& [text, ofAnn, ofBob] : cases) {
        EXPECT_EQ(answer(*ann, text), ofAnn) << text;
        EXPECT_EQ(answer(*bob, text), ofBob) << text;
    }
    // A mask function that the engine doesn't take is refused when the table is created, so it
    // can't pass for a working mask.
    EXPECT_EQ(answer(*branches.owner, "CREATE TABLE T (A int MASKED WITH (FUNCTION = 'random(1, 2)'))"), "error 50000");
}
