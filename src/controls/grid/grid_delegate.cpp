/*
 * Paints one cell per call, from back to front: the background, the edge lines of typed and
 * reckoned columns, the bar of the selected row, then a box, a picture or a text. The content is
 * read straight from the model by row and column. What the list has set in the public members is
 * read anew with each call, so a change there shows once the view is repainted.
 */
#include "controls/grid/grid_delegate.h"

#include "controls/colours.h"
#include "controls/grid/grid_model.h"
#include "controls/grid/grid_typing.h"
#include "controls/house_style.h"
#include "core/text.h"

#include <QApplication>
#include <QPainter>
#include <QTableView>

static void paintBox(QPainter* painter, const QRect& area, bool on) {
    const QRect box(area.center().x() - 7, area.center().y() - 7, 15, 15);
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(on ? house::blue : QColor(0x76, 0x81, 0x8c));
    painter->setBrush(on ? house::blue : QColor(Qt::white));
    // Half a pixel inwards, so that the thin line lies on whole pixels and the antialiasing
    // doesn't blur it.
    painter->drawRoundedRect(QRectF(box).adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);
    painter->restore();
    if (on) houseIcon("check").paint(painter, box);
}

// The list that has the keyboard shows it before its selected row.
static void paintFocus(QPainter& painter, const QStyleOptionViewItem& option, const QModelIndex& index) {
    const auto* view = qobject_cast<const QTableView*>(option.widget);
    // A widget inside the view that has the keyboard counts as well.
    const bool focus = view && view->isAncestorOf(QApplication::focusWidget());
    if (focus && option.state & QStyle::State_Selected && index.column() == view->columnAt(0))
        painter.fillRect(option.rect.x(), option.rect.y(), 3, option.rect.height(), house::blue);
}

QColor GridDelegate::background(const QModelIndex& index, bool selected) const {
    // The order matters: cells that are typed into or reckoned keep their colour even in the
    // selected row.
    if (typing && typing->mayType(index.row(), index.column())) return house::typed;
    if (typing && (typing->isTyped(index.column()) || totals.contains(index.column()))) return house::reckoned;
    if (selected) return house::selection;
    const bool odd = index.row() % 2 == 0; // the first row is number 1
    if (isAgenda) return odd ? Visual.taskOdd : Visual.taskEven;
    return odd ? Visual.rowOdd : Visual.rowEven;
}

void GridDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const bool selected = option.state & QStyle::State_Selected;
    const QRect area = option.rect;
    painter->fillRect(area, background(index, selected));
    // False without typing, which the call of isOpen() below relies on.
    const bool ownCell = typing && (typing->isTyped(index.column()) || totals.contains(index.column()));
    if (ownCell) {
        painter->setPen(house::line);
        painter->drawLine(area.bottomLeft(), area.bottomRight());
        painter->drawLine(area.topRight(), area.bottomRight());
        if (typing->isOpen(index.row(), index.column())) return; // its field stands there
    }
    paintFocus(*painter, option, index);

    const GridColumn& column = model_.column(index.column());
    const QString text = model_.text(index.row(), index.column());
    if (column.isCheckBox()) {
        // A cell whose text asks for no box stays blank.
        if (!column.hasBox(text)) return;
        paintBox(painter, area, text == "1");
        if (!(option.state & QStyle::State_HasFocus)) return;
        painter->setPen(house::blue); // the one that Space ticks
        painter->drawRect(QRect(area.center().x() - 10, area.center().y() - 10, 20, 20));
        return;
    }
    if (column.draw == GridColumn::Picture) {
        houseIcon(text.toLatin1().constData()).paint(painter, area.adjusted(2, 4, -2, -4));
        return;
    }
    if (text.isEmpty()) return;
    // The index counts rows from 0 and rowColour from 1, so index 0 asks for row 1.
    const QColor colour = rowColour ? rowColour(index.row() + 1) : QColor();
    const bool enabled = option.state & QStyle::State_Enabled;
    // Being disabled outranks the colour of the row.
    painter->setPen(!enabled ? house::quiet : colour.isValid() ? colour : house::text);
    QFont font = option.font;
    font.setBold(ownCell && (column.align == GridColumn::Right) && QORStrToFloat(text) != 0); // among many zeros
    painter->setFont(font);
    const QRect inside = area.adjusted(margin, 0, -margin, 0);
    // Kept from cell to cell and made anew only when the font differs.
    if (!widths_ || widths_->font() != option.font) widths_.emplace(option.font);
    // The kept widths are asked first; the font metrics measure the text only when those find it
    // too wide, and a yes from either shows it in full.
    const bool fits = (*widths_)(text) <= inside.width() || option.fontMetrics.horizontalAdvance(text) <= inside.width();
    painter->drawText(inside, int(column.alignment() | Qt::AlignVCenter) | Qt::TextSingleLine,
                      fits ? text : option.fontMetrics.elidedText(text, Qt::ElideRight, inside.width()));
}
