/*
 * Writes the story behind the demo data: talks, calls, mails, resumes, evaluations and some fixed
 * incidents. addHistory goes through people, assignments, orders and contacts that must exist
 * already, and the tell functions describe events as Notes. addNote gives a note its key, lets
 * filled replace the marks in the text, such as {E} for the employee's first name, and gathers one
 * History row. addEvaluation and sendResumes write to tables of their own, the latter besides its
 * notes. Times are counted from the application, the order, the assignment or today.
 */
#include "agency.h"

#include <array>
#include <cmath>

namespace demo {

namespace {

// Goes on behind the inserted value, so a value that contains the mark isn't replaced again and
// can't keep the loop running. The mark must not be empty, since that is found everywhere.
void replace(std::string& text, std::string_view mark, const std::string& value) {
    for (std::size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + value.size()))
        text.replace(at, mark.size(), value);
}

// What happened with an assignment from the offer to its end.
void tellAssignment(Agency& agency, const Assignment& one) {
    Chance chance = agency.chanceFor("story of " + one.id);
    const std::string& user = one.order->division->service;
    // The last contact of a division acts as the supervisor, here and in addEvaluation, while
    // resumes go to the first.
    const Contact& supervisor = one.order->division->contacts.back();
    // Passes neither order nor employee, because filled finds both through the assignment.
    const auto tell = [&](const char* event, std::string_view text, Moment when) {
        addNote(agency, {.text = text, .event = event, .user = user, .when = when, .contact = &supervisor, .assignment = &one});
    };
    // Nobody can accept before the order is taken and the person has applied. If the order came at
    // 9:00 and the day drawn below lies in the week before, this gives 10:00 and wins.
    const Moment known = std::max(one.order->taken, one.employee->applied) + hours(1);
    // For work that begins in the future the days are counted back from today, so that the
    // acceptance isn't dated ahead.
    const Moment offered = agency.inOffice(chance, std::min(one.start, agency.today) - days(chance.between(1, 4)));
    tell("AO", "{E} accepts the job as {T}.", std::max(agency.known(known), offered));
    // Work that begins later than yesterday has nothing to tell but the acceptance.
    if (one.start > agency.day(-1)) return;
    // Ends the story, so somebody who didn't come gets no check of the first day, no later calls
    // and no EA entry.
    if (one.notAgain)
        return tell("CP", "{E} didn't come and doesn't answer. {C} wants somebody else, and not {E} again.",
                    agency.known(one.start + hours(2)));

    if (chance.percent(70)) tell("CK", chance.pick(firstDays), agency.known(one.start + hours(7)));
    // The start is drawn and the calls go round the list from there, so a text returns only after
    // all the others had their turn. The list must not be empty, as its size is the divisor.
    int next = chance.below(int(assignmentCalls.size())); // nobody says the same twice
    // The first call comes two weeks after the start and the next ones 30 to 90 days apart. They
    // stop at the end of the work or yesterday, whichever is earlier.
    for (Moment when = one.start + days(14); when < std::min(one.end, agency.day(-1)); when += days(chance.between(30, 90)))
        tell("PC", assignmentCalls[std::size_t(next++) % assignmentCalls.size()], agency.inOffice(chance, when));
    // The pointer is tested first, because no string_view can be made from null. An end with the
    // code AC gets no entry.
    if (one.ended && std::string_view(one.ended) != "AC")
        tell("EA", "{E} has left before the end. {C} knows.", agency.inOffice(chance, one.end));
}

// Both sides are asked once somebody has worked for a month.
void addEvaluation(Agency& agency, const Assignment& one) {
    Chance chance = agency.chanceFor("evaluation of " + one.id);
    const bool isRosa = one.employee->id == cast::fullRecord;
    // The start must be five weeks back, since the forms go out after four and the answer takes
    // some days. The draw stands behind the other reasons and is made only if none of them
    // applies.
    if (one.start > agency.week(-5) || one.isSoft || one.notAgain || !(chance.percent(34) || isRosa)) return;
    // The answer takes two to nine days but is dated yesterday at the latest.
    const Moment sent = midnight(one.start) + days(28), back = std::min(sent + days(chance.between(2, 9)), agency.day(-1));
    const auto grades = [&] { // seven, and behind them their mean
        std::array<int, 8> all{};
        // The grade is stored first and then added to the last place, which starts at zero and
        // holds the sum until the loop ends. The nested draws give 100 in 60 of 100 cases, 85 in
        // 28, 70 in about 8 and 50 in about 4.
        for (int i = 0; i < 7; ++i) all[7] += all[i] = chance.percent(60) ? 100 : chance.percent(70) ? 85 : chance.percent(70) ? 70 : 50;
        // Rounds to the nearest number, where the cast alone would cut off. Five times 100 with 85
        // and 70 makes 655; a seventh of that is 93.57 and is stored as 94.
        all[7] = int(std::nearbyint(all[7] / 7.0));
        return all;
    };
    // Two separate sets: the first is what the customer says about the employee, the second what
    // the employee says about the agency.
    const auto work = grades(), agencysOwn = grades();
    agency.db.gather("RAVL_AssignmentMerit", {{"Merit_ID", agency.db.newKey("RAVL_AssignmentMerit")},
                                              {"Assignment_ID", one.id},
                                              {"Date_Sent", sent},
                                              {"Appraisal_Date", back},
                                              {"Score", work[7]},
                                              {"Quality", work[0]},
                                              {"Dependability", work[1]},
                                              {"Attendance", work[2]},
                                              {"Cooperation", work[3]},
                                              {"Productivity", work[4]},
                                              {"Initiative", work[5]},
                                              {"Personality", work[6]},
                                              {"Qualified_Match", true},
                                              {"Strength", "Comes on time and helps others."},
                                              {"Appraisal_Contact_Name", one.order->division->contacts.back().name}});
    // Has the same two dates as the row above, so both forms of an assignment go out and come back
    // together.
    agency.db.gather("RAVL_EmployeeSatisfaction",
                     {{"Satisfaction_ID", agency.db.newKey("RAVL_EmployeeSatisfaction")},
                      {"Assignment_ID", one.id},
                      {"Date_Sent", sent},
                      {"Appraisal_Date", back},
                      {"Score", agencysOwn[7]},
                      {"Staff_Courtesy", agencysOwn[0]},
                      {"Assignment_Description", agencysOwn[1]},
                      {"Working_Conditions", agencysOwn[2]},
                      {"PayCheck", agencysOwn[3]},
                      {"Performance_FollowUp", agencysOwn[4]},
                      {"Skill_Usage", agencysOwn[5]},
                      {"Overall_Satisfaction", agencysOwn[6]},
                      {"Recommend", true},
                      {"Improve_Service", chance.percent(30) ? "Tell me earlier when the hours change." : ""}});
}

void tellPerson(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("story of " + person.id);
    // The new applicant still waits for approval and so has no interview entry.
    if (person.id != cast::applicant)
        addNote(agency, {.text = chance.pick(interviews),
                         .event = "IN",
                         .method = "P",
                         .user = person.owner,
                         .when = agency.known(person.applied + hours(1)),
                         .employee = &person});
    if (!agency.isWellKnown(person.id)) return;
    // Turns days into workdays with whole numbers: 70 days make 50, 3 make 2 and 2 make 1.
    const int since = int((agency.today - person.applied) / days(1)) * 5 / 7;
    // Up to three calls, but none with one workday or less. That also keeps the range of days
    // below from ending before it begins; its far end is 240 workdays back.
    for (int n = since > 1 ? chance.below(4) : 0; n > 0; --n)
        addNote(agency, {.text = chance.pick(employeeCalls),
                         .user = person.owner,
                         .when = agency.known(
                             agency.workday(-chance.between(1, std::min(240, since)), chance.between(8, 16), chance.below(12) * 5)),
                         .employee = &person});
}

// Sellers call and visit; that counts for contacts who are to be called again and again.
void tellContact(Agency& agency, const Division& division, const Contact& contact) {
    static constexpr const char* kinds[] = {"SRV", "VIS", "PRO", "PRE"};
    Chance chance = agency.chanceFor("story of contact " + contact.id);
    // These entries belong to the customer's seller, while those about orders and assignments
    // belong to the division's service user.
    const std::string& seller = division.customer->sales;
    for (int n = chance.between(0, 5); n > 0; --n)
        addNote(agency, {.text = chance.pick(customerCalls),
                         .event = "CR",
                         .method = chance.percent(40) ? "P" : "V",
                         .user = seller,
                         .when = agency.known(agency.workday(-chance.between(1, 230), chance.between(9, 15), chance.below(4) * 15)),
                         .division = &division,
                         .contact = &contact,
                         .salesClass = chance.pick(kinds),
                         .isLookedAfter = true});
    // A mail with a contact in the note is marked by addNote as sent to the contact.
    if (chance.percent(12))
        addNote(agency, {.text = "Our people you may know: three resumes from this week's interviews.",
                         .event = "EC",
                         .method = "E",
                         .user = seller,
                         .when = agency.workday(-chance.between(1, 60), 9),
                         .division = &division,
                         .contact = &contact,
                         .isMail = true,
                         .subject = "Free from Monday on"});
}

// Who was presented for which order, and how that went.
void sendResumes(Agency& agency) {
    // The draw below(5) further down counts these states and has to change with them.
    static constexpr const char* states[] = {"INT", "REC", "REV", "SNT", "REJ"};
    // Writes the status and the matching entry with one time, so that they agree. The note names
    // employee and order itself, because it has no assignment to find them through.
    const auto send = [&](const Employee& person, const Order& order, const char* state, Moment when) {
        const Contact& reader = order.division->contacts.front();
        agency.db.gather("ResumeStatus", {{"EmployeeKey", person.id},
                                          {"OrderKey", order.id},
                                          {"Status", state},
                                          {"ContactKey", reader.id},
                                          {"CreateDatetime", when},
                                          {"CreateUser", order.division->service}});
        addNote(agency, {.text = "Resume of {E} sent to {C}.",
                         .event = "RS",
                         .method = "E",
                         .user = order.division->service,
                         .when = when,
                         .employee = &person,
                         .contact = &reader,
                         .order = &order,
                         .isMail = true,
                         .subject = "A candidate for you"});
    };
    for (const Assignment& one : agency.wellKnown(agency.assignments)) {
        Chance chance = agency.chanceFor("resume for " + one.id);
        // The resume goes out two days before the start, or before today if the work is still
        // ahead, but not until two hours after both the order and the application.
        if (one.employee->id == cast::fullRecord || chance.percent(30))
            send(*one.employee, *one.order, states[chance.below(5)],
                 std::max(agency.known(std::max(one.order->taken, one.employee->applied) + hours(2)),
                          agency.inOffice(chance, std::min(one.start, agency.today) - days(2))));
    }
    // The open order gets two candidates by name, with a fixed state instead of a drawn one.
    for (const char* person : {cast::hot, cast::softBooked})
        send(agency.person(person), agency.order(cast::openOrder), "REV", agency.known(agency.order(cast::openOrder).taken + hours(1)));
}

// Entries that show a case, see cast.h.
void tellCast(Agency& agency) {
    // Gives the first assignment of a person, who must have one, as the result of the search is
    // used directly.
    const auto assignmentOf = [&](const char* person) {
        return &*std::ranges::find_if(agency.assignments, [&](const Assignment& a) { return a.employee->id == person; });
    };
    // The injury is dated an hour after the end of this assignment. alertFor in employees.cpp
    // gives the same person the warning about light work.
    const Assignment* const cut = assignmentOf(cast::injured);
    addNote(agency, {.text = "{E} cut her hand on a pallet. First aid on site, then three stitches. Light work from next week.",
                     .user = "ERIN",
                     .when = agency.known(cut->end + hours(1)),
                     .assignment = cut,
                     .isPayroll = true,
                     .subject = "Injury at work",
                     .file = "accident report.txt",
                     .content = "Accident report\r\n\r\nWhere: loading dock 4\r\nWhat: cut in the left hand\r\nWitness: the "
                                "shift supervisor\r\n"});
    // newPerson has swapped two letters in this address. Without a contact in the note, addNote
    // marks it as a mail to the employee.
    const Employee& bounced = agency.person(cast::bouncedMail);
    addNote(agency, {.text = "The mail to {E} came back: no such address.",
                     .event = "EC",
                     .method = "E",
                     .user = bounced.owner,
                     .when = agency.workday(-6, 9, 10),
                     .employee = &bounced,
                     .isMail = true,
                     .subject = "New opening"});
    const Order& fellOff = agency.order(cast::careerFellOff);
    // The first career person who isn't a case plays this part, so the list must have one.
    const auto candidate = std::ranges::find_if(agency.employees, [](const Employee& e) { return e.isCareer && !e.isCase(); });
    addNote(agency, {.text = "{E} has left after three weeks. The guarantee holds, we search again without a fee.",
                     .event = "FO",
                     .user = fellOff.division->service,
                     .when = agency.known(fellOff.start + days(21)),
                     .employee = &*candidate,
                     .order = &fellOff});

    // The order counts: the loop dates each line later than the one above, so an offer has to
    // stand before its answer.
    const struct {
        const char* person;
        const char* event;
        const char* reason;
        const char* text;
    } decisions[] = {{cast::overtime, "HCO", "FAM", "Coverage offered to {E} and his family."},
                     {cast::overtime, "HCA", "MVP", "{E} takes the plan."},
                     {cast::fullRecord, "HCO", "EMP", "Coverage offered to {E}."},
                     {cast::fullRecord, "HCD", "OTH", "{E} is covered by her husband's plan."}};
    // Workdays back from today, one less for each entry: 20, 19, 18 and 17.
    int day = 20;
    for (const auto& each : decisions)
        addNote(agency, {.text = each.text,
                         .event = each.event,
                         .method = "W",
                         .user = "ERIN",
                         .when = agency.workday(-day--, 11),
                         .employee = &agency.person(each.person),
                         .healthReason = each.reason});
}

} // namespace

// A mark without a source stays in the text as it is, so a text with {E} needs a note that has an
// employee or an assignment.
std::string filled(Chance& chance, const Note& note) {
    std::string text(note.text);
    // An assignment decides about order and employee even if the note names others, and an order
    // decides about the division in the same way.
    const Order* const order = note.assignment ? note.assignment->order : note.order;
    const Division* const division = order ? order->division : note.division;
    const Employee* const employee = note.assignment ? note.assignment->employee : note.employee;
    if (employee) replace(text, "{E}", employee->first), replace(text, "{N}", employee->name());
    // The first name is what stands before the first space. Without a space find gives npos, and
    // substr returns the whole name.
    if (note.contact) replace(text, "{C}", note.contact->name.substr(0, note.contact->name.find(' ')));
    if (division) replace(text, "{O}", division->customer->name);
    const Trade* const trade = order ? order->trade : employee ? employee->trade : nullptr;
    if (trade) {
        std::string title(trade->title);
        // A capital in second place is taken for an abbreviation: CNC Operator stays, while
        // Forklift Operator becomes forklift operator to fit into a sentence. The title must not
        // be empty. The cast is needed because isupper allows no negative values besides EOF.
        if (!std::isupper(static_cast<unsigned char>(title[1])))
            std::ranges::transform(title, title.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        replace(text, "{T}", title);
    }
    // A day 3 to 30 days after the entry, drawn even if the text has no {D}.
    replace(text, "{D}", dateText(note.when + days(chance.between(3, 30))));
    return text;
}

void addNote(Agency& agency, Note note) {
    // Keys follow the order of the calls and not the dates, so a later event can have the lower
    // key.
    const std::string key = agency.db.newKey("History");
    Chance chance = agency.chanceFor("entry " + key);
    const std::string text = filled(chance, note);
    // A contact wins over the employee if the note has both, as in sendResumes.
    const bool isMailToHim = note.isMail && !note.contact;
    // B for 70 of 100 entries, A for 21 and C for 9, as the second draw is made only for the
    // remaining 30.
    const char* const mood = chance.percent(70) ? "B" : chance.percent(70) ? "A" : "C";
    // Only the links set in the note are written. What filled finds through an assignment serves
    // the text and doesn't reach Order_ID or Employee_ID. Content is stored only if the file has a
    // name, and a health date only if there is a reason.
    agency.db.gather("History",
                     {{"History_ID", key},
                      {"Event", note.event},
                      {"Event_Method", note.method},
                      {"InternetSMTPSubject", orNull(note.subject)},
                      {"Comment", text},
                      {"Actual_DateTime", note.when},
                      {"Actual_User", note.user},
                      {"MoodIndicator", mood},
                      {"AutoPlanningStatus", note.isLookedAfter ? "YES" : "NO"},
                      {"SalesClassification", orNull(note.salesClass)},
                      {"IsPayrollRelated", note.isPayroll},
                      {"Employee_ID", keyOf(note.employee)},
                      {"Division_ID", keyOf(note.division)},
                      {"Contact_ID", keyOf(note.contact)},
                      {"Order_ID", keyOf(note.order)},
                      {"Assignment_ID", keyOf(note.assignment)},
                      {"AttachType", orNull(note.file)},
                      {"AttachBinary", note.file.empty() ? Cell(nullptr) : Cell(engine::Blob(note.content.begin(), note.content.end()))},
                      {"IsAttachResume", note.isResume},
                      {"IsSMTPEmployee", isMailToHim},
                      {"IsSMTPContact", note.isMail && note.contact},
                      {"Healthcare_Reason", orNull(note.healthReason)},
                      {"Healthcare_Date", note.healthReason ? Cell(midnight(note.when)) : Cell(nullptr)},
                      {"CreateDatetime", note.when},
                      {"ModifyDatetime", note.when}});
}

void addHistory(Agency& agency) {
    // Covers all people, while the loops below take only what is well known.
    for (const Employee& person : agency.employees) tellPerson(agency, person);
    for (const Assignment& one : agency.wellKnown(agency.assignments)) {
        tellAssignment(agency, one);
        addEvaluation(agency, one);
    }
    // One Chance decides whether there is an entry and then draws its text and time. The entry
    // follows two days after the order, and the maximum keeps it from lying before the order was
    // taken.
    for (const Order& order : agency.wellKnown(agency.orders))
        if (Chance chance = agency.chanceFor("story of order " + order.id); chance.percent(70))
            addNote(agency, {.text = chance.pick(orderNotes),
                             .user = order.division->service,
                             .when = std::max(order.taken, agency.inOffice(chance, order.taken + days(2))),
                             .contact = &order.division->contacts.front(),
                             .order = &order});
    for (const Division& division : agency.wellKnown(agency.divisions))
        for (const Contact& contact : division.contacts) tellContact(agency, division, contact);
    sendResumes(agency);
    // Looks up its people and orders by fixed keys, so they must have been created by now.
    tellCast(agency);
}

} // namespace demo
