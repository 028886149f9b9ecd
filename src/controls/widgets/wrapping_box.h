#pragma once

#include <QBoxLayout>

// A row that goes on below where the window is too narrow for it. What holds it gets the height of its lines.
class WrappingBox : public QBoxLayout {
public:
    // Who holds it: its own widget, if none is named.
    explicit WrappingBox(QWidget* widget, QWidget* holder = nullptr) : QBoxLayout(LeftToRight, widget), holder_(holder ? holder : widget) {}

    QSize minimumSize() const override;
    void setGeometry(const QRect& rect) override;

private:
    bool wraps() const { return direction() == LeftToRight; } // else it is a column like any other
    QList<QList<QLayoutItem*>> lines(int width) const;

    QWidget* holder_;
};
