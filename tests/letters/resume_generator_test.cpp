/*
 * Drives the dialog that writes a resume from an employee's records and the screen that keeps its
 * templates. The fixture leaves a single default template, SHORT; the tests then act inside the
 * dialogs through handlers set up before the dialog opens. Results are checked as plain text, as
 * rows in the database and as messages to other windows. The steps of a test build on each other,
 * so the order matters.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "letters/resumes/resume_template.h"
#include "letters/screens.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/resume.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/changes.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/windows.h"

#include <QGroupBox>
#include <QPushButton>
#include <QTextEdit>

namespace {

class ResumeGenerator : public testing::Test {
protected:
    // The session is a member and is therefore built before this body runs, which already needs
    // the database. The templates that came with it are deleted so that the tests know which one
    // is the default.
    ResumeGenerator() {
        RegisterLetterScreens();
        db1.Execute("DELETE FROM CodeResumeTemplate "
                    "INSERT INTO CodeResumeTemplate (Code, Description, IsDefault) VALUES ('SHORT', 'On one page', 1)");
    }
    // Joins the result into one text, so two rows of one column read as "1|0".
    static QString one(const char* select) { return db1.Query(select).texts().join('|'); }
    Session session;
};

} // namespace

TEST_F(ResumeGenerator, WritesWhatWasChosen) {
    db1.Execute(
        "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Address1, Address2, Status, Phone, MobilePhone, "
        "InternetSMTPEmail, Branch_ID, PostalCode, GeoLocationKey) VALUES ('00000007', 'Ann', 'O''Hara', '12 Main St', 'Apt 4', '1', "
        "'3125550142', "
        "'3125550143', 'ann@example.com', 'CHI', '60435', (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation WHERE PostalCode = '60435'))");
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('XWELD', 'Welding'), ('XFORK', 'Forklift')");
    // This comment looks like a placeholder of the template. It must come out as text and not be
    // replaced by the schools, which is why the expected resume shows it broken up by blanks.
    db1.Execute("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Years_Experience, Comment) VALUES "
                "('00000007', 'XWELD', 3, '$$$Education$$$'), ('00000007', 'XFORK', 1, NULL)");
    // Dates are month and year in six digits: 052004 is printed as 5/2004, and a missing end as
    // Present. The second job is marked as not included and must not appear.
    db1.Execute("INSERT INTO EmployeePastEmployer (Past_Employer_ID, Employee_ID, Company_Name, Job_Title, Start_Date, End_Date, "
                "IncludeInAutoResume) VALUES "
                "('00000001', '00000007', 'Acme', 'Welder', '052004', NULL, 1), ('00000002', '00000007', 'Hidden Inc', 'Clerk', '012001', "
                "'042004', 0)");
    db1.Execute(
        "INSERT INTO EmployeeEducation (Education_ID, Employee_ID, Institution_Name, Major_Study, Start_Date, IncludeInAutoResume) VALUES "
        "('00000003', '00000007', 'State College', 'Metal', '091999', 0)");
    // This school and the next say nothing about being included. The dialog counts them as not
    // selected, unlike the skills, which are selected without being marked here.
    db1.Execute("INSERT INTO EmployeeEducation (Education_ID, Employee_ID, Institution_Name, Degree, Start_Date) VALUES "
                "('00000004', '00000007', 'Lane High', 'HS', '091995')");
    db1.Execute("INSERT INTO EmployeeEducation (Education_ID, Employee_ID, Institution_Name, End_Date) VALUES "
                "('00000005', '00000007', 'Lane College', '061998')");
    // One credential has no dates and the other has both, so that both wordings turn up in the
    // second resume.
    db1.Execute("INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID) SELECT '00000007', MIN(Code) FROM IO_Credential "
                "INSERT INTO EmployeeCredentials (Employee_ID, Credential_ID, IssueDate, ExpirationDate) "
                "SELECT '00000007', MAX(Code), '2020-01-02', '2099-03-04' FROM IO_Credential");
    // The names are written in mixed case on purpose. "Papers" is a heading on a line of its own
    // above a list that is empty at first; the brackets share their line with a placeholder that
    // is empty too.
    StoreResumeTemplate(
        "SHORT", "{\\rtf1 {\\b $$$firstnamelastinitial$$$} $$$Phone$$$\\par $$$CellPhone$$$, $$$Email$$$, $$$ID$$$, $$$Biography$$$\\par "
                 "$$$Address$$$\\par $$$Skills$$$\\par "
                 "$$$PastEmployers$$$\\par Papers\\par $$$Credentials$$$\\par Remarks\\par [$$$Education$$$] $$$BranchName$$$}");

    GenerateResume::Result result;
    {
        // The handler has to be in place before the request below, which comes back with a result
        // once the dialog has been answered.
        const InNextDialog next([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            EXPECT_EQ(form.fieldNamed(u"pdcbTemplate")->GetEditText().left(5), "SHORT");
            EXPECT_EQ(form.windowTitle(), "Data to include in the resume for Ann O'Hara");
            const auto& biography = *form.findChild<QTextEdit*>("BIORTF");
            EXPECT_TRUE(biography.isReadOnly() && biography.toPlainText() == "About Ann");
            // Collects the titles that tell how many rows are marked in each list. Blanks are
            // simplified because the titles are padded.
            QStringList counts;
            for (const QGroupBox* box : form.findChildren<QGroupBox*>())
                if (box->title().contains("Selected")) counts += box->title();
            EXPECT_EQ(counts.join('|').simplified(), "Skills: 2 Selected|Past Employers: 1 Selected|Education: 0 Selected|"
                                                     "Credentials: 0 Selected");
            shoot(form, "resume_generator");
            Click(form, "Save");
        });
        result = Request(GenerateResume{"00000007", "About Ann"});
    }
    ASSERT_TRUE(result);
    // The heading "Papers" has gone together with its empty list, while "Remarks" and the brackets
    // stay. Skills are in order of their names, with "1 year" but "3 years", and the town comes
    // from the location of the postal code.
    EXPECT_EQ(plainText(result->resume).trimmed().remove('\r'),
              "Ann O. (312) 555-0142\n(312) 555-0143, ann@example.com, 00000007, About Ann\n12 Main St, Apt 4\nJoliet, IL  "
              "60435\nForklift:  1 year\nWelding:  3 "
              "years ($$ $Education$$ $)\nWelder, Acme - 5/2004 to Present\nRemarks\n[ ] Chicago Loop");
    EXPECT_TRUE(result->resume.contains("\\b")) << "a value looks as its name did";
    // Saving without touching a list leaves the marks of the jobs as they were.
    EXPECT_EQ(one("SELECT IncludeInAutoResume FROM EmployeePastEmployer ORDER BY Past_Employer_ID"), "1|0");

    // Set up after the first resume, so that just the writes of the second dialog are compared
    // below.
    const Changes changes(session.database);
    QObject list; // of one of his records, in another window
    QStringList told;
    recordChanges.Listen(&list, "EmployeePastEmployer", [&](const QString&, QObject*) { told += "job"; });
    recordChanges.Listen(&list, "EmployeeEducation", [&](const QString&, QObject*) { told += "school"; });
    recordChanges.Listen(&list, "EmployeeCredentials", [&](const QString&, QObject*) { told += "credential"; });
    {
        const InNextDialog next([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            // The window must be in front, or the focus and the keys pressed below may not reach
            // its lists.
            Front(form);
            for (const auto& [list, key] :
                 {std::pair{"gridCredential", Qt::Key_A}, {"gridEducation", Qt::Key_A}, {"gridSkill", Qt::Key_U}}) {
                form.findChild<TQORGridSQL*>(list)->view().setFocus();
                Press(key, Qt::ControlModifier);
            }
            QStringList counts;
            for (const QGroupBox* box : form.findChildren<QGroupBox*>())
                if (box->title().contains("Selected")) counts += box->title().simplified();
            // The credentials are the last of the four lists, as the titles compared in the first
            // dialog show.
            EXPECT_EQ(counts.last(), "Credentials: 2 Selected");
            EXPECT_EQ(shown(form, "cbSaveSelections"), "1");
            const Opened opened({"EM05", "EM04", "EM11", "EM33"});
            QStringList records;
            for (const char* list : {"gridSkill", "gridPastEmployer", "gridEducation", "gridCredential"}) {
                // A double click opens the record of the current row. For skills the screen gets
                // the employee but no record, hence the two blanks after EM05 in the expected
                // text.
                Q_EMIT form.findChild<TQORGridSQL*>(list)->doubleClicked();
                records += opened.last().screen + ' ' + opened.last().record.trimmed() + ' ' + opened.last().owner;
            }
            EXPECT_EQ(records.join('|'), "EM05  00000007|EM04 00000001 00000007|EM11 00000005 00000007|EM33 D 00000007");
            Click(form, "Save");
        });
        result = Request(GenerateResume{"00000007", {}});
    }
    // Now that credentials are selected, "Papers" is back. The high school shows its diploma but
    // not the start date stored for it, and a school with just an end date shows that alone.
    EXPECT_TRUE(
        plainText(result->resume)
            .remove('\r')
            .endsWith("Papers\nDriving - No Issue Date - No Expiration Date\nElectrician's license - Issued on 01/02/2020 - Expires "
                      "on 03/04/2099\nRemarks\n[Lane College - 6/1998\nMetal - State College - 9/1999 to Present\nHigh school diploma - "
                      "Lane High] Chicago Loop"))
        << plainText(result->resume).toStdString();
    // Each kind of record is reported once, though three schools and two credentials changed. Jobs
    // are reported too, even though none of them did.
    EXPECT_EQ_SOON(told.join(' '), "job school credential");
    // Two credentials and three schools get their mark. The job and the skills must not appear, as
    // nothing is written for them.
    EXPECT_EQ(changes.text(), unwrapped(R"(
        EmployeeCredentials 00000007: IncludeInAutoResume 1
        EmployeeCredentials 00000007: IncludeInAutoResume 1
        EmployeeEducation 00000003: IncludeInAutoResume 1
        EmployeeEducation 00000004: IncludeInAutoResume 1
        EmployeeEducation 00000005: IncludeInAutoResume 1)"));

    // Third round: the template is missing, so Save is refused with this message and the dialog
    // stays open until Close.
    session.answers.expect("\"Resume Template\"  is required");
    const InNextDialog next([](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        // Deletes the row behind the dialog's back and then reports it; the list has to load
        // itself again with the one skill left.
        db1.Execute("DELETE FROM EmployeeSkill WHERE Skill_ID = 'XFORK'");
        recordChanges.Tell("EmployeeSkill");
        EXPECT_SOON(form.findChild<TQORGridSQL*>("gridSkill")->GetRowCount() == 1) << "as another window has left them";
        static_cast<TQORCombo*>(form.fieldNamed(u"pdcbTemplate"))->ClearItemIndex();
        Click(form, "Save");
        Click(form, "Close");
    });
    EXPECT_FALSE(Request(GenerateResume{"00000007", {}})) << "given up: his resume stays";
}

TEST_F(ResumeGenerator, HasOneDefaultAmongItsTemplates) {
    // The whole test runs in this handler, while OpenScreen at the end shows the screen.
    const InNextDialog next([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        Click(form, "New");
        Type(form, "pdeCode", "LONG");
        Type(form, "pdeDescription", "Everything");
        // Making the new template the default must take the mark from SHORT. The query would
        // otherwise give both codes.
        form.fieldNamed(u"pdckDefault")->SetEditText("1");
        Click(form, "Save");
        EXPECT_EQ(one("SELECT Code FROM CodeResumeTemplate WHERE IsDefault = 1"), "LONG");
        // A new template isn't empty but starts with a text that already has the placeholders.
        EXPECT_TRUE(plainText(ReadResumeTemplate("LONG")).contains("$$$PastEmployers$$$"));
        Click(form, "Edit");
        {
            // The editor is a second dialog above the first and needs its own handler. The typing
            // goes in where the cursor stands, at the very start. The loop is left right after the
            // click because the button ends the editor.
            const InNextDialog write([](QDialog& editor) {
                QTest::keyClicks(editor.focusWidget(), "Curriculum of ");
                for (QPushButton* button : editor.findChildren<QPushButton*>())
                    if (button->text() == "&Save and Exit") return button->click();
            });
            ClickButton(form, "btnEditTemplate");
        }
        const auto& page = *form.findChild<QTextEdit*>("ResumeTemplateRTF");
        EXPECT_TRUE(page.isReadOnly() && page.toPlainText().startsWith("Curriculum of"));
        Click(form, "Save");
        EXPECT_TRUE(plainText(ReadResumeTemplate("LONG")).startsWith("Curriculum of $$$FirstNameLastName$$$"));
        shoot(form, "resume_templates");

        Click(form, "Edit");
        EXPECT_EQ(form.focusWidget(), form.fieldNamed(u"pdeCode")->edit()) << "typing begins at once";
        // Changing the code renames the template: its text and its default mark move along, and
        // nothing stays behind under LONG.
        form.fieldNamed(u"pdeCode")->SetEditText("FULL");
        Click(form, "Save");
        EXPECT_TRUE(ReadResumeTemplate("LONG").isEmpty());
        EXPECT_EQ(one("SELECT Code FROM CodeResumeTemplate WHERE IsDefault = 1"), "FULL");
        Click(form, "Edit");
        form.fieldNamed(u"pdeCode")->SetEditText("SHORT");
        // With No, nothing is replaced and the form is still being edited. Going back to its own
        // code below raises no question.
        session.answers.expect("\"SHORT\" is already being used", Answer::No);
        Click(form, "Save");
        EXPECT_FALSE(ReadResumeTemplate("FULL").isEmpty());
        form.fieldNamed(u"pdeCode")->SetEditText("FULL"); // as it was
        Type(form, "pdeDescription", "All of it");
        Click(form, "Save");
        EXPECT_EQ(one("SELECT Description FROM CodeResumeTemplate ORDER BY Code"), "All of it|On one page");
        Click(form, "Edit");
        Type(form, "pdeDescription", "Everything");
        form.fieldNamed(u"pdeCode")->SetEditText("SHORT");
        {
            // While another desk holds SHORT, even a Yes must not replace it. The lock ends with
            // this block, and the same Save then succeeds.
            const OtherDesk anna("TfrmListResumeTemplates", "SHORT");
            session.answers.expect("\"SHORT\" is already being used", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(form, "Save");
        }
        session.answers.expect("\"SHORT\" is already being used", Answer::Yes);
        Click(form, "Save");
        // FULL has taken the place of SHORT, so one row is left, with the text of FULL.
        EXPECT_EQ(one("SELECT Description FROM CodeResumeTemplate"), "Everything");
        EXPECT_TRUE(plainText(ReadResumeTemplate("SHORT")).startsWith("Curriculum of"));

        Click(form, "New");
        Type(form, "pdeCode", "SHORT");
        Type(form, "pdeDescription", "From the start");
        // Replacing by a new template brings back the starting text instead of keeping the old
        // one. As the replaced one was the default and no other exists, the new one becomes the
        // default unasked.
        session.answers.expect("\"SHORT\" is already being used", Answer::Yes);
        Click(form, "Save");
        EXPECT_EQ(one("SELECT Description FROM CodeResumeTemplate"), "From the start");
        EXPECT_TRUE(plainText(ReadResumeTemplate("SHORT")).startsWith("$$$FirstNameLastName$$$"));
        Click(form, "Edit");
        EXPECT_EQ(shown(form, "pdckDefault"), "1");
        EXPECT_FALSE(form.fieldNamed(u"pdckDefault")->edit()->isEnabled()) << "there is no other";
        Click(form, "Cancel");

        {
            // Deleting respects the lock of another desk just as replacing does: the question
            // comes first, then the refusal.
            const OtherDesk anna("TfrmListResumeTemplates", "SHORT");
            session.answers.expect("Delete resume template \"SHORT\" ?", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(form, "Delete");
        }
        session.answers.expect("Delete resume template \"SHORT\" ?", Answer::Yes);
        Click(form, "Delete");
        // Even the last template, which is the default, can be deleted, and its text goes with its
        // row.
        EXPECT_EQ(one("SELECT COUNT(*) FROM CodeResumeTemplate"), "0");
        EXPECT_TRUE(ReadResumeTemplate("SHORT").isEmpty());
        Click(form, "Close");
    });
    OpenScreen({.screen = "RESUMETEMPLATES"});
}
