/*
 * Runs the calls to the time sheet, portal, job posting and mail services against servers played
 * inside the test, and checks both what was sent and what the user was told. The fixture supplies
 * three people and one PlayedService, whose address a test writes into the settings before it
 * calls. answer() sets the replies and forgets earlier requests, so a check of the requests covers
 * what came after it. Messages are announced before the call that shows them.
 */
#include "core/local_settings.h"
#include "database/outside_services.h"
#include "platform/mail_account.h"
#include "screens/mailing.h"
#include "screens/openers.h"
#include "screens/services/job_posting.h"
#include "screens/services/portal.h"
#include "screens/services/services.h"
#include "screens/services/time_sheet_service.h"
#include "screens/session/field_session.h"
#include "support/files.h"
#include "support/mail_servers.h"
#include "support/played_service.h"
#include "support/session.h"
#include "support/windows.h"

#include <QRegularExpression>

namespace {

class Services : public testing::Test {
protected:
    Services() {
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, InternetSMTPEmail, UserOwner, "
                    "Status) VALUES ('00000007', 'Ann', 'Lee', 'ann@x.org', 'demo', '1'), "
                    "('00000008', 'Bo', 'Day', NULL, 'demo', '1'), ('00000009', 'Cy', 'Poe', 'cy@x.org', 'demo', '1')");
        RegisterServices();
    }
    // TempBuddy is global: the address and key that one test sets would otherwise still be there
    // for the next.
    ~Services() override { TempBuddy = {}; }

    // What each request said, in order, behind the part that all have.
    QByteArrayList said(const char* from) const {
        // Each request is cut where the given text first occurs, so headers and the leading
        // parameters drop out. If it doesn't occur, indexOf gives -1 and mid returns the whole
        // request, which then shows up in the comparison.
        QByteArrayList all;
        for (const QByteArray& request : service.requests) all.append(request.mid(request.indexOf(from)));
        return all;
    }
    void answer(const QList<PlayedService::Answer>& answers) {
        service.answers = answers;
        service.requests.clear();
    }

    // Members are built before the constructor's body runs, and the INSERT there needs the
    // session's database.
    Session session;
    PlayedService service{{}};
};

TEST_F(Services, TheTimeSheetServiceHearsOfRecords) {
    TempBuddy.apiAddress = service.address("/hub");
    TempBuddy.hubKey = "k&1";
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('10000001', 'Ours') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('20000001', '10000001', 'Docks') "
                "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('30000001', '20000001', 'Di', 'Fox')");
    // A reply is chosen by a piece of text found in the request. "=" occurs in any of these posts,
    // so each of them is turned away with 503.
    answer({{"=", "down for repair", 503}});
    for (const auto& [kind, key, who] :
         {std::tuple{TQORContext::Contact, "30000001", "Contact - Di Fox"}, {TQORContext::Division, "20000001", "Division"}}) {
        session.answers.expect(QString(who) + " could not be sent to TempBuddy");
        UpdateTimeSheetService(kind, key);
    }
    // The more special reply has to come first: a request for 00000009 contains the provider's
    // parameters as well and would otherwise be taken. The %26 checks that an ampersand in the key
    // is encoded and doesn't end the parameter.
    answer({{"00000009", "down for repair", 503}, {"ProviderType=Calvane&ProviderKey=k%261&", "taken"}});
    UpdateTimeSheetService(TQORContext::Employee, "00000007");
    session.answers.expect("Employee - Cy Poe could not be sent to TempBuddy");
    UpdateTimeSheetService(TQORContext::Employee, "00000009");
    session.answers.expect("Employee could not be sent to TempBuddy. Bo Day has no e-mail address.");
    OpenScreen({.screen = "TEMPBUDDY", .owner = "00000008", .context = "EM"});
    session.answers.expect("The following employees were sent to TempBuddy \nAnn Lee\n\n"
                           "The following employees could not be sent to TempBuddy \nBo Day has no e-mail "
                           "address.\nCy Poe");
    OpenScreen({.screen = "TEMPBUDDY", .record = "00000007;00000008;00000009", .context = "EM"});
    session.answers.expect("Please select employee(s) to send to TempBuddy.");
    OpenScreen({.screen = "TEMPBUDDY", .context = "EM"});
    for (const auto& [key, told] : {std::pair{"00000007", "Ann Lee has been sent"}, {"00000009", "Cy Poe could not be sent"}}) {
        session.answers.expect(told);
        OpenScreen({.screen = "TEMPBUDDY", .owner = key, .context = "EM"});
    }
    const QByteArray who = "DataType=Candidate&EventType=Candidate", id = "&ParameterName=id&ParameterValue=0000000";
    // Six requests: two single updates, then 7 and 9 from the list of three, then 7 and 9 one by
    // one. UpdateTimeSheetService reports "Updated", the TEMPBUDDY screen "Created". Number 8 is
    // missing because nothing is sent for somebody without an address.
    EXPECT_EQ(said("DataType"), QByteArrayList({who + "Updated" + id + '7', who + "Updated" + id + '9', who + "Created" + id + '7',
                                                who + "Created" + id + '9', who + "Created" + id + '7', who + "Created" + id + '9'}));
}

TEST_F(Services, ThePortalWritesWelcomeLetters) {
    const auto send = [](const char* key, const char* mail, bool isNew = false) {
        return SendWelcomeLetter(TQORContext::Employee, "", mail, isNew, key);
    };
    Configure(Key::LinqoSite, "CALVANE"); // the portal reads this database
    // Here the letter is left as a row in PORTAL_LETTER. That no request went out besides is seen
    // from the empty list further down.
    EXPECT_TRUE(send("00000007", "ann@x.org"));
    EXPECT_EQ(db1.ExecuteCommand("SELECT Employee_ID FROM PORTAL_LETTER WHERE Site_ID IS NULL"), "00000007");

    Configure(Key::LinqoSite, "");
    Configure(Key::LinqoUtilityURL, qPrintable(service.address("/utility")));
    Configure(Key::LinqoUtilityPassword, "p1");
    Configure(Key::SendEmployeeWelcomeEmail, "No");
    // A letter that isn't wanted is no failure, so true comes back though nothing is sent. The
    // setting concerns new people alone: under the same "No" the next call, without isNew, does
    // send.
    EXPECT_TRUE(send("00000007", "ann@x.org", true)) << "not wanted for new people";
    EXPECT_TRUE(service.requests.isEmpty());
    answer({{"password=p1&option=candidate_welcome&candidate_id=00000007&email=ann%40x.org", "done"}});
    // The leading blank has to be trimmed, for the reply fits only an email parameter that starts
    // with the address.
    EXPECT_TRUE(send("00000007", " ann@x.org"));
    Configure(Key::SendEmployeeWelcomeEmail, "Yes");
    OpenScreen({.screen = "WELCOMELETTER", .owner = "00000007", .context = "EM"});
    EXPECT_EQ(service.requests.size(), 2);

    const struct {
        const char *key, *mail, *reason;
    } refused[] = {{"00000009", "cy@x.org", "No welcome letter sent.\r\rError: Failure before web post"},
                   {"00000007", " ", "Employee does not have a valid email address."},
                   {"00000001", "x@x.org", "User Owner for employee is not active."}};
    // The first is refused because no reply fits number 9, the second for a blank address, the
    // third for the state of the record's owner.
    for (const auto& [key, mail, reason] : refused) {
        session.answers.expect(reason);
        EXPECT_FALSE(send(key, mail));
    }
    Configure(Key::LinqoUtilityURL, "portal.example.com");
    session.answers.expect("Emails not sent.\r\rError: Invalid URL in system key Linqo\\UtilityURL");
    SendSupervisorEmails();
}

TEST_F(Services, TheJobPostingServiceShowsItsPagesToPublishers) {
    const Opened pages({"WEB"});
    // The conditions are met one after the other, so each message shows which is tested first: the
    // service's activation, then the user's right to publish.
    session.answers.expect("Data Frenzy is not activated in this database");
    OpenScreen({.screen = "DATAFRENZY"});
    Configure(Key::JobPosting, "Yes");
    Configure(Key::SiteURL, "https://jobs.example/");
    User.IsWebPublisher = false;
    session.answers.expect("User demo is not configured for web publishing");
    OpenScreen({.screen = "DATAFRENZY"});
    User.IsWebPublisher = true;
    User.DataFrenzyPassword = "a&b";
    OpenScreen({.screen = "DATAFRENZY"});
    ASSERT_EQ(pages.size(), 1);
    // The user name is joined with the branch, demo and CHI giving demo_CHI. The ampersand of the
    // password is encoded, or it would begin another parameter.
    EXPECT_EQ(pages[0].record, "https://jobs.example/Login.aspx?username=demo_CHI&password=a%26b");
}

TEST_F(Services, MailsTellWhoDidNotGetThem) {
    Mailing mails;
    EXPECT_FALSE(mails.TellFailures());
    QStringList people;
    // Failures are told grouped by their reason. These 17 share one, of which 15 are named and the
    // remaining 2 only counted.
    for (int i = 1; i <= 17; ++i) {
        people += QString("Person %1").arg(i);
        EXPECT_FALSE(mails.Send({}, " ", people.last()));
    }
    // The server is a temporary and ends with this statement, so the account leads to a port where
    // it no longer listens, and the three mails fail for a reason other than a missing address.
    storeMailAccount(OutgoingServer().account()); // which has gone again
    for (const char* name : {"Ann", "Bo", "Cy"}) EXPECT_FALSE(mails.Send({.subject = "Hello"}, "ann@x.org", name)) << name;
    session.answers.expect("The mail was not sent to:\r\r" + people.first(15).join('\r') +
                           "\r... and 2 more\rThere is no email address.\r\rAnn (ann@x.org)\rBo (ann@x.org)\rCy (ann@x.org)\r");
    EXPECT_TRUE(mails.TellFailures("Please call them."));
}

// A server that was lost once may be back; one that was lost twice isn't asked for everybody.
TEST_F(Services, MailsGiveUpWithALostServer) {
    const OutgoingServer server;
    const MailAccount here = server.account();
    MailAccount gone = here;
    gone.outgoing.port = 1;
    Mailing mails;
    QString sent;
    // One Mailing sends all five. The yes shows that a single loss is forgiven; the last no comes
    // although the server is there again, because by then it has been lost too often to be asked.
    for (const MailAccount& account : {gone, here, gone, gone, here}) {
        storeMailAccount(account);
        sent += mails.Send({.subject = "Hello"}, "ann@x.org", "Ann") ? "yes " : "no ";
    }
    EXPECT_EQ(sent, "no yes no no no ");
}

// The page, the pictures and the signature of his workstation. What a machine writes goes without them.
TEST_F(Services, MailsWearTheUsersStationery) {
    const std::pair<LocalSetting<const char*>, QString> stationery[]{{Local::MailTemplate, "page.html"},
                                                                     {Local::MailImage1, "leaf.png"},
                                                                     {Local::MailImage2, "seal.png"},
                                                                     {Local::MailSignature, "sig.htm"}};
    for (const auto& [setting, name] : stationery) {
        // The pictures get the same HTML as the page, since the mail is searched for their names
        // and not for their contents.
        writeFile(session.folder() + '/' + name, "<html><body>Words of " + name.toLatin1() + "</body></html>");
        StoreLocalConfig(setting, session.folder() + '/' + name);
    }
    PrepareFields();
    const OutgoingServer server;
    storeMailAccount(server.account());
    for (const auto wears : {Mailing::Stationery::Own, Mailing::Stationery::None}) {
        EXPECT_TRUE(Mailing(wears).Send({.subject = "Hello", .body = "Dear Bo"}, "bo@x.org"));
        const QByteArray mail = server.taken().last();
        // The template's words run straight into the body, while the signature begins on a line of
        // its own. The pictures are looked for by name in angle brackets, as a content id is
        // written.
        for (const char* part : {"Words of page.htmlDear Bo", "\nWords of sig.htm", "<leaf.png>", "<seal.png>"})
            EXPECT_EQ(mail.contains(part), wears == Mailing::Stationery::Own) << part;
    }
    // Local settings belong to the workstation and not to the session's database, so they are
    // emptied for the tests that follow.
    for (const auto& [setting, name] : stationery) StoreLocalConfig(setting, "");
}

// A user whose branch the service does not know yet: the branch goes first. What the service knows is kept.
TEST_F(Services, AUserOfTheJobPostingServiceComesAfterHisBranch) {
    session.answers.expect("Please enter a valid company code");
    EXPECT_FALSE(SyncUserToDataFrenzy("demo"));
    session.answers.expect("Please enter a valid company code");
    EXPECT_FALSE(SyncBranchToDataFrenzy("CHI"));
    Configure(Key::CompanyCode, "5");
    Configure(Key::ServiceURL, qPrintable(service.address("/admin.asmx")));
    Configure(Key::DefaultContactPassword, "default");
    Configure(Key::AccountName, "ours");
    Configure(Key::AccountPassword, "open");
    db1.Execute("UPDATE CFG_UserProfile SET First_Name = 'Dee', Last_Name = 'Moss' WHERE User_ID = 'demo' "
                "UPDATE CFG_BranchProfile SET Address1 = '1 Main St', Address2 = 'Floor 2'");
    // %1 stands in the opening and the closing tag, and replace fills both with the operation. An
    // empty %2 means that there was no error.
    const QByteArray done = "<a><%1Response><ErrorMessage>%2</ErrorMessage></%1Response></a>";
    const auto reply = [&](const char* operation, const char* error) {
        return PlayedService::Answer{QByteArray("<") + operation, QByteArray(done).replace("%1", operation).replace("%2", error)};
    };
    answer({reply("Branch_Add", "No such company")});
    session.answers.expect("Data Frenzy Error: No such company");
    EXPECT_FALSE(SyncUserToDataFrenzy("demo"));

    // The first call adds the branch and then the user. The second takes both for known and tries
    // an update, is told that the code doesn't exist, and adds the user again. The third updates
    // the branch, which makes five requests.
    answer({reply("Branch_Add", ""), reply("Contact_Add", ""), reply("Contact_Update", "Contact Code Does Not Exist."),
            reply("Branch_Update", "")});
    EXPECT_TRUE(SyncUserToDataFrenzy("demo"));
    // The user keeps the password he was first given: request 3, sent after this change, still
    // says "default".
    Configure(Key::DefaultContactPassword, "of later users");
    EXPECT_TRUE(SyncUserToDataFrenzy("demo"));
    EXPECT_TRUE(SyncBranchToDataFrenzy("CHI"));
    QByteArrayList operations;
    for (const QByteArray& request : service.requests)
        for (const char* operation : {"Branch_Add", "Branch_Update", "Contact_Add", "Contact_Update"})
            if (request.contains(QByteArray("<") + operation)) operations.append(operation);
    EXPECT_EQ(operations, QByteArrayList({"Branch_Add", "Contact_Add", "Contact_Update", "Contact_Add", "Branch_Update"}));
    const auto told = [&](int request) {
        QString text;
        // The prefix is dropped from the name: <ContactName>Dee Moss</ContactName> becomes
        // "Name=Dee Moss". That is why Code appears twice in request 3, for the branch and then
        // for the user.
        static const QRegularExpression value("<(Branch|Contact)(\\w+)>([^<]*)</");
        for (const auto& one : value.globalMatch(QString::fromUtf8(service.requests[request])))
            text += one.captured(2) + u'=' + one.captured(3) + u' ';
        return text.toStdString();
    };
    EXPECT_EQ(told(0), "Code=CHI Name=Chicago Loop Address1=1 Main St Address2=Floor 2 City=Chicago State=IL Country=US Zip=60606 ");
    EXPECT_EQ(told(3),
              "Code=CHI Code=demo Name=Dee Moss Title= Phone=3125550100 PhoneExt= Fax=3125550109 Email=dmeyer@example.com Type=CPR "
              "Username=demo_CHI Password=default ");
    EXPECT_TRUE(service.requests[0].contains("<Username>ours</Username><Password>open</Password><CompanyID>5</CompanyID>"))
        << service.requests[0].toStdString();
    // A branch that isn't in the database fails without a message.
    EXPECT_FALSE(SyncBranchToDataFrenzy("GONE"));
    // Only the answer that the code doesn't exist leads to another attempt by Contact_Add; a
    // different error is shown to the user and ends the call.
    answer({reply("Contact_Update", "Invalid email")});
    session.answers.expect("Data Frenzy Error: Invalid email");
    EXPECT_FALSE(SyncUserToDataFrenzy("demo"));
}

} // namespace
