/*
 * Lets rows in memory be read through the same interface as rows from the engine. A cell holds its
 * value as integer, number and text side by side, so each reading method only picks a member and
 * converts nothing. next() is a seek to the following position, so stepping and scrolling can be
 * mixed freely.
 */
#pragma once

#include "engine/engine.h"

#include <initializer_list>

// Rows held in memory: what the catalogue answers, and results that a program wants to scroll in.

namespace driver {

// The constructors from text leave integer and number at 0, so a column of a number type should
// get its cells from whole numbers or engine values: sortBy compares the integers there.
struct Cell {
    bool null = true;
    std::int64_t integer = 0;
    double number = 0;
    std::string text; // or bytes

    Cell() = default;
    Cell(std::int64_t value) : null(false), integer(value), number(static_cast<double>(value)), text(std::to_string(value)) {}
    Cell(int value) : Cell(std::int64_t(value)) {}
    Cell(std::string value) : null(false), text(std::move(value)) {}
    Cell(const char* value) : Cell(std::string(value)) {}
    Cell(const engine::Value& value, const engine::DataType& type);
};

class KeptRows : public engine::Rows {
public:
    explicit KeptRows(std::vector<engine::Column> columns) : columns_(std::move(columns)) {}

    // The row needs one cell for each column, as the lengths are not compared here.
    void add(std::vector<Cell> row) { rows_.push_back(std::move(row)); }
    void addAll(engine::Rows& source, std::size_t limit = SIZE_MAX);
    void sortBy(std::initializer_list<int> columns);

    std::int64_t size() const { return static_cast<std::int64_t>(rows_.size()); }
    std::int64_t position() const { return position_; } // from 0; -1 before the first row
    bool seek(std::int64_t position);

    const std::vector<engine::Column>& columns() const override { return columns_; }
    bool next() override { return seek(position_ + 1); }
    bool isNull(int column) const override { return cell(column).null; }
    std::int64_t integer(int column) const override { return cell(column).integer; }
    double number(int column) const override { return cell(column).number; }
    std::string_view text(int column) const override { return cell(column).text; }
    std::string_view bytes(int column) const override { return cell(column).text; }

private:
    // Nothing is checked: the last next() or seek() must have given true, and the column must
    // exist, counted from 0.
    const Cell& cell(int column) const { return rows_[static_cast<std::size_t>(position_)][static_cast<std::size_t>(column)]; }

    std::vector<engine::Column> columns_;
    std::vector<std::vector<Cell>> rows_;
    std::int64_t position_ = -1;
};

} // namespace driver
