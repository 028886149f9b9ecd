/*
 * Works the application screen EN02 and the approval queue SANCTRA as a user would, with keys,
 * clicks and menus, and compares the database with what has to be there afterwards. People come to
 * EN02 typed by hand, taken over from a contact, inserted as waiting for approval, or read from an
 * encrypted response file by CreateEmployeeFrom. Messages and dialogs are announced before the
 * step that raises them, by session.answers or by an InNextDialog that lives until that step is
 * over. The tests that change access rights in the database let QORSecurityManager read them again
 * before they go on.
 */
#include "core/files.h"
#include "employees/intake/online_intake.h"
#include "employees/intake/quick_application.h"
#include "employees/intake/sections.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "core/deferred_command.h"
#include "core/enciphered_ini.h"
#include "employees/fixture.h"
#include "screens/forms/list_form.h"
#include "screens/history/resume.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "support/changes.h"
#include "support/files.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QMenu>
#include <QPushButton>
#include <QTextEdit>

namespace {

// Adds to the employee fixture what applications and approvals need. All of its helpers are static
// and keep no state; they find the open form anew at each call.
class Intake : public Employees {
protected:
    // The result is dereferenced unchecked, so EN02 must be open. Asking again at each use, not
    // keeping the reference, is what lets a test delete the form and go on with the next one.
    static TBaseScrollForm& application() { return *OpenScreenWithID<TBaseScrollForm>("EN02"); }

    // Hides the fixture's function of the same name, which types into whatever form is current.
    // This one opens EN02 first. The inherited add still calls the fixture's own, so both can be
    // used in one test.
    static TBaseScrollForm& enter(const char* first, const char* last) {
        OpenScreen({.screen = "EN02"});
        Type(application(), "pdeFName", QLatin1String(first));
        Type(application(), "pdeLName", QLatin1String(last));
        Type(application(), "pdeMPostal", "60601");
        return application();
    }
    // A check box takes its state as text. Setting "1" doesn't toggle: a box that is ticked
    // already stays ticked.
    static void tick(TBaseScrollForm& form, const char* box) { form.fieldNamed(QString::fromLatin1(box))->SetEditText("1"); }

    // Somebody from the web, who waits for his approval.
    static QString applicant(const char* first, const char* last) {
        // The row is selected from CodeGeoLocation so that postal code and location key fit
        // together, for the mailing address and the residence alike. If 60601 weren't in that
        // table, nothing would be inserted and no error raised. The key is fixed, so a test can
        // have one such applicant. The owner 'demo' matters to the queue, which is filtered by
        // user.
        db1.Execute(
            QString(
                "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status, Branch_ID, UserOwner, Classification, "
                "Service_Area, "
                "PostalCode, GeoLocationKey, ResidencePostalCode, ResidenceGeoLocationKey, Phone, ApprovalPending, ApprovalPendingType) "
                "SELECT 'E0000077', '%1', '%2', '1', 'CHI', 'demo', 'T', 'CL', PostalCode, GeoLocationKey, PostalCode, GeoLocationKey, "
                "'3125550177', GETDATE(), 'FRWNEW' FROM CodeGeoLocation WHERE PostalCode = '60601'")
                .arg(QLatin1String(first), QLatin1String(last)));
        return "E0000077";
    }
    static TBaseViewGridForm& queue() {
        OpenScreen({.screen = "SANCTRA"});
        return *g_wq.FindForm<TBaseViewGridForm>("SANCTRA");
    }
};

} // namespace

// With keys alone: a name, a town, a school, and he is in the system.
TEST_F(Intake, ANewEmployeeIsStoredWithAllThatHeTells) {
    // The two settings are opposite on purpose: the stored 0 and 1 at the end then show that each
    // reaches its own column and that they aren't exchanged.
    Configure(Key::IsManageCalendar, "No");
    Configure(Key::IsManageSchedule, "Yes");
    TBaseScrollForm& form = enter("Maya", "O'Brien");
    // The second school is used while the first is left empty. One row for Yale must come out of
    // it, whichever place on the form it was typed in.
    tick(form, "pdckAddEducation2");
    Type(form, "pdeInstiName2", "Yale");
    tick(form, "pdckAddPastEmployer1");
    Type(form, "pdeCompName1", "Dock & Yard");
    // Only the postal code is typed for the employer; the city Milwaukee, expected below, has to
    // be found from it.
    Type(form, "pdePastEmployer1Postal", "53202");
    form.openPage("Resume");
    {
        // The handler is set up before the click, because the dialog appears during it. The button
        // is found by its caption, and the return leaves the loop at the first match, so no other
        // button of the window is touched after Save.
        const InNextDialog write([](QDialog& window) {
            QTest::keyClicks(window.findChild<QTextEdit*>(), "Painter");
            for (QPushButton* button : window.findChildren<QPushButton*>())
                if (button->text().contains("Save")) return button->click();
        });
        ClickButton(form, "btnEditResume");
    }
    QWidget& resume = *form.findChild<QWidget*>("ResumeRTF");
    Choose(resume, "Clear Resume");
    EXPECT_FALSE(Offers(resume, "Clear Resume"));
    // The first file holds a single blank and must be refused with the message; the second is
    // read. The message is expected in the first round only. Both rounds write the same file, so
    // the second also shows that the refusal doesn't stand in the way of another try.
    for (const char* words : {" ", "Welder"}) {
        if (*words == ' ') session.answers.expect("Unable to load resume from disk.");
        writeFile(session.folder() + "/new.txt", words);
        const InNextDialog pick(File(session.folder() + "/new.txt"));
        Choose(resume, "Read Resume from Disk");
    }
    // Reading the resume has made its folder the one remembered for EN02_A, with a slash at the
    // end.
    EXPECT_EQ(OpenDialogFolder("EN02_A"), session.folder() + '/');
    Front(form);
    Press(Qt::Key_F9);
    EXPECT_TRUE(allScreensClosed());
    EXPECT_EQ(rowOf("SELECT Last_Name, City, ResidenceCity, Service_Area, Source, UserOwner, IsManageCalendar, IsManageSchedule FROM "
                    "EmployeeMaster"),
              "O'Brien|Chicago|Chicago|CL||demo|0|1|");
    EXPECT_EQ(rowOf("SELECT Institution_Name, Reference_Check FROM EmployeeEducation"), "Yale|0|");
    EXPECT_EQ(rowOf("SELECT Company_Name, City FROM EmployeePastEmployer"), "Dock & Yard|Milwaukee|");
    // The first number adds two counts, so 0 means that neither an application nor an availability
    // was stored: nobody ticked or typed anything there. Service area and specialty have a row
    // each although the test typed neither. Of the resume only the text read from disk is left, in
    // capitals; "Painter" was cleared before.
    EXPECT_EQ(
        rowOf("SELECT (SELECT COUNT(*) FROM EmployeeApplication) + (SELECT COUNT(*) FROM EmployeeAvailability), "
              "(SELECT COUNT(*) FROM EmployeeServiceArea), (SELECT COUNT(*) FROM EmployeeSpecialty), (SELECT Resume_Text FROM Resume)"),
        "0|1|1|WELDER##|");
}

// A column has one field in an application. It is called as on its own screen, and offers the same codes.
TEST_F(Intake, AsksWhatTheirOwnScreensAsk) {
    OpenScreen({.screen = "EN02"});
    const QString id = add("Ann", "Lee").PrimaryID();
    // The key is table and column in lower case, such as "employeeeducation.degree". If two of the
    // four screens hold the same column, the later one's field stays in the map. The pointers
    // belong to the open screens, which is why none is closed before the comparison is done.
    QMap<QString, const TQORPanel*> own;
    for (const char* screen : {"EM04", "EM11", "EM12", "EM13"}) {
        OpenScreen({.screen = QLatin1String(screen), .owner = id});
        const TBForm& form = *OpenScreenWithID(QLatin1String(screen));
        for (const TQORPanel* field : form.fields()) own[(field->A_QORTable + u'.' + field->A_QORTColumn).toLower()] = field;
    }
    // Labels are compared by their first word only, that is up to the first character that isn't a
    // letter, digit or underscore: "Start Date" and "Start:" both give "Start".
    const auto beginning = [](const TQORPanel& field) { return field.GetLabel().section(QRegularExpression("\\W"), 0, 0).toStdString(); };
    // A field that isn't a combo offers the empty text. A combo with codes on one screen and a
    // plain field on the other therefore count as different.
    const auto offers = [](const TQORPanel& field) {
        const auto* combo = qobject_cast<const TQORCombo*>(&field);
        return combo ? combo->Items().join(u',').toStdString() : "";
    };
    QMap<QString, int> asked;
    for (const TQORPanel* field : application().fields()) {
        const QString column = (field->A_QORTable + u'.' + field->A_QORTColumn).toLower();
        // Fields without a column and hidden ones ask nothing. The columns of EmployeeMaster are
        // left out because the four screens gathered above aren't compared for them.
        if (field->A_QORTColumn.isEmpty() || field->isHidden() || column.startsWith("employeemaster")) continue;
        SCOPED_TRACE(field->objectName().toStdString() + " holds " + column.toStdString());
        ASSERT_TRUE(own.contains(column));
        EXPECT_EQ(offers(*field), offers(*own[column]));
        EXPECT_TRUE(field->GetLabel().isEmpty() || beginning(*field) == beginning(*own[column])) << beginning(*field);
        ++asked[column];
    }
    // The form has three places for past employers and two for schools, so their columns may come
    // that often. A second field for any other column would leave it open which of the two is
    // stored.
    for (const auto& [column, count] : asked.asKeyValueRange())
        EXPECT_EQ(count, column.startsWith("employeepastemployer") ? 3
                         : column.startsWith("employeeeducation")  ? 2
                                                                   : 1)
            << column.toStdString();
}

// All or nothing, and what was typed stays for another try.
TEST_F(Intake, AWrongCodeStoresNothing) {
    TBaseScrollForm& form = enter("Maya", "Brown");
    tick(form, "pdckAddEducation1");
    Type(form, "pdeInstiName1", "Yale");
    // The slash separates two codes. ACC is known and NOPE isn't, and the one wrong code has to
    // hold back everything: the sum of both counts stays 0, so neither the employee nor his school
    // was written.
    Type(form, "pdeSpecialty", "ACC/NOPE");
    session.answers.expect("Invalid Specialty code entered");
    Press(Qt::Key_F9);
    EXPECT_EQ(rowOf("SELECT (SELECT COUNT(*) FROM EmployeeMaster) + (SELECT COUNT(*) FROM EmployeeEducation)"), "0|");
    // Only the code is typed again. That "Yale" is stored now shows that the form kept the rest
    // after the refusal.
    Type(form, "pdeSpecialty", "ACC");
    Press(Qt::Key_F9);
    EXPECT_EQ(rowOf("SELECT Institution_Name, SpecialtyCode FROM EmployeeEducation, EmployeeSpecialty"), "Yale|ACC|");
}

// The server has stored it and couldn't say so; he saves once more.
TEST_F(Intake, ASchoolIsStoredOnceThoughItsSaveWasNotAnswered) {
    // Ann's key gives the school an owner, as the sections are stored by hand here and Maya
    // herself never is.
    const QString id = add("Ann", "Lee").PrimaryID();
    TBaseScrollForm& form = enter("Maya", "Brown");
    tick(form, "pdckAddEducation1");
    Type(form, "pdeInstiName1", "Yale");
    // The education sections are stored directly, twice over, without the form's own save. The
    // second time must write to the same row again and not add another, so the count stays 1. The
    // sections left empty add nothing either.
    for (int save = 0; save < 2; ++save)
        for (FormPart* part : form.parts())
            if (dynamic_cast<EducationSection*>(part)) part->Store(id);
    EXPECT_EQ(rowOf("SELECT COUNT(*), MIN(Institution_Name) FROM EmployeeEducation"), "1|Yale|");
    // With its key changed, the row is no longer the one this section wrote. The next store must
    // therefore insert a new row and leave that one alone, which makes two.
    db1.Execute("UPDATE EmployeeEducation SET Education_ID = 'other'"); // or the save was taken back, and he has another one
    for (FormPart* part : form.parts())
        if (dynamic_cast<EducationSection*>(part)) part->Store(id);
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeEducation"), "2|");
}

// Whoever worked for a customer and now looks for work brings his name along, and both records know one another.
TEST_F(Intake, AContactBecomesAnEmployee) {
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('K0000001', 'Dock & Yard') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000001', 'K0000001', 'Loop') "
                "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, MobilePhone, InternetSMTPEmail, Inactive, "
                "ApprovalPending) VALUES ('C0000001', 'D0000001', 'Maya', 'Brown', '3125550177', 'maya@example.com', 1, GETDATE())");
    {
        // Set up before the master opens, so that the later call for CT03 is noted along with its
        // record.
        const Opened contacts({"CT03"});
        // Owner and context go together: the key is a contact's, and "CT" says so. The master then
        // starts with his name, mobile number and mail address, and with his key in pdePERSON_ID.
        OpenScreen({.screen = "EM01", .owner = "C0000001", .context = "CT"});
        // The pointer owns the form and deletes it at the end of the block, so the application
        // that follows doesn't find this unsaved master open.
        const std::unique_ptr<TBForm> master(OpenScreenWithID("EM01"));
        ASSERT_TRUE(master);
        // GetSQLText gives the values as they go into a statement. That is why the texts expected
        // below stand in quotes and the last one, a plain 0, doesn't.
        QStringList shown;
        for (const char16_t* name : {u"pdeFName", u"pdeMobilePhone", u"email2", u"pdcbStatus", u"pdePERSON_ID", u"pdcbIsApproved"})
            shown.append(master->fieldNamed(name)->GetSQLText());
        EXPECT_EQ(shown.join(u'|'), "'Maya'|'3125550177'|'maya@example.com'|'2'|'C0000001'|0");
        Click(*master, "Show as Contact");
        EXPECT_EQ(contacts.value(0).record, "C0000001");
    }
    // The setting takes the location's key, not the postal code, so it is looked up. The contact
    // brings no address; with this place as the default, Save succeeds without a postal code being
    // typed and the residence becomes Chicago.
    const QString here = db1.ExecuteCommand("SELECT GeoLocationKey FROM CodeGeoLocation WHERE PostalCode = '60601'");
    Configure(Key::PlaceOfNewAddresses, here.toLatin1().constData()); // where most people live who come here
    OpenScreen({.screen = "EN02", .owner = "C0000001", .context = "CT"});
    Click(application(), "Save");
    EXPECT_EQ(rowOf("SELECT First_Name, MobilePhone, InternetSMTPEmail, Status, ResidenceCity, E.Person_ID FROM EmployeeMaster E"),
              "Maya|3125550177|maya@example.com|2|Chicago|C0000001|");
    // The link has to run both ways: the employee's Person_ID holds the contact's key, as checked
    // above, and the contact's Person_ID holds the employee's.
    EXPECT_EQ(rowOf("SELECT C.Person_ID FROM ContactMaster C"), rowOf("SELECT Employee_ID FROM EmployeeMaster"));
}

// Who isn't found while another screen looks for him is added at once, and that screen learns his key.
TEST_F(Intake, SomebodyLookedForInVainIsAdded) {
    // Declared outside the block because the callback writes to it only when the new employee is
    // saved by F9, long after PickRecord has returned.
    QString key;
    {
        // F4 in the lookup list gives up the search and leads to EN02. The handler is needed only
        // while the list is open, hence the block.
        const InNextDialog add([](QDialog& list) { QTest::keyClick(&list, Qt::Key_F4); });
        PickRecord({.screen = "EM02", .added = [&key](const QString& added) { key = added; }});
    }
    Type(application(), "pdeFName", "Maya");
    Type(application(), "pdeLName", "Brown");
    Type(application(), "pdeMPostal", "60601");
    Press(Qt::Key_F9);
    EXPECT_FALSE(key.isEmpty());
    EXPECT_EQ(rowOf("SELECT Employee_ID FROM EmployeeMaster"), key + u'|');
}

// Saving approves; what the recruiter unticks is deleted. Who has an account at the portal isn't invited again. The postal
// code tells where he lives.
TEST_F(Intake, AReviewApprovesWhoeverWaits) {
    const QString id = applicant("Maya", "Brown");
    // Prepares three things to be checked after the save. The web account with its code E1 must
    // keep that code. The mailing address has lost its location key but has a good postal code, so
    // Chicago can be found again. The residence has a postal code that nobody knows, which must
    // stop the first save.
    db1.Execute(
        QString("INSERT INTO EmployeeApplication (Employee_ID) VALUES ('%1') "
                "UPDATE EmployeeMaster SET WebAccount = 7, WebRegistrationCode = 'E1', GeoLocationKey = NULL, ResidenceGeoLocationKey = 0, "
                "ResidencePostalCode = '99999'")
            .arg(id));
    // Four employers, one more than the form has places for. All four must still be there after
    // the review, so the one that isn't shown mustn't be taken for deleted. The number fills both
    // places of %1: 3 gives key P3 and name "Firm 3".
    for (int i = 1; i <= 4; ++i)
        db1.Execute(
            QString("INSERT INTO EmployeePastEmployer (Past_Employer_ID, Employee_ID, Company_Name) VALUES ('P%1', '%2', 'Firm %1')")
                .arg(i)
                .arg(id));
    TBaseViewGridForm& list = queue();
    EXPECT_EQ(list.viewGridSQL().CellText("Status"), "Web-New Employee");
    Front(list);
    Press(Qt::Key_F3);

    TBaseScrollForm& form = application();
    EXPECT_EQ(form.windowTitle(), "Web-New Employee - Maya Brown");
    EXPECT_EQ(form.fieldNamed(u"pdeCompName3")->GetEditText(), "Firm 3");
    // Filling the form from the database doesn't count as typing.
    EXPECT_FALSE(form.AnythingTyped());
    // Unticked, the application is to be deleted with the next save that succeeds. The first save
    // stops at the residence's postal code, so nothing is deleted yet.
    form.fieldNamed(u"pdckAddApplication")->SetEditText("0");
    session.answers.expect("The employee residence address' postal code\r\nis not recognized.");
    Click(form, "Save");
    Type(form, "pdeRPostal", "60601");
    // The row changes after the form has read it. The save that would delete it must stop and show
    // the new comment instead, and the count of 1 proves that the row is still there. Only a
    // further save, now that the change has been seen, deletes it.
    db1.Execute("UPDATE EmployeeApplication SET Comment = 'Has called'"); // by a colleague
    session.answers.expect("Comment is now \"Has called\"");
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeApplication"), "1|");
    Click(form, "Save"); // on purpose
    EXPECT_EQ(rowOf("SELECT ApprovalPending, ApprovalPendingType, (SELECT COUNT(*) FROM EmployeeApplication), "
                    "(SELECT COUNT(*) FROM EmployeePastEmployer), WebRegistrationCode, City, ResidenceCity FROM EmployeeMaster"),
              "||0|4|E1|Chicago|Chicago|");
    // The queue catches up by itself and may need a moment, so the check waits for it.
    EXPECT_EQ_SOON(list.viewGridSQL().GetRowCount(), 0);
}

// Whoever works or is paid stays, and only some users delete.
TEST_F(Intake, AReviewDeletesWhoeverIsFree) {
    const QString id = applicant("Maya", "Brown");
    // Each case gives a change to the employee, the access level for deleting, and whether Delete
    // is offered. The changes add up, since nothing is reset between the rounds. The fourth only
    // clears the key set by the third and finds the active count still at 0, so the access level 1
    // alone forbids it there.
    const std::tuple<const char*, int, bool> cases[] = {{"Assignment_Active_Count = 0", 0, true},
                                                        {"Assignment_Active_Count = 1", 0, false},
                                                        {"Assignment_Active_Count = 0, DynamicsKey = '7'", 0, false},
                                                        {"DynamicsKey = NULL", 1, false}};
    for (const auto& [change, level, may] : cases) {
        db1.Execute(QString("UPDATE EmployeeMaster SET %1 UPDATE SecurityGroupObject SET AccessLevel = %2 WHERE Object_ID = "
                            "'EM01-DELETE-EMPLOYEE'")
                        .arg(QLatin1String(change))
                        .arg(level));
        // The rights have just been changed in the table. They have to be read again before the
        // form opens, or the menu would follow the old ones.
        QORSecurityManager.Initialize();
        ReviewEmployee(id);
        EXPECT_EQ(application().findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->isEnabled(), may) << change;
        // Deleted so that the next round opens a form that reads the changed record and rights
        // afresh.
        delete &application();
    }
    // The access level is still 1 from the last case, so the employee master must refuse to delete
    // as well.
    LoadEmployeeMasterForm(id);
    EXPECT_FALSE(OpenScreenWithID("EM01")->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->isEnabled());
}

TEST_F(Intake, AReviewEndsOnceHisMailCanReachHim) {
    const QString id = applicant("Maya", "Brown");
    // Only the mailing address is spoilt; the residence keeps its good postal code. The message
    // must therefore speak of the mailing address, and the save must leave the approval pending.
    db1.Execute("UPDATE EmployeeMaster SET PostalCode = '99999', GeoLocationKey = 0");
    ReviewEmployee(id);
    session.answers.expect("The employee mailing address' postal code\r\nis not recognized.");
    Click(application(), "Save");
    EXPECT_EQ(rowOf("SELECT ApprovalPendingType FROM EmployeeMaster"), "FRWNEW|");
}

// Two records of the same name are made into one. The test meets the obstacles one after another:
// a colleague's lock, typing in the known record, and typing in the new record's minimised master.
// In the end the known key is left, with the mobile number and the resume that the new record
// brought.
TEST_F(Intake, SomebodyKnownTakesOverWhatHisNewRecordBrings) {
    const QString known = add("Maya", "Brown").PrimaryID();
    // The known record's master must be gone, not merely closed: its deletion is carried out here.
    // Otherwise a later search for EM01 could find this form and not the new record's.
    OpenScreenWithID("EM01")->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    ReviewEmployee(applicant("Maya", "Brown"));
    // Typed but not saved. It has to find its way into the merged record all the same, as the
    // check at the end shows.
    Type(application(), "pdeMobilePhone", "3125550188");
    const QString added = application().PrimaryID();
    // The new record is opened a second time, in the master, where a middle name is typed and left
    // unsaved. Minimised, that form is out of sight when the merge begins, yet its typing mustn't
    // be lost without a question.
    LoadEmployeeMasterForm(added);
    TBaseScrollForm& master = *OpenScreenWithID<TBaseScrollForm>("EM01");
    Type(master, "pdeMName", "Lou");
    g_wq.MinimizeForm(&master);
    Click(application(), "Check For Duplicates");

    auto& found = *OpenScreenWithID<TBaseViewGridForm>("EA01");
    ASSERT_EQ(found.viewGridSQL().GetRowCount(), 1);
    auto& merge = *found.findChild<QPushButton*>("bMerge");
    // Merging is possible only after a record has been ticked.
    EXPECT_FALSE(merge.isEnabled());
    tick(found, "pdckMerge");
    Front(found);
    merge.setFocus();
    Press(Qt::Key_Tab); // the menu
    Press(Qt::Key_Tab);
    EXPECT_TRUE(found.fieldNamed(u"pdckShowBoth")->edit()->hasFocus()) << "the keyboard goes all the way round";
    // A colleague holds the known record, so the merge must be refused and name her. The lock is
    // released right after the click; the attempts that follow would fail at it too.
    OtherDesk anna("EmployeeMaster", known);
    session.answers.expect("is in use by ANNA");
    merge.click();
    anna.lock.Release();
    // Now the known record itself is open with something typed in it. Here the merge isn't offered
    // a choice but refused, and nothing more happens until that form is gone.
    LoadEmployeeMasterForm(known);
    TBForm& his = *g_wq.CurrentForm();
    Type(his, "pdeMName", "Lou");
    Front(found);
    session.answers.expect("You are still typing in \"Employee Master - Maya Brown");
    merge.click();
    // Deleting the form drops what was typed in it without a question, which clears the way for
    // the next attempt.
    delete &his;
    Front(found);
    // The known record works from 9 days ago until 9 days ahead. The new one has O0000002 from day
    // 5 to day 50, which overlaps on days 5 to 9, and O0000003 from day 10, which doesn't. The
    // warning must name the first two orders and leave out the third.
    db1.Execute(QString("INSERT INTO OrderMaster (Order_ID) VALUES ('O0000001'), ('O0000002'), ('O0000003') "
                        "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, End_Estimate_Date) "
                        "SELECT 'A0000001', 'O0000001', '%1', GETDATE() - 9, GETDATE() + 9 UNION ALL "
                        "SELECT 'A0000002', 'O0000002', '%2', GETDATE() + 5, GETDATE() + 50 UNION ALL "
                        "SELECT 'A0000003', 'O0000003', '%2', GETDATE() + 10, GETDATE() + 50")
                    .arg(known, added));
    StoreResume(known, "Painter");
    StoreResume(added, "Welder");
    // Cancel comes first and must leave everything as it was, so that the same merge can be tried
    // again. With No the middle name typed in the master is given up and the merge goes on. Only
    // then does the question about the known record's resume come up, which is why it is expected
    // in the second round alone.
    for (const Answer answer : {Answer::Cancel, Answer::No}) { // what was typed out of sight is asked for
        session.answers.expect(QString("new record of Maya Brown into that of\r\r     Maya Brown, ") + known +
                                   " ?\r\rBoth work at the same time, for the orders O0000002 and O0000001.\r",
                               Answer::Yes);
        session.answers.expect("Changes have not been saved", answer);
        if (answer == Answer::No) session.answers.expect("Save current active resume in history?", Answer::Yes);
        merge.click();
        if (answer == Answer::Cancel) {
            EXPECT_EQ(rowOf("SELECT ApprovalPendingType FROM EmployeeMaster WHERE Employee_ID = 'E0000077'"), "FRWNEW|")
                << "he still waits";
        }
    }
    EXPECT_EQ(rowOf("SELECT Employee_ID, MobilePhone, ApprovalPending FROM EmployeeMaster"), known + "|3125550188||");
    // The new record's resume has taken the place of the known one's, and the old one was put into
    // the history with a comment of its own.
    EXPECT_EQ(rowOf("SELECT Employee_ID, Resume_Text, (SELECT Comment FROM History WHERE IsAttachResume = 1) FROM Resume"),
              known + "|WELDER##|Resume automatically saved when a new one was loaded from Sanctra|");
    // The forms of the record that is gone are deleted later, so their events are delivered before
    // the search. No open form may still carry its key, and the master that is left shows the
    // known one.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    for (const TBForm* open : g_wq.forms()) EXPECT_NE(open->Key(), added);
    EXPECT_EQ(OpenScreenWithID<TBaseScrollForm>("EM01")->PrimaryID(), known);
}

// What waits for approval offers what its kind needs, and opens where it is worked on.
TEST_F(Intake, TheQueueOffersWhatEachRecordNeeds) {
    applicant("Maya", "Brown");
    // One record for each kind of approval: an employee's own change, a direct deposit, a contact,
    // a new order, an edited order, and an application for a job. Together with the applicant they
    // cover the cases of the table below.
    db1.Execute(
        "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, ApprovalPending, ApprovalPendingType) VALUES "
        "('E0000078', 'Joe', 'Carr', GETDATE(), 'WEBEMP'), ('E0000079', 'Ann', 'Dale', GETDATE(), 'WEBDD') "
        "INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('K0000001', 'Dock & Yard') "
        "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('D0000001', 'K0000001', 'Loop') "
        "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name, ApprovalPending) VALUES ('C0000001', 'D0000001', "
        "'Bea', 'Adams', GETDATE()) "
        "INSERT INTO OrderMaster (Order_ID, Customer_ID, OrderType, Position_Title, ApprovalPending, ApprovalPendingType) "
        "VALUES ('O0000001', 'K0000001', 'C', 'Engineer', GETDATE(), 'WEBNEW'), ('O0000002', 'K0000001', 'T', 'Packer', GETDATE(), 'EDIT') "
        "INSERT INTO portal_jobs_applied (Order_ID, Employee_ID, ApprovalPending) VALUES ('O0000001', 'E0000079', GETDATE())");
    QObject mainWindow;
    QList<DeferredCommand> told;
    // Collects the commands put off until later. Opening the queue must ask for the approval
    // notice first and for the update check after it; they may arrive with a delay, so the check
    // waits.
    setDeferredCommandReceiver(&mainWindow, [&](DeferredCommand command, const QString&) { told += command; });
    TBaseViewGridForm& list = queue();
    EXPECT_EQ_SOON(told.mid(0, 2), QList({DeferredCommand::ApprovalNotice, DeferredCommand::CheckAutoUpdate}));
    TQORPanel& user = *list.fieldNamed(u"pdcbUser");
    const QString own = user.GetEditText();
    // The queue is filtered by user. Under ANNA the applicant, who belongs to another user,
    // mustn't be found; "*" shows the records of all users.
    user.SetEditText("ANNA");
    EXPECT_FALSE(list.viewGridSQL().SelectRow({"Employee ID"}, {"E0000077"})) << "who belongs to " << own.toStdString();
    user.SetEditText("*");
    Front(list);
    user.FocusEdit();
    Press(Qt::Key_Escape); // brings back whose queue it was
    EXPECT_EQ(user.GetEditText(), own);
    // Needed again after Escape: the loop below also looks for records that were inserted without
    // an owner.
    user.SetEditText("*");
    const Opened opened({"EM03", "OM01", "OM08", "CT03"});
    // The number of offers counts the actions of the menu, and in a QMenu a separator is an action
    // too. Whoever adds an entry or a separator has to change the numbers here. An empty screen
    // means that the record isn't opened in the loop.
    const struct {
        const char *id, *column, *first; // and what opens when it is chosen
        int offers;
        const char *screen, *detail;
    } rows[] = {{"E0000077", "Employee ID", "Review Information for Approval", 4, "", ""},
                {"E0000078", "Employee ID", "Master", 31, "", ""}, // who has changed something himself
                {"E0000079", "Employee ID", "Review Information for Approval", 1, "EM03", "Direct Deposit"},
                {"C0000001", "Contact ID", "Master", 7, "CT03", ""},
                {"O0000001", "Order ID", "Review Information for Approval", 1, "OM08", "Main"},
                {"O0000002", "Order ID", "Master", 14, "OM01", "Main"}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.id);
        // The type follows from the key's first letter: E gives "EM", C gives "CT" and anything
        // else "OM". So O0000002 is looked for with type "OM" in the column "Order ID".
        ASSERT_TRUE(list.viewGridSQL().SelectRow({"Type", QLatin1String(row.column)}, {QString::fromLatin1(row.id).startsWith(u'E') ? "EM"
                                                                                       : row.id[0] == 'C'                           ? "CT"
                                                                                                                                    : "OM",
                                                                                       QLatin1String(row.id)}));
        QMenu& options = *list.findChild<TQORSmoothMenu*>()->OptionsMenu()->menu();
        // The menu adapts itself to the selected row when it is about to show. Sending the signal
        // by hand brings that about without opening the menu.
        Q_EMIT options.aboutToShow();
        EXPECT_EQ(options.actions().value(0)->text(), row.first);
        EXPECT_EQ(options.actions().size(), row.offers);
        if (!*row.screen) continue;
        Front(list);
        Press(Qt::Key_F3);
        // Screen and detail are compared as one text: for E0000079 that is "EM03Direct Deposit".
        EXPECT_EQ(opened.last().screen + opened.last().detail, QLatin1String(row.screen) + QLatin1String(row.detail));
    }
    ASSERT_TRUE(list.viewGridSQL().SelectRow({"Employee ID"}, {"E0000078"}));
    Click(list, "Select");
    EXPECT_EQ(g_wq.CurrentForm()->GetScreenID() + g_wq.CurrentForm()->Key(), "EM01E0000078");
}

TEST_F(Intake, AnOversizedResumeIsAskedAbout) {
    const QString id = applicant("Maya", "Brown");
    // 6000 characters against a limit of 5000. The resume exists only to be too big; its content
    // doesn't matter.
    db1.Execute(QString("INSERT INTO Resume (Employee_ID, Resume_Text, Resume_RTF) VALUES ('%1', 'x', REPLICATE('x', 6000))").arg(id));
    Configure(Key::ResumeMaximumSize, "5000");
    TBaseViewGridForm& list = queue();
    // With level 2 the user gets the message that a colleague has to delete the resume, and no
    // question. The second round only sets level 1 and leaves before the key is pressed, so the
    // rest of the test runs with that level.
    for (const int level : {2, 1}) { // who may only read deletes nothing
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'EM01'").arg(level));
        QORSecurityManager.Initialize();
        if (level == 1) break;
        Front(list);
        session.answers.expect("A colleague who may change employees has to delete it first.");
        Press(Qt::Key_F3);
    }
    Front(list);
    // No means neither: the review doesn't open, and the resume stays.
    session.answers.expect("The employee's resume size is 6000", Answer::No);
    Press(Qt::Key_F3);
    EXPECT_FALSE(OpenScreenWithID("EN02"));
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM Resume"), "1|");
    // A resume of exactly the maximum size still passes, so 6000 is enough for 6000. Neither value
    // may raise a question. The form is deleted in each round, or the next one would find it open
    // and prove nothing.
    for (const char* enough : {"6000", "0"}) { // the usual size, not none at all
        Configure(Key::ResumeMaximumSize, enough);
        Press(Qt::Key_F3);
        ASSERT_TRUE(OpenScreenWithID("EN02")) << enough;
        delete OpenScreenWithID("EN02");
        Front(list);
    }
    // Back to the limit that is too low. Yes deletes the resume and then opens the review in the
    // same step.
    Configure(Key::ResumeMaximumSize, "5000");
    session.answers.expect("Do you want\r\nto delete the resume and continue?", Answer::Yes);
    Press(Qt::Key_F3);
    EXPECT_TRUE(OpenScreenWithID("EN02"));
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM Resume"), "0|");
}

TEST_F(Intake, WhoeverIsKnownWellIsApprovedAtOnce) {
    applicant("Maya", "Brown");
    TBaseViewGridForm& list = queue();
    // The entry to be clicked depends on the selected row, so the menu is first told that it is
    // about to show.
    Q_EMIT list.findChild<TQORSmoothMenu*>()->OptionsMenu()->menu()->aboutToShow();
    // Taken right before the click, so that the text below holds what approving changes and
    // nothing else: the two marks of waiting are emptied and the time of the change is set. No
    // other column or table may be touched.
    const Changes changes(session.database);
    Click(list, "Approve Changes Without Review");
    EXPECT_EQ(changes.text(), unwrapped(R"(
        EmployeeMaster E0000077: ApprovalPending  (was now), ApprovalPendingType  (was FRWNEW), ModifyDatetime now)"));
    EXPECT_EQ_SOON(list.viewGridSQL().GetRowCount(), 0);
}

// --- What comes from the intake site

namespace {

// One line of a response file. It holds bare pointers, so a text made on the spot must live until
// the line is written. It does: such temporaries last to the end of the whole expression, and
// ResponseFile writes its lines in the constructor.
struct Response {
    const char *section, *key, *value;
};

// A response file that is complete by itself, so that a test names only what is different in its
// case. Further lines are written after the usual ones, and one with the same section and key
// replaces the usual value: {"Master", "PostalCode", ""} takes the postal code away.
class ResponseFile {
public:
    explicit ResponseFile(const QString& folder, std::initializer_list<Response> more = {}) : file(folder + "/Ferrow.r") {
        // A long text comes in pieces: the key ending in 0 tells how many, and the others hold
        // them. Here 2 pieces, "Packed " and "boxes", make "Packed boxes"; the blank at the end of
        // the first is part of the text.
        for (const Response& line : std::initializer_list<Response>{{"Master", "FirstName", "Maya"},
                                                                    {"Master", "LastName", "Brown"},
                                                                    {"Master", "HomePhone", "(312) 555-0177"},
                                                                    {"Master", "PostalCode", "60601-1234"},
                                                                    {"Master", "Address2", "12 Elm Street"},
                                                                    {"Availability", "WageRequired", "$15.50 an hour"},
                                                                    {"Application", "SmokingOK", "1"},
                                                                    {"Count", "PastEmployerCount", "1"},
                                                                    {"PastEmployer1", "EmployerName", "Dock & Yard"},
                                                                    {"PastEmployer1", "EmployerCity", "Elgin"},
                                                                    {"PastEmployer1", "EmployerState", "IL"},
                                                                    {"PastEmployer1", "PreviousJobDescription0", "2"},
                                                                    {"PastEmployer1", "PreviousJobDescription1", "Packed "},
                                                                    {"PastEmployer1", "PreviousJobDescription2", "boxes"}})
            file.WriteString(QLatin1String(line.section), QLatin1String(line.key), QLatin1String(line.value));
        for (const Response& line : more) file.WriteString(QLatin1String(line.section), QLatin1String(line.key), QLatin1String(line.value));
    }
    TEncryptedIniFile file;
};

} // namespace

TEST_F(Intake, AResponseFileFillsTheApplication) {
    // Any code that exists will do, so the smallest is taken from the table. It is used twice
    // below, with different years, to see that the skill is entered once.
    const QString skill = db1.ExecuteCommand("SELECT MIN(Code) FROM IO_Skill");
    const ResponseFile responses(session.folder(), {{"Master", "OtherPhone", "1-312-555-0178"},
                                                    {"Education", "SchoolName", "Elgin High"},
                                                    {"Education", "SchoolCity", "Elgin"},
                                                    {"Education", "SchoolState", "IL"},
                                                    {"Education", "SchoolZIP", "99999"},
                                                    {"Skill-Office", skill.toLatin1().constData(), "18M\\Typing"},
                                                    {"Skill-More", skill.toLatin1().constData(), "3Y\\Typing"},
                                                    {"Skill-More", "NOPE", "3Y\\?"},
                                                    {"Skill-More", "B01", "\\Not answered"},
                                                    {"Master", "SSN", "900-11-2233"},
                                                    {"Application", "PriorConviction", "1"},
                                                    {"Application", "ConvictionDate", "7/05"},
                                                    {"Application", "HasBonding", "1"},
                                                    {"Application", "BondingDate", "5/2020"},
                                                    {"Availability", "TransportationComment0", "1"},
                                                    {"Availability", "TransportationComment1", "By bicycle"}});
    // Two lines of the file raise a message: the school's postal code 99999 and the skill NOPE.
    // The skill B01 has nothing before its backslash and is passed over without one.
    session.answers.expect("Unable to locate Postal Code", Answer::No);
    session.answers.expect("Skill:NOPE");
    CreateEmployeeFrom(responses.file);
    TBaseScrollForm& form = application();
    const auto shown = [&form](QStringView field) { return form.fieldNamed(field)->GetEditText(); };
    // The file's spelling is brought into the form's: the phone number loses its punctuation, and
    // 60601-1234 is cut to 60601. The street came as Address2 with no Address1, and moves up into
    // the first line.
    EXPECT_EQ(shown(u"pdeFName") + shown(u"pdmePhone") + shown(u"pdeMAddress1") + shown(u"pdeMPostal"), "Maya312555017712 Elm Street60601");
    // The leading 1 of the long-distance number is dropped, which leaves ten digits.
    EXPECT_EQ(shown(u"pdmePhone2"), "3125550178");
    // The wage is picked out of "$15.50 an hour", and the yearly salary follows from it: 15.50
    // times 2080 hours, or 52 weeks of 40, is 32,240.
    EXPECT_EQ(shown(u"pdnumWage") + shown(u"pdnumSalary"), "$15.50$32,240.00");
    // A date without a day is completed to suit its field. "7/05" becomes month and year, 072005;
    // "5/2020" becomes the first of the month, 05/01/2020.
    EXPECT_EQ(shown(u"pdmeMonthYear") + shown(u"pdmeSubDate"), "07200505/01/2020");
    EXPECT_EQ(shown(u"pdeCompName1") + shown(u"pdmemoDescription1"), "Dock & YardPacked boxes");
    // The boxes are ticked for what the file tells of: the first employer and the school, but not
    // a second employer.
    EXPECT_EQ(shown(u"pdckAddPastEmployer1") + shown(u"pdckAddPastEmployer2") + shown(u"pdckAddEducation1"), "101");
    EXPECT_EQ(form.fieldNamed(u"pdcbTransport")->toolTip(), "By bicycle");
    EXPECT_FALSE(form.fieldNamed(u"pdckAddAvailability")->edit()->isEnabled()) << "all of it is kept";
    // Of four lines one row is left. The skill that came twice keeps the years of its first line,
    // 2 from 18 months, and not the 3 of the second.
    auto& skills = *form.findChild<TQORGridSQL*>("gridSkills");
    EXPECT_EQ(skills.GetRowCount(), 1);
    EXPECT_EQ(skills.CellText("Years"), "2");
    EXPECT_TRUE(form.findChild<QPushButton*>("bDeleteSkill")->isEnabled());
    EXPECT_EQ(skills.CellText("Skill Description"), db1.ExecuteCommand("SELECT Description FROM IO_Skill WHERE Code = '" + skill + "'"));

    // Somebody has that social security number already.
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000001', 'Ann', 'Lee') "
                "INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('E0000001', '900112233')");
    // The number in the file has hyphens and the stored one has none, and still they must be found
    // equal. The save is refused, and the form stays open for another number.
    session.answers.expect("duplicate of an existing social security");
    Click(form, "Save");
    Type(form, "pdeUser5", "SSN: 900-11-2244");
    Click(form, "Save");
    // After the save the employee's own field shows only the last four digits. The masked text is
    // what finds his key here; the full number lies in EmployeeToldNumber.
    const QString his = "Employee_ID = (SELECT Employee_ID FROM EmployeeMaster WHERE UserDefined5 = 'SSN: ***-**-2244')";
    EXPECT_EQ(rowOf("SELECT SocialSecurityNumber, dbo.ShownSSN(Employee_ID) FROM EmployeeToldNumber WHERE " + his),
              "900112244|***-**-2244|")
        << "who may see it reads it there";
    // The payroll record is inserted with the key alone. The number told before must move into it
    // and vanish from EmployeeToldNumber, so that it isn't kept in two places.
    db1.Execute("INSERT INTO EmployeePRMaster (Employee_ID) SELECT Employee_ID FROM EmployeeToldNumber");
    EXPECT_EQ(rowOf("SELECT SocialSecurityNumber, (SELECT COUNT(*) FROM EmployeeToldNumber) FROM EmployeePRMaster WHERE " + his),
              "900112244|0|");
    EXPECT_EQ(rowOf("SELECT (SELECT COUNT(*) FROM EmployeeSkill), (SELECT COUNT(*) FROM EmployeeApplication), (SELECT COUNT(*) FROM "
                    "EmployeeAvailability), "
                    "(SELECT COUNT(*) FROM EmployeePastEmployer), (SELECT COUNT(*) FROM EmployeeEducation)"),
              "1|1|1|1|1|");
    EXPECT_EQ(rowOf("SELECT City, StateCode FROM EmployeePastEmployer"), "Elgin|IL|") << "he didn't know the postal code";
    EXPECT_EQ(rowOf("SELECT City, StateCode, PostalCode FROM EmployeeEducation"), "Elgin|IL|99999|") << "nobody here knows it";
}

TEST_F(Intake, AResponseFileIsStoredWordByWord) {
    TEncryptedIniFile responses(session.folder() + "/Ferrow.r");
    QString section;
    // Turns the readable text into the encrypted file that the import expects. A line in brackets
    // gives the section for those after it. Others are cut at the first equals sign only, so
    // "A=b=c" gives key "A" and value "b=c".
    for (const QString& line : QString::fromUtf8(testFileContent("employees/response.txt")).split(u'\n', Qt::SkipEmptyParts))
        if (line.startsWith(u'['))
            section = line.mid(1, line.size() - 2);
        else
            responses.WriteString(section, line.section(u'=', 0, 0), line.section(u'=', 1));
    CreateEmployeeFrom(responses);
    db1.Execute(
        "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('E0000001', 'Ann', 'Lee') " // whose social security number
                                                                                                             // nobody knows, either
        "INSERT INTO EmployeePRMaster (Employee_ID, SocialSecurityNumber) VALUES ('E0000001', '')");
    // Taken after Ann was inserted and before the save, so she doesn't appear among the changes.
    // Her empty number mustn't be taken for a duplicate, or the save would be refused.
    const Changes changes(session.database);
    Click(application(), "Save");
    // The registration code differs from run to run, so it is replaced by fixed words; the pattern
    // ends at the comma before the next column. The rest is compared in full, so a column stored
    // in addition, left out or derived differently makes the test fail.
    EXPECT_EQ(changes.text({{"WebRegistrationCode [^,]+", "his code"}}), unwrapped(R"(
        new EmployeeApplication: Employee_ID 00000001, Application_Date 2027-02-01, Lifting_Ability 50, Recruiting_Source REF,
            Smoking_Acceptable 1, Driver_License_Number B400-1234, Driver_License_State WI, Drug_Test_Taken_Result N,
            Conviction_Date 072005, Conviction_City Gary, Conviction_State IN, Conviction_Detail Drove too fast, Bond_Past_Bonding
            1, Bond_Date 2020-05-01, Bond_Comment For a bank, US_Security_Clearance N, Veteran_OFCCP_Pre X, Disability_OFCCP X
        new EmployeeAvailability: Employee_ID 00000001, First_Date_Available 2027-03-01, Weekly_Hour_Preference 32.0,
            Wage_Required 15.5, Salary_Required 32240.0, Maximum_Travel_Mileage 25, Overtime 1, Transportation C, Notice_Required
            2W, Assignment_Duration L, Monday_Shift 1, Tuesday_Shift 1, Wednesday_Shift 1, Thursday_Shift 1, Friday_Shift 1,
            Saturday_Shift 2, Sunday_Shift N, Comment Not before nine, Layoff 1, SundayHours 8.0, MondayHours 8.0, TuesdayHours
            8.0, WednesdayHours 8.0, ThursdayHours 8.0, FridayHours 8.0, SaturdayHours 8.0
        new EmployeeEducation: Education_ID 00000001, Employee_ID 00000001, Institution_Name Elgin High, Institution_Type TEC,
            Address1 1 School Road, Degree CER, Major_Study Welding, Start_Date 091998, End_Date 062002
        new EmployeeMaster: Employee_ID 00000001, EmployeeNumber 1001, First_Name Maya, Middle_Name Jo, Last_Name Brown,
            NickName Mo, Status 1, Branch_ID CHI, UserOwner demo, Classification T, Service_Area CL, Specialty GEN,
            ResidenceAddress1 12 Elm Street, ResidenceAddress2 Apartment 5, ResidencePostalCode 60601, ResidenceGeoLocationKey
            60601, ResidenceCity Chicago, ResidenceStateCode IL, ResidenceCounty 17031, ResidenceCountry US, Address1 12 Elm
            Street, Address2 Apartment 5, PostalCode 60601, GeoLocationKey 60601, City Chicago, StateCode IL, County 17031,
            Country US, Phone 3125550177, Phone2 3125550178, PlacementTemporary 1, his code, IsManageCalendar 1, CreateDatetime
            now, CreateUser demo, ModifyDatetime now
        new EmployeePastEmployer: Past_Employer_ID 00000001, Employee_ID 00000001, Company_Name Dock & Yard, Phone 3125550179,
            Job_Title Packer, Job_Description Packed boxes, Start_Date 022010, End_Date 032015, Hourly_Start_Pay 10.25,
            Hourly_End_Pay 12.75, Termination_Comment The yard closed, Supervisor_Name Ann Lee, Reference_Allowed 1
        new EmployeePastEmployer: Past_Employer_ID 00000002, Employee_ID 00000001, Company_Name Quarry Street, PostalCode 53202,
            GeoLocationKey 53202, City Milwaukee, StateCode WI, County 55079, Country US
        new EmployeePastEmployer: Past_Employer_ID 00000003, Employee_ID 00000001, Company_Name Mill Road, PostalCode 60532,
            GeoLocationKey 60532, City Lisle, StateCode IL, County 17043, Country US
        new EmployeeServiceArea: Employee_ID 00000001, Service_Area CL
        new EmployeeSpecialty: EmployeeKey 00000001, SpecialtyCode GEN)"));
}

// Most people live where the office is. Who told his town without its code isn't taken for one of them.
TEST_F(Intake, AResponseFileKnowsBetterThanTheOffice) {
    Configure(Key::PlaceOfNewAddresses, "60601");
    Configure(Key::IntakeSavesSSN, "No");
    // Postal code and city stand against the office's default: with "Gary" told and no code, the
    // field must stay empty and not show 60601. The conviction is denied with 0, so its city is
    // dropped, while the bonding is affirmed and keeps its description. The response file is a
    // temporary that lives until CreateEmployeeFrom has returned.
    CreateEmployeeFrom(ResponseFile(session.folder(), {{"Master", "City", "Gary"},
                                                       {"Master", "PostalCode", ""},
                                                       {"Master", "SSN", "900-11-2233"},
                                                       {"Application", "PriorConviction", "0"},
                                                       {"Application", "ConvictionCity", "Gary"},
                                                       {"Application", "HasBonding", "1"},
                                                       {"Application", "BondingDescription", "For a bank"}})
                           .file);
    EXPECT_EQ(application().fieldNamed(u"pdeConvictionCity")->GetEditText(), "") << "there was none";
    EXPECT_EQ(application().fieldNamed(u"pdmemoDetailsBonding")->GetEditText(), "For a bank");
    EXPECT_EQ(application().fieldNamed(u"pdeMPostal")->GetEditText(), "");
    EXPECT_EQ(application().fieldNamed(u"pdeUser5")->GetEditText(), "") << "the office doesn't want to know it";
    // Deleted so that application() finds the form of the second file and not this one.
    delete &application();

    session.answers.expect("Unable to locate Postal Code", Answer::Yes);
    // Yes to the question opens a dialog for the unknown place. It must propose what the file
    // tells, with the state and country written out and the one thing not told left empty. It is
    // closed without saving.
    const InNextDialog place([](QDialog& dialog) { // he has told where it is
        QStringList proposed;
        for (const TQORPanel* field : dynamic_cast<TBForm&>(dialog).fields()) proposed += field->GetEditText();
        EXPECT_EQ(proposed.join(", "), "99999, Gary, IN - Indiana, , US - United States");
        dialog.close();
    });
    // This file has a conviction city but no answer to whether there was a conviction. No answer
    // counts like a denial here: the city isn't taken over.
    CreateEmployeeFrom(ResponseFile(session.folder(), {{"Master", "City", "Gary"},
                                                       {"Master", "State", "IN"},
                                                       {"Master", "PostalCode", "99999"},
                                                       {"Application", "ConvictionCity", "Gary"}})
                           .file);
    EXPECT_EQ(application().fieldNamed(u"pdeConvictionCity")->GetEditText(), "") << "he wasn't asked";
}

// It lies where the site has written it, or has been put elsewhere.
TEST_F(Intake, AResponseFileIsFoundInItsFolder) {
    ResponseFile responses(session.folder());
    // The import reads the file by its path, so the lines must be on the disk before it starts.
    ASSERT_TRUE(responses.file.Flush());
    // Runs the import once with the given path and returns the application, or null if none was
    // opened. The dialog must first propose the folder remembered for EN01_A, with a slash at its
    // end. The path may be a folder, in which Ferrow.r is looked for, or a file itself.
    const auto import = [&](const QString& path) {
        const InNextDialog where([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            EXPECT_EQ(form.fieldNamed(u"pdePath")->GetEditText(), AddBackSlash(OpenDialogFolder("EN01_A")));
            Type(form, "pdePath", path);
            Click(form, "Save");
        });
        OpenScreen({.screen = "FERROWIMPORT"});
        return OpenScreenWithID("EN02");
    };
    session.answers.expect("Error opening file Ferrow.r");
    EXPECT_FALSE(import(session.folder() + "/none"));
    const TBForm* form = import(session.folder());
    ASSERT_TRUE(form);
    EXPECT_EQ(form->fieldNamed(u"pdeLName")->GetEditText(), "Brown");
    // The folder that worked is remembered, and the next dialog proposes it.
    EXPECT_EQ(OpenDialogFolder("EN01_A"), session.folder() + '/');
    EXPECT_FALSE(QFile::exists(GetReadWritePathUser() + "Decoded_Ferrow")) << "what he has told in confidence";
    // A file that exists but holds no response. It is named in full, so the message is about its
    // content and not about a missing file.
    writeFile(session.folder() + "/other.r", "?");
    session.answers.expect("can't be imported.\r\rIt wasn't written by the intake site.");
    import(session.folder() + "/other.r");
}

// Each is refused with its reason.
TEST_F(Intake, ADamagedResponseFileIsRefused) {
    EXPECT_EQ(IntakeFault(ResponseFile(session.folder()).file), "");
    // Each case spoils one line of a file that is otherwise complete, so the reason can come from
    // that line alone. The count of 2 stands against a single section PastEmployer1. The three
    // bytes in the last case are the UTF-8 form of U+FFFD, the character that takes the place of
    // unreadable ones.
    const std::pair<Response, const char*> cases[] = {
        {{"Master", "LastName", ""}, "It names nobody."},
        {{"Count", "PastEmployerCount", "2"}, "It is incomplete: it tells of 2 past employers, and number 2 is missing."},
        {{"Availability", "AvailableComment0", "\xEF\xBF\xBD"}, "It is damaged in the part \"Availability\"."},
    };
    for (const auto& [line, fault] : cases) {
        ResponseFile responses(session.folder());
        // Written here and not passed to ResponseFile, which reads its texts as Latin-1: the three
        // bytes would become three ordinary characters, and the damage wouldn't be seen.
        responses.file.WriteString(QLatin1String(line.section), QLatin1String(line.key), QString::fromUtf8(line.value));
        EXPECT_EQ(IntakeFault(responses.file), fault);
    }
    // With nothing in it the file isn't taken for a response at all. With a last name it is, and
    // then the first part found missing is named.
    TEncryptedIniFile some(session.folder() + "/some.r");
    EXPECT_EQ(IntakeFault(some), "It wasn't written by the intake site.");
    some.WriteString("Master", "LastName", "Brown");
    EXPECT_EQ(IntakeFault(some), "It is incomplete: the part \"Availability\" is missing.");
}

TEST(OnlineIntake, ReadsYearsOfExperience) {
    // Months are rounded up to whole years, with one year as the least: 18M gives 2, and 6M and 0M
    // give 1. Years stay as they are, and blanks and small letters don't matter. A bare number
    // isn't read as years: 24 gives 3, and 0 gives 0.
    const std::pair<const char*, int> told[] = {{"18M", 2}, {"6M", 1}, {"0M", 1}, {"3Y", 3}, {"24", 3}, {"1", 1}, {"0", 0}, {" 3y ", 3}};
    for (const auto& [text, years] : told) EXPECT_EQ(YearsOfExperience(QLatin1String(text)), years) << text;
}
