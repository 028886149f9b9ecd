#pragma once

#include "engine/functions/session_facts.h"
#include "engine/values/conversions.h"

#include <cstdint>
#include <sqlite3.h>
#include <string_view>

// What the files of functions share: reading arguments, giving results, and errors that keep their number.

namespace engine {

using Call = void (*)(sqlite3_context*, int, sqlite3_value**);

struct Function {
    const char* name;
    int arguments; // -1: any number
    Call call;
    bool constant = true; // the same arguments give the same result
};

void failCall(sqlite3_context* context, const Message& message);

// Wraps a function so that it answers NULL for a NULL argument and hands its errors on.
template <Call function>
void strict(sqlite3_context* context, int count, sqlite3_value** values) {
    for (int i = 0; i < count; ++i)
        if (sqlite3_value_type(values[i]) == SQLITE_NULL) return;
    try {
        function(context, count, values);
    } catch (const Error& error) {
        failCall(context, error.message);
    }
}

template <Call function>
void lenient(sqlite3_context* context, int count, sqlite3_value** values) {
    try {
        function(context, count, values);
    } catch (const Error& error) {
        failCall(context, error.message);
    }
}

inline SessionFacts& factsOf(sqlite3_context* context) { return *static_cast<SessionFacts*>(sqlite3_user_data(context)); }

inline std::string_view textOf(sqlite3_value* value) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(value));
    return text ? std::string_view(text, static_cast<std::size_t>(sqlite3_value_bytes(value))) : std::string_view();
}

std::int64_t integerOf(sqlite3_value* value); // a text must hold a number
double numberOf(sqlite3_value* value);
Value valueOf(sqlite3_value* value);

inline void give(sqlite3_context* context, std::string_view text) {
    sqlite3_result_text64(context, text.data() ? text.data() : "", text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}
inline void give(sqlite3_context* context, std::int64_t value) { sqlite3_result_int64(context, value); }
inline void give(sqlite3_context* context, int value) { sqlite3_result_int64(context, value); }
inline void give(sqlite3_context* context, double value) { sqlite3_result_double(context, value); }
void give(sqlite3_context* context, const Value& value);

void addFunctions(sqlite3* database, SessionFacts& facts, const Function* functions, std::size_t count);
void addTextFunctions(sqlite3* database, SessionFacts& facts);
void addDateFunctions(sqlite3* database, SessionFacts& facts);
void addNumberFunctions(sqlite3* database, SessionFacts& facts);
void addSessionFunctions(sqlite3* database, SessionFacts& facts);

} // namespace engine
