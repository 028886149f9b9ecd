#include "platform/left_copies.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

#include <unistd.h>

void removeLeftCopies() {
    const QString own = QFileInfo(QCoreApplication::applicationFilePath()).fileName();
    QByteArray shown; // what the programs of this user were started with
    for (const QFileInfo& process : QDir("/proc").entryInfoList({"[1-9]*"}, QDir::Dirs)) {
        if (process.ownerId() != ::getuid() || process.fileName().toLongLong() == QCoreApplication::applicationPid()) continue;
        if (QFileInfo(QFile::symLinkTarget(process.filePath() + "/exe")).fileName() == own) return;
        QFile arguments(process.filePath() + "/cmdline");
        if (arguments.open(QIODevice::ReadOnly)) shown += arguments.readAll() + '\0';
    }
    const QString name = QCoreApplication::applicationName(); // with which all of them begin
    for (const QFileInfo& copy : QDir(QDir::tempPath()).entryInfoList({name + "[-.]??????*"}, QDir::Dirs | QDir::Files | QDir::Hidden)) {
        if (copy.ownerId() != ::getuid() || copy.isSymLink() || shown.contains(QFile::encodeName(copy.filePath()))) continue;
        copy.isDir() ? QDir(copy.filePath()).removeRecursively() : QFile::remove(copy.filePath());
    }
}
