/*
 * Turns rich text into a flat list of lines with their looks, in the order of reading.
 * DocumentLines lays the text into a QTextDocument, and Reader walks its frames: tables go to
 * rowsOf, plain blocks to linesOf, and other frames and table cells back into LinesOf, so nested
 * ones are read too. addLook gathers the looks of a line piece by piece while linesOf puts its
 * text together.
 */
#include "letters/resumes/parser/document.h"

#include "platform/rich_text/rich_text.h"

#include <QRegularExpression>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextList>
#include <QTextTable>

namespace {

class Reader {
public:
    static QList<DocumentLine> LinesOf(const QTextFrame::iterator& from) {
        QList<DocumentLine> lines;
        // A table is a frame as well and must be asked for first, or it would be read as a plain
        // frame.
        for (QTextFrame::iterator at = from; !at.atEnd(); ++at)
            if (const auto* table = qobject_cast<const QTextTable*>(at.currentFrame()))
                lines.append(rowsOf(*table));
            else if (at.currentFrame())
                lines.append(LinesOf(at.currentFrame()->begin()));
            else
                lines.append(linesOf(at.currentBlock()));
        return lines;
    }

private:
    static QList<DocumentLine> rowsOf(const QTextTable& table) {
        QList<DocumentLine> lines;
        static const QRegularExpression digit("\\d"), since("^\\s*(?:start|from|begin)", QRegularExpression::CaseInsensitiveOption),
            until("^\\s*(?:end|to|until)\\b", QRegularExpression::CaseInsensitiveOption);
        int ends = -1; // the column that says until when
        for (int row = 0; row < table.rows(); ++row) {
            QList<QList<DocumentLine>> cells;
            bool isOneLine = true;
            for (int column = 0; column < table.columns(); ++column) {
                const QTextTableCell cell = table.cellAt(row, column);
                // Qt gives a merged cell for each position it covers; without this its text would
                // come again.
                if (cell.row() != row || cell.column() != column) continue; // one that spans it
                QList<DocumentLine> texts = LinesOf(cell.begin());
                while (!texts.isEmpty() && texts.first().text.trimmed().isEmpty()) texts.removeFirst();
                while (!texts.isEmpty() && texts.last().text.trimmed().isEmpty()) texts.removeLast();
                // Below the heads "From" and "To", a row with "May 2019" and an empty cell becomes
                // "May 2019" and "present". The copy keeps the looks of the date, so the joined
                // line does not lose them.
                if (texts.isEmpty() && column == ends && !cells.isEmpty() && cells.last()[0].text.contains(digit)) {
                    texts = {cells.last()[0]}; // he still works there
                    texts[0].text = "present";
                }
                if (texts.isEmpty()) continue;
                if (until.match(texts[0].text).hasMatch() && !cells.isEmpty() && since.match(cells.last()[0].text).hasMatch())
                    ends = column;
                // A row becomes one line only when its filled cells hold one line each and no list
                // item.
                isOneLine = isOneLine && texts.size() == 1 && !texts[0].isItem;
                cells.append(texts);
            }
            if (!isOneLine || cells.size() < 2) {
                for (const QList<DocumentLine>& cell : std::as_const(cells)) lines.append(cell);
                continue;
            }
            DocumentLine line = cells.takeFirst()[0];
            // This has to come before the loop, which clears the looks of the row as soon as one
            // cell differs.
            if (line.isStrong && std::ranges::none_of(cells, [](const auto& cell) { return cell[0].isStrong; })) line.labelLook = line.look;
            for (const QList<DocumentLine>& cell : std::as_const(cells)) {
                line.text += '\t' + cell[0].text;
                if (cell[0].look != line.look) line.isStrong = false, line.look.clear();
            }
            lines.append(line);
        }
        return lines;
    }

    static bool isWord(QChar c) { return c.isLetterOrNumber() || c == '.' || c == ')' || c == '('; }

    static QList<DocumentLine> linesOf(const QTextBlock& block) {
        // Strong until a piece of text is not; blank lines, which addLook never gets, lose it at
        // the end.
        QList<DocumentLine> lines{{{}, block.textList() != nullptr, true, 0, {}, {}}};
        for (QTextBlock::iterator at = block.begin(); !at.atEnd(); ++at) {
            const QTextCharFormat format = at.fragment().charFormat();
            const QStringList texts = at.fragment().text().split(QChar::LineSeparator);
            for (qsizetype i = 0; i < texts.size(); ++i) {
                // A line break within a list item starts a line that is no item itself.
                if (i > 0) lines.append({{}, false, true, 0, {}, {}});
                if (!texts[i].trimmed().isEmpty()) {
                    const QString& before = lines.last().text;
                    // A bold "Cook " before a plain "Acme" gets a seam between them; a change
                    // inside a word or behind a comma gets none.
                    const bool isBetweenWords = (before.endsWith(' ') || texts[i].startsWith(' ')) && !before.trimmed().isEmpty() &&
                                                isWord(before.trimmed().back()) && isWord(texts[i].trimmed().front());
                    if (isBetweenWords && !format.isAnchor()) lines.last().text += DocumentLine::Seam;
                    addLook(lines.last(), format);
                }
                lines.last().text += texts[i];
            }
        }
        for (DocumentLine& line : lines)
            if (line.text.trimmed().isEmpty()) line.isStrong = false;
        return lines;
    }

    static void addLook(DocumentLine& line, const QTextCharFormat& format) {
        const double size = format.fontPointSize() > 0 ? format.fontPointSize() : format.font().pointSizeF();
        const bool isBold = format.fontWeight() > QFont::Medium, isLined = format.fontUnderline();
        const QColor colour = format.foreground().style() == Qt::NoBrush ? QColor(Qt::black) : format.foreground().color();
        const bool isColoured = colour.saturation() > 60 && !format.isAnchor();
        // Bold text of 12 points without a colour gives "12 10 ": the size, bold, not underlined,
        // no colour.
        const QString look = QString("%1 %2%3 %4").arg(size).arg(isBold).arg(isLined).arg(isColoured ? colour.name() : QString());
        line.isStrong = line.isStrong && (isBold || isLined || isColoured);
        // The first piece sets the look, and one that differs empties it for good, as no piece has
        // an empty look. The text is added after this call, since a line still blank tells that
        // the piece is the first.
        line.look = line.text.trimmed().isEmpty() ? look : line.look == look ? look : QString();
        line.size = qMax(line.size, size);
    }
};

} // namespace

QList<DocumentLine> DocumentLines(const QByteArray& richText) {
    QTextDocument document(" ");
    appendRichText(document, richText, false); // to a text of its own: then the pages' head belongs to it
    return Reader::LinesOf(document.rootFrame()->begin());
}
