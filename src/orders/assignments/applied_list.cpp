/*
 * Lists who has applied for an order and offers, on each row, what can be done with the applicant:
 * take him into the order's match, assign him, open his record or change his status. The list
 * reloads itself when somebody announces a change of the applications.
 */
#include "orders/assignments/applied_list.h"

#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "orders/assignments/quick_assign.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"

#include <QAction>
#include <QMenu>

AppliedList::AppliedList(FormFields& form, For kind)
    : RecordList(form, "gridApplied", "GRID_vwOrderApplied", {"applicant", "applicants", "for this order"}) {
    const auto showEmployee = [this] { OpenMaster(TQORContext::Employee, employee()); };
    connect(&grid, &TQORGridSQL::doubleClicked, this, handler(showEmployee));
    // The kind is captured by value, since the menu is filled long after the constructor has
    // returned. Entries that the user has no right to are shown disabled; Quick Assign is left out
    // altogether for a career order.
    grid.SetRowMenu([this, showEmployee, kind](QMenu& menu) {
        menu.addAction("Add Employee To ZentraMATCH", &menu, handler([this] { addToMatch(); }))->setEnabled(MayWriteIn("ZM01"));
        if (kind == Temporary)
            menu.addAction("Quick Assign", &menu, handler([this] { QuickAssign(record(), employee()); }))->setEnabled(MayWriteIn("ZM06"));
        menu.addAction("View Employee Master", &menu, handler(showEmployee));
        menu.addAction("Change Status", &menu, handler([this] {
                           OpenScreen(
                               {.screen = "APPLYSTATUS", .record = employee(), .owner = record(), .detail = grid.CellText("Status Code")});
                       }))
            ->setEnabled(MayWriteIn(kind == Temporary ? "OM01" : "OM08"));
    });
    // The status dialog opened from the menu announces this table after its commit, which brings
    // the new status into the list.
    recordChanges.Listen(&grid, "portal_jobs_applied", [this] { Refresh(); });
}

// Needs a match that already exists for the order, and doesn't create one.
void AppliedList::addToMatch() {
    const QString match = GetZentraMATCHKeyFromOrder(record());
    if (match.isEmpty()) return inform("No ZentraMATCH has been created for this order.");
    // Looked up first, so that a person who is already in the match leads to a message and not to
    // a second row.
    if (db1.DoesTableRowExist("ZMDetail", QString("ZentraMATCHKey = %1 AND Employee_ID = %2").arg(QuotedStr(match), QuotedStr(employee()))))
        return inform("This employee has already been qualified.");
    db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES (%1, %2)").arg(QuotedStr(match), QuotedStr(employee())));
    recordChanges.Tell("ZentraMATCHSearches", match); // its window, and the library, which counts its people
}
