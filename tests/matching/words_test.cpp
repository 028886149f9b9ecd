/*
 * Checks how typed search text becomes a condition: the plain form with plus and minus signs, the
 * advanced form that brings its own operators, and the bare words taken out of an expression.
 */
#include "matching/search_words.h"
#include "support/session.h"

TEST(SearchWords, BecomeACondition) {
    const Session session;
    // Exclusions move behind the wanted words, as "AT&T" does behind "C++". With nothing wanted
    // left the condition is empty, and an open quote is closed at the end of the text.
    const struct {
        const char *typed, *condition;
    } cases[] = {{"+tax +accountant", "tax AND accountant"},
                 {"tax -audit", "tax AND NOT audit"},
                 {"tax - audit", "tax AND NOT audit"},
                 {"+ tax", "tax"},
                 {"\"cost accountant\" payroll", "\"cost accountant\" AND \"payroll\""},
                 {"payroll \"cost accountant\"", "payroll AND \"cost accountant\""},
                 {"payroll \"cost accountant", "payroll AND \"cost accountant\""},
                 {"the tax and", "tax"},
                 {"forklift, scanner;tax", "forklift AND scanner AND tax"},
                 {"401(k) -AT&T c C++", "\"401(k)\" AND \"C\" AND \"C++\" AND NOT \"AT&T\""},
                 {"near O'Hare", "\"near\" AND \"O'Hare\""},
                 {"\u201ccost accountant\u201d", "\"cost accountant\""},
                 {"-audit", ""},
                 {"The", ""}};
    for (const auto& test : cases) EXPECT_EQ(ExtractFromPrettySearch(test.typed), test.condition) << test.typed;
    EXPECT_EQ(CheckAdvancedBooleanSearch("tax accountant"), "\"tax accountant\"");
    EXPECT_EQ(CheckAdvancedBooleanSearch(" tax near\naudit "), "tax near audit");
    // The parentheses of 401(k) belong to the word and get quoted with it; those around the terms
    // stay outside the quotes.
    EXPECT_EQ(CheckAdvancedBooleanSearch("(401(k) OR AT&T*) and (tax)"), "(\"401(k)\" OR \"AT&T*\") and (tax)");
    EXPECT_EQ(CheckAdvancedBooleanSearch("\"cost accountant\" OR AT&T"), "\"cost accountant\" OR \"AT&T\"");
    EXPECT_EQ(CheckAdvancedBooleanSearch("NEAR((tax, audit), 5) AND cost"), "NEAR((tax, audit), 5) AND cost");
    EXPECT_EQ(KeyWordsOf("(tax* OR -audit) and +401(k) \"cost accountant\""), QStringList({"tax", "audit", "401(k)", "cost accountant"}));
    // The seven letters remain alone only if each operator between them, sign or word, is dropped.
    EXPECT_EQ(KeyWordsOf("a and b or c near d not e & f ~ g").join(""), "abcdefg");
}
