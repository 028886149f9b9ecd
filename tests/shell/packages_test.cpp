/*
 * Runs an update from publication to the changed database: a list and its files are served or
 * picked from a folder, compared with their digests, stored in QORSysWorkstationFiles and applied
 * as SQL scripts. Where a download is wanted, a local server offers the files. The tests either
 * call UpdatePackages directly or press the buttons of the window that AdministerUpdates opens,
 * with the handler for a dialog set up before the call that brings it. The application path and
 * CLOptions.SAPassword outlast a single test, so the tests that set them put them back before they
 * end.
 */
#include "controls/grid/grid.h"
#include "core/deferred_command.h"
#include "database/stored_procedure.h"
#include "screens/session/command_line.h"
#include "shell/updates/update_admin.h"
#include "shell/updates/update_client.h"
#include "shell/updates/update_packages.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/windows.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QLabel>
#include <QLineEdit>
#include <QProcess>
#include <QRadioButton>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

#include <sodium.h>

namespace {

// Gives lower-case hex. The list carries it so, while files27.md5 and the stored MD5Checksum are
// in upper case, hence the toUpper() where a test writes or expects those.
QByteArray digest(const QByteArray& content) { return QCryptographicHash::hash(content, QCryptographicHash::Md5).toHex(); }

// An update server of this test alone.
class Maker {
public:
    // Listening without a port number lets the system pick a free one. The probe has to be closed
    // before the Python server is started with that number, or the port would still be taken.
    Maker() {
        QTcpServer probe;
        probe.listen(QHostAddress::LocalHost);
        const quint16 port = probe.serverPort();
        probe.close();
        // The certificate is made out to localhost because UpdateServer.ini gives that as the
        // server's name, and the client compares the two. The argument string is split at each
        // blank, so the folder's path may hold none.
        const QString certificate = folder_.filePath("certificate"), key = folder_.filePath("key");
        QProcess openssl;
        openssl.start("openssl", QString("req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj "
                                         "/CN=localhost -addext subjectAltName=DNS:localhost -batch -keyout %1 -out %2")
                                     .arg(key, certificate)
                                     .split(' '));
        // The server is handed both files by path, so they have to be complete before it starts.
        openssl.waitForFinished();
        QDir().mkpath(folder_.filePath("files/build-27/client"));
        server_.setProcessChannelMode(QProcess::ForwardedChannels);
        server_.start("/usr/bin/python3",
                      {testFile("shell/ftp_server.py"), QString::number(port), folder_.filePath("files"), certificate, key});
        // The server needs a moment before it listens. A refused connection comes back quickly, so
        // 3000 rounds with 20 ms of sleep give it about a minute; the first connection that
        // succeeds ends the wait. If none does, the constructor still returns, and the test fails
        // at its first fetch.
        for (int attempt = 0; attempt < 3000; ++attempt, QThread::msleep(20)) {
            QTcpSocket socket;
            socket.connectToHost(QHostAddress::LocalHost, port);
            if (socket.waitForConnected(1000)) break;
        }
        // Makes OpenSSL accept the self-signed certificate, in this process and in those it starts
        // later. The destructor takes the variable back, so no later test depends on a file that
        // is gone.
        qputenv("SSL_CERT_FILE", certificate.toLocal8Bit());
        writeFile(folder_.filePath("UpdateServer.ini"),
                  QString("[Server]\nName=localhost\nPort=%1\nAccount=12345678\nPassword=12345\n").arg(port).toUtf8());
        SetApplicationPath(folder_.path());
    }
    // Killing and waiting makes sure that the server has ended before its folder is removed:
    // members are destroyed in reverse order, server_ first and folder_ last.
    ~Maker() {
        SetApplicationPath({});
        qunsetenv("SSL_CERT_FILE");
        server_.kill();
        server_.waitForFinished();
    }
    // Writes the files and a list that describes them. For build 27-Z9 with one script the list
    // reads [00-00], BaseBuildRequired=*27-S1, [27-Z9], 1=<digest> *E27-Z9.sql, numbered from 1 in
    // the order given. A second call replaces the list but leaves earlier files in the folder,
    // where nothing names them any more.
    void publish(const char* build, const std::vector<std::pair<const char*, QByteArray>>& files, const char* required = "27-S1") {
        QByteArray list = QByteArray("[00-00]\nBaseBuildRequired=*") + required + "\n[" + build + "]\n";
        int number = 0;
        for (const auto& [name, content] : files) {
            list += QByteArray::number(++number) + '=' + digest(content) + " *" + name + '\n';
            writeFile(path(name), content);
        }
        writeFile(path("files27.ini"), list);
        // The list has a digest of its own, taken over its final text, so it must be written after
        // the last entry has been added.
        writeFile(path("files27.md5"), digest(list).toUpper() + " *files27.ini\n");
    }
    QString path(const char* name) const { return folder_.filePath("files/build-27/client/") + name; }

private:
    QTemporaryDir folder_;
    QProcess server_;
};

// The order of the members matters. The initializer of packages calls asOwner(), which needs
// session for the data source and owner for the connection, and its callback writes to status. All
// three have to be declared before it.
class Packages : public testing::Test {
protected:
    QStringList stored() { // besides the papers of every office
        // Sorted by name, so that a test can compare the result with a plain list whatever the
        // order of storing was.
        return db1
            .Query(
                "SELECT OSFileName FROM QORSysWorkstationFiles WHERE OSFileName NOT LIKE 'INVOICING%' AND OSFileName NOT LIKE 'RESUME:%' "
                "ORDER BY 1")
            .texts();
    }
    // GO ends a batch. The first batch leaves a table behind by which a test can tell whether the
    // script has run; the second returns the line that counts as success.
    const QByteArray good = "CREATE TABLE NewInThisBuild (A int)\nGO\nSELECT '$$ Script Check OK $$'\nGO\n";
    const QByteArray check = "SELECT '$$ Script Check OK $$'";
    // Connects as sa, since scripts create tables, and hands out the same object that the tests
    // later reach as owner.
    TQORDatabase& asOwner() {
        owner.DSNConnect(session.source(), "sa", "demo");
        return owner;
    }

    Session session;
    QString status;
    TQORDatabase owner;
    UpdatePackages packages{asOwner(), [this](const QString& text) { status = text; }};
};

} // namespace

TEST_F(Packages, AreFetchedCheckedStoredAndApplied) {
    Maker maker;
    // The size is looked up again with DATALENGTH below, so a download or an insert that loses a
    // part of the file is noticed.
    const QByteArray installer(2'500'000, 'i');
    // The report's name has blanks, a plus, a percent sign and a hash in it, and has to arrive in
    // the table unchanged as REP:27-Z9:Fees + 50% #1.rpt.
    maker.publish("27-Z9", {{"E27-Z9.sql", good}, {"P27-Z9.sql", check}, {"E27-Z9.pkg", installer}, {"Fees + 50% #1.rpt", "r"}});
    QString build;
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build)) << "only for users who may update";
    db1.Execute("UPDATE CFG_UserProfile SET IsAutoUpdate = 1 WHERE User_ID = 'demo'");
    CLOptions.SAPassword = "demo";
    // The label is read right after each click, so checking and downloading must be finished when
    // the click returns. The download follows the check, which finds out what build there is.
    const InNextDialog work([](QDialog& dialog) {
        const auto* says = dialog.findChild<QLabel*>("statuslabel");
        Click(dynamic_cast<TBForm&>(dialog), "Check for Update");
        EXPECT_EQ(says->text(), "An update to version 27-Z9 is available.");
        Click(dynamic_cast<TBForm&>(dialog), "Download Update");
        EXPECT_TRUE(says->text().contains("new build (27-Z9) ready")) << says->text().toStdString();
        dialog.close();
    });
    AdministerUpdates(false);
    CLOptions.SAPassword.clear();
    // E27-Z9.pkg is kept under the name 27-Z9SETUP.EXE. P27-Z9.sql was published but has no row of
    // its own.
    EXPECT_EQ(stored(), (QStringList{"27-Z9SETUP.EXE", "REP:27-Z9:Fees + 50% #1.rpt", "SQL:A27-Z9", "SQL:E27-Z9"}));
    const ResultSet row = db1.Query("SELECT DATALENGTH(BinaryImage), MD5Checksum FROM QORSysWorkstationFiles WHERE "
                                    "OSFileName = '27-Z9SETUP.EXE'");
    EXPECT_EQ(row.value(0, 0), "2500000");
    EXPECT_EQ(row.value(0, 1), QString::fromLatin1(digest(installer).toUpper()));
    EXPECT_TRUE(packages.DoScriptApplies()) << status.toStdString();
    // A count of 0 is the proof that the script ran: without the table the query would fail
    // instead of finding no rows.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM NewInThisBuild"), "0");
}

// Takes away one obstacle after the other: first the user's permission is missing, then the
// settings file, then a server that answers. Each reason shows up only when the one before it is
// gone.
TEST_F(Packages, AreUnknownWithoutTheirServer) {
    const QTemporaryDir program;
    SetApplicationPath(program.path());
    QString build;
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build));
    EXPECT_TRUE(packages.Reason().contains("Perform Automatic Update Checks"));
    db1.Execute("UPDATE CFG_UserProfile SET IsAutoUpdate = 1 WHERE User_ID = 'demo'");
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build));
    EXPECT_TRUE(packages.Reason().contains("No update server has been set up"));
    // Nothing listens on port 1 here, so the connection is refused and no server has to be
    // started.
    writeFile(program.filePath("UpdateServer.ini"), "[Server]\nName=localhost\nPort=1\n");
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build));
    EXPECT_TRUE(packages.Reason().contains("can't be reached"));
    SetApplicationPath({});
}

TEST_F(Packages, ThatDoNotFitAreRefused) {
    Maker maker;
    db1.Execute("UPDATE CFG_UserProfile SET IsAutoUpdate = 1 WHERE User_ID = 'demo'");
    QString build;
    // Here the list demands 27-Z9 of whoever takes the update. The next list goes back to 27-S1,
    // so that only the age of build 27-S8 can be the reason for its refusal.
    maker.publish("27-Z9", {{"E27-Z9.sql", good}}, "27-Z9");
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build)) << "this build is too old to take it";
    maker.publish("27-S8", {{"E27-S8.sql", good}});
    EXPECT_FALSE(packages.MorvantIsClientUpdateAvailable(false, build)) << "not newer";

    maker.publish("27-Z9", {{"E27-Z9.sql", good}, {"E27-Z9.pkg", "installer"}});
    // Changes the file after publish has listed its digest. The list is still in order, so the
    // refusal has to come from the installer's own digest.
    writeFile(maker.path("E27-Z9.pkg"), "something else");
    EXPECT_FALSE(packages.GetThisBuild(false));
    EXPECT_TRUE(status.contains("damaged"));
    // The missing table fails in the first batch, yet the second still returns the success line. A
    // check with an error in it must not pass because of how it ends.
    maker.publish("27-Z9", {{"E27-Z9.sql", good}, {"P27-Z9.sql", "SELECT * FROM Nowhere\nGO\n" + check}});
    EXPECT_FALSE(packages.GetThisBuild(false)) << "its check has failed";
    // Looked at once, after both failed fetches: neither may leave a part of its files behind, not
    // even the good script.
    EXPECT_EQ(stored(), QStringList());
}

TEST_F(Packages, AreSignedWhereTheOfficeAsksForIt) {
    unsigned char key[crypto_sign_PUBLICKEYBYTES], secret[crypto_sign_SECRETKEYBYTES];
    crypto_sign_keypair(key, secret);
    // Makes a detached signature of crypto_sign_BYTES bytes, kept apart from the text it belongs
    // to. The key pair is new in each run.
    const auto sign = [&](const QByteArray& text) {
        QByteArray signature(crypto_sign_BYTES, '\0');
        crypto_sign_detached(reinterpret_cast<unsigned char*>(signature.data()), nullptr,
                             reinterpret_cast<const unsigned char*>(text.constData()), text.size(), secret);
        return signature;
    };
    QTemporaryDir program, package;
    writeFile(program.filePath("UpdateServer.ini"), "[Server]\nPublicKey=" + QByteArray(reinterpret_cast<char*>(key), sizeof key).toHex());
    SetApplicationPath(program.path());
    const auto upload = [&](const QByteArray& installer) {
        // The signature is for the text "installer" whatever is uploaded, while the digests below
        // fit the real content. So "another one" passes its digest and can be refused for its
        // signature alone.
        const QByteArray signature = sign("installer");
        writeFile(package.filePath("E27-Z9.pkg"), installer);
        writeFile(package.filePath("E27-Z9.pkg.sig"), signature);
        writeFile(package.filePath("files27.ini"),
                  "[27-Z9]\n1=" + digest(installer) + " *E27-Z9.pkg\n2=" + digest(signature) + " *E27-Z9.pkg.sig\n");
        return packages.UploadFiles(package.filePath("files27.ini"));
    };
    EXPECT_FALSE(upload("another one"));
    EXPECT_TRUE(status.contains("isn't signed"));
    EXPECT_EQ(stored(), QStringList());
    EXPECT_TRUE(upload("installer")) << status.toStdString();

    const QString download = GetReadWritePathUser() + "27-Z9SETUP.EXE";
    writeFile(download, "installer");
    EXPECT_TRUE(VerifyDownload(download, db1));
    writeFile(download, "another one"); // by somebody who may write the table, digest and all
    // The table's digest is made to agree with the changed file, which leaves the signature as the
    // one thing that speaks against it. The message is announced before the call that shows it.
    db1.Execute("UPDATE QORSysWorkstationFiles SET MD5Checksum = '" + digest("another one") + "' WHERE OSFileName = '27-Z9SETUP.EXE'");
    session.answers.expect("isn't signed by its maker");
    EXPECT_FALSE(VerifyDownload(download, db1));
    // This script goes into the table directly, without a signature. As long as UpdateServer.ini
    // names a public key, DoScriptApplies has to refuse it although the script itself would
    // succeed.
    db1.ExecuteWith("INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES ('SQL:E27-Z9', ?)", {{good, true}});
    session.answers.expect("isn't signed by its maker");
    EXPECT_FALSE(packages.DoScriptApplies());
    SetApplicationPath({});
}

// UpdaterEnabled isn't set here, unlike in the tests that go on to apply, so the button brings a
// question first. After No the window must be usable again, for the next click closes it.
TEST_F(Packages, LockNobodyOutUnasked) {
    db1.ExecuteWith("INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES ('SQL:E27-Z9', ?)", {{good, true}});
    CLOptions.SAPassword = "demo";
    const InNextDialog work([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        session.answers.expect("Workstations don't look for updates", Answer::No); // as every office begins
        Click(form, "Apply Update");
        Click(form, "Close");
    });
    AdministerUpdates(false);
    CLOptions.SAPassword.clear();
}

// Whoever says that there are backups, puts his name to it.
TEST_F(Packages, AreUploadedDeletedAndAppliedByHand) {
    const QTemporaryDir package, program;
    // The value of Rate begins with its verb, because the notice puts it behind "rates for
    // assistance": together they read "rates for assistance are $150 an hour".
    writeFile(program.filePath("UpdateServer.ini"), "[Support]\nRate=are $150 an hour\nTelephone=555-0100\n");
    SetApplicationPath(program.path());
    // Besides making the table, the script raises the required build to 27-Z9. Required and stored
    // build are then equal, which is why Apply Update is disabled afterwards.
    const QByteArray script = "UPDATE QORSysConfig SET ValueString = '27-Z9' WHERE ConfigKey = 'Calvane\\BuildMin'\nGO\n" + good;
    writeFile(package.filePath("E27-Z9.sql"), script);
    writeFile(package.filePath("E27-Z9.pkg"), "installer");
    // The newest build stands between two older ones, and only its files exist in the folder.
    // Taking the first or the last section would find no script to store.
    writeFile(package.filePath("files27.ini"),
              "[27-S8]\n1=" + digest("") + " *E27-S8.sql\n[27-Z9]\n1=" + digest(script) + " *E27-Z9.sql\n2=" + digest("installer") +
                  " *E27-Z9.pkg\n[27-S9]\n1=" + digest("") + " *E27-S9.sql\n[00-00]\nBaseBuildRequired=*27-S1\n"); // in any order
    Configure(Key::UpdaterEnabled, "Yes");
    CLOptions.SAPassword = "demo";
    QObject desk;
    QList<DeferredCommand> left; // to the main window
    setDeferredCommandReceiver(&desk, [&left](DeferredCommand command, const QString&) { left += command; });
    const InNextDialog work([&](QDialog& dialog) {
        auto& administration = dynamic_cast<TBForm&>(dialog);
        {
            const InNextDialog manage([&](QDialog& builds) {
                auto& form = dynamic_cast<TBForm&>(builds);
                const QAction* remove = form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete");
                // The first round uploads and deletes, the second uploads again and leaves the
                // files for Apply Update. Delete has to be disabled at the start of both, since
                // nothing is stored then.
                for (const bool stays : {false, true}) {
                    EXPECT_FALSE(remove->isEnabled());
                    {
                        const InNextDialog pick(File(package.filePath("files27.ini")));
                        Click(form, "Upload...");
                    }
                    EXPECT_EQ(stored(), (QStringList{"27-Z9SETUP.EXE", "SQL:E27-Z9"}));
                    if (!stays) Click(form, "Delete");
                }
                Click(form, "Close");
            });
            Click(administration, "Manage Updates...");
        }
        // A second connection holds the payroll lock, as another workstation would. It stays
        // locked for the first two names and is released just before Ann signs.
        TQORDatabase payroll;
        payroll.DSNConnect(session.source(), "demo", "demo");
        payroll.Execute("EXECUTE LOCK_ACQUIRE 'PR_BUILD', 'ALL'");
        // With an empty name the notice is cancelled before any lock is tried, so no message is
        // expected. Bob signs but meets the lock. Ann signs after its release, and hers is the one
        // attempt that creates the table.
        for (const char* name : {"", "Bob", "Ann"}) {
            const bool isFree = QLatin1String(name) == "Ann";
            if (isFree) payroll.Execute("EXECUTE LOCK_RELEASE 'PR_BUILD', 'ALL'");
            if (*name && !isFree) session.answers.expect("Unable to lock the database to update it.");
            const InNextDialog notice([&](QDialog& backups) {
                const QString words = backups.findChild<QLabel*>()->text();
                EXPECT_TRUE(words.contains("rates for assistance are $150 an hour") && words.contains("Support at 555-0100 before"));
                // The field for the name must have the focus as soon as the notice opens, or this
                // finds another widget. Return is pressed once while it is empty, and the notice
                // has to stay.
                auto& signature = *qobject_cast<QLineEdit*>(backups.focusWidget());
                QTest::keyClick(&signature, Qt::Key_Return);
                EXPECT_TRUE(backups.isVisible()) << "he has to sign";
                QTest::keyClicks(&signature, name);
                if (*name) return QTest::keyClick(&signature, Qt::Key_Return);
                const auto buttons = backups.findChildren<QPushButton*>();
                (*std::ranges::find(buttons, QString("&Cancel"), &QPushButton::text))->click();
            });
            Click(administration, "Apply Update");
            EXPECT_EQ(db1.DoesTableRowExist("SYSOBJECTS", "name = 'NewInThisBuild'"), isFree);
        }
        EXPECT_TRUE(administration.findChild<QLabel*>("statuslabel")->text().contains("upgraded successfully"));
        EXPECT_FALSE(administration.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Apply Update")->isEnabled()) << "it is done";
        EXPECT_FALSE(db1.DoesTableRowExist("CFG_Lock", "Table_Name = 'PR_BUILD'")) << "payroll may go on";
        Click(administration, "Close");
    });
    AdministerUpdates(false);
    // The command is delivered later through the event loop, hence the waiting comparison. Exactly
    // one is expected from three attempts, as two of them changed nothing.
    EXPECT_EQ_SOON(left, QList{DeferredCommand::DatabaseUpdated});
    CLOptions.SAPassword.clear();
    SetApplicationPath({});
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM HISTORY_SYSTEM_SM WHERE SQLCommand = 'Updating system initials: Ann'"), "1|");
}

TEST_F(Packages, CanBeAppliedOnceTheyAreNewerThanWhatIsRequired) {
    CLOptions.SAPassword = "demo";
    // An entry of a workstation that has begun to fetch 27-Z9 and got to 40%. It stays for all the
    // cases below but is listed only where 27-Z9 is the stored build.
    db1.Execute("EXECUTE QORLogAutoUpdate 'PC7', '27-Z9SETUP.EXE: BEGIN [27-S8] (40%) '");
    // Each case gives the required build, the stored one, a part of the status text and whether
    // Apply Update is enabled. Required 27-S8 with 27-Z9 stored is ready; 27-Z9 with 27-S9 is not,
    // because the stored build is older than what the database already asks for.
    for (const auto& [required, stored, says, isReady] : {std::tuple{"", "", "misconfigured", false},
                                                          {"27-S8", "", "no updates available. The current build is 27-S8", false},
                                                          {"27-Z9", "27-S9", "(27-Z9) is the newer than", false},
                                                          {"27-S8", "27-Z9", "new build (27-Z9) ready", true},
                                                          {"27-Z9", "27-Z9", "(27-Z9) is the newest", false}}) {
        Configure(Key::BuildMin, required);
        db1.Execute("DELETE FROM QORSysWorkstationFiles");
        // 27-A1 is stored beside the build of the case, so the newest of several has to be found.
        if (*stored) db1.Execute(QString("INSERT INTO QORSysWorkstationFiles (OSFileName) VALUES ('SQL:E27-A1'), ('SQL:E%1')").arg(stored));
        const InNextDialog look([&](QDialog& dialog) {
            EXPECT_TRUE(dialog.findChild<QLabel*>("statuslabel")->text().contains(says)) << says;
            EXPECT_EQ(dialog.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Apply Update")->isEnabled(), isReady) << says;
            const auto rows = [&dialog] { return dialog.findChild<TQORGridSQL*>()->GetRowCount(); };
            const int fetching = QLatin1String(stored) == "27-Z9" ? 1 : 0;
            EXPECT_EQ(rows(), fetching);
            // The entry says BEGIN, so the filter for finished ones shows nothing, and the others
            // still show it.
            for (auto* filter : dialog.findChildren<QRadioButton*>()) {
                filter->click();
                EXPECT_EQ(rows(), filter->text().contains("Finished") ? 0 : fetching) << filter->text().toStdString();
            }
            // The plain right click comes first and must change nothing. With Ctrl the item
            // becomes enabled even where no update is ready, and it would stay so for a plain
            // click after it.
            for (const auto keys : {Qt::NoModifier, Qt::ControlModifier}) { // as product support knows
                QTest::mouseClick(dialog.findChild<QLabel*>("statuslabel"), Qt::RightButton, keys);
                EXPECT_EQ(dialog.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Apply Update")->isEnabled(),
                          isReady || keys == Qt::ControlModifier);
            }
            dialog.close();
        });
        AdministerUpdates(false);
    }
    CLOptions.SAPassword.clear();
}

TEST_F(Packages, AFailedScriptIsAFailure) {
    session.answers.expect("no install script");
    EXPECT_FALSE(packages.DoScriptApplies());
    // Three ways to miss success: the line is never returned, an earlier batch fails although the
    // line follows, or the line stands in the script but its condition is false. What counts is
    // the output, not the text.
    for (const QByteArray& script : {QByteArray("SELECT 'done'"), QByteArray("SELECT * FROM Nowhere\nGO\n") + check,
                                     QByteArray("IF 1 = 2 SELECT '$$ Script Check OK $$'")}) {
        db1.Execute("DELETE FROM QORSysWorkstationFiles");
        db1.ExecuteWith("INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES ('SQL:E27-Z9', ?)", {{script, true}});
        // Puts the success line on the very connection that packages uses. Output from before the
        // script began must not be taken for its own.
        owner.Execute("PRINT '$$ Script Check OK $$'"); // that was another script
        session.answers.expect("The automatic update has failed");
        EXPECT_FALSE(packages.DoScriptApplies()) << script.constData();
    }
    const QString script = GetReadWritePathConfigUserDSN(db1) + "updates/E27-Z9.SQL";
    // An earlier attempt has left a file of this name, and mkdir would fail while it exists. The
    // folder then keeps the script from being written, until rmdir clears the way for the attempt
    // by hand.
    QFile::remove(script);
    QDir().mkdir(script); // in its way
    session.answers.expect("could not be written");
    EXPECT_FALSE(packages.DoScriptApplies());
    QDir().rmdir(script);
    Configure(Key::UpdaterEnabled, "Yes");
    CLOptions.SAPassword = "demo";
    // The table still holds the last of the three scripts, so applying by hand fails too, and the
    // window has to say so in its label.
    const InNextDialog byHand([&](QDialog& dialog) {
        const InNextDialog notice([](QDialog& backups) {
            QTest::keyClicks(backups.focusWidget(), "Ann");
            QTest::keyClick(backups.focusWidget(), Qt::Key_Return);
        });
        session.answers.expect("The automatic update has failed");
        Click(dynamic_cast<TBForm&>(dialog), "Apply Update");
        const QString says = dialog.findChild<QLabel*>("statuslabel")->text();
        EXPECT_TRUE(says.contains("Failure. ") && says.endsWith("says what went wrong")) << says.toStdString();
        dialog.close();
    });
    AdministerUpdates(false);
    CLOptions.SAPassword.clear();
}
