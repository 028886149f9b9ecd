/*
 * Registers with SQLite the functions that let a running statement read and change the state of
 * its session: variables, cursors, locks, caught errors and keys put aside. Others give values the
 * behaviour of SQL Server, such as overflow checks, cut decimals, joined strings and variance.
 * Each is registered with the session's address as its user data, so the connection must be open
 * before registerSessionFunctions runs, and the session must outlive the functions. Scalar
 * functions go through the strict or lenient wrapper and report errors by throwing; aggregates are
 * handed to SQLite as they are and report through failCall. The values of the @@ names come from
 * the same session, but by a plain method that SQLite doesn't call.
 */
#include "engine/session/session_functions.h"

#include "engine/errors.h"
#include "engine/functions/function_support.h"
#include "engine/functions/functions.h"
#include "engine/session/session.h"
#include "engine/values/conversions.h"

#include <sqlite3.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <utility>

namespace engine {
namespace {

// The result of arithmetic in whole numbers; the second value is the type's size in bits.
void whole(sqlite3_context* context, int, sqlite3_value** values) {
    const std::int64_t value = sqlite3_value_int64(values[0]);
    const int bits = sqlite3_value_int(values[1]);
    // For signed types, shifting away all but the sign bit must leave the same as the full sign.
    // With 16 bits, 40000 >> 15 is 1 while 40000 >> 63 is 0, so it doesn't fit; -32768 gives -1
    // both times and does. The 8-bit type is unsigned and needs its own range.
    const bool fits = sqlite3_value_type(values[0]) != SQLITE_FLOAT && // SQLite's way out when a number grows too large
                      (bits == 64 || (bits == 8 ? value >= 0 && value <= 255 : value >> (bits - 1) == value >> 63));
    if (fits) {
        sqlite3_result_int64(context, value);
    } else if (sessionOf(context).facts.ansiWarnings) {
        // With the warnings off this branch is passed over and no result is set, which SQLite
        // takes as NULL.
        const char* type = bits == 64 ? "bigint" : bits == 32 ? "int" : bits == 16 ? "smallint" : "tinyint";
        throw failure(8115, std::string("Arithmetic overflow error converting expression to data type ") + type + ".");
    }
}

// Division of money and decimals leaves off what does not fit; a hair above allows for binary fractions.
void cutMoney(sqlite3_context* context, int, sqlite3_value** values) {
    const double factor = std::pow(10.0, sqlite3_value_int(values[1]));
    const double value = sqlite3_value_double(values[0]) * factor;
    // 0.29 with two digits becomes 28.999999999999996 after scaling, and trunc alone would make
    // 0.28 of it. The hair of about 1e-7 lifts it over 29, so that 0.29 comes back. It takes the
    // sign of the value, so negative numbers are also moved away from zero, and it grows with the
    // value but stays at 0.01 at most, so that a real fraction isn't rounded up.
    sqlite3_result_double(context, std::trunc(value + std::copysign(std::min(std::abs(value) * 1e-15 + 1e-7, 0.01), value)) / factor);
}

// The arguments are the target type, the source type, the value and, in the form with four, a
// style; -1 stands for no style.
void tryConvert(sqlite3_context* context, int count, sqlite3_value** values) {
    const auto to = typeFromText(textOf(values[0]));
    const auto from = typeFromText(textOf(values[1]));
    // Only an Error of the conversion turns into NULL; other exceptions go on to the wrapper.
    try {
        give(context, convert(valueOf(values[2]), from.value_or(DataType{}), to.value_or(DataType{}),
                              count > 3 ? sqlite3_value_int(values[3]) : -1));
    } catch (const Error&) {
        sqlite3_result_null(context);
    }
}

// The counter is one for all sessions of the process, hence atomic.
void nextVersion(sqlite3_context* context, int, sqlite3_value**) {
    static std::atomic<std::uint64_t> last{0};
    const auto now = static_cast<std::uint64_t>(
        std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::system_clock::now().time_since_epoch()).count());
    std::uint64_t before = last.load(), next = 0;
    // Takes the clock, or one more than the last number where the clock hasn't moved on or was set
    // back: after 100, a clock at 90 gives 101. When another thread was quicker, the exchange
    // fails and loads its number into before, so next must be worked out anew in each round.
    do next = std::max(now, before + 1);
    while (!last.compare_exchange_weak(before, next));
    std::uint8_t bytes[8];
    // The highest byte goes first, because SQLite compares blobs byte by byte and the versions
    // must sort like their numbers.
    for (int i = 0; i < 8; ++i) bytes[i] = static_cast<std::uint8_t>(next >> (56 - 8 * i));
    sqlite3_result_blob(context, bytes, sizeof bytes, SQLITE_TRANSIENT);
}

// Reads from the innermost frame. It is registered as not constant, since assign_variable may
// change the variable between two rows of the same statement.
void currentValue(sqlite3_context* context, int, sqlite3_value** values) {
    give(context, sessionOf(context).frames.back()->variables.at(sqlite3_value_int(values[0])));
}

// Stores the third argument in the variable and hands back the second unchanged, so the assignment
// can sit inside an expression without altering its value.
void assignVariable(sqlite3_context* context, int, sqlite3_value** values) {
    sessionOf(context).frames.back()->variables.at(sqlite3_value_int(values[0])) = valueOf(values[2]);
    sqlite3_result_value(context, values[1]);
}

// A key that waits until all rows of its statement have left theirs. Its place is held by bytes that no row has.
constexpr std::string_view aside = "key aside ";

// The place holds the index of the key: when three keys are already aside, the next one gets "key
// aside 3". It is given as a blob, not as text, because keyAside looks at blobs only. The list
// must stay as it is until all places are exchanged for their keys again.
void putAside(sqlite3_context* context, int, sqlite3_value** values) {
    std::vector<Value>& keys = sessionOf(context).keysAside;
    const std::string place = std::string(aside) + std::to_string(keys.size());
    keys.push_back(valueOf(values[0]));
    sqlite3_result_blob64(context, place.data(), place.size(), SQLITE_TRANSIENT);
}

void isAside(sqlite3_context* context, int, sqlite3_value** values) {
    sqlite3_result_int(context, keyAside(sessionOf(context), valueOf(values[0])) != nullptr);
}

// To be called only for a value of which is_aside says 1, since keyAside gives null for others.
void fromAside(sqlite3_context* context, int, sqlite3_value** values) { give(context, *keyAside(sessionOf(context), valueOf(values[0]))); }

// WHERE CURRENT OF: the row of the table on which the cursor stands.
void currentRow(sqlite3_context* context, int, sqlite3_value** values) {
    // The checks go from the cursor to its position to its table, so each failure gets its own
    // error number, and the row is read only when all three have passed.
    const Cursor* const cursor = sessionOf(context).cursor(std::string(textOf(values[0])));
    if (!cursor) throw failure(16916, "A cursor with the name '" + std::string(textOf(values[0])) + "' does not exist.");
    if (!cursor->isOnRow()) throw failure(16931, "There are no rows in the current fetch buffer.");
    if (!cursor->base || !equalsNoCase(cursor->base->name, textOf(values[1]))) throw failure(16929, "The cursor is READ ONLY.");
    // The row's key lies just behind the columns of the cursor: with three columns, 0 to 2 are its
    // own and 3 is the key.
    cursor->rows->give(context, static_cast<std::size_t>(cursor->at), cursor->columns.size());
}

void cursorStatus(sqlite3_context* context, int, sqlite3_value** values) {
    const Cursor* const cursor = sessionOf(context).cursor(lower(textOf(values[1])));
    // -3 means no such cursor, -1 closed, 0 open without rows and 1 open with rows.
    sqlite3_result_int(context, !cursor ? -3 : !cursor->open ? -1 : cursor->rows->size() > 0);
}

void isUpdated(sqlite3_context* context, int, sqlite3_value** values) {
    const ServerSession& session = sessionOf(context);
    // Outside a trigger there are no changes to ask about, and the result stays NULL.
    if (!session.changes) return;
    const std::vector<std::string>& updated = session.changes->updated;
    sqlite3_result_int(context,
                       std::ranges::any_of(updated, [&](const std::string& name) { return equalsNoCase(name, textOf(values[0])); }));
}

// A sub-query that stands for a value may have one row only.
void onlyOneStep(sqlite3_context* context, int, sqlite3_value** values) {
    // SQLite clears this memory before the first row of a group, so a null pointer means that no
    // row has come yet. A row whose value is NULL still gets a copy that isn't null, so a second
    // row after it is refused too. The copy is needed because an argument lives only as long as
    // the call.
    auto** kept = static_cast<sqlite3_value**>(sqlite3_aggregate_context(context, sizeof(sqlite3_value*)));
    if (*kept) {
        // The first value stays where it is; SQLite calls onlyOneEnd after an error as well, and
        // that frees it.
        failCall(context, failure(512, "Subquery returned more than 1 value. This is not permitted when the subquery "
                                       "follows =, !=, <, <= , >, >= or when the subquery is used as an expression.")
                              .message);
        return;
    }
    *kept = sqlite3_value_dup(values[0]);
}

// Without any row there is no memory, and the sub-query's value is NULL.
void onlyOneEnd(sqlite3_context* context) {
    auto** kept = static_cast<sqlite3_value**>(sqlite3_aggregate_context(context, 0));
    if (!kept || !*kept) return;
    sqlite3_result_value(context, *kept);
    sqlite3_value_free(*kept);
    *kept = nullptr;
}

// One text with its sort keys, the most important key first.
struct JoinedRow {
    std::string text;
    std::vector<Value> keys;
};

// Collects a whole group, since the order is known only when all rows are there. The entry i of
// descending belongs to the entry i of each row's keys.
struct JoinedRows {
    std::vector<JoinedRow> rows;
    std::vector<bool> descending;
    std::string separator;
    std::size_t most = 0; // characters; 0: any number
};

// After the text, the separator and the limit come pairs of a sort key and its direction. With
// five arguments there is one key, at 3, and its direction at 4. NULL texts are left out together
// with their separator; if nothing else comes, the result is NULL.
void joinStep(sqlite3_context* context, int count, sqlite3_value** values) {
    if (sqlite3_value_type(values[0]) == SQLITE_NULL) return;
    // Only a pointer lies in SQLite's memory, which is released without running destructors;
    // joinEnd deletes the object.
    auto** kept = static_cast<JoinedRows**>(sqlite3_aggregate_context(context, sizeof(JoinedRows*)));
    // The separator, the limit and the directions are taken from the first row that counts and
    // hold for the whole group.
    if (!*kept) {
        *kept = new JoinedRows;
        (*kept)->separator = textOf(values[1]);
        (*kept)->most = static_cast<std::size_t>(sqlite3_value_int(values[2]));
        for (int i = 4; i < count; i += 2) (*kept)->descending.push_back(sqlite3_value_int(values[i]));
    }
    JoinedRow& row = (*kept)->rows.emplace_back();
    row.text = textOf(values[0]);
    for (int i = 3; i < count; i += 2) row.keys.push_back(valueOf(values[i]));
}

void joinEnd(sqlite3_context* context) {
    auto** kept = static_cast<JoinedRows**>(sqlite3_aggregate_context(context, 0));
    if (!kept || !*kept) return;
    // Owned from here on, so the rows are freed on every way out, also when the limit is exceeded.
    const std::unique_ptr<JoinedRows> all(std::exchange(*kept, nullptr));
    // Stable, so that rows with equal keys, or with no keys at all, stay in the order in which
    // they came.
    std::ranges::stable_sort(all->rows, [&](const JoinedRow& a, const JoinedRow& b) {
        // The first key that differs decides. For a descending key the answer is turned round: a
        // smaller value, with order below 0, then doesn't come first.
        for (std::size_t i = 0; i < a.keys.size(); ++i)
            if (const int order = compareValues(a.keys[i], b.keys[i])) return (order < 0) != all->descending[i];
        return false;
    });
    std::string text;
    for (const JoinedRow& row : all->rows) text += (&row == all->rows.data() ? "" : all->separator) + row.text;
    if (all->most && text.size() > all->most)
        return failCall(context, failure(9829, "STRING_AGG aggregation result exceeded the limit of 8000 bytes. Use "
                                               "LOB types to avoid result truncation.")
                                     .message);
    give(context, std::string_view(text));
}

// A value as FOR XML writes it: <name>value</name>, or the text alone when it has no name.
void xmlElement(sqlite3_context* context, int, sqlite3_value** values) {
    std::string text;
    // Goes by single characters, so the & of an entity just written isn't escaped again. A
    // carriage return becomes an entity because XML readers turn a bare one into a line feed.
    for (const char c : textOf(values[1])) {
        if (c == '&')
            text += "&amp;";
        else if (c == '<')
            text += "&lt;";
        else if (c == '>')
            text += "&gt;";
        else if (c == '\r')
            text += "&#x0D;";
        else
            text += c;
    }
    if (const std::string name(textOf(values[0])); !name.empty()) text = "<" + name + ">" + text + "</" + name + ">";
    give(context, std::string_view(text));
}

// Takes the depth of the row that a recursive row comes from. With a limit of 100, depth 99 gives
// 100, and the next step throws; a limit of 0 means none.
void oneDeeper(sqlite3_context* context, int, sqlite3_value** values) {
    const int depth = sqlite3_value_int(values[0]) + 1, most = sqlite3_value_int(values[1]);
    if (most > 0 && depth > most)
        throw failure(530, "The statement terminated. The maximum recursion " + std::to_string(most) +
                               " has been exhausted before statement completion.");
    sqlite3_result_int(context, depth);
}

// Must stay plain data for which all zeros is a valid start, since SQLite provides the memory
// cleared and no constructor runs. The last field is the sum of the squared distances from the
// mean.
struct Spread {
    std::int64_t count;
    double mean, squares;
};

void spreadStep(sqlite3_context* context, int, sqlite3_value** values) {
    if (sqlite3_value_type(values[0]) == SQLITE_NULL) return;
    auto* spread = static_cast<Spread*>(sqlite3_aggregate_context(context, sizeof(Spread)));
    const double value = sqlite3_value_double(values[0]);
    // Keeps the mean up to date row by row, so no values need to be stored and no large squares
    // are subtracted from each other. For 2 and 4: the mean goes to 2, then 3, and squares to 0,
    // then 2 * (4 - 3) = 2. The last factor must use the new mean, so the order of these lines
    // matters.
    const double before = value - spread->mean;
    spread->mean += before / static_cast<double>(++spread->count);
    spread->squares += before * (value - spread->mean);
}

// For the values 2 and 4, with squares at 2, the sample variance is 2 / 1 = 2 and that of the
// population 2 / 2 = 1. A single row has no sample variance: its divisor is 0 and the result stays
// NULL, as it does for no rows.
template <bool population, bool root>
void spreadEnd(sqlite3_context* context) {
    const auto* spread = static_cast<Spread*>(sqlite3_aggregate_context(context, 0));
    const std::int64_t divisor = spread ? spread->count - (population ? 0 : 1) : 0;
    if (divisor <= 0) return;
    const double variance = spread->squares / static_cast<double>(divisor);
    sqlite3_result_double(context, root ? std::sqrt(variance) : variance);
}

// One function for each field of the message, chosen at compile time. The last entry is that of
// the innermost CATCH block; outside of one the list is empty and the result is NULL.
template <auto field>
void caught(sqlite3_context* context, int, sqlite3_value**) {
    const ServerSession& session = sessionOf(context);
    if (session.caught.empty()) return;
    const auto& value = session.caught.back().*field;
    // Numbers and texts take different calls, so the branch is chosen by the field's type. An
    // empty procedure name gives NULL, while other texts are given even when empty.
    if constexpr (std::is_same_v<decltype(value), const int&>)
        sqlite3_result_int(context, value);
    else if (field != &Message::procedure || !value.empty())
        give(context, std::string_view(value));
}

void transactionState(sqlite3_context* context, int, sqlite3_value**) {
    const ServerSession& session = sessionOf(context);
    // A doomed transaction is still open, so it is asked about only after it's clear that there is
    // one.
    sqlite3_result_int(context, !session.inTransaction() ? 0 : session.doomed ? -1 : 1);
}

void heldMode(sqlite3_context* context, int, sqlite3_value** values) {
    const auto mode = sessionOf(context).locks->modeOf(lockName(textOf(values[0]), textOf(values[1])), lockOwner(textOf(values[2])));
    using enum NamedLocks::Mode;
    give(context, std::string_view(mode == None ? "NoLock" : mode == Shared ? "Shared" : "Exclusive"));
}

// Asks the locks in the file, which are known by name alone, so the owner has no part in the
// answer. A lock that this session holds itself doesn't count as being in the way.
void isLockFree(sqlite3_context* context, int, sqlite3_value** values) {
    lockOwner(textOf(values[3]));
    give(context, int{sessionOf(context).file->isFree(lockName(textOf(values[0]), textOf(values[1])), lockMode(textOf(values[2])))});
}

void rowCountBig(sqlite3_context* context, int, sqlite3_value**) { sqlite3_result_int64(context, sessionOf(context).facts.rowCount); }

} // namespace

// A constant function may be worked out once and reused by SQLite for the same arguments, so
// whatever reads changing session state must be listed with false. Being innocuous, the functions
// may also be used within views and triggers.
void addSessionFunctions(ServerSession& session, const Function* functions, std::size_t count) {
    for (const Function* function = functions; function != functions + count; ++function)
        sqlite3_create_function_v2(session.db, function->name, function->arguments,
                                   SQLITE_UTF8 | SQLITE_INNOCUOUS | (function->constant ? SQLITE_DETERMINISTIC : 0), &session,
                                   function->call, nullptr, nullptr, nullptr);
}

// Gives null for values that are not a place. The pointer leads into the session's list and holds
// only until another key is put aside, which may move the entries.
const Value* keyAside(const ServerSession& session, const Value& place) {
    const auto* bytes = std::get_if<Blob>(&place);
    if (!bytes) return nullptr;
    const std::string_view text(reinterpret_cast<const char*>(bytes->data()), bytes->size());
    return text.starts_with(aside) ? &session.keysAside.at(std::stoul(std::string(text.substr(aside.size())))) : nullptr;
}

// A name may be listed once for each number of arguments, as try_convert is; SQLite picks the
// entry by the count in the call.
void registerSessionFunctions(ServerSession& session) {
    static constexpr Function functions[] = {
        {"whole", 2, strict<whole>},
        {"cut_money", 2, strict<cutMoney>},
        {"try_convert", 3, strict<tryConvert>},
        {"try_convert", 4, strict<tryConvert>},
        {"next_version", 0, lenient<nextVersion>, false},
        {"current_value", 1, lenient<currentValue>, false},
        {"assign_variable", 3, lenient<assignVariable>, false},
        {"put_aside", 1, lenient<putAside>, false},
        {"is_aside", 1, lenient<isAside>, false},
        {"from_aside", 1, lenient<fromAside>, false},
        {"is_updated", 1, lenient<isUpdated>, false},
        {"current_row", 2, strict<currentRow>, false},
        {"cursor_status", 2, strict<cursorStatus>, false},
        {"error_number", 0, lenient<caught<&Message::number>>, false},
        {"error_severity", 0, lenient<caught<&Message::severity>>, false},
        {"error_state", 0, lenient<caught<&Message::state>>, false},
        {"error_line", 0, lenient<caught<&Message::line>>, false},
        {"error_message", 0, lenient<caught<&Message::text>>, false},
        {"error_procedure", 0, lenient<caught<&Message::procedure>>, false},
        {"xact_state", 0, lenient<transactionState>, false},
        {"rowcount_big", 0, lenient<rowCountBig>, false},
        {"applock_mode", 3, strict<heldMode>, false},
        {"applock_test", 4, strict<isLockFree>, false},
        {"xml_element", 2, strict<xmlElement>},
        {"one_deeper", 2, strict<oneDeeper>},
    };
    addSessionFunctions(session, functions, std::size(functions));
    // An aggregate has a step and an end instead of a plain call. -1 admits any number of
    // arguments, which string_agg needs for its sort keys.
    const auto aggregate = [&](const char* name, auto step, auto end, int arguments = 1) {
        sqlite3_create_function_v2(session.db, name, arguments, SQLITE_UTF8 | SQLITE_INNOCUOUS, &session, nullptr, step, end, nullptr);
    };
    aggregate("only_one", onlyOneStep, onlyOneEnd);
    aggregate("string_agg", joinStep, joinEnd, -1);
    aggregate("stdev", spreadStep, spreadEnd<false, true>);
    aggregate("stdevp", spreadStep, spreadEnd<true, true>);
    aggregate("var", spreadStep, spreadEnd<false, false>);
    aggregate("varp", spreadStep, spreadEnd<true, false>);
    registerCatalogueFunctions(session);
}

// Names are compared exactly, so they must come in capitals. One that isn't listed gives 0.
Value ServerSession::global(const std::string& name) const {
    const auto integer = [](std::int64_t value) { return Value(value); };
    if (name == "@@SPID") return integer(facts.number);
    if (name == "@@IDENTITY") return lastIdentityKnown ? integer(lastIdentity) : Value();
    if (name == "@@TRANCOUNT") return integer(facts.transactionCount);
    if (name == "@@ERROR") return integer(facts.error);
    if (name == "@@ROWCOUNT") return integer(facts.rowCount);
    if (name == "@@CURSOR_ROWS") return integer(cursorRows);
    if (name == "@@FETCH_STATUS") return integer(fetchStatus);
    // The outermost text has a frame too and doesn't count: a batch that runs one procedure has
    // two frames and level 1.
    if (name == "@@NESTLEVEL") return integer(static_cast<std::int64_t>(frames.size()) - 1);
    if (name == "@@PROCID") {
        Statement module(db, "SELECT id FROM sys_object WHERE name = ?");
        // Checks for a frame before looking at the innermost one; without a frame, or when no
        // object has that name, the result is 0.
        return integer(!frames.empty() && module.bind(1, frames.back()->program->procedure).step() ? module.integer(0) : 0);
    }
    if (name == "@@DATEFIRST") return integer(facts.dateFirst);
    if (name == "@@SERVERNAME" || name == "@@REMSERVER") return facts.host;
    if (name == "@@SERVICENAME") return std::string("CALVANE");
    if (name == "@@VERSION") return std::string("Calvane Embedded SQL Server 10.50.4000.0");
    if (name == "@@MICROSOFTVERSION") return integer(0x0A320FA0);
    if (name == "@@LANGUAGE") return std::string("us_english");
    if (name == "@@TEXTSIZE") return integer(0x7fffffff);
    // In milliseconds: the default of one minute gives 60000.
    if (name == "@@LOCK_TIMEOUT") return integer(lockTimeout.count());
    if (name == "@@MAX_CONNECTIONS") return integer(1000);
    if (name == "@@MAX_PRECISION") return integer(38);
    // Each setting has its own bit, so the sum can be taken apart again: with only ansiWarnings
    // and ansiNulls on, the result is 8 + 32 = 40.
    if (name == "@@OPTIONS")
        return integer((facts.ansiWarnings ? 8 : 0) | (facts.ansiPadding ? 16 : 0) | (facts.ansiNulls ? 32 : 0) |
                       (facts.quotedIdentifier ? 256 : 0) | (facts.noCount ? 512 : 0) | (facts.concatNullYieldsNull ? 4096 : 0) |
                       (facts.xactAbort ? 16384 : 0));
    if (name == "@@DBTS") return Blob(8);
    if (name == "@@TIMETICKS") return integer(31250);
    return integer(0);
}

} // namespace engine
