/*
 * Draws twelve small calendars that fill the viewport and maps between days and their cells. The
 * geometry comes from the viewport size and the chosen date: first() gives the first month shown,
 * monthBox() a month's place and dayBox() the cell of a day. Placing, painting and hit testing all
 * go through dayBox(), so they can't disagree.
 */
#include "controls/planner/planner_year.h"

#include "controls/planner/planner_look.h"
#include "core/house_locale.h"

#include <QPainter>
#include <QWheelEvent>

using namespace planner;

namespace {

constexpr int weeks = 6, columnGap = 14, rowGap = 6;

int monthsBetween(QDate from, QDate to) { return (to.year() - from.year()) * 12 + to.month() - from.month(); }

} // namespace

PlannerYear::PlannerYear(QWidget* parent) : PlannerView(parent) {
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setMinimumSize(520, 280);
}

QDate PlannerYear::first() const {
    const QDate today = QDate::currentDate(), begin(today.year(), today.month(), 1);
    const int away = monthsBetween(begin, date());
    // The twelve months are counted in whole blocks from the current month, rounded down for
    // earlier dates too: 13 months ahead gives 12, and 1 month back gives (-1 - 11) / 12 * 12 =
    // -12.
    return begin.addMonths((away >= 0 ? away : away - months + 1) / months * months);
}

int PlannerYear::monthOf(QDate day) const {
    const int month = monthsBetween(first(), day);
    return month >= 0 && month < months ? month : -1;
}

QRect PlannerYear::monthBox(int month) const {
    // The gap is added before dividing, as the last column and row need none: 620 wide gives steps
    // of 634 / 4 = 158 and boxes of 144.
    const int width = (viewport()->width() + columnGap) / columns, height = (viewport()->height() + rowGap) / rows;
    return {month % columns * width, month / columns * height, width - columnGap, height - rowGap};
}

QRect PlannerYear::dayBox(QDate day) const { // below the month's name
    const int month = monthOf(day);
    if (month < 0) return {};
    const QRect box = monthBox(month);
    // Weeks begin on Sunday, column 0. If the 1st is a Wednesday, its week starts 3 days earlier,
    // so the 5th is 7 days on and falls in row 1.
    const int row = int(weekStart(QDate(day.year(), day.month(), 1)).daysTo(day)) / 7, column = day.dayOfWeek() % 7;
    // One line for the name and six for the weeks, set from the bottom up, so what the division
    // leaves over goes to the name.
    const int high = box.height() / (weeks + 1), top = box.bottom() + 1 - high * weeks;
    return QRect(QPoint(box.left() + column * box.width() / 7, top + row * high),
                 QPoint(box.left() + (column + 1) * box.width() / 7 - 2, top + (row + 1) * high - 2));
}

void PlannerYear::place() {
    // Days outside the twelve months have an empty box, so their items are left out.
    for (int i = 0; i < int(items().size()); ++i)
        if (const QRect box = dayBox(items()[i].start.date()); !box.isEmpty()) m_pieces.push_back({i, box});
}

QRect PlannerYear::timeBox(const QDateTime& time) { return dayBox(time.date()); }

QDateTime PlannerYear::timeAt(QPoint position) {
    for (QDate day = first(), end = day.addMonths(months); day < end; day = day.addDays(1))
        if (dayBox(day).contains(position)) return day.startOfDay();
    return {};
}

void PlannerYear::moveCursor(int key) {
    if (key == Qt::Key_PageUp || key == Qt::Key_PageDown)
        choose(date().addMonths(key == Qt::Key_PageUp ? -1 : 1).startOfDay()); // the months shown stay
    else
        PlannerView::moveCursor(key);
}

void PlannerYear::wheelEvent(QWheelEvent* event) {
    // Fine wheels send less than the 120 of a notch, so the rest is carried over: three steps of
    // 50 go back one year and leave 30.
    m_wheel += event->angleDelta().y();
    if (const int years = m_wheel / 120) browse(date().addMonths(-years * months));
    m_wheel %= 120;
}

void PlannerYear::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(viewport()->rect(), look::page);
    for (const Piece& piece : pieces()) {
        const PlannerItem& item = items()[piece.item];
        painter.setPen(Qt::NoPen);
        painter.setBrush(item.color);
        const double round = item.scheduled || item.filled ? piece.box.height() / 2.0 : 2; // places that somebody has are round
        painter.drawRoundedRect(piece.box, round, round);
    }
    for (int month = 0; month < months; ++month) paintMonth(painter, month);
}

void PlannerYear::paintMonth(QPainter& painter, int month) {
    const QDate begin = first().addMonths(month), today = QDate::currentDate();
    const QRect box = monthBox(month);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(look::text);
    painter.drawText(QRect(box.left(), box.top(), box.width(), box.height() / (weeks + 1)), Qt::AlignCenter,
                     houseLocale.toString(begin, "MMMM yyyy"));
    for (QDate day = begin; day.month() == begin.month(); day = day.addDays(1)) {
        const QRect cell = dayBox(day);
        const bool isChosen = day == date() && hasFocus();
        if (isChosen || day == today) {
            painter.setPen(QPen(isChosen ? look::text : look::blue, 1.4));
            painter.setBrush(Qt::NoBrush);
            painter.drawRoundedRect(QRectF(cell).adjusted(0.5, 0.5, -0.5, -0.5), 2, 2);
        }
        painter.setFont(day == today ? bold : font());
        painter.setPen(firstItemOn(day) >= 0 ? look::text : day < today ? look::faint : look::quiet);
        painter.drawText(cell, Qt::AlignCenter, QString::number(day.day()));
    }
}
