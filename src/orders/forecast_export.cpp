#include "controls/fields/combo.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

namespace {

// Which company of the forecasting program an assignment goes to.
class TPrognosExportFrom : public TBaseOKCancelForm {
public:
    TPrognosExportFrom() : TBaseOKCancelForm("SY05") {}
    QString GetSelectedCompanyID() const { return codes_.at(Companies.GetItemIndex()); }

private:
    TQORCombo& Companies = field<TQORCombo>("Companies", "Prognos Company").wide();
    QStringList codes_;

    void FormCreate() override {
        const WaitCursor wait;
        const ResultSet companies = db1.Query("EXECUTE PROGNOS_COMPANY_LIST");
        QStringList names;
        for (int row = 0; row < companies.rowCount(); ++row) names += companies.value(row, 1) + " (" + companies.value(row, 2) + ')';
        codes_ = companies.texts();
        Companies.SetItems(names);
    }
    void FormShow() override { setWindowTitle("Export to Prognos"); }
    void bSaveClick() override {
        if (Companies.GetItemIndex() >= 0) return TBaseOKCancelForm::bSaveClick();
        Companies.FocusEdit();
        showError("You must select a Prognos company prior to exporting.");
    }
};

void exportAssignment(const Opening& assignment) {
    if (g_wq.NewWindow() < 0) return;
    TPrognosExportFrom dialog;
    if (dialog.ShowModal() != QDialog::Accepted) return;
    db1.Execute(QString("EXECUTE PROGNOS_EXPORT %1, %2").arg(QuotedStr(assignment.record), QuotedStr(dialog.GetSelectedCompanyID())));
    inform("The file has been transferred to Prognos");
}

} // namespace

void RegisterForecastExport() { RegisterOpener("SY05", exportAssignment); }
