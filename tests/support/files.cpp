/*
 * Finds, reads and writes the files of tests, and compares a text with an expected file in which
 * leading lines with # are only explanation.
 */
#include "support/files.h"

#include <QDir>
#include <QFile>
#include <gtest/gtest.h>

#include <stdexcept>

QString testFile(const QString& name) { return QStringLiteral(TESTS_FOLDER "/") + name; }

QByteArray testFileContent(const QString& name) {
    QFile file(testFile(name));
    if (!file.open(QIODevice::ReadOnly)) qFatal("%s is missing", qPrintable(file.fileName()));
    return file.readAll();
}

void writeFile(const QString& path, const QByteArray& content) {
    QFile file(path);
    // A write that falls short counts as a failure too.
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        throw std::runtime_error("can't write " + path.toStdString());
}

void writeProgram(const QString& path, const QByteArray& script) {
    writeFile(path, "#!/bin/sh\n" + script);
    // The script is started by its name, which needs the right to execute.
    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

void ExpectAsIn(const QString& name, const QString& text) {
    const QString expected = QString::fromUtf8(testFileContent(name)), now = QDir::tempPath() + '/' + name.section(u'/', -1);
    qsizetype begin = 0; // after what explains the file
    while (expected.mid(begin).startsWith(u'#')) begin = expected.indexOf(u'\n', begin) + 1;
    if (expected.mid(begin) == text) return;
    // The explaining lines go in front of the new text, so that copying this file over the
    // expected one keeps them.
    writeFile(now, (expected.left(begin) + text).toUtf8());
    EXPECT_EQ(expected.mid(begin).toStdString(), text.toStdString())
        << "If that is meant: cp " << now.toStdString() << ' ' << QDir::cleanPath(testFile(name)).toStdString();
}
