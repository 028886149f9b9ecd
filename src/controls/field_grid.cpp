/*
 * Lays out the widgets of a group in rows of one or two columns. rows() is the heart of it:
 * measuring, caption widths and placing all work from the rows it builds anew on each call, so
 * they agree on what stands where. Captions are measured per group, can be merged into a common
 * width and are then set back on the fields.
 */
#include "controls/field_grid.h"

#include "controls/house_style.h"

#include <QWidget>

static TQORPanel* fieldOf(const QLayoutItem* item) {
    return item ? qobject_cast<TQORPanel*>(item->widget()) : nullptr;
}

// Anything that is not a field counts as ColBoth and so takes a full row.
static TQORPanel::Column columnOf(const QLayoutItem* item) {
    const TQORPanel* field = fieldOf(item);
    return field ? field->A_QORSColumn : TQORPanel::ColBoth;
}

FieldGrid::FieldGrid(QWidget* group) : QLayout(group) { setContentsMargins(0, 0, 0, 0); }

// A QLayout leaves its items to the subclass that stores them. The widgets belong to their parent
// and aren't deleted here.
FieldGrid::~FieldGrid() { qDeleteAll(items_); }

void FieldGrid::add(QWidget* widget) {
    addChildWidget(widget);
    addItem(new QWidgetItem(widget));
    // A widget that can't fill its cell would be centred in it by Qt.
    if (widget->maximumWidth() < QWIDGETSIZE_MAX) items_.last()->setAlignment(Qt::AlignLeft);
}

// Hidden fields count too, unlike in rows().
int FieldGrid::fieldCount() const {
    return int(std::count_if(items_.begin(), items_.end(),
                             [](const QLayoutItem* item) { return columnOf(item) != TQORPanel::ColBoth; }));
}

// Fields without a fixed column wait in open until one with a fixed place, or the end, forces them
// out in order. Hidden items are skipped, which closes their gap.
QList<FieldGrid::Row> FieldGrid::rows() const {
    QList<Row> rows;
    QList<QLayoutItem*> open; // fields of which nobody said where they stand
    const auto spread = [&] {
        // The left column gets the odd one. With two columns, five fields give 3 rows: 0 and 3, 1
        // and 4, then 2 alone, since value() returns null past the end.
        const qsizetype left = two_ ? (open.size() + 1) / 2 : open.size();
        for (qsizetype i = 0; i < left; ++i) rows.append(Row{open[i], open.value(left + i)});
        open.clear();
    };
    for (QLayoutItem* item : items_) {
        if (item->isEmpty()) continue;
        switch (columnOf(item)) {
        case TQORPanel::ColAuto: open.append(item); break;
        case TQORPanel::ColLeft:
            spread();
            rows.append(Row{item});
            break;
        case TQORPanel::ColRight: // beside the field before it
            // The last waiting field becomes the partner and the earlier ones are spread first.
            // With A, B and C waiting, a right-hand D gives A and B their rows and then C beside
            // D.
            if (!open.isEmpty()) {
                QLayoutItem* beside = open.takeLast();
                spread();
                rows.append(Row{beside, item});
            } else if (!rows.isEmpty() && !rows.last().wide && !rows.last().right) {
                rows.last().right = item;
            } else {
                rows.append(Row{nullptr, item});
            }
            break;
        case TQORPanel::ColBoth:
            spread();
            rows.append(Row{item, nullptr, true});
            break;
        }
    }
    spread();
    return rows;
}

void FieldGrid::Captions::include(const Captions& other) {
    left = std::max(left, other.left);
    right = std::max(right, other.right);
}

// Counts just the fields whose caption stands in front; one over the full width counts for the
// left column.
FieldGrid::Captions FieldGrid::captions() const {
    Captions widest;
    for (const Row& row : rows()) {
        if (const TQORPanel* field = fieldOf(row.left); field && field->captionFirst())
            widest.left = std::max(widest.left, field->captionWidth());
        if (const TQORPanel* field = fieldOf(row.right); field && field->captionFirst())
            widest.right = std::max(widest.right, field->captionWidth());
    }
    return widest;
}

void FieldGrid::setCaptions(const Captions& captions) {
    // A group of nothing but boxes needs no room in front of them.
    const Captions own = this->captions();
    // A caption in either column is enough for both to take the common widths, so the fields line
    // up with other groups.
    const bool any = own.left || own.right;
    for (const Row& row : rows()) {
        if (TQORPanel* field = fieldOf(row.left)) field->setCaptionWidth(any ? captions.left : 0);
        if (TQORPanel* field = fieldOf(row.right)) field->setCaptionWidth(any ? captions.right : 0);
    }
}

Qt::Orientations FieldGrid::expandingDirections() const {
    Qt::Orientations directions = Qt::Horizontal;
    for (const QLayoutItem* item : items_)
        if (!item->isEmpty()) directions |= item->expandingDirections() & Qt::Vertical;
    return directions;
}

// Both columns are equally wide, so the widest cell counts twice: cells of 120 and 200 need 400
// plus the gap. Full-width rows are compared with that total instead.
QSize FieldGrid::size(bool minimum) const {
    const auto sizeOf = [minimum](const QLayoutItem* item) {
        return item ? (minimum ? item->minimumSize() : item->sizeHint()) : QSize();
    };
    int column = 0, wide = 0, height = 0;
    bool second = false;
    for (const Row& row : rows()) {
        const QSize left = sizeOf(row.left), right = sizeOf(row.right);
        if (row.wide)
            wide = std::max(wide, left.width());
        else
            column = std::max({column, left.width(), right.width()});
        second = second || row.right;
        height += std::max(left.height(), right.height()) + house::rowGap;
    }
    const QMargins margins = contentsMargins();
    const int width = std::max(wide, second ? 2 * column + house::columnGap : column);
    // Each row added a gap below itself, so the last one comes off; without rows the height would
    // fall below zero.
    return {width + margins.left() + margins.right(),
            std::max(0, height - house::rowGap) + margins.top() + margins.bottom()};
}

void FieldGrid::setGeometry(const QRect& rect) {
    QLayout::setGeometry(rect);
    const QRect area = rect.marginsRemoved(contentsMargins());
    const QList<Row> rows = this->rows();
    const bool second = std::any_of(rows.begin(), rows.end(), [](const Row& row) { return row.right; });
    // With two_ set, a lone left column keeps to its half as well.
    const int column = second || two_ ? (area.width() - house::columnGap) / 2 : area.width();

    const auto grows = [](const Row& row) {
        return (row.left && row.left->expandingDirections() & Qt::Vertical) ||
               (row.right && row.right->expandingDirections() & Qt::Vertical);
    };
    // Negative when there is less height than hinted; the growing rows then shrink, but not below
    // their minimum.
    int spare = rect.height() - sizeHint().height(), growing = int(std::count_if(rows.begin(), rows.end(), grows));
    int top = area.top();
    for (const Row& row : rows) {
        int height =
            std::max(row.left ? row.left->sizeHint().height() : 0, row.right ? row.right->sizeHint().height() : 0);
        if (grows(row)) {
            const int minimum = std::max(row.left ? row.left->minimumSize().height() : 0,
                                         row.right ? row.right->minimumSize().height() : 0);
            // Dividing what is left by the rows still to come loses no pixel to rounding: 10 over
            // 3 rows gives 3, 3 and 4.
            const int share = spare / growing--;
            height = std::max(minimum, height + share);
            spare -= share;
        }
        if (row.left) row.left->setGeometry({area.left(), top, row.wide ? area.width() : column, height});
        // QRect::right() is the last pixel inside, hence the 1. Measured from the right edge, an
        // odd pixel falls into the gap.
        if (row.right) row.right->setGeometry({area.right() + 1 - column, top, column, height});
        top += height + house::rowGap;
    }
}
