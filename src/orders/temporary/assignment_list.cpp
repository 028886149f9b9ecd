/*
 * Lists the assignments of an order in a grid and puts off the query while the grid can't be seen.
 * Loaded remembers the order and asks for a refresh; if the grid is hidden, Refresh only marks it
 * stale, and the event filter catches up when it is shown.
 */
#include "orders/temporary/assignment_list.h"
#include "database/configuration.h"

#include "controls/form_fields.h"
#include "controls/grid.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"

#include <QCoreApplication>
#include <QStatusTipEvent>

AssignmentList::AssignmentList(FormFields& form)
    : FormPart(form), grid(form.widget("gridAssignments", new TQORGridSQL(db1.Config(Key::ShowCommissionPlan)
                                                                              ? "GRID_OrderAssignment_CommissionPlan"
                                                                              : "GRID_OrderAssignment"))) {
    grid.installEventFilter(this);
    connect(&grid, &TQORGridSQL::doubleClicked, this,
            handler([this] { OpenScreen({.screen = "OA02", .record = grid.CellText("Assignment ID")}); }));
}

void AssignmentList::Loaded(const QString& key) {
    order_ = key;
    Refresh();
}

void AssignmentList::Refresh() {
    stale_ = !grid.isVisible();
    if (stale_ || order_.isEmpty()) return;
    grid.SetQORSQLParameters(QuotedStr(order_));
    // The current row is noted by its Assignment ID before the refresh replaces the rows.
    grid.SaveCurrentRow({"Assignment ID"});
    grid.RefreshSQL();
    const int count = grid.GetRowCount();
    QStatusTipEvent tip(QString("%1 %2 on this order").arg(count).arg(count == 1 ? "assignment" : "assignments"));
    QCoreApplication::sendEvent(&grid, &tip);
}

bool AssignmentList::eventFilter(QObject*, QEvent* event) {
    // Qt marks a widget visible before it sends Show, so this call gets past the check in Refresh.
    // Returning false below lets the grid handle the event as well.
    if (event->type() == QEvent::Show && stale_) runHandler([this] { Refresh(); });
    return false;
}
