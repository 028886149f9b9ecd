/*
 * Checks how the days of an order are planned and staffed, both through functions such as
 * PutOnDays and PutOnDay and through the calendar windows with keys and clicks. Most tests work on
 * one order in the week that begins at monday. What is stored is read by week and what a planner
 * shows by told, so the two can be compared. A dialog's steps are handed to InNextDialog before
 * the call that opens it, and expected questions are given to session.answers in the order they
 * will come.
 */
#include "controls/grid/grid.h"
#include "controls/planner/planner_month.h"
#include "core/dates.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "orders/scheduling/shift_plan.h"
#include "orders/screens.h"
#include "schema/demo/cast.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"
#include "terms/hours.h"
#include "terms/requests.h"

#include <QAbstractButton>
#include <QLabel>
#include <QStatusBar>

namespace {

// The members are initialised in the order they are declared, so session has to stay first: the
// query for people needs its database.
class Scheduling : public testing::Test {
protected:
    Scheduling() { RegisterOrderScreens(); }

    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    // "4: 2 of 3 8:00", the days of a week
    QStringList week() const {
        QStringList all;
        // An entry reads "Mon 8:00 1 of 2": weekday, start in 24 hours, places filled and places
        // needed. Days outside the seven from monday are left out, so a test that plans elsewhere
        // has to look there itself.
        for (const OrderDay& day : OrderDays(order))
            if (day.start.date() >= monday && day.start.date() < monday.addDays(7))
                all += day.start.toString("ddd h:mm ") + QString("%1 of %2").arg(day.filled).arg(day.needed);
        return all;
    }
    // Days count from monday, 0 to 6 for its week; -7 is the Monday before. Needing 0 people
    // clears the days instead of planning them.
    void plan(int needed, const QList<int>& days, QTime from = QTime(8, 0), QTime to = QTime(16, 0)) {
        QList<QDate> dates;
        for (const int day : days) dates += monday.addDays(day);
        PutOnDays({order}, {needed, from, to}, dates);
    }
    // How the same week stands in a planner: "Mon 1/2 short Open", with what its colour means and the mouse reads there.
    QStringList told(const QWidget& window) const {
        // The mark is recognised by its colour alone, so these four must look different from one
        // another. A colour that is none of theirs gives an empty word.
        const auto meaning = [](const PlannerItem& day) {
            for (const auto& [mark, name] : {std::pair{PlannerMark::Short, "short"},
                                             {PlannerMark::Filled, "full"},
                                             {PlannerMark::Available, "wanted"},
                                             {PlannerMark::Elsewhere, "elsewhere"}})
                if (day.color == planner::lookOf(mark).color) return name;
            return "";
        };
        QStringList all;
        for (const PlannerItem& day : window.findChild<PlannerView*>()->items())
            if (day.start.date() >= monday && day.start.date() < monday.addDays(7))
                all += QStringList{day.start.toString("ddd"), QString("%1/%2").arg(day.assigned).arg(day.needed), meaning(day), day.caption,
                                   day.hint}
                           .join(' ')
                           .simplified();
        return all;
    }
    // Whichever way a day is reached, with the mouse, the keys or in another month, it is the one that is described.
    void describesEachDay(const QWidget& window, const char* format) const {
        auto& month = *window.findChild<PlannerMonth*>();
        // Each of the three days arrives by a different signal, emitted by hand. The second needs
        // something planned on its day, since it looks up the first item there.
        for (int day = 0; day < 3; ++day) {
            month.setDate(monday.addDays(day));
            if (day == 0) Q_EMIT month.timeSelected(month.time());
            if (day == 1) Q_EMIT month.itemSelected(month.items()[month.firstItemOn(month.date())]);
            if (day == 2) Q_EMIT month.browsed(month.date());
            // It doesn't matter which label has the description, as long as a single one holds
            // both the word and the date. The format differs between the windows, so the caller
            // passes it.
            const auto labels = window.findChildren<QLabel*>();
            EXPECT_TRUE(std::ranges::any_of(labels, [&](const QLabel* label) {
                return label->text().contains(" needed ") && label->text().contains(houseLocale.toString(month.date(), format));
            })) << day;
        }
    }
    QString named(int day) const { return monday.addDays(day).toString("M/d/yyyy"); } // as questions say it
    QDateTime at(int day, int hour) const { return {monday.addDays(day), QTime(hour, 0)}; }

    DemoSession session;
    const QDate monday = Day(23); // behind all that the demo has planned
    const QString order = cast::openOrder;
    // These are assignment IDs, not employee IDs, sorted so that an index means the same
    // assignment throughout. Three are needed, as one test goes up to people[2].
    const QStringList people = db1.Query("SELECT Assignment_ID FROM OrderAssignment WHERE End_Actual_Date IS NULL "
                                         "AND Order_ID = '" +
                                         order + "' ORDER BY Assignment_ID")
                                   .texts();
};

} // namespace

TEST(ShiftPlan, SaysWhatItPutsOnADay) {
    // An end before the start is on the next day, so 10 PM to 6 AM makes 8 hours. Equal times mean
    // nothing defined, not 24 hours, and nobody needed means the day is cleared.
    const struct {
        ShiftPlan plan;
        const char* text;
    } cases[] = {{{2, {8, 0}, {16, 30}}, "2 people from 8:00 AM to 4:30 PM (8:30)"},
                 {{1, {22, 0}, {6, 0}}, "1 person from 10:00 PM to 6:00 AM (8:00)"},
                 {{3, {8, 0}, {8, 0}}, "Undefined"},
                 {{0, {8, 0}, {16, 0}}, "Clear"}};
    for (const auto& [plan, text] : cases) EXPECT_EQ(plan.Text(), text);
}

TEST_F(Scheduling, ChangesAllDaysOrNone) {
    plan(2, {0, 1, 2, 3});
    PutOnDay(people[0], order, at(1, 8));
    PutOnDay(people[0], order, at(2, 8));
    PutOnDay(people[1], order, at(2, 8));
    const QStringList before = week();
    EXPECT_EQ(before, QStringList({"Mon 8:00 0 of 2", "Tue 8:00 1 of 2", "Wed 8:00 2 of 2", "Thu 8:00 0 of 2"}));

    // Tuesday has one person and Wednesday two, and new hours would take them off. Tuesday is
    // answered with Yes, but the Cancel for Wednesday has to undo that too, so the week must be as
    // before.
    session.answers.expect("Remove " + named(1) + " from the assignment for 1 employee?", Answer::Yes);
    session.answers.expect("Remove " + named(2) + " from the assignments for 2 employees?", Answer::Cancel);
    plan(3, {0, 1, 2, 3}, QTime(9, 0));
    EXPECT_EQ(week(), before);

    // No keeps the person, who moves to the new hours with his day: Tuesday is at 9:00 with 1 of
    // 3. YesToAll empties Wednesday. Monday and Thursday are not in the list and stay, and Friday
    // is new.
    session.answers.expect("will update that assignment instead", Answer::No);
    session.answers.expect("for 2 employees?", Answer::YesToAll);
    plan(3, {1, 2, 4}, QTime(9, 0));
    EXPECT_EQ(week(), QStringList({"Mon 8:00 0 of 2", "Tue 9:00 1 of 3", "Wed 9:00 0 of 3", "Thu 8:00 0 of 2", "Fri 9:00 0 of 3"}));

    session.answers.expect("for 1 employee?", Answer::No); // he keeps his day, which isn't cleared then
    // Tuesday survives because its person stays. Friday was not asked for, so it remains as well.
    plan(0, {0, 1, 2, 3});
    EXPECT_EQ(week(), QStringList({"Tue 9:00 1 of 3", "Fri 9:00 0 of 3"}));
    PutOnDay(people[0], order, at(4, 9));
    // NoToAll is given for Tuesday and has to hold for Friday too; a second question would find no
    // answer waiting.
    session.answers.expect("for 1 employee?", Answer::NoToAll);
    plan(0, {1, 4});
    EXPECT_EQ(week(), QStringList({"Tue 9:00 1 of 3", "Fri 9:00 1 of 3"}));
}

// He works in the evening here and by day for another order, until the evening becomes an afternoon.
TEST_F(Scheduling, TellsWhoWorksTwiceAtTheNewHours) {
    const QString other =
        one("SELECT MAX(Order_ID) FROM OrderMaster WHERE OrderType = 'T' AND End_Actual_Date IS NULL AND Order_ID <> '" + order + "'");
    // The second assignment goes to the other order and gets the employee of the first, so one
    // person now has two assignments.
    db1.Execute(QString("UPDATE OrderAssignment SET Order_ID = '%1' WHERE Assignment_ID = '%2' "
                        "UPDATE OrderAssignment SET Employee_ID = (SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '%3') "
                        "WHERE Assignment_ID = '%2'")
                    .arg(other, people[1], people[0]));
    PutOnDays({other}, {1, {8, 0}, {16, 0}}, {monday});
    PutOnDay(people[1], other, at(0, 8));
    plan(1, {0}, QTime(18, 0), QTime(22, 0));
    PutOnDay(people[0], order, at(0, 18));
    session.answers.expect("for 1 employee?", Answer::No);
    // From 16:00 the new hours begin just when the other order's end, which is no overlap, so
    // there is the usual question and nothing more.
    plan(1, {0}, QTime(16, 0), QTime(22, 0));
    session.answers.expect("for 1 employee?", Answer::No);
    // Starting at 15:00 overlaps the other day by an hour. The question now has a line for the
    // person with name, date and the other order.
    session.answers.expect(u'\r' +
                           one("SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = "
                               "(SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '" +
                               people[0] + "')") +
                           " on " + DateText(monday) + ", order " + other);
    plan(1, {0}, QTime(15, 0), QTime(22, 0));
}

// An order's planner, that of all orders, and that of somebody who works for this one twice and for another, too.
TEST_F(Scheduling, TellsHowADayStands) {
    // The order gets the user and branch of the session, for the sake of AS01 further down.
    db1.Execute(QString("UPDATE OrderMaster SET User_Owner = 'demo', Branch_ID = %1 WHERE Order_ID = %2")
                    .arg(QuotedStr(User.branch_id), QuotedStr(order)));
    plan(2, {0, 1, 2});
    for (const auto& [person, day] : {std::pair{0, 0}, {1, 0}, {0, 1}}) PutOnDay(people[person], order, at(day, 8));
    // Lowered directly in the table after two people were put on Monday, which leaves it with one
    // too many. PutOnDay is done before, while there are still two places.
    db1.Execute("UPDATE ORDER_SCHEDULE SET Quantity_Needed = 1 WHERE Start_Date = " + SQLDate(monday));
    // Request returns once the handler has closed the window, so the list is complete by then.
    // Descriptions are checked for the order's calendar, not for that of an assignment.
    const auto inCalendar = [&](const ScheduleDays& days) {
        QStringList all;
        const InNextDialog calendar([&](QDialog& window) {
            all = told(window);
            if (days.assignment.isEmpty()) describesEachDay(window, "MM/dd/yyyy");
            window.close();
        });
        Request(days);
        return all.join(", ").toStdString();
    };
    EXPECT_EQ(inCalendar({.order = order, .from = monday}), "Mon 2/1 full 1 too many, Tue 1/2 short, Wed 0/2 short");
    OpenScreen({.screen = "AS01"});
    // The overview counts no more people than are needed: Monday is 1/1 here but 2/1 in the
    // order's own calendar. The surplus is still named.
    EXPECT_EQ(told(*OpenScreenWithID("AS01")).join(", ").toStdString(),
              "Mon 1/1 full 1 too many 1 order, Tue 1/2 short 1 order, Wed 0/2 short 1 order");
    describesEachDay(*OpenScreenWithID("AS01"), "MMMM d");

    const QString other =
        one("SELECT MAX(Order_ID) FROM OrderMaster WHERE OrderType = 'T' AND End_Actual_Date IS NULL AND Order_ID <> '" + order + "'");
    const QString employee = one("SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = " + QuotedStr(people[0]));
    TakeOffDay(people[0], order, at(0, 8));
    // All three assignments now belong to one employee, the third of them to another order. Since
    // people[0] was taken off Monday above, the days differ: Monday is his by his other assignment
    // here, Tuesday by this one, Wednesday is open and Thursday belongs to the other order.
    db1.Execute(QString("UPDATE OrderAssignment SET Employee_ID = '%1' WHERE Assignment_ID IN ('%2', '%3') "
                        "UPDATE OrderAssignment SET Order_ID = '%4' WHERE Assignment_ID = '%3'")
                    .arg(employee, people[1], people[2], other));
    PutOnDays({other}, {1, {8, 0}, {16, 0}}, {monday.addDays(3)});
    PutOnDay(people[2], other, at(3, 8));
    const QString here = " Midway Plastics, Machine Operator, ";
    const std::string expected = ("Mon 0/0 elsewhere Other assignment" + here + "Tue 0/0 full Assigned" + here + "Wed 0/0 short Open" +
                                  here + "Thu 0/0 elsewhere Order " + other)
                                     .toStdString();
    // Compares just the beginning, because the entry for the other order goes on after its ID.
    EXPECT_EQ(inCalendar({order, people[0], employee, monday}).substr(0, expected.size()), expected);
}

// A double click puts a fifth of the order's week on a day.
TEST_F(Scheduling, AMatchLooksForDaysOfItsOwn) {
    const auto days = [&] { return one("SELECT COUNT(*) FROM ZM_CUSTOM_SCHEDULE WHERE Duration_Minutes = 360"); };
    // The flag sends the same functions to the match's own days instead of the order's, which is
    // why week stays empty below.
    const PlannedDays match{order, true};
    PutOnDays(match, {1, {8, 0}, {14, 0}}, {monday, monday.addDays(1)});
    EXPECT_EQ(days(), "2");
    RemoveDay(match, monday);
    EXPECT_EQ(days(), "1");
    EXPECT_EQ(week(), QStringList());

    // Gives start and minutes of what is stored, such as "07:00 480". With no row left the
    // aggregate is NULL, which is compared as an empty text.
    const QString found = "SELECT STRING_AGG(CONVERT(varchar(5), Start_DateTime, 108) + ' ' + CONVERT(varchar(5), Duration_Minutes), ', ') "
                          "FROM ZM_CUSTOM_SCHEDULE";
    // Return replaces the six hours on Tuesday with 480 minutes, that is 8 hours or a fifth of 40.
    // Delete then removes that day, so this order of the keys matters.
    for (const auto& [key, hours] : {std::pair{Qt::Key_Return, "07:00 480"}, {Qt::Key_Delete, ""}}) {
        const InNextDialog calendar([&](QDialog& window) {
            window.findChild<PlannerMonth*>()->setDate(monday.addDays(1));
            EXPECT_EQ(told(window).join(u'|'), "Tue 0/0 wanted");
            Press(key);
            EXPECT_EQ(one(found), hours);
            window.close();
        });
        // The request answers true while the match has days of its own and false once the last is
        // gone.
        EXPECT_EQ(Request(ScheduleMatch{order}), *hours != 0) << "whether it looks for days now";
    }
}

TEST_F(Scheduling, IsPlannedWithTheKeyboard) {
    const InNextDialog calendar([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        {
            // In a block of its own, so that this handler is gone before the calendar goes on and
            // a later dialog gets a new one.
            const InNextDialog schedule([&](QDialog& dialog) {
                auto& fields = dynamic_cast<TBForm&>(dialog);
                const QString proposed = shown(fields, "neQuantity");
                // Escape takes back the digit and leaves the dialog open.
                Press(Qt::Key_7);
                Press(Qt::Key_Escape);
                EXPECT_EQ(shown(fields, "neQuantity"), proposed); // none would clear the day
                // The first round leaves the start empty, and F9 is refused with a message that
                // asks for it. The second fills in the day and goes on without confirming, since
                // the rest is still to be typed.
                for (const auto& [day, reason] : {std::pair{QString(), "the first day"}, {DateText(monday), ""}}) {
                    Type(fields, "pdcbxEndTime", "9a");
                    Type(fields, "deStart", day);
                    if (!*reason) continue;
                    session.answers.expect(reason);
                    Press(Qt::Key_F9);
                }
                Type(fields, "neQuantity", "3");
                Type(fields, "pdcbxStartTime", "10p");
                Type(fields, "pdcbxEndTime", "6a");
                for (const char* box : {"cbRecurring", "Monday", "Thursday"}) fields.fieldNamed(QString(box))->SetEditText("1");
                // The end was not typed: the dialog proposes the Sunday of the week it starts in.
                EXPECT_EQ(fields.fieldNamed(u"deEnd")->GetEditText(), DateText(monday.addDays(6)));
                shoot(fields, "schedule");
                Press(Qt::Key_F9);
            });
            Press(Qt::Key_F9);
        }
        EXPECT_EQ(week(), QStringList({"Mon 22:00 0 of 3", "Thu 22:00 0 of 3"}));
        // The calendar has to be in front again, or the keys would not reach it after the dialog.
        Front(form);
        Press(Qt::Key_Delete);
        EXPECT_EQ(week(), QStringList({"Thu 22:00 0 of 3"}));
        shoot(form, "order_days");
        // Written past the open calendar, so F5 is needed before the window can know of it. Three
        // steps to the right then lead from Monday to Thursday.
        plan(5, {3}, QTime(7, 0), QTime(15, 0)); // a colleague, meanwhile
        Press(Qt::Key_F5);
        for (int day = 0; day < 3; ++day) Press(Qt::Key_Right);
        {
            const InNextDialog schedule([&](QDialog& dialog) {
                auto& fields = dynamic_cast<TBForm&>(dialog);
                // The dialog proposes what the colleague stored for the chosen day, not what was
                // entered here before.
                EXPECT_EQ(shown(fields, "neQuantity") + ' ' + shown(fields, "pdcbxStartTime") + ' ' + shown(fields, "pdcbxEndTime"),
                          "5 07:00 AM 03:00 PM");
                for (const auto& [box, on] : {std::pair{"cbRecurring", "1"}, {"cbRange", "0"}})
                    fields.fieldNamed(QString(box))->SetEditText(on);
                Press(Qt::Key_F9);
            });
            Press(Qt::Key_Return); // asks, since the schedule has been put on its days
        }
        // Without a range, confirming the dialog puts nothing on the days yet. The next Return
        // does that without asking, and Monday is back with the new hours.
        EXPECT_EQ(week(), QStringList({"Thu 7:00 0 of 5"}));
        Front(form);
        Press(Qt::Key_Return);
        EXPECT_EQ(week(), QStringList({"Mon 7:00 0 of 5", "Thu 7:00 0 of 5"}));
        Press(Qt::Key_Escape);
    });
    Request(ScheduleDays{.order = order, .from = monday});
}

TEST_F(Scheduling, TakesAPersonsHoursAndGivesThemBack) {
    const QString employee = one("SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '" + people[0] + "'");
    // Replaces whatever was declared with one period from 6 to 20 on Monday, so that later splits
    // can be foreseen.
    DeclaredHours declared(employee);
    declared.Clear();
    declared.Put(at(0, 6), at(0, 20), true);
    declared.Save();
    const auto hours = [&] {
        QStringList all;
        // Loaded anew at each call, so it shows what is stored and not what the object above still
        // holds.
        for (const auto& [from, to] : DeclaredHours(employee).periods())
            all += QString("%1-%2").arg(from.time().hour()).arg(to.time().hour());
        return all.join(' ');
    };
    plan(1, {0, 1});
    const InNextDialog calendar([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        // Return puts the person on Monday from 8 to 16. Those hours are cut out of 6 to 20, which
        // leaves 6 to 8 and 16 to 20.
        Press(Qt::Key_Return);
        EXPECT_EQ(week(), QStringList({"Mon 8:00 1 of 1", "Tue 8:00 0 of 1"}));
        EXPECT_EQ(hours(), "6-8 16-20");

        // The calendar still shows Tuesday as open, since nobody refreshed it. The attempt has to
        // be refused by what is stored, and afterwards the filled day is no longer shown.
        PutOnDay(people[1], order, at(1, 8)); // a colleague, meanwhile
        session.answers.expect("Problem encountered during assignment:\rAll places of this day are filled.");
        Press(Qt::Key_Right);
        auto& month = *form.findChild<PlannerMonth*>();
        Q_EMIT month.itemActivated(month.items()[month.firstItemOn(month.date())]); // a double click
        shoot(form, "person_days");
        EXPECT_EQ(told(window).size(), 1);
        // Once the colleague is off, F5 brings Tuesday back. He is put on it again, because the
        // next steps need that day filled.
        TakeOffDay(people[1], order, at(1, 8));
        Press(Qt::Key_F5);
        EXPECT_EQ(told(window).size(), 2);
        PutOnDay(people[1], order, at(1, 8));

        session.answers.expect("from all of the days in this order", Answer::Yes);
        // Takes away this person's days alone: Tuesday stays with the colleague. The two remaining
        // periods close up to 6 to 20 again.
        Click(form, "Remove Employee from All Days");
        EXPECT_EQ(week(), QStringList({"Mon 8:00 0 of 1", "Tue 8:00 1 of 1"}));
        EXPECT_EQ(hours(), "6-20");
        Click(form, "Assign Employee to Unfilled Matching Days");
        EXPECT_EQ(week(), QStringList({"Mon 8:00 1 of 1", "Tue 8:00 1 of 1"}));
        session.answers.expect("No day of this order is open to");
        Click(form, "Assign Employee to Unfilled Matching Days");
        // Now there is an open day, but from 0:00 to 1:00 today, for which no hours were declared.
        // That gives another message than having no open day at all.
        PutOnDays({order}, {1, QTime(0, 0), QTime(1, 0)}, {QDate::currentDate()});
        Press(Qt::Key_F5);
        session.answers.expect("No open day falls within the hours");
        Click(form, "Assign Employee to Unfilled Matching Days");
        Press(Qt::Key_Escape);
    });
    Request(ScheduleDays{order, people[0], employee, monday});
}

// Whoever planned them, and whatever was agreed before the order had single days.
TEST_F(Scheduling, GivesAnAssignmentTheHoursOfItsDays) {
    plan(2, {0, 1, 2});
    // Planning days moves the estimated end of the order to the last of them.
    EXPECT_EQ(one("SELECT CONVERT(varchar(10), End_Estimate_Date, 101) FROM OrderMaster WHERE Order_ID = " + QuotedStr(order)),
              DateText(monday.addDays(2)));
    PutOnDay(people[0], order, at(0, 8));
    PutOnDay(people[0], order, at(2, 8));
    PutOnDay(people[1], order, at(1, 8));
    // Makes the second assignment one that began a month ago, long before its single planned day.
    db1.Execute("UPDATE OrderAssignment SET Start_DateTime = CONVERT(date, GETDATE() - 30) WHERE Assignment_ID = " + QuotedStr(people[1]));
    OpenScreen({.screen = "OA02", .record = people[0]});
    TBForm& form = *OpenScreenWithID("OA02");
    // Two days of 8 hours each, although the order has three.
    EXPECT_EQ(form.fieldNamed(u"pdnumScheduleTotalHours")->GetEditText(), "16");
    EXPECT_TRUE(form.findChild<QLabel*>("lblNumbers")->text().endsWith(" 16 hours in all"));
    {
        const InNextDialog calendar([](QDialog&) { Press(Qt::Key_Escape); });
        form.findChild<QAbstractButton*>("btnCalendar")->click();
    }
    Click(form, "Save"); // lists show from when to when
    // The dates run from the first to the last of his own days; the free Tuesday between them
    // makes no difference.
    EXPECT_EQ(one("SELECT CONVERT(varchar(10), Start_DateTime, 101) + '-' + CONVERT(varchar(10), End_Estimate_Date, 101) "
                  "FROM OrderAssignment WHERE Assignment_ID = " +
                  QuotedStr(people[0])),
              DateText(monday) + '-' + DateText(monday.addDays(2)));

    OpenScreen({.screen = "OA02", .record = people[1]}); // has worked there by the week before
    TBForm& begun = *OpenScreenWithID("OA02");
    const InNextDialog calendar([](QDialog&) { Press(Qt::Key_Escape); });
    begun.findChild<QAbstractButton*>("btnCalendar")->click();
    Click(begun, "Save");
    // Its start stays where it was. Moving it to the first planned day would lose the time already
    // worked.
    EXPECT_EQ(one("SELECT DATEDIFF(day, Start_DateTime, GETDATE()) FROM OrderAssignment WHERE Assignment_ID = " + QuotedStr(people[1])),
              "30");
}

TEST_F(Scheduling, ShowsWhoWorksOnADayAndTakesHimOff) {
    plan(2, {0, 1});
    for (const int day : {0, 1}) PutOnDay(people[0], order, at(day, 8));
    PutOnDay(people[1], order, at(0, 8));
    const InNextDialog calendar([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        const InNextDialog details([&](QDialog& dialog) {
            auto& day = dynamic_cast<TBForm&>(dialog);
            auto& list = *day.findChild<TQORGridSQL*>();
            // The counts are over the whole order, not just the day shown. The round ends on
            // people[0], and the steps below act on that row.
            for (const auto& [person, days] : {std::pair{1, "1"}, {0, "2"}}) {
                EXPECT_TRUE(list.SelectRow({"Assignment ID"}, {people[person]}));
                EXPECT_EQ(day.findChild<QLabel*>("lblEmployee")->text(),
                          list.CellText("Employee Name") + " is assigned to " + days + " of the days in order " + order);
            }
            Press(Qt::Key_Return);
            TBForm* assignment = OpenScreenWithID("OA02");
            // Inside the handler this leaves the handler alone, not the whole test.
            ASSERT_TRUE(assignment);
            EXPECT_EQ(assignment->Key(), people[0]);
            Front(day);
            // The assignment is still open from the first Return, so the second gives a message
            // instead of another window.
            session.answers.expect("is already being\rdisplayed");
            Press(Qt::Key_Return);
            delete assignment;
            Front(day);
            session.answers.expect("on " + named(0) + " ?", Answer::Yes);
            Click(day, "Remove Selected Employee");
            EXPECT_EQ(list.GetRowCount(), 1);
            shoot(day, "day_people");
            // The news is told by hand as another window would do it, once under each of the two
            // tables. The list has to read itself again for either, so it goes from 1 to 2 and
            // back.
            PutOnDay(people[0], order, at(0, 8)); // in another window
            recordChanges.Tell("OrderAssignment", people[0]);
            EXPECT_EQ_SOON(list.GetRowCount(), 2);
            TakeOffDay(people[0], order, at(0, 8));
            recordChanges.Tell("ORDER_SCHEDULE", order);
            EXPECT_EQ_SOON(list.GetRowCount(), 1);
            Press(Qt::Key_Escape);
        });
        Click(form, "Details");
        EXPECT_EQ(week(), QStringList({"Mon 8:00 1 of 2", "Tue 8:00 1 of 2"}));
        EXPECT_EQ(told(window), QStringList({"Mon 1/2 short", "Tue 1/2 short"}));
        // Planned while the calendar is open, so that clearing has to remove a day it may not have
        // shown yet.
        plan(1, {3});
        session.answers.expect("Remove all of the scheduled days for this order ?", Answer::Yes);
        Click(form, "Clear All...");
        EXPECT_EQ(week(), QStringList());
        Front(form);
        Press(Qt::Key_Escape);
    });
    Request(ScheduleDays{.order = order, .from = monday});
}

TEST_F(Scheduling, ShowsFirstWhenSomebodyWorksNext) {
    const QDate today = QDate::currentDate();
    // Yesterday has to be planned too, or today would come first in the list without being looked
    // for.
    for (const int day : {-1, 0, 1}) {
        PutOnDays({order}, {1, {8, 0}, {16, 0}}, {today.addDays(day)});
        PutOnDay(people[0], order, {today.addDays(day), QTime(8, 0)});
    }
    const InNextDialog days([&](QDialog& window) {
        EXPECT_EQ(window.findChild<TQORGridSQL*>()->CellText("Date"), houseLocale.toString(today, "ddd M/dd"));
        window.close();
    });
    OpenScreen({.screen = "ASSIGNMENTDAYS", .record = people[0]});
}

TEST_F(Scheduling, LeadsFromADayToItsOrdersWithTheKeyboard) {
    // With a day in the week before, monday is not the first day of the order. The calendar opened
    // from OM01 can therefore stand on it only because he came from there.
    plan(2, {-7, 0});
    db1.Execute("UPDATE OrderMaster SET User_Owner = 'demo', Branch_ID = " + QuotedStr(User.branch_id) +
                " WHERE Order_ID = " + QuotedStr(order));
    db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL");
    OpenScreen({.screen = "AS01"});
    TBForm& overview = *OpenScreenWithID("AS01");
    overview.findChild<PlannerMonth*>()->setDate(monday);
    Front(overview);
    // One step away and back, so that the description comes from moving with the keys and not from
    // setDate.
    Press(Qt::Key_Right);
    Press(Qt::Key_Left);
    QStringList texts;
    for (const QLabel* label : overview.findChildren<QLabel*>()) texts += label->text();
    EXPECT_TRUE(texts.contains("2 needed on " + houseLocale.toString(monday, "dddd, MMMM d"))) << texts.join('|').toStdString();
    const InNextDialog orders([&](QDialog& list) {
        EXPECT_EQ(list.findChild<TQORGridSQL*>()->CellText("Order ID"), order);
        EXPECT_EQ(list.findChild<QStatusBar*>()->currentMessage(), "1 Order");
        Press(Qt::Key_Return);
        EXPECT_TRUE(OpenScreenWithID("OM01"));
        // Changed while the list is open below the order; the list has to follow without being
        // opened again.
        plan(4, {0}); // there
        EXPECT_EQ_SOON(list.findChild<TQORGridSQL*>()->CellText("Needed"), "4");
        list.close();
    });
    Press(Qt::Key_Return);
    {
        const InNextDialog days([&](QDialog& window) {
            EXPECT_EQ(window.findChild<PlannerView*>()->date(), monday) << "where he came from";
            window.close();
        });
        ClickButton(*OpenScreenWithID("OM01"), "btnCalendar");
    }
    plan(3, {0});
    // The first entry is Monday, since told leaves out the day planned a week earlier.
    EXPECT_SOON(told(overview)[0].startsWith("Mon 0/3"));
    // Announces that the day has ended, whereupon the overview returns to today from wherever it
    // stood.
    recordChanges.Tell(DayOver, DateText(monday)); // it was left open over midnight
    EXPECT_EQ_SOON(overview.findChild<PlannerMonth*>()->date(), QDate::currentDate());
}

TEST_F(Scheduling, IsLeftToWhoeverPlansTheOrderAlready) {
    plan(1, {0});
    PutOnDay(people[0], order, at(0, 8));
    // Holds the order's schedule for another user as long as it exists, so it must live to the end
    // of the test.
    const OtherDesk anna("Advanced schedule for order", order);
    session.answers.expect("is in use by ANNA");
    // Asking for a person's days is given up with EAbort before a calendar opens. The handler is
    // set up after it, so that it waits for the request further down.
    EXPECT_THROW(Request(ScheduleDays{order, people[0], {}, monday}), EAbort);
    const InNextDialog calendar([&](QDialog& window) { // may be looked at
        // The order's calendar opens all the same, but each key that would change something is
        // refused separately.
        for (const Qt::Key key : {Qt::Key_Delete, Qt::Key_Return, Qt::Key_F9}) {
            session.answers.expect("is in use by ANNA");
            Press(key);
        }
        session.answers.expect("is in use by ANNA");
        Click(dynamic_cast<TBForm&>(window), "Clear All...");
        const InNextDialog details([&](QDialog& day) {
            // The question comes before the refusal, so both are expected in this order.
            session.answers.expect("on " + named(0) + " ?", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(dynamic_cast<TBForm&>(day), "Remove Selected Employee");
            day.close();
        });
        Click(dynamic_cast<TBForm&>(window), "Details");
        // None of the attempts may have changed what is stored.
        EXPECT_EQ(week(), QStringList("Mon 8:00 1 of 1"));
        window.close();
    });
    Request(ScheduleDays{.order = order, .from = monday});
    // The days of a match are guarded by the same hold: its calendar opens, and Return is refused.
    const InNextDialog match([&](QDialog& window) {
        session.answers.expect("is in use by ANNA");
        Press(Qt::Key_Return);
        window.close();
    });
    Request(ScheduleMatch{order});
}
