/*
 * Drives the time card import windows as a user would and compares what they show, save and write
 * to the database with what is expected. Most tests put a small text file into the session's
 * folder, store its path in elinks.ini, hand the work on the window to an InNextDialog and only
 * then open the screen, so the work runs inside the opened window. Messages are answered the same
 * way: session.answers.expect comes before the click that raises them. Results are then read
 * through db1 or from the saved copy. A few tests at the end call the rounding, date and hour
 * functions directly, without a window.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "core/ini_file.h"
#include "platform/workbooks/workbook.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/row_menu.h"
#include "support/shown.h"
#include "support/windows.h"
#include "timeslips/imports/mapped_hours.h"
#include "timeslips/imports/time_activity.h"
#include "timeslips/screens.h"

#include <QFile>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QToolButton>

namespace {

// The session is a member, so it exists before the constructor's body and the test run. The file
// and number it keeps are what each test writes its lines with.
class CardImport : public testing::Test {
protected:
    // Qt's own file dialog is asked for because the tests look up its child "fileNameEdit" to read
    // or set the file name; a native dialog has no such child.
    CardImport() {
        RegisterTimeslipScreens();
        QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
        // An assignment that already has a time card is taken, and the ORDER BY makes TOP 1 give
        // the same one on each run. Its number replaces "#N" in the files.
        number = db1.ExecuteCommand("SELECT TOP 1 AssignmentNumber FROM OrderAssignment WHERE Assignment_ID IN (SELECT "
                                    "AssignmentKey FROM AIM_Timecard) ORDER BY Assignment_ID");
    }
    // Writes the file and makes it the last one of the given section, which bears the screen's
    // name. Call it before OpenScreen if the window is to start with this file. A second call with
    // the same name overwrites the content, so an open window gets the new lines with the next
    // "File Refresh". The text is taken by value because replace changes it.
    void remember(const char* section, const QString& name, QString text) {
        file = session.folder() + '/' + name;
        writeFile(file, text.replace("#N", number).toUtf8());
        TIniFile(GetReadWritePathUser() + "elinks.ini").WriteString(section, "LASTFILE", file);
    }
    static QStringList listed(QWidget& window) {
        const auto& list = *window.findChild<TQORGridSQL*>();
        QStringList rows;
        for (int row = 1; row <= list.GetRowCount(); ++row) rows.append(list.CellAt(1, row) + list.CellAt(2, row));
        return rows;
    }
    // Gives one text line for each batch whose comment begins with "Late": type, comment,
    // transaction count and the number of time card lines below it, each followed by a bar. The
    // inner query goes from the lines over their cards to the batch, so "I|Late|1|2|" is one
    // transaction with two lines. Tests must name their batches accordingly or they won't be found
    // here.
    static QString batches() {
        return db1
            .Query("SELECT BatchType, Comment, TransactionCount, (SELECT COUNT(*) FROM AIM_TimecardLine LINE, "
                   "AIM_Timecard SLIP WHERE SLIP.TimecardKey = LINE.TimecardKey AND SLIP.BatchKey = "
                   "AIM_Batch.BatchKey) FROM AIM_Batch WHERE Comment LIKE 'Late%'")
            .joinedRows("|")
            .join('\n');
    }

    DemoSession session;
    QString number, file;
};

// Ends with a line break, so lines can be appended as they are. Tests that need further columns
// trim it first and then add them.
const char header[] = "!TIMEACT\tEMP\tDATE\tJOB\tITEM\tNOTE\tPROJ\tDURATION\tBILLINGSTATUS\tPITEM\r\n";

} // namespace

// The file has a header, a blank line and ten entries, of which seven are faulty. The faults are
// read row by row, one good line is edited, one faulty line becomes good through a change in the
// database, and the rest is imported.
TEST_F(CardImport, TakesTheGoodLinesAndSaysWhatIsWrongWithTheOthers) {
    remember("IMPORTIIF", "week.iif",
             QString(header) +
                 "TIMEACT\t\"Doe, Jane\"\t12/20/2026\tAcme\t\t\t#N\t8\t1\treg\r\n\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\tx1\t8\tx\tREG\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t" +
                 QString(300, 'n') +
                 "\t#N\t2.5\t1\tOT\r\n"
                 "TIMEACT\tDoe\t13/20/2026\tAcme\t\t\t#N\t1\t1\tNONE\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t1\t1\tDT\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t999999\t1\t1\tDT\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t-1\t1\tDT\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t1\tx\tDT\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\tone\t1\tDT\r\n"
                 "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t\t1\tDT\r\n");
    // Nothing runs here yet. The lambda is called when OpenScreen below opens the window, so the
    // object has to be alive until then.
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        Click(form, "File Refresh");
        EXPECT_TRUE(window.findChild<QLabel*>("ErrorLabel")->isVisible());
        shoot(window, "import");
        QStringList said;
        // Moving to a row makes the label tell that row's faults. Ten rows are left of twelve
        // lines in the file, as neither the header nor the blank line is listed.
        for (int row = 1; row <= 10; ++row) {
            window.findChild<TQORGridSQL*>()->SetRow(row);
            said.append(window.findChild<QLabel*>("ErrorLabel")->text());
        }
        EXPECT_EQ(said, (QStringList{
                            "Line 4 : The value in PROJECT is not an assignment number.", "Line 6 : The value in DATE is not a valid date.",
                            "Line 8 : The assignment number in PROJECT could not be located.",
                            "Line 9 : The value in DURATION cannot be negative.", "Line 10 : The value in BILLINGSTATUS is not a number.",
                            "Line 11 : The value in DURATION is not a numeric value.",
                            "Line 12 : The value in DURATION is not a numeric value.", "", "", ""}));
        // Skips the seven faulty rows; the good ones carry no sign.
        EXPECT_EQ(listed(window).mid(7), (QStringList{"2", "5", "7"}));

        form.fieldNamed(u"BatchName")->FocusEdit();
        Press(Qt::Key_Return); // opens no line
        // Without a batch name nothing is imported, and the window stays open for another try.
        session.answers.expect("Please enter a batch name");
        Click(form, "Import");
        form.fieldNamed(u"BatchName")->SetEditText("Late hours");
        {
            const InNextDialog correct([](QDialog& dialog) {
                Type(dynamic_cast<TBForm&>(dialog), "pdneDuration", "2.75");
                Press(Qt::Key_F9);
            });
            window.findChild<TQORGridSQL*>()->doubleClicked(); // the last one
        }
        db1.Execute("UPDATE OrderAssignment SET AssignmentNumber = 999999 WHERE Assignment_ID = (SELECT MAX(AssignmentKey) FROM "
                    "AIM_Timecard)"); // of which nobody knew
        session.answers.expect("Would you like to save these changes to a file?", Answer::No);
        session.answers.expect("6 items will not be imported.\r\rContinue with the file import?", Answer::Yes);
        session.answers.expect("Items Imported    \t    4\rItems Not Imported\t    6\r");
        Click(form, "Import");
    });
    OpenScreen({.screen = "IMPORTIIF"});
    EXPECT_EQ(batches(), "I|Late hours|2|4|");
    EXPECT_EQ(db1.Query("SELECT TOP 4 PayBillCode FROM AIM_TimecardLine ORDER BY LineKey DESC").texts(),
              QStringList({"DT", "DT", "OT", "REG"}))
        << "as the office writes them";
    // The import holds a lock while it writes, as the next test shows, and must have given it back
    // by now.
    EXPECT_TRUE(db1.Query("SELECT * FROM CFG_Lock").isEmpty());
}

// The first line fails in the database and not in the window's own checks, so it is listed as good
// and refused only during the import. The second must get in all the same.
TEST_F(CardImport, LeavesNothingOfALineThatTheServerRefuses) {
    Define("DROP TABLE IMPORT_IIF_FIELDS");
    // The table is built anew with a constraint that refuses the note "bad". A missing value
    // passes, because a CHECK fails only when its condition is false, and a comparison with NULL
    // is unknown.
    Define("CREATE TABLE IMPORT_IIF_FIELDS (Import_ID int NOT NULL, Field_ID int NOT NULL, FieldValue varchar(255), "
           "CONSTRAINT NoBadNotes CHECK (FieldValue <> 'bad'))");
    // Makes an insert into IMPORT_IIF fail unless CFG_Lock has a row for that table at that
    // moment. So the expected result, one line imported, also proves that the lock is taken before
    // the first insert.
    Define("CREATE TRIGGER OneAtATime ON IMPORT_IIF FOR INSERT AS IF NOT EXISTS (SELECT * FROM CFG_Lock WHERE Table_Name = 'IMPORT_IIF') "
           "THROW 50000, 'A colleague imports, too', 1");
    remember("IMPORTIIF", "week.iif",
             QString(header) + "TIMEACT\tDoe\t12/20/2026\tAcme\t\tbad\t#N\t8\t1\tREG\r\n"
                               "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t2.5\t1\tOT\r\n");
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        Click(form, "File Refresh");
        form.fieldNamed(u"BatchName")->SetEditText("Late");
        // The server names the violated constraint in its error, and by that name the message is
        // recognised.
        session.answers.expect("NoBadNotes");
        session.answers.expect("Items Imported    \t    1\rItems Not Imported\t    1\r");
        Click(form, "Import");
    });
    OpenScreen({.screen = "IMPORTIIF"});
    // One transaction with one line: the refused line has left neither a card nor a line in the
    // batch.
    EXPECT_EQ(batches(), "I|Late|1|1|");
}

// The one line of the file is corrected in its dialog. Then the window is closed in several ways
// that must not lose the correction, and at last another file replaces it.
TEST_F(CardImport, LetsLinesBeCorrectedAndForgetsThemWithTheNextFile) {
    Configure(Key::IsItemPayRate, "No");
    Configure(Key::IsItemBillRate, "No");
    remember("IMPORTIIF", "week.iif", QString(header) + "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t0\tx\t1\tREG\r\n");
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        Click(form, "File Refresh");
        {
            const InNextDialog edit([&](QDialog& dialog) {
                shoot(dialog, "edit-iif");
                auto& line = dynamic_cast<TBForm&>(dialog);
                EXPECT_TRUE(line.fieldNamed(u"pdneDuration")->edit()->hasFocus()) << "what is wrong";
                // ITEM is a column of this file, so its field is hidden by the setting above and
                // not for want of a column. INVOICE_1 isn't in the header at all; where a file has
                // it, the field is shown, as LetsEveryValueBeCorrected expects.
                for (const char16_t* field : {u"pdneItem", u"pdneBItem", u"pdedInvoice1"})
                    EXPECT_FALSE(line.fieldNamed(field)->isVisible());
                {
                    // Has to exist before F2 opens the list of choices. The keys go to whatever
                    // has the focus there, so the list must put it into its search field by
                    // itself.
                    const InNextDialog choose([](QDialog&) {
                        QTest::keyClicks(QApplication::focusWidget(), "Adams, Joan"); // nobody is called so in the file
                        Press(Qt::Key_Return);
                        Press(Qt::Key_Return);
                    });
                    line.fieldNamed(u"pdedProject")->FocusEdit();
                    Press(Qt::Key_F2);
                }
                // rowOf puts a bar behind each value, so the shown values get one too. The choice
                // of an assignment replaces all three fields: the file's "Doe" and "Acme" give way
                // to the employee and customer of the chosen one.
                EXPECT_EQ(shown(line, "pdedProject") + '|' + shown(line, "pdedEmployeeName") + '|' + shown(line, "pdedCustomer") + '|',
                          rowOf("SELECT AssignmentNumber, 'Adams, Joan', 'Vantage Logistics' FROM OrderAssignment WHERE Employee_ID = "
                                "'00000161' AND End_Actual_Date IS NULL"));
                line.fieldNamed(u"pdneDuration")->SetEditText("7.5");
                QTest::keyClick(&dialog, Qt::Key_F9);
            });
            // F9 keeps the dialog's values only when it runs, and the dialog opens only with the
            // Return below. For that the grid needs the focus; in the batch name Return opens
            // nothing.
            Front(window);
            window.findChild<TQORGridSQL*>()->setFocus();
            Press(Qt::Key_Return);
        }
        EXPECT_EQ(listed(window), QStringList{"2"});
        // Column 10 is DURATION: the sign and the line number come first, then the columns of the
        // file from TIMEACT on.
        EXPECT_EQ(window.findChild<TQORGridSQL*>()->CellAt(10, 1), "7.5");
        // Three closings follow, each with a question whether to save: cancelled, answered with
        // Yes but without a file, and answered with Yes but with a file that can't be written.
        // After each one the window must still be there with its lines.
        session.answers.expect("save", Answer::Cancel);
        window.close();
        EXPECT_TRUE(window.isVisible()) << "what was corrected isn't lost by an Esc too many";
        {
            const InNextDialog chooseFile([](QDialog& files) { files.reject(); });
            session.answers.expect("save", Answer::Yes);
            window.close();
        }
        EXPECT_TRUE(window.isVisible()) << "nor when no file is chosen for it";
        {
            // No file can be created directly in /proc, whatever rights the user has, so saving
            // fails on any Linux machine.
            const InNextDialog chooseFile(File("/proc/week.iif"));
            session.answers.expect("save", Answer::Yes);
            session.answers.expect("/proc/week.iif\r\r");
            window.close();
        }
        EXPECT_TRUE(window.isVisible()) << "nor when that can't be written";
        // An empty file has no header and is refused, but the lines of the file before are dropped
        // with their corrections. That is why no question is expected at the last closing.
        QFile(file).resize(0);
        session.answers.expect("Error during import: \r\r" + file + " is not in a recognized IIF format.");
        Click(form, "File Refresh");
        EXPECT_EQ(listed(window), QStringList());
        window.close();
    });
    OpenScreen({.screen = "IMPORTIIF"});
}

TEST_F(CardImport, SaysAllThatIsWrongWithALine) {
    remember("IMPORTCSV", "week.csv",
             "Assignment Number,Collection Format,Pay Code,Total Hours Worked,Weekending Date,Last 4 Social Security Number,Employee First "
             "Name,Employee Last Name,Employee ID,Pay Rate\nx,1,NONE,eight,13/40/2026,,,,,\n999999,4,REG,8,12/20/2026,,,,,\n"
             "#N,1,REG,-1,12/20/2026,,,,,\n#N,1,REG,0,12/20/2026,,,,,\n#N,1,,8,12/20/2026,,,,,\n");
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        form.fieldNamed(u"pdcmbImportFormat")->SetEditText(""); // as good as none
        Click(form, "File Refresh");
        // simplified() turns the line breaks and tabs between the faults into single blanks.
        EXPECT_EQ(window.findChild<QLabel*>("ErrorLabel")->text().simplified(),
                  "Line 1 : The assignment number given is not valid. The Pay code could not be located. The hour amount is not a numeric "
                  "value. The given date is not a valid week ending date.");
        for (const auto& [row, said] :
             {std::pair{2, "Line 2 : The assignment number could not be located. The COLLECTION FORMAT must be a 1, 2 or 3."},
              {3, "Line 3 : The hour amount cannot be negative."},
              {4, "Line 5 : The Pay code could not be located."},
              {5, ""},
              {5, "Line 5 : The Pay code could not be located."}}) {
            window.findChild<TQORGridSQL*>()->SetRow(row);
            EXPECT_EQ(window.findChild<QLabel*>("ErrorLabel")->text().simplified(), said);
            if (row == 5) form.fieldNamed(u"pdcmbImportFormat")->SetEditText("1"); // a profile can't say what has no name
        }
        {
            const InNextDialog correct([&](QDialog& dialog) {
                // All four values of the line are wrong; the focus goes to the date, which is the
                // last one in the message.
                EXPECT_TRUE(dynamic_cast<TBForm&>(dialog).fieldNamed(u"pddtWeekEndingDate")->edit()->hasFocus());
                {
                    const InNextDialog choose([](QDialog&) {
                        QTest::keyClicks(QApplication::focusWidget(), "Adams, Joan");
                        Press(Qt::Key_Return);
                        Press(Qt::Key_Return);
                    });
                    dynamic_cast<TBForm&>(dialog).fieldNamed(u"pdedAssignmentNumber")->FocusEdit();
                    Press(Qt::Key_F2);
                }
                EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "pdedAssignmentNumber") + '|',
                          rowOf("SELECT AssignmentNumber FROM OrderAssignment WHERE Employee_ID = '00000161' AND End_Actual_Date IS NULL"));
                EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "pdedEmployeeName"), "Adams, Joan");
                // The code in the file is "NONE", which is no pay code, so the rate shown is the
                // regular one of the chosen assignment.
                EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "pdeConfirmationPayrate"), "27.00")
                    << "of regular hours, while no code is told";
                // Cancel keeps the dialog open with its values, so the typing below goes on in the
                // same dialog.
                session.answers.expect("Changes have not been saved", Answer::Cancel);
                dialog.close();
                for (const auto& [field, text] : {std::pair{"pdedAssignmentNumber", number},
                                                  {"pdcbPaycode", "REG"},
                                                  {"pdneTotalHoursWorked", "7.5"},
                                                  {"pddtWeekEndingDate", "12/20/2026"}})
                    Type(dynamic_cast<TBForm&>(dialog), field, text);
                Press(Qt::Key_F9);
            });
            window.findChild<TQORGridSQL*>()->SetRow(1);
            window.findChild<TQORGridSQL*>()->doubleClicked();
        }
        auto& lines = *window.findChild<TQORGridSQL*>();
        // Without a row the cells are those of the current row. The corrected line has lost its
        // faults and may stand elsewhere in the list, but it must still be the current one.
        EXPECT_EQ(lines.CellText("Line"), "1") << "wherever it stands now";
        EXPECT_EQ(lines.CellAt(3) + ' ' + lines.CellAt(5) + ' ' + lines.CellAt(6), number + " REG 7.50");
        EXPECT_EQ(window.findChild<QLabel*>("ErrorLabel")->text(), "");
        // Four of the ten columns are left. The message names the other six at once, and the lines
        // of the old file go away, so closing asks nothing.
        writeFile(file, "Assignment Number,Pay Code,Total Hours Worked,Weekending Date\n");
        session.answers.expect("Missing in the first line: Collection Format, Last 4 Social Security Number, Employee First Name, "
                               "Employee Last Name, Employee ID, Pay Rate");
        Click(form, "File Refresh");
        EXPECT_FALSE(window.findChild<QLabel*>("ErrorTotalLabel")->isVisible()) << "nothing is left of the file before";
        window.close();
    });
    OpenScreen({.screen = "IMPORTCSV"});
}

// Runs both kinds of file through the same steps: read, compare the edit dialog, try bad values,
// correct, save to a copy and look for the corrected line in it.
TEST_F(CardImport, LetsEveryValueBeCorrected) {
    // "read" is the whole text of the edit dialog before a change, "written" the line expected in
    // the saved copy, and "columns" the captions of the list. "#N" stands for the number in all of
    // them. Values that aren't corrected must come through untouched, such as the note, the
    // reference and, in the CSV file, the last name with its doubled quotes, which is shown as Doe
    // "Jo" and doubled again when written.
    const struct {
        const char *screen, *file, *line;
        QList<std::pair<const char*, QString>> corrections;
        const char *read, *written, *columns;
    } cases[] = {
        {"IMPORTIIF",
         "week.iif",
         "!TIMEACT\tEMP\tDATE\tJOB\tITEM\tNOTE\tPROJ\tDURATION\tBILLINGSTATUS\tPITEM\tBITEM\tREFERENCE\tINVOICE_1\tINVOICE_2\tINVOICE_3\t"
         "IS_CERTIFIED\r\nTIMEACT\tDoe\t12/20/2026\tAcme\t10\tlate\t#N\t8\t1\tREG\t20\t4711\tone\ttwo\tthree\tY\r\n",
         {{"pdedEmployeeName", "Roe"},
          {"pdedCustomer", "Bolt"},
          {"pdneDuration", "7.5"},
          {"pdcbPaycode", "OT"},
          {"pdneItem", "11.25"},
          {"pdneBItem", "22.5"},
          {"pddtWeekEndingDate", "12/27/2026"},
          {"pdedInvoice1", "a"},
          {"pdedInvoice2", "b"},
          {"pdedInvoice3", "c"}},
         "Timecard Import - Edit IIF Item\nTime Card: New Values, Original Values, Assignment Number (PROJECT)=#N, : #N, Employee=Doe, : "
         "Doe, Customer (JOB)=Acme, : Acme, Units (DURATION)*=8.00, : 8, Pay/Bill Code (PITEM)*=REG - Regular hours, : REG, Pay Rate "
         "(ITEM)*=$10.00, : 10, Bill Rate (BITEM)*=$20.00, : 20, Week Ending (DATE)*=12/20/2026, : 12/20/2026, Invoice Field 1=one, : one, "
         "Invoice "
         "Field 2=two, : two, Invoice Field 3=three, : three\nNote: late\nPress F2 for choices\nClose, Save, Help,",
         "TIMEACT\tRoe\t12/27/2026\tBolt\t11.25\tlate\t#N\t7.5\t1\tOT\t22.5\t4711\ta\tb\tc\tY\t",
         "Line, TIMEACT, Emp, Date, Job, Item, Note, Project, Duration, BillingStatus, PITEM, BITEM, REFERENCE, INVOICE 1, INVOICE 2, "
         "INVOICE 3"},
        {"IMPORTCSV",
         "week.csv",
         "Assignment Number,Collection Format,Pay Code,Total Hours Worked,Weekending Date,Last 4 Social Security Number,Employee First "
         "Name,Employee Last Name,Employee ID,Pay Rate\n#N,1,REG,7.75,12/20/2026,1234,Jane,\"Doe \"\"Jo\"\"\",77,12.5\n",
         {{"pdcmbCollectionFormat", "3"}, {"pdcbPaycode", "OT"}, {"pdneTotalHoursWorked", "7.59"}, {"pddtWeekEndingDate", "12/27/2026"}},
         "Timecard Import - Edit CSV Item\nTime Card: New Values, Original Values, Assignment Number*=#N, : #N, Collection Format*=1 - "
         "Quarterly Hours, : 1, Pay Code*=REG - Regular hours, : REG, Total Hours Worked*=7.75, : 7.75, Weekending Date*=12/20/2026, : "
         "12/20/2026\nConfirmation ( Read Only ): Employee: Foster, Samuel, Job Title: Certified Nursing Assistant, Customer: St. Brendan "
         "Hospital / Nursing, Pay Rate: 19.50\nOptional Fields ( Read Only ): Last 4 SSN: 1234, First Name: Jane, Last Name: Doe \"Jo\", "
         "Employee ID: 77, Pay Rate: 12.5\nPress F2 for choices\nClose, Save, Help,",
         "#N,3,OT,7.59,12/27/2026,1234,Jane,\"Doe \"\"Jo\"\"\",77,12.5",
         "Line, Assignment Number, Collection Format, Pay Code, Total Hours Worked, Weekending Date, Employee Name, Assignment ID, Job "
         "Title"},
    };
    for (const auto& one : cases) {
        remember(one.screen, one.file, one.line);
        const QString copy = session.folder() + "/copy of " + one.file;
        const InNextDialog work([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            // Only the CSV window has profiles; for the other one fieldNamed gives null. Profile 0
            // leaves the pay codes untranslated.
            if (TQORPanel* profile = form.fieldNamed(u"pdcmbImportFormat")) profile->SetEditText("0");
            Click(form, "File Refresh");
            QStringList columns;
            for (const GridColumn& column : window.findChild<TQORGridSQL*>()->Layout().columns) columns.append(column.caption);
            // The first column has the warning sign and not a value of the file, so its caption is
            // left out.
            EXPECT_EQ(columns.mid(1).join(", "), one.columns);
            {
                const InNextDialog edit([&](QDialog& dialog) {
                    // The real number is turned back into "#N", so the expected text holds for
                    // whichever assignment the demo data offers.
                    EXPECT_EQ(Shown(dialog).lines().join('\n').replace(number, "#N").toStdString(), one.read);
                    const Opened assignments({"OA02"});
                    // Exactly one visible button may open the assignment, and it must be that of
                    // the line. ASSERT leaves the lambda if there is none, before assignments[0]
                    // would reach into an empty list.
                    for (QToolButton* button : dialog.findChildren<QToolButton*>())
                        if (button->toolTip() == "Jump" && button->isVisible()) button->click();
                    ASSERT_EQ(assignments.size(), 1);
                    EXPECT_EQ(assignments[0].record + '|',
                              rowOf("SELECT Assignment_ID FROM OrderAssignment WHERE AssignmentNumber = " + number));
                    // The first round types nothing after the field was emptied. Each F9 must be
                    // refused with its message and leave the dialog open, since the next steps use
                    // it again.
                    for (const auto& [day, said] : {std::pair{"", "is required"}, {"13/40/2026", "Invalid Date"}}) {
                        dynamic_cast<TBForm&>(dialog).fieldNamed(u"pddtWeekEndingDate")->FocusEdit();
                        Press(Qt::Key_A, Qt::ControlModifier);
                        Press(Qt::Key_Delete);
                        QTest::keyClicks(QApplication::focusWidget(), day);
                        session.answers.expect(said);
                        Press(Qt::Key_F9);
                    }
                    // The IIF dialog has no collection format and skips this. The date is made
                    // valid first, because the last round left 13/40/2026 in it. Then 7.75 meets
                    // format 3, where the decimals are minutes and must stay below 60; the
                    // correction to 7.59 below fits.
                    if (dynamic_cast<TBForm&>(dialog).fieldNamed(u"pdcmbCollectionFormat")) {
                        Type(dynamic_cast<TBForm&>(dialog), "pddtWeekEndingDate", "12/27/2026");
                        Type(dynamic_cast<TBForm&>(dialog), "pdcmbCollectionFormat", "3"); // in which an hour has no 75 minutes
                        session.answers.expect("Hours entered is not valid for the format");
                        Press(Qt::Key_F9);
                    }
                    for (const auto& [field, text] : one.corrections) Type(dynamic_cast<TBForm&>(dialog), field, text);
                    Press(Qt::Key_F9);
                });
                Front(window);
                Press(Qt::Key_Return);
            }
            const InNextDialog choose([&](QDialog& dialog) {
                // The CSV window proposes the name of the file it has read, the IIF window
                // proposes none.
                EXPECT_EQ(dialog.findChild<QLineEdit*>("fileNameEdit")->text(), form.fieldNamed(u"pdcmbImportFormat") ? one.file : "");
                File(copy)(dialog);
            });
            Click(form, "Save");
        });
        OpenScreen({.screen = one.screen});
        QFile saved(copy);
        EXPECT_TRUE(saved.open(QIODevice::ReadOnly));
        // The leading line break ties the match to the beginning of a line. It is "\r\n" even for
        // the CSV file, which was read with "\n" alone.
        EXPECT_TRUE(saved.readAll().contains(("\r\n" + QString(one.written).replace("#N", number)).toUtf8())) << one.screen;
    }
}

// With what was found out about each line.
TEST_F(CardImport, SavesWhatItHasRead) {
    // Its values are in a form that saving changes: 7.50 becomes 7.5, "reg" becomes "REG" and the
    // empty ITEM becomes 0.
    remember("IMPORTIIF", "week.iif", QString(header) + "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t7.50\t1\treg\r\n");
    // Takes back the path that remember has just stored, so the window begins without a file and
    // it has to be chosen with F2.
    TIniFile(GetReadWritePathUser() + "elinks.ini").WriteString("IMPORTIIF", "LASTFILE", "");
    const QString copy = session.folder() + "/copy.iif";
    const InNextDialog work([&](QDialog& window) {
        {
            const InNextDialog choose(File(file));
            dynamic_cast<TBForm&>(window).fieldNamed(u"FileAndPath")->FocusEdit();
            Press(Qt::Key_F2);
        }
        // Choosing a file is enough: it is stored as the last one and read without a "File
        // Refresh".
        EXPECT_EQ(TIniFile(GetReadWritePathUser() + "elinks.ini").ReadString("IMPORTIIF", "LASTFILE"), file);
        EXPECT_EQ(shown(dynamic_cast<TBForm&>(window), "FileAndPath"), file);
        EXPECT_FALSE(window.findChild<QLabel*>("ErrorLabel")->isVisible());
        const InNextDialog choose(File(copy));
        Click(dynamic_cast<TBForm&>(window), "Save");
    });
    OpenScreen({.screen = "IMPORTIIF"});
    QFile saved(copy);
    EXPECT_TRUE(saved.open(QIODevice::ReadOnly));
    const QByteArray text = saved.readAll();
    // The inner parentheses are needed: they build a QString first, while header plus a literal
    // would add two pointers, which doesn't compile. The trailing tab shows that the saved line
    // ends with a closed REG column, whatever follows.
    EXPECT_TRUE(text.startsWith((header + ("TIMEACT\tDoe\t12/20/2026\tAcme\t0\t\t" + number + "\t7.5\t1\tREG\t")).toUtf8()))
        << text.toStdString();
}

TEST_F(CardImport, BeginsWhereTheLastFileWas) {
    const QString folder = session.folder();
    // No week.txt is written here, so the window shows just its folder, with the slash at the end.
    // A stored folder is shown as it is.
    for (const auto& [last, shows] : {std::pair{folder + "/week.txt", folder + '/'}, {folder, folder}}) {
        TIniFile(GetReadWritePathUser() + "elinks.ini").WriteString("IMPORTCSV", "LASTFILE", last);
        // The init capture gives the lambda its own copy of the structured binding, which not
        // every compiler lets a lambda capture by reference.
        const InNextDialog look([&, shows = shows](QDialog& window) {
            EXPECT_EQ(shown(dynamic_cast<TBForm&>(window), "FileAndPath"), shows);
            window.close();
        });
        OpenScreen({.screen = "IMPORTCSV"});
    }
}

// The first part checks the longest values allowed and a pay rate that the setting turns off, the
// second a missing rate, the third the rate 0.
TEST_F(CardImport, TakesRatesOnlyFromFilesWhereTheyCount) {
    StoreSetting("TimeCardManager\\InputSettings\\IsItemPayRate", "No");
    const QString line = "TIMEACT\tDoe\t12/20/2026\tAcme\t99\t\t#N\t8\t1\tREG\r\n";
    const QString further = "\tBITEM\tREFERENCE\tINVOICE_1\tINVOICE_2\tINVOICE_3\tIS_CERTIFIED\r\n";
    remember("IMPORTIIF", "week.iif", header + line);
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        // "place" is the number of tabs put behind REG: one would lead to BITEM, two lead to
        // REFERENCE, five to INVOICE_3. Each value is one character longer than its column takes,
        // such as 16 for INVOICE_1. The window stays open while the file is written anew, and each
        // refresh reads it again.
        for (const auto& [place, name, most] :
             {std::tuple{2, "REFERENCE", 50}, {3, "INVOICE_1", 15}, {4, "INVOICE_2", 15}, {5, "INVOICE_3", 15}}) {
            remember("IMPORTIIF", "week.iif",
                     QString(header).trimmed() + further + line.trimmed() + QString(place, u'\t') + QString(most + 1, u'x') + "\r\n");
            Click(form, "File Refresh");
            EXPECT_EQ(window.findChild<QLabel*>("ErrorLabel")->text(),
                      QString("Line 2 : The value in %1 is longer than %2 characters.").arg(name).arg(most));
        }
        remember("IMPORTIIF", "week.iif", header + line);
        Click(form, "File Refresh");
        form.fieldNamed(u"BatchName")->SetEditText("Late");
        session.answers.expect("Items Imported    \t    1\r");
        Click(form, "Import");
    });
    OpenScreen({.screen = "IMPORTIIF"});
    // The file says 99 in ITEM, but item pay rates are turned off, so the override stays empty.
    EXPECT_EQ(rowOf("SELECT Units, PayRateOverride FROM IMPORT_IIF"), "8.0000||");

    // A rate that is missing is the assignment's; and what has just room enough stays whole.
    remember("IMPORTIIF", "week.iif",
             QString(header).trimmed() + further + "TIMEACT\tDoe\t12/20/2026\tAcme\t\t\t#N\t8\t1\tREG\t28.5\t4711\t\tProject Lakesid\r\n");
    // Shared by the runs below. Each run writes its own file, passes this to a new InNextDialog
    // and opens the screen again.
    const auto import = [&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        Click(form, "File Refresh");
        form.fieldNamed(u"BatchName")->SetEditText("Late");
        session.answers.expect("Items Imported    \t    1\r");
        Click(form, "Import");
    };
    const InNextDialog again(import);
    OpenScreen({.screen = "IMPORTIIF"});
    // "Project Lakesid" has exactly the 15 characters that INVOICE_2 takes and must not be cut.
    // Field_ID 13 is that column's place in the header, counted from 0.
    EXPECT_EQ(rowOf("SELECT PayRateOverride, BillRateOverride, Reference, (SELECT FieldValue FROM IMPORT_IIF_FIELDS WHERE Field_ID = 13) "
                    "FROM IMPORT_IIF"),
              "|28.5000|4711|Project Lakesid|");

    // Each office says of which of them 0 is one.
    for (const bool isPaid : {true, false}) {
        // The settings for pay and bill rate are always opposite, so a mix-up would show. Both
        // rates in the file are 0: the side that counts it stores 0.0000, the other one stays
        // empty and so leaves the rate to the assignment.
        Configure(Key::UseZeroItemPayRate, isPaid ? "Yes" : "No");
        Configure(Key::UseZeroItemBillRate, isPaid ? "No" : "Yes");
        remember("IMPORTIIF", "week.iif",
                 QString(header).trimmed() + further + "TIMEACT\tDoe\t12/20/2026\tAcme\t0\t\t#N\t8\t1\tREG\t0\r\n");
        const InNextDialog zeros(import);
        OpenScreen({.screen = "IMPORTIIF"});
        EXPECT_EQ(rowOf("SELECT PayRateOverride, BillRateOverride FROM IMPORT_IIF"), isPaid ? "0.0000||" : "|0.0000|");
    }
}

// HoursCollected gives back the hours or a message that tells why they don't fit. Format 1 takes
// quarters of an hour, so 8.7 fails. Format 2 takes any hundredths. Format 3 takes minutes behind
// the point, so 8.59 is the last value before 9 hours.
TEST(MappedHours, AreCollectedAsTheirFormatSays) {
    const struct {
        const char *format, *hours, *collected;
    } cases[] = {{"1", "8.75", "8.75"},
                 {"1", "8.7", "Hours don't follow format chosen. Decimal must be 0, 25, 50 or 75."},
                 {"2", "8.60", "8.60"},
                 {"3", "8.59", "8.59"},
                 {"3", "8.60", "Hours don't follow format chosen. Decimal must be less than 60."}};
    for (const auto& each : cases) EXPECT_EQ(HoursCollected(each.format, each.hours), each.collected) << each.format;
}

TEST_F(CardImport, TranslatesPayCodesByAProfile) {
    // Gives each kind of rate a value of its own, so the edit dialog can only show the right one
    // by looking in the right place: overtime and double time in the assignment, HOL in the table
    // of pay codes. Other assignments get 1 there, which would betray a lookup without the
    // assignment.
    db1.Execute(
        "UPDATE OrderAssignment SET RateOTPay = 21.5, RateDTPay = 22.5 WHERE AssignmentNumber = " + number +
        " DELETE FROM OrderAssignmentPayCodes INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, RatePay) SELECT "
        "Assignment_ID, Order_ID, CODE.Code, CASE WHEN CODE.Code = 'HOL' AND AssignmentNumber = " +
        number + " THEN 33.5 ELSE 1 END FROM OrderAssignment, (VALUES ('BONUS'), ('HOL')) CODE (Code)");
    remember("IMPORTCSV", "week.csv",
             "Assignment Number,Collection Format,Pay Code,Total Hours Worked,Weekending Date,Last 4 Social Security "
             "Number,Employee First Name,Employee Last Name,Employee ID,Pay Rate\n"
             "#N,3,straight,7.20,12/20/2026,1234,Jane,\"Doe, Jr.\",,\n,,,,\n#N,1,Night,7.3,12/20/2026,,,,,\n");
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        form.fieldNamed(u"pdcmbImportFormat")->SetEditText("1");
        // Reading twice must replace the lines and not append them again.
        for (int time = 0; time < 2; ++time) Click(form, "File Refresh");
        EXPECT_EQ(listed(window), (QStringList{"\u26A03", "1"}));
        // Both faults of the line are told: profile 1 doesn't know "Night", and 7.3 isn't a
        // quarter of an hour in format 1.
        EXPECT_EQ(window.findChild<QLabel*>("ErrorLabel")->text(),
                  "Line 3 : Please add the Pay Code to the Mapping Profile.\n\r\tHours don't follow format chosen. "
                  "Decimal must be 0, 25, 50 or 75.");
        shoot(window, "import-csv");
        {
            // The mapping and the new profile are written straight into the tables while the
            // profile window is open. When it closes, the import window has to read them again and
            // judge its lines anew, without a refresh of the file.
            const InNextDialog manage([](QDialog& profiles) {
                db1.Execute("INSERT INTO IMPORT_TC_PAYCODE_MAPPING (Format_ID, PayCode_ToMap, Calvane_PayCode) VALUES (1, 'Night', 'OT') "
                            "INSERT INTO IMPORT_TC_PAYCODE_FORMAT (Format_Name) SELECT 'Harbor'");
                profiles.close();
            });
            Click(form, "Manage Profiles");
        }
        EXPECT_TRUE(window.findChild<QLabel*>("ErrorLabel")->text().startsWith("Line 3 : Hours don't follow")) << "its code is known now";
        EXPECT_TRUE(dynamic_cast<TQORCombo&>(*form.fieldNamed(u"pdcmbImportFormat")).Items().last().contains("Harbor"));
        form.fieldNamed(u"pdcmbImportFormat")->SetEditText("0"); // the codes follow the profile
        // Under profile 0 the code is shown as the file has it, only in capitals. Back under
        // profile 1 the line is good again, so changing profiles must start from the file's code
        // and not from a translated one.
        EXPECT_EQ(window.findChild<TQORGridSQL*>()->CellAt(5, 1), "STRAIGHT");
        form.fieldNamed(u"pdcmbImportFormat")->SetEditText("1");
        EXPECT_EQ(listed(window), (QStringList{"\u26A03", "1"}));
        {
            const InNextDialog edit([&](QDialog& dialog) {
                shoot(dialog, "edit-csv");
                auto& line = dynamic_cast<TBForm&>(dialog);
                EXPECT_FALSE(line.fieldNamed(u"pdedEmployeeName")->GetEditText().isEmpty());
                // The rate has to follow the code each time it changes, before anything is saved.
                for (const auto& [code, rate] : {std::pair{"HOL", "33.50"}, {"DT", "22.50"}, {"OT", "21.50"}}) {
                    line.fieldNamed(u"pdcbPaycode")->SetEditText(code);
                    EXPECT_EQ(shown(line, "pdeConfirmationPayrate"), rate) << code;
                }
                // The line's 7.3 hours fit format 2, which takes hundredths, so the last fault is
                // gone.
                line.fieldNamed(u"pdcmbCollectionFormat")->SetEditText("2"); // in which the hours are good
                {
                    const InNextDialog choose([](QDialog&) { Press(Qt::Key_Return); });
                    line.fieldNamed(u"pdedAssignmentNumber")->FocusEdit();
                    Press(Qt::Key_F2);
                }
                EXPECT_EQ(shown(line, "pdedAssignmentNumber"), number) << "his own, for the same customer";
                QTest::keyClick(&dialog, Qt::Key_F9);
            });
            Front(window);
            window.findChild<TQORGridSQL*>()->setFocus();
            Press(Qt::Key_Return);
        }
        // No line is faulty now, so they stand in the order of the file.
        EXPECT_EQ(listed(window), (QStringList{"1", "3"}));
        form.fieldNamed(u"BatchName")->SetEditText("Late");
        // The question comes first, then the file dialog, then the result; the handler for the
        // dialog must exist before the click.
        session.answers.expect("Would you like to save these changes to a file?", Answer::Yes);
        const InNextDialog save([&](QDialog& dialog) {
            auto& name = *dialog.findChild<QLineEdit*>("fileNameEdit");
            name.setText(session.folder() + "/corrected.csv");
            QTest::keyClick(&name, Qt::Key_Return);
        });
        session.answers.expect("Items Imported    \t\t    2\rItems Not Imported\t    0\r");
        Click(form, "Import");
    });
    OpenScreen({.screen = "IMPORTCSV"});
    EXPECT_EQ(batches(), "I|Late|1|2|");
    const Sheet corrected = readSeparatedText(session.folder() + "/corrected.csv");
    // Row 0 is the header. The copy has the translated codes, REG and OT, and not the file's own
    // words, and the line of commas is left out.
    EXPECT_EQ(corrected.rows.value(1), (QStringList{number, "3", "REG", "7.20", "12/20/2026", "1234", "Jane", "Doe, Jr."}));
    EXPECT_EQ(corrected.rows.value(2), (QStringList{number, "2", "OT", "7.30", "12/20/2026"}));
    // 7.20 in format 3 means 7 hours and 20 minutes, and 20/60 makes it 7.33. The 7.30 in format 2
    // are hundredths already and stay as they are.
    EXPECT_EQ(db1.Query("SELECT PayBillCode, Units, TransactionType FROM IMPORT_IIF ORDER BY Import_ID").joinedRows("|").join(' '),
              "REG|7.3300|1| OT|7.3000|1|");
}

// Everything happens in the profile window, which is opened from the import window. Profiles and
// mappings are added, opened and deleted, at last with a delete that fails.
TEST_F(CardImport, KeepsItsProfiles) {
    const InNextDialog import([&](QDialog& window) {
        {
            const InNextDialog profiles([&](QDialog& manage) {
                shoot(manage, "profiles");
                // Both groups have buttons with the same captions, so the title of the surrounding
                // box decides. The cast of the parent is tried only after the caption fits. The
                // null at the end needs its cast because both returns of a lambda must have the
                // same type.
                const auto button = [&](const char* group, const char* caption) {
                    for (QPushButton* each : manage.findChildren<QPushButton*>())
                        if (each->text() == caption && dynamic_cast<QGroupBox*>(each->parentWidget())->title() == group) return each;
                    return static_cast<QPushButton*>(nullptr);
                };
                // Returns the work for the next dialog. It captures by value because it runs after
                // fill has returned. An empty code skips the pay code field, which is meant for
                // mappings only.
                const auto fill = [](const char* field, const char* text, const char* code) {
                    return [=](QDialog& dialog) {
                        auto& form = dynamic_cast<TBForm&>(dialog);
                        form.fieldNamed(QString(field))->SetEditText(text);
                        if (*code) form.fieldNamed(u"pdcbPayCode")->SetEditText(code);
                        QTest::keyClick(&dialog, Qt::Key_F9);
                    };
                };
                {
                    const InNextDialog add(fill("pdeName", "", "")); // tells what is missing, and closes
                    session.answers.expect("Profile Name");
                    button("Profiles", "Add")->click();
                }
                {
                    const InNextDialog add(fill("pdeName", "Night shift", ""));
                    button("Profiles", "Add")->click();
                }
                {
                    // The apostrophe must reach the table as it is; the query below looks for it.
                    const InNextDialog add(fill("pdeToMap", "N'1", "OT"));
                    button("Data Mapping", "Add")->click();
                }
                {
                    const InNextDialog add(fill("pdeToMap", "N2", "DT"));
                    button("Data Mapping", "Add")->click();
                }
                // The window has two lists: the profiles are the first, the mappings the last.
                TQORGridSQL& mappings = *manage.findChildren<TQORGridSQL*>().last();
                EXPECT_TRUE(mappings.SelectRow({"Code in File"}, {"N2"}));
                {
                    // The dialog must show the selected mapping. Nothing is changed in it, so
                    // closing asks nothing.
                    const InNextDialog edit([](QDialog& dialog) {
                        EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "pdeToMap"), "N2");
                        dialog.close();
                    });
                    mappings.doubleClicked();
                }
                session.answers.expect("Continue with DELETE ?", Answer::Yes);
                session.answers.expect("Delete successful");
                button("Data Mapping", "Delete")->click();
                // MIN and MAX are the same, so N'1 is the only code left and the deletion took N2
                // alone.
                EXPECT_EQ(rowOf("SELECT Format_Name, MIN(PayCode_ToMap), MAX(PayCode_ToMap), MAX(Calvane_PayCode) FROM "
                                "IMPORT_TC_PAYCODE_FORMAT F, IMPORT_TC_PAYCODE_MAPPING M WHERE M.Format_ID = F.Format_ID AND Format_Name "
                                "LIKE 'Night%' GROUP BY Format_Name"),
                          "Night shift|N'1|N'1|OT|");
                session.answers.expect("Continue with DELETE ?", Answer::Yes);
                session.answers.expect("Delete successful");
                button("Profiles", "Delete")->click();

                // A row is added behind the window's back, then the procedure that deletes a
                // profile is dropped, so the delete fails with its name in the message. The list
                // must be read again even then, and so count the new profile.
                db1.Execute("INSERT INTO IMPORT_TC_PAYCODE_FORMAT (Format_Name) SELECT 'A colleague''s'");
                Define("DROP PROCEDURE DELETE_MAPPING_PROFILE");
                session.answers.expect("Continue with DELETE ?", Answer::Yes);
                session.answers.expect("DELETE_MAPPING_PROFILE");
                button("Profiles", "Delete")->click();
                EXPECT_EQ(manage.findChild<TQORGridSQL*>()->GetRowCount(), 3) << "the lists are filled again all the same";
                manage.close();
            });
            Click(dynamic_cast<TBForm&>(window), "Manage Profiles");
        }
        window.close();
    });
    OpenScreen({.screen = "IMPORTCSV"});
    // "Night shift" is gone, the colleague's profile has stayed, and the failed delete has taken
    // nothing.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM IMPORT_TC_PAYCODE_FORMAT"), "3");
}

// Works on cards that wait in WEB_TIMECARD: first those of source W on screen LQ02, then those of
// source T on TC12. A card counts as waiting as long as it has no batch.
TEST_F(CardImport, TakesWaitingCardsOnceAndOnlyWithTheRightState) {
    const QString free = "SELECT COUNT(*) FROM WEB_TIMECARD WHERE BatchKey IS NULL AND Source = ";
    // Counted before the import: the W cards in neither state A nor R. Exactly these must still
    // wait afterwards.
    const QString others = db1.ExecuteCommand(free + "'W' AND Status NOT IN ('A', 'R')");
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'LQ05'");
    // Comes after the update, so that the manager is set up with the changed level.
    QORSecurityManager.Initialize();
    // Used for both screens; each calls it inside its own window.
    const auto selectAll = [](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        dynamic_cast<TQORRadioButton&>(*form.fieldNamed(u"rbCustomer")).SetChecked(true);
        Click(form, "Select All");
    };
    {
        const InNextDialog work([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            session.answers.expect("Please select the items you wish to import.");
            Click(form, "Import Selected Timecards");
            auto& cards = *window.findChild<TQORGridSQL*>();
            // Marks one card and reloads the list with F5. The mark has to come back on that card
            // alone; found again by its hours, it would appear on others as well.
            cards.SetCellText("Select", "1", 2);
            QTest::keyClick(&window, Qt::Key_F5);
            int marked = 0;
            for (int row = 1; row <= cards.GetRowCount(); ++row) marked += cards.CellText("Select", row) == "1";
            EXPECT_EQ(marked, 1) << "not all who worked as many hours";
            shoot(window, "web-cards");
            {
                const InNextDialog details([](QDialog& dialog) {
                    shoot(dialog, "web-details");
                    EXPECT_GT(dialog.findChild<TQORGridSQL*>()->GetRowCount(), 0);
                    dialog.close();
                });
                Click(form, "Details");
            }
            selectAll(window);
            // The import asks which states to take. Pending can't be ticked, and Rejected is added
            // by hand.
            const InNextDialog states([](QDialog& dialog) {
                shoot(dialog, "web-states");
                EXPECT_FALSE(dynamic_cast<TBForm&>(dialog).fieldNamed(u"ckPending")->edit()->isEnabled()) << "nobody has approved them";
                dynamic_cast<TQORCheckbox&>(*dynamic_cast<TBForm&>(dialog).fieldNamed(u"ckRejected")).SetChecked(true);
                QTest::keyClick(&dialog, Qt::Key_F9);
            });
            Click(form, "Import Selected Timecards");
            window.close();
        });
        OpenScreen({.screen = "LQ02"});
    }
    EXPECT_EQ(db1.ExecuteCommand(free + "'W'"), others);
    EXPECT_NE(db1.ExecuteCommand(free + "'T'"), "0");
    // Taken before the import that must fail, to show that it changes nothing.
    const QString payslips = db1.ExecuteCommand(free + "'T'");
    // Puts a line with an unknown pay code on one of the waiting T cards. All cards are selected
    // below, and this one line must stop the import of them all.
    db1.Execute("INSERT INTO WEB_TIMECARD_LINE SELECT MAX(CardKey), 'NONE', 8 FROM WEB_TIMECARD WHERE Source = 'T' AND "
                "BatchKey IS NULL");
    {
        const InNextDialog work([&](QDialog& window) {
            selectAll(window);
            session.answers.expect("There is no pay code NONE. Nothing was imported.");
            Click(dynamic_cast<TBForm&>(window), "Import Selected Timecards");
            window.close();
        });
        OpenScreen({.screen = "TC12"});
    }
    EXPECT_EQ(db1.ExecuteCommand(free + "'T'"), payslips);
    // With the bad line gone the same selection gets in. The list is empty afterwards, so a card
    // can't be taken twice.
    db1.Execute("DELETE FROM WEB_TIMECARD_LINE WHERE PayBillCode = 'NONE'");
    const InNextDialog work([&](QDialog& window) {
        shoot(window, "payslips");
        selectAll(window);
        Click(dynamic_cast<TBForm&>(window), "Import Selected Timecards");
        EXPECT_EQ(window.findChild<TQORGridSQL*>()->GetRowCount(), 0);
        window.close();
    });
    OpenScreen({.screen = "TC12"});
    EXPECT_EQ(db1.ExecuteCommand(free + "'T'"), "0");
}

TEST_F(CardImport, AsksSupervisorsToApprove) {
    // Puts the different pairs of state and notice of the waiting W cards into one text, in order
    // and without separators. DISTINCT makes the number of cards irrelevant. A missing notice adds
    // nothing and sorts before the others: "00REJAP" is a 0 without a notice and a 0 with REJAP.
    const QString cards = "SELECT STRING_AGG(Status + ISNULL(NotifyType, ''), '') WITHIN GROUP (ORDER BY Status, NotifyType) FROM (SELECT "
                          "DISTINCT Status, NotifyType FROM "
                          "WEB_TIMECARD WHERE Source = 'W' AND BatchKey IS NULL) CARDS";
    EXPECT_EQ(db1.ExecuteCommand(cards), "0APR");
    // Opens the screen anew each time, lets the caller choose, then requests the approvals and
    // closes. The reference to choose is good, as OpenScreen returns before ask does.
    const auto ask = [](const std::function<void(TBForm&)>& choose) {
        const InNextDialog work([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            choose(form);
            Click(form, "Request Approvals");
            window.close();
        });
        OpenScreen({.screen = "LQ02"});
    };
    ask([](TBForm& form) { // a portal in the same database
        form.fieldNamed(u"pdcbNotifyType")->SetEditText("Time card returned");
        EXPECT_TRUE(form.findChild<QLabel*>("lblApprovals")->text().startsWith("Your supervisor returned"));
    });
    EXPECT_EQ(db1.ExecuteCommand(cards), "00REJAP") << "what was returned can be edited again, and its owner hears of it";
    ask([](TBForm& form) { form.fieldNamed(u"pdcbNotifyType")->SetEditText("Hours to approve"); });
    EXPECT_EQ(db1.ExecuteCommand(cards), "APPAPP");

    // From here on the request goes to a played web service instead of the same database, which is
    // what the two settings below arrange.
    PlayedService portal(QList<PlayedService::Answer>{{"option=timecard_make_pending", "done"}});
    Configure(Key::LinqoSite, "");
    Configure(Key::LinqoUtilityURL, qPrintable(portal.address("/utility")));
    // The first round gets the service's answer and raises no further message. Then the answers
    // are cleared, so the second request gets none and the user must be told. The request itself
    // is sent in both rounds.
    for (const char* problem : {"", "Emails not sent."}) {
        session.answers.expect("Move ALL timecards in editing status to pending status", Answer::Yes);
        if (*problem) session.answers.expect(problem);
        ask([](TBForm&) {});
        EXPECT_TRUE(portal.requests.last().contains("option=timecard_make_pending"));
        portal.answers.clear();
    }
}

// A day without a year takes the year that puts it near today: 80 days back and 6 days ahead are
// still understood. So in early January "12/30" is of the year before. A given year is kept, and
// text that is no date gives an invalid one.
TEST(CardDays, WithoutAYearAreThoseOfTheLastWeeks) {
    const QDate today = QDate::currentDate();
    for (const int day : {-80, -7, 0, 6}) EXPECT_EQ(DayWorked(today.addDays(day).toString("M/d")), today.addDays(day));
    EXPECT_EQ(DayWorked("12/29/2019"), QDate(2019, 12, 29));
    EXPECT_FALSE(DayWorked("Monday").isValid());
}

TEST(CardNumbers, AreRoundedAsTheOfficeDoes) {
    // A value just below the half, such as 2.3449995, counts as the half and goes up, while 2.3449
    // is far enough away to go down.
    for (const auto& [number, rounded] : {std::pair{2.345, 2.35}, {2.3449, 2.34}, {2.3449995, 2.35}, {-1.235, -1.22}})
        EXPECT_DOUBLE_EQ(RoundTo2Decimals(number), rounded);
    // Only the beginning is compared, so a few words of the message will do. 7.125 and 7.375 are
    // exact in binary, which makes them true halves: the first goes down to 7.12, the second up to
    // 7.38.
    const struct {
        const char *format, *hours, *collected;
    } cases[] = {{"1", "7.25", "7.25"},  {"2", "7.999", "8.00"}, {"2", "7.125", "7.12"}, // a half goes to the even one
                 {"2", "7.375", "7.38"}, {"3", "7.45", "7.45"},  {"3", "7.75", "Hours don't"}};
    for (const auto& [format, hours, collected] : cases) EXPECT_TRUE(HoursCollected(format, hours).startsWith(collected)) << hours;
    // The digits behind the point are minutes and become hundredths of an hour: 45/60 gives 0.75,
    // 10/60 gives 0.1667 and so 7.17, 5/60 gives 0.0833 and so 0.08.
    for (const auto& [minutes, hundredths] : {std::pair{"7.45", "7.75"}, {"7.20", "7.33"}, {"7.10", "7.17"}, {"0.05", "0.08"}})
        EXPECT_EQ(HundredthsOfMinutes(minutes), hundredths);
}
