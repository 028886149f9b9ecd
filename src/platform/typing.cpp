#include "platform/typing.h"

#include "platform/desktop.h"
#include "platform/window_in_front.h"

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
#include <utility>
#include <xcb/xcb.h>

namespace {

constexpr int reading = 400, seeing = 200; // milliseconds that nobody is faster in

using Time = quint32; // of the keyboard: milliseconds since some day, which begin anew after 49 days
int between(Time from, Time to) { return int(to - from); }
Time ofClock() { return Time(QDeadlineTimer::current().deadline()); }

// Begins something, rather than going on with a text.
bool isCommand(const QKeyEvent& key) {
    const QWidget* at = QApplication::focusWidget();
    if (QApplication::activePopupWidget() || qobject_cast<const QAbstractButton*>(at) || qobject_cast<const QAbstractItemView*>(at))
        return true;
    if (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier) || key.key() == Qt::Key_Escape) return true;
    return key.text().isEmpty() && key.key() != Qt::Key_Backtab;
}

class Typing : public QObject, public QAbstractNativeEventFilter {
public:
    Typing() : QObject(qApp) {
        qApp->installEventFilter(this);
        qApp->installNativeEventFilter(this);
    }

    struct Key {
        Time time = 0;
        int pause = 0; // before it
        bool isCommand = false;
    };
    const Key& Last() const { return last_; }
    Time Now() const { return ofClock() - ahead_.value_or(0); }
    void DropUntilPause() { isTorn_ = true; }

    bool eventFilter(QObject* to, QEvent* event) override {
        switch (event->type()) {
        case QEvent::Show:
        case QEvent::Hide:
            if (to->isWidgetType() && static_cast<QWidget*>(to)->isModal()) turn(event->type() == QEvent::Hide);
            return false;
        case QEvent::MouseButtonPress:
            if (!to->isWindowType()) return false;
            giveComposed(Time(static_cast<QMouseEvent*>(event)->timestamp()));
            last_.isCommand = false;
            return false;
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
        case QEvent::KeyRelease: // web pages have windows of their own, inside a widget
            return to->inherits("QWidgetWindow") && handOn(static_cast<QWindow&>(*to), static_cast<QKeyEvent&>(*event));
        case QEvent::InputMethod: keep(static_cast<QInputMethodEvent&>(*event)); return false;
        default: return false;
        }
    }

    bool nativeEventFilter(const QByteArray& kind, void* message, qintptr*) override {
        if (kind != "xcb_generic_event_t" || (static_cast<xcb_generic_event_t*>(message)->response_type & 0x7f) != XCB_KEY_PRESS)
            return false;
        auto& key = *static_cast<xcb_key_press_event_t*>(message);
        read_ = key.time;
        const QWidget* window = windowInFront();
        if (!window) return false;
        if (window->isModal() && window != QApplication::activeWindow()) lose();  // Qt drops most keys until the desktop has activated it
        if (!QWidget::find(key.event)) key.event = xcb_window_t(window->winId()); // the other one has closed
        return false;
    }

private:
    // A dialog opens or closes: what waits was typed for the window before.
    void turn(bool closes) {
        if (between(last_.time, read_) > 0) lose();
        if (QWidget* list = QApplication::activePopupWidget(); list && closes) list->close(); // it would still take keys
    }
    void lose() {
        isTorn_ = true;
        last_.time = read_;
    }

    bool handOn(QWindow& to, QKeyEvent& key) {
        const bool isPress = key.type() != QEvent::KeyRelease, isModifier = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_Alt;
        if (isPress && key.timestamp() && !isModifier) follow(key);
        if (isPress && !to.isVisible() && to.modality() != Qt::NonModal) isTorn_ = true; // the dialog's caller has yet to get its result
        if (isPress && isTorn_) return key.accept(), true;                               // nor is it a shortcut
        if (key.type() == QEvent::ShortcutOverride) hadList_ = QApplication::activePopupWidget();
        if (key.type() == QEvent::KeyPress && std::exchange(hadList_, false) && !QApplication::activePopupWidget())
            return true; // it has closed the list
        QWidget* window = isPress ? activeFront() : windowInFront();
        if (!window || !window->windowHandle() || window->windowHandle() == &to) return false;
        QCoreApplication::sendEvent(window->windowHandle(), &key);
        return true;
    }

    // Its shortcuts and its focus count now. Qt asks the desktop to activate it, too, even when he has left meanwhile.
    QWidget* activeFront() const {
        QWidget* window = windowInFront();
        if (window && window != QApplication::activeWindow() && !othersAreActive()) QApplication::setActiveWindow(window);
        return window;
    }

    // A key comes up to three times: as a shortcut, to its window, and to the one in front.
    void follow(const QKeyEvent& key) {
        const Time time = Time(key.timestamp()), pause = time - last_.time;
        if (!pause || -pause < 60'000) return; // or it was read before one that is lost
        giveComposed(time);
        last_ = {time, int(std::min<Time>(pause, reading)), isCommand(key)};
        if (last_.pause == reading) isTorn_ = false;
        const Time ahead = ofClock() - time; // least for a key that didn't have to wait
        if (!ahead_ || between(*ahead_, ahead) < 0) ahead_ = ahead;
    }

    // Qt hands over a composed letter at once, before those that wait. It is given between them, like any other key.
    void keep(QInputMethodEvent& event) {
        if (event.commitString().isEmpty()) return;
        composed_.append({read_, event.commitString()});
        event.setCommitString({});
        QTimer::singleShot(10, this, [this] { giveComposed(read_ + 1); });
    }
    void giveComposed(Time before) {
        while (!composed_.isEmpty() && between(composed_.first().first, before) > 0) {
            const auto [time, letter] = composed_.takeFirst();
            QKeyEvent key(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, letter);
            key.setTimestamp(time);
            if (const QWidget* window = activeFront()) QCoreApplication::sendEvent(window->windowHandle(), &key);
        }
    }

    Key last_;
    Time read_ = 0;                            // when the last one was pressed that Qt has read; it may still wait
    bool isTorn_ = false;                      // the text has lost some of its keys: the rest would land in a wrong field
    bool hadList_ = false;                     // a list was open before this key
    QList<std::pair<Time, QString>> composed_; // yet to be given
    std::optional<Time> ahead_;                // what the clock is, of the keyboard's time
};

QPointer<Typing> typing;

// Until somebody can have read the message.
class Reading : public QObject {
public:
    explicit Reading(QWidget& message) : QObject(&message), message_(message) { message.installEventFilter(this); }

    bool eventFilter(QObject* to, QEvent* event) override {
        if (event->type() == QEvent::Show && to == &message_) message_.windowHandle()->installEventFilter(this);
        if (event->type() == QEvent::Expose && !seen_) seen_ = typing->Now();
        if ((event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride) || to == &message_) return false;
        const auto& key = static_cast<const QKeyEvent&>(*event);
        const bool closes = QList<int>{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_Escape}.contains(key.key());
        const int needed = !isBehindCommand_ ? reading : closes ? seeing : 0;
        const int since = seen_ ? between(*seen_, Time(key.timestamp())) : 0;
        isRead_ = isRead_ || !needed || std::min(since, typing->Last().pause) >= needed;
        const bool isText = event->type() == QEvent::KeyPress && !key.text().isEmpty() && key.text()[0].isPrint();
        if (!isRead_ || isText) typing->DropUntilPause(); // what follows a letter belongs to it, not to the window behind
        if (!isRead_) event->accept();                    // nor is it a shortcut
        return !isRead_;
    }

private:
    QWidget& message_;
    const bool isBehindCommand_ = typing->Last().isCommand;
    std::optional<Time> seen_;
    bool isRead_ = false;
};

} // namespace

void watchTyping() { typing = new Typing; }

void letBeRead(QWidget& message) { new Reading(message); }
