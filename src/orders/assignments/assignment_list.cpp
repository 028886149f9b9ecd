/*
 * Fills the menus of an order's assignment list and carries out the changes that apply to several
 * ticked rows at once. One table of commands feeds both the row menu and the side menu. Most
 * commands collect the keys of the ticked rows, ask for what they need and hand an SQL SET
 * fragment to change(), which clears the ticks once the update went through. The ticks are read
 * from the grid's "Select" column at every call of selected(), so a list that must stay the same
 * through several steps has to be kept in a variable.
 */
#include "orders/assignments/assignment_list.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "orders/assignments/ended_order.h"
#include "orders/assignments/mass_changes.h"
#include "screens/dialogs/change_dates.h"
#include "screens/records/record_actions.h"
#include "terms/hours.h"

#include <QAction>
#include <QMenu>

struct AssignmentList::Command {
    const char* caption;
    void (AssignmentList::*run)();
    // The values are indexes into offered[] in fill(), so a new kind needs its entry there at the
    // same position. Commands that name no kind in the table are Changes.
    enum { Ticks, Changes, Deletes } kind = Changes; // all but the first need a ticked assignment that is still open
};
const AssignmentList::Command AssignmentList::commands[] = {
    {"Select All Active", &AssignmentList::selectActive, Command::Ticks},
    {"Select All Soft Booked", &AssignmentList::selectSoftBooked, Command::Ticks},
    {"Clear Selection", &AssignmentList::clearSelection, Command::Ticks},
    {"Delete Selected Soft Booked", &AssignmentList::deleteSoftBooked, Command::Deletes},
    {"Convert Selected Soft Booked to Hard Booked", &AssignmentList::bookHard},
    {"Change Selected Pay / Bill Rates", &AssignmentList::changeRates},
    {"End Selected Assignments", &AssignmentList::end},
    {"Change Selected Estimated End Dates", &AssignmentList::changeEstimatedEnds},
    {"Change Selected PO Number", &AssignmentList::changePurchaseOrder},
};

AssignmentList::AssignmentList(FormFields& form)
    : RecordList(form, "gridAssignments",
                 db1.Config(Key::ShowCommissionPlan) ? "GRID_OrderAssignment_CommissionPlan" : "GRID_OrderAssignment",
                 {"assignment", "assignments", "on this order"}) {
    connect(&grid, &TQORGridSQL::doubleClicked, this, handler([this] { OpenMaster(TQORContext::Assignment, grid.RowKey()); }));
    connect(&grid, &TQORGridSQL::sqlDone, this, [this] {
        // Only the caption differs: the column is still addressed as "Soft Booked" by
        // selectSoftBooked(), bookHard() and deleteSoftBooked().
        if (!db1.Config(Key::IncludeSoftBookIntoCounts)) grid.SetColumnCaption("Soft Booked", "In Processing");
    });
    grid.SetRowMenu([this](QMenu& menu) { fill(menu, true); });
}

// --- Menus

void AssignmentList::fill(QMenu& menu, bool all) {
    if (all) {
        AddRecordActions(menu, TQORContext::Assignment, [this] { return grid.RowKey(); });
        menu.addSeparator();
    }
    const bool any = !selected().isEmpty();
    // In the order of Command's kinds: ticking is offered regardless, changing needs a ticked
    // active row and the right to write, deleting a ticked active row and the right to delete.
    const bool offered[] = {true, any && MayWriteIn("OA02"), any && MayDeleteIn("OA02")};
    for (const Command& command : commands)
        if (all || command.kind != Command::Ticks)
            menu.addAction(command.caption, &menu, handler([this, run = command.run] { (this->*run)(); }))
                ->setEnabled(offered[command.kind]);
}

void AssignmentList::OfferAt(TQORSmoothMenu& side) {
    atSide_ = side.addItem("Multiple Assignment Updates");
    auto* offers = new QMenu(&side);
    atSide_->setMenu(offers);
    atSide_->setEnabled(false);
    // Filled anew at each opening, so that what is enabled follows the ticks and rights of that
    // moment. clear() also deletes the old actions, as the menu owns them.
    connect(offers, &QMenu::aboutToShow, this, [this, offers] {
        offers->clear();
        fill(*offers, false);
    });
}

bool AssignmentList::eventFilter(QObject* watched, QEvent* event) {
    // atSide_ stays null until OfferAt() has run. Hiding disables the item in any case, showing
    // enables it only if there is a record.
    if (atSide_ && (event->type() == QEvent::Show || event->type() == QEvent::Hide))
        atSide_->setEnabled(event->type() == QEvent::Show && !record().isEmpty());
    return RecordList::eventFilter(watched, event);
}

// --- Ticks

void AssignmentList::select(const char* column) {
    // Rows count from 1. Existing ticks are left alone, so selecting the active and then the
    // soft-booked rows ticks both kinds.
    for (int row = 1; row <= grid.GetRowCount(); ++row)
        if (grid.CellText(column, row) == "Yes") grid.SetCellText("Select", "1", row);
}

void AssignmentList::clearSelection() { grid.SetCheckbox("Select", false); }

QStringList AssignmentList::selected(const char* column) const {
    QStringList keys;
    // A tick alone isn't enough: of three ticked rows, one of them without "Yes" in the column,
    // two keys are returned.
    for (int row = 1; row <= grid.GetRowCount(); ++row)
        if (grid.CellText("Select", row) == "1" && grid.CellText(column, row) == "Yes") keys += grid.RowKey(row);
    return keys;
}

// --- Changes of all that are ticked

bool AssignmentList::change(const QString& settings, const QStringList& assignments) {
    // After a refusal the ticks stay, so the same choice can be tried again.
    if (!ChangeAssignments(assignments, settings)) return false;
    clearSelection();
    grid.setFocus();
    return true;
}

void AssignmentList::deleteSoftBooked() {
    const QStringList assignments = selected("Soft Booked");
    // An empty list needs no check here, since DeleteAssignments() refuses it.
    if (!confirm("Delete the selected soft-booked assignments?") || !DeleteAssignments(assignments)) return;
    clearSelection();
    grid.setFocus();
}

void AssignmentList::bookHard() {
    if (!confirm("Convert the selected soft-booked assignments?")) return;
    QStringList assignments = selected("Soft Booked");
    if (assignments.isEmpty()) return;
    // Kept from before the filter below: with 5 chosen and 3 whose employee has a state record, 3
    // are converted and 3 < 5 brings the warning.
    const qsizetype chosen = assignments.size();
    if (db1.Config(Key::StopNoStateTaxHardBookAssignments))
        assignments = db1.Query("SELECT Assignment_ID FROM OrderAssignment WHERE Employee_ID IN "
                                "(SELECT Employee_ID FROM EmployeePRState) AND Assignment_ID IN (" +
                                BuildSQLInList(assignments) + ")")
                          .texts();
    // If the filter left nobody, the update is skipped but the warning still appears. A refused
    // update ends here without it.
    if (!assignments.isEmpty() && !change("IsBookedSoft = 0", assignments)) return;
    if (assignments.size() < chosen)
        ask({.text = "Can't change all chosen assignments to hard booked because the employee has no state tax "
                     "information.",
             .type = MessageType::Warning});
}

void AssignmentList::changeRates() {
    // Asked before the dialog opens, so that nobody fills it in for nothing. The dialog asks again
    // on OK and ChangeAssignments() once more, because somebody may have begun work in the
    // meantime.
    if (!AreFree(selected())) return;
    if (const auto rates = AskRateChange(selected()); rates && rates->ChangesAny()) change(rates->Settings(), selected());
}

void AssignmentList::end() {
    if (!AreFree(selected())) return;
    const auto end = AskEnd(selected());
    if (!end) return;
    if (!change(*end, selected())) return;
    // Needs no check for remaining assignments here, as OfferToCloseOrder() looks for them itself
    // after the update.
    OfferToCloseOrder(record(), "There are no more open assignments for this order.\r\n"
                                "     Do you want to close the order too?\r\n\r\n"
                                "(This will take you to the order-ending fields\r\n"
                                " on the order screen if you select the 'Yes' button)\r\n");
}

void AssignmentList::changeEstimatedEnds() {
    if (!AreFree(selected())) return;
    const auto date = AskDateChange(ChangedDates::EstimatedEnds);
    if (!date) return;
    if (!date->day.isValid() && date->days == 0) return;
    // An SQL expression, not a date: a given day is the same for all, while 7 days become
    // DATEADD(day, 7, End_Estimate_Date), which moves each assignment from its own end.
    const QString end =
        date->day.isValid() ? QuotedStr(date->day.toString("MM/dd/yyyy")) : QString("DATEADD(day, %1, End_Estimate_Date)").arg(date->days);
    // The start is cut to its date, so an end on the first day passes even if work starts at 8:00.
    // An assignment without an estimated end passes a shift by days too, because its new end is
    // NULL.
    if (!db1.Query(QString("SELECT Assignment_ID FROM OrderAssignment WHERE Assignment_ID IN (%1) "
                           "AND CONVERT(datetime, %2) < CONVERT(date, Start_DateTime)")
                       .arg(BuildSQLInList(selected()), end))
             .isEmpty())
        return inform("The end can't be before the start.");
    if (!MayLast(selected(), "Start_DateTime", end)) return;
    QString settings = "End_Estimate_Date = " + end;
    // Both settings go into one UPDATE, whose right sides read the old column values. The shift is
    // therefore not counted twice in the hours.
    if (!ScheduleOf(record()).start.isValid()) settings += ", ScheduleHoursTotal = " + HoursUntil(end); // else their days say it
    change(settings, selected());
}

void AssignmentList::changePurchaseOrder() {
    const QStringList assignments = selected();
    // Said here because AreFree() turns an empty list down without a word.
    if (assignments.isEmpty()) return inform("Please select one or more assignments.");
    if (!AreFree(assignments)) return;
    const auto number =
        AskPurchaseOrder(assignments, db1.ExecuteCommand("SELECT PurchaseOrder FROM OrderMaster WHERE Order_ID = " + QuotedStr(record())));
    if (!number) return;
    if (change("PurchaseOrder = " + QuotedStr(*number), assignments)) inform("Selected Assignments Updated.");
}
