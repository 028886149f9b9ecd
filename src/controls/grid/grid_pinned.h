#pragma once

#include <QWidget>

class GridModel;
class QTableView;

// The column that says whom a row is about. While the list is scrolled sideways it stands over the others at the left.
class GridPinned : public QWidget {
public:
    GridPinned(QTableView& view, const GridModel& model);

protected:
    bool event(QEvent* event) override; // the mouse does there what it does in the list
    bool eventFilter(QObject* viewport, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    int column() const; // the first with words; -1: there is none
    void place();

    QTableView& view_;
    const GridModel& model_;
    int column_ = -1;
};
