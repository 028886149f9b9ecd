#pragma once

#include "controls/form/form_part.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/when_seen.h"
#include "database/result_set.h"
#include "employees/pages/availability_run.h"
#include "people/employee_form.h"
#include "terms/hours.h"

#include <optional>

class QLabel;

// When an employee has time, and the shifts that he is scheduled for. His hours are changed here and saved with him.
class EmployeeAvailability : public FormPart {
public:
    EmployeeAvailability(FormFields& form, std::function<EmployeeRef()> employee);

    bool KeyDown(const QKeyEvent& key); // true: it was for the calendar

    void Loaded(const QString& employee) override;
    bool Changed() const override { return hours_ && hours_->Changed(); }
    void Store(const QString&) override;
    void SecurityChanged() override;

private:
    void read();
    void fill();
    DeclaredHours& hours();
    void changed();

    void set();
    void edit(const QDate& day);
    void editCurrent() { edit(calendar_.date()); }
    void repeat();
    void clearAll();
    void clearCurrent();
    void print();

    std::function<EmployeeRef()> employee_;
    PlannerPages& calendar_;
    WhenSeen& seen_;
    QList<QWidget*> changes_;            // what changes his hours
    std::optional<DeclaredHours> hours_; // once they have been looked at
    ResultSet shifts_;
    AvailabilityRun latest_;
    QLabel* weekly_; // says why the calendar of somebody who has hours is empty
    bool hasWeekly_ = false;
};
