/*
 * Drives the administration window and the screens behind it as a user would, and checks what is
 * left in the database. InNextDialog holds what will be done in a dialog that isn't open yet, so
 * it has to be set up before the call that opens one, and modal dialogs are handled by nesting
 * these. Expected messages are likewise announced before the step that brings them up. Many tests
 * go through enter(), which gives the password, does the test's work in the desk and closes it.
 * Settings kept in global objects are put back by hand.
 */
#include "admin/early_release.h"
#include "admin/screens.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/widgets/hover_label.h"
#include "database/login_modes.h"
#include "database/stored_procedure.h"
#include "screens/dialogs/web_browser.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/session.h"
#include "support/windows.h"

#include <QInputDialog>
#include <QProgressBar>

namespace {

class AdministrationWindow : public testing::Test {
protected:
    AdministrationWindow() { RegisterAdminScreens(); }
    ~AdministrationWindow() override { CLOptions.SAPassword.clear(); } // as the next login does

    // Without work no desk is expected, which suits a wrong password. An empty lambda is work too:
    // it lets the desk open and closes it again.
    static void enter(const char* password, const std::function<void(TBForm&)>& work = {}) {
        // Filled from within the handler of the password dialog, but needed after that handler has
        // returned. It therefore belongs to the function and lives until OpenScreen is done.
        std::unique_ptr<InNextDialog> desk;
        const InNextDialog entry([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "pdePassword", QLatin1String(password));
            if (work)
                desk = std::make_unique<InNextDialog>([&](QDialog& opened) {
                    work(dynamic_cast<TBForm&>(opened));
                    Click(dynamic_cast<TBForm&>(opened), "Close");
                });
            Click(form, "OK");
        });
        OpenScreen({.screen = "ADMINISTRATION"});
    }

    // The links bear their captions as object names. The assertion leaves only this function, so
    // the test goes on after a failure, but a missing link is never touched.
    static void follow(TBForm& desk, const char* caption) {
        auto* link = desk.findChild<TQORHoverLabel*>(QString::fromLatin1(caption));
        ASSERT_TRUE(link && link->isEnabled()) << caption;
        Q_EMIT link->clicked();
    }

    // What they say, of those that are there.
    static QString links(const QDialog& desk, const QStringList& wanted) {
        // Links are looked up by name but reported by text, and the two can differ: "Manage Users"
        // may read "Show Users". Those that are missing are left out, and the order is that of the
        // wanted names.
        QStringList texts;
        for (const QString& name : wanted)
            if (const auto* link = desk.findChild<TQORHoverLabel*>(name)) texts += link->text();
        return texts.join(", ");
    }

    // Reads the file as it is stored in the database, by its extension.
    static QString published(const char* name = "INI") {
        TStoredProcedure file("QORGetCFGFile");
        file["TheExtension"].SetAsString(QLatin1String(name));
        file.Execute();
        return QString::fromUtf8(file["TheBinary"].GetAsBytes());
    }

    Session session;
};

} // namespace

TEST_F(AdministrationWindow, OpensForWhoKnowsThePasswordAndPublishesWhatWasChanged) {
    session.answers.expect("Invalid Password");
    enter("guess");
    enter(""); // nobody gets in without one
    session.answers.expect("Invalid Password used on command line");
    // The password now comes from the command line, so the screen is opened directly and no dialog
    // is prepared for it.
    CLOptions.SAPassword = "guess";
    OpenScreen({.screen = "ADMINISTRATION"});
    {
        // The block keeps this window open just long enough to be in the way.
        TBForm other;
        ASSERT_TRUE(other.Open());
        session.answers.expect("All Calvane screens must be closed before");
        OpenScreen({.screen = "ADMINISTRATION"});
        other.close();
    }

    // Both settings hold a password. They are planted here so that the end of the test can show
    // that neither gets into the published file.
    StoreSetting("Linqo\\UtilityPassword", "Sesame");
    StoreSetting(QLatin1String(Key::CommandLine.key), "--SAPWD=demo");
    // With a fixed answer of 40 for DATA, and NULL for anything else, the bar in the desk can be
    // compared with an exact value.
    Define("ALTER PROCEDURE EMANAGE_SPACEUSED @What varchar(4) AS SELECT CASE @What WHEN 'DATA' THEN 40 END");
    TQORDatabase server;
    server.ConnectSADSN(session.source(), "demo");
    server.Execute("EXECUTE sp_droprolemember 'CALVANE_ADMINISTRATOR', 'demo'"); // only his profile says it
    ShowWebBrowserForm("Guide", "about:blank");                                  // who reads how it is done needn't close it first
    enter("demo", [&](TBForm& desk) {
        shoot(desk, "desk");
        EXPECT_EQ(desk.findChild<QProgressBar*>()->value(), 40);
        // Opened from within the desk, so its handler is set while the desk's own is still
        // running. The same goes for the password below.
        const InNextDialog tables([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.fieldNamed(u"IOTables")->SetEditText("User Defined Fields");
            Click(form, "Edit");
            Type(form, "NewLabel", "Shoe size");
            Click(form, "Save");
            Click(form, "Close");
        });
        follow(desk, "Manage System Tables");
        const InNextDialog password([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "pdeOld", "demo");
            // The apostrophe shows that the new password is quoted properly on its way to the
            // server. The login that follows proves that it really counts.
            for (const char* field : {"pdeNew", "pdeConfirm"}) Type(form, field, "it's new");
            session.answers.expect("SA password changed");
            Click(form, "OK");
        });
        follow(desk, "Change SA Password");
        EXPECT_NO_THROW(TQORDatabase().ConnectSADSN(session.source(), "it's new"));
        follow(desk, "Update Statistics");
        // The dashes stand for no date, so the label must have changed after the update.
        EXPECT_NE(desk.fieldNamed(u"lblStatistics")->GetEditText(), "---");
    });
    // Read only after the desk has closed. The label that was typed in above must be in it.
    const QString file = published();
    EXPECT_TRUE(file.contains("=Shoe size\r\n"));
    // The brackets make LIKE take the underscores literally; bare ones would match any character.
    // Each column found must begin exactly one line, so both a missing name and a double one fail.
    for (const QString& caption : db1.Query("SELECT COLUMN_NAME FROM INFORMATION_SCHEMA.COLUMNS WHERE TABLE_NAME = 'CFG_Domain' AND "
                                            "COLUMN_NAME LIKE '%[_]UD[_]%'")
                                      .texts())
        EXPECT_EQ(file.count("\r\n" + caption + u'='), 1) << caption.toStdString();
    for (const char* section : {"SystemConfiguration", "Employee", "Customer", "Division", "Contact", "Order", "Assignment"})
        EXPECT_TRUE(file.contains(QString("\r\n[%1]\r\n").arg(QLatin1String(section)))) << section;
    EXPECT_FALSE(file.contains("UtilityPassword"));
    EXPECT_FALSE(file.contains("SAPWD"));
    EXPECT_EQ(published("RLS"), "") << "no name of a résumé has changed";
}

TEST_F(AdministrationWindow, PublishesTheNamesThatResumesAreReadBy) {
    // The blank after LANE is there to be trimmed: the file is to hold "LANE/COURT/", with a slash
    // after each value and the last one too.
    db1.Execute("DELETE FROM ResumeLex WHERE Type = 'AD' INSERT INTO ResumeLex (Type, Value) VALUES ('AD', 'LANE '), ('AD', 'COURT')");
    // This answer makes the desk warn about the log, and the message is expected before the desk
    // is opened.
    Define("ALTER PROCEDURE QORSYS_CheckSQLLog @Database varchar(128) AS SELECT 'DUMPLOG'");
    session.answers.expect("The SQL Server logging file needs to be cleared.");
    enter("demo", [](TBForm&) {
        recordChanges.Tell("ResumeLex");
        // Lets whatever the change has queued run while the desk is still open.
        QCoreApplication::processEvents();
    });
    EXPECT_EQ(published("RLS"), "LANE/COURT/");
}

// Who has administered once isn't asked for the password again.
TEST_F(AdministrationWindow, LetsTheBackOfficeLookAtNewBranches) {
    // The procedures are replaced by ones that only note their call here, so the table tells which
    // of them ran.
    Define("CREATE TABLE Asked (What varchar(20))");
    for (const char* asked : {"PR_SETTINGS_VALIDATE @Unused int AS INSERT INTO Asked VALUES ('pay')",
                              "AR_SETTINGS_VALIDATE AS INSERT INTO Asked VALUES ('invoices')",
                              "EW_ADMIN_Update @What varchar(10) AS INSERT INTO Asked VALUES (@What)",
                              "QORWKS_MAKESERVERFILES AS INSERT INTO Asked VALUES ('files')"})
        Define(QString("ALTER PROCEDURE ") + QLatin1String(asked));
    // Empties the notes, opens the desk, reports one change and gives back what was called. The
    // first dialog must be the desk itself, so this works only after the password has been given
    // once.
    const auto asked = [](const char* payroll, const char* changed) {
        db1.Execute("DELETE FROM Asked");
        StoreSetting(QLatin1String(Key::PayrollType.key), QLatin1String(payroll));
        const InNextDialog desk([changed](QDialog& dialog) {
            recordChanges.Tell(QLatin1String(changed));
            QCoreApplication::processEvents();
            Click(dynamic_cast<TBForm&>(dialog), "Close");
        });
        OpenScreen({.screen = "ADMINISTRATION"});
        return db1.Query("SELECT What FROM Asked").texts().join(u' ');
    };
    enter("demo", [](TBForm&) {});
    // Payroll and invoices are looked at only when a branch has changed and the payroll type is
    // LINTOR. Taking away either condition leaves the two calls that are always made here; ALL is
    // the argument of the first.
    EXPECT_EQ(asked("LINTOR", "CFG_BranchProfile"), "pay invoices ALL files");
    EXPECT_EQ(asked("LINTOR", "WCRate"), "ALL files");
    EXPECT_EQ(asked("NONE", "CFG_BranchProfile"), "ALL files");
}

TEST_F(AdministrationWindow, KnowsAdministratorsByTheirWindowsLogin) {
    Trusted.FActive = true;
    // The first pass makes demo the only administrator, the second makes everybody but him one. A
    // check that looked at the wrong user would thus fail in one of them.
    for (const bool administers : {true, false}) {
        db1.Execute(QString("UPDATE CFG_UserProfile SET IsAdministrator = ") + (administers ? "1" : "0"));
        db1.Execute(QString("UPDATE CFG_UserProfile SET IsAdministrator = %1 WHERE User_ID <> 'demo'").arg(!administers));
        InNextDialog desk([](QDialog& dialog) {
            // No password is asked for here, so the first dialog is the desk. Of the four links
            // only the one for users is there, and it offers just a look.
            EXPECT_EQ(links(dialog, {"Manage Users", "Change SA Password", "Sync Admin with DataFrenzy", "Show Internal Log"}),
                      "Show Users");
            Click(dynamic_cast<TBForm&>(dialog), "Close");
        });
        OpenScreen({.screen = "ADMINISTRATION"});
        // No desk is expected for him, so the handler that still waits for one is withdrawn.
        if (!administers) desk.Forget();
    }
    Trusted.FActive = false;
    // With a password, developer mode and the service switched on, all four links must appear, and
    // the one for users now says "Manage".
    CLOptions.DeveloperMode = true;
    StoreSetting("Calvane\\JobPosting\\DataFrenzy\\Activate", "Yes");
    enter("demo", [](TBForm& desk) {
        EXPECT_EQ(links(desk, {"Manage Users", "Change SA Password", "Sync Admin with DataFrenzy", "Show Internal Log"}),
                  "Manage Users, Change SA Password, Sync Admin with DataFrenzy, Show Internal Log");
    });
    // It is global and would otherwise stay on for later tests.
    CLOptions.DeveloperMode = false;
}

// It knows the office by those who publish there.
TEST_F(AdministrationWindow, TellsTheJobPostingServiceWhoPublishes) {
    // Each pair is a piece of a request and the reply to it. The one for GRACE stands first, since
    // adding her would fit the general Contact_Add as well.
    PlayedService service({{"<ContactCode>GRACE</", "<a><Contact_AddResponse/><ErrorMessage>No seat left</ErrorMessage></a>"},
                           {"<Contact_Add ", "<Contact_AddResponse/>"},
                           {"<Contact_Update ", "<Contact_UpdateResponse/>"},
                           {"<Branch_Add ", "<Branch_AddResponse/>"},
                           {"<Branch_Update ", "<Branch_UpdateResponse/>"}});
    for (const auto& [key, value] :
         {std::pair("Activate", QString("Yes")), {"CompanyCode", "17"}, {"ServiceURL", service.address("/admin.asmx")}})
        StoreSetting(QString("Calvane\\JobPosting\\DataFrenzy\\") + QLatin1String(key), value);
    // ANNA belongs to CHI and everybody else to HAM, so the two who publish have different
    // branches.
    db1.Execute("UPDATE CFG_UserProfile SET IsWebPublisher = CASE WHEN User_ID IN ('ANNA', 'BOB') THEN 1 ELSE 0 END, "
                "Branch_ID = CASE User_ID WHEN 'ANNA' THEN 'CHI' ELSE 'HAM' END");
    enter("demo", [&](TBForm& desk) {
        session.answers.expect("Synchronization Complete");
        follow(desk, "Sync Admin with DataFrenzy");
        QStringList told;
        // Notes for each request which codes it holds, in the order of this list, so a branch
        // comes before the contact in the same request. section() keeps what follows the bracket:
        // "<BranchCode>CHI" gives CHI.
        for (const QByteArray& request : service.requests)
            for (const char* code : {"<BranchCode>CHI", "<BranchCode>HAM", "<ContactCode>ANNA", "<ContactCode>BOB"})
                if (request.contains(code)) told += QString(QLatin1String(code)).section(u'>', 1);
        // First the two branches by themselves, then each contact together with his branch: CHI,
        // HAM, CHI ANNA, HAM BOB.
        EXPECT_EQ(told.join(' '), "CHI HAM CHI ANNA HAM BOB");
        db1.Execute("UPDATE CFG_UserProfile SET IsWebPublisher = 1 WHERE User_ID = 'GRACE'");
        session.answers.expect("Data Frenzy Error: No seat left"); // and no word of completion
        follow(desk, "Sync Admin with DataFrenzy");
    });
}

// Workstations keep copies of it.
TEST_F(AdministrationWindow, PublishesWhateverItsWindowsKeep) {
    const QSet<QString> keptByTheServerAlone{"Ferrow_MultiChoice"};
    QSet<QString> tables;
    QTimer look;
    // OpenScreen doesn't return while a modal dialog is open, so a timer looks in from the event
    // loop. It notes the table of each form and closes the dialog, which lets the loop below go on
    // to the next screen.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (const auto* form = dynamic_cast<const TBaseForm*>(dialog)) tables += form->table();
        if (dialog) dialog->done(QDialog::Rejected);
    });
    look.start(1);
    for (const QString& screen : KnownScreens()) OpenScreen({.screen = screen});
    look.stop();
    // Guards against an empty run: if no forms were found, the checks for each table would pass
    // without testing anything.
    EXPECT_GT(tables.size(), 8);
    const auto isPublished = [](const std::function<void(TBForm&)>& work) {
        // The flag is set back each time, so a "Yes" can only come from this visit. The password
        // is cleared as well, because enter() counts on being asked for it.
        StoreSetting("Dynamics\\IsSystemDirty", "No");
        CLOptions.SAPassword.clear();
        enter("demo", work);
        return db1.ConfigString("Dynamics\\IsSystemDirty") == "Yes";
    };
    for (const QString& table : tables - keptByTheServerAlone)
        EXPECT_TRUE(isPublished([&](TBForm&) {
            recordChanges.Tell(table);
            QCoreApplication::processEvents();
        })) << table.toStdString();
    // The counterpart: a visit without any change publishes nothing. Forcing a refresh does so
    // even though nothing was reported.
    EXPECT_FALSE(isPublished([](TBForm&) {}));
    session.answers.expect("The workstation refresh procedure will run");
    EXPECT_TRUE(isPublished([](TBForm& desk) { follow(desk, "Force Workstation Refresh"); }));
}

TEST_F(AdministrationWindow, OffersEarlyReleasesToWhoKnowsTheCodeOfTheDay) {
    StoreSetting(QLatin1String(Key::CommandLine.key), "--SAPWD=demo");
    // Keeps what the updates screen is opened with, so the detail shows whether early releases are
    // on.
    const Opened updates({"UPDATES"});
    const char *activated = "QA and Early Release Site Activated", *refused = "does not match the expected authorization code";
    enter("demo", [&](TBForm& desk) {
        auto* logo = desk.findChild<QLabel*>("imgLogo");
        // Ctrl and a click on the logo ask for the code. Following the link afterwards shows the
        // effect, and a null message means that none is expected.
        const auto click = [&](const QString& code, const char* message, bool early) {
            if (message) session.answers.expect(QLatin1String(message));
            const InNextDialog authorization([&](QDialog& dialog) {
                dynamic_cast<QInputDialog&>(dialog).setTextValue(code);
                dialog.accept();
            });
            QTest::mouseClick(logo, Qt::LeftButton, Qt::ControlModifier);
            follow(desk, "Manage Calvane Updates");
            EXPECT_EQ(updates.last().detail == u"EARLYRELEASE", early) << code.toStdString();
        };
        // A blank in front and small letters do no harm. Each call starts from the state the last
        // one left, so the order matters: a wrong code must switch off what the right one has
        // switched on.
        click(u' ' + Md5ForToday().toLower(), activated, true);
        click("guess", refused, false);
        CLOptions.AlternateMD5Value = "Sesame";
        click("sesame", activated, true);
        CLOptions.AlternateMD5Value.clear();
        // An empty code switches it off without a word. It is switched on once more below, to show
        // that a plain click, which asks for nothing, ends it too.
        click(QString(), nullptr, false);
        click(Md5ForToday(), activated, true);
        QTest::mouseClick(logo, Qt::LeftButton);
        follow(desk, "Manage Calvane Updates");
        EXPECT_EQ(updates.last().detail, "");
    });
}

// Who has left without a word is found by his connection, not by a clock.
TEST_F(AdministrationWindow, ClearsTheLocksOfThoseWhoAreGone) {
    TQORDatabase bob;
    bob.DSNConnect(session.source(), "BOB", "demo");
    // BOB's lock is the oldest but bears the number of his open connection. The two of ABC are
    // new, and nobody is connected under their numbers.
    bob.Execute("INSERT INTO CFG_Lock (Table_Name, ID, Host_ID, User_ID, Lock_DateTime) VALUES "
                "('A', '1', '998', 'ABC', GETDATE()), ('A', '2', @@SPID, 'BOB', '01/01/2000'), ('A', '3', '997', 'ABC', GETDATE())");
    const InNextDialog locks([&](QDialog& dialog) {
        shoot(dialog, "locks");
        auto& holders = *dialog.findChild<TQORCheckListBox*>();
        for (int row = 0; row < holders.count(); ++row)
            if (holders.item(row)->data(Qt::UserRole).toString().endsWith("997")) holders.SetChecked(row, false);
        session.answers.expect("Clear operation complete.\r\n\r\n1 record lock has been cleared");
        Click(dynamic_cast<TBForm&>(dialog), "OK");
    });
    OpenScreen({.screen = "RECORDLOCKS"});
    // Lock 1 is gone, while 2 of BOB and 3 of ABC remain.
    EXPECT_EQ(db1.Query("SELECT User_ID FROM CFG_Lock ORDER BY ID").texts().join(u' '), "BOB ABC") << "of one connection alone";
    // Logging in clears the rest: 997 goes without anybody asking, and BOB keeps his lock in spite
    // of its date.
    TQORDatabase().DSNConnect(session.source(), "ANNA", "demo");
    EXPECT_EQ(db1.ExecuteCommand("SELECT User_ID FROM CFG_Lock"), "BOB") << "he is at work";

    // Without the procedure the clearing must fail, and the message has to give the telephone
    // number from the setting below.
    Define("DROP PROCEDURE QORWKS_CLIENT_CLEAR_LOCKS");
    StoreSetting("Calvane\\System\\SupportTelephone", "555-0100");
    const InNextDialog failing([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        form.findChild<TQORCheckListBox*>()->SetChecked(0, true);
        session.answers.expect("QORWKS_CLIENT_CLEAR_LOCKS");
        session.answers.expect(
            "Problem encountered clearing locks. \r\nIf this problem persists, please contact Calvane support at 555-0100.");
        Click(form, "OK");
        // After a failure the dialog stays open for another try, so the test has to close it.
        EXPECT_TRUE(form.isVisible());
        Click(form, "Close");
    });
    OpenScreen({.screen = "RECORDLOCKS"});
}
