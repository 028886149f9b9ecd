/*
 * Checks what keeps an employee off an order, and in which order the user hears of it. The fixture
 * puts one customer, billing profile, order and employee into the database and turns the stop
 * settings on; the tests then change rows or settings and look again. LookAtAssignment gathers the
 * findings, PaperReasons and OtherReasons put them into words, and MayBeOffered decides on them,
 * with messages and questions to the user. The answer to a dialog has to be queued with
 * session.answers.expect before the call that opens it.
 */
#include "terms/assignment_gate.h"

#include "core/dates.h"
#include "core/sql.h"
#include "support/session.h"

namespace {

class Gate : public testing::Test {
protected:
    // The billing profile gets a default credit status on purpose: it is what raises the credit
    // reason until StopNoCreditCheck is set to "No".
    Gate() {
        db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Dorsey') "
                    "INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, CreditStatus) "
                    "VALUES ('00000001', '00000001', 'Main', (SELECT MIN(Code) FROM IO_CreditStatus WHERE IsDefault = 1)) "
                    "INSERT INTO OrderMaster (Order_ID, Customer_ID, BillingProfileKey) "
                    "VALUES ('00000001', '00000001', '00000001') "
                    "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) "
                    "VALUES ('00000001', 'Ann', 'Smith') "
                    "UPDATE QORSysConfig SET ValueString = 'Yes' WHERE ConfigKey LIKE 'Calvane%Stop%'");
    }
    // The key is matched as the end of ConfigKey, so a short name is enough, but a name that ends
    // several keys changes them all.
    static void set(const char* key, const char* value) {
        db1.ExecuteWith("UPDATE QORSysConfig SET ValueString = ? WHERE ConfigKey LIKE ?", {QString(value), '%' + QString(key)});
    }
    // The findings are read anew on each call, so a row or setting changed just before is already
    // in them.
    static AssignmentFindings look() { return LookAtAssignment("00000001", "00000001"); }
    static bool mayBeOffered() { return MayBeOffered(look(), "00000001"); }

    // Members are made before the constructor's body runs, so the session exists when the body
    // sends its inserts through db1.
    Session session;
};

} // namespace

// Gives the employee something wrong on every count at once, then switches the stops off one by
// one to see which reason comes up next.
TEST_F(Gate, TellsAllReasonsAndSaysTheFirst) {
    // A row in EmployeePRState alone is no payroll information; the next test adds one in
    // EmployeePRMaster too, and the reason is gone.
    db1.Execute("INSERT INTO EmployeePRState (Employee_ID, StateCode) VALUES ('00000001', 'IL') "
                "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, ExpirationDate, "
                "RestrictAssignmentIfExpired) VALUES ('00000001', 'FORK', '01/31/2020', 1) "
                "INSERT INTO OrderMasterAssignmentRequirements (Order_ID, Assignment_Requirement) "
                "VALUES ('00000001', 'DRUG') "
                "UPDATE EmployeeMaster SET ApprovalPending = '01/31/2020', Status = '2' "
                "UPDATE CustomerMaster SET DoNotService = 1 "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, DNSBCode, "
                "End_Actual_Date) VALUES ('00000001', '00000001', '00000001', '00000001', 2, '01/31/2020')");
    set("AllowHistoryInactiveEmployee", "No");
    EXPECT_EQ(PaperReasons(look()), QStringList({"Do not assign - No payroll information on file for this employee",
                                                 "Do not assign - Expired Certifications", "Do not assign - Missing Order Requirements"}));
    EXPECT_EQ(OtherReasons(look(), "Ann Smith"),
              QStringList({"Customer is designated \"Do Not Service\", so no assignments are allowed",
                           "Employee Ann Smith must be approved before being assigned",
                           "Employee Ann Smith is DNSB at this customer so they can't be assigned",
                           "Can't assign Ann Smith - employee is inactive",
                           "Can't assign to this order - Still using the system default credit check status on this "
                           "order's billing profile"}));

    // The first pair is written out because it gives the list its element type; the braced ones
    // are converted to it.
    for (const auto& [code, unwanted] : {std::pair("0", false), {"2", true}, {"3", true}}) {
        db1.Execute(QString("UPDATE OrderAssignment SET DNSBCode = ") + code);
        EXPECT_EQ(look().notWantedBack, unwanted) << code;
    }

    set("StopDNSBToCustomer", "No");
    // DNSBCode is still 3 from the loop's last round, so it is the setting alone that changes the
    // finding.
    EXPECT_FALSE(look().notWantedBack) << "the office only wants to see it";

    // The stops fall in the order of the reasons: papers first, then the rest. Each switch turned
    // off uncovers the next message, so these steps can't be swapped.
    session.answers.expect("No payroll information");
    EXPECT_FALSE(mayBeOffered());
    set("StopNoPayrollAssignments", "No");
    session.answers.expect("Expired Certifications");
    EXPECT_FALSE(mayBeOffered());
    set("StopExpiredCredential", "No");
    session.answers.expect("Missing Order Requirements");
    EXPECT_FALSE(mayBeOffered());
    // A reason whose stop is off no longer blocks, but it moves to the end of the warning, behind
    // those that still do.
    EXPECT_TRUE(look().warning.endsWith("\nDo not assign - No payroll information on file for this employee")) << "the office lets it pass";
    set("StopMissingAssignmentRequirement", "No");
    session.answers.expect("Do Not Service");
    EXPECT_FALSE(mayBeOffered());
}

// With the stops for inactive employees and credit out of the way, only questions are left, and
// the user's answer decides.
TEST_F(Gate, LetsThroughWhomTheOfficeWants) {
    db1.Execute("INSERT INTO EmployeePRMaster (Employee_ID) VALUES ('00000001') "
                "INSERT INTO EmployeePRState (Employee_ID, StateCode) VALUES ('00000001', 'IL') "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) "
                "VALUES ('00000001', '00000001', '00000001') "
                "UPDATE EmployeeMaster SET Status = '2'");
    set("AllowHistoryInactiveEmployee", "Yes");
    set("StopNoCreditCheck", "No");
    // The setting lifts the consequence and not the finding: he is still reported as inactive.
    EXPECT_TRUE(look().inactive);
    const QString today = DateText(QDate::currentDate()), tomorrow = DateText(QDate::currentDate().addDays(1));
    // Only the day decides between "since" and "from": a start today counts as begun, one tomorrow
    // as still to come.
    for (const auto& [start, text] : {std::pair{today, "already on this order, since "}, {tomorrow, "already on this order, from "}}) {
        db1.Execute("UPDATE OrderAssignment SET Start_DateTime = " + QuotedStr(start));
        session.answers.expect(text + start, Answer::No);
        EXPECT_FALSE(mayBeOffered());
    }
    // Moving the assignment to a second order turns "already on this order" into the general
    // question about other work.
    db1.Execute("INSERT INTO OrderMaster (Order_ID) VALUES ('00000002') UPDATE OrderAssignment SET Order_ID = '00000002'");
    session.answers.expect("Employee is currently assigned", Answer::No);
    EXPECT_FALSE(mayBeOffered());
    session.answers.expect("Employee is currently assigned", Answer::Yes);
    EXPECT_TRUE(mayBeOffered());
    db1.Execute("UPDATE OrderAssignment SET IsBookedSoft = 1");
    session.answers.expect("Employee is currently in processing", Answer::Yes);
    EXPECT_TRUE(mayBeOffered());
    for (const char* counted : {"No", "Yes"}) {
        Configure(Key::IncludeSoftBookIntoCounts, counted);
        // The column is set to itself, which changes no data but is an UPDATE to SQL Server all
        // the same, so triggers on the table would run under the new setting.
        db1.Execute("UPDATE OrderAssignment SET IsBookedSoft = IsBookedSoft");
        // A soft booking is one open assignment under either setting; what changes is whether the
        // question calls it assigned or in processing.
        EXPECT_EQ(look().OpenAssignments(), 1) << counted;
        session.answers.expect(*counted == 'Y' ? "Employee is currently assigned" : "Employee is currently in processing", Answer::Yes);
        EXPECT_TRUE(mayBeOffered()) << "and is asked about once";
    }
}

// A paper is good on its last day, and what a customer or a division demands holds for all their orders.
TEST_F(Gate, LooksAtPapersAsOfToday) {
    db1.Execute("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000001', '00000001', 'Plant') "
                "UPDATE OrderMaster SET Division_ID = '00000001' "
                "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, RestrictAssignmentIfExpired) VALUES ('00000001', 'FORK', 1)");
    // Day 0 expires today and still counts as valid, day -1 expired yesterday and doesn't.
    for (const int day : {0, -1}) {
        db1.Execute("UPDATE EmployeeCredentials SET ExpirationDate = " + SQLDate(QDate::currentDate().addDays(day)));
        EXPECT_EQ(look().expiredCredentials, day < 0);
    }
    EXPECT_FALSE(look().missingRequirements);
    for (const char* whose : {"Customer", "Division"}) {
        // %1 stands for both the table's prefix and its key column, so "Division" gives
        // DivisionAssignmentRequirements and Division_ID.
        db1.Execute(QString("INSERT INTO %1AssignmentRequirements (%1_ID, Assignment_Requirement) VALUES ('00000001', 'DRUG')").arg(whose));
        EXPECT_TRUE(look().missingRequirements) << whose;
        db1.Execute("INSERT INTO EmployeeAssignmentRequirements (Employee_ID, Assignment_Requirement) VALUES ('00000001', 'DRUG')");
        EXPECT_TRUE(look().missingRequirements) << "it is on his list, but has no day yet";
        db1.Execute("UPDATE EmployeeAssignmentRequirements SET Date_Met = GETDATE()");
        EXPECT_FALSE(look().missingRequirements) << whose;
        // Both tables are emptied again, or the customer's demand and the day it was met would
        // spill over into the division's round.
        db1.Execute(QString("DELETE FROM %1AssignmentRequirements DELETE FROM EmployeeAssignmentRequirements").arg(whose));
    }
}
