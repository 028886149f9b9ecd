/*
 * Decides which type results when two types meet and which conversions are refused, and packs a
 * type into a number. commonType and arithmeticType rank their operands with precedenceOf and
 * bring exact numbers into decimal form with asDecimal; decimal then keeps the result within 38
 * digits. commonType also runs checkImplicit from the lower type to the higher one, so it can
 * throw.
 */
#include "engine/values/type_rules.h"

#include "engine/errors.h"
#include "engine/values/conversions.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

// How an integer or money takes part in decimal arithmetic.
DataType asDecimal(const DataType& type) {
    // Whole numbers get the digits their largest value needs, 5 for a smallint. The default serves
    // int and, when called from arithmeticType, also character operands, which count as 10 digits
    // without decimals.
    DataType result;
    result.type = Type::Decimal;
    switch (type.type) {
    case Type::Decimal: return type;
    case Type::Bit: result.precision = 1; break;
    case Type::TinyInt: result.precision = 3; break;
    case Type::SmallInt: result.precision = 5; break;
    case Type::BigInt: result.precision = 19; break;
    case Type::SmallMoney:
        result.precision = 10;
        result.scale = 4;
        break;
    case Type::Money:
        result.precision = 19;
        result.scale = 4;
        break;
    default: result.precision = 10; break;
    }
    return result;
}

// Beyond 38 digits the decimals give way to the whole part, but not below 6 unless there were
// fewer. (39,21) has 18 whole digits and becomes (38,20); (77,20) has 57 and becomes (38,6).
DataType decimal(int precision, int scale) {
    if (precision > 38) {
        const int whole = precision - scale;
        scale = std::min(scale, std::max(38 - whole, std::min(scale, 6)));
        precision = 38;
    }
    return {.type = Type::Decimal, .precision = precision, .scale = scale};
}

} // namespace

// Bits 0 to 4 hold the type, 5 to 10 the precision, 11 to 16 the scale and the rest the length:
// numeric(10,2) is 6 + 320 + 4096 = 4422. The type goes in as its number in the enum, so
// reordering the enum changes what packed numbers mean. Precision and scale must stay below 64, or
// they run into the next field.
std::int64_t packType(const DataType& type) {
    return static_cast<std::int64_t>(type.type) | static_cast<std::int64_t>(type.precision) << 5 |
           static_cast<std::int64_t>(type.scale) << 11 | static_cast<std::int64_t>(type.length) << 17;
}

DataType unpackType(std::int64_t packed) {
    DataType result;
    result.type = static_cast<Type>(packed & 31);
    result.precision = static_cast<int>(packed >> 5 & 63);
    result.scale = static_cast<int>(packed >> 11 & 63);
    result.length = static_cast<int>(packed >> 17);
    return result;
}

// The place in the list is the rank. A type left out of it would get the size of the list and
// outrank the others.
int precedenceOf(Type type) {
    static constexpr std::array order{
        Type::Unknown,       Type::Binary,           Type::VarBinary, Type::Char,  Type::VarChar, Type::NChar,
        Type::NVarChar,      Type::UniqueIdentifier, Type::Timestamp, Type::Image, Type::Text,    Type::NText,
        Type::Bit,           Type::TinyInt,          Type::SmallInt,  Type::Int,   Type::BigInt,  Type::SmallMoney,
        Type::Money,         Type::Decimal,          Type::Real,      Type::Float, Type::Time,    Type::Date,
        Type::SmallDateTime, Type::DateTime};
    return static_cast<int>(std::ranges::find(order, type) - order.begin());
}

static bool neverMeet(const DataType& a, const DataType& b) {
    return (a.isNewerDate() && b.isNumber()) || (a.isNumber() && b.isNewerDate());
}

void checkImplicit(const DataType& from, const DataType& to) {
    // Asked first, because a date going to a number fits the rule below as well: date to int gives
    // 206, datetime to int gives 257.
    if (neverMeet(from, to)) throw failure(206, "Operand type clash: " + typeName(from) + " is incompatible with " + typeName(to));
    const bool isMoney = from.type == Type::Money || from.type == Type::SmallMoney;
    if ((isMoney && to.isText()) || (from.isDate() && to.isNumber()) ||
        (from.isText() && (to.type == Type::Binary || to.type == Type::VarBinary)))
        throw failure(257, "Implicit conversion from data type " + typeName(from) + " to " + typeName(to) +
                               " is not allowed. Use the CONVERT function to run this query.");
}

void checkExplicit(const DataType& from, const DataType& to) {
    if (neverMeet(from, to))
        throw failure(529, "Explicit conversion from data type " + typeName(from) + " to " + typeName(to) + " is not allowed.");
}

DataType commonType(const DataType& a, const DataType& b) {
    if (a.type == Type::Unknown) return b;
    if (b.type == Type::Unknown) return a;
    if (a.type == Type::Decimal || b.type == Type::Decimal) {
        // Only exact numbers are joined by their digits; beside a real or float the code goes on
        // below, where that type wins. int and numeric(10,2) count as (10,0) and (10,2), which
        // makes 10 whole digits and 2 decimals: (12,2).
        if (precedenceOf(a.type) <= precedenceOf(Type::Decimal) && precedenceOf(b.type) <= precedenceOf(Type::Decimal) && a.isNumber() &&
            b.isNumber()) {
            const DataType x = asDecimal(a), y = asDecimal(b);
            const int scale = std::max(x.scale, y.scale);
            return decimal(std::max(x.precision - x.scale, y.precision - y.scale) + scale, scale);
        }
    }
    const bool isFirst = precedenceOf(a.type) >= precedenceOf(b.type);
    checkImplicit(isFirst ? b : a, isFirst ? a : b);
    DataType result = isFirst ? a : b;
    if ((a.isText() && b.isText()) || (a.isBinary() && b.isBinary())) {
        result.length = std::max(a.length, b.length);
        // Values of different lengths can't share a padded type: char(5) and char(10) make
        // varchar(10).
        if (a.length != b.length && (result.type == Type::Char || result.type == Type::NChar))
            result.type = result.type == Type::Char ? Type::VarChar : Type::NVarChar;
    }
    if (a.type == b.type && a.isDate()) result.scale = a.secondsDecimals() > b.secondsDecimals() || b.scale == 0 ? a.scale : b.scale;
    if (a.userType != b.userType) result.userType.clear();
    return result;
}

DataType arithmeticType(char operation, const DataType& a, const DataType& b) {
    // Copies, because the result of a calculation must not carry a user's type name.
    DataType left = a, right = b;
    left.userType.clear();
    right.userType.clear();
    if (left.type == Type::Unknown) return right.type == Type::Unknown ? DataType{Type::Int} : right;
    if (right.type == Type::Unknown) return left;
    const DataType& higher = precedenceOf(left.type) >= precedenceOf(right.type) ? left : right;
    if (higher.type != Type::Decimal) {
        if (higher.type == Type::Bit) return {Type::Int};
        return higher;
    }
    // With (10,2) and (5,1), * gives (16,3), % gives (6,2), and + and - give (11,2), where the
    // extra digit is for the carry.
    const DataType x = asDecimal(left), y = asDecimal(right);
    switch (operation) {
    case '*': return decimal(x.precision + y.precision + 1, x.scale + y.scale);
    case '/': {
        // (18,2) / (18,2) has the scale 2 + 18 + 1 = 21 and 16 + 2 + 21 = 39 digits, which decimal
        // brings down to (38,20).
        const int scale = std::max(6, x.scale + y.precision + 1);
        return decimal(x.precision - x.scale + y.scale + scale, scale);
    }
    case '%':
        return decimal(std::min(x.precision - x.scale, y.precision - y.scale) + std::max(x.scale, y.scale), std::max(x.scale, y.scale));
    default: {
        const int scale = std::max(x.scale, y.scale);
        return decimal(std::max(x.precision - x.scale, y.precision - y.scale) + scale + 1, scale);
    }
    }
}

} // namespace engine
