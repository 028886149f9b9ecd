/*
 * Does the calendar arithmetic for dates and times and turns them from and into text. A Moment
 * counts milliseconds from 1900-01-01, so earlier times are negative and divisions here have to
 * round down. daysFromCivil and dateOf convert between day numbers and calendar dates, and
 * momentOf joins them with a range check. readMoment tries the fixed stored form first and then
 * reads free text piece by piece, reporting Syntax for text it cannot follow and Range for values
 * off the calendar or clock. The functions for adding, comparing, splitting and printing build on
 * the same conversions.
 */
#include "engine/moment.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <ctime>

namespace engine {

namespace {

constexpr std::array<const char*, 12> monthNames = {"January",   "February", "March",    "April",
                                                    "May",       "June",     "July",     "August",
                                                    "September", "October",  "November", "December"};
// Begins with Monday to match the index from weekdayFromMonday.
constexpr std::array<const char*, 7> dayNames = {"Monday", "Tuesday",  "Wednesday", "Thursday",
                                                 "Friday", "Saturday", "Sunday"};

// Full centuries are leap years only when 400 divides them: 2000 is one, 1900 is not.
bool isLeap(int year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

// Days since 1900-01-01, by eras of 400 years that begin in March.
std::int64_t daysFromCivil(int year, int month, int day) {
    // January and February count as part of the year before, which puts the leap day at the very
    // end of a year, where it shifts no other month.
    year -= month <= 2;
    // Taking off 399 makes the division round down for negative years, so yearOfEra stays within 0
    // to 399.
    const int era = (year >= 0 ? year : year - 399) / 400;
    const int yearOfEra = year - era * 400;
    // Five months from March on have 153 days, and the formula gives the days before a month: (153
    // * 1 + 2) / 5 = 31 for April and (153 * 2 + 2) / 5 = 61 for May.
    const int dayOfYear = (153 * (month > 2 ? month - 3 : month + 9) + 2) / 5 + day - 1;
    const int dayOfEra = yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear;
    // An era of 400 years has 146097 days, and 693901 days lie between 0000-03-01 and 1900-01-01.
    // For 1900-01-01 the era is 4 and dayOfEra 109513, which adds up to 0.
    return std::int64_t(era) * 146097 + dayOfEra - 693901;
}

int weekdayFromMonday(Moment moment) {
    // The remainder of a negative day number is negative, so 7 is added: day -1 gives 6, Sunday.
    return static_cast<int>(((moment.days() % 7) + 7) % 7); // 1900-01-01 was a Monday
}

char lowered(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

bool isLetter(char c) { return lowered(c) >= 'a' && lowered(c) <= 'z'; }

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Compares without regard to ASCII case. The sizes are compared first because std::equal reads as
// many characters from `b` as `a` has.
bool sameWord(std::string_view a, std::string_view b) {
    return a.size() == b.size() &&
           std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) { return lowered(x) == lowered(y); });
}

// Takes the full name or exactly its first three letters in any case, and also 'sept'; 0 means the
// word is no month.
int monthByName(std::string_view word) {
    if (word.size() < 3) return 0;
    for (int i = 0; i < 12; ++i) {
        const std::string_view name = monthNames[i];
        if ((word.size() == 3 || word.size() == name.size()) && sameWord(word, name.substr(0, word.size())))
            return i + 1;
    }
    return sameWord(word, "sept") ? 9 : 0;
}

// Years of one or two digits fall into 1950 to 2049: 49 is 2049 and 50 is 1950. With more digits
// the year stands as written, so the digit count has to come along with the value.
int fullYear(int year, int digits) { return digits > 2 ? year : year < 50 ? 2000 + year : 1900 + year; }

// A position in text owned by somebody else. Copying it is the way to look ahead: the copy moves
// on, and the original stays unless the copy is assigned back.
struct Reader {
    const char* at;
    const char* end;

    void skipBlanks() {
        while (at < end && (*at == ' ' || *at == '\t' || *at == '\r' || *at == '\n')) ++at;
    }
    // A number and how many digits it has (0: there is none).
    int number(int& value) {
        const char* const start = at;
        value = 0;
        while (at < end && isDigit(*at)) {
            // Digits after the ninth are counted but not added, so the value cannot overflow.
            // Callers reject such numbers by the returned count.
            if (at - start < 9) value = value * 10 + (*at - '0');
            ++at;
        }
        return static_cast<int>(at - start);
    }
    std::string_view word() {
        const char* const start = at;
        while (at < end && isLetter(*at)) ++at;
        // The word is empty when no letter stands here, and `at` has then not moved.
        return {start, static_cast<std::size_t>(at - start)};
    }
};

// "14:35", "2:35:10.123 PM", "2 PM"; the hour has been read already.
DateFault readTime(Reader& reader, int hour, std::int64_t& timeOfDay) {
    int minute = 0, second = 0, milliseconds = 0;
    if (reader.at < reader.end && *reader.at == ':') {
        ++reader.at;
        if (int n = reader.number(minute); n < 1 || n > 2) return DateFault::Syntax;
        if (reader.at < reader.end && *reader.at == ':') {
            ++reader.at;
            if (int n = reader.number(second); n < 1 || n > 2) return DateFault::Syntax;
            if (reader.at < reader.end && (*reader.at == '.' || *reader.at == ':')) {
                // Behind a point stands a fraction of a second, behind a colon a count of
                // milliseconds: '10.5' is 500 milliseconds past 10, '10:5' is 5.
                const bool fraction = *reader.at++ == '.';
                const char* const start = reader.at;
                int value = 0;
                const int digits = reader.number(value);
                if (digits < 1 || digits > 9) return DateFault::Syntax;
                if (fraction) {
                    value = 0;
                    // Reads three digits from the text itself, filling up with zeros. Further
                    // digits are cut off without rounding: '.1239' gives 123.
                    for (int i = 0; i < 3; ++i) value = value * 10 + (i < digits ? start[i] - '0' : 0);
                }
                milliseconds = value;
            }
        }
    }
    reader.skipBlanks();
    // Looks ahead in a copy, so a word that is no half of the day, such as a month name, stays
    // unread for the caller.
    Reader ahead = reader;
    const std::string_view mark = ahead.word();
    const bool morning = sameWord(mark, "AM") || sameWord(mark, "A");
    const bool afternoon = sameWord(mark, "PM") || sameWord(mark, "P");
    if (morning || afternoon) {
        reader = ahead;
        // '13 AM' contradicts itself, while '13 PM' is accepted and stays 13. 12 is the special
        // hour: 12 AM becomes 0 and 12 PM stays 12.
        if (hour > 12 && morning) return DateFault::Range;
        if (afternoon && hour < 12) hour += 12;
        if (morning && hour == 12) hour = 0;
    }
    // The range is tested after the shift to 24 hours, so an hour such as 25 is caught with or
    // without a mark.
    if (hour > 23 || minute > 59 || second > 59 || milliseconds > 999) return DateFault::Range;
    // 60LL makes the calculation 64 bits wide. 14:35 gives 875 minutes, 52500 seconds and 52500000
    // milliseconds.
    timeOfDay = ((hour * 60LL + minute) * 60 + second) * 1000 + milliseconds;
    return DateFault::None;
}

// The reader is taken by value, so looking ahead does not move the caller's. A number followed by
// neither a colon nor a mark is left to be part of the date.
bool startsTime(Reader reader) { // behind a number of one or two digits
    if (reader.at < reader.end && *reader.at == ':') return true;
    reader.skipBlanks();
    const std::string_view mark = reader.word();
    return sameWord(mark, "AM") || sameWord(mark, "PM");
}

// Holds the numbers of a date in the order written. Their digit counts are kept because they tell
// a year from a day and '0005' from '5'.
struct Fields {
    std::array<int, 3> value{};
    std::array<int, 3> digits{};
    int count = 0;
    int month = 0; // given by name
};

// Decides which number is year, month and day. Whether such a day exists is left to momentOf, so a
// month of 13 passes here.
DateFault dateFromFields(const Fields& fields, DateOrder order, CalendarDate& date) {
    const auto& v = fields.value;
    const auto& d = fields.digits;
    if (fields.month) {
        date.month = fields.month;
        if (fields.count == 1) { // "Jan 2020", "Jan 20" is a year as well
            date.year = fullYear(v[0], d[0]);
            date.day = 1;
        } else if (fields.count == 2) {
            // With the month named, a first number of more than two digits is the year, as in
            // '2020 Jan 5'; otherwise the day comes first, as in 'Jan 5 2020'.
            const bool yearFirst = d[0] > 2;
            date.year = fullYear(v[yearFirst ? 0 : 1], d[yearFirst ? 0 : 1]);
            date.day = v[yearFirst ? 1 : 0];
        } else
            return DateFault::Syntax;
        return DateFault::None;
    }
    // A single number is told by its digits: 20240131 splits into 2024, 1 and 31, six digits do
    // the same with a short year, and four are a year that begins on 1 January.
    if (fields.count == 1) {
        if (d[0] == 8)
            date = {v[0] / 10000, v[0] / 100 % 100, v[0] % 100};
        else if (d[0] == 6)
            date = {fullYear(v[0] / 10000, 2), v[0] / 100 % 100, v[0] % 100};
        else if (d[0] == 4)
            date = {v[0], 1, 1};
        else
            return DateFault::Syntax;
        return DateFault::None;
    }
    if (fields.count != 3) return DateFault::Syntax;
    // A first number of more than two digits must be the year, whatever order the session has set.
    if (d[0] > 2 || order == DateOrder::YearFirst)
        date = {fullYear(v[0], d[0]), v[1], v[2]};
    else if (order == DateOrder::DayFirst)
        date = {fullYear(v[2], d[2]), v[1], v[0]};
    else
        date = {fullYear(v[2], d[2]), v[0], v[1]};
    // Checks the digit counts only now, since they depend on where the year stood: it may have
    // four digits at most, and '1/2/12345' is refused.
    return d[0] > 4 || d[1] > 2 || (d[0] <= 2 && d[2] > 4) || (d[0] > 2 && d[2] > 2) ? DateFault::Syntax
                                                                                     : DateFault::None;
}

// Fast path for text in exactly the form writeStored produces. Anything else returns false with
// `moment` untouched, and readMoment goes on with the general reading.
bool readStored(std::string_view text, Moment& moment) {
    if (text.size() != storedLength || text[4] != '-' || text[7] != '-' || text[10] != ' ' || text[13] != ':' ||
        text[16] != ':' || text[19] != '.')
        return false;
    const auto two = [&](int at) {
        // Unsigned subtraction turns characters below '0' into huge numbers, so one comparison
        // with 9 catches what lies on either side of the digits.
        const unsigned a = static_cast<unsigned char>(text[at]) - '0',
                       b = static_cast<unsigned char>(text[at + 1]) - '0';
        // 10000 exceeds each limit tested below, also as half of the year, so a bad pair needs no
        // check of its own.
        return a > 9 || b > 9 ? 10000u : a * 10 + b;
    };
    const unsigned year = two(0) * 100 + two(2), month = two(5), day = two(8), hour = two(11), minute = two(14),
                   second = two(17), hundredths = two(20), last = static_cast<unsigned char>(text[22]) - '0';
    // A month or day of 0 wraps around when 1 is taken off and fails the same comparison as one
    // that is too large.
    if (year > 9999 || month - 1 > 11 || day - 1 > 30 || hour > 23 || minute > 59 || second > 59 || hundredths > 99 ||
        last > 9)
        return false;
    // The length of the month matters only beyond day 28, so most dates skip the lookup.
    if (day > 28 && static_cast<int>(day) > daysInMonth(static_cast<int>(year), static_cast<int>(month)))
        return false;
    moment.milliseconds =
        daysFromCivil(static_cast<int>(year), static_cast<int>(month), static_cast<int>(day)) * Moment::Day +
        ((hour * 60LL + minute) * 60 + second) * 1000 + hundredths * 10 + last;
    return true;
}

// Works for 0 to 99; a larger value would put something other than a digit into the first place.
void twoDigits(char* to, unsigned value) {
    to[0] = static_cast<char>('0' + value / 10);
    to[1] = static_cast<char>('0' + value % 10);
}

template <class... Arguments>
std::string format(const char* pattern, Arguments... arguments) {
    char buffer[64];
    // snprintf returns the full length even when it had to cut, so a pattern must stay below 64
    // characters. The longest used here, style 9, gives 26.
    const int length = std::snprintf(buffer, sizeof buffer, pattern, arguments...);
    return {buffer, static_cast<std::size_t>(length)};
}

} // namespace

// The month must be within 1 to 12, as it indexes the table directly; callers check it first.
int daysInMonth(int year, int month) {
    static constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return month == 2 && isLeap(year) ? 29 : days[month - 1];
}

// Undoes daysFromCivil with the same eras and years from March. For day 0 the era is 4, yearOfEra
// 299, dayOfYear 306 and the shifted month 10, which gives 1 January 1900.
CalendarDate dateOf(Moment moment) {
    const std::int64_t shifted = moment.days() + 693901;
    // Taking off 146096 rounds the division down for negative numbers, which keeps dayOfEra from
    // becoming negative.
    const std::int64_t era = (shifted >= 0 ? shifted : shifted - 146096) / 146097;
    const int dayOfEra = static_cast<int>(shifted - era * 146097);
    // The leap days passed so far are taken out before dividing by 365; otherwise the last days of
    // an era would count as a year too many.
    const int yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
    const int dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const int month = (5 * dayOfYear + 2) / 153;
    CalendarDate date;
    date.day = dayOfYear - (153 * month + 2) / 5 + 1;
    date.month = month < 10 ? month + 3 : month - 9;
    // January and February were counted with the year before and get their own year back here.
    date.year = static_cast<int>(yearOfEra + era * 400) + (date.month <= 2);
    return date;
}

// Returns nothing for days that do not exist, such as 30 February, and for years outside 1 to
// 9999. The month is tested before daysInMonth uses it as an index. `timeOfDay` is added
// unchecked, so it must already lie within one day.
std::optional<Moment> momentOf(int year, int month, int day, std::int64_t timeOfDay) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > daysInMonth(year, month))
        return std::nullopt;
    return Moment{daysFromCivil(year, month, day) * Moment::Day + timeOfDay};
}

// Writes the places 0 to 22 without a terminating zero; the caller provides the room. The form has
// to stay in step with readStored.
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
    // Milliseconds are split into two digits and one: 123 becomes '12' and '3'.
    twoDigits(to + 20, time % 1000 / 10);
    to[22] = static_cast<char>('0' + time % 10);
}

std::string storedText(Moment moment) {
    std::string text(storedLength, ' ');
    writeStored(moment, text.data());
    return text;
}

// Date and time may come in either order, separated by blanks or commas. `moment` is assigned on
// success only, so after a fault it still has its old value.
DateFault readMoment(std::string_view text, Moment& moment, DateOrder order) {
    if (readStored(text, moment)) return DateFault::None;
    Reader reader{text.data(), text.data() + text.size()};
    Fields fields;
    std::int64_t timeOfDay = 0;
    bool timeRead = false;
    for (reader.skipBlanks(); reader.at < reader.end; reader.skipBlanks()) {
        const char c = *reader.at;
        if (isDigit(c)) {
            int value = 0;
            const int digits = reader.number(value);
            // Up to two digits before a colon, AM or PM are the hour. Only one time is accepted;
            // another number like it is taken as part of the date.
            if (!timeRead && digits <= 2 && startsTime(reader)) {
                if (const DateFault fault = readTime(reader, value, timeOfDay); fault != DateFault::None)
                    return fault;
                timeRead = true;
                continue;
            }
            // Refusing a fourth number also keeps the writes below inside the arrays of Fields.
            if (fields.count == 3 || digits > 8) return DateFault::Syntax;
            fields.value[fields.count] = value;
            fields.digits[fields.count++] = digits;
            // A separator is passed over only if something other than a space follows. In '2020-'
            // it stays, and the next round reports it as Syntax.
            if (reader.at < reader.end && (*reader.at == '/' || *reader.at == '-' || *reader.at == '.') &&
                reader.at + 1 < reader.end && reader.at[1] != ' ')
                ++reader.at;
        } else if (isLetter(c)) {
            const std::string_view word = reader.word();
            // A second month name is not taken here and ends in Syntax below.
            if (const int month = monthByName(word); month && !fields.month) {
                fields.month = month;
                if (reader.at < reader.end && (*reader.at == '-' || *reader.at == '.' || *reader.at == '/'))
                    ++reader.at;
            } else if (sameWord(word, "T") && fields.count == 3 && reader.at < reader.end && isDigit(*reader.at)) {
                // The T counts only between three date numbers and a digit, as in
                // '2020-01-05T10:00'.
                continue;
            } else if (sameWord(word, "Z") && timeRead && reader.at == reader.end) {
                // A Z at the very end is accepted without converting the time to another zone.
                continue;
            } else
                return DateFault::Syntax;
        } else if (c == ',') {
            ++reader.at;
        } else
            return DateFault::Syntax;
    }
    CalendarDate date;
    // Text with only a time, or none at all, skips this and keeps the values a CalendarDate starts
    // with.
    if (fields.count || fields.month)
        if (const DateFault fault = dateFromFields(fields, order, date); fault != DateFault::None) return fault;
    const auto result = momentOf(date.year, date.month, date.day, timeOfDay);
    if (!result) return DateFault::Range;
    moment = *result;
    return DateFault::None;
}

// Rounds to milliseconds ending in 0, 3 or 7: 5 becomes 7, 8 becomes 7, and 9 carries into the
// next ten. The moment is changed even when the answer is false.
bool toDateTime(Moment& moment) {
    static constexpr int rounded[] = {0, 0, 3, 3, 3, 7, 7, 7, 7, 10};
    const int last = static_cast<int>(((moment.milliseconds % 10) + 10) % 10);
    moment.milliseconds += rounded[last] - last;
    // The days run from 1753-01-01 up to but not including 10000-01-01. They are tested after
    // rounding, since 23:59:59.999 moves into the next day.
    constexpr std::int64_t first = -53690, end = 2958464;
    return moment.days() >= first && moment.days() < end;
}

bool toSmallDateTime(Moment& moment) {
    if (!toDateTime(moment)) return false;
    const std::int64_t time = moment.timeOfDay();
    // Rounds to whole minutes after toDateTime has rounded: 29.998 seconds became 29.997 and go
    // down, 29.999 became 30.000 and go up.
    moment.milliseconds += (time % 60'000 >= 29'999 ? 60'000 : 0) - time % 60'000;
    // The range is 1900-01-01 to 2079-06-06, the last day a 16-bit count can hold.
    return moment.milliseconds >= 0 && moment.days() <= 65535;
}

std::optional<std::string> styledText(Moment moment, int style) {
    const CalendarDate date = dateOf(moment);
    const auto time = static_cast<int>(moment.timeOfDay());
    const int hour = time / 3'600'000, minute = time / 60'000 % 60, second = time / 1000 % 60, milli = time % 1000;
    // Midnight and noon both show as 12, and 13 shows as 1.
    const int hour12 = hour % 12 ? hour % 12 : 12;
    const char* const half = hour < 12 ? "AM" : "PM";
    const std::string month(monthNames[date.month - 1], 3);
    // Adding 100 to a style asks for a year of four digits; the styles listed here have it anyway.
    const bool century = style >= 100 || style == 0 || style == 9 || style == 13 || style == 20 || style == 21;
    const std::string year = century ? format("%04d", date.year) : format("%02d", date.year % 100);
    const char* const y = year.c_str();
    const char* const m = month.c_str();
    // Both variants share one case, so 126 and 26 lead to the same form. Unknown numbers end in
    // nullopt, which leaves the error to the caller.
    switch (style < 100 ? style : style - 100) {
    case 0: return format("%s %2d %s %2d:%02d%s", m, date.day, y, hour12, minute, half);
    case 1: return format("%02d/%02d/%s", date.month, date.day, y);
    case 2: return format("%s.%02d.%02d", y, date.month, date.day);
    case 3: return format("%02d/%02d/%s", date.day, date.month, y);
    case 4: return format("%02d.%02d.%s", date.day, date.month, y);
    case 5: return format("%02d-%02d-%s", date.day, date.month, y);
    case 6: return format("%02d %s %s", date.day, m, y);
    case 7: return format("%s %02d, %s", m, date.day, y);
    case 8:
    case 24: return format("%02d:%02d:%02d", hour, minute, second);
    case 9: return format("%s %2d %s %2d:%02d:%02d:%03d%s", m, date.day, y, hour12, minute, second, milli, half);
    case 10: return format("%02d-%02d-%s", date.month, date.day, y);
    case 11: return format("%s/%02d/%02d", y, date.month, date.day);
    case 12: return format("%s%02d%02d", y, date.month, date.day);
    case 13: return format("%02d %s %s %02d:%02d:%02d:%03d", date.day, m, y, hour, minute, second, milli);
    case 14: return format("%02d:%02d:%02d:%03d", hour, minute, second, milli);
    case 20: return format("%04d-%02d-%02d %02d:%02d:%02d", date.year, date.month, date.day, hour, minute, second);
    case 21:
    case 25: return storedText(moment);
    case 22:
        return format("%02d/%02d/%02d %2d:%02d:%02d %s", date.month, date.day, date.year % 100, hour12, minute,
                      second, half);
    case 23: return format("%04d-%02d-%02d", date.year, date.month, date.day);
    case 26:
    case 27: {
        std::string text = storedText(moment);
        text[10] = 'T';
        // Milliseconds of zero are left out together with their point, as 19 characters end with
        // the seconds.
        if (milli == 0) text.resize(19);
        // The Z is bound to 127 itself, so 27 goes without it. It is only appended; the time is
        // not converted.
        return style == 127 ? text + "Z" : text;
    }
    default: return std::nullopt;
    }
}

Moment now(bool universal) {
    using namespace std::chrono;
    const auto since = duration_cast<std::chrono::milliseconds>(system_clock::now().time_since_epoch()).count();
    std::int64_t local = since;
    if (!universal) {
        const std::time_t seconds = since / 1000;
        std::tm parts{};
        localtime_r(&seconds, &parts);
        // tm_gmtoff holds the seconds east of UTC for this very moment, daylight saving included.
        local += parts.tm_gmtoff * 1000LL;
    }
    // 25567 days lie between 1900-01-01 and 1970-01-01, where the system clock starts counting.
    return {local + 25567 * Moment::Day};
}

std::optional<DatePart> datePart(std::string_view name) {
    struct Name {
        const char* text;
        DatePart part;
    };
    // Some short names are easy to mix up: 'm' is the month while 'mi' and 'n' are minutes, and
    // 'y' is the day of the year, not the year. Case does not matter.
    static constexpr Name names[] = {{"day", DatePart::Day},
                                     {"dd", DatePart::Day},
                                     {"d", DatePart::Day},
                                     {"month", DatePart::Month},
                                     {"mm", DatePart::Month},
                                     {"m", DatePart::Month},
                                     {"year", DatePart::Year},
                                     {"yy", DatePart::Year},
                                     {"yyyy", DatePart::Year},
                                     {"hour", DatePart::Hour},
                                     {"hh", DatePart::Hour},
                                     {"minute", DatePart::Minute},
                                     {"mi", DatePart::Minute},
                                     {"n", DatePart::Minute},
                                     {"second", DatePart::Second},
                                     {"ss", DatePart::Second},
                                     {"s", DatePart::Second},
                                     {"millisecond", DatePart::Millisecond},
                                     {"ms", DatePart::Millisecond},
                                     {"weekday", DatePart::Weekday},
                                     {"dw", DatePart::Weekday},
                                     {"w", DatePart::Weekday},
                                     {"week", DatePart::Week},
                                     {"wk", DatePart::Week},
                                     {"ww", DatePart::Week},
                                     {"quarter", DatePart::Quarter},
                                     {"qq", DatePart::Quarter},
                                     {"q", DatePart::Quarter},
                                     {"dayofyear", DatePart::DayOfYear},
                                     {"dy", DatePart::DayOfYear},
                                     {"y", DatePart::DayOfYear},
                                     {"iso_week", DatePart::IsoWeek},
                                     {"isowk", DatePart::IsoWeek},
                                     {"isoww", DatePart::IsoWeek},
                                     {"microsecond", DatePart::Microsecond},
                                     {"mcs", DatePart::Microsecond},
                                     {"nanosecond", DatePart::Nanosecond},
                                     {"ns", DatePart::Nanosecond}};
    for (const Name& known : names)
        if (sameWord(known.text, name)) return known.part;
    return std::nullopt;
}

// Units of fixed length are added as milliseconds, while months, quarters and years go through the
// calendar. Results outside the supported years give nullopt.
std::optional<Moment> dateAdd(DatePart part, std::int64_t number, Moment moment) {
    if (number > 400'000'000'000 || number < -400'000'000'000) return std::nullopt;
    std::int64_t months = 0, step = 0;
    switch (part) {
    case DatePart::Year: months = 12; break;
    case DatePart::Quarter: months = 3; break;
    case DatePart::Month: months = 1; break;
    case DatePart::Week:
    case DatePart::IsoWeek: step = 7 * Moment::Day; break;
    case DatePart::Day:
    case DatePart::DayOfYear:
    case DatePart::Weekday: step = Moment::Day; break;
    case DatePart::Hour: step = 3'600'000; break;
    case DatePart::Minute: step = 60'000; break;
    case DatePart::Second: step = 1000; break;
    case DatePart::Millisecond: step = 1; break;
    // Moments hold nothing finer than milliseconds, so smaller units are cut towards zero: 1500
    // microseconds add 1 millisecond and 999 add none.
    case DatePart::Microsecond: return dateAdd(DatePart::Millisecond, number / 1000, moment);
    case DatePart::Nanosecond: return dateAdd(DatePart::Millisecond, number / 1'000'000, moment);
    }
    if (!months) {
        std::int64_t product = 0, sum = 0;
        // The limit on `number` is not enough for long units: 400'000'000'000 weeks in
        // milliseconds exceed 64 bits.
        if (__builtin_mul_overflow(number, step, &product) ||
            __builtin_add_overflow(moment.milliseconds, product, &sum))
            return std::nullopt;
        // Day 2958463 is 9999-12-31 and day -693595 is 0001-01-01.
        if (sum / Moment::Day > 2958463 || sum / Moment::Day < -693595) return std::nullopt;
        return Moment{sum};
    }
    const CalendarDate date = dateOf(moment);
    // Counts months from year 0. For 2024-01-31 plus one month this is 24289, which splits into
    // year 2024 and remainder 1, February.
    const std::int64_t all = date.year * 12LL + date.month - 1 + number * months;
    const std::int64_t year = all / 12;
    // Anything below 12 lies before year 1; refusing it also keeps the remainder below from being
    // negative.
    if (all < 12 || year > 9999) return std::nullopt;
    const int month = static_cast<int>(all % 12) + 1;
    // A day the new month does not have becomes its last one, so 31 January plus a month gives 29
    // February in 2024. The time of day is kept.
    return momentOf(static_cast<int>(year), month, std::min(date.day, daysInMonth(static_cast<int>(year), month)),
                    moment.timeOfDay());
}

// Counts the borders crossed between the two moments, not the time elapsed: from 23:59 to 00:01 is
// one day and also one hour. The result is negative when `to` is earlier.
std::int64_t dateDifference(DatePart part, Moment from, Moment to) {
    const auto floorOf = [](std::int64_t value, std::int64_t by) {
        // Rounds down for negative values too, so units before 1900 are as long as those after: -1
        // by 1000 gives -1, not 0.
        return value >= 0 ? value / by : -((-value + by - 1) / by);
    };
    const auto steps = [&](std::int64_t by) { return floorOf(to.milliseconds, by) - floorOf(from.milliseconds, by); };
    switch (part) {
    case DatePart::Year: return dateOf(to).year - dateOf(from).year;
    case DatePart::Quarter:
    case DatePart::Month: {
        const CalendarDate a = dateOf(from), b = dateOf(to);
        if (part == DatePart::Quarter) return (b.year - a.year) * 4 + (b.month - 1) / 3 - (a.month - 1) / 3;
        return (b.year - a.year) * 12 + b.month - a.month;
    }
    case DatePart::Week: // weeks begin on Sunday here whatever DATEFIRST says
    // Day 0 was a Monday, and adding 1 makes Sundays divisible by 7: Saturday, day 5, gives 0 and
    // Sunday, day 6, gives 1.
    case DatePart::IsoWeek: return floorOf(to.days() + 1, 7) - floorOf(from.days() + 1, 7);
    case DatePart::Day:
    case DatePart::DayOfYear:
    case DatePart::Weekday: return to.days() - from.days();
    case DatePart::Hour: return steps(3'600'000);
    case DatePart::Minute: return steps(60'000);
    case DatePart::Second: return steps(1000);
    case DatePart::Millisecond: return to.milliseconds - from.milliseconds;
    case DatePart::Microsecond: return (to.milliseconds - from.milliseconds) * 1000;
    case DatePart::Nanosecond: return (to.milliseconds - from.milliseconds) * 1'000'000;
    }
    return 0;
}

int partOf(DatePart part, Moment moment, int dateFirst) {
    const CalendarDate date = dateOf(moment);
    const auto time = static_cast<int>(moment.timeOfDay());
    const auto dayOfYear = [&] { return static_cast<int>(moment.days() - daysFromCivil(date.year, 1, 1)) + 1; };
    switch (part) {
    case DatePart::Year: return date.year;
    case DatePart::Quarter: return (date.month - 1) / 3 + 1;
    case DatePart::Month: return date.month;
    case DatePart::DayOfYear: return dayOfYear();
    case DatePart::Day: return date.day;
    case DatePart::Week: {
        const Moment newYear{daysFromCivil(date.year, 1, 1) * Moment::Day};
        // Week 1 holds 1 January, and a new week starts on the day `dateFirst` names. In 2024 New
        // Year was a Monday, weekday 2 with `dateFirst` 7, so 6 January gives (5 + 1) / 7 + 1 = 1
        // and 7 January gives 2.
        return (dayOfYear() - 1 + partOf(DatePart::Weekday, newYear, dateFirst) - 1) / 7 + 1;
    }
    case DatePart::IsoWeek: { // the week belongs to the year of its Thursday
        // Moves to the Thursday of the same week, Monday to Sunday. For Friday 2021-01-01 that is
        // 2020-12-31, day 366, so the week is 365 / 7 + 1 = 53.
        const Moment thursday{moment.milliseconds + (3 - weekdayFromMonday(moment)) * Moment::Day};
        return (partOf(DatePart::DayOfYear, thursday, dateFirst) - 1) / 7 + 1;
    }
    // `dateFirst` names the day numbered 1, from 1 for Monday to 7 for Sunday: with 7 a Sunday
    // gives (6 + 1 - 7 + 7) % 7 + 1 = 1. Adding 7 keeps the remainder from being negative.
    case DatePart::Weekday: return (weekdayFromMonday(moment) + 1 - dateFirst + 7) % 7 + 1;
    case DatePart::Hour: return time / 3'600'000;
    case DatePart::Minute: return time / 60'000 % 60;
    case DatePart::Second: return time / 1000 % 60;
    case DatePart::Millisecond: return time % 1000;
    case DatePart::Microsecond: return time % 1000 * 1000;
    case DatePart::Nanosecond: return time % 1000 * 1'000'000;
    }
    return 0;
}

std::string partName(DatePart part, Moment moment, int dateFirst) {
    if (part == DatePart::Month) return monthNames[partOf(part, moment, dateFirst) - 1];
    // Takes the index counted from Monday and not partOf, whose number depends on `dateFirst`; the
    // name of a day must not.
    if (part == DatePart::Weekday) return dayNames[weekdayFromMonday(moment)];
    return std::to_string(partOf(part, moment, dateFirst));
}

} // namespace engine
