// A small month to pick a day from. Its arrows go to the same day of another month.
#pragma once

#include "controls/widgets/month_view.h"

class PlannerMonthIndex : public MonthView {
    Q_OBJECT

public:
    explicit PlannerMonthIndex(QWidget* parent = nullptr);

    QDate date() const { return selectedDate(); }
    void setDate(QDate day); // emits nothing
    QDate firstShown() const;
    QDate lastShown() const { return firstShown().addDays(41); }

Q_SIGNALS:
    void daySelected(QDate day); // by the user
};
