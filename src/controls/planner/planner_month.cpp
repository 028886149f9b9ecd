#include "controls/planner/planner_month.h"

#include "controls/planner/planner_look.h"
#include "platform/printer.h"

#include <QLocale>
#include <QMenu>
#include <QMouseEvent>
#include <QPageLayout>
#include <QPainter>
#include <QPrinter>
#include <algorithm>

using namespace planner;

namespace {

constexpr int titleHeight = 34, namesHeight = 24, numberHeight = 21, weekWidth = 30;
const QLocale english(QLocale::English, QLocale::UnitedStates);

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
    return int(firstShown().daysTo(last)) / 7 + 1;
}

QSize PlannerMonth::area() const { return m_page.isEmpty() ? viewport()->size() : m_page; }

QRect PlannerMonth::cell(int index) {
    pieces(); // tells how high the weeks are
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
            needs[row] =
                std::max(needs[row], numberHeight + 4 + std::max(2, int(days[i].size())) * (lineHeight() + 2));
        needed += needs[row];
    }
    const bool even = *std::max_element(needs.begin(), needs.end()) <= all / rows;
    m_weekTops.assign(1, y0);
    int before = 0;
    for (int row = 0; row < rows; ++row) {
        before += needs[row];
        const int share = (row + 1) * std::max(0, all - needed) / rows; // of what nobody needs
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
        const int length = minutesBetween(item.start, item.end);
        const int to = length <= 24 * 60 ? from : from + (length - 1) / (24 * 60);
        for (int day = std::max(0, from); day <= to && day < count; ++day) days[day].push_back(i);
    }
    if (dragged() < 0 || int(m_weekTops.size()) != weeks() + 1) placeWeeks(days); // they stay while one is dragged
    for (int index = 0; index < count; ++index)
        if (!days[index].empty()) placeDay(index, days[index]);
}

int PlannerMonth::wordsLeft(const PlannerItem& item) const {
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
    const int count = int(day.size()), shown = count <= room ? count : room - 1;
    std::vector<Words> words(shown);
    std::vector<int> lines(shown, 1);
    int free = (box.height() + 2 - count * (line + 2)) / line;
    for (int i = 0; i < shown; ++i) {
        const PlannerItem& item = items()[day[i]];
        words[i] = free > 0 ? wrapped(item, box.width() - wordsLeft(item) - 3)
                            : Words{wordsOf(item), item.caption.isEmpty() ? 0 : 1};
    }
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
    if (shown < count)
        m_more.push_back({QRect(box.left(), y, box.width(), line), firstShown().addDays(index), count - shown});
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

void PlannerMonth::moveCursor(int key) {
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
    default: return browse(day.addMonths(1));
    }
}

bool PlannerMonth::jump(Jump to) {
    if (items().empty()) return false;
    const auto laterDay = std::find_if(items().begin(), items().end(),
                                       [day = date()](const PlannerItem& i) { return i.start.date() > day; });
    const auto onDay = std::find_if(items().begin(), items().end(),
                                    [day = date()](const PlannerItem& i) { return i.start.date() >= day; });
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
void PlannerMonth::listDay(QDate day, QPoint position) {
    QMenu menu(this);
    for (int i = firstItemOn(day); i >= 0 && i < int(items().size()) && items()[i].start.date() == day; ++i) {
        const QString words = fontMetrics().elidedText(wordsOf(items()[i]).join("  "), Qt::ElideRight, 420);
        menu.addAction(QString(words).replace('&', "&&"))->setData(i);
    }
    if (const QAction* chosen = menu.exec(viewport()->mapToGlobal(position))) pickItem(chosen->data().toInt());
}

void PlannerMonth::wheelEvent(QWheelEvent* event) {
    m_wheel += event->angleDelta().y();
    const int months = m_wheel / 120;
    if (months) browse(date().addMonths(-months));
    m_wheel -= months * 120;
    event->accept();
}

void PlannerMonth::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    paint(painter, false);
}

bool PlannerMonth::print(const QString& jobName) {
    const QPageLayout page(QPageSize(QPageSize::Letter), QPageLayout::Landscape, QMarginsF(36, 36, 36, 36));
    return printOnDefaultPrinter(jobName, page, [this](QPrinter& printer) {
        QPainter painter;
        if (!painter.begin(&printer)) return false;
        const double dots = printer.logicalDpiX() / 96.0;
        painter.scale(dots, dots);
        m_page = (printer.pageRect(QPrinter::DevicePixel).size() / dots).toSize();
        changed();
        paint(painter, true);
        m_page = {};
        changed();
        return painter.end();
    });
}

void PlannerMonth::paint(QPainter& painter, bool forPrint) {
    painter.fillRect(QRect(QPoint(), area()), look::page);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(look::text);
    painter.drawText(QRect(weekWidth, 0, area().width() - weekWidth, titleHeight), Qt::AlignCenter,
                     english.toString(date(), "MMMM yyyy"));
    if (!forPrint) {
        look::drawArrow(painter, QRect(weekWidth, 0, 28, titleHeight), -1, look::blue);
        look::drawArrow(painter, QRect(area().width() - 28, 0, 28, titleHeight), 1, look::blue);
    }
    painter.setFont(font());
    painter.setPen(look::quiet);
    painter.drawText(QRect(0, titleHeight, weekWidth, namesHeight), Qt::AlignCenter, "Wk");
    for (int column = 0; column < 7; ++column) {
        const QRect day = cell(column);
        const QString name =
            english.dayName(column ? column : 7, day.width() < 80 ? QLocale::ShortFormat : QLocale::LongFormat);
        painter.drawText(QRect(day.left(), titleHeight, day.width(), namesHeight), Qt::AlignCenter, name);
    }
    for (int index = 0; index < weeks() * 7; ++index) paintDay(painter, index, forPrint);
    painter.setPen(look::quiet);
    painter.setFont(font());
    for (int row = 0; row < weeks(); ++row) {
        const QRect day = cell(row * 7);
        const int week = firstShown().addDays(row * 7 + 4).weekNumber(); // that of the week's Thursday
        painter.drawText(QRect(0, day.top(), weekWidth, numberHeight), Qt::AlignCenter, QString::number(week));
    }
    const auto& all = pieces();
    for (size_t i = 0; i < all.size(); ++i) paintPiece(painter, all[i], m_lines[i], forPrint);
    painter.setFont(font());
    painter.setPen(look::blue);
    for (const More& more : m_more)
        painter.drawText(more.box.adjusted(8, 0, 0, 0), Qt::AlignVCenter, QString("%1 more").arg(more.count));
}

void PlannerMonth::paintDay(QPainter& painter, int index, bool forPrint) {
    const QRect box = cell(index);
    const QDate day = firstShown().addDays(index);
    const bool inMonth = day.month() == date().month();
    const bool chosen = day == date() && !forPrint;
    if (!inMonth || day.dayOfWeek() >= 6) painter.fillRect(box, inMonth ? look::weekend : look::side);
    if (chosen) painter.fillRect(box, look::mix(look::chosen, look::page, 0.45));
    painter.setPen(look::line);
    painter.drawRect(QRect(box.topLeft(), box.size()));
    if (chosen && hasFocus()) {
        painter.setPen(look::blue);
        painter.drawRect(box.adjusted(1, 1, -1, -1));
    }
    paintNumber(painter, index);
}

void PlannerMonth::paintNumber(QPainter& painter, int index) {
    const QRect box = cell(index);
    const QDate day = firstShown().addDays(index);
    const bool inMonth = day.month() == date().month(), today = day == QDate::currentDate();
    QFont number = font();
    number.setBold(today);
    painter.setFont(number);
    painter.setPen(today ? look::page : inMonth ? look::text : look::faint);
    const QRect corner(box.left() + 4, box.top() + 3, 22, 17);
    if (today) {
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(look::blue);
        painter.drawRoundedRect(corner, 8, 8);
        painter.restore();
    }
    painter.drawText(corner, Qt::AlignCenter, QString::number(day.day()));
}

// Read from above: when, whether people are missing, and who is there of those that are needed.
void PlannerMonth::paintWholeDay(QPainter& painter, const Piece& piece, bool forPrint) {
    const PlannerItem& item = items()[piece.item];
    const QDate day = item.start.date();
    const int missing = std::max(0, item.needed - item.assigned), high = lineHeight();
    const QColor color = item.color.isValid() ? item.color : look::chosen;
    const double open = item.needed ? double(missing) / item.needed : 1; // the more, the stronger
    painter.save();
    painter.fillRect(piece.box, look::page);
    if (day.month() != date().month() || day < QDate::currentDate()) painter.setOpacity(0.5);
    painter.fillRect(piece.box, look::mix(color, look::page, color == shortColor ? 0.45 * (1 - open) : 0.74));
    paintNumber(painter, int(firstShown().daysTo(day)));

    const QColor ink = item.ink.isValid() ? item.ink : look::text;
    const QRect box = piece.box.adjusted(8, 3, -7, -5);
    const QString when = hours(item.start, item.end);
    painter.setFont(font());
    painter.setPen(look::quiet);
    if (item.start != item.end && fontMetrics().horizontalAdvance(when) < box.width() - 24)
        painter.drawText(box, Qt::AlignRight | Qt::AlignTop, when);

    QRect line(box.left(), box.top() + numberHeight, box.width(), high + 4);
    QFont big = font();
    big.setBold(true);
    painter.setPen(ink);
    if (missing) {
        big.setPixelSize(QFontInfo(big).pixelSize() + 5);
        painter.setFont(big);
        const QString number = QString::number(missing);
        painter.drawText(line, Qt::AlignVCenter, number);
        line.setLeft(line.left() + QFontMetrics(big).horizontalAdvance(number) + 5);
        big.setPixelSize(QFontInfo(font()).pixelSize());
        painter.setFont(big);
        painter.drawText(line.translated(0, 1), Qt::AlignVCenter, "short");
    } else {
        item.icon.paint(&painter, QRect(line.left() - 2, line.center().y() - 8, 16, 16));
        painter.setFont(big);
        line.setLeft(line.left() + 18);
        painter.drawText(line, Qt::AlignVCenter,
                         QFontMetrics(big).elidedText(item.caption, Qt::ElideRight, line.width()));
    }

    const QRect places(box.left(), box.bottom() - 10, box.width(), 10);
    if (item.needed && places.top() > line.bottom()) {
        const QString count = QString("%1 of %2").arg(item.assigned).arg(item.needed);
        const int room = box.width() - fontMetrics().horizontalAdvance(count) - 10, side = 8, step = side + 3;
        painter.setFont(font());
        painter.setPen(look::text);
        painter.drawText(QRect(box.left(), places.top() - 4, box.width(), 18), Qt::AlignRight | Qt::AlignVCenter,
                         count);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(ink, 1.2));
        const auto bar = [&](double left, double width, bool full) {
            painter.setBrush(full ? QBrush(ink) : QBrush(look::page));
            painter.drawRoundedRect(QRectF(left + 0.5, places.top() + 0.5, width, side), 1.5, 1.5);
        };
        if (item.needed * step <= room) {
            for (int i = 0; i < item.needed; ++i) bar(places.left() + i * step, side, i < item.assigned);
        } else {
            bar(places.left(), room, false);
            bar(places.left(), double(room) * std::min(item.assigned, item.needed) / item.needed, true);
        }
    }
    painter.restore();
    if (!forPrint && (isSelected(piece.item) || day == date())) {
        painter.setPen(QPen(look::blue, 2));
        painter.drawRect(piece.box.adjusted(0, 0, -1, -1));
    }
}

void PlannerMonth::paintPiece(QPainter& painter, const Piece& piece, const Words& words, bool forPrint) {
    if (words.wholeDay) return paintWholeDay(painter, piece, forPrint);
    const PlannerItem& item = items()[piece.item];
    const bool selected = isSelected(piece.item) && !forPrint, hovered = isHovered(piece.item) && !forPrint;
    look::drawBox(painter, item, piece.box, selected ? look::Selected : hovered ? look::Hovered : look::Plain);
    const int left = piece.box.left() + wordsLeft(item), high = lineHeight();
    if (!item.icon.isNull()) {
        const int size = std::min(16, high - 2);
        item.icon.paint(&painter, QRect(left - size - 3, piece.box.top() + (high - size) / 2, size, size));
    }
    painter.setPen(look::text);
    QRect box(left, piece.box.top(), piece.box.right() - left - 1, high);
    for (qsizetype i = 0; i < words.lines.size(); ++i) {
        QFont used = font();
        used.setBold(i < words.bold);
        painter.setFont(used);
        painter.drawText(box, Qt::AlignVCenter,
                         QFontMetrics(used).elidedText(words.lines[i], Qt::ElideRight, box.width()));
        box.translate(0, high);
    }
}

#include "moc_planner_month.cpp"
