#pragma once

#include <cstdint>
#include <string>

namespace engine {

// The column types of SQL Server, and how SQLite keeps each of them:
//   Bit ... BigInt                INTEGER
//   Decimal, Money, Float, Real   REAL, rounded to the scale when stored and when shown
//   DateTime and its kin          TEXT 'YYYY-MM-DD HH:MM:SS.mmm', always whole, so that order and equality hold
//   character types               TEXT, compared by the collation SQLSERVER (no case, no trailing blanks);
//                                 Char is stored padded
//   binary types, Timestamp       BLOB
//   UniqueIdentifier              TEXT in upper case
enum class Type : std::uint8_t {
    Unknown, // an untyped NULL or a parameter marker nothing has said anything about
    Bit,
    TinyInt,
    SmallInt,
    Int,
    BigInt,
    Decimal,
    SmallMoney,
    Money,
    Real,
    Float,
    SmallDateTime,
    DateTime,
    Date,
    Time,
    Char,
    VarChar,
    Text,
    NChar,
    NVarChar,
    NText,
    Binary,
    VarBinary,
    Image,
    Timestamp,
    UniqueIdentifier,
};

struct DataType {
    Type type = Type::Unknown;
    int length = 0;       // characters or bytes; 0 where it has no meaning, Max for (max), text and image
    int precision = 0;    // of Decimal
    int scale = 0;        // of Decimal; of Time and DateTime see below
    std::string userType; // "QORD_YESNO", "QORD_LOCKHANDLE": the name a user gave the type, or empty

    static constexpr int Max = 0x7fffffff;

    bool isText() const { return type >= Type::Char && type <= Type::NText; }
    bool isLong() const { return type == Type::Text || type == Type::NText || type == Type::Image; }
    bool isDate() const { return type >= Type::SmallDateTime && type <= Type::Time; }
    // time(n) and datetime2(n) keep n + 1 as their scale, so that 0 is what a plain time and a datetime have.
    int secondsDecimals() const { return scale > 0 ? scale - 1 : type == Type::Time ? 7 : 3; }
    bool isDateTime2() const { return type == Type::DateTime && scale > 0; }
    bool isNewerDate() const { return type == Type::Date || type == Type::Time || isDateTime2(); } // they never meet numbers
    bool isInteger() const { return type >= Type::Bit && type <= Type::BigInt; }
    bool isNumber() const { return type >= Type::Bit && type <= Type::Float; }
    bool isBinary() const { return type >= Type::Binary && type <= Type::Timestamp; }
    bool operator==(const DataType&) const = default;
};

} // namespace engine
