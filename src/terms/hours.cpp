/*
 * Keeps an employee's declared hours as one mask of 96 quarter hours for each day, and reads and
 * changes the days of orders and assignments. DeclaredHours loads all masks, takes changes in
 * memory through Put and Clear, and writes the difference from the saved state in Save.
 * DayAvailability is a working copy around one day: its changes reach DeclaredHours with Keep, and
 * the database only with a Save after that. The functions at the end each run one statement.
 */
#include "terms/hours.h"

#include "core/dates.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

namespace {

constexpr int quarters = 96; // of a day
constexpr QChar available = u'A', unavailable = u'-';

QString none(qsizetype count) { return QString(count, unavailable); }

// Times are those on the wall, whatever daylight saving does.
QDateTime timeOf(const QDate& day, qsizetype quarter) { return day.startOfDay(Qt::UTC).addSecs(900 * quarter); }
QDateTime onTheWall(const QDateTime& time) { return OnTheWall(time.date(), time.time()); }
// Rounds down to the quarter that has begun: 8:10 gives 32, the same as 8:00.
qsizetype quarterOf(const QDateTime& time) { return time.time().msecsSinceStartOfDay() / 900000; }

} // namespace

// --- All days

DeclaredHours::DeclaredHours(const QString& employeeID) : employeeID_(employeeID) {
    const ResultSet rows =
        db1.Query("SELECT Start_Date, CurrentBitmask FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = " + QuotedStr(employeeID));
    // Days without any available quarter are left out, and other masks are cut or padded to 96
    // characters, since the code below indexes them without checking the length.
    for (int row = 0; row < rows.rowCount(); ++row)
        if (const QString mask = rows.value(row, 1); mask.contains(available))
            masks_[QORStrToDate(rows.value(row, 0))] = mask.left(quarters).leftJustified(quarters, unavailable);
    saved_ = masks_;
}

QString DeclaredHours::mask(const QDate& day) const {
    const auto found = masks_.find(day);
    return found == masks_.end() ? none(quarters) : found->second;
}

// Quarters 32 to 67 become 8:00 to 17:00. Periods are not joined across midnight: a night shift
// gives two, of which the first ends at 0:00 of the next day.
std::vector<DeclaredHours::Period> DeclaredHours::periods() const {
    std::vector<Period> all;
    for (const auto& [day, mask] : masks_)
        for (qsizetype from = mask.indexOf(available); from >= 0;) {
            qsizetype to = mask.indexOf(unavailable, from);
            if (to < 0) to = quarters;
            all.push_back({onTheWall(timeOf(day, from)), onTheWall(timeOf(day, to))});
            from = mask.indexOf(available, to);
        }
    return all;
}

// Cuts each piece of work out of what the earlier ones left. Free from 8 to 17 with work from 12
// to 13 leaves 8 to 12 and 13 to 17; a period that work covers entirely vanishes.
std::vector<DeclaredHours::Period> DeclaredHours::Without(const std::vector<Period>& work, std::vector<Period> free) {
    for (const auto& [from, to] : work) {
        std::vector<Period> left;
        for (const Period& period : free) {
            if (period.from < from) left.push_back({period.from, std::min(period.to, from)});
            if (period.to > to) left.push_back({std::max(period.from, to), period.to});
        }
        free = std::move(left);
    }
    return free;
}

// The end is exclusive. From 22:00 to 6:00 sets quarters 88 to 95 of the first day and 0 to 23 of
// the second; an end at midnight leaves the last day as it was.
void DeclaredHours::Put(const QDateTime& from, const QDateTime& to, bool isAvailable) {
    for (QDate day = from.date(); day <= to.date(); day = day.addDays(1)) {
        QString quartersOfDay = mask(day);
        const qsizetype first = day == from.date() ? quarterOf(from) : 0;
        const qsizetype end = day == to.date() ? quarterOf(to) : quarters;
        for (qsizetype at = first; at < end; ++at) quartersOfDay[at] = isAvailable ? available : unavailable;
        // A day without hours must not stay in the map; mask returns an empty day for it anyway.
        if (quartersOfDay.contains(available))
            masks_[day] = quartersOfDay;
        else
            masks_.erase(day);
    }
}

void DeclaredHours::Clear(const QDate& day) {
    // An invalid date clears all days. A single day is noted as cleared only if it had hours in
    // memory.
    if (!day.isValid()) {
        allCleared_ = true;
        masks_.clear();
    } else if (masks_.erase(day)) {
        cleared_.insert(day);
    }
}

// Each range that differs, as one call. Cleared days have lost all their hours already.
QString DeclaredHours::changes() const {
    QString calls;
    std::set<QDate> days;
    // Days from both maps are needed: one that lost its last hour is only in saved_, a new one
    // only in masks_.
    for (const auto* masks : {&masks_, &saved_})
        for (const auto& [day, mask] : *masks) days.insert(day);
    for (const QDate& day : days) {
        const auto before = saved_.find(day);
        // Save deletes the rows of cleared days first, so their remaining hours must be sent as
        // new ones, even those that equal the saved state.
        const bool isCleared = allCleared_ || cleared_.count(day) || before == saved_.end();
        const QString now = mask(day), old = isCleared ? none(quarters) : before->second;
        for (qsizetype from = 0, to; from < quarters; from = to) {
            to = from + 1;
            if (now[from] == old[from]) continue;
            while (to < quarters && now[to] != old[to] && now[to] == now[from]) ++to;
            calls += QString("EXECUTE EM_UPDATE_MICRO_AVAIL %1, %2, 0, %3, '%4' ")
                         .arg(SQLDateTime(timeOf(day, from)), SQLDateTime(timeOf(day, to)), QuotedStr(employeeID_),
                              now[from] == available ? "I" : "D");
        }
    }
    return calls;
}

void DeclaredHours::Save() {
    const QString remove = "DELETE FROM EMPLOYEE_MICRO_AVAILABILITY WHERE Employee_ID = " + QuotedStr(employeeID_) + ' ';
    QString statements = allCleared_ ? remove : QString();
    if (!allCleared_)
        for (const QDate& day : cleared_) statements += remove + "AND Start_Date = " + SQLDate(day) + ' ';
    // Comes after the deletes, which would otherwise remove the hours just inserted.
    statements += changes();
    if (statements.isEmpty()) return;
    Transaction transaction;
    db1.Execute(statements);
    transaction.commit();
    // Reached only after the commit, so if the statements throw, the changes still count as
    // unsaved and the next Save sends them again.
    saved_ = masks_;
    cleared_.clear();
    allCleared_ = false;
}

// --- One day

DayAvailability::DayAvailability(DeclaredHours& hours, const QDate& day) : hours_(&hours), day_(day) {
    // The mask spans three days, so index 96 is today's midnight. Of the neighbouring days it
    // shows just the hours that join today's without a gap.
    const QString before = hours.mask(day.addDays(-1)), today = hours.mask(day), after = hours.mask(day.addDays(1));
    qsizetype begun = 0, goesOn = 0;
    // If the day before is free from 22:00, its last unavailable quarter is 87, and 96 - 1 - 87
    // gives the 8 quarters that run into today.
    if (today.front() == available) begun = quarters - 1 - before.lastIndexOf(unavailable);
    if (begun == quarters) begun = 0; // the whole day before: this one has its own hours
    if (today.back() == available)
        while (goesOn < quarters && after[goesOn] == available) ++goesOn;
    mask_ = none(quarters - begun) + before.right(begun) + today + after.left(goesOn) + none(quarters - goesOn);
    kept_ = mask_;
}

std::vector<DayAvailability::Period> DayAvailability::periods() const {
    std::vector<Period> all;
    // The added character ends a period that reaches the end of the mask, so the search for its
    // end can't fail.
    const QString mask = mask_ + unavailable;
    for (qsizetype from = mask.indexOf(available); from >= 0;) {
        const qsizetype to = mask.indexOf(unavailable, from);
        // Counted from today's midnight: -8 is 22:00 of the day before, 96 the midnight after.
        all.push_back({int(from) - quarters, int(to) - quarters});
        from = mask.indexOf(available, to);
    }
    return all;
}

void DayAvailability::Put(const Period& period, bool isAvailable) {
    // The caller must stay within -96 and 192, as the index isn't checked.
    for (int i = period.from; i < period.to; ++i) mask_[i + quarters] = isAvailable ? available : unavailable;
}

void DayAvailability::Keep() {
    const QDate first = day_.addDays(-1);
    // Compares with kept_ instead of the declared hours, so neighbouring hours that the
    // constructor left out are not erased.
    for (qsizetype at = 0; at < mask_.size(); ++at)
        if (mask_[at] != kept_[at]) hours_->Put(timeOf(first, at), timeOf(first, at + 1), mask_[at] == available);
    kept_ = mask_;
}

std::vector<OrderDay> OrderDays(const QString& orderID) {
    const ResultSet rows = db1.Query("SELECT Start_DateTime, Duration_Minutes, Quantity_Needed, Quantity_Filled "
                                     "FROM OrderDay WHERE Order_ID = " +
                                     QuotedStr(orderID) + " ORDER BY Start_DateTime");
    std::vector<OrderDay> days;
    for (int row = 0; row < rows.rowCount(); ++row)
        days.push_back({QORStrToDateTime(rows.value(row, 0)), QORStrToInt(rows.value(row, 1)), QORStrToInt(rows.value(row, 2)),
                        QORStrToInt(rows.value(row, 3))});
    return days;
}

OrderSchedule ScheduleOf(const QString& orderID) {
    const ResultSet days = db1.Query("EXECUTE ORDER_SCHEDULE_DETAIL " + QuotedStr(orderID));
    // The columns are read by position and fill OrderSchedule in the order of its fields.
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
    db1.Execute(
        QString("EXECUTE GRID_SCHEDULE_OVERLAY %1, %2, %3").arg(QuotedStr(orderID), QuotedStr(employeeID), QuotedStr(assignmentID)));
}

// This procedure takes the order first and the assignment last, unlike the one for inserting.
void TakeOffDay(const QString& assignmentID, const QString& orderID, const QDateTime& start) {
    db1.Execute(QString("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_DELETE %1, %2, %3")
                    .arg(QuotedStr(orderID), SQLDateTime(start), QuotedStr(assignmentID)));
}

// Dividing by 60.0 keeps fractions: 90 minutes are 1.5 hours.
double HoursOnDays(const QString& assignmentID) {
    return QORStrToFloat(
        db1.ExecuteCommand("SELECT SUM(Duration_Minutes) / 60.0 FROM EmployeeShift WHERE Assignment_ID = " + QuotedStr(assignmentID)));
}
