/*
 * Tests the entry of time slips in two ways: the rules that fill in figures are checked directly
 * on SlipLines objects, while the rest sends keystrokes to the real dialogs and reads the outcome
 * back from db1 by SQL. A dialog test first hands a callback to InNextDialog and then calls
 * EnterSlips, Request or EditPendingDeduction, which opens the window the callback works on.
 * Questions the program will ask are announced with session.answers.expect before the key or call
 * that raises them. Batches, people and slips come from the demo session's data, and many tests
 * update that data first so that the expected figures are known. The last test gives answers that
 * hold for the rest of the run, so it has to stay last.
 */
#include "controls/grid/grid.h"
#include "controls/grid/grid_totals.h"
#include "controls/widgets/side_menu.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/requests.h"
#include "timeslips/batch.h"
#include "timeslips/entry/pending_deduction.h"
#include "timeslips/entry/slip_entry.h"
#include "timeslips/entry/slip_lines.h"
#include "timeslips/screens.h"

#include <QLineEdit>
#include <QPushButton>
#include <QStatusBar>
#include <QTabBar>

using Figure = SlipLines::Figure;

namespace {

// Serves for rates, fees and amounts as well as for hours, since the figures of a line are all
// Currency.
Currency hours(double value) { return Currency::from(value); }

// Builds a new slip of six lines whose order matters, because the tests address them by index: 0
// REG, 1 OT, 2 DT, 3 BEN, 4 ACA, 5 BON. The second list pairs the three kinds of hours with a
// second code that receives the same hours: DT goes to BEN, and REG to whatever the test passes.
SlipLines lines(const char* copyTo = "") {
    // REG carries a fee of 2.5 percent, which is billed on the separate line ACA; the fee of other
    // slips below is an amount per hour.
    return SlipLines({{.code = "REG", .copiesPay = true, .feeCode = "ACA", .feeIsPercent = true, .feeRate = hours(2.5)},
                      {.code = "OT", .copiesPay = true},
                      {.code = "DT"},
                      {.code = "BEN"},
                      {.code = "ACA"},
                      {.code = "BON", .isAmount = true}},
                     {{"REG", copyTo}, {"OT", ""}, {"DT", "BEN"}});
}

// Members are initialised in the order of their declaration, so session has to stay above person
// and number: person is chosen by a query, and number is derived from person.
class SlipTyping : public testing::Test {
protected:
    // The body runs after the members are initialised, so the session exists already when the
    // screens are registered.
    SlipTyping() { RegisterTimeslipScreens(); }

    // Sends the keys one by one to whichever widget has the focus at that moment, as a person at
    // the keyboard would. The focus is looked up again for each key, because Enter or a save may
    // have moved it.
    static void type(const QString& keys) { // "235~~40*": ~ is Enter
        for (QChar key : keys) {
            QWidget* at = QApplication::focusWidget();
            // A failed ASSERT leaves this function and not the calling test, which goes on with
            // its next step; the keys in the message tell which call it was.
            ASSERT_TRUE(at) << keys.toStdString();
            key == u'~' ? QTest::keyClick(at, Qt::Key_Return) : QTest::keyClick(at, key.toLatin1());
        }
    }
    // Returns one text line per slip line, in the order the lines were written, with a space after
    // the last figure too. The condition goes into the SQL as it stands, so it has to use the
    // aliases SLIP and LINE, and an OR in it would need brackets.
    static QString slips(const QString& where) {
        return db1
            .Query("SELECT SLIP.EmployeeKey, LINE.PayBillCode, LINE.PayUnits, LINE.BillUnits FROM AIM_Timecard SLIP, "
                   "AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey AND " +
                   where + " ORDER BY LINE.LineKey")
            .joinedRows(" ")
            .join('\n');
    }
    // Takes the highest key for the latest slip. Tests compare it before and after a dialog to see
    // whether something was stored.
    static int newest() { return db1.ExecuteCommand("SELECT MAX(TimecardKey) FROM AIM_Timecard").toInt(); }
    // The usual case: new slips for batch 54, both sides editable, for the week from Monday
    // Day(-1) to Sunday Day(-1, 6). The function next hands back an empty Person, and the tests
    // type the number themselves. A test that opens a stored slip sets slip and mostly clears
    // next.
    SlipEntry entry() const {
        return {.batch = 54, .editPayroll = true, .editBilling = true, .weekEnding = Day(-1, 6), .next = [](bool) {
                    return SlipEntry::Person{};
                }};
    }

    DemoSession session;
    // Somebody at work, with one assignment that hasn't ended.
    const QString person = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM OrderAssignment OA WHERE End_Actual_Date IS NULL AND "
                                              "IsBookedSoft = 0 AND VendorKey IS "
                                              "NULL AND Start_DateTime < '" +
                                              DayText(-2, 6) + "' AND ISNULL(ACAFee_Amount, 0) = 0");
    // The number as somebody types it, without the leading zeros of the key: 00000161 becomes 161.
    const QString number = QString::number(person.toInt());
};

} // namespace

// Days and weeks come from the hours of the slip as a whole, not from one line.
TEST(SlipLines, CountDaysAndWeeks) {
    // 80 hours are spread as 40, 20 and 20 and make 10 days in 2 weeks. 7.6 hours count as a full
    // day, and a slip without hours has 0 days but still 1 week.
    for (const auto& [worked, days, weeks] : {std::tuple{80.0, 10, 2}, {7.6, 1, 1}, {0.0, 0, 1}}) {
        SlipLines slip = lines();
        slip.At(0, Figure::PayUnits) = hours(worked / 2);
        slip.At(1, Figure::PayUnits) = hours(worked / 4);
        slip.At(2, Figure::PayUnits) = hours(worked / 4);
        slip.At(3, Figure::PayUnits) = hours(100); // no hours
        EXPECT_EQ(slip.Days(), days) << worked;
        EXPECT_EQ(slip.Weeks(), weeks) << worked;
    }
}

// At only gives access to a figure; the consequences are worked out by Left, as when somebody
// leaves the cell. The steps on one slip build on each other, so their order matters.
TEST(SlipLines, FollowFromWhatWasTyped) {
    SlipLines slip = lines("BEN");
    slip.addsHealthCareFee = true;
    // Enters paid hours in the first line, leaves the cell and returns the billed hours of that
    // line. What earlier calls filled in stays in the slip.
    const auto leave = [&slip](double units) {
        slip.At(0, Figure::PayUnits) = hours(units);
        slip.Left(0, Figure::PayUnits);
        return slip.all[0].billUnits.toDouble();
    };
    // The fee further down rests on this rate: 2.5 percent of 30.58 is 0.7645, which becomes 0.76.
    slip.At(0, Figure::BillRate) = hours(30.58);
    // Leaving the cell with 0 must not use up the one time that paid hours are copied; the 8 that
    // follow still have to arrive.
    EXPECT_EQ(leave(0), 0);
    EXPECT_EQ(leave(8), 8);
    EXPECT_EQ(leave(9), 8) << "once";
    EXPECT_EQ(slip.all[3].payUnits, hours(8)) << "a second code gets the same, as long as it has none";
    EXPECT_EQ(slip.all[1].payUnits, hours(0)) << "no other does";
    // The fee follows the billed hours, which stayed at 8, and not the 9 that are paid by now.
    EXPECT_EQ(slip.all[4].billUnits, hours(8));
    EXPECT_EQ(slip.all[4].billRate, hours(0.76)) << "2.5 percent, to the nearest cent";
    // An amount has one unit by itself, so units alone can't tell whether such a line is used.
    EXPECT_EQ(slip.all[5].payUnits, hours(1)) << "an amount";
    EXPECT_FALSE(slip.all[5].IsUsed()) << "of nothing";
    // Hours on either side are enough to make a line count as used, even without a rate; otherwise
    // they would be lost when the slip is stored.
    for (const SlipLine& unrated : {SlipLine{.payUnits = hours(8)}, {.billUnits = hours(8)}}) EXPECT_TRUE(unrated.IsUsed());
    // DT is set up without copiesPay, so its 3 paid hours leave the billed side at 0.
    slip.At(2, Figure::PayUnits) = hours(3);
    slip.Left(2, Figure::PayUnits);
    EXPECT_EQ(slip.all[2].billUnits, hours(0)) << "double time is billed as somebody says";

    // A billed figure of 0.99 is still overwritten by the paid hours, whereas the 1 that replaces
    // it is kept when 9 are typed next.
    slip.At(0, Figure::BillUnits) = hours(0.99); // as good as nothing
    EXPECT_EQ(leave(1), 1);
    EXPECT_EQ(leave(9), 1);

    // With followsAgain set and billIsOwn cleared, billed hours go along with each change of the
    // paid ones, first to 10 and then to 7, instead of being copied once.
    slip.followsAgain = true;
    slip.all[0].billIsOwn = false;
    EXPECT_EQ(leave(10), 10);
    EXPECT_EQ(leave(7), 7);
    // Leaving the billed cell with a figure of its own ends that: 6 paid hours no longer change
    // the 5.
    slip.At(0, Figure::BillUnits) = hours(5);
    slip.Left(0, Figure::BillUnits);
    EXPECT_EQ(leave(6), 5) << "the customer agreed to less";
    slip.At(0, Figure::BillUnits) = hours(-1);
    EXPECT_EQ(leave(-6), -1) << "also of what is taken back";

    SlipLines old({{.code = "REG", .payUnits = hours(8)}, {}}, {{"REG", ""}, {"OT", ""}, {"DT", ""}});
    old.Left(0, Figure::PayUnits);
    EXPECT_EQ(old.all[1].payUnits, hours(0)) << "an old line without a code is no second code";

    // A slip whose fee was billed at 0.70 while 0.50 is agreed by now. feeIsPercent isn't set, so
    // feeRate is an amount per hour and the bill rate of 30 plays no part.
    SlipLines agreed({{.code = "REG", .billUnits = hours(40), .billRate = hours(30), .feeCode = "ACA", .feeRate = hours(0.5)},
                      {.code = "ACA", .billUnits = hours(40), .billRate = hours(0.7)}},
                     {{"REG", ""}, {"OT", ""}, {"DT", ""}});
    agreed.addsHealthCareFee = true;
    // 30 hours differ from the 40 the slip came with, so they cost the present 0.50. Going back to
    // 40 restores 0.70, so the slip has to remember both the hours and the rate it began with.
    for (const auto& [billed, rate] : {std::pair{30, 0.5}, {40, 0.7}}) { // hours that are as they were cost what they did
        agreed.At(0, Figure::BillUnits) = hours(billed);
        agreed.Left(0, Figure::BillUnits);
        EXPECT_EQ(agreed.all[1].billUnits, hours(billed));
        EXPECT_EQ(agreed.all[1].billRate, hours(rate));
    }
    // The hours are still the original 40 here; the direct call takes the present rate regardless
    // of that.
    agreed.AddHealthCareFee();
    EXPECT_EQ(agreed.all[1].billRate, hours(0.5)) << "unless somebody asks for the fee that is agreed now";

    SlipLines stored = lines();
    // On a slip that isn't new, paid hours are no longer copied to the billed side, so a
    // correction has to be entered on both. The second code further down still gets its hours.
    stored.isNew = false;
    stored.At(0, Figure::PayUnits) = hours(8);
    stored.Left(0, Figure::PayUnits);
    EXPECT_EQ(stored.all[0].billUnits, hours(0));
    stored.At(2, Figure::PayUnits) = hours(2);
    stored.Left(2, Figure::PayUnits);
    EXPECT_EQ(stored.all[3].payUnits, hours(2)) << "double time has a second code, too";

    // OT is the second code of REG here and has copiesPay itself, so the 8 hours go from REG to OT
    // and from there to what OT bills.
    SlipLines twice = lines("OT");
    for (const double worked : {0, 8}) { // whoever only passes a cell has told nothing
        twice.At(0, Figure::PayUnits) = hours(worked);
        twice.Left(0, Figure::PayUnits);
    }
    EXPECT_EQ(twice.all[1].billUnits, hours(8));

    // The first line is BEN itself, which is also the second code of REG. Leaving it must not be
    // mistaken for leaving a line of regular hours.
    SlipLines onlyBenefits({{.code = "BEN"}}, {{"REG", "BEN"}, {"OT", ""}, {"DT", ""}});
    onlyBenefits.Left(0, Figure::PayUnits); // there are no regular hours to copy
    EXPECT_EQ(onlyBenefits.all[0].payUnits, hours(0));
}

// Two slips are typed one after the other in the same window, and then the changes in the database
// are compared as a whole, so that an additional write would show up as well.
TEST_F(SlipTyping, TakesEightKeysASlip) {
    // Fixed rates make the amounts below predictable: 40 hours are paid 40 x 20 = 800 and billed
    // 40 x 30 = 1200, with a fee of 40 x 0.5 = 20.
    db1.Execute("UPDATE OrderAssignment SET RateRGPay = 20, RateRGBill = 30, RateOTPay = 30, RateOTBill = 45, ACAFee_Amount = 0.5, "
                "ACAFee_IsPercentOrAmount = 'A' WHERE Employee_ID = '" +
                person + "'"); // its line doesn't come between regular hours and overtime
    // The new slips are expected to get the next two keys, before + 1 and before + 2.
    const int before = newest();
    const QString assignment =
        db1.ExecuteCommand("SELECT Assignment_ID FROM OrderAssignment WHERE Employee_ID = '" + person + "' AND End_Actual_Date IS NULL");
    // Gives the check handling a known value that differs from the BRANCH chosen below, so that
    // the change is visible.
    db1.Execute("UPDATE EmployeePRMaster SET CheckHandlingCode = 'MAIL' WHERE Employee_ID = '" + person + "'");
    SlipEntry typed = entry();
    // rowOf puts a separator after each column, the last one included; chopped takes it off.
    const QString who =
        rowOf("SELECT Employee_ID + ' ' + RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = '" + person +
              "'")
            .chopped(1);
    // Has to come after the updates above, which would otherwise be listed among the changes.
    const Changes changes(session.database);
    {
        // Must exist before EnterSlips is called, because that call opens the window and the
        // callback does its work before it returns.
        const InNextDialog work([&](QDialog& window) {
            // Set before the first key, so that the search for the person counts towards the limit
            // as well as the saving.
            const QString mark = logMark();
            type(number + "~~40*"); // a three-figure number: eight
            EXPECT_TRUE(areFew(statementsSince(mark), 6)) << "he waits for each of them, hundreds of times a day";
            EXPECT_EQ(window.findChild<QStatusBar*>()->currentMessage(), "Saved: " + who + ", 40.00 hours");
            shoot(window, "slip_next");
            // Follows the first slip without a click in between: after a save the window has to be
            // ready for the next number. The Enter after 80 leads down to the overtime line, which
            // gets the 5.
            type(number + "~~80~5");
            shoot(window, "slip");
            // Both fields are filled before the slip is saved, but they end up in different
            // places: the document number on the second slip, the check handling in the master
            // record of the person.
            for (const auto& [field, told] : {std::pair{u"pdcbCheckHandling", "BRANCH"}, {u"pdeDocumentNumber", "D-7"}})
                dynamic_cast<FormFields&>(window).fieldNamed(field)->SetEditText(told);
            type("*");
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    // Pairs of a pattern and its replacement. Keys and dates differ from run to run and become
    // fixed words; the first pattern removes line keys and whatever follows from TransactionCount
    // on.
    const QList<std::pair<QString, QString>> names{{"LineKey \\d+, |, TransactionCount.*", ""},
                                                   {"TimecardKey " + QString::number(before + 1), "first"},
                                                   {"TimecardKey " + QString::number(before + 2), "second"},
                                                   {Day(-1).toString(Qt::ISODate), "Monday"},
                                                   {Day(-1, 6).toString(Qt::ISODate), "Sunday"},
                                                   {assignment, "hers"},
                                                   {person, "ann"}};
    // The second slip has 80 + 5 hours and still counts 10 days and 2 weeks. Its fee is 80 x 0.5 =
    // 40, because the overtime bears none. Saving puts both statuses of the batch back from 7 to
    // 0.
    EXPECT_EQ(changes.text(names), unwrapped(R"(
        AIM_Batch 54: PayrollStatus 0 (was 7), BillingStatus 0 (was 7)
        new AIM_Timecard: first, BatchKey 54, WeekEnding Sunday, StartDate Monday, DaysWorked 5, WeeksWorked 1, AssignmentKey hers,
            EmployeeKey ann
        new AIM_Timecard: second, BatchKey 54, DocumentNumber D-7, WeekEnding Sunday, StartDate Monday, DaysWorked 10, WeeksWorked 2,
            AssignmentKey hers, EmployeeKey ann
        new AIM_TimecardLine: first, PayBillCode REG, PayUnits 40.0, PayRate 20.0, PayAmount 800.0, BillUnits 40.0, BillRate 30.0,
            BillAmount 1200.0
        new AIM_TimecardLine: first, PayBillCode ACA, BillUnits 40.0, BillRate 0.5, BillAmount 20.0
        new AIM_TimecardLine: second, PayBillCode REG, PayUnits 80.0, PayRate 20.0, PayAmount 1600.0, BillUnits 80.0, BillRate 30.0,
            BillAmount 2400.0
        new AIM_TimecardLine: second, PayBillCode OT, PayUnits 5.0, PayRate 30.0, PayAmount 150.0, BillUnits 5.0, BillRate 45.0,
            BillAmount 225.0
        new AIM_TimecardLine: second, PayBillCode ACA, BillUnits 80.0, BillRate 0.5, BillAmount 40.0
        EmployeePRMaster ann: CheckHandlingCode BRANCH (was MAIL))")); // the batch was proofed before
}

// After a raise, too; new hours of that week cost what they do now.
TEST_F(SlipTyping, TakesHoursBackAtTheRateOfTheirWeek) {
    // These are the rates at which the first 40 hours are entered, before the raise; the fee is
    // switched off for this test.
    db1.Execute("UPDATE OrderAssignment SET RateRGPay = 19, RateRGBill = 28, ACAFee_Amount = 0 WHERE Employee_ID = '" + person + "'");
    SlipEntry typed = entry();
    // Opens a dialog of its own for each call, enters one slip and returns paid units and rate,
    // then billed units and rate, of the REG line written last.
    const auto enter = [&](const QString& hours) {
        const InNextDialog work([&](QDialog&) {
            type(number + "~~" + hours + '*');
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
        return db1
            .Query("SELECT TOP 1 PayUnits, PayRate, BillUnits, BillRate FROM AIM_TimecardLine WHERE PayBillCode = 'REG' ORDER BY "
                   "LineKey DESC")
            .joinedRows(" ")
            .join('\n');
    };
    // The result isn't needed; this slip is there to put hours at 19 and 28 into the week.
    enter("40");
    db1.Execute("UPDATE OrderAssignment SET RateRGPay = 20, RateRGBill = 30 WHERE Employee_ID = '" + person + "'");
    // Negative hours take the 19 and 28 of the slip already stored for that week, although the
    // assignment says 20 and 30 by now. The 3 positive hours after them get the new rates.
    EXPECT_EQ(enter("-4"), "-4.0000 19.0000 -4.0000 28.0000 ");
    EXPECT_EQ(enter("3"), "3.0000 20.0000 3.0000 30.0000 ");
    db1.Execute("UPDATE OrderAssignment SET RateRGPay = 21 WHERE Employee_ID = '" + person + "'");
    {
        // A week in which this test has entered nothing, so there is no earlier rate to take back
        // and the current 21 applies.
        typed.weekEnding = Day(4, 6);
        const InNextDialog work([&](QDialog& window) {
            type(number + "~~-4~");
            EXPECT_EQ(window.findChild<TQORGridSQL*>("DisplayGrid")->CellText("Pay Rate", 1), "21.00");
            // Moving the slip to the earlier week has to look up the rate again. It finds 20, from
            // the latest hours entered there, and neither the 19 of the first slip nor the current
            // 21.
            Type(dynamic_cast<TBForm&>(window), "pddtWeekEnding", DayText(-1, 6)); // of the wrong slip
            EXPECT_EQ(window.findChild<TQORGridSQL*>("DisplayGrid")->CellText("Pay Rate", 1), "20.00");
            // The slip served only to look at the rates, so it is thrown away and the proof below
            // doesn't meet it.
            session.answers.expect("Changes were made.", Answer::No);
            window.close();
        });
        EnterSlips(typed);
    }
    // The proof compares stored rates with those of the assignment. Two slips of this test have 19
    // and 28, but one message is expected.
    db1.Execute("EXECUTE QORAIM_BatchProof 54");
    EXPECT_EQ(db1.Query("SELECT Message FROM AID_BatchError WHERE BatchKey = 54 AND Message LIKE '%rates 19.00%'").texts(),
              QStringList{"REG has the rates 19.00 and 28.00, its assignment 21.00 and 30.00"})
        << "of the first slip; the second takes back what was paid";
}

// Whoever corrects hours corrects their fee, and whoever has an assignment without one pays none; but a fee of one's own stays.
TEST_F(SlipTyping, BillsTheHealthCareFeeOfTheHoursAndTheAssignment) {
    // The key of the slip is appended later. A slip without a fee line gives an empty result,
    // which is what the step with somebody else expects.
    const QString fees =
                      "SELECT LINE.BillUnits, LINE.BillRate FROM AIM_TimecardLine LINE WHERE LINE.PayBillCode = 'ACA' AND TimecardKey = ",
                  other = db1.ExecuteCommand(
                      "SELECT MAX(Employee_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL AND IsBookedSoft = 0 AND "
                      "VendorKey IS NULL AND Start_DateTime < '" +
                      DayText(-2, 6) + "'");
    // The chosen person gets a fee of 0.50 per hour and everybody else none, so changing the
    // person has to add or remove the fee line.
    db1.Execute("UPDATE OrderAssignment SET ACAFee_Amount = CASE Employee_ID WHEN '" + person +
                "' THEN 0.5 ELSE 0 END, ACAFee_IsPercentOrAmount = 'A'");
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog&) {
            type(number + "~~40*");
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    // Clicks the check box, so it turns the mark over: the first use below sets it and the second
    // takes it off again.
    const auto tickOwnFee = [](QDialog& window) {
        qobject_cast<QAbstractButton*>(dynamic_cast<FormFields&>(window).fieldNamed(u"pdckOverrideACAFee")->edit())->click();
    };
    // The steps run in this order, and each opens the slip as the one before left it. The last
    // member is the expected fee line, as billed units and rate.
    const struct {
        const char* what;
        std::function<void(QDialog&)> keys;
        const char* fee;
    } steps[] = {
        {"only looked at",
         [](QDialog&) {
             type("~");
             Press(Qt::Key_Escape);
         },
         "40.0000 0.5000 "},
        {"corrected",
         [](QDialog& window) {
             // Paid and billed hours are both typed, because the billed side of a stored slip
             // doesn't follow the paid one. Two steps to the right lead from one cell to the
             // other.
             type("30");
             Press(Qt::Key_Right);
             Press(Qt::Key_Right);
             type("30");
             for (const QWidget* each : window.findChildren<QWidget*>())
                 if (const auto* totals = dynamic_cast<const GridTotals*>(each); totals && each->isVisible()) {
                     EXPECT_EQ(totals->total(4), "30.00") << "hours, not once more with their fee";
                 }
             type("*");
         },
         "30.0000 0.5000 "},
        {"of one's own",
         [&](QDialog& window) {
             // Marked before the hours change, so the fee keeps its 30 hours while 20 are billed.
             tickOwnFee(window);
             Press(Qt::Key_Right);
             Press(Qt::Key_Right);
             type("20*");
         },
         "30.0000 0.5000 "},
        {"which stays so",
         [](QDialog&) {
             // The mark isn't set again here; it has to come back with the stored slip, or the fee
             // would drop to 10.
             Press(Qt::Key_Right);
             Press(Qt::Key_Right);
             type("10*");
         },
         "30.0000 0.5000 "},
        {"no longer",
         [&](QDialog& window) {
             // Taking the mark off brings the fee back to the billed hours at once, as the check
             // of the grid before saving shows.
             tickOwnFee(window);
             const auto& lines = *window.findChild<TQORGridSQL*>("DisplayGrid");
             // The row of the fee line isn't fixed, so it is searched for by its code, beginning
             // with row 1.
             int fee = 1;
             while (fee < lines.GetRowCount() && lines.CellText("Pay / Bill Code", fee) != "ACA") ++fee;
             EXPECT_EQ(lines.CellText("Bill Units", fee), "10.00");
             type("*");
         },
         "10.0000 0.5000 "},
        {"somebody else's",
         [&](QDialog& window) {
             dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit();
             // Selects the old number, so that the typed one replaces it instead of being added to
             // it.
             Press(Qt::Key_A, Qt::ControlModifier);
             type(QString::number(other.toInt()) + "~~*");
         },
         ""},
        {"and back",
         [&](QDialog& window) {
             dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit();
             Press(Qt::Key_A, Qt::ControlModifier);
             type(number + "~~*");
         },
         "10.0000 0.5000 "},
    };
    for (const auto& step : steps) {
        SlipEntry again = entry();
        // Asked again for each step, because a slip given to another person is written under a new
        // key.
        again.slip = newest();
        // With no next person the window closes after the save, which is why the steps that end in
        // * press no Escape.
        again.next = {};
        const InNextDialog work(step.keys);
        EnterSlips(again);
        EXPECT_EQ(db1.Query(fees + QString::number(newest())).joinedRows(" ").join('\n'), step.fee) << step.what;
    }
}

// The same keys are typed for two batches. After the first save the window keeps the later week
// and its start date for the next slip. On the second pass that person has hours in the later week
// already, and the window returns to the week it was opened with.
TEST_F(SlipTyping, GoesOnWithAnotherWeekButNotAfterACorrection) {
    const QString late = DayText(4, 6);
    for (const auto& [batch, next] : {std::pair{56, late}, {54, DayText(-1, 6)}}) { // the second one corrects what the first says
        SlipEntry typed = entry();
        typed.batch = batch;
        const InNextDialog work([&, next = next](QDialog& window) {
            const TQORPanel* week = dynamic_cast<FormFields&>(window).fieldNamed(u"pddtWeekEnding");
            type(number + "~~4");
            // Type fills the field with the given name, whereas the type of the fixture sends its
            // keys to wherever the focus is.
            Type(dynamic_cast<TBForm&>(window), "pddtWeekEnding", late);
            EXPECT_FALSE(dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->edit()->hasFocus()) << "on to the lines";
            // The start date moves to the Monday of the new week by itself, until somebody sets
            // another one as in the next step.
            EXPECT_EQ(dynamic_cast<FormFields&>(window).fieldNamed(u"pddtStartDate")->GetEditText(), DayText(4)) << "with the week";
            dynamic_cast<FormFields&>(window).fieldNamed(u"pddtStartDate")->SetEditText(DayText(4, 2)); // he began on Wednesday
            type("*");
            EXPECT_EQ(week->GetEditText(), next);
            // The Wednesday is kept together with the later week; with the original week comes its
            // own Monday, Day(-1).
            EXPECT_EQ(dynamic_cast<FormFields&>(window).fieldNamed(u"pddtStartDate")->GetEditText(),
                      next == late ? DayText(4, 2) : DayText(-1));
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
}

// The first two lines could be stored, and the third can't. Neither a slip nor part of one may
// remain, and the batch has to keep its status of 7.
TEST_F(SlipTyping, StoresASlipWholeOrNotAtAll) {
    const int before = newest();
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog& window) {
            session.answers.expect(""); // the server has no room for so many hours
            type(number + "~~40~5~999999*");
            // A failed save leaves the window open with what was typed; closing it then asks about
            // the changes as usual.
            EXPECT_TRUE(window.isVisible());
            session.answers.expect("Save changes?", Answer::No);
            window.close();
        });
        EnterSlips(typed);
    }
    EXPECT_EQ(newest(), before);
    EXPECT_EQ(BatchStatus::Read(54).payroll, "7");
}

// The batch changes its status while the window is open, so the check has to happen when the slip
// is saved and not just when it is opened. A new slip and a stored one are both tried.
TEST_F(SlipTyping, EndsWhereTheBackOfficeBegins) {
    // Count and highest key together show an added slip as well as one that was removed or written
    // anew.
    const QString all = "SELECT COUNT(*), MAX(TimecardKey) FROM AIM_Timecard", before = rowOf(all);
    for (const bool isStored : {false, true}) {
        // The pass before left the status at 9, with which this one couldn't begin.
        db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '7' WHERE BatchKey = 54");
        SlipEntry typed = entry();
        if (isStored) typed.slip = db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 54").toInt();
        const InNextDialog work([&](QDialog& window) {
            if (isStored) dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit(); // it was somebody else
            Press(Qt::Key_A, Qt::ControlModifier);
            type(number + "~~40");
            db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = 54");
            session.answers.expect("currently being processed in Dynamics");
            type("*");
            // Closing with Yes tries to save once more and meets the same refusal, so two messages
            // are due and the window stays. Only the answer No lets it close.
            session.answers.expect("Save changes?", Answer::Yes);
            session.answers.expect("currently being processed in Dynamics");
            window.close();
            EXPECT_TRUE(window.isVisible()) << "what he typed can still be read";
            session.answers.expect("Save changes?", Answer::No);
            window.close();
        });
        EnterSlips(typed);
        EXPECT_EQ(rowOf(all), before);
        // The payroll status was changed by the test itself, so the billing status is the one that
        // shows whether the refused save touched the batch.
        EXPECT_EQ(BatchStatus::Read(54).billing, "7");
    }
}

// The parameter tells whether the slip belongs to a customer for whom the new person works too.
class SlipOfACustomer : public SlipTyping, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, SlipOfACustomer, testing::Bool());

TEST_P(SlipOfACustomer, GoesToAnotherPersonAtHisRates) {
    const bool isSame = GetParam(); // his own customer's: purchase orders of others aren't billed to him
    // Looks for a slip of somebody else in batch 54 with a single line, whose customer is, or with
    // NOT is not, among those of the chosen person. The single line lets the count at the end be
    // exactly 1.
    const QString slip =
        db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard SLIP WHERE BatchKey = 54 AND EmployeeKey <> '" + person +
                           "' AND (SELECT Customer_ID FROM OrderAssignment WHERE Assignment_ID = SLIP.AssignmentKey) " +
                           (isSame ? "" : "NOT ") + "IN (SELECT Customer_ID FROM OrderAssignment WHERE Employee_ID = '" + person +
                           "') AND (SELECT COUNT(*) FROM AIM_TimecardLine LINE WHERE LINE.TimecardKey = SLIP.TimecardKey) = 1");
    db1.Execute("UPDATE AIM_Timecard SET PONumber = '4711', InvoiceField01Data = 'Dock 1', InvoiceField02Data = 'Dock 2', "
                "InvoiceField03Data = 'Dock 3' WHERE TimecardKey = " +
                slip); // by an import
    SlipEntry typed = entry();
    typed.slip = slip.toInt();
    typed.next = {};
    {
        const InNextDialog work([&](QDialog& window) {
            dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit();
            Press(Qt::Key_A, Qt::ControlModifier);
            // The hours stay as they are; only the person changes, and with him the assignment and
            // the rates.
            type(number + "~~*");
        });
        EnterSlips(typed);
    }
    // Nothing is left under the old key: the slip has been written anew and is found below as the
    // newest.
    EXPECT_EQ(slips("SLIP.TimecardKey = " + slip), "");
    // Counts 1 if the line has the pay rate of the new person's assignment and the imported texts
    // are kept for the same customer or dropped for another. ISNULL lets a missing text count as
    // different, where a comparison with NULL would not hold.
    EXPECT_EQ(
        db1.ExecuteCommand(
            "SELECT COUNT(*) FROM AIM_Timecard SLIP, AIM_TimecardLine LINE, OrderAssignment OA WHERE "
            "SLIP.TimecardKey = " +
            QString::number(newest()) +
            " AND LINE.TimecardKey = SLIP.TimecardKey AND OA.Assignment_ID = SLIP.AssignmentKey AND "
            "OA.Employee_ID = '" +
            person + "' AND LINE.PayRate = OA.RateRGPay AND " +
            (isSame
                 ? "SLIP.PONumber + SLIP.InvoiceField01Data + SLIP.InvoiceField02Data + SLIP.InvoiceField03Data = '4711Dock 1Dock 2Dock 3'"
                 : "ISNULL(SLIP.PONumber, '') <> '4711' AND ISNULL(SLIP.InvoiceField02Data, '') <> 'Dock 2'")),
        "1");
}

// The same person has assignments with both customers, so the customer in the request decides
// which one is offered.
TEST_F(SlipTyping, ChoosesTheAssignmentOfACustomer) {
    for (const QString customer : {"Vantage Logistics", "Oak & Ash Furniture"}) {
        const InNextDialog pick([](QDialog& window) {
            // Replaces the search text zzz that came with the request.
            window.findChild<QLineEdit*>("pdeEmpCriteria")->setText("Adams, Joan");
            for (QPushButton* button : window.findChildren<QPushButton*>()) button->click(); // it has one: Search
            // The signal is emitted directly, so the test needn't know where the row is on the
            // screen.
            Q_EMIT window.findChild<TQORGridSQL*>("gridAssignments")->doubleClicked();
        });
        const auto chosen = Request(ChooseAssignment{.search = "zzz", .customer = customer});
        // Has to be an ASSERT, because the result is dereferenced right after it.
        ASSERT_TRUE(chosen);
        EXPECT_EQ(chosen->employee, "00000161");
        EXPECT_EQ(chosen->customer, customer);
    }
}

TEST_F(SlipTyping, PaysForTheJobOfThatWeek) {
    // Gives the person a second assignment with a customer and order taken from somebody else. Its
    // start date is set in the loop and is what the test is about.
    db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Customer_ID, Order_ID, RateRGPay, Employee_ID) SELECT TOP 1 "
                "'99999999', Customer_ID, Order_ID, 15, '" +
                person + "' FROM OrderAssignment WHERE Employee_ID <> '" + person + "'");
    // The week ends on Day(-1, 6). A job that begins a day later, on Day(0), must not be used; one
    // that begins on that last day is, and goes before the older assignment.
    for (const auto& [begins, isPaid] : {std::pair{DayText(0), false}, {DayText(-1, 6), true}}) { // the week's last day is in it
        db1.Execute("UPDATE OrderAssignment SET Start_DateTime = '" + begins + "' WHERE Assignment_ID = '99999999'");
        SlipEntry typed = entry();
        {
            const InNextDialog work([&](QDialog&) {
                type(number + "~~40*");
                Press(Qt::Key_Escape);
            });
            EnterSlips(typed);
        }
        EXPECT_EQ(db1.ExecuteCommand("SELECT AssignmentKey FROM AIM_Timecard WHERE TimecardKey = " + QString::number(newest())) ==
                      "99999999",
                  isPaid);
    }
}

TEST_F(SlipTyping, AddsWhatWasForgotten) {
    // Needs a slip of batch 54 with nothing but REG lines, so that the overtime found at the end
    // was added here, and without a vendor, so that its hours count as paid.
    const QString slip = db1.ExecuteCommand("SELECT MIN(SLIP.TimecardKey) FROM AIM_Timecard SLIP, OrderAssignment "
                                            "OA, AIM_TimecardLine LINE WHERE BatchKey = 54 "
                                            "AND OA.Assignment_ID = SLIP.AssignmentKey AND OA.VendorKey IS NULL AND "
                                            "LINE.TimecardKey = SLIP.TimecardKey AND "
                                            "NOT EXISTS (SELECT * FROM AIM_TimecardLine OT WHERE OT.TimecardKey = "
                                            "SLIP.TimecardKey AND OT.PayBillCode <> 'REG')");
    SlipEntry typed = entry();
    typed.slip = slip.toInt();
    typed.next = {};
    // Four decimals, while the cell shows two. The figure must not be cut to 33.33 because
    // somebody passed through the cell.
    db1.Execute("UPDATE AIM_TimecardLine SET PayUnits = 33.3333 WHERE TimecardKey = " + slip); // came with a file
    const InNextDialog work([&](QDialog& window) {
        type("40");
        Press(Qt::Key_Escape); // to 33.33
        Press(Qt::Key_End);
        // Turns the text into 33.330, which is the same figure as the one shown, so it doesn't
        // count as a change either.
        type("0");
        // Hours with a colon bring up a hint. The comma is taken as a decimal point, and the
        // overtime is stored as 5.5.
        session.answers.expect("7.5 for 7:30");
        type("~5:5,5");
        dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit();
        Press(Qt::Key_F2);
        Press(Qt::Key_Escape); // only looked
        type("*");
    });
    EnterSlips(typed);
    // The amount is checked along with the hours: it has to be worked out from 33.3333 and not
    // from the rounded figure.
    EXPECT_EQ(db1.ExecuteCommand("SELECT PayUnits FROM AIM_TimecardLine WHERE PayBillCode = 'REG' AND PayAmount = "
                                 "ROUND(33.3333 * PayRate, 2) AND TimecardKey = " +
                                 slip),
              "33.3333");
    // An amount above 0 shows that the added line got a rate as well.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM AIM_TimecardLine WHERE PayBillCode = 'OT' AND PayUnits = 5.5 AND PayAmount > 0 "
                                 "AND TimecardKey = " +
                                 slip),
              "1");
}

TEST_F(SlipTyping, LosesNoHoursWithoutARate) {
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog& window) {
            // Two Enters confirm the person, and three more pass the lines for REG, OT and DT to
            // reach the fourth, which is HOL.
            type(number + "~~~~~8"); // holiday, of which nobody agreed a rate
            // Cancel has to leave the window open with the 8 hours in it; they are stored later
            // together with the regular ones.
            session.answers.expect("Save changes?", Answer::Cancel);
            window.close();
            EXPECT_TRUE(window.isVisible());
            // Three lines up again, from HOL to REG.
            Press(Qt::Key_Up);
            Press(Qt::Key_Up);
            Press(Qt::Key_Up);
            type("32*");
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    EXPECT_EQ(slips("SLIP.TimecardKey = " + QString::number(newest())),
              person + " REG 32.0000 32.0000 \n" + person + " HOL 8.0000 8.0000 ");
}

// Opening a placement and closing it must not count as a change, so no answer is prepared for a
// question.
TEST_F(SlipTyping, LeavesAPlacementFeeThatWasOnlyReadAsItIs) {
    SlipEntry typed = entry();
    typed.isCareer = true;
    typed.batch = 67;
    typed.slip = db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 67").toInt();
    const InNextDialog work([&](QDialog& window) {
        EXPECT_EQ(window.findChild<QTabBar*>()->tabText(0), "Invoice Entry");
        shoot(window, "placement");
        window.close(); // without a question
        EXPECT_FALSE(window.isVisible());
    });
    EnterSlips(typed);

    // Picks an order that has a slip in this batch, so a second invoice for it has to be refused.
    const QString order = db1.ExecuteCommand("SELECT MIN(OrderKey) FROM AIM_Timecard WHERE BatchKey = 67");
    session.answers.expect("Order " + order + " is being invoiced already."); // a colleague was faster
    // Calls the stored procedure without the dialog, so the refusal has to come from the database.
    // It shows up as the announced message and as an ESQLError from Execute.
    EXPECT_THROW(db1.Execute("EXECUTE QORAIM_CARD_WRITE 'CAREER', -1, 0, 67, NULL, NULL, NULL, 0, 0, '" + order +
                             "', 'CAREER', 0, 0, 0, 1, 9000, 9000"),
                 ESQLError);
}

TEST_F(SlipTyping, OnlyShowsASlipThatIsApproved) {
    const QString slip = db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 53"),
                  days = "SELECT DaysWorked FROM AIM_Timecard WHERE TimecardKey = " + slip, before = db1.ExecuteCommand(days);
    // Made without entry(), so the two edit flags keep their defaults.
    SlipEntry shown{.batch = 53, .slip = slip.toInt()};
    const InNextDialog look([](QDialog& window) {
        auto& form = dynamic_cast<FormFields&>(window);
        EXPECT_FALSE(form.fieldNamed(u"pdckOverrideACAFee")->edit()->isEnabled());
        // Puts a value into the field past the keyboard, so that F9 has something it could wrongly
        // store.
        form.fieldNamed(u"pdnumDaysWorked")->SetEditText("1");
        Press(Qt::Key_F9);
    });
    EnterSlips(shown);
    EXPECT_EQ(db1.ExecuteCommand(days), before);
    EXPECT_EQ(BatchStatus::Read(53).payroll, "1");

    // A posted batch gives its reason in the status bar as soon as the window is open.
    SlipEntry posted{.batch = 52, .slip = db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 52").toInt()};
    const InNextDialog learn([](QDialog& window) {
        EXPECT_TRUE(window.findChild<QStatusBar*>()->currentMessage().startsWith("What is posted stays as it is."));
        window.close();
    });
    EnterSlips(posted);
}

TEST_F(SlipTyping, SavesWithASlashButNotInTheMiddleOfADate) {
    const int before = newest();
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog& window) {
            type(number + "*~40"); // nothing is saved before he is found
            dynamic_cast<FormFields&>(window).fieldNamed(u"pddtWeekEnding")->FocusEdit();
            session.answers.expect("Invalid Date");
            // There is no month 13, so the * brings the message about the date and stores nothing.
            type("13/40/2026*");
            // The slashes inside the date belong to it. Only the one after the complete date saves
            // the slip.
            type(DayText(-2, 6) + '/');
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    // Style 101 is mm/dd/yyyy. The slip has to carry the corrected week and not the one the window
    // was opened with.
    EXPECT_EQ(
        db1.ExecuteCommand("SELECT CONVERT(varchar(10), WeekEnding, 101) FROM AIM_Timecard WHERE TimecardKey > " + QString::number(before)),
        DayText(-2, 6));
}

// The hours stay in the window while the person they were typed for is replaced by a number that
// leads to a selection. From then on nothing may be stored until somebody is chosen.
TEST_F(SlipTyping, PaysNobodyWhoseNumberWasTakenBack) {
    const int before = newest();
    SlipEntry typed = entry();
    const InNextDialog work([&](QDialog& window) {
        type(number + "~~40");
        dynamic_cast<FormFields&>(window).fieldNamed(u"pdeEmployeeNumber")->FocusEdit();
        Press(Qt::Key_A, Qt::ControlModifier);
        type("1~");
        window.close(); // not before somebody is chosen, or nobody
        EXPECT_TRUE(window.isVisible());
        Press(Qt::Key_Escape); // the selection: none of them
        // Without a person, saving brings up the selection again instead of using the one who was
        // there before.
        type("*");
        Press(Qt::Key_Escape); // it asks again
        // Yes gives the slip up, and with it the 40 hours.
        session.answers.expect("No Employee Number has been assigned", Answer::Yes);
        window.close();
    });
    EnterSlips(typed);
    EXPECT_EQ(newest(), before);
}

TEST_F(SlipTyping, IsNotForWhoMayOnlyRead) {
    // Lowers the access level for the object of this screen. Initialize then has to run again
    // before the window opens, so that the new level takes effect.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'TC07'");
    QORSecurityManager.Initialize();
    const QString batch = " FROM AIM_Timecard WHERE BatchKey = 54", days = db1.ExecuteCommand("SELECT SUM(DaysWorked)" + batch);
    // The flags for editing are both set here, so the access level alone has to prevent the
    // change.
    SlipEntry shown = entry();
    shown.slip = db1.ExecuteCommand("SELECT MIN(TimecardKey)" + batch).toInt();
    const InNextDialog look([](QDialog& window) {
        dynamic_cast<FormFields&>(window).fieldNamed(u"pdnumDaysWorked")->SetEditText("1");
        // Neither the * nor closing the window may raise a question, as none is announced.
        type("*");
        window.close();
    });
    EnterSlips(shown);
    EXPECT_EQ(db1.ExecuteCommand("SELECT SUM(DaysWorked)" + batch), days);
    EXPECT_EQ(BatchStatus::Read(54).payroll, "7");
}

TEST_F(SlipTyping, PaysNobodyWhoseTelephoneBeginsLikeAMistypedNumber) {
    const int before = newest();
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog& window) {
            // Typed without looking up, as with a correct number. Neither the Enters nor the keys
            // after them may take a person from the choice that comes up.
            type("312~~40*");
            Press(Qt::Key_Escape); // the choice
            Press(Qt::Key_Escape);
            window.close();
        });
        EnterSlips(typed);
    }
    EXPECT_EQ(newest(), before);
}

// Deductions are added, changed and deleted through dialogs of their own while a slip is half
// typed; its hours have to survive that and be saved afterwards.
TEST_F(SlipTyping, BillsTheHoursBesideADeduction) {
    const int before = newest();
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog& window) {
            // Triggers a command of the side menu by its caption.
            const auto press = [&](const char* command) { window.findChild<TQORSmoothMenu*>()->MenuItemByCaption(command)->trigger(); };
            type(number + "~~40");
            {
                // The blocks limit each callback to the one dialog it is meant for. The window
                // inside is that of the deduction and hides the outer one of the same name.
                const InNextDialog deduct([](QDialog& window) {
                    auto& form = dynamic_cast<TBForm&>(window);
                    form.fieldNamed(u"pdcmbDeduction")->SetEditText("ADVANCE");
                    form.fieldNamed(u"pdnumAmount")->SetEditText("25");
                    Press(Qt::Key_F9);
                });
                press("Add Deduction"); // while the hours are still being typed
            }
            {
                const InNextDialog less([](QDialog& window) {
                    dynamic_cast<TBForm&>(window).fieldNamed(u"pdnumAmount")->SetEditText("20");
                    Press(Qt::Key_F9);
                });
                press("Edit Deduction");
            }
            {
                // No amount is typed: UNIFORM brings its own, the 15.00 named in the question
                // below.
                const InNextDialog another([](QDialog& window) {
                    dynamic_cast<TBForm&>(window).fieldNamed(u"pdcmbDeduction")->SetEditText("UNIFORM");
                    Press(Qt::Key_F9);
                });
                press("Add Deduction");
            }
            EXPECT_TRUE(window.findChild<TQORGridSQL*>("gridDeductions")->SelectRow({"Deduction"}, {"Uniforms"}));
            session.answers.expect("Delete deduction Uniforms for $15.00?", Answer::Yes); // he has brought them back
            press("Delete Deduction");
            // After the other dialogs this window has to be active again before type is used,
            // because there is no focus widget without an active window.
            window.activateWindow();
            EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
            type("*");
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    EXPECT_EQ(slips("SLIP.TimecardKey > " + QString::number(before)), person + " REG 40.0000 40.0000 ");
    // One row is left: the advance with the corrected 20 instead of 25, for the week of the slip.
    // The uniform is gone.
    EXPECT_EQ(db1.Query("SELECT DeductionKey, DeductionMethod, Amount, CONVERT(varchar(10), WeekEnding, 101) FROM AIM_Deduction WHERE "
                        "BatchKey = 54 AND EmployeeKey = '" +
                        person + "'")
                  .joinedRows("|"),
              QStringList("ADVANCE|3|20.0000|" + DayText(-1, 6) + '|'));
}

TEST_F(SlipTyping, PaysTheVendorInPlaceOfThePerson) {
    // With a vendor on the assignment the hours are paid at the vendor's rate of 16 and billed at
    // 30; the fee is switched off.
    db1.Execute("UPDATE OrderAssignment SET VendorKey = (SELECT MIN(Vendor_ID) FROM VendorAffiliated), RateRGVendor = 16, RateRGBill = 30, "
                "ACAFee_Amount = 0 WHERE Employee_ID = '" +
                person + "'");
    SlipEntry typed = entry();
    {
        const InNextDialog work([&](QDialog&) {
            type(number + "~~40");
            // The 40 are copied to the billed side when the cell is left, and 38 then replaces
            // them there.
            Press(Qt::Key_Right);
            Press(Qt::Key_Right);
            type("38*"); // the customer agreed to less
            Press(Qt::Key_Escape);
        });
        EnterSlips(typed);
    }
    // Nothing is paid to the person. The vendor gets 40 x 16 = 640, and the customer is billed 38
    // x 30 = 1140.
    EXPECT_EQ(
        rowOf("SELECT PayUnits, PayAmount, VendorUnits, VendorAmount, BillUnits, BillAmount FROM AIM_TimecardLine WHERE TimecardKey = " +
              QString::number(newest())),
        "0.0000|0.0000|40.0000|640.0000|38.0000|1140.0000|");
}

TEST_F(SlipTyping, TakesADeductionOnce) {
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '7' WHERE BatchKey = 56");
    const QString owns = "SELECT Amount FROM AIM_Deduction WHERE BatchKey = 56 AND EmployeeKey = '00000001'";
    db1.Execute("UPDATE DYNCLONE_UPR40900_UPR_SETP_Deduction SET DEDNMTHD = 2 WHERE DEDUCTON = 'GARNISH'");
    const InNextDialog work([](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        // Passes from code to code in one dialog. Each has to bring its own amount and comment
        // without leftovers from the one before, and returning to UNIFORM shows the pending entry
        // again.
        const std::tuple<const char*, const char*, const char*> passed[] = {
            {"UNIFORM", "$12.50", "Second set of work clothes"}, // pending already
            {"GARNISH", "15.00", ""},                            // percent of the net
            {"ADVANCE", "$50.00", ""},
            {"UNIFORM", "$12.50", "Second set of work clothes"}};
        for (const auto& [code, amount, comment] : passed) {
            form.fieldNamed(u"pdcmbDeduction")->SetEditText(code);
            // Both fields are joined, so that one comparison covers the amount and the comment.
            EXPECT_EQ(shown(form, "pdnumAmount") + shown(form, "pdeComment"), QString(amount) + comment) << code;
            // The label follows from the kind of figure: an expected text that begins with $ is an
            // amount, otherwise it is a percentage.
            EXPECT_EQ(form.fieldNamed(u"pdnumAmount")->GetLabel(), *amount == '$' ? "Amount" : "Percent");
        }
        // Changes the pending 12.50 for UNIFORM, which must not lead to a second row: the query
        // below expects exactly one, with 20.
        form.fieldNamed(u"pdnumAmount")->SetEditText("20");
        Press(Qt::Key_F9);
    });
    EXPECT_TRUE(EditPendingDeduction({"00000001", 56, DayText(-1, 6), {}}));
    EXPECT_EQ(db1.Query(owns).texts(), QStringList{"20.0000"});
    // A changed deduction puts the batch back from 7 to 0, as a saved slip does.
    EXPECT_EQ(BatchStatus::Read(56).payroll, "0");

    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = 56");
    session.answers.expect("Deductions cannot be changed in this batch");
    // Refused at status 9: the call returns false after the message, and the amount stays at 20.
    EXPECT_FALSE(
        ChangeDeduction(56, db1.ExecuteCommand("SELECT RowKey FROM AIM_Deduction WHERE BatchKey = 56 AND EmployeeKey = '00000001'")));
    EXPECT_EQ(db1.Query(owns).texts(), QStringList{"20.0000"});

    db1.Execute("UPDATE AIM_Deduction SET IsWaiting = 1 WHERE BatchKey = 56 AND EmployeeKey = '00000001'"); // his check was void
    const InNextDialog later([](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        form.fieldNamed(u"pdcmbDeduction")->SetEditText("UNIFORM");
        form.fieldNamed(u"pdnumAmount")->SetEditText("15");
        Press(Qt::Key_F9);
    });
    // The dialog is opened for batch 54, but the waiting deduction of batch 56 is the one that
    // changes to 15.
    EXPECT_TRUE(EditPendingDeduction({"00000001", 54, DayText(-1, 6), {}}));
    EXPECT_EQ(db1.Query(owns).texts(), QStringList{"15.0000"}) << "the next check takes it";
}

// Whoever works on a pile of slips answers once, for as long as the program runs: so this is the last test.
TEST_F(SlipTyping, AsksNoMoreWhatWasAnsweredForAll) {
    const QString first = "SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 54", question = "cannot be saved if it has neither";
    // The first pass answers each of the three questions with YesToAll. The second takes the same
    // steps with no answer announced, so none of them may come up again.
    for (const bool again : {false, true}) {
        // Announces an answer in the first pass and does nothing in the second.
        const auto answer = [&](const char* asked) {
            if (!again) session.answers.expect(asked, Answer::YesToAll);
        };
        SlipEntry stored = entry();
        stored.slip = db1.ExecuteCommand(first).toInt();
        stored.next = {};
        {
            const InNextDialog empty([&](QDialog& window) {
                // Takes away the paid and the billed hours, both of which must be gone before the
                // question is asked.
                type("0");
                Press(Qt::Key_Right);
                Press(Qt::Key_Right);
                type("0");
                if (!again) {
                    // A plain No keeps the window open and settles nothing for later: the same
                    // question comes again with the next *.
                    session.answers.expect(question, Answer::No);
                    type("*");
                    EXPECT_TRUE(window.isVisible());
                }
                answer(qPrintable(question));
                type("*");
            });
            EnterSlips(stored);
        }
        // Once confirmed, the emptied slip is removed, so another one has the lowest key in the
        // batch.
        EXPECT_NE(db1.ExecuteCommand(first).toInt(), stored.slip);

        const int before = newest();
        SlipEntry typed = entry();
        {
            const InNextDialog changed([&](QDialog& window) {
                type(number + "~~8");
                answer("Save changes?");
                // In the second pass closing saves without asking, and the key below shows that a
                // slip was really stored.
                window.close();
            });
            EnterSlips(typed);
        }
        EXPECT_EQ(newest(), before + 1);
        const InNextDialog nobodys([&](QDialog& window) {
            // A changed week without a person is enough to raise the question when the window
            // closes.
            Type(dynamic_cast<TBForm&>(window), "pddtWeekEnding", DayText(-2, 6));
            answer("No Employee Number has been assigned");
            window.close();
        });
        EnterSlips(typed);
    }
}
