/*
 * Draws twelve months and lets a range of days be chosen by mouse and keys. The scroll bar's value
 * is the number of quarters from firstYear_ to the top row, and monthAt derives the months from
 * it. Painting and hit testing share monthRect and cell, so what is drawn is also what is clicked.
 * Choices by the user end in choose, which emits rangeChanged; SetRange stays silent.
 */
#include "controls/dates/year_calendar.h"

#include "controls/house_style.h"
#include "core/house_locale.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QToolTip>
#include <QWheelEvent>

static constexpr int quarterWidth = 24, scrollWidth = 12, headerHeight = 20, gap = 10;

TYearCalendar::TYearCalendar(QWidget* parent)
    : QWidget(parent), start_(QDate::currentDate()), end_(start_), scroll_(new QScrollBar(Qt::Vertical, this)) {
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    scroll_->setPageStep(4);
    connect(scroll_, &QScrollBar::valueChanged, this, [this] { update(); });
    // Quarter 5 from 1950 reads "Quarter 2, 1951".
    connect(scroll_, &QScrollBar::sliderMoved, this, [this](int quarter) { // while its thumb is dragged
        QToolTip::showText(QCursor::pos(), QString(" Quarter %1, %2 ").arg(quarter % 4 + 1).arg(firstYear_ + quarter / 4));
    });
    // The years come first: the scroll bar confines a value to its range, and ShowDate relies on
    // that range and on firstYear_.
    SetYears(1950, 2049);
    ShowDate(start_);
}

void TYearCalendar::SetYears(int first, int last) {
    firstYear_ = first;
    // At the highest value the last year's first quarter is on top, so its December closes the
    // page.
    scroll_->setRange(0, (last - first) * 4);
}

void TYearCalendar::ShowDate(const QDate& date) {
    // The 2 taken off leaves two quarters above. May 1952 with firstYear_ 1950 gives 8 + 1 - 2 =
    // 7, so the top row is the last quarter of 1951. Near either end of the years the scroll bar
    // limits the value, and the date stands in another row.
    scroll_->setValue((date.year() - firstYear_) * 4 + (date.month() - 1) / 3 - 2);
    // An unchanged scroll value sends no signal, yet SetRange needs its new range painted.
    update();
}

void TYearCalendar::SetRange(const QDate& start, const QDate& end) {
    start_ = std::min(start, end);
    end_ = std::max(start, end);
    movesStart_ = false;
    ShowDate(start_);
}

// Expects start not after end; callers put them in order.
void TYearCalendar::choose(QDate start, QDate end) {
    start_ = start;
    end_ = end;
    movesStart_ = false;
    update();
    Q_EMIT rangeChanged();
}

// --- Geometry

QDate TYearCalendar::monthAt(int index) const { return QDate(firstYear_, 1, 1).addMonths(3 * scroll_->value() + index); }

// At 560 by 520 a month is (560 - 24 - 12 - 30) / 3 = 164 wide and (520 - 30) / 4 = 122 high;
// index 4 then begins at x 208, y 132.
QRect TYearCalendar::monthRect(int index) const {
    const int width = (this->width() - quarterWidth - scrollWidth - 3 * gap) / 3, height = (this->height() - 3 * gap) / 4;
    return {quarterWidth + gap + index % 3 * (width + gap), index / 3 * (height + gap), width, height};
}

QRect TYearCalendar::cell(const QRect& month, int row, int column) const { // row 0: the days of the week
    // Seven rows: one for the weekday letters and six for the weeks that a month can touch.
    const int height = (month.height() - headerHeight) / 7, width = month.width() / 7;
    return {month.x() + column * width, month.y() + headerHeight + row * height, width, height};
}

// Invalid between the months, on their headings and on cells without a day.
QDate TYearCalendar::dateAt(const QPoint& point) const {
    for (int index = 0; index < 12; ++index) {
        const QRect month = monthRect(index);
        if (!month.contains(point)) continue;
        const QDate first = monthAt(index);
        // Empty cells before the first. A month beginning on a Saturday has 6, which puts its
        // second day at place 7: row 2, column 0.
        const int before = first.dayOfWeek() % 7;
        for (int day = 1; day <= first.daysInMonth(); ++day)
            if (cell(month, 1 + (day - 1 + before) / 7, (day - 1 + before) % 7).contains(point)) return first.addDays(day - 1);
    }
    return {};
}

void TYearCalendar::resizeEvent(QResizeEvent*) { scroll_->setGeometry(width() - scrollWidth, 0, scrollWidth, height()); }

void TYearCalendar::paintEvent(QPaintEvent*) {
    const QDate today = QDate::currentDate();
    QPainter painter(this);
    QFont small = font(), bold = font();
    small.setPixelSize(11);
    bold.setBold(true);
    for (int index = 0; index < 12; ++index) {
        const QDate first = monthAt(index);
        const QRect month = monthRect(index);
        if (index % 3 == 0) { // the quarter reads upwards beside its row
            painter.save();
            painter.fillRect(0, month.y(), quarterWidth, month.height(), QColor(0xf6, 0xf8, 0xfa));
            // With the origin at the bottom left and a quarter turn back, x runs up the window;
            // hence the rectangle below is as wide as the month is high.
            painter.translate(0, month.bottom());
            painter.rotate(-90);
            painter.setFont(small);
            painter.setPen(house::blue);
            painter.drawText(QRect(0, 0, month.height(), quarterWidth), Qt::AlignCenter,
                             QString("Quarter %1, %2").arg((first.month() - 1) / 3 + 1).arg(first.year()));
            painter.restore();
        }
        painter.setFont(bold);
        painter.setPen(house::blue);
        painter.drawText(QRect(month.x(), month.y(), month.width(), headerHeight), Qt::AlignCenter,
                         houseLocale.toString(first, "MMMM yyyy"));
        painter.setFont(small);
        painter.setPen(house::quiet);
        for (int column = 0; column < 7; ++column)
            painter.drawText(cell(month, 0, column), Qt::AlignCenter, QString("SMTWTFS").mid(column, 1));
        const int before = first.dayOfWeek() % 7;
        for (int day = 1; day <= first.daysInMonth(); ++day) {
            const QDate date = first.addDays(day - 1);
            const QRect place = cell(month, 1 + (day - 1 + before) / 7, (day - 1 + before) % 7);
            const bool chosen = date >= start_ && date <= end_;
            if (chosen) painter.fillRect(place, house::blue);
            painter.setPen(chosen ? Qt::white : house::text);
            painter.drawText(place, Qt::AlignCenter, QString::number(day));
            // Today's frame comes last, so that it also shows on a chosen day.
            if (date != today) continue;
            painter.setPen(house::missing);
            painter.drawRect(place.adjusted(0, 0, -1, -1));
        }
    }
}

// --- Mouse and keys

void TYearCalendar::mousePressEvent(QMouseEvent* event) {
    for (int index = 0; index < 12; ++index) {
        const QRect month = monthRect(index);
        const QDate first = monthAt(index);
        if (QRect(month.x(), month.y(), month.width(), headerHeight).contains(event->pos()))
            return choose(first, first.addMonths(1).addDays(-1));
        if (index % 3 == 0 && QRect(0, month.y(), quarterWidth, month.height()).contains(event->pos()))
            return choose(first, first.addMonths(3).addDays(-1));
    }
    const QDate date = dateAt(event->pos());
    if (!date.isValid()) return;
    const bool right = event->button() == Qt::RightButton;
    // With 10 to 20 chosen, the 15th gives 10 to 15 either way. The 5th gives 5 to 20 with Shift,
    // but 5 to 10 with the right button.
    if (!right && !(event->modifiers() & Qt::ShiftModifier))
        choose(date, date);
    else if (date > start_)
        choose(start_, date);
    else
        choose(date, right ? start_ : end_);
}

// The first click of the pair has already chosen the single day, so rangeChanged is emitted for
// both. A Wednesday the 15th gives the 12th to the 18th.
void TYearCalendar::mouseDoubleClickEvent(QMouseEvent* event) {
    const QDate date = dateAt(event->pos());
    if (!date.isValid()) return;
    const QDate sunday = date.addDays(-(date.dayOfWeek() % 7));
    choose(sunday, sunday.addDays(6));
}

// One quarter for each event, however far the wheel was turned.
void TYearCalendar::wheelEvent(QWheelEvent* event) { scroll_->setValue(scroll_->value() + (event->angleDelta().y() < 0 ? 1 : -1)); }

void TYearCalendar::keyPressEvent(QKeyEvent* event) {
    const int days = event->key() == Qt::Key_Left    ? -1
                     : event->key() == Qt::Key_Right ? 1
                     : event->key() == Qt::Key_Up    ? -7
                     : event->key() == Qt::Key_Down  ? 7
                                                     : 0;
    if (!days) return QWidget::keyPressEvent(event);
    const bool extend = event->modifiers() & Qt::ShiftModifier;
    // Without Shift both ends become the day next to start_. With Shift one end moves and the
    // other holds: from the 10th alone, Left gives 9 to 10 and Left again 8 to 10, because
    // movesStart_ now names the start as the moving end.
    const QDate date = (extend && !movesStart_ ? end_ : start_).addDays(days), other = !extend ? date : movesStart_ ? end_ : start_;
    choose(std::min(date, other), std::max(date, other));
    // Set after choose, which resets it. Once the moving end meets or passes the other, the next
    // step moves the end of the range.
    movesStart_ = date < other;
    if (date < monthAt(0) || date >= monthAt(0).addMonths(12)) ShowDate(date);
}
