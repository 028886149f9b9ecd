// The colours and strokes that the planner widgets share.
#pragma once

#include <QColor>

class QPainter;
class QRect;
struct PlannerItem;

namespace planner::look {

inline const QColor text("#1f2933"), quiet("#696969"), faint("#a6adb5"), line("#d9dee3"), halfLine("#eef1f4");
inline const QColor blue("#4a77a8"), page("#ffffff"), side("#f6f8fa"), weekend("#fafbfc"), chosen("#d6e6f5");
inline const QColor now("#2e9e4f");

enum State { Plain, Hovered, Selected };

QColor mix(const QColor& color, const QColor& with, double share);
QColor accentOf(const PlannerItem& item);
// The box of an item without its words; an item that goes on at an edge is cut straight there.
void drawBox(QPainter& painter, const PlannerItem& item, const QRect& box, State state);
// A small triangle that points to a side: -1 left, 1 right.
void drawArrow(QPainter& painter, const QRect& box, int direction, const QColor& color);

} // namespace planner::look
