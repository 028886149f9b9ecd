#include "controls/fields/date_edit.h"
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

    QAction *details_ = nullptr, *void_ = nullptr, *changeDate_ = nullptr, *reissue_ = nullptr, *printStub_ = nullptr;

    void MakeMenu() override {
        menu().addItem("Close", [this] { bExitClick(); });
        menu().addItem("Options");
        menu().addItem("Refresh", [this] { bRefreshClick(); });
        menu().addItem("Print Grid", [this] { viewGridSQL.PrintGridClick(); })->setEnabled(viewGridSQL.MayPrint());

        details_ = option("Check Details...", [this] { openDetails(); });
        void_ = option("Void Check", [this] { VoidCheck(chosen()); });
        changeDate_ = option("Change Void Date", [this] { ChangeVoidDate(chosen()); });
        reissue_ = option("Reissue Check", [this] { ReissueCheck(chosen()); });
        printStub_ =
            option("Print Check Stub", [this] { OpenScreen({.screen = "DOSSIER", .owner = chosen().key, .detail = "frmCheckStub"}); });
        menu().addSection(menu().OptionsMenu(), {});
        option("Create Manual Check Entry", [this] {
            OpenScreen({.screen = "EM27", .owner = employee().id});
        })->setEnabled(MayWriteIn("EM27-CreateManualCheck"));
        option("Move Check History To Different Employee", [this] { MoveCheckHistory(employee()); })->setEnabled(MayWriteIn("EX22"));

        viewGridSQL.SetRowMenu([this](QMenu& popup) { popup.addActions({details_, void_, changeDate_, reissue_, printStub_}); });
        connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] { fitCommands(); }));
        connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { openDetails(); }));
        recordChanges.Listen(this, "PRHist", [this](const QString&, QObject*) { Load(); });
    }

    void LockRow() override { // nothing is changed here
        FbLocked = false;
        SecurityChanged();
    }

    void AfterLoad() override {
        TBaseEmployeeForm::AfterLoad();
        viewGridSQL.SetQORSQLParameters(QuotedStr(employee().id));
        viewGridSQL.SaveCurrentRow({"History Key"});
        viewGridSQL.RefreshSQL();
        fitCommands();
        viewGridSQL.view().setFocus();
    }

    void fitCommands() {
        const bool any = viewGridSQL.GetRow() > 0, mayCorrect = any && MayWriteIn("EM28"),
                   isVoid = any && viewGridSQL.CellText("Check Number").contains("VOID"),
                   isIssued = any && !viewGridSQL.CellText("Check Number").contains("(NOT ISSUED)");
        details_->setEnabled(any && CanOpen("EM27"));
        void_->setEnabled(mayCorrect && !isVoid);
        reissue_->setEnabled(mayCorrect && !isVoid);
        changeDate_->setEnabled(mayCorrect && isVoid);
        printStub_->setEnabled(isIssued && !isVoid && User.IsPrintDossier && db1.Config(Key::CheckStubEnabled));
    }

    PaidCheck chosen() {
        if (!viewGridSQL.GetRow()) throw EAbort("No check selected");
        return {viewGridSQL.CellText("History Key"), employee().fullName() + " #" + viewGridSQL.CellText("Check Number")};
    }

    void openDetails() {
        const PaidCheck check = chosen();
        OpenScreen({.screen = "EM27", .record = check.key, .owner = employee().id, .detail = check.description});
    }
};

} // namespace

void RegisterPayrollInquiry() {
    RegisterOpener("EM18", [](const Opening& opening) { ShowScreen<TfrmPayrollInquiry>(opening.owner, EmployeeRef::Read(opening.owner)); });
}
