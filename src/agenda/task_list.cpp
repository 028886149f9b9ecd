/*
 * Lists what one user still has to do: the tasks of a day, appointments and tasks together, or
 * only what is past due. The controls at the left hold the filter. A new day or user passes
 * through SetMyDate, which also renews the month index, another choice through choose, and both
 * end in DoTaskSearch, which hands the state of the controls to a stored procedure. The row menu
 * completes, edits and schedules through screen HT02, while rescheduling ticked tasks and deleting
 * write to the Planner table directly.
 */
#include "agenda/agenda.h"
#include "controls/fields/combo.h"
#include "controls/long_work.h"
#include "controls/planner/planner_month_index.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/dialogs/change_dates.h"
#include "screens/forms/list_form.h"
#include "screens/forms/record_use.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenu>
#include <QPushButton>
#include <QRadioButton>

namespace {

// What a user, or the whole office, still has to do.
class TfrmViewTasks : public TBaseViewGridForm {
public:
    TfrmViewTasks() : TBaseViewGridForm("UT01") { setWindowTitle("Task List"); }

private:
    void Reload() { SetMyDate(PlannerMonthIndex_.date()); }

    // Made without a parent: the layouts of placeFilter turn these controls into children of
    // pnlAll, which then deletes them with itself.
    QRadioButton& rbTodaysTasks = *new QRadioButton;
    QRadioButton& rbAppointmentsAndTasks = *new QRadioButton("Appointments and Tasks");
    QRadioButton& rbPastDue = *new QRadioButton("Past-Due Appointments\nand Tasks");
    QCheckBox& chkAutoPlanner = *new QCheckBox("Include AutoPlanner");
    TQORCombo& pdcbUser = *new TQORCombo;
    PlannerMonthIndex& PlannerMonthIndex_ = *new PlannerMonthIndex;
    QPushButton& btnToday = *new QPushButton("&Today");

    void FormCreate() override {
        recordChanges.Listen(this, "Planner", [this] { Reload(); });
        // A list that stands at the day named in the message moves on to the current date; a list
        // at another date keeps it and is only read again.
        recordChanges.Listen(this, DayOver, [this](const QString& day, QObject*) {
            DateText(PlannerMonthIndex_.date()) == day ? SetMyDate(QDate::currentDate()) : Reload(); // what is overdue turns red
        });
        TQORGridSQL& grid = viewGridSQL();
        const bool extra = db1.Config(Key::ShowExtraNumbers);
        grid.SetQORSQLProcedure(extra ? "GRID_PLANNER_PENDING_EXTRA_NUMBERS" : "GRID_PLANNER_PENDING");
        grid.SetAgenda(2);
        SetRowActions([this](QMenu& offers) { fillRowMenu(offers); });
        placeFilter();

        OfferAgendaUsers(pdcbUser);
        // setChecked raises no clicked signal, and only that one is connected below, so this
        // starts no search.
        rbTodaysTasks.setChecked(true);
        for (QRadioButton* choice : {&rbTodaysTasks, &rbAppointmentsAndTasks, &rbPastDue})
            connect(choice, &QRadioButton::clicked, this, handler([this] { choose(); }));
        connect(&chkAutoPlanner, &QCheckBox::clicked, this, handler([this] { choose(); }));
        // Another user has other busy days, so the whole Reload is needed and not just
        // DoTaskSearch. The old row means nothing in the new list, hence the jump to the top.
        pdcbUser.OnChange([this] {
            Reload();
            viewGridSQL().SetRow(1);
        });
        const auto move = [this](QDate day) { runHandler([&] { SetMyDate(day); }); };
        connect(&PlannerMonthIndex_, &PlannerMonthIndex::daySelected, this, move);
        connect(&btnToday, &QPushButton::clicked, this, [move] { move(QDate::currentDate()); });
        resize(1310, 640);
    }

    // At the left, beside the list.
    void placeFilter() {
        auto& all = widget("pnlAll", new QWidget);
        auto* filter = new QVBoxLayout;
        filter->setSpacing(8);
        auto* user = new QLabel("User");
        user->setBuddy(&pdcbUser);
        const std::pair<const char*, QWidget*> controls[] = {{"PlannerMonthIndex", &PlannerMonthIndex_},
                                                             {"btnToday", &btnToday},
                                                             {"rbTodaysTasks", &rbTodaysTasks},
                                                             {"rbAppointmentsAndTasks", &rbAppointmentsAndTasks},
                                                             {"rbPastDue", &rbPastDue},
                                                             {"chkAutoPlanner", &chkAutoPlanner},
                                                             {"lblUser", user},
                                                             {"pdcbUser", &pdcbUser}};
        for (const auto& [name, control] : controls) {
            control->setObjectName(QLatin1String(name));
            filter->addWidget(control, 0, control == &btnToday ? Qt::AlignHCenter : Qt::Alignment());
        }
        filter->addStretch();
        auto* row = new QHBoxLayout(&all);
        row->setContentsMargins(0, 0, 0, 0);
        row->setSpacing(12);
        row->addLayout(filter);
        row->addWidget(&viewGridSQL(), 1);
    }

    void FormShow() override {
        AllowOtherAgendas(pdcbUser);
        SetMyDate(QDate::currentDate());
        viewGridSQL().setFocus();
    }

    // --- What is listed

    void SetMyDate(const QDate& day) {
        // The date goes in first: firstShown and lastShown are asked of the index afterwards, and
        // DoTaskSearch reads the day back from it.
        PlannerMonthIndex_.setDate(day);
        PlannerMonthIndex_.setBoldDays(BusyDays(PlannerMonthIndex_.firstShown(), PlannerMonthIndex_.lastShown(), pdcbUser));
        rbTodaysTasks.setText(QString("Tasks for ") + DateText(day));
        DoTaskSearch();
    }

    void choose() { // only the tasks of a day need the day
        PlannerMonthIndex_.setEnabled(rbTodaysTasks.isChecked());
        btnToday.setEnabled(rbTodaysTasks.isChecked());
        DoTaskSearch();
        viewGridSQL().SetRow(1); // what is overdue comes first
    }

    void DoTaskSearch() {
        const bool ofDay = rbTodaysTasks.isChecked();
        // The parameters are user, AutoPlanner, past due, day, and whether the day counts. Past
        // due without AutoPlanner gives the user's code, false, true, NULL, false. The middle
        // choice has no parameter of its own: it shows in the third and the fifth both being
        // false.
        viewGridSQL().RefreshSQL(QString("%1, %2, %3, %4, %5")
                                     .arg(QuotedStr(pdcbUser.GetCDCode()), SQLBit(chkAutoPlanner.isChecked()),
                                          SQLBit(rbPastDue.isChecked()), ofDay ? SQLDate(PlannerMonthIndex_.date()) : "NULL",
                                          SQLBit(ofDay)));
        ShowCount("item to do", "items to do", "Nothing to do");
    }
    void mnuRefreshClick() override { Reload(); }

    // --- What a row offers

    QString cell(const char* caption, int row = 0) const { return viewGridSQL().CellText(QLatin1String(caption), row); }
    bool isTask(int row = 0) const { return cell("Actual", row) == "Task"; }
    // Rows with this event code are not deleted here: the menu greys out the offer for such a row,
    // and remove unticks them.
    bool isFixed(int row = 0) const { return cell("Event Code", row) == "PF"; }

    // From top to bottom, counted from 1. Without a tick the list is empty: complete and
    // reschedule then take the current row, remove refuses.
    QList<int> checkedRows() const {
        QList<int> rows;
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (cell("Select", row) == "1") rows.append(row);
        return rows;
    }

    void fillRowMenu(QMenu& offers) {
        const auto add = [this, &offers](const char* caption, bool enabled, void (TfrmViewTasks::*action)()) {
            offers.addAction(QLatin1String(caption), this, handler([this, action] { (this->*action)(); }))->setEnabled(enabled);
        };
        // editor asks for more than any because the four actions that use it can open HT02.
        // Without rows, or without the right to change the agenda, everything is greyed out.
        const bool any = viewGridSQL().GetRowCount() > 0 && MayChangeAgenda(), task = isTask(), editor = any && CanOpen("HT02");
        add(task ? "Complete Suggested Task" : "Complete Appointment", editor, &TfrmViewTasks::complete);
        add("Reschedule Task", editor && task, &TfrmViewTasks::reschedule);
        add("Edit Appointment", editor && !task, &TfrmViewTasks::edit);
        add("Schedule as Appointment", editor && task && checkedRows().size() < 2, &TfrmViewTasks::schedule);
        offers.addSeparator();
        add(task ? "Delete Selected Task(s)" : "Delete Selected Appointment(s)", any && !isFixed(), &TfrmViewTasks::remove);
    }

    void openItems(const QString& items, const char* job = "") {
        OpenScreen({.screen = "HT02", .record = items, .detail = QLatin1String(job)});
    }

    void mnuSelectClick() override { openItems(RowKey()); }
    void schedule() { openItems(RowKey(), "SCHEDULEAPPOINTMENT"); }
    void edit() { openItems(RowKey(), "OPENAPPOINTMENT"); }

    void complete() {
        QStringList items;
        const QList<int> rows = checkedRows();
        for (const int row : rows) {
            if (cell("Event Code", row) != cell("Event Code", rows.first()) ||
                cell("Agenda Type", row) != cell("Agenda Type", rows.first()))
                return showError("Can only mass complete tasks of the same event and type");
            items.append(RowKey(row));
        }
        // The test for an empty list stands first because rows.first() needs at least one row.
        // Ticked rows K1 and K2 open as "K1,K2"; without ticks, or for Career, only the current
        // row opens.
        const bool together = !items.isEmpty() && cell("Agenda Type", rows.first()) != "Career"; // a candidate's step has its own words
        openItems(together ? items.join(u',') : RowKey());
    }

    void reschedule() {
        const QList<int> rows = checkedRows();
        if (rows.isEmpty()) return openItems(RowKey(), "RESCHEDULETASK");
        const std::optional<DateChange> change = AskDateChange(ChangedDates::Tasks);
        if (!change) return;
        QStringList left;
        LongWork work("Changing dates", int(rows.size()));
        for (const int row : rows) {
            // Stopping ends the loop only: rows already changed keep their new date, and the rest
            // are not named in the message below.
            if (!work.Step(cell("Subject", row))) break;
            // The old time is kept beside the new one because the UPDATE must find the row still
            // at the time that the list shows. DATEDIFF counts the minute boundaries between two
            // times: 09:15:00 and 09:15:40 give 0 and match, 09:15:59 and 09:16:00 give 1 and do
            // not.
            const QDateTime shown = QORStrToDateTime(cell("Date / Time", row)), time = change->apply(shown);
            // An appointment has a time of its own, which was agreed with somebody.
            if (!time.isValid() ||
                db1.Execute(QString("UPDATE Planner SET DatetimeSuggested = %1 WHERE DatetimeActual IS NULL AND PlannerKey = %2 "
                                    "AND DATEDIFF(minute, DatetimeSuggested, %3) = 0") // else a colleague has moved it
                                .arg(SQLDateTime(time), QuotedStr(RowKey(row)), SQLDateTime(shown))) < 1)
                left.append(cell("Subject", row));
        }
        viewGridSQL().SetCheckbox("Select", false); // out of sight they would go with what is deleted next
        if (!left.isEmpty()) inform(QString("These items keep their date:\r\r") + left.join(u'\r'));
    }

    // Works on ticked rows only, not on the current one. Fixed rows lose their tick on the way, so
    // a selection of nothing else ends in the same message as an empty one.
    void remove() {
        QStringList items;
        for (const int row : checkedRows())
            if (isFixed(row))
                viewGridSQL().SetCellText("Select", "0", row);
            else
                items.append(RowKey(row));
        if (items.isEmpty()) return inform("Please select at least one item to delete");
        if (!NobodyWorksOn(TQORContext::Link, items, "Planner")) return;
        db1.Execute(QString("DELETE FROM Planner WHERE PlannerKey IN (%1)").arg(BuildSQLInList(items)));
        // Told after the DELETE, since listeners such as this screen's own Reload read the table
        // again and would otherwise still find the rows.
        for (const QString& planner : items) recordChanges.Tell("Planner", planner);
    }
};

} // namespace

void RegisterTaskList() {
    RegisterOpener("TASKLIST", [](const Opening&) { ShowScreen<TfrmViewTasks>({}); });
}
