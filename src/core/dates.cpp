/*
 * Converts between texts and dates or times without asking the locale. Reading goes through
 * Scanner: scanDate() and scanTime() take what they can from its front, and their callers then
 * check atEnd(), since a rest means that the text is something else. Failure travels as an invalid
 * QDate or QTime, which the public functions turn into a default, an empty text or a bool. The
 * arithmetic further down works on the date and the clock time separately, so that changes of the
 * clocks don't shift it.
 */
#include "core/dates.h"

#include "core/text.h"
#include "core/text_parts.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <optional>

namespace {

void append(QString& to, int value, int digits) {
    // From the highest digit down: 7 with two digits gives 7 / 10 % 10 = 0, then 7.
    for (int power = digits == 4 ? 1000 : 10; power; power /= 10) to += QChar(u'0' + value / power % 10);
}

void appendDate(QString& to, const QDate& date) {
    append(to, date.month(), 2);
    to += u'/';
    append(to, date.day(), 2);
    to += u'/';
    append(to, date.year(), 4);
}

void appendTime(QString& to, const QTime& time) {
    // Hours 0 and 12 both become 12, and 13 becomes (13 + 11) % 12 + 1 = 1.
    append(to, (time.hour() + 11) % 12 + 1, 2);
    to += u':';
    append(to, time.minute(), 2);
    to += time.hour() < 12 ? QStringView(u" AM") : QStringView(u" PM");
}

// Reads numbers and separators from left to right; blanks around them don't matter.
class Scanner {
public:
    explicit Scanner(QStringView text) : rest(text) { skipBlanks(); }

    std::optional<int> number() {
        int value = 0, digits = 0;
        // Five digits at most, so that value can't overflow; a sixth stays in the rest and spoils
        // what follows.
        while (digits < rest.size() && digits < 5 && rest[digits] >= u'0' && rest[digits] <= u'9')
            value = value * 10 + rest[digits++].unicode() - u'0';
        if (!digits) return {};
        rest = rest.sliced(digits);
        lastDigits = digits;
        skipBlanks();
        return value;
    }
    bool accept(QStringView word) {
        // Leaves the position as it was, so that callers can try one word after another.
        if (!rest.startsWith(word, Qt::CaseInsensitive)) return false;
        rest = rest.sliced(word.size());
        skipBlanks();
        return true;
    }
    bool atEnd() const { return rest.isEmpty(); }

    int lastDigits = 0;

private:
    void skipBlanks() {
        while (!rest.isEmpty() && rest[0].isSpace()) rest = rest.sliced(1);
    }
    QStringView rest;
};

// Two digits mean the year within the fifty years before and after today.
int fullYear(int year) {
    // If today is in 2030, first is 1980: 85 becomes 1985, while 79 would be 1979, before first,
    // and becomes 2079.
    const int first = QDate::currentDate().year() - 50;
    const int full = first - first % 100 + year;
    return full < first ? full + 100 : full;
}

QDate scanDate(Scanner& scanner) {
    const auto month = scanner.number();
    if (!month || !scanner.accept(u"/")) return {};
    const auto day = scanner.number();
    if (!day) return {};
    if (!scanner.accept(u"/")) {
        const int year = QDate::currentDate().year();
        const QDate date(year, *month, *day);
        return date.isValid() ? date : QDate(year + 1, *month, *day); // 2/29, typed in the December before
    }
    const auto year = scanner.number();
    if (!year || *year > 9999) return {};
    // The digits typed decide, not the value: "05" gets a century, "0005" is the year 5.
    return QDate(scanner.lastDigits <= 2 ? fullYear(*year) : *year, *month, *day);
}

QTime scanTime(Scanner& scanner) {
    auto hour = scanner.number();
    if (!hour) return {};
    int minute = 0, second = 0, millisecond = 0;
    if (scanner.accept(u":")) {
        const auto minutes = scanner.number();
        if (!minutes) return {};
        minute = *minutes;
        if (scanner.accept(u":")) {
            const auto seconds = scanner.number();
            if (!seconds) return {};
            second = *seconds;
            if (scanner.accept(u".")) millisecond = scanner.number().value_or(0) % 1000;
        }
    }
    // The longer word comes first; after "P" alone the "M" would remain and the text would not be
    // at its end.
    const bool afternoon = scanner.accept(u"PM") || scanner.accept(u"P");
    if (afternoon || scanner.accept(u"AM") || scanner.accept(u"A")) {
        if (*hour < 1 || *hour > 12) return {};
        // 12 AM becomes 0 and 12 PM becomes 12 % 12 + 12 = 12. Without either word the hour counts
        // as on a 24-hour clock.
        hour = *hour % 12 + (afternoon ? 12 : 0);
    }
    return QTime(*hour, minute, second, millisecond);
}

QDate wholeDate(QStringView text) {
    Scanner scanner(text);
    const QDate date = scanDate(scanner);
    return scanner.atEnd() ? date : QDate();
}

QTime wholeTime(QStringView text) {
    Scanner scanner(text);
    const QTime time = scanTime(scanner);
    return scanner.atEnd() ? time : QTime();
}

} // namespace

QString DateText(const QDate& date) {
    QString text;
    if (date.isValid()) {
        text.reserve(10);
        appendDate(text, date);
    }
    return text;
}

QString TimeText(const QTime& time) {
    QString text;
    if (time.isValid()) appendTime(text, time);
    return text;
}

QString DateTimeText(const QDateTime& dateTime) {
    QString text;
    if (dateTime.isValid()) {
        text.reserve(19);
        appendDate(text, dateTime.date());
        text += u' ';
        appendTime(text, dateTime.time());
    }
    return text;
}

QDate QORStrToDate(const QString& text, const QDate& otherwise) {
    const QStringView trimmed = QStringView(text).trimmed();
    QDate date = wholeDate(trimmed);
    // Then only what stands before the first blank: "03/04/2005 08:30 AM" is read as "03/04/2005".
    // The whole text goes first because a date may have blanks around its slashes.
    if (!date.isValid()) date = wholeDate(trimmed.left(trimmed.indexOf(u' ')));
    return date.isValid() ? date : otherwise;
}

QDate WithYearNear(const QDate& typed, const QDate& before, const QDate& today, bool mayBePast) {
    static constexpr int quarter = 92;
    // The typed day in the year of the date it replaces. On 1/5/2006, 12/27/2006 typed over
    // 12/20/2005 gives 12/27/2005: 7 days from the old date, and nearer to today than the typed
    // one. An invalid before has the year 0, which QDate doesn't accept, so this step is skipped.
    const QDate beside(before.year(), typed.month(), typed.day());
    if (beside.isValid() && std::abs(beside.daysTo(before)) <= quarter)
        return std::abs(beside.daysTo(today)) < std::abs(typed.daysTo(today)) ? beside : typed;
    const QDate next(typed.year() + 1, typed.month(), typed.day()), last(typed.year() - 1, typed.month(), typed.day()); // none of 2/29
    // On 12/28/2005, 1/4/2005 becomes 1/4/2006, 7 days ahead.
    if (next.isValid() && today.daysTo(next) <= quarter) return next;
    return mayBePast && last.isValid() && last.daysTo(today) <= quarter ? last : typed;
}

DateAndTime SplitDateTime(const QString& text) {
    Scanner scanner(text);
    const QDate date = scanDate(scanner);
    // Without a date in front, the text is read again from its start as a time alone, and this
    // fixed day stands in for the date.
    if (!date.isValid()) return {QDate(1899, 12, 30), wholeTime(text)};
    const QTime time = scanner.atEnd() ? QTime(0, 0) : scanTime(scanner);
    // The date is returned even if the rest is unreadable, so callers must look at the time to
    // know whether the text was good.
    return {date, scanner.atEnd() ? time : QTime()};
}

QDateTime QORStrToDateTime(const QString& text, const QDateTime& otherwise) {
    const auto [date, time] = SplitDateTime(text);
    return time.isValid() ? OnTheWall(date, time) : otherwise;
}

QDateTime OnTheWall(const QDate& date, const QTime& time) {
    const QDateTime local(date, time);
    // The same figures with the offset from UTC that held when the day began, so that date and
    // time read back as given.
    return local.isValid() ? local : QDateTime(date, time, Qt::OffsetFromUTC, date.startOfDay().offsetFromUtc());
}

static constexpr int minutesOfDay = 24 * 60;

// Seconds are dropped before any subtraction: from 08:00:59 to 08:01:00 is one minute.
static int minuteOfDay(const QDateTime& time) { return time.time().msecsSinceStartOfDay() / 60000; }

int MinutesBetween(const QDateTime& from, const QDateTime& to) {
    const qint64 minutes = from.date().daysTo(to.date()) * minutesOfDay + minuteOfDay(to) - minuteOfDay(from);
    constexpr int most = std::numeric_limits<int>::max(); // until 12/31/9999 there are more
    return int(std::clamp<qint64>(minutes, -most, most));
}

QDateTime MinutesLater(const QDateTime& time, int minutes) {
    const int all = minuteOfDay(time) + minutes;
    // Rounds down, where plain division would round towards zero. 20 minutes before 00:10, all is
    // -10: days is -9 / 1440 - 1 = -1, and -10 + 1440 = 1430 minutes are 23:50 of the day before.
    const int days = all >= 0 ? all / minutesOfDay : (all + 1) / minutesOfDay - 1;
    return OnTheWall(time.date().addDays(days), QTime(0, 0).addSecs((all - days * minutesOfDay) * 60));
}

bool InvalidDate(const QString& text, bool checkTime) {
    const auto [date, time] = checkTime ? SplitDateTime(text) : DateAndTime{wholeDate(QStringView(text).trimmed()), QTime(0, 0)};
    // A time alone fails here as well, since SplitDateTime() gives it a day in 1899.
    if (!date.isValid() || !time.isValid() || date < MIN_DATE) return true;
    // On the last day midnight alone is accepted.
    return date == MAX_DATE && time > QTime(0, 0);
}

bool ValidMonthYear(const QString& text) {
    const QString digits = QString(text).remove(u'/').trimmed();
    // "7/2005" has five digits without its slash and is refused; the month needs its leading zero.
    if (digits.size() != 6) return digits.isEmpty();
    return !InvalidDate(digits.left(2) + "/01/" + digits.right(4));
}

QString YearMonthtoMonthYear(const QString& text) {
    qsizetype at = text.indexOf(u'-');
    if (at < 0) at = text.indexOf(u'/');
    if (at < 0) return text;
    const QString month = QString::number(QORStrToInt(text.mid(at + 1)));
    // With fewer than four characters before the separator there is no full year, and the month is
    // returned alone.
    return at >= 4 ? month + u'/' + text.left(at) : month;
}

QString MakeMonthYear(const QString& text) {
    const QString trimmed = text.trimmed();
    // Two slashes are required because "7/05" would also pass as a date, the fifth of July.
    if (const QDate date = wholeDate(trimmed); date.isValid() && trimmed.count('/') == 2)
        return DateText(date).left(2) + DateText(date).right(4);
    qsizetype monthDigits = trimmed.indexOf('/');
    const QString digits = DigitsOnly(trimmed);
    // Without a slash, three digits have a month of one: "705" is 7 and 05, "1205" is 12 and 05.
    if (monthDigits < 0) monthDigits = digits.size() == 3 ? 1 : 2;
    const QString month = digits.left(monthDigits), year = digits.mid(monthDigits);
    // The lengths differ if there is anything but digits and slashes in the text.
    if (digits.size() != trimmed.size() - trimmed.count('/') || month.isEmpty() || month.size() > 2) return {};
    if (year.size() != 2 && year.size() != 4) return {};
    // A fixed border, unlike fullYear(): 49 becomes 2049 and 50 becomes 1950.
    const QString century = year.size() == 4 ? QString() : year[0] < '5' ? "20" : "19";
    return LeftPad('0', 2, month) + century + year;
}
