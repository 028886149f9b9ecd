/*
 * Drives the screens around assignments against a demo database: the assignment, its rates, the
 * order's list with its joint changes, and the offer by which somebody is assigned. The fixtures
 * pick their records by query, the tests type into fields and press Save, and the tables are read
 * back through row() or rows(). A question has to be announced with session.answers.expect before
 * the step that raises it, and a modal window is filled by a callback that is set up before the
 * window opens. SQL run between the steps prepares data or acts as a colleague.
 */
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "core/sql.h"
#include "orders/assignments/ended_order.h"
#include "orders/screens.h"
#include "screens/forms/record_use.h"
#include "screens/forms/scroll_form.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/hours.h"
#include "terms/requests.h"

#include <QAbstractButton>
#include <QLabel>
#include <QMenu>
#include <QToolButton>

namespace {

// Picks one open assignment to work on. The order of the members matters: `assignment` is queried
// in its initializer, so `session` has to be declared, and thus constructed, before it.
class Assignments : public testing::Test {
protected:
    Assignments() { RegisterOrderScreens(); }

    TBaseScrollForm& open(const Opening& opening) {
        // Closed screens may still wait for their deletion. Carrying it out first keeps the lookup
        // below from finding one of them.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        // An ASSERT can't be used in a function that returns a reference; the exception fails the
        // test instead.
        if (!OpenScreen(opening) || !OpenScreenWithID(opening.screen)) throw std::runtime_error("Nothing opened.");
        return *OpenScreenWithID<TBaseScrollForm>(opening.screen);
    }
    TBaseScrollForm& stored() { return open({.screen = "OA02", .record = assignment}); }

    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    // Each value is followed by a bar, so one column reads "Gate 4|" and an empty or null one
    // reads "|".
    std::string row(const char* columns) const {
        return db1.Query(QString("SELECT %1 FROM OrderAssignment WHERE Assignment_ID = '%2'").arg(columns, assignment))
            .joined(0, "|")
            .toStdString();
    }

    DemoSession session;
    const QString assignment = one("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL");
};

} // namespace

TEST_F(Assignments, AreOpenedAndSavedWithFewStatements) {
    stored().close(); // what is asked once in a session
    // The mark is set after the first opening, so only the statements of a repeated opening are
    // counted against the limit.
    QString start = logMark();
    TBaseScrollForm& form = stored();
    EXPECT_TRUE(areFew(statementsSince(start), 10));
    Type(form, "pdeUserDefined1", "Gate 4");
    start = logMark();
    Click(form, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 5));
    EXPECT_EQ(row("userdefined1"), "Gate 4|");
}

TEST_F(Assignments, EndWithADayAndOfferToCloseTheirOrder) {
    // Ending the other assignments of the order leaves this one as its last open one. That is what
    // raises the question about closing the order further down.
    db1.Execute(QString("UPDATE OrderAssignment SET Start_DateTime = GETDATE() - 30, End_Actual_Date = CONVERT(date, GETDATE() - 30), "
                        "End_Actual_Reason = 'AC' WHERE "
                        "Order_ID = (SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '%1') AND Assignment_ID "
                        "<> '%1' UPDATE OrderAssignment SET Start_DateTime = '%2 8:00' WHERE Assignment_ID = '%1'") // all for one day
                    .arg(assignment, DayText(-1, 2)));
    db1.Execute("UPDATE CustomerMaster SET DoNotService = 1");
    // Opens the screen and leaves it open, so whoever calls this has to close it before other
    // customer data can show.
    const auto mayEnd = [&] { return stored().fieldNamed(u"pdcbEndReason")->edit()->isEnabled(); };
    EXPECT_TRUE(mayEnd()) << "he still works there";
    db1.Execute("UPDATE CustomerMaster SET DoNotService = 0");
    stored().close();
    TBaseScrollForm& form = stored();
    // A reason without a day is refused, and the message names the missing field.
    form.fieldNamed(u"pdcbEndReason")->SetEditText("AC");
    session.answers.expect("End Actual Date");
    Click(form, "Save");
    Type(form, "pdmeActualDate", DayText(2)); // until then he works
    Click(form, "Save");
    // The earlier save stored a day still to come, and no question about the order was announced
    // for it. Only with a day in the past does the order count as having nobody left.
    TBaseScrollForm& ended = stored();
    Type(ended, "pdmeActualDate", DayText(-1, 2));
    session.answers.expect("There are no more open assignments for this order.", Answer::Yes);
    Click(ended, "Save");
    EXPECT_EQ(row("End_Actual_Reason, CONVERT(varchar(10), End_Actual_Date, 101)"), ("AC|" + DayText(-1, 2) + '|').toStdString());
    // Answering Yes has opened the order, where its end can now be entered.
    auto* order = OpenScreenWithID("OM01");
    ASSERT_TRUE(order);
    EXPECT_TRUE(order->fieldNamed(u"pdmeEndDate")->isVisible());
    order->close();

    // The start lies seven days ahead and the stored end six, so an end of today comes before the
    // first day of work, as does the stored one.
    db1.Execute("UPDATE OrderAssignment SET Start_DateTime = GETDATE() + 7, End_Actual_Date = GETDATE() + 6");
    TBaseScrollForm& mistaken = stored();
    Type(mistaken, "pdmeActualDate", DayText(0)); // nobody has worked there yet, so nobody is asked
    Click(mistaken, "Save");
}

// Somebody has got other work meanwhile, or his order is closed; his days went to others.
TEST_F(Assignments, AreOpenedAgainWithTheQuestionsOfAnOffer) {
    // Serves both tables because each has Order_ID and End_Actual_Date. `end` goes into the
    // statement unquoted, so it can be an expression or NULL.
    const auto set = [&](const char* table, const QString& end) {
        db1.Execute(QString("UPDATE %1 SET End_Actual_Date = %2 WHERE Order_ID = "
                            "(SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '%3')")
                        .arg(table, end, assignment));
    };
    const QString order = one("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '" + assignment + "'");
    // An open assignment of another order, which is given to the same employee later to create the
    // conflict.
    const QString elsewhere =
        one("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL AND Order_ID <> '" + order + "'");
    db1.Execute("DELETE FROM ORDER_SCHEDULE WHERE Order_ID = '" + order + "'");
    set("OrderAssignment", "GETDATE() - 1");
    set("OrderMaster", "GETDATE() - 1");
    // The form stays open through all the attempts below. Each save checks the database again, so
    // what changes between the clicks decides what is asked.
    TBaseScrollForm& form = stored();
    Type(form, "pdmeActualDate", "");
    session.answers.expect("You can't assign someone to a closed order.");
    Click(form, "Save");
    set("OrderMaster", "NULL");
    db1.Execute(QString("UPDATE OrderAssignment SET Employee_ID = (SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '%1') "
                        "WHERE Assignment_ID = '%2'")
                    .arg(assignment, elsewhere));
    session.answers.expect("Employee is currently assigned.", Answer::No);
    Click(form, "Save");
    // After No the day of the end must still be stored; an empty value would read as "|".
    EXPECT_NE(row("End_Actual_Date"), "|");
    // All assignments of this order were ended above. With this one open again it has 1 person
    // while it needs 0, which gives the numbers in the second message.
    db1.Execute("UPDATE OrderMaster SET Quantity_Needed = 0 WHERE Order_ID = '" + order + "'");
    session.answers.expect("Employee is currently assigned.", Answer::Yes);
    session.answers.expect("The order needs 0 people and has 1 now.");
    Click(form, "Save");
    EXPECT_EQ(row("End_Actual_Date"), "|");
}

// Next he is expected elsewhere. Who works at two places already is known for it.
TEST_F(Assignments, AreExtendedOverOtherWorkOnPurpose) {
    const QString next = one("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL");
    // The assignment now runs from DayText(0) to DayText(1) and the other one, for the same
    // employee, from DayText(2) to DayText(3). The placeholders are filled by number, not by their
    // place in the text.
    db1.Execute(
        QString("DELETE FROM ORDER_SCHEDULE UPDATE OrderAssignment SET Start_DateTime = '%3', End_Estimate_Date = '%4', Employee_ID = "
                "(SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '%1') WHERE Assignment_ID = '%2' "
                "UPDATE OrderAssignment SET Start_DateTime = '%5', End_Estimate_Date = '%6' WHERE Assignment_ID = '%1'")
            .arg(assignment, next, DayText(2), DayText(3), DayText(0), DayText(1)));
    // The inserted day starts at 8:00 and lasts 480 minutes, which is eight hours. Nobody is put
    // on it.
    const QString elsewhere = one("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '" + next + "'"),
                  otherDay = "EXEC ORDER_SCHEDULE_INSERT '" + elsewhere + "', '" + DayText(2) + "', '" + DayText(2) + " 8:00', 480, 1";
    // The cases build on each other: `before` changes the schedule for all that follow, and a
    // saved end is the starting point of the next case. Their order can't be changed.
    const struct {
        QString until;
        bool asks;
        Answer answer;
        QString before = {};
    } cases[] = {{DayText(2), false, {}, otherDay}, // he is asked for single days there, and for none of these
                 {DayText(1, 3), false, {}, "DELETE FROM ORDER_SCHEDULE"},
                 {DayText(1, 6), false}, // the day before
                 {DayText(2), true, Answer::No},
                 {DayText(2), true, Answer::Yes},
                 {DayText(2, 2), false}};
    // Once the overlap has been accepted with Yes, the last case extends it further without being
    // asked again.
    for (const auto& [until, asks, answer, before] : cases) {
        if (!before.isEmpty()) db1.Execute(before);
        TBaseScrollForm& form = stored();
        Type(form, "pdmeEstimateDate", until);
        if (asks) session.answers.expect("order " + elsewhere, answer);
        Click(form, "Save");
        // Compares two truths: the new end is stored exactly when nothing was asked or the answer
        // was Yes. After No the end of the case before is still there, so both sides are false.
        EXPECT_EQ(row("CONVERT(varchar(10), End_Estimate_Date, 101)") == (until + '|').toStdString(), !asks || answer == Answer::Yes);
        // A refused save leaves the form open with the typed day in it. Dropping that here lets
        // the next case start from what is stored.
        if (form.isVisible()) {
            session.answers.expect("Changes have not been saved", Answer::No);
            form.close();
        }
    }
}

TEST_F(Assignments, OfPeopleWithoutStateTaxAreOnlyLookedAt) {
    Configure(Key::StopNoStateTaxHardBookAssignments, "Yes");
    db1.Execute("DELETE FROM EmployeePRState");
    // With the setting on and no state tax rows left, the screen still opens, but says why and
    // can't be saved.
    TBaseScrollForm& form = stored();
    EXPECT_TRUE(form.findChild<QLabel*>("lblNoStateTax")->isVisible());
    EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled());
}

TEST_F(Assignments, HaveRatesForOtherPayCodes) {
    const QString order = one("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '" + assignment + "'");
    // Three codes with rates on the order, of which the assignment has none of its own yet. The
    // label below counts all three, even the one that the grid leaves out.
    db1.Execute(QString("DELETE FROM OrderMasterPayCodes WHERE Order_ID = '%1' "
                        "INSERT INTO OrderMasterPayCodes (Order_ID, PayCode, RatePay, RateBill) VALUES ('%1', 'HOL', 30, 45), "
                        "('%1', 'TRN', 15, 20), ('%1', 'GONE', 5, 8)") // the last is no longer shown
                    .arg(order));
    TBaseScrollForm& form = stored();
    form.openPage("Rates");
    auto& count = *form.findChild<QLabel*>("lblPayCodeCount");
    EXPECT_EQ(count.text(), "Additional Pay Bill Codes: 3 Other Non-Zero Pay Codes");

    TBForm& rates = open({.screen = "OA03", .record = assignment, .owner = order});
    auto& lines = *rates.findChild<TQORGridSQL*>("gridPayCodes");
    ASSERT_TRUE(lines.SelectRow({"Code"}, {"HOL"}));
    // The markup is bill divided by pay: 45 / 30 = 1.5.
    EXPECT_EQ(lines.CellText("Markup"), "1.5000");
    Front(rates);
    QTest::mouseClick(QApplication::focusWidget(), Qt::LeftButton); // its pay is chosen already, and replaced all the same
    // The complaint comes when Tab leaves the cell, so it has to be announced before the keys are
    // sent. The focus stays on the pay, and the next number replaces the refused one.
    session.answers.expect("A rate can't be negative.");
    QTest::keyClicks(QApplication::focusWidget(), "-4");
    Press(Qt::Key_Tab);
    QTest::keyClicks(QApplication::focusWidget(), "32.50");
    Press(Qt::Key_Tab);
    const QList<QToolButton*> items = rates.findChildren<QToolButton*>();
    EXPECT_TRUE(std::any_of(items.begin(), items.end(), [](QToolButton* item) {
        return item->text() == "Save" && item->property("current").toBool();
    })) << "it lights up for what was typed";
    shoot(rates, "pay-codes");
    // Both branches give 0; the conditional is there only for the effect of SelectRow, which moves
    // to the TRN line before the value is written. The bill rate in the next line then goes to the
    // same row.
    lines.SetCellText("Pay", "0", lines.SelectRow({"Code"}, {"TRN"}) ? 0 : 0);
    lines.SetCellText("Bill", "0");
    // A colleague gives the assignment rates of its own while the window is open, HOL among them,
    // which has been edited here as well.
    db1.Execute(QString("INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, RatePay, RateBill) VALUES "
                        "('%1', '%2', 'HOL', 31, 0), ('%1', '%2', 'GONE', 6, 9)")
                    .arg(assignment, order));
    session.answers.expect("Would you like to save the changes?", Answer::Yes);
    // Yes leads to a save that finds the colleague's rows, so the window refuses to close. The
    // second attempt is made knowing of them and goes through.
    session.answers.expect("Somebody else has changed");
    EXPECT_FALSE(rates.close()) << "what was typed is still there";
    session.answers.expect("Would you like to save the changes?", Answer::Yes);
    rates.close();
    // Leaves out codes that are billed with 0, so TRN doesn't appear after its rates were cleared.
    const auto billed = [&] {
        return db1
            .Query("SELECT PayCode, RatePay, RateBill, VendorPay FROM OrderAssignmentPayCodes WHERE RateBill > 0 AND Assignment_ID = '" +
                   assignment + "' ORDER BY 1")
            .joinedRows("|")
            .join(' ');
    };
    // HOL has the typed pay of 32.50 and the bill of 45, not the colleague's 31 and 0. GONE keeps
    // the colleague's 6 and 9, and its empty VendorPay shows that this save hasn't written the
    // row.
    EXPECT_EQ(billed(), "GONE|6.0000|9.0000|| HOL|32.5000|45.0000|0.0000|");
    QCoreApplication::processEvents(); // the news of it
    EXPECT_EQ(count.text(), "Additional Pay Bill Codes: 2 Other Non-Zero Pay Codes");

    db1.Execute("DELETE FROM OrderAssignmentPayCodes"); // it follows its order, and takes all along when it begins to have its own
    // Nothing is edited before Save, yet all three codes of the order are copied, even GONE, which
    // the grid doesn't show. Without it the assignment would lose that rate as soon as it has
    // rates of its own.
    Click(open({.screen = "OA03", .record = assignment, .owner = order}), "Save");
    EXPECT_EQ(billed(), "GONE|5.0000|8.0000|0.0000| HOL|30.0000|45.0000|0.0000| TRN|15.0000|20.0000|0.0000|");
}

// Who may only read changes no rate by any way, and keeps nobody else from working.
TEST(AssignmentRates, AreOnlyShownToReaders) {
    // Logs in as another user than the fixture does, which is why this test stands without it.
    Session session("GRACE", TestDatabase::Content::Demo);
    RegisterOrderScreens();
    const ResultSet row = db1.Query("SELECT TOP 1 Assignment_ID, Order_ID FROM OrderAssignment ORDER BY Assignment_ID");
    OpenScreen({.screen = "OA02", .record = row.value(0, 0)});
    TBForm& form = *OpenScreenWithID("OA02");
    EXPECT_FALSE(form.findChild<QAbstractButton*>("btnRateClear")->isEnabled());

    OpenScreen({.screen = "OA03", .record = row.value(0, 0), .owner = row.value(0, 1)});
    TBForm& rates = *OpenScreenWithID("OA03");
    Front(rates);
    auto& lines = *rates.findChild<TQORGridSQL*>("gridPayCodes");
    const QString before = lines.CellText("Pay");
    // Goes past the disabled button and tries the keyboard: the cell is asked to open, gets keys
    // and is left with Tab, and its value must be the same afterwards.
    lines.EditCell("Pay");
    QTest::keyClicks(QApplication::focusWidget(), "77");
    Press(Qt::Key_Tab);
    EXPECT_EQ(lines.CellText("Pay"), before);
    // Both screens are still open here, so a lock taken by either of them would be counted.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CFG_Lock"), "0");
    rates.close();
    form.close();
}

// A temporary order that is worked on by the week, and two people who accept it.
class WorkedOrder : public Assignments {
protected:
    // The members below are initialized before this body runs, so `order` is known here. Overtime
    // is one and a half times the regular rate and double time twice: 18.50 gives 27.75 and 37,
    // and 27.50 gives 41.25 and 55.
    WorkedOrder() {
        db1.Execute(QString("UPDATE OrderMaster SET User_Owner = 'demo', Quantity_Needed = 3, RateRGPay = 18.5, "
                            "RateRGBill = 27.5, "
                            "RateOTPay = 27.75, RateOTBill "
                            "= 41.25, RateDTPay = 37, RateDTBill = 55, ACAFee_Amount = 0.35 WHERE Order_ID = '%1'")
                        .arg(order));
    }
    // Makes the offer and lets `answer` work on its window. The helper has to be there before
    // Request, which returns only after the window is done. The result is true once an answer was
    // saved, even a refusal, and false if the offer was given up.
    bool offer(const QString& employee, const std::function<void(TBForm&)>& answer, bool isOneOfMany = false) {
        const InNextDialog window([&](QDialog& dialog) { answer(dynamic_cast<TBForm&>(dialog)); });
        return Request(OfferAssignment{.order = order, .employee = employee, .isOneOfMany = isOneOfMany});
    }
    // Accepts for the time from DayText(9) to DayText(13), which comes to 160 hours. The tests
    // below count on these days.
    void assign(const QString& employee) {
        EXPECT_TRUE(offer(employee, [&](TBForm& form) {
            form.fieldNamed(u"rbAccepted")->SetEditText("1");
            form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
            Type(form, "pdmeEndDate", DayText(13));
            shoot(form, "offer");
            Click(form, "Save");
        }));
    }
    // "Multiple Assignment Updates" of the open order; without `fill` only questions are asked.
    void update(const char* command, const std::function<void(TBForm&)>& fill = {}) {
        // The helper has to live until the action has been triggered, so it is declared out here
        // and filled only if a window is to come.
        std::optional<InNextDialog> window;
        if (fill)
            window.emplace([&](QDialog& dialog) {
                auto& asked = dynamic_cast<TBForm&>(dialog);
                fill(asked);
                shoot(asked, asked.GetScreenID().toUtf8().constData());
                // Save is pressed here, after `fill`. A callback that presses it too makes two
                // attempts.
                Click(asked, "Save");
            });
        auto* menu = OpenScreenWithID("OM01")->findChild<TQORSmoothMenu*>();
        QMenu& updates = *menu->MenuItemByCaption("Multiple Assignment Updates")->menu();
        // The actions are brought up to date when the menu is about to show. It is never shown
        // here, so the signal is sent by hand before they are read.
        Q_EMIT updates.aboutToShow();
        const auto actions = updates.actions();
        const auto found = std::find_if(actions.begin(), actions.end(), [&](QAction* a) { return a->text() == command; });
        ASSERT_TRUE(found != actions.end() && (*found)->isEnabled()) << command;
        (*found)->trigger();
        QCoreApplication::processEvents(); // the news of it
    }
    // Rows count from 1. The ticks are gone after a change that went through, so the tests set
    // them again before the next one.
    void tickAll() {
        auto& list = *OpenScreenWithID("OM01")->findChild<TQORGridSQL*>("gridAssignments");
        for (int row = 1; row <= list.GetRowCount(); ++row) list.SetCellText("Select", "1", row);
    }
    // Sorted by employee like `people`, so the row of people[0] comes before that of people[1].
    QStringList rows(const char* columns) const {
        return db1.Query(QString("SELECT %1 FROM OrderAssignment WHERE Order_ID = '%2' ORDER BY Employee_ID").arg(columns, order))
            .joinedRows("|");
    }
    // Active people without assignments or an alert, who have state tax rows, so an offer to them
    // raises no question that a test hasn't caused itself.
    QStringList people = db1.Query("SELECT Employee_ID FROM EmployeeMaster WHERE Status = '1' AND "
                                   "Assignment_Active_Count = 0 AND Alert_Message IS NULL AND "
                                   "Employee_ID IN (SELECT Employee_ID FROM EmployeePRState) ORDER BY Employee_ID")
                             .texts();
    // An open order of type T without scheduled days and without assignments, so whatever is found
    // on it later comes from the test. It isn't const because one test puts another order in its
    // place.
    QString order = one("SELECT MAX(Order_ID) FROM OrderMaster OM WHERE OrderType = 'T' AND End_Actual_Date IS NULL AND "
                        "Order_ID NOT IN (SELECT Order_ID FROM ORDER_SCHEDULE) AND Order_ID NOT IN (SELECT Order_ID "
                        "FROM OrderAssignment)");
};

TEST_F(WorkedOrder, IsFilledEndedAndPaidBetterFromItsList) {
    assign(people[0]);
    assign(people[1]);
    // The hours follow from the days in assign(), and the seven amounts are those the fixture gave
    // the order.
    const QString common = "|160.00|18.5000|27.7500|37.0000|27.5000|41.2500|55.0000|0.3500|";
    EXPECT_EQ(rows("Employee_ID, ScheduleHoursTotal, RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, "
                   "RateDTBill, ACAFee_Amount"),
              QStringList({people[0] + common, people[1] + common}));
    // Division and customer are taken from the order as well, and each assignment has got a
    // number.
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderAssignment OA, OrderMaster OM WHERE OA.Order_ID = '" + order +
                  "' AND OM.Order_ID = OA.Order_ID AND OA.Division_ID = OM.Division_ID AND OA.Customer_ID = "
                  "OM.Customer_ID AND AssignmentNumber > 0"),
              "2");

    TBaseScrollForm& form = open({.screen = "OM01", .record = order, .detail = "Assignments"});
    auto& list = *form.findChild<TQORGridSQL*>("gridAssignments");
    ASSERT_TRUE(list.SelectRow({"Employee ID"}, {people[0]}));
    list.SetCellText("Select", "1");
    update("End Selected Assignments", [](TBForm& end) {
        end.fieldNamed(u"pdcbEndReason")->SetEditText("QT");
        end.fieldNamed(u"pdmemoComment")->SetEditText("Has found work at home");
        end.fieldNamed(u"pdckNotToReturn")->SetEditText("1");
    });
    // Only the ticked assignment has ended, so one of the two is still active.
    EXPECT_EQ(form.fieldNamed(u"pdlblActive")->GetEditText(), "1");
    EXPECT_TRUE(list.CheckedValues("Assignment ID", "Select").isEmpty()) << "the next change would hit them, too";
    // This ticks the ended assignment, too; the rows read below show that its rates stay as they
    // are.
    tickAll();
    update("Change Selected Pay / Bill Rates", [](TBForm& rates) {
        rates.findChild<QAbstractButton*>("rbAdjust")->click();
        // The regular pay goes from 18.50 to 20, and overtime and double time follow with 30 and
        // 40. The regular bill goes from 27.50 to 29.75, while the second bill rate stays at 41.25
        // because its box isn't ticked.
        Type(rates, "Adjust", "1.50");
        rates.fieldNamed(u"AdjustBill1Box")->SetEditText("1");
        Type(rates, "AdjustBill1", "2.25");
        Type(rates, "AdjustBill2", "9"); // without its tick
    });
    EXPECT_EQ(rows("Employee_ID, RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, End_Actual_Reason, DNSBCode"),
              QStringList({people[0] + "|18.5000|27.7500|37.0000|27.5000|41.2500|QT|3|",
                           people[1] + "|20.0000|30.0000|40.0000|29.7500|41.2500||0|"}));

    // Only the bill rate, while a colleague has one of them open at first: what was typed stays.
    const QString assignment = one("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE Order_ID = '" + order + "'");
    tickAll();
    update("Change Selected Pay / Bill Rates", [&](TBForm& rates) {
        rates.fieldNamed(u"SetBill1Box")->SetEditText("1");
        Type(rates, "SetBill1", "31");
        // The lock makes the Save in this callback fail with the window left open. Once it is
        // released, update() presses Save again, and that attempt stores the rate.
        OtherDesk anna("OrderAssignment", assignment);
        session.answers.expect("is in use by ANNA");
        Click(rates, "Save");
        EXPECT_TRUE(rates.isVisible());
        anna.lock.Release();
    });
    EXPECT_EQ(rows("RateRGPay, RateOTPay, RateRGBill")[1], "20.0000|30.0000|31.0000|");

    // The person who had left now ends on DayText(12), later than the end the order is about to
    // get. So he counts as still assigned, and the message speaks of 2 people instead of 1.
    db1.Execute(QString("UPDATE OrderAssignment SET End_Actual_Date = '%1' WHERE Order_ID = '%2' AND End_Actual_Date IS NOT NULL")
                    .arg(DayText(12), order));
    session.answers.expect("2 people are still assigned to it", Answer::Yes); // nobody stays behind
    // Has to be in place before Save is clicked, because the window opens within that click.
    const InNextDialog end([](QDialog& dialog) {
        auto& asked = dynamic_cast<TBForm&>(dialog);
        asked.fieldNamed(u"pdcbEndReason")->SetEditText("QT");
        Click(asked, "Save");
    });
    form.fieldNamed(u"pdmeEndDate")->SetEditText(DayText(11));
    Click(form, "Save");
    // Both now end with the order, even the one who already had a later day.
    EXPECT_EQ(rows("CONVERT(varchar(10), End_Actual_Date, 101)"), QStringList(2, DayText(11) + '|'));
    OfferToEndAssignments(order); // nothing is left to be asked
}

TEST_F(WorkedOrder, HasItsAssignmentsChangedTogether) {
    for (int i = 0; i < 3; ++i) assign(people[i]);
    // The second and third person become soft booked, and the second loses his state tax. With the
    // setting below he is the one who can't be converted.
    db1.Execute(QString("UPDATE OrderAssignment SET IsBookedSoft = 1 WHERE Order_ID = '%1' AND Employee_ID <> '%2' "
                        "DELETE FROM EmployeePRState WHERE Employee_ID = '%3'")
                    .arg(order, people[0], people[1]));
    Configure(Key::StopNoStateTaxHardBookAssignments, "Yes");
    open({.screen = "OM01", .record = order, .detail = "Assignments"});

    tickAll();
    session.answers.expect("Convert the selected soft-booked assignments?", Answer::Yes);
    session.answers.expect("Can't change all chosen assignments to hard booked");
    update("Convert Selected Soft Booked to Hard Booked");
    // The third person is converted although the second isn't: one obstacle doesn't hold up the
    // others.
    EXPECT_EQ(rows("IsBookedSoft"), QStringList({"0|", "1|", "0|"}));

    tickAll();
    const auto moveEnds = [&](int days) {
        update("Change Selected Estimated End Dates", [days](TBForm& dates) {
            dates.findChild<QAbstractButton*>("rbDelta")->click();
            Type(dates, "qorndelta", QString::number(days));
        });
    };
    // The days from start to end. Moving the end back by as many puts it on the day of the start,
    // which is the earliest allowed.
    const int days =
        one("SELECT MIN(DATEDIFF(day, Start_DateTime, End_Estimate_Date)) FROM OrderAssignment WHERE Order_ID = '" + order + "'").toInt();
    session.answers.expect("The end can't be before the start.");
    // One day too many, so this is refused and the ticks stay; the next call needs no tickAll().
    // After the one that succeeds they have to be set again.
    moveEnds(-days - 1);
    moveEnds(-days);
    tickAll();
    moveEnds(days + 4); // eleven days are two weeks
    tickAll();
    // One locked assignment is enough to stop the change for all of them. No window opens then,
    // which is why update() gets no callback.
    OtherDesk anna("OrderAssignment", one("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE Order_ID = '" + order + "'"));
    session.answers.expect("is in use by ANNA");
    update("Change Selected PO Number"); // before anything is typed
    anna.lock.Release();
    session.answers.expect("Selected Assignments Updated.");
    update("Change Selected PO Number", [](TBForm& number) { Type(number, "pdeNumber", "PO 77"); });
    tickAll();
    // Only the second person is still soft booked, so he alone is deleted, though all rows are
    // ticked.
    session.answers.expect("Delete the selected soft-booked assignments?", Answer::Yes);
    update("Delete Selected Soft Booked");
    // The end was moved to the start and then forward by the original length and four days more.
    // The total goes from 160 to 200 hours.
    const QString end = '|' + DayText(13, 4) + "|200.00|PO 77|";
    EXPECT_EQ(rows("Employee_ID, CONVERT(varchar(10), End_Estimate_Date, 101), ScheduleHoursTotal, PurchaseOrder"),
              QStringList({people[0] + end, people[2] + end}));
}

TEST_F(WorkedOrder, HasItsAssignmentsChangedByWhoMayDoSo) {
    assign(people[0]);
    TBForm& form = open({.screen = "OM01", .record = order, .detail = "Assignments"});
    QMenu& updates = *form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Multiple Assignment Updates")->menu();
    // Level 2 leaves all actions disabled; level 1 enables those that don't delete.
    for (const bool mayChange : {false, true}) { // but not delete
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'OA02'").arg(mayChange ? 1 : 2));
        // The levels have just been changed in the table behind the program's back; this makes the
        // security manager take them over.
        QORSecurityManager.Initialize();
        tickAll();
        Q_EMIT updates.aboutToShow();
        for (const QAction* change : updates.actions())
            EXPECT_EQ(change->isEnabled(), mayChange && !change->text().startsWith("Delete")) << change->text().toStdString();
    }
}

TEST_F(WorkedOrder, IsOfferedOnlyToThoseWhoMayBeAssigned) {
    const Opened opened({"OM01"});
    // Chooses the order in the list that opens for an employee and assigns with F3. The list is
    // modal, so the callback is set up before OpenScreen.
    const auto quickAssign = [&](const QString& employee) {
        const InNextDialog pick([&](QDialog& list) {
            EXPECT_FALSE(list.findChild<QAbstractButton*>("pdckCareer")->isEnabled());
            ASSERT_TRUE(list.findChild<TQORGridSQL*>()->SelectRow({"Order ID"}, {order}));
            Press(Qt::Key_F3);
        });
        OpenScreen({.screen = "QUICKASSIGN", .owner = employee, .context = "EM"});
    };
    // Two obstacles at once: no payroll information and an expired credential. The payroll message
    // comes first, and the other shows only after the payroll setting is turned off.
    db1.Execute("DELETE FROM EmployeePRMaster WHERE Employee_ID = '" + people[0] + "'");
    db1.Execute("INSERT INTO EmployeeCredentials (Credential_ID, Employee_ID, RestrictAssignmentIfExpired, ExpirationDate) "
                "VALUES ('ZZ', '" +
                people[0] + "', 1, '01/01/2020')");
    Configure(Key::StopExpiredCredential, "Yes");
    Configure(Key::StopNoPayrollAssignments, "Yes");
    session.answers.expect("Do not assign - No payroll information on file for this employee");
    quickAssign(people[0]);
    Configure(Key::StopNoPayrollAssignments, "No");
    session.answers.expect("Do not assign - Expired Certifications");
    quickAssign(people[0]);
    session.answers.expect("The order or the employee no longer exists.");
    quickAssign("00009999"); // a colleague has deleted him meanwhile
    // None of the three attempts may have left an assignment behind.
    EXPECT_EQ(rows("Employee_ID"), QStringList());
}

TEST_F(WorkedOrder, CanBeAcceptedOnceWhatWasMissingIsThere) {
    Configure(Key::StopNoStateTaxAssignments, "Yes");
    // An inactive state tax row counts like a missing one, so switching the flag takes the
    // obstacle away and brings it back without deleting anything.
    const auto setInactive = [&](int inactive) {
        db1.Execute(QString("UPDATE EmployeePRState SET InActive = %1 WHERE Employee_ID = '%2'").arg(inactive).arg(people[0]));
    };
    setInactive(1);
    offer(people[0], [&](TBForm& form) {
        const auto& reason = *form.findChild<QLabel*>("lblNoAssign");
        EXPECT_TRUE(reason.text().endsWith("Can't assign this employee - No State Tax information available"));
        EXPECT_FALSE(form.fieldNamed(u"rbAccepted")->edit()->isEnabled());
        // The data changes while the offer is open. The reason is worked out again when the window
        // becomes active, and the event sent below stands for that.
        setInactive(0);
        Front(form);
        QEvent back(QEvent::ActivationChange); // from his master
        QApplication::sendEvent(&form, &back);
        EXPECT_FALSE(reason.text().contains("Can't assign"));
        EXPECT_TRUE(form.fieldNamed(u"rbAccepted")->edit()->isEnabled());
        form.close(); // nobody has answered yet, so there is nothing to save
    });
}

TEST_F(WorkedOrder, SaysWhatKeepsSomebodyFromAcceptingIt) {
    // Turns on the settings that stop an assignment, except those for hard booking, and removes
    // requirements and credentials that would give reasons of their own. What is told afterwards
    // comes from the cases alone.
    db1.Execute("UPDATE QORSysConfig SET ValueString = 'Yes' WHERE ConfigKey LIKE 'Calvane%Stop%' AND ConfigKey NOT LIKE '%HardBook%' "
                "UPDATE CustomerBillingProfile SET CreditStatus = 'A' DELETE FROM EmployeeCredentials "
                "DELETE FROM OrderMasterAssignmentRequirements DELETE FROM DivisionAssignmentRequirements "
                "DELETE FROM CustomerAssignmentRequirements");
    const QString his = " WHERE Employee_ID = '" + people[0] + "' ";
    const struct {
        QString missing;
        const char* reason;
    } cases[] = {
        // each is more important than those before
        {"UPDATE EmployeeMaster SET Status = '2'" + his, "Can't assign this employee - Employee is Inactive"},
        {"INSERT INTO OrderMasterAssignmentRequirements (Order_ID, Assignment_Requirement) VALUES ('" + order + "', 'ZZ')",
         "Can't assign this employee - Missing Requirements"},
        {"INSERT INTO EmployeeCredentials (Credential_ID, Employee_ID, RestrictAssignmentIfExpired, ExpirationDate) VALUES ('ZZ', '" +
             people[0] + "', 1, '01/01/2020')",
         "Can't assign this employee - Expired Credentials"},
        {"UPDATE CustomerBillingProfile SET CreditStatus = (SELECT MIN(Code) FROM IO_CreditStatus WHERE IsDefault = 1)",
         "Can't assign to this order - Still using the system default credit check status on this order's billing profile"},
        {"DELETE FROM EmployeePRMaster" + his, "Can't assign this employee - No Payroll information available"},
        {"DELETE FROM EmployeePRState" + his, "Can't assign this employee - No Payroll or State Tax information available"},
        {"UPDATE CustomerMaster SET DoNotService = 1", "Customer is designated \"Do Not Service\""}};
    // The changes add up, since none is taken back. Each new reason thus has to win over all the
    // earlier ones, and the sixth text names payroll together with state tax because both are
    // missing by then.
    for (const auto& [missing, reason] : cases) {
        db1.Execute(missing);
        offer(people[0], [&](TBForm& form) {
            const QString told = form.findChild<QLabel*>("lblNoAssign")->text();
            // Looks only at the last line of the label, since other lines may stand above the
            // reason.
            EXPECT_TRUE(told.section('\n', -1).startsWith(reason)) << reason << "\n" << told.toStdString();
            EXPECT_FALSE(form.fieldNamed(u"rbAccepted")->edit()->isEnabled()) << reason;
            form.close();
        });
    }
}

TEST_F(WorkedOrder, GetsPeopleFromTodayOnOnceItRuns) {
    // The order began thirty days ago at 06:00 and ends today, so neither its first day nor a
    // later one can be proposed.
    db1.Execute("UPDATE OrderMaster SET Start_DateTime = CONVERT(varchar(10), GETDATE() - 30, 101) + ' 06:00', End_Estimate_Date = "
                "CONVERT(date, GETDATE()) WHERE Order_ID = '" +
                order + "'"); // its last day
    offer(people[0], [](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        Click(form, "Save");
    });
    // No start was typed: the proposal is today, 0 days away, at the hour of the order.
    EXPECT_EQ(rows("DATEDIFF(day, GETDATE(), Start_DateTime), DATEPART(hour, Start_DateTime)"), QStringList("0|6|"));
}

TEST_F(WorkedOrder, GetsNobodyWhomAColleagueHasJustAssigned) {
    // The window stays open through five obstacles that arise after it was opened, so it is the
    // save that has to find them, not the opening.
    offer(people[0], [&](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
        Type(form, "pdmeEndDate", DayText(13));
        // Gives the employee an assignment on another order, as a colleague would.
        db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) SELECT 'C0000001', "
                    "MIN(Order_ID), '" +
                    people[0] + "' FROM OrderMaster");
        session.answers.expect("Somebody else has just assigned this employee.", Answer::No);
        Click(form, "Save");
        // The employee's other assignment is still there, but only this question is announced: it
        // comes first, and No ends the attempt before anything else is asked.
        db1.Execute("UPDATE OrderMaster SET Quantity_Needed = 0 WHERE Order_ID = '" + order + "'");
        session.answers.expect("Others have just filled this order.", Answer::No);
        Click(form, "Save");
        EXPECT_TRUE(form.isVisible());
        // A refusal without a choice. It comes before both questions, whose causes still exist.
        db1.Execute("UPDATE CustomerMaster SET DoNotService = 1");
        session.answers.expect("Customer is designated \"Do Not Service\"");
        Click(form, "Save");
        db1.Execute("UPDATE OrderMaster SET End_Actual_Reason = 'CAN' WHERE Order_ID = '" + order + "'");
        session.answers.expect("You can't assign someone to a closed order.");
        Click(form, "Save");
        session.answers.expect("Changes have not been saved.", Answer::No);
        form.close();
    });
    EXPECT_EQ(rows("Employee_ID"), QStringList());
}

TEST_F(WorkedOrder, WithoutRatesGetsPeopleAfterAQuestion) {
    db1.Execute("UPDATE OrderMaster SET RateRGPay = 0, RateRGBill = 0 WHERE Order_ID = '" + order + "'");
    // The same question is announced twice and answered in this order: the first Save is given up,
    // the second goes through.
    session.answers.expect("The regular bill rate is 0.00", Answer::No);
    session.answers.expect("The regular bill rate is 0.00", Answer::Yes);
    EXPECT_TRUE(offer(people[0], [&](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
        Type(form, "pdmeEndDate", DayText(13));
        Click(form, "Save");
        // After No nothing may be stored, and the form must still be there for the second click.
        EXPECT_EQ(rows("Employee_ID"), QStringList());
        Click(form, "Save");
    }));
}

TEST_F(WorkedOrder, KeepsWhatElseIsAnswered) {
    QString reason;
    EXPECT_TRUE(offer(people[0], [&reason](TBForm& form) {
        // The apostrophe shows that the comment gets into its statement properly quoted.
        form.fieldNamed(u"pdmemoComment")->SetEditText("Lives too far away, he's sorry");
        form.fieldNamed(u"rbDeclined")->SetEditText("1");
        // Read before Save, because the window is gone afterwards and the text is needed for the
        // comparison below.
        reason = dynamic_cast<TQORCombo*>(form.fieldNamed(u"pdcbReason"))->Description();
        Click(form, "Save");
    }));
    EXPECT_EQ(rows("Employee_ID"), QStringList());
    // A refusal makes no assignment, only one line of history, in which the chosen reason follows
    // the word "Declined".
    EXPECT_EQ(db1.Query("SELECT Event, Comment, Event_Additional FROM History "
                        "WHERE Order_ID = '" +
                        order + "' AND Employee_ID = '" + people[0] + "'")
                  .joinedRows("|"),
              QStringList("AO|Lives too far away, he's sorry|Declined " + reason + '|'));
}

TEST_F(WorkedOrder, HearsAnAnswerOnceAndWithItsDay) {
    const Opened opened({"VW74"});
    EXPECT_TRUE(offer(people[0], [&](TBForm& form) {
        form.fieldNamed(u"rbConsidering")->SetEditText("1");
        // An answer needs its time: with the field empty the save is refused and the form stays
        // open.
        form.fieldNamed(u"pddtAnswer")->SetEditText("");
        session.answers.expect("Date / Time");
        Click(form, "Save");
        EXPECT_TRUE(form.isVisible());
        form.fieldNamed(u"pddtAnswer")->SetEditText(DayText(-3) + " 10:30 AM");
        // Yes saves the answer before the browser opens. Closing afterwards must neither ask nor
        // save again, or the count below would be 2.
        session.answers.expect("Assignment offer information has not been saved.", Answer::Yes);
        Click(form, "Browser");
        form.close(); // it asks nothing any more
    }));
    EXPECT_EQ(one("SELECT COUNT(*) FROM History WHERE Event = 'AO' AND Order_ID = '" + order + "'"), "1");
}

// The days of an assignment are chosen before the answer is saved.
TEST_F(WorkedOrder, KeepsNothingOfAnOfferThatIsGivenUp) {
    // Takes the place of the fixture's order, because this test needs one with a row in
    // ZentraMATCHSearches, so that the responses counted below are concerned as well.
    order = one("SELECT MIN(OrderKey) FROM ZentraMATCHSearches WHERE OrderKey IN (SELECT Order_ID FROM OrderMaster "
                "WHERE OrderType = 'T' AND End_Actual_Date IS NULL)");
    db1.Execute("INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, "
                "Quantity_Needed) VALUES ('" +
                order + "', '" + DayText(9) + "', '" + DayText(9) + " 08:00', 480, 9)");
    // Three counts in one row. Taken before and after, they show whether the offer has left an
    // accepted response, an assignment or a line of history.
    const QString standing = "SELECT (SELECT COUNT(*) FROM ZMResponse WHERE State = 'Accepted'), (SELECT COUNT(*) "
                             "FROM OrderAssignment), (SELECT COUNT(*) FROM History)";
    const QStringList before = db1.Query(standing).joinedRows("|");
    QString planned;
    // Only notes which assignment the days are meant for, without booking any.
    RegisterRequest<ScheduleDays>([&](const ScheduleDays& days) { planned = days.assignment; });
    EXPECT_FALSE(offer(people[0], [&](TBForm& form) {
        OtherDesk anna("OrderMaster", "another"); // as if he were asked there
        // The statement has no WHERE, so the locks that this offer holds become ANNA's, too.
        // IsInUse then sees the employee as taken by somebody at another desk.
        db1.Execute("UPDATE CFG_Lock SET User_ID = 'ANNA', Host_ID = " + QuotedStr(anna.desk.GetHostID()));
        session.answers.expect("is in use by ANNA");
        EXPECT_TRUE(IsInUse(TQORContext::Employee, {people[0]})) << "he may be deleted or merged before he has answered";
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        // Days can only be kept for an assignment that has an ID, so the button has to provide one
        // before the answer is saved. `planned` shows that it did.
        form.findChild<QAbstractButton*>("btnCalendar")->click();
        session.answers.expect("Changes have not been saved.", Answer::No);
        form.close();
    }));
    EXPECT_NE(planned, "");
    // The provisional assignment has to be gone again once the offer is closed without saving.
    EXPECT_EQ(db1.Query(standing).joinedRows("|"), before);
}

// The only day is chosen, so nothing on the window differs from what the order proposes: it is lost without a trace.
TEST_F(WorkedOrder, AsksBeforeAnAcceptedOfferIsLostWithItsDays) {
    // The order gets a single day, three days from now, from 8:00 on for 480 minutes.
    db1.Execute("DECLARE @Day datetime = DATEADD(day, 3, CONVERT(date, GETDATE())), @Start datetime SET @Start = DATEADD(hour, 8, @Day) "
                "EXECUTE ORDER_SCHEDULE_INSERT '" +
                order + "', @Day, @Start, 480, 1");
    // Books the employee at once on the days that match, as the calendar would after a choice.
    RegisterRequest<ScheduleDays>([](const ScheduleDays& days) { PutOnMatchingDays(days.assignment, days.order, days.employee); });
    const auto takeDay = [](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        form.findChild<QAbstractButton*>("btnCalendar")->click();
    };
    const QString booked = "SELECT COUNT(*) FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = '" + order + "'";
    offer(people[0], [&](TBForm& form) {
        takeDay(form);
        // The days hang on a real row that is marked as offered until the answer is saved; saving
        // sets the mark to 0, as the end of this test shows.
        EXPECT_EQ(rows("Employee_ID, IsOffered"), QStringList(people[0] + "|1|"));
        // The clean-up takes away provisional rows whose client is gone. This offer is alive, so
        // its booking must survive it.
        db1.Execute("EXECUTE CLEAR_ABANDONED_LOCKS"); // somebody else logs in
        EXPECT_EQ(one(booked), "1");
        // Cancel keeps both the window and the booking; No, further down, drops the two together.
        session.answers.expect("Changes have not been saved.", Answer::Cancel);
        form.close();
        EXPECT_TRUE(form.isVisible());
        session.answers.expect("Changes have not been saved.", Answer::No);
        form.close();
    });
    EXPECT_EQ(one(booked), "0");

    offer(people[2], [&](TBForm& form) { // this client dies
        takeDay(form);
        // With a foreign host in the lock the offer looks abandoned, and the same clean-up now
        // removes the booking.
        db1.Execute("UPDATE CFG_Lock SET Host_ID = '999' EXECUTE CLEAR_ABANDONED_LOCKS");
        EXPECT_EQ(one(booked), "0");
        // The row to be saved has been cleared away, so Save can only report that. The form stays
        // open and still asks when it is closed.
        session.answers.expect("This record no longer exists.");
        Click(form, "Save");
        session.answers.expect("Changes have not been saved.", Answer::No);
        form.close();
    });

    EXPECT_TRUE(offer(people[2], [&](TBForm& form) {
        takeDay(form);
        // Yes on closing has the same effect as Save: the offer becomes an assignment and keeps
        // its day.
        session.answers.expect("Changes have not been saved.", Answer::Yes);
        form.close();
    }));
    EXPECT_EQ(rows("Employee_ID, IsOffered"), QStringList(people[2] + "|0|"));
    EXPECT_EQ(one(booked), "1");
}

// The offer began with the order's first day, which has passed. A colleague clears days while he is asked.
TEST_F(WorkedOrder, CanBeAcceptedForTheDaysThatAreLeft) {
    // Adds a day to the order, counted from today, from 8:00 on for eight hours.
    const auto addDay = [this](int day) {
        db1.Execute(QString("DECLARE @Day datetime = DATEADD(day, %1, CONVERT(date, GETDATE())), @Start datetime "
                            "SET @Start = DATEADD(hour, 8, @Day) EXECUTE ORDER_SCHEDULE_INSERT '%2', @Day, @Start, 480, 1")
                        .arg(day)
                        .arg(order));
    };
    // Removes that day from all orders, together with whoever was to work on it, as the checks
    // below rely on.
    const auto clearDay = [](int day) {
        db1.Execute(QString("DELETE FROM ORDER_SCHEDULE WHERE DATEDIFF(day, GETDATE(), Start_Date) = %1").arg(day));
    };
    for (const int day : {-1, 3}) addDay(day);
    // The order seems to have begun nine days ago, so its start can't be used for somebody who
    // accepts now.
    db1.Execute("UPDATE OrderMaster SET Start_DateTime = DATEADD(day, -9, GETDATE()) WHERE Order_ID = '" + order + "'");
    RegisterRequest<ScheduleDays>([](const ScheduleDays& days) { PutOnMatchingDays(days.assignment, days.order, days.employee); });
    // Start and end as days from today, then the hours and the mark of an offer: "4|4|8|0|" is
    // eight hours on the fourth day from now, accepted.
    const char* stored = "DATEDIFF(day, GETDATE(), Start_DateTime), DATEDIFF(day, GETDATE(), End_Estimate_Date), "
                         "CONVERT(int, ScheduleHoursTotal), IsOffered";
    EXPECT_TRUE(offer(people[0], [&](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        form.findChild<QAbstractButton*>("btnCalendar")->click();
        // The only day he was put on vanishes before Save, so the order has no day left for him
        // and the answer is refused.
        clearDay(3);
        session.answers.expect("Please assign this employee to at least one day");
        Click(form, "Save");
        EXPECT_TRUE(form.isVisible());
        for (const int day : {4, 5}) addDay(day);
        form.findChild<QAbstractButton*>("btnCalendar")->click();
        // He was put on days 4 and 5. Start, end and hours are worked out from what is left at the
        // time of saving, which is day 4 alone.
        clearDay(5);
        Click(form, "Save");
    }));
    EXPECT_EQ(rows(stored), QStringList("4|4|8|0|"));

    // The same for an assignment that is already stored: it gets day 6, loses it before Save and
    // has to end up as it was.
    addDay(6);
    auto& assignment = open({.screen = "OA02", .record = one("SELECT MAX(Assignment_ID) FROM OrderAssignment")});
    assignment.findChild<QAbstractButton*>("btnCalendar")->click();
    clearDay(6);
    Click(assignment, "Save");
    EXPECT_EQ(rows(stored), QStringList("4|4|8|0|"));

    // From here on the calendar puts the person on the first day of the order, whatever the days
    // of the offer are.
    RegisterRequest<ScheduleDays>([](const ScheduleDays& days) { PutOnDay(days.assignment, days.order, OrderDays(days.order)[0].start); });
    EXPECT_TRUE(offer(people[1], [&](TBForm& form) {
        form.fieldNamed(u"rbAccepted")->SetEditText("1");
        // Removes the days that are left, so the offer now needs an estimated end instead of
        // chosen days.
        for (const int day : {-1, 4}) clearDay(day); // it is worked on by the week now
        session.answers.expect("End Estimate");
        Click(form, "Save");
        Type(form, "pdmeEndDate", DayText(13));
        // The typed end no longer suffices as soon as the order has a day, and one has to be
        // chosen. The kind of order is thus looked up at each save, not once when the window
        // opens.
        addDay(3); // it has days again
        session.answers.expect("Please assign this employee to at least one day");
        Click(form, "Save");
        form.findChild<QAbstractButton*>("btnCalendar")->click();
        Click(form, "Save");
    }));
    // The second row is that of people[1]. His start and end come from day 3, not from the end
    // that was typed.
    EXPECT_EQ(rows(stored).value(1), "3|3|8|0|");
}

TEST_F(WorkedOrder, GivesItsFirstDaysToWhoWorkedByTheWeek) {
    assign(people[0]); // from the ninth day on
    // The handler adds days to the order instead of assigning anybody, so the person who works
    // there by the week is left without any of them.
    RegisterRequest<ScheduleDays>([](const ScheduleDays& days) {
        for (const int day : {8, 9, 10})
            db1.Execute(QString("DECLARE @Day datetime = '%1' EXECUTE ORDER_SCHEDULE_INSERT '%2', @Day, '08:00', 480, 1")
                            .arg(DayText(day), days.order));
    });
    open({.screen = "OM01", .record = order});
    // The question comes after the calendar returns, when the order has days and he has none.
    session.answers.expect("One person on this order works on none of its days yet.", Answer::Yes);
    OpenScreenWithID("OM01")->findChild<QAbstractButton*>("btnCalendar")->click();
    // He is put on two of the three days: DayText(8) lies before his start on DayText(9).
    EXPECT_EQ(db1.Query("SELECT CONVERT(varchar(10), Start_DateTime, 101) FROM ORDER_ASSIGNMENT_SCHEDULE WHERE Order_ID = '" + order +
                        "' ORDER BY 1")
                  .texts(),
              QStringList({DayText(9), DayText(10)}));
}

TEST_F(WorkedOrder, IsOfferedToManyWithWhatWasAnsweredBefore) {
    // The two texts are joined in the checks below: "1" for the ticked button and "21.00" for the
    // pay read "121.00".
    const auto shown = [](TBForm& form, const char* field) { return form.fieldNamed(QString(field))->GetEditText(); };
    EXPECT_TRUE(offer(
        people[0],
        [&](TBForm& form) {
            form.fieldNamed(u"rbAccepted")->SetEditText("1");
            form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
            Type(form, "pdmeEndDate", DayText(13));
            // Differs from the 18.50 of the order, so the 21 seen later can only come from this
            // answer.
            Type(form, "pdnumPay", "21");
            Click(form, "Save");
        },
        true));
    EXPECT_TRUE(offer(
        people[1],
        [&](TBForm& form) {
            EXPECT_EQ(shown(form, "rbAccepted") + shown(form, "pdnumPay"), "121.00");
            form.fieldNamed(u"rbDeclined")->SetEditText("1");
            form.fieldNamed(u"pdmemoComment")->SetEditText("Has no car");
            Click(form, "Save");
        },
        true));
    EXPECT_TRUE(offer(
        people[2],
        [&](TBForm& form) {
            EXPECT_EQ(shown(form, "rbDeclined") + shown(form, "pdmemoComment"), "1Has no car");
            // Neither pay nor days are typed here. They come from the first answer and have
            // outlived the refusal in between, as the rows below show.
            form.fieldNamed(u"rbAccepted")->SetEditText("1");
            Click(form, "Save");
        },
        true));
    EXPECT_EQ(rows("Employee_ID, RateRGPay, ScheduleHoursTotal"),
              QStringList({people[0] + "|21.0000|160.00|", people[2] + "|21.0000|160.00|"}));
    // The two who accepted have different numbers, though both assignments came from the same
    // series of offers.
    EXPECT_EQ(one("SELECT COUNT(DISTINCT AssignmentNumber) FROM OrderAssignment WHERE Order_ID = '" + order + "'"), "2");
}
