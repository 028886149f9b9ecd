/*
 * Builds the commands of the text-search results window and carries them out. The side menu from
 * makeMenu is switched by enableCommands, while fillRowMenu puts the right-click menu together for
 * the row and marks of that moment. Both menus end in the same methods, among them removeRange,
 * write and keep. Where a command takes a marked argument, false means the person in the current
 * row and true those ticked in the Select column.
 */
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "matching/text_search/results.h"
#include "matching/text_search/windows.h"
#include "screens/forms/dialog_form.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QAction>
#include <QMenu>

#include <algorithm>

namespace {

// Asks for the description under which a search is kept. An empty one is rejected and the dialog
// stays open, which keep needs, because there an empty description stands for updating.
class TfrmCriteriaDescription : public TBaseOKCancelForm {
public:
    TfrmCriteriaDescription() { setWindowTitle("ZentraSEARCH Description"); }
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description").length(50).onEnterKey([this] { bSaveClick(); });

private:
    void bSaveClick() override {
        if (pdeDescription.HasValue()) return TBaseOKCancelForm::bSaveClick();
        pdeDescription.Reject("Please enter a description for the search");
    }
};

// The menu owns the action and is also the context of its connection, so both go when the menu is
// destroyed.
QAction* entry(QMenu& menu, const QString& caption, std::function<void()> run, bool enabled = true) {
    QAction* made = menu.addAction(caption, &menu, handler(std::move(run)));
    made->setEnabled(enabled);
    return made;
}

} // namespace

void TfrmZentraSearchResults::makeMenu() {
    const auto item = [this](const char* caption, std::function<void()> run) { menu().addItem(caption, std::move(run)); };
    // The screen is fixed when the menu is built, but employee() is asked at the click, so the
    // command follows the current row.
    const auto open = [this](const char* screen) {
        return [this, screen] { OpenScreen({.screen = screen, .owner = employee(), .context = "EM"}); };
    };
    item("Refresh", [this] { Refresh(); });
    menu().addGap();
    // Row numbers start at 1 and both ends are included. With row 3 of 10 current, this removes
    // rows 1 to 3, the next command row 3 alone, and the one after it rows 3 to 10.
    item("Remove Employees from Start of List", [this] { removeRange(1, viewGridSQL.GetRow()); });
    item("Delete Employee", [this] { removeRange(viewGridSQL.GetRow(), viewGridSQL.GetRow()); });
    item("Remove Employees to End of List", [this] { removeRange(viewGridSQL.GetRow(), viewGridSQL.GetRowCount()); });
    menu().addGap();
    item("Employee View", [this] { OpenScreen({.screen = "ZM05", .record = employee()}); });
    item("History", open("HT03"));
    item("Employee Master", [this] { OpenMaster(owner().kind, owner().key); });
    menu().addGap();
    item("Email All Selected", [this] { write(true, true); });
    item("SMS All Selected", [this] { write(false, true); });
    menu().addGap();
    item("Change Search", [this] { LoadZentraSearchCriteriaForm(search_.key); });
    menu().setFixedWidth(152);
}

// Items are found by their captions, so the texts here must stay the same as in makeMenu. It has
// to run again after marks change, as the last two items depend on them.
void TfrmZentraSearchResults::enableCommands() {
    // A tick alone isn't enough: one of the ticked rows must have both a person and an address of
    // this kind. If one of three ticked people has an email address and none an SMS address, only
    // the email command is enabled.
    const auto anyMarked = [this](const char* address) {
        const QList<Addressee> people = TickedPeople(viewGridSQL, "Select", address);
        return std::ranges::any_of(people, [](const Addressee& one) { return !one.key.isEmpty() && !one.address.isEmpty(); });
    };
    const bool rows = viewGridSQL.GetRowCount() > 0;
    for (const char* ofRow :
         {"Remove Employees from Start of List", "Delete Employee", "Remove Employees to End of List", "Employee Master"})
        menu().Enable(ofRow, rows);
    menu().Enable("Employee View", !employee().isEmpty() && CanOpen("ZM05"));
    menu().Enable("History", !employee().isEmpty() && CanOpen("HT03"));
    menu().Enable("Email All Selected", CanOpen("EMAIL") && anyMarked("Email Address"));
    menu().Enable("SMS All Selected", CanOpen("SMS") && anyMarked("SMS Email Address"));
}

// --- What the right click offers, in the list and in the text

void TfrmZentraSearchResults::fillRowMenu(QMenu& menu) {
    // Without a current row the parts about the row are left out, and the commands for the search
    // and the window remain.
    if (viewGridSQL.GetRow() > 0 && isEntry()) {
        addRecordActions(*menu.addMenu(cell("Record")));
        menu.addSeparator();
    }
    if (viewGridSQL.GetRow() > 0) {
        addListActions(menu);
        menu.addSeparator();
        addPeopleActions(menu);
        menu.addSeparator();
    }
    addSearchActions(menu);
    menu.addSeparator();
    entry(menu, "KeyWord Highlight Color", [this] { chooseColour(); });
    if (!IsDocked()) entry(menu, isMaximized() ? "Restore" : "Maximize", [this] { isMaximized() ? showNormal() : showMaximized(); });
}

void TfrmZentraSearchResults::addRecordActions(QMenu& menu) {
    // Copied now and captured by value, so the actions keep to the record the menu was made for,
    // even if another row becomes current.
    const Owner about = owner();
    AddRecordActions(menu, about.kind, [about] { return about.key; });
}

// History, tasks: each record has the same keys for them.
bool TfrmZentraSearchResults::doRecordAction(const QKeySequence& keys) {
    if (viewGridSQL.GetRow() < 1) return false;
    // This menu is never shown. It is built to find the action that bears the keys, so shortcuts
    // can't drift away from what the right click offers.
    QMenu menu;
    addRecordActions(menu);
    // The comma runs the action and then returns true; the menu still exists while the action
    // runs, since it is destroyed only on return.
    for (QAction* action : menu.actions())
        if (action->shortcut() == keys) return action->trigger(), true;
    return false;
}

void TfrmZentraSearchResults::addListActions(QMenu& menu) {
    const bool isMarked = cell("Select") == "1";
    entry(menu, isMarked ? "Unselect Candidate" : "Select Candidate", [this, isMarked] {
        viewGridSQL.SetCellText("Select", SQLBit(!isMarked));
        enableCommands();
    });
    QMenu* marks = menu.addMenu("Select");
    // The column name is copied into each entry, as the loop variable is gone by the time somebody
    // clicks.
    for (const auto& [way, address] : {std::pair{"Email", "Email Address"}, {"SMS", "SMS Email Address"}})
        for (const bool on : {true, false})
            entry(*marks, QString(on ? "Select All for " : "Unselect All for ") + way,
                  [this, address = address, on] { mark(address, on); });
    // QMenu shows what follows the tab in the shortcut column; the text by itself binds no key.
    entry(menu, "Previous\tF11", [this] { go(-1); });
    entry(menu, "Next\tF12", [this] { go(1); });
    entry(menu, "Delete", [this] { removeRange(viewGridSQL.GetRow(), viewGridSQL.GetRow()); });
    entry(menu, "Delete All Unselected", [this] {
        // The rows are gathered first and removed in one call, because removing them inside the
        // loop would shift the numbers still to come. With only row 2 of 4 ticked, the list is 1,
        // 3, 4.
        QList<int> rows;
        for (int row = 1; row <= viewGridSQL.GetRowCount(); ++row)
            if (viewGridSQL.CellText("Select", row) != "1") rows += row;
        remove(rows);
        viewGridSQL.SetRow(1);
    });
}

void TfrmZentraSearchResults::addPeopleActions(QMenu& menu) {
    // Commands ask for different things: email and SMS are content with any tick, since write
    // sorts out rows without a person, while orders, calendar items and history need a ticked row
    // that has one.
    const bool isPerson = !employee().isEmpty(), anyMarked = viewGridSQL.ColumnCheckCount("Select") > 0,
               anyPersonMarked = !People(true).isEmpty();
    // Offers a command twice, for the current row and for the ticked ones. Each entry gets its own
    // copy of run, since the menu is used after this function has returned.
    const auto both = [&](const char* caption, std::function<void(bool marked)> run, bool possible, bool possibleForMarked) {
        QMenu* offer = menu.addMenu(caption);
        entry(
            *offer, "This Candidate", [run] { run(false); }, possible && isPerson);
        entry(
            *offer, "All Selected Candidates", [run] { run(true); }, possible && possibleForMarked);
    };
    entry(
        menu, "Quickview", [this] { OpenScreen({.screen = "ZM05", .record = employee()}); }, isPerson && CanOpen("ZM05"));
    both(
        "Email", [this](bool marked) { write(true, marked); }, CanOpen("EMAIL"), anyMarked); // which says who has no address
    both(
        "SMS", [this](bool marked) { write(false, marked); }, CanOpen("SMS"), anyMarked);
    // This and Create Order pass on the key of the search and the flag, not the people; calendar
    // items and history below are given the list itself.
    both(
        "Add to Existing ZentraMatch",
        [this](bool marked) { AddToChosenOrder({.search = search_.key, .all = marked}, ChooseOrder::SearchResults); }, MayAddToOrders(),
        anyPersonMarked);
    both(
        "Create Order",
        [this](bool marked) { OpenScreen({.screen = "ZS04", .owner = search_.key, .detail = marked ? "SEARCH ALL" : "SEARCH"}); },
        CanOpen("ZS04") && MayCreateOrders(), anyPersonMarked);
    both(
        "Create Calendar Item", [this](bool marked) { NoteAboutPeople(People(marked), "APPOINTMENT"); }, MayWriteIn("AG04"),
        anyPersonMarked);
    both(
        "Create History", [this](bool marked) { NoteAboutPeople(People(marked), "HISTORY"); }, MayWriteIn("HT02"), anyPersonMarked);
    if (!isEntry())
        entry(
            menu, isBiography() ? "Edit Biography" : "Edit Resume", [this] { edit(); }, User.MSWordAccessOK);
}

void TfrmZentraSearchResults::addSearchActions(QMenu& menu) {
    // The database is asked each time because the entry may have been deleted from the library in
    // the meantime. The search still holds the old key then, and only adding is offered.
    const bool isKept = db1.DoesTableRowExist("ZentraSEARCHLibrary", "LibraryKey = " + QuotedStr(search_.library)); // still
    QMenu* search = menu.addMenu("Search");
    entry(*search, "Change Search", [this] { LoadZentraSearchCriteriaForm(search_.key); });
    entry(*search, "New Search", [] { LoadZentraSearchCriteriaForm(); });
    entry(
        *search, "Add This Search to Library", [this] { keep(true); }, !isKept);
    entry(
        *search, "Update This Search in Library", [this] { keep(false); }, isKept);
    entry(
        *search, "Save As New Search in Library", [this] { keep(true); }, isKept);
}

// --- What it does

void TfrmZentraSearchResults::write(bool mail, bool marked) {
    const char* column = mail ? "Email Address" : "SMS Email Address";
    QList<Addressee> people = marked ? TickedPeople(viewGridSQL, "Select", column) : QList<Addressee>{{employee(), cell(column)}};
    // Rows without a person drop out here, also the current row when it has none, so the list may
    // be empty from now on.
    people.removeIf([](const Addressee& one) { return one.key.isEmpty(); });
    // The test for an empty list is needed because all_of is true for one, and a missing selection
    // would be reported as missing addresses. One address is enough to go on: of three people with
    // two lacking theirs, all three are passed to WriteTo.
    if (mail && !people.isEmpty() && std::all_of(people.begin(), people.end(), [](const Addressee& one) { return one.address.isEmpty(); }))
        return inform("None of the selected candidates have email addresses");
    if (!WriteTo(people, {.screen = mail ? "EMAIL" : "SMS", .context = "EM"}))
        inform(mail ? "No candidate has been selected" : "No employees have been selected");
}

void TfrmZentraSearchResults::edit() {
    if (isBiography())
        outside_.EditBiography(employee());
    else
        outside_.Edit(employee());
}

void TfrmZentraSearchResults::keep(bool asNew) {
    TfrmCriteriaDescription name;
    if (asNew && name.ShowModal() != QDialog::Accepted) return;
    // An empty description updates the entry that the search already belongs to. The key that
    // comes back is stored in the search, so a later update goes to the entry just made.
    search_.library = AddUpdateSearchLibrary(search_, asNew ? name.pdeDescription.GetEditText() : QString());
    // The library window follows changes under this same name.
    recordChanges.Tell("ZentraSEARCHLibrary", search_.library, this);
}
