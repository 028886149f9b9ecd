#include "database/database.h"
#include "database/sorted_list_view.h"

#include <gtest/gtest.h>

#include "support/print_text.h"

TEST(ResultSet, AFixedListNeedsNoDatabase) {
    const ResultSet list = db1.Query("BOGUS_LOOKUP '1' , \\nTX - Texas\\nOH - Ohio - north\\nNone\\nforgotten");
    ASSERT_EQ(list.rowCount(), 3);
    EXPECT_EQ(list.joined(1, "|"), "OH|Ohio - north|");
    EXPECT_EQ(list.joined(2, "|"), "None||");
    EXPECT_EQ(list.value(0, u"DESCRIPTION"), "Texas");
    EXPECT_EQ(list.value(0, u"Unknown"), "");
}

TEST(SortedList, SortsByTypeAndKeepsTheSelectedRow) {
    TQORSortedListView list;
    int changes = 0;
    QObject::connect(&list, &TQORSortedListView::selectionChangedTo, [&] { ++changes; });
    list.SetRows(ResultSet::ofTexts({"Name", "Size"}, {{"b", "9"}, {"A", "10"}, {"c", "1"}}), 0, "c");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(list.SelectedText(u"size"), "1");
    EXPECT_EQ(list.Text(0, 0), "A") << "whatever the letter case";
    list.SortBy(1, Qt::DescendingOrder);
    EXPECT_EQ(list.Text(0, 1), "9") << "texts sort as texts";
    EXPECT_EQ(list.SelectedText(), "c");
    list.SetRows({});
    EXPECT_FALSE(list.HasSelection());
    EXPECT_EQ(list.SelectedText(), "");
}
