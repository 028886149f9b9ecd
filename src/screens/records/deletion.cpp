/*
 * Runs a delete procedure in a transaction, then tells the rest of the program and the user.
 */
#include "screens/records/deletion.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_changes.h"

bool DeleteWithAll(const char* procedure, const QString& key) {
    Transaction transaction;
    db1.Execute(QString("EXECUTE %1 %2").arg(QLatin1String(procedure), QuotedStr(key)));
    transaction.commit();
    // Told after the commit, so that whoever reads again finds the record gone. A failure above
    // skips this.
    for (const char* table : {"EmployeeMaster", "History", "Planner", "ZentraMATCHSearches"}) // what named it or belonged to it
        recordChanges.Tell(table);
    inform("Delete successful");
    return true;
}
