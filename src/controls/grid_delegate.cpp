/*
 * Draws each cell in layers: the background, a bar for the focused selection, then a box, a
 * picture or one line of text. The model's column decides which of the three it is, and the first
 * two end the painting early. The cell's text serves them all, as the box's state, the icon's name
 * or the words.
 */
#include "controls/grid_delegate.h"

#include "controls/colours.h"
#include "controls/grid_model.h"
#include "controls/house_style.h"

#include <QPainter>
#include <QTableView>

static void paintBox(QPainter* painter, const QRect& area, bool on) {
    const QRect box(area.center().x() - 7, area.center().y() - 7, 15, 15);
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(on ? house::blue : QColor(0x98, 0xa3, 0xad));
    painter->setBrush(on ? house::blue : QColor(Qt::white));
    // Half a pixel inwards puts the thin outline on pixel centres, so its straight edges stay
    // sharp.
    painter->drawRoundedRect(QRectF(box).adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);
    painter->restore();
    if (on) houseIcon("check").paint(painter, box);
}

void GridDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const bool selected = option.state & QStyle::State_Selected;
    const QRect area = option.rect;
    painter->fillRect(area, selected ? house::selection : index.row() % 2 ? Visual.rowOdd : Visual.rowEven);
    const auto* view = qobject_cast<const QTableView*>(option.widget);
    // The bar stands in the column at the view's left edge, which need not be column 0.
    if (selected && view && view->hasFocus() && index.column() == view->columnAt(0))
        painter->fillRect(area.x(), area.y(), 3, area.height(), house::blue);

    const GridColumn& column = model_.column(index.column());
    const QString text = model_.text(index.row(), index.column());
    if (column.isCheckBox()) {
        if (column.hasBox(text)) paintBox(painter, area, text == QLatin1String("1"));
        return;
    }
    if (column.draw == GridColumn::Picture) {
        houseIcon(text.toLatin1().constData()).paint(painter, area.adjusted(2, 4, -2, -4));
        return;
    }
    if (text.isEmpty()) return;
    const QColor colour = rowColour ? rowColour(index.row() + 1) : QColor();
    const bool enabled = option.state & QStyle::State_Enabled;
    painter->setPen(!enabled ? house::quiet : colour.isValid() ? colour : house::text);
    const QRect inside = area.adjusted(margin, 0, -margin, 0);
    // Short texts are not measured: a cell 140 wide has 124 inside, so 11 characters (121) pass at
    // once and 12 (132) are measured.
    const bool fits =
        text.size() * 11 < inside.width() || option.fontMetrics.horizontalAdvance(text) <= inside.width();
    painter->drawText(inside, int(column.alignment() | Qt::AlignVCenter) | Qt::TextSingleLine,
                      fits ? text : option.fontMetrics.elidedText(text, Qt::ElideRight, inside.width()));
}
