#pragma once

#include <QDate>
#include <functional>

class QMenu;

// The menu of a date's right click: the calendar, today, tomorrow, next Monday, yesterday and no date.
void fillQuickDates(QMenu& menu, std::function<void()> calendar, std::function<void(const QDate&)> pick);

QDate nextMonday(const QDate& today); // of the week after: seven days on from a Monday, eight from a Sunday
