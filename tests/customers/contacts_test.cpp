/*
 * Drives the contact screen through the demo database and compares what its fields show with what
 * ends up in ContactMaster. The fixture picks one contact, his division and a division of another
 * customer; a test then sets up its rows with SQL, opens the form, types and clicks as a user
 * would, and reads the table again. Messages that the form will put up are announced in
 * `session.answers` before the step that raises them. Changes that other windows should hear of go
 * through `recordChanges`, which the tests both listen to and feed.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QMenu>
#include <QPushButton>
#include <QTableView>

namespace {

const QString contactScreen = "CT03";

// A bar follows each column, the last one too: two columns holding "Ann" and "O'Neil" come back as
// "Ann|O'Neil|". An empty column leaves just its bar, and no row at all gives an empty string,
// which the tests use to tell that a record is gone.
QString one(const QString& sql) { return db1.Query(sql).joined(0, "|"); }

// An agency with customers, two divisions of different ones and the contacts that the demo has given them.
class Contacts : public testing::Test {
protected:
    Contacts() { RegisterCustomerScreens(); }

    TBaseScrollForm& open(const Opening& opening) {
        // Carries out pending deleteLater() calls now, so that a form closed a moment ago is not
        // still around when the screen is looked up by its ID. References from an earlier call may
        // dangle after this.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        // A reference has to be returned, so failure can only leave by an exception, which ends
        // the test at once.
        if (!OpenScreen(opening) || !OpenScreenWithID(contactScreen)) throw std::runtime_error("No contact opened.");
        return *OpenScreenWithID<TBaseScrollForm>(contactScreen);
    }
    TBaseScrollForm& contact(const QString& id) { return open({.screen = contactScreen, .record = id}); }
    static QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString::fromLatin1(field))->GetEditText(); }
    // The column list goes into the statement as it is, so it may hold expressions such as CONVERT
    // as well as names.
    static QString column(const QString& id, const char* columns) {
        return one(QString("SELECT %1 FROM ContactMaster WHERE Contact_ID = '%2'").arg(QLatin1String(columns), id));
    }

    // Members are initialised in the order they stand in: the session comes before the queries,
    // `home` needs `someone`, and `elsewhere` needs `home`.
    DemoSession session;
    const QString someone = db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster");
    const QString home = db1.ExecuteCommand(QString("SELECT Division_ID FROM ContactMaster WHERE Contact_ID = ") + u'\'' + someone + u'\'');
    // Both customer and address must differ from those of `home`. With equal addresses the tests
    // couldn't see whether a move had brought the new one along.
    const QString elsewhere =
        db1.ExecuteCommand(QString("SELECT MIN(D.Division_ID) FROM DivisionMaster D, DivisionMaster H WHERE H.Division_ID = '%1' "
                                   "AND D.Customer_ID <> H.Customer_ID AND D.Address1 <> H.Address1")
                               .arg(home));
};

} // namespace

// He starts where his division is, gets a key and a portal code that doesn't follow from it. Who was asked for is there with one save.
TEST_F(Contacts, AreAddedToADivision) {
    QString told;
    // The callback keeps a reference to `told`, which therefore has to be declared before the form
    // is opened.
    TBaseScrollForm& master = open({.screen = contactScreen, .owner = home, .added = [&told](const QString& key) { told = key; }});
    const QString place =
        one(QString("SELECT Address1, PostalCode, GeoLocationKey, Phone FROM DivisionMaster WHERE Division_ID = '%1'").arg(home));
    Type(master, "pdeFirst_Name", "Ann");
    // The apostrophe would end an SQL literal early, so this also checks that the save quotes what
    // was typed.
    Type(master, "pdeLast_Name", "O'Neil");
    // Month and day without a year: 1205 is December 5.
    Type(master, "pdmeBirthday", "1205");
    Click(master, "Save");

    // The save has closed the form already, yet it is still read here. Another open() before this
    // line could delete it.
    const QString id = master.PrimaryID();
    EXPECT_EQ(told, id);
    EXPECT_FALSE(master.isVisible());
    EXPECT_EQ(column(id, "Address1, PostalCode, GeoLocationKey, Phone"), place);
    EXPECT_EQ(column(id, "First_Name, Last_Name, Birthday, UserOwner, Inactive, TempBuddyUUID"), "Ann|O'Neil|1205|" + User.ID + "|0|0|");
    const QString code = column(id, "WebRegistrationCode");
    // The bar that column() appends is counted, so the code itself has at least 17 characters.
    EXPECT_GE(code.size(), 18);
    // One half of the ID may turn up in the code by chance; only both together count as a failure.
    EXPECT_FALSE(code.contains(id.right(4)) && code.contains(id.left(4)));
}

TEST_F(Contacts, HaveTheMailOfTheirDivisionWhereTheOfficeWantsIt) {
    db1.Execute(QString("UPDATE DivisionMaster SET InternetHTTPWeb = 'acme.example.com', InternetSMTPEmail = 'office@acme.example.com' "
                        "WHERE Division_ID = '%1'")
                    .arg(home));
    for (const bool wanted : {true, false}) {
        Configure(Key::DefaultEmailAddress, wanted ? "Yes" : "No");
        TBaseScrollForm& master = open({.screen = contactScreen, .owner = home});
        EXPECT_EQ(shown(master, "pdleWWW"), wanted ? "acme.example.com" : "");
        EXPECT_EQ(shown(master, "pdleEmail"), wanted ? "office@acme.example.com" : "");
        // The next round needs a new form, as the defaults are filled in while a contact is being
        // added.
        master.close();
    }
}

TEST_F(Contacts, MoveWithTheirDivision) {
    // Gives him an address unlike his division's, an extension that a move should clear, and a
    // place among the recipients of his customer's billing profile. That row is tied to him by
    // nothing but the equal mail address.
    db1.Execute(QString("UPDATE ContactMaster SET Address1 = 'His own', Phone_Extension = '12', InternetSMTPEmail = 'bo@example.com' WHERE "
                        "Contact_ID = '%1' INSERT INTO CustomerBillingProfileRecipient (BillingProfileKey, InternetSMTPEmail) SELECT "
                        "MIN(BillingProfileKey), 'bo@example.com' FROM CustomerBillingProfile WHERE CustomerKey = (SELECT Customer_ID FROM "
                        "DivisionMaster WHERE Division_ID = '%2')")
                    .arg(someone, home));
    const QString there = db1.ExecuteCommand(QString("SELECT Address1 FROM DivisionMaster WHERE Division_ID = '%1'").arg(elsewhere));
    {
        TBaseScrollForm& master = contact(someone);
        Type(master, "pdeDivision_ID", home); // the same one
        EXPECT_EQ(shown(master, "pdeAddress1"), "His own");
        // Leaving the division replaces the address, and coming back restores his own rather than
        // the division's. The form then counts as unchanged, so the original values must be kept
        // while he is moved about.
        Type(master, "pdeDivision_ID", elsewhere);
        EXPECT_EQ(shown(master, "pdeAddress1"), there);
        Type(master, "pdeDivision_ID", home); // after all
        EXPECT_EQ(shown(master, "pdeAddress1"), "His own");
        EXPECT_FALSE(master.AnyChanges());
        Type(master, "pdeDivision_ID", elsewhere);
        // No stops the whole save: the table still has the old division, while the form keeps the
        // new one for the second attempt.
        session.answers.expect("is taken out of the open order", Answer::No);
        Click(master, "Save");
        EXPECT_EQ(column(someone, "Division_ID"), home + u'|');
        QWidget lists;
        QStringList told;
        for (const char* table : {"OrderMaster", "Planner"})
            recordChanges.Listen(&lists, table, [&told, table](const QString&, QObject*) { told.append(table); });
        session.answers.expect("and gets no more invoices of the billing profile ", Answer::Yes);
        Click(master, "Save");
        // The notices may come after the click has returned, hence the waiting variant.
        EXPECT_SOON(told.contains("OrderMaster") && told.contains("Planner"));
    }
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CustomerBillingProfileRecipient WHERE InternetSMTPEmail = 'bo@example.com'"), "0");
    // The extension is empty now, which leaves two bars at the end.
    EXPECT_EQ(column(someone, "Division_ID, Address1, Phone_Extension"), elsewhere + u'|' + there + "||");

    // The time-sheet service knows him as this customer's. He keeps his address, too.
    db1.Execute(QString("UPDATE ContactMaster SET TempBuddyUUID = 7, Address1 = 'His own' WHERE Contact_ID = '%1'").arg(someone));
    TBaseScrollForm& master = contact(someone);
    // Has to be announced before typing, because the message comes up while the field is being
    // left, not on saving.
    session.answers.expect("The customer cannot be changed");
    Type(master, "pdeDivision_ID", home);
    EXPECT_EQ(shown(master, "pdeDivision_ID"), elsewhere);
    // Typing the division he is in already must not fetch its address over his own.
    Type(master, "pdeDivision_ID", elsewhere);
    EXPECT_EQ(shown(master, "pdeAddress1"), "His own");
    EXPECT_FALSE(master.AnyChanges());

    // He may move within it, and then stays where his new address is.
    const QString sibling = db1.ExecuteCommand(
        QString("SELECT MIN(Division_ID) FROM DivisionMaster WHERE Division_ID NOT IN ('%1', '%2')").arg(home, elsewhere));
    // Puts a third division under the customer of `elsewhere` while the form is open, so that a
    // move there changes the division but not the customer.
    db1.Execute(QString("UPDATE DivisionMaster SET Address1 = 'Next door', Customer_ID = (SELECT Customer_ID FROM "
                        "DivisionMaster WHERE Division_ID = '%1') WHERE Division_ID = '%2'")
                    .arg(elsewhere, sibling));
    Type(master, "pdeDivision_ID", sibling);
    session.answers.expect("The customer cannot be changed");
    Type(master, "pdeDivision_ID", home);
    EXPECT_EQ(shown(master, "pdeDivision_ID"), sibling);
    // The refused move must restore the last accepted division with its address, not the one that
    // was loaded.
    EXPECT_EQ(shown(master, "pdeAddress1"), "Next door");
    session.answers.expect("Changes have not been saved", Answer::No);
    EXPECT_TRUE(master.close());
}

TEST_F(Contacts, WaitForApprovalSinceTheyWereUnticked) {
    for (const bool approved : {false, true}) {
        TBaseScrollForm& master = contact(someone);
        Front(master);
        master.fieldNamed(u"pdcbIsApproved")->SetEditText(approved ? "1" : "0");
        Click(master, "Save");
        // Style 101 writes the date as mm/dd/yyyy without a time, so it can be compared as text.
        // Unticking leaves today's date and EDIT; ticking empties both again.
        EXPECT_EQ(column(someone, "CONVERT(VARCHAR(10), ApprovalPending, 101), ApprovalPendingType"),
                  approved ? "||" : DateText(QDate::currentDate()) + "|EDIT|");
    }
}

TEST_F(Contacts, ShowWhenTheyArePlannedNext) {
    // Removes other sources of a next date, so that the result depends on the contact's own
    // setting: "30" gives today, "N" gives nothing.
    db1.Execute("UPDATE History SET AutoPlanningStatus = 'NO' DELETE FROM Planner UPDATE ContactMaster SET "
                "Auto_Planning = 'N'");
    for (const auto& [plan, next] : {std::pair{"30", DateText(QDate::currentDate())}, std::pair{"N", QString()}}) {
        db1.Execute(QString("UPDATE ContactMaster SET Auto_Planning = '%1' WHERE Contact_ID = '%2'").arg(QLatin1String(plan), someone));
        TBaseScrollForm& master = contact(someone);
        EXPECT_EQ(shown(master, "pdeAuto_Planning_Next_Date"), next) << plan;
        master.close();
    }
}

// The employee and the contact know each other from the first save on.
TEST_F(Contacts, MayBeEmployees) {
    const QString employee = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeMaster");
    db1.Execute(QString("UPDATE EmployeePRMaster SET BirthDate = '1980-12-05' WHERE Employee_ID = '%1' "
                        "UPDATE EmployeeMaster SET Status = '2', InternetSMTPEmail = 'a@b.example' WHERE Employee_ID = '%1'")
                    .arg(employee));
    QString changed;
    QWidget list;
    recordChanges.Listen(&list, "EmployeeMaster", [&changed](const QString& key, QObject*) { changed = key; });
    // With the context "EM" the owner is an employee, not a division as in the other tests. The
    // division must therefore be typed.
    TBaseScrollForm& master = open({.screen = contactScreen, .owner = employee, .context = "EM"});
    Type(master, "pdeDivision_ID", home);
    session.answers.expect("has been successfully added");
    Click(master, "Save");
    const QString id = master.PrimaryID();
    // The birth date 1980-12-05 arrives as 1205. Person_ID holds the employee here, and the next
    // check finds the contact's key in the employee's Person_ID.
    EXPECT_EQ(column(id, "Birthday, Inactive, Email_2, Person_ID, Division_ID"), "1205|1|a@b.example|" + employee + u'|' + home + u'|');
    EXPECT_EQ(one(QString("SELECT Person_ID FROM EmployeeMaster WHERE Employee_ID = '%1'").arg(employee)), id + u'|');
    EXPECT_EQ_SOON(changed, employee);
    // The form is still the one that added him, so the menu has to follow the save without
    // reopening.
    EXPECT_TRUE(master.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Show as Employee")->isVisible());
    master.close();
}

TEST_F(Contacts, AreDeletedUnlessAnOrderNamesThem) {
    // MIN skips NULL and yields nothing if no order names a supervisor; the assertion then stops
    // the test before it opens a contact without an ID.
    const QString named = db1.ExecuteCommand("SELECT MIN(SupervisorContactKey) FROM OrderMaster");
    ASSERT_FALSE(named.isEmpty());
    TBaseScrollForm& kept = contact(named);
    session.answers.expect("This contact can't be deleted because of");
    Click(kept, "Delete");
    EXPECT_TRUE(kept.isVisible());
    EXPECT_NE(column(named, "Contact_ID"), "");
    kept.close();

    // Each subquery leaves out NULL, because a single NULL in the list would keep NOT IN from ever
    // being true and no contact would be found.
    const QString free =
        db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Contact_ID NOT IN "
                           "(SELECT SupervisorContactKey FROM OrderMaster WHERE SupervisorContactKey IS NOT NULL) AND Contact_ID NOT IN "
                           "(SELECT TakenContactKey FROM OrderMaster WHERE TakenContactKey IS NOT NULL) AND Contact_ID NOT IN "
                           "(SELECT StartContactKey FROM OrderMaster WHERE StartContactKey IS NOT NULL)");
    ASSERT_FALSE(free.isEmpty());
    TBaseScrollForm& gone = contact(free);
    // The question comes first and the success message after it, in the order of the answers.
    session.answers.expect("Any related Call Report items", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(gone, "Delete");
    EXPECT_FALSE(gone.isVisible());
    EXPECT_EQ(column(free, "Contact_ID"), "");
}

// Completing an item, or writing a new one, shows at once.
TEST_F(Contacts, HaveTheirOwnAgenda) {
    db1.Execute(QString("DELETE FROM Planner WHERE ContactKey = '%1' "
                        "INSERT INTO Planner (PlannerKey, ContactKey, Subject, DatetimeSuggested, UserOwner) "
                        "VALUES ('ZZ000001', '%1', 'Call him', '2026-03-01', 'demo')")
                    .arg(someone));
    Opened opened({"HT02"});
    TBaseScrollForm& master = contact(someone);
    // Tasks comes last and so stays the open page when the agenda takes the focus below.
    for (const char* page : {"Main", "Additional", "Internet", "Tasks"}) {
        master.openPage(QLatin1String(page));
        shoot(master, page);
    }
    auto& agenda = *master.findChild<TQORGridSQL*>("viewGridSQLAgenda");
    // Exactly the row inserted above, since his other items were deleted. F3 then has one record
    // it can open.
    ASSERT_EQ(agenda.GetRowCount(), 1);
    Front(master);
    agenda.view().setFocus();
    Press(Qt::Key_F3);
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, "ZZ000001");

    db1.Execute("UPDATE Planner SET IsCompleted = 1 WHERE PlannerKey = 'ZZ000001'");
    // The update went past the screens, so the grid learns of it only through this notice;
    // processing events then lets it reload.
    recordChanges.Tell("Planner");
    QCoreApplication::processEvents();
    EXPECT_EQ(agenda.GetRowCount(), 0);
    Press(Qt::Key_F3);
    EXPECT_EQ(opened.size(), 1) << "nothing is selected";
}

// A contact without a portal account needs his registration code again.
TEST_F(Contacts, LoseTheirPortalAccountWithoutBeingChanged) {
    db1.Execute(QString("UPDATE ContactMaster SET WebAccount = 12, WebRegistrationCode = 'C-1' WHERE Contact_ID = '%1'").arg(someone));
    TBaseScrollForm& master = contact(someone);
    master.openPage("Internet");
    shoot(master, "Account");
    EXPECT_TRUE(master.fieldNamed(u"pdlblWebAccount")->isVisible());
    EXPECT_FALSE(master.fieldNamed(u"pdlblRegistrationCode")->isVisible());
    // The button writes to the table itself, without Save. That is why the form reports no changes
    // afterwards although WebAccount is empty. The code C-1 is kept and shown again in place of
    // the account.
    master.findChild<QPushButton*>("shortLinqoResetWebAccount")->click();
    EXPECT_FALSE(master.fieldNamed(u"pdlblWebAccount")->isVisible());
    EXPECT_TRUE(master.fieldNamed(u"pdlblRegistrationCode")->isVisible());
    EXPECT_FALSE(master.AnyChanges());
    EXPECT_EQ(column(someone, "WebAccount, WebRegistrationCode"), "|C-1|");
    master.close();
}
