#include "platform/typed_ahead.h"

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QPointer>
#include <QTimer>
#include <QWidget>

#include <deque>
#include <xcb/xcb.h>

namespace {

// Holds the keys back, and sends them again when the window is active.
class TypedAhead : public QObject, public QAbstractNativeEventFilter {
public:
    TypedAhead() : QObject(qApp), connection_(qApp->nativeInterface<QNativeInterface::QX11Application>()->connection()) {
        qApp->installNativeEventFilter(this);
        late_.setSingleShot(true);
        connect(&late_, &QTimer::timeout, this, [this] { sendTo(from_); }); // the desktop keeps the keyboard where it is
    }
    ~TypedAhead() override { qApp->removeNativeEventFilter(this); }

    void begin(QWidget& window) {
        const QWidget* active = QApplication::activeWindow();
        if (&window == active || window.isActiveWindow()) return;
        if (active) from_ = xcb_window_t(active->effectiveWinId());
        if (to_)
            to_->removeEventFilter(this);
        else
            held_.clear(); // the last one never came
        to_ = &window;
        window.installEventFilter(this);
        if (window.isVisible()) late_.start(1000);
    }

    bool eventFilter(QObject* window, QEvent* event) override {
        if (window == to_ && event->type() == QEvent::Show) late_.start(1000);
        if (window == to_ && event->type() == QEvent::WindowActivate) sendTo(xcb_window_t(to_->winId()));
        return false;
    }

    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
        auto* event = static_cast<xcb_key_press_event_t*>(message);
        const int kind = event->response_type & 0x7f;
        if (kind != XCB_KEY_PRESS && kind != XCB_KEY_RELEASE) return false;
        const bool isOurs = event->response_type & 0x80 && onTheirWay_ > 0;
        if (isOurs) --onTheirWay_;
        if (to_ && (event->event == from_ || event->event == to_->internalWinId())) { // there it may come before the news
            held_.push_back(*event);
            return true;
        }
        if (isOurs || onTheirWay_ == 0) return false;
        send(*event, event->event); // behind the others
        return true;
    }

private:
    void sendTo(xcb_window_t window) {
        late_.stop();
        if (to_) to_->removeEventFilter(this);
        to_ = nullptr;
        for (const auto& event : std::exchange(held_, {})) send(event, window);
    }
    void send(xcb_key_press_event_t event, xcb_window_t window) {
        event.response_type &= 0x7f;
        event.event = window;
        xcb_send_event(connection_, false, window, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&event));
        xcb_flush(connection_);
        ++onTheirWay_;
    }

    xcb_connection_t* connection_;
    xcb_window_t from_ = 0;
    QPointer<QWidget> to_;
    std::deque<xcb_key_press_event_t> held_;
    int onTheirWay_ = 0;
    QTimer late_;
};

} // namespace

void typeAheadInto(QWidget& window) {
    if (!qApp->nativeInterface<QNativeInterface::QX11Application>()) return;
    static QPointer<TypedAhead> keys;
    if (!keys) keys = new TypedAhead;
    keys->begin(window);
}
