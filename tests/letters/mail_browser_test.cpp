/*
 * Fills a mailbox on a test server and takes a résumé out of it by way of the mail browser, from
 * an attachment or from the body of the mail. Each import ends in the callback given to
 * OpenScreen, which notes the path of the file in one shared variable; the test then looks at its
 * name, place and content. At the end the server goes away while a browser is open.
 */
#include "controls/widgets/side_menu.h"
#include "letters/screens.h"
#include "platform/mail_account.h"
#include "screens/openers.h"
#include "support/mail_servers.h"
#include "support/person.h"
#include "support/session.h"
#include "support/shown.h"
#include "support/windows.h"

#include <QAction>
#include <QComboBox>
#include <QHeaderView>
#include <QPlainTextEdit>
#include <QTreeWidget>

// Somebody applied by mail: his résumé is taken out of it and overwrites nothing, whatever its name says.
TEST(MailBrowser, TakesAResumeOutOfAMail) {
    Session session;
    RegisterLetterScreens();
    {
        // Without a stored account the screen asks for one first. Turning that down must leave no
        // browser behind.
        const InNextDialog account([](QDialog& dialog) { dialog.reject(); });
        OpenScreen({.screen = "RESUMEFROMMAIL"});
        EXPECT_FALSE(g_wq.CurrentForm()) << "nobody has told where his mails are";
    }
    // Held by a pointer so that it can be shut down in the middle of the test.
    auto server = std::make_unique<IncomingServer>();
    // With Zoe's mail this makes 31, more than the 25 that are shown at first. Hers is stored last
    // and so is the most recent.
    for (int i = 0; i < 30; ++i) server->store("", "From: Old <old@example.com>\r\n\r\nNothing\r\n");
    // Both the subject and the file name try to climb out of their folder with "../", as either
    // can become the name of the file.
    server->store("", "From: Zoe <zoe@example.com>\r\nSubject: ../Application\r\nDate: Fri, 1 May 2026 10:00:00 +0000\r\n"
                      "Content-Type: multipart/mixed; boundary=x\r\n\r\n--x\r\n\r\nHere I am.\r\n--x\r\n"
                      "Content-Disposition: attachment; filename=\"../WORK.ini\"\r\n\r\nTen years at sea\r\n--x--\r\n");
    storeMailAccount(server->account(MailSecurity::Tls));

    // Each browser opened below writes here when something is imported.
    QString taken;
    const auto open = [&]() -> TBForm& {
        OpenScreen({.screen = "RESUMEFROMMAIL", .added = [&](const QString& file) { taken = file; }});
        return *g_wq.CurrentForm();
    };
    const auto list = [](TBForm& form, const char* name) { return form.findChild<QTreeWidget*>(name); };
    TBForm& browser = open();
    const QAction* import = browser.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Import as Resume");
    EXPECT_FALSE(import->isEnabled()) << "no mail is chosen";
    auto* folders = list(browser, "tvFolders");
    EXPECT_TRUE(folders->topLevelItem(0)->text(0).endsWith(" [31]")) << folders->topLevelItem(0)->text(0).toStdString();
    folders->setCurrentItem(folders->topLevelItem(0));
    auto* mails = list(browser, "lvEmails");
    ASSERT_EQ(mails->topLevelItemCount(), 25);
    EXPECT_EQ(mails->topLevelItem(0)->text(0), "Zoe");
    EXPECT_EQ(mails->topLevelItem(1)->text(1), "[subject missing]");
    mails->setCurrentItem(mails->topLevelItem(0));
    shoot(browser, "mail_browser");
    // The time of receipt is cut off from "| 20" to the end of its line, which leaves a blank
    // after the subject.
    EXPECT_EQ(Shown(browser).lines().join(u'\n').remove(QRegularExpression("\\| 20.*")),
              "Select Resume From Email\nEmail Attachments (double-click to select)\n../WORK.ini\nEmail Body, Here I am.\n"
              "From | Subject | Received\nZoe | ../Application \nOld | [subject missing] \n1\nINBOX [31]\n"
              "Number of most recent emails to display\nClose, Import as Resume, Help,");
    EXPECT_TRUE(import->isEnabled());
    // From a mail without an attachment to one with it, so both the file list and the text have to
    // follow the choice.
    for (const auto& [mail, files] : {std::pair(1, 0), {0, 1}}) {
        mails->setCurrentItem(mails->topLevelItem(mail));
        EXPECT_EQ(list(browser, "lvAttachments")->topLevelItemCount(), files) << "of this mail";
        EXPECT_EQ(browser.findChild<QPlainTextEdit*>("memoItem")->toPlainText().trimmed(), files ? "Here I am." : "Nothing");
    }
    auto& most = *browser.findChild<QComboBox*>("NumberOfItemsToShow");
    // The click lands on the first column's heading and sorts by sender, which puts Old before
    // Zoe.
    QTest::mouseClick(mails->header()->viewport(), Qt::LeftButton, {}, {20, 5});
    EXPECT_EQ(mails->topLevelItem(0)->text(0), "Old") << "by name";
    // Setting the text of a combo box doesn't emit activated(), which Qt keeps for the user's own
    // choice, so it is sent by hand. The list is then loaded anew, and the order by name and the
    // chosen mail are gone.
    most.setCurrentText("50");
    Q_EMIT most.activated(most.currentIndex());
    EXPECT_EQ(mails->topLevelItemCount(), 31);
    EXPECT_EQ(mails->topLevelItem(0)->text(0), "Zoe") << "the last one";
    EXPECT_EQ(browser.findChild<QPlainTextEdit*>("memoItem")->toPlainText(), "") << "none is chosen";
    mails->setCurrentItem(mails->topLevelItem(0));
    list(browser, "lvAttachments")->setCurrentItem(list(browser, "lvAttachments")->topLevelItem(0));
    Click(browser, "Import as Resume");
    // The path is stripped from the name, and the file is put in another folder than the user's
    // own.
    EXPECT_EQ(QFileInfo(taken).fileName(), "WORK.ini");
    EXPECT_NE(QFileInfo(taken).path() + '/', GetReadWritePathUser());
    QFile file(taken);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly) && file.readAll().trimmed() == "Ten years at sea");

    // The folder is remembered, but not the 50: there are 25 mails again.
    TBForm& again = open(); // in the folder that was used last
    ASSERT_EQ(list(again, "lvEmails")->topLevelItemCount(), 25);
    list(again, "lvEmails")->setCurrentItem(list(again, "lvEmails")->topLevelItem(0));
    // A double click on the text imports the body, which is named after the subject without its
    // "../".
    QTest::mouseDClick(again.findChild<QPlainTextEdit*>("memoItem")->viewport(), Qt::LeftButton);
    EXPECT_EQ(QFileInfo(taken).fileName(), "Application");

    // Ctrl+A takes the attachment, Ctrl+M the body, and Key_unknown means no key but activating
    // the row. The expected name differs from that of the import before it each time, so a path
    // left over from there would be noticed.
    for (const auto& [key, name] : {std::pair{Qt::Key_A, "WORK.ini"}, {Qt::Key_M, "Application"}, {Qt::Key_unknown, "WORK.ini"}}) {
        TBForm& third = open();
        list(third, "lvEmails")->setCurrentItem(list(third, "lvEmails")->topLevelItem(0));
        auto& files = *list(third, "lvAttachments");
        files.setCurrentItem(files.topLevelItem(0));
        Front(third);
        files.setFocus();
        key == Qt::Key_unknown ? Q_EMIT files.itemActivated(files.currentItem(), 0) : Press(key, Qt::ControlModifier);
        EXPECT_EQ(QFileInfo(taken).fileName(), name);
    }

    TBForm& last = open();
    list(last, "lvEmails")->setCurrentItem(list(last, "lvEmails")->topLevelItem(0));
    server.reset();
    taken.clear();
    // Choosing the item that is already current signals nothing. The second message can therefore
    // only come if the failure has dropped the choice.
    for (int tries = 0; tries < 2; ++tries) {
        session.answers.expect("The mail server localhost can't be used");
        list(last, "lvEmails")->setCurrentItem(list(last, "lvEmails")->topLevelItem(1));
        EXPECT_EQ(last.findChild<QPlainTextEdit*>("memoItem")->toPlainText(), "") << "that of another mail";
        EXPECT_FALSE(last.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Import as Resume")->isEnabled());
    }
    QTest::mouseDClick(last.findChild<QPlainTextEdit*>("memoItem")->viewport(), Qt::LeftButton);
    EXPECT_EQ(taken, "") << "there is none";
}
