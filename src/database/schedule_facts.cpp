/*
 * Works out hours, first and last days and week ends for assignments, partly by plain date
 * arithmetic and partly by a stored procedure.
 */
#include "database/schedule_facts.h"

#include "core/dates.h"
#include "core/sql.h"
#include "database/configuration.h"

#include <algorithm>
#include <cmath>

double JustCalcScheduledHours(double weeklyHours, const QDate& start, const QDate& end) {
    if (!start.isValid() || !end.isValid()) return 0;
    // Rounded to whole weeks, but at least one: at 40 hours, 10 days count as 1 week and give 40,
    // 11 days count as 2 and give 80.
    return weeklyHours * std::max(1L, std::lround(start.daysTo(end) / 7.0));
}

ScheduleSpan GetFirstLastAdvancedScheduleAssignmentDates(const QString& assignmentID, const QString& employeeID) {
    const ResultSet dates = db1.Query("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_GET_FIRST_LAST " + QuotedStr(assignmentID.trimmed()) + "," +
                                      QuotedStr(employeeID.trimmed()));
    if (dates.isEmpty() || dates.columnCount() != 2) return {};
    return {QORStrToDateTime(dates.value(0, 0)), QORStrToDateTime(dates.value(0, 1))};
}

QDate LastDayOfPreviousTimecardWeek() {
    int weekDay = db1.Config(Key::DayWeekending); // 1 is Sunday
    if (weekDay < 1 || weekDay > 7) weekDay = 1;
    const QDate today = QDate::currentDate();
    // Sunday becomes 1 and Saturday 7, as in the setting. With weeks ending on Sunday, a Wednesday
    // is 4 - 1 = 3 days past it; on the closing day itself the answer is today.
    return today.addDays(-((today.dayOfWeek() % 7 + 1 - weekDay + 7) % 7));
}
