#pragma once

#include <QHeaderView>

// The captions of a list. The arrow of the sorted column stands beside its caption, however wide the column is.
class GridHeader : public QHeaderView {
public:
    explicit GridHeader(QWidget* parent);
    int captionWidth(int column) const;         // with its arrow
    bool isPressed() const { return pressed_; } // what changes now, the user drags

protected:
    void mousePressEvent(QMouseEvent* event) override {
        pressed_ = true;
        QHeaderView::mousePressEvent(event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override {
        QHeaderView::mouseReleaseEvent(event);
        pressed_ = false;
    }
    bool isSorted(int column) const { return isSortIndicatorShown() && column == sortIndicatorSection(); }
    void paintSection(QPainter* painter, const QRect& rect, int column) const override;
    void initStyleOptionForIndex(QStyleOptionHeader* option, int column) const override;

private:
    bool pressed_ = false;
};
