/*
 * Measures and paints the captions of a list. The base class still paints each section, but
 * without text and arrow, which paintSection() then adds. captionWidth() goes by the same lines
 * and the same bold font as the painting, so a column as wide as it says, plus the margins, has
 * room for caption and arrow.
 */
#include "controls/grid/grid_header.h"

#include "controls/grid/grid_delegate.h"
#include "controls/house_style.h"
#include "controls/text_widths.h"

#include <QPainter>

#include <algorithm>
#include <utility>

GridHeader::GridHeader(QWidget* parent) : QHeaderView(Qt::Horizontal, parent) {
    setSectionsClickable(true);
    setTextElideMode(Qt::ElideRight);
    setMinimumSectionSize(8);
    setContextMenuPolicy(Qt::CustomContextMenu);
}

void GridHeader::initStyleOptionForIndex(QStyleOptionHeader* option, int column) const {
    // The base class fills the option, so it has to run first; otherwise its text and arrow would
    // come back.
    QHeaderView::initStyleOptionForIndex(option, column);
    option->sortIndicator = QStyleOptionHeader::None;
    option->text.clear(); // it is painted here
}

static constexpr int arrowSize = 14, gap = 3;

static QFont boldOf(const QWidget& header) {
    QFont bold = header.font();
    bold.setBold(true);
    return bold;
}

QString GridHeader::caption(int column, bool folded) const {
    const QString text = model()->headerData(column, Qt::Horizontal).toString();
    return folded ? inTwoLines(boldOf(*this), text) : text;
}

int GridHeader::textWidth(int column, bool folded) const {
    int width = 0;
    for (const QString& line : caption(column, folded).split(u'\n')) width = std::max(width, KnownWidth(boldOf(*this), line));
    return width;
}

void GridHeader::setFolded(bool folded) {
    // Without a change it must stay quiet: a new height resizes the viewport, which makes the list
    // fit its columns and come here again.
    if (std::exchange(folded_, folded) == folded) return;
    Q_EMIT geometriesChanged();
    viewport()->update();
}

QSize GridHeader::sizeHint() const {
    const QSize one = QHeaderView::sizeHint();
    return {one.width(), one.height() + (folded_ ? fontMetrics().lineSpacing() - 5 : 0)};
}

int GridHeader::captionWidth(int column, bool folded) const {
    const bool centred = model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt() & Qt::AlignHCenter;
    // A centred caption reserves the arrow's room on both sides to stay in the middle: 60 pixels
    // of text make 60 + 34 + 1 = 95, otherwise 60 + 17 + 1 = 78.
    return textWidth(column, folded) + (isSorted(column) ? (arrowSize + gap) * (centred ? 2 : 1) : 0) + 1;
}

void GridHeader::paintSection(QPainter* painter, const QRect& rect, int column) const {
    painter->save();
    QHeaderView::paintSection(painter, rect, column);
    painter->restore();
    const int align = model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt();
    const QRect inside = rect.adjusted(GridDelegate::margin, 0, -GridDelegate::margin, 0);
    const bool hovered = isEnabled() && rect.contains(viewport()->mapFromGlobal(QCursor::pos()));
    const QFont bold = boldOf(*this);
    painter->setFont(bold);
    painter->setPen(hovered ? house::blue : QColor(0x52, 0x60, 0x6d));
    // Even in a folded header, a caption that has room in one line stays in one.
    const bool folds = folded_ && captionWidth(column, false) > inside.width();
    QStringList lines = caption(column, folds).split(u'\n');
    for (QString& line : lines)
        if (KnownWidth(bold, line) > inside.width()) line = QFontMetrics(bold).elidedText(line, Qt::ElideRight, inside.width());
    painter->drawText(inside, align, lines.join(u'\n'));
    if (!isSorted(column)) return;

    const int text = textWidth(column, folds), size = arrowSize;
    int left = inside.left() + text + gap;
    if (align & Qt::AlignRight) left = inside.right() - text - gap - size;
    if (align & Qt::AlignHCenter) left = inside.center().x() + text / 2 + gap;
    const char* arrow = sortIndicatorOrder() == Qt::AscendingOrder ? "sort_up" : "sort_down";
    // A caption that was cut still counts with its full width, so the arrow is held back at the
    // right edge: with rect.right() at 49 it starts at 35 at most.
    houseIcon(arrow).paint(painter, std::min(left, rect.right() - size), rect.center().y() - size / 2, size, size);
}
