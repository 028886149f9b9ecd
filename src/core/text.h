#pragma once

#include <QString>

// Text from screens and rows, turned into values. Nothing here raises: text that does not fit gives 0, false or the
// caller's default.

int QORStrToInt(const QString& text);      // 42, -3, $1F; digits in front of other characters count: 12abc is 12
double QORStrToFloat(const QString& text); // $1,234.50 and (12.50) as well
double StrToFloatDef(const QString& text, double otherwise);
bool TFYNtoBoolean(const QString& text); // Yes, True, y, t
bool IsNumeric(const QString& text);     // digits, signs and points
