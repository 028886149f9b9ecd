/*
 * Shows the time slip batches in a grid and runs the commands on them, from the menu at the side,
 * the row menu and the keyboard. Marking a row takes that batch's lock and holds it until the mark
 * goes, the list is refilled or the screen closes. Printing and approving work on the marked
 * batches or, without marks, on the selected one under a lock of their own. The codes in the grid
 * decide what is offered; deleting and approving read the status again under the lock.
 * FillBatchList() ends such commands, drops the marks and sets the buttons anew.
 */
#include "controls/grid/sorted_list_view.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "database/outside_services.h"
#include "database/stored_procedure.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "timeslips/batch.h"
#include "timeslips/batches/batch_properties.h"
#include "timeslips/batches/batch_window.h"
#include "timeslips/batches/payroll_export.h"
#include "timeslips/batches/proof_reports.h"

#include <QAction>
#include <QKeyEvent>
#include <QMenu>
#include <QScopedValueRollback>

#include <optional>

namespace {

// The order counts: approve_, EnableDisable() and fillRowMenu() use the same positions 0 to 2.
constexpr struct {
    const char *atSide, *onRow;
    ApproveFor what;
} approvals[] = {{"Approve for Payroll", "Approve For Pa&yroll", ApproveFor::Payroll},
                 {"Approve for Invoicing", "Approve For &Invoicing", ApproveFor::Invoicing},
                 {"Approve for Payroll and Invoicing", "&Approve for Payroll And Invoicing", ApproveFor::Both}};

// TempBuddy has to stay last, because FormCreate() shows or hides the last entry of this menu by
// EnableTempBuddyMenu().
constexpr struct {
    const char *caption, *screen;
} imports[] = {{"Import Timecards - IIF/Intuit Interchange Formatted File", "IMPORTIIF"},
               {"Import Timecards - CSV/Comma Delimited File", "IMPORTCSV"},
               {"Import Timecards - Linqo Web Timecards", "LQ02"},
               {"Import Timecards - TempBuddy Payslips", "TC12"}};

// SetInvoicePermissions() pairs these with result columns by position, and their upper-cased text
// is passed to the invoicing screen as its detail. A new or moved entry has to fit both.
constexpr const char* invoicing[] = {"Print", "Reprint", "Recast"};

// All batches. Those that are marked are proofed and approved together; nobody else gets at them meanwhile.
class TBatchListDlg : public TBaseScrollForm {
public:
    TBatchListDlg() : TBaseScrollForm("TC02") {}

private:
    // Column numbers of the grid, also used for hiding and sorting. PayCode, BillCode and
    // WeekEnding are hidden, but the code reads them: the statuses are judged by the codes, not by
    // the texts beside them.
    enum Column { Description = 1, Type, Batch, Timecards, PayStatus, PayCode, BillStatus, BillCode, InvoiceDate, CreatedBy, WeekEnding };
    TQORSortedListView& lvBatches = widget("lvBatches", new TQORSortedListView);

    // An entry owns its batch's lock, so erasing the entry is what gives the batch back. The
    // pointer lets the vector move its entries without moving the lock itself.
    struct Marked {
        int batch;
        std::unique_ptr<BatchLock> lock;
    };
    std::vector<Marked> marked_; // in this order
    BatchRights rights_;
    // True while FillBatchList() reads the rows; FormCloseQuery() refuses to close the screen
    // during that time.
    bool isFilling_ = false;
    QAction *edit_ = nullptr, *delete_ = nullptr, *preview_ = nullptr, *print_ = nullptr, *export_ = nullptr;
    QAction* approve_[3] = {};

    void FormCreate() override {
        rights_ = BatchRights::OfUser(MaySave());
        lvBatches.setMinimumSize(880, 380);
        lvBatches.HideColumns({PayCode, BillCode, WeekEnding});
        lvBatches.SetMarks("Batch");
        lvBatches.SetRowMenu([this](QMenu& menu) { fillRowMenu(menu); });
        connect(&lvBatches, &TQORGridSQL::checked, this, [this](int row) { runHandler([&] { mark(row); }); });
        connect(&lvBatches, &TQORGridSQL::doubleClicked, this, handler([this] { EditBatch(); }));

        menu().addGap();
        menu().addItem("New Batch", [this] { NewBatch(); });
        edit_ = menu().addItem("Edit Batch", [this] { EditBatch(); });
        delete_ = menu().addItem("Delete Batch...", [this] { DeleteBatch(); });
        menu().addGap();
        preview_ = menu().addItem("Preview Proofing Report", [this] { PrintBatch(true); });
        preview_->setVisible(CLOptions.ProofingPreview);
        print_ = menu().addItem("Print Proofing Report", [this] { PrintBatch(false); });
        QAction* approve = menu().addItem("Approve Batch");
        for (int i = 0; i < 3; ++i)
            approve_[i] = menu().addSubItem(approve, approvals[i].atSide, [this, i] { ApproveBatches(approvals[i].what); });
        menu().addGap();
        QAction* import = menu().addItem("Import Timecards");
        // The lambda takes its own copy of the pointer, as the loop's binding is gone by the time
        // somebody clicks.
        for (const auto& [caption, screen] : imports) menu().addSubItem(import, caption, [this, screen = screen] { Import(screen); });
        import->menu()->actions().last()->setVisible(EnableTempBuddyMenu());
        QAction* dynamics = menu().addItem("Microsoft Dynamics GP", [] { OpenScreen({.screen = "DYNAMICS"}); });
        dynamics->setEnabled(CanOpen("DYNAMICS"));
        QAction* invoices = menu().addItem("Invoicing");
        for (const char* mode : invoicing)
            menu().addSubItem(invoices, mode, [mode] { OpenScreen({.screen = "BO01", .detail = QString(mode).toUpper()}); });
        // Asked each time the menu opens, so the entries follow the permissions of that moment and
        // the query isn't run before it is needed.
        connect(invoices->menu(), &QMenu::aboutToShow, this, handler([invoices] { SetInvoicePermissions(*invoices->menu()); }));
        export_ = menu().addItem("ADP Export", [this] {
            if (!MaySave()) return TellReader();
            ExportForPayrollService();
            FillBatchList();
        });
        if (IsDocked()) { // a row above the page has no room for what this office hasn't
            dynamics->setVisible(CanOpen("DYNAMICS"));
            export_->setVisible(rights_.usesPayrollService);
            print_->setVisible(!CLOptions.ProofingPreview); // which prints, too
        }
        menu().addGap();
        menu().addItem("Refresh", [this] { FillBatchList(); });
    }

    void FormShow() override {
        lvBatches.SetEmptyText(MaySave() ? "None yet: begin with New Batch" : "None");
        // Only an empty grid is sorted and filled here. Showing the screen again keeps its rows,
        // and with them the marks and their locks.
        if (lvBatches.GetRowCount() == 0) {
            lvBatches.SetQORSortOrder(QString("%1 DESC").arg(InvoiceDate)); // this week's first
            FillBatchList();
        }
        lvBatches.setFocus();
    }

    void SecurityChanged() override { // readers may print, too
        // The base class goes first, so that EnableDisable() has the last word on the buttons.
        TBaseScrollForm::SecurityChanged();
        EnableDisable();
    }

    bool FormKeyDown(QKeyEvent& key) override {
        switch (key.key()) {
        case Qt::Key_F5: FillBatchList(); return true;
        case Qt::Key_Insert: NewBatch(); return true;
        case Qt::Key_Delete: DeleteBatch(); return true;
        case Qt::Key_Return:
        case Qt::Key_Enter: EditBatch(); return true;
        default: return TBaseScrollForm::FormKeyDown(key);
        }
    }

    bool FormCloseQuery() override {
        if (isFilling_) return false;
        // Gives back the locks of all marked batches.
        marked_.clear();
        return true;
    }

    // --- Rows

    int batchAt(int row) const { return lvBatches.CellAt(Batch, row).toInt(); }
    int selected() const { return lvBatches.CellAt(Batch).toInt(); } // 0: none
    bool isMarked(int batch) const { return std::ranges::find(marked_, batch, &Marked::batch) != marked_.end(); }
    // isCareer stays false here, which makes no difference to MayDo(), as that looks at the codes
    // alone. The codes are as old as the last refill: good enough to offer a command, but not to
    // carry it out.
    BatchStatus statusAt(int row) const { return {lvBatches.CellAt(PayCode, row).toUpper(), lvBatches.CellAt(BillCode, row).toUpper()}; }

    // Every refill drops the marks and their locks, so callers that still need the marked batches
    // copy them first, as targets() does. The selected batch's number is kept and handed to the
    // grid, since row numbers may differ afterwards.
    void FillBatchList() {
        const QString before = lvBatches.CellAt(Batch);
        marked_.clear();
        const QScopedValueRollback filling(isFilling_, true);
        lvBatches.FillListView("EXECUTE QORAIM_BatchList", Batch, before);
        lvBatches.setFocus(); // also after a command at the side
        EnableDisable();
    }

    void mark(int row) {
        const int batch = batchAt(row);
        // Runs however the method ends. If another user has the batch, taking the lock ends the
        // method before an entry is added, and the guard sets the box back to 0. The box thus
        // shows what marked_ holds, not what was clicked.
        const auto show = qScopeGuard([&] { lvBatches.SetCellText("Mark", isMarked(batch) ? "1" : "0", row); });
        if (isMarked(batch))
            std::erase_if(marked_, [batch](const Marked& one) { return one.batch == batch; });
        else
            marked_.push_back({batch, std::make_unique<BatchLock>(batch)});
        EnableDisable();
    }

    // What the selected row and all that are marked allow.
    BatchActions allowed() const {
        // Starts with yes, and each row can only take something away: one batch that is proofed
        // and one still being edited give no. Only the two approvals are worked out; the other
        // fields stay false and say nothing about the rows.
        BatchActions all{.approvePayroll = true, .approveInvoicing = true};
        for (int row = 1; row <= lvBatches.GetRowCount(); ++row) {
            if (batchAt(row) != selected() && !isMarked(batchAt(row))) continue;
            const BatchActions one = MayDo(statusAt(row), rights_);
            all.approvePayroll &= one.approvePayroll;
            all.approveInvoicing &= one.approveInvoicing;
        }
        return all;
    }

    void EnableDisable() {
        // Editing and deleting take a single batch and are off as soon as something is marked;
        // printing also works for several.
        const bool any = selected(), one = any && marked_.empty();
        edit_->setEnabled(one);
        delete_->setEnabled(one);
        preview_->setEnabled(any);
        print_->setEnabled(any);
        // At the side by the rights alone: who asks for it there is told what stands in the way of each batch.
        const bool payroll = rights_.mayChangeStatus && rights_.mayApprovePayroll,
                   bills = rights_.mayChangeStatus && rights_.mayApproveInvoicing;
        approve_[0]->setEnabled(any && payroll);
        approve_[1]->setEnabled(any && bills);
        approve_[2]->setEnabled(any && payroll && bills);
        bool isApproved = false;
        // One row with approved payroll is enough to offer the export, whether it is selected or
        // not.
        for (int row = 1; row <= lvBatches.GetRowCount(); ++row) isApproved |= lvBatches.CellAt(PayCode, row) == "1";
        export_->setEnabled(rights_.usesPayrollService && isApproved && User.IsPayrollEdit);
    }

    // Built anew for each opening. Opening and deleting copy the state of the buttons at the side,
    // so both places agree. The approvals are stricter than there: they also need fitting
    // statuses, not just the rights.
    void fillRowMenu(QMenu& menu) {
        const auto add = [&](const char* caption, bool enabled, std::function<void()> run) {
            QAction* action = menu.addAction(caption, this, handler(std::move(run)));
            action->setEnabled(enabled);
            return action;
        };
        const BatchActions may = allowed();
        menu.setDefaultAction(add("&Open", edit_->isEnabled(), [this] { EditBatch(); }));
        add("&New", true, [this] { NewBatch(); });
        add("&Delete", delete_->isEnabled(), [this] { DeleteBatch(); });
        menu.addSeparator();
        add("&Print", true, [this] { PrintBatch(false); });
        menu.addSeparator();
        // In the order of approvals; the third needs both sides.
        const bool possible[] = {may.approvePayroll, may.approveInvoicing, may.approvePayroll && may.approveInvoicing};
        for (int i = 0; i < 3; ++i) add(approvals[i].onRow, possible[i], [this, i] { ApproveBatches(approvals[i].what); });
    }

    // --- Single batches

    static bool isThere(int batch) {
        // The grid may still show a batch that somebody else has deleted. Callers ask this once
        // they hold the lock.
        if (!db1.Query(QString("SELECT BatchKey FROM AIM_Batch WHERE BatchKey = %1").arg(batch)).isEmpty()) return true;
        inform("This batch no longer exists. Another user may have deleted it.");
        return false;
    }

    void EditBatch() {
        // Double click and the Enter key come here without passing the menu entry, so its disabled
        // state alone wouldn't keep them out.
        if (!selected() || !marked_.empty()) return;
        // Held to the end of the method, so while the batch is shown and the list is refilled.
        const BatchLock lock(selected());
        if (isThere(selected())) ShowBatch(selected(), QORStrToDate(lvBatches.CellAt(WeekEnding), QDate::currentDate()));
        FillBatchList();
    }

    void NewBatch() {
        if (!MaySave()) return TellReader();
        const int batch = EditBatchProperties();
        if (!batch) return;
        // EditBatch() works on the selected row, so the new batch must first be in the grid and be
        // selected there. If the refilled list doesn't contain it, nothing is opened.
        FillBatchList();
        for (int row = 1; row <= lvBatches.GetRowCount(); ++row)
            if (batchAt(row) == batch) {
                lvBatches.SetRow(row);
                return EditBatch();
            }
    }

    void DeleteBatch() {
        // The Delete key leads here whatever the state of the menu entry, so rights, marks and
        // selection are all checked again.
        if (!MaySave()) return TellReader();
        if (!MayDelete()) return TellMayNotDelete();
        if (!marked_.empty()) return inform("Batches must deleted individually");
        const int batch = selected();
        if (!batch) return;
        // Used twice: on the codes in the grid, to spare the user a pointless question, and on the
        // status read under the lock, which is the one that counts. Slips must be changeable on
        // both sides, so a batch with just one side approved is refused as well.
        const auto refuses = [this](const BatchStatus& status) {
            if (MayDo(status, rights_).changeSlips) return false;
            inform("This batch can't be deleted because it is currently being processed in Dynamics.");
            return true;
        };
        if (refuses(statusAt(lvBatches.GetRow())) || !confirm("Delete the highlighted batch?")) return;
        const BatchLock lock(batch);
        // The status can change while the question stands open, so it is read again now that the
        // lock keeps others away.
        if (isThere(batch) && !refuses(BatchStatus::Read(batch))) {
            TStoredProcedure remove("QORAIM_BatchDelete");
            remove["BatchKey"].SetAsInteger(batch);
            remove.Execute();
            recordChanges.Tell("OrderCareer"); // some may wait for their invoices again
        }
        // Also after a refusal or a missing batch, so that the grid shows how things stand now.
        FillBatchList();
    }

    // --- The marked ones, or the selected one

    QList<int> targets() const {
        QList<int> batches;
        // The batch marked last comes first: marking 12, 15 and 9 gives 9, 15, 12.
        for (const Marked& one : marked_) batches.prepend(one.batch);
        // The list is never empty, so callers can take first(); without a selected row it holds 0.
        if (batches.isEmpty()) batches.append(selected());
        return batches;
    }

    void PrintBatch(bool preview) {
        const QList<int> batches = targets();
        // Sent however the method ends, also when a later batch fails after earlier ones have been
        // proofed.
        const auto tell = qScopeGuard([] { FormDestroyCommandWithFlag({}, DeferredCommand::ApprovalNotice); });
        ProofReports reports{.preview = preview};
        bool isClean = true;
        {
            const WaitCursor wait;
            std::optional<BatchLock> lock;
            // Marked batches are locked already through their entries; only a batch that is merely
            // selected needs a lock here.
            if (marked_.empty()) lock.emplace(batches.first());
            for (int batch : batches) {
                // With &= each batch is still proofed after one has failed; && would stop at the
                // first that isn't clean.
                isClean &= MaySave() ? ProcessBatch(batch) : IsProofed(batch); // readers see the last proof
                reports.batches.append(QString::number(batch));
            }
            // Worded before the refill, which empties marked_ and would make several batches look
            // like one.
            reports.about = marked_.empty() ? "Batch " + reports.batches.first() : QString("multiple batches");
        }
        // By now every lock is given back, the single one at the end of the block and the marked
        // ones here, so nobody is kept waiting while the report is printed or previewed.
        FillBatchList();
        reports.Print(isClean);
    }

    void ApproveBatches(ApproveFor what) {
        const QList<int> batches = targets();
        {
            std::optional<BatchLock> lock;
            if (marked_.empty()) lock.emplace(batches.first());
            // Each batch stands for itself: one that is refused gets its own message, and the
            // others are still approved. The result isn't needed, as the refill shows the new
            // statuses.
            for (int batch : batches) ApproveBatch(batch, what, rights_, {"payroll", "invoicing"});
        }
        FillBatchList();
    }

    // --- Other windows

    void Import(const char* screen) {
        if (!MaySave()) return TellReader();
        OpenScreen({.screen = screen});
        FillBatchList();
    }

    static void SetInvoicePermissions(QMenu& menu) {
        const ResultSet states = db1.Query("EXECUTE MENU_STATUS_BO"); // from the third on
        // Columns count from 0, so Print reads column 2, Reprint 3 and Recast 4. Anything but 1
        // disables the entry.
        for (int i = 0; i < 3; ++i) menu.actions()[i]->setEnabled(states.value(0, i + 2) == "1");
    }
};

} // namespace

void LoadTimecardEntry() { ShowScreen<TBatchListDlg>(""); }
