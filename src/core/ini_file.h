#pragma once

#include <QString>
#include <QStringList>

#include <vector>

// An INI file that keeps what it does not understand: order, letter case, comments, blanks and backslashes.
// Names of sections and keys compare whatever their letter case. Changes are written together by Save, or at the end
// of the object's life, into the file as it is by then, so that two writers keep each other's values.
class TIniFile {
public:
    explicit TIniFile(const QString& fileName);
    ~TIniFile();
    TIniFile(const TIniFile&) = delete;
    TIniFile& operator=(const TIniFile&) = delete;

    QString ReadString(const QString& section, const QString& key, const QString& otherwise = {}) const;
    int ReadInteger(const QString& section, const QString& key, int otherwise = 0) const;
    bool ReadBool(const QString& section, const QString& key, bool otherwise = false) const;
    QStringList ReadSections() const;
    QStringList ReadSection(const QString& section) const;       // its keys
    QStringList ReadSectionValues(const QString& section) const; // its lines: key=value

    void WriteString(const QString& section, const QString& key, const QString& value);
    void WriteInteger(const QString& section, const QString& key, int value);
    void WriteBool(const QString& section, const QString& key, bool value);
    void DeleteKey(const QString& section, const QString& key);
    void EraseSection(const QString& section);

    bool Save(); // false when the file could not be written; the changes are kept for another try

    struct Section {
        QString name;
        QStringList lines;
    };

private:
    struct Change {
        enum Kind { Write, Delete, Erase } kind;
        QString section, key, value;
    };
    const Section* find(const QString& section) const;
    bool load(); // false when there is a file that can't be read; all stays as it was then
    void apply(const Change& change);
    void change(Change change);

    QString fileName;
    QString lineEnd;
    std::vector<Section> sections{1}; // the first one has no name: what stands before any section
    std::vector<Change> changes;
};
