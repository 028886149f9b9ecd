/*
 * Pins down how a text is cut into parameters and how parameters become options. The second test
 * reads two lists into one TCLOptions, so its second half also shows what an earlier Read leaves
 * in place.
 */
#include "screens/session/command_line.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

TEST(CommandLine, IsSplitAtBlanksOutsideQuotes) {
    struct {
        const char* text;
        QStringList parameters;
    } cases[] = {
        {"", {}},
        {"  -AUTOLOGOUT\t\"\" ", {"-AUTOLOGOUT"}},
        {R"(-USER=BOB "-DYNAMICS=/opt/dyn gp" -AUTOLOGOUT)", {"-USER=BOB", "-DYNAMICS=/opt/dyn gp", "-AUTOLOGOUT"}},
        {R"(--LOG="/tmp/my log.txt" -X)", {"--LOG=/tmp/my log.txt", "-X"}},
        {R"(-A "open at the end)", {"-A", "open at the end"}},
    };
    for (const auto& [text, parameters] : cases) EXPECT_EQ(SplitParameters(text), parameters) << text;
}

TEST(CommandLine, KnowsOptionsInAnyLetterCaseAndKeepsTheirValues) {
    TCLOptions options;
    options.Read({"-user=jDoe", "-PassWord=a=B", "--log=/Tmp/Log.txt", "-doroaming", "--DoUpload", "-unknown=1", "--", "/AUTOLOGOUT",
                  "-AUTOLOGOUTS"});
    EXPECT_EQ(options.username, "jDoe");
    EXPECT_EQ(options.password, "a=B");
    EXPECT_EQ(options.LogFileName, "/Tmp/Log.txt");
    EXPECT_TRUE(options.DoRoaming);
    EXPECT_TRUE(options.DeveloperMode);
    // Neither a slash in place of the dash nor a longer word that begins like the option switches
    // it on.
    EXPECT_FALSE(options.AutoLogout);
    // Counts what was passed, not what was understood: nine entries, the unknown one and the bare
    // dashes included.
    EXPECT_EQ(options.paramcount, 9);

    options.Read({"-USER=eve", "-PASSWORD=x", "-DSN=x", "-RWPATH=/x", "-DOTRUSTED", "-autologout"}, true);
    EXPECT_EQ(options.username, "jDoe") << "the server does not choose who logs in";
    EXPECT_EQ(options.dsn, "");
    EXPECT_EQ(options.ForcedPath, "");
    EXPECT_FALSE(options.DoTrusted);
    EXPECT_TRUE(options.AutoLogout);
}
