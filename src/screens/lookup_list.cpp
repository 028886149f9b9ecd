/*
 * One window class shows every lookup here; a row of a static table tells it which procedure fills
 * the grid, which controls it gets and which screens its rows open. FormCreate builds those
 * controls, and search() turns their state into the procedure's parameters and reloads the grid.
 * When browsing, choosing a row opens its record. When picking, the choice is stored, the window
 * closes and PickRecord hands it to the caller. RegisterLookups makes the same table known to the
 * openers.
 */
#include "screens/lookup_list.h"

#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "screens/openers.h"
#include "screens/record_actions.h"
#include "screens/settings.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QCheckBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>

// Windows and registered openers keep references to these rows, so the table has to stay static.
// What a row leaves out takes its default: AV02 names no kind, so it stays Link and FormCreate
// adds no record actions.
static const LookupKind lookupKinds[] = {
    {.screen = "CM01",
     .caption = "Customer Lookup",
     .procedure = "GRID_LOOKUP_CUSTOMER",
     .record = "CM02",
     .newRecord = "CM08",
     .kind = TQORContext::Customer},
    {.screen = "DV01",
     .caption = "Division Lookup",
     .procedure = "GRID_LOOKUP_DIVISION",
     .record = "DV02",
     .newRecord = "DV02",
     .kind = TQORContext::Division,
     .search = LookupKind::TextAndHidden,
     .keyColumns = "Division Name"},
    {.screen = "CT02",
     .caption = "Contact Lookup",
     .procedure = "GRID_LOOKUP_CONTACT",
     .record = "CT03",
     .newRecord = "CT03",
     .kind = TQORContext::Contact,
     .search = LookupKind::TextAndHidden,
     .keyColumns = "Phone"},
    {.screen = "AV02",
     .caption = "Vendor Lookup",
     .procedure = "GRID_LOOKUP_VENDOR",
     .record = "AV01",
     .newRecord = "AV01",
     .deleteProcedure = "DELETE_VENDOR",
     .deleteName = "Vendor"},
    {.screen = "OS01",
     .caption = "Order Search",
     .procedure = "GRID_LOOKUP_ORDERSEARCH",
     .record = "OS02",
     .newRecord = "OS03",
     .deleteProcedure = "DELETE_ORDERSEARCH",
     .deleteName = "Order Search",
     .search = LookupKind::MineOnly},
    {.screen = "ZM09",
     .caption = "ZentraMATCH Lookup",
     .procedure = "GRID_LOOKUP_ZENTRAMATCH",
     .record = "ZM06",
     .newRecord = "ZM11",
     .deleteProcedure = "DELETE_ZENTRAMATCH",
     .deleteName = "ZentraMATCH Library",
     .search = LookupKind::MineOnly},
    {.screen = "BP01",
     .caption = "Billing Profile Lookup",
     .procedure = "GRID_VWCUSTOMERBILLINGPROFILE",
     .record = "BP03",
     .newRecord = "BP03",
     .search = LookupKind::None},
    {.screen = "WS03",
     .caption = "Lookup Worksite Supplement",
     .procedure = "GRID_LOOKUP_SUPPLEMENT",
     .record = "WS01",
     .newRecord = "",
     .search = LookupKind::None},
    {.screen = "EM02",
     .caption = "Employee Lookup",
     .procedure = "GRID_LOOKUP_EMPLOYEE",
     .record = "EM01",
     .newRecord = "",
     .kind = TQORContext::Employee},
};

const LookupKind* FindLookupKind(const QString& screen) {
    for (const LookupKind& kind : lookupKinds)
        if (screen.compare(QLatin1String(kind.screen), Qt::CaseInsensitive) == 0) return &kind;
    return nullptr;
}

TvwL::TvwL(const LookupKind& kind, const QString& arguments, bool pick)
    : TBaseViewGridForm(kind.screen), kind_(kind), arguments_(arguments), pick_(pick) {
    setWindowTitle(QString::fromLatin1(kind.caption));
}

void TvwL::FormCreate() {
    // A pick from a list of kind None gets no bar. find_ and narrow_ then stay null, and search()
    // leaves their parameters out.
    if (kind_.search != LookupKind::None || !pick_) {
        auto& bar = widget("pnlTop", new QWidget);
        auto* row = new QHBoxLayout(&bar);
        row->setContentsMargins(0, 0, 0, 0);
        if (kind_.search != LookupKind::None) {
            auto* caption = new QLabel(QStringLiteral("&Find"));
            find_ = new QLineEdit;
            find_->setObjectName(QStringLiteral("pdeCriteria"));
            find_->setMaximumWidth(280);
            caption->setBuddy(find_);
            auto* button = new QPushButton(QStringLiteral("&Search"));
            connect(button, &QPushButton::clicked, this, handler([this] { search(true); }));
            row->addWidget(caption);
            row->addWidget(find_, 1);
            row->addWidget(button);
        }
        // One pointer serves two meanings: MineOnly starts ticked and narrows to the user's own
        // entries, the others start unticked and ask for hidden ones. When browsing, None gets the
        // box too.
        if (kind_.search != LookupKind::Text) {
            const bool mine = kind_.search == LookupKind::MineOnly;
            narrow_ = new QCheckBox(mine ? QStringLiteral("&My Own Only") : QStringLiteral("Show &Hidden Items"));
            narrow_->setChecked(mine);
            connect(narrow_, &QCheckBox::clicked, this, handler([this] { search(false); }));
            row->addSpacing(18);
            row->addWidget(narrow_);
        }
        row->addStretch(1);
    }
    TBaseViewGridForm::FormCreate();
    viewGridSQL().SetQORSQLProcedure(QString::fromLatin1(kind_.procedure));
    if (*kind_.newRecord && !pick_) NewItem();
    if (*kind_.deleteProcedure) menu().addItem(QStringLiteral("Delete..."), [this] { deleteRow(); });
    if (!pick_) KeepListOpenBox();
    if (kind_.kind == TQORContext::Link) return;
    const auto key = [this] { return RowKey(); };
    const auto done = [this] { ActionDone(false); };
    viewGridSQL().SetRowMenu([this, key, done](QMenu& menu) { AddRecordActions(menu, kind_.kind, key, done); });
    AddRecordActions(menu(), kind_.kind, key, done);
    menu().OptionsMenu()->setVisible(true);
}

void TvwL::FormShow() {
    TBaseViewGridForm::FormShow();
    if (find_) find_->setFocus();
    // A lookup opens empty and waits for a name; a list that can't be searched, or shows one's own, is there at once.
    if (kind_.search == LookupKind::None || kind_.search == LookupKind::MineOnly || !arguments_.isEmpty())
        search(false);
}

// Takes a single word of plain letters: " Smith " fills in Smith, while "CM02" and "Van Dyke"
// leave the box as it was. It doesn't start a search.
void TvwL::SetInitialSearch(const QString& text) {
    static const QRegularExpression letters(QStringLiteral("^[A-Za-z]+$"));
    if (find_ && letters.match(text.trimmed()).hasMatch()) find_->setText(text.trimmed());
}

// The parameters go by position, so their order has to match the procedure: the find text, then
// the opener's arguments, then what the check box says.
void TvwL::search(bool askBeforeAll) {
    if (searching_) return;
    const QString text = find_ ? find_->text().trimmed() : QString();
    // The button and Enter ask; the check box, refresh and the reload after a deletion don't.
    // find_ needs no test inside, as both callers that ask depend on the find box.
    if (askBeforeAll && text.isEmpty() && Settings.warnBeforeAllRows &&
        !confirm(QStringLiteral("No search criteria has been entered.\rDisplay all rows?"))) {
        find_->setFocus();
        return;
    }
    // Resets the flag on every way out, also when the query throws; otherwise one failed search
    // would block all later ones.
    const QScopedValueRollback searching(searching_, true);
    WaitCursor wait;
    QStringList arguments;
    if (find_) arguments.append(NULLorQuotedStr(text));
    if (!arguments_.isEmpty()) arguments.append(arguments_);
    // Unticked, MineOnly sends one argument fewer rather than an empty user. The other kinds send
    // their bit whether it is ticked or not.
    if (kind_.search == LookupKind::MineOnly) {
        if (narrow_->isChecked()) arguments.append(QuotedStr(User.ID));
    } else if (narrow_) {
        arguments.append(SQLBit(narrow_->isChecked()));
    }
    viewGridSQL().SetQORSQLParameters(arguments.join(QStringLiteral(", ")));
    viewGridSQL().RefreshSQL();
    ShowCount(QStringLiteral("entry matches your search criteria"),
              QStringLiteral("entries match your search criteria"));
    if (find_) find_->setFocus();
}

void TvwL::EnableDisable() {
    TBaseViewGridForm::EnableDisable();
    if (QAction* remove = menu().MenuItemByCaption(QStringLiteral("Delete")))
        remove->setEnabled(viewGridSQL().GetRowCount() > 0 && MayDelete());
    if (QAction* add = menu().MenuItemByCaption(QStringLiteral("New")))
        add->setEnabled(CanOpen(QLatin1String(kind_.newRecord)));
}

void TvwL::mnuSelectClick() {
    // Higher security values mean less access, so >= refuses NoAccess and whatever ranks beyond
    // it. An empty list has no row to read a key from.
    if (viewGridSQL().GetRowCount() == 0 ||
        QORSecurityManager.GetFormIDSecurity(QLatin1String(kind_.record)) >= TQORSecurityType::NoAccess)
        return;
    if (!pick_) return open(kind_.record, RowKey());
    // The name is the cell at index 1 whatever its caption, so a procedure that feeds a pick must
    // keep it there. The further columns go by caption, in the order of keyColumns: a contact
    // returns one, its phone.
    picked_ = {.id = RowKey(), .name = viewGridSQL().CellAt(1)};
    for (const QString& caption : QString::fromLatin1(kind_.keyColumns).split(u';', Qt::SkipEmptyParts))
        picked_.further.append(viewGridSQL().CellText(caption));
    setResult(Accepted);
    close();
}

void TvwL::mnuNewClick() { open(kind_.newRecord, {}); }

void TvwL::open(const char* screen, const QString& key) {
    if (OpenScreen({.screen = QLatin1String(screen), .record = key})) ActionDone(false);
}

void TvwL::deleteRow() {
    if (!confirm(QStringLiteral("You are about to remove this %1 entry. \rContinue with delete?")
                     .arg(QLatin1String(kind_.deleteName))))
        return;
    WaitCursor wait;
    db1.Execute(QStringLiteral("EXECUTE %1 %2").arg(QLatin1String(kind_.deleteProcedure), QuotedStr(RowKey())));
    search(false);
}

bool TvwL::FormKeyDown(QKeyEvent& key) {
    // Enter searches while the cursor is in the find box, and returning here keeps the base class
    // from handling the same key as well.
    if ((key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && find_ && find_->hasFocus()) {
        search(true);
        return true;
    }
    return TBaseViewGridForm::FormKeyDown(key);
}

void ShowLookup(const QString& screen, const QString& arguments) {
    if (const LookupKind* kind = FindLookupKind(screen)) ShowScreen<TvwL>(screen, *kind, arguments);
}

// Empty means that nothing was picked: an unknown screen, no window to be had, a dialog that
// wasn't accepted or a row without a key. The result is a copy, as the list ends with the
// function.
std::optional<Picked> PickRecord(const QString& screen, const QString& arguments, const QString& find) {
    const LookupKind* kind = FindLookupKind(screen);
    if (!kind || g_wq.NewWindow() < 0) return {};
    TvwL list(*kind, arguments, true);
    list.SetInitialSearch(find);
    if (list.ShowModal() != QDialog::Accepted || list.picked().id.isEmpty()) return {};
    return list.picked();
}

void RegisterLookups() {
    // `kind` refers to the table's row itself, so the captured reference stays valid after the
    // loop; a copy as loop variable would leave each opener with a dangling one.
    for (const LookupKind& kind : lookupKinds)
        RegisterOpener(QString::fromLatin1(kind.screen),
                       [&kind](const Opening&) { ShowScreen<TvwL>(QString::fromLatin1(kind.screen), kind); });
}
