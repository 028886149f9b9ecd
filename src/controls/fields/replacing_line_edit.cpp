#include "controls/fields/replacing_line_edit.h"

#include <QFocusEvent>

void ReplacingLineEdit::focusInEvent(QFocusEvent* event) {
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason) return;
    untouched_ = isShort();
    if (untouched_) selectAll();
}

void ReplacingLineEdit::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    if (std::exchange(untouched_, false) && !hasSelectedText()) selectAll();
}

void ReplacingLineEdit::keyPressEvent(QKeyEvent* event) {
    untouched_ = false;
    QLineEdit::keyPressEvent(event);
}
