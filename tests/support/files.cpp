#include "support/files.h"

#include <QFile>

#include <stdexcept>

QString testFile(const QString& name) { return QStringLiteral(TESTS_FOLDER "/") + name; }

QByteArray testFileContent(const QString& name) {
    QFile file(testFile(name));
    if (!file.open(QIODevice::ReadOnly)) qFatal("%s is missing", qPrintable(file.fileName()));
    return file.readAll();
}

void writeFile(const QString& path, const QByteArray& content) {
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        throw std::runtime_error("can't write " + path.toStdString());
}

void writeProgram(const QString& path, const QByteArray& script) {
    writeFile(path, "#!/bin/sh\n" + script);
    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}
