#include "matching/search_words.h"
#include "support/session.h"

TEST(SearchWords, BecomeACondition) {
    const Session session;
    const struct {
        const char *typed, *condition;
    } cases[] = {{"+tax +accountant", "tax AND accountant"},
                 {"tax -audit", "tax AND NOT audit"},
                 {"tax - audit", "tax AND NOT audit"},
                 {"\"cost accountant\" payroll", "\"cost accountant\" AND \"payroll\""},
                 {"payroll \"cost accountant\"", "payroll AND \"cost accountant\""},
                 {"payroll \"cost accountant", "payroll AND \"cost accountant\""},
                 {"the tax and", "tax"},
                 {"-audit", ""},
                 {"The", ""}};
    for (const auto& test : cases) EXPECT_EQ(ExtractFromPrettySearch(test.typed), test.condition) << test.typed;
    EXPECT_EQ(CheckAdvancedBooleanSearch("tax accountant"), "\"tax accountant\"");
    EXPECT_EQ(CheckAdvancedBooleanSearch(" tax near\naudit "), "tax near audit");
}
