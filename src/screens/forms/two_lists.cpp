/*
 * Moves rows between two grids and writes nothing until the record is saved. Loaded fills both
 * grids and keeps the first one's keys in stored_, against which Changed compares. Buttons, their
 * shortcuts and double clicks lead to moveTo or moveBy, which alter the grids and report it
 * through Edited. Store reads the first list afresh, reconciles it with what was done here and
 * passes the resulting keys to write_. What may be pressed is worked out in enable, on which the
 * moves rely for their limits.
 */
#include "screens/forms/two_lists.h"

#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "controls/house_style.h"
#include "core/errors.h"
#include "core/handler.h"
#include "screens/records/record_save.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QTableView>

// Grid rows count from 1 and model rows from 0, hence the row - 1 here and in write.
static QStringList textsOf(const TQORGridSQL& grid, int row) {
    QStringList texts;
    for (int column = 0; column < grid.Layout().columns.size(); ++column) texts.append(grid.model().text(row - 1, column));
    return texts;
}

// Cells go over by position, not by caption, so both procedures must deliver their columns in the
// same order. If one has more columns, the surplus is left alone.
static void write(TQORGridSQL& grid, int row, const QStringList& texts) {
    for (int column = 0; column < std::min(texts.size(), grid.Layout().columns.size()); ++column)
        grid.model().setText(row - 1, column, texts[column]);
}

TwoLists::TwoLists(FormFields& form, const Look& look, Parameters parameters, Writer write)
    : FormPart(form), look_(look), parameters_(std::move(parameters)), write_(std::move(write)), inside_(*new TQORGridSQL(look.procedure)),
      outside_(*new TQORGridSQL(*look.outsideProcedure ? look.outsideProcedure : look.procedure)) {
    inside_.setObjectName("srcList");
    outside_.setObjectName("dstList");
    const QByteArray one = look.one;
    // With "Event" the buttons say "Add Selected Event" and "Add All Events". Without a word the
    // usual hints apply, and allIn_ and allOut_ stay null.
    const auto hint = [&one](const char* usual, const QByteArray& own) { return one.isEmpty() ? usual : own; };
    in_ = button(hint("Move Left", "Add Selected " + one), "left", Qt::Key_Left, [this] { moveTo(outside_, inside_); });
    if (!one.isEmpty()) allIn_ = button("Add All " + one + 's', "first", Qt::Key_Home, [this] { moveAll(outside_, inside_); });
    out_ = button(hint("Move Right", "Remove Selected " + one), "right", Qt::Key_Right, [this] { moveTo(inside_, outside_); });
    if (!one.isEmpty()) allOut_ = button("Remove All " + one + 's', "last", Qt::Key_End, [this] { moveAll(inside_, outside_); });
    up_ = button("Move Up", "sort_up", Qt::Key_Up, [this] { moveBy(-1); });
    down_ = button("Move Down", "sort_down", Qt::Key_Down, [this] { moveBy(1); });
    if (!look.ordered)
        for (QPushButton* each : {up_, down_}) each->hide();

    auto& all = form.widget("lists", new QWidget);
    all.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto* buttons = new QVBoxLayout;
    buttons->addStretch();
    for (QPushButton* each : buttons_) buttons->addWidget(each);
    buttons->addStretch();
    auto* places = new QGridLayout(&all);
    places->setContentsMargins(0, 0, 0, 0);
    places->addWidget(new QLabel(QString::fromUtf8(look.inside)), 0, 0);
    places->addWidget(new QLabel(QString::fromUtf8(look.outside)), 0, 2);
    places->addWidget(&inside_, 1, 0);
    places->addLayout(buttons, 1, 1);
    places->addWidget(&outside_, 1, 2);
    for (const int column : {0, 2}) places->setColumnStretch(column, 1);

    for (TQORGridSQL* grid : {&inside_, &outside_}) {
        grid->SetSortAllowed(false); // what is moved isn't stored yet
        if (!look.ordered) grid->view().setSelectionMode(QAbstractItemView::ExtendedSelection);
        QObject::connect(grid, &TQORGridSQL::clicked, grid, [this] { enable(); });
    }
    // Through click(), which does nothing on a disabled button, so a double click obeys the same
    // limits as the button.
    QObject::connect(&inside_, &TQORGridSQL::doubleClicked, out_, &QPushButton::click);
    QObject::connect(&outside_, &TQORGridSQL::doubleClicked, in_, &QPushButton::click);
}

QPushButton* TwoLists::button(const QByteArray& hint, const char* icon, Qt::Key key, std::function<void()> click) {
    auto* button = new QPushButton(houseIcon(icon), {});
    const QKeySequence shortcut(Qt::CTRL | key);
    button->setObjectName(QString::fromLatin1(hint).remove(u' '));
    button->setToolTip(QString("%1 (%2)").arg(QLatin1String(hint), shortcut.toString()));
    button->setAccessibleName(QLatin1String(hint));
    // Otherwise Return in a dialog would press the button that has the focus.
    button->setAutoDefault(false);
    button->setStyleSheet("min-width: 20px");
    button->setShortcut(shortcut);
    QObject::connect(button, &QPushButton::clicked, button, handler(std::move(click)));
    buttons_.append(button);
    return button;
}

void TwoLists::Loaded(const QString& key) {
    for (TQORGridSQL* grid : {&inside_, &outside_}) grid->RefreshSQL(parameters_(key, grid == &inside_));
    stored_ = keys();
    enable();
}

// What others have taken in or out since it was read stays so. An order of rows is somebody's as a whole.
void TwoLists::Store(const QString& key) {
    // A second, unseen grid reads what is stored now; the one on the screen keeps the user's
    // moves.
    TQORGridSQL now(look_.procedure);
    now.RefreshSQL(parameters_(key, true));
    const QStringList theirs = keysOf(now), before = std::exchange(stored_, theirs);
    // Refused only if the stored order is neither the one read before nor the one wanted now. Past
    // this line an ordered list goes through the merge below unchanged.
    if (look_.ordered && theirs != before && theirs != keys()) throw ESQLError(ChangedByOthers(QString("\r     ") + theirs.join(", ")));
    QStringList all = keys();
    // Read A, B, C; here C went out and D came in, while others took out A and took in E. The grid
    // has A, B, D and the database B, C, E: A is dropped, C stays out as it was known before, E is
    // added, and B, D, E is written.
    all.removeIf([&](const QString& row) { return before.contains(row) && !theirs.contains(row); });
    for (const QString& row : theirs)
        if (!before.contains(row) && !all.contains(row)) all.append(row); // both may have taken it in
    write_(key, all);
}

QStringList TwoLists::keysOf(const TQORGridSQL& list) const {
    QStringList keys;
    for (int row = 1; row <= list.GetRowCount(); ++row)
        if (!*look_.fixed || list.CellText(QLatin1String(look_.fixed), row).isEmpty())
            keys.append(list.CellText(QLatin1String(look_.key), row));
    // Without an order of its own the list is compared as a set: a row taken out and back in lands
    // at the end, yet counts as no change.
    if (!look_.ordered) keys.sort();
    return keys;
}

void TwoLists::Focus() { (outside_.GetRowCount() > 0 ? outside_ : inside_).view().setFocus(); }

// Accepts any number, 0 and one past the end included, so enable can ask about the neighbours of
// the first and last rows.
bool TwoLists::movable(int row) const {
    return row > 0 && row <= inside_.GetRowCount() && (!*look_.fixed || inside_.CellText(QLatin1String(look_.fixed), row).isEmpty());
}

void TwoLists::moveTo(TQORGridSQL& from, TQORGridSQL& to) {
    QList<int> rows;
    for (const QModelIndex& one : from.view().selectionModel()->selectedRows()) rows.append(one.row() + 1);
    // Without a selection the current row is moved.
    if (rows.isEmpty() && from.GetRow() > 0) rows.append(from.GetRow());
    if (rows.isEmpty()) return;
    std::sort(rows.begin(), rows.end());
    QList<QStringList> texts;
    for (const int row : rows) texts.append(textsOf(from, row));
    // From the bottom up, as each deletion renumbers the rows below it: with 2 and 5 chosen,
    // deleting 2 first would make 5 into 4. The texts have been copied before.
    for (auto row = rows.crbegin(); row != rows.crend(); ++row) from.DeleteRow(*row);
    // The row that moved up into the gap becomes current, or the last one: of five rows without 4
    // and 5, that is row 3.
    from.SetRow(std::min(rows.first(), from.GetRowCount()));
    for (const QStringList& one : texts) write(to, to.AddBlankRow(), one);
    enable();
    Edited();
}

// Ends because row 1 is made current before each pass, so moveTo has at least one row to take.
void TwoLists::moveAll(TQORGridSQL& from, TQORGridSQL& to) {
    while (from.GetRowCount() > 0) {
        from.SetRow(1);
        moveTo(from, to);
    }
}

// Swaps the texts of two neighbours and follows the moved row. It doesn't check its range: up_ and
// down_ are enabled only if both rows are movable.
void TwoLists::moveBy(int rows) {
    const int row = inside_.GetRow(), other = row + rows;
    const QStringList moved = textsOf(inside_, row);
    write(inside_, row, textsOf(inside_, other));
    write(inside_, other, moved);
    inside_.SetRow(other);
    Edited();
}

void TwoLists::enable() {
    const int row = inside_.GetRow();
    const bool allowed = MayChange(), moves = allowed && movable(row);
    out_->setEnabled(moves);
    // The neighbour must be movable too, or the swap would shift a fixed row: with row 1 fixed,
    // row 2 can't go up.
    up_->setEnabled(moves && movable(row - 1));
    down_->setEnabled(moves && movable(row + 1));
    in_->setEnabled(allowed && outside_.GetRow() > 0);
    if (allIn_) allIn_->setEnabled(allowed && outside_.GetRowCount() > 0);
    if (allOut_) allOut_->setEnabled(allowed && inside_.GetRowCount() > 0);
}
