/*
 * Judges whether the candidate in the grid's current row may be offered work. OfferRules reads
 * from the database what holds for the whole match; CandidateCheck adds the cells of the row and
 * gathers both in findings. Notes and IsGood judge by these alone, while MayBeOffered tells the
 * user what stands against the offer and looks up the assignments afresh before it decides.
 */
#include "matching/candidate_check.h"

#include "controls/grid/grid.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "screens/dialogs/record_alert.h"

// Credit is looked up just for a match with an order that isn't a career order.
OfferRules::OfferRules(const Match& match)
    : order(match.order),
      doNotService(db1.DoesTableRowExist("CustomerMaster", "DoNotService = 1 AND Customer_ID = " + QuotedStr(match.customer))),
      stopsNotWantedBack(db1.Config(Key::StopDNSBToCustomer)), mayBeInactive(db1.Config(Key::AllowHistoryInactiveEmployee)),
      creditUnchecked(!match.order.isEmpty() && !match.isCareerOrder && IsCreditUnchecked(match.order)) {}

CandidateCheck::CandidateCheck(const TQORGridSQL& grid, const OfferRules& rules) : order_(rules.order) {
    // Without a row the name stays empty, which makes IsGood false.
    if (grid.GetRow() < 1) return;
    const auto text = [&](const char* column) { return grid.CellText(column).trimmed(); };
    employee = text("Employee ID");
    name = text("Employee Name");
    findings = {.noPayroll = text("Payroll") != "1",
                .noStateTax = text("State Tax") != "1",
                .expiredCredentials = !text("Expired Credentials").isEmpty(),
                .missingRequirements = !text("Missing Requirements").isEmpty(),
                .doNotService = rules.doNotService,
                .notApproved = text("Approved") != "Yes",
                .notWantedBack = rules.stopsNotWantedBack && text("DNSB") == "DNSB",
                .inactive = text("Status") != "1",
                .creditUnchecked = rules.creditUnchecked,
                .mayBeInactive = rules.mayBeInactive,
                .alert = text("Alert"),
                .assignments = QORStrToInt(text("Assigned")),
                .inProcess = QORStrToInt(text("In Processing"))};
    // Notes puts these in brackets behind the paper reason. With both kinds present, the expired
    // ones are named and the missing ones left out.
    if (!findings.noPayroll && !findings.noStateTax)
        papers_ = findings.expiredCredentials ? text("Expired Credentials") : text("Missing Requirements");
}

QString CandidateCheck::Notes() const {
    const QString against = OtherReasons(findings, name).value(0);
    if (findings.doNotService) return against; // nothing else counts then
    QStringList notes;
    if (!findings.alert.isEmpty()) notes += "Employee Alert: " + findings.alert;
    if (const QString paper = PaperReasons(findings, name).value(0); !paper.isEmpty())
        notes += paper + (papers_.isEmpty() ? "" : " (" + papers_ + ')');
    if (!against.isEmpty()) notes += against;
    return notes.join('\n');
}

// Papers and an alert don't count here; Notes mentions them.
bool CandidateCheck::IsGood() const { return !name.isEmpty() && OtherReasons(findings, name).isEmpty(); }

bool CandidateCheck::MayBeOffered() {
    // Comes first, so the user is told of the alert even when the offer is then refused.
    if (!findings.alert.isEmpty()) EmployeeAlert(employee, findings.alert);
    if (const QString against = OtherReasons(findings, name).value(0); !against.isEmpty()) {
        inform(against);
        return false;
    }
    // The list is as old as its last refresh, and a colleague may work with the same match.
    const AssignmentFindings now = LookAtAssignment(order_, employee);
    // Just these three are replaced; the other findings stay as the grid had them.
    findings.assignments = now.assignments;
    findings.inProcess = now.inProcess;
    findings.hereSince = now.hereSince;
    return MayWorkThereToo(findings, name);
}
