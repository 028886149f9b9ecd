/*
 * Works the division screen as a user would and checks the fields, the messages and the rows of
 * DivisionMaster. The fixture settles on one division with its customer and billing profile; tests
 * alter the database first, then open the form, since much is read on opening. Several tests move
 * the division to another customer and back, because customer, billing profile and branch depend
 * on each other. Expected messages and dialog handlers are set up before the action that brings
 * them up.
 */
#include "controls/fields/combo.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QLabel>

namespace {

const QString divisionScreen = "DV02";

// An agency at work; `home` is one of its divisions.
class Divisions : public testing::Test {
protected:
    Divisions() {
        RegisterCustomerScreens();
        // An alert puts up a dialog when its division is opened, which would get in the way of
        // tests that are about something else. The test of alerts sets its own.
        db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL"); // some of the demo have one
    }

    TBaseScrollForm& open(const Opening& opening) {
        // Finishes pending deleteLater() calls, so that the lookup by screen ID does not meet a
        // form that was closed before.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!OpenScreen(opening) || !OpenScreenWithID(divisionScreen)) throw std::runtime_error("No division opened.");
        return *OpenScreenWithID<TBaseScrollForm>(divisionScreen);
    }
    TBaseScrollForm& division(const QString& id) { return open({.screen = divisionScreen, .record = id}); }
    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString::fromLatin1(field))->GetEditText(); }
    // Gives the bare value, whereas column() below puts a bar after each column. Comparisons with
    // column() therefore need the extra bar at the end.
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    static QString column(const QString& id, const char* columns) {
        return db1.Query(QString("SELECT %1 FROM DivisionMaster WHERE Division_ID = '%2'").arg(QLatin1String(columns), id)).joined(0, "|");
    }

    DemoSession session;
    // The next two queries use `home`, so it must stay above them.
    const QString home = one("SELECT MIN(Division_ID) FROM DivisionMaster");
    const QString customer = one(QString("SELECT Customer_ID FROM DivisionMaster WHERE Division_ID = '%1'").arg(home));
    const QString profile = one(QString("SELECT BillingProfileKey FROM DivisionMaster WHERE Division_ID = '%1'").arg(home));
};

} // namespace

// It begins with what is known of the customer and of who adds it.
TEST_F(Divisions, AreAddedToACustomer) {
    db1.Execute(QString("UPDATE CustomerMaster SET Industry_Code = '205' WHERE Customer_ID = '%1'").arg(customer));
    // Finds a postal code that stands for a single location. A code shared by several would not
    // settle which place is meant when it is typed.
    const auto placeIn = [](const char* state) {
        return one(QString("SELECT MIN(PostalCode) FROM CodeGeoLocation OWN WHERE StateCode = '%1' AND NOT EXISTS (SELECT * FROM "
                           "CodeGeoLocation WHERE PostalCode = OWN.PostalCode AND GeoLocationKey <> OWN.GeoLocationKey)")
                       .arg(QLatin1String(state)));
    };
    const QString place = placeIn("WI");
    TBaseScrollForm& master = open({.screen = divisionScreen});
    Type(master, "pdeCustomer_ID", customer);
    Type(master, "pdeDivision_Name", "Dock 9");
    Type(master, "DefBillProfile", profile);
    // The state follows the postal code each time as long as nobody has chosen it. WI comes last
    // because `place`, which is expected in the saved row, is the code from there.
    for (const char* state : {"TX", "WI"}) {
        Type(master, "pdePostal", placeIn(state));
        EXPECT_TRUE(shown(master, "pdcbState").startsWith(state)) << "work is taxed where it is done";
    }
    session.answers.expect("has been successfully added");
    Click(master, "Save");

    const QString id = master.PrimaryID();
    EXPECT_TRUE(master.windowTitle().endsWith(" - Dock 9")) << master.windowTitle().toStdString();
    // join() puts bars only between the values, so the last one brings its own, as column() ends
    // with a bar.
    EXPECT_EQ(
        column(id, "Customer_ID, Division_Name, Industry_Code, User_Service, User_Sales, Branch_ID, PostalCode, Is_Hidden, TempBuddyUUID"),
        QStringList({customer, "Dock 9", "205", User.ID, User.ID, User.branch_id, place, "0", "0|"}).join(u'|'));
    EXPECT_NE(column(id, "GeoLocationKey"), "0|");
    EXPECT_FALSE(master.AnyChanges());
    // Once the state is set by hand, a postal code from Texas must leave it alone.
    master.fieldNamed(u"pdcbState")->SetEditText("IN");
    Type(master, "pdePostal", placeIn("TX"));
    EXPECT_TRUE(shown(master, "pdcbState").startsWith("IN")) << "somebody has chosen it";
    Click(master, "Save");
    master.close();
}

// A stage of the pipeline allows only some probabilities.
TEST_F(Divisions, AreAsProbableAsTheirStageAllows) {
    // The first update has no WHERE, so the limits of 10 and 50 hold whatever stage the division
    // is in. The 20 lies between them and shows below that a refused save wrote nothing.
    db1.Execute(QString("UPDATE CodeOrderPipelineStage SET Probability_Min = 10, Probability_Max = 50 "
                        "UPDATE DivisionMaster SET Pipeline_Probability = 20 WHERE Division_ID = '%1'")
                    .arg(home));
    TBaseScrollForm& master = division(home);
    // The nearest values beyond either limit. The 50 saved afterwards shows that the upper limit
    // itself is allowed.
    for (const QString outside : {"9", "51"}) {
        Type(master, "pdneSalesPipelineProbability", outside);
        session.answers.expect("The probability entered (" + outside + ')');
        Click(master, "Save");
        EXPECT_EQ(column(home, "Pipeline_Probability"), "20|");
    }
    Type(master, "pdneSalesPipelineProbability", "50");
    Click(master, "Save");
    EXPECT_EQ(column(home, "Pipeline_Probability"), "50|");
}

TEST_F(Divisions, AreBilledByTheirCustomersProfile) {
    const QString other = one(QString("SELECT MIN(Customer_ID) FROM CustomerMaster WHERE Customer_ID <> '%1'").arg(customer));
    // Leaves one document in the whole table: 1254.50 less 20.00 paid gives the balance of
    // 1,234.50 expected below.
    db1.Execute(QString("DELETE FROM AR_DOCUMENT INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, "
                        "Amount, PaidAmount, PaidDate) "
                        "VALUES ('IVC0000001', '%1', 1254.5, 20, '2026-03-01')")
                    .arg(profile));
    TBaseScrollForm& master = division(home);
    auto& summary = *master.findChild<QLabel*>("lblReceivableSummary");
    EXPECT_EQ(summary.text(), "Balance $1,234.50, last payment 03/01/2026");
    EXPECT_TRUE(summary.toolTip().contains("Last payment: $20.00"));
    for (const char* page : {"Calendar", "Main"}) {
        master.openPage(QLatin1String(page));
        shoot(master, page);
    }

    // A profile belongs to one customer, so another customer empties it and the summary with it.
    // Going back brings the old profile and balance again, and the form counts as unchanged.
    Type(master, "pdeCustomer_ID", other);
    EXPECT_EQ(shown(master, "DefBillProfile"), "");
    EXPECT_EQ(summary.text(), "Select Billing Profile");
    Type(master, "pdeCustomer_ID", customer); // after all
    EXPECT_FALSE(master.AnyChanges());
    EXPECT_EQ(summary.text(), "Balance $1,234.50, last payment 03/01/2026");
    Type(master, "pdeCustomer_ID", other);
    // The old customer's profile can be typed here; it is the save that turns it down.
    Type(master, "DefBillProfile", profile);
    session.answers.expect("belongs to another customer");
    Click(master, "Save");
    const QString othersProfile =
        one(QString("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey = '%1'").arg(other));
    {
        // The handler must be in place before F2, because the dialog it answers opens during that
        // key press. F9 picks in the dialog, and the block ends the handler's life before other
        // dialogs can come.
        const InNextDialog pick([](QDialog& profiles) { QTest::keyClick(&profiles, Qt::Key_F9); });
        master.fieldNamed(u"DefBillProfile")->FocusEdit();
        Press(Qt::Key_F2);
    }
    EXPECT_EQ(shown(master, "DefBillProfile"), othersProfile);
    EXPECT_NE(summary.text(), "Select Billing Profile");
    // Only a real change of customer empties the profile; entering the same one keeps it.
    Type(master, "pdeCustomer_ID", other); // the same again
    EXPECT_EQ(shown(master, "DefBillProfile"), othersProfile);

    // Another branch matters only where each has its own tax number.
    const QString branch = one(QString("SELECT MIN(Branch_ID) FROM CFG_BranchProfile WHERE Branch_ID <> "
                                       "(SELECT ProfitCenterKey FROM CustomerBillingProfile WHERE BillingProfileKey = '%1')")
                                   .arg(othersProfile));
    db1.Execute(QString("UPDATE CFG_BranchProfile SET PRTaxGroupKey = 'OTHER' WHERE Branch_ID = '%1'").arg(branch));
    auto& box = dynamic_cast<TQORCombo&>(*master.fieldNamed(u"pdcbBranch_ID"));
    const QString before = box.GetCDCode();
    for (const bool separate : {false, true}) {
        Configure(Key::SeparateEINS, separate ? "Yes" : "No");
        // Goes back to the first branch, since the round before left the box on the other one and
        // setting that again would be no change.
        box.SetEditText(before);
        if (separate) session.answers.expect("Please select a new billing profile");
        box.SetEditText(branch);
        // With the setting off the profile survives the new branch; with it on, the profile is
        // emptied and a message asks for another.
        EXPECT_EQ(shown(master, "DefBillProfile").isEmpty(), separate);
        EXPECT_EQ(summary.text() == "Select Billing Profile", separate);
    }
    session.answers.expect("Changes", Answer::No);
    master.close();
    // Nothing typed above may have reached the table: the one save was refused and the closing
    // question was answered with No.
    EXPECT_EQ(column(home, "Customer_ID, BillingProfileKey"), customer + u'|' + profile + u'|');
}

TEST_F(Divisions, TellWhoGoesWithThemToAnotherCustomer) {
    // Taken from the billing profiles rather than the customers, so that the other customer surely
    // has a profile to be typed below.
    const QString other = one(QString("SELECT MIN(CustomerKey) FROM CustomerBillingProfile WHERE CustomerKey <> '%1'").arg(customer));
    QWidget lists;
    QSet<QString> told;
    const QSet<QString> all{"DivisionMaster", "OrderMaster", "OrderAssignment", "ContactMaster", "Planner"};
    // The name is captured by value because the callbacks outlive the loop; `told` is shared by
    // all of them.
    for (const QString& table : all) recordChanges.Listen(&lists, table, [&told, table](const QString&, QObject*) { told.insert(table); });
    TBaseScrollForm& renamed = division(home);
    Type(renamed, "pdeDivision_Name", "Docks");
    Click(renamed, "Save");
    // A new name concerns the division alone. The set must hold just this table, so a notice for
    // orders or contacts would show up here.
    EXPECT_EQ_SOON(told, QSet<QString>{"DivisionMaster"});

    TBaseScrollForm& master = division(home);
    Type(master, "pdeCustomer_ID", other);
    Type(master, "DefBillProfile",
         one(QString("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey = '%1'").arg(other)));
    Click(master, "Save");
    EXPECT_EQ(column(home, "Customer_ID"), other + u'|');
    // A new customer reaches the orders, assignments, contacts and planner items too. The set was
    // not cleared, but its one entry is among those expected.
    EXPECT_EQ_SOON(told, all);
}

// It may have been sent to the time-sheet service while it was open.
TEST_F(Divisions, KeepTheirCustomerInTempBuddy) {
    const QString other = one(QString("SELECT MIN(Customer_ID) FROM CustomerMaster WHERE Customer_ID <> '%1'").arg(customer));
    TBaseScrollForm& master = division(home);
    // The form was opened before this, so what it has loaded still says that the customer may
    // change. The refusal has to come from a fresh look at the table.
    Define(QString("UPDATE DivisionMaster SET TempBuddyUUID = 7 WHERE Division_ID = '%1'").arg(home)); // by a colleague
    session.answers.expect("The customer cannot be changed");
    Type(master, "pdeCustomer_ID", other);
    EXPECT_EQ(shown(master, "pdeCustomer_ID"), customer);
    EXPECT_FALSE(master.AnyChanges());
    master.close();
    TBaseScrollForm& again = division(home);
    // Opened with the number already there, the field is locked from the start and no message is
    // needed.
    EXPECT_TRUE(again.fieldNamed(u"pdeCustomer_ID")->IsReadOnly());
    again.close();
}

TEST_F(Divisions, AreDeletedUnlessSomebodyNeedsThem) {
    // Borrows customer and branch from `home` to be a valid division, but nothing refers to it, so
    // it can be deleted.
    db1.Execute(QString("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Branch_ID) "
                        "SELECT 'ZZ000001', Customer_ID, 'Empty', Branch_ID FROM DivisionMaster WHERE Division_ID = '%1'")
                    .arg(home));
    for (const QString& id : {home, QString("ZZ000001")}) {
        const bool needed = id == home;
        TBaseScrollForm& master = division(id);
        // Only the division that can go gets the question, and its answer must be queued before
        // the success message.
        if (!needed) session.answers.expect("Any related Targeted Skill items.", Answer::Yes);
        session.answers.expect(needed ? "This division can't be deleted because of" : "Delete successful");
        Click(master, "Delete");
        EXPECT_EQ(master.isVisible(), needed);
        EXPECT_EQ(column(id, "Division_ID").isEmpty(), !needed);
        // The deletion has closed the other form itself.
        if (needed) master.close();
    }
}

TEST_F(Divisions, SayFirstWhatMustBeSeen) {
    db1.Execute(QString("UPDATE DivisionMaster SET Alert_Message = 'Call first' WHERE Division_ID = '%1'").arg(home));
    bool seen = false;
    // Set up before opening, as the alert may appear at any moment from then on. Rejecting it
    // keeps the dialog from holding up the test.
    const InNextDialog alert([&seen](QDialog& dialog) {
        seen = true;
        dialog.reject();
    });
    TBaseScrollForm& master = division(home);
    // The alert need not be there yet when the form is returned, so the test waits for it.
    EXPECT_TRUE(QTest::qWaitFor([&seen] { return seen; }));
    // Here a dialog is the failure. It is still rejected, so that the test goes on instead of
    // hanging in it.
    InNextDialog again([](QDialog& dialog) {
        ADD_FAILURE() << "He has seen it.";
        dialog.reject();
    });
    division(home); // which is open
    // Leaves a wrongly repeated alert time to appear; without the pause the test would pass too
    // early.
    QTest::qWait(50);
    // No dialog is to come, so the waiting handler is withdrawn before closing the form.
    again.Forget();
    master.close();
}
