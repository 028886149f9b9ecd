#pragma once

#include <string_view>
#include <vector>

namespace demo {

using Words = std::vector<std::string_view>;

extern const Words womenNames;
extern const Words menNames;
extern const Words lastNames;
extern const Words streets;
extern const Words schools;
extern const Words formerEmployers;

// What a person can do for a living, and everything on the record that follows from it.
struct Trade {
    std::string_view billingCode;
    std::string_view title;
    std::string_view serviceArea;
    std::string_view specialty;
    std::string_view occupation; // DOT code
    int pay;
    Words skills;                // codes
    Words duties;                // lines of a resume
    Words earlier;               // titles of earlier jobs
    std::string_view credential; // or empty
};
extern const std::vector<Trade> trades;
extern const std::vector<Trade> careers; // permanent placements

// Notes. {E} employee, {C} contact, {O} customer, {T} job title, {D} a date, {S} a day of the week.
extern const Words employeeCalls;
extern const Words customerCalls;
extern const Words orderNotes;
extern const Words assignmentCalls;
extern const Words tasks;

struct Company {
    std::string_view name;
    std::string_view industry;
    std::string_view business; // "warehouse", "office", "plant", "clinic", "hotel"
    Words divisions;
};
extern const std::vector<Company> companies;

} // namespace demo
