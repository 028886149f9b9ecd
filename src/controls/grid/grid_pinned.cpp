/*
 * Draws one column a second time over the left edge of a table while the real one is scrolled out
 * of sight. It keeps no contents of its own: caption, cells and selection come from the view and
 * the model at each painting. place() decides whether it shows and where, after each scroll and
 * resize, and mouse and wheel events are handed on to the real list.
 */
#include "controls/grid/grid_pinned.h"

#include "controls/grid/grid_header.h"
#include "controls/grid/grid_layout.h"
#include "controls/grid/grid_model.h"
#include "controls/house_style.h"

#include <QAbstractItemDelegate>
#include <QCoreApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTableView>

// View, model and layout are held by reference and must outlive this widget. As a child of the
// view it is deleted with it.
GridPinned::GridPinned(QTableView& view, const GridModel& model, const GridLayout& layout)
    : QWidget(&view), view_(view), model_(model), layout_(layout) {
    // Qt no longer clears the background, so paintEvent has to fill the whole area itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    hide();
    view.viewport()->installEventFilter(this);
    connect(view.horizontalScrollBar(), &QScrollBar::valueChanged, this, [this] { place(); });
}

void GridPinned::place() {
    column_ = layout_.stays.isEmpty() ? -1 : layout_.indexOf(layout_.stays);
    const int width = column_ < 0 ? 0 : view_.columnWidth(column_);
    // Shown as soon as the column's left edge is out of view, but not if it would cover half the
    // list or more: a width of 120 needs a list wider than 240. A hidden column has width 0 and is
    // never shown.
    const bool isAway = width > 0 && view_.columnViewportPosition(column_) < 0 && 2 * width < view_.viewport()->width();
    const QRect list = view_.viewport()->geometry();
    // Starts at the top of the view, so it covers the caption too. With a list from 24 that is 300
    // high, bottom() is 323 and the height 324.
    if (isAway) setGeometry(list.left(), 0, width, list.bottom() + 1);
    setVisible(isAway);
    raise();
}

bool GridPinned::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::Resize) place();
    // Whatever repaints the list, such as a new current row, repaints the copy as well.
    if (event->type() == QEvent::Paint) update();
    // The list must still get the event itself.
    return false;
}

bool GridPinned::event(QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick: {
        const auto& mouse = static_cast<QMouseEvent&>(*event);
        const int top = view_.viewport()->y(), left = view_.columnViewportPosition(column_);
        const bool onCaption = mouse.position().y() < top;
        // Moves the point to where the real column lies. With the column at -80 and the list
        // beginning at 24, a click at 10, 60 becomes -70, 36 in the list; one at 10, 10 goes to
        // the header as -70, 10.
        QMouseEvent there(mouse.type(), mouse.position() + QPointF(left, onCaption ? 0 : -top), mouse.globalPosition(), mouse.button(),
                          mouse.buttons(), mouse.modifiers());
        QCoreApplication::sendEvent(onCaption ? view_.horizontalHeader()->viewport() : view_.viewport(), &there);
        return true;
    }
    case QEvent::Wheel: return QCoreApplication::sendEvent(view_.viewport(), event);
    default: return QWidget::event(event);
    }
}

void GridPinned::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    const int top = view_.viewport()->y();
    // The cast requires that the view's horizontal header is a GridHeader.
    static_cast<GridHeader*>(view_.horizontalHeader())->paintCaption(painter, {0, 0, width(), top}, column_);
    QStyleOptionViewItem option;
    option.initFrom(&view_);
    option.widget = &view_;
    option.font = view_.font();
    // Draws from the first visible row down; an empty list gives -1 and no row is drawn.
    for (int row = view_.rowAt(0); row >= 0 && row < model_.rowCount() && view_.rowViewportPosition(row) < height(); ++row) {
        const bool selected = row == view_.currentIndex().row();
        option.state.setFlag(QStyle::State_Selected, selected);
        option.rect = {0, top + view_.rowViewportPosition(row), width(), view_.rowHeight(row)};
        view_.itemDelegate()->paint(&painter, option, model_.index(row, column_));
        // A bar of 3 pixels marks the current row while the list has the focus.
        if (selected && view_.hasFocus()) painter.fillRect(0, option.rect.top(), 3, option.rect.height(), house::blue);
    }
    painter.setPen(house::line);
    painter.drawLine(rect().topRight(), rect().bottomRight());
}
