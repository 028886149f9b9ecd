#pragma once

#include "controls/grid/grid.h"

// A plain list that any statement fills: it has the columns of the answer and sorts its rows by itself. Columns count
// from 1.
class TQORSortedListView : public TQORGridSQL {
    Q_OBJECT

public:
    explicit TQORSortedListView(QWidget* parent = nullptr) : TQORGridSQL(parent) { SetQORSortOrder("1"); }

    // Selects the row whose column holds the value. If there is none any more, the selection stays at its place.
    void FillListView(const QString& sql, int selectColumn = 1, const QString& selectValue = {});
    void FillListView(ResultSet rows, int selectColumn = 1, const QString& selectValue = {});

    // Before it is filled.
    void HideColumns(const QList<int>& columns) { hidden_ = columns; } // that only the screen reads
    void SetMarks(const QString& key) { key_ = key; }                  // a box "Mark" in front of each row, kept by this column

private:
    void nameColumns(QList<GridColumn>& columns) const override;

    QList<int> hidden_;
    QString key_;
};
