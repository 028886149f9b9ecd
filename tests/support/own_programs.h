#pragma once

#include "support/files.h"

#include <QTemporaryDir>

// A folder whose programs are found before those of the computer, as long as it lives.
class OwnPrograms : public QTemporaryDir {
public:
    OwnPrograms() { qputenv("PATH", path().toLocal8Bit() + ':' + path_); }
    ~OwnPrograms() { qputenv("PATH", path_); }
    void Add(const QString& name, const QByteArray& script) const { writeProgram(filePath(name), script); }

private:
    const QByteArray path_ = qgetenv("PATH");
};
