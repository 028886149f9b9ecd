/*
 * Works out the two folder roots and shapes file names for the rest of the program. Each root can
 * be overridden through a file-level string, and the user's root carries the settings file. The
 * other functions work on text, asking the disk only whether a name exists, and create nothing.
 * AppendToFileName builds on ChangeExtension, and NonExistingFileName on AppendToFileName.
 */
#include "core/paths.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QStandardPaths>

namespace {

QString forcedPath;
QString applicationPath;

} // namespace

QString GetReadOnlyPathApplication() {
    return AddBackSlash(applicationPath.isEmpty() ? QCoreApplication::applicationDirPath() : applicationPath);
}

QString GetReadWritePathUser() {
    const QString base = forcedPath.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) : forcedPath;
    return AddBackSlash(base) + "Calvane/";
}

void SetForcedPath(const QString& path) { forcedPath = path.trimmed(); }

void SetApplicationPath(const QString& path) { applicationPath = path; }

QString WorkIniFile() { return GetReadWritePathUser() + "WORK.ini"; }

QString FindFile(const QString& path) {
    const QFileInfo asked(path);
    if (path.isEmpty() || asked.exists()) return path;
    const QStringList names = asked.dir().entryList(QDir::Files | QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot);
    // The name is escaped and anchored, so "a.b" finds "A.B" but not "a-b" or "xa.b". Only the
    // last part is matched this way; the folder must be spelt as it is on disk.
    const qsizetype at = names.indexOf(QRegularExpression(QRegularExpression::anchoredPattern(QRegularExpression::escape(asked.fileName())),
                                                          QRegularExpression::CaseInsensitiveOption));
    return at < 0 ? path : asked.dir().filePath(names[at]);
}

QString AddBackSlash(const QString& path) {
    const QString trimmed = path.trimmed();
    return trimmed.isEmpty() || trimmed.endsWith(u'/') ? trimmed : trimmed + u'/';
}

QString ChangeExtension(const QString& path, const QString& extension) {
    const QFileInfo file(path.trimmed());
    const QString suffix = file.suffix();
    QString result = file.filePath();
    // "a.tar.gz" has the suffix "gz", so three characters go and "a.tar" stays. A point in a
    // folder's name doesn't count.
    if (file.fileName().contains(u'.')) result.chop(suffix.size() + 1);
    if (extension.isEmpty()) return result;
    return result + (extension.startsWith(u'.') ? extension : u'.' + extension);
}

QString AppendToFileName(const QString& path, const QString& text) {
    const QString suffix = QFileInfo(path).suffix();
    const QString whole = ChangeExtension(path, {}) + text;
    return suffix.isEmpty() ? whole : whole + u'.' + suffix;
}

QString NonExistingFileName(const QString& path) {
    QString name = path;
    // Each try starts from path and not from the last name, so the additions don't pile up.
    while (QFileInfo::exists(name))
        name = AppendToFileName(path, u'-' + QTime::currentTime().toString(u"hhmmss") +
                                          QString::number(QRandomGenerator::global()->bounded(999999)));
    return name;
}

QString SafeFileName(const QString& name) {
    QString last = name.trimmed();
    // Both kinds of slash end a folder. Where neither occurs, -1 + 1 keeps the whole name.
    last = last.mid(qMax(last.lastIndexOf(u'/'), last.lastIndexOf(u'\\')) + 1);
    last.removeIf([](QChar c) { return c.unicode() < 32 || c == u':'; });
    // This comes after the removal, because ".:." turns into ".." only there.
    return last == u"." || last == u".." ? QString() : last;
}
