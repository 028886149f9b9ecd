/*
 * Shows one batch in a modal window, with its statuses, its time slips and the commands for both.
 * Initialize() reads the batch, works out from its status and the user's rights what may be done,
 * and sets labels and menu items to match; the commands call it again after their work. Adding and
 * editing slips goes through Enter(), which hands a prepared request to the slip entry and follows
 * each stored slip. Deleting, proofing, approving and the back office procedures have their own
 * paths. may_ is the shared state the commands test before they touch anything.
 */
#include "timeslips/batches/batch_window.h"

#include "controls/fields/label.h"
#include "controls/grid/sorted_list_view.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/deferred_command.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "timeslips/batch.h"
#include "timeslips/batches/batch_properties.h"
#include "timeslips/batches/expected_slips.h"
#include "timeslips/batches/proof_reports.h"
#include "timeslips/entry/slip_entry.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QMenu>

namespace {

QString headingOf(const QString& type) {
    // Types T and D share a heading, so the title alone does not tell them apart. A type that is
    // not listed gets the fallback text instead of an empty title.
    static const QHash<QString, QString> headings{{"C", "Career Batch Type"}, {"T", "Temp Batch Type"}, {"D", "Temp Batch Type"},
                                                  {"I", "Imported"},          {"W", "QX4 Batch Type"},  {"Q", "ProntaPay Batch"}};
    return headings.value(type, "UNKNOWN Batch Type");
}

// One batch and its slips. Whoever opens it holds the batch's lock.
class TBatchForm : public TBaseScrollForm {
public:
    TBatchForm(int batch, const QDate& weekEnding) : TBaseScrollForm("TC01"), batch_(batch), weekEnding_(weekEnding) {}

private:
    QGroupBox& head = group("Batch"); // until its kind is known
    TQORLabel& lblNumber = field<TQORLabel>("lblNumber", "Batch Number:").left();
    TQORLabel& lblPayrollStatus = field<TQORLabel>("lblPayrollStatus", "Payroll Status:").right();
    TQORLabel& lblInvoiceDate = field<TQORLabel>("lblInvoiceDate", "Invoice Date:").left();
    TQORLabel& lblBillingStatus = field<TQORLabel>("lblBillingStatus", "Billing Status:").right();
    TQORLabel& lblDescription = field<TQORLabel>("lblDescription", "Description:").wide();
    TQORLabel& lblBranch = field<TQORLabel>("lblBranch", "Branch:").left();
    QGroupBox& slips = group("");
    QLabel& lblCount = widget("lblCount", new QLabel);
    TQORSortedListView& lvTimecards = widget("lvTimecards", new TQORSortedListView);

    // Counts from 1 in the order of the list's columns. Number holds the timecard's key, which
    // selected() reads and fillList() names as the key column.
    enum Column { Employee = 1, Customer, Number };
    const int batch_;
    // startDate_ belongs to weekEnding_: it is the start date last used in the slip entry and is
    // offered again only for a slip of that same week.
    QDate weekEnding_, startDate_;
    QString branch_;
    BatchStatus status_;
    BatchRights rights_;
    // What status_ and rights_ allow together. It is only as fresh as the last Initialize(), so
    // DeleteTimecard() works it out again from the reopened batch.
    BatchActions may_;
    QAction* approve_ = nullptr;
    // Two sets of captions for the same work, of which Initialize() shows one. In both, the last
    // two items must be the edit and delete commands, because fillList() switches them by
    // position.
    QList<QAction*> careerItems_, usualItems_;

    void FormCreate() override {
        // Has to be settled before the first Initialize(), which passes these rights to MayDo().
        rights_ = BatchRights::OfUser(MaySave()).InBatchWindow();
        FCaptionHeader = QString("Batch %1").arg(batch_);
        setWindowTitle(FCaptionHeader);
        lblCount.setProperty("heading", true);
        lblBranch.setVisible(Settings.usingQUELS);
        lvTimecards.setMinimumSize(880, 360);
        connect(&lvTimecards, &TQORGridSQL::doubleClicked, this, handler([this] { EditTimecard(); }));
        lvTimecards.SetRowMenu([this](QMenu& menu) {
            menu.setDefaultAction(menu.addAction("&Edit", this, handler([this] { EditTimecard(); })));
            menu.addAction("&Delete", this, handler([this] { DeleteTimecard(); }));
            menu.addAction("&New", this, handler([this] { NewTimecards(); }));
        });

        menu().addGap();
        menu().addItem("Preview<br>Proofing Report", [this] { PrintBatch(); });
        menu().addGap();
        // Lets a menu item be declared with a member function, so that the two lists below can be
        // written as plain pairs of caption and command.
        const auto add = [this](const char* caption, void (TBatchForm::*run)()) {
            return menu().addItem(caption, [this, run] { (this->*run)(); });
        };
        usualItems_ = {add("Add Timecards", &TBatchForm::AddTimecards), add("New Timecard", &TBatchForm::NewTimecards),
                       add("Edit Timecard", &TBatchForm::EditTimecard), add("Delete Timecard...", &TBatchForm::DeleteTimecard)};
        careerItems_ = {add("Select Career Order<br>for Invoicing", &TBatchForm::NewTimecards),
                        add("Edit Career Invoicing<br>Order Entry", &TBatchForm::EditTimecard),
                        add("Remove Career Order<br>from Invoicing", &TBatchForm::DeleteTimecard)};
        menu().addGap();
        add("Edit Batch", &TBatchForm::EditBatchInfo);
        approve_ = menu().addItem("Approve Batch");
        // The three sub-items must stay in this order: Initialize() enables them by index as
        // payroll, billing, both.
        menu().addSubItem(approve_, "Approve for Payroll", [this] { Approve(ApproveFor::Payroll); });
        menu().addSubItem(approve_, "Approve for Billing", [this] { Approve(ApproveFor::Invoicing); });
        menu().addSubItem(approve_, "Approve for Payroll and Billing", [this] { Approve(ApproveFor::Both); });
        if (CLOptions.ProofingPreview) {
            menu().addGap();
            menu().addItem("Synchronize Changes<br>with Dynamics", [this] { RunBackOffice("QORAIM_DEBUG1"); })->setEnabled(MaySave());
            menu().addItem("Total and Transfer<br>from Dynamics", [this] { Transfer(); })->setEnabled(MaySave() && User.IsPayrollEdit);
        }
    }

    void FormShow() override {
        Initialize(true);
        lvTimecards.setFocus();
    }

    bool FormCloseQuery() override {
        // The recalculation runs inside runHandler and the result is true regardless, so a failure
        // in it does not keep the window open.
        runHandler([] { db1.Execute("EXECUTE QORAIM_BATCHRECALC"); });
        return true;
    }

    bool FormKeyDown(QKeyEvent& key) override {
        switch (key.key()) {
        case Qt::Key_Insert: NewTimecards(); return true;
        case Qt::Key_Delete: DeleteTimecard(); return true;
        case Qt::Key_Return:
        case Qt::Key_Enter: EditTimecard(); return true;
        default: return TBaseScrollForm::FormKeyDown(key);
        }
    }

    // The key of the selected timecard. An empty cell converts to 0, which the edit and delete
    // commands treat as nothing selected.
    int selected() const { return lvTimecards.CellAt(Number).toInt(); }

    // Reads the batch afresh and brings the window in line with it. refreshList is false where the
    // batch has changed but its slips have not, which spares the list a reload.
    void Initialize(bool refreshList) {
        TStoredProcedure batch("QORAIM_BatchGet");
        batch["BatchKey"].SetAsInteger(batch_);
        batch.Execute();
        const QString type = batch["BatchType"].GetAsString();
        // A career batch has no payroll side, so a fixed text replaces whatever payroll status is
        // stored, and the flag is set from the same type. MayDo() needs this status complete
        // before it can answer.
        status_ = {type == "C" ? "N/A" : batch["PayrollStatus"].GetAsString().trimmed(), batch["BillingStatus"].GetAsString().trimmed(),
                   type == "C"};
        may_ = MayDo(status_, rights_);
        branch_ = batch["ProfitCenterKey"].GetAsString().trimmed();

        head.setTitle(headingOf(type));
        lblNumber.Load(QString::number(batch_));
        lblInvoiceDate.Load(DateText(batch["InvoiceDate"].GetAsDateTime().date()));
        lblPayrollStatus.setVisible(!status_.isCareer);
        lblPayrollStatus.Load(GetBatchStatus(batch_, BatchSide::Payroll).description);
        lblBillingStatus.Load(GetBatchStatus(batch_, BatchSide::Billing).description);
        lblDescription.Load(batch["Comment"].GetAsString());
        if (Settings.usingQUELS)
            lblBranch.Load(db1.ExecuteCommand("SELECT Branch_Name FROM CFG_BranchProfile WHERE BRANCH_ID = " + QuotedStr(branch_)));

        for (QAction* item : usualItems_) item->setVisible(!status_.isCareer);
        for (QAction* item : careerItems_) item->setVisible(status_.isCareer);
        lvTimecards.SetEmptyText(status_.isCareer ? "None yet: begin with Select Career Order"
                                                  : "None: Add Timecards shows who is expected to have worked");
        // The third entry needs both rights. With payroll allowed and billing not, the array is
        // true, false, false: the parent item stays enabled and only its first sub-item can be
        // chosen.
        const bool possible[] = {may_.approvePayroll, may_.approveInvoicing, may_.approvePayroll && may_.approveInvoicing};
        for (int i = 0; i < 3; ++i) approve_->menu()->actions()[i]->setEnabled(possible[i]);
        approve_->setEnabled(may_.approvePayroll || may_.approveInvoicing);
        if (refreshList) fillList();
    }

    void fillList() {
        // The selected key is read as an argument, before the call replaces the rows it comes
        // from.
        lvTimecards.FillListView(QString("EXECUTE QORAIM_TimeCardList %1").arg(batch_), Number, lvTimecards.CellAt(Number));
        const int count = lvTimecards.GetRowCount();
        // Edit and delete need a slip to work on. last(2) picks items 2 and 3 of the four usual
        // ones and items 1 and 2 of the three for career orders.
        for (const QList<QAction*>& items : {usualItems_, careerItems_})
            for (QAction* ofSlip : items.last(2)) ofSlip->setEnabled(count > 0);
        lblCount.setText(QString("%1 %2 in %3").arg(houseLocale.toString(count), count == 1 ? "Timecard" : "Timecards", windowTitle()));
    }

    // --- Slips

    bool refuses(const char* what) const {
        // A result of true means that the user has already been told why, so callers just return.
        // Readers get their own message first; the other one is for a batch whose state forbids
        // changes, with the argument completing the sentence, as in "added to".
        if (!MaySave()) {
            TellReader();
            return true;
        }
        if (may_.changeSlips) return false;
        showError(QString("Timecards cannot be %1 this batch because it is currently being processed in Dynamics.").arg(what));
        return true;
    }

    // The one way into the slip entry. It completes a request that may name a person, a slip or a
    // week, and wraps the request's next so that this window hears of each slip before the caller
    // picks the following one.
    void Enter(SlipEntry entry) {
        entry.batch = batch_;
        entry.isCareer = status_.isCareer;
        entry.branch = Settings.usingQUELS ? branch_ : QString();
        entry.editPayroll = may_.editPayroll;
        entry.editBilling = may_.editBilling;
        // A week named by the caller wins. Otherwise the slip goes into the batch's last used
        // week.
        if (!entry.weekEnding.isValid()) entry.weekEnding = weekEnding_;
        if (entry.weekEnding == weekEnding_) entry.startDate = startDate_; // which was said for that week
        bool isAnySaved = false;
        // The caller's next is moved into the new function before the assignment replaces it.
        // entry and isAnySaved are captured by reference, so this function must not be called
        // after Enter() has returned.
        entry.next = [this, &entry, &isAnySaved, next = std::move(entry.next)](bool isStored) {
            // Gathers over all slips of this run: one stored slip is enough to have the list
            // reloaded at the end, even if the last one was given up.
            isAnySaved |= isStored;
            if (isStored && status_.isCareer) recordChanges.Tell("OrderCareer"); // it no longer waits for its invoice
            startDate_ = entry.startDate;
            // The slip is stored: an error here must not make anybody save it again.
            runHandler([&] { changeWeek(entry.weekEnding); });
            // The caller decides who comes next. Without a next of its own, as in EditTimecard(),
            // there is nobody further.
            return next ? next(isStored) : std::nullopt;
        };
        // Runs on every way out of Enter(), also when the entry throws, so slips stored before an
        // error still appear in the list.
        const auto show = qScopeGuard([&] { runHandler([&] { Initialize(isAnySaved); }); });
        EnterSlips(entry);
    }

    // weekEnding_ is replaced only after the procedure has succeeded. If it fails, the old date
    // stays and the next slip with the new week tries again.
    void changeWeek(const QDate& ending) {
        if (ending == weekEnding_) return;
        TStoredProcedure change("QORAIM_BatchChangeWE");
        change["BatchKey"].SetAsInteger(batch_);
        change["LastWeekEnding"].SetAsDateTime(ending.startOfDay());
        change.Execute();
        weekEnding_ = ending;
    }

    void NewTimecards() {
        if (refuses("added to")) return;
        // This next hands back an empty person each time and not nullopt, so the chain of new
        // slips has no end of its own.
        Enter({.next = [](bool) { return SlipEntry::Person{}; }});
    }

    void AddTimecards() {
        if (refuses("added to")) return;
        // A given up choice comes back without a value and ends the command. With branches in use,
        // the batch's own branch limits the choice.
        const auto group = ChooseExpectedGroup(Settings.usingQUELS ? branch_ : QString());
        if (group) ShowExpectedSlips(*group, [this](SlipEntry& entry) { Enter(entry); });
    }

    void EditTimecard() {
        if (!selected()) return;
        if (db1.DoesTableRowExist("AIM_Timecard", QString("TimecardKey = %1").arg(selected()))) return Enter({.slip = selected()});
        showError("This timecard no longer exists. Another user may have deleted it."); // once the batch's lock had been cleared
        Initialize(true);
    }

    void DeleteTimecard() {
        // This message is only for users who may save but not delete. Readers fall through to
        // refuses(), which has its own answer for them.
        if (MaySave() && !MayDelete()) return TellMayNotDelete();
        if (refuses("deleted from") || !selected() || !confirm("Delete the selected timecard?")) return;
        {
            Transaction transaction;
            // The batch may have moved on since it was shown, so it is reopened and its rights
            // worked out again before anything is removed. Only a deletion is committed: if slips
            // may no longer be changed, the block ends without a commit and the reopening is not
            // kept.
            may_ = MayDo(ReopenBatch(batch_), rights_);
            if (may_.changeSlips) {
                TStoredProcedure remove("QORAIM_TimeCardDelete");
                remove["TimecardKey"].SetAsInteger(selected());
                remove.Execute();
                transaction.commit();
            }
        }
        // The same question as above, but may_ is now the fresh one. It tells the user why the
        // slip was not deleted.
        if (refuses("deleted from")) return;
        recordChanges.Tell("OrderCareer"); // one may wait for its invoice again
        Initialize(true);
    }

    // --- The batch

    void EditBatchInfo() {
        if (!MaySave()) return TellReader();
        if (!may_.changePayrollStatus && !may_.changeBillingStatus)
            return showError("This batch cannot be edited because it is currently being processed in Dynamics.");
        // A result of 0 means the dialog was given up and nothing has to be read again.
        if (EditBatchProperties(batch_)) Initialize(false);
    }

    void PrintBatch() {
        // The guard fires on every way out, including the early return that skips printing.
        const auto tell = qScopeGuard([] { FormDestroyCommandWithFlag({}, DeferredCommand::ApprovalNotice); });
        bool isClean;
        {
            // The inner block limits the wait cursor to proofing and refreshing, so it is gone
            // before the reports open.
            const WaitCursor wait;
            isClean = MaySave() ? ProcessBatch(batch_) : IsProofed(batch_); // readers see the last proof
            Initialize(false);
        }
        if (CLOptions.NoProofPrint && isClean) return;
        const ProofReports reports{{QString::number(batch_)}, windowTitle(), true};
        reports.Print(isClean);
    }

    void Approve(ApproveFor what) {
        ApproveBatch(batch_, what, rights_, {"Payroll", "Billing"});
        Initialize(false);
    }

    void Transfer() {
        if (!confirm("This pays and bills all approved batches, not only this one.\r\rContinue?")) return;
        // The procedure answers with text only when something went wrong; an empty answer needs no
        // message.
        const QString wrong = RunBackOffice("QORAIM_DEBUG2");
        if (!wrong.isEmpty()) TellLostApproval(wrong);
    }

    // Runs one of the back office procedures and returns its first answer. The name goes straight
    // into the statement, so it has to be a fixed one, as both callers pass. The window is
    // refreshed before the return, so it already shows the new state when a caller reports a
    // problem.
    QString RunBackOffice(const char* procedure) {
        const WaitCursor wait;
        const QString answer = db1.ExecuteCommand(QString("EXECUTE ") + procedure);
        recordChanges.Tell("PRHist"); // who has been paid
        Initialize(true);
        return answer;
    }
};

} // namespace

void ShowBatch(int batch, const QDate& weekEnding) { TBatchForm(batch, weekEnding).ShowModal(); }
