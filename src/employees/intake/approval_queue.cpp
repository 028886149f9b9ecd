/*
 * Lists the records that wait for approval and opens what fits the selected row. A refresh first
 * runs SANCTRA_BUILD and then has the grid read the rows for the chosen user. The cells Type and
 * Status decide the row's menu, while a double choice of filled ID cells and Status decides what
 * mnuSelectClick() opens. Reviewing, comparing, approving and opening an employee pass through
 * fitsResume() first, which checks the branch and may ask to delete an oversized résumé.
 */
#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "employees/intake/duplicates.h"
#include "employees/intake/quick_application.h"
#include "employees/master.h"
#include "employees/row_actions.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QMenu>
#include <QTableView>
#include <algorithm>
#include <vector>

namespace {

const QString queueKey = "SANCTRA", applicants = "Applied";

constexpr RecordAction contactActions[] = {{0, "Master", "CT03"},
                                           {1, "Call Reports", "VW10"},
                                           {2, "Event Details", "CT04"},
                                           {3, "Recent Contacts", "CT05"},
                                           {4, "Travel Directions", "ROUTEMAP"},
                                           {-1, "-", ""},
                                           {5, "Create Order from Job Library", "JOBLIBRARY"}};

// Neither money nor people are at hand before an order is approved.
std::span<const RecordAction> orderActions() {
    // Built at the first call and kept for the life of the program. The returned span only points
    // into this vector, so a plain local one would be gone before the caller reads it.
    static const std::vector<RecordAction> offered = [] {
        std::vector<RecordAction> actions;
        // Leaves out tag 4 and all tags from 15 up: of 3, 4, 14 and 15 only 3 and 14 remain. A
        // negative tag, such as the -1 of the "-" entry above, passes as well.
        std::ranges::copy_if(ActionsFor(TQORContext::Order), std::back_inserter(actions),
                             [](const RecordAction& action) { return action.tag != 4 && action.tag < 15; });
        return actions;
    }();
    return offered;
}

// What has come from outside, or was changed by staff, and waits for somebody to look at it.
class TfrmSanctra : public TBaseViewGridForm {
public:
    TfrmSanctra() : TBaseViewGridForm("UT01") { setWindowTitle("Sanctra"); }
    QString Key() const override { return queueKey; }

private:
    // Null until FormCreating() has made the field; mnuRefreshClick() uses it without a test.
    TQORCombo* pdcbUser = nullptr;

    void FormCreating() override;
    void FormShow() override;
    void mnuRefreshClick() override;
    void mnuSelectClick() override;
    void fillRowMenu(QMenu& menu);
    void offer(QMenu& menu, const char* caption, void (TfrmSanctra::*run)(), bool allowed = true);

    // Reads the current row by column caption, so the strings used here must match the captions of
    // the grid.
    QString cell(const char* caption) const { return viewGridSQL().CellText(QLatin1String(caption)); }
    QString employeeID() const { return cell("Employee ID"); }
    bool fitsResume(const QString& employee);
    void showNotice() const;

    void review();
    void checkForDuplicates();
    void deleteEmployee();
    void approve();
    void showDirectDeposit();
    void showOrder();
};

void TfrmSanctra::FormCreating() {
    // The change handler uses pdcbUser, which is assigned only when this whole chain is done.
    // Anything that could set off a change has to come after it, as AddItem() and SelectUser() do.
    // The handler puts the focus back into the field after the refresh.
    pdcbUser = &static_cast<TQORCombo&>(field<TQORCombo>("pdcbUser", "User").codes("cfg_userprofile").notSaved().onChange([this] {
        mnuRefreshClick();
        pdcbUser->FocusEdit();
    }));
    pdcbUser->AddItem("* - All Users", 0);
    User.SelectUser(*pdcbUser);
    TBaseViewGridForm::FormCreating();
    viewGridSQL().SetQORSQLProcedure("GRID_SANCTRA");
    SetRowActions([this](QMenu& menu) { fillRowMenu(menu); });
    // The notice is tied to the grid's own signal that its query is done, not to the click that
    // started it.
    connect(&viewGridSQL(), &TQORGridSQL::sqlDone, this, handler([this] { showNotice(); }));
    ShowChangesOf("EmployeeMaster ContactMaster OrderMaster portal_jobs_applied");
}

void TfrmSanctra::FormShow() {
    mnuRefreshClick();
    viewGridSQL().view().setFocus();
}

void TfrmSanctra::mnuRefreshClick() {
    // Has to run before the grid reads, or the list would show the state of the previous build.
    db1.Execute("EXECUTE SANCTRA_BUILD");
    viewGridSQL().SetQORSQLParameters(QuotedStr(pdcbUser->GetCDCode().toUpper()));
    TBaseViewGridForm::mnuRefreshClick();
    ShowCount("record waits for approval", "records wait for approval");
}

// The main window says how many there are.
void TfrmSanctra::showNotice() const {
    FormDestroyCommandWithFlag({}, DeferredCommand::ApprovalNotice);
    FormDestroyCommandWithFlag({}, DeferredCommand::CheckAutoUpdate);
}

void TfrmSanctra::offer(QMenu& menu, const char* caption, void (TfrmSanctra::*run)(), bool allowed) {
    // The member pointer is captured by value, because the action may be chosen long after offer()
    // has returned. An entry that isn't allowed stays visible, but disabled.
    menu.addAction(QLatin1String(caption), this, handler([this, run] { (this->*run)(); }))->setEnabled(allowed);
}

// Each kind of row ends in its own return, so the order of the tests counts. An order with the
// status "Web-New Order" gets one entry, for example, and an order with another status gets the
// filtered order actions.
void TfrmSanctra::fillRowMenu(QMenu& menu) {
    const QString type = cell("Type"), status = cell("Status");
    if (type == "CT") return AddRecordActions(menu, TQORContext::Contact, contactActions, [this] { return cell("Contact ID"); });
    if (type == "OM") {
        if (status == "Web-New Order") return offer(menu, "Review Information for Approval", &TfrmSanctra::showOrder);
        return AddRecordActions(menu, TQORContext::Order, orderActions(), [this] { return cell("Order ID"); });
    }
    if (type == "APPLY") {
        offer(menu, "Review Information for Approval", &TfrmSanctra::showOrder);
        offer(menu, "Check For Duplicates", &TfrmSanctra::checkForDuplicates);
        return offer(menu, "Delete Employee", &TfrmSanctra::deleteEmployee, MayDeleteEmployees());
    }
    // From here on only employees are left; a row of an unknown type gets an empty menu.
    if (type != "EM") return;
    if (status == "Web-Direct Deposit") return offer(menu, "Review Information for Approval", &TfrmSanctra::showDirectDeposit);
    if (status == "Web-Employee Changes") {
        // The résumé check sits inside the key function, so its questions come when an action asks
        // for the key and not while the menu is filled. If the check refuses, the action gets an
        // empty key.
        AddRecordActions(menu, TQORContext::Employee, [this] { return fitsResume(employeeID()) ? employeeID() : QString(); });
        // The Status cell holds "Web-Employee Changes" here and not an employee status, so a fixed
        // "1" is passed instead.
        return GreyEmployeeActions(menu, "1", EmployeeHasPayrollHistory(employeeID()));
    }
    offer(menu, "Review Information for Approval", &TfrmSanctra::review);
    offer(menu, "Check For Duplicates", &TfrmSanctra::checkForDuplicates);
    offer(menu, "Delete Employee", &TfrmSanctra::deleteEmployee, MayDeleteEmployees());
    offer(menu, "Approve Changes Without Review", &TfrmSanctra::approve, MayChangeEmployees());
}

// What a row is about decides what opens.
void TfrmSanctra::mnuSelectClick() {
    const QString status = cell("Status");
    // The order goes before the contact and the contact before the employee: a row with both an
    // Order ID and an Employee ID opens the order.
    if (!cell("Order ID").isEmpty()) return showOrder();
    if (!cell("Contact ID").isEmpty()) return void(OpenMaster(TQORContext::Contact, cell("Contact ID")));
    if (employeeID().isEmpty()) return;
    if (status == "Web-Direct Deposit") return showDirectDeposit();
    // Any status other than the two named ones leads to the review.
    if (status != "Web-Employee Changes") return review();
    if (fitsResume(employeeID())) LoadEmployeeMasterForm(employeeID());
}

// Whoever sends a whole book as his résumé holds up all who open him.
bool TfrmSanctra::fitsResume(const QString& employee) {
    // True means that the caller may go on. The branch is checked first, so nobody is asked about
    // the résumé of an employee he may not open.
    if (!CheckBranchSecurity("EM", employee)) return false;
    // Shared by the size query and the DELETE below, so both concern the same rows.
    const QString where = QString(" FROM Resume WHERE EMPLOYEE_ID = ") + QuotedStr(employee);
    const int most = db1.Config(Key::ResumeMaximumSize),
              size = db1.ExecuteCommand(QString("SELECT DATALENGTH(Resume_RTF)") + where).toInt();
    // A résumé of exactly the maximum size still fits; one byte more does not. An empty answer
    // from the query counts as size 0.
    if (size <= most) return true;
    // Without the right to change employees there is no offer to delete, only the message.
    if (!MayChangeEmployees()) {
        inform("This employee's resume is larger than the maximum size that has been set for your system.\r"
               "A colleague who may change employees has to delete it first.");
        return false;
    }
    if (!confirm(
            QString(
                "This employee's resume is larger than the maximum size that has been set for your system.\r\n\r\n"
                "The maximum resume size for your system is %1\r\nThe employee's resume size is %2\r\n\r\n"
                "In order to view / approve this employee the resume must be deleted.  Do you want\r\nto delete the resume and continue?")
                .arg(most)
                .arg(size)))
        return false;
    // Reached only after the user has agreed. The résumé is gone from here on, even if he then
    // closes the screen that opens.
    db1.Execute(QString("DELETE") + where);
    return true;
}

void TfrmSanctra::review() {
    if (fitsResume(employeeID())) ReviewEmployee(employeeID());
}

void TfrmSanctra::checkForDuplicates() {
    if (fitsResume(employeeID())) CheckForDuplicates(EmployeeRef::Read(employeeID()));
}

void TfrmSanctra::deleteEmployee() { DeleteEmployee(EmployeeRef::Read(employeeID())); }

void TfrmSanctra::approve() {
    // Taken once, so that the check, the update and the notice concern the same employee.
    const QString id = employeeID();
    if (!fitsResume(id)) return;
    // Approving only clears the two pending marks; the other data stays as it was entered.
    db1.Execute(QString("UPDATE EmployeeMaster SET ApprovalPending = NULL, ApprovalPendingType = NULL WHERE EMPLOYEE_ID = ") +
                QuotedStr(id));
    recordChanges.Tell("EmployeeMaster", id);
}

void TfrmSanctra::showDirectDeposit() {
    if (fitsResume(employeeID())) OpenScreen({.screen = "EM03", .owner = employeeID(), .detail = "Direct Deposit", .context = "EM"});
}

void TfrmSanctra::showOrder() {
    const QString id = cell("Order ID"),
                  type = db1.ExecuteCommand(QString("SELECT OrderType FROM OrderMaster WHERE ORDER_ID = ") + QuotedStr(id));
    // An order type beginning with C or c opens OM08. Any other type, and an empty answer too,
    // opens OM01. An application lands on the page "Applied", the rest on "Main".
    OpenScreen({.screen = type.startsWith(u'C', Qt::CaseInsensitive) ? "OM08" : "OM01",
                .record = id,
                .detail = cell("Type") == "APPLY" ? applicants : "Main"});
}

} // namespace

void RegisterApprovalQueue() {
    RegisterOpener(queueKey, [](const Opening&) { ShowScreen<TfrmSanctra>(queueKey); });
}
