/*
 * Runs a saved order search and stores its hits. RunOrderSearch calls run, which reads the
 * criteria, has FindRecords look for matching orders, and then replaces the old hits of the search
 * in one transaction. A failure on the way comes back to RunOrderSearch as an exception or a false
 * result, and it answers false.
 */
#include "orders/search/search.h"

#include "controls/long_work.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/criteria.h"
#include "database/database.h"

static QList<Criterion> criteriaOf(const QString& search) {
    const ResultSet rows = db1.Query("SELECT Column_ID, Group_Number, Condition, DataValue FROM OrderSearchCriteria "
                                     "WHERE SearchKey = " +
                                     QuotedStr(search) + " ORDER BY Group_Number, Sequence");
    QList<Criterion> criteria;
    for (int row = 0; row < rows.rowCount(); ++row)
        criteria += {QORStrToInt(rows.value(row, 0)), QORStrToInt(rows.value(row, 1)), rows.value(row, 2), rows.value(row, 3)};
    return criteria;
}

static bool run(const QString& search) {
    LongWork work("Order Search");
    if (!FindRecords(searchedOrders, criteriaOf(search), work) || !work.Step("Retrieving matching orders...")) return false;
    // Opened only after the search itself has finished, so that the old hits are deleted and the
    // new ones inserted together or not at all.
    Transaction transaction;
    db1.Execute(QString("DELETE FROM OrderSearchResults WHERE SearchKey = %1 "
                        "INSERT INTO OrderSearchResults (SearchKey, OrderKey) SELECT %1, Order_ID FROM #OSResultsTemp")
                    .arg(QuotedStr(search)));
    transaction.commit();
    return true;
}

bool RunOrderSearch(const QString& search) {
    QString reason;
    try {
        if (run(search)) return true;
    } catch (const EAbort&) { // the server's reason has been shown
        // When the database no longer answers, the general message below is left out; otherwise it
        // is shown too.
        if (!db1.Answers()) return false;
    } catch (const std::exception& error) {
        reason = QString("\r\r") + error.what();
    }
    inform("Order Search criteria execution failed. Cancelled by user or server transaction failed." + reason);
    return false;
}
