/*
 * Pins down how text turns into numbers, money, fields and SQL literals, mostly by tables of
 * inputs with the results they must give. Currency holds whole ten-thousandths, so amounts can be
 * compared exactly. Two roundings meet here and must not be confused: the house rule for cents
 * that QORStrToCurr applies, and the plainer one of PlainCurrency and FixedText.
 */
#include "core/money.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "core/text_parts.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

TEST(Text, BecomesNumbersWithoutEverFailing) {
    // Reading stops at the first character that doesn't fit: "$fg" is hexadecimal f and then ends,
    // giving 15, and "1F" without a prefix is 1. The colon and the slash are the neighbours of 9
    // and 0 in ASCII, so they test the edges of the digit range. A number too large for an int
    // ends at the largest one.
    const std::pair<const char*, int> integers[] = {{" 42 ", 42}, {"$1F", 31}, {"0x1f", 31}, {"$fg", 15}, {"$F:", 15},
                                                    {"$A/", 10},  {"1F", 1},   {"", 0},      {"abc", 0},  {"12abc", 12},
                                                    {"-7x", 7},   {"-7", -7},  {"+5", 5},    {"-", 0},    {"99999999999", 2147483647}};
    for (const auto& [text, value] : integers) EXPECT_EQ(QORStrToInt(text), value) << text;

    // Brackets mean a negative number only when the text begins with them: a space before "(5)"
    // makes it 0. "nan" must give 0 too, and not the special value that C's own conversion reads
    // from it.
    const std::pair<const char*, double> numbers[] = {{"$1,234.50", 1234.5}, {"(3)", -3}, {" (5)", 0},
                                                      {" 2.5 ", 2.5},        {"abc", 0},  {"nan", 0}};
    for (const auto& [text, value] : numbers) EXPECT_EQ(QORStrToFloat(text), value) << text;
    EXPECT_EQ(StrToFloatDef("abc", 7), 7);
}

TEST(Text, BecomesWholeCentsByTheHouseRule) {
    // The house rule isn't plain rounding: 0.1240 stays at 0.12 while 0.1241 already becomes 0.13.
    // A half goes upward on both sides of zero, so 0.125 gives 0.13 but -0.125 gives -0.12.
    // Brackets negate only as a pair, and together with a minus sign they don't cancel it. Text
    // with a misplaced sign, two points or too many digits counts as zero.
    const std::tuple<const char*, double, const char*> amounts[] = {{"$1,000.005", 1000.01, "1,000.01"},
                                                                    {"(12.50)", -12.5, "-12.50"},
                                                                    {"(12.50", 12.5, "12.50"},
                                                                    {"12.50)", 12.5, "12.50"},
                                                                    {"(-12.50)", -12.5, "-12.50"},
                                                                    {"-0.125", -0.12, "-0.12"},
                                                                    {"0.125", 0.13, "0.13"},
                                                                    {"0.135", 0.14, "0.14"},
                                                                    {"2.345", 2.35, "2.35"},
                                                                    {"0.1240", 0.12, "0.12"},
                                                                    {"0.1241", 0.13, "0.13"},
                                                                    {"0.1341", 0.13, "0.13"},
                                                                    {"12-3", 0, "0.00"},
                                                                    {"Total 5", 5, "5.00"},
                                                                    {"1.2.3", 0, "0.00"},
                                                                    {"1234567.5", 1234567.5, "1,234,567.50"},
                                                                    {"99999999999999999999", 0, "0.00"}};
    for (const auto& [text, value, shown] : amounts) {
        // The stored amount and the shown one are checked from the same text, so the two can't
        // drift apart.
        EXPECT_EQ(QORStrToCurr(text), Currency::from(value)) << text;
        EXPECT_EQ(CurrencyFormat(text), shown) << text;
    }
    // Blank text gives the fallback, not "0.00".
    EXPECT_EQ(CurrencyFormat(" ", "none"), "none");
    // Here the fifth decimal decides: 1.00005 is 10000.5 ten-thousandths and goes up to 10001,
    // while 1.000049 stays at 10000.
    EXPECT_EQ(PlainCurrency("1.00005")->tenThousandths, 10001);
    EXPECT_EQ(PlainCurrency("1.000049")->tenThousandths, 10000);
    EXPECT_EQ(PlainCurrency("1.5E3")->tenThousandths, 15000000);
    EXPECT_EQ(PlainCurrency("+1.25")->tenThousandths, 12500);
    // Text that is no number gives an empty result, which a caller can tell from zero.
    EXPECT_FALSE(PlainCurrency("TBD"));
    EXPECT_EQ(Currency::from(7) / Currency::from(2), Currency::from(3.5));
    // Dividing by zero gives zero instead of failing.
    EXPECT_EQ(Currency::from(7) / Currency{}, Currency{});
    // The argument counts ten-thousandths. -49 is -0.0049 and becomes zero without a minus sign;
    // -50 is -0.005 and goes away from zero, unlike the house rule.
    EXPECT_EQ(FixedText({-49}), "0.00");
    EXPECT_EQ(FixedText({-50}), "-0.01");
    EXPECT_EQ(FixedText({12'345'678}, false), "1234.57");
}

TEST(Text, IsTakenApartFieldByField) {
    QString row = "a\t\tb";
    // GetToken returns the first field and cuts it, with its separator, from the text it is given.
    // Two tabs in a row therefore hold an empty field.
    EXPECT_EQ(GetToken(row, '\t'), "a");
    EXPECT_EQ(GetToken(row, '\t'), "");
    EXPECT_EQ(GetToken(row, '\t'), "b");
    EXPECT_EQ(row, "");
    QString words = "one   two";
    // A run of spaces counts as one separator, in contrast to the tabs above.
    EXPECT_EQ(GetToken(words, ' '), "one");
    EXPECT_EQ(words, "two");
    EXPECT_EQ(GetFirstToken("alone", ' '), "alone");

    // The split is at the first hyphen with spaces around it, so the hyphen in "A-1" stays in the
    // code and a second " - " stays in the description.
    const std::tuple<const char*, const char*, const char*> codes[] = {{"TX - Texas", "TX", "Texas"},
                                                                       {"A-1 - Temp - Hire", "A-1", "Temp - Hire"},
                                                                       {"TX", "TX", ""},
                                                                       {" - Texas", "", "Texas"},
                                                                       {"", "", ""}};
    for (const auto& [shown, code, description] : codes) {
        EXPECT_EQ(SplitCode(shown).code, code);
        EXPECT_EQ(SplitCode(shown).description, description);
    }
}

TEST(Text, SmallHelpers) {
    for (const char* yes : {"Yes", "y", "True", "t"}) EXPECT_TRUE(TFYNtoBoolean(yes)) << yes;
    for (const char* no : {"", "No", "False", "1", " y"}) EXPECT_FALSE(TFYNtoBoolean(no)) << no;
    for (const char* number : {"12", "+1.5", "-3"}) EXPECT_TRUE(IsNumeric(number)) << number;
    // IsNumeric is stricter than QORStrToFloat, which reads "$1,234.50" although it has a dollar
    // sign and a comma.
    for (const char* other : {"", "1,000", "1 2", "$5", "x"}) EXPECT_FALSE(IsNumeric(other)) << other;
    EXPECT_EQ(LeftPad('0', 5, "42"), "00042");
    // Text longer than the width loses its beginning: the last 5 characters are kept.
    EXPECT_EQ(LeftPad('0', 5, "1234567"), "34567");
    EXPECT_EQ(Pluralize("Record", "s", true, 1), "Record");
    EXPECT_EQ(Pluralize("Record", "s", true, 0), "Records");
    // Minus one takes the singular as well, whereas zero takes the plural.
    EXPECT_EQ(Pluralize("Record", "s", true, -1), "Record");
    // With false, the second text replaces the word instead of being added to it.
    EXPECT_EQ(Pluralize("Entry", "Entries", false, 2), "Entries");
    // Qt reads a single ampersand in a caption as the mark of a shortcut key, so one that belongs
    // to a name has to be doubled, but not twice.
    EXPECT_EQ(DoubleAmpersand("Open Smith & Co", "Smith & Co"), "Open Smith && Co");
    EXPECT_EQ(DoubleAmpersand("Open Smith && Co", "Smith && Co"), "Open Smith && Co");
}

TEST(Sql, QuotesEachValueOnce) {
    EXPECT_EQ(QuotedStr("O'Hara"), "'O''Hara'");
    // dquote trims and doubles the inner quotes but adds none around the text; QuotedStr adds
    // them.
    EXPECT_EQ(dquote(" O'Hara "), "O''Hara");
    EXPECT_EQ(ReQuote("O''Hara"), "O'Hara");
    // Blank text and the word null become NULL without quotes. Other values are trimmed, and a
    // quote inside is doubled, so it can't end the literal.
    const std::pair<const char*, const char*> values[] = {
        {"", "NULL"}, {"  ", "NULL"}, {" null ", "NULL"}, {" O'Hara ", "'O''Hara'"}, {"'; DROP", "'''; DROP'"}};
    for (const auto& [text, literal] : values) EXPECT_EQ(NULLorQuotedStr(text), literal) << text;
    EXPECT_EQ(NULLorQuotedStr(" x ", false), "' x '");
    // The list comes trimmed, without brackets and with a space at its end. No values give an
    // empty text, not a pair of quotes.
    EXPECT_EQ(BuildSQLInList({" a", "b'"}), "'a','b''' ");
    EXPECT_EQ(BuildSQLInList({}), "");
    EXPECT_EQ(AccountText("1200 Cash on hand", true), "1200");
    EXPECT_EQ(AccountText(" ", true), "NULL");
    EXPECT_EQ(SQLDate(QDate(2005, 1, 31)), "'01/31/2005'");
    EXPECT_EQ(SQLDate({}), "NULL");
    EXPECT_EQ(SQLDateTime(QDateTime(QDate(1900, 1, 1), QTime(8, 30))), "'01/01/1900 08:30 AM'");
}
