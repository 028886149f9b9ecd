/*
 * A list whose rows carry a text, a tick and a key. Keys and mouse both go through toggle(), which
 * checks whether ticking is allowed and emits toggled; SetChecked() by the program doesn't emit
 * it.
 */
#include "controls/fields/check_list.h"

#include <QKeyEvent>
#include <QMouseEvent>

TQORCheckListBox::TQORCheckListBox(QWidget* parent) : QListWidget(parent) {}

void TQORCheckListBox::Add(const QString& text, bool checked, const QString& key) {
    auto* item = new QListWidgetItem(text, this);
    // Without ItemIsUserCheckable Qt leaves the tick alone; with it, one click on the box would
    // flip it twice, here and in Qt.
    item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
    item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
    item->setData(Qt::UserRole, key);
}

bool TQORCheckListBox::GetChecked(int index) const { return item(index) && item(index)->checkState() == Qt::Checked; }

void TQORCheckListBox::SetChecked(int index, bool checked) {
    if (item(index)) item(index)->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

int TQORCheckListBox::CheckedCount() const {
    int checked = 0;
    for (int i = 0; i < count(); ++i) checked += GetChecked(i);
    return checked;
}

QString TQORCheckListBox::CheckedItems(QChar delimiter) const {
    QStringList texts;
    for (int i = 0; i < count(); ++i) {
        if (!GetChecked(i)) continue;
        QString text = item(i)->text();
        // Quotes inside are doubled: with a comma as delimiter, Smith, "Al" becomes "Smith,
        // ""Al""".
        if (text.contains(delimiter) || text.contains(u'"')) text = u'"' + text.replace(u'"', "\"\"") + u'"';
        texts.append(text);
    }
    return texts.join(delimiter);
}

QStringList TQORCheckListBox::CheckedKeys() const {
    QStringList keys;
    for (int i = 0; i < count(); ++i)
        if (GetChecked(i)) keys.append(item(i)->data(Qt::UserRole).toString());
    return keys;
}

void TQORCheckListBox::toggle(int index) {
    // Row -1 ends here too: no current row, or a click below the last one.
    if (!AllowChecking || !item(index) || !(item(index)->flags() & Qt::ItemIsEnabled)) return;
    SetChecked(index, !GetChecked(index));
    Q_EMIT toggled(index, GetChecked(index));
}

// What was added before had the height that rows have without the house's style.
void TQORCheckListBox::showEvent(QShowEvent* event) {
    QListWidget::showEvent(event);
    scheduleDelayedItemsLayout();
}

// Whoever comes by the keyboard sees which row Space would tick.
void TQORCheckListBox::focusInEvent(QFocusEvent* event) {
    QListWidget::focusInEvent(event);
    // With no current row, -1 becomes 0. A mouse press picks its row itself.
    if (event->reason() != Qt::MouseFocusReason) setCurrentRow(std::max(0, currentRow()));
}

void TQORCheckListBox::keyPressEvent(QKeyEvent* event) {
    // These keys aren't passed on even when nothing can be ticked, so Enter doesn't press a
    // dialog's default button.
    const bool toggles = event->key() == Qt::Key_Space || event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (toggles)
        toggle(currentRow());
    else
        QListWidget::keyPressEvent(event);
}

void TQORCheckListBox::mousePressEvent(QMouseEvent* event) {
    QListWidget::mousePressEvent(event);
    const QModelIndex index = indexAt(event->pos());
    // Only the box itself; a click on the text selects.
    if (event->button() == Qt::LeftButton && event->pos().x() - visualRect(index).x() < 24) toggle(index.row());
}
