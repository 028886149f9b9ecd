// The only file that knows the web engine. It is a module of its own, loaded with the first page.
#include "platform/web_engine/web_engine.h"

#include <QAction>
#include <QCoreApplication>
#include <QDesktopServices>
#include <QFileDialog>
#include <QFileInfo>
#include <QPointer>
#include <QTimer>
#include <QWebEngineDownloadRequest>
#include <QWebEngineHttpRequest>
#include <QWebEngineNewWindowRequest>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <QWebEngineView>

namespace {

// The guide lies with the program. Pages see no other files.
bool isOfGuide(const QUrl& address) {
    // Canonical paths have links and ".." resolved, so "guide/../other" counts as "other". Without
    // a guide folder the path is empty, and the test for that keeps "/" from matching every file.
    const QString guide = QFileInfo(QCoreApplication::applicationDirPath() + "/guide").canonicalFilePath();
    // The added slash keeps out a neighbour such as "guide2". An address that isn't a file, or
    // names a missing one, gives an empty path and fails.
    return !guide.isEmpty() && QFileInfo(address.toLocalFile()).canonicalFilePath().startsWith(guide + '/');
}

class Page : public QWebEnginePage {
public:
    Page(QObject* parent, std::function<void(const QUrl&)> leave) : QWebEnginePage(parent), leave_(std::move(leave)) {
        connect(this, &QWebEnginePage::newWindowRequested, this, [](const QWebEngineNewWindowRequest& request) {
            const QUrl address = request.requestedUrl();
            // No window is made for the request here, so a script's own pop-up, which no user
            // began, comes to nothing.
            if (request.isUserInitiated() && address.scheme().startsWith("http"))
                QDesktopServices::openUrl(address); // the user's browser has tabs
        });
    }

    bool acceptNavigationRequest(const QUrl& address, NavigationType type, bool isMainFrame) override {
        // "file" is left out on purpose: local addresses have to pass isOfGuide.
        static const QStringList shown{"http", "https", "data", "blob", "about", "javascript", "qrc", "chrome-error"};
        if (shown.contains(address.scheme()) || isOfGuide(address))
            return QWebEnginePage::acceptNavigationRequest(address, type, isMainFrame);
        // The engine waits for this answer: nobody can be asked before it has it.
        if (type == NavigationTypeLinkClicked && !address.isLocalFile()) QTimer::singleShot(0, this, [this, address] { leave_(address); });
        return false;
    }

private:
    std::function<void(const QUrl&)> leave_;
};

void saveDownload(QWebEngineDownloadRequest* download) {
    const QString proposed = download->downloadDirectory() + '/' + download->downloadFileName();
    const QString chosen = QFileDialog::getSaveFileName(nullptr, "Save File", proposed);
    if (chosen.isEmpty()) return download->cancel();
    // Folder and name have to be set before accept(), which starts the download with them.
    download->setDownloadDirectory(QFileInfo(chosen).path());
    download->setDownloadFileName(QFileInfo(chosen).fileName());
    download->accept();
}

class Engine : public WebEngine {
public:
    explicit Engine(QWidget* parent) : view(new QWebEngineView(parent)) {
        // `leaves` is looked up only at the click, so WebView can set it after the engine is made.
        view->setPage(new Page(view, [this](const QUrl& address) { leaves(address); }));
        for (const auto& [way, keys] :
             {std::pair{QWebEnginePage::Back, QKeySequence::Back}, {QWebEnginePage::Forward, QKeySequence::Forward}}) {
            // The action belongs to the page, so setPage has to come first.
            QAction* action = view->pageAction(way);
            action->setShortcuts(keys);
            // The keys work only while the focus is in this view, so two views in a window don't
            // dispute them.
            action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
            view->addAction(action);
        }
        QObject::connect(view, &QWebEngineView::loadFinished, view, [this](bool complete) {
            if (arrived) arrived(view->url(), complete);
        });
        // All pages share the default profile. Being static, the connection is made once; one for
        // each view would ask for a file name several times per download.
        static const auto downloads =
            QObject::connect(QWebEngineProfile::defaultProfile(), &QWebEngineProfile::downloadRequested, &saveDownload);
        Q_UNUSED(downloads);
    }
    // If the parent has deleted the view already, the pointer is null and this does nothing.
    ~Engine() override { delete view; }

    QWidget* widget() override { return view; }
    void load(const QUrl& address) override { view->load(address); }
    void show(const QString& page, const QUrl& origin) override { view->setHtml(page, origin); }
    void post(const QUrl& address, const QByteArray& form) override {
        QWebEngineHttpRequest request(address, QWebEngineHttpRequest::Post);
        request.setHeader("Content-Type", "application/x-www-form-urlencoded");
        request.setPostData(form);
        view->load(request);
    }
    QUrl address() const override { return view->url(); }
    void html(std::function<void(const QString&)> answer) override {
        // The engine answers later, not before this returns; WebView::html runs an event loop
        // until then.
        view->page()->toHtml([answer = std::move(answer)](const QString& text) { answer(text); });
    }

private:
    QPointer<QWebEngineView> view; // its parent may delete it first
};

} // namespace

// C linkage keeps the name plain, as loadEngine resolves "makeWebEngine" by it. The caller owns
// the result.
extern "C" Q_DECL_EXPORT WebEngine* makeWebEngine(QWidget* parent) { return new Engine(parent); }
