#pragma once

#include <QString>

// GetToken cuts the first field off the text and returns it trimmed; the text keeps what follows the delimiter.
QString GetToken(QString& text, QChar delimiter);
QString GetFirstToken(const QString& text, QChar delimiter);

QString DigitsOnly(const QString& text);
QString LeftPad(QChar fill, int width, const QString& text); // keeps the last characters of a longer text
QString Pluralize(const QString& singular, const QString& plural, bool append, int count);

QString DoubleAmpersand(const QString& text, const QString& name); // a name that holds "&", for menu captions
