/*
 * Lays a left-to-right box out in several lines. lines() shares the items out by their preferred
 * widths, setGeometry() places them line by line and then fixes the holder's height to what they
 * took. In other directions QBoxLayout does the work.
 */
#include "controls/widgets/wrapping_box.h"

#include "controls/house_style.h"

#include <QWidget>

#include <utility>

static bool stretches(const QLayoutItem* item) {
    return const_cast<QLayoutItem*>(item)->spacerItem() && item->expandingDirections() & Qt::Horizontal;
}

QList<QList<QLayoutItem*>> WrappingBox::lines(int width) const {
    QList<QList<QLayoutItem*>> lines(1);
    int left = 0;
    for (int i = 0; i < count(); ++i) {
        QLayoutItem* item = itemAt(i);
        if (item->isEmpty() && !item->spacerItem()) continue;
        const int own = item->sizeHint().width();
        // An item wider than the whole row still gets a line, as left is 0 there; a spacer stays
        // on the line before it.
        if (left && left + own > width && !item->spacerItem()) {
            lines.append(QList<QLayoutItem*>());
            left = 0;
        }
        lines.last().append(item);
        left += own + (item->spacerItem() ? 0 : spacing());
    }
    return lines;
}

QSize WrappingBox::minimumSize() const {
    if (!wraps()) return QBoxLayout::minimumSize();
    // Width and height grow separately, so the row may shrink until its widest item just fits.
    QSize widest(0, 0);
    for (int i = 0; i < count(); ++i)
        if (!itemAt(i)->isEmpty()) widest = widest.expandedTo(itemAt(i)->sizeHint());
    return widest.grownBy(contentsMargins());
}

void WrappingBox::setGeometry(const QRect& rect) {
    if (!wraps()) return QBoxLayout::setGeometry(rect);
    // Past QBoxLayout, whose own version would put the items into one row again.
    QLayout::setGeometry(rect);
    const QRect area = rect.marginsRemoved(contentsMargins());
    const int gap = std::min(spacing(), house::rowGap);
    int top = area.top();
    for (const QList<QLayoutItem*>& line : lines(area.width())) {
        // Starts one gap below zero because each item adds one behind it: three of 50 with spacing
        // 6 make -6 + 3 * 56 = 162.
        int height = 0, used = -spacing();
        for (const QLayoutItem* item : line) {
            height = std::max(height, item->sizeHint().height());
            used += item->sizeHint().width() + (const_cast<QLayoutItem*>(item)->spacerItem() ? 0 : spacing());
        }
        int left = area.left(), spare = std::max(0, area.width() - used);
        for (QLayoutItem* item : line) {
            const QSize own = item->sizeHint();
            // The first stretching spacer takes the whole spare width and leaves 0 for later ones.
            if (stretches(item)) left += std::exchange(spare, 0);
            if (!item->spacerItem())
                item->setGeometry({left, top + (height - own.height()) / 2, std::min(own.width(), area.width()), own.height()});
            left += own.width() + (item->spacerItem() ? 0 : spacing());
        }
        top += height + gap;
    }
    // The loop added a gap below the last line too, which is taken off here.
    const int height = top - gap - area.top() + contentsMargins().top() + contentsMargins().bottom();
    // A new height brings on another layout pass; the comparison lets that come to an end.
    if (holder_->minimumHeight() != height || holder_->maximumHeight() != height) holder_->setFixedHeight(height);
}
