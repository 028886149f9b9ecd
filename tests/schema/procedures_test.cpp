/*
 * Runs the stored procedures and triggers of the database through a client, as the program does,
 * and checks what they return, store or refuse. Most tests share a fixture that gives each of them
 * a fresh database with one employee at work. They set up rows in SQL, call a procedure and
 * compare the rows as text, where NULL reads "NULL". Tests about locking open further connections
 * to the same file, since two parties have to meet there. Where a loop covers several cases, a
 * transaction or a reset statement brings the data back between them.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <regex>
#include <thread>

using Rows = std::vector<std::vector<std::string>>;

namespace {

// The database is declared before the client because the client opens its file. GoogleTest builds
// the fixture anew for each test, so nothing that one test changes reaches another.
class Procedures : public testing::Test { // with Ann at work
protected:
    Procedures() { hireAnn(client); }

    const TestDatabase seed;
    Client client{seed.file()};
};

} // namespace

// A name that is wrong would be noticed when somebody opens that screen. Some are put together: "EXECUTE rp_" +
// report.
TEST_F(Procedures, ThatTheClientNamesExist) {
    // A space goes before each name, and the search below includes it, so a match has to start
    // where a name starts. It needn't end there: a name that the client completes at run time is
    // checked by its beginning. Both sides are in lower case.
    std::string known;
    for (const auto& row : client.rows("SELECT LOWER(name) FROM SYSOBJECTS WHERE Type = 'P'")) known += ' ' + row[0];
    // A name follows EXEC or EXECUTE, or the quotation mark after TStoredProcedure, or is a
    // literal that begins with GRID_. The lookahead leaves GRID_ inside the captured name, and
    // system procedures with sp_ are passed over.
    const std::regex named("(?:EXEC(?:UTE)? |TStoredProcedure[^\"]{1,30}\"|\"(?=GRID_))(?!sp_)(\\w{3,})");
    int found = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CLIENT_SOURCES)) {
        if (entry.path().extension() != ".cpp") continue;
        std::ifstream file(entry.path());
        // After each match the line is cut to what follows it, so a line that calls several
        // procedures has them all checked and counted.
        for (std::string line; std::getline(file, line);)
            for (std::smatch name; std::regex_search(line, name, named); line = name.suffix(), ++found) {
                std::string lower = name[1];
                for (char& letter : lower) letter = char(std::tolower(letter));
                EXPECT_NE(known.find(' ' + lower), known.npos) << name[1] << " in " << entry.path();
            }
    }
    // Without this the test would pass if the pattern or the directory matched nothing.
    EXPECT_GT(found, 400);
}

// One slip from its entry to the check and the invoice, and the check once more.
TEST_F(Procedures, HoursArePaidAndBilledOnceProofedAndApproved) {
    // Payroll and billing move on separately, so both are read together: "8/8" after a proof with
    // complaints, "9/9" when paid and billed.
    const auto status = [&] { return client.value("SELECT PayrollStatus + '/' + BillingStatus FROM AIM_Batch"); };
    client.rows("UPDATE OrderAssignment SET Start_DateTime = '2026-12-21' "
                "EXEC QORAIM_BatchMaintain 0, '2026-12-27', 'Week', 'T', '0', '0', '2026-12-27', 0, 'demo', NULL");
    // The first call passes -1 and gets a key back, and the next calls pass that key, so that all
    // three lines land on one slip.
    std::string slip = "-1";
    for (const char* line : {"'REG', 40, 15, 0, 40, 22.5, 0", "'OT', 1.25, 22.5, 0, 1.25, 33.75, 0", "'DT', 0, 30, 0, 0, 45, 0"})
        slip =
            client.value("EXEC QORAIM_CARD_WRITE 'TEMP', " + slip + ", 0, 1, NULL, '2026-12-27', '2026-12-21', 5, 1, 'A0000001', " + line);
    // 40 hours at 22.50 are 900, and 1.25 at 33.75 are 42.1875, rounded to 42.19. The DT line has
    // no units and leaves no row.
    EXPECT_EQ(client.rows("SELECT PayBillCode, BillAmount FROM AIM_TimecardLine"), (Rows{{"REG", "900.0000"}, {"OT", "42.1900"}}));
    EXPECT_THROW(client.rows("DELETE FROM CodePayBill WHERE Code = 'OT'"), engine::Error) << "nobody would be paid for it";

    // A question mark before the key makes the branch's company unknown, so the proof has two
    // things to complain of. It is cut off again further down.
    client.rows("UPDATE CFG_BranchProfile SET PRTaxGroupKey = '?' + PRTaxGroupKey EXEC QORAIM_BatchProof 1");
    EXPECT_EQ(client.rows("SELECT Message FROM AID_BatchError ORDER BY Message"),
              (Rows{{"Branch CHI has no company that pays: new_office.sql among the scripts of the database registers it with its account; "
                     "then save the "
                     "branch again"},
                    {"No payroll on file for Ann Smith"}}));
    // 41.25 hours become 412.50 just for this proof. They are divided again in the same call,
    // because the slip is paid from these units later.
    client.rows("UPDATE AIM_TimecardLine SET PayUnits = PayUnits * 10 EXEC QORAIM_BatchProof 1 "
                "UPDATE AIM_TimecardLine SET PayUnits = PayUnits / 10");
    EXPECT_EQ(client.value("SELECT Message FROM AID_BatchError WHERE Severity = 'W'"), "A week does not have 412.50 hours");
    client.rows("UPDATE OrderAssignment SET End_Actual_Date = '2026-12-20' EXEC QORAIM_BatchProof 1 "
                "UPDATE OrderAssignment SET End_Actual_Date = NULL");
    EXPECT_EQ(client.value("SELECT Message FROM AID_BatchError WHERE Severity = 'W'"), "The assignment ended on 12/20/2026");
    EXPECT_EQ(status(), "8/8");
    // A batch whose proof has found errors can't be approved.
    EXPECT_THROW(client.rows("EXEC QORAIM_BatchChangeStatus 1, '1'"), engine::Error);
    // Removes both errors, the missing payroll record and the unknown company, and adds a
    // deduction before the proof is repeated. Only then does the approval that was refused above
    // go through.
    client.rows(R"(
        INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'DD')
        UPDATE CFG_BranchProfile SET PRTaxGroupKey = SUBSTRING(PRTaxGroupKey, 2, 15)
        INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (1, 'E0000001', 'ADVANCE', '1', 3.33)
        EXEC QORAIM_BatchProof 1
        EXEC QORAIM_BatchChangeStatus 1, '1')");
    // Eight connections run the same step at once. Whichever comes first does the work, and the
    // others must find nothing left, or the check would be written more than once.
    std::vector<std::thread> accountants;
    for (int i = 0; i < 8; ++i) accountants.emplace_back([&] { Client(seed.file()).rows("EXEC QORAIM_DEBUG2"); });
    for (std::thread& accountant : accountants) accountant.join();
    // Pay is 600 for the regular hours and 28.125 for overtime, together 628.13. From that go
    // 37.81, 48.05 and 31.09 as taxes and 20.92 as the deduction, which leaves 490.26. The
    // comparison expects a single row, so a second check would fail it.
    EXPECT_EQ(status(), "9/9");
    // Less 10 % of what is above 250, 7.65 % and 4.95 %, and 3.33 % that he has asked for.
    EXPECT_EQ(client.rows("SELECT Gross, CheckAmount FROM PRHist"), (Rows{{"628.1300", "490.2600"}}));
    // What the customer owes is the sum of the two billed lines, 900 and 42.19.
    EXPECT_EQ(client.value("SELECT Balance FROM DYNCLONE_SUMMARY_BILLINGPROFILE"), "942.1900");

    // Voids check 1 and writes another in its place, less a charge of 25: 490.26 becomes 465.26.
    // The new check keeps the key of the one that it replaces.
    const char* reissue = "DECLARE @Today datetime = CONVERT(date, GETDATE()) EXEC GL_CHECK_VOID 1, @Today, 'Lost', 1, 0, NULL, 25, 'CHI'";
    EXPECT_THROW(client.rows("EXEC GL_CHECK_VOID 1, '1/1/2020', 'Lost', 0, 0"), engine::Error) << "before it was written";
    EXPECT_THROW(client.rows("INSERT INTO PR_WORK_BUILD_CHECK_PRINT (PRHistoryKey, CheckNumber) VALUES (1, '000000000000000') "
                             "EXEC PR_UPDATE_CHECKS 1, '', 'PAYROLL', 0, 1"),
                 engine::Error)
        << "without a number";
    client.rows(reissue);
    // The first check is void by now, so the same call must fail instead of writing a third one.
    EXPECT_THROW(client.rows(reissue), engine::Error) << "once";
    client.rows("DECLARE @Tomorrow datetime = CONVERT(date, GETDATE() + 1) EXEC GL_CHECK_VOID_ADJUST 1, @Tomorrow "
                "EXEC GL_CHECK_VOID_ADJUST 2, @Tomorrow"); // which isn't void
    // The check and its entry in the register each hold a void date, and both have to move. For
    // the second check both must stay NULL.
    EXPECT_EQ(
        client.rows(
            "SELECT DATEDIFF(day, GETDATE(), VoidDateTime), DATEDIFF(day, GETDATE(), VoidDate) FROM PRHist CHK, GL_CHECKBOOK_REGISTER "
            "KEPT WHERE KEPT.PRHistoryKey = CHK.PRHistoryKey ORDER BY CHK.PRHistoryKey"),
        (Rows{{"1", "1"}, {"NULL", "NULL"}}));
    EXPECT_EQ(client.rows("SELECT OriginalPRHistoryKey, CheckAmount FROM PRHist WHERE VoidDateTime IS NULL"), (Rows{{"1", "465.2600"}}));
}

// Follows one contact from a new plan through a call, a completed entry, changed plans, an
// appointment and inactivity. After each step the next date on the contact has to agree with the
// open entry in the planner.
TEST_F(Procedures, ContactsAreCalledAgainAfterTheDaysOfTheirPlan) {
    // Days from now until the contact's next date and until the planned entry. The join drops a
    // contact who has no open entry, so an empty result means that nothing is planned.
    const auto planned = [&] {
        return client.rows(R"(
            SELECT DATEDIFF(day, GETDATE(), CT.Auto_Planning_Next_Date), DATEDIFF(day, GETDATE(), DatetimeSuggested), Subject
            FROM ContactMaster CT, Planner WHERE ContactKey = Contact_ID AND IsCompleted = 0 ORDER BY Contact_ID)");
    };
    client.rows("UPDATE ContactMaster SET Auto_Planning = '30'");
    // Nobody has spoken with him yet, so a new plan of 30 days makes him due today. The call
    // recorded next moves him 30 days on.
    EXPECT_EQ(planned(), (Rows{{"0", "0", "Contact Bo Lee"}}));
    client.rows(R"(
        INSERT INTO History (History_ID, Contact_ID, Event, Actual_DateTime, AutoPlanningStatus)
        VALUES ('H0000001', 'T0000001', 'CL', GETDATE(), 'YES'))");
    EXPECT_EQ(planned(), (Rows{{"30", "30", "Contact Bo Lee"}}));
    // Completing the entry must not end the plan: one open entry is still there, 30 days ahead.
    client.rows("EXEC PLANNER_COMPLETE '00000001'");
    EXPECT_EQ(planned(), (Rows{{"30", "30", "Contact Bo Lee"}}));
    // With 'L' the interval comes from the sales level of the division rather than from the
    // contact. Level B gives 30 days, and raising the division to A moves the existing entry to
    // 15.
    client.rows("UPDATE DivisionMaster SET Sales_Level = 'B' UPDATE ContactMaster SET Auto_Planning = 'L'"); // twelve times a year
    EXPECT_EQ(planned(), (Rows{{"30", "30", "Contact Bo Lee"}}));
    client.rows("UPDATE DivisionMaster SET Sales_Level = 'A'");
    EXPECT_EQ(planned(), (Rows{{"15", "15", "Contact Bo Lee"}}));
    const auto pastDue = [&] { return client.rows("EXEC GRID_PLANNER_PENDING '1', '*', 1, 1").size(); };
    // Midnight of today is earlier than now, but the entry becomes past due only when its day is
    // over. The comparison has to be by day, not by the clock.
    client.rows("UPDATE Planner SET DatetimeSuggested = CONVERT(date, GETDATE())");
    EXPECT_EQ(pastDue(), 0u) << "the day is his";
    EXPECT_EQ(client.rows("DECLARE @Day datetime = CONVERT(date, GETDATE() - 1) EXEC GRID_PLANNER_PENDING '1', '*', 1, 0, @Day").size(), 0u)
        << "and not yesterday's";
    client.rows("UPDATE Planner SET DatetimeSuggested = DATEADD(day, -1, CONVERT(date, GETDATE()))");
    EXPECT_EQ(pastDue(), 1u);
    // With a fixed time the entry survives when the contact turns inactive. The rollback makes it
    // timeless again, and then the same update removes it.
    client.rows(
        "BEGIN TRANSACTION UPDATE Planner SET IsTimeless = 0, DatetimeActual = DatetimeSuggested UPDATE ContactMaster SET Inactive = 1");
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM Planner WHERE IsCompleted = 0"), "1") << "he has an appointment";
    client.rows("ROLLBACK TRANSACTION UPDATE ContactMaster SET Inactive = 1");
    EXPECT_EQ(planned(), Rows{});
    // The new contact is made in the division of the first. Bo Lee was called today and is due in
    // 7 days, while Cy Ray has no call yet and is due at once, so the plan counts from the last
    // contact.
    client.rows(R"(
        INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) SELECT 'T0000002', Division_ID, 'Cy', 'Ray' FROM ContactMaster
        UPDATE ContactMaster SET Inactive = 0, Auto_Planning = '7')");
    EXPECT_EQ(planned(), (Rows{{"7", "7", "Contact Bo Lee"}, {"0", "0", "Contact Cy Ray"}}));
}

// What the program notes by itself is no contact, and what decides about money can be traced.
TEST_F(Procedures, TellWhoSpokeWithSomebodyAndWhoChangedWhat) {
    // BOB's entry is a day later than ANNA's, but its event is '?', so the last contact must still
    // be hers. The updates after it each change a field that the system history watches.
    client.rows(R"(
        INSERT INTO History (History_ID, Employee_ID, Event, Actual_DateTime, Actual_User)
        VALUES ('H0000001', 'E0000001', 'GC', '01/05/2026', 'ANNA'), ('H0000002', 'E0000001', '?', '01/06/2026', 'BOB')
        INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Bell')
        UPDATE CustomerBillingProfile SET CreditLimit = 5000
        UPDATE DivisionMaster SET BillingProfileKey = 'B0000001'
        UPDATE DivisionMaster SET Customer_ID = 'C0000002'
        INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber, FedExemptions) VALUES ('E0000001', '123456789', 1)
        UPDATE EmployeePRMaster SET SocialSecurityNumber = '987654321', FedExemptions = 2
        UPDATE EmployeeMaster SET NickName = 'Annie' UPDATE OrderAssignment SET RateOTPay = 24)");
    EXPECT_EQ(client.value("EXEC GetEmployeeLastContact 'E0000001'"), "01/05/2026 ANNA");
    // An entry names whose record it is, then each changed field with its new value and the former
    // one.
    EXPECT_EQ(client.value("SELECT Changes FROM HISTORY_SYSTEM WHERE Context = 'BP' AND RecordKey = 'C0000001'"),
              "Acme - Credit Limit: 5000.00 (was 0.00); ");
    // Keys are written as names, B0000001 as Acme and C0000002 as Bell, so the trail can be read
    // without looking them up. Two updates made two entries, which STRING_AGG joins.
    EXPECT_EQ(client.value("SELECT STRING_AGG(Changes, '') FROM HISTORY_SYSTEM WHERE Context = 'DV'"),
              "Billing Profile: Acme; Customer: Bell (was Acme); ");
    // Of the social security number only the last four digits reach the log, for the old value as
    // well as for the new.
    EXPECT_EQ(client.value("SELECT STRING_AGG(Changes, '') FROM HISTORY_SYSTEM WHERE Context IN ('EM', 'OA')"),
              "Social Security Number: ***-**-4321 (was ***-**-6789); Exemptions: 2 (was 1); Nickname: Annie; Overtime Pay: 24.00; ");
    EXPECT_EQ(client.rows("EXEC GRID_vwHistorySystem '1', 'CM', 'C0000001'").size(), 1u);
}

TEST_F(Procedures, ProspectListsAskForAllOfTheirCriteriaAndOneOfEachGroup) {
    // Grouping 0 holds criteria that must all be met, and the three names under grouping 1 are
    // alternatives. Office fails because its branch is MKE, and Store because none of the
    // alternatives names it. That leaves Plant and Yard.
    client.rows(R"(
        INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Branch_ID)
        VALUES ('D0000002', 'C0000001', 'Office', 'MKE'), ('D0000003', 'C0000001', 'Store', 'CHI'),
               ('D0000004', 'C0000001', 'Yard', 'CHI')
        INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name)
        VALUES ('T0000002', 'D0000001', 'Cy', 'O''Hara')
        INSERT INTO ZSList (ZSListKey, ListName) VALUES (1, 'Calls')
        INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue)
        VALUES (1, 21, 0, 'EQUALS', 'CHI'), (1, 47, 0, 'BEGINS', 'Ac'),
               (1, 29, 1, 'EQUALS', 'Plant'), (1, 29, 1, 'EQUALS', 'Office'), (1, 29, 1, 'EQUALS', 'Yard'))");
    const auto found = [&] {
        client.rows("EXEC ZSListExecute 1");
        return client.rows("SELECT DivisionName, ContactName FROM ZSListResult ORDER BY DivisionName, ContactName");
    };
    // Yard has no contact and still appears, with NULL for the name, so the contacts must not
    // narrow the list of divisions.
    EXPECT_EQ(found(), (Rows{{"Plant", "Bo Lee"}, {"Yard", "NULL"}}));
    // Expanded, the list has a row for each contact instead of one for each division, so the
    // second contact at Plant appears as well.
    client.rows("UPDATE ZSList SET IsExpanded = 1");
    EXPECT_EQ(found(), (Rows{{"Plant", "Bo Lee"}, {"Plant", "Cy O'Hara"}, {"Yard", "NULL"}}));
    // The name is stored with a single apostrophe. It must come through as part of the value when
    // the list is executed and not end a literal there.
    client.rows(R"(
        DELETE FROM ZSListCriteria
        INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue)
        VALUES (1, 6, 0, 'EQUALS', 'O''Hara'))");
    EXPECT_EQ(found(), (Rows{{"Plant", "Cy O'Hara"}}));
}

TEST_F(Procedures, TextSearchesFindPeopleAndTheEntriesAboutThem) {
    client.rows(R"(
        INSERT INTO Resume (Employee_ID, Resume_Text) VALUES ('E0000001', 'Forklift operator with years of experience')
        INSERT INTO History (History_ID, Employee_ID, Event, Actual_DateTime, Comment)
        VALUES ('H0000001', 'E0000001', 'CL', GETDATE(), 'Wants no forklift shifts'))");
    // Three calls make one search: the first stores it and returns its key in the last column, the
    // second fills the results under that key, and the third lists them. Searches that include
    // entries about people have a list of their own.
    const auto found = [&](const std::string& words, const std::string& places) {
        const std::string search = "'" + words + "', '" + words + "', '" + places + "', 0, 0";
        const std::string key = client.rows("EXEC QORZS_ADDUPDATE_RECENTSEARCH 'demo', '', " + search)[0].back();
        client.rows("EXEC QORZS_EXEC_CRITERIA '" + key + "'");
        const std::string list = places == "/ACTRES/COM/" ? "GRID_vwZentraSearchHeteroResultList" : "GRID_vwZentraSearchResultList";
        return client.rows("EXEC " + list + " '2', '" + key + "'").size();
    };
    // Both words have to be in the same text. "shifts" stands only in the history entry, so a
    // search of résumés alone doesn't find it together with "forklift".
    EXPECT_EQ(found("forklift AND experience", "/ACTRES/"), 1u);
    EXPECT_EQ(found("forklift AND shifts", "/ACTRES/"), 0u);
    // The quotes around 2 are doubled because the places are passed inside an SQL literal. The
    // procedure receives STATUS='2', which Ann doesn't have.
    EXPECT_EQ(found("forklift", "/ACTRES/STATUS=''2''/"), 0u);
    client.rows("INSERT INTO EmployeeApplication (Employee_ID, Application_Date) VALUES ('E0000001', '2026-03-02')");
    // Both ends of the range belong to it: an application of March 2 is found from March 2 to
    // March 2, but not the day before and not from March 3 on.
    for (const auto& [days, people] :
         {std::pair{"03/01/2026:03/01/2026", 0u}, {"03/02/2026:03/02/2026", 1u}, {"03/03/2026:03/09/2026", 0u}})
        EXPECT_EQ(found("forklift", std::string("/APPDATE:") + days + "/ACTRES/"), people) << days;
    // The résumé and the history entry about the same person count as two results.
    EXPECT_EQ(found("forklift", "/ACTRES/COM/"), 2u);

    // With this setting a NULL joined to text gives the text instead of NULL. An entry without an
    // employee could then get a name made of separators alone, which the last check of this test
    // rules out. The setting lasts for the rest of the connection.
    client.rows(R"(
        SET CONCAT_NULL_YIELDS_NULL OFF -- as clients do
        INSERT INTO History (History_ID, Contact_ID, Event, Actual_DateTime, Comment)
        VALUES ('H0000002', 'T0000001', 'CL', GETDATE(), 'Buys scanners'))");
    EXPECT_EQ(found("scanners", "/ACTRES/COM/"), 1u);
    EXPECT_EQ(client.rows("DECLARE @Key char(8) SELECT @Key = MAX(SearchKey) FROM WORK_ZentraSearchResults "
                          "EXEC GRID_vwZentraSearchHeteroResultList '2', @Key")[0][1],
              "Lee, Bo");
    EXPECT_EQ(client.value("SELECT Employee_Name FROM History WHERE History_ID = 'H0000002'"), "NULL");
}

// What the client's statements can't ask: distance, and how a person's time suits the days of the order.
TEST_F(Procedures, MatchesKeepWhoCanReachTheOrderAndHasTimeForIt) {
    // Ann lives in Chicago and Bob in Milwaukee. The order has two days of eight hours, and Ann
    // has stated time for the first of them only, from 8 to 18 o'clock. Bob has stated nothing.
    // Her own assignment is deleted first, so that it doesn't take up her time.
    client.rows(R"(
        DELETE FROM OrderAssignment
        INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000002', 'Bob', 'Ray')
        UPDATE EmployeeMaster
        SET GeoLocationKey = (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation
                              WHERE City = CASE First_Name WHEN 'Ann' THEN 'Chicago' ELSE 'Milwaukee' END)
        DECLARE @Day datetime, @Start datetime, @End datetime
        SET @Day = DATEADD(day, 1, CONVERT(varchar(10), GETDATE(), 101))
        SET @Start = DATEADD(hour, 8, @Day)
        SET @End = DATEADD(hour, 18, @Day)
        EXEC EM_UPDATE_MICRO_AVAIL @Start, @End, 0, 'E0000001', 'I'
        EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 1
        SET @Day = DATEADD(day, 1, @Day)
        SET @Start = DATEADD(day, 1, @Start)
        EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 1
        INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey) VALUES ('M0000001', 'O0000001')
        CREATE TABLE #ZMDetailTemp (Employee_ID char(8) NOT NULL, CHECKFLAG int NOT NULL, PercentMatch int))");
    // Puts everybody into the temporary table, runs one criterion and returns whoever is left. The
    // table must be filled anew each time, because the procedure removes those who don't fit. It
    // belongs to this connection, so the same client has to run it all.
    const auto left = [&](const std::string& criterion) {
        client.rows("DELETE FROM ZMCriteriaAdvance INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Group_Number, "
                    "IsSpecialCriteria, Column_ID, Condition, DataValue) VALUES ('M0000001', 1, 0, 1, " +
                    criterion + ")");
        return client.rows(R"(
            DELETE FROM #ZMDetailTemp
            INSERT INTO #ZMDetailTemp SELECT Employee_ID, 1, NULL FROM EmployeeMaster
            EXEC QORZM_EXECUTE_SPECIALCRITERIA 'M0000001'
            SELECT EM.First_Name, LEFT_OVER.PercentMatch
            FROM #ZMDetailTemp LEFT_OVER, EmployeeMaster EM WHERE EM.Employee_ID = LEFT_OVER.Employee_ID ORDER BY First_Name)");
    };
    // Distance only keeps or drops people. The percentage stays NULL, as no criterion has asked
    // about time.
    EXPECT_EQ(left("70, 'RADIUS', '30*60601'"), (Rows{{"Ann", "NULL"}}));
    // Ann can work one day of two, hence 50. Bob has stated no times, which counts as free on both
    // days. The next two calls check that 50 itself is left out by '>' and 100 by '<'.
    EXPECT_EQ(left("266, '>=', '50'"), (Rows{{"Ann", "50"}, {"Bob", "100"}}));
    EXPECT_EQ(left("266, '>', '50'"), (Rows{{"Bob", "100"}}));
    EXPECT_EQ(left("266, '<', '100'"), (Rows{{"Ann", "50"}}));
}

// It is overdue, and the customer still waits for people.
TEST_F(Procedures, AnOrderStaysInItsCustomersCalendarUntilItIsClosed) {
    const auto days = [&] {
        return client
            .rows("DECLARE @From datetime = GETDATE(), @Until datetime = GETDATE() + 6 "
                  "EXEC GRID_CUSTOMER_PLANNER 'C0000001', @From, @Until")
            .size();
    };
    client.rows(
        "DELETE FROM OrderAssignment UPDATE OrderMaster SET OrderType = 'T', Schedule_Weekly_Hours = 40, Start_DateTime = GETDATE() - 30, "
        "End_Estimate_Date = GETDATE() - 2");
    // A lower bound is enough: the order must show on the coming days although its estimated end
    // has passed. How its 40 hours are spread over the week is left open.
    EXPECT_GE(days(), 4u);
    // The actual end is as old as the estimated one was, and only this one empties the calendar.
    client.rows("UPDATE OrderMaster SET End_Actual_Date = GETDATE() - 2");
    EXPECT_EQ(days(), 0u);
}

TEST_F(Procedures, AClosedOrderAsksForNobody) {
    // Makes today and the next two days, each from 8 o'clock for 480 minutes with two places, and
    // posts the job beyond them.
    client.rows(R"(
        DECLARE @Number int = 0, @Day datetime, @Start datetime
        WHILE @Number < 3
        BEGIN
            SET @Day = DATEADD(day, @Number, CONVERT(date, GETDATE()))
            SET @Start = DATEADD(hour, 8, @Day)
            EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 2
            SET @Number = @Number + 1
        END
        UPDATE OrderMaster SET Linqo_Posting_Status = 'P', Linqo_Posting_End_Date = DATEADD(day, 9, GETDATE()))");
    // Packs two counts into one number, the days in the schedule as tens and those in the
    // customer's calendar as units. 33 means three in each.
    const auto days = [&] {
        return client.rows("EXEC GRID_ORDER_SCHEDULE_ALL").size() * 10 +
               client
                   .rows("DECLARE @Until datetime = DATEADD(day, 9, GETDATE()) EXEC GRID_CUSTOMER_PLANNER 'C0000001', '01/01/2020', @Until")
                   .size();
    };
    EXPECT_EQ(days(), 33u);
    client.rows("UPDATE OrderMaster SET End_Actual_Date = CONVERT(date, GETDATE())");
    // Closed today, the order keeps today in both lists, since its last day still belongs to it,
    // and loses the two days after.
    EXPECT_EQ(days(), 11u);
    EXPECT_EQ(client.value("EXEC LINQO_JOB_POSTING_ACTION 'O0000001'"), "20R Removed");
    // The later days come back without being entered again, so closing must only have hidden them.
    client.rows("UPDATE OrderMaster SET End_Actual_Date = NULL");
    EXPECT_EQ(days(), 33u) << "it goes on";
}

// What lists and letters say of an order with single days: when it begins and ends, and how many people it needs.
TEST_F(Procedures, AnOrderIsAsItsDaysAre) {
    // Runs one change with @Day and @Start at hand, then reads start, end and number of people as
    // one text. "2027-03-01 08:00270304 5" means from March 1 at 8:00 to 27-03-04, five people.
    // @Day and @Start begin at March 1 in each call.
    const auto order = [&](const char* change) {
        client.rows(std::string("DECLARE @Day datetime = '2027-03-01', @Start datetime = '2027-03-01 08:00' ") + change);
        return client.value("SELECT CONVERT(varchar(16), Start_DateTime, 120) + CONVERT(varchar(6), End_Estimate_Date, 12) + ' ' + "
                            "CONVERT(varchar(5), Quantity_Needed) FROM OrderMaster");
    };
    // The order gets dates of its own, far from its days, so that the first day entered has to
    // replace both.
    client.rows("DELETE FROM OrderAssignment UPDATE OrderMaster SET Start_DateTime = '2027-01-04', End_Estimate_Date = '2028-01-04'");
    EXPECT_EQ(order("EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 2"), "2027-03-01 08:00270301 2");
    // Of 2 and 5 people the larger number counts, not the sum, because each number is for a
    // different day.
    EXPECT_EQ(order("SET @Day = @Day + 3 EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 5"), "2027-03-01 08:00270304 5");
    // When the first day goes, the start moves to the next one, while the end and the five people
    // stay.
    EXPECT_EQ(order("DELETE FROM ORDER_SCHEDULE WHERE Start_Date = @Day"), "2027-03-04 08:00270304 5");
    // An eighth of a day is three hours, so 8:00 becomes 11:00. The number of people falls as
    // well, so it must be worked out anew and not only raised.
    EXPECT_EQ(order("UPDATE ORDER_SCHEDULE SET Start_DateTime = Start_DateTime + 0.125, Quantity_Needed = 1"), "2027-03-04 11:00270304 1");
}

// Several planners fill the same days at the same time.
TEST_F(Procedures, ThePlacesOfADayAreFilledOnce) {
    // Ten days with two places each, and five more people besides Ann, each with an assignment to
    // the order.
    client.rows(R"(
        DECLARE @Number int, @Day datetime, @Start datetime, @Key varchar(8)
        SET @Number = 0
        WHILE @Number < 10
        BEGIN
            SET @Day = DATEADD(day, @Number, '2027-03-01')
            SET @Start = DATEADD(hour, 8, @Day)
            EXEC ORDER_SCHEDULE_INSERT 'O0000001', @Day, @Start, 480, 2
            SET @Number = @Number + 1
        END
        SET @Number = 2
        WHILE @Number < 7
        BEGIN
            SET @Key = '000000' + CONVERT(varchar(1), @Number)
            INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E' + @Key, 'Bo', @Key)
            INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A' + @Key, 'O0000001', 'E' + @Key)
            SET @Number = @Number + 1
        END)");
    // Counts refusals from all threads at once and therefore has to be atomic.
    std::atomic<int> told = 0;
    std::vector<std::thread> planners;
    for (int person = 1; person < 7; ++person)
        planners.emplace_back([&, person] {
            // Each planner has a connection of his own, or the calls would not compete for the
            // places.
            Client planner(seed.file());
            for (int day = 1; day < 11; ++day) try {
                    planner.rows("EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A000000" + std::to_string(person) + "', 'O0000001', '2027-03-" +
                                 std::to_string(day) + " 8:00 AM'");
                } catch (const engine::Error& error) {
                    // Only the refusal for a full day counts. An error of another kind, such as a
                    // failed lock, leaves the sum below 40 and is noticed that way.
                    told += error.what() == std::string("All places of this day are filled.");
                }
        });
    for (std::thread& planner : planners) planner.join();
    // Six people try ten days, which makes 60 attempts for 20 places. Each day must end with
    // exactly two, and 40 attempts must be refused.
    EXPECT_EQ(client.rows("SELECT COUNT(*), MIN(Quantity_Filled), MAX(Quantity_Filled) FROM OrderDay"), (Rows{{"10", "2", "2"}}));
    EXPECT_EQ(told, 40);
    // Twenty places among six people give the busiest at least four days. Taking one away must
    // leave 19 rows, so his other days can't go with it.
    client.rows("DECLARE @Busiest char(8), @Start datetime "
                "SELECT TOP 1 @Busiest = Assignment_ID, @Start = MIN(Start_DateTime) FROM ORDER_ASSIGNMENT_SCHEDULE "
                "GROUP BY Assignment_ID ORDER BY COUNT(*) DESC "
                "EXEC ORDER_ASSIGNMENT_SCHEDULE_DELETE 'O0000001', @Start, @Busiest");
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE"), "19") << "who is taken off one day keeps the others";
}

TEST_F(Procedures, ANightTakesTheNextMorning) {
    // She is free from 20:00 to 8:00 and works from 22:00 for 480 minutes, until 6:00. What
    // remains is 20:00 to 22:00 on the first date and 6:00 to 8:00 on the second, 120 minutes
    // each. The shift has to be split at midnight to get there.
    client.rows("EXEC EM_UPDATE_MICRO_AVAIL '2027-03-01 8:00 PM', '2027-03-02 8:00 AM', 0, 'E0000001', 'I' "
                "EXEC ORDER_SCHEDULE_INSERT 'O0000001', '2027-03-01', '2027-03-01 10:00 PM', 480, 2 "
                "EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000001', 'O0000001', '2027-03-01 10:00 PM'");
    EXPECT_EQ(client.rows("SELECT Available_Minutes FROM EMPLOYEE_MICRO_AVAILABILITY ORDER BY Start_Date"), (Rows{{"120"}, {"120"}}));
}

// A colleague has given her another shift since the calendar was read.
TEST_F(Procedures, NobodyWorksTwiceAtOnce) {
    // Ann gets the night from 22:00 to 6:00. The other order offers her two shifts: one from 14:00
    // to 22:00, which only touches the night, and one from 5:00, which overlaps its last hour.
    client.rows(R"(
        INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')
        INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('A0000002', 'O0000002', 'E0000001')
        EXEC ORDER_SCHEDULE_INSERT 'O0000001', '2027-03-01', '2027-03-01 10:00 PM', 480, 2
        EXEC ORDER_SCHEDULE_INSERT 'O0000002', '2027-03-01', '2027-03-01 2:00 PM', 480, 2
        EXEC ORDER_SCHEDULE_INSERT 'O0000002', '2027-03-02', '2027-03-02 5:00 AM', 480, 2
        EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000001', 'O0000001', '2027-03-01 10:00 PM')");
    client.rows("UPDATE OrderAssignment SET End_Actual_Date = '2027-03-01' WHERE Assignment_ID = 'A0000002'"); // works on his last day
    client.rows("EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000002', 'O0000002', '2027-03-01 2:00 PM'");         // ends when the other begins
    // The end date has to go before the next call, or the shift on March 2 could be refused for
    // lying after her last day rather than for the overlap.
    client.rows("UPDATE OrderAssignment SET End_Actual_Date = NULL WHERE Assignment_ID = 'A0000002'");
    try {
        client.rows("EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000002', 'O0000002', '2027-03-02 5:00 AM'");
        ADD_FAILURE() << "The night's shift lasts until six.";
    } catch (const engine::Error& error) {
        EXPECT_STREQ(error.what(), "This employee already works at that time, for order O0000001.");
    }
    // The night and the afternoon are stored, and the refused shift has left no row.
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE"), "2");
}

TEST_F(Procedures, WhoAcceptsWorkLeavesTheHotList) {
    // COUNT of a column skips NULL, so this gives "1" while she has a hot date and "0" once it is
    // cleared.
    const auto isHot = [&] { return client.value("SELECT COUNT(HotDate) FROM EmployeeMaster WHERE Employee_ID = 'E0000001'"); };
    client.rows(
        "UPDATE EmployeeMaster SET HotDate = GETDATE() INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, IsOffered) "
        "VALUES ('A0000009', 'O0000001', 'E0000001', 1)");
    EXPECT_EQ(isHot(), "1") << "he is still being asked";
    // The same assignment turns from an offer into accepted work by an update, so clearing the hot
    // date can't rest on the insert alone.
    client.rows("UPDATE OrderAssignment SET IsOffered = 0 WHERE Assignment_ID = 'A0000009'");
    EXPECT_EQ(isHot(), "0");
}

// Who gives somebody work keeps others from that order and that person until his transaction ends, and from nothing else.
TEST_F(Procedures, WhoIsBeingAssignedGetsNoOtherWorkMeanwhile) {
    client.rows("EXEC ORDER_SCHEDULE_INSERT 'O0000001', '2070-03-01', '2070-03-01 8:00 AM', 480, 2");
    Client other(seed.file());
    // A timeout of zero makes a blocked statement fail at once instead of waiting for a lock that
    // this same thread holds through the other connection and would never release.
    other.rows("SET LOCK_TIMEOUT 0 SET XACT_ABORT ON");
    // `waits` tells whether the work has to be refused while order O0000001 and employee E0000001
    // are held. Sharing either one is enough, and the third case shares neither.
    const struct {
        const char* work;
        bool waits;
    } cases[] = {{"EXEC HOLD_ORDER_AND_EMPLOYEE 'O0000001', 'E0000002'", true},
                 {"EXEC HOLD_ORDER_AND_EMPLOYEE 'O0000002', 'E0000001'", true},
                 {"EXEC HOLD_ORDER_AND_EMPLOYEE 'O0000002', 'E0000002'", false},
                 {"EXEC ORDER_ASSIGNMENT_SCHEDULE_INSERT 'A0000001', 'O0000001', '2070-03-01 8:00 AM'", true},
                 {"EXEC GRID_SCHEDULE_OVERLAY 'O0000001', 'E0000001', 'A0000001'", true},
                 {"EXEC GRID_SCHEDULE_OVERLAY 'O0000001', 'E0000001'", false}}; // only looks
    // The second round does the same work with nothing held. It shows that the refusals come from
    // the lock and not from the statements themselves.
    for (const bool isHeld : {true, false}) {
        if (isHeld) client.rows("BEGIN TRANSACTION EXEC HOLD_ORDER_AND_EMPLOYEE 'O0000001', 'E0000001'");
        for (const auto& one : cases) {
            std::string said;
            try {
                other.rows(std::string("BEGIN TRANSACTION ") + one.work);
            } catch (const engine::Error& error) {
                said = error.what();
            }
            EXPECT_EQ(said.starts_with("Somebody else is assigning"), isHeld && one.waits) << one.work << ": " << said;
            // Read before the rollback, so the other connection sees its own new row. Only the
            // works that name assignment A0000001 write one, and only when nothing is held.
            EXPECT_EQ(other.value("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE"),
                      !isHeld && std::string(one.work).find("A0000001") != std::string::npos ? "1" : "0")
                << one.work;
            // A refusal may have ended the transaction already, hence the question. If it is still
            // open, rolling back frees the locks and removes the row before the next case.
            other.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
        }
        if (isHeld) client.rows("COMMIT TRANSACTION");
    }
}

// People mistype their names, and the telephone that they give today may have been their other one.
TEST_F(Procedures, WhoEntersHimselfAgainIsFound) {
    // The second employee stands for the new entry. Its key is passed along with the names that
    // are being typed, and it must not be found as its own duplicate.
    client.rows("UPDATE EmployeeMaster SET First_Name = 'Ann', Last_Name = 'O''Brien', Phone = '3125550101' "
                "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000002', 'B', 'B')");
    // The surname may lack its apostrophe, have two letters swapped or stand in the field of the
    // first name. "O'Fallon" begins like "O'Brien" and has the same first name, yet isn't taken
    // for him. "Lee, Bo" is found only through the telephone.
    const struct {
        const char *last, *first, *cell;
        size_t found;
    } cases[] = {{"O''Brien", "Annie", "", 1}, {"OBrien", "Andy", "", 1}, {"OBrein", "Ann", "", 1},      {"Ann", "O''Brien", "", 1},
                 {"O''Fallon", "Ann", "", 0},  {"Lee", "Bo", "", 0},      {"Lee", "Bo", "3125550101", 1}};
    for (const auto& one : cases) {
        // The number goes into the mobile phone of the new record, while the old one has it under
        // Phone, so the search has to compare across the columns.
        client.rows("UPDATE EmployeeMaster SET MobilePhone = '" + std::string(one.cell) + "' WHERE Employee_ID = 'E0000002'");
        const std::string names = std::string("'") + one.last + "', '" + one.first + "'";
        EXPECT_EQ(client.rows("EXEC GRID_vwEmpDuplicates '1', " + names + ", 'E0000002'").size(), one.found) << names << one.cell;
    }
    // Both records are now waiting for approval. Such entries are left out of the duplicates
    // unless the last argument is 1, and even then only the other record is listed.
    client.rows("UPDATE EmployeeMaster SET ApprovalPending = GETDATE()");
    EXPECT_EQ(client.rows("EXEC GRID_vwEmpDuplicates '1', 'O''Brien', 'Ann', 'E0000002'").size(), 0u) << "he has just entered himself, too";
    EXPECT_EQ(client.rows("EXEC GRID_vwEmpDuplicates '1', 'O''Brien', 'Ann', 'E0000002', 1").size(), 1u);
}

// What he tells today holds, what he doesn't tell stays, and all that hangs on the new record goes to the old one.
TEST_F(Procedures, WhoEntersHimselfAgainStaysOnePerson) {
    // The owner adds a column that the merge can't have listed by name. Its value must come over
    // all the same, which the check of Shoe_Size confirms.
    Client(seed.file(), "").rows("ALTER TABLE EmployeeMaster ADD Shoe_Size int"); // nobody has told the merge
    // Both records get rows under the same keys: area CL, a skill, credential RN, state IL and a
    // status for the same order. A plain change of the employee's key would collide there, so the
    // merge must choose or combine. Rows that only the new record has, such as area IN or state
    // WI, have to move.
    client.rows(R"(
        UPDATE EmployeeMaster SET Address1 = '1 Old Street', Address2 = 'Apt 9', NickName = 'Annie', Service_Area = 'CL'
        INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Phone, Address1, NickName, Facsimile, ApprovalPending)
        VALUES ('E0000002', 'Annie', 'Jones', '3125550101', '2 New Street', 'Nan', '3125550199', GETDATE())
        UPDATE EmployeeMaster SET Shoe_Size = 9, Phone2 = '3125550133', Phone2Label = 'Spouse' WHERE Employee_ID = 'E0000002'
        INSERT INTO EmployeeServiceArea VALUES ('E0000001', 'CL'), ('E0000002', 'CL'), ('E0000002', 'IN')
        INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) SELECT TOP 1 'E0000001', Code FROM IO_Skill ORDER BY Code
        INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) SELECT TOP 2 'E0000002', Code FROM IO_Skill ORDER BY Code
        INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, IssueDate, Comment)
        VALUES ('E0000001', 'RN', '01/01/2020', 'seen'), ('E0000002', 'RN', '01/01/2026', NULL)
        INSERT INTO ATTACHMENTS (Type, Context_ID) VALUES ('ECR', 'E0000002*RN'), ('IVC', 'E0000002')
        INSERT INTO EmployeeAvailability (Employee_ID, Wage_Required, Transportation, Student)
        VALUES ('E0000001', 12, 'C', 1), ('E0000002', 15, '', 0)
        INSERT INTO BC_Batch (Batch_ID, Employee_ID) VALUES (7, 'E0000002')
        UPDATE ContactMaster SET Person_ID = 'E0000002'
        INSERT INTO EmployeePRState (Employee_ID, StateCode, Dependents) VALUES ('E0000001', 'IL', 2), ('E0000002', 'IL', 9), ('E0000002', 'WI', 1)
        INSERT INTO ResumeStatus (EmployeeKey, OrderKey, Status) VALUES ('E0000001', 'O0000001', 'SENT'), ('E0000002', 'O0000001', 'SEEN')
        INSERT INTO History (History_ID, Employee_ID, Event, Actual_DateTime)
        VALUES ('H0000001', 'E0000002', 'CL', GETDATE()))");
    EXPECT_EQ(client.rows("EXEC GRID_vwEmpDuplicates '1', 'Smith', 'Annie', 'E0000002'").size(), 1u);
    // The first key is the record that disappears, the second the one that stays.
    client.rows("EXEC QOREM_MERGE_SANCTRA 'E0000002', 'E0000001'");
    EXPECT_EQ(client.value("SELECT Comment FROM History WHERE History_ID <> 'H0000001' AND Employee_ID = 'E0000001'"),
              "Entered anew as Annie Jones, and merged into this record");
    // The new street replaces the old one and takes the old "Apt 9" with it, since that belonged
    // to the former address. First name and nickname stay as the office has them. The service area
    // is rebuilt from both sets, CL and IN, and the approval is no longer pending.
    EXPECT_EQ(client.rows("SELECT First_Name, Phone, Address1, ISNULL(Address2, '-'), NickName, Service_Area, "
                          "ISNULL(CONVERT(varchar(10), ApprovalPending), '-') FROM EmployeeMaster"),
              (Rows{{"Ann", "3125550101", "2 New Street", "-", "Annie", "CL/IN", "-"}}));
    EXPECT_EQ(client.rows("SELECT Shoe_Size, Phone2Label FROM EmployeeMaster"), (Rows{{"9", "Spouse"}}));
    // For the same order the status of the new record wins, and one row is left instead of two.
    EXPECT_EQ(client.rows("SELECT EmployeeKey, Status FROM ResumeStatus"), (Rows{{"E0000001", "SEEN"}}));
    // One skill was common to both, so two remain instead of three. MIN also shows that the IVC
    // attachment stayed as it was: had it been moved, its bare 'E0000001' would sort before
    // 'E0000001*RN'. The credential takes the new date but keeps the old comment, as the new one
    // has none.
    EXPECT_EQ(client.rows("SELECT (SELECT COUNT(*) FROM EmployeeSkill), (SELECT Employee_ID FROM History WHERE History_ID = 'H0000001'), "
                          "(SELECT Employee_ID FROM BC_Batch), (SELECT MIN(Context_ID) FROM ATTACHMENTS), "
                          "(SELECT CONVERT(varchar(10), IssueDate, 101) + ' ' + Comment FROM EmployeeCredentials)"),
              (Rows{{"2", "E0000001", "E0000001", "E0000001*RN", "01/01/2026 seen"}}));
    // 15 replaces 12. The empty transportation and the 0 for student count as not told, so the
    // former values stay.
    EXPECT_EQ(client.rows("SELECT CONVERT(int, Wage_Required), Transportation, Student FROM EmployeeAvailability"),
              (Rows{{"15", "C", "1"}}));
    EXPECT_EQ(client.rows("SELECT StateCode, Dependents FROM EmployeePRState ORDER BY StateCode"), (Rows{{"IL", "2"}, {"WI", "1"}}))
        << "the office knows better what he is taxed by";
    EXPECT_EQ(client.value("SELECT Person_ID FROM ContactMaster"), "E0000001") << "he is a contact, too";
    // A second merge finds no record to take from and has to fail instead of doing nothing
    // silently.
    EXPECT_ANY_THROW(client.rows("EXEC QOREM_MERGE_SANCTRA 'E0000002', 'E0000001'")) << "he has gone already";
}

TEST_F(Procedures, ASlipGoesOnlyWhereNothingOfItIsApprovedPaidOrBilled) {
    // Both statuses are judged together: billing status 7 forbids the deletion next to payroll
    // status 1, but not next to "N/A", where the slip has no payroll.
    for (const auto& [payroll, billing, goes] : {std::tuple{"0", "8", true},
                                                 {"7", "1", false},
                                                 {"1", "7", false},
                                                 {"351", "0", false},
                                                 {"9", "0", false},
                                                 {"0", "9", false},
                                                 {"N/A", "7", true}}) {
        client.rows(std::string("BEGIN TRANSACTION INSERT INTO AIM_Batch (BatchKey, PayrollStatus, BillingStatus) VALUES (1, '") + payroll +
                    "', '" + billing +
                    "') INSERT INTO AIM_Timecard (TimecardKey, BatchKey) VALUES (1, 1) "
                    "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayAmount, BillAmount) VALUES (1, 'REG', 1, 2) COMMIT");
        if (goes)
            EXPECT_NO_THROW(client.rows("EXEC QORAIM_TimeCardDelete 1")) << payroll << billing;
        else
            EXPECT_THROW(client.rows("EXEC QORAIM_TimeCardDelete 1"), engine::Error) << payroll << billing;
        // A refusal must leave the line in place, and a deletion must take it along with its slip.
        EXPECT_EQ(client.value("SELECT COUNT(*) FROM AIM_TimecardLine"), goes ? "0" : "1");
        // Slips left by a refusal go with their batch. Otherwise key 1 would be taken in the next
        // round and the count would be wrong.
        client.rows("DELETE FROM AIM_Batch");
    }
}

TEST_F(Procedures, WhoLeavesOnTheFirstDayOfAPeriodHasWorkedInIt) {
    // The last day, February 2, is also the first day of the period asked for, so the comparison
    // must include the boundary.
    client.rows("UPDATE OrderAssignment SET Start_DateTime = '2026-01-05', End_Actual_Date = '2026-02-02'");
    EXPECT_EQ(client.rows("EXEC EP_VB_GET_OA_RANGE '2026-02-02', '2026-02-08'").size(), 1u);
    // The creation date is put far back, so that only the date of the change can bring the
    // assignment into the result.
    client.rows("UPDATE OrderAssignment SET CreateDatetime = '2026-01-05'");
    EXPECT_EQ(client.rows("DECLARE @Since datetime = GETDATE() - 1 EXEC EP_VB_GET_OAPROCID @Since").size(), 1u) << "it was changed now";
    // Each text is the beginning of a call, up to the two dates. All three lists must agree on the
    // boundary: a period from February 2 includes her, one from February 3 doesn't.
    for (const std::string list :
         {"GRID_AllTimecards '1', ", "GRID_LIST_ASSIGNMENT_RAVL '3', '*', ", "GRID_LIST_SATISFACTION_RAVL '3', '*', "}) {
        EXPECT_EQ(client.rows("EXEC " + list + "'2026-02-02', '2026-02-08'").size(), 1u) << list;
        EXPECT_EQ(client.rows("EXEC " + list + "'2026-02-03', '2026-02-08'").size(), 0u) << list;
    }
}

// The file grows while the disk has room.
TEST_F(Procedures, ANewDatabaseIsNotFull) {
    // The result starts with a number, which std::stoi reads. Text without one would throw and
    // fail the test, too.
    for (const char* files : {"DATA", "LOG"})
        EXPECT_LT(std::stoi(client.value("EXEC EMANAGE_SPACEUSED '" + std::string(files) + "'")), 100);
}

TEST_F(Procedures, CodesThatAnOfficeHidesAreNotOffered) {
    Client owner(seed.file(), "");
    // Takes the tables from the catalogue instead of a fixed list, so a new code table with an
    // IsVisible column is tested without a change here.
    const auto tables = owner.rows("SELECT DISTINCT T.name FROM sysobjects T, syscolumns C, CodeList CODE "
                                   "WHERE C.id = T.id AND C.name = 'IsVisible' AND CODE.TableName = T.name");
    // Guards against a query that finds no tables, with which the loop would pass without testing
    // anything.
    EXPECT_FALSE(tables.empty());
    for (const auto& table : tables) {
        owner.rows("UPDATE " + table[0] + " SET IsVisible = 0");
        EXPECT_EQ(owner.value("SELECT COUNT(*) FROM CodeList WHERE IsOffered = 1 AND TableName = '" + table[0] + "'"), "0") << table[0];
    }
}

// Each right of a role becomes just that right of whoever takes it.
TEST_F(Procedures, ARoleGivesWhatItHolds) {
    // The new role starts without rights. The closing SELECT is there for its column names, from
    // which the rights are taken.
    client.rows("INSERT INTO USERROLE (UserRoleKey, LoginGroup, ScreenGroupKey) SELECT 'ZZ1', 'CALVANE_USER', MIN(GroupName) "
                "FROM SecurityGroup SELECT * FROM USERROLE");
    // A copy is needed, because the client replaces its columns with each query that follows.
    const std::vector<std::string> columns = client.columns;
    int rights = 0;
    for (const std::string& right : columns) {
        if (!right.starts_with("Is") && right != "PrePayrollOnly") continue;
        ++rights;
        // The right is switched on, applied and switched off in one call, so the role holds
        // exactly one right each time it is applied.
        client.rows("UPDATE USERROLE SET " + right + " = 1 WHERE UserRoleKey = 'ZZ1' EXEC SECURITY_APPLY_ROLE 'ZZ1' UPDATE USERROLE SET " +
                    right + " = 0 WHERE UserRoleKey = 'ZZ1'");
        // After this query client.columns describes the profile and no longer the role, and the
        // loop below relies on that to name the values.
        const auto profile = client.rows("SELECT * FROM CFG_UserProfile WHERE User_ID = dbo.LoginUser()").at(0);
        std::string given;
        for (std::size_t i = 0; i < profile.size(); ++i) {
            // This one right has slightly different names in the two tables and is translated, or
            // it would never be found among the columns of the role.
            const std::string name = client.columns[i] == "IsPersonalRoles" ? "IsPersonalRole" : client.columns[i];
            if (profile[i] == "1" && std::ranges::count(columns, name)) given += name + ' ';
        }
        // Only the present right may be set. One left over from the round before would show here,
        // so applying a role has to take rights away as well.
        EXPECT_EQ(given, right + ' ');
    }
    // If the filter on the names matched too little, the loop would prove little. The bound makes
    // that visible.
    EXPECT_GT(rights, 20);
}

// A branch in another state takes the rates, but not the insurance.
TEST_F(Procedures, RatesAreCopiedWithThePolicyOfTheBranchsState) {
    // DEN and BOU lie in Colorado and DAL in Texas. The Colorado policy has rates for both 8292
    // and 8810, the Texan one only for 8292. Older rates are deleted first so that just these can
    // be chosen.
    client.rows(R"(
        UPDATE OrderMaster SET WCCode = NULL DELETE FROM JobBillRate DELETE FROM WCRate
        INSERT INTO WCPolicy (WCPolicyKey) VALUES ('ROCKIES'), ('LONESTAR')
        INSERT INTO WCRate (WCPolicyKey, WCCode, CalculationState) VALUES ('ROCKIES', '8292', 'CO'), ('ROCKIES', '8810', 'CO'), ('LONESTAR', '8292', 'TX')
        INSERT INTO CFG_BranchProfile (Branch_ID, BranchNumber, GeoLocationKey)
        SELECT Branch, Number, (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation WHERE StateCode = State)
        FROM (VALUES ('DEN', 901, 'CO'), ('BOU', 902, 'CO'), ('DAL', 903, 'TX')) Wanted (Branch, Number, State)
        INSERT INTO JobBillCode (Billing_Code) VALUES ('ZZ1'), ('ZZ2')
        INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, WCPolicyKey, WCCode)
        VALUES ('ZZ1', 'DEN', 20, 'ROCKIES', '8292'), ('ZZ2', 'DEN', 20, 'ROCKIES', '8810'))");
    for (const char* copy : {"'BOU', 'ZZ1'", "'DAL', 'ZZ1'", "'DAL', 'ZZ2'"})
        client.rows(std::string("EXEC CopyJobBillRate 'DEN', ") + copy);
    // BOU keeps the policy, being in the same state. DAL gets the Texan policy for 8292, but there
    // is none for 8810, so policy and code stay NULL and read "to be chosen". The pay rate of 20
    // is copied in each case.
    EXPECT_EQ(client.rows("SELECT Branch_ID, Billing_Code, CONVERT(int, Pay_Rate_A), ISNULL(WCPolicyKey + ' ' + WCCode, 'to be chosen') "
                          "FROM JobBillRate WHERE Branch_ID IN ('BOU', 'DAL') ORDER BY 1, 2"),
              (Rows{{"BOU", "ZZ1", "20", "ROCKIES 8292"}, {"DAL", "ZZ1", "20", "LONESTAR 8292"}, {"DAL", "ZZ2", "20", "to be chosen"}}));
    // A code can be hidden as a whole or through its rates, and either must remove it from the
    // lookup. It is made visible again at the end of each round, so that the second starts with
    // two codes.
    for (const char* hidden : {"JobBillCode", "JobBillRate"}) {
        const auto offered = [&] { return client.rows("EXEC GRID_LOOKUP_BILLCODE '1', 'DAL'").size(); };
        EXPECT_EQ(offered(), 2u);
        client.rows(std::string("UPDATE ") + hidden + " SET IsVisible = 0 WHERE Billing_Code = 'ZZ1'");
        EXPECT_EQ(offered(), 1u) << hidden;
        client.rows(std::string("UPDATE ") + hidden + " SET IsVisible = 1");
    }
}

// A reason without a day closes an order today; without its day it is open again, whoever writes.
TEST_F(Procedures, AnOrderIsClosedByItsEnd) {
    // The steps build on each other, so their order matters. The result holds the status, the
    // reason and the days since the end, with '-' for NULL: "4 CAN 0" is closed today with a
    // reason.
    const struct {
        const char *change, *after;
    } steps[] = {{"End_Actual_Reason = 'CAN'", "4 CAN 0"},
                 {"End_Actual_Date = NULL", "1 - -"},
                 {"End_Actual_Date = GETDATE() - 3", "4 - 3"},
                 {"End_Actual_Reason = 'CAN'", "4 CAN 3"},
                 {"End_Actual_Date = NULL, End_Actual_Reason = NULL", "1 - -"}};
    client.rows("UPDATE OrderMaster SET Quantity_Needed = 9");
    // In the second step only the date is cleared, yet the reason has to go with it. In the fourth
    // a reason is added to an order closed three days ago, and its date must not jump to today.
    for (const auto& [change, after] : steps) {
        client.rows(std::string("UPDATE OrderMaster SET ") + change);
        EXPECT_EQ(client.value("SELECT MAX(Status + ' ' + ISNULL(End_Actual_Reason, '-') + ' ' + ISNULL(CONVERT(varchar(5), DATEDIFF(day, "
                               "End_Actual_Date, GETDATE())), '-')) FROM OrderMaster"),
                  after)
            << change;
    }
}

TEST_F(Procedures, AnOrderStaysWithItsPlacementAndItsInvoice) {
    // The assignment is deleted first, so that it can't be what keeps the order from being
    // deleted.
    client.rows("EXEC DELETE_ASSIGNMENT 'A0000001' INSERT INTO OrderCareer (Order_ID) VALUES ('O0000001')");
    for (const std::string kept : {"Employee_ID = 'E0000001'", "InvoicePrintDate = GETDATE()"}) {
        // Both columns are emptied before one is set, so each round shows that its own column
        // alone is enough for the refusal.
        client.rows("UPDATE OrderCareer SET Employee_ID = NULL, InvoicePrintDate = NULL UPDATE OrderCareer SET " + kept);
        EXPECT_ANY_THROW(client.rows("EXEC DELETE_ORDER 'O0000001'")) << kept;
    }
}

TEST_F(Procedures, APlacementCountsInTheMonthInWhichItBegins) {
    client.rows("INSERT INTO OrderCareer (Order_ID) VALUES ('O0000001')");
    for (const int month : {-1, 0, 1}) {
        // DATEDIFF counts the months since the server's day zero, and DATEADD turns that count
        // back into the first day of a month. So the start falls on the first of last month, this
        // month or next month, which tests both edges.
        client.rows("UPDATE OrderCareer SET StartDate = DATEADD(month, DATEDIFF(month, 0, GETDATE()) + " + std::to_string(month) + ", 0)");
        std::map<std::string, std::string> figures;
        // Each row holds the name of a figure and its value. The map finds a figure by name,
        // wherever the snapshot lists it.
        for (const auto& row : client.rows("EXECUTE GRID_PERFORMANCE_SNAPSHOT 'Description'")) figures[row[0]] = row[1];
        EXPECT_EQ(figures["Placements this month"], month == 0 ? "1.0000" : "0.0000") << month;
    }
}

// What was planned for others, and decisions about their health coverage, aren't made a second time.
TEST_F(Procedures, ADuplicatedOrderTakesItsHistoryAlong) {
    // The first entry has an apostrophe in its comment, a further recipient, a plan, a user's
    // agenda and a health coverage date. The second is nearly empty, to show that '' stays '' and
    // NULL stays NULL in the copy.
    client.rows(R"(
        INSERT INTO OrderMaster (Order_ID, Division_ID) VALUES ('O0000002', 'D0000001')
        INSERT INTO History (History_ID, Event, Assignment_ID, Comment, SMTPOther, AutoPlanningStatus, Agenda_User, Healthcare_Date)
        VALUES ('H0000001', 'PC', 'A0000001', 'it''s', 'cy@example.com', 'YES', 'demo', GETDATE()), ('H0000002', 'EM', 'A0000001', '', NULL, 'NO', NULL, NULL)
        EXEC HISTORY_ORDER_COPY 'O0000001', 'O0000002')");
    // The copies keep the employee and the customer but lose the assignment, which belongs to the
    // old order. The plan becomes "NO", and agenda and coverage date are NULL. The order by
    // History_ID shows that the new keys follow the order of the old ones.
    EXPECT_EQ(client.rows("SELECT Event, Employee_ID, Customer_Name, Assignment_ID, Comment, SMTPOther, AutoPlanningStatus, Agenda_User, "
                          "Healthcare_Date FROM History WHERE Order_ID = 'O0000002' ORDER BY History_ID"),
              (Rows{{"PC", "E0000001", "Acme", "NULL", "it's", "cy@example.com", "NO", "NULL", "NULL"},
                    {"EM", "E0000001", "Acme", "NULL", "", "NULL", "NO", "NULL", "NULL"}}));
}

TEST_F(Procedures, RecipientsOfInvoicesAreReplacedTogetherOrNotAtAll) {
    const auto replace = [&](const std::string& recipients) {
        client.rows("EXEC CUST_BILL_PROFILE_RECIPIENTS_UPDATE '" + recipients + "', 'B0000001'");
    };
    replace("old@example.com");
    replace("ann@example.com,bo@example.com");
    // The same address twice is refused after the former recipients might already have been
    // deleted. That ann and bo are still there shows that the deletion was taken back, too.
    EXPECT_ANY_THROW(replace("cy@example.com,cy@example.com"));
    EXPECT_EQ(client.rows("SELECT InternetSMTPEmail FROM CustomerBillingProfileRecipient ORDER BY 1"),
              (Rows{{"ann@example.com"}, {"bo@example.com"}}));
}

TEST_F(Procedures, MailOnlyTheInvoicesOfThisPrint) {
    // Both invoices are marked as needing print, but with different numbers, 1 and 2. The call
    // below asks for both documents and passes 2.
    client.rows("INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, Amount) VALUES ('IVC0000001', 'B0000001', 9), ('IVC0000002', "
                "'B0000001', 9) "
                "INSERT INTO EINVLineCastDYN (DYNInvcNmbr, IsPrintNeeded, DYNDocType) VALUES ('IVC0000001', 1, 1), ('IVC0000002', 2, 1)");
    const auto mails = client.rows("EXEC INVOICE_EMAILABLE_SELECT_QUOVA 'IVC0000001,IVC0000002', 2");
    // An assertion that ends the test, because the next line reads the first row.
    ASSERT_EQ(mails.size(), 1u) << "a colleague is printing the other";
    // The column is looked up by name, so the test doesn't depend on where the procedure puts it.
    EXPECT_EQ(mails[0][std::ranges::find(client.columns, "DocumentKey") - client.columns.begin()], "IVC0000002");
}

TEST_F(Procedures, CopyAFileToOneEntryOnly) {
    // The target is the first argument and the source the second. The third entry has a file of
    // its own and shows whether the update reaches beyond its target.
    client.rows("INSERT INTO History (History_ID, AttachType) VALUES ('H0000001', 'a.txt'), ('H0000002', ''), ('H0000003', 'c.txt') "
                "EXEC CopyHistoryAttachment 'H0000002', 'H0000001'");
    EXPECT_EQ(client.value("SELECT STRING_AGG(AttachType, ' ') WITHIN GROUP (ORDER BY History_ID) FROM History"), "a.txt a.txt c.txt");
}

// What was said about an order is the order's.
TEST_F(Procedures, LeaveAnEmployeeWhatWasSaidAboutHisFormerCustomer) {
    // Three entries cover the cases: one about the customer and an employee, one about the
    // customer alone and one about somebody else's customer. The first must lose only its
    // customer, the second is deleted and the third isn't touched.
    client.rows("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Bell') "
                "INSERT INTO History (History_ID, Customer_ID, Employee_ID) VALUES ('H0000001', 'C0000002', 'E0000001'), "
                "('H0000002', 'C0000002', NULL), ('H0000003', 'C0000001', NULL) EXEC DELETE_CUSTOMER 'C0000002'");
    EXPECT_EQ(client.rows("SELECT History_ID, Customer_ID FROM History ORDER BY 1"),
              (Rows{{"H0000001", "NULL"}, {"H0000003", "C0000001"}}));
}

TEST_F(Procedures, LeaveAnOrderWhatItsFormerContactSaid) {
    // The same three cases for a contact: the entry that also names an order stays without the
    // contact, the one that has nothing else goes, and the one of another contact is left alone.
    client.rows("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('T0000002', 'D0000001', 'Cy', 'Day') "
                "INSERT INTO History (History_ID, Contact_ID, Order_ID) VALUES ('H0000001', 'T0000002', 'O0000001'), "
                "('H0000002', 'T0000002', NULL), ('H0000003', 'T0000001', NULL) EXEC DELETE_CONTACT 'T0000002'");
    EXPECT_EQ(client.rows("SELECT History_ID, Contact_ID FROM History ORDER BY 1"), (Rows{{"H0000001", "NULL"}, {"H0000003", "T0000001"}}));
}

// Whatever people were called when it was written.
TEST_F(Procedures, ShowTheHistoryUnderPresentNames) {
    client.rows("INSERT INTO History (History_ID, Employee_ID, Contact_ID) VALUES ('H0000001', 'E0000001', 'T0000001')");
    // The entry is written once and never updated here. The changes add up, so each expected text
    // includes the names changed before it, and both parts of both names are tried.
    for (const auto& [change, names] : {std::pair{"EmployeeMaster SET First_Name = 'Anna'", "Smith, Anna; Bo Lee"},
                                        {"EmployeeMaster SET Last_Name = 'Day'", "Day, Anna; Bo Lee"},
                                        {"ContactMaster SET First_Name = 'Bob'", "Day, Anna; Bob Lee"},
                                        {"ContactMaster SET Last_Name = 'Ray'", "Day, Anna; Bob Ray"}}) {
        client.rows(std::string("UPDATE ") + change);
        EXPECT_EQ(client.value("SELECT Employee_Name + '; ' + Contact_Name FROM History"), names) << change;
    }
}

// Who has decided for one company has not decided for another.
TEST_F(Procedures, KnowWhichCompanysHealthPlanSomebodyHasTaken) {
    Client owner(seed.file(), "");
    // A long-serving employee with recent hours paid by company ONE. The event that stands for a
    // decision is read from the configuration instead of being written here, so the test follows
    // the setting.
    owner.rows(
        "INSERT INTO EmployeePRMaster (Employee_ID, HireDate) VALUES ('E0000001', GETDATE() - 900) "
        "INSERT INTO PRHist (EmployeeKey, PRTaxGroupKey) VALUES ('E0000001', 'ONE') "
        "INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, WeekEnding) VALUES (1, 1, 'RG', 40, GETDATE() - 30) "
        "INSERT INTO History (History_ID, Employee_ID, Event, Actual_DateTime) SELECT 'H0000001', 'E0000001', ValueString, GETDATE() "
        "FROM QORSysConfig WHERE ConfigKey = 'Healthcare\\Events\\HCA'");
    // A decision without a company counts, as does one for ONE, where the hours were paid. One for
    // TWO must not, and the status goes back from "C" to "N". The evaluation has to be run after
    // each change.
    for (const auto& [company, status] : {std::pair{"NULL", "C"}, {"'ONE'", "C"}, {"'TWO'", "N"}}) {
        owner.rows(std::string("UPDATE History SET Healthcare_Tax_Group_Company = ") + company + " EXEC HEALTHCARE_EVALUATE");
        EXPECT_EQ(owner.value("SELECT Coverage_Status FROM HEALTHCARE_EMPLOYEE_SUMMARIES WHERE ACA_Report_Period = 'C'"), status)
            << company;
    }
}

TEST_F(Procedures, KnowEachContactOfAnOrderByHisOwnAddress) {
    // Each contact's address is set to his first name, and the order names a different contact in
    // each of its three roles, so a mix-up would show in the result.
    client.rows("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) "
                "VALUES ('T0000002', 'D0000001', 'Cy', 'Day'), ('T0000003', 'D0000001', 'Di', 'Fox') "
                "UPDATE ContactMaster SET InternetSMTPEmail = First_Name "
                "UPDATE OrderMaster SET TakenContactKey = 'T0000001', StartContactKey = 'T0000002', SupervisorContactKey = 'T0000003'");
    const auto found = client.rows("EXEC QORSYS_GetEmailAddressesForHistory 'OA', 'A0000001'").at(0);
    // The last three columns have to come in the order of the roles: who gave the order, where to
    // start and who supervises.
    EXPECT_EQ(std::vector(found.end() - 3, found.end()), (std::vector<std::string>{"Bo", "Cy", "Di"}));
}

TEST_F(Procedures, KeepWhatRecordsName) {
    // Gives each record that is to be deleted exactly one user, among them a custom field whose
    // values come from a lookup table. The pipeline stage is set for the renaming further down.
    client.rows(
        "INSERT INTO BankMaster (Bank_RTN, Bank_Name) VALUES ('071000013', 'First') "
        "INSERT INTO WCRate (WCPolicyKey, WCCode) VALUES ('IL', '2') "
        "INSERT INTO CFG_BranchProfile (Branch_ID) VALUES ('NEW') UPDATE GL_CHECKBOOK SET BranchKey = 'NEW' WHERE CheckbookKey = 'PAYROLL' "
        "UPDATE CustomerBillingProfile SET BankRTN = '071000013', GeoLocationKey = 60622 "
        "INSERT INTO QORCustomFieldDefinitions (ComponentID, A_QORLookupTable) VALUES ('EM01000010', 'IO_Weight') "
        "INSERT INTO IO_Weight (Code) VALUES ('OWN') INSERT INTO QORCustomFieldValues VALUES ('EM01000010', 'E0000001', 'OWN') "
        "UPDATE DivisionMaster SET Pipeline_Stage = 'PRO'");
    // Each row that is still used must refuse its deletion and say by how many of what.
    for (const auto& [row, users] : {std::pair{"BankMaster", "1 billing profile"},
                                     {"CFG_BranchProfile WHERE Branch_ID = 'NEW'", "1 payroll account"},
                                     {"IO_Weight WHERE Code = 'OWN'", "1 custom field"},
                                     {"CodeGeoLocation WHERE GeoLocationKey = 60622", "1 billing profile"},
                                     {"CodePayBill WHERE Code = 'VAC'", "1 system key"}}) {
        try {
            client.rows(std::string("DELETE FROM ") + row);
            ADD_FAILURE() << row << " is gone";
        } catch (const engine::Error& error) {
            // The search for the users starts at "is still used by", so the words must come after
            // it. If that phrase is missing, the start is npos and nothing is found, which fails
            // the check as well.
            EXPECT_NE(error.message.text.find(users, error.message.text.find("is still used by")), std::string::npos) << error.message.text;
        }
    }
    client.rows("DELETE FROM WCRate WHERE WCCode = '2' DELETE FROM CodePRState WHERE Code = 'AK'"); // nobody's

    // Renaming is allowed where deleting isn't, because the new code is carried into the records
    // that have it.
    client.rows("UPDATE CodeOrderPipelineStage SET Code = 'NEW' WHERE Code = 'PRO'");
    EXPECT_EQ(client.value("SELECT Pipeline_Stage FROM DivisionMaster"), "NEW");
    // The profile only names the place by key, yet its city and country have to follow a change of
    // either table.
    client.rows("UPDATE CodeGeoLocation SET City = 'Chicago West' WHERE GeoLocationKey = 60622");
    client.rows("UPDATE CodeGeoCountry SET Code = 'U' WHERE Code = 'US'"); // of 40,000 places
    EXPECT_EQ(client.value("SELECT City + ', ' + Country FROM CustomerBillingProfile"), "Chicago West, U");
    // The call gives no coordinates. The place must still get some, and the bounds only ask that
    // they lie around Chicago.
    client.rows("EXEC QOREM_SAVE_POSTALCODE NULL, '60600', 'Chicago', 'IL', '17031', 'US'");
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM CodeGeoLocation WHERE PostalCode = '60600' AND Latitude BETWEEN 41.6 AND 42.1 AND "
                           "Longitude BETWEEN -88 AND -87.5"),
              "1");
}

// Whoever renames a code renames it in all records, and nobody deletes one that a record has. Left out are codes that foreign keys hold,
// and of one letter.
TEST(Codes, StayWithWhateverHasThem) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "");
    // The list of uses comes from the database itself. The code is taken to be the first column of
    // its table, and entries whose column contains a space are left out because they can't be put
    // into the UPDATE below as a column name.
    for (const auto& use : client.rows(
             "SELECT CodeTable, C.name, TableName, ColumnName FROM CodeUse, syscolumns C "
             "WHERE C.id = OBJECT_ID(CodeTable) AND C.colid = 1 AND ColumnName NOT LIKE '% %' "
             "AND CodeTable NOT IN ('CFG_BranchProfile', 'CFG_EmployeeInterview', 'CodePayBill', 'HistoryTemplate', 'JobBillCode') AND "
             "CodeTable NOT LIKE '%CostMethod'")) {
        const std::string codes = use[0], code = use[1], records = use[2], column = use[3], what = records + '.' + column;
        // One record is given the smallest code, and then that same code is renamed to '99'.
        // Setting the record first makes sure that the code has a user, even if the demo data has
        // none.
        client.rows("BEGIN TRANSACTION UPDATE TOP (1) " + records + " SET " + column + " = (SELECT MIN(" + code + ") FROM " + codes +
                    ") "
                    "UPDATE " +
                    codes + " SET " + code + " = '99' WHERE " + code + " = (SELECT MIN(" + code + ") FROM " + codes + ")");
        // Only the rename can have brought '99' into the record, since the statement above wrote
        // the old code there.
        EXPECT_NE(client.value("SELECT COUNT(*) FROM " + records + " WHERE " + column + " = '99'"), "0") << what;
        try {
            client.rows("DELETE FROM " + codes + " WHERE " + code + " = '99'");
            ADD_FAILURE() << what << " has lost its code";
        } catch (const engine::Error& error) {
            EXPECT_TRUE(error.message.text.starts_with("\"99\" is still used by ")) << error.message.text;
        }
        // Each use starts again from the demo data. The question about @@TRANCOUNT is needed
        // because the refused deletion may have ended the transaction.
        client.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
    }
}
