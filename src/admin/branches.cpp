/*
 * Maintains the branches and keeps two things in step with them: the link table of a back office,
 * where the database has one, and the security definitions, through a stored procedure. Saving a
 * new branch adds an unlinked entry to that table, and deleting a branch removes its entries.
 * Every save or deletion runs the reconciliation and sets a flag, from which closing the window
 * knows whether to remind the user to check security.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "screens/forms/maintenance_form.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"

#include <QGroupBox>
#include <QLabel>

namespace {

// The agency's offices. Where a back office has its own companies, a branch is linked to one of them there.
class TfrmBranches : public TBaseMaintenanceForm {
public:
    explicit TfrmBranches(const QString& first)
        : TBaseMaintenanceForm("AD02", {"CFG_BranchProfile", "Branch_ID"},
                               {.procedure = "GRID_LIST_BRANCH",
                                .key = "Branch ID",
                                .title = "Manage Branch",
                                .one = "branch",
                                .none = "No branches currently entered"}),
          first_(first) {
        resize(1100, 680);
    }

private:
    QLabel& lblTitle = heading("Manage Branches");
    QGroupBox& branchGroup = group("Branch");
    TQORxEdit& pdeBranchID = field<TQORxEdit>("pdeBranchID", "Branch ID", "Branch_ID").required().refuses([this] {
        return RefusedKey(pdeBranchID, "Branch IDs");
    });
    TQORxEdit& pdeBranchName = field<TQORxEdit>("pdeBranchName", "Branch Name", "Branch_Name").required();
    // Up to ten digits, which is more than a 32-bit integer can hold, so the number must not be
    // narrowed to one.
    TQORNumEdit& pdneBranchNumber =
        field<TQORNumEdit>("pdneBranchNumber", "Branch #", "BranchNumber").whole().range(0, 9999999999).required();
    TQORCheckbox& pdckVisible = field<TQORCheckbox>("pdckVisible", "Visible", "IsVisible");
    TQORNumEdit& pdneEstimator = field<TQORNumEdit>("pdneEstimator", "Margin Estimator", "Gross_Profit_Estimator").decimals(4).required();

    QGroupBox& addressGroup = group("Address");
    // Members are built in the order of their declaration, so the address fields come after the
    // Address group and before the phone. Moving this line would move them.
    PostalAddress address{*this};
    TQORxPhone& pdePhone = field<TQORxPhone>("pdePhone", "Phone", "Phone");
    TQORxFax& pdeFax = field<TQORxFax>("pdeFax", "Fax", "Facsimile");

    QGroupBox& ownGroup = group("User Defined");
    TQORxEdit& pdeUser1 = field<TQORxEdit>("pdeUser1", "User Defined 1", "UserDefined1").wide();
    TQORxEdit& pdeUser2 = field<TQORxEdit>("pdeUser2", "User Defined 2", "UserDefined2").wide();
    TQORxEdit& pdeUser3 = field<TQORxEdit>("pdeUser3", "User Defined 3", "UserDefined3").wide();

    QGroupBox& evaluationGroup = group("Evaluation Program (RAVLS)"); // printed on order confirmations
    TQORxEdit& pdeRAVL1 = field<TQORxEdit>("pdeRAVL1", "Line 1", "RAVL_Line_1").wide();
    TQORxEdit& pdeRAVL2 = field<TQORxEdit>("pdeRAVL2", "Line 2", "RAVL_Line_2").wide();
    TQORxEdit& pdeRAVL3 = field<TQORxEdit>("pdeRAVL3", "Line 3", "RAVL_Line_3").wide();

    QString first_;
    bool reconciled_ = false;

    // The address brings its own fields, so what this window demands of them is set afterwards.
    void FormCreate() override { address.postalCode.SetRequired(true); }

    void FormShow() override {
        // The exchange empties first_, so the branch asked for is selected only once and a later
        // showing leaves the user's row alone.
        if (!first_.isEmpty()) list().SelectRow({"Branch ID"}, {std::exchange(first_, {})});
    }

    void LoadNew() override { pdckVisible.SetChecked(true); }

    // Looks for the table itself in the system catalogue. Where it doesn't exist, the statements
    // on it must be skipped, as they would fail.
    static bool isLinked() {
        return !db1.ExecuteCommand("SELECT Name FROM SysObjects WHERE Name = 'NARB_QUEL_COMPANY_BRANCH_LINK'").isEmpty();
    }

    bool SaveRecord() override {
        if (!TBaseMaintenanceForm::SaveRecord()) return false;
        // Only after the branch itself is saved, and only for a new one: an existing branch may
        // already be linked to a company, and a second entry would contradict that.
        if (FWasNew && isLinked())
            db1.Execute(QString("INSERT INTO NARB_QUEL_COMPANY_BRANCH_LINK (CompanyID, INTERID, CMPNYNAM, BranchID) "
                                "VALUES (999999, '---', 'Branch Not Linked To Great Plains', %1)")
                            .arg(QuotedStr(PrimaryID())));
        return true;
    }

    void AfterSave(bool) override { reconcile(); }

    bool DeleteRecord() override {
        // Taken before the record is deleted, because the statement on the link table needs it
        // afterwards.
        const QString branch = QuotedStr(PrimaryID());
        // The branch, its link and the reconciled security are committed together; an error in any
        // of the steps keeps the commit from being reached.
        Transaction transaction;
        TBaseMaintenanceForm::DeleteRecord();
        if (isLinked()) db1.Execute(QString("DELETE FROM NARB_QUEL_COMPANY_BRANCH_LINK WHERE BranchID = ") + branch);
        reconcile();
        transaction.commit();
        return true;
    }

    void reconcile() {
        db1.Execute("EXECUTE SECURITY_RECONCILE");
        // Set only if the procedure ran without an error, since an exception leaves before this
        // line.
        reconciled_ = true;
    }

    // The base class is asked first, so the reminder comes only when it agrees to close. The
    // exchange clears the flag: three branches saved in one visit give one reminder, and a visit
    // without changes gives none.
    bool FormCloseQuery() override {
        if (!TBaseMaintenanceForm::FormCloseQuery()) return false;
        if (std::exchange(reconciled_, false))
            inform(
                "Since changes have been made to your branch definitions, please\r\ncheck your security definitions before leaving Calvane "
                "Administration.\r\n\r\nUse the \"Manage Security\" option on the main Calvane Administration\r\nscreen to check these "
                "settings.");
        return true;
    }
};

} // namespace

void RegisterBranches() {
    RegisterOpener("AD02", [](const Opening& opening) {
        // The window is a temporary that lives until ShowModal returns. The record asked for
        // becomes the row to select, and an empty one leaves the selection alone.
        if (g_wq.NewWindow() > 0) TfrmBranches(opening.record).ShowModal();
    });
}
