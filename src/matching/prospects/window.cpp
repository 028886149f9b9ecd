/*
 * Shows the prospects of one list in a grid and starts what is done with them: entries, mail,
 * export. list_ says which list that is; refresh has the server run it and fills the grid, while
 * forget empties the window when the list is gone. Manage Lists and Set List Criteria open the
 * dialogs declared in criteria.h and take over the key these return. The commands are enabled from
 * list_, the number of rows and the ticks for mail, so SecurityChanged is called when one of these
 * changes outside the grid's filling. The opener registered for "SO01" reuses an open window.
 */
#include "controls/widgets/context_browser.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/exports.h"
#include "matching/prospects/criteria.h"
#include "platform/desktop.h"
#include "screens/forms/list_form.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/records/recent_orders.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_context.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QMenu>

namespace {

// Whom to call for new business.
class TFormZentraSource : public TBaseViewGridForm {
public:
    explicit TFormZentraSource(const QString& list) : TBaseViewGridForm("SO01"), list_(list) {}

    // For a window that is already open; a new one gets its key through the constructor and loads
    // it in FormShow.
    void SetListKey(const QString& list) {
        list_ = list;
        refresh();
    }

private:
    TQORLabelContextBrowser& browser_ = *new TQORLabelContextBrowser;
    QString list_; // empty: none yet
    // As of the last refresh; setCriteria passes it on to the recent lists.
    QString name_;
    // Set at the first showing, so that later ones neither reload nor ask for a list.
    bool asked_ = false;
    static constexpr const char* noList = "Manage Lists chooses a list of prospects, or makes one";

    struct Prospect {
        TQORContext kind = TQORContext::Link;
        QString key;
        QString Named() const { return ContextLetters(kind) + '-' + key; }
    };
    // The first filled key wins, from the order down to the customer: a row with an order key and
    // a contact key stands for the order. A row without any of them gives an empty key.
    Prospect prospect(int row = 0) const { // what says most about the row
        static constexpr std::pair<TQORContext, const char*> kinds[] = {{TQORContext::Order, "Order Key"},
                                                                        {TQORContext::Contact, "Contact Key"},
                                                                        {TQORContext::Division, "Division Key"},
                                                                        {TQORContext::Customer, "Customer Key"}};
        for (const auto& [kind, column] : kinds)
            if (const QString key = viewGridSQL().CellText(column, row); !key.isEmpty()) return {kind, key};
        return {};
    }

    void FormCreate() override {
        for (const char* unused : {"Select", "Print Grid"}) menu().MenuItemByCaption(unused)->setVisible(false);
        menu().insertAfter("Close", "Print", [this] { OpenScreen({.screen = "DOSSIER", .owner = list_, .detail = "frmZentraSource"}); });
        menu().addGap();
        menu().addItem("Manage Lists", [this] { manage(); });
        menu().addItem("Set List Criteria", [this] { setCriteria(list_); });
        menu().addGap();
        menu().addItem("Add Calendar Item", [this] { note("APPOINTMENT"); });
        menu().addItem("Add History", [this] { note("HISTORY"); });
        menu().addItem("Add Calendar Item<br>for All", [this] { planForAll(); });
        menu().addGap();
        // The right decides once, here, whether Export is visible; EnableDisable then goes by the
        // rows.
        menu().addItem("Export", [this] { exportList(); })->setVisible(QORSecurityManager.HasObjectSecurity("SY05"));
        menu().addItem("Send Email", [this] { sendMail(); });

        widget("browser", &browser_);
        browser_.setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
        connect(&browser_, &TQORLabelContextBrowser::jumpToContext, this,
                [](TQORContext kind, const QString& key) { runHandler([&] { OpenMaster(kind, key); }); });
        viewGridSQL().SetQORSQLProcedure("GRID_ZENTRASOURCE");
        viewGridSQL().SetEmptyText(noList);
        viewGridSQL().SetRowMenu([this](QMenu& offers) {
            for (const bool all : {true, false})
                offers.addAction(all ? "&Select All for Email" : "&Unselect All for Email", &offers,
                                 handler([this, all] { viewGridSQL().SetCheckbox("Email ?", all); }));
        });
        connect(&viewGridSQL(), &TQORGridSQL::clicked, this, handler([this] { showRecords(); }));
        // Send Email needs at least one tick, so each tick may change what is enabled.
        connect(&viewGridSQL(), &TQORGridSQL::checked, this, handler([this] { SecurityChanged(); }));
    }

    void FormShow() override {
        if (std::exchange(asked_, true)) return;
        if (!list_.isEmpty()) return refresh();
        SecurityChanged();
        // A docked window waits for the user; one that stands alone goes straight to Manage Lists.
        if (IsDocked()) return viewGridSQL().view().setFocus();
        afterwards(this, [this] { manage(); });
    }

    void EnableDisable() override {
        const bool hasRows = viewGridSQL().GetRowCount() > 0, hasList = !list_.isEmpty();
        // The captions must be those given in FormCreate, down to the <br>, as the commands are
        // found by them.
        const std::pair<const char*, bool> commands[] = {
            {"Print", hasRows && CanOpen("DOSSIER")},
            {"Refresh", hasList},
            {"Set List Criteria", hasList},
            {"Add Calendar Item", hasRows},
            {"Add History", hasRows},
            {"Add Calendar Item<br>for All", hasRows},
            {"Export", hasRows},
            {"Send Email", hasRows && CanOpen("EMAIL") && viewGridSQL().ColumnCheckCount("Email ?") > 0}};
        for (const auto& [caption, enabled] : commands) menu().Enable(caption, enabled);
        if (!hasRows) browser_.Clear();
    }

    void mnuRefreshClick() override { refresh(); }
    void mnuSelectClick() override { note("HISTORY"); }

    // The first value of the result is the name. The editor requires one, so an empty answer is
    // taken to mean that the list is gone.
    QString storedName() const { return db1.ExecuteCommand("EXECUTE ZSCriteriaGetGeneral " + list_); }
    void forget() {
        // Before list_ is cleared, since the entry is found by that key.
        KeepRecent(recentProspects, list_, {});
        list_.clear();
        setWindowTitle("ZentraSOURCE");
        viewGridSQL().Clear();
        ShowCount("prospect", "prospects", noList);
        SecurityChanged();
    }

    // The server finds the people anew each time.
    void refresh() {
        if (list_.isEmpty()) return;
        name_ = storedName();
        if (name_.isEmpty()) {
            forget();
            return showError("This list no longer exists. Another user may have deleted it.");
        }
        {
            // The block ends the wait cursor before the count is shown and the focus is set.
            const WaitCursor wait;
            setWindowTitle("ZentraSOURCE - " + name_);
            // Runs before the grid is read, because the grid is to show the people found by this
            // run.
            db1.Execute("EXECUTE ZSListExecute " + list_);
            viewGridSQL().RefreshSQL(QuotedStr(list_));
        }
        ShowCount("prospect", "prospects", "Nobody meets the criteria of this list");
        viewGridSQL().setFocus();
    }

    void showRecords() {
        SecurityChanged();
        if (viewGridSQL().GetRow() < 1) return;
        // Cleared first, so that nothing of the former row remains; the four keys are then set
        // together and loaded by a single DBPopulate.
        browser_.Clear();
        for (const auto& [kind, column] : {std::pair{TQORContext::Customer, "Customer Key"},
                                           {TQORContext::Division, "Division Key"},
                                           {TQORContext::Contact, "Contact Key"},
                                           {TQORContext::Order, "Order Key"}})
            browser_.SetKey(kind, viewGridSQL().CellText(column));
        browser_.DBPopulate();
    }

    void manage() {
        if (const auto chosen = ManageProspectLists()) {
            // For a new list the key is empty and list_ stays as it is, so giving up the editor
            // leads back to the list shown before.
            if (!chosen->list.isEmpty()) list_ = chosen->list;
            chosen->modify ? setCriteria(chosen->list) : refresh();
        } else if (!list_.isEmpty() && storedName().isEmpty()) {
            forget(); // he has deleted it there
        }
        // Checked after all outcomes, as refresh may have dropped the list, too. A window that
        // isn't docked closes without a list; a docked one stays, empty.
        if (list_.isEmpty() && !IsDocked()) close();
    }

    void setCriteria(const QString& list) {                              // none: of a new one
        // storedName asks about list_, so a key passed in must already be in list_; both callers
        // see to that. If the list is gone, refresh clears the window and says so.
        if (!list.isEmpty() && storedName().isEmpty()) return refresh(); // also a copy of one that has been deleted
        const QString stored = EditProspectList(list);
        if (!stored.isEmpty()) list_ = stored;
        // Also after giving up, because manage may have moved list_ to a copy that isn't shown
        // yet. It has to precede KeepRecent, which takes the name_ read here.
        refresh();
        if (!stored.isEmpty()) KeepRecent(recentProspects, list_, name_);
    }

    // --- What is done with them

    void note(const char* mode) {
        if (viewGridSQL().GetRow() < 1) return;
        const Prospect one = prospect();
        // The grid may be older than the record's deletion by someone else.
        if (!StillExists(one.kind, one.key)) return;
        OpenScreen({.screen = "HT02", .owner = one.key, .detail = mode, .context = ContextLetters(one.kind)});
    }
    void planForAll() {
        QStringList all;
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row) all += prospect(row).Named();
        // Several rows may stand for the same record: X-1, X-1 and X-2 become "X-1;X-2;", so each
        // gets one entry.
        all.removeDuplicates();
        OpenScreen({.screen = "HT02", .owner = all.join(';') + ';', .detail = "APPOINTMENT", .context = "LK"});
    }
    void sendMail() {
        QList<Addressee> people;
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (viewGridSQL().CellText("Email ?", row) == "1")
                people.append({prospect(row).Named(), viewGridSQL().CellText("Email Address", row)});
        // The callback may run after this window has gone, hence the QPointer, tested again on
        // each pass. Rows are found by the record's name instead of a remembered number, which a
        // refresh would make wrong; all rows of that record lose their tick.
        WriteTo(people, {.screen = "EMAIL", .added = [self = QPointer(this)](const QString& reached) {
                             for (int row = 1; self && row <= self->viewGridSQL().GetRowCount(); ++row)
                                 if (self->prospect(row).Named() == reached) self->viewGridSQL().SetCellText("Email ?", "0", row);
                             if (self) self->SecurityChanged();
                         }});
    }

    void exportList() {
        const QString name =
            chooseSaveFile(this, "Export", AddBackSlash(SaveDialogFolder()) + "Export ZentraSOURCE - List #" + list_ + ".txt",
                           "Text Files (*.txt);;All Files (*)");
        if (name.isEmpty()) return;
        // The message appears only if WriteRows reports success.
        if (WriteRows(db1.Query("EXECUTE ZSListExport " + list_), name, ',', ExportFor::People)) inform("Exported to file: " + name + ' ');
    }
};

// `record` is one of the user's recent lists.
void open(const Opening& opening) {
    // Looked up before ShowScreen, which would otherwise leave no way to tell a window that was
    // there from a new one. Only the former needs SetListKey; a new one would run the list twice.
    auto* before = g_wq.FindForm<TFormZentraSource>({});
    auto* window = ShowScreen<TFormZentraSource>({}, opening.record);
    if (!window || opening.record.isEmpty()) return;
    if (before) window->SetListKey(opening.record);
    // Stores the present name with the key; for a deleted list the name is empty, as in forget.
    KeepRecent(recentProspects, opening.record, db1.ExecuteCommand("EXECUTE ZSCriteriaGetGeneral " + opening.record));
}

} // namespace

void RegisterProspects() { RegisterOpener("SO01", open); }
