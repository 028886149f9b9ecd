/*
 * Hooks T-SQL conversion, LIKE and text order into SQLite, and carries values and errors between
 * the two. A call comes in with SQLite values, which valueOf, integerOf or numberOf turn into C++
 * ones; the result goes back through give, and setting none leaves SQL NULL. An error leaves as
 * one marked text written by errorText and is taken apart again by functionError, so these two
 * must agree on the layout. registerFunctions sets up the collation and this table, then calls the
 * date, number, text and session groups, which share one SessionFacts by address.
 */
#include "engine/functions/functions.h"
#include "engine/errors.h"

#include "engine/functions/function_support.h"
#include "engine/values/text_order.h"

#include <charconv>
#include <memory>

namespace engine {

namespace {

// Starts an error text made by errorText. functionError searches for this byte, so words that
// stand before it do no harm, and a text without it is taken as an error from elsewhere.
constexpr char errorMark = '\x01';

// SQLite gives lengths in bytes and no promise of a closing zero, so both texts are passed on as
// views with their lengths.
int compareForSqlite(void*, int lengthA, const void* a, int lengthB, const void* b) {
    return compareText({static_cast<const char*>(a), static_cast<std::size_t>(lengthA)},
                       {static_cast<const char*>(b), static_cast<std::size_t>(lengthB)});
}

struct Types {
    DataType to, from;
};

// The types are the same texts at each row, so they are read once.
const Types& typesOf(sqlite3_context* context, sqlite3_value** values, Types& own) {
    // Both types are kept under argument 0. SQLite may drop kept data whenever it likes, so a miss
    // here is normal and only means reading the texts again.
    if (const auto* known = static_cast<const Types*>(sqlite3_get_auxdata(context, 0))) return *known;
    const auto to = typeFromText(textOf(values[0]));
    // Only the target has to be readable. A source type that can't be read becomes a default
    // DataType and raises nothing.
    if (!to) throw failure(243, "Type " + std::string(textOf(values[0])) + " is not a defined system type.");
    own = {*to, typeFromText(textOf(values[1])).value_or(DataType{})};
    if (own.to.length == 1 && textOf(values[0]).find('(') == std::string_view::npos)
        own.to.length = 30; // what CAST takes where a declaration takes 1
    // The kept object is a copy, and own is what gets returned: SQLite may free the copy even
    // inside sqlite3_set_auxdata, so a reference to it could already be dead. After release()
    // SQLite owns it and deletes it through the lambda.
    auto kept = std::make_unique<Types>(own);
    sqlite3_set_auxdata(context, 0, kept.release(), [](void* types) { delete static_cast<Types*>(types); });
    return own;
}

// Spares a call of convert where the value would come out unchanged. Answering true wrongly would
// skip a length or range check, so doubtful cases must give false.
bool staysAsItIs(const DataType& to, const DataType& from, sqlite3_value* value, int style) {
    const int type = sqlite3_value_type(value);
    // The length is compared in bytes, which are never fewer than the characters: ten letters é
    // are 20 bytes and go to convert for a varchar(10), though they may fit. A length of 0 or less
    // sets no limit here. Char and nchar have a fixed length and are left to convert.
    if (type == SQLITE_TEXT && to.isText() && !from.isDate())
        return to.type != Type::Char && to.type != Type::NChar && (to.length <= 0 || sqlite3_value_bytes(value) <= to.length);
    // The comparison with Type::Int depends on the order of the enumerators in Type. A bigint on
    // its way to int is not passed through, since it may be too large.
    if (type == SQLITE_INTEGER)
        return (to.type == Type::Int && from.isInteger() && from.type <= Type::Int) || (to.type == Type::BigInt && from.isInteger());
    return type == SQLITE_TEXT && style < 0 && to.type == Type::DateTime && from.type == Type::DateTime && from.scale == to.scale;
}

template <Conversion conversion>
void convertValue(sqlite3_context* context, int count, sqlite3_value** values) {
    // Returning without a result gives NULL, before the type texts are even looked at.
    if (sqlite3_value_type(values[2]) == SQLITE_NULL) return;
    Types own;
    const Types& types = typesOf(context, values, own);
    // -1 stands for no style given, which staysAsItIs tells apart from a real style such as 0.
    const int style = count > 3 ? sqlite3_value_int(values[3]) : -1;
    if (staysAsItIs(types.to, types.from, values[2], style)) return sqlite3_result_value(context, values[2]);
    // With ansiWarnings off, a store follows the rules of a cast instead of its own.
    const bool cuts = conversion == Conversion::Store && !factsOf(context).ansiWarnings;
    give(context, convert(valueOf(values[2]), types.from, types.to, style, cuts ? Conversion::Cast : conversion));
}

// Without a third argument, or with an empty one, escape stays 0. Of a longer mark only the first
// character is read.
void like(sqlite3_context* context, int count, sqlite3_value** values) { // x LIKE y arrives as like(y, x)
    char32_t escape = 0;
    if (count > 2) {
        const std::string_view mark = textOf(values[2]);
        if (!mark.empty()) {
            const char* at = mark.data();
            escape = nextCharacter(at, at + mark.size());
        }
    }
    give(context, static_cast<int>(likeText(textOf(values[1]), textOf(values[0]), escape)));
}

// What fits a pattern lies between these two in the server's order of texts.
void likeFrom(sqlite3_context* context, int, sqlite3_value** values) {
    // The prefix ends before the first wildcard: 'ab%c' gives 'ab' and byte 1 here, and 'ab' and
    // U+10FFFF, the highest code point, in likeTo. A pattern without wildcards is taken whole, and
    // one that starts with a wildcard leaves the added character alone.
    const std::string_view pattern = textOf(values[0]);
    give(context, std::string_view(std::string(pattern.substr(0, pattern.find_first_of("%_["))) + '\x01'));
}
void likeTo(sqlite3_context* context, int, sqlite3_value** values) {
    const std::string_view pattern = textOf(values[0]);
    give(context, std::string_view(std::string(pattern.substr(0, pattern.find_first_of("%_["))) + "\xF4\x8F\xBF\xBF"));
}

} // namespace

// Layout: mark, number, space, severity, space, state, space, text. The state must have five
// characters, because functionError cuts it out by position.
std::string errorText(const Message& message) {
    return errorMark + std::to_string(message.number) + ' ' + std::to_string(message.severity) + ' ' + message.sqlState + ' ' +
           message.text;
}

void failCall(sqlite3_context* context, const Message& message) {
    const std::string text = errorText(message);
    // SQLite copies the message, so the local string may go when this returns.
    sqlite3_result_error(context, text.data(), static_cast<int>(text.size()));
}

std::optional<Message> functionError(std::string_view text) {
    const std::size_t start = text.find(errorMark);
    if (start == std::string_view::npos) return std::nullopt;
    text.remove_prefix(start + 1);
    Message message;
    const char* const end = text.data() + text.size();
    auto read = std::from_chars(text.data(), end, message.number);
    if (read.ec != std::errc() || read.ptr == end) return std::nullopt;
    read = std::from_chars(read.ptr + 1, end, message.severity);
    // Seven characters must follow the severity: a space, five of state and a space. In '8134 16
    // 22012 Divide' the pointer stands after 16, the state starts one further on and the text
    // seven further on, at 'Divide'.
    if (read.ec != std::errc() || end - read.ptr < 7) return std::nullopt;
    message.sqlState.assign(read.ptr + 1, 5);
    message.text.assign(read.ptr + 7, end);
    return message;
}

// Blobs and texts go through convert, so an unreadable text meets its rules and not SQLite's habit
// of reading it as 0. A float loses its fraction, so 2.9 gives 2, and NULL gives 0.
std::int64_t integerOf(sqlite3_value* value) {
    if (sqlite3_value_type(value) == SQLITE_BLOB) return std::get<std::int64_t>(convert(valueOf(value), {Type::VarBinary}, {Type::Int}));
    if (sqlite3_value_type(value) == SQLITE_TEXT)
        return std::get<std::int64_t>(convert(std::string(textOf(value)), {Type::VarChar}, {Type::BigInt}));
    return sqlite3_value_int64(value);
}

double numberOf(sqlite3_value* value) {
    if (sqlite3_value_type(value) == SQLITE_TEXT)
        return std::get<double>(convert(std::string(textOf(value)), {Type::VarChar}, {Type::Float}));
    if (sqlite3_value_type(value) == SQLITE_BLOB) return static_cast<double>(integerOf(value));
    return sqlite3_value_double(value);
}

Value valueOf(sqlite3_value* value) {
    switch (sqlite3_value_type(value)) {
    case SQLITE_INTEGER: return sqlite3_value_int64(value);
    case SQLITE_FLOAT: return sqlite3_value_double(value);
    case SQLITE_TEXT: return std::string(textOf(value));
    case SQLITE_BLOB: {
        // For a blob of no bytes SQLite returns a null pointer and the length 0, which makes an
        // empty Blob.
        const auto* bytes = static_cast<const std::uint8_t*>(sqlite3_value_blob(value));
        return Blob(bytes, bytes + sqlite3_value_bytes(value));
    }
    default: return {};
    }
}

// A Value that holds none of these four kinds sets nothing, and SQLite then returns NULL.
void give(sqlite3_context* context, const Value& value) {
    if (const auto* integer = std::get_if<std::int64_t>(&value))
        sqlite3_result_int64(context, *integer);
    else if (const auto* number = std::get_if<double>(&value))
        sqlite3_result_double(context, *number);
    else if (const auto* text = std::get_if<std::string>(&value))
        give(context, std::string_view(*text));
    else if (const auto* blob = std::get_if<Blob>(&value))
        sqlite3_result_blob64(context, blob->empty() ? reinterpret_cast<const std::uint8_t*>("") : blob->data(), blob->size(),
                              SQLITE_TRANSIENT);
}

// The address of facts becomes the user data of each function, so facts must live as long as the
// connection can call them. SQLITE_DETERMINISTIC lets SQLite compute a call with constant
// arguments once, so a function whose answer changes between calls must have constant set to
// false.
void addFunctions(sqlite3* database, SessionFacts& facts, const Function* functions, std::size_t count) {
    for (const Function* function = functions; function != functions + count; ++function)
        sqlite3_create_function_v2(database, function->name, function->arguments,
                                   SQLITE_UTF8 | SQLITE_INNOCUOUS | (function->constant ? SQLITE_DETERMINISTIC : 0), &facts, function->call,
                                   nullptr, nullptr, nullptr);
}

void registerFunctions(sqlite3* database, SessionFacts& facts) {
    sqlite3_create_collation_v2(database, "SQLSERVER", SQLITE_UTF8, nullptr, compareForSqlite, nullptr);
    // Each count of arguments is an entry of its own. Registering like with 2 and 3 arguments also
    // replaces what SQLite's LIKE operator runs, without and with ESCAPE.
    static constexpr Function functions[] = {
        {"convert", 3, lenient<convertValue<Conversion::Cast>>},
        {"convert", 4, lenient<convertValue<Conversion::Cast>>},
        {"store", 3, lenient<convertValue<Conversion::Store>>},
        {"like", 2, strict<like>},
        {"like", 3, strict<like>},
        {"like_from", 1, strict<likeFrom>},
        {"like_to", 1, strict<likeTo>},
    };
    addFunctions(database, facts, functions, std::size(functions));
    addTextFunctions(database, facts);
    addDateFunctions(database, facts);
    addNumberFunctions(database, facts);
    addSessionFunctions(database, facts);
}

} // namespace engine
