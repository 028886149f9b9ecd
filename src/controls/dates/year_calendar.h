#pragma once

#include <QDate>
#include <QWidget>

class QScrollBar;

// Twelve months in four rows of quarters, on which a range of days is chosen. A click takes a day, with Shift or the
// right button the other end of the range; a double click the week; a month's name or a quarter's all of it.
class TYearCalendar : public QWidget {
    Q_OBJECT

public:
    explicit TYearCalendar(QWidget* parent = nullptr);

    QDate StartDate() const { return start_; }
    QDate EndDate() const { return end_; }
    void SetRange(const QDate& start, const QDate& end);
    void ShowDate(const QDate& date); // its quarter comes into the third row
    void SetYears(int first, int last);
    QSize sizeHint() const override { return {560, 520}; }

Q_SIGNALS:
    void rangeChanged();

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    QDate monthAt(int index) const; // the first of the month in this place, 0 to 11
    QRect monthRect(int index) const;
    QRect cell(const QRect& month, int row, int column) const;
    QDate dateAt(const QPoint& point) const;
    void choose(QDate start, QDate end);

    QDate start_, end_;
    bool movesStart_ = false; // by the arrows, with Shift
    QScrollBar* scroll_;      // counts quarters
    int firstYear_ = 1950;
};
