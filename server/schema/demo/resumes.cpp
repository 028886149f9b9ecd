/*
 * Invents what each person did before joining and writes it down as table rows and as a resume.
 * addResumes loads one keyword per skill, then addPast makes up a school and a chain of jobs for
 * every employee, newest first, and hands the same facts to resumeOf. That fills a Paper, which
 * builds the RTF and the plain text side by side, so both always tell the same story. Well-known
 * people may also get a biography. Rows are gathered, not inserted here, and the draws come from
 * chances asked for by a text naming the person or the purpose.
 */
#include "agency.h"
#include "portrait.h"

namespace demo {

namespace {

// employer, town and title are always set; duties is filled for the newest job only and stays
// empty for earlier ones.
struct Job {
    std::string employer, town, title;
    Moment start, end;
    Words duties;
};

// Expects the month as two leading digits: "062019" would become "06/2019". A text shorter than
// two characters makes insert throw.
std::string when(Moment moment) { return monthYear(moment).insert(2, "/"); }
std::string period(const Job& job) { return when(job.start) + " - " + when(job.end); }

// One text in two forms: as a word processor stores it, and as the search reads it.
class Paper {
public:
    void line(const std::string& text, const char* look = "\\fs20") { put(look, text, "\\par\n"), plain("\r\n"); }
    void name(const std::string& text) { line(text, "\\b\\fs32"); }
    void heading(const std::string& text) { line(""), line(text, "\\b\\fs22\\cf1"); }
    // The negative first-line indent lets the bullet hang to the left of the text. The indent
    // lasts until it is changed, so it is set back to zero afterwards. The plain text gets the
    // line without a bullet.
    void bullet(const std::string& text) { rtf_ += "\\li280\\fi-180\\bullet  ", line(text), rtf_ += "\\li0\\fi0 "; }
    // Sets a right-aligned tab stop at 9300 twips, puts the first text in bold before the tab and
    // lets line() finish the paragraph. The closing \pard drops the tab stop again, or the next
    // paragraphs would inherit it. In the plain text a tab character keeps the two parts from
    // running together.
    void apart(const std::string& left, const std::string& right) { // the second at the right edge
        rtf_ += "\\tqr\\tx9300 ";
        put("\\b\\fs20", left, "\\tab "), plain("\t"), line(right), rtf_ += "\\pard ";
    }
    // One table row with two cells, the second ending at 9300 like the tab stop in apart().
    // Paragraphs are separated by \par, and the last one of a cell goes without, as it would add
    // an empty line. That test compares addresses, so the loop must go over references and not
    // copies. With an empty list the loop body never runs, and back() is not touched.
    void cells(const std::vector<std::string>& left, const std::vector<std::string>& right) {
        rtf_ += "\\trowd\\trgaph100\\cellx2600\\cellx9300\\pard\\intbl ";
        for (const auto* each : {&left, &right}) {
            for (const std::string& text : *each) put("\\fs20", text, &text == &each->back() ? "" : "\\par "), plain("\r\n");
            rtf_ += "\\cell ";
        }
        rtf_ += "\\row\\pard\n";
    }

    // The body is wrapped only when asked for, so rtf() can be called at any time. The colour
    // table starts with an empty entry, the automatic colour, which makes the blue one number 1,
    // the \cf1 of heading().
    std::string rtf() const {
        return "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0\\fswiss Arial;}}{\\colortbl;\\red53\\green93\\blue138;}" + rtf_ + "}";
    }
    const std::string& words() const { return words_; }

private:
    // Writes the text as a group in braces, so its look ends with it, and passes the same text on
    // to the plain form.
    void put(const char* look, const std::string& text, const char* end) {
        rtf_ += "{" + std::string(look) + " ";
        for (std::size_t i = 0; i < text.size(); ++i) {
            const auto byte = static_cast<unsigned char>(text[i]);
            if (byte < 0x80)
                rtf_ += text[i];
            else { // two bytes of UTF-8: letters such as ü
                rtf_ += "\\u" + std::to_string((byte & 0x1f) << 6 | (text[i + 1] & 0x3f)) + "?";
                ++i;
            }
        }
        rtf_ += "}" + std::string(end);
        plain(text);
    }
    // Takes a copy because it removes characters. A plus sign stays in the RTF, while "C++" goes
    // into the words as "C".
    void plain(std::string text) {
        std::erase(text, '+'); // the search knows it as no part of a word
        words_ += text;
    }
    std::string rtf_, words_;
};

// Each layout orders the same facts differently. Those that break go on to the bullets at the end.
// OneLineEach returns before them and shows no duties, and the two table layouts return as well,
// since they have put the duties into the right-hand cell already.
void tell(Paper& paper, const Job& job, Layout layout) {
    const std::string place = job.employer + ", " + job.town;
    switch (layout) {
    case Layout::Labels: paper.line("Company: " + place), paper.line("Position: " + job.title), paper.line("Dates: " + period(job)); break;
    case Layout::EmployerFirst: paper.apart(place, period(job)), paper.line(job.title, "\\i\\fs20"); break;
    case Layout::TitleFirst: paper.apart(job.title, period(job)), paper.line(place, "\\i\\fs20"); break;
    case Layout::DatesFirst: paper.line(period(job) + "   " + job.title + ", " + place); break;
    case Layout::OneLineEach: paper.line(job.title + ", " + place + ", " + period(job)); return;
    case Layout::Table:
    case Layout::TwoColumns: {
        std::vector<std::string> told{job.title + ", " + place};
        for (const auto& duty : job.duties) told.emplace_back(duty);
        return paper.cells({period(job)}, told);
    }
    case Layout::Sentences:
        paper.line("From " + when(job.start) + " to " + when(job.end) + " I worked as " + job.title + " at " + place + ".");
        break;
    }
    for (const auto& duty : job.duties) paper.bullet(std::string(duty));
}

// jobs must come newest first, because the years of experience are counted from the start of the
// last entry to the end of the first. An empty list is allowed and gives a line about looking for
// a first job.
Paper resumeOf(Agency& agency, const Employee& person, const std::string& school, Moment graduated, const std::vector<Job>& jobs,
               const std::map<std::string, std::string>& keywords) {
    static constexpr const char* workHeadings[] = {"EXPERIENCE", "WORK EXPERIENCE", "EMPLOYMENT HISTORY"};
    // The number of jobs is part of the key, so a resume with three jobs asks for another chance
    // than the older one with a single job.
    Chance chance = agency.chanceFor("resume " + person.id + std::to_string(jobs.size()));
    const Place& home = agency.placeNear(chance, person.branch);
    const std::string& phone = person.mobile;
    Paper paper;
    paper.name(person.name());
    paper.line(agency.street(chance) + ", " + home.city + ", " + home.state + " " + home.postalCode);
    // Needs the mobile number as bare digits: 3125550123 becomes (312) 555-0123. With fewer than
    // six characters substr would throw.
    paper.line("(" + phone.substr(0, 3) + ") " + phone.substr(3, 3) + "-" + phone.substr(6) + " | " + person.mail);

    std::string skills;
    for (const auto& skill : person.trade->skills)
        if (const auto word = keywords.find(std::string(skill)); word != keywords.end())
            skills += (skills.empty() ? "" : ", ") + word->second;
    // Drawn once and asked twice below, so the skills stand either before the work or after the
    // education, but never in both places.
    const bool hasSkillsFirst = chance.percent(35);
    if (chance.percent(70)) {
        // Gaps between jobs count as experience, and the division cuts off the rest: 1500 days
        // give 4 years. The sentence appears from 2 years on.
        const int years = jobs.empty() ? 0 : int((jobs.front().end - jobs.back().start) / days(365));
        paper.heading("PROFILE");
        paper.line(std::string(person.trade->profile) + (years > 1 ? " " + std::to_string(years) + " years of experience." : ""));
    }
    if (hasSkillsFirst) paper.heading("SKILLS"), paper.line(skills);
    paper.heading(chance.pick(workHeadings));
    for (const Job& job : jobs) tell(paper, job, person.trade->layout);
    if (jobs.empty()) paper.line("Looking for a first job after school.");
    paper.heading("EDUCATION");
    paper.apart(school, when(graduated));
    if (chance.percent(60)) paper.line(std::string(person.trade->paper));
    if (!hasSkillsFirst) paper.heading("SKILLS"), paper.line(skills);
    if (chance.percent(30)) paper.line(""), paper.line("References on request.");
    return paper;
}

// No two people tell the same work alike.
Words someDuties(Chance& chance, const Trade& trade) {
    // A copy, so the trade keeps its own order. Five duties turned by two read 3, 4, 5, 1, 2, and
    // in half of the cases the last one, here 2, is dropped. Lists of one or two duties are never
    // shortened.
    Words told = trade.duties;
    std::rotate(told.begin(), told.begin() + chance.below(int(told.size())), told.end());
    if (told.size() > 2 && chance.percent(50)) told.pop_back();
    return told;
}

// Where somebody with this title may have worked.
const Words& employersOf(std::string_view title, const Trade& trade) {
    // The first word found in the title decides, so the order of the pairs matters: "Stock Clerk"
    // goes to CL, because "Clerk" stands before "Stock". Upper and lower case count. Every area
    // named here needs its entry in employers, or at() throws.
    static constexpr std::pair<const char*, const char*> words[] = {
        {"Cook", "HO"},  {"Dish", "HO"},    {"Cashier", "HO"}, {"Hostess", "HO"}, {"Food", "HO"},  {"Retail", "HO"},
        {"Diet", "ME"},  {"Clerk", "CL"},   {"Office", "CL"},  {"Teller", "CL"},  {"Agent", "CL"}, {"Secr", "CL"},
        {"Recep", "CL"}, {"Account", "CL"}, {"Recruit", "CL"}, {"Stock", "IN"},   {"Sales", "CL"}, {"Driver", "TE"}};
    for (const auto& [word, area] : words)
        if (title.find(word) != title.npos) return employers.at(area);
    // No word fits: the area of the trade decides, and one without employers falls back to IN.
    const auto own = employers.find(trade.serviceArea);
    return own == employers.end() ? employers.at("IN") : own->second;
}

std::string rated(Chance& chance) { return std::to_string(chance.between(3, 5)); }

void addPast(Agency& agency, const Employee& person, const std::map<std::string, std::string>& keywords) {
    Chance chance = agency.chanceFor("past " + person.id);
    Database& db = agency.db;
    const bool isYoung = person.applied - person.born < days(23 * 365);
    // The young get a high school, so that they finish before they apply. At a college graduation
    // could come as late as 21 * 365 + 199 = 7864 days after birth, while anybody not young has
    // lived at least 23 * 365 = 8395 days when applying.
    const std::string school(isYoung ? schools.front() : chance.pick(schools));
    const bool isHighSchool = school.ends_with("High School");
    const Moment graduated = person.born + days((isHighSchool ? 18 : 21) * 365 + chance.below(200));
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
    // Works backwards from the application: each round fixes an end, draws a start, and sets the
    // next end some days before it.
    Moment end = person.applied - days(chance.between(5, 200));
    for (int n = agency.isLarge() ? 1 : chance.between(1, 3); n > 0; --n) {
        // No job starts sooner than 20 days after graduation. When that leaves less than 60 days,
        // or the end already lies before the start, the history stops, so jobs may stay empty.
        const Moment start = std::max(end - days(chance.between(200, 1500)), graduated + days(20));
        if (end - start < days(60)) break;
        const std::string_view title = jobs.empty() ? person.trade->title : chance.pick(person.trade->earlier);
        // The new entry is complete before push_back stores it, so jobs.empty() is still true for
        // the newest job. That one has the title of the trade and some duties; earlier ones have a
        // title from trade->earlier and no duties.
        jobs.push_back({std::string(chance.pick(employersOf(title, *person.trade))),
                        agency.placeNear(chance, person.branch).city + ", " + person.state, std::string(title), start, end,
                        jobs.empty() ? someDuties(chance, *person.trade) : Words()});
        end = start - days(chance.between(10, 120));
    }
    // The inactive person of the cast has references checked for every job, and each of them says
    // N to a rehire. For others about half are checked and say Y, and an unchecked one leaves
    // user, ratings and rehire null.
    const bool isUnwanted = person.id == cast::inactive;
    for (const Job& job : jobs) {
        const bool isChecked = isUnwanted || chance.percent(50);
        std::string duties;
        for (const auto& duty : job.duties) duties += (duties.empty() ? "" : " ") + std::string(duty);
        db.gather("EmployeePastEmployer", {{"Past_Employer_ID", db.newKey("EmployeePastEmployer")},
                                           {"Employee_ID", person.id},
                                           {"Company_Name", job.employer},
                                           {"Phone", agency.phone(chance, person.branch)},
                                           {"Job_Title", job.title},
                                           {"Job_Description", duties},
                                           {"Start_Date", monthYear(job.start)},
                                           {"End_Date", monthYear(job.end)},
                                           {"Hourly_End_Pay", double(person.trade->pay - 1)},
                                           {"Termination_Code", chance.percent(60) ? "QN" : "LK"},
                                           {"Reference_Check", isChecked},
                                           {"Reference_Allowed", true},
                                           {"Reference_User", isChecked ? Cell(person.owner) : Cell(nullptr)},
                                           {"Reference_Performance", isChecked ? Cell(rated(chance)) : Cell(nullptr)},
                                           {"Reference_Attendance", isChecked ? Cell(rated(chance)) : Cell(nullptr)},
                                           {"Reference_Rehire", isUnwanted  ? Cell("N")
                                                                : isChecked ? Cell("Y")
                                                                            : Cell(nullptr)},
                                           {"IncludeInAutoResume", true}});
    }

    // Cases keep their resume whatever the draw says. School and past employers have been gathered
    // by now, so those without a resume still have a history.
    if (!chance.percent(95) && !person.isCase()) return; // a few have none on file
    const Paper paper = resumeOf(agency, person, school, graduated, jobs, keywords);
    db.gather(
        "Resume",
        {{"Employee_ID", person.id}, {"Resume_Text", paper.words()}, {"Resume_RTF", paper.rtf()}, {"ModifyDatetime", person.applied}});
    if (!agency.isWellKnown(person.id) || jobs.empty() || !chance.percent(12)) return;
    // An earlier resume that knows the oldest job only, as if written back then. It is kept as a
    // file attached to a note, while the Resume table holds the current one.
    const Paper older = resumeOf(agency, person, school, graduated, {jobs.back()}, keywords);
    addNote(agency, {.text = "Resume automatically saved when a new one was loaded from disk",
                     .event = "?",
                     .method = "P",
                     .user = person.owner,
                     .when = agency.known(person.applied + days(2)),
                     .employee = &person,
                     .file = person.id + ".rtf",
                     .content = older.rtf(),
                     .isResume = true});
}

// Words that an import found, and what the office has made of those that no keyword explains.
void addWords(Agency& agency) {
    // Several words may lead to one skill, as "cherry picker" and "reach truck" both do to D02.
    static constexpr struct {
        const char* word;
        const char* skill;
        const char* meaning;
    } words[] = {{"cherry picker", "D02", "Stand-up forklift"},
                 {"reach truck", "D02", "Stand-up forklift"},
                 {"scan gun", "D03", "Order picking"},
                 {"ten key by touch", "A0701", "Ten-key"},
                 {"QuickBooks Online", "B04", "General ledger"},
                 {"Haas", "F02", "CNC"},
                 {"fry station", "J03", "Line cook"},
                 {"turndown service", "J01", "Housekeeping"},
                 {"ticketing system", "H01", "Help desk"},
                 {"wire feed", "F0101", "MIG welding"}};
    Chance chance = agency.chanceFor("words of resumes");
    for (const auto& each : words)
        agency.db.gather("SKILLS_DAXTRA_SKILLS", {{"Daxtra_Code", each.word},
                                                  {"Skill_ID", each.skill},
                                                  {"Description", each.meaning},
                                                  {"Mapping_Status", chance.percent(60) ? "P" : "T"},
                                                  {"Create_User", "ANNA"},
                                                  {"Create_Timestamp", agency.day(-chance.between(5, 300))}});
}

void addBiography(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("biography " + person.id);
    // The full record of the cast always gets a biography, and a picture below, so there is one
    // person with every field filled.
    if (!chance.percent(10) && person.id != cast::fullRecord) return;
    Paper paper;
    paper.line(person.first + " knows the work from the ground up. " + std::string(person.trade->profile));
    paper.line("Customers ask for " + person.first + " by name.");
    const bool hasPicture = person.id == cast::fullRecord || chance.percent(60);
    // The picture's name and its bytes hang on the same flag, so either both are set or both are
    // null. drawPortrait goes on drawing from the chance of this biography.
    agency.db.gather("Biography", {{"Employee_ID", person.id},
                                   {"OkToPublishBio", true},
                                   {"BIO_Picture_Name", hasPicture ? Cell(person.first + ".bmp") : Cell(nullptr)},
                                   {"BIO_Picture", hasPicture ? Cell(drawPortrait(chance)) : Cell(nullptr)},
                                   {"BIO_Text", paper.words()},
                                   {"BIO_RTF", paper.rtf()},
                                   {"CreateDatetime", person.hired},
                                   {"CreateUser", person.owner}});
}

} // namespace

// What people did before, and how they tell it themselves.
void addResumes(Agency& agency) {
    std::map<std::string, std::string> keywords; // the first one of each skill
    // emplace leaves an existing key alone, so the first keyword the query returns for a skill
    // stays and later ones are ignored.
    for (const auto& row : agency.db.rows("SELECT SkillCode, Keyword FROM IO_CodeKeyword")) keywords.emplace(row[0], row[1]);
    for (const Employee& person : agency.employees) addPast(agency, person, keywords);
    addWords(agency);
    for (const Employee& person : agency.wellKnown(agency.employees)) {
        addBiography(agency, person);
        Chance chance = agency.chanceFor("words of " + person.id);
        // The index operator needs a map that can change: a skill without a keyword gives an empty
        // text and leaves an entry behind. resumeOf would find such an entry, so the loop over
        // addPast has to be finished before this one. The trade must have at least one skill for
        // front().
        if (chance.percent(15))
            agency.db.gather("EMPLOYEESKILL_DAXTRA",
                             {{"Employee_ID", person.id}, {"Daxtra_Skill_Code", keywords[std::string(person.trade->skills.front())]}});
    }
}

} // namespace demo
