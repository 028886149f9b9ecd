#pragma once

#include <QByteArray>
#include <QString>

// The path of a file that lies with the tests, such as "platform/files/resume.rtf", and its content.
QString testFile(const QString& name);
QByteArray testFileContent(const QString& name);

void writeFile(const QString& path, const QByteArray& content);
void writeProgram(const QString& path, const QByteArray& script); // for sh

// All that a plain file says, line by line. Whoever has changed it on purpose is told how to accept that.
void ExpectAsIn(const QString& name, const QString& text);
