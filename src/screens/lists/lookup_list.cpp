/*
 * Runs every lookup list, either as a window to work from or as a modal one that returns a picked
 * record. The LookupKind decides what is built: Find box, check box, menus and arguments. Searches
 * go through search(), which fills the grid and remembers the text in found_; Enter compares with
 * it to tell a new search from the choice of a row. ShowLookup() opens the first sort of window,
 * PickRecord() the second, and RegisterLookups() has to run before other screens can open a list
 * by its screen.
 */
#include "screens/lists/lookup_list.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "screens/forms/record_use.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QCheckBox>
#include <QFocusEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QScopedValueRollback>

TvwL::TvwL(const LookupKind& kind, const Opening& opening, bool pick)
    : TBaseViewGridForm(kind.screen), kind_(kind), opening_(opening), pick_(pick) {
    setWindowTitle(QString::fromLatin1(kind.caption));
}

static bool isTempBuddy(const ListAction& action) { return QLatin1String(action.screen) == "TEMPBUDDY"; }

static bool isOffered(const ListAction& action) { return !isTempBuddy(action) || EnableTempBuddyMenu(); } // in this office

void TvwL::FormCreating() {
    searchPanel();
    TBaseViewGridForm::FormCreating();
    QString procedure = QString::fromLatin1(kind_.procedure);
    // The variant of the procedure has to take the same arguments, as parameters() makes no
    // difference between them.
    if (procedure == "GRID_PLANNER_PENDING" && db1.Config(Key::ShowExtraNumbers)) procedure += "_EXTRA_NUMBERS";
    viewGridSQL().SetQORSQLProcedure(procedure);

    // A searchable list that picks has no New entry, though F4 may still add where the kind allows
    // it.
    if (*kind_.newRecord && (!pick_ || !kind_.finds)) NewItem(QLatin1String(kind_.newRecord));
    if (*kind_.deleteProcedure && !pick_) menu().addItem("Delete...", [this] { deleteRows(); });
    // The handlers keep a reference to the action, which is sound only because it lies in a static
    // table and not in the loop.
    for (const ListAction& action : kind_.actions) {
        if (action.place != ListAction::Side || !isOffered(action)) continue;
        menu().addItem(QLatin1String(action.caption), [this, &action] { (this->*action.run)(); });
        if (isTempBuddy(action)) viewGridSQL().EnableTempBuddy = true;
    }
    // Without a context and without actions the menu would be empty, so the rows get none.
    if (kind_.kind != TQORContext::Link || !kind_.actions.empty()) SetRowActions([this](QMenu& menu) { fillRowMenu(menu); });
    if (!pick_) KeepListOpenBox();
    ShowChangesOf(QLatin1String(kind_.record) + u' ' + table(), QLatin1String(kind_.others));
}

// Link means that the kind has no context to take a table from; the vendors, for instance, name
// "VendorAffiliated" themselves.
QString TvwL::table() const { return kind_.kind == TQORContext::Link ? QString::fromLatin1(kind_.table) : TableOf(kind_.kind); }

namespace {

// Whoever comes back, from a record or another page, types the next name over the one that was searched for.
class FindEdit : public QLineEdit {
public:
    explicit FindEdit(const QString& found) : found_(found) {}

protected:
    void focusInEvent(QFocusEvent* event) override {
        QLineEdit::focusInEvent(event);
        // A click sets the cursor where the user wants it, and closing a popup leaves the
        // selection alone. Text that was altered since the last search isn't selected either.
        if (event->reason() != Qt::MouseFocusReason && event->reason() != Qt::PopupFocusReason && text().trimmed() == found_) selectAll();
    }

private:
    // A reference to the form's own found_, so it follows each search without being told.
    const QString& found_;
};

} // namespace

// Tries the present search first and keeps it if the row is there; otherwise the Find box is
// emptied and all rows are searched. That second try needs a kind with a Find box.
void TvwL::GoTo(const QString& caption, const QString& key) {
    search(false);
    if (viewGridSQL().SelectRow({caption}, {key})) return;
    find_->clear();
    search(false);
    viewGridSQL().SelectRow({caption}, {key});
}

// The Find box with its button, and the box beside it.
void TvwL::searchPanel() {
    // find_ and narrow_ are set only for kinds that have them, so other methods test find_ or the
    // kind before using them.
    if (!kind_.finds && kind_.box == LookupKind::NoBox) return;
    auto& panel = widget("pnlTop", new QWidget);
    auto* row = new QHBoxLayout(&panel);
    row->setContentsMargins(0, 0, 0, 0);
    if (kind_.finds) {
        auto* caption = new QLabel(QLatin1String(kind_.label));
        find_ = new FindEdit(found_);
        find_->setObjectName("pdeCriteria");
        find_->setMaximumWidth(280);
        caption->setBuddy(find_);
        auto* button = new QPushButton("&Search");
        connect(button, &QPushButton::clicked, this, handler([this] { search(true); }));
        row->addWidget(caption);
        row->addWidget(find_, 1);
        StepRowsFrom(*find_);
        row->addWidget(button);
        row->addSpacing(18);
    }
    if (kind_.box != LookupKind::NoBox) {
        const bool mine = kind_.box == LookupKind::MineOnly;
        narrow_ = new QCheckBox(QLatin1String(kind_.boxCaption));
        narrow_->setObjectName(mine ? "pdckMineOnly" : "ShowHiddenCheckbox");
        narrow_->setChecked(mine);
        // `clicked` comes from the user alone, so ticking the box in code starts no search.
        connect(narrow_, &QCheckBox::clicked, this, handler([this] { search(false); }));
        row->addWidget(narrow_);
    }
    row->addStretch(1);
}

static bool isSmallAgency() { return db1.ExecuteCommand("SELECT COUNT(*) FROM EmployeeMaster").toInt() <= 1000; }

void TvwL::FormShow() {
    if (kind_.box == LookupKind::MineOnly && !opening_.owner.isEmpty()) setWindowTitle("Assign ZentraMATCH to Order");
    // "Smith" is put into the box and searched for; a text with a digit in it, such as "10000001",
    // is not.
    const bool isNamed = find_ && DigitsOnly(initialSearch).isEmpty() && !initialSearch.isEmpty(); // a key is not
    if (isNamed) find_->setText(initialSearch);
    (find_ ? static_cast<QWidget*>(find_) : &viewGridSQL())->setFocus();
    if (find_) viewGridSQL().SetEmptyText("Type what you are looking for, then press Enter");
    // A lookup opens empty and waits for a name; a list that can't be searched, or shows one's own, is there at once,
    // and so is a page of a small agency's main window.
    if (!find_ || isNamed || kind_.box == LookupKind::MineOnly || (IsDocked() && isSmallAgency())) search(false);
    // Must follow the search. The last column is taken for the key; where the list opened empty
    // there is no row to select.
    if (!opening_.record.isEmpty()) viewGridSQL().SelectRow({viewGridSQL().Layout().columns.last().caption}, {opening_.record});
}

// The order is fixed by the procedures: the text, then what the kind adds, then the check box.
// "Smith" in ZM09 gives "'Smith', 'U1'" for a user U1 while the box is ticked, and just "'Smith'"
// when it isn't. An empty text is passed as NULL.
QString TvwL::parameters(const QString& find) const {
    QStringList arguments;
    if (find_) arguments.append(NULLorQuotedStr(find));
    if (kind_.arguments) arguments.append(kind_.arguments(opening_));
    // Passed whether ticked or not, unlike the user below, whose argument is left out when the box
    // is off.
    if (kind_.box == LookupKind::Hidden) arguments.append(SQLBit(narrow_->isChecked()));
    if (kind_.box == LookupKind::MineOnly && narrow_->isChecked()) arguments.append(QuotedStr(User.ID));
    return arguments.join(", ");
}

// Every search finds a record by its key.
bool TvwL::RefreshRow(const QString& key) { return find_ && viewGridSQL().RefreshRow(key, parameters(key)); }

void TvwL::search(bool askBeforeAll) {
    // A search that is set off while another one runs is dropped. The flag below is put back even
    // if the query throws.
    if (searching_) return;
    const QString text = find_ ? find_->text().trimmed() : QString();
    // The question comes only if all of this holds: the caller wants it, no text is given, the
    // kind asks and the office has it switched on. Callers that want it must have a Find box,
    // which gets the focus back after a no.
    if (askBeforeAll && text.isEmpty() && kind_.asksBeforeAll && db1.Config(Key::LookUpsDisplayAllWarning) && !AllRowsPrompt()) {
        find_->setFocus();
        return;
    }
    const QScopedValueRollback searching(searching_, true);
    const WaitCursor wait;
    viewGridSQL().RefreshSQL(parameters(text));
    // Set after the query, so one that throws leaves the former text, and Enter won't take a row
    // for a search that failed.
    found_ = text;
    rowChosen = false;
    const QAction* add = menu().MenuItemByCaption("New"); // what an empty list says leads there
    QString none = !text.isEmpty()           ? QString("No ") + QLatin1String(kind_.found[0])
                   : add && add->isEnabled() ? QString(QLatin1String(kind_.none))
                                             : QString();
    // Only a text of exactly eight digits that found nothing is tried as a key of another branch;
    // the second query is spared otherwise.
    if (viewGridSQL().GetRowCount() == 0 && text.size() == 8 && DigitsOnly(text) == text &&
        IsOfAnotherBranch(ContextLetters(kind_.kind), text))
        none = "This record belongs to another branch";
    ShowCount(QLatin1String(kind_.found[0]), QLatin1String(kind_.found[1]), none);
    if (!find_) return;
    find_->setFocus();
    find_->selectAll(); // the next name takes its place
}

// --- What the rows offer

bool TvwL::isAllowed(const ListAction& action) const {
    // An empty screen or right asks for nothing, so an action with neither is allowed.
    if (*action.screen && !CanOpen(QLatin1String(action.screen))) return false;
    return !*action.right || QORSecurityManager.HasFullObjectSecurity(QLatin1String(action.right));
}

void TvwL::fillRowMenu(QMenu& menu) {
    AddRecordActions(
        menu, kind_.kind, [this] { return RowKey(); }, [this] { ActionDone(false); });
    // Without billing there is no summary of it.
    if (viewGridSQL().Layout().indexOf("Billing") >= 0 && viewGridSQL().GetRow() > 0 && viewGridSQL().CellText("Billing") == u'0')
        for (QAction* item : menu.actions())
            if (item->text().remove(u'&') == "Billing Profile Summary") item->setEnabled(false);
    if (!menu.isEmpty()) menu.addSeparator();
    // What the office doesn't offer is left out; what the user may not do is shown but disabled.
    for (const ListAction& action : kind_.actions)
        if (action.place == ListAction::Rows && isOffered(action))
            menu.addAction(QLatin1String(action.caption), &menu, handler([this, &action] { (this->*action.run)(); }))
                ->setEnabled(isAllowed(action));
}

// OS01 with its box unticked lets nobody delete, while ZM09 still lets administrators. Lists
// without the "mine only" box allow it here, and other checks follow in deleteRows().
bool TvwL::mayDeleteRows() const {
    if (!opening_.owner.isEmpty() && kind_.box == LookupKind::MineOnly) return false; // bound to an order
    return kind_.box != LookupKind::MineOnly || narrow_->isChecked() ||
           (kind_.deletes == LookupKind::AdministratorsAll && User.IsAdministrator);
}

void TvwL::EnableDisable() {
    const TQORGridSQL& grid = viewGridSQL();
    const bool rows = grid.GetRowCount() > 0;
    if (QAction* remove = menu().MenuItemByCaption("Delete")) remove->setVisible(mayDeleteRows());
    allowDelete(rows);
    // Entries are found again by caption. Only for emailing are the rows also searched for an
    // address, after the cheaper tests.
    for (const ListAction& action : kind_.actions)
        if (QAction* item = action.place == ListAction::Side ? menu().MenuItemByCaption(QLatin1String(action.caption)) : nullptr)
            item->setEnabled(rows && isAllowed(action) && (action.run != &TvwL::emailTicked || anyAddress()));
    if (QAction* rename = menu().MenuItemByCaption("Rename")) rename->setVisible(mayDeleteRows());
}

void TvwL::mnuSelectClick() {
    // Picking, too, requires the right to the form of the record.
    if (viewGridSQL().GetRowCount() == 0 || !QORSecurityManager.HasFormIDSecurity(QLatin1String(kind_.record))) return;
    if (!pick_ && kind_.kind == TQORContext::Link) return openRecord(kind_.record, RowKey());
    if (!pick_) { // refused, or gone: the list stays for another row
        if (OpenMaster(kind_.kind, RowKey())) ActionDone(false);
        return;
    }
    // Filled before the window closes, since PickRecord() reads it afterwards.
    picked_ = {.id = RowKey(), .name = viewGridSQL().CellText(QLatin1String(kind_.name))};
    for (const QString& caption : QString::fromLatin1(kind_.further).split(u';', Qt::SkipEmptyParts))
        picked_.further.insert(caption, viewGridSQL().CellText(caption));
    setResult(Accepted);
    close();
}

void TvwL::mnuNewClick() {
    if (!pick_) return openRecord(kind_.newRecord, {});
    // What the caller wants doesn't exist yet: it is made now, and the caller is told its key then.
    OpenScreen({.screen = QLatin1String(kind_.newRecord), .owner = opening_.owner, .added = opening_.added});
    reject();
}

void TvwL::openRecord(const char* screen, const QString& key, const char* detail) {
    // An empty detail falls back to the one the list was opened with; `detail` itself may not be
    // null.
    const QString mode = *detail ? QString::fromLatin1(detail) : opening_.detail;
    if (Opens({.screen = QLatin1String(screen), .record = key, .owner = opening_.owner, .detail = mode})) ActionDone(false);
}

void TvwL::deleteRows() {
    // The list may follow what others store while the question is open.
    const QStringList keys = kind_.deletes == LookupKind::Ticked ? viewGridSQL().CheckedKeys() : QStringList{RowKey()};
    if (!confirm(QString("You are about to remove this %1 entry. \rContinue with delete?").arg(QLatin1String(kind_.deleteName)))) return;
    // Checked after the question, so work that began while it was open still counts.
    if (!NobodyWorksOn(kind_.kind, keys, table())) return;
    const WaitCursor wait;
    for (const QString& key : keys) db1.Execute(QString("EXECUTE %1 %2").arg(QLatin1String(kind_.deleteProcedure), QuotedStr(key)));
    // Closes the windows of the deleted records before other lists are told.
    for (TBForm* window : g_wq.forms()) // that shows what is gone
        if (window->GetScreenID() == QLatin1String(kind_.record) && keys.contains(window->Key())) g_wq.CloseForm(window);
    // Told without a key, as several records may be gone.
    recordChanges.Tell(table(), {}, this);
    search(false);
}

bool TvwL::FormKeyDown(QKeyEvent& key) {
    if ((key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && find_ && focusWidget() == find_) {
        const QString text = find_->text().trimmed();
        // rowChosen is used up by each Enter, whichever way it goes. When picking, "Smith" and
        // Enter searches, and a second Enter with the text unchanged takes the selected row;
        // elsewhere a row must have been chosen first, or the search is repeated.
        const bool chosen = std::exchange(rowChosen, false) || (pick_ && !text.isEmpty());
        if (chosen && text == found_ && viewGridSQL().GetRow() > 0)
            mnuSelectClick(); // who is needed elsewhere, or was chosen with the arrows, has been found already
        else
            search(true);
        return true;
    }
    // The key counts as handled even if the user may not add.
    if (key.key() == Qt::Key_F4 && key.modifiers() == Qt::NoModifier && kind_.addsWhenPicking) {
        if (MayAdd(QLatin1String(kind_.newRecord))) mnuNewClick();
        return true;
    }
    return TBaseViewGridForm::FormKeyDown(key);
}

void ShowLookup(const Opening& list) {
    // The name is built from the table's spelling of the screen, so a request in other letter case
    // gets the same one, and each owner a separate one.
    if (const LookupKind* kind = FindLookupKind(list.screen)) ShowScreen<TvwL>(QString::fromLatin1(kind->screen) + list.owner, *kind, list);
}

// Returns nothing for an unknown screen, when no further window may open, when the user gives up,
// or when the chosen row has no key.
std::optional<Picked> PickRecord(const Opening& list, const QString& find) {
    const LookupKind* kind = FindLookupKind(list.screen);
    if (!kind || g_wq.NewWindow() < 0) return {};
    TvwL form(*kind, list, true);
    form.initialSearch = find.trimmed();
    if (form.ShowModal() != QDialog::Accepted || form.picked().id.isEmpty()) return {};
    return form.picked();
}

void RegisterLookups() {
    for (const LookupKind& kind : LookupKinds()) RegisterOpener(QString::fromLatin1(kind.screen), ShowLookup);
}
