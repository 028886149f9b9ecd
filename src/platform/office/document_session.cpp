/*
 * Writes a document into a temporary folder and opens that copy, either in a LibreOffice process
 * with its own profile or through the desktop, depending on the extension. The session counts as
 * open once start() has succeeded. Both the end of the process and release() lead to end(), which
 * emits finished() and so lets wait() return. The first content is kept, so that hasChanged() can
 * compare the copy with it.
 */
#include "platform/office/document_session.h"

#include "core/messages.h"
#include "core/paths.h"
#include "platform/office/office.h"
#include "platform/office/office_profile.h"

#include <QDesktopServices>
#include <QEventLoop>
#include <QFile>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QUrl>

#include <vector>

#include <fcntl.h>

static bool opensInOffice(const QString& extension) {
    static const QStringList known{"rtf", "doc",  "docx", "dot", "dotx", "odt",  "ott", "txt",
                                   "xls", "xlsx", "ods",  "csv", "ppt",  "pptx", "odp"};
    return known.contains(extension.toLower());
}

DocumentSession::DocumentSession(const QByteArray& content, const QString& name, QObject* parent)
    : QObject(parent), folder_(std::make_unique<QTemporaryDir>()), original_(content) {
    const QString safe = SafeFileName(name);
    // The name "document" has no extension, so start() leaves such a copy to the desktop.
    file_ = folder_->filePath(safe.isEmpty() ? "document" : safe);
}

DocumentSession::~DocumentSession() {
    // Otherwise folder_ would delete the copy while a program still shows it.
    if (open_) release();
}

bool DocumentSession::start(bool toRead) {
    QFile file(file_);
    if (!file.open(QIODevice::WriteOnly) || file.write(original_) != original_.size()) {
        showError(QString("The document can't be copied to \"%1\": %2").arg(file_, file.errorString()));
        return false;
    }
    // Closing writes out what is still buffered, before another program reads the copy.
    file.close();
    if (toRead) file.setPermissions(QFile::ReadOwner);
    if (opensInOffice(QFileInfo(file_).suffix())) return startOffice();
    open_ = QDesktopServices::openUrl(QUrl::fromLocalFile(file_));
    if (!open_) showError(QString("This workstation has no program for \"%1\".").arg(QFileInfo(file_).fileName()));
    return open_;
}

bool DocumentSession::startOffice() {
    if (!officeCanEdit()) {
        showError(officeMissing());
        return false;
    }
    profile_ = std::make_unique<OfficeProfile>();
    office_ = new QProcess(this);
    office_->setProcessChannelMode(QProcess::ForwardedChannels);
    // The lock is opened with O_CLOEXEC. This clears the flag in the child alone, before
    // LibreOffice replaces it, so the descriptor stays closed to other programs started from here.
    office_->setChildProcessModifier([lock = profile_->lock()] { fcntl(lock, F_SETFD, 0); });
    office_->start(officeProgram(), profile_->arguments() << file_);
    if (!office_->waitForStarted()) {
        showError(QString("LibreOffice could not be started: ") + office_->errorString());
        return false;
    }
    open_ = true;
    connect(office_, &QProcess::finished, this, [this](int code, QProcess::ExitStatus status) {
        if (!open_) return;
        if ((code != 0 || status != QProcess::NormalExit) && !hasChanged())
            showError("LibreOffice ended with an error. The document has not been changed.");
        end();
    });
    return true;
}

void DocumentSession::end() {
    open_ = false;
    // This closes only our descriptor of the lock. A LibreOffice that still runs after release()
    // holds the inherited one, so its folder stays taken.
    profile_.reset();
    Q_EMIT finished();
}

void DocumentSession::wait() {
    if (!open_) return;
    QEventLoop waiting;
    connect(this, &DocumentSession::finished, &waiting, &QEventLoop::quit);
    waiting.exec();
}

void DocumentSession::release() {
    if (!open_) return;
    static std::vector<std::unique_ptr<QTemporaryDir>> left; // the program goes on with its copy until this one ends
    if (office_) {
        office_->disconnect(this);
        office_->setParent(nullptr); // a QProcess ends its program when it is deleted
    }
    // folder_ is null from here on, but file_ still names the copy, so content() and hasChanged()
    // go on working.
    left.push_back(std::move(folder_));
    end();
}

QByteArray DocumentSession::content() const {
    QFile file(file_);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// A copy that is gone counts as unchanged; its empty content() would otherwise look like an edit.
bool DocumentSession::hasChanged() const { return QFile::exists(file_) && content() != original_; }
