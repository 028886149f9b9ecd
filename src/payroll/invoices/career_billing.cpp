/*
 * Lists the career orders approved for billing; from a row the user prints the invoice as a letter
 * or opens the order's screen.
 */
#include "controls/widgets/side_menu.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QAction>
#include <QTableView>

namespace {

// The placements that wait to be billed.
class TfrmOrderCareerBilling : public TBaseViewGridForm {
public:
    TfrmOrderCareerBilling() : TBaseViewGridForm("OM10") {
        viewGridSQL().SetQORSQLProcedure("GRID_vwOrderCareerInvoicing");
        ShowChangesOf("OrderMaster OrderCareer");
    }

private:
    QAction* print_ = nullptr;

    void FormCreate() override {
        print_ = menu().addItem("Print Invoice",
                                [this] { OpenScreen({.screen = "LETTER", .owner = RowKey(), .detail = "INVOICE", .context = "OC"}); });
    }

    void EnableDisable() override {
        // The action is null until FormCreate has made it. Printing needs a row and the right to
        // use Word.
        if (print_) print_->setEnabled(viewGridSQL().GetRowCount() > 0 && User.MSWordAccessOK);
    }

    void FormShow() override {
        // A grid that is already filled keeps its rows when the form is shown again.
        if (!viewGridSQL().IsFilled()) mnuRefreshClick();
    }

    void mnuRefreshClick() override {
        // The base fills the grid first, so that the count below is of the new rows.
        TBaseViewGridForm::mnuRefreshClick();
        viewGridSQL().view().setFocus();
        ShowCount("career order approved for billing", "career orders approved for billing");
    }

    void mnuSelectClick() override { OpenScreen({.screen = "OM08", .record = RowKey()}); }
};

} // namespace

void RegisterCareerBilling() {
    RegisterOpener("OM10", [](const Opening&) { ShowScreen<TfrmOrderCareerBilling>({}); });
}
