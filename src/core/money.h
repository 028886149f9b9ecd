#pragma once

#include <QString>

#include <compare>
#include <optional>

// An amount of money or hours, exact to four decimals.
struct Currency {
    qint64 tenThousandths = 0;

    static Currency from(double value);
    double toDouble() const { return tenThousandths / 10000.0; }

    friend Currency operator+(Currency a, Currency b) { return {a.tenThousandths + b.tenThousandths}; }
    friend Currency operator-(Currency a, Currency b) { return {a.tenThousandths - b.tenThousandths}; }
    friend Currency operator*(Currency a, double factor) { return from(a.toDouble() * factor); }
    friend Currency operator*(Currency a, Currency factor);
    friend Currency operator/(Currency a, Currency divisor); // 0 when the divisor is
    Currency& operator+=(Currency other) { return *this = *this + other; }
    Currency& operator-=(Currency other) { return *this = *this - other; }
    auto operator<=>(const Currency&) const = default;
};

Currency QORStrToCurr(const QString& text);                 // whole cents of $1,234.50, (12.50) or "Total 5"
Currency RoundToCents(Currency amount);                     // the house rule, which lifts .1241 to .13
Currency NearestCent(Currency amount);                      // a half goes up
std::optional<Currency> PlainCurrency(const QString& text); // a stored number as it is, nothing for other text

QString QORFormatCurr(Currency amount);                                         // 1,234.50
QString CurrencyFormat(const QString& text, const QString& otherwise = "0.00"); // 1,234.50
QString FixedText(Currency amount, bool thousands = true);                      // two decimals, a half goes up
