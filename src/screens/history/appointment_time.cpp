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

int minuteOfDay(const QDateTime& moment) { return moment.time().msecsSinceStartOfDay() / 60000; }

} // namespace

// Days and times of day are added apart: a change to summer time moves no alarm and no end.
static QDateTime plusMinutes(const QDateTime& moment, int minutes) {
    const int all = minuteOfDay(moment) + minutes;
    const int days = all >= 0 ? all / minutesOfDay : (all + 1) / minutesOfDay - 1;
    return OnTheWall(moment.date().addDays(days), QTime(0, 0).addSecs((all - days * minutesOfDay) * 60));
}

QStringList AlarmChoices() {
    QStringList texts;
    for (const Lead& lead : leads) texts.append(QLatin1String(lead.text));
    return texts;
}

QDateTime AlarmTime(const QDateTime& start, int choice) {
    if (choice <= 0 || choice >= int(std::size(leads))) return {};
    return AlarmBefore(start, leads[choice].minutes);
}

QDateTime AlarmBefore(const QDateTime& start, int minutes) { return plusMinutes(start, -minutes); }

int AlarmLead(const QDateTime& start, const QDateTime& alarm) {
    return int(alarm.date().daysTo(start.date())) * minutesOfDay + minuteOfDay(start) - minuteOfDay(alarm);
}

int AlarmChoice(const QDateTime& start, const QDateTime& alarm) {
    if (!alarm.isValid()) return 0;
    const int minutes = AlarmLead(start, alarm);
    const auto* lead =
        std::find_if(std::begin(leads) + 1, std::end(leads), [minutes](const Lead& each) { return each.minutes == minutes; });
    return lead == std::end(leads) ? 0 : int(lead - leads);
}

QDateTime EndAfter(const QDateTime& start, int minutes) { return plusMinutes(start, minutes); }

QDateTime MovedEnd(const QDateTime& oldStart, const QDateTime& oldEnd, const QDateTime& newStart) {
    return plusMinutes(newStart, (minuteOfDay(oldEnd) - minuteOfDay(oldStart) + minutesOfDay) % minutesOfDay);
}

AppointmentTime WithinItsDay(const QDateTime& start, const QDateTime& end) {
    const int first = minuteOfDay(start);
    const qint64 length = start.date().daysTo(end.date()) * minutesOfDay + minuteOfDay(end) - first;
    const int minutes = int(std::clamp<qint64>(length, 0, minutesOfDay));
    if (first + minutes < minutesOfDay) return {start, minutes};
    if (first < minutesOfDay - 1) return {start, minutesOfDay - 1 - first};
    return {QDateTime(start.date(), QTime(23, 55)), 4};
}

int DefaultAppointmentLength() { return LocalConfig(Local::AppointmentLength); }
