#pragma once

#include "engine/engine.h"
#include "engine/types.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// What functions.h needs of conversions inside: types as texts, and storing beside casting.

namespace engine {

// "varchar(15)", "decimal(10,2)", "numeric", "int", "text"; no user types. Nothing for an unknown name.
std::optional<DataType> typeFromText(std::string_view text);
std::string typeText(const DataType& type); // the opposite, in lower case
std::string typeName(Type type);            // "varchar", "numeric" for Decimal

enum class Conversion : std::uint8_t {
    Cast,  // CAST and CONVERT: a text that is too long is cut
    Store, // into a column: a text that is too long is an error (8152)
};

// The value in the form in which SQLite keeps type `to`. Throws Error. `style` below 0 is the type's own.
Value convert(Value value, const DataType& from, const DataType& to, int style = -1, Conversion = Conversion::Cast);

double roundedTo(double value, int decimals); // halves away from zero, as decimal arithmetic has it

} // namespace engine
