#include "controls/fields/replacing_line_edit.h"

#include <QFocusEvent>

void ReplacingLineEdit::focusInEvent(QFocusEvent* event) {
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason) return;
    clickedInto_ = event->reason() == Qt::MouseFocusReason;
    selectAll();
}

void ReplacingLineEdit::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    if (std::exchange(clickedInto_, false) && !hasSelectedText()) selectAll();
}
