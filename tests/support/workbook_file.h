#pragma once

#include <QDate>
#include <QFile>
#include <QRegularExpression>
#include <QtEndian>
#include <gtest/gtest.h>

// Writes a small .xlsx workbook. Numbers and days (03/16/2024) become what they are in Excel, '8 stays a text.
struct WorksheetTexts {
    QString name;
    QList<QStringList> rows;
};

inline void WriteWorkbook(const QString& path, const QList<WorksheetTexts>& sheets) {
    QByteArray archive, directory;
    int files = 0;
    const auto add = [&](const QString& name, const QString& text) { // packed without compression
        const QByteArray content = text.toUtf8(), path = name.toUtf8();
        const auto number = [](auto value) {
            value = qToLittleEndian(value);
            return QByteArray(reinterpret_cast<const char*>(&value), sizeof value);
        };
        const QByteArray common = QByteArray(12, '\0') + number(quint32(content.size())) + number(quint32(content.size())) +
                                  number(quint16(path.size())) + number(quint16(0));
        directory += "PK\x01\x02" + number(quint16(20)) + number(quint16(20)) + common + QByteArray(10, '\0') +
                     number(quint32(archive.size())) + path;
        archive += "PK\x03\x04" + number(quint16(20)) + common + path + content;
        ++files;
    };
    QString list, relations;
    for (int i = 0; i < sheets.size(); ++i) {
        list += QString("<sheet name=\"%1\" sheetId=\"%2\" r:id=\"r%2\"/>").arg(sheets[i].name).arg(i + 1);
        relations += QString("<Relationship Id=\"r%1\" Target=\"s%1.xml\"/>").arg(i + 1);
        QString rows;
        for (const QStringList& row : sheets[i].rows) {
            rows += "<row>";
            for (const QString& cell : row) {
                static const QRegularExpression isNumber("^-?\\d+(\\.\\d+)?$");
                const QDate day = QDate::fromString(cell, "MM/dd/yyyy");
                if (isNumber.match(cell).hasMatch())
                    rows += "<c><v>" + cell + "</v></c>";
                else if (day.isValid())
                    rows += QString("<c s=\"1\"><v>%1</v></c>").arg(QDate(1899, 12, 30).daysTo(day));
                else if (cell.isEmpty())
                    rows += "<c/>";
                else
                    rows += "<c t=\"inlineStr\"><is><t>" + (cell.startsWith('\'') ? cell.mid(1) : cell).toHtmlEscaped() + "</t></is></c>";
            }
            rows += "</row>";
        }
        add(QString("xl/s%1.xml").arg(i + 1), "<worksheet><sheetData>" + rows + "</sheetData></worksheet>");
    }
    add("xl/workbook.xml", "<workbook xmlns:r=\"r\"><sheets>" + list + "</sheets></workbook>");
    add("xl/_rels/workbook.xml.rels", "<Relationships>" + relations + "</Relationships>");
    add("xl/styles.xml", "<styleSheet><cellXfs><xf numFmtId=\"0\"/><xf numFmtId=\"14\"/></cellXfs></styleSheet>");
    const quint32 size = qToLittleEndian(quint32(directory.size())), start = qToLittleEndian(quint32(archive.size()));
    const quint16 count = qToLittleEndian(quint16(files));
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(archive + directory + "PK\x05\x06" + QByteArray(4, '\0'));
    for (int i = 0; i < 2; ++i) file.write(reinterpret_cast<const char*>(&count), 2);
    file.write(reinterpret_cast<const char*>(&size), 4);
    file.write(reinterpret_cast<const char*>(&start), 4);
    file.write(QByteArray(2, '\0'));
}
