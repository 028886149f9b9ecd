/*
 * Checks when reminders, the UT35 forms, appear for due appointments and what their buttons do to
 * the Planner table. The constructor opens REMINDERS, and the tests then call RemindOfNext by hand
 * instead of waiting for a clock, which brings one new reminder at most. Start and alarm are set
 * apart from each other, nearly everywhere relative to the last midnight, so that a reminder is
 * due at any hour of the day. The answers are read back from DatetimeAlarm or from the list of
 * open forms.
 */
#include "agenda/reminders.h"

#include "agenda/screens.h"
#include "controls/fields/combo.h"
#include "controls/planner/planner_pages.h"
#include "core/dates.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "core/sql.h"
#include "history/screens.h"
#include "screens/openers.h"
#include "screens/session/security.h"
#include "support/files.h"
#include "support/own_programs.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QDialog>
#include <QLabel>
#include <QMenu>
#include <QPushButton>
#include <QScreen>
#include <QTemporaryDir>

class Reminders : public testing::Test {
protected:
    Reminders() {
        RegisterHistoryScreens();
        RegisterAgendaScreens();
        OpenScreen({.screen = "REMINDERS"});
    }

    // Today, five minutes after midnight, unless told otherwise.
    static void add(const char* subject, const QDateTime& alarm, int minute = 5, const char* user = "demo") {
        db1.Execute(QString("EXECUTE PLANNER_INSERT @Subject = '%1', @UserOwner = '%2', @EventCode = 'AP', @Comment = "
                            "'Bring the papers', "
                            "@DatetimeSuggested = %3, @DatetimeActual = %3, @DurationMinutes = 30, @DatetimeAlarm = %4")
                        .arg(QLatin1String(subject), QLatin1String(user), SQLDateTime(midnight.addSecs(60 * minute)), SQLDateTime(alarm)));
    }
    // Other screens may be open too, so the forms are sorted out by their ID. The subjects stand
    // in the order of the window queue.
    static QStringList shown() {
        QStringList subjects;
        for (TBForm* form : g_wq.forms())
            if (form->GetScreenID() == u"UT35") subjects.append(form->findChild<QLabel*>("Subject")->text());
        return subjects;
    }
    static QStringList next() {
        RemindOfNext();
        return shown();
    }
    // A missing reminder throws instead of returning null, so the test ends with a message and not
    // with a crash in the middle of a click.
    static TBForm& reminder() {
        TBForm* form = OpenScreenWithID("UT35");
        return form ? *form : throw std::runtime_error("No reminder");
    }
    static TQORCombo& snoozeTime() { return *reminder().findChild<TQORCombo*>("snoozetime"); }
    static void press(const char* button) { reminder().findChild<QPushButton*>(QLatin1String(button))->click(); }
    // Reads without a condition, so it has a clear meaning just while one appointment is stored.
    // Style 120 writes the same form as "yyyy-MM-dd hh:mm:ss".
    static QString alarm() { return db1.ExecuteCommand("SELECT CONVERT(varchar, DatetimeAlarm, 120) FROM Planner"); }

    // Taken once at the start of the program, so all times of a run refer to the same day even if
    // it ends during the run.
    inline static const QDateTime midnight = QDate::currentDate().startOfDay();
    Session session;
};

TEST_F(Reminders, ComeOneByOneWhenTheyAreDue) {
    add("Later", midnight, 9);
    // The minutes are measured between the two midnights, because seven days are not 7 * 24 hours
    // when the clocks change in between; otherwise the start would miss midnight by an hour.
    add("First", midnight.addDays(-7), int(midnight.secsTo(midnight.addDays(-7)) / 60)); // it was a week ago, perhaps in another month
    // At forty days this is too old to be reminded of, while a week isn't. It must not appear in
    // any of the lists below.
    add("Long ago", midnight.addDays(-40), -40 * 24 * 60);
    add("Done", midnight);
    add("Not yet", midnight.addDays(1));
    add("Of another", midnight, 5, "jsmith");
    db1.Execute("UPDATE Planner SET IsCompleted = 1 WHERE Subject = 'Done'");

    EXPECT_EQ(next(), QStringList({"First"}));
    EXPECT_EQ(reminder().findChild<QLabel*>("Comment")->text(), "Bring the papers");
    EXPECT_EQ(reminder().findChild<QLabel*>("lblStart")->text(), DateTimeText(midnight.addDays(-7)));
    EXPECT_EQ(reminder().windowTitle(), "eReminder - " + DateTimeText(midnight.addDays(-7)));
    shoot(reminder(), "reminder");
    EXPECT_EQ(next(), QStringList({"First", "Later"}));
    // A further call adds nothing: the open reminders are not repeated, and the rest is done, too
    // old, not due or another user's.
    EXPECT_EQ(next(), QStringList({"First", "Later"}));
    EXPECT_FALSE(g_wq.form(1)->geometry().intersects(g_wq.form(2)->geometry()));
    press("bdismiss");
    EXPECT_EQ(next(), QStringList({"Later"}));
    reminder().close();
    EXPECT_EQ(next(), QStringList()) << "closed without an answer";
}

TEST_F(Reminders, SoundAsTheirUserWants) {
    const OwnPrograms programs;
    const QString heard = programs.filePath("heard"), own = programs.filePath("bell.wav"), usual = programs.filePath("AlarmBeep.wav");
    // The script under the player's name writes the path it is given into a file, so the test can
    // read what would have been heard.
    programs.Add("pw-play", "echo \"$1\" >> '" + heard.toUtf8() + "'\n");
    for (const QString& sound : {own, usual}) writeFile(sound, {});
    // The last line counts, with its line end. Until the script has run the file doesn't exist and
    // the answer is false, so EXPECT_SOON can ask again.
    const auto rings = [&heard](const QString& sound) {
        QFile file(heard);
        return file.open(QIODevice::ReadOnly) && file.readAll().endsWith(sound.toUtf8() + '\n');
    };
    SetApplicationPath(programs.path());
    StoreLocalConfig(Local::AlarmSound, own);
    add("First", midnight, 1);
    // A sound needs a new reminder, so there is a second appointment for the time after the user's
    // own file is gone. Then AlarmBeep.wav from the application path takes its place.
    add("Second", midnight, 2);
    next();
    EXPECT_SOON(rings(own));
    QFile::remove(own);
    next();
    EXPECT_SOON(rings(usual));
    // The path is global and would otherwise point the following tests to a directory that is
    // gone.
    SetApplicationPath({});
}

// Each can be read: they stand above one another, and then beside.
TEST_F(Reminders, LeaveRoomForOneAnother) {
    for (int minute = 0; minute < 5; ++minute) {
        add("Visit", midnight, minute);
        next();
    }
    // The first stands lowest and the second above it with the same right edge. The fifth no
    // longer finds room there and begins a new column to the left, at the height of the first.
    QList<QRect> places;
    for (const TBForm* form : g_wq.forms()) places += form->geometry();
    ASSERT_EQ(places.size(), 5);
    EXPECT_EQ(places[1].right(), places[0].right());
    EXPECT_LT(places[1].bottom(), places[0].top());
    EXPECT_LT(places[4].right(), places[0].left());
    EXPECT_EQ(places[4].bottom(), places[0].bottom());
}

TEST_F(Reminders, AreSnoozed) {
    // The start is 00:05, so ten minutes before it is 23:55 of the day before and five minutes
    // before it is midnight. A day and a week are counted from the start as well, not from the
    // moment of the click.
    const std::pair<const char*, QDateTime> cases[] = {{"10 minutes before start", midnight.addSecs(-5 * 60)},
                                                       {"5 minutes before start", midnight},
                                                       {"1 day", midnight.addDays(1).addSecs(5 * 60)},
                                                       {"1 week", midnight.addDays(7).addSecs(5 * 60)}};
    add("Visit", midnight);
    for (const auto& [choice, expected] : cases) {
        // An alarm put into the past is due again by itself, which the second case relies on.
        // After "1 day" the alarm lies ahead, and "1 week" would find no reminder without this.
        if (expected > midnight) db1.Execute(QString("UPDATE Planner SET DatetimeAlarm = %1").arg(SQLDateTime(midnight)));
        ASSERT_EQ(next(), QStringList({"Visit"})) << choice;
        EXPECT_EQ(snoozeTime().GetEditText(), "5 minutes") << "it has begun";
        snoozeTime().SetEditText(QLatin1String(choice));
        press("bsnooze");
        EXPECT_EQ(alarm(), expected.toString("yyyy-MM-dd hh:mm:ss")) << choice;
    }
    EXPECT_EQ(next(), QStringList());
    db1.Execute(QString("UPDATE Planner SET DatetimeAlarm = %1").arg(SQLDateTime(midnight)));
    ASSERT_EQ(next(), QStringList({"Visit"}));
    snoozeTime().SetEditText("2 hours");
    press("bsnooze");
    // Two hours, unlike a day, count from now: 7200 seconds, with a minute allowed for the run. It
    // is read before a second appointment is added, as alarm() expects one row.
    EXPECT_NEAR(QDateTime::currentDateTime().secsTo(QDateTime::fromString(alarm(), "yyyy-MM-dd hh:mm:ss")), 7200, 60);
    add("Tomorrow", midnight, 24 * 60 + 5);
    EXPECT_EQ(next(), QStringList("Tomorrow"));
    EXPECT_EQ(snoozeTime().GetEditText(), "5 minutes before start");
}

// A call is noted while it rings: the next letters go to the window that the note was opened from.
TEST_F(Reminders, LeaveTheKeyboardWhereItIs) {
    add("Visit", midnight);
    OpenScreen({.screen = "TASKLIST"});
    TBForm& tasks = *g_wq.CurrentForm();
    Front(tasks);
    TBForm& entry = Open({.screen = "HT02"});
    Front(entry);
    next();
    // The gap to the lower edge of the screen is 12 pixels, just as if neither of the two forms
    // were open.
    EXPECT_EQ(reminder().geometry().bottom() + 12, reminder().screen()->availableGeometry().bottom()) << "only others are in its way";
    EXPECT_EQ(g_wq.CurrentForm(), &entry);
    entry.close();
    EXPECT_EQ_SOON(QApplication::activeWindow(), &tasks);
}

TEST_F(Reminders, GiveWayToADialog) {
    add("Visit", midnight);
    next();
    QDialog dialog;
    dialog.setModal(true);
    dialog.show();
    EXPECT_FALSE(reminder().isVisible());
    dialog.hide();
    // Taken before closing, because a closed form is still there until its deletion is carried
    // out, and the second dialog must not bring it back when it hides.
    TBForm& answered = reminder();
    EXPECT_TRUE(answered.isVisible());
    answered.close();
    dialog.show();
    dialog.hide();
    EXPECT_FALSE(answered.isVisible()) << "until it is destroyed";
}

TEST_F(Reminders, WaitWhileSomethingElseIsAnswered) {
    add("Visit", midnight);
    QDialog dialog;
    dialog.setModal(true);
    dialog.show();
    EXPECT_EQ(next(), QStringList());
    dialog.hide();
    QMenu menu;
    menu.addAction("Save");
    menu.popup({});
    EXPECT_EQ(next(), QStringList()) << "it would close the menu";
    menu.hide();
    {
        // While the transaction is open no reminder may come; the end of the block ends it.
        const Transaction save;
        EXPECT_EQ(next(), QStringList());
    }
    const auto allow = [](int level) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'UT35'").arg(level));
        QORSecurityManager.Initialize();
    };
    allow(3);
    EXPECT_EQ(next(), QStringList()) << "he may have none";
    allow(0);
    // The same appointment comes at last, which shows that it was due all along and that none of
    // the refusals above used it up.
    EXPECT_EQ(next(), QStringList("Visit"));
}

// Whoever leaves the editor without completing the appointment is reminded again.
TEST_F(Reminders, OpenTheirAppointment) {
    add("Visit", midnight);
    next();
    press("bopen");
    ASSERT_EQ(g_wq.CurrentForm()->GetScreenID(), "AG02");
    // The reminder gives way to the editor and doesn't return while that is open, though the alarm
    // is still set.
    EXPECT_EQ(next(), QStringList());
    delete g_wq.CurrentForm();
    EXPECT_EQ(next(), QStringList({"Visit"}));
    press("bCalendar");
    EXPECT_EQ(g_wq.forms().size(), 2) << "beside the reminder";
    // Looks the calendar up among the open forms at each call, so EXPECT_SOON sees the present
    // colour. Dismissing takes the alarm away, and the item in the calendar has to lose the colour
    // that goes with it.
    const auto color = [] {
        for (const TBForm* form : g_wq.forms())
            if (auto* calendar = form->findChild<PlannerPages*>()) return calendar->week().items().at(0).color;
        return QColor();
    };
    const QColor rings = color();
    press("bdismiss");
    EXPECT_SOON(color() != rings);
    db1.Execute("UPDATE Planner SET DatetimeAlarm = DatetimeActual");
    EXPECT_EQ(next(), QStringList({"Visit"}));

    // The row disappears while its reminder is still open. Opening it must then say so and close
    // the reminder instead of showing an empty editor.
    db1.Execute("DELETE FROM Planner");
    session.answers.expect("no longer available in your calendar");
    press("bopen");
    EXPECT_EQ(shown(), QStringList());
}
