/*
 * Lays out a month as whole weeks of day cells and answers clicks and the wheel on them. place()
 * sorts the item indices into days, placeWeeks() turns the fullest day of each week into a row
 * height, and placeDay() then makes the pieces. With each piece goes one entry in m_lines at the
 * same position, which the painting relies on. placeDay() asks cell() for its room, so
 * placeWeeks() has to come first.
 */
#include "controls/planner/planner_month.h"

#include "core/dates.h"

#include <QMenu>
#include <QMouseEvent>
#include <algorithm>

using namespace planner;

namespace {

QStringList wordsOf(const PlannerItem& item) {
    QStringList lines = plainLines(item.text);
    if (!item.caption.isEmpty()) lines.prepend(item.caption);
    if (lines.isEmpty()) lines << hours(item.start, item.end);
    return lines;
}

// Breaks the words into lines of that width.
QStringList broken(const QString& words, const QFontMetrics& metrics, int width) {
    QStringList lines(QString{});
    for (const QString& word : words.split(' ')) {
        const QString longer = lines.last().isEmpty() ? word : lines.last() + ' ' + word;
        if (lines.last().isEmpty() || metrics.horizontalAdvance(longer) <= width)
            lines.last() = longer;
        else
            lines << word;
    }
    return lines;
}

} // namespace

PlannerMonth::PlannerMonth(QWidget* parent) : PlannerView(parent) {
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setMinimumSize(360, 260);
}

QDate PlannerMonth::firstShown() const { return weekStart(QDate(date().year(), date().month(), 1)); }

int PlannerMonth::weeks() const {
    const QDate last(date().year(), date().month(), date().daysInMonth());
    // A month of 31 days that begins on the last day of a week ends 36 days after firstShown(),
    // and 36 / 7 + 1 gives 6 weeks.
    return int(firstShown().daysTo(last)) / 7 + 1;
}

QSize PlannerMonth::area() const { return m_page.isEmpty() ? viewport()->size() : m_page; }

QRect PlannerMonth::cell(int index) {
    pieces(); // tells how high the weeks are
    // Each edge is computed from the whole width, so rounding leaves no gap: 669 pixels give the
    // first two columns 95 and 96. The pixel taken off is for the last grid line at the right.
    const int width = area().width() - 1 - weekWidth, column = index % 7;
    return QRect(QPoint(weekWidth + column * width / 7, m_weekTops[index / 7]),
                 QPoint(weekWidth + (column + 1) * width / 7 - 1, m_weekTops[index / 7 + 1] - 1));
}

// All weeks are alike until a day has more than fits: its week then takes what the others don't need.
void PlannerMonth::placeWeeks(const std::vector<std::vector<int>>& days) {
    const int y0 = titleHeight + namesHeight, all = area().height() - 1 - y0, rows = weeks();
    std::vector<int> needs(rows, 0);
    int needed = 0;
    for (int row = 0; row < rows; ++row) {
        for (int i = row * 7; i < row * 7 + 7; ++i)
            needs[row] = std::max(needs[row], numberHeight + 4 + std::max(2, int(days[i].size())) * (lineHeight() + 2));
        needed += needs[row];
    }
    const bool even = *std::max_element(needs.begin(), needs.end()) <= all / rows;
    m_weekTops.assign(1, y0);
    int before = 0;
    for (int row = 0; row < rows; ++row) {
        before += needs[row];
        const int share = (row + 1) * std::max(0, all - needed) / rows; // of what nobody needs
        // Take 461 pixels and weeks that need 125, 65, 65, 65 and 65: 125 is more than 461 / 5 =
        // 92, so the 76 to spare are shared out and the first week ends at 125 + 15 = 140. When
        // room is short, the needs shrink in proportion instead. The sums run on from week to
        // week, so rounding errors don't add up and the last week ends at the bottom.
        m_weekTops.push_back(y0 + (even ? (row + 1) * all / rows : before * std::min(all, needed) / needed + share));
    }
}

int PlannerMonth::lineHeight() const { return fontMetrics().height() + 2; }

void PlannerMonth::place() {
    m_more.clear();
    m_lines.clear();
    const QDate first = firstShown();
    const int count = weeks() * 7;
    std::vector<std::vector<int>> days(count);
    for (int i = 0; i < int(items().size()); ++i) {
        const PlannerItem& item = items()[i];
        const int from = int(first.daysTo(item.start.date()));
        if (from >= count) continue;
        // A night shift belongs to the day on which it starts; what takes longer shows on each of its days.
        const int to = from + (MinutesBetween(item.start, item.end) - 1) / (24 * 60);
        // Through the minus 1 above, exactly 24 hours stay on one day (1439 / 1440 is 0) and a
        // minute more takes a second. An item from before the first shown day has a negative from
        // and begins at day 0.
        for (int day = std::max(0, from); day <= to && day < count; ++day) days[day].push_back(i);
    }
    placeWeeks(days);
    for (int index = 0; index < count; ++index)
        if (!days[index].empty()) placeDay(index, days[index]);
}

int PlannerMonth::wordsLeft(const PlannerItem& item) const {
    // The same test as in drawBox(), whose stripe takes 4 of the 8 pixels. paintPiece() puts the
    // icon into the room kept here, so its size and the gap of 3 must agree in both.
    const bool box = item.color != Qt::white || item.accent.isValid();
    return (box ? 8 : 5) + (item.icon.isNull() ? 0 : std::min(16, lineHeight() - 2) + 3);
}

PlannerMonth::Words PlannerMonth::wrapped(const PlannerItem& item, int width) const {
    Words words;
    if (!item.caption.isEmpty()) {
        QFont bold = font();
        bold.setBold(true);
        words.lines = broken(item.caption, QFontMetrics(bold), width);
        words.bold = words.lines.size();
    }
    for (const QString& line : plainLines(item.text)) words.lines << broken(line, fontMetrics(), width);
    if (words.lines.isEmpty()) words.lines = wordsOf(item);
    return words;
}

// Every item gets one line, then more in turn while the day has room; items left over are counted.
void PlannerMonth::placeDay(int index, const std::vector<int>& day) {
    if (day.size() == 1 && items()[day[0]].wholeDay) {
        m_pieces.push_back({day[0], cell(index).adjusted(1, 1, 0, 0)});
        m_lines.push_back({.wholeDay = true});
        return;
    }
    const QRect box = cell(index).adjusted(3, numberHeight, -2, -2);
    const int line = lineHeight(), room = std::max(1, (box.height() + 2) / (line + 2));
    // When not all fit, one line is kept for the count: 68 pixels with a line of 18 give a room of
    // 3, so of five items two show, then "3 more". With a room of 1 only the count is left.
    const int count = int(day.size()), shown = count <= room ? count : room - 1;
    std::vector<Words> words(shown);
    std::vector<int> lines(shown, 1);
    // Further lines of an item follow without a gap, hence the division by line alone. When items
    // are left over this is not above 0, so each of those shown keeps one line.
    int free = (box.height() + 2 - count * (line + 2)) / line;
    for (int i = 0; i < shown; ++i) {
        const PlannerItem& item = items()[day[i]];
        words[i] = free > 0 ? wrapped(item, box.width() - wordsLeft(item) - 3) : Words{wordsOf(item), item.caption.isEmpty() ? 0 : 1};
    }
    // One line per item and round: with 3 free, items of 4 and 2 lines both grow to 2, then the
    // first gets the last one. A round that gives nothing ends it.
    for (bool given = true; given && free > 0;) {
        given = false;
        for (int i = 0; i < shown && free > 0; ++i)
            if (lines[i] < words[i].lines.size()) ++lines[i], --free, given = true;
    }
    int y = box.top();
    for (int i = 0; i < shown; ++i) {
        QStringList& said = words[i].lines; // the last line takes the rest, as far as it fits
        if (said.size() > lines[i]) said = said.mid(0, lines[i] - 1) << said.mid(lines[i] - 1).join("  ");
        m_pieces.push_back({day[i], QRect(box.left(), y, box.width(), lines[i] * line)});
        m_lines.push_back(std::move(words[i]));
        y += lines[i] * line + 2;
    }
    if (shown < count) m_more.push_back({QRect(box.left(), y, box.width(), line), day, count - shown});
}

QRect PlannerMonth::timeBox(const QDateTime& time) {
    const int index = int(firstShown().daysTo(time.date()));
    return index >= 0 && index < weeks() * 7 ? cell(index) : QRect();
}

QDateTime PlannerMonth::timeAt(QPoint position) {
    for (int index = 0; index < weeks() * 7; ++index)
        if (cell(index).contains(position)) return firstShown().addDays(index).startOfDay();
    return {};
}

void PlannerMonth::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (event->button() == Qt::LeftButton && at.y() < titleHeight) {
        if (at.x() < weekWidth + 30) browse(date().addMonths(-1));
        if (at.x() > viewport()->width() - 30) browse(date().addMonths(1));
        return;
    }
    pieces();
    for (const More& more : m_more)
        if (event->button() == Qt::LeftButton && more.box.contains(at)) return listDay(more.day, at);
    PlannerView::mousePressEvent(event);
}

// All items of a day that has more than fit.
void PlannerMonth::listDay(const std::vector<int>& day, QPoint position) {
    // The day refers into m_more, which a new layout clears, so it is read through before the menu
    // opens. Each action carries the index of its item.
    QMenu menu(this);
    for (const int i : day) {
        const QString words = fontMetrics().elidedText(wordsOf(items()[i]).join("  "), Qt::ElideRight, 420);
        menu.addAction(QString(words).replace('&', "&&"))->setData(i);
    }
    if (const QAction* chosen = menu.exec(viewport()->mapToGlobal(position))) pickItem(chosen->data().toInt());
}

void PlannerMonth::wheelEvent(QWheelEvent* event) {
    m_wheel += event->angleDelta().y();
    // A usual wheel step is 120; finer devices send less, so the rest is kept. Three turns of 50
    // make one month back and leave 30.
    const int months = m_wheel / 120;
    if (months) browse(date().addMonths(-months));
    m_wheel -= months * 120;
}
