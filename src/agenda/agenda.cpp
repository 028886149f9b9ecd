/*
 * Fills and restricts the combo that picks a planner user, and turns its choice into an argument
 * for the stored procedures. BusyDays appends that argument itself, so its answer follows the
 * combo.
 */
#include "agenda/agenda.h"

#include "controls/fields/combo.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_actions.h"
#include "screens/session/security.h"
#include "screens/session/user.h"

void OfferAgendaUsers(TQORCombo& users) {
    users.SetCodes("CFG_UserProfile");
    users.AddItem("* - All Users");
    users.AllowClear = false;
    User.SelectUser(users);
}

// Lower security types grant more, so the combo is open only to those below Read.
void AllowOtherAgendas(TQORCombo& users) { users.SetEn(QORSecurityManager.GetObjSecurity("PLANNER") < TQORSecurityType::Read); }

QString AgendaUser(const TQORCombo& users) {
    const QString user = users.GetCDCode();
    // The comma is part of the result, so that leaving the argument out leaves no stray comma
    // behind.
    return user == "*" ? QString() : QString(", ") + QuotedStr(user);
}

QSet<QDate> BusyDays(const QDate& first, const QDate& last, const TQORCombo& users) {
    QSet<QDate> days;
    const QString range = SQLDate(first) + ", " + SQLDate(last);
    for (const QString& day : db1.Query(QString("EXECUTE PLANNER_COUNTCALENDAR_RANGE ") + range + AgendaUser(users)).texts())
        days.insert(QORStrToDate(day));
    return days;
}

bool MayChangeAgenda() { return MayWriteIn("AG03"); }
