/*
 * Works through the task list screen TASKLIST: which rows its filters show, and how they are
 * completed, rescheduled and deleted. The fixture stores four rows around today, and the tests
 * choose a filter, check or select rows and give a command from the menu. A selected row and a
 * checked one are different things here: commands for several rows go by the checks. Results are
 * read from the grid after the event loop has run, or straight from Planner and History.
 */
#include "agenda/screens.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/planner/planner_month_index.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/row_lock.h"
#include "history/screens.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QCheckBox>
#include <QMenu>
#include <QRadioButton>
#include <QTableView>

// Two calls to make today, one that was forgotten, and a visit tomorrow.
class Tasks : public testing::Test {
protected:
    Tasks() {
        RegisterHistoryScreens();
        RegisterAgendaScreens();
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES "
                    "('00000007', 'Ann', 'Lee', '1'), "
                    "('00000008', 'Bob', 'Ray', '1')");
        add("Call Ann", 0, "FU", "'00000007'");
        add("Call Bob", 0, "FU", "'00000008'");
        add("Forgotten", -3, "GC", "'00000008'");
        add("Visit", 1, "AP", "'00000007'", true);
    }

    // The time is 23:59, so that what is planned for today isn't past due while the test runs.
    // Only an appointment gets a DatetimeActual. The employee is put in with its own quotes, and
    // the subject is used twice: "Call Ann" has the comment "About Call Ann".
    static void add(const char* subject, int days, const char* event, const char* employee, bool appointment = false) {
        const QString time = SQLDateTime(QDateTime(today.addDays(days), QTime(23, 59)));
        db1.Execute(QString("EXECUTE PLANNER_INSERT @Subject = '%1', @UserOwner = 'demo', @EventCode = '%2', "
                            "@DatetimeSuggested = %3, @DatetimeActual = %4, "
                            "@DurationMinutes = 30, @Comment = 'About %1', @EmployeeKey = %5")
                        .arg(QLatin1String(subject), QLatin1String(event), time, appointment ? time : "NULL", QLatin1String(employee)));
    }

    static void callInAnHour() { // which may be tomorrow, but never past due
        // The pattern leaves "Forgotten" and "Visit" alone, so one row stays past due.
        db1.Execute("UPDATE Planner SET DatetimeSuggested = DATEADD(hour, 1, GETDATE()) WHERE Subject LIKE 'Call %'");
    }

    // The cast to a reference throws if another kind of form is in front, instead of handing on a
    // null pointer.
    TBaseViewGridForm& open() {
        OpenScreen({.screen = "TASKLIST"});
        return dynamic_cast<TBaseViewGridForm&>(*g_wq.CurrentForm());
    }
    // Rows count from 1 up to and including the row count. The subjects are sorted, so the tests
    // don't depend on how the grid is ordered.
    static QStringList subjects(const TBaseViewGridForm& list) {
        QCoreApplication::processEvents(); // the news of what was stored
        QStringList all;
        for (int row = 1; row <= list.viewGridSQL().GetRowCount(); ++row) all.append(list.viewGridSQL().CellText("Subject", row));
        all.sort();
        return all;
    }
    // One pixel of exactly that colour is enough. The picture is of the viewport, so a row that is
    // scrolled out of sight doesn't count.
    static bool showsRed(const TBaseViewGridForm& list) { // for what is past due
        const QImage rows = list.viewGridSQL().view().viewport()->grab().toImage();
        for (int y = 0; y < rows.height(); ++y)
            for (int x = 0; x < rows.width(); ++x)
                if (rows.pixelColor(x, y) == house::missing) return true;
        return false;
    }
    static void show(TBaseViewGridForm& list, const char* what) { list.findChild<QRadioButton*>(QLatin1String(what))->click(); }
    // Every row is set, to "0" as well, so checks left from an earlier step don't join in.
    static void check(TBaseViewGridForm& list, const QStringList& which) {
        for (int row = 1; row <= list.viewGridSQL().GetRowCount(); ++row)
            list.viewGridSQL().SetCellText("Select", which.contains(list.viewGridSQL().CellText("Subject", row)) ? "1" : "0", row);
    }
    static void select(TBaseViewGridForm& list, const char* subject) {
        ASSERT_TRUE(list.viewGridSQL().SelectRow({"Subject"}, {QLatin1String(subject)}));
    }
    // The signal is sent by hand because the menu isn't really popped up, and whoever prepares its
    // entries for the selected row waits for it. Select the row first.
    static void choose(TBaseViewGridForm& list, const char* command) {
        QMenu* options = list.findChild<TQORSmoothMenu*>()->OptionsMenu()->menu();
        Q_EMIT options->aboutToShow();
        Click(list, command);
    }
    // The first argument may be any SQL expression, the second a list with its quotes. The values
    // come in the order of the subjects, not of the list.
    static QStringList stored(const char* what, const char* subjects) {
        return db1
            .Query(
                QString("SELECT %1 FROM Planner WHERE Subject IN (%2) ORDER BY Subject").arg(QLatin1String(what), QLatin1String(subjects)))
            .texts();
    }

    inline static const QDate today = QDate::currentDate();
    Session session;
};

TEST_F(Tasks, ListsWhatIsToBeDone) {
    TBaseViewGridForm& list = open();
    EXPECT_EQ(subjects(list), QStringList({"Call Ann", "Call Bob"}));
    // The visit makes tomorrow bold in the month index; the day after has nothing.
    for (const int day : {1, 2})
        EXPECT_EQ(list.findChild<PlannerMonthIndex*>()->dateTextFormat(today.addDays(day)).fontWeight() == QFont::Bold, day == 1)
            << "is busy";
    show(list, "rbAppointmentsAndTasks");
    EXPECT_EQ(subjects(list), QStringList({"Call Ann", "Call Bob", "Forgotten", "Visit"}));
    shoot(list, "tasks");
    // Changed behind the form's back; choosing the filter that follows makes it read the rows
    // again.
    db1.Execute("UPDATE Planner SET UserOwner = 'ANNA' WHERE Subject = 'Call Ann'");
    show(list, "rbTodaysTasks");
    // The asterisk lists the calls of both owners. The user comes last, so the past due tasks
    // below are his own.
    for (const auto& [whose, tasks] : {std::pair{"ANNA", "Call Ann"}, {"*", "Call Ann, Call Bob"}, {"demo", "Call Bob"}}) {
        list.findChild<TQORPanel*>("pdcbUser")->SetEditText(QLatin1String(whose));
        EXPECT_EQ(subjects(list).join(", "), tasks) << whose;
    }
    callInAnHour();
    show(list, "rbPastDue");
    EXPECT_EQ(subjects(list), QStringList({"Forgotten"}));
    EXPECT_EQ(&open(), &list);
}

// The program stays open overnight.
TEST_F(Tasks, OfOthersAreForWhoMayChangeThem) {
    // Levels 0 and 1 allow another name to be entered, 2 and 3 don't, in the task list and in the
    // calendar alike.
    for (const auto& [level, may] : {std::pair{0, true}, {1, true}, {2, false}, {3, false}}) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'PLANNER'").arg(level));
        QORSecurityManager.Initialize();
        for (const char* screen : {"TASKLIST", "AA01"}) {
            OpenScreen({.screen = QLatin1String(screen)});
            EXPECT_EQ(g_wq.CurrentForm()->findChild<TQORPanel*>("pdcbUser")->edit()->isEnabled(), may) << screen << level;
            g_wq.CurrentForm()->close();
        }
        // Closed forms wait for their deletion, and opening a screen again would give the old form
        // with the rights of the level before. The deletions are therefore carried out here.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

TEST_F(Tasks, AreTodaysAfterMidnight) {
    TBaseViewGridForm& list = open();
    // The day is chosen first and then declared over. A list on yesterday moves on to today and
    // shows the calls; one on the day three days back keeps it and still shows "Forgotten".
    const auto dayOver = [&list](int shown) {
        Q_EMIT list.findChild<PlannerMonthIndex*>()->daySelected(today.addDays(shown));
        recordChanges.Tell(DayOver, DateText(today.addDays(-1)));
        return subjects(list);
    };
    EXPECT_EQ(dayOver(-1), QStringList({"Call Ann", "Call Bob"}));
    EXPECT_EQ(dayOver(-3), QStringList({"Forgotten"})) << "a day that somebody has chosen";
}

// Whom somebody has to look after is planned by itself, and stands in the list for who wants to see it there.
TEST_F(Tasks, IncludePlannedContacts) {
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')");
    db1.Execute("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES "
                "('00000002', '00000001', 'Works')");
    // The row for "Contact Carl Poe" comes from this insert with its Auto_Planning, not from
    // add(). Customer and division go in before it, since it refers to them.
    db1.Execute("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, UserOwner, "
                "Auto_Planning) VALUES ('00000003', '00000002', 'Carl', 'Poe', 'demo', '30')");
    // Without this the calls could turn red in the last minute of the day and spoil the check for
    // a list without red.
    callInAnHour();
    TBaseViewGridForm& list = open();
    EXPECT_FALSE(subjects(list).contains("Contact Carl Poe"));
    list.findChild<QCheckBox*>("chkAutoPlanner")->click();
    EXPECT_TRUE(subjects(list).contains("Contact Carl Poe"));
    EXPECT_FALSE(showsRed(list)) << "there is all day for it";
    show(list, "rbAppointmentsAndTasks");
    EXPECT_TRUE(subjects(list).contains("Forgotten"));
    // The same check finds red once "Forgotten" is listed, so its answer of false above means
    // something.
    EXPECT_TRUE(showsRed(list));
}

// One is done by a double click; two of a kind are done at once, each with its own words and about its own person.
TEST_F(Tasks, AreDone) {
    TBaseViewGridForm& list = open();
    show(list, "rbAppointmentsAndTasks");
    select(list, "Forgotten");
    Click(list, "Select");
    TBForm* editor = g_wq.CurrentForm();
    ASSERT_EQ(editor->GetScreenID(), "AG02");
    Click(*editor, "Save");
    EXPECT_EQ(subjects(list), QStringList({"Call Ann", "Call Bob", "Visit"})) << "the list follows";

    // A follow-up and an appointment have different event codes, so they are refused together. The
    // two calls share FU and are completed by a single Save.
    check(list, {"Call Ann", "Visit"});
    session.answers.expect("Can only mass complete tasks of the same event and type");
    select(list, "Call Ann");
    choose(list, "Complete Suggested Task");

    check(list, {"Call Ann", "Call Bob"});
    choose(list, "Complete Suggested Task");
    Click(*g_wq.CurrentForm(), "Save");
    EXPECT_EQ(subjects(list), QStringList({"Visit"}));

    // The list isn't told, so it still offers "Visit". Trying to complete it brings the message,
    // and the row then leaves the list without an entry in History.
    db1.Execute("UPDATE Planner SET IsCompleted = 1"); // a colleague was faster
    session.answers.expect("This calendar item is done already");
    Click(list, "Select");
    EXPECT_EQ(subjects(list), QStringList());
    // Each entry has the employee and comment of its own task, though both calls went through one
    // editor.
    EXPECT_EQ(db1.Query("SELECT Employee_ID + Comment FROM History ORDER BY Comment").texts(),
              QStringList({"00000007About Call Ann", "00000008About Call Bob", "00000008About Forgotten"}));
}

TEST_F(Tasks, OpenForWhatTheCommandSays) {
    TBaseViewGridForm& list = open();
    show(list, "rbAppointmentsAndTasks");
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Call Ann", "Complete Suggested Task", "Complete Calendar Item"},
        {"Call Ann", "Reschedule Task", "Reschedule Task"},
        {"Call Ann", "Schedule as Appointment", "Convert task to appointment"},
        {"Visit", "Edit Appointment", "Edit Appointment Item"}};
    // The editor is deleted unsaved, so "Call Ann" is unchanged and can serve for three commands.
    // The title is compared up to the first " - ".
    for (const auto& [subject, command, title] : cases) {
        select(list, subject);
        choose(list, command);
        TBForm* editor = g_wq.CurrentForm();
        EXPECT_EQ(editor->windowTitle().section(" - ", 0, 0), title) << command;
        delete editor;
    }
}

TEST_F(Tasks, MoveToOtherDays) {
    TBaseViewGridForm& list = open();
    show(list, "rbAppointmentsAndTasks");
    check(list, {"Call Ann", "Forgotten", "Visit"});
    select(list, "Call Ann");
    // The visit is an appointment and keeps its date; the message has to name it and nothing else.
    session.answers.expect("These items keep their date:\r\rVisit");
    {
        const InNextDialog days([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            shoot(form, "change_dates");
            form.findChild<QRadioButton*>("rbDelta")->click();
            Type(form, "qorndelta", "-2");
            Click(form, "Save");
        });
        choose(list, "Reschedule Task");
    }
    const auto at = [](int days) { return DateText(today.addDays(days)) + QString(" 23:59:00"); };
    // Styles 101 and 108 give month/day/year and the time with seconds, as at() writes them.
    // Moving by -2 brings today to -2 and -3 to -5, and the time of 23:59 stays.
    const char* time = "CONVERT(varchar, DatetimeSuggested, 101) + ' ' + CONVERT(varchar, DatetimeSuggested, 108)";
    EXPECT_EQ(stored(time, "'Call Ann', 'Forgotten', 'Visit'"), QStringList({at(-2), at(-5), at(1)}));
    EXPECT_EQ(list.viewGridSQL().ColumnCheckCount(), 0) << "else they would be deleted with others";

    check(list, {"Call Ann", "Forgotten"});
    const QString moved = DateText(today.addDays(9)) + " 08:00:00";
    session.answers.expect("These items keep their date:\r\rForgotten");
    {
        const InNextDialog day([&](QDialog& dialog) {
            // This happens after the dialog has opened and before Save. The colleague's new time
            // must win, so "Forgotten" is named in the message and stays at 08:00 nine days ahead,
            // while "Call Ann" goes to the fourth day.
            db1.Execute(QString("UPDATE Planner SET DatetimeSuggested = '%1' WHERE Subject = 'Forgotten'").arg(moved)); // by a colleague
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "qordtset", DateText(today.addDays(4)));
            Click(form, "Save");
        });
        choose(list, "Reschedule Task");
    }
    EXPECT_EQ(stored(time, "'Call Ann', 'Forgotten'"), QStringList({at(4), moved}));
}

TEST_F(Tasks, AreDeleted) {
    db1.Execute("UPDATE Planner SET EventCode = 'PF' WHERE Subject = 'Call Ann'");
    TBaseViewGridForm& list = open();
    // "Call Bob" is selected but not checked, and must survive: deleting goes by the checks. The
    // check of "Call Ann" is taken back because its event code is PF, which leaves nothing to
    // delete.
    select(list, "Call Bob");
    check(list, {"Call Ann"});
    session.answers.expect("Please select at least one item to delete");
    choose(list, "Delete Selected Task(s)");
    EXPECT_EQ(list.viewGridSQL().ColumnCheckCount(), 0) << "a planned contact can't be deleted here";
    check(list, {"Call Ann", "Call Bob"});
    {
        // A second connection plays the colleague, because the lock has to belong to somebody
        // else. The lock is declared after the connection and so is released before it closes.
        TQORDatabase colleague;
        colleague.DSNConnect(session.source(), "demo", "demo");
        RowLock writes(colleague);
        ASSERT_TRUE(writes.Take("Planner", stored("PlannerKey", "'Call Bob'").value(0)));
        session.answers.expect("is in use by demo in \"Complete Calendar Item\"");
        choose(list, "Delete Selected Task(s)");
        EXPECT_EQ(stored("Subject", "'Call Bob'").size(), 1);
    }
    // The checks have outlived the refusal, so the command can be repeated without setting them
    // again. "Call Bob" goes, and "Call Ann" stays although it was checked too.
    choose(list, "Delete Selected Task(s)");
    EXPECT_EQ(subjects(list), QStringList({"Call Ann"}));
    // Here the stored procedure is called directly, past the list and its checks: it has to keep a
    // planned contact by itself.
    db1.Execute(QString("EXECUTE DELETE_PLANNER ") + stored("PlannerKey", "'Call Ann'").value(0));
    Click(list, "Refresh");
    EXPECT_EQ(subjects(list), QStringList({"Call Ann"})) << "a planned contact isn't forgotten, whichever list deletes";
}
