/*
 * Fills a menu with ready dates, each handed to the same callback, and an entry that opens the
 * calendar.
 */
#include "controls/dates/quick_dates.h"

#include "core/handler.h"

#include <QMenu>

// Sunday counts as 0 here: a Wednesday gives 8 - 3 = 5 days, a Saturday 8 - 6 = 2.
QDate nextMonday(const QDate& today) { return today.addDays(8 - today.dayOfWeek() % 7); }

void fillQuickDates(QMenu& menu, std::function<void()> calendar, std::function<void(const QDate&)> pick) {
    const QDate today = QDate::currentDate();
    const auto add = [&](const char* caption, const QDate& date) {
        // Captured by value, since the action runs after this function has returned.
        menu.addAction(QLatin1String(caption), &menu, handler([pick, date] { pick(date); }));
    };
    menu.addAction("Date &Helper...", &menu, handler(std::move(calendar)));
    menu.addSeparator();
    add("&Today", today);
    add("To&morrow", today.addDays(1));
    add("&Next Monday", nextMonday(today));
    add("&Yesterday", today.addDays(-1));
    menu.addSeparator();
    add("&Clear", {});
}
