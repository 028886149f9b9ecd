#pragma once

#include <QWidget>

// One key figure against its range, with its average.
struct Figure {
    QString caption;
    double value = 0, high = 0, average = 0;
};

// Where the scales end and how they are divided. A value beyond the range stretches it.
struct GaugeScale {
    double end;
    double step;
    int decimals;
};
GaugeScale LineScale(const Figure& figure);
GaugeScale CircleScale(const Figure& figure);

class TFigureGauge : public QWidget {
public:
    using QWidget::QWidget;
    void SetFigure(const Figure& figure);
    const Figure& figure() const { return figure_; }

protected:
    Figure figure_;
};

class TLineGauge : public TFigureGauge { // a column that fills from below
public:
    using TFigureGauge::TFigureGauge;
    QSize sizeHint() const override { return {96, 260}; }

protected:
    void paintEvent(QPaintEvent*) override;
};

class TCircleGauge : public TFigureGauge { // a dial: red below the average, green above
public:
    using TFigureGauge::TFigureGauge;
    QSize sizeHint() const override { return {190, 200}; }

protected:
    void paintEvent(QPaintEvent*) override;
};
