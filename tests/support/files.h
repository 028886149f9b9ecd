#pragma once

#include <QByteArray>
#include <QString>

// The path of a file that lies with the tests, such as "platform/files/resume.rtf", and its content.
QString testFile(const QString& name);
QByteArray testFileContent(const QString& name);

void writeFile(const QString& path, const QByteArray& content);
void writeProgram(const QString& path, const QByteArray& script); // for sh
