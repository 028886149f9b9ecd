/*
 * Opens an employee's stored document in the word processor and writes it back once the session
 * has ended. Both public entries hand a reader and a writer to the private edit, which checks the
 * rights and starts the session; the storing waits for its finished signal. session_ is set only
 * after a successful start, and while it is set no second document is opened.
 */
#include "matching/outside_resume.h"

#include "core/errors.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/record_facts.h"
#include "platform/office/document_session.h"
#include "screens/history/resume.h"
#include "screens/records/record_actions.h"
#include "screens/session/user.h"

namespace {

void storeResume(const QString& employee, const QByteArray& document) { StoreResume(employee, document); }

void storeBiography(const QString& employee, const QByteArray& document) {
    StoreBiography(employee, document);
    // Comes after the store, so a store that throws starts no job.
    BiographyStartJob("1");
}

} // namespace

OutsideResume::OutsideResume() = default;
OutsideResume::~OutsideResume() = default;

void OutsideResume::Edit(const QString& employee) { edit(employee, ReadResume, storeResume); }
void OutsideResume::EditBiography(const QString& employee) { edit(employee, ReadBiography, storeBiography); }

void OutsideResume::edit(const QString& employee, Read read, Store store) {
    if (session_ || !CheckBranchSecurity("EM", employee)) return;
    const QByteArray document = read(employee);
    if (document.isEmpty()) return;
    // Asked once and captured below, so the answer that opens the document read-only also decides
    // whether it is stored.
    const bool mayChange = MayWriteIn("EM01");
    auto session = std::make_unique<DocumentSession>(document, employee + ".rtf");
    if (!session->start(!mayChange)) return;
    session_ = std::move(session);
    // The owner has to set this callback before the first edit, as calling an empty std::function
    // throws.
    OpenedOrClosed();
    connect(session_.get(), &DocumentSession::finished, this, handler([this, employee, store, mayChange] {
                // Emptied first, so IsOpen() is already false when OpenedOrClosed runs below.
                DocumentSession* ended = session_.release();
                ended->deleteLater(); // it is speaking
                if (mayChange && ended->hasChanged()) try {
                        store(employee, ended->content());
                    } catch (const EAbort&) { // the server's reason has been shown; the work isn't lost
                        const QString copy = AddBackSlash(SaveDialogFolder()) + employee + ".rtf";
                        const QString failure = ReplaceFile(copy, ended->content());
                        showError(failure.isEmpty() ? "The text was not stored. It has been kept in the file\r\r" + copy : failure);
                    }
                OpenedOrClosed();
            }));
}
