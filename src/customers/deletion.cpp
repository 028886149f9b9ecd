#include "customers/deletion.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

bool MayBeDeleted(const char* context, const QString& key) {
    const QString reason = db1.ExecuteCommand(QString("SELECT dbo.stops_deletion('%1', %2)").arg(QLatin1String(context), QuotedStr(key)));
    if (!reason.isEmpty()) inform(reason);
    return reason.isEmpty();
}

bool DeleteWithAll(const char* procedure, const QString& key) {
    Transaction transaction;
    db1.Execute(QString("EXECUTE %1 %2").arg(QLatin1String(procedure), QuotedStr(key)));
    transaction.commit();
    inform("Delete successful");
    return true;
}
