#include "orders/assignments/ended_order.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "screens/openers.h"

void OfferToCloseOrder(const QString& orderID, const QString& question) {
    if (!IsClosedOrder(orderID) &&
        !db1.DoesTableRowExist("OrderAssignment", "Order_ID = " + QuotedStr(orderID) + " AND End_Actual_Date IS NULL") && confirm(question))
        OpenScreen({.screen = "OM01", .record = orderID, .detail = "Control"});
}
