#pragma once

#include <QWidget>

class GridModel;
struct GridLayout;
class QTableView;

// The column that stays while the list is scrolled sideways: it stands over the others at the left.
class GridPinned : public QWidget {
public:
    GridPinned(QTableView& view, const GridModel& model, const GridLayout& layout);

protected:
    bool event(QEvent* event) override; // the mouse does there what it does in the list
    bool eventFilter(QObject* viewport, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void place();

    QTableView& view_;
    const GridModel& model_;
    const GridLayout& layout_;
    int column_ = -1;
};
