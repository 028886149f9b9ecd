// One day or one week by quarter hours.
#pragma once

#include "controls/planner/planner_view.h"

class PlannerDays : public PlannerView {
    Q_OBJECT

public:
    enum Span { OneDay = 1, OneWeek = 7 };
    explicit PlannerDays(Span span, QWidget* parent = nullptr);

    QDate firstDay() const { return m_span == OneWeek ? weekStart(date()) : date(); }
    QDate lastDay() const { return firstDay().addDays(m_span - 1); }
    static void followWorkday(); // the user has changed his settings: all open ones show it
    void scrollTo(QTime time);
    void openWorkday(); // where the user begins to work, or at the first item, as he has set it
    QRect timeBox(const QDateTime& time) override;
    QSize sizeHint() const override { return {m_span == OneWeek ? 760 : 520, 520}; }

protected:
    void place() override;
    QPoint origin() const override;
    QRect body() const override;
    QDateTime timeAt(QPoint position) override;
    void moveCursor(int key) override;
    void showTime() override;
    void showItems() override;
    QRect wordsBox(const Piece& piece) const override;
    bool shows(QDate day) const override { return day >= firstDay() && day <= lastDay(); }

    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    int headHeight() const;
    int left(int column); // in body coordinates; a busy day is wider than the others
    int top(QTime time) const { return QTime(0, 0).secsTo(time) / 60 * quarterHeight / 15; }
    QRect seenBox(const Piece& piece) const;
    QRect browseButton(int direction) const;
    void paintHead(QPainter& painter);
    void paintRaster(QPainter& painter);
    void paintPiece(QPainter& painter, const Piece& piece);
    void paintNow(QPainter& painter);
    void setScrollRange();
    void readWorkday();

    static constexpr int quarterHeight = 14; // pixels of a quarter hour

    Span m_span;
    std::vector<int> m_lanes;   // of each day: how many items lie side by side
    int m_workStart, m_workEnd; // hours of this workstation's user
    bool m_opensAtFirstItem;    // of a day or week, not where he begins to work
    QDate m_opened;             // there
    bool m_sized = false;
};
