/*
 * Turns the events of a list's view and viewport into moves, ticks, searches, copies and menus.
 * eventFilter() sees them before the view does: true ends an event there, false lets the view have
 * it too. Keys are offered to typing_ first, then to the commands, and a printable one that is
 * left searches for a row. Clicks act on release, when the press has already selected the row.
 */
#include "controls/grid/grid.h"

#include "controls/grid/grid_columns.h"
#include "controls/grid/grid_model.h"
#include "controls/grid/grid_typing.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"

#include <QApplication>
#include <QClipboard>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QTableView>

// What the keyboard and the mouse do in a list, and the menus that they open.

bool TQORGridSQL::eventFilter(QObject* object, QEvent* event) {
    if (object == view_) switch (event->type()) {
        case QEvent::FocusIn:
            if (GetRowCount() > 0 && GetRow() == 0) SetRow(1); // Qt would take it without marking it
            // With the mouse, the cell is known from the click, so mouseReleased() begins the
            // typing there.
            if (typing_ && static_cast<QFocusEvent*>(event)->reason() != Qt::MouseFocusReason) typing_->begin();
            return false;
        case QEvent::KeyPress: return keyPressed(static_cast<QKeyEvent&>(*event));
        case QEvent::ContextMenu: menuByKey(); return true;
        default: return false;
        }
    if (object != view_->viewport()) return false;
    switch (event->type()) {
    case QEvent::Resize: columns_->fit(); return false;
    case QEvent::MouseButtonPress: // beside the rows: the one that the commands are for stays marked
    case QEvent::MouseButtonDblClick:
        // leave() is asked first, so a click beside the rows leaves the typed cell, too. Where it
        // returns false the press is swallowed and the selection stays.
        return (typing_ && !typing_->leave()) || !view_->indexAt(static_cast<QMouseEvent*>(event)->pos()).isValid();
    case QEvent::MouseButtonRelease: mouseReleased(static_cast<QMouseEvent&>(*event)); return false;
    case QEvent::ContextMenu: return menuByMouse(static_cast<QContextMenuEvent&>(*event));
    default: return false;
    }
}

// --- Keys

static bool isLetter(const QKeyEvent& key) {
    return !key.text().isEmpty() && key.text()[0].isPrint() && !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

bool TQORGridSQL::keyPressed(QKeyEvent& key) {
    if (typing_ && typing_->keyInList(key)) return true;
    if (key.matches(QKeySequence::Copy)) {
        copyRow();
        return true;
    }
    const bool letter = isLetter(key);
    if (!letter && key.key() != Qt::Key_Shift) letter_.invalidate(); // a capital goes on with the word
    const bool inWord = letter_.isValid() && !letter_.hasExpired(QApplication::keyboardInputInterval());
    switch (key.key()) {
    case Qt::Key_Space:
        // The space counts as a letter, too: within a word it belongs to the search, and it also
        // goes there when toggleInRow() returns false.
        if (!inWord && toggleInRow()) return true;
        break;
    case Qt::Key_Left: return goToBox(-1);
    case Qt::Key_Right: return goToBox(1);
    case Qt::Key_Home: SetRow(std::min(1, GetRowCount())); return true;
    case Qt::Key_End: SetRow(GetRowCount()); return true;
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        QMetaObject::invokeMethod(this, &TQORGridSQL::clicked, Qt::QueuedConnection); // once it has moved
        return false;
    case Qt::Key_Escape:
    case Qt::Key_Return:
    // Kept from the view but left ignored, so that Qt offers the key to the parent widgets.
    case Qt::Key_Enter: key.ignore(); return true; // the window's
    default: break;
    }
    if (!letter) return false;
    if (!inWord) typed_.clear();
    findTyped(key.text());
    return true;
}

// As a spreadsheet takes it.
void TQORGridSQL::copyRow() {
    const QHeaderView* header = view_->horizontalHeader();
    QStringList cells;
    // Goes by the order on the screen, not in the result. simplified() turns tabs and line breaks
    // within a cell into spaces, as they would split it in the spreadsheet.
    for (int at = 0; at < header->count(); ++at) {
        const int column = header->logicalIndex(at);
        if (!view_->isColumnHidden(column) && !layout_.columns[column].isCheckBox()) cells.append(CellAt(column + 1).simplified());
    }
    if (GetRow() > 0) QApplication::clipboard()->setText(cells.join(u'\t'));
}

// The box that Left and Right have led to, else the first one.
bool TQORGridSQL::toggleInRow() {
    const int first = checkColumn({});
    if (GetRow() < 1 || first < 0) return false;
    const QModelIndex current = view_->currentIndex();
    toggle(layout_.columns[current.column()].isCheckBox() ? current : current.siblingAtColumn(first));
    return true;
}

// False where there is none: the list moves sideways then.
bool TQORGridSQL::goToBox(int step) {
    if (GetRow() < 1) return false;
    int column = view_->currentIndex().column();
    do column += step;
    while (column >= 0 && column < layout_.columns.size() && (view_->isColumnHidden(column) || !layout_.columns[column].isCheckBox()));
    if (column < 0 || column >= layout_.columns.size()) return false;
    view_->setCurrentIndex(view_->currentIndex().siblingAtColumn(column));
    return true;
}

// In the column that sorts the list, or else in the first one that has it. The same letter again finds the next row.
void TQORGridSQL::findTyped(const QString& letter) {
    letter_.start();
    typed_ += letter;
    // The first letter of a word counts as again, so on row 5 the search starts at index 5, the
    // row below; "sm" starts at 4, the row itself, which may still match. "ss" looks for "s" once
    // more.
    const bool again = typed_.count(letter, Qt::CaseInsensitive) == typed_.size();
    const QString& wanted = again ? letter : typed_;
    const QHeaderView* header = view_->horizontalHeader();
    const int rows = GetRowCount(), first = std::max(0, GetRow() - !again);
    QList<int> columns(header->isSortIndicatorShown() ? 1 : 0, header->sortIndicatorSection());
    for (int column = firstText(); column < layout_.columns.size(); ++column)
        if (!view_->isColumnHidden(column) && layout_.columns[column].draw == GridColumn::Text) columns.append(column);
    // One column is searched through before the next, so a far match in the sorting column beats a
    // near one elsewhere. The remainder wraps round to the top; without rows the inner loop
    // doesn't run, so nothing is divided by 0.
    for (int column : std::as_const(columns))
        for (int row = first; row < first + rows; ++row)
            if (model_->text(row % rows, column).startsWith(wanted, Qt::CaseInsensitive)) return SetRow(row % rows + 1);
}

// --- Mouse

void TQORGridSQL::mouseReleased(const QMouseEvent& mouse) {
    const QModelIndex index = view_->indexAt(mouse.pos());
    if (mouse.button() != Qt::LeftButton || !index.isValid() || refreshing_) return;
    // More than the box itself can be hit: in a cell from 100 to 159 the centre is 129, and a
    // click from 115 to 143 ticks, at whatever height in the cell.
    if (std::abs(view_->visualRect(index).center().x() - mouse.pos().x()) <= 14) toggle(index);
    Q_EMIT clicked();
    if (typing_) typing_->begin(index.row(), index.column());
}

void TQORGridSQL::toggle(const QModelIndex& index) {
    if (!index.isValid() || !layout_.columns[index.column()].isCheckBox()) return;
    const QString text = model_->text(index.row(), index.column());
    if (!layout_.columns[index.column()].hasBox(text)) return;
    // Whatever isn't "1" becomes "1". The signal follows the change, so its receivers read the new
    // text.
    const bool on = text != "1";
    model_->setText(index.row(), index.column(), on ? "1" : "0");
    Q_EMIT checked(index.row() + 1, index.column() + 1, on);
}

// --- Menus

bool TQORGridSQL::menuByMouse(const QContextMenuEvent& click) {
    // Selects first, so that the menu is filled for the row under the mouse; beside the rows the
    // selection stays.
    if (const QModelIndex index = view_->indexAt(click.pos()); index.isValid()) SetRow(index.row() + 1);
    if (!fillRowMenu_ || !GetRowCount()) return false;
    QMenu menu;
    runHandler([&] { fillRowMenu_(menu); });
    fitMenu(menu);
    if (!menu.isEmpty()) menu.exec(click.globalPos());
    return true;
}

// The key opens what the mouse finds on the row and on the caption of the column.
void TQORGridSQL::menuByKey() {
    // Without a current cell the column is -1, which fillHeaderMenu() accepts, and the empty
    // rectangle puts the menu near the top left of the viewport.
    const QModelIndex current = view_->currentIndex();
    QMenu menu;
    if (fillRowMenu_ && current.isValid()) runHandler([&] { fillRowMenu_(menu); });
    if (!menu.isEmpty()) menu.addSeparator();
    fillHeaderMenu(menu, current.column());
    fitMenu(menu);
    menu.exec(view_->viewport()->mapToGlobal(view_->visualRect(current).bottomLeft() + QPoint(40, 0)));
}

void TQORGridSQL::fillHeaderMenu(QMenu& menu, int column) {
    const bool sortable = column >= 0 && sortAllowed_ && GetRowCount() && layout_.columns[column].isSortable();
    // A menu takes a single & as the mark of a shortcut key, so "R&D" has to become "R&&D".
    const QString caption = column < 0 ? QString() : layout_.columns[column].heading().replace(u'&', "&&");
    if (column >= 0 && fillColumnMenu_) {
        fillColumnMenu_(menu, layout_.columns[column].caption);
        if (!menu.isEmpty()) menu.addSeparator();
    }
    const auto add = [&](const QString& text, bool enabled, std::function<void()> body) {
        QAction* action = menu.addAction(text, this, handler(std::move(body)));
        action->setEnabled(enabled);
        return action;
    };
    // The column is copied into the entry, which runs after this method has returned.
    add(QString("Sort Ascending:    ") + caption, sortable, [=, this] { sortBy(column, false); });
    add(QString("Sort Descending:  ") + caption, sortable, [=, this] { sortBy(column, true); });
    add("Advanced Sort...", sortAllowed_, [this] { AdvancedSortClick(); });
    menu.addSeparator();
    add("Print Grid...", MayPrint(), [this] { PrintGridClick(); });
    menu.addSeparator();
    add("Restore Default Settings", sortAllowed_, [this] { RestoreDefaults(); });
    QAction* fit = add("AutoFit Columns", sortAllowed_, [this] {
        // fit() leaves the widths in the layout alone, so switching this off again brings them
        // back.
        layout_.autoSize = !layout_.autoSize;
        columns_->fit();
        widthsChanged_ = true;
        WriteIni();
    });
    fit->setCheckable(true);
    // The entry is connected already, but setChecked() doesn't emit triggered(), so its body
    // doesn't run here.
    fit->setChecked(layout_.autoSize);
}
