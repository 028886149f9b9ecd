/*
 * Converts a value from one SQL data type to another, with range checks, rounding and numbered
 * errors. convert is the entry: it lets nulls through, then branches on the target type, and
 * within that on what the value actually holds: an integer, a double, a text or bytes. Dates are
 * held as text and pass through a Moment, whose milliseconds are counted from 1900, so a date
 * going to another date type is read and written anew. Decimals and money are held as doubles,
 * which is why several checks guard against digits a double cannot keep.
 */
#include "engine/values/conversions.h"
#include "engine/errors.h"

#include "engine/values/moment.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <limits>

namespace engine {

namespace {

// A value of unknown type is reported as varchar.
std::string nameForError(const DataType& type) { return type.type == Type::Unknown ? "varchar" : typeName(type.type); }

[[noreturn]] void failOverflow(const DataType& to) {
    throw failure(8115, "Arithmetic overflow error converting expression to data type " + typeName(to.type) + ".");
}

[[noreturn]] void failNotAllowed(const DataType& from, const DataType& to) {
    throw failure(529, "Explicit conversion from data type " + nameForError(from) + " to " + nameForError(to) + " is not allowed.");
}

// The last gate for integers: a bit becomes 1 for whatever is not zero, and BigInt keeps the full
// 64-bit range. The two smallest types get an error that shows the value, the others the general
// overflow.
std::int64_t checkedInteger(std::int64_t value, const DataType& to) {
    std::int64_t low = std::numeric_limits<std::int64_t>::min(), high = std::numeric_limits<std::int64_t>::max();
    switch (to.type) {
    case Type::Bit: return value != 0;
    case Type::TinyInt: low = 0, high = 255; break;
    case Type::SmallInt: low = -32768, high = 32767; break;
    case Type::Int: low = std::numeric_limits<std::int32_t>::min(), high = std::numeric_limits<std::int32_t>::max(); break;
    default: break;
    }
    if (value < low || value > high) {
        if (to.type == Type::TinyInt || to.type == Type::SmallInt)
            throw failure(220, "Arithmetic overflow error for data type " + typeName(to.type) + ", value = " + std::to_string(value) + ".");
        failOverflow(to);
    }
    return value;
}

std::int64_t integerFromNumber(double value, const DataType& from, const DataType& to) {
    if (to.type == Type::Bit) return value != 0;
    // Money rounds half away from zero and other numbers are cut: 2.5 as money gives 3, 2.9 as
    // float gives 2.
    const double whole = from.type == Type::Money || from.type == Type::SmallMoney ? std::round(value) : std::trunc(value);
    // The bound is the largest double below 2^63, so the cast that follows stays defined. Written
    // as a negated test, it also turns NaN away.
    if (!(whole >= -9.2233720368547748e18 && whole <= 9.2233720368547748e18)) failOverflow(to);
    return checkedInteger(static_cast<std::int64_t>(whole), to);
}

double checkedNumber(double value, const DataType& to) {
    if (!std::isfinite(value)) failOverflow(to);
    switch (to.type) {
    // Passing through float drops the digits a real cannot hold, though the value is still kept as
    // a double.
    case Type::Real: return static_cast<float>(value);
    case Type::Money:
        if (std::fabs(value) >= 922337203685477.5808) failOverflow(to);
        return roundedTo(value, 4);
    case Type::SmallMoney:
        if (std::fabs(value) >= 214748.3648) failOverflow(to);
        return roundedTo(value, 4);
    case Type::Decimal: {
        const double result = roundedTo(value, to.scale);
        // Tested after rounding, since rounding can add a digit: 999.996 as decimal(5,2) becomes
        // 1000.00 and fails. With more than 15 places before the point the next limit decides
        // instead.
        if (std::fabs(result) >= std::pow(10.0, to.precision - to.scale) && to.precision - to.scale <= 15)
            throw failure(8115, "Arithmetic overflow error converting expression to data type numeric.");
        // This is 2^53; beyond it doubles no longer hold every whole number.
        if (std::fabs(result) >= 9007199254740992.0)
            throw failure(50000, "The embedded server keeps no decimal numbers of more than 15 digits before the "
                                 "point: they would lose their last ones.");
        return result;
    }
    default: return value;
    }
}

// Digits with sign, point and exponent; nothing else may follow.
std::optional<double> parsedNumber(std::string_view text) {
    // from_chars takes no leading plus, so it is removed first.
    if (!text.empty() && text.front() == '+') text.remove_prefix(1);
    // The test of the last character keeps out "inf" and "nan", which from_chars would accept.
    if (text.empty() || !((text.back() >= '0' && text.back() <= '9') || text.back() == '.')) return std::nullopt;
    double value = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops quietly at the first character it can't use, so "12x" is caught by
    // comparing the end.
    if (fault != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
    return value;
}

[[noreturn]] void failNumber(const DataType& from, const DataType& to) {
    throw failure(8114, "Error converting data type " + nameForError(from) + " to " + typeName(to.type) + ".");
}

// The digits of a number's text up to so many decimals, rounded; nothing for a form with an exponent.
std::optional<__int128> digitsOf(std::string_view text, int decimals) {
    __int128 digits = 0;
    int behind = -1; // the point, once it was there
    bool up = false;
    for (const char c : text) {
        if (c == '.') {
            behind = 0;
        } else if (c >= '0' && c <= '9') {
            // The first digit past the wanted decimals only decides the rounding: "1.235" with two
            // decimals gives 123, then 124.
            if (behind == decimals) {
                up = c >= '5';
                break;
            }
            digits = digits * 10 + (c - '0');
            if (behind >= 0) ++behind;
        } else if (c == 'e' || c == 'E') {
            // With an exponent the digits don't stand at their places, so checkDigits has nothing
            // to compare and lets the number pass.
            return std::nullopt;
        }
    }
    // Fills up missing decimals, so that "7" and "7.00" both give 700 for two decimals.
    for (int i = std::max(behind, 0); i < decimals; ++i) digits *= 10;
    return digits + up;
}

// Decimals are kept in binary; one with more digits than that holds would come back changed.
void checkDigits(std::string_view text, double value, const DataType& to) {
    const int decimals = to.type == Type::Decimal ? to.scale : 4;
    // Counted in units of the last decimal: with a scale of 2 the comparison starts at 4e13.
    if (std::fabs(value) * std::pow(10.0, decimals) < 4e15) return;
    char buffer[64];
    // Both sides are rounded to the same decimals and compared without sign, as digitsOf skips a
    // minus. Decimals beyond the scale therefore raise no error here.
    const auto given = digitsOf(text, decimals), kept = digitsOf(showNumber(value, to, buffer), decimals);
    if (given && given != kept)
        throw failure(50000, "The embedded server keeps 15 digits of a decimal number; " + std::string(text) + " has more.");
}

double numberFromText(std::string_view original, const DataType& from, const DataType& to) {
    std::string_view text = trimmedText(original);
    // Money has its own reading: commas, dollar signs and leading signs are dropped on the way
    // into plain, so "-$1,234.50" becomes "1234.50" with negative set. A minus after the first
    // digit stays in plain and makes parsedNumber fail.
    if (to.type == Type::Money || to.type == Type::SmallMoney) {
        const auto wrong = [] { return failure(235, "Cannot convert a char value to money. The char value has incorrect syntax."); };
        std::string plain;
        bool negative = false, ended = false;
        for (const char c : text) {
            if (c == '-' && plain.empty())
                negative = true;
            else if (c == ' ')
                ended = !plain.empty();
            else if (c != ',' && c != '$' && !(c == '+' && plain.empty())) {
                if (ended) throw wrong(); // 1 2 is no 12
                plain += c;
            }
        }
        // Nothing left means 0, so a blank text or a lone "$" is no error.
        if (plain.empty() || plain == ".") return 0;
        const auto value = plain.front() == '-' ? std::nullopt : parsedNumber(plain);
        if (!value) throw wrong();
        const double result = checkedNumber(negative ? -*value : *value, to);
        checkDigits(plain, result, to);
        return result;
    }
    // A blank text is 0 as a float or real, but an error as a decimal, where parsedNumber finds
    // nothing.
    if (text.empty() && to.type != Type::Decimal) return 0;
    const auto value = parsedNumber(text);
    if (!value) failNumber(from, to);
    const double result = checkedNumber(*value, to);
    if (to.type == Type::Decimal) checkDigits(text, result, to);
    return result;
}

std::int64_t integerFromText(std::string_view original, const DataType& from, const DataType& to) {
    std::string_view text = trimmedText(original);
    if (to.type == Type::Bit) {
        if (equalText(text, "true")) return 1;
        if (equalText(text, "false")) return 0;
    }
    // A blank text or a lone sign counts as 0, for a bit as well.
    if (text.empty() || text == "-" || text == "+") return 0;
    if (text.front() == '+')
        text.remove_prefix(1);
    else if (text.front() == '-') { // blanks may follow a sign
        std::int64_t value = 0;
        const std::string_view digits = trimmedText(text.substr(1));
        const auto [end, fault] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
        // Turns "- 5" into -5, while a second minus, as in "--5", is left for the error below. If
        // the digits can't be read, the first test fails, so front is not called on an empty view.
        if (fault == std::errc() && end == digits.data() + digits.size() && digits.front() != '-') return checkedInteger(-value, to);
    }
    // A negative text whose digits alone overflowed arrives here with its minus still on, so the
    // lowest BigInt, -9223372036854775808, is read whole.
    std::int64_t value = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
    // For a number that is too large, from_chars still moves the end past its digits. It thus gets
    // by this test and reaches the overflow error, while "12a" and "1.5" fail here.
    if (text.empty() || end != text.data() + text.size() || fault == std::errc::invalid_argument)
        throw failure(245, "Conversion failed when converting the " + nameForError(from) + " value '" + std::string(original) +
                               "' to data type " + typeName(to.type) + ".");
    // SmallInt and TinyInt values that fit 64 bits are left to checkedInteger, which has their own
    // message.
    const bool tooLarge = fault != std::errc() || (to.type == Type::Int && value != static_cast<std::int32_t>(value));
    if (tooLarge)
        throw failure(248, "The conversion of the " + nameForError(from) + " value '" + std::string(original) + "' overflowed an " +
                               typeName(to.type) + " column.");
    return checkedInteger(value, to);
}

// Fits a moment to the precision and range of the target date type and gives the text under which
// it is stored. Rounding comes first, so that the cuts to a date or a time of day work on the
// rounded moment.
std::string storedMoment(Moment moment, const DataType& from, const DataType& to) {
    bool inRange = true;
    if (to.secondsDecimals() < 3) { // time(0) and the like are rounded
        const std::int64_t step = to.secondsDecimals() == 0 ? 1000 : to.secondsDecimals() == 1 ? 100 : 10;
        // The remainder in C++ takes the sign of its left side, so the count is moved above zero
        // first. Half a step is added for rounding: with a step of 1000, 1500 becomes 2000 and
        // 1499 becomes 1000.
        moment.milliseconds += step / 2 + 693'595 * Moment::Day; // so that years before 1900 are rounded the same way
        // The right side is worked out while the shift is still in, so one subtraction takes off
        // both remainder and shift. The shift is whole days and doesn't disturb the steps.
        moment.milliseconds -= moment.milliseconds % step + 693'595 * Moment::Day;
    }
    if (to.isDateTime2())
        inRange = true;
    else if (to.type == Type::DateTime)
        inRange = toDateTime(moment);
    else if (to.type == Type::SmallDateTime)
        inRange = toSmallDateTime(moment);
    else if (to.type == Type::Date)
        moment.milliseconds -= moment.timeOfDay();
    else
        moment.milliseconds = moment.timeOfDay();
    if (!inRange)
        throw failure(242, "The conversion of a " + nameForError(from) + " data type to a " + typeName(to.type) +
                               " data type resulted in an out-of-range value.");
    return storedText(moment);
}

std::string dateFromText(std::string_view text, const DataType& from, const DataType& to, int style) {
    DateOrder order = DateOrder::MonthFirst;
    // Styles from 100 on read in the same order as those without the hundred: 103 is day first,
    // like 3.
    switch (style >= 100 ? style - 100 : style) {
    case 3:
    case 4:
    case 5: order = DateOrder::DayFirst; break;
    case 2:
    case 11: order = DateOrder::YearFirst; break;
    default: break;
    }
    Moment moment;
    switch (readMoment(text, moment, order)) {
    case DateFault::None: return storedMoment(moment, from, to);
    // A fraction finer than a millisecond gets its own message for the types that could hold it;
    // for the other date types it counts as bad syntax.
    case DateFault::Finer:
        if (to.isDateTime2() || to.type == Type::Time)
            throw failure(50000, "The embedded server keeps times to the millisecond; " + std::string(text) + " is finer.");
        [[fallthrough]];
    case DateFault::Syntax: throw failure(241, "Conversion failed when converting date and/or time from character string.");
    case DateFault::Range:
        throw failure(242, "The conversion of a " + nameForError(from) + " data type to a " + typeName(to.type) +
                               " data type resulted in an out-of-range value.");
    }
    return {};
}

// Needs 16 bytes. Bytes 00 to 0F in order come out as 03020100-0504-0706-0809-0A0B0C0D0E0F.
std::string uniqueText(const std::uint8_t* b) { // the first three groups are stored with the low byte first
    char text[37];
    std::snprintf(text, sizeof text, "%02X%02X%02X%02X-%02X%02X-%02X%02X-%02X%02X-%02X%02X%02X%02X%02X%02X", b[3], b[2], b[1], b[0], b[5],
                  b[4], b[7], b[6], b[8], b[9], b[10], b[11], b[12], b[13], b[14], b[15]);
    return text;
}

std::string uniqueFromText(std::string_view text) {
    text = trimmedText(text);
    // Braces are optional, and without a closing one the rest of the text is taken.
    if (text.size() > 1 && text.front() == '{')
        text = text.substr(1, text.find('}') == std::string_view::npos ? text.size() : text.find('}') - 1);
    // Only the first 36 characters count; whatever follows them is ignored.
    std::string result = upperText(text.substr(0, 36));
    bool good = result.size() == 36;
    for (std::size_t i = 0; good && i < 36; ++i)
        good = i == 8 || i == 13 || i == 18 || i == 23 ? result[i] == '-' : hexDigit(result[i]) >= 0;
    if (!good) throw failure(8169, "Conversion failed when converting from a character string to uniqueidentifier.");
    return result;
}

// The reverse of uniqueText. Each entry of order is the place of a byte's high digit in the text:
// byte 0 is read from place 6, the end of the first group.
Blob uniqueBytes(const std::string& given) {
    const std::string text = uniqueFromText(given);
    static constexpr int order[16] = {6, 4, 2, 0, 11, 9, 16, 14, 19, 21, 24, 26, 28, 30, 32, 34};
    Blob bytes(16);
    for (int i = 0; i < 16; ++i) bytes[i] = static_cast<std::uint8_t>(hexDigit(text[order[i]]) << 4 | hexDigit(text[order[i] + 1]));
    return bytes;
}

// CONVERT's styles for money: 0 two decimals, 1 with commas, 2 four decimals.
std::string moneyText(double value, int style) {
    char buffer[352];
    const int decimals = style == 2 ? 4 : 2;
    std::string text(buffer, std::to_chars(buffer, std::end(buffer), roundedTo(value, decimals), std::chars_format::fixed, decimals).ptr);
    // A small negative amount such as -0.001 rounds to minus zero, which should show no sign.
    if (text == "-0.00") text = "0.00";
    // With two decimals, size minus 6 lies three digits before the point. For 1234567.89 commas go
    // in at 4 and then 1, giving 1,234,567.89; the bound keeps one from landing right after a
    // minus.
    if (style == 1)
        for (int at = static_cast<int>(text.size()) - 6; at > (text[0] == '-'); at -= 3) text.insert(static_cast<std::size_t>(at), ",");
    return text;
}

// Precision counts differently in the two forms: digits after the point in scientific, so style 1
// shows eight digits and style 2 sixteen, but digits in all in the general form, which shows up to
// six.
std::string floatText(double value, int style) {
    char buffer[64];
    const bool exact = style == 1 || style == 2;
    std::string text(buffer,
                     std::to_chars(buffer, std::end(buffer), value, exact ? std::chars_format::scientific : std::chars_format::general,
                                   style == 1 ? 7
                                   : exact    ? 15
                                              : 6)
                         .ptr);
    // An exponent part of four characters, such as e+06, has two digits; longer ones already have
    // three.
    if (const auto exponent = text.find('e'); exponent != std::string::npos && text.size() - exponent == 4)
        text.insert(exponent + 2, "0"); // three digits: 1e+006
    return text;
}

// Gives the unlimited text of a value; toText applies the length afterwards. What the value holds
// may differ from its declared type, so both are looked at.
std::string textOf(const Value& value, const DataType& from, int style) {
    if (const auto* integer = std::get_if<std::int64_t>(&value)) {
        // A number declared as a date is first made into a stored date, then shown like one.
        if (from.isDate()) return textOf(convert(value, {Type::Int}, from), from, style);
        if (from.type == Type::Money || from.type == Type::SmallMoney) return moneyText(static_cast<double>(*integer), style);
        // A whole number under a type with decimals goes on as a double, so that it is formatted
        // like other values of that type.
        if ((from.type == Type::Decimal && from.scale > 0) || from.type == Type::Float || from.type == Type::Real)
            return textOf(static_cast<double>(*integer), from, style);
        return std::to_string(*integer);
    }
    if (const auto* number = std::get_if<double>(&value)) {
        if (from.type == Type::Money || from.type == Type::SmallMoney) return moneyText(*number, style);
        if (from.type == Type::Decimal || from.isInteger()) {
            char buffer[64];
            return std::string(showNumber(*number, from, buffer));
        }
        return floatText(*number, style);
    }
    if (const auto* blob = std::get_if<Blob>(&value)) {
        const std::string bytes(blob->begin(), blob->end());
        return style == 1 ? "0x" + hexText(bytes) : style == 2 ? hexText(bytes) : bytes;
    }
    const auto& text = std::get<std::string>(value);
    if (!from.isDate()) return text;
    Moment moment;
    // A text that can't be read as a date is returned as it stands.
    if (readMoment(text, moment) != DateFault::None) return text;
    // A negative style means that none was asked for.
    if (style < 0) {
        if (from.type != Type::DateTime && from.type != Type::SmallDateTime) return showDate(text, from);
        style = from.isDateTime2() ? 121 : 0;
    }
    auto result = styledText(moment, style, from.secondsDecimals());
    if (!result)
        throw failure(281, std::to_string(style) + " is not a valid style number when converting from " + typeName(from.type) +
                               " to a character string.");
    if (from.type != Type::Date && from.type != Type::Time) return *std::move(result);
    // A date has no time to show, and a time no date: they stand on both sides of the last blank before the first colon.
    const std::size_t colon = result->find(':');
    if (colon == std::string::npos) return *std::move(result);
    // In a text such as "Jan  2 2024  3:04PM" this finds the blank before the 3. The time is what
    // follows it, and the date is what precedes it without its trailing blanks.
    const std::size_t time = result->find_last_of(" T", colon);
    if (from.type == Type::Time) return result->substr(time == std::string::npos ? 0 : time + 1);
    return time == std::string::npos ? *std::move(result) : result->substr(0, result->find_last_not_of(' ', time - 1) + 1);
}

Value toText(Value value, const DataType& from, const DataType& to, int style, Conversion conversion) {
    std::string text =
        std::holds_alternative<std::string>(value) && !from.isDate() ? std::move(std::get<std::string>(value)) : textOf(value, from, style);
    // No positive length, or Max, means that there is no limit.
    if (to.length <= 0 || to.length == DataType::Max) return text;
    const auto length = static_cast<std::size_t>(to.length);
    // A text has at least as many bytes as characters, so one whose bytes fit needs no counting.
    // Char and NChar are counted anyway, as the padding below depends on it.
    const std::size_t count = text.size() <= length && to.type != Type::Char && to.type != Type::NChar ? 0 : characterCount(text);
    if (count > length) {
        // An integer is not cut, since its first digits would be a wrong number: the three smaller
        // types give "*", the others an overflow error. The comma only supplies a value for the
        // expression, as failOverflow does not return.
        if (from.isInteger())
            return from.type == Type::Int || from.type == Type::SmallInt || from.type == Type::TinyInt ? std::string("*")
                                                                                                       : (failOverflow(to), std::string());
        if (from.isNumber())
            throw failure(8115, "Arithmetic overflow error converting " + typeName(from.type) + " to data type " + typeName(to.type) + ".");
        // Length is in characters, so the cut is made at the byte where the next character starts.
        const std::size_t end = characterOffset(text, length);
        // Storing may lose trailing blanks but nothing else; other conversions cut without an
        // error.
        if (conversion == Conversion::Store && text.find_first_not_of(' ', end) != std::string::npos)
            throw failure(8152, "String or binary data would be truncated.");
        text.resize(end);
    } else if (to.type == Type::Char || to.type == Type::NChar)
        text.append(length - count, ' ');
    return text;
}

// Integers go out with the high byte first and are fitted at their left end, while texts and bytes
// are fitted at the right. A double is refused.
Value toBinary(Value value, const DataType& from, const DataType& to, int style, Conversion conversion) {
    Blob bytes;
    if (auto* blob = std::get_if<Blob>(&value))
        bytes = std::move(*blob);
    else if (const auto* integer = std::get_if<std::int64_t>(&value)) {
        const int size = from.type == Type::BigInt                              ? 8
                         : from.type == Type::SmallInt                          ? 2
                         : from.type == Type::TinyInt || from.type == Type::Bit ? 1
                                                                                : 4;
        // An Int of 258 gives the bytes 00 00 01 02.
        for (int i = size - 1; i >= 0; --i) bytes.push_back(static_cast<std::uint8_t>(*integer >> (i * 8)));
        // Done here because the fitting further down works on the right end: 258 as binary(2) is
        // 01 02, as binary(6) it is 00 00 00 00 01 02. That later step then finds the length
        // already right, so storing a number raises no truncation error.
        if (to.length > 0 && to.length != DataType::Max) { // a number keeps its low end
            const auto length = static_cast<std::size_t>(to.length);
            if (bytes.size() > length)
                bytes.erase(bytes.begin(), bytes.end() - to.length);
            else if (to.type == Type::Binary || to.type == Type::Timestamp)
                bytes.insert(bytes.begin(), length - bytes.size(), 0);
        }
    } else if (const auto* text = std::get_if<std::string>(&value)) {
        if (from.type == Type::UniqueIdentifier)
            bytes = uniqueBytes(*text);
        else if (style == 1 || style == 2) {
            // Style 1 has a two-character prefix before its digits, style 2 has none.
            const std::size_t start = style == 1 ? 2 : 0;
            // Two digits make a byte, so an odd count fails.
            if (text->size() % 2 || (style == 1 && (text->size() < 2 || (*text)[0] != '0'))) failNumber(from, to);
            for (std::size_t i = start; i + 1 < text->size(); i += 2) {
                const int high = hexDigit((*text)[i]), low = hexDigit((*text)[i + 1]);
                if (high < 0 || low < 0) failNumber(from, to);
                bytes.push_back(static_cast<std::uint8_t>(high << 4 | low));
            }
        } else
            bytes.assign(text->begin(), text->end());
    } else
        failNotAllowed(from, to);
    if (to.length > 0 && to.length != DataType::Max) {
        const auto length = static_cast<std::size_t>(to.length);
        if (bytes.size() > length && conversion == Conversion::Store) throw failure(8152, "String or binary data would be truncated.");
        // Only Binary is filled up, with zero bytes on the right; a shorter value of another type
        // keeps its length.
        if (bytes.size() > length || to.type == Type::Binary) bytes.resize(length);
    }
    return bytes;
}

std::int64_t integerFromBytes(const Blob& bytes) {
    std::uint64_t value = 0;
    // Only the last eight bytes count, the highest first: 01 02 gives 258, and no bytes give 0.
    for (std::size_t i = bytes.size() > 8 ? bytes.size() - 8 : 0; i < bytes.size(); ++i) value = value << 8 | bytes[i];
    return static_cast<std::int64_t>(value);
}

// A number as a date is days since 1900.
std::string dateFromNumber(double days, const DataType& from, const DataType& to) {
    // Limits the days before they are multiplied into milliseconds, which keeps the product well
    // within 64 bits. 1.5 stands for noon on 2 January 1900.
    if (std::fabs(days) > 4e6) failOverflow(to);
    return storedMoment({std::llround(days * static_cast<double>(Moment::Day))}, from, to);
}

// The reverse of dateFromNumber, with the time of day as a fraction. It needs a text that
// readMoment can read.
double daysOf(const std::string& stored) {
    Moment moment;
    readMoment(stored, moment);
    return static_cast<double>(moment.milliseconds) / static_cast<double>(Moment::Day);
}

} // namespace

DataType typeOfValue(const Value& value) {
    // The numbers are places in Value's list of alternatives, so they must change along with its
    // order. Text and null both end up as varchar(max).
    switch (value.index()) {
    case 1: return {Type::BigInt};
    case 2: return {Type::Float};
    case 4: return {Type::VarBinary, DataType::Max};
    default: return {Type::VarChar, DataType::Max};
    }
}

// Null and whatever else is not a text give an empty string.
std::string textIn(const Value& value) {
    const auto* text = std::get_if<std::string>(&value);
    return text ? *text : std::string();
}

std::string hexText(std::string_view bytes) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const char byte : bytes) {
        // A char may be negative; without the cast the index could be too.
        text += digits[static_cast<unsigned char>(byte) >> 4];
        text += digits[static_cast<unsigned char>(byte) & 15];
    }
    return text;
}

// Takes either case and gives -1 for other characters, which callers use as their validity test.
int hexDigit(char c) {
    return c >= '0' && c <= '9' ? c - '0' : c >= 'A' && c <= 'F' ? c - 'A' + 10 : c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

Value convert(Value value, const DataType& from, const DataType& to, int style, Conversion conversion) {
    // Null stays null whatever the target, so the branches below needn't expect it.
    if (std::holds_alternative<std::monostate>(value) || to.type == Type::Unknown) return value;
    if (to.isText()) return toText(std::move(value), from, to, style, conversion);
    if (to.isBinary()) return toBinary(std::move(value), from, to, style, conversion);
    if (to.isDate()) {
        // This also serves values that already are dates, as they are held as text.
        if (const auto* text = std::get_if<std::string>(&value)) return dateFromText(*text, from, to, style);
        if (const auto* integer = std::get_if<std::int64_t>(&value)) return dateFromNumber(static_cast<double>(*integer), from, to);
        if (const auto* number = std::get_if<double>(&value)) return dateFromNumber(*number, from, to);
        failNotAllowed(from, to);
    }
    if (to.type == Type::UniqueIdentifier) {
        if (const auto* text = std::get_if<std::string>(&value)) return uniqueFromText(*text);
        if (auto* bytes = std::get_if<Blob>(&value)) {
            // Shorter bytes are filled with zeros and longer ones cut, because uniqueText reads
            // exactly 16.
            bytes->resize(16);
            return uniqueText(bytes->data());
        }
        failNotAllowed(from, to);
    }
    if (const auto* blob = std::get_if<Blob>(&value)) {
        if (!to.isInteger()) failNotAllowed(from, to);
        // From here on the bytes are an ordinary integer and pass the range check below.
        value = integerFromBytes(*blob);
        // Keeps the low four bytes with their sign: FF FF FF FF is read as 4294967295 and becomes
        // -1 rather than an overflow.
        if (to.type == Type::Int) value = std::int64_t(static_cast<std::int32_t>(std::get<std::int64_t>(value)));
    }
    if (const auto* text = std::get_if<std::string>(&value)) {
        // A date becomes its days since 1900. As an integer it is rounded to the nearest day, so
        // noon counts as the next one.
        if (from.isDate())
            return to.isInteger() ? Value(checkedInteger(std::llround(daysOf(*text)), to)) : Value(checkedNumber(daysOf(*text), to));
        return to.isInteger() ? Value(integerFromText(*text, from, to)) : Value(numberFromText(*text, from, to));
    }
    if (const auto* integer = std::get_if<std::int64_t>(&value))
        return to.isInteger() ? Value(checkedInteger(*integer, to)) : Value(checkedNumber(static_cast<double>(*integer), to));
    // The other kinds have returned or failed by now, so only a double is left.
    const double number = std::get<double>(value);
    return to.isInteger() ? Value(integerFromNumber(number, from, to)) : Value(checkedNumber(number, to));
}

} // namespace engine
