/*
 * Asks what must be settled before temporary work is converted, then opens the career order with
 * the answers. Requests arrive in convert(), which picks one of three ways: the dialog for one
 * assignment, the dialog for the whole order, or a list in which assignments are marked and sent
 * through the assignment dialog one after another. The answers travel in a WorkToConvert; nothing
 * is ended at that point, because the ending is carried out when the career order is saved.
 * AskToEndTemporaryOrder() is the later step that may close the temp order itself.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/career/conversion.h"
#include "orders/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>

// What has to be known before temporary work becomes a career order.

namespace {

// Whether temporary work ends, and then why.
class EndingChoice : public FormPart {
public:
    // The comma expression opens the group before the first button is made, so the question frames
    // the fields that follow. Members are initialised in the order of their declaration, which
    // makes that order the order in which the fields are created.
    EndingChoice(FormFields& form, const char* question, const char* reasons) // the code table
        : FormPart(form), yes_((form.group(question), form.field<TQORRadioButton>("rbYes", "&Yes").left().onChange([this] { chosen(); }))),
          no_(form.field<TQORRadioButton>("rbNo", "&No").beside().onChange([this] { chosen(); })),
          reason_(form.field<TQORCombo>("pdcbEndReason", "End Reason").codes(reasons).required().wide()),
          comment_(form.field<TQORxMemo>("pdmemoEndComment", "End Comment").length(254).lines(3).wide()) {
        // No event is needed: the reason is created as required, which already fits Yes.
        yes_.SetStateWithNoEvent(true);
    }

    // With No, a reason or comment entered earlier is dropped and the default Ending, with wanted
    // false, is returned.
    WorkToConvert::Ending Chosen() const {
        if (!yes_.GetChecked()) return {};
        return {true, reason_.GetCDCode(), comment_.GetEditText()};
    }

private:
    // Runs for both buttons. Under No the reason must stop being required, or MissingRequired()
    // would hold up OK over a field that is switched off.
    void chosen() {
        const bool ends = yes_.GetChecked();
        reason_.SetRequired(ends);
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&reason_, &comment_}) field->SetEn(ends);
    }

    TQORRadioButton &yes_, &no_;
    TQORCombo& reason_;
    TQORxMemo& comment_;
};

class TfrmConvertTempOrderToCareerOrder : public TBaseOKCancelForm {
public:
    explicit TfrmConvertTempOrderToCareerOrder(const char* question, const QString& title = {})
        : TBaseOKCancelForm("OM15"), ending(*this, question, "IO_OrderClose"), title_(title) {}

    // Public because the callers read the answer from it after ShowModal() has returned; the
    // dialog object must still exist then.
    EndingChoice ending;

private:
    const QString title_;

    void FormShow() override {
        // An empty title leaves the form's own caption in place.
        if (!title_.isEmpty()) setWindowTitle(title_);
    }
    void bSaveClick() override {
        if (!MissingRequired()) TBaseOKCancelForm::bSaveClick();
    }
};

class TfrmConvertAssignmentToCareerOrder : public TBaseOKCancelForm {
public:
    TfrmConvertAssignmentToCareerOrder(const QString& order, const QString& assignment)
        : TBaseOKCancelForm("CT06"), work_{.order = order, .assignment = assignment} {}

    // Starts from the IDs given to the constructor and adds what the fields hold now, so it is
    // meant to be called after the dialog was accepted.
    WorkToConvert Work() const {
        WorkToConvert work = work_;
        work.ending = ending.Chosen();
        work.salary = Currency::from(SalaryAccepted.GetValue());
        work.fee = Currency::from(ActualFee.GetValue());
        return work;
    }

private:
    const WorkToConvert work_;
    TQORxEditKey& pdeEmployeeID =
        field<TQORxEditKey>("pdeEmployeeID", "Employee ID").keyOf("EMPLOYEEMASTER-NAME").readOnly().wide().jump([this] {
            OpenScreen({.screen = "EM01", .record = pdeEmployeeID.GetEditText()});
        });
    TQORNumEdit& SalaryAccepted = field<TQORNumEdit>("pdnumSalaryAccepted", "Salary Accepted").required().money();
    TQORNumEdit& ActualFee = field<TQORNumEdit>("pdnumActualFee", "Actual Fee").required().money();
    // Declared after the employee and money fields so that its group is created after them.
    EndingChoice ending{*this, "Would you like to close the assignment once the career order is saved ?", "io_TerminationCode"};

    void FormCreate() override {
        pdeEmployeeID.Load(
            db1.ExecuteCommand("SELECT EMPLOYEE_ID FROM OrderAssignment WHERE ASSIGNMENT_ID = " + QuotedStr(work_.assignment)));
    }
    void bSaveClick() override {
        if (!MissingRequired()) TBaseOKCancelForm::bSaveClick();
    }
};

void convertOrder(const QString& order) {
    // A negative result means no window may be opened, so the user isn't asked questions whose
    // answers could not be used.
    if (g_wq.NewWindow() < 0) return;
    TfrmConvertTempOrderToCareerOrder dialog("Would you like to close the temp order once the career order is saved ?");
    if (dialog.ShowModal() == QDialog::Accepted) ConvertToCareerOrder({.order = order, .ending = dialog.ending.Chosen()});
}

// Returns nullptr when no window is available or the dialog is cancelled; callers have to check
// for it.
TBForm* convertAssignment(const QString& order, const QString& assignment) {
    if (g_wq.NewWindow() < 0) return nullptr;
    TfrmConvertAssignmentToCareerOrder dialog(order, assignment);
    return dialog.ShowModal() == QDialog::Accepted ? ConvertToCareerOrder(dialog.Work()) : nullptr;
}

// Who works on the order now: each marked one gets a career order of his own.
class TfrmConvertOrderWithActiveAssignments : public TBaseViewGridForm {
public:
    explicit TfrmConvertOrderWithActiveAssignments(const QString& order) : TBaseViewGridForm("OM14"), order_(order) {}
    QString Key() const override { return order_; }

private:
    const QString order_;

    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure("GRID_vwOrderConvertActiveAssignments");
        viewGridSQL().SetQORSQLParameters(QuotedStr(order_));
        // The added "Save" entry runs the selection, and the grid's own "Select" entry is hidden
        // so that the action isn't offered twice.
        menu().insertAfter("Close", "Save", [this] { mnuSelectClick(); });
        menu().MenuItemByCaption("Select")->setVisible(false);
        ShowChangesOf("OrderAssignment");
    }
    void FormShow() override {
        setWindowTitle("Convert Temp Order with Active Assignments to Career Order");
        mnuRefreshClick();
        viewGridSQL().setFocus();
    }
    void mnuRefreshClick() override {
        const WaitCursor wait;
        viewGridSQL().RefreshSQL();
        ShowCount("active assignment on file", "active assignments on file");
    }
    void mnuSelectClick() override {
        const QStringList marked = viewGridSQL().CheckedValues("Assignment ID", "Select");
        if (marked.isEmpty()) return inform("Please select at least one assignment to convert");
        TBForm* last = nullptr;
        // Cancelling one dialog skips just that assignment. With three marked and the second
        // cancelled, two career orders open and last points to the third.
        for (const QString& assignment : marked)
            if (TBForm* opened = convertAssignment(order_, assignment)) last = opened;
        // The list closes first, so that the new order brought forward afterwards ends up in
        // front.
        close();
        if (last) last->BringForward(); // it waits to be completed
    }
};

QString orderOf(const QString& assignment) {
    return db1.ExecuteCommand("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = " + QuotedStr(assignment));
}

bool hasActiveAssignments(const QString& order) {
    // An assignment counts as active until it has an actual end date, whatever that date is;
    // endWork() sets it to today.
    return db1.DoesTableRowExist("OrderAssignment", "Order_ID = " + QuotedStr(order) + " AND End_Actual_Date IS NULL");
}

// From the order's own screen the order itself is converted, elsewhere the people who work on it.
void convert(const Opening& work) {
    // In context "OA" the owner is an assignment ID and its order is looked up; otherwise the
    // owner is already the order ID. An order with two active assignments leads to the list,
    // unless the detail is "ORDER"; one with none is converted as a whole.
    if (work.context == "OA")
        convertAssignment(orderOf(work.owner), work.owner);
    else if (work.detail == "ORDER" || !hasActiveAssignments(work.owner))
        convertOrder(work.owner);
    else
        ShowScreen<TfrmConvertOrderWithActiveAssignments>(work.owner, work.owner);
}

} // namespace

void AskToEndTemporaryOrder(const QString& order) {
    // Stays silent while somebody still works on the order. If two assignments are converted and
    // ended in turn, the first finds the other one active and the question appears after the
    // second.
    if (hasActiveAssignments(order) || g_wq.NewWindow() < 0) return;
    TfrmConvertTempOrderToCareerOrder dialog("Active assignments are converted.  Would you like to close temp order ?",
                                             "Close Temp Order ?");
    if (dialog.ShowModal() != QDialog::Accepted || !dialog.ending.Chosen().wanted) return;
    EndTemporaryOrder(order, dialog.ending.Chosen(), "Temp Order closed since all active assignment were converted to Career Orders.");
}

void RegisterConversions() { RegisterOpener("CONVERT", convert); }
