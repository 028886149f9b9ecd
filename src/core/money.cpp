/*
 * Does sums on amounts held as whole ten-thousandths, reads them from text and writes them with
 * two decimals. PlainCurrency reads digit by digit, so that common numbers don't go through a
 * double. The roundings differ and can't be swapped: RoundToCents has a rule of its own, while
 * NearestCent and FixedText take a half away from zero.
 */
#include "core/money.h"

#include <cmath>
#include <cstdlib>

namespace {

// Divides by a hundred; a half goes to the even neighbour.
qint64 hundredth(qint64 value) {
    qint64 whole = value / 100;
    const qint64 rest = std::abs(value % 100);
    // 1250 gives 12 and 1350 gives 14.
    if (rest > 50 || (rest == 50 && whole % 2)) whole += value < 0 ? -1 : 1;
    return whole;
}

// a * b / c, rounded; a half goes away from zero.
Currency proportion(qint64 a, qint64 b, qint64 c) { return {std::llround(static_cast<long double>(a) * b / c)}; }

} // namespace

Currency Currency::from(double value) { return {std::llround(value * 10000)}; }

Currency operator*(Currency a, Currency factor) { return proportion(a.tenThousandths, factor.tenThousandths, 10000); }

Currency operator/(Currency a, Currency divisor) {
    // Both amounts carry the factor 10000, which the division cancels, so it is multiplied in
    // again.
    return divisor.tenThousandths ? proportion(a.tenThousandths, 10000, divisor.tenThousandths) : Currency{};
}

std::optional<Currency> PlainCurrency(const QString& text) {
    const QStringView number = QStringView(text).trimmed();
    qsizetype at = 0;
    const bool negative = number.startsWith(u'-');
    if (negative) ++at;
    qint64 value = 0;
    int digits = 0, decimals = -1;
    for (; at < number.size(); ++at) {
        const char16_t c = number[at].unicode();
        if (c == u'.' && decimals < 0) {
            decimals = 0;
        } else if (c >= u'0' && c <= u'9' && value < 90'000'000'000'000'000) {
            ++digits;
            if (decimals >= 4) { // only the first digit that no longer fits rounds
                // 1.23456 is 12345 after four decimals; the 6 makes it 12346.
                if (decimals++ == 4 && c >= u'5') ++value;
                continue;
            }
            value = value * 10 + (c - u'0');
            if (decimals >= 0) ++decimals;
        } else { // an exponent, perhaps
            bool ok = false;
            const double general = number.toDouble(&ok);
            // The bound keeps the product with 10000 within 64 bits, and the negated test also
            // refuses NaN.
            if (!ok || !(std::abs(general) < 9e14)) return {};
            return Currency::from(general);
        }
    }
    if (!digits) return {};
    // 12.5 arrives as 125 with one decimal and becomes 125000.
    for (int i = std::max(decimals, 0); i < 4; ++i)
        if (__builtin_mul_overflow(value, 10, &value)) return {};
    return Currency{negative ? -value : value};
}

Currency RoundToCents(Currency amount) {
    const qint64 cents = hundredth(amount.tenThousandths);
    // .1241 is 1241: its 12 cents are even, so 1251 is rounded instead and gives 13. Odd cents
    // stay as they are.
    return {(cents % 2 ? cents : hundredth(amount.tenThousandths + 10)) * 100};
}

Currency NearestCent(Currency amount) { return {proportion(amount.tenThousandths, 1, 100).tenThousandths * 100}; }

Currency QORStrToCurr(const QString& text) {
    QString plain;
    for (const QChar c : text)
        if (c == u'-' || c == u'.' || (c >= u'0' && c <= u'9')) plain += c;
    if (text.contains(u'(') && text.contains(u')') && !text.contains(u'-')) plain.prepend(u'-');
    return RoundToCents(PlainCurrency(plain).value_or(Currency{}));
}

QString FixedText(Currency amount, bool thousands) {
    const qint64 cents = (std::abs(amount.tenThousandths) + 50) / 100;
    QString text = QString::number(cents / 100);
    for (qsizetype at = text.size() - 3; thousands && at > 0; at -= 3) text.insert(at, u',');
    text += u'.';
    text += QChar(char16_t(u'0' + cents / 10 % 10));
    text += QChar(char16_t(u'0' + cents % 10));
    // An amount that rounds to no cents gets no minus: -.004 shows as 0.00.
    return amount.tenThousandths < 0 && cents ? u'-' + text : text;
}

QString QORFormatCurr(Currency amount) { return FixedText(RoundToCents(amount)); }

QString CurrencyFormat(const QString& text, const QString& otherwise) {
    return text.trimmed().isEmpty() ? otherwise : FixedText(QORStrToCurr(text));
}
