/*
 * Plans the days of an order, or the days that a match looks for; ofMatch decides between the two
 * throughout. The last plan of people, hours and weekdays lives in plan_. EditSchedule lets the
 * user change it in a dialog, which itself puts it on the days if a date range was given;
 * otherwise DoubleClick puts it on the chosen day or on days of its week. Each change takes the
 * order's schedule lock first and ends in changed, which reads the days again.
 */
#include "controls/fields/number_edit.h"
#include "controls/planner/planner_legend.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/row_lock.h"
#include "orders/scheduling/calendar.h"
#include "orders/scheduling/schedule_windows.h"
#include "orders/scheduling/shift_plan.h"
#include "screens/forms/dialog_form.h"
#include "terms/hours.h"
#include "terms/shift_hours.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// Asks for the number of people, the hours and the days. plan_ refers to the caller's plan and is
// written only when the input is accepted, so cancelling leaves that plan as it was.
class TfrmRecurringSchedule : public TBaseOKCancelForm {
public:
    TfrmRecurringSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan) : whose_(whose), day_(day), plan_(plan) {
        setWindowTitle("Schedule One or More Dates");
    }

private:
    const PlannedDays& whose_;
    const QDate day_;
    ShiftPlan& plan_;

    QGroupBox& timeGroup = group("Assignment Quantity and Time");
    // A quantity of zero clears a day, for which hours have no meaning, so they are disabled then.
    // The callback uses hours, which is declared further down, and so must not run before all
    // members are built.
    TQORNumEdit& quantity = field<TQORNumEdit>("neQuantity", "Quantity Needed")
                                .whole()
                                .range(0, 9999)
                                .notSaved()
                                .status("Number of people needed")
                                .left()
                                .onChange([this] { hours.Enable(quantity.GetValue() >= 1); });
    QLabel& instructions = widget("lblInstructions", new QLabel("Use a Quantity Needed of zero to clear a day's schedule"));
    ShiftHours hours{*this};
    RecurrenceFields days{*this};

    void FormCreate() override {
        instructions.setProperty("quiet", true);
        // A match counts no people. The hidden field is still filled below, so the plan's number
        // comes through a save unchanged.
        quantity.setVisible(!whose_.ofMatch);
        instructions.setVisible(!whose_.ofMatch);
        days.OfferAnyWeek();
        hours.Set(plan_.from, plan_.to);
        quantity.SetValue(plan_.needed);
        hours.Enable(plan_.needed >= 1);
        days.Begin(day_, plan_.days);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || days.Refuses()) return;
        // Built apart from plan_, so that refused hours do not spoil the plan that the caller
        // keeps.
        const ShiftPlan plan{int(quantity.GetValue()), hours.From(), hours.To(), days.Pattern(), days.HasRange()};
        if (!plan.IsDefined()) return showError("Please enter an end time that differs from the start time");
        plan_ = plan;
        // Without a date range nothing is put on days here; the plan is only remembered, for a
        // double click in the calendar.
        if (plan_.hasRange) PutOnDays(whose_, plan_, plan_.days.Days(days.First(), days.Last()));
        TBaseOKCancelForm::bSaveClick();
    }
};

// Lets the user say how many people are needed, when and on which days, and puts that on them. The day is proposed;
// `plan` is what he has said last, and is kept for the next time.
void AskForSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan) { TfrmRecurringSchedule(whose, day, plan).ShowModal(); }

// Rows without a start are left out, as they have no place in a calendar. The counts of people are
// not filled in, since a match has none.
std::vector<OrderDay> daysOfMatch(const QString& order) {
    const ResultSet rows = db1.Query("SELECT Start_DateTime, Duration_Minutes FROM ZM_CUSTOM_SCHEDULE "
                                     "WHERE Start_DateTime IS NOT NULL AND Order_ID = " +
                                     QuotedStr(order));
    std::vector<OrderDay> days;
    for (int row = 0; row < rows.rowCount(); ++row) days.push_back({QORStrToDateTime(rows.value(row, 0)), QORStrToInt(rows.value(row, 1))});
    return days;
}

// How many people an order needs on which day, and how many it has.
class OrderCalendar : public TfrmAdvancedScheduleManager {
public:
    OrderCalendar(const PlannedDays& days, const QDate& from) : TfrmAdvancedScheduleManager(days.order, from), days_(days) {
        setWindowTitle(windowTitle() +
                       QString(days.ofMatch ? " - Days to Match for Order %1" : " - Scheduled Days for Order %1").arg(order_));
        auto* title = new QLabel("Current Schedule");
        title->setProperty("quiet", true);
        // The button takes neither the focus nor Enter, so the keyboard stays with the month.
        schedule_->setAutoDefault(false);
        schedule_->setFocusPolicy(Qt::NoFocus);
        schedule_->setToolTip("Change this schedule (F9)");
        connect(schedule_, &QPushButton::clicked, this, handler([this] { EditSchedule(); }));
        // The base class has already put the instructions and the jump buttons into this row; the
        // title and the button go in front of them.
        top.insertWidget(0, title);
        top.insertWidget(1, schedule_);
        below.addWidget(&lblDetails, 1, Qt::AlignCenter);
        lblInstructions.setText("Click the Schedule menu item to change this schedule.");
        if (days.ofMatch) {
            legend.add(PlannerMark::Available, "Days to Match");
        } else {
            legend.add(PlannerMark::Short, "Short");
            legend.add(PlannerMark::Filled, "Full");
        }
    }

private:
    const PlannedDays days_;
    ShiftPlan plan_; // what a double click puts on a day
    QPushButton* schedule_ = new QPushButton;

    void FormCreate() override {
        menu().addItem("Schedule", [this] { EditSchedule(); });
        QAction* options = menu().addItem("Options");
        menu().addSubItem(options, "Clear Current Day", [this] { clearDay(); })->setShortcut(Qt::Key_Delete);
        menu().addSubItem(options, "Clear All...", [this] { clearAll(); });
        if (!days_.ofMatch) menu().addItem("Details", [this] { showDetails(); });
        menu().addItem("Refresh", [this] { Refresh(); });
    }
    void FormShowing() override {
        const ResultSet order = db1.Query(
            "SELECT Quantity_Needed, Start_DateTime, CONVERT(int, Schedule_Weekly_Hours * 12) FROM OrderMaster WHERE Order_ID = " +
            QuotedStr(order_));
        // Start and end are equal at first, which leaves the plan of an order undefined: the first
        // double click then opens the dialog instead of planning a day without length.
        if (order.rowCount()) plan_.from = plan_.to = QORStrToDateTime(order.value(0, 1)).time();
        // Weekly hours times 12 are the minutes of a fifth of the week: 40 hours give 480 minutes,
        // so a start at 8:00 AM ends at 4:00 PM. A time past midnight wraps around.
        if (days_.ofMatch) // it looks for people who can work as the order does, a fifth of its week a day
            plan_.to = plan_.from.addSecs(60 * QORStrToInt(order.value(0, 2)));
        else
            plan_.needed = std::max(1, QORStrToInt(order.value(0, 0)));
        schedule_->setText(plan_.Text());
        TfrmAdvancedScheduleManager::FormShowing();
    }

    std::vector<PlannerItem> ReadDays() override {
        std::vector<PlannerItem> items;
        for (const OrderDay& day : days_.ofMatch ? daysOfMatch(order_) : OrderDays(order_)) {
            PlannerItem item{.start = day.start,
                             .end = MinutesLater(day.start, day.minutes),
                             .wholeDay = true,
                             .needed = day.needed,
                             .assigned = day.filled};
            item.key = DateText(day.start.date());
            item.caption = TooMany(day.filled - day.needed);
            // With 3 needed, 2 filled is short; 5 filled is full and has the caption "2 too many".
            item.setMark(days_.ofMatch ? PlannerMark::Available : day.filled < day.needed ? PlannerMark::Short : PlannerMark::Filled);
            items.push_back(std::move(item));
        }
        return items;
    }

    QString Describe(const PlannerItem& day) const override {
        const QString hours = QString("from  %1  to  %2").arg(Moment(day.start), Moment(day.end));
        return days_.ofMatch ? hours : QString("%1 needed %2").arg(day.needed).arg(hours);
    }

    QString Total() const override {
        const int days = int(month.items().size());
        return QString("%L1 %2 been scheduled in this %3")
            .arg(days)
            .arg(days == 1 ? "day has" : "days have", days_.ofMatch ? "match" : "order");
    }

    // Without anyone assigned, the label says so and no window opens. Otherwise the day's
    // description goes along as the subtitle, and the days are read again afterwards, as people
    // may have been removed.
    void showDetails() {
        const PlannerItem* item = ItemOfDay();
        if (!item || item->assigned <= 0) return lblDetails.setText("No employees have been assigned on " + Day().toString("M/d/yyyy"));
        ShowPeopleOfDay(order_, item->start, lblDetails.text());
        Refresh();
    }

    // --- Planning

    void EditSchedule() override {
        RowLock lock;
        // Taken before plan_ is touched, so that an abort leaves the plan alone, and held while
        // the dialog is open.
        LockSchedule(lock, order_);
        // A day that is already planned proposes its own hours and number; an empty day proposes
        // what was said last.
        if (const PlannerItem* item = ItemOfDay()) {
            plan_.from = item->start.time();
            plan_.to = item->end.time();
            plan_.needed = std::max(1, item->needed);
        }
        AskForSchedule(days_, Day(), plan_);
        // Needed after a cancelled dialog too, since plan_ may have taken over the values of the
        // day and the button shows them.
        changed();
    }

    // The schedule comes to the chosen day, or to the days of its week.
    void DoubleClick() override {
        if (!plan_.IsDefined()) return EditSchedule();
        QList<QDate> days{Day()};
        if (plan_.days.pattern != Recurrence::Once) {
            // Both ways back to the dialog come before the lock, because EditSchedule takes its
            // own.
            if (plan_.hasRange) return EditSchedule(); // it has been put on its days
            // For Thursday 3/04/2027 the pattern is asked for its days from Sunday 2/28 to
            // Saturday 3/06, so days before the chosen one can be planned too.
            const QDate sunday = PlannerView::weekStart(Day());
            days = plan_.days.Days(sunday, sunday.addDays(6));
        }
        RowLock lock;
        LockSchedule(lock, order_);
        // A plan for nobody clears the chosen day alone, whatever its pattern says.
        if (plan_.needed < 1)
            clear();
        else
            PutOnDays(days_, plan_, days);
        changed();
    }

    void clearDay() {
        RowLock lock;
        LockSchedule(lock, order_);
        clear();
        changed();
    }
    // The caller holds the lock and calls changed afterwards. A day without an item causes no call
    // to the server.
    void clear() {
        if (!ItemOfDay()) return;
        AsProblem("schedule clear operation", [this] { RemoveDay(days_, Day()); });
    }

    void clearAll() {
        RowLock lock;
        // The lock comes before the question here, so the user is not asked about a schedule that
        // he cannot change. If he declines, nothing is read again.
        LockSchedule(lock, order_);
        if (!confirm(days_.ofMatch ? "Remove all of the days that this match looks for ?"
                                   : "Remove all of the scheduled days for this order ?\r"
                                     "This will also clear the days for all of this order's assignments."))
            return;
        AsProblem("schedule clear-all operation", [this] { RemoveAllDays(days_); });
        changed();
    }

    void changed() {
        schedule_->setText(plan_.Text());
        Refresh();
    }
};

} // namespace

void PlanOrder(const QString& order, const QDate& from) { OrderCalendar({order}, from).ShowModal(); }
// Starts at today; if this month has no days to match, the calendar moves on to the next one that
// has.
void PlanMatch(const QString& order) { OrderCalendar({order, true}, QDate::currentDate()).ShowModal(); }
