/*
 * Lays out a group's widgets as captioned fields in one or two columns, or as a table once there
 * are heads. Measuring and placing both start from the flat item list: cells() joins the fields
 * that share a place, rows() pairs cells left and right, and size() and setGeometry() walk those
 * rows. columns() tells what widths the group needs, include() merges the needs of several groups,
 * and setColumns() hands back the common widths, which are zero until then. Sizes are kept until
 * invalidate() drops them.
 */
#include "controls/form/field_grid.h"

#include "controls/captions/spoken_names.h"
#include "controls/house_style.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <numeric>

static TQORPanel* fieldOf(const QLayoutItem* item) { return item ? qobject_cast<TQORPanel*>(item->widget()) : nullptr; }

// Anything that is not a TQORPanel counts as ColBoth and so gets a row of its own. It also means
// that an item with ColBeside is surely a field, on which the table code relies when it uses
// fieldOf() unchecked.
static TQORPanel::Column columnOf(const QLayoutItem* item) {
    const TQORPanel* field = fieldOf(item);
    return field ? field->A_QORSColumn : TQORPanel::ColBoth;
}

static int gapBefore(const QLayoutItem* item) {
    const TQORPanel* field = fieldOf(item);
    return field && field->captionWidth() ? house::columnGap : house::rowGap;
}

static bool hidden(const QLayoutItem* item) { return item->isEmpty(); }

// An item whose hint already reaches its maximum height, such as one of fixed height, cannot use
// spare room even if its policy says that it expands.
static bool growsDown(const QLayoutItem* item) {
    return item->expandingDirections() & Qt::Vertical && item->sizeHint().height() < item->maximumSize().height();
}

FieldGrid::FieldGrid(QWidget* group) : QLayout(group) { setContentsMargins(0, 0, 0, 0); }

FieldGrid::~FieldGrid() { qDeleteAll(items_); }

void FieldGrid::add(QWidget* widget) {
    addChildWidget(widget);
    addItem(new QWidgetItem(widget));
    // Without an alignment QWidgetItem would centre a widget that is narrower than its place.
    if (widget->maximumWidth() < QWIDGETSIZE_MAX) items_.last()->setAlignment(Qt::AlignLeft);
}

void FieldGrid::addHead(QLabel* head) {
    addChildWidget(head);
    heads_.append(head);
}

void FieldGrid::addItem(QLayoutItem* item) {
    items_.append(item);
    invalidate();
}

// Whoever takes an item owns it from then on; the destructor deletes only those still in the list.
// Past the end the answer is null, as QLayout asks, which ends loops that take items until none is
// left.
QLayoutItem* FieldGrid::takeAt(int index) {
    invalidate();
    return index < items_.size() ? items_.takeAt(index) : nullptr;
}

void FieldGrid::setTwoColumns(bool two) {
    if (std::exchange(two_, two) != two) invalidate();
}

// Hidden fields count, too, so the number does not change when a field is shown or hidden.
int FieldGrid::fieldCount() const {
    return int(std::count_if(items_.begin(), items_.end(), [](const QLayoutItem* item) {
        return columnOf(item) != TQORPanel::ColBoth && columnOf(item) != TQORPanel::ColBeside;
    }));
}

// --- Cells and rows

bool FieldGrid::inTable(const Cell& cell) const {
    return !heads_.isEmpty() && !cell.isEmpty() && fieldOf(cell.first()) && columnOf(cell.first()) != TQORPanel::ColBoth;
}

// A field with ColBeside joins the cell before it, or opens one if it is the very first item.
// Hidden items are dropped only after the joining; otherwise a field beside a hidden one would
// slip into the cell before that.
QList<FieldGrid::Cell> FieldGrid::cells() const {
    QList<Cell> cells;
    for (QLayoutItem* item : items_)
        if (columnOf(item) == TQORPanel::ColBeside && !cells.isEmpty())
            cells.last().append(item);
        else
            cells.append(Cell{item});
    // Only a table row whose fields are all hidden disappears. Elsewhere the index in the cell
    // would no longer match the index of the head.
    for (Cell& cell : cells) // in a table a hidden field keeps its place, so that the others stay below their heads
        if (!inTable(cell) || std::all_of(cell.begin(), cell.end(), hidden)) cell.removeIf(hidden);
    cells.removeIf([](const Cell& cell) { return cell.isEmpty(); });
    return cells;
}

// Walks the cells in order and holds back those with ColAuto in "open" until a cell with a fixed
// place, or the end, forces them out. Calling spread() before such a cell is appended keeps the
// order of the screen.
QList<FieldGrid::Row> FieldGrid::rows() const {
    QList<Row> rows;
    QList<Cell> open; // fields of which nobody said where they stand
    const auto spread = [&] {
        // The left column gets the odd one: of five open cells the first three go left, and the
        // rows are 1 and 4, 2 and 5, 3 alone. value() gives an empty cell past the end, which is
        // also how one column leaves the right side empty.
        const qsizetype left = two_ ? (open.size() + 1) / 2 : open.size();
        for (qsizetype i = 0; i < left; ++i) rows.append(Row{open[i], open.value(left + i)});
        open.clear();
    };
    for (const Cell& cell : cells()) {
        // A table row is handled as ColBoth whatever its first field says, so it is never paired
        // with another cell.
        switch (inTable(cell) ? TQORPanel::ColBoth : columnOf(cell.first())) {
        case TQORPanel::ColAuto:
        case TQORPanel::ColBeside: open.append(cell); break; // beside one that is hidden
        case TQORPanel::ColLeft:
            spread();
            rows.append(Row{cell});
            break;
        case TQORPanel::ColRight: // beside the field before it
            if (!open.isEmpty()) {
                // Only the last open cell is the neighbour; those before it are spread first, as
                // they stand above this row.
                const Cell beside = open.takeLast();
                spread();
                rows.append(Row{beside, cell});
            } else if (!rows.isEmpty() && !rows.last().wide && rows.last().right.isEmpty()) {
                rows.last().right = cell;
            } else {
                // The row above is wide or already has a right cell, or there is none, so the left
                // side stays empty.
                rows.append(Row{{}, cell});
            }
            break;
        case TQORPanel::ColBoth:
            spread();
            rows.append(Row{cell, {}, true});
            break;
        }
    }
    spread();
    return rows;
}

// --- Captions

void FieldGrid::nameCells() {
    for (const Cell& cell : cells()) {
        if (!inTable(cell)) continue;
        const QString row = fieldOf(cell.first())->GetLabel();
        for (qsizetype i = 0; i < std::min(cell.size(), heads_.size()); ++i) {
            TQORPanel* field = fieldOf(cell[i]);
            // A name that the screen has set itself is kept. For a row "Home" below a head "Phone"
            // the others become "Home Phone".
            if (field->A_QORErrorLabel.isEmpty()) field->A_QORErrorLabel = row + u' ' + heads_[i]->text();
            if (i == 0 && field->captionFirst()) { // its caption names the whole row
                field->caption()->setAccessibleName(row + u' ' + heads_[i]->text());
                giveSpokenName(*field->edit(), field->caption()->accessibleName());
            }
            // Done for each row, so the last row with a line edit decides how the head is aligned.
            if (const auto* line = qobject_cast<QLineEdit*>(field->edit())) heads_[i]->setAlignment(line->alignment());
            if (!qobject_cast<QLabel*>(field->edit())) heads_[i]->setIndent(11); // as the text of the edits below it
        }
    }
}

// Takes the larger need for each width, so the order in which groups are included does not matter.
// A group without captions, with nothing but boxes, is skipped, as it would widen the edits of the
// others.
void FieldColumns::include(const FieldColumns& other) {
    if (!other.caption[0] && !other.caption[1]) return; // it uses the room of the captions, too
    for (int i : {0, 1}) {
        caption[i] = std::max(caption[i], other.caption[i]);
        edit[i] = std::max(edit[i], other.edit[i]);
        box[i] = std::max(box[i], other.box[i]);
        choice[i] = std::max(choice[i], other.choice[i]);
    }
}

// A wide row adds only its caption, since its edit may run across both columns. A box has its
// caption behind it and is measured with it, in "edit" as well as in "box". Choices count only for
// a combo box alone in its cell, by the least width it asks for.
FieldColumns FieldGrid::columns() const {
    FieldColumns own;
    for (const Row& row : rows())
        for (int i : {0, 1}) {
            const Cell& cell = i ? row.right : row.left;
            const TQORPanel* field = cell.isEmpty() ? nullptr : fieldOf(cell.first());
            if (!field) continue;
            if (field->captionFirst()) own.caption[i] = std::max(own.caption[i], field->captionWidth());
            if (row.wide) continue;
            own.edit[i] = std::max(own.edit[i], editsWidth(cell));
            if (!field->captionFirst()) own.box[i] = std::max(own.box[i], editsWidth(cell));
            if (const auto* choices = qobject_cast<QComboBox*>(field->edit()); choices && cell.size() == 1)
                own.choice[i] = std::max(own.choice[i], choices->minimumSizeHint().width());
        }
    return own;
}

void FieldGrid::setColumns(const FieldColumns& columns) {
    const auto set = [](const Cell& cell, int width) {
        for (QLayoutItem* item : cell) {
            TQORPanel* field = fieldOf(item);
            if (!field) continue;
            // A later field in the cell keeps its own caption width; only the first caption lines
            // up with those of other rows.
            const int own = field->captionFirst() ? field->captionWidth() : 0;
            field->setCaptionWidth(item == cell.first() ? width : own);
        }
    };
    const FieldColumns own = this->columns(), before = columns_;
    columns_ = columns;
    std::copy(std::begin(own.box), std::end(own.box), ownBox_);
    // The minimum size depends on ownBox_, which may have changed even if columns_ stays the same
    // and invalidate() is not called below.
    sizes_[true].reset();
    if (!own.caption[0] && !own.caption[1]) { // nothing but boxes: they stand at the left and in the middle
        columns_ = own;
        // With two columns on the page each gets half of what is left beside the gap: were the
        // page 616 wide and the gap 16, that is 300 each, or more if the group's own box needs it.
        // With one column the page's edit width is taken over.
        const int half = (widthOf(columns) - house::columnGap) / 2;
        for (int i : {0, 1}) columns_.edit[i] = std::max(own.edit[i], columns.edit[1] ? half : columns.edit[i]);
    }
    shared_ = std::max(widthOf(columns), widthOf(columns_));
    // Invalidating without a change would raise the common count and make sizes reckoned elsewhere
    // look outdated.
    if (columns_ != before) invalidate();
    for (const Row& row : rows()) {
        set(row.left, columns_.caption[0]);
        set(row.right, columns_.caption[1]);
    }
}

// --- Sizes

void FieldGrid::invalidate() {
    // The count is shared by all grids, while the kept sizes and directions dropped here are this
    // grid's own.
    QLayout::invalidate();
    ++changes;
    sizes_[0].reset();
    sizes_[1].reset();
    expands_.reset();
}

Qt::Orientations FieldGrid::expandingDirections() const {
    if (expands_) return *expands_;
    Qt::Orientations directions = Qt::Horizontal;
    for (const QLayoutItem* item : items_)
        if (!item->isEmpty() && growsDown(item)) directions |= Qt::Vertical;
    expands_ = directions;
    return directions;
}

// Index 0 holds the hint and index 1 the minimum; each is reckoned when first asked for after
// invalidate().
QSize FieldGrid::knownSize(bool minimum) const {
    if (!sizes_[minimum]) sizes_[minimum] = size(minimum);
    return *sizes_[minimum];
}

QSize FieldGrid::sizeOf(const Cell& cell, bool minimum) {
    QSize size(0, 0);
    for (const QLayoutItem* item : cell) {
        const QSize one = minimum ? item->minimumSize() : item->sizeHint();
        size = {size.width() + one.width() + (item == cell.first() ? 0 : gapBefore(item)), std::max(size.height(), one.height())};
    }
    return size;
}

// Includes the gap below the row, so that heights can simply be added up. Whoever needs the bare
// height takes one rowGap off again, as size() does for the last row.
int FieldGrid::heightOf(const Row& row, bool minimum) {
    return std::max(sizeOf(row.left, minimum).height(), sizeOf(row.right, minimum).height()) + house::rowGap;
}

void FieldGrid::setHalved(bool halved) {
    if (std::exchange(halved_, halved) != halved) invalidate();
}

// Moves rows to the left half until it is at least as high as the rest. Five rows of 30 start with
// 0 against 150 and pass 30/120 and 60/90 to 90/60, so three stay left. It uses hints, not the
// height at hand, so that size() and setGeometry() split at the same row.
qsizetype FieldGrid::rowsAtLeft(const QList<Row>& rows) const {
    if (!halved_) return rows.size();
    int left = 0, right = 0;
    for (const Row& row : rows) right += heightOf(row, false);
    qsizetype count = 0;
    for (; count < rows.size() && left < right; ++count) {
        left += heightOf(rows[count], false);
        right -= heightOf(rows[count], false);
    }
    return count;
}

bool FieldGrid::grows(const Row& row) { return std::ranges::any_of(row.left, growsDown) || std::ranges::any_of(row.right, growsDown); }

QSize FieldGrid::size(bool minimum) const {
    const QList<Row> rows = this->rows();
    const qsizetype atLeft = rowsAtLeft(rows);
    FieldColumns columns = columns_;
    // Edits may shrink to a third, but not below the group's own widest box: 240 becomes 80, or
    // 100 if a box needs 100.
    for (int i : {0, 1})
        if (minimum) columns.edit[i] = std::max(columns.edit[i] / 3, ownBox_[i]);
    int width = widthOf(columns);
    // The heads stand above the left half only, so their height is added there alone.
    int heights[2] = {heads_.isEmpty() ? 0 : house::rowHeight, 0};
    for (qsizetype i = 0; i < rows.size(); ++i) {
        if (rows[i].wide) width = std::max(width, sizeOf(rows[i].left, minimum).width());
        heights[i >= atLeft] += heightOf(rows[i], minimum && grows(rows[i])); // others, as a text of several lines, yield nothing
    }
    // Both halves are equally wide: 300 each makes 628 with the gap of 28.
    if (halved_) width = 2 * width + halfGap;
    const QMargins margins = contentsMargins();
    return {width + margins.left() + margins.right(),
            std::max(0, std::max(heights[0], heights[1]) - house::rowGap) + margins.top() + margins.bottom()};
}

int FieldGrid::widthOf(const FieldColumns& columns) {
    // Without edits at the right there is no second column, and neither its captions nor the gap
    // take room.
    const int right = columns.edit[1] ? house::columnGap + columns.caption[1] + columns.edit[1] : 0;
    return columns.caption[0] + columns.edit[0] + right;
}

// The shared columns in the width that there is: edits as wide as what they hold, or with fair shares of too little.
FieldColumns FieldGrid::fitted(int width) const {
    FieldColumns fitted = columns_;
    // What is left for the edits of both columns once captions and the gap are taken off.
    const int room = width - widthOf(columns_) + columns_.edit[0] + columns_.edit[1];
    if (room < columns_.edit[0] + columns_.edit[1]) {
        // A column that asks for little gets it all and the other one the rest: edits of 300 and
        // 100 in a room of 300 give a least of 200 and a fair share of 150, hence 200 and 100.
        // Edits of 300 and 200 get 150 each. The limit "most" is applied last, so the right
        // column's box goes before the left column's choices.
        const int least = std::max(columns_.box[0], room - columns_.edit[1]);
        const int most = std::min(columns_.edit[0], room - columns_.box[1]);
        const int fair = std::max(columns_.choice[0], std::min(room / 2, room - columns_.choice[1]));
        fitted.edit[0] = std::min(std::max(fair, least), most);
        fitted.edit[1] = room - fitted.edit[0];
    }
    return fitted;
}

// --- Places

// What a cell's edits hold, without the caption before the first one.
int FieldGrid::editsWidth(const Cell& cell) {
    int width = 0;
    for (const QLayoutItem* item : cell) {
        const TQORPanel* field = fieldOf(item);
        if (item == cell.first())
            width += field->editWidth() + (field->captionFirst() ? 0 : field->captionWidth());
        else
            width += gapBefore(item) + item->sizeHint().width();
    }
    return width;
}

// Fields in one cell divide the room that their captions leave by what each asks for.
void FieldGrid::placeCell(const Cell& cell, const QRect& place) {
    int room = place.width(), asked = 0;
    for (const QLayoutItem* item : cell) {
        const TQORPanel* field = fieldOf(item);
        const bool shares = field && field->captionFirst();
        room -= item->sizeHint().width() - (shares ? field->editWidth() : 0);
        if (item != cell.first()) room -= gapBefore(item);
        asked += shares ? field->editWidth() : 0;
    }
    // The edit stops at shortEdit only if it would otherwise grow to more than one and a half
    // times that; below this it fills the column and keeps a straight right edge.
    if (cell.size() == 1 && asked && asked <= house::shortEdit && room > 3 * house::shortEdit / 2) {
        // Much shorter than what stands in the same column.
        cell.first()->setGeometry({place.left(), place.top(), place.width() - room + house::shortEdit, place.height()});
        return;
    }
    int left = place.left();
    for (QLayoutItem* item : cell) {
        const TQORPanel* field = fieldOf(item);
        int width = item->sizeHint().width();
        if (field && field->captionFirst()) width += room * field->editWidth() / asked - field->editWidth();
        if (item != cell.first()) left += gapBefore(item);
        // The last item takes what rounding has left over, so that cells end at the same edge.
        // QRect::right() is one less than left plus width, hence the 1.
        if (item == cell.last()) width = place.right() + 1 - left;
        item->setGeometry({left, place.top(), width, place.height()});
        left += width;
    }
}

// The left and right end of each column of a table: as wide as its widest field asks, narrower where there is no
// room.
QList<FieldGrid::Span> FieldGrid::tableColumns(int room) const {
    QList<int> widths;
    int captions = 0;
    // Starting with the heads gives each of them a column even if no row has a field there; longer
    // rows add columns below.
    for (const QLabel* head : heads_) widths.append(head->sizeHint().width() + 2 * house::rowGap);
    for (const Cell& cell : cells()) {
        if (!inTable(cell)) continue;
        if (const TQORPanel* field = fieldOf(cell.first()); field->captionFirst())
            captions = std::max(captions, field->sizeHint().width() - field->editWidth());
        widths.resize(std::max(widths.size(), cell.size()));
        for (qsizetype i = 0; i < cell.size(); ++i) widths[i] = std::max(widths[i], fieldOf(cell[i])->editWidth());
    }
    const int all = std::accumulate(widths.begin(), widths.end(), 0);
    room -= captions + int(widths.size() - 1) * house::rowGap;
    QList<Span> columns;
    int left = captions;
    for (int width : widths) {
        // All shrink by the same factor: widths of 200 and 100 in a room of 240 become 160 and 80.
        // The ends are counted from the left edge of the area, behind the widest caption.
        if (all > room) width = width * room / all;
        columns.append({left, left + width});
        left += width + house::rowGap;
    }
    return columns;
}

void FieldGrid::setGeometry(const QRect& rect) {
    QLayout::setGeometry(rect);
    QRect area = rect.marginsRemoved(contentsMargins());
    const QList<Row> rows = this->rows();
    const qsizetype atLeft = rowsAtLeft(rows);
    if (halved_) area.setWidth((area.width() - halfGap) / 2);
    // Field room limits the captioned columns only; rows that take the whole width below use the
    // area itself.
    const FieldColumns columns = fitted(std::min(area.width(), fieldRoom_));
    const int left = columns.caption[0] + columns.edit[0], right = columns.caption[1] + columns.edit[1];
    // A note that takes all the height there is takes the width, too, and what stands with it.
    const bool fields = columns_.edit[1] && !(expandingDirections() & Qt::Vertical);
    const int all = fields ? std::min(shared_, area.width()) : area.width();

    const bool isNamed =
        std::ranges::any_of(items_, [](const QLayoutItem* item) { return fieldOf(item) && fieldOf(item)->captionFirst(); });

    // Spare height is negative when there is less than the hint asks; growing rows then give way,
    // down to their minimum.
    int spare = rect.height() - sizeHint().height(), growing = int(std::count_if(rows.begin(), rows.end(), grows));
    int top = area.top();
    const QList<Span> table = heads_.isEmpty() ? QList<Span>() : tableColumns(area.width());
    for (qsizetype i = 0; i < heads_.size(); ++i)
        heads_[i]->setGeometry(area.left() + table[i].from, top, table[i].to - table[i].from, house::rowHeight);
    if (!heads_.isEmpty()) top += house::rowHeight;
    for (qsizetype i = 0; i < rows.size(); ++i) {
        const Row& row = rows[i];
        // Begins the second half at the top again. When the group is not halved, atLeft equals the
        // number of rows and this is never reached.
        if (i == atLeft) {
            top = area.top();
            area.moveLeft(area.right() + 1 + halfGap);
        }
        int height = heightOf(row, false) - house::rowGap;
        if (grows(row)) {
            // Dividing by the rows still to come leaves no remainder: 100 for three rows becomes
            // 33, 33 and 34.
            const int share = spare / growing--;
            height = std::max(heightOf(row, true) - house::rowGap, height + share);
            spare -= share;
        }
        if (inTable(row.left)) {
            for (qsizetype at = 0; at < row.left.size(); ++at) {
                const int from = at ? table[at].from : 0; // the first has the caption before it
                row.left[at]->setGeometry({area.left() + from, top, table[at].to - from, height});
            }
        } else {
            const bool isFree = !row.left.isEmpty() && !fieldOf(row.left.first()); // lists and headings take all there is
            // A heading that does not grow keeps to the width of the fields when the group has
            // captions before its edits; without them it has nothing to line up with.
            const bool isWhole = isFree && (growsDown(row.left.first()) || !isNamed);
            const bool isBox = !row.left.isEmpty() && !isFree && !fieldOf(row.left.first())->captionFirst();
            const bool isWide = row.wide || (isBox && row.right.isEmpty()); // its caption may need more than an edit
            placeCell(row.left, {area.left(), top, isWhole ? area.width() : isWide ? all : left, height});
        }
        // For a row without a right cell this does nothing.
        placeCell(row.right, {area.left() + left + house::columnGap, top, right, height});
        top += height + house::rowGap;
    }
}
