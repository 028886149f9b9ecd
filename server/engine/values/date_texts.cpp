/*
 * Reads a moment from free text and writes one in a numbered style. Reading tries the fixed stored
 * form first; failing that, a loop collects up to three numbers, a month name and one time, and
 * the numbers become year, month and day only at the end, when their count, their digits and the
 * wanted order are known. Faults come back as DateFault, and the caller's moment is written on
 * success alone. Writing splits the moment into its fields once and then picks a pattern by style.
 * There is no state between calls.
 */
#include "engine/values/moment.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <array>
#include <cstdio>

// Dates from the texts people write, and in CONVERT's styles.

namespace engine {

namespace {

// Plain ASCII ranges, whatever the locale. Bytes outside them, such as those of accented letters,
// end a word and are a syntax fault in readMoment.
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Takes the first three letters or the whole name, so "Jan" and "January" but not "Janu"; "sept"
// is the one extra. 0 means that the word is no month.
int monthByName(std::string_view word) {
    if (word.size() < 3) return 0;
    for (int i = 0; i < 12; ++i) {
        const std::string_view name = monthName(i + 1);
        if ((word.size() == 3 || word.size() == name.size()) && equalText(word, name.substr(0, word.size()))) return i + 1;
    }
    return equalText(word, "sept") ? 9 : 0;
}

// Two digits or fewer are a short year: 49 becomes 2049 and 50 becomes 1950. "0049" has four
// digits and stays year 49.
int fullYear(int year, int digits) { return digits > 2 ? year : year < 50 ? 2000 + year : 1900 + year; }

// A position in a text that it does not own. Copying it is cheap and serves as lookahead: a copy
// may read on while the original stays where it was.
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
            // Digits beyond the ninth are passed over and counted but not added, so the value fits
            // an int. Callers must refuse such numbers by their digit count.
            if (at - start < 9) value = value * 10 + (*at - '0');
            ++at;
        }
        return static_cast<int>(at - start);
    }
    std::string_view word() {
        const char* const start = at;
        while (at < end && isLetter(*at)) ++at;
        return {start, static_cast<std::size_t>(at - start)};
    }
};

// "14:35", "2:35:10.123 PM", "2 PM"; the hour has been read already.
DateFault readTime(Reader& reader, int hour, std::int64_t& timeOfDay) {
    // `timeOfDay` is set only when the whole time is good. On a fault the reader may stand
    // anywhere in the time, and readMoment gives up then.
    int minute = 0, second = 0, milliseconds = 0;
    if (reader.at < reader.end && *reader.at == ':') {
        ++reader.at;
        if (int n = reader.number(minute); n < 1 || n > 2) return DateFault::Syntax;
        if (reader.at < reader.end && *reader.at == ':') {
            ++reader.at;
            if (int n = reader.number(second); n < 1 || n > 2) return DateFault::Syntax;
            if (reader.at < reader.end && (*reader.at == '.' || *reader.at == ':')) {
                // Behind a point stands a fraction, behind a colon a count of milliseconds:
                // "10:00:00.5" has 500 of them, "10:00:00:5" has 5.
                const bool fraction = *reader.at++ == '.';
                const char* const start = reader.at;
                int value = 0;
                const int digits = reader.number(value);
                if (digits < 1 || digits > 9) return DateFault::Syntax;
                if (fraction) {
                    value = 0;
                    // Takes three digits and fills up with noughts, so ".1" is 100.
                    for (int i = 0; i < 3; ++i) value = value * 10 + (i < digits ? start[i] - '0' : 0);
                    // Longer fractions pass if the rest is noughts: ".1230000" is 123, while
                    // ".1234" is refused instead of rounded.
                    if (std::any_of(start + std::min(digits, 3), start + digits, [](char c) { return c != '0'; })) return DateFault::Finer;
                }
                milliseconds = value;
            }
        }
    }
    reader.skipBlanks();
    // Looks ahead with a copy, because the next word may belong to the date, as in "10:00 Jan 5
    // 2020"; the reader moves on only past a real AM or PM.
    Reader ahead = reader;
    const std::string_view mark = ahead.word();
    const bool morning = equalText(mark, "AM") || equalText(mark, "A");
    const bool afternoon = equalText(mark, "PM") || equalText(mark, "P");
    if (morning || afternoon) {
        reader = ahead;
        if (hour > 12 && morning) return DateFault::Range;
        // 12 PM stays 12 and 12 AM becomes 0. "14:00 PM" is let through as 14, "14:00 AM" is out
        // of range.
        if (afternoon && hour < 12) hour += 12;
        if (morning && hour == 12) hour = 0;
    }
    // Stands behind the AM and PM step so that it judges the final hour.
    if (hour > 23 || minute > 59 || second > 59 || milliseconds > 999) return DateFault::Range;
    timeOfDay = ((hour * 60LL + minute) * 60 + second) * 1000 + milliseconds;
    return DateFault::None;
}

// Tells an hour from a day or month: a colon or AM or PM must follow. The reader comes by value,
// so the caller's position is untouched. A lone "A" or "P" is not enough here, though readTime
// takes it after a time with a colon.
bool startsTime(Reader reader) { // behind a number of one or two digits
    if (reader.at < reader.end && *reader.at == ':') return true;
    reader.skipBlanks();
    const std::string_view mark = reader.word();
    return equalText(mark, "AM") || equalText(mark, "PM");
}

// The numbers in the order of the text. Their digit counts are kept because "05" and "2005" are
// judged by length and not by value.
struct Fields {
    std::array<int, 3> value{};
    std::array<int, 3> digits{};
    int count = 0;
    int month = 0; // given by name
};

// Sorts the numbers into year, month and day. It checks how many there are and how long, not
// whether the date exists; momentOf does that afterwards.
DateFault dateFromFields(const Fields& fields, DateOrder order, CalendarDate& date) {
    const auto& v = fields.value;
    const auto& d = fields.digits;
    if (fields.month) {
        date.month = fields.month;
        if (fields.count == 1) { // "Jan 2020", "Jan 20" is a year as well
            date.year = fullYear(v[0], d[0]);
            date.day = 1;
        } else if (fields.count == 2) {
            // More than two digits mark the year, so "2020 Jan 5" and "5 Jan 2020" agree. `order`
            // plays no part once the month has a name.
            const bool yearFirst = d[0] > 2;
            date.year = fullYear(v[yearFirst ? 0 : 1], d[yearFirst ? 0 : 1]);
            date.day = v[yearFirst ? 1 : 0];
        } else
            return DateFault::Syntax;
        return DateFault::None;
    }
    if (fields.count == 1) {
        // Digits without separators, cut by their number: 20240131 gives 2024, 1 and 31; 240131
        // gives the same by way of fullYear; 2024 alone is its first of January.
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
    // A first number of more than two digits is the year whatever the order asked for:
    // "2024-03-05" is 5 March even with DayFirst.
    if (d[0] > 2 || order == DateOrder::YearFirst)
        date = {fullYear(v[0], d[0]), v[1], v[2]};
    else if (order == DateOrder::DayFirst)
        date = {fullYear(v[2], d[2]), v[1], v[0]};
    else
        date = {fullYear(v[2], d[2]), v[0], v[1]};
    // The year may have up to four digits where it stands, month and day two.
    return d[0] > 4 || d[1] > 2 || (d[0] <= 2 && d[2] > 4) || (d[0] > 2 && d[2] > 2) ? DateFault::Syntax : DateFault::None;
}

// The short way for text that writeStored made: fixed places, no search and no order. On false
// nothing is written and readMoment goes on with the general reading.
bool readStored(std::string_view text, Moment& moment) {
    if (text.size() != storedLength || text[4] != '-' || text[7] != '-' || text[10] != ' ' || text[13] != ':' || text[16] != ':' ||
        text[19] != '.')
        return false;
    const auto two = [&](int at) {
        const unsigned a = static_cast<unsigned char>(text[at]) - '0', b = static_cast<unsigned char>(text[at + 1]) - '0';
        // What is no digit wraps to a large unsigned number. The 10000 given for it is beyond the
        // limit of every field, the year included, so the range checks also catch bad characters.
        return a > 9 || b > 9 ? 10000u : a * 10 + b;
    };
    const unsigned year = two(0) * 100 + two(2), month = two(5), day = two(8), hour = two(11), minute = two(14), second = two(17),
                   hundredths = two(20), last = static_cast<unsigned char>(text[22]) - '0';
    if (hour > 23 || minute > 59 || second > 59 || hundredths > 99 || last > 9) return false;
    const auto read = momentOf(static_cast<int>(year), static_cast<int>(month), static_cast<int>(day),
                               ((hour * 60LL + minute) * 60 + second) * 1000 + hundredths * 10 + last);
    if (!read) return false;
    moment = *read;
    return true;
}

template <class... Arguments>
std::string format(const char* pattern, Arguments... arguments) {
    char buffer[64];
    // snprintf returns the full length even where it cuts, so a pattern's result must stay below
    // 64 characters.
    const int length = std::snprintf(buffer, sizeof buffer, pattern, arguments...);
    return {buffer, static_cast<std::size_t>(length)};
}

} // namespace

DateFault readMoment(std::string_view text, Moment& moment, DateOrder order) {
    if (readStored(text, moment)) return DateFault::None;
    Reader reader{text.data(), text.data() + text.size()};
    Fields fields;
    std::int64_t timeOfDay = 0;
    bool timeRead = false;
    // Date and time may come in either order, as pieces with blanks or commas between them. A pass
    // consumes at least one character or returns.
    for (reader.skipBlanks(); reader.at < reader.end; reader.skipBlanks()) {
        const char c = *reader.at;
        if (isDigit(c)) {
            int value = 0;
            const int digits = reader.number(value);
            // Must come before the number is filed as a date field, or the hour of "5 Jan 2020
            // 10:30" would become a third number.
            if (!timeRead && digits <= 2 && startsTime(reader)) {
                if (const DateFault fault = readTime(reader, value, timeOfDay); fault != DateFault::None) return fault;
                timeRead = true;
                continue;
            }
            // Eight digits are the longest form known, and Fields has room for three numbers.
            if (fields.count == 3 || digits > 8) return DateFault::Syntax;
            fields.value[fields.count] = value;
            fields.digits[fields.count++] = digits;
            // One separator is taken with the number before it, if something other than a space
            // follows. A trailing one, as in "2020-", stays and becomes a syntax fault on the next
            // pass.
            if (reader.at < reader.end && (*reader.at == '/' || *reader.at == '-' || *reader.at == '.') && reader.at + 1 < reader.end &&
                reader.at[1] != ' ')
                ++reader.at;
        } else if (isLetter(c)) {
            const std::string_view word = reader.word();
            // A second month name falls through to the syntax fault.
            if (const int month = monthByName(word); month && !fields.month) {
                fields.month = month;
                if (reader.at < reader.end && (*reader.at == '-' || *reader.at == '.' || *reader.at == '/')) ++reader.at;
            } else if (equalText(word, "T") && fields.count == 3 && reader.at < reader.end && isDigit(*reader.at)) {
                continue;
            } else if (equalText(word, "Z") && timeRead && reader.at == reader.end) {
                continue;
            } else
                return DateFault::Syntax;
        } else if (c == ',') {
            ++reader.at;
        } else
            return DateFault::Syntax;
    }
    // Stays at 1900-01-01 for an empty text or a time alone, as the step below is then passed
    // over.
    CalendarDate date;
    if (fields.count || fields.month)
        if (const DateFault fault = dateFromFields(fields, order, date); fault != DateFault::None) return fault;
    const auto result = momentOf(date.year, date.month, date.day, timeOfDay);
    if (!result) return DateFault::Range;
    moment = *result;
    return DateFault::None;
}

// `decimals` is the count of digits behind the seconds, from 0 to 7; styles without a fraction
// ignore it.
std::optional<std::string> styledText(Moment moment, int style, int decimals) {
    const CalendarDate date = dateOf(moment);
    const auto time = static_cast<int>(moment.timeOfDay());
    const int hour = time / 3'600'000, minute = time / 60'000 % 60, second = time / 1000 % 60, milli = time % 1000;
    const int hour12 = hour % 12 ? hour % 12 : 12;
    const char* const half = hour < 12 ? "AM" : "PM";
    const std::string month(monthName(date.month).substr(0, 3));
    const auto behind = [&](char mark) { // what follows the seconds
        // Milliseconds and four noughts make seven digits, which are then cut: 123 with 3 decimals
        // gives ".123", with 7 ".1230000". None leaves out the mark as well.
        return decimals ? format("%c%03d0000", mark, milli).substr(0, static_cast<std::size_t>(decimals) + 1) : std::string();
    };
    // These styles write the year with four digits, the others with two: style 1 gives "01/31/24"
    // and 101 "01/31/2024". Patterns that use date.year directly are not affected.
    const bool century = style >= 100 || style == 0 || style == 9 || style == 13 || style == 20 || style == 21;
    const std::string year = century ? format("%04d", date.year) : format("%02d", date.year % 100);
    const char* const y = year.c_str();
    const char* const m = month.c_str();
    // 100 and more share the patterns of the styles 100 lower, so 126 arrives as 26. From 200 on
    // nothing matches and the result is empty.
    switch (style < 100 ? style : style - 100) {
    // Day and hour are filled up with a blank, not a nought: "Jan  5 2024  2:05PM".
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
    case 9:
        // With three decimals the milliseconds follow a colon, otherwise the fraction follows a
        // point.
        return format("%s %2d %s %2d:%02d:%02d%s%s", m, date.day, y, hour12, minute, second, behind(decimals == 3 ? ':' : '.').c_str(),
                      half);
    case 10: return format("%02d-%02d-%s", date.month, date.day, y);
    case 11: return format("%s/%02d/%02d", y, date.month, date.day);
    case 12: return format("%s%02d%02d", y, date.month, date.day);
    case 13: return format("%02d %s %s %02d:%02d:%02d%s", date.day, m, y, hour, minute, second, behind(decimals == 3 ? ':' : '.').c_str());
    case 14: return format("%02d:%02d:%02d%s", hour, minute, second, behind(decimals == 3 ? ':' : '.').c_str());
    case 20: return format("%04d-%02d-%02d %02d:%02d:%02d", date.year, date.month, date.day, hour, minute, second);
    case 21:
    case 25: return format("%04d-%02d-%02d %02d:%02d:%02d%s", date.year, date.month, date.day, hour, minute, second, behind('.').c_str());
    case 22: return format("%02d/%02d/%02d %2d:%02d:%02d %s", date.month, date.day, date.year % 100, hour12, minute, second, half);
    case 23: return format("%04d-%02d-%02d", date.year, date.month, date.day);
    case 26:
    case 27:
        // Whole seconds are written without a fraction, whatever `decimals` says.
        return format("%04d-%02d-%02dT%02d:%02d:%02d%s", date.year, date.month, date.day, hour, minute, second,
                      milli ? behind('.').c_str() : "");
    default: return std::nullopt;
    }
}

} // namespace engine
