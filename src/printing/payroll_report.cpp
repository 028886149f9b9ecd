/*
 * Turns a choice of dates into a key for the "DOSSIER" screen, through a dialog opened as "OA01".
 * Saving checks the dates, packs them into the owner text and names the paper in the detail; the
 * opener of that screen does the rest. The dialog stays open after that until the callback it
 * handed over is called.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "core/dates.h"
#include "printing/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"

#include <QPointer>

namespace {

// Which assignments payroll wants to check on paper.
class TfrmPrintPayRoll : public TBaseOKCancelForm {
public:
    TfrmPrintPayRoll() : TBaseOKCancelForm("OA01") {
        setWindowTitle("Print Payroll Processing Information");
        addSaveItem("Print");
    }

private:
    QGroupBox& gbChoice = group("Assignment Processing Report Type");
    TQORRadioButton& rbNewAndChanged = choice("rbNewAndChanged", "&New and Changed");
    TQORRadioButton& rbAllInRange = choice("rbAllInRange", "&All Within the Date Range");
    TQORDateTime& pdmeStartDate = field<TQORDateTime>("pdmeStartDate", "Start Date/Time").notSaved().left();
    TQORxDate& pdmeEndDate = field<TQORxDate>("pdmeEndDate", "End Date").notSaved().right();

    TQORRadioButton& choice(const char* name, const char* caption) {
        // Both buttons share this handler, so the end date takes input just while the range is
        // chosen, whichever of the two was clicked.
        return field<TQORRadioButton>(name, caption).notSaved().onChange([this] { pdmeEndDate.SetEn(rbAllInRange.GetChecked()); });
    }

    void FormCreate() override {
        pdmeStartDate.SetEditText(DateTimeText(QDateTime::currentDateTime()));
        pdmeEndDate.SetDate(QDate::currentDate());
        rbNewAndChanged.SetChecked(true);
        pdmeEndDate.SetEn(false);
    }

    void bSaveClick() override {
        const QDate start = pdmeStartDate.date(), end = pdmeEndDate.GetDate();
        const bool isRange = rbAllInRange.GetChecked();
        // The end date is checked for a range only, as it is disabled and unused otherwise.
        if (!start.isValid() || (isRange && !end.isValid())) return showError("Invalid Date");
        const QString from = start.toString("MM'/'dd'/'yyyy");
        // A range becomes "03/01/2024*03/31/2024 23:59", where the star parts two keys and the
        // time takes in the last day. Otherwise the key is one moment, such as "03/01/2024 14:30".
        OpenScreen({.screen = "DOSSIER",
                    .owner = isRange ? from + '*' + end.toString("MM'/'dd'/'yyyy") + " 23:59"
                                     : from + ' ' + pdmeStartDate.time().toString("HH:mm"),
                    .detail = isRange ? "frmOAProcessAllInRange" : "frmOAProcessNewChanged",
                    .added = [form = QPointer(this)](const QString&) { // until then he may choose other days
                        // The dialog may be gone when the callback runs; the QPointer is null
                        // then.
                        if (form) form->close();
                    }});
    }
};

} // namespace

void RegisterPayrollReport() {
    RegisterOpener("OA01", [](const Opening&) { ShowScreen<TfrmPrintPayRoll>({}); });
}
