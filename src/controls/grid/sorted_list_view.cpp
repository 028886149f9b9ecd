#include "controls/grid/sorted_list_view.h"

#include "controls/colours.h"
#include "controls/grid/empty_note.h"
#include "controls/grid/grid_delegate.h"
#include "controls/grid/grid_header.h"
#include "controls/text_widths.h"
#include "core/dates.h"
#include "core/text.h"
#include "database/database.h"

#include <QAbstractTableModel>
#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QStyledItemDelegate>
#include <algorithm>
#include <numeric>

static constexpr int MeasuredRows = 500, WidestColumn = 400;

static bool isText(int type) { return type == 1 || type == 12 || type == -1; }
static bool isDate(int type) { return type >= 9 && type <= 11; }

class TQORSortedListView::Model : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    void setRows(ResultSet rows) {
        beginResetModel();
        rows_ = std::move(rows);
        order_.resize(rows_.rowCount());
        std::iota(order_.begin(), order_.end(), 0);
        endResetModel();
    }
    const ResultSet& rows() const { return rows_; }
    QString text(int row, int column) const {
        return row < 0 || row >= rowCount() || column < 0 || column >= columnCount() ? QString() : rows_.value(order_[row], column);
    }

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : int(order_.size()); }
    int columnCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : rows_.columnCount(); }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override {
        if (orientation != Qt::Horizontal || section >= columnCount()) return {};
        if (role == Qt::TextAlignmentRole) return QVariant(alignment(section));
        return role == Qt::DisplayRole ? QVariant(rows_.column(section).name) : QVariant();
    }
    QVariant data(const QModelIndex& index, int role) const override {
        if (role == Qt::DisplayRole || role == Qt::ToolTipRole) return text(index.row(), index.column());
        if (role == Qt::CheckStateRole && marked && index.column() == 0) return marked(index.row()) ? Qt::Checked : Qt::Unchecked;
        return role == Qt::TextAlignmentRole ? QVariant(alignment(index.column())) : QVariant();
    }
    Qt::ItemFlags flags(const QModelIndex& index) const override {
        const Qt::ItemFlags usual = QAbstractTableModel::flags(index);
        return marked && index.column() == 0 ? usual | Qt::ItemIsUserCheckable : usual;
    }
    bool setData(const QModelIndex& index, const QVariant&, int role) override { // by the mouse
        if (role == Qt::CheckStateRole) clicked(index.row());
        return false;
    }
    std::function<bool(int row)> marked;
    std::function<void(int row)> clicked;

    Qt::Alignment alignment(int column) const {
        const int type = rows_.column(column).type;
        return Qt::AlignVCenter | (isText(type) || isDate(type) ? Qt::AlignLeft : Qt::AlignRight);
    }

    void sort(int column, Qt::SortOrder order) override {
        if (column < 0 || column >= columnCount()) return;
        Q_EMIT layoutAboutToBeChanged();
        const QModelIndexList before = persistentIndexList();
        const std::vector<int> old = order_;
        const int type = rows_.column(column).type;
        auto arrange = [&](auto&& keyOf) { // what can't be read as a number or a date comes first
            std::vector<decltype(keyOf(0))> keys;
            for (int row = 0; row < rows_.rowCount(); ++row) keys.push_back(keyOf(row));
            std::ranges::stable_sort(order_,
                                     [&](int a, int b) { return order == Qt::AscendingOrder ? keys[a] < keys[b] : keys[b] < keys[a]; });
        };
        if (isText(type))
            arrange([&](int row) { return rows_.value(row, column).toCaseFolded(); });
        else if (isDate(type))
            arrange([&](int row) { return QORStrToDateTime(rows_.value(row, column), QDateTime(QDate(1, 1, 1), {})); });
        else
            arrange([&](int row) { return StrToFloatDef(rows_.value(row, column), -1e300); });
        std::vector<int> place(old.size());
        for (std::size_t i = 0; i < order_.size(); ++i) place[order_[i]] = int(i);
        for (const QModelIndex& index : before) changePersistentIndex(index, this->index(place[old[index.row()]], index.column()));
        Q_EMIT layoutChanged();
    }

private:
    ResultSet rows_;
    std::vector<int> order_;
};

namespace {

struct StripedRows : QStyledItemDelegate { // as in the large lists
    using QStyledItemDelegate::QStyledItemDelegate;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override {
        painter->fillRect(option.rect, index.row() % 2 ? Visual.rowEven : Visual.rowOdd);
        QStyledItemDelegate::paint(painter, option, index);
        paintFocus(*painter, option, index);
    }
};

} // namespace

TQORSortedListView::TQORSortedListView(QWidget* parent) : QTableView(parent), model_(new Model(this)) {
    setModel(model_);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setItemDelegate(new StripedRows(this));
    setShowGrid(false);
    setWordWrap(false);
    setTabKeyNavigation(false); // it leads on, to the menu at the side
    verticalHeader()->hide();
    verticalHeader()->setDefaultSectionSize(25);
    setHorizontalHeader(new GridHeader(this));
    horizontalHeader()->setStretchLastSection(true);
    horizontalHeader()->setSortIndicator(0, Qt::AscendingOrder);
    setSortingEnabled(true);
    connect(selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this](const QModelIndex& now) {
        if (!filling_) Q_EMIT selectionChangedTo(now.row());
    });
    empty_ = addEmptyNote(*this);
}

TQORSortedListView::~TQORSortedListView() = default;

void TQORSortedListView::SetEmptyText(const QString& text) { empty_->setText(text); }

void TQORSortedListView::FillListView(const QString& sql, int selectColumn, const QString& selectValue) {
    struct Hourglass {
        Hourglass() { QApplication::setOverrideCursor(Qt::WaitCursor); }
        ~Hourglass() { QApplication::restoreOverrideCursor(); }
    } hourglass;
    SetRows(db1.Query(sql), selectColumn, selectValue);
}

void TQORSortedListView::SetRows(ResultSet rows, int selectColumn, const QString& selectValue) {
    filling_ = true;
    model_->setRows(std::move(rows));
    SortBy(std::clamp(horizontalHeader()->sortIndicatorSection(), 0, std::max(model_->columnCount() - 1, 0)),
           horizontalHeader()->sortIndicatorOrder());
    TextWidths widthOf(font());
    for (int column = 0; column < model_->columnCount(); ++column) {
        int width = fontMetrics().horizontalAdvance(model_->rows().column(column).name) + 36;
        for (int row = 0; row < std::min(RowCount(), MeasuredRows); ++row)
            width = std::max(width, widthOf(Text(row, column)) + (model_->marked && column == 0 ? 46 : 20));
        setColumnWidth(column, std::min(width, WidestColumn));
    }
    for (int column : hidden_) setColumnHidden(column, true);
    int chosen = RowCount() > 0 ? 0 : -1;
    for (int row = 0; !selectValue.isEmpty() && row < RowCount(); ++row)
        if (Text(row, selectColumn) == selectValue) chosen = row;
    if (chosen >= 0) SelectRow(chosen);
    filling_ = false;
    Q_EMIT selectionChangedTo(chosen);
}

int TQORSortedListView::RowCount() const { return model_->rowCount(); }
bool TQORSortedListView::HasSelection() const { return currentIndex().isValid(); }
QString TQORSortedListView::Text(int row, int column) const { return model_->text(row, column); }
QString TQORSortedListView::SelectedText(int column) const { return Text(currentIndex().row(), column); }

void TQORSortedListView::SelectRow(int row) {
    const QModelIndex index = model_->index(row, std::max(currentIndex().column(), 0));
    setCurrentIndex(index);
    scrollTo(index);
}

void TQORSortedListView::SortBy(int column, Qt::SortOrder order) { sortByColumn(column, order); }

void TQORSortedListView::SetMarks(std::function<bool(int row)> marked) {
    model_->marked = std::move(marked);
    model_->clicked = [this](int row) { Q_EMIT markClicked(row); };
}

// Letters find a row; keys that write nothing belong to the window.
void TQORSortedListView::keyPressEvent(QKeyEvent* key) {
    const bool inWord = letter_.isValid() && !letter_.hasExpired(QApplication::keyboardInputInterval());
    if (key->key() == Qt::Key_Space && inWord) {
        keyboardSearch(key->text());
    } else if (key->key() == Qt::Key_Space && model_->marked) {
        if (HasSelection()) Q_EMIT markClicked(currentIndex().row());
    } else if (key->key() == Qt::Key_Home || key->key() == Qt::Key_End) {
        if (RowCount() > 0) SelectRow(key->key() == Qt::Key_Home ? 0 : RowCount() - 1);
    } else if (!key->text().isEmpty() && !key->text()[0].isPrint()) {
        key->ignore();
    } else {
        if (!key->text().isEmpty()) letter_.start();
        QTableView::keyPressEvent(key);
    }
}
