/*
 * Fills a match from stored criteria and compares the names on its list with those worked out by
 * hand. The fixture enters seven people and one order; ask() replaces the criteria of match M1,
 * and built() fills it and returns the first names in alphabetical order. The tests cover single
 * conditions and groups of them, hours per week, people who aren't wanted back, and keeping or
 * replacing a list. They also show that a criterion which can't be asked leaves everything as it
 * was. The last one checks the codes that the search offers.
 */
#include "controls/fields/lookup_rules.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "criteria/criteria.h"
#include "matching/fill_match.h"
#include "support/session.h"

#include <vector>

namespace {

// One criterion as it is stored. Those in group 0 must all be met; of those that share another
// group number, one is enough.
struct Asks {
    int column;
    const char* condition;
    const char* value;
    int group = 0;
};
using Criteria = std::vector<Asks>;

// Seven people, so that one can work out by hand who is meant.
//
//        Status    Branch  Skills                 Wage  Miles  Degree  Lives     Résumé
//   Ann  active    CHI     E02 5 years, E0101 2   15    10     BS      60601     forklift, two presses
//   Bob  active    CHI     E01 10                 20    25     HS      60602     cost accountant, audit
//   Cid  inactive  CHI     E02 9                  15    10     MA      60601     forklift
//   Dee  active    MKE     E02 1                  18    20     AA      53202     tax accountant
//   Eve  active    MKE     E0101 1, D03 4         12    5      PHD     53202     forklift; tax accountant
//   Flo  active    JOL     E02 3                  25    15                       -
//   Gus  active    NAP     E03 2                                BA               cost accountant, payroll
class Matches : public testing::Test {
protected:
    Matches() {
        // Some things here aren't in the table above. Ann, Cid, Dee and Flo keep a schedule
        // (IsManageSchedule), the others don't. Dee's comment is empty while Bob's and Cid's are
        // NULL, and both count as none. Dee would work 20 hours a week, Flo 30, the others 40, and
        // Gus has no such row. Flo and Gus get no place, because their names don't sort before
        // 'F'. The order runs from day 7 to day 20, which makes two whole weeks.
        db1.Execute(R"(
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status, Branch_ID, IsManageSchedule, PlacementComment) VALUES
    ('00000001', 'Ann', 'A', '1', 'CHI', 1, 'Days only'), ('00000002', 'Bob', 'B', '1', 'CHI', 0, NULL), ('00000003', 'Cid', 'C', '2', 'CHI', 1, NULL),
    ('00000004', 'Dee', 'D', '1', 'MKE', 1, ''), ('00000005', 'Eve', 'E', '1', 'MKE', 0, 'Nights'), ('00000006', 'Flo', 'F', '1', 'JOL', 1, 'No weekends'),
    ('00000007', 'Gus', 'G', '1', 'NAP', 0, 'Days, 50% [a_b]')
UPDATE EmployeeMaster SET GeoLocationKey = (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation WHERE PostalCode =
    CASE First_Name WHEN 'Ann' THEN '60601' WHEN 'Bob' THEN '60602' WHEN 'Cid' THEN '60601' ELSE '53202' END) WHERE First_Name < 'F'
INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Years_Experience) VALUES ('00000001', 'E02', 5), ('00000001', 'E0101', 2), ('00000002', 'E01', 10),
    ('00000003', 'E02', 9), ('00000004', 'E02', 1), ('00000005', 'E0101', 1), ('00000005', 'D03', 4), ('00000006', 'E02', 3), ('00000007', 'E03', 2)
INSERT INTO EmployeeAvailability (Employee_ID, Wage_Required, Maximum_Travel_Mileage, Weekly_Hour_Preference) VALUES ('00000001', 15, 10, 40), ('00000002', 20, 25, 40),
    ('00000003', 15, 10, 40), ('00000004', 18, 20, 20), ('00000005', 12, 5, 40), ('00000006', 25, 15, 30)
INSERT INTO EmployeeEducation (Education_ID, Employee_ID, Degree) VALUES ('1', '00000001', 'BS'), ('2', '00000002', 'HS'), ('3', '00000003', 'MA'),
    ('4', '00000004', 'AA'), ('5', '00000005', 'PHD'), ('7', '00000007', 'BA')
INSERT INTO Resume (Employee_ID, Resume_Text) VALUES ('00000001', 'Drives a forklift, sets up two presses'), ('00000002', 'Cost accountant, audit'),
    ('00000003', 'Forklift'), ('00000004', 'Tax accountant'), ('00000005', 'Forklift. Later tax accountant'), ('00000007', 'Cost accountant, payroll')
INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C1', 'Acme')
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D1', 'C1', 'Plant'), ('D2', 'C1', 'Office')
INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, Start_DateTime, End_Estimate_Date) VALUES ('O1', 'C1', 'D1', DATEADD(day, 7, GETDATE()), DATEADD(day, 20, GETDATE()))
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, OrderKey) VALUES ('M1', 'O1')
)");
    }

    // Each call starts from nothing, so criteria never add up between cases. The sequence runs on
    // through both tables. Condition and value are put in by a single arg() call, so that a
    // percent sign in one of them isn't taken for a place to fill.
    static void ask(const Criteria& quick, const Criteria& advanced = {}) {
        db1.Execute("DELETE FROM ZMCriteriaQuick DELETE FROM ZMCriteriaAdvance");
        int sequence = 0;
        for (const auto& [criteria, table] : {std::pair{&quick, "ZMCriteriaQuick"}, {&advanced, "ZMCriteriaAdvance"}})
            for (const Asks& each : *criteria)
                db1.Execute(QString("INSERT INTO %1 (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, "
                                    "DataValue) VALUES ('M1', %2, %3, %4, %5, %6)")
                                .arg(table)
                                .arg(++sequence)
                                .arg(each.column)
                                .arg(each.group)
                                .arg(QuotedStr(each.condition), QuotedStr(each.value)));
        // Stored criteria of these kinds carry a mark of their own, which the plain INSERT above
        // doesn't set.
        db1.Execute("UPDATE ZMCriteriaAdvance SET IsSpecialCriteria = 1 WHERE Condition = 'RADIUS' OR Column_ID IN (265, 281)");
    }
    static std::string listed() {
        return db1
            .Query("SELECT First_Name FROM ZMDetail D, EmployeeMaster EM WHERE D.ZentraMATCHKey = 'M1' AND "
                   "EM.Employee_ID = D.Employee_ID ORDER BY 1")
            .texts()
            .join(' ')
            .toStdString();
    }
    // "failed" is told apart from an empty text, which means that the search worked and found
    // nobody. The default names the order with its division and customer; tests that need less
    // pass their own.
    static std::string built(const MatchFilling& build = {.match = "M1", .order = "O1", .division = "D1", .customer = "C1"}) {
        return FillMatch(build) ? listed() : "failed";
    }

    Session session;
};

} // namespace

TEST_F(Matches, HoldExactlyTheRightPeople) {
    // Cid is the only inactive one, so he appears just where a case asks for both states or for
    // none.
    const Asks active{129, "=", "1"}, all{129, "IN", "('1','2')"};
    // To check a case, go through the table above. "10@20" asks for miles with both ends counted:
    // Ann 10, Dee 20 and Flo 15, but not Bob with 25 or Eve with 5. With two groups, Ann, Bob and
    // Eve meet the first (CHI, or a wage below 13), and of these only Ann and Eve have a BA or
    // more, or a skill under D. Bob and Eve would work 40 hours but keep no schedule, so column
    // 172 finds neither.
    const struct {
        const char* found;
        Criteria quick, advanced = {};
    } cases[] = {
        {"Ann Dee Flo", {{87, "LIKE", "E02"}, active}},
        {"Ann Bob Eve", {{87, "LIKE", "E01"}, active}}, // and what is more detailed
        {"Ann Cid Dee Flo", {{87, "LIKE", "E02"}, all}},
        {"Ann Cid", {{87, "LIKE", "E02"}, all, {62, "=", "CHI"}}},
        {"Ann Eve Flo Gus", {active, {146, "IS NOT NULL", ""}}},
        {"Bob Dee", {active, {146, "IS NULL", ""}}},
        {"Ann Gus", {active, {146, "LIKE", "days"}}},
        {"Gus", {active, {146, "LIKE", "0% [a_b"}}},
        {"Gus", {active, {146, "LIKE", "%"}}}, // no letter stands for others
        {"", {active, {146, "LIKE", "d_ys"}}},
        // Words
        {"Ann Eve", {active, {170, "CONTAINS", "forklift"}}},
        {"Bob Gus", {active, {170, "CONTAINS", "accountant -tax"}}},
        {"Gus", {active, {170, "CONTAINS", "payroll \"cost accountant\""}}},
        {"Dee Eve", {active}, {{170, "CONTAINS", "tax accountant"}}},
        {"Bob Dee Eve", {active}, {{170, "CONTAINS", "tax OR audit"}}},
        // Ranges, amounts, degrees by what they are worth
        {"Ann Dee Flo", {active}, {{24, "BETWEEN", "10@20"}}},
        {"Eve", {active}, {{22, "<", "15.00"}}},
        {"Ann Eve Gus", {active}, {{118, ">=", "BA"}}},
        {"Ann Dee Gus", {active}, {{118, "BETWEEN", "AA@BS"}}},
        // Two things of the same skill: Ann has five years, but not in this one
        {"Ann Flo", {active}, {{88, "LIKE*>=", "E02*3"}}},
        {"", {active}, {{88, "LIKE*>=", "E0101*3"}}},
        // All required ones and one of each group, in whatever order they are stored
        {"Ann Bob Eve", {active}, {{62, "=", "CHI", 1}, {22, "<", "13", 1}}},
        {"Ann Eve", {active}, {{62, "=", "CHI", 1}, {22, "<", "13", 1}, {118, ">=", "BA", 2}, {87, "LIKE", "D", 2}}},
        {"Ann Flo", {active}, {{62, "=", "CHI", 1}, {62, "=", "JOL", 1}, {87, "LIKE", "E02"}}},
        // What the server judges: the distance, and the hours that are left in the busiest week
        {"Ann Bob", {active}, {{70, "RADIUS", "5*60601"}}},
        {"Ann Flo", {active}, {{172, ">=", "30"}}},
        {"", {active}, {{172, ">=", "30"}, {172, "<", "25"}}},
        {"Dee Flo", {active}, {{172, "<", "25", 1}, {62, "=", "JOL", 1}}},
        {"Ann Dee Flo", {active}, {{281, "=", "Custom Schedule"}}}, // who keep a schedule, while no days are named
    };
    for (const auto& test : cases) {
        ask(test.quick, test.advanced);
        db1.Execute("UPDATE EmployeeMaster SET HoursAvailable = NULL"); // each match works them out anew
        // The last quick column and the first advanced value tell which case has failed.
        EXPECT_EQ(built(), test.found) << test.quick.back().column << ' ' << (test.advanced.empty() ? "" : test.advanced.front().value);
    }
}

// Ann goes from one job to another where the order's second week begins, and that one takes a single day. Weeks are whole ones, however few
// days an order has.
TEST_F(Matches, AskForTheHoursOfEachWeek) {
    // Ann has 15 hours a week up to day 13 and 16 on day 14 alone. The order's first week is day 7
    // to 13, its second day 14 to 20.
    db1.Execute(
        "INSERT INTO OrderMaster (Order_ID) VALUES ('O2'), ('O3') "
        "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Schedule_Weekly_Hours, Start_DateTime, End_Actual_Date) "
        "VALUES ('A1', 'O2', '00000001', 15, CONVERT(date, GETDATE()), DATEADD(day, 13, CONVERT(date, GETDATE()))), "
        "('A2', 'O3', '00000001', 16, DATEADD(day, 14, CONVERT(date, GETDATE())), DATEADD(day, 14, CONVERT(date, GETDATE())))");
    const Criteria active{{129, "=", "1"}};
    // Of her 40 hours 25 are left in the first week and 24 in the second; the busier one counts.
    // Adding both jobs up would leave 9, and spreading the single day over the week would leave
    // more than 24.
    ask(active, {{172, "=", "24"}});
    EXPECT_EQ(built(), "Ann");
    // Now the order ends within its first week, so only the 15 hours count and 25 are left, even
    // if it lasts one day. Dee is found as well, with her 20.
    for (const int last : {7, 9, 10}) { // one day, three and four
        db1.Execute(QString("UPDATE OrderMaster SET End_Estimate_Date = DATEADD(day, %1, GETDATE()) WHERE Order_ID = 'O1'").arg(last));
        ask(active, {{172, "<=", "25"}});
        EXPECT_EQ(built(), "Ann Dee") << last;
    }
}

// Ann works again since her last job ended; Dee has ended two.
TEST_F(Matches, TakeWhatIsAskedAsPeopleMeanIt) {
    // The shifts show what a code stands for: '#' is found when 1 is asked and '12' holds it too,
    // but '#' is not found for N. Ann's two dates in History, and Dee's two ended jobs, show that
    // the latest one counts.
    db1.Execute(R"(
UPDATE EmployeeMaster SET Phone = '3125550142' WHERE First_Name = 'Ann'
UPDATE EmployeeAvailability SET Monday_Shift = CASE Employee_ID WHEN '00000001' THEN '#' WHEN '00000002' THEN '1' WHEN '00000004' THEN '12' WHEN '00000005' THEN 'N' ELSE '2' END
INSERT INTO History (History_ID, Employee_ID, Actual_DateTime) VALUES ('1', '00000001', '01/05/2025'), ('2', '00000001', '06/01/2025'), ('3', '00000002', '01/05/2025')
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date) VALUES ('A1', 'O1', '00000001', '01/05/2025', '01/09/2025'),
    ('A2', 'O1', '00000001', '02/05/2025', NULL), ('A3', 'O1', '00000002', '01/05/2025', '01/09/2025'), ('A4', 'O1', '00000004', '01/05/2025', '01/09/2025'),
    ('A5', 'O1', '00000004', '06/05/2025', '06/09/2025'))");
    // Words are also looked for outside the résumé: Bob's are in the subject of a History row,
    // Eve's in a skill from the other table.
    db1.Execute("UPDATE History SET InternetSMTPSubject = 'Crane licence' WHERE History_ID = '3' "
                "INSERT INTO EMPLOYEESKILL_DAXTRA (Employee_ID, Daxtra_Skill_Code) VALUES ('00000005', 'Masonry')");
    const Asks active{129, "=", "1"};
    // By column 181 Ann isn't found for January, since her latest entry is of June. By column 103
    // she is never found, as her second job has no end. A telephone number is compared by its
    // digits, so "(312) 555-01" finds 3125550142.
    const struct {
        const char* found;
        Asks asked;
    } cases[] = {
        {"Bob", {175, "CONTAINS", "licence"}},
        {"Eve", {170, "CONTAINS", "masonry"}},
        {"Ann", {72, "LIKE", "(312) 555-01"}},
        {"Ann Bob Dee", {33, "=", "1"}},
        {"Eve", {33, "=", "N"}},
        {"Bob", {181, "<=", "01/31/2025"}},
        {"Ann", {181, "=", "06/01/2025"}},
        {"Bob", {103, "<=", "01/31/2025"}},
        {"Dee", {103, ">=", "02/01/2025"}},
    };
    for (const auto& test : cases) {
        ask({active}, {test.asked});
        EXPECT_EQ(built(), test.found) << test.asked.column << ' ' << test.asked.value;
    }
    // An operator with nothing after it makes the search invalid. The user is told so, and the
    // filling reports failure instead of an empty list.
    ask({active}, {{170, "CONTAINS", "tax AND"}});
    session.answers.expect("This search is not valid.");
    EXPECT_EQ(built(), "failed");
}

TEST_F(Matches, LeaveOutWhomTheCustomerDoesntWantBack) {
    db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, Division_ID, "
                "Start_DateTime, End_Actual_Date, DNSBCode) VALUES "
                "('A1', 'O1', '00000001', 'C1', 'D2', '01/05/2026', '01/09/2026', 2), " // nowhere at Acme
                "('A2', 'O1', '00000004', 'C1', 'D2', '01/05/2026', '01/09/2026', 1), " // only not at the office
                "('A3', 'O1', '00000006', 'C1', 'D1', '01/05/2026', '01/09/2026', 1), "
                "('A4', 'O1', '00000003', 'C1', 'D2', '01/05/2026', '01/09/2026', 3)" // nor does he want to come
                " INSERT INTO ZMResponse (ZentraMATCHKey, Employee_ID, State) VALUES ('M1', '00000006', 'Accepted')");
    // No status is asked for, so inactive Cid can be found too. Those with E02 are Ann, Cid, Dee
    // and Flo; the rest of the test is about which of them are held back.
    ask({{87, "LIKE", "E02"}});
    MatchFilling build{.match = "M1", .order = "O1", .division = "D1", .customer = "C1"};
    // The match is for the plant, D1. Dee was turned down by the office only and stays, while Flo
    // was turned down by the plant itself.
    EXPECT_EQ(built(build), "Dee");
    // Flo has accepted, so she comes back although her block still stands. The other two have
    // given no response to this match.
    build.withResponders = true;
    EXPECT_EQ(built(build), "Dee Flo");
    // The same build goes on, with responders still included; now all four are listed.
    build.withNotWantedBack = true;
    EXPECT_EQ(built(build), "Ann Cid Dee Flo");
}

TEST_F(Matches, ReplaceTheListOrAddToIt) {
    // Puts the list back to Ann and Bob. Bob doesn't have skill E02, so he can only be there
    // because he was kept.
    const auto list = [] {
        db1.Execute("DELETE FROM ZMDetail INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) VALUES "
                    "('M1', '00000001', 77), ('M1', '00000002', 50)");
    };
    ask({{87, "LIKE", "E02"}, {129, "=", "1"}});
    list();
    EXPECT_EQ(built({.match = "M1", .keepsList = true}), "Ann Bob Dee Flo");
    // Ann is found again, but the row she had stays as it is, with its 77.
    EXPECT_EQ(db1.ExecuteCommand("SELECT PercentMatch FROM ZMDetail WHERE Employee_ID = '00000001'"), "77");
    // Without keepsList the old rows go, and Bob with them.
    EXPECT_EQ(built({.match = "M1"}), "Ann Dee Flo");

    // What can't be asked leaves the list as it is, and no trace of a build.
    list();
    // Each filling that works leaves such an entry, so an equal count afterwards shows that none
    // of the broken ones was recorded.
    const QString builds = "SELECT COUNT(*) FROM ZMAuditTrail WHERE Action_Performed = 'Executed Search Criteria'";
    const QString before = db1.ExecuteCommand(builds);
    // A value that is no plain number, a condition that isn't one of the known ones, and column
    // 999. Each must end in the message and leave Ann and Bob listed; the list isn't put back
    // between the rounds, so a change in one would show in the next.
    for (const Asks& broken : {Asks{24, "=", "1 OR 1 = 1"}, Asks{24, "= 1 OR 1 =", "1"}, Asks{999, "=", "1"}}) {
        ask({broken});
        session.answers.expect("ZentraMATCH criteria execution failed.");
        EXPECT_EQ(built(), "failed");
        EXPECT_EQ(listed(), "Ann Bob");
    }
    EXPECT_EQ(db1.ExecuteCommand(builds), before);
}

TEST_F(Matches, CanAskForEachCodeThatPeopleHave) {
    // Takes the columns that the search offers for order O1, so a new column with codes is tested
    // without being named here.
    for (const SearchColumn& column : OfferedColumns(searchedEmployees, "EXECUTE QORZM_ZMCOLUMN_SELECT 'O1', 0"))
        for (const SearchColumn::Part& part : column.parts) {
            // Parts that aren't chosen from codes are passed over, and so are tables without rows,
            // which have nothing to offer.
            if (part.kind->box != ValueKind::Codes || !db1.DoesTableRowExist(part.codes, "1 = 1")) continue;
            const QStringList& offered = lookupItems({.table = part.codes, .keyType = part.codeType}).texts;
            // Stops here if a filled table offers nothing, as the next line takes the first entry.
            ASSERT_FALSE(offered.isEmpty()) << column.label.toStdString() << ' ' << part.codes.toStdString();
            // There and back: the code taken from an offered text must lead to that same text
            // again, or a stored criterion would be shown differently from what was chosen.
            EXPECT_EQ(part.kind->ValueText(CodeOf(offered[0]), part.codes), offered[0]);
        }
}
