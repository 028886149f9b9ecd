/*
 * Shows a stored check with its lines in four grids, and decides what opening the screen EM27
 * leads to. RegisterChecks ties that screen to openCheck: an opening that names a record shows the
 * stored check, one without a record starts a manual check for the owner. The check's key drives
 * the form: it fills the head, is the parameter of each grid, and selects the rows that can be
 * saved to a text file.
 */
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/exports.h"
#include "payroll/checks/header.h"
#include "payroll/checks/manual_check.h"
#include "platform/desktop.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"

#include <QAction>

namespace {

// A check of the history, line by line.
class TfrmPayrollDetails : public TBaseOKCancelForm {
public:
    TfrmPayrollDetails(const QString& check, const QString& description)
        : TBaseOKCancelForm("EM27"), check_(check), description_(description) {}
    QString Key() const override { return check_; }

private:
    const QString check_, description_;
    // Members are built in the order they stand here and each initialiser calls into the form, so
    // the head comes first and every page before its grid. Keep that order.
    CheckHeader header{*this};
    QWidget& tsDetails = page("Details");
    TQORGridSQL& viewGridCheckDetails = lines("viewGridCheckDetails", "GRID_EMP_PR_CheckDetails");
    QWidget& tsEarnings = page("Earnings");
    TQORGridSQL& viewGridSQLEarnings = lines("viewGridSQLEarnings", "GRID_EMP_PR_CheckEarnings");
    QWidget& tsTaxes = page("Taxes");
    TQORGridSQL& viewGridSQLTaxes = lines("viewGridSQLTaxes", "GRID_EMP_PR_CheckTaxes");
    QWidget& tsDeductions = page("Deductions");
    TQORGridSQL& viewGridSQLDeductions = lines("viewGridSQLDeductions", "GRID_EMP_PR_CheckDeductions");

    TQORGridSQL& lines(const char* name, const char* procedure) { return widget(name, new TQORGridSQL(procedure)); }

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        menu().addItem("Save Check Details", [this] { saveDetails(); });
    }

    void FormShow() override {
        setWindowTitle("Check Details - " + description_);
        header.ShowStored(check_);
        for (TQORGridSQL* grid : {&viewGridCheckDetails, &viewGridSQLEarnings, &viewGridSQLTaxes, &viewGridSQLDeductions}) {
            grid->SetEmptyText("Nothing on this check");
            grid->RefreshSQL(check_);
        }
    }

    void saveDetails() {
        // The parts come from the head, so FormShow must have filled it. Check 1042 of 15 March
        // 2024 gives a name ending in "2024-03-15 check 1042.txt". One arg call fills all three
        // places at once, so a percent sign within a name is not taken for a place.
        const QString name = SafeFileName(QString("%1 %2 check %3.txt")
                                              .arg(EmployeeName(header.employee.GetEditText()), header.date.GetDate().toString(Qt::ISODate),
                                                   header.number.GetEditText()));
        const QString file = chooseSaveFile(this, "Save Check Details", AddBackSlash(SaveDialogFolder()) + name,
                                            "Text Files (*.txt *.TXT);;All Files (*.*)");
        // An empty file name stops here before the query is run, and the file is opened only if
        // WriteRows reports success.
        if (!file.isEmpty() && WriteRows(db1.Query("EXECUTE STE_GET_LOG " + check_), file, '\t')) openFile(file);
    }
};

// Nobody can be paid by hand whom the payroll doesn't know.
void openCheck(const Opening& opening) {
    if (!opening.record.isEmpty()) {
        // The first argument is for ShowScreen, the other two are the constructor's check and
        // description.
        ShowScreen<TfrmPayrollDetails>(opening.record, opening.record, opening.detail);
    } else if (!db1.DoesTableRowExist("EmployeePRMaster", "EMPLOYEE_ID = " + QuotedStr(opening.owner))) {
        inform("Please create a Payroll Master for this employee before creating a manual check entry");
    } else {
        EnterManualCheck(opening.owner);
    }
}

} // namespace

void RegisterChecks() { RegisterOpener("EM27", openCheck); }
