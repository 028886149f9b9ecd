#include "controls/dates/quick_dates.h"
#include "controls/dates/year_calendar.h"
#include "controls/fields/date_range.h"
#include "controls/fields/date_time.h"
#include "controls/session.h"

#include <QSignalSpy>
#include <QTest>
#include <gtest/gtest.h>

TEST(Dates, quick_ones_roll_over) {
    EXPECT_EQ(nextMonday(QDate(2026, 12, 27)), QDate(2027, 1, 4)); // from a Sunday
    EXPECT_EQ(nextMonday(QDate(2026, 12, 28)), QDate(2027, 1, 4)); // from a Monday
    EXPECT_EQ(nextMonday(QDate(2027, 1, 2)), QDate(2027, 1, 4));   // from a Saturday
}

TEST(Dates, times_are_read_as_people_type_them) {
    const struct {
        const char* typed;
        QTime time;
    } cases[] = {{"8:30 AM", {8, 30}}, {"830p", {20, 30}},      {"12a", {0, 0}}, {"12 pm", {12, 0}},
                 {"14:05", {14, 5}},   {"8.30 p.m.", {20, 30}}, {"8.5", {}},     {"8", {8, 0}},
                 {"0815", {8, 15}},    {"13 PM", {}},           {"8:61", {}},    {"soon", {}}};
    for (const auto& one : cases) EXPECT_EQ(timeFromTyped(one.typed), one.time) << one.typed;
}

TEST(Dates, presets_name_the_default_time) {
    FieldSession session;
    session.setTimePresets("8:00 AM, *8:30 AM,9:00 AM");
    EXPECT_EQ(session.timePresets, QStringList({"8:00 AM", "8:30 AM", "9:00 AM"}));
    EXPECT_EQ(session.defaultTime, "8:30 AM");
    session.setTimePresets("7:00 AM;8:00 AM");
    EXPECT_EQ(session.timePresets, QStringList({"7:00 AM", "8:00 AM"}));
}

TEST(DateRange, follows_its_mode_and_reports_once) {
    TDateRange range;
    QSignalSpy changes(&range, &TDateRange::changed);
    const struct {
        TDateRange::TDateRangeMode mode;
        QDate start, end;
    } cases[] = {
        {TDateRange::drMonth, {2023, 1, 31}, {2023, 2, 28}},
        {TDateRange::drMonth, {2024, 1, 31}, {2024, 2, 29}},
        {TDateRange::drMonth, {2023, 1, 15}, {2023, 2, 14}},
        {TDateRange::drWeek, {2026, 12, 27}, {2027, 1, 2}},
    };
    for (const auto& one : cases) {
        changes.clear();
        range.SetRange(one.start, {}, one.mode);
        range.SetRange(one.start, {}, one.mode);
        EXPECT_EQ(range.GetEndDate(), one.end);
        EXPECT_EQ(range.GetRangeMode(), one.mode);
        EXPECT_EQ(changes.size(), 1);
    }
    EXPECT_EQ(range.GetEndDateSQLText(), "'01/02/2027'");
}

TEST(YearCalendar, takes_days_weeks_months_and_quarters) {
    TYearCalendar year;
    year.resize(600, 520);
    year.SetRange(QDate(2026, 8, 1), QDate(2026, 8, 1)); // the third row shows July to September
    year.show();
    const auto place = [&](QDate day) { // where a click takes this day
        for (int y = 0; y < year.height(); y += 4)
            for (int x = 30; x < year.width() - 12; x += 4) {
                QTest::mouseClick(&year, Qt::LeftButton, {}, {x, y});
                if (year.StartDate() == day && year.EndDate() == day) return QPoint(x, y);
            }
        return QPoint();
    };
    const QPoint tenth = place({2026, 8, 10}), twentieth = place({2026, 8, 20});
    QTest::mouseClick(&year, Qt::LeftButton, {}, tenth);
    QTest::mouseClick(&year, Qt::LeftButton, Qt::ShiftModifier, twentieth);
    EXPECT_EQ(year.StartDate(), QDate(2026, 8, 10));
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 20));
    QTest::mouseDClick(&year, Qt::LeftButton, {}, tenth);
    EXPECT_EQ(year.StartDate(), QDate(2026, 8, 9));
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 15));
    QTest::mouseClick(&year, Qt::LeftButton, {}, {10, tenth.y()}); // beside the row: its quarter
    EXPECT_EQ(year.StartDate(), QDate(2026, 7, 1));
    EXPECT_EQ(year.EndDate(), QDate(2026, 9, 30));
}
