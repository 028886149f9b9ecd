/*
 * Checks what the database layer writes out as text: rows in delimited files, the log of a script
 * run, the trail of an administrator's statements, and the transaction and timing logs. The
 * fixture connects to a test server and holds a temporary folder; a test runs SQL through that
 * connection, then compares the resulting file, table or log with literal text, cutting out times
 * first. The switches for logging are global, so the tests that turn on the administrator's trail
 * or the transaction log also turn it off. Login names and parameters are parsed at the end
 * without a database.
 */
#include "database/configuration.h"
#include "database/exports.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "database/scripts.h"

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include "support/files.h"
#include "support/heard.h"
#include "support/print_text.h"
#include "support/test_database.h"

namespace {

// Members are destroyed in reverse order, so the connection goes before the server it was opened
// on.
class Exports : public testing::Test {
protected:
    Exports() { db.DSNConnect(QString::fromStdString(server.source()), "sa", "demo"); }
    // A file that cannot be opened yields "no file", so a missing export fails the comparison
    // instead of passing for an empty one.
    static QString contents(const QString& path) {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : "no file";
    }
    TestDatabase server;
    TQORDatabase db;
    QTemporaryDir folder;
};

} // namespace

TEST_F(Exports, RowsBecomeLines) {
    const QString path = folder.filePath("rows.txt");
    // Between tabs the fields stay unquoted, the blank after a is trimmed and NULL leaves an empty
    // field, so the second row is b, a tab and the line end.
    EXPECT_TRUE(WriteRows(db.Query("SELECT 'a ', 1 UNION ALL SELECT 'b', NULL"), path, '\t'));
    EXPECT_EQ(contents(path), "a\t1\r\nb\t\r\n");
    // With a comma the fields are quoted, the number 2 included, and inner quotes are doubled. The
    // path is reused, so the export must also replace the earlier rows.
    EXPECT_TRUE(WriteRows(db.Query("SELECT 'say \"hello\", please', 2"), path, ','));
    EXPECT_EQ(contents(path), "\"say \"\"hello\"\", please\",\"2\"\r\n");

    // Cells that a spreadsheet could take for formulas. Those starting with =, @ or a blank and +
    // get an apostrophe in front; -12.50 is a number and a=b has its sign inside, so both stay
    // unchanged.
    const QString strangers =
        "SELECT '=HYPERLINK(\"http://evil\")' UNION ALL SELECT '@SUM(A1)' UNION ALL SELECT ' +1 SUM' UNION ALL SELECT "
        "'-12.50' UNION ALL SELECT 'a=b'";
    EXPECT_TRUE(WriteRows(db.Query(strangers), path, '\t', ExportFor::People));
    EXPECT_EQ(contents(path), "'=HYPERLINK(\"http://evil\")\r\n'@SUM(A1)\r\n' +1 SUM\r\n-12.50\r\na=b\r\n");
    EXPECT_TRUE(WriteRows(db.Query(strangers), path, '\t'));
    EXPECT_TRUE(contents(path).startsWith("=HYPERLINK")) << "payroll reads what was typed";
    // The bytes are compared undecoded because QString::fromUtf8 drops a leading byte order mark,
    // which is the very difference between the two readers.
    for (const auto& [reader, bytes] : {std::pair{ExportFor::People, "\uFEFF\"Łódź\"\r\n"}, {ExportFor::Programs, "\"Łódź\"\r\n"}}) {
        EXPECT_TRUE(WriteRows(db.Query("SELECT N'Łódź'"), path, ',', reader));
        QFile file(path);
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        EXPECT_EQ(file.readAll().toStdString(), bytes) << "a spreadsheet is told that it is UTF-8";
    }

    const Heard heard;
    EXPECT_FALSE(WriteRows(db.Query("SELECT 1"), folder.filePath("missing/rows.txt"), ','));
    EXPECT_EQ(heard.texts.size(), 1);
}

TEST_F(Exports, ScriptsRunBatchByBatch) {
    const QString script = folder.filePath("change.sql"), log = folder.filePath("change.log");
    // Covers GO in both cases, a message line with surplus blanks, a failing batch and an end
    // mark. The third INSERT stands behind --$end and must not run, which is why two rows are
    // counted below and not three.
    writeFile(script, "CREATE TABLE Steps (ID int) PRINT 'A new table'\ngo\n--$MSG  Filling \nINSERT INTO Steps VALUES (1)\nGO\n"
                      "SELECT * FROM Nowhere\nGO\nINSERT INTO Steps VALUES (2)\n--$end\nINSERT INTO Steps VALUES (3)");
    QStringList told;
    MessageLog messages(log);
    // With a log, the failing SELECT is recorded and later batches still run, but the result is
    // false all the same.
    EXPECT_FALSE(RunScriptFile(
        db, script, [&](const QString& text) { told.append(text); }, &messages));
    EXPECT_EQ(told, (QStringList{"Filling", ""}));
    EXPECT_EQ(db.ExecuteCommand("SELECT COUNT(*) FROM Steps"), "2") << "with a log the rest still runs";
    // Removes the time in front of an entry, from the four-digit year to "AM : " or "PM : ", so
    // that the rest can be compared literally.
    const QRegularExpression times("^\\d{4}.*[AP]M : ", QRegularExpression::MultilineOption);
    EXPECT_EQ(contents(log).remove(times).remove(u'\r').toStdString(), R"(Log file created.

SQL -> 
CREATE TABLE Steps (ID int) PRINT 'A new table'

A new table
Filling

SQL -> 
INSERT INTO Steps VALUES (1)


SQL -> 
SELECT * FROM Nowhere

[[Calvane Script Error]]
Invalid object name 'Nowhere'.

SQL -> 
INSERT INTO Steps VALUES (2)

)");
    const Heard heard;
    EXPECT_THROW(RunScriptFile(db, "missing.sql"), ESQLError);
    EXPECT_EQ(heard.texts, QStringList("Unable to run SQL script file missing.sql.  The file could not be located."));
    const QuietErrors quiet(db);
    // Steps is still there from the first run, so the CREATE TABLE batch already fails.
    EXPECT_THROW(RunScriptFile(db, script), ESQLError) << "without one the first error ends it";
}

TEST_F(Exports, WorkOfAnAdministratorLeavesItsTrace) {
    // Sets the global name for one block and clears it on the way out, even after an exception, so
    // that later statements and tests leave no trail.
    struct Desk {
        Desk() { SERVER_ADMIN_LOGGING = "PC7/demo"; }
        ~Desk() { SERVER_ADMIN_LOGGING.clear(); }
    };
    {
        const Desk desk;
        // Reading leaves no trail, even with leading blanks and a lower-case keyword.
        db.ExecuteCommand("  select 'not this'");
        db.Execute("UPDATE CFG_Configuration SET DatabaseType = 'P'");
        // The trail shows the question mark in place of the value, and the internal log must not
        // hold the value either.
        db.ExecuteWith("UPDATE CFG_Configuration SET DatabaseType = ?", {QString("secret")});
        StoreSetting("SQLServer\\LoggingCharacter", "'", db);
        const QuietErrors quiet(db);
        // A statement that fails is still part of the trail, as its fourth row shows.
        EXPECT_THROW(db.Execute("DELETE FROM Nowhere"), ESQLError);
    }
    // Runs after the desk is gone, so it is missing from the rows below; its 'T' is what
    // GetTrainingDatabase reads.
    db.Execute("UPDATE CFG_Configuration SET DatabaseType = 'T'");
    EXPECT_EQ(
        db.Query("SELECT SMIDENTIFIER + ' ' + CONVERT(varchar(200), SQLCOMMAND) FROM HISTORY_SYSTEM_SM").texts(),
        (QStringList{"PC7/demo UPDATE CFG_Configuration SET DatabaseType = 'P'", "PC7/demo UPDATE CFG_Configuration SET DatabaseType = ?",
                     "PC7/demo EXECUTE QORConfigWriteString 'SQLServer\\LoggingCharacter', ''''", "PC7/demo DELETE FROM Nowhere"}));
    EXPECT_TRUE(GetTrainingDatabase(db));
    EXPECT_FALSE(InternalLog().join("").contains("secret"));
}

TEST_F(Exports, TransactionsTellHowManyAreOpen) {
    const QString log = folder.filePath("transactions.log");
    StartTransactionLog(log);
    // The second round leaves the block without commit, so the destructor rolls back. Both rounds
    // report a count of 1, the transaction still being open when it is read.
    for (const bool keeps : {true, false}) {
        Transaction transaction(db);
        db.Execute("UPDATE CFG_Configuration SET DatabaseType = 'T'");
        if (keeps) transaction.commit();
    }
    EndLogs();
    // Cuts a date with the rest of its line but keeps the line break, while a line with
    // "Monitoring" goes entirely.
    const QRegularExpression times("\\d\\d/\\d\\d/\\d{4} .*|^.*Monitoring.*\\n", QRegularExpression::MultilineOption);
    EXPECT_EQ(contents(log).remove(times).toStdString(), " Begin Transaction    - \n Commit Transaction   - \n TRANCOUNT IN COMMIT=1\n"
                                                         " Begin Transaction    - \n Rollback Transaction - \n TRANCOUNT IN ROLLBACK=1\n");
}

TEST_F(Exports, SlowStatementsStandOutInTheLog) {
    db.ExecuteCommand("UPDATE QORSysConfig SET ValueString = '50' WHERE ConfigKey = 'SQLServer\\LoggingThreshold'");
    db.GetHostID();
    // A wait of 350 ms exceeds the threshold of 50 and gives a figure starting with 3. Such a line
    // carries four angle brackets, the quick SELECT 1 just one.
    db.Query("WAITFOR DELAY '00:00:00.350'");
    EXPECT_TRUE(InternalLog().last().contains(": <<<<finished command in 3")) << InternalLog().last().toStdString();
    db.Query("SELECT 1");
    EXPECT_TRUE(InternalLog().last().contains(": <  finished command in ")) << InternalLog().last().toStdString();
}

TEST(LoginModes, AreReadFromTheirNames) {
    for (const auto& [name, mode] : {std::pair{"SQL", TLoginMode::SQL},
                                     {"Trusted", TLoginMode::Trusted},
                                     {"MIXED", TLoginMode::Mixed},
                                     {"encrypted", TLoginMode::Encrypted},
                                     {"", TLoginMode::Unknown}})
        EXPECT_EQ(StringToLoginMode(name), mode) << name;
    EXPECT_EQ(EncryptPassword("password"), "5F9706BFAF87B74CDA08AE7B830DC6D0");
    TTrustedLogin login;
    login.ParseParameters("-TRUSTED=SRV:Payroll: clerks ");
    EXPECT_TRUE(login.ValidData());
    EXPECT_EQ(login.DSN(), "SRV : Payroll : clerks");
    // The same object is parsed again: with two parts instead of three it must turn invalid and
    // not live on the earlier data.
    login.ParseParameters("SRV:Payroll");
    EXPECT_FALSE(login.ValidData());
}
