/*
 * Turns a plan into SQL for the days of an order, or for the days its match looks for, and runs
 * it. PutOnDays first collects one batch of statements, asking about people where a day has some,
 * and hands the batch to store, which runs it in one transaction and tells about the change.
 * RemoveDay and RemoveAllDays go straight to store and ask nothing. Which table is written depends
 * on PlannedDays::ofMatch.
 */
#include "orders/scheduling/shift_plan.h"

#include "core/dates.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"
#include "terms/hours.h"
#include "terms/shift_hours.h"

#include <map>

// A plan that clears has no length, whatever its hours; IsDefined therefore lets it pass before it
// looks at the minutes.
int ShiftPlan::Minutes() const { return needed < 1 ? 0 : ShiftHours::Minutes(from, to); }

QString ShiftPlan::Text() const {
    if (needed < 1) return "Clear";
    if (!IsDefined()) return "Undefined";
    return QString("%1 %2 from %3 to %4 (%5)")
        .arg(needed)
        .arg(needed == 1 ? "person" : "people", houseLocale.toString(from, "h:mm AP"), houseLocale.toString(to, "h:mm AP"),
             ShiftHours::Text(Minutes()));
}

namespace {

// What becomes of the people who work on a day that is planned anew.
enum class People { Removed, Kept, Undecided };

// Made anew for each call of PutOnDays, so an answer for all holds for the remaining days of that
// call and no longer.
class AskAboutPeople {
public:
    People of(const OrderDay& day) {
        if (always_ != People::Undecided) return always_;
        const bool one = day.filled == 1;
        const QString assignments = one ? "assignment" : "assignments";
        const Answer answer = ask({.text = QString("Remove %1 from the %2 for %3 %4?\r\r"
                                                   "Selecting 'No' will update %5 %2 instead.\r")
                                               .arg(day.start.date().toString("M/d/yyyy"), assignments)
                                               .arg(day.filled)
                                               .arg(one ? "employee" : "employees", one ? "that" : "those"),
                                   .type = MessageType::Confirmation,
                                   .buttons = {Answer::Yes, Answer::No, Answer::Cancel, Answer::NoToAll, Answer::YesToAll},
                                   .preferred = Answer::No});
        if (answer == Answer::YesToAll) always_ = People::Removed;
        if (answer == Answer::NoToAll) always_ = People::Kept;
        // Cancel, like anything else that is neither yes nor no, becomes Undecided, on which
        // PutOnDays gives up.
        return answer == Answer::Yes || answer == Answer::YesToAll ? People::Removed
               : answer == Answer::No || answer == Answer::NoToAll ? People::Kept
                                                                   : People::Undecided;
    }

private:
    People always_ = People::Undecided;
};

// The leading space and the line end let this follow a table name or a SET list and be joined with
// further statements.
QString ofDay(const PlannedDays& whose, const QDate& day) {
    return QString(" WHERE Order_ID = %1 AND Start_Date = %2\n").arg(QuotedStr(whose.order), SQLDate(day));
}

QString removal(const PlannedDays& whose, const QDate& day) {
    return QString("DELETE FROM ") + (whose.ofMatch ? "ZM_CUSTOM_SCHEDULE" : "ORDER_SCHEDULE") + ofDay(whose, day);
}

QString entry(const PlannedDays& whose, const ShiftPlan& plan, const QDate& day) {
    const QString values =
        QString("%1, %2, %3, %4")
            .arg(QuotedStr(whose.order), SQLDate(day), SQLDateTime(OnTheWall(day, plan.from)), QString::number(plan.Minutes()));
    // The procedure gets the quantity as a fifth value, while a match's day has none.
    if (!whose.ofMatch) return QString("EXECUTE ORDER_SCHEDULE_INSERT %1, %2\n").arg(values).arg(plan.needed);
    return QString("INSERT INTO ZM_CUSTOM_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes) "
                   "VALUES (%1)\n")
        .arg(values);
}

// Its people work the new hours.
QString change(const PlannedDays& whose, const ShiftPlan& plan, const QDate& day) {
    // Updates the row in place, where removal and entry would replace it. Only ORDER_SCHEDULE is
    // named, since days of a match never get here.
    return QString("UPDATE ORDER_SCHEDULE SET Start_DateTime = %1, Duration_Minutes = %2, Quantity_Needed = %3")
               .arg(SQLDateTime(OnTheWall(day, plan.from)))
               .arg(plan.Minutes())
               .arg(plan.needed) +
           ofDay(whose, day);
}

void store(const PlannedDays& whose, const QString& statements) {
    const WaitCursor wait;
    Transaction transaction;
    db1.Execute(statements);
    transaction.commit();
    // Told after the commit, so that whoever reads the table again finds the new days.
    recordChanges.Tell(whose.ofMatch ? "ZM_CUSTOM_SCHEDULE" : "ORDER_SCHEDULE", whose.order);
}

// People who kept their day of an order may work elsewhere at its new hours.
void tellWhoWorksTwice(const QString& order, const QStringList& days) {
    // Two shifts overlap when each starts before the other ends, so work from 8:00 to 12:00 does
    // not clash with work from 12:00 to 16:00.
    const ResultSet twice =
        db1.Query(QString("SELECT DISTINCT HERE.Start_Date, EM.Last_Name, EM.First_Name, THERE.Order_ID "
                          "FROM EmployeeShift HERE CROSS APPLY (SELECT Order_ID FROM EmployeeWork WHERE Employee_ID = HERE.Employee_ID "
                          "AND Order_ID <> HERE.Order_ID AND Start_DateTime < HERE.End_DateTime AND End_DateTime > HERE.Start_DateTime) "
                          "THERE INNER JOIN EmployeeMaster EM ON EM.Employee_ID = HERE.Employee_ID "
                          "WHERE HERE.Order_ID = %1 AND HERE.Start_Date IN (%2) ORDER BY HERE.Start_Date, EM.Last_Name")
                      .arg(QuotedStr(order), days.join(", ")));
    if (twice.isEmpty()) return;
    constexpr int shown = 10;
    QString text = "At the new hours these people also work for another order:\r";
    for (int row = 0; row < std::min(shown, twice.rowCount()); ++row)
        text += QString("\r%1 %2 on %3, order %4")
                    .arg(twice.value(row, 2).trimmed(), twice.value(row, 1).trimmed(), DateText(QORStrToDate(twice.value(row, 0))),
                         twice.value(row, 3));
    // With 13 rows, ten are listed and 3 more are counted.
    if (const int more = twice.rowCount() - shown; more > 0) text += QString("\rand %L1 more").arg(more);
    inform(text);
}

} // namespace

void PutOnDays(const PlannedDays& whose, const ShiftPlan& plan, const QList<QDate>& days) {
    std::map<QDate, OrderDay> worked;
    // Days of a match have no people, so worked stays empty and nothing is asked.
    if (!whose.ofMatch)
        for (const OrderDay& day : OrderDays(whose.order))
            if (day.filled > 0) worked[day.start.date()] = day;
    AskAboutPeople people;
    QString statements;
    QStringList kept;
    for (const QDate& day : days) { // everything is asked before anything is written
        const auto found = worked.find(day);
        // A day without people counts as Removed, so its old entry is replaced without a question.
        const People its = found == worked.end() ? People::Removed : people.of(found->second);
        // Leaves the collected statements unused, even for days already answered.
        if (its == People::Undecided) return;
        if (its == People::Removed)
            statements += removal(whose, day) + (plan.needed > 0 ? entry(whose, plan, day) : QString());
        else if (plan.needed > 0) { // else the day stays as it is
            statements += change(whose, plan, day);
            kept += SQLDate(day);
        }
    }
    if (!statements.isEmpty()) store(whose, statements);
    // Comes after store, because the query reads the new hours from the database.
    if (!kept.isEmpty()) tellWhoWorksTwice(whose.order, kept);
}

void RemoveDay(const PlannedDays& whose, const QDate& day) { store(whose, removal(whose, day)); }

void RemoveAllDays(const PlannedDays& whose) {
    // Both texts end where the quoted order belongs, as the compared value or as the procedure's
    // argument.
    store(whose, (whose.ofMatch ? "DELETE FROM ZM_CUSTOM_SCHEDULE WHERE Order_ID = " : "EXECUTE ORDER_SCHEDULE_DELETE_ALL ") +
                     QuotedStr(whose.order));
}
