#pragma once

#include <QScrollArea>

// Asks for all the room that its content wants and scrolls only when it doesn't get it.
class FittingScrollArea : public QScrollArea {
public:
    explicit FittingScrollArea(QWidget* content) {
        setWidgetResizable(true);
        setFrameShape(QFrame::NoFrame);
        setFocusPolicy(Qt::NoFocus); // Tab goes from field to field
        setWidget(content);
    }
    QSize sizeHint() const override { return widget()->sizeHint(); }
    QSize minimumSizeHint() const override { return QScrollArea::minimumSizeHint().boundedTo(sizeHint()); } // one line may do
};
