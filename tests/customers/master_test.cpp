/*
 * Drives the customer screens as a user would, by typing, clicking and pressing keys, and compares
 * the rows that reach the database with expected text. The tests of the fixture start from add(),
 * which saves a new customer and hands back the form while it is still open, so that later steps
 * have a stored record to work on. Messages have to be announced to session.answers before the
 * action that raises them. The last test works on demo records instead and counts the statements
 * that opening a screen sends.
 */
#include "controls/planner/planner_pages.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/session/command_line.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/statements.h"
#include "support/windows.h"

#include <QPushButton>
#include <QScopedValueRollback>
#include <QTabBar>

// A user at work with customers.
class Customers : public testing::Test {
protected:
    // The session is a member, so it is already there when this body registers the screens.
    Customers() { RegisterCustomerScreens(); }

    // Reads the first row alone. A bar follows every value instead of standing between them, so
    // two counts of one come out as "1|1|".
    static QString rowOf(const char* sql) { return db1.Query(QString::fromLatin1(sql)).joined(0, "|"); }

    // Leaves the form open after F9. The cast to a reference throws if the current form is of
    // another kind, which ends the test before anything is typed into it. The reference is good
    // only as long as the form lives.
    TBaseScrollForm& add(const char* name) {
        OpenScreen({.screen = "CM02"});
        auto& master = dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
        Type(master, "pdeCustomer_Name", QString::fromLatin1(name));
        Type(master, "pdeIndustry_Code", "205");
        session.answers.expect("Informational message 5135");
        Press(Qt::Key_F9);
        return master;
    }

    Session session;
};

// The first save, made in add(), keeps the form; the second closes it, after which
// OpenScreenWithID finds nothing.
TEST_F(Customers, StayOpenOnceTheyAreAddedAndCloseAfterTheNextSave) {
    TBaseScrollForm& master = add("Harbor Foods");
    const QString id = master.PrimaryID();
    EXPECT_EQ(id.size(), 8);
    EXPECT_EQ(master.windowTitle(), "Customer Master - Harbor Foods");
    Type(master, "pdeLegal_Name", "Harbor Foods Inc.");
    // Marked after the typing, so that the limit of 4 applies to what the save itself sends.
    const QString start = logMark();
    Click(master, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 4));
    EXPECT_FALSE(OpenScreenWithID("CM02"));
    // The last two columns were never typed: they have to be stored as 0, since a NULL would come
    // out as an empty value.
    EXPECT_EQ(rowOf("SELECT Customer_Name, Legal_Name, DoNotService, TempBuddyId FROM CustomerMaster"),
              "Harbor Foods|Harbor Foods Inc.|0|0|");
}

// With divisions he stays, and so does what was said about him.
TEST_F(Customers, GoWithTheirHistoryUnlessTheyHaveDivisions) {
    TBaseScrollForm& master = add("Harbor Foods");
    // One batch with two inserts, both under the new customer's key: the division is what forbids
    // the deletion, the competitor is what must survive it.
    db1.Execute(QString("INSERT INTO CustomerCompetitor (Competitor_ID, Customer_ID) VALUES ('00000001', '%1') "
                        "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000001', '%1', 'Dock')")
                    .arg(master.PrimaryID()));
    const char* left = "SELECT (SELECT COUNT(*) FROM CustomerMaster), (SELECT COUNT(*) FROM CustomerCompetitor)";
    session.answers.expect("This customer can't be deleted because of 1 division.");
    Click(master, "Delete");
    EXPECT_EQ(rowOf(left), "1|1|");
    // The second deletion goes through the same reference, so the test must stop here if the
    // refused one has closed the form.
    ASSERT_TRUE(OpenScreenWithID("CM02"));

    db1.Execute("DELETE FROM DivisionMaster");
    // Two messages of one deletion: the question whether the competitor items go too, then the
    // report. Without the Yes the counts would not fall to "0|0|".
    session.answers.expect("Any related Competitor items.", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(master, "Delete");
    EXPECT_EQ(rowOf(left), "0|0|");
    EXPECT_FALSE(OpenScreenWithID("CM02"));
}

// The flag is set behind the form's back in the database, so the menu can only know of it after F5
// has read the record again.
TEST_F(Customers, ThatAreNotServedHaveNoOptions) {
    const Opened opened({"VW27"});
    TBaseScrollForm& master = add("Harbor Foods");
    Click(master, "Divisions");
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].owner, master.PrimaryID());
    db1.Execute("UPDATE CustomerMaster SET DoNotService = 1");
    Press(Qt::Key_F5);
    EXPECT_FALSE(master.findChild<TQORSmoothMenu*>()->OptionsMenu()->isEnabled());
}

// Which an administrator adds where he sees them.
TEST_F(Customers, HaveFieldsOfTheOffice) {
    // The option is global; the rollback restores it however the test ends, so that other tests
    // don't meet screens in edit mode.
    const QScopedValueRollback edits(CLOptions.CustomLabelEditMode, true);
    TBaseScrollForm& master = add("Harbor Foods");
    for (const char* type : {"Text Field", "Checkbox Field"}) {
        // Has to exist before the click that opens the dialog, and is made anew for each type of
        // field.
        const InNextDialog field([type](QDialog& dialog) {
            dynamic_cast<FormFields&>(dialog).fieldNamed(u"fieldtype")->SetEditText(type);
            // A caption may carry an ampersand for its shortcut, so "&Save" is compared as "Save".
            // The loop is left with the click, since the dialog may close on it.
            for (auto* button : dialog.findChildren<QPushButton*>())
                if (button->text().remove(u'&') == u"Save") return button->click();
        });
        Click(master, "Add Custom Field");
    }
    EXPECT_EQ(rowOf("SELECT COUNT(*), MIN(LEFT(ComponentID, 4)) FROM QORCustomFieldDefinitions"), "2|CM02|");
    const auto* pages = master.findChild<QTabBar*>();
    EXPECT_EQ(pages->tabText(pages->currentIndex()), "Custom Fields");
}

TEST_F(Customers, ShowTheShiftsOfTheirOrders) {
    TBaseScrollForm& master = add("Harbor Foods");
    const QString today = DateText(QDate::currentDate());
    // Order 00000007 gets two shifts: tonight at 10 PM for 480 minutes with 2 people needed, and
    // one hour in January 2020 with nobody needed.
    db1.Execute(QString("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000001', '%1', 'Dock & "
                        "Yard') "
                        "INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, Position_Title) VALUES ('00000007', '%1', "
                        "'00000001', 'Packer') "
                        "INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, Quantity_Needed) "
                        "VALUES ('00000007', '%2', '%2 10:00 PM', 480, 2), ('00000007', '01/05/2020', '01/05/2020 8:00 AM', 60, "
                        "0)")
                    .arg(master.PrimaryID(), today));
    master.openPage("Calendar");
    auto& calendar = *master.findChild<PlannerPages*>();
    // The month's page holds both shifts, the one of 2020 first; the week's page further down
    // holds tonight's alone.
    ASSERT_EQ(calendar.shown().items().size(), 2u);
    const PlannerItem& night = calendar.shown().items()[1];
    EXPECT_EQ(planner::plainLines(night.text).join(u'|'), "Packer 0/2 10:00 PM - 6:00 AM");
    EXPECT_EQ(night.start, QDateTime(QDate::currentDate(), QTime(22, 0)));
    // 10 PM plus 480 minutes is 6 AM of the next day, so the shift has to end on another date than
    // it starts.
    EXPECT_EQ(night.end, QDateTime(QDate::currentDate().addDays(1), QTime(6, 0)));
    // 0 of 2 people isn't filled, while 0 of 0 is, and the two are told apart by colour.
    EXPECT_FALSE(night.filled);
    EXPECT_TRUE(calendar.shown().items()[0].filled);
    EXPECT_NE(night.color, calendar.shown().items()[0].color);
    db1.Execute("UPDATE OrderMaster SET Position_Title = 'Loader'");
    Press(Qt::Key_F5);
    // The calendar may still be loading when F5 returns, so the value is waited for. The item is
    // fetched again because night refers into the list as it was before the refresh.
    EXPECT_EQ_SOON(planner::plainLines(calendar.shown().items()[1].text).join(u'|'), "Loader 0/2 10:00 PM - 6:00 AM");
    shoot(master, "customer_month");

    calendar.setPage(PlannerPages::Weekly);
    ASSERT_EQ(calendar.shown().items().size(), 1u);
    EXPECT_EQ(planner::plainLines(calendar.shown().items()[0].text).join(u'|'),
              "10:00 PM - 6:00 AM|Order 00000007|Division: Dock & Yard|Loader|Assigned: 0|Needed: 2");
    calendar.setPage(PlannerPages::Daily);
    const Opened opened({"OM01"});
    // The signal is sent directly instead of clicking on a spot in the calendar; what is connected
    // to it has to open the order of that item.
    Q_EMIT calendar.shown().itemActivated(calendar.shown().items()[0]);
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, "00000007");

    OpenScreen({.screen = "DV02", .record = "00000001"});
    TBForm& division = *OpenScreenWithID("DV02");
    division.openPage("Calendar");
    auto& its = *division.findChild<PlannerPages*>();
    its.setPage(PlannerPages::Weekly);
    ASSERT_EQ(its.shown().items().size(), 1u);
    EXPECT_TRUE(planner::plainLines(its.shown().items()[0].text).contains("Customer: Harbor Foods"));
}

// What hangs on a customer is stored under his key; he has one record of benefits, which is made when it is first
// saved.
TEST_F(Customers, KeepWhatTheirListsShow) {
    const QString id = add("Harbor Foods").PrimaryID();
    // The owner ties a new record to the customer. The key is held by reference, so id has to
    // outlive this function.
    const auto open = [&id](const char* screen, const QString& key = {}) -> TBaseScrollForm& {
        OpenScreen({.screen = QLatin1String(screen), .record = key, .owner = id});
        return *OpenScreenWithID<TBaseScrollForm>(QLatin1String(screen));
    };
    TBaseScrollForm& credit = open("CM03");
    Type(credit, "pdeSource", "Bank");
    Type(credit, "pdneAmount", "1250.5");
    shoot(credit, "customer_credit");
    Press(Qt::Key_F9);
    // The join finds a row only if the detail was stored under the customer's key. The amount
    // typed as 1250.5 comes back with four decimals.
    EXPECT_EQ(rowOf("SELECT D.Source, D.Amount, C.Customer_Name FROM CustomerCreditDetail D JOIN CustomerMaster C ON "
                    "C.Customer_ID = D.Customer_ID"),
              "Bank|1250.5000|Harbor Foods|");

    // The first pass makes the record, the second has to find and change it: the count stays 1
    // while the value goes from Half to All.
    for (const char* dental : {"Half", "All"}) {
        TBaseScrollForm& benefits = open("CM07");
        EXPECT_EQ(benefits.windowTitle(), "Customer Benefits Master - Harbor Foods");
        Type(benefits, "pdeDental", QLatin1String(dental));
        shoot(benefits, "customer_benefits");
        Press(Qt::Key_F9);
        EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(Dental) FROM CustomerBenefitMaster"), QString("1|%1|").arg(QLatin1String(dental)));
    }

    TBaseScrollForm& competitor = open("CM04");
    // A rate without a competitor isn't enough: the save ends in a message that names what is
    // lacking, and the table stays empty.
    session.answers.expect("Competitor");
    Type(competitor, "pdneBill_Rate", "21");
    shoot(competitor, "customer_competitor");
    Press(Qt::Key_F9);
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CustomerCompetitor"), "0|");
}

// What every session reads once, such as lists of codes, isn't counted.
TEST(CustomerMasters, OpenWithFewStatements) {
    DemoSession session;
    RegisterCustomerScreens();
    db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL"); // nobody is there to close it
    for (const char* screen : {"CM02", "DV02", "CT03"}) {
        QString start;
        // The mark is set again for the second record, so the count covers that opening alone; the
        // first has already loaded what a session reads once.
        for (const char* record : {"00000003", "00000004"}) {
            start = logMark();
            ASSERT_TRUE(OpenScreen({.screen = screen, .record = record}));
            QCoreApplication::processEvents(); // what is asked for when it is seen
            ASSERT_TRUE(OpenScreenWithID(screen));
            // Deleted rather than closed, so that the next pass finds the screen of its own
            // record.
            delete OpenScreenWithID(screen);
        }
        EXPECT_TRUE(areFew(statementsSince(start), 10));
    }
}
