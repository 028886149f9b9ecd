/*
 * Starts real scripts, raises a real signal and answers over a real UDP socket on this machine, to
 * check how the program gets on with what lies outside it. What the user would be told is
 * collected by Heard, so both the result and the sentences are compared. Programs, signals and
 * answers arrive in their own time, which is why several checks wait in the event loop or join a
 * thread.
 */
#include "platform/calculator.h"
#include "platform/end_request.h"
#include "platform/network_servers.h"
#include "platform/run_program.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/print_text.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <QUdpSocket>

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include <unistd.h>

TEST(OutsidePrograms, GetTheirArgumentsWhole) {
    QTemporaryDir folder;
    const QString script = folder.filePath("my program");
    // Writes the number of arguments and the first one, each followed by a bar. The 7 lets the
    // exit code be told from the -1 for a program that never started.
    writeFile(script, "#!/bin/sh\nprintf '%s|' \"$#\" \"$1\" > result\nexit 7\n");
    Heard heard;
    EXPECT_EQ(RunProgramAndWait(script), -1); // not yet executable
    QFile::setPermissions(script, QFile::ReadOwner | QFile::ExeOwner);
    // Spaces and the semicolon must arrive as one argument. If a shell came between, the count
    // would not be 1.
    EXPECT_EQ(RunProgramAndWait(script, {"a file; rm -r x"}), 7);
    QFile result(folder.filePath("result")); // it ran in its own folder
    ASSERT_TRUE(result.open(QIODevice::ReadOnly));
    EXPECT_EQ(result.readAll(), "1|a file; rm -r x|");

    EXPECT_TRUE(RunProgram("sh", {"-c", "exit"}));
    EXPECT_FALSE(RunProgram("/none/at all"));
    EXPECT_FALSE(RunProgram("sh", {}, "/none"));
    EXPECT_FALSE(RunProgram(folder.path()));
    // The first sentence stems from the call before the file was made executable. A folder exists
    // and so isn't "not found", but it can't be run either.
    EXPECT_EQ(heard.texts, QStringList({"File '" + script + "' is not a program", "File '/none/at all' was not found",
                                        "Path '/none' was not found", "File '" + folder.path() + "' is not a program"}));
    heard.texts.clear();
    // The file is there and executable, yet its interpreter is missing, so the failure shows only
    // when the system tries to start it.
    writeFile(script, "#!/none/at/all\n");
    EXPECT_FALSE(RunProgram(script));
    EXPECT_EQ(RunProgramAndWait(script), -1);
    EXPECT_EQ(heard.texts.filter("File '" + script + "' could not be started").size(), 2);
}

TEST(OutsidePrograms, ReckonWithWhatIsInstalled) {
    const QTemporaryDir folder;
    const QByteArray path = qgetenv("PATH");
    // With this folder as the whole path, the programs installed on the machine can't be found.
    // The old path is put back at the end for the tests that follow.
    qputenv("PATH", folder.path().toLocal8Bit());
    Heard heard;
    ShowCalculator();
    EXPECT_EQ(heard.texts, QStringList("The calculator application has not been installed."));
    // Each calculator is there alone and is removed again, so each name has to be found by itself.
    for (const char* name : {"gnome-calculator", "kcalc", "mate-calc", "galculator", "qalculate-gtk", "deepin-calculator", "xcalc"}) {
        const QString program = folder.filePath(name);
        writeProgram(program, "echo > \"$0.ran\"\n");
        ShowCalculator();
        EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(program + ".ran"); }, 10'000)) << name;
        QFile::remove(program);
    }
    // Still the one sentence from the empty folder; no start has added another.
    EXPECT_EQ(heard.texts.size(), 1);
    qputenv("PATH", path);
}

// Another client asks; the desktop insists.
TEST(EndRequests, AreHeardBetweenTwoEvents) {
    auto window = std::make_unique<QObject>();
    QList<EndRequest> heard;
    onEndRequest(window.get(), [&](EndRequest request) { heard += request; });
    EXPECT_TRUE(requestEnd(getpid()));
    // The request has been sent but not yet told: listeners are called from the event loop, not
    // from within the signal. So they may do what a signal handler must not.
    EXPECT_TRUE(heard.isEmpty());
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard.size() == 1; }));
    raise(SIGTERM);
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard.size() == 2; }));
    EXPECT_EQ(heard, QList({EndRequest::Ask, EndRequest::Must}));
    window.reset();
    // signal() returns the handler that was set before. The default shows that the end of the
    // window took the handler away, so a SIGTERM ends the process again.
    EXPECT_EQ(std::signal(SIGTERM, SIG_DFL), SIG_DFL) << "nobody is there to hear it";
    // Linux gives out no process number this high, so nobody can be asked.
    EXPECT_FALSE(requestEnd(0x7FFFFFFF));
}

TEST(NetworkServers, AreThoseThatAnswer) {
    QUdpSocket server;
    ASSERT_TRUE(server.bind(QHostAddress::LocalHost, 0));
    const quint16 port = server.localPort();
    server.moveToThread(nullptr); // the thread below uses it
    std::thread answers([&] {
        char question = 0;
        QHostAddress from;
        quint16 fromPort = 0;
        if (server.waitForReadyRead(3000)) server.readDatagram(&question, 1, &from, &fromPort);
        // Whatever doesn't begin with the byte 2 gets no answer, and the list below would stay
        // empty.
        if (question != 2) return;
        // The length 3 is needed, since the bytes before the text contain zeros at which a plain
        // string would end.
        const auto answer = [&](const QByteArray& text) { server.writeDatagram(QByteArray("\x05\x00\x00", 3) + text, from, fromPort); };
        answer("ServerName;OFFICE;InstanceName;MSSQLSERVER;tcp;1433;;ServerName;OFFICE;InstanceName;PAYROLL;tcp;1500;;");
        answer("ServerName;BRANCH;InstanceName;MSSQLSERVER;;");
        answer("ServerName;BRANCH;InstanceName;MSSQLSERVER;;"); // it has two cards
        answer("ServerName;ANNEX;;");
        answer("broken");
    });
    // Sorted, and BRANCH once although it answered twice. The instance MSSQLSERVER goes by the
    // server's name alone, while PAYROLL is added behind a backslash. ANNEX counts without an
    // instance, and "broken" is passed over.
    EXPECT_EQ(NetworkServers(600, QHostAddress::LocalHost, port), QStringList({"ANNEX", "BRANCH", "OFFICE", "OFFICE\\PAYROLL"}));
    answers.join();
}
