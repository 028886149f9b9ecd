/*
 * Runs one compiled SQLite statement for a frame and hands out its rows. Running borrows the
 * statement kept in Compiled, or prepares its own while another run holds that one, then binds
 * literals, variables and globals, converting what does not fit its target type. RunnerRows takes
 * over a Running, steps to the first row at once and turns columns into text by their types. Text
 * and blobs are bound without a copy, so the frame's values and those in m_kept must stay
 * unchanged until the run ends. A borrowed statement goes back, reset, when its Running is
 * destroyed.
 */
#include "engine/errors.h"
#include "engine/functions/functions.h"
#include "engine/runner/runner.h"
#include "engine/values/conversions.h"

#include <sqlite3.h>

#include <utility>

namespace engine {

// Finalizing null does nothing, so a Compiled that never ran may end here too.
Compiled::~Compiled() { sqlite3_finalize(statement); }

namespace {

// Whether a value may be bound as it is: the common cases, without a conversion.
bool fits(const Value& value, const DataType& from, const DataType& to) {
    if (const auto* text = std::get_if<std::string>(&value)) {
        // A value held as text though its type is no text type passes only between equal types of
        // equal scale; any other pair needs convert.
        if (!from.isText()) return from.type == to.type && from.type != Type::Unknown && from.scale == to.scale;
        switch (to.type) {
        case Type::VarChar:
        // The size counts UTF-8 bytes, never fewer than the characters, so what passes is short
        // enough. A text with many non-ASCII letters may fail here although it fits, and then
        // takes the longer way through convert.
        case Type::NVarChar: return static_cast<std::int64_t>(text->size()) <= to.length;
        case Type::Text:
        case Type::NText: return true;
        case Type::Char:
        // Fixed lengths must match exactly: 'ab' for a CHAR(5) has 2 bytes, not 5, and goes to
        // convert.
        case Type::NChar: return static_cast<int>(text->size()) == to.length && from.type == to.type;
        default: return false;
        }
    }
    if (const auto* integer = std::get_if<std::int64_t>(&value)) {
        switch (to.type) {
        case Type::Bit: return *integer == 0 || *integer == 1;
        case Type::TinyInt: return *integer >= 0 && *integer <= 255;
        case Type::SmallInt: return *integer >= -32768 && *integer <= 32767;
        case Type::Int: return *integer >= -2147483648LL && *integer <= 2147483647LL;
        case Type::BigInt:
        case Type::Float:
        case Type::Money: return true;
        // An INT has up to 10 digits, so as many must fit before the point: DECIMAL(12,2) leaves
        // 10 and passes, DECIMAL(10,2) leaves 8 and does not.
        case Type::Decimal: return to.precision - to.scale >= 10 && *integer >= -2147483648LL && *integer <= 2147483647LL;
        default: return false;
        }
    }
    if (const auto* number = std::get_if<double>(&value)) {
        if (to.type == Type::Float) return true;
        // A source without a fixed scale gets 99, more than a target's scale can be, so it fails
        // both tests below and is rounded by convert.
        const int scale = from.type == Type::Decimal ? from.scale : from.type == Type::Money ? 4 : 99;
        if (to.type == Type::Money) return scale <= 4 && *number < 1e14 && *number > -1e14;
        return to.type == Type::Decimal && scale <= to.scale && to.precision - to.scale >= 10 && *number < 1e9 && *number > -1e9;
    }
    return false;
}

void bindValue(sqlite3_stmt* statement, int at, const Value& value) {
    // An empty blob is bound with a pointer to "", since SQLite takes a null pointer for NULL and
    // the difference would be lost.
    if (const auto* integer = std::get_if<std::int64_t>(&value))
        sqlite3_bind_int64(statement, at, *integer);
    else if (const auto* number = std::get_if<double>(&value))
        sqlite3_bind_double(statement, at, *number);
    else if (const auto* text = std::get_if<std::string>(&value))
        sqlite3_bind_text64(statement, at, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
    else if (const auto* bytes = std::get_if<Blob>(&value))
        sqlite3_bind_blob64(statement, at, bytes->empty() ? static_cast<const void*>("") : bytes->data(), bytes->size(), SQLITE_STATIC);
    else
        sqlite3_bind_null(statement, at);
}

enum Way : std::uint8_t { Direct, Number, Date, Hex };

} // namespace

Running::Running(ServerSession& session, std::shared_ptr<Compiled> compiled, Frame& frame)
    : m_session(&session), m_compiled(std::move(compiled)) {
    Compiled& c = *m_compiled;
    for (const Compiled::Used& used : c.used)
        if (used.module) session.catalogue->makeReady(*used.module);
    // The kept statement is busy when, say, a procedure calls itself while its own query is still
    // open. The inner run then prepares a second statement, which is not shared and ends with it.
    if (!c.statement || c.busy) {
        const char* rest = nullptr;
        if (sqlite3_prepare_v3(session.db, c.sql.c_str(), static_cast<int>(c.sql.size() + 1), SQLITE_PREPARE_PERSISTENT, &m_statement,
                               &rest) != SQLITE_OK)
            throw session.errorOf(m_compiled.get(), "SELECT");
        m_shared = !c.statement;
        if (m_shared) c.statement = m_statement;
    } else {
        m_statement = c.statement;
        m_shared = true;
    }
    if (m_shared) c.busy = true;
    try {
        // The destructor does not run for a constructor that throws, so a failed conversion must
        // give the statement back here, or Compiled would stay busy.
        bind(frame);
    } catch (...) {
        release();
        throw;
    }
}

// The other side is left with a null statement, which makes its release do nothing. m_kept moves
// along because SQLite still points into its values.
Running::Running(Running&& other) noexcept
    : m_session(other.m_session), m_compiled(std::move(other.m_compiled)), m_statement(std::exchange(other.m_statement, nullptr)),
      m_shared(other.m_shared), m_kept(std::move(other.m_kept)) {}

Running::~Running() { release(); }

void Running::release() {
    if (!m_statement) return;
    if (m_shared) {
        sqlite3_reset(m_statement);
        m_compiled->busy = false;
    } else {
        sqlite3_finalize(m_statement);
    }
}

void Running::bind(Frame& frame) {
    const std::vector<Binding>& bindings = m_compiled->bindings;
    for (std::size_t i = 0; i < bindings.size(); ++i) {
        const Binding& binding = bindings[i];
        // SQLite counts parameters from 1. Each one is bound anew in every run, as a reset keeps
        // the old bindings, whose text may be gone.
        const int at = static_cast<int>(i) + 1;
        const Value* value = &binding.constant;
        if (binding.source == Binding::Source::Literal) {
            value = &frame.literals[binding.index].value;
        } else if (binding.source == Binding::Source::Variable) {
            value = &frame.variables[binding.index];
        } else if (binding.source == Binding::Source::Global) {
            value = &m_kept.emplace_front(m_session->global(binding.name));
        }
        // Index 0 is NULL, which needs no conversion whatever the target type.
        if (!binding.converts || value->index() == 0 || fits(*value, binding.from, binding.to)) {
            bindValue(m_statement, at, *value);
            continue;
        }
        // A literal's type comes from the frame, which holds the literals of this run; where the
        // type is unknown, the value itself has to tell it.
        DataType from = binding.source == Binding::Source::Literal ? frame.literals[binding.index].type : binding.from;
        if (from.type == Type::Unknown) from = typeOfValue(*value);
        const Conversion conversion = binding.stores && m_session->facts.ansiWarnings ? Conversion::Store : Conversion::Cast;
        bindValue(m_statement, at, m_kept.emplace_front(convert(*value, from, binding.to, -1, conversion)));
    }
}

bool Running::step(const char* verb) {
    const int code = sqlite3_step(m_statement);
    if (code == SQLITE_ROW) return true;
    if (code == SQLITE_DONE) return false;
    throw m_session->errorOf(m_compiled.get(), verb ? verb : "SELECT");
}

Value Running::value(int column) const {
    switch (sqlite3_column_type(m_statement, column)) {
    case SQLITE_INTEGER: return static_cast<std::int64_t>(sqlite3_column_int64(m_statement, column));
    case SQLITE_FLOAT: return sqlite3_column_double(m_statement, column);
    case SQLITE_TEXT: {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
        return std::string(text, sqlite3_column_bytes(m_statement, column));
    }
    case SQLITE_BLOB: {
        const auto* bytes = static_cast<const std::uint8_t*>(sqlite3_column_blob(m_statement, column));
        return Blob(bytes, bytes + sqlite3_column_bytes(m_statement, column));
    }
    default: return {};
    }
}

RunnerRows::RunnerRows(Running running, std::int64_t limit)
    : m_running(std::move(running)), m_statement(m_running.statement()), m_limit(limit) {
    // Chooses once for each column how text() will show it, so that the rows need not look at the
    // types again. Integers, character types and plain DATETIME go out as SQLite holds them.
    for (const Column& column : columns()) {
        const DataType& type = column.type;
        if (type.isNumber() && !type.isInteger())
            m_ways.push_back(Number);
        else if (type.isDate() && (type.type != Type::DateTime || type.isDateTime2()))
            m_ways.push_back(Date);
        else if (type.isBinary())
            m_ways.push_back(Hex);
        else
            m_ways.push_back(Direct);
    }
    m_texts.resize(m_ways.size());
    m_any = m_running.step(); // its errors come with the statement, not with the first row
    m_done = !m_any;
}

bool RunnerRows::next() {
    if (m_done) return false;
    if (m_first) {
        m_first = false;
    } else {
        m_done = true; // should it fail: SQLite would begin anew
        m_any = m_running.step();
        m_done = false;
    }
    // With a limit of 2 the third call still steps, but drops the row it finds. A limit of 0 means
    // no limit.
    if (m_any && m_limit > 0 && m_count >= m_limit) m_any = false;
    if (!m_any) {
        m_done = true;
        sqlite3_reset(m_statement); // lets go of the file
        return false;
    }
    ++m_count;
    return true;
}

bool RunnerRows::isNull(int column) const { return sqlite3_column_type(m_statement, column) == SQLITE_NULL; }
std::int64_t RunnerRows::integer(int column) const { return sqlite3_column_int64(m_statement, column); }
double RunnerRows::number(int column) const { return sqlite3_column_double(m_statement, column); }

// The view lasts until the next row at most: it points into SQLite's memory or into m_texts, which
// has one string per column so that several columns can be held at once. NULL and an empty text
// both give an empty view; isNull tells them apart.
std::string_view RunnerRows::text(int column) const {
    if (m_ways[column] == Direct) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
        return text ? std::string_view(text, sqlite3_column_bytes(m_statement, column)) : std::string_view();
    }
    if (isNull(column)) return {};
    std::string& kept = m_texts[column];
    const DataType& type = columns()[column].type;
    if (m_ways[column] == Number) {
        char buffer[64];
        kept = showNumber(sqlite3_column_double(m_statement, column), type, buffer);
    } else if (m_ways[column] == Date) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
        kept = showDate({text, static_cast<std::size_t>(sqlite3_column_bytes(m_statement, column))}, type);
    } else {
        kept = hexText(bytes(column));
    }
    return kept;
}

std::string_view RunnerRows::bytes(int column) const {
    const void* data = sqlite3_column_blob(m_statement, column);
    return data ? std::string_view(static_cast<const char*>(data), sqlite3_column_bytes(m_statement, column)) : std::string_view();
}

} // namespace engine
