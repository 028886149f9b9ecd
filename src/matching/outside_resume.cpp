#include "matching/outside_resume.h"

#include "core/errors.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "platform/office/document_session.h"
#include "screens/resume.h"
#include "screens/user.h"

static void store(const QString& employee, const QByteArray& resume) {
    try {
        StoreResume(employee, resume);
        ResumeStartJob("1");
    } catch (const EAbort&) { // the server's reason has been shown; the work isn't lost
        const QString copy = AddBackSlash(SaveDialogFolder()) + employee + ".rtf";
        const QString failure = ReplaceFile(copy, resume);
        showError(failure.isEmpty() ? "The resume was not stored. It has been kept in the file\r\r" + copy : failure);
    }
}

OutsideResume::OutsideResume() = default;
OutsideResume::~OutsideResume() = default;

void OutsideResume::Edit(const QString& employee) {
    if (session_) return;
    const QByteArray resume = ReadResume(employee);
    if (resume.isEmpty()) return;
    auto session = std::make_unique<DocumentSession>(resume, employee + ".rtf");
    if (!session->start()) return;
    session_ = std::move(session);
    OpenedOrClosed();
    connect(session_.get(), &DocumentSession::finished, this, handler([this, employee] {
                DocumentSession* ended = session_.release();
                ended->deleteLater(); // it is speaking
                if (ended->hasChanged()) store(employee, ended->content());
                OpenedOrClosed();
            }));
}
