#include "controls/planner/planner_month_index.h"

#include "controls/planner/planner_look.h"
#include "controls/planner/planner_view.h"
#include "core/house_locale.h"

#include <QMouseEvent>
#include <QPainter>

using namespace planner;

namespace {

constexpr int headHeight = 28, namesHeight = 20, rows = 6;

} // namespace

PlannerMonthIndex::PlannerMonthIndex(QWidget* parent) : QWidget(parent), m_date(QDate::currentDate()) {
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void PlannerMonthIndex::setDate(QDate day) {
    if (!day.isValid()) return;
    m_date = day;
    update();
}

void PlannerMonthIndex::setBoldDays(const QSet<QDate>& days) {
    m_bold = days;
    update();
}

QDate PlannerMonthIndex::firstShown() const { return PlannerView::weekStart(QDate(m_date.year(), m_date.month(), 1)); }

QRect PlannerMonthIndex::cell(int index) const {
    const int column = index % 7, row = index / 7, top = headHeight + namesHeight, high = height() - top;
    return QRect(QPoint(column * width() / 7, top + row * high / rows),
                 QPoint((column + 1) * width() / 7 - 1, top + (row + 1) * high / rows - 1));
}

int PlannerMonthIndex::indexAt(QPoint position) const {
    for (int index = 0; index < rows * 7; ++index)
        if (cell(index).contains(position)) return index;
    return -1;
}

void PlannerMonthIndex::choose(QDate day) {
    const bool otherMonth = day.month() != m_date.month() || day.year() != m_date.year();
    setDate(day);
    if (otherMonth) Q_EMIT monthChanged(day);
    Q_EMIT daySelected(day);
}

void PlannerMonthIndex::browse(int months) {
    setDate(m_date.addMonths(months));
    Q_EMIT monthChanged(m_date);
}

void PlannerMonthIndex::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint at = event->position().toPoint();
    if (at.y() < headHeight) {
        if (at.x() < 32) browse(-1);
        if (at.x() > width() - 32) browse(1);
    } else if (const int index = indexAt(at); index >= 0) {
        choose(firstShown().addDays(index));
    }
}

void PlannerMonthIndex::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->position().y() < headHeight) mousePressEvent(event); // an arrow, again
}

void PlannerMonthIndex::mouseMoveEvent(QMouseEvent* event) {
    m_hovered = indexAt(event->position().toPoint());
    update();
}

bool PlannerMonthIndex::event(QEvent* event) {
    if (event->type() == QEvent::Leave) m_hovered = -1;
    if (event->type() == QEvent::Leave || event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut) update();
    return QWidget::event(event);
}

void PlannerMonthIndex::wheelEvent(QWheelEvent* event) {
    m_wheel += event->angleDelta().y();
    if (const int months = m_wheel / 120) {
        m_wheel -= months * 120;
        browse(-months);
    }
    event->accept();
}

void PlannerMonthIndex::keyPressEvent(QKeyEvent* event) {
    if (event->modifiers() & ~Qt::KeypadModifier) return event->ignore();
    switch (event->key()) {
    case Qt::Key_Left: return choose(m_date.addDays(-1));
    case Qt::Key_Right: return choose(m_date.addDays(1));
    case Qt::Key_Up: return choose(m_date.addDays(-7));
    case Qt::Key_Down: return choose(m_date.addDays(7));
    case Qt::Key_Home: return choose(QDate(m_date.year(), m_date.month(), 1));
    case Qt::Key_End: return choose(QDate(m_date.year(), m_date.month(), m_date.daysInMonth()));
    case Qt::Key_PageUp: return browse(-1);
    case Qt::Key_PageDown: return browse(1);
    default: event->ignore();
    }
}

void PlannerMonthIndex::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const bool on = isEnabled();
    painter.fillRect(rect(), on ? look::page : look::side);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(on ? look::text : look::faint);
    painter.drawText(QRect(0, 0, width(), headHeight), Qt::AlignCenter, houseLocale.toString(m_date, "MMM yyyy"));
    look::drawArrow(painter, QRect(0, 0, 32, headHeight), -1, on ? look::blue : look::faint);
    look::drawArrow(painter, QRect(width() - 32, 0, 32, headHeight), 1, on ? look::blue : look::faint);
    painter.setFont(font());
    painter.setPen(on ? look::quiet : look::faint);
    for (int column = 0; column < 7; ++column) {
        const QRect day = cell(column);
        painter.drawText(QRect(day.left(), headHeight, day.width(), namesHeight), Qt::AlignCenter,
                         houseLocale.dayName(column ? column : 7).left(2));
    }
    const QDate first = firstShown(), today = QDate::currentDate();
    for (int index = 0; index < rows * 7; ++index) {
        const QDate day = first.addDays(index);
        const QRectF box = QRectF(cell(index)).adjusted(1.5, 1.5, -1.5, -1.5);
        const bool chosen = day == m_date && on;
        if (chosen || (index == m_hovered && on)) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(chosen ? look::blue : look::chosen);
            painter.drawRoundedRect(box, 4, 4);
        }
        const bool focused = chosen && hasFocus();
        if (day == today || focused) {
            painter.setPen(QPen(focused ? look::page : look::blue, 1.2));
            painter.setBrush(Qt::NoBrush);
            painter.drawRoundedRect(focused ? box.adjusted(2, 2, -2, -2) : box, 3, 3);
        }
        const bool inMonth = day.month() == m_date.month();
        painter.setFont(m_bold.contains(day) ? bold : font());
        painter.setPen(chosen ? look::page : inMonth && on ? look::text : look::faint);
        painter.drawText(cell(index), Qt::AlignCenter, QString::number(day.day()));
    }
}

#include "moc_planner_month_index.cpp"
