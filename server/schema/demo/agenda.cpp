/*
 * Fills the planner of the people in service and sales with appointments and tasks around today.
 * addAgenda reads the users from the database, addDays spreads ordinary work over each one's days,
 * and addSteps adds entries for the written cases; all of them end in plan, which writes the row.
 * The agency's employees, divisions, orders and assignments must be there before, because the
 * entries only refer to them.
 */
#include "agency.h"

namespace demo {

namespace {

// Event, user and time come from the parameters; about supplies the text and the records it names.
// The wording's chance hangs on user, event, date and text, so other entries don't change it.
void plan(Agency& agency, const std::string& user, const char* event, const Note& about, Moment when, bool isAppointment,
          bool isDone = false) {
    // dateText(when) is part of the seed so that the same task on another day can draw
    // differently.
    Chance chance = agency.chanceFor("plan " + user + event + dateText(when) + std::string(about.text));
    // A task has only a suggested time and an actual one of null; an appointment has both. The
    // alarm comes 15 minutes before, but only for appointments after the coming midnight: one
    // tomorrow at 10:00 rings at 9:45, one today has none.
    agency.db.gather("Planner", {{"PlannerKey", agency.db.newKey("Planner")},
                                 {"UserOwner", user},
                                 {"Subject", filled(chance, about)},
                                 {"EventCode", event},
                                 {"DatetimeSuggested", when},
                                 {"DatetimeActual", isAppointment ? Cell(when) : Cell(nullptr)},
                                 {"DatetimeAlarm", isAppointment && when > agency.day(1) ? Cell(when - minutes(15)) : Cell(nullptr)},
                                 {"DurationMinutes", isAppointment ? 45 : 15},
                                 {"IsCompleted", isDone},
                                 {"EmployeeKey", keyOf(about.employee)},
                                 {"DivisionKey", keyOf(about.division)},
                                 {"ContactKey", keyOf(about.contact)},
                                 {"OrderKey", keyOf(about.order)},
                                 {"AssignmentKey", keyOf(about.assignment)}});
}

// Returns pointers into the deque, in its order. They stay valid while records are only added at
// its ends, but not when some are erased from the middle.
template <class Record, class Test>
std::vector<const Record*> those(const std::deque<Record>& all, Test test) {
    std::vector<const Record*> found;
    for (const Record& each : all)
        if (test(each)) found.push_back(&each);
    return found;
}

// Recruiters interview and call, sellers visit; both have things to do today.
void addDays(Agency& agency, const std::string& user) {
    // The written cases are left out here and below, so that chance adds nothing to what they are
    // meant to show.
    const auto people = those(agency.employees, [&](const Employee& e) { return e.owner == user && e.isActive && !e.isCase(); });
    const auto fresh = those(agency.employees, [&](const Employee& e) { return e.owner == user && !e.isHired && !e.isCase(); });
    const auto working = those(agency.assignments, [&](const Assignment& a) {
        return !a.ended && (a.order->division->service == user || a.order->customer().sales == user);
    });
    const auto customers = those(agency.divisions, [&](const Division& d) { return d.customer->sales == user || d.service == user; });
    // These are offsets in workdays, not calendar days, so the plan reaches more than a week back
    // and ahead. Each user and day has a Chance of its own, so a change to one day leaves the
    // others alone.
    for (int day = -6; day <= 9; ++day) {
        Chance chance = agency.chanceFor("days of " + user + std::to_string(day));
        // One draw settles all tasks and calls of a past day, so some days are left open as a
        // whole. Interviews and visits of past days are always done.
        const bool isDone = day < 0 && chance.percent(75);
        if (!fresh.empty())
            plan(agency, user, "IN", {.text = "Interview {N}", .employee = chance.pick(fresh)},
                 agency.workday(day, chance.between(9, 11), chance.below(2) * 30), true, day < 0);
        for (int n = people.empty() ? 0 : chance.between(1, 3); n > 0; --n)
            plan(agency, user, "FU", {.text = chance.pick(personTasks), .employee = chance.pick(people)},
                 agency.workday(day, chance.between(8, 16)), false, isDone);
        if (!working.empty() && chance.percent(70)) {
            // Adding 7 keeps the index positive, as day begins at -6. The calls go round the
            // assignments: with five of them, day -6 takes number 1 and day -2 takes number 0
            // again.
            const Assignment* const one = working[std::size_t(day + 7) % working.size()];
            plan(agency, user, "PC",
                 {.text = "Ask {C} for feedback on {E}", .contact = &one->order->division->contacts.back(), .assignment = one},
                 agency.workday(day, 15), false, isDone);
        }
        if (!customers.empty() && chance.percent(60)) {
            const Division* const one = chance.pick(customers);
            plan(agency, user, "AP", {.text = "Visit {O}", .division = one, .contact = &one->contacts.front()},
                 agency.workday(day, chance.between(13, 14)), true, day < 0);
        }
    }
}

// A permanent place goes its steps: two candidates, one of them tomorrow with the customer.
void addSteps(Agency& agency) {
    const Order& order = agency.order(cast::careerOpen);
    // at() throws unless at least three active career people outside the written cases exist,
    // since numbers 1 and 2 are used below.
    const auto candidates = those(agency.employees, [&](const Employee& e) { return e.isCareer && e.isActive && !e.isCase(); });
    const std::string& user = order.division->service;
    plan(agency, user, "CI",
         {.text = "Interview of {N} with {C}", .employee = candidates.at(1), .contact = &order.division->contacts.front(), .order = &order},
         agency.workday(1, 10), true);
    plan(agency, user, "PR",
         {.text = "Present {N} to {C}", .employee = candidates.at(2), .contact = &order.division->contacts.front(), .order = &order},
         agency.workday(0, 16), false);
    // addDays passes over this employee as a written case, so the entry has to be made here.
    plan(agency, agency.person(cast::fullRecord).owner, "FU",
         {.text = "Congratulate {E} on a year at work", .employee = &agency.person(cast::fullRecord)}, agency.workday(2, 9), false);
    // Five places less two filled and one soft booked leave the two in the text. The number is
    // fixed, so it has to change along with the case.
    const Order& open = agency.order(cast::openOrder);
    plan(agency, open.division->service, "FU", {.text = "Find two more {T}s for {O}", .order = &open}, agency.workday(0, 9), false);
}

} // namespace

// Sorting by User_ID keeps the order in which entries ask for their keys the same from run to run.
void addAgenda(Agency& agency) {
    for (const auto& row :
         agency.db.rows("SELECT User_ID FROM CFG_UserProfile WHERE DefaultRoleTab IN ('Service', 'Sales') ORDER BY User_ID"))
        addDays(agency, row[0]);
    addSteps(agency);
}

} // namespace demo
