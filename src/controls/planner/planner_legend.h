// What stands around a planner: the legend of its colours and signs, and the buttons from entry to entry of a planner.
#pragma once

#include "controls/planner/planner_item.h"

#include <QWidget>

class PlannerView;
class QBoxLayout;
class QToolButton;

class PlannerLegend : public QWidget {
public:
    explicit PlannerLegend(Qt::Orientation direction, const QString& title = "Legend");

    void add(PlannerMark mark, const QString& text);
    void add(const QColor& color, const QString& text, const QIcon& sign = {});

private:
    QBoxLayout* m_entries;
};

// First, previous, next and last day that has something; Alt+P and Alt+N.
class PlannerJumps : public QWidget {
    Q_OBJECT

public:
    explicit PlannerJumps(PlannerView& planner, bool withToday = true);
    void setItemName(const QString& name); // "available" gives "Next available day"

Q_SIGNALS:
    void jumped(QDate day);

private:
    std::vector<QToolButton*> m_buttons;
};
