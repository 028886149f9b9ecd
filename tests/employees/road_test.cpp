/*
 * Drives the employee screens as a recruiter would, with keystrokes, clicks and menu choices, and
 * compares what was stored by reading the tables with SQL. Screens are fetched by their ID, so a
 * test can follow one employee through the lookup, the master form and the steps of a directed
 * add. An expected message or question is announced to session.answers before the action that
 * raises it, and a handler for a dialog is set up before the key that opens it. Deleting and
 * cancelling are tested together with what must survive them: other employees, locks held
 * elsewhere and unsaved typing.
 */
#include "controls/grid/grid.h"
#include "core/sql.h"
#include "employees/fixture.h"
#include "employees/lookup.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "screens/forms/list_form.h"
#include "support/row_menu.h"

#include <QClipboard>
#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QToolButton>

// A recruiter adds somebody, finds him by a few letters, changes his address and what he can do, and sees it in the
// list.
TEST_F(Employees, AreFoundChangedAndSeenInTheList) {
    // Both surnames begin with "O'Fa", so "o'f" has to find two rows, and the apostrophe has to
    // get through the search as well as the save.
    add("Aoife", "O'Fallon").close();
    add("Abe", "O'Faber").close();
    ASSERT_TRUE(allScreensClosed());

    LoadEmployeeLookup();
    auto& lookup = *OpenScreenWithID<TBaseViewGridForm>("EM02");
    Front(lookup);
    QTest::keyClicks(lookup.findChild<QLineEdit*>("pdeCriteria"), "o'f");
    Press(Qt::Key_Return);
    ASSERT_EQ(lookup.viewGridSQL().GetRowCount(), 2);
    // Faber sorts before Fallon, so one step down leads from Abe to Aoife. The key read here
    // belongs to her and is used for the rest of the test.
    Press(Qt::Key_Down);
    const QString id = lookup.viewGridSQL().CellText("Employee Key");
    Press(Qt::Key_F3);

    TBForm& master = *OpenScreenWithID("EM01");
    EXPECT_TRUE(master.windowTitle().contains("Aoife O'Fallon"));
    // Quotes, a semicolon and a percent sign are in the text because the query after the save
    // compares it character by character.
    Type(master, "pdeMAddress1", "12 \"Long\" Street; 50%");
    // Only the postal code is typed. The city and state expected after the save, Milwaukee and WI,
    // have to be filled in by the form from 53202.
    Type(master, "pdeMPostal", "53202");
    Type(master, "pdeServiceArea", "CL/IN");
    // Opens the list of codes with F2 and checks that it stands on the code held so far. Space
    // then switches that row and row 1, and the handler inside answers the question about the
    // years. Both handlers are nested in the order in which their dialogs open.
    const auto specialize = [](TBForm& form, const char* now, const char* years) { // in accounting, which comes first
        const InNextDialog choose([&](QDialog& list) {
            const InNextDialog experience([&](QDialog& question) {
                question.findChild<QLineEdit*>()->setText(QLatin1String(years));
                question.accept();
            });
            auto& codes = *list.findChild<TQORGridSQL*>();
            EXPECT_EQ(codes.CellText("Code"), now);
            // Both row numbers are fixed before the loop moves the grid. From GEN, the first Space
            // takes GEN away and the second ticks ACC in row 1. From ACC both numbers are 1, so
            // the same row goes off and on again and gets its new years.
            for (const int row : {codes.GetRow(), 1}) {
                codes.SetRow(row);
                QTest::keyClick(&codes.view(), Qt::Key_Space);
            }
            list.accept();
        });
        Front(form);
        form.fieldNamed(u"pdeSpecialty")->FocusEdit();
        Press(Qt::Key_F2);
    };
    specialize(master, "GEN", "3.5");
    Click(master, "Save");

    // The result is one string with a bar after each column, so four columns end in a fourth bar.
    // The doubled apostrophe is SQL's way to write the one in O'Fallon.
    EXPECT_EQ(rowOf("SELECT Address1, City, StateCode, ResidencePostalCode FROM EmployeeMaster WHERE Last_Name = "
                    "'O''Fallon'"),
              "12 \"Long\" Street; 50%|Milwaukee|WI|53202|");
    // "CL/IN" becomes one row for each area. A count of 2 with CL as the smallest and IN as the
    // largest proves both without depending on row order.
    EXPECT_EQ(rowOf("SELECT COUNT(*), MIN(Service_Area), MAX(Service_Area) FROM EmployeeServiceArea WHERE Employee_ID = 1"), "2|CL|IN|");
    EXPECT_EQ(rowOf("SELECT SpecialtyCode, Years FROM EmployeeSpecialty WHERE EmployeeKey = 1 ORDER BY 1"), "ACC|3.50|");
    LoadEmployeeMasterForm(id);
    specialize(*OpenScreenWithID("EM01"), "ACC", "4"); // only the years are others
    Click(*OpenScreenWithID("EM01"), "Save");
    EXPECT_EQ(rowOf("SELECT SpecialtyCode, Years FROM EmployeeSpecialty WHERE EmployeeKey = 1 ORDER BY 1"), "ACC|4.00|");
    LoadEmployeeMasterForm(id);
    Type(*OpenScreenWithID("EM01"), "pdeServiceArea", "IN"); // he gives up the other one
    Click(*OpenScreenWithID("EM01"), "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(Service_Area) FROM EmployeeServiceArea WHERE Employee_ID = 1"), "1|IN|");
    const Opened mail({"EMAIL"});
    LoadEmployeeLookup();
    TQORGridSQL& list = OpenScreenWithID<TBaseViewGridForm>("EM02")->viewGridSQL();
    // Each pass ends on row 1, which is Abe. The second refresh therefore has to find Aoife from
    // another row, and the tick set after the loop goes to Abe.
    for (int listed = 0; listed < 2; ++listed) {
        RefreshEmployeeLookup(true, id, "", "O'Fallon");
        EXPECT_EQ(list.CellText("City"), "Milwaukee, WI");
        list.SetRow(1);
    }
    list.SetCheckbox("Select", true); // which is for other work
    session.answers.expect("Please tick \"Email ?\"");
    Click(*OpenScreenWithID("EM02"), "EMail Selected");
    // The addresses are made from the first names, so the clipboard text tells which rows were
    // copied and in what order. The table is changed behind the grid's back, so the grid has to be
    // refreshed before it can know them.
    db1.Execute("UPDATE EmployeeMaster SET InternetSMTPEmail = First_Name + '@example.com'");
    list.RefreshSQL();
    list.SetCheckbox("Select", true);
    Click(*OpenScreenWithID("EM02"), "Copy All Selected Email Address To Clipboard");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Abe@example.com;Aoife@example.com");
    Choose(list.view(), "Copy Email Address To Clipboard");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Abe@example.com");
}

// A new employee is led through the screens, back and forth, and is there at the end.
TEST_F(Employees, AreLedThroughTheirScreens) {
    // The master form counts as the first step, and two more follow it. The name joins the title
    // only when the step is left.
    TBForm& master = beginDirectedAdd("Grace", "Hopper");
    EXPECT_EQ(master.windowTitle(), "Employee Master [1 of 3]");
    Click(master, "Next to Employee Education");
    EXPECT_EQ(master.windowTitle(), "Employee Master [1 of 3] - Grace Hopper");
    // A step that is left is hidden, not destroyed. That is why the references to the forms stay
    // usable while the test goes back and forth.
    EXPECT_TRUE(master.isHidden());
    EXPECT_FALSE(master.findChild<QPushButton*>("pbSendWelcomeLetter")->isEnabled()) << "he gets it at the end";

    TBForm& education = *OpenScreenWithID("EM11");
    for (const auto* jump : education.fieldNamed(u"pdeEmployeeID")->findChildren<QToolButton*>())
        EXPECT_FALSE(jump->isEnabled()) << "one screen comes after the other";
    Type(education, "pdeInstiName", "Yale");
    Click(education, "Next to Employee Past Employers");
    TBForm& pastEmployer = *OpenScreenWithID("EM04");
    EXPECT_EQ(pastEmployer.windowTitle(), "Employee Past Employers [3 of 3] - Grace Hopper");
    Click(pastEmployer, "Previous to Employee Education");
    EXPECT_EQ(OpenScreenWithID("EM11"), &education);
    EXPECT_TRUE(pastEmployer.isHidden());
    // Vassar does not rename Yale but becomes a row of its own. "Change Yale" then goes back to
    // the first row, so Mathematics belongs to Yale, as the list of schools at the end shows.
    Type(education, "pdeInstiName", "Vassar"); // who comes back has remembered another one
    Click(education, "Change Yale");
    Type(education, "pdeMajor", "Mathematics");
    Click(education, "Previous to Employee Master");
    const auto* pages = master.findChild<QTabWidget*>("pages");
    for (int page = 0; page < pages->count(); ++page)
        EXPECT_FALSE(pages->tabText(page) == "Calendar" && pages->isTabVisible(page)) << "it comes once he has been added";
    // The surname changes in the middle of the chain. Steps that are open already have to take it
    // over, and so does the closing message.
    Type(master, "pdeLName", "Hooper");
    Click(master, "Next to Employee Education");
    EXPECT_EQ_SOON(education.windowTitle(), "Employee Education [2 of 3] - Grace Hooper");
    EXPECT_EQ(shown(education, "pdeMajor"), "Mathematics");
    Click(education, "Next to Employee Past Employers");

    session.answers.expect("Directed add for Grace Hooper has been completed");
    const Opened letters({"WELCOMELETTER"});
    Click(pastEmployer, "Save");
    ASSERT_EQ(letters.size(), 1);
    // The bar at the end of the query result is cut off before the parts are joined, so
    // "00000001|" gives "00000001/CALVANE".
    EXPECT_EQ(letters[0].owner + u'/' + letters[0].detail, rowOf("SELECT Employee_ID FROM EmployeeMaster").chopped(1) + "/CALVANE");
    EXPECT_TRUE(allScreensClosed());
    // Only the first two columns are compared with fixed text. Of the registration code the next
    // check asks no more than that it differs from the employee's key.
    EXPECT_EQ(rowOf("SELECT Status, City, WebRegistrationCode FROM EmployeeMaster").section(u'|', 0, 1), "1|Chicago");
    EXPECT_NE(rowOf("SELECT WebRegistrationCode FROM EmployeeMaster"), rowOf("SELECT Employee_ID FROM EmployeeMaster"));
    // Adding NULL to a string gives NULL in SQL, so ISNULL drops the blank together with the
    // missing major, and Vassar stands alone.
    EXPECT_EQ(rowOf("SELECT STRING_AGG(Institution_Name + ISNULL(' ' + Major_Study, ''), ', ') FROM EmployeeEducation"),
              "Yale Mathematics, Vassar|");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeePastEmployer"), "0|") << "an empty step stores nothing";
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CFG_Lock"), "0|");
}

// A step that begins complete is accepted by going on.
TEST_F(Employees, KeepAnApplicationThatWasAcceptedAsShown) {
    // The lookup is open before the add begins, because the last check wants the new employee to
    // appear in it without another search.
    LoadEmployeeLookup();
    Click(beginDirectedAdd("Grace", "Hopper", {"EM13", "EM08"}), "Next to Employee Application");
    Click(*OpenScreenWithID("EM13"), "Next to Employee Test Scores");
    session.answers.expect("has been completed");
    Click(*OpenScreenWithID("EM08"), "Save");
    EXPECT_EQ(rowOf("SELECT (SELECT COUNT(*) FROM EmployeeApplication), (SELECT COUNT(*) FROM EmployeeTestScore)"), "1|0|");
    EXPECT_EQ(OpenScreenWithID<TBaseViewGridForm>("EM02")->viewGridSQL().CellText("Name"), "Hopper, Grace");
}

// Leaves a directed add in several ways. Once the first step has been left, the employee is in the
// table, so giving up has to delete her row again, and refusing the question has to keep it.
TEST_F(Employees, AreGoneAfterACancelledAdd) {
    TBForm& master = beginDirectedAdd("Grace", "Hopper");
    session.answers.expect("Cancel Directed Add?", Answer::No);
    EXPECT_FALSE(master.close()); // nothing is stored yet, but the name would be lost
    Click(master, "Next to Employee Education");

    TBForm& education = *OpenScreenWithID("EM11");
    Type(education, "pdeInstiName", "Yale");
    // Skipping goes on without storing, although a school has been typed.
    Click(education, "Skip to Employee Past Employers");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeEducation"), "0|");

    TBForm& pastEmployer = *OpenScreenWithID("EM04");
    session.answers.expect("     Grace Hopper\rwill be deleted", Answer::No);
    Front(pastEmployer);
    Press(Qt::Key_F4, Qt::ControlModifier);
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeMaster"), "1|");
    std::optional<OtherDesk> anna;
    // In the first round ANNA holds a lock, so the deletion fails in spite of the Yes and the
    // count stays 1. The reset ends her session, and the same click succeeds in the second round
    // with a count of 0.
    for (const char* there : {"1|", "0|"}) { // a colleague has found her already, and adds a school
        session.answers.expect("     Grace Hopper\rwill be deleted", Answer::Yes);
        if (*there == '1') {
            anna.emplace("EmployeeEducation", "0001", "ANNA", "EM" + db1.ExecuteCommand("SELECT Employee_ID FROM EmployeeMaster"));
            session.answers.expect("is in use by ANNA");
        }
        Click(pastEmployer, "Delete");
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeMaster"), QString(there));
        anna.reset();
    }
    EXPECT_TRUE(allScreensClosed());

    TBForm& another = beginDirectedAdd("Ada", "Byron");
    Click(another, "Next to Employee Education");
    session.answers.expect("     Ada Byron\rwill be deleted", Answer::Yes);
    EXPECT_TRUE(g_wq.CurrentForm()->close());
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeMaster"), "0|");
    EXPECT_TRUE(allScreensClosed());

    // Back on the first step with nothing changed, closing is no cancellation: no question is
    // expected, the employee stays and the other step closes too.
    TBForm& stored = beginDirectedAdd("Eve", "Young");
    Click(stored, "Next to Employee Education");
    Click(*OpenScreenWithID("EM11"), "Previous to Employee Master");
    EXPECT_TRUE(stored.close()); // with nothing new on it
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeMaster"), "1|");
    EXPECT_TRUE(allScreensClosed());
}

// At whichever step, with nothing entered there.
TEST_F(Employees, CanBeAbandonedAtEachStep) {
    for (const char* step : {"EM13", "EM12", "EM11", "EM04", "EM08", "EM05", "EM15", "EM09", "EM10"}) {
        SCOPED_TRACE(step);
        TBForm& master = beginDirectedAdd("Grace", "Hopper", {step});
        // The caption of the button names the next screen and so differs for each step. The first
        // menu item is triggered by its position instead.
        master.findChild<TQORSmoothMenu*>()->items()[0]->trigger();
        ASSERT_TRUE(OpenScreenWithID(step));
        session.answers.expect("     Grace Hopper\rwill be deleted", Answer::Yes);
        Click(*OpenScreenWithID(step), "Delete");
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeMaster"), "0|");
        EXPECT_TRUE(allScreensClosed());
    }
}

// One right, one question, all or nothing; whoever has worked stays.
TEST_F(Employees, AreDeletedWithWhatBelongsToThem) {
    // Bob is the bystander. After Ann's deletion his row and one service area must be all that is
    // left.
    TBForm& bob = add("Bob", "Ray");
    TBaseScrollForm& master = add("Ann", "Lee");
    const EmployeeRef ann{master.PrimaryID(), "Ann", "Lee"};
    session.answers.expect("- Any related Payroll items.", Answer::No);
    EXPECT_FALSE(DeleteEmployee(ann));

    addShift(ann.id, "2026-03-02", "08:00", 480);
    db1.Execute("INSERT INTO ResumeStatus (EmployeeKey, OrderKey) VALUES (" + QuotedStr(ann.id) + ", '00000005')");
    OpenScreen({.screen = "RESUMESTATUS", .owner = "00000005", .context = "OM"});
    auto& sent = dynamic_cast<TBaseViewGridForm&>(*g_wq.CurrentForm());
    EXPECT_EQ(sent.viewGridSQL().GetRowCount(), 1);
    session.answers.expect("Set the employee to inactive instead.");
    EXPECT_FALSE(DeleteEmployee(ann));
    // Without the shift and its assignment she counts as not having worked, so the later deletion
    // can get as far as its question.
    db1.Execute("DELETE FROM ORDER_ASSIGNMENT_SCHEDULE DELETE FROM OrderAssignment");

    LoadEmployeeLookup();
    auto& found = *OpenScreenWithID<TBaseViewGridForm>("EM02");
    Front(found);
    QTest::keyClicks(found.findChild<QLineEdit*>("pdeCriteria"), "lee");
    Press(Qt::Key_Return);
    EXPECT_EQ(found.viewGridSQL().GetRowCount(), 1);
    OpenScreen({.screen = "EM12", .owner = ann.id});
    TBForm& availability = *OpenScreenWithID("EM12");
    Type(availability, "pdeUser1", "June");
    master.BringForward();
    session.answers.expect("You are still typing in \"Employee Availability");
    Click(master, "Delete");
    // Deleting the form directly gets rid of the unsaved text without going through close(). The
    // reference must not be used after this.
    delete &availability;
    // This screen has nothing typed in it, so it does not hold up the deletion. Nothing here
    // closes it, yet all screens have to be closed at the end.
    OpenScreen({.screen = "EM05", .owner = ann.id});
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(master, "Delete");
    EXPECT_EQ_SOON(found.viewGridSQL().GetRowCount(), 0);
    EXPECT_EQ_SOON(sent.viewGridSQL().GetRowCount(), 0);
    sent.close();
    found.close();
    EXPECT_EQ(rowOf("SELECT First_Name, (SELECT COUNT(*) FROM EmployeeServiceArea) FROM EmployeeMaster"), "Bob|1|");
    bob.close(); // he has nothing to do with it
    EXPECT_TRUE(allScreensClosed());
}
