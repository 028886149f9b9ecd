/*
 * Checks which days a recurrence yields within a range, and on which day it ends after a number of
 * times. The rows of the tables go through Days, whose range includes both its ends. For monthly
 * rows LastDay and Days have to agree: the range up to the last day holds as many days as were
 * asked for.
 */
#include "terms/recurrence.h"

#include <QStringList>
#include <gtest/gtest.h>

TEST(Recurrence, ChoosesItsDays) {
    using enum Recurrence::Pattern;
    constexpr std::array<bool, 7> mondayAndFriday{false, true, false, false, false, true, false};
    const struct {
        const char* name;
        Recurrence recurrence;
        int days;
        const char* expected;
        QDate first = {2026, 3, 4};
    } cases[] = {
        {"once, whatever the range", {Once}, 30, "4"},
        {"every third day", {EveryDays, 3}, 8, "4 7 10"},
        {"on weekdays", {Weekdays}, 6, "4 5 6 9 10"},
        {"every second week, counted from the one it begins in", {Weekly, 2, mondayAndFriday}, 20, "6 16 20"},
        {"every second Sunday, which begins its week", {Weekly, 2, {true}}, 20, "15"},
        {"and from a Sunday on", {Weekly, 2, {true}}, 20, "1 15", {2026, 3, 1}},
        {"on the first of every second month, this one too", {Monthly, 2, {}, 1}, 70, "1 1", {2026, 3, 1}},
        {"but not on the next one", {Monthly, 2, {}, 1}, 100, "1"},
        {"on the 15th of every third month", {Monthly, 3, {}, 15}, 200, "15 15 15"},
        {"on the last day of a month without that day", {Monthly, 1, {}, 31}, 100, "31 30 31"},
    };
    // Weeks count from the Sunday on or before the first day. 4 March 2026 is a Wednesday, so its
    // week began on the 1st and the next one due begins on the 15th, which gives 6, 16 and 20.
    for (const auto& [name, recurrence, days, expected, first] : cases) {
        QStringList found;
        for (const QDate& day : recurrence.Days(first, first.addDays(days))) found.append(QString::number(day.day()));
        EXPECT_EQ(found.join(u' '), expected) << name;
    }
    // The range holds 1097 days, but the list stops at 366.
    EXPECT_EQ(Recurrence{EveryDays}.Days({2026, 3, 4}, {2029, 3, 4}).size(), 366);
}

TEST(Recurrence, EndsAfterSoManyTimes) {
    using enum Recurrence::Pattern;
    const struct {
        QDate first;
        int dayOfMonth, every, times;
        QDate last;
    } cases[] = {
        {{2027, 2, 1}, 1, 1, 2, {2027, 3, 31}},   {{2027, 1, 15}, 15, 1, 12, {2028, 1, 14}},
        {{2027, 12, 20}, 5, 1, 1, {2028, 2, 4}},  {{2027, 12, 29}, 29, 2, 2, {2028, 4, 28}},
        {{2027, 1, 31}, 31, 1, 2, {2027, 3, 30}}, {{2027, 1, 15}, 15, 1, 13, {2028, 2, 21}}, // as many as there can be
    };
    // The end is the day before the time that would follow: 31 January and 28 February are two, 31
    // March would be the third, so it ends on 30 March.
    for (const auto& [first, dayOfMonth, every, times, last] : cases) {
        const Recurrence monthly{Monthly, every, {}, dayOfMonth};
        EXPECT_EQ(monthly.LastDay(first, times), last) << first.toString(Qt::ISODate).toStdString();
        EXPECT_EQ(monthly.Days(first, last).size(), times) << first.toString(Qt::ISODate).toStdString();
    }
    // Three times every third day are the 1st, 4th and 7th, and the 10th is excluded. For weekdays
    // and weeks a time is a whole round: 3 x 7 and 3 x 14 days.
    for (const auto& [recurrence, last] : {std::pair{Recurrence{EveryDays, 3}, 9}, {{Weekdays}, 21}, {{Weekly, 2}, 42}})
        EXPECT_EQ(recurrence.LastDay({2027, 3, 1}, 3), QDate(2027, 3, 1).addDays(last - 1)) << last;
}
