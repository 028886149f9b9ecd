/*
 * Wraps fill so that it receives this label, and reserves one line's height at first.
 */
#include "controls/late_label.h"

LateLabel::LateLabel(std::function<void(QLabel&)> fill)
    : seen_(new WhenSeen(*this, [this, fill = std::move(fill)] { fill(*this); })) {
    setWordWrap(true);
    SetLines(1);
}

void LateLabel::SetLines(int lines) { setMinimumHeight(lines * fontMetrics().lineSpacing()); }
