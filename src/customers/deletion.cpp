/*
 * Runs a deletion procedure for one key in a transaction and reports success only after the
 * commit.
 */
#include "customers/deletion.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

bool DeleteWithAll(const char* procedure, const QString& key) {
    Transaction transaction;
    db1.Execute(QString("EXECUTE %1 %2").arg(QLatin1String(procedure), QuotedStr(key)));
    transaction.commit();
    inform("Delete successful");
    return true;
}
