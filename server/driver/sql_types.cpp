/*
 * Translates between the server's types and the numbers and sizes of ODBC. factsOf describes a
 * server type for the program, typeFromSql goes the other way for a type that the program names,
 * and the small functions below adapt a type number to the ODBC version, to the verbose form or to
 * the C type used by default. They share no state, and each answer depends on the arguments alone.
 */
#include "driver/sql_types.h"

#include "engine/values/conversions.h"

#include <algorithm>

namespace driver {

using engine::DataType;
using engine::Type;

// The lambdas fill the facts: number sets the sizes, and text, bytes and moment work theirs out
// and pass them to it. Only text and bytes set a prefix themselves.
TypeFacts factsOf(const DataType& type) {
    TypeFacts facts;
    const auto number = [&](SQLSMALLINT sqlType, SQLULEN size, SQLLEN display, SQLLEN bytes, SQLSMALLINT digits = 0) {
        facts.sqlType = sqlType;
        facts.size = size;
        facts.displaySize = display;
        facts.bytes = bytes;
        facts.digits = digits;
    };
    const auto text = [&](SQLSMALLINT sqlType, SQLSMALLINT longType, int width) {
        const bool isLong = type.length == DataType::Max;
        // Width is the bytes of one character: nvarchar(50) has size 50 and octet length 100. The
        // longest length is divided by the width, so that the bytes come to no more than Max.
        const int length = isLong ? DataType::Max / width : std::max(type.length, 1);
        number(isLong ? longType : sqlType, static_cast<SQLULEN>(length), length, SQLLEN(length) * width);
        facts.prefix = facts.suffix = "'";
    };
    const auto bytes = [&](SQLSMALLINT sqlType) {
        const bool isLong = type.length == DataType::Max;
        const int length = std::max(type.length, 1);
        // Shown as hex, each byte takes two characters: varbinary(8) has size 8 and display size
        // 16. The 0x is not counted.
        number(isLong ? SQL_LONGVARBINARY : sqlType, static_cast<SQLULEN>(length), isLong ? length : length * 2L, length);
        facts.prefix = "0x";
    };
    const auto moment = [&](SQLSMALLINT sqlType, int seconds, SQLLEN size) {
        // The point counts only when decimals follow: 19 characters up to the seconds and 3
        // decimals make 19 + 1 + 3 = 23.
        const int decimals = type.secondsDecimals(), length = seconds + (decimals ? decimals + 1 : 0);
        number(sqlType, static_cast<SQLULEN>(length), length, size, static_cast<SQLSMALLINT>(decimals));
    };
    switch (type.type) {
    case Type::Bit: number(SQL_BIT, 1, 1, 1); break;
    // No sign to show, so the display size equals the digits; the signed types below take one
    // more, as smallint with 5 and 6.
    case Type::TinyInt: number(SQL_TINYINT, 3, 3, 1); break;
    case Type::SmallInt: number(SQL_SMALLINT, 5, 6, 2); break;
    case Type::Int: number(SQL_INTEGER, 10, 11, 4); break;
    case Type::BigInt: number(SQL_BIGINT, 19, 20, 8); break;
    case Type::Decimal:
        // The two more characters are the sign and the decimal point: decimal(10,2) is shown in at
        // most 12. The money types below count the same way, with a fixed scale of 4.
        number(SQL_DECIMAL, static_cast<SQLULEN>(type.precision), type.precision + 2, type.precision + 2,
               static_cast<SQLSMALLINT>(type.scale));
        break;
    case Type::SmallMoney: number(SQL_DECIMAL, 10, 12, 12, 4); break;
    case Type::Money: number(SQL_DECIMAL, 19, 21, 21, 4); break;
    case Type::Real: number(SQL_REAL, 7, 14, 4); break;
    case Type::Float: number(SQL_FLOAT, 15, 24, 8); break;
    case Type::SmallDateTime: number(SQL_TYPE_TIMESTAMP, 19, 19, 16); break;
    case Type::DateTime: moment(SQL_TYPE_TIMESTAMP, 19, 16); break;
    case Type::Date: number(SQL_TYPE_DATE, 10, 10, 6); break;
    case Type::Time: moment(SQL_TYPE_TIME, 8, 6); break;
    // A type not known is described as varchar here, and gets that name below too.
    case Type::Unknown:
    case Type::VarChar: text(SQL_VARCHAR, SQL_LONGVARCHAR, 1); break;
    case Type::Char: text(SQL_CHAR, SQL_LONGVARCHAR, 1); break;
    case Type::Text: text(SQL_LONGVARCHAR, SQL_LONGVARCHAR, 1); break;
    case Type::NChar: text(SQL_WCHAR, SQL_WLONGVARCHAR, 2); break;
    case Type::NVarChar: text(SQL_WVARCHAR, SQL_WLONGVARCHAR, 2); break;
    case Type::NText: text(SQL_WLONGVARCHAR, SQL_WLONGVARCHAR, 2); break;
    case Type::Binary:
    case Type::Timestamp: bytes(SQL_BINARY); break;
    case Type::VarBinary: bytes(SQL_VARBINARY); break;
    case Type::Image: bytes(SQL_LONGVARBINARY); break;
    case Type::UniqueIdentifier:
        number(SQL_GUID, 36, 36, 16);
        facts.prefix = facts.suffix = "'";
        break;
    }
    // Must follow the switch, as number and moment leave the prefix and suffix empty.
    if (type.isDate()) facts.prefix = facts.suffix = "'";
    facts.name = !type.userType.empty() ? type.userType : type.type == Type::Unknown ? "varchar" : engine::typeName(type.type);
    return facts;
}

// Gives the server type for a parameter or cast that the program describes by ODBC number, size
// and digits. Numbers not listed end up as varchar.
DataType typeFromSql(SQLSMALLINT sqlType, SQLULEN size, SQLSMALLINT digits) {
    // Size 0 means that the program gave none. It and sizes above 8000 take the unlimited length,
    // so that no text is cut.
    const int length = size == 0 || size > 8000 ? DataType::Max : static_cast<int>(size);
    switch (sqlType) {
    case SQL_BIT: return {Type::Bit};
    case SQL_TINYINT: return {Type::TinyInt};
    case SQL_SMALLINT: return {Type::SmallInt};
    case SQL_INTEGER: return {Type::Int};
    case SQL_BIGINT: return {Type::BigInt};
    case SQL_DECIMAL:
    // The precision is held to 38, the most a decimal can have: size 50 gives 38, and so does size
    // 0.
    case SQL_NUMERIC: return {Type::Decimal, 0, size ? static_cast<int>(std::min<SQLULEN>(size, 38)) : 38, digits};
    case SQL_REAL: return {Type::Real};
    case SQL_FLOAT:
    case SQL_DOUBLE: return {Type::Float};
    case SQL_DATE:
    case SQL_TYPE_DATE: return {Type::Date};
    case SQL_TIME:
    case SQL_TYPE_TIME: return {Type::Time};
    case SQL_TIMESTAMP:
    case SQL_TYPE_TIMESTAMP: return {Type::DateTime};
    case SQL_BINARY:
    case SQL_VARBINARY: return {Type::VarBinary, length};
    case SQL_LONGVARBINARY: return {Type::Image, DataType::Max};
    case SQL_GUID: return {Type::UniqueIdentifier};
    case SQL_LONGVARCHAR: return {Type::Text, DataType::Max};
    case SQL_WLONGVARCHAR: return {Type::NText, DataType::Max};
    // The fixed-length type becomes nvarchar, which does not fill a short text up with blanks.
    // SQL_CHAR goes to varchar in the default case in the same way.
    case SQL_WCHAR:
    case SQL_WVARCHAR: return {Type::NVarChar, length};
    default: return {Type::VarChar, length};
    }
}

// ODBC 3 descriptors keep a general type beside the exact one; all three date and time types share
// SQL_DATETIME there.
SQLSMALLINT verboseType(SQLSMALLINT sqlType) {
    return sqlType == SQL_TYPE_DATE || sqlType == SQL_TYPE_TIME || sqlType == SQL_TYPE_TIMESTAMP ? SQLSMALLINT(SQL_DATETIME) : sqlType;
}

// Expects ODBC 3 numbers, as factsOf gives them, and changes only the three dates: SQL_TYPE_DATE
// becomes SQL_DATE for an ODBC 2 program.
SQLSMALLINT typeForVersion(SQLSMALLINT sqlType, SQLINTEGER odbcVersion) {
    if (odbcVersion != SQL_OV_ODBC2) return sqlType;
    switch (sqlType) {
    case SQL_TYPE_DATE: return SQL_DATE;
    case SQL_TYPE_TIME: return SQL_TIME;
    case SQL_TYPE_TIMESTAMP: return SQL_TIMESTAMP;
    default: return sqlType;
    }
}

SQLSMALLINT defaultCType(SQLSMALLINT sqlType) {
    switch (sqlType) {
    case SQL_BIT: return SQL_C_BIT;
    // Unsigned, because the server's tinyint runs from 0 to 255; isUnsigned agrees.
    case SQL_TINYINT: return SQL_C_UTINYINT;
    case SQL_SMALLINT: return SQL_C_SSHORT;
    case SQL_INTEGER: return SQL_C_SLONG;
    case SQL_BIGINT: return SQL_C_SBIGINT;
    case SQL_REAL: return SQL_C_FLOAT;
    case SQL_FLOAT:
    case SQL_DOUBLE: return SQL_C_DOUBLE;
    case SQL_DATE:
    case SQL_TYPE_DATE: return SQL_C_TYPE_DATE;
    case SQL_TIME:
    case SQL_TYPE_TIME: return SQL_C_TYPE_TIME;
    case SQL_TIMESTAMP:
    case SQL_TYPE_TIMESTAMP: return SQL_C_TYPE_TIMESTAMP;
    case SQL_BINARY:
    case SQL_VARBINARY:
    case SQL_LONGVARBINARY: return SQL_C_BINARY;
    case SQL_GUID: return SQL_C_GUID;
    case SQL_WCHAR:
    case SQL_WVARCHAR:
    case SQL_WLONGVARCHAR: return SQL_C_WCHAR;
    // Decimals come here too and travel as text, which keeps all their digits.
    default: return SQL_C_CHAR;
    }
}

// ODBC wants types that are no numbers reported as unsigned as well.
bool isUnsigned(const DataType& type) { return !type.isNumber() || type.type == Type::Bit || type.type == Type::TinyInt; }

} // namespace driver
