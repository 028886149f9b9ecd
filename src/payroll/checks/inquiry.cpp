/*
 * Shows what an employee has earned, the checks paid and the deductions held back, and offers the
 * commands for a check. AfterLoad fills the grid of checks and then the deductions. A click on a
 * row lets fitCommands enable what suits that check, and the commands get the check through
 * chosen(). When a change to PRHist is announced, the form loads again. On the deductions page the
 * date range determines the list of codes, and the chosen code determines the grid and the three
 * totals.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "payroll/checks/corrections.h"
#include "people/employee_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>
#include <QTableView>

namespace {

// What an employee has been paid, and what can still be done about a check.
class TfrmPayrollInquiry : public TBaseEmployeeForm {
public:
    explicit TfrmPayrollInquiry(const EmployeeRef& employee)
        : TBaseEmployeeForm("EM18", {"DYNCLONE_SUMMARY_EMPLOYEE", "EmployeeKey"}, employee, employee.id) {}

private:
    QWidget& tsPayroll = page("Payroll");
    QGroupBox& summary = group(" Payroll Summary Information (Based on Hourly Paycodes) ", {"Hours", "Earnings"});
    TQORNumEdit& pdneCalcYTDHours = field<TQORNumEdit>("pdneCalcYTDHours", "Year To Date", "YTDHours").whole();
    TQORNumEdit& pdneCalcYTDEarnings = field<TQORNumEdit>("pdneCalcYTDEarnings", "", "YTDEarnings").money().beside();
    TQORNumEdit& pdneCalcATDHours = field<TQORNumEdit>("pdneCalcATDHours", "Anniversary To Date", "ACTDHours").whole();
    TQORNumEdit& pdneCalcATDEarnings = field<TQORNumEdit>("pdneCalcATDEarnings", "", "ACTDEarnings").money().beside();
    TQORNumEdit& pdneCalcHTDHours = field<TQORNumEdit>("pdneCalcHTDHours", "History To Date", "HTDHours").whole();
    TQORNumEdit& pdneCalcHTDEarnings = field<TQORNumEdit>("pdneCalcHTDEarnings", "", "HTDEarnings").money().beside();

    QGroupBox& checks = group(" Check Details ");
    TQORxDate& pdeCalcCheckLastDate = field<TQORxDate>("pdeCalcCheckLastDate", "Last Check Date", "HTDEnd");
    TQORGridSQL& viewGridSQL = widget("viewGridSQL", new TQORGridSQL("GRID_EMP_PRListCheckSummary"));

    QWidget& tsDeductions = page("Deductions");
    TDateRange& DateRange1 = widget("DateRange1", new TDateRange);
    TQORCombo& pdcbDeductionCode =
        field<TQORCombo>("pdcbDeductionCode", "Deduction Code").notSaved().wide().onChange([this] { showDeductions(); });
    TQORNumEdit& period = total("period", "Period Total");
    TQORNumEdit& ytd = total("ytd", "Year to Date");
    TQORNumEdit& ltd = total("ltd", "Lifetime to Date");
    TQORGridSQL& gridDeductions = widget("gridDeductions", new TQORGridSQL("GRID_EMP_PRLISTCHECKDEDUCTIONS"));
    // These boxes are bound to no column; showDeductions works out their values and loads them.
    TQORNumEdit& total(const char* name, const char* caption) { return field<TQORNumEdit>(name, caption).money().readOnly().notSaved(); }

    // Null until MakeMenu has run, so fitCommands must not be called before it.
    QAction *details_ = nullptr, *void_ = nullptr, *changeDate_ = nullptr, *reissue_ = nullptr, *printStub_ = nullptr;

    void MakeMenu() override {
        menu().addItem("Close", [this] { bExitClick(); });
        menu().addItem("Options");
        menu().addItem("Refresh", [this] { bRefreshClick(); });
        menu().addItem("Print Grid", [this] { viewGridSQL.PrintGridClick(); })->setEnabled(viewGridSQL.MayPrint());

        // These five are kept because fitCommands switches them with every click on a row. The two
        // options further down depend only on the user's rights and are set once.
        details_ = option("Check Details...", [this] { openDetails(); });
        void_ = option("Void Check", [this] { VoidCheck(chosen()); });
        changeDate_ = option("Change Void Date", [this] { ChangeVoidDate(chosen()); });
        reissue_ = option("Reissue Check", [this] { ReissueCheck(chosen()); });
        // Here the owner is the key of the check, not the id of the employee.
        printStub_ =
            option("Print Check Stub", [this] { OpenScreen({.screen = "DOSSIER", .owner = chosen().key, .detail = "frmCheckStub"}); });
        menu().addSection(menu().OptionsMenu(), {});
        // The opening names no record, and that is what makes EM27 start a manual check instead of
        // showing a stored one.
        option("Create Manual Check Entry", [this] {
            OpenScreen({.screen = "EM27", .owner = employee().id});
        })->setEnabled(MayWriteIn("EM27-CreateManualCheck"));
        option("Move Check History To Different Employee", [this] { MoveCheckHistory(employee()); })->setEnabled(MayWriteIn("EX22"));

        // The popup shows the same action objects as the Options menu, so enabling them in
        // fitCommands works for both.
        viewGridSQL.SetRowMenu([this](QMenu& popup) { popup.addActions({details_, void_, changeDate_, reissue_, printStub_}); });
        viewGridSQL.SetEmptyText("No check on file");
        // Whichever procedure is set gets the same four parameters from showDeductions, so the two
        // must agree on them.
        if (db1.Config(Key::ShowDeductionVendor)) gridDeductions.SetQORSQLProcedure("GRID_EMP_PRLISTCHECKDEDUCTIONS_VENDORNAME");
        gridDeductions.SetEmptyText("No deduction on file");
        connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] { fitCommands(); }));
        connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { openDetails(); }));
        recordChanges.Listen(this, "PRHist", [this] { Load(); });
        // One year with both ends counted: on 15 March 2024 it runs from 16 March 2023 to 15 March
        // 2024. The range is set before the signal is connected, so this does not list the
        // deductions yet.
        DateRange1.SetRange(QDate::currentDate().addYears(-1).addDays(1), QDate::currentDate());
        connect(&DateRange1, &TDateRange::changed, this, handler([this] { listDeductions(); }));
    }

    void LockRow() override { // nothing is changed here
        FbLocked = false;
        SecurityChanged();
    }

    void SecurityChanged() override {
        TBaseEmployeeForm::SecurityChanged();
        // Must follow the base call, which could otherwise freeze the field again.
        pdcbDeductionCode.SetFrozen(false); // it chooses what is seen
    }

    void AfterLoad() override {
        TBaseEmployeeForm::AfterLoad();
        viewGridSQL.RefreshSQL(QuotedStr(employee().id));
        listDeductions();
        viewGridSQL.view().setFocus();
    }

    // What was held back in these days, code by code. Voided checks have it in their lists, but not in the totals.
    void listDeductions() {
        // DISTINCT leaves one entry for each code, written like "DENT - Dental plan". ORDER BY 1
        // sorts by that text, the only column.
        pdcbDeductionCode.SetItems(db1.Query("SELECT DISTINCT RTRIM(DED.DeductionKey) + ' - ' + RTRIM(KIND.Description50) " + held() +
                                             " AND " + inPeriod() + " ORDER BY 1")
                                       .texts());
        // A choice that is still there is kept; only when there is none does the first code step
        // in.
        if (pdcbDeductionCode.GetItemIndex() < 0) pdcbDeductionCode.SetItemIndex(0);
        // Needed even when the code stays the same, because the dates may have changed and the
        // grid and the period total depend on them.
        showDeductions();
    }

    void showDeductions() {
        const QString code = QuotedStr(pdcbDeductionCode.GetCDCode());
        // The procedure takes its parameters by position: employee, code, first day, last day.
        gridDeductions.RefreshSQL(
            QStringList{QuotedStr(employee().id), code, DateRange1.GetStartDateSQLText(), DateRange1.GetEndDateSQLText()}.join(", "));
        const QDate today = QDate::currentDate();
        // Only the period total follows the date range. On 15 March 2024 the year runs from 1
        // January 2024 to that day, whatever range is chosen. The lifetime has no limit, but the
        // query ends in AND and needs a condition, hence "1 = 1".
        const std::pair<TQORNumEdit*, QString> totals[] = {
            {&period, inPeriod()},
            {&ytd, "CHK.CheckDate BETWEEN " + SQLDate({today.year(), 1, 1}) + " AND " + SQLDate(today)},
            {&ltd, "1 = 1"}};
        // SUM over no rows is NULL; ISNULL turns it into 0, so a box shows zero rather than
        // nothing.
        for (const auto& [box, when] : totals)
            box->Load(db1.ExecuteCommand("SELECT ISNULL(SUM(DED.Amount), 0) " + held() +
                                         " AND CHK.VoidDateTime IS NULL AND DED.DeductionKey = " + code + " AND " + when));
    }

    // The common tail of the queries: callers put their SELECT in front and add conditions with
    // AND, relying on the names DED, CHK and KIND. The inner join drops a deduction whose code has
    // no row in PR_DEDUCTION, from the list as well as from the totals.
    QString held() const {
        return "FROM PRHistDed DED INNER JOIN PRHist CHK ON CHK.PRHistoryKey = DED.PRHistoryKey INNER JOIN PR_DEDUCTION KIND ON "
               "KIND.DeductionKey = DED.DeductionKey WHERE CHK.EmployeeKey = " +
               QuotedStr(employee().id);
    }
    // Fits only behind held(), which gives PRHist the name CHK. Both days are included.
    QString inPeriod() const {
        return "CHK.CheckDate BETWEEN " + DateRange1.GetStartDateSQLText() + " AND " + DateRange1.GetEndDateSQLText();
    }

    // The state of a check is read from the text of its number, in capitals. "10023 VOID" allows
    // the details and, with the right to EM28, a new void date. "10023 (NOT ISSUED)" allows the
    // details and, with that right, voiding and reissuing, but no stub. The stub also needs the
    // user's own right and the configuration.
    void fitCommands() {
        // Rows count from 1, and 0 means that none is chosen; chosen() relies on the same.
        const bool any = viewGridSQL.GetRow() > 0, mayCorrect = any && MayWriteIn("EM28"),
                   isVoid = viewGridSQL.CellText("Check Number").contains("VOID"),
                   isIssued = any && !viewGridSQL.CellText("Check Number").contains("(NOT ISSUED)");
        details_->setEnabled(any);
        void_->setEnabled(mayCorrect && !isVoid);
        reissue_->setEnabled(mayCorrect && !isVoid);
        changeDate_->setEnabled(mayCorrect && isVoid);
        printStub_->setEnabled(isIssued && !isVoid && User.IsPrintDossier && db1.Config(Key::CheckStubEnabled));
    }

    // The key and description of the current row. With no row the exception ends the command
    // before it starts, since callers ask for the check first. The number is taken as the grid
    // shows it, so a mark such as VOID becomes part of the description.
    PaidCheck chosen() {
        if (!viewGridSQL.GetRow()) throw EAbort("No check selected");
        return {viewGridSQL.CellText("History Key"), employee().fullName() + " #" + viewGridSQL.CellText("Check Number")};
    }

    // A double click comes here without passing the menu, so the enabled state of the action does
    // not guard it; chosen() does. The record makes EM27 show the stored check, and the detail
    // ends up in its window title.
    void openDetails() {
        const PaidCheck check = chosen();
        OpenScreen({.screen = "EM27", .record = check.key, .owner = employee().id, .detail = check.description});
    }
};

} // namespace

void RegisterPayrollInquiry() {
    // The right is given as a function, so it is read from User when that function is called and
    // not at registration.
    RegisterOpener(
        "EM18", [](const Opening& opening) { ShowScreen<TfrmPayrollInquiry>(opening.owner, EmployeeRef::Read(opening.owner)); },
        [] { return User.IsPayrollView; });
}
