/*
 * Keeps the end of an order and the ends of its assignments in step, from either side. When the
 * last assignments have ended, it offers to open the order's screen, where the user ends the order
 * himself. When the order has ended first, it finds the assignments that run longer and ends them
 * through AskEnd() and ChangeAssignments().
 */
#include "orders/assignments/ended_order.h"

#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/assignments/mass_changes.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"

void OfferToCloseOrder(const QString& orderID, const QString& question) {
    // The question comes last, so nobody is asked unless all three lookups allow it.
    if (db1.DoesTableRowExist("OrderMaster", "Order_ID = " + QuotedStr(orderID) + " AND End_Actual_Date IS NULL") &&
        !db1.DoesTableRowExist("AssignmentToday", "IsOpen = 1 AND ISNULL(End_Actual_Date, '01/01/9999') > GETDATE() AND Order_ID = " +
                                                      QuotedStr(orderID)) && // who works his last day today doesn't keep it open
        db1.DoesTableRowExist("OrderAssignment",                             // else it hasn't begun: all were assigned by mistake
                              "Order_ID = " + QuotedStr(orderID) + " AND End_Actual_Date >= CONVERT(date, Start_DateTime)") &&
        confirm(question))
        OpenScreen({.screen = "OM01", .record = orderID, .detail = "Control"});
}

void OfferToEndAssignments(const QString& orderID) {
    // A missing end counts as 01/01/9999 and so as later than the order's. An assignment that ends
    // with the order is left out.
    const ResultSet open = db1.Query("SELECT OA.Assignment_ID, OM.End_Actual_Date FROM AssignmentToday OA, OrderMaster OM WHERE "
                                     "OM.Order_ID = OA.Order_ID AND OA.IsOpen = 1 AND OM.End_Actual_Date < "
                                     "ISNULL(OA.End_Actual_Date, '01/01/9999') AND OM.Order_ID = " +
                                     QuotedStr(orderID));
    if (open.isEmpty()) return;
    // Every row carries the same order's end, so the first will do.
    const QDate end = QORStrToDate(open.value(0, 1));
    const QString left = QString("Order %1 is closed%2, but %3 still assigned to it.")
                             .arg(orderID, end > QDate::currentDate() ? " as of " + DateText(end) : QString(),
                                  open.rowCount() == 1 ? "one person is" : QString("%L1 people are").arg(open.rowCount()));
    if (!MayWriteIn("OA02")) return inform(left);
    if (!confirm(left + "\r\rWould you like to end these assignments, too?")) return;
    if (const auto ends = AskEnd(open.texts(), end)) ChangeAssignments(open.texts(), *ends);
}
