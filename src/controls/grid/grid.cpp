/*
 * Shows the rows of a database procedure, or of a result set handed in, as a list that can be
 * sorted, and keeps the user's column widths and order. Setting a procedure brings its layout;
 * RefreshSQL then runs it, gives the rows to the model and looks for the former current row.
 * Layout, sort order and model are shared by nearly all methods. Row numbers as in SetRow and
 * columns in a sort order count from 1, the indexes of model and layout from 0. Typed cells turn
 * sorting off and can refuse a refresh or a change of row.
 */
#include "controls/grid/grid.h"

#include "controls/fields/panel.h"
#include "controls/grid/grid_columns.h"
#include "controls/grid/grid_delegate.h"
#include "controls/grid/grid_dialogs.h"
#include "controls/grid/grid_header.h"
#include "controls/grid/grid_model.h"
#include "controls/grid/grid_pinned.h"
#include "controls/grid/grid_totals.h"
#include "controls/grid/grid_typing.h"
#include "controls/house_style.h"
#include "controls/session.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/text.h"
#include "database/database.h"
#include "database/exports.h"
#include "database/logs.h"

#include <QApplication>
#include <QFile>
#include <QHeaderView>
#include <QLabel>
#include <QMenu>
#include <QScopeGuard>
#include <QScreen>
#include <QScrollBar>
#include <QTableView>
#include <QTimer>
#include <QVBoxLayout>

static constexpr int rowHeight = 25;

// Stands there as long as the list has no rows.
static QLabel* addEmptyNote(QTableView& list) {
    auto* place = new QVBoxLayout(list.viewport());
    place->setContentsMargins(12, 28, 12, 12);
    auto* note = new QLabel("None");
    place->addWidget(note);
    note->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    note->setProperty("quiet", true);
    note->setWordWrap(true);
    note->setAttribute(Qt::WA_TransparentForMouseEvents);
    // Runs on the model's signals only, so the note is there from the start until rows come. The
    // note is also the context of the connections, which end with it.
    const auto show = [note, model = list.model()] { note->setVisible(model->rowCount() == 0); };
    QObject::connect(list.model(), &QAbstractItemModel::modelReset, note, show);
    QObject::connect(list.model(), &QAbstractItemModel::rowsInserted, note, show);
    QObject::connect(list.model(), &QAbstractItemModel::rowsRemoved, note, show);
    return note;
}

namespace {
// Commands go to the current row: Ctrl and a click don't take its highlight.
class RowView : public QTableView {
    using QTableView::QTableView;
    // Without the event Qt doesn't see the Ctrl key and plainly selects the row. In the other
    // selection modes the event is passed on, so Ctrl and Shift work as usual.
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& row, const QEvent* event) const override {
        return QTableView::selectionCommand(row, selectionMode() == SingleSelection ? nullptr : event);
    }
};
} // namespace

TQORGridSQL::TQORGridSQL(QWidget* parent)
    : QWidget(parent), database_(&db1), model_(new GridModel(this)), view_(new RowView(this)), delegate_(new GridDelegate(*model_, view_)),
      columns_(new GridColumns(*view_, *model_, layout_)) {
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(view_);
    setFocusProxy(view_);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumSize(200, 110);

    view_->setModel(model_);
    view_->setItemDelegate(delegate_);
    view_->setSelectionBehavior(QAbstractItemView::SelectRows);
    view_->setSelectionMode(QAbstractItemView::SingleSelection);
    // Qt's own editors stay closed; cells are typed in through GridTyping.
    view_->setEditTriggers(QAbstractItemView::NoEditTriggers);
    view_->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    view_->setShowGrid(false);
    view_->setWordWrap(false);
    // Tab leaves the list for the next control instead of walking from cell to cell.
    view_->setTabKeyNavigation(false);
    view_->verticalHeader()->hide();
    view_->verticalHeader()->setMinimumSectionSize(rowHeight);
    view_->verticalHeader()->setDefaultSectionSize(rowHeight);
    view_->verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);

    auto* header = new GridHeader(view_);
    view_->setHorizontalHeader(header);
    connect(header, &QHeaderView::customContextMenuRequested, this, [this, header](const QPoint& position) {
        QMenu menu;
        fillHeaderMenu(menu, header->logicalIndexAt(position));
        menu.exec(header->mapToGlobal(position));
    });
    connect(header, &QHeaderView::sectionClicked, this, [this](int column) {
        // A click on a column that is sorted upwards turns it round; any other click sorts
        // upwards. Three clicks on one column give up, down, up.
        const bool again = IsSortedByColumn(layout_.columns[column].caption, Qt::AscendingOrder);
        runHandler([&] { sortBy(column, again); });
    });
    connect(header, &QHeaderView::sectionResized, this, [this, header](int column, int before, int now) {
        // Only a drag by the user counts. Widths also change while columns are being fitted or
        // rows are read, and those must not be saved as his choice.
        if (columns_->isFitting() || !header->isPressed() || refreshing_) return;
        // The elastic column hands its change to its neighbour: dragged from 120 to 100, it passes
        // on 20. If the neighbour can't take it, nothing is recorded.
        if (column == columns_->elastic() && !columns_->widenNext(column, before - now)) return;
        widthsChanged_ = true;
        layout_.autoSize = false; // else it would have its old width again
        columns_->keepWidths();
        columns_->fit();
    });
    connect(view_, &QTableView::doubleClicked, this, &TQORGridSQL::doubleClicked);
    // Mouse events arrive at the viewport and keys at the view itself, so both are watched.
    view_->viewport()->installEventFilter(this);
    view_->installEventFilter(this);

    new GridPinned(*view_, *model_, layout_);

    // With a time of 0 it fires when control is back in the event loop, and a new start replaces a
    // waiting one. Many insertions in a row are therefore measured once. During typing the widths
    // stay as they are.
    auto* fit = new QTimer(this); // once the texts of new rows are there, too
    fit->setSingleShot(true);
    fit->callOnTimeout(this, [this] { columns_->measure(); });
    connect(model_, &GridModel::rowsInserted, fit, [this, fit] {
        if (!typing_) fit->start(0);
    });

    // Needs the model, which was set above.
    empty_ = addEmptyNote(*view_);
}

TQORGridSQL::~TQORGridSQL() {
    // The last chance to save widths and order. An exception that left a destructor would end the
    // program, hence the handler.
    runHandler([this] { WriteIni(); });
}

// --- Layout

void TQORGridSQL::SetQORSQLProcedure(const QString& procedure) {
    // Before the layout is replaced: what the user changed belongs to the old procedure.
    WriteIni();
    layout_.procedure = procedure.trimmed();
    if (layout_.procedure.isEmpty()) return;
    layout_ = readGridLayout(layout_.procedure);
    // A layout without columns means that none is stored. The columns are then made from the
    // result in readRows, and WriteIni leaves them alone.
    hasMaster_ = !layout_.columns.isEmpty();
    // Looks the captions up in layout_, so it has to follow the new layout.
    SaveCurrentRow(layout_.key);
    nullColumns_.clear();
    widthsChanged_ = false;
    model_->setRows({}, layout_);
    SetQORSortOrder(layout_.sortOrder);
    applyLayout();
}

void TQORGridSQL::RestoreDefaults() {
    const GridLayout master = readGridLayout(layout_.procedure, true);
    // The two layouts may differ in length, so only the columns that both have get their width
    // back.
    for (int i = 0; i < std::min(layout_.columns.size(), master.columns.size()); ++i) layout_.columns[i].width = master.columns[i].width;
    layout_.sortOrder = master.sortOrder;
    layout_.autoSize = master.autoSize;
    layout_.isUsers = widthsChanged_ = false;
    // Asked before the next line overwrites sortOrder_. The rows are read again only if their
    // order really changes.
    const bool sorted = sortOrder_ != master.sortOrder;
    SetQORSortOrder(master.sortOrder);
    if (sorted && sortAllowed_ && IsFilled()) RefreshSQL();
}

void TQORGridSQL::WriteIni() {
    if (!hasMaster_ || layout_.columns.isEmpty()) return;
    // Where the order isn't to be kept, it is compared with itself, so sorting alone causes no
    // writing.
    const QString order = saveSortOrder_ ? sortOrder_ : layout_.sortOrder;
    if (!widthsChanged_ && order == layout_.sortOrder) return;
    if (widthsChanged_) columns_->keepWidths();
    // This and the order are settled before the writing, so if that fails, the next call doesn't
    // try the same again.
    widthsChanged_ = false;
    layout_.sortOrder = order;
    writeGridLayout(layout_);
}

QSize TQORGridSQL::sizeHint() const {
    // Columns of 300 ask for 324 and get the minimum of 480; columns of 900 get 924. The screen's
    // width is the upper limit.
    const int scrollBar = 24;
    return {std::clamp(columns_->width() + scrollBar, 480, screen()->size().width()), 400};
}

void TQORGridSQL::applyLayout() {
    columns_->show(EnableTempBuddy);
    showSortOrder();
    updateGeometry();
}

void TQORGridSQL::SetColumnCaption(const QString& caption, const QString& other) {
    const int column = layout_.indexOf(caption);
    if (column < 0) return;
    // Only the title changes. The caption stays the name by which all methods look the column up.
    layout_.columns[column].title = other;
    model_->setLayout(layout_);
    columns_->fit();
}

void TQORGridSQL::SetColumnLook(const QString& caption, const QString& domain, GridColumn::Align align) {
    GridColumn& column = layout_.columns[columnOf(caption)];
    column.domain = domain;
    column.align = align;
    model_->setLayout(layout_);
}

void TQORGridSQL::SetColumnHidden(const QString& caption, bool hidden) {
    view_->setColumnHidden(columnOf(caption), hidden);
    columns_->fit();
}

void TQORGridSQL::HideNullColumns() {
    // What the last call hid is shown first, so a column that has been filled since comes back.
    for (int column : std::exchange(nullColumns_, {})) view_->setColumnHidden(column, false);
    // With one row or none nothing is hidden: a single row says too little about a column.
    for (int column = 0; GetRowCount() > 1 && column < layout_.columns.size(); ++column) {
        // A column that is already hidden counts as not empty. It stays off the list, so the next
        // call won't bring it to light.
        bool empty = !view_->isColumnHidden(column);
        for (int row = 0; empty && row < GetRowCount(); ++row) empty = model_->text(row, column).isEmpty();
        if (empty) nullColumns_.append(column);
    }
    for (int column : nullColumns_) view_->setColumnHidden(column, true);
    columns_->fit();
}

void TQORGridSQL::SetEmptyText(const QString& text) { empty_->setText(text); }

// --- Filling

QString TQORGridSQL::command(const QString& parameters) const {
    // The order goes first, in quotes. Order "2 DESC" and parameters "5" give the procedure's name
    // followed by '2 DESC' , 5; without an order only 5 follows.
    QString text = layout_.procedure;
    if (!sortOrder_.isEmpty()) text += QString(" '%1'").arg(sortOrder_);
    if (!parameters.isEmpty()) text += (sortOrder_.isEmpty() ? " " : " , ") + parameters;
    return text;
}

void TQORGridSQL::SetRows(ResultSet rows) {
    // Only takes the rows; they are shown by the next RefreshSQL.
    ownRows_ = std::move(rows);
    filledBy_.clear();
    if (!hasMaster_) layout_.columns.clear(); // they are named by the rows
}

void TQORGridSQL::readRows() {
    // Keeps a second refresh out while this one runs, and tells CancelGrid that there is something
    // to cancel.
    refreshing_ = true;
    QApplication::setOverrideCursor(Qt::WaitCursor);
    // Runs on an exception, too. Otherwise the wait cursor would stay and refreshing_ would block
    // every later refresh.
    const auto done = qScopeGuard([this] {
        QApplication::restoreOverrideCursor();
        refreshing_ = false;
    });
    ResultSet rows = ownRows_ ? ownRows_->inOrder(sortOrder_) : database_->Query(command(parameters_));
    const bool showsAll = layout_.columns.isEmpty(); // of a procedure without a layout
    if (showsAll) {
        for (int i = 0; i < rows.columnCount(); ++i)
            layout_.columns.append({.caption = QString(rows.column(i).name).replace(u'_', u' '),
                                    .align = rows.isNumber(i) ? GridColumn::Right : GridColumn::Left});
        nameColumns(layout_.columns);
    }
    // The sort columns as indexes: "3,1" becomes 2 and 0. Numbers beyond the result are left out,
    // and rows handed in pass none.
    QList<int> sortedBy;
    if (sortAllowed_ && !ownRows_)
        for (const QString& entry : sortOrder_.split(u','))
            if (const int column = QORStrToInt(entry) - 1; column >= 0 && column < rows.columnCount()) sortedBy.append(column);
    model_->setRows(std::move(rows), layout_, sortedBy);
    if (showsAll) applyLayout();
    columns_->measure();
    updateGeometry();
    // Reached only when the rows are in. After a failed query it still names what filled the list
    // before.
    filledBy_ = question();
    LogCmd(QString("finished populating grid with %1 rows").arg(GetRowCount()));
}

void TQORGridSQL::RefreshSQL() {
    // The typed cell is asked last, so it isn't made to leave when there is nothing to refresh
    // anyway.
    if (refreshing_ || (layout_.procedure.isEmpty() && !ownRows_) || (typing_ && !typing_->leave())) return;
    // The same question as last time. Only then are ticks carried over and a vanished row replaced
    // by its neighbour.
    const bool again = filledBy_ == question();
    const int row = GetRow() - 1, top = view_->verticalScrollBar()->value();
    const QList<int> key = KeyColumns();
    // Taken before the model is refilled: the row with all its columns, and by its key alone.
    const QByteArray whole = model_->identity(row, {}), chosen = model_->identity(row, key);
    const GridModel::Ticks ticks = again ? model_->ticks(key) : GridModel::Ticks();
    readRows();
    model_->setTicks(ticks, key);
    // Sent before the old row is looked for, so if a handler moves rows, it is still found at its
    // new place.
    Q_EMIT sqlDone();

    // The unchanged row wins, which matters where several rows share a key.
    int same = model_->findIdentity(whole, {});
    if (same < 0) same = model_->findIdentity(chosen, key);         // it was changed
    // If the last of ten rows is gone, index 9 becomes 8, the new last one.
    if (same < 0 && again) same = std::min(row, GetRowCount() - 1); // it was deleted
    // Nothing found leads to the first row; in an empty list SetRow turns the 1 into 0.
    SetRow(same + 1 > 0 ? same + 1 : 1);
    if (same < 0 || row < 0) return;
    view_->doItemsLayout(); // else the scroll bar still has its old range
    QScrollBar& bar = *view_->verticalScrollBar();
    const bool showsBeginning = top == 0 && same < bar.pageStep(); // and so what is new there
    // The row keeps its distance from the upper edge. With the list scrolled to 25, a row that
    // moves from 30 to 33 sets the bar to 28.
    bar.setValue(showsBeginning ? 0 : same - row + top);
}

bool TQORGridSQL::RefreshRow(const QString& key, const QString& parameters) {
    // The last column holds the row's key. An identity closes each value with \x1f, so the key
    // with this sign added equals the identity of that column.
    const int last = model_->columnCount() - 1, row = model_->findIdentity(key.toUtf8() + '\x1f', {last});
    if (refreshing_ || row < 0) return false;
    const ResultSet found = database_->Query(command(parameters));
    // The parameters may bring more rows than the one wanted, so its key is searched for.
    for (int i = 0; i < found.rowCount(); ++i)
        if (found.value(i, last) == key) {
            model_->replaceRow(row, found, i);
            columns_->measure();
            return true;
        }
    // Not in the answer, so the row no longer belongs in the list. Asked before the removal, which
    // moves the current row.
    const bool chosen = row == GetRow() - 1;
    model_->removeRow(row);
    if (chosen) SetRow(std::min(row + 1, GetRowCount()));
    return true;
}

bool TQORGridSQL::CancelGrid() {
    if (refreshing_) database_->Cancel();
    // The flag is still set here; readRows takes it back when its query ends.
    return refreshing_;
}

void TQORGridSQL::Clear() {
    model_->setRows({}, layout_);
    filledBy_.clear();
}

// --- Order

void TQORGridSQL::SetQORSortOrder(const QString& order) {
    // Brings an order into one form: upper case, since " DESC" is compared exactly, each column
    // once with its first entry, and five columns at most. "2 desc, 3,2" becomes "2 DESC,3". The
    // rows themselves are not sorted here.
    QStringList entries;
    QList<int> columns;
    for (const QString& piece : order.toUpper().split(u',', Qt::SkipEmptyParts)) {
        const int column = QORStrToInt(piece.trimmed().section(u' ', 0, 0));
        if (columns.contains(column) || columns.size() == 5) continue;
        columns.append(column);
        entries.append(piece.trimmed());
    }
    sortOrder_ = entries.join(u',');
    showSortOrder();
}

void TQORGridSQL::SetSortAllowed(bool allowed) {
    sortAllowed_ = allowed && !typing_; // sorting fills the list anew
    showSortOrder();
}

void TQORGridSQL::showSortOrder() {
    QHeaderView* header = view_->horizontalHeader();
    int column = -1;
    QString shown; // the first column that can be seen
    for (const QString& entry : sortOrder_.split(u',')) {
        const int index = QORStrToInt(entry) - 1;
        if (column >= 0 || index < 0 || index >= layout_.columns.size() || layout_.columns[index].isHidden()) continue;
        column = index;
        shown = entry;
    }
    // The check of column comes before its use as an index, as it is -1 when no sorted column can
    // be seen.
    header->setSortIndicatorShown(sortAllowed_ && column >= 0 && layout_.columns[column].isSortable());
    header->setSortIndicator(column, shown.endsWith(" DESC") ? Qt::DescendingOrder : Qt::AscendingOrder);
    columns_->fit(); // its arrow needs room
}

bool TQORGridSQL::IsSortedByColumn(const QString& caption, std::optional<Qt::SortOrder> direction) const {
    const int column = layout_.indexOf(caption);
    const QString first = sortOrder_.section(u',', 0, 0);
    // Only the first entry counts. With "3 DESC,1" the third column is sorted, and the first is
    // not. Without a direction either one will do.
    if (column < 0 || QORStrToInt(first) != column + 1) return false;
    return !direction || first.endsWith(" DESC") == (direction == Qt::DescendingOrder);
}

void TQORGridSQL::sortBy(int column, bool descending) {
    showSortOrder(); // Qt has moved its arrow already
    if (!sortAllowed_ || GetRowCount() == 0 || !layout_.columns[column].isSortable()) return;
    // A click replaces the whole order, further columns included; several are set in the sort
    // dialog.
    SetQORSortOrder(QString::number(column + 1) + (descending ? " DESC" : QString()));
    RefreshSQL();
}

// --- Rows

int TQORGridSQL::GetRowCount() const { return model_->rowCount(); }

// Without a current cell Qt's row is -1, which makes 0 here as well.
int TQORGridSQL::GetRow() const { return GetRowCount() ? view_->currentIndex().row() + 1 : 0; }

int TQORGridSQL::firstText() const {
    int column = 0;
    // Stops at the last column even if that one is hidden or no text, so the result is a valid
    // index as long as there are columns.
    while (column < layout_.columns.size() - 1 && (view_->isColumnHidden(column) || layout_.columns[column].draw != GridColumn::Text))
        ++column;
    return column;
}

void TQORGridSQL::SetRow(int row) {
    row = std::clamp(row, 0, GetRowCount());
    // A cell that refuses to be left stops everything, the signal included, so nobody is told of a
    // move that didn't happen.
    if (typing_ && !typing_->leave()) return;
    if (row > 0 && row != GetRow()) {
        const QModelIndex index = model_->index(row - 1, firstText());
        const int left = view_->horizontalScrollBar()->value(); // another row is no reason to move sideways
        view_->setCurrentIndex(index);
        view_->scrollTo(index);
        view_->horizontalScrollBar()->setValue(left);
    }
    // Also sent when the row is the same or the list is empty. After a refresh the same number may
    // stand for other data, and listeners need to hear of it.
    Q_EMIT clicked();
    if (typing_ && view_->hasFocus()) typing_->begin();
}

bool TQORGridSQL::IncRow() {
    if (GetRow() >= GetRowCount()) return false;
    SetRow(GetRow() + 1);
    return true;
}

bool TQORGridSQL::SelectRow(const QStringList& captions, const QStringList& values, bool select) {
    if (captions.size() != values.size())
        throw EAbort(QString("Programming error - ColumnNames has %1 items but CellValues has %2").arg(captions.size()).arg(values.size()));
    // Comes before the captions are looked up, so an unknown one throws only when there are rows.
    if (GetRowCount() == 0) return false;
    QList<int> columns;
    for (const QString& caption : captions) columns.append(columnOf(caption));
    for (int row = 0; row < GetRowCount(); ++row) {
        bool same = true;
        // Upper and lower case are the same here, and the wanted value is trimmed while the cell's
        // text is taken as it stands.
        for (int i = 0; same && i < columns.size(); ++i)
            same = model_->text(row, columns[i]).compare(values[i].trimmed(), Qt::CaseInsensitive) == 0;
        if (!same) continue;
        // Without select this only answers whether such a row exists.
        if (select) SetRow(row + 1);
        return true;
    }
    return false;
}

void TQORGridSQL::SaveCurrentRow(const QStringList& captions) {
    // Saves no row but the columns by which a row is recognised after a refresh. Unknown captions
    // are dropped; if none remains, KeyColumns falls back on the last column.
    rowColumns_.clear();
    for (const QString& caption : captions)
        if (const int column = layout_.indexOf(caption); column >= 0) rowColumns_.append(column);
}

QList<int> TQORGridSQL::KeyColumns() const { return rowColumns_.isEmpty() ? QList{model_->columnCount() - 1} : rowColumns_; }

int TQORGridSQL::AddBlankRow() {
    int last = GetRowCount();
    // A last row that is still blank is used again, so repeated calls don't pile up empty rows.
    bool blank = last > 0;
    for (int column = 0; blank && column < layout_.columns.size(); ++column) blank = model_->text(last - 1, column).isEmpty();
    if (!blank) last = model_->addRow() + 1;
    SetRow(last);
    return last;
}

void TQORGridSQL::DeleteRow(int row) {
    const int index = rowOf(row);
    if (index < 0 || index >= GetRowCount()) return;
    if (typing_) typing_->drop();
    model_->removeRow(index);
    // The next row has moved up to the same number: after row 3 of 5 the new row 3 is chosen,
    // after row 5 it is row 4.
    SetRow(std::min(index + 1, GetRowCount()));
}

// --- Cells

int TQORGridSQL::columnOf(const QString& caption) const {
    const int column = layout_.indexOf(caption);
    // Most methods want this error. Those that ask layout_.indexOf themselves, such as
    // SetColumnCaption, pass over an unknown caption in silence.
    if (column < 0) throw EAbort(QString("Unknown column name \"%1\"").arg(caption));
    return column;
}

QString TQORGridSQL::CellText(const QString& caption, int row) const {
    return GetRowCount() ? model_->text(rowOf(row), columnOf(caption)) : QString();
}

// The column counts from 1 here, unlike in checkedTexts.
QString TQORGridSQL::CellAt(int column, int row) const { return model_->text(rowOf(row), column - 1); }

QString TQORGridSQL::RowKey(int row) const { return CellAt(model_->columnCount(), row); }

void TQORGridSQL::SetCellText(const QString& caption, const QString& value, int row) {
    if (GetRowCount() == 0) return;
    const int column = columnOf(caption), index = rowOf(row);
    if (index >= GetRowCount()) throw EAbort(QString("Row %1 is out of range - rowcount = %2").arg(row).arg(GetRowCount()));
    model_->setText(index, column, value.trimmed());
}

QString TQORGridSQL::GridAsString() const {
    QString all;
    for (int row = 0; row < GetRowCount(); ++row)
        for (int column = 0; column < layout_.columns.size(); ++column) all += model_->text(row, column) + u' ';
    return all;
}

// --- Typed cells

QWidget* TQORGridSQL::cellArea() const { return view_->viewport(); }

GridTyping& TQORGridSQL::typing() {
    if (!typing_) {
        // Set before SetSortAllowed, which from now on turns down every wish to sort.
        typing_ = new GridTyping(*this);
        delegate_->typing = typing_;
        SetSortAllowed(false);
    }
    return *typing_;
}

void TQORGridSQL::addTyped(const QString& caption, TQORPanel* field, std::function<bool(int row)> allowed) {
    field->setObjectName(caption);
    field->A_QORErrorLabel = caption;
    typing().add(columnOf(caption), field, std::move(allowed));
}

void TQORGridSQL::SetTotals(const QStringList& captions, std::function<bool(int row)> counts) {
    // The line of totals is made by the first call; later calls add their columns to it.
    if (!totals_) layout()->addWidget(totals_ = new GridTotals(*view_, *model_));
    QList<int> columns;
    for (const QString& caption : captions) columns.append(columnOf(caption));
    totals_->add(columns, counts);
    delegate_->totals += columns;
}

void TQORGridSQL::EditCell(const QString& caption, int row) { typing().begin(std::max(0, rowOf(row)), columnOf(caption)); }

bool TQORGridSQL::InvalidCell() { return typing_ && typing_->invalidCell(); }

// --- Tick columns

int TQORGridSQL::checkColumn(const QString& caption) const {
    // A named column is taken as it is, tick column or not. Without a name it is the first visible
    // tick column, and -1 when there is none.
    if (!caption.isEmpty()) return layout_.indexOf(caption);
    for (int i = 0; i < layout_.columns.size(); ++i)
        if (layout_.columns[i].isCheckBox() && !view_->isColumnHidden(i)) return i;
    return -1;
}

void TQORGridSQL::SetCheckbox(const QString& caption, bool on) {
    const int column = checkColumn(caption);
    if (column < 0) return;
    // Rows whose cell shows no box keep their text. The signal comes once for all rows, with the
    // current row's number.
    for (int row = 0; row < GetRowCount(); ++row)
        if (layout_.columns[column].hasBox(model_->text(row, column))) model_->setText(row, column, on ? "1" : "0");
    Q_EMIT checked(GetRow(), column + 1, on);
}

int TQORGridSQL::ColumnCheckCount(const QString& caption) const {
    const int column = checkColumn(caption);
    int count = 0;
    for (int row = 0; column >= 0 && row < GetRowCount(); ++row) count += model_->text(row, column) == "1";
    return count;
}

QStringList TQORGridSQL::checkedTexts(int column, const QString& boxCaption) const {
    QStringList texts;
    const int box = checkColumn(boxCaption);
    // Without a tick column the loop doesn't start and the list stays empty.
    for (int row = 0; box >= 0 && row < GetRowCount(); ++row)
        if (model_->text(row, box) == "1") texts.append(model_->text(row, column));
    return texts;
}

QStringList TQORGridSQL::CheckedValues(const QString& caption, const QString& boxCaption) const {
    return checkedTexts(columnOf(caption), boxCaption);
}

QStringList TQORGridSQL::CheckedKeys() const { return checkedTexts(model_->columnCount() - 1, {}); }

// --- Look

void TQORGridSQL::SetRowColour(std::function<QColor(int)> colour) { delegate_->rowColour = std::move(colour); }

void TQORGridSQL::SetAgenda(int column) {
    delegate_->isAgenda = true;
    SetRowColour([this, column](int row) {
        const QDateTime now = QDateTime::currentDateTime(), time = QORStrToDateTime(CellAt(column, row), now);
        // Midnight stands for a whole day. At 15:00 an entry of today without a time is not
        // overdue, one of today at 14:00 is, and so is any of yesterday.
        const bool isDay = time.time() == QTime(0, 0); // which is over when the day is
        return time < (isDay ? now.date().startOfDay() : now.addSecs(-1)) ? house::missing : QColor();
    });
}

void ResetGridSettings() {
    // Goes first, so that the open grids read the defaults afterwards. RestoreDefaults also clears
    // their changed widths, which they would otherwise write again when closed.
    resetGridLayouts();
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* grid = qobject_cast<TQORGridSQL*>(widget)) runHandler([grid] { grid->RestoreDefaults(); });
}

// --- Print, export, sort dialog

void TQORGridSQL::AdvancedSortClick() {
    const QString order = askSortOrder(this, layout_, sortOrder_);
    // Null ends it here, while an empty order that isn't null clears the sorting.
    if (order.isNull()) return;
    SetQORSortOrder(order);
    RefreshSQL();
}

bool TQORGridSQL::MayPrint() const { return printAllowed_ && fieldSession().mayPrintLists(); }

void TQORGridSQL::PrintGridClick() {
    if (!MayPrint()) return;
    LogCmd(QString("Grid Print: ") + layout_.procedure);
    showGridPreview(*this);
}

bool TQORGridSQL::ExportCSV(const QString& fileName) const {
    // Quotes inside a text are doubled, as CSV wants it: a "b" becomes "a ""b""". The text comes
    // as a copy because replace changes it.
    const auto quoted = [](QString text) { return u'"' + text.replace(u'"', QString("\"\"")) + u'"'; };
    QString lines;
    const auto add = [&](auto textOf) {
        QStringList values;
        for (int column = 0; column < layout_.columns.size(); ++column)
            if (!view_->isColumnHidden(column)) values.append(quoted(textOf(column)));
        lines += values.join(u',') + "\r\n";
    };
    add([this](int column) { return layout_.columns[column].heading(); });
    for (int row = 0; row < GetRowCount(); ++row) add([&](int column) { return SpreadsheetText(model_->text(row, column)); });
    // ReplaceFile answers with a text, and an empty one means success.
    return ReplaceFile(fileName, SpreadsheetFile(lines)).isEmpty();
}
