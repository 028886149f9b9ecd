#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A date with its time: milliseconds since 1900-01-01. All dates and times of the server pass through this form.

namespace engine {

struct Moment {
    static constexpr std::int64_t Day = 86'400'000;

    std::int64_t milliseconds = 0;

    std::int64_t days() const { return milliseconds >= 0 ? milliseconds / Day : -((-milliseconds + Day - 1) / Day); }
    std::int64_t timeOfDay() const { return milliseconds - days() * Day; }
    auto operator<=>(const Moment&) const = default;
};

struct CalendarDate {
    int year = 1900, month = 1, day = 1;
};

CalendarDate dateOf(Moment moment);
std::optional<Moment> momentOf(int year, int month, int day, std::int64_t timeOfDay = 0); // nothing for 30 February
int daysInMonth(int year, int month);
std::string_view monthName(int month); // "January"

// As SQLite keeps it: 'YYYY-MM-DD HH:MM:SS.mmm'.
inline constexpr std::size_t storedLength = 23;
void writeStored(Moment moment, char* to);
std::string storedText(Moment moment);

enum class DateOrder : std::uint8_t { MonthFirst, DayFirst, YearFirst };
enum class DateFault : std::uint8_t { None, Syntax, Range, Finer }; // Finer: than a millisecond

// Reads every usual date text. An empty text is 1900-01-01, a time alone that day's time.
DateFault readMoment(std::string_view text, Moment& moment, DateOrder order = DateOrder::MonthFirst);

// datetime keeps .000, .003 and .007 and runs from 1753 to 9999; smalldatetime keeps minutes.
bool toDateTime(Moment& moment);
bool toSmallDateTime(Moment& moment);

// CONVERT's styles 0 to 14, 20 to 23, 100 to 114, 120, 121, 126, 127; nothing for another. `decimals` of a second.
std::optional<std::string> styledText(Moment moment, int style, int decimals = 3);

Moment now(bool universal = false);

enum class DatePart : std::uint8_t {
    Year,
    Quarter,
    Month,
    DayOfYear,
    Day,
    Week,
    IsoWeek,
    Weekday,
    Hour,
    Minute,
    Second,
    Millisecond,
    Microsecond,
    Nanosecond,
};
std::optional<DatePart> datePart(std::string_view name); // "yy", "day", "dd", ...
std::optional<Moment> dateAdd(DatePart part, std::int64_t number, Moment moment);
std::int64_t dateDifference(DatePart part, Moment from, Moment to); // boundaries crossed
int partOf(DatePart part, Moment moment, int dateFirst);
std::string partName(DatePart part, Moment moment, int dateFirst);

} // namespace engine
