/*
 * Carries values between the server's types and the C types of an ODBC program. Going out,
 * writeColumn deals with NULL itself, sends texts and bytes through writeBytes, which can hand
 * them over in pieces, and sends values of fixed size through a conversion to writeFixed. What
 * happened comes back as an Outcome. Going in, readValue copies the program's data into an engine
 * value and casts it to the wanted type, throwing when that fails. A Progress holds how far one
 * value has been read, so each new value needs a fresh one.
 */
#include "driver/values.h"

#include "driver/sql_types.h"
#include "driver/texts.h"
#include "engine/values/conversions.h"
#include "engine/values/moment.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace driver {

using engine::DataType;
using engine::Rows;
using engine::Type;

namespace {

// Being noreturn, it lets readValue end in a refusal without a value to return.
[[noreturn]] void refuse(const char* state, const char* text) { throw engine::Error({0, 16, 1, state, text}); }

void tell(const Buffer& buffer, SQLLEN length) {
    if (buffer.length) *buffer.length = length;
    // A program may give the same address for both. Then the length must stay, and a 0 would wipe
    // it out.
    if (buffer.indicator && buffer.indicator != buffer.length) *buffer.indicator = 0;
}

// Copies bytes, from where the last piece ended; `end` is the size of the terminator.
Outcome writeBytes(std::string_view value, const Buffer& buffer, Progress* progress, std::size_t end) {
    // With room 5 and a terminator of 1, a text of 10 bytes comes in pieces of 4, 4 and 2. The
    // lengths told are 10, 6 and 2: what was left before each piece. The fourth call gives NoMore.
    if (progress) {
        if (progress->done) return Outcome::NoMore;
        value.remove_prefix(progress->offset);
    }
    tell(buffer, static_cast<SQLLEN>(value.size()));
    const auto room = static_cast<std::size_t>(std::max<SQLLEN>(buffer.room, 0));
    // The offset does not move here, so the next call starts at the same place with a real buffer.
    if (!buffer.data || room < end || room == 0) // only the length is asked for
        return value.empty() ? Outcome::Whole : Outcome::Cut;
    // Leaves space for the terminator, so the memset below stays within the room.
    std::size_t fits = std::min(value.size(), room - end);
    if (fits < value.size()) {
        // An odd room would cut a UTF-16 unit in two: room 7 leaves 5 bytes behind the terminator,
        // of which 4 are used.
        if (end == sizeof(SQLWCHAR))
            fits &= ~std::size_t(1);
        else if (end && !progress) // a bound column gets no further piece, so no half character either
            fits = wholeCharacters(value, fits);
    }
    auto* const to = static_cast<char*>(buffer.data);
    std::memcpy(to, value.data(), fits);
    std::memset(to + fits, 0, end);
    if (progress) {
        progress->offset += fits;
        // Set along with the last piece, so an empty text too is given once, with length 0, before
        // NoMore.
        progress->done = fits == value.size();
    }
    return fits < value.size() ? Outcome::Cut : Outcome::Whole;
}

// Does not look at buffer.room: the program's buffer must hold a whole T. memcpy serves because
// the address need not be aligned for T.
template <class T>
Outcome writeFixed(const T& value, const Buffer& buffer) {
    if (buffer.data) std::memcpy(buffer.data, &value, sizeof value);
    tell(buffer, sizeof value);
    return Outcome::Whole;
}

// Holds the value in whole or in real, as isWhole says; neither counts unless outcome is Whole.
struct Number {
    Outcome outcome = Outcome::Whole;
    std::int64_t whole = 0;
    double real = 0;
    bool isWhole = true;
};

// Reads a column as a number. Integers stay exact, other number types come as double, and texts
// are parsed.
Number numberIn(const Rows& rows, int column, const DataType& type) {
    if (type.isInteger()) return {Outcome::Whole, rows.integer(column), 0, true};
    if (type.isNumber()) return {Outcome::Whole, 0, rows.number(column), false};
    if (type.isBinary() || type.isDate()) return {Outcome::Impossible};
    const std::string_view text = engine::trimmedText(rows.text(column));
    Number number;
    const char* const end = text.data() + text.size();
    // Tried as a whole number first, so that large integers keep all their digits. "1.5", or a
    // number too long for 64 bits, goes on to the double; "12abc" fails both, as each must use up
    // the whole text.
    if (const auto read = std::from_chars(text.data(), end, number.whole); read.ec == std::errc() && read.ptr == end) return number;
    number.isWhole = false;
    const auto read = std::from_chars(text.data(), end, number.real);
    if (read.ec != std::errc() || read.ptr != end) number.outcome = Outcome::NotANumber;
    return number;
}

template <class T>
Outcome writeInteger(const Number& number, const Buffer& buffer) {
    if (number.outcome != Outcome::Whole) return number.outcome;
    Outcome outcome = Outcome::Whole;
    std::int64_t whole = number.whole;
    if (!number.isWhole) {
        // Casting a double beyond 64 bits is undefined, so the limit lies just under 2^63. Written
        // with !, the test also catches NaN, which compares false with everything.
        if (!(std::fabs(number.real) < 9.2e18)) return Outcome::TooLarge;
        whole = static_cast<std::int64_t>(number.real);
        // The fraction is dropped and not rounded up: 3.7 is written as 3 and reported.
        if (static_cast<double>(whole) != number.real) outcome = Outcome::Rounded;
    }
    // Compared as 64-bit integers before the cast: 300 for an 8-bit target is refused and nothing
    // is written. For unsigned 64 bits only negative values can fail.
    if constexpr (sizeof(T) < 8) {
        if (whole < std::int64_t(std::numeric_limits<T>::min()) || whole > std::int64_t(std::numeric_limits<T>::max()))
            return Outcome::TooLarge;
    } else if (std::is_unsigned_v<T> && whole < 0)
        return Outcome::TooLarge;
    writeFixed(static_cast<T>(whole), buffer);
    return outcome;
}

// Builds the ODBC numeric from the text and not from a double, so no digit is lost: "-12.50" gives
// the value 1250, scale 2 and sign 0, where 0 means negative.
Outcome writeNumeric(std::string_view text, const Buffer& buffer) {
    SQL_NUMERIC_STRUCT numeric{};
    numeric.precision = 38;
    numeric.sign = 1;
    unsigned __int128 value = 0;
    bool behindPoint = false, any = false;
    for (const char c : engine::trimmedText(text)) {
        if (c == '-' && !any)
            numeric.sign = 0;
        else if (c == '.')
            behindPoint = true;
        else if (c >= '0' && c <= '9') {
            value = value * 10 + static_cast<unsigned>(c - '0');
            // The bool adds 1 for each digit behind the point and 0 before it.
            numeric.scale = static_cast<SQLSCHAR>(numeric.scale + behindPoint);
            any = true;
        } else
            return Outcome::NotANumber;
    }
    // The value is stored with its lowest byte first: 1250 becomes E2 04 and then zeros.
    for (auto& byte : numeric.val) {
        byte = static_cast<SQLCHAR>(value & 0xFF);
        value >>= 8;
    }
    return writeFixed(numeric, buffer);
}

Outcome writeMoment(const Rows& rows, int column, const DataType& type, const Buffer& buffer) {
    if (type.isNumber() || type.isBinary()) return Outcome::Impossible;
    engine::Moment moment;
    if (engine::readMoment(rows.text(column), moment) != engine::DateFault::None) return Outcome::NotANumber;
    const engine::CalendarDate date = engine::dateOf(moment);
    // Milliseconds since midnight: 49,530,250 splits into 13 hours, 45 minutes, 30 seconds and 250
    // milliseconds.
    const auto time = static_cast<unsigned>(moment.timeOfDay());
    const auto hour = static_cast<SQLUSMALLINT>(time / 3'600'000), minute = static_cast<SQLUSMALLINT>(time / 60'000 % 60),
               second = static_cast<SQLUSMALLINT>(time / 1000 % 60);
    const auto year = static_cast<SQLSMALLINT>(date.year);
    const auto month = static_cast<SQLUSMALLINT>(date.month), day = static_cast<SQLUSMALLINT>(date.day);
    switch (buffer.type) {
    case SQL_C_DATE:
    // The date is written even when a time of day is lost; Rounded tells the program so.
    case SQL_C_TYPE_DATE: writeFixed(SQL_DATE_STRUCT{year, month, day}, buffer); return time ? Outcome::Rounded : Outcome::Whole;
    case SQL_C_TIME:
    case SQL_C_TYPE_TIME: writeFixed(SQL_TIME_STRUCT{hour, minute, second}, buffer); return time % 1000 ? Outcome::Rounded : Outcome::Whole;
    // The fraction of a timestamp counts billionths of a second: 250 milliseconds become
    // 250,000,000.
    default: return writeFixed(SQL_TIMESTAMP_STRUCT{year, month, day, hour, minute, second, time % 1000 * 1'000'000}, buffer);
    }
}

// The engine's cast does the parsing and throws engine::Error on a text that is no identifier; the
// SQL_C_GUID case relies on that.
std::string uniqueBytes(std::string_view text) {
    const auto blob = std::get<engine::Blob>(
        engine::convert(std::string(text), {Type::UniqueIdentifier}, {Type::Binary, 16}, -1, engine::Conversion::Cast));
    return {blob.begin(), blob.end()};
}

// The bytes a program gets when it asks for binary data from a column that is not binary: numbers
// in the machine's own layout and the width of their type, so an int gives 4 bytes. Types not
// listed, such as decimals and dates, give their text.
std::string nativeBytes(const Rows& rows, int column, const DataType& type) {
    const auto raw = [](const auto& value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
    switch (type.type) {
    case Type::Bit:
    case Type::TinyInt: return raw(static_cast<std::uint8_t>(rows.integer(column)));
    case Type::SmallInt: return raw(static_cast<std::int16_t>(rows.integer(column)));
    case Type::Int: return raw(static_cast<std::int32_t>(rows.integer(column)));
    case Type::BigInt: return raw(rows.integer(column));
    case Type::Float: return raw(rows.number(column));
    case Type::Real: return raw(static_cast<float>(rows.number(column)));
    case Type::UniqueIdentifier: return uniqueBytes(rows.text(column));
    default: return std::string(rows.text(column));
    }
}

// Texts in a form that must be made first are made once, however many pieces the program reads.
template <class Make>
Outcome writeMade(const Buffer& buffer, Progress* progress, std::size_t end, Make make) {
    // Without a Progress the value is made and written in one go. With one it is kept in changed,
    // so that the offset of later pieces points into the same bytes.
    if (!progress) return writeBytes(make(), buffer, nullptr, end);
    if (!progress->made) {
        progress->changed = make();
        progress->made = true;
    }
    return writeBytes(progress->changed, buffer, progress, end);
}

} // namespace

// Writes one column of the current row into the program's buffer. Without a Progress each call
// writes the value from its start; with one, calls go on where the last ended and give NoMore
// after the end.
Outcome writeColumn(const Rows& rows, int column, const DataType& type, const Buffer& buffer, Progress* progress) {
    if (rows.isNull(column)) {
        if (progress && progress->done) return Outcome::NoMore;
        if (progress) progress->done = true;
        // NULL can be told only through the indicator, or the length in its place; with neither
        // there is nowhere to say it.
        if (!buffer.indicator && !buffer.length) return Outcome::NoIndicator;
        *(buffer.indicator ? buffer.indicator : buffer.length) = SQL_NULL_DATA;
        return Outcome::Whole;
    }
    switch (buffer.type) {
    case SQL_C_CHAR:
        if (type.isBinary()) return writeMade(buffer, progress, 1, [&] { return engine::hexText(rows.bytes(column)); });
        return writeBytes(rows.text(column), buffer, progress, 1);
    case SQL_C_WCHAR:
        return writeMade(buffer, progress, sizeof(SQLWCHAR), [&] {
            // The view on the hex text lasts only to the end of this statement, so toWide has to
            // read it here.
            const std::u16string wide = toWide(type.isBinary() ? std::string_view(engine::hexText(rows.bytes(column))) : rows.text(column));
            // Kept as raw bytes, because writeBytes counts its offset and lengths in bytes: "ab"
            // makes 4.
            return std::string(reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(char16_t));
        });
    case SQL_C_BINARY:
        if (type.isBinary()) return writeBytes(rows.bytes(column), buffer, progress, 0);
        return writeMade(buffer, progress, 0, [&] { return nativeBytes(rows, column, type); });
    default: break;
    }
    // The types below have a fixed size and come in one piece. Done is set before converting, so a
    // second call gives NoMore even when the first failed.
    if (progress) {
        if (progress->done) return Outcome::NoMore;
        progress->done = true;
    }
    switch (buffer.type) {
    case SQL_C_LONG:
    case SQL_C_SLONG: return writeInteger<SQLINTEGER>(numberIn(rows, column, type), buffer);
    case SQL_C_ULONG: return writeInteger<SQLUINTEGER>(numberIn(rows, column, type), buffer);
    case SQL_C_SHORT:
    case SQL_C_SSHORT: return writeInteger<SQLSMALLINT>(numberIn(rows, column, type), buffer);
    case SQL_C_USHORT: return writeInteger<SQLUSMALLINT>(numberIn(rows, column, type), buffer);
    case SQL_C_TINYINT:
        // The plain tinyint of C leaves its sign open. For the server's tinyint it is taken as
        // unsigned, so 200 fits; from other columns it is signed, and 200 is too large.
        if (type.type == Type::TinyInt) return writeInteger<std::uint8_t>(numberIn(rows, column, type), buffer);
        [[fallthrough]];
    case SQL_C_STINYINT: return writeInteger<std::int8_t>(numberIn(rows, column, type), buffer);
    case SQL_C_UTINYINT: return writeInteger<std::uint8_t>(numberIn(rows, column, type), buffer);
    case SQL_C_SBIGINT: return writeInteger<std::int64_t>(numberIn(rows, column, type), buffer);
    case SQL_C_UBIGINT: return writeInteger<std::uint64_t>(numberIn(rows, column, type), buffer);
    case SQL_C_BIT: {
        const Number number = numberIn(rows, column, type);
        if (number.outcome != Outcome::Whole) return number.outcome;
        // Any value but zero counts as 1, so 0.5 does too.
        return writeFixed(static_cast<std::uint8_t>(number.isWhole ? number.whole != 0 : number.real != 0), buffer);
    }
    case SQL_C_DOUBLE:
    case SQL_C_FLOAT: {
        const Number number = numberIn(rows, column, type);
        if (number.outcome != Outcome::Whole) return number.outcome;
        const double real = number.isWhole ? static_cast<double>(number.whole) : number.real;
        return buffer.type == SQL_C_DOUBLE ? writeFixed(real, buffer) : writeFixed(static_cast<float>(real), buffer);
    }
    case SQL_C_NUMERIC: return type.isBinary() || type.isDate() ? Outcome::Impossible : writeNumeric(rows.text(column), buffer);
    case SQL_C_DATE:
    case SQL_C_TIME:
    case SQL_C_TIMESTAMP:
    case SQL_C_TYPE_DATE:
    case SQL_C_TYPE_TIME:
    case SQL_C_TYPE_TIMESTAMP: return writeMoment(rows, column, type, buffer);
    case SQL_C_GUID: {
        // Texts are let through, as they may spell an identifier; uniqueBytes finds out by trying.
        if (type.type != Type::UniqueIdentifier && !type.isText()) return Outcome::Impossible;
        try {
            SQLGUID guid;
            std::memcpy(&guid, uniqueBytes(rows.text(column)).data(), sizeof guid);
            return writeFixed(guid, buffer);
        } catch (const engine::Error&) { // another text
            return Outcome::NotANumber;
        }
    }
    default: return Outcome::Impossible;
    }
}

// 0 stands for types without a fixed size, such as texts and bytes, and for types not known.
std::size_t sizeOfType(SQLSMALLINT cType) {
    switch (cType) {
    case SQL_C_BIT:
    case SQL_C_TINYINT:
    case SQL_C_STINYINT:
    case SQL_C_UTINYINT: return 1;
    case SQL_C_SHORT:
    case SQL_C_SSHORT:
    case SQL_C_USHORT: return 2;
    case SQL_C_LONG:
    case SQL_C_SLONG:
    case SQL_C_ULONG:
    case SQL_C_FLOAT: return 4;
    case SQL_C_SBIGINT:
    case SQL_C_UBIGINT:
    case SQL_C_DOUBLE: return 8;
    case SQL_C_DATE:
    case SQL_C_TYPE_DATE: return sizeof(SQL_DATE_STRUCT);
    case SQL_C_TIME:
    case SQL_C_TYPE_TIME: return sizeof(SQL_TIME_STRUCT);
    case SQL_C_TIMESTAMP:
    case SQL_C_TYPE_TIMESTAMP: return sizeof(SQL_TIMESTAMP_STRUCT);
    case SQL_C_NUMERIC: return sizeof(SQL_NUMERIC_STRUCT);
    case SQL_C_GUID: return sizeof(SQLGUID);
    default: return 0;
    }
}

// Turns a parameter from the program into an engine value of the server's type. Each case first
// reads the C data as the server type closest to it; stored then casts that to the type wanted, so
// the rules of conversion stay in the engine.
engine::Value readValue(SQLSMALLINT cType, const void* data, SQLLEN length, const DataType& type) {
    const auto stored = [&](engine::Value value, const DataType& from) {
        return engine::convert(std::move(value), from, type, -1, engine::Conversion::Cast);
    };
    // The argument serves only to name T. Its bytes are copied because the program's address may
    // not be aligned.
    const auto fixed = [&]<class T>(T) {
        T value;
        std::memcpy(&value, data, sizeof value);
        return value;
    };
    // Dates take the way through the engine's stored text. A date that does not exist, such as
    // month 13, is refused with state 22007.
    const auto moment = [&](int year, int month, int day, std::int64_t time) {
        const auto made = engine::momentOf(year, month, day, time);
        if (!made) refuse("22007", "Invalid datetime format");
        return stored(engine::storedText(*made), {Type::DateTime});
    };
    const auto timeOf = [](unsigned hour, unsigned minute, unsigned second) { return ((hour * 60LL + minute) * 60 + second) * 1000; };
    switch (cType) {
    case SQL_C_CHAR: return stored(textFrom(static_cast<const SQLCHAR*>(data), length), {Type::VarChar});
    // ODBC gives the length in bytes, textFrom wants units. A negative length is passed on whole,
    // as it means that the text ends at its terminator.
    case SQL_C_WCHAR: return stored(textFrom(static_cast<const SQLWCHAR*>(data), length < 0 ? length : length / 2), {Type::NVarChar});
    case SQL_C_BINARY: {
        const auto* bytes = static_cast<const std::uint8_t*>(data);
        // A negative length makes an empty value, where it would otherwise put the end before the
        // start.
        return stored(engine::Blob(bytes, bytes + std::max<SQLLEN>(length, 0)), {Type::VarBinary});
    }
    case SQL_C_BIT: return stored(std::int64_t(fixed(std::uint8_t()) != 0), {Type::Bit});
    case SQL_C_TINYINT:
    // Smallint, since the server's tinyint cannot hold negative values. The unsigned types below
    // likewise take the next wider type: 65535 needs an int, and 4,294,967,295 a bigint.
    case SQL_C_STINYINT: return stored(std::int64_t(fixed(std::int8_t())), {Type::SmallInt});
    case SQL_C_UTINYINT: return stored(std::int64_t(fixed(std::uint8_t())), {Type::TinyInt});
    case SQL_C_SHORT:
    case SQL_C_SSHORT: return stored(std::int64_t(fixed(std::int16_t())), {Type::SmallInt});
    case SQL_C_USHORT: return stored(std::int64_t(fixed(std::uint16_t())), {Type::Int});
    case SQL_C_LONG:
    case SQL_C_SLONG: return stored(std::int64_t(fixed(std::int32_t())), {Type::Int});
    case SQL_C_ULONG: return stored(std::int64_t(fixed(std::uint32_t())), {Type::BigInt});
    case SQL_C_SBIGINT:
    case SQL_C_UBIGINT: return stored(fixed(std::int64_t()), {Type::BigInt});
    case SQL_C_FLOAT: return stored(double(fixed(float())), {Type::Real});
    case SQL_C_DOUBLE: return stored(fixed(double()), {Type::Float});
    case SQL_C_DATE:
    case SQL_C_TYPE_DATE: {
        const auto date = fixed(SQL_DATE_STRUCT());
        return moment(date.year, date.month, date.day, 0);
    }
    case SQL_C_TIME:
    case SQL_C_TYPE_TIME: {
        const auto time = fixed(SQL_TIME_STRUCT());
        // A time alone has no day, so it is set on 1 January 1900.
        return moment(1900, 1, 1, timeOf(time.hour, time.minute, time.second));
    }
    case SQL_C_TIMESTAMP:
    case SQL_C_TYPE_TIMESTAMP: {
        const auto stamp = fixed(SQL_TIMESTAMP_STRUCT());
        // Billionths become milliseconds, and the rest is dropped: 123,456,789 gives 123.
        return moment(stamp.year, stamp.month, stamp.day, timeOf(stamp.hour, stamp.minute, stamp.second) + stamp.fraction / 1'000'000);
    }
    case SQL_C_NUMERIC: {
        const auto numeric = fixed(SQL_NUMERIC_STRUCT());
        double value = 0;
        // The highest byte comes last, so the loop runs backwards: E2 04 gives 4 * 256 + 226 =
        // 1250, and scale 2 makes it 12.5.
        for (int i = SQL_MAX_NUMERIC_LEN - 1; i >= 0; --i) value = value * 256 + numeric.val[i];
        value /= std::pow(10.0, numeric.scale);
        return stored(numeric.sign ? value : -value, {Type::Float});
    }
    case SQL_C_GUID: {
        const auto* bytes = static_cast<const std::uint8_t*>(data);
        // Always takes 16 bytes, whatever the length says. They become an identifier first, and
        // only then the type wanted.
        return stored(
            engine::convert(engine::Blob(bytes, bytes + 16), {Type::Binary, 16}, {Type::UniqueIdentifier}, -1, engine::Conversion::Cast),
            {Type::UniqueIdentifier});
    }
    default: refuse("HY003", "Invalid application buffer type");
    }
}

} // namespace driver
