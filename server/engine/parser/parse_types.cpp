/*
 * Reads the name of a data type with its optional size and turns it into a DataType. type() looks
 * the name up without regard to case, then reads the numbers in parentheses, and the final switch
 * gives them their meaning for the type found. A name that is not in the table is handed back
 * through userType for the caller to resolve.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

#include <algorithm>
#include <unordered_map>

namespace engine {
namespace {

// Keys are in upper case because type() looks them up that way. Several names share a type, so
// where they differ, as with DATETIME2 and SYSNAME, type() compares the name itself again.
const std::unordered_map<std::string, Type>& typeNames() {
    static const std::unordered_map<std::string, Type> names{
        {"BIT", Type::Bit},
        {"TINYINT", Type::TinyInt},
        {"SMALLINT", Type::SmallInt},
        {"INT", Type::Int},
        {"INTEGER", Type::Int},
        {"BIGINT", Type::BigInt},
        {"DECIMAL", Type::Decimal},
        {"DEC", Type::Decimal},
        {"NUMERIC", Type::Decimal},
        {"SMALLMONEY", Type::SmallMoney},
        {"MONEY", Type::Money},
        {"REAL", Type::Real},
        {"FLOAT", Type::Float},
        {"SMALLDATETIME", Type::SmallDateTime},
        {"DATETIME", Type::DateTime},
        {"DATETIME2", Type::DateTime},
        {"DATE", Type::Date},
        {"TIME", Type::Time},
        {"CHAR", Type::Char},
        {"CHARACTER", Type::Char},
        {"VARCHAR", Type::VarChar},
        {"TEXT", Type::Text},
        {"NCHAR", Type::NChar},
        {"NVARCHAR", Type::NVarChar},
        {"NTEXT", Type::NText},
        {"SYSNAME", Type::NVarChar},
        {"BINARY", Type::Binary},
        {"VARBINARY", Type::VarBinary},
        {"IMAGE", Type::Image},
        {"TIMESTAMP", Type::Timestamp},
        {"ROWVERSION", Type::Timestamp},
        {"UNIQUEIDENTIFIER", Type::UniqueIdentifier},
    };
    return names;
}

} // namespace

DataType Parser::type(std::string& userType) {
    DataType result;
    if (accept("DOUBLE")) {
        expect("PRECISION");
        result.type = Type::Float;
        return result;
    }
    accept("NATIONAL");
    std::string name = identifier();
    if (isSymbol(".")) { // dbo.QORD_YESNO
        ++m_at;
        name = identifier();
    }
    const auto it = typeNames().find(upper(name));
    if (it == typeNames().end()) {
        // The result then holds only its defaults; for a known type userType is left untouched.
        userType = std::move(name);
        return result;
    }
    result.type = it->second;
    // VARYING is tried only after a character type, so elsewhere the word is not consumed.
    const bool varying = (result.type == Type::Char || result.type == Type::NChar) && accept("VARYING");
    if (varying) result.type = result.type == Type::Char ? Type::VarChar : Type::NVarChar;
    // -1 means that no size was given, which must differ from a written 0.
    std::int64_t first = -1, second = 0;
    bool maximum = false;
    if (isSymbol("(") && result.type != Type::Text) {
        ++m_at;
        if (accept("MAX")) {
            maximum = true;
        } else {
            first = constantInteger();
            if (acceptSymbol(",")) second = constantInteger();
        }
        expectSymbol(")");
    }
    switch (result.type) {
    case Type::Decimal:
        // DECIMAL alone gives 18 and 0. Values out of range are brought into it rather than
        // refused, and the precision is settled first because it limits the scale: DECIMAL(50, 60)
        // gives 38 and 38.
        result.precision = first < 0 ? 18 : static_cast<int>(std::clamp<std::int64_t>(first, 1, 38));
        result.scale = static_cast<int>(std::clamp<std::int64_t>(second, 0, result.precision));
        break;
    case Type::DateTime:
        // The scale holds the number of fractional digits plus one, so that zero digits can be
        // told from no scale: DATETIME2 gives 8, DATETIME2(3) gives 4 and DATETIME2(0) gives 1.
        // Plain DATETIME does not set it.
        if (equalsNoCase(name, "datetime2")) result.scale = static_cast<int>(std::clamp<std::int64_t>(first < 0 ? 7 : first, 0, 7)) + 1;
        break;
    case Type::Time:
        // Also digits plus one: TIME(3) gives 4. TIME and TIME(7) both leave the scale at its
        // default.
        if (first >= 0 && first < 7) result.scale = static_cast<int>(first) + 1;
        break;
    case Type::Float:
        // FLOAT(24) becomes Real, while FLOAT(25) and a plain FLOAT stay Float.
        if (first > 0 && first <= 24) result.type = Type::Real;
        break;
    case Type::Char:
    case Type::VarChar:
    case Type::NChar:
    case Type::NVarChar:
    case Type::Binary:
    case Type::VarBinary:
        if (first == 0 || first > 8000)
            throw failure(131, "The size (" + std::to_string(first) + ") given to the type '" + name +
                                   "' exceeds the maximum allowed for any data type (8000).");
        // A length of 0 means that none was given, which is free for this use because a written 0
        // has just been refused. SYSNAME alone gets 128.
        result.length = maximum ? DataType::Max : first < 0 ? (equalsNoCase(name, "sysname") ? 128 : 0) : static_cast<int>(first);
        break;
    case Type::Text:
    case Type::NText:
    case Type::Image: result.length = DataType::Max; break;
    case Type::Timestamp: result.length = 8; break;
    default: break;
    }
    return result;
}

} // namespace engine
