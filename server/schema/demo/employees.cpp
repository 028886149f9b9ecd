#include "agency.h"

#include <algorithm>

namespace demo {

namespace {

std::string monthYear(Moment moment) {
    const std::string date = dateText(moment);
    return date.substr(0, 2) + date.substr(6);
}

struct Job {
    std::string employer;
    std::string title;
    Moment start;
    Moment end;
};

std::string resumeText(const Employee& person, const std::string& phone, const std::string& school,
                       const std::vector<Job>& jobs) {
    std::string text = person.first + " " + person.last + "\n(" + phone.substr(0, 3) + ") " + phone.substr(3, 3) +
                       "-" + phone.substr(6) + "\n\n" + std::string(person.trade->title) + " looking for " +
                       (person.isCareer ? "a permanent position" : "steady work") + ".\n\nEXPERIENCE\n";
    for (const Job& job : jobs) {
        text += job.title + ", " + job.employer + ", " + monthYear(job.start).insert(2, "/") + " to " +
                monthYear(job.end).insert(2, "/") + "\n";
        if (&job == &jobs.front())
            for (const auto& duty : person.trade->duties) text += "- " + std::string(duty) + "\n";
    }
    return text + "\nEDUCATION\n" + school + "\n";
}

std::string rtf(const std::string& text) {
    std::string result = "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0\\fswiss Arial;}}\\fs20 ";
    for (const char c : text) {
        if (c == '\n')
            result += "\\par\n";
        else
            result += c;
    }
    return result + "}";
}

void addPayroll(Agency& agency, const Employee& person, int number, bool isWoman) {
    Chance& chance = agency.chance;
    char digits[16];
    std::snprintf(digits, sizeof digits, "9%08d", number % 100000000); // numbers that begin with 9 are never issued
    agency.db.insert("EmployeePRMaster", {{"Employee_ID", person.id},
                                          {"SocialSecurityNumber", digits},
                                          {"BirthDate", person.born},
                                          {"Gender", isWoman ? "F" : "M"},
                                          {"EthnicOrigin", "X"},
                                          {"MaritalStatus", chance.percent(45) ? "M" : "S"},
                                          {"HireDate", person.hired},
                                          {"PayGrade", "A"},
                                          {"CheckHandlingCode", chance.percent(80) ? "DD" : "MAIL"},
                                          {"ACA_Classification", "V"},
                                          {"FedFilingStatus", "S"},
                                          {"EICFilingStatus", "NONE"},
                                          {"FedExemptions", chance.below(4)},
                                          {"FedAdditionalWith", 0.0},
                                          {"FedEstimatedWith", 0.0},
                                          {"W42020_DependentClaimAmount", 0.0},
                                          {"IsCitizenUS", true}});
    agency.db.insert("EmployeePRState", {{"Employee_ID", person.id},
                                         {"StateCode", person.state},
                                         {"FilingStatus", "S"},
                                         {"Dependents", chance.below(3)}});
}

bool isKnown(const Agency& agency, const Employee& person) {
    return std::any_of(agency.employees.begin(), agency.employees.end(),
                       [&](const Employee& e) { return e.first == person.first && e.last == person.last; });
}

Employee newPerson(Agency& agency) {
    static constexpr const char* recruiters[] = {"ANNA", "BOB", "FRANK", "demo"};
    static constexpr const char* branches[] = {"CHI", "CHI", "CHI", "SCH", "SCH", "NAP", "JOL", "HAM", "MKE", "MKE"};
    Chance& chance = agency.chance;
    Employee person;
    person.id = agency.db.newKey("EmployeeMaster");
    person.isWoman = chance.percent(52);
    person.first = chance.pick(person.isWoman ? womenNames : menNames);
    do person.last = chance.pick(lastNames);
    while (agency.employees.size() < 1000 && isKnown(agency, person));
    person.isCareer = chance.percent(8);
    person.trade = &chance.pick(person.isCareer ? careers : trades);
    person.isActive = chance.percent(90);
    person.branch = chance.pick(branches);
    person.owner = chance.pick(recruiters);
    person.mobile = agency.phone(person.branch);
    person.applied = agency.day(-chance.between(3, 1400), chance.between(8, 16), chance.below(60));
    person.born = std::chrono::floor<days>(person.applied) - days(chance.between(20 * 366, 60 * 366));
    person.isHired = chance.percent(75);
    person.hired =
        agency.known(std::chrono::floor<days>(person.applied) + days(person.isHired ? chance.between(1, 20) : 0));
    person.freeFrom = person.hired;
    return person;
}

void addMaster(Agency& agency, Employee& person, int number, bool isLiving) {
    static constexpr const char* sources[] = {"WLK", "WEB", "WEB", "REF", "JOB", "JOB", "FAIR", "SCH", "RET"};
    const std::vector<std::string> relations = person.isWoman
                                                   ? std::vector<std::string>{"Husband", "Brother", "Father"}
                                                   : std::vector<std::string>{"Wife", "Sister", "Mother"};
    static constexpr const char* hotReasons[] = {"Free now, great references", "Certified, can start tomorrow",
                                                 "Customer wants this person back",
                                                 "Two years with us, between jobs"};
    Chance& chance = agency.chance;
    const Place& home = agency.placeNear(person.branch);
    person.state = home.state;
    const std::string street = agency.street();
    const std::string relative(isLiving && chance.percent(80) ? chance.pick(person.isWoman ? menNames : womenNames)
                                                              : "");
    const bool isHot = isLiving && person.isActive && chance.percent(5);
    std::string mail = person.first + "." + person.last + (isLiving ? "" : std::to_string(number)) + "@example.com";
    std::erase(mail, '\'');

    agency.db.gather("EmployeeMaster",
                     {{"Employee_ID", person.id},
                      {"EmployeeNumber", agency.db.newNumber("OrderAssignment")},
                      {"Salutation", person.isWoman ? "Ms." : "Mr."},
                      {"First_Name", person.first},
                      {"Middle_Name", std::string(1, char('A' + chance.below(20)))},
                      {"Last_Name", person.last},
                      {"Status", person.isActive ? "1" : "2"},
                      {"Branch_ID", person.branch},
                      {"UserOwner", person.owner},
                      {"Classification", person.isCareer ? "C" : "T"},
                      {"Service_Area", std::string(person.trade->serviceArea)},
                      {"Specialty", std::string(person.trade->specialty)},
                      {"ResidenceAddress1", street},
                      {"ResidencePostalCode", home.postalCode},
                      {"ResidenceGeoLocationKey", home.key},
                      {"Address1", street},
                      {"PostalCode", home.postalCode},
                      {"GeoLocationKey", home.key},
                      {"Phone", agency.phone(person.branch)},
                      {"MobilePhone", person.mobile},
                      {"SMSCarrier", chance.percent(50) ? "A" : "B"},
                      {"InternetSMTPEmail", mail},
                      {"EmergencyContact_First_Name", relative},
                      {"EmergencyContact_Last_Name", relative.empty() ? relative : person.last},
                      {"EmergencyContact_Relationship", relative.empty() ? "" : chance.pick(relations)},
                      {"EmergencyContact_PhoneDaytime", relative.empty() ? "" : agency.phone(person.branch)},
                      {"PlacementTemporary", !person.isCareer},
                      {"PlacementTemporaryToHire", chance.percent(40)},
                      {"PlacementCareer", person.isCareer},
                      {"Source", chance.pick(sources)},
                      {"SourceDate", person.applied},
                      {"HotDate", isHot ? Cell(agency.day(-chance.below(20))) : Cell(nullptr)},
                      {"HotComment", isHot ? Cell(chance.pick(hotReasons)) : Cell(nullptr)},
                      {"Alert_Message", isLiving && chance.percent(2)
                                            ? Cell("Severe peanut allergy. Tell the customer before the first day.")
                                            : Cell(nullptr)},
                      {"CreateDatetime", person.applied},
                      {"CreateUser", person.owner}});
}

void addSkills(Agency& agency, const Employee& person) {
    Chance& chance = agency.chance;
    Database& db = agency.db;
    db.insert("EmployeeServiceArea",
              {{"Employee_ID", person.id}, {"Service_Area", std::string(person.trade->serviceArea)}});
    db.insert("EmployeeSpecialty", {{"EmployeeKey", person.id},
                                    {"SpecialtyCode", std::string(person.trade->specialty)},
                                    {"Years", chance.between(1, 15)}});

    std::vector<std::string_view> skills(person.trade->skills.begin(), person.trade->skills.end());
    const std::string_view further = chance.pick(chance.pick(trades).skills);
    if (std::find(skills.begin(), skills.end(), further) == skills.end()) skills.push_back(further);
    for (const auto& skill : skills)
        db.insert("EmployeeSkill", {{"Employee_ID", person.id},
                                    {"Skill_ID", std::string(skill)},
                                    {"Status", person.isActive ? "1" : "2"},
                                    {"Years_Experience", chance.between(1, 14)},
                                    {"Actual_Job_Experience", chance.percent(80)},
                                    {"Confidence", std::to_string(chance.between(1, 4))}});
}

void addAvailability(Agency& agency, const Employee& person) {
    Chance& chance = agency.chance;
    const double wage = person.trade->pay + chance.between(-1, 2);
    agency.db.insert("EmployeeAvailability", {{"Employee_ID", person.id},
                                              {"First_Date_Available", agency.day(chance.between(-60, 14))},
                                              {"Weekly_Hour_Preference", chance.percent(85) ? 40 : 24},
                                              {"Wage_Required", wage},
                                              {"Salary_Required", wage * 2080},
                                              {"WageDesired", wage + 2},
                                              {"SalaryDesired", (wage + 2) * 2080},
                                              {"Maximum_Travel_Mileage", chance.between(1, 6) * 5},
                                              {"Overtime", chance.percent(60)},
                                              {"Transportation", chance.percent(75) ? "C" : "B"},
                                              {"Notice_Required", person.isCareer ? "2W" : "0"},
                                              {"Assignment_Duration", chance.percent(70) ? "A" : "L"},
                                              {"Monday_Shift", "#"},
                                              {"Tuesday_Shift", "#"},
                                              {"Wednesday_Shift", "#"},
                                              {"Thursday_Shift", "#"},
                                              {"Friday_Shift", "#"},
                                              {"Saturday_Shift", chance.percent(40) ? "#" : "N"},
                                              {"Sunday_Shift", "N"}});
}

void addPast(Agency& agency, const Employee& person, bool isLiving) {
    Chance& chance = agency.chance;
    Database& db = agency.db;
    const std::string school(chance.pick(schools));
    const bool isHighSchool = school.find("High") != std::string::npos;
    const Moment graduated = person.born + days((isHighSchool ? 18 : 20) * 365 + chance.below(200));
    db.gather("EmployeeEducation", {{"Education_ID", db.newKey("EmployeeEducation")},
                                    {"Employee_ID", person.id},
                                    {"Institution_Name", school},
                                    {"Institution_Type", isHighSchool ? "HS" : "CC"},
                                    {"Degree", person.isCareer ? "BS"
                                               : isHighSchool  ? "HS"
                                                               : "AA"},
                                    {"Major_Study", person.isCareer ? Cell("Business") : Cell(nullptr)},
                                    {"Start_Date", monthYear(graduated - days(4 * 365))},
                                    {"End_Date", monthYear(graduated)},
                                    {"IncludeInAutoResume", true}});

    std::vector<Job> jobs;
    Moment end = person.applied - days(chance.between(5, 200));
    for (int n = chance.between(1, isLiving ? 3 : 1); n > 0; --n) {
        const Moment start = std::max(end - days(chance.between(200, 1500)), person.born + days(17 * 366));
        if (end - start < days(60)) break;
        jobs.push_back({std::string(chance.pick(formerEmployers)),
                        std::string(jobs.empty() ? person.trade->title : chance.pick(person.trade->earlier)), start,
                        end});
        end = start - days(chance.between(10, 120));
    }
    for (const Job& job : jobs)
        db.gather("EmployeePastEmployer", {{"Past_Employer_ID", db.newKey("EmployeePastEmployer")},
                                           {"Employee_ID", person.id},
                                           {"Company_Name", job.employer},
                                           {"Phone", agency.phone(person.branch)},
                                           {"Job_Title", job.title},
                                           {"Job_Description", std::string(chance.pick(person.trade->duties))},
                                           {"Start_Date", monthYear(job.start)},
                                           {"End_Date", monthYear(job.end)},
                                           {"Hourly_End_Pay", double(person.trade->pay - 1)},
                                           {"Termination_Code", chance.percent(60) ? "QN" : "LK"},
                                           {"Reference_Check", chance.percent(50)},
                                           {"Reference_Allowed", true},
                                           {"IncludeInAutoResume", true}});

    const std::string resume = resumeText(person, person.mobile, school, jobs);
    db.insert("Resume", {{"Employee_ID", person.id},
                         {"Resume_Text", resume},
                         {"Resume_RTF", isLiving ? Cell(rtf(resume)) : Cell(nullptr)},
                         {"ModifyDatetime", person.applied}});
}

void addPapersAndCalls(Agency& agency, const Employee& person, int number) {
    Chance& chance = agency.chance;
    Database& db = agency.db;
    db.insert("EmployeeDOT", {{"EmployeeDOT_ID", db.newKey("EmployeeDOT")},
                              {"Employee_ID", person.id},
                              {"DOT_Code", std::string(person.trade->occupation)},
                              {"Years_Experience", chance.between(1, 12)},
                              {"Confidence", "3"}});
    db.insert("EmployeeApplication", {{"Employee_ID", person.id},
                                      {"Application_Date", person.applied},
                                      {"Lifting_Ability", person.trade->serviceArea == "IN" ? "50" : "25"},
                                      {"Recruiting_Source", "WEB"},
                                      {"Drug_Test_Response", true},
                                      {"Veteran_OFCCP_Pre", "X"},
                                      {"Disability_OFCCP", "X"},
                                      {"US_Security_Clearance", "N"}});
    if (!person.trade->credential.empty())
        db.insert("EmployeeCredentials", {{"Employee_ID", person.id},
                                          {"Credential_ID", std::string(person.trade->credential)},
                                          {"IssueDate", agency.day(-chance.between(200, 900))},
                                          {"ExpirationDate", agency.day(chance.between(-30, 700))},
                                          {"RestrictAssignmentIfExpired", true},
                                          {"AlertUponExpiration", true},
                                          {"IncludeInAutoResume", true}});
    if (person.isHired) addPayroll(agency, person, number, person.isWoman);
    const int since = int((agency.today - person.applied) / days(1));
    for (int n = chance.between(1, 4); n > 0; --n)
        addNote(agency, {.text = chance.pick(employeeCalls),
                         .event = n == 1 ? "IN" : "GC",
                         .method = n == 1 ? "P" : "V",
                         .user = person.owner,
                         .when = n == 1 ? person.applied + hours(1)
                                        : agency.workday(-chance.between(1, std::min(300, since)),
                                                         chance.between(8, 17), chance.below(12) * 5),
                         .employee = &person});
}

} // namespace

void addEmployees(Agency& agency, int count) {
    const bool isLiving = count <= 5000; // otherwise rows for measurements: no more than searches and lists read
    for (int i = 0; i < count; ++i) {
        Employee person = newPerson(agency);
        addMaster(agency, person, i + 1, isLiving);
        agency.employees.push_back(std::move(person));
    }
    agency.db.insertGathered();
    int number = 0;
    for (const Employee& person : agency.employees) {
        addSkills(agency, person);
        addAvailability(agency, person);
        addPast(agency, person, isLiving);
        if (isLiving) addPapersAndCalls(agency, person, ++number);
    }
    agency.db.insertGathered();
}

} // namespace demo
