// The colours and strokes that the planner widgets share.
#pragma once

#include "controls/house_style.h"

#include <QColor>

class QPainter;
class QRect;
struct PlannerItem;

namespace planner::look {

using house::blue, house::line, house::quiet, house::text;
inline const QColor faint("#6b7680"), halfLine("#eef1f4"), page("#ffffff"), side("#f6f8fa"), weekend("#fafbfc");
inline const QColor chosen = house::selection, now("#2e9e4f");

enum State { Plain, Hovered, Selected };

QColor mix(const QColor& color, const QColor& with, double share);
QColor accentOf(const PlannerItem& item);
// The box of an item without its words; an item that goes on at an edge is cut straight there.
void drawBox(QPainter& painter, const PlannerItem& item, const QRect& box, State state);
// A small triangle that points to a side: -1 left, 1 right.
void drawArrow(QPainter& painter, const QRect& box, int direction, const QColor& color);

} // namespace planner::look
