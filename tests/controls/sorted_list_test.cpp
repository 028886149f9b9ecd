#include "controls/grid/sorted_list_view.h"
#include "support/row_menu.h"

#include <QHeaderView>
#include <QTableView>
#include <gtest/gtest.h>

TEST(SortedList, SortsByTypeAndKeepsTheSelectedRow) {
    TQORSortedListView list;
    list.FillListView(ResultSet::ofTexts({"Name", "Size"}, {{"b", "9"}, {"A", "10"}, {"c", "1"}}, {"Size"}), 1, "c");
    EXPECT_EQ(list.CellAt(2), "1");
    EXPECT_EQ(list.CellAt(1, 1), "A") << "whatever the letter case";
    list.SetQORSortOrder("2 DESC");
    list.RefreshSQL();
    EXPECT_EQ(list.CellAt(2, 1), "10") << "numbers sort as numbers";
    EXPECT_EQ(list.CellAt(1), "c");
    Choose(list.view(), "Sort Descending:  Name");
    EXPECT_EQ(list.GetRow(), 1) << "its row goes along";
    list.SetRow(2);
    list.FillListView(ResultSet::ofTexts({"Name"}, {{"b"}, {"a"}}), 1, "c");
    EXPECT_EQ(list.CellAt(1), "a") << "at its place, where there is no such row any more";
    EXPECT_EQ(list.Layout().columns.size(), 1);
    list.FillListView(ResultSet::ofTexts({"Number"}, {{"1"}}));
    EXPECT_EQ(list.ColumnCheckCount(), 0) << "a number is no tick";
    TQORSortedListView marked;
    marked.SetMarks("ID");
    marked.HideColumns({1});
    marked.FillListView(ResultSet::ofTexts({"ID", "Name", "City"}, {{"1", "Anna", "Troy"}, {"2", "Bert", "Troy"}}));
    EXPECT_TRUE(marked.view().isColumnHidden(0) && marked.view().horizontalHeader()->visualIndex(3) == 0);
    marked.SetCellText("Mark", "1", 1);
    marked.SetQORSortOrder("2 DESC");
    marked.RefreshSQL();
    EXPECT_EQ(marked.CheckedValues("Name"), QStringList("Anna"));
    list.FillListView(ResultSet());
    EXPECT_EQ(list.GetRow(), 0);
    EXPECT_EQ(list.CellAt(1), "");
}
