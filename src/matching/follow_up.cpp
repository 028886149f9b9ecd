/*
 * Acts on the candidates in a match's grid and builds the menus that lead there. An action is
 * meant either for the current row or for those ticked under "Select"; menu entries carry this as
 * a flag, and who it means is settled when the entry runs, not when the menu is built. The work
 * itself is handed to other screens and requests. What is offered depends on the user's rights and
 * on whether the match belongs to an order. Grid and match are held by reference and have to
 * outlive the object.
 */
#include "matching/follow_up.h"

#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "matching/benefits/changes.h"
#include "matching/people_window.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "screens/session/user.h"
#include "terms/requests.h"

#include <QMenu>

QString FollowUp::current() const { return grid_.CellText("Employee ID"); }

// With nobody to name, the list is empty; it never holds an empty ID for a missing current row, so
// callers can test the list alone.
QStringList FollowUp::People(bool marked) const {
    if (marked) return grid_.CheckedValues("Employee ID", "Select");
    return current().isEmpty() ? QStringList() : QStringList{current()};
}

void FollowUp::Open(const char* screen, const char* mode) {
    if (!current().isEmpty()) OpenScreen({.screen = screen, .owner = current(), .detail = mode, .context = "EM"});
}

void FollowUp::OpenEmployee() {
    if (!current().isEmpty()) OpenMaster(TQORContext::Employee, current());
}

void FollowUp::QuickView() {
    if (current().isEmpty()) return inform("The candidate grid is empty. Please add an employee.");
    OpenScreen({.screen = "ZM05", .record = current(), .owner = match_.order, .detail = match_.key});
}

// The office decides whether the order remembers it, too.
void FollowUp::AddHistory() {
    if (current().isEmpty()) return;
    // A match without an order, or any setting other than BOTH, gives an entry for the employee
    // alone. The same entry steps in when the career request can't be made.
    const bool both = !match_.order.isEmpty() && db1.Config(Key::TypeForOrderZentraMATCH).toUpper() == "BOTH";
    if (both && CanRequest<CareerStep>())
        Request(CareerStep{.order = match_.order, .employee = current()});
    else
        Open("HT02", "HISTORY");
}

void FollowUp::AddCalendar() {
    if (current().isEmpty()) return inform("The candidate grid is empty.  Please first add an employee.");
    // The setting that AddHistory reads plays no part here: the kind of order decides. isPlanned
    // sets this step apart from the one that AddHistory records.
    if (match_.isCareerOrder && CanRequest<CareerStep>())
        Request(CareerStep{.order = match_.order, .employee = current(), .isPlanned = true});
    else
        Open("HT02", "APPOINTMENT");
}

void FollowUp::Write(Way way) {
    const char *mark = way == Mail ? "Email" : "SMS", *address = way == Mail ? "Email Address" : "SMS Address";
    // Order 1234 becomes "OM-1234"; a match without an order passes an empty owner.
    const QString order = match_.order.isEmpty() ? QString() : "OM-" + match_.order;
    // Goes by the Email or SMS tick, not by "Select", and a false result is told to the user as
    // nobody being ticked.
    if (!WriteToTicked(grid_, mark, address, {.screen = way == Mail ? "EMAIL" : "SMS", .owner = order, .context = "EM"}))
        inform("No employees are selected");
}

void FollowUp::AddRecords(QMenu& menu) {
    static constexpr RecordAction records[] = {
        {0, "Employee Master", "EM01"},
        {6, "Employee Credentials", "VW77"},
        {12, "Employee Payroll Master", "EM03"},
        {3, "Employee Assignment Requirements Met", "VW79"},
        {-1, "-", ""},
        {25, "Add Quick History", "HT05"},
        {26, "View History", "HT03"},
    };
    // Passed as a function, so that the current employee can be asked for when he is needed
    // instead of being fixed here.
    AddRecordActions(menu, TQORContext::Employee, records, [this] { return current(); });
    if (!match_.order.isEmpty()) menu.addAction("Add History", &menu, handler([this] { AddHistory(); }))->setEnabled(MayWriteIn("HT02"));
}

void FollowUp::AddActions(QMenu& menu) {
    QMenu* all = menu.addMenu("Perform Action");
    // Makes a submenu with one entry for the current candidate and one for the ticked ones. Both
    // handlers take their own copy of run, since they are called long after this function has
    // returned.
    const auto add = [&](const char* caption, std::function<void(bool marked)> run, bool enabled, bool forCurrent, bool forMarked) {
        QMenu* action = all->addMenu(caption);
        action->setEnabled(enabled);
        action->addAction("This Candidate", action, handler([run] { run(false); }))->setEnabled(forCurrent);
        action->addAction("All Selected Candidates", action, handler([run] { run(true); }))->setEnabled(forMarked);
    };
    // The flag is ignored, and both entries stay enabled even if nobody is ticked, because Write
    // reports that itself.
    const auto write = [&](const char* caption, Way way, const char* composer) { // to who is marked for it, both times
        add(
            caption, [this, way](bool) { Write(way); }, CanOpen(composer), true, true);
    };
    // Read once while the menu is built, to grey out the entry that would have nobody to act on.
    const bool anyCurrent = !People(false).isEmpty(), anyMarked = !People(true).isEmpty();
    const auto act = [&](const char* caption, std::function<void(bool marked)> run, bool enabled = true) {
        add(caption, std::move(run), enabled, anyCurrent, anyMarked);
    };
    write("Email", Mail, "EMAIL");
    write("SMS", Text, "SMS");
    // Only a match of its own can be taken over into an order.
    if (match_.order.isEmpty()) {
        act(
            "Add To Existing Order's ZentraMATCH", [this](bool marked) { addToOrder(marked); }, MayAddToOrders());
        act(
            "Create Order", [this](bool marked) { createOrder(marked); }, CanOpen("ZM10") && MayCreateOrders());
    }
    act(
        "Create Calendar Item", [this](bool marked) { plan("APPOINTMENT", marked); }, MayWriteIn("AG04"));
    act(
        "Create History", [this](bool marked) { plan("HISTORY", marked); }, MayWriteIn("HT02"));
    // Two separate rights: without full access to EM03 these entries are missing, and with it but
    // without IsPayrollEdit they are shown greyed out.
    if (QORSecurityManager.HasFullObjectSecurity("EM03")) {
        act(
            "Change ACA Classification", [this](bool marked) { UpdateACAClassification(People(marked)); }, User.IsPayrollEdit);
        act(
            "Reset Elig Hrs", [this](bool marked) { ResetEligibility(People(marked)); }, User.IsPayrollEdit);
    }
    if (EnableTempBuddyMenu())
        act(
            "Send To TempBuddy", [this](bool marked) { sendToTempBuddy(marked); }, CanOpen("TEMPBUDDY"));
}

void FollowUp::plan(const char* mode, bool marked) { NoteAboutPeople(People(marked), mode); }

void FollowUp::sendToTempBuddy(bool marked) {
    // Several people go as one text, such as "A1;B2". An empty one opens nothing.
    const QString chosen = People(marked).join(';');
    if (!chosen.isEmpty()) OpenScreen({.screen = "TEMPBUDDY", .record = chosen, .context = "EM"});
}

// The division is looked up; whoever opens it there is asked for the kind of order.
void FollowUp::createOrder(bool marked) { OpenScreen({.screen = "ZM10", .owner = match_.key, .detail = marked ? "MATCH ALL" : "MATCH"}); }

// As in createOrder, the match and a flag are passed on rather than a list of employees.
void FollowUp::addToOrder(bool marked) { AddToChosenOrder({.match = match_.key, .all = marked}, ChooseOrder::Match); }
