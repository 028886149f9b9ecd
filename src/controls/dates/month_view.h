#pragma once

class QCalendarWidget;
class QWidget;

// A month in the house look: weeks begin on Sunday, today is marked.
QCalendarWidget* newMonthView(QWidget* parent);
