/*
 * Lists the people who work for an order on one day, and lets the user take one of them off or
 * open his assignment. The grid is the only source for both: cell reads the selected row, and its
 * assignment ID says whom the action is about. A removal runs under the order's schedule lock, is
 * told to the other windows through recordChanges and is followed by a new read. Changes told from
 * elsewhere refresh the grid in the same way.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/row_lock.h"
#include "orders/scheduling/calendar.h"
#include "orders/scheduling/schedule_windows.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "terms/hours.h"

#include <QAction>
#include <QLabel>

namespace {

// Who works for an order on one day.
class TfrmAdvancedScheduleAssigned : public TBaseOKCancelForm {
public:
    TfrmAdvancedScheduleAssigned(const QString& order, const QDateTime& start, const QString& about)
        : order_(order), start_(start), day_(start.date().toString("M/d/yyyy")) {
        setWindowTitle("Advanced Scheduling Details");
        lblTitle.setText(QString("Employees assigned to order %1 on %2").arg(order, day_));
        lblTitle.setProperty("heading", true);
        lblDetails.setText(about);
        lblDetails.setProperty("quiet", true);
    }

private:
    const QString order_;
    const QDateTime start_;
    const QString day_;
    QLabel& lblTitle = widget("lblTitle", new QLabel);
    QLabel& lblDetails = widget("lblDetails", new QLabel);
    TQORGridSQL& gridAssigned = widget("gridAssigned", new TQORGridSQL("GRID_ORDER_SCHEDULE_DATE"));
    QLabel& lblEmployee = widget("lblEmployee", new QLabel);
    QAction* remove_ = nullptr;

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        gridAssigned.SetEmptyText("Nobody works on this day");
        remove_ = menu().addItem("Remove<br>Selected<br>Employee", [this] { remove(); });
        connect(&gridAssigned, &TQORGridSQL::clicked, this, handler([this] { showEmployee(); }));
        connect(&gridAssigned, &TQORGridSQL::doubleClicked, this, handler([this] { openAssignment(); }));
        recordChanges.Listen(this, "OrderAssignment ORDER_SCHEDULE", [this] { refresh(); });
    }
    void FormShow() override {
        refresh();
        gridAssigned.setFocus();
    }

    QString cell(const char* caption) const { return gridAssigned.CellText(caption); }

    // The grid is asked for the date alone, while remove passes the full start time on to
    // TakeOffDay.
    void refresh() { gridAssigned.RefreshSQL(QString("%1, %2, NULL").arg(QuotedStr(order_), SQLDate(start_.date()))); }
    // An empty grid has no row from which remove could take the name and the assignment ID, so the
    // menu item is switched off then.
    void showEmployee() {
        const bool any = gridAssigned.GetRowCount() > 0;
        remove_->setEnabled(any);
        lblEmployee.setText(
            any ? QString("%1 is assigned to %2 of the days in order %3").arg(cell("Employee Name"), cell("Day Count"), cell("Order ID"))
                : "No employees are currently assigned on " + day_);
    }

    void remove() {
        if (!confirm(QString("Remove %1 from order %2 on %3 ?").arg(cell("Employee Name"), order_, day_))) return;
        RowLock lock;
        // Stands outside the try block, so that a schedule locked by someone else is not reported
        // as a failed delete. It follows the question, so nothing is locked while the user thinks.
        LockSchedule(lock, order_);
        try {
            const QuietErrors quiet;
            TakeOffDay(cell("Assignment ID"), order_, start_);
        } catch (const ESQLError& error) {
            // Nothing was changed, so the other windows are not told and the grid stays as it is.
            return showError("Error during delete: " + error.text);
        }
        recordChanges.Tell("ORDER_SCHEDULE", order_);
        refresh();
    }

    void openAssignment() {
        const QString assignment = cell("Assignment ID");
        // This window is modal, so an assignment screen that is already open could not be used;
        // the user is told instead of being sent there. The list of an assignment's days shares
        // the screen ID but has "DAYS " before its key, and so does not count.
        for (const TBForm* form : g_wq.forms())
            if (form->GetScreenID() == "OA02" && form->Key() == assignment)
                return inform("The assignment screen for this employee is already being\r"
                              "displayed, but it cannot be reached from this screen.");
        OpenScreen({.screen = "OA02", .record = assignment, .detail = DateText(start_.date())});
    }
};

} // namespace

void ShowPeopleOfDay(const QString& order, const QDateTime& start, const QString& about) {
    TfrmAdvancedScheduleAssigned(order, start, about).ShowModal();
}
