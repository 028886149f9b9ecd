#pragma once

#include <QByteArray>
#include <QString>

// The file that hangs on a history entry: an attachment or a resume.
struct EntryFile {
    QString history; // the entry's key
    QString name;    // always holds a point
    bool isResume = false;
};

QByteArray ReadEntryFile(const QString& historyID);
void StoreEntryFile(const EntryFile& file, const QByteArray& content);
void DeleteEntryFile(const QString& historyID);

// From and to the disk; false when there was nothing to do or it failed: the user has been told.
bool StoreFileInEntry(const QString& historyID, const QString& path, bool isResume);
void SaveEntryFileAs(const QString& historyID, const QString& path);
