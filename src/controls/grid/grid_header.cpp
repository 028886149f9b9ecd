#include "controls/grid/grid_header.h"

#include "controls/grid/grid_delegate.h"
#include "controls/house_style.h"
#include "controls/text_widths.h"

#include <QPainter>

GridHeader::GridHeader(QWidget* parent) : QHeaderView(Qt::Horizontal, parent) {
    setSectionsClickable(true);
    setHighlightSections(false);
    setTextElideMode(Qt::ElideRight);
    setMinimumSectionSize(8);
    setContextMenuPolicy(Qt::CustomContextMenu);
}

void GridHeader::initStyleOptionForIndex(QStyleOptionHeader* option, int column) const {
    QHeaderView::initStyleOptionForIndex(option, column);
    option->sortIndicator = QStyleOptionHeader::None;
}

static constexpr int arrowSize = 14, gap = 3;

static int textWidth(const QHeaderView& header, int column) {
    QFont bold = header.font();
    bold.setBold(true);
    return KnownWidth(bold, header.model()->headerData(column, Qt::Horizontal).toString());
}

int GridHeader::captionWidth(int column) const {
    const bool centred = model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt() & Qt::AlignHCenter;
    return textWidth(*this, column) + (isSorted(column) ? (arrowSize + gap) * (centred ? 2 : 1) : 0) + 1;
}

void GridHeader::paintSection(QPainter* painter, const QRect& rect, int column) const {
    painter->save();
    QHeaderView::paintSection(painter, rect, column);
    painter->restore();
    if (!isSorted(column)) return;

    const int text = textWidth(*this, column), size = arrowSize;
    const int align = model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt();
    const QRect inside = rect.adjusted(GridDelegate::margin, 0, -GridDelegate::margin, 0);
    int left = inside.left() + text + gap;
    if (align & Qt::AlignRight) left = inside.right() - text - gap - size;
    if (align & Qt::AlignHCenter) left = inside.center().x() + text / 2 + gap;
    const char* arrow = sortIndicatorOrder() == Qt::AscendingOrder ? "sort_up" : "sort_down";
    houseIcon(arrow).paint(painter, std::min(left, rect.right() - size), rect.center().y() - size / 2, size, size);
}
