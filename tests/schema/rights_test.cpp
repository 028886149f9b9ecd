#include "client.h"

#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <regex>
#include <set>

// Who has no right to it learns it in no other way either.
TEST(Rights, AreAskedByWhatHasNoScreenOfItsOwn) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client owner(database.file()), erin(database.file(), "ERIN"), grace(database.file(), "GRACE");
    const std::string number =
        owner.value("SELECT MIN(REPLACE(SocialSecurityNumber, '-', '')) FROM EmployeePRMaster WHERE SocialSecurityNumber <> ''");
    const auto found = [](Client& client, const std::string& search) {
        return client.rows("EXECUTE GRID_LOOKUP_ALL '1', '" + search + "'").size();
    };
    for (const std::size_t digits : {3, 5, 8}) {
        EXPECT_GE(found(erin, number.substr(0, digits)), 1u);
        EXPECT_EQ(found(grace, number.substr(0, digits)), 0u);
    }
    EXPECT_EQ(found(grace, number), 1u) << "she has been told the whole number";

    // whatever one asks with; what has the last digits in it comes from the server's own function
    const std::string whole = "SELECT TOP 1 SocialSecurityNumber FROM EmployeePRMaster WHERE SocialSecurityNumber = '" + number + "'",
                      last = number.substr(5);
    EXPECT_EQ(erin.value(whole), number);
    EXPECT_EQ(grace.value(whole), "***-**-" + last);
    EXPECT_EQ(grace.value("SELECT LEFT(MAX(SocialSecurityNumber), 7) FROM EmployeeInProcessing"), "***-**-");
    EXPECT_EQ(grace.value("SELECT TOP 1 LEFT(Number, 5) FROM (SELECT EMSSN AS Number FROM PRHist) X WHERE Number > ''"), "*****");
    EXPECT_EQ(grace.value("SELECT dbo.ShownSSN(MIN(Employee_ID)) FROM EmployeePRMaster WHERE SocialSecurityNumber = '" + number + "'"),
              "***-**-" + last);
    EXPECT_THROW(grace.rows("EXECUTE GL_CHECK_VOID 1, '1/1/2027', '', 1, 0"), engine::Error)
        << "who pays nobody can't have a check issued again";
    EXPECT_THROW(grace.rows("UPDATE EmployeePRMaster SET SocialSecurityNumber = '***-**-" + last + "'"), engine::Error);

    const char* const searches[] = {"a", ")A"}; // people and assignments
    for (const char* search : searches) EXPECT_GT(found(grace, search), 0u);
    EXPECT_FALSE(grace.rows("EXECUTE GRID_LOOKUP_HOTLIST '1'").empty());
    owner.rows("UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE GroupName = 'Front Desk' AND Object_ID IN ('EM02', 'CM01', 'DV01', "
               "'CT02', 'OM02')");
    for (const char* search : searches) EXPECT_EQ(found(grace, search), 0u) << search;
    EXPECT_TRUE(grace.rows("EXECUTE GRID_LOOKUP_HOTLIST '1'").empty());
    EXPECT_EQ(grace.value("SELECT COUNT(*) FROM dbo.PendingPlanItem('*', 1, 1, NULL, 0) WHERE [Employee ID] > '' AND [User] <> 'GRACE'"),
              "0");
    EXPECT_NE(erin.value("SELECT COUNT(*) FROM dbo.PendingPlanItem('*', 1, 1, NULL, 0) WHERE [Employee ID] > '' AND [User] <> 'ERIN'"),
              "0");

    for (const auto& [right, mayImport] : {std::pair{"0", true}, {"1", true}, {"2", false}}) {
        owner.rows(std::string("UPDATE SecurityGroupObject SET AccessLevel = ") + right + " WHERE Object_ID IN ('TC01', 'TC02', 'TC07')");
        std::string said;
        try {
            erin.rows("BEGIN TRANSACTION EXECUTE IMPORT_IIF_BATCHES NULL");
        } catch (const engine::Error& error) {
            said = error.what();
        }
        erin.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
        EXPECT_EQ(said, mayImport ? "" : "You are not allowed to enter time slips.") << right;
    }

    const std::string flash = "DYN_FLASH_REPORT_ALL '01/01/2020', '12/31/2079'";
    EXPECT_THROW(grace.rows(flash), engine::Error);
    const std::size_t customers = erin.rows(flash).size();
    owner.rows("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\\BranchFilter'");
    EXPECT_LT(erin.rows(flash).size(), customers);
    EXPECT_FALSE(erin.rows(flash).empty());
}

// A procedure that works as the owner is a door for whoever has a program of his own. Nobody gets through who has no business
// there, and what he sends is never more than a value. New ones are found in the catalogue.
TEST(Rights, AreAskedByWhatWorksAsTheOwner) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client owner(database.file(), ""), bob(database.file(), "BOB"), grace(database.file(), "GRACE");
    const std::string condition = "''OR''=''"; // as a key
    owner.rows("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\\BranchFilter' "
               "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID) VALUES ('" +
               condition + "', 'Ann', 'Lee', 'SCH')");
    const auto first = [&](const std::string& table, const std::string& key, const std::string& joined = "") {
        return owner.value("SELECT MIN(" + key + ") FROM " + table + joined + " WHERE Branch_ID = 'NAP'");
    };
    const std::map<std::string, std::string> foreign{
        {"@Employee_ID", first("EmployeeMaster", "Employee_ID")},
        {"@New_ID", first("EmployeeMaster", "Employee_ID")},
        {"@Customer_ID", first("DivisionMaster", "Customer_ID")},
        {"@Division_ID", first("DivisionMaster", "Division_ID")},
        {"@Contact_ID", first("ContactMaster", "Contact_ID", " CT INNER JOIN DivisionMaster DM ON DM.Division_ID = CT.Division_ID")},
        {"@Order_ID", first("OrderMaster", "Order_ID")},
        {"@Assignment_ID", first("OrderAssignment", "Assignment_ID", " OA INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID")}};

    const auto given = [&](const std::string& procedure, const std::map<std::string, std::string>& known, const std::string& text) {
        std::string all;
        for (const auto& parameter :
             owner.rows("SELECT C.name, T.name FROM syscolumns C INNER JOIN systypes T ON T.xusertype = C.xusertype "
                        "WHERE C.id = OBJECT_ID('" +
                        procedure + "') ORDER BY C.colid")) {
            const auto value = known.find(parameter[0]);
            all += (all.empty() ? " '" : ", '") +
                   (value != known.end()             ? value->second
                    : parameter[1].ends_with("char") ? text
                    : parameter[1] == "datetime"     ? "1/4/2027"
                                                     : "1") +
                   "'";
        }
        return all;
    };
    const auto expectRefusal = [&](const std::string& procedure) { // not any error, which only these values might cause
        try {
            grace.rows("EXECUTE " + procedure + given(procedure, foreign, "1"));
            ADD_FAILURE() << procedure;
        } catch (const engine::Error& error) {
            const std::string& text = error.message.text;
            EXPECT_TRUE(error.message.number == 229 || text.starts_with("You are not allowed") || text.find("another branch") < text.size())
                << procedure << ": " << text;
        }
    };
    const auto procedures = owner.rows( // and what calls one: the server asks nobody's rights there
        "SELECT DISTINCT O.name FROM sys.objects O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id "
        "INNER JOIN (SELECT C.name FROM sys.objects C INNER JOIN sys.sql_modules T ON T.object_id = C.object_id "
        "WHERE C.type = 'P' AND T.definition LIKE '%WITH EXECUTE AS OWNER%') DOOR "
        "ON DOOR.name = O.name OR M.definition LIKE '%EXECUTE ' + DOOR.name + '%' WHERE O.type = 'P' ORDER BY O.name");
    EXPECT_GT(procedures.size(), 30u);
    for (const auto& procedure : procedures) {
        SCOPED_TRACE(procedure[0]);
        const std::string conditions = given(procedure[0], {{"@SortOrder", "1"}}, condition);
        static const std::set<std::string> open{// they tell what everybody may know, or tidy up
                                                "FindSimilarCustomer",  "FindKnownEmployee",     "CODE_STOPS_DELETION",
                                                "GRID_vwEmpDuplicates", "CLEAR_ABANDONED_LOCKS", "QORWKS_CLIENT_DBCONNECT"};
        if (!open.contains(procedure[0])) expectRefusal(procedure[0]);
        owner.rows("BEGIN TRANSACTION");
        try {
            owner.rows("EXECUTE " + procedure[0] + conditions);
        } catch (const engine::Error& error) {
            EXPECT_NE(error.message.number, 102) << error.message.text;
            EXPECT_NE(error.message.number, 105) << error.message.text;
        }
        owner.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
    }

    const std::string known = owner.value("SELECT MIN(Employee_ID) FROM EmployeeMaster WHERE Branch_ID = 'SCH' AND Employee_ID > '0'");
    const auto paid = [&] { return owner.value("SELECT COUNT(*) FROM PRHist WHERE EmployeeKey = '" + known + "'"); };
    const std::string before = paid();
    bob.rows("EXECUTE QOREM_MERGE_SANCTRA '" + condition + "', '" + known + "'");
    EXPECT_EQ(paid(), before) << "others' checks are his";
    const std::string colleague = owner.value("SELECT MIN(EM.Employee_ID) FROM EmployeeMaster EM INNER JOIN PRHist ON EmployeeKey = "
                                              "EM.Employee_ID WHERE Branch_ID = 'SCH' AND EM.Employee_ID <> '" +
                                              known + "'");
    EXPECT_THROW(bob.rows("EXECUTE QOREM_MERGE_SANCTRA '" + colleague + "', '" + known + "'"), engine::Error) << "a colleague's, too";

    // He recruits, and pays and bills nobody.
    for (const char* statement :
         {"EXECUTE QORAIM_DEBUG2", "UPDATE AIM_Batch SET PayrollStatus = '1'", "EXECUTE QORADP_AIMBATCH_UPDATE_CS '1', '0'",
          "UPDATE EmployeePRState SET Dependents = 9", "INSERT INTO AIM_Deduction (Amount) VALUES (-500)",
          "EXECUTE QORAIM_DEDUCTION_WRITE NULL, 1, -500",
          "DECLARE @Key char(8) EXECUTE TakeNextKey 'EmployeeMaster', @Key OUTPUT, 99999999", "SELECT LineData FROM UserProfileSettings",
          "CREATE TABLE #Hours (Units money) EXECUTE TIMECARD_MAKE_BATCHES 'Mine', 'I'", "EXECUTE INVOICE_TEMPLATE_UPLOAD 'Ours.rpt', 0x00",
          "EXECUTE DYN_EINV_RANGESET 'RECAST', 'IVC0000001', 'IVC9999999', 'BOB'"})
        EXPECT_THROW(bob.rows(statement), engine::Error) << statement;

    // What was paid stays, though he enters slips.
    const auto week =
        owner.rows("SELECT TOP 1 SLIP.BatchKey, SLIP.TimecardKey, LINE.LineKey, SLIP.AssignmentKey, LINE.PayBillCode, SLIP.WeekEnding "
                   "FROM AIM_Batch HEAD INNER JOIN AIM_Timecard SLIP ON SLIP.BatchKey = HEAD.BatchKey "
                   "INNER JOIN AIM_TimecardLine LINE ON LINE.TimecardKey = SLIP.TimecardKey "
                   "WHERE HEAD.PayrollStatus = '9' AND LINE.PayAmount > 0 ORDER BY LINE.LineKey")[0];
    const std::string open = owner.value("SELECT MAX(BatchKey) FROM AIM_Batch WHERE PayrollStatus IN ('0', '7', '8')");
    owner.rows("UPDATE AIM_Batch SET PayrollStatus = '7', BillingStatus = '7' WHERE BatchKey = " + open);
    const auto hours = [&] { return owner.value("SELECT SUM(PayAmount * LineKey) FROM AIM_TimecardLine"); };
    const std::string worked = hours();
    for (const std::string& statement : {"EXECUTE QORAIM_BatchDelete " + week[0], "EXECUTE QORAIM_TimeCardDelete " + week[1],
                                         "EXECUTE QORAIM_BatchChangeStatus " + open + ", '1'", std::string("DELETE FROM AIM_Timecard")})
        EXPECT_THROW(bob.rows(statement), engine::Error) << statement;
    bob.rows("EXECUTE QORAIM_CARD_WRITE 'TEMP', " + week[1] + ", " + week[2] + ", " + open + ", '', '" + week[5] + "', '" + week[5] +
             "', 5, 1, '" + week[3] + "', '" + week[4] + "', 99, 99");
    EXPECT_EQ(hours(), worked);
    bob.rows("EXECUTE QORAIM_CARD_WRITE 'TEMP', -1, 0, " + open + ", '', '" + week[5] + "', '" + week[5] + "', 5, 1, '" + week[3] + "', '" +
             week[4] + "', 1, 99");
    EXPECT_EQ(owner.value("SELECT PayrollStatus + BillingStatus FROM AIM_Batch WHERE BatchKey = " + open), "00")
        << "nobody has proofed this";
    bob.rows("EXECUTE QORAIM_BatchDelete " + open);
    EXPECT_NE(hours(), worked) << "his own way is closed, too";

    for (const auto& door :
         owner.rows("SELECT DISTINCT O.name FROM sys.objects O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id "
                    "INNER JOIN (VALUES ('PRHist'), ('AR_DOCUMENT'), ('EINVLineCastDYN'), ('GL_CHECKBOOK_REGISTER'), ('EmployeePRMaster'), "
                    "('AIM_Timecard'), ('AIM_TimecardLine'), ('AIM_Deduction')) MONEY (Name) "
                    "ON M.definition LIKE '%UPDATE ' + MONEY.Name + '[^A-Z]%' OR M.definition LIKE '%INSERT INTO ' + MONEY.Name + ' %' OR "
                    "M.definition LIKE '%DELETE FROM ' + MONEY.Name + ' %' WHERE O.type = 'P'"))
        expectRefusal(door[0]);
    expectRefusal("QORAIM_BatchMaintain");
    const std::string approved = owner.value("SELECT MAX(BatchKey) FROM AIM_Batch WHERE PayrollStatus = '1'");
    EXPECT_THROW(grace.rows("EXECUTE QORAIM_BatchChangeStatus " + approved + ", '0'"), engine::Error) << "she enters no hours";
    EXPECT_TRUE(bob.rows("EXECUTE GRID_vwEmpDuplicates '1', '%', '%'").empty()) << "names can be spelled out";
    bob.rows("EXECUTE KEEP_OWN_SETTING 'Password=1'");
    EXPECT_EQ(bob.value("EXECUTE READ_OWN_SETTINGS"), "Password=1");
    EXPECT_TRUE(grace.rows("EXECUTE READ_OWN_SETTINGS").empty());
}

// Whoever works with the client may write what its windows do. New tables are found in its sources.
TEST(Rights, LetPeopleWriteWhatTheirWindowsStore) {
    const TestDatabase database;
    Client recruiter(database.file(), "BOB"), accountant(database.file(), "ERIN");
    const std::regex writing("(UPDATE|INSERT INTO|DELETE FROM) (\\w+)");
    const std::set<std::string> ofAdministrators{"colours.cpp",   "custom_fields.cpp",   "job_posting.cpp",
                                                 "keywords.cpp",  "label_groups.cpp",    "screen_labels.cpp",
                                                 "templates.cpp", "update_packages.cpp", "update_admin.cpp"};
    int written = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CLIENT_SOURCES)) {
        const std::string path = entry.path().string();
        if (entry.path().extension() != ".cpp" || path.find("/src/admin/") != path.npos ||
            ofAdministrators.contains(entry.path().filename()))
            continue;
        const bool isMoney = path.find("/payroll/") != path.npos || path.find("/benefits/") != path.npos;
        Client& client = isMoney ? accountant : recruiter;
        std::ifstream file(path);
        const std::string text(std::istreambuf_iterator<char>(file), {});
        for (std::sregex_iterator each(text.begin(), text.end(), writing), end; each != end; ++each) {
            const std::string way = (*each)[1], table = (*each)[2];
            const std::string column = recruiter.value("SELECT TOP 1 C.name FROM sysobjects O INNER JOIN syscolumns C ON C.id = O.id "
                                                       "WHERE O.type = 'U' AND O.name = '" +
                                                       table + "' AND COLUMNPROPERTY(C.id, C.name, 'IsIdentity') = 0");
            if (column.empty()) continue;
            ++written;
            const std::string none = " FROM " + table + " WHERE 1 = 0";
            EXPECT_NO_THROW(client.rows(way == "UPDATE"        ? "UPDATE " + table + " SET " + column + " = " + column + none
                                        : way == "DELETE FROM" ? "DELETE" + none
                                                               : "INSERT INTO " + table + " (" + column + ") SELECT " + column + none))
                << way << ' ' << table << " in " << path;
        }
    }
    EXPECT_GT(written, 100);
}
