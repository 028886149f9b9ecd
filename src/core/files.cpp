#include "core/files.h"

#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/paths.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>

#include <cerrno>

QString ReplaceFile(const QString& fileName, const QByteArray& content) {
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly)) return file.errorString();
    errno = 0;
    // A full disk shows in flush(): commit() alone would put an empty file in the old one's place.
    if (file.write(content) == content.size() && file.flush() && file.commit()) return {};
    return errno ? qt_error_string(errno) : file.errorString(); // which doesn't know of a full disk
}

QDate ApplicationDate() { return QFileInfo(QCoreApplication::applicationFilePath()).lastModified().date(); }

QString DocumentsFolder() {
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QFileInfo(folder).isDir() ? folder : QDir::homePath();
}

QString OpenDialogFolder(const QString& screen, const QString& atFirst) {
    const QString folder = TIniFile(WorkIniFile()).ReadString("FileOpen", screen, atFirst);
    return folder.isEmpty() ? GetReadWritePathUser() : folder;
}

void RememberFileOpenDlgFolder(const QString& screen, const QString& chosenFile) {
    if (!chosenFile.isEmpty()) TIniFile(WorkIniFile()).WriteString("FileOpen", screen, AddBackSlash(QFileInfo(chosenFile).path()));
}

QString SaveDialogFolder() {
    const QString folder = LocalConfig(Local::DefaultSaveFolder);
    return QFileInfo(folder).isDir() ? folder : GetReadWritePathUser(); // the office's drive may be away
}
