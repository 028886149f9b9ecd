/*
 * Reads a result set from a list written into the query text, and one built from texts.
 */
#include "database/database.h"

#include <gtest/gtest.h>

#include "support/print_text.h"

TEST(ResultSet, AFixedListNeedsNoDatabase) {
    // An entry splits at its first " - " only, and the last piece makes no row, which leaves 3.
    const ResultSet list = db1.Query("BOGUS_LOOKUP '1' , \\nTX - Texas\\nOH - Ohio - north\\nNone\\nforgotten");
    ASSERT_EQ(list.rowCount(), 3);
    EXPECT_EQ(list.joined(1, "|"), "OH|Ohio - north|");
    EXPECT_EQ(list.joined(2, "|"), "None||");
    EXPECT_EQ(list.value(0, u"DESCRIPTION"), "Texas");
    EXPECT_EQ(list.value(0, u"Unknown"), "");
    const ResultSet card = ResultSet::ofTexts({"Name", "Hours"}, {{"Ann", "8"}}, {"Hours"});
    EXPECT_TRUE(card.isNumber(1) && !card.isNumber(0));
}
