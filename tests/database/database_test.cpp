/*
 * Exercises the database layer against a test server of its own: connections, values, errors,
 * transactions, locks, settings and reading ahead. The fixture connects db for each test, while
 * Heard collects the messages a user would have seen, so a test can tell an error that was thrown
 * from one that was also shown. Further connections play colleagues, other workstations or a
 * server that restarts. Several tests read InternalLog to see what was really sent, and requests()
 * counts that for a piece of work. Moving the file of the server away stands for losing the
 * connection.
 */
#include "core/sql.h"
#include "database/configuration.h"
#include "database/logs.h"
#include "database/read_together.h"
#include "database/row_lock.h"
#include "database/stored_procedure.h"

#include <atomic>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

#include "support/files.h"
#include "support/heard.h"
#include "support/print_text.h"
#include "support/test_database.h"

namespace {

// The order of the members matters: they are destroyed in reverse, so db is gone before the server
// it is connected to.
class Database : public testing::Test {
protected:
    Database() { connect(db); }
    void connect(TQORDatabase& database) { database.DSNConnect(QString::fromStdString(server.source()), "sa", "demo"); }
    void makeTable() { db.Execute("CREATE TABLE Shelf (ID int PRIMARY KEY, Name varchar(50), Notes text, Picture image)"); }
    QString count() { return db.ExecuteCommand("SELECT COUNT(*) FROM Shelf"); }

    TestDatabase server;
    Heard messages;
    TQORDatabase db;
};

} // namespace

TEST_F(Database, ConnectingPreparesTheSession) {
    QStringList commands;
    for (const QString& line : InternalLog())
        if (line.contains(">  command [")) commands.append(line.section('[', 1).chopped(1));
    // Only the last two commands are compared, so whatever was logged before them doesn't matter.
    EXPECT_EQ(commands.mid(commands.size() - 2),
              (QStringList{"SET ANSI_NULLS OFF SET ANSI_PADDING OFF SET ANSI_WARNINGS OFF SET XACT_ABORT ON "
                           "SET CONCAT_NULL_YIELDS_NULL OFF SET LANGUAGE us_english SET LOCK_TIMEOUT 60000 SELECT @@SPID, SYSTEM_USER",
                           "QORWKS_CLIENT_DBCONNECT"}));
    EXPECT_TRUE(db.Active());
    EXPECT_FALSE(db.GetHostID().isEmpty());
    EXPECT_FALSE(InternalLog().join("").contains("PWD"));
    // Closing and opening again must keep the user and the data source, and the connection must
    // still answer afterwards.
    for (const bool active : {false, true}) {
        db.SetActive(active);
        EXPECT_EQ(db.Active(), active);
        EXPECT_EQ(db.UserName(), "sa");
        EXPECT_EQ(db.DataSource().toStdString(), server.source());
    }
    EXPECT_EQ(db.ExecuteCommand("SELECT 1"), "1");
}

TEST_F(Database, AWrongPasswordIsToldAndLeavesNoConnection) {
    TQORDatabase other;
    // The password contains a brace and a second UID, which have a meaning in a connection string.
    // It must be taken whole as a password, so the login simply fails for the user that was named.
    EXPECT_THROW(other.DSNConnect(QString::fromStdString(server.source()), "demo", "demo};UID=demo"), ESQLError);
    EXPECT_EQ(messages.texts, QStringList("Login failed for user 'demo'."));
    EXPECT_FALSE(other.Active());
    EXPECT_THROW(other.Query("SELECT 1"), ESQLError);
}

TEST_F(Database, ValuesComeInTheShapeThatIsAskedFor) {
    // Trailing blanks are dropped from a value, and each value is followed by the separator. A
    // result without rows gives an empty string rather than an error.
    EXPECT_EQ(db.Query("SELECT 'a ', 'b'").joined(0, "\t"), "a\tb\t");
    EXPECT_EQ(db.Query("SELECT 1 WHERE 1 = 0").joined(0, "\t"), "");
    // A time is shown only if it isn't midnight, and seconds only if they aren't zero. Binary
    // values come as hexadecimal digits: A is 41 and n is 6E.
    EXPECT_EQ(db.ExecuteCommand("SELECT CONVERT(datetime, '03/04/2005 14:35')"), "03/04/2005 02:35 PM");
    EXPECT_EQ(db.ExecuteCommand("SELECT CONVERT(datetime, '03/04/2005')"), "03/04/2005");
    EXPECT_EQ(db.ExecuteCommand("SELECT CONVERT(varbinary(9), 'Ann')"), "416E6E");
    EXPECT_EQ(db.ExecuteCommand("SELECT NULL"), "");
    EXPECT_EQ(db.ExecuteCommand(" "), "");
    const ResultSet set = db.Query("SELECT 1 AS One, 'Æble' AS Two UNION ALL SELECT 2, NULL ORDER BY 1");
    ASSERT_EQ(set.rowCount(), 2);
    // Columns are found by name without regard to case.
    EXPECT_EQ(set.value(0, u"two"), QString::fromUtf8("Æble"));
    EXPECT_TRUE(set.isNull(1, 1));
    EXPECT_EQ(db.QueryAll("SELECT 1 SELECT 2, 3").size(), 2u);
    // The hour after midnight is shown as 12 AM and noon as 12 PM.
    for (const auto& [stored, shown] :
         {std::pair{"00:05", "12:05 AM"}, {"00:00:07", "12:00:07 AM"}, {"11:59:07", "11:59:07 AM"}, {"12:00", "12:00 PM"}})
        EXPECT_EQ(db.ExecuteCommand(QString("SELECT CONVERT(datetime, '03/04/2005 %1')").arg(stored)), QString("03/04/2005 ") + shown);
}

TEST_F(Database, RowsAreSortedByWhatTheyMean) {
    // The values are chosen so that sorting them as text would give another order: 10 would come
    // before 9, and 02/01/2005 before 12/31/2004.
    const ResultSet rows =
        db.Query("SELECT 'b' AS Name, CONVERT(datetime, '12/31/2004') AS Day, 9 AS Size, CONVERT(text, '9') AS Note, "
                 "CONVERT(date, '12/31/2004') AS Date UNION ALL SELECT 'A', '02/01/2005', 10, '10', '02/01/2005' UNION ALL "
                 "SELECT 'c', NULL, NULL, '1', NULL UNION ALL SELECT 'a', '02/01/2005', 9, '2', '02/01/2005'");
    // Columns are numbered from 1. Nulls come first when ascending, case is ignored, and equal
    // rows keep their order even with DESC, so A stays before a. "3 DESC,2" puts size 10 first and
    // then sorts the two of size 9 by day: A, b, a, c. Column 4 is text and sorts as 1, 10, 2, 9.
    // There is no column 9, so that order changes nothing.
    for (const auto& [order, names] : {std::pair{"1", "Aabc"},
                                       {"1 DESC", "cbAa"},
                                       {"2", "cbAa"},
                                       {"2 DESC", "Aabc"},
                                       {"3", "cbaA"},
                                       {"3 DESC,2", "Abac"},
                                       {"3 DESC,2 DESC", "Aabc"},
                                       {"4", "cAab"},
                                       {"5", "cbAa"},
                                       {"9", "bAca"}})
        EXPECT_EQ(rows.inOrder(order).texts().join(""), names) << order;
}

TEST_F(Database, WhatWasWrittenIsCounted) {
    makeTable();
    // The counts of both statements are added up: one row and then two.
    EXPECT_EQ(db.Execute("INSERT INTO Shelf (ID) VALUES (1) INSERT INTO Shelf (ID) SELECT 2 UNION SELECT 3"), 3);
    EXPECT_EQ(db.Execute("DELETE FROM Shelf WHERE ID > 5"), 0);
    // The DELETE that comes first must not hide the value of the SELECT behind it.
    EXPECT_EQ(db.ExecuteCommand("DELETE FROM Shelf WHERE ID > 5 SELECT 5"), "5");
}

TEST_F(Database, LongValuesAreWrittenAndReadWhole) {
    makeTable();
    const QString text = QString("A résumé of some length. ").repeated(4000);
    QByteArray picture(150000, '\0');
    // As 7 is odd, the pattern runs through all 256 byte values, zero included, before it repeats.
    // A value cut off at a zero byte or converted as text would be noticed.
    for (int i = 0; i < picture.size(); ++i) picture[i] = char(i * 7);
    EXPECT_EQ(db.ExecuteWith("INSERT INTO Shelf VALUES (1, 'x', ?, ?)", {text, {picture, true}}), 1);
    EXPECT_EQ(db.ExecuteWith("INSERT INTO Shelf VALUES (2, ?, ?, ?)", {QString("O'Hara"), nullptr, nullptr}), 1);
    const ResultSet set = db.Query("SELECT ID, Notes, Picture, Name FROM Shelf ORDER BY ID");
    ASSERT_EQ(set.rowCount(), 2);
    // The text ends in a blank, and value() drops trailing blanks.
    EXPECT_EQ(set.value(0, 1), text.trimmed());
    EXPECT_EQ(set.bytes(0, 2), picture);
    EXPECT_TRUE(set.isNull(1, 2));
    EXPECT_EQ(set.value(1, 3), "O'Hara");
}

TEST_F(Database, ErrorsAreShownTogetherAndRaised) {
    makeTable();
    db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
    EXPECT_THROW(db.Query("SELECT * FROM Nowhere"), ESQLError);
    ASSERT_EQ(messages.texts.size(), 1);
    EXPECT_TRUE(messages.texts[0].contains("Nowhere"));
    // 208 is the server's number for an unknown object, and 2627 below the one for a duplicate
    // key.
    EXPECT_EQ(db.lastErrors.value(0).Number, 208);
    // An error of a later statement is one too.
    EXPECT_THROW(db.ExecuteCommand("SELECT 1 INSERT INTO Shelf (ID) VALUES (1)"), ESQLError);
    EXPECT_EQ(db.lastErrors.value(0).Number, 2627);
    messages.texts.clear();
    {
        // While this object lives, errors are still thrown but no longer shown.
        const QuietErrors quiet(db);
        EXPECT_THROW(db.Execute("INSERT INTO Shelf (ID) VALUES (1)"), ESQLError);
    }
    EXPECT_TRUE(messages.texts.isEmpty());
    EXPECT_NO_THROW(db.Execute("DROP TABLE NeverThere")) << "3701 says nothing to a user";
    EXPECT_THROW(db.Execute("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) VALUES ('00000001', 'A')"), ESQLError);
    // This is the first message since the list was cleared, which also proves that the failed DROP
    // above showed nothing.
    EXPECT_TRUE(messages.texts.value(0).startsWith("Something that this belongs to no longer exists."));
}

TEST_F(Database, OnlyTheOutermostPairReachesTheServer) {
    makeTable();
    // Both calls are counted, but the server sees one transaction. The first Commit only lowers
    // the count, so @@TRANCOUNT is still 1 after it, and the second one really commits.
    db.BeginTransaction();
    db.BeginTransaction();
    db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
    db.Commit();
    EXPECT_TRUE(db.InTransaction());
    EXPECT_EQ(db.ExecuteCommand("SELECT @@TRANCOUNT"), "1");
    db.Commit();
    EXPECT_EQ(db.ExecuteCommand("SELECT @@TRANCOUNT"), "0");
    EXPECT_EQ(count(), "1");
    {
        Transaction transaction(db);
        // Severity 10 is only information for the server: the text is shown, nothing is thrown and
        // the transaction can still be committed.
        db.Execute("INSERT INTO Shelf (ID) VALUES (2) RAISERROR('Take care', 10, 1)");
        transaction.commit();
    }
    EXPECT_EQ(messages.texts, QStringList("Take care"));
    EXPECT_EQ(count(), "2") << "a remark takes nothing back";
    {
        // Without a commit, the transaction is rolled back at the end of the block. The row
        // written by ExecuteWith goes with it.
        const Transaction givenUp(db);
        db.ExecuteWith("INSERT INTO Shelf (ID) VALUES (?)", {QString("3")});
    }
    EXPECT_EQ(count(), "2") << "what goes with values belongs to it, too";
}

TEST_F(Database, AnInnerRollbackTakesEverythingBack) {
    makeTable();
    db.BeginTransaction();
    db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
    db.BeginTransaction();
    // The inner rollback undoes the work on the server, yet the outer level is still open for the
    // caller. Until that level is closed, statements are refused, since they would otherwise be
    // kept on their own. The Commit that closes it throws as well, and the user sees one message
    // for both.
    db.RollBack();
    EXPECT_THROW(db.Execute("INSERT INTO Shelf (ID) VALUES (2)"), ESQLError) << "not outside of any transaction";
    EXPECT_THROW(db.Commit(), ESQLError) << "half a record is no saved record";
    EXPECT_EQ(messages.texts.size(), 1);
    EXPECT_FALSE(db.InTransaction());
    EXPECT_EQ(count(), "0");
}

TEST_F(Database, WithoutTransactionsTheyAreOnlyCounted) {
    makeTable();
    // With this flag no transaction reaches the server, so the row written before RollBack stays
    // and the statement after it is accepted. The calls are still counted, and InTransaction is
    // false once they are balanced.
    db.FNoTransactions = true;
    db.BeginTransaction();
    db.BeginTransaction();
    db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
    EXPECT_EQ(db.ExecuteCommand("SELECT @@TRANCOUNT"), "0");
    db.RollBack();
    EXPECT_NO_THROW(db.Execute("INSERT INTO Shelf (ID) VALUES (2)"));
    db.Commit();
    EXPECT_FALSE(db.InTransaction());
    EXPECT_EQ(count(), "2");
}

TEST_F(Database, AnErrorWithinATransactionEndsItWhole) {
    makeTable();
    // One error comes from a duplicate key, the other is raised on purpose with severity 16. Both
    // have to end the transaction.
    for (const char* failing : {"INSERT INTO Shelf (ID) VALUES (1)", "RAISERROR('refused', 16, 1)"}) {
        try {
            Transaction transaction(db);
            db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
            try {
                db.Execute(failing);
                ADD_FAILURE() << failing;
            } catch (const ESQLError&) { // a caller that goes on regardless
            }
            transaction.commit();
            ADD_FAILURE() << "the commit can't succeed after " << failing;
        } catch (const ESQLError&) {
        }
        EXPECT_FALSE(db.InTransaction());
        EXPECT_EQ(count(), "0") << failing;
        EXPECT_EQ(db.ExecuteCommand("SELECT @@TRANCOUNT"), "0");
    }
}

TEST_F(Database, ProceduresTellTheirParameters) {
    makeTable();
    // The procedure returns its result under the names of its parameters, changed on the way, so
    // that the test can see values going in and coming out.
    db.Execute("CREATE PROCEDURE SHELF_PUT @ID int, @Name varchar(50), @Day datetime, @Price money, @Picture image = "
               "NULL AS "
               "INSERT INTO Shelf (ID, Name, Picture) VALUES (@ID, @Name, @Picture) "
               "SELECT ID, UPPER(Name) AS Name, @Day AS Day, @Price * 2 AS Price, Picture FROM Shelf WHERE ID = @ID "
               "RETURN 7");
    TStoredProcedure put("SHELF_PUT", db);
    ASSERT_EQ(put.ParamCount(), 5);
    // Parameters are named without the @ sign and without regard to case.
    put["id"].SetAsInteger(5);
    put["Name"].SetAsString("anna");
    put["Day"].SetAsString("03/04/2005 02:35 PM");
    put["Price"].SetAsString("$1,000.1");
    put["Picture"].SetAsBytes(QByteArray(20000, 'p'));
    // Execute gives the RETURN value, and the parameters then hold the row that was selected: the
    // name in capitals and twice the price. "$1,000.1" is read as 1000.1, and money comes back
    // with four decimals.
    EXPECT_EQ(put.Execute(), 7);
    EXPECT_EQ(put["Name"].GetAsString(), "ANNA");
    EXPECT_EQ(put["Day"].GetAsDateTime(), QDateTime(QDate(2005, 3, 4), QTime(14, 35)));
    EXPECT_EQ(put["Price"].GetAsString(), "2000.2000");
    EXPECT_EQ(put["Picture"].GetAsBytes(), QByteArray(20000, 'p'));
    EXPECT_EQ(put["Picture"].GetAsString().left(6), "0x7070");
    // The second call sends no picture, so nothing of the 20000 bytes from the first one may be
    // left.
    put["id"].SetAsInteger(6);
    put["Picture"].SetNull();
    put.Execute();
    EXPECT_TRUE(put["Picture"].GetAsBytes().isEmpty() && put["Picture"].GetAsString().isEmpty()) << "that was another's";
    EXPECT_THROW(put["Colour"], ESQLError);
    EXPECT_EQ(messages.texts, QStringList("Parameter Colour not found in stored procedure SHELF_PUT."));
    // A value that doesn't fit the type is refused when it is set, before anything is executed.
    EXPECT_THROW(put["ID"].SetAsString("five"), ESQLError);
}

TEST_F(Database, ParametersTakeWhatTheirTypeCanHold) {
    db.Execute("CREATE PROCEDURE SHELF_ASK @Ready bit, @Count int, @Share float, @Note varchar(20), @Day datetime, @Picture image AS "
               "SELECT @Ready, @Count, @Share, @Note, @Day, @Picture");
    // Gives the same value to each parameter in turn, with a fresh procedure object every time,
    // and joins what came back in the order of the names. "refused" stands for an error either in
    // setting the value or in executing.
    const auto given = [&](const std::function<void(TParameter&)>& give) {
        QStringList answers;
        for (const char* name : {"Ready", "Count", "Share", "Note", "Day", "Picture"}) {
            const QuietErrors quiet(db);
            TStoredProcedure ask("SHELF_ASK", db);
            try {
                give(ask[name]);
                ask.Execute();
                answers += ask[name].GetAsString();
            } catch (const ESQLError&) {
                answers += "refused";
            }
        }
        return answers.join('|').toStdString();
    };
    // Any number but 0 is true for a bit, while a datetime or an image takes no number.
    EXPECT_EQ(given([](TParameter& one) { one.SetAsInteger(2); }), "True|2|2.0|2|refused|refused");
    EXPECT_EQ(given([](TParameter& one) { one.SetAsInteger(0); }), "False|0|0.0|0|refused|refused");
    EXPECT_EQ(given([](TParameter& one) { one.SetAsBoolean(true); }), "True|refused|refused|refused|refused|refused");
    // 2.5 is refused for an int instead of being rounded.
    EXPECT_EQ(given([](TParameter& one) { one.SetAsFloat(2.5); }), "refused|refused|2.5|refused|refused|refused");
    EXPECT_EQ(given([](TParameter& one) { one.SetAsString("Yes"); }), "True|refused|refused|Yes|refused|refused");
    // Currency signs and commas are accepted for a float but not for an int. A bit takes any text,
    // and what doesn't mean yes is False.
    EXPECT_EQ(given([](TParameter& one) { one.SetAsString("$1,200"); }), "False|refused|1200.0|$1,200|refused|refused");
    // An empty string is null for each type, so nothing is refused and all six answers are empty.
    EXPECT_EQ(given([](TParameter& one) { one.SetAsString(""); }), "|||||");
}

TEST_F(Database, AParameterForgetsWhatItHeld) {
    // The procedure answers 'none' to a null, null to 'none', and any other text with itself, so
    // each answer shows what was really sent.
    db.Execute("CREATE PROCEDURE SHELF_NOTE @Note varchar(20) AS "
               "SELECT CASE WHEN @Note IS NULL THEN 'none' WHEN @Note <> 'none' THEN @Note END");
    TStoredProcedure ask("SHELF_NOTE", db);
    QStringList answers;
    for (const char* given : {"oak", "", "none", "elm"}) {
        ask["Note"].SetAsString(given);
        ask.Execute();
        answers += ask["Note"].GetAsString();
    }
    ask["Note"].SetAsString("none");
    // The first run sends 'none' and gets a null, which replaces the value in the parameter. The
    // second run therefore sends that null and gets 'none'. Had the parameter kept its old value,
    // the answer would be empty.
    for (int i = 0; i < 2; ++i) ask.Execute();
    answers += ask["Note"].GetAsString();
    EXPECT_EQ(answers, QStringList({"oak", "none", "", "elm", "none"}));
}

TEST_F(Database, ACancelledStatementEndsAndALongOneInItsTime) {
    // Cancel is repeated until the query has ended, because a single call could come before the
    // query has started. The check is an EXPECT, since leaving the function with the thread not
    // yet joined would end the whole program.
    const auto cancel = [&](const char* slow) {
        std::atomic<bool> over = false;
        std::thread person([&] {
            for (; !over; std::this_thread::sleep_for(std::chrono::milliseconds(100))) db.Cancel();
        });
        EXPECT_THROW(db.Query(slow), EUserAbort) << slow;
        over = true;
        person.join();
    };
    // A wait, a loop and a huge join keep the server busy in different ways. Each has to be
    // interruptible, and the connection must still work afterwards.
    for (const char* slow : {"WAITFOR DELAY '10:00:00'", "DECLARE @i int SET @i = 0 WHILE @i < 2000000000 SET @i = @i + 1",
                             "SELECT COUNT(*) FROM CodeGeoLocation a, CodeGeoLocation b, CodeGeoLocation c, CodeGeoLocation d, "
                             "CodeGeoLocation e, CodeGeoLocation f"}) {
        cancel(slow);
        EXPECT_EQ(db.ExecuteCommand("SELECT 1"), "1");
    }
    makeTable();
    {
        Transaction transaction(db);
        db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
        cancel("WAITFOR DELAY '10:00:00'");
        TQORDatabase other;
        connect(other);
        // The cancelled statement has ended the whole transaction at once, so its lock on the
        // table is gone before commit is called. Only the row of the other connection is left in
        // the end.
        EXPECT_EQ(other.Execute("INSERT INTO Shelf (ID) VALUES (2)"), 1) << "nobody waits for the rest";
        EXPECT_THROW(transaction.commit(), ESQLError) << "a part of it is missing";
    }
    EXPECT_EQ(db.Query("SELECT ID FROM Shelf").texts(), QStringList("2"));
    EXPECT_TRUE(messages.texts.isEmpty()) << "the user knows what he has done";

    // Running out of time is an error and not an abort by the user, so it comes as ESQLError.
    db.FQueryTimeout = 1;
    EXPECT_THROW(db.Query("WAITFOR DELAY '10:00:00'"), ESQLError);
}

// The server goes down in the middle of a save and comes back.
TEST_F(Database, AServerThatVanishesIsToldOnceAndFoundAgain) {
    makeTable();
    RowLock lock(db);
    ASSERT_TRUE(lock.Take("EmployeeMaster", "1"));
    const QString host = db.GetHostID();
    // Counted before the command is sent. The later count is two higher: once for the line below
    // and once for its repetition on the new connection.
    const qsizetype before = InternalLog().filter("USE [master]").size();
    db.Execute("USE [master]");
    const std::string away = server.file() + ".away";
    // The first call takes the server away between its two inserts, as no message has been shown
    // yet. Later calls find messages in the list and leave the file where it is, so they depend on
    // where the test has put it.
    auto save = [&] {
        Transaction transaction(db);
        db.Execute("INSERT INTO Shelf (ID) VALUES (1)");
        if (!away.empty() && messages.texts.isEmpty()) std::filesystem::rename(server.file(), away);
        db.Execute("INSERT INTO Shelf (ID) VALUES (2)");
        transaction.commit();
    };
    EXPECT_THROW(save(), ESQLError);
    ASSERT_EQ(messages.texts.size(), 1);
    EXPECT_TRUE(messages.texts[0].contains("connection to the database was lost"));
    EXPECT_THROW(save(), ESQLError) << "still away";
    EXPECT_EQ(messages.texts.size(), 2);
    EXPECT_FALSE(std::filesystem::exists(server.file())) << "nobody starts an empty database";
    std::filesystem::rename(away, server.file());
    TQORDatabase other;
    connect(other);
    // The locks are then written again under the old host ID: record 1, which lock still holds,
    // and record 2, which nobody holds any more.
    other.Execute("DELETE FROM CFG_Lock"); // a server elsewhere would still have them, also of a window that was closed meanwhile
    for (const char* record : {"1", "2"})
        other.Execute(QString("INSERT INTO CFG_Lock (Table_Name, ID, Host_ID, User_ID, Lock_DateTime) VALUES ('EmployeeMaster', '%1', "
                              "'%2', 'sa', '01/02/2020')")
                          .arg(record, host));
    std::atomic<bool> over = false;
    // Cancels every millisecond, so that it strikes while the connection is being opened again.
    std::thread person([&] {
        for (; !over; std::this_thread::sleep_for(std::chrono::milliseconds(1))) db.Cancel();
    });
    // An error left from earlier must not turn up in the message about the lost connection.
    db.lastErrors = {{.MessageString = "An older one", .Number = 208}};
    EXPECT_THROW(db.Query("WAITFOR DELAY '10:00:00'"), EAbort) << "it may be cancelled while it waits for its new connection, too";
    over = true;
    person.join();
    EXPECT_FALSE(messages.texts.last().contains("An older one"));
    RowLock first(db);
    EXPECT_TRUE(first.Take("EmployeeMaster", "3"));
    // Row 1 can be inserted now only because the broken first attempt left nothing behind.
    EXPECT_NO_THROW(save()) << "also when the user didn't wait for it at first";
    EXPECT_EQ(count(), "2");
    EXPECT_EQ(db.DatabaseName(), "master");
    EXPECT_EQ(InternalLog().filter("USE [master]").size(), before + 2) << "a new connection begins elsewhere";
    EXPECT_TRUE(lock.IsHeld());
    other.Execute("QORWKS_CLIENT_DBCONNECT");
    // Record 1 has moved to the new host ID and record 3 was taken under it. The row for record 2
    // is gone.
    EXPECT_EQ(db.Query("SELECT ID, Host_ID FROM CFG_Lock ORDER BY ID").joinedRows(" "),
              (QStringList{"1 " + db.GetHostID() + ' ', "3 " + db.GetHostID() + ' '}));

    {
        Transaction transaction(db);
        // The server is back before the commit, but the new connection knows nothing of the
        // transaction. The commit has to fail, without a second message.
        std::filesystem::rename(server.file(), away);
        EXPECT_THROW(db.Execute("INSERT INTO Shelf (ID) VALUES (3)"), ESQLError);
        std::filesystem::rename(away, server.file());
        messages.texts.clear();
        EXPECT_THROW(transaction.commit(), ESQLError) << "a part of it is missing";
        EXPECT_EQ(messages.texts, QStringList()) << "which he knows";
    }
    EXPECT_EQ(count(), "2");

    // The first round brings the server back and reads on. The second one stops while it is still
    // away, so that the client is closed with its connection lost.
    for (const bool leaves : {false, true}) {
        std::filesystem::rename(server.file(), away);
        EXPECT_THROW(db.Query("SELECT * FROM Shelf"), ESQLError);
        if (leaves) break;
        std::filesystem::rename(away, server.file());
        EXPECT_EQ(count(), "2") << "who only reads goes on at once";
    }
    db.SetActive(false);
    std::filesystem::rename(away, server.file());
    EXPECT_THROW(db.Query("SELECT * FROM Shelf"), ESQLError) << "who has left doesn't come back by himself";
}

TEST_F(Database, AChangedPasswordOpensTheNextConnection) {
    db.ExecuteWith("EXECUTE sp_password ?, ?", {QString("demo"), QString("it's new")});
    // Tells the client about the new password. The lost connection below is opened again with it.
    db.RememberPassword("it's new");
    std::filesystem::rename(server.file(), server.file() + ".away");
    EXPECT_THROW(db.Query("SELECT * FROM CFG_Lock"), ESQLError);
    std::filesystem::rename(server.file() + ".away", server.file());
    EXPECT_EQ(db.ExecuteCommand("SELECT SYSTEM_USER"), "sa");
    for (const bool active : {false, true}) db.SetActive(active);
    EXPECT_EQ(db.ExecuteCommand("SELECT SYSTEM_USER"), "sa");
    TQORDatabase other;
    EXPECT_THROW(connect(other), ESQLError) << "the old one is none any more";
}

// An administrator has left a client open while he brought the database back.
TEST_F(Database, ABackupInItsPlaceIsNoticed) {
    makeTable();
    const std::string file = server.file(), backup = file + ".backup";
    db.Execute(QString::fromStdString("BACKUP DATABASE [" + server.source() + "] TO DISK = '" + backup + "'"));
    // These files belong to the database that is being replaced and must not be applied to the
    // backup.
    for (const char* end : {"-wal", "-shm", "-sessions"}) std::filesystem::remove(file + end);
    std::filesystem::rename(backup, file);
    EXPECT_THROW(db.Execute("INSERT INTO Shelf (ID) VALUES (1)"), ESQLError) << "it would be lost with the old file";
    // The refused statement has made the client notice the new file, so this one reaches it. The
    // result is read through another connection, which can only know the file in place now.
    db.Execute("INSERT INTO Shelf (ID) VALUES (2)");
    TQORDatabase other;
    connect(other);
    EXPECT_EQ(other.ExecuteCommand("SELECT MAX(ID) FROM Shelf"), "2");
}

TEST_F(Database, OneWorkstationHoldsARecord) {
    TQORDatabase other;
    connect(other);
    RowLock mine(db), theirs(other);
    EXPECT_TRUE(mine.Take("EmployeeMaster", "12345"));
    EXPECT_FALSE(theirs.Take("EmployeeMaster", "12345"));
    EXPECT_EQ(theirs.HolderName(), "sa");
    EXPECT_TRUE(theirs.Take("EmployeeMaster", "O'1"));
    // Counts the log lines of a CheckOut that fails. Four attempts must cost exactly four times
    // one attempt, so no attempt does extra work.
    const auto questionsOf = [&](int attempts) {
        const qsizetype before = InternalLog().size();
        EXPECT_THROW(theirs.CheckOut("EmployeeMaster", "12345", 0, attempts), ESQLError);
        return InternalLog().size() - before;
    };
    questionsOf(1); // the first also looks for the dead
    EXPECT_EQ(questionsOf(4), 4 * questionsOf(1));
    ASSERT_EQ(messages.texts.size(), 3);
    EXPECT_TRUE(messages.texts[0].startsWith("EmployeeMaster number 12345 is in use by sa since "));
    {
        // Two locks of one connection can hold the same record. After the first is released the
        // record stays closed to others, until the second goes at the end of the block.
        RowLock inAnotherWindow(db);
        EXPECT_TRUE(inAnotherWindow.Take("EmployeeMaster", "12345"));
        mine.Release();
        EXPECT_FALSE(theirs.Take("EmployeeMaster", "12345"));
        // A row with this connection's own number but no RowLock object behind it. It must not
        // keep the other workstation out.
        db.Execute("INSERT INTO CFG_Lock (Table_Name, ID, Host_ID) VALUES ('EmployeeMaster', '7', @@SPID)"); // its return was cancelled
    }
    EXPECT_TRUE(theirs.Take("EmployeeMaster", "7"));
    EXPECT_TRUE(mine.Take("EmployeeMaster", "O'1")) << "who takes the next one lets go of the last";
    EXPECT_TRUE(theirs.Take("EmployeeMaster", "12345"));
    // No connection has this number, so all locks now belong to somebody who is no longer there
    // and can be taken over.
    other.Execute("UPDATE CFG_Lock SET Host_ID = '999'");
    EXPECT_TRUE(mine.Take("EmployeeMaster", "12345")) << "whoever had it is gone";
    messages.texts.clear();
    EXPECT_TRUE(mine.Take("TIMESLIP_BATCH", "A7"));
    EXPECT_THROW(theirs.CheckOut("TIMESLIP_BATCH", "A7", 0, 1), ESQLError);
    EXPECT_TRUE(messages.texts.value(0).startsWith("Timeslip batch A7 is in use by sa since ")) << messages.texts.join(' ').toStdString();
    EXPECT_TRUE(mine.Take("EmployeeSkill", "A7", "EmployeeMaster")) << "another table's has the same key";
    EXPECT_EQ(db.Query("SELECT Table_Name, ID, Belongs_To FROM CFG_Lock WHERE ID = 'A7'").joinedRows("|"),
              QStringList("EmployeeSkill|A7|EmployeeMaster|"));
    messages.texts.clear();
    // Makes taking a lock fail for another reason than a holder. The user must get the server's
    // own message and not be told that the record is in use.
    other.Execute("CREATE TRIGGER Full_Disk ON CFG_Lock FOR INSERT AS ROLLBACK RAISERROR('The disk is full.', 16, 1)");
    EXPECT_THROW(mine.Take("EmployeeMaster", "2"), ESQLError);
    EXPECT_TRUE(messages.texts.value(0).startsWith("The disk is full.")) << "nobody else has it";
}

// Windows names him with his domain; his profile, his locks and his searches don't.
TEST_F(Database, AWindowsLoginIsKnownWithoutItsDomain) {
    db.Execute("EXECUTE sp_addlogin 'OFFICE\\anna', 'demo' EXECUTE sp_grantdbaccess 'OFFICE\\anna' "
               "EXECUTE sp_addrolemember 'CALVANE_USER', 'OFFICE\\anna'");
    TQORDatabase windows;
    // The login uses the full name, while UserName and the holder's name shown to others leave out
    // the domain.
    windows.DSNConnect(QString::fromStdString(server.source()), "OFFICE\\anna", "demo");
    EXPECT_EQ(windows.UserName(), "anna");
    RowLock hers(windows), mine(db);
    EXPECT_TRUE(hers.Take("EmployeeMaster", "1"));
    EXPECT_FALSE(mine.Take("EmployeeMaster", "1"));
    EXPECT_EQ(mine.HolderName(), "anna");
}

TEST_F(Database, WhoLogsOutLetsGoOfHisOwnRecords) {
    TQORDatabase leaves, stays;
    connect(leaves);
    connect(stays);
    RowLock let(leaves), kept(stays);
    EXPECT_TRUE(let.Take("EmployeeMaster", "1") && kept.Take("EmployeeMaster", "2"));
    // Closing the connection removes its locks although the RowLock object still exists. The lock
    // of the other client stays, and the two processes left are db and stays.
    leaves.SetActive(false);
    EXPECT_EQ(db.Query("SELECT ID FROM CFG_Lock").texts(), QStringList("2"));
    EXPECT_EQ(db.ExecuteCommand("SELECT COUNT(*) FROM master..sysprocesses"), "2") << "nobody takes him for being there";
}

TEST_F(Database, ConfigurationKeysAreRead) {
    // Replaces the row with plain SQL, so what the tests below see is noticed by db itself and not
    // reported by StoreSetting.
    auto set = [&](const char* value) {
        db.Execute("DELETE FROM QORSysConfig WHERE ConfigKey = 'Test\\One'");
        db.ExecuteWith("INSERT INTO QORSysConfig (ConfigKey, ValueString) VALUES ('Test\\One', ?)", {QString(value)});
    };
    const Setting<bool> one{"Test\\One"};
    set(" yes");
    EXPECT_TRUE(db.Config(one));
    set("0");
    EXPECT_FALSE(db.Config(one));
    set("a, b-c /d");
    // The list is put in capitals and split at the comma, blank, dash and slash. In the next
    // value, separated by a semicolon, the blank doesn't split but is dropped.
    EXPECT_EQ(db.Config(Key::Codes{"Test\\One"}), (QStringList{"A", "B", "C", "D"}));
    set("NEW YORK;BOSTON");
    EXPECT_EQ(db.Config(Key::Codes{"Test\\One"}), (QStringList{"NEWYORK", "BOSTON"}));
    set("1.125");
    EXPECT_EQ(db.Config(Key::Amount{"Test\\One"}).toDouble(), 1.125);
    for (const int usual : {15, -1}) EXPECT_EQ(db.Config(Key::Number{"Test\\Nothing", AtUse, usual}), usual);
    // With a usual value of 15, both 0 and -5 give way to it. With a usual value of 0, the -5 is
    // kept.
    for (const auto& [text, usual, value] : {std::tuple{"0", 15, 15}, {"-5", 15, 15}, {"-5", 0, -5}}) {
        set(text);
        EXPECT_EQ(db.Config(Key::Number{"Test\\One", AtUse, usual}), value) << text;
    }

    // The same key is read in two ways: this one keeps its first value until ForgetSettings, the
    // one declared further down follows each change.
    const Key::Number atLogin{"Test\\One", AtLogin};
    set("1");
    EXPECT_EQ(db.Config(atLogin), 1);
    set("2");
    EXPECT_EQ(db.Config(atLogin), 1) << "a change counts from the next login on";
    db.ForgetSettings();
    EXPECT_EQ(db.Config(atLogin), 2);

    const Key::Number atUse{"Test\\One"};
    EXPECT_EQ(db.Config(atUse), 2);
    set("3");
    EXPECT_EQ(db.Config(atUse), 3) << "who changes it sees it at once";
    StoreSetting("Test\\One", "4", db);
    EXPECT_EQ(db.Config(atUse), 4) << "who changes it sees it at once";
    // StoreSetting also renews what was kept since the login, which the plain SQL above did not.
    EXPECT_EQ(db.Config(atLogin), 4);
    db.Execute("DELETE FROM QORSysConfig WHERE ConfigKey = 'Test\\One'");
    EXPECT_EQ(db.Config(atUse), 0);
}

// How many requests it took.
static qsizetype requests(const std::function<void()>& work) {
    const QString begins = "The work begins";
    LogCmd(begins);
    work();
    const QStringList log = InternalLog();
    qsizetype at = log.size() - 1, count = 0;
    // Goes backwards to the latest mark, since earlier calls have left the same text in the log.
    // The mark is the only end of this loop. Only lines that report a command are counted.
    for (; !log[at].endsWith(begins); --at) count += log[at].contains(">  command [");
    return count;
}

TEST_F(Database, WhatWillBeAskedGoesAlongWithTheFirstQuestion) {
    makeTable();
    db.Execute("INSERT INTO Shelf (ID, Name) VALUES (1, 'Oak')");
    const QString name = "SELECT Name FROM Shelf WHERE ID = 1", two = "SELECT 3 AS a SELECT 4 AS b";
    {
        ReadTogether together(db);
        // The queries announced here are sent along with the next question, so the three reads
        // below take one request. The one on a missing table fails only when somebody asks for it.
        together.Expect({name, two, "SELECT * FROM Nowhere", "SELECT 5"});
        EXPECT_EQ(requests([&] {
                      EXPECT_EQ(count(), "1");
                      EXPECT_EQ(db.ExecuteCommand(name), "Oak");
                      EXPECT_EQ(db.QueryAll(two).at(1).value(0, 0), "4");
                  }),
                  1);
        EXPECT_EQ(messages.texts, QStringList()) << "nobody has asked for it yet";
        EXPECT_THROW(db.Query("SELECT * FROM Nowhere"), ESQLError);
        EXPECT_EQ(db.ExecuteCommand("SELECT 5"), "5");

        together.Expect({name});
        EXPECT_EQ(count(), "1");
        // Any write throws away what was read ahead, so the name is read again. The UPDATE
        // followed by a SELECT below has the same effect, although it is sent as a question.
        db.Execute("UPDATE Shelf SET Name = 'Elm'");
        EXPECT_EQ(db.ExecuteCommand(name), "Elm") << "what was read before is old";
        together.Expect({name});
        EXPECT_EQ(count(), "1");
        EXPECT_EQ(db.ExecuteCommand("UPDATE Shelf SET Name = 'Fir' SELECT 1"), "1");
        EXPECT_EQ(db.ExecuteCommand(name), "Fir") << "also before a question that writes, as one for a lock does";
        db.Execute("UPDATE Shelf SET Name = 'Elm'");
        together.Expect({name});
        EXPECT_EQ(count(), "1");
        TQORDatabase colleague;
        connect(colleague);
        colleague.Execute("UPDATE Shelf SET Name = 'Ash'");
        // Reads the setting before the colleague changes it, so that an old value is there to be
        // outlived.
        EXPECT_NE(db.Config(Key::SMSMaximumLength), 7);
        // The name of the table is put together on the server and doesn't stand whole in the text
        // that is sent.
        colleague.Execute(
            "EXECUTE('UPDATE QORSys' + 'Config SET ValueString = 7 WHERE ConfigKey = ''Calvane\\SMS\\MaximumMessageLength''')");
        // Long enough for what was read ahead, and for the setting, to count as too old.
        std::this_thread::sleep_for(std::chrono::milliseconds(3100));
        EXPECT_EQ(db.ExecuteCommand(name), "Ash") << "who sits in front of a window for a while sees what others have changed";
        EXPECT_EQ(db.Config(Key::SMSMaximumLength), 7);
        db.Execute("UPDATE Shelf SET Name = 'Elm'");
        together.Expect({name});
        EXPECT_EQ(count(), "1");
    }
    // What was read ahead in the block above ends with it. The question costs one request both
    // without a ReadTogether and with a new one that was told nothing.
    for (const bool later : {false, true}) {
        std::optional<ReadTogether> together;
        if (later) together.emplace(db);
        EXPECT_EQ(requests([&] { EXPECT_EQ(db.ExecuteCommand(name), "Elm"); }), 1) << "nothing is kept for later";
    }
    // The beginning of a transaction waits for its first statement, so an empty one sends nothing
    // at all.
    EXPECT_EQ(requests([&] { Transaction(db).commit(); }), 0);
}

TEST_F(Database, WhatWasAskedAboutOneRecordIsAskedTogetherAboutTheNext) {
    // UsualQuestions works on db1, which the fixture doesn't connect.
    connect(db1);
    const auto asked = [](const QString& shelf, const QString& owner) {
        return requests([&] {
            // The name stands for a kind of work, and the keys say which records it is about this
            // time. Questions remembered from an earlier time are asked again with the new keys in
            // place of the old.
            const UsualQuestions usual("shelf", {shelf, owner});
            for (const QString& key : {shelf, owner}) EXPECT_EQ(db1.ExecuteCommand("SELECT " + QuotedStr(key)), key);
        });
    };
    // The first time nothing is known and each question goes alone. For the next pair of keys both
    // are expected and go together.
    EXPECT_EQ(asked("1", "2"), 2);
    EXPECT_EQ(asked("3", "4"), 1);
    makeTable();
    db.Execute("CREATE PROCEDURE SHELF_ADD @ID int AS INSERT INTO Shelf (ID) VALUES (@ID) SELECT @ID");
    for (const char* shelf : {"1", "2", "3"}) {
        const UsualQuestions usual("new shelf", {shelf});
        EXPECT_EQ(db1.ExecuteCommand("SELECT " + QuotedStr(shelf)), shelf);
        // For shelf 3 the procedure isn't called. Had it been sent along as a usual question,
        // there would be three rows.
        if (*shelf != '3') db1.ExecuteCommand("SHELF_ADD " + QuotedStr(shelf));
    }
    EXPECT_EQ(count(), "2") << "what writes is done only by who asks for it";
    asked("5", "5"); // tells nothing about which of the two is asked about
    EXPECT_EQ(asked("6", "7"), 1);
    // db1 isn't a member of the fixture, so it has to be closed before the server goes.
    db1.SetActive(false);
}

TEST_F(Database, SecretSettingsAreSealed) {
    StoreSetting(Key::LinqoUtilityPassword.key, "pass wörd", db);
    EXPECT_EQ(db.Config(Key::LinqoUtilityPassword), "pass wörd");
    // ConfigString gives the value as it is stored, while Config opens the seal.
    EXPECT_FALSE(db.ConfigString(Key::LinqoUtilityPassword.key).contains("pass"));
    StoreSetting(Key::BackgroundCheckAuthKey.key, "pass", db);
    EXPECT_EQ(db.ConfigString(Key::BackgroundCheckAuthKey.key), "pass") << "the server itself passes it on";
    StoreSetting(Key::LinqoUtilityPassword.key, "", db);
    EXPECT_EQ(db.Config(Key::LinqoUtilityPassword), "");
    db.Execute("UPDATE QORSysConfig SET ValueString = 'older' WHERE ConfigKey = 'Linqo\\UtilityPassword'");
    EXPECT_EQ(db.Config(Key::LinqoUtilityPassword), "older") << "stored before there were seals";
}

// A key that is misspelled would keep its default for ever.
TEST_F(Database, EveryKeyIsOneOfTheOffice) {
    // For each type in the header, the letters of the DataType that a key may have in the table; a
    // Text may be S or M.
    const QHash<QString, QString> kinds{{"YesNo", "Y"}, {"Number", "I"}, {"Amount", "M"}, {"Text", "SM"}, {"Codes", "S"}, {"Secret", "S"}};
    const QString source = testFileContent("../src/database/configuration.h");
    // Finds the declarations in the header and captures the type and the key.
    static const QRegularExpression entry("constexpr (\\w+) \\w+\\{\\s*\"([^\"]+)\"");
    int count = 0;
    QSet<QString> keys;
    for (auto found = entry.globalMatch(source); found.hasNext(); ++count) {
        const auto match = found.next();
        // In the source a backslash in a key is written twice, in the table once.
        const QString key = match.captured(2).replace("\\\\", "\\");
        EXPECT_FALSE(keys.contains(key)) << "twice: " << key.toStdString();
        keys += key;
        const QString kind = db.QueryWith("SELECT DataType FROM QORSysConfig WHERE ConfigKey = ?", {key}).value(0, 0);
        // A key missing from the table gives an empty kind. That needs its own check, because
        // every string contains the empty one.
        EXPECT_TRUE(!kind.isEmpty() && kinds.value(match.captured(1)).contains(kind)) << key.toStdString();
    }
    // If the pattern no longer matched the header, the loop would check nothing and the test would
    // pass; this count prevents that.
    EXPECT_GT(count, 100);
}
