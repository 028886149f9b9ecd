/*
 * Checks hours against a collection format and turns minutes behind the point into hundredths,
 * counting in whole hundredths so that remainders are exact.
 */
#include "timeslips/imports/mapped_hours.h"

#include "core/text.h"

#include <cmath>

static QString text(int hours, int hundredths) { return QString("%1.%2").arg(hours).arg(hundredths, 2, 10, QChar('0')); }

QString HoursCollected(const QString& format, const QString& hours) {
    const int all = int(std::nearbyint(QORStrToFloat(hours) * 100)), part = all % 100;
    if (format == "1" && part % 25 != 0) return "Hours don't follow format chosen. Decimal must be 0, 25, 50 or 75.";
    if (format == "3" && part > 59) return "Hours don't follow format chosen. Decimal must be less than 60.";
    return text(all / 100, part);
}

QString HundredthsOfMinutes(const QString& hours) {
    const int all = int(std::lround(QORStrToFloat(hours) * 100));
    // 20 minutes are 20 / 0.6, rounded to 33; 59 give 98, so minutes already checked never reach
    // 100.
    return text(all / 100, int(std::lround(all % 100 / 0.6)));
}
