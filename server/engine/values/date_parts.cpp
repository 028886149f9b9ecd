/*
 * Does calendar arithmetic on moments: it turns a part's name into a DatePart, adds a number of
 * parts, counts the boundaries between two moments, and reads a part out as a number or a name. A
 * name goes through datePart first, and the other functions work with the DatePart it gives. In
 * adding and counting, years, quarters and months go through calendar fields because their length
 * varies, while weeks and shorter parts are plain sums of days or milliseconds. Nothing is shared
 * between calls. A sum out of range comes back empty, but a step finer than a millisecond is
 * thrown as an error.
 */
#include "engine/errors.h"
#include "engine/values/moment.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <array>

// DATEADD, DATEDIFF, DATEPART and DATENAME count with these.

namespace engine {

namespace {

// Monday stands first because weekdayFromMonday is the index; DATEFIRST has no say in this order.
constexpr std::array<const char*, 7> dayNames = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};

// 0 for Monday to 6 for Sunday. Days before 1900 are negative and so is their remainder, hence the
// added 7: day -1 gives -1 + 7 = 6, a Sunday.
int weekdayFromMonday(Moment moment) {
    return static_cast<int>(((moment.days() % 7) + 7) % 7); // 1900-01-01 was a Monday
}

} // namespace

// Tries the table from the top with equalText. A new spelling needs no more than a row here; an
// unknown name gives nothing instead of an error.
std::optional<DatePart> datePart(std::string_view name) {
    struct Name {
        const char* text;
        DatePart part;
    };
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
        if (equalText(known.text, name)) return known.part;
    return std::nullopt;
}

// Years, quarters and months set `months`, longer and shorter fixed parts set `step` in
// milliseconds. One of the two stays zero, and that chooses the way below.
std::optional<Moment> dateAdd(DatePart part, std::int64_t number, Moment moment) {
    // Keeps number * 12 far inside 64 bits. The way by milliseconds still needs its own overflow
    // check: 400'000'000'000 weeks are about 2.4e20 milliseconds, and 64 bits end near 9.2e18.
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
    case DatePart::Microsecond:
    case DatePart::Nanosecond: {
        // Finer parts are accepted when they make whole milliseconds: 2000 microseconds add 2,
        // while 1500 are an error and are not rounded.
        const int inOne = part == DatePart::Microsecond ? 1000 : 1'000'000;
        if (number % inOne) throw failure(50000, "The embedded server keeps times to the millisecond.");
        return dateAdd(DatePart::Millisecond, number / inOne, moment);
    }
    }
    if (!months) {
        std::int64_t product = 0, sum = 0;
        if (__builtin_mul_overflow(number, step, &product) || __builtin_add_overflow(moment.milliseconds, product, &sum))
            return std::nullopt;
        // Day 2958463 is 9999-12-31, so a sum on a later day gives nothing.
        if (sum / Moment::Day > 2958463 || sum / Moment::Day < -693595) return std::nullopt;
        return Moment{sum};
    }
    const CalendarDate date = dateOf(moment);
    // Months counted from year 0, with January as 0. 2024-01-31 plus one month is 2024 * 12 + 0 +
    // 1 = 24289, which divides into year 2024 and remainder 1, February.
    const std::int64_t all = date.year * 12LL + date.month - 1 + number * months;
    const std::int64_t year = all / 12;
    // Year 1 begins at month 12 of this count. Testing before the remainder is taken also keeps a
    // negative month out of the table of month lengths.
    if (all < 12 || year > 9999) return std::nullopt;
    const int month = static_cast<int>(all % 12) + 1;
    // A day the new month lacks becomes its last day: 31 January plus one month is 29 February in
    // 2024. The time of day is kept.
    return momentOf(static_cast<int>(year), month, std::min(date.day, daysInMonth(static_cast<int>(year), month)), moment.timeOfDay());
}

// Counts boundaries and not elapsed time: from 10:59 to 11:00 is one hour, from 10:00 to 10:59
// none. The result is negative when `to` is earlier.
std::int64_t dateDifference(DatePart part, Moment from, Moment to) {
    // Rounds down below zero too. Plain division would join the units on both sides of 1900-01-01
    // into one and lose that boundary: -1 by 1000 must be -1, not 0.
    const auto floorOf = [](std::int64_t value, std::int64_t by) { return value >= 0 ? value / by : -((-value + by - 1) / by); };
    const auto steps = [&](std::int64_t by) { return floorOf(to.milliseconds, by) - floorOf(from.milliseconds, by); };
    switch (part) {
    case DatePart::Year: return dateOf(to).year - dateOf(from).year;
    case DatePart::Quarter:
    case DatePart::Month: {
        const CalendarDate a = dateOf(from), b = dateOf(to);
        // Quarters are numbered from 0 within the year: November 2023 to February 2024 is 4 + 0 -
        // 3 = 1.
        if (part == DatePart::Quarter) return (b.year - a.year) * 4 + (b.month - 1) / 3 - (a.month - 1) / 3;
        return (b.year - a.year) * 12 + b.month - a.month;
    }
    case DatePart::Week: // weeks begin on Sunday here whatever DATEFIRST says
    // Day 0 is a Monday, so adding 1 puts the step on Sunday: Saturday, day 5, gives 6 / 7 = 0 and
    // Sunday, day 6, gives 7 / 7 = 1.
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

// `dateFirst` runs from 1 for Monday to 7 for Sunday and matters to Week and Weekday. The moment
// must lie in the years 1 to 9999, since New Year's Day is taken from momentOf without a test.
int partOf(DatePart part, Moment moment, int dateFirst) {
    const CalendarDate date = dateOf(moment);
    const auto time = static_cast<int>(moment.timeOfDay());
    const auto dayOfYear = [&] { return static_cast<int>(moment.days() - momentOf(date.year, 1, 1)->days()) + 1; };
    switch (part) {
    case DatePart::Year: return date.year;
    case DatePart::Quarter: return (date.month - 1) / 3 + 1;
    case DatePart::Month: return date.month;
    case DatePart::DayOfYear: return dayOfYear();
    case DatePart::Day: return date.day;
    case DatePart::Week: {
        const Moment newYear = *momentOf(date.year, 1, 1);
        // Week 1 holds 1 January, however short it is. New Year's weekday fills up that first
        // week: 2024 began on a Monday, so with dateFirst 7 the 7th of January gives (6 + 2 - 1) /
        // 7 + 1 = 2.
        return (dayOfYear() - 1 + partOf(DatePart::Weekday, newYear, dateFirst) - 1) / 7 + 1;
    }
    case DatePart::IsoWeek: { // the week belongs to the year of its Thursday
        // Moves to the Thursday of the same Monday-to-Sunday week. Friday 2021-01-01 goes back to
        // 2020-12-31, day 366, and (366 - 1) / 7 + 1 makes it week 53.
        const Moment thursday{moment.milliseconds + (3 - weekdayFromMonday(moment)) * Moment::Day};
        return (partOf(DatePart::DayOfYear, thursday, dateFirst) - 1) / 7 + 1;
    }
    // With dateFirst 7 a Sunday gives (6 + 1 - 7 + 7) % 7 + 1 = 1 and a Monday 2. The added 7
    // keeps the remainder from going negative.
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

// Month and weekday come as English names, other parts as the digits of partOf. The weekday's name
// is looked up from Monday, so dateFirst does not change it.
std::string partName(DatePart part, Moment moment, int dateFirst) {
    if (part == DatePart::Month) return std::string(monthName(partOf(part, moment, dateFirst)));
    if (part == DatePart::Weekday) return dayNames[weekdayFromMonday(moment)];
    return std::to_string(partOf(part, moment, dateFirst));
}

} // namespace engine
