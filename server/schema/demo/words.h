#pragma once

#include <map>
#include <string_view>
#include <vector>

namespace demo {

using Words = std::vector<std::string_view>;

extern const Words womenNames;
extern const Words menNames;
extern const Words lastNames;
extern const Words streets;
extern const Words schools;
extern const std::map<std::string_view, Words> employers; // by service area

// How a resume tells its owner's jobs.
enum class Layout { Labels, EmployerFirst, TitleFirst, Table, DatesFirst, OneLineEach, TwoColumns, Sentences };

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
    std::string_view profile;    // first words of a resume
    std::string_view paper;      // a certificate, or what else speaks for one
    Layout layout;
};
extern const std::vector<Trade> trades;
extern const std::vector<Trade> careers; // permanent placements

// Notes, with the marks that Note knows.
extern const Words interviews;
extern const Words employeeCalls;
extern const Words customerCalls;
extern const Words orderNotes;
extern const Words firstDays;
extern const Words assignmentCalls;
extern const Words personTasks;

struct Company {
    std::string_view name;
    std::string_view industry;
    std::string_view business; // "warehouse", "office", "plant", "clinic", "hotel"
    Words divisions;
};
extern const std::vector<Company> companies;

} // namespace demo
