/*
 * Paints the month, with the same code for the screen and for a printed page. paint() goes from
 * the ground up: page and head, day cells, week numbers, pieces, and last the counts of what
 * didn't fit. Places come from cell() and pieces(), so the painting does not lay out anything by
 * itself. With forPrint the arrows, the chosen day, selection and hovering are left out. A day
 * with a single whole-day item goes to paintWholeDay(), which covers the cell and has to repeat
 * its number.
 */
#include "controls/planner/planner_look.h"
#include "controls/planner/planner_month.h"
#include "core/house_locale.h"
#include "platform/printer.h"

#include <QPageLayout>
#include <QPainter>
#include <QPrinter>
#include <algorithm>

using namespace planner;

namespace {

// "3 of 5", and a box for each place; a bar where there are too many.
void paintPlaces(QPainter& painter, const PlannerItem& item, const QRect& places, const QColor& ink, const QFontMetrics& metrics) {
    const QString count = QString("%1 of %2").arg(item.assigned).arg(item.needed);
    // The 10 keeps the places clear of the count. If 50 pixels are left, four boxes of step 11
    // take 44 and fit; five would take 55 and become a bar.
    const int room = places.width() - metrics.horizontalAdvance(count) - 10, side = 8, step = side + 3;
    painter.setPen(look::text);
    painter.drawText(QRect(places.left(), places.top() - 4, places.width(), 18), Qt::AlignRight | Qt::AlignVCenter, count);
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
        // Three of five fill 30 of 50 pixels; min() keeps the bar within its frame when more are
        // assigned than needed. The division wants needed above 0, which the caller sees to.
        bar(places.left(), double(room) * std::min(item.assigned, item.needed) / item.needed, true);
    }
}

} // namespace

void PlannerMonth::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    paint(painter, false);
}

bool PlannerMonth::print(const QString& jobName) {
    const QPageLayout page(QPageSize(QPageSize::Letter), QPageLayout::Landscape, QMarginsF(36, 36, 36, 36));
    return printOnDefaultPrinter(jobName, page, [this](QPrinter& printer) {
        QPainter painter;
        if (!painter.begin(&printer)) return false;
        // The fixed sizes of the layout count as pixels at 96 dpi. A printer of 600 dpi is scaled
        // by 6.25, and a page of 10 by 7.5 inches then measures 960 by 720.
        const double dots = printer.logicalDpiX() / 96.0;
        painter.scale(dots, dots);
        m_page = (printer.pageRect(QPrinter::DevicePixel).size() / dots).toSize();
        // area() reads m_page, so the page size is set before this call and cleared before the
        // next one: the layout is first for the page, then for the viewport again.
        changed();
        paint(painter, true);
        m_page = {};
        changed();
        return painter.end();
    });
}

// The month with its arrows, above the names of the days.
void PlannerMonth::paintHead(QPainter& painter, bool forPrint) {
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(look::text);
    painter.drawText(QRect(weekWidth, 0, area().width() - weekWidth, titleHeight), Qt::AlignCenter,
                     houseLocale.toString(date(), "MMMM yyyy"));
    if (!forPrint) {
        look::drawArrow(painter, QRect(weekWidth, 0, 28, titleHeight), -1, look::blue);
        look::drawArrow(painter, QRect(area().width() - 28, 0, 28, titleHeight), 1, look::blue);
    }
    painter.setFont(font());
    painter.setPen(look::quiet);
    painter.drawText(QRect(0, titleHeight, weekWidth, namesHeight), Qt::AlignCenter, "Wk");
    for (int column = 0; column < 7; ++column) {
        const QRect day = cell(column);
        // Column 0 is Sunday, which Qt counts as day 7; the other columns are their own number.
        const QString name = houseLocale.dayName(column ? column : 7, day.width() < 80 ? QLocale::ShortFormat : QLocale::LongFormat);
        painter.drawText(QRect(day.left(), titleHeight, day.width(), namesHeight), Qt::AlignCenter, name);
    }
}

void PlannerMonth::paint(QPainter& painter, bool forPrint) {
    painter.fillRect(QRect(QPoint(), area()), look::page);
    paintHead(painter, forPrint);
    for (int index = 0; index < weeks() * 7; ++index) paintDay(painter, index, forPrint);
    painter.setPen(look::quiet);
    painter.setFont(font());
    for (int row = 0; row < weeks(); ++row) {
        const QRect day = cell(row * 7);
        // Weeks here begin on Sunday, but ISO weeks on Monday, so the Sunday of a row still has
        // the number of the week before.
        const int week = firstShown().addDays(row * 7 + 4).weekNumber(); // that of the week's Thursday
        painter.drawText(QRect(0, day.top(), weekWidth, numberHeight), Qt::AlignCenter, QString::number(week));
    }
    const auto& all = pieces();
    // place() fills m_lines along with the pieces, so one index serves both.
    for (size_t i = 0; i < all.size(); ++i) paintPiece(painter, all[i], m_lines[i], forPrint);
    painter.setFont(font());
    painter.setPen(look::blue);
    for (const More& more : m_more) painter.drawText(more.box.adjusted(8, 0, 0, 0), Qt::AlignVCenter, QString("%1 more").arg(more.count));
}

void PlannerMonth::paintDay(QPainter& painter, int index, bool forPrint) {
    const QRect box = cell(index);
    const QDate day = firstShown().addDays(index);
    const bool inMonth = day.month() == date().month();
    const bool chosen = day == date() && !forPrint;
    if (!inMonth || day.dayOfWeek() >= 6) painter.fillRect(box, inMonth ? look::weekend : look::side);
    if (chosen) painter.fillRect(box, look::mix(look::chosen, look::page, 0.45));
    painter.setPen(look::line);
    // drawRect() puts its right and bottom lines one pixel outside the box, on the first pixels of
    // the next cells, so neighbours share a line. The layout keeps a pixel free at the right and
    // the bottom for the outermost ones.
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
    const bool isShort = color == lookOf(PlannerMark::Short).color;
    const double open = item.needed ? double(missing) / item.needed : 1; // the more, the stronger
    painter.save();
    // An opaque ground first: otherwise the half opacity of past days and other months would let
    // the weekend or chosen colour of the cell shine through.
    painter.fillRect(piece.box, look::page);
    if (day.month() != date().month() || day < QDate::currentDate()) painter.setOpacity(0.5);
    // With one of four missing, open is 0.25 and the colour gets 0.3375 of white; with all missing
    // it stands pure. Colours other than that of Short keep a fixed pale share.
    painter.fillRect(piece.box, look::mix(color, look::page, isShort ? 0.45 * (1 - open) : 0.74));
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
        // QFontInfo gives the size in pixels even for a font set in points, where
        // QFont::pixelSize() is -1.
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
        painter.drawText(line, Qt::AlignVCenter, QFontMetrics(big).elidedText(item.caption, Qt::ElideRight, line.width()));
    }

    const QRect places(box.left(), box.bottom() - 10, box.width(), 10);
    painter.setFont(font());
    // The strip is left out where it would touch the line above: with a lineHeight() of 18 the
    // piece must be at least 62 high.
    if (item.needed && places.top() > line.bottom()) paintPlaces(painter, item, places, ink, fontMetrics());
    painter.restore();
    // Only after restore(), so that the frame is at full strength on a faded day too.
    if (!forPrint && day == date()) {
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
    // This is one pixel wider than what placeDay() wrapped to, so wrapped lines show whole.
    // Eliding is for single words that are too long and for a last line that took the rest.
    QRect box(left, piece.box.top(), piece.box.right() - left - 1, high);
    for (qsizetype i = 0; i < words.lines.size(); ++i) {
        QFont used = font();
        used.setBold(i < words.bold);
        painter.setFont(used);
        painter.drawText(box, Qt::AlignVCenter, QFontMetrics(used).elidedText(words.lines[i], Qt::ElideRight, box.width()));
        box.translate(0, high);
    }
}
