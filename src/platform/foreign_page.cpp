/*
 * Prepares strangers' HTML for Qt's text document: block tags that it may not know become div,
 * then one pass over the tags limits their depth, drops links and scripts and escapes a lone "<".
 * Only the result reaches setHtml. textOfPage instead puts the page into a temporary file, has
 * readOutside read that, and gives an empty text on failure.
 */
#include "platform/foreign_page.h"

#include "core/files.h"
#include "platform/outside_files/outside_file.h"

#include <QRegularExpression>
#include <QSet>
#include <QTemporaryDir>

// The time for a page grows with the square of how deep its parts lie in one another. Only strangers go so deep.
static QString flattened(const QString& html) {
    constexpr int deepest = 50;
    // Many pages leave these open. If they counted, a hundred "<br>" in a row would pass for a
    // hundred levels.
    static const QSet<QString> withoutEnd{"area", "base", "br", "col", "hr", "img", "input",  "meta",  "wbr",   "dd",
                                          "dt",   "li",   "p",  "td",  "th", "tr",  "option", "tbody", "tfoot", "thead"};
    QString flat;
    int depth = 0;
    // What lies before this has been copied to `flat` or dropped; `at` runs ahead of it.
    qsizetype from = 0;
    for (qsizetype at = html.indexOf('<'); at >= 0; at = html.indexOf('<', at)) {
        if (QStringView(html).sliced(at).startsWith(u"<!--")) {
            at = html.indexOf("-->", at);
            if (at < 0) break;
            continue;
        }
        const bool isEnd = html.mid(++at, 1) == u"/";
        const qsizetype begin = at + isEnd;
        if (const QString next = html.mid(at, 1); !next.isEmpty() && !next[0].isLetter() && !QString("/!?").contains(next)) {
            flat += html.mid(from, at - 1 - from) + "&lt;"; // "1 < 2": Qt would lose what stands behind
            from = at;
            continue;
        }
        for (at = begin; at < html.size() && html[at].isLetterOrNumber();) ++at;
        const QString name = html.mid(begin, at - begin).toLower();
        if (name.isEmpty() || withoutEnd.contains(name)) continue;
        if (!isEnd && name == u"style") { // there it may be a sign of its own
            at = html.indexOf("</style", at, Qt::CaseInsensitive);
            if (at < 0) break;
            // Behind "</style", so that this end isn't counted: its start didn't raise the depth
            // either.
            at += 7;
            continue;
        }
        if (name == u"link" || (!isEnd && name == u"script")) { // nobody follows them, and Qt would lose what stands behind
            // Copies up to the "<", whether the tag is "<link" or "</link".
            flat += QStringView(html).sliced(from, begin - isEnd - 1 - from);
            if (name == u"script") at = html.indexOf("</script", at, Qt::CaseInsensitive);
            if (at >= 0) at = html.indexOf('>', at);
            from = at < 0 ? html.size() : at + 1;
            if (at < 0) break;
            continue;
        }
        if (!isEnd) ++depth;
        // Only the tag goes, its text stays. An end is checked before it lowers the depth, so it
        // goes with its start: the 51st start and its end both meet a depth of 51.
        if (depth > deepest) {
            flat += QStringView(html).sliced(from, begin - isEnd - 1 - from);
            at = html.indexOf('>', at);
            from = at < 0 ? html.size() : at + 1;
        }
        if (isEnd) depth = qMax(0, depth - 1);
        if (at < 0) break;
    }
    return flat += QStringView(html).sliced(from);
}

// Newer ones, whose texts would run into each other.
static QString withKnownBlocks(QString html) {
    // The word boundary keeps "<formula>" from being taken for a form.
    static const QRegularExpression blocks(
        "(</?)(?:section|article|header|footer|main|nav|aside|figure|figcaption|details|summary|form|fieldset|legend)\\b",
        QRegularExpression::CaseInsensitiveOption);
    return html.replace(blocks, "\\1div");
}

ForeignPage::ForeignPage(const QString& html) { setHtml(flattened(withKnownBlocks(html))); }

QString ForeignPage::Text() const { return toPlainText().remove(QChar::ObjectReplacementCharacter); }

QString textOfPage(const QString& html) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("mail");
    if (!ReplaceFile(file, html.toUtf8()).isEmpty()) return {};
    try {
        return readOutside<QString>("page", file);
    } catch (const std::exception&) {
        return {};
    }
}
