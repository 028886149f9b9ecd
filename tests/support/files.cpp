#include "support/files.h"

#include <QFile>

QString testFile(const QString& name) { return QStringLiteral(TESTS_FOLDER "/") + name; }

QByteArray testFileContent(const QString& name) {
    QFile file(testFile(name));
    if (!file.open(QIODevice::ReadOnly)) qFatal("%s is missing", qPrintable(file.fileName()));
    return file.readAll();
}
