#include "screens/history/planned_item.h"

#include "core/dates.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "screens/records/record_changes.h"

std::optional<PlannedItem> ReadPlannedItem(const QString& planner) {
    const ResultSet row =
        db1.Query(QStringLiteral("SELECT EmployeeKey, CustomerKey, DivisionKey, ContactKey, OrderKey, AssignmentKey, Subject, Comment, "
                                 "EventCode, UserOwner, DatetimeSuggested, DatetimeActual, DurationMinutes, DatetimeAlarm, IsCompleted, "
                                 "%1 FROM Planner WHERE PlannerKey = %2")
                      .arg(MailedTo::Columns(), QuotedStr(planner)));
    if (row.isEmpty()) return {};
    PlannedItem item{.subject = ReQuote(row.value(0, u"Subject")),
                     .comment = ReQuote(row.value(0, u"Comment")),
                     .event = row.value(0, u"EventCode"),
                     .user = row.value(0, u"UserOwner"),
                     .suggested = QORStrToDateTime(row.value(0, u"DatetimeSuggested")),
                     .actual = QORStrToDateTime(row.value(0, u"DatetimeActual")),
                     .minutes = row.value(0, u"DurationMinutes").toInt(),
                     .alarm = QORStrToDateTime(row.value(0, u"DatetimeAlarm")),
                     .isCompleted = row.value(0, u"IsCompleted") != QLatin1String("0")};
    item.links.Read(row);
    item.mailed.Read(row);
    return item;
}

QString InsertPlannedItem(const PlannedItem& item) {
    TStoredProcedure insert(QStringLiteral("PLANNER_INSERT"));
    insert[QStringLiteral("Subject")].SetAsString(item.subject);
    insert[QStringLiteral("UserOwner")].SetAsString(item.user);
    insert[QStringLiteral("EventCode")].SetAsString(item.event);
    insert[QStringLiteral("IsCompleted")].SetAsInteger(0);
    insert[QStringLiteral("IsTimeless")].SetAsInteger(0);
    insert[QStringLiteral("DatetimeSuggested")].SetAsDateTime(item.suggested);
    if (item.actual.isValid()) {
        insert[QStringLiteral("DatetimeActual")].SetAsDateTime(item.actual);
        insert[QStringLiteral("DurationMinutes")].SetAsInteger(item.minutes);
        if (item.alarm.isValid()) insert[QStringLiteral("DatetimeAlarm")].SetAsDateTime(item.alarm);
    }
    insert[QStringLiteral("Comment")].SetAsString(dquote(item.comment));
    item.links.PassTo(insert);
    item.mailed.PassTo(insert);
    insert.Execute();
    recordChanges.Tell(QStringLiteral("Planner"));
    return insert[QStringLiteral("PlannerKey")].GetAsString().trimmed();
}

bool ChangePlannedItem(const QString& planner, const PlannedItem& item) {
    QStringList changes{QStringLiteral("Subject = ") + QuotedStr(item.subject), QStringLiteral("Comment = ") + QuotedStr(item.comment),
                        QStringLiteral("EventCode = ") + QuotedStr(item.event), item.mailed.Assignments()};
    if (item.actual.isValid())
        changes += {QStringLiteral("DatetimeActual = ") + SQLDateTime(item.actual),
                    QStringLiteral("DurationMinutes = ") + QString::number(item.minutes),
                    QStringLiteral("DatetimeAlarm = ") + (item.alarm.isValid() ? SQLDateTime(item.alarm) : QStringLiteral("NULL")),
                    QStringLiteral("IsTimeless = 0")};
    else
        changes.append(QStringLiteral("DatetimeSuggested = ") + SQLDateTime(item.suggested));
    if (!item.user.isEmpty()) changes.append(QStringLiteral("UserOwner = ") + QuotedStr(item.user));
    const bool isThere =
        db1.Execute(
            QStringLiteral("UPDATE Planner SET %1 WHERE PlannerKey = %2").arg(changes.join(QStringLiteral(", ")), QuotedStr(planner))) > 0;
    recordChanges.Tell(QStringLiteral("Planner"), planner);
    return isThere;
}

void CompletePlannedItem(const QString& planner) {
    db1.Execute(QStringLiteral("EXECUTE PLANNER_COMPLETE ") + QuotedStr(planner));
    recordChanges.Tell(QStringLiteral("Planner"), planner);
}
