/*
 * Plans which people work on which day of orders that have single days, and which hours of the day
 * people say they are free. addHours sorts the assignments by order and has addDays choose the
 * people for each day; the choices are kept in the shifts of each assignment. Those shifts become
 * schedule rows and later help decide who declares hours. Rows are only gathered until
 * insertGathered writes them, so the updates at the end have to come after it.
 */
#include "agency.h"

namespace demo {

namespace {

// ISO numbering: Monday is 1 and Sunday 7, the digits that Order::days is searched for.
int dayOf(Moment moment) { return int(std::chrono::weekday(std::chrono::floor<days>(moment)).iso_encoding()); }

// The single days of an order, and who works on them. Whoever has a job for all seven days is off on two of them.
void addDays(Agency& agency, const Order& order, const std::vector<Assignment*>& people) {
    // A large agency gets no days before its first week. Steps of whole days keep the hour of the
    // start, and the end itself is excluded.
    const Moment first = agency.isLarge() ? std::max(order.start, agency.week(agency.firstWeek(), 0, order.hour)) : order.start;
    const Moment last = std::min(order.end, agency.week(9));
    for (Moment start = first; start < last; start += days(1)) {
        const int day = dayOf(start);
        if (order.days.find(char('0' + day)) == std::string::npos) continue;
        // With 5 needed, the dayOrder asks for 5 on Monday, 4 on Thursday and 7 on Saturday and
        // Sunday.
        const int needed = order.id != cast::dayOrder ? order.needed : day > 5 ? order.needed + 2 : order.needed - (day == 4);
        agency.db.gather("ORDER_SCHEDULE", {{"Order_ID", order.id},
                                            {"Start_Date", midnight(start)},
                                            {"Start_DateTime", start},
                                            {"Duration_Minutes", 480},
                                            {"Quantity_Needed", needed}});
        int filled = 0;
        for (std::size_t i = 0; i < people.size() && filled < needed; ++i) {
            Assignment& one = *people[i];
            // The two free days move with the place in the list: person 0 is off on Sunday and
            // Monday, person 1 on Friday and Saturday, person 2 on Wednesday and Thursday.
            const bool isOff = order.days.size() == 7 && (day + int(i) * 2) % 7 < 2;
            if (isOff || one.isSoft || start < one.start || start > one.end) continue;
            // Days are visited in order, so shifts stay sorted and addHours can take back() as the
            // last one.
            one.shifts.push_back(start);
            ++filled;
        }
    }
}

// 96 quarters of an hour.
std::string hoursBetween(int from, int to) {
    // Four characters an hour: 5 to 16 gives 20 dashes, 44 A and 32 dashes. Needs 0 <= from <= to
    // <= 24, as a negative count would turn into a huge size.
    return std::string(std::size_t(from * 4), '-') + std::string(std::size_t((to - from) * 4), 'A') +
           std::string(std::size_t((24 - to) * 4), '-');
}

void declare(Agency& agency, const Employee& person) {
    Chance chance = agency.chanceFor("hours of " + person.id);
    const int from = chance.between(5, 9), to = chance.between(16, 22);
    const bool isAtNight = person.id == cast::nights; // from 8 PM to noon
    // On day 0 the night worker has only the last 16 quarters, from 8 PM; on later days the 48
    // quarters up to noon come before them.
    for (int day = 0; day < 14; ++day)
        if (isAtNight || chance.percent(90))
            agency.db.gather(
                "EMPLOYEE_MICRO_AVAILABILITY",
                {{"Employee_ID", person.id},
                 {"Start_Date", agency.day(day)},
                 {"Bitmask", !isAtNight ? hoursBetween(from, to) : hoursBetween(0, day ? 12 : 0).substr(0, 80) + std::string(16, 'A')}});
}

} // namespace

void addHours(Agency& agency) {
    // Keyed by address, so neither orders nor assignments may move while it is in use. An order
    // without people gets an empty list and still has its days written.
    std::map<const Order*, std::vector<Assignment*>> people;
    for (Assignment& one : agency.assignments)
        if (!one.order->days.empty()) people[one.order].push_back(&one);
    for (const Order& order : agency.orders)
        if (!order.days.empty()) addDays(agency, order, people[&order]);
    for (const Assignment& one : agency.assignments)
        for (const Moment start : one.shifts)
            agency.db.gather("ORDER_ASSIGNMENT_SCHEDULE",
                             {{"Order_ID", one.order->id}, {"Start_DateTime", start}, {"Assignment_ID", one.id}});

    // Some declare hours and work in them, others are still free.
    declare(agency, agency.person(cast::nights));
    int working = 0;
    // The counter comes last in the condition, so only assignments that pass the other tests use
    // up one of the nine places.
    for (const Assignment& one : agency.assignments)
        if (!one.shifts.empty() && one.shifts.back() > agency.day(7) && !one.employee->isCase() && working++ < 9)
            declare(agency, *one.employee);
    for (const Employee& person : agency.employees)
        if (person.isActive && person.isHired && !person.isCase() && person.freeFrom < agency.today &&
            agency.chanceFor("declares " + person.id).percent(agency.isLarge() ? 1 : 30))
            declare(agency, person);
    agency.db.insertGathered();
    agency.db.run("UPDATE EmployeeMaster SET IsManageSchedule = 1 WHERE Employee_ID IN (SELECT Employee_ID FROM "
                  "EMPLOYEE_MICRO_AVAILABILITY)");
    agency.db.run("UPDATE EmployeeAvailability SET First_Date_Available = CONVERT(date, CAREER.StartDate) "
                  "FROM EmployeeAvailability FREE, OrderCareer CAREER WHERE CAREER.Employee_ID = FREE.Employee_ID"); // until the placement
}

} // namespace demo
