/*
 * Drives the career order form OM08, and the windows that open from it, against a demo database,
 * then compares what the fields show with what OrderMaster and OrderCareer hold. The fixture opens
 * a stored order, or fills in a new one far enough to be saved, and its row() helper reads both
 * tables back. Message boxes and self-opening windows are answered by preparation:
 * session.answers.expect() or meanwhile() comes before the action that brings them up. Tests
 * change rows or settings directly where the demo data lacks the case they need, mostly before the
 * form is opened. Where a form catches up only after an event, the EXPECT_EQ_SOON checks wait for
 * it.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "history/screens.h"
#include "orders/career/salary_offer.h"
#include "orders/copied_row.h"
#include "orders/screens.h"
#include "schema/demo/cast.h"
#include "screens/forms/scroll_form.h"
#include "screens/requests.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QLabel>
#include <QPushButton>
#include <QTimer>

namespace {

class CareerOrders : public testing::Test {
protected:
    // Runs after session and division are initialised, so the database can already be used here.
    // Blanking Alert_Message in all divisions keeps such an alert from coming up in the middle of
    // a test.
    CareerOrders() {
        RegisterOrderScreens();
        db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL");
    }
    TBaseScrollForm& open(const Opening& opening) {
        // Carries out pending deleteLater() calls first, so that a form already scheduled for
        // deletion is gone before OM08 is looked up by its ID.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        // The screen asked for need not be OM08 itself: "CONVERT" is opened this way too and ends
        // in an OM08 form. Since a reference is returned, a failed opening has to throw.
        if (!OpenScreen(opening) || !OpenScreenWithID("OM08")) throw std::runtime_error("No order opened.");
        return *OpenScreenWithID<TBaseScrollForm>("OM08");
    }
    TBaseScrollForm& stored(const char* order) { return open({.screen = "OM08", .record = order}); }

    // Only what the defaults leave open is typed.
    TBaseScrollForm& take() {
        TBaseScrollForm& form = open({.screen = "OM08", .owner = division});
        Type(form, "pdePositionTitle", "Plant manager");
        Type(form, "pdmeStart", DayText(9, 4));
        Type(form, "pdmeOpenedSince", DayText(-4, 1));
        // These figures carry the expected amounts of later tests: 50000 + 5000 gives a total of
        // 55000, and 20 percent of that is a fee of 11000.
        Type(form, "pdnumLowerSalary", "40000");
        Type(form, "pdnumUpperSalary", "50000");
        Type(form, "pdnumAdditionalComp", "5000");
        Type(form, "pdeBillingCode", "PLMG");
        Type(form, "pdnumPlacementFee", "20");
        // A combo that got a code from the defaults keeps it; an empty one takes its first entry.
        // The names must belong to TQORCombo fields, because the cast is used without a check.
        for (const char* choice : {"pdcbOrderReason", "pdcbSalesType", "pdcbService", "pdcbSource", "pdcbStatus"})
            if (auto* combo = dynamic_cast<TQORCombo*>(form.fieldNamed(QString(choice))); combo->GetCDCode().isEmpty())
                combo->SetItemIndex(0);
        return form;
    }

    // What is done in a window that opens by itself, as soon as it is there.
    static void meanwhile(const char* screen, const std::function<void(TBForm&)>& fill) {
        // Polls for the window, since the call that opens it may not return until it is closed.
        // Call this before that action, and while no such window is visible, or the old one would
        // be filled in.
        auto* look = new QTimer(qApp);
        QObject::connect(look, &QTimer::timeout, qApp, [screen, fill, look] {
            TBForm* window = OpenScreenWithID(screen);
            // An existing but still hidden window is left for a later tick. Once it is visible the
            // timer is deleted before fill runs, because fill or Save may process events and
            // another tick would do the work twice.
            if (!window || !window->isVisible()) return;
            delete look;
            fill(*window);
            // Save is clicked here, so fill only has to bring the window into a state that can be
            // saved. A fill that clicks Save itself does so to provoke a refusal first.
            Click(*window, "Save");
        });
        look->start(5);
    }

    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString(field))->GetEditText(); }
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    // Each value is followed by a bar, the last one too, and NULL reads as nothing: a title alone
    // gives "Plant manager|", two empty columns give "||". The inner join finds an order only if
    // it has a row in both tables, and a column that both have needs its OM or OC prefix.
    static std::string row(const char* columns, const QString& id) {
        return db1
            .Query(QString("SELECT %1 FROM OrderMaster OM JOIN OrderCareer OC ON OC.Order_ID = OM.Order_ID "
                           "WHERE OM.Order_ID = '%2'")
                       .arg(columns, id))
            .joined(0, "|")
            .toStdString();
    }

    // Must stay declared before division: members are initialised in this order, and division
    // already queries the database.
    DemoSession session;
    // Picks a division whose billing profile asks for no purchase order, because take() does not
    // enter one.
    const QString division = one("SELECT MIN(Division_ID) FROM DivisionMaster DM, CustomerBillingProfile BILL WHERE "
                                 "BILL.BillingProfileKey = DM.BillingProfileKey AND PurchaseOrderRequired = 0");
};

} // namespace

TEST_F(CareerOrders, AreOpenedAndSavedWithFewStatements) {
    // The first opening is not counted, so that anything loaded just once does not weigh on the
    // measured one.
    stored(cast::careerOpen).close();
    QString start = logMark();
    TBaseScrollForm& form = stored(cast::careerOpen);
    EXPECT_TRUE(areFew(statementsSince(start), 12));
    EXPECT_FALSE(form.AnyChanges());
    Type(form, "pdePositionTitle", "Plant manager");
    start = logMark();
    Click(form, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 5));
    EXPECT_EQ(row("Position_Title", cast::careerOpen), "Plant manager|");
}

TEST(Salary, IsTheUpperEndWithWhatComesOnTop) {
    // Currency counts ten-thousandths: 40000 dollars become 400000000. The LL makes the product 64
    // bits wide; as an int it would overflow from 214749 dollars on.
    const auto dollars = [](int amount) { return Currency{amount * 10000LL}; };
    EXPECT_EQ(TotalCompensation(dollars(40000), dollars(50000), dollars(5000)), dollars(55000));
    // Without an upper end the lower one counts: 40000 + 5000 = 45000.
    EXPECT_EQ(TotalCompensation(dollars(40000), {}, dollars(5000)), dollars(45000));
    // The second argument is a percentage in the same scaled type, so dollars(20) means 20 percent
    // here: 55000 * 20 / 100 = 11000.
    EXPECT_EQ(ExpectedFee(dollars(55000), dollars(20)), dollars(11000));
}

TEST_F(CareerOrders, NeedABillingCodeInTheirBranch) {
    TBaseScrollForm& form = take();
    // Comes after take(), which still needs PLMG to be a career code. From here on no code is left
    // for F2 to offer.
    db1.Execute("UPDATE JobBillRate SET IsCareer = 0");
    session.answers.expect("No career order bill codes are available for this branch ('CHI').\r\n\r\nPlease contact your "
                           "system administrator to have appropriate \r\ncareer order bill codes entered");
    form.fieldNamed(u"pdeBillingCode")->FocusEdit();
    Press(Qt::Key_F2);
    // The form still holds what take() typed, so closing it asks about the changes.
    session.answers.expect("Changes have not been saved.", Answer::No);
    form.close();
}

// One unsaved form goes through the whole test: two refused saves, one that fails in the database,
// then the one that succeeds. Each step relies on the form keeping its input after the failure
// before it.
TEST_F(CareerOrders, LieInTwoTablesOrInNone) {
    TBaseScrollForm& form = take();
    EXPECT_EQ(shown(form, "lblTotalComp"), "(Total Comp: $55,000.00)");
    EXPECT_EQ(shown(form, "lblIncome"), "$11,000.00 of Total Comp: $55,000.00");
    Type(form, "Recruiter1", "demo");
    // The closest share below 100 with three decimals, to show that the commission total is not
    // rounded before it is compared.
    Type(form, "Recruit1Pct", "99.999");
    session.answers.expect("Commission total must equal 100.000");
    Click(form, "Save");
    Type(form, "Recruit1Pct", "100");
    Type(form, "pdeBillingCode", "WHSE");
    session.answers.expect("not a valid career billing code");
    Click(form, "Save");
    Press(Qt::Key_P); // typing replaces the code that the message is about
    EXPECT_EQ(shown(form, "pdeBillingCode").toUpper(), "P");
    Type(form, "pdeBillingCode", "");
    EXPECT_EQ(form.findChild<QLabel*>("lblPayGrade")->text(), "") << "nor are its rates";
    Type(form, "pdeBillingCode", "PLMG");
    EXPECT_NE(form.findChild<QLabel*>("lblPayGrade")->text(), "");

    const QString orders = one("SELECT COUNT(*) FROM OrderMaster");
    // The trigger makes the second of the two inserts fail. An unchanged count in OrderMaster then
    // proves that the first was undone with it, so no order is left with half its data.
    Define("CREATE TRIGGER Refusal ON OrderCareer AFTER INSERT AS RAISERROR ('No room.', 16, 1) ROLLBACK");
    session.answers.expect("No room.");
    Click(form, "Save");
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderMaster"), orders);
    // Has to go before the next Save, which sends the same order again and must get through.
    Define("DROP TRIGGER Refusal");

    Configure(Key::RebuildFullTextIndexes, "1");
    const QString before = logMark();
    session.answers.expect("Informational message 5142");
    Click(form, "Save");
    EXPECT_EQ(statementsSince(before).count("EXECUTE HISTORY_START_JOB"), 1);
    // The end date was never typed: it is stored as the start plus four years. Quantity 1 and
    // status 1 are likewise filled in without input from this test.
    EXPECT_EQ(row("OrderType, Status, Quantity_Needed, End_Estimate_Date, Lower_SalaryRange, AdditionalCompensation, "
                  "PlacementFee, Recruit1Pct",
                  form.PrimaryID()),
              ("C|1|1|" + DateText(Day(9, 4).addYears(4)) + "|40000.0000|5000.0000|20.000|100.000|").toStdString());
    // The new order has the highest Order_ID. Its default end date is in the table, but the list
    // view leaves it blank.
    EXPECT_EQ(one("SELECT [Estimated End] FROM OrderInList WHERE [Order ID] = (SELECT MAX(Order_ID) FROM OrderMaster)"), "")
        << "nobody chose that day";
}

TEST_F(CareerOrders, WithoutTheirSecondRowGetItWithTheNextSave) {
    // Leaves an order that exists in OrderMaster alone. The form must still open it, and saving
    // must insert the missing row rather than update nothing; row() would find no order otherwise.
    db1.Execute(QString("DELETE FROM OrderCareer WHERE Order_ID = '%1'").arg(cast::careerOpen));
    TBaseScrollForm& form = stored(cast::careerOpen);
    EXPECT_NE(shown(form, "pdePositionTitle"), "");
    Type(form, "pdmeOpenedSince", DayText(-4, 1));
    dynamic_cast<TQORCombo*>(form.fieldNamed(u"pdcbSource"))->SetItemIndex(0);
    Click(form, "Save");
    EXPECT_EQ(row("OpenedSince", cast::careerOpen), (DayText(-4, 1) + '|').toStdString());
}

TEST_F(CareerOrders, ArePlacedByAnOfferAndBilledOnce) {
    const QString candidate = cast::hot;
    TBaseScrollForm& form = stored(cast::careerOpen);
    // Typing a candidate into pdePlaced opens the offer window, so its answer is prepared first.
    // The fee follows the salary at 20 percent: 50000.50 gives 10000.10.
    meanwhile("OC08", [](TBForm& offer) {
        Type(offer, "dfSalary", "50000.50");
        EXPECT_EQ(shown(offer, "dfFee"), "$10,000.10");
    });
    Configure(Key::RebuildFullTextIndexes, "1");
    const QString before = logMark();
    Type(form, "pdePlaced", candidate);
    EXPECT_EQ_SOON(shown(form, "pdnumActualFee"), "$10,000.10");
    EXPECT_EQ(statementsSince(before).count("EXECUTE HISTORY_START_JOB"), 1);
    Configure(Key::RebuildFullTextIndexes, "0");
    EXPECT_EQ(row("Status, Employee_ID, SalaryAccepted, ActualFee", cast::careerOpen),
              ("2|" + candidate + "|50000.5000|10000.1000|").toStdString());
    // Placing the candidate must leave no open MO entry for this pair in the planner.
    EXPECT_EQ(one(QString("SELECT COUNT(*) FROM Planner WHERE OrderKey = '%1' AND EventCode = 'MO' AND EmployeeKey = "
                          "'%2' AND IsCompleted = 0")
                      .arg(cast::careerOpen, candidate)),
              "0");

    auto& approved = *dynamic_cast<TQORCheckbox*>(form.fieldNamed(u"pdckInvoiceApproved"));
    // On the first try the box falls back to unchecked. The same tick is accepted once invoice
    // date, reference and salary are typed.
    session.answers.expect("Someone must be placed on the order");
    approved.SetChecked(true);
    EXPECT_FALSE(approved.GetChecked());
    Type(form, "pdmeInvoiceDate", DayText(-1, 2));
    Type(form, "pdeInvoiceReference", "P-1");
    Type(form, "pdnumSalaryAccepted", "50100");
    approved.SetChecked(true);
    Click(form, "Save");
    EXPECT_EQ(row("InvoiceIsApproved, InvoiceReference, SalaryAccepted", cast::careerOpen), "1|P-1|50100.0000|");

    // The order is filled by now, so an offer to somebody else ends in this message and no offer
    // window is prepared for it.
    session.answers.expect("There is an employee already placed on this career order.");
    Request(OfferPosition{.order = cast::careerOpen, .employee = cast::placed});
}

TEST_F(CareerOrders, KeepAnInvoiceThatNobodyWantsToWithdraw) {
    TBaseScrollForm& form = stored(cast::careerBilled);
    auto& approved = *dynamic_cast<TQORCheckbox*>(form.fieldNamed(u"pdckInvoiceApproved"));
    const QString invoice = shown(form, "lblInvoiceState");
    EXPECT_TRUE(invoice.startsWith("Printed on ")) << invoice.toStdString();
    // An expected answer serves one question, so it is given anew for each attempt. No puts the
    // tick back; Yes lets it go, and the save then also empties print date and invoice number.
    session.answers.expect("Are you sure you want to \r\nunapprove", Answer::No);
    approved.SetChecked(false);
    EXPECT_TRUE(approved.GetChecked());
    session.answers.expect("Are you sure you want to \r\nunapprove", Answer::Yes);
    approved.SetChecked(false);
    Click(form, "Save");
    EXPECT_EQ(row("InvoiceIsApproved, InvoicePrintDate, InvoiceDYNInvcNmbr", cast::careerBilled), "0|||");
}

TEST_F(CareerOrders, TakeOverAnAssignmentWithItsEmployee) {
    const QString assignment = one(QString("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL "
                                           "AND Order_ID = '%1'")
                                       .arg(cast::openOrder)),
                  employee = one("SELECT Employee_ID FROM OrderAssignment WHERE Assignment_ID = '" + assignment + "'");
    // Ends the other assignments, so that converting the remaining one leaves the temporary order
    // without workers and brings up OM15. The fee of 1500 should turn up in the special notes,
    // while the publishing date is set only to show that the new order does not inherit it.
    db1.Execute(QString("UPDATE OrderAssignment SET End_Actual_Date = GETDATE() WHERE Order_ID = '%1' AND Assignment_ID "
                        "<> '%2' UPDATE OrderMaster SET Career_Fee = 1500, DF_JobPublishCreateDate = GETDATE() WHERE "
                        "Order_ID = '%1'")
                    .arg(cast::openOrder, assignment));
    // The first Save lacks an end reason and must leave the dialog open; the one that meanwhile()
    // clicks afterwards goes through.
    meanwhile("CT06", [this](TBForm& dialog) {
        session.answers.expect("\"End Reason\"  is required");
        Click(dialog, "Save");
        EXPECT_TRUE(dialog.isVisible());
        Type(dialog, "pdnumSalaryAccepted", "50000");
        Type(dialog, "pdnumActualFee", "10000");
        dynamic_cast<TQORCombo*>(dialog.fieldNamed(u"pdcbEndReason"))->SetItemIndex(0);
    });
    TBaseScrollForm& form = open({.screen = "CONVERT", .owner = assignment, .context = "OA"});
    EXPECT_EQ(shown(form, "pdePlacementComment"), "Converted from Assignment - " + assignment);
    EXPECT_TRUE(form.windowTitle().contains(" from Assignment " + assignment)) << "not the only one of its customer";
    EXPECT_EQ(shown(form, "pdeBillingCode"), "") << "the temporary order's would be refused";
    EXPECT_EQ(shown(form, "pdnumPlacementFee"), "20.00");
    EXPECT_TRUE(shown(form, "pdmemoSpecial").startsWith("Career Fee: 1500.00   Temp To Hire Fee: "));
    Type(form, "pdnumLowerSalary", "45000");
    Type(form, "pdmeStartedOn", DayText(5)); // agreed since
    // Overrides the 50000 from the dialog but leaves the fee alone: 10000 is stored below, not the
    // 10400 that 20 percent of 52000 would give.
    Type(form, "pdnumSalaryAccepted", "52000");
    Type(form, "pdeBillingCode", "PLMG");
    meanwhile("OM15", [](TBForm& question) { // nobody works on the temporary order any more
        EXPECT_EQ(question.windowTitle(), "Close Temp Order ?");
        dynamic_cast<TQORCombo*>(question.fieldNamed(u"pdcbEndReason"))->SetItemIndex(0);
    });
    session.answers.expect("The order has been successfully added. ");
    Click(form, "Save");

    EXPECT_EQ(row("OrderType, OM.Status, Employee_ID, CONVERT(varchar(10), StartDate, 101), SalaryAccepted, ActualFee, "
                  "PlacementFee, DF_JobPublishCreateDate",
                  form.PrimaryID()),
              ("C|2|" + employee + '|' + DayText(5) + "|52000.0000|10000.0000|20.000||").toStdString());
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderAssignment WHERE End_Actual_Reason IS NOT NULL AND Assignment_ID = '" + assignment + "'"),
              "1");
    const auto state = [&] { return one(QString("SELECT Status FROM OrderMaster WHERE Order_ID = '%1'").arg(cast::openOrder)); };
    EXPECT_EQ(state(), "4"); // closed
    // Only the end date is cleared, yet the status goes from 4 back to 1: the database derives it,
    // so no code has to set it along with the date.
    db1.Execute(QString("UPDATE OrderMaster SET End_Actual_Date = NULL WHERE Order_ID = '%1'").arg(cast::openOrder));
    EXPECT_EQ(state(), "1");
    // The match search of the new order must list the converted employee and nobody else.
    EXPECT_EQ(db1.Query("SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey IN (SELECT ZentraMATCHKey FROM "
                        "ZentraMATCHSearches WHERE OrderKey = '" +
                        form.PrimaryID() + "')")
                  .texts(),
              QStringList(employee));
}

TEST_F(CareerOrders, AreDuplicatedWithoutPersonAndInvoice) {
    // Both settings need something to act on: a pay rate of 20 that the copy must turn into zero,
    // and one history entry that it must take along.
    Configure(Key::CareerOrderDuplicatesHistory, "Yes");
    Configure(Key::DefaultRatesToZero, "Yes");
    db1.Execute(QString("UPDATE OrderMaster SET RateRGPay = 20 WHERE Order_ID = '%1' "
                        "UPDATE History SET Order_ID = '%1' WHERE History_ID = (SELECT MIN(History_ID) FROM History)")
                    .arg(cast::careerBilled));
    TBaseScrollForm& form = stored(cast::careerBilled);
    session.answers.expect("Order has been duplicated");
    Click(form, "Duplicate Order");
    EXPECT_EQ(shown(form, "pdcbOrderReason"), "") << "to be told anew";
    Type(form, "pdmeStart", DayText(9, 4));
    Type(form, "pdmeOpenedSince", DayText(-4, 1));
    dynamic_cast<TQORCombo*>(form.fieldNamed(u"pdcbOrderReason"))->SetItemIndex(0);
    session.answers.expect("Informational message 5142");
    Click(form, "Save");
    EXPECT_NE(form.PrimaryID(), cast::careerBilled);
    EXPECT_EQ(row("Status, Employee_ID, StartDate, ActualFee, InvoiceIsApproved, InvoicePrintDate, InvoiceDYNInvcNmbr, "
                  "DF_JobPublishCreateDate",
                  form.PrimaryID()),
              "1||||0||||");
    // Names the columns in which the copy may differ from its original; an empty result means that
    // nothing else was lost. A new column that must not be copied has to be added here.
    EXPECT_EQ(Lost(cast::careerBilled, form.PrimaryID(),
                   "Order_ID, Status, Client_Job_Title, Order_Reason, User_Taken, Taken_DateTime, StartContactKey, Start_DateTime, "
                   "End_Estimate_Date, Schedule, RateRGPay, RateOTPay, RateDTPay, RateRGBill, RateOTBill, RateDTBill, Specialty, "
                   "Years_Experience, Linqo_Posting_Rate_From, Linqo_Posting_Rate_To, CreateDatetime, CreateUser, ModifyDatetime"),
              "");
    EXPECT_EQ(row("RateRGPay", form.PrimaryID()), "0.0000|");
    EXPECT_EQ(one(QString("SELECT COUNT(*) FROM History WHERE Order_ID = '%1'").arg(form.PrimaryID())), "1");
}

TEST_F(CareerOrders, AreReachedStepByStep) {
    RegisterHistoryScreens();
    // Without planner entries and responses the manager starts at "No Activity on file", so that
    // later texts can come only from the steps below.
    db1.Execute(QString("DELETE FROM Planner WHERE OrderKey = '%1' DELETE FROM ZMResponse").arg(cast::careerOpen));
    ASSERT_TRUE(OpenScreen({.screen = "OC09", .record = cast::hot, .owner = cast::careerOpen}));
    TBForm& manager = *OpenScreenWithID("OC09");
    shoot(manager, "manager");
    EXPECT_EQ(shown(manager, "LabelResponseText"), "No Activity on file");
    auto& next = *dynamic_cast<TQORCombo*>(manager.fieldNamed(u"cmbCandidateAgendaEvent"));
    EXPECT_EQ(next.IndexOfCode("FO"), -1);
    next.SelectCode("PR");

    manager.findChild<QPushButton*>("btnCandidateAdd")->click();
    Click(*OpenScreenWithID("AG04"), "Save");
    // Counts over all orders, so the demo data must hold no other open PR entry.
    const QString planned = "SELECT COUNT(*) FROM Planner WHERE EventCode = 'PR' AND IsCompleted = 0";
    EXPECT_EQ(one(planned), "1");

    auto& items = *manager.findChild<TQORGridSQL*>("gridCandidateAgenda");
    EXPECT_EQ_SOON(items.GetRowCount(), 1);
    items.SetRow(1);
    // With this detail HT02 does not open itself: the entry comes up for rescheduling in AG03. It
    // is closed unsaved, so the entry stays open for the next step.
    OpenScreen({.screen = "HT02", .record = items.CellText("Planner ID"), .detail = "RESCHEDULETASK"});
    EXPECT_EQ(shown(*OpenScreenWithID("AG03"), "pdcbEvent").left(2), "PR");
    OpenScreenWithID("AG03")->close();
    // Stands in for a double click on the selected row, which opens the entry in AG02. Saving
    // there completes it, so none is left open.
    Q_EMIT items.doubleClicked();
    Type(*OpenScreenWithID("AG02"), "pdeEmailSubject", "Sent her papers");
    Click(*OpenScreenWithID("AG02"), "Save");
    EXPECT_EQ(one(planned), "0");
    EXPECT_EQ_SOON(shown(manager, "LabelResponseText"), one("SELECT Description FROM IO_HistoryEvent WHERE Code = 'PR'"));

    manager.findChild<QPushButton*>("btnCandidateNow")->click(); // leaves nothing planned
    Click(*OpenScreenWithID("HT02"), "Save");
    EXPECT_EQ(one(planned), "0");

    next.SelectCode("MO"); // what comes of an offer is the candidate's answer
    manager.findChild<QPushButton*>("btnCandidateAdd")->click();
    Click(*OpenScreenWithID("AG04"), "Save");
    const QString offer =
        one("SELECT PlannerKey FROM Planner WHERE EventCode = 'MO' AND IsCompleted = 0 AND OrderKey = '" + QString(cast::careerOpen) + "'");
    // Opening the planned MO entry leads to the offer window. Declining without a reason is
    // refused first; then the first reason is chosen, which is the first by description and hence
    // the TOP 1 expected below.
    meanwhile("OC08", [this](TBForm& window) {
        dynamic_cast<TQORCheckbox*>(window.fieldNamed(u"rbDecline"))->SetChecked(true);
        session.answers.expect("Please enter a reason why the candidate declined offer");
        Click(window, "Save");
        dynamic_cast<TQORCombo*>(window.fieldNamed(u"dfReason"))->SetItemIndex(0);
    });
    OpenScreen({.screen = "HT02", .record = offer});
    EXPECT_EQ(one("SELECT IsCompleted FROM Planner WHERE PlannerKey = '" + offer + "'"), "1");
    EXPECT_EQ_SOON(shown(manager, "LabelResponseText"),
                   "Declined " + one("SELECT TOP 1 Description FROM CodeCareerOrderDecline ORDER BY Description"));
}

TEST_F(CareerOrders, AreOpenAgainWhenSomebodyFallsOff) {
    RegisterHistoryScreens();
    TBaseScrollForm& form = stored(cast::careerApproved);
    ASSERT_NE(shown(form, "pdePlaced"), "");
    form.findChild<QPushButton*>("btnFallOff")->click();
    Click(*OpenScreenWithID("HT02"), "Save");
    // The form reloads only after HT02 is saved, hence the wait. Person, fee and approval are then
    // gone from the database too, and status 1 makes the order available again.
    EXPECT_EQ_SOON(shown(form, "pdePlaced"), "");
    EXPECT_EQ(row("Status, Employee_ID, ActualFee, InvoiceIsApproved", cast::careerApproved), "1|||0|");

    meanwhile("OC08", [](TBForm& offer) { Type(offer, "dfSalary", "40000"); });
    Type(form, "pdePlaced", cast::hot);
    EXPECT_EQ_SOON(shown(form, "pdePlaced"), cast::hot);
    EXPECT_EQ(row("InvoiceReference, InvoiceAmount", cast::careerApproved), "||") << "his predecessor's";
}

TEST_F(CareerOrders, AreBilledAgainForWhoFollowsAfterAFallOff) {
    RegisterHistoryScreens();
    TBaseScrollForm& form = stored(cast::careerBilled);
    form.findChild<QPushButton*>("btnFallOff")->click();
    Click(*OpenScreenWithID("HT02"), "Save");
    EXPECT_EQ_SOON(shown(form, "pdePlaced"), "");
    // The emptied fields come from reloading, not from editing, so the form must not count them as
    // unsaved changes.
    EXPECT_FALSE(form.AnyChanges());

    meanwhile("OC08", [](TBForm& offer) { Type(offer, "dfSalary", "100000"); });
    Type(form, "pdePlaced", cast::hot);
    EXPECT_EQ_SOON(shown(form, "pdePlaced"), cast::hot);
    // Unlike the order in the test before, this one was already printed. Print date and number
    // must go as well, and the invoice date must be editable, or the successor could not be
    // billed.
    EXPECT_EQ(row("InvoiceIsApproved, InvoiceReference, InvoicePrintDate, InvoiceDYNInvcNmbr", cast::careerBilled), "0||||");
    EXPECT_TRUE(form.fieldNamed(u"pdmeInvoiceDate")->edit()->isEnabled());
}

TEST_F(CareerOrders, AreDeletedOnlyWhileNobodyIsPlaced) {
    const auto exist = [](const char* order) { return one("SELECT COUNT(*) FROM OrderCareer WHERE Order_ID = '" + QString(order) + "'"); };
    TBaseScrollForm& filled = stored(cast::careerApproved);
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    // Answers are used in the order given: the deletion is confirmed first and refused only
    // afterwards.
    session.answers.expect("It can be closed instead.");
    Click(filled, "Delete");
    EXPECT_EQ(exist(cast::careerApproved), "1");
    // Closed before the next order is opened, because open() finds its form by the ID OM08 alone.
    filled.close();

    TBaseScrollForm& open = stored(cast::careerOpen);
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(open, "Delete");
    EXPECT_EQ(exist(cast::careerOpen), "0");
}

TEST_F(CareerOrders, ForPeopleChosenElsewhereStoreThemselves) {
    SeedMatch seeded;
    // Nobody clicks Save here; the request stores the order by itself. Its number is known only
    // from the SeedMatch request it sends on, which this handler catches.
    RegisterRequest<SeedMatch>([&seeded](const SeedMatch& people) { seeded = people; });
    session.answers.expect("Informational message 5142");
    Request(CareerOrderForThem{{.title = "Controllers", .match = "00000003"}, division});
    // The handler refers to the local variable seeded and must be removed before the test ends, or
    // a later request would write to a variable that no longer exists.
    RegisterRequest<SeedMatch>({});
    EXPECT_EQ(row("Position_Title, Division_ID", seeded.order), ("Controllers|" + division + '|').toStdString());
}
