#pragma once

#include "database/result_set.h"
#include "platform/workbooks/workbook.h"
#include "timeslips/imports/time_activity.h"
#include "timeslips/imports/time_sheet_layouts.h"

#include <QDate>
#include <QHash>

#include <optional>
#include <vector>

// A worksheet as its layout counts: from A1, or from the first filled cell. No cell has blanks around it.
struct SheetGrid {
    Sheet sheet;
    int top = 0, left = 0; // empty rows and columns before what was read

    QString At(int column, int row) const { return sheet.text(column - left, row - top); }
    int Columns() const { return left + sheet.columnCount; }
    int Rows() const { return top + sheet.rowCount(); }
    int ColumnOf(const TimeSheetLayout::Header& header, int from = 0) const; // -1: it isn't there
    bool Has(const QList<TimeSheetLayout::Header>& headers) const;           // each near its place or right of it
};

// Goes through the rows of a sheet and does the steps of its layout in each.
class TimeSheetRows {
public:
    explicit TimeSheetRows(const TimeSheetLayout& layout) : layout_(layout) {}

    bool Read(const SheetGrid& grid); // false: it has no rows, or the user has stopped it
    bool IsStopped() const { return isStopped_; }
    QString Text() const; // the interchange file

private:
    using Value = std::optional<QString>; // none: the cell is blank, or there is nothing to say
    using Step = TimeSheetLayout::Step;

    int lastRow() const;         // -1: there are none
    bool does(const Step& step); // false: the row is left out
    bool leavesOut(const Step& step);
    void set(const QString& name, const QString& value);
    void line(const Step& step);
    void split(const Step& step);
    void write(const QString& code, const QString& units, const Value& pay, const Value& bill);

    Value value(const QString& text);
    Value combined(const QString& text);
    Value chosen(const QString& text, const QString& choices, Qt::CaseSensitivity letters);
    Value single(const QString& text);
    Value configured(const QString& key);
    Value cell(const QString& place) const;
    Value employee(const QString& number);
    double number(const QString& text) const;
    int column(const QString& header) const;

    const ResultSet& assignment(); // none: an empty one

    const TimeSheetLayout& layout_;
    const SheetGrid* grid_ = nullptr;
    int row_ = 0;
    bool isStopped_ = false;
    QHash<QString, QString> values_; // that steps have set
    QString firstNote_, payCode_, searched_;
    double counted_ = 0; // hours of this row that have been split
    QHash<QString, ResultSet> found_;
    std::vector<TimeActivity> lines_;
    QHash<QString, std::size_t> merged_;
};
