/*
 * Drives the payroll check windows of a demo agency through clicks and key presses, then holds
 * what the fields show against SQL run on the same tables. A test opens the inquiry of one
 * employee, picks a check in its list and starts a command. What is to happen in a modal window is
 * handed to an InNextDialog beforehand, since the click that opens the window comes back once it
 * has closed. Messages are queued in session.answers in the same way, ahead of the key that raises
 * them. Tests that change checks finish by looking at the rows they left behind, several of them
 * through expectSound.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/grid/grid.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "payroll/checks/manual_check.h"
#include "payroll/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QFile>
#include <QLabel>

namespace {

// The cast to a reference throws std::bad_cast when the window is of another type, so a wrong
// dialog ends the test here and not in some later field lookup.
TBForm& form(QDialog& dialog) { return dynamic_cast<TBForm&>(dialog); }

} // namespace

// The agency has paid its people for a year.
class Checks : public testing::Test {
protected:
    // Members are constructed before this body runs, so the demo session is already there when the
    // screens are registered.
    Checks() { RegisterPayrollScreens(); }

    // Opens the inquiry for one employee key and then looks the window up by its screen ID. The
    // result is dereferenced at once, so callers rely on the screen having opened.
    TBaseScrollForm& inquiry(const char* employee) {
        OpenScreen({.screen = "EM18", .owner = employee});
        return *OpenScreenWithID<TBaseScrollForm>("EM18");
    }
    // Finds a grid by its object name. The default is the list of checks in the inquiry; the
    // deductions and the lines of a single check sit in grids with names of their own.
    static TQORGridSQL& list(TBForm& form, const char* name = "viewGridSQL") { return *form.findChild<TQORGridSQL*>(name); }
    // Tells whether a command under Options is enabled, not whether it exists: a command that is
    // greyed out gives false.
    static bool offers(TBForm& form, const char* command) {
        return form.findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", command)->isEnabled();
    }

    // What each check says of itself, and each posted hour is paid once.
    static void expectSound() {
        // Counts the checks that break one of three equations: gross is the sum of the earnings,
        // gross less the check amount is the sum of what the employee pays (Responsible E), and
        // the check amount is the sum of the net lines. For 1,000 earned with 100 and 25 withheld,
        // 1,000 - 875 = 125 holds. ISNULL is needed for a check without deductions, where SUM over
        // no rows gives NULL instead of 0. rowOf puts a bar after each column, hence "0|".
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM PRHist CHK WHERE Gross <> (SELECT SUM(Amount) FROM PRHistEarn EARN WHERE "
                        "EARN.PRHistoryKey = CHK.PRHistoryKey) OR Gross - CheckAmount <> (SELECT ISNULL(SUM(Amount), "
                        "0) FROM PRHistDed DED WHERE DED.PRHistoryKey = CHK.PRHistoryKey AND Responsible = 'E') OR "
                        "CheckAmount <> (SELECT SUM(Amount) FROM PRHistNet NET WHERE NET.PRHistoryKey = "
                        "CHK.PRHistoryKey)"),
                  "0|");
        // Voided checks are left out, so a timecard line that stands on a voided check and on its
        // replacement counts once. Lines without a timecard, such as those entered by hand, have
        // to be left out too, because GROUP BY would put all their NULL keys into one group and
        // report it as paid twice.
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM (SELECT EARN.TimecardLineKey FROM PRHistEarn EARN, PRHist CHK WHERE "
                        "CHK.PRHistoryKey = EARN.PRHistoryKey AND CHK.VoidDateTime IS NULL AND EARN.TimecardLineKey "
                        "IS NOT NULL GROUP BY EARN.TimecardLineKey HAVING COUNT(*) > 1) TWICE"),
                  "0|");
    }

    DemoSession session;
};

// Follows one check from the list into its details and on into a saved text file, comparing each
// stage with the database.
TEST_F(Checks, ShowWhatTheDatabaseAddsUp) {
    TBaseScrollForm& rosa = inquiry("00000001");
    shoot(rosa, "payroll_inquiry");
    EXPECT_EQ(rosa.windowTitle(), "Payroll Inquiry - Rosa Quintero");
    const QString earned = rowOf("SELECT HTDEarnings FROM DYNCLONE_SUMMARY_EMPLOYEE WHERE EmployeeKey = '00000001'");
    // The screen shows formatted money and the database gives plain decimals followed by a bar.
    // The bar is chopped off and both sides are turned into currency values, so the formatting
    // plays no part in the comparison.
    EXPECT_EQ(QORStrToCurr(shown(rosa, "pdneCalcHTDEarnings")), PlainCurrency(earned.chopped(1)).value());
    // Both cells are read before the details open: the net amount is compared with the new window,
    // and the key goes into the queries below.
    const QString check = list(rosa).CellText("History Key"), net = list(rosa).CellText("Net Amount");
    Click(rosa, "Check Details");
    TBForm& details = *OpenScreenWithID("EM27");
    shoot(details, "check_details");
    EXPECT_EQ(shown(details, "pdNumNet"), net);
    // Net has to be gross less taxes less deductions, as in 1,000 - 100 - 25 = 875, using the
    // figures as they are displayed.
    EXPECT_EQ(QORStrToCurr(shown(details, "pdnumGross")) - QORStrToCurr(shown(details, "pdNumTaxes")) -
                  QORStrToCurr(shown(details, "pdNumDeductions")),
              QORStrToCurr(net));
    // The bar is appended to the row count so that it has the same form as a one-column result of
    // rowOf.
    EXPECT_EQ(QString::number(list(details, "viewGridCheckDetails").GetRowCount()) + '|',
              rowOf("SELECT COUNT(*) FROM LineOnCheck WHERE PRHistoryKey = " + check));
    QFile saved(session.folder() + "/check.txt");
    {
        // The first attempt cancels the choice of a file, and the command must still work
        // afterwards. Each handler has a block of its own, so this one is gone before the next is
        // set up for the same button.
        const InNextDialog thinksAgain([](QDialog& files) { files.reject(); });
        Click(details, "Save Check Details");
    }
    {
        const InNextDialog choose(File(saved.fileName()));
        Click(details, "Save Check Details");
    }
    EXPECT_TRUE(saved.open(QIODevice::ReadOnly));
    // The file needs one newline for each row that the procedure returns: three rows make three
    // newlines, so the last line has to end with one as well.
    EXPECT_EQ(QString::fromUtf8(saved.readAll()).count('\n'), db1.Query("EXECUTE STE_GET_LOG " + check).rowCount());
}

// Moves the check with the REISSUE deduction across the turn of the year and watches which totals
// follow.
TEST_F(Checks, AddUpWhatWasHeldBack) {
    TBaseScrollForm& keisha = inquiry("00000004");
    TQORPanel& code = *keisha.fieldNamed(u"pdcbDeductionCode");
    const QDate today = QDate::currentDate();
    // The year's total starts on 1 January, that day included: 31 December of last year gives
    // $0.00, while 1 January and today both give $25.00. The dates are derived from the current
    // day, so the cases hold in any year.
    for (const auto& [day, total] :
         {std::pair{QDate(today.year() - 1, 12, 31), "$0.00"}, {QDate(today.year(), 1, 1), "$25.00"}, {today, "$25.00"}}) {
        db1.Execute("UPDATE PRHist SET CheckDate = " + SQLDate(day) +
                    " WHERE PRHistoryKey IN (SELECT PRHistoryKey FROM PRHistDed WHERE DeductionKey = 'REISSUE')");
        // The code is emptied first so that entering it again is a change, which makes the screen
        // add up anew after the update of the dates.
        code.SetEditText("");
        code.SetEditText("REISSUE");
        EXPECT_EQ(shown(keisha, "ytd"), total) << DateText(day).toStdString();
    }
    // Joining the two texts checks both fields at once. The last round left the check dated today,
    // so it counts in the period as well.
    EXPECT_EQ(shown(keisha, "period") + shown(keisha, "ltd"), "$25.00$25.00");
    EXPECT_EQ(list(keisha, "gridDeductions").GetRowCount(), 1);
    shoot(keisha, "deductions");
    code.SetEditText("OASDI");
    // The expected figure is summed over this employee's checks that aren't voided. A voided check
    // still has its deduction rows, and without the condition on VoidDateTime they would be added
    // in.
    EXPECT_EQ(PlainCurrency(rowOf("SELECT SUM(Amount) FROM PRHistDed DED, PRHist CHK WHERE CHK.PRHistoryKey = DED.PRHistoryKey AND "
                                  "DeductionKey = 'OASDI' AND VoidDateTime IS NULL AND EmployeeKey = '00000004'")
                                .chopped(1)),
              QORStrToCurr(shown(keisha, "ltd")));
    // Setting the range to a year without this deduction empties the chosen code as well as the
    // total. The code contributes an empty text to the joined string, so "$0.00" alone remains.
    keisha.findChild<TDateRange*>()->SetYear(2001);
    EXPECT_EQ(shown(keisha, "pdcbDeductionCode") + shown(keisha, "period"), "$0.00");
}

TEST_F(Checks, TellWhoReceivesADeductionWhereTheOfficeWantsIt) {
    // The option and the vendor's name are both in place before the inquiry opens, so the window
    // finds them when it builds and fills its grid.
    Configure(Key::ShowDeductionVendor, "Yes");
    db1.Execute("UPDATE PR_DEDUCTION SET VendorName = 'Cook County Clerk' WHERE DeductionKey = 'REISSUE'");
    TBaseScrollForm& keisha = inquiry("00000004");
    keisha.fieldNamed(u"pdcbDeductionCode")->SetEditText("REISSUE");
    EXPECT_EQ(list(keisha, "gridDeductions").CellText("Vendor"), "Cook County Clerk");
}

// Takes one check through its whole life: a reissue with several refused entries, the state of the
// old and the new check afterwards, and a change of the void date.
TEST_F(Checks, AreVoidedOnceAndReissuedLessAFee) {
    TBaseScrollForm& rosa = inquiry("00000001");
    const QString first = list(rosa).CellText("History Key");
    // A reconciled check makes the reissue ask for confirmation, which is why that question is
    // expected at both attempts below that get past the date.
    db1.Execute("UPDATE GL_CHECKBOOK_REGISTER SET ReconcileStatus = 'R' WHERE PRHistoryKey = " + first);
    // Gives the check a healthcare row with a known amount, so that it can be seen whether the
    // reissued check gets one too.
    db1.Execute("INSERT INTO PRHistHealthcare (Payroll_ID, Deduction_ID, Employee_Amount) VALUES (" + first + ", 'HEALTH', 12)");
    {
        const InNextDialog lost([&](QDialog& dialog) {
            EXPECT_EQ(dialog.windowTitle(), "Reissue Payroll Check");
            Type(form(dialog), "memComment", "The dog's lunch");
            Type(form(dialog), "pdneReissueFee", "99999");
            shoot(dialog, "reissue_check");
            const QString today = shown(form(dialog), "pddtEffectiveDate");
            // The proposed date was saved in today just above, because this step and the next one
            // destroy it and a valid date is needed to get further.
            Type(form(dialog), "pddtEffectiveDate", "");
            session.answers.expect("Effective Date");
            Press(Qt::Key_F9);
            form(dialog).fieldNamed(u"pddtEffectiveDate")->FocusEdit();
            // The text is typed key by key into the focused editor, as a user would do it. The
            // message is queued after the typing and before F9, so it is F9 that has to refuse the
            // date.
            QTest::keyClicks(QApplication::focusWidget(), "13/40/2026");
            session.answers.expect("Invalid Date");
            Press(Qt::Key_F9);
            Type(form(dialog), "pddtEffectiveDate", today);
            // The question about the reconciled check comes first, and the fee is tested after it
            // has been answered with Yes. A fee above the amount of the check is refused and the
            // window stays open, so the next attempt has to answer the question again.
            session.answers.expect("already been reconciled", Answer::Yes);
            session.answers.expect("so a reissue fee of $99,999.00 cannot be applied.");
            Press(Qt::Key_F9);
            EXPECT_TRUE(dialog.isVisible());
            Type(form(dialog), "pdneReissueFee", "25");
            session.answers.expect("already been reconciled", Answer::Yes);
            Press(Qt::Key_F9);
        });
        Click(rosa, "Reissue Check");
    }
    // A check that was not made from another one carries its own key as the original, and a
    // reissued check carries the key of the first. This condition therefore finds both.
    const QString chain = "FROM PRHist WHERE OriginalPRHistoryKey = " + first;
    // Two checks, 25.00 apart because of the fee, and one of them voided: COUNT over a column
    // leaves out the rows where it is NULL.
    EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(CheckAmount) - MIN(CheckAmount), COUNT(VoidDateTime) " + chain), "2|25.0000|1|");
    // The row of 12 is there for each of the two checks, which makes two rows and 24 in total.
    EXPECT_EQ(rowOf("SELECT COUNT(*), SUM(Employee_Amount) FROM PRHistHealthcare WHERE Payroll_ID IN (SELECT PRHistoryKey " + chain + ')'),
              "2|24.0000|");
    EXPECT_EQ(rowOf("SELECT VoidComment FROM GL_CHECKBOOK_REGISTER WHERE PRHistoryKey = " + first), "The dog's lunch|");
    // The list can reload a little after the window has closed, so the condition is tried
    // repeatedly. The row has to be selected before its check number is read, and the order of the
    // two operands sees to that.
    EXPECT_SOON(list(rosa).SelectRow({"History Key"}, {first}) && list(rosa).CellText("Check Number").contains("VOID"));
    EXPECT_EQ_SOON(offers(rosa, "Change Void Date"), true);
    // A voided check can't be voided or reissued again, nor can its stub be printed. The
    // expectation fails as soon as one of the three is enabled.
    EXPECT_FALSE(offers(rosa, "Void Check") || offers(rosa, "Reissue Check") || offers(rosa, "Print Check Stub"));
    const QString yesterday = DateText(QDate::currentDate().addDays(-1));
    {
        const InNextDialog later([&](QDialog& dialog) {
            Type(form(dialog), "EffectiveDateEdit", "03/04/2020");
            form(dialog).fieldNamed(u"EffectiveDateEdit")->FocusEdit();
            // Escape in the focused field takes back what was typed and restores the proposed
            // date. It must not close the window, since the steps that follow still work in it.
            Press(Qt::Key_Escape);
            EXPECT_EQ(shown(form(dialog), "EffectiveDateEdit"), DateText(QDate::currentDate())) << "as proposed";
            // A void date before the date of the check is refused and the window stays open for
            // another try. Yesterday is accepted, which relies on the check having been written by
            // then.
            Type(form(dialog), "EffectiveDateEdit", "01/02/2020");
            session.answers.expect("before the day that it was written for");
            Press(Qt::Key_F9);
            Type(form(dialog), "EffectiveDateEdit", yesterday);
            Press(Qt::Key_F9);
        });
        Click(rosa, "Change Void Date");
    }
    // Style 101 of CONVERT gives mm/dd/yyyy, which is the form that DateText has to produce for
    // this comparison.
    EXPECT_EQ(rowOf("SELECT CONVERT(varchar(10), VoidDateTime, 101) FROM PRHist WHERE PRHistoryKey = " + first), yesterday + "|");
    expectSound();
}

// Covers the upper limit of the fee: one that equals the whole amount is accepted and leaves a
// check of zero.
TEST_F(Checks, MayCostAllThatTheyPaid) {
    TBaseScrollForm& rosa = inquiry("00000001");
    const QString lost = list(rosa).CellText("History Key");
    {
        const InNextDialog dialog([](QDialog& dialog) {
            // The amount is taken from the text of the branch field, which ends in brackets. From
            // "[$875.00]" section keeps what follows "[$", and chopped removes the closing
            // bracket, leaving 875.00.
            Type(form(dialog), "pdneReissueFee", shown(form(dialog), "pdcbReissueFeeBranch").section("[$", 1).chopped(1));
            Press(Qt::Key_F9);
        });
        Click(rosa, "Reissue Check");
    }
    // The condition on VoidDateTime picks the replacement, as the old check is voided. A missing
    // replacement would not give "0.0000|", so this also proves that it was written.
    EXPECT_EQ(rowOf("SELECT CheckAmount FROM PRHist WHERE VoidDateTime IS NULL AND OriginalPRHistoryKey = " + lost), "0.0000|");
}

// The customer gets back what he was billed for the hours, fees too.
TEST_F(Checks, AreVoidedWithTheirInvoiceLines) {
    TBaseScrollForm& rosa = inquiry("00000001");
    // All three values are fetched before the check is voided, and before can use credits because
    // declarators are initialized from left to right. The inner query finds the timecards that the
    // check paid, the outer one adds up every line of them, so lines that were billed but not paid
    // to the employee are included.
    const QString credits = "SELECT ISNULL(SUM(Amount), 0) FROM AR_DOCUMENT WHERE DocumentKey LIKE 'CRM%'", before = rowOf(credits),
                  billed = rowOf("SELECT SUM(BillAmount) FROM AIM_TimecardLine WHERE TimecardKey IN (SELECT TimecardKey FROM "
                                 "AIM_TimecardLine LINE, PRHistEarn EARN WHERE LINE.LineKey = TimecardLineKey AND PRHistoryKey = " +
                                 list(rosa).CellText("History Key") + ')');
    {
        const InNextDialog dialog([](QDialog& dialog) {
            form(dialog).fieldNamed(u"chkVoidLineItems")->SetEditText("1");
            Press(Qt::Key_F9);
        });
        Click(rosa, "Void Check");
    }
    // Credit memos have negative amounts, so their sum falls by what was billed: from 0 to -1,500
    // for 1,500 billed.
    EXPECT_EQ(QORStrToCurr(rowOf(credits)), QORStrToCurr(before) - QORStrToCurr(billed));
    // With nothing billed, the line above would hold without any credit memo, so the amount has to
    // be above zero.
    EXPECT_GT(QORStrToCurr(billed), Currency{});
    expectSound();
}

TEST_F(Checks, ThatWereNeverIssuedCannotBeVoided) {
    TBaseScrollForm& dmitri = inquiry("00000005");
    // A check without a checkbook has not been issued. The key is chopped because it is used as a
    // cell value and must not carry the bar.
    const QString key = rowOf("SELECT MAX(PRHistoryKey) FROM PRHist WHERE EmployeeKey = '00000005' AND CheckbookKey IS "
                              "NULL")
                            .chopped(1);
    // An assertion, because with another row selected the command would void a check that was
    // issued.
    ASSERT_TRUE(list(dmitri).SelectRow({"History Key"}, {key}));
    EXPECT_EQ(list(dmitri).CellText("Check Number"), "(NOT ISSUED)");
    const InNextDialog dialog([&](QDialog& dialog) {
        shoot(dialog, "void_check");
        session.answers.expect("Unable to void this item.  A check has not been issued.");
        Press(Qt::Key_F9);
        EXPECT_TRUE(dialog.isVisible());
        // The refused F9 leaves the window open, so the handler has to close it; otherwise the
        // click below would not come back.
        dialog.reject();
    });
    Click(dmitri, "Void Check");
}

// Transfers the history of one employee key to another and compares counts and sums from before
// with those found under the new key.
TEST_F(Checks, GoToTheOtherEntryOfAnEmployee) {
    const QString count = rowOf("SELECT COUNT(*) FROM PRHist WHERE EmployeeKey = '00000002'");
    // Hands the leave rows of the target to the source first. The source then has all of them, the
    // target starts from none, and after the transfer the sum has to be found whole under the
    // target.
    db1.Execute("UPDATE PRVacSic SET EmployeeKey = '00000002' WHERE EmployeeKey = '00000008'");
    const QString leave = "SELECT SUM(EarnedAmount) FROM PRVacSic WHERE EmployeeKey = ", earned = rowOf(leave + "'00000002'");
    TBaseScrollForm& marcus = inquiry("00000002");
    {
        const InNextDialog dialog([&](QDialog& dialog) {
            // The first F9 is pressed without a target and must ask for one, leaving the window
            // open.
            session.answers.expect("Please enter the Employee to which the check history should be transferred.");
            Press(Qt::Key_F9);
            form(dialog).fieldNamed(u"pdeTransferToID")->SetEditText("00000008");
            shoot(dialog, "move_checks");
            session.answers.expect("Transfer all check history from\rMarcus O'Dell\r to \rPriya Raman?", Answer::Yes);
            Press(Qt::Key_F9);
        });
        Click(marcus, "Move Check History To Different Employee");
    }
    // Both sides come from rowOf and keep their bars. The target has to end up with exactly as
    // many checks as the source had.
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM PRHist WHERE EmployeeKey = '00000008'"), count);
    EXPECT_EQ(rowOf(leave + "'00000008'"), earned) << "his vacation and sick days, too";
    EXPECT_EQ_SOON(list(marcus).GetRowCount(), 0);
}

// 1,000.00 less a tax of 100.00 and a deduction of 25.00; what the employer pays costs the employee nothing.
TEST_F(Checks, AreEnteredByHand) {
    // Opens the window for one line through the given button, tries it without a date, then fills
    // it in and saves. Earnings, taxes and deductions all pass through here, so each of them is
    // tested for the required date.
    const auto add = [&](TBForm& check, const char* button, std::function<void(TBForm&)> fill) {
        const InNextDialog line([&](QDialog& dialog) {
            Type(form(dialog), "pdmeCheckDate", "");
            session.answers.expect("required");
            Press(Qt::Key_F9);
            Type(form(dialog), "pdmeCheckDate", DayText(-1, 6));
            fill(form(dialog));
            shoot(dialog, button);
            Press(Qt::Key_F9);
        });
        ClickButton(check, button);
    };
    // Adds or edits a tax or a deduction by way of add. The inner function takes copies of the
    // arguments, and needs this for the queue of answers.
    const auto deduct = [&](TBForm& check, const char* button, const char* code, const char* amount, bool employer) {
        add(check, button, [=, this](TBForm& line) {
            line.fieldNamed(u"pdcbdeductions")->SetEditText(code);
            Type(line, "pdnumAmount", amount);
            // For this code no payer is assumed, so saving without a choice has to ask for one.
            // The window stays open and the radio button is set afterwards.
            if (QString(code) == "OASDI") { // both pay it
                session.answers.expect("Please select the responsible party");
                Press(Qt::Key_F9);
            }
            auto& payer = dynamic_cast<TQORRadioButton&>(*line.fieldNamed(employer ? u"EmployerBtn" : u"EmployeeBtn"));
            payer.SetChecked(true);
            EXPECT_EQ(line.fieldNamed(u"pdnumHealthCareCost")->isVisible(), QString(code) == "HEALTH");
            if (QString(code) == "HEALTH") Type(line, "pdnumHealthCareCost", "60"); // which the employer pays
        });
    };
    const QString assignment = rowOf("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE Employee_ID = '00000001'").chopped(1);
    // Answers the request that F2 in the assignment field sends, so no window for choosing opens.
    // Joining the two fields checks that it asks for this employee within the chosen branch.
    RegisterRequest<ChooseAssignment>([&](const ChooseAssignment& asked) {
        EXPECT_EQ(asked.search + asked.branch, "00000001CHI");
        return ChosenAssignment{.assignment = assignment};
    });
    Configure(Key::AutoPostPR, "Yes");
    // Gives the number to a check in a different checkbook, padded to the fifteen digits that are
    // stored. The test uses 1234 in the PAYROLL checkbook later, and that must not count as a
    // duplicate. The result of 1 proves that a row was found to update.
    EXPECT_EQ(db1.Execute("UPDATE PRHist SET CheckNumber = '000000000001234' WHERE PRHistoryKey = "
                          "(SELECT MIN(PRHistoryKey) FROM PRHist WHERE CheckbookKey <> 'PAYROLL')"),
              1); // each checkbook has its own numbers
    TBaseScrollForm& rosa = inquiry("00000001");
    // Created after the preparing updates, so that the comparison at the end lists what the manual
    // check itself wrote.
    const Changes changes(session.database);
    const InNextDialog dialog([&](QDialog& dialog) {
        TBForm& check = form(dialog);
        session.answers.expect("Please select a branch before adding earnings records.");
        ClickButton(check, "btnAddEarnings");
        check.fieldNamed(u"pdcmbBranchKey")->SetEditText("CHI");
        check.fieldNamed(u"pdcbCheckBook")->SetEditText("PAYROLL");
        // Takes a number that is already in the list on purpose; saving has to refuse it further
        // down.
        Type(check, "pdneCheckNumber", list(rosa).CellText("Check Number"));
        check.fieldNamed(u"dfAssignmentKey")->FocusEdit();
        Press(Qt::Key_F2);
        add(check, "btnAddEarnings", [](TBForm& line) {
            line.fieldNamed(u"pdcbpaycode")->SetEditText("REG");
            // The hours are rounded before they are multiplied: 40.00 x 25 gives the expected
            // 1,000.00, whereas 40.004 x 25 would give 1,000.10.
            Type(line, "pdnumUnits", "40.004"); // hours have two decimals
            Type(line, "pdnumRate", "25");
            // An amount of 99 contradicts 40 x 25, so the warning appears. F10 works the amount
            // out again from units and rate, and the warning goes.
            Type(line, "pdnumCheckAmount", "99");
            EXPECT_TRUE(line.findChild<QLabel*>("WarningLabel")->isVisible());
            Press(Qt::Key_F10);
            EXPECT_FALSE(line.findChild<QLabel*>("WarningLabel")->isVisible());
            Type(line, "pdeBillingCode", "GCLK");
            {
                // A third window on top of the other two. The list starts with the codes of
                // Illinois and has to follow the state chosen in the combo; emitting doubleClicked
                // picks the row as a mouse would.
                const InNextDialog codes([](QDialog& dialog) {
                    auto& list = *dialog.findChild<TQORGridSQL*>();
                    EXPECT_TRUE(list.CellAt(1).startsWith("IL - "));
                    dialog.findChild<TQORCombo*>()->SetEditText("WI");
                    EXPECT_TRUE(list.CellAt(1).startsWith("WI - "));
                    Q_EMIT list.doubleClicked();
                });
                line.fieldNamed(u"pdeWCCode")->FocusEdit();
                Press(Qt::Key_F2);
            }
            EXPECT_TRUE(shown(line, "pdeWCCode").startsWith("WI - "));
            for (const auto& [label, words] : {std::pair{"BillCodeDecription", "General clerk"}, {"lblWCCode", "Electrical apparatus"}})
                EXPECT_TRUE(line.findChild<QLabel*>(label)->text().contains(words)) << label;
            // The window with the codes had the focus, so the line is brought to the front again
            // for the F9 that add presses next.
            Front(line);
            for (const char* state : {"pdcbStateUC", "pdcbStateWith"}) line.fieldNamed(QString(state))->SetEditText("IL");
        });
        // The net can be followed from 1,000: the employee's 100 leaves 900, the employer's 50
        // changes nothing, 20 and 30 leave 850, and deleting the 30 gives 880. Raising HEALTH to
        // 900 brings it to 0, and setting it to 25 gives 875.
        deduct(check, "btnAddTaxes", "OASDI", "100", false);
        deduct(check, "btnAddTaxes", "OASDI", "50", true);
        deduct(check, "btnAddDeductions", "HEALTH", "20", false);
        deduct(check, "btnAddDeductions", "ADVANCE", "30", false);
        ClickButton(check, "btnDeleteDeductions"); // the last one, which he has paid back
        deduct(check, "btnEditDeductions", "HEALTH", "900", false);
        EXPECT_EQ(shown(check, "pdNumNet"), "$0.00"); // which a check may come to
        Front(check);
        // The duplicate number is the one objection expected here, so the net of zero must not
        // raise another.
        session.answers.expect("This checkbook has a check with this number already.");
        Press(Qt::Key_F9);
        deduct(check, "btnEditDeductions", "HEALTH", "25", false);
        EXPECT_EQ(shown(check, "pdNumNet"), "$875.00");
        shoot(check, "manual_check");
        Front(check);
        Type(check, "pdneCheckNumber", "1234");
        Press(Qt::Key_F9);
    });
    Click(rosa, "Create Manual Check Entry");
    // These values differ from run to run. They are read after the check is saved, when the
    // highest keys are those of the new rows.
    const QString check = rowOf("SELECT MAX(PRHistoryKey) FROM PRHist").chopped(1), sunday = Day(-1, 6).toString(Qt::ISODate),
                  run = rowOf("SELECT MAX(BatchKey) FROM BATCH").chopped(1);
    // Each pair is a pattern and its replacement, which turn changing keys and dates into fixed
    // words so that the listing can be compared as text. Since it names every changed row, an
    // additional write fails the test as much as a missing one.
    EXPECT_EQ(changes.text({{"RegisterKey \\d+, ", ""}, {check, "#"}, {"Key " + run, "Key run"}, {assignment, "hers"}, {sunday, "Sunday"}}),
              unwrapped(R"(
        new BATCH: BatchKey run, Status C, BatchType PRM, Description50 Manual checks, CreateUser demo, CreateDatetime now
        new GL_CHECKBOOK_REGISTER: PRHistoryKey #, Payee Quintero, Rosa
        new PRHist: PRHistoryKey #, OriginalPRHistoryKey #, EmployeeKey 00000001, BatchKey run, PRTaxGroupKey CALV, BranchKey CHI,
            CheckbookKey PAYROLL, CheckNumber 000000000001234, CheckDate today, HandlingCode DD, EMNameFirstLast Rosa, Quintero,
            EMNameLastFirst Quintero, Rosa, EMSSN 900000001, AssignmentKey hers, CheckAmount 875.0, Gross 1000.0, TaxFederal 100.0,
            Deductions 25.0, DeductionsV 25.0, CashAmount 875.0
        new PRHistDed: PRHistoryKey #, LineKey 1, DeductionKey OASDI, Amount 100.0, DedEff OASDI, Responsible E, Source -,
            WeekEnding Sunday, Comment50 (Manually Entered Deduction), BranchKey CHI, PR_DR_Account 1010, PR_DR_Amount 100.0,
            PR_CR_Account 2100, PR_CR_Amount 100.0, PR_Corporation 1, PR_Department 100
        new PRHistDed: PRHistoryKey #, LineKey 2, DeductionKey OASDI, Amount 50.0, DedEff OASDI, Responsible M, Source -,
            WeekEnding Sunday, Comment50 (Manually Entered Deduction), BranchKey CHI, PR_DR_Account 5020, PR_DR_Amount 50.0,
            PR_CR_Account 2100, PR_CR_Amount 50.0, PR_Corporation 1, PR_Department 100
        new PRHistDed: PRHistoryKey #, LineKey 3, DeductionKey HEALTH, Amount 25.0, DedEff HEALTH, Responsible E, Source -,
            WeekEnding Sunday, Comment50 (Manually Entered Deduction), MagMedia01 HEALTH, BranchKey CHI, PR_DR_Account 1010,
            PR_DR_Amount 25.0, PR_CR_Account 2200, PR_CR_Amount 25.0, PR_Corporation 1, PR_Department 100
        new PRHistEarn: PRHistoryKey #, LineKey 1, EarningsKey REG, EarningsType RG, Amount 1000.0, Units 40.0, Rate 25.0,
            CMName (Manually Entered Earnings), WeekEnding Sunday, Frequency W, BranchKey CHI, Branch_ID_EM CHI, JobBillCode GCLK,
            WCCode WI - 3179, StateUC IL, StateWith IL, AssignmentKey hers, CustomerKey 00000001, DivisionKey 00000001,
            BillingProfileKey 00000001, OrderKey 00000001, PR_DR_Account 5010, PR_DR_Amount 1000.0, PR_CR_Account 1010,
            PR_CR_Amount 1000.0, PR_Corporation 1, PR_Department 100
        new PRHistHealthcare: Payroll_ID #, Deduction_ID HEALTH, WeekEnding Sunday, Employee_Amount 25.0, Employer_Amount 60.0,
            Origin M
        new PRHistNet: PRHistoryKey #, Branch CHI, Amount 875.0
        new PRHistPaid: PRHistoryKey #, PayAmount 875.0, CheckMethod P)"));
    EXPECT_SOON(list(rosa).SelectRow({"History Key"}, {check}));
    expectSound();
    // The handler refers to the local assignment, so it is replaced before that variable goes out
    // of scope.
    RegisterRequest<ChooseAssignment>({});
}

TEST_F(Checks, TellWhatABillingCodeStandsFor) {
    // The handler is set up before the screen is opened, and closes the window itself so that
    // OpenScreen can return.
    const InNextDialog code([](QDialog& dialog) {
        EXPECT_TRUE(shown(form(dialog), "memoDescription").startsWith("Files, copies"));
        EXPECT_TRUE(shown(form(dialog), "memoDetails").contains("15.00       Pay Rate A"));
        dialog.close();
    });
    OpenScreen({.screen = "BC02", .record = "GCLK", .owner = "CHI"});
}

TEST_F(Checks, ArePostedToTheLedgerWhereItsAccountsAreKnown) {
    // Without this account posting is bound to fail. The first call has no message queued and must
    // stay silent because posting is off; the same call has to report the missing account once the
    // option is on.
    db1.Execute("DELETE FROM GL_POSTING_DEFAULT WHERE Posting_ID = 'PR_CASH'");
    ExecuteGLBatchPrepare("CHI", "1"); // the office doesn't want it
    Configure(Key::AutoPostPR, "Yes");
    session.answers.expect("Error posting to General Ledger: \n\nAn account for payroll is missing.");
    ExecuteGLBatchPrepare("CHI", "1");
}
