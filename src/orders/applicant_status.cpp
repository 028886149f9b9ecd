/*
 * Lets the user change the status of one application for an order. The opener passes order,
 * employee and present status to a small dialog, which stores a status only if it differs from the
 * one it was opened with. Lists of applicants learn of the change through recordChanges.
 */
#include "controls/fields/combo.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"

namespace {

// How the application of somebody who applied for an order at the portal stands.
class TfrmEmployeeOrderApplyStatus : public TBaseOKCancelForm {
public:
    TfrmEmployeeOrderApplyStatus(const QString& order, const QString& employee, const QString& status)
        : order_(order), employee_(employee), status_(status) {}
    // Must be built like the key given to ShowScreen in the opener below, order first, then
    // employee.
    QString Key() const override { return order_ + '*' + employee_; }

private:
    const QString order_, employee_, status_;
    TQORCombo& pdcmbApplyStatus = field<TQORCombo>("pdcmbApplyStatus", "Status").codes("CodeEmployeeAppliedStatus").wide();

    void FormShow() override {
        setWindowTitle("Change Status " + EmployeeName(employee_));
        pdcmbApplyStatus.SelectCode(status_);
    }

    void bSaveClick() override {
        if (const QString status = pdcmbApplyStatus.GetCDCode(); status != status_) store(status);
        TBaseOKCancelForm::bSaveClick();
    }

    // Who has been looked at no longer waits for it.
    void store(const QString& status) const {
        // The status and the rebuilding that follows it take effect together or not at all;
        // listeners are told only after the commit, so they read the new state.
        Transaction transaction;
        // An empty status is stored as NULL and leaves the two approval columns as they are; a
        // chosen one clears them.
        db1.Execute(QString("UPDATE portal_jobs_applied SET Review_Status = %1%2 WHERE Order_ID = %3 AND Employee_ID = %4")
                        .arg(NULLorQuotedStr(status), status.isEmpty() ? "" : ", ApprovalPending = NULL, ApprovalPendingType = NULL",
                             QuotedStr(order_), QuotedStr(employee_)));
        if (!status.isEmpty()) db1.Execute("EXECUTE SANCTRA_BUILD");
        transaction.commit();
        recordChanges.Tell("portal_jobs_applied", order_);
    }
};

} // namespace

void RegisterApplicantStatus() {
    RegisterOpener("APPLYSTATUS", [](const Opening& applicant) {
        ShowScreen<TfrmEmployeeOrderApplyStatus>(applicant.owner + '*' + applicant.record, applicant.owner, applicant.record,
                                                 applicant.detail);
    });
}
