/*
 * Runs the two SQL scripts that set up an office and checks that the result can be worked with.
 * One script fills in a new company, after which the test opens a branch in another state and pays
 * somebody there. The other builds the schema, and it is run on an empty database, on a finished
 * one and on one that was set back by hand to look older and changed by its office. Comparing a
 * built database with a ready-made one shows whether something is missing or left over. Another
 * test checks that the table of places is complete and consistent.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <iterator>

using Rows = std::vector<std::vector<std::string>>;

namespace {

// The script that begins an office, with its values filled in as somebody would.
std::string filledIn(std::initializer_list<std::pair<const char*, const char*>> values) {
    // The last GO is cut off because it is a separator for command-line tools and not a statement
    // the server knows. Each value replaces the first empty assignment of its name, so "@State =
    // ''" becomes "@State = 'TX'". A name that the script no longer has makes replace throw, and
    // the test fails instead of going on with a gap. Values are put between the quotes as they
    // are, so they can't contain an apostrophe.
    std::ifstream file(NEW_OFFICE);
    std::string script{std::istreambuf_iterator<char>(file), {}};
    script.resize(script.rfind("\nGO"));
    for (const auto& [name, value] : values) {
        const std::string empty = std::string(name) + " = ''";
        script.replace(script.find(empty), empty.size(), std::string(name) + " = '" + value + "'");
    }
    return script;
}

} // namespace

// A company of Texas that opens a branch in Maine: it pays there, with the taxes of that state.
TEST(NewOffice, WorksInEveryState) {
    const TestDatabase office(TestDatabase::Content::Office);
    Client server(office.file(), "");
    EXPECT_THROW(server.rows(filledIn({{"@Company", "Lone Star"}})), engine::Error) << "half of it is missing";
    const std::string whole = filledIn({{"@Company", "Lone Star Staffing, Inc."},
                                        {"@Phone", "(512) 555-0100"},
                                        {"@State", "TX"},
                                        {"@BranchID", "AUS"},
                                        {"@BranchName", "Austin"},
                                        {"@User", "PAULA"},
                                        {"@FirstName", "Paula"},
                                        {"@LastName", "Reyes"},
                                        {"@Password", "demo"}});
    // A checkbook that is already there makes the script fail on the way. The full run after the
    // row is deleted only succeeds if that failure took back everything done before it.
    server.rows("INSERT INTO GL_CHECKBOOK (CheckbookKey) VALUES ('PAYROLL')");
    EXPECT_THROW(server.rows(whole), engine::Error);
    server.rows("DELETE FROM GL_CHECKBOOK");
    server.rows(whole); // what has failed in the middle has left nothing, and may run again
    EXPECT_THROW(server.rows(whole), engine::Error) << "it would begin twice";

    Client paula(office.file(), "PAULA");
    // The update comes first and so reaches only the branch made by the script. Neither statement
    // gives a city or state: they follow from the location, 78701 for Austin, TX and 4101 for
    // Portland, ME. The new branch also gets tax group and department without naming them, and the
    // phone number typed with brackets is kept as bare digits.
    paula.rows("UPDATE CFG_BranchProfile SET GeoLocationKey = 78701 "
               "INSERT INTO CFG_BranchProfile (Branch_ID, Branch_Name, GeoLocationKey) VALUES ('POR', 'Portland', 4101)");
    EXPECT_EQ(paula.rows("SELECT Branch_ID, City, StateCode, PRTaxGroupKey, Department, Phone FROM CFG_BranchProfile ORDER BY Branch_ID"),
              (Rows{{"AUS", "Austin", "TX", "MAIN", "100", "5125550100"}, {"POR", "Portland", "ME", "MAIN", "100", "NULL"}}));

    hireAnn(paula, "POR", "ME");
    // The steps depend on each other: the batch has to exist before the card is written into it,
    // and its status is set before the pay run. Forty hours at 15 make the 600 of gross pay. The
    // state tax and the deductions marked ME show that the branch where she works decides, not the
    // company's home in Texas.
    paula.rows("INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'DD') "
               "EXEC QORAIM_BatchMaintain 0, '2026-12-27', 'Week', 'T', '0', '0', '2026-12-27', 0, 'PAULA', NULL "
               "EXEC QORAIM_CARD_WRITE 'TEMP', -1, 0, 1, NULL, '2026-12-27', '2026-12-21', 5, 1, 'A0000001', 'REG', 40, 15, 0, 40, 22.5, 0 "
               "UPDATE AIM_Batch SET PayrollStatus = '1' EXEC QORAIM_DEBUG2");
    EXPECT_EQ(paula.rows("SELECT Gross, TaxState, CheckbookKey FROM PRHist"), (Rows{{"600.0000", "40.5000", "PAYROLL"}}));
    EXPECT_EQ(paula.rows("SELECT DeductionKey FROM PRHistDed WHERE MagMedia01 = 'ME' ORDER BY 1"), (Rows{{"FUTA"}, {"ME"}, {"SUI"}}));
}

TEST(NewOffice, KnowsThePlacesOfTheWholeCountry) {
    const TestDatabase office(TestDatabase::Content::Office);
    Client client(office.file(), "");
    const auto count = [&](const char* what) { return client.value(std::string("SELECT COUNT(*) FROM ") + what); };
    EXPECT_EQ(count("CodeFIPS"), "3143");
    EXPECT_EQ(count("CodeGeoLocation WHERE GeoLocationKey > 0"), "40918");
    // Counts places that contradict themselves, so the right answer is 0. The joins are LEFT joins
    // because a place without a county or state would drop out of an inner join and never be
    // counted. The first two digits of a county's FIPS code are those of its state: 48453 has to
    // lie in state 48, Texas.
    EXPECT_EQ(count("CodeGeoLocation PLACE LEFT JOIN CodeFIPS COUNTY ON COUNTY.Code = PLACE.County LEFT JOIN CodeGeoState STATE ON "
                    "STATE.StateCode = PLACE.StateCode WHERE GeoLocationKey > 0 AND (LEFT(COUNTY.Code, 2) <> STATE.FIPSState OR "
                    "COUNTY.Code IS NULL OR STATE.StateCode IS NULL OR Latitude IS NULL)"),
              "0");
}

// What an administrator runs on the office's server, in an empty database and after each update.
TEST(NewOffice, ScriptRunsAgainAndLeavesWhatTheOfficeDid) {
    std::ifstream file(TestDatabase::build() / "server/schema/office.sql");
    std::string script{std::istreambuf_iterator<char>(file), {}};
    // Looks for the first insert after the places are prepared. If either text is missing, find
    // gives npos, which is larger than any size, and the assertion stops the test before something
    // else is cut out.
    const std::size_t places = script.find("INSERT INTO #New", script.find(" INTO #New FROM CodeGeoLocation"));
    ASSERT_LT(places, script.size());
    script.erase(places, script.find("SET XACT_ABORT ON", places) - places); // 40,000 rows prove no more than the others
    const TestDatabase empty(TestDatabase::Content::Empty), made(TestDatabase::Content::Office);
    Client server(empty.file(), ""), other(made.file(), "");
    // Sends the script piece by piece, since the server doesn't know GO and a trigger or procedure
    // must begin its own batch. The script has to end with GO and a line break: only then does the
    // last step of four characters land on its end and finish the loop. A failing batch leaves
    // only this lambda, without the commit, and the test goes on.
    const auto run = [&](Client& server) {
        server.rows("BEGIN TRANSACTION"); // so that the disk is waited for only once
        for (std::size_t at = 0; at < script.size();) {
            const std::size_t end = script.find("\nGO\n", at);
            ASSERT_NO_THROW(server.rows(script.substr(at, end - at))) << script.substr(at, 300);
            at = end + 4;
        }
        server.rows("COMMIT TRANSACTION");
    };
    // Gathers objects, columns, indexes and row counts into one sorted list, so that two databases
    // can be compared at once. CodeGeoLocation is not counted because its rows were cut out of the
    // script above.
    const auto contentOf = [](Client& client) {
        Rows all = client.rows("SELECT name, type FROM sys.objects ORDER BY name");
        const Rows columns =
            client.rows("SELECT T.name, C.name FROM sys.tables T JOIN sys.columns C ON C.object_id = T.object_id ORDER BY T.name, C.name");
        const Rows indexes = client.rows("SELECT OBJECT_NAME(object_id), name FROM sys.indexes ORDER BY 1, 2");
        all.insert(all.end(), columns.begin(), columns.end());
        all.insert(all.end(), indexes.begin(), indexes.end());
        for (const auto& table :
             client.rows("SELECT name FROM sys.tables WHERE name NOT IN ('GivenByScript', 'CodeGeoLocation') ORDER BY name"))
            all.push_back({table[0], client.value("SELECT COUNT(*) FROM " + table[0])});
        return all;
    };
    run(server);
    const Rows begins = contentOf(other);
    EXPECT_EQ(contentOf(server), begins);
    run(other); // an office that is older than the script
    EXPECT_EQ(contentOf(other), begins);

    // What the office has changed, deleted and added itself. None of it may come back or be
    // overwritten, so the skill chart is remembered whole for the comparison after the next run.
    server.rows("UPDATE IO_SkillChart SET Description = 'Ours' WHERE Code = (SELECT MIN(Code) FROM IO_SkillChart) "
                "DELETE FROM IO_Salutation DELETE FROM HistoryTemplate WHERE DescriptionShort = 'Invoice' "
                "DELETE FROM SecurityGroup WHERE GroupName = 'Front Desk' "
                "INSERT INTO IO_SkillChart (Code, Description) VALUES ('OURS', 'Ours, too')");
    const Rows ours = server.rows("SELECT * FROM IO_SkillChart");
    // An older version, which had something that nobody needs any more.
    server.rows("DROP TRIGGER EmployeeMaster_ToldNumber INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, UserDefined5) "
                "VALUES ('E0000001', 'Ann', 'Lee', 'SSN: 321-54-9876')");
    // IO_Weight and SecurityGroupObject lose their marks in GivenByScript along with their
    // content, so the script has to supply both again. IO_Salutation was emptied without touching
    // that table and is expected to stay empty. The constraint on the line's code is dropped so
    // that a code unknown to CodePayBill can get in.
    server.rows("DROP TABLE IO_Weight DELETE FROM GivenByScript WHERE Part IN ('IO_Weight', 'SecurityGroupObject') "
                "DELETE FROM SecurityGroupObject DROP INDEX History_Order ON History DROP PROCEDURE TakeNextKey "
                "DROP TABLE EmployeeToldNumber CREATE TABLE EmployeeToldNumber (Employee_ID char(8) PRIMARY KEY REFERENCES "
                "EmployeeMaster ON DELETE CASCADE, SocialSecurityNumber varchar(9)) "
                "ALTER TABLE EmployeeMaster DROP COLUMN HotComment INSERT INTO GivenByScript VALUES ('TRIGGER', 'IO_SkillChart_Old', 4) "
                "ALTER TABLE AIM_TimecardLine DROP CONSTRAINT AIM_TimecardLine_Code "
                "INSERT INTO AIM_Timecard (TimecardKey) VALUES (1) "
                "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode) VALUES (1, 'GONE')");
    // Only the hash of 0x02 is entered as a paper that was given out. One report in each table
    // gets 0x02 and must be replaced by the current one, while those with 0x01 count as the
    // office's own and stay. SecretKey is set before the second configuration row is added, so
    // only the office's row carries "ours" and is the one that must remain.
    server.rows("ALTER TABLE CodePRState DROP CONSTRAINT DF__CodePRState__Withholding, COLUMN Withholding UPDATE ZMColumn SET JoinClause = "
                "'End_Actual_Date IS NULL' "
                "INSERT INTO GivenPaper (Hash) VALUES (CONVERT(binary(8), HASHBYTES('SHA2_256', 0x02))) "
                "UPDATE CFG_Reports SET File_Data = CASE Report_ID WHEN 1 THEN 0x02 ELSE 0x01 END UPDATE QORSysWorkstationFiles "
                "SET BinaryImage = CASE WHEN OSFileName LIKE '%INVSUMM.RPT' THEN 0x02 ELSE 0x01 END WHERE OSFileName LIKE '%.RPT' "
                "GRANT EXECUTE ON GL_CHECK_VOID TO CALVANE_USER CREATE TABLE Sales (Amount money) GRANT INSERT ON Sales TO CALVANE_USER "
                "EXECUTE sp_addlogin 'ANN', 'demo' EXECUTE sp_adduser 'ANN', 'ANN', 'CALVANE_USER' "
                "EXECUTE sp_addlogin 'EVE', 'demo' EXECUTE sp_adduser 'EVE', 'EVE', 'CALVANE_USER' "
                "INSERT INTO CFG_UserProfile (User_ID, IsFullSSNVisible, IsPayrollEdit) VALUES ('ANN', 1, 0), ('EVE', 0, 1) "
                "UPDATE GivenByScript SET Name = 'P|Its former name' WHERE Part = 'CFG_Configuration' "
                "UPDATE CFG_Configuration SET SecretKey = 'ours' INSERT INTO CFG_Configuration (DatabaseType) VALUES ('P')");
    const std::string newest = "SELECT ValueString FROM QORSysConfig WHERE ConfigKey = 'Calvane\\BuildMax'", build = server.value(newest);
    server.rows("UPDATE QORSysConfig SET ValueString = '16-S1' WHERE ConfigKey = 'Calvane\\BuildMax'");
    // Each trigger needs a call of its own, as CREATE TRIGGER must be the first statement of a
    // batch. This one was entered in GivenByScript above and has to disappear with the run; the
    // next one wasn't, and has to survive word for word.
    server.rows("CREATE TRIGGER IO_SkillChart_Old ON IO_SkillChart AFTER UPDATE AS RAISERROR('Old', 16, 1)");
    const std::string own = "CREATE TRIGGER IO_Salutation_Ours ON IO_Salutation AFTER UPDATE AS\nPRINT 'Ours'";
    server.rows(own);
    run(server);
    EXPECT_EQ(server.value(newest), build) << "or its clients couldn't log in";
    EXPECT_EQ(server.value("SELECT definition FROM sys.sql_modules WHERE object_id = OBJECT_ID('IO_Salutation_Ours')"), own);
    server.rows("DROP TRIGGER IO_Salutation_Ours");
    Client ann(empty.file(), "ANN");
    // Both rights were granted to the same role. The one on the office's own table stays, while
    // the one on the script's own procedure is taken back.
    EXPECT_NO_THROW(ann.rows("INSERT INTO Sales VALUES (1)")) << "the office gave this right";
    EXPECT_THROW(ann.rows("EXECUTE GL_CHECK_VOID 1, '1/1/2027', '', 0, 0"), engine::Error) << "an older version gave this one";
    EXPECT_EQ(server.value("SELECT IS_ROLEMEMBER('CALVANE_PAYROLL', 'EVE')"), "1") << "she has always paid people";
    EXPECT_EQ(ann.value("SELECT UserDefined5 FROM EmployeeMaster"), "SSN: ***-**-9876") << "everybody reads this column";
    EXPECT_EQ(ann.value("SELECT SocialSecurityNumber FROM EmployeeToldNumber"), "321549876") << "she has always seen them whole";
    EXPECT_EQ(server.rows("SELECT SecretKey FROM CFG_Configuration"), (Rows{{"ours"}}));
    // The other database never had this table, nor the trigger dropped above, so both must be gone
    // before the lists of objects are compared at the end.
    server.rows("DROP TABLE Sales");
    // The column must come back with its content and not merely with its default.
    EXPECT_EQ(server.value("SELECT Withholding FROM CodePRState WHERE Code = 'IL'"), "4.9500");
    const std::string criteria = "SELECT ColumnKey, JoinClause FROM ZMColumn ORDER BY ColumnKey";
    EXPECT_EQ(server.rows(criteria), other.rows(criteria)) << "an older version looked for people in another way";
    for (const char* papers : {"CFG_Reports WHERE DATALENGTH(File_Data) > 1", "QORSysWorkstationFiles WHERE OSFileName LIKE '%.RPT' AND "
                                                                              "DATALENGTH(BinaryImage) > 1"})
        EXPECT_EQ(server.value(std::string("SELECT COUNT(*) FROM ") + papers), "1") << "the office has changed the others";
    EXPECT_EQ(server.rows("SELECT * FROM IO_SkillChart"), ours);
    EXPECT_EQ(server.value("SELECT COUNT(*) FROM IO_Salutation"), "0");
    EXPECT_EQ(server.value("SELECT COUNT(*) FROM HistoryTemplate"), "4");
    // The groups get their rights again, but not Front Desk, which the office had deleted.
    EXPECT_EQ(server.rows("SELECT GroupName FROM SecurityGroupObject GROUP BY GroupName ORDER BY 1"),
              (Rows{{"Accounting"}, {"Everything"}, {"Recruiting"}}));
    EXPECT_EQ(server.value("SELECT COUNT(*) FROM IO_Weight"), other.value("SELECT COUNT(*) FROM IO_Weight"));
    // The run adds the missing code to CodePayBill, so that the constraint can be put back without
    // losing the line that uses it.
    EXPECT_EQ(server.value("SELECT Occurrences FROM CodePayBill WHERE Code = 'GONE'"), "0") << "somebody worked under this code";
    EXPECT_EQ(server.value("SELECT COUNT(*) FROM sys.masked_columns"), "4");
    EXPECT_EQ(server.value("SELECT COL_LENGTH('EmployeeMaster', 'HotComment')"),
              other.value("SELECT COL_LENGTH('EmployeeMaster', 'HotComment')"));
    // Primary keys are left out because one declared without a name, as in the table rebuilt
    // above, gets a generated name that differs between databases.
    EXPECT_EQ(server.rows("SELECT name, type FROM sys.objects WHERE type <> 'PK' ORDER BY name"),
              other.rows("SELECT name, type FROM sys.objects WHERE type <> 'PK' ORDER BY name"));
}
