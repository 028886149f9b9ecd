/*
 * Adds entries to the history through a stored procedure and changes two things about them later:
 * who got the mail, and how long the work took. Insert hands over the plain values, then lets
 * RecordLinks and MailedTo add their own parameters, and returns the new key. Insert and
 * KeepMailed tell recordChanges once the database has the new state.
 */
#include "screens/history/new_entry.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

QString NewEntry::Insert() const {
    TStoredProcedure insert("HISTORY_INSERT");
    const auto set = [&insert](const char* name, const QString& value) { insert[QLatin1String(name)].SetAsString(value); };
    set("EventCode", event);
    set("EventMethod", method);
    set("Comment", dquote(comment)); // the procedure takes quotes doubled, and stores them once
    insert["ActualDateTime"].SetAsDateTime(when);
    set("ActualUser", user.isEmpty() ? User.ID.toUpper() : user);
    set("MoodIndicator", mood);
    set("AutoPlanningStatus", autoPlanning);
    set("SalesClassification", classification);
    set("InternetSMTPSubject", dquote(subject));
    set("IsPayrollRelated", SQLBit(isPayrollRelated));
    links.PassTo(insert);
    // An entry that finishes an item of the calendar names it and counts as completed; without one
    // neither parameter is set.
    if (!planner.isEmpty()) {
        set("PlannerKey", planner);
        insert["IsCompleted"].SetAsInteger(1);
    }
    mailed.PassTo(insert);
    set("healthcare_reason", healthCare.reason);
    // An invalid date isn't passed at all; a valid one goes in as the first moment of its day.
    if (healthCare.date.isValid()) insert["healthcare_date"].SetAsDateTime(healthCare.date.startOfDay());
    set("healthcare_tax_group", healthCare.taxGroup);
    insert.Execute();
    // The procedure hands the key back in a parameter, so it can be read only after Execute.
    const QString key = insert["HistoryKey"].GetAsString().trimmed();
    recordChanges.Tell("History", key);
    recordChanges.Tell("Planner"); // what was planned is done, and perhaps something follows
    return key;
}

void KeepMailed(const QString& historyID, const MailedTo& mailed) {
    // Both values go into one arg call, which replaces them in a single pass: a "%2" within an
    // address stays text.
    db1.Execute(QString("UPDATE History SET %1 WHERE History_ID = %2").arg(mailed.Assignments(), QuotedStr(historyID)));
    recordChanges.Tell("History", historyID);
}

// The two moments replace the entry's creation and change times, and the duration is their
// difference: opened at 10:00:00 and saved at 10:07:30 makes seven and a half minutes. If the
// setting is off, the entry keeps its own times.
void KeepEntryDuration(const QString& historyID, const QDateTime& opened, const QDateTime& saved) {
    if (!db1.Config(Key::TrackHistoryDuration)) return;
    const auto literal = [](const QDateTime& time) { return QuotedStr(time.toString(u"MM/dd/yyyy HH:mm:ss")); };
    db1.Execute(QString("UPDATE History SET CreateDateTime = %1, ModifyDateTime = %2 WHERE History_ID = %3")
                    .arg(literal(opened), literal(saved), QuotedStr(historyID)));
}
