/*
 * Lists what is planned with one contact and opens the chosen item in HT02 to be completed, moved
 * or edited. Loaded sets the contact, and refresh reads the grid again for it, also whenever a
 * change to Planner is told. Double click and row menu both end in Open, which asks mayChange_
 * again.
 */
#include "customers/contact_agenda.h"

#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/sql.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"

#include <QMenu>
#include <QTableView>

ContactAgenda::ContactAgenda(FormFields& form, std::function<bool()> mayChange)
    : FormPart(form), mayChange_(std::move(mayChange)),
      grid_(form.widget("viewGridSQLAgenda", new TQORGridSQL("GRID_QORCT_GET_CALENDAR"))) {
    grid_.SetAgenda(1);
    grid_.SetEmptyText("Nothing is planned with this contact yet: F8 adds something");
    grid_.SetRowMenu([this](QMenu& items) { fillRowMenu(items); });
    QObject::connect(&grid_, &TQORGridSQL::doubleClicked, &grid_, handler([this] { Open(); }));
    recordChanges.Listen(&grid_, "Planner", [this] { refresh(); });
}

void ContactAgenda::Loaded(const QString& key) {
    contactID_ = key;
    refresh();
}

void ContactAgenda::refresh() {
    if (contactID_.isEmpty()) return grid_.Clear();
    grid_.RefreshSQL(QuotedStr(contactID_));
}

bool ContactAgenda::HasFocus() const { return grid_.view().hasFocus(); }

void ContactAgenda::Open(const char* job) const {
    // An empty grid has no row key to open.
    if (!mayChange_() || grid_.GetRowCount() == 0) return;
    OpenScreen({.screen = "HT02", .record = grid_.RowKey(), .detail = QLatin1String(job)});
}

void ContactAgenda::fillRowMenu(QMenu& items) {
    if (grid_.GetRowCount() == 0) return;
    const bool task = grid_.CellText("Scheduled").compare("Task", Qt::CaseInsensitive) == 0;
    // The menu keeps only the pointer to job until an item is chosen, so pass string literals.
    // Items that don't fit the row are shown disabled.
    const auto add = [&](const char* caption, const char* job, bool fits) {
        items.addAction(QLatin1String(caption), &grid_, handler([this, job] { Open(job); }))
            ->setEnabled(fits && mayChange_() && CanOpen("HT02"));
    };
    add(task ? "Complete Suggested Task" : "Complete Appointment", "", true);
    add("Reschedule Task", "RESCHEDULETASK", task);
    add("Edit Appointment", "OPENAPPOINTMENT", !task);
    add("Schedule as Appointment", "SCHEDULEAPPOINTMENT", task);
}
