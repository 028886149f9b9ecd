#pragma once

#include <QString>
#include <QStringList>

// Text from screens and rows, turned into values and taken apart. Nothing here raises: text that does not fit gives
// 0, false, an empty text or the caller's default.

int QORStrToInt(const QString& text);      // 42, -3, $1F; digits in front of other characters count: 12abc is 12
double QORStrToFloat(const QString& text); // $1,234.50 and (12.50) as well
double StrToFloatDef(const QString& text, double otherwise);
bool TFYNtoBoolean(const QString& text); // Yes, True, y, t
bool IsNumeric(const QString& text);     // digits, signs and points

// GetToken cuts the first field off the text and returns it trimmed; the text keeps what follows the delimiter.
QString GetToken(QString& text, QChar delimiter);
QString GetFirstToken(const QString& text, QChar delimiter);

// What lists show for a code: "TX - Texas".
struct CodeAndDescription {
    QString code;
    QString description;
};
CodeAndDescription SplitCode(const QString& shown);
inline QString CodeOf(const QString& shown) { return SplitCode(shown).code; }
QString CodeDashDescription(const QString& code, const QString& description);

QString DigitsOnly(const QString& text);
QString LeftPad(QChar fill, int width, const QString& text); // keeps the last characters of a longer text
QString Pluralize(const QString& singular, const QString& plural, bool append, int count);

QString DoubleAmpersand(const QString& text, const QString& name); // a name that holds "&", for menu captions
