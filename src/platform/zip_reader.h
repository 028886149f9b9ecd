#pragma once

#include <QByteArray>
#include <QHash>
#include <QString>

// The files packed in a zip archive that lies in memory.
class ZipReader {
public:
    explicit ZipReader(const QByteArray& archive);

    bool isValid() const { return !entries_.isEmpty(); }
    QByteArray file(const QString& name) const; // empty when it is missing or damaged

private:
    struct Entry {
        quint32 offset = 0, packedSize = 0, size = 0;
        quint16 method = 0;
    };
    QByteArray archive_;
    QHash<QString, Entry> entries_;
};
