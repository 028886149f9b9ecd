/*
 * Labels whose height follows their wrapped text, one of them filled only when seen.
 */
#include "controls/widgets/late_label.h"

#include <QResizeEvent>
#include <algorithm>

LateLabel::LateLabel(std::function<void(QLabel&)> fill) : seen_(new WhenSeen(*this, [this, fill = std::move(fill)] { fill(*this); })) {
    SetLines(1);
}

void LateLabel::SetLines(int lines) { setMinimumHeight(lines * fontMetrics().lineSpacing()); }

QSize WrappedLabel::sizeHint() const {
    return {QLabel::sizeHint().width(), std::max(minimumHeight(), text().isEmpty() ? 0 : heightForWidth(width()))};
}

void WrappedLabel::resizeEvent(QResizeEvent* event) {
    QLabel::resizeEvent(event);
    // The height in sizeHint depends on the width, so the layout must ask again.
    if (event->oldSize().width() != width()) updateGeometry();
}
