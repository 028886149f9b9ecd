/*
 * Shows the hits of one text search in a grid, beside the text of the current hit with the
 * searched words highlighted. Refresh reads the criteria again, refills the grid and then brings
 * count and text up to date. A click goes through the timer reading_ to showText, which picks
 * history entry, biography or resume by the row's object type. The hits lie in
 * WORK_ZentraSearchResults under the search key, so removing rows and closing the window both
 * delete there. The highlight colour is shared by the windows of this kind.
 */
#include "matching/text_search/results.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "matching/search_words.h"
#include "matching/text_search/windows.h"
#include "screens/history/resume.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QColorDialog>
#include <QKeyEvent>
#include <QMenu>

#include <algorithm>

static QColor markColour = Qt::yellow; // what the user chose last holds until the program ends

// A window that is already open holds rows of an earlier run and is refreshed here on request; a
// new one reads its rows in FormShow.
void LoadZentraSearchResultsForm(const QString& search, bool refresh) {
    auto* open = g_wq.FindForm<TfrmZentraSearchResults>(search);
    if (open && refresh) open->Refresh();
    ShowScreen<TfrmZentraSearchResults>(search, search);
}

void TfrmZentraSearchResults::FormCreate() {
    MainPager.addTab(search_.FindsEntries() ? "Summary" : "Resume / BIO");
    MainPager.addTab("Details");
    MainPager.setExpanding(false);
    connect(&MainPager, &QTabBar::currentChanged, this, [this](int tab) { showDetails(tab == 1); });

    viewGridSQL.setObjectName("viewGridSQL");
    viewGridSQL.SetQORSQLProcedure(search_.FindsEntries() ? "GRID_vwZentraSearchHeteroResultList" : "GRID_vwZentraSearchResultList");
    viewGridSQL.SetQORSQLParameters(QuotedStr(search_.key));
    viewGridSQL.SetEmptyText("Nothing was found: Change Search tries other words or other places");
    viewGridSQL.SetRowMenu([this](QMenu& menu) { fillRowMenu(menu); });
    // Each click restarts the zero timer, so clicks that are handled in one go lead to a single
    // reading of the text, after the grid has moved on.
    connect(&viewGridSQL, &TQORGridSQL::clicked, this, [this] { reading_.start(0); });
    connect(&viewGridSQL, &TQORGridSQL::checked, this, handler([this] { enableCommands(); }));
    connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, [this] { MainPager.setCurrentIndex(1 - MainPager.currentIndex()); });
    // An empty key doesn't say who has changed, so the list is read again; with a key that happens
    // only if SelectRow finds the employee in it.
    recordChanges.Listen(this, "EmployeeMaster", [this](const QString& key, QObject*) {
        if (key.isEmpty() || viewGridSQL.SelectRow({"Employee ID"}, {key}, false)) Refresh();
    });
    reading_.setSingleShot(true);
    connect(&reading_, &QTimer::timeout, this, handler([this] { showText(); }));

    pdeResumeBIORTF.setObjectName("pdeResumeBIORTF");
    pdeResumeBIORTF.setReadOnly(true);
    pdeResumeBIORTF.setContextMenuPolicy(Qt::CustomContextMenu);
    connect(&pdeResumeBIORTF, &QWidget::customContextMenuRequested, this, handler([this] {
        QMenu menu;
        fillRowMenu(menu);
        menu.exec(QCursor::pos());
    }));
    Splitter1.addWidget(&viewGridSQL);
    Splitter1.addWidget(&pdeResumeBIORTF);
    Splitter1.setChildrenCollapsible(false);
    Splitter1.setSizes({600, 480});
    Splitter1.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    lblCount.setTextFormat(Qt::PlainText);
    // While the text is open outside, content and menu are disabled; once it is closed the text is
    // read again, since it may have been changed there.
    outside_.OpenedOrClosed = [this] {
        content().setEnabled(!outside_.IsOpen());
        menu().setEnabled(!outside_.IsOpen());
        if (!outside_.IsOpen()) showText();
    };
    makeMenu();
    setMinimumSize(500, 500);
    resize(1240, 700);
}

void TfrmZentraSearchResults::FormShow() {
    Refresh();
    viewGridSQL.setFocus();
}

// Its hits go with the window; who opens the search again runs it again.
bool TfrmZentraSearchResults::FormCloseQuery() {
    if (outside_.IsOpen()) {
        inform("Please complete working on the text currently open in Word before closing this window");
        return false;
    }
    // The hits are deleted last, after the grid and the base form have agreed to close; a window
    // that stays open keeps its rows.
    if (viewGridSQL.CancelGrid() || !TBaseScrollForm::FormCloseQuery()) return false;
    db1.Execute("DELETE FROM WORK_ZentraSearchResults WHERE SearchKey = " + QuotedStr(search_.key));
    return true;
}

bool TfrmZentraSearchResults::FormKeyDown(QKeyEvent& key) {
    if (key.modifiers() == Qt::NoModifier && key.key() == Qt::Key_F11) return go(-1), true;
    if (key.modifiers() == Qt::NoModifier && key.key() == Qt::Key_F12) return go(1), true;
    // Qt numbers letters, digits, Escape, Return and the arrow keys below Key_F6, so these go
    // straight to the base form.
    if (key.key() >= Qt::Key_F6 && doRecordAction(key.keyCombination())) return true;
    return TBaseScrollForm::FormKeyDown(key);
}

// --- What is shown

void TfrmZentraSearchResults::Refresh() {
    const WaitCursor wait;
    // Read before the rest, because the same key may by now stand for other words, and both the
    // count line and the highlighting use them.
    search_ = GetZentraSearchCriteria(search_.key);
    viewGridSQL.RefreshSQL();
    showCount();
    showText();
}

void TfrmZentraSearchResults::showCount() {
    const int rows = viewGridSQL.GetRowCount();
    lblCount.setText(QString("\"%1\" found %2 %3").arg(search_.words, houseLocale.toString(rows), rows == 1 ? "match" : "matches"));
    // Without rows there are no details to show, so the second tab can't be chosen.
    MainPager.setTabEnabled(1, rows > 0);
}

void TfrmZentraSearchResults::showText() {
    reading_.stop(); // it is read now
    const WaitCursor wait;
    // Without a current row the text is emptied, so that nothing of a former hit stays beside the
    // list.
    if (viewGridSQL.GetRow() < 1)
        pdeResumeBIORTF.setContent({});
    else if (isEntry())
        pdeResumeBIORTF.setContent(
            db1.Query("EXECUTE QORZS_DISPLAY_HISTORY " + QuotedStr(cell("History ID"))).joinedRows("\n").join(QString()).toUtf8());
    else
        pdeResumeBIORTF.setContent(isBiography() ? ReadBiography(employee()) : ReadResume(employee()));
    pdeResumeBIORTF.fitTables();
    pdeResumeBIORTF.highlight(KeyWordsOf(search_.words), markColour);
    enableCommands();
}

// The list with all its columns, or beside the text.
void TfrmZentraSearchResults::showDetails(bool details) {
    pdeResumeBIORTF.setVisible(!details);
    viewGridSQL.setFocus();
}

// People's hits belong to the employee. For a history entry the number in the Owner column selects
// the kind of record and the column with its key; an unlisted number gives the default Owner, an
// employee with an empty key.
TfrmZentraSearchResults::Owner TfrmZentraSearchResults::owner() const {
    if (!isEntry()) return {TQORContext::Employee, employee()};
    static const struct {
        const char* number;
        TQORContext kind;
        const char* column;
    } kinds[] = {{"1020", TQORContext::Customer, "Customer ID"},     {"1021", TQORContext::Division, "Division ID"},
                 {"1022", TQORContext::Contact, "Contact ID"},       {"1023", TQORContext::Order, "Order ID"},
                 {"1024", TQORContext::Assignment, "Assignment ID"}, {"1025", TQORContext::Employee, "Employee ID"}};
    for (const auto& each : kinds) {
        if (cell("Owner") != each.number) continue;
        const QString key = cell(each.column);
        // A key of more than eight characters with a leading C is a career order and loses that
        // letter: C00012345 becomes 00012345. With eight characters or fewer it stays an ordinary
        // order.
        if (each.kind == TQORContext::Order && key.startsWith('C') && key.size() > 8) return {TQORContext::CareerOrder, key.mid(1)};
        return {each.kind, key};
    }
    return {};
}

// From the last one on to the first.
void TfrmZentraSearchResults::go(int step) {
    const int rows = viewGridSQL.GetRowCount();
    // Rows count from 1, hence the shift by one on both sides; adding rows keeps the remainder
    // from going negative. With 5 rows, row 1 and step -1 give (1 - 1 - 1 + 5) % 5 + 1 = 5, and
    // row 5 with step 1 gives 1.
    if (rows > 0) viewGridSQL.SetRow((viewGridSQL.GetRow() - 1 + step + rows) % rows + 1);
}

// --- The list

QStringList TfrmZentraSearchResults::People(bool marked) const {
    QStringList people = marked ? viewGridSQL.CheckedValues("Employee ID", "Select") : QStringList{employee()};
    // Rows without an employee and second hits of the same person drop out, so the result may be
    // shorter than the rows marked, or empty.
    people.removeAll(QString());
    people.removeDuplicates();
    return people;
}

void TfrmZentraSearchResults::remove(QList<int> rows) {
    if (rows.isEmpty()) return;
    const WaitCursor wait;
    // The row above the first one removed, at least 1. If rows 4 to 6 of 6 go, this is 3, which is
    // also the last row left.
    const int next = std::max(rows.first() - 1, 1);
    QStringList hits;
    // The keys are collected before anything is deleted, because row numbers hold only for the
    // list as it stands now.
    for (const int row : rows) hits += viewGridSQL.CellText(search_.FindsEntries() ? "ObjectKey" : "Employee ID", row);
    db1.Execute(QString("DELETE FROM WORK_ZentraSearchResults WHERE SearchKey = %1 AND ObjectKey IN (%2)")
                    .arg(QuotedStr(search_.key), BuildSQLInList(hits)));
    viewGridSQL.RefreshSQL();
    viewGridSQL.SetRow(std::min(next, viewGridSQL.GetRowCount())); // whose text follows
    showCount();
}

void TfrmZentraSearchResults::removeRange(int first, int last) {
    QList<int> rows;
    // A first below 1 is raised to 1; if first lies beyond last the list stays empty and remove
    // does nothing.
    for (int row = std::max(first, 1); row <= last; ++row) rows += row;
    remove(rows);
}

void TfrmZentraSearchResults::mark(const char* address, bool marked) {
    for (int row = 1; row <= viewGridSQL.GetRowCount(); ++row)
        if (!viewGridSQL.CellText(address, row).isEmpty()) viewGridSQL.SetCellText("Select", SQLBit(marked), row);
    enableCommands();
}

void TfrmZentraSearchResults::chooseColour() {
    const QColor chosen = QColorDialog::getColor(markColour, this);
    // The dialog returns an invalid colour when it is cancelled; the old one then stays.
    if (!chosen.isValid()) return;
    markColour = chosen;
    showText();
}
