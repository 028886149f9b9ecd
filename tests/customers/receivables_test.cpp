/*
 * Follows what customers owe and pay through the summary, the aging, the purchase orders and the
 * bank of a billing profile. A summary is opened for an owner whose kind the context tells: CM for
 * a customer, BP for a billing profile, DV for a division. Dialogs are served by an InNextDialog
 * that has to be in place before the step which opens them, and messages are announced in the same
 * way. Results are read from fields and grids as shown and checked against the database, often
 * after rows were changed there as a colleague would.
 */
#include "controls/fields/date_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/sql.h"
#include "customers/billing/bank.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/receivable_line.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QAction>
#include <QLabel>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTableView>

// The money of customers: what they owe, the purchase orders that they buy under, the banks that they pay from.

namespace {

const QString overdue = "00000009", overdrawnPO = "00000002"; // Dorsey Auto Parts, Prairie Foods

// The first row, with a bar after every value. A NULL leaves nothing before its bar, while a query
// without rows gives an empty text.
QString one(const QString& sql) { return db1.Query(sql).joined(0, "|"); }

class Receivables : public testing::Test {
protected:
    Receivables() { RegisterCustomerScreens(); }

    // A refused opening leaves no form or another one in front, so the screen's ID is checked
    // before a test goes on with it.
    static TBaseScrollForm& summary(const Opening& opening) {
        OpenScreen(opening);
        auto* form = dynamic_cast<TBaseScrollForm*>(g_wq.CurrentForm());
        if (!form || form->GetScreenID() != "CM08") throw std::runtime_error("No summary opened.");
        return *form;
    }
    // The text as the user reads it, such as "$5,700.00", not the stored number.
    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString(field))->GetEditText(); }

    DemoSession session;
};

} // namespace

TEST_F(Receivables, LeadToAnOverdueInvoiceWhichIsPrintedAgain) {
    // Takes the lowest key among the documents of this customer that are past due and not fully
    // paid, so the test doesn't depend on a fixed number.
    const QString invoice =
        db1.ExecuteCommand("SELECT MIN(DocumentKey) FROM AR_DOCUMENT WHERE Amount > PaidAmount AND DueDate < GETDATE() AND "
                           "BillingProfileKey IN (SELECT BillingProfileKey FROM CustomerBillingProfile WHERE CustomerKey = '00000009')");
    // The invoice given as the detail has to be the current row once the summary is open.
    TBaseScrollForm& form = summary({.screen = "CM08", .owner = overdue, .detail = invoice, .context = "CM"});
    auto& documents = *form.findChild<TQORGridSQL*>();
    ASSERT_EQ(documents.CellText("Document"), invoice);
    EXPECT_GT(documents.CellText("Days Past Due").toInt(), 0);
    // Style 1 writes money with commas and two decimals, so that it can be compared as text with
    // the field.
    EXPECT_EQ(shown(form, "pdneCalcBalance"), db1.ExecuteCommand("SELECT '$' + CONVERT(varchar(20), SUM(Balance), 1) "
                                                                 "FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER WHERE "
                                                                 "CustomerKey = '00000009'"));

    EXPECT_EQ(documents.CellText("Attached"), "Yes");
    documents.SetRow(1); // where the right click goes
    session.answers.expect("Item successfully marked for reprint.");
    Choose(*documents.view().viewport(), "Mark for Reprint");
    EXPECT_NE(one("SELECT MIN(IsPrintNeeded) FROM EINVLineCastDYN WHERE DYNInvcNmbr = '" + documents.CellText("Document") + "'"), "0|");

    // Takes away what the marking needs, so that the second try has to end in the message about
    // the problem.
    Define("DROP PROCEDURE DYN_EINV_RANGESET");
    session.answers.expect("Problem encountered with reprint marking.");
    Choose(*documents.view().viewport(), "Mark for Reprint");

    QString drawn; // where no file of it is kept
    // Stands in for the drawing of an invoice and notes its number. It is reached by the double
    // click once the attachments are deleted; until then a file was on record, as the column
    // "Attached" told.
    RegisterOpener("INVOICE", [&drawn](const Opening& opening) { drawn = opening.record; });
    db1.Execute("DELETE FROM ATTACHMENTS");
    Q_EMIT documents.doubleClicked();
    EXPECT_EQ(drawn, documents.CellText("Document"));

    // Closes the window itself, since nobody else would end the dialog.
    const InNextDialog aging([](QDialog& window) {
        const QString ages = window.findChild<QPlainTextEdit*>()->toPlainText();
        EXPECT_TRUE(ages.contains("More than 180 days")) << ages.toStdString();
        window.close();
    });
    ClickButton(form, "pbAging");
}

TEST_F(Receivables, AreSummedForACustomerOrForEachBillingProfile) {
    // The limit of 700 comes on top of the 5,000 of the customer's main profile: together they are
    // the $5,700.00 below.
    db1.Execute("INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription, CreditLimit) "
                "VALUES ('99999999', '00000009', 'Garage', 700)");
    TBaseScrollForm& form = summary({.screen = "CM08", .owner = overdue, .context = "CM"});
    EXPECT_EQ(form.windowTitle(), "Billing Profile Summary - Dorsey Auto Parts");
    EXPECT_EQ(shown(form, "pdneTotalCreditLimit"), "$5,700.00");
    EXPECT_NE(shown(form, "pdneCalcHTDSales"), "$0.00");

    // Switched on and then off again, so the totals of the customer have to return after those of
    // the one profile, along with the title and the hidden choice of a profile.
    for (const bool ofProfile : {true, false}) {
        form.fieldNamed(u"ckUseBillingProfile")->SetEditText(SQLBit(ofProfile));
        EXPECT_EQ(form.windowTitle(),
                  ofProfile ? "Billing Profile Summary - Dorsey Auto Parts - Main" : "Billing Profile Summary - Dorsey Auto Parts");
        EXPECT_EQ(shown(form, "pdneTotalCreditLimit"), ofProfile ? "$5,000.00" : "$5,700.00");
        EXPECT_EQ(form.fieldNamed(u"CurrentBillingProfile")->isHidden(), !ofProfile);
    }

    form.fieldNamed(u"ckUseBillingProfile")->SetEditText("1");
    // Both passes expect Garage: the first chooses it, and the second types a profile that is
    // refused, after which the former choice has to stand.
    for (const auto& [profile, title] : {std::pair{"99999999", "Garage"}, {"00000001", "Garage"}}) { // the second is another customer's
        Type(form, "CurrentBillingProfile", profile);
        EXPECT_EQ(form.windowTitle(), QString("Billing Profile Summary - ") + title);
        EXPECT_EQ(shown(form, "CurrentBillingProfile"), "99999999");
    }
    form.close();
    // Lets the events of the closing run before another summary is opened.
    QTest::qWait(0);

    // With BP the owner is the key of the profile itself, so its own limit of 700 is shown and not
    // the sum.
    TBaseScrollForm& garage = summary({.screen = "CM08", .owner = "99999999", .context = "BP"});
    EXPECT_EQ(garage.windowTitle(), "Billing Profile Summary - Garage");
    EXPECT_EQ(shown(garage, "pdneTotalCreditLimit"), "$700.00");
    EXPECT_EQ(shown(garage, "pdneCalcHTDSales"), "$0.00"); // never invoiced
    // Filling in the calculated fields must not count as a change, or closing would ask about it.
    EXPECT_FALSE(garage.AnyChanges());

    // The dialog is read and closed while OpenScreen runs, so text is filled by the time it is
    // returned.
    const auto aging = [](const QString& profile) {
        QString text;
        const InNextDialog window([&](QDialog& dialog) {
            text = dialog.findChild<QPlainTextEdit*>()->toPlainText();
            dialog.close();
        });
        OpenScreen({.screen = "AR01", .record = profile, .owner = overdue});
        return text;
    };
    EXPECT_EQ(aging("99999999"), "Nothing invoiced yet");
    db1.Execute("INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount) VALUES ('IVC9999991', '99999999', "
                "GETDATE(), GETDATE(), 100)");
    // What is open on all profiles of the customer, including the 100 just added to Garage.
    const QString owed = one("SELECT SUM(Amount - PaidAmount) FROM AR_DOCUMENT WHERE BillingProfileKey IN (SELECT BillingProfileKey FROM "
                             "CustomerBillingProfile WHERE CustomerKey = '00000009')");
    // Without a profile the aging covers the whole customer. Its last word is the total, which
    // loses its commas to be read as a number, as the sum from the database loses its bar.
    EXPECT_EQ(aging({}).section(' ', -1).remove(',').toDouble(), owed.chopped(1).toDouble());
}

// What came on one day is one payment, of whichever billing profile; what came before isn't the last.
TEST_F(Receivables, TellWhatACustomerPaidLast) {
    // Tomorrow brings 100 on one profile, the day after 400 and 800 on the other. The last payment
    // is thus 400 + 800 = 1,200: the 100 is earlier, and of the invoice over 900 the paid 800
    // counts.
    db1.Execute("INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription) "
                "VALUES ('99999998', '00000009', 'Store'), ('99999999', '00000009', 'Garage') "
                "INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount, PaidDate) "
                "VALUES ('IVC9999991', '99999998', GETDATE(), GETDATE(), 100, 100, CONVERT(date, GETDATE() + 1)), "
                "('IVC9999992', '99999999', GETDATE(), GETDATE(), 400, 400, CONVERT(date, GETDATE() + 2)), "
                "('IVC9999993', '99999999', GETDATE(), GETDATE(), 900, 800, CONVERT(date, GETDATE() + 2))");
    EXPECT_EQ(shown(summary({.screen = "CM08", .owner = overdue, .context = "CM"}), "pdneCalcLastPaymentAmount"), "$1,200.00");
    ReceivableLine line;
    // The line is given one profile and the aging below one customer, yet both have to name the
    // same sum as the summary.
    line.Show("99999999");
    line.show();
    const QString details = line.findChild<QLabel*>("lblReceivableSummary")->toolTip();
    EXPECT_TRUE(details.contains("Last payment: $1,200.00")) << details.toStdString();
    const InNextDialog aging([](QDialog& dialog) {
        const QString text = dialog.findChild<QPlainTextEdit*>("mSummaryInfo")->toPlainText();
        EXPECT_TRUE(text.contains("Last payment: $1,200.00")) << text.toStdString();
        dialog.close();
    });
    OpenScreen({.screen = "AR01", .owner = overdue});
}

// With DV the owner is a division, which leads to the summary of its billing profile. Once that
// link is NULL there is nothing to lead to, and a message takes the place of the form.
TEST_F(Receivables, OfADivisionAreThoseOfItsProfile) {
    OpenScreen({.screen = "CM08", .owner = "00000001", .context = "DV"});
    ASSERT_TRUE(g_wq.CurrentForm());
    EXPECT_EQ(g_wq.CurrentForm()->windowTitle(), "Billing Profile Summary - Lakeshore Distribution - Main");
    g_wq.CurrentForm()->close();
    db1.Execute("UPDATE DivisionMaster SET BillingProfileKey = NULL WHERE Division_ID = '00000001'");
    session.answers.expect("This division has no billing profile yet.");
    OpenScreen({.screen = "CM08", .owner = "00000001", .context = "DV"});
}

TEST_F(Receivables, AreShownToNobodyWhoMayNotSeeTheBilling) {
    // Taken away before the menu is built and the screen is opened, as both have to heed it.
    User.IsBillingView = false;
    QMenu menu;
    AddRecordActions(menu, TQORContext::Customer, [] { return overdue; });
    // An entry may be absent or disabled; what it may not be is there and ready to be clicked.
    for (const QAction* action : menu.actions()) EXPECT_FALSE(action->isEnabled() && action->text().contains("Profile Summary"));
    session.answers.expect("You are not allowed to see what customers were billed.");
    // The menu isn't the sole way in, so the screen itself has to refuse as well, with a message
    // and without leaving a form.
    OpenScreen({.screen = "CM08", .owner = overdue, .context = "CM"});
    EXPECT_FALSE(g_wq.CurrentForm());
}

TEST_F(Receivables, ArePurchasedUnderOrdersThatAreAddedChangedAndPicked) {
    const QString profile = db1.ExecuteCommand("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey = '00000002'");
    // Opens the list of purchase orders, carries out the steps in it and returns the number that
    // was picked, or an empty text if the list was closed without a choice.
    const auto work = [&](std::function<void(TBForm&, TQORGridSQL&)> steps) {
        QString picked;
        const InNextDialog list(
            [&](QDialog& dialog) { steps(dynamic_cast<TBForm&>(dialog), *dialog.findChild<TQORGridSQL*>("QORGridSQL1")); });
        OpenScreen({.screen = "BP05", .record = profile, .owner = overdrawnPO, .added = [&](const QString& number) { picked = number; }});
        return picked;
    };
    // The begin is NULL for an order with an open beginning, which shows as two bars in a row.
    const char* stored = "SELECT IsVisible, ValidDateBegin, LimitAmount, RemainingAmount "
                         "FROM CUSTOMER_PO_TRACKING WHERE CustomerKey = '00000002' AND PurchaseOrder = 'PO-7'";
    // Enters a number and saves. The function then is called only if the dialog stays open, which
    // means that the save was refused; where an empty one is given, a refusal throws.
    const auto add = [&](TBForm& list, const char* number, std::function<void(TBForm&)> then) {
        const InNextDialog dialog([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            Type(form, "pdePONumber", number);
            Click(form, "Save");
            if (form.isVisible()) then(form);
        });
        Click(list, "New");
    };

    const QString picked = work([&](TBForm& list, TQORGridSQL& orders) {
        const int before = orders.GetRowCount();
        add(list, "PO-7", {});
        EXPECT_EQ(orders.GetRowCount(), before + 1);
        EXPECT_EQ(orders.CellText("PO Number"), "PO-7");
        // Nobody typed any days: an order starts today and runs for 90 days unless told otherwise.
        EXPECT_EQ(orders.CellText("To"), DateText(QDate::currentDate().addDays(90)));
        EXPECT_EQ(one(stored), "1|" + DateText(QDate::currentDate()) + "|0.0000|0.0000|");
        EXPECT_EQ(one("SELECT CONVERT(varchar(10), ValidDateEnd, 101) FROM CUSTOMER_PO_TRACKING WHERE PurchaseOrder = 'PO-7'"),
                  DateText(QDate::currentDate().addDays(90)) + '|');

        // Two messages in a row: the number is refused as a duplicate, and closing the dialog then
        // asks about what was typed. The No lets it go.
        session.answers.expect("PO Number PO-7 already exists for this customer.");
        session.answers.expect("Changes have not been saved.", Answer::No);
        add(list, "PO-7", [](TBForm& dialog) { dialog.close(); }); // what was typed can still be mended

        // Empties the beginning behind the list's back, so that the edit which follows meets a day
        // that isn't there and must not fill it in.
        db1.Execute("UPDATE CUSTOMER_PO_TRACKING SET ValidDateBegin = NULL WHERE PurchaseOrder = 'PO-7'");
        const InNextDialog edit([](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            Type(form, "pdneLimit", "1500");
            // An order that is no longer visible leaves the list, which is why the count goes back
            // to before.
            form.fieldNamed(u"pdckVisible")->SetEditText("0");
            Click(form, "Save");
        });
        Click(list, "Edit");
        // Nothing was bought under this order, so the limit of 1500 remains in full.
        EXPECT_EQ(one(stored), "0||1500.0000|1500.0000|"); // an open beginning stays open
        EXPECT_EQ(orders.GetRowCount(), before);
        Type(list, "pdeSearch", "PO-7");
        Click(list, "Refresh");
        // The search finds the order although it is no longer visible.
        EXPECT_EQ(orders.GetRowCount(), 1);
        // Return goes to the widget with the focus, and it picks the order only from within the
        // grid.
        orders.view().setFocus();
        Press(Qt::Key_Return);
    });
    EXPECT_EQ(picked, "PO-7");

    work([&](TBForm& list, TQORGridSQL& orders) {
        auto& invoices = *list.findChild<TQORGridSQL*>("QORGridSQL2");
        EXPECT_GT(invoices.GetRowCount(), 0);
        // Brackets mark a negative amount: more was invoiced than the limit allows, hence also
        // more than 100 percent.
        EXPECT_TRUE(orders.CellText("Remaining").startsWith('('));
        EXPECT_GT(orders.CellText("Percent").remove(',').toDouble(), 100);
        // PO-7 was made invisible above and has to be shown again before it can be selected.
        list.fieldNamed(u"pdckShowAll")->SetEditText("1");
        // Stops here if the row isn't found, as Delete would otherwise go to whichever order is
        // current.
        ASSERT_TRUE(orders.SelectRow({"PO Number"}, {"PO-7"}));
        session.answers.expect("Delete this tracking information?", Answer::Yes);
        Click(list, "Delete");
        EXPECT_FALSE(orders.SelectRow({"PO Number"}, {"PO-7"}));
        list.close();
    });
    // No row is left, so there isn't even a bar.
    EXPECT_EQ(one(stored), "");
}

// From the summary they are looked at.
TEST_F(Receivables, HaveOrdersThatTheSummaryOnlyShows) {
    const InNextDialog list([](QDialog& dialog) {
        EXPECT_TRUE(dialog.findChild<TQORGridSQL*>("QORGridSQL1")->CellText("Remaining").startsWith('('));
        // The list is opened without a function for added, and so New, Edit and Delete have to be
        // disabled.
        for (const char* item : {"New", "Edit", "Delete"})
            EXPECT_FALSE(dialog.findChild<TQORSmoothMenu*>()->MenuItemByCaption(item)->isEnabled()) << item;
        dialog.close();
    });
    OpenScreen({.screen = "BP05", .record = "00000002", .owner = overdrawnPO});
}

// Only its days were changed, which the question on closing has to know; then a colleague deletes it.
TEST_F(Receivables, HaveOrdersThatAreNotLostWithoutAWord) {
    const char* days = "SELECT ValidDateBegin, ValidDateEnd FROM CUSTOMER_PO_TRACKING WHERE CustomerKey = '00000002'";
    const InNextDialog list([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        auto& orders = *dialog.findChild<TQORGridSQL*>("QORGridSQL1");
        orders.SetRow(1);
        {
            // The braces around it end this handler before the second edit sets up its own.
            const InNextDialog edit([&](QDialog& window) {
                // The begin is the first date of the window and the end is the last. The end is
                // typed first, so the begin still has the focus when the window is closed and its
                // new day must count all the same.
                const auto dates = window.findChildren<TQORxDate*>();
                for (const auto& [date, day] : {std::pair{dates.last(), "01012030"}, {dates.first(), "01012029"}}) {
                    date->FocusEdit();
                    QTest::keyClicks(QApplication::focusWidget(), day);
                }
                // Yes saves on the way out, which the stored days prove afterwards.
                session.answers.expect("Changes have not been saved.", Answer::Yes);
                window.close();
            });
            Click(form, "Edit");
        }
        EXPECT_EQ(one(days), "01/01/2029|01/01/2030|");

        db1.Execute("UPDATE CUSTOMER_PO_TRACKING SET ValidDateEnd = NULL WHERE CustomerKey = '00000002'");
        {
            const InNextDialog edit([&](QDialog& window) { // looks at the empty day and goes on
                window.findChildren<TQORxDate*>().last()->FocusEdit();
                Press(Qt::Key_Tab);
                Type(dynamic_cast<TBForm&>(window), "pdeDescription", "Packers");
                db1.Execute("UPDATE CUSTOMER_PO_TRACKING SET Description30 = 'Guards' WHERE CustomerKey = '00000002'");
                // The colleague writes while the dialog is open, so the first Save is met by a
                // message with his text. The dialog has to stay open after it, since Save is
                // clicked a second time.
                session.answers.expect("Guards"); // which a colleague has written
                Click(dynamic_cast<TBForm&>(window), "Save");
                Click(dynamic_cast<TBForm&>(window), "Save");
            });
            Click(form, "Edit");
        }
        EXPECT_EQ(one(days), "01/01/2029||") << "an open end stays open";

        db1.Execute("DELETE FROM CUSTOMER_PO_TRACKING WHERE CustomerKey = '00000002'");
        // The list still shows the row that was deleted in the database. Edit has to notice, say
        // so and bring the list up to date, which leaves it empty.
        session.answers.expect("This purchase order no longer exists.");
        Click(form, "Edit");
        EXPECT_EQ(orders.GetRowCount(), 0);
        dialog.close();
    });
    // The function does nothing, but it has to be given: without one the list can only be looked
    // at, as in the test before.
    OpenScreen({.screen = "BP05", .record = "00000002", .owner = overdrawnPO, .added = [](const QString&) {}});
}

TEST_F(Receivables, ArePaidFromBanksWithARoutingNumber) {
    // The accepted numbers begin with 02, 12, 21 and 32.
    for (const char* valid : {"021000021", "121000248", "211000000", "321000000"}) EXPECT_TRUE(IsRoutingNumber(valid));
    // Refused are the beginnings 00, 13, 15 and 33, just outside of what is accepted, and whatever
    // isn't nine digits: a dash or a letter in the ninth place, eight digits, or nothing.
    for (const char* wrong : {"001000000", "131000000", "151000000", "331000000", "02100002-", "02100002", "02100002X", ""})
        EXPECT_FALSE(IsRoutingNumber(wrong)) << wrong;

    const QString profile = db1.ExecuteCommand("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE CustomerKey = '00000009'");
    // Makes the bank unknown and empties the profile's own, so the field starts out blank and the
    // number 321000000 is valid but not on file.
    db1.Execute("DELETE FROM BankMaster WHERE Bank_RTN = '321000000' UPDATE CustomerBillingProfile SET BankRTN = NULL "
                "WHERE BillingProfileKey = '" +
                profile + "'");
    OpenScreen({.screen = "BP03", .record = profile});
    auto& form = *OpenScreenWithID<TBaseScrollForm>("BP03");
    const auto bank = [&] { return shown(form, "pdeBankRTN"); };

    session.answers.expect("Invalid Bank Routing Transit Number");
    Type(form, "pdeBankRTN", "331000000");
    // The field is cleared only after the message, so pending events are let through before it is
    // read.
    QCoreApplication::processEvents();
    EXPECT_EQ(bank(), "");
    // A valid number without a bank raises a question instead. No clears the field, and Yes,
    // further down, leads to the dialog that adds the bank.
    session.answers.expect("Unable to locate this bank identifier.", Answer::No);
    Type(form, "pdeBankRTN", "321000000");
    EXPECT_EQ(bank(), "");

    session.answers.expect("Unable to locate this bank identifier.", Answer::Yes);
    {
        // In place before the number is typed, because leaving the field is what brings up the
        // question and then this dialog.
        const InNextDialog add([](QDialog& window) {
            EXPECT_EQ(window.windowTitle(), "Add Bank Master - Bank Routing Number 321000000");
            auto& dialog = dynamic_cast<TBForm&>(window);
            Type(dialog, "pdeBank_Name", "Lake Bank");
            Type(dialog, "pdePostal", "60601");
            Click(dialog, "Save");
        });
        Type(form, "pdeBankRTN", "321000000");
    }
    auto& chosen = dynamic_cast<TQORxEditKey&>(*form.fieldNamed(u"pdeBankRTN"));
    EXPECT_EQ(chosen.KeyDescription(), "Lake Bank");
    // First another desk has the bank open, then nobody. The optional ends with its pass, so the
    // record is free again in the second.
    for (const bool isInUse : {true, false}) {
        std::optional<OtherDesk> anna;
        if (isInUse) {
            anna.emplace("BankMaster", "321000000");
            session.answers.expect("is in use by ANNA");
        }
        const InNextDialog change([isInUse](QDialog& window) {
            auto& dialog = dynamic_cast<TBForm&>(window);
            EXPECT_EQ(dialog.fieldNamed(u"pdeBank_Name")->IsReadOnly(), isInUse);
            EXPECT_EQ(dialog.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled(), !isInUse);
            // close() returns a bool, which this function can't return; the comma with void() lets
            // it close and leave in one statement.
            if (isInUse) return window.close(), void();
            Type(dialog, "pdeBank_Name", "River Bank");
            Click(dialog, "Save");
        });
        // The button has no name to be found by here, so its tool tip serves instead.
        for (QAbstractButton* button : chosen.findChildren<QAbstractButton*>())
            if (button->toolTip() == "Jump") button->click();
    }
    // The field has to show the new name after the edit, although the number in it is the same.
    EXPECT_EQ(chosen.KeyDescription(), "River Bank");
    // F9 goes to the window in front, which after the dialogs has to be the billing profile again.
    Front(form);
    Press(Qt::Key_F9);
    EXPECT_EQ(one("SELECT BankRTN FROM CustomerBillingProfile WHERE BillingProfileKey = '" + profile + "'"), "321000000|");
    // The city was never typed: it comes through the key of the place that the postal code 60601
    // has brought.
    EXPECT_EQ(one("SELECT Bank_Name, City FROM BankMaster BANK, CodeGeoLocation PLACE "
                  "WHERE PLACE.GeoLocationKey = BANK.GeoLocationKey AND Bank_RTN = '321000000'"),
              "River Bank|Chicago|");
}
