/*
 * Shows the days on which one employee works for an order, those taken by other work and those
 * still open, and puts him on them or takes him off. The server gives each day a standing, which
 * picks its look and decides what may be done: assigning needs a vacant item, removing an assigned
 * one. The order's schedule is locked from the constructor on, so the single actions take no lock.
 * Each change goes to the server and is told to the other windows, and Refresh then reads the days
 * again.
 */
#include "controls/planner/planner_legend.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/row_lock.h"
#include "orders/scheduling/calendar.h"
#include "orders/scheduling/schedule_windows.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"
#include "terms/hours.h"
#include "terms/requests.h"

#include <QLabel>

namespace {

// In the order in which the server numbers them.
enum Standing { Assigned, OtherAssignment, OtherOrder, Vacant };
// The words become the caption of a day, and may hold %1 for the order ID; the legend explains the
// mark.
struct Look {
    PlannerMark mark;
    const char *words, *legend;
};
// Indexed by Standing, so the entries must keep the order of that enum.
constexpr Look looks[] = {{PlannerMark::Filled, "Assigned", "Assigned This Order, This Assignment ID"},
                          {PlannerMark::Elsewhere, "Other assignment", "Assigned This Order, Other Assignment ID"},
                          {PlannerMark::Works, "Order %1", "Assigned Other Order"},
                          {PlannerMark::Short, "Open", "Unassigned Opportunity"}};

// The days on which an employee works for an order, and those on which he still could.
class PersonCalendar : public TfrmAdvancedScheduleManager {
public:
    explicit PersonCalendar(const ScheduleDays& days)
        : TfrmAdvancedScheduleManager(days.order, days.from), assignment_(days.assignment), employee_(days.employee),
          name_(EmployeeName(days.employee)) {
        setWindowTitle(QString("Assign %1 to Order %2 with Assignment ID %3").arg(name_, order_, assignment_));
        lblInstructions.setText("Double-click on a day or click the Assign menu item to assign this employee to that "
                                "day's schedule.");
        widget("lblDetails", &lblDetails); // the legend takes its line
        for (const Look& look : looks) legend.add(look.mark, look.legend);
        // Must come before any assignment. If someone else is planning the order this aborts, and
        // the window does not open. The lock is a member and so stays with the window.
        LockSchedule(lock_, order_);
        // Needs no Refresh, since the days are first read when the window is shown.
        if (days.onMatchingDays) assignToMatchingDays();
    }

private:
    const QString assignment_, employee_, name_;
    RowLock lock_;

    void FormCreate() override {
        QAction* options = menu().addItem("Options");
        // Wraps a method so that the calendar is read again after it, and returns the action for a
        // shortcut. fillMatchingDays goes without it, because it refreshes itself to compare the
        // counts.
        const auto offer = [&](const char* caption, void (PersonCalendar::*run)()) {
            return menu().addSubItem(options, caption, [this, run] {
                (this->*run)();
                Refresh();
            });
        };
        menu().addSection(options, "Assign");
        offer("Assign Employee to Current Day     (Double-Click)", &PersonCalendar::assign);
        menu().addSubItem(options, "Assign Employee to Unfilled Matching Days", [this] { fillMatchingDays(); });
        menu().addSection(options, "Remove");
        offer("Remove Employee from Current Day", &PersonCalendar::remove)->setShortcut(Qt::Key_Delete);
        offer("Remove Employee from All Days", &PersonCalendar::removeFromAll);
        menu().addItem("Details", [this] { showDetails(); });
        menu().addItem("Refresh", [this] { Refresh(); });
    }

    std::vector<PlannerItem> ReadDays() override {
        const ResultSet rows =
            db1.Query(QString("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_GET_CALENDAR %1, %2").arg(QuotedStr(assignment_), QuotedStr(employee_)));
        std::vector<PlannerItem> items;
        for (int row = 0; row < rows.rowCount(); ++row) {
            // Used as an index into looks without a check, so the server's numbers must stay
            // within 0 to 3.
            const int standing = QORStrToInt(rows.value(row, u"status_flag"));
            const QDateTime start = QORStrToDateTime(rows.value(row, u"start_datetime"));
            PlannerItem item{.start = start,
                             .end = MinutesLater(start, QORStrToInt(rows.value(row, u"duration_minutes"))),
                             .hint = rows.value(row, u"GridNote"),
                             .wholeDay = true,
                             .data = standing};
            // The standing is part of the key, so two items with the same start but different
            // standings remain distinct.
            item.key = QString::number(standing) + DateTimeText(start);
            // Uses replace and not arg, as most of the words have no %1 and arg warns about a
            // missing place marker.
            item.caption = QString(looks[standing].words).replace("%1", rows.value(row, u"order_id"));
            item.setMark(looks[standing].mark);
            // Only the caption and the hint change. The standing in data remains, so a vacant day
            // on which he is not free can still be assigned.
            if (const QString reason = rows.value(row, u"NotFree"); !reason.isEmpty()) { // he may still be asked
                item.caption = "Open, not free";
                item.hint += '\n' + reason;
            }
            items.push_back(std::move(item));
        }
        return items;
    }

    QString Describe(const PlannerItem& day) const override {
        return QString("Starts at %1; Ends at %2").arg(Moment(day.start), Moment(day.end));
    }

    // Counts all items that were read, not just those of the month in view, and knows nothing of
    // later changes until Refresh has run.
    qsizetype assignedDays() const {
        return std::ranges::count_if(month.items(), [](const PlannerItem& item) { return item.data.toInt() == Assigned; });
    }
    QString Total() const override {
        const qsizetype days = assignedDays();
        return QString("%1 has been assigned to %L2 %3 in this assignment%4")
            .arg(name_)
            .arg(days)
            .arg(days == 1 ? "day" : "days", days == 0 && !isAnyOpen() ? "; none is open any more" : "");
    }
    // Open days that are already over do not count; today does.
    bool isAnyOpen() const {
        return std::ranges::any_of(month.items(), [](const PlannerItem& item) {
            return item.data.toInt() == Vacant && item.start.date() >= QDate::currentDate();
        });
    }

    // A day may hold several items, for example one of another order beside a vacant one, so the
    // actions look for the standing that they need instead of using ItemOfDay. The result is null
    // if there is none, and is good until the next Refresh.
    const PlannerItem* itemOfDay(Standing standing) const {
        for (const PlannerItem& item : month.items())
            if (item.start.date() == Day() && item.data.toInt() == standing) return &item;
        return nullptr;
    }

    void showDetails() {
        // His own day comes first, then an open one. An item of another order is no use here, as
        // the count is made for this order at exactly the item's start. The text stays until
        // another day is chosen or the days are read again.
        const PlannerItem* item = itemOfDay(Assigned);
        if (!item) item = itemOfDay(Vacant);
        if (!item) return;
        lblDetails.setText("Employees assigned to this order on " + DateTimeText(item->start) + ":  " +
                           db1.ExecuteCommand(QString("SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE "
                                                      "WHERE Order_ID = %1 AND Start_DateTime = %2")
                                                  .arg(QuotedStr(order_), SQLDateTime(item->start))));
    }

    // --- Putting him on days

    void assign() {
        // Does nothing on a day without a vacant item. Reading the days again is left to the
        // caller, so the item stays valid while the change runs.
        if (const PlannerItem* open = itemOfDay(Vacant)) change("assignment", [&] { PutOnDay(assignment_, order_, open->start); });
    }
    // Without QuietErrors, unlike AsProblem, so the error is announced before it arrives here. The
    // other windows are told on success only.
    bool assignToMatchingDays() {
        try {
            PutOnMatchingDays(assignment_, order_, employee_);
        } catch (const ESQLError&) { // the user has been told, and goes on with single days
            return false;
        }
        recordChanges.Tell("ORDER_SCHEDULE", order_);
        return true;
    }
    void fillMatchingDays() {
        // The server does not say how many days it filled, so the assigned days are counted before
        // and after the new read. If 3 remain 3, the message tells whether his hours or a lack of
        // open days was the reason; if 3 become 5, the calendar speaks for itself.
        const qsizetype before = assignedDays();
        const bool assigned = assignToMatchingDays();
        Refresh();
        if (assigned && assignedDays() == before)
            inform(isAnyOpen() ? "No open day falls within the hours when " + name_ + " is available."
                               : "No day of this order is open to " + name_ + " any more.");
    }
    void remove() {
        if (const PlannerItem* his = itemOfDay(Assigned))
            change("schedule clear operation", [&] { TakeOffDay(assignment_, order_, his->start); });
    }
    void removeFromAll() {
        if (confirm(QString("Remove %1 from all of the days in this order\runder the current assignment ID ?").arg(name_)))
            change("schedule clear operation", [&] {
                db1.Execute(QString("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_DELETE_ALL %1, %2, %3")
                                .arg(QuotedStr(order_), QuotedStr(assignment_), QuotedStr(employee_)));
            });
    }
    // AsProblem reports a refusal and returns normally, so the other windows are told in that case
    // too.
    void change(const char* work, const std::function<void()>& run) {
        AsProblem(work, run);
        recordChanges.Tell("ORDER_SCHEDULE", order_);
    }

    void DoubleClick() override {
        assign();
        Refresh();
    }
};

} // namespace

void PlanPerson(const ScheduleDays& days) { PersonCalendar(days).ShowModal(); }
