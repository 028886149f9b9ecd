/*
 * Reads, adds, changes and completes the items of the calendar in the Planner table. Whether
 * `actual` is valid decides between appointment and task, and with it which time columns are
 * written. Links and recipients read and pass themselves through RecordLinks and MailedTo. The
 * writing functions tell recordChanges after the database has been changed.
 */
#include "screens/history/planned_item.h"

#include "core/dates.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "screens/records/record_changes.h"

std::optional<PlannedItem> ReadPlannedItem(const QString& planner) {
    // The six keys must stay in front and in this order, because RecordLinks::Read takes them by
    // position. The other columns are found by name and may move.
    const ResultSet row =
        db1.Query(QString("SELECT EmployeeKey, CustomerKey, DivisionKey, ContactKey, OrderKey, AssignmentKey, Subject, Comment, "
                          "EventCode, UserOwner, DatetimeSuggested, DatetimeActual, DurationMinutes, DatetimeAlarm, IsCompleted, "
                          "%1 FROM Planner WHERE PlannerKey = %2")
                      .arg(MailedTo::Columns(), QuotedStr(planner)));
    if (row.isEmpty()) return {};
    // "0" alone means that an item is still open; any other text in IsCompleted, an empty one too,
    // counts as completed.
    PlannedItem item{.subject = ReQuote(row.value(0, u"Subject")),
                     .comment = ReQuote(row.value(0, u"Comment")),
                     .event = row.value(0, u"EventCode"),
                     .user = row.value(0, u"UserOwner"),
                     .suggested = QORStrToDateTime(row.value(0, u"DatetimeSuggested")),
                     .actual = QORStrToDateTime(row.value(0, u"DatetimeActual")),
                     .minutes = row.value(0, u"DurationMinutes").toInt(),
                     .alarm = QORStrToDateTime(row.value(0, u"DatetimeAlarm")),
                     .isCompleted = row.value(0, u"IsCompleted") != "0"};
    item.links.Read(row);
    item.mailed.Read(row);
    return item;
}

QString InsertPlannedItem(const PlannedItem& item) {
    TStoredProcedure insert("PLANNER_INSERT");
    insert["Subject"].SetAsString(item.subject);
    insert["UserOwner"].SetAsString(item.user);
    insert["EventCode"].SetAsString(item.event);
    insert["IsCompleted"].SetAsInteger(0);
    insert["IsTimeless"].SetAsInteger(0);
    insert["DatetimeSuggested"].SetAsDateTime(item.suggested);
    // A task gets neither a beginning nor a duration, and its alarm is ignored even if one is
    // given.
    if (item.actual.isValid()) {
        insert["DatetimeActual"].SetAsDateTime(item.actual);
        insert["DurationMinutes"].SetAsInteger(item.minutes);
        if (item.alarm.isValid()) insert["DatetimeAlarm"].SetAsDateTime(item.alarm);
    }
    insert["Comment"].SetAsString(dquote(item.comment));
    item.links.PassTo(insert);
    item.mailed.PassTo(insert);
    insert.Execute();
    recordChanges.Tell("Planner");
    // PlannerKey is filled by the procedure, so it is read after Execute.
    return insert["PlannerKey"].GetAsString().trimmed();
}

// Links and isCompleted are not written: an item keeps its records here, and completing it is left
// to CompletePlannedItem.
void ChangePlannedItem(const QString& planner, const PlannedItem& item) {
    QStringList changes{QString("Subject = ") + QuotedStr(item.subject), QString("Comment = ") + QuotedStr(item.comment),
                        QString("EventCode = ") + QuotedStr(item.event), item.mailed.Assignments()};
    // For an appointment the suggested time stays untouched, and a missing alarm is written as
    // NULL so that an earlier one goes away. For a task only the suggested time changes; columns
    // that an appointment has filled keep their values.
    if (item.actual.isValid())
        changes += {QString("DatetimeActual = ") + SQLDateTime(item.actual), QString("DurationMinutes = ") + QString::number(item.minutes),
                    QString("DatetimeAlarm = ") + (item.alarm.isValid() ? SQLDateTime(item.alarm) : "NULL"), "IsTimeless = 0"};
    else
        changes.append(QString("DatetimeSuggested = ") + SQLDateTime(item.suggested));
    // Left out when empty, since writing it would take the item from its owner.
    if (!item.user.isEmpty()) changes.append(QString("UserOwner = ") + QuotedStr(item.user));
    db1.Execute(QString("UPDATE Planner SET %1 WHERE PlannerKey = %2").arg(changes.join(", "), QuotedStr(planner)));
    recordChanges.Tell("Planner", planner);
}

// The work is done by the procedure in the database; afterwards whoever shows the item is told by
// its key.
void CompletePlannedItem(const QString& planner) {
    db1.Execute(QString("EXECUTE PLANNER_COMPLETE ") + QuotedStr(planner));
    recordChanges.Tell("Planner", planner);
}
