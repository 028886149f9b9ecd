/*
 * Drives the calendar screen AA01 through its daily, weekly and monthly pages and compares what
 * they show with rows of the Planner table. Appointments are written by SQL or through the form's
 * own dialogs. The form hears of changes by recordChanges and the event loop, and the fixture
 * turns its items into short strings. Clicks on time boxes, items and labels lead to further
 * screens, which are recognised by their IDs. The tests choose owner, page and day on one open
 * form before they read from it.
 */
#include "agenda/screens.h"
#include "controls/fields/combo.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "core/sql.h"
#include "history/screens.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "support/changes.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

// Gives the tests one employee, 00000007, whom the added appointments refer to. The helpers are
// static: the form is handed to them, and the database is reached through the global db1.
class Calendar : public testing::Test {
protected:
    Calendar() {
        RegisterHistoryScreens();
        RegisterAgendaScreens();
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) "
                    "VALUES ('00000007', 'Ann', 'Lee', '1')");
    }

    // Zero minutes make a suggested task instead of an appointment: DatetimeActual becomes NULL
    // while DatetimeSuggested keeps the time. An alarm is set to the very start. Subject and user
    // go between SQL quotes as they are, so they must not contain an apostrophe.
    static void add(const char* subject, const QDateTime& time, int minutes, const char* user = "demo", bool alarm = false) {
        db1.Execute(QString("EXECUTE PLANNER_INSERT @Subject = '%1', @UserOwner = '%2', @EventCode = 'AP', "
                            "@DatetimeSuggested = %3, "
                            "@DatetimeActual = %4, @DurationMinutes = %5, @EmployeeKey = '00000007', @DatetimeAlarm = %6")
                        .arg(QLatin1String(subject), QLatin1String(user), SQLDateTime(time), minutes ? SQLDateTime(time) : "NULL")
                        .arg(minutes)
                        .arg(alarm ? SQLDateTime(time) : "NULL"));
    }
    // The form is taken from the window queue after opening, so a second call gives the calendar
    // that is open already, and references to it stay good.
    static TBForm& open() {
        OpenScreen({.screen = "AA01"});
        return *g_wq.CurrentForm();
    }
    static PlannerPages& pages(TBForm& calendar) { return *calendar.findChild<PlannerPages*>(); }
    // The date is set on the page that was just chosen. Without a page the daily one is meant,
    // which is why a bare day is enough to get from the month to a single day.
    static void go(TBForm& calendar, const QDate& day, PlannerPages::Page page = PlannerPages::Daily) {
        pages(calendar).setPage(page);
        pages(calendar).setDate(day);
    }
    // The weekday is that of the start, and hours count to 24: 90 minutes from one in the
    // afternoon on a Sunday read "Sun 13:00-14:30 Long". The items keep the order of the view, so
    // the expected lists check the sorting too.
    static QStringList shown(PlannerView& view) {
        QCoreApplication::processEvents(); // the news of what was stored
        QStringList all;
        for (const PlannerItem& item : view.items())
            all.append(item.start.toString("ddd h:mm-") + item.end.toString("h:mm ") + item.caption);
        return all;
    }
    // A failed assertion leaves just this helper, and the calling test goes on. The label is asked
    // whether it is visible relative to the form, so one that the form has hidden for the current
    // selection can't be clicked by mistake.
    static void click(TBForm& calendar, const char* label) {
        auto* link = calendar.findChild<TQORHoverLabel*>(QLatin1String(label));
        ASSERT_TRUE(link->isVisibleTo(&calendar)) << label;
        QTest::mouseClick(link, Qt::LeftButton);
    }
    static QString text(TBForm& calendar, const char* label) { return calendar.findChild<QLabel*>(QLatin1String(label))->text(); }

    // As a member it is constructed before the constructor's body, which already writes to db1,
    // and it outlives the body of the test.
    Session session;
};

// A week that lies in two months shows all its days, Sunday first.
TEST_F(Calendar, ShowsDayWeekAndMonth) {
    // The week runs from 29 March to 4 April, so the appointment on Wednesday, 1 April, belongs to
    // the same week but to the next month.
    const QDate sunday(2026, 3, 29);
    TBForm& calendar = open();
    EXPECT_FALSE(calendar.findChild<QWidget*>("lblSync")->isEnabled()) << "he has no calendar there";
    // The flag is set after the form was opened, so the later click on lblSync also shows that the
    // label follows the flag without a new form.
    User.MSOutlookAccessOK = true;
    add("Short", sunday.startOfDay().addSecs(9 * 3600), 20, "demo", true);
    add("Long", sunday.startOfDay().addSecs(13 * 3600), 90);
    add("April", QDate(2026, 4, 1).startOfDay(), 30);
    add("Of another", sunday.startOfDay().addSecs(10 * 3600), 30, "BOB", true);
    // At no length this is a task: it is missing from the items of the week and the day, and is
    // counted in lblPlannerTask instead.
    add("Task", sunday.startOfDay().addSecs(10 * 3600), 0);

    EXPECT_EQ(pages(calendar).page(), PlannerPages::Weekly);
    go(calendar, sunday, PlannerPages::Weekly);
    EXPECT_EQ(shown(pages(calendar).week()), QStringList({"Sun 9:00-9:20 Short", "Sun 13:00-14:30 Long", "Wed 0:00-0:30 April"}));
    shoot(calendar, "calendar_week");
    // Sunday has appointments and must be bold in the small month index; Monday has none and must
    // not be.
    for (const int day : {0, 1})
        EXPECT_EQ(pages(calendar).index().dateTextFormat(sunday.addDays(day)).fontWeight() == QFont::Bold, day == 0) << "is busy";
    // Activating the third item, the one of April, leads to its day: the daily view then holds 1
    // April though nobody set that date here.
    Q_EMIT pages(calendar).week().itemActivated(pages(calendar).week().items()[2]);
    EXPECT_EQ(shown(pages(calendar).day()), QStringList("Wed 0:00-0:30 April"));
    go(calendar, sunday);
    EXPECT_EQ(shown(pages(calendar).day()), QStringList({"Sun 9:00-9:20 Short", "Sun 13:00-14:30 Long"}));
    EXPECT_NE(pages(calendar).day().items()[0].color, pages(calendar).day().items()[1].color) << "one has an alarm";
    {
        // It has to exist before the click, since it collects the openings of the named screen
        // while it is in scope.
        const Opened desktop({"CALENDARSYNC"});
        click(calendar, "lblSync");
        EXPECT_EQ(desktop.size(), 1);
    }
    // Kept for the comparison at the end, where an appointment of somebody else has an alarm and
    // yet must have this colour.
    const QColor withoutAlarm = pages(calendar).day().items()[1].color;
    EXPECT_EQ(text(calendar, "lblAppointment"), "2 appointments");
    EXPECT_EQ(text(calendar, "lblPlannerTask"), "One suggested task");
    {
        const Opened lists({"TS01"});
        click(calendar, "lblPlannerTask");
        EXPECT_EQ(lists[0].owner + u' ' + lists[0].detail, "demo 03/29/2026");
    }
    shoot(calendar, "calendar_day");
    go(calendar, sunday, PlannerPages::Monthly);
    // Two days have something, and each gives one entry for appointments and one for tasks: 29
    // March comes first with "2 Appts", and 1 April ends the list with "No Tasks".
    ASSERT_EQ(pages(calendar).month().items().size(), 4u);
    EXPECT_EQ(pages(calendar).month().items()[0].text, "2 Appts");
    EXPECT_EQ(pages(calendar).month().items()[3].text, "No Tasks");
    // The Saturday before is empty, which checks the wording for none after that for one and for
    // several.
    go(calendar, sunday.addDays(-1));
    EXPECT_EQ(text(calendar, "lblAppointment") + ", " + text(calendar, "lblPlannerTask"), "No appointments, No tasks");
    go(calendar, sunday, PlannerPages::Monthly);
    shoot(calendar, "calendar_month");
    go(calendar, QDate(2026, 3, 4), PlannerPages::Monthly);
    EXPECT_EQ(pages(calendar).month().items().size(), 4u) << "April's first days are on the page of March";
    EXPECT_EQ(&open(), &calendar);
    EXPECT_EQ(db1.Query("EXECUTE PLANNER_COUNTCALENDAR_RANGE '03/29/2026', '04/01/2026', 'demo'").texts(),
              QStringList({"03/29/2026", "04/01/2026"}))
        << "the last day is marked, too";
    go(calendar, sunday);
    // The other owner's single appointment replaces the two of the user. The date stays where it
    // was, so the same Sunday is read.
    calendar.findChild<TQORCombo*>("pdcbUser")->SetEditText("BOB");
    ASSERT_EQ(shown(pages(calendar).day()), QStringList("Sun 10:00-10:30 Of another"));
    EXPECT_EQ(pages(calendar).day().items()[0].color, withoutAlarm) << "nobody hears the alarms of others";
    EXPECT_FALSE(calendar.findChild<QWidget*>("lblSync")->isEnabled()) << "this desktop's calendar is the user's";
}

// What was planned for a candidate is a task again without its time; what is done isn't done twice.
TEST_F(Calendar, KnowsWhatAnAppointmentIs) {
    const QDate day(2026, 3, 4);
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000002', '00000001', 'Works') "
                "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('00000003', '00000002', 'Carl', 'Poe') "
                "INSERT INTO OrderMaster (Order_ID, OrderType) VALUES ('00000005', 'C')");
    TBForm& calendar = open();
    // The asterisk stands for the appointments of all users, which is why the text of an item has
    // to begin with its owner.
    calendar.findChild<TQORCombo*>("pdcbUser")->SetEditText("*");
    go(calendar, day);
    PlannerDays& view = pages(calendar).day();
    // Each case changes a fresh appointment and names what must follow. An empty text fits
    // anything, as every string starts with it. An empty left means the row is gone; "some day"
    // means it stays without a time, and a date means that it was not touched because deleting
    // isn't offered.
    const struct {
        const char *change, *text, *offers, *opens, *left; // by a double click, and once it is deleted
        int level = 0;                                     // of his right to change appointments
    } cases[] = {{"EventCode = 'FU', Comment = 'Be kind', ContactKey = '00000003', CustomerKey = '00000001'",
                  "User: demo<br>FU - Be kind<br>Follow-up<br>Employee: Ann Lee<br>Customer: Acme<br>Contact: Carl Poe",
                  "Complete Appointment, Edit Appointment, Delete Appointment", "AG02", ""},
                 {"OrderKey = '00000005'", "User: demo<br>AP<br>", "Complete Appointment, Edit Appointment, Delete Appointment", "AG02",
                  "Visit, some day"},
                 {"IsCompleted = 1", "", "Edit Appointment, Delete Appointment", "AG03", ""},
                 {"EventCode = 'PF'", "", "Complete Appointment, Edit Appointment", "AG02", "Visit, 03/04/2026"},
                 {"EventCode = 'AP'", "", "Edit Appointment", "AG02", "Visit, 03/04/2026", 2}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.change);
        db1.Execute("DELETE FROM Planner");
        add("Visit", QDateTime(day, QTime(10, 0)), 30, "demo", true);
        // Every case writes its level, 0 unless given, so the restriction of one can't reach the
        // next. The change has no WHERE because the table holds just the one row added above.
        db1.Execute(
            QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'AG03' UPDATE Planner SET ").arg(each.level) +
            QLatin1String(each.change));
        // Rights are read anew after the table was changed. The form has to be told about Planner
        // as well, since plain SQL announces nothing to it.
        QORSecurityManager.Initialize();
        recordChanges.Tell("Planner");
        ASSERT_EQ(shown(view), QStringList("Wed 10:00-10:30 Visit"));
        EXPECT_TRUE(view.items()[0].text.startsWith(QLatin1String(each.text))) << view.items()[0].text.toStdString();
        // A single click marks the item, and the labels that are then visible are what is offered
        // for it. Their order in the loop is the order in the expected text.
        QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.itemBox(0).center());
        QStringList offered;
        for (const char* label : {"lblCompleteSuggestedTask", "lblEditAppointment", "lblDeleteTask"})
            if (auto* link = calendar.findChild<TQORHoverLabel*>(QLatin1String(label)); link->isVisibleTo(&calendar))
                offered += link->text();
        EXPECT_EQ(offered.join(", "), each.offers);
        Q_EMIT view.itemActivated(view.items()[0]);
        EXPECT_EQ(g_wq.CurrentForm()->GetScreenID(), each.opens);
        // Deleting takes effect at once, so the editor is gone before the appointment itself is
        // deleted from the calendar.
        delete g_wq.CurrentForm();
        if (offered.contains("Delete Appointment")) click(calendar, "lblDeleteTask");
        // The alarm steps in for a missing time, so "some day" comes out only if both are NULL: a
        // task that kept its alarm would fail.
        EXPECT_EQ(
            db1.ExecuteCommand(
                "SELECT Subject + ', ' + ISNULL(CONVERT(varchar, ISNULL(DatetimeActual, DatetimeAlarm), 101), 'some day') FROM Planner"),
            each.left);
    }
}

TEST_F(Calendar, GoesOnToTheNextDayAtMidnight) {
    TBForm& calendar = open();
    const QDate today = QDate::currentDate();
    // A calendar on yesterday follows to today, as max(-1, 0) is 0. One that shows a day five days
    // ahead was put there on purpose and stays.
    for (const int shown : {-1, 5}) {
        go(calendar, today.addDays(shown), PlannerPages::Weekly);
        recordChanges.Tell(DayOver, DateText(today.addDays(-1)));
        QCoreApplication::processEvents();
        EXPECT_EQ(pages(calendar).date(), today.addDays(std::max(shown, 0)));
    }
}

TEST_F(Calendar, TakesAndChangesAppointments) {
    const QDate day(2026, 3, 4);
    TBForm& calendar = open();
    auto& whose = *calendar.findChild<TQORCombo*>("pdcbUser");
    whose.SetEditText("BOB");
    go(calendar, day.addDays(-1));
    PlannerDays& view = pages(calendar).day();
    // Created before the first write, so that its text holds just what the dialog stores.
    const Changes changes(session.database);
    // The time comes from this click on 3 March and the day from the next one in the month:
    // together they make the 10:30 on 4 March that the dialog starts with.
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.timeBox(QDateTime(day.addDays(-1), QTime(10, 30))).center());
    go(calendar, day.addDays(-1), PlannerPages::Monthly);
    PlannerView& month = pages(calendar).month();
    QTest::mouseClick(month.viewport(), Qt::LeftButton, {}, month.timeBox(day.startOfDay()).center());
    {
        // It must be waiting before the label is clicked, because the dialog is answered while
        // that click is still being handled.
        const InNextDialog dialog([](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            EXPECT_EQ(form.fieldNamed(u"dtStart")->GetEditText(), "03/04/2026 10:30 AM") << "another day, the same time";
            Type(form, "subject", "Ann's visit");
            Type(form, "dtStart", "03/04/2026");
            form.fieldNamed(u"dtStart")->SetEditText("03/04/2026 10:45 AM");
            form.fieldNamed(u"dtStart")->leave(); // the end moves with it
            TQORPanel& end = *form.fieldNamed(u"dtEnd");
            // The first end lies before the beginning, the second after it; leaving an unchanged
            // beginning must correct neither. The order matters: 11:00 remains, which makes 15
            // minutes from 10:45, and the alarm ten minutes ahead falls on 10:35.
            for (const char* typed : {"03/04/2026 09:00 AM", "03/04/2026 11:00 AM"}) {
                end.SetEditText(typed);
                end.leave();
                form.fieldNamed(u"dtStart")->leave();
                EXPECT_EQ(end.GetEditText(), typed) << "whoever only looks at the beginning moves nothing";
            }
            form.fieldNamed(u"alarm")->SetEditText("10 Minutes");
            shoot(form, "add_appointment");
            Click(form, "Save");
        });
        click(calendar, "lblAddAppointment");
    }
    pages(calendar).setPage(PlannerPages::Daily);
    ASSERT_EQ(shown(view), QStringList({"Wed 10:45-11:00 Ann's visit"}));
    // The owner is BOB, whose calendar is shown, and not the user who typed it. Suggested and
    // actual time are equal for a new appointment.
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new Planner: PlannerKey 00000001, UserOwner BOB, Subject Ann's visit, DatetimeSuggested 2026-03-04 10:45,
            DatetimeActual 2026-03-04 10:45, DatetimeAlarm 2026-03-04 10:35, DurationMinutes 15)"));

    const auto select = [&] { QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.itemBox(0).center()); };
    select();
    EXPECT_EQ(text(calendar, "lblSelectedItem"), "Item: Ann's visit");
    // A click on an empty hour takes the mark away, and the labels that need an item go with it.
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.timeBox(QDateTime(day, QTime(9, 0))).center());
    EXPECT_TRUE(calendar.findChild<QWidget*>("lblEditAppointment")->isHidden()) << "none is marked any more";
    select();
    click(calendar, "lblEditAppointment");
    TBForm* editor = g_wq.CurrentForm();
    ASSERT_EQ(editor->GetScreenID(), "AG03");
    editor->fieldNamed(u"pddtActualDateTime")->SetEditText("03/05/2026 09:00 AM");
    editor->fieldNamed(u"etime")->SetEditText("03/05/2026 10:00 AM");
    Click(*editor, "Save");
    EXPECT_EQ(shown(view), QStringList()) << "it has moved to the next day";
    pages(calendar).setPage(PlannerPages::Monthly);
    QTest::mouseClick(month.viewport(), Qt::LeftButton, {}, month.timeBox(day.addDays(1).startOfDay()).center());
    EXPECT_EQ(text(calendar, "lblAppointment"), "One appointment");
    go(calendar, day.addDays(1));
    ASSERT_EQ(shown(view), QStringList({"Thu 9:00-10:00 Ann's visit"}));

    select();
    click(calendar, "lblCompleteSuggestedTask");
    EXPECT_EQ(g_wq.CurrentForm()->GetScreenID(), "AG02");
    // Leaving the editor without saving completes nothing, so the appointment is still there to be
    // deleted below.
    delete g_wq.CurrentForm();
    select();
    {
        // Holds the record for as long as the block lasts; the key is the PlannerKey reported for
        // the new appointment. Deleting is refused with the expected message and the item stays,
        // and after the block the same click succeeds.
        const OtherDesk anna("Planner", "00000001");
        session.answers.expect("is in use by ANNA");
        click(calendar, "lblDeleteTask");
        EXPECT_EQ(shown(view).size(), 1);
    }
    click(calendar, "lblDeleteTask");
    EXPECT_EQ(shown(view), QStringList());
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Planner"), "0");
}
