#pragma once

#include <QHeaderView>

// The captions of a list, in two lines where its columns need the room. The arrow of the sorted column stands beside its
// caption, however wide the column is.
class GridHeader : public QHeaderView {
public:
    explicit GridHeader(QWidget* parent);
    int captionWidth(int column, bool folded) const; // with its arrow
    void setFolded(bool folded);
    bool isFolded() const { return folded_; }
    QSize sizeHint() const override;
    void paintCaption(QPainter& painter, const QRect& place, int column) const { paintSection(&painter, place, column); }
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
    QString caption(int column, bool folded) const; // in its lines
    int textWidth(int column, bool folded) const;

    bool pressed_ = false, folded_ = false;
};
