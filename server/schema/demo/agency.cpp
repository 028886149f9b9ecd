/*
 * Gives the demo data its calendar, its towns and its repeatable chance. The constructor asks the
 * database once for its date and for the towns around the branches; after that week, workday and
 * inOffice count from that date, and placeNear and placeOf choose from that list. chanceFor turns
 * the name of a record into a seed, and the methods that draw take the resulting Chance by
 * reference, so one record's draws follow each other. mobile is different: it counts its calls for
 * each branch, so the order of calls decides who gets which number.
 */
#include "agency.h"

#include <cstdio>

namespace demo {

namespace {

// Where its people live, and which branch looks after them.
const std::pair<const char*, std::vector<const char*>> surroundings[] = {
    {"CHI",
     {"60601", "60602", "60603", "60604", "60605", "60606", "60607", "60608", "60609", "60610", "60611", "60612", "60613", "60614", "60615",
      "60616", "60617", "60618", "60619", "60620", "60622", "60625", "60628", "60629", "60630", "60632", "60634", "60638", "60639", "60640",
      "60641", "60647", "60657", "60659", "60004", "60005", "60007", "60016", "60018", "60056", "60062", "60067", "60068", "60070", "60076",
      "60077", "60090", "60104", "60131", "60133", "60153", "60160", "60169", "60173", "60193", "60194", "60195", "60201", "60202", "60301",
      "60302", "60402", "60406", "60409", "60411", "60453", "60462", "60477", "60501", "60525", "60804"}},
    {"NAP", {"60101", "60103", "60106", "60108", "60126", "60137", "60139", "60143", "60148", "60172", "60181", "60185", "60187", "60188",
             "60189", "60191", "60515", "60516", "60517", "60521", "60523", "60527", "60532", "60540", "60555", "60559", "60563"}},
    {"SCH", {"60010", "60015", "60030", "60031", "60035", "60045", "60046", "60047", "60048", "60060", "60061", "60064", "60073", "60085",
             "60087", "60089", "60099", "60110", "60118", "60120", "60123", "60124", "60134", "60174", "60175", "60505", "60506", "60510"}},
    {"JOL", {"60403", "60423", "60431", "60432", "60433", "60435", "60440", "60441", "60446", "60451", "60544"}},
    {"SCH", {"60012", "60014", "60050", "60098", "60102", "60142"}},
    {"MKE", {"53202", "53203", "53204", "53205", "53207", "53208", "53209", "53210", "53211", "53212", "53214", "53215", "53216", "53218",
             "53219", "53221", "53223", "53110", "53129", "53132", "53154", "53172", "53005", "53045", "53051", "53072", "53150", "53151",
             "53186", "53188", "53189", "53402", "53403", "53404", "53405", "53406", "53105", "53140", "53142", "53143", "53144", "53158"}},
    {"HAM",
     {"46307", "46311", "46312", "46320", "46321", "46322", "46323", "46324", "46375", "46402", "46403", "46404", "46408", "46410", "46304",
      "46368", "46383", "46385"}}};

// Looked up by branch with at(), so a branch without an entry throws. mobile uses the codes in the
// order given here, so putting another one first changes the numbers handed out.
const std::map<std::string, std::vector<const char*>> areaCodes = {{"CHI", {"312", "773", "708", "872"}},
                                                                   {"NAP", {"630", "331"}},
                                                                   {"SCH", {"847", "224"}},
                                                                   {"JOL", {"815", "779"}},
                                                                   {"HAM", {"219"}},
                                                                   {"MKE", {"414", "262"}}};

// Numbers from 555-0100 to 555-0199 belong to nobody. The first half of them are desks, the others mobile.
std::string number(const char* area, int last) {
    // Three digits of area code, the five of 55501 and two of last make ten characters, so 312 and
    // 7 give 3125550107. last has to stay within 0 to 99.
    char text[16];
    std::snprintf(text, sizeof text, "%s55501%02d", area, last);
    return text;
}

} // namespace

Agency::Agency(Database& database, int people) : db(database), people(people) {
    // Style 120 cut to ten characters is yyyy-mm-dd. The date is the server's, not this
    // computer's, so it agrees with what GETDATE() gives in the database.
    const std::string now = db.rows("SELECT CONVERT(varchar(10), GETDATE(), 120)")[0][0];
    // stoi stops at the hyphen, so the whole text gives the year, the part from 5 the month and
    // the part from 8 the day.
    today = std::chrono::sys_days(std::chrono::year(std::stoi(now)) / std::stoi(now.substr(5)) / std::stoi(now.substr(8)));
    const std::chrono::weekday weekday(std::chrono::floor<days>(today));
    // iso_encoding counts Monday as 1 and Sunday as 7, so a Sunday goes back six days and still
    // belongs to the week that is ending.
    monday_ = today - days(weekday.iso_encoding() - 1);
    std::map<std::string, std::vector<std::string>> known;
    for (auto& row :
         db.rows("SELECT PostalCode, GeoLocationKey, StateCode, City FROM CodeGeoLocation WHERE StateCode IN ('IL', 'IN', 'WI')"))
        known[row[0]] = row;
    // A postal code that the table doesn't have for these three states makes at() throw, and no
    // Agency comes into being.
    for (const auto& [branch, codes] : surroundings)
        for (const std::string code : codes) {
            const auto& place = known.at(code);
            places.push_back({std::stoi(place[1]), code, place[2], place[3], branch});
        }
}

// This is FNV-1a with 64 bits. The same text gives the same seed in every run, which std::hash
// doesn't promise. The bytes are taken as unsigned, since a negative char would be widened with
// ones and change the seed.
Chance Agency::chanceFor(const std::string& record) const {
    std::uint64_t seed = 0xcbf29ce484222325ull;
    for (const unsigned char c : record) seed = (seed ^ c) * 0x100000001b3ull;
    return Chance(seed);
}

// Weeks and days may be negative, and day 0 is Monday: week(-1, 4, 17) is last Friday at 17:00.
Moment Agency::week(int weeks, int day, int hour, int minute) const {
    return monday_ + days(7 * weeks + day) + hours(hour) + minutes(minute);
}

// Steps one day at a time and counts only Monday to Friday; holidays count as workdays. From a
// Friday, offset 1 passes the weekend and ends on Monday. Offset 0 on a weekend goes forward to
// Monday without counting, so on a Saturday offsets 0 and 1 both give Monday.
Moment Agency::workday(int offset, int hour, int minute) const {
    const auto isFree = [](Moment day) { return std::chrono::weekday(std::chrono::floor<days>(day)).iso_encoding() > 5; };
    Moment day = today;
    for (const days step(offset < 0 ? -1 : 1); offset != 0 || isFree(day);) {
        day += step;
        if (!isFree(day) && offset != 0) offset -= int(step.count());
    }
    return day + hours(hour) + minutes(minute);
}

// Saturday goes back one day and Sunday two, to the Friday. A moment after yesterday 16:00 moves
// to the last workday before today and keeps its drawn time, so records that should have happened
// don't lie ahead.
Moment Agency::inOffice(Chance& chance, Moment day) const {
    const int weekday = int(std::chrono::weekday(std::chrono::floor<days>(day)).iso_encoding());
    const int hour = chance.between(8, 15), minute = chance.below(12) * 5;
    const Moment when = midnight(day) - days(std::max(weekday - 5, 0)) + hours(hour) + minutes(minute);
    return when > this->day(-1, 16) ? workday(-1, hour, minute) : when;
}

// Finds the customer's first division and counts on from there, so the divisions of one customer
// must stand next to each other in the deque. The customer must have more than number of them,
// since nothing is checked here.
const Division& Agency::division(const std::string& customer, std::size_t number) const {
    const auto first = std::ranges::find_if(divisions, [&](const Division& d) { return d.customer->id == customer; });
    return *(first + std::ptrdiff_t(number));
}

std::string Agency::recruiter(Chance& chance, const std::string& branch) const {
    static const std::map<std::string, std::vector<const char*>> users = {
        {"CHI", {"ANNA", "demo"}}, {"SCH", {"BOB"}}, {"NAP", {"CARLA"}}, {"JOL", {"FRANK"}}, {"HAM", {"FRANK"}}, {"MKE", {"DAVID"}}};
    return chance.pick(users.at(branch));
}

// Draws below 50, the desk half of the numbers, so it can't meet one from mobile. Two calls may
// give the same number.
std::string Agency::phone(Chance& chance, const std::string& branch) const {
    const char* const area = chance.pick(areaCodes.at(branch));
    return number(area, chance.below(50));
}

// "E00000002" keeps its E and gets sixteen digits in groups of six, six and four. The code depends
// on the id alone, so it can be worked out again wherever it is needed.
std::string Agency::registrationCode(const std::string& id) const {
    Chance digits = chanceFor("code of " + id);
    std::string code = id.substr(0, 1) + "000000-000000-0000";
    for (char& c : code)
        if (c == '0') c = char('0' + digits.below(10));
    return code;
}

// Gives out 50 to 99 under one area code, then goes on with the next. For CHI the first 50 calls
// use 312 and the next 50 use 773; after 200 the modulo begins again with 312. A branch with one
// area code begins again after 50.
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

// Draws from the places of all branches until one fits, so the branch must have at least one place
// or the loop doesn't end.
const Place& Agency::placeNear(Chance& chance, const std::string& branch) const {
    while (true) {
        const Place& place = chance.pick(places);
        if (place.branch == branch) return place;
    }
}

// The first place whose city occurs in the name wins, even if another branch looks after it.
// Chance is used only when no city is found, so a changed name can also shift the later draws from
// the same Chance.
const Place& Agency::placeOf(Chance& chance, const std::string& name, const std::string& branch) const {
    const auto named = std::ranges::find_if(places, [&](const Place& p) { return name.find(p.city) != std::string::npos; });
    return named == places.end() ? placeNear(chance, branch) : *named;
}

// Keeps the first two characters and those from the seventh on, which drops the day between month
// and year.
std::string monthYear(Moment moment) {
    const std::string date = dateText(moment);
    return date.substr(0, 2) + date.substr(6);
}

} // namespace demo
