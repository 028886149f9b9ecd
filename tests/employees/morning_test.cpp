/*
 * Plays scenes from an office morning on the screens and a test database, with keys, clicks and
 * menu choices, and then reads widgets and tables to see what came of them. The fixture supplies
 * two records of one name: an employee already known and an applicant waiting in the queue. One
 * test merges them and adds an interview, a credential and an attachment; the other two open the
 * screens with reduced access or while another desk holds the record. Expected questions and
 * handlers for dialogs are set up before the step that brings them up.
 */
#include "controls/grid/grid.h"
#include "employees/fixture.h"
#include "employees/lookup.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "platform/office/office.h"
#include "screens/forms/list_form.h"
#include "screens/history/resume.h"
#include "screens/lists/related_list.h"
#include "screens/session/user.h"
#include "support/days.h"
#include "support/files.h"
#include "support/row_menu.h"

#include <QFile>
#include <QLabel>
#include <QMenu>
#include <QTabWidget>

namespace {

class Morning : public Employees {
protected:
    // The member known is initialised before this body runs, so the older record exists before the
    // applicant comes. His row is an INSERT from a SELECT that takes postal code and location key
    // from the entry for 60601; without that entry nobody would be inserted and the queue would be
    // empty.
    Morning() {
        RegisterRelatedLists();
        master("EM01").close();
        // No event loop runs here, so forms handed to deleteLater are destroyed now and not in the
        // middle of a test.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status, "
                    "Branch_ID, UserOwner, Classification, Service_Area, "
                    "PostalCode, GeoLocationKey, ResidencePostalCode, ResidenceGeoLocationKey, "
                    "ApprovalPending, ApprovalPendingType) "
                    "SELECT 'E0000077', 'Maya', 'O''Brien', '1', 'CHI', 'demo', 'T', 'CL', "
                    "PostalCode, GeoLocationKey, PostalCode, GeoLocationKey, "
                    "GETDATE(), 'FRWNEW' FROM CodeGeoLocation WHERE PostalCode = '60601'");
    }

    static TBaseScrollForm& master(const char* screen) { return *OpenScreenWithID<TBaseScrollForm>(QLatin1String(screen)); }
    static TBaseViewGridForm& list(const char* screen) { return *OpenScreenWithID<TBaseViewGridForm>(QLatin1String(screen)); }
    static TBaseViewGridForm& queue() {
        OpenScreen({.screen = "SANCTRA"});
        auto& list = *g_wq.FindForm<TBaseViewGridForm>("SANCTRA");
        Front(list);
        return list;
    }

    // Access to Word is granted first. Otherwise "Edit Using MSWord" could be missing for want of
    // that right, and the check would say nothing about the record.
    static void changesNoResume(const char* screen) {
        User.MSWordAccessOK = true;
        master(screen).openPage("Resume");
        for (const char* change : {"Edit Resume", "Read Resume from Disk", "Clear Resume", "Edit Using MSWord"})
            EXPECT_FALSE(Offers(*master(screen).findChild<QWidget*>("ResumeRTF"), change)) << change;
    }

    QString file(const char* name, const QByteArray& content) const {
        const QString path = session.folder() + u'/' + QLatin1String(name);
        writeFile(path, content);
        return path;
    }

    const QString known = add("Maya", "O'Brien").PrimaryID(); // came a year ago
};

} // namespace

// Somebody applied from the web and brings his résumé. He turns out to be known, is interviewed, shows his licence,
// and is found as one person with all of it.
TEST_F(Morning, BringsSomebodyFromTheQueueIntoTheList) {
    queue();
    Press(Qt::Key_F3);
    TBaseScrollForm& review = master("EN02");
    {
        // The handler must be in place before the click that opens the file dialog, and the braces
        // end it before the next step.
        const InNextDialog pick(File(file("resume.docx", convertDocument(testFile("platform/files/resume.rtf"), "docx").content)));
        ClickButton(review, "btnReadResume");
    }
    Click(review, "Check For Duplicates");
    TBaseViewGridForm& similar = list("EA01");
    ASSERT_EQ(similar.viewGridSQL().GetRowCount(), 1);
    Front(similar);
    // The merge is confirmed by a question, so its answer is registered before the keys are
    // pressed.
    session.answers.expect("can't be undone", Answer::Yes);
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Space}) Press(key);

    ASSERT_TRUE(OpenScreenWithID("EM01"));
    // The older ID survives the merge, not E0000077.
    EXPECT_EQ(master("EM01").PrimaryID(), known);
    Click(master("EM01"), "Interview Worksheet");
    // Quotes, a semicolon and a percent sign must reach the database unchanged; the row read at
    // the end compares them.
    Type(master("EM09"), "Memo1", "\"Days\" only; 50%");
    Press(Qt::Key_F9);

    Click(master("EM01"), "Credentials");
    Front(list("VW77"));
    Press(Qt::Key_F4);
    Type(master("EM33"), "pdeCredentialCode", "T01");
    Type(master("EM33"), "pdmeIssueDate", "02/01/2026");
    Type(master("EM33"), "pdmeExpirationDate", DayText(52));
    Press(Qt::Key_F9);
    // Typed after F9, so the form has an unsaved change while the attachment is added.
    Type(master("EM33"), "pdeComment", "Original seen");
    Click(master("EM33"), "Attachments");
    {
        // Two dialogs are nested: this handler runs inside the one that Add opens, and F2 in its
        // file name field opens the second. So pick is created within the handler, just before F2.
        const InNextDialog adding([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            const InNextDialog pick(File(file("licence.pdf", "%PDF-1")));
            form.fieldNamed(u"pdeFileName")->FocusEdit();
            Press(Qt::Key_F2);
            Click(form, "Save");
        });
        Click(list("VW78"), "Add");
    }
    const auto& link = *master("EM33").findChild<QLabel*>("ShortAttachmentLink");
    EXPECT_EQ_SOON(link.text(), "1 Attachment On File"); // while his comment isn't saved yet

    EXPECT_EQ(queue().viewGridSQL().GetRowCount(), 0);
    LoadEmployeeLookup();
    Front(list("EM02"));
    // Small letters and an apostrophe must find him, and one row shows that the merge left no
    // second record.
    QTest::keyClicks(list("EM02").findChild<QLineEdit*>("pdeCriteria"), "o'br");
    Press(Qt::Key_Return);
    EXPECT_EQ(list("EM02").viewGridSQL().GetRowCount(), 1);
    // Each column is followed by a bar, and NULL gives nothing, so the two bars after the ID mean
    // that ApprovalPending is empty. SQL Server refuses a scalar subquery with several rows, so
    // there is also no more than one interview and one resume. The attachment's key is the
    // employee ID, an asterisk and the credential code.
    EXPECT_EQ(rowOf("SELECT Employee_ID, ApprovalPending, (SELECT Answer_Text FROM EmployeeInterview), "
                    "(SELECT CASE WHEN Resume_Text LIKE '%WAREHOUSE AND OFFICE%' THEN 'read' END FROM Resume), "
                    "(SELECT FileName FROM Attachments WHERE Context_ID = Employee_ID + '*T01') FROM EmployeeMaster"),
              known + "||\"Days\" only; 50%|read|licence.pdf|");
}

// Whoever may only read opens what he finds, and approves, merges and changes nobody.
TEST_F(Morning, OfAReaderChangesNothing) {
    // The pattern covers IDs such as EN02 and EA01 but not SANCTRA. The manager is initialised
    // again before a screen is opened, so that the forms are built with the new level.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID LIKE 'E%'");
    QORSecurityManager.Initialize();
    TBaseViewGridForm& waiting = queue();
    auto& menu = *waiting.findChild<TQORSmoothMenu*>();
    EXPECT_TRUE(menu.MenuItemByCaption("Select")->isEnabled());
    QMenu& offers = *menu.OptionsMenu()->menu();
    // The menu isn't really popped up, so its signal is sent by hand to let the entries be brought
    // up to date before they are read.
    Q_EMIT offers.aboutToShow();
    QStringList offered;
    for (const QAction* action : offers.actions())
        if (action->isEnabled()) offered.append(action->text());
    EXPECT_EQ(offered, QStringList({"Review Information for Approval", "Check For Duplicates"}));

    Click(waiting, "Check For Duplicates");
    TBaseViewGridForm& similar = list("EA01");
    EXPECT_EQ(similar.viewGridSQL().GetRowCount(), 1);
    EXPECT_TRUE(similar.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Select")->isEnabled());
    EXPECT_FALSE(similar.fieldNamed(u"pdckMerge")->edit()->isEnabled());

    // With a skill and a resume on record, the commands can't be disabled merely because there is
    // nothing to change. MIN gives a single row however many codes there are.
    db1.Execute("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) SELECT 'E0000077', MIN(Code) FROM IO_Skill");
    StoreResume("E0000077", "Welder");
    Front(waiting);
    Press(Qt::Key_F3);
    for (const char* change : {"bAddSkill", "bUpdateSkill", "bDeleteSkill"}) {
        const auto* button = master("EN02").findChild<QWidget*>(QLatin1String(change));
        // A button that isn't found counts as a failure, not as a disabled one.
        EXPECT_TRUE(button && !button->isEnabled()) << change;
    }
    changesNoResume("EN02");
}

// Two people on one employee: the second one is told, and can't change a thing on any page.
TEST_F(Morning, OfTwoPeopleBelongsToTheFirst) {
    StoreResume(known, "Welder");
    // Holds the record until the test ends, so the deletion at the bottom meets the same lock as
    // the form.
    const OtherDesk anna("EmployeeMaster", known);
    session.answers.expect("is in use by ANNA");
    LoadEmployeeMasterForm(known);
    TBaseScrollForm& second = master("EM01");
    auto& pages = *second.findChild<QTabWidget*>("pages");
    for (int page = 0; page < pages.count(); ++page) {
        pages.setCurrentIndex(page);
        for (TQORPanel* field : second.fields())
            if (field->isVisible()) {
                // Down would move a choice in a combo box, 7 would go into a text field and the
                // space would toggle a check box, so one sequence tries the different kinds of
                // field.
                QTest::keyClick(field->edit(), Qt::Key_Down);
                QTest::keyClicks(field->edit(), "7 ");
                EXPECT_FALSE(field->CheckChange()) << field->objectName().toStdString();
            }
    }
    for (const char* change : {"btnEditResume", "btnEditBiography", "lblSetAvailability", "lblClearAll", "btnSendToOnboarding"}) {
        const auto* widget = second.findChild<QWidget*>(QLatin1String(change));
        EXPECT_TRUE(widget && !widget->isEnabled()) << change;
    }
    changesNoResume("EM01");
    EXPECT_FALSE(second.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled());
    EXPECT_TRUE(second.close()); // without a question

    session.answers.expect("is in use by ANNA");
    EXPECT_FALSE(DeleteEmployee(EmployeeRef::Read(known)));
}
