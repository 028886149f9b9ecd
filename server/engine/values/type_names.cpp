/*
 * Turns the written name of a column type into a DataType and back. Both directions search
 * typeNames: typeFromText takes whichever name fits, typeName the first entry of the type, so the
 * order of the table decides which name is shown. typeText adds the size in brackets where the
 * type has one.
 */
#include "engine/values/conversions.h"
#include "engine/values/text_order.h"

#include <charconv>

namespace engine {

namespace {

struct TypeName {
    const char* name;
    Type type;
    // What the type gets when no size is written: 1 for char, 128 for sysname.
    int length;
};

// numeric stands before decimal, so a Decimal is shown as numeric whichever name it was made with.
// The names must be in lower case, because typeFromText lowers the text before it compares.
constexpr TypeName typeNames[] = {{"bit", Type::Bit, 0},
                                  {"tinyint", Type::TinyInt, 0},
                                  {"smallint", Type::SmallInt, 0},
                                  {"int", Type::Int, 0},
                                  {"bigint", Type::BigInt, 0},
                                  {"numeric", Type::Decimal, 0},
                                  {"smallmoney", Type::SmallMoney, 0},
                                  {"money", Type::Money, 0},
                                  {"real", Type::Real, 0},
                                  {"float", Type::Float, 0},
                                  {"smalldatetime", Type::SmallDateTime, 0},
                                  {"datetime", Type::DateTime, 0},
                                  {"date", Type::Date, 0},
                                  {"time", Type::Time, 0},
                                  {"char", Type::Char, 1},
                                  {"varchar", Type::VarChar, 1},
                                  {"text", Type::Text, DataType::Max},
                                  {"nchar", Type::NChar, 1},
                                  {"nvarchar", Type::NVarChar, 1},
                                  {"ntext", Type::NText, DataType::Max},
                                  {"binary", Type::Binary, 1},
                                  {"varbinary", Type::VarBinary, 1},
                                  {"image", Type::Image, DataType::Max},
                                  {"timestamp", Type::Timestamp, 8},
                                  {"uniqueidentifier", Type::UniqueIdentifier, 0},
                                  // other names for the same; the first entry of a type is its own name
                                  {"decimal", Type::Decimal, 0},
                                  {"dec", Type::Decimal, 0},
                                  {"integer", Type::Int, 0},
                                  {"character", Type::Char, 1},
                                  {"sysname", Type::NVarChar, 128},
                                  {"datetime2", Type::DateTime, 0},
                                  {"rowversion", Type::Timestamp, 8},
                                  {"double precision", Type::Float, 0},
                                  {"character varying", Type::VarChar, 1},
                                  {"varying", Type::VarChar, 1}};

} // namespace

// Gives nothing for an unknown name, or for brackets that begin with neither a number nor max.
// Text behind the ")" isn't read.
std::optional<DataType> typeFromText(std::string_view text) {
    text = trimmedText(text);
    const std::size_t open = text.find('(');
    const std::string name = lowerText(trimmedText(text.substr(0, open)));
    for (const TypeName& known : typeNames) {
        if (name != known.name) continue;
        DataType type{known.type, known.length};
        if (type.type == Type::Decimal) type.precision = 18;
        // One more than the 7 decimals of a datetime2 without brackets, as DataType keeps them.
        if (name == "datetime2") type.scale = 8;
        if (open == std::string_view::npos) return type;
        // Without a ")" the count becomes huge and substr stops at the end, so "varchar(20" still
        // gives 20. Empty brackets leave from_chars nothing to read, which is a fault.
        std::string_view inner = trimmedText(text.substr(open + 1, text.find(')') - open - 1));
        if (equalText(inner, "max")) {
            type.length = DataType::Max;
            return type;
        }
        int first = 0, second = 0;
        // Reading stops where the number ends, so "10,2" gives 10 here. The part behind the comma
        // is read on its own and stays 0 if it isn't a number. It is trimmed first, because
        // from_chars doesn't skip blanks.
        const auto [end, fault] = std::from_chars(inner.data(), inner.data() + inner.size(), first);
        if (fault != std::errc()) return std::nullopt;
        if (const std::size_t comma = inner.find(','); comma != std::string_view::npos) {
            const std::string_view rest = trimmedText(inner.substr(comma + 1));
            std::from_chars(rest.data(), rest.data() + rest.size(), second);
        }
        // A float of up to 24 becomes a Real, so float(24) changes its type and float(53) doesn't.
        // For an int and others without a size the number is dropped.
        if (type.type == Type::Decimal) {
            type.precision = first;
            type.scale = second;
        } else if (type.type == Type::DateTime || type.type == Type::Time) {
            // The added 1 keeps datetime2(0) apart from a datetime, whose scale is 0.
            type.scale = first + 1;
        } else if (type.type == Type::Float && first <= 24)
            type.type = Type::Real;
        else if (type.isText() || type.isBinary())
            type.length = first;
        return type;
    }
    return std::nullopt;
}

// Type::Unknown has no entry and so ends at the last line.
std::string typeName(Type type) {
    for (const TypeName& known : typeNames)
        if (known.type == type) return known.name;
    return "sql_variant";
}

// The table shows Type::DateTime as datetime, so the scale has to be asked first.
std::string typeName(const DataType& type) { return type.isDateTime2() ? "datetime2" : typeName(type.type); }

// Gives numeric(10,2), nvarchar(max), or time(3) for a Time of scale 4. Unlike typeName it gives
// an empty text for Unknown.
std::string typeText(const DataType& type) {
    if (type.type == Type::Unknown) return "";
    std::string text = typeName(type.type);
    if (type.type == Type::Decimal) return text + "(" + std::to_string(type.precision) + "," + std::to_string(type.scale) + ")";
    if (type.isDate() && type.scale > 0)
        return (type.isDateTime2() ? "datetime2(" : text + "(") + std::to_string(type.secondsDecimals()) + ")";
    // text, ntext and image have a length too, Max, but are written without it, and so is
    // timestamp with its 8.
    const bool sized = type.type == Type::Char || type.type == Type::VarChar || type.type == Type::NChar || type.type == Type::NVarChar ||
                       type.type == Type::Binary || type.type == Type::VarBinary;
    if (sized && type.length > 0) text += type.length == DataType::Max ? "(max)" : "(" + std::to_string(type.length) + ")";
    return text;
}

} // namespace engine
