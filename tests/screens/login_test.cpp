/*
 * Drives the login form and the data source form without a user and checks the entries they leave
 * in an odbc.ini of their own. Each test runs in a fixture that points ODBCINI into a temporary
 * folder, so sources written through adddsn or the set-up's save button land there and go with the
 * folder. Drivers are read from odbcinst.ini under ODBCSYSINI, which some tests add to. Dialogs
 * and questions that open on the way are met by handlers set up beforehand, so a handler has to
 * stand before the click or key that calls for it.
 */
#include "core/local_settings.h"
#include "database/data_sources.h"
#include "screens/session/data_source_form.h"
#include "screens/session/login_form.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/shown.h"
#include "support/test_database.h"
#include "support/windows.h"

#include <QApplication>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {
// The data sources of a user who has none yet.
class DataSources : public testing::Test {
protected:
    // Members are initialised before this body runs, so the folder exists and the old value is
    // already kept when the variable is overwritten.
    DataSources() { qputenv("ODBCINI", folder.filePath("odbc.ini").toUtf8()); }
    // A null value means that the variable was not set at all, which is not the same as set but
    // empty; only then is it removed instead of put back.
    ~DataSources() override {
        if (before.isNull())
            qunsetenv("ODBCINI");
        else
            qputenv("ODBCINI", before);
    }
    const TestDatabase server; // whether its driver is there is remembered from the first question on
    QTemporaryDir folder;
    QByteArray before = qgetenv("ODBCINI");
};

} // namespace

// adddsn and removedsn answer with a text, and an empty one means success.
TEST_F(DataSources, AreWrittenReplacedAndRemoved) {
    EXPECT_EQ(removedsn("First"), QString()) << "nothing there is no failure";
    // The server is given as a description with the name in brackets. The list of servers below
    // holds only SALES01, so the description has fallen away by then.
    ASSERT_EQ(adddsn("First", {"SQL Server", "Sales Server (SALES01)", " Payroll "}, false), QString());
    ASSERT_EQ(adddsn("Second", {"FreeTDS", "10.0.0.5", "Payroll"}, true), QString());
    EXPECT_EQ(ServersOfDataSources(), (QStringList{"10.0.0.5", "SALES01"}));
    // First exists already and is replaced, which is why SALES01 is gone afterwards. First and
    // Third now share SALES02, and it is still listed once.
    for (const char* name : {"First", "Third"}) ASSERT_EQ(adddsn(name, {"SQL Server", "SALES02", "Payroll"}, false), QString());
    EXPECT_EQ(ServersOfDataSources(), (QStringList{"10.0.0.5", "SALES02"}));
    EXPECT_EQ(removedsn("Second"), QString());
    EXPECT_TRUE(TQORDatabase::DSNList().contains("First"));
    EXPECT_FALSE(TQORDatabase::DSNList().contains("Second"));
}

// A driver that knows neither port nor certificate takes the road that was chosen for it.
TEST_F(DataSources, SayHowTheServerIsReached) {
    // Appending keeps the drivers already listed. The stream is a temporary, closed at the end of
    // the statement, so the entry is on disk before the first source is written.
    std::ofstream(qgetenv("ODBCSYSINI").toStdString() + "/odbcinst.ini", std::ios::app) << "[Roads]\nDriver = libtdsodbc.so\n";
    // Has to come before the first adddsn, so that the sections written below go to the temporary
    // folder and not to a file of the user.
    qputenv("FREETDSCONF", folder.filePath(".freetds.conf").toUtf8());
    // Line breaks and runs of blanks become single blanks, so a whole file can be compared as one
    // line. A file that can't be opened reads as empty.
    const auto textOf = [&](const char* name) {
        QFile file(folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll().simplified() : QByteArray();
    };
    // A section of somebody else, which has to outlast every writing and removing below.
    std::ofstream(folder.filePath(".freetds.conf").toStdString()) << "[other]\n\thost = old\n";
    // Each case holds the place, a piece expected in odbc.ini and what is added to .freetds.conf.
    // With the Roads driver, encryption alone fits into odbc.ini, but encryption with a
    // certificate needs a section of its own, which odbc.ini then names by Servername. A
    // certificate without encryption writes no section. Pieces ending in "Database" also prove
    // that nothing stands between the server and the database.
    const struct {
        ServerPlace place;
        const char *source, *own;
    } cases[] = {
        {{"Roads", "SALES01", "Payroll", true}, "Server=SALES01 Port=1433 Encryption=require ", ""},
        {{"Roads", "SALES01,1533", "Payroll"}, "Server=SALES01,1533 Database", ""},
        {{"Roads", "SALES01,1533", "Payroll", false, "/ca.pem"}, "Server=SALES01,1533 Database", ""},
        {{"Roads", "SALES01\\PAY", "Payroll"}, "Server=SALES01\\PAY Database", ""},
        {{"Roads", "SALES01", "Payroll", true, "/ca.pem"},
         "Servername=Road4 Database",
         " [Road4] host = SALES01 port = 1433 encryption = require ca file = /ca.pem"},
        {{"Roads", "SALES01\\PAY", "Payroll", true, TrustedHere},
         "Servername=Road5 Database",
         " [Road5] host = SALES01 instance = PAY encryption = require ca file = system"},
        {{"Another for SQL Server", "SALES01", "Payroll", true}, "Server=SALES01 Encrypt=yes TrustServerCertificate=yes", ""},
        {{"Another for SQL Server", "SALES01", "Payroll", true, TrustedHere}, "Server=SALES01 Encrypt=yes TrustServerCertificate=no", ""},
    };
    // Counts from 0, and the table relies on it: the fifth and sixth case expect sections called
    // Road4 and Road5. A case put in ahead of them shifts these names.
    int number = 0;
    for (const auto& c : cases) {
        const QString name = "Road" + QString::number(number++);
        ASSERT_EQ(adddsn(name, c.place, false), QString());
        QByteArray written = textOf("odbc.ini");
        written.replace(" = ", "=").replace("\t", "");
        EXPECT_TRUE(written.contains(c.source)) << written.toStdString();
        // The whole file is compared, so this shows both the new section and that the foreign one
        // was left as it was.
        EXPECT_EQ(textOf(".freetds.conf"), QByteArray("[other] host = old") + c.own);
        // Removing a source must take its section along, so that each case starts from the foreign
        // section alone.
        EXPECT_EQ(removedsn(name), QString());
        EXPECT_EQ(textOf(".freetds.conf"), "[other] host = old");
    }
    qunsetenv("FREETDSCONF");
}

TEST_F(DataSources, TheLoginAsksForWhatIsMissing) {
    for (const char* source : {"First", "Second"}) adddsn(source, {"SQL Server", "SALES01", "Payroll"}, false);
    // Stored before the form is built and emptied right after. The form still shows Second, so it
    // has taken the setting by then, and the setting doesn't reach later tests.
    StoreLocalConfig(Local::LastDataSource, "Second");
    TLoginForm form("27-S8", "17", "Calvane Quova");
    StoreLocalConfig(Local::LastDataSource, "");
    shoot(form, "login");
    form.show();
    EXPECT_EQ(form.DataSource(), "Second") << "where he was last";
    // Asks the form and not the application, so it works even where the window is not the active
    // one.
    const auto at = [&form] { return form.focusWidget()->objectName().toStdString(); };
    EXPECT_EQ(at(), "pdedUser") << "nobody was here before";
    // The focus is moved away from the user's field first. Finding it there after the click proves
    // that the refused OK has put it back.
    form.FocusPassword();
    form.setFocus();
    auto* ok = form.findChild<QPushButton*>("btnOK");
    ok->click();
    EXPECT_TRUE(form.isVisible());
    EXPECT_EQ(at(), "pdedUser");
    form.SetUserName("jdoe");
    // The name is there now, so the same button stops at the next empty field.
    ok->click();
    EXPECT_TRUE(form.isVisible());
    EXPECT_EQ(at(), "pdedPassword");
    form.SetPassword("secret");
    EXPECT_EQ(form.findChild<QLineEdit*>("pdedPassword")->echoMode(), QLineEdit::Password);
    ok->click();
    EXPECT_EQ(form.result(), int(QDialog::Accepted));
    // Accepting has hidden the form; it is shown again so that the way out by Cancel can be tried
    // on the same object.
    form.show();
    ClickButton(form, "btnCancel");
    EXPECT_FALSE(form.isVisible());
    EXPECT_EQ(form.result(), int(QDialog::Rejected));
}

TEST_F(DataSources, AreExplainedWhereTheyAreSetUp) {
    QStringList read;
    // Collects lines in the order in which the windows are read: login, set-up, help. The stored
    // text has to keep that order.
    const auto note = [&read](QWidget& window) { read += Shown(window).lines(); };
    TLoginForm login("27-S8", "17", "Calvane Quova");
    adddsn("First", {"SQL Server", "SALES01", "Payroll"}, false);
    login.show();
    note(login);
    // The help is opened from inside the set-up, so its handler is made inside the outer one,
    // ahead of the F1 that needs it. The comparison after the click counts on both dialogs being
    // closed again.
    const InNextDialog setUp([&](QDialog& dialog) {
        note(dialog);
        const InNextDialog help([&](QDialog& help) {
            note(help);
            help.findChild<QPushButton*>()->click();
        });
        QTest::keyClick(&dialog, Qt::Key_F1);
        for (auto* button : dialog.findChildren<QPushButton*>())
            if (button->text() == "&Cancel") button->click();
    });
    ClickButton(login, "btnSetupDatabase");
    ExpectAsIn("screens/login.txt", read.join(u'\n') + u'\n');
}

TEST_F(DataSources, TheLoginTakesWhatWasSetUpFromIt) {
    const std::filesystem::path all = qgetenv("ODBCSYSINI").toStdString();
    // Without the system's list, and with none of his own written yet, the user has no source at
    // all, which is what makes the login offer the set-up. The file is moved back once the new
    // source has arrived.
    std::filesystem::rename(all / "odbc.ini", all / "away.ini");
    TLoginForm form("27-S8", "17", "Calvane Quova");
    form.SetUserName("jdoe");
    form.show();
    // The user's name was given before the form was shown, so only the password is left to ask
    // for.
    EXPECT_EQ(form.focusWidget()->objectName(), "pdedPassword");
    const InNextDialog setUp([&](QDialog& dialog) {
        EXPECT_EQ(dialog.findChild<QLineEdit*>("LoginUser")->text(), "jdoe");
        dialog.findChild<QLineEdit*>("LoginUser")->setText("demo");
        dialog.findChild<QLineEdit*>("loginpassword")->setText("demo");
        dialog.findChild<QComboBox*>("Machines")->setEditText("(local)");
        dialog.findChild<QComboBox*>("databases")->setEditText(QString::fromStdString(server.file()));
        // The test comes first because saving is only opened by a connection that worked.
        ClickButton(dialog, "btest");
        ClickButton(dialog, "bsave");
    });
    Answers answers; // it offers that by itself
    answers.expect("There are no valid SQL Server ODBC connections on this workstation.", Answer::Yes);
    // The name arrives after the question and the set-up have run their course, so it is waited
    // for instead of checked at once.
    EXPECT_SOON(form.DataSource().startsWith("local_"));
    std::filesystem::rename(all / "away.ini", all / "odbc.ini");
    // Both had other values before, jdoe and nothing, so they were taken over from the set-up.
    EXPECT_EQ(form.UserName() + form.Password(), "demodemo");
}

TEST_F(DataSources, TheSetUpOpensStepByStep) {
    Tfrmodbc form("", "");
    // Names the enabled fields in a fixed order, so one comparison shows both what is open and
    // what is still closed.
    const auto open = [&] {
        QString names;
        for (const char* name : {"LoginUser", "loginpassword", "databases", "dsname", "btest", "bsave"})
            if (form.findChild<QWidget*>(name)->isEnabled()) names += QLatin1String(name) + u' ';
        return names.trimmed();
    };
    EXPECT_EQ(open(), "");
    EXPECT_EQ(form.findChild<QLineEdit*>("loginpassword")->echoMode(), QLineEdit::Password);
    form.findChild<QComboBox*>("Machines")->setEditText("SRV");
    EXPECT_EQ(open(), "LoginUser loginpassword");
    // A password without a user opens nothing further; the databases wait for both.
    form.findChild<QLineEdit*>("loginpassword")->setText("secret");
    EXPECT_EQ(open(), "LoginUser loginpassword");
    form.findChild<QLineEdit*>("LoginUser")->setText("jdoe");
    EXPECT_EQ(open(), "LoginUser loginpassword databases");
    // A database opens the test but not the name or the saving, as those wait for its success.
    form.findChild<QComboBox*>("databases")->setEditText("Payroll");
    EXPECT_EQ(open(), "LoginUser loginpassword databases btest");
    shoot(form, "data_source");
    // Puts the text back after looking, so that each call starts from the same filled form.
    const auto clear = [&](const char* field) {
        auto& edit = *form.findChild<QLineEdit*>(QLatin1String(field));
        const QString text = edit.text();
        edit.clear();
        const QString left = open();
        edit.setText(text);
        return left;
    };
    EXPECT_EQ(clear("loginpassword"), "LoginUser loginpassword");
    EXPECT_EQ(clear("LoginUser"), "LoginUser loginpassword");
    // User, password and database are still filled in here, yet all fields close.
    form.findChild<QComboBox*>("Machines")->setEditText("");
    EXPECT_EQ(open(), "") << "nothing goes on without a server";
}

TEST_F(DataSources, AreEncryptedAsItWasChosen) {
    const std::string drivers = qgetenv("ODBCSYSINI").toStdString() + "/odbcinst.ini";
    // A driver under a second name, pointing to a library from the test build. Encryption can't be
    // chosen for the local server as it stands, so the test needs another driver to choose.
    std::ofstream(drivers, std::ios::app) << "[Far SQL Server]\nDriver = "
                                          << (TestDatabase::build() / "server/driver/libcalvanesql.so").string() << "\n\n";
    for (const auto& [choice, written] : {std::pair{"Encrypted", "Encrypt=yes TrustServerCertificate=yes"},
                                          {"Encrypted, certificate checked", "Encrypt=yes TrustServerCertificate=no"},
                                          {"Not encrypted", "Encrypt=no TrustServerCertificate=yes"}}) {
        Tfrmodbc form("demo", "demo");
        // In a list that can't be typed into, a text that isn't there changes nothing, so these
        // have to match the entries exactly.
        const auto choose = [&](const char* name, const QString& text) { form.findChild<QComboBox*>(name)->setCurrentText(text); };
        choose("Machines", "(local)");
        EXPECT_FALSE(form.findChild<QWidget*>("encryption")->isEnabled()) << "what stays in this computer needs none";
        choose("drivers", "Far SQL Server");
        EXPECT_EQ(form.findChild<QComboBox*>("encryption")->currentText(), "Encrypted") << "unless somebody wants it otherwise";
        choose("encryption", choice);
        choose("databases", QString::fromStdString(server.file()));
        ClickButton(form, "btest");
        ClickButton(form, "bsave");
        QFile file(folder.filePath("odbc.ini"));
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        // Simplifying turns line breaks into blanks, so the expected piece also demands that the
        // two settings follow each other in this order.
        const QString text = QString::fromUtf8(file.readAll()).simplified();
        EXPECT_TRUE(text.contains(written)) << text.toStdString();
        // Otherwise the entry of one round could still satisfy the check of the next.
        removedsn(form.DataSource());
    }
    Tfrmodbc form("demo", "demo");
    auto& encryption = *form.findChild<QComboBox*>("encryption");
    form.findChild<QComboBox*>("drivers")->setCurrentText("Far SQL Server");
    std::ofstream(folder.filePath("office.pem").toStdString()) << "theirs";
    {
        // Leaving the file dialog without a file falls back to plain encryption, not to a checked
        // certificate with no file behind it.
        const InNextDialog none([](QDialog& dialog) { dialog.reject(); });
        encryption.setCurrentIndex(2);
        // Qt sends this signal only when a user picks an entry, not for setCurrentIndex, so the
        // test sends it itself.
        Q_EMIT encryption.activated(2);
        EXPECT_EQ(encryption.currentText(), "Encrypted");
    }
    const InNextDialog authority(File(folder.filePath("office.pem")));
    encryption.setCurrentIndex(2);
    Q_EMIT encryption.activated(2);
    // The entry takes on the name of the file and stays the chosen one.
    EXPECT_EQ(encryption.itemText(2), "Encrypted, certificate checked with office.pem");
    EXPECT_EQ(encryption.currentIndex(), 2);
}

TEST_F(DataSources, OneThatWasSetUpLeadsToItsDatabase) {
    Tfrmodbc form("demo", "wrong");
    form.findChild<QComboBox*>("Machines")->setEditText("(local)");
    form.findChild<QComboBox*>("databases")->setEditText(QString::fromStdString(server.file()));
    auto* save = form.findChild<QPushButton*>("bsave");
    // The password is wrong, so the test fails: name and saving stay closed and the label tells
    // why.
    ClickButton(form, "btest");
    EXPECT_FALSE(save->isEnabled());
    EXPECT_FALSE(form.findChild<QComboBox*>("dsname")->isEnabled());
    const QString refusal = form.findChild<QLabel*>("lblStatus")->text();
    EXPECT_TRUE(refusal.contains("Login failed")) << refusal.toStdString();
    form.findChild<QLineEdit*>("loginpassword")->setText("demo");
    EXPECT_EQ(form.findChild<QLabel*>("lblStatus")->text(), "") << "it was about the other one";
    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/calvane/"; // of this computer's server
    QDir().mkpath(data);
    QFile office(data + "Office.db");
    ASSERT_TRUE(QFile::copy(QString::fromStdString(server.file()), office.fileName()));
    auto& databases = *form.findChild<QComboBox*>("databases");
    // Opening the list is what looks for databases. The entries stay after it is closed, so the
    // copied file can be removed before the check.
    databases.showPopup();
    databases.hidePopup();
    office.remove();
    EXPECT_GE(databases.findText("Office"), 0);
    EXPECT_EQ(databases.currentText(), QString::fromStdString(server.file())) << "what was typed stays";
    ClickButton(form, "btest");
    ASSERT_TRUE(save->isEnabled());
    // The suggested name is made of the file's name up to its last dot.
    EXPECT_EQ(form.DataSource(), "local_" + QFileInfo(databases.currentText()).completeBaseName());
    EXPECT_TRUE(form.findChild<QComboBox*>("dsname")->isEnabled());
    // Blanks and the dash become underscores in the new name, as the message expected below
    // already shows.
    form.findChild<QComboBox*>("dsname")->setEditText("My Data-Source 1");
    {
        Answers answers;
        answers.expect("The connection \"My_Data_Source_1\" could not be saved.");
        // A folder can't be written as a file, so saving fails and the dialog must not be
        // accepted. The path is put right again before the second click, which needs no new test
        // of the connection.
        qputenv("ODBCINI", folder.path().toUtf8()); // which is no file
        save->click();
        EXPECT_NE(form.result(), int(QDialog::Accepted));
        qputenv("ODBCINI", folder.filePath("odbc.ini").toUtf8());
    }
    save->click();
    EXPECT_EQ(form.DataSource(), "My_Data_Source_1");
    EXPECT_EQ(form.result(), int(QDialog::Accepted));
    for (const char* name : {"Old Office", "Older Office"}) adddsn(name, {"SQL Server", "gone", "gone"}, false);
    // The sources were added after the form was built, so the lists have to be read anew when they
    // open.
    for (const auto& [list, holds] : {std::pair{"dsname", "Old Office"}, {"Machines", "gone"}}) {
        form.findChild<QComboBox*>(list)->showPopup();
        form.findChild<QComboBox*>(list)->hidePopup();
        EXPECT_GE(form.findChild<QComboBox*>(list)->findText(holds), 0) << list;
    }
    QStringList servers;
    for (int at = 0; at < form.findChild<QComboBox*>("Machines")->count(); ++at)
        servers += form.findChild<QComboBox*>("Machines")->itemText(at);
    EXPECT_EQ(servers.first(), "(local)");
    // This gives the number of entries it took out. Two sources name the server "gone", so 0 means
    // that it was listed once.
    EXPECT_EQ(servers.removeDuplicates(), 0);
    // A name that exists already keeps its blank, unlike the new one above. The source pointed to
    // a server called "gone" until now, so the connection below only works if saving has replaced
    // it.
    form.findChild<QComboBox*>("dsname")->setEditText("Old Office");
    save->click();
    EXPECT_EQ(form.DataSource(), "Old Office");
    TQORDatabase database;
    database.DSNConnect(form.DataSource(), form.User(), form.Password());
    EXPECT_TRUE(database.Active());
}
