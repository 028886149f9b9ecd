/*
 * Keeps the code tables in one hash, by table name in upper case. ReadCodeFile() hands the lines
 * of a file to ReadCodeLists(), which replaces the whole hash, and IOS() looks a table up in it.
 * What IOS() returns is a reference into that hash, so don't hold it across another reading.
 */
#include "core/code_lists.h"

#include "core/paths.h"
#include "core/shown_codes.h"

#include <QFile>
#include <QHash>

#include <algorithm>

namespace {

QHash<QString, CodeList> theLists;

// "CODE=00001 Description", where the digits tell whether drop-down lists offer it; a line without a code is none.
bool parse(QStringView line, Code& code) {
    const qsizetype at = line.indexOf(u'=');
    // Neither a line without "=" (-1) nor one with nothing before it (0) has a code.
    if (at < 1) return false;
    const QStringView value = line.sliced(at + 1);
    // Skips five digits and a blank: "00001 Description" leaves "Description", a shorter value an
    // empty text.
    code = {line.first(at).trimmed().toString(), value.mid(6).trimmed().toString()};
    return true;
}

} // namespace

const Code* CodeList::Find(const QString& code) const {
    const auto found = std::find_if(codes.begin(), codes.end(),
                                    [&](const Code& candidate) { return candidate.code.compare(code, Qt::CaseInsensitive) == 0; });
    return found == codes.end() ? nullptr : &*found;
}

QString CodeList::Description(const QString& code) const {
    const Code* found = Find(code);
    return found ? found->description : QString();
}

const CodeList& IOS(const QString& tableName) {
    static const CodeList none;
    const auto found = theLists.constFind(tableName.trimmed().toUpper());
    return found == theLists.constEnd() ? none : *found;
}

void ReadCodeLists(const QStringList& lines) {
    theLists.clear();
    CodeList* list = nullptr;
    for (const QString& text : lines) {
        // Also takes off the carriage return that splitting at line feeds leaves behind.
        const QStringView line = QStringView(text).trimmed();
        Code code;
        if (line.startsWith(u'[')) {
            // For "[ABC]" the bracket is at 4, and 4 - 1 = 3 characters remain after the first is
            // cut. A table named twice goes on in the same list.
            list = &theLists[line.sliced(1).left(line.indexOf(u']') - 1).trimmed().toString().toUpper()];
        } else if (!list) {
            continue;
        } else if (line.startsWith(u"DEFAULT=", Qt::CaseInsensitive)) {
            // Behind the eight characters of "DEFAULT=" stands a whole entry: "DEFAULT=A=00001
            // Apple" gives "A".
            if (parse(line.sliced(8), code)) list->defaultCode = code.code;
        } else if (parse(line, code)) {
            list->codes.push_back(std::move(code));
        }
    }
}

bool ReadCodeFile(const QString& fileName) {
    QFile file(FindFile(fileName));
    if (!file.open(QIODevice::ReadOnly)) return false;
    ReadCodeLists(QString::fromUtf8(file.readAll()).split(u'\n'));
    return true;
}
