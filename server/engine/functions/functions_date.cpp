/*
 * Answers T-SQL's date functions by turning each date argument into a Moment, computing on that
 * and writing the result back as a text of fixed length. momentFrom and partFrom read the
 * arguments and raise SQL Server's errors for bad ones, while giveMoment writes the dates.
 * Templates make several SQL functions out of one body, differing in precision, result range or
 * date part. Functions of the current time and the plain datetime results pass through toDateTime,
 * which changes the moment in place; the exact variants leave it out.
 */
#include "engine/errors.h"
#include "engine/functions/function_support.h"
#include "engine/values/moment.h"

#include <limits>

namespace engine {

namespace {

// Takes a number or a text. The number is converted to a datetime text first and then read like
// one, so 1.5 means noon on 2 January 1900.
Moment momentFrom(sqlite3_value* value) {
    Moment moment;
    const int type = sqlite3_value_type(value);
    if (type == SQLITE_INTEGER || type == SQLITE_FLOAT) { // days since 1900
        const Value stored = convert(valueOf(value), {Type::Float}, {Type::DateTime});
        readMoment(std::get<std::string>(stored), moment);
        return moment;
    }
    // A text that is finer than allowed gets the same error 241 as one that is no date at all;
    // only a date outside the range gets 242.
    switch (readMoment(textOf(value), moment)) {
    case DateFault::None: break;
    case DateFault::Finer:
    case DateFault::Syntax: throw failure(241, "Conversion failed when converting date and/or time from character string.");
    case DateFault::Range:
        throw failure(242, "The conversion of a varchar data type to a datetime data type resulted in an out-of-range value.");
    }
    return moment;
}

// The function's name serves the error text alone: an unknown part 'foo' in datediff gives "'foo'
// is not a recognized datediff option."
DatePart partFrom(sqlite3_value* value, const char* function) {
    const auto part = datePart(textOf(value));
    if (!part) throw failure(155, "'" + std::string(textOf(value)) + "' is not a recognized " + function + " option.");
    return *part;
}

void giveMoment(sqlite3_context* c, Moment moment) {
    // The buffer has no room for a closing zero, so the length has to go along with it.
    char text[storedLength];
    writeStored(moment, text);
    give(c, std::string_view(text, storedLength));
}

void getDate(sqlite3_context* c, int, sqlite3_value**) {
    Moment moment = now();
    // Brings the clock's reading to what a datetime can hold; getExactDate hands it out as it is.
    toDateTime(moment);
    giveMoment(c, moment);
}
void getExactDate(sqlite3_context* c, int, sqlite3_value**) { giveMoment(c, now()); }
void getUtcDate(sqlite3_context* c, int, sqlite3_value**) {
    Moment moment = now(true);
    toDateTime(moment);
    giveMoment(c, moment);
}
template <bool exact> // datetime2 and time, which know each millisecond
void add(sqlite3_context* c, int, sqlite3_value** v) {
    // A float amount is cut toward zero, so 2.9 days add 2. A text or blob is read by integerOf
    // and may fail there.
    auto moment = dateAdd(partFrom(v[0], "dateadd"), sqlite3_value_type(v[1]) == SQLITE_FLOAT ? sqlite3_value_int64(v[1]) : integerOf(v[1]),
                          momentFrom(v[2]));
    // The condition also does work: for a plain datetime, toDateTime adjusts the moment here and
    // reports whether it fits. The order matters, as an empty result of dateAdd must not be
    // dereferenced.
    if (!moment || (!exact && !toDateTime(*moment))) throw failure(517, "Adding a value to a 'datetime' column caused an overflow.");
    giveMoment(c, *moment);
}
// Both variants count in 64 bits; large only drops the check for the int range.
template <bool large>
void difference(sqlite3_context* c, int, sqlite3_value** v) {
    const std::int64_t steps = dateDifference(partFrom(v[0], "datediff"), momentFrom(v[1]), momentFrom(v[2]));
    // A count that changes when narrowed to 32 bits doesn't fit. Between two times 25 days apart
    // lie 2,160,000,000 milliseconds, more than 2,147,483,647, so datediff fails where
    // datediff_big answers.
    if (!large && steps != static_cast<std::int32_t>(steps))
        throw failure(535, "The datediff function resulted in an overflow. The number of dateparts separating two date/time "
                           "instances is too large. Try to use datediff with a less precise datepart.");
    give(c, steps);
}
// The name or number of a weekday depends on the session's first day of the week, so dateFirst is
// read from the facts at each call, here and in part.
void name(sqlite3_context* c, int, sqlite3_value** v) {
    give(c, std::string_view(partName(partFrom(v[0], "datename"), momentFrom(v[1]), factsOf(c).dateFirst)));
}
void part(sqlite3_context* c, int, sqlite3_value** v) {
    give(c, partOf(partFrom(v[0], "datepart"), momentFrom(v[1]), factsOf(c).dateFirst));
}
// Serves the functions with a fixed part, such as year or dayofweek. The 7 is the DATEFIRST value
// for Sunday, so these don't follow the session's setting as datepart does.
template <DatePart which>
void onePart(sqlite3_context* c, int, sqlite3_value** v) {
    give(c, partOf(which, momentFrom(v[0]), 7));
}
template <DatePart which>
void oneName(sqlite3_context* c, int, sqlite3_value** v) {
    give(c, std::string_view(partName(which, momentFrom(v[0]), 7)));
}
template <bool isTime>
void currentPart(sqlite3_context* c, int, sqlite3_value**) {
    // The clock is read once, so that both uses of the moment agree. Taking the time of day away
    // leaves midnight of today; the time of day alone is a moment on the day that counts as zero.
    const Moment moment = now();
    giveMoment(c, {isTime ? moment.timeOfDay() : moment.milliseconds - moment.timeOfDay()});
}
// Answers 0 or 1 and raises no error for a bad date. A value that is no text leaves the view empty
// and gives 0, as does a text of blanks, even though momentFrom would take a number.
void isDate(sqlite3_context* c, int, sqlite3_value** v) {
    Moment moment;
    const bool isText = sqlite3_value_type(v[0]) == SQLITE_TEXT;
    const std::string_view text = isText ? textOf(v[0]) : std::string_view();
    // readMoment has to come before toDateTime, which works on the moment just filled in and
    // rejects one that datetime can't hold.
    give(c, static_cast<int>(text.find_first_not_of(' ') != std::string_view::npos && readMoment(text, moment) == DateFault::None &&
                             toDateTime(moment)));
}
void endOfMonth(sqlite3_context* c, int count, sqlite3_value** v) {
    // The months are added before the end is looked up: 15 January 2024 with 1 added lands in
    // February 2024 and gives the 29th.
    const auto moment = dateAdd(DatePart::Month, count > 1 ? integerOf(v[1]) : 0, momentFrom(v[0]));
    if (!moment) throw failure(517, "Adding a value to a 'date' column caused an overflow.");
    const CalendarDate date = dateOf(*moment);
    // Year and month come from a moment that exists and the day from daysInMonth, so momentOf has
    // a value here. The time of day is dropped.
    giveMoment(c, *momentOf(date.year, date.month, daysInMonth(date.year, date.month)));
}
void fromParts(sqlite3_context* c, int, sqlite3_value** v) {
    // momentOf gives nothing for a day the calendar lacks, such as 30 February, and that becomes
    // error 289.
    const auto moment = momentOf(sqlite3_value_int(v[0]), sqlite3_value_int(v[1]), sqlite3_value_int(v[2]));
    if (!moment) throw failure(289, "Cannot construct data type date, some of the arguments have values which are not valid.");
    giveMoment(c, *moment);
}

void fromTimeParts(sqlite3_context* c, int, sqlite3_value** v) {
    const auto part = [&](int i) { return sqlite3_value_int64(v[i]); };
    // Milliseconds since midnight: 13:30:15.250 is ((13 * 60 + 30) * 60 + 15) * 1000 + 250 =
    // 48,615,250.
    const std::int64_t time = ((part(3) * 60 + part(4)) * 60 + part(5)) * 1000 + part(6);
    auto moment = momentOf(sqlite3_value_int(v[0]), sqlite3_value_int(v[1]), sqlite3_value_int(v[2]), time);
    // Each part is checked by itself because the sum hides a bad one: 0 hours and 90 minutes would
    // pass as 01:30.
    const bool fits =
        part(3) >= 0 && part(3) < 24 && part(4) >= 0 && part(4) < 60 && part(5) >= 0 && part(5) < 60 && part(6) >= 0 && part(6) < 1000;
    // toDateTime comes last, since it needs an existing moment and changes it into the value that
    // is returned.
    if (!moment || !fits || !toDateTime(*moment))
        throw failure(289, "Cannot construct data type datetime, some of the arguments have values which are not "
                           "valid.");
    giveMoment(c, *moment);
}

} // namespace

void addDateFunctions(sqlite3* database, SessionFacts& facts) {
    // The entries that read the clock carry false, so SQLite doesn't take one answer as good for
    // later calls. Several names share a body, such as now with getdate and dayofmonth with day.
    static constexpr Function functions[] = {
        {"getdate", 0, lenient<getDate>, false},
        {"sysdatetime", 0, lenient<getExactDate>, false},
        {"getutcdate", 0, lenient<getUtcDate>, false},
        {"dateadd", 3, strict<add<false>>},
        {"dateadd_exact", 3, strict<add<true>>},
        {"datediff", 3, strict<difference<false>>},
        {"datediff_big", 3, strict<difference<true>>},
        {"datename", 2, strict<name>},
        {"datepart", 2, strict<part>},
        {"day", 1, strict<onePart<DatePart::Day>>},
        {"month", 1, strict<onePart<DatePart::Month>>},
        {"year", 1, strict<onePart<DatePart::Year>>},
        {"isdate", 1, lenient<isDate>},
        {"now", 0, lenient<getDate>, false},
        {"curdate", 0, lenient<currentPart<false>>, false},
        {"curtime", 0, lenient<currentPart<true>>, false},
        {"dayofmonth", 1, strict<onePart<DatePart::Day>>},
        {"dayofweek", 1, strict<onePart<DatePart::Weekday>>},
        {"dayofyear", 1, strict<onePart<DatePart::DayOfYear>>},
        {"hour", 1, strict<onePart<DatePart::Hour>>},
        {"minute", 1, strict<onePart<DatePart::Minute>>},
        {"second", 1, strict<onePart<DatePart::Second>>},
        {"quarter", 1, strict<onePart<DatePart::Quarter>>},
        {"week", 1, strict<onePart<DatePart::Week>>},
        {"monthname", 1, strict<oneName<DatePart::Month>>},
        {"dayname", 1, strict<oneName<DatePart::Weekday>>},
        {"eomonth", 1, strict<endOfMonth>},
        {"eomonth", 2, strict<endOfMonth>},
        {"datefromparts", 3, strict<fromParts>},
        {"datetimefromparts", 7, strict<fromTimeParts>},
    };
    addFunctions(database, facts, functions, std::size(functions));
}

} // namespace engine
