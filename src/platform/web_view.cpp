#include "platform/web_view.h"

#include "core/messages.h"
#include "platform/desktop.h"
#include "platform/web_engine/web_engine.h"

#include <QApplication>
#include <QDesktopServices>
#include <QEventLoop>
#include <QFileInfo>
#include <QGuiApplication>
#include <QLabel>
#include <QLibrary>
#include <QOpenGLContext>
#include <QPointer>
#include <QTimer>
#include <QVBoxLayout>
#include <QWindow>

#include <unistd.h>

// What Qt does itself when the engine is linked into the program; every start would pay for it then.
Q_GUI_EXPORT void qt_gl_set_global_share_context(QOpenGLContext* context);
Q_GUI_EXPORT QOpenGLContext* qt_gl_global_share_context();

namespace {

MakeWebEngine loadEngine(QString& reason) {
    static QString failure;
    static const MakeWebEngine make = [] {
        if (geteuid() == 0) qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1"); // it refuses to start for root otherwise
        if (!qt_gl_global_share_context()) {
            auto* context = new QOpenGLContext; // lives as long as the program, like the engine
            context->create();
            qt_gl_set_global_share_context(context);
        }
        const QString beside = QCoreApplication::applicationDirPath() + "/web_engine.so";
        QLibrary library(QFileInfo::exists(beside) ? beside : QString(WEB_ENGINE));
        const auto found = reinterpret_cast<MakeWebEngine>(library.resolve("makeWebEngine"));
        if (!found) failure = library.errorString();
        return found;
    }();
    reason = failure;
    return make;
}

} // namespace

WebView::WebView(QWidget* parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding); // a page says nothing about its size
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
}

WebView::~WebView() = default;

void WebView::load(const QUrl& address) { request({address, {}}); }

void WebView::loadPage(const QString& page, const QUrl& origin) { request({origin, {}, page}); }

void WebView::post(const QUrl& address, const QByteArray& form) { request({address, form}); }

QUrl WebView::address() const { return engine && waiting.address.isEmpty() ? engine->address() : waiting.address; }

void WebView::request(const Request& request) {
    waiting = request;
    // Qt makes a window anew when it gets its first page later, and forgets then that it is a dialog above another.
    const bool isWindowNew = !isWindow() && !window()->isVisible();
    if (isVisible() || isWindowNew) start();
}

void WebView::showEvent(QShowEvent* event) {
    QWidget::showEvent(event);
    if (!waiting.address.isEmpty()) start();
}

// For its first page Qt makes a window anew that is seen already. The desktop doesn't hear that it was maximised, nor
// which others lie above it.
void WebView::keepWindow() {
    if (const WId before = window()->internalWinId())
        QTimer::singleShot(0, this, [this, before, state = window()->windowState()] {
            if (window()->internalWinId() == before) return;
            window()->setWindowState(Qt::WindowNoState);
            window()->setWindowState(state);
            for (QWidget* other : QApplication::topLevelWidgets())
                if (other->isVisible() && other->windowType() != Qt::Window && other->parentWidget() &&
                    other->parentWidget()->window() == window())
                    layAbove(other, window());
        });
}

void WebView::start() {
    if (!engine) {
        QString reason;
        const MakeWebEngine make = loadEngine(reason);
        if (!make) {
            if (!layout()->count()) layout()->addWidget(new QLabel("Web pages can't be shown on this computer.\n" + reason));
            return;
        }
        keepWindow();
        const QWindow* handle = window()->windowHandle();
        const QPointer<QWindow> below = handle ? handle->transientParent() : nullptr;
        engine.reset(make(this));
        layout()->addWidget(engine->widget());
        if (below) {
            window()->winId(); // makes it
            window()->windowHandle()->setTransientParent(below);
        }
        setFocusProxy(engine->widget());
        engine->leaves = [](const QUrl& address) {
            if (openAddress(address.toString())) return;
            if (confirm("This page wants to start another program for:\r\n\r\n" + address.toDisplayString() + "\r\n\r\nStart it?"))
                QDesktopServices::openUrl(address);
        };
        engine->arrived = [this](const QUrl& address, bool complete) { Q_EMIT arrived(address, complete); };
    }
    const Request request = std::exchange(waiting, {});
    if (!request.page.isEmpty())
        engine->show(request.page, request.address);
    else if (request.form.isEmpty())
        engine->load(request.address);
    else
        engine->post(request.address, request.form);
}

QString WebView::html() {
    if (!engine) return {};
    QEventLoop loop;
    QString text;
    const auto done = std::make_shared<bool>(false); // the answer may come when nobody waits any more
    connect(this, &QObject::destroyed, &loop, &QEventLoop::quit);
    engine->html([done, &loop, &text](const QString& answer) {
        if (*done) return;
        text = answer;
        *done = true;
        loop.quit();
    });
    if (!*done) loop.exec(QEventLoop::ExcludeUserInputEvents);
    *done = true;
    return text;
}

void WebView::copyToClipboard() { copyHtml(html()); }
