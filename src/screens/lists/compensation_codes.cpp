/*
 * Lets the user pick a worker comp code from a modal list that is narrowed to one policy, and
 * writes it into the field that asked. The policy comes from the code already in the field;
 * changing it in the combo loads the grid again. Select and Clear both end in finish(), which
 * leaves the code in `result` for LookUpWCCode() to read after the window has closed.
 */
#include "screens/lists/compensation_codes.h"

#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/list_form.h"

namespace {

class TfrmLookUpWorkerComp : public TBaseViewGridForm {
public:
    // "IL - 8292" gives the policy "IL"; a code without a hyphen gives none, and the first policy
    // is taken.
    explicit TfrmLookUpWorkerComp(const QString& code)
        : TBaseViewGridForm("WC01"), given_(code), policy_(code.contains('-') ? code.section('-', 0, 0).trimmed() : QString()) {
        setWindowTitle("Lookup Worker Comp Code");
    }
    QString result;

private:
    const QString given_, policy_;
    TQORCombo& pdcbState = field<TQORCombo>("pdcbState", "WC Policy").notSaved().wide().onChange([this] { mnuRefreshClick(); });

    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure("GRID_LOOKUP_WCCODE");
        menu().insertAfter("Select", "Clear and<br>Close", [this] { finish({}); });
        // The policy of the given code is listed even if it is no longer visible.
        pdcbState.FillComboCommand(
            "SELECT RTRIM(WCPolicyKey) + ' - ' + DescriptionShort FROM WCPolicy WHERE IsVisible = 1 OR WCPolicyKey = " +
            QuotedStr(policy_) + " ORDER BY WCPolicyKey");
        pdcbState.SelectCode(policy_);
        if (pdcbState.GetItemIndex() < 0) pdcbState.SetItemIndex(0);
        mnuRefreshClick();
        // Has to follow the refresh, which brings the rows.
        viewGridSQL().SelectRow({"WC Code"}, {given_});
    }

    void mnuRefreshClick() override {
        viewGridSQL().SetQORSQLParameters(QuotedStr(pdcbState.GetCDCode()));
        TBaseViewGridForm::mnuRefreshClick();
        const QString where = QString(" for state ") + pdcbState.GetEditText();
        ShowCount(QString("worker comp code") + where, QString("worker comp codes") + where);
    }

    void mnuSelectClick() override {
        if (viewGridSQL().GetRow() > 0) finish(viewGridSQL().CellText("WC Code").trimmed());
    }

    // Calls the base's version, as the override above would come back here. An empty code clears
    // the field.
    void finish(const QString& code) {
        result = code;
        TBaseViewGridForm::mnuSelectClick();
    }
};

} // namespace

bool LookUpWCCode(TQORxEdit& edit) {
    if (g_wq.NewWindow() < 0) return false;
    TfrmLookUpWorkerComp list(edit.GetEditText());
    if (list.ShowModal() != QDialog::Accepted) return false;
    edit.SetEditText(list.result);
    return true;
}
