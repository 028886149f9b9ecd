#include "controls/late_label.h"

#include "core/handler.h"

#include <utility>

LateLabel::LateLabel(std::function<void(QLabel&)> fill) : fill_(std::move(fill)) {
    setWordWrap(true);
    SetLines(1);
}

void LateLabel::SetLines(int lines) { setMinimumHeight(lines * fontMetrics().lineSpacing()); }

void LateLabel::Refresh() {
    stale_ = true;
    if (!isVisible()) return;
    stale_ = false;
    runHandler([this] { fill_(*this); });
}

void LateLabel::showEvent(QShowEvent* event) {
    QLabel::showEvent(event);
    if (stale_) Refresh();
}
