/*
 * Builds cells from engine values and keeps whole rows in memory, where they can be ordered and
 * visited at any position. addAll drains another row source into rows_, and each cell gets its own
 * copy of the text, so the source may move on. sortBy then reorders the rows, and seek moves the
 * one position that the reading methods share.
 */
#include "driver/kept_rows.h"

#include "engine/values/conversions.h"
#include "engine/values/text_order.h"

#include <algorithm>

namespace driver {

Cell::Cell(const engine::Value& value, const engine::DataType& type) {
    char buffer[64];
    null = std::holds_alternative<std::monostate>(value);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) {
        integer = *whole;
        number = static_cast<double>(*whole);
        // Whole numbers of types such as decimal go through showNumber, so their text follows the
        // type and not the bare integer.
        text = type.isInteger() || type.type == engine::Type::Unknown ? std::to_string(*whole)
                                                                      : std::string(engine::showNumber(number, type, buffer));
    } else if (const auto* real = std::get_if<double>(&value)) {
        integer = static_cast<std::int64_t>(*real);
        number = *real;
        text = engine::showNumber(number, type, buffer);
    } else if (const auto* characters = std::get_if<std::string>(&value))
        text = type.isDate() ? engine::showDate(*characters, type) : *characters;
    else if (const auto* blob = std::get_if<engine::Blob>(&value))
        text.assign(blob->begin(), blob->end());
}

void KeptRows::addAll(engine::Rows& source, std::size_t limit) {
    // The limit counts the rows already kept too. It is asked before next(), so that no row is
    // taken from the source and then dropped.
    while (rows_.size() < limit && source.next()) {
        std::vector<Cell> row(columns_.size());
        for (std::size_t i = 0; i < row.size(); ++i) {
            const int column = static_cast<int>(i);
            Cell& cell = row[i];
            cell.null = source.isNull(column);
            if (cell.null) continue;
            const engine::DataType& type = columns_[i].type;
            if (type.isNumber()) {
                cell.integer = source.integer(column);
                cell.number = source.number(column);
            }
            cell.text = type.isBinary() ? source.bytes(column) : source.text(column);
        }
        rows_.push_back(std::move(row));
    }
}

void KeptRows::sortBy(std::initializer_list<int> columns) {
    // The sort is stable: rows equal in all the given columns keep the order in which they were
    // added.
    std::ranges::stable_sort(rows_, [&](const auto& a, const auto& b) {
        for (const int column : columns) {
            const Cell& x = a[static_cast<std::size_t>(column)];
            const Cell& y = b[static_cast<std::size_t>(column)];
            if (columns_[static_cast<std::size_t>(column)].type.isNumber()) {
                if (x.integer != y.integer) return x.integer < y.integer;
            } else if (const int order = engine::compareText(x.text, y.text))
                return order < 0;
        }
        return false;
    });
}

bool KeptRows::seek(std::int64_t position) {
    // With 3 rows, seek(10) leaves the position at 3 and seek(-5) at -1, both giving false, so a
    // later step back or forward starts right beside the rows.
    position_ = std::clamp<std::int64_t>(position, -1, size());
    return position_ >= 0 && position_ < size();
}

} // namespace driver
