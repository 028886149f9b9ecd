/*
 * Supplies the commands of the match window through the side menu, the Options menu, the menu of a
 * row and the function keys, which lead to the same helpers for list, columns, résumés and
 * follow-up. Side menu entries are switched by caption in enableCommands, while Options is
 * refilled each time it opens. While a résumé is open outside, lockCommands disables the list and
 * the commands and afterwards puts them back. The last part makes offers: offer takes the current
 * candidate, and offerToMarked goes through the ticked ones and refreshes once at the end.
 */
#include "matching/match_window.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/read_together.h"
#include "database/record_facts.h"
#include "matching/calling/export.h"
#include "matching/quick_criteria.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"

#include <QAction>
#include <QKeyEvent>
#include <QMenu>

namespace {

// What candidates can be marked for.
constexpr struct Mark {
    // The grid column that holds the tick, the caption for ticking the current candidate, and the
    // ending of "Select All for ...". An empty caption leaves that entry out: "Select" has none
    // for one candidate, "Resume" none for all.
    const char *column, *one, *all;
} marks[] = {{"Select", "", "Actions"},
             {"Email", "Select for Email", "Email"},
             {"Resume", "Select for Fax", ""},
             {"SMS", "Select for SMS", "SMS"},
             {"Assign", "Select for Mass Assign", "Mass Assign"}};

// The menu is also the context of the handler, so the connection ends with the menu.
QAction* entry(QMenu& menu, const QString& caption, std::function<void()> run) {
    return menu.addAction(caption, &menu, handler(std::move(run)));
}

} // namespace

void TfrmZentraMatchOrder::makeMenu() {
    const auto item = [this](const char* caption, std::function<void()> run) { return menu().addItem(caption, std::move(run)); };
    auto* options = new QMenu(this);
    // Filled on opening because captions and enabling depend on the current row, the range and the
    // rights at that moment. Clearing also deletes the old entries, which the menu owns.
    connect(options, &QMenu::aboutToShow, this, handler([this, options] {
                options->clear();
                fillOptions(*options);
            }));
    item("Options", {})->setMenu(options);
    item("Refresh", [this] { refresh(); });
    item("Print", [this] {
        OpenScreen({.screen = "DOSSIER", .owner = match_.key, .detail = "frmZentraMATCH"});
    })->setEnabled(CanOpen("DOSSIER"));
    QAction* history = item("History", {});
    menu().addSubItem(history, "View History", [this] { followUp_.ViewHistory(); });
    menu().addSubItem(history, "Add History", [this] { followUp_.AddHistory(); })->setEnabled(MayWriteIn("HT02"));
    menu().addSubItem(history, "Add Calendar", [this] { followUp_.AddCalendar(); })->setEnabled(MayWriteIn("AG04"));
    menu().addGap();
    item("Set Criteria", [this] { SetCriteria(); });
    item("Add Candidate", [this] { list_.Add(); });
    // The blank at the end is part of the caption, and enableCommands looks the entry up with it.
    // The removals to the start and to the end both take the current candidate along: at row 4 of
    // 10 they cover rows 1 to 4 and 4 to 10.
    item("Remove Candidates from Start of List ", [this] { list_.Remove(1, list_.Current()); });
    item("Remove Current Candidate", [this] { list_.Remove(list_.Current(), list_.Current()); });
    item("Remove Candidates to End of List", [this] { list_.Remove(list_.Current(), list_.Last()); });
    menu().addGap();
    item("Employee View", [this] { followUp_.QuickView(); });
    item("Employee Master", [this] { followUp_.OpenEmployee(); });
    menu().addGap();
    // Without an order the two résumé entries stay hidden; enableCommands decides only whether
    // they can be clicked.
    item("Send Current Resume", [this] { resumes_.AskAndSend(); })->setVisible(hasOrder());
    item("View Current Resume", [this] { resumes_.Edit(); })->setVisible(hasOrder());
    menu().addGap();
    item("Email All Selected", [this] { followUp_.Write(FollowUp::Mail); });
    item("SMS All Selected", [this] { followUp_.Write(FollowUp::Text); });
    item("Mass Assign", [this] { offerToMarked(); });
    menu().addGap();
    item("Audit Trail", [this] { OpenScreen({.screen = "HT03", .owner = match_.key, .detail = "AUDIT", .context = "ZM"}); });
}

void TfrmZentraMatchOrder::enableCommands() {
    // Enabling anything now would undo the lock, which lockCommands lifts itself.
    if (resumes_.outside.IsOpen()) return; // they are locked
    const int rows = viewGridSQL.GetRowCount();
    // Rows count from 1, and an empty grid gives false.
    const auto anyHas = [&](const char* column) {
        for (int row = 1; row <= rows; ++row)
            if (!viewGridSQL.CellText(column, row).isEmpty()) return true;
        return false;
    };
    for (const char* ofCandidate : {"History", "Employee Master"}) menu().Enable(ofCandidate, rows > 0);
    for (const char* change : {"Set Criteria", "Add Candidate"}) menu().Enable(change, MaySave());
    for (const char* removal : {"Remove Candidates from Start of List ", "Remove Current Candidate", "Remove Candidates to End of List"})
        menu().Enable(removal, rows > 0 && MaySave());
    menu().Enable("Employee View", rows > 0 && CanOpen("ZM05"));
    // One address anywhere in the list is enough, ticked or not; Write tells the user if nobody is
    // ticked. Mass Assign, in contrast, needs a tick before it is enabled.
    menu().Enable("Email All Selected", anyHas("Email Address") && CanOpen("EMAIL"));
    menu().Enable("SMS All Selected", anyHas("SMS Address") && CanOpen("SMS"));
    menu().Enable("Mass Assign", offersMany() && viewGridSQL.ColumnCheckCount("Assign") > 0);
    menu().Enable("Send Current Resume", resumes_.CanSend());
    menu().Enable("View Current Resume", resumes_.CanEdit());
}

// While a résumé is open outside, the list waits for it.
void TfrmZentraMatchOrder::lockCommands() {
    // Serves both for locking and for unlocking, and tells them apart by whether the résumé is
    // open.
    const bool isOpen = resumes_.outside.IsOpen();
    Splitter1.setEnabled(!isOpen);
    for (QAction* item : menu().items()) {
        // Closing the window stays possible throughout.
        if (item == menu().CloseMenu()) continue;
        // Noted before the entry is disabled, so that one that was off before the lock is off
        // after it. This has to run once per opening: a second call while the résumé is still open
        // would note every entry as disabled.
        if (isOpen) enabledBefore_[item] = item->isEnabled();
        item->setEnabled(!isOpen && enabledBefore_[item]);
    }
    if (!isOpen) refresh();
}

void TfrmZentraMatchOrder::addRange(QMenu& menu) {
    // Qt shows what follows the tab as the shortcut; the key itself is handled in FormKeyDown.
    entry(menu, "Current Candidate = Beginning of Selection Range\tF10", [this] { list_.BeginRange(); })->setEnabled(list_.Last() > 0);
    // A single & in a name would be taken as the mark of an access key, so it is doubled to show
    // as one.
    entry(menu, list_.RangeCaption().replace('&', "&&") + "\tF12", [this] {
        list_.RemoveRange();
    })->setEnabled(list_.HasRange() && MaySave());
}

void TfrmZentraMatchOrder::addColumns(QMenu& menu) {
    for (int number = 1; number <= 3; ++number)
        entry(menu, QString("Change Column ") + QChar('A' + number - 1), [this, number] {
            // A refresh is needed only if the choice was saved; a cancelled dialog leaves the list
            // as it is.
            if (columns_.Choose(number)) refresh();
        })->setEnabled(MaySave());
}

void TfrmZentraMatchOrder::fillOptions(QMenu& menu) {
    // This entry and the career one below exclude each other, so F3 stands beside at most one that
    // is enabled.
    entry(menu, "Offer Assignment\tF3", [this] { offer(); })->setEnabled(hasOrder() && !match_.isCareerOrder);
    menu.addSeparator();
    addRange(menu);
    menu.addSeparator();
    addColumns(menu);
    menu.addSeparator();
    entry(menu, "Career Order Process Manager\tF3", [this] { offer(); })->setEnabled(match_.isCareerOrder);
    menu.addSeparator();
    entry(menu, "View Resume Status", [this] { resumes_.ShowStatus(); })->setEnabled(hasOrder());
    // Leaves the function, so an entry added after this line would be seen only by those who may
    // export.
    if (!QORSecurityManager.HasObjectSecurity("ExportZentraMATCH")) return;
    menu.addSeparator();
    entry(menu, "Export", [this] { exportThem(); })->setEnabled(viewGridSQL.GetRowCount() > 0);
}

void TfrmZentraMatchOrder::fillRowMenu(QMenu& menu) {
    if (hasOrder()) {
        for (const bool byFax : {true, false})
            entry(menu, byFax ? "Send Resumes via Fax" : "Send Resumes via Email", [this, byFax] {
                resumes_.Send(byFax);
            })->setEnabled(resumes_.CanSend());
        entry(menu, "View Resume Status", [this] { resumes_.ShowStatus(); });
        menu.addSeparator();
    }
    // Read while the menu is filled and copied into the handlers, so a removal applies to the rows
    // as they were when the menu was built. The side menu asks for the row at the click instead.
    const int current = list_.Current(), last = list_.Last();
    const auto change = [&](const char* caption, std::function<void()> run) {
        entry(menu, caption, std::move(run))->setEnabled(MaySave());
    };
    change("Add Employee to Candidates", [this] { list_.Add(); });
    change("Remove Current Candidate", [=, this] { list_.Remove(current, current); });
    change("Remove from the Current Candidate to the Top", [=, this] { list_.Remove(1, current); });
    change("Remove from the Current Candidate to the Bottom", [=, this] { list_.Remove(current, last); });
    addRange(menu);
    menu.addSeparator();
    addColumns(menu);
    change("Query Criteria", [this] { SetCriteria(); });
    menu.addSeparator();
    // One entry with a changing caption, where Options lists both kinds and disables one.
    if (hasOrder()) entry(menu, match_.isCareerOrder ? "Career Order Process Manager\tF3" : "Offer Assignment\tF3", [this] { offer(); });
    entry(menu, match_.isCareerOrder ? "Career View" : "Temp View", [this] { followUp_.QuickView(); })->setEnabled(CanOpen("ZM05"));
    followUp_.AddRecords(menu);
    menu.addSeparator();
    followUp_.AddActions(menu);
    menu.addSeparator();
    addMarks(menu);
}

void TfrmZentraMatchOrder::addMarks(QMenu& menu) {
    for (const Mark& mark : marks) {
        if (QLatin1String(mark.column) == "Assign" && !offersMany()) continue;
        // Ticking can change whether Mass Assign is possible, hence enableCommands afterwards. An
        // empty cell means that this candidate can't be ticked in this column, and the entry is
        // greyed out.
        if (hasOrder() && *mark.one)
            entry(menu, mark.one, [this, mark] {
                viewGridSQL.SetCellText(mark.column, "1");
                enableCommands();
            })->setEnabled(!viewGridSQL.CellText(mark.column).isEmpty());
        if (!*mark.all) continue;
        for (const bool on : {true, false})
            entry(menu, QString(on ? "Select All for " : "Unselect All for ") + mark.all,
                  [this, mark, on] { viewGridSQL.SetCheckbox(mark.column, on); });
    }
}

bool TfrmZentraMatchOrder::FormKeyDown(QKeyEvent& key) {
    const bool shift = key.modifiers() == Qt::ShiftModifier;
    // Takes bare keys and Shift+F7; Ctrl+F5, for instance, goes to the base class. With a résumé
    // open outside, every key goes there, or the keys would get around the locked menu.
    if (resumes_.outside.IsOpen() || (key.modifiers() != Qt::NoModifier && !(shift && key.key() == Qt::Key_F7)))
        return TBaseScrollForm::FormKeyDown(key);
    switch (key.key()) {
    // With the focus in the agenda, F3 completes the planned step there; anywhere else it makes an
    // offer.
    case Qt::Key_F3: viewGridSQLAgenda.isAncestorOf(focusWidget()) ? completeItem() : offer(); return true;
    case Qt::Key_F5: refresh(); return true;
    case Qt::Key_F6: followUp_.ViewHistory(); return true;
    case Qt::Key_F7: shift ? followUp_.Open("HT05") : followUp_.AddHistory(); return true;
    case Qt::Key_F8: followUp_.AddCalendar(); return true;
    case Qt::Key_F10:
        if (viewGridSQL.GetRowCount() == 0) return TBaseScrollForm::FormKeyDown(key); // to the menu, as elsewhere
        list_.BeginRange();
        return true;
    case Qt::Key_F12:
        // The menu greys out its entry without the right to save, but a key has no such state, so
        // the right is tested here. The key counts as handled either way.
        if (MaySave()) list_.RemoveRange();
        return true;
    default: return TBaseScrollForm::FormKeyDown(key);
    }
}

void TfrmZentraMatchOrder::SetCriteria(bool atOnce) {
    AskQuickCriteria( // the window hears when its list was filled
        {.match = match_.key, .order = match_.order, .division = match_.division, .customer = match_.customer}, atOnce);
    viewGridSQL.setFocus(); // from the menu to whom they have found
}

// --- Offers

void TfrmZentraMatchOrder::offer(bool fromQuickView) {
    // F3 gets here without passing a menu entry, so the order and the current row have to be
    // tested again. Rows count from 1, so less means that there is none.
    if (!hasOrder() || viewGridSQL.GetRow() < 1) return;
    if (offerTo(false, fromQuickView)) refresh();
    viewGridSQL.setFocus();
}

// True means that an offer went through and the list has to be refreshed. A career order gives
// false even when its screen opens, since nothing has been decided by then.
bool TfrmZentraMatchOrder::offerTo(bool isOneOfMany, bool fromQuickView) {
    // Works on the grid's current row, so a caller has to select the candidate first, as
    // offerToMarked does.
    CandidateCheck candidate(viewGridSQL, rules_);
    {
        // The braces end this object after the checks, before any offer is requested.
        const UsualQuestions usual("candidate", {match_.order, candidate.employee});
        // In a mass assignment the order was already checked once for everybody. If the order
        // takes nobody, the candidate isn't examined at all.
        if ((!isOneOfMany && !OrderTakesPeople(match_.order)) || !candidate.MayBeOffered()) return false;
    }
    if (!match_.isCareerOrder)
        return CanRequest<OfferAssignment>() && Request(OfferAssignment{.order = match_.order,
                                                                        .employee = candidate.employee,
                                                                        .isOneOfMany = isOneOfMany,
                                                                        .fromQuickView = fromQuickView,
                                                                        .openAssignments = candidate.findings.OpenAssignments()});
    // A career order has room for one person. If somebody else is placed, the user is told so; if
    // it is this candidate, the screen opens in FALLOFF mode; if nobody is, it opens without a
    // mode.
    const QString placed = db1.ExecuteCommand("SELECT Employee_ID FROM OrderCareer WHERE Order_ID = " + QuotedStr(match_.order));
    if (!placed.isEmpty() && placed != candidate.employee)
        inform("Someone is already placed on this career order.\rPlease remove this person from the career "
               "order\rbefore attempting to place someone else.\r\rWarning Message: 5505 ");
    else
        OpenScreen({.screen = "OC09", .record = candidate.employee, .owner = match_.order, .detail = placed.isEmpty() ? "" : "FALLOFF"});
    return false;
}

void TfrmZentraMatchOrder::offerToMarked() {
    if (!OrderTakesPeople(match_.order)) return;
    const QString current = viewGridSQL.CellText("Employee ID");
    // Remembers the open windows, so that those opened by the offers can be told apart at the end.
    const auto before = g_wq.forms();
    bool changed = false;
    for (const QString& employee : viewGridSQL.CheckedValues("Employee ID", "Assign")) {
        if (!viewGridSQL.SelectRow({"Employee ID"}, {employee})) continue;
        // The tick goes before the offer, so that a later run doesn't offer to the same person
        // again, however this one ends.
        viewGridSQL.SetCellText("Assign", "0");
        // offerTo comes first in the expression and so runs for each candidate, even after a
        // change has been noted. An active news_ counts as a change too; it is stopped so that no
        // refresh comes between two candidates, and one refresh after the loop makes up for it.
        changed |= offerTo(true) || news_.isActive();
        news_.stop(); // once for all of them
    }
    if (changed) refresh();
    // Found again by ID, because a refresh may have moved the row.
    viewGridSQL.SelectRow({"Employee ID"}, {current});
    enableCommands();
    for (TBForm* form : g_wq.forms()) // the entries that were asked for lie below the offers after them
        if (!before.contains(form)) form->BringForward();
}

// What came of a step that was planned for the career order.
void TfrmZentraMatchOrder::completeItem() {
    if (viewGridSQLAgenda.GetRow() > 0) OpenScreen({.screen = "HT02", .record = viewGridSQLAgenda.CellText("Planner ID")});
}

void TfrmZentraMatchOrder::exportThem() {
    ExportedPeople all{.match = match_.key, .order = match_.order};
    // The whole list is passed on in the order of the grid, ticked or not, each person with the
    // response shown there.
    for (int row = 1; row <= viewGridSQL.GetRowCount(); ++row)
        all.people.append({viewGridSQL.CellText("Employee ID", row), viewGridSQL.CellText("Response", row)});
    ExportPeople(all);
    refresh();
}
