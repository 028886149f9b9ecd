/*
 * Follows what hangs on an employee: attached files, the biography, sent résumés and health care
 * figures. Most records are put in by SQL, then worked on through list screens and their dialogs,
 * and checked both on the screen and in the tables. Several tests keep a second screen open or
 * change a record behind the list's back, since open screens have to follow. Answers to questions
 * and scripts for dialogs are laid down before the step that calls for them.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/grid/grid.h"
#include "core/files.h"
#include "employees/fixture.h"
#include "screens/forms/list_form.h"
#include "screens/records/attachments.h"
#include "screens/records/record_changes.h"
#include "support/changes.h"
#include "support/files.h"
#include "support/played_office.h"
#include "support/row_menu.h"

#include <QFile>
#include <QLineEdit>

namespace {

// Looks up the front form at each call, because the screens here close and open again. A form of
// another kind makes the cast throw.
TBaseViewGridForm& current() { return dynamic_cast<TBaseViewGridForm&>(*g_wq.CurrentForm()); }

} // namespace

// A scanned page hangs on the credential: the link leads straight to its first one.
TEST_F(Employees, KeepFilesWithTheirCredentials) {
    const QString employee = add("Ann", "Lee").PrimaryID();
    db1.Execute(QString("INSERT INTO IO_Credential (Code, Description) VALUES ('FORK', 'Forklift') "
                        "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID) VALUES ('%1', 'FORK')")
                    .arg(employee));
    // The space in the name is meant to survive picking, storing and reading back.
    const QString scan = session.folder() + "/page one.pdf";
    writeFile(scan, "%PDF-1");

    // The key of a credential is the employee and the code, joined by '*'.
    const QString context = employee + "*FORK";
    {
        const InNextDialog adding([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            // Without a file Save is refused, and the dialog stays open for the steps that follow.
            session.answers.expect("Please enter the file name");
            Click(form, "Save");
            // F2 in the file name field opens the file dialog, which gets the scan as its answer.
            const InNextDialog pick(File(scan));
            form.fieldNamed(u"pdeFileName")->FocusEdit();
            Press(Qt::Key_F2);
            Type(form, "pdeAttachmentTitle", "Licence");
            Click(form, "Save");
        });
        // The link finds no file on the credential yet, so opening the screen brings up the dialog
        // for adding one by itself.
        OpenScreen({.screen = "VW78", .record = context, .owner = employee, .detail = "LINK", .context = attachments::Credential});
        EXPECT_EQ_SOON(CountAttachments(attachments::Credential, context), 1);
    }
    EXPECT_EQ(rowOf("SELECT Title, FileName FROM ATTACHMENTS"), "Licence|page one.pdf|");
    // The folder of the last file picked is remembered, and kept with a slash at its end.
    EXPECT_EQ(OpenDialogFolder("UT01_A"), session.folder() + '/');
    const AttachedFile stored = ReadAttachment(current().viewGridSQL().CellText("Attachment ID"));
    EXPECT_EQ(stored.name, "page one.pdf");
    EXPECT_EQ(stored.content, "%PDF-1");
    current().close();
    OpenScreen({.screen = "VW78", .record = context, .owner = employee, .detail = "LINK", .context = attachments::Credential});
    // Lets the event loop run once, so that a dialog queued on opening would show itself here.
    QTest::qWait(0); // nobody is asked for a second one
    {
        PlayedOffice office;
        // The name is changed behind the list's back, so Refresh has to come before View.
        db1.Execute("UPDATE ATTACHMENTS SET FileName = 'page.txt'");
        Click(current(), "Refresh");
        Click(current(), "View");
        const QAction* release = current().findChild<TQORSmoothMenu*>()->MenuItemByCaption("Release");
        EXPECT_TRUE(release->isVisible());
        // While the played program holds the file, the screen refuses to close and Release is on
        // offer.
        session.answers.expect("An attachment is still open in its program.");
        EXPECT_FALSE(current().close());
        office.TypeAndClose("");
        // The end of the other program is noticed only after a while, so the test waits for it.
        EXPECT_SOON(!release->isVisible());
    }
    // Delete asks first, so the Yes must be ready before the click.
    session.answers.expect(QString(), Answer::Yes);
    Click(current(), "Delete");
    EXPECT_EQ(CountAttachments(attachments::Credential, context), 0);
    EXPECT_TRUE(current().close());
}

TEST_F(Employees, AreAskedWhetherTheirBiographyMayBePublished) {
    // The employee's own form stays open behind the list and is looked at again at the end.
    TBaseScrollForm& master = add("Ann", "Lee");
    const QString employee = master.PrimaryID();
    // The text may be published already but the picture may not, so a single tick is left to set.
    db1.Execute(QString("INSERT INTO Biography (Employee_ID, BIO_Text, OkToPublishBio) VALUES ('%1', 'Likes ships.', 1)").arg(employee));
    // Opened beforehand, so that this page already holds the old value and has to change it.
    master.openPage("Biography");
    OpenScreen({.screen = "EM22"});
    TBaseViewGridForm& list = current();
    Front(list);
    QTest::keyClicks(QApplication::focusWidget(), "lee, ann"); // as the list shows it
    Press(Qt::Key_Return);
    ASSERT_EQ(list.viewGridSQL().GetRowCount(), 1);
    // Two steps to the right reach the box for the picture, and the space bar ticks it.
    for (const Qt::Key key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Space}) // to the second box
        QTest::keyClick(&list.viewGridSQL().view(), key);
    Click(list, "Refresh"); // the same ones keep their ticks
    Front(list);
    list.findChild<QLineEdit*>("pdeCriteria")->setFocus();
    QTest::keyClicks(QApplication::focusWidget(), "x");
    // Searching for "x" would drop a row with an unsaved tick. Cancel calls the search off, and
    // the one row stays.
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    Press(Qt::Key_Return); // another name would take the ticked row away
    EXPECT_EQ(list.viewGridSQL().GetRowCount(), 1);
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    EXPECT_FALSE(list.close());
    // F9 stores the tick and closes the list as well, now without a question.
    Press(Qt::Key_F9);
    EXPECT_EQ(rowOf("SELECT OkToPublishBio, OkToPublishPicture FROM Biography"), "1|1|");
    EXPECT_FALSE(OpenScreenWithID("EM22"));
    EXPECT_EQ_SOON(master.fieldNamed(u"pdckOkToPublishPicture")->GetEditText(), "1");
}

// What became of a résumé that was sent stands in the list and in his history.
TEST_F(Employees, KnowHowTheirSentResumesFare) {
    const QString employee = add("Ann", "Lee").PrimaryID();
    // Each record needs the ones before it: division, contact and order hang on the customer, and
    // the résumé's status on all of these. MIN(Code) gives it INT at first.
    db1.Execute(
        QString("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000002', 'Acme') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000003', '00000002', 'Works') "
                "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('00000004', '00000003', 'Carl', 'Poe') "
                "INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID) VALUES ('00000005', '00000002', '00000003') "
                "INSERT INTO ResumeStatus (EmployeeKey, OrderKey, ContactKey, Status) SELECT '%1', '00000005', '00000004', MIN(Code) FROM "
                "CodeResumeStatus")
            .arg(employee));
    // Made after the records above, so that they don't count among the changes.
    const Changes changes(session.database);
    OpenScreen({.screen = "RESUMESTATUS", .owner = employee, .context = "EM"});
    ASSERT_EQ(current().viewGridSQL().GetRowCount(), 1);
    {
        const InNextDialog change([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            EXPECT_FALSE(form.fieldNamed(u"cbStatus")->GetEditText().isEmpty());
            // MAX(Code) is SNT, certainly another status than the first one, so there is a change
            // to store.
            form.fieldNamed(u"cbStatus")->SetEditText(db1.ExecuteCommand("SELECT MAX(Code) FROM CodeResumeStatus"));
            Click(form, "Save");
        });
        QMenu* options = current().findChild<TQORSmoothMenu*>()->OptionsMenu()->menu();
        // Takes the place of really opening the menu, so that whatever is brought up to date then
        // is done before the click.
        Q_EMIT options->aboutToShow();
        Click(current(), "Change Status");
    }
    // One change of status writes two things: the status itself, and an entry in the history with
    // the names of everybody concerned.
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new History: History_ID 00000001, Event GC, Event_Method P, Comment Resume status updated to Sent, Actual_DateTime now,
            Actual_User DEMO, MoodIndicator A, AutoPlanningStatus NO, Employee_ID 00000001, Customer_ID 00000002, Division_ID 00000003,
            Contact_ID 00000004, Order_ID 00000005, Employee_Name Lee, Ann, Customer_Name Acme, Division_Name Works,
            Contact_Name Carl Poe, CreateDatetime now, ModifyDatetime now
        ResumeStatus 1: Status SNT (was INT), ModifyDatetime now)"));

    // The commands alternate between the employee (EM) and the order (OM), each with its own
    // number.
    const Opened opened({"HT02", "HT03", "OM01"});
    for (const auto& [command, opens] : {std::pair{"Add Employee History", "HT02 HISTORY EM00000001"},
                                         {"View Employee History", "HT03  EM00000001"},
                                         {"Add Employee Calendar Item", "HT02 TASK EM00000001"},
                                         {"Jump to Order", "OM01  00000005"},
                                         {"Add Order History", "HT02 HISTORY OM00000005"},
                                         {"View Order History", "HT03  OM00000005"},
                                         {"Add Order Calendar Item", "HT02 TASK OM00000005"}}) {
        Choose(current().viewGridSQL().view(), command);
        const Opening& last = opened.last();
        // Context, owner and record are joined without a space, so "EM00000001" is context and
        // number. An empty detail leaves two spaces, as in "HT03  EM00000001".
        EXPECT_EQ(last.screen + u' ' + last.detail + u' ' + last.context + last.owner + last.record, opens) << command;
    }
    db1.Execute("EXECUTE DELETE_ORDER '00000005'");
    // The procedure ran past the screens, so they have to be told. The order must then disappear
    // from the open list.
    recordChanges.Tell("OrderMaster", "00000005");
    EXPECT_SOON(current().viewGridSQL().CellText("Order ID").isEmpty());
}

// One company decides now by last year's evaluation, while this year's is being made.
TEST_F(Employees, HaveTheirHealthCareWorkedOut) {
    const QString employee = add("Ann", "Lee").PrimaryID();
    // Two summaries of one employee: period C with 1600 hours, modified in January, and T with 40
    // hours, modified in February.
    db1.Execute(
        QString(
            "INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, IsCombinedTaxGroups, ACA_Report_Period, Eligibility_Hours, "
            "ACA_Classification, ACA_Admin_Status, Eligibility_Status, Coverage_Status, Modify_Timestamp) VALUES "
            "('%1', '(CMB)', 1, 'C', 1600, 'F', 'C', 'E', 'C', '1/1/2026'), ('%1', '(CMB)', 1, 'T', 40, 'V', 'N', 'M', 'D', '2/1/2026')")
            .arg(employee));
    // The place in this list decides which day a column gets, so the order matters for the dates
    // expected below.
    const char* const days[] = {"ACA_Hire_Date",       "Last_ACA_Eval",    "Measurement_Period_Begin", "Measurement_Period_End",
                                "Admin_Period_Begin",  "Admin_Period_End", "Stability_Period_Begin",   "Stability_Period_End",
                                "Coverage_Date_Begin", "Coverage_Date_End"};
    // Column n gets the nth day after 1 March, in 2025 for period C and in 2026 for T.
    // Stability_Period_Begin, at place 6, becomes 7 March. No two fields share a date, so a mix-up
    // would show.
    for (int day = 0; day < 10; ++day)
        db1.Execute(QString("UPDATE HEALTHCARE_EMPLOYEE_SUMMARIES SET %1 = DATEADD(day, %2, CASE ACA_Report_Period WHEN 'C' THEN "
                            "'3/1/2025' ELSE '3/1/2026' END)")
                        .arg(QLatin1String(days[day]))
                        .arg(day));
    OpenScreen({.screen = "EM39", .owner = employee});
    const InNextDialog detail([](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        const auto text = [&](const char* field) { return form.fieldNamed(QString::fromLatin1(field))->GetEditText(); };
        EXPECT_EQ(form.windowTitle(), "ACA Details - Combined - Ann Lee");
        EXPECT_EQ(text("Current_Eligibility_Hours") + u' ' + text("Trending_Eligibility_Hours"), "1600.00 40.00");
        QStringList codes;
        // Tells the code fields by their type, and takes them in the form's own order.
        for (TQORPanel* field : form.fields())
            if (qobject_cast<TQORCombo*>(field)) codes += field->GetEditText();
        // Classification and administration come from the newer period only, V and N. Eligibility
        // and coverage appear for both, the older one first.
        EXPECT_EQ(codes.join(", "), "(CMB) - Combined Tax Group, V - Variable hours, N - Not started, E - Eligible, M - Being measured, "
                                    "C - Covered, D - Declined");
        // The later of the two modification dates is the one shown.
        EXPECT_EQ(text("pdmeUpdated"), "02/01/2026");
        QStringList dates; // the day in March, and the year
        for (TQORPanel* field : form.fields())
            if (qobject_cast<TQORxDate*>(field) && field->objectName() != "pdmeUpdated")
                dates += field->GetEditText().mid(3, 3) + field->GetEditText().right(2);
        // The hire date stands there once, from the newer period, and the nine other columns
        // twice, which makes 19 dates.
        EXPECT_EQ(dates.join(' '), "01/26 02/25 02/26 03/25 03/26 04/25 04/26 05/25 05/26 06/25 06/26 07/25 07/26 08/25 08/26 "
                                   "09/25 09/26 10/25 10/26");
        dialog.close();
    });
    Click(current(), "View");
}
