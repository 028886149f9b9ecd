/*
 * Works the calendar of an employee and its dialogs for available hours by clicks and keys, then
 * compares the planner's items and the stored rows. What a dialog shall do is laid down beforehand
 * in an InNextDialog, since the click or request that opens it comes afterwards. Time boxes are
 * set by index, four entries to the hour from midnight. Hours changed in the employee's own screen
 * wait there until the record is saved, while an EditAvailableHours request stores them at once.
 */
#include "controls/fields/combo.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "core/sql.h"
#include "fixture.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QListWidget>
#include <QPushButton>

// A Wednesday. The weekdays and the numbers of days expected below are counted from it.
static const QDate day(2026, 3, 4);

TEST_F(Employees, HaveACalendarOfShiftsAndAvailability) {
    const QString id = add("Ann", "Lee").PrimaryID();
    // 480 minutes from 8:00 AM, so the shift ends at 4:00 PM.
    addShift(id, "03/04/2026", "8:00 AM", 480);
    OpenScreen({.screen = "EMPLOYEECALENDAR", .owner = id});
    TBForm& master = *g_wq.CurrentForm();
    auto& calendar = *master.findChild<PlannerPages*>();
    ASSERT_TRUE(calendar.isVisible());
    calendar.setDate(day);
    {
        const InNextDialog dialog([](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            form.findChild<TQORCombo*>("pdcbStart")->SetItemIndex(18 * 4);
            // Index 85 is 21 hours and one quarter, 9:15 pm.
            form.findChild<TQORCombo*>("pdcbEnd")->SetItemIndex(21 * 4 + 1);
            Click(form, "New");
            EXPECT_EQ(form.findChild<QListWidget*>()->item(0)->text(), "6:00 pm - 9:15 pm");
            shoot(form, "availability_day");
            // Midnight to 7:00 am sorts before the evening, which moves to row 1. That is why row
            // 1 must bring back 18 * 4 below, and why row 0 is the one deleted.
            form.findChild<TQORCombo*>("pdcbStart")->SetItemIndex(0); // midnight
            form.findChild<TQORCombo*>("pdcbEnd")->SetItemIndex(7 * 4);
            Click(form, "New");
            form.findChild<QListWidget*>()->setCurrentRow(1);
            EXPECT_EQ(form.findChild<TQORCombo*>("pdcbStart")->GetItemIndex(), 18 * 4);
            form.findChild<QListWidget*>()->setCurrentRow(0);
            Click(form, "Delete");
            form.findChild<TQORCombo*>("pdcbStart")->SetItemIndex(22 * 4);
            // As an end, index 0 is the midnight after the start and not the one before it. This
            // period is deleted again, which leaves 6:00 pm to 9:15 pm for Save.
            form.findChild<TQORCombo*>("pdcbEnd")->SetItemIndex(0);
            Click(form, "New");
            EXPECT_EQ(form.findChild<QListWidget*>()->item(1)->text(), "10:00 pm - 12:00 am");
            form.findChild<QListWidget*>()->setCurrentRow(1);
            Click(form, "Delete");
            Click(form, "Save");
        });
        QTest::mouseClick(calendar.findChild<TQORHoverLabel*>("lblEditAvailability"), Qt::LeftButton);
    }
    { // what stands in the fields is stored, too
        const InNextDialog dialog([](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            auto& start = *form.findChild<TQORCombo*>("pdcbStart");
            for (const Qt::Key edits : {Qt::Key_Return, Qt::Key_F9}) { // a period of the list
                form.findChild<QListWidget*>()->setFocus();
                Press(edits);
                // The focus lands on a child of the combo box, so the test asks for an ancestor
                // and not for the box itself.
                EXPECT_TRUE(start.isAncestorOf(QApplication::focusWidget())) << edits;
            }
            auto& list = *form.findChild<QListWidget*>();
            list.setFocus();
            Q_EMIT list.itemDoubleClicked(list.item(0));
            EXPECT_TRUE(start.isAncestorOf(QApplication::focusWidget()));
            // New isn't pressed: Save alone has to turn the chosen period into 7:00 PM to 9:15 PM.
            start.SetItemIndex(19 * 4);
            Click(form, "Save");
        });
        QTest::mouseClick(calendar.findChild<TQORHoverLabel*>("lblEditAvailability"), Qt::LeftButton);
    }
    // Gives each item of the page now shown as its caption, '|' and its lines. It is asked again
    // after each change of page, as the same shift reads differently there. In the month a caption
    // is empty, hence the leading '|'.
    const auto items = [&] {
        QStringList all;
        for (const PlannerItem& item : calendar.shown().items())
            all.append((item.caption + u'|' + planner::plainLines(item.text).join(u'|')));
        return all;
    };
    EXPECT_EQ(items(), QStringList({"|Dock & Yard 8:00 AM - 4:00 PM", "|Available 7:00 PM - 9:15 PM"}));
    shoot(master, "employee_month");
    calendar.setPage(PlannerPages::Weekly);
    shoot(master, "employee_week");
    calendar.setPage(PlannerPages::Daily);
    EXPECT_EQ(items()[0], "8:00 AM - 4:00 PM Scheduled|Dock & Yard|Order 00000005|Assignment 00000009|Position: Packer");
    const Opened opened({"OM01"});
    // Activating the shift has to open its order, 00000005, and not its assignment, 00000009.
    Q_EMIT calendar.shown().itemActivated(calendar.shown().items()[0]);
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, "00000005");

    const auto command = [&](const char* name) {
        QTest::mouseClick(calendar.findChild<TQORHoverLabel*>(QString::fromLatin1(name)), Qt::LeftButton);
    };
    calendar.setPage(PlannerPages::Monthly);
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EMPLOYEE_MICRO_AVAILABILITY"), "0|"); // saved with him
    session.answers.expect("Assignments will not be deleted", Answer::Yes);
    command("lblClearAll");
    // Clearing takes the available hours only, so the scheduled shift is the one item left.
    EXPECT_EQ(items().size(), 1);
}

// A night is changed on the day on which it began. Who then only closes the next day has changed it all the same.
TEST_F(Employees, ChangeTheHoursOfANight) {
    // The mask has one character for each quarter of an hour, with '-' where he isn't free. Four
    // hours leave 16 other characters, and 16 / 4 gives "4|".
    const QString id = add("Ann", "Lee").PrimaryID(),
                  hours = "SELECT SUM(LEN(REPLACE(Bitmask, '-', ''))) / 4 FROM EMPLOYEE_MICRO_AVAILABILITY";
    // The first argument holds both ends of the period, quotes and comma included. An end is given
    // as its last second, so 01:59:59 means until 2:00 am.
    const auto store = [&id](const char* night) {
        db1.Execute(QString("EXECUTE EM_UPDATE_MICRO_AVAIL %1, 0, '%2', 'I'").arg(QLatin1String(night), id));
    };
    // This night, begun on the 3rd, is never deleted. It accounts for the 4 hours that must remain
    // after each round.
    store("'03/03/2026 22:00', '03/04/2026 01:59:59'");
    for (const char* leaves : {"Close", "Save"}) {
        // Stored anew in each round, because the round before has deleted it.
        store("'03/04/2026 22:00', '03/05/2026 01:59:59'");
        const InNextDialog next([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            EXPECT_EQ(form.findChild<QListWidget*>()->item(0)->text(), "10:00 pm - 2:00 am (03/04/2026)");
            // Prepared only once the outer dialog is open, so it is the second dialog, for the day
            // before, that it gets.
            const InNextDialog yesterday([this](QDialog& before) {
                auto& nights = *before.findChild<QListWidget*>();
                EXPECT_EQ(nights.currentRow(), 1) << "which began that day";
                // Row 0 is the night from the 3rd, row 1 the one from the 4th. The selection has
                // to return to row 1, or the wrong night would be deleted.
                nights.setCurrentRow(0);
                EXPECT_TRUE(before.findChild<QPushButton*>("btnEditYesterday")->isHidden()) << "one day back is enough";
                nights.setCurrentRow(1);
                Click(dynamic_cast<TBForm&>(before), "Delete");
                // Closing with a deletion pending asks first, and Yes stores it. The outer dialog
                // then has nothing of its own left to save.
                session.answers.expect("Changes have not been saved", Answer::Yes);
                before.close();
            });
            form.findChild<QPushButton*>("btnEditYesterday")->click();
            EXPECT_EQ(form.findChild<QListWidget*>()->count(), 0) << "the night is gone here, too";
            Click(form, leaves);
        });
        // Asked for the 5th, on which the night ends. The request has to report a change even when
        // that dialog is merely closed.
        EXPECT_TRUE(Request(EditAvailableHours{.employee = id, .day = day.addDays(1)}));
        EXPECT_EQ(rowOf(hours), "4|") << leaves;
    }
    for (const int from : {8, 12}) { // beside the night that is still there, then beside the morning, too
        const InNextDialog more([from](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            // With the morning in the list already, New comes before the times. Save must then add
            // 12 to 1 pm as a period of its own, which makes 5 hours 6.
            if (from == 12) Click(form, "New");
            for (const auto& [time, hour] : {std::pair{"pdcbStart", from}, {"pdcbEnd", from + 1}})
                form.findChild<TQORCombo*>(QString::fromLatin1(time))->SetItemIndex(hour * 4);
            // Passing over the list must not overwrite the times just set in the fields.
            form.findChild<QListWidget*>()->setFocus(); // on the way to the menu
            Click(form, "Save");
        });
        EXPECT_TRUE(Request(EditAvailableHours{.employee = id, .day = day}));
        EXPECT_EQ(rowOf(hours), from == 8 ? "5|" : "6|");
    }
}

TEST_F(Employees, AreFreeForAWholeDayFromAnHourToTheSame) {
    const QString id = add("Ann", "Lee").PrimaryID(),
                  hours = "SELECT SUM(LEN(REPLACE(Bitmask, '-', ''))) / 4 FROM EMPLOYEE_MICRO_AVAILABILITY";
    // Start and end are the same hour, which has to count as 24 hours and not as none.
    db1.Execute(QString("EXECUTE EM_UPDATE_MICRO_AVAIL '03/14/2026 08:00', '03/14/2026 08:00', 0, ") + QuotedStr(id) + ", 'I'");
    EXPECT_EQ(rowOf(hours), "24|");
    const InNextDialog next([](QDialog& window) {
        for (const char* time : {"pdcbStart", "pdcbEnd"}) window.findChild<TQORCombo*>(QString::fromLatin1(time))->SetItemIndex(8 * 4);
        Click(dynamic_cast<TBForm&>(window), "Save");
    });
    // The calendar is open before the hours change elsewhere, so it has to take up the new period
    // by itself.
    LoadEmployeeMasterForm(id, "Calendar");
    auto& calendar = *g_wq.CurrentForm()->findChild<PlannerPages*>();
    EXPECT_TRUE(Request(EditAvailableHours{.employee = id, .day = day}));
    // Another 24 hours on the 4th, from 8:00 to 8:00, beside those of the 14th.
    EXPECT_EQ(rowOf(hours), "48|");
    EXPECT_EQ_SOON(calendar.shown().items().size(), 2u) << "which was open already";
}

// The same hours on many days, and once more from another day on; all of it is stored with the record, or given up.
TEST_F(Employees, DeclareHoursForManyDays) {
    const QString id = add("Ann", "Lee").PrimaryID();
    OpenScreen({.screen = "EMPLOYEECALENDAR", .owner = id});
    TBForm* master = g_wq.CurrentForm();
    // The count comes back as text, which is why it is compared with "0" and "8".
    const auto stored = [] { return db1.ExecuteCommand(QString("SELECT COUNT(*) FROM EMPLOYEE_MICRO_AVAILABILITY")); };
    master->findChild<PlannerPages*>()->setDate(day);
    {
        const InNextDialog dialog([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            const auto tick = [&](const char* box) { form.fieldNamed(QString::fromLatin1(box))->SetEditText(QString("1")); };
            tick("cbRecurring");
            // Recurring hours without a weekday are refused. The dialog stays open, and the same
            // form is filled in further.
            session.answers.expect("Please select at least one day of the week");
            Click(form, "Save");
            tick("Monday");
            tick("Friday");
            // The run ends on 17 March. Its Mondays and Fridays are the 6th, 9th, 13th and 16th,
            // four days.
            Type(form, "deEnd", DateText(day.addDays(13)));
            shoot(form, "availability_run");
            Click(form, "Save");
        });
        // A key goes to whatever has the focus, so the window and then the planner must have it
        // before F9.
        Front(*master);
        master->findChild<PlannerPages*>()->shown().setFocus();
        Press(Qt::Key_F9); // sets hours here, and saves everywhere else
    }
    EXPECT_EQ(stored(), "0");
    // Four weeks later the same run gives 3, 6, 10 and 13 April, and with the first four that
    // makes the 8 rows.
    master->findChild<PlannerPages*>()->setDate(day.addDays(28));
    QTest::mouseClick(master->findChild<TQORHoverLabel*>("lblRepeatAvailability"), Qt::LeftButton);
    Click(*master, "Save");
    EXPECT_EQ(stored(), "8");

    // Whatever waits for deleteLater() is deleted here, as processEvents() alone wouldn't do it.
    // The screen then opened has to read its hours from the table.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    OpenScreen({.screen = "EMPLOYEECALENDAR", .owner = id});
    master = g_wq.CurrentForm();
    master->findChild<PlannerPages*>()->setDate(day.addDays(2)); // a Friday
    Front(*master);
    master->findChild<PlannerPages*>()->shown().setFocus();
    Press(Qt::Key_Delete);
    // News from elsewhere must not throw away the unsaved deletion: the question on closing proves
    // that it is still pending.
    recordChanges.Tell("ORDER_SCHEDULE"); // somebody plans his shifts meanwhile
    QCoreApplication::processEvents();
    // No gives the deletion up, so all 8 rows remain.
    session.answers.expect("Changes have not been saved", Answer::No);
    master->close();
    EXPECT_EQ(stored(), "8");
}

// What he has declared can't be read: who tries again is told again, and loses nothing.
TEST_F(Employees, HaveNoHoursToChangeBeforeTheyAreRead) {
    const QString id = add("Ann", "Lee").PrimaryID();
    db1.Execute(QString("EXECUTE EM_UPDATE_MICRO_AVAIL '03/04/2026 08:00', '03/04/2026 11:59:59', 0, %1, 'I'").arg(QuotedStr(id)));
    OpenScreen({.screen = "EMPLOYEECALENDAR", .owner = id});
    TBForm& master = *g_wq.CurrentForm();
    auto& calendar = *master.findChild<PlannerPages*>();
    calendar.setDate(day);
    ASSERT_EQ(calendar.shown().items().size(), 1u);
    // From here on each reading of the hours fails with an error that names the table.
    Define("DROP TABLE EMPLOYEE_MICRO_AVAILABILITY");
    // Two lambdas have two types, so std::function brings them into one list. The second one takes
    // the first item after a failed Refresh, which must therefore have kept it.
    for (const auto& tries : {std::function([&] { Click(master, "Refresh"); }),
                              std::function([&] { Q_EMIT calendar.shown().itemActivated(calendar.shown().items()[0]); })}) {
        session.answers.expect("EMPLOYEE_MICRO_AVAILABILITY");
        tries();
    }
    for (const char* change : {"lblSetAvailability", "lblClearAll"}) {
        // Expected anew for each command: neither may go on as if there were no hours.
        session.answers.expect("EMPLOYEE_MICRO_AVAILABILITY");
        QTest::mouseClick(master.findChild<TQORHoverLabel*>(QLatin1String(change)), Qt::LeftButton);
    }
}
