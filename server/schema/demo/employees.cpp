/*
 * Fills the demo database with people and gathers the rows of their employee tables. A fixed list
 * of cases comes first, and everybody after it is drawn by chance. newPerson builds the Employee
 * that stays in agency.employees, and addMaster writes the main row and sets the home state that
 * addPayroll reads, so these two run before the rest. Skills and availability follow for each
 * person, payroll for the hired ones, papers and the office's own fields for those the agency
 * counts as well known. Functions that draw take a Chance named after the topic and the person's
 * key, except alertFor and addInterview, which go on with their caller's.
 */
#include "agency.h"

namespace demo {

namespace {

// One person with a fixed part in the demo. newPerson finds the entry by its position, which is
// the number of employees made so far, so inserting or moving a row changes which key gets which
// case.
struct Case {
    const char* first;
    const char* last;
    bool isWoman;
    // A billing code that must exist in trades or careers, because newPerson uses the result of
    // tradeNamed without asking for null.
    const char* trade;
    const char* branch;
    int applied; // weeks ago
    // The rows that say false get no payroll record, because addEmployees asks for this before it
    // calls addPayroll.
    bool isHired = true;
};

// In the order of their keys, see cast.h.
const Case cases[] = {{"Rosa", "Quintero", true, "WHSE", "CHI", 190},     {"Marcus", "O'Dell", false, "WHSE", "SCH", 63},
                      {"Terrence", "Boyd", false, "WHSE", "CHI", 112},    {"Keisha", "Palmer", true, "WHSE", "SCH", 98},
                      {"Dmitri", "Volkov", false, "WHSE", "CHI", 87},     {"Beatriz", "Salgado", true, "WHSE", "SCH", 75},
                      {"Tyrone", "Maddox", false, "FORK", "JOL", 20},     {"Priya", "Raman", true, "DATA", "CHI", 0, false},
                      {"Priya", "Raman", true, "DATA", "CHI", 53, false}, {"Walter", "Novak", false, "MACH", "NAP", 81},
                      {"Aisha", "Coleman", true, "CNAS", "CHI", 104},     {"Omar", "Haddad", false, "CNAS", "CHI", 44},
                      {"Lucia", "Ferrante", true, "MACH", "SCH", 60},     {"Jasmine", "Ortega", true, "RCPT", "CHI", 12},
                      {"Victor", "Lindahl", false, "ACCT", "NAP", 33},    {"Helen", "Brückner", true, "PLMG", "CHI", 40},
                      {"Frank", "Deluca", false, "WELD", "HAM", 130},     {"Mei", "Tanaka", true, "MACH", "SCH", 28}};

// Looks through trades first and then through careers, so a code that is in both gives the one
// from trades. The pointer leads into these lists, which keep the ownership; an unknown code gives
// null.
const Trade* tradeNamed(std::string_view code) {
    for (const std::vector<Trade>* each : {&trades, &careers})
        for (const Trade& trade : *each)
            if (trade.billingCode == code) return &trade;
    return nullptr;
}

// Returns the person without storing it. The caller has to append it before the next call, because
// both the index into the cases and the phone of the known applicant depend on the list.
Employee newPerson(Agency& agency, std::set<std::string>& names) {
    // Repeats serve as weights: CHI fills three of the ten places and NAP one, so CHI is drawn
    // about three times as often.
    static constexpr const char* branches[] = {"CHI", "CHI", "CHI", "SCH", "SCH", "NAP", "JOL", "HAM", "MKE", "MKE"};
    Employee person;
    person.id = agency.db.newKey("EmployeeMaster");
    // Zero for the first person, because the new one is appended only after this function has
    // returned. With 18 cases the numbers 0 to 17 find their entry, and 18 is the first random
    // person.
    const std::size_t number = agency.employees.size();
    const Case* const known = number < std::size(cases) ? &cases[number] : nullptr;
    Chance chance = agency.chanceFor("person " + person.id);
    person.isWoman = known ? known->isWoman : chance.percent(52);
    // Draws again while the name is taken, but only for the first 1000 people. From number 1000 on
    // a duplicate is accepted, so the loop can't run forever once the lists of names are used up.
    // A known person gets one pass, since a second would bring the same name again.
    do {
        person.first = known ? known->first : chance.pick(person.isWoman ? womenNames : menNames);
        person.last = known ? known->last : chance.pick(lastNames);
    } while (!known && number < 1000 && names.contains(person.name()));
    // Has to come after the loop, which asks the same set. False means that a namesake exists, and
    // then the mail address below needs a number.
    const bool isNew = names.insert(person.name()).second;
    person.isCareer = chance.percent(8);
    person.trade = &chance.pick(person.isCareer ? careers : trades);
    person.branch = chance.pick(branches);
    // Weeks since the application: 60 of 100 people applied more than a year ago, the others
    // later. Those with 0 or 1 are too new and aren't hired, whatever the draw on the next line
    // says.
    int applied = chance.percent(60) ? chance.between(54, 200) : chance.between(0, 53);
    person.isHired = chance.percent(78) && applied > 1;
    person.isActive = chance.percent(92);
    // The case overrules what was drawn above. This has to happen before the dates, the owner and
    // the phone are worked out, as they use the final values of applied, isHired and branch.
    if (known) {
        person.trade = tradeNamed(known->trade);
        // For a case this follows from the trade and not from a draw, so the table needs no column
        // for it.
        person.isCareer = person.trade->serviceArea == "PR" || person.trade->serviceArea == "EX";
        person.branch = known->branch;
        applied = known->applied;
        person.isHired = known->isHired;
        person.isActive = person.id != cast::inactive;
    }
    // Twenty weeks ago is asked for as week -20, on one of five days and with an hour from 8 to
    // 15.
    person.applied = agency.known(agency.week(-applied, chance.below(5), chance.between(8, 15), chance.below(60)));
    // Replaces the time from the table and so must stand before the next lines, which count from
    // applied.
    if (person.id == cast::applicant) person.applied = agency.day(-1, 15, 20);
    // For somebody who isn't hired this is the day of the application itself, at midnight; the
    // others follow one to six days later. Only isHired tells the two apart, as the date is set
    // for both.
    person.hired = midnight(person.applied) + days(person.isHired ? chance.between(1, 6) : 0);
    person.freeFrom = person.hired;
    // With 366 days to the year everybody is at least 19 when applying: 19 * 366 is 6954 days,
    // while 19 years with five leap days have 6940.
    person.born = midnight(person.applied) - days(chance.between(19 * 366, 61 * 366));
    person.owner = agency.recruiter(chance, person.branch);
    // The known applicant shares the phone number of the person made just before. back() needs an
    // earlier person, so this case can't be the first of the table.
    person.mobile = person.id == cast::knownApplicant ? agency.employees.back().mobile : agency.mobile(person.branch);

    // A copy, so that the misspelling below reaches only the mail address and the first name in
    // the record stays right.
    std::string first = person.first;
    // Swaps the second and the third letter, so Marcus would turn into Mracus; the name needs
    // three letters for that. tellCast in history.cpp writes the entry about the mail that came
    // back.
    if (person.id == cast::bouncedMail) std::swap(first[1], first[2]);
    // The last name of the placed person has an umlaut, and the address spells it with plain
    // letters.
    person.mail = first + "." + (person.id == cast::placed ? "Brueckner" : person.last);
    // The number is the person's index and so differs between namesakes. The two equal names at
    // index 7 and 8 of the table get different addresses because the second has an 8 before the at
    // sign.
    if (!isNew) person.mail += std::to_string(number); // somebody has this name already
    person.mail += "@example.com";
    // Works on the finished address, so O'Dell appears there as ODell while the record keeps the
    // apostrophe.
    std::erase(person.mail, '\'');
    return person;
}

// The two fixed cases return before a draw is made. Of the others about 3 in 100 get a random
// text, and the rest an empty one, which addMaster passes through orNull.
std::string alertFor(const Employee& person, Chance& chance) {
    if (person.id == cast::injured) return "Light work only until the doctor says otherwise. No lifting above 10 pounds.";
    // Agrees with addPapers, where the credential of the same person ended ten days ago.
    if (person.id == cast::expiredCredential) return "Certificate has expired. No new assignment before the renewal is here.";
    static constexpr const char* others[] = {"Severe peanut allergy. Tell the customer before the first day.",
                                             "Call only after 3 PM, works nights elsewhere.", "Has no car until further notice."};
    return chance.percent(3) ? chance.pick(others) : "";
}

void addMaster(Agency& agency, Employee& person) {
    static constexpr const char* sources[] = {"WLK", "WEB", "WEB", "REF", "JOB", "JOB", "FAIR", "SCH", "RET", "SOC"};
    // The list for women holds male relatives and the other one female relatives. That has to
    // match the relative's first name, which is drawn below from the names of the other sex.
    static const Words relationsOfWomen = {"Husband", "Brother", "Father"}, relationsOfMen = {"Wife", "Sister", "Mother"};
    static constexpr const char* sizes[] = {"S", "M", "M", "L", "L", "XL"};
    static constexpr const char* hotReasons[] = {"Free now, great references", "Certified, can start tomorrow",
                                                 "Customer wants this person back", "Two years with us, between jobs"};
    Chance chance = agency.chanceFor("master " + person.id);
    const Place& home = agency.placeNear(chance, person.branch);
    person.state = home.state;
    // Drawn once and used for both groups of address fields, as home is, so that they agree.
    const std::string street = agency.street(chance);
    const std::string relative(chance.pick(person.isWoman ? menNames : womenNames));
    const std::string alert = alertFor(person, chance);
    // This and the next two values are drawn for everybody, also for people who don't get on the
    // hot list, so that the draws after them don't depend on the outcome.
    const bool isHot = chance.percent(11);
    const int hotFor = chance.below(14);
    const std::string_view hotReason = chance.pick(hotReasons);
    // The fixed hot case is on the list in any event. Others need the draw and must be active, and
    // the remaining cases are kept out, so that none of them turns up there by accident.
    const bool isOnHotList = person.id == cast::hot || (isHot && person.isActive && !person.isCase());
    // Classification asks for career first and for hired second, so a career person who isn't
    // hired still gets C. Middle initials run from A to T, as below(20) ends at 19. The badge
    // drops the first four characters of the key, which must have that many, or substr throws.
    // Only the new applicant has a pending approval, dated to the application. Braces evaluate
    // their items from top to bottom, so moving a line with a draw changes the values of those
    // behind it.
    agency.db.gather("EmployeeMaster", {{"Employee_ID", person.id},
                                        {"EmployeeNumber", agency.db.newNumber("OrderAssignment")},
                                        {"WebRegistrationCode", agency.registrationCode("E" + person.id)},
                                        {"Salutation", person.isWoman ? "Ms." : "Mr."},
                                        {"First_Name", person.first},
                                        {"Middle_Name", std::string(1, char('A' + chance.below(20)))},
                                        {"Last_Name", person.last},
                                        {"Status", person.isActive ? "1" : "2"},
                                        {"Branch_ID", person.branch},
                                        {"UserOwner", person.owner},
                                        {"Classification", person.isCareer  ? "C"
                                                           : person.isHired ? "T"
                                                                            : "A"},
                                        {"Service_Area", person.trade->serviceArea},
                                        {"Specialty", person.trade->specialty},
                                        {"ResidenceAddress1", street},
                                        {"ResidencePostalCode", home.postalCode},
                                        {"ResidenceGeoLocationKey", home.key},
                                        {"Address1", street},
                                        {"PostalCode", home.postalCode},
                                        {"GeoLocationKey", home.key},
                                        {"Phone", agency.phone(chance, person.branch)},
                                        {"MobilePhone", person.mobile},
                                        {"SMSCarrier", chance.percent(50) ? "A" : "B"},
                                        {"InternetSMTPEmail", person.mail},
                                        {"EmergencyContact_First_Name", relative},
                                        {"EmergencyContact_Last_Name", person.last},
                                        {"EmergencyContact_Relationship", chance.pick(person.isWoman ? relationsOfWomen : relationsOfMen)},
                                        {"EmergencyContact_PhoneDaytime", agency.phone(chance, person.branch)},
                                        {"PlacementTemporary", !person.isCareer},
                                        {"PlacementTemporaryToHire", chance.percent(40)},
                                        {"PlacementCareer", person.isCareer},
                                        {"Source", person.id == cast::applicant ? "WEB" : chance.pick(sources)},
                                        {"SourceDate", person.applied},
                                        {"HotDate", isOnHotList ? Cell(agency.workday(-hotFor, 0)) : Cell(nullptr)},
                                        {"HotComment", isOnHotList ? Cell(hotReason) : Cell(nullptr)},
                                        {"Alert_Message", orNull(alert)},
                                        {"ApprovalPending", person.id == cast::applicant ? Cell(person.applied) : Cell(nullptr)},
                                        {"ApprovalPendingType", person.id == cast::applicant ? Cell("FRWNEW") : Cell(nullptr)},
                                        {"UserDefined1", person.isHired ? Cell("B" + person.id.substr(4)) : Cell(nullptr)}, // badge
                                        {"UserDefined2", person.isHired ? Cell(chance.pick(sizes)) : Cell(nullptr)}, // of the uniform
                                        {"IsManageSchedule", chance.percent(33)},
                                        {"CreateDatetime", person.applied},
                                        {"CreateUser", person.owner}});
}

// Service area, specialty and occupation come straight from the trade and are written for each
// person; only the skills can be left out.
void addSkills(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("skills " + person.id);
    agency.db.gather("EmployeeServiceArea", {{"Employee_ID", person.id}, {"Service_Area", person.trade->serviceArea}});
    agency.db.gather("EmployeeSpecialty",
                     {{"EmployeeKey", person.id}, {"SpecialtyCode", person.trade->specialty}, {"Years", chance.between(1, 15)}});
    agency.db.gather("EmployeeDOT", {{"EmployeeDOT_ID", agency.db.newKey("EmployeeDOT")},
                                     {"Employee_ID", person.id},
                                     {"DOT_Code", person.trade->occupation},
                                     {"Years_Experience", chance.between(1, 12)},
                                     {"Confidence", "3"}});
    // Cases keep their skills. Everybody else has a chance of 10 in 100 to end here, with the
    // three rows above and no skill.
    if (chance.percent(10) && !person.isCase()) return; // "Add All Skills" finds them in the resume

    // A copy, because one more skill may be added below and the trade is shared by everybody who
    // works in it.
    Words skills = person.trade->skills;
    // One skill of any trade, possibly of the person's own. The search leaves it out if the list
    // has it already, as it would otherwise give two rows with the same person and skill.
    const std::string_view further = chance.pick(chance.pick(trades).skills);
    if (std::ranges::find(skills, further) == skills.end()) skills.push_back(further);
    for (const auto& skill : skills)
        agency.db.gather("EmployeeSkill", {{"Employee_ID", person.id},
                                           {"Skill_ID", skill},
                                           {"Status", person.isActive ? "1" : "2"},
                                           {"Years_Experience", chance.between(1, 14)},
                                           {"Actual_Job_Experience", chance.percent(80)},
                                           {"Confidence", std::to_string(chance.between(1, 4))}});
}

void addAvailability(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("availability " + person.id);
    // All four amounts below follow from this one. 2080 is 40 hours in 52 weeks: with a pay of 18
    // and a draw of 1 the wage is 19 and the salary 39520, and the desired ones, two more for each
    // hour, are 21 and 43680.
    const double wage = person.trade->pay + chance.between(-1, 2);
    // Salaries count weeks of 40 hours even for somebody who prefers 24. The mileage moves in
    // steps of five, so a draw of 3 means 15.
    agency.db.gather("EmployeeAvailability", {{"Employee_ID", person.id},
                                              {"First_Date_Available", agency.week(chance.between(-8, 2))},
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

// Called for hired people only, and after addMaster, because the row for the state needs what was
// found there.
void addPayroll(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("payroll " + person.id);
    // The key has to be a number, or stoi throws.
    const int number = std::stoi(person.id);
    char ssn[16]; // numbers that begin with 9 and have 00 to 49 in the middle are never issued
    // The three parts are taken from different places of the key, so two keys below 50 million
    // can't give the same result. 1234567 gives 02 (1234567 / 500000), 23 (123 % 50) and 4567,
    // together 902234567. Nine digits and the closing zero fit into the buffer.
    std::snprintf(ssn, sizeof ssn, "9%02d%02d%04d", number / 500000 % 100, number / 10000 % 50, number % 10000);
    // Drawn once, because marital status and federal filing status have to agree.
    const bool isMarried = chance.percent(45);
    // The second draw for ACA_Classification is made only if the first one fails, so F and P get
    // about 5 of 100 people each.
    agency.db.gather("EmployeePRMaster", {{"Employee_ID", person.id},
                                          {"SocialSecurityNumber", ssn},
                                          {"BirthDate", person.born},
                                          {"Gender", person.isWoman ? "F" : "M"},
                                          {"EthnicOrigin", "X"},
                                          {"MaritalStatus", isMarried ? "M" : "S"},
                                          {"HireDate", person.hired},
                                          {"PayGrade", chance.percent(60) ? "A" : "B"},
                                          {"CheckHandlingCode", chance.percent(80) ? "DD" : "MAIL"},
                                          {"ACA_Classification", chance.percent(90)   ? "V"
                                                                 : chance.percent(50) ? "F"
                                                                                      : "P"},
                                          {"FedFilingStatus", isMarried ? "M" : "S"},
                                          {"EICFilingStatus", "NONE"},
                                          {"FedExemptions", chance.below(4)},
                                          {"FedAdditionalWith", 0.0},
                                          {"FedEstimatedWith", 0.0},
                                          {"W42020_DependentClaimAmount", 0.0},
                                          {"I9VerifiedDate", person.hired},
                                          {"IsCitizenUS", chance.percent(85)}});
    agency.db.gather("EmployeePRState",
                     {{"Employee_ID", person.id}, {"StateCode", person.state}, {"FilingStatus", "S"}, {"Dependents", chance.below(3)}});
    // About 4 of 100 people have a local row, and the full record has one in any event. The code
    // follows the branch, with CHI for those that are neither MKE nor HAM.
    if (chance.percent(4) || person.id == cast::fullRecord)
        agency.db.gather("EmployeePRLocal", {{"Employee_ID", person.id},
                                             {"LocalCode", person.branch == "MKE"   ? "MKE"
                                                           : person.branch == "HAM" ? "LAKE"
                                                                                    : "CHI"},
                                             {"FilingStatus", "S"},
                                             {"IsAutomatic", true},
                                             {"AdditionalAmount", 0.0}});
}

// Goes on with the Chance of addPapers instead of one of its own, so the answers and grades depend
// on what was drawn there before.
void addInterview(Agency& agency, const Employee& person, Chance& chance) {
    static const std::pair<const char*, std::vector<const char*>> answers[] = {
        {"1", {"A cousin works through us and is happy.", "Saw the sign from the bus.", "Wants to work close to home."}},
        {"3", {"Same work as the last title says, eight hours standing.", "A small team, everybody did everything."}},
        {"4", {"The company moved to another state.", "No raise in three years.", "Contract ended."}},
        {"9", {"On Monday, for as long as we like.", "With two weeks' notice.", "At once, but no Sundays."}},
        {"10", {"By car, forty minutes at most.", "With the first bus at 5:10.", "A neighbor works the same shift."}}};
    for (const auto& [question, texts] : answers)
        agency.db.gather("EmployeeInterview", {{"Employee_ID", person.id}, {"Question_ID", question}, {"Answer_Text", chance.pick(texts)}});
    // Draws anew at each call, so the six grades can differ. They are stored as text, from 2 to 4.
    const auto grade = [&] { return std::to_string(chance.between(2, 4)); };
    // An hour after the application, the same moment that tellPerson in history.cpp gives to its
    // interview entry, so both tell of one talk.
    agency.db.gather("EmployeeInterviewSummary", {{"Employee_ID", person.id},
                                                  {"Interview_User", person.owner},
                                                  {"Interview_DateTime", agency.known(person.applied + hours(1))},
                                                  {"Communication", grade()},
                                                  {"Penmanship", grade()},
                                                  {"Composure", grade()},
                                                  {"Grooming", grade()},
                                                  {"Speech", grade()},
                                                  {"Attire", grade()},
                                                  {"Comment", "Would put this person in front of any customer."}});
}

// isFull opens each condition below that guards a row, so that one person has every optional kind
// of paper. For the others the draws decide.
void addPapers(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("papers " + person.id);
    const bool isFull = person.id == cast::fullRecord;
    // One draw decides both the date and the result of the drug test, so a date comes with P and
    // no date with N.
    const bool isTested = chance.percent(40);
    agency.db.gather("EmployeeApplication", {{"Employee_ID", person.id},
                                             {"Application_Date", person.applied},
                                             {"Lifting_Ability", person.trade->serviceArea == "IN" ? "50" : "25"},
                                             {"Recruiting_Source", "WEB"},
                                             {"Drug_Test_Response", true},
                                             {"Drug_Test_Taken_Date", isTested ? Cell(person.hired) : Cell(nullptr)},
                                             {"Drug_Test_Taken_Result", isTested ? "P" : "N"},
                                             {"Veteran_OFCCP_Pre", "X"},
                                             {"Disability_OFCCP", "X"},
                                             {"US_Security_Clearance", "N"}});

    // Starts with what the trade asks for. If that is nothing, about 15 of 100 people have a
    // credential all the same, and the full record always does.
    std::string_view credential = person.trade->credential;
    if (credential.empty() && (chance.percent(15) || isFull)) credential = isFull ? "S01" : "S02";
    // At least 150 days have passed since the issue, so even the credential that ended ten days
    // ago was issued before its end.
    const int issued = chance.between(150, 900), left = chance.between(1, 700);
    if (!credential.empty())
        agency.db.gather("EmployeeCredentials", {{"Employee_ID", person.id},
                                                 {"Credential_ID", credential},
                                                 {"IssueDate", agency.day(-issued)},
                                                 {"ExpirationDate", agency.day(person.id == cast::expiredCredential ? -10 : left)},
                                                 {"RestrictAssignmentIfExpired", true},
                                                 {"AlertUponExpiration", true},
                                                 {"AlertDaysBeforeExpiration", 30},
                                                 {"UserToAlert", person.owner},
                                                 {"IncludeInAutoResume", true}});
    // Asks for the credential again, because the attachment hangs on the row above: Context_ID is
    // made of the person's key, an asterisk and the credential, and would otherwise point to
    // nothing.
    if (!credential.empty() && (chance.percent(20) || isFull)) {
        const std::string copy = "Copy of the certificate of " + person.name() + "\r\n";
        agency.db.gather("ATTACHMENTS", {{"Type", "ECR"},
                                         {"Context_ID", person.id + "*" + std::string(credential)},
                                         {"Title", "Certificate"},
                                         {"FileName", "certificate.txt"},
                                         {"Blob", engine::Blob(copy.begin(), copy.end())}});
    }
    if (chance.percent(25) || isFull)
        agency.db.gather("EmployeeAssignmentRequirements", {{"Employee_ID", person.id},
                                                            {"Assignment_Requirement", chance.percent(50) ? "D01" : "B01"},
                                                            {"Date_Met", person.hired},
                                                            {"Comment", "Clear"}});
    // Score_2 is drawn in hundreds, so 75 is stored as 7500.
    if (chance.percent(36) || isFull)
        agency.db.gather("EmployeeTestScore", {{"Employee_ID", person.id},
                                               {"ModifyDatetime", person.hired},
                                               {"Score_1", std::to_string(chance.between(25, 90))},
                                               {"Score_2", std::to_string(chance.between(60, 100) * 100)},
                                               {"Score_3", std::to_string(chance.between(55, 100))}});
    // Comes last, because addInterview draws from the same Chance and would shift the results of
    // whatever stood behind it.
    if (chance.percent(24) || isFull || person.id == cast::knownApplicant) addInterview(agency, person, chance);
}

// Two fields that the office has added to the employee's record.
void addOwnFields(Agency& agency) {
    // values is what people can be given, items what goes into the definition. A new way to work
    // has to be entered in both, with the same spelling.
    struct {
        const char* id;
        const char* caption;
        const char* type;
        const char* items;
        std::vector<const char*> values;
    } static const fields[] = {{"EM01000010", "Way to Work", "1", "Alone/In a car pool/By bus", {"Alone", "In a car pool", "By bus"}},
                               {"EM01000020", "Locker", "3", "", {"12", "27", "40", "88"}}};
    // The id of the field ties its definition, its label and its values together.
    for (const auto& field : fields) {
        agency.db.gather("QORCustomFieldDefinitions", {{"ComponentID", field.id},
                                                       {"ComponentType", field.type},
                                                       {"Height", "24"},
                                                       {"A_QOREwidth", "80"},
                                                       {"A_QORLookupTable", "CUSTOMITEMS"},
                                                       {"A_QORLookupType", "0"},
                                                       {"A_QORDef", "CustomDef"},
                                                       {"A_QORSColumn", "1"},
                                                       {"Items", field.items}});
        agency.db.gather("QORScreenLabels", {{"ScreenName", "frmEmpMaster"},
                                             {"FieldName", field.id},
                                             {"Caption", "{" + std::string(field.caption) + "}"},
                                             {"FontColor", "clWindowText"}});
        // Needs the finished list of employees, so addEmployees calls this function at its end.
        for (const Employee& person : agency.wellKnown(agency.employees)) {
            Chance chance = agency.chanceFor(field.id + person.id);
            // About one person in five has a value for a field, and the full record has both.
            if (chance.percent(20) || person.id == cast::fullRecord)
                agency.db.gather("QORCustomFieldValues",
                                 {{"ComponentID", field.id}, {"ComponentKey", person.id}, {"Value", chance.pick(field.values)}});
        }
    }
}

} // namespace

void addEmployees(Agency& agency) {
    // Lives through the whole run, so that newPerson knows the names of everybody before.
    std::set<std::string> names;
    // With fewer than 18 people the last cases of the table are left out. Each person is stored
    // first, because addMaster has to change the stored element and the next newPerson takes its
    // number from the size of the list.
    for (int i = 0; i < agency.people; ++i) {
        agency.employees.push_back(newPerson(agency, names));
        addMaster(agency, agency.employees.back());
    }
    // A second pass, over people who have their home state by now.
    for (const Employee& person : agency.employees) {
        addSkills(agency, person);
        addAvailability(agency, person);
        if (person.isHired) addPayroll(agency, person);
        if (agency.isWellKnown(person.id)) addPapers(agency, person);
    }
    addOwnFields(agency);
}

} // namespace demo
