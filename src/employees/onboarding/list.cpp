/*
 * Shows the employees on request in a grid, filtered by the status chosen in a combo box. A change
 * of status, the opening of the screen and the end of an import lead to mnuRefreshClick, which
 * passes the status to the grid's procedure. The side menu starts the import or writes to the
 * ticked rows, and the row menu acts on the current employee. While an import runs, the screen is
 * disabled and can't be closed.
 */
#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "employees/onboarding/inbound.h"
#include "employees/onboarding/page.h"
#include "employees/row_actions.h"
#include "screens/forms/list_form.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QMenu>
#include <QScopedValueRollback>
#include <QTableView>

namespace {

const QString listID = "ONBOARDING";

// Who is on his way into the agency through the onboarding provider.
class TfrmOnboardingRequestSummary : public TBaseViewGridForm {
public:
    TfrmOnboardingRequestSummary() : TBaseViewGridForm("EM36") {}
    QString Key() const override { return listID; }

private:
    // Codes come from the same table that names an employee's last status. Choosing another one
    // refills the grid at once.
    TQORCombo& pdcbRequestStatus =
        field<TQORCombo>("pdcbRequestStatus", "Request Status").codes("ONBOARDING_STATUS_CODES").onChange([this] { mnuRefreshClick(); });
    // True while processFiles works; FormCloseQuery reads it to keep the form alive until the
    // import has returned.
    bool isImporting_ = false;

    static bool isVNO() { return db1.Config(Key::OnboardingProvider) == "VNO"; }

    void FormCreate() override {
        menu().addItem("Process Files", [this] { processFiles(); });
        menu().addItem("Email All<br>Selected", [this] { send("EMAIL", "Email ?", "Email Address"); });
        menu().addItem("SMS All<br>Selected", [this] { send("SMS", "SMS ?", "SMS Address"); });
        viewGridSQL().SetQORSQLProcedure("ONBOARDING_GRID_SHOW_EMPLOYEES_ON_REQUEST");
        SetRowActions([this](QMenu& offers) { fillRowMenu(offers); });
        // The names must match those given to recordChanges.Tell: markOverdue tells of
        // ONBOARDING_REQUESTS, the import of EmployeeMaster.
        ShowChangesOf("ONBOARDING_REQUESTS EmployeeMaster");
        pdcbRequestStatus.SetItemIndex(0);
    }

    void FormShow() override {
        mnuRefreshClick();
        viewGridSQL().view().setFocus();
    }

    void mnuRefreshClick() override {
        // The parameter has to be set before the base class refreshes, or the grid would be read
        // with the previous status. The count comes last, when the new rows are there.
        viewGridSQL().SetQORSQLParameters(QuotedStr(pdcbRequestStatus.GetCDCode()));
        TBaseViewGridForm::mnuRefreshClick();
        ShowCount("employee on request", "employees on request");
    }

    void EnableDisable() override {
        const bool rows = viewGridSQL().GetRowCount() > 0;
        const auto enable = [this](const char* caption, bool enabled) {
            menu().MenuItemByCaption(QLatin1String(caption), true)->setEnabled(enabled);
        };
        // These captions are the beginnings of those given in FormCreate, such as "Email All" for
        // "Email All<br>Selected". Whoever renames an item there must change it here as well.
        enable("Process", !isVNO() && QORSecurityManager.HasFullObjectSecurity("EM36-PROCESSFILEMENU"));
        enable("Email All", rows && CanOpen("EMAIL"));
        enable("SMS All", rows && CanOpen("SMS"));
    }

    QString cell(const char* caption) const { return viewGridSQL().CellText(QLatin1String(caption)); }

    void mnuSelectClick() override {
        if (RowKey().isEmpty()) return;
        // The master opens on its onboarding tab only for users who may see that tab; otherwise
        // the detail stays empty.
        OpenScreen({.screen = "EM01", .record = RowKey(), .detail = OnboardingPage::MayBeSeen() ? "Onboarding" : QString()});
    }

    void fillRowMenu(QMenu& offers) {
        // Taken once, when the menu is built. With no current row it is empty, and add() then
        // disables whatever it adds.
        const QString employee = RowKey();
        const auto add = [&](const char* caption, bool enabled, std::function<void()> run, QKeySequence key = {}) {
            QAction* offer = offers.addAction(QLatin1String(caption), this, handler(std::move(run)));
            offer->setEnabled(enabled && !employee.isEmpty());
            offer->setShortcut(key);
        };
        // The returned action runs after fillRowMenu has ended, so it holds copies of the employee
        // and the two pointers. The pointers stay valid because string literals are passed.
        const auto open = [employee](const char* screen, const char* detail) {
            return
                [=] { OpenScreen({.screen = QLatin1String(screen), .owner = employee, .detail = QLatin1String(detail), .context = "EM"}); };
        };
        const auto tick = [this](const char* column) { return [this, column] { viewGridSQL().SetCellText(QLatin1String(column), "1"); }; };
        const bool isActive = cell("Employee Status") == u'1';
        add("Employee Master", true, [this] { mnuSelectClick(); });
        // A row whose cell is empty can't be ticked; ticking writes "1" into the cell, as the user
        // would by hand.
        add("Select for Email", !cell("Email ?").isEmpty(), tick("Email ?"));
        add("Select for SMS", !cell("SMS ?").isEmpty(), tick("SMS ?"));
        // An inactive employee is refused only when the setting filters such people out: with
        // status 2 and the setting off, the offer is still there.
        add("Add To Hot List", MayAdd("HOTLIST") && (isActive || !db1.Config(Key::HotListFilterInactive)), open("HOTLIST", "ADD"));
        offers.addSeparator();
        add("Add History", MayAdd("HT02"), open("HT02", "HISTORY"), Qt::Key_F7);
        add("View History", CanOpen("HT03"), open("HT03", ""), Qt::Key_F6);
        // Compares the status text shown in the grid, not a code, so the wording must stay equal
        // to the name in ONBOARDING_STATUS_CODES.
        add("Mark Request Over Due", MaySave() && !isVNO() && cell("Status") == "Initial Request - Waiting to Send",
            [this] { markOverdue(); });
        offers.addSeparator();
        OfferTickingAll(offers, viewGridSQL());
    }

    void markOverdue() {
        // The row menu checks the right to save, but the employee's branch is checked here, before
        // anything is written.
        if (!CheckBranchSecurity("EM", RowKey())) return;
        db1.Execute(QString("EXECUTE ONBOARDING_EF_MARK_REQUEST_OVERDUE ") + QuotedStr(RowKey()));
        recordChanges.Tell("ONBOARDING_REQUESTS", RowKey()); // his master shows it, too
    }

    void send(const char* screen, const char* mark, const char* address) {
        // WriteToTicked answers false when no row is ticked, and the user is told so.
        if (!WriteToTicked(viewGridSQL(), QLatin1String(mark), QLatin1String(address), {.screen = QLatin1String(screen), .context = "EM"}))
            inform("No employees are selected");
    }

    void processFiles() {
        {
            // The inner block ends before the grid is refreshed, so the flag and the wait cursor
            // are back to normal by then.
            const QScopedValueRollback importing(isImporting_, true);
            const WaitCursor wait;
            // The import can open message boxes, which let events through. With content and menu
            // disabled the user can't start a second import or edit rows meanwhile.
            content().setEnabled(false);
            menu().setEnabled(false);
            // The lines that enable the screen again aren't tied to a scope, so they count on
            // runHandler returning even when the import raises an error.
            runHandler([] { ImportOnboardingFiles(); });
            menu().setEnabled(true);
            content().setEnabled(true);
        }
        mnuRefreshClick();
    }
    bool FormCloseQuery() override { return !isImporting_ && TBaseViewGridForm::FormCloseQuery(); }
};

} // namespace

void RegisterOnboarding() {
    // The same ID serves as the opener's name and as the form's key, so the two can't drift apart.
    RegisterOpener(listID, [](const Opening&) { ShowScreen<TfrmOnboardingRequestSummary>(listID); });
}
