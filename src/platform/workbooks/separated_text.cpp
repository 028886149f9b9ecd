/*
 * Reads a whole text file and cuts it into plain lines or into rows of values between commas. For
 * the latter one index walks through the text, and takeQuoted moves it on behind each quoted
 * value. Empty values at the end of a row and empty rows at the end of the sheet are dropped, and
 * both readers throw when their limit is passed.
 */
#include "platform/text_file.h"
#include "platform/workbooks/workbook_reader.h"

#include <QFile>
#include <QFileInfo>

#include <algorithm>
#include <stdexcept>

// Where an opening quote stands: what it holds, in which two quotes stand for one; `at` goes behind the closing one.
// Without a closing one it is a character like others.
static QString takeQuoted(QStringView text, qsizetype& at) {
    QString value;
    for (qsizetype from = at + 1;;) {
        const qsizetype quote = text.indexOf(u'"', from);
        // `at` still stands on the quote here, so the caller reads it and what follows as plain
        // text.
        if (quote < 0) return {};
        value += text.sliced(from, quote - from);
        from = quote + 1;
        // With "a""b" the second quote is followed by a third: one quote is added, the search goes
        // on at b, and the value is a"b.
        if (from == text.size() || text[from] != u'"') {
            at = from;
            return value;
        }
        value += text[from++];
    }
}

static QString textOfFile(const QString& name) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly))
        throw std::runtime_error(QString("The file \"%1\" can't be read: %2").arg(name, file.errorString()).toStdString());
    return textOf(file.readAll());
}

Sheet readSeparated(const QString& name) {
    // The pairs go first; otherwise each \r\n would become two line ends.
    const QString text = textOfFile(name).replace("\r\n", "\n").replace(u'\r', u'\n');
    Sheet sheet;
    QStringList row;
    std::size_t cells = 0;
    for (qsizetype at = 0; at < text.size(); ++at) {
        const QString value = text[at] == u'"' ? takeQuoted(text, at) : QString();
        const qsizetype from = at;
        while (at < text.size() && text[at] != u',' && text[at] != u'\n') ++at;
        // What follows a closing quote still belongs to the value: "a"b gives ab.
        row << value + text.mid(from, at - from);
        if (++cells > mostCells)
            throw std::runtime_error(
                QString("\"%1\" is too large: it has more than a million values.").arg(QFileInfo(name).fileName()).toStdString());
        // A comma that ends the text ends the row too, as no further round would store it.
        if (at < text.size() && text[at] == u',' && at + 1 < text.size()) continue;
        while (!row.isEmpty() && row.last().isEmpty()) row.removeLast();
        sheet.columnCount = std::max(sheet.columnCount, int(row.size()));
        sheet.rows << std::exchange(row, {});
    }
    while (!sheet.rows.isEmpty() && sheet.rows.last().isEmpty()) sheet.rows.removeLast();
    return sheet;
}

QStringList readLinesOf(const QString& name) {
    const QStringList lines = textOfFile(name).remove('\r').split('\n');
    if (lines.size() > mostLines)
        throw std::runtime_error(
            QString("\"%1\" is too large: it has %2 lines, and at most %3 can be read.\rPlease divide it into several files.")
                .arg(QFileInfo(name).fileName())
                .arg(lines.size())
                .arg(mostLines)
                .toStdString());
    return lines;
}
