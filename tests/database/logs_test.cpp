/*
 * Checks the command log and the transaction log through the files they write and the lines kept
 * in memory. The tests open a log in a temporary folder or at a path that can't be written, log
 * through free functions and close with EndLogs. No handle is passed around, so the open log is
 * shared, and one left open would reach into the next test.
 */
#include "database/logs.h"
#include "support/files.h"

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static QString contents(const QString& name) {
    QFile file(name);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

TEST(Logs, KeepTheLastLinesAndAppendToTheFile) {
    QTemporaryDir folder;
    const QString name = folder.filePath("command.log");
    writeFile(name, "older\n");
    StartCommandLog(name);
    for (int i = 0; i < 1300; ++i) LogCmd(QString::number(i));
    const QStringList lines = InternalLog();
    EXPECT_EQ(lines.size(), 1250);
    EXPECT_TRUE(lines.last().endsWith(": 1299"));
    const QString text = contents(name);
    EXPECT_TRUE(text.startsWith("older\n"));
    EXPECT_TRUE(text.contains(": Start Monitoring     - \n"));
    // One older line, the start line and 1300 commands make 1302 line ends, so the file keeps what
    // memory drops beyond its last 1250 lines.
    EXPECT_EQ(text.count('\n'), 1302);
    EndLogs();
    EXPECT_TRUE(contents(name).endsWith(": End Monitoring       - \n"));
    LogCmd("later");
    EXPECT_FALSE(contents(name).contains("later"));
}

TEST(Logs, ShowHowTransactionsNest) {
    const QTemporaryDir folder;
    const QString name = folder.filePath("transactions.log");
    LogTransactionStep(1, "BEGIN");
    StartTransactionLog(name);
    EXPECT_TRUE(LogTransactions());
    LogTransactionStep(1, "BEGIN");
    LogTransactionStep(3, "SAVE");
    EndLogs();
    EXPECT_FALSE(LogTransactions());
    LogTransactionStep(1, "BEGIN");
    // With date and time gone, only the indentation stands before a statement: one space at level
    // 1, three at level 3.
    const QString text = contents(name).remove(QRegularExpression("\\d\\d[/:]\\d\\d[/:]\\d\\d"));
    EXPECT_EQ(text.toStdString(), " : Start Monitoring     - \n BEGIN\n   SAVE\n : End Monitoring       - \n");
}

TEST(Logs, OneThatCannotBeWrittenDisturbsNothing) {
    StartCommandLog("/nowhere/at/all.log");
    EXPECT_NO_THROW(LogCmd("a statement"));
    EXPECT_TRUE(InternalLog().last().endsWith("a statement"));
    EndLogs();
}
