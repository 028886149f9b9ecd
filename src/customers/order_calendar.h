#pragma once

#include "controls/context.h"
#include "controls/planner/planner_pages.h"

// The scheduled shifts of a customer's or a division's orders: how many people each of them needs, and how many it has.
class OrderCalendar : public PlannerPages {
public:
    explicit OrderCalendar(TQORContext owner = TQORContext::Customer);
    void Show(const QString& ownerID); // read when it is looked at

    QSize sizeHint() const override { return {740, 560}; } // narrow enough for a record's screen

protected:
    void showEvent(QShowEvent* event) override;

private:
    void fill();
    const bool ofDivision_;
    QString ownerID_;
};
