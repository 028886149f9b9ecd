#include "agency.h"

#include <cstdio>

namespace demo {

namespace {

const std::map<std::string, std::string> branchOfCounty = {{"17031", "CHI"}, {"17043", "NAP"}, {"17097", "SCH"}, {"17089", "SCH"},
                                                           {"17111", "SCH"}, {"17197", "JOL"}, {"18089", "HAM"}, {"18127", "HAM"},
                                                           {"55079", "MKE"}, {"55133", "MKE"}, {"55101", "MKE"}, {"55059", "MKE"}};

const std::map<std::string, std::vector<const char*>> areaCodes = {{"CHI", {"312", "773", "708", "872"}},
                                                                   {"NAP", {"630", "331"}},
                                                                   {"SCH", {"847", "224"}},
                                                                   {"JOL", {"815", "779"}},
                                                                   {"HAM", {"219"}},
                                                                   {"MKE", {"414", "262"}}};

// Numbers from 555-0100 to 555-0199 belong to nobody. The first half of them are desks, the others mobile.
std::string number(const char* area, int last) {
    char text[16];
    std::snprintf(text, sizeof text, "%s55501%02d", area, last);
    return text;
}

} // namespace

Agency::Agency(Database& database, int people) : db(database), people(people) {
    const std::string now = db.rows("SELECT CONVERT(varchar(10), GETDATE(), 120)")[0][0];
    today = std::chrono::sys_days(std::chrono::year(std::stoi(now)) / std::stoi(now.substr(5)) / std::stoi(now.substr(8)));
    const std::chrono::weekday weekday(std::chrono::floor<days>(today));
    monday_ = today - days(weekday.iso_encoding() - 1);
    for (const auto& row : db.rows("SELECT GeoLocationKey, PostalCode, StateCode, City, County FROM CodeGeoLocation "
                                   "WHERE StateCode IN ('IL', 'IN', 'WI') ORDER BY GeoLocationKey"))
        if (const auto branch = branchOfCounty.find(row[4]); branch != branchOfCounty.end())
            places.push_back({std::stoi(row[0]), row[1], row[2], row[3], branch->second});
}

Chance Agency::chanceFor(const std::string& record) const {
    std::uint64_t seed = 0xcbf29ce484222325ull;
    for (const unsigned char c : record) seed = (seed ^ c) * 0x100000001b3ull;
    return Chance(seed);
}

Moment Agency::week(int weeks, int day, int hour, int minute) const {
    return monday_ + days(7 * weeks + day) + hours(hour) + minutes(minute);
}

Moment Agency::workday(int offset, int hour, int minute) const {
    const auto isFree = [](Moment day) { return std::chrono::weekday(std::chrono::floor<days>(day)).iso_encoding() > 5; };
    Moment day = today;
    for (const days step(offset < 0 ? -1 : 1); offset != 0 || isFree(day);) {
        day += step;
        if (!isFree(day) && offset != 0) offset -= int(step.count());
    }
    return day + hours(hour) + minutes(minute);
}

Moment Agency::inOffice(Chance& chance, Moment day) const {
    const int weekday = int(std::chrono::weekday(std::chrono::floor<days>(day)).iso_encoding());
    const int hour = chance.between(8, 15), minute = chance.below(12) * 5;
    const Moment when = midnight(day) - days(std::max(weekday - 5, 0)) + hours(hour) + minutes(minute);
    return when > this->day(-1, 16) ? workday(-1, hour, minute) : when;
}

const Division& Agency::division(const std::string& customer, std::size_t number) const {
    const auto first = std::ranges::find_if(divisions, [&](const Division& d) { return d.customer->id == customer; });
    return *(first + std::ptrdiff_t(number));
}

std::string Agency::recruiter(Chance& chance, const std::string& branch) const {
    static const std::map<std::string, std::vector<const char*>> users = {
        {"CHI", {"ANNA", "demo"}}, {"SCH", {"BOB"}}, {"NAP", {"CARLA"}}, {"JOL", {"FRANK"}}, {"HAM", {"FRANK"}}, {"MKE", {"DAVID"}}};
    return chance.pick(users.at(branch));
}

std::string Agency::phone(Chance& chance, const std::string& branch) const {
    const char* const area = chance.pick(areaCodes.at(branch));
    return number(area, chance.below(50));
}

std::string Agency::registrationCode(const std::string& id) const {
    Chance digits = chanceFor("code of " + id);
    std::string code = id.substr(0, 1) + "000000-000000-0000";
    for (char& c : code)
        if (c == '0') c = char('0' + digits.below(10));
    return code;
}

std::string Agency::mobile(const std::string& branch) {
    const std::vector<const char*>& areas = areaCodes.at(branch);
    const auto next = std::size_t(mobiles_[branch]++);
    return number(areas[next / 50 % areas.size()], int(next % 50) + 50);
}

// House numbers in these towns end long before 90000.
std::string Agency::street(Chance& chance) const {
    const int house = chance.between(90001, 99899);
    return std::to_string(house) + " " + std::string(chance.pick(streets));
}

const Place& Agency::placeNear(Chance& chance, const std::string& branch) const {
    while (true) {
        const Place& place = chance.pick(places);
        if (place.branch == branch) return place;
    }
}

const Place& Agency::placeOf(Chance& chance, const std::string& name, const std::string& branch) const {
    const auto named = std::ranges::find_if(places, [&](const Place& p) { return name.find(p.city) != std::string::npos; });
    return named == places.end() ? placeNear(chance, branch) : *named;
}

std::string monthYear(Moment moment) {
    const std::string date = dateText(moment);
    return date.substr(0, 2) + date.substr(6);
}

} // namespace demo
