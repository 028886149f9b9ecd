/*
 * Checks how notices from the ODBC driver become messages for the user and a decision whether to
 * raise. readNotices takes the notices and whether the call itself failed, and gives back the
 * messages to show and the raises flag. messageOf splits a single notice into source and text, and
 * IsOfDatabase judges a message by its number. The notices are built by hand, so no server is
 * needed.
 */
#include "database/server_errors.h"

#include <gtest/gtest.h>

TEST(ServerErrors, OnlyRealErrorsRaise) {
    struct Case {
        odbc::Notice notice;
        int shown;
        bool raises;
    };
    // Neither state nor number decides alone: 50000 raises with 42000 but is merely shown with
    // 01000, and 22022 is dropped or raised according to its text.
    const Case cases[] = {
        {{"23000", 547, "[V][D][S]The DELETE statement conflicted"}, 1, true},
        {{"42S02", 3701, "[V][D][S]Cannot drop the table"}, 0, false},
        {{"01000", 5701, "[V][D][S]Changed database context"}, 0, false},
        {{"01000", 0, "[V][D][S]printed"}, 0, false},
        {{"01000", 50000, "[V][D][S]raised as a note"}, 1, false},
        {{"42000", 50000, "[V][D][S]raised as an error"}, 1, true},
        {{"42000", 100000, "[V][D][S]beyond the server's own"}, 1, false},
        {{"42000", 22022, "refused because the job is already running"}, 0, false},
        {{"42000", 22022, "refused for another reason"}, 1, true},
        {{"01000", 50000, "Job applied"}, 0, false},
        {{"01000", 50000, "CHECKPOINTing database"}, 0, false},
        {{"01000", 50000, "sp_dboption command succeeded."}, 0, false},
        {{"00000", 0, "nothing"}, 0, false},
    };
    for (const Case& c : cases) {
        // The call counts as successful here, so whatever raises comes from the notice.
        const ServerErrors errors = readNotices({c.notice}, false);
        EXPECT_EQ(errors.shown.size(), c.shown) << c.notice.text;
        EXPECT_EQ(errors.raises, c.raises) << c.notice.text;
    }
    for (const odbc::Notices& notices : {odbc::Notices{}, odbc::Notices{{"01000", 0, "printed before it"}}})
        EXPECT_TRUE(readNotices(notices, true).raises) << "a failure without a word is still a failure";
    EXPECT_EQ(readNotices({}, true).shown[0].MessageString, "The database could not complete the statement.");
    // This one stays harmless even when the call itself has failed.
    EXPECT_FALSE(readNotices({{"42S02", 3701, "Cannot drop the table"}}, true).raises);
}

TEST(ServerErrors, KnowsWhatIsAboutTheDataAndNotTheWayThere) {
    // 547 and 208 are answers about the data; 0, 4060, 18456 and 20009 count as trouble on the way
    // there.
    for (const auto& [number, is] : {std::pair{547, true}, {208, true}, {0, false}, {4060, false}, {18456, false}, {20009, false}}) {
        TMessageRecord error;
        error.Number = number;
        EXPECT_EQ(IsOfDatabase(error), is) << number;
    }
}

TEST(ServerErrors, ADeadlockIsToldInPlainWords) {
    // 1205 is the server's deadlock error, and its own text with the process ID must not reach the
    // user.
    const ServerErrors errors = readNotices({{"40001", 1205, "[V][D][S]Transaction (Process ID 52) was deadlocked"}}, true);
    EXPECT_TRUE(errors.raises);
    EXPECT_FALSE(errors.shown[0].MessageString.contains("Process")) << errors.shown[0].MessageString.toStdString();
}

TEST(ServerErrors, SourceAndTextAreTakenApart) {
    // Only the brackets at the very start are prefixes, and the last of them becomes the source.
    // [Name] inside the sentence stays.
    const TMessageRecord message = messageOf({"23000", 547, "[Vendor][Driver][SQL Server]Column [Name] is missing"});
    EXPECT_EQ(message.Source, "SQL Server");
    EXPECT_EQ(message.MessageString, "Column [Name] is missing");
    // Both refusals have number 547, so the text has to choose the meaning: a constraint name that
    // speaks of a date, or a DELETE stopped by a reference.
    for (const auto& [refusal, meaning] :
         {std::pair{"conflicted with constraint \"Check_DateLEToday_Birth\"", "The date specified must be on or before today.\r\n\r\n"},
          {"The DELETE statement conflicted with the REFERENCE constraint \"FK\"", "This can't be removed, "}}) {
        const ServerErrors errors = readNotices({{"23000", 547, std::string("[S]") + refusal}}, true);
        EXPECT_TRUE(errors.shown[0].MessageString.startsWith(meaning)) << refusal;
    }
    // Here the text is the same each time and the number chooses the wording; 2627 and 2601 share
    // a sentence, as do 8115 and 220.
    for (const auto& [number, meaning] : {std::pair{2627, "This has already been saved."},
                                          {2601, "This has already been saved."},
                                          {229, "You are not allowed to do this."},
                                          {8115, "One of these numbers is too large"},
                                          {220, "One of these numbers is too large"}})
        EXPECT_TRUE(readNotices({{"42000", number, "Refused"}}, true).shown[0].MessageString.startsWith(meaning)) << number;
}
