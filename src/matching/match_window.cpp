/*
 * Builds the match window and keeps its list, title, notes and status line in step with the
 * database. FormCreate places the widgets and connects them, then FormShow fills them through
 * refresh, which is also where news from other windows ends up. A refresh reads the match first,
 * then the candidates; when the grid reports that it is done, fitColumns adapts the columns and
 * showExport the line about calls. Clicking a row runs showCandidate, which writes the notes and
 * the status line. The match, its rules and the call service are shared state, renewed by these
 * steps.
 */
#include "matching/match_window.h"

#include "controls/widgets/side_menu.h"
#include "core/errors.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/read_together.h"
#include "matching/calling/export.h"
#include "matching/search_columns.h"
#include "screens/records/recent_orders.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QLabel>
#include <QStatusBar>
#include <QTableView>

void TfrmZentraMatchOrder::FormCreate() {
    placeExport();
    placeLists();
    connectList();
    if (match_.isCareerOrder) showAgenda();
    // Commands depend on whether a resume is open outside, so they are looked at again at each
    // opening and closing.
    resumes_.outside.OpenedOrClosed = [this] { lockCommands(); };
    makeMenu();
    menu().setFixedWidth(152);
    resize(1340, 740);
    listenForNews();
}

void TfrmZentraMatchOrder::placeExport() {
    auto* row = new QHBoxLayout(&pnlExport);
    row->setContentsMargins(0, 0, 0, 4);
    row->addWidget(&exported_);
    results_.setToolTip("Get the latest call results");
    details_.setToolTip("Show detailed information about the broadcast");
    for (TQORHoverLabel* link : {&results_, &details_}) {
        row->addSpacing(18);
        row->addWidget(link);
    }
    connect(&results_, &TQORHoverLabel::clicked, this, handler([this] {
        // The service and broadcast are read at the click, so they are those that showExport found
        // last. Only a successful call is worth a new reading of the list.
        if (AskCallService({.vendor = service_, .broadcast = broadcast_})) refresh();
    }));
    connect(&details_, &TQORHoverLabel::clicked, this, handler([this] { ShowBroadcast(export_); }));
    row->addStretch(1);
}

void TfrmZentraMatchOrder::placeLists() {
    viewGridSQL.setObjectName("viewGridSQL");
    Memo1.setObjectName("Memo1");
    Memo1.setReadOnly(true);
    Memo1.setProperty("reading", true);
    auto* below = new QWidget; // notes on who may be assigned, or what is planned for a career order
    auto* column = new QVBoxLayout(below);
    column->setContentsMargins(0, 4, 0, 0);
    if (match_.isCareerOrder) {
        column->addWidget(new QLabel(" Calendar Items For This Career Order"));
        column->addWidget(&viewGridSQLAgenda);
    } else {
        column->addWidget(&Memo1);
    }
    Splitter1.addWidget(&viewGridSQL);
    Splitter1.addWidget(below);
    Splitter1.setChildrenCollapsible(false);
    // Index 0 is the candidate list: it takes the extra height when the window grows, and the part
    // below keeps its own.
    Splitter1.setStretchFactor(0, 1);
    Splitter1.setSizes({560, match_.isCareerOrder ? 130 : 88});
    below->setMinimumHeight(50);
    // Notes and agenda both concern an order, so a list of its own has the whole height for
    // candidates.
    below->setVisible(hasOrder());
    (match_.isCareerOrder ? static_cast<QWidget&>(Memo1) : viewGridSQLAgenda).hide(); // only one of them has a place

    Memo1.setPlaceholderText("Reasons not to assign the current candidate appear here");
    name_.setMinimumWidth(150);
    status().addWidget(&name_);
    status().addWidget(&line_, 1);
}

void TfrmZentraMatchOrder::connectList() {
    viewGridSQL.SetQORSQLProcedure("GRID_vwZentraMATCH");
    // Without an order the second parameter is NULL.
    viewGridSQL.SetQORSQLParameters(QuotedStr(match_.key) + ", " + NULLorQuotedStr(match_.order));
    viewGridSQL.SetSaveCurrentSortOrder(false);
    viewGridSQL.SetRowMenu([this](QMenu& menu) { fillRowMenu(menu); });
    viewGridSQL.SetColumnMenu([this](QMenu& menu, const QString& caption) {
        // Choosing columns changes what is saved with the match, so the entries are there only for
        // those who may save; each change reads the list again.
        if (MaySave()) columns_.AddTo(menu, caption, [this] { refresh(); });
    });
    connect(&viewGridSQL, &TQORGridSQL::sqlDone, this, handler([this] { fitColumns(); }));
    connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] { showCandidate(); }));
    connect(&viewGridSQL, &TQORGridSQL::checked, this, handler([this] { enableCommands(); }));
    connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { offer(); }));
    // Qt sends entered only while the mouse is tracked; without this the status line wouldn't
    // follow the pointer.
    viewGridSQL.view().setMouseTracking(true);
    connect(&viewGridSQL.view(), &QTableView::entered, this, [this](const QModelIndex& cell) { runHandler([&] { lookAt(cell); }); });
}

void TfrmZentraMatchOrder::showAgenda() {
    viewGridSQLAgenda.SetQORSQLProcedure("GRID_QOROM_GET_CAREERAGENDA");
    viewGridSQLAgenda.SetQORSQLParameters(QuotedStr(match_.order));
    viewGridSQLAgenda.SetEmptyText("No calendar items for this career order");
    connect(&viewGridSQLAgenda, &TQORGridSQL::doubleClicked, this, handler([this] { completeItem(); }));
}

// Several records may change at once; the list follows when all is told.
void TfrmZentraMatchOrder::listenForNews() {
    // With a delay of 0 the timer fires once control is back in the event loop, and a new start
    // replaces the one before: five changes told in a row give one refresh.
    news_.setSingleShot(true);
    connect(&news_, &QTimer::timeout, this, handler([this] { refresh(); }));
    recordChanges.Listen(this, "ZentraMATCHSearches", [this](const QString& key, QObject* by) {
        // Changes told by this window itself are passed over, and so are those of other matches.
        if (by != this && key == match_.key) news_.start(0);
    });
    recordChanges.Listen(this, "EmployeeMaster", [this](const QString& key, QObject*) {
        // An empty key doesn't say who has changed, so the list is read again. With a key, that
        // happens only if the person is in this list.
        if (key.isEmpty() || viewGridSQL.SelectRow({"Employee ID"}, {key}, false)) news_.start(0);
    });
    if (match_.isCareerOrder) recordChanges.Listen(this, "OrderCareer Planner", [this] { news_.start(0); });
}

void TfrmZentraMatchOrder::FormShow() {
    refresh();
    viewGridSQL.setFocus();
}

bool TfrmZentraMatchOrder::FormCloseQuery() {
    // The window has to stay while a resume is being worked on outside, because it follows when
    // that is closed.
    if (resumes_.outside.IsOpen()) {
        inform("Please complete working on the resume currently open in Word before closing ZentraMATCH");
        return false;
    }
    // When CancelGrid returns true the window stays open, and the base class isn't asked.
    return !viewGridSQL.CancelGrid() && TBaseScrollForm::FormCloseQuery();
}

void TfrmZentraMatchOrder::bExitClick() {
    // Leaving by this command puts the order among the recent ones, with "C-" before the customer
    // and division for a career order and "T-" for others. A list without an order has nothing to
    // note.
    if (hasOrder())
        NewOrd(match_.order, QString(match_.isCareerOrder ? "C-%1 / %2" : "T-%1 / %2").arg(match_.customerName, match_.divisionName));
    TBaseScrollForm::bExitClick();
}

// --- What is shown

void TfrmZentraMatchOrder::refresh() {
    // News that is still waiting is covered by this refresh, so the timer needn't start another.
    news_.stop();
    const WaitCursor wait;
    {
        // The block ends this set of questions before the next begins. The second set must come
        // later, as it uses the order from the match just read.
        const UsualQuestions usual("match", {match_.key, match_.order, match_.customer});
        const Match now = FindMatch(match_.key); // the list may have been renamed, or its order moved
        if (now.key.isEmpty()) {
            close();
            // Closing alone wouldn't stop the code that follows. The exception leaves refresh and
            // its callers too, so FormShow doesn't go on to set the focus in a window that is
            // closing.
            throw EAbort();
        }
        match_ = now;
        // The rules come from the match just stored, so these two lines can't change places.
        rules_ = OfferRules(match_);
    }
    const UsualQuestions usual("candidates", {match_.key, match_.order});
    // The columns are worked out before the grid reads its rows, since fitColumns names them as
    // soon as the rows are there.
    columns_.WorkOut();
    viewGridSQL.RefreshSQL();
    if (match_.isCareerOrder) viewGridSQLAgenda.RefreshSQL();

    const int rows = viewGridSQL.GetRowCount();
    if (rows == 0) {
        const QString ofMatch = "ZentraMATCHKey = " + QuotedStr(match_.key);
        const QString branch = db1.ExecuteCommand(
            QString("SELECT DataValue FROM ZMCriteriaQuick WHERE Column_ID = %1 AND %2").arg(SearchFor::Branch).arg(ofMatch));
        // Three texts are possible. With criteria and branch 12 it starts "Nobody of branch 12 is
        // listed who meets the criteria"; with criteria but no branch, the branch is left out;
        // with no criteria saved, it points to Set Criteria as the way to find people.
        viewGridSQL.SetEmptyText(db1.DoesTableRowExist("ZMCriteriaQuick", ofMatch)
                                     ? "Nobody " + (branch.isEmpty() ? "" : "of branch " + branch + ' ') +
                                           "is listed who meets the criteria: Set Criteria changes them, Add Candidate looks one up"
                                     : "Nobody is listed: Set Criteria finds people, Add Candidate looks one up");
    }
    // One row gives "1  candidate qualifies"; 0 or 2 rows give "candidates qualify".
    const QString count =
        houseLocale.toString(rows) + "  " + (rows == 1 ? "candidate" : "candidates") + (rows == 1 ? " qualifies" : " qualify");
    setWindowTitle(hasOrder() ? QString("ZentraMATCH -  %1 for order %2 (%3)").arg(count, match_.order, match_.customerName)
                              : QString(" %1 for this ZentraMATCH (%2)").arg(count, match_.title));
    enableCommands();
}

// Which columns there are, and what they are called, follows from the match.
void TfrmZentraMatchOrder::fitColumns() {
    // A remembered range goes by row position, so it can't outlive a new reading.
    list_.ForgetRange(); // the rows have other places
    for (const char* ofOrder : {"DNSB", "Resume", "Response"}) viewGridSQL.SetColumnHidden(ofOrder, !hasOrder());
    viewGridSQL.SetColumnHidden("Assign", !offersMany());
    viewGridSQL.SetColumnHidden("Email Address", hasOrder());
    columns_.Name();
    showExport();
}

// An export to a calling service has its line above the list, and a column for what people have answered.
void TfrmZentraMatchOrder::showExport() {
    const ResultSet rows = db1.Query("EXECUTE ZENTRAMATCH_CALL_STATUS " + QuotedStr(match_.key));
    QHash<QString, QString> status;
    // The procedure answers in rows of name and value. Names are put in lower case, so the lookups
    // below must be written that way; a name that isn't there reads as empty.
    for (int row = 0; row < rows.rowCount(); ++row) status.insert(rows.value(row, 0).toLower(), rows.value(row, 1));
    service_ = CallVendorNamed(status.value("type"));
    broadcast_ = status.value("broadcast_id");
    export_ = status.value("export_id");
    exported_.setText(status.value("message"));
    // The message decides whether there is an export to show: without one, both this line and the
    // result column are hidden.
    pnlExport.setVisible(!exported_.text().isEmpty());
    details_.setVisible(service_ == CallVendor::CallEmAll);
    viewGridSQL.SetColumnCaption("Call Result", service_ == CallVendor::None ? "Call Result" : NameOf(service_) + " Result");
    viewGridSQL.SetColumnHidden("Call Result", exported_.text().isEmpty());
}

void TfrmZentraMatchOrder::showCandidate() {
    // The check is made anew for the current row with the rules of the last refresh; Notes() later
    // hands out this same text.
    Memo1.setPlainText(CandidateCheck(viewGridSQL, rules_).Notes());
    enableCommands();
    describeCandidate();
}

// The mouse is over the answer to a call: the line says more about it. Elsewhere it is about the current candidate.
void TfrmZentraMatchOrder::lookAt(const QModelIndex& cell) {
    if (service_ == CallVendor::None || viewGridSQL.Layout().columns[cell.column()].caption != "Call Result") return describeCandidate();
    // Qt counts rows from 0 and the grid from 1, so the view's row 0 is row 1 here.
    const int row = cell.row() + 1;
    const QString details = NameOf(service_) + " Details", call = viewGridSQL.CellText("Call Detail", row).trimmed();
    name_.setText(viewGridSQL.CellText("Employee Name", row));
    line_.setText(call.isEmpty() ? "No " + details : details + ":  " + call);
}

void TfrmZentraMatchOrder::describeCandidate() {
    name_.setText(viewGridSQL.CellText("Employee Name"));
    // Below 1 there is no current row, as in an empty list, and the facts would have nobody to
    // describe.
    if (viewGridSQL.GetRow() < 1) return line_.clear();
    const auto count = [&](const char* column) { return QORStrToInt(viewGridSQL.CellText(column)); };
    QStringList facts;
    if (count("Assigned")) facts += "Assigned";
    if (count("Placed")) facts += "On Career Order";
    if (facts.isEmpty()) facts += "Not Assigned";
    // Earlier assignments are told for everybody, "Never Assigned" only for one who isn't assigned
    // now. Somebody with Assigned 0, Placed 0 and Previous 2 gets "Not Assigned / 2 Previous
    // Assignments".
    if (const int previous = count("Previous"))
        facts += QString("%1 Previous Assignment%2").arg(previous).arg(previous == 1 ? "" : "s");
    else if (!count("Assigned"))
        facts += "Never Assigned";
    facts += {viewGridSQL.CellText("Response"), viewGridSQL.CellText("Available")};
    if (const QString call = viewGridSQL.CellText("Call Detail"); !call.isEmpty()) facts += call;
    // Response and Available may be blank; in Qt a null string equals an empty one, so this drops
    // them and no double slash appears.
    facts.removeAll(QString());
    line_.setText(facts.join(" / "));
}
