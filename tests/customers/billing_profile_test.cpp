/*
 * Drives the billing profile screen as a user does, by typing, keys and clicks, and compares the
 * database and the fields afterwards. The fixture opens a session, registers the customer screens
 * and adds one customer; add() then stores a profile and leaves its screen open. Messages are
 * announced to session.answers before the step that brings them up. Rows written straight to the
 * database reach an open screen only after F5.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "support/changes.h"
#include "support/person.h"
#include "support/session.h"
#include "support/statements.h"
#include "support/windows.h"

#include <QLabel>
#include <QPushButton>

namespace {

// Somebody looks after how a customer is billed.
class BillingProfiles : public testing::Test {
protected:
    // The session is a member, so it is open before this body runs and db1 has a database to write
    // to. The customer has to exist because each profile opened here names it as its owner.
    BillingProfiles() {
        RegisterCustomerScreens();
        db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Harbor Foods')");
    }

    // Without a key this opens a new profile, with one the stored profile. The result is null if
    // the screen didn't open, which the test of rights relies on.
    static TBaseScrollForm* open(const QString& key = {}) {
        OpenScreen({.screen = "BP03", .record = key, .owner = "00000001"});
        return OpenScreenWithID<TBaseScrollForm>("BP03");
    }
    // Gives the first row with a bar after each field, so a count of none reads "0|" and two empty
    // fields read "||".
    static QString one(const char* sql) { return db1.Query(QString::fromLatin1(sql)).joined(0, "|"); }
    static QString text(TBForm& form, const char* label) { return form.findChild<QLabel*>(QLatin1String(label))->text(); }
    static TQORCheckbox& box(TBForm& form, const char* name) {
        // The cast to a reference throws if the field is no check box, so a changed screen fails
        // here and not later.
        return dynamic_cast<TQORCheckbox&>(*form.fieldNamed(QString::fromLatin1(name)));
    }

    // Stored, and still open.
    static TBaseScrollForm& add() {
        TBaseScrollForm& profile = *open();
        Type(profile, "pdeBillingProfileDescription", "Dock");
        Type(profile, "pdePostal", "60601");
        // F9 stores and keeps the screen open, whereas a click on Save closes it.
        Press(Qt::Key_F9);
        return profile;
    }

    Session session;
};

} // namespace

TEST_F(BillingProfiles, AreAddedChangedAndDeleted) {
    // Has to exist before add(), so that the new profile counts as a change.
    const Changes changes(session.database);
    TBaseScrollForm& profile = add();
    const QString key = profile.PrimaryID();
    ASSERT_FALSE(key.isEmpty());
    EXPECT_EQ(profile.windowTitle(), "Billing Profile - Dock");
    // Only the description and the postal code were typed. City, state, county and country follow
    // from 60601, and the other values are what a new profile starts with.
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new CustomerBillingProfile: BillingProfileKey 00000001, CustomerKey 00000001, ProfileDescription Dock, ProfitCenterKey CHI,
            UserSales demo, PostalCode 60601, GeoLocationKey 60601, City Chicago, StateCode IL, County 17031, Country US,
            Invoice_Delivery_Method PRT, Email_Template_Key 5, InvoiceFormat STD, InvoiceHandlingCode MAIL, InvoiceSortField1 WE,
            InvoiceSortField2 LN, InvoiceSortField3 JOB, StatementCycle M, ACAFee_IsPercentOrAmount A, TaxSchedule NONE, CreditStatus N,
            CreditTerms NET30, FinanceChargeAPR 1.5, BankAccountType C, DunnRating NR, QX4CollectionFormat NONE, TimecardEmployeeFormat N,
            CreateDatetime now, CreateUser demo, ModifyDatetime now)"));
    for (const char* page : {"Details", "Invoicing", "Credit", "Internet"}) {
        profile.openPage(QLatin1String(page));
        shoot(profile, QByteArray("billing_").append(page).constData());
    }

    profile.openPage("Details");
    // Without contacts F2 brings a message instead of an empty list.
    session.answers.expect("This customer has no contacts yet.");
    Front(profile);
    profile.fieldNamed(u"pdeContactName")->FocusEdit();
    Press(Qt::Key_F2);

    session.answers.expect("123,456.0000 is too large a number for \"Markup - Regular\". It has to be below 100,000.0000.");
    Type(profile, "MarkupRG", "123456");
    // Lets the refusal of 123456 finish before the next value is typed over it.
    QCoreApplication::processEvents();
    Type(profile, "MarkupRG", "1.4525");
    Type(profile, "pdeUserDefined4", "Gate 3");
    // Set after the typing, so that only the statements of the save itself are counted.
    const QString start = logMark();
    Click(profile, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 4));
    // The markup keeps its four decimals, and the description from the first save is still there.
    EXPECT_EQ(one("SELECT MarkupRG, UserDefined4, ProfileDescription FROM CustomerBillingProfile"), "1.4525|Gate 3|Dock|");
    // The screen is gone after Save, so deleting has to open the profile again by its key.
    ASSERT_FALSE(OpenScreenWithID("BP03"));

    // Two messages follow one another: the question, which needs a Yes, and the report that it was
    // done.
    session.answers.expect("You are about to remove this record", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(*open(key), "Delete");
    EXPECT_EQ(one("SELECT COUNT(*) FROM CustomerBillingProfile"), "0|");
    EXPECT_FALSE(OpenScreenWithID("BP03"));
}

TEST_F(BillingProfiles, StayWhileADivisionIsBilledByThemOrAnythingIsOwed) {
    TBaseScrollForm& profile = add();
    // Both rows point to the profile just stored: the arg call puts its key in both places marked
    // %1.
    db1.Execute(QString("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, BillingProfileKey) "
                        "VALUES ('00000001', '00000001', 'Dock', '%1') "
                        "INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, Amount) VALUES ('IVC1', '%1', 900)")
                    .arg(profile.PrimaryID()));
    // The refusal counts both reasons, and the screen stays open with the profile.
    session.answers.expect("because of 1 division, 1 invoice. Tick \"Hidden\" instead.");
    Click(profile, "Delete");
    EXPECT_TRUE(OpenScreenWithID("BP03"));
    db1.Execute("UPDATE DivisionMaster SET BillingProfileKey = NULL"); // the next invoices go elsewhere
    // This delete goes past the screen straight to the table, so the database itself has to keep a
    // profile that is still owed for. With the division released, only the invoice is named.
    session.answers.expect("because of 1 invoice.");
    EXPECT_THROW(db1.Execute("DELETE FROM CustomerBillingProfile"), ESQLError);
}

TEST_F(BillingProfiles, OpenOnlyToThoseWhoMayEditThem) {
    TBaseScrollForm& profile = add();
    const QString key = profile.PrimaryID();
    profile.close();
    // Runs the event loop for a moment, so that anything closing has put off is done before the
    // same profile is opened again.
    QTest::qWait(10);
    // The right is withdrawn only after the profile has been stored. From then on the stored
    // profile stays shut, while a new one can still be opened.
    User.IsBillingEdit = false;
    session.answers.expect("not allowed to edit billing profiles");
    EXPECT_FALSE(open(key));
    EXPECT_TRUE(open());
}

TEST_F(BillingProfiles, ShowWhatTheCustomerOwes) {
    TBaseScrollForm& profile = add();
    // Zeros that say nothing are left out, before the point as well as after it: 0.75 shows as
    // "$.75" and 1234.5 as "$1,234.5". Zero alone is written in full, and a minus sign follows the
    // dollar sign.
    const struct {
        const char *balance, *shown;
    } cases[] = {{"1234.5", "$1,234.5"}, {"0.75", "$.75"}, {"0", "$0.00"}, {"1000", "$1,000"}, {"1", "$1"}, {"-0.5", "$-.5"}};
    for (const auto& [balance, shown] : cases) {
        // The old document is deleted first, so the balance is the amount of this one and doesn't
        // add up from case to case.
        db1.Execute(QString("DELETE FROM AR_DOCUMENT INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, "
                            "Amount) VALUES ('IVC0000001', '%1', %2)")
                        .arg(profile.PrimaryID(), QLatin1String(balance)));
        // The document was written behind the screen's back, so the screen has to read its data
        // again.
        Press(Qt::Key_F5);
        EXPECT_EQ(text(profile, "lblOutstandingBalance"), QString("Outstanding Balance: ") + QLatin1String(shown));
    }
}

TEST_F(BillingProfiles, NeedAnAddressForInvoicesByMail) {
    TBaseScrollForm& profile = add();
    auto& method = dynamic_cast<TQORCombo&>(*profile.fieldNamed(u"pdcbDeliveryMethod"));
    // The warning comes when EML is chosen while the address is still blank. Going back to PRT
    // takes away the requirement, and no message is announced for it.
    session.answers.expect("A blank email address will halt any invoice transmission.");
    method.SetItemIndex(method.IndexOfCode("EML"));
    EXPECT_TRUE(profile.fieldNamed(u"pdeInternetSMTPEmail")->A_QORRequired());
    method.SetItemIndex(method.IndexOfCode("PRT"));
    EXPECT_FALSE(profile.fieldNamed(u"pdeInternetSMTPEmail")->A_QORRequired());
}

TEST_F(BillingProfiles, HaveAnInvoiceFieldOnlyAfterTheOneBefore) {
    TBaseScrollForm& profile = *open();
    EXPECT_FALSE(box(profile, "iid2").edit()->isEnabled());
    // The order matters: a box of the second or third pair can be used only once the pair before
    // it has been filled.
    for (const char* name : {"iid1", "inb1", "iid2", "inb2", "iid3", "inb3"}) box(profile, name).SetChecked(true);
    EXPECT_TRUE(box(profile, "inb3").GetChecked());
    // Clearing iid1 empties and disables the second and third pairs, but its neighbour inb1 keeps
    // its tick.
    box(profile, "iid1").SetChecked(false);
    EXPECT_TRUE(box(profile, "inb1").GetChecked());
    for (const char* name : {"iid2", "inb2", "iid3", "inb3"}) {
        EXPECT_FALSE(box(profile, name).GetChecked()) << name;
        EXPECT_FALSE(box(profile, name).edit()->isEnabled()) << name;
    }
}

TEST_F(BillingProfiles, ReplaceTheCompensationCodeByAKnownOne) {
    // WCRate is emptied first, so CA with 8810 is the only known code and 0000 is sure to be
    // unknown.
    db1.Execute("INSERT INTO WCPolicy (WCPolicyKey, DescriptionShort, IsVisible) VALUES ('CA', 'Bay Mutual', 1) "
                "DELETE FROM JobBillRate DELETE FROM WCRate INSERT INTO WCRate (WCPolicyKey, WCCode, DescriptionShort) VALUES "
                "('CA', '8810', 'Clerical')");
    TBaseScrollForm& profile = add();
    const QString key = profile.PrimaryID();
    // One field holds two columns: what stands before the hyphen goes to OverrideWCState and the
    // rest to OverrideWC.
    Type(profile, "pdeWCCode", "CA - 8810");
    EXPECT_EQ(profile.fieldNamed(u"lblWCDescription")->GetEditText(), "Clerical");
    Press(Qt::Key_F9);
    EXPECT_EQ(one("SELECT OverrideWCState, OverrideWC FROM CustomerBillingProfile"), "CA|8810|");

    // Opening the profile again checks the way back: the two columns are joined into one text, and
    // the description is looked up anew.
    TBaseScrollForm& again = *open(key);
    EXPECT_EQ(again.fieldNamed(u"pdeWCCode")->GetEditText(), "CA - 8810");
    EXPECT_EQ(again.fieldNamed(u"lblWCDescription")->GetEditText(), "Clerical");
    session.answers.expect("WCCode code does not exist.");
    Type(again, "pdeWCCode", "CA - 0000");
    // The unknown code is cleared and not put back to the old one, so the next F9 empties both
    // columns.
    EXPECT_EQ(again.fieldNamed(u"pdeWCCode")->GetEditText(), "");
    Press(Qt::Key_F9);
    EXPECT_EQ(one("SELECT OverrideWCState, OverrideWC FROM CustomerBillingProfile"), "||");
}

TEST_F(BillingProfiles, MailInvoicesToNineMoreAtMost) {
    TBaseScrollForm& profile = add();
    // Ten divisions, dock0 to dock9, make one address more than may be chosen.
    for (int i = 0; i < 10; ++i)
        db1.Execute(QString("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, InternetSMTPEmail) "
                            "VALUES ('0000000%1', '00000001', 'Dock', 'dock%1@harbor.test')")
                        .arg(i));
    db1.Execute("UPDATE CustomerBillingProfile SET Invoice_Delivery_Method = 'EML', InternetSMTPEmail "
                "= 'dock1@harbor.test'");
    // Brings the new delivery method and address, written by SQL, into the open screen.
    Press(Qt::Key_F5);
    TQORPanel& recipients = *profile.fieldNamed(u"pdeAdditionalRecipients");
    // The count with the first and last address is enough to tell which nine of the ten are
    // stored. For an empty table MIN and MAX give null, hence "0|||".
    const char* stored = "SELECT COUNT(*), MIN(InternetSMTPEmail), MAX(InternetSMTPEmail) FROM CustomerBillingProfileRecipient";
    const auto pick = [&](std::function<void(TBForm&, TQORCheckListBox&)> work) {
        // Has to be set up before the click, as the dialog appears only then. It stays alive
        // through the wait below, which runs the event loop.
        const InNextDialog next([&](QDialog& dialog) {
            auto& list = *dialog.findChild<TQORCheckListBox*>();
            EXPECT_EQ(list.count(), 10);
            // The key presses go to whatever has the focus, so the list needs it before the work
            // starts.
            list.setFocus();
            work(dynamic_cast<TBForm&>(dialog), list);
        });
        profile.findChild<QPushButton*>("cmdRecipients")->click();
        QTest::qWait(50);
    };

    pick([&](TBForm& dialog, TQORCheckListBox& list) {
        // Ticks all ten, one too many: Save is refused, nothing is stored and the dialog stays
        // open for a second try.
        Press(Qt::Key_A, Qt::ControlModifier);
        session.answers.expect("More than 9 additional recipients have been selected.");
        Click(dialog, "Save");
        EXPECT_EQ(one(stored), "0|||");
        list.clearSelection();
        // Only dock0 is selected now, so Ctrl+T turns over that one tick and leaves nine.
        list.item(0)->setSelected(true);
        // The click on Save has moved away from the list, so it needs the focus again before the
        // next key.
        list.setFocus();
        Press(Qt::Key_T, Qt::ControlModifier);
        shoot(dialog, "billing_recipients");
        Click(dialog, "Save");
    });
    EXPECT_EQ(one(stored), "9|dock1@harbor.test|dock9@harbor.test|");
    EXPECT_TRUE(recipients.GetEditText().startsWith("dock1@harbor.test;dock2@harbor.test;"));
    profile.openPage("Invoicing");
    shoot(profile, "billing_mailed");

    pick([](TBForm& dialog, TQORCheckListBox& list) {
        // The nine stored addresses are ticked again when the dialog opens. Ctrl+U takes all ticks
        // away, and saving none deletes the stored rows.
        EXPECT_EQ(list.CheckedCount(), 9);
        Press(Qt::Key_U, Qt::ControlModifier);
        Click(dialog, "Save");
    });
    EXPECT_EQ(one(stored), "0|||");
}

TEST_F(BillingProfiles, TakeContactsAndCodesFromLists) {
    // Each list is given a single row, so a double click can only pick that one.
    db1.Execute(
        "INSERT INTO WCPolicy (WCPolicyKey, DescriptionShort, IsVisible) VALUES ('CA', 'Bay Mutual', 1) "
        "DELETE FROM JobBillRate DELETE FROM WCRate INSERT INTO WCRate (WCPolicyKey, WCCode, DescriptionShort) VALUES ('CA', '8810', "
        "'Clerical') "
        "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000001', '00000001', "
        "'Dock') "
        "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, InternetSMTPEmail) "
        "VALUES ('00000001', '00000001', 'Ann', 'Lee', 'ann@harbor.test')");
    TBaseScrollForm& profile = add();
    // Opens the list of a field with F2 and takes its current row. The window is brought to the
    // front first, because the field can take keys only in the active window.
    const auto lookUp = [&profile](QStringView field) {
        // The grid's signal is sent directly, which spares finding a place to click. As above,
        // this has to wait ready before the key that opens the dialog.
        const InNextDialog next([](QDialog& list) { Q_EMIT list.findChild<TQORGridSQL*>()->doubleClicked(); });
        Front(profile);
        profile.fieldNamed(field)->FocusEdit();
        Press(Qt::Key_F2);
        QTest::qWait(50);
    };
    lookUp(u"pdeContactName");
    lookUp(u"pdeWCCode");
    profile.fieldNamed(u"pdnumAmount")->SetEditText("2.5");
    // Turning the amount into a percentage must not change it: 2.5 is shown as 2.50 before and
    // after, and stored as 2.5000 with P in place of the usual A.
    box(profile, "rbPercent").SetChecked(true);
    EXPECT_EQ(profile.fieldNamed(u"pdnumAmount")->GetEditText(), "2.50");
    Click(profile, "Save");
    // Choosing the contact has filled in the email address as well, and choosing the code has
    // brought its state.
    EXPECT_EQ(one("SELECT ContactName, InternetSMTPEmail, OverrideWCState, OverrideWC, ACAFee_Amount, "
                  "ACAFee_IsPercentOrAmount "
                  "FROM CustomerBillingProfile"),
              "Ann Lee|ann@harbor.test|CA|8810|2.5000|P|");
}
