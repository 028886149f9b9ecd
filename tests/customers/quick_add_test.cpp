/*
 * Adds customers through the short form that makes a customer, a division, a billing profile and,
 * if wanted, a contact in one save. open() fills in what the tests share, saveAndContinue()
 * answers the dialog that asks where to go next, and stored() counts what has come into the four
 * tables. The screens that follow are only noted in opened, and the key which the form reports
 * ends up in told. The tests cover a full save, one without a contact, a failing one, the
 * hand-over to a caller and the search for duplicates.
 */
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "support/changes.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QLabel>
#include <QRadioButton>

void RegisterQuickAdd(); // alone, since the screens that follow it are played

namespace {

// Somebody adds a customer who has called.
class NewCustomers : public testing::Test {
protected:
    NewCustomers() { RegisterQuickAdd(); }

    // Throws where the form is missing, since a reference to nothing can't be returned. The
    // apostrophe in the name would end a string in SQL if it weren't doubled or passed as a
    // parameter.
    TBaseScrollForm& open() {
        OpenScreen({.screen = "CM05", .added = [this](const QString& key) { told = key; }});
        auto* screen = OpenScreenWithID<TBaseScrollForm>("CM05");
        if (!screen) throw std::runtime_error("Not opened.");
        Type(*screen, "pdeCustomer_Name", "O'Hara Foods");
        Type(*screen, "pdeDivision_Name", "Dock");
        Type(*screen, "pdeIndustry_Code", "205");
        Type(*screen, "pdeAddress1", "1 Pier");
        Type(*screen, "pdePostal", "60601");
        return *screen;
    }
    // The answer to the dialog has to be ready before Save is clicked. It picks the choice with
    // exactly the given caption and confirms with Return; the wait then lets the next screen be
    // opened.
    static void saveAndContinue(TBaseScrollForm& screen, const char* with) {
        const InNextDialog next([with](QDialog& dialog) {
            shoot(dialog, "new_customer_added");
            for (auto* choice : dialog.findChildren<QRadioButton*>())
                if (choice->text() == QLatin1String(with)) choice->click();
            Press(Qt::Key_Return);
        });
        Click(screen, "Save");
        QTest::qWait(50);
    }
    static QString one(const char* sql) { return db1.Query(QString::fromLatin1(sql)).joined(0, "|"); }
    // Customers, billing profiles, divisions and contacts, in this order: "1|1|1|0|" is a customer
    // without a contact.
    static QString stored() {
        return one("SELECT (SELECT COUNT(*) FROM CustomerMaster), (SELECT COUNT(*) FROM CustomerBillingProfile), "
                   "(SELECT COUNT(*) FROM DivisionMaster), (SELECT COUNT(*) FROM ContactMaster)");
    }

    Session session;
    // Has to be there before a save, or the next screen would not be noted.
    Opened opened{{"CM02", "CT03"}};
    QString told;
};

} // namespace

TEST_F(NewCustomers, GetADivisionABillingProfileAndAContact) {
    const Opened letters({"WELCOMELETTER"});
    // Made before the form is opened, so that the comparison shows everything the save adds.
    const Changes changes(session.database);
    QWidget lists;
    QStringList heard;
    // The listener takes the name of the table by value, because the loop variable has moved on by
    // the time it is called.
    for (const char* table : {"CustomerMaster", "DivisionMaster", "CustomerBillingProfile", "ContactMaster"})
        recordChanges.Listen(&lists, table, [&heard, table](const QString& key, QObject*) { heard += table + key; });
    TBaseScrollForm& screen = open();
    Type(screen, "pdeFirst_Name", "Ann");
    Type(screen, "pdeLast_Name", "Lee");
    Type(screen, "pdleEmail", "ann@ohara.test");
    Type(screen, "pdmePhone", "3125550100");
    Type(screen, "pdnumCreditLimit", "12500.5");
    shoot(screen, "new_customer");
    saveAndContinue(screen, "Customer Master");

    EXPECT_FALSE(OpenScreenWithID("CM05"));
    // The order in which the tables report is left open; what counts is that each of them reports
    // its key once.
    heard.sort();
    EXPECT_EQ(heard,
              QStringList({"ContactMaster00000001", "CustomerBillingProfile00000001", "CustomerMaster00000001", "DivisionMaster00000001"}));
    // The registration code is cut out first, so its value isn't checked. The rest shows what is
    // derived from little typing: 60601 brings Chicago, IL and the county, the address goes to the
    // contact, the profile and the division, and the profile is named after customer and division.
    EXPECT_EQ(changes.text({{"WebRegistrationCode \\S+, ", ""}}), unwrapped(R"(
        new ContactMaster: Contact_ID 00000001, Division_ID 00000001, First_Name Ann, Last_Name Lee, UserOwner demo, IsPrimaryContact 1,
            Phone 3125550100, InternetSMTPEmail ann@ohara.test, Address1 1 Pier, PostalCode 60601, GeoLocationKey 60601, City Chicago,
            StateCode IL, County 17031, Country US, Best_Call_Time ANY, Auto_Planning N, CreateDatetime now, CreateUser demo,
            ModifyDatetime now
        new CustomerBillingProfile: BillingProfileKey 00000001, CustomerKey 00000001, ProfileDescription O'Hara Foods - Dock,
            ProfitCenterKey CHI, UserSales demo, ContactName Ann Lee, Address1 1 Pier, PostalCode 60601, GeoLocationKey 60601,
            City Chicago, StateCode IL, County 17031, Country US, Phone 3125550100, InternetSMTPEmail ann@ohara.test,
            Invoice_Delivery_Method PRT, InvoiceFormat STD, InvoiceHandlingCode MAIL, InvoiceSortField1 WE, InvoiceSortField2 JOB,
            InvoiceSortField3 LN, StatementCycle M, ACAFee_IsPercentOrAmount A, TaxSchedule NONE, CreditStatus N, CreditTerms NET30,
            CreditLimit 12500.5, FinanceChargeAPR 1.5, BankAccountType C, DunnRating NR, QX4CollectionFormat NONE,
            TimecardEmployeeFormat N, CreateDatetime now, CreateUser demo, ModifyDatetime now
        new CustomerMaster: Customer_ID 00000001, Customer_Name O'Hara Foods, Business_Entity C, Industry_Code 205, Workforce_Size A,
            InternetSMTPEmail ann@ohara.test, CreateDatetime now, CreateUser demo, ModifyDatetime now
        new DivisionMaster: Division_ID 00000001, Customer_ID 00000001, Division_Name Dock, Branch_ID CHI, BillingProfileKey 00000001,
            User_Service demo, User_Sales demo, Sales_Level P, Industry_Code 205, Pipeline_Stage LED, Address1 1 Pier, PostalCode 60601,
            GeoLocationKey 60601, City Chicago, StateCode IL, County 17031, Country US, Phone 3125550100,
            InternetSMTPEmail ann@ohara.test, StateTaxCode IL, CreateDatetime now, CreateUser demo, ModifyDatetime now)"));
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].screen, "CM02");
    EXPECT_EQ(opened[0].record, told);
    // The query's text ends in a bar, which is taken off before it is compared with the key.
    EXPECT_EQ(told, one("SELECT Customer_ID FROM CustomerMaster").chopped(1));
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0].context + letters[0].owner + u' ' + letters[0].detail, "CT00000001 CALVANE");
}

// Contact Master is chosen although no contact was made, so that screen is opened without a record
// and gets the new division as its owner.
TEST_F(NewCustomers, MayComeWithoutAContact) {
    // Set before the form is opened. With it the customer carries the user's branch, which is
    // absent from the customer in the test before.
    Configure(Key::UsesPEO, "Yes");
    TBaseScrollForm& screen = open();
    screen.fieldNamed(u"pdcbAddContactInformation")->SetEditText("0");
    saveAndContinue(screen, "Contact Master");

    EXPECT_EQ(stored(), "1|1|1|0|");
    EXPECT_EQ(one("SELECT Branch_ID FROM CustomerMaster").chopped(1), User.branch_id);
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, "");
    EXPECT_EQ(opened[0].owner, one("SELECT Division_ID FROM DivisionMaster").chopped(1));
}

TEST_F(NewCustomers, AreStoredWholeOrNotAtAll) {
    TBaseScrollForm& screen = open();
    // The names of the contact are still empty here, and as long as a contact is wanted the save
    // is refused.
    session.answers.expect("is required");
    Click(screen, "Save");

    Type(screen, "pdeFirst_Name", "Ann");
    Type(screen, "pdeLast_Name", "Lee");
    // Without this procedure the save breaks at the division. The four zeros then show that no
    // part of it has stayed, and the typed name is still there for another try.
    Define("DROP PROCEDURE DIVISIONMASTER_BASIC_INSERT");
    session.answers.expect("DIVISIONMASTER_BASIC_INSERT");
    Click(screen, "Save");
    EXPECT_EQ(stored(), "0|0|0|0|");
    EXPECT_EQ(screen.fieldNamed(u"pdeFirst_Name")->GetEditText(), "Ann");

    // The same when it is saved because it is being closed: it stays, and asks again.
    session.answers.expect("Changes", Answer::Yes);
    // Yes to the question saves, which fails as before, and therefore the form must refuse to
    // close. Only the No further down gives up what was typed.
    session.answers.expect("DIVISIONMASTER_BASIC_INSERT");
    screen.close();
    EXPECT_TRUE(screen.isVisible());
    session.answers.expect("Changes", Answer::No);
    screen.close();
    EXPECT_FALSE(OpenScreenWithID("CM05"));
    EXPECT_TRUE(opened.isEmpty());
}

// Who creates an order for people he has found goes on with the division.
TEST_F(NewCustomers, AreHandedToWhoAsksForADivision) {
    // With this detail the form reports the key of the division instead of the customer's, asks
    // nothing after the save and opens no further screen.
    OpenScreen({.screen = "CM05", .detail = "DIVISION", .added = [this](const QString& key) { told = key; }});
    auto& screen = *OpenScreenWithID<TBaseScrollForm>("CM05");
    screen.fieldNamed(u"pdePostal")->hide(); // as an office may have it
    for (const auto& [field, text] : {std::pair{"pdeCustomer_Name", "Pier"},
                                      {"pdeDivision_Name", "Dock"},
                                      {"pdeIndustry_Code", "205"},
                                      {"pdeFirst_Name", "Ann"},
                                      {"pdeLast_Name", "Lee"}})
        Type(screen, field, text);
    Click(screen, "Save");
    // The key may arrive after Save has returned, so it is waited for.
    EXPECT_TRUE(QTest::qWaitFor([this] { return !told.isEmpty(); }));
    EXPECT_EQ(told + '|', one("SELECT Division_ID FROM DivisionMaster"));
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(NewCustomers, AreFoundBeforeTheyComeTwice) {
    TBaseScrollForm& first = open();
    for (const auto& [field, text] :
         {std::pair{"pdeFirst_Name", "Ann"}, {"pdeLast_Name", "Lee"}, {"pdmePhone", "3125550100"}, {"pdleEmail", "ann@ohara.test"}})
        Type(first, field, text);
    saveAndContinue(first, "Customer Master");
    // Gives the stored customer a second name to be found by, which has nothing in common with the
    // first.
    db1.Execute("UPDATE CustomerMaster SET Legal_Name = 'Pier 1 Holding'");

    TBaseScrollForm& screen = open();
    const auto* warning = screen.findChild<QLabel*>("lblOnFile");
    const struct {
        const char *field, *text, *reason;
    } cases[] = {
        {"pdeCustomer_Name", "OHara Foods, Inc.", "similar name"},
        {"pdeCustomer_Name", "o'hara", "similar name"},
        {"pdeCustomer_Name", "Pier 1 Holding LLC", "legal name Pier 1 Holding"},
        {"pdeCustomer_Name", "Foods of Ohio", ""},
        {"pdleEmail", "ann@ohara.test", "same e-mail address"},
        {"pdleEmail", "", ""},
        {"pdmePhone", "3125550100", "same telephone"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.text);
        Type(screen, one.field, one.text);
        // isHidden tells whether the label itself was hidden, whatever the state of the window
        // around it.
        EXPECT_EQ(warning->isHidden() ? "" : warning->text(),
                  *one.reason ? QString("Already on file: O'Hara Foods (%1)").arg(one.reason) : "");
    }
    Type(screen, "pdeFirst_Name", "Ann");
    Type(screen, "pdeLast_Name", "Lee");
    Type(screen, "pdmePhone", "");
    EXPECT_TRUE(warning->isHidden());
    db1.Execute("UPDATE CustomerMaster SET Customer_Name = 'Foods of Ohio'"); // a colleague's
    // The name in the form was looked up before the colleague's change made it a duplicate, so the
    // save has to look again. After the No the counts are still those of the first customer.
    session.answers.expect("Add a new customer anyway?", Answer::No);
    Click(screen, "Save");
    EXPECT_EQ(stored(), "1|1|1|1|");
}
