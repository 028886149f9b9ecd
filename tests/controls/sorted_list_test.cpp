#include "controls/grid/sorted_list_view.h"

#include <gtest/gtest.h>

TEST(SortedList, SortsByTypeAndKeepsTheSelectedRow) {
    TQORSortedListView list;
    int changes = 0;
    QObject::connect(&list, &TQORSortedListView::selectionChangedTo, [&] { ++changes; });
    list.SetRows(ResultSet::ofTexts({"Name", "Size"}, {{"b", "9"}, {"A", "10"}, {"c", "1"}}), 0, "c");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(list.SelectedText(1), "1");
    EXPECT_EQ(list.Text(0, 0), "A") << "whatever the letter case";
    list.SortBy(1, Qt::DescendingOrder);
    EXPECT_EQ(list.Text(0, 1), "9") << "texts sort as texts";
    EXPECT_EQ(list.SelectedText(), "c");
    list.SetRows({});
    EXPECT_FALSE(list.HasSelection());
    EXPECT_EQ(list.SelectedText(), "");
}
