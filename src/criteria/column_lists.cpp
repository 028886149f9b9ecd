/*
 * Shows two lists side by side: a category on the left fills the right one with its columns. The
 * signals drive this: a new category runs showColumns, which selects the first column, and that
 * emits chosen. Each item on the right keeps its index into columns_ as user data, and Chosen and
 * Choose find the column through it.
 */
#include "criteria/column_lists.h"

#include <QBoxLayout>
#include <QLabel>
#include <QListWidget>

ColumnLists::ColumnLists() {
    // The layout has to exist before add runs, because add puts each list into it through
    // layout().
    auto* both = new QHBoxLayout(this);
    both->setContentsMargins(0, 0, 0, 0);
    both->setSpacing(14);
    categories_ = add("Ca&tegory", "ListBoxCategory");
    names_ = add("&Column Information", "ListBoxColumn");
    setFocusProxy(categories_);
    connect(categories_, &QListWidget::currentRowChanged, this, [this] { showColumns(); });
    connect(names_, &QListWidget::currentRowChanged, this, [this](int row) {
        // Clearing the list moves the current row to -1, which is no choice and isn't reported.
        if (row >= 0) Q_EMIT chosen();
    });
    connect(names_, &QListWidget::itemActivated, this, &ColumnLists::activated);
}

QListWidget* ColumnLists::add(const char* caption, const char* name) {
    auto* list = new QListWidget;
    list->setObjectName(name);
    list->setMinimumSize(220, 210);
    auto* label = new QLabel(caption);
    label->setBuddy(list);
    auto* column = new QVBoxLayout;
    column->setSpacing(4);
    column->addWidget(label);
    column->addWidget(list, 1);
    static_cast<QBoxLayout*>(layout())->addLayout(column, 1);
    return list;
}

// They were measured before they had the look of the house.
void ColumnLists::showEvent(QShowEvent* event) {
    QWidget::showEvent(event);
    for (QListWidget* list : {categories_, names_}) {
        list->doItemsLayout();
        list->scrollToItem(list->currentItem());
    }
}

// What is chosen stays in sight when the fields below take room from the lists.
void ColumnLists::resizeEvent(QResizeEvent* event) {
    QWidget::resizeEvent(event);
    for (QListWidget* list : {categories_, names_}) list->scrollToItem(list->currentItem());
}

void ColumnLists::Offer(const QList<SearchColumn>& columns) {
    columns_ = columns;
    // Each category is added once, in the order of its first column.
    for (const SearchColumn& column : columns_)
        if (categories_->findItems(column.category, Qt::MatchExactly).isEmpty()) categories_->addItem(column.category);
    // This starts the chain that fills the second list and makes the first choice.
    categories_->setCurrentRow(0);
}

void ColumnLists::showColumns() {
    names_->clear();
    for (int i = 0; i < columns_.size(); ++i)
        if (categories_->currentItem() && columns_[i].category == categories_->currentItem()->text())
            (new QListWidgetItem(columns_[i].label, names_))->setData(Qt::UserRole, i);
    names_->setCurrentRow(0);
}

// The category goes first: its signal refills names_ before the second loop looks there. chosen
// may therefore go out for the first row and again for the wanted one. An unknown key matches in
// neither loop.
void ColumnLists::Choose(int key) {
    for (const SearchColumn& column : columns_)
        if (column.key == key) categories_->setCurrentItem(categories_->findItems(column.category, Qt::MatchExactly)[0]);
    for (int row = 0; row < names_->count(); ++row)
        if (columns_[names_->item(row)->data(Qt::UserRole).toInt()].key == key) names_->setCurrentRow(row);
}

const SearchColumn* ColumnLists::Chosen() const {
    const QListWidgetItem* item = names_->currentItem();
    // The pointer leads into columns_ and holds until the next Offer.
    return item ? &columns_[item->data(Qt::UserRole).toInt()] : nullptr;
}
