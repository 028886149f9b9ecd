#include "controls/planner/planner_view.h"
#include "core/handler.h"

#include <QApplication>
#include <QMouseEvent>
#include <algorithm>

// Mouse and keys: what is picked, dragged and opened in every planner.

void PlannerView::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint at = event->position().toPoint();
    m_pressedLink = linkAt(at);
    if (const Piece* piece = pieceAt(at)) {
        const int index = piece->item;
        const int edge = m_items[index].sizable ? edgeAt(*piece, at) : 0;
        const bool drags = m_pressedLink.isEmpty() && (edge || m_items[index].movable);
        const PlannerItem before = m_items[index];
        pickItem(index);
        if (drags && selectedItem() && selectedItem()->key == before.key) m_drag = {m_selected, edge, false, at, timeAt(at), before};
    } else if (const QDateTime time = timeAt(at); time.isValid()) {
        choose(time);
    }
}

void PlannerView::mouseMoveEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (m_drag.item >= 0 && event->buttons() & Qt::LeftButton) {
        m_drag.running = m_drag.running || (at - m_drag.from).manhattanLength() >= QApplication::startDragDistance();
        const QDateTime time = timeAt(at);
        if (m_drag.running && time.isValid()) shift(m_drag.item, m_drag.before, m_drag.edge, minutesBetween(m_drag.time, time));
        return;
    }
    const Piece* piece = pieceAt(at);
    const int hovered = piece ? piece->item : -1;
    if (hovered != m_hovered) {
        m_hovered = hovered;
        viewport()->update();
    }
    const bool overEdge = piece && m_items[hovered].sizable && edgeAt(*piece, at);
    viewport()->setCursor(!linkAt(at).isEmpty() ? Qt::PointingHandCursor : overEdge ? Qt::SizeVerCursor : Qt::ArrowCursor);
}

void PlannerView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    if (m_drag.item >= 0) return endDrag(true);
    const QString link = std::exchange(m_pressedLink, {});
    if (link.isEmpty() || !selectedItem() || linkAt(event->position().toPoint()) != link) return;
    const PlannerItem item = *selectedItem();
    Q_EMIT linkActivated(item, link);
}

void PlannerView::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    endDrag(false);
    if (!timeAt(event->position().toPoint()).isValid()) return mousePressEvent(event); // a browse button, again
    activate(); // what the first click chose: it may have brought another month under the mouse
}

void PlannerView::activate() {
    if (!selectedItem()) {
        Q_EMIT timeActivated(m_time);
        return;
    }
    const PlannerItem item = *selectedItem();
    Q_EMIT itemActivated(item);
}

void PlannerView::contextMenuEvent(QContextMenuEvent* event) {
    int index = m_selected;
    QPoint at = event->pos();
    if (event->reason() == QContextMenuEvent::Keyboard) {
        at = itemBox(index).center();
    } else {
        const Piece* piece = pieceAt(at);
        index = piece ? piece->item : -1;
    }
    if (index < 0) return event->ignore();
    const PlannerItem item = m_items[index];
    if (index != m_selected) pickItem(index);
    Q_EMIT menuRequested(item, viewport()->mapToGlobal(at));
}

void PlannerView::shift(int index, const PlannerItem& before, int edge, int minutes) {
    const int step = stepMinutes();
    minutes = minutes / step * step;
    PlannerItem& item = m_items[index];
    item.start = before.start;
    item.end = before.end;
    if (edge <= 0) item.start = later(before.start, minutes);
    if (edge >= 0) item.end = later(before.end, minutes);
    if (edge < 0) item.start = std::min(item.start, later(item.end, -step));
    if (edge > 0) item.end = std::max(item.end, later(item.start, step));
    changed();
}

void PlannerView::endDrag(bool keep) {
    if (m_drag.item < 0) return;
    const Drag drag = std::exchange(m_drag, {});
    PlannerItem& item = m_items[drag.item];
    if (!keep) {
        item.start = drag.before.start;
        item.end = drag.before.end;
        return changed();
    }
    if (item.start == drag.before.start && item.end == drag.before.end) return;
    const PlannerItem now = item;
    m_time = now.start;
    sortItems();
    Q_EMIT itemMoved(now, drag.before);
}

// Shift and an arrow move the chosen item, Ctrl and Shift with up or down change its length.
bool PlannerView::moveByKeys(QKeyEvent* event) {
    if (m_selected < 0 || !(event->modifiers() & Qt::ShiftModifier)) return false;
    const bool length = event->modifiers() & Qt::ControlModifier;
    const PlannerItem before = m_items[m_selected];
    if (length ? !before.sizable : !before.movable) return false;
    const int day = 24 * 60, rows = stepMinutes() == day ? 7 * day : stepMinutes();
    int minutes = 0;
    switch (event->key()) {
    case Qt::Key_Up: minutes = -rows; break;
    case Qt::Key_Down: minutes = rows; break;
    case Qt::Key_Left: minutes = -day; break;
    case Qt::Key_Right: minutes = day; break;
    default: return false;
    }
    m_drag = {m_selected, length ? 1 : 0, true, {}, {}, before};
    shift(m_selected, before, m_drag.edge, minutes);
    endDrag(true);
    showTime();
    return true;
}

void PlannerView::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    const bool plain = !(event->modifiers() & ~Qt::KeypadModifier);
    if (key == Qt::Key_Escape && m_drag.item >= 0) return endDrag(false);
    if (moveByKeys(event)) return;
    if (event->modifiers() == Qt::ControlModifier && (key == Qt::Key_Up || key == Qt::Key_Down)) {
        int next = m_selected + (key == Qt::Key_Down ? 1 : -1);
        if (m_selected < 0) { // from the chosen time
            const auto after = std::find_if(m_items.begin(), m_items.end(), [this](const PlannerItem& i) { return i.start >= m_time; });
            next = int(after - m_items.begin()) - (key == Qt::Key_Down ? 0 : 1);
        }
        if (next >= 0 && next < int(m_items.size())) pickItem(next);
        return;
    }
    if (!plain) return event->ignore();
    switch (key) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (onEnter)
            runHandler(onEnter);
        else
            activate();
        return;
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
    case Qt::Key_Home:
    case Qt::Key_End: return moveCursor(key);
    default: event->ignore();
    }
}
