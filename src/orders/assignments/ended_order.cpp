#include "orders/assignments/ended_order.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"

bool TakesPeople(const QString& orderID) {
    if (!db1.DoesTableRowExist("OrderMaster", "Order_ID = " + QuotedStr(orderID) + " AND End_Actual_Reason <> ''")) return true;
    showError("You can't assign someone to a closed order.");
    return false;
}

void OfferToCloseOrder(const QString& orderID, const QString& question) {
    if (db1.DoesTableRowExist("OrderMaster", QString("Order_ID = %1 AND End_Actual_Date IS NULL AND NOT EXISTS (SELECT * FROM "
                                                     "OrderAssignment WHERE Order_ID = %1 AND End_Actual_Date IS NULL)")
                                                 .arg(QuotedStr(orderID))) &&
        confirm(question))
        OpenScreen({.screen = "OM01", .record = orderID, .detail = "Control"});
}
