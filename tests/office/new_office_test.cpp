/*
 * Drives the dialog that makes an office, from typed values to a database file and a registered
 * data source. The fixture writes small scripts into a temporary folder, links the needed programs
 * there and points the environment at it, so the dialog reads and writes inside that folder. The
 * tests then compare what was made with what was typed. The environment belongs to the whole
 * process and outlives a test, so the fixture sets it anew for each one.
 */
#include "office/new_office.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QLabel>
#include <QLineEdit>

namespace {

// ASSERT_TRUE leaves only this function, so the caller goes on even if the file couldn't be
// opened.
void write(const QString& file, const char* text) {
    QFile target(file);
    ASSERT_TRUE(target.open(QFile::WriteOnly)) << file.toStdString();
    target.write(text);
}

// An office whose scripts ask for little and make little.
class Office : public testing::Test {
protected:
    Office() {
        QDir(folder.path()).mkpath("share/calvane-quova");
        write(folder.filePath("share/calvane-quova/office.sql"), "CREATE TABLE Office (Company varchar(50), Password varchar(50))");
        // The dialog's fields carry the names of these variables. The RAISERROR lets the script
        // itself refuse, so the test can see its message arrive in a label.
        write(folder.filePath("share/calvane-quova/new_office.sql"),
              "DECLARE @Company varchar(30), @User varchar(8), @Password nvarchar(128)\n"
              "SELECT @Company = '',   -- on checks: Lone Star\n"
              "       @User = '',      -- in up to eight letters and digits: PAULA\n"
              "       @Password = ''\n"
              "IF @User = 'NOBODY' BEGIN RAISERROR('Nothing was done: %s is nobody.', 16, 1, @User) RETURN END\n"
              "INSERT INTO Office VALUES (@Company, @Password)\n");
        // section('/', -1) keeps what follows the last slash, so each link has the bare name of
        // its program.
        for (const char* program : {MAKE_DATABASE, DRIVER, REGISTER_DATABASE})
            QFile::link(program, folder.filePath(QString(program).section('/', -1)));
        qputenv("XDG_DATA_DIRS", folder.filePath("share").toLocal8Bit());
        qputenv("XDG_DATA_HOME", folder.filePath("home").toLocal8Bit());
        qputenv("ODBCSYSINI", folder.path().toLocal8Bit());
        qunsetenv("ODBCINI");
    }
    // A folder that doesn't exist gives an empty list, too.
    QStringList made() const { return QDir(folder.filePath("home/calvane")).entryList(QDir::NoDotAndDotDot | QDir::AllEntries); }

    QTemporaryDir folder;
};

} // namespace

TEST_F(Office, IsMadeOfItsValuesAndRegistered) {
    {
        NewOffice dialog(folder.path());
        dialog.show();
        const auto type = [&](const char* field, const char* text) { dialog.findChild<QLineEdit*>(field)->setText(text); };
        // Tries to finish the dialog first, then looks for the text in its labels, so each call is
        // another attempt.
        const auto says = [&](const QString& text) {
            dialog.accept();
            const QList<QLabel*> labels = dialog.findChildren<QLabel*>();
            return std::ranges::any_of(labels, [&](const QLabel* label) { return label->text().contains(text); });
        };
        type("Company", "O'Hara & Sons, Inc.");
        type("Password", "it's me");
        EXPECT_TRUE(says("fill in all fields"));
        // The script would refuse this user, but the differing passwords are reported first.
        type("User", "NOBODY");
        EXPECT_TRUE(says("passwords differ"));
        type("PasswordAgain", "it's me");
        EXPECT_TRUE(says("NOBODY is nobody"));
        EXPECT_TRUE(dialog.isVisible());
        type("User", "PAULA");
        // The name differs from the one to be made only in its capitals, and still counts as
        // taken.
        write(folder.filePath("odbc.ini"), "[OHARA Sons Inc]\nDriver = Other\n");
        EXPECT_TRUE(says("of this name already")) << "its data source would be replaced";
        QFile::remove(folder.filePath("odbc.ini"));
        qputenv("ODBCSYSINI", "/proc/none");
        dialog.accept();
        EXPECT_TRUE(dialog.isVisible()) << "it can't be registered";
        qputenv("ODBCSYSINI", folder.path().toLocal8Bit());
        dialog.accept();
        EXPECT_EQ(dialog.result(), QDialog::Accepted);
    }
    EXPECT_EQ(made(), QStringList("OHara Sons Inc.db")) << "nothing else stays";
    QFile sources(folder.filePath("odbc.ini"));
    ASSERT_TRUE(sources.open(QFile::ReadOnly));
    EXPECT_TRUE(sources.readAll().contains("[OHara Sons Inc]"));

    write(folder.filePath("look.sql"), "SELECT * FROM Office");
    QProcess look;
    // The program that made the database also reads it, with a tab between columns. The
    // apostrophes show that the values were quoted properly on their way into the script.
    look.start(MAKE_DATABASE, {folder.filePath("home/calvane/OHara Sons Inc.db"), folder.filePath("look.sql")});
    look.waitForFinished();
    EXPECT_EQ(look.readAllStandardOutput(), "O'Hara & Sons, Inc.\tit's me\n");
}

TEST_F(Office, IsMadeAfterAll) {
    const QString tables = folder.filePath("share/calvane-quova/office.sql"), later = folder.filePath("later.sql");
    QFile::rename(tables, later);
    NewOffice dialog(folder.path());
    dialog.show();
    // One text fits all fields: the two passwords agree, and five letters are short enough for the
    // user.
    for (QLineEdit* edit : dialog.findChildren<QLineEdit*>()) edit->setText("PAULA");
    dialog.accept();
    EXPECT_TRUE(dialog.isVisible()) << "there are no tables";
    QFile::rename(later, tables);
    dialog.accept();
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

TEST_F(Office, LeavesNothingWhenItIsGivenUp) {
    {
        NewOffice dialog(folder.path());
        dialog.show();
        dialog.reject();
    }
    EXPECT_EQ(made(), QStringList());
}
