/*
 * Exercises the way to a SQL Server: choosing a driver, testing a place, writing and removing data
 * sources, and what the user is told when a server refuses, is too old, stays silent or goes away.
 * Servers on the network are played by a Python script, one process per PlayedServer, whose mood
 * argument picks the behaviour, while an embedded test database serves as the local one. Heard
 * collects the messages shown, and the tests compare its texts after a failure. ODBCSYSINI and
 * ODBCINI must be set, as driver and data source entries go through the files they name.
 */
#include "database/data_sources.h"
#include "database/row_lock.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/print_text.h"
#include "support/test_database.h"

#include <QProcess>
#include <QTemporaryDir>
#include <atomic>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

using testing::HasSubstr;

// An office's server, as an installed driver finds it.

namespace {

// Owns one server process for as long as the object lives, so it has to outlive the connections
// made to its place.
class PlayedServer {
public:
    explicit PlayedServer(const QString& mood) {
        process_.start("/usr/bin/python3", {testFile("database/sql_server.py"), mood});
        // The script's first line of output is its port. Without waiting for it, however long it
        // takes, the address below would lack the port.
        process_.waitForReadyRead(-1);
        place = {"FreeTDS", "127.0.0.1," + process_.readLine().trimmed(), "Payroll"};
    }
    ~PlayedServer() {
        process_.kill();
        // kill returns before the process is gone, and a QProcess destroyed while its process
        // still runs complains about it.
        process_.waitForFinished();
    }
    ServerPlace place;

private:
    QProcess process_;
};

class Servers : public testing::Test {
protected:
    Servers() {
        // Appending keeps the drivers already listed. The member embedded is built before this
        // body runs.
        std::ofstream(std::string(std::getenv("ODBCSYSINI")) + "/odbcinst.ini", std::ios::app)
            << "\n[FreeTDS]\nDescription = TDS driver (Sybase/MS SQL)\nDriver = libtdsodbc.so\n";
    }
    // Returns what IsSqlOK told its callback, and also fails the test if the place is accepted.
    std::string test(const ServerPlace& place) {
        QString said;
        EXPECT_FALSE(IsSqlOK(place, "jdoe", "secret", [&](const QString& text) { said = text; }));
        return said.toStdString();
    }
    const TestDatabase embedded;
};

} // namespace

TEST_F(Servers, AreReachedThroughTheDriverThatLeadsToThem) {
    EXPECT_EQ(SqlServerDrivers(), (QStringList{"FreeTDS", "SQL Server"}));
    // A name of another machine leads to FreeTDS; "(local)" and an empty name mean this computer
    // and lead to the "SQL Server" driver.
    EXPECT_EQ(UsualSqlServerDriver("SALES01"), "FreeTDS");
    for (const char* here : {"(local)", ""}) EXPECT_EQ(UsualSqlServerDriver(here), "SQL Server");
    EXPECT_THAT(test({"SQL Server", "SALES01", "Payroll"}), HasSubstr("on this computer"));
    EXPECT_THAT(test({"SQL Server", "SALES\n01", "Payroll"}), HasSubstr("line breaks"));
    // Nothing is expected to listen on port 1. The same place with encryption switched on gets a
    // longer message, because a wrong encryption setting could be the cause as well.
    EXPECT_THAT(test({"FreeTDS", "127.0.0.1,1", "Payroll"}), HasSubstr("No SQL Server answers there by this name."));
    EXPECT_THAT(test({"FreeTDS", "127.0.0.1,1", "Payroll", true}), HasSubstr("by this name, or its encryption isn't what was chosen."));
    // The temporary server lives until the end of the full expression, so it is still running
    // while test connects.
    EXPECT_THAT(test(PlayedServer("refuses").place), HasSubstr("Login failed for user 'jdoe'."));
    // An empty list alone wouldn't tell a refusal from a server without databases, so the text is
    // checked too: it stays empty when the server answers.
    for (const bool refuses : {true, false}) {
        QString said;
        const PlayedServer server(refuses ? "refuses" : "answers");
        const QStringList databases = DatabasesOfServer(server.place, "jdoe", "secret", [&](const QString& text) { said = text; });
        EXPECT_EQ(databases.isEmpty(), refuses);
        EXPECT_EQ(said, refuses ? "Login failed.  Please use different settings.\nLogin failed for user 'jdoe'." : "");
    }
    std::ofstream(std::string(std::getenv("ODBCSYSINI")) + "/odbcinst.ini", std::ios::app)
        << "\n[Tabular]\nDescription = A driver for SQL Server\n[Ledger]\nDescription = Another database\n";
    // Tabular is recognised by its description, SQL Native Client by its name without an entry
    // written here.
    EXPECT_TRUE(IsSqlServerDriver("Tabular") && IsSqlServerDriver("SQL Native Client") && !IsSqlServerDriver("Ledger"));
}

// Each driver has its own words for where the server is and how it is spoken to.
TEST_F(Servers, AreDescribedAsTheirDriverReadsIt) {
    std::ofstream(std::string(std::getenv("ODBCSYSINI")) + "/odbcinst.ini", std::ios::app)
        << "\n[Tabular]\nDescription = A driver for SQL Server\n";
    // Each case holds the place, whether the login is trusted, and the lines that differ by
    // driver, joined with |. "Sales (SALES01)" yields the part in parentheses. FreeTDS gets
    // Port=1433 only where the name has neither a port, as in SALES01,1533, nor an instance, as in
    // SALES01\PAY.
    const std::tuple<ServerPlace, bool, const char*> cases[] = {
        {{"SQL Server", "Sales (SALES01)", " Payroll "}, false, "Server=SALES01"},
        {{"Tabular", "SALES01", "Payroll"}, true, "Server=SALES01|Encrypt=no|TrustServerCertificate=yes"},
        {{"Tabular", "SALES01", "Payroll", true, "/office.pem"}, false, "Server=SALES01|Encrypt=yes|TrustServerCertificate=no"},
        {{"FreeTDS", "SALES01", "Payroll"}, false, "Server=SALES01|Port=1433"},
        {{"FreeTDS", "SALES01,1533", "Payroll"}, false, "Server=SALES01,1533"},
        {{"FreeTDS", "SALES01\\PAY", "Payroll", true}, false, "Server=SALES01\\PAY|Encryption=require"}};
    for (const auto& [place, isTrusted, road] : cases) {
        // An empty text means success; otherwise it would be the error.
        EXPECT_EQ(adddsn("Office", place, isTrusted), "");
        std::ifstream file(std::getenv("ODBCINI"));
        // Cuts out the section from its heading to the next one. The loop below then drops the
        // spaces around =, so that the layout of the ini file doesn't matter.
        QStringList lines = QString::fromStdString({std::istreambuf_iterator<char>(file), {}})
                                .section("[Office]\n", 1)
                                .section("\n[", 0, 0)
                                .split('\n', Qt::SkipEmptyParts);
        for (QString& line : lines) line = line.section('=', 0, 0).trimmed() + '=' + line.section('=', 1).trimmed();
        EXPECT_EQ(lines.join('|').toStdString(), QString("Driver=%1|%2|Database=Payroll|Trusted_Connection=%3|Network=dbmssocn|AnsiNPW=No|"
                                                         "Description=Calvane Database Connection|QuotedID=No|ClientCharset=UTF-8")
                                                     .arg(place.driver, road, isTrusted ? "Yes" : "No")
                                                     .toStdString());
        // The next case uses the same name and must not find lines of this one.
        EXPECT_EQ(removedsn("Office"), "");
    }
}

TEST_F(Servers, AreVouchedForInAFileThatHoldsOthersToo) {
    const QTemporaryDir folder;
    const QString name = folder.filePath("freetds.conf");
    // Leads FreeTDS to a file in the temporary folder. The environment belongs to the whole
    // process, so the variable is unset again at the end.
    qputenv("FREETDSCONF", name.toUtf8());
    const auto text = [&] {
        QFile file(name);
        return file.open(QIODevice::ReadOnly) ? file.readAll().toStdString() : "";
    };
    // Without encryption this file has nothing to say about the source, so adding and removing it
    // must not even create the file.
    EXPECT_EQ(adddsn("Office", {"FreeTDS", "SALES01", "Payroll"}, false), "");
    EXPECT_TRUE(TQORDatabase::DSNList().contains("Office"));
    EXPECT_EQ(removedsn("Office"), "");
    EXPECT_FALSE(TQORDatabase::DSNList().contains("Office") || QFile::exists(name)) << "nobody needs it";
    // There is no line end after the last entry. The new section has to supply one, and it stays
    // after the removal, hence others + '\n' at the end.
    const std::string others = "[other]\n\thost = old";
    writeFile(name, QByteArray::fromStdString(others)); // somebody has written it by hand
    // The second round must replace the section of the first: port 1533 gives way to 1544 and one
    // [Office] is left.
    for (const char* port : {"1533", "1544"}) {
        EXPECT_EQ(adddsn("Office", {"FreeTDS", QString("SALES01,") + port, "Payroll", true, "/office.pem"}, false), "");
        EXPECT_EQ(text(),
                  others + "\n[Office]\n\thost = SALES01\n\tport = " + port + "\n\tencryption = require\n\tca file = /office.pem\n");
    }
    EXPECT_EQ(removedsn("Office"), "");
    EXPECT_EQ(text(), others + '\n');
    qunsetenv("FREETDSCONF");
}

TEST_F(Servers, HaveTheOfficesDatabaseOrAnother) {
    const auto isOurs = [this] {
        return IsSqlOK({"SQL Server", "(local)", QString::fromStdString(embedded.file())}, "sa", "demo", [](const QString&) {});
    };
    EXPECT_TRUE(isOurs());
    TQORDatabase owner;
    owner.FRunClientConnect = false;
    owner.DSNConnect(QString::fromStdString(embedded.source()), "sa", "demo");
    // The check turns on this procedure: once it is dropped, the same place and login are no
    // longer accepted.
    owner.Execute("DROP PROCEDURE QORWKS_CLIENT_DBCONNECT");
    EXPECT_FALSE(isOurs());
}

TEST_F(Servers, ThatAreTooOldAreLeftAgain) {
    const PlayedServer server("old");
    const Heard heard;
    TQORDatabase database;
    // The server reports 06.00.2000, less than the 07.00.0961 needed. The connection has been made
    // by then, so it must be closed again, not just reported.
    EXPECT_THROW(database.DriverConnect("DRIVER=FreeTDS;SERVER=" + server.place.machine + ";UID=a;PWD=b;", false, false), ESQLError);
    EXPECT_EQ(heard.texts,
              QStringList("A newer version of SQL Server is needed.\nThe current version is 06.00.2000 - version 07.00.0961 is needed."));
    EXPECT_FALSE(database.Active());
}

TEST_F(Servers, ThatAreSilentHoldNobody) {
    const PlayedServer server("silent");
    EXPECT_THAT(test(server.place), HasSubstr("does not answer"));

    TQORDatabase database;
    // Long enough that the timeout can't end the wait first, so the exception has to come from
    // Cancel.
    database.FLoginTimeout = 100'000;
    std::atomic<bool> over = false;
    // Cancel is repeated every 50 ms, because a single one might come before there is anything to
    // cancel. The loop ends only through over, which must therefore be set before join.
    std::thread person([&] {
        for (; !over; std::this_thread::sleep_for(std::chrono::milliseconds(50))) database.Cancel();
    });
    EXPECT_THROW(database.DriverConnect("DRIVER=FreeTDS;SERVER=" + server.place.machine + ";UID=a;PWD=b;", false, false), EUserAbort);
    over = true;
    person.join();
    EXPECT_FALSE(database.Active());
}

// In the middle of work, whatever words the driver has for it.
TEST_F(Servers, ThatGoAreToldOnceAndFoundAgain) {
    Heard messages;
    // Expects exactly one message and then clears the list, so that each failure is counted by
    // itself. value(0) gives an empty text when there is no message, which fails the check instead
    // of crashing.
    const auto said = [&](const char* words) {
        EXPECT_EQ(messages.texts.size(), 1);
        EXPECT_TRUE(messages.texts.value(0).contains(QLatin1String(words))) << messages.texts.join('\n').toStdString();
        messages.texts.clear();
    };
    // Two servers, so that idle can lose its connection without touching that of database. Words
    // within the statements, such as Gone, Silent, Unheard and Restart, steer the played server.
    const PlayedServer server("answers"), restarted("answers");
    TQORDatabase database, idle;
    database.DriverConnect("DRIVER=FreeTDS;SERVER=" + server.place.machine + ";UID=a;PWD=b;", false, false);
    idle.DriverConnect("DRIVER=FreeTDS;SERVER=" + restarted.place.machine + ";UID=a;PWD=b;", false, false);
    idle.Execute("SELECT 'Restart'");
    // A read outside a transaction changes nothing, so it can be asked again on a new connection.
    // No message may appear either: the first call of said below would count it.
    EXPECT_EQ(database.ExecuteCommand("SELECT 'Gone'"), "1") << "who only reads doesn't notice";
    EXPECT_NO_THROW(database.QueryWith("SELECT ?", {QString("Łódź")})) << "the server's own character set lacks these letters";
    {
        // The first statement may be repeated, since the lost transaction held nothing yet. At the
        // second, the first update is lost with the connection; going on would save only half, so
        // both the statement and the commit fail.
        Transaction transaction(database);
        EXPECT_NO_THROW(database.Execute("UPDATE Shelf SET Name = 'Gone'")) << "nothing was done before";
        EXPECT_THROW(database.Execute("UPDATE Shelf SET Name = 'Gone, too'"), ESQLError);
        said("connection to the database was lost");
        EXPECT_THROW(transaction.commit(), ESQLError) << "half of it is missing";
    }
    {
        // Even a read must fail here. Reconnecting for it would silently drop the update before
        // it, and later statements would be saved without that update.
        Transaction transaction(database);
        database.Execute("UPDATE Shelf SET Name = 'Oak'");
        EXPECT_THROW(database.Query("SELECT 'Gone in between'"), ESQLError) << "what follows would be stored alone";
        said("connection to the database was lost");
        EXPECT_THROW(transaction.commit(), ESQLError);
    }
    // Once the answer is lost, nobody knows whether the update took effect. Doing it again could
    // do it twice, so the user is told instead.
    EXPECT_THROW(database.Execute("UPDATE Shelf SET Notes = 'Gone'"), ESQLError) << "it may have been done";
    said("connection to the database was lost");
    EXPECT_NO_THROW(database.Execute("UPDATE Shelf SET Notes = 'Gone'"));
    // It begins with SELECT but also updates, so its first word must not make it pass for a read.
    EXPECT_THROW(database.Query("SELECT 1 UPDATE Shelf SET Notes = 'Gone'"), ESQLError) << "nor is that only a question";
    said("connection to the database was lost");

    // The answer to the commit is lost, so its outcome is unknown. The argument doesn't prevent
    // the exception; it only decides whether the user is told to try again or to check first.
    for (const bool mayBeRepeated : {false, true}) {
        Transaction transaction(database);
        database.Execute("UPDATE Shelf SET Name = 'Unheard'");
        EXPECT_THROW(transaction.commit(mayBeRepeated), ESQLError);
        said(mayBeRepeated ? "try again when the server is back" : "check whether it was saved");
    }

    {
        // Leaving without commit puts nothing in doubt, so a missing answer must not become a
        // message. The check after the next loop covers this block too.
        const Transaction transaction(database);
        database.Execute("UPDATE Shelf SET Name = 'Unheard'");
    }
    for (const char* harmless : {"UPDATE Shelf SET Name = 'Oak'", "INSERT INTO CFG_Lock VALUES ('Gone')", "DELETE FROM CFG_Lock 'Gone'",
                                 "EXECUTE QORAIM_BatchProof 'Gone'"})
        EXPECT_NO_THROW(database.Execute(harmless)) << "done twice it is so once: " << harmless;
    EXPECT_EQ(messages.texts, QStringList());

    // Runs once inside a transaction and once without. In both cases Cancel has to end a statement
    // that gets no answer, and the next command has to work again.
    for (const bool saves : {true, false}) {
        std::optional<Transaction> transaction;
        if (saves) transaction.emplace(database);
        std::atomic<bool> over = false;
        std::thread person([&] {
            for (; !over; std::this_thread::sleep_for(std::chrono::milliseconds(50))) database.Cancel();
        });
        EXPECT_THROW(database.Query("SELECT 'Silent'"), ESQLError) << "his driver waits for ten minutes";
        over = true;
        person.join();
        said("does not answer");
        if (saves) {
            EXPECT_THROW(transaction->commit(), ESQLError);
        }
        // The failed commit must not add a second message to the one already shown.
        EXPECT_EQ(messages.texts, QStringList()) << "he knows";
        EXPECT_EQ(database.ExecuteCommand("SELECT 1"), "1");
    }

    RowLock lock(database);
    // Take has to throw here: an ordinary refusal would say that a colleague holds the record,
    // while in truth the server is silent.
    EXPECT_THROW(lock.Take("EmployeeMaster", "Away"), ESQLError) << "nobody else has it";
    said("does not answer");
    // This connection was lost by the Restart near the top. Nothing was open on it, so its first
    // statement may quietly use a new one.
    EXPECT_NO_THROW(idle.Execute("UPDATE Shelf SET Notes = 'Oak'")) << "its server went while nobody worked";
    EXPECT_EQ(messages.texts, QStringList());

    RowLock taken(idle);
    EXPECT_TRUE(taken.Take("EmployeeMaster", "Once"));
    idle.Execute("SELECT 'Restart'");
    Transaction transaction(idle);
    // As the first statement of a transaction this could be repeated, but the row lock went with
    // the old connection. A repeat might overwrite what a colleague has since begun to change, so
    // the lock rules it out.
    EXPECT_THROW(idle.Execute("UPDATE EmployeeMaster SET Name = 'Ann'"), ESQLError) << "a colleague has that record now";
    said("try again when the server is back");
    EXPECT_THROW(transaction.commit(), ESQLError);
    EXPECT_EQ(messages.texts, QStringList());
}
