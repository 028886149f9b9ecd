/*
 * Converts between a count of milliseconds since 1900-01-01, calendar fields and the stored text,
 * and rounds a moment to the narrower date types. momentOf is the checked way in from fields,
 * dateOf the way back, and writeStored builds its fixed-width text on dateOf. The day arithmetic
 * of both directions rests on the same cycle of 400 years or 146097 days, counted from 1 March, so
 * their constants must change together.
 */
#include "engine/values/moment.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <ctime>

namespace engine {

namespace {

bool isLeap(int year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

// Days since 1900-01-01, by eras of 400 years that begin in March.
std::int64_t daysFromCivil(int year, int month, int day) {
    // January and February count to the year before, which puts the leap day at the very end of
    // the year and out of the way of the month formula.
    year -= month <= 2;
    const int era = (year >= 0 ? year : year - 399) / 400;
    const int yearOfEra = year - era * 400;
    // Days before the month, counted from March as 0: April gives (153 + 2) / 5 = 31.
    const int dayOfYear = (153 * (month > 2 ? month - 3 : month + 9) + 2) / 5 + day - 1;
    const int dayOfEra = yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear;
    // 693901 days lie between 1 March of year 0 and 1900-01-01.
    return std::int64_t(era) * 146097 + dayOfEra - 693901;
}

// For values below 100; writes no terminator.
void twoDigits(char* to, unsigned value) {
    to[0] = static_cast<char>('0' + value / 10);
    to[1] = static_cast<char>('0' + value % 10);
}

} // namespace

std::string_view monthName(int month) {
    static constexpr std::array<std::string_view, 12> monthNames = {"January", "February", "March",     "April",   "May",      "June",
                                                                    "July",    "August",   "September", "October", "November", "December"};
    return monthNames[static_cast<std::size_t>(month - 1)];
}

int daysInMonth(int year, int month) {
    static constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return month == 2 && isLeap(year) ? 29 : days[month - 1];
}

// Undoes daysFromCivil. Day 0 becomes 693901: era 4, day 109513 of it, year 299, day 306 of the
// year, month 10 from March, and so 1 January 1900.
CalendarDate dateOf(Moment moment) {
    const std::int64_t shifted = moment.days() + 693901;
    const std::int64_t era = (shifted >= 0 ? shifted : shifted - 146096) / 146097;
    const int dayOfEra = static_cast<int>(shifted - era * 146097);
    // Takes the leap days out before dividing by 365. The last term is for day 146096, the closing
    // leap day, which would otherwise fall into a year 400.
    const int yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
    const int dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const int month = (5 * dayOfYear + 2) / 153;
    CalendarDate date;
    date.day = dayOfYear - (153 * month + 2) / 5 + 1;
    date.month = month < 10 ? month + 3 : month - 9;
    date.year = static_cast<int>(yearOfEra + era * 400) + (date.month <= 2);
    return date;
}

// The month is tested before daysInMonth uses it as an index. `timeOfDay` is added unchecked and
// has to be below one day.
std::optional<Moment> momentOf(int year, int month, int day, std::int64_t timeOfDay) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > daysInMonth(year, month)) return std::nullopt;
    return Moment{daysFromCivil(year, month, day) * Moment::Day + timeOfDay};
}

// `to` needs room for storedLength characters and gets no terminator. Fixed widths with leading
// noughts make the order of the texts the order of the times.
void writeStored(Moment moment, char* to) {
    const CalendarDate date = dateOf(moment);
    const auto time = static_cast<unsigned>(moment.timeOfDay());
    const auto year = static_cast<unsigned>(date.year);
    twoDigits(to, year / 100);
    twoDigits(to + 2, year % 100);
    to[4] = to[7] = '-';
    twoDigits(to + 5, static_cast<unsigned>(date.month));
    twoDigits(to + 8, static_cast<unsigned>(date.day));
    to[10] = ' ';
    twoDigits(to + 11, time / 3'600'000);
    to[13] = to[16] = ':';
    twoDigits(to + 14, time / 60'000 % 60);
    twoDigits(to + 17, time / 1000 % 60);
    to[19] = '.';
    twoDigits(to + 20, time % 1000 / 10);
    to[22] = static_cast<char>('0' + time % 10);
}

std::string storedText(Moment moment) {
    std::string text(storedLength, ' ');
    writeStored(moment, text.data());
    return text;
}

bool toDateTime(Moment& moment) {
    // By the last digit of the milliseconds: 2 to 4 become 3, 5 to 8 become 7, and 9 carries, so
    // 23:59:59.999 is midnight of the next day.
    static constexpr int rounded[] = {0, 0, 3, 3, 3, 7, 7, 7, 7, 10};
    const int last = static_cast<int>(((moment.milliseconds % 10) + 10) % 10);
    moment.milliseconds += rounded[last] - last;
    constexpr std::int64_t first = -53690, end = 2958464;
    // Tested after rounding, since the carry can leave the year 9999. The moment is changed even
    // when the answer is false.
    return moment.days() >= first && moment.days() < end;
}

bool toSmallDateTime(Moment& moment) {
    if (!toDateTime(moment)) return false;
    const std::int64_t time = moment.timeOfDay();
    // The time is already rounded to datetime here: 29.998 seconds became 29.997 and go down,
    // 29.999 became 30.000 and go up a minute.
    moment.milliseconds += (time % 60'000 >= 29'999 ? 60'000 : 0) - time % 60'000;
    return moment.milliseconds >= 0 && moment.days() <= 65535;
}

Moment now(bool universal) {
    using namespace std::chrono;
    const auto since = duration_cast<std::chrono::milliseconds>(system_clock::now().time_since_epoch()).count();
    std::int64_t local = since;
    if (!universal) {
        const std::time_t seconds = since / 1000;
        std::tm parts{};
        localtime_r(&seconds, &parts);
        // The offset is the one in force at this instant, summer time included.
        local += parts.tm_gmtoff * 1000LL;
    }
    // 25567 days lie between 1900-01-01 and 1970-01-01, where the system clock starts.
    return {local + 25567 * Moment::Day};
}

} // namespace engine
