/*
 * Dresses Qt's calendar in the house colours and marks chosen days in bold. The constructor takes
 * away Qt's own accents and then calls setBoldDays, which can be called again with another set.
 */
#include "controls/widgets/month_view.h"

#include "controls/house_style.h"
#include "core/dates.h"
#include "core/house_locale.h"

#include <QTextCharFormat>
#include <QToolButton>

MonthView::MonthView(QWidget* parent) : QCalendarWidget(parent) {
    setLocale(houseLocale);
    setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    setDateRange(MIN_DATE, MAX_DATE);
    setMinimumSize(266, 210);
    setDateEditEnabled(false); // a digit would lead to another century

    QTextCharFormat day;
    for (const Qt::DayOfWeek weekend : {Qt::Saturday, Qt::Sunday}) setWeekdayTextFormat(weekend, day); // not red
    day.setForeground(house::quiet);
    setHeaderTextFormat(day);
    setBoldDays({QDate::currentDate()});

    const struct {
        const char *button, *icon, *hint;
    } ways[] = {{"qt_calendar_prevmonth", "left", "Previous Month"}, {"qt_calendar_nextmonth", "right", "Next Month"}};
    // The buttons are found by the names that Qt gives them inside; one that isn't found is passed
    // over.
    for (const auto& way : ways)
        if (auto* button = findChild<QToolButton*>(QLatin1String(way.button))) {
            button->setIcon(houseIcon(way.icon));
            button->setToolTip(QLatin1String(way.hint));
        }
}

void MonthView::setBoldDays(const QSet<QDate>& days) {
    const QDate today = QDate::currentDate();
    setDateTextFormat({}, {}); // of all days
    QTextCharFormat format;
    format.setFontWeight(QFont::Bold);
    for (const QDate& day : days) setDateTextFormat(day, format);
    // Read back rather than made anew, so that today stays bold if it is among the days and is
    // merely blue if not.
    format = dateTextFormat(today);
    format.setForeground(house::blue);
    setDateTextFormat(today, format);
}
