/*
 * Stores rows as one long run of bytes and finds them again by value. Each cell is a byte for its
 * kind followed by its raw content, and m_cells remembers where it begins. Cells must be added row
 * by row and from left to right, because a row is nothing but a count of m_columns cells. value()
 * and give() read a cell back, for the engine or for SQLite, and find() sorts row numbers rather
 * than the rows themselves.
 */
#include "engine/session/row_set.h"

#include "engine/values/text_order.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <sqlite3.h>

namespace engine {
namespace {

enum Kind : char { Null, Integer, Real, Text, Bytes };

// Only for an integer or a real number; std::get throws on anything else.
double numberIn(const Value& value) {
    const auto* integer = std::get_if<std::int64_t>(&value);
    return integer ? static_cast<double>(*integer) : std::get<double>(value);
}

} // namespace

int compareValues(const Value& a, const Value& b) {
    // Text follows the order of compareText, not that of its bytes. Index 1 is an integer, 2 a
    // real number and 3 a text.
    if (a.index() == 3 && b.index() == 3) return compareText(std::get<std::string>(a), std::get<std::string>(b));
    const auto isNumber = [](const Value& value) { return value.index() == 1 || value.index() == 2; };
    if (isNumber(a) && isNumber(b) && a.index() != b.index()) {
        // An integer and a real number meet as doubles: 2 and 2.5 give 0 - 1 = -1. Two integers
        // don't come here, since large ones would lose digits as doubles.
        const double x = numberIn(a), y = numberIn(b);
        return (x > y) - (x < y);
    }
    // What is left is compared by std::variant, first by the index of the kind and then by
    // content. So NULL, with index 0, stands before all others.
    return a < b ? -1 : b < a;
}

void RowSet::add(char kind, const void* data, std::size_t size) {
    // The position must be noted before the bytes are added. An integer as the first cell begins
    // at 0 and takes 1 + 8 bytes, so the next one begins at 9.
    m_cells.push_back(m_bytes.size());
    m_bytes += kind;
    m_bytes.append(static_cast<const char*>(data), size);
}

void RowSet::add(const Value& value) {
    if (const auto* integer = std::get_if<std::int64_t>(&value))
        add(Integer, integer, sizeof *integer);
    else if (const auto* number = std::get_if<double>(&value))
        add(Real, number, sizeof *number);
    else if (const auto* text = std::get_if<std::string>(&value))
        add(Text, text->data(), text->size());
    else if (const auto* bytes = std::get_if<Blob>(&value))
        add(Bytes, bytes->data(), bytes->size());
    else
        add(Null, "", 0);
}

// SQLite keeps whole numbers in columns of real ones as integers.
void RowSet::add(sqlite3_value* value, bool real) {
    switch (sqlite3_value_type(value)) {
    case SQLITE_INTEGER: {
        const std::int64_t integer = sqlite3_value_int64(value);
        const auto number = static_cast<double>(integer);
        // The column's type decides, not the value's: a 5 from a real column is kept as 5.0 and
        // comes back as a real number.
        real ? add(Real, &number, sizeof number) : add(Integer, &integer, sizeof integer);
        break;
    }
    case SQLITE_FLOAT: {
        const double number = sqlite3_value_double(value);
        add(Real, &number, sizeof number);
        break;
    }
    case SQLITE_TEXT: {
        // The text must be fetched before its length, because fetching may convert it and
        // sqlite3_value_bytes then counts the converted form.
        const auto* text = sqlite3_value_text(value);
        add(Text, text, static_cast<std::size_t>(sqlite3_value_bytes(value)));
        break;
    }
    case SQLITE_BLOB: {
        const void* bytes = sqlite3_value_blob(value);
        // SQLite gives a null pointer for a blob of no length.
        add(Bytes, bytes ? bytes : "", static_cast<std::size_t>(sqlite3_value_bytes(value)));
        break;
    }
    default: add(Null, "", 0);
    }
}

std::string_view RowSet::cell(std::size_t row, std::size_t column) const {
    // With three columns, row 2 and column 1 is cell 2 * 3 + 1 = 7. It ends where cell 8 begins,
    // or with the bytes if it is the last. Nothing checks the range, and the view is good only
    // until the next add().
    const std::size_t cell = row * m_columns + column;
    const std::size_t end = cell + 1 < m_cells.size() ? m_cells[cell + 1] : m_bytes.size();
    return std::string_view(m_bytes.data(), end).substr(m_cells[cell]);
}

Value RowSet::value(std::size_t row, std::size_t column) const {
    const std::string_view held = cell(row, column), content = held.substr(1);
    const auto number = [&]<class T>(T result) {
        // Numbers lie wherever the cell before them ended, so they are copied out instead of being
        // read through a pointer that may not be aligned.
        std::memcpy(&result, content.data(), sizeof result);
        return Value(result);
    };
    switch (held[0]) {
    case Integer: return number(std::int64_t());
    case Real: return number(double());
    case Text: return std::string(content);
    case Bytes: return Blob(content.begin(), content.end());
    default: return {};
    }
}

void RowSet::give(sqlite3_context* context, std::size_t row, std::size_t column) const {
    const std::string_view held = cell(row, column), content = held.substr(1);
    switch (held[0]) {
    case Integer: sqlite3_result_int64(context, std::get<std::int64_t>(value(row, column))); break;
    case Real: sqlite3_result_double(context, std::get<double>(value(row, column))); break;
    // SQLITE_TRANSIENT makes SQLite take its own copy, since later rows may move m_bytes.
    case Text: sqlite3_result_text64(context, content.data(), content.size(), SQLITE_TRANSIENT, SQLITE_UTF8); break;
    case Bytes: sqlite3_result_blob64(context, content.data(), content.size(), SQLITE_TRANSIENT); break;
    default: sqlite3_result_null(context);
    }
}

std::vector<std::uint32_t> RowSet::find(std::size_t column, const Value& wanted) const {
    // The order is kept for the next search in the same column. Cells are only ever added, so an
    // unchanged number of rows means that it still holds. As this const method rewrites it, two
    // threads must not search at once.
    if (m_sortedBy != column || m_sorted.size() != size()) {
        m_sorted.resize(size());
        std::iota(m_sorted.begin(), m_sorted.end(), 0);
        // Equal values stay in the order of their rows. For 5, 3, 5 the order is 1, 0, 2, and a
        // search for 5 gives the rows 0 and 2. NULL finds NULL, unlike in SQL.
        std::ranges::stable_sort(m_sorted,
                                 [&](std::uint32_t a, std::uint32_t b) { return compareValues(value(a, column), value(b, column)) < 0; });
        m_sortedBy = column;
    }
    const auto first = std::partition_point(m_sorted.begin(), m_sorted.end(),
                                            [&](std::uint32_t row) { return compareValues(value(row, column), wanted) < 0; });
    auto last = first;
    while (last != m_sorted.end() && compareValues(value(*last, column), wanted) == 0) ++last;
    return {first, last};
}

} // namespace engine
