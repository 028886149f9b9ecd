#include "controls/planner/planner_view.h"

#include "controls/planner/planner_look.h"
#include "core/handler.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QHelpEvent>
#include <QMouseEvent>
#include <QScrollBar>
#include <QTextDocument>
#include <QTextOption>
#include <QToolTip>
#include <algorithm>

namespace {

// Words come from records; they never make the planner read files.
class ItemWords : public QTextDocument {
    QVariant loadResource(int, const QUrl&) override { return {}; }
};

bool startsBefore(const PlannerItem& a, const PlannerItem& b) { return a.start < b.start; }

} // namespace

PlannerView::PlannerView(QWidget* parent) : QAbstractScrollArea(parent), m_time(QDate::currentDate().startOfDay()) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setMouseTracking(true);
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

PlannerView::~PlannerView() = default;

void PlannerView::setItems(std::vector<PlannerItem> items) {
    const QString chosen = m_selected < 0 ? QString() : m_items[m_selected].key;
    m_drag = {};
    m_items = std::move(items);
    std::stable_sort(m_items.begin(), m_items.end(), startsBefore);
    m_selected = m_hovered = -1;
    m_words.clear();
    if (!chosen.isEmpty()) {
        const auto same =
            std::find_if(m_items.begin(), m_items.end(), [&](const auto& i) { return i.key == chosen; });
        if (same != m_items.end()) m_selected = int(same - m_items.begin());
    }
    changed();
    showItems();
}

void PlannerView::sortItems() {
    const QString chosen = m_selected < 0 ? QString() : m_items[m_selected].key;
    const QDateTime start = m_selected < 0 ? QDateTime() : m_items[m_selected].start;
    std::stable_sort(m_items.begin(), m_items.end(), startsBefore);
    m_hovered = -1;
    m_words.clear();
    if (m_selected >= 0)
        m_selected = int(std::find_if(m_items.begin(), m_items.end(),
                                      [&](const auto& i) { return i.key == chosen && i.start == start; }) -
                         m_items.begin());
    changed();
}

void PlannerView::changed() {
    m_placed = false;
    viewport()->update();
}

const std::vector<PlannerView::Piece>& PlannerView::pieces() {
    if (!m_placed) {
        m_pieces.clear();
        m_placed = true;
        place();
    }
    return m_pieces;
}

int PlannerView::firstItemOn(QDate day) const {
    const auto found = std::lower_bound(m_items.begin(), m_items.end(), day,
                                        [](const PlannerItem& i, QDate d) { return i.start.date() < d; });
    return found != m_items.end() && found->start.date() == day ? int(found - m_items.begin()) : -1;
}

void PlannerView::selectItem(int index) {
    m_selected = index >= 0 && index < int(m_items.size()) ? index : -1;
    viewport()->update();
}

void PlannerView::setDate(QDate day) {
    if (day.isValid()) setTime(QDateTime(day, m_time.time()));
}

void PlannerView::setTime(const QDateTime& time) {
    if (!time.isValid() || time == m_time) return;
    m_time = time;
    changed();
}

// The user went to this time.
void PlannerView::choose(const QDateTime& time) {
    const bool away = !shows(time.date());
    m_selected = -1;
    setTime(time);
    viewport()->update();
    showTime();
    if (away) Q_EMIT browsed(time.date());
    Q_EMIT timeSelected(time);
}

void PlannerView::browse(QDate day) {
    m_selected = -1;
    setDate(day);
    Q_EMIT browsed(day);
}

int PlannerView::minutesBetween(const QDateTime& from, const QDateTime& to) {
    return int(from.date().daysTo(to.date())) * 24 * 60 + from.time().secsTo(to.time()) / 60;
}

QDateTime PlannerView::later(const QDateTime& time, int minutes) {
    const int day = 24 * 60, all = QTime(0, 0).secsTo(time.time()) / 60 + minutes;
    const int days = all >= 0 ? all / day : -((day - 1 - all) / day);
    return QDateTime(time.date().addDays(days), QTime(0, 0).addSecs((all - days * day) * 60));
}

void PlannerView::pickItem(int index) {
    selectItem(index);
    if (index < 0) return;
    const PlannerItem item = m_items[index]; // a handler may load other items
    setTime(item.start);
    showTime();
    Q_EMIT itemSelected(item);
}

QTextDocument& PlannerView::words(int index, int width) {
    auto& document = m_words[index];
    if (!document) {
        const PlannerItem& item = m_items[index];
        document = std::make_unique<ItemWords>();
        document->setDocumentMargin(0);
        document->setDefaultFont(font());
        document->setDefaultStyleSheet("a { color: #2b5d92; text-decoration: none; }");
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        document->setDefaultTextOption(option);
        QString text = item.text;
        if (!item.caption.isEmpty()) {
            while (text.startsWith("<br>")) text.remove(0, 4);
            text = "<b>" + item.caption.toHtmlEscaped() + "</b><br>" + text;
        }
        document->setHtml(text);
    }
    if (document->textWidth() != width) document->setTextWidth(width);
    return *document;
}

QRect PlannerView::itemBox(int index) {
    for (const Piece& piece : pieces())
        if (piece.item == index) return piece.box.translated(origin()) & body();
    return {};
}

const PlannerView::Piece* PlannerView::pieceAt(QPoint position) {
    if (!body().contains(position)) return nullptr;
    const auto& all = pieces();
    const auto hit = std::find_if(all.rbegin(), all.rend(),
                                  [at = position - origin()](const Piece& piece) { return piece.box.contains(at); });
    return hit == all.rend() ? nullptr : &*hit;
}

QString PlannerView::linkAt(QPoint position) {
    const Piece* piece = pieceAt(position);
    const QRect box = piece ? wordsBox(*piece) : QRect();
    const QPoint at = position - origin();
    if (!box.contains(at)) return {};
    return words(piece->item, box.width()).documentLayout()->anchorAt(at - box.topLeft());
}

bool PlannerView::viewportEvent(QEvent* event) {
    if (event->type() == QEvent::ToolTip) {
        const auto* help = static_cast<QHelpEvent*>(event);
        const Piece* piece = pieceAt(help->pos());
        if (piece) {
            const QString hint = planner::plannerText(planner::hintOf(m_items[piece->item]));
            QToolTip::showText(help->globalPos(), "<p style='white-space:pre-wrap'>" + hint + "</p>", viewport(),
                               piece->box.translated(origin()));
        } else {
            QToolTip::hideText();
        }
        return true;
    }
    if (event->type() == QEvent::Leave && m_hovered >= 0) {
        m_hovered = -1;
        viewport()->update();
    }
    return QAbstractScrollArea::viewportEvent(event);
}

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
        if (drags && selectedItem() && selectedItem()->key == before.key)
            m_drag = {m_selected, edge, false, at, timeAt(at), before};
    } else if (const QDateTime time = timeAt(at); time.isValid()) {
        choose(time);
    }
}

void PlannerView::mouseMoveEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (m_drag.item >= 0 && event->buttons() & Qt::LeftButton) {
        m_drag.running = m_drag.running || (at - m_drag.from).manhattanLength() >= QApplication::startDragDistance();
        const QDateTime time = timeAt(at);
        if (m_drag.running && time.isValid())
            shift(m_drag.item, m_drag.before, m_drag.edge, minutesBetween(m_drag.time, time));
        return;
    }
    const Piece* piece = pieceAt(at);
    const int hovered = piece ? piece->item : -1;
    if (hovered != m_hovered) {
        m_hovered = hovered;
        viewport()->update();
    }
    const bool overEdge = piece && m_items[hovered].sizable && edgeAt(*piece, at);
    viewport()->setCursor(!linkAt(at).isEmpty() ? Qt::PointingHandCursor
                          : overEdge            ? Qt::SizeVerCursor
                                                : Qt::ArrowCursor);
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
            const auto after = std::find_if(m_items.begin(), m_items.end(),
                                            [this](const PlannerItem& i) { return i.start >= m_time; });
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

void PlannerView::focusInEvent(QFocusEvent* event) {
    QAbstractScrollArea::focusInEvent(event);
    viewport()->update();
}

void PlannerView::focusOutEvent(QFocusEvent* event) {
    QAbstractScrollArea::focusOutEvent(event);
    viewport()->update();
}

void PlannerView::resizeEvent(QResizeEvent* event) {
    QAbstractScrollArea::resizeEvent(event);
    changed();
}

void PlannerView::changeEvent(QEvent* event) {
    QAbstractScrollArea::changeEvent(event);
    if (event->type() == QEvent::FontChange || event->type() == QEvent::EnabledChange) {
        m_words.clear();
        changed();
    }
}

#include "moc_planner_view.cpp"
