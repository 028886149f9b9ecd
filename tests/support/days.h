#pragma once

#include "core/dates.h"

// Days counted from this week's Monday, like those of the demo agency: a test must hold on every day of every year.
//
//     Type(order, "pdmeEstimateDate", DayText(13));
inline QDate today = QDate::currentDate(); // also in a test that runs over midnight
inline QDate Day(int weeks, int day = 0) { return today.addDays(1 - today.dayOfWeek() + 7 * weeks + day); }
inline QString DayText(int weeks, int day = 0) { return DateText(Day(weeks, day)); }
