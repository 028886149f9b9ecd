/*
 * Merges the letter templates with the records of a demo database and checks the finished texts,
 * the copies handed to the word processor, and the evaluation forms that are mailed or printed.
 * The fixture points the application at the templates and registers the letter screens before each
 * test. Most letters are asked for through OpenScreen; a fake soffice notes the path it gets, and
 * the test reads the letter back from there. Answers to dialogs and messages have to be queued
 * before the call that brings them up. The evaluations go through Request instead, and are judged
 * by its result, by the mails taken and by the marks in OrderAssignment.
 */
#include "core/paths.h"
#include "core/sql.h"
#include "letters/screens.h"
#include "papers/values/record_values.h"
#include "platform/mail_account.h"
#include "platform/mime.h"
#include "platform/rich_text/rich_text.h"
#include "screens/records/record_context.h"
#include "screens/requests.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/mail_servers.h"
#include "support/own_programs.h"
#include "support/print_server.h"
#include "support/same_day.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>

namespace {

// A file that can't be opened reads as empty. Opened() relies on this, since its list doesn't
// exist until the first letter has been handed over.
QByteArray contentOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Stands in for the word processor, and notes what it is given.
class Office {
public:
    // The script appends its first argument, the path of the letter, to the file "opened", one to
    // a line. Opened() reads that file anew at each call, so it can be asked again until the other
    // process has written; skipping empty parts drops the piece after the last line break.
    Office() { programs_.Add("soffice", "echo \"$1\" >> '" + programs_.path().toUtf8() + "/opened'\n"); }
    QStringList Opened() const { return QString::fromUtf8(contentOf(programs_.filePath("opened"))).split('\n', Qt::SkipEmptyParts); }

private:
    const OwnPrograms programs_;
};

// The members are built before the body of the constructor runs, and in the order in which they
// are declared. So the session is there when assignment is queried, and also when the letter
// screens are registered.
class Documents : public testing::Test {
protected:
    Documents() {
        SetApplicationPath(QStringLiteral(TEMPLATES "/"));
        RegisterLetterScreens();
    }
    // The path belongs to the whole program and not to this fixture, so it is put back for the
    // tests that run afterwards.
    ~Documents() override { SetApplicationPath({}); }

    const SameDay day;
    DemoSession session;
    const QString assignment = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment");
};

} // namespace

// A field that is misspelled in a template would stand in the letter as it is.
TEST_F(Documents, OfTheOfficeNameOnlyWhatThereIs) {
    // These have to be in small letters, as a name from a template is turned into small letters
    // before it is looked up. One with a capital in it would never match.
    QStringList known{"date", "careerorderreference", "careerpaymentterms", "customerunpaidinvoices"}; // those for our own letters
    for (const RecordValueName& name : RecordValueNames()) known.append(name.name.toLower());
    // Without this count a wrong folder would pass: no files, no names, no failure.
    int templates = 0;
    // QDir lists one folder and not those below it, so Letters is named by itself.
    for (const QString& folder : {DocumentTemplates(), DocumentTemplates() + "Letters"})
        for (const QFileInfo& file : QDir(folder).entryInfoList({"*.rtf"})) {
            ++templates;
            for (const QString& name : fieldNames(contentOf(file.filePath())))
                EXPECT_TRUE(known.contains(name.toLower()) || name.startsWith("RAVL_") || name == "OrderPositionTitle")
                    << file.fileName().toStdString() << ": " << name.toStdString();
        }
    EXPECT_GE(templates, 11);
}

// Merged for the record that their name begins with.
TEST_F(Documents, OfTheOfficeSayWhatIsOnFile) {
    // Maps the first word of a file name to the kind of record. A file called "Order
    // Confirmed.rtf" would be merged for an order; a first word that isn't here gives the default
    // value of TQORContext.
    const QHash<QString, TQORContext> about{{"Employee", TQORContext::Employee}, {"Customer", TQORContext::Customer},
                                            {"Division", TQORContext::Division}, {"Contact", TQORContext::Contact},
                                            {"Order", TQORContext::Order},       {"Assignment", TQORContext::Assignment}};
    QString all;
    for (const QFileInfo& file : QDir(DocumentTemplates() + "Letters").entryInfoList({"*.rtf"})) {
        // The same key serves for each kind of record, and the vendor is set by hand, as the table
        // above has no kind for one. With fixed keys the merged text stays comparable with the
        // stored one.
        RecordKeys keys = KeysAround(about.value(file.fileName().section(' ', 0, 0)), "00000011");
        keys["Vendor"] = "00000003";
        const QByteArray letter = MergeRecordValues(contentOf(file.filePath()), keys);
        // The heading with the file's name shows which letter a difference belongs to. QDir sorts
        // by name unless told otherwise, so the letters come in a steady order.
        all += "=== " + file.completeBaseName() + '\n' + plainText(letter) + '\n';
    }
    ExpectAsIn("letters/files/letters.txt", all);
}

// Opens a letter for eight kinds of record, then an invoice, and reads each one from the path that
// the word processor was given.
TEST_F(Documents, AreFinishedInTheWordProcessor) {
    const Office office;
    int count = 0;
    const QString order = db1.ExecuteCommand("SELECT Order_ID FROM OrderAssignment WHERE Assignment_ID = '" + assignment + "'"),
                  vendor = db1.ExecuteCommand("SELECT MIN(Vendor_ID) FROM VendorAffiliated"),
                  contact = db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster"),
                  employee = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeMaster");
    // The context and the key go to the screen, and "says" is a piece of text that must be in the
    // merged letter. The name in "letter" is there for the failure messages alone.
    const struct {
        const char *context, *letter;
        QString key, says;
    } cases[] = {
        {"EM", "Employee", employee,
         "Dear " + db1.ExecuteCommand("SELECT First_Name FROM EmployeeMaster WHERE Employee_ID = '" + employee + "'").trimmed() + ","},
        {"CM", "Customer", db1.ExecuteCommand("SELECT MIN(Customer_ID) FROM CustomerMaster"), "better for"},
        {"DV", "Division", db1.ExecuteCommand("SELECT MIN(Division_ID) FROM DivisionMaster"), "I look after"},
        {"OA", "Assignment", assignment, "Your assignment at"},
        {"OM", "Order", order, "Thank you for your order"},
        {"OC", "Order", db1.ExecuteCommand("SELECT MAX(Order_ID) FROM OrderCareer"), "Thank you for your order"},
        {"CT", "Contact", contact, "We interview each candidate"},
        {"AV", "Vendor", vendor,
         db1.ExecuteCommand("SELECT Vendor_Name FROM VendorAffiliated WHERE Vendor_ID = '" + vendor + "'").trimmed()}};
    for (const auto& [context, letter, key, says] : cases) {
        // This has to be in place before OpenScreen, because the list of templates comes up during
        // that call. Return takes the row that is already marked.
        const InNextDialog pick([](QDialog& list) { QTest::keyClick(&list, Qt::Key_Return); }); // the usual one
        OpenScreen({.screen = "LETTER", .owner = key, .context = context});
        ++count;
        // The word processor is a process of its own, so its note may come after OpenScreen has
        // returned.
        EXPECT_SOON(office.Opened().size() == count);
        // The newest path is the last one. value() gives an empty string if it is missing, so the
        // test fails with a message and doesn't crash.
        const QString text = plainText(contentOf(office.Opened().value(count - 1)));
        EXPECT_TRUE(text.contains(says)) << letter << ":\n" << text.toStdString();
        EXPECT_FALSE(text.contains(MissingValue)) << letter << ":\n" << text.toStdString();
    }
    // Comparing with > '' leaves out the orders where the reference is NULL as well as those where
    // it is empty.
    const QString placement = db1.ExecuteCommand("SELECT MAX(Order_ID) FROM OrderCareer WHERE InvoiceReference > '' AND InvoiceAmount > 0");
    OpenScreen({.screen = "LETTER", .owner = placement, .detail = "INVOICE", .context = "OC"}); // there is one template for it
    EXPECT_SOON(office.Opened().size() == count + 1);
    // The count stays at 8 after the loop, so this index is that of the ninth letter, the invoice.
    const QString invoice = plainText(contentOf(office.Opened().value(count)));
    for (const QString& said : {QString("Placement fee"), QString(".00"), QString("Calvane Staffing"), "Order " + placement.trimmed(),
                                QString("Terms of payment: ")})
        EXPECT_TRUE(invoice.contains(said)) << said.toStdString() << " is missing in\n" << invoice.toStdString();
    EXPECT_FALSE(invoice.contains(MissingValue)) << invoice.toStdString();
    // removeDuplicates() returns how many it took out, so 0 means that each letter got a path of
    // its own.
    QStringList letters = office.Opened();
    EXPECT_EQ(letters.removeDuplicates(), 0) << "a letter that is still open is left alone";
}

// Templates from the user's own folder are merged, too, and names in them that have no value are
// reported before the letter opens.
TEST_F(Documents, TellWhichOfTheirValuesDontExist) {
    const Office office;
    const QString own = GetReadWritePathUser() + "Calvane Word Templates/";
    QDir().mkpath(own);
    // Holds a value that exists, two names that don't, one of them inside a field, and McDonald,
    // which has capitals in the middle like a value's name but must not be reported. The message
    // expected below ends after the two.
    writeFile(own + "Employee.rtf",
              R"({\rtf1 Dear EmployeeFirstName of EmployeeCity, {\field{\*\fldinst REF OrderColour}{\fldrslt x}} McDonald})");
    const InNextDialog pick([](QDialog& list) { QTest::keyClick(&list, Qt::Key_Return); });
    session.answers.expect("don't exist:\r\rOrderColour\rEmployeeCity\r\r");
    OpenScreen({.screen = "LETTER", .owner = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeMaster"), .context = "EM"});
    EXPECT_SOON(office.Opened().size() == 1);
    QFile::remove(own + "Employee.rtf");

    // A career order is about whom it has placed.
    const ResultSet placed = db1.Query("SELECT TOP 1 OC.Order_ID, EM.First_Name FROM OrderCareer OC INNER JOIN EmployeeMaster EM "
                                       "ON EM.Employee_ID = OC.Employee_ID ORDER BY OC.Order_ID DESC");
    // The inner join above leaves out orders without a matching employee, so there is a first name
    // to compare with. The screen gets just the order's key and has to find the employee from it.
    writeFile(own + "Career Order.rtf", "{\\rtf1 Dear $$$EmployeeFirstName$$$,}");
    const InNextDialog again([](QDialog& list) { QTest::keyClick(&list, Qt::Key_Return); });
    OpenScreen({.screen = "LETTER", .owner = placed.value(0, 0), .context = "OC"});
    EXPECT_SOON(office.Opened().size() == 2);
    EXPECT_EQ(plainText(contentOf(office.Opened().value(1))), "Dear " + placed.value(0, 1).trimmed() + ',');
    QFile::remove(own + "Career Order.rtf");
}

// One that was only looked at or printed leaves nothing on the disk; what was written into it stays.
TEST_F(Documents, GoWithTheirWindowUnlessTheyWereSaved) {
    const Office office;
    // The same letter five times gives five files, which then get a fate each: read, written into,
    // left behind, still open, and just made.
    for (int count : {1, 2, 3, 4, 5}) {
        const InNextDialog pick([](QDialog& list) { QTest::keyClick(&list, Qt::Key_Return); });
        OpenScreen({.screen = "LETTER", .owner = assignment, .context = "OA"});
        EXPECT_SOON(office.Opened().size() == count);
    }
    const QFileInfo read(office.Opened().value(0)), written(office.Opened().value(1)), left(office.Opened().value(2)),
        open(office.Opened().value(3)), justWritten(office.Opened().value(4));
    writeFile(written.filePath(), "Dear Ann");
    bool isShown = false;
    // Each call turns the state over: the first sets the locks, the next removes them. For "a.rtf"
    // the lock is ".~lock.a.rtf#" in the same folder.
    const auto openOrClose = [&] { // as the word processor marks the files that it shows
        isShown = !isShown;
        for (const QFileInfo& letter : {written, read}) {
            const QString lock = letter.path() + "/.~lock." + letter.fileName() + '#';
            isShown ? writeFile(lock, "somebody") : void(QFile::remove(lock));
        }
    };
    // The condition is tried repeatedly, and each try opens or closes the two letters first. The
    // inner parentheses keep the comma from splitting the macro's argument.
    EXPECT_SOON((openOrClose(), !QFile::exists(read.filePath())));
    writeFile(open.path() + "/.~lock." + open.fileName() + '#', "somebody");
    // Three of them are made a day old, justWritten gets the present time. setFileTime() needs an
    // open file, and ReadWrite leaves the content as it is.
    for (const QFileInfo& letter : {written, left, open, justWritten}) {
        QFile file(letter.filePath());
        const QDateTime then = QDateTime::currentDateTime().addDays(letter == justWritten ? 0 : -1);
        EXPECT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(then, QFile::FileModificationTime));
    }
    // Registering also clears away letters from earlier runs. Of the old ones "left" goes, while
    // "open" is kept with its lock, and justWritten is kept though it has none.
    RegisterLetterScreens(); // the next start, after a bad end
    EXPECT_FALSE(QFile::exists(left.filePath()));
    EXPECT_TRUE(QFile::exists(open.filePath()) && QFile::exists(justWritten.filePath()));
    EXPECT_EQ(contentOf(written.filePath()), "Dear Ann");
}

// Only what has left counts as sent.
TEST_F(Documents, AskHowAnAssignmentGoes) {
    OutgoingServer server;
    storeMailAccount(server.account());
    const QStringList two = db1.Query("SELECT TOP 2 Assignment_ID FROM OrderAssignment ORDER BY Assignment_ID DESC").texts();
    // Cleared for all assignments, so that a mark found at the end can only come from this
    // request.
    db1.Execute("UPDATE OrderAssignment SET RAVL_Merit_Printed = NULL");
    Configure(Key::RavlSubject, "");
    db1.Execute("UPDATE CFG_UserProfile SET InternetSMTPEmail = 'demo@example.com' WHERE User_ID = 'demo'");
    session.answers.expect("refused@example.com");
    // The result lists the assignments whose mail was accepted. The second address is refused by
    // the server, so its key is missing here and its assignment gets no mark below.
    EXPECT_EQ(Request(MailEvaluations{false, {{two[0], "boss@example.com"}, {two[1], "refused@example.com"}}}), QStringList{two[0]});

    const QList<QByteArray> sent = server.taken();
    ASSERT_EQ(sent.size(), 1);
    EXPECT_TRUE(sent[0].contains("Reply-To: demo@example.com")) << "he asks, and gets the answer";
    const ReceivedMail mail = readMail(sent[0]);
    EXPECT_TRUE(mail.subject.startsWith("Request from ")) << mail.subject.toStdString();
    EXPECT_TRUE(mail.body.contains(" works for ")) << mail.body.toStdString();
    EXPECT_FALSE(mail.body.contains("$$$"));
    ASSERT_EQ(mail.files.size(), 1u);
    const QString form = plainText(mail.files[0].content);
    const ResultSet who = db1.Query("SELECT Employee_ID, Customer_ID FROM OrderAssignment WHERE Assignment_ID = '" + two[0] + "'");
    // Cells of a row come out of plainText with tabs between them, so this checks that the name
    // stands right beside its label and not just somewhere in the form.
    EXPECT_TRUE(form.contains("\nEmployee\t" + EmployeeName(who.value(0, 0)) + "\tStart date")) << form.toStdString();
    EXPECT_TRUE(form.contains(two[0].trimmed()));
    // The supervisor is in the fourth column of the procedure's row. He must not be empty, or the
    // search would be for two line breaks and could succeed without him.
    const QString supervisor = db1.Query("EXECUTE EP_GET_RAVL_PRINT 'Merit Evaluation', " + QuotedStr(two[0])).value(0, 3);
    EXPECT_TRUE(!supervisor.isEmpty() && form.contains('\n' + supervisor + '\n')) << "it goes to him";
    EXPECT_FALSE(form.contains("RAVL_")) << form.toStdString();
    EXPECT_EQ(db1.Query("SELECT Assignment_ID FROM OrderAssignment WHERE RAVL_Merit_Printed IS NOT NULL").texts(), QStringList{two[0]});

    Configure(Key::RavlSubject, "How is work, $$$EmployeeFirstName$$$?");
    Request(MailEvaluations{true, {{two[0], "ann@example.com"}}});
    // The subject is merged like the text. Of a name such as "Ann Lee" section() keeps "Ann". The
    // server keeps the earlier mail, so this one has index 1.
    EXPECT_EQ(readMail(server.taken().value(1)).subject, "How is work, " + EmployeeName(who.value(0, 0)).section(' ', 0, 0) + '?');
    const QString own = plainText(readMail(server.taken().value(1)).files.at(0).content);
    EXPECT_TRUE(own.contains("\nCustomer\t" + CustomerName(TQORContext::Customer, who.value(0, 1)) + "\tStart date")) << own.toStdString();
}

// Asks for the same two forms without a printer and then with one, and compares the result and the
// marks in the database.
TEST_F(Documents, ThatWereNotPrintedDontCountAsPrinted) {
    const QStringList two = db1.Query("SELECT TOP 2 Assignment_ID FROM OrderAssignment ORDER BY Assignment_ID DESC").texts();
    for (const bool isThere : {false, true}) {
        // Filled in the second round only, and gone again at the end of it.
        std::optional<PrintServer> printer;
        if (isThere)
            printer.emplace("Desk", PrintServer::Taken);
        else
            session.answers.expect("No printer is set up"); // once, not for each
        db1.Execute("UPDATE OrderAssignment SET RAVL_Satisfaction_Printed = NULL, RAVL_Merit_Printed = NULL");
        EXPECT_EQ(Request(PrintEvaluations{true, two}), isThere ? two : QStringList());
        // COUNT passes over NULL, and the factor keeps the two columns apart: two satisfaction
        // marks give 2, while a single merit mark would already add 10.
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(RAVL_Satisfaction_Printed) + 10 * COUNT(RAVL_Merit_Printed) FROM OrderAssignment"),
                  isThere ? "2" : "0");
    }
}
