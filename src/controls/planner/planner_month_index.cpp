#include "controls/planner/planner_month_index.h"

#include "controls/planner/planner_view.h"

#include <QSignalBlocker>

PlannerMonthIndex::PlannerMonthIndex(QWidget* parent) : MonthView(parent) {
    setMinimumSize(224, 190);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    // Later, since a day of another month turns the page before it is chosen.
    const auto follow = [this] { setSelectedDate(date().addMonths(12 * (yearShown() - date().year()) + monthShown() - date().month())); };
    connect(this, &QCalendarWidget::currentPageChanged, this, follow, Qt::QueuedConnection);
    connect(this, &QCalendarWidget::selectionChanged, this, [this] { Q_EMIT daySelected(date()); });
}

void PlannerMonthIndex::setDate(QDate day) {
    const QSignalBlocker quiet(this);
    if (day.isValid()) setSelectedDate(day);
}

// A month that begins on a Sunday stands below a week of the month before.
QDate PlannerMonthIndex::firstShown() const { return PlannerView::weekStart(QDate(date().year(), date().month(), 1).addDays(-1)); }
