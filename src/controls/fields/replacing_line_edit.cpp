/*
 * Selects the whole text of a short edit when it is entered, so that typing replaces it, and tells
 * the user when pasted text was turned away or cut.
 */
#include "controls/fields/replacing_line_edit.h"

#include <QClipboard>
#include <QFocusEvent>
#include <QGuiApplication>
#include <QToolTip>

void ReplacingLineEdit::focusInEvent(QFocusEvent* event) {
    QLineEdit::focusInEvent(event);
    // Coming back from another window or a popup is no new entry: cursor and selection stay.
    if (event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason) return;
    if (isShort()) BeginAnew();
}

void ReplacingLineEdit::BeginAnew() {
    setSelection(int(text().size()), -int(text().size())); // read from its beginning
    untouched_ = isShort();
}

void ReplacingLineEdit::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    // The press has put the cursor into the text, so all is selected again; what a drag selected
    // stays.
    if (std::exchange(untouched_, false) && !hasSelectedText()) selectAll();
}

void ReplacingLineEdit::mouseDoubleClickEvent(QMouseEvent* event) {
    QLineEdit::mouseDoubleClickEvent(event);
    if (isShort()) selectAll();
}

void ReplacingLineEdit::paste() {
    if (isReadOnly()) return;
    const QString before = text();
    bool isUnfit = false;
    // The lambda refers to a local variable, so it is disconnected before this returns.
    const auto hears = connect(this, &QLineEdit::inputRejected, this, [&] { isUnfit = true; });
    QLineEdit::paste();
    disconnect(hears);
    if (isUnfit) tellUnfit(QGuiApplication::clipboard()->text().simplified(), text() == before);
}

void ReplacingLineEdit::tellUnfit(const QString& pasted, bool isAll) {
    QToolTip::showText(mapToGlobal(rect().bottomLeft()),
                       QString(isAll ? "\"%1\" doesn't fit here" : "Not all of \"%1\" fits here").arg(pasted.left(40)), this);
}

void ReplacingLineEdit::keyPressEvent(QKeyEvent* event) {
    untouched_ = false;
    // QLineEdit::paste isn't virtual: the base's key handling would paste without the message.
    if (event->matches(QKeySequence::Paste)) return paste();
    QLineEdit::keyPressEvent(event);
}
