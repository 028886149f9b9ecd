/*
 * Leads resumes into the database by two ways: the four-step window EM35, which takes one
 * document, and the dialog RESUMEFILES, which takes or fills a folder. In EM35 the user picks a
 * document and defaults, sees its converted text, corrects what was read and gets a result page.
 * The tests press the same buttons and then look at tables, files, remembered settings and
 * messages. The fixture gives each test a session with an empty folder "in", and beginWith opens
 * the window with its required fields filled.
 */
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "core/paths.h"
#include "database/logs.h"
#include "letters/screens.h"
#include "platform/mime.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/security.h"
#include "support/changes.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/windows.h"

#include <QFileDialog>
#include <QLabel>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QTabWidget>
#include <QTextEdit>
#include <QTreeWidget>

namespace {

class ResumeImport : public testing::Test {
protected:
    // The documents get a folder of their own inside that of the session, so it can be listed by
    // itself and a target folder can stand beside it.
    ResumeImport() {
        RegisterLetterScreens();
        EXPECT_TRUE(QDir(session.folder()).mkdir("in"));
    }
    // Returns the full path, ready to be typed into a field. A test that uses a name again
    // replaces the earlier content.
    QString file(const char* name, const QByteArray& content) const {
        const QString path = session.folder() + "/in/" + name;
        writeFile(path, content);
        return path;
    }
    // Puts all values in one text, row by row, without the blanks that pad fixed-width columns.
    // One row of three columns and three rows of one column look alike.
    static QString all(const QString& select) {
        const ResultSet rows = db1.Query(select);
        QStringList values;
        for (int row = 0; row < rows.rowCount(); ++row)
            for (int column = 0; column < rows.columnCount(); ++column) values += rows.value(row, column).trimmed();
        return values.join('|');
    }
    // The window keeps the pages of all steps in one tab widget and hides those of the other
    // steps, so the hidden ones are left out here.
    static QString pagesOf(const TBForm& form) {
        const auto* tabs = form.findChild<QTabWidget*>("pages");
        QStringList captions;
        for (int page = 0; page < tabs->count(); ++page)
            if (tabs->isTabVisible(page)) captions.append(tabs->tabText(page));
        return captions.join('|');
    }
    // Its window, where all is filled in that an import needs.
    TBForm& beginWith(const QString& document) {
        // Adds its codes on each call, so a test calls it once. The returned window is gone after
        // it closes; tests that go on after that hold a QPointer.
        db1.Execute("INSERT INTO IO_ServiceArea (Code, Description) VALUES ('XW', 'Warehouse')");
        db1.Execute("INSERT INTO CodeSourceEmployee (Code, Description) VALUES ('XR', 'Resume')");
        OpenScreen({.screen = "EM35"});
        TBForm& form = *g_wq.CurrentForm();
        // Emptied first, so that the click on Next can show the message naming what is missing.
        // The window stays on its first step, where the fields are then filled.
        for (const char16_t* field : {u"BranchID", u"Classification"}) form.fieldNamed(field)->Load("");
        session.answers.expect("  * Source\r  * Branch ID\r  * Service Area\r  * Classification\r  * Source");
        ClickButton(form, "FirstPageNext");
        form.fieldNamed(u"SourceDocumentFile")->SetEditText(document);
        for (const auto& [field, code] : {std::pair{u"ServiceArea", "XW"}, {u"Source", "XR"}}) form.fieldNamed(field)->Load(code);
        // Takes a code from the table of the field, whichever exists in the database. The first
        // letter tells the branch from the classification.
        for (const char16_t* field : {u"BranchID", u"Classification"})
            if (form.fieldNamed(field)->GetEditText().isEmpty())
                form.fieldNamed(field)->Load(db1.ExecuteCommand(field[0] == 'B' ? "SELECT TOP 1 Branch_ID FROM CFG_BranchProfile"
                                                                                : "SELECT TOP 1 Code FROM CodeEmployeeClassification"));
        return form;
    }
    Session session;
};

} // namespace

TEST_F(ResumeImport, MakesAnEmployeeOfADocument) {
    // Two jobs, one of them still running, a school with just a year, a telephone called a cell,
    // and one skill that no keyword knows. What becomes of each is seen in the changes compared
    // near the end.
    const QString document = file("ann.txt", "Ann O'Hara\n12 Main Street, Apt 4\nSpringfield, IL 62701\nCell: (217) "
                                             "555-0142\nann.ohara@example.com\n\nExperience\n"
                                             "Forklift Operator, Acme Logistics, 03/2019 - Present\n- Inventory "
                                             "control\nWelder, Iron Works, 2015 - 02/2019\n\n"
                                             "Education\nCentral High School, 2012\n\nSkills\nForklift, Origami\n");
    TBForm& form = beginWith(document);
    for (const auto& [field, value] : {std::pair{u"rbDestroyAfterImport", "1"},
                                       {u"SourceComment", "By a friend"},
                                       {u"Temporary", "1"},
                                       {u"Career", "0"},
                                       {u"Contract", "1"},
                                       {u"TemporaryToHire", "0"}})
        form.fieldNamed(field)->SetEditText(value);
    shoot(form, "resume_import_1");
    ClickButton(form, "FirstPageNext");
    EXPECT_TRUE(form.windowTitle().endsWith("[Step 2 of 4]")) << form.windowTitle().toStdString();
    shoot(form, "resume_import_2");
    ClickButton(form, "RtfPreviewNext");
    EXPECT_EQ(form.fieldNamed(u"pdedtProofLast")->GetEditText(), "O'Hara");
    EXPECT_TRUE(form.fieldNamed(u"pdedtProofState")->GetEditText().startsWith("IL"));
    // The second job is left out by its check mark: the caption of the page then says "1 of 2
    // employers", and just the first one is stored.
    form.findChild<QTreeWidget*>("ParsePastEmployersView")->topLevelItem(1)->setCheckState(0, Qt::Unchecked);
    // Something was changed by hand, so closing asks first. With No the window refuses to close
    // and the test can go on.
    session.answers.expect("has not been saved", Answer::No);
    EXPECT_FALSE(form.close());
    // Differs from the address in the document. The stored one must be this, which shows that
    // corrections win and outlive the walk through the steps below.
    form.fieldNamed(u"EmailAddress")->SetEditText("ann@example.com");
    EXPECT_EQ(form.fieldNamed(u"pdckCell")->GetEditText(), "1");
    // The word "Cell:" had set this mark. Without it the number is stored as Phone and not as
    // MobilePhone.
    form.fieldNamed(u"pdckCell")->SetEditText("0"); // it is at home, after all
    EXPECT_FALSE(form.findChild<QLabel*>("lblDoubts")->isVisible()) << "all is clear";
    // Goes back to the first step and forward again. The page caption still counts one of two
    // employers, so the same document isn't read anew and the user's corrections aren't lost.
    for (const auto& [button, step, pages] : {std::tuple{"ParseBack", "2", "Document Conversion Preview"},
                                              {"RtfPreviewBack", "1", "Select Source and Defaults"},
                                              {"FirstPageNext", "2", "Document Conversion Preview"},
                                              {"RtfPreviewNext", "3", "General|Skills|Education and Employment (1 of 2 employers)"}}) {
        ClickButton(form, button);
        EXPECT_TRUE(form.windowTitle().contains(QString("[Step %1 ").arg(step))) << button;
        EXPECT_EQ(pagesOf(form), pages);
        EXPECT_EQ(form.findChild<QPlainTextEdit*>("ParseText")->isVisible(), *step == '3') << "the text stands beside what was read";
        EXPECT_EQ(form.focusWidget() == form.fieldNamed(u"pdedtProofFirst")->edit(), *step == '3');
    }
    shoot(form, "resume_import_3");
    QStringList heads;
    for (const char* list : {"ParseSkillsView", "ParseSchoolsView", "ParsePastEmployersView"})
        for (int column = 0; column < form.findChild<QTreeWidget*>(list)->columnCount(); ++column)
            heads += form.findChild<QTreeWidget*>(list)->headerItem()->text(column);
    // Headings of the three lists in one line: two columns of skills, three of schools and five of
    // employers.
    EXPECT_EQ(heads.join('|'), "Found|Skill|School / Institution|Degree Date|Major Area|Previous Employer|Title|Start|End|Description");
    EXPECT_TRUE(form.findChild<QTextEdit*>("RtfPreviewContainer")->isReadOnly() &&
                form.findChild<QPlainTextEdit*>("ParseText")->isReadOnly());
    form.openPage("Skills");
    shoot(form, "resume_import_skills");
    form.openPage("Education and Employment");
    shoot(form, "resume_import_history");
    // Starts recording just before the save, so that the codes added by beginWith aren't among the
    // changes.
    const Changes changes(session.database);
    QString told;
    // Other windows hear of the new employee by his number, which is the first one as the table
    // was empty.
    recordChanges.Listen(&form, "EmployeeMaster", [&told](const QString& employee, QObject*) { told = employee; });
    ClickButton(form, "ParseSave");
    EXPECT_EQ_SOON(told, "00000001");
    shoot(form, "resume_import_4");

    // The two patterns replace the long texts of the document and the resume by short words. The
    // school's bare year 2012 is stored as January, 012012, and the running job has no end date.
    // The address is written twice, as residence and as mailing address. "Inventory control" is
    // both the description of the job and a skill, while the unknown skill is not stored.
    EXPECT_EQ(changes.text({{"AttachBinary Ann[\\s\\S]*Origami\\n", "the document"}, {"Resume_Text[\\s\\S]*Origami.*\\n}", "his text"}}),
              unwrapped(R"(
        new EMPLOYEESKILL_DAXTRA: DaxtraKey 1, Employee_ID 00000001, Daxtra_Skill_Code forklift; inventory control; welder
        new EmployeeEducation: Education_ID 00000001, Employee_ID 00000001, Institution_Name Central High School, End_Date
            012012
        new EmployeeMaster: Employee_ID 00000001, EmployeeNumber 1001, First_Name Ann, Last_Name O'Hara, Status 1, Branch_ID
            CHI, UserOwner demo, Classification A, Service_Area XW, ResidenceAddress1 12 Main Street, ResidenceAddress2 Apt 4,
            ResidencePostalCode 62701, ResidenceGeoLocationKey 62701, ResidenceCity Springfield, ResidenceStateCode IL,
            ResidenceCounty 17167, ResidenceCountry US, Address1 12 Main Street, Address2 Apt 4, PostalCode 62701, GeoLocationKey
            62701, City Springfield, StateCode IL, County 17167, Country US, Phone 2175550142, InternetSMTPEmail ann@example.com,
            PlacementTemporary 1, PlacementContract 1, Source XR, SourceDate today, SourceComment By a friend, WebRegistrationCode
            00000001, CreateDatetime now, CreateUser demo, ModifyDatetime now
        new EmployeePastEmployer: Past_Employer_ID 00000001, Employee_ID 00000001, Company_Name Acme Logistics, Job_Title
            Forklift Operator, Job_Description Inventory control, Start_Date 032019
        new EmployeeServiceArea: Employee_ID 00000001, Service_Area XW
        new EmployeeSkill: Employee_ID 00000001, Skill_ID D01, Status 1
        new EmployeeSkill: Employee_ID 00000001, Skill_ID D05, Status 1
        new EmployeeSkill: Employee_ID 00000001, Skill_ID F01, Status 1
        new History: History_ID 00000001, Event ?, Event_Method P, Comment Resume automatically saved when a new one was
            loaded from disk, Actual_DateTime now, Actual_User DEMO, AutoPlanningStatus NO, Employee_ID 00000001, Employee_Name
            O'Hara, Ann, AttachType ann.txt, the document, IsAttachResume 1, CreateDatetime now, ModifyDatetime now
        new Resume: Employee_ID 00000001, ModifyDatetime now, his text, Mod_Date_Time now, Mod_User demo)"));
    EXPECT_TRUE(plainText(ReadResume("00000001")).contains("Acme Logistics"));
    // The file goes only after its content is in the database; the copy in the history was checked
    // above.
    EXPECT_FALSE(QFile::exists(document)) << "as the user wanted";
    const Opened opened({"EM01"});
    // The button closes the import window, which may be deleted at some later moment, so a plain
    // reference couldn't be asked whether it still exists.
    const QPointer<TBForm> window(&form);
    ClickButton(form, "ResultsEmployee");
    EXPECT_EQ(opened.value(0).record, "00000001");
    EXPECT_SOON(!window);
}

TEST_F(ResumeImport, RemembersWhatWasChosenAndMovesTheOriginal) {
    // Names and texts longer than their columns. The employer has 70 characters for a column of
    // 50, and the repeated line makes 4700 bytes for a description that holds 4000.
    const QString document =
                      file("ann.txt", "Ann Marlowe\n(217) 555-0142\n\nExperience\n"
                                      "International Cold Storage Packing Distribution Companies Incorporated\n"
                                      "Assistant Regional Warehouse and Distribution Operations Manager\n2015 - 2019\n" +
                                          QByteArray("- Counted all that was there and wrote it down\n").repeated(100) +
                                          "\nEducation\nSpringfield Community College of Applied Technology and Warehouse Logistics, "
                                          "B.S. in Business Administration with Special Attention to Logistics, 2014\n"),
                  done = session.folder() + "/done";
    EXPECT_TRUE(QDir().mkdir(done));
    // The target folder already has a file of the same name, so the move has to find another name
    // for the new one.
    writeFile(done + "/ann.txt", "another Ann");
    TBForm* form = &beginWith({});
    Front(*form);
    form->fieldNamed(u"SourceDocumentFile")->FocusEdit();
    {
        // F2 in the focused field opens a file dialog, and the handler answers it with the path.
        const InNextDialog pick(File(document));
        Press(Qt::Key_F2);
    }
    EXPECT_EQ(form->fieldNamed(u"SourceDocumentFile")->GetEditText(), document);
    for (const auto& [field, value] : {std::pair{u"SourceComment", "By a friend"},
                                       {u"Temporary", "1"},
                                       {u"TemporaryToHire", "0"},
                                       {u"Career", "1"},
                                       {u"Contract", "0"},
                                       {u"SaveInHistory", "0"},
                                       {u"rbMoveAfterImport", "1"}})
        form->fieldNamed(field)->SetEditText(value);
    // An empty owner is a choice as well. It must be remembered as empty and not be filled in
    // again.
    form->fieldNamed(u"UserOwner")->Load("");
    // Moving is chosen but no folder is given, so Next is refused. The folder that the document
    // lies in is refused below as well.
    session.answers.expect("Folder, successfully imported resumes");
    ClickButton(*form, "FirstPageNext");
    form->fieldNamed(u"SaveFolder")->SetEditText(QFileInfo(document).path());
    session.answers.expect("cannot be the same");
    ClickButton(*form, "FirstPageNext");
    Front(*form);
    form->fieldNamed(u"SaveFolder")->FocusEdit();
    {
        const InNextDialog pick(File(done));
        Press(Qt::Key_F2);
    }
    EXPECT_EQ(form->fieldNamed(u"SaveFolder")->GetEditText(), done);
    // Takes a picture of the fields that must survive a reset and a new window. It captures the
    // pointer by reference, so after the window is opened anew it reads the new one.
    const auto chosen = [&] {
        QStringList values;
        for (const char16_t* field :
             {u"ServiceArea", u"BranchID", u"Classification", u"UserOwner", u"Source", u"SourceComment", u"Temporary", u"TemporaryToHire",
              u"Career", u"Contract", u"SaveInHistory", u"rbLeaveInPlace", u"rbDestroyAfterImport", u"rbMoveAfterImport", u"SaveFolder"})
            values.append(form->fieldNamed(field)->GetEditText());
        return values;
    };
    const QStringList before = chosen();
    for (const char* button : {"FirstPageNext", "RtfPreviewNext"}) ClickButton(*form, button);
    // Such odd entries may come unchecked, and unchecked ones aren't stored. Both are needed: the
    // query below joins two tables without a condition and would give no row if one were empty.
    for (const char* list : {"ParsePastEmployersView", "ParseSchoolsView"})
        if (QTreeWidgetItem* const only = form->findChild<QTreeWidget*>(list)->topLevelItem(0)) only->setCheckState(0, Qt::Checked);
    ClickButton(*form, "ParseSave");
    // DATALENGTH counts bytes and keeps trailing blanks in the count, unlike LEN, so it shows that
    // each column is filled to its end.
    EXPECT_EQ(all("SELECT DATALENGTH(Company_Name), DATALENGTH(Job_Title), DATALENGTH(Job_Description), DATALENGTH(Institution_Name), "
                  "DATALENGTH(Major_Study) FROM "
                  "EmployeePastEmployer, EmployeeEducation"),
              "50|50|4000|50|50")
        << "as much as there is room for";
    EXPECT_EQ(all("SELECT COUNT(*) FROM History"), "0") << "nobody wanted the original there";
    EXPECT_EQ(QDir(done).entryList(QDir::Files).size(), 2) << "nobody's file takes another's place";
    EXPECT_FALSE(QFile::exists(document));
    // Leads back to the first step with the defaults kept and the document emptied, ready for the
    // next resume.
    ClickButton(*form, "ResultsReset");
    EXPECT_EQ(chosen(), before);
    EXPECT_EQ(form->fieldNamed(u"SourceDocumentFile")->GetEditText(), "") << "here comes the next one";
    EXPECT_TRUE(form->findChild<QPushButton*>("ParseSave")->isEnabled());
    QFile kept(WorkIniFile());
    ASSERT_TRUE(kept.open(QIODevice::ReadOnly));
    // Cuts out the lines between the head of this section and the next head, so that other
    // settings in the file don't matter.
    const QStringList lines = QString::fromUtf8(kept.readAll()).section("[RESUME_IMPORT]\n", 1).section("\n[", 0, 0).trimmed().split('\n');
    EXPECT_EQ(lines.join(' ').replace(session.folder(), "...").toStdString(),
              "last_file_folder=.../in save_handling_target_folder=.../done service_area_code=XW classification_code=A branch_id=CHI "
              "user_owner= source=XR placement_temporary=1 placement_career=1 placement_temporarytohire=0 placement_contract=0 "
              "source_comment=By a friend save_original_to_history=0 save_handling=M source_selection=F")
        << "workstations have it so";
    form->close();
    // The second window has nothing but the stored settings to go by, which shows that they are
    // read as well as written.
    OpenScreen({.screen = "EM35"});
    form = dynamic_cast<TBForm*>(g_wq.CurrentForm());
    EXPECT_EQ(chosen(), before);
    form->close();
}

TEST_F(ResumeImport, AsksWhetherHeIsOnFile) {
    // Shares just the last name with the person in the document. The loop below makes one more
    // thing agree at a time.
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000007', 'Joan', 'Marlowe')");
    const QString document = file("ann.txt", "Ann Marlowe\n(217) 555-0142\nann@example.com\n");
    // A document of blanks and line breaks converts well but has nothing to read, so the way
    // forward is closed and the focus goes to Back.
    TBForm& form = beginWith(file("scan.txt", "\n \n"));
    ClickButton(form, "FirstPageNext");
    EXPECT_FALSE(form.findChild<QPushButton*>("RtfPreviewNext")->isEnabled()) << "it holds no words";
    EXPECT_EQ(form.focusWidget()->objectName(), "RtfPreviewBack");
    // The original is deleted while its preview is shown; opening it must give a message.
    QFile::remove(session.folder() + "/in/scan.txt");
    session.answers.expect("scan.txt\" no longer exists.");
    ClickButton(form, "RtfPreviewOpen");
    ClickButton(form, "RtfPreviewBack");
    form.fieldNamed(u"SourceDocumentFile")->SetEditText(document);
    for (const char* button : {"FirstPageNext", "RtfPreviewNext"}) ClickButton(form, button);
    // In the first round nothing was changed by hand, so Reset must not ask. In the second it
    // asks, and the name is then read from the document again instead of keeping the typed one.
    for (const bool isChanged : {false, true}) { // then something of his own is lost
        if (isChanged) form.fieldNamed(u"pdedtProofFirst")->SetEditText("Joan");
        if (isChanged) session.answers.expect("has not been saved", Answer::Yes);
        Click(form, "Reset");
        EXPECT_TRUE(form.windowTitle().contains("[Step 1 ")) << form.windowTitle().toStdString();
        form.fieldNamed(u"SourceDocumentFile")->SetEditText(document);
        for (const char* button : {"FirstPageNext", "RtfPreviewNext"}) ClickButton(form, button);
        EXPECT_EQ(form.fieldNamed(u"pdedtProofFirst")->GetEditText(), "Ann");
    }
    // The order matters. Telephone and e-mail are emptied at each turn, but the first name isn't
    // put back, so it must be the last to change or the earlier cases would also match by name.
    for (const auto& [column, value, reason] : {std::tuple{"MobilePhone", "2175550142", "Joan Marlowe (same telephone)"},
                                                {"InternetSMTPEmail", "ann@example.com", "same e-mail address"},
                                                {"First_Name", "Ann", "same name"}}) {
        db1.Execute("UPDATE EmployeeMaster SET MobilePhone = '', InternetSMTPEmail = ''");
        db1.Execute(QString("UPDATE EmployeeMaster SET %1 = '%2'").arg(column, value));
        session.answers.expect(reason, Answer::No);
        // Answering No stores nothing: the number of employees stays at one for each of the three
        // reasons.
        ClickButton(form, "ParseSave");
        EXPECT_EQ(all("SELECT COUNT(*) FROM EmployeeMaster"), "1");
    }
    // A telephone that can't be right stops the save before the question about the employee on
    // file comes up.
    form.fieldNamed(u"pdedtProofPhone")->SetEditText("12");
    session.answers.expect("Invalid phone number");
    ClickButton(form, "ParseSave");
    form.fieldNamed(u"pdedtProofPhone")->SetEditText("2175550142");
    session.answers.expect("Add a new employee anyway?", Answer::Yes);
    // Makes storing the resume fail from here on, after the employee himself has been stored. That
    // is the halfway state looked at below.
    Define("CREATE TRIGGER Resume_Full ON Resume AFTER INSERT, UPDATE AS THROW 50000, 'The disk is full.', 1");
    session.answers.expect("The disk is full.");
    ClickButton(form, "ParseSave");
    // The employee is there without his resume. The import must then call itself failed and leave
    // the document where it is, since the database doesn't hold its text.
    EXPECT_EQ(all("SELECT COUNT(*) FROM EmployeeMaster"), "2");
    EXPECT_TRUE(QFile::exists(document));
    EXPECT_EQ(form.findChild<QLabel*>("lblStatus")->text(), "Résumé Import Status: Failed / Incomplete");
    EXPECT_TRUE(form.findChild<QLabel*>("lblDetail")->text().endsWith("The disk is full."));
    form.close();
}

TEST_F(ResumeImport, ShowsWhatItIsNotSureOf) {
    // Nothing here can be read with certainty: a place without a town, no telephone, no e-mail
    // address, and a second job with neither employer nor title.
    TBForm& form = beginWith(file("doubts.txt", "Oyelaran Ekwueme\nNear the old mill\n\nExperience\n"
                                                "Acme Logistics, Forklift Operator, 03/2019 - Present\n\n2015 - 2018\n- Drove a truck\n"));
    ClickButton(form, "FirstPageNext");
    ClickButton(form, "RtfPreviewNext");
    shoot(form, "resume_import_doubts");
    EXPECT_EQ(form.fieldNamed(u"pdedtProofLast")->GetEditText(), "Ekwueme");
    EXPECT_TRUE(form.findChild<QLabel*>("lblDoubts")
                    ->text()
                    .startsWith("Please check the name, the address, the telephone and the email address."));
    // The doubtful job begins unchecked and is counted in the caption. Once all are checked the
    // caption loses its count, and it gets it back when the mark is removed.
    EXPECT_EQ(pagesOf(form), "General|Skills|Education and Employment (1 of 2 employers)");
    form.openPage("Education and Employment (1 of 2 employers)");
    shoot(form, "resume_import_doubtful_employers");
    form.findChild<QTreeWidget*>("ParsePastEmployersView")->topLevelItem(1)->setCheckState(0, Qt::Checked);
    EXPECT_EQ(pagesOf(form), "General|Skills|Education and Employment");
    form.findChild<QTreeWidget*>("ParsePastEmployersView")->topLevelItem(1)->setCheckState(0, Qt::Unchecked);

    // A skill is the current row when the lists are emptied, so the reset also has to cope with
    // losing it.
    auto& skills = *form.findChild<QTreeWidget*>("ParseSkillsView");
    skills.setCurrentItem(skills.topLevelItem(0));
    session.answers.expect("has not been saved", Answer::Yes);
    Click(form, "Reset");
    form.fieldNamed(u"SourceDocumentFile")->SetEditText(file("next.txt", "Ann Marlowe\n"));
    for (const char* button : {"FirstPageNext", "RtfPreviewNext"}) ClickButton(form, button);
    EXPECT_EQ(form.findChild<QTreeWidget*>("ParsePastEmployersView")->topLevelItemCount(), 0) << "they were another's";
    // No employers at all look like all being checked: the caption has no count.
    EXPECT_EQ(pagesOf(form), "General|Skills|Education and Employment");
    form.close();
}

// The server fails between two people: nobody gets the name of the one before.
TEST_F(ResumeImport, ReadsADocumentAgainThatItCouldNotReadToItsEnd) {
    const char* text = "%1 Marlowe\n12 Main Street\nSpringfield, IL 62701\n(217) 555-0142\n";
    TBForm& form = beginWith(file("ann.txt", QString(text).arg("Ann").toUtf8()));
    ClickButton(form, "FirstPageNext");
    // The fields are filled as soon as the first Next is clicked, though the window still shows
    // the preview. That is the click at which reading can fail.
    EXPECT_EQ(form.fieldNamed(u"pdedtProofFirst")->GetEditText(), "Ann");
    ClickButton(form, "RtfPreviewBack");
    form.fieldNamed(u"SourceDocumentFile")->SetEditText(file("bert.txt", QString(text).arg("Bert").toUtf8()));
    // Moves the table of words out of the way, so reading the second document fails with a message
    // that names it.
    Define("SELECT * INTO Away FROM ResumeLex DROP TABLE ResumeLex");
    session.answers.expect("ResumeLex");
    ClickButton(form, "FirstPageNext");
    Define("SELECT * INTO ResumeLex FROM Away");
    // The document is the same as at the failed click. It must not be taken for one already read,
    // or the first name would still be that of the first person.
    ClickButton(form, "FirstPageNext");
    EXPECT_EQ(form.fieldNamed(u"pdedtProofFirst")->GetEditText(), "Bert");
}

TEST_F(ResumeImport, StoresNothingForWhoMayOnlyRead) {
    // Lowers the right for this window; the rights are then loaded again, since the session has
    // read them already. The window still opens, but saving is disabled.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'EM35'");
    QORSecurityManager.Initialize();
    OpenScreen({.screen = "EM35"});
    EXPECT_FALSE(g_wq.CurrentForm()->findChild<QPushButton*>("ParseSave")->isEnabled());
}

// What a word means is told once, and proposed for everybody.
TEST_F(ResumeImport, LearnsWhatAWordMeans) {
    // The tree that the lookup offers: a line with a tab belongs under the one before, so D02 is
    // the second child of the first entry.
    writeFile(GetReadWritePathConfigUserDSN(db1) + "SKILLS.INI", "D - Warehouse\n\tD01 - Forklift operation\n\tD02 - Stand-up forklift\n");
    const QString document = file("ann.txt", "Ann Marlowe\n(217) 555-0142\n\nSkills\nForklift, Cherry pickers, Juggling\n");
    TBForm& form = beginWith(document);
    form.fieldNamed(u"rbMoveAfterImport")->SetEditText("1");
    // No file can be moved there, so the import succeeds in the database and fails just at the
    // last step.
    form.fieldNamed(u"SaveFolder")->SetEditText("/proc/nowhere");
    ClickButton(form, "FirstPageNext");
    ClickButton(form, "RtfPreviewNext");
    form.openPage("Skills");
    auto& skills = *form.findChild<QTreeWidget*>("ParseSkillsView");
    const auto& lookUp = *form.findChild<QPushButton*>("pbLookupCalvaneSkills");
    // The lookup button follows the current row, so each row is made current in turn, and a
    // question mark tells that it can be looked up. Afterwards the last row is current, which is
    // why the test selects its row again.
    const auto shown = [&] {
        QStringList all;
        for (int i = 0; i < skills.topLevelItemCount(); ++i) {
            const QTreeWidgetItem& skill = *skills.topLevelItem(i);
            skills.setCurrentItem(skills.topLevelItem(i));
            all += QString("%1 %2=%3%4").arg(skill.checkState(0) ? "x" : "-", skill.text(0), skill.text(1), lookUp.isEnabled() ? "?" : "");
        }
        return all.join('|');
    };
    EXPECT_EQ(shown(), "x forklift=D01 : Forklift, sit-down|- Cherry pickers=?|- Juggling=?");
    skills.setCurrentItem(skills.topLevelItem(1));
    // First the button is used and nothing is chosen in the tree, which must leave the skill
    // without a code. Then a double click opens the tree and D02 is chosen.
    for (const bool isChosen : {false, true}) {
        const InNextDialog pick([&](QDialog& tree) {
            auto& codes = *tree.findChild<QTreeWidget*>("TreeView1");
            codes.setCurrentItem(isChosen ? codes.topLevelItem(0)->child(1) : nullptr);
            QTest::keyClick(&tree, Qt::Key_F9);
        });
        isChosen ? Q_EMIT skills.itemDoubleClicked(skills.currentItem(), 0) : ClickButton(form, "pbLookupCalvaneSkills");
        EXPECT_EQ(skills.currentItem()->text(1), isChosen ? "D02 : Stand-up forklift" : "");
    }
    // Choosing a code also checks the skill. It can still be looked up again, unlike the one that
    // was known from the start.
    EXPECT_EQ(shown(), "x forklift=D01 : Forklift, sit-down|x Cherry pickers=D02 : Stand-up forklift?|- Juggling=?");
    ClickButton(form, "ParseSave");
    EXPECT_EQ(form.findChild<QLabel*>("lblStatus")->text(), "Résumé Import Status: OK / Complete");
    // A failed move doesn't make the import fail: the employee is stored, and the detail tells
    // that the file still has to be dealt with.
    EXPECT_TRUE(form.findChild<QLabel*>("lblDetail")->text().contains("File move or delete incomplete"));
    EXPECT_EQ(form.focusWidget()->objectName(), "ResultsEmployee");
    EXPECT_TRUE(QFile::exists(document)) << "it has arrived nowhere";
    EXPECT_EQ(all("SELECT Skill_ID FROM EmployeeSkill ORDER BY 1"), "D01|D02");
    // The word and the chosen code are kept for later documents. The skill left without a code
    // isn't stored with the employee.
    EXPECT_EQ(all("SELECT Daxtra_Code, Skill_ID, Mapping_Status FROM SKILLS_DAXTRA_SKILLS WHERE Daxtra_Code LIKE 'Cherry%'"),
              "Cherry pickers|D02|T");
}

TEST_F(ResumeImport, LeavesWhatCameByMailWhereItIs) {
    OpenScreen({.screen = "EM35"});
    TBForm& form = *g_wq.CurrentForm();
    // Deleting is chosen first and must give way as soon as the source is mail. The expected "10"
    // reads as leave in place on, delete off.
    form.fieldNamed(u"rbDestroyAfterImport")->SetEditText("1");
    form.fieldNamed(u"SourceAsOutlook")->SetEditText("1");
    EXPECT_EQ(form.fieldNamed(u"rbLeaveInPlace")->GetEditText() + form.fieldNamed(u"rbDestroyAfterImport")->GetEditText(), "10");
    EXPECT_TRUE(form.findChild<QPushButton*>("FirstPageNext")->isEnabled());
    const Opened opened({"RESUMEFROMMAIL"});
    Front(form);
    form.fieldNamed(u"SourceDocumentOutlook")->FocusEdit();
    Press(Qt::Key_F2);
    ASSERT_EQ(opened.size(), 1);
    const QString first = file("ann.txt", "Ann"), second = file("bo.txt", "Bo"), late = file("late.txt", "Cy");
    // The opened mail window hands over files through this callback. The second replaces the
    // first, whose copy is then deleted at once.
    opened[0].added(first);
    opened[0].added(second);
    EXPECT_EQ(form.fieldNamed(u"SourceDocumentOutlook")->GetEditText(), second);
    EXPECT_FALSE(QFile::exists(first)) << "a copy that nobody needs any more";
    EXPECT_TRUE(QFile::exists(second));
    const QPointer<TBForm> window(&form);
    form.close();
    EXPECT_SOON(!window);
    // The mail window can outlive the import window. A file that arrives after the import window
    // has closed has no owner and must be deleted too, without touching the closed window.
    opened[0].added(late);
    EXPECT_FALSE(QFile::exists(second) || QFile::exists(late)) << "they go with the window";
}

TEST_F(ResumeImport, OffersWhatHangsOnAStoredMail) {
    const auto mail = [](const char* text, const std::vector<MailFile>& files) {
        return writeMail({.headers = {{"Subject", "FW: welder"}}, .text = text, .files = files});
    };
    const MailFile logo{"logo.png", "x"}, written{"Ann Lee.txt", "Ann Lee, welder"};
    // One attachment of each kind in turn, with "doc" twice and a zip file that must not be
    // offered. The upper-case ending checks that case doesn't matter.
    std::vector<MailFile> kinds;
    for (const char* kind : {"doc", "docx", "odt", "pdf", "rtf", "TXT", "htm", "html", "zip", "eml", "doc"})
        kinds.push_back({QString("a.") + kind, "x"});
    // Each case gives the attachments, the end of the path taken by Enter, and the list offered.
    // Pictures are left out, and what hangs on a mail inside the mail is offered ahead of that
    // mail. In the last case the second a.doc is ninth in the list and gets that number, and the
    // mail comes last though it was attached earlier.
    const struct {
        std::vector<MailFile> files;
        const char *taken, *offered;
    } cases[] = {
        {{logo, written}, "/Ann Lee.txt", "Ann Lee.txt"},
        {{{"Bewerbung M\u00FCller.eml", mail("see below", {logo, written})}}, "/Ann Lee.txt", "Ann Lee.txt|Bewerbung M\u00FCller.eml"},
        {{{"Bewerbung M\u00FCller.eml", mail("Ann Lee, welder", {logo})}},
         "/Bewerbung M\u00FCller.eml",
         "Bewerbung M\u00FCller.eml"}, // all is in its text
        {kinds, "/a.doc", "a.doc|a.docx|a.odt|a.pdf|a.rtf|a.TXT|a.htm|a.html|a.doc (9)|a.eml"}};
    for (const auto& [files, taken, offered] : cases) {
        // Forgets the settings of the case before, so that each window starts alike.
        QFile::remove(WorkIniFile());
        OpenScreen({.screen = "EM35"});
        TBForm& form = *g_wq.CurrentForm();
        const QString stored = file("fw.eml", mail("look at him", files));
        Front(form);
        form.fieldNamed(u"SourceDocumentFile")->FocusEdit();
        // The list of attachments opens right after the file dialog, so its handler can be set
        // only when that dialog has been answered. It is kept out here because it must live longer
        // than the handler that creates it.
        std::optional<InNextDialog> attachment;
        const InNextDialog pick([&](QDialog& chooser) {
            File(stored)(chooser);
            attachment.emplace([&](QDialog& names) {
                const auto& grid = *names.findChild<TQORGridSQL*>();
                QStringList all;
                for (int row = 1; row <= grid.GetRowCount(); ++row) all += grid.CellAt(1, row);
                EXPECT_EQ(all.join('|'), QString::fromUtf8(offered));
                QTest::keyClick(&names, Qt::Key_Return);
            });
        });
        Press(Qt::Key_F2);
        // Although the mail was picked as a file, the document ends up in the field for mail, as a
        // copy in a folder of its own that is deleted with the window.
        const QString copy = form.fieldNamed(u"SourceDocumentOutlook")->GetEditText();
        EXPECT_TRUE(copy.endsWith(taken)) << copy.toStdString();
        const QPointer<TBForm> window(&form);
        form.close();
        EXPECT_SOON(!window);
        EXPECT_FALSE(QFileInfo::exists(QFileInfo(copy).path())) << "it goes with the window";
    }
    OpenScreen({.screen = "EM35"});
    Front(*g_wq.CurrentForm());
    g_wq.CurrentForm()->fieldNamed(u"SourceDocumentFile")->FocusEdit();
    // The remembered folder must be the one that the mail lay in and not that of the copy, which
    // no longer exists.
    const InNextDialog next([&](QDialog& chooser) {
        EXPECT_EQ(dynamic_cast<QFileDialog&>(chooser).directory().path(), session.folder() + "/in") << "where the last one was";
        chooser.reject();
    });
    Press(Qt::Key_F2);
}

TEST_F(ResumeImport, TakesAFolderWhateverItHolds) {
    Configure(Key::RebuildFullTextIndexes, "1");
    // The files are matched to employees by name, first by the employee number and later by the
    // second user-defined field.
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, UserDefined2) VALUES ('00000007', "
                "'Ann', 'Lee', 'A7'), ('00000008', 'Bo', 'Ray', ''), ('00000009', 'Cy', 'Orr', '')");
    StoreResume("00000007", "An older one");
    file("00000007.txt", "Knows C++");
    // The length is given because the content has a zero byte, at which a plain text would end.
    file("00000008.rtf", QByteArray("\x01\x02\0\x03", 4));
    // The 22 bytes are the 21 of the text and one zero byte at the end, which must not keep it
    // from being read.
    file("00000009.rtf", QByteArray("{\\rtf1 Drives trucks}\0", 22)); // as older versions wrote it
    file("nobody.txt", "Who is it?");
    // Opens the dialog, lets prepare set the options, clicks the given button and returns the
    // messages. The options must be set before the lines below read them, since they decide which
    // log entries and captions are expected.
    const auto work = [&](const char* button, const auto& prepare) {
        QString told;
        const InNextDialog next([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "Folder", session.folder() + "/in");
            prepare(form);
            const bool exports = button == std::string("btnExport"), isBiographies = shown(form, "rbBiographies") == "1";
            // Counts the starts of the index job that belongs to what is being worked on, resumes
            // or biographies.
            const auto indexed = [&] { return InternalLog().filter(isBiographies ? "BIOGRAPHY_START_JOB" : "RESUME_START_JOB").size(); };
            const qsizetype before = indexed();
            ClickButton(form, button);
            // An import starts the job even if it took no file at all, as later rounds with "0
            // files processed" go through here too. An export changes no text and starts none.
            EXPECT_EQ(indexed() > before, !exports) << "searches find what is new";
            EXPECT_TRUE(form.isEnabled() && form.findChild<QPlainTextEdit*>("memMessages")->isReadOnly());
            // After an import both buttons can be used again; after an export both stay disabled.
            EXPECT_EQ(form.findChild<QPushButton*>("btnPopulate")->isEnabled(), !exports);
            EXPECT_EQ(form.findChild<QPushButton*>("btnExport")->isEnabled(), !exports);
            EXPECT_EQ(form.findChild<QPushButton*>("btnExport")->text(), isBiographies ? "&Export Biographies" : "&Export Resumes");
            told = form.findChild<QPlainTextEdit*>("memMessages")->toPlainText();
            // The name filter takes upper-case endings as well, and a folder that is named like a
            // file isn't counted.
            EXPECT_EQ(form.findChild<QListWidget*>("FileList")->count(),
                      QDir(session.folder() + "/in").entryList({"*.rtf", "*.txt"}, QDir::Files).size());
            shoot(form, button);
            form.close();
        });
        OpenScreen({.screen = "RESUMEFILES"});
        return told;
    };
    {
        const InNextDialog next([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            // A blank folder is refused with a message, and the dialog stays open for the choice
            // by F2.
            Type(form, "Folder", " ");
            session.answers.expect("can't be written to");
            ClickButton(form, "btnExport");
            Front(form);
            form.fieldNamed(u"Folder")->FocusEdit();
            const InNextDialog pick(File(session.folder() + "/in"));
            Press(Qt::Key_F2);
            form.close();
        });
        OpenScreen({.screen = "RESUMEFILES"});
    }
    {
        const InNextDialog next([&](QDialog& dialog) {
            // The folder was merely chosen before the dialog closed, without any import, and is
            // still remembered, now with a slash at its end.
            EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "Folder"), session.folder() + "/in/") << "where he was last";
            EXPECT_GT(dialog.findChild<QListWidget*>("FileList")->count(), 0);
            dialog.close();
        });
        OpenScreen({.screen = "RESUMEFILES"});
    }
    QObject list;
    bool isListTold = false;
    recordChanges.Listen(&list, "EmployeeMaster", [&isListTold](const QString&, QObject*) { isListTold = true; });
    // Of the four files two are taken: one has a name that is no employee number and one isn't a
    // text. Neither stops the others.
    const QString told = work("btnPopulate", [](TBForm&) {});
    EXPECT_SOON(isListTold);
    for (const char* part : {"Employee ID nobody is not recognized", "\"00000008.rtf\" isn't a text",
                             "Saved file 00000009.rtf for employee 00000009", "2 files processed"})
        EXPECT_TRUE(told.contains(part)) << part << '\n' << told.toStdString();
    EXPECT_EQ(all("SELECT Employee_ID FROM Resume ORDER BY 1"), "00000007|00000009");
    EXPECT_EQ(plainText(ReadResume("00000007")), "Knows C++");
    // One entry only: the first employee had a resume before, which is kept in his history, while
    // the other had none to keep.
    EXPECT_EQ(all("SELECT Comment FROM History WHERE IsAttachResume = 1"),
              "Resume automatically saved when a new one was loaded from disk");

    // Each store now fails. The message must name the employee, the file and the reason, and such
    // files don't count as processed.
    Define("CREATE TRIGGER Resume_Full ON Resume AFTER INSERT, UPDATE AS THROW 50000, 'The disk is full.', 1");
    const QString full = work("btnPopulate", [](TBForm&) {});
    EXPECT_TRUE(full.contains("for employee ID 00000007 for file 00000007.txt\nThe disk is full.") && full.contains("\n0 files processed"))
        << full.toStdString();
    Define("DROP TRIGGER Resume_Full");

    const auto biographies = [](TBForm& form) { form.fieldNamed(u"rbBiographies")->SetEditText("1"); };
    EXPECT_TRUE(work("btnPopulate", biographies).contains("\n2 files processed"));
    EXPECT_EQ(plainText(ReadBiography("00000007")), "Knows C++");
    // Unlike a resume, a biography that exists isn't replaced: the second run takes nothing and
    // says why.
    const QString again = work("btnPopulate", biographies);
    EXPECT_TRUE(again.contains("Employee 00000007 has a biography already") && again.contains("\n0 files processed"))
        << again.toStdString();

    // Two employees now have values that differ only in case, and file names that differ only in
    // case can mean the same file.
    db1.Execute("UPDATE EmployeeMaster SET UserDefined2 = 'a7' WHERE Employee_ID = '00000009'");
    const auto byUserDefined = [](TBForm& form) {
        form.fieldNamed(u"rbUserDefined")->SetEditText("1");
        form.fieldNamed(u"FieldNumber")->SetEditText("2");
    };
    // A folder with the name of the file to be written makes the export fail. It is removed before
    // the next try.
    QFile written(session.folder() + "/in/A7.RTF");
    QDir().mkdir(written.fileName());
    const QString refused = work("btnExport", byUserDefined);
    EXPECT_TRUE(refused.contains("directory") && refused.contains("\n0 files processed"))
        << "a folder is in the way: " << refused.toStdString();
    QDir().rmdir(written.fileName());
    work("btnExport", byUserDefined);
    EXPECT_TRUE(written.open(QIODevice::ReadOnly) && plainText(written.readAll()) == "Knows C++");
    written.close();
    // The resume now differs from the biography, so the content of the exported file tells which
    // of the two was written.
    StoreResume("00000007", "Knows Java");
    work("btnExport", [&](TBForm& form) { biographies(form), byUserDefined(form); });
    EXPECT_TRUE(written.open(QIODevice::ReadOnly) && plainText(written.readAll()) == "Knows C++") << "that is his biography";
    // The second employee's file gets his number added, so "A7.RTF" stays that of the first.
    EXPECT_TRUE(QFile::exists(session.folder() + "/in/a7 00000009.RTF")) << "nobody's file takes another's place";
    EXPECT_FALSE(QFile::exists(session.folder() + "/in/.RTF")) << "who has no value there is left out";
    // On the way back the value fits two employees, so the files are refused instead of going to
    // whichever is found first.
    const QString unclear = work("btnPopulate", byUserDefined);
    EXPECT_TRUE(unclear.contains("2 employees have a user-defined field value of \"A7\"")) << unclear.toStdString();
    EXPECT_TRUE(unclear.contains("\n0 files processed")) << "nobody gets another's";
    // Holds nothing but blanks. The resume stored before must remain.
    file("00000007.txt", " \n");
    work("btnPopulate", [](TBForm&) {});
    EXPECT_EQ(plainText(ReadResume("00000007")), "Knows Java") << "an empty page replaces nothing";
}
