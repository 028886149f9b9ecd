#pragma once

#include "controls/planner/planner_month.h"
#include "screens/forms/scroll_form.h"

#include <QHBoxLayout>
#include <functional>

class PlannerLegend;
class QLabel;
class RowLock;

// What the windows in which days are planned have in common.

// The month in which the days of an order are planned, with what stands around it.
class TfrmAdvancedScheduleManager : public TBaseScrollForm {
protected:
    TfrmAdvancedScheduleManager(const QString& order, const QDate& from);

    virtual std::vector<PlannerItem> ReadDays() = 0;
    virtual QString Describe(const PlannerItem& day) const = 0;
    virtual QString Total() const = 0;
    virtual void DoubleClick() = 0;
    virtual void EditSchedule() {}

    void FormShowing() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void Refresh(); // the chosen day stays chosen

    QDate Day() const { return month.date(); }
    const PlannerItem* ItemOfDay() const;

    const QString order_;
    QHBoxLayout& top;
    QLabel& lblInstructions;
    PlannerMonth& month;
    QHBoxLayout& below;
    PlannerLegend& legend;
    QLabel& lblDetails; // the screen says where it stands

private:
    QHBoxLayout& row(const char* name);
    void showDay();
};

QString Moment(const QDateTime& time); // 8:00 AM 03/04/2027
QString TooMany(int people);           // on a day that needs fewer now; nothing when there are none

// What the server refuses is told as a problem of this work, and ends nothing else.
void AsProblem(const char* work, const std::function<void()>& change);

// One workstation at a time plans the days of an order. Tells who does, and aborts.
void LockSchedule(RowLock& lock, const QString& order);
