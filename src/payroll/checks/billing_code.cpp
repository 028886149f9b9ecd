/*
 * Shows the description of a billing code and its details for one branch, for reading only. It is
 * opened through the screen BC02, whose opening carries the code as its record and the branch as
 * its owner.
 */
#include "controls/fields/memo.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "terms/billing_codes.h"

#include <QAction>

namespace {

// What a billing code stands for, and what it costs in a branch.
class TfrmBillingCode : public TBaseOKCancelForm {
public:
    // The memos are declared further down, but they are created before this body runs, so they can
    // be loaded here.
    TfrmBillingCode(const QString& code, const QString& branch) : TBaseOKCancelForm("BC02") {
        memoDescription.Load(db1.ExecuteCommand("SELECT job_description FROM JobBillCode WHERE Billing_Code = " + QuotedStr(code)));
        memoDetails.Load(GetBillingCodeAll(code, branch));
    }

private:
    TQORxMemo& memoDescription = field<TQORxMemo>("memoDescription", "Description").lines(6).readOnly();
    TQORxMemo& memoDetails = field<TQORxMemo>("memoDetails", "Details").lines(18).readOnly();

    // Both fields are read-only, so there is nothing to save.
    void FormCreate() override { menu().SaveMenu()->setVisible(false); }
};

} // namespace

void RegisterBillingCode() {
    RegisterOpener("BC02", [](const Opening& opening) { TfrmBillingCode(opening.record, opening.owner).ShowModal(); });
}
