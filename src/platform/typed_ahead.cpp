#include "platform/typed_ahead.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QPointer>
#include <QTimer>
#include <QWidget>

#include <algorithm>
#include <deque>
#include <xcb/xcb.h>

namespace {

// Alerts and reminders.
bool comesUnasked(const QWidget& window) {
    return window.testAttribute(Qt::WA_ShowWithoutActivating) || window.windowFlags() & Qt::FramelessWindowHint;
}

// Knows the last key, and so whether the next one belongs to the same run of typing. Times are those of the keyboard.
class TypingRun : public QObject {
public:
    TypingRun() : QObject(qApp) { qApp->installEventFilter(this); }

    void Interrupt(QWidget& message, bool isQuestion) {
        unread_ = isQuestion && isCommand_ ? nullptr : &message;
        ignored_ = 0;
        shown_ = last_ + (sinceLast_.isValid() ? sinceLast_.elapsed() : reading);
    }

    bool RunsIntoAlert(qint64 time) { // a capital letter comes together with its shift key
        if (time != last_) ranIntoAlert_ = unread_ && comesUnasked(*unread_) && runsOn(time);
        return ranIntoAlert_;
    }

    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() != QEvent::KeyPress) return false;
        const auto& key = *static_cast<QKeyEvent*>(event);
        const bool isModifier = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_Alt;
        if (!key.timestamp() || isModifier) return false;
        const bool closes = QList<int>{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape}.contains(key.key()) && !key.isAutoRepeat();
        // Behind a command it closes what one knows already; and who presses it again means it.
        const bool isMeant = closes && (isCommand_ || key.key() == ignored_);
        if (runsOn(qint64(key.timestamp()), isMeant)) {
            ignored_ = key.key();
            return true;
        }
        isCommand_ = isCommand(key);
        return false;
    }

private:
    static constexpr qint64 reading = 400, seeing = 200; // milliseconds that nobody is faster in

    // Asked again while the key is on its way from the window to the field.
    bool runsOn(qint64 time, bool isMeant = false) {
        if (time == last_) return false;
        const bool isSoon = isMeant ? time - shown_ < seeing : time - last_ < reading || time - shown_ < reading;
        if (time > last_) { // else it had to wait
            last_ = time;
            sinceLast_.start();
        }
        if (!unread_ || unread_ != QApplication::activeModalWidget()) return false;
        if (!isSoon) unread_ = nullptr;
        return isSoon;
    }

    static bool isCommand(const QKeyEvent& key) {
        const QWidget* at = QApplication::focusWidget();
        if (QApplication::activePopupWidget() || qobject_cast<const QAbstractButton*>(at) || qobject_cast<const QAbstractItemView*>(at))
            return true;
        if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) return true;
        const bool goesOn = QList<int>{Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Enter, Qt::Key_Backspace}.contains(key.key());
        return !goesOn && (key.text().isEmpty() || !key.text()[0].isPrint());
    }

    QPointer<QWidget> unread_;
    QElapsedTimer sinceLast_;
    qint64 last_ = 0, shown_ = 0;
    bool isCommand_ = false, ranIntoAlert_ = false;
    int ignored_ = 0; // the last key that ran into the message
};

TypingRun& typingRun() {
    static QPointer<TypingRun> run;
    if (!run) run = new TypingRun;
    return *run;
}

// Lets one key after the other be answered, since the first may open a window that the next ones are meant for. Those that
// wait are sent to this program again.
class TypedAhead : public QObject, public QAbstractNativeEventFilter {
public:
    TypedAhead() : QObject(qApp), connection_(qApp->nativeInterface<QNativeInterface::QX11Application>()->connection()) {
        qApp->installNativeEventFilter(this);
        for (QTimer* timer : {&late_, &lost_}) timer->setSingleShot(true);
        connect(&late_, &QTimer::timeout, this, [this] {
            const QWidget* active = QApplication::activeWindow();
            const bool isMessage = active && active == QApplication::activeModalWidget() && active->internalWinId() != from_;
            if (isMessage) return late_.start(1000);                       // it is read first
            goOn(active ? xcb_window_t(active->effectiveWinId()) : from_); // the desktop keeps the keyboard there
        });
        connect(&lost_, &QTimer::timeout, this, [this] {
            isAway_ = false;
            if (!isThere(away_.event)) sendElsewhere();
            next();
        });
    }
    ~TypedAhead() override { qApp->removeNativeEventFilter(this); }

    void waitFor(QWidget& window) {
        const QWidget* active = QApplication::activeWindow();
        if (&window == active) return;
        if (const QWidget* before = active ? active : to_.data()) from_ = xcb_window_t(before->effectiveWinId());
        if (to_) to_->removeEventFilter(this);
        to_ = &window;
        window.installEventFilter(this);
        connect(&window, &QObject::destroyed, this, &TypedAhead::next); // it never came
        if (!window.isVisible()) return;
        late_.start(1000);
        if (!window.isMinimized()) // the one above it goes, and letters would fall between the two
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
        if (isBack) lost_.stop();
        const bool isEarly = to_ && !isForMessage(key.event);
        if (isEarly || (!to_ && !isBack && (isAnswered_ || isAway_ || !held_.empty()))) {
            isBack ? held_.push_front(key) : held_.push_back(key);
            return true;
        }
        const bool isKept = kind == XCB_KEY_PRESS && typingRun().RunsIntoAlert(key.time);
        if (isKept) kept_.push_back(key); // for the window that comes back after it
        isAnswered_ = true;
        QMetaObject::invokeMethod(
            this,
            [this] {
                isAnswered_ = false;
                next();
            },
            Qt::QueuedConnection);
        return isKept;
    }

private:
    // That one came up in between.
    bool isForMessage(xcb_window_t id) const {
        const QWidget* message = QApplication::activeModalWidget();
        return message && message != to_ && id != from_ && id == message->internalWinId();
    }
    static bool isThere(xcb_window_t id) {
        return std::ranges::any_of(QApplication::topLevelWidgets(),
                                   [id](const QWidget* window) { return window->isVisible() && window->internalWinId() == id; });
    }
    void sendElsewhere() { // the window has closed before its key came
        held_.push_front(away_);
        if (to_) return;
        const QWidget* active = QApplication::activeWindow();
        if (!active) held_.clear(); // he works in another program by now
        for (auto& key : held_) key.event = xcb_window_t(active->effectiveWinId());
    }
    void goOn(xcb_window_t window) {
        late_.stop();
        if (to_) to_->removeEventFilter(this);
        to_ = nullptr;
        held_.insert(held_.end(), kept_.begin(), kept_.end());
        kept_.clear();
        std::ranges::stable_sort(held_, {}, &xcb_key_press_event_t::time);
        for (auto& key : held_) key.event = window;
        next();
    }
    void next() {
        if (to_ || isAnswered_ || isAway_ || held_.empty()) return;
        xcb_key_press_event_t& key = away_ = held_.front();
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
    xcb_key_press_event_t away_{};
    std::deque<xcb_key_press_event_t> held_, kept_;
    bool isAnswered_ = false, isAway_ = false;
    QTimer late_, lost_;
};

QPointer<TypedAhead> typedAhead;

} // namespace

void letBeRead(QWidget& message, bool isQuestion) { typingRun().Interrupt(message, isQuestion); }

void typeAheadInto(QWidget& window) {
    typingRun(); // from the first window on
    const auto* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>();
    if (comesUnasked(window) || !desktop || !desktop->connection()) return;
    if (!typedAhead) typedAhead = new TypedAhead;
    typedAhead->waitFor(window);
}
