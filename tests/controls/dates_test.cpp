/*
 * Drives the date controls as a person would, with keys, clicks, menus and dialogs, and compares
 * the days they then report. Two plain functions are checked from tables, while the single-day
 * fields, the range with two ends and the year calendar are real widgets that get real events. A
 * widget that is to receive typing is shown and activated first, because keys go to whatever holds
 * the focus. What happens inside a dialog is given to InNextDialog as a callback before the key or
 * click that opens it, and the field is read after that. Fixed dates lie around the ends of months
 * and years; expectations about today are computed from the current date.
 */
#include "controls/dates/quick_dates.h"
#include "controls/dates/year_calendar.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
#include "controls/fields/date_time.h"
#include "controls/fields/phone_edit.h"
#include "controls/painted.h"
#include "controls/session.h"
#include "core/house_locale.h"
#include "support/row_menu.h"

#include <QPushButton>
#include <QSignalSpy>
#include <QToolButton>
#include <QWheelEvent>

// The result is the Monday of the following week, with weeks running from Sunday to Saturday. So
// Sunday 2026-12-27 skips the Monday right after it and gives 2027-01-04, eight days on, while
// Saturday 2027-01-02 needs just two days to reach the same one. A Monday never yields itself.
TEST(Dates, quick_ones_roll_over) {
    EXPECT_EQ(nextMonday(QDate(2026, 12, 27)), QDate(2027, 1, 4)); // from a Sunday
    EXPECT_EQ(nextMonday(QDate(2026, 12, 28)), QDate(2027, 1, 4)); // from a Monday
    EXPECT_EQ(nextMonday(QDate(2027, 1, 2)), QDate(2027, 1, 4));   // from a Saturday
}

TEST(Dates, are_chosen_from_a_menu) {
    const QDate today = QDate::currentDate();
    TQORxDate date;
    date.show();
    // The commands run one after the other on the same field, so each starts from the day that the
    // previous one left there. "Next Monday" therefore has to count from today and not from
    // tomorrow, which the field holds at that moment. Clear leaves a null QDate.
    for (const auto& [command, chosen] : {std::pair{"Today", today},
                                          {"Tomorrow", today.addDays(1)},
                                          {"Next Monday", nextMonday(today)},
                                          {"Yesterday", today.addDays(-1)},
                                          {"Clear", QDate()}}) {
        Choose(*date.edit(), command);
        EXPECT_EQ(date.GetDate(), chosen) << command;
    }
}

// An empty QTime in the table means that the text is refused. Without a colon the last two digits
// are the minutes, so "830p" is 8:30 plus twelve hours, 20:30. Twelve is the odd one: "12a" is
// midnight and "12 pm" is noon. "8.30 p.m." passes but "8.5" doesn't, as it could as well be half
// past eight.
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
    // The star marks the default and is not part of the time; blanks around an entry go as well. A
    // second call replaces the list instead of adding to it, and a semicolon separates as well as
    // a comma does.
    session.setTimePresets("8:00 AM, *8:30 AM,9:00 AM");
    EXPECT_EQ(session.timePresets, QStringList({"8:00 AM", "8:30 AM", "9:00 AM"}));
    EXPECT_EQ(session.defaultTime, "8:30 AM");
    session.setTimePresets("7:00 AM;8:00 AM");
    EXPECT_EQ(session.timePresets, QStringList({"7:00 AM", "8:00 AM"}));
}

TEST(DateRange, follows_its_mode_and_reports_once) {
    TDateRange range;
    QSignalSpy changes(&range, &TDateRange::changed);
    // A month ends on the day before the same day of the next month: January 15 gives February 14.
    // Where the next month has no such day, its last day is the end, so January 31 gives February
    // 28, or 29 in 2024, and nothing more is taken off. A week is its first day plus six, which
    // leads from December 27 to January 2.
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
        // The same range is set twice on purpose. The second call changes nothing, so it must stay
        // silent, and the count below is one and not two.
        range.SetRange(one.start, {}, one.mode);
        range.SetRange(one.start, {}, one.mode);
        EXPECT_EQ(range.GetEndDate(), one.end);
        EXPECT_EQ(range.GetRangeMode(), one.mode);
        // The last date field among the children is the end of the range. While a mode computes
        // that end, it must not be typed.
        EXPECT_FALSE(range.findChildren<TQORxDate*>().last()->takesTyping()) << "it follows";
        EXPECT_EQ(changes.size(), 1);
    }
    // The range still holds the last case of the table here, the week that ends in the new year.
    EXPECT_EQ(range.GetEndDateSQLText(), "'01/02/2027'");
}

TEST(DateRange, may_have_no_end) {
    TDateRange range;
    // The order false, true matters, since AllowOpen is called on the one range and nothing here
    // takes it back. A missing end becomes the start day as long as the range is closed, and NULL
    // once it may be open. An end before the start is raised to the start in both states: November
    // 30 becomes December 1.
    for (const bool isOpen : {false, true}) {
        if (isOpen) range.AllowOpen();
        range.SetRange({2026, 12, 1}, {});
        EXPECT_EQ(range.GetEndDateSQLText(), isOpen ? "NULL" : "'12/01/2026'");
        range.SetRange({2026, 12, 1}, {2026, 11, 30});
        EXPECT_EQ(range.GetEndDateSQLText(), "'12/01/2026'");
    }
}

// What is agreed in January until 11/30 doesn't end last year.
TEST(DateRange, that_is_open_ends_this_year) {
    // Forty days back, or one more where that would be the 29th of a month. Early in a year this
    // day lies in the previous one: on January 10 it is December 1. Typed as month and day alone,
    // it has to be read as December 1 of the current year, although last December would also lie
    // after the start sixty days back.
    const QDate today = QDate::currentDate(), before = today.addDays(today.addDays(-40).day() == 29 ? -41 : -40);
    TDateRange range;
    range.AllowOpen();
    range.SetRange(today.addDays(-60), {});
    range.show();
    range.activateWindow();
    QApplication::processEvents();
    TQORxDate& end = *range.findChildren<TQORxDate*>().last();
    end.FocusEdit();
    QTest::keyClicks(end.edit(), before.toString("M/d"));
    // Ends the entry as a loss of focus would, so that the typed text is turned into a date before
    // the range is asked for it.
    end.leave();
    EXPECT_EQ(range.GetEndDate(), QDate(today.year(), before.month(), before.day()));
}

TEST(YearCalendar, takes_days_weeks_months_and_quarters) {
    TYearCalendar year;
    year.resize(600, 520);
    // Two days are marked at first, so a click that hits nothing can't be taken for a click on a
    // single day in the search below.
    year.SetRange(QDate(2026, 8, 1), QDate(2026, 8, 2)); // the third row shows July to September
    year.show();
    QHash<QDate, QPoint> places; // where a click takes that day
    // Finds the days without knowing the layout: it clicks on a grid of four pixels and keeps the
    // first point that marks exactly one day. Clicks on a month's name mark more than one day and
    // are passed over, and x begins at 30 to stay clear of the strip that marks quarters. 2026 has
    // 365 days, and each must be found.
    for (int y = 0; y < year.height(); y += 4)
        for (int x = 30; x < year.width() - 12; x += 4) {
            QTest::mouseClick(&year, Qt::LeftButton, {}, {x, y});
            const QDate day = year.StartDate();
            if (year.EndDate() == day && !places.contains(day)) places[day] = {x, y};
        }
    EXPECT_EQ(places.size(), 365);
    const QPoint tenth = places[{2026, 8, 10}], twentieth = places[{2026, 8, 20}];
    QTest::mouseClick(&year, Qt::LeftButton, {}, tenth);
    EXPECT_EQ(year.grab().toImage().pixelColor(tenth), house::blue) << "it is marked where one clicks";
    QTest::mouseClick(&year, Qt::LeftButton, Qt::ShiftModifier, twentieth);
    EXPECT_EQ(year.StartDate(), QDate(2026, 8, 10));
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 20));
    // The same span from the other side: the 20th is the fixed day and the right button names an
    // earlier one. The two ends must come back in order, 10 to 20.
    QTest::mouseClick(&year, Qt::LeftButton, {}, twentieth);
    QTest::mouseClick(&year, Qt::RightButton, {}, tenth);
    EXPECT_EQ(year.StartDate(), QDate(2026, 8, 10));
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 20));
    // With 20 to 25 marked, both ways name the 10th. The right button measures from the first
    // marked day, which gives 10 to 20; Shift with the left button keeps what is marked and
    // stretches it, which gives 10 to 25.
    for (const auto& [button, with, end] : {std::tuple{Qt::RightButton, Qt::NoModifier, 20}, {Qt::LeftButton, Qt::ShiftModifier, 25}}) {
        year.SetRange({2026, 8, 20}, {2026, 8, 25});
        QTest::mouseClick(&year, button, with, tenth);
        EXPECT_EQ(year.StartDate(), QDate(2026, 8, 10));
        EXPECT_EQ(year.EndDate(), QDate(2026, 8, end)) << "from its first day, or with all of it";
    }
    // A double click takes the week around the day. The 9th is a Sunday and the 15th a Saturday,
    // so both edges and a day between them must give the same seven days.
    for (const int day : {9, 10, 15}) {
        QTest::mouseDClick(&year, Qt::LeftButton, {}, places[{2026, 8, day}]);
        EXPECT_EQ(year.StartDate(), QDate(2026, 8, 9));
        EXPECT_EQ(year.EndDate(), QDate(2026, 8, 15));
    }
    // These two keys leave the calendar with its start as the end that moves. The double click has
    // to forget that: Shift and Right must then push the end from the 15th to the 16th and not
    // shorten the week at its start.
    QTest::keyClick(&year, Qt::Key_Left);
    QTest::keyClick(&year, Qt::Key_Left, Qt::ShiftModifier);
    QTest::mouseDClick(&year, Qt::LeftButton, {}, tenth);
    QTest::keyClick(&year, Qt::Key_Right, Qt::ShiftModifier);
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 16)) << "the week goes on at its end";
    QTest::mouseClick(&year, Qt::LeftButton, {}, {10, tenth.y()}); // beside the row: its quarter
    EXPECT_EQ(year.StartDate(), QDate(2026, 7, 1));
    EXPECT_EQ(year.EndDate(), QDate(2026, 9, 30));
    // Goes back to a single day that isn't a first, or the loop would stop at once. The column of
    // the 10th holds the 3rd but not the 1st, so the first range that starts on a 1st comes from
    // the name of the month.
    QTest::mouseClick(&year, Qt::LeftButton, {}, tenth);
    for (int y = tenth.y(); y > 0 && year.StartDate().day() != 1; y -= 4) // its name stands above it
        QTest::mouseClick(&year, Qt::LeftButton, {}, {tenth.x(), y});
    EXPECT_EQ(year.StartDate(), QDate(2026, 8, 1));
    EXPECT_EQ(year.EndDate(), QDate(2026, 8, 31));

    const QString before = Painted(year).text();
    // One notch on and one notch back. The painted text must differ after the first and be the
    // same as before after the second.
    for (const int turn : {-120, 120}) {
        QWheelEvent wheel(tenth, tenth, {}, {0, turn}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&year, &wheel);
        EXPECT_EQ(Painted(year).text() == before, turn > 0);
    }
}

// The keyboard marks days as the mouse does: with Shift one end stays where it is.
TEST(YearCalendar, marks_days_with_the_arrows) {
    TYearCalendar year;
    year.resize(600, 520);
    year.SetRange(QDate(2026, 8, 31), QDate(2026, 8, 31));
    // Each step starts from the result of the one before. Up without Shift counts from the start
    // of the marked days: from September 1 to 7 it goes to August 25, not to August 31. From there
    // Shift and Left move the start while August 25 stays, and Shift and Right bring that start
    // back from 23 to 24 instead of moving the end.
    const struct {
        Qt::Key key;
        Qt::KeyboardModifiers with;
        QDate start, end;
    } steps[] = {{Qt::Key_Right, {}, {2026, 9, 1}, {2026, 9, 1}},
                 {Qt::Key_Down, Qt::ShiftModifier, {2026, 9, 1}, {2026, 9, 8}},
                 {Qt::Key_Left, Qt::ShiftModifier, {2026, 9, 1}, {2026, 9, 7}},
                 {Qt::Key_Up, {}, {2026, 8, 25}, {2026, 8, 25}},
                 {Qt::Key_Left, Qt::ShiftModifier, {2026, 8, 24}, {2026, 8, 25}},
                 {Qt::Key_Left, Qt::ShiftModifier, {2026, 8, 23}, {2026, 8, 25}},
                 {Qt::Key_Right, Qt::ShiftModifier, {2026, 8, 24}, {2026, 8, 25}}};
    for (const auto& step : steps) {
        QTest::keyClick(&year, step.key, step.with);
        EXPECT_EQ(year.StartDate(), step.start);
        EXPECT_EQ(year.EndDate(), step.end);
    }
    // Sixty weeks are 420 days, more than the year in view can hold, so the calendar has to turn
    // its pages to keep the marked day visible.
    for (int week = 0; week < 60; ++week) QTest::keyClick(&year, Qt::Key_Down);
    EXPECT_TRUE(Painted(year).text().contains(houseLocale.toString(year.StartDate(), "MMMM yyyy"))) << "it goes along";
    TYearCalendar fresh;
    fresh.resize(600, 520);
    EXPECT_TRUE(Painted(fresh).text().contains(houseLocale.toString(QDate::currentDate(), "MMMM yyyy")));
    // Makes the start the moving end just before SetRange. A new range must drop that, so that
    // Shift and Right lead from the 5th to the 6th and leave the start alone.
    QTest::keyClick(&year, Qt::Key_Left, Qt::ShiftModifier);
    year.SetRange(QDate(2026, 9, 1), QDate(2026, 9, 5)); // anew: its end moves
    QTest::keyClick(&year, Qt::Key_Right, Qt::ShiftModifier);
    EXPECT_EQ(year.StartDate(), QDate(2026, 9, 1));
    EXPECT_EQ(year.EndDate(), QDate(2026, 9, 6));
}

// F2 in any field of a day; Esc leaves it as it was.
TEST(Dates, are_picked_on_a_calendar) {
    QWidget window;
    TQORxDate date(&window);
    TQORDateTime moment(&window);
    TQORMaskEdit digits(&window);
    digits.SetMaskType(TQORMaskEdit::MonthDayYear);
    window.show();
    window.activateWindow();
    // One week down from December 28, 2026 is January 4, 2027. The field with a time must keep its
    // 2:30 PM, and the masked one reads back as digits without separators.
    const struct {
        TQORPanel& field;
        const char *loaded, *picked;
    } cases[] = {
        {date, "12/28/2026", "01/04/2027"}, {moment, "12/28/2026 2:30 PM", "01/04/2027 02:30 PM"}, {digits, "12282026", "01042027"}};
    for (const auto& [field, loaded, picked] : cases) {
        field.Load(loaded);
        const QString before = field.GetEditText();
        // Esc comes first, while the field still shows what was loaded; F9 then takes the day. The
        // callback has to be in place before F2 is pressed, as the dialog is answered from within
        // that key press.
        for (const auto& [key, shown] : {std::pair{Qt::Key_Escape, before}, {Qt::Key_F9, QString(picked)}}) {
            const InNextDialog pick([key](QDialog& calendar) {
                for (const Qt::Key pressed : {Qt::Key_1, Qt::Key_Down}) QTest::keyClick(calendar.focusWidget(), pressed); // no year 1
                QTest::keyClick(&calendar, key);
            });
            QTest::keyClick(field.findChild<QLineEdit*>(), Qt::Key_F2);
            EXPECT_EQ(field.GetEditText(), shown);
            if (shown == before) continue;
            QTest::keyClick(window.focusWidget(), '5');
            EXPECT_FALSE(field.GetEditText().contains("27")) << "typing replaces it";
        }
    }
    date.Load("12/28/2026");
    {
        const InNextDialog leave([](QDialog& calendar) { calendar.findChildren<QPushButton*>().last()->click(); });
        QTest::keyClick(date.edit(), Qt::Key_F2);
    }
    EXPECT_EQ(date.GetDate(), QDate(2026, 12, 28));
    for (const char* loaded : {"12/28/2026", ""}) { // it begins at today, or is led there
        date.Load(loaded);
        const InNextDialog pick([loaded](QDialog& calendar) {
            // The first button leads to today from the loaded day. With an empty field it isn't
            // pressed, because the calendar must begin at today by itself.
            if (*loaded) QTest::mouseClick(calendar.findChildren<QPushButton*>().first(), Qt::LeftButton);
            QTest::keyClick(calendar.focusWidget(), Qt::Key_Return);
        });
        QTest::keyClick(date.edit(), Qt::Key_F2);
        EXPECT_EQ(date.GetDate(), QDate::currentDate());
    }
}

// Whatever day it is today, the menu means the week, month or year around it.
TEST(DateRange, offers_the_usual_ranges) {
    const QDate today = QDate::currentDate();
    TDateRange range;
    range.show();
    const auto last = [&] { return range.GetEndDate(); };
    const auto first = [&] { return range.GetStartDate(); };
    // A range far from today, so that the first command can't pass by leaving things as they were.
    range.SetRange({2020, 5, 5}, {2020, 5, 6});
    const int year = today.year();
    // dayOfWeek() counts Monday as 1 and Sunday as 7. The remainder makes Sunday 0, so on a Sunday
    // nothing is taken off and on a Saturday six days are.
    const QDate sunday = today.addDays(-(today.dayOfWeek() % 7));
    const struct {
        const char* command;
        QDate first, last;
    } cases[] = {
        {"Today", today, today},
        {"This Week", sunday, sunday.addDays(6)},
        {"This Month", {year, today.month(), 1}, {year, today.month(), today.daysInMonth()}},
        {"This Year", {year, 1, 1}, {year, 12, 31}},
        {"Year to Date", {year, 1, 1}, today},
        {"Select Week>Last Week", sunday.addDays(-7), sunday.addDays(-1)},
        {"Select Week>This Week", sunday, sunday.addDays(6)},
        {"Select Week>Next Week", sunday.addDays(7), sunday.addDays(13)},
        {"Select Month>January", {year, 1, 1}, {year, 1, 31}},
        {"Select Month>November", {year, 11, 1}, {year, 11, 30}},
    };
    for (const auto& one : cases) {
        const QString command = one.command;
        // A command with ">" names an entry and one in its submenu. Without ">" both sections are
        // the whole text, and the found action itself is the only candidate.
        InMenuOf(range, qPrintable(command.section('>', 0, 0)), [&](QMenu& menu, QAction* found) {
            for (QAction* action : found->menu() ? found->menu()->actions() : QList{found})
                if (action->text() == command.section('>', -1)) action->trigger();
            menu.close();
        });
        EXPECT_EQ(first(), one.first) << one.command;
        EXPECT_EQ(last(), one.last) << one.command;
    }
}

// The arrows go on by what is shown: a week, a month, or one more day at that end.
TEST(DateRange, is_stepped_and_picked_from_the_year) {
    TDateRange range;
    range.show();
    const auto press = [&](const char* arrow, Qt::KeyboardModifiers with = {}) {
        for (auto* button : range.findChildren<QToolButton*>())
            if (button->toolTip() == QLatin1String(arrow)) QTest::mouseClick(button, Qt::LeftButton, with);
    };
    QStringList told; // to whoever shows what lies in it
    QObject::connect(&range, &TDateRange::changed,
                     [&] { told += range.GetStartDate().toString("yyMMdd-") + range.GetEndDate().toString("yyMMdd"); });
    const auto shown = [&] { return told.last(); };
    // December 30 lies in the week from December 27 to January 2, so Later shows January 3 to 9. A
    // week or a month moves as a whole.
    range.SetWeek({2026, 12, 30});
    press("Later");
    EXPECT_EQ(shown(), "270103-270109");
    range.SetMonth(2027, 1);
    press("Earlier");
    EXPECT_EQ(shown(), "261201-261231");
    // A range of days grows instead of moving: Later adds a day at the end, Earlier one at the
    // start. With Control the same arrow takes that day off again, so 30 to 1 becomes 30 to 31 by
    // Later and 31 to 31 by Earlier.
    range.SetRange({2026, 12, 31}, {2026, 12, 31});
    press("Later");
    EXPECT_EQ(shown(), "261231-270101");
    EXPECT_EQ(range.findChildren<QToolButton*>().at(1)->text(), "Dec 31, 2026 - Jan 1, 2027");
    press("Earlier");
    EXPECT_EQ(shown(), "261230-270101");
    press("Later", Qt::ControlModifier);
    press("Earlier", Qt::ControlModifier);
    EXPECT_EQ(shown(), "261231-261231");
    press("Earlier");
    EXPECT_EQ(shown(), "261230-261231");
    press("Later", Qt::ControlModifier);
    EXPECT_EQ(shown(), "261230-261230");
    range.SetRange({2026, 12, 31}, {2026, 12, 31});

    // Cancel runs first, and the range must still be the single day afterwards. OK then takes what
    // was typed into the two fields.
    for (const char* end : {"&Cancel", "&OK"}) {
        const InNextDialog pick([end](QDialog& year) {
            for (const auto& [field, keys] : {std::pair{"startdate", "12252026"}, {"enddate", "11052027"}}) {
                year.findChild<TQORxDate*>(field)->FocusEdit();
                QTest::keyClicks(QApplication::focusWidget(), keys);
            }
            for (auto* button : year.findChildren<QPushButton*>())
                if (button->text() == QLatin1String(end)) {
                    // Moving the focus to the button makes the end field finish its entry, so the
                    // picture is already right before the button is clicked.
                    button->setFocus();
                    EXPECT_TRUE(Painted(year).text().contains("12/25/2026 to 11/5/2027"));
                    EXPECT_TRUE(Painted(year).text().contains("November 2027")) << "what was typed last is seen";
                    button->click();
                }
        });
        range.findChildren<QToolButton*>().at(1)->click();
        EXPECT_EQ(shown(), QLatin1String(end) == u"&OK" ? "261225-271105" : "261231-261231");
    }

    const QDate today = QDate::currentDate();
    range.SetRange(today.addYears(-5), today.addYears(-5));
    {
        const InNextDialog look([today](QDialog& year) {
            QTest::keyClick(year.findChild<TYearCalendar*>(), Qt::Key_Right);
            EXPECT_EQ(year.findChild<TQORxDate*>("startdate")->GetDate(), today.addYears(-5).addDays(1));
            year.findChild<QPushButton*>()->click();
            EXPECT_TRUE(Painted(year).text().contains(houseLocale.toString(today, "MMMM yyyy")));
            year.reject();
        });
        range.findChildren<QToolButton*>().at(1)->click();
    }
    // With Shift it becomes the end that is nearer to it.
    for (const int days : {-40, 40}) {
        // The range lies wholly on one side of today: 40 to 20 days back, or 20 to 40 days ahead.
        // The nearer end, 20 days away, becomes today and the farther one stays, so the result
        // spans forty days in both cases.
        range.SetRange(today.addDays(std::min(days, days / 2)), today.addDays(std::max(days, days / 2)));
        const InNextDialog pick([days, today](QDialog& year) {
            for (const char* command : {"&Today", "&OK"}) {
                for (auto* button : year.findChildren<QPushButton*>())
                    if (button->text() == QLatin1String(command)) QTest::mouseClick(button, Qt::LeftButton, Qt::ShiftModifier);
                EXPECT_EQ(year.findChild<TQORxDate*>(days < 0 ? "enddate" : "startdate")->GetDate(), today);
            }
        });
        range.findChildren<QToolButton*>().at(1)->click();
        EXPECT_EQ(range.GetStartDate(), std::min(today, today.addDays(days)));
        EXPECT_EQ(range.GetEndDate(), std::max(today, today.addDays(days)));
    }
}
