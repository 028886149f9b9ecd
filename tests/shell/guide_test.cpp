/*
 * Checks the help that users read: which manual opens, how the tips of the day follow one another,
 * and whether the guide uses words and links that exist. The first two tests change the
 * application path, which outlives them, and set it back themselves. The last one opens no window;
 * it compares the pages of the guide with the text of the sources.
 */
#include "core/paths.h"
#include "database/logs.h"
#include "screens/help.h"
#include "shell/help/tips.h"
#include "support/files.h"
#include "support/session.h"
#include "support/windows.h"

#include <QDirIterator>
#include <QFile>
#include <QLabel>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QUrl>

namespace {

// A file that can't be read gives an empty text, so the checks on its content fail without a
// separate one here.
QString contentOf(const QString& fileName) {
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

} // namespace

// ShowManual is called five times under different settings. Three calls open something, in the
// order checked at the end, and two find no address and give the expected message.
TEST(Guide, OpensWithF1UntilTheOfficeHasItsOwn) {
    Session session;
    const Opened opened({"WEB"});
    SetApplicationPath(QStringLiteral(TEMPLATES));
    ShowManual();
    // The application path still leads to the guide here, so this shows that a configured address
    // goes before it.
    Configure(Key::UserManual, "https://guide.example.com");
    ShowManual();
    SetApplicationPath({});
    Configure(Key::UserManual, "");
    session.answers.expect("No address has been set up for the User Manual.");
    ShowManual();
    {
        // Set for this block only and put back at its end. Meanwhile the user's address stays
        // empty, so what opens can only come from the administrator's.
        const QScopedValueRollback desk(SERVER_ADMIN_LOGGING, QString("PC7/demo"));
        Configure(Key::AdministratorManual, "");
        session.answers.expect("No address has been set up for the Administrator Manual.");
        ShowManual();
        Configure(Key::AdministratorManual, "https://desk.example.com");
        ShowManual();
    }
    ASSERT_EQ(opened.size(), 3);
    EXPECT_TRUE(contentOf(QUrl(opened[0].record).toLocalFile()).contains("Your first day"));
    EXPECT_EQ(opened[1].record, "https://guide.example.com");
    EXPECT_EQ(opened[2].record, "https://desk.example.com") << "who administers has another";
}

TEST(Tips, FollowOneAnother) {
    Session session;
    const QTemporaryDir program;
    SetApplicationPath(program.path());
    // The second tip has an equals sign of its own: only the first one on a line parts the number
    // from the text.
    writeFile(program.filePath("Tips.ini"), "[Tips]\n1=F2 lists the choices\n2=F9 saves, F5 = reads again\n");
    ShowTipOfTheDay();
    const auto buttons = g_wq.CurrentForm()->findChildren<QPushButton*>();
    // A set, because either tip may come first. Two readings with a click after each must still
    // have met both.
    QSet<QString> read;
    for (int tip = 0; tip < 2; ++tip) {
        read += g_wq.CurrentForm()->findChild<QLabel*>("TipLbl")->text();
        (*std::ranges::find(buttons, QString("&Next Tip"), &QPushButton::text))->click();
    }
    EXPECT_EQ(read, (QSet<QString>{"F2 lists the choices", "F9 saves, F5 = reads again"}));
    EXPECT_TRUE(ShouldShowTipOfTheDay());
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE Object_ID = 'UT18'");
    // The rights have to be read again after the update, or the check below would ask the old
    // ones.
    QORSecurityManager.Initialize();
    EXPECT_FALSE(ShouldShowTipOfTheDay()) << "he may not see them";
    SetApplicationPath({});
}

// What it names between quotes stands on a screen, and its links lead somewhere.
TEST(Guide, SpeaksTheWordsOfTheScreens) {
    QString known;
    for (const char* folder : {SOURCES "/src", SOURCES "/server/schema/seed"})
        for (QDirIterator files(folder, {"*.cpp", "*.h", "*.sql", "*.ini"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();)
            known += contentOf(files.next());
    // Captions lose their shortcut marks and line breaks, so "&Next Tip" in the sources matches
    // "Next Tip" in the guide.
    known.remove(u'&').replace("<br>", " ").replace("\\n", " ");
    const QDir guide(TEMPLATES "/guide");
    int words = 0;
    for (const QString& page : guide.entryList({"*.html"})) {
        const QString text = contentOf(guide.filePath(page));
        static const QRegularExpression link("href=\"([^\"]+)\""), tag("<[^>]*>"), quoted("\"([^\"]+)\"");
        for (auto each = link.globalMatch(text); each.hasNext();) {
            const QString to = each.next().captured(1);
            // A link has to be a plain file name relative to the guide; one with an anchor after
            // it would be looked for as a file of that name.
            EXPECT_TRUE(guide.exists(to)) << page.toStdString() << ": " << to.toStdString();
        }
        // Tags go first, as the quotes around their attributes would otherwise count as words.
        for (auto each = quoted.globalMatch(QString(text).remove(tag)); each.hasNext(); ++words) {
            const QString word = each.next().captured(1);
            // The word must begin right after a quote in the sources but needn't end at one, so
            // the start of a longer caption is enough. Single quotes cover the SQL files.
            EXPECT_TRUE(known.contains('"' + word) || known.contains('\'' + word)) << page.toStdString() << ": " << word.toStdString();
        }
    }
    EXPECT_GT(words, 60);
}
