#include "terms/hours.h"

#include "core/dates.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

namespace {

constexpr int quarters = 96; // of a day
constexpr QChar available = u'A', unavailable = u'-';

QString none(qsizetype count) { return QString(count, unavailable); }

QString readMask(const ResultSet& rows, const QDate& day) {
    for (int row = 0; row < rows.rowCount(); ++row)
        if (QORStrToDate(rows.value(row, 0)) == day)
            return rows.value(row, 1).left(quarters).leftJustified(quarters, unavailable);
    return none(quarters);
}

} // namespace

DayAvailability::DayAvailability(const QString& employeeID, const QDate& day) : employeeID_(employeeID), day_(day) {
    const ResultSet rows =
        db1.Query(QString("SELECT Start_Date, CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY "
                          "WHERE Employee_ID = %1 AND Start_Date BETWEEN %2 AND %3")
                      .arg(QuotedStr(employeeID), SQLDate(day.addDays(-1)), SQLDate(day.addDays(1))));
    const QString before = readMask(rows, day.addDays(-1)), today = readMask(rows, day);
    const QString after = readMask(rows, day.addDays(1));

    qsizetype begun = 0, goesOn = 0;
    if (today.front() == available) begun = quarters - 1 - before.lastIndexOf(unavailable);
    if (begun == quarters) begun = 0; // the whole day before: this one has its own hours
    if (today.back() == available)
        while (goesOn < quarters && after[goesOn] == available) ++goesOn;
    mask_ = none(quarters - begun) + before.right(begun) + today + after.left(goesOn) + none(quarters - goesOn);
    saved_ = mask_;
}

std::vector<DayAvailability::Period> DayAvailability::periods() const {
    std::vector<Period> all;
    const QString mask = mask_ + unavailable;
    for (qsizetype from = mask.indexOf(available); from >= 0;) {
        const qsizetype to = mask.indexOf(unavailable, from);
        all.push_back({int(from) - quarters, int(to) - quarters});
        from = mask.indexOf(available, to);
    }
    return all;
}

void DayAvailability::Put(const Period& period, bool isAvailable) {
    for (int i = period.from; i < period.to; ++i) mask_[i + quarters] = isAvailable ? available : unavailable;
}

void DayAvailability::Save() {
    const QDateTime midnight = day_.addDays(-1).startOfDay(Qt::UTC);
    Transaction transaction;
    for (qsizetype from = 0, to; from < mask_.size(); from = to) {
        const auto differs = [&](qsizetype at) { return mask_[at] != saved_[at] && mask_[at] == mask_[from]; };
        to = from + 1;
        if (!differs(from)) continue;
        while (to < mask_.size() && differs(to)) ++to;
        db1.Execute(QString("EXECUTE EM_UPDATE_MICRO_AVAIL %1, %2, 0, %3, '%4'")
                        .arg(SQLDateTime(midnight.addSecs(900 * from)), SQLDateTime(midnight.addSecs(900 * to)),
                             QuotedStr(employeeID_), mask_[from] == available ? "I" : "D"));
    }
    transaction.commit();
    saved_ = mask_;
}

void ClearAvailability(const QString& employeeID, const QDate& day) {
    db1.Execute("DELETE FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = " + QuotedStr(employeeID) +
                (day.isValid() ? " AND Start_Date = " + SQLDate(day) : QString()));
}

double HoursAvailable(const QString& employeeID, const QString& orderID, const QDate& first, const QDate& last) {
    return QORStrToFloat(
        db1.ExecuteCommand(QString("DECLARE @Hours float EXECUTE QOREM_GETHOURSAVAILABLE_FRONTEND %1, %2, %3, %4, "
                                   "@Hours OUTPUT SELECT @Hours")
                               .arg(QuotedStr(orderID), SQLDate(first), SQLDate(last), QuotedStr(employeeID))));
}

std::vector<OrderDay> OrderDays(const QString& orderID) {
    const ResultSet rows = db1.Query("SELECT Start_DateTime, Duration_Minutes, Quantity_Needed, Quantity_Filled "
                                     "FROM OrderDay WHERE Order_ID = " +
                                     QuotedStr(orderID) + " ORDER BY Start_DateTime");
    std::vector<OrderDay> days;
    for (int row = 0; row < rows.rowCount(); ++row)
        days.push_back({QORStrToDateTime(rows.value(row, 0)), QORStrToInt(rows.value(row, 1)),
                        QORStrToInt(rows.value(row, 2)), QORStrToInt(rows.value(row, 3))});
    return days;
}

OrderSchedule ScheduleOf(const QString& orderID) {
    const ResultSet days = db1.Query("EXECUTE ORDER_SCHEDULE_DETAIL " + QuotedStr(orderID));
    const auto number = [&](int column) { return QORStrToInt(days.value(0, column)); };
    return {QORStrToDateTime(days.value(0, 0)),
            QORStrToDate(days.value(0, 1)),
            QORStrToDate(days.value(0, 2)),
            days.value(0, 3).compare(u"V", Qt::CaseInsensitive) == 0,
            number(4),
            number(5),
            number(6),
            number(7),
            days.value(0, 8).toDouble()};
}

void PutOnDay(const QString& assignmentID, const QString& orderID, const QDateTime& start) {
    db1.Execute(QString("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_INSERT %1, %2, %3")
                    .arg(QuotedStr(assignmentID), QuotedStr(orderID), SQLDateTime(start)));
}

void PutOnMatchingDays(const QString& assignmentID, const QString& orderID, const QString& employeeID) {
    db1.Execute(QString("EXECUTE GRID_SCHEDULE_OVERLAY %1, %2, %3")
                    .arg(QuotedStr(orderID), QuotedStr(employeeID), QuotedStr(assignmentID)));
}

void TakeOffDay(const QString& assignmentID, const QString& orderID, const QDateTime& start) {
    db1.Execute(QString("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_DELETE %1, %2, %3")
                    .arg(QuotedStr(orderID), SQLDateTime(start), QuotedStr(assignmentID)));
}
