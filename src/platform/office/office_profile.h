#pragma once

#include <QLockFile>
#include <QString>
#include <QStringList>

#include <memory>

QString officeProgram();

// Settings for one run of LibreOffice. Each run has a folder of its own, or the second would hand its document to the
// first and end at once; and the user's own settings and open documents stay out of it.
class OfficeProfile {
public:
    OfficeProfile();
    QStringList arguments() const;

private:
    std::unique_ptr<QLockFile> lock_;
    QString folder_;
};
