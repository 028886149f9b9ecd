#include "orders/assignments/ended_order.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"

void OfferToCloseOrder(const QString& orderID, const QString& question) {
    if (db1.DoesTableRowExist("OrderMaster",
                              QString("Order_ID = %1 AND End_Actual_Date IS NULL AND NOT EXISTS (SELECT * FROM "
                                      "OrderAssignment WHERE Order_ID = %1 AND End_Actual_Date IS NULL)")
                                  .arg(QuotedStr(orderID))) &&
        confirm(question))
        OpenScreen({.screen = "OM01", .record = orderID, .detail = "Control"});
}
