#pragma once

#include <QObject>
#include <QProcess>

#include <memory>

class OfficeProfile;
class QTemporaryDir;

// A stored document that is shown or edited in an outside program, always as a private copy. Texts and tables open in
// LibreOffice, and the session ends with it. Other kinds open in the program that the desktop knows for them; nobody
// tells when that ends, so the session lasts until release().
class DocumentSession : public QObject {
    Q_OBJECT
public:
    // `name` says the kind by its extension and is what the program shows; a folder in it counts for nothing.
    DocumentSession(const QByteArray& content, const QString& name, QObject* parent = nullptr);
    ~DocumentSession() override;

    bool start(bool toRead = false); // says why not; what is only to be read can't be saved in place
    bool isOpen() const { return open_; }
    bool tellsItsEnd() const { return office_; }
    void wait();    // until the session has ended, while the windows stay alive
    void release(); // ends it; the program may keep the copy

    bool hasChanged() const; // the copy holds something else than it began with
    QByteArray content() const;

Q_SIGNALS:
    void finished();

private:
    bool startOffice();
    void end();

    std::unique_ptr<QTemporaryDir> folder_;
    QString file_;
    QByteArray original_;
    std::unique_ptr<OfficeProfile> profile_;
    QProcess* office_ = nullptr;
    bool open_ = false;
};
