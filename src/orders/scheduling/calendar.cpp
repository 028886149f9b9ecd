/*
 * Carries the month window from which the planning calendars derive, and the helpers that they
 * share. Refresh takes the days from the derived class, puts them into the month, and then shows
 * the total and the details of the chosen day. Choosing another day ends in showDay, activating
 * one in DoubleClick. Since ReadDays, Describe and Total are pure virtual here, Refresh must not
 * run before the derived object is complete.
 */
#include "orders/scheduling/calendar.h"

#include "controls/planner/planner_legend.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "database/database.h"
#include "database/row_lock.h"

#include <QKeyEvent>
#include <QLabel>
#include <QStatusBar>

#include <algorithm>

QString Moment(const QDateTime& time) { return houseLocale.toString(time, "h:mm AP MM/dd/yyyy"); }

QString TooMany(int people) { return people > 0 ? QString("%1 too many").arg(people) : QString(); }

// Catches nothing but ESQLError; other exceptions pass on to the caller. Unwinding destroys quiet
// before the handler runs, so it covers the change and not the message.
void AsProblem(const char* work, const std::function<void()>& change) {
    try {
        const QuietErrors quiet;
        change();
    } catch (const ESQLError& error) {
        inform(QString("Problem encountered during %1:\r%2").arg(work, error.text));
    }
}

// The windows for an order's days, for the people of a day and for one person all lock under this
// name and the order's ID, so they exclude each other.
void LockSchedule(RowLock& lock, const QString& order) { lock.CheckOut("Advanced schedule for order", order, 0, 1); }

QHBoxLayout& TfrmAdvancedScheduleManager::row(const char* name) {
    auto& all = *new QHBoxLayout(&widget(name, new QWidget));
    all.setContentsMargins(0, 0, 0, 0);
    all.setSpacing(12);
    return all;
}

TfrmAdvancedScheduleManager::TfrmAdvancedScheduleManager(const QString& order, const QDate& from)
    : order_(order), top(row("pnlTop")), lblInstructions(*new QLabel), month(widget("PlannerMonthView", new PlannerMonth)),
      below(row("pnlLegend")), legend(*new PlannerLegend(Qt::Horizontal)), lblDetails(*new QLabel) {
    setWindowTitle("Advanced Scheduling Manager");
    resize(1240, 700);
    // Comes before the signals are connected, so that none of them calls showDay, and with it
    // Describe, while the derived class is not built yet.
    month.setDate(from);
    lblInstructions.setProperty("quiet", true);
    auto* jumps = new PlannerJumps(month);
    top.addWidget(&lblInstructions, 1);
    top.addWidget(jumps);
    below.addWidget(&legend);

    connect(jumps, &PlannerJumps::jumped, this, handler([this] { showDay(); }));
    connect(&month, &PlannerView::timeSelected, this, handler([this] { showDay(); }));
    connect(&month, &PlannerView::itemSelected, this, handler([this] { showDay(); }));
    connect(&month, &PlannerView::browsed, this, handler([this] { showDay(); }));
    connect(&month, &PlannerView::timeActivated, this, handler([this] { DoubleClick(); }));
    connect(&month, &PlannerView::itemActivated, this, handler([this] { DoubleClick(); }));
}

void TfrmAdvancedScheduleManager::FormShowing() {
    TBaseScrollForm::FormShowing();
    Refresh();
    month.setFocus();
    const auto isHere = [this](const PlannerItem& day) {
        return day.start.date().month() == Day().month() && day.start.date().year() == Day().year();
    };
    // If the month shown has no days, it moves to the first later one: opened on 3/04 with days on
    // 1/10, 4/02 and 4/09, it goes to 4/02. Without a later day it stays.
    if (std::ranges::any_of(month.items(), isHere)) return;
    for (const PlannerItem& day : month.items()) // in their order
        if (day.start.date() > Day()) {
            month.setDate(day.start.date());
            break;
        }
    showDay();
}

void TfrmAdvancedScheduleManager::Refresh() {
    // Total counts the items of the month, so these are set first.
    month.setItems(ReadDays());
    status().showMessage(Total());
    showDay();
}

const PlannerItem* TfrmAdvancedScheduleManager::ItemOfDay() const {
    // Where a day holds several items, the selected one wins over the first. The pointer leads
    // into the month's items and must not be kept beyond the next setItems.
    if (const PlannerItem* chosen = month.selectedItem(); chosen && chosen->start.date() == Day()) return chosen;
    const int first = month.firstItemOn(Day());
    return first < 0 ? nullptr : &month.items()[first];
}

void TfrmAdvancedScheduleManager::showDay() {
    const PlannerItem* item = ItemOfDay();
    lblDetails.setText(item ? Describe(*item) : QString());
}

bool TfrmAdvancedScheduleManager::FormKeyDown(QKeyEvent& key) {
    if (key.modifiers() == Qt::NoModifier) switch (key.key()) {
        case Qt::Key_F5: return Refresh(), true;
        case Qt::Key_F9: return EditSchedule(), true;
        default: break;
        }
    return TBaseScrollForm::FormKeyDown(key);
}
