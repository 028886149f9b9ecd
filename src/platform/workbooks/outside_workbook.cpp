/*
 * Sends each request through readOutside and takes back a typed answer, a Sheet or a list of
 * lines; the two operators here put a Sheet on a QDataStream and take it off again. A worksheet is
 * asked for directly first. Only when that answer says it found none does LibreOffice convert the
 * file, and a second request reads the result.
 */
#include "core/files.h"
#include "platform/office/office.h"
#include "platform/outside_files/outside_file.h"
#include "platform/workbooks/workbook_reader.h"

#include <QFile>
#include <QFileInfo>
#include <QTemporaryDir>

#include <stdexcept>

QDataStream& operator<<(QDataStream& stream, const Sheet& sheet) {
    return stream << sheet.name << sheet.rows << sheet.columnCount << sheet.firstRow << sheet.firstColumn;
}
// Takes the fields in the very order in which operator<< writes them, as the stream holds no
// names.
QDataStream& operator>>(QDataStream& stream, Sheet& sheet) {
    return stream >> sheet.name >> sheet.rows >> sheet.columnCount >> sheet.firstRow >> sheet.firstColumn;
}

// The workbook as LibreOffice stores it. Importers ask for several sheets of one file, and each conversion takes a
// second.
static QString throughOffice(const QString& name) {
    static QByteArray converted;
    static QTemporaryDir folder;
    const QString result = folder.filePath(QFileInfo(name).fileName());
    QFile file(name);
    const QByteArray content = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // Only the latest content is remembered: workbooks A, B and A again, all different, cost three
    // conversions.
    if (converted == content && QFile::exists(result)) return result;
    const Conversion made = convertDocument(name, "xlsx");
    if (const QString failure = made ? ReplaceFile(result, made.content) : made.error; !failure.isEmpty())
        throw std::runtime_error(failure.toStdString());
    // Set only once the result is written, so a failed conversion isn't taken for a finished one.
    converted = content;
    return result;
}

Sheet readSheet(const QString& file, const QString& name) {
    using Answer = std::pair<bool, Sheet>;
    if (const Answer found = readOutside<Answer>("worksheet", file, name); found.first) return found.second;
    return readOutside<Answer>("calculated", throughOffice(file), name).second;
}

Sheet readSeparatedText(const QString& file) { return readOutside<Sheet>("separated", file); }

QStringList readTextLines(const QString& file) { return readOutside<QStringList>("lines", file); }
