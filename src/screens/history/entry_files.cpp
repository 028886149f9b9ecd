#include "screens/history/entry_files.h"

#include "core/files.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/stored_procedure.h"

#include <QFileInfo>

QByteArray ReadEntryFile(const QString& historyID) {
    TStoredProcedure read(QStringLiteral("QORGetAttachment"));
    read[QStringLiteral("History_ID")].SetAsString(historyID);
    read.Execute();
    return read[QStringLiteral("AttachBinary")].GetAsBytes();
}

void StoreEntryFile(const EntryFile& file, const QByteArray& content) {
    TStoredProcedure store(QStringLiteral("QORSetAttachment"));
    store[QStringLiteral("History_ID")].SetAsString(file.history);
    store[QStringLiteral("IsAttachResume")].SetAsInteger(file.isResume);
    store[QStringLiteral("AttachType")].SetAsString(file.name.contains(u'.') ? file.name : file.name + u'.');
    store[QStringLiteral("AttachBinary")].SetAsBytes(content);
    store.Execute();
}

void DeleteEntryFile(const QString& historyID) {
    db1.Execute(QStringLiteral("UPDATE History SET AttachBinary = NULL, AttachType = NULL, IsAttachResume = NULL WHERE History_ID = ") +
                QuotedStr(historyID));
}

bool StoreFileInEntry(const QString& historyID, const QString& path, bool isResume) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        showError(QStringLiteral("\"%1\" can't be read: %2").arg(path, file.errorString()));
        return false;
    }
    const QString extension = QFileInfo(path).suffix().trimmed().toUpper(), name = QFileInfo(path).fileName();
    if (isResume && name.contains(u'.') && extension != QLatin1String("RTF") && extension != QLatin1String("TXT") &&
        !confirm(QStringLiteral("The file you have selected to be added as a resume is the wrong type \nof file.  Resumes must be either "
                                "RTF format or TXT format "
                                "files.\n\nDo you want to save the file as an attachment to this history item \ninstead?")))
        return false;
    isResume = isResume && (extension == QLatin1String("RTF") || extension == QLatin1String("TXT"));
    StoreEntryFile({historyID, name, isResume}, file.readAll());
    return true;
}

bool SaveEntryFileAs(const QString& historyID, const QString& path) {
    if (ReplaceFile(path, ReadEntryFile(historyID)).isEmpty()) return true;
    showError(QStringLiteral("This attachment is locked and Calvane can't access it right now.\n\nPlease find which "
                             "application is using the file %1\n\n"
                             "on your workstation and finish what you were doing with that file before \ntrying to "
                             "use Calvane to view or edit it.")
                  .arg(path));
    return false;
}
