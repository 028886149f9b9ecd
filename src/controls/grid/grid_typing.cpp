/*
 * Moves one open field from cell to cell of a grid and writes what is typed into the model at each
 * change. begin() first closes the open cell through leave(), then finds a cell, loads its field
 * and gives it the focus. Keys reach the open field's edit through eventFilter(), which hands them
 * to key() for moving on; keyInList() opens a cell for a key that the list got. A set field_ means
 * that a cell is open, and moving_ is set while the focus is handed back to the list.
 */
#include "controls/grid/grid_typing.h"

#include "controls/captions/spoken_names.h"
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "core/messages.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScrollBar>
#include <QTableView>

#include <utility>

GridTyping::GridTyping(TQORGridSQL& grid) : QObject(&grid), grid_(grid), view_(grid.view()), model_(grid.model()) {
    // The field stands over the view and doesn't move with its contents, so it has to be placed
    // again.
    const auto follow = [this] { place(); };
    connect(view_.horizontalHeader(), &QHeaderView::sectionResized, this, follow);
    connect(view_.horizontalScrollBar(), &QScrollBar::valueChanged, this, follow);
    connect(view_.verticalScrollBar(), &QScrollBar::valueChanged, this, follow);
    // Before the reset, while the rows that cell_ refers to still exist.
    connect(&model_, &GridModel::modelAboutToBeReset, this, [this] { drop(); });
}

void GridTyping::add(int column, TQORPanel* field, std::function<bool(int row)> allowed) {
    // Keeps the columns sorted from left to right whatever the order of the calls; afterEnter()
    // and invalidCell() rely on that.
    const auto after = std::find_if(columns_.begin(), columns_.end(), [column](const Column& other) { return other.column > column; });
    columns_.insert(after, {column, field, std::move(allowed)});
    field->hide();
    field->edit()->installEventFilter(this);
    connect(field, &TQORPanel::changed, this, [this, field] {
        // Only the field of the open cell may write, since cell_ says nothing about the others.
        if (field != field_) return;
        touched_ = true;
        store();
    });
    connect(field, &TQORPanel::left, this, [this, field] {
        if (field == field_) left();
    });
    connect(field, &QObject::destroyed, this, [this, field] { // when its list closes; its edit still hears of events
        if (field == field_) field_ = nullptr;
    });
}

// --- Which cells

const GridTyping::Column* GridTyping::of(int column) const {
    for (const Column& typed : columns_)
        if (typed.column == column) return &typed;
    return nullptr;
}

bool GridTyping::mayType(int row, int column) const {
    const Column* typed = of(column);
    return typed && row >= 0 && row < model_.rowCount() && !view_.isColumnHidden(column) && !typed->field->IsReadOnly() &&
           (!typed->allowed || typed->allowed(row + 1));
}

// Takes at least one step, so the starting cell is never the answer, and the start may lie just
// outside the columns: -1 going right, columnCount() going left. With columns 2 and 5 open for
// typing, a step of 1 from 2 gives 5, and from 5 an empty Cell.
GridTyping::Cell GridTyping::beside(Cell cell, int step) const {
    do cell.column += step;
    while (cell.column >= 0 && cell.column < model_.columnCount() && !mayType(cell.row, cell.column));
    return mayType(cell.row, cell.column) ? cell : Cell{};
}

GridTyping::Cell GridTyping::below(Cell cell) const {
    // Counts up first, so a row of -1 starts the search at the top.
    while (++cell.row < model_.rowCount()) {
        if (mayType(cell.row, cell.column)) return cell;
        if (const Cell right = beside(cell, 1)) return right; // such a line has its amount there
    }
    return {};
}

GridTyping::Cell GridTyping::above(Cell cell) const {
    for (int row = cell.row - 1; row >= 0; --row)
        if (mayType(row, cell.column)) return {row, cell.column};
    // No row above takes this column: what remains is a cell further right in the first row. From
    // the first row itself there is nothing.
    return cell.row > 0 ? beside({0, cell.column}, 1) : Cell{};
}

// As a column of numbers is read from paper: down, then on to the top of the next one.
GridTyping::Cell GridTyping::afterEnter(Cell cell) const {
    if (const Cell next = below(cell)) return next;
    auto typed = std::find_if(columns_.begin(), columns_.end(), [&](const Column& column) { return column.column == cell.column; });
    // Begins with the next typed column, wraps round and tries the cell's own column last. With
    // typed columns 2 and 5, the end of 5 leads to the top of 2. The cell's column must be a typed
    // one, since the search steps on from its entry.
    for (qsizetype tried = 0; tried < columns_.size(); ++tried) {
        if (++typed == columns_.end()) typed = columns_.begin();
        if (const Cell top = below({-1, typed->column})) return top;
    }
    return {};
}

// --- The field in its cell

// What the line begins with, then the column: "OT Pay Units".
QString GridTyping::spokenName(Cell cell) const {
    // The first visible column names the line; a cell in that column gets its heading alone.
    int first = 0;
    while (view_.isColumnHidden(first)) ++first;
    const QString column = grid_.Layout().columns[cell.column].heading();
    return first == cell.column ? column : model_.text(cell.row, first) + u' ' + column;
}

bool GridTyping::begin(int row, int column) {
    // Turned down while leave() or drop() gives the focus to the list, and when the open cell
    // refuses its text. Beyond this line no field is open.
    if (moving_ || !leave()) return false;
    Cell cell{row, column};
    // Tries the cell itself, then those to its right, then to its left, then the lines below, each
    // from its first column.
    if (!mayType(row, column)) cell = beside(cell, 1);
    if (!cell) cell = beside({row, column}, -1);
    if (!cell) cell = below({row, -1});
    if (!cell) return false;

    // Has to be found out before the current index is changed.
    const bool otherRow = cell.row != view_.currentIndex().row();
    const QModelIndex index = model_.index(cell.row, cell.column);
    view_.setCurrentIndex(index);
    view_.scrollTo(index); // also to the current one, from wherever the wheel has led
    if (otherRow) Q_EMIT grid_.clicked();

    cell_ = cell;
    // Kept for Escape, which puts this text back.
    before_ = model_.text(cell.row, cell.column);
    touched_ = false;
    field_ = of(cell.column)->field;
    field_->Load(before_);
    giveSpokenName(*field_->edit(), spokenName(cell));
    place();
    field_->FocusEdit();
    view_.viewport()->update();
    return true;
}

void GridTyping::begin() {
    if (field_) return;
    // Without a current index row and column are both -1: the search then starts in row 0, before
    // the first column.
    begin(std::max(0, view_.currentIndex().row()), view_.currentIndex().column());
}

bool GridTyping::leave() {
    if (!field_) return true;
    if (!field_->Acceptable()) {
        if (field_->edit()->hasFocus()) { // else it asks by itself, as every field that was left
            field_->leave();
            store(); // it may have brought back what was valid
        }
        return false;
    }
    // Taking the focus from the field should lead to left(), which resets field_. Meanwhile
    // begin() must not open a cell again.
    moving_ = true;
    view_.setFocus(Qt::OtherFocusReason); // so it is left like a field on a screen
    if (field_) field_->leave();          // in a window that isn't active nobody was told
    moving_ = false;
    // Still set if the field was not left after all; then begin() and tab() don't go on.
    return !field_;
}

void GridTyping::left() {
    if (touched_) store(); // in its usual form
    // Reset before hiding, so signals sent while the field disappears no longer count as those of
    // an open cell.
    std::exchange(field_, nullptr)->hide();
    view_.viewport()->update();
}

void GridTyping::drop() {
    if (!field_) return;
    // With field_ already empty, nothing that the emptying below sets off can be stored in the
    // line.
    TQORPanel* field = std::exchange(field_, nullptr);
    const bool focus = field->edit()->hasFocus();
    field->Load({});
    if (!focus) return field->hide();
    // The list takes the focus before the field is hidden, because Qt would otherwise pass it on
    // to some other widget.
    moving_ = true;
    view_.setFocus(Qt::OtherFocusReason);
    moving_ = false;
    field->hide();
}

void GridTyping::store() {
    // For a combo the model gets the code, not the text on display.
    const auto* combo = qobject_cast<TQORCombo*>(field_);
    model_.setText(cell_.row, cell_.column, combo ? combo->GetCDCode() : field_->GetEditText());
}

void GridTyping::place() {
    if (!field_) return;
    QRect place = view_.visualRect(model_.index(cell_.row, cell_.column));
    if (!field_->captionFirst()) { // a box
        // A cell from x 100 that is 60 wide has its centre at 129, so the box spans 121 to 138.
        place = QRect(place.center().x() - 8, place.y(), 18, place.height());
    } else if (qobject_cast<TQORCombo*>(field_)) { // has to show the description, too
        place.setWidth(std::max(place.width(), 220));
        // Pushed left if it would stick out on the right: in a viewport 500 wide, a cell at 400
        // gets a field from 280 to 499. In a viewport narrower than the field the left edge stays
        // at 0.
        place.moveRight(std::min(place.right(), std::max(view_.viewport()->width() - 1, place.width() - 1)));
    }
    field_->setGeometry(place);
}

bool GridTyping::invalidCell() {
    // Remembered because leave() closes the cell; it is opened again if nothing is amiss.
    const Cell before = field_ ? cell_ : Cell{};
    if (!leave()) return true;
    for (int row = 0; row < model_.rowCount(); ++row)
        for (const Column& typed : columns_)
            if (typed.field->A_QORRequired() && model_.text(row, typed.column).isEmpty() && mayType(row, typed.column)) {
                begin(row, typed.column);
                inform(typed.field->MissingDataMessage(), "A Required Field is Missing");
                return true;
            }
    if (before) begin(before.row, before.column);
    return false;
}

// --- Keys

bool GridTyping::atEdge(int arrow) const {
    const auto* line = qobject_cast<QLineEdit*>(field_->edit());
    // With all text selected, as with none at all, an arrow leads to another cell at once; so it
    // does in a field without a line to move in.
    if (!line || line->selectedText() == line->text()) return true;
    return line->cursorPosition() == (arrow == Qt::Key_Left ? 0 : line->text().size());
}

void GridTyping::go(Cell cell) {
    // An empty Cell changes nothing, so an arrow that finds no target leaves the open cell as it
    // is.
    if (cell) begin(cell.row, cell.column);
}

void GridTyping::tab(bool back) {
    const Cell from = cell_;
    if (!leave()) return;
    const int step = back ? -1 : 1;
    if (const Cell next = beside(from, step)) return go(next);
    // Enters each further line from outside: before its first column going on, behind its last
    // going back.
    for (int row = from.row + step; row >= 0 && row < model_.rowCount(); row += step)
        if (const Cell next = beside({row, back ? model_.columnCount() : -1}, step)) return go(next);
    // The cell is closed by now, so keyInList() lets this key through.
    QKeyEvent tab(QEvent::KeyPress, back ? Qt::Key_Backtab : Qt::Key_Tab, Qt::NoModifier);
    QApplication::sendEvent(&view_, &tab); // out of the list
}

bool GridTyping::key(QKeyEvent& event) {
    // Keys of the number pad carry a flag of their own; without it they count as unmodified.
    const auto modifiers = event.modifiers() & ~Qt::KeypadModifier;
    if (event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab) {
        if (modifiers & Qt::ControlModifier) return false;
        tab(event.key() == Qt::Key_Backtab || modifiers & Qt::ShiftModifier);
        return true;
    }
    if (modifiers != Qt::NoModifier) return false;
    // One row less than fits, so a line of the old page stays in view: 400 pixels at 20 a row give
    // 19.
    const int page = std::max(1, view_.viewport()->height() / view_.rowHeight(cell_.row) - 1);
    switch (event.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // Leaves first, so the next cell is looked for after the text was stored in its usual
        // form. A refused text keeps the cell open.
        if (const Cell from = cell_; leave()) go(afterEnter(from));
        return true;
    case Qt::Key_Down: go(below(cell_)); return true;
    case Qt::Key_Up: go(above(cell_)); return true;
    // below() begins one row further down, hence the last - 1. From row 5 with a page of 19 the
    // first row tried is 24; near the end it is the last row.
    case Qt::Key_PageDown: go(below({std::min(cell_.row + page, model_.rowCount() - 1) - 1, cell_.column})); return true;
    // The mirror image: + 1 because above() begins one row higher. From row 5 it tries row 0.
    case Qt::Key_PageUp: go(above({std::max(cell_.row - page, 0) + 1, cell_.column})); return true;
    case Qt::Key_Left:
    case Qt::Key_Right:
        if (!atEdge(event.key())) return false;
        go(beside(cell_, event.key() == Qt::Key_Left ? -1 : 1));
        return true;
    case Qt::Key_Escape:
        if (!touched_) return false; // the window's
        field_->Load(before_);
        // Runs store() and sets touched_ through the connection made in add(). So the old text is
        // written after it, exactly as it was, and touched_ is reset last.
        Q_EMIT field_->changed(); // what was reckoned from it comes back, too
        model_.setText(cell_.row, cell_.column, before_);
        touched_ = false;
        field_->FocusEdit(); // typing replaces
        return true;
    default: return false;
    }
}

// A key that no number is written with belongs to the window: "*" may save, "/" begin another slip.
static bool isWindows(const QKeyEvent& event) {
    // Arrows and the like have no text; the null character isn't printable, so they don't count as
    // the window's.
    const QChar c = event.text().isEmpty() ? QChar() : event.text()[0];
    return c.isPrint() && !c.isDigit() && !QString(".,-$() ").contains(c);
}

bool GridTyping::eventFilter(QObject* edit, QEvent* event) {
    if (!field_ || edit != field_->edit()) return false;
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride) return false;
    auto& press = static_cast<QKeyEvent&>(*event);
    if (qobject_cast<TQORNumEdit*>(field_) && isWindows(press)) {
        // Ignored yet filtered out: the edit doesn't get the key, and Qt offers it to the parents.
        // For ShortcutOverride it means that the edit doesn't claim the key, so a shortcut can
        // take it.
        event->ignore();
        return true;
    }
    return event->type() == QEvent::KeyPress && key(press);
}

bool GridTyping::keyInList(QKeyEvent& event) {
    if (field_) { // it had no use for the key
        // Without this the list itself would act on a key that came up from the field.
        event.ignore();
        return true;
    }
    if (event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab || event.key() == Qt::Key_Escape) return false;
    begin();
    // The key that opened the cell goes into it as well, so the first character typed isn't lost.
    if (field_) QApplication::sendEvent(field_->edit(), &event);
    return field_;
}
