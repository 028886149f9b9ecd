/*
 * Builds a calendar widget in the house colours and hands it to its parent. One text format is
 * altered step by step and copied into the widget at each stage, so the order of these calls
 * matters.
 */
#include "controls/dates/month_view.h"

#include "controls/house_style.h"
#include "core/dates.h"
#include "core/house_locale.h"

#include <QCalendarWidget>
#include <QTextCharFormat>
#include <QToolButton>

QCalendarWidget* newMonthView(QWidget* parent) {
    auto* month = new QCalendarWidget(parent);
    month->setLocale(houseLocale);
    // Follows the locale, because a change of locale sets the first day of the week anew.
    month->setFirstDayOfWeek(Qt::Sunday);
    month->setHorizontalHeaderFormat(QCalendarWidget::ShortDayNames);
    month->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    month->setDateRange(MIN_DATE, MAX_DATE);
    month->setMinimumSize(266, 210);

    QTextCharFormat day;
    day.setForeground(house::text);
    for (int weekday = Qt::Monday; weekday <= Qt::Sunday; ++weekday) // no red weekends
        month->setWeekdayTextFormat(Qt::DayOfWeek(weekday), day);
    // The format of a single date is laid over that of its weekday, so today stands out in bold
    // blue.
    day.setForeground(house::blue);
    day.setFontWeight(QFont::Bold);
    month->setDateTextFormat(QDate::currentDate(), day);
    day.setForeground(house::quiet);
    day.setFontWeight(QFont::Normal);
    month->setHeaderTextFormat(day);

    const struct {
        const char *button, *icon, *hint;
    } ways[] = {{"qt_calendar_prevmonth", "left", "Previous Month"}, {"qt_calendar_nextmonth", "right", "Next Month"}};
    // The names are those that QCalendarWidget gives its own buttons; one that is not found keeps
    // its usual look.
    for (const auto& way : ways)
        if (auto* button = month->findChild<QToolButton*>(QLatin1String(way.button))) {
            button->setIcon(houseIcon(way.icon));
            button->setToolTip(QLatin1String(way.hint));
        }
    return month;
}
