#include "platform/window_in_front.h"

#include "platform/desktop.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QDeadlineTimer>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPointer>
#include <QTimer>
#include <QWindow>

#include <algorithm>
#include <optional>
#include <xcb/xcb.h>

namespace {

constexpr int reading = 400, seeing = 200; // milliseconds that nobody is faster in

using Time = quint32; // of the keyboard: milliseconds since some day, which begin anew after 49 days
int between(Time from, Time to) { return int(to - from); }
Time ofClock() { return Time(QDeadlineTimer::current().deadline()); }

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

bool closes(const QKeyEvent& key) { return QList<int>{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_Escape}.contains(key.key()); }

// Begins something, rather than going on with a text.
bool isCommand(const QKeyEvent& key) {
    const QWidget* at = QApplication::focusWidget();
    if (QApplication::activePopupWidget() || qobject_cast<const QAbstractButton*>(at) || qobject_cast<const QAbstractItemView*>(at))
        return true;
    if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier) || key.key() == Qt::Key_Escape) return true;
    return key.text().isEmpty() && key.key() != Qt::Key_Backtab;
}

class Keyboard : public QObject, public QAbstractNativeEventFilter {
public:
    Keyboard() : QObject(qApp) {
        qApp->installEventFilter(this);
        qApp->installNativeEventFilter(this);
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow* now) {
            QWidget* window = widgetOf(now);
            if (!window || !takesKeys(*window)) return;
            const QWidget* before = front(); // which has the keyboard again, or still, when this tells of the past
            if (!awaited_ && !(before && hasKeyboard(*before))) putInFront(*window); // he has gone there himself
            if (awaited_ == window) awaited_ = nullptr;
            if (QWidget* first = front(); first && first != window) bringForward(*first);
        });
    }

    QWidget* front() const {
        const auto found = std::ranges::find_if(windows_, [](const QWidget* one) { return one && isFree(*one); });
        return found == windows_.end() ? nullptr : found->data();
    }

    Time Now() const { return ofClock() - ahead_.value_or(0); }
    int Pause() const { return pause_; }
    bool WasCommand() const { return wasCommand_; }
    void DropUntilPause() { isTorn_ = true; }

    bool eventFilter(QObject* to, QEvent* event) override {
        auto* widget = to->isWidgetType() ? static_cast<QWidget*>(to) : nullptr;
        const bool isTurn = event->type() == QEvent::Show || event->type() == QEvent::Hide;
        if (isTurn && widget && widget->isModal() && between(last_, read_) > 0) lose(); // what waits was typed for the window before
        switch (event->type()) {
        case QEvent::Show:
        case QEvent::ZOrderChange:
            if (!widget || event->spontaneous() || !widget->isVisible() || !takesKeys(*widget)) return false;
            connect(widget->windowHandle(), &QWindow::visibleChanged, this, &Keyboard::followVisible, Qt::UniqueConnection);
            if (widget->testAttribute(Qt::WA_ShowWithoutActivating)) return false;
            // X11's desktops, and Qt there, activate whatever opens; but its user may have gone to another program.
            if (event->type() == QEvent::Show && QGuiApplication::platformName() == "xcb" && !isAlone(*widget))
                widget->windowHandle()->setFlag(Qt::WindowDoesNotAcceptFocus);
            bringForward(*widget);
            return false;
        case QEvent::Hide:
            if (!widget || event->spontaneous() || !widget->isWindow()) return false;
            if (QWidget* list = QApplication::activePopupWidget(); list && widget->isModal()) list->close(); // it would still take keys
            leave(*widget);
            return false;
        case QEvent::Expose:
            static_cast<QWindow*>(to)->setFlag(Qt::WindowDoesNotAcceptFocus, false);
            if (awaited_ && to == awaited_->windowHandle()) activate();
            return false;
        case QEvent::MouseButtonPress:
            if (!to->isWindowType()) return false;
            giveComposed(Time(static_cast<QMouseEvent*>(event)->timestamp()));
            wasCommand_ = false;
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
        const int type = static_cast<xcb_generic_event_t*>(message)->response_type & 0x7f;
        if (type == XCB_PROPERTY_NOTIFY) {
            const auto& change = *static_cast<xcb_property_notify_event_t*>(message);
            if (!QWidget::find(change.window)) known_ = change.time; // of the whole desktop
        }
        if (type == XCB_CLIENT_MESSAGE) { // its cross has been clicked, which activates it only on some desktops
            const auto& wish = *static_cast<xcb_client_message_event_t*>(message);
            QWidget* window = wish.data.data32[0] == atomOf("WM_DELETE_WINDOW") ? QWidget::find(wish.window) : nullptr;
            if (window) askToActivate(*window);
        }
        if (type == XCB_FOCUS_IN) QMetaObject::invokeMethod(this, &Keyboard::bringDialogBack, Qt::QueuedConnection);
        if (type != XCB_KEY_PRESS) return false;
        auto& key = *static_cast<xcb_key_press_event_t*>(message);
        known_ = read_ = key.time;
        if (awaited_ && awaited_->isModal()) lose();
        if (const QWidget* window = front(); window && !QWidget::find(key.event))
            key.event = xcb_window_t(window->winId()); // it has closed
        return false;
    }

private:
    void putInFront(QWidget& window) {
        windows_.removeIf([&window](const QWidget* one) { return !one || one == &window; });
        windows_.prepend(&window);
    }
    // The program starts: whether its user goes there is between him and his desktop.
    bool isAlone(const QWidget& window) const {
        return std::ranges::none_of(windows_, [&window](const QWidget* one) { return one && one != &window && one->isVisible(); });
    }
    void bringForward(QWidget& window) {
        putInFront(window);
        if (front() != &window && !window.isModal()) return;     // it waits behind a dialog
        const bool isLeaving = awaited_ && isExposed(*awaited_); // the desktop still goes to another
        awaited_ = isLeaving || QGuiApplication::focusWindow() != window.windowHandle() ? &window : nullptr;
        if (awaited_ && isExposed(window)) activate();
    }
    // Its user has come to a window that waits for it, and would find the program dead.
    void bringDialogBack() {
        for (QWidget* one = QApplication::activeModalWidget(); one; one = one->parentWidget())
            if (one->isMinimized()) one->setWindowState(one->windowState() & ~Qt::WindowMinimized);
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
    void activate() {
        QWidget& window = *awaited_;
        if (othersAreActive()) {
            awaited_ = nullptr;
            if (isAlone(window)) return;
            keepOthersOnTop();
            return QApplication::alert(&window);
        }
        askToActivate(window);
    }
    void askToActivate(QWidget& window) const {
        window.activateWindow();
        const auto* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>();
        if (!desktop || !desktop->connection()) return;
        xcb_set_input_focus(desktop->connection(), XCB_INPUT_FOCUS_PARENT, xcb_window_t(window.winId()), known_);
        xcb_flush(desktop->connection());
    }

    bool handOn(QWindow& to, QKeyEvent& key) {
        const bool isPress = key.type() != QEvent::KeyRelease, isModifier = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_Alt;
        if (isPress && key.timestamp() && !isModifier) follow(key);
        if (isPress && !to.isVisible() && to.modality() != Qt::NonModal) isTorn_ = true; // the dialog's caller has yet to get its result
        if (isPress && isTorn_) return key.accept(), true;                               // nor is it a shortcut
        if (key.type() == QEvent::ShortcutOverride) hadList_ = QApplication::activePopupWidget();
        if (key.type() == QEvent::KeyPress && hadList_ && !QApplication::activePopupWidget()) return true; // it has closed the list
        QWidget* window = isPress ? activeFront() : front();
        if (!window || !window->windowHandle() || window->windowHandle() == &to) return false;
        QCoreApplication::sendEvent(window->windowHandle(), &key);
        return true;
    }

    // Its shortcuts and its focus count now. Qt asks the desktop to activate it, too, even when he has left meanwhile.
    QWidget* activeFront() const {
        QWidget* window = front();
        if (window && window != QApplication::activeWindow() && !othersAreActive()) QApplication::setActiveWindow(window);
        return window;
    }

    // Until the desktop has activated a dialog, Qt drops most of its keys, and what follows counts on them.
    void lose() {
        isTorn_ = true;
        last_ = read_;
    }

    // A key comes up to three times: as a shortcut, to its window, and to the one in front.
    void follow(const QKeyEvent& key) {
        const Time time = Time(key.timestamp()), pause = time - last_;
        if (!pause || -pause < 60'000) return; // or it was read before one that is lost
        giveComposed(time);
        pause_ = int(std::min<Time>(pause, reading));
        if (pause_ == reading) isTorn_ = false;
        last_ = time;
        wasCommand_ = isCommand(key);
        const Time ahead = ofClock() - time; // least for a key that didn't have to wait
        if (!ahead_ || between(*ahead_, ahead) < 0) ahead_ = ahead;
    }

    // Qt hands over a composed letter at once, before those that wait.
    bool keep(const QInputMethodEvent& event) {
        if (isGiving_ || event.commitString().isEmpty()) return false;
        composed_.append({read_, event.commitString()});
        QTimer::singleShot(10, this, [this] { giveComposed(read_ + 1); });
        return true;
    }
    void giveComposed(Time before) {
        while (!composed_.isEmpty() && between(composed_.first().first, before) > 0) {
            QInputMethodEvent event;
            event.setCommitString(composed_.takeFirst().second);
            const QWidget* window = isTorn_ ? nullptr : activeFront();
            isGiving_ = true;
            QWidget* field = window ? window->focusWidget() : nullptr;
            if (field && field->testAttribute(Qt::WA_InputMethodEnabled)) // else Qt would write into texts that are only read
                QCoreApplication::sendEvent(field, &event);
            isGiving_ = false;
        }
    }

    QList<QPointer<QWidget>> windows_;         // the last used first
    QPointer<QWidget> awaited_;                // the desktop has yet to activate it
    QList<std::pair<Time, QString>> composed_; // yet to be given
    bool isGiving_ = false;
    std::optional<Time> ahead_;                 // what the clock is, of the keyboard's time
    Time last_ = 0, read_ = 0;                  // the last key; the last one that Qt has read
    Time known_ = XCB_CURRENT_TIME;             // until when it is known who is active: whoever has left since isn't called back
    int pause_ = 0;                             // before the last key
    bool wasCommand_ = false, hadList_ = false; // the last key; a list that was open before it
    bool isTorn_ = false;                       // the text has lost some of its keys: the rest would land in a wrong field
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
        if (event->type() == QEvent::Expose && !seen_) seen_ = keyboard->Now();
        if ((event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride) || to == &message_) return false;
        const auto& key = static_cast<const QKeyEvent&>(*event);
        const int needed = !isBehindCommand_ ? reading : closes(key) ? seeing : 0;
        const int since = seen_ ? between(*seen_, Time(key.timestamp())) : 0;
        isRead_ = isRead_ || !needed || std::min(since, keyboard->Pause()) >= needed;
        const bool isText = event->type() == QEvent::KeyPress && !key.text().isEmpty() && key.text()[0].isPrint();
        if (!isRead_ || isText) keyboard->DropUntilPause(); // what follows a letter belongs to it, not to the window behind
        if (!isRead_) event->accept();                      // nor is it a shortcut
        return !isRead_;
    }

private:
    QWidget& message_;
    const bool isBehindCommand_ = keyboard->WasCommand();
    std::optional<Time> seen_;
    bool isRead_ = false;
};

} // namespace

QWidget* windowInFront() { return keyboard ? keyboard->front() : nullptr; }

void letBeRead(QWidget& message) { new Reading(message); }
