/*
 * Writes mails and short messages to people from the database and compares what the test server
 * took with what stands in the history. The form is opened with keys and addresses, gets its text
 * typed or from a template, and puts in each person's values when it is sent. Delivery and history
 * are checked apart, because one can fail without the other. The fixture stores the account of its
 * own server, which a test may replace by one that can't be reached.
 */
#include "controls/fields/combo.h"
#include "controls/session.h"
#include "letters/screens.h"
#include "platform/mail_account.h"
#include "platform/mime.h"
#include "screens/history/attachment_row.h"
#include "screens/history/entry_files.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "support/files.h"
#include "support/mail_servers.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

#include <QLabel>

namespace {

// Carl, Dora and Emil answer the telephone at Acme.
class MessageComposer : public testing::Test {
protected:
    // Session and server exist by now, as members are built before this body runs. Both are needed
    // here, for the inserts and for the account.
    MessageComposer() {
        RegisterLetterScreens();
        storeMailAccount(server.account());
        db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')");
        db1.Execute("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000002', "
                    "'00000001', 'Works')");
        // Each piece is the key and the first name; the last name is Poe for all three, so the
        // messages speak of "Dora Poe".
        for (const char* who : {"'00000003', 'Carl'", "'00000004', 'Dora'", "'00000005', 'Emil'"})
            db1.Execute(QString("INSERT INTO ContactMaster (Contact_ID, First_Name, Last_Name, Division_ID) VALUES "
                                "(%1, 'Poe', '00000002')")
                            .arg(who));
    }

    static TBForm& compose(const char* screen, const char* keys, const char* addresses) {
        OpenScreen({.screen = screen, .record = keys, .detail = addresses, .context = "CT"});
        return *g_wq.CurrentForm();
    }
    // One value for each entry, in the order of their keys. An empty text means that nothing was
    // written.
    static QString history(const char* columns) {
        return db1.Query(QString("SELECT %1 FROM History ORDER BY History_ID").arg(columns)).texts().join('|');
    }

    Session session;
    OutgoingServer server;
};

} // namespace

// Each gets his own letter, with the file, and it stands in his history. Nobody is said to have got what he didn't.
TEST_F(MessageComposer, WritesToEachOfThem) {
    TBForm& mail = compose("EMAIL", "00000003;00000004;00000005", "carl@example.com;refused@example.com;emil@example.com");
    EXPECT_EQ(mail.windowTitle(), "Email All Selected - 3 Total");
    mail.fieldNamed(u"cbAddToHistory")->SetEditText("1");
    mail.fieldNamed(u"qorcmbEmailTemplate")->SetEditText("Thank you for your order");
    // The fields are still unfilled in the form, since one text serves for three people.
    EXPECT_TRUE(mail.fieldNamed(u"noteBody")->GetEditText().contains("$$$ContactFirstName$$$"));
    const QString terms = session.folder() + "/terms.txt";
    writeFile(terms, "Net 30");
    mail.findChild<AttachmentRow*>()->Attach(terms, false);
    shoot(mail, "composer");
    // Dora's address is the one that the server refuses. The message has to name her, and the
    // other two must get their mail all the same.
    session.answers.expect("Dora Poe (refused@example.com)");
    Click(mail, "Send");

    const QList<QByteArray> sent = server.taken();
    // Stops here if the number is wrong, as the mails are read by index next.
    ASSERT_EQ(sent.size(), 2);
    const ReceivedMail first = readMail(sent[0]), second = readMail(sent[1]);
    EXPECT_EQ(first.subject, "Thank you for your order");
    EXPECT_TRUE(first.body.startsWith("Dear Carl,")) << first.body.toStdString();
    EXPECT_TRUE(second.body.startsWith("Dear Emil,"));
    ASSERT_EQ(second.files.size(), 1u);
    EXPECT_EQ(second.files[0].content, "Net 30");
    EXPECT_EQ(history("Contact_ID"), "00000003|00000005");
    // The three columns run together: event GC, method E and the name of the attached file.
    EXPECT_EQ(history("Event + Event_Method + AttachType"), "GCEterms.txt|GCEterms.txt");
    EXPECT_EQ(history("AutoPlanningStatus"), "NO|NO") << "they are still to be called";
    // Takes the key of the second entry, the part after the first "|", to see that the file was
    // stored with it, too.
    EXPECT_EQ(ReadEntryFile(history("History_ID").section('|', 1)), "Net 30");

    ASSERT_TRUE(mail.isVisible()) << "the text isn't lost";
    // Those who were reached have left the list, so another Send would go to Dora alone.
    EXPECT_EQ(mail.windowTitle(), "Email Dora Poe") << "who has it gets it only once";
    // With No the form stays open, and with Yes it closes and the rest is given up.
    session.answers.expect("has not been sent", Answer::No);
    EXPECT_FALSE(mail.close());
    session.answers.expect("has not been sent", Answer::Yes);
    EXPECT_TRUE(mail.close());
}

// Dora doesn't get what was written to Carl, nor he it twice, and what somebody has typed isn't taken away by a template.
TEST_F(MessageComposer, WritesToBothAddressesOfAPerson) {
    const Addressee carl{"00000003", "carl@example.com;poe@example.com"};
    // Carl is given twice and Dora's key has the prefix of its context. Two mails are expected all
    // the same, one for each person.
    EXPECT_TRUE(WriteTo({carl, {"CT-00000004", "dora@example.com"}, carl}, {.screen = "EMAIL", .context = "CT"}));
    TBForm& mail = *g_wq.CurrentForm();
    const QString subject = "The new terms of the year for $$$ContactFirstName$$$ $$$ContactLastName$$$";
    mail.fieldNamed(u"notesubject")->SetEditText(subject);
    Type(mail, "noteBody", "Dear $$$ContactFirstName$$$");
    // With No the text stays, and the choice of template goes back to manual entry, so the form
    // doesn't name a template that it isn't using.
    session.answers.expect("Replace the message", Answer::No);
    mail.fieldNamed(u"qorcmbEmailTemplate")->SetEditText("Thank you for your order");
    EXPECT_EQ(mail.fieldNamed(u"qorcmbEmailTemplate")->GetEditText(), "No Template - Manual Entry");
    session.answers.expect("Replace the message", Answer::Yes);
    mail.fieldNamed(u"qorcmbEmailTemplate")->SetEditText("Thank you for your order");
    EXPECT_EQ(mail.fieldNamed(u"notesubject")->GetEditText(), "Thank you for your order");
    // The typed subject and text were kept when the template replaced them, and what is sent below
    // is made from them.
    mail.fieldNamed(u"qorcmbEmailTemplate")->SetEditText("No Template - Manual Entry"); // his own words come back
    Click(mail, "Send");

    const QList<QByteArray> sent = server.taken();
    ASSERT_EQ(sent.size(), 2);
    // Both of his addresses are on the same mail.
    EXPECT_TRUE(sent[0].contains("carl@example.com") && sent[0].contains("poe@example.com"));
    EXPECT_EQ(readMail(sent[0]).body.trimmed(), "Dear Carl");
    EXPECT_TRUE(sent[1].contains("dora@example.com"));
    EXPECT_EQ(readMail(sent[1]).body.trimmed(), "Dear Dora");
    EXPECT_EQ(readMail(sent[1]).subject, "The new terms of the year for Dora Poe");
}

// What a match writes about is known, and what isn't known is said before anything is sent. Who has got it loses his tick.
TEST_F(MessageComposer, KnowsTheOrderAndWhatIsMissing) {
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, Position_Title, Status) VALUES ('00000009', '00000001', "
                "'00000002', 'Welder', '1')");
    QStringList reached;
    // The owner is the order that the mail is about; its prefix OM tells it from other records.
    // The callback gets the key of each contact who was reached.
    OpenScreen({.screen = "EMAIL",
                .record = "00000003;00000004",
                .owner = "OM-00000009",
                .detail = "carl@example.com;dora@example.com",
                .context = "CT",
                .added = [&](const QString& key) { reached.append(key); }});
    TBForm& mail = *g_wq.CurrentForm();
    mail.fieldNamed(u"cbAddToHistory")->SetEditText("1");
    // These go into the history entry with the mail. The tick for planning turns the status into
    // YES, where the first test, without it, finds NO.
    mail.fieldNamed(u"pdcbEvent")->SetEditText("GC");
    mail.fieldNamed(u"pdckSatisfiesAutoPlanning")->SetEditText("1");
    mail.fieldNamed(u"pdckIsContactCallReport")->SetEditText("1");
    mail.fieldNamed(u"pdcbClassification")->SetEditText("VIS");
    // The six signs in the middle are the end of one field and the start of the next. The title
    // comes from the order, while the last two fields have no value for either contact.
    Type(mail, "noteBody", "$$$ContactFirstName$$$, be our $$$OrderPositionTitle$$$! $$$ContactPhone$$$$$$OrderID$$$");
    // Each person is listed with the fields that lack a value. After No nothing may have left, not
    // even to the first one.
    session.answers.expect("Carl Poe: ContactPhone, OrderID\rDora Poe: ContactPhone, OrderID", Answer::No);
    Click(mail, "Send");
    EXPECT_TRUE(server.taken().isEmpty());
    session.answers.expect("missing", Answer::Yes);
    Click(mail, "Send");
    ASSERT_EQ(server.taken().size(), 2);
    // After Yes the missing values are simply left empty, so no field name reaches the reader.
    EXPECT_EQ(readMail(server.taken()[1]).body.trimmed(), "Dora, be our Welder!");
    EXPECT_EQ(reached, QStringList({"00000003", "00000004"}));
    EXPECT_EQ(history("Contact_ID + Order_ID"), "0000000300000009|0000000400000009") << "it is read at the order, too";
    EXPECT_EQ(history("AutoPlanningStatus + SalesClassification"), "YESVIS|YESVIS");

    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) VALUES ('00000007', 'Ann', 'Lee') "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, Division_ID) "
                "VALUES ('00000011', '00000009', '00000007', '00000001', '00000002')");
    // Here the owner is an assignment, given without a prefix, and the entry in the employee's
    // history has to carry its key.
    OpenScreen({.screen = "EMAIL", .record = "00000007", .owner = "00000011", .detail = "ann@example.com", .context = "EM"});
    TBForm& toAnn = *g_wq.CurrentForm();
    toAnn.fieldNamed(u"notesubject")->SetEditText("Monday");
    Type(toAnn, "noteBody", "Come at eight");
    toAnn.fieldNamed(u"cbAddToHistory")->SetEditText("1");
    Click(toAnn, "Send");
    EXPECT_EQ(db1.ExecuteCommand("SELECT Assignment_ID FROM History WHERE Employee_ID = '00000007'"), "00000011");
}

// Nobody waits for it once for each of 500 people.
TEST_F(MessageComposer, DoesNotGoOnWithoutTheServer) {
    // A copy of the working account with a port where no server answers.
    MailAccount nowhere = server.account();
    nowhere.outgoing.port = 1;
    storeMailAccount(nowhere);
    TBForm& mail = compose("EMAIL", "00000003;00000004;00000005", "carl@example.com;dora@example.com;emil@example.com");
    Type(mail, "noteBody", "Hello");
    // One message for all of them, with the reason once after the last name. The form must then
    // still count three people, and the history must be empty.
    session.answers.expect("Emil Poe (emil@example.com)\rThe mail server");
    Click(mail, "Send");
    EXPECT_EQ(mail.windowTitle(), "Email All Selected - 3 Total");
    EXPECT_EQ(history("History_ID"), "");

    // The account is read when sending, so the form that is already open gets through with the new
    // one.
    storeMailAccount(server.account());
    Click(mail, "Send");
    EXPECT_EQ(server.taken().size(), 3);
}

TEST_F(MessageComposer, TellsWhatTheHistoryDoesNotHold) {
    TBForm& mail = compose("EMAIL", "00000003", "carl@example.com");
    mail.fieldNamed(u"cbAddToHistory")->SetEditText("1");
    Type(mail, "noteBody", "Hello");
    // Makes each insert into History fail. The mail has left by then and can't be called back, so
    // the user is told who is missing from the history, and the server still has the one mail.
    Define("CREATE TRIGGER History_Full ON History AFTER INSERT AS THROW 50000, 'The disk is full.', 1");
    session.answers.expect("are missing from the history:\r\rcarl@example.com");
    Click(mail, "Send");
    EXPECT_EQ(server.taken().size(), 1);
}

TEST_F(MessageComposer, TellsWhoHasNoAddress) {
    // With no address at all there is nobody to write to, and WriteTo says so itself.
    session.answers.expect("the email address is missing");
    WriteTo({{"00000003", ""}}, {.screen = "EMAIL", .context = "CT"});

    Configure(Key::SMSMaximumLength, "20");
    Configure(Key::SMSReplyTo, "office@example.com");
    // Set for the session and kept here for the file's name. The text expected below has no trace
    // of it, as a short message goes out without the signature.
    const QString signature = fieldSession().mailSignature = session.folder() + "/signature.txt";
    writeFile(signature, "Your agency"); // for mails
    // Carl's place in the addresses is empty, so the form is for Dora alone and names him in a
    // label.
    TBForm& sms = compose("SMS", "00000003;00000004", ";5550100@sms.example.com");
    EXPECT_EQ(sms.windowTitle(), "SMS Dora Poe");
    EXPECT_TRUE(sms.findChild<QLabel*>("LabelMissingEmailAddress")->text().endsWith("\nCarl Poe"));
    sms.fieldNamed(u"cbAddToHistory")->SetEditText("0");
    // The template is longer than the 20 characters set above.
    session.answers.expect("its end was cut off");
    sms.fieldNamed(u"qorcmbEmailTemplate")->SetEditText("Thank you for your order");
    Type(sms, "noteBody", "Call us today, please, or tomorrow");
    Click(sms, "Send");
    ASSERT_EQ(server.taken().size(), 1);
    EXPECT_TRUE(server.taken()[0].contains("Reply-To: office@example.com"));
    // Exactly 20 characters: "Call us today," has 14, the blank makes 15, and five letters of the
    // next word still fit.
    EXPECT_EQ(readMail(server.taken()[0]).body.trimmed(), "Call us today, pleas");
    EXPECT_EQ(history("History_ID"), "") << "nobody asked for it";
}
