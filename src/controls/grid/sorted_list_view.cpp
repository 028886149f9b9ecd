/*
 * Fills a list from a statement or a finished result and then selects a row. FillListView() hands
 * over the rows before it refreshes, and nameColumns() adapts the columns to the hidden ones and
 * the marks.
 */
#include "controls/grid/sorted_list_view.h"

#include "database/database.h"

#include <QHeaderView>
#include <QTableView>

#include <algorithm>

void TQORSortedListView::nameColumns(QList<GridColumn>& columns) const {
    for (int column : hidden_) columns[column - 1].domain = "HIDDEN";
    // Appended last, so the columns of the answer keep their numbers.
    if (!key_.isEmpty()) columns.append({.caption = "Mark", .draw = GridColumn::CheckBox});
}

void TQORSortedListView::FillListView(const QString& sql, int selectColumn, const QString& selectValue) {
    FillListView(db1.Query(sql), selectColumn, selectValue);
}

void TQORSortedListView::FillListView(ResultSet rows, int selectColumn, const QString& selectValue) {
    const int before = GetRow();
    SetRows(std::move(rows));
    RefreshSQL();
    if (!key_.isEmpty()) {
        QHeaderView& header = *view().horizontalHeader();
        // Moves the box to the front on screen only. On a later filling it may be there already;
        // asking for its visual index makes the move harmless.
        header.moveSection(header.visualIndex(header.count() - 1), 0);
        SaveCurrentRow({key_});
    }
    // Without a value the first row is selected, else the former row number until a match is
    // found; of several matches the last wins.
    int chosen = selectValue.isEmpty() ? 1 : std::max(1, before); // it was deleted
    for (int row = 1; !selectValue.isEmpty() && row <= GetRowCount(); ++row)
        if (CellAt(selectColumn, row) == selectValue) chosen = row;
    SetRow(chosen);
}
