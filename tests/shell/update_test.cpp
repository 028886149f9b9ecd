/*
 * Runs UpdateCalvane against a session database that names the lowest and highest build allowed
 * and may hold an installer with its MD5 digest. A test writes the limits, stores the installer,
 * arms a click for the coming dialog and only then makes the call, which does not return before
 * that dialog is answered. The first argument is true for a login and false for somebody at work;
 * a true result means that the user may not go on with this build. The tests also look at what
 * clients share: the lock file named after the running build, and the downloaded file.
 */
#include "core/constants.h"
#include "core/system_facts.h"
#include "screens/session/command_line.h"
#include "shell/updates/update_client.h"
#include "support/files.h"
#include "support/session.h"
#include "support/windows.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QDialog>
#include <QDir>
#include <QFile>
#include <QLabel>
#include <QListWidget>
#include <QLockFile>
#include <QProcess>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QStandardPaths>
#include <QTest>
#include <QTimer>

#include <algorithm>

namespace {

class Updates : public testing::Test {
protected:
    // 27-Z9 is newer than this build, whichever it is.
    void builds(const char* minimum, const char* maximum) {
        // Both limits are changed with UPDATE, which adds no rows, so the two keys must already be
        // in the session's database.
        for (const auto& [key, build] : {std::pair("BuildMin", minimum), std::pair("BuildMax", maximum)})
            db1.Execute(QString("UPDATE QORSysConfig SET ValueString = '%1' WHERE ConfigKey = 'Calvane\\%2'").arg(build, key));
    }
    void store(const QByteArray& digest) {
        // The digest is a parameter so that a test can store good bytes under a checksum that does
        // not fit them.
        db1.ExecuteWith("INSERT INTO QORSysWorkstationFiles (OSFileName, MD5Checksum, BinaryImage) VALUES (?, ?, ?)",
                        {QString("27-Z9SETUP.EXE"), QString::fromLatin1(digest), {installer, true}});
    }
    // Clicks in the dialog that says that a new build is needed.
    void answer(const char* button) {
        // The dialog runs inside the call under test, so the click has to come from a timer armed
        // beforehand. It looks every 10 ms and belongs to qApp, because it must outlive this
        // method.
        auto* timer = new QTimer(qApp);
        // Cleared on arming, so that a later true proves that this dialog came, not an earlier
        // one.
        asked = false;
        QObject::connect(timer, &QTimer::timeout, timer, [=, this] {
            for (QWidget* window : QApplication::topLevelWidgets())
                if (auto* found = window->findChild<QPushButton*>(button); found && window->isVisible()) {
                    if (!window->isActiveWindow()) return window->activateWindow(); // first it gets the keyboard
                    // This code runs within the timer's own signal, so the timer may only be
                    // deleted later, when control is back in the event loop.
                    timer->deleteLater();
                    asked = true;
                    // Text and focus are noted before the click, which can close the dialog and
                    // take both away.
                    said = found->text();
                    keyboard = window->focusWidget()->objectName();
                    found->click();
                    return;
                }
        });
        timer->start(10);
    }
    void SetUp() override { Configure(Key::UpdaterEnabled, "Yes"); }
    // The body runs before the members are destroyed, so a download still under way is cancelled
    // while the session exists. The application path is global and would otherwise reach the next
    // test.
    ~Updates() override {
        CancelDownload();
        SetApplicationPath({});
    }

    Session session;
    bool asked = false;
    QString said;     // on that button
    QString keyboard; // the button that Enter would have pressed
    // 50007 bytes in all. The tail differs from the rest, so that pieces put together in the wrong
    // order change the digest.
    QByteArray installer = QByteArray(50000, 'x') + "the end";
    QString downloaded = GetReadWritePathUser() + "27-Z9SETUP.EXE";
    // Members are initialized in the order of their declaration, so this has to stay below
    // installer.
    QByteArray digest = QCryptographicHash::hash(installer, QCryptographicHash::Md5).toHex().toUpper();
};

} // namespace

TEST_F(Updates, TellWhichBuildsMayWork) {
    struct {
        const char *minimum, *maximum, *message;
    } cases[] = {
        {gCalvaneBuild.data(), "27-Z9", nullptr},
        {"27-Z9", "27-Z9", "made build 27-Z9 the one"},
        {"27-A1", "27-A2", "a build between 27-A1 and 27-A2"},
        {"28-S8", "28-S8", "'Lintor' database using a 'Quova' workstation"},
    };
    // A null message stands for a build within the limits: nothing is asked and the result is
    // false. Equal limits are told as one build and different ones as a range, while 28-S8 brings
    // a message about the kind of database instead.
    for (const auto& [minimum, maximum, message] : cases) {
        builds(minimum, maximum);
        if (message) session.answers.expect(message);
        EXPECT_EQ(UpdateCalvane(true, db1), message != nullptr) << minimum;
    }
    builds("27-Z9", "27-Z9");
    store(digest);
    {
        // The installer is already stored, so only this option can be what prevents the download.
        // The old value comes back at the end of the block.
        const QScopedValueRollback none(CLOptions.ForceNoUpdates, true);
        session.answers.expect("made build 27-Z9 the one");
        EXPECT_TRUE(UpdateCalvane(true, db1)) << "and fetches nothing";
    }
    builds(gCalvaneBuild.data(), "27-Z9");
    // Without the procedure the status report fails and two messages follow, yet the build is
    // within the limits and the login goes on.
    Define("DROP PROCEDURE QORWKS_CLIENT_UPDATER_STATUS");
    session.answers.expect("QORWKS_CLIENT_UPDATER_STATUS");
    session.answers.expect("Invalid database for this version of Calvane");
    EXPECT_FALSE(UpdateCalvane(true, db1)) << "it is no reason to keep anybody out";
}

TEST_F(Updates, ARequiredOneIsFetchedCheckedAndHandedToTheInstaller) {
    QTemporaryDir program;
    SetApplicationPath(program.path());
    // The arguments go to another name first and are then renamed, so whoever sees the file
    // "started" can read all of it.
    writeProgram(program.filePath("upd.exe"), "echo \"$@\" > started.new; mv started.new started\n");

    builds("27-Z9", "27-Z9");
    store(digest);
    answer("btnQuit");
    EXPECT_FALSE(UpdateCalvane(false, db1)) << "the user may finish what he is doing";
    EXPECT_EQ(said, "Let me finish what I'm doing");
    EXPECT_EQ(keyboard, "btnQuit") << "he may be typing";
    // The temporary lock is released at the end of this statement, so the look itself does not
    // stand in the way of the next call.
    EXPECT_TRUE(QLockFile(GetReadWritePathUser() + "Calvane Updating " + gCalvaneBuild + ".lock").tryLock()) << "another window may go on";
    answer("btnInstall");
    EXPECT_TRUE(UpdateCalvane(false, db1));
    QFile started(GetReadWritePathUser() + "started");
    // The installer is a process of its own and may write its file after UpdateCalvane has
    // returned.
    ASSERT_TRUE(QTest::qWaitFor([&] { return started.exists(); }));
    ASSERT_TRUE(started.open(QIODevice::ReadOnly));
    const QByteArray told = started.readAll();
    // echo puts blanks between the arguments and ends the line, so this ending means that the new
    // build is the last argument.
    EXPECT_TRUE(told.contains("--DLFILE=27-Z9SETUP.EXE") && told.endsWith(" 27-Z9\n")) << told.constData();
    EXPECT_TRUE(QFile::exists(downloaded));
}

TEST_F(Updates, AQuietOneHurriesOnceItIsRequired) {
    const QTemporaryDir program;
    SetApplicationPath(program.path());
    writeProgram(program.filePath("upd.exe"), "");
    builds(gCalvaneBuild.data(), "27-Z9");
    store(digest);
    // With so long a wait the quiet download is still unfinished when the file is looked for
    // below; the last test sets 0 to let it run through.
    Configure(Key::UpdaterWait, "60000");
    EXPECT_FALSE(UpdateCalvane(true, db1));
    EXPECT_FALSE(UpdateCalvane(false, db1)) << "it goes on";
    EXPECT_FALSE(QFile::exists(downloaded));
    // The same build now becomes the lowest allowed while its download is under way. The next call
    // must return with the file complete, in spite of the wait.
    builds("27-Z9", "27-Z9");
    answer("btnInstall");
    EXPECT_TRUE(UpdateCalvane(false, db1));
    EXPECT_TRUE(QFile::exists(downloaded));
    EXPECT_FALSE(QLockFile(GetReadWritePathUser() + "Calvane Updating " + gCalvaneBuild + ".lock").tryLock()) << "nobody else fetches it";
}

TEST_F(Updates, WaitForOtherClientsAndHideNothingThatTheyAsk) {
    const QTemporaryDir program;
    SetApplicationPath(program.path());
    // A copy of sleep under the client's name, in the client's directory, passes for a second
    // running client. It ends by itself after 20 seconds.
    QFile::copy(QStandardPaths::findExecutable("sleep"), program.filePath("calvane-quova"));
    QProcess other;
    other.start(program.filePath("calvane-quova"), {"20"});
    ASSERT_TRUE(other.waitForStarted());
    const QTemporaryDir elsewhere; // another installation may go on, and another program
    QProcess foreign, tool;
    // One has the right name in another directory, the other the right directory but another name.
    // Only a process that matches in both counts, hence one entry in the list below.
    for (const auto& [process, path] : {std::pair(&foreign, elsewhere.filePath("calvane-quova")), {&tool, program.filePath("tool")}}) {
        QFile::copy(QStandardPaths::findExecutable("sleep"), path);
        process->start(path, {"20"});
        ASSERT_TRUE(process->waitForStarted());
    }
    builds("27-Z9", "27-Z9");
    store(digest);
    answer("btnInstall");
    // The -1 also marks that the dialog has not been seen yet, so the first block in the timer
    // runs only once.
    int above = -1, others = 0; // of the windows, while the others are asked
    QTimer watch;
    // UpdateCalvane does not return while this dialog is open, so the checks run from a timer in
    // the dialog's own event loop.
    QObject::connect(&watch, &QTimer::timeout, &watch, [&] {
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog || dialog->windowTitle() != u"Applications Must Be Closed") return;
        const auto buttons = dialog->findChildren<QPushButton*>();
        const auto button = [&](const char* caption) { return *std::ranges::find(buttons, QString(caption), &QPushButton::text); };
        auto* list = dialog->findChild<QListWidget*>();
        if (above < 0) {
            // Counts the visible windows that stay on top. One of them could cover a question that
            // another client asks before it closes, so there must be none.
            above = int(std::ranges::count_if(QApplication::topLevelWidgets(), [](const QWidget* one) {
                return one->isVisible() && one->windowFlags().testFlag(Qt::WindowStaysOnTopHint);
            }));
            others = list->count();
            EXPECT_FALSE(button("Continue")->isEnabled());
            EXPECT_EQ(dialog->focusWidget(), button("Cancel"));
            // With the focus on the list, Enter goes to the default button, so it matters that
            // this is Cancel.
            list->setFocus();
            EXPECT_TRUE(button("Cancel")->isDefault()) << "Enter ends nobody's work";
            button("Close &All")->click();
        }
        // Closing the others takes time. Until Continue is enabled, each tick ends here and the
        // next one looks again.
        if (!button("Continue")->isEnabled()) return;
        EXPECT_EQ(dialog->focusWidget(), button("Continue"));
        EXPECT_TRUE(list->isHidden());
        EXPECT_EQ(list->count(), 0);
        EXPECT_TRUE(dialog->findChild<QLabel*>()->text().startsWith("All dependent applications have been closed"));
        EXPECT_FALSE(button("Close &All")->isEnabled());
        // The watch stops and the next click is armed before Cancel is pressed, since the dialog
        // with btnQuit can follow within the same call.
        watch.stop();
        answer("btnQuit");
        button("Cancel")->click();
    });
    watch.start(10);
    EXPECT_FALSE(UpdateCalvane(false, db1));
    EXPECT_EQ(above, 0);
    EXPECT_EQ(others, 1);
    // QProcess reports a program ended by a signal as CrashExit; a sleep that had run its 20
    // seconds would give NormalExit.
    EXPECT_EQ(other.exitStatus(), QProcess::CrashExit) << "it was told to";
    for (QProcess* process : {&foreign, &tool}) {
        EXPECT_EQ(process->state(), QProcess::Running);
        process->kill();
        process->waitForFinished();
    }
}

TEST_F(Updates, APackageManagersProgramIsLeftToIt) {
    SetApplicationPath("/usr/lib/calvane-quova");
    // Under /usr/lib the user only gets a message and nothing is fetched. Under /usr/local/lib,
    // further down, the usual dialog comes.
    builds("27-Z9", "27-Z9");
    store(digest);
    session.answers.expect("Contact your System Administrator for instructions");
    EXPECT_TRUE(UpdateCalvane(true, db1));
    EXPECT_FALSE(QFile::exists(downloaded));
    SetApplicationPath("/usr/local/lib/calvane-quova");
    answer("btnQuit");
    // Quitting gives true here and false for somebody at work, because at a login there is nothing
    // to finish.
    EXPECT_TRUE(UpdateCalvane(true, db1));
    EXPECT_EQ(said, "Quit without logging in");
    EXPECT_EQ(keyboard, "btnInstall");
}

// All sessions of a terminal server run one program.
TEST_F(Updates, ATerminalServerChangesAtOnceOrNotYet) {
    const QTemporaryDir shared;
    // The lock is looked for in this folder below, so sessions with the same temporary folder see
    // each other's lock.
    qputenv("TMPDIR", shared.path().toLocal8Bit());
    DebugCitrix = true;
    Configure(Key::UpdaterEnabledCitrix, "Yes");
    store(digest);
    builds(gCalvaneBuild.data(), "27-Z9");
    EXPECT_FALSE(UpdateCalvane(true, db1));
    EXPECT_FALSE(LeaveToInstaller());
    EXPECT_TRUE(QLockFile(shared.filePath("Calvane Updating " + gCalvaneBuild + ".lock")).tryLock()) << "others may log in, too";
    builds("27-A1", "27-Z9");
    answer("btnQuit");
    EXPECT_TRUE(UpdateCalvane(true, db1));
    EXPECT_TRUE(asked) << "nothing is fetched behind everybody";
    builds("27-Z9", "27-Z9");
    {
        // While another session holds the lock, the dialog offers btnExit. The lock goes at the
        // end of the block, and the dialog after it has btnQuit again.
        QLockFile otherSession(shared.filePath("Calvane Updating " + gCalvaneBuild + ".lock"));
        ASSERT_TRUE(otherSession.tryLock());
        answer("btnExit");
        EXPECT_TRUE(UpdateCalvane(true, db1));
        EXPECT_TRUE(asked);
        session.answers.expect("upd.exe");
        EXPECT_TRUE(LeaveToInstaller()) << "or its installer, which is missing here";
    }
    answer("btnQuit");
    EXPECT_TRUE(UpdateCalvane(true, db1));
    // The first pass forbids updates by the option alone. The second clears the option and turns
    // the setting off, so each is tested without the other.
    for (const bool workstation : {true, false}) { // or the whole office
        CLOptions.ForceNoCitrixUpdates = workstation;
        if (!workstation) Configure(Key::UpdaterEnabledCitrix, "No");
        session.answers.expect("Contact your System Administrator for instructions");
        EXPECT_TRUE(UpdateCalvane(true, db1));
    }
    // Both this flag and the variable belong to the whole process and would change the tests that
    // follow.
    DebugCitrix = false;
    qunsetenv("TMPDIR");
}

TEST_F(Updates, ADamagedOneNeverRuns) {
    builds("27-Z9", "27-Z9");
    // It has the length of an MD5 digest but does not fit the installer, so the download succeeds
    // and the check after it fails.
    store(QByteArray(32, '0'));
    answer("btnInstall");
    session.answers.expect("Automatic update failure");
    EXPECT_TRUE(UpdateCalvane(true, db1));
    EXPECT_FALSE(QFile::exists(downloaded));
    // The same failure as above, but for somebody at work: the result turns from true to false.
    answer("btnInstall");
    session.answers.expect("Automatic update failure");
    EXPECT_FALSE(UpdateCalvane(false, db1)) << "who is at work goes on";
    session.answers.expect("Automatic update failure");
    EXPECT_FALSE(VerifyDownload(downloaded + ".missing", db1));
    db1.Execute("UPDATE QORSysWorkstationFiles SET BinaryImage = NULL");
    // The second pass shows that a failed download leaves nothing behind that keeps the next
    // attempt from starting.
    for (int attempt = 0; attempt < 2; ++attempt) {
        answer("btnInstall");
        session.answers.expect("The update could not be downloaded.");
        EXPECT_TRUE(UpdateCalvane(true, db1));
    }
}

TEST_F(Updates, OthersComeQuietlyAndGoOnAfterABreak) {
    builds(gCalvaneBuild.data(), "27-Z9");
    store(digest);
    Configure(Key::UpdaterWait, "0");
    QDir().mkpath(GetReadWritePathUser());
    // The first 30000 of 50007 bytes are there already. That is 59.99 percent, cut to the 59 that
    // the history must show for the resumed download.
    writeFile(downloaded + ".TMP", installer.left(30000));
    EXPECT_FALSE(UpdateCalvane(true, db1));
    ASSERT_TRUE(QTest::qWaitFor([&] { return QFile::exists(downloaded); }, 100000));
    EXPECT_TRUE(VerifyDownload(downloaded, db1));
    // The percent sign inside a step is a wildcard of LIKE as well, so anything may stand between
    // RESUME and (59.
    for (const char* step : {": RESUME%(59%)", ": COMPLETE"})
        EXPECT_SOON(!db1.Query(QString("SELECT SQLCommand FROM HISTORY_SYSTEM_SM WHERE SQLCommand LIKE '%%1%'").arg(step)).isEmpty());
    EXPECT_SOON(QLockFile(GetReadWritePathUser() + "Calvane Updating " + gCalvaneBuild + ".lock").tryLock()) << "others may install it";
}
