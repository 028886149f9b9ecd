/*
 * Corrects payroll checks that are already in the history: voids or reissues one, changes its void
 * date, or moves all checks of an employee to another. Each dialog checks its input in bSaveClick,
 * hands one stored procedure call to correct, and then lets the base class finish. The work on the
 * tables is done by those procedures; the forms only collect and check their arguments. The four
 * functions at the end are the way in, and each returns when its dialog is closed.
 */
#include "payroll/checks/corrections.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "people/employee_form.h"
#include "screens/forms/dialog_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QLabel>

namespace {

// Takes the procedure with its arguments already written as SQL. The change is told after the
// commit, so a statement that throws reports nothing and those who read PRHist again find the new
// state.
void correct(const QString& procedure) {
    const WaitCursor wait;
    Transaction transaction;
    db1.Execute("EXECUTE " + procedure);
    transaction.commit();
    recordChanges.Tell("PRHist");
}

// A history row without a CheckbookKey has no check that could be voided. The key goes into the
// statement without quotes, so it has to be a number.
bool isIssued(const QString& check) {
    return !db1.ExecuteCommand("SELECT CheckbookKey FROM PRHist WHERE PRHistoryKey = " + check).isEmpty();
}

// Voids a check; the reissue of one that was lost may cost the employee a fee.
class TfrmVoidCheck : public TBaseOKCancelForm {
public:
    // One form serves both tasks: `reissue` decides the title, which fields are visible and
    // whether a fee can be taken.
    TfrmVoidCheck(const PaidCheck& check, bool reissue) : TBaseOKCancelForm("EM28"), check_(check), reissue_(reissue) {
        lblCheck.setProperty("heading", true);
    }

private:
    // Has to stay above lblCheck, whose initializer reads the description from it; members are set
    // up in the order of their declaration.
    const PaidCheck check_;
    const bool reissue_;
    QLabel& lblCheck = widget("lblCheck", new QLabel(check_.description));
    TQORxDate& pddtEffectiveDate = field<TQORxDate>("pddtEffectiveDate", "Effective Date").required().left();
    TQORxMemo& memComment = field<TQORxMemo>("memComment", "Comment").length(100).lines(3).wide();
    TQORCheckbox& chkVoidLineItems = field<TQORCheckbox>("chkVoidLineItems", "Void Invoice Line Items").left();
    TQORNumEdit& pdneReissueFee = field<TQORNumEdit>("pdneReissueFee", "Reissue Fee").money().left().onLeave([this] { feeLeft(); });
    TQORCombo& pdcbReissueFeeBranch = field<TQORCombo>("pdcbReissueFeeBranch", "Reissue Fee Branch").wide();
    TQORxEdit& pdedReissueDeductionCode = field<TQORxEdit>("pdedReissueDeductionCode", "Reissue Deduction Config Key").readOnly().left();
    // Set by offerFee, so it stays false when a check is voided. It decides the first focus, the
    // check of the fee and the last two arguments of the procedure.
    bool takesFee_ = false;

    void FormShow() override {
        setWindowTitle(reissue_ ? "Reissue Payroll Check" : "Void Payroll Check");
        pddtEffectiveDate.SetDate(QDate::currentDate());
        chkVoidLineItems.setVisible(!reissue_);
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdneReissueFee, &pdcbReissueFeeBranch, &pdedReissueDeductionCode})
            field->setVisible(reissue_);
        // Where the office restricts the void date, the field is locked and today's date, set
        // above, is the one that is saved.
        const bool isDateFixed = db1.Config(Key::GLRestrictVoidDate);
        pddtEffectiveDate.SetEn(!isDateFixed);
        // Has to come before the focus is chosen, which depends on takesFee_.
        if (reissue_) offerFee();
        if (takesFee_)
            pdneReissueFee.FocusEdit();
        else if (isDateFixed)
            memComment.FocusEdit();
        else
            pddtEffectiveDate.FocusEdit();
    }

    // A fee can be taken only when the configuration names a deduction code that exists in
    // PR_DEDUCTION. Otherwise the fee and its branch are locked, and the branch is not required,
    // so the check can still be reissued without a fee.
    void offerFee() {
        const QString code = db1.Config(Key::ReissueCheckDeductionCode);
        pdedReissueDeductionCode.Load(code);
        takesFee_ = !code.isEmpty() && db1.DoesTableRowExist("PR_DEDUCTION", "DeductionKey = " + QuotedStr(code));
        pdcbReissueFeeBranch.setMinimumWidth(460); // its earnings stand behind its name
        pdcbReissueFeeBranch.setToolTip("Value in brackets is the earnings for the branch on this check");
        // Gives lines such as "01 - North   [$250.00]". feeIsTooHigh reads the amount back out of
        // the brackets, so both have to change together.
        pdcbReissueFeeBranch.SetItems(
            db1.Query("SELECT RTRIM(NET.Branch) + ' - ' + BRANCH.Branch_Name + '   [$' + CONVERT(varchar, NET.Amount) "
                      "+ ']' FROM PRHistNet NET, CFG_BranchProfile BRANCH WHERE BRANCH.Branch_ID = NET.Branch AND "
                      "NET.PRHistoryKey = " +
                      check_.key)
                .texts());
        pdcbReissueFeeBranch.SelectDefault();
        pdneReissueFee.SetEn(takesFee_);
        pdcbReissueFeeBranch.SetEn(takesFee_);
        pdcbReissueFeeBranch.SetRequired(takesFee_);
        // An empty code means that the office takes no fees, which is no error. Only a code that
        // does not exist is reported.
        if (takesFee_ || code.isEmpty()) return;
        showError("Your system is not properly configured to allow Reissue fees.\r\r"
                  "The \"" +
                  QString(Key::ReissueCheckDeductionCode.key) + "\"\rsystem configuration key is set to '" + code +
                  "'\r\rbut this is not a valid payroll deduction code.\r\r"
                  "If you do not want to use reissue fees, please have your system administrator \r"
                  "clear out this configuration key.\r\r"
                  "To collect reissue fees, please have your system administrator create\r"
                  "an \"AMOUNT, Manual, Voluntary\" payroll deduction code and\r"
                  "assign this code to the \"ReissueCheckDeductionCode\" configuration key.\r\r");
    }

    // Runs when the user leaves the fee. A negative one is set back to 0, which means no fee, and
    // the focus returns to the field.
    void feeLeft() {
        if (pdneReissueFee.GetValue() >= 0) return;
        inform("Reissue fees cannot be negative.\r\rTo skip the reissue fee for this check, please enter a 0 value.\r"
               "Otherwise, please enter the amount of the fee to subtract from the net check.");
        pdneReissueFee.SetValue(0);
        pdneReissueFee.FocusEdit();
    }

    // The fee comes out of what the chosen branch paid on this check. From "01 - North
    // [$250.00]" the part between the brackets is read: a fee of 250 still passes, and one of 300
    // is refused with a message.
    bool feeIsTooHigh() {
        const QString branch = pdcbReissueFeeBranch.GetEditText();
        const Currency earnings = QORStrToCurr(branch.section('[', 1).section(']', 0, 0)), fee = QORStrToCurr(pdneReissueFee.GetEditText());
        if (!takesFee_ || fee <= earnings) return false;
        inform(QString("The earnings on this check for branch %1 are only $%2\rso a reissue fee of $%3 cannot be "
                       "applied.")
                   .arg(branch.section('[', 0, 0).trimmed(), QORFormatCurr(earnings), QORFormatCurr(fee)));
        pdneReissueFee.FocusEdit();
        return true;
    }

    // Each check that fails returns before the procedure runs and before the base class is called,
    // so the dialog stays open with its input. The question about a reconciled check comes after
    // the test that there is a check at all.
    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const QString action = reissue_ ? "reissue" : "void";
        if (!isIssued(check_.key)) return inform("Unable to " + action + " this item.  A check has not been issued.");
        if (db1.DoesTableRowExist("GL_CHECKBOOK_REGISTER", "ReconcileStatus = 'R' AND PRHistoryKey = " + check_.key) &&
            !confirm("This check has already been reconciled.\r\rDo you want to " + action + " it anyway?"))
            return;
        if (feeIsTooHigh()) return;
        // The procedure takes its arguments by position, so their order must not change. Without a
        // fee the list ends in NULL, 0, NULL: the fee is 0 and has no branch.
        correct("GL_CHECK_VOID " + QStringList{check_.key, pddtEffectiveDate.GetSQLText(), QuotedStr(memComment.GetEditText()),
                                               SQLBit(reissue_), SQLBit(chkVoidLineItems.GetChecked()), "NULL",
                                               takesFee_ ? pdneReissueFee.GetSQLText() : "0",
                                               takesFee_ ? pdcbReissueFeeBranch.GetSQLText() : "NULL"}
                                       .join(", "));
        TBaseOKCancelForm::bSaveClick();
    }
};

// Changes only the date of a void that has been made, and shows the present one beside the new.
class TfrmChangeVoidCheckDate : public TBaseOKCancelForm {
public:
    explicit TfrmChangeVoidCheckDate(const PaidCheck& check) : TBaseOKCancelForm("EM28"), check_(check) {
        lblCheck.setProperty("heading", true);
    }

private:
    const PaidCheck check_;
    QLabel& lblCheck = widget("lblCheck", new QLabel(check_.description));
    QLabel& Label1 = widget("Label1", new QLabel);
    TQORxDate& EffectiveDateEdit = field<TQORxDate>("EffectiveDateEdit", "New Void Date").required().left();

    void FormShow() override {
        // A check can have several rows in the register, so the latest void date is shown. Style
        // 101 writes it as mm/dd/yyyy, which fills the ten characters.
        Label1.setText("Current Void Date:  " +
                       db1.ExecuteCommand("SELECT CONVERT(varchar(10), MAX(VoidDate), 101) FROM GL_CHECKBOOK_REGISTER "
                                          "WHERE PRHistoryKey = " +
                                          check_.key));
        // Set even when the field is locked below; today is then the only date that can be saved.
        EffectiveDateEdit.SetDate(QDate::currentDate());
        // Here the office has to say that the date is free.
        EffectiveDateEdit.SetEn(!db1.Config(Key::YesNo{Key::GLRestrictVoidDate.key, AtUse, true}));
        EffectiveDateEdit.FocusEdit();
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        if (!isIssued(check_.key)) return inform("Unable to change the void date of this item.  A check has not been issued.");
        correct("GL_CHECK_VOID_ADJUST " + check_.key + ", " + EffectiveDateEdit.GetSQLText());
        TBaseOKCancelForm::bSaveClick();
    }
};

// Moves the whole check history from the employee it was opened for to one that the user picks.
// Since this cannot be taken back, the form warns first and asks again before saving.
class TfrmMoveCheckHistory : public TBaseOKCancelForm {
public:
    explicit TfrmMoveCheckHistory(const EmployeeRef& employee) : TBaseOKCancelForm("EX22"), from_(employee) {
        warning.setProperty("warning", true);
        warning.setWordWrap(true);
    }

private:
    const EmployeeRef from_;
    QLabel& warning = widget("warning", new QLabel("WARNING:  Once check history is moved, it cannot be undone unless you restore "
                                                   "from a previous backup. Please make sure that moving check history is what you "
                                                   "want to do. "));
    TQORxEditKey& pdeTransferFromID = employeeField("pdeTransferFromID", "Transfer From");
    TQORxEditKey& pdeTransferToID = employeeField("pdeTransferToID", "Transfer To");

    // Used by the initializers of both fields, so that they look alike and each jumps to the
    // employee it holds at that moment. The lambda refers to the field itself and not to a local
    // copy, so it stays valid after this call.
    TQORxEditKey& employeeField(const char* name, const char* caption) {
        TQORxEditKey& key = field<TQORxEditKey>(name, caption).keyOf("EMPLOYEEMASTER-NAME").wide();
        key.SetJump([&key] { OpenScreen({.screen = "EM01", .record = key.GetEditText()}); });
        return key;
    }

    void FormShow() override {
        pdeTransferFromID.Load(from_.id);
        // The source is fixed by the caller; bSaveClick takes it from from_ and not from this
        // field.
        pdeTransferFromID.SetIsReadOnly(true);
        pdeTransferToID.SetPickedOnly();
        pdeTransferToID.SetLookup([this] {
            // A lookup that is closed without a choice leaves the field as it was.
            if (const auto employee = PickRecord({.screen = "EM02"})) pdeTransferToID.SetEditText(employee->id);
        });
        pdeTransferToID.FocusEdit();
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        const QString to = pdeTransferToID.GetEditText();
        // The field is not marked as required, so an empty one is refused here.
        if (to.isEmpty()) return pdeTransferToID.Reject("Please enter the Employee to which the check history should be transferred.");
        // The full names are shown in place of the keys, so that the user can recognize a wrong
        // pick.
        if (!confirm("Transfer all check history from\r" + from_.fullName() + "\r to \r" + EmployeeRef::Read(to).fullName() +
                     "?\r\rThis operation cannot be reversed. "))
            return;
        correct("PR_MOVE_CHECK_HISTORY " + QuotedStr(from_.id) + ", " + QuotedStr(to));
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

// The form is a temporary object, which lives until ShowModal returns. It keeps its own copy of
// the check.
void VoidCheck(const PaidCheck& check) { TfrmVoidCheck(check, false).ShowModal(); }
void ReissueCheck(const PaidCheck& check) { TfrmVoidCheck(check, true).ShowModal(); }
void ChangeVoidDate(const PaidCheck& check) { TfrmChangeVoidCheckDate(check).ShowModal(); }
void MoveCheckHistory(const EmployeeRef& employee) { TfrmMoveCheckHistory(employee).ShowModal(); }
