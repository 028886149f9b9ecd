/*
 * Serves a result set to Qt's views without copying its rows. Three layers work together: the
 * result itself, which stays as it came; order_, which leads from a shown row to its row in the
 * result once the two differ; and changed_, which holds texts that replace those of the result.
 * Methods that take a shown row translate it through order_ first, and text() then asks changed_
 * before the result. Because setRows drops the changes, a refresh has to call ticks() before it
 * and setTicks() after it.
 */
#include "controls/grid/grid_model.h"

#include "controls/house_style.h"

#include <algorithm>
#include <numeric>

void GridModel::setRows(ResultSet rows, const GridLayout& layout, const QList<int>& sortedBy) {
    beginResetModel();
    rows_ = std::move(rows);
    ordered_ = false;
    // The changes are kept by row number of the old result and would land on other rows of the new
    // one.
    changed_.clear();
    takeColumns(layout);
    if (!sortedBy.isEmpty()) settleOrder(sortedBy);
    endResetModel();
}

// Views are told of new texts and captions but not of new columns, so the layout should have as
// many columns as the one before.
void GridModel::setLayout(const GridLayout& layout) {
    takeColumns(layout); // the selected row stays
    Q_EMIT headerDataChanged(Qt::Horizontal, 0, columnCount() - 1);
    if (rowCount() > 0) Q_EMIT dataChanged(index(0, 0), index(rowCount() - 1, columnCount() - 1));
}

void GridModel::takeColumns(const GridLayout& layout) {
    columns_ = layout.columns;
    domains_.clear();
    // domains_ runs parallel to columns_. A hidden column gets no formatting, so screens read its
    // text as the server sent it, apart from the trimming.
    for (const GridColumn& column : columns_) domains_.push_back(column.isHidden() ? Domain::None : DomainNamed(column.domain));
}

// A cell has no rows below it, hence 0 for a valid parent; the same goes for the columns.
int GridModel::rowCount(const QModelIndex& parent) const { return parent.isValid() ? 0 : ordered_ ? int(order_.size()) : rows_.rowCount(); }

int GridModel::columnCount(const QModelIndex& parent) const { return parent.isValid() ? 0 : int(columns_.size()); }

QString GridModel::text(int row, int column) const {
    if (row < 0 || row >= rowCount() || column < 0 || column >= columnCount()) return {};
    // The row in the result, or a negative number for a row that addRow made.
    const int from = ordered_ ? order_[row] : row;
    if (!changed_.empty())
        if (const auto found = changed_.find(cell(from, column)); found != changed_.end()) return found->second;
    // An added row has no texts but the changed ones, and the layout may name more columns than
    // the result has.
    if (from < 0 || column >= rows_.columnCount()) return {};
    return shown(rows_, from, column);
}

QString GridModel::shown(const ResultSet& rows, int row, int column) const {
    const QString text = rows.value(row, column).trimmed();
    return domains_[column] == Domain::None ? text : DomainFormat(domains_[column], text);
}

// The new texts go into changed_, formatted as this model formats its own. The result keeps the
// old bytes, so identity() and findIdentity() still know the row by its former values.
void GridModel::replaceRow(int row, const ResultSet& rows, int from) {
    for (int column = 0; column < std::min(columnCount(), rows.columnCount()); ++column)
        if (!columns_[column].isCheckBox()) changed_[cell(ordered_ ? order_[row] : row, column)] = shown(rows, from, column);
    Q_EMIT dataChanged(index(row, 0), index(row, columnCount() - 1));
}

void GridModel::setText(int row, int column, const QString& text) {
    // Kept under the row of the result, not the shown one, so the text stays with its row when
    // others above it are removed. It is shown as given, without formatting.
    changed_[cell(ordered_ ? order_[row] : row, column)] = text;
    const QModelIndex index = this->index(row, column);
    Q_EMIT dataChanged(index, index);
}

void GridModel::ownOrder() {
    // An order that exists may already lack removed rows and must not be filled again.
    if (ordered_) return;
    order_.resize(size_t(rows_.rowCount()));
    std::iota(order_.begin(), order_.end(), 0);
    ordered_ = true;
}

// A server sends rows that are alike in these columns now in one order, now in another: the last column, their key, decides.
void GridModel::settleOrder(const QList<int>& sortedBy) {
    // The rows must already come sorted by these columns, since only neighbours are compared. Rows
    // A, A, B with the keys 7, 3, 5 become 3, 7, 5: the two A change places and B stays.
    ownOrder();
    const int key = rows_.columnCount() - 1;
    for (auto from = order_.begin(), to = from; from != order_.end(); from = to) {
        // The search starts at the row that it compares with, which is always like itself, so each
        // group has at least one row and the loop moves on.
        to = std::find_if(from, order_.end(), [&](int row) {
            return std::ranges::any_of(sortedBy, [&](int column) { return rows_.bytes(row, column) != rows_.bytes(*from, column); });
        });
        // Keys are compared as bytes, so "10" comes before "9". That is enough, as the order needs
        // to be the same each time, not to be numeric.
        std::stable_sort(from, to, [&](int one, int other) { return rows_.bytes(one, key) < rows_.bytes(other, key); });
    }
}

int GridModel::addRow() {
    ownOrder();
    const int row = rowCount();
    beginInsertRows({}, row, row);
    // Added rows get -1, -2 and so on. The numbers aren't used again after a removal, or a new row
    // would show the changed texts of the removed one.
    order_.push_back(-++added_);
    endInsertRows();
    return row;
}

void GridModel::removeRow(int row) {
    if (row < 0 || row >= rowCount()) return;
    ownOrder();
    beginRemoveRows({}, row, row);
    // Texts changed in this row stay in changed_, but no shown row leads to them any more.
    order_.erase(order_.begin() + row);
    endRemoveRows();
}

// Built from the bytes of the result, each followed by a separator, so that "1" and "23" differ
// from "12" and "3". Added rows and rows out of range have an empty identity.
QByteArray GridModel::identity(int row, const QList<int>& columns) const {
    QByteArray identity;
    const int from = row < 0 || row >= rowCount() ? -1 : ordered_ ? order_[row] : row;
    if (from < 0) return identity;
    const auto add = [&](int column) {
        if (column < rows_.columnCount()) identity.append(rows_.bytes(from, column).toByteArray()).append('\x1f');
    };
    if (columns.isEmpty())
        for (int column = 0; column < rows_.columnCount(); ++column) add(column);
    for (int column : columns) add(column);
    return identity;
}

int GridModel::findIdentity(const QByteArray& identity, const QList<int>& columns) const {
    if (identity.isEmpty()) return -1;
    const int first = columns.isEmpty() ? 0 : columns.first();
    // The first value is compared alone, which spares building the whole identity for most rows
    // that don't match. The columns must be those with which the identity was made.
    const QByteArray start = identity.left(identity.indexOf('\x1f'));
    for (int row = 0; row < rowCount(); ++row) {
        const int from = ordered_ ? order_[row] : row;
        if (from < 0 || first >= rows_.columnCount() || rows_.bytes(from, first) != start) continue;
        if (this->identity(row, columns) == identity) return row;
    }
    return -1;
}

// Takes the check boxes that were changed, unticked ones included; boxes as the server sent them
// are left out.
GridModel::Ticks GridModel::ticks(const QList<int>& key) const {
    Ticks ticks;
    for (int row = 0; row < rowCount() && !changed_.empty(); ++row)
        for (int column = 0; column < columns_.size(); ++column)
            if (columns_[column].isCheckBox())
                if (const auto found = changed_.find(cell(ordered_ ? order_[row] : row, column)); found != changed_.end())
                    ticks.insert(identity(row, key), {column, found->second});
    return ticks;
}

// Rows that the key doesn't tell apart stay as they are: nobody has ticked all of them. Nor is one ticked that has lost its box.
void GridModel::setTicks(const Ticks& ticks, const QList<int>& key) {
    // Finds the row for each key before anything is set. If rows 2 and 5 share a key it is marked
    // -1, and neither gets the tick.
    QHash<QByteArray, int> rows;
    for (int row = 0; row < rowCount() && !ticks.isEmpty(); ++row) {
        const QByteArray identity = this->identity(row, key);
        if (ticks.contains(identity)) rows.insert(identity, rows.contains(identity) ? -1 : row);
    }
    // Ticks carry column numbers, so the layout must have its columns in the same places as when
    // ticks() was called.
    for (const auto& [identity, row] : rows.asKeyValueRange())
        for (const auto& [column, text] : ticks.values(identity))
            if (row >= 0 && columns_[column].hasBox(this->text(row, column))) setText(row, column, text);
}

QVariant GridModel::data(const QModelIndex& index, int role) const {
    // The index must be valid, as its column is read before anything else.
    if (const GridColumn& column = columns_[index.column()]; column.isCheckBox() && role != Qt::DisplayRole) { // as it is read aloud
        const QString cell = text(index.row(), index.column());
        // Without a check state the cell counts as having no box.
        if (!column.hasBox(cell)) return {};
        if (role == Qt::CheckStateRole) return cell == "1" ? Qt::Checked : Qt::Unchecked;
        if (role == Qt::AccessibleTextRole) return column.heading();
        return {};
    }
    if (role == Qt::DisplayRole || role == Qt::AccessibleTextRole) return text(index.row(), index.column());
    if (role == Qt::ToolTipRole) return inTipLines(text(index.row(), index.column()));
    return {};
}

// Where there is a box it is read aloud as one, ticked or not.
Qt::ItemFlags GridModel::flags(const QModelIndex& index) const { return QAbstractTableModel::flags(index) | Qt::ItemIsUserCheckable; }

QVariant GridModel::headerData(int section, Qt::Orientation orientation, int role) const {
    // Rows get no heading either, where the base class would give their numbers.
    if (orientation != Qt::Horizontal || section >= columns_.size()) return {};
    if (role == Qt::DisplayRole) return columns_[section].heading();
    if (role == Qt::TextAlignmentRole) return int(columns_[section].alignment() | Qt::AlignVCenter);
    return {};
}

// The result and the order; changed texts are not counted.
qsizetype GridModel::memory() const { return rows_.memory() + qsizetype(order_.capacity() * sizeof(int)); }
