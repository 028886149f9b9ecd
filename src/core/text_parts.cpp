/*
 * Takes short texts apart and shapes them for display, each function on its own. GetToken alone
 * changes the text it is given, so that repeated calls walk through the fields.
 */
#include "core/text_parts.h"

#include <algorithm>
#include <utility>

QString GetToken(QString& text, QChar delimiter) {
    const qsizetype at = text.indexOf(delimiter);
    // Without a delimiter the whole text is the last field, and the caller's text becomes empty.
    if (at < 0) return std::exchange(text, QString()).trimmed();
    const QString token = text.left(at).trimmed();
    // A run of blanks counts as one delimiter, but "a,,b" has an empty field in the middle.
    qsizetype next = at + 1;
    while (delimiter == u' ' && next < text.size() && text[next] == u' ') ++next;
    text.remove(0, next);
    return token;
}

// Where the delimiter is missing, left(-1) gives the whole text.
QString GetFirstToken(const QString& text, QChar delimiter) { return text.left(text.indexOf(delimiter)).trimmed(); }

QString DigitsOnly(const QString& text) {
    QString digits;
    std::copy_if(text.cbegin(), text.cend(), std::back_inserter(digits), [](QChar c) { return c >= u'0' && c <= u'9'; });
    return digits;
}

// With width 3 and "0", "7" becomes "007" and "12345" becomes "345".
QString LeftPad(QChar fill, int width, const QString& text) { return text.right(width).rightJustified(width, fill); }

QString Pluralize(const QString& singular, const QString& plural, bool append, int count) {
    if (count == 1 || count < 0) return singular;
    return append ? singular + plural : plural;
}

QString DoubleAmpersand(const QString& text, const QString& name) {
    QString doubled = name;
    doubled.replace("&", "&&");
    QString result = text;
    // A name that already holds "&&" would now have four; they are brought back to two.
    return result.replace(name, doubled, Qt::CaseInsensitive).replace("&&&&", "&&");
}
