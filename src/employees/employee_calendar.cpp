/*
 * Fills the day, week and month pages of a planner with an employee's available hours and
 * scheduled shifts, and lets the user change the available ones. All reading is done in fill(),
 * which runs when the pages want items, when the widget is shown, and after an edit or a clearing.
 * It depends on employee_, so Show() has to name the employee first.
 */
#include "employees/employee_calendar.h"

#include "controls/hover_label.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "employees/availability_detail.h"
#include "screens/planner_links.h"
#include "terms/hours.h"

#include <QVBoxLayout>

namespace {

// Columns of EM_SELECT_MICRO_AVAIL; subject and notes are there for the day, the week and the month.
enum Column { Start = 1, End, Subject, Notes = 6, Kind = 9 };

} // namespace

EmployeeCalendar::EmployeeCalendar() {
    setItemName(QStringLiteral("available"));
    addLegend(PlannerMark::Works, QStringLiteral("Scheduled"));
    addLegend(PlannerMark::Available, QStringLiteral("Available"));
    const auto action = [this](const char* name, const char* caption, std::function<void()> run) {
        auto* label = new TQORHoverLabel(QLatin1String(caption));
        label->setObjectName(QLatin1String(name));
        side().addWidget(label);
        // The label is the sender and this the receiver, so the connection ends with whichever
        // goes first.
        connect(label, &TQORHoverLabel::clicked, this, handler(std::move(run)));
    };
    action("lblSetAvailability", "Set Availability", [this] { edit(date()); });
    action("lblClearAll", "Clear All", [this] { clearAll(); });

    connect(this, &PlannerPages::itemsWanted, this, handler([this] { fill(); }));
    // The day is taken from the start: an item from 22:00 on Monday to 06:00 on Tuesday opens
    // Monday.
    const auto editItem = [this](const PlannerItem& item) { edit(item.start.date()); };
    OfferPlannerLinks(*this, editItem);
    for (PlannerView* view : std::initializer_list<PlannerView*>{&day(), &week(), &month()})
        connect(view, &PlannerView::itemActivated, this,
                [editItem](const PlannerItem& item) { runHandler([&] { item.available ? editItem(item) : OpenPlannerOrder(item); }); });
}

// The employee is set before the date, so that whatever the new date sets off already finds him.
void EmployeeCalendar::Show(const EmployeeRef& employee) {
    employee_ = employee;
    setDate(QDate::currentDate());
}

// Disabling the labels isn't enough, because activating an item also leads to edit(); mayChange_
// stops it there. clearAll() is reached through its label only.
void EmployeeCalendar::AllowChanges(bool allowed) {
    mayChange_ = allowed;
    for (TQORHoverLabel* action : findChildren<TQORHoverLabel*>()) action->setEnabled(allowed);
}

// While hidden, fill() returns without reading, so the items are fetched here. Qt already counts
// the widget as visible at this point.
void EmployeeCalendar::showEvent(QShowEvent* event) {
    PlannerPages::showEvent(event);
    runHandler([this] { fill(); });
}

void EmployeeCalendar::fill() {
    if (!isVisible() || employee_.id.isEmpty()) return;
    std::vector<PlannerItem> items;
    const ResultSet rows = db1.Query(QStringLiteral("EXECUTE EM_SELECT_MICRO_AVAIL %1,0").arg(QuotedStr(employee_.id)));
    for (int row = 0; row < rows.rowCount(); ++row) {
        PlannerItem item;
        item.start = QORStrToDateTime(rows.value(row, Start));
        // A shift kept as ending at 16:59:59 is shown as ending at 17:00:00.
        item.end = QORStrToDateTime(rows.value(row, End)).addSecs(1); // the last second is kept
        item.available = rows.value(row, Kind) == QLatin1String("eaAvailable");
        item.scheduled = !item.available;
        // The kind is part of the key, so that an available time and a shift with the same start
        // stay apart.
        item.key = rows.value(row, Kind) + rows.value(row, Start);
        // With pages counted from 0 to 2, the subjects are in columns 3 to 5 and the notes in 6 to
        // 8, just before Kind in 9.
        const QString subject = rows.value(row, Subject + int(page())), notes = rows.value(row, Notes + int(page()));
        const QString hours = planner::hours(item.start, item.end);
        // The month gets a single text with the hours at its end; the other pages have the hours
        // in the caption and the notes below.
        if (page() == Monthly)
            item.text = (item.available ? subject : notes) + u' ' + hours;
        else
            item.caption = hours + u' ' + subject, item.text = notes;
        item.setMark(item.available ? PlannerMark::Available : PlannerMark::Works);
        item.context = ccEmployee;
        items.push_back(std::move(item));
    }
    shown().setItems(std::move(items));
}

void EmployeeCalendar::edit(const QDate& day) {
    // The items are read again only if EditAvailability() returns true.
    if (mayChange_ && EditAvailability(employee_, day)) fill();
}

void EmployeeCalendar::clearAll() {
    if (!confirm(QStringLiteral("Delete %1's MicroAvailability calendar?\r\rAssignments will not be deleted, just the employee's availability.")
                     .arg(employee_.fullName())))
        return;
    ClearAvailability(employee_.id);
    fill();
}
