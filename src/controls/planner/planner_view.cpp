/*
 * Keeps the sorted items, the chosen item and the chosen time of a planner, and finds what lies
 * under a point of its viewport. Places are worked out late: changed() only marks them stale, and
 * the next pieces() has the subclass fill them through place(). The selection, the hover and the
 * laid-out words are all held by index into m_items, so setItems() resets the three together.
 * setDate(), setTime() and selectItem() are silent, while choose(), browse() and pickItem() stand
 * for the user and emit once the new state is in place.
 */
#include "controls/planner/planner_view.h"

#include "controls/house_style.h"
#include "core/dates.h"

#include <QAbstractTextDocumentLayout>
#include <QHelpEvent>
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
    // Qt no longer clears the viewport before painting, so a paintEvent() has to fill the
    // background itself.
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

// Defined here, where QTextDocument is a complete type: the header only declares it, and the
// unique_ptrs in m_words must delete it.
PlannerView::~PlannerView() = default;

void PlannerView::setItems(std::vector<PlannerItem> items) {
    const QString chosen = m_selected < 0 ? QString() : m_items[m_selected].key;
    m_items = std::move(items);
    // Stable, so items with the same start keep the order they came in. firstItemOn() and jump()
    // rely on the sorting.
    std::stable_sort(m_items.begin(), m_items.end(), startsBefore);
    m_selected = m_hovered = -1;
    m_words.clear();
    if (!chosen.isEmpty()) {
        const auto same = std::find_if(m_items.begin(), m_items.end(), [&](const auto& i) { return i.key == chosen; });
        if (same != m_items.end()) m_selected = int(same - m_items.begin());
    }
    changed();
    showItems();
}

void PlannerView::changed() {
    m_placed = false;
    viewport()->update();
}

const std::vector<PlannerView::Piece>& PlannerView::pieces() {
    if (!m_placed) {
        m_pieces.clear();
        // Set before place() runs, so a place() that asks for pieces() gets the unfinished list
        // instead of endless recursion.
        m_placed = true;
        place();
    }
    return m_pieces;
}

int PlannerView::firstItemOn(QDate day) const {
    const auto found =
        std::lower_bound(m_items.begin(), m_items.end(), day, [](const PlannerItem& i, QDate d) { return i.start.date() < d; });
    return found != m_items.end() && found->start.date() == day ? int(found - m_items.begin()) : -1;
}

bool PlannerView::jump(Jump to) {
    if (items().empty()) return false;
    const auto laterDay =
        std::find_if(items().begin(), items().end(), [day = date()](const PlannerItem& i) { return i.start.date() > day; });
    const auto onDay = std::find_if(items().begin(), items().end(), [day = date()](const PlannerItem& i) { return i.start.date() >= day; });
    // First, and Previous with nothing earlier, both stay at this one. With items on the 3rd, 5th,
    // 5th and 9th and the 5th chosen, Next finds the 9th and Previous the 3rd, the item before the
    // first of the 5th.
    auto target = items().begin();
    if (to == Jump::Last || (to == Jump::Next && laterDay == items().end()))
        target = items().end() - 1;
    else if (to == Jump::Next)
        target = laterDay;
    else if (to == Jump::Previous && onDay != items().begin())
        target = onDay - 1;
    setDate(target->start.date());
    return true;
}

void PlannerView::selectItem(int index) {
    m_selected = index >= 0 && index < int(m_items.size()) ? index : -1;
    viewport()->update();
}

void PlannerView::setDate(QDate day) {
    if (day.isValid()) setTime(OnTheWall(day, m_time.time()));
}

void PlannerView::setTime(const QDateTime& time) {
    if (!time.isValid() || time == m_time) return;
    m_time = time;
    changed();
}

// The user went to this time.
void PlannerView::choose(const QDateTime& time) {
    // Asked before setTime(), which can shift the days that are shown to include this one.
    const bool away = !shows(time.date());
    m_selected = -1;
    setTime(time);
    // setTime() does nothing for the same time, but the dropped selection must still be repainted.
    viewport()->update();
    showTime();
    if (away) Q_EMIT browsed(time.date());
    Q_EMIT timeSelected(time);
}

void PlannerView::moveCursor(int key) {
    const QDate day = date();
    const auto to = [this](QDate chosen) { choose(chosen.startOfDay()); };
    switch (key) {
    case Qt::Key_Up: return to(day.addDays(-7));
    case Qt::Key_Down: return to(day.addDays(7));
    case Qt::Key_Left: return to(day.addDays(-1));
    case Qt::Key_Right: return to(day.addDays(1));
    case Qt::Key_Home: return to(QDate(day.year(), day.month(), 1));
    case Qt::Key_End: return to(QDate(day.year(), day.month(), day.daysInMonth()));
    case Qt::Key_PageUp: return browse(day.addMonths(-1));
    // addMonths() stops at the month's end: from 31 January this leads to the last of February.
    default: return browse(day.addMonths(1));
    }
}

void PlannerView::browse(QDate day) {
    m_selected = -1;
    setDate(day);
    Q_EMIT browsed(day);
}

void PlannerView::pickItem(int index) {
    selectItem(index);
    if (m_selected < 0) return;
    const PlannerItem item = m_items[index]; // a handler may load other items
    setTime(item.start);
    Q_EMIT itemSelected(item);
}

// Lays out an item's words on first use and keeps the document until the items, the font or the
// enabled state change. A new width only wraps it again.
QTextDocument& PlannerView::words(int index, int width) {
    auto& document = m_words[index];
    if (!document) {
        const PlannerItem& item = m_items[index];
        document = std::make_unique<ItemWords>();
        document->setDocumentMargin(0);
        document->setDefaultFont(font());
        // Has to come before setHtml(), as it applies only to HTML that is set later.
        document->setDefaultStyleSheet("a { color: #2b5d92; text-decoration: none; }");
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        document->setDefaultTextOption(option);
        QString text = item.text;
        // Leading breaks are dropped so that no gap follows the caption. The caption is plain text
        // and gets escaped, while item.text is taken as HTML.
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
    // Searched from the back: where pieces overlap, the one placed last is hit, which lies on top
    // when they are painted in order.
    const auto hit =
        std::find_if(all.rbegin(), all.rend(), [at = position - origin()](const Piece& piece) { return piece.box.contains(at); });
    return hit == all.rend() ? nullptr : &*hit;
}

QString PlannerView::linkAt(QPoint position) {
    const Piece* piece = pieceAt(position);
    const QRect box = piece ? wordsBox(*piece) : QRect();
    const QPoint at = position - origin();
    // Without a piece the box is null and contains nothing, so piece isn't touched below.
    if (!box.contains(at)) return {};
    return words(piece->item, box.width()).documentLayout()->anchorAt(at - box.topLeft());
}

bool PlannerView::viewportEvent(QEvent* event) {
    if (event->type() == QEvent::ToolTip) {
        const auto* help = static_cast<QHelpEvent*>(event);
        const Piece* piece = pieceAt(help->pos());
        if (piece) {
            QToolTip::showText(help->globalPos(), inTipLines(planner::hintOf(m_items[piece->item])), viewport(),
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
