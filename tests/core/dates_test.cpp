#include "core/dates.h"
#include "core/domains.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

TEST(Dates, AreReadAsMonthDayYear) {
    const std::pair<const char*, QDate> dates[] = {{"3/4/2005", {2005, 3, 4}},
                                                   {" 03/04/2005 10:30 AM", {2005, 3, 4}},
                                                   {"3 / 4 / 2005", {2005, 3, 4}},
                                                   {"12/31/99", {1999, 12, 31}},
                                                   {"2/30/2004", {}},
                                                   {"13/1/2004", {}},
                                                   {"  /  /    ", {}},
                                                   {"  /  /       :      ", {}},
                                                   {"1/1/10000", {}},
                                                   {"3/4/205", {205, 3, 4}}, // refused, rather than taken for another year
                                                   {"3/4/", {}},
                                                   {"", {}}};
    for (const auto& [text, date] : dates) EXPECT_EQ(QORStrToDate(text), date) << text;
    EXPECT_EQ(QORStrToDate("x", QDate(2000, 1, 1)), QDate(2000, 1, 1));
    for (const int years : {-50, 49}) { // two digits mean one of these hundred
        const QDate date(QDate::currentDate().year() + years, 1, 2);
        EXPECT_EQ(QORStrToDate("1/2/" + DateText(date).right(2)), date);
    }

    const std::pair<const char*, const char*> times[] = {{"3/4/2005 12:05 am", "03/04/2005 12:05 AM"},
                                                         {"3/4/2005 23:59:59", "03/04/2005 11:59 PM"},
                                                         {"3/4/2000", "03/04/2000 12:00 AM"},
                                                         {"12:30 PM", "12/30/1899 12:30 PM"},
                                                         {"3/4/2005 8p", "03/04/2005 08:00 PM"},
                                                         {"3/4/2005 8:15:30.25 A", "03/04/2005 08:15 AM"},
                                                         {"3/4/2005 13:00 PM", ""},
                                                         {"3/4/2005 24:00", ""},
                                                         {"3/4/2005 noon", ""}};
    for (const auto& [text, shown] : times) EXPECT_EQ(DateTimeText(QORStrToDateTime(text)), shown) << text;
    EXPECT_EQ(QORStrToDateTime("3/4/2005 23:59:58").time(), QTime(23, 59, 58));
    EXPECT_FALSE(QORStrToDateTime("  :     ").isValid());
}

TEST(Dates, HaveAllHoursAlsoWhenTheClocksChange) {
    const QByteArray zone = qgetenv("TZ");
    qputenv("TZ", "America/Chicago");
    for (const char* time : {"03/14/2027 02:00 AM", "03/14/2027 02:59 AM", "03/14/2027 03:00 AM", "11/07/2027 01:30 AM"})
        EXPECT_EQ(DateTimeText(QORStrToDateTime(time)), time);
    EXPECT_LT(QORStrToDateTime("03/14/2027 01:59 AM"), QORStrToDateTime("03/14/2027 02:30 AM"));
    EXPECT_EQ(QORStrToDateTime("03/14/2027 05:00 AM"), QDateTime(QDate(2027, 3, 14), QTime(5, 0)));
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
}

TEST(Dates, MinutesAreAddedAsTheyAreCounted) {
    for (const QTime& from : {QTime(0, 0), QTime(9, 30), QTime(23, 59)})
        for (int minutes = -3000; minutes <= 3000; ++minutes) {
            const QDateTime time(QDate(2027, 1, 2), from);
            ASSERT_EQ(MinutesBetween(time, MinutesLater(time, minutes)), minutes) << from.toString().toStdString();
        }
}

TEST(Dates, WithoutAYearStayBesideWhatStoodThereAtNewYear) {
    const QDate january(2027, 1, 4), december(2026, 12, 28), old(2024, 9, 25);
    const struct {
        QDate typed, before, today, result;
        bool mayBePast = false;
    } cases[] = {
        {{2027, 12, 27}, {2026, 12, 20}, january, {2026, 12, 27}},
        {{2026, 1, 11}, {2027, 1, 4}, december, {2027, 1, 11}},
        {{2027, 8, 25}, {2026, 8, 24}, january, {2026, 8, 25}},
        {{2027, 1, 15}, {2026, 12, 20}, january, {2027, 1, 15}},
        {{2027, 7, 4}, {2026, 12, 31}, january, {2027, 7, 4}},
        {{2027, 10, 1}, old, january, {2027, 10, 1}}, // long past: it is brought up to date
        {{2027, 12, 27}, {}, january, {2027, 12, 27}},
        {{2027, 12, 27}, {}, january, {2026, 12, 27}, true},
        {{2027, 12, 27}, {2027, 1, 3}, january, {2026, 12, 27}, true},
        {{2026, 1, 4}, {}, december, {2027, 1, 4}},
        {{2026, 1, 15}, {2026, 2, 1}, december, {2026, 1, 15}},
        {{2028, 2, 29}, {}, january, {2028, 2, 29}, true},   // never the 28th
        {{2027, 8, 1}, {2026, 5, 1}, january, {2026, 8, 1}}, // up to 92 days away
        {{2027, 8, 2}, {2026, 5, 1}, january, {2027, 8, 2}},
        {{2026, 3, 30}, {}, december, {2027, 3, 30}},
        {{2026, 3, 31}, {}, december, {2026, 3, 31}},
        {{2027, 10, 4}, {}, january, {2026, 10, 4}, true},
        {{2027, 10, 3}, {}, january, {2027, 10, 3}, true},
    };
    for (const auto& one : cases)
        EXPECT_EQ(WithYearNear(one.typed, one.before, one.today, one.mayBePast), one.result) << one.typed.toString().toStdString();
}

TEST(Dates, AreValidFrom1900To9999) {
    for (const char* text : {"", "  /  /    ", "12/31/1899", "2/30/2004", "1/1/2005 10:00"}) EXPECT_TRUE(InvalidDate(text)) << text;
    for (const char* text : {"1/1/1900", "12/31/9999"}) EXPECT_FALSE(InvalidDate(text)) << text;
    for (const char* text : {"1/1/2005 10:00", "12/31/9999 00:00"}) EXPECT_FALSE(InvalidDate(text, true)) << text;
    EXPECT_TRUE(InvalidDate("12/31/9999 00:01", true));

    for (const char* text : {"07/2005", "072005", "", " / "}) EXPECT_TRUE(ValidMonthYear(text)) << text;
    for (const char* text : {"7/2005", "13/2005"}) EXPECT_FALSE(ValidMonthYear(text)) << text;
    EXPECT_EQ(YearMonthtoMonthYear("2003-07"), "7/2003");
    EXPECT_EQ(YearMonthtoMonthYear("07/2003"), "2003");
    EXPECT_EQ(YearMonthtoMonthYear("2003"), "2003");
    const std::pair<const char*, const char*> months[] = {
        {"7/05", "072005"},   {"12/99", "121999"},   {"1205", "122005"},       {"705", "072005"}, {"7/2005", "072005"},
        {"122005", "122005"}, {"07/2005", "072005"}, {"12/31/2005", "122005"}, {"", ""},          {"1/2/3", "012003"},
        {"soon", ""}};
    for (const auto& [text, month] : months) EXPECT_EQ(MakeMonthYear(text), month) << text;
}

TEST(Domains, ShowStoredTexts) {
    const std::tuple<const char*, const char*, const char*> cells[] = {
        {"PHONE", "abcdefghij", "(abc) def-ghij"},
        {"PHONE", "", ""},
        {"PHONEEXT", "5551234567890", "(555) 123-4567 x890"},
        {"PHONEEXT5", "5551234567", "(555) 123-4567"},
        {"SSN", "123456789", "123-45-6789"},
        {"SSN", "", "--"},
        {"MONEY", "", "$0.00"},
        {"money", "1234567.885", "$1,234,567.89"},
        {"MONEY", "-12.5000", "($12.50)"},
        {"MONEY", "n/a", "n/a"},
        {"FLOAT2", "1234.5", "1,234.50"},
        {"FLOAT2", "", ""},
        {"YESNO", "0", "No"},
        {"YESNO", "-1", "Yes"},
        {"NOBLANK", "", "No"},
        {"NOBLANK", "1", ""},
        {"YESBLANK", "1", "Yes"},
        {"TBYESBLANK", "1", "1"},
        {"NUMBER", "", "0"},
        {"NUMBER", "12.00", "12"},
        {"HIDE235900", "1/5/2005 11:59 PM", "01/05/2005"},
        {"HIDE235900", "1/5/2005 11:58 PM", "1/5/2005 11:58 PM"},
        {"HIDE235900", "1/5/2005 11:59 AM", "1/5/2005 11:59 AM"},
        {"TIME", "1/5/2005 15:04:05", "03:04 PM"},
        {"TIME", "soon", ""},
        {"MONTH", "200507", "07/2005"},
        {"MONTH", "2005", "2005"},
        {"NOSORT", "x", "x"},
        {"", "x", "x"},
    };
    for (const auto& [domain, text, shown] : cells) EXPECT_EQ(DomainFormat(DomainNamed(domain), text), shown) << domain << " of " << text;
    EXPECT_EQ(DomainNamed("MONY"), Domain::None);
}
