/*
 * Turns numbers and stored dates into the text shown to a client, and rounds doubles in a decimal
 * manner. showNumber sends types with a fixed scale through decimalText and gives floating types
 * their shortest digits; showDate cuts or extends the stored text by type. Number texts are views
 * into the caller's buffer, so they last no longer than it does and the next call with the same
 * buffer overwrites them.
 */
#include "engine/values/conversions.h"
#include "engine/values/moment.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace engine {

namespace {

// The view may begin inside the buffer and not at its start. The buffer needs 64 characters.
std::string_view decimalText(double value, int decimals, char* buffer) {
    static constexpr std::array<double, 10> powers = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};
    const double size = std::fabs(value);
    // Below 9e15 a double still holds whole numbers exactly, so the quick way by integer works.
    // The negated test also sends NaN this way, and the checks on `decimals` guard the table's
    // index.
    if (decimals < 0 || decimals >= 10 || !(size * powers[decimals] < 9e15)) {
        // The shortest digits that mean this number, as far as they reach; noughts behind them.
        const auto [end, fault] = std::to_chars(buffer, buffer + 63, value, std::chars_format::fixed);
        const std::string_view text(buffer, fault == std::errc() ? static_cast<std::size_t>(end - buffer) : 0);
        const std::size_t point = text.find('.');
        const int given = point == std::string_view::npos ? 0 : static_cast<int>(text.size() - point) - 1;
        const int missing = decimals - given;
        // Noughts are added instead of asking for more digits: 0.1 with 20 decimals would
        // otherwise show the binary remainder behind the 1.
        if (!text.empty() && missing >= 0 && text.size() + static_cast<std::size_t>(missing) < 62) {
            char* at = end;
            if (given == 0 && decimals > 0) *at++ = '.';
            for (int i = 0; i < missing; ++i) *at++ = '0';
            return {buffer, static_cast<std::size_t>(at - buffer)};
        }
        const auto rounded = std::to_chars(buffer, buffer + 63, value, std::chars_format::fixed, std::max(decimals, 0));
        return {buffer, static_cast<std::size_t>(rounded.ptr - buffer)};
    }
    // Scales and rounds halves away from zero, as the sign is put on later: 3.1 with 2 decimals is
    // 310 and becomes "3.10".
    auto digits = static_cast<std::uint64_t>(size * powers[decimals] + 0.5);
    char* const end = buffer + 32;
    char* at = end;
    // What rounds to nothing loses its sign: -0.001 with 2 decimals is "0.00".
    const bool negative = value < 0 && digits;
    if (decimals) {
        for (int i = 0; i < decimals; ++i, digits /= 10) *--at = static_cast<char>('0' + digits % 10);
        *--at = '.';
    }
    // Runs at least once, which gives 0.05 the nought before its point.
    do *--at = static_cast<char>('0' + digits % 10);
    while (digits /= 10);
    if (negative) *--at = '-';
    return {at, static_cast<std::size_t>(end - at)};
}

} // namespace

// Negative decimals round before the point: 1250 with -2 becomes 12.5, then 13, then 1300. With 2
// decimals 1.005 gives 1.01. Values that are not finite or too large to scale come back unchanged.
double roundedTo(double value, int decimals) {
    if (decimals > 15 || decimals < -18 || !std::isfinite(value)) return value;
    const double factor = std::pow(10.0, std::abs(decimals));
    // Divides by a whole power of ten, since 0.01 has no exact binary form.
    const double scaled = decimals >= 0 ? value * factor : value / factor;
    if (std::fabs(scaled) > 4e15) return value;
    // 1.005 is kept as slightly less; the nudge gives it back its half. It may not move a large number by itself.
    const double whole = std::round(scaled + std::copysign(std::min(std::fabs(scaled) * 1e-15, 0.01), scaled));
    return decimals >= 0 ? whole / factor : whole * factor;
}

std::string_view showNumber(double value, const DataType& type, char (&buffer)[64]) {
    switch (type.type) {
    case Type::Money:
    case Type::SmallMoney: return decimalText(value, 4, buffer);
    case Type::Decimal: return decimalText(value, type.scale, buffer);
    case Type::Bit:
    case Type::TinyInt:
    case Type::SmallInt:
    case Type::Int:
    case Type::BigInt: return decimalText(value, 0, buffer);
    default: break;
    }
    const double size = std::fabs(value);
    const auto form = size == 0 || (size >= 1e-5 && size < 1e15) ? std::chars_format::fixed : std::chars_format::scientific;
    // A Real is written as a float, so 0.1 stays "0.1" and does not show the digits that widening
    // to double adds. The limit of 62 leaves room for the two characters added below.
    const auto written = type.type == Type::Real ? std::to_chars(buffer, buffer + 62, static_cast<float>(value), form)
                                                 : std::to_chars(buffer, buffer + 62, value, form);
    const std::string_view text(buffer, static_cast<std::size_t>(written.ptr - buffer));
    // A whole number gets ".0", so 5 shows as "5.0". An exponent, "inf" and "nan" are found by
    // their "e" or "n" and stay as they are.
    if (text.find_first_of(".en") != std::string_view::npos) return text;
    written.ptr[0] = '.';
    written.ptr[1] = '0';
    return {buffer, text.size() + 2};
}

std::string showDate(std::string_view stored, const DataType& type) {
    // Text that is not in the stored form is passed on as it is.
    if (stored.size() != storedLength) return std::string(stored);
    const auto exact = [&](std::size_t from) {
        const int decimals = type.secondsDecimals();
        // Four noughts stretch the three stored decimals to seven. 19 is where the seconds end:
        // seven decimals keep 27 characters of a full date, none drop the point too.
        return (std::string(stored.substr(from)) + "0000").substr(0, 19 - from + (decimals ? decimals + 1 : 0));
    };
    switch (type.type) {
    case Type::Date: return std::string(stored.substr(0, 10));
    case Type::Time: return exact(11);
    case Type::SmallDateTime: return std::string(stored.substr(0, 19));
    default: return exact(0);
    }
}

} // namespace engine
