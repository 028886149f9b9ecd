/*
 * Converts between alarm times and the offered leads, and keeps an appointment's end in step with
 * its start and within its day. A choice is an index into leads, whose texts are both shown and
 * parsed by MinutesIn.
 */
#include "screens/history/appointment_time.h"

#include "core/dates.h"
#include "core/local_settings.h"

#include <algorithm>

namespace {

constexpr int minutesOfDay = 24 * 60;
// Entry 0 must remain the one without an alarm, and each other text needs a number first and a
// unit MinutesIn knows.
constexpr const char* leads[] = {"No Alarm", "0 Minutes", "5 Minutes", "10 Minutes", "15 Minutes", "30 Minutes", "1 Hour ",
                                 "2 Hours",  "3 Hours",   "4 Hours",   "5 Hours",    "6 Hours",    "7 Hours",    "8 Hours",
                                 "9 Hours",  "10 Hours",  "11 Hours",  "0.5 Day",    "1 Day",      "2 Days"};

} // namespace

// The first word times the unit: "0.5 Day" gives 0.5 * 1440 = 720. Without a known unit or a
// number it is 0.
int MinutesIn(const QString& text) {
    const std::pair<const char*, int> units[] = {{"minute", 1}, {"hour", 60}, {"day", minutesOfDay}, {"week", 7 * minutesOfDay}};
    const auto* unit =
        std::ranges::find_if(units, [&](const auto& one) { return text.contains(QLatin1String(one.first), Qt::CaseInsensitive); });
    return unit == std::end(units) ? 0 : qRound(text.section(u' ', 0, 0).toDouble() * unit->second);
}

QStringList AlarmChoices() { return {std::begin(leads), std::end(leads)}; }

QDateTime AlarmTime(const QDateTime& start, int choice) {
    if (choice <= 0 || choice >= int(std::size(leads))) return {};
    return MinutesLater(start, -MinutesIn(QLatin1String(leads[choice])));
}

int AlarmChoice(const QDateTime& start, const QDateTime& alarm) {
    if (!alarm.isValid()) return 0;
    int choice = int(std::size(leads)) - 1;
    while (choice > 0 && MinutesIn(QLatin1String(leads[choice])) != MinutesBetween(alarm, start)) --choice;
    return choice;
}

QDateTime MovedEnd(const QDateTime& oldStart, const QDateTime& oldEnd, const QDateTime& newStart) {
    if (oldEnd < oldStart && newStart <= oldEnd && newStart.date() == oldEnd.date()) return oldEnd; // only the start was mistyped
    // From 23:00 to 01:00 of the same date is -1320 minutes; a day more makes it 120, an end past
    // midnight. Whole days are dropped.
    const int length = MinutesBetween(oldStart, oldEnd) % minutesOfDay;
    return MinutesLater(newStart, length < 0 ? length + minutesOfDay : length);
}

AppointmentTime WithinItsDay(const QDateTime& start, const QDateTime& end) {
    // An end before the start counts as no length. From 23:30 to 00:30 is 60 minutes, but only 29
    // are left until 23:59.
    const int minutes = std::clamp(MinutesBetween(start, end), 0, minutesOfDay);
    const int left = MinutesBetween(start, {start.date(), QTime(23, 59)});
    if (minutes <= left) return {start, minutes};
    if (left > 0) return {start, left};
    // A start at 23:59 leaves nothing, so it moves back to 23:55 and still ends at 23:59.
    return {QDateTime(start.date(), QTime(23, 55)), 4};
}

int DefaultAppointmentLength() { return LocalConfig(Local::AppointmentLength); }
