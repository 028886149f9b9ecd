#include "database/exports.h"

#include "core/paths.h"
#include "database/logs.h"
#include "database/pump.h"
#include "database/stored_procedure.h"

#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QThread>

int WriteRows(const ResultSet& set, const QString& fileName, QChar delimiter) {
    QSaveFile file(fileName); // it gets its name when it is whole
    bool good = file.open(QIODevice::WriteOnly);
    for (int row = 0; good && row < set.rowCount(); ++row) {
        QString line;
        for (int column = 0; column < set.columnCount(); ++column) {
            if (column > 0) line += delimiter;
            QString value = set.value(row, column);
            if (delimiter == u',') value = u'"' + value.replace(u'"', QStringLiteral("\"\"")) + u'"';
            line += value;
        }
        good = file.write((line + QStringLiteral("\r\n")).toUtf8()) >= 0;
    }
    if (good && file.commit()) return set.rowCount();
    showError(QStringLiteral("Unable to open the output file \"%1\":  %2").arg(fileName, file.errorString()));
    return -1;
}

bool ExecuteToFile(TQORDatabase& database, const QString& sql, const QString& fileName, bool noSizeCheck, int retries,
                   int pauseMs) {
    for (int attempt = 0; attempt <= retries; ++attempt) {
        if (WriteRows(database.Query(sql), fileName, u'\t') < 0) return false;
        if (noSizeCheck || QFileInfo(fileName).size() > 0) return true;
        LogCmd(QStringLiteral("Retry ExecuteToFile: %1, %2").arg(fileName, sql));
        for (int waited = 0; waited < pauseMs && attempt < retries; waited += 50) {
            QThread::msleep(50);
            pump();
        }
    }
    return false;
}

int ExecuteToFileDelimited(TQORDatabase& database, const QString& sql, const QString& fileName, QChar delimiter) {
    return std::max(WriteRows(database.Query(sql), fileName, delimiter), 0);
}

bool ExecuteAttachmentBlobToFile(TQORDatabase& database, const QString& attachmentId, const QString& fileName,
                                 const QString& folder) {
    const QString name = SafeFileName(fileName);
    if (name.isEmpty()) {
        showError(QStringLiteral("This attachment has no file name, so it can't be opened."));
        return false;
    }
    const bool byName = attachmentId == u"-1";
    TStoredProcedure procedure(
        byName ? QStringLiteral("ATTACHMENT_GET_BLOB_BY_FILENAME") : QStringLiteral("ATTACHMENT_GET_BLOB"), database);
    if (byName)
        procedure[QStringLiteral("FileName")].SetAsString(fileName.trimmed());
    else
        procedure[QStringLiteral("Attachment_ID")].SetAsString(attachmentId);
    procedure.Execute();

    // Written whole or not at all; another program may hold the older copy.
    const QString path = AddBackSlash(folder) + name;
    QSaveFile file(path);
    if (file.open(QIODevice::WriteOnly) && file.write(procedure[QStringLiteral("blob")].GetAsBytes()) >= 0 &&
        file.flush() && file.commit())
        return true;
    showError(QStringLiteral("This attachment file is locked and Calvane can't access it at this time.\n\n"
                             "Find which application is using the file named:\n\n%1\n\n"
                             "on your workstation and finish what you are doing with that file before \n"
                             "trying to use Calvane to access it.")
                  .arg(path));
    return false;
}
