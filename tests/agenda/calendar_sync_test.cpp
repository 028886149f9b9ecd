/*
 * Drives the calendar screen from both ends: the tests change the Planner table by SQL or the
 * user's Calendar.ics through openCalendar() or as raw bytes, let the screen or a record change
 * carry the difference across, and read the other side back. The fixture supplies people,
 * addresses and two planned visits. Many checks repeat a run on the same input, since a second
 * pass must neither add rows nor change the file. The local settings decide whether finished, past
 * or deleted items leave the calendar.
 */
#include "agenda/screens.h"
#include "core/local_settings.h"
#include "platform/calendar.h"
#include "screens/history/planned_item.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "support/session.h"

#include <QFile>
#include <QTest>

// Carl's telephone number stands in the user's address book, and tomorrow somebody visits Ann.
class CalendarSync : public testing::Test {
protected:
    // The screens are registered first, because run() opens one by its name. The user's visit is
    // then stored twice, the second time for another owner, so Planner holds two rows while one
    // appointment is expected outside.
    CalendarSync() {
        RegisterAgendaScreens();
        for (const char* row : {"EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000007', 'Ann', 'Lee')",
                                "CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')",
                                "DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000002', '00000001', 'Works')",
                                "ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('00000003', '00000002', "
                                "'Carl', 'Poe')"})
            db1.Execute(QString("INSERT INTO ") + QLatin1String(row));
        // The bracketed id ties an address to a record: this one to contact 00000003, the next,
        // with -E, to employee 00000007. The last test finds its people by these addresses.
        saveContact({.customerId = "[Calvane:00000003]", .firstName = "Carl", .eMail = "carl@example.com"});
        saveContact({.customerId = "[Calvane-E:00000007]", .firstName = "Ann", .eMail = "ann@example.com"});
        PlannedItem visit{.subject = "Visit",
                          .comment = "Bring the contract",
                          .event = "FU",
                          .user = User.ID,
                          .suggested = tomorrow,
                          .actual = tomorrow,
                          .minutes = 60,
                          .alarm = tomorrow.addDays(-1)};
        visit.links[TQORContext::Employee] = "00000007";
        planner = InsertPlannedItem(visit);
        visit.user = "somebody";
        InsertPlannedItem(visit);
    }

    static void run() { OpenScreen({.screen = "CALENDARSYNC"}); }
    // An appointment that also carries the Complete category still counts here, so the size shows
    // whether it was removed, not whether it was done.
    static std::vector<Appointment> outside() { return openCalendar()->withCategory("Calvane Appointment"); }
    // A file that can't be opened gives an empty array, not a failure.
    static QByteArray file() {
        QFile calendar(GetReadWritePathUser() + "Calendar.ics");
        return calendar.open(QIODevice::ReadOnly) ? calendar.readAll() : QByteArray();
    }
    // Opening for writing truncates, so the content replaces whatever the last run wrote, and the
    // size check catches a partial write.
    static void restore(const QByteArray& content) { // the program ended before it could write
        QFile calendar(GetReadWritePathUser() + "Calendar.ics");
        ASSERT_TRUE(calendar.open(QIODevice::WriteOnly) && calendar.write(content) == content.size());
    }
    // The argument goes straight after FROM, so it may carry a WHERE clause. The result is text,
    // hence comparisons with "1".
    static QString count(const char* rows) { return db1.ExecuteCommand(QString("SELECT COUNT(*) FROM %1").arg(rows)); }

    // Members are built before the constructor body runs, so the session exists by the time the
    // body uses db1 and User.
    Session session;
    const QDateTime tomorrow{QDate::currentDate().addDays(1), QTime(9, 0)};
    QString planner;
};

TEST_F(CalendarSync, BringsWhatIsPlannedOnce) {
    run();
    ASSERT_EQ(outside().size(), 1u) << "of this user";
    const Appointment visit = outside().front();
    EXPECT_EQ(visit.subject, "Visit");
    // The Planner key in the location is what leads from an appointment back to its row.
    EXPECT_EQ(visit.location, "Calvane Appointment for Agenda item [" + planner + "]");
    EXPECT_EQ(visit.start, tomorrow);
    EXPECT_EQ(visit.end, tomorrow.addSecs(3600));
    EXPECT_EQ(visit.reminderMinutes, tomorrow.addDays(-1).secsTo(tomorrow) / 60); // 25 hours on one day of the year
    EXPECT_TRUE(visit.outOfOffice);
    const QByteArray before = file();
    run();
    // The second run must leave the same bytes, and the two rows are still the fixture's own: the
    // appointment isn't taken back in as a new one.
    EXPECT_EQ(file(), before);
    EXPECT_EQ(count("Planner"), "2");

    // Without its row the appointment is a leftover, and the steps below lift one reason for
    // keeping it after another: its text, its date, then the setting.
    db1.Execute("DELETE FROM Planner");
    Appointment past = visit;
    past.start = past.end = tomorrow.addDays(-9);
    openCalendar()->save(past);
    run();
    EXPECT_EQ(outside().size(), 1u) << "its comment stands nowhere else";
    past.body.remove("Bring the contract");
    past.start = past.end = QDate::currentDate().startOfDay();
    openCalendar()->save(past);
    run();
    EXPECT_EQ(outside().size(), 1u) << "it was today";
    // Midnight today less 60 seconds is 23:59 yesterday, the nearest minute that counts as past.
    past.start = past.end = past.start.addSecs(-60);
    openCalendar()->save(past);
    const auto& removes = Local::RemoveOldAppointments;
    StoreLocalConfig({removes.section, removes.key}, "0");
    run();
    EXPECT_EQ(outside().size(), 1u) << "he keeps what is past";
    StoreLocalConfig({removes.section, removes.key}, "1");
    run();
    EXPECT_TRUE(outside().empty());
}

// What he plans and deletes here happens there, too, without being asked for.
TEST_F(CalendarSync, FollowsThePlannerIfTheUserWantsIt) {
    const auto want = [](const Local::YesNo& setting) { StoreLocalConfig({setting.section, setting.key}, "1"); };
    // Nothing here calls run(): the change is announced under the row's key, and qWait(0) lets
    // pending events be handled before the appointments are counted.
    const auto follow = [this] {
        recordChanges.Tell("Planner", planner);
        QTest::qWait(0);
        return outside().size();
    };
    EXPECT_EQ(follow(), 0u);
    want(Local::SynchNewAppointments);
    EXPECT_EQ(follow(), 1u);
    Appointment visit = outside().front();
    // In the first round DeleteAppointments hasn't been switched on yet, so the appointment
    // outlives its lost date and 1 is left. The round then switches it on, and the second one
    // leaves 0. Giving the date back brings the count to 1 both times.
    for (const unsigned left : {1u, 0u}) {
        db1.Execute("UPDATE Planner SET DatetimeActual = NULL"); // a task again
        EXPECT_EQ(follow(), left);
        db1.Execute("UPDATE Planner SET DatetimeActual = DatetimeSuggested");
        want(Local::DeleteAppointments);
        EXPECT_EQ(follow(), 1u);
    }
    visit.categories += "Calvane Appointment Complete";
    openCalendar()->save(visit);
    db1.Execute("DELETE FROM Planner");
    EXPECT_EQ(follow(), 1u) << "he has reported what came of it";
    // Without the Complete category nothing protects the appointment, and announcing the already
    // deleted row once more is enough to remove it.
    visit.categories.removeLast();
    openCalendar()->save(visit);
    EXPECT_EQ(follow(), 0u);
}

// What was done here is done on his telephone, too.
TEST_F(CalendarSync, TellsWhatIsDone) {
    // Removal is off so that the completed appointment stays and its category can be read.
    const auto& removes = Local::RemoveCompletedAppointments;
    StoreLocalConfig({removes.section, removes.key}, "0");
    run();
    EXPECT_FALSE(outside().front().has("Calvane Appointment Complete"));
    db1.Execute("UPDATE Planner SET IsCompleted = 1");
    run();
    EXPECT_TRUE(outside().front().has("Calvane Appointment Complete"));
    const QByteArray marked = file();
    run();
    EXPECT_EQ(file(), marked);

    // The row is open again while the appointment still carries the Complete category, so the next
    // run takes it as a report from the calendar and completes the row.
    db1.Execute("UPDATE Planner SET IsCompleted = 0, EmployeeKey = NULL"); // about nobody: there is no history for it
    Appointment visit = outside().front();
    visit.body.prepend("Nobody came.\n");
    openCalendar()->save(visit);
    run();
    EXPECT_TRUE(db1.ExecuteCommand("SELECT Comment FROM Planner WHERE IsCompleted = 1 AND UserOwner = 'demo'").startsWith("Nobody came."));
    EXPECT_EQ(count("History"), "0");
    // The mark is still there, so the row is completed once more. Now it has an employee and gets
    // a history record, and the missing event code is filled with GC.
    db1.Execute("UPDATE Planner SET IsCompleted = 0, EmployeeKey = '00000007', EventCode = NULL");
    run();
    EXPECT_EQ(db1.ExecuteCommand("SELECT Event FROM History"), "GC") << "as the office proposes";
}

// The user ticks it as done and writes what came of it, on his telephone.
TEST_F(CalendarSync, KeepsWhatTheUserReports) {
    Configure(Key::CalendarSalesClassification, "1");
    run();
    Appointment visit = outside().front();
    visit.body.prepend("She signed.\n");
    visit.categories += {"Calvane Appointment Complete", "Calvane Appointment Sales"};
    openCalendar()->save(visit);
    // These bytes hold the report before any run has handled it. Restoring them replays the same
    // report against a database that already knows it.
    const QByteArray reported = file();
    const auto& removes = Local::RemoveCompletedAppointments;
    StoreLocalConfig({removes.section, removes.key}, "0");
    run();
    EXPECT_EQ(outside().size(), 1u) << "he keeps what is done";
    StoreLocalConfig({removes.section, removes.key}, "1");
    restore(reported);
    run();
    // FU comes from the planned item, 00000007 from its employee link, and the 1 at the end from
    // the Sales category.
    EXPECT_EQ(db1.Query("SELECT Event, Event_Method, AutoPlanningStatus, Employee_ID, SalesClassification FROM History").joined(0, "|"),
              "FU|P|YES|00000007|1|");
    EXPECT_TRUE(db1.ExecuteCommand("SELECT Comment FROM History").startsWith("She signed."));
    EXPECT_FALSE(db1.ExecuteCommand("SELECT Comment FROM History").contains("history comments here"));
    EXPECT_EQ(count("Planner WHERE IsCompleted = 1"), "1");
    EXPECT_TRUE(outside().empty());

    restore(reported);
    run();
    EXPECT_EQ(count("History"), "1") << "it was transferred before";
    EXPECT_TRUE(outside().empty());

    // The row is already completed and the text no longer matches its history. The added record
    // does say "He signed", but is dated seven days earlier, so it doesn't prove this report was
    // transferred and the appointment must stay. The array is copied first because replace() works
    // in place.
    restore(QByteArray(reported).replace("She signed", "He signed")); // another word, after it was done
    db1.Execute("INSERT INTO History (History_ID, Event_Method, Comment, Actual_DateTime) "
                "SELECT '00000099', 'P', REPLACE(Comment, 'She', 'He'), Actual_DateTime - 7 FROM History");
    run();
    EXPECT_EQ(outside().size(), 1u) << "only last week's visit has this text";
    // Its key has no row in Planner, so it stays although it is complete and removal is on.
    Appointment elsewhere{.location = "Calvane Appointment for Agenda item [99999999]",
                          .categories = {"Calvane Appointment", "Calvane Appointment Complete"},
                          .start = tomorrow,
                          .end = tomorrow};
    openCalendar()->save(elsewhere);
    run();
    EXPECT_EQ(outside().size(), 2u) << "it is another office's";
}

TEST_F(CalendarSync, TakesAppointmentsWithKnownPeople) {
    // No location is given, so nothing points to a Planner row. It lasts from 12:00 to 13:00,
    // three hours after the visit begins.
    Appointment lunch{.subject = "Lunch",
                      .body = "At noon",
                      .categories = {"Calvane Appointment"},
                      .start = tomorrow.addSecs(3 * 3600),
                      .end = tomorrow.addSecs(4 * 3600),
                      .reminderMinutes = 60};
    Appointment reunion = lunch;
    reunion.subject = "Reunion";
    reunion.body.clear();
    reunion.start = reunion.end = tomorrow.addDays(-9);
    openCalendar()->save(reunion); // it is long ago, and with nobody whom the agency knows
    openCalendar()->save(lunch);
    // The contact line is put into the file's text, and its address is what ties the lunch to
    // contact 00000003.
    restore(file().replace("SUMMARY:Lunch\r\n", "SUMMARY:Lunch\r\nCONTACT:carl@example.com\r\n"));
    // Taken before the first run, so it lacks the visit and anything a run adds to the lunch. Each
    // restore makes the screen meet the lunch as if for the first time, and it must recognise the
    // row it already made.
    const QByteArray before = file();
    QObject list;
    int told = 0;
    recordChanges.Listen(&list, "Planner", [&told](const QString&, QObject*) { ++told; });
    for (int i = 0; i < 2; ++i) {
        run();
        // Listeners may hear of the change only once events are handled, hence the wait. By round
        // i at least i + 1 calls must have come.
        EXPECT_TRUE(QTest::qWaitFor([&] { return told > i; }));
        EXPECT_EQ(count("Planner WHERE Subject = 'Lunch' AND ContactKey = '00000003' AND DurationMinutes = 60 AND "
                        "DATEDIFF(minute, DatetimeAlarm, DatetimeActual) = 60"),
                  "1");
        // The visit, which the run brings again, the lunch and the reunion.
        EXPECT_EQ(outside().size(), 3u);
        restore(before);
    }

    // Counted from tomorrow, the weekly reunion falls on days -9, -2 and +5, so one is still to
    // come and it is planned, once over two runs.
    restore(QByteArray(before).replace("SUMMARY:Reunion\r\n", "SUMMARY:Reunion\r\nCONTACT:carl@example.com\r\nRRULE:FREQ=WEEKLY\r\n"));
    run();
    run();
    EXPECT_EQ(count("Planner WHERE Subject = 'Reunion'"), "1");
    EXPECT_EQ(outside().size(), 3u) << "it takes place again next week";

    // A new subject and Ann's address make this a different appointment. She is an employee, so
    // EmployeeKey is filled and ContactKey stays null, and the second round must not add another
    // row.
    for (int i = 0; i < 2; ++i) {
        restore(QByteArray(before).replace("carl@", "ann@").replace("SUMMARY:Lunch", "SUMMARY:Dinner"));
        run();
    }
    EXPECT_EQ(count("Planner WHERE Subject = 'Dinner' AND EmployeeKey = '00000007' AND ContactKey IS NULL"), "1");
}
