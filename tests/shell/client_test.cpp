/*
 * Runs the whole program inside the test process and checks what its users meet from login to end.
 * Client::run waits until a main window is visible, lets the test work in it, closes it and gives
 * back the exit code of RunClient. Messages are queued with answers.expect before the step that
 * brings them, while real dialogs are handled by timers or InNextDialog, set up before the call
 * that blocks. db1, User, CLOptions and Trusted are global, so a test that connects by itself to
 * prepare the database disconnects before the next run. The OrderlyEnd tests need no login and use
 * small windows of their own.
 */
#include "controls/captions/screen_labels.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/code_lists.h"
#include "core/deferred_command.h"
#include "core/enciphered_ini.h"
#include "core/handler.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/paths.h"
#include "core/screen_table.h"
#include "core/sql.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "platform/end_request.h"
#include "platform/mail_account.h"
#include "screens/forms/form.h"
#include "screens/lists/lookup_list.h"
#include "screens/message_dialog.h"
#include "screens/openers.h"
#include "screens/records/recent_orders.h"
#include "screens/session/command_line.h"
#include "screens/session/login_form.h"
#include "screens/session/user.h"
#include "shell/client.h"
#include "shell/help/error_report.h"
#include "shell/login/auto_login.h"
#include "shell/main_window/main_window.h"
#include "shell/main_window/orderly_end.h"
#include "support/days.h"
#include "support/files.h"
#include "support/mail_servers.h"
#include "support/own_programs.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"
#include "timeslips/entry/slip_entry.h"

#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QCryptographicHash>
#include <QFile>
#include <QImage>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QTimer>

#include <csignal>
#include <filesystem>
#include <fstream>

namespace {

// The program, started as ./run starts it.
class Client : public testing::Test {
protected:
    // The program in its place fails with a nonzero code, so handing mail to the desktop ends
    // alike on every computer.
    Client() { programs.Add("xdg-email", "exit 3"); } // whatever this computer has
    // The options in more stand behind the usual ones, and tests that repeat one, such as
    // -PASSWORD, rely on the later one counting. RunClient blocks, therefore atWork is called from
    // a timer inside its event loop. If no main window comes up, atWork isn't called and only the
    // exit code tells what happened.
    int run(const QStringList& more = {}, const std::function<void(TeDesk2&)>& atWork = {}) {
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, &look, [&] {
            for (QWidget* widget : QApplication::topLevelWidgets())
                if (auto* window = qobject_cast<TeDesk2*>(widget); window && window->isVisible()) {
                    // Stopped before the work begins, because the work runs event loops of its
                    // own, in which the timer would start it a second time.
                    look.stop();
                    if (atWork) runHandler([&] { atWork(*window); });
                    window->close();
                    return; // others of the list may have gone
                }
        });
        look.start(20);
        const QStringList usual{"-USER=demo", "-PASSWORD=demo", "-DSN=" + QString::fromStdString(database.source()),
                                "-RWPATH=" + folder.path()};
        const int code = RunClient(usual + more);
        // Both are global and outlive RunClient; without this the next run would start with the
        // folder and login of this one.
        SetForcedPath({});
        Trusted = {};
        return code;
    }
    // Reads the file anew, so it gives what the program has written by then. A run with another
    // -RWPATH isn't seen here.
    QString setting(const char* section, const char* key) const {
        return TIniFile(folder.filePath("Calvane/WORK.ini")).ReadString(section, key);
    }

    // Database and folder last for the whole test, so a second run finds what the first one left
    // in them.
    TestDatabase database;
    QTemporaryDir folder;
    const OwnPrograms programs;
    Answers answers;
};

// A screen that asks about its changes when it closes.
class Unsaved : public TBForm {
    void FormCreate() override { setWindowTitle("Unsaved"); }
    // Yes and No both let it close; Cancel alone keeps it open, and with it the main window.
    bool FormCloseQuery() override { return Message5185() != SaveAnswer::Cancel; }
};

} // namespace

TEST_F(Client, OpensTheDemoDatabaseAndAScreenAndEndsCleanly) {
    // Its source is given behind that of the fixture, whose own database this run doesn't touch.
    const TestDatabase demo(TestDatabase::Content::Demo);
    const int code = run({"-DSN=" + QString::fromStdString(demo.source())}, [](TeDesk2& window) {
        EXPECT_EQ(User.Name, "Dana Meyer");
        EXPECT_EQ(User.DataBaseVersion, db1.ExecuteCommand("SELECT BuildVersionSQL FROM CFG_CONFIGURATION")) << "as \"About\" says";
        EXPECT_FALSE(IOS("CodeGeoState").codes.empty()) << "a workstation without code tables fetches them";
        EXPECT_GT(window.findChild<QTabWidget*>()->count(), 3);

        auto* menu = window.findChild<TQORSmoothMenu*>("mnuUser");
        menu->SubItemByCaption("Customer", "Find")->trigger();
        auto* lookup = window.findChild<TvwL*>();
        ASSERT_TRUE(lookup);
        EXPECT_TRUE(lookup->isVisible());
        lookup->findChild<QLineEdit*>()->setText("b");
        lookup->findChild<QPushButton*>()->click();
        EXPECT_GT(lookup->viewGridSQL().GetRowCount(), 0);

        OpenScreen({.screen = "EM01", .record = "00000001"});
        for (auto* button : window.findChildren<QPushButton*>())
            if (button->text() == "Home") {
                TBForm* record = g_wq.CurrentForm();
                // The screen must not cover the main window's top row, or Home could not be
                // reached.
                EXPECT_GT(record->y(), button->mapToGlobal(button->rect().bottomLeft()).y());
                button->click();
                for (const TBForm* form : g_wq.forms()) EXPECT_EQ(form->isMinimized(), !form->IsDocked());
                // Home minimizes the screens that aren't docked and leaves the focus in the box
                // that names them; the cast relies on that.
                auto& screens = *qobject_cast<QComboBox*>(window.focusWidget());
                screens.setCurrentIndex(screens.findText(record->windowTitle()));
                // Setting the index in code doesn't emit activated, which Qt keeps for a choice
                // made by the user.
                Q_EMIT screens.activated(screens.currentIndex());
                EXPECT_FALSE(record->isMinimized());
                auto& pages = *window.findChild<QTabWidget*>();
                pages.setCurrentIndex(0);
                QTest::keyClick(&screens, Qt::Key_Tab, Qt::ControlModifier);
                EXPECT_EQ(pages.currentIndex(), 1) << "from the menus, too";
                // Collects what would be opened on the web. F1 in the main window, F1 in the
                // record and the Help command make the three that are counted below.
                const Opened manual({"WEB"});
                Configure(Key::UserManual, "https://guide.example.com");
                for (QWidget* where : std::initializer_list<QWidget*>{&window, record}) QTest::keyClick(where, Qt::Key_F1);
                window.findChild<TQORSmoothMenu*>("mnuAdmin")->MenuItemByCaption("Help")->trigger();
                EXPECT_EQ(manual.size(), 3);
            }
    });
    EXPECT_EQ(code, 0);
    EXPECT_FALSE(db1.Active());
    // The name was given as \"demo\" and is stored in capitals.
    EXPECT_EQ(setting("Login", "LastUser"), "DEMO");
}

// An office's server is far away: what a session needs to know is asked together, and once.
TEST_F(Client, AsksLittleOfTheServerAtEachLogin) {
    run(); // fetches the code tables
    // The log goes on growing over both runs; what stands behind this index belongs to the second
    // one.
    const qsizetype before = InternalLog().size();
    run({}, [&](TeDesk2&) {
        // Lets work that the login has posted for later run as well, so that its statements are
        // counted too.
        QCoreApplication::processEvents();
        const QStringList statements = InternalLog().mid(before).filter(">  command [");
        EXPECT_LE(statements.size(), 25) << statements.join(u'\n').toStdString();
    });
}

// The steps go from a wrong password to a damaged file, each leaving the database worse than
// before. The damage has to come last, since nothing can be read after it.
TEST_F(Client, SaysWhyNobodyCanLogIn) {
    answers.expect("check your username, password");
    EXPECT_EQ(run({"-PASSWORD=wrong"}), 1);
    answers.expect("check your username, password");
    EXPECT_EQ(run({"-DSN=No such source"}), 1);

    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    db1.Execute("UPDATE CFG_UserProfile SET Active = 0 WHERE User_ID = 'ANNA'");
    db1.SetActive(false);
    answers.expect("which is not permitted.\r\n\rError:  Trusted user names are not allowed");
    EXPECT_EQ(run({"-USER=ANNA"}), 1);
    {
        // Lives only in this block; in a later run it would go on filling in login dialogs.
        QTimer typing; // the same in the dialog, which waits for another user then
        int logins = 0;
        QObject::connect(&typing, &QTimer::timeout, &typing, [&logins] {
            auto* login = dynamic_cast<TLoginForm*>(QApplication::activeModalWidget());
            if (!login) return;
            // The first time logins is 0 and ANNA, now inactive, is refused. The dialog stays, the
            // next tick finds it again and enters demo, so the run ends with 0.
            login->SetUserName(logins++ == 0 ? "ANNA" : "demo");
            login->SetPassword("demo");
            ClickButton(*login, "btnOK");
        });
        typing.start(20);
        answers.expect("either inactive or does not exist");
        EXPECT_EQ(run({"-USER=", "-PASSWORD="}), 0);
    }

    // As far as office.sql comes when it is stopped by the first module that it makes.
    std::ifstream file(TestDatabase::build() / "server/schema/office.sql");
    const std::string script{std::istreambuf_iterator<char>(file), {}};
    // The part replayed starts at the configuration table and ends with the batch that holds the
    // first WHILE @Number after it.
    const std::size_t begun = script.find("IF OBJECT_ID('CFG_Configuration'"),
                      end = script.find("\nGO\n", script.find("WHILE @Number", begun));
    db1.DSNConnect(QString::fromStdString(database.source()), "sa", "demo");
    // Each round sends one batch without its GO line, as GO separates batches and isn't a
    // statement. The separator has four characters, so the next batch starts at next + 4. After
    // the last batch at is end + 4 and the loop stops.
    for (std::size_t at = begun; at < end;) {
        const std::size_t next = script.find("\nGO\n", at);
        db1.Execute(QString::fromStdString(script.substr(at, next - at)));
        at = next + 4;
    }
    db1.SetActive(false);
    answers.expect("being brought up to date");
    EXPECT_EQ(run(), 1);

    // Zeros replace four blocks of 4096 bytes, from byte 4096 to 20479. The first block stays as
    // it was.
    std::fstream damaged(database.file(), std::ios::in | std::ios::out | std::ios::binary);
    damaged.seekp(4096).write(std::string(4 * 4096, '\0').c_str(), 4 * 4096); // its catalogue: nothing more can be asked
    damaged.close();
    answers.expect("login to the database.\r\n\rError:  The database file is damaged"); // no word of a password
    EXPECT_EQ(run(), 1);
}

// One wrong word in the key of the login mode keeps everybody out but those who can correct it.
TEST_F(Client, LetsAdministratorsInWhateverTheLoginModeSays) {
    for (const auto& [mode, refusal] :
         {std::pair{"WINDOWS", "Invalid Security\\LoginMode config key [WINDOWS]"},
          {"TRUSTED", "via Windows Active Directory.\r\n\r\nPlease conact your system administrator for assistance.\r\n\r"
                      "Error:  Invalid login mode for Security\\LoginMode config key [TRUSTED]"},
          {"ENCRYPTED", "This database requires encrypted passwords"}}) {
        // Connected anew in each round, since the run before has closed the connection.
        db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
        StoreSetting("Security\\LoginMode", mode);
        db1.SetActive(false);
        answers.expect(refusal);
        EXPECT_EQ(run({"-USER=ANNA"}), 1);
    }
    // The key still holds ENCRYPTED, the last of the three, and demo gets in with his plain
    // password all the same.
    EXPECT_EQ(run(), 0);
}

// The server holds no password that somebody types, and what a command line gives is encrypted already.
TEST_F(Client, EncryptsTypedPasswordsWhereTheOfficeWantsIt) {
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    StoreSetting("Security\\LoginMode", "ENCRYPTED");
    // Setting the password of another user needs the administrator's connection.
    db1.ConnectSADSN(QString::fromStdString(database.source()), "demo");
    // The server is given the encrypted form, as a client in this mode would send it. What ANNA
    // types is still Sesame1.
    db1.ExecuteWith("EXECUTE sp_password NULL, ?, 'ANNA'", {EncryptPassword("Sesame1")});
    db1.SetActive(false);
    const auto isAnna = [](TeDesk2&) { EXPECT_EQ(User.ID, "ANNA"); };
    // The option says that the password on the command line is encrypted already. The same option
    // with the plain one is refused two lines on.
    EXPECT_EQ(run({"-USER=ANNA", "--ENCRYPTPASSWORD", "-PASSWORD=" + EncryptPassword("Sesame1")}, isAnna), 0);
    answers.expect("The login password is being encrypted.");
    EXPECT_EQ(run({"-USER=ANNA", "--ENCRYPTPASSWORD", "-PASSWORD=Sesame1"}), 1);
    // Here the plain password is typed and the box ticked, so the dialog has to do the encrypting.
    const InNextDialog login([](QDialog& dialog) {
        auto& form = dynamic_cast<TLoginForm&>(dialog);
        form.SetPassword("Sesame1");
        ClickButton(form, "chkEncrypt1");
        ClickButton(form, "btnOK");
    });
    EXPECT_EQ(run({"-USER=ANNA", "-PASSWORD="}, isAnna), 0);
    // The administrator gets as far as the question about his profile with his plain password.
    // Answering No ends the run with 1.
    const InNextDialog owner([](QDialog& dialog) { // whose password no client has stored
        dynamic_cast<TLoginForm&>(dialog).SetPassword("demo");
        ClickButton(dialog, "btnOK");
    });
    answers.expect("SA account does not exist", Answer::No);
    EXPECT_EQ(run({"-USER=sa", "--ENCRYPTPASSWORD", "-PASSWORD="}), 1);
}

// Who is known by his Windows login works with the rights of the role that he comes with.
TEST_F(Client, GivesWindowsLoginsWhatTheirRoleHas) {
    // The server \"(local)\" finds its databases by name in the folder calvane under
    // XDG_DATA_HOME. The fixture's file is copied there as Office.db, so the options name server,
    // database and role, as in \"(local):Office:SALES\".
    const QString data = folder.filePath("data");
    QDir().mkpath(data + "/calvane");
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    StoreSetting("Security\\LoginMode", "MIXED");
    // Read now from the role, to be compared with the group that the login gets in the running
    // program.
    const QString group = db1.ExecuteCommand("SELECT ScreenGroupKey FROM USERROLE WHERE UserRoleKey = 'SALES'");
    db1.SetActive(false);
    ASSERT_TRUE(QFile::copy(QString::fromStdString(database.file()), data + "/calvane/Office.db"));
    // Kept for the end of the test, because the variable belongs to the whole process and not to
    // one run.
    const QByteArray usual = qgetenv("XDG_DATA_HOME");
    qputenv("XDG_DATA_HOME", data.toUtf8());
    const QString login = folder.filePath("login.dat");
    EXPECT_EQ(run({"-TRUSTED=(local):Office:SALES", "-AUTOLOGIN=" + login},
                  [&](TeDesk2& window) {
                      // An open screen is enough to refuse a change of login. It goes at the end
                      // of this function, before the window is closed.
                      TBForm open;
                      open.Open();
                      answers.expect("before you can change\rthe database or role");
                      window.findChild<TQORSmoothMenu*>("mnuAdmin")->MenuItemByCaption("Login as New User")->trigger();
                      EXPECT_EQ(db1.ExecuteCommand("SELECT GroupName FROM SecurityGroupMember WHERE User_ID = dbo.LoginUser()"), group);
                      EXPECT_EQ(User.ID, NetworkUserName().toUpper());
                      EXPECT_EQ(User.DataSourceName, Trusted.DSN());
                  }),
              0);
    EXPECT_FALSE(QFile::exists(login)) << "there is no password to remember";
    answers.expect("may not take the role NOBODY");
    EXPECT_EQ(run({"-TRUSTED=(local):Office:NOBODY"}), 1);
    answers.expect("Database 'Nowhere' does not exist.");
    EXPECT_EQ(run({"-TRUSTED=(local):Nowhere:SALES"}), 1);
    // The profile is made in the fixture's database and the file is then copied over Office.db, as
    // that copy is the one the run reads.
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    db1.ExecuteWith("INSERT INTO CFG_UserProfile (User_ID, Active) VALUES (?, 0)", {NetworkUserName().toUpper()});
    db1.SetActive(false);
    std::filesystem::copy_file(database.file(), (data + "/calvane/Office.db").toStdString(),
                               std::filesystem::copy_options::overwrite_existing);
    answers.expect("this domain login problem.\r\n\rError:  " + NetworkUserName().toUpper() + " has no active profile");
    EXPECT_EQ(run({"-TRUSTED=(local):Office:SALES"}), 1);
    const InNextDialog groups([](QDialog& dialog) { dialog.reject(); }); // he is in none
    answers.expect("Unable to connect with trusted login.");
    EXPECT_EQ(run({"-USER=", "-DOTRUSTED"}), 1);
    // A null value means that the variable wasn't set; setting it to an empty text would not be
    // the same.
    usual.isNull() ? qunsetenv("XDG_DATA_HOME") : qputenv("XDG_DATA_HOME", usual);
}

TEST_F(Client, WorksWithFilesThatAreDamagedOrCannotBeWritten) {
    QDir().mkpath(folder.filePath("Calvane"));
    // An unclosed section, a null byte and bytes that aren't valid UTF-8 stand before a sound
    // section. The literal keeps its full length, where a plain C string would end at the null
    // byte.
    writeFile(folder.filePath("Calvane/WORK.ini"), QByteArrayLiteral("[SystemConfig\nAlarm\0\xff\xfe[[=\n[Keep]\nThis=one\n"));
    EXPECT_EQ(run({"--QUERYTIMEOUT=77", "--NOTRANS", "--TRANS=" + folder.filePath("transactions.log")},
                  [](TeDesk2&) { EXPECT_TRUE(db1.FQueryTimeout == 77 && db1.FNoTransactions); }),
              0);
    EXPECT_TRUE(QFile::exists(folder.filePath("transactions.log")));
    // db1 outlives the run, and with it the limit that the option set.
    db1.FQueryTimeout = 600;
    // The sound section behind the damage has survived a full run, including what the program
    // wrote to the file itself.
    EXPECT_EQ(setting("Keep", "This"), "one");

    // A file stands where the folder should be, so nothing can be created below it. The user is
    // told, yet the program starts and has its code tables.
    const QString file = folder.filePath("file");
    writeFile(file, {});
    answers.expect("cannot write to the folder of your settings");
    EXPECT_EQ(run({"-RWPATH=" + file}, [](TeDesk2&) { EXPECT_FALSE(IOS("CodeGeoState").codes.empty()); }), 0);
}

// The office's first user has to be made by somebody, and its server may be updated when nobody is there.
TEST_F(Client, LetsTheServersAdministratorInWithoutAProfile) {
    answers.expect("SA account does not exist", Answer::Yes);
    {
        // The handler runs while run is blocked by the administration window, and has to close it
        // for run to return.
        const InNextDialog desk([](QDialog& desk) {
            EXPECT_EQ(desk.windowTitle(), "Calvane Administration");
            EXPECT_FALSE(IOS("CodeGeoState").codes.empty()) << "its lists are filled";
            EXPECT_EQ(User.DataBaseVersion, db1.ExecuteCommand("SELECT BuildVersionSQL FROM CFG_CONFIGURATION"));
            EXPECT_TRUE(ScreenInfo.Find("AD02"));
            // Set up before the click, as the dialog that the click opens blocks until it is
            // closed.
            const InNextDialog updates([](QDialog& updates) { updates.close(); });
            Q_EMIT desk.findChild<TQORHoverLabel*>("Manage Calvane Updates")->clicked();
            desk.close();
        });
        run({"-USER=sa"});
    }
    // A whole update of one table. The line that it prints at the end stands for a script that ran
    // through.
    const QByteArray script = "CREATE TABLE NewInThisBuild (A int)\nGO\nPRINT '$$ Script Check OK $$'\nGO\n";
    writeFile(folder.filePath("E27-S9.sql"), script);
    // The checksum is computed from the same bytes as the file, so the script above can be changed
    // without touching this line.
    writeFile(folder.filePath("files27.ini"),
              "[27-S9]\n1=" + QCryptographicHash::hash(script, QCryptographicHash::Md5).toHex() + " *E27-S9.sql\n");
    run({"-USER=sa", "--PACKAGEUPDATERFILENAME=" + folder.filePath("files27.ini")});
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    // An empty table answers \"0\". Had the script not run, the table wouldn't exist and the
    // answer would be another.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM NewInThisBuild"), "0");
    db1.SetActive(false);
}

// What he has set on one workstation holds on the next one, too.
TEST_F(Client, TakesItsUsersSettingsAlong) {
    run({"-USER=ANNA", "-DOROAMING"}, [](TeDesk2&) {
        NewOrd("40000001", "Drivers");
        StoreLocalConfig(Local::ExportFolder, "/exports");
    });
    // A second, empty settings folder plays the other workstation. Both runs share the database
    // alone, so the value can only have come from there.
    const QTemporaryDir other;
    run({"-USER=ANNA", "-DOROAMING", "-RWPATH=" + other.path()}, [](TeDesk2&) { EXPECT_EQ(LocalConfig(Local::ExportFolder), "/exports"); });
}

// The captions that somebody has changed are everybody's: he is asked at the end.
TEST_F(Client, AsksAboutChangedCaptions) {
    // Queued before the run because the question comes when run closes the window, after the
    // function below has returned.
    answers.expect("The screen labels for the DEFAULT label group have changed.", Answer::No);
    run({}, [](TeDesk2&) { LabelList().AddLabel("OM01", "pdeJob", {.caption = "Trade"}); });
}

TEST_F(Client, RemembersTheLoginWhenAsked) {
    // The first run writes the file. The later ones get empty options and have user, password and
    // source from it alone.
    const QString file = "-AUTOLOGIN=" + folder.filePath("login.dat");
    EXPECT_EQ(run({file}), 0);
    QFile stored(folder.filePath("login.dat"));
    ASSERT_TRUE(stored.open(QIODevice::ReadOnly));
    // User name and password are both \"demo\", so one search covers the two.
    EXPECT_FALSE(stored.readAll().contains("demo"));
    EXPECT_EQ(stored.permissions() & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());
    const QStringList remembered{"-USER=", "-PASSWORD=", "-DSN=", file};
    // With its file renamed the database can't be reached. This failure must leave the stored
    // login in place, which the run after the renaming back proves.
    const std::string away = database.file() + " away";
    std::filesystem::rename(database.file(), away);
    answers.expect("Unable to login");
    EXPECT_EQ(run(remembered), 1);
    std::filesystem::rename(away, database.file());
    EXPECT_EQ(run(remembered, [](TeDesk2&) { EXPECT_EQ(User.ID, "demo"); }), 0) << "a server that rests makes nobody forget";

    // Now the server answers and refuses the stored password, unlike before. The first run says so
    // and ends; the second one asks in the login dialog, as the stored login no longer counts.
    db1.ConnectSADSN(QString::fromStdString(database.source()), "demo");
    db1.Execute("EXECUTE sp_password NULL, 'another', 'demo'");
    db1.SetActive(false);
    answers.expect("Unable to login");
    EXPECT_EQ(run(remembered), 1);
    bool asked = false;
    const InNextDialog login([&](QDialog& dialog) {
        asked = true;
        dialog.reject();
    });
    EXPECT_EQ(run(remembered), 1);
    EXPECT_TRUE(asked) << "nobody is shut out by an old password";
}

TEST_F(Client, ReportsProblemsWithoutSecrets) {
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    // The stored command line holds the password option in small and capital letters, once in
    // quotes with a blank inside. Each value contains \"Sesame\", so one search of the report
    // finds whichever slips through.
    for (const auto& [key, value] : {std::pair("Calvane\\CommandLine", "--sapwd=Sesame1 \"--SAPWD=Sesame 2\" -ERRORSTO=help@example.com"),
                                     std::pair("Calvane\\Twitter\\AccessSecret", "Sesame3")})
        db1.ExecuteWith("EXECUTE QORConfigWriteString ?, ?", {QString(key), QString(value)});
    db1.SetActive(false);

    const int code = run({}, [this](TeDesk2&) {
        EXPECT_EQ(CLOptions.SAPassword, "") << "a stored one is everybody's";
        // The connected round has to come first, since the other one closes the connection and
        // nothing opens it again. The two also write to different folders.
        for (const bool connected : {true, false}) {
            const QString folder = connected ? GetReadWritePathConfigUserDSN(db1) : GetReadWritePathUser();
            if (!connected) db1.SetActive(false);
            const InNextDialog describe([connected](QDialog& dialog) {
                EXPECT_EQ(dialog.windowTitle(), "Please enter an error description");
                auto& words = *dialog.findChild<QPlainTextEdit*>();
                words.setPlainText("I clicked");
                if (connected) return dialog.findChild<QPushButton*>()->click();
                // Emits the timeout of the dialog's own timer once for each second, so that a
                // minute passes without waiting.
                const auto wait = [&dialog](int seconds) {
                    for (auto* timer = dialog.findChild<QTimer*>(); seconds > 0; --seconds) QMetaObject::invokeMethod(timer, "timeout");
                };
                // Three pauses of 29 ticks with a key after each make 87, and the dialog is still
                // there. The next tick closes it although a key has just been pressed, so typing
                // can't put off the end for good.
                for (int pause = 0; pause < 3; ++pause) {
                    wait(29);
                    EXPECT_TRUE(dialog.isVisible()) << "he is still there";
                    QTest::keyClick(&words, Qt::Key_Space);
                }
                wait(1);
                EXPECT_FALSE(dialog.isVisible()) << "a minute is enough";
            });
            answers.expect("The report has been written to");
            ErrorHandlerBugReport({"Division by zero"});
            QFile report(folder + "LASTSPR.LOG");
            ASSERT_TRUE(report.open(QIODevice::ReadOnly));
            const QByteArray text = report.readAll();
            EXPECT_FALSE(text.contains("Sesame"));
            // Details of user, branch and database are asked for in the connected round alone;
            // without a connection they can't be read.
            for (const char* part :
                 {"Division by zero", "I clicked", "-ERRORSTO=help@example.com", "User: demo Branch: CHI Branch Name: Chicago Loop",
                  "Branch City: Chicago Branch State: IL Branch Postal: 60606 Branch Phone: 3125550100 Branch Fax: 3125550109",
                  "Visible: True, Enabled: True, State: wsNormal", "AccessSecret = ********", "BuildMin = 27-S8", "@@SPID = "})
                EXPECT_TRUE(text.simplified().contains(part) || !connected) << part;
            EXPECT_GT(QImage(folder + "LASTSPR.JPG").width(), 100);
            // Otherwise the second round could be satisfied by an old file.
            report.remove();
        }
    });
    EXPECT_EQ(code, 0);
}

// The user has saved his record and can't mend the server.
TEST_F(Client, TellsProductSupportWhenASearchIndexIsNotRenewed) {
    run({}, [](TeDesk2&) {
        Configure(Key::RebuildFullTextIndexes, "1");
        // Without the procedure the job is bound to fail, which is what should be reported.
        Define("DROP PROCEDURE HISTORY_START_JOB");
        HistoryStartJob("1");
        // The report is written from the event loop and not within HistoryStartJob, so it has to
        // run before the file is looked for.
        QCoreApplication::processEvents();
        QFile report(GetReadWritePathConfigUserDSN(db1) + "LASTSPR.LOG");
        ASSERT_TRUE(report.open(QIODevice::ReadOnly));
        EXPECT_TRUE(report.read(200).contains("HISTORY_START_JOB"));
        report.remove();
        // The file has been removed, so a second report for the same failure would show as a new
        // file.
        HistoryStartJob("1");
        QCoreApplication::processEvents();
        EXPECT_FALSE(report.exists()) << "once is enough";
    });
}

// It may hold what only this office knows.
TEST_F(Client, SendsItsLogOnlyWhereThatIsWanted) {
    // Without an address the report is just written to a file. With one it is mailed, and with
    // --SENDLOG the log of statements goes along.
    const OutgoingServer server;
    run({}, [&](TeDesk2&) {
        User.MSOutlookAccessOK = true;
        answers.expect("The report has been written to");
        BugReport("Trouble", SendReport::Show); // nobody has said to whom it goes
        storeMailAccount(server.account());
        Configure(Key::SupportEmailAddress, "support@example.com");
        BugReport("Trouble", SendReport::Now);
        ASSERT_EQ(server.taken().size(), 1);
        EXPECT_TRUE(server.taken()[0].contains("To: support@example.com"));
        const QString report = GetReadWritePathConfigUserDSN(db1) + "LASTSPR.LOG";
        // A folder of the same name makes writing the report fail. No mail goes out then either,
        // and the count stays at 1.
        QFile::remove(report);
        QDir().mkdir(report); // in its way
        answers.expect("The report cannot be written.");
        BugReport("Trouble", SendReport::Now);
        EXPECT_EQ(server.taken().size(), 1);
        QDir().rmdir(report);
    });
    // One mail has been taken so far and each round adds one, which makes 2 without the log and 3
    // with it. An empty text takes the place of the option that isn't wanted.
    for (const bool wanted : {false, true})
        run({"-ERRORSTO=help@example.com", "--LOG=" + folder.filePath("statements.log"), wanted ? "--SENDLOG" : ""}, [&](TeDesk2&) {
            storeMailAccount(server.account());
            // Without access to mail the report must not be sent and the log must not be moved
            // aside. The exact count of mails further down would show one too many.
            User.MSOutlookAccessOK = false;
            BugReport("Unsent", SendReport::Now);
            EXPECT_FALSE(QFile::exists(folder.filePath("Calvane SQL Log.bak")));
            User.MSOutlookAccessOK = true;
            // The character for an ellipsis comes out as a blank in the mail, and the name of the
            // branch is added.
            BugReport("Trouble…here", SendReport::Now);
            ASSERT_EQ(server.taken().size(), wanted ? 3 : 2);
            const QByteArray mail = server.taken().last();
            EXPECT_TRUE(mail.contains("Report Title: Trouble here (Chicago Loop)") && mail.contains("help@example.com"))
                << mail.left(600).constData();
            EXPECT_EQ(mail.contains("statements.log"), wanted);
            EXPECT_EQ(QFile::exists(folder.filePath("Calvane SQL Log.bak")), wanted) << "the next one begins anew";
        });
}

TEST_F(Client, EndsOnlyWhenNothingIsLost) {
    // Closing the window, the request from outside, the new login and closing once more use these
    // up in order: two, two, one and three. At that point there are two screens; one is given up
    // with No, the other stays with Cancel. The last answer is for the close that run does itself.
    answers.expect("Changes have not been saved", Answer::Cancel);
    answers.expect("Some Calvane windows may still be open", Answer::No);
    answers.expect("Changes have not been saved", Answer::Cancel);
    answers.expect("Some Calvane windows may still be open", Answer::No);
    answers.expect("All Calvane windows must be closed");
    answers.expect("Changes have not been saved", Answer::No);
    answers.expect("Changes have not been saved", Answer::Cancel);
    answers.expect("Some Calvane windows may still be open", Answer::No);
    answers.expect("Changes have not been saved", Answer::No);
    const int code = run({}, [](TeDesk2& window) {
        auto* tabs = window.findChild<QTabWidget*>();
        const int pages = tabs->count();
        auto* screen = new Unsaved;
        screen->Open();
        // Minimized, the screen still has to be asked. It is brought back when the end is refused,
        // so it is minimized again before the next try.
        g_wq.MinimizeForm(screen);
        EXPECT_FALSE(window.close());
        // The request goes to this very process and is answered in the event loop, hence the call
        // after it.
        requestEnd(QCoreApplication::applicationPid()); // another client wants to update the program
        QCoreApplication::processEvents();
        EXPECT_TRUE(window.isVisible());
        EXPECT_EQ(tabs->count(), pages);
        g_wq.MinimizeForm(screen);
        window.findChild<TQORSmoothMenu*>("mnuAdmin")->MenuItemByCaption("Login as New User")->trigger();
        EXPECT_FALSE(screen->isMinimized()) << "he finds what is open";
        EXPECT_TRUE(db1.Active());
        // While this object lives, the next screen that opens goes into the last page instead of a
        // window of its own.
        const DockNextScreen dock(tabs->widget(pages - 1));
        (new Unsaved)->Open();
        EXPECT_FALSE(window.close()) << "for a page of its own";
    });
    EXPECT_EQ(code, 0);
}

TEST_F(Client, EndsThoughADialogIsOpenAndNobodyIsThere) {
    bool wasOpen = false;
    // ShowModal blocks, so end is called from a timer that fires inside the dialog's loop. The
    // references that it captures stay valid because work doesn't return before that.
    const auto work = [&](TeDesk2& window, const std::function<void()>& end) {
        QTimer::singleShot(0, [&] {
            wasOpen = QApplication::activeModalWidget();
            end();
        });
        Unsaved().ShowModal();
        // Waits for the window to go, as the end is carried out step by step in the event loop.
        EXPECT_SOON(!window.isVisible()) << "nobody has to press anything more";
    };
    answers.expect("Changes have not been saved", Answer::No);
    EXPECT_EQ(run({}, [&](TeDesk2& window) { work(window, [] { std::raise(SIGTERM); }); }),
              0); // the desktop logs off
    EXPECT_TRUE(wasOpen);

    // The fixture's presenter answers without showing anything. Real message windows are needed
    // here, since the countdown stands in their title.
    InstallHouseMessages("Calvane Quova 17");
    QSet<QString> titles; // of the question
    QTimer read;
    QObject::connect(&read, &QTimer::timeout, &read, [&titles] {
        if (const QWidget* front = QApplication::activeModalWidget()) titles += front->windowTitle();
    });
    // Read every 5 ms, because the title is there for about 50 ms.
    read.start(5);
    EXPECT_EQ(run({}, [&](TeDesk2& window) { work(window, [&] { EndOrderly(window, std::chrono::milliseconds(50)); }); }), 0);
    // What remains of 50 ms is shown rounded up to a whole second.
    EXPECT_TRUE(titles.contains("Answers itself: Yes in 1 s")) << titles.values().join(u'|').toStdString();
    // Global as well; the fixture's presenter is put back after the house messages.
    setMessagePresenter(&answers);
}

// He may come back over any of them, and reads whose time it is.
TEST(OrderlyEnd, LeavesTheSameTimeForEachQuestion) {
    // From 1050 ms the first question shows 2 s and then 1 s. At that point the second one opens
    // over it: the first gets its own title back, and the second starts again at 2 s. Once that is
    // accepted its empty title returns and the first question counts from 2 s once more, whereupon
    // it is accepted.
    struct Window : QWidget {
        QStringList titles;
        void closeEvent(QCloseEvent*) override {
            QDialog save, really;
            save.setWindowTitle("Save?");
            QObject::connect(&save, &QWidget::windowTitleChanged, &save, [&](const QString& title) {
                titles += title;
                // Opened without a loop of its own, so the countdown of the first question goes on
                // being handled in the exec below.
                if (title.endsWith("in 1 s")) really.open();
                if (really.result()) save.accept();
            });
            QObject::connect(&really, &QWidget::windowTitleChanged, &really, [&](const QString& title) {
                titles += "Really? " + title;
                really.accept();
            });
            save.exec();
        }
    } window;
    window.show();
    EndOrderly(window, std::chrono::milliseconds(1050));
    EXPECT_SOON(!window.isVisible());
    EXPECT_EQ(window.titles.join(u'|'),
              "Closes itself in 2 s|Closes itself in 1 s|Save?|Really? Closes itself in 2 s|Really? |Closes itself in 2 s");
}

// The window asks twice and then refuses to close. Just the first question shows a countdown; the
// second is ended without one.
TEST(OrderlyEnd, WaitsOnceAndTriesOnce) {
    struct Window : QWidget {
        QStringList done;
        void closeEvent(QCloseEvent* event) override {
            for (const char* which : {"Save? ", "Really? "}) {
                QDialog question;
                QObject::connect(&question, &QWidget::windowTitleChanged, this, [&](const QString& title) {
                    // A question without a title gets the empty one back when its countdown ends,
                    // which is left out of the list.
                    if (!title.isEmpty()) done += which + title; // its own comes back
                });
                question.exec();
            }
            done += "stays";
            event->ignore();
        }
    } window;
    window.show();
    EndOrderly(window, std::chrono::milliseconds(50));
    EXPECT_SOON(window.done.contains("stays"));
    // Time enough for a second try at 50 ms. It would add another \"stays\" to the list.
    QTest::qWait(100);
    EXPECT_EQ(window.done.join(u'|'), "Save? Closes itself in 1 s|stays");
}

// The desktop goes while it asks, and waits for no answer.
TEST_F(Client, SavesWhatWasTypedWhenTheDesktopGoes) {
    // Two records have unsaved names and only the last one is being closed. The quit arrives while
    // its question is open, and both must be saved, hence the count of 2.
    const TestDatabase demo(TestDatabase::Content::Demo);
    InstallHouseMessages("Calvane Quova 17");
    run({"-DSN=" + QString::fromStdString(demo.source())}, [](TeDesk2&) {
        for (const char* person : {"00000001", "00000002"}) {
            OpenScreen({.screen = "EM01", .record = person});
            QTest::keyClicks(g_wq.forms().last()->findChild<TQORxEdit*>("pdeNickName")->findChild<QLineEdit*>(), "Sunny");
        }
        const InNextDialog question([](QDialog&) {
            // Sent directly and not posted, so it has been dealt with when the handler returns,
            // with the question still in front.
            QEvent quit(QEvent::Quit);
            QCoreApplication::sendEvent(qApp, &quit);
        });
        g_wq.forms().last()->close();
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM EmployeeMaster WHERE NickName = 'Sunny'"), "2");
    });
    setMessagePresenter(&answers);
}

// The digit 4 is the first of 40 and would be a valid number of hours by itself. When the program
// ends on its own at that moment, no slip of 4 hours may be stored.
TEST_F(Client, PaysNoHalfSlipThatItWasEndedOver) {
    const TestDatabase demo(TestDatabase::Content::Demo);
    InstallHouseMessages("Calvane Quova 17");
    run({"-DSN=" + QString::fromStdString(demo.source())}, [](TeDesk2& window) {
        const auto count = [] { return db1.ExecuteCommand("SELECT COUNT(*) FROM AIM_Timecard WHERE BatchKey = 56").toInt(); };
        // An assignment without an actual end date, so that time can still be entered for it.
        const ResultSet work = db1.Query("SELECT TOP 1 Employee_ID, Assignment_ID FROM OrderAssignment WHERE End_Actual_Date IS NULL");
        const int before = count();
        const InNextDialog slip([&](QDialog& dialog) {
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_4); // of 40 hours
            EndOrderly(window, std::chrono::milliseconds(50));
            EXPECT_SOON(!dialog.isVisible());
        });
        SlipEntry entry{.batch = 56,
                        .editPayroll = true,
                        .editBilling = true,
                        .weekEnding = Day(-1, 6),
                        .person = {.employee = work.value(0, 0), .assignment = work.value(0, 1)}};
        // Blocks until the slip's dialog has gone; the handler set up above does its work
        // meanwhile.
        EnterSlips(entry);
        EXPECT_EQ(count(), before);
    });
    setMessagePresenter(&answers);
}

// The same for a screen that isn't modal: a 1 typed as the start of 18.50 must not become the
// rate.
TEST_F(Client, SavesNoHalfRateThatItWasEndedOver) {
    const TestDatabase demo(TestDatabase::Content::Demo);
    InstallHouseMessages("Calvane Quova 17");
    run({"-DSN=" + QString::fromStdString(demo.source())}, [](TeDesk2& window) {
        const QString work = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL");
        const auto rate = [&] {
            return db1.ExecuteCommand("SELECT RateRGPay FROM OrderAssignment WHERE Assignment_ID = " + QuotedStr(work));
        };
        const QString before = rate();
        OpenScreen({.screen = "OA02", .record = work});
        // Guarded, because the screen may be deleted when it closes; the wait below accepts either
        // outcome.
        const QPointer record = g_wq.forms().last();
        auto& pay = *record->findChild<TQORNumEdit*>("pdnumPayRate");
        pay.FocusEdit();
        QTest::keyClick(pay.findChild<QLineEdit*>(), Qt::Key_1); // of 18.50
        EndOrderly(window, std::chrono::milliseconds(50));
        EXPECT_SOON(!record || !record->isVisible());
        EXPECT_EQ(rate(), before);
    });
    setMessagePresenter(&answers);
}

TEST_F(Client, SynchronizesTheCalendarWhenTheWorkstationWantsIt) {
    const QString calendar = folder.filePath("Calvane/Calendar.ics");
    QDir().mkpath(folder.filePath("Calvane"));
    // Writes to the settings file between two runs, as the program reads its switches from there
    // at the start.
    const auto want = [&](const char* when, bool wanted) {
        TIniFile(folder.filePath("Calvane/WORK.ini")).WriteBool("SystemConfiguration", when, wanted);
    };
    want("AutoSynchAtExit", true);
    run({}, [&](TeDesk2&) {
        db1.Execute("EXECUTE PLANNER_INSERT @Subject = 'Visit', @UserOwner = 'demo', @DatetimeActual = '12/30/2099'");
        EXPECT_FALSE(QFile::exists(calendar));
    });
    // Succeeds only if the file is there, which proves that the end of the run wrote it. It also
    // clears the way for the second half.
    EXPECT_TRUE(QFile::remove(calendar));
    // Turned off, so that a file found during the next run can only come from the login.
    want("AutoSynchAtExit", false);
    want("AutoSynchAtLogin", true);
    run({}, [&](TeDesk2&) {
        QCoreApplication::processEvents();
        EXPECT_TRUE(QFile::exists(calendar));
    });
}

TEST_F(Client, RunsWhatScreensLeaveToIt) {
    run({}, [this](TeDesk2& window) {
        QStringList opened;
        // Takes the place of the screen's real opener and notes which records are asked for, in
        // which order.
        RegisterOpener("EM01", [&](const Opening& opening) {
            opened += opening.record;
            // Leaves another command while the first is being carried out and lets events run at
            // once. The third still comes after the second, so commands aren't nested or moved
            // ahead.
            if (opening.record == "first") FormDestroyCommandWithFlag("third", DeferredCommand::LoadEmployeeMaster);
            QCoreApplication::processEvents();
        });
        FormDestroyCommandWithFlag("first", DeferredCommand::LoadEmployeeMaster);
        FormDestroyCommandWithFlag("INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier) VALUES ('late')", DeferredCommand::UnLock);
        // No answer is queued for it: a failure here must bring no message, and must not stop the
        // commands behind it.
        FormDestroyCommandWithFlag("EXECUTE Nowhere", DeferredCommand::UnLock); // nobody has asked for it, and hears of it
        FormDestroyCommandWithFlag("second", DeferredCommand::LoadEmployeeMaster);
        FormDestroyCommandWithFlag({}, DeferredCommand::ApprovalNotice);
        EXPECT_TRUE(opened.isEmpty()) << "the screen that asked is still there";
        QCoreApplication::processEvents();
        EXPECT_EQ(opened, (QStringList{"first", "second", "third"}));
        RegisterOpener("SANCTRA", [&](const Opening&) { opened = QStringList("who waits"); });
        for (auto* link : window.findChildren<TQORHoverLabel*>())
            if (link->text().contains("approval")) Q_EMIT link->clicked();
        EXPECT_EQ(opened, QStringList("who waits"));
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM HISTORY_SYSTEM_SM WHERE SMIdentifier = 'late'"), "1");

        const int tabs = window.findChild<QTabWidget*>()->count();
        Configure(Key::BrandCaption, "Ours");
        // The keys of the tabs are grouped by ten thousands and the last of each group is deleted,
        // so 10001 to 10003 would lose 10003. That is why one tab fewer is expected below.
        db1.Execute("DELETE FROM TABROLES WHERE SequenceKey IN (SELECT MAX(SequenceKey) FROM TABROLES GROUP BY SequenceKey / 10000) "
                    "UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE Object_ID = 'OUTLOOK'");
        const auto mayMail = [&window] {
            return bool(window.findChild<TQORSmoothMenu*>("mnuAdmin")->SubItemByCaption("About Calvane", "Send Problem Report"));
        };
        EXPECT_TRUE(mayMail());
        // Title, tabs and rights are taken over from the database without a new login; until then
        // the window keeps the old ones, as the check before shows.
        FormDestroyCommandWithFlag({}, DeferredCommand::AdministrationChanged);
        QCoreApplication::processEvents();
        EXPECT_EQ(window.windowTitle(), "Ours");
        EXPECT_EQ(window.findChild<QTabWidget*>()->count(), tabs - 1);
        EXPECT_FALSE(mayMail());

        // By itself this only takes note of the update. The window closes at the next
        // AdministrationChanged, after the message that is queued for it.
        FormDestroyCommandWithFlag({}, DeferredCommand::DatabaseUpdated);
        QCoreApplication::processEvents();
        EXPECT_TRUE(window.isVisible()) << "the administrator has not left his desk";
        answers.expect("The database has been updated to a new version");
        FormDestroyCommandWithFlag({}, DeferredCommand::AdministrationChanged);
        QCoreApplication::processEvents();
        EXPECT_FALSE(window.isVisible());
    });
}

TEST_F(Client, ChangesItsUserOrStaysWithTheOldOne) {
    // One password is entered for each time the dialog is found. With {\"wrong\", \"\"} the first
    // tick tries \"wrong\" and the second one, where next reaches 2, removes the timer and rejects
    // the dialog.
    const auto type = [](const QStringList& passwords) { // into the login dialog; the last one closes it when it is empty
        // Not a local timer, since type returns before the dialog opens. It belongs to the
        // application and deletes itself with the last password.
        auto* timer = new QTimer(qApp);
        QObject::connect(timer, &QTimer::timeout, timer, [=, next = 0]() mutable {
            auto* login = dynamic_cast<TLoginForm*>(QApplication::activeModalWidget());
            if (!login) return;
            // After a refused try the focus is on the password, where the user has to type next.
            EXPECT_EQ(login->focusWidget()->objectName(), next == 0 ? "pdedUser" : "pdedPassword");
            const QString password = passwords[next++];
            if (next == passwords.size()) timer->deleteLater();
            if (password.isEmpty()) return login->reject();
            login->SetUserName("anna");
            login->SetPassword(password);
            ClickButton(*login, "btnOK");
        });
        timer->start(20);
    };
    for (const char* user : {"demo", "ANNA"}) TIniFile(folder.filePath("Calvane/WORK.ini")).WriteBool("ShowTipAtStartup", user, false);
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    // Gives demo a label group that holds a label and the others one that holds none. Only demo
    // may change roles, and mail is closed for both, which the checks after the new login rely on.
    db1.Execute("INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, LabelGroup) VALUES ('OM01', 'pdeJob', 'Trade', 'OURS') "
                "UPDATE CFG_UserProfile SET LabelGroup = CASE User_ID WHEN 'demo' THEN 'OURS' ELSE 'GONE' END, "
                "IsChangeRoles = CASE User_ID WHEN 'demo' THEN 1 ELSE 0 END UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE Object_ID "
                "= 'OUTLOOK'");
    db1.SetActive(false);
    answers.expect("check your username, password");
    const int code = run({}, [&](TeDesk2& window) {
        EXPECT_EQ(LabelList().GroupName(), "OURS");
        QAction* newLogin = window.findChild<TQORSmoothMenu*>("mnuAdmin")->MenuItemByCaption("Login as New User");
        // Cancelled at once: the old connection has to be there as before.
        type({""});
        newLogin->trigger();
        EXPECT_EQ(db1.UserName(), "demo");
        CLOptions.AutoLoginFileName = folder.filePath("login.dat");
        WriteAutoLogin();
        // A wrong password that somebody types must leave the stored login alone, unlike a stored
        // one that is refused.
        type({"wrong", ""});
        newLogin->trigger();
        EXPECT_NE(TEncryptedIniFile(CLOptions.AutoLoginFileName).ReadString("Master", "Password"), "") << "only a stored one is forgotten";
        CLOptions.AutoLoginFileName.clear();
        EXPECT_EQ(db1.UserName(), "demo");
        EXPECT_GT(window.findChild<QTabWidget*>()->count(), 3);
        {
            answers.expect("SA account does not exist", Answer::Yes);
            // Filled only after OK has been clicked, so that it catches the administration window
            // and not the login dialog, which is still in front until then. Declared out here, it
            // outlives the handler that fills it.
            std::optional<InNextDialog> desk;
            const auto isDone = [] { return db1.DoesTableRowExist("HISTORY_SYSTEM_SM", "SMIdentifier = 'left'"); };
            const InNextDialog login([&](QDialog& login) {
                // A command left while the login is open has to wait, because it would run under a
                // user not yet settled. It is carried out after the old user is back.
                FormDestroyCommandWithFlag("INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier) VALUES ('left')", DeferredCommand::UnLock);
                QCoreApplication::processEvents();
                EXPECT_FALSE(isDone()) << "nobody knows yet as whom";
                EXPECT_EQ(dynamic_cast<TLoginForm&>(login).UserName().toLower(), "demo") << "who was here last";
                dynamic_cast<TLoginForm&>(login).SetUserName("sa");
                dynamic_cast<TLoginForm&>(login).SetPassword("demo");
                ClickButton(login, "btnOK");
                desk.emplace([](QDialog& desk) { desk.close(); });
            });
            newLogin->trigger();
            EXPECT_EQ(db1.UserName(), "demo") << "who only administers goes back to his work";
            EXPECT_TRUE(isDone());
        }
        CLOptions.SAPassword = "demo"; // as if somebody had just administered
        type({"demo"});
        newLogin->trigger();
        EXPECT_EQ(db1.UserName(), "ANNA");
        EXPECT_EQ(User.ID, "ANNA") << "it is stored as the owner's name";
        EXPECT_EQ(CLOptions.SAPassword, "") << "it would be known to whoever comes next";
        EXPECT_EQ(User.Name, "Anna Keller");
        EXPECT_TRUE(User.MSWordAccessOK && !User.MSOutlookAccessOK);
        EXPECT_TRUE(
            std::ranges::any_of(window.findChildren<QLabel*>(), [](const QLabel* label) { return label->text() == "Anna Keller"; }));
        // The box of roles is known by its entry \"Service\" and must be disabled. For the other
        // boxes findText gives -1, and they must be enabled.
        for (const QComboBox* box : window.findChildren<QComboBox*>())
            EXPECT_EQ(box->isEnabled(), box->findText("Service") < 0) << "she has one role";
        EXPECT_EQ(LabelList().GroupName(), "") << "hers holds no label";
        EXPECT_FALSE(window.findChild<TQORSmoothMenu*>("mnuAdmin")->MenuItemByCaption("Administration")->isVisible());
    });
    EXPECT_EQ(code, 0);
}
