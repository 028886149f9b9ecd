/*
 * Shows one modal dialog that either creates a batch of time slips or edits an existing one. The
 * key passed in decides which: 0 fills the fields with proposals, another key loads the stored row
 * together with the statuses the database allows next. Choosing a type runs a check first, so that
 * a career batch is refused until its pay code is usable. Saving runs the status changes and one
 * stored procedure inside a transaction, then keeps the key the procedure returns for the caller.
 */
#include "timeslips/batches/batch_properties.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "core/dates.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "screens/forms/dialog_form.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "timeslips/batch.h"

namespace {

// Why no batch of placement fees can be made yet: their pay code isn't set up. Empty: it is.
QString careerCodeProblem() {
    const QString code = db1.Config(Key::CareerCode).trimmed(), key = Key::CareerCode.key;
    const int occurrences = QORStrToInt(db1.ExecuteCommand("SELECT Occurrences from CodePayBill where Code = " + QuotedStr(code)));
    // Both tests must pass: a code is named, and its definition has occurrences other than 0. A
    // missing code gives the first message below, and a code whose Occurrences is 0 gives the
    // second, which names it.
    if (!code.isEmpty() && occurrences != 0) return {};
    const QString head = "The default Career Order Paycode has not been set up correctly \r\nin Calvane Administration.\r\n\r\n";
    if (code.isEmpty())
        return head + "No Career billing code has been selected\r\n\r\n" +
               "A career order batch cannot be created until this code has been \r\nset up correctly.  The "
               "configuration key is '" +
               key +
               "'.\r\n\r\nHave the System Administrator use the System Configuration option on \r\nthe Calvane "
               "Administration menu to set this code.  Then make sure to\r\nhave the System Administrator use the IO "
               "Table Editor option on the \r\nCalvane Administration Fields menu to set the correct value for the "
               "code.  Select the \r\nPay/Bill Definitions table and set the  entry to have 1 occurrence.";
    return head + "The selected Career billing code: " + code +
           "\r\nwill not be visible when entering career billing timecards since\r\nit is set to have 0 occurrences "
           "in "
           "a timecard.\r\n\r\nA Career order batch cannot be created until this code has been \r\nset up to have at "
           "least 1 occurrence.\r\n\r\nHave the System Administrator use the IO Table Editor option on the "
           "\r\nCalvane "
           "Administration Fields menu to set the correct value for this code.  Select the \r\nPay/Bill Definitions "
           "table and set the " +
           code + " entry to have 1 occurrence.";
}

// The form's mode rests on batch_ alone. What is saved comes partly from the fields and partly
// from type_, slips_ and weekEnding_, which propose() or load() must have settled before the user
// can save.
class TEditQUELBatchDlg : public TBaseOKCancelForm {
public:
    explicit TEditQUELBatchDlg(int batch) : batch_(batch) { setTable("AIM_Batch"); }
    int Batch() const { return batch_; }

private:
    // These are the types a user may choose for a new batch. A stored batch can carry another one,
    // which is why load() locks this field and keeps the type in type_.
    TQORCombo& pdcbBatchType = field<TQORCombo>("pdcbBatchType", "Batch Type", "BatchType")
                                   .items({"C - Career", "I - Imported", "T - Temp", "W - QX4"})
                                   .required()
                                   .left()
                                   .onChange([this] { typeChosen(); });
    TQORxDate& pddtInvoiceDate = field<TQORxDate>("pddtInvoiceDate", "Invoice Date", "InvoiceDate").required().left();
    TQORCombo& pdcbPayrollStatus = field<TQORCombo>("pdcbPayrollStatus", "Payroll Status").left();
    TQORCombo& pdcbBillingStatus = field<TQORCombo>("pdcbBillingStatus", "Billing Status").left();
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch", "ProfitCenterKey").codes("cfg_branchProfile").required().left();
    TQORxEdit& memComment = field<TQORxEdit>("memComment", "Description", "Comment").required().left().onEnterKey([this] { bSaveClick(); });

    int batch_; // 0: a new one
    // The last accepted type, and the one that is saved. It is kept apart from the combo because
    // the combo briefly shows a choice that typeChosen() may refuse.
    QString type_ = "T";
    // Stays 0 for a new batch. For a stored one it is the counted number of timecards, which locks
    // the branch and is sent back as TransactionCount.
    int slips_ = 0;
    // No field shows this date, so it is carried from propose() or load() to the save unchanged.
    QDate weekEnding_;

    void FormCreate() override {
        FCaptionHeader = batch_ ? QString("Edit Batch %1").arg(batch_) : "Create New Batch";
        setWindowTitle(FCaptionHeader);
        setMinimumWidth(560);
        pdcbBranch.setVisible(Settings.usingQUELS);
        batch_ ? load() : propose();
        // Switched on last, so that the values filled in by load() or propose() are in place
        // before changes are looked for.
        FCheckForChanges = true;
    }

    void propose() {
        pdcbBatchType.SelectCode(type_);
        pddtInvoiceDate.SetDate(LastDayOfPreviousTimecardWeek());
        weekEnding_ = LastDayOfPreviousTimecardWeek();
        memComment.SetEditText("Week ending " + DateText(weekEnding_));
        // A new batch has no key yet with which to ask for its allowed statuses, so both sides get
        // the single item with code 0, and it is locked.
        for (TQORCombo* status : {&pdcbPayrollStatus, &pdcbBillingStatus}) {
            status->SetItems({"0 - Editing"});
            status->SetItemIndex(0);
            status->SetIsReadOnly(true);
        }
    }

    void load() {
        const QString key = QString::number(batch_);
        GetFields(SelectStatement("AIM_Batch", "BatchKey = " + key));
        // One query brings all three facts, read below by position: column 0 is the week ending, 1
        // the number of timecards, 2 the type.
        const ResultSet facts = db1.Query("SELECT LastWeekEnding, (SELECT COUNT(*) FROM AIM_Timecard WHERE BatchKey = " + key +
                                          "), BatchType FROM AIM_Batch WHERE BatchKey = " + key);
        weekEnding_ = QORStrToDate(facts.value(0, 0));
        slips_ = facts.value(0, 1).toInt();
        type_ = facts.value(0, 2); // some are made elsewhere and not offered here
        // With a type that is not among the items the combo may have nothing to show, so the
        // required check is lifted. The save takes the type from type_, not from here.
        pdcbBatchType.SetRequired(false);
        pdcbBatchType.SetIsReadOnly(true);
        // A single timecard fixes the branch: with slips_ at 0 it can still be changed, with 1 it
        // cannot.
        pdcbBranch.SetIsReadOnly(slips_ > 0);

        const BatchRights rights = BatchRights::OfUser();
        const BatchActions may = MayDo(BatchStatus::Read(batch_), rights);
        // Two conditions meet here: the user must have the right to change statuses, and the
        // batch's present state must allow it for that side.
        offer(pdcbPayrollStatus, BatchSide::Payroll, rights.mayChangeStatus && may.changePayrollStatus);
        offer(pdcbBillingStatus, BatchSide::Billing, rights.mayChangeStatus && may.changeBillingStatus);
        pddtInvoiceDate.SetEn(may.changeBillingStatus);
        showPayrollSide();
    }

    // Fills one status field with the statuses the procedure returns for this batch and side ('P'
    // or 'B'), then selects the present one. A field that may not be changed is still filled, so
    // that its status can be read.
    void offer(TQORCombo& field, BatchSide side, bool mayChange) {
        field.SetItems(
            db1.Query(QString("EXECUTE QORAIM_BATCH_STATUS_ALLOWED %1, '%2'").arg(batch_).arg(side == BatchSide::Payroll ? 'P' : 'B'))
                .texts());
        const StatusText now = GetBatchStatus(batch_, side);
        // The code is tried first. If it is not in the list, the descriptions are compared without
        // regard to case, and the loop stops at the first match: when item 2 matches, index
        // becomes 2 and the test index < 0 ends the search. With no match at all index stays
        // negative.
        int index = field.IndexOfCode(now.code);
        for (int i = 0; index < 0 && i < field.Items().size(); ++i)
            if (SplitCode(field.Items()[i]).description.compare(now.description, Qt::CaseInsensitive) == 0) index = i;
        field.SetItemIndex(index);
        field.SetIsReadOnly(!mayChange);
    }

    bool isCareer() const { return type_ == "C"; }
    void showPayrollSide() { pdcbPayrollStatus.setVisible(!isCareer()); }

    // Only type C needs the check of its pay code. type_ changes only once the check has passed,
    // and the payroll status is then shown or hidden to match.
    void typeChosen() {
        const QString type = pdcbBatchType.GetCDCode();
        const QString problem = type == "C" ? careerCodeProblem() : QString();
        if (problem.isEmpty()) {
            type_ = type;
            return showPayrollSide();
        }
        // Puts the accepted type back before the message appears. Going from T to a refused C
        // leaves type_ at T, so a save afterwards still makes a T batch.
        pdcbBatchType.SetEditText(type_);
        showError(problem);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        // The transaction opens after the field checks and spans the status changes as well as the
        // procedure, so that an error between them does not leave only one half stored.
        Transaction transaction;
        // A new batch has no row whose status could be changed, and a career batch has no payroll
        // side. In both cases the billing status reaches the database only through the procedure
        // below.
        if (batch_ && !isCareer()) {
            ChangeBatchStatus(batch_, pdcbPayrollStatus.GetCDCode(), BatchSide::Payroll);
            ChangeBatchStatus(batch_, pdcbBillingStatus.GetCDCode(), BatchSide::Billing);
        }
        TStoredProcedure maintain("QORAIM_BatchMaintain");
        // This parameter works both ways: it goes in as 0 for a new batch and is read back as the
        // key after the call.
        maintain["BatchKey"].SetAsInteger(batch_);
        maintain["InvoiceDate"].SetAsDateTime(pddtInvoiceDate.GetDate().startOfDay());
        maintain["Comment"].SetAsString(memComment.GetEditText());
        maintain["BatchType"].SetAsString(type_);
        maintain["PayrollStatus"].SetAsString(isCareer() ? QString() : pdcbPayrollStatus.GetCDCode());
        maintain["BillingStatus"].SetAsString(pdcbBillingStatus.GetCDCode());
        maintain["LastWeekEnding"].SetAsDateTime(weekEnding_.startOfDay());
        maintain["TransactionCount"].SetAsInteger(slips_);
        maintain["CreateUser"].SetAsString(User.ID);
        // The branch is sent under the same setting that makes its field visible in FormCreate().
        if (Settings.usingQUELS) maintain["ProfitCenterKey"].SetAsString(pdcbBranch.GetCDCode());
        maintain.Execute();
        transaction.commit(batch_ > 0);
        // Read only after the commit, whose argument needs the old value: 0 for a new batch gives
        // false. It must also come before the base class ends the dialog, because the caller then
        // asks Batch() for the key.
        batch_ = maintain["BatchKey"].GetAsInteger();
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

int EditBatchProperties(int batch) {
    TEditQUELBatchDlg dialog(batch);
    return dialog.ShowModal() == QDialog::Accepted ? dialog.Batch() : 0;
}
