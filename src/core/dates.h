#pragma once

#include <QDateTime>
#include <QString>

// Dates are written and read as month/day/year with four digits, whatever the desktop says.

inline const QDate MIN_DATE{1900, 1, 1};
inline const QDate MAX_DATE{9999, 12, 31};

QString DateText(const QDate& date);             // 03/04/2005
QString TimeText(const QTime& time);             // 08:30 AM
QString DateTimeText(const QDateTime& dateTime); // 03/04/2005 08:30 AM

// No date gives an empty text; text that is no date gives the default. The texts of empty masks are no dates.
QDate QORStrToDate(const QString& text, const QDate& otherwise = {}); // also of a date with a time
QDateTime QORStrToDateTime(const QString& text, const QDateTime& otherwise = {});
// People work at 2 AM also in the night in which their clocks leave that hour out; a QDateTime of these two wouldn't be valid.
QDateTime OnTheWall(const QDate& date, const QTime& time);
// By the same clocks, whatever they leave out or show twice in between.
int MinutesBetween(const QDateTime& from, const QDateTime& to);
QDateTime MinutesLater(const QDateTime& time, int minutes);
// The two parts of a date-time text; no valid time means that it is none. Much faster than a QDateTime.
struct DateAndTime {
    QDate date;
    QTime time;
};
DateAndTime SplitDateTime(const QString& text);

// One that was typed without its year is of this year, unless it corrects one from the other side of New Year's Day:
// 12/27 instead of 12/20 in January. In December, 1/4 is next week, and in January, 12/30 may be last week.
QDate WithYearNear(const QDate& typed, const QDate& before, const QDate& today, bool mayBePast = false);

bool InvalidDate(const QString& text, bool checkTime = false); // no date from 1900 to 9999
bool ValidMonthYear(const QString& text);                      // 07/2005, 072005 or nothing
QString YearMonthtoMonthYear(const QString& text);             // 2003-07 becomes 7/2003
QString MakeMonthYear(const QString& text);                    // 7/05, 1205 or a date become MMYYYY
