#include "platform/window_in_front.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QElapsedTimer>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPointer>
#include <QTimer>
#include <QWindow>

#include <algorithm>
#include <xcb/xcb.h>

namespace {

constexpr int reading = 400, seeing = 200; // milliseconds that nobody is faster in

using Time = quint32; // of the keyboard: milliseconds since some day, which begin anew after 49 days
int between(Time from, Time to) { return int(to - from); }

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

bool waitsForDialog(const QWidget& window) {
    const QWidget* dialog = QApplication::activeModalWidget();
    const QWidget* one = &window;
    while (dialog && one && one != dialog) one = one->parentWidget();
    return !one;
}

bool isFree(const QWidget& window) { return !waitsForDialog(window) && window.isVisible() && !window.isMinimized(); }

bool closes(const QKeyEvent& key) { return QList<int>{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_Escape}.contains(key.key()); }

// Begins something, rather than going on with a text.
bool isCommand(const QKeyEvent& key) {
    const QWidget* at = QApplication::focusWidget();
    if (QApplication::activePopupWidget() || qobject_cast<const QAbstractButton*>(at) || qobject_cast<const QAbstractItemView*>(at))
        return true;
    if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) return true;
    const bool goesOn = QList<int>{Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Enter, Qt::Key_Backspace}.contains(key.key());
    return !goesOn && (key.text().isEmpty() || !key.text()[0].isPrint());
}

class Keyboard : public QObject, public QAbstractNativeEventFilter {
public:
    Keyboard() : QObject(qApp) {
        qApp->installEventFilter(this);
        qApp->installNativeEventFilter(this);
        clock_.start();
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow* now) { // he has gone there himself
            QWidget* window = widgetOf(now);
            if (!window || !takesKeys(*window) || (awaited_ && awaited_ != window)) return; // or it speaks of what was before
            awaited_ = nullptr;
            putInFront(*window);
            if (QWidget* dialog = front(); dialog && dialog != window) bringForward(*dialog); // that it waits for
        });
    }

    QWidget* front() const {
        const auto found = std::ranges::find_if(windows_, [](const QWidget* one) { return one && isFree(*one); });
        return found == windows_.end() ? nullptr : found->data();
    }

    Time Now() const { return Time(clock_.elapsed()) - ahead_; }
    int Pause() const { return pause_; } // before the last key
    bool IsBehindCommand() const { return behindCommand_; }
    void DropUntilPause() { isTorn_ = true; }

    bool eventFilter(QObject* to, QEvent* event) override {
        auto* widget = to->isWidgetType() ? static_cast<QWidget*>(to) : nullptr;
        switch (event->type()) {
        case QEvent::Show:
        case QEvent::ZOrderChange:
            if (widget && !event->spontaneous() && widget->isVisible() && takesKeys(*widget) &&
                !widget->testAttribute(Qt::WA_ShowWithoutActivating))
                bringForward(*widget);
            if (widget && event->type() == QEvent::Show && widget->isModal() && between(last_, read_) > 0) lose();
            return false;
        case QEvent::Hide:
            if (!widget || event->spontaneous() || !widget->isWindow()) return false;
            if (QWidget* list = QApplication::activePopupWidget(); list && widget->isModal()) list->close(); // it would still take keys
            leave(*widget);
            return false;
        case QEvent::Expose:
            if (awaited_ && to == awaited_->windowHandle()) activate();
            return false;
        case QEvent::MouseButtonPress:
            if (!to->isWindowType()) return false;
            giveComposed(Time(static_cast<QMouseEvent*>(event)->timestamp()));
            isCommand_ = false;
            if (QWidget* window = widgetOf(to); window && takesKeys(*window) && window != front()) bringForward(*window);
            return false;
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
        case QEvent::KeyRelease: // web pages have windows of their own, inside a widget
            return to->isWindowType() && widgetOf(to) && handOn(static_cast<QWindow&>(*to), static_cast<QKeyEvent&>(*event));
        case QEvent::InputMethod: return keep(static_cast<QInputMethodEvent&>(*event));
        default: return false;
        }
    }

    bool nativeEventFilter(const QByteArray& kind, void* message, qintptr*) override {
        if (kind != "xcb_generic_event_t") return false;
        auto& key = *static_cast<xcb_key_press_event_t*>(message);
        if ((key.response_type & 0x7f) != XCB_KEY_PRESS) return false;
        read_ = key.time;
        const auto isThere = [&key](const QWindow* one) { return one->handle() && one->winId() == key.event; };
        QWidget* window = front();
        if (const QWidget* at = widgetOf(QGuiApplication::focusWindow()); at && takesKeys(*at) && waitsForDialog(*at)) lose();
        if (window && std::ranges::none_of(QGuiApplication::allWindows(), isThere))
            key.event = xcb_window_t(window->winId()); // it has closed
        return false;
    }

private:
    void putInFront(QWidget& window) {
        windows_.removeAll(&window);
        windows_.removeAll(nullptr);
        windows_.prepend(&window);
    }
    void bringForward(QWidget& window) {
        putInFront(window);
        if (front() != &window && !window.isModal()) return; // it waits behind a dialog
        awaited_ = &window;
        if (window.windowHandle() && window.windowHandle()->isExposed()) activate();
    }
    void leave(const QWidget& window) {
        if (awaited_ == &window) awaited_ = nullptr;
        QWidget* before = front();
        const qsizetype place = windows_.indexOf(&window);
        if (before && place >= 0 && (window.isModal() || place < windows_.indexOf(before))) bringForward(*before);
    }
    void activate() {
        QWidget& window = *awaited_;
        // Not the active one: that it is already when a key was handed on to it.
        if (QGuiApplication::focusWindow() == window.windowHandle() || QGuiApplication::applicationState() != Qt::ApplicationActive)
            awaited_ = nullptr; // he works elsewhere
        if (!awaited_) return;
        window.activateWindow();
        const auto* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>();
        if (!desktop || !desktop->connection()) return;
        xcb_set_input_focus(desktop->connection(), XCB_INPUT_FOCUS_PARENT, xcb_window_t(window.winId()), XCB_CURRENT_TIME);
        xcb_flush(desktop->connection());
    }

    bool handOn(QWindow& to, QKeyEvent& key) {
        const bool isModifier = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_Alt;
        if (key.type() != QEvent::KeyRelease && key.timestamp() && !isModifier) follow(key);
        // It was for a dialog whose caller hasn't got its result yet, and what follows counts on it.
        if (key.type() != QEvent::KeyRelease && !to.isVisible() && to.modality() != Qt::NonModal) isTorn_ = true;
        if (isTorn_ && key.type() != QEvent::KeyRelease) {
            key.accept(); // nor is it a shortcut
            return true;
        }
        if (key.type() == QEvent::ShortcutOverride) hadList_ = QApplication::activePopupWidget();
        if (key.type() == QEvent::KeyPress && hadList_ && !QApplication::activePopupWidget()) return true; // it has closed the list
        QWidget* window = front();
        if (!window || !window->windowHandle()) return false;
        if (QApplication::activeWindow() != window) QApplication::setActiveWindow(window); // its shortcuts and its focus count
        if (window->windowHandle() == &to) return false;
        QCoreApplication::sendEvent(window->windowHandle(), &key);
        return true;
    }

    // Qt drops the keys for a window behind a dialog, and what follows counts on them.
    void lose() {
        isTorn_ = true;
        last_ = read_;
    }

    // A key comes up to three times: as a shortcut, to its window, and to the one in front.
    void follow(const QKeyEvent& key) {
        const Time time = Time(key.timestamp());
        if (time == last_) return;
        giveComposed(time);
        pause_ = between(last_, time);
        if (pause_ < 0 || pause_ >= reading) isTorn_ = false;
        last_ = time;
        behindCommand_ = std::exchange(isCommand_, isCommand(key));
        const Time ahead = Time(clock_.elapsed()) - time; // least for a key that didn't have to wait
        if (!isSet_ || between(ahead_, ahead) < 0) ahead_ = ahead;
        isSet_ = true;
    }

    // Qt hands over a composed letter at once, before those that wait.
    bool keep(const QInputMethodEvent& event) {
        if (isGiving_ || event.commitString().isEmpty()) return false;
        composed_.append({read_, event.commitString()});
        QTimer::singleShot(10, this, [this] { giveComposed(read_ + 1); });
        return true;
    }
    void giveComposed(Time before) {
        while (!composed_.isEmpty() && between(composed_.first().time, before) > 0) {
            QInputMethodEvent event;
            event.setCommitString(composed_.takeFirst().text);
            QWidget* window = front();
            if (!window || isTorn_) continue;
            if (QApplication::activeWindow() != window) QApplication::setActiveWindow(window);
            isGiving_ = true;
            if (QWidget* field = QApplication::focusWidget()) QCoreApplication::sendEvent(field, &event);
            isGiving_ = false;
        }
    }

    QList<QPointer<QWidget>> windows_; // the last used first
    QPointer<QWidget> awaited_;        // the desktop has yet to activate it

    struct Composed {
        Time time;
        QString text;
    };
    QList<Composed> composed_;
    bool isGiving_ = false;

    QElapsedTimer clock_;
    Time ahead_ = 0, last_ = 0, read_ = 0; // of the clock; the last key; the last one that Qt has read
    int pause_ = 0;
    bool isSet_ = false, isCommand_ = false, behindCommand_ = false, isTorn_ = false;
    bool hadList_ = false; // open before the last key
};

QPointer<Keyboard> keyboard;
void watchKeyboard() { // before the first window opens
    if (qobject_cast<QApplication*>(QCoreApplication::instance())) keyboard = new Keyboard;
}
Q_COREAPP_STARTUP_FUNCTION(watchKeyboard)

// Until somebody can have read the message.
class Reading : public QObject {
public:
    explicit Reading(QWidget& message) : QObject(&message), message_(message) { message.installEventFilter(this); }

    bool eventFilter(QObject* to, QEvent* event) override {
        if (event->type() == QEvent::Show && to == &message_) message_.windowHandle()->installEventFilter(this);
        if (event->type() == QEvent::Expose && !isSeen_) {
            isSeen_ = true;
            seen_ = keyboard->Now();
        }
        if ((event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride) || to == &message_) return false;
        const auto& key = static_cast<const QKeyEvent&>(*event);
        const int needed = !keyboard->IsBehindCommand() ? reading : closes(key) ? seeing : 0;
        const int since = isSeen_ ? between(seen_, Time(key.timestamp())) : 0;
        isRead_ = isRead_ || !needed || std::min(since, keyboard->Pause()) >= needed;
        const bool isText = event->type() == QEvent::KeyPress && !key.text().isEmpty() && key.text()[0].isPrint();
        if (!isRead_ || isText) keyboard->DropUntilPause(); // what follows a letter belongs to it, not to the window behind
        if (!isRead_) event->accept();                      // nor is it a shortcut
        return !isRead_;
    }

private:
    QWidget& message_;
    Time seen_ = 0;
    bool isSeen_ = false, isRead_ = false;
};

} // namespace

QWidget* windowInFront() { return keyboard ? keyboard->front() : nullptr; }
void letBeRead(QWidget& message) { new Reading(message); }
