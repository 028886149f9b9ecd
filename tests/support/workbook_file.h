/*
 * Builds the XML parts of a workbook as strings and packs them into a zip archive in memory, which
 * goes to the file at the end. Each call of add appends a part to the archive and its entry to the
 * directory, which is written behind all parts. The sheets are made before the styles, because
 * their cells collect the number formats, and a cell refers to its format by the place in that
 * list.
 */
#pragma once

#include <QDate>
#include <QFile>
#include <QRegularExpression>
#include <QtEndian>
#include <gtest/gtest.h>

// Writes a small .xlsx workbook. Numbers and days (03/16/2024) become what they are in Excel, '8 stays a text. A number may
// have a format, or the number of one that every workbook knows: 0.5@h:mm, 0.5@20. A | in a text begins another look, and
// tells how the text is spoken, as is done with Asian names.
struct WorksheetTexts {
    // Goes into the XML as it stands, so it has to do without &, < and quotes.
    QString name;
    QList<QStringList> rows;
    QStringList merged = {}; // "A1:D1"
};

inline void WriteWorkbook(const QString& path, const QList<WorksheetTexts>& sheets) {
    QByteArray archive, directory;
    int files = 0;
    const auto add = [&](const QString& name, const QString& text) { // packed without compression
        const QByteArray content = text.toUtf8(), path = name.toUtf8();
        // The type passed in sets the width of the field, and the bytes are little-endian on every
        // machine.
        const auto number = [](auto value) {
            value = qToLittleEndian(value);
            return QByteArray(reinterpret_cast<const char*>(&value), sizeof value);
        };
        // The twelve zero bytes are flags, method, time, date and checksum. Method 0 means stored,
        // so the packed and the unpacked size are the same.
        const QByteArray common = QByteArray(12, '\0') + number(quint32(content.size())) + number(quint32(content.size())) +
                                  number(quint16(path.size())) + number(quint16(0));
        // Has to come before the part is appended, while the archive's size is still the offset at
        // which that part begins.
        directory += "PK\x01\x02" + number(quint16(20)) + number(quint16(20)) + common + QByteArray(10, '\0') +
                     number(quint32(archive.size())) + path;
        archive += "PK\x03\x04" + number(quint16(20)) + common + path + content;
        ++files;
    };
    const QString schemas = "http://schemas.openxmlformats.org/", office = schemas + "officeDocument/2006/relationships",
                  main = " xmlns=\"" + schemas + "spreadsheetml/2006/main\"";
    const auto related = [&](const QString& items) {
        return "<Relationships xmlns=\"" + schemas + "package/2006/relationships\">" + items + "</Relationships>";
    };
    const QString relation = "<Relationship Id=\"r%1\" Type=\"" + office + "/%2\" Target=\"%3\"/>";
    // A cell's style is its index here: 0 is plain and 1 is for days. The first cell like 0.5@h:mm
    // gets 2, and each further one adds an entry, even for the same format.
    QStringList formats{"0", "14"}; // of the cells' styles
    QString list, relations = relation.arg(0).arg("styles", "styles.xml");
    for (int i = 0; i < sheets.size(); ++i) {
        list += QString("<sheet name=\"%1\" sheetId=\"%2\" r:id=\"r%2\"/>").arg(sheets[i].name).arg(i + 1);
        relations += relation.arg(i + 1).arg("worksheet", QString("/xl/s%1.xml").arg(i + 1));
        QString rows;
        for (const QStringList& row : sheets[i].rows) {
            rows += "<row>";
            // Cells are written without an address and count by their order, so an empty one needs
            // its element too, or the next would move left.
            for (const QString& cell : row) {
                static const QRegularExpression isNumber("^-?\\d+(\\.\\d+)?$"), isFormatted("^(-?[\\d.]+)@(.+)$");
                // 03/16/2024 is written as 45367, the days since 12/30/1899.
                const QDate day = QDate::fromString(cell, "MM/dd/yyyy");
                if (isNumber.match(cell).hasMatch())
                    rows += "<c><v>" + cell + "</v></c>";
                else if (const auto formatted = isFormatted.match(cell); formatted.hasMatch()) {
                    rows += QString("<c s=\"%1\"><v>%2</v></c>").arg(formats.size()).arg(formatted.captured(1));
                    formats.append(formatted.captured(2));
                } else if (day.isValid())
                    rows += QString("<c s=\"1\"><v>%1</v></c>").arg(QDate(1899, 12, 30).daysTo(day));
                else if (cell.isEmpty())
                    rows += "<c/>";
                else {
                    // Escaped before the bars are replaced, since the tags put in for them must
                    // stay tags. From a|b come two runs, a and b, followed by the phonetic text.
                    QString text = "<t>" + (cell.startsWith('\'') ? cell.mid(1) : cell).toHtmlEscaped() + "</t>";
                    if (text.contains('|'))
                        text = "<r>" + text.replace("|", "</t></r><r><t>") + "</r><rPh sb=\"0\" eb=\"1\"><t>spoken</t></rPh>";
                    rows += "<c t=\"inlineStr\"><is>" + text + "</is></c>";
                }
            }
            rows += "</row>";
        }
        QString merged;
        for (const QString& cells : sheets[i].merged) merged += "<mergeCell ref=\"" + cells + "\"/>";
        // Left out where nothing is merged, as the element may not be empty. It has to follow the
        // sheet's data.
        if (!merged.isEmpty()) merged = "<mergeCells>" + merged + "</mergeCells>";
        add(QString("xl/s%1.xml").arg(i + 1), "<worksheet" + main + "><sheetData>" + rows + "</sheetData>" + merged + "</worksheet>");
    }
    const QString type = "ContentType=\"application/vnd.openxmlformats-", spreadsheet = type + "officedocument.spreadsheetml.";
    add("[Content_Types].xml", "<Types xmlns=\"" + schemas + "package/2006/content-types\"><Default Extension=\"rels\" " + type +
                                   "package.relationships+xml\"/><Default Extension=\"xml\" " + spreadsheet +
                                   "worksheet+xml\"/><Override PartName=\"/xl/workbook.xml\" " + spreadsheet +
                                   "sheet.main+xml\"/><Override PartName=\"/xl/styles.xml\" " + spreadsheet + "styles+xml\"/></Types>");
    add("_rels/.rels", related(relation.arg(1).arg("officeDocument", "xl/workbook.xml")));
    add("xl/workbook.xml", "<workbook" + main + " xmlns:r=\"" + office + "\"><sheets>" + list + "</sheets></workbook>");
    add("xl/_rels/workbook.xml.rels", related(relations));
    QString own, styles;
    for (const QString& format : formats) {
        // One or two digits, as in 20, are the number of a built-in format; anything longer, as
        // h:mm, is a format code.
        int id = format.size() < 3 ? format.toInt() : 0;
        // The number grows with the length of the text so far, so none comes twice: after h:mm
        // with 200 the next gets 242.
        if (id == 0 && format != "0")
            own += QString("<numFmt numFmtId=\"%1\" formatCode=\"%2\"/>").arg(id = 200 + int(own.size())).arg(format.toHtmlEscaped());
        styles += QString("<xf numFmtId=\"%1\"/>").arg(id);
    }
    if (!own.isEmpty()) own = "<numFmts>" + own + "</numFmts>";
    add("xl/styles.xml", "<styleSheet" + main + ">" + own + "<cellXfs>" + styles + "</cellXfs></styleSheet>");
    // Taken after the last add. The directory is written right behind the parts, so it starts
    // where the archive ends.
    const quint32 size = qToLittleEndian(quint32(directory.size())), start = qToLittleEndian(quint32(archive.size()));
    const quint16 count = qToLittleEndian(quint16(files));
    QFile file(path);
    // A failure leaves only this function; the calling test goes on.
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(archive + directory + "PK\x05\x06" + QByteArray(4, '\0'));
    // Once for the entries on this disk and once for all, which are the same in a single file.
    for (int i = 0; i < 2; ++i) file.write(reinterpret_cast<const char*>(&count), 2);
    file.write(reinterpret_cast<const char*>(&size), 4);
    file.write(reinterpret_cast<const char*>(&start), 4);
    file.write(QByteArray(2, '\0'));
}
