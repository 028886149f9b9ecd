#pragma once

#include <QString>
#include <QStringList>

#include <vector>

// An INI file that cannot be read as text: the automatic login and the files of the online intake. The disguise is
// the same everywhere and keeps nothing secret; seal what is (core/secrets.h).
class TEncryptedIniFile {
public:
    explicit TEncryptedIniFile(const QString& fileName); // empty when there is no such file

    QString ReadString(const QString& section, const QString& key, const QString& otherwise = {}) const;
    QStringList ReadSections() const;                            // their names
    QStringList ReadSection(const QString& section) const;       // its keys
    QStringList ReadSectionValues(const QString& section) const; // its lines: key=value
    void WriteString(const QString& section, const QString& key, const QString& value);

    bool Flush();                                   // only the user can read what it writes
    bool ExportFile(const QString& fileName) const; // as plain text

private:
    struct Section {
        QString name;
        QStringList lines;
    };
    const Section* find(const QString& name) const;
    QString text(const QString& lineEnd) const;

    QString fileName;
    std::vector<Section> sections;
};
