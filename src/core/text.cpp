/*
 * Reads numbers and flags from loosely written text. QORStrToInt walks the digits itself and holds
 * the result within the range of int, while QORStrToFloat strips the signs of money and leaves the
 * rest to StrToFloatDef.
 */
#include "core/text.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

int digitOf(QChar c, int base) {
    const char16_t u = c.unicode();
    int value = -1;
    if (u >= u'0' && u <= u'9') value = u - u'0';
    if (u >= u'a' && u <= u'f') value = u - u'a' + 10;
    if (u >= u'A' && u <= u'F') value = u - u'A' + 10;
    // With base 10 the letters are worth 10 or more and are refused here, so they end a decimal
    // number.
    return value < base ? value : -1;
}

bool isAsciiDigit(QChar c) { return c >= u'0' && c <= u'9'; }

} // namespace

int QORStrToInt(const QString& text) {
    const QStringView rest = QStringView(text).trimmed();
    qsizetype at = 0;
    const bool negative = rest.startsWith(u'-');
    if (negative || rest.startsWith(u'+')) ++at;
    int base = 10;
    // The sign stands before the prefix, and one prefix at most is taken: -$1F is -31.
    for (const QStringView prefix : {u"0x", u"$", u"x"}) {
        if (!rest.sliced(at).startsWith(prefix, Qt::CaseInsensitive)) continue;
        base = 16;
        at += prefix.size();
        break;
    }
    constexpr qint64 most = std::numeric_limits<int>::max();
    qint64 value = 0;
    // The value stops at 2147483648, one above the largest int. Long rows of digits can't
    // overflow, and the smallest int can still be reached.
    for (int digit; at < rest.size() && (digit = digitOf(rest[at], base)) >= 0; ++at) value = std::min(value * base + digit, most + 1);
    const bool whole = at == rest.size();
    // The sign counts only when the digits reach the end: -12 stays -12, but -12abc gives 12.
    return int(whole && negative ? -value : std::min(value, most));
}

double StrToFloatDef(const QString& text, double otherwise) {
    bool ok = false;
    const double value = QStringView(text).trimmed().toDouble(&ok);
    return ok && std::isfinite(value) ? value : otherwise;
}

double QORStrToFloat(const QString& text) {
    QString plain = text;
    plain.remove(u',').remove(u'$');
    // "(12.50)" becomes "-12.50".
    if (plain.startsWith(u'(')) plain.replace(0, 1, u'-').remove(u')');
    return StrToFloatDef(plain, 0);
}

bool TFYNtoBoolean(const QString& text) { return !text.isEmpty() && QStringView(u"YyTt").contains(text[0]); }

// Only the characters are judged, not their order, so "1-2" passes.
bool IsNumeric(const QString& text) {
    return !text.isEmpty() &&
           std::all_of(text.cbegin(), text.cend(), [](QChar c) { return isAsciiDigit(c) || c == u'+' || c == u'-' || c == u'.'; });
}
