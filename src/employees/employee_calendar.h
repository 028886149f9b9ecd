#pragma once

#include "controls/planner/planner_pages.h"
#include "employees/employee_form.h"

// When an employee is available, and the shifts he is scheduled for.
class EmployeeCalendar : public PlannerPages {
    Q_OBJECT

public:
    EmployeeCalendar();
    void Show(const EmployeeRef& employee); // read when it is looked at
    void AllowChanges(bool allowed);        // of the hours in which he is available

    QSize sizeHint() const override { return {740, 560}; } // narrow enough for a record's screen

protected:
    void showEvent(QShowEvent* event) override;

private:
    void fill();
    void edit(const QDate& day);
    void clearAll();

    EmployeeRef employee_;
    bool mayChange_ = true;
};
