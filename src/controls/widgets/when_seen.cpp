/*
 * Refresh() marks the content as stale and fills a visible widget at once. For a hidden one the
 * mark stays until its Show event or a call of Now().
 */
#include "controls/widgets/when_seen.h"

#include "core/handler.h"

#include <QEvent>
#include <QWidget>

#include <utility>

WhenSeen::WhenSeen(QWidget& widget, std::function<void()> fill) : QObject(&widget), widget_(widget), fill_(std::move(fill)) {
    widget.installEventFilter(this);
}

void WhenSeen::Refresh() {
    stale_ = true;
    if (widget_.isVisible()) runHandler([this] { Now(); });
}

void WhenSeen::Now() {
    // Cleared before the call, so that a Show event during the fill doesn't start another.
    if (std::exchange(stale_, false)) fill_();
}

bool WhenSeen::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::Show && stale_) runHandler([this] { Now(); });
    return false;
}
