/*
 * Deletes an order through a stored procedure and reports success only after the commit.
 */
#include "orders/parts/order_deletion.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

void DeleteOrder(const QString& orderID) {
    Transaction transaction;
    db1.Execute("EXECUTE DELETE_ORDER " + QuotedStr(orderID));
    transaction.commit();
    inform("Delete successful");
}
