/*
 * Edits one pending deduction in a modal dialog and writes it, while its batch still allows that,
 * through a stored procedure. The dialog opens on a given row or on an employee alone; choosing a
 * deduction then either loads the one already pending or proposes the usual method and amount.
 * Which of the two applies is held in the row key, and that key decides on saving between change
 * and insertion. ChangeDeduction also serves callers outside the dialog for deleting.
 */
#include "timeslips/entry/pending_deduction.h"

#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"
#include "screens/session/settings.h"
#include "timeslips/batch.h"

#include <QScopedValueRollback>

namespace {

// Something that the next pay run takes from one employee, entered with his time slip.
class TfrmPendingDeductions : public TBaseOKCancelForm {
public:
    explicit TfrmPendingDeductions(const PendingDeduction& about) : TBaseOKCancelForm("EM14"), about_(about) { setTable("AIM_Deduction"); }

private:
    TQORxEdit& pdeEmployeeID = field<TQORxEdit>("pdeEmployeeID", "Employee ID", "EmployeeKey").required().readOnly().left().jump([this] {
        OpenScreen({.screen = "EM01", .record = about_.employee});
    });
    // Leaving the field locks it once a stored row is loaded: saving such a row sends only its
    // key, amount and comment, so another code chosen here would be lost.
    TQORCombo& pdcmbDeduction = field<TQORCombo>("pdcmbDeduction", "Deduction", "DeductionKey")
                                    .codes("DYNCLONE_UPR40900_UPR_SETP_Deduction")
                                    .required()
                                    .left()
                                    .onChange([this] { chosen(); })
                                    .onLeave([this] { pdcmbDeduction.SetEn(row_.isEmpty()); });
    TQORNumEdit& pdnumAmount = field<TQORNumEdit>("pdnumAmount", "Amount", "Amount").money().length(10).required().left();
    TQORxEdit& pdeComment = field<TQORxEdit>("pdeComment", "Comment", "Comment50").left();

    const PendingDeduction about_;
    // company_ selects the setup that usual values come from, and method_ the meaning of the
    // amount, which is saved with a new row.
    QString row_, company_, method_; // the row that is edited; none for a new one
    // Set while fields are filled from a row, so that filling the combo doesn't run chosen() as if
    // the user had picked something.
    bool isLoading_ = false;

    void FormCreate() override {
        setMinimumWidth(520);
        FCaptionHeader = "Pending Deduction - " + EmployeeNameFromID(about_.employee);
        setWindowTitle(FCaptionHeader);
        // Used unless the setting below replaces it by the company linked to the batch's branch.
        // If no link is found it becomes empty, and chosen() then proposes no usual values.
        company_ = "999999";
        if (Settings.usingQUELS) {
            const QString branch =
                db1.ExecuteCommand(QString("SELECT ProfitCenterKey FROM AIM_Batch WHERE BatchKey = %1").arg(about_.batch));
            company_ = db1.ExecuteCommand("SELECT CompanyID FROM NARB_QUEL_COMPANY_BRANCH_LINK WHERE BRANCHID = " + QuotedStr(branch));
            pdcmbDeduction.SetKeyType(branch);
        }
        // A row that can't be found any more is treated like a new deduction of the same employee.
        if (about_.row.isEmpty() || !load("RowKey = " + about_.row)) {
            pdeEmployeeID.Load(about_.employee);
            // Amount and comment stay closed until a deduction is chosen, because the method
            // behind it decides whether the amount is money or a percentage.
            enableValues(false);
        } else {
            pdcmbDeduction.SetEn(false);
            pdnumAmount.FocusEdit();
        }
        // Switched on last, after the fields have been filled.
        FCheckForChanges = true;
    }

    void enableValues(bool enabled) {
        pdnumAmount.SetEn(enabled);
        pdeComment.SetEn(enabled);
    }

    bool load(const QString& where) {
        // The rollback resets the flag on both ways out, also when no row is found.
        const QScopedValueRollback loading(isLoading_, true);
        const ResultSet row = db1.Query("SELECT RowKey, DeductionMethod FROM AIM_Deduction WHERE " + where);
        if (row.isEmpty()) return false;
        row_ = row.value(0, 0);
        showMethod(row.value(0, 1));
        GetFields(SelectStatement("AIM_Deduction", "RowKey = " + row_));
        enableValues(true);
        return true;
    }

    void showMethod(const QString& method) {
        method_ = method;
        // Methods "1" and "2" are percentages; all others, also an empty one, are shown as money.
        const bool isPercent = method == "1" || method == "2";
        pdnumAmount.SetLabel(isPercent ? "Percent" : "Amount");
        pdnumAmount.SetEntry(isPercent ? ntFloat : ntCurrency, 2);
    }

    // One that is pending already is edited instead of taken twice. The keyboard stays: more letters of its name may come.
    void chosen() {
        const QString code = pdcmbDeduction.GetCDCode();
        if (isLoading_ || code.isEmpty()) return;
        // Forgets the row that an earlier choice had loaded, and its comment with it, which would
        // otherwise be saved with the new deduction. A comment typed for a new one survives a
        // change of the code.
        if (!std::exchange(row_, {}).isEmpty()) pdeComment.Clear();
        // Finds a row of this employee and code in this batch, or one that is waiting in whatever
        // batch. If there is one, load() has filled everything and no usual values are wanted.
        if (load(QString("EmployeeKey = %1 AND DeductionKey = %2 AND (BatchKey = %3 OR IsWaiting = 1)")
                     .arg(QuotedStr(about_.employee), QuotedStr(code))
                     .arg(about_.batch)) ||
            company_.isEmpty())
            return;
        const ResultSet usual =
            db1.Query("SELECT DEDNMTHD, DEDCAMNT_1, DEDNPRCT_1 FROM DYNCLONE_UPR40900_UPR_SETP_Deduction WHERE DEDUCTON "
                      "= " +
                      QuotedStr(code) + " AND CompanyID = " + QuotedStr(company_));
        showMethod(usual.value(0, 0));
        // Column 2 of the query is the percentage and column 1 the amount, so the method must be
        // shown before one of them is taken.
        pdnumAmount.SetEditText(usual.value(0, method_ == "1" || method_ == "2" ? 2 : 1));
        enableValues(true);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        // Without changes nothing is written, and the dialog just closes as accepted.
        if (AnyChangesInsertModeOnly()) {
            if (MissingRequired()) return;
            const QString amount = pdnumAmount.GetSQLText(), comment = pdeComment.GetSQLText();
            // The procedure takes its parameters by position. ChangeDeduction puts row and batch
            // in front, so a new deduction in batch 57 begins with "NULL, 57, " followed by
            // amount, comment, employee, code, method and week ending. A stored row ends after the
            // comment.
            QStringList values{amount, comment};
            if (row_.isEmpty())
                values += {QuotedStr(about_.employee), QuotedStr(pdcmbDeduction.GetCDCode()), QuotedStr(method_),
                           NULLorQuotedStr(about_.weekEnding)};
            // On a refusal the dialog stays open with what was typed.
            if (!ChangeDeduction(about_.batch, row_, values)) return;
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

bool EditPendingDeduction(const PendingDeduction& deduction) {
    return g_wq.NewWindow() >= 0 && TfrmPendingDeductions(deduction).ShowModal() == QDialog::Accepted;
}

bool ChangeDeduction(int batch, const QString& row, const QStringList& values) {
    {
        Transaction transaction;
        // The batch is reopened inside the transaction and its status judged from that result, not
        // from what the caller saw earlier. The inner block ends before the message below, so no
        // transaction is held while the user reads it.
        if (MayDo(ReopenBatch(batch), {}).changePayrollStatus) {
            db1.Execute("EXECUTE QORAIM_DEDUCTION_WRITE " +
                        (QStringList{row.isEmpty() ? "NULL" : row, QString::number(batch)} + values).join(", "));
            // The flag is false for a new row, where running the statement twice would insert
            // twice; with a row key it would meet the same row again.
            transaction.commit(!row.isEmpty());
            return true;
        }
    }
    showError("Deductions cannot be changed in this batch because it is currently being processed in Dynamics.");
    return false;
}
