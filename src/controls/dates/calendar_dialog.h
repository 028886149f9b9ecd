#pragma once

#include <QDate>

class QWidget;

// The calendar, "Select Date". Starts at the date or, without one, today. Cancelled: an invalid date.
QDate pickDate(QWidget* parent, const QDate& start);
