/*
 * Tries the searches that narrow a match by benefits, and the changes that are made to many
 * employees at once. The fixture enters three people whose balances, jobs and paid hours differ,
 * and a match M1 that finds them all. Each test opens a dialog through answer(), which fills it in
 * and confirms it. Then found() fills the match again, or a query shows what has become of the
 * rows.
 */
#include "controls/fields/combo.h"
#include "matching/benefits/changes.h"
#include "matching/benefits/special_searches.h"
#include "matching/fill_match.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <map>

namespace {

// Ann has 12 sick hours and no work for two months; Bob has them, but works; Cid has none left. Ann was paid 30 hours
// in her first weeks, Bob 80.
class Benefits : public testing::Test {
protected:
    Benefits() {
        // All of this is one batch, because @Branch and @Tax are used further down. The CASE for
        // the end date has no ELSE, so Bob's stays NULL and his job goes on. Cid gets neither a
        // health care summary nor a paycheck.
        db1.Execute(R"(
INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES ('00000001', 'Ann', 'A', '1'), ('00000002', 'Bob', 'B', '1'), ('00000003', 'Cid', 'C', '1')
INSERT INTO EmployeePRMaster (Employee_ID, HireDate, ACA_Classification) SELECT Employee_ID, '03/01/2026', 'V' FROM EmployeeMaster
DECLARE @Branch varchar(6), @Tax varchar(15)
SELECT @Branch = MIN(Branch_ID) FROM CFG_BranchProfile WHERE PRTaxGroupKey IS NOT NULL
SELECT @Tax = PRTaxGroupKey FROM CFG_BranchProfile WHERE Branch_ID = @Branch
INSERT INTO PRVacSic (EmployeeKey, PRTaxGroupKey, BranchKey, PlanType, PlanCode, EarnedAmount, UnearnedAmount)
SELECT Employee_ID, @Tax, @Branch, 'Sick', (SELECT MIN(Code) FROM CodeSick), CASE First_Name WHEN 'Cid' THEN 0 ELSE 12 END, 0 FROM EmployeeMaster
INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C1', 'Acme')
INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D1', 'C1', 'Plant')
INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID) VALUES ('O1', 'C1', 'D1')
INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Customer_ID, Division_ID, Employee_ID, End_Actual_Date)
SELECT 'A' + RIGHT(Employee_ID, 1), 'O1', 'C1', 'D1', Employee_ID, CASE WHEN First_Name <> 'Bob' THEN DATEADD(day, -60, GETDATE()) END FROM EmployeeMaster
INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, ACA_Report_Period, ACA_Hire_Date, ACA_Classification)
SELECT Employee_ID, @Tax, 'T', '03/01/2026', 'V' FROM EmployeeMaster WHERE First_Name <> 'Cid'
INSERT INTO PRHist (EmployeeKey, PRTaxGroupKey, CheckDate) SELECT Employee_ID, @Tax, '03/20/2026' FROM EmployeeMaster WHERE First_Name <> 'Cid'
INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Units, WeekEnding)
SELECT PRHistoryKey, 1, 'RG', CASE EmployeeKey WHEN '00000001' THEN 30 ELSE 80 END, '03/14/2026' FROM PRHist
INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('M1')
INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue) VALUES ('M1', 1, 129, 0, '=', '1')
)");
        // The dialogs are answered with the same branch and tax group that the batch has picked.
        // All rows hold the same pair, so MIN just takes it.
        branch = db1.ExecuteCommand("SELECT MIN(BranchKey) FROM PRVacSic");
        tax = db1.ExecuteCommand("SELECT MIN(PRTaxGroupKey) FROM PRVacSic");
    }

    // Fields that aren't named keep what the dialog offers. The map sorts its names by address and
    // not by text, so no test may count on the order in which the fields are filled.
    static void answer(const std::function<void()>& question, const std::map<const char*, QString>& values, const char* picture) {
        const InNextDialog dialog([&](QDialog& asked) {
            auto& form = dynamic_cast<TBForm&>(asked);
            for (const auto& [name, value] : values) form.fieldNamed(QString(name))->SetEditText(value);
            shoot(asked, picture);
            Press(Qt::Key_F9);
        });
        // This comes last, as the handler has to be waiting before the dialog opens.
        question();
    }
    // The query doesn't ask for a match key; that will do as long as M1 is the only match with a
    // list.
    static QString found() {
        FillMatch({.match = "M1"});
        return db1
            .Query("SELECT First_Name FROM ZMDetail D INNER JOIN EmployeeMaster EM ON EM.Employee_ID = D.Employee_ID "
                   "ORDER BY 1")
            .texts()
            .join(' ');
    }

    Session session;
    QString branch, tax;
};

} // namespace

TEST_F(Benefits, NarrowAMatch) {
    EXPECT_EQ(found(), "Ann Bob Cid");
    // Idle for 30 days with a balance above 0: Ann's job ended 60 days ago and she has 12 hours.
    // Bob's hasn't ended, and Cid's 0 is not above 0.
    answer(
        [] { AskEligibilityReport("M1"); },
        {{"VacSickType", "Sick"}, {"cmbBranchKey", branch}, {"pdNumOfDays", "30"}, {"pdcmbBalanceCondition", ">"}, {"pdnumBalance", "0"}},
        "eligibility");
    EXPECT_EQ(found(), "Ann");
    // Criteria stay with the match, so the first search would go on narrowing the second.
    db1.Execute("DELETE FROM ZMCriteriaEligibilityReportSearch");
    // This finds who has stayed below the hours: Ann's 30 are less than 60, Bob's 80 are not. With
    // 100 below, both are. Cid, who has no summary and no pay, is in neither list.
    answer([] { AskWaitingPeriod("M1"); },
           {{"pdcmbPRTaxGroupKey", tax}, {"pdcmbACAClassification", "V"}, {"pdNumOfHours", "60"}, {"pdNumOfWeeks", "4"}}, "waiting");
    EXPECT_EQ(found(), "Ann");
    answer([] { AskWaitingPeriod("M1"); }, {{"pdNumOfHours", "100"}}, "waiting"); // the rest is as it was
    EXPECT_EQ(found(), "Ann Bob");
}

TEST_F(Benefits, AreChangedForManyAtOnce) {
    const QStringList all{"00000001", "00000002", "00000003"};
    db1.Execute("UPDATE PRVacSic SET EarnedAmount = 0, UnearnedAmount = 5 WHERE EmployeeKey = '00000002'"); // he got them in advance
    answer([&] { ResetEligibility(all); }, {{"VacSickType", "Sick"}, {"pdcmbBranch", branch}}, "plan");
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM PRVacSic WHERE Source = 'RESET'"), "2"); // Cid had none
    // DISTINCT leaves a single row only if the sums of all three employees are alike, so this one
    // row of zeros speaks for Ann's 12 earned hours, Bob's 5 unearned ones and Cid.
    EXPECT_EQ(db1.Query("SELECT DISTINCT SUM(EarnedAmount), SUM(UnearnedAmount) FROM PRVacSic GROUP BY EmployeeKey").joinedRows("|"),
              QStringList("0.0000|0.0000|"));
    answer([&] { UpdateACAClassification(all); }, {{"pdcmbACAClassification", "F"}}, "classification");
    // All three began with V, so each F comes from this change.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM EmployeePRMaster WHERE ACA_Classification = 'F'"), "3");
}
