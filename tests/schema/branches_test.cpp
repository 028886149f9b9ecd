/*
 * Checks that the branch filter hides other branches' records from a login tied to one branch, and
 * that his own stay readable. Every test builds its own database; all but the trigger test take
 * the demo content and set the filter to USER in QORSysConfig. They mark, change or insert records
 * of other branches through one client, then act as BOB and look for the marker, compare rows or
 * count them. Several tests also demand that something was found or was there beforehand, because
 * a login that reads nothing at all would otherwise pass.
 */
#include "every_list.h"

#include <algorithm>
#include <gtest/gtest.h>

#include <map>
#include <set>

namespace {

// Turns a list's parameter into the kind of record that dbo.IsHidden is asked about: @Order_ID
// with record 3 becomes IsHidden('ORDERMASTER', 'BOB', '00000003'). A parameter that is missing
// here has no say in whether a record counts as Bob's own.
const std::map<std::string, std::string> kinds{{"@Employee_ID", "EMPLOYEEMASTER"},
                                               {"@Division_ID", "DIVISIONMASTER"},
                                               {"@Contact_ID", "CONTACTMASTER"},
                                               {"@Order_ID", "ORDERMASTER"},
                                               {"@Assignment_ID", "ORDERASSIGNMENT"}};

// They tell how many records there are, of which he knows fewer, or that there is somebody whom he doesn't know.
const std::vector<std::string> counts{"GRID_INVOICE_PRINT_EX",     "GRID_LOOKUP_CUSTOMER",       "GRID_ORDER_SCHEDULE_ALL",
                                      "GRID_PERFORMANCE_SNAPSHOT", "GRID_vwCustomerOrderCareer", "GRID_vwDivisionOrderCareer",
                                      "GRID_vwEmpDuplicates",      "GRID_vwZentraMATCHAudit"};

} // namespace

// With branch security on, Bob of Schaumburg reads every list that there is, about records of all branches. Whoever isn't
// his is called "Foreign" here. About his own records a list says the same as to those who see everybody, or less. New
// lists are found in the catalogue.
TEST(Branches, ListsShowNobodyOfAnotherBranch) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client all(database.file());
    // The order matters: History.Contact_Name is found through contacts already called 'Foreign',
    // so ContactMaster has to be changed first. Records whose Branch_ID is NULL stay unmarked, as
    // NULL <> 'SCH' doesn't hold. This is a raw string, so the backslash in the ConfigKey stands
    // alone, while the ordinary literals in other tests double it.
    all.rows(R"(
        UPDATE EmployeeMaster SET Last_Name = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE DivisionMaster SET Division_Name = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE OrderMaster SET Position_Title = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE ContactMaster SET Last_Name = 'Foreign' WHERE Division_ID IN (SELECT Division_ID FROM DivisionMaster WHERE Branch_ID <> 'SCH')
        UPDATE History SET Employee_Name = 'Foreign' WHERE Employee_ID IN (SELECT Employee_ID FROM EmployeeMaster WHERE Branch_ID <> 'SCH')
        UPDATE History SET Contact_Name = 'Foreign' WHERE Contact_ID IN (SELECT Contact_ID FROM ContactMaster WHERE Last_Name = 'Foreign')
        INSERT INTO ZMAuditTrail (ZentraMATCHKey, Change_DateTime, Change_User, Action_Performed)
        SELECT ZentraMATCHKey, GETDATE(), 'ANNA', 'Removed Employee - Foreign, M (00000012)' FROM ZentraMATCHSearches
        UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\BranchFilter'
        UPDATE ZentraSearchRecentSearches SET SearchType = '/ACTRES/BIO/COM/' WHERE SearchKey = '00000001'
        EXECUTE QORZS_EXEC_CRITERIA '00000001')");
    Client bob(database.file(), "BOB");
    for (Client* client : {&bob, &all}) client->rows("EXECUTE ZSListExecute 1"); // a public one

    // These keep the test from passing on empty results: filled counts the calls that gave Bob any
    // row, fewer those that gave him less than the other client. Both have to exceed 300 at the
    // end.
    int filled = 0, fewer = 0;
    const auto check = [&](const std::string& list, const std::string& arguments, bool compares) {
        SCOPED_TRACE(list + ' ' + arguments);
        const Rows own = listed(bob, list, arguments), whole = listed(all, list, arguments);
        // Bob's rows are looked up in a set, since searching the vector for each of 40,000 rows
        // could take 1.6 billion comparisons. How often a row occurs is not compared.
        const std::set<Rows::value_type> seen(whole.begin(), whole.end()); // there are 40,000 postal codes
        filled += !own.empty();
        fewer += own.size() < whole.size();
        for (const auto& row : own) {
            // The bar after each value keeps two neighbouring columns from forming the marker
            // together: "Fore" and "ign" become "Fore|ign|".
            std::string line;
            for (const std::string& value : row) line += value + '|';
            EXPECT_EQ(line.find("Foreign"), std::string::npos) << line;
            if (compares) {
                EXPECT_TRUE(seen.contains(row)) << line << " isn't as others see it.";
            }
            // HasFailure speaks of the whole test, not of this call. After the first failure each
            // later call therefore looks at one row only, which keeps the output short.
            if (testing::Test::HasFailure()) break;
        }
    };
    // The LEFT JOIN keeps GRID procedures without parameters, whose C.name is NULL. Other
    // procedures count as lists if their first parameter is @SortOrder.
    for (const auto& list : all.rows("SELECT DISTINCT O.name FROM SYSOBJECTS O LEFT JOIN SYSCOLUMNS C ON C.id = O.id AND C.colid = 1 "
                                     "WHERE O.type = 'P' AND (O.name LIKE 'GRID%' OR C.name = '@SortOrder') ORDER BY O.name")) {
        const Rows keys = keysOf(all, list[0]);
        const bool compares = std::find(counts.begin(), counts.end(), list[0]) == counts.end();
        // A list without keys would give the same answer for each record, so it is asked once.
        for (int record = 1; record <= (keys.empty() ? 1 : 30); ++record) {
            // Keys have eight digits: 7 becomes 00000007 and 12 becomes 00000012. This padding
            // holds up to 99; a higher limit for the loop needs another case.
            const std::string key = (record < 10 ? "0000000" : "000000") + std::to_string(record);
            std::string arguments;
            bool isOwn = true;
            for (const auto& parameter : keys) {
                arguments += (arguments.empty() ? "" : ", ") + parameter[0] + " = '" + key + "'";
                // If one of the records named is hidden from Bob, the list is still searched for
                // the marker, but its rows aren't compared, because the two clients may rightly be
                // told different things about it.
                if (const auto kind = kinds.find(parameter[0]); kind != kinds.end())
                    isOwn = isOwn && bob.value("SELECT dbo.IsHidden('" + kind->second + "', 'BOB', '" + key + "')") == "0";
            }
            check(list[0], arguments, compares && isOwn);
        }
    }
    for (const char* search : {"Foreign", "m", "#312", "$E", "^C", "@example", "!", "&e", ")A", ")&e", ")Ne", "3", "/00000001", "~e"})
        check("GRID_LOOKUP_ALL", std::string("@SortOrder = '1', @Search = '") + search + "'", true);
    check("ZSListExport", "@ZSListKey = 1", true);
    EXPECT_GT(filled, 300);
    EXPECT_GT(fewer, 300);
}

// Neither do fields and menus offer them. What asks for nothing tells the same everywhere; the last one is for administrators.
TEST(Branches, OfferNeitherOthersNorTheirBranches) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client owner(database.file(), ""), bob(database.file(), "BOB");
    owner.rows("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\\BranchFilter' "
               "UPDATE CFG_BranchProfile SET Branch_Name = 'Foreign' WHERE Branch_ID <> 'SCH' "
               "UPDATE CFG_UserProfile SET Last_Name = 'Foreign' WHERE Branch_ID <> 'SCH'");
    // Takes procedures that have no parameters, so that the bare name is enough to execute them.
    // The text patterns include the blank after each keyword, and thus pass over a procedure that
    // contains "UPDATE " or "EXECUTE " anywhere, even in a comment.
    for (const auto& procedure : owner.rows(R"(
             SELECT O.name FROM sys.objects O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id
             WHERE O.type = 'P' AND NOT EXISTS (SELECT * FROM syscolumns C WHERE C.id = O.object_id) AND M.definition LIKE '%SELECT %'
               AND M.definition NOT LIKE '%UPDATE %' AND M.definition NOT LIKE '%EXECUTE %' AND O.name <> 'SECURITY_REPORT_XREF')"))
        for (const auto& row : bob.rows("EXECUTE " + procedure[0]))
            for (const std::string& value : row) EXPECT_EQ(value.find("Foreign"), std::string::npos) << procedure[0] << ": " << value;
}

// What stands in somebody's lists opens, and nothing else does: also for who administers the server, or sees all branches.
TEST(Branches, WhatSomebodySeesIsWhatHeMayOpen) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client all(database.file(), "");
    all.rows("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\\BranchFilter'");
    all.rows("EXECUTE sp_addlogin 'boss', 'demo' EXECUTE sp_addsrvrolemember 'boss', 'sysadmin' "
             "INSERT INTO CFG_UserProfile (User_ID, Branch_ID) VALUES ('boss', 'SCH')");
    // The lowest and the highest key joined give "SCHSCH" only if all keys are SCH; with CHI among
    // them it would be "CHISCH". The first check proves that there are others to hide. If the
    // second query found no rows, it would give NULL and fail too.
    const std::string branches = "SELECT MIN(ProfitCenterKey) + MAX(ProfitCenterKey) FROM CustomerBillingProfile";
    EXPECT_NE(all.value(branches), "SCHSCH");
    EXPECT_EQ(all.value(branches + " WHERE dbo.IsHidden('CUSTOMERBILLINGPROFILE', 'BOB', BillingProfileKey) = 0"), "SCHSCH");
    for (const std::string user : {"sa", "boss", "demo", "BOB"}) {
        Client client(database.file(), user);
        // The first pair fixes the element type as two const char*, to which the other braces are
        // converted. That is why the statements below begin with a std::string.
        for (const auto& [key, table] : {std::pair{"Employee_ID", "EmployeeMaster"},
                                         {"Division_ID", "DivisionMaster"},
                                         {"Contact_ID", "ContactMaster"},
                                         {"Order_ID", "OrderMaster"}}) {
            SCOPED_TRACE(user + ' ' + table);
            const std::string keys = std::string("SELECT ") + key + " FROM " + table, order = std::string(" ORDER BY ") + key;
            // The user's own plain SELECT is set against what dbo.IsHidden says about him when
            // another client asks. Both are sorted by the key, as Rows are compared in order, and
            // two empty results must not pass for agreement.
            const Rows seen = client.rows(keys + order);
            EXPECT_FALSE(seen.empty());
            EXPECT_EQ(seen, all.rows(keys + " WHERE dbo.IsHidden('" + table + "', '" + user + "', " + key + ") = 0" + order));
        }
    }
}

// Whoever logs in next frees the people whom a dead client has left booked, and closes what has ended, also in other branches.
TEST(Branches, ALoginClearsUpEverywhere) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client all(database.file(), "");
    const std::string left = "SELECT (SELECT COUNT(*) FROM OrderAssignment WHERE IsOffered = 1), "
                             "(SELECT COUNT(*) FROM OrderMaster WHERE End_Actual_Date < GETDATE() AND Status <> '4')";
    // The triggers of OrderMaster are off while the end dates move to yesterday, so none of them
    // can react and the orders keep status 1 until the login. Day_Begun is set back as well, so
    // that the day on record isn't today when Bob connects.
    all.rows(R"(
        UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\BranchFilter'
        UPDATE OrderAssignment SET IsOffered = 1
        WHERE Order_ID IN (SELECT Order_ID FROM OrderMaster WHERE Branch_ID <> 'SCH') AND NOT EXISTS (SELECT * FROM AIM_Timecard WHERE AssignmentKey = Assignment_ID)
          AND NOT EXISTS (SELECT * FROM WEB_TIMECARD WHERE AssignmentKey = Assignment_ID)
        ALTER TABLE OrderMaster DISABLE TRIGGER ALL
        UPDATE OrderMaster SET End_Actual_Date = CONVERT(date, GETDATE() - 1) WHERE Branch_ID <> 'SCH' AND Status = '1'
        ALTER TABLE OrderMaster ENABLE TRIGGER ALL
        UPDATE CFG_Configuration SET Day_Begun = CONVERT(date, GETDATE() - 1))");
    const Rows before = all.rows(left);
    // Both counts must start above zero, or the zeros after the login would prove nothing.
    for (const std::string& count : before[0]) EXPECT_NE(count, "0");
    Client(database.file(), "BOB").rows("EXECUTE QORWKS_CLIENT_DBCONNECT");
    EXPECT_EQ(all.rows(left), (Rows{{"0", "0"}}));
}

// What counts and keeps columns must see all rows, whoever writes.
TEST(Branches, TriggersSeeEverything) {
    const TestDatabase database;
    Client client(database.file());
    // MAX over no rows gives NULL, so "NULL" means that no trigger lacks the clause; otherwise the
    // failure names one that does. The pattern wants single blanks and AFTER right behind OWNER,
    // so a new trigger has to be written in just that way.
    EXPECT_EQ(client.value("SELECT MAX(O.name) FROM SYSOBJECTS O, SYSCOMMENTS C WHERE O.type = 'TR' AND C.id = O.id AND C.text NOT LIKE "
                           "'%WITH EXECUTE AS OWNER AFTER%'"),
              "NULL");
}

// What is about several records, each of his branch, of another one, or none.
TEST(Branches, HideWhateverNamesARecordOfAnother) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client all(database.file());
    // #Part gets three rows: nobody with NULL keys, his and foreign. Joined with itself three
    // times it gives 27 combinations, X101 to X127, such as "his nobody foreign". SELECT * fills
    // the tables by position, so the columns of #All must keep the order of the lists in the
    // INSERTs. The condition <> '' drops nobody, whose key is NULL.
    all.rows(R"(
        UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey = 'Security\BranchFilter'
        CREATE TABLE #Part (Whose varchar(8), Employee_ID char(8), Division_ID char(8), Order_ID char(8))
        INSERT INTO #Part (Whose) VALUES ('nobody')
        INSERT INTO #Part
        SELECT CASE Branch_ID WHEN 'SCH' THEN 'his' ELSE 'foreign' END,
               (SELECT MIN(Employee_ID) FROM EmployeeMaster EM WHERE EM.Branch_ID = BRANCH.Branch_ID),
               (SELECT MIN(Division_ID) FROM DivisionMaster DM WHERE DM.Branch_ID = BRANCH.Branch_ID),
               (SELECT MIN(Order_ID) FROM OrderMaster OM WHERE OM.Branch_ID = BRANCH.Branch_ID)
        FROM CFG_BranchProfile BRANCH WHERE Branch_ID IN ('SCH', 'CHI')
        SELECT 'X' + CONVERT(varchar(7), 100 + ROW_NUMBER() OVER (ORDER BY EM.Whose, DM.Whose, OM.Whose)) AS RecordKey,
               EM.Whose + ' ' + DM.Whose + ' ' + OM.Whose AS Whose, EM.Employee_ID, DM.Division_ID, OM.Order_ID
        INTO #All FROM #Part EM, #Part DM, #Part OM
        INSERT INTO History (History_ID, Comment, Employee_ID, Division_ID, Order_ID) SELECT * FROM #All
        INSERT INTO Planner (PlannerKey, Subject, EmployeeKey, DivisionKey, OrderKey) SELECT * FROM #All
        DELETE FROM ResumeStatus
        INSERT INTO ResumeStatus (EmployeeKey, OrderKey) SELECT EM.Employee_ID, OM.Order_ID FROM #Part EM, #Part OM WHERE EM.Employee_ID <> ''
        DELETE FROM Resume
        INSERT INTO Resume (Employee_ID) SELECT Employee_ID FROM #Part WHERE Employee_ID <> '')");
    Client bob(database.file(), "BOB");
    for (const char* seen : {"Comment FROM History WHERE History_ID LIKE 'X%'", "Subject FROM Planner WHERE PlannerKey LIKE 'X%'"}) {
        const Rows rows = bob.rows(std::string("SELECT ") + seen);
        // His or nobody in each of three places makes 2 * 2 * 2 = 8 of the 27 rows; the other 19
        // name something foreign.
        EXPECT_EQ(rows.size(), 8u) << seen;
        for (const auto& row : rows) EXPECT_EQ(row[0].find("foreign"), std::string::npos) << row[0];
    }
    // Of the six rows, two employees by three orders, Bob keeps his own employee with no order and
    // with his own order.
    EXPECT_EQ(bob.value("SELECT COUNT(*) FROM ResumeStatus, EmployeeMaster WHERE Employee_ID = EmployeeKey"), "2");
    EXPECT_EQ(bob.value("SELECT COUNT(*) FROM Resume R, EmployeeMaster EM WHERE EM.Employee_ID = R.Employee_ID"), "1");
    // Shows that the foreign resume is really there, so the 1 above comes from hiding.
    EXPECT_EQ(all.value("SELECT COUNT(*) FROM Resume"), "2");
}
