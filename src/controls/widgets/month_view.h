#pragma once

#include <QCalendarWidget>
#include <QSet>

// A month in the house look: weeks begin on Sunday, today is blue.
class MonthView : public QCalendarWidget {
public:
    explicit MonthView(QWidget* parent = nullptr);

    void setBoldDays(const QSet<QDate>& days); // and no others
};
