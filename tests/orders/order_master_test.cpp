/*
 * Works the OM01 order screen as a user would, typing into fields and clicking commands, then
 * compares the stored row with the expected text. The fixture picks one temporary order and its
 * division from the demo data; stored() opens that order and take() fills in a new one, both by
 * way of open(). Messages are met by session.answers, where the expected text and answer have to
 * be queued before the step that brings them up. Many tests first change tables directly, to set a
 * rule or to play a colleague at work.
 */
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "orders/copied_row.h"
#include "orders/screens.h"
#include "orders/temporary/order_counts.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QLabel>

namespace {

class Orders : public testing::Test {
protected:
    Orders() {
        RegisterOrderScreens();
        db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL"); // some of the demo have one
    }
    // Forms closed earlier are deleted first, so the screen found afterwards is the one just
    // opened. A failure throws because a function that returns a reference can't use the fatal
    // assertions of GoogleTest.
    TBaseScrollForm& open(const Opening& opening) {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!OpenScreen(opening) || !OpenScreenWithID("OM01")) throw std::runtime_error("No order opened.");
        return *OpenScreenWithID<TBaseScrollForm>("OM01");
    }
    TBaseScrollForm& stored() { return open({.screen = "OM01", .record = order}); }

    // An order taken by telephone; only what the defaults leave open is typed.
    TBaseScrollForm& take() {
        // The form is handed back unsaved; it has no order ID until the caller's Save succeeds.
        TBaseScrollForm& form = open({.screen = "OM01", .owner = division});
        form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
        Type(form, "pdmeEstimateDate", DayText(13));
        Type(form, "pdeSchedule", "Monday to Friday");
        Type(form, "pdeBillingCode", "WHSE");
        Type(form, "pdnumPayRate", "20");
        Type(form, "pdnumBillRate", "30");
        for (const char* choice : {"pdcbOrderReason", "pdcbSalesType", "pdcbPerformance", "pdcbServiceArea"})
            if (auto* combo = dynamic_cast<TQORCombo*>(form.fieldNamed(QString(choice))); combo->GetCDCode().isEmpty())
                combo->SetItemIndex(0);
        return form;
    }

    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString(field))->GetEditText(); }
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    // A bar follows each value, the last one too, so a single column reads "Night watch|" and an
    // empty value leaves nothing before its bar.
    static std::string row(const char* columns, const QString& id) {
        return db1.Query(QString("SELECT %1 FROM OrderMaster WHERE Order_ID = '%2'").arg(columns, id)).joined(0, "|").toStdString();
    }

    // Members are initialized in the order of their declaration: the session has to come before
    // the queries, and order before division, whose query uses it.
    DemoSession session;
    // The lowest ID among temporary orders that haven't ended and want one person; the duplicate's
    // "Short 1" rests on that quantity.
    const QString order = one("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'T' AND End_Actual_Date IS "
                              "NULL AND Quantity_Needed = 1");
    const QString division = one("SELECT Division_ID FROM OrderMaster WHERE Order_ID = '" + order + "'");
};

} // namespace

TEST(ShortLabel, TellsWhatIsMissing) {
    // Three wanted less one assigned leaves two short; the one in progress isn't taken off a
    // second time.
    EXPECT_EQ(ShortLabel(3, 1, 1, false), "Short 2/Assigned 1/In Progress 1");
    // Parts that are zero are left out of the label.
    EXPECT_EQ(ShortLabel(1, 0, 0, false), "Short 1");
    // Three assigned where two are wanted would give -1, which is shown as 0.
    EXPECT_EQ(ShortLabel(2, 3, 0, true), "Short 0/Assigned 3");
}

TEST_F(Orders, AreTakenWithWhatTheDivisionHasAgreed) {
    TBaseScrollForm& form = take();
    EXPECT_EQ(shown(form, "pdnumScheduleHoursTotal"), "160");
    session.answers.expect("A rate can't be negative.");
    Type(form, "pdnumPayRate", "-20");
    // Lets pending events run, so the refusal has been dealt with before the next rate is typed.
    QApplication::processEvents();
    Type(form, "pdnumPayRate", "20");
    session.answers.expect("Informational message 5142");
    Click(form, "Save");
    const QString id = form.PrimaryID();
    // Only the regular rates were typed. Overtime is one and a half times as much (20 to 30, 30 to
    // 45) and double time twice (20 to 40, 30 to 60).
    EXPECT_EQ(row("OrderType, Quantity_Needed, Schedule_Weekly_Hours, ScheduleHoursTotal, RateRGPay, RateRGBill, "
                  "RateOTPay, "
                  "RateOTBill, RateDTPay, RateDTBill",
                  id),
              "T|1|40.00|160.00|20.0000|30.0000|30.0000|45.0000|40.0000|60.0000|");
    EXPECT_EQ(row("Division_ID, User_Taken, Branch_ID", id), (division + "|demo|" + User.branch_id + '|').toStdString());
    // A count of 1 shows that the customer and the billing profile were taken over from the
    // division.
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderMaster OM, DivisionMaster DM WHERE OM.Order_ID = '" + id +
                  "' AND DM.Division_ID = OM.Division_ID AND OM.BillingProfileKey = DM.BillingProfileKey "
                  "AND OM.Customer_ID = DM.Customer_ID"),
              "1");
}

TEST_F(Orders, AreOpenedAndSavedWithFewStatements) {
    // The first opening pays for the one-time queries, so the count below covers just what each
    // further opening costs.
    stored().close(); // what is asked once in a session
    QString start = logMark();
    TBaseScrollForm& form = stored();
    EXPECT_TRUE(areFew(statementsSince(start), 12));
    Type(form, "pdePositionTitle", "Night watch");
    // The mark is set after the typing, so what the field itself asks isn't charged to the save.
    start = logMark();
    Click(form, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 5));
    EXPECT_EQ(row("Position_Title", order), "Night watch|");
}

TEST_F(Orders, AreOnlyReadWhileAColleagueHasThemOpen) {
    // The other desk must hold the order before the form opens, since the form finds out on
    // opening whether it may change anything.
    OtherDesk anna("OrderMaster", order);
    session.answers.expect("is in use by ANNA");
    TBaseScrollForm& form = stored();
    auto& clearRates = *form.findChild<QPushButton*>("btnRateClear");
    EXPECT_FALSE(clearRates.isEnabled());
    const QString pay = shown(form, "pdnumPayRate");
    // Sent as a real key to the inner edit: the rate must withstand keys as well, not just look
    // disabled.
    QTest::keyClick(form.fieldNamed(u"pdnumPayRate")->edit(), Qt::Key_Asterisk, Qt::KeypadModifier);
    EXPECT_EQ(shown(form, "pdnumPayRate"), pay);

    // Once the lock is released, Refresh makes the order editable again without reopening it.
    anna.lock.Release();
    Click(form, "Refresh");
    EXPECT_TRUE(clearRates.isEnabled());
}

TEST_F(Orders, MayBeginWithoutADivision) {
    TBaseScrollForm& form = open({.screen = "OM01"});
    Type(form, "pdePositionTitle", "Night watch");
    session.answers.expect("is required");
    Click(form, "Save");
    // A division typed later still brings its billing profile along, as it does when the order
    // begins with one.
    Type(form, "pdeDivisionID", division);
    EXPECT_EQ(shown(form, "defbillprofile"), one("SELECT BillingProfileKey FROM DivisionMaster WHERE Division_ID = '" + division + "'"));
    form.fieldNamed(u"pdePositionTitle")->SetEditText({});
}

TEST_F(Orders, RefuseWhatMustNotBeStored) {
    // Each mistake is put right before the next is made, so one obstacle at a time stands in the
    // way of the save.
    TBaseScrollForm& form = take();
    // The entry is split at the slash and each code checked; ACC passes, so the message names XXX
    // alone.
    Type(form, "pdeSpecialty", "ACC/XXX");
    session.answers.expect("Code - XXX isn't a valid specialty.");
    Click(form, "Save");
    Type(form, "pdeSpecialty", "ACC");
    // This one is refused on leaving the field, so the answer is queued before the typing and not
    // before a save.
    session.answers.expect("This WC code was not found.");
    Type(form, "pdeWCCode", "IL - 1");
    Type(form, "pdeWCCode", "IL - 8292");
    // The code was accepted while its rate was visible. Hiding the rates afterwards shows that the
    // save checks it again.
    db1.Execute("UPDATE WCRate SET IsVisible = 0");
    session.answers.expect("The inactive code is IL - 8292");
    Click(form, "Save");
    db1.Execute("UPDATE WCRate SET IsVisible = 1");
    Type(form, "pdneSalesPipelineProbability", "101");
    session.answers.expect("The probability entered (101)");
    Click(form, "Save");
    Type(form, "pdneSalesPipelineProbability", "10");
    // The smallest profile key of any customer other than the division's own.
    const QString profile = shown(form, "defbillprofile"),
                  others = one("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey <> (SELECT "
                               "Customer_ID FROM DivisionMaster WHERE Division_ID = '" +
                               division + "')");
    Type(form, "defbillprofile", others);
    session.answers.expect("belongs to another customer");
    Click(form, "Save");
    Type(form, "defbillprofile", profile);
    // Makes the save fail at a dependent table. The order row itself must then be gone as well.
    Define("CREATE TRIGGER Refusal ON OrderSpecialty AFTER INSERT AS RAISERROR ('No room.', 16, 1) ROLLBACK");
    session.answers.expect("No room.");
    Click(form, "Save");
    // Looks at orders taken in the last five minutes, which keeps the demo's older ones out of the
    // count.
    const QString stored = "SELECT COUNT(*) FROM OrderMaster WHERE Taken_DateTime > DATEADD(minute, -5, GETDATE()) "
                           "AND Specialty = 'ACC'";
    // The form must not keep an ID from the failed attempt, or the next save would look for a row
    // that doesn't exist.
    EXPECT_EQ(form.PrimaryID(), "");
    EXPECT_EQ(one(stored), "0");
    Define("DROP TRIGGER Refusal");
    session.answers.expect("Informational message 5142");
    Click(form, "Save");
    // Exactly one: the refused saves have left nothing behind, and the same form could still be
    // stored.
    EXPECT_EQ(one(stored), "1");
}

TEST_F(Orders, TakeOverTheCompensationCodeThatWasAgreedMeanwhile) {
    // The override is agreed after the order was stored, so the form and the row differ on
    // opening.
    db1.Execute("UPDATE CustomerBillingProfile SET OverrideWCState = 'IL', OverrideWC = '9052'");
    TBaseScrollForm& form = stored();
    EXPECT_EQ(shown(form, "pdeWCCode"), "IL - 9052");
    // The new code is shown but doesn't count as the user's change. It reaches the table along
    // with the next real one.
    EXPECT_FALSE(form.AnyChanges());
    Type(form, "pdePositionTitle", "Night watch");
    Click(form, "Save");
    EXPECT_EQ(row("WCState, WCCode", order), "IL|9052|");
}

TEST_F(Orders, AreAskedForAPurchaseOrderOnlyWhenTheyAreSaved) {
    db1.Execute("UPDATE CustomerBillingProfile SET PurchaseOrderRequired = 1 UPDATE OrderMaster SET PurchaseOrder = NULL, Position_Title = "
                "'Guard' WHERE Order_ID = '" +
                order + "'");
    TBaseScrollForm& form = stored();
    // Changed behind the form's back; the form hears of it through Tell and reloads, as it has no
    // changes of its own.
    db1.Execute("UPDATE OrderMaster SET Position_Title = 'Night watch' WHERE Order_ID = '" + order + "'");
    recordChanges.Tell("OrderMaster", order);
    EXPECT_SOON(shown(form, "pdePositionTitle") == "Night watch"); // a colleague has stored it
    // Queued only here, because neither opening nor reloading may ask for the missing number.
    session.answers.expect("\"PO Number\"  is required");
    Type(form, "pdePositionTitle", "Day watch");
    Click(form, "Save");
    // Refresh throws away the title typed above, so closing has nothing left to ask about.
    session.answers.expect("will discard any changes", Answer::Yes);
    Click(form, "Refresh");
    EXPECT_TRUE(form.close()) << "without a question";
}

TEST_F(Orders, FollowTheirPeopleAndDaysWhileTheyAreOpen) {
    TBaseScrollForm& form = stored();
    db1.Execute("UPDATE OrderMaster SET Quantity_Needed = 4 WHERE Order_ID = '" + order + "'"); // as new days do
    // The news names assignments, not the order, and yet the quantity must be read again. It
    // counts as loaded, not as changed.
    recordChanges.Tell("OrderAssignment");
    EXPECT_SOON(shown(form, "pdeQuantity") == "4");
    EXPECT_FALSE(form.AnyChanges());
}

// Nobody is billed for nothing by mistake, and who had the order's rates may follow them.
TEST_F(Orders, AreBilledAtNothingOnlyAfterAQuestion) {
    const QString assignment = one("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL");
    const QString working = one("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '" + assignment + "'");
    // Opens the order anew each time and returns what is stored, so a refused save shows up as the
    // former rates.
    const auto save = [&](const char* regular, const char* overtime) {
        TBaseScrollForm& form = open({.screen = "OM01", .record = working});
        Type(form, "pdnumBillRate", regular);
        Type(form, "pdnumOTBillRate", overtime);
        Click(form, "Save");
        return row("RateRGBill, RateOTBill", working);
    };
    session.answers.expect("people on this order still have the former rates", Answer::No);
    save("29", "44");
    session.answers.expect("The regular bill rate is 0.00", Answer::No);
    // Answering No stores neither zero; 29 and 44 are from the save before.
    EXPECT_EQ(save("0", "0"), "29.0000|44.0000|");
    session.answers.expect("The regular bill rate is 0.00", Answer::Yes);
    session.answers.expect("people on this order still have the former rates", Answer::No); // for double time
    EXPECT_EQ(save("0", "0"), "0.0000|0.0000|");

    const QString where = " WHERE Assignment_ID = '" + assignment + "'";
    // The bill rate of 0 and the missing overtime rate both match the order's present zeros, while
    // 21 and 66 are rates of his own. An end 20 days ahead means that he still works.
    db1.Execute("UPDATE OrderAssignment SET RateRGPay = 21, RateRGBill = 0, RateOTBill = NULL, RateDTBill = 66, End_Actual_Date = "
                "CONVERT(date, GETDATE() + 20)" +
                where); // still works
    // He has the former rate as well but left 60 days ago, so the message must speak of one
    // person, not two.
    db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Actual_Date, RateRGBill) "
                "VALUES ('LEFT0001', '" +
                working + "', '00000001', GETDATE() - 90, GETDATE() - 60, 0)"); // he had them, too
    session.answers.expect("One person on this order still has the former rates:\r\r" +
                               one("SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = "
                                   "(SELECT Employee_ID FROM OrderAssignment" +
                                   where + ")"),
                           Answer::Yes);
    save("30", "45");
    // The 0 and the NULL have followed the order to 30 and 45; 21 and 66 have stayed.
    EXPECT_EQ(db1.Query("SELECT RateRGPay, RateRGBill, RateOTBill, RateDTBill FROM OrderAssignment" + where).joined(0, "|"),
              "21.0000|30.0000|45.0000|66.0000|");

    const QStringList all{"RateRGPay", "RateRGBill", "RateOTPay", "RateOTBill", "RateDTPay", "RateDTBill"};
    const auto ratesOf = [&](const QString& which) { return db1.Query("SELECT " + all.join(", ") + " FROM " + which).joined(0, "|"); };
    QStringList same;
    for (const QString& rate : all) same += rate + " = OM." + rate;
    // Builds "RateRGPay = OM.RateRGPay, ..." for all six, so that this time each rate of the
    // assignment is a former rate of the order.
    db1.Execute("UPDATE OrderAssignment SET " + same.join(", ") +
                " FROM OrderAssignment INNER JOIN OrderMaster OM ON OM.Order_ID = OrderAssignment.Order_ID" + where);
    session.answers.expect("still have the former rates", Answer::Yes);
    TBaseScrollForm& form = open({.screen = "OM01", .record = working});
    int rate = 50;
    // The fields get 51 to 56 in turn, all different, so a rate that lands in the wrong column is
    // noticed. Each regular rate comes before its overtime and double time, which it would
    // otherwise fill in anew.
    for (const char* field : {"pdnumPayRate", "pdnumOTPayRate", "pdnumDTPayRate", "pdnumBillRate", "pdnumOTBillRate", "pdnumDTBillRate"})
        Type(form, field, QString::number(++rate));
    Click(form, "Save");
    EXPECT_EQ(ratesOf("OrderAssignment" + where), ratesOf("OrderMaster WHERE Order_ID = '" + working + "'"));
}

// A colleague has moved the order while a caller of its former division was chosen here.
TEST_F(Orders, TakeNoContactOfADivisionThatTheyHaveLeft) {
    const QString elsewhere = one("SELECT MAX(Division_ID) FROM DivisionMaster"), name = "pdeTakenContactKey";
    db1.Execute("UPDATE CustomerMaster SET DoNotService = 1");
    TBaseScrollForm& form = stored();
    EXPECT_TRUE(form.findChild<QLabel*>("lblService")->text().contains("Do Not Service"));
    // Another contact of the division that the form still shows.
    form.fieldNamed(name)->SetEditText(one("SELECT MAX(Contact_ID) FROM ContactMaster WHERE Contact_ID <> '" +
                                           form.fieldNamed(name)->GetEditText() + "' AND Division_ID = '" + shown(form, "pdeDivisionID") +
                                           "'"));
    // No news is sent, so the form learns of the move only when it saves.
    db1.Execute(QString("UPDATE OrderMaster SET Division_ID = '%1' WHERE Order_ID = '%2'").arg(elsewhere, order));
    // Read after the move and before the save, so any contact written by the save would make a
    // difference.
    const std::string before = row("TakenContactKey", order);
    session.answers.expect("Division ID is now \"" + elsewhere);
    Click(form, "Save");
    EXPECT_EQ(row("TakenContactKey", order), before);
}

TEST_F(Orders, GoToAnotherCustomerOnlyAfterAQuestion) {
    const QString other = one("SELECT MIN(Division_ID) FROM DivisionMaster WHERE Customer_ID <> (SELECT Customer_ID FROM OrderMaster "
                              "WHERE Order_ID = '" +
                              order + "')");
    // A purchase order is required under the order's present profile alone, so the field's
    // required mark tells which customer's rules apply.
    db1.Execute("UPDATE CustomerBillingProfile SET PurchaseOrderRequired = CASE WHEN BillingProfileKey = (SELECT BillingProfileKey FROM "
                "OrderMaster WHERE Order_ID = '" +
                order + "') THEN 1 ELSE 0 END");
    TBaseScrollForm& form = stored();
    session.answers.expect("is also changing this order to a new customer", Answer::No);
    // With No, the former division comes back together with its contact and the required purchase
    // order.
    Type(form, "pdeDivisionID", other);
    EXPECT_EQ(shown(form, "pdeDivisionID"), division);
    EXPECT_NE(shown(form, "pdeTakenContactKey"), "");
    EXPECT_TRUE(form.fieldNamed(u"pdePONumber")->A_QORRequired());
    session.answers.expect("is also changing this order to a new customer", Answer::Yes);
    Type(form, "pdeDivisionID", other);
    EXPECT_EQ(shown(form, "defbillprofile"), one("SELECT BillingProfileKey FROM DivisionMaster WHERE Division_ID = '" + other + "'"));
    EXPECT_EQ(shown(form, "pdeTakenContactKey"), "") << "he belongs to the former division";
    EXPECT_FALSE(form.fieldNamed(u"pdePONumber")->A_QORRequired());
    // An order with such an ID keeps its division: the typed one is refused and the field returns
    // to the value before.
    form.fieldNamed(u"pdeTempBuddyId")->SetEditText("7");
    session.answers.expect("cannot be changed for an order created in TempBuddy");
    Type(form, "pdeDivisionID", division);
    EXPECT_EQ(shown(form, "pdeDivisionID"), other);
}

TEST_F(Orders, StayAsTheyAreWhenTheirDivisionIsTypedAgain) {
    const QString sister = one("SELECT MAX(Division_ID) FROM DivisionMaster WHERE Division_ID <> '" + division + "'");
    // Both divisions are put under the order's customer, so no question about a new customer comes
    // up. The owner isn't the session's user, so an owner replaced along the way would count as a
    // change.
    db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL, Customer_ID = (SELECT Customer_ID FROM OrderMaster WHERE Order_ID = '" +
                order + "') WHERE Division_ID IN ('" + sister + "', '" + division +
                "') UPDATE OrderMaster SET User_Owner = 'GRACE' WHERE Order_ID = '" + order + "'");
    TBaseScrollForm& form = stored();
    const QString caller = shown(form, "pdeTakenContactKey");
    Type(form, "pdeDivisionID", sister);
    EXPECT_NE(shown(form, "pdeTakenContactKey"), caller);
    Type(form, "pdeDivisionID", division);
    // The detour through the other division took another contact; coming back must restore the
    // stored one, and with it a form without changes.
    EXPECT_EQ(shown(form, "pdeTakenContactKey"), caller);
    EXPECT_FALSE(form.AnyChanges());
}

TEST_F(Orders, AreDuplicatedOnceWithAllThatHangsOnThem) {
    Configure(Key::TempOrderDuplicatesHistory, "Yes");
    // Pay codes and skills must go along to the copy. The signed letter, the taker, the TempBuddy
    // ID and the 5 hours must not, so each gets a value that would show if copied.
    db1.Execute("INSERT INTO OrderMasterPayCodes (Order_ID, PayCode, RatePay, RateBill) VALUES ('" + order +
                "', 'HOL', 12, 18) "
                "INSERT INTO OrderSkill (Order_ID, Skill_ID) VALUES ('" +
                order +
                "', 'X1') "
                "UPDATE OrderMaster SET EngageLetterSigned = 1, User_Taken = 'GRACE', TempBuddyId = 7, Start_DateTime = '" +
                DayText(9) + " 08:00', End_Estimate_Date = '" + DayText(13) +
                "', "
                "ScheduleHoursTotal = 5 WHERE Order_ID = '" +
                order +
                "' "
                "UPDATE QORSysConfig SET ValueString = 'Yes' WHERE ConfigKey LIKE '%DefaultRatesToZero'");
    // Two active contacts, those of the order's division first. The first becomes the caller and
    // is then made inactive; the second stays active as supervisor.
    const QStringList contacts =
        db1.Query("SELECT TOP 2 Contact_ID FROM ContactMaster WHERE Inactive = 0 ORDER BY CASE Division_ID WHEN '" + division +
                  "' THEN 0 ELSE 1 END")
            .texts();
    db1.Execute(QString("UPDATE OrderMaster SET TakenContactKey = '%1', SupervisorContactKey = '%2' WHERE Order_ID = '%3' "
                        "UPDATE ContactMaster SET Inactive = 1 WHERE Contact_ID = '%1'")
                    .arg(contacts[0], contacts[1], order));
    TBaseScrollForm& form = stored();
    const QString title = form.windowTitle();
    Type(form, "pdePositionTitle", "Day watch");
    // Cancel must leave the form on the original order.
    session.answers.expect("Changes have not been saved.", Answer::Cancel);
    Click(form, "Duplicate Order");
    EXPECT_EQ(form.PrimaryID(), order);
    // No means that the original isn't saved, yet the typed title goes along: the copy has "Day
    // watch" and the original keeps its own.
    session.answers.expect("Changes have not been saved.", Answer::No);
    session.answers.expect("Order has been duplicated");
    Click(form, "Duplicate Order");
    EXPECT_EQ(form.windowTitle(), "--- Copied from " + title + " ---");
    EXPECT_EQ(shown(form, "lblShort"), "Short 1");
    // The same days as were stored for the original, so start and end don't differ in the
    // comparison below.
    form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
    Type(form, "pdmeEstimateDate", DayText(13));
    session.answers.expect("Informational message 5142");
    Click(form, "Save");
    const QString copy = form.PrimaryID();
    EXPECT_NE(copy, order);
    // User_Taken is whoever copies, the hours are worked out anew from the days (160, not 5), and
    // the pay rate is zero because of the setting stored above.
    EXPECT_EQ(
        row("Status, Quantity_Needed, RateRGPay, TempBuddyId, Quantity_Active_Count, ScheduleHoursTotal, EngageLetterSigned, User_Taken",
            copy),
        "1|1|0.0000|0|0|160.00|0|demo|");
    EXPECT_EQ(row("Position_Title", copy), "Day watch|");
    // Compares the two rows but for the columns named here; an empty result means that nothing
    // else was left behind. A new column that isn't meant to be copied has to join this list.
    EXPECT_EQ(
        Lost(order, copy,
             "Order_ID, Status, Position_Title, User_Taken, Taken_DateTime, TakenContactKey, ScheduleHoursTotal, RateRGPay, RateOTPay, "
             "RateDTPay, RateRGBill, RateOTBill, RateDTBill, Linqo_Posting_Rate_From, Linqo_Posting_Rate_To, QX4GroupID, TempBuddyId, "
             "Quantity_Active_Count, EngageLetterSigned, CreateDatetime, CreateUser, ModifyDatetime"),
        "");
    EXPECT_EQ(row("TakenContactKey, SupervisorContactKey", copy), ('|' + contacts[1] + '|').toStdString()) << "the caller has gone";
    EXPECT_NE(row("Position_Title", order), "Day watch|");
    // Saves the copy a second time: what hangs on the order must not be copied again, as the
    // single pay code, the single skill and the equal history counts show.
    Type(form, "pdePositionTitle", "Night watch");
    Click(form, "Save");
    EXPECT_EQ(db1.Query("SELECT PayCode, RatePay, RateBill FROM OrderMasterPayCodes WHERE Order_ID = '" + copy + "'").joinedRows("|"),
              QStringList("HOL|0.0000|0.0000|"));
    EXPECT_EQ(one("SELECT COUNT(*) FROM OrderSkill WHERE Order_ID = '" + copy + "' AND Skill_ID = 'X1'"), "1");
    const QString entries = "SELECT COUNT(*) FROM History WHERE Order_ID = '%1'";
    // Compared as text, where any count from 1 up sorts after "0".
    EXPECT_GT(one(entries.arg(order)), "0");
    EXPECT_EQ(one(entries.arg(copy)), one(entries.arg(order)));
}

TEST_F(Orders, ForPeopleChosenElsewhereStoreThemselves) {
    SeedMatch seeded;
    // Catches the request that the new order sends on, so the test can see which order and which
    // people it names.
    RegisterRequest<SeedMatch>([&seeded](const SeedMatch& people) { seeded = people; });
    session.answers.expect("Informational message 5142");
    // No Save is clicked: the request itself has to store the order, which the expected message
    // and the row confirm.
    Request(OrderForThem{{.title = "Night shift", .match = "00000003", .all = true}, division});
    // The handler refers to a local variable, so it must be taken out before the test ends.
    RegisterRequest<SeedMatch>({});
    EXPECT_EQ(seeded.match, "00000003");
    // The given title ends up as the job description.
    EXPECT_EQ(row("Schedule, Job_Description, Division_ID", seeded.order),
              ("Standard Order from ZentraMATCH|Night shift|" + division + '|').toStdString());
}
