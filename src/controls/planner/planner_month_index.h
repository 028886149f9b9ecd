// A small month to pick a day from.
#pragma once

#include <QDate>
#include <QSet>
#include <QWidget>

class PlannerMonthIndex : public QWidget {
    Q_OBJECT

public:
    explicit PlannerMonthIndex(QWidget* parent = nullptr);

    QDate date() const { return m_date; }
    void setDate(QDate day); // emits nothing
    void setBoldDays(const QSet<QDate>& days);
    QDate firstShown() const;
    QDate lastShown() const { return firstShown().addDays(41); }

    QSize sizeHint() const override { return {210, 190}; }
    QSize minimumSizeHint() const override { return {168, 160}; }

Q_SIGNALS:
    void daySelected(QDate day);  // by the user
    void monthChanged(QDate day); // likewise, after the same day of another month has been chosen

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    QRect cell(int index) const;
    int indexAt(QPoint position) const;
    void choose(QDate day);
    void browse(int months);

    QDate m_date;
    QSet<QDate> m_bold;
    int m_hovered = -1, m_wheel = 0;
};
