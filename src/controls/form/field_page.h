#pragma once

#include "controls/form/field_grid.h"

#include <array>

// The groups of a page, below one another; or side by side, where that many would be too high for the screen.
class FieldPage : public QLayout {
public:
    explicit FieldPage(QWidget* widget);
    ~FieldPage() override;

    FieldGrid* addGroup(QWidget* group);
    void add(QWidget* widget);
    void arrange();               // when the groups are filled, and again after one was added
    void setSideBySide(int room); // the height that there is; a group that needs more on its own is halved

    // The columns that the groups share, those at the left and those at the right, with the groups of other pages.
    using Halves = std::array<FieldColumns, 2>;
    void include(Halves& halves);
    void setColumns(Halves halves);

    void addItem(QLayoutItem* item) override { items_.append(item); }
    int count() const override { return int(items_.size()); }
    QLayoutItem* itemAt(int index) const override { return items_.value(index); }
    QLayoutItem* takeAt(int index) override { return index < items_.size() ? items_.takeAt(index) : nullptr; }
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal | Qt::Vertical; }
    QSize sizeHint() const override { return knownSize(false); }
    QSize minimumSize() const override { return knownSize(true); }
    void invalidate() override;
    void setGeometry(const QRect& rect) override;

private:
    enum Side { Whole, Left, Right };
    using Place = std::function<void(QLayoutItem* item, Side side, int top, int height)>;
    int stack(bool minimum, int spare, const Place& place) const; // the height that all take
    QSize size(bool minimum) const;
    QSize knownSize(bool minimum) const;
    Side sideOf(const QLayoutItem* item) const;
    void split();

    QList<QLayoutItem*> items_;
    QList<const QLayoutItem*> right_, pairs_; // at the right; lists that stand beside one another
    Halves own_;                              // as its own groups need them
    bool sideBySide_ = false;
    struct Known {
        int at = -1;
        QSize size;
    };
    mutable Known known_[2];
};
