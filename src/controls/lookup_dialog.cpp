/*
 * Runs a modal dialog with the items in a list and returns once it closes. Select and a double
 * click share one handler that takes the current row's text, Clear accepts without an item, and
 * Close rejects. The handlers use local variables by reference, which holds because exec() blocks
 * until the dialog is done.
 */
#include "controls/lookup_dialog.h"

#include <QDialog>
#include <QLabel>
#include <QListView>
#include <QLocale>
#include <QPushButton>
#include <QStringListModel>
#include <QVBoxLayout>

QString pickItem(QWidget* parent, const QString& caption, const QStringList& items, const QString& current,
                 bool allowClear) {
    QDialog dialog(parent ? parent->window() : nullptr);
    dialog.setObjectName(QStringLiteral("frmLookUp"));
    dialog.setWindowTitle(caption);
    // 23 pixels for each item and 90 for the rest, within limits: 10 items give 320, 5 give 240
    // instead of 205, 30 give 560 instead of 780.
    dialog.resize(380, std::clamp(int(items.size()) * 23 + 90, 240, 560));

    auto* layout = new QVBoxLayout(&dialog);
    auto* list = new QListView;
    // A view does not own its model; with the list as parent it goes when the list does.
    list->setModel(new QStringListModel(items, list));
    list->setEditTriggers(QAbstractItemView::NoEditTriggers);
    list->setUniformItemSizes(true); // letters typed jump to the item that begins with them
    layout->addWidget(list);

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(new QLabel(
        QStringLiteral("%1 %2").arg(QLocale(QLocale::English).toString(items.size()),
                                    items.size() == 1 ? QStringLiteral("Item") : QStringLiteral("Items"))));
    buttons->addStretch();
    auto* select = new QPushButton(QStringLiteral("Select"));
    auto* clear = new QPushButton(QStringLiteral("Clear"));
    auto* close = new QPushButton(QStringLiteral("Close"));
    select->setDefault(true);
    clear->setEnabled(allowClear);
    for (QPushButton* button : {select, clear, close}) buttons->addWidget(button);
    layout->addLayout(buttons);

    QString result;
    const auto pick = [&] {
        // An empty list has no current row: Select then does nothing and the dialog stays.
        if (!list->currentIndex().isValid()) return;
        result = list->currentIndex().data().toString();
        dialog.accept();
    };
    QObject::connect(select, &QPushButton::clicked, &dialog, pick);
    QObject::connect(list, &QListView::doubleClicked, &dialog, pick);
    QObject::connect(clear, &QPushButton::clicked, &dialog, [&] {
        result = QLatin1String("");
        dialog.accept();
    });
    QObject::connect(close, &QPushButton::clicked, &dialog, &QDialog::reject);

    list->ensurePolished(); // the rows have their height before one is scrolled to
    // A current text that is not among the items gives -1, which becomes the first row.
    const int row = std::max(0, int(items.indexOf(current)));
    list->setCurrentIndex(list->model()->index(row, 0));
    list->scrollTo(list->currentIndex(), QAbstractItemView::PositionAtCenter);
    list->setFocus();
    return dialog.exec() == QDialog::Accepted ? result : QString();
}
