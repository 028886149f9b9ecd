#pragma once

#include "engine/engine.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3_context;
struct sqlite3_value;

namespace engine {

int compareValues(const Value& a, const Value& b); // as the server sorts them; NULL comes first

// Rows kept in memory, each cell behind the other.
class RowSet {
public:
    explicit RowSet(std::size_t columns) : m_columns(columns) {}

    void add(const Value& value); // the next cell
    void add(sqlite3_value* value, bool real);

    std::size_t columns() const { return m_columns; }
    std::size_t size() const { return m_columns ? m_cells.size() / m_columns : 0; }
    Value value(std::size_t row, std::size_t column) const;
    void give(sqlite3_context* context, std::size_t row, std::size_t column) const;

    // The rows that have this value in a column.
    std::vector<std::uint32_t> find(std::size_t column, const Value& value) const;

private:
    void add(char kind, const void* data, std::size_t size);
    std::string_view cell(std::size_t row, std::size_t column) const; // its kind, and what it holds

    std::size_t m_columns;
    std::string m_bytes;
    std::vector<std::uint64_t> m_cells;               // where each begins
    mutable std::size_t m_sortedBy = ~std::size_t(0); // the column that was last looked in
    mutable std::vector<std::uint32_t> m_sorted;
};

} // namespace engine
