#pragma once

#include "database/result_set.h"

#include <QElapsedTimer>
#include <QTableView>
#include <functional>

class QLabel;

// A plain list that any statement fills. A click on a column's head sorts by it, as text, number or date; a second
// click turns the order round.
class TQORSortedListView : public QTableView {
    Q_OBJECT

public:
    explicit TQORSortedListView(QWidget* parent = nullptr);
    ~TQORSortedListView() override;

    // Selects the row whose column holds the value, else the first one. Columns count from 0 throughout.
    void FillListView(const QString& sql, int selectColumn = 0, const QString& selectValue = {});
    void SetRows(ResultSet rows, int selectColumn = 0, const QString& selectValue = {});

    int RowCount() const;
    bool HasSelection() const;
    QString SelectedText(int column = 0) const; // empty without a selection
    QString Text(int row, int column) const;    // rows as they are shown
    void SelectRow(int row);
    void SortBy(int column, Qt::SortOrder order = Qt::AscendingOrder);

    void HideColumns(const QList<int>& columns) { hidden_ = columns; } // that only the screen reads; before it is filled
    void SetEmptyText(const QString& text);                            // why nothing is listed
    void SetMarks(std::function<bool(int row)> marked);                // a box in front of each row; Space and a click ask to change it

Q_SIGNALS:
    void selectionChangedTo(int row); // -1: the list is empty
    void markClicked(int row);

protected:
    void keyPressEvent(QKeyEvent* key) override;

private:
    class Model;
    Model* model_;
    QLabel* empty_;
    QList<int> hidden_;
    bool filling_ = false;
    QElapsedTimer letter_; // since the last one was typed, to find a row
};
