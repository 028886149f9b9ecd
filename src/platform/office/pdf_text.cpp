/*
 * Turns a PDF document into RTF by way of the XML that pdftohtml writes. The fragments of text in
 * it, each with a place and a font, are first joined into lines, and the lines then into
 * paragraphs and list items of a QTextDocument. What belongs together is judged mainly by
 * distances between places, measured against the height of the text. Each line is compared with
 * the one before it, so their order must be kept on the way.
 */
#include "platform/office/pdf_text.h"

#include "platform/rich_text/rich_text.h"

#include <QFileInfo>
#include <QHash>
#include <QProcess>
#include <QRectF>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextList>

#include <cmath>
#include <stdexcept>

namespace {

struct Run {
    QString text;
    QTextCharFormat format;
};

// One printed line, joined from one or more fragments. Its runs are not empty when linesOf() hands
// it on, and goesOn() relies on that when it looks at the first letter.
struct Line {
    QRectF place;
    QList<Run> runs;
    double second = 0; // where its second piece begins: an item's text
    QString text() const {
        QString text;
        for (const Run& run : runs) text += run.text;
        return text;
    }
};

QString unescaped(QString text) {
    // The ampersand comes last: "&amp;lt;" stands for the text "&lt;" and would otherwise end as
    // "<".
    return text.replace("&lt;", "<")
        .replace("&gt;", ">")
        .replace("&#34;", "\"")
        .replace("&quot;", "\"")
        .replace("&#160;", " ")
        .replace("&amp;", "&");
}

QString withPlainLetters(const QString& text) { // no "fi" in one, no signs of a font's own
    QString plain;
    // U+FB01 becomes "fi" by its decomposition. The two private signs become U+2022, which
    // richText() knows as the mark of an item.
    for (const QChar c : text)
        if (c.unicode() >= 0xFB00 && c.unicode() <= 0xFB06)
            plain += c.decomposition();
        else
            plain += c.unicode() == 0xF0B7 || c.unicode() == 0xF0A7 ? QChar(0x2022) : c.unicode() == 0xA0 ? QChar(' ') : c;
    return plain;
}

// The program's own tags may cross one another, so that it is no XML.
QList<Run> runsOf(const QString& marked, QTextCharFormat format) {
    static const QRegularExpression tag("<(/?)(\\w+)[^>]*>");
    QList<Run> runs;
    // The format is captured by reference, so each piece gets what the tags before it have set:
    // "a<b>c</b>" gives a plain "a" and a bold "c". Other tags are dropped and their text stays.
    const auto add = [&](const QString& text) {
        if (!text.isEmpty()) runs.append({withPlainLetters(unescaped(text)), format});
    };
    qsizetype from = 0;
    for (auto tags = tag.globalMatch(marked); tags.hasNext();) {
        const auto match = tags.next();
        add(marked.mid(from, match.capturedStart() - from));
        from = match.capturedEnd();
        const bool begins = match.capturedView(1).isEmpty();
        if (match.capturedView(2) == u"b") format.setFontWeight(begins ? QFont::Bold : QFont::Normal);
        if (match.capturedView(2) == u"i") format.setFontItalic(begins);
    }
    add(marked.mid(from));
    return runs;
}

// In the order of writing: sorted by place, a job's dates part from it and columns mix.
QList<Line> linesOf(const QString& pages) {
    static const QRegularExpression font("<fontspec id=\"(\\d+)\" size=\"(-?\\d+)\"[^>]* color=\"(#\\w{6})"),
        fragment("<text top=\"(-?\\d+)\" left=\"(-?\\d+)\" width=\"(-?\\d+)\" height=\"(-?\\d+)\" font=\"(\\d+)\">(.*)</text>"),
        page("<page number=\"(\\d+)\".* height=\"(\\d+)\"");
    QHash<QString, QTextCharFormat> fonts;
    QList<Line> lines;
    QString number;
    double height = 0;
    bool isNewPage = true;
    for (const QString& each : pages.split(u'\n')) {
        if (const auto match = page.match(each); match.hasMatch()) {
            number = match.captured(1);
            height = match.captured(2).toDouble();
            isNewPage = true;
        } else if (const auto match = font.match(each); match.hasMatch()) {
            QTextCharFormat format;
            // Rounded to half points: size 17 gives 18 / 1.5 = 12, size 16 gives 11.33 and so
            // 11.5. The lower limit is there because sizes can be zero or negative, which Qt
            // doesn't take.
            format.setFontPointSize(std::max(1.0, std::round((match.captured(2).toInt() + 1) / 1.5 * 2) / 2)); // it tells pixels
            if (match.captured(3) != u"#000000") format.setForeground(QColor(match.captured(3)));
            fonts.insert(match.captured(1), format);
        } else if (const auto match = fragment.match(each); match.hasMatch()) {
            const auto at = [&](int part) { return match.captured(part).toDouble(); };
            // The output tells top before left, while QRectF wants left first.
            const QRectF place(at(2), at(1), at(3), at(4));
            QList<Run> runs = runsOf(match.captured(6), fonts.value(match.captured(5)));
            if (runs.isEmpty()) continue;
            // Only a number alone in the lowest tenth goes: on page 3 of height 1000, a "3" whose
            // top is below 900.
            if (place.top() > 0.9 * height && runs.size() == 1 && runs[0].text.trimmed() == number) continue; // the page's
            // Nothing is joined across pages. The flag also guards lines.last(), as it stays true
            // until a first line is there.
            if (!isNewPage) {
                Line& last = lines.last();
                const double low = std::min(place.height(), last.place.height()), gap = place.left() - last.place.right();
                // A fragment belongs to the last line when their middles are less than half the
                // lower height apart and it doesn't begin more than that height before the line's
                // end. Anything further back starts a line of its own.
                if (std::abs(place.center().y() - last.place.center().y()) < low / 2 && gap > -low) {
                    const bool isApart = last.runs.last().text.endsWith(u' ') || runs.first().text.startsWith(u' ');
                    // With a height of 10, a gap of 8 becomes a tab, as between columns. A gap of
                    // 3 becomes a space unless one side already has one, and a gap of 0.5 joins
                    // the parts of a word.
                    if (gap > 0.7 * low || (!isApart && gap > 0.1 * low))
                        last.runs.append({gap > 0.7 * low ? "\t" : " ", last.runs.last().format});
                    last.runs.append(runs);
                    if (last.second == 0) last.second = place.left();
                    last.place |= place;
                    continue;
                }
            }
            lines.append({place, runs});
            isNewPage = false;
        }
    }
    return lines;
}

// A paragraph goes on at the same place because the next word had no room. A capital rather begins the next line of an
// address, but below the text of an item, beside its mark, there is no doubt.
bool goesOn(const Line& line, const Line& next, double left, bool isHanging, const QList<Line>& all) {
    const double low = std::min(line.place.height(), next.place.height()), down = next.place.top() - line.place.top();
    // The next line must begin within 3 units of the paragraph's left edge and lie a little lower:
    // at height 10, a step of 12 goes on and one of 18 doesn't. A line at the top of a new page is
    // usually higher, and so begins a paragraph.
    if (std::abs(next.place.left() - left) > 3 || down <= 0 || down > 1.7 * low) return false;
    if (isHanging) return true;
    static const QRegularExpression open(" (?:of|and|the|an?|at|in|for|to|with|by)$");
    const QString text = next.text();
    // A line of fewer than four words is taken to end by itself, like a heading. Otherwise the
    // next must begin with a small letter, or this one end with a word that can't stand last.
    if (line.text().count(u' ') < 3 || (!text.at(0).isLower() && !open.match(line.text()).hasMatch())) return false;
    double right = 0;
    // The right edge is the furthest end of the lines in the whole document that begin at this
    // left edge. The line itself counts too, as its own start may differ.
    for (const Line& other : all)
        if (std::abs(other.place.left() - left) < 3 || &other == &line) right = std::max(right, other.place.right());
    const double word = next.place.width() * double(text.indexOf(u' ') < 0 ? text.size() : text.indexOf(u' ')) / double(text.size());
    // With the right edge at 500 and a height of 10, a line ending at 480 gives 507.5: the word
    // had no room, and the paragraph goes on. One ending at 460 gives 487.5 and ends it.
    return line.place.right() + word + low / 4 > right;
}

QByteArray richText(const QList<Line>& lines) {
    static const QRegularExpression bullet("^\\s*[\\x{2022}\\x{25AA}\\x{25CF}\\x{25E6}\\x{2023}\\x{25A0}]\\s*");
    QTextDocument document;
    QTextCursor cursor(&document);
    QTextList* list = nullptr;
    double left = 0; // of the paragraph's second line
    bool isHanging = false;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const Line& line = lines[i];
        QList<Run> runs = line.runs;
        if (i > 0 && goesOn(lines[i - 1], line, left, isHanging, lines)) {
            cursor.insertText(" ");
        } else {
            const auto mark = bullet.match(line.text());
            QTextBlockFormat paragraph;
            if (const double gap = i > 0 ? line.place.top() - lines[i - 1].place.bottom() : 0; gap > line.place.height() / 2)
                paragraph.setTopMargin(std::min(gap, 3 * line.place.height()) / 1.5);
            // A new QTextDocument already has one empty block, which the first line uses.
            if (i > 0) cursor.insertBlock(paragraph, {});
            isHanging = mark.hasMatch() && line.second > 0;
            // For an item with its mark at 50 and its text at 70, the following lines are expected
            // at 70.
            left = isHanging ? line.second : line.place.left();
            if (mark.hasMatch()) {
                // The list draws its own mark, so the one in the text is removed, even across
                // runs: of "•", tab and "Text" the match covers 2 characters, and the first two
                // runs go. A line with nothing but a mark leaves no runs.
                qsizetype rest = mark.capturedLength();
                while (!runs.isEmpty() && rest >= runs.first().text.size()) rest -= runs.takeFirst().text.size();
                if (!runs.isEmpty()) runs.first().text.remove(0, rest);
                if (list)
                    list->add(cursor.block());
                else
                    list = cursor.createList(QTextListFormat::ListDisc);
            } else {
                if (cursor.currentList()) cursor.currentList()->remove(cursor.block());
                // A paragraph without a mark ends the list, so the next mark starts a new one.
                list = nullptr;
            }
        }
        for (const Run& run : std::as_const(runs)) cursor.insertText(run.text, run.format);
    }
    return toRtf(document);
}

} // namespace

QByteArray pdfText(const QString& file) {
    const QString program = QStandardPaths::findExecutable("pdftohtml");
    if (program.isEmpty())
        throw std::runtime_error("A PDF document can only be read with the program pdftohtml, and this workstation "
                                 "doesn't have it.\r\rPlease ask your administrator to install it.");
    QProcess reader;
    reader.setStandardErrorFile(QProcess::nullDevice());
    // An absolute path begins with a slash, so a file name that starts with a dash isn't taken for
    // an option.
    reader.start(program, {"-xml", "-i", "-hidden", "-stdout", "-enc", "UTF-8", QFileInfo(file).absoluteFilePath()});
    // It waits without a limit. A program that can't be started also ends up here and gives the
    // same message.
    if (!reader.waitForFinished(-1) || reader.exitCode() != 0)
        throw std::runtime_error(QString("\"%1\" can't be read. The file may be damaged or protected by a password.")
                                     .arg(QFileInfo(file).fileName())
                                     .toStdString());
    return richText(linesOf(QString::fromUtf8(reader.readAllStandardOutput())));
}
