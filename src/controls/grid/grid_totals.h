#pragma once

#include <QWidget>
#include <functional>
#include <map>

class GridModel;
class QTableView;

// The sums of some columns, each below its own.
class GridTotals : public QWidget {
public:
    GridTotals(QTableView& view, GridModel& model);

    void add(const QList<int>& columns, const std::function<bool(int row)>& counts = {});
    QString total(int column) const; // as shown
    QSize sizeHint() const override { return {100, 34}; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QTableView& view_;
    GridModel& model_;
    std::map<int, std::function<bool(int row)>> columns_; // with the rows that count
};
