/*
 * Places the groups and widgets of one page below one another or, once setSideBySide has run, in a
 * left and a right half. arrange and setSideBySide settle how the groups look and then call split,
 * whose outcome in right_ and pairs_ is what sideOf reads for measuring and placing alike. stack
 * does both: without a callback it only returns the height, so setGeometry calls it once to
 * measure and once to place. Sizes are cached against the counter FieldGrid::changes, which the
 * pages share.
 */
#include "controls/form/field_page.h"

#include "controls/house_style.h"

#include <QWidget>

static bool growsDown(const QLayoutItem* item) { return item->expandingDirections() & Qt::Vertical; }

// Null when the widget has no layout or one of another kind. The item has to hold a widget.
static FieldGrid* gridOf(const QLayoutItem* item) { return dynamic_cast<FieldGrid*>(item->widget()->layout()); }

static bool isList(const QLayoutItem* item) {
    const FieldGrid* grid = gridOf(item);
    return grid && growsDown(item) && grid->fieldCount() == 0;
}

// What grows takes the whole width: a list, a calendar, the pages below a heading. So does a halved group.
static bool takesWholeWidth(const QLayoutItem* item) {
    const FieldGrid* grid = gridOf(item);
    return growsDown(item) || (grid && grid->isHalved());
}

FieldPage::FieldPage(QWidget* widget) : QLayout(widget) { setContentsMargins(0, 0, 0, 0); }

// Deletes the items only; a QWidgetItem doesn't own its widget, which stays with its parent.
FieldPage::~FieldPage() { qDeleteAll(items_); }

// Qt's own items remember a size that may have changed since.
void FieldPage::add(QWidget* widget) {
    addChildWidget(widget);
    addItem(new QWidgetItem(widget));
}

FieldGrid* FieldPage::addGroup(QWidget* group) {
    add(group);
    return new FieldGrid(group);
}

void FieldPage::arrange() {
    int most = 0, all = 0;
    for (const QLayoutItem* item : items_)
        if (const FieldGrid* grid = gridOf(item)) {
            most = std::max(most, grid->fieldCount());
            all += grid->fieldCount();
        }
    for (QLayoutItem* item : items_)
        if (FieldGrid* grid = gridOf(item)) {
            grid->setTwoColumns(most > 5 || all > 8);
            grid->nameCells();
            // growsDown reads this policy through the item, so it has to be set before split asks
            // what takes the whole width.
            item->widget()->setSizePolicy(QSizePolicy::Preferred,
                                          grid->expandingDirections() & Qt::Vertical ? QSizePolicy::Expanding : QSizePolicy::Fixed);
        }
    split();
}

void FieldPage::setSideBySide(int room) {
    sideBySide_ = true;
    // Halving comes before split, because a halved group takes the whole width and so ends a run
    // of groups that the sides share.
    for (QLayoutItem* item : items_)
        if (FieldGrid* grid = gridOf(item)) grid->setHalved(!growsDown(item) && grid->sizeHint().height() > room);
    split();
    invalidate();
}

// --- Columns

void FieldPage::include(Halves& halves) {
    // Whole and left groups share the first entry, right ones have the second. setColumns reads
    // own_ later, so include has to run before it.
    own_ = {};
    for (const QLayoutItem* item : items_)
        if (const FieldGrid* grid = item->widget()->isHidden() ? nullptr : gridOf(item))
            own_[sideOf(item) == Right].include(grid->columns());
    for (size_t i = 0; i < halves.size(); ++i) halves[i].include(own_[i]);
}

void FieldPage::setColumns(Halves halves) {
    for (size_t i = 0; i < halves.size(); ++i) // for them a page may move its columns
        std::copy(std::begin(own_[i].choice), std::end(own_[i].choice), halves[i].choice);
    for (const QLayoutItem* item : items_)
        if (FieldGrid* grid = gridOf(item)) grid->setColumns(halves[sideOf(item) == Right]);
}

// --- Side by side

FieldPage::Side FieldPage::sideOf(const QLayoutItem* item) const {
    return !sideBySide_ || (takesWholeWidth(item) && !pairs_.contains(item)) ? Whole : right_.contains(item) ? Right : Left;
}

// Where the higher side is lowest. What is hidden counts: it may appear while one works, and nothing else shall move.
void FieldPage::split() {
    right_.clear();
    pairs_.clear();
    for (qsizetype first = 0; first < items_.size(); ++first) {
        // The groups up to the next one of whole width all start at the right; from the top they
        // go over to the left as long as the higher side gets no higher. With heights of 100, 80
        // and 60 the right has 240, then it is 100 against 140; moving the 80 too would make 180,
        // so it stays.
        qsizetype end = first;
        int left = 0, right = 0;
        const auto height = [this](qsizetype at) { return items_[at]->widget()->sizeHint().height() + house::rowGap; };
        while (end < items_.size() && !takesWholeWidth(items_[end])) right += height(end++);
        for (; first < end && std::max(left + height(first), right - height(first)) <= right; ++first) {
            left += height(first);
            right -= height(first);
        }
        for (; first < end; ++first) right_.append(items_[first]);
        // first now stands at the item that ended the run. Of two lists in a row the second goes
        // to the right and is skipped.
        if (first + 1 < items_.size() && isList(items_[first]) && isList(items_[first + 1])) {
            pairs_ << items_[first] << items_[first + 1];
            right_ << items_[++first];
        }
    }
}

// --- Places

int FieldPage::stack(bool minimum, int spare, const Place& place) const {
    int tops[2] = {0, 0};
    const auto grows = [this](const QLayoutItem* item) { return growsDown(item) && sideOf(item) != Right; };
    int growing =
        int(std::count_if(items_.begin(), items_.end(), [&](const QLayoutItem* item) { return !item->isEmpty() && grows(item); }));
    QList<const QLayoutItem*> smallest; // what they can't give the others give
    // When height is lacking, an item whose share of the lack is more than it can give is held at
    // its minimum, and the others share the rest anew. At -90, with two that can give 20 and 200,
    // the share of 45 is too much for the first: it gives 20, the second 70.
    for (bool goesOn = spare < 0; std::exchange(goesOn, false);)
        for (const QLayoutItem* item : items_)
            if (const int most = item->sizeHint().height() - item->minimumSize().height();
                !item->isEmpty() && grows(item) && !smallest.contains(item) && -spare / growing > most) {
                smallest.append(item);
                spare += most;
                goesOn = --growing > 0;
            }
    int beside = 0; // the height of the list at the left
    for (QLayoutItem* item : items_) {
        if (item->isEmpty()) continue;
        int height = (minimum ? item->minimumSize() : item->sizeHint()).height();
        if (smallest.contains(item)) {
            height = item->minimumSize().height();
        } else if (grows(item) && spare) {
            // Dividing what is left by how many are left loses nothing to rounding: 100 among
            // three gives 33, 33 and 34.
            const int share = spare / growing--;
            spare -= share;
            height = std::max(item->minimumSize().height(), height + share);
        }
        const Side side = sideOf(item);
        if (side == Whole || grows(item)) tops[0] = tops[1] = std::max(tops[0], tops[1]);
        // The right list of a pair takes the height of its neighbour, whose turn also levelled
        // both tops, so the two start in line.
        if (growsDown(item)) beside = height = side == Right ? std::max(item->minimumSize().height(), beside) : height;
        int& top = tops[side == Right];
        if (place) place(item, side, top, height);
        top += height + house::rowGap;
        if (side == Whole) tops[1] = top;
    }
    return std::max(0, std::max(tops[0], tops[1]) - house::rowGap);
}

void FieldPage::invalidate() {
    QLayout::invalidate();
    ++FieldGrid::changes;
}

QSize FieldPage::knownSize(bool minimum) const {
    Known& known = known_[minimum];
    if (known.at != FieldGrid::changes) {
        // Storing the count from before means that a change during measuring leaves the entry
        // outdated, and the next call measures again.
        const int at = FieldGrid::changes; // measuring may change something
        known = {at, size(minimum)};
    }
    return known.size;
}

QSize FieldPage::size(bool minimum) const {
    int width = 0;
    for (const QLayoutItem* item : items_) {
        const int own = item->isEmpty() ? 0 : (minimum ? item->minimumSize() : item->sizeHint()).width();
        width = std::max(width, sideOf(item) == Whole ? own : 2 * own + FieldGrid::halfGap);
    }
    const QMargins margins = contentsMargins();
    return {width + margins.left() + margins.right(), stack(minimum, 0, {}) + margins.top() + margins.bottom()};
}

void FieldPage::setGeometry(const QRect& rect) {
    QLayout::setGeometry(rect);
    const QRect area = rect.marginsRemoved(contentsMargins());
    const int half = (area.width() - FieldGrid::halfGap) / 2;
    const bool halves =
        std::any_of(items_.begin(), items_.end(), [this](const QLayoutItem* item) { return !item->isEmpty() && sideOf(item) != Whole; });
    // The inner call measures the preferred height; what the area has beyond it is shared out, and
    // a negative rest is taken away.
    stack(false, area.height() - stack(false, 0, {}), [&](QLayoutItem* item, Side side, int top, int height) {
        if (FieldGrid* grid = gridOf(item)) grid->setFieldRoom(halves ? half : QWIDGETSIZE_MAX);
        const int left = side == Right ? area.right() + 1 - half : area.left();
        item->setGeometry({left, area.top() + top, side == Whole ? area.width() : half, height});
    });
}
