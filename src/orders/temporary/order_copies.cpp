/*
 * Copies the rows that hang on an order to its duplicate through stored procedures, and does
 * nothing when no original was noted.
 */
#include "orders/temporary/order_copies.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"

void OrderCopies::Store(const QString& key) {
    if (original_.isEmpty()) return;
    // Starts with a comma because the table name goes in front: 'OrderSkill', 'Order_ID', '17',
    // '18' copies from order 17 to order 18.
    const QString keys = ", 'Order_ID', " + QuotedStr(original_) + ", " + QuotedStr(key);
    for (const char* table : {"OrderMasterPayCodes", "OrderMasterAssignmentRequirements", "OrderSkill"})
        db1.Execute("EXECUTE CopyRows " + QuotedStr(table) + keys);
    if (db1.Config(Key::DefaultRatesToZero))
        db1.Execute("UPDATE OrderMasterPayCodes SET RatePay = 0, RateBill = 0 WHERE Order_ID = " + QuotedStr(key));
    if (db1.Config(Key::TempOrderDuplicatesHistory))
        db1.Execute("EXECUTE HISTORY_ORDER_COPY " + QuotedStr(original_) + ", " + QuotedStr(key));
}
