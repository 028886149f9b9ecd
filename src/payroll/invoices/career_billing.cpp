#include "screens/list_form.h"
#include "screens/openers.h"

#include <QTableView>

namespace {

// The placements that wait to be billed.
class TfrmOrderCareerBilling : public TBaseViewGridForm {
public:
    TfrmOrderCareerBilling() : TBaseViewGridForm("OM10") {
        setWindowTitle("Order Career Billing");
        viewGridSQL().SetQORSQLProcedure("GRID_vwOrderCareerInvoicing");
        ShowChangesOf("OrderMaster OrderCareer");
    }

private:
    void FormShow() override {
        TBaseViewGridForm::FormShow();
        if (!viewGridSQL().IsFilled()) mnuRefreshClick();
    }

    void mnuRefreshClick() override {
        TBaseViewGridForm::mnuRefreshClick();
        viewGridSQL().view().setFocus();
        ShowCount("career order approved for billing", "career orders approved for billing");
    }

    void mnuSelectClick() override { OpenScreen({.screen = "OM08", .record = RowKey()}); }
};

} // namespace

void RegisterCareerBilling() {
    const auto open = [](const Opening&) { ShowScreen<TfrmOrderCareerBilling>({}); };
    for (const char* screen : {"OM10", "CAREERINVOICES"}) RegisterOpener(screen, open);
}
