#pragma once

#include "engine/engine.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Values from one type into another, and types as texts.

namespace engine {

// "varchar(15)", "decimal(10,2)", "numeric", "int", "text"; no user types. Nothing for an unknown name.
std::optional<DataType> typeFromText(std::string_view text);
std::string typeText(const DataType& type); // the opposite, in lower case
std::string typeName(Type type);            // "varchar", "numeric" for Decimal
std::string typeName(const DataType& type); // also "datetime2"

enum class Conversion : std::uint8_t {
    Cast,  // CAST and CONVERT: a text that is too long is cut
    Store, // into a column: a text that is too long is an error (8152)
};

// CONVERT and every implicit conversion: the value in the form in which SQLite keeps type `to`. Throws Error 245, 241, 242,
// 8114, 8115, 529 ... `style` below 0 is the type's own.
Value convert(Value value, const DataType& from, const DataType& to, int style = -1, Conversion = Conversion::Cast);

// A Decimal, Money, Float or Real as the driver shows it: money "12.5000", decimal(9,2) "3.10", float "0.1".
std::string_view showNumber(double value, const DataType& type, char (&buffer)[64]);
// A date or time as the driver shows it: a date without its time, a smalldatetime without milliseconds.
std::string showDate(std::string_view stored, const DataType& type);

double roundedTo(double value, int decimals); // halves away from zero, as decimal arithmetic has it

DataType typeOfValue(const Value& value); // for a value of which nothing else is known
std::string textIn(const Value& value);   // empty for what is no text

std::string hexText(std::string_view bytes); // "0AFF"
int hexDigit(char c);                        // -1 for what is none

} // namespace engine
