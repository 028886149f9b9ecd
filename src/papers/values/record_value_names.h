#pragma once

#include <vector>

// A value is a column of its record, shown as papers show it. For the files of record_values.h.
struct NamedValue {
    const char *name, *column, *format = "";
    bool isOwnText = false; // written by the office, which may name other values in it
};
struct ValueRecord {
    const char* kind;
    const char* shown; // in the list that templates are written with
    const char* rows;  // ? is the record's key
    std::vector<NamedValue> values;
};
const std::vector<ValueRecord>& ValueRecords();
