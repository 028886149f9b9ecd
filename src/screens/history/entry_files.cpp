/*
 * Moves the one file of a history entry between the database and the disk. ReadEntryFile and
 * StoreEntryFile carry the bytes through a stored procedure each, with the entry's key to find it.
 * StoreFileInEntry and SaveEntryFileAs build on them and tell the user when the disk refuses.
 */
#include "screens/history/entry_files.h"

#include "core/files.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/stored_procedure.h"

#include <QFileInfo>

QByteArray ReadEntryFile(const QString& historyID) {
    TStoredProcedure read("QORGetAttachment");
    read["History_ID"].SetAsString(historyID);
    read.Execute();
    return read["AttachBinary"].GetAsBytes();
}

void StoreEntryFile(const EntryFile& file, const QByteArray& content) {
    TStoredProcedure store("QORSetAttachment");
    store["History_ID"].SetAsString(file.history);
    store["IsAttachResume"].SetAsInteger(file.isResume);
    // A name without a point gets one at its end, so "README" goes in as "README." while "cv.rtf"
    // stays as it is.
    store["AttachType"].SetAsString(file.name.contains(u'.') ? file.name : file.name + u'.');
    store["AttachBinary"].SetAsBytes(content);
    store.Execute();
}

// The entry itself stays; its three attachment columns are emptied together, so that no name or
// resume mark is left without its bytes.
void DeleteEntryFile(const QString& historyID) {
    db1.Execute(QString("UPDATE History SET AttachBinary = NULL, AttachType = NULL, IsAttachResume = NULL WHERE History_ID = ") +
                QuotedStr(historyID));
}

// The file is opened before anything is asked, so nobody answers a question about a file that
// can't be read.
bool StoreFileInEntry(const QString& historyID, const QString& path, bool isResume) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        showError(QString("\"%1\" can't be read: %2").arg(path, file.errorString()));
        return false;
    }
    const QString extension = QFileInfo(path).suffix().trimmed().toUpper(), name = QFileInfo(path).fileName();
    // Asked when a resume's name has a point but another extension: "cv.doc" asks, "cv" doesn't.
    // No ends it with nothing stored.
    if (isResume && name.contains(u'.') && extension != "RTF" && extension != "TXT" &&
        !confirm("The file you have selected to be added as a resume is the wrong type \nof file.  Resumes must be either "
                 "RTF format or TXT format "
                 "files.\n\nDo you want to save the file as an attachment to this history item \ninstead?"))
        return false;
    // Whoever gets here with another extension stores an attachment: "cv.doc" after a Yes, and
    // "cv" without having been asked.
    isResume = isResume && (extension == "RTF" || extension == "TXT");
    StoreEntryFile({historyID, name, isResume}, file.readAll());
    return true;
}

void SaveEntryFileAs(const QString& historyID, const QString& path) {
    // An empty answer means that the file has been written; any other text leads to the message.
    if (ReplaceFile(path, ReadEntryFile(historyID)).isEmpty()) return;
    showError(QString("This attachment is locked and Calvane can't access it right now.\n\nPlease find which "
                      "application is using the file %1\n\n"
                      "on your workstation and finish what you were doing with that file before \ntrying to "
                      "use Calvane to view or edit it.")
                  .arg(path));
}
