/*
 * Tests mail from writing to reading: messages are composed and read back, sent to and fetched
 * from real local servers, handed to scripts that stand in for the desktop's mail programs, and
 * the user's account is stored and edited in its dialog. Many tests go in a circle, so what
 * composeMail writes is judged both by its raw bytes and by what readMail finds in it. Several
 * tests change state of the whole process, such as environment variables, the forced path or the
 * mail user, so they can't run side by side in one process, and the order of steps within them
 * matters.
 */
#include "platform/foreign_page.h"
#include "platform/mail_account.h"
#include "platform/mail_folders.h"
#include "platform/mime.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/mail_servers.h"

#include "core/paths.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QDialog>
#include <QElapsedTimer>
#include <QFile>
#include <QLineEdit>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QTextCursor>
#include <QTimer>

#include <sys/stat.h>

using testing::HasSubstr;
using testing::Not;

namespace {

// A temporary folder that can be called like a function: it writes the content under the name and
// returns the full path, so a test can create an attachment in the expression that uses it. The
// files go away with the object, so it has to live until the messages that hold such paths have
// been composed.
struct Files : QTemporaryDir {
    QString operator()(const QString& name, const QByteArray& content) const {
        writeFile(filePath(name), content);
        return filePath(name);
    }
};

// Turns the outcome of an action into text that can be compared: the text of the MailError, or
// "none" if nothing was thrown. An action that should fail but doesn't thus shows up as "none" in
// the test's output. Exceptions of other types are not caught here.
template <class F>
QString failure(F action) {
    try {
        action();
    } catch (const MailError& error) {
        return error.text;
    }
    return "none";
}

MailMessage toBob(const QString& subject = "Hello") {
    MailMessage message;
    message.to = {"bob@example.com"};
    message.subject = subject;
    return message;
}

} // namespace

TEST(Mail, WhatIsWrittenReadsBack) {
    const Files file;
    QByteArray binary;
    // The values are i * 7 modulo 256. As 7 and 256 have no common factor, 256 bytes in a row hold
    // each value once, among them zero, CR and LF, which would suffer if the file were treated as
    // text.
    for (int i = 0; i < 5000; ++i) binary += char(i * 7);
    MailMessage message = toBob("Résumé of Zoë Å. — a subject that is much longer than one line of a header may be 日本語");
    // Full of things that get lost on the way: a dot alone on its line ends a mail in SMTP, "From
    // " at the start of a line is altered by some mail stores, "=" and "_" have a meaning in
    // encoded text, and the last line is too long to stay in one piece.
    message.body = "Dear Bob_1,\n.\nprice = 5 € \nFrom here on " + QString(200, 'x') + "\n";
    // The empty path between the two files has to be passed over, so three entries give two files
    // below.
    message.attachments = {file("Zoë's résumé.pdf", binary), "", file("my \"notes\".txt", "plain")};
    message.to += "Lee, Carla <carla@example.com>";
    const QByteArray source = composeMail(message, "Ann \"Morgan\" Å <ann@example.com>");
    EXPECT_TRUE(source.contains("\r\n \"Lee, Carla\" <carla@example.com>\r\n")) << "or they are two";
    // Splitting at \n leaves the \r on the line, which is why a blank at its end is looked for as
    // " \r". The limit of 300 stays well below the 998 characters that mail allows in a line.
    for (const QByteArray& line : source.split('\n')) {
        EXPECT_LT(line.size(), 300) << line.toStdString();
        EXPECT_FALSE(line.endsWith(" \r")) << "servers take blanks away there: " << line.toStdString();
    }
    EXPECT_TRUE(source.contains("\r\nMessage-ID: <")) << "without one it counts as advertising";
    EXPECT_TRUE(source.contains("\r\nMIME-Version: 1.0\r\n")) << "or it is shown as it was sent";

    const ReceivedMail mail = readMail(source);
    EXPECT_EQ(mail.from, "Ann Morgan Å");
    EXPECT_EQ(mail.subject, message.subject);
    EXPECT_EQ(mail.body.trimmed(), message.body.trimmed());
    EXPECT_TRUE(mail.received.isValid() && std::abs(mail.received.secsTo(QDateTime::currentDateTime())) < 60);
    ASSERT_EQ(mail.files.size(), 2u);
    EXPECT_EQ(mail.files[0].name, "Zoë's résumé.pdf");
    EXPECT_EQ(mail.files[0].type, "application/pdf");
    EXPECT_EQ(mail.files[0].content.left(5000), binary);
    // The quotation marks are not kept: my "notes".txt comes back as my notes.txt.
    EXPECT_EQ(mail.files[1].name, "my notes.txt");
    EXPECT_EQ(mail.files[1].content.trimmed(), "plain");
}

TEST(Mail, UsesTheUsersStationery) {
    const Files file;
    MailMessage message = toBob();
    message.body = "1 < 2 <img src='/x'>\nand on"; // as a name that somebody gave himself
    message.signature = file("sig.htm", "<p>Ann, <i>Calvane</i></p>");
    // The text form of the signature lies beside sig.htm under the same base name, and a mail
    // without a template takes its "-Ann" from there. The bytes FF FE mark UTF-16 with the low
    // byte first. The length of 10 has to be given, because the text holds zero bytes and would
    // otherwise end at the first one.
    file("sig.txt", QByteArray("\xFF\xFE-\0A\0n\0n\0", 10));
    EXPECT_EQ(readMail(composeMail(message, "a@b.c")).body.trimmed(), "1 < 2 <img src='/x'>\nand on-Ann");

    message.backgrounds = {file("leaf one.png", "picture"), ""};
    EXPECT_EQ(readMail(composeMail(message, "a@b.c")).files.size(), 1u);
    // The template names its picture with %20 for the blank. The Content-ID has to be spelled in
    // the same way, or the page would not find the picture that is sent with it.
    message.htmlTemplate = file("page.html", "<html><BODY><img src='cid:leaf%20one.png'></BODY></html>");
    const QByteArray source = composeMail(message, "a@b.c");
    EXPECT_THAT(source.toStdString(), HasSubstr("1 &lt; 2 &lt;img src=3D'/x'&gt;"));
    EXPECT_LT(source.indexOf("text/plain"), source.indexOf("text/html")) << "who reads it sees the last part that his program knows";
    // Everything before text/html is the plain part. With a template it carries the words of
    // sig.htm without their tags, not the "-Ann" from sig.txt.
    EXPECT_THAT(source.left(source.indexOf("text/html")).toStdString(), HasSubstr("Ann, Calvane")) << "for who reads no pages";
    // This body is a page itself, so it goes in unescaped, unlike the "1 < 2 <img" above, which is
    // only text with angle brackets. It lands right before the closing tag, which is found
    // although the template writes it in capitals, and no signature comes between them.
    message.body = "<p>Our <b>page</b></p>";
    EXPECT_THAT(composeMail(message, "a@b.c").toStdString(), HasSubstr("<b>page</b></p> </BODY>"));
    EXPECT_THAT(source.toStdString(),
                HasSubstr("Content-Disposition: inline;\r\n filename=\"leaf%20one.png\"\r\nContent-ID: <leaf%20one.png>"));
    EXPECT_THAT(readMail(source).body.toStdString(), HasSubstr("Ann, Calvane"));
}

TEST(Mail, OpensNothingThatItNames) {
    const Files folder;
    const QString endless = folder.filePath("endless.css"); // whoever opens it waits for ever
    // Opening a pipe that has no writer blocks, so a reader that loads the style sheet shows as a
    // test that doesn't end, not as a failed expectation.
    ASSERT_EQ(mkfifo(qPrintable(endless), 0600), 0);
    const QByteArray sheet = QUrl::fromLocalFile(endless).toEncoded();
    const QByteArray page =
        "<html><head><link rel='stylesheet' type='text/css' href='" + sheet + "'/></head><body><p>Hello</p></body></html>";
    EXPECT_EQ(readMail("Content-Type: text/html\r\n\r\n" + page).body.trimmed(), "Hello");
}

// What lies too deep loses its looks, or it would take minutes. Tags that nobody closes make nothing deep.
TEST(Mail, ShowsLongPagesAsTheyAre) {
    // Tells by the weight of the word "Bob" whether the page kept its formatting after whatever
    // stands before it. If that counts as too deep, the word is still there but no longer bold.
    const auto isBold = [](const QString& before) {
        ForeignPage page(before + "<b>Bob</b>");
        const QTextCursor found = page.find("Bob");
        return !found.isNull() && found.charFormat().fontWeight() > QFont::Medium;
    };
    // The last entry turns into <i></i> in the pattern <%1>, a pair that is closed at once. The
    // others stay open 60 times in a row, which would be too deep if each one counted as a level.
    const QString unclosed = "area base br col hr img input link meta wbr dd dt li p td th tr option tbody tfoot thead i></i";
    for (const QString& tag : unclosed.split(u' ')) EXPECT_TRUE(isBold(QString("<%1>").arg(tag).repeated(60))) << tag.toStdString();
    // A "<" followed by a blank opens no tag and must not add to the depth.
    EXPECT_TRUE(isBold(QString("1 < 2 ").repeated(60)));
    // What counts is how many tags are open at the word: 49 are accepted and 60 are too many,
    // while 60 that were opened and closed again leave a depth of nothing.
    EXPECT_TRUE(isBold(QString("<div>").repeated(49)));
    EXPECT_FALSE(isBold(QString("<div>").repeated(60)));
    EXPECT_TRUE(isBold(QString("<div>").repeated(60) + QString("</div>").repeated(60)));
    // All of these have to come out as the same two words. The text of scripts and styles is left
    // out, even if it contains tags or a "<" of its own, a tag named inside a comment opens
    // nothing, and a script that is cut off or not closed takes the rest of the page with it.
    for (const char* page : {"Dear <b>Bob</b><img src='x.png'><script", "Dear <link rel='stylesheet' href='x.css'>Bob",
                             "<SCRIPT>if (a<b) c = '<p>';</SCRIPT>Dear Bob", "<style>p > b { color: red }</style>Dear Bob",
                             "<!-- <script> -->Dear Bob<!-- <i>", "<?xml version='1.0'?><!DOCTYPE html>Dear <b>Bob</b>",
                             "<script src='x.js'></script>Dear<LINK href=x></LINK> Bob<script>and so on"})
        EXPECT_EQ(ForeignPage(page).Text(), "Dear Bob") << page;
    // A "<" before a digit or a blank is text and stays. The one at the very end has nothing after
    // it and is dropped.
    EXPECT_EQ(ForeignPage("I <3 you: 1 < 2 and <b>so</b> on <").Text(), "I <3 you: 1 < 2 and so on ");
}

TEST(Mail, ReadsWhatOthersWrite) {
    // White space between two neighbouring encoded words doesn't count, so the blank in the name
    // comes from the "_" inside the first one. In the subject the two bytes of "ä" are spread over
    // two words, C3 in one and A4 in the next, so the bytes must be joined before they are
    // decoded. The boundary has a semicolon within its quotes, which must not end the parameter.
    const ReceivedMail mail = readMail("From: =?iso-8859-1?Q?J=F6rg_?=\r\n\t=?iso-8859-1?Q?Bl=E4ser?= <j@x.de>\r\n"
                                       "Subject: =?utf-8?B?w4RwZmVsIA==?= and =?utf-8?Q?B=C3?= =?utf-8?Q?=A4ren?=\r\n"
                                       "Date: Thu, 18 Jun 2026 09:00:00 -0500 (CDT)\r\n"
                                       "Content-Type: multipart/mixed;\r\n boundary=\"b;1\"\r\n\r\nignored\r\n--b;1\r\n"
                                       "Content-Type: text/html; charset=windows-1252\r\n\r\n<b>It\x92s</b> me<br>J.\r\n"
                                       "--b;1\r\nContent-Type: application/pdf; name*0*=utf-8''r%C3%A9; name*1=s.pdf\r\n"
                                       "Content-Transfer-Encoding: base64\r\n\r\nUERG\r\n--b;1--\r\nepilogue");
    EXPECT_EQ(mail.from, "Jörg Bläser");
    EXPECT_EQ(mail.subject, "Äpfel and Bären");
    // 09:00 at five hours behind UTC is 14:00 UTC. The "(CDT)" behind it is a remark that must not
    // disturb the reading.
    EXPECT_EQ(mail.received.toUTC(), QDateTime(QDate(2026, 6, 18), QTime(14, 0), Qt::UTC));
    EXPECT_EQ(mail.received.timeSpec(), Qt::LocalTime);
    EXPECT_EQ(mail.body, "It’s me\nJ.");
    ASSERT_EQ(mail.files.size(), 1u);
    // The name came in two numbered pieces, of which only the first is percent-encoded: "r%C3%A9"
    // gives "ré", and "s.pdf" is added as it is.
    EXPECT_EQ(mail.files[0].name, "rés.pdf");
    EXPECT_EQ(mail.files[0].content, "PDF");
}

// Whatever form it has, and with all that is sent along.
TEST(Mail, ReadsTheTextWhereItStands) {
    // Builds a multipart mail with bare \n as line ends. Parts within parts need a mark other than
    // the outer one. With "xy" inside "x" the inner lines begin with "--x" too, so a reader has to
    // compare the whole line to tell them apart.
    const auto parts = [](const char* kind, const QByteArrayList& all, const QByteArray& mark = "x") {
        return "Content-Type: multipart/" + QByteArray(kind) + "; boundary=" + mark + "\n\n--" + mark + '\n' +
               all.join("\n--" + mark + '\n') + "\n--" + mark + "--\n";
    };
    // Each piece brings its own headers. Those that begin with a line break have none, as the
    // empty line ends the headers at once. The "--" in the footer is text and must not be taken
    // for a boundary.
    const QByteArray plain = "\nDear Bob", page = "Content-Type: text/html\n\n<p>Dear <b>Bob</b><img src='x.png'></p>", blank = "\n \n",
                     file = "Content-Disposition: attachment; filename=Ann.pdf\n\nPDF", footer = "\n--\nThe list",
                     invitation = "Content-Type: text/calendar\n\nBEGIN:VCALENDAR";
    // On the right stands the body, then after bars the names of the files in the order found.
    // Alternatives give one text and not two, and a blank plain part gives way to the page. Parts
    // without a name get one, such as Inside.eml from the subject within or attachment1.png from
    // the type. Bytes without a usable charset are read as UTF-8 if they form it and otherwise as
    // Windows-1252, where 92 is an apostrophe.
    for (const auto& [mail, text] :
         {std::pair{plain, "Dear Bob"},
          {page, "Dear Bob"},
          {parts("alternative", {plain, page, invitation}), "Dear Bob"},
          {parts("alternative", {blank, page}), "Dear Bob"},
          {parts("alternative", {plain, parts("mixed", {page, file}, "y")}), "Dear Bob|Ann.pdf"},
          {parts("mixed", {parts("alternative", {plain, page}, "xy"), file}), "Dear Bob|Ann.pdf"},
          {parts("mixed", {plain, file, footer}), "Dear Bob\n--\nThe list|Ann.pdf"},
          {parts("mixed", {plain + '\n', footer}), "Dear Bob\n--\nThe list"},
          {parts("mixed", {plain, "Content-Type: message/rfc822\n\nSubject: Inside\n\nHello"}), "Dear Bob|Inside.eml"},
          {parts("mixed", {plain, "Content-Type: image/png\n\nPNG"}), "Dear Bob|attachment1.png"},
          {parts("mixed", {plain, "Content-Type: text/plain; name=notes.txt\n\nLate"}), "Dear Bob|notes.txt"},
          {parts("mixed", {plain, "Content-Disposition: inline; filename*=R%C3%A9sum%C3%A9.pdf\n\nPDF"}), "Dear Bob|Résumé.pdf"},
          {parts("mixed", {plain, "Content-Disposition: attachment; filename=\"Ann \\\"Bo\\\"; Lee.pdf\"\n\nPDF"}),
           "Dear Bob|Ann \"Bo\"; Lee.pdf"},
          {parts("mixed", {plain, "Content-Disposition: attachment; filename=a.EML\n\n" + parts("mixed", {plain, file}, "y")}),
           "Dear Bob|a.EML|Ann.pdf"}, // some programs call it just a file
          {parts("mixed", {plain, "Content-Type: message/rfc822; name=Application\n\n" + parts("mixed", {plain, file}, "y")}),
           "Dear Bob|Application|Ann.pdf"},
          {parts("mixed", {page, footer}), "Dear Bob\n--\nThe list"},
          {"Content-Type: text/html\n\n<header>Dear</header><section>Bob</section>", "Dear\nBob"},
          {"\nIt\x92s \x93 Zo\xEB \x94", "It’s “ Zoë ”"},
          {"\nIt’s Zoë", "It’s Zoë"},
          {"Content-Transfer-Encoding: quoted-printable\n\n1 = 1=20=3D =\n1", "1 = 1 = 1"},
          {"Content-Type: text/plain; charset=ISO-8859-1\n\n5 \x80", "5 €"},
          {"Content-Type: text/plain; charset=us-ascii\n\nIt’s Zoë", "It’s Zoë"},
          {"Content-Type: text/plain; charset=koi8-r\n\n\xE9\xD7\xC1\xCE", "Иван"},
          {"Content-Type: text/plain; charset=gb2312\n\n\xBC\xF2\xC0\xFA", "简历"}}) {
        // The sender is put in front of each case, so a mail that starts with a line break has
        // this single header. The backslash in the quoted name only protects the comma and is not
        // part of it.
        const ReceivedMail read = readMail("From: \"Lee\\, Ann\" <ann@example.com>\n" + mail);
        QStringList found{read.body.trimmed().replace(" \n", "\n")};
        for (const MailFile& one : read.files) found += one.name;
        EXPECT_EQ(found.join('|'), QString::fromUtf8(text)) << mail.constData();
        EXPECT_EQ(read.from, "Lee, Ann");
    }
    // Without a name the address itself has to serve as the sender.
    EXPECT_EQ(readMail("From: <ann@example.com>\n\nDear Bob").from, "ann@example.com");
}

TEST(Mail, IsKnownByItsHeaders) {
    // A line has 79 bytes, so 90 of them put about 7 KB before the header that matters. Looking at
    // a short beginning of the file would miss it.
    const QByteArray way = QByteArray("Received: from a.example.com by b.example.com; Fri, 1 May 2026 10:00:00 +0000\r\n").repeated(90);
    EXPECT_TRUE(isMail(way + "Message-ID: <1@example.com>\r\n\r\nDear Bob"));
    EXPECT_TRUE(isMail("X-Status2: 1\nMIME-Version: 1.0\n\nDear Bob"));
    // Here the Message-ID comes after the empty line and so belongs to the text. In the next case
    // the first line is no header at all, which rules out a mail whatever follows.
    EXPECT_FALSE(isMail("Name: Ann Lee\n\nMessage-ID: <1@example.com>\n"));
    EXPECT_FALSE(isMail("Ann Lee\nMIME-Version: 1.0\n"));
}

TEST(Mail, OffersWhatHangsOnAForwardedOne) {
    const Files file;
    MailMessage inside = toBob("Application"), outside = toBob("FW: Application"), again = toBob("FW: FW: Application");
    inside.body = "Here I am";
    inside.attachments = {file("Ann.pdf", "PDF"), file("photo.jpg", "JPG")};
    outside.attachments = {file("Application.eml", composeMail(inside, "ann@example.com"))};
    again.attachments = {file("FW.eml", composeMail(outside, "bob@example.com")), file("list.txt", "1")};
    QStringList names;
    // The files of a forwarded mail follow it directly, before the next file of the mail around
    // it. That is why list.txt, attached right after FW.eml, comes last.
    for (const MailFile& one : readMail(composeMail(again, "carla@example.com")).files) names.append(one.name);
    EXPECT_EQ(names.join('|'), "FW.eml|Application.eml|Ann.pdf|photo.jpg|list.txt");
}

TEST(Mail, DamagedMessagesGiveWhatTheyHold) {
    const Files file;
    MailMessage message = toBob();
    message.body = "text";
    message.attachments = {file("a.bin", "12345")};
    const QByteArray whole = composeMail(message, "a@b.c");
    // Tries the mail cut off at each length and with each single byte damaged. The XOR flips four
    // bits, so the byte does change: a line feed, 0A, becomes 5F, an underscore, and joins two
    // lines. Nothing is expected of the results, as the test is about readMail coming back without
    // a crash or an exception.
    for (qsizetype i = 0; i < whole.size(); ++i) {
        readMail(whole.left(i));
        QByteArray changed = whole;
        changed[i] = char(whole[i] ^ 0x55);
        readMail(changed);
    }
    // 500 parts, one inside the other, share the same mark and are never closed. Reading them must
    // come to an end without using up the stack.
    QByteArray nested;
    for (int i = 0; i < 500; ++i) nested += "Content-Type: multipart/mixed; boundary=x\r\n\r\n--x\r\n";
    readMail(nested);
}

TEST(Mail, SendsToEveryRecipientOrNone) {
    const OutgoingServer server;
    const MailAccount account = server.account();
    MailMessage message = toBob("Grüße");
    message.to << "Carla Ruiz <carla@example.com>";
    message.copies = {"dan@example.com;eve@example.com"}; // as it stands in her record
    message.replyTo = "office@example.com";
    // SMTP puts a second dot before a line that starts with one and takes it away on arrival. The
    // lone dot must not end the mail, and "..two" must keep both of its dots.
    message.body = "one\n.\n..two";
    sendMail(message, account);
    ASSERT_EQ(server.taken().size(), 1);
    const QByteArray taken = server.taken()[0];
    // The copies are recipients like the others, and the single entry with a semicolon has become
    // two addresses.
    EXPECT_TRUE(taken.startsWith("X-For: bob@example.com carla@example.com dan@example.com eve@example.com\r\n"));
    EXPECT_THAT(taken.toStdString(), HasSubstr("Return-Path: <ann@example.com>\r\n")) << "who hears of a failure";
    EXPECT_THAT(taken.toStdString(), HasSubstr("Reply-To: office@example.com\r\n"));
    EXPECT_EQ(readMail(taken).subject, "Grüße");
    EXPECT_EQ(readMail(taken).body.trimmed(), "one\n.\n..two");

    // Each case changes a copy of the message or account that was just sent without trouble, so
    // the reason it fails lies in that change.
    struct Case {
        const char* what;
        std::function<void(MailMessage&, MailAccount&)> change;
        const char* reason;
    };
    // The certificate case has to stay last. It changes neither copy but removes SSL_CERT_FILE
    // from the whole process, so a case after it would fail over the certificate and not for its
    // own reason. The bad address contains a line break, which would end the command to the server
    // and start another.
    const Case cases[] = {
        {"one recipient unknown", [](auto& m, auto&) { m.copies = {"refused@example.com"}; }, "refused@example.com: 550 no such mailbox"},
        {"one recipient busy", [](auto& m, auto&) { m.copies = {"busy@example.com"}; }, "busy@example.com: 450 try again"},
        {"advertising", [](auto& m, auto&) { m.copies = {"spam@example.com"}; }, "refuses this mail: 554 looks like spam"},
        {"no recipient", [](auto& m, auto&) { m.to = m.copies = {" "}; }, "no recipient"},
        {"bad address", [](auto& m, auto&) { m.to = {"a@b\r\nRCPT TO: c@d"}; }, "not a mail address"},
        {"attachment gone", [](auto& m, auto&) { m.attachments = {"/nowhere/invoice.pdf"}; }, "invoice.pdf"},
        {"wrong password", [](auto&, auto& a) { a.password = "guess"; }, "user name and password"},
        {"no server", [](auto&, auto& a) { a.outgoing.port = 1; }, "The mail server localhost can't be used"},
        {"certificate not trusted", [](auto&, auto&) { qunsetenv("SSL_CERT_FILE"); }, "certificate"},
    };
    for (const Case& one : cases) {
        MailMessage changed = message;
        MailAccount other = account;
        one.change(changed, other);
        EXPECT_THAT(failure([&] { sendMail(changed, other); }).toStdString(), HasSubstr(one.reason)) << one.what;
    }
    // Still the one mail from before the cases: a refused recipient keeps it from the accepted
    // ones as well.
    EXPECT_EQ(server.taken().size(), 1);
}

// As long as the server keeps it open.
TEST(Mail, ManyMailsTakeOneConnection) {
    const OutgoingServer server;
    for (int i = 0; i < 23; ++i) sendMail(toBob(QString::number(i)), server.account());
    std::set<QByteArray> peers;
    // The second line of a taken mail tells the connections apart, and the set keeps each one
    // once. Two for 23 mails means that a connection is used again, and the count of 23 that none
    // was lost or sent twice when it was replaced.
    for (const QByteArray& mail : server.taken()) peers.insert(mail.split('\n')[1]);
    EXPECT_EQ(server.taken().size(), 23);
    EXPECT_EQ(peers.size(), 2u);
}

TEST(Mail, StopsWaitingForASilentServer) {
    const OutgoingServer server;
    MailMessage message = toBob();
    message.to = {"silent@example.com"};
    int asked = 0;
    // sendMail asks this function while it waits and gives up when the answer is false. ++asked <
    // 10 holds for the first nine calls, so the tenth one stops it. The mail was not taken, as the
    // count of 1 after the next one shows.
    EXPECT_THROW(sendMail(message, server.account(), [&] { return ++asked < 10; }), MailStopped);
    sendMail(toBob(), server.account());
    EXPECT_EQ(server.taken().size(), 1);
    message.to = {"slow@example.com"}; // it has the mail, and nobody knows whether it passes it on
    // The answer turns false once the server holds two mails, so the wait ends after delivery but
    // before the confirmation. This needs an exception other than MailStopped, since a caller who
    // simply sent the mail again might deliver it twice.
    EXPECT_THROW(sendMail(message, server.account(), [&] { return server.taken().size() < 2; }), MailUnconfirmed);
    QElapsedTimer time;
    time.start();
    // If it did wait for the slow server, the function would turn false after 30 seconds and the
    // call would end with an exception.
    sendMail(toBob(), server.account(), [&] { return time.elapsed() < 30'000; }); // it waits for no answer that is still to come
    EXPECT_EQ(server.taken().size(), 3);
}

TEST(Mail, ShowsInTheUsersMailProgram) {
    const Files file;
    const auto program = [&](const QString& name, const QByteArray& script) { writeProgram(file.filePath(name), script); };
    const auto seen = [&](const QString& name) {
        QFile result(file.filePath(name));
        return result.open(QIODevice::ReadOnly) ? QString::fromUtf8(result.readAll()) : QString();
    };
    // The scripts write down what they are given in a file beside them. A bar after each argument
    // shows where one ends, so blanks, line breaks and characters special to a shell can be
    // checked. RESULT sets the exit code, which is 0 without it, and MAILER decides which program
    // is named as the user's own.
    program("xdg-email", "printf '%s|' \"$@\" > \"$0.seen\"\nexit ${RESULT:-0}\n");
    program("xdg-mime", "echo $MAILER.desktop\n");
    program("thunderbird", "cat \"$1\" > \"$0.seen\"\n");
    const QByteArray path = qgetenv("PATH");
    // In front of the old path, so that these scripts are found before installed programs of the
    // same name.
    qputenv("PATH", file.path().toLocal8Bit() + ':' + path);
    MailMessage message = toBob("It's; $HOME");
    message.body = "Line\nand line";
    message.attachments = {file("a b.txt", "")};
    message.to = {"bob@example.com;eve@example.com"};
    showMail(message);
    EXPECT_THAT(seen("xdg-email.seen").toStdString(), HasSubstr("|bob@example.com|eve@example.com|"));
    // Within quotes the semicolon belongs to the name and separates nothing. The bare address is
    // handed over, without the name.
    message.to = {"\"Lee; Bob\" <bob@example.com>"};
    showMail(message);
    EXPECT_EQ(seen("xdg-email.seen"),
              "--utf8|--subject|It's; $HOME|--body|Line\nand line|--attach|" + file.filePath("a b.txt") + "|bob@example.com|");

    message.replyTo = "r&d+office@example.com";
    message.htmlTemplate = file("page.html", "<h1>Calvane</h1>");
    showMail(message);
    // The address for replies travels in a mailto link. There "&" would begin the next field and
    // "+" may be read as a blank, so they have to be written as %26 and %2B.
    EXPECT_THAT(seen("xdg-email.seen").toStdString(), HasSubstr("mailto:bob@example.com?reply-to=r%26d%2Boffice@example.com"));
    EXPECT_THAT(seen("xdg-email.seen").toStdString(), Not(HasSubstr("|bob@example.com|"))) << "he gets it once";
    qputenv("MAILER", "thunderbird");
    showMail(message);
    // For this program the mail is handed over as a file, which can hold what a link can't: the
    // page as well as the address for replies.
    const std::string draft = seen("thunderbird.seen").toStdString();
    for (const char* part : {"X-Unsent: 1", "Reply-To: r&d+office@example.com", "<h1>Calvane</h1>", "a b.txt"})
        EXPECT_THAT(draft, HasSubstr(part));
    MailMessage onlyReplies = message, onlyPage = message;
    onlyReplies.htmlTemplate.clear();
    onlyPage.replyTo.clear();
    // Either of the two on its own is reason enough for a draft file. The record of the call
    // before has to be removed, or its old content would satisfy the expectation even if the
    // program was not started.
    for (const MailMessage& one : {onlyReplies, onlyPage}) {
        QFile::remove(file.filePath("thunderbird.seen"));
        showMail(one);
        EXPECT_THAT(seen("thunderbird.seen").toStdString(), HasSubstr("X-Unsent: 1")) << "no link says that";
    }

    qputenv("RESULT", "3");
    EXPECT_THAT(failure([&] { showMail(toBob()); }).toStdString(), HasSubstr("can't be opened"));
    qunsetenv("RESULT");
    qunsetenv("MAILER");
    QFile::remove(file.filePath("xdg-email"));
    // The old path is left out here, or an installed xdg-email would be found in place of the
    // script just removed.
    qputenv("PATH", file.path().toLocal8Bit());
    EXPECT_THAT(failure([&] { showMail(toBob()); }).toStdString(), HasSubstr("can't be opened")) << "there is none";
    qputenv("PATH", path);
}

TEST(MailAccount, IsOneUsersAndKeepsThePasswordSealed) {
    const Files folder;
    SetForcedPath(folder.path());
    EXPECT_TRUE(storedMailAccount().outgoing.name.isEmpty());
    EXPECT_EQ(storedMailAccount().outgoing.security, MailSecurity::StartTls);
    EXPECT_EQ(storedMailAccount().incoming.security, MailSecurity::Tls) << "nobody's mails are read on their way";
    // The incoming server is given by name alone and keeps its defaults for the rest. The password
    // contains "=" and ";", which have a meaning in INI files and must survive being stored.
    storeMailAccount({"ann@x.org", {"smtp.x.org", 465, MailSecurity::Tls}, {"imap.x.org"}, "ann", "pass=word;"});
    const MailAccount account = storedMailAccount();
    EXPECT_EQ(account.outgoing.name, "smtp.x.org");
    EXPECT_EQ(account.outgoing.port, 465);
    EXPECT_EQ(account.outgoing.security, MailSecurity::Tls);
    EXPECT_EQ(account.password, "pass=word;");
    EXPECT_EQ(account.incoming.name, "imap.x.org");
    QFile file(WorkIniFile());
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    // The file is read as it is, without the functions that open the password, to see that it
    // doesn't stand there in plain text.
    EXPECT_THAT(file.readAll().toStdString(), Not(HasSubstr("pass=word")));

    // The second user gets the address passed here, but neither the servers nor the password of
    // the first one.
    setMailUser("bob", "Bob <bob@x.org>"); // at the same workstation
    EXPECT_EQ(storedMailAccount().address, "Bob <bob@x.org>");
    EXPECT_TRUE(storedMailAccount().outgoing.name.isEmpty());
    // User and path outlive the test, so both are set back for the tests that follow.
    setMailUser({}, {});
    SetForcedPath({});
}

TEST(MailAccount, IsStoredWhenItCanSend) {
    const Files folder;
    SetForcedPath(folder.path());
    Heard heard;
    // One entry for each time the dialog is confirmed. "ann" is refused as an address, the second
    // entry is accepted but the server is missing, and the third supplies it, with blanks around
    // it that must not be stored.
    QStringList lines{"ann", "ann@example.com", " mail.example.com "};
    QTimer typing;
    // editMailAccount doesn't return until its dialog is closed, so the typing has to come from a
    // timer that runs meanwhile. As long as no dialog is open it does nothing and uses up no line.
    typing.callOnTimeout([&] {
        auto* const dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog) return;
        const QString line = lines.takeFirst();
        auto* const field = dialog->findChildren<QLineEdit*>()[line.contains("mail.") ? 1 : 0];
        field->setText(line);
        QTest::keyClick(field, Qt::Key_Return);
    });
    typing.start(5);
    EXPECT_TRUE(editMailAccount(nullptr));
    EXPECT_EQ(heard.texts, QStringList({"\"ann\" is not a mail address.", "Please enter the outgoing server."}));
    EXPECT_EQ(storedMailAccount().address, "ann@example.com");
    EXPECT_EQ(storedMailAccount().outgoing.name, "mail.example.com");
    // All lines are used up by now. If the timer went on, it would take a line from the empty list
    // at the next dialog.
    typing.stop();
    QStringList shown;
    // Has to be set up before the call that opens the dialog, and runs once that waits for events.
    QTimer::singleShot(0, [&] {
        QWidget* const dialog = QApplication::activeModalWidget();
        const auto fields = dialog->findChildren<QLineEdit*>();
        for (const QLineEdit* field : fields) shown += field->text();
        EXPECT_EQ(dialog->focusWidget(), fields[1]) << "his address is there";
        fields[0]->setText("bob@example.com");
        for (QPushButton* button : dialog->findChildren<QPushButton*>())
            if (button->text().contains("Cancel")) button->click();
        EXPECT_FALSE(dialog->isVisible());
        // Ends the call below even if Cancel was not found or didn't work, so that the test fails
        // and doesn't hang.
        dialog->close();
    });
    EXPECT_FALSE(editMailAccount(nullptr));
    EXPECT_EQ(shown.mid(0, 2), QStringList({"ann@example.com", "mail.example.com"}));
    EXPECT_EQ(storedMailAccount().address, "ann@example.com");
    // Puts the account into one line of text, so that a single comparison shows whether any of
    // these values has changed.
    const auto stored = [] {
        const MailAccount all = storedMailAccount();
        QStringList text{all.address, all.user, all.password};
        for (const MailServer& one : {all.outgoing, all.incoming})
            text += QString("%1:%2/%3").arg(one.name).arg(one.port).arg(int(one.security));
        return text.join(' ');
    };
    // Both kinds of security are the opposite of the defaults, which are StartTls for outgoing and
    // Tls for incoming mail. If the dialog fell back to a default when it stores, the comparison
    // would show it.
    storeMailAccount({"ann@x.org", {"smtp.x.org", 465, MailSecurity::Tls}, {"imap.x.org", 143, MailSecurity::StartTls}, "ann", "word"});
    const QString before = stored();
    QTimer::singleShot(0, [&] {
        QWidget* const dialog = QApplication::activeModalWidget();
        EXPECT_EQ(dialog->findChildren<QLineEdit*>().last()->echoMode(), QLineEdit::Password);
        QTest::keyClick(dialog->focusWidget(), Qt::Key_Return);
    });
    EXPECT_TRUE(editMailAccount(nullptr));
    EXPECT_EQ(stored(), before);
    SetForcedPath({});
}

TEST(MailFolders, BrowsesAServer) {
    IncomingServer server;
    for (int i = 1; i <= 130; ++i)
        server.store("",
                     "From: Bob <bob@x.org>\r\nSubject: No " + QByteArray::number(i) + "\r\n\r\nBody " + QByteArray::number(i) + "\r\n");
    // IMAP servers write letters beyond ASCII in a form of their own, here "&AOk-" for "é", and
    // the dot separates the levels. Mail is stored only in the lower folder, yet the one above it
    // has to appear in the tree as well.
    server.store(".R&AOk-sum&AOk-s.2026 \"new\"", "From: c@x.org\r\nSubject: =?utf-8?Q?R=C3=A9sum=C3=A9?=\r\n\r\nhere");
    const auto mail = mailOnServer(server.account(MailSecurity::Tls));
    const auto folders = mail->folders();
    ASSERT_EQ(folders.size(), 2u);
    EXPECT_EQ(folders[0].name, "INBOX");
    EXPECT_EQ(folders[0].count, 130);
    EXPECT_EQ(folders[1].name, "Résumés");
    ASSERT_EQ(folders[1].folders.size(), 1u);
    EXPECT_EQ(folders[1].folders[0].name, "2026 \"new\"");

    // The newest mails come first and the number limits them: 25 out of 130 run from 130 down to
    // 106. A limit of 0, as used below, gives them all.
    const auto last = mail->messages(folders[0].id, 25);
    ASSERT_EQ(last.size(), 25u);
    EXPECT_EQ(last[0].subject, "No 130");
    EXPECT_EQ(last[24].subject, "No 106");
    EXPECT_EQ(last[0].from, "Bob");
    EXPECT_TRUE(last[0].received.isValid());
    EXPECT_EQ(last[0].received.timeSpec(), Qt::LocalTime) << "as the clock on the wall, not the server's";
    EXPECT_EQ(mail->messages(folders[0].id, 0).size(), 130u);
    // last[1] is the second newest, number 129. It is fetched by its id, not by its place in the
    // list.
    EXPECT_EQ(mail->message(folders[0].id, last[1].id).body.trimmed(), "Body 129");

    // Folders are addressed by id, because the name is made for display and holds just the last
    // level.
    const QString below = folders[1].folders[0].id;
    const auto resumes = mail->messages(below, 25);
    ASSERT_EQ(resumes.size(), 1u);
    EXPECT_EQ(resumes[0].subject, "Résumé");
    EXPECT_EQ(mail->message(below, resumes[0].id).body.trimmed(), "here");

    for (const auto security : {MailSecurity::None, MailSecurity::StartTls})
        EXPECT_EQ(mailOnServer(server.account(security))->folders().size(), 2u);
    MailAccount wrong = server.account(MailSecurity::StartTls);
    wrong.password = "guess";
    EXPECT_THAT(failure([&] { mailOnServer(wrong)->folders(); }).toStdString(), HasSubstr("user name and password"));
    // Comes last because the certificate is no longer trusted in this process from here on, and
    // encrypted connections fail.
    qunsetenv("SSL_CERT_FILE");
    EXPECT_THAT(failure([&] { mailOnServer(server.account(MailSecurity::Tls))->folders(); }).toStdString(), HasSubstr("certificate"));
}
