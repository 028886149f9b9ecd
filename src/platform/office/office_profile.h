#pragma once

#include <QString>
#include <QStringList>

QString officeProgram();

// Settings for one run of LibreOffice. Each run has a folder of its own, or the second would hand its document to the
// first and end at once; and the user's own settings and open documents stay out of it.
class OfficeProfile {
public:
    OfficeProfile();
    ~OfficeProfile();
    OfficeProfile(const OfficeProfile&) = delete;
    QStringList arguments() const;
    int lock() const { return lock_; } // an open file: LibreOffice inherits it, and so keeps the folder until it has really ended

private:
    int lock_ = -1;
    QString folder_;
};
