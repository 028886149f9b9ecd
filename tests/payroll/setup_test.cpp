/*
 * Opens the payroll master screen EM03 for two made-up employees and drives it by keys and clicks,
 * checking the outcome on the form and in the tables. open() gives the form of one employee, or
 * null where the user may not see it. Rights live in the global User and in QORSecurityManager,
 * and the tests change them there. Expected messages are laid into session.answers before the step
 * that brings them up. The last test starts from the Employees fixture instead and reaches the
 * same screen through a directed add.
 */
#include "controls/grid/grid.h"
#include "core/dates.h"
#include "core/sql.h"
#include "database/logs.h"
#include "employees/fixture.h"
#include "payroll/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRegularExpression>

// Two employees, of whom Bea has a payroll master already.
class PayrollSetup : public testing::Test {
protected:
    // session is a member, so it is set up before this body runs and puts rows in through db1. Ann
    // has no payroll master: saving her form makes one, while saving Bea's changes the one she
    // has.
    PayrollSetup() {
        RegisterPayrollScreens();
        User.IsPayrollEdit = User.IsSSNEdit = true;
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000001', 'Ann', 'Lee') "
                    "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000002', 'Bea', 'Moss') "
                    "INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('00000002', '900123456')");
    }

    // A closed form may still be waiting for its deferred deletion. It is deleted first, so that
    // the lookup by ID can't come upon it instead of the new one. Null comes back if the screen
    // didn't open; tests that dereference the result count on having the right to see it.
    TBaseScrollForm* open(const char* employee = "00000001") {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        OpenScreen({.screen = "EM03", .owner = employee});
        return OpenScreenWithID<TBaseScrollForm>("EM03");
    }

    Session session;
};

TEST_F(PayrollSetup, KeepsWhoAnEmployeeIsToTheTaxOffice) {
    const qsizetype log = InternalLog().size();
    TBaseScrollForm& form = *open();
    EXPECT_EQ(form.windowTitle(), "Employee Payroll Master - Ann Lee");
    auto& duplicate = *form.findChild<QLabel*>("lblDuplicateSSN");
    Type(form, "pdmeSSN", "900123456");
    EXPECT_SOON(duplicate.isVisible());
    const QDate grownUp = QDate::currentDate().addYears(-18);
    // With 1 day added he turns 18 tomorrow, so the label shows; with 0 he is 18 today and it
    // goes.
    for (const int days : {1, 0}) {
        Type(form, "pdmeBirthday", DateText(grownUp.addDays(days)));
        EXPECT_EQ_SOON(form.findChild<QLabel*>("LabelUnderage")->isVisible(), days > 0);
    }
    Configure(Key::Under18BirthdayWarning, "No");
    Type(form, "pdmeBirthday", DateText(QDate::currentDate()));
    EXPECT_FALSE(form.findChild<QLabel*>("LabelUnderage")->isVisible()) << "the office takes them on";
    Type(form, "pdmeBirthday", DateText(grownUp));
    // The minus signs are typed but not kept: -2 is stored as 2 and -500 as 500.0000, as the row
    // read below shows.
    Type(form, "pdnumFedExemptions", "-2");
    Type(form, "pdnumW42020DependentClaimAmount", "-500");
    shoot(form, "payroll_master");
    session.answers.expect("There is already an employee with this SSN.");
    Click(form, "Save");
    Type(form, "pdmeSSN", "900654321");
    EXPECT_SOON(!duplicate.isVisible());
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT SocialSecurityNumber, FedExemptions, W42020_DependentClaimAmount FROM EmployeePRMaster WHERE "
                    "Employee_ID = '00000001'"),
              "900654321|2|500.0000|");
    // Finds both numbers, with or without hyphens, by their first six digits: 900, 1, 2, 3 from
    // 900123456 and 900, 6, 5, 4 from 900654321. Only log lines added since the start of the test
    // are searched.
    EXPECT_FALSE(InternalLog().mid(log).join(' ').contains(QRegularExpression("900-?[16][25]-?[34]")));
    EXPECT_EQ(rowOf("EXECUTE ExistEmployeeSSN '900-65-4321', '00000001'"), "0|") << "it is his own";
}

TEST_F(PayrollSetup, HidesWholeNumbersAndStoredMasters) {
    for (const bool right : {false, true}) {
        db1.Execute("UPDATE CFG_UserProfile SET IsFullSSNVisible = " + SQLBit(right) + " WHERE User_ID = 'demo'");
        User.ReadSettings(db1);
        EXPECT_EQ(User.IsSSNEdit, right);
    }
    Define("EXECUTE sp_droprolemember 'CALVANE_SSN', 'demo'"); // whatever his profile says
    // Set to true first, so that the false below can only come from ReadSettings().
    User.IsSSNEdit = true;
    User.ReadSettings(db1);
    EXPECT_FALSE(User.IsSSNEdit);
    db1.Execute(
        "UPDATE EmployeePRMaster SET Gender = 'F', EthnicOrigin = 'X', BirthDate = '1/2/1980', MaritalStatus = 'S', PayGrade = 'A', "
        "CheckHandlingCode = 'MAIL', FedFilingStatus = 'S', EICFilingStatus = 'NONE', FedAdditionalWith = 0, FedEstimatedWith = 0, "
        "FedExemptions = 1, W42020_DependentClaimAmount = 0");
    TBaseScrollForm& form = *open("00000002");
    EXPECT_FALSE(form.fieldNamed(u"pdmeSSN")->isVisible());
    EXPECT_EQ(shown(form, "LabelSSNDisplay"), "***-**-3456");
    Type(form, "pdeUser1", "Safe");
    Click(form, "Save");
    // Saving another field must not write the masked text back: the stored number is still whole,
    // read here through a separate connection.
    TQORDatabase owner;
    owner.ConnectSADSN(session.source(), "demo");
    EXPECT_EQ(owner.Query("SELECT UserDefined1, SocialSecurityNumber FROM EmployeePRMaster").joined(0, "|"), "Safe|900123456|");
    User.IsPayrollEdit = false;
    for (const char* employee : {"00000001", "00000002"}) { // who has none yet doesn't get one from him either
        session.answers.expect("permission which is required to view an employee's payroll master");
        EXPECT_FALSE(open(employee));
    }
}

TEST_F(PayrollSetup, NumbersEmployeesForThePayrollService) {
    Configure(Key::HideADPTab, "No");
    Configure(Key::PayrollType, "adp");
    Configure(Key::ADPCompanyCode, "q7x");
    TBaseScrollForm& form = *open();
    Front(form);
    const auto& generate = *form.findChild<QPushButton*>("pbAutoGenerate");
    EXPECT_FALSE(generate.isEnabled()) << "for nobody whom the service doesn't know";
    // Once Space has ticked the box and Tab has left it, the company code is filled from the
    // setting, in capitals: q7x becomes Q7X.
    form.fieldNamed(u"pdckIsADPActive")->FocusEdit();
    Press(Qt::Key_Space);
    Press(Qt::Key_Tab);
    EXPECT_EQ_SOON(shown(form, "pdeADPCompanyCode"), "Q7X");
    Type(form, "pdeADPCompanyCode", "ZZ9");
    form.fieldNamed(u"pdckIsADPActive")->FocusEdit();
    Press(Qt::Key_Tab);
    EXPECT_EQ(shown(form, "pdeADPCompanyCode"), "ZZ9") << "his own";
    ClickButton(form, "pbAutoGenerate");
    // The first number given is 51, the lowest that the range message below allows, padded with
    // zeros to six digits.
    EXPECT_EQ(shown(form, "pdeADPFileNumber"), "000051");
    EXPECT_FALSE(generate.isEnabled()) << "he has one now";
    // The cases build on each other. A null message means the number is taken, so 777 becomes
    // 000777 and +778 becomes 000778; the two refused entries after that leave 000778 standing,
    // the value from before them.
    const struct {
        const char *typed, *message, *stays;
    } cases[] = {{"777", nullptr, "000777"},
                 {"+778", nullptr, "000778"},
                 {"50", "The file number must be between 51 and 999999.", "000778"},
                 {"12a", "The file number can contain only numbers.", "000778"}};
    for (const auto& [typed, message, stays] : cases) {
        if (message) session.answers.expect(message);
        Type(form, "pdeADPFileNumber", typed);
        const QString left = stays;
        EXPECT_EQ_SOON(shown(form, "pdeADPFileNumber"), left);
    }
    session.answers.expect("cannot be cleared if they are marked as active");
    Type(form, "pdeADPFileNumber", "");
    EXPECT_EQ_SOON(shown(form, "pdeADPFileNumber"), "000778");
    form.fieldNamed(u"pdckIsADPActive")->FocusEdit();
    Press(Qt::Key_Space);
    Type(form, "pdeADPFileNumber", "");
    EXPECT_EQ_SOON(shown(form, "pdeADPFileNumber"), "") << "he isn't any more";
    session.answers.expect("Changes have not been saved", Answer::No);
    form.close();

    // No WHERE is needed, because Bea's is the one master there is: Ann's form was closed without
    // saving. The rule now has to hold for a number that was loaded and not typed.
    db1.Execute("UPDATE EmployeePRMaster SET ADPIsActive = 1, ADPFileNumber = '000999'");
    session.answers.expect("cannot be cleared if they are marked as active");
    TBaseScrollForm& known = *open("00000002");
    Type(known, "pdeADPFileNumber", "");
    EXPECT_EQ_SOON(shown(known, "pdeADPFileNumber"), "000999");
}

// Taxes are stored at once. Those of a master that is given up go with it, but none that were there before.
TEST_F(PayrollSetup, KeepsTheTaxesOfAnEmployee) {
    // Ann starts with one stored local tax, CH, which must outlive her abandoned form. The state
    // IL goes to both employees and is what a new state tax starts from.
    db1.Execute("INSERT INTO CodePRLocal (Code, Description) VALUES ('CH', 'Champaign') "
                "INSERT INTO CodePRFilingStatus (TaxCode, FilingStatus, Description) VALUES ('CH', 'S', 'Single') "
                "INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, FilingStatus) VALUES ('00000001', 'CH', 'S') "
                "UPDATE EmployeeMaster SET StateCode = 'IL'");
    TBaseScrollForm& form = *open();
    {
        const InNextDialog told([](QDialog&) { Press(Qt::Key_F9); }); // before she had a master
        ClickButton(form, "btnEditLocal");
    }
    {
        const InNextDialog state([this](QDialog& dialog) {
            auto& tax = dynamic_cast<TBForm&>(dialog);
            EXPECT_EQ(shown(tax, "pdcbState"), "IL - Illinois") << "where she lives";
            EXPECT_EQ(shown(tax, "pdcbStatus"), "S - Any status") << "the only one of that state";
            // One answer is laid in for the negative amount. F9 comes while the field still has
            // the focus, and queued events are run before the amount is corrected, so a second
            // message would turn up here.
            session.answers.expect("An amount to withhold can't be negative.");
            tax.fieldNamed(u"pdnumAdditionalAmount")->FocusEdit();
            QTest::keyClicks(QApplication::focusWidget(), "-12.5");
            Press(Qt::Key_F9);
            QCoreApplication::processEvents(); // it is said once
            Type(tax, "pdnumAdditionalAmount", "12.5");
            shoot(tax, "state_tax");
            Press(Qt::Key_F9);
        });
        ClickButton(form, "btnAddState");
    }
    EXPECT_EQ(rowOf("SELECT StateCode, FilingStatus, AdditionalAmount, GNIS FROM EmployeePRState"), "IL|S|12.5000|???|");
    {
        const InNextDialog local([this](QDialog& dialog) {
            auto& tax = dynamic_cast<TBForm&>(dialog);
            session.answers.expect("An amount to withhold can't be negative.");
            tax.fieldNamed(u"pdnumAdditionalAmount")->FocusEdit();
            QTest::keyClicks(QApplication::focusWidget(), "-3");
            Press(Qt::Key_F9);
            QCoreApplication::processEvents();
            // CH is refused because its row is already there, which leaves the field empty; CHI is
            // taken.
            tax.fieldNamed(u"pdcbLocal")->SetEditText("CH");
            EXPECT_EQ(shown(tax, "pdcbLocal"), "") << "he has it already";
            tax.fieldNamed(u"pdcbLocal")->SetEditText("CHI");
            for (const auto& [field, text] : {std::pair{"pdckAuto", "1"}, {"pdnumExemptions", "2"}, {"pdnumAdditionalAmount", "3"}})
                tax.fieldNamed(QString(field))->SetEditText(text);
            shoot(tax, "local_tax");
            Press(Qt::Key_F9);
        });
        ClickButton(form, "btnAddLocal");
    }
    EXPECT_EQ(rowOf("SELECT IsAutomatic, Exemptions, AdditionalAmount, Inactive FROM EmployeePRLocal WHERE LocalCode = 'CHI'"),
              "1|2|3.0000|0|");
    {
        const InNextDialog local([](QDialog& dialog) {
            auto& tax = dynamic_cast<TBForm&>(dialog);
            EXPECT_EQ(shown(tax, "pdcbState") + shown(tax, "pdcbStatus"), "IL - IllinoisS - Any status");
            Type(tax, "pdnumDepend", "3");
            Press(Qt::Key_F9);
        });
        ClickButton(form, "btnEditState");
    }
    EXPECT_EQ(form.findChild<TQORGridSQL*>("gridStateTaxes")->CellText("Dependents"), "3");
    shoot(form, "payroll_taxes");
    session.answers.expect("Changes have not been saved", Answer::No);
    form.close();
    // Closing without saving takes back IL and CHI, which were added through this form. Of the
    // local taxes CH alone is left, with a count of 1.
    EXPECT_EQ(rowOf("SELECT (SELECT COUNT(*) FROM EmployeePRState), MIN(LocalCode), COUNT(*) FROM EmployeePRLocal"), "0|CH|1|");

    TBaseScrollForm& stored = *open("00000002");
    {
        const InNextDialog state([](QDialog&) { Press(Qt::Key_F9); });
        ClickButton(stored, "btnAddState");
    }
    // Leaves the form with something unsaved, so that it asks on closing. Answering No drops this
    // text, but the state tax stays, because Bea's master was stored before the form was opened.
    Type(stored, "pdeUser1", "Never mind");
    session.answers.expect("Changes have not been saved", Answer::No);
    stored.close();
    EXPECT_EQ(rowOf("SELECT Employee_ID FROM EmployeePRState"), "00000002|") << "her master is there";
}

TEST_F(PayrollSetup, LetsReadersOnlyLookAtTaxes) {
    db1.Execute("INSERT INTO EmployeePRState (Employee_ID, StateCode, Dependents) VALUES ('00000001', 'IL', 7), ('00000002', 'IL', 3) "
                "UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'EM19'");
    QORSecurityManager.Initialize();
    TBaseScrollForm& form = *open("00000002");
    const auto button = [&](const char* name) { return form.findChild<QPushButton*>(name); };
    EXPECT_FALSE(button("btnAddState")->isVisible() || button("btnDeleteState")->isVisible());
    const InNextDialog tax([](QDialog& dialog) {
        auto& shown = dynamic_cast<TBForm&>(dialog);
        EXPECT_TRUE(shown.fieldNamed(u"pdnumDepend")->IsReadOnly());
        EXPECT_EQ(shown.fieldNamed(u"pdnumDepend")->GetEditText(), "3") << "his own";
        Click(shown, "Close");
    });
    button("btnEditState")->click();
    session.answers.expect("Changes have not been saved", Answer::No);
    form.close();

    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 0 WHERE Object_ID = 'EM19'");
    QORSecurityManager.Initialize();
    // open() flushes deferred deletions as well, but too late here: the form just closed is to be
    // gone before OtherDesk takes the same record.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    const OtherDesk colleague("EmployeePRMaster", "00000002", "demo");
    session.answers.expect("This record is in use by demo.");
    // A record held by a colleague opens all the same, but its taxes can't be touched: two buttons
    // are hidden and btnEditState is disabled, which a reader above could still press.
    TBaseScrollForm& held = *open("00000002");
    for (const char* name : {"btnAddState", "btnDeleteState"}) EXPECT_FALSE(held.findChild<QPushButton*>(name)->isVisible()) << name;
    EXPECT_FALSE(held.findChild<QPushButton*>("btnEditState")->isEnabled());
}

TEST_F(PayrollSetup, KeepsTheMasterOfUnpaidHours) {
    // A timecard in a batch of payroll status 0 counts as unpaid hours; status 9, set further
    // down, ends that.
    db1.Execute("INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus) VALUES (1, 'T', '0', '0') "
                "INSERT INTO AIM_Timecard (TimecardKey, BatchKey, EmployeeKey) VALUES (1, 1, '00000002') "
                "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayAmount) VALUES (1, 'REG', 600)");
    TBaseScrollForm& form = *open("00000002");
    User.IsPayrollView = true;
    const QAction& inquiry = *form.findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", "Inquiry");
    EXPECT_FALSE(inquiry.isEnabled());
    db1.Execute("INSERT INTO PRHist (EmployeeKey, CheckDate) VALUES ('00000002', GETDATE()) "
                "INSERT INTO PRHistEarn (PRHistoryKey, LineKey) SELECT PRHistoryKey, 1 FROM PRHist");
    // The rows were put in straight through SQL, so the open form has to be told; it then enables
    // the inquiry for the employee named.
    recordChanges.Tell("PRHist", "00000002"); // he has been paid
    EXPECT_SOON(inquiry.isEnabled());
    // The check entered above doesn't free the master: the timecard's batch still stands at status
    // 0.
    session.answers.expect("This payroll record is needed: its owner has hours that are not paid yet.");
    Click(form, "Delete");
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9'");
    session.answers.expect("You are about to remove this record.", Answer::Yes);
    Click(form, "Delete");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeePRMaster"), "0|");
}

// A new employee is led on to his payroll master, where his taxes can be entered at once.
TEST_F(Employees, AreLedToTheirPayrollMaster) {
    RegisterPayrollScreens();
    User.IsSSNEdit = true;
    Click(beginDirectedAdd("Grace", "Hopper", {"EM03"}), "Next to Employee Payroll Master");
    // The button of the directed add has opened the screen already, so the form is only looked up
    // by its ID.
    TBForm& payroll = *OpenScreenWithID("EM03");
    EXPECT_TRUE(payroll.findChild<QPushButton*>("btnAddState")->isVisible());
    Type(payroll, "pdmeSSN", "900111222");
    Type(payroll, "pdmeBirthday", "12/09/1986");
    session.answers.expect("Directed add for Grace Hopper has been completed");
    Click(payroll, "Save");
    EXPECT_EQ(rowOf("SELECT SocialSecurityNumber, Gender FROM EmployeePRMaster"), "900111222|X|");
}
