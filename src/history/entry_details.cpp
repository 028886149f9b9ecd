/*
 * Turns one history row into text, mostly a label, a tab and a value on each line, with the
 * subject and the comment on top. One query fetches the row together with the descriptions of its
 * codes. The list of mail recipients takes its flags and some names from that same row, and looks
 * up a contact's name with a further query for each contact flag that is set.
 */
#include "history/entry_details.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/session/user.h"

namespace {

// To whom the entry was sent by e-mail.
QString recipients(const ResultSet& entry, const QString& historyID) {
    QString names;
    // The separator goes in only when a name is already there: "A" and "B" become "A / B".
    const auto add = [&names](const QString& name) { names += (names.isEmpty() ? QString() : " / ") + name; };
    const auto sent = [&entry](QStringView flag) { return entry.value(0, flag) == QString("1"); };
    if (sent(u"IsSMTPEmployee")) add(entry.value(0, u"Employee_Name"));
    if (sent(u"IsSMTPCustomer")) add(entry.value(0, u"Customer_Name"));
    if (sent(u"IsSMTPDivision")) add(entry.value(0, u"Division_Name"));

    // Pairs each flag with the column that holds the contact's key, in the history row (H) or in
    // its order (OM). These names go into the SQL unquoted, so they have to stay constants.
    static constexpr struct {
        QStringView flag;
        const char* contact;
    } contacts[] = {{u"IsSMTPContact", "H.Contact_ID"},
                    {u"IsSMTPOrderTaken", "OM.TakenContactKey"},
                    {u"IsSMTPOrderStart", "OM.StartContactKey"},
                    {u"IsSMTPOrderSupervisor", "OM.SupervisorContactKey"}};
    for (const auto& [flag, contact] : contacts) {
        if (!sent(flag)) continue;
        // The order is left joined so that an entry without one still finds its own contact. For
        // the three order roles the key is then NULL, and the join to ContactMaster finds nobody.
        const QString name =
            db1.ExecuteCommand(QString("SELECT RTRIM(CT.First_Name) + ' ' + RTRIM(CT.Last_Name) FROM History H "
                                       "LEFT JOIN OrderMaster OM ON OM.Order_ID = H.Order_ID JOIN ContactMaster CT ON CT.Contact_ID = %1 "
                                       "WHERE H.History_ID = %2")
                                   .arg(QLatin1String(contact), QuotedStr(historyID)));
        if (!name.isEmpty() && !names.contains(name)) add(name); // one person may have several parts in an order
    }
    return names;
}

} // namespace

QString HistoryEntryDetails(const QString& historyID) {
    // Left joins keep the entry even if it has no event, classification or assignment. The payroll
    // condition is part of the query, so an entry the user may not see gives no row, just as a
    // missing one does.
    const ResultSet entry = db1.Query(
        QString(
            "SELECT HS.InternetSMTPSubject, HS.Comment, HS.Actual_DateTime, HS.Actual_User, HS.Agenda_DateTime, HS.Agenda_User, "
            "HS.Event, HS.Event_Additional, HS.Employee_Name, HS.Customer_Name, HS.Division_Name, HS.Contact_Name, HS.SMTPOther, "
            "HS.Order_ID, HS.Assignment_ID, HS.IsSMTPEmployee, HS.IsSMTPCustomer, HS.IsSMTPDivision, HS.IsSMTPContact, "
            "HS.IsSMTPOrderTaken, HS.IsSMTPOrderStart, HS.IsSMTPOrderSupervisor, EVENT.Description AS EventDescription, CLASS.Description "
            "AS ClassDescription, OA.Start_DateTime "
            "FROM History HS LEFT JOIN IO_HistoryEvent EVENT ON EVENT.Code = HS.Event "
            "LEFT JOIN IO_ContactCallClass CLASS ON CLASS.Code = HS.SalesClassification "
            "LEFT JOIN OrderAssignment OA ON OA.Assignment_ID = HS.Assignment_ID WHERE HS.History_ID = %1%2")
            .arg(QuotedStr(historyID), User.IsPayrollEdit ? QString() : " AND HS.IsPayrollRelated <> 1"));
    if (entry.isEmpty()) return {};
    const auto value = [&entry](QStringView column) { return entry.value(0, column); };

    QString when = QString("Actual\t") + value(u"Actual_DateTime") + u' ' + value(u"Actual_User");
    if (!value(u"Agenda_DateTime").isEmpty())
        when += QString("\tCalendar scheduled ") + value(u"Agenda_DateTime") + " for user " + value(u"Agenda_User");
    // With an assignment the line reads "Assignment", a tab, the key, "  -  Start Date/Time : "
    // and the start; without one the label stands alone.
    QString assignment = QString("Assignment\t") + value(u"Assignment_ID");
    if (!value(u"Assignment_ID").isEmpty()) assignment += QString("  -  Start Date/Time : ") + value(u"Start_DateTime");

    const QString subject = ReQuote(value(u"InternetSMTPSubject"));
    // An empty subject takes its line break with it, so the text then begins with the comment. The
    // lines below stay even when their value is empty, which keeps their number and order fixed.
    return (subject.isEmpty() ? QString() : subject + u'\n') +
           QStringList{ReQuote(value(u"Comment")),
                       QString(188, u'.'),
                       when,
                       QString("Event\t[%1] %2 ").arg(value(u"Event"), value(u"EventDescription")) + value(u"Event_Additional"),
                       QString("Classification\t") + value(u"ClassDescription"),
                       QString("Employee\t") + value(u"Employee_Name"),
                       QString("Customer\t") + value(u"Customer_Name"),
                       QString("Division\t") + value(u"Division_Name"),
                       QString("Contact\t") + value(u"Contact_Name"),
                       QString("Emailed\t") + recipients(entry, historyID),
                       QString("Other Email\t") + value(u"SMTPOther"),
                       QString("Order\t") + value(u"Order_ID"),
                       assignment}
               .join(u'\n');
}
