#pragma once

#include <QDateTime>
#include <QString>
#include <QStringList>

// The one place where values become SQL text. A value is quoted here, once, and nowhere else.

QString QuotedStr(const QString& text);     // 'O''Hara'
QString BracketedName(const QString& name); // [Payroll], for USE
QString NULLorQuotedStr(const QString& text, bool trim = true);
QString AccountText(const QString& text, bool allowNulls); // the number of "1200 Cash on hand"
QString BuildSQLInList(const QStringList& texts);          // 'a','b' for IN ( )

QString SQLDate(const QDate& date);             // 'mm/dd/yyyy', NULL for no date
QString SQLDateTime(const QDateTime& dateTime); // 'mm/dd/yyyy hh:nn AM'
inline QString SQLBit(bool value) { return value ? "1" : "0"; }

// dquote only doubles the quotes of the trimmed text, ReQuote undoes it.
QString dquote(const QString& text);
QString ReQuote(const QString& text);
