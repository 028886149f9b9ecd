/*
 * Decides whether an employee may be offered an order, and words what speaks against it.
 * LookAtAssignment turns one database row into findings and moves papers that the office doesn't
 * insist on into the warning. PaperReasons and OtherReasons translate findings into texts by way
 * of two tables, whose row order is the order of importance. MayBeOffered shows the alert, refuses
 * with the first reason, and if there is none leaves the decision to the user through
 * MayWorkThereToo.
 */
#include "terms/assignment_gate.h"

#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "screens/dialogs/record_alert.h"

namespace {

// Ties one finding to its wording. The pointer to member lets a single loop test whichever flag of
// AssignmentFindings a row names.
struct Reason {
    bool AssignmentFindings::*found;
    const char* text;
    const char* ofName;                // %1 is the employee; null: the same
    const Key::YesNo* stops = nullptr; // null: always; no: it only warns
};

// LookAtAssignment dereferences stops for each row here without asking, so a new row needs a
// setting.
constexpr Reason papers[] = {
    {&AssignmentFindings::noPayroll, "Do not assign - No payroll information on file for this employee",
     "Do not assign %1 - No payroll information on file", &Key::StopNoPayrollAssignments},
    {&AssignmentFindings::noStateTax, "Do not assign - No state tax information on file for this employee",
     "Do not assign %1 - No state tax information on file", &Key::StopNoStateTaxAssignments},
    {&AssignmentFindings::expiredCredentials, "Do not assign - Expired Certifications", "Do not assign %1 - Expired Certifications",
     &Key::StopExpiredCredential},
    {&AssignmentFindings::missingRequirements, "Do not assign - Missing Order Requirements",
     "Do not assign %1 - Missing Order Requirements", &Key::StopMissingAssignmentRequirement},
};

// No setting is looked up for these rows. When the order or employee is gone the findings hold no
// other flag, so the first row is then the single reason.
constexpr Reason others[] = {
    {&AssignmentFindings::isGone, "The order or the employee no longer exists. Another user may have deleted it.", nullptr},
    {&AssignmentFindings::doNotService, "Customer is designated \"Do Not Service\", so no assignments are allowed", nullptr},
    {&AssignmentFindings::notApproved, "An employee must be approved before being assigned",
     "Employee %1 must be approved before being assigned"},
    {&AssignmentFindings::notWantedBack, "This employee is DNSB at this customer so they can't be assigned",
     "Employee %1 is DNSB at this customer so they can't be assigned"},
    {&AssignmentFindings::inactive, "Can't assign this employee - Employee is Inactive", "Can't assign %1 - employee is inactive"},
    {&AssignmentFindings::creditUnchecked,
     "Can't assign to this order - Still using the system default credit check status on this order's billing "
     "profile",
     nullptr},
};

// Keeps the order of the table. A row without ofName gives its plain text even when a name is
// passed.
template <std::size_t count>
QStringList texts(const Reason (&reasons)[count], const AssignmentFindings& findings, const QString& name) {
    QStringList found;
    for (const Reason& reason : reasons)
        if (findings.*reason.found) found += name.isEmpty() || !reason.ofName ? QString(reason.text) : QString(reason.ofName).arg(name);
    return found;
}

} // namespace

// With 2 assignments and 1 in process this gives 3, or 2 when the setting is on, because the first
// count is then taken to hold the soft-booked ones already.
int AssignmentFindings::OpenAssignments() const {
    return db1.Config(Key::IncludeSoftBookIntoCounts) ? assignments : assignments + inProcess;
}

AssignmentFindings LookAtAssignment(const QString& orderID, const QString& employeeID) {
    const ResultSet facts = db1.Query("EXECUTE EM_ASSIGN_TO_OM_INFO " + QuotedStr(orderID) + ", " + QuotedStr(employeeID));
    if (facts.isEmpty()) return {.isGone = true};
    // Just "1" means yes. A blank therefore counts against the employee in the negated columns,
    // such as PayrollOnFile, and raises no finding in the others.
    const auto is = [&facts](QStringView column) { return facts.value(0, column) == "1"; };
    AssignmentFindings found{.noPayroll = !is(u"PayrollOnFile"),
                             .noStateTax = !is(u"StateTaxOnFile"),
                             .expiredCredentials = is(u"ExpiredCredentials"),
                             .missingRequirements = is(u"MissingRequirements"),
                             .doNotService = is(u"DoNotService"),
                             .notApproved = !is(u"EmployeeApproved"),
                             .notWantedBack = is(u"EmployeeIsDNSBToCustomer") && is(u"StopDNSBToCustomer"),
                             .inactive = is(u"EmployeeInactive"),
                             .creditUnchecked = is(u"CreditUnchecked") && db1.Config(Key::StopNoCreditCheck),
                             .mayBeInactive = is(u"AllowHistoryInactiveEmployee"),
                             .alert = facts.value(0, u"Alert_Message"),
                             .assignments = QORStrToInt(facts.value(0, u"Assignment_Active_Count")),
                             .inProcess = QORStrToInt(facts.value(0, u"Assignment_Active_SoftBooked_Count")),
                             .hereSince = QORStrToDate(facts.value(0, u"HereSince")),
                             .warning = facts.value(0, u"Warning")};
    QStringList heed;
    // A paper whose setting is off loses its flag, so PaperReasons no longer reports it, and its
    // text is collected for the warning. Without payroll and with StopNoPayrollAssignments off,
    // noPayroll ends up false and the payroll text is in heed.
    for (const Reason& paper : papers) {
        if (!(found.*paper.found) || db1.Config(*paper.stops)) continue;
        found.*paper.found = false;
        heed += paper.text;
    }
    // Takes just the first text from heed. Trimming removes the line break that is left over when
    // either part is empty.
    found.warning = QStringList{found.warning, heed.value(0)}.join('\n').trimmed();
    return found;
}

bool IsCreditUnchecked(const QString& orderID) {
    return db1.Config(Key::StopNoCreditCheck) &&
           db1.DoesTableRowExist("OrderMaster OM, CustomerBillingProfile BILL, IO_CreditStatus CREDIT",
                                 "BILL.BillingProfileKey = OM.BillingProfileKey AND CREDIT.Code = BILL.CreditStatus "
                                 "AND CREDIT.IsDefault = 1 AND OM.Order_ID = " +
                                     QuotedStr(orderID));
}

QStringList PaperReasons(const AssignmentFindings& findings, const QString& name) { return texts(papers, findings, name); }

QStringList OtherReasons(const AssignmentFindings& findings, const QString& name) {
    // Changes a copy, so that inactivity is left out of the reasons while the caller's findings
    // still show it.
    AssignmentFindings counting = findings;
    if (findings.mayBeInactive) counting.inactive = false;
    return texts(others, counting, name);
}

bool MayBeOffered(const AssignmentFindings& findings, const QString& employeeID) {
    // The alert comes up even when a reason then refuses the offer.
    if (!findings.alert.isEmpty()) EmployeeAlert(employeeID, findings.alert);
    // Papers go first: if payroll is missing and the employee is inactive too, the user reads
    // about the payroll.
    if (const QStringList reasons = PaperReasons(findings) + OtherReasons(findings); !reasons.isEmpty()) {
        inform(reasons.first());
        return false;
    }
    return MayWorkThereToo(findings);
}

bool MayWorkThereToo(const AssignmentFindings& findings, const QString& name) {
    const QString he = name.isEmpty() ? QString("Employee") : "Employee " + name;
    const auto goesOn = [&](const QString& state, Answer preferred) {
        return ask({.text = he + " is " + state + ".\r\rContinue with assignment offer ?",
                    .type = MessageType::Confirmation,
                    .buttons = {Answer::Yes, Answer::No},
                    .preferred = preferred}) == Answer::Yes;
    };
    // Being on this order already replaces the questions below, and No is preferred with or
    // without a name. A start today reads "since", a later one "from".
    if (findings.hereSince.isValid())
        return goesOn(QString("already on this order, %1 %2")
                          .arg(findings.hereSince > QDate::currentDate() ? "from" : "since", DateText(findings.hereSince)),
                      Answer::No);
    const Answer usual = name.isEmpty() ? Answer::No : Answer::Yes; // who goes through a match has seen it there
    // Each question that is asked needs a Yes. With one assignment and one in process the user
    // gets both while the setting is off; with it on, the second is skipped.
    if (findings.assignments > 0 && !goesOn("currently assigned", usual)) return false;
    return db1.Config(Key::IncludeSoftBookIntoCounts) || findings.inProcess <= 0 || goesOn("currently in processing", usual);
}
