/*
 * Turns a result set into delimited text and writes it. WriteRows builds the complete text in
 * memory first and hands it to ReplaceFile in one piece. For People, each value passes through
 * SpreadsheetText and the finished text through SpreadsheetFile; for Programs both steps are left
 * out.
 */
#include "database/exports.h"

#include "core/files.h"
#include "core/messages.h"

#include <QRegularExpression>

#include <algorithm>

QString SpreadsheetText(const QString& value) {
    // A signed number also looks like a formula, so the second pattern exempts it: "-12.50" stays
    // as it is, while "-A1" becomes "'-A1".
    static const QRegularExpression formula("^\\s*[=+\\-@]"), number("^[+-]?[\\d.,]+%?$");
    return formula.match(value).hasMatch() && !number.match(value).hasMatch() ? u'\'' + value : value;
}

QByteArray SpreadsheetFile(const QString& lines) {
    const bool isAscii = std::ranges::all_of(lines, [](QChar c) { return c.unicode() < 128; });
    return (isAscii ? lines : QChar(QChar::ByteOrderMark) + lines).toUtf8();
}

bool WriteRows(const ResultSet& set, const QString& fileName, QChar delimiter, ExportFor reader) {
    QString lines;
    for (int row = 0; row < set.rowCount(); ++row) {
        for (int column = 0; column < set.columnCount(); ++column) {
            if (column > 0) lines += delimiter;
            QString value = set.value(row, column);
            if (reader == ExportFor::People) value = SpreadsheetText(value);
            // Quoting comes after the apostrophe, which so lands inside the quotes.
            if (delimiter == u',') value = u'"' + value.replace(u'"', "\"\"") + u'"';
            lines += value;
        }
        lines += "\r\n";
    }
    const QString failure = ReplaceFile(fileName, reader == ExportFor::People ? SpreadsheetFile(lines) : lines.toUtf8());
    if (failure.isEmpty()) return true;
    showError(QString("Unable to open the output file \"%1\":  %2").arg(fileName, failure));
    return false;
}
