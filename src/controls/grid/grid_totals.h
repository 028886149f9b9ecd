#pragma once

#include <QList>
#include <QWidget>
#include <functional>

class GridModel;
class QTableView;

// The sums of some columns, each below its own.
class GridTotals : public QWidget {
public:
    GridTotals(QTableView& view, GridModel& model);

    void setColumns(const QList<int>& columns, std::function<bool(int row)> counts = {});
    QString total(int column) const; // as shown
    QSize sizeHint() const override { return {100, 34}; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QTableView& view_;
    GridModel& model_;
    QList<int> columns_;
    std::function<bool(int row)> counts_;
};
