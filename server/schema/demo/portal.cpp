/*
 * Fills the demo tables for what reaches the office from outside: web accounts, job applications,
 * onboarding requests and background checks. addPortal runs addAccounts first, which inserts its
 * rows at once because the updates that follow refer to them. The rest is only gathered as rows in
 * the database object. Status codes are dealt out in turn instead of drawn, so that a short run of
 * people shows them all.
 */
#include "agency.h"

namespace demo {

namespace {

// Whoever has an account keeps his own record; an office contact looks at his people's cards.
void addAccounts(Agency& agency) {
    // One counter serves both loops, so employees and contacts never share an Account_ID.
    int account = 0;
    std::string employees, contacts;
    for (const Assignment& one : agency.assignments) {
        Chance chance = agency.chanceFor("account " + one.employee->id);
        // The UPDATE text doubles as the list of those already served: somebody with two open
        // assignments is found in it and gets no second account.
        if (one.ended || one.isSoft || !chance.percent(60) || employees.find(one.employee->id) != employees.npos) continue;
        employees +=
            "UPDATE EmployeeMaster SET WebAccount = " + std::to_string(++account) + " WHERE Employee_ID = '" + one.employee->id + "' ";
        agency.db.gather("portal_accounts", {{"Account_ID", account},
                                             {"Registration_Timestamp", agency.known(one.start + hours(30))},
                                             {"Employee_Is_Enabled", true},
                                             {"Contact_Is_Enabled", false}});
    }
    for (const Division& division : agency.divisions) {
        // front() requires that every division has at least one contact.
        const Contact& contact = division.contacts.front();
        if (!agency.chanceFor("account of contact " + contact.id).percent(15)) continue;
        contacts += "UPDATE ContactMaster SET WebAccount = " + std::to_string(++account) + " WHERE Contact_ID = '" + contact.id + "' ";
        agency.db.gather("portal_accounts", {{"Account_ID", account},
                                             {"Registration_Timestamp", agency.week(-20)},
                                             {"Employee_Is_Enabled", false},
                                             {"Contact_Is_Enabled", true}});
    }
    // The account rows go in before the updates that write their numbers into WebAccount.
    agency.db.insertGathered();
    agency.db.run(employees);
    agency.db.run(contacts);
}

} // namespace

// What comes in by itself: accounts, applications, papers of new people, background checks.
void addPortal(Agency& agency) {
    addAccounts(agency);
    Database& db = agency.db;
    static constexpr const char* reviews[] = {"REV", "INT", "OFR", "REJ", "WTD", "NEW"};
    int next = 0;
    for (const Employee& person : agency.employees) {
        const bool isNew = person.id == cast::applicant;
        // The applicant of the cast always passes and does not use up a turn. Of the others, up to
        // twelve people who are neither hired nor a case are taken, which gives each of the six
        // codes at most twice.
        if (!isNew && (person.isHired || person.isCase() || next >= 12)) continue;
        const char* const review = isNew ? "NEW" : reviews[next++ % 6];
        // Only NEW still waits for approval and gets a time and a type. next has already moved on
        // here, so the sixth person waits since workday -6 and the twelfth since workday -12.
        const bool waits = std::string_view(review) == "NEW";
        db.gather("portal_jobs_applied",
                  {{"Order_ID", isNew ? cast::openOrder : cast::yearOrder},
                   {"Employee_ID", person.id},
                   {"Review_Status", review},
                   {"ApprovalPending", waits ? Cell(isNew ? agency.known(person.applied) : agency.workday(-next, 14)) : Cell(nullptr)},
                   {"ApprovalPendingType", waits ? Cell("APPLY") : Cell(nullptr)}});
    }

    static constexpr const char* states[] = {"100", "200", "300", "400", "500", "900"};
    next = 0;
    // Goes from the end of the list and stops after eight hired people, so the first two of the
    // six states appear twice.
    for (auto person = agency.employees.rbegin(); next < 8 && person != agency.employees.rend(); ++person) {
        if (!person->isHired || person->isCase()) continue;
        // Taken before next++ below, so the days run from -1 to -8, and request and log share one
        // time.
        const Moment since = agency.workday(-next - 1, 14);
        db.gather("ONBOARDING_REQUESTS",
                  {{"Employee_ID", person->id}, {"Last_Status", states[next++ % 6]}, {"Last_Status_DateTime", since}});
        db.gather("ONBOARDING_LOG",
                  {{"Employee_ID", person->id}, {"Message_Text", "Request sent to " + person->mail}, {"Create_Timestamp", since}});
    }
    db.gather("BC_Batch", {{"Batch_ID", 1},
                           {"Employee_ID", cast::fullRecord},
                           {"Status", "COMPLETE"},
                           {"Requested", agency.week(-60)},
                           {"Requested_By", "BOB"},
                           {"Report_URL", "https://reports.example.com/1"}});
    db.gather("BC_Batch", {{"Batch_ID", 2},
                           {"Employee_ID", cast::startsNext},
                           {"Status", "PENDING"},
                           {"Requested", agency.workday(-2, 10)},
                           {"Requested_By", "ANNA"},
                           {"Report_URL", nullptr}});
}

} // namespace demo
