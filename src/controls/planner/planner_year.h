// Twelve months at a glance, each day in the colour of its item.
#pragma once

#include "controls/planner/planner_view.h"

class PlannerYear : public PlannerView {
public:
    explicit PlannerYear(QWidget* parent = nullptr);

    QRect timeBox(const QDateTime& time) override;
    QSize sizeHint() const override { return {620, 360}; }

protected:
    void place() override;
    QDateTime timeAt(QPoint position) override;
    void moveCursor(int key) override;
    bool shows(QDate day) const override { return monthOf(day) >= 0; }

    void paintEvent(QPaintEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    static constexpr int columns = 4, rows = 3, months = columns * rows;

    QDate first() const; // of the months that are shown: this one and what follows, or a later or earlier twelve
    int monthOf(QDate day) const;
    QRect monthBox(int month) const;
    QRect dayBox(QDate day) const;
    void paintMonth(QPainter& painter, int month);

    int m_wheel = 0;
};
