/*
 * Checks the core's shared tables and helpers: the order of screens in a directed add, the code
 * lists, the rewriting of C and C++ for full-text search, the messages of handlers, and deferred
 * commands. The code lists are reached through free functions and outlast a test's local objects,
 * so their test empties them again at its end. Deferred commands need both a living receiver and a
 * run of the event loop before they do anything.
 */
#include "core/code_lists.h"
#include "core/deferred_command.h"
#include "core/errors.h"
#include "core/full_text.h"
#include "core/handler.h"
#include "core/questions.h"
#include "core/screen_table.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/print_text.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(ScreenTable, LeadsThroughTheDirectedAdd) {
    TScreenSequence screens;
    const auto row = [](int context, int position, bool required, const char* id) {
        ScreenRow screen;
        screen.ContextID = context;
        screen.Position = position;
        screen.Required = required;
        screen.ScreenID = id;
        screen.Description = QString("Caption of ") + id;
        return screen;
    };
    // EM02 shares position 2 with EM03 but isn't required, so the walk from EM01 passes over it.
    // XX02 is required too but has context 4, and is met neither before EM01 nor after EM03.
    screens.SetRows({row(4, 2, true, "XX02"), row(5, 1, true, "EM01"), row(5, 2, false, "EM02"), row(5, 2, true, "EM03")});
    // The ID is looked up without regard to case. ASSERT stops the test here, before the next line
    // would dereference an empty result.
    ASSERT_TRUE(screens.NextDirectedAddScreen("em01"));
    EXPECT_EQ(screens.NextDirectedAddScreen("em01")->ScreenID, "EM03");
    EXPECT_EQ(screens.PreviousDirectedAddScreen("EM03")->ScreenID, "EM01");
    EXPECT_FALSE(screens.PreviousDirectedAddScreen("EM01"));
    EXPECT_FALSE(screens.NextDirectedAddScreen("EM03"));
    EXPECT_FALSE(screens.NextDirectedAddScreen("none"));
    // Find also reaches a screen that isn't required and that the directed add leaves out.
    EXPECT_EQ(screens.Find("eM02")->Description, "Caption of EM02");
}

TEST(CodeLists, AreReadFromTheWorkstationFile) {
    // The DEFAULT line doesn't count as a code of its own and A1 isn't doubled by it, which leaves
    // A1 and B2. The line with nothing before its equals sign is dropped, and "00000 Telex" loses
    // its digits.
    ReadCodeLists({"", "[IO_SKILL]", "DEFAULT=A1=00001 Typing - fast", "A1=00001 Typing - fast", "B2=00000 Telex", "=00001 nothing",
                   "[IO_Weight]", "DEFAULT=", "1=00001 Light"});
    const CodeList& skills = IOS("io_Skill");
    EXPECT_EQ(skills.defaultCode, "A1");
    EXPECT_EQ(skills.codes.size(), 2u);
    EXPECT_EQ(skills.Description("b2"), "Telex");
    // Only a whole code matches: "B" isn't taken for the beginning of B2.
    EXPECT_EQ(skills.Description("B"), "");
    EXPECT_EQ(IOS("IO_Weight").defaultCode, "");
    EXPECT_TRUE(IOS("IO_Month").codes.empty());
    // A file that can't be read leaves the lists as they were, so IO_Weight still has its code
    // afterwards.
    EXPECT_FALSE(ReadCodeFile("/none/IOCODES.INI"));
    EXPECT_FALSE(IOS("IO_Weight").codes.empty());
    const QTemporaryDir folder;
    writeFile(folder.filePath("IOCODES.INI"), "[IO_Month]\r\n01=00001 January\r\n");
    EXPECT_TRUE(ReadCodeFile(folder.filePath("iocodes.ini")));
    EXPECT_EQ(IOS("IO_Month").Description("01"), "January");
    // Reading nothing still replaces everything, so no code survives from the lists read before.
    ReadCodeLists({});
    EXPECT_TRUE(IOS("IO_Weight").codes.empty()) << "another office has other ones";
}

TEST(FullText, FindsCAndCPlusPlus) {
    // The text is put in capitals, a lone C becomes QORCee, and each plus sign after a C becomes
    // QORPLUS.
    EXPECT_EQ(RTFasTXT("Java, C, C++\r\nand C"), "JAVA, QORCee, CQORPLUSQORPLUS## \r\nAND QORCee ");
    EXPECT_EQ(ReplaceCAndCPlusPlusInCriteria("\"C\" or \"C++\""), "\"QORCee\" or \"CQORPlusQORPlus\"");
    // Double quotes, single quotes and no quotes all lead to the same pair. The brackets keep its
    // OR from mixing with the AND beside it.
    EXPECT_EQ(ReplaceCPlusPlusWithMoreDetails("\"CQORPlusQORPlus\" OR 'cQORPlusQORPlus' AND cQORPlusQORPlus"),
              "(\"CQORPlusQORPlus\" OR \"C++\") OR (\"CQORPlusQORPlus\" OR \"C++\") AND (\"CQORPlusQORPlus\" OR \"C++\")");
}

TEST(Handlers, TellWhatHasFailed) {
    // The error comes in with its own type, so the handler meets exactly that type when it is
    // thrown.
    const auto thrown = [](auto error) { return runHandler([&] { throw error; }); };
    EXPECT_FALSE(confirm("Delete all?")) << "nobody is there to say so";
    const QList<Answer> yesNo{Answer::Yes, Answer::No};
    // The unattended answer wins over the preferred one when nobody can reply.
    EXPECT_EQ(ask({.buttons = yesNo, .preferred = Answer::Yes, .unattended = Answer::No}), Answer::No);
    EXPECT_EQ(ask({.buttons = yesNo}), Answer::Yes);
    // With no unattended answer given, OK is taken although Cancel stands first.
    EXPECT_EQ(ask({.buttons = {Answer::Cancel, Answer::OK}}), Answer::OK);
    EXPECT_EQ(ask({.buttons = {Answer::Abort, Answer::Retry}}), Answer::Abort);
    Heard heard;
    EXPECT_TRUE(runHandler([] {}));
    EXPECT_FALSE(thrown(EAbort()));
    EXPECT_FALSE(thrown(std::runtime_error("No such file")));
    // Neither EAbort nor an empty list adds a text, which is why "No such file" is the only one
    // heard so far.
    QORMultiMessage({});
    EXPECT_EQ(heard.texts, QStringList("No such file"));
    QORMultiMessage({{.MessageString = "One"}, {.MessageString = "Two"}});
    EXPECT_EQ(heard.texts.mid(1), QStringList({"One", "Two"}));
    heard.texts.clear();
    MessageDelete("");
    MessageDelete("2 Notes");
    EXPECT_EQ(heard.texts, QStringList({"You are about to remove this record. \nContinue with DELETE ?",
                                        "You are about to remove this record. Removing this record will also remove the following: "
                                        "\n\n2 Notes\nContinue with DELETE ?"}));
}

TEST(DeferredCommands, RunAfterTheCallerAndOnlyWhileSomebodyReceives) {
    QStringList done;
    // Nobody receives yet, so this command is dropped and not kept for the receiver that is set
    // below.
    FormDestroyCommandWithFlag("too early", DeferredCommand::LoadEmployeeMaster);
    {
        QObject mainWindow;
        setDeferredCommandReceiver(&mainWindow, [&](DeferredCommand, const QString& text) { done += text; });
        FormDestroyCommandWithFlag("E1", DeferredCommand::LoadEmployeeMaster);
        // The command is only queued here; it runs once the caller has returned to the event loop.
        EXPECT_TRUE(done.isEmpty());
        QCoreApplication::processEvents();
        EXPECT_EQ(done, QStringList("E1"));
        // E2 is queued while the receiver lives, but the block ends before any events are
        // processed, so it never arrives.
        FormDestroyCommandWithFlag("E2", DeferredCommand::LoadEmployeeMaster);
    }
    FormDestroyCommandWithFlag("too late", DeferredCommand::LoadEmployeeMaster);
    QCoreApplication::processEvents();
    EXPECT_EQ(done, QStringList("E1"));
}
