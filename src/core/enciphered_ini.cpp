/*
 * Keeps sections of key=value lines in memory and stores them as UTF-8 text disguised by an XOR.
 * The constructor reads the file once; reads and WriteString then work on the sections in memory,
 * and a change reaches the disk only through Flush or ExportFile. Flush must write with the same
 * line end and table that the constructor undoes. Section names compare whatever their letter
 * case, keys by exact case.
 */
#include "core/enciphered_ini.h"

#include <QFile>
#include <QSaveFile>

#include <algorithm>

namespace {

// Stored files depend on this table: one byte for each position in a block of 256.
void scramble(QByteArray& bytes) {
    unsigned char table[256];
    quint32 state = 0x51A7C0DE;
    for (unsigned char& entry : table) {
        state = state * 1664525u + 1013904223u;
        entry = state >> 24;
    }
    // XOR undoes itself, so one function both disguises and restores; byte 256 uses the first
    // table entry again.
    for (qsizetype i = 0; i < bytes.size(); ++i) bytes[i] = char(bytes[i] ^ table[i % 256]);
}

bool write(const QString& fileName, const QByteArray& bytes) {
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly)) return false;
    // Set before the content goes in. The new file takes the name only in commit(), so a failure
    // before that leaves the old one.
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    file.write(bytes);
    return file.flush() && file.commit();
}

// A '\r' ends a stored line, so a break inside a value would come back as a line of its own.
QString oneLine(QString text) { return text.replace('\r', ' ').replace('\n', ' '); }

} // namespace

TEncryptedIniFile::TEncryptedIniFile(const QString& name) : fileName(name) {
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) return;
    QByteArray bytes = file.readAll();
    scramble(bytes);
    // Empty lines and whatever stands before the first section header are dropped.
    for (const QString& line : QString::fromUtf8(bytes).split('\r', Qt::SkipEmptyParts)) {
        if (line.startsWith('['))
            sections.push_back({line.mid(1, line.indexOf(']') - 1), {}});
        else if (!sections.empty())
            sections.back().lines += line;
    }
}

const TEncryptedIniFile::Section* TEncryptedIniFile::find(const QString& name) const {
    const auto found = std::find_if(sections.begin(), sections.end(),
                                    [&](const Section& section) { return section.name.compare(name, Qt::CaseInsensitive) == 0; });
    return found == sections.end() ? nullptr : &*found;
}

QString TEncryptedIniFile::ReadString(const QString& section, const QString& key, const QString& otherwise) const {
    for (const QString& line : ReadSectionValues(section))
        if (line.startsWith(key + '=')) return line.mid(key.size() + 1);
    return otherwise;
}

QStringList TEncryptedIniFile::ReadSections() const {
    QStringList names;
    for (const Section& section : sections) names += section.name;
    return names;
}

QStringList TEncryptedIniFile::ReadSection(const QString& section) const {
    QStringList keys = ReadSectionValues(section);
    // A line without '=' gives itself as the key: left(-1) is the whole string.
    for (QString& key : keys) key = key.left(key.indexOf('='));
    return keys;
}

QStringList TEncryptedIniFile::ReadSectionValues(const QString& section) const {
    const Section* found = find(section);
    return found ? found->lines : QStringList();
}

void TEncryptedIniFile::WriteString(const QString& section, const QString& key, const QString& value) {
    auto* found = const_cast<Section*>(find(section));
    if (!found) found = &sections.emplace_back(Section{oneLine(section), {}});
    const QString line = oneLine(key + '=' + value);
    for (QString& old : found->lines) {
        // The '=' belongs to the comparison: without it, writing User would replace UserName=x.
        if (!old.startsWith(key + '=')) continue;
        old = line;
        return;
    }
    found->lines += line;
}

QString TEncryptedIniFile::text(const QString& lineEnd) const {
    QString all;
    for (const Section& section : sections) {
        all += '[' + section.name + ']' + lineEnd;
        for (const QString& line : section.lines) all += line + lineEnd;
    }
    return all;
}

bool TEncryptedIniFile::Flush() {
    QByteArray bytes = text("\r").toUtf8();
    scramble(bytes);
    return write(fileName, bytes);
}

bool TEncryptedIniFile::ExportFile(const QString& name) const { return write(name, text("\r\n").toUtf8()); }
