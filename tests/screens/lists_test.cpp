/*
 * Runs the lookups and related lists against the demo database and checks what they show, open,
 * change and refuse. A test registers the lists, opens one through ShowLookup or OpenScreen,
 * fetches its form from g_wq by screen and owner, and then works it with keys and menu items as a
 * user would. Opened stands in for the screens that it is given and records what they were asked
 * to open. Questions and modal dialogs need their answer arranged before the step that raises
 * them. Several steps rely on the rows, names or ticks that earlier ones in the same test left
 * behind.
 */
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "schema/demo/cast.h"
#include "screens/lists/record_picks.h"
#include "screens/lists/related_list.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/windows.h"

#include <QAction>
#include <QCheckBox>
#include <QClipboard>
#include <QFocusEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPointer>
#include <QStatusBar>
#include <QTableView>

namespace {

template <class T>
T* openScreen(const QString& title) {
    for (TBForm* form : g_wq.forms())
        if (form->windowTitle().startsWith(title)) return static_cast<T*>(form);
    return nullptr;
}

QString status(TBForm& form) { return form.findChild<QStatusBar*>()->currentMessage(); }

// The field is emptied first, so that the text replaces the last criterion instead of being added
// to it. With an empty text Return still starts a search, one without criterion, for which the
// list may ask whether to display all rows.
void search(TBForm& list, const QString& text) {
    auto* find = list.findChild<QLineEdit*>("pdeCriteria");
    find->setFocus();
    find->clear();
    QTest::keyClicks(find, text);
    QTest::keyClick(find, Qt::Key_Return);
}

} // namespace

// Every list of the two tables fills, has the columns that its row names, and opens its records with the right keys.
TEST(Lists, AreFilledByTheirProcedures) {
    DemoSession session;
    RegisterLookups();
    RegisterRelatedLists();
    // Both arrays are indexed by the number of the list's owner and must stay parallel and in the
    // order of that enumeration: index 2 pairs Customer_ID with CustomerMaster. An owner kind
    // added there needs an entry in both.
    const char* const keys[] = {"", "Employee_ID", "Customer_ID", "Division_ID", "Contact_ID", "Order_ID", "Assignment_ID"};
    const char* const tables[] = {
        "", "EmployeeMaster", "CustomerMaster", "DivisionMaster", "ContactMaster", "OrderMaster", "OrderAssignment"};
    for (const RelatedList& list : RelatedLists()) {
        // The smallest key in the owner's table is certain to belong to a stored record, whatever
        // the demo data holds.
        const QString owner = db1.ExecuteCommand(QString("SELECT MIN(%1) FROM %2").arg(keys[int(list.owner)], tables[int(list.owner)]));
        SCOPED_TRACE(list.screen);
        ASSERT_TRUE(OpenScreen({.screen = list.screen, .owner = owner}));
        // A related list is found by its screen followed by its owner's key, so VW10 of contact
        // 00000001 is VW1000000001.
        auto* form = g_wq.FindForm<TBaseViewGridForm>(QString(list.screen) + owner);
        ASSERT_TRUE(form);
        // A percent sign in the title would be a placeholder that nobody has filled in.
        EXPECT_FALSE(form->windowTitle().contains('%')) << form->windowTitle().toStdString();
        EXPECT_TRUE(status(*form).endsWith("on file")) << status(*form).toStdString();
        if (form->viewGridSQL().GetRowCount() > 1 || QString(list.screen) == "VW66") shoot(*form, list.screen);
        form->close();
        QTest::qWait(0); // it is gone then, and its slot free
    }
    for (const LookupKind& kind : LookupKinds()) {
        SCOPED_TRACE(kind.screen);
        ShowLookup({.screen = kind.screen, .owner = "00000001"});
        auto* form = g_wq.FindForm<TvwL>(QString(kind.screen) + "00000001");
        ASSERT_TRUE(form);
        QTest::keyClick(form, Qt::Key_F5);
        // Either ending will do, because the wording depends on the number of rows, as in 1 entry
        // matches and 0 entries match.
        EXPECT_TRUE(status(*form).endsWith(kind.found[0]) || status(*form).endsWith(kind.found[1])) << status(*form).toStdString();
        // The further columns are separated by semicolons and the name column is added to them.
        // Without further columns the text is a semicolon and the name; skipping the empty part
        // leaves just the name to be looked up.
        for (const QString& column : QString(kind.further).append(';').append(kind.name).split(';', Qt::SkipEmptyParts))
            EXPECT_GE(form->viewGridSQL().Layout().indexOf(column), 0) << column.toStdString();
        shoot(*form, kind.screen);
        form->close();
        QTest::qWait(0); // it is gone then, and its slot free
    }
}

// What is hidden is listed for whoever asks for it, and for nobody else.
TEST(Lists, ShowHiddenItemsOnlyWhenAsked) {
    DemoSession session;
    RegisterLookups();
    RegisterRelatedLists();
    // With every division, contact and billing profile hidden, a list of them has to be empty
    // until the box is ticked. Any row before that is one that slipped through.
    db1.Execute(
        "UPDATE DivisionMaster SET Is_Hidden = 1 UPDATE ContactMaster SET Inactive = 1 UPDATE CustomerBillingProfile SET Is_Hidden = 1");
    // F5 fills the list with the box unticked, which must give no rows. The click on the box has
    // to bring them by itself, as no second F5 follows.
    const auto check = [](const char* screen) {
        SCOPED_TRACE(screen);
        auto* form = g_wq.FindForm<TBaseViewGridForm>(QString(screen) + "00000001");
        ASSERT_TRUE(form);
        QTest::keyClick(form, Qt::Key_F5);
        EXPECT_EQ(form->viewGridSQL().GetRowCount(), 0);
        form->findChild<QCheckBox*>("ShowHiddenCheckbox")->click();
        EXPECT_GT(form->viewGridSQL().GetRowCount(), 0);
        form->close();
        QTest::qWait(0);
    };
    // Only lists that can hide something have the box that the check clicks; the lookups below are
    // chosen by their kind of box for the same reason.
    for (const RelatedList& list : RelatedLists())
        if (list.hidden && OpenScreen({.screen = list.screen, .owner = "00000001"})) check(list.screen);
    for (const LookupKind& kind : LookupKinds()) {
        if (kind.box != LookupKind::Hidden) continue;
        ShowLookup({.screen = kind.screen, .owner = "00000001"});
        check(kind.screen);
    }
}

// A contact called Ann Smith has to be found as Smith, as Ann Smith and as Smith, A. The names
// come from the database, so the test doesn't depend on a particular person in the demo data.
TEST(Lists, FindCustomersAndContactsByTheNamesThatPeopleRemember) {
    DemoSession session;
    const QString person = "SELECT %1 FROM ContactMaster WHERE Contact_ID = (SELECT MIN(Contact_ID) FROM ContactMaster WHERE Inactive = 0)";
    const QString first = db1.ExecuteCommand(person.arg("First_Name")), last = db1.ExecuteCommand(person.arg("Last_Name"));
    for (const QString& typed : {last, first + ' ' + last, last + ", " + first.left(1)})
        EXPECT_GT(db1.Query("EXECUTE GRID_LOOKUP_CONTACT '2', " + QuotedStr(typed)).rowCount(), 0) << typed.toStdString();
    // The customer is taken from DivisionMaster so that it has a division to be found, too.
    // Searching for zenith then shows that neither the leading article nor the capital letter has
    // to be typed, and that divisions and contacts are found by their customer's name.
    db1.Execute(
        "UPDATE CustomerMaster SET Customer_Name = 'The Zenith Works' WHERE Customer_ID = (SELECT MIN(Customer_ID) FROM DivisionMaster)");
    for (const char* list : {"CUSTOMER", "DIVISION", "CONTACT"})
        EXPECT_GT(db1.Query(QString("EXECUTE GRID_LOOKUP_%1 '2', 'zenith'").arg(list)).rowCount(), 0) << list;
}

TEST(Lists, SearchOpenAndDelete) {
    DemoSession session;
    RegisterLookups();
    // Only these screens count as registered here. That is why Assignments can be chosen further
    // down while Benefits is disabled.
    Opened opened({"CM02", "VW22", "HT03"});
    const QString name = db1.ExecuteCommand("SELECT MAX(Customer_Name) FROM CustomerMaster");
    const QString id = db1.ExecuteCommand("SELECT Customer_ID FROM CustomerMaster WHERE Customer_Name = " + QuotedStr(name));
    const auto lookup = [](const char* screen) {
        ShowLookup({.screen = screen});
        return g_wq.FindForm<TvwL>(screen);
    };

    TvwL* list = lookup("CM01");
    EXPECT_EQ(lookup("CM01"), list) << "once is enough";
    EXPECT_EQ(list->viewGridSQL().GetRowCount(), 0) << "it waits for a name";
    search(*list, name);
    EXPECT_EQ(status(*list), "1 entry matches your search criteria");
    // Returns the key of the row that was gone to and the criterion that is left, with a space
    // between them. An emptied criterion therefore shows as a trailing space.
    const auto goTo = [&](const QString& key) {
        list->GoTo("Customer ID", key);
        return list->viewGridSQL().CellText("Customer ID") + u' ' + list->findChild<QLineEdit*>("pdeCriteria")->text();
    };
    // After the renaming, customer 00000001 can't be found by the criterion that is still in the
    // field. Going to the first key keeps the criterion, since it finds that record; going to
    // 00000001 has to empty it.
    db1.Execute("UPDATE CustomerMaster SET Customer_Name = 'Zz' WHERE Customer_ID = '00000001'");
    // Without rows the list can't just move to one that it already has, but must fetch the record.
    list->viewGridSQL().Clear();
    EXPECT_EQ(goTo(id), id + u' ' + name) << "what is looked for stays where it finds the record";
    EXPECT_EQ(goTo("00000001"), "00000001 ");
    search(*list, name);
    QTest::keyClick(list, Qt::Key_F9);
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, id);
    EXPECT_FALSE(list->isVisible()) << "it closes once a record is open";

    // What the row offers, from the Options at the side.
    list = lookup("CM01");
    search(*list, "no such customer");
    EXPECT_EQ(status(*list), "0 entries match your search criteria");
    // There is no row to open, so the number of opened screens stays at 1.
    QTest::keyClick(list, Qt::Key_F9);
    EXPECT_EQ(opened.size(), 1);
    search(*list, name);
    auto& menu = *list->findChild<TQORSmoothMenu*>();
    EXPECT_FALSE(menu.SubItemByCaption("Options", "Benefits")->isEnabled()) << "nobody has registered it";
    menu.SubItemByCaption("Options", "Assignments")->trigger();
    ASSERT_EQ(opened.size(), 2);
    // A list of the customer's assignments gets the customer as its owner, with the letters of its
    // kind as context, where opening the customer itself passes the key as the record.
    EXPECT_EQ(opened[1].owner, id);
    EXPECT_EQ(opened[1].context, "CM");

    // The doubled apostrophe is how SQL writes a single one, so the stored name is O'Fallon Print.
    // The vendor list at the end of the test has at least this row to delete.
    db1.Execute("INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('00000009', 'O''Fallon Print')");
    // The keys of the menu work while it is closed, also after it was open.
    list = lookup("CM01");
    search(*list, name);
    auto* find = list->findChild<QLineEdit*>("pdeCriteria");
    for (const auto from : {Qt::ActiveWindowFocusReason, Qt::OtherFocusReason}) { // a record, another page of the main window
        // The selection is removed first, so that only the focus event can have brought it back.
        find->deselect();
        QFocusEvent back(QEvent::FocusIn, from);
        QApplication::sendEvent(find, &back);
        EXPECT_EQ(find->selectedText(), name) << "the next name takes its place after this, too: " << from;
    }
    QAction* options = list->findChild<TQORSmoothMenu*>()->OptionsMenu();
    options->menu()->popup({});
    options->menu()->close();
    // Qt delivers shortcuts to the active window only. The popup may have taken that from the
    // list, so the key has to wait until the list is active again.
    list->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(list));
    QTest::keyClick(list, Qt::Key_F6);
    ASSERT_EQ(opened.size(), 3);
    EXPECT_EQ(opened[2].screen, "HT03");

    list = lookup("CM01");
    search(*list, name);
    list->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(list));
    // Both keys go to the search field, which keeps the focus: the arrow has to reach the rows
    // from there, and Return must then open the row instead of searching again.
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Return}) QTest::keyClick(list->findChild<QLineEdit*>("pdeCriteria"), key);
    ASSERT_EQ(opened.size(), 4) << "the only one is chosen with the arrows, too";
    EXPECT_EQ(opened[3].record, id);

    list = lookup("AV02");
    // A search without criterion asks before it fetches everything, and the answer must be ready
    // before the search starts.
    session.answers.expect("Display all rows?", Answer::Yes);
    search(*list, "");
    const int vendors = list->viewGridSQL().GetRowCount();
    ASSERT_GT(vendors, 0);
    session.answers.expect("You are about to remove this Vendor entry.", Answer::Yes);
    list->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->trigger();
    EXPECT_EQ(list->viewGridSQL().GetRowCount(), vendors - 1);
    list->close();
}

// Whatever comes into the list, or goes, while the question is open.
TEST(Lists, DeleteTheRowThatTheyAskedAbout) {
    DemoSession session;
    RegisterLookups();
    RegisterRelatedLists();
    // Answers Yes to whatever is asked, but first moves the list to its second row, as a refresh
    // might while the question is open. Code that reads the current row only after the answer
    // would then delete the wrong record. While rows is null, nothing moves and the question is
    // merely answered. A plain message fails the test.
    struct Meanwhile : MessagePresenter {
        TQORGridSQL* rows = nullptr;
        Answer ask(const Question&) override {
            if (rows) rows->SetRow(2);
            return Answer::Yes;
        }
        void show(const TMessageList& messages) override { ADD_FAILURE() << messages[0].MessageString.toStdString(); }
    } meanwhile;
    // This replaces the session's own answers, so nothing in this test may rely on an expectation
    // set there.
    setMessagePresenter(&meanwhile);
    ShowLookup({.screen = "AV02"});
    auto* vendors = g_wq.FindForm<TvwL>("AV02");
    search(*vendors, "");
    // Set only after the search, whose question is answered before there are any rows to move
    // between.
    meanwhile.rows = &vendors->viewGridSQL();
    // The key is noted before the command, since row 1 holds another record, or none, after the
    // deletion.
    const QString vendor = meanwhile.rows->RowKey(1);
    vendors->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->trigger();
    EXPECT_FALSE(db1.DoesTableRowExist("VendorAffiliated", "Vendor_ID = " + QuotedStr(vendor)));
    vendors->close();

    // Gives the contact's reports an attachment, so that the first row has one to lose.
    db1.Execute("UPDATE History SET AttachType = 'plan.txt' WHERE Contact_ID = '00000001' AND Event = 'CR'");
    OpenScreen({.screen = "VW10", .owner = "00000001", .context = "CT"});
    auto* reports = g_wq.FindForm<TBaseViewGridForm>("VW1000000001");
    meanwhile.rows = &reports->viewGridSQL();
    const QString report = meanwhile.rows->RowKey(1);
    Choose(reports->viewGridSQL().view(), "Delete Attachment");
    EXPECT_EQ(db1.ExecuteCommand("SELECT AttachType FROM History WHERE History_ID = " + QuotedStr(report)), "");
    reports->close();
    // The presenter is a local object and is destroyed before the session, so the session's
    // answers must be back in place before this scope ends.
    setMessagePresenter(&session.answers);
}

// A list that is kept open follows what is stored, at its row and place; one whose records can't open stays.
TEST(Lists, FollowWhatIsStored) {
    DemoSession session;
    RegisterRelatedLists();
    const QString employee = db1.ExecuteCommand("SELECT MIN(EMPLOYEE_ID) FROM EmployeePastEmployer");
    ASSERT_TRUE(OpenScreen({.screen = "VW69", .owner = employee}));
    auto* list = g_wq.FindForm<TBaseViewGridForm>("VW69" + employee);
    ASSERT_GT(list->viewGridSQL().GetRowCount(), 0);
    QTest::keyClick(list, Qt::Key_F9);
    EXPECT_TRUE(list->isVisible()) << "nobody has registered its screen";

    db1.Execute("DELETE FROM EmployeePastEmployer WHERE EMPLOYEE_ID = " + QuotedStr(employee));
    // No screen is passed along here, and for this list the table and key alone are not enough to
    // make it read its rows again. The rows that are already deleted in the database therefore
    // stay on view.
    recordChanges.Tell("EmployeePastEmployer", employee);
    QTest::qWait(0);
    EXPECT_GT(list->viewGridSQL().GetRowCount(), 0) << "the table wasn't named";
    TBForm screen("EM04");
    // The same table and key, now told by a form of the screen EM04, do renew the list.
    recordChanges.Tell("EmployeePastEmployer", employee, &screen);
    // The renewal comes through the event loop and not within Tell, so the test has to wait for
    // it.
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->viewGridSQL().GetRowCount() == 0; }));
    EXPECT_EQ(status(*list), "0 items on file");
    list->close();
}

// So does a lookup, also what its rows only name or count.
TEST(Lists, FollowTheRecordsThatTheirRowsName) {
    DemoSession session;
    RegisterLookups();
    // Each case names the lookup, the table that is told as changed, the statement that changes
    // it, and the column with the text expected afterwards. In the first, customer 00000002 loses
    // its divisions to 00000001, so its count must become 0 although its own record is untouched.
    const struct {
        const char *screen, *changed, *change, *column, *shown;
    } cases[] = {
        {"CM01", "DivisionMaster", "UPDATE DivisionMaster SET Customer_ID = '00000001' WHERE Customer_ID = '00000002'", "Divisions", "0"},
        {"DV01", "CustomerMaster", "UPDATE CustomerMaster SET Customer_Name = 'Zenith'", "Customer Name", "Zenith"},
        {"CT02", "CustomerMaster", "UPDATE CustomerMaster SET Customer_Name = 'Nadir'", "Customer Name", "Nadir"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.screen);
        ShowLookup({.screen = one.screen});
        auto* list = g_wq.FindForm<TvwL>(one.screen);
        // A key is a valid criterion, too, and leads to exactly one row. It also still finds that
        // row after the customer's name has changed.
        search(*list, "00000002");
        ASSERT_EQ(list->viewGridSQL().GetRowCount(), 1);
        db1.Execute(one.change);
        // Without a key the list can't tell which of its rows are concerned; it has to renew
        // whatever depends on that table.
        recordChanges.Tell(one.changed);
        EXPECT_EQ_SOON(list->viewGridSQL().CellText(one.column), one.shown);
        list->close();
    }
}

// Nobody waits for a thousand rows because one has changed, nor because of what they only name.
TEST(Lists, RenewOneOfManyRows) {
    DemoSession session;
    RegisterLookups();
    // Makes a thousand vendors from the table of places. The keys are cut to their last eight
    // characters: place 5 gives 90000005 and place 123 gives 00000123. The common start of the
    // names lets one search find them all.
    db1.Execute(
        "INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) SELECT TOP 1000 RIGHT('9000000' + CONVERT(varchar(8), GeoLocationKey), 8), "
        "'Many ' + City FROM CodeGeoLocation ORDER BY GeoLocationKey");
    ShowLookup({.screen = "AV02"});
    auto* list = g_wq.FindForm<TvwL>("AV02");
    search(*list, "many");
    TQORGridSQL& rows = list->viewGridSQL();
    ASSERT_GE(rows.GetRowCount(), 1000);
    // Keys and text are read now because the rows change below, and the old name of the second row
    // is what shows that it wasn't read again.
    const QString first = rows.RowKey(1), second = rows.RowKey(2), unchanged = rows.CellText("Vendor Name", 2);
    // Both vendors are renamed but only the first is told. If the second row showed the new name
    // as well, the list would have fetched more than the one row.
    db1.Execute("UPDATE VendorAffiliated SET Vendor_Name = 'One' WHERE Vendor_ID IN (" + first + ", " + second + ")");
    recordChanges.Tell("VendorAffiliated", first);
    EXPECT_EQ_SOON(rows.CellText("Vendor Name", 1), "One");
    EXPECT_EQ(rows.CellText("Vendor Name", 2), unchanged);
    db1.Execute("DELETE FROM VendorAffiliated WHERE Vendor_ID = " + second);
    // For a deleted record the key is enough to take out its row and correct the count, from 1000
    // to 999. The renamed vendor stays, although its name no longer matches the search.
    recordChanges.Tell("VendorAffiliated", second);
    EXPECT_SOON(status(*list).startsWith("999 "));
    recordChanges.Tell("VendorAffiliated"); // many
    // Without a key the whole search runs again. Of the 1000 vendors one is deleted and one is now
    // called One, which doesn't match many, so 998 are left.
    EXPECT_EQ_SOON(rows.GetRowCount(), 998);
    list->close();
}

// A colleague has deleted the row's record: whatever is chosen for it says so, and the row goes.
TEST(Lists, TellThatARecordIsGone) {
    DemoSession session;
    RegisterLookups();
    Opened opened({"CT03", "VW10"});
    ShowLookup({.screen = "CT02"});
    auto* list = g_wq.FindForm<TvwL>("CT02");
    // The first round opens the record itself, the second a command from its Options. Both have to
    // notice the loss, and the contact is inserted again for the second.
    for (const bool select : {true, false}) {
        db1.Execute("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) "
                    "SELECT '99999999', MIN(Division_ID), 'Zoe', 'Quill' FROM DivisionMaster");
        search(*list, "99999999");
        ASSERT_EQ(list->viewGridSQL().GetRowCount(), 1);
        // Deleted behind the list's back: nothing is told to recordChanges, so the row is still
        // there when the command is given.
        db1.Execute("DELETE FROM ContactMaster WHERE Contact_ID = '99999999'");
        session.answers.expect("This record no longer exists.");
        if (select)
            QTest::keyClick(list, Qt::Key_F9);
        else
            list->findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", "Sales Call Reports")->trigger();
        // Both screens are registered, so it is the missing record that keeps them from opening.
        EXPECT_TRUE(opened.isEmpty());
        EXPECT_TRUE(list->isVisible());
        EXPECT_EQ_SOON(list->viewGridSQL().GetRowCount(), 0);
    }
    list->close();
}

TEST(Lists, OfferReadersNothingToWrite) {
    // Signs in as a user who may read but not write, with the same demo content as the other
    // tests.
    Session session("GRACE", TestDatabase::Content::Demo);
    RegisterLookups();
    // A command whose screen nobody has registered is disabled for everybody. With the screens
    // registered, a disabled one shows what this user may not do.
    Opened opened({"CM02", "CM05", "HT02", "HT03", "HT05"});
    ShowLookup({.screen = "CM01"});
    auto* list = g_wq.FindForm<TvwL>("CM01");
    search(*list, db1.ExecuteCommand("SELECT MAX(Customer_Name) FROM CustomerMaster"));
    auto& menu = *list->findChild<TQORSmoothMenu*>();
    EXPECT_FALSE(menu.MenuItemByCaption("New")->isEnabled());
    for (const auto& [caption, allowed] :
         {std::pair{"Master", true}, {"View History", true}, {"Add History", false}, {"Add Calendar Item", false}})
        EXPECT_EQ(menu.SubItemByCaption("Options", caption)->isEnabled(), allowed) << caption;
    list->close();
}

TEST(Lists, KeepTheirRowMarkedWhenClickedBesideIt) {
    DemoSession session;
    RegisterLookups();
    ShowLookup({.screen = "CM01"});
    auto* list = g_wq.FindForm<TvwL>("CM01");
    search(*list, db1.ExecuteCommand("SELECT MAX(Customer_Name) FROM CustomerMaster"));
    QTableView& rows = list->viewGridSQL().view();
    ASSERT_TRUE(rows.selectionModel()->hasSelection());
    // The point is 20 pixels from the left edge and 5 above the bottom of the viewport, since
    // subtracting -20 moves it to the right. With a single row found, that is the empty area below
    // it, where a click in a table view would normally clear the selection.
    QTest::mouseClick(rows.viewport(), Qt::LeftButton, {}, rows.viewport()->rect().bottomLeft() - QPoint(-20, 5));
    EXPECT_TRUE(rows.selectionModel()->hasSelection()) << "it is the one that the commands are for";
    list->close();
}

TEST(Lists, LeadToEachWayOfCompletingATask) {
    DemoSession session;
    RegisterLookups();
    Opened opened({"HT02"});
    // The planner is emptied first, so that this task is the only row and the menu commands are
    // about it without anything being selected.
    db1.Execute("DELETE FROM Planner INSERT INTO Planner (PlannerKey, Subject, DatetimeSuggested, UserOwner, IsTimeless) "
                "VALUES ('P0000001', 'Call', GETDATE(), 'demo', 1)");
    for (const auto& [caption, way] : {std::pair{"Complete Suggested Task", ""},
                                       {"Reschedule Task", "RESCHEDULETASK"},
                                       {"Schedule as Appointment", "SCHEDULEAPPOINTMENT"}}) {
        // No search is needed here: with an owner given, the lookup already has its rows when it
        // opens.
        ShowLookup({.screen = "TS01", .owner = "demo"});
        g_wq.FindForm<TvwL>("TS01demo")->findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", QLatin1String(caption))->trigger();
        ASSERT_FALSE(opened.isEmpty());
        // The three commands open the same screen for the same task and differ only in the detail.
        // Completing has none, so the expected text then ends with the space.
        EXPECT_EQ(opened.last().record + u' ' + opened.last().detail, QString("P0000001 ") + way);
    }
}

// Of the orders that somebody qualifies for, one is offered to him, not to whom one would have to look up.
TEST(Lists, AssignTheEmployeeWhoseMatchesTheyAre) {
    DemoSession session;
    RegisterRelatedLists();
    Opened opened({"ZM01", "QUICKASSIGN"});
    // The owner of this list is the employee and its rows are orders. Quick Assign must pass on
    // both: the order of the row as the record and the employee as the owner.
    OpenScreen({.screen = "VW74", .owner = "00000010"});
    auto* list = g_wq.FindForm<TBaseViewGridForm>("VW7400000010");
    const QString order = list->viewGridSQL().CellText("Order ID");
    list->findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", "Quick Assign")->trigger();
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, order);
    EXPECT_EQ(opened[0].owner, "00000010");
}

TEST(Lists, ReturnTheRecordThatIsPicked) {
    DemoSession session;
    TQORxEdit field;
    const QString contact = db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Inactive = 0");
    // The lookup is limited to one division, so it must be the division of the contact that is to
    // be found.
    const QString division = RelatedKey(TQORContext::Contact, contact, TQORContext::Division);
    const QString name = ContactName(contact);
    field.SetEditText(name);
    {
        // The lookup is modal and returns only once its dialog is closed. What happens in it must
        // therefore be set up before the call, and runs while the call is waiting.
        const InNextDialog pick([&](QDialog& list) {
            EXPECT_EQ(static_cast<TvwL&>(list).viewGridSQL().CellText("Contact ID"), contact) << "the one that is typed";
            QTest::keyClick(&list, Qt::Key_F9);
        });
        field.SetEditText(name);
        EXPECT_TRUE(LookUpContactNamePerCustomer(field, division));
    }
    EXPECT_EQ(field.GetEditText(), name) << "first name first";
    {
        // The ampersand and the apostrophe have to reach the search field unaltered. Escape makes
        // the call return false, and the text in the field stays as it was typed.
        field.SetEditText("Zebra & O'Dell");
        const InNextDialog pick([](QDialog& list) {
            EXPECT_EQ(list.findChild<QLineEdit*>("pdeCriteria")->text(), "Zebra & O'Dell");
            QTest::keyClick(&list, Qt::Key_Escape);
        });
        EXPECT_FALSE(LookUpCustomer(field));
    }
    EXPECT_EQ(field.GetEditText(), "Zebra & O'Dell");
    {
        field.SetEditText("harm");
        // Return goes to whatever has the focus when the dialog opens. It can only pick a customer
        // because the search for harm has already run by then.
        const InNextDialog pick([](QDialog& list) { QTest::keyClick(list.focusWidget(), Qt::Key_Return); });
        EXPECT_TRUE(LookUpCustomer(field)) << "it is looked for at once";
    }
    EXPECT_EQ(field.GetEditText(), cast::smallCustomer);

    // Who looks at a record instead has picked none.
    Opened opened({"CM02"});
    {
        const InNextDialog look([](QDialog& list) {
            search(static_cast<TvwL&>(list), db1.ExecuteCommand("SELECT MAX(Customer_Name) FROM CustomerMaster"));
            list.findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", "Master")->trigger();
        });
        EXPECT_FALSE(LookUpCustomer(field));
    }
    EXPECT_EQ(opened.size(), 1);
    // The master that was opened belongs to another customer, but the field keeps the one picked
    // before.
    EXPECT_EQ(field.GetEditText(), cast::smallCustomer);
}

// To whoever has an address, each with his own key; or all addresses at once into another program.
TEST(Lists, WriteToAllThatAreTicked) {
    DemoSession session;
    RegisterLookups();
    // Leaves two contacts without an address, so that ticking all of them has some to pass over.
    db1.Execute("UPDATE ContactMaster SET InternetSMTPEmail = NULL WHERE Contact_ID IN ('00000003', '00000005')");
    Opened opened({"EMAIL"});
    ShowLookup({.screen = "CT02"});
    auto* list = g_wq.FindForm<TvwL>("CT02");
    session.answers.expect("Display all rows?", Answer::Yes);
    search(*list, "");
    // Some of the commands are under Options and others at the top of the menu, so both are tried.
    // The failed assertion leaves only this lambda, but it does fail the test.
    const auto choose = [list](const char* action) {
        auto& menu = *list->findChild<TQORSmoothMenu*>();
        QAction* item = menu.SubItemByCaption("Options", QLatin1String(action));
        if (!item) item = menu.MenuItemByCaption(QLatin1String(action));
        ASSERT_TRUE(item && item->isEnabled()) << action;
        item->trigger();
    };
    choose("Select All for Email");
    TQORGridSQL& rows = list->viewGridSQL();
    // The two lists grow together in row order, so that the same index means the same contact in
    // both. The letter's screen gets them joined in just this way.
    QStringList keys, addresses;
    for (int row = 1; row <= rows.GetRowCount(); ++row)
        if (const QString address = rows.CellText("Email Address", row); !address.isEmpty()) {
            keys.append(list->viewGridSQL().RowKey(row));
            addresses.append(address);
        }
    ASSERT_GT(keys.size(), 1);
    choose("Copy All Selected Email Address To Clipboard");
    EXPECT_EQ(QApplication::clipboard()->text(), addresses.join(u';'));
    // This command is about the current row and ignores the ticks, which are still set on the
    // others.
    rows.SetRow(2);
    choose("Copy Email Address To Clipboard");
    EXPECT_EQ(QApplication::clipboard()->text(), rows.CellText("Email Address", 2));
    choose("Email All Selected");
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].record, keys.join(u';'));
    EXPECT_EQ(opened[0].detail, addresses.join(u';'));
    EXPECT_EQ(opened[0].context, "CT");
    // The letter's screen reports each contact that it has reached through this callback, and the
    // list then unticks that contact, so that a second attempt would write only to the rest.
    opened[0].added(keys[0]); // one of them was reached
    // Row 1 is the first with an address, so its key is keys[0] and both sides are false once it
    // is unticked.
    EXPECT_EQ(rows.CellText("Email ?", 1) == "1", rows.RowKey(1) != keys[0]);
    EXPECT_EQ(rows.CheckedValues("Email Address", "Email ?").size(), addresses.size() - 1);

    choose("Unselect All for Email");
    session.answers.expect("No contact has been selected");
    choose("Email All Selected");
    EXPECT_EQ(opened.size(), 1);
    // The pointer becomes null when the form is destroyed, which happens some time after close.
    // Waiting for it ensures that the callback below runs without its list and not merely with a
    // hidden one.
    const QPointer<TBForm> gone(list);
    list->close();
    EXPECT_SOON(!gone);
    opened[0].added(keys[1]); // a letter may take longer than its list is open
}

TEST(Lists, GiveMatchesAnotherNameOrOwner) {
    DemoSession session;
    RegisterLookups();
    // Two matches with known keys, so that the queries sorted by key return Welders first and the
    // one that is changed second.
    db1.Execute("DELETE FROM ZMResponse DELETE FROM ZentraMATCHSearches INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, "
                "ZentraMATCHDescription, UserKey) VALUES ('90000001', 'Welders', 'demo'), ('90000002', 'Drivers', 'demo')");
    ShowLookup({.screen = "ZM09"});
    auto* list = g_wq.FindForm<TvwL>("ZM09");
    TQORGridSQL& rows = list->viewGridSQL();
    ASSERT_TRUE(rows.SelectRow({"Description"}, {"Drivers"}));
    auto& menu = *list->findChild<TQORSmoothMenu*>();
    // Only the first attempt may have an effect: a blank name is refused even with Return, and
    // Escape discards a good one. The name must therefore still be O'Hare drivers after the third.
    for (const auto& [name, key] : {std::pair{"O'Hare drivers", Qt::Key_Return}, {" ", Qt::Key_Return}, {"Night shift", Qt::Key_Escape}}) {
        const InNextDialog type([name, key](QDialog& question) {
            auto* line = question.findChild<QLineEdit*>();
            EXPECT_EQ(question.windowTitle() + u'|' + question.findChild<QLabel*>()->text() + u'|' + QString::number(line->maxLength()),
                      "Rename an ZentraMATCH|Enter a new name for this ZentraMATCH|50");
            // The shortened word fits both old names, Drivers in the first round and O'Hare
            // drivers in the later ones, which differ in the capital letter.
            EXPECT_TRUE(line->text().endsWith("rivers")) << "it begins with the old one";
            line->setText(name);
            QTest::keyClick(line, key);
        });
        menu.MenuItemByCaption("Rename")->trigger();
    }
    EXPECT_EQ(db1.Query("SELECT ZentraMATCHDescription FROM ZentraMATCHSearches ORDER BY ZentraMATCHKey").texts(),
              QStringList({"Welders", "O'Hare drivers"}));
    EXPECT_TRUE(rows.SelectRow({"Description"}, {"O'Hare drivers"})) << "the list shows it";

    QAction* remove = menu.MenuItemByCaption("Delete");
    // The box is clicked in the first round only, as a second click would limit the list to the
    // user's own matches again. Among everybody's, Delete is offered to administrators alone.
    for (const bool administers : {false, true}) {
        User.IsAdministrator = administers;
        if (!administers) ClickButton(*list, "pdckMineOnly");
        list->viewGridSQL().RefreshSQL();
        EXPECT_EQ(remove->isVisible(), administers) << "of everybody's";
    }
    // Removes all ticks and then sets one on the current row, so that the change of owner reaches
    // a single match. The other has to stay with demo.
    rows.SetCheckbox({}, false);
    rows.SetCellText("Select", "1");
    const InNextDialog pick([](QDialog& users) {
        auto& grid = *users.findChild<TQORGridSQL*>();
        ASSERT_TRUE(grid.SelectRow({"Code"}, {"ANNA"}));
        // The signal is emitted directly, which picks the selected user without having to find the
        // place of his row on the screen.
        Q_EMIT grid.doubleClicked();
    });
    QAction* change = menu.SubItemByCaption("Options", "Change User Owner All Selected");
    ASSERT_TRUE(change && change->isEnabled());
    change->trigger();
    EXPECT_EQ(db1.Query("SELECT UserKey FROM ZentraMATCHSearches ORDER BY ZentraMATCHKey").texts(), QStringList({"demo", "ANNA"}));
    EXPECT_TRUE(rows.CheckedKeys().isEmpty()) << "the next change begins anew";
    // The row is found and read without a refresh by the test, so the list itself must have taken
    // over the new owner.
    ASSERT_TRUE(rows.SelectRow({"Description"}, {"O'Hare drivers"}));
    EXPECT_EQ(rows.CellText("Owner"), "ANNA");
}

TEST(RecordActions, AreAboutTheRecordThatTheyName) {
    DemoSession session;
    Opened opened({"OM01", "OM08", "CM07", "VW62", "HT03", "DV02"});
    using enum TQORContext;
    const QString temp = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'T'");
    const QString career = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderCareer");
    const QString customer = RelatedKey(Order, temp, Customer);
    // What an action is expected to do. The flag is the result of DoRecordAction; an empty screen
    // means that nothing is opened, and the remaining texts are then not compared.
    struct Case {
        TQORContext kind;
        QString key;
        int tag;
        bool known;
        const char* opens = "";
        QString record = {}, owner = {}, context = {};
    };
    // A known action needn't open a screen here: tag 13 of an employee returns true and opens
    // nothing. The same tag 0 leads to OM01 for a temporary order and to OM08 for a career order.
    // Tag 3 of an order is about its customer, whose key becomes the owner.
    for (const Case& c : {Case{Employee, "00000001", 31, false},
                          {Employee, "00000001", 13, true},
                          {Assignment, "00000001", 1, true},
                          {Assignment, "00000001", 12, false},
                          {Order, temp, 0, true, "OM01", temp},
                          {Order, career, 0, true, "OM08", career},
                          {Order, temp, 1, true, "VW62", {}, temp, "OM"},
                          {Order, temp, 3, true, "CM07", {}, customer, "CM"},
                          {Customer, customer, 17, true, "HT03", {}, customer, "CM"}}) {
        SCOPED_TRACE(ContextLetters(c.kind).toStdString() + ' ' + std::to_string(c.tag));
        // Otherwise the screen opened by the case before would be taken for this one's.
        opened.clear();
        EXPECT_EQ(DoRecordAction(c.kind, c.key, c.tag), c.known);
        ASSERT_EQ(opened.size(), *c.opens ? 1 : 0);
        if (opened.isEmpty()) continue;
        EXPECT_EQ(opened[0].screen, c.opens);
        EXPECT_EQ(opened[0].record, c.record);
        EXPECT_EQ(opened[0].owner, c.owner);
        EXPECT_EQ(opened[0].context, c.context);
    }

    // From now on others see their own orders alone. A refusal leaves the list open for another row.
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE Branch_ID <> 'CHI'");
    RegisterRelatedLists();
    // The list is opened while the filter is still off, so that it has the row that is refused
    // afterwards.
    OpenScreen({.screen = "VW27", .owner = "00000001"});
    Configure(Key::BranchFilter, "BRANCH");
    // Without any privileges stored, nothing grants the user access to a further branch.
    db1.Execute("DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE");
    opened.clear();
    session.answers.expect("You are not allowed to see this screen due to branch security settings");
    DoRecordAction(Order, order, 1);
    EXPECT_TRUE(opened.isEmpty());

    auto* divisions = g_wq.FindForm<TBaseViewGridForm>("VW2700000001");
    ASSERT_TRUE(divisions->viewGridSQL().SelectRow({"Division Name"}, {"Joliet Warehouse"}));
    session.answers.expect("You are not allowed to see this screen due to branch security settings");
    // Opening a record normally closes the list, so its being visible afterwards shows that the
    // refusal was noticed in time.
    QTest::keyClick(divisions, Qt::Key_F9);
    EXPECT_TRUE(opened.isEmpty());
    EXPECT_TRUE(divisions->isVisible());
    divisions->close();
}
