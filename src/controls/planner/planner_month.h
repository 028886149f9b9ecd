// A month with the items of each day.
#pragma once

#include "controls/planner/planner_view.h"

class PlannerMonth : public PlannerView {
    Q_OBJECT

public:
    explicit PlannerMonth(QWidget* parent = nullptr);

    bool print(const QString& jobName); // on a page of the default printer
    QRect timeBox(const QDateTime& time) override;
    QSize sizeHint() const override { return {700, 520}; }

protected:
    void place() override;
    QDateTime timeAt(QPoint position) override;
    bool shows(QDate day) const override { return day.year() == date().year() && day.month() == date().month(); }

    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    static constexpr int titleHeight = 34, namesHeight = 24, numberHeight = 21, weekWidth = 30;

    struct More {
        QRect box;
        std::vector<int> day; // all its items
        int count;
    };
    struct Words {
        QStringList lines;
        qsizetype bold = 0;    // so many of them are the caption
        bool wholeDay = false; // the only item of its day, which colours all of it
    };

    QSize area() const;
    QDate firstShown() const;
    int weeks() const;
    QRect cell(int index);
    void paint(QPainter& painter, bool forPrint);
    void paintHead(QPainter& painter, bool forPrint);
    void paintDay(QPainter& painter, int index, bool forPrint);
    void paintPiece(QPainter& painter, const Piece& piece, const Words& words, bool forPrint);
    void placeWeeks(const std::vector<std::vector<int>>& days);
    void placeDay(int index, const std::vector<int>& day);
    void paintWholeDay(QPainter& painter, const Piece& piece, bool forPrint);
    void paintNumber(QPainter& painter, int index);
    Words wrapped(const PlannerItem& item, int width) const;
    int wordsLeft(const PlannerItem& item) const; // where they start in the item's box
    void listDay(const std::vector<int>& day, QPoint position);
    int lineHeight() const;

    QSize m_page;                // while printing
    std::vector<int> m_weekTops; // and the end of the last one
    std::vector<More> m_more;
    std::vector<Words> m_lines; // of each piece
    int m_wheel = 0;
};
