/*
 * Lists the résumés sent out for one employee or one order, and lets the status of a row be
 * changed or the row be taken off the list. One form serves both sides: the context given at
 * opening picks the grid procedure, the title, the right that is asked for and the links of a
 * history entry. The actions read the selected row by its column captions and write to
 * ResumeStatus by its Internal ID. A status change goes through a small modal dialog and can add a
 * history entry in the same transaction.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/label.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/history/new_entry.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QMenu>

namespace {

using enum TQORContext;

class TfrmChangeResumeStatus : public TBaseOKCancelForm {
public:
    explicit TfrmChangeResumeStatus(const QString& now) : now_(now) { setWindowTitle("Change Resume Status"); }

    TQORLabel& lblCurrent = field<TQORLabel>("lblCurrent", "Current Status");
    TQORCombo& cbStatus = field<TQORCombo>("cbStatus", "New Status").codes("CodeResumeStatus");
    TQORCheckbox& cbHistory = field<TQORCheckbox>("cbHistory", "Add to History");

private:
    // Preselects the current status by its description, since that is what the caller passes.
    // Items are split at " - " and everything after the first one is compared, so "A - On - Hold"
    // is matched by "On - Hold". Without a match the selection isn't touched here.
    void FormShow() override {
        lblCurrent.SetEditText(now_);
        for (int i = 0; i < cbStatus.Items().size(); ++i)
            if (cbStatus.Items()[i].section(" - ", 1) == now_) cbStatus.SetItemIndex(i);
        cbHistory.SetChecked(true);
        cbStatus.FocusEdit();
    }

    const QString now_;
};

// How the résumés fare that were sent out: those of an employee, or those for an order.
class TfrmResumeStatus : public TBaseViewGridForm {
public:
    TfrmResumeStatus(TQORContext context, const QString& parent) : TBaseViewGridForm("UT01"), context_(context), parent_(parent) {}
    QString Key() const override { return KeyOf(context_, parent_); }
    // Static, so that the opener can work out the key before there is a form. The context letters
    // keep an employee and an order with the same ID apart.
    static QString KeyOf(TQORContext context, const QString& parent) { return QString("RESUMESTATUS") + ContextLetters(context) + parent; }

private:
    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure(context_ == Employee ? "GRID_EMPRESUMESTATUS" : "GRID_RESUMESTATUS");
        viewGridSQL().SetQORSQLParameters(QuotedStr(ContextLetters(context_)) + ", " + NULLorQuotedStr(parent_));
        SetRowActions([this](QMenu& menu) { offer(menu); });
        ShowChangesOf("ResumeStatus", "OrderMaster"); // which its rows name
    }

    void FormShow() override {
        setWindowTitle(QString("Resume Status - ") +
                       (context_ == Employee ? EmployeeName(parent_) : QString("%1, Order %2").arg(CustomerName(Order, parent_), parent_)));
        mnuRefreshClick();
    }

    void mnuRefreshClick() override {
        TBaseViewGridForm::mnuRefreshClick();
        ShowCount("resume sent", "resumes sent");
    }

    // Asks for a row and the right to change it, the same two conditions under which the menu
    // enables "Change Status"; changeStatus tests neither itself.
    void mnuSelectClick() override {
        if (viewGridSQL().GetRow() && mayChange()) changeStatus();
    }

    // Whoever may change the record that the résumés belong to.
    bool mayChange() const { return MayWriteIn(context_ == Employee ? "EM01" : "OM01"); }

    // Reads the selected row. The captions used below, such as "Internal ID" and "Order ID", must
    // be those the grid gives its columns.
    QString cell(const char* caption) const { return viewGridSQL().CellText(QLatin1String(caption)); }
    QString where() const { return QString(" WHERE InternalID = ") + cell("Internal ID"); }

    // Entries that can't be used are still added, only disabled; "Jump to Order" alone is left out
    // altogether, when the list already belongs to an order. The order entries depend on the Order
    // ID cell instead of on the row, so a row without an order offers just the employee's.
    void offer(QMenu& menu) {
        const bool isRow = viewGridSQL().GetRow(), isOrder = !cell("Order ID").isEmpty();
        const auto add = [&](const char* caption, bool enabled, std::function<void()> run) {
            menu.addAction(QLatin1String(caption), this, handler(std::move(run)))->setEnabled(enabled);
        };
        // Enabled only if the user can open the screen as well. The lambda keeps plain pointers,
        // so screen and detail have to be literals, which outlive the menu; the owner's ID is read
        // from the row when the entry is clicked.
        const auto addOpening = [&](const char* caption, bool enabled, const char* screen, const char* detail, TQORContext about) {
            add(caption, enabled && CanOpen(QLatin1String(screen)), [this, screen, detail, about] {
                OpenScreen({.screen = QLatin1String(screen),
                            .owner = cell(about == Employee ? "Employee ID" : "Order ID"),
                            .detail = QLatin1String(detail),
                            .context = ContextLetters(about)});
            });
        };
        add("Change Status", isRow && mayChange(), [this] { changeStatus(); });
        add("Remove from List", isRow && mayChange(), [this] { remove(); });
        menu.addSeparator();
        addOpening("Add Employee History", isRow, "HT02", "HISTORY", Employee);
        addOpening("View Employee History", isRow, "HT03", "", Employee);
        addOpening("Add Employee Calendar Item", isRow, "HT02", "TASK", Employee);
        menu.addSeparator();
        if (context_ == Employee) add("Jump to Order", isOrder, [this] { OpenMaster(Order, cell("Order ID")); });
        addOpening("Add Order History", isOrder, "HT02", "HISTORY", Order);
        addOpening("View Order History", isOrder, "HT03", "", Order);
        addOpening("Add Order Calendar Item", isOrder, "HT02", "TASK", Order);
    }

    void remove() {
        // Taken before the question is asked, so that the row deleted is the one that was selected
        // then.
        const QString row = where();
        if (!confirm("You are about to remove this resume from the status list.\r\rContinue?")) return;
        db1.Execute(QString("DELETE FROM ResumeStatus") + row);
    }

    void changeStatus() {
        // The row's condition and its links are collected before the dialog opens, so that the
        // update and the history entry belong to the same row.
        const QString row = where();
        NewEntry entry{.event = "GC", .method = "P", .mood = "A"};
        entry.links[Employee] = cell("Employee ID");
        entry.links[Order] = cell("Order ID");
        entry.links[Contact] = cell("Contact ID");
        // Only an order's list fills in the division and the customer, both looked up from the
        // order; in an employee's list these links stay unset.
        if (context_ == Order) {
            entry.links[Division] = RelatedKey(Order, parent_, Division);
            entry.links[Customer] = RelatedKey(Order, parent_, Customer);
        }
        TfrmChangeResumeStatus dialog(cell("Status"));
        // Nothing is written if the dialog is cancelled, no code is chosen or the description is
        // the one the row already has. In the last case there is no history entry either, even
        // with its box ticked.
        if (dialog.ShowModal() != QDialog::Accepted || dialog.cbStatus.GetCDCode().isEmpty() ||
            dialog.cbStatus.Description() == cell("Status"))
            return;
        // Holds the update and the history entry together: commit comes last, so if the insert
        // throws it isn't reached, and no status is changed without the entry that was asked for.
        Transaction transaction;
        db1.Execute(QString("UPDATE ResumeStatus SET Status = %1, ModifyDateTime = GETDATE()").arg(QuotedStr(dialog.cbStatus.GetCDCode())) +
                    row);
        if (dialog.cbHistory.GetChecked()) {
            entry.comment = QString("Resume status updated to ") + dialog.cbStatus.Description();
            entry.Insert();
        }
        transaction.commit();
    }

    const TQORContext context_;
    const QString parent_;
};

} // namespace

void RegisterResumeStatus() {
    RegisterOpener("RESUMESTATUS", [](const Opening& opening) {
        // Without an owner there is nothing to list. After that, a context other than "EM" is
        // taken to be an order.
        if (opening.owner.isEmpty()) return;
        const TQORContext context = opening.context == "EM" ? Employee : Order;
        ShowScreen<TfrmResumeStatus>(TfrmResumeStatus::KeyOf(context, opening.owner), context, opening.owner);
    });
}
