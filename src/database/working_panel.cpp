/*
 * Keeps the windows painted while their thread waits, and sorts what the user does meanwhile. The
 * constructor puts an event filter on the whole application; breathe() processes events in short
 * turns, and the filter lets them through, drops them or copies them into input_. The destructor
 * takes the filter off and gives the copies back in order. Panels nest: innermost points to the
 * newest and outer_ to the one before it, so they must end in the reverse order of their making.
 */
#include "database/working_panel.h"

#include "core/afterwards.h"
#include "database/during_work.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QMouseEvent>
#include <QPushButton>
#include <QThread>
#include <QTimer>
#include <QWindow>

static QList<QPointer<QWidget>> allowed;
static bool pressed = false; // the mouse, since somebody waits
static WorkingPanel* innermost = nullptr;

WorkingPanel* WorkingPanel::current() { return innermost; }

void allowDuringWork(QWidget* widget) {
    allowed.removeAll(QPointer<QWidget>());
    allowed.append(widget);
}

bool WorkingPanel::possible() { return qobject_cast<QApplication*>(qApp) && QThread::currentThread() == qApp->thread(); }

WorkingPanel::WorkingPanel(std::function<void()> cancel) : cancel_(std::move(cancel)), outer_(std::exchange(innermost, this)) {
    ++statementsAwaited;
    // A nested panel leaves the button's state alone, since a press that the outer one saw may
    // still be waiting for its release.
    if (!outer_) pressed = false;
    dialog_ = QApplication::activeModalWidget();
    since_.start();
    qApp->installEventFilter(this);
}

static bool takesText(const QWidget* widget) {
    return widget && widget->testAttribute(Qt::WA_InputMethodEnabled) && !widget->inherits("QAbstractItemView");
}

// A key that begins something, rather than going on with a text: who presses it again while he waits means the same work.
static bool begins(const QEvent& event) {
    if (event.type() != QEvent::KeyPress && event.type() != QEvent::KeyRelease) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    const bool types = takesText(QApplication::focusWidget());
    switch (key.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space: return !types;
    case Qt::Key_Escape: return true;
    // With Ctrl, only a text below the space counts as a command: Ctrl+S yields the control
    // character 19, while a character typed with AltGr may arrive as Ctrl+Alt with "@" and stays
    // text.
    default: return (key.key() >= Qt::Key_F1 && key.key() <= Qt::Key_F35) || (key.modifiers() & Qt::ControlModifier && key.text() < u" ");
    }
}

WorkingPanel::~WorkingPanel() {
    --statementsAwaited;
    innermost = outer_;
    qApp->removeEventFilter(this);
    if (panel_) QApplication::restoreOverrideCursor();
    delete panel_;
    if (failed_) {
        // Typed text survives a failure, but an Enter or F-key pressed in expectation of the
        // result does not. The queued call lets an error message open first, and it captures
        // copies because this panel is gone by then.
        std::erase_if(input_, [](const Input& input) { return begins(*input.event); });
        QMetaObject::invokeMethod(
            qApp, [input = input_, dialog = dialog_] { giveBack(input, dialog); }, Qt::QueuedConnection);
    } else {
        giveBack(input_, dialog_);
    }
}

// What is typed goes on with the text there, rather than replacing what stands there.
static bool goesOn(const QObject* window) {
    for (const QWidget* one : QApplication::topLevelWidgets())
        if (const QWidget* at = one->windowHandle() == window ? one->focusWidget() : nullptr)
            return takesText(at) && at->inputMethodQuery(Qt::ImCurrentSelection).toString().isEmpty();
    return false;
}

// To where it was meant for. A message that came up before would swallow it. Behind one, what was meant for the next record
// would be taken for this one's figures, so it only adds to a text.
void WorkingPanel::giveBack(const std::vector<Input>& input, const QPointer<QWidget>& dialog) {
    if (QWidget* message = QApplication::activeModalWidget(); message && message != dialog) {
        connect(
            message, &QObject::destroyed, qApp,
            [input, dialog] {
                if (!input.empty() && goesOn(input.front().receiver)) giveBack(input, dialog);
            },
            Qt::QueuedConnection);
        return;
    }
    // postEvent() takes ownership of what it gets, so each event is cloned. A receiver destroyed
    // meanwhile is skipped.
    for (const auto& [receiver, event] : input)
        if (receiver) QCoreApplication::postEvent(receiver, event->clone());
}

void WorkingPanel::breathe() {
    // Worker::waitFor() makes its panel after 100 ms, so 900 more add up to about one second.
    // Without a cancel function nothing is shown; without an active window the next turn tries
    // again.
    if (!panel_ && cancel_ && since_.elapsed() > 900) showPanel();
    // Until there is something to press, input stays where the window system keeps it.
    bool takesInput = panel_;
    for (const QPointer<QWidget>& widget : std::as_const(allowed)) takesInput |= widget && widget->isVisible();
    QCoreApplication::processEvents(takesInput ? QEventLoop::AllEvents : QEventLoop::ExcludeUserInputEvents);
}

void WorkingPanel::showPanel() {
    QWidget* window = QApplication::activeModalWidget();
    if (!window) window = QApplication::activeWindow();
    if (!window) return;
    panel_ = new QFrame(window);
    panel_->setObjectName("working");
    panel_->setStyleSheet("#working { background: white; border: 1px solid #4a77a8; border-radius: 4px; }"
                          "QLabel { color: #1f2933; border: none; }");
    auto* row = new QHBoxLayout(panel_);
    row->setContentsMargins(18, 12, 12, 12);
    row->setSpacing(18);
    row->addWidget(new QLabel(workName));
    auto* button = new QPushButton("Cancel");
    button->setObjectName("cancelWork");
    button->setFocusPolicy(Qt::NoFocus); // the field that has the focus keeps it
    connect(button, &QPushButton::clicked, this, [this] { stop(); });
    row->addWidget(button);
    panel_->adjustSize();
    panel_->move((window->width() - panel_->width()) / 2, (window->height() - panel_->height()) / 3);
    panel_->show();
    QApplication::setOverrideCursor(Qt::BusyCursor);
}

void WorkingPanel::stop() {
    // Counts as a failure even if the work still succeeds, so the destructor drops the keys that
    // begin something.
    failed_ = true;
    if (panel_)
        if (auto* label = panel_->findChild<QLabel*>()) label->setText("Stopping ...");
    cancel_();
}

bool WorkingPanel::isAllowed(const QWidget* widget) const {
    if (panel_ && (widget == panel_ || panel_->isAncestorOf(widget))) return true;
    for (const QPointer<QWidget>& each : std::as_const(allowed))
        if (each && (each == widget || each->isAncestorOf(widget))) return true;
    return false;
}

static const QWidget* widgetAt(const QWindow* window, const QEvent* click) {
    for (const QWidget* top : QApplication::topLevelWidgets())
        if (top->windowHandle() == window) {
            const QWidget* child = top->childAt(static_cast<const QMouseEvent*>(click)->position().toPoint());
            return child ? child : top;
        }
    return nullptr;
}

bool WorkingPanel::eventFilter(QObject* receiver, QEvent* event) {
    // A modal window other than the one the work began in is a message that has come up; its
    // events pass unhindered.
    if (QApplication::activeModalWidget() != dialog_) return false;
    auto* widget = qobject_cast<QWidget*>(receiver);
    auto* window = qobject_cast<QWindow*>(receiver);
    switch (event->type()) {
    // A QTimer denied its event is not stopped, so even a single shot fires again after its
    // interval. Timers that other objects run for themselves pass.
    case QEvent::Timer: return qobject_cast<QTimer*>(receiver) || receiver->inherits("QSingleShotTimer");
    case QEvent::Close:
        if (!event->spontaneous()) return false;
        event->ignore();
        return true;
    case QEvent::Shortcut:
    case QEvent::ContextMenu: return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
        // The end of the click that began the work: until Qt has it, the next click would go there, too, and not to Cancel.
        if (window && !pressed && event->type() == QEvent::MouseButtonRelease) return false;
        // A click reaches the QWindow before the widget under it, so only the window's event
        // tracks the button. As a QWindow is no widget, the position has to tell which one is
        // meant.
        if (window) pressed = event->type() != QEvent::MouseButtonRelease;
        if (window) widget = const_cast<QWidget*>(widgetAt(window, event));
        if (widget && isAllowed(widget)) return false;
        if (window && takesText(widget))
            input_.push_back({receiver, std::shared_ptr<QEvent>(event->clone())}); // what he types next is meant for there
        return true;
    case QEvent::Wheel: return true;
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
        // A key that arrives at the QWindow has no widget yet; then the active window decides
        // whether it may pass.
        if (widget ? isAllowed(widget) : QApplication::activeWindow() && isAllowed(QApplication::activeWindow())) return false;
        if (event->type() == QEvent::ShortcutOverride) {
            // Once accepted, the key comes again as a plain KeyPress instead of setting off a
            // shortcut.
            event->accept();
            return true;
        }
        if (static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape && panel_) {
            if (event->type() == QEvent::KeyPress) stop();
        } else if (!panel_ || !begins(*event)) {
            input_.push_back({receiver, std::shared_ptr<QEvent>(event->clone())});
        }
        return true;
    }
    default: return false;
    }
}

void repaintDuringWork() {
    static QElapsedTimer last;
    static bool inside = false;
    // Events handled in breathe() may lead back here, which inside stops. The clock starts after
    // the repaint, so at least 20 ms lie between two of them even when painting is slow.
    if (inside || !WorkingPanel::possible() || (last.isValid() && last.elapsed() < 20)) return;
    inside = true;
    if (innermost) {
        innermost->breathe();
    } else {
        // Has no cancel function, so it never shows a panel. It ends with this block and gives
        // back at once what was typed during the one turn.
        WorkingPanel calm;
        calm.breathe();
    }
    inside = false;
    last.start();
}
