/*
 * Follows an employee's data out to the onboarding provider, the background check service and the
 * portal, and back again. Small shell scripts take the place of the cipher programs, and redefined
 * procedures or inserted rows supply what the services would answer. The tests drive the import,
 * the employee's pages and the lists, then compare the tables with what should have been written.
 * Configuration, the current user and the programs named in the ini file are shared state: a form
 * that is to notice a change in them is opened after it.
 */
#include "employees/onboarding/cipher.h"
#include "employees/onboarding/inbound.h"
#include "employees/onboarding/request.h"
#include "employees/onboarding/talent_wise.h"

#include "controls/grid/grid.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "employees/fixture.h"
#include "platform/service_error.h"
#include "screens/forms/list_form.h"
#include "support/changes.h"
#include "support/files.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QDesktopServices>
#include <QFile>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>
#include <QTableView>
#include <QTextBrowser>

namespace {

// A line of the provider: the names of its fields and one record for each employee.
QByteArray line(const QStringList& employees, int fields = 85, int nameLength = 4) {
    // Names are F000, F001 and so on, four characters with the default. The default header has 83
    // of them, 17 characters in the two special names and 84 bars, 433 in all, which is well
    // within the shortest layout. At least five fields are needed, because positions 3 and 4 are
    // overwritten.
    QStringList names, tokens;
    for (int i = 0; i < fields; ++i) names.append(QString("F%1").arg(i, nameLength - 1, 10, QLatin1Char('0')));
    names[3] = "MORVANT_EID";
    names[4] = "E mail";
    QString text = names.join(u'|') + "\r\n";
    for (const QString& employee : employees) {
        QStringList values;
        for (int i = 0; i < fields; ++i) values.append(QString());
        values[3] = employee;
        // The blanks outside are to be trimmed and the one inside kept; the import test looks for
        // "a b".
        values[4] = " a b ";
        text += values.join(u'|') + "\r\n";
    }
    return text.toUtf8();
}

class Onboarding : public Employees {
protected:
    Onboarding() { Configure(Key::OnboardingProvider, "EF"); }

    // A later call overwrites the same script and ini entry, so a test can change the cipher's
    // behaviour between two requests.
    void useCipher(const char* commands) {
        const QString path = session.folder() + "/cipher";
        writeProgram(path, commands);
        TIniFile(WorkIniFile()).WriteString("Programs", "OnboardingCipher", path);
    }
    static void receive(const char* name, const QByteArray& content, const char* table = "ONBOARDING_INBOUND_EF") {
        // A table name can't be a parameter and goes into the text; the file name and its bytes
        // are bound, so the content may hold whatever it likes.
        db1.ExecuteWith(QString("INSERT INTO %1 (Inbound_Filename, Value) VALUES (?, ?)").arg(QLatin1String(table)),
                        {QString::fromLatin1(name), TQORDatabase::Value(content, true)});
    }
    const QString employee = add("Ann", "Lee").PrimaryID();
};

// Stands in for the cipher: the first argument tells the direction. Without wrapping, the result
// is one line, and decoding fails on characters foreign to base64, which is how a damaged file is
// made.
constexpr char base64[] = "if [ $1 = encrypt ]; then base64 -w0; else base64 -d; fi";

} // namespace

TEST(OnboardingFile, IsReadInTheLayoutThatItsNamesTell) {
    // The length of the header line decides the layout, so the cases lie on both sides of each
    // limit: 1563 still means 85 fields, 1564 already 92, and 1686 the first with 93.
    const struct {
        int header;
        qsizetype fields;
    } cases[] = {{1563, 85}, {1564, 92}, {1685, 92}, {1686, 93}};
    for (const auto& [header, fields] : cases) {
        // For 85 fields the text has 12 + 83 = 95 characters, so 1468 x are put into the second
        // name to reach 1563. The line break isn't counted.
        QString text = QString("MORVANT_EID|") + QString(fields - 2, u'|');
        text.insert(12, QString(header - text.size(), u'x'));
        // The ID is padded with blanks, which EmployeeOf has to remove.
        text += QString("\r\n 00000007 |") + QString(fields - 2, u'|') + "\r\n";
        const InboundLine read = InboundLine::Read(text);
        EXPECT_EQ(read.names.size(), fields) << header;
        ASSERT_EQ(read.records.size(), 1u) << header;
        EXPECT_EQ(read.EmployeeOf(read.records[0]), "00000007");
    }
    // A header alone, without a line break, is no error and gives no records.
    EXPECT_EQ(InboundLine::Read("A|B|").records.size(), 0u);
}

// The file, its log line and the new status come together or not at all.
TEST_F(Onboarding, ARequestIsEncipheredOrNotMade) {
    // No cipher is named in the ini file yet, so the request is refused with a message. A cipher
    // that is there but fails throws instead.
    session.answers.expect("have not been installed");
    EXPECT_FALSE(SubmitOnboarding(employee));
    Configure(Key::OnboardingProvider, "XYZ");
    session.answers.expect("provider \"XYZ\" is not yet supported");
    EXPECT_FALSE(SubmitOnboarding(employee));
    Configure(Key::OnboardingProvider, "EF");
    useCipher("exit 3");
    EXPECT_THROW(SubmitOnboarding(employee), ServiceError);
    // With exec the shell becomes the sleep itself, so ending the started process leaves no child
    // behind.
    useCipher("exec sleep 30");
    EXPECT_THROW(Encipher("Ann", 50), ServiceError);
    // One row with the three counts shows that the failed attempts left nothing in any of the
    // tables.
    const char* all = "SELECT (SELECT COUNT(*) FROM ONBOARDING_REQUESTS), (SELECT COUNT(*) FROM ONBOARDING_LOG), (SELECT COUNT(*) FROM "
                      "ONBOARDING_OUTBOUND)";
    EXPECT_EQ(rowOf(all), "0|0|0|");

    useCipher(base64);
    // Taken before the request, so that the comparison holds just the three rows that belong
    // together.
    const Changes changes(session.database);
    EXPECT_TRUE(SubmitOnboarding(employee));
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new ONBOARDING_LOG: Employee_ID 00000001, Message_Text File request-00000001.txt created for onboarding., Create_Timestamp now
        new ONBOARDING_OUTBOUND: Outbound_Filename request-00000001.txt,
            Value TU9SVkFOVF9FSUR8Rmlyc3ROYW1lfExhc3ROYW1lfEVtYWlsfA0KMDAwMDAwMDF8QW5ufExlZXx8DQo=
        new ONBOARDING_REQUESTS: Employee_ID 00000001, Last_Status 100, Last_Status_DateTime now)"));
    LoadEmployeeMasterForm(employee, "Onboarding");
    session.answers.expect("Click OK to resubmit this file", Answer::Cancel);
    ClickButton(*g_wq.CurrentForm(), "btnSendToOnboarding");
    // The user agrees this time, but the cipher fails, so the counts stay at one each.
    useCipher("exit 3");
    session.answers.expect("Click OK to resubmit this file");
    session.answers.expect("The program that enciphers onboarding files has failed.");
    ClickButton(*g_wq.CurrentForm(), "btnSendToOnboarding");
    EXPECT_EQ(rowOf(all), "1|1|1|");
    delete g_wq.CurrentForm();

    Configure(Key::OnboardingProvider, "VNO");
    // Without its request row the employee counts as not yet sent, and the button makes a first
    // file instead of asking about a second.
    db1.Execute("DELETE FROM ONBOARDING_REQUESTS");
    LoadEmployeeMasterForm(employee, "Onboarding");
    session.answers.expect("Onboarding file created successfully");
    ClickButton(*g_wq.CurrentForm(), "btnSendToOnboarding");
    EXPECT_TRUE(db1.ExecuteCommand("SELECT Value FROM ONBOARDING_OUTBOUND").contains(employee));   // in plain text
    EXPECT_FALSE(g_wq.CurrentForm()->findChild<QPushButton*>("btnSendToOnboarding")->isEnabled()); // he has it already
}

// Who was asked in vain can be marked, but only before the provider has his file.
TEST_F(Onboarding, ARequestBecomesOverdue) {
    useCipher(base64);
    // The list needs a request to mark.
    SubmitOnboarding(employee);
    OpenScreen({.screen = "ONBOARDING"});
    auto& list = dynamic_cast<TBaseViewGridForm&>(*g_wq.CurrentForm()).viewGridSQL();
    Choose(list.view(), "Mark Request Over Due");
    EXPECT_EQ_SOON(list.CellText("Status"), "Overdue");
    EXPECT_SOON(std::ranges::any_of(OpenScreenWithID("EM01")->findChildren<QLabel*>(),
                                    [](const QLabel* label) { return label->text().endsWith("Overdue"); }));
    EXPECT_FALSE(Offers(list.view(), "Mark Request Over Due"));
}

// What can't be read is marked, and what else waits is taken in.
TEST_F(Onboarding, ABadFileDoesNotHoldUpTheOthers) {
    useCipher(base64);
    EXPECT_TRUE(SubmitOnboarding(employee));
    // The names fix the order. This one can't be deciphered; the next can, but its employee
    // doesn't exist.
    receive("a-damaged", "!!!");
    receive("b-stranger", line({"99999999"}).toBase64());
    // Two records for one employee count as two imports, and the line break after the cipher text
    // must not spoil the file.
    receive("c-good", line({employee, employee}).toBase64() + "\r\n");
    receive("d-empty", QByteArray(1, '\0'));
    receive("e-passport.pdf", "?", "ONBOARDING_INBOUND_OBJECTS");
    session.answers.expect("Employee has invalid Employee Key");
    session.answers.expect(
        "Employees Successfully Imported: 2\rEmployees Not Successfully Imported: 1\rFiles Successfully Imported: 1\rFiles Not "
        "Successfully Imported: 2\rBad File names are: \ra-damaged\rb-stranger\r");
    OpenScreen({.screen = "ONBOARDING"});
    Click(*g_wq.CurrentForm(), "Process Files");
    EXPECT_TRUE(g_wq.CurrentForm()->findChild<TQORSmoothMenu*>()->isEnabled()) << "he may go on";
    // The digits are Is_Processed and IsBadFile: 10 was taken in, 01 was put aside. The empty file
    // and the document are marked too, though the summary names just the first two.
    EXPECT_EQ(db1.Query("SELECT Inbound_Filename + ' ' + CONVERT(char(1), Is_Processed) + CONVERT(char(1), IsBadFile) FROM "
                        "(SELECT * FROM ONBOARDING_INBOUND_EF UNION ALL SELECT * FROM ONBOARDING_INBOUND_OBJECTS) FILES ORDER BY 1")
                  .texts()
                  .join(", "),
              "a-damaged 01, b-stranger 01, c-good 10, d-empty 01, e-passport.pdf 01");
    EXPECT_EQ(OnboardingStatus::Read(employee).code, "500");
    EXPECT_TRUE(OnboardingStatus::Read(employee).canResubmit());
    // Two records of 85 fields make 170 rows. Just ID and mail address are filled in each, and
    // COUNT(Value) skips NULL, so 4 remain: empty fields are stored as NULL.
    EXPECT_EQ(rowOf("SELECT COUNT(*), COUNT(Value) FROM ONBOARDING_INBOUND_VALUES"), "170|4|");
    // The header said "E mail"; blanks are dropped from the name, but inside the value they stay.
    EXPECT_EQ(rowOf("SELECT Value FROM ONBOARDING_INBOUND_VALUES WHERE Field_Name = 'Email'"), "a b|");
    EXPECT_EQ(rowOf("SELECT ApprovalPendingType FROM EmployeeMaster"), "ONBOARD|");
    EXPECT_EQ_SOON(OpenScreenWithID("EM01")->fieldNamed(u"pdcbIsApproved")->GetEditText(), "0");

    // Created after the good import, since it refuses each insert into the table. The error is
    // told, and the record is counted as not imported.
    Define("CREATE TRIGGER Refuses ON ONBOARDING_INBOUND_VALUES AFTER INSERT AS THROW 50000, 'Not today.', 1");
    receive("f-refused", line({employee}).toBase64());
    session.answers.expect("Not today.");
    session.answers.expect("Employees Successfully Imported: 0\rEmployees Not Successfully Imported: 1\r");
    ImportOnboardingFiles();
}

// What the provider has scanned is deciphered when it comes, and shown on the employee's page.
TEST_F(Onboarding, ADocumentIsReadWhereItBelongs) {
    const QString path = session.folder() + "/decryptor";
    // The program gets a folder to read and a folder to write, and keeps the file names. Turning
    // the letters into capitals makes it visible later that the document went through it.
    writeProgram(path, "for file in \"$1\"/*; do tr a-z A-Z < \"$file\" > \"$2/${file##*/}\"; done");
    TIniFile(WorkIniFile()).WriteString("Programs", "OnboardingDecryptor", path);
    // The name begins with the employee ID, and what follows the first blank serves as content:
    // "licence.pdf" for the first file. The third belongs to another ID and must not appear on
    // this page.
    for (const QString& name : {employee + " licence.pdf", employee + " passport.pdf", QString("00000099 visa.pdf")})
        receive(qPrintable(name), name.section(u' ', 1).toUtf8(), "ONBOARDING_INBOUND_OBJECTS");
    ImportOnboardingFiles(); // all is well, so nobody is told

    LoadEmployeeMasterForm(employee, "Onboarding");
    auto* lists = g_wq.CurrentForm()->findChild<QTabWidget*>("pcOnboarding");
    lists->setCurrentIndex(2);
    auto& documents = dynamic_cast<TQORGridSQL&>(*lists->currentWidget());
    ASSERT_EQ(documents.GetRowCount(), 2);
    // Rows count from 1, so this is the second document, the passport.
    documents.SetRow(2);
    session.answers.expect("no program for \"" + employee + " passport.pdf\""); // the test's desktop has none at all
    Q_EMIT documents.doubleClicked();
    QTextBrowser viewer; // the user's program for such files
    // The handler is set for the whole process, so it is removed again before the viewer goes out
    // of scope.
    QDesktopServices::setUrlHandler("file", &viewer, "setSource");
    Q_EMIT documents.doubleClicked();
    QDesktopServices::unsetUrlHandler("file");
    EXPECT_EQ(viewer.toPlainText(), "PASSPORT.PDF");
    session.answers.expect("will delete any onboarding related pdf files.", Answer::OK);
    ClickButton(*g_wq.CurrentForm(), "btnOnboardingReset");
    EXPECT_EQ(documents.GetRowCount(), 0);
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM ONBOARDING_INBOUND_OBJECTS"), "1|") << "of somebody else";
}

// The page that the user sends lies in the database; the office's key to the service stays in it.
TEST_F(Onboarding, ABackgroundCheckIsOpenedBeforeItsPage) {
    db1.Execute(QString("INSERT INTO BC_Batch (Batch_ID, Employee_ID) VALUES (0, '%1')").arg(employee)); // from before
    LoadEmployeeMasterForm(employee, "Background");
    // Looks in the form that is current at the moment of the call, so it still works after the
    // page has been closed and opened again.
    const auto button = [](const char* name) { return g_wq.CurrentForm()->findChild<QPushButton*>(QString::fromLatin1(name)); };
    for (const char* name : {"btnSendRequest", "btnGetResults"})
        EXPECT_FALSE(button(name)->isEnabled()); // nobody knows where the service is
    Configure(Key::BackgroundCheckURL, "https://checks.example/calvane");
    User.IsBackgroundCheckResultsAllowed = false; // who only asks for them needs the page, too
    // The buttons were disabled when the address was missing, so the page is built anew to take
    // the configuration in.
    g_wq.CurrentForm()->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    LoadEmployeeMasterForm(employee, "Background");
    EXPECT_TRUE(button("btnGetResults")->isEnabled());
    {
        const InNextDialog page([](QDialog& dialog) {
            EXPECT_TRUE(dialog.windowTitle().startsWith("TalentWise Background Check - Ann Lee"));
            dialog.close();
        });
        button("btnSendRequest")->click();
    }
    // The old batch has ID 0, so the condition leaves just the one that the button created before
    // its dialog opened.
    EXPECT_EQ(rowOf("SELECT Status, Employee_ID FROM BC_Batch WHERE Batch_ID > 0"), "SUB|" + employee + "|");
    EXPECT_EQ(g_wq.CurrentForm()->findChild<TQORGridSQL*>("gridBackgroundCheckRequests")->GetRowCount(), 2);
    EXPECT_FALSE(button("btnViewResults")->isEnabled());
    db1.Execute("UPDATE BC_Batch SET Status = 'REVIEW', Report_URL = 'https://checks.example/1'");
    button("btnGetResults")->click();
    EXPECT_TRUE(button("btnViewResults")->isEnabled()) << "there is a report, whatever the service calls its state";
    {
        const InNextDialog report([this](QDialog& dialog) {
            // Saves twice from the same report: first where it works, then where the file can't be
            // created, which must end in a message and not close the report.
            for (const QString& folder : {session.folder(), QString("/proc")}) { // where nobody can write
                if (folder == "/proc") session.answers.expect("No such file");
                const InNextDialog where(File(folder + "/check.html"));
                dialog.findChild<QPushButton*>("btnSave")->click();
            }
            EXPECT_TRUE(QFile::exists(session.folder() + "/check.html"));
            dialog.close();
        });
        button("btnViewResults")->click();
    }
    auto& requests = *g_wq.CurrentForm()->findChild<TQORGridSQL*>("gridBackgroundCheckRequests");
    // Instead of asking the service, the procedure now stores an address for the report. The rows
    // are emptied next, so a report can be shown only if the button has called it.
    Define("ALTER PROCEDURE BC_ITW_CheckBatchStatus @Batch_ID int, @Employee_ID varchar(8), @User_ID varchar(36) AS "
           "UPDATE BC_Batch SET Report_URL = 'https://checks.example/2' WHERE Batch_ID = @Batch_ID");
    db1.Execute("UPDATE BC_Batch SET Status = 'PENDING', Report_URL = NULL");
    requests.RefreshSQL();
    ASSERT_EQ(requests.GetRowCount(), 2);
    requests.SetRow(2);
    // SetRow is no mouse click, so the signal is sent by hand for the page to follow the
    // selection.
    Q_EMIT requests.clicked();
    {
        const InNextDialog report([](QDialog& dialog) { dialog.close(); }); // it is asked for once more
        button("btnViewResults")->click();
    }
    // Each deletion takes one of the two batches, and on the empty list the command is no longer
    // offered.
    for (const char* left : {"1|", "0|"}) {
        Choose(requests.view(), "Delete");
        EXPECT_EQ(rowOf("SELECT COUNT(*) FROM BC_Batch"), left);
    }
    EXPECT_FALSE(Offers(requests.view(), "Delete"));
    // Runs the procedure afresh at each call and so sees the configuration of that moment.
    const auto page = [&] {
        return db1.Query(QString("EXECUTE BC_ITW_REQUEST_TEMPLATE '%1', '', 'demo', 1").arg(employee)).texts().join(QString());
    };
    EXPECT_TRUE(page().contains("action=\"https://checks.example/calvane\"")) << page().toStdString();
    EXPECT_TRUE(page().contains("name=\"LastName\" value=\"Lee\""));

    Configure(Key::BackgroundCheckLoginType, "single");
    // The ampersand shows both escapings: it becomes &amp; in the page's hidden field and %26 in
    // the address further down.
    Configure(Key::BackgroundCheckClientID, "C&A");
    Configure(Key::BackgroundCheckSubClientID, "South");
    Configure(Key::BackgroundCheckAuthKey, "Sesame");
    EXPECT_TRUE(page().contains("name=\"ClientID\" value=\"C&amp;A\"><input type=\"hidden\" name=\"SubClientID\" value=\"South\">"
                                "<input type=\"hidden\" name=\"AuthKey\" value=\"Sesame\">"))
        << page().toStdString();
    // Hands back the address it is given, so BackgroundCheckStatus returns the request itself.
    Define("ALTER PROCEDURE BC_ITW_CheckStatus @URL varchar(1000) AS SELECT @URL");
    EXPECT_EQ(BackgroundCheckStatus(employee),
              "https://checks.example/calvane/ats_status.php?&ClientID=C%26A&SubClientID=South&AuthKey=Sesame&ClientRefID=" + employee);
    Configure(Key::BackgroundCheckLoginType, "USER");
    // With the login type USER the account comes from the user's profile. The office's values are
    // still configured but must not appear, so SubClientID is empty.
    db1.Execute("UPDATE CFG_UserProfile SET TalentWise_ClientID = 'Dana', TalentWise_AuthKey = 'Her own' WHERE User_ID = 'demo'");
    User.IsAdministrator = true;
    // The batches were deleted above, and the command needs a row to work on.
    db1.Execute(QString("INSERT INTO BC_Batch (Batch_ID, Employee_ID) VALUES (9, '%1')").arg(employee));
    requests.RefreshSQL();
    session.answers.expect("&ClientID=Dana");
    Choose(requests.view(), "Debug Get Results");
    EXPECT_EQ(BackgroundCheckStatus(employee),
              "https://checks.example/calvane/ats_status.php?&ClientID=Dana&SubClientID=&AuthKey=Her%20own&ClientRefID=" + employee);
}

// Without an account he gets a letter, with one his settings are managed.
TEST_F(Employees, ReachThePortal) {
    const QString employee = add("Ann", "Lee").PrimaryID();
    db1.Execute("UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann@example.com'");
    // Builds the page anew from the database. References to the form before it are dead after the
    // call.
    const auto open = [&]() -> TBaseScrollForm& {
        if (TBForm* other = g_wq.CurrentForm()) other->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        LoadEmployeeMasterForm(employee, "Internet / Other");
        return dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
    };

    TBaseScrollForm& invited = open();
    EXPECT_EQ(invited.fieldNamed(u"pdlblRegistrationCode")->GetEditText(), employee);
    session.answers.expect("Welcome letter sent");
    ClickButton(invited, "pbSendWelcomeLetter");
    // The new address isn't saved yet, so the letter is refused until it is.
    Type(invited, "email", "lee@example.com");
    session.answers.expect("The Primary Email field has changed.");
    ClickButton(invited, "pbSendWelcomeLetter");
    Click(invited, "Save");

    // Written after the page was saved, and read by the form that is opened next. Both statements
    // go in one batch and tie the employee to account 12.
    db1.Execute("INSERT INTO portal_accounts (Account_ID, Employee_Is_Enabled) VALUES (12, 1) UPDATE EmployeeMaster SET WebAccount = 12");
    TBaseScrollForm& registered = open();
    {
        const InNextDialog settings([](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            EXPECT_TRUE(form.fieldNamed(u"pdcbOrders")->isHidden());
            form.fieldNamed(u"pdckEnabled")->SetEditText("0");
            Click(form, "Save");
        });
        ClickButton(registered, "pbManageSettings");
    }
    EXPECT_EQ(rowOf("SELECT Employee_Is_Enabled FROM portal_accounts"), "0|");
    // The reset takes effect at once and leaves nothing to be saved.
    ClickButton(registered, "shortLinqoResetWebAccount");
    EXPECT_TRUE(registered.fieldNamed(u"pdlblWebAccount")->isHidden());
    EXPECT_FALSE(registered.AnyChanges());
}
