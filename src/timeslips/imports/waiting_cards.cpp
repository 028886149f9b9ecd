/*
 * Shows the hours that wait for a branch or a customer and makes batches of the rows that are
 * marked. One form serves both screens: a constant Source gives it the procedures, parameters and
 * captions, and isPortal decides on what only one of them has. Every change of the filter goes
 * through refresh(), which fills the grid and then sets the menu. Importing reads the marks from
 * the grid, asks for the statuses where the source is the portal, and does its work in one
 * transaction.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/forms/dialog_form.h"
#include "screens/services/portal.h"
#include "screens/session/security.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QKeyEvent>
#include <QLabel>

// Hours that others have brought into the database wait here until somebody makes batches of them. The portal's cards
// and the service's payslips have the same screen.

namespace {

// Forms keep a reference to one of the two constants below, which live as long as the program. A
// further source would need procedures that take the same parameters and grids with the same
// column names.
struct Source {
    const char *screen, *details;
    const char *customers, *summary, *detail; // procedures
    const char *takeOut, *makeBatches;
    const char *ownerParameter, *ownerColumn; // of what a row takes out
    // Filled with the customer's name, the branch and the week ending date, in this order.
    const char* detailCaption;
    bool isPortal;
};
constexpr Source portal{"LQ02",
                        "LQ02",
                        "QOR_GET_WEB_TIMECARD_CUSTOMERS",
                        "GRID_WEB_TIMECARD_SUMMARY",
                        "GRID_WEB_TIMECARD_DETAIL",
                        "QOR_SET_WEB_TIMECARD_CHECKOUT",
                        "WebTimecardMakeBatches",
                        "@customer_id",
                        "Customer Key",
                        "All timecards for %1 (%2) with a week ending date of %3",
                        true};
constexpr Source service{"TC12",
                         "TC13",
                         "QOR_GET_TEMPBUDDY_PAYSLIP_CUSTOMERS",
                         "GRID_TEMPBUDDY_PAYSLIP_SUMMARY",
                         "GRID_TEMPBUDDY_PAYSLIP_DETAIL",
                         "QOR_SET_TEMPBUDDY_PAYSLIP_CHECKOUT",
                         "TempBuddyPayslipMakeBatches",
                         "@assignment_id",
                         "Assignment Key",
                         "Timecard for %1 (%2) with a week ending date of %3",
                         false};

void say(const QString& text) { ask({.text = text, .type = MessageType::Confirmation}); }

// The query gets its parameters when the form is made but runs when it is shown.
class TWebTimecardDetailsForm : public TBaseScrollForm {
public:
    TWebTimecardDetailsForm(const Source& source, const QString& caption, const QString& parameters) : TBaseScrollForm(source.details) {
        widget("lblCaption", new QLabel(caption));
        auto& list = widget("DetailsGrid", new TQORGridSQL(source.detail));
        list.setMinimumSize(560, 320);
        list.SetQORSQLParameters(parameters);
    }

private:
    void FormShow() override { findChild<TQORGridSQL*>()->RefreshSQL(); }
};

// Which cards are taken. Those that nobody has approved need a right of their own.
class TWebTimecardsImportTypeForm : public TBaseOKCancelForm {
public:
    TWebTimecardsImportTypeForm() : TBaseOKCancelForm("LQ02") {
        FCaptionHeader = "Timecard Import Status";
        setWindowTitle(FCaptionHeader);
        group(" Import timecards with a status of ");
        for (const auto& state : states) {
            TQORCheckbox& box = field<TQORCheckbox>(state.name, state.caption).left();
            const bool isAllowed = QORSecurityManager.HasFullObjectSecurity(state.right);
            // Approved cards are marked from the start, but only for a user who may import them. A
            // box without its right is neither marked nor enabled, so its status can't get into
            // the choice.
            box.SetChecked(isAllowed && *state.code == 'A');
            box.SetEn(isAllowed);
        }
    }
    // A slash stands on both sides of each code, and a single slash means that nothing is chosen.
    QString chosen = "/"; // "/A/R/"

private:
    // Both the constructor and bSaveClick go through this table, and the name is what leads from
    // an entry back to its box.
    static constexpr struct {
        const char *name, *caption, *code, *right;
    } states[] = {{"ckEditing", "&Editing", "0", "LQ07"},
                  {"ckPending", "&Pending Supervisor Approval", "P", "LQ05"},
                  {"ckApproved", "&Approved", "A", "LQ04"},
                  {"ckRejected", "&Rejected", "R", "LQ06"}};

    void bSaveClick() override {
        // Started anew each time, or a second attempt would add to the codes of the first.
        chosen = "/";
        for (const auto& state : states)
            if (dynamic_cast<TQORCheckbox&>(*fieldNamed(QString(state.name))).GetChecked()) chosen += QString(state.code) + '/';
        // Returns before the base class can accept the dialog, so it stays open for another try.
        if (chosen == "/") return say("Please select the items you would like to import");
        TBaseOKCancelForm::bSaveClick();
    }
};

class TWebTimecardForm : public TBaseScrollForm {
public:
    explicit TWebTimecardForm(const Source& source) : TBaseScrollForm(source.screen), source_(source) {}

private:
    // Has to stand before the grid: members are initialized in the order of their declaration, and
    // the grid's initializer reads source_.summary.
    const Source& source_;
    QGroupBox& filter = group(" Show Timecards for a Specific ");
    TQORRadioButton& rbBranch = field<TQORRadioButton>("rbBranch", "&Branch").notSaved().left();
    TQORRadioButton& rbCustomer = field<TQORRadioButton>("rbCustomer", "Cu&stomer").notSaved().beside();
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch").codes("cfg_branchProfile").left();
    TQORCombo& pdcbCustomer = field<TQORCombo>("pdcbCustomer", "Customer").right();
    TQORGridSQL& grid = widget("viewGridSQL", new TQORGridSQL(source_.summary));

    // Index 0 is "(ALL)" in both lists. They must be filled together, because the combo's index is
    // used to look up the key here.
    QStringList customers_; // their keys, as the combo lists them
    // These two stay null for the service. For the portal the combo is null as well where no site
    // is configured, and the code takes that as the sign to send e-mails instead.
    TQORCombo* notifyType_ = nullptr;
    QLabel* notifyText_ = nullptr;
    QAction *import_ = nullptr, *all_ = nullptr, *request_ = nullptr, *details_ = nullptr;

    void FormCreate() override {
        grid.setMinimumSize(760, 300);
        grid.SetEmptyText("No timecard is waiting here: another branch or customer may have some");
        connect(&grid, &TQORGridSQL::doubleClicked, this, handler([this] { showDetails(); }));
        connect(&grid, &TQORGridSQL::clicked, this, [this] { EnableDisable(); });
        // Comes before the menu, since the state of "Request Approvals" depends on whether there
        // is a type to choose.
        if (source_.isPortal) makeApprovals();
        import_ = menu().addItem("Import Selected Timecards", [this] { import(); });
        all_ = menu().addItem("Select All", [this] { grid.SetCheckbox("Select", true); });
        if (source_.isPortal) {
            request_ = menu().addItem("Request Approvals", [this] { requestApprovals(); });
            request_->setEnabled(!notifyType_ && MaySave()); // until one is chosen
        }
        details_ = menu().addItem("Details", [this] { showDetails(); });

        // The lists and first values are set before the handlers are attached, so none of this
        // reaches refresh(). The first rows are fetched by choose() when the form is shown.
        listCustomers();
        User.SelectBranch(pdcbBranch);
        rbBranch.SetChecked(true);
        for (TQORRadioButton* choice : {&rbBranch, &rbCustomer})
            choice->OnChange([this, choice] {
                // A switch changes both buttons. Only the one that is now checked acts, which
                // saves a second query.
                if (choice->GetChecked()) choose();
            });
        for (TQORCombo* combo : {&pdcbBranch, &pdcbCustomer}) combo->OnChange([this] { refresh(); });
    }

    void FormShow() override { choose(); }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() != Qt::Key_F5) return TBaseScrollForm::FormKeyDown(key);
        refresh();
        return true;
    }

    void listCustomers() {
        const WaitCursor wait;
        const ResultSet rows = db1.Query(QString("EXECUTE ") + source_.customers);
        QStringList items = {"(ALL)"};
        customers_ = items;
        for (int row = 0; row < rows.rowCount(); ++row) {
            // Column 0 is the key and column 1 the name: a row with "17" and "Harbor" is listed as
            // "Harbor - (17)" and kept as "17".
            customers_.append(rows.value(row, 0));
            items.append(rows.value(row, 1) + " - (" + rows.value(row, 0) + ')');
        }
        pdcbCustomer.SetItems(items);
        pdcbCustomer.SetItemIndex(0);
    }

    void choose() {
        TQORCombo &shown = rbBranch.GetChecked() ? pdcbBranch : pdcbCustomer, &other = rbBranch.GetChecked() ? pdcbCustomer : pdcbBranch;
        other.setVisible(false);
        shown.setVisible(true);
        refresh();
        shown.FocusEdit();
    }

    void refresh() {
        // An index outside the list, such as -1 for no choice, gives an empty key rather than an
        // error.
        const QString customer = customers_.value(pdcbCustomer.GetItemIndex());
        // The summary takes a branch and a customer, of which one is NULL. Branch CHI gives 'CHI',
        // NULL and customer 17 gives NULL, '17'; the first entry sends "(ALL)" as the customer.
        grid.RefreshSQL(rbBranch.GetChecked() ? QuotedStr(pdcbBranch.GetCDCode()) + ", NULL" : "NULL, " + NULLorQuotedStr(customer));
        EnableDisable();
    }

    // Has to run after each refresh, as it goes by the number of rows. Importing needs the right
    // to save too, looking doesn't. "Request Approvals" is left alone, for it doesn't depend on
    // the rows shown.
    void EnableDisable() {
        const bool any = grid.GetRowCount() > 0;
        for (QAction* action : {all_, details_}) action->setEnabled(any);
        import_->setEnabled(any && MaySave());
    }

    QString quoted(const char* column, int row = 0) const { return QuotedStr(grid.CellText(column, row).trimmed()); }

    void showDetails() {
        // Without a current row there is nothing to show. That is tested first, so a new window is
        // asked for only when one is needed.
        if (grid.GetRow() == 0 || g_wq.NewWindow() < 0) return;
        // The three texts are put in by one call, so a "%2" within a customer's name stays as it
        // is.
        const QString caption =
            QString(source_.detailCaption)
                .arg(grid.CellText("Customer Name").trimmed(), grid.CellText("Branch").trimmed(), grid.CellText("Week Ending").trimmed());
        // The portal's procedure finds its cards by three quoted values, the service's by the key
        // of one card.
        TWebTimecardDetailsForm(source_, caption,
                                source_.isPortal ? quoted("Branch") + ", " + quoted("Customer Key") + ", " + quoted("Week Ending")
                                                 : grid.CellText("Card Key"))
            .ShowModal();
    }

    // All of it or nothing: cards that are taken out are in a batch when the transaction ends.
    void import() {
        // The statements end at "@status_list=", because the statuses are known only after the
        // dialog. Gathering them first also means that nobody is asked for statuses when no row is
        // marked.
        QStringList statements;
        for (int row = 1; row <= grid.GetRowCount(); ++row)
            if (grid.CellText("Select", row) == "1")
                statements.append(QString("EXECUTE %1 %2=%3, @weekending=%4, @branch_id=%5, @status_list=")
                                      .arg(source_.takeOut, source_.ownerParameter, quoted(source_.ownerColumn, row),
                                           quoted("Week Ending", row), quoted("Branch", row)));
        if (statements.isEmpty()) return say("Please select the items you wish to import.");
        // The service sends a bare A, the portal the list with slashes, such as "/A/R/".
        QString states = "A";
        if (source_.isPortal) {
            TWebTimecardsImportTypeForm dialog;
            if (dialog.ShowModal() != QDialog::Accepted) return;
            states = dialog.chosen;
        }
        // Declared before the transaction and so destroyed after it: the grid is read again once
        // the transaction has ended, also when a statement throws. It stands below the early
        // returns, so cancelling leaves the grid and its marks untouched.
        const auto showWhatIsLeft = qScopeGuard([this] { runHandler([this] { refresh(); }); });
        const WaitCursor wait;
        Transaction transaction;
        // All rows are taken out before the batches are made, and nothing lasts until the commit.
        // Moving the commit up could leave cards that are taken out but in no batch.
        for (const QString& statement : statements) db1.Execute(statement + QuotedStr(states));
        db1.Execute(QString("EXECUTE ") + source_.makeBatches);
        transaction.commit();
        grid.SetCheckbox("Select", false); // what is left wasn't in that state
    }

    // --- Supervisors are asked to approve what waits for them

    void makeApprovals() {
        group(" Request Approvals ");
        // With a portal site the user picks a kind of notice and its text is shown below. Without
        // one there is a fixed text and no choice.
        if (!db1.Config(Key::LinqoSite).isEmpty()) {
            notifyType_ = &static_cast<TQORCombo&>(field<TQORCombo>("pdcbNotifyType", "Notification Type")
                                                       .descriptions("portal_timecard_notify_type")
                                                       .required()
                                                       .left()
                                                       .onChange([this] { typeChosen(); }));
        }
        notifyText_ = &widget("lblApprovals", new QLabel);
        notifyText_->setWordWrap(true);
        if (!notifyType_)
            notifyText_->setText("Each supervisor with pending timecards will receive an email informing them that "
                                 "they have timecards to approve.");
    }

    void typeChosen() {
        // Emptying the choice disables the request again, so the procedure isn't called without a
        // code.
        request_->setEnabled(!notifyType_->GetCDCode().isEmpty() && MaySave());
        notifyText_->setText(db1.ExecuteCommand("SELECT screen_text FROM portal_timecard_notify_type WHERE "
                                                "Description = " +
                                                NULLorQuotedStr(notifyType_->GetEditText())));
    }

    // Only the way without a type asks for confirmation, as it moves all cards in editing status.
    // A refusal sends nothing, yet the grid is read again in either case.
    void requestApprovals() {
        if (notifyType_)
            db1.Execute("EXECUTE portal_ee_timecard_notify " + QuotedStr(notifyType_->GetCDCode()));
        else if (confirm("Move ALL timecards in editing status to pending status and\r\nsend an email to each "
                         "supervisor to approve his or her timecard batches?"))
            SendSupervisorEmails();
        refresh();
    }
};

void show(const Source& source) {
    if (g_wq.NewWindow() < 0) return;
    // The form is a temporary that lives until ShowModal returns, so each opening starts with a
    // new filter and new lists.
    TWebTimecardForm(source).ShowModal();
}

} // namespace

void ShowWebTimecards() { show(portal); }
void ShowPayslips() { show(service); }
