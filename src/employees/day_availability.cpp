/*
 * Reads and writes the quarters of an hour in which an employee is available, one mask of 96
 * characters per day. The constructor joins three days into one mask of 288, so that a period
 * crossing midnight appears whole; periods and Put work on it with an offset of 96, and Save
 * splits it into days again.
 */
#include "employees/day_availability.h"

#include "core/dates.h"
#include "core/sql.h"
#include "database/database.h"

namespace {

constexpr int quarters = 96; // of a day
constexpr QChar available = u'A', unavailable = u'-';

QString none(qsizetype count) { return QString(count, unavailable); }

QString readMask(const ResultSet& rows, const QDate& day) {
    // A short mask is filled up with "-" and a long one cut, so the result has 96 characters in
    // every case.
    for (int row = 0; row < rows.rowCount(); ++row)
        if (QORStrToDate(rows.value(row, 0)) == day) return rows.value(row, 1).left(quarters).leftJustified(quarters, unavailable);
    return none(quarters);
}

void writeMask(const QString& employeeID, const QDate& day, const QString& mask) {
    const QString employee = QuotedStr(employeeID), date = QuotedStr(DateText(day));
    // Replaces the day's row; without an available quarter none is left. 32 quarters are stored as
    // 480 minutes. Save wraps both statements in its transaction.
    db1.Execute(QStringLiteral("DELETE FROM EMPLOYEE_MICRO_AVAILABILITY WHERE EMPLOYEE_ID = %1 AND Start_Date = %2").arg(employee, date));
    if (const auto count = mask.count(available); count > 0)
        db1.Execute(QStringLiteral("INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (EMPLOYEE_ID, Start_Date, available_minutes, Bitmask, CurrentBitmask) "
                                   "VALUES (%1, %2, %3, %4, %4)")
                        .arg(employee, date, QString::number(15 * count), QuotedStr(mask)));
}

} // namespace

DayAvailability::DayAvailability(const QString& employeeID, const QDate& day) : employeeID_(employeeID), day_(day) {
    const ResultSet rows = db1.Query(QStringLiteral("SELECT Start_Date, CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY "
                                                    "WHERE EMPLOYEE_ID = %1 AND Start_Date BETWEEN %2 AND %3")
                                         .arg(QuotedStr(employeeID), QuotedStr(DateText(day.addDays(-1))), QuotedStr(DateText(day.addDays(1)))));
    const QString before = readMask(rows, day.addDays(-1)), today = readMask(rows, day);
    nextDay_ = readMask(rows, day.addDays(1));

    qsizetype begun = 0, goesOn = 0;
    // Counts the available quarters that end the day before: with the last "-" at 87 it is 95 - 87
    // = 8, from 22:00 on. Without any "-" lastIndexOf gives -1, and the sum is 96.
    if (today.front() == available) begun = quarters - 1 - before.lastIndexOf(unavailable);
    if (begun == quarters) begun = 0; // the whole day before: this one has its own hours
    if (today.back() == available)
        while (goesOn < quarters && nextDay_[goesOn] == available) ++goesOn;
    mask_ = none(quarters - begun) + before.right(begun) + today + nextDay_.left(goesOn) + none(quarters - goesOn);
    // Must follow the line above, which still needs these quarters. From now on they live in mask_
    // alone, so that taking them away there really removes them on saving.
    nextDay_.replace(0, goesOn, none(goesOn));
}

std::vector<DayAvailability::Period> DayAvailability::periods() const {
    std::vector<Period> all;
    // The extra "-" ends a period that reaches the end of the mask. A period from 88 to 104 is
    // returned as -8 to 8, that is 22:00 to 02:00, with the end not included.
    const QString mask = mask_ + unavailable;
    for (qsizetype from = mask.indexOf(available); from >= 0;) {
        const qsizetype to = mask.indexOf(unavailable, from);
        all.push_back({int(from) - quarters, int(to) - quarters});
        from = mask.indexOf(available, to);
    }
    return all;
}

void DayAvailability::Put(const Period& period, bool isAvailable) {
    // Needs from >= -96 and to <= 192, or the index leaves the mask.
    for (int i = period.from; i < period.to; ++i) mask_[i + quarters] = isAvailable ? available : unavailable;
}

void DayAvailability::Save() const {
    QString next = mask_.right(quarters);
    // Adds the next day's separate hours, which mask_ doesn't contain; without this, saving would
    // erase them. The day before isn't written.
    for (int i = 0; i < quarters; ++i)
        if (nextDay_[i] == available) next[i] = available;
    Transaction transaction;
    writeMask(employeeID_, day_, mask_.mid(quarters, quarters));
    writeMask(employeeID_, day_.addDays(1), next);
    transaction.commit();
}
