/*
 * Shows planner items on a daily, weekly and monthly page, with counts and actions at the side.
 * ForceDayView is the centre: it reads the appointments of the months in view and the counts per
 * day, hands copies of the items to the three views and then refreshes the side. A change of user,
 * a request of the pages for items and a notice about the planner all lead there. The actions work
 * on the item selected on the daily page, which is looked up by its key in appointments_; those
 * that need an editor or a list open another screen.
 */
#include "agenda/add_appointment.h"
#include "agenda/agenda.h"
#include "controls/fields/combo.h"
#include "controls/house_style.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/record_use.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QBoxLayout>
#include <set>

namespace {

// Columns of PLANNER_SCHEDULED_MONTH.
enum Scheduled {
    // The numbers are positions in the result row, and a name without a number follows the one
    // before it: AboutContact is 4, StartTime 8, PlannerKey 10 and Managed 18. A new column in the
    // procedure's result shifts the names behind it.
    Owner,
    AboutCustomer = 3,
    AboutContact,
    AboutEmployee,
    StartDate = 7,
    StartTime,
    EventCode,
    PlannerKey,
    Duration,
    AlarmDate,
    Completed = 14,
    Hint,
    Subject,
    Comment,
    Managed
};

struct Appointment {
    PlannerItem item; // from its start for as long as it takes
    QString event;
    bool completed = false;
    bool managed = false; // without its time it is a task again
};

const QColor completedColor(0xe0, 0xb4, 0x00), alarmColor(0xd0, 0x3b, 0x2f), normalColor = house::blue;

// The text for several brings its own leading blank: a count of 3 with " Appts" gives "3 Appts",
// while 0 and 1 use their texts without a number.
QString counted(int count, const char* none, const char* one, const char* several) {
    return count == 0 ? QLatin1String(none) : count == 1 ? QLatin1String(one) : QString::number(count) + QLatin1String(several);
}

// A user's appointments and tasks by day, week and month.
class TfrmPlannerCalendar : public TBaseScrollForm {
public:
    TfrmPlannerCalendar() : TBaseScrollForm("UT01") { setWindowTitle("Calendar"); }

private:
    PlannerPages& pages = widget("pnlCalendar", new PlannerPages);
    TQORCombo& pdcbUser = *new TQORCombo;
    QLabel &lblAppointment = *new QLabel, &lblSelectedItem = *new QLabel;
    TQORHoverLabel& lblPlannerTask = *new TQORHoverLabel;
    TQORHoverLabel& lblAddAppointment = *new TQORHoverLabel("Add Appointment");
    TQORHoverLabel& lblSync = *new TQORHoverLabel("Sync with Outlook");
    TQORHoverLabel& lblCompleteSuggestedTask = *new TQORHoverLabel("Complete Appointment");
    TQORHoverLabel& lblEditAppointment = *new TQORHoverLabel("Edit Appointment");
    TQORHoverLabel& lblDeleteTask = *new TQORHoverLabel("Delete Appointment");

    void FormCreate() override {
        recordChanges.Listen(this, "Planner", [this] { ForceDayView(); });
        // Only a calendar that still shows the day that has ended moves on to the current one. A
        // user who has turned to another day stays there.
        recordChanges.Listen(this, DayOver, [this](const QString& day, QObject*) {
            if (DateText(pages.date()) == day) pages.setDate(QDate::currentDate());
        });
        menu().addItem("Refresh", [this] { ForceDayView(); });
        pages.addLegend(completedColor, "Completed");
        pages.addLegend(alarmColor, "Alarm");
        pages.addLegend(normalColor, "Normal");
        placeSide();
        OfferAgendaUsers(pdcbUser);
        pages.setPage(PlannerPages::Weekly);

        // Connected after the combo is filled and the page is chosen, so that signals sent during
        // that setup don't start a load through these handlers.
        connect(&pages, &PlannerPages::itemsWanted, this, handler([this] { ForceDayView(); }));
        pdcbUser.OnChange([this] {
            ForceDayView();
            for (PlannerDays* view : {&pages.day(), &pages.week()}) view->openWorkday();
        });
        connect(&pages.day(), &PlannerView::itemSelected, this, handler([this] { showSelected(); }));
        connect(&pages.day(), &PlannerView::itemActivated, this, handler([this] { activate(); }));
        for (PlannerView* view : pages.views()) {
            connect(view, &PlannerView::timeSelected, this, [this, view](const QDateTime& time) {
                // add() proposes this time for a new appointment. A cell of the month stands for a
                // day, so its time is not taken over, and the one picked last on another page
                // remains.
                if (view != &pages.month()) lastseltime = time.time();
                showSelected();
                showCounts();
            });
            // The day view has its own handlers above: there an item can be completed or edited.
            // In the other two, activating an item leads to its day.
            if (view == &pages.day()) continue;
            connect(view, &PlannerView::itemSelected, this, [this] { showCounts(); });
            connect(view, &PlannerView::itemActivated, this, [this](const PlannerItem& item) {
                const QDate day = item.start.date(); // the items are filled again
                runHandler([&] {
                    pages.index().setDate(day);
                    pages.setPage(PlannerPages::Daily);
                });
            });
        }
        // Binds a label to a method of this form. The call goes through handler, as with the other
        // actions that reach the database or open a screen.
        const auto click = [this](TQORHoverLabel& label, void (TfrmPlannerCalendar::*action)()) {
            connect(&label, &TQORHoverLabel::clicked, this, handler([this, action] { (this->*action)(); }));
        };
        click(lblAddAppointment, &TfrmPlannerCalendar::add);
        click(lblSync, &TfrmPlannerCalendar::synchronize);
        click(lblCompleteSuggestedTask, &TfrmPlannerCalendar::complete);
        click(lblEditAppointment, &TfrmPlannerCalendar::edit);
        click(lblDeleteTask, &TfrmPlannerCalendar::remove);
        click(lblPlannerTask, &TfrmPlannerCalendar::showTasks);
        resize(1200, 680);
    }

    void placeSide() {
        auto* user = new QLabel("User");
        user->setBuddy(&pdcbUser);
        const std::pair<const char*, QWidget*> controls[] = {{"lblUser", user},
                                                             {"pdcbUser", &pdcbUser},
                                                             {"lblAppointment", &lblAppointment},
                                                             {"lblPlannerTask", &lblPlannerTask},
                                                             {"lblAddAppointment", &lblAddAppointment},
                                                             {"lblSync", &lblSync},
                                                             {"lblSelectedItem", &lblSelectedItem},
                                                             {"lblCompleteSuggestedTask", &lblCompleteSuggestedTask},
                                                             {"lblEditAppointment", &lblEditAppointment},
                                                             {"lblDeleteTask", &lblDeleteTask}};
        // The order of the array is the order from top to bottom at the side.
        for (const auto& [name, control] : controls) {
            control->setObjectName(QLatin1String(name));
            pages.side().addWidget(control);
        }
        lblSelectedItem.setWordWrap(true);
        lblSelectedItem.setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // long words don't widen the side
        lblSelectedItem.setTextFormat(Qt::PlainText);
        lblSelectedItem.setContentsMargins(0, 6, 0, 0);
        pages.side().setSpacing(4); // all of it fits a page of the main window
    }

    void FormShow() override {
        AllowOtherAgendas(pdcbUser);
        lblAddAppointment.setEnabled(MayChangeAgenda());
        pages.setDate(QDate::currentDate());
    }

    // --- Loading

    QString user() const { return pdcbUser.GetCDCode(); }
    bool isOwn() const { return user().compare(User.ID, Qt::CaseInsensitive) == 0; }

    // All months that can be seen: a week may lie in two.
    void ForceDayView() {
        const QDate day = pages.date(), sunday = PlannerView::weekStart(day);
        std::set<QDate> months;
        // The set keeps a month from being loaded twice. A week from 28 January to 3 February 2024
        // gives 1 January and 1 February; a week in the middle of a month gives one entry.
        for (const QDate& each : {sunday, day, sunday.addDays(6)}) months.insert(QDate(each.year(), each.month(), 1));
        pages.index().setBoldDays(BusyDays(pages.index().firstShown(), pages.index().lastShown(), pdcbUser));
        // Pointers that selected() has returned are invalid from here on.
        appointments_.clear();
        for (const QDate& month : months) loadMonth(month);
        countDays(pages.index().firstShown(), pages.index().lastShown().addDays(1)); // the month's page shows the same weeks
        lblSync.setEnabled(User.MSOutlookAccessOK && isOwn());                       // it is the calendar of this desktop

        std::vector<PlannerItem> ofDay, ofWeek;
        for (const Appointment& each : appointments_) {
            // The week view receives all that was loaded, including days of these months outside
            // the week; the day view receives only the chosen day.
            ofWeek.push_back(each.item);
            if (each.item.start.date() != day) continue;
            ofDay.push_back(each.item);
            // Short items get a minimum of 60, longer ones 30 more than they last: 20 minutes give
            // 60, 90 minutes give 120. Only the copy for the day view carries this; the items in
            // appointments_ and in the week stay as they are.
            ofDay.back().atLeast = std::max(60, 30 + int(MinutesBetween(each.item.start, each.item.end)));
        }
        pages.day().setItems(std::move(ofDay));
        pages.week().setItems(std::move(ofWeek));
        pages.month().setItems(monthItems());
        // Comes after setItems, because the selection is asked of the day view, whose items have
        // just been replaced.
        showSelected();
        showCounts();
    }

    void loadMonth(const QDate& first) {
        const ResultSet rows = db1.Query(QString("EXECUTE PLANNER_SCHEDULED_MONTH ") + SQLDate(first) + AgendaUser(pdcbUser));
        const bool own = isOwn(); // nobody hears the alarms of others
        for (int row = 0; row < rows.rowCount(); ++row) {
            // Trimmed, so that a value padded with blanks still equals "1" or still counts as
            // empty in the tests below.
            const auto text = [&](Scheduled column) { return rows.value(row, column).trimmed(); };
            const QDate date = QORStrToDate(text(StartDate));
            Appointment next;
            next.event = text(EventCode);
            next.completed = text(Completed) == "1";
            next.managed = text(Managed) == "1";
            PlannerItem& item = next.item;
            item.key = text(PlannerKey);
            // The day comes from one column and the time from another; a date that stands in the
            // time column is ignored.
            item.start = OnTheWall(date, QORStrToDateTime(text(StartTime)).time());
            item.end = MinutesLater(item.start, text(Duration).toInt());
            item.caption = ReQuote(text(Subject));
            // The order decides: a completed appointment keeps its colour even if an alarm is
            // still set, and an alarm shows only in the user's own calendar.
            item.color = next.completed ? completedColor : own && !text(AlarmDate).isEmpty() ? alarmColor : normalColor;
            item.available = true;
            QStringList said{next.event, ReQuote(text(Comment))};
            // Empty parts go before joining, so that an event without a comment reads "GEN" and
            // not "GEN - ". The same is done with the lines further down, so that a missing hint
            // leaves no blank line.
            said.removeAll(QString());
            QStringList lines{said.join(" - "), text(Hint)};
            static constexpr std::pair<Scheduled, const char*> about[] = {
                {AboutEmployee, "Employee: "}, {AboutCustomer, "Customer: "}, {AboutContact, "Contact: "}};
            for (const auto& [column, caption] : about)
                if (!text(column).isEmpty()) lines.append(QLatin1String(caption) + text(column));
            // With all users shown together, the owner is the only sign of whose appointment it
            // is, so it heads the text.
            if (user() == "*") lines.prepend(QString("User: ") + text(Owner));
            lines.removeAll(QString());
            item.text = planner::plannerText(lines.join(u'\n'));
            appointments_.push_back(std::move(next));
        }
    }

    struct Count {
        int appointments = 0, tasks = 0;
    };
    void countDays(const QDate& first, const QDate& end) {
        counts_.clear();
        const ResultSet rows =
            db1.Query(QString("EXECUTE PLANNER_COUNTALL_RANGE %1, %2").arg(SQLDate(first), SQLDate(end)) + AgendaUser(pdcbUser));
        for (int row = 0; row < rows.rowCount(); ++row) {
            // The procedure counts appointments within the total of column 1, so tasks are the
            // difference: a total of 5 with 2 appointments leaves 3 tasks.
            const int appointments = rows.value(row, 2).toInt();
            counts_.insert(QORStrToDate(rows.value(row, 0)), {appointments, rows.value(row, 1).toInt() - appointments});
        }
    }

    std::vector<PlannerItem> monthItems() const {
        std::vector<PlannerItem> items;
        // Each counted day becomes two items without a key, one for appointments from 0:00 to 0:15
        // and one for tasks from 0:15 to 0:30. The times only put them in order and keep them from
        // overlapping. A day for which the procedure returned no row gets no items.
        for (auto day = counts_.begin(); day != counts_.end(); ++day) {
            const QString texts[] = {counted(day->appointments, "No Appts", "One Appt", " Appts"),
                                     counted(day->tasks, "No Tasks", "One Task", " Tasks")};
            for (int i = 0; i < 2; ++i) {
                PlannerItem item;
                item.start = QDateTime(day.key(), QTime(0, 15 * i));
                item.end = item.start.addSecs(15 * 60);
                item.text = texts[i];
                item.color = Qt::white;
                items.push_back(item);
            }
        }
        return items;
    }

    // --- At the side

    void showCounts() {
        // A day without an entry yields a default Count, so it reads as no appointments and no
        // tasks.
        const Count count = counts_.value(pages.date());
        lblAppointment.setText(counted(count.appointments, "No appointments", "One appointment", " appointments"));
        lblPlannerTask.setText(counted(count.tasks, "No tasks", "One suggested task", " suggested tasks"));
        // The label leads to the task list only when there is something to list; the underline
        // below marks it as a link in the same case.
        lblPlannerTask.setEnabled(count.tasks > 0);
        lblPlannerTask.SetColour(count.tasks > 0 ? QColor() : house::text);
        QFont font = lblPlannerTask.font();
        font.setUnderline(count.tasks > 0);
        lblPlannerTask.setFont(font);
    }

    // Null on the weekly and monthly pages, and null if nothing is selected. The view holds copies
    // of the items, so the full record with event, completed and managed is found by the key. The
    // pointer leads into appointments_ and lasts only until the next load.
    const Appointment* selected() const {
        const PlannerItem* item = pages.page() == PlannerPages::Daily ? pages.day().selectedItem() : nullptr;
        if (!item) return nullptr;
        const auto same = std::find_if(appointments_.begin(), appointments_.end(),
                                       [item](const Appointment& each) { return each.item.key == item->key; });
        return same == appointments_.end() ? nullptr : &*same;
    }

    void showSelected() {
        const Appointment* item = selected();
        // True only with an item, so the tests of item->completed below are reached only when
        // there is one.
        const bool editor = item && CanOpen("HT02");
        lblSelectedItem.setVisible(item);
        lblSelectedItem.setText(item ? QString("Item: ") + item->item.caption : QString());
        lblCompleteSuggestedTask.setVisible(editor && !item->completed && MayChangeAgenda());
        lblEditAppointment.setVisible(editor);
        // An item whose event is PF gets no delete label, whatever the user's rights are.
        lblDeleteTask.setVisible(item && item->event != "PF" && MayChangeAgenda());
    }

    // --- Actions

    void openItem(const char* job) {
        // Completing and editing open the same screen for the same record; only the detail tells
        // it which of the two is wanted.
        if (const Appointment* item = selected()) OpenScreen({.screen = "HT02", .record = item->item.key, .detail = QLatin1String(job)});
    }
    void complete() { openItem(""); }
    void edit() { openItem("OPENAPPOINTMENT"); }
    void activate() { // what is done already is not done twice
        if (const Appointment* item = selected()) item->completed ? edit() : complete();
    }

    void remove() {
        const Appointment* item = selected();
        if (!item || !NobodyWorksOn(TQORContext::Link, {item->item.key}, "Planner")) return;
        // A managed item keeps its row and loses its time and alarm, which takes it off the
        // calendar but not out of the planner. CalendarSync looks for a missing time as well as
        // for a missing row when it cleans up after a deletion.
        db1.Execute((item->managed ? "UPDATE Planner SET DatetimeActual = NULL, DatetimeAlarm = NULL WHERE PlannerKey = "
                                   : "DELETE FROM Planner WHERE PlannerKey = ") +
                    QuotedStr(item->item.key));
        recordChanges.Tell("Planner", item->item.key);
    }

    // The star stands for all users and can't own an appointment, so with it chosen the new one
    // goes to the current user.
    void add() { AddAppointment(user() == "*" ? User.ID : user(), QDateTime(pages.date(), lastseltime)); }

    void synchronize() { OpenScreen({.screen = "CALENDARSYNC"}); }

    void showTasks() { OpenScreen({.screen = "TS01", .owner = user(), .detail = DateText(pages.date())}); }

    std::vector<Appointment> appointments_;
    QMap<QDate, Count> counts_;
    // Initialized from pages, which therefore has to be declared before it.
    QTime lastseltime = pages.day().time().time(); // of the cell that was picked last
};

} // namespace

// The opener's code differs from the form's own ID, UT01. The reminders open the calendar by this
// code too; what the Opening carries is ignored.
void RegisterCalendar() {
    RegisterOpener("AA01", [](const Opening&) { ShowScreen<TfrmPlannerCalendar>({}); });
}
