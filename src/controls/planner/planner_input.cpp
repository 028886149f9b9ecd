/*
 * Turns mouse and key events into a chosen item or time, and into signals for links, activation
 * and menus. Positions are resolved by pieceAt(), linkAt() and timeAt(), so the handlers need no
 * knowledge of how a view is laid out. A press picks at once, while a link waits for the release;
 * arrow and paging keys go to moveCursor().
 */
#include "controls/planner/planner_view.h"
#include "core/handler.h"

#include <QMouseEvent>
#include <algorithm>

// Mouse and keys: what is picked and opened in every planner.

void PlannerView::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint at = event->position().toPoint();
    m_pressedLink = linkAt(at);
    if (const Piece* piece = pieceAt(at)) {
        pickItem(piece->item);
    } else if (const QDateTime time = timeAt(at); time.isValid()) {
        choose(time);
    }
}

void PlannerView::mouseMoveEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    const Piece* piece = pieceAt(at);
    const int hovered = piece ? piece->item : -1;
    // Repainting waits for a change of item, not for each movement of the mouse.
    if (hovered != m_hovered) {
        m_hovered = hovered;
        viewport()->update();
    }
    viewport()->setCursor(linkAt(at).isEmpty() ? Qt::ArrowCursor : Qt::PointingHandCursor);
}

void PlannerView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QString link = std::exchange(m_pressedLink, {});
    // The link counts only if the button is released over the same one, so dragging away cancels
    // it.
    if (link.isEmpty() || !selectedItem() || linkAt(event->position().toPoint()) != link) return;
    // A copy is sent, since a connected slot may replace the items while it still reads this one.
    const PlannerItem item = *selectedItem();
    Q_EMIT linkActivated(item, link);
}

void PlannerView::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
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
    // Ignoring the event lets the parent widget offer its own menu.
    if (index < 0) return event->ignore();
    // Copied before the pick and the signal, either of which may lead to code that changes the
    // items.
    const PlannerItem item = m_items[index];
    if (index != m_selected) pickItem(index);
    Q_EMIT menuRequested(item, viewport()->mapToGlobal(at));
}

void PlannerView::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    // The keypad flag is let through so that its arrows and Enter work like the others.
    const bool plain = !(event->modifiers() & ~Qt::KeypadModifier);
    if (event->modifiers() == Qt::ControlModifier && (key == Qt::Key_Up || key == Qt::Key_Down)) {
        int next = m_selected + (key == Qt::Key_Down ? 1 : -1);
        if (m_selected < 0) { // from the chosen time
            // Relies on the items being ordered by start. With items at 8:00, 10:00 and 12:00 and
            // 9:00 chosen, the search gives index 1: Down takes that one, Up takes index 0.
            const auto after = std::find_if(m_items.begin(), m_items.end(), [this](const PlannerItem& i) { return i.start >= m_time; });
            next = int(after - m_items.begin()) - (key == Qt::Key_Down ? 0 : 1);
        }
        if (next < 0 || next >= int(m_items.size())) return;
        pickItem(next);
        return showTime();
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
