#include "agency.h"

#include <algorithm>

namespace demo {

namespace {

const std::map<std::string, std::string> branchOfCounty = {
    {"17031", "CHI"}, {"17043", "NAP"}, {"17097", "SCH"}, {"17089", "SCH"}, {"17111", "SCH"}, {"17197", "JOL"},
    {"18089", "HAM"}, {"18127", "HAM"}, {"55079", "MKE"}, {"55133", "MKE"}, {"55101", "MKE"}, {"55059", "MKE"}};

const std::map<std::string, std::vector<const char*>> areaCodes = {{"CHI", {"312", "773", "708", "872"}},
                                                                   {"NAP", {"630", "331"}},
                                                                   {"SCH", {"847", "224"}},
                                                                   {"JOL", {"815", "779"}},
                                                                   {"HAM", {"219"}},
                                                                   {"MKE", {"414", "262"}}};

void replace(std::string& text, std::string_view mark, const std::string& value) {
    for (std::size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + value.size()))
        text.replace(at, mark.size(), value);
}

} // namespace

Agency::Agency(Database& database) : db(database), today(std::chrono::floor<days>(std::chrono::system_clock::now())) {
    for (const auto& row :
         db.rows("SELECT GeoLocationKey, PostalCode, StateCode, County, City FROM CodeGeoLocation WHERE "
                 "StateCode IN ('IL', 'IN', 'WI') ORDER BY GeoLocationKey")) {
        const auto branch = branchOfCounty.find(row[3]);
        if (branch != branchOfCounty.end())
            places.push_back({std::stoi(row[0]), row[1], row[2], branch->second, row[4]});
    }
}

Moment Agency::workday(int offset, int hour, int minute) const {
    const std::chrono::weekday weekday(std::chrono::floor<days>(day(offset)));
    if (weekday == std::chrono::Saturday) --offset;
    if (weekday == std::chrono::Sunday) offset += offset == -1 ? -2 : 1; // yesterday does not become today
    return day(offset, hour, minute);
}

// Numbers from 555-0100 to 555-0199 belong to nobody.
std::string Agency::phone(const std::string& branch) {
    const int last = chance.below(100);
    return std::string(chance.pick(areaCodes.at(branch))) + "55501" + char('0' + last / 10) + char('0' + last % 10);
}

std::string Agency::street() {
    return std::to_string(chance.between(12, 9800)) + " " + std::string(chance.pick(streets));
}

const Place& Agency::placeNear(const std::string& branch) {
    while (true) {
        const Place& place = chance.pick(places);
        if (place.branch == branch) return place;
    }
}

const Place& Agency::placeOf(const std::string& name, const std::string& branch) {
    const auto named = std::find_if(places.begin(), places.end(),
                                    [&](const Place& place) { return name.find(place.city) != std::string::npos; });
    return named == places.end() ? placeNear(branch) : *named;
}

std::string fillText(Agency& agency, const Note& note) {
    static constexpr const char* weekdays[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday"};
    std::string text(note.text);
    if (note.employee) replace(text, "{E}", note.employee->first);
    if (note.contact) replace(text, "{C}", note.contact->name.substr(0, note.contact->name.find(' ')));
    if (note.division) replace(text, "{O}", note.division->customerName);
    std::string title(note.title.empty() && note.employee ? note.employee->trade->title : note.title);
    if (title.size() > 1 && !std::isupper(static_cast<unsigned char>(title[1])))
        std::transform(title.begin(), title.end(), title.begin(),
                       [](unsigned char c) { return char(std::tolower(c)); });
    replace(text, "{T}", title);
    replace(text, "{D}", dateText(note.when + days(agency.chance.between(3, 30))));
    replace(text, "{S}", weekdays[agency.chance.below(5)]);
    return text;
}

void addNote(Agency& agency, const Note& note) {
    const auto key = [](const std::string& text) { return text.empty() ? Cell(nullptr) : Cell(text); };
    agency.db.insert(
        "History",
        {{"History_ID", agency.db.newKey("History")},
         {"Event", note.event},
         {"Event_Method", note.method},
         {"Comment", fillText(agency, note)},
         {"Actual_DateTime", note.when},
         {"Actual_User", note.user},
         {"MoodIndicator", agency.chance.percent(70)   ? "B"
                           : agency.chance.percent(70) ? "A"
                                                       : "C"},
         {"AutoPlanningStatus", "NO"},
         {"SalesClassification", note.salesClass ? Cell(note.salesClass) : Cell(nullptr)},
         {"Employee_ID", note.employee ? Cell(note.employee->id) : Cell(nullptr)},
         {"Customer_ID", note.division ? Cell(note.division->customer) : Cell(nullptr)},
         {"Division_ID", note.division ? Cell(note.division->id) : Cell(nullptr)},
         {"Contact_ID", note.contact ? Cell(note.contact->id) : Cell(nullptr)},
         {"Order_ID", key(note.order)},
         {"Assignment_ID", key(note.assignment)},
         {"Employee_Name", note.employee ? Cell(note.employee->last + ", " + note.employee->first) : Cell(nullptr)},
         {"Customer_Name", note.division ? Cell(note.division->customerName) : Cell(nullptr)},
         {"Division_Name", note.division ? Cell(note.division->name) : Cell(nullptr)},
         {"Contact_Name", note.contact ? Cell(note.contact->name) : Cell(nullptr)},
         {"CreateDatetime", note.when},
         {"ModifyDatetime", note.when}});
}

} // namespace demo
