#include "platform/left_copies.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QFileInfo>

#include <unistd.h>

// Ours is written at once; what is newer was saved by somebody, and no client took it over.
static bool holdsSaved(const QFileInfo& copy) {
    const QDateTime made = copy.birthTime();
    if (!copy.isDir() || !made.isValid()) return false;
    for (QDirIterator files(copy.filePath(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();)
        if (made.secsTo(QFileInfo(files.next()).lastModified()) > 10) return true;
    return false;
}

void removeLeftCopies(const QString& program) {
    QByteArray shown; // what the programs of this user were started with
    for (const QFileInfo& process : QDir("/proc").entryInfoList({"[1-9]*"}, QDir::Dirs)) {
        if (process.ownerId() != ::getuid() || process.fileName().toLongLong() == QCoreApplication::applicationPid()) continue;
        const QString running = QFileInfo(QFile::symLinkTarget(process.filePath() + "/exe")).fileName();
        if (running == program || running == program + " (deleted)") return; // by an update, and still at work
        QFile arguments(process.filePath() + "/cmdline");
        if (arguments.open(QIODevice::ReadOnly)) shown += arguments.readAll() + '\0';
    }
    const QString name = QCoreApplication::applicationName(); // with which all of them begin
    for (const QFileInfo& copy : QDir(QDir::tempPath()).entryInfoList({name + "[-.]??????*"}, QDir::Dirs | QDir::Files | QDir::Hidden)) {
        const QByteArray own = QFile::encodeName(copy.fileName().mid(name.size())); // the same in a path and in a web address
        if (copy.ownerId() != ::getuid() || copy.isSymLink() || shown.contains(own) || holdsSaved(copy)) continue;
        copy.isDir() ? QDir(copy.filePath()).removeRecursively() : QFile::remove(copy.filePath());
    }
}
