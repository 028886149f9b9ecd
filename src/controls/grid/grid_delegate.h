#pragma once

#include "controls/text_widths.h"

#include <QList>
#include <QStyledItemDelegate>
#include <functional>
#include <optional>

class GridModel;
class GridTyping;
struct GridColumn;

// Paints the cells of a list directly: no style sheet, no variants, one text each.
class GridDelegate : public QStyledItemDelegate {
public:
    GridDelegate(const GridModel& model, QObject* parent) : QStyledItemDelegate(parent), model_(model) {}
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    // The list ticks.
    bool editorEvent(QEvent*, QAbstractItemModel*, const QStyleOptionViewItem&, const QModelIndex&) override { return false; }

    std::function<QColor(int row)> rowColour; // of the texts; rows count from 1

    bool isAgenda = false;              // lists of tasks may have colours of their own
    const GridTyping* typing = nullptr; // shows where one may type
    QList<int> totals;                  // columns that are reckoned

    static constexpr int margin = 8; // beside each text

private:
    QColor background(const QModelIndex& index, bool selected) const;

    const GridModel& model_;
    mutable std::optional<TextWidths> widths_;
};
