#include "screens/history/appointment_time.h"

#include "core/dates.h"
#include "core/local_settings.h"

#include <algorithm>

namespace {

constexpr int minutesOfDay = 24 * 60;
constexpr int noAlarm = -1;

struct Lead {
    const char* text;
    int minutes;
};
constexpr Lead leads[] = {{"No Alarm", noAlarm}, {"0 Minutes", 0},  {"5 Minutes", 5}, {"10 Minutes", 10}, {"15 Minutes", 15},
                          {"30 Minutes", 30},    {"1 Hour ", 60},   {"2 Hours", 120}, {"3 Hours", 180},   {"4 Hours", 240},
                          {"5 Hours", 300},      {"6 Hours", 360},  {"7 Hours", 420}, {"8 Hours", 480},   {"9 Hours", 540},
                          {"10 Hours", 600},     {"11 Hours", 660}, {"0.5 Day", 720}, {"1 Day", 1440},    {"2 Days", 2880}};

} // namespace

QStringList AlarmChoices() {
    QStringList texts;
    for (const Lead& lead : leads) texts.append(QLatin1String(lead.text));
    return texts;
}

QDateTime AlarmTime(const QDateTime& start, int choice) {
    if (choice <= 0 || choice >= int(std::size(leads))) return {};
    return MinutesLater(start, -leads[choice].minutes);
}

int AlarmChoice(const QDateTime& start, const QDateTime& alarm) {
    if (!alarm.isValid()) return 0;
    const int minutes = MinutesBetween(alarm, start);
    const auto* lead =
        std::find_if(std::begin(leads) + 1, std::end(leads), [minutes](const Lead& each) { return each.minutes == minutes; });
    return lead == std::end(leads) ? 0 : int(lead - leads);
}

QDateTime MovedEnd(const QDateTime& oldStart, const QDateTime& oldEnd, const QDateTime& newStart) {
    const int length = MinutesBetween(oldStart, oldEnd) % minutesOfDay;
    return MinutesLater(newStart, length < 0 ? length + minutesOfDay : length);
}

AppointmentTime WithinItsDay(const QDateTime& start, const QDateTime& end) {
    const int minutes = std::clamp(MinutesBetween(start, end), 0, minutesOfDay);
    const int left = MinutesBetween(start, {start.date(), QTime(23, 59)});
    if (minutes <= left) return {start, minutes};
    if (left > 0) return {start, left};
    return {QDateTime(start.date(), QTime(23, 55)), 4};
}

int DefaultAppointmentLength() { return LocalConfig(Local::AppointmentLength); }
