/*
 * Lays out and paints one day or one week as columns of quarter hours, and turns clicks and keys
 * into times. place() makes boxes in body coordinates, where y 0 is midnight whatever the scroll
 * position; origin() carries them to the viewport, and timeBox() and timeAt() go through it in
 * opposite directions. Column edges come from left(), which depends on the lane counts that
 * place() stores in m_lanes. Moving to the first item waits for the first resize, when the scroll
 * range fits the real height.
 */
#include "controls/planner/planner_days.h"

#include "controls/planner/planner_look.h"
#include "core/dates.h"
#include "core/house_locale.h"
#include "core/local_settings.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTextDocument>
#include <QTextOption>
#include <QTimer>
#include <algorithm>

using namespace planner;

namespace {

constexpr int axisWidth = 58, titleHeight = 34, daysHeight = 28, gap = 2;
constexpr int dayMinutes = 24 * 60;

struct Stretch {
    int item, from, to;                 // minutes of the day
    int lane = 0, width = 1, lanes = 1; // how many of them it has for itself, and how many there are
};

// Items that overlap share the width of the day: each takes the first lane that is free, and those beside it that
// stay free meanwhile.
void setLanes(std::vector<Stretch>& day) {
    // For the current group, ends holds the minute at which each lane becomes free. The walk
    // relies on day being ordered by from: an earlier item that came later could belong to a group
    // already closed.
    std::vector<int> ends;
    size_t first = 0;
    int groupEnd = 0;
    // An item that ends at 600 and one that starts at 600 don't overlap. Widths needn't be
    // compared: an item widens to the right and stops before the lane of the next one it overlaps,
    // so two widened items can't meet.
    const auto overlaps = [&](const Stretch& one, size_t from, size_t last, int lane) {
        return std::any_of(day.begin() + from, day.begin() + last,
                           [&](const Stretch& other) { return other.lane == lane && other.from < one.to && one.from < other.to; });
    };
    // Widths can be settled only when the group is complete, as a later item may still take a lane
    // or add one. With 540-720, 540-600, 540-600 and 600-660 the lanes are 0, 1, 2 and 1; the last
    // item finds lane 2 free from 600 on and gets width 2 of 3.
    const auto close = [&](size_t last) {
        const int lanes = int(ends.size());
        for (size_t i = first; i < last; ++i) {
            day[i].lanes = lanes;
            while (day[i].lane + day[i].width < lanes && !overlaps(day[i], first, last, day[i].lane + day[i].width)) ++day[i].width;
        }
        first = last;
        ends.clear();
    };
    for (size_t i = 0; i < day.size(); ++i) {
        // Nothing so far reaches beyond groupEnd, so an item starting there or later shares no
        // width with those before it.
        if (day[i].from >= groupEnd) close(i);
        const auto free = std::find_if(ends.begin(), ends.end(), [&](int end) { return end <= day[i].from; });
        // The number is taken before push_back, which may move the storage and leave the iterator
        // invalid.
        day[i].lane = int(free - ends.begin());
        if (free == ends.end()) ends.push_back(0);
        ends[day[i].lane] = day[i].to;
        groupEnd = std::max(groupEnd, day[i].to);
    }
    close(day.size());
}

} // namespace

// readWorkday() has to come before setTime(), which uses m_workStart.
PlannerDays::PlannerDays(Span span, QWidget* parent) : PlannerView(parent), m_span(span) {
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    readWorkday();
    setTime(QDateTime(date(), QTime(m_workStart, 0))); // where the keys begin
    setMinimumSize(m_span == OneWeek ? 420 : 240, 200);
    auto* minute = new QTimer(this); // the line of the present time moves on
    connect(minute, &QTimer::timeout, viewport(), qOverload<>(&QWidget::update));
    minute->start(60'000);
}

// The end is kept at least an hour after the start, so the working hours are never empty: 9 and 5
// give 9 to 10, 23 and 23 give 23 to 24. A start of at most 23 also keeps QTime(m_workStart, 0)
// valid.
void PlannerDays::readWorkday() {
    m_workStart = qBound(0, LocalConfig(Local::StartOfDay), 23);
    m_workEnd = qBound(m_workStart + 1, LocalConfig(Local::EndOfDay), 24);
    m_opensAtFirstItem = LocalConfig(Local::ShowFirstAppointment);
}

// Clearing m_opened makes showItems() treat the shown day or week as newly opened, so it may look
// for the first item again. Scrolling comes first, because showItems() leaves the position alone
// if it has no reason to move.
void PlannerDays::openWorkday() {
    scrollTo(QTime(m_workStart, 0));
    m_opened = {};
    showItems();
}

// Views that are already open jump back to the start of work or the first item, even if the user
// had scrolled elsewhere.
void PlannerDays::followWorkday() {
    for (QWidget* each : QApplication::allWidgets())
        if (auto* days = qobject_cast<PlannerDays*>(each)) {
            days->readWorkday();
            days->openWorkday();
            days->viewport()->update();
        }
}

void PlannerDays::scrollTo(QTime time) { verticalScrollBar()->setValue(top(time)); }

// The day is 96 * 14 = 1344 pixels high, plus one for the closing line. With a body of 500 the
// largest value is 845; a body taller than the day gives 0 and no scrolling. An arrow click moves
// by half an hour.
void PlannerDays::setScrollRange() {
    verticalScrollBar()->setRange(0, std::max(0, 96 * quarterHeight + 1 - body().height()));
    verticalScrollBar()->setPageStep(body().height());
    verticalScrollBar()->setSingleStep(2 * quarterHeight);
}

// The range must be set before openWorkday(), since a scroll bar cuts values to its range. Later
// resizes keep the user's position as far as the new range allows.
void PlannerDays::resizeEvent(QResizeEvent* event) {
    PlannerView::resizeEvent(event);
    setScrollRange();
    if (!std::exchange(m_sized, true)) openWorkday();
}

// A night shift isn't overlooked on a day that has nothing else.
void PlannerDays::showItems() {
    if (!m_sized) return;
    const auto& all = pieces();
    // The box begins one pixel below its grid line, hence the 1; half an hour stays visible above.
    // A box at 6:00 has top 337, so the value becomes 308, which is 5:30.
    const auto show = [this](const Piece& piece) { verticalScrollBar()->setValue(piece.box.top() - 1 - 2 * quarterHeight); };
    if (m_opensAtFirstItem && m_opened != firstDay()) {
        // With no items m_opened stays null, so the next call tries again. Once items were found,
        // later calls for the same period no longer jump to the first one.
        m_opened = all.empty() ? QDate() : firstDay(); // they may still be on their way
        if (all.empty()) return scrollTo(QTime(m_workStart, 0));
        // In a week this is the earliest hour on whichever day, not the first item by date.
        return show(*std::min_element(all.begin(), all.end(), [](const Piece& a, const Piece& b) { return a.box.top() < b.box.top(); }));
    }
    const int from = verticalScrollBar()->value(), to = from + body().height();
    const auto isSeen = [&](const Piece& piece) { return piece.box.bottom() > from && piece.box.top() < to; };
    // One item in sight, even partly, is enough to leave the scroll position alone.
    if (!all.empty() && std::none_of(all.begin(), all.end(), isSeen)) show(all.front());
}

int PlannerDays::headHeight() const { return titleHeight + (m_span == OneWeek ? daysHeight : 0); }

QRect PlannerDays::body() const { return viewport()->rect().adjusted(0, headHeight(), 0, 0); }

// Added to a body coordinate this gives the viewport coordinate. In a week scrolled by 448, y 448
// (8:00) lands at 62, just under the head.
QPoint PlannerDays::origin() const { return {0, headHeight() - verticalScrollBar()->value()}; }

// A day with up to one lane has share 2, two lanes give 3, four give 6, and 12 is the limit. If
// 720 pixels are shared by one day of four lanes and six quiet ones, the sum is 18, so the busy
// day gets 240 and the others 80. A column equal to m_span gives the right edge of the last day.
// place() calls this as well, and must have filled m_lanes before.
int PlannerDays::left(int column) {
    pieces(); // tells how busy the days are
    const auto share = [this](int day) { return m_lanes[day] < 2 ? 2 : std::min(m_lanes[day] * 3 / 2, 12); };
    int before = 0, all = 0;
    for (int day = 0; day < m_span; ++day) {
        if (day < column) before += share(day);
        all += share(day);
    }
    return axisWidth + before * (viewport()->width() - axisWidth) / all;
}

// Minutes count from midnight of the first day, so an item that began earlier has a negative
// start. One that crosses midnight is cut into a stretch for each day: 22:00 to 6:00 is 1320 to
// 1800 and becomes 1320-1440 and 0-360. An item ending exactly at midnight leaves nothing on the
// next day.
void PlannerDays::place() {
    const QDateTime midnight(firstDay(), QTime(0, 0));
    std::vector<std::vector<Stretch>> days(m_span);
    for (int i = 0; i < int(items().size()); ++i) {
        const int from = MinutesBetween(midnight, items()[i].start),
                  to = std::max(from + items()[i].atLeast, MinutesBetween(midnight, items()[i].end));
        for (int day = std::max(0, from / dayMinutes); day < m_span && day * dayMinutes < to; ++day) {
            const int start = std::max(0, from - day * dayMinutes), end = std::min(dayMinutes, to - day * dayMinutes);
            days[day].push_back({i, start, end});
        }
    }
    m_lanes.assign(m_span, 1);
    for (int day = 0; day < m_span; ++day) {
        setLanes(days[day]);
        for (const Stretch& part : days[day]) m_lanes[day] = std::max(m_lanes[day], part.lanes);
    }
    // A second pass is needed because the edges of a column depend on the lane counts of the whole
    // span.
    for (int day = 0; day < m_span; ++day)
        for (const Stretch& part : days[day]) {
            const int x = left(day) + gap, width = left(day + 1) - x - 3 * gap, y = part.from * quarterHeight / 15;
            const int height = std::max(quarterHeight, (part.to - part.from) * quarterHeight / 15);
            // Both edges are computed from the full width, so rounding opens no gaps: 100 pixels
            // in three lanes give edges at 0, 33, 66 and 100. The pixel taken off below separates
            // neighbours.
            const int from = x + part.lane * width / part.lanes, to = x + (part.lane + part.width) * width / part.lanes;
            m_pieces.push_back({part.item, QRect(from, y + 1, to - from - (part.lanes > 1 ? 1 : 0), height - 1)});
        }
}

// Gives viewport coordinates, and an empty rectangle for a day that isn't shown.
QRect PlannerDays::timeBox(const QDateTime& time) {
    if (!shows(time.date())) return {};
    const int column = int(firstDay().daysTo(time.date())), x = left(column) + 1;
    return QRect(x, top(time.time()) + 1, left(column + 1) - x, quarterHeight - 1).translated(origin());
}

// Invalid over the head, the hour labels and below midnight; callers take that as no time at this
// place. Columns differ in width, so the edges are searched rather than divided. The time is
// rounded down: y 457 / 14 is 32 quarter hours, so 8:00.
QDateTime PlannerDays::timeAt(QPoint position) {
    const QPoint at = position - origin();
    if (!body().contains(position) || at.x() < axisWidth || at.y() >= 96 * quarterHeight) return {};
    int column = 0;
    while (column + 1 < m_span && at.x() >= left(column + 1)) ++column;
    return OnTheWall(firstDay().addDays(column), QTime(0, 0).addSecs(at.y() / quarterHeight * 15 * 60));
}

void PlannerDays::moveCursor(int key) {
    const PlannerItem* item = selectedItem();
    switch (key) {
    case Qt::Key_Up: return choose(MinutesLater(time(), -15));
    // From a chosen item the cursor goes to its end, but at least a quarter hour past its start,
    // so an item without duration can't hold it.
    case Qt::Key_Down: return choose(item ? std::max(item->end, MinutesLater(item->start, 15)) : MinutesLater(time(), 15));
    case Qt::Key_Left: return choose(MinutesLater(time(), -dayMinutes));
    case Qt::Key_Right: return choose(MinutesLater(time(), dayMinutes));
    case Qt::Key_Home: return choose(QDateTime(date(), QTime(0, 0)));
    case Qt::Key_End: return choose(QDateTime(date(), QTime(23, 45)));
    case Qt::Key_PageUp: return browse(date().addDays(-m_span));
    // This is Page Down, the one key left of those that keyPressEvent() passes on.
    default: return browse(date().addDays(m_span));
    }
}

// Scrolls no further than needed and keeps half an hour in view from the time on. With height 500
// and value 448, 18:00 is at 1008, so the value becomes 1036 - 500 = 536.
void PlannerDays::showTime() {
    const int y = top(time().time()), shown = verticalScrollBar()->value(), height = body().height();
    if (y < shown) verticalScrollBar()->setValue(y);
    if (y + 2 * quarterHeight > shown + height) verticalScrollBar()->setValue(y + 2 * quarterHeight - height);
}

// An item that began above what is shown has its words where they can be read, as long as there is room.
QRect PlannerDays::seenBox(const Piece& piece) const {
    QRect box = piece.box;
    // The top follows the scroll position but stops four lines above the bottom. An item shorter
    // than four lines keeps its own top.
    box.setTop(std::max(box.top(), std::min(verticalScrollBar()->value(), box.bottom() - 4 * fontMetrics().lineSpacing())));
    return box;
}

// An empty result tells paintPiece() that ordinary lines don't fit and small, wrapped or turned
// letters are needed.
QRect PlannerDays::wordsBox(const Piece& piece) const {
    const QRect box = seenBox(piece).adjusted(piece.box.width() < 70 ? 7 : 9, 3, -2, -1);
    const int line = fontMetrics().lineSpacing();
    if (box.height() < line || box.width() < 36) return {};
    return QRect(box.topLeft(), QSize(box.width(), box.height() / line * line)); // no line is cut in half
}

QRect PlannerDays::browseButton(int direction) const {
    const int width = 28;
    return QRect(direction < 0 ? axisWidth : viewport()->width() - width, 3, width, titleHeight - 6);
}

// The buttons are tested first and end the handling, so a click on one doesn't also reach the base
// class.
void PlannerDays::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        for (int direction : {-1, 1})
            if (browseButton(direction).contains(event->position().toPoint())) return browse(date().addDays(direction * m_span));
    PlannerView::mousePressEvent(event);
}

// Body parts are painted in body coordinates under a clip, with the line of the present time over
// the items. The head needs viewport coordinates, so it follows the restore().
void PlannerDays::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), look::page);
    painter.save();
    painter.setClipRect(body());
    painter.translate(origin());
    paintRaster(painter);
    const int from = verticalScrollBar()->value(), to = from + body().height();
    for (const Piece& piece : pieces())
        if (piece.box.bottom() >= from && piece.box.top() <= to) paintPiece(painter, piece);
    paintNow(painter);
    painter.restore();
    paintHead(painter);
}

void PlannerDays::paintHead(QPainter& painter) {
    const int width = viewport()->width();
    painter.fillRect(QRect(0, 0, width, headHeight()), look::page);
    const QDate first = firstDay();
    const QString format = "MMMM d, yyyy";
    QString title = m_span == OneDay ? houseLocale.toString(first, "dddd, " + format)
                                     : houseLocale.toString(first, format) + " - " + houseLocale.toString(lastDay(), format);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(look::text);
    const QRect middle(axisWidth + 30, 0, width - axisWidth - 60, titleHeight);
    if (QFontMetrics(bold).horizontalAdvance(title) > middle.width())
        title = houseLocale.toString(first, m_span == OneDay ? "ddd, MMM d, yyyy" : "MMM d, yyyy");
    painter.drawText(middle, Qt::AlignCenter, QFontMetrics(bold).elidedText(title, Qt::ElideRight, middle.width()));
    for (int direction : {-1, 1}) look::drawArrow(painter, browseButton(direction), direction, look::blue);

    if (m_span == OneWeek)
        for (int column = 0; column < m_span; ++column) {
            const QDate day = first.addDays(column);
            const QRect box(left(column), titleHeight, left(column + 1) - left(column), daysHeight);
            const bool today = day == QDate::currentDate();
            if (day == date()) painter.fillRect(box.adjusted(1, 0, 0, 0), look::chosen);
            QString name = houseLocale.toString(day, "d  dddd");
            // Measured in bold even if painted plain, so choosing a day doesn't change how its
            // name is written.
            if (QFontMetrics(bold).horizontalAdvance(name) > box.width() - 8) name = houseLocale.toString(day, "d ddd");
            painter.setFont(today || day == date() ? bold : font());
            painter.setPen(today ? look::blue : look::text);
            painter.drawText(box, Qt::AlignCenter, name);
        }
    painter.setPen(look::line);
    painter.drawLine(0, headHeight() - 1, width, headHeight() - 1);
}

// Later fills cover earlier ones: weekend, hours off work, chosen cell, then the lines on top.
void PlannerDays::paintRaster(QPainter& painter) {
    const int width = viewport()->width(), height = 96 * quarterHeight;
    for (int column = 0; column < m_span; ++column) {
        const QRect box(left(column), 0, left(column + 1) - left(column), height);
        if (m_span == OneWeek && firstDay().addDays(column).dayOfWeek() >= 6) painter.fillRect(box, look::weekend);
    }
    // The end is computed from the hour because QTime has no 24:00; at 24 the lower fill has no
    // height.
    const int start = top(QTime(m_workStart, 0)), end = m_workEnd * 4 * quarterHeight;
    painter.fillRect(axisWidth, 0, width - axisWidth, start, look::side); // when he doesn't work
    painter.fillRect(axisWidth, end, width - axisWidth, height - end, look::side);
    if (!selectedItem()) { // the chosen quarter hour
        // timeBox() answers in viewport coordinates, but the painter is already moved by origin(),
        // so that is taken back.
        const QRect cell = timeBox(time()).translated(-origin());
        painter.fillRect(cell, hasFocus() ? look::chosen : look::halfLine);
        if (hasFocus()) {
            painter.setPen(look::blue);
            painter.drawRect(cell.adjusted(0, 0, -1, -1));
        }
    }
    QFont small = font();
    // QFontInfo gives the real pixel size; QFont itself returns -1 if its size was set in points.
    small.setPixelSize(std::max(9, QFontInfo(font()).pixelSize() - 1));
    painter.setFont(small);
    for (int hour = 0; hour < 24; ++hour) {
        const int y = hour * 4 * quarterHeight;
        painter.setPen(look::halfLine);
        painter.drawLine(axisWidth, y + 2 * quarterHeight, width, y + 2 * quarterHeight);
        painter.setPen(look::line);
        painter.drawLine(axisWidth - 6, y, width, y);
        painter.setPen(look::quiet);
        const QRect label(0, y + 2, axisWidth - 8, 4 * quarterHeight);
        painter.drawText(label, Qt::AlignRight | Qt::AlignTop, houseLocale.toString(QTime(hour, 0), "h AP"));
    }
    painter.setPen(look::line);
    for (int column = 0; column < m_span; ++column) painter.drawLine(left(column), 0, left(column), height);
}

void PlannerDays::paintPiece(QPainter& painter, const Piece& piece) {
    const PlannerItem& item = items()[piece.item];
    const auto state = isSelected(piece.item) ? look::Selected : isHovered(piece.item) ? look::Hovered : look::Plain;
    look::drawBox(painter, item, piece.box, state);
    painter.save();
    const QRect box = wordsBox(piece);
    if (box.isEmpty()) {
        QRect line = seenBox(piece).adjusted(7, 0, -1, 0);
        const QString text = item.caption.isEmpty() ? plainLines(item.text).join("  ") : item.caption;
        // Too narrow for a line across and taller than wide: from 28 pixels on the words are
        // wrapped, below that they are turned.
        const bool narrow = line.width() < 36 && line.height() > line.width();
        if (narrow && line.width() >= 28) { // word below word
            QFont tiny = font();
            tiny.setPixelSize(9);
            painter.setFont(tiny);
            painter.setPen(look::text);
            painter.setClipRect(line.adjusted(-2, 0, 1, 0), Qt::IntersectClip);
            QTextOption wrapped;
            wrapped.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
            painter.drawText(QRectF(line.adjusted(-2, 2, 1, 0)), text, wrapped);
            return painter.restore();
        }
        if (narrow) { // read from top to bottom
            painter.translate(line.topRight() + QPoint(1, 3));
            painter.rotate(90);
            line = QRect(0, 0, line.height() - 4, line.width());
        }
        QFont small = font();
        // The inner max keeps the upper limit from falling below 8, as std::clamp requires.
        small.setPixelSize(std::clamp(line.height() - 3, 8, std::max(8, QFontInfo(font()).pixelSize() - 1)));
        painter.setFont(small);
        painter.setPen(look::text);
        painter.drawText(line, Qt::AlignVCenter | Qt::AlignLeft, QFontMetrics(small).elidedText(text, Qt::ElideRight, line.width()));
    } else if (box.height() < 2 * fontMetrics().lineSpacing() && !item.caption.isEmpty()) { // not its first word alone
        QFont bold = font();
        bold.setBold(true);
        painter.setFont(bold);
        painter.setPen(look::text);
        painter.drawText(box, Qt::AlignLeft | Qt::AlignVCenter, QFontMetrics(bold).elidedText(item.caption, Qt::ElideRight, box.width()));
    } else {
        painter.setClipRect(box, Qt::IntersectClip);
        painter.translate(box.topLeft());
        QAbstractTextDocumentLayout::PaintContext context;
        // Without this the document would take its text colour from the application's palette.
        context.palette.setColor(QPalette::Text, look::text);
        context.clip = QRectF(0, 0, box.width(), box.height());
        words(piece.item, box.width()).documentLayout()->draw(&painter, context);
    }
    painter.restore();
}

// Expects the painter in body coordinates. The pen, brush and antialiasing set here last until
// paintEvent() restores the painter.
void PlannerDays::paintNow(QPainter& painter) {
    const QDateTime now = QDateTime::currentDateTime();
    if (!shows(now.date())) return;
    const int column = int(firstDay().daysTo(now.date())), y = top(now.time());
    painter.setPen(look::now);
    painter.drawLine(left(column) + 1, y, left(column + 1) - 1, y);
    painter.setBrush(look::now);
    painter.setPen(Qt::NoPen);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.drawEllipse(QPointF(left(column) + 1, y), 4, 4);
}
