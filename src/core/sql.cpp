/*
 * Writes values as SQL text, doubling the character that would end them early: the quote in
 * strings, the closing bracket in names. Missing values become NULL, or 0 for an account that may
 * not be null.
 */
#include "core/sql.h"

#include "core/dates.h"
#include "core/text.h"
#include "core/text_parts.h"

QString dquote(const QString& text) { return text.trimmed().replace("'", "''"); }

QString ReQuote(const QString& text) { return text.trimmed().replace("''", "'"); }

QString QuotedStr(const QString& text) {
    QString quoted = text;
    quoted.replace("'", "''");
    return u'\'' + quoted + u'\'';
}

QString BracketedName(const QString& name) { return u'[' + QString(name).replace(u']', "]]") + u']'; }

QString NULLorQuotedStr(const QString& text, bool trim) {
    const QString trimmed = text.trimmed();
    // The word NULL counts as no value in any letter case. Text of blanks does too, even when trim
    // is false.
    if (trimmed.isEmpty() || trimmed.compare(u"NULL", Qt::CaseInsensitive) == 0) return "NULL";
    return QuotedStr(trim ? trimmed : text);
}

QString AccountText(const QString& text, bool allowNulls) {
    const QString trimmed = text.trimmed();
    if (trimmed.isEmpty()) return allowNulls ? "NULL" : "0";
    // "1200 Cash on hand" gives 1200 and "Cash" gives 0. The detour through a number lets nothing
    // but digits and a sign into the SQL.
    return QString::number(QORStrToInt(GetFirstToken(trimmed, u' ')));
}

QString BuildSQLInList(const QStringList& texts) {
    QStringList quoted;
    for (const QString& text : texts) quoted += QuotedStr(text.trimmed());
    // An empty list gives an empty text, which can't stand inside IN ( ), so callers have to check
    // for it.
    return quoted.isEmpty() ? QString() : quoted.join(u',') + u' ';
}

QString SQLDate(const QDate& date) { return date.isValid() ? u'\'' + DateText(date) + u'\'' : "NULL"; }

QString SQLDateTime(const QDateTime& dateTime) { return dateTime.isValid() ? u'\'' + DateTimeText(dateTime) + u'\'' : "NULL"; }
