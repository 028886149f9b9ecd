/*
 * Works out the colours of a planner item from what it has set, and paints its box and the arrows
 * with them. drawBox() takes the stripe and the frame from accentOf() and softens the body with
 * mix(). Both painting functions save and restore the painter, so pen, clip and render hints stay
 * as the caller had them.
 */
#include "controls/planner/planner_look.h"

#include "controls/planner/planner_item.h"

#include <QPainter>
#include <QPainterPath>

namespace planner::look {

// A share of 0 gives color, a share of 1 gives with. The 0.5 rounds: black mixed with white at
// 0.78 gives 198.9, thus 199. Alpha is not carried over.
QColor mix(const QColor& color, const QColor& with, double share) {
    const auto part = [share](int a, int b) { return int(a + (b - a) * share + 0.5); };
    return QColor(part(color.red(), with.red()), part(color.green(), with.green()), part(color.blue(), with.blue()));
}

QColor accentOf(const PlannerItem& item) {
    if (item.accent.isValid()) return item.accent;
    if (!item.color.isValid()) return blue;
    if (item.color.lightness() <= 170) return item.color;
    return QColor::fromHsl(item.color.hslHue(), item.color.hslSaturation() * 3 / 4,
                           145); // the same colour, but to be seen
}

void drawBox(QPainter& painter, const PlannerItem& item, const QRect& box, State state) {
    // An invalid color is not equal to white, so an item without a colour still gets a box, in
    // blue.
    const bool wordsOnly = item.color == Qt::white && !item.accent.isValid();
    if (wordsOnly && state == Plain) return;
    const QColor accent = wordsOnly ? blue : accentOf(item);
    QColor body = wordsOnly || !item.color.isValid() || item.color == Qt::white ? accent : item.color;
    if (state == Selected && item.selectedColor.isValid()) body = item.selectedColor;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath shape;
    shape.addRoundedRect(QRectF(box), 3, 3);
    painter.fillPath(shape, mix(body, Qt::white, state == Plain ? 0.78 : state == Hovered ? 0.66 : 0.5));
    if (!wordsOnly) {
        painter.setClipPath(shape, Qt::IntersectClip);
        painter.fillRect(QRect(box.left(), box.top(), 4, box.height()), accent);
    }
    if (state == Selected) {
        // The box below shrinks by half of this pen's width on each side, so the stroke stays
        // inside the clip that is still set.
        painter.setPen(QPen(mix(accent, Qt::black, 0.15), 1.4));
        painter.drawRoundedRect(QRectF(box).adjusted(0.7, 0.7, -0.7, -0.7), 3, 3);
    }
    painter.restore();
}

void drawArrow(QPainter& painter, const QRect& box, int direction, const QColor& color) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(color, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF middle = QRectF(box).center(), back(-2.5 * direction, 4);
    const QPointF tip(middle.x() + 2 * direction, middle.y());
    painter.drawPolyline(QPolygonF{{tip.x() + back.x() * 1.6, tip.y() - back.y()}, tip, {tip.x() + back.x() * 1.6, tip.y() + back.y()}});
    painter.restore();
}

} // namespace planner::look
