#pragma once

#include <QStyledItemDelegate>
#include <functional>

class GridModel;
struct GridColumn;

// Paints the cells of a list directly: no style sheet, no variants, one text each.
class GridDelegate : public QStyledItemDelegate {
public:
    GridDelegate(const GridModel& model, QObject* parent) : QStyledItemDelegate(parent), model_(model) {}
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;

    std::function<QColor(int row)> rowColour; // of the texts; rows count from 1

    static constexpr int margin = 8; // beside each text

private:
    const GridModel& model_;
};
