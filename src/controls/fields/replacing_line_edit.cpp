#include "controls/fields/replacing_line_edit.h"

#include <QFocusEvent>

void ReplacingLineEdit::focusInEvent(QFocusEvent* event) {
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason) return;
    if (isShort()) BeginAnew();
}

void ReplacingLineEdit::BeginAnew() {
    setSelection(int(text().size()), -int(text().size())); // read from its beginning
    untouched_ = isShort();
}

void ReplacingLineEdit::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    if (std::exchange(untouched_, false) && !hasSelectedText()) selectAll();
}

void ReplacingLineEdit::keyPressEvent(QKeyEvent* event) {
    untouched_ = false;
    QLineEdit::keyPressEvent(event);
}
