#include "platform/window_in_front.h"

#include "platform/desktop.h"
#include "platform/typing.h"

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QWindow>

#include <algorithm>
#include <xcb/xcb.h>

namespace {

QWidget* widgetOf(const QObject* window) {
    const auto all = QApplication::topLevelWidgets();
    const auto found = std::ranges::find_if(all, [window](const QWidget* one) { return window && one->windowHandle() == window; });
    return found == all.end() ? nullptr : *found;
}

bool takesKeys(const QWidget& window) {
    const Qt::WindowType type = window.windowType();
    return window.isWindow() && type != Qt::Popup && type != Qt::ToolTip && type != Qt::SplashScreen &&
           !window.testAttribute(Qt::WA_DontShowOnScreen);
}

// Not one that waits for a dialog.
bool isFree(const QWidget& window) {
    const QWidget* dialog = QApplication::activeModalWidget();
    const QWidget* one = &window;
    while (dialog && one && one != dialog) one = one->parentWidget();
    return one && window.isVisible() && !window.isHidden() && !window.isMinimized(); // for a moment both: it closes
}
bool isExposed(const QWidget& window) { return window.windowHandle() && window.windowHandle()->isExposed(); }

class Windows : public QObject, public QAbstractNativeEventFilter {
public:
    Windows() : QObject(qApp) {
        qApp->installEventFilter(this);
        qApp->installNativeEventFilter(this);
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow* now) {
            QWidget* window = widgetOf(now);
            if (!window || !takesKeys(*window)) return;
            if (!awaited_) putInFront(*window); // he has gone there himself; otherwise it tells of what was before
            if (awaited_ == window) awaited_ = nullptr;
            if (QWidget* first = front(); first && first != window) bringForward(*first);
        });
    }

    QWidget* front() const {
        const auto found = std::ranges::find_if(windows_, [](const QWidget* one) { return one && isFree(*one); });
        return found == windows_.end() ? nullptr : found->data();
    }

    bool eventFilter(QObject* to, QEvent* event) override {
        auto* widget = to->isWidgetType() ? static_cast<QWidget*>(to) : nullptr;
        switch (event->type()) {
        case QEvent::Show:
        case QEvent::ZOrderChange:
            if (widget && !event->spontaneous() && widget->isVisible() && takesKeys(*widget)) open(*widget, event->type() == QEvent::Show);
            break;
        case QEvent::Expose:
            static_cast<QWindow*>(to)->setFlag(Qt::WindowDoesNotAcceptFocus, false);
            if (awaited_ && to == awaited_->windowHandle()) activate();
            break;
        case QEvent::MouseButtonPress:
            if (!to->isWindowType()) break;
            known_ = xcb_timestamp_t(static_cast<QMouseEvent*>(event)->timestamp());
            if (QWidget* window = widgetOf(to); window && takesKeys(*window) && window != front()) bringForward(*window);
            break;
        case QEvent::Hide:
            if (widget && !event->spontaneous() && widget->isWindow()) leave(*widget); // now nobody waits for it any more
            break;
        default: break;
        }
        return false;
    }

    bool nativeEventFilter(const QByteArray& kind, void* message, qintptr*) override {
        if (kind != "xcb_generic_event_t") return false;
        switch (static_cast<xcb_generic_event_t*>(message)->response_type & 0x7f) {
        case XCB_KEY_PRESS: known_ = static_cast<xcb_key_press_event_t*>(message)->time; break;
        case XCB_PROPERTY_NOTIFY:
            if (const auto& change = *static_cast<xcb_property_notify_event_t*>(message); !QWidget::find(change.window))
                known_ = change.time; // of the whole desktop
            break;
        case XCB_CLIENT_MESSAGE: followClose(*static_cast<xcb_client_message_event_t*>(message)); break;
        case XCB_FOCUS_IN: QMetaObject::invokeMethod(this, &Windows::bringDialogBack, Qt::QueuedConnection); break;
        default: break;
        }
        return false;
    }

private:
    void open(QWidget& window, bool isNew) {
        connect(window.windowHandle(), &QWindow::visibleChanged, this, &Windows::followVisible, Qt::UniqueConnection);
        const bool isAskedFor = !window.testAttribute(Qt::WA_ShowWithoutActivating);
        if (isAskedFor && !front())
            return putInFront(window); // the program starts: whether its user goes there is between him and his desktop
        // X11's desktops, and Qt there, activate whatever opens; but its user may have gone to another program.
        if (isNew && QGuiApplication::platformName() == "xcb") window.windowHandle()->setFlag(Qt::WindowDoesNotAcceptFocus);
        if (isAskedFor) bringForward(window);
    }
    // Qt tells this before the desktop hears that a window closes, and goes to another program.
    void followVisible(bool isVisible) {
        if (const QWidget* window = isVisible ? nullptr : widgetOf(sender())) leave(*window);
    }
    void leave(const QWidget& window) {
        if (awaited_ == &window) awaited_ = nullptr;
        QWidget* before = front();
        const qsizetype place = windows_.indexOf(&window);
        if (!before || place < 0) return;
        if (window.isModal() || place < windows_.indexOf(before))
            bringForward(*before);
        else if (awaited_ == before && isExposed(*before))
            askToActivate(*before); // Plasma may forget what it was asked before the window closed
    }
    // Its user has come to a window that waits for it, and would find the program dead.
    void bringDialogBack() {
        for (QWidget* one = QApplication::activeModalWidget(); one; one = one->parentWidget())
            if (one->isMinimized()) one->setWindowState(one->windowState() & ~Qt::WindowMinimized);
    }

    void putInFront(QWidget& window) {
        windows_.removeIf([&window](const QWidget* one) { return !one || one == &window; });
        windows_.prepend(&window);
    }
    void bringForward(QWidget& window) {
        putInFront(window);
        if (front() != &window && !window.isModal()) return;     // it waits behind a dialog
        const bool isLeaving = awaited_ && isExposed(*awaited_); // the desktop still goes to another
        awaited_ = isLeaving || QGuiApplication::focusWindow() != window.windowHandle() ? &window : nullptr;
        if (awaited_ && isExposed(window)) activate();
    }
    void activate() {
        QWidget& window = *awaited_;
        if (!othersAreActive()) return askToActivate(window);
        awaited_ = nullptr;
        keepOthersOnTop();
        QApplication::alert(&window);
    }
    void askToActivate(QWidget& window) const {
        window.activateWindow();
        const auto* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>();
        if (!desktop || !desktop->connection()) return;
        xcb_set_input_focus(desktop->connection(), XCB_INPUT_FOCUS_PARENT, xcb_window_t(window.winId()), known_);
        xcb_flush(desktop->connection());
    }

    QList<QPointer<QWidget>> windows_;         // the last used first
    QPointer<QWidget> awaited_;                // the desktop has yet to activate it
    xcb_timestamp_t known_ = XCB_CURRENT_TIME; // until when it is known who is active: whoever has left since isn't called back
};

QPointer<Windows> windows;
void watchWindows() { // before the first one opens
    if (!qobject_cast<QApplication*>(QCoreApplication::instance())) return;
    windows = new Windows;
    watchTyping(); // whose filter comes first
}
Q_COREAPP_STARTUP_FUNCTION(watchWindows)

} // namespace

QWidget* windowInFront() { return windows ? windows->front() : nullptr; }
