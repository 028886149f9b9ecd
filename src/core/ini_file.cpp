/*
 * Holds an INI file as sections of raw lines and keeps a list of the changes made to them. Reads
 * answer from memory; a change is applied there at once and also queued. Save loads the file anew,
 * applies the queue to it in order and replaces the file, so values that another writer stored
 * meanwhile survive unless the same key or section was changed here. The destructor saves too, but
 * can't report a failure.
 */
#include "core/ini_file.h"

#include "core/files.h"
#include "core/paths.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QStringDecoder>

#include <algorithm>

namespace {

bool same(QStringView a, QStringView b) { return a.compare(b, Qt::CaseInsensitive) == 0; }

bool isEntry(const QString& line) { return line.contains(u'=') && !line.startsWith(u';'); }

// The view points into the line and must not outlive it.
QStringView keyOf(const QString& line) { return QStringView(line).left(line.indexOf(u'=')).trimmed(); }

bool holds(const QString& line, const QString& key) { return isEntry(line) && same(keyOf(line), key); }

QString oneLine(QString text) { return text.replace("\r\n", " ").replace(u'\n', u' ').replace(u'\r', u' '); }

// Older files were written with the single-byte letters of western desktops.
QString decode(const QByteArray& bytes) {
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(bytes);
    return utf8.hasError() ? QString::fromLatin1(bytes) : text;
}

} // namespace

TIniFile::TIniFile(const QString& name) : fileName(FindFile(name)) { load(); }

TIniFile::~TIniFile() { Save(); }

bool TIniFile::load() {
    QFile file(fileName);
    QString text;
    if (file.open(QIODevice::ReadOnly)) text = decode(file.readAll());
    // A file that isn't there counts as empty; one that exists but can't be read stops here,
    // before the sections are touched.
    if (file.error() != QFile::NoError && QFileInfo::exists(fileName)) return false;
    sections.assign(1, {});
    lineEnd = text.contains(u"\r\n") ? "\r\n" : "\n";
    // Save ends the last line again; without this each save would add a blank line.
    if (text.endsWith(u'\n')) text.chop(1);
    if (text.isEmpty()) return true;
    for (QString& line : text.split(u'\n')) {
        if (line.endsWith(u'\r')) line.chop(1);
        if (line.startsWith(u'['))
            sections.push_back({line.mid(1, line.indexOf(u']') - 1), {}});
        else
            sections.back().lines += line;
    }
    return true;
}

const TIniFile::Section* TIniFile::find(const QString& section) const {
    // Starts at the second section: the first has no name, so its lines are kept but can't be
    // looked up.
    const auto found =
        std::find_if(sections.begin() + 1, sections.end(), [&](const Section& candidate) { return same(candidate.name, section); });
    return found == sections.end() ? nullptr : &*found;
}

QString TIniFile::ReadString(const QString& section, const QString& key, const QString& otherwise) const {
    if (const Section* found = find(section))
        for (const QString& line : found->lines)
            if (holds(line, key)) return line.mid(line.indexOf(u'=') + 1);
    return otherwise;
}

int TIniFile::ReadInteger(const QString& section, const QString& key, int otherwise) const {
    bool isWhole = false;
    // Text such as "yes" isn't a whole number and gives the fallback, for ReadBool too.
    const int value = ReadString(section, key).trimmed().toInt(&isWhole);
    return isWhole ? value : otherwise;
}

bool TIniFile::ReadBool(const QString& section, const QString& key, bool otherwise) const {
    return ReadInteger(section, key, otherwise) != 0;
}

QStringList TIniFile::ReadSections() const {
    QStringList names;
    for (auto section = sections.begin() + 1; section != sections.end(); ++section) names += section->name;
    return names;
}

QStringList TIniFile::ReadSection(const QString& section) const {
    QStringList keys;
    for (const QString& line : ReadSectionValues(section)) keys += keyOf(line).toString();
    return keys;
}

QStringList TIniFile::ReadSectionValues(const QString& section) const {
    const Section* found = find(section);
    QStringList entries = found ? found->lines : QStringList();
    entries.removeIf([](const QString& line) { return !isEntry(line); });
    return entries;
}

void TIniFile::WriteString(const QString& section, const QString& key, const QString& value) {
    // A line break would split the entry in two. The key is trimmed because keyOf trims what it is
    // compared with.
    change({Change::Write, oneLine(section), oneLine(key).trimmed(), oneLine(value)});
}

void TIniFile::WriteInteger(const QString& section, const QString& key, int value) { WriteString(section, key, QString::number(value)); }

void TIniFile::WriteBool(const QString& section, const QString& key, bool value) { WriteInteger(section, key, value); }

void TIniFile::DeleteKey(const QString& section, const QString& key) { change({Change::Delete, section, key, {}}); }

void TIniFile::EraseSection(const QString& section) { change({Change::Erase, section, {}, {}}); }

void TIniFile::change(Change change) {
    apply(change);
    changes.push_back(std::move(change));
}

void TIniFile::apply(const Change& change) {
    // Runs once on the sections in memory and again in Save on the reloaded ones, so the section
    // is looked up by name each time.
    auto* section = const_cast<Section*>(find(change.section));
    if (change.kind == Change::Write) {
        if (!section) section = &sections.emplace_back(Section{change.section, {}});
        const QString line = change.key + u'=' + change.value;
        QStringList& lines = section->lines;
        const auto old = std::find_if(lines.begin(), lines.end(), [&](const QString& candidate) { return holds(candidate, change.key); });
        // Only the first entry of that key is replaced, where it stands; Delete removes every one.
        if (old != lines.end()) {
            *old = line;
            return;
        }
        qsizetype end = lines.size(); // blank lines before the next section stay there
        while (end > 0 && lines[end - 1].trimmed().isEmpty()) --end;
        // With the lines a=1 and an empty one, end is 1 and b=2 goes between them.
        lines.insert(end, line);
    } else if (section && change.kind == Change::Delete) {
        section->lines.removeIf([&](const QString& line) { return holds(line, change.key); });
    } else if (section) {
        // The section's index comes from its address; the pointer is no longer valid after this.
        sections.erase(sections.begin() + (section - sections.data()));
    }
}

bool TIniFile::Save() {
    if (changes.empty()) return true;
    // Drops the state in memory, which the queue then rebuilds on the newer file.
    if (!load()) return false;
    for (const Change& change : changes) apply(change);

    QString text;
    for (const Section& section : sections) {
        if (&section != &sections.front()) text += u'[' + section.name + u']' + lineEnd;
        for (const QString& line : section.lines) text += line + lineEnd;
    }
    QDir().mkpath(QFileInfo(fileName).path());
    // ReplaceFile gives the reason for a failure, so an empty text means success.
    if (!ReplaceFile(fileName, text.toUtf8()).isEmpty()) return false;
    changes.clear();
    return true;
}
