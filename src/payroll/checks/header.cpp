/*
 * Puts the head fields of a check on a host form and fills them either from the history or for a
 * new check. ShowStored reads one PRHist row and closes the fields to editing; Begin empties them
 * and sets the employee and today's date. Changing the branch clears the assignment and renews the
 * tax group text, and changing the assignment renews the text about the work. The totals are read
 * only and come from the stored row or from ShowTotals.
 */
#include "payroll/checks/header.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "terms/requests.h"

#include <QGroupBox>
#include <QLabel>

static TQORNumEdit& total(FormFields& form, const char* name, const char* caption, const char* column) {
    return form.field<TQORNumEdit>(name, caption, column).money().readOnly();
}

// Members are initialised in the order header.h declares them, whatever the order written here.
// The comma expression at gross_ opens the Summary group before the first total is made. The
// callbacks hold this, so the head must stay alive and in place as long as its fields can call
// them.
CheckHeader::CheckHeader(FormFields& form)
    : FormPart(form), employee(form.field<TQORxEditKey>("pdeEmployeeID", "Employee ID", "EmployeeKey")
                                   .keyOf("EMPLOYEEMASTER-NAME")
                                   .readOnly()
                                   .wide()
                                   .jump([this] { OpenScreen({.screen = "EM01", .record = employee.GetEditText()}); })),
      branch(
          form.field<TQORCombo>("pdcmbBranchKey", "Branch ID", "BranchKey").codes("CFG_BranchProfile").required().left().onChange([this] {
              branchChanged();
          })),
      checkbook(form.field<TQORCombo>("pdcbCheckBook", "Checkbook", "CheckbookKey").codes("GL_CHECKBOOK").required().right()),
      number(form.field<TQORNumEdit>("pdneCheckNumber", "Check Number", "CheckNumber").whole().required().left()),
      date(form.field<TQORxDate>("pdmeCheckDate", "Check Date", "CheckDate").required().right()),
      assignment(form.field<TQORxEdit>("dfAssignmentKey", "Assignment ID", "AssignmentKey")
                     .pickedOnly()
                     .length(8)
                     .left()
                     .onChange([this] { showAssignment(); })
                     .lookup([this] { lookUpAssignment(); })),
      taxGroup_(form.widget("lblTaxGroup", new QLabel)), work_(form.widget("lbAssignment", new QLabel)),
      gross_((form.group(" Summary "), total(form, "pdnumGross", "Gross", "Gross"))), taxes_(total(form, "pdNumTaxes", "Taxes", "Taxes")),
      deductions_(total(form, "pdNumDeductions", "Deductions", "Deductions")), net_(total(form, "pdNumNet", "Net Amount", "CheckAmount")) {
    work_.setWordWrap(true);
}

void CheckHeader::ShowStored(const QString& check) {
    // The result columns carry the names the fields were bound to above. Taxes of 50, 20, 5 and 0
    // arrive as 75, but a NULL among the four makes the whole sum NULL. The assignment is kept
    // with the earnings lines; MAX picks one if they differ.
    form().GetFields("SELECT EmployeeKey, BranchKey, CheckbookKey, CheckNumber, CheckDate, Gross, "
                     "TaxFederal + TaxState + TaxLocal + TaxWC AS Taxes, Deductions, CheckAmount, "
                     "(SELECT MAX(AssignmentKey) FROM PRHistEarn EARN WHERE EARN.PRHistoryKey = PRHist.PRHistoryKey) "
                     "AS AssignmentKey FROM PRHist WHERE PRHistoryKey = " +
                     check);
    // The employee and the totals are missing here because they are read only from the start.
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&branch, &checkbook, &number, &date, &assignment}) field->SetIsReadOnly(true);
    // Both texts read fields that were just loaded. Calling branchChanged instead would empty the
    // assignment again.
    taxGroup_.setText("Payroll Tax Group: " + TaxGroup());
    showAssignment();
}

void CheckHeader::Begin(const QString& employeeID) {
    // Has to come first, or it would wipe the employee and the date set below.
    form().LoadNothing();
    employee.Load(employeeID);
    date.SetDate(QDate::currentDate());
    assignment.SetRequired(db1.Config(Key::RequireAssignmentKey));
    branchChanged();
}

void CheckHeader::ShowTotals(Currency gross, Currency taxes, Currency deductions) {
    gross_.Load(FixedText(gross, false));
    taxes_.Load(FixedText(taxes, false));
    deductions_.Load(FixedText(deductions, false));
    // The net is worked out here: 1000 gross less 180 taxes and 50 deductions gives 770.
    net_.Load(FixedText(gross - taxes - deductions, false));
}

QString CheckHeader::TaxGroup() const {
    return db1.ExecuteCommand("SELECT PRTaxGroupKey FROM CFG_BranchProfile WHERE Branch_ID = " + QuotedStr(branch.GetCDCode()));
}

void CheckHeader::branchChanged() {
    // Assignments are looked up within a branch, so one chosen for the former branch must not
    // stay.
    assignment.SetEditText({});
    taxGroup_.setText(branch.HasValue() ? "Payroll Tax Group: " + TaxGroup() : QString());
}

void CheckHeader::lookUpAssignment() {
    if (!branch.HasValue()) return showError("Please select a branch before choosing the assignment.");
    const auto chosen = Request(ChooseAssignment{.search = employee.GetEditText(), .branch = branch.GetCDCode()});
    if (chosen) assignment.SetEditText(chosen->assignment);
}

void CheckHeader::showAssignment() {
    const QString key = assignment.GetEditText();
    // Without a key no query is made. The empty result then clears the label, just as a key that
    // yields no row does.
    const ResultSet work = key.isEmpty() ? ResultSet() : db1.Query("EXECUTE QORAIM_CARD_OA_RESOLVE " + QuotedStr(key));
    work_.setText(work.isEmpty()
                      ? QString()
                      : work.value(0, u"Customer") + '\n' + work.value(0, u"Position_Title") + ' ' + work.value(0, u"Billing_Code"));
}
