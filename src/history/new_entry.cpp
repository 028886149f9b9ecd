/*
 * Passes the members of an entry to the stored procedure that inserts it and gives back the key
 * that the procedure reports.
 */
#include "history/new_entry.h"

#include "core/sql.h"
#include "database/stored_procedure.h"

QString NewEntry::Insert() const {
    TStoredProcedure insert(QStringLiteral("HISTORY_INSERT"));
    const auto set = [&insert](const char* name, const QString& value) { insert[QLatin1String(name)].SetAsString(value); };
    set("EventCode", event);
    set("EventMethod", method);
    set("Comment", dquote(comment));
    insert[QStringLiteral("ActualDateTime")].SetAsDateTime(when);
    set("ActualUser", user);
    set("MoodIndicator", mood);
    set("AutoPlanningStatus", autoPlanning);
    set("SalesClassification", classification);
    set("InternetSMTPSubject", dquote(subject));
    set("IsPayrollRelated", SQLBit(isPayrollRelated));
    links.PassTo(insert);
    // Only an entry that finishes a calendar item names one and marks it completed; otherwise
    // neither parameter is set.
    if (!planner.isEmpty()) {
        set("PlannerKey", planner);
        insert[QStringLiteral("IsCompleted")].SetAsInteger(1);
    }
    insert.Execute();
    // The key is an output of the procedure, so it can be read only after Execute.
    return insert[QStringLiteral("HistoryKey")].GetAsString().trimmed();
}
