#include "shell/figures/gauges.h"

#include "controls/house_style.h"
#include "core/money.h"

#include <QLocale>
#include <QPainter>
#include <QtMath>

namespace {

const QColor low(0xe2, 0x86, 0x86), lowEnd(0xf3, 0xc4, 0xc4), good(0x7c, 0xbf, 0x96), goodEnd(0xb4, 0xdf, 0xc3);
const QColor groove(0xec, 0xef, 0xf2);

void write(QPainter& painter, const QRectF& where, int size, const QColor& colour, const QString& text, bool bold = false,
           int align = Qt::AlignCenter) {
    QFont font = painter.font();
    font.setPixelSize(size);
    font.setBold(bold);
    painter.setFont(font);
    painter.setPen(colour);
    painter.drawText(where, align | Qt::TextWordWrap, text);
}

QString number(double value, int decimals) { return QLocale::c().toString(value, 'f', decimals); }
QString valueText(const Figure& figure, const GaugeScale& scale) { // a whole number without decimals
    return number(figure.value, figure.value == qFloor(figure.value) ? 0 : scale.decimals);
}
int decimalsUpTo(double end) { return end >= 1000 ? 0 : end >= 100 ? 1 : 2; }

} // namespace

GaugeScale LineScale(const Figure& figure) {
    const double end = qMax(1.0, qMax(figure.high, figure.value));
    return {end, qRound64(end * 1000) / 10000.0, decimalsUpTo(end)};
}

GaugeScale CircleScale(const Figure& figure) {
    const double end = qRound(qMax(2.0, qMax(figure.high, figure.value)));
    return {end, end >= 10 ? end / 10 : 1, decimalsUpTo(end)};
}

void TFigureGauge::SetFigure(const Figure& figure) {
    figure_ = figure;
    const auto amount = [](double value) { return QORFormatCurr(Currency::from(value)); };
    setToolTip(QString("%1 / Value = %2 / Average = %3").arg(figure.caption, amount(figure.value), amount(figure.average)));
    update();
}

void TLineGauge::paintEvent(QPaintEvent*) {
    const GaugeScale scale = LineScale(figure_);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF track(width() / 2.0 - 15, 30, 30, height() - 76);
    const auto at = [&](double value) { return track.bottom() - track.height() * qBound(0.0, value / scale.end, 1.0); };

    painter.setPen(Qt::NoPen);
    painter.setBrush(groove);
    painter.drawRoundedRect(track, 4, 4);
    const bool below = figure_.value < figure_.average;
    QLinearGradient fill(0, track.top(), 0, track.bottom());
    fill.setColorAt(0, below ? low : good);
    fill.setColorAt(1, below ? lowEnd : goodEnd);
    painter.setBrush(fill);
    if (figure_.value > 0) painter.drawRoundedRect(QRectF(QPointF(track.left(), at(figure_.value)), track.bottomRight()), 4, 4);

    painter.setPen(QPen(house::line, 1));
    for (double tick = 0; tick <= scale.end + scale.step / 2; tick += scale.step)
        painter.drawLine(QPointF(track.right() + 4, at(tick)), QPointF(track.right() + 8, at(tick)));
    painter.setPen(QPen(house::text, 2));
    painter.drawLine(QPointF(track.left() - 5, at(figure_.average)), QPointF(track.right() + 5, at(figure_.average)));

    write(painter, QRectF(0, 4, width(), 22), 15, house::text, valueText(figure_, scale), true);
    write(painter, QRectF(0, track.bottom() + 8, width(), 36), 11, house::quiet, figure_.caption, false, Qt::AlignHCenter | Qt::AlignTop);
}

void TCircleGauge::paintEvent(QPaintEvent*) {
    const GaugeScale scale = CircleScale(figure_);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const double size = qMin(width() - 20.0, height() - 44.0);
    const QRectF dial((width() - size) / 2, 8, size, size);
    constexpr double start = 225, sweep = 270; // degrees, clockwise from lower left
    const auto angle = [&](double value) { return start - sweep * qBound(0.0, value / scale.end, 1.0); };
    const auto arc = [&](double from, double to, const QColor& colour) {
        painter.setPen(QPen(colour, 13, Qt::SolidLine, Qt::FlatCap));
        painter.drawArc(dial.adjusted(8, 8, -8, -8), qRound(angle(to) * 16), qRound((angle(from) - angle(to)) * 16));
    };
    arc(0, figure_.average, lowEnd);
    arc(figure_.average, scale.end, good);

    const QPointF centre = dial.center();
    const auto point = [&](double value, double radius) {
        const double radians = qDegreesToRadians(angle(value));
        return centre + QPointF(std::cos(radians), -std::sin(radians)) * radius;
    };
    painter.setPen(QPen(Qt::white, 1.5));
    for (double tick = scale.step; tick < scale.end; tick += scale.step)
        painter.drawLine(point(tick, size / 2 - 14.5), point(tick, size / 2 - 1.5));
    painter.setPen(QPen(house::text, 3, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(point(figure_.value, size / 2 - 44), point(figure_.value, size / 2 - 18));

    write(painter, dial, 21, house::text, valueText(figure_, scale), true);
    write(painter, QRectF(dial.left(), dial.bottom() - 26, size, 16), 10, house::quiet, QString("of ") + number(scale.end, 0));
    write(painter, QRectF(0, dial.bottom() + 4, width(), 32), 11, house::quiet, figure_.caption, false, Qt::AlignHCenter | Qt::AlignTop);
}
