#include "platform/typed_ahead.h"

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QPointer>
#include <QTimer>
#include <QWidget>

#include <algorithm>
#include <deque>
#include <xcb/xcb.h>

namespace {

// Lets one key after the other be answered, since the first may open a window that the next ones are meant for. Those that
// wait are sent to this program again.
class TypedAhead : public QObject, public QAbstractNativeEventFilter {
public:
    TypedAhead() : QObject(qApp), connection_(qApp->nativeInterface<QNativeInterface::QX11Application>()->connection()) {
        qApp->installNativeEventFilter(this);
        for (QTimer* timer : {&late_, &lost_}) timer->setSingleShot(true);
        connect(&late_, &QTimer::timeout, this, [this] {
            const QWidget* active = QApplication::activeWindow();
            if (active && active == QApplication::activeModalWidget()) return late_.start(1000); // a message: it is read first
            goOn(active ? xcb_window_t(active->effectiveWinId()) : from_);                       // the desktop keeps the keyboard there
        });
        connect(&lost_, &QTimer::timeout, this, [this] { // with the window that it was for
            isAway_ = false;
            next();
        });
    }
    ~TypedAhead() override { qApp->removeNativeEventFilter(this); }

    void waitFor(QWidget& window) {
        const QWidget* active = QApplication::activeWindow();
        if (&window == active) return;
        if (active) from_ = xcb_window_t(active->effectiveWinId());
        if (to_) to_->removeEventFilter(this);
        to_ = &window;
        window.installEventFilter(this);
        connect(&window, &QObject::destroyed, this, &TypedAhead::next); // it never came
        if (!window.isVisible()) return;
        late_.start(1000);
        if (!active) // the one above it has just gone, and letters would fall between the two
            xcb_set_input_focus(connection_, XCB_INPUT_FOCUS_PARENT, xcb_window_t(window.winId()), XCB_CURRENT_TIME);
    }

    bool eventFilter(QObject* window, QEvent* event) override {
        if (window == to_ && event->type() == QEvent::Show) late_.start(1000);
        if (window == to_ && event->type() == QEvent::WindowActivate) goOn(xcb_window_t(to_->winId()));
        return false;
    }

    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
        const auto& key = *static_cast<xcb_key_press_event_t*>(message);
        const int kind = key.response_type & 0x7f;
        if (kind != XCB_KEY_PRESS && kind != XCB_KEY_RELEASE) return false;
        const bool isBack = key.response_type & 0x80 && std::exchange(isAway_, false);
        const bool isEarly = to_ && !isForMessage(key.event);
        if (isEarly || (!to_ && !isBack && (isAnswered_ || isAway_ || !held_.empty()))) {
            isBack ? held_.push_front(key) : held_.push_back(key);
            return true;
        }
        isAnswered_ = true;
        QMetaObject::invokeMethod(
            this,
            [this] {
                isAnswered_ = false;
                next();
            },
            Qt::QueuedConnection);
        return false;
    }

private:
    // That one came up in between.
    bool isForMessage(xcb_window_t id) const {
        return id != from_ && std::ranges::any_of(QApplication::topLevelWidgets(), [&](const QWidget* window) {
                   return window != to_ && window->isVisible() && window->internalWinId() == id;
               });
    }
    void goOn(xcb_window_t window) {
        late_.stop();
        if (to_) to_->removeEventFilter(this);
        to_ = nullptr;
        for (auto& key : held_) key.event = window;
        next();
    }
    void next() {
        if (to_ || isAnswered_ || isAway_ || held_.empty()) return;
        xcb_key_press_event_t key = held_.front();
        held_.pop_front();
        key.response_type &= 0x7f;
        xcb_send_event(connection_, false, key.event, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&key));
        xcb_flush(connection_);
        isAway_ = true;
        lost_.start(300);
    }

    xcb_connection_t* connection_;
    xcb_window_t from_ = 0;
    QPointer<QWidget> to_;
    std::deque<xcb_key_press_event_t> held_;
    bool isAnswered_ = false, isAway_ = false;
    QTimer late_, lost_;
};

} // namespace

void typeAheadInto(QWidget& window) {
    const auto* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>();
    const bool isUnasked = window.testAttribute(Qt::WA_ShowWithoutActivating) || window.windowFlags() & Qt::FramelessWindowHint;
    if (isUnasked || !desktop || !desktop->connection()) return;
    static QPointer<TypedAhead> keys;
    if (!keys) keys = new TypedAhead;
    keys->waitFor(window);
}
