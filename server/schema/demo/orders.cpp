/*
 * Creates the demo's orders and sends people to them. addOrders() takes the fixed plans first,
 * then the assignments of the people named in the cast, then plans made by chance. Desk::take()
 * turns a Plan into an Order, has it written, and calls place() for a permanent place or fill()
 * for a temporary one. Both look for people through Waiting, and assignments pass through send().
 * The steps share each employee's freeFrom and the supply of new keys, so changing their order
 * changes who works where and which order gets which key.
 */
#include "agency.h"

#include <cmath>
#include <stdexcept>

namespace demo {

namespace {

// What somebody wants: who, from which week on, for how long, and on which days.
struct Plan {
    // Not owned: the text must outlive the plan. Weeks in start are counted from week 0 of the
    // agency, so -60 lies sixty weeks back.
    const char* customer;
    std::size_t division;
    std::string_view trade;
    int start, weeks, needed; // no weeks: a permanent place
    std::string days{};       // of the week; empty: a weekly schedule
    int hour = 8;
    // With 0, fill() finds nobody for the order, which leaves it to the people whom sendCast()
    // names. Those in soft come on top of the places filled.
    int filled = -1; // places; -1: as it comes
    int soft = 0;
};

// In the order of their keys, see cast.h. Behind those stand some that keep each branch busy.
const Plan known[] = {{cast::largeCustomer, 0, "WHSE", -60, 86, 6, "", 6, 0},
                      {"00000004", 0, "MACH", 1, 12, 5, "", 7, 2},
                      {"00000005", 1, "CNAS", -20, 44, 4, "1234567", 22, 3},
                      {"00000008", 1, "COOK", -3, 8, 4, "4567", 14, 4},
                      {"00000006", 0, "CTRL", 3, 0, 1},
                      {"00000032", 0, "SLSM", -3, 0, 1},
                      {"00000007", 0, "ENGR", -5, 0, 1},
                      {"00000036", 0, "PLMG", -12, 0, 1},
                      {"00000011", 0, "HRMG", -9, 0, 1},
                      {"00000018", 0, "ASSM", -2, 6, 3, "", 7, 0},
                      {cast::smallCustomer, 0, "RCPT", 0, 10, 1, "", 8, 0},
                      {"00000006", 1, "ACCT", -8, 9, 1, "", 8, 0},
                      {"00000034", 0, "FORK", -2, 12, 3, "", 6, 2},
                      {"00000030", 0, "CNCO", -44, 8, 1, "", 7, 0},
                      {"00000004", 0, "MACH", -30, 10, 2, "", 7, 1},
                      {"00000026", 0, "CNAS", -40, 20, 1, "", 7, 0},
                      {cast::largeCustomer, 1, "FORK", -14, 30, 7, "", 6, 5},
                      {cast::largeCustomer, 2, "DATA", -18, 26, 2, "", 8, 2},
                      {"00000022", 0, "WHSE", -11, 22, 3, "12345", 7, 2, 1},
                      {cast::secondCompany, 0, "WELD", -16, 28, 3, "", 6, 2, 1},
                      {"00000014", 0, "MEDB", -7, 18, 2, "12345", 8, 1},
                      {"00000035", 0, "HSKP", -6, 20, 4, "1234567", 9, 3},
                      {"00000026", 0, "CNAS", -9, 24, 3, "1234567", 7, 3}};

// What each kind of business asks for.
struct Habit {
    std::vector<std::string_view> trades;
    int mostPeople, shortest, longest; // weeks
};
// A trade listed twice, such as WHSE for the warehouse, is picked more often. The keys must cover
// the business of each division that gets a plan by chance, since at() throws for an unknown one.
const std::map<std::string, Habit> habits = {{"warehouse", {{"WHSE", "FORK", "WHSE", "GCLK", "DATA", "CSRP", "DRVA"}, 4, 6, 20}},
                                             {"plant", {{"ASSM", "MACH", "WELD", "CNCO", "MAIN", "QUAL", "WHSE"}, 3, 4, 20}},
                                             {"office", {{"GCLK", "RCPT", "DATA", "ADMN", "ACCT", "BOOK", "CSRP", "HELP"}, 2, 2, 12}},
                                             {"clinic", {{"CNAS", "MEDB", "RCPT", "DATA", "COOK"}, 2, 4, 20}},
                                             {"hotel", {{"COOK", "HSKP", "RCPT"}, 4, 1, 4}}};

// Returns a reference into the tables, not a copy, because orders keep its address. The temporary
// trades are searched first, and an unknown code throws.
const Trade& tradeOf(std::string_view code) {
    for (const std::vector<Trade>* each : {&trades, &careers})
        for (const Trade& trade : *each)
            if (trade.billingCode == code) return trade;
    throw std::logic_error("There is no such trade.");
}

// People who look for work, those first who have waited longest.
class Waiting {
public:
    // The lines hold pointers, so no employee may be moved in memory while this object lives.
    // People for whom isCase() is true stay out and are sent by name.
    explicit Waiting(Agency& agency) {
        for (Employee& person : agency.employees)
            if (person.isActive && !person.isCase() && (person.isHired || person.isCareer))
                lineOf(*person.trade, person.branch).push_back(&person);
    }
    // Somebody of the trade, or of a similar one.
    Employee* take(const Trade& trade, const std::string& branch, Moment start, Moment end) {
        // The trade's own line comes first. After that the temporary trades of the same service
        // area are tried in table order until one yields somebody. Null means that nobody is free,
        // and the caller has to reckon with it.
        Employee* found = takeFrom(lineOf(trade, branch), start, end);
        for (const Trade& other : trades)
            if (!found && other.serviceArea == trade.serviceArea) found = takeFrom(lineOf(other, branch), start, end);
        return found;
    }

private:
    using Line = std::deque<Employee*>;
    // Milwaukee works by itself; the other branches send people to one another.
    Line& lineOf(const Trade& trade, const std::string& branch) {
        return lines_[std::string(trade.billingCode) + (branch == "MKE" ? "MKE" : "")];
    }
    // Takes the first person free at the start, puts them at the end of the line and blocks them
    // until a day after the end. One date is all that is kept, so a gap before a later job cannot
    // be used. Work that ends on Friday at 17:00 frees the person on Saturday at 17:00, in time
    // for Monday.
    static Employee* takeFrom(Line& line, Moment start, Moment end) {
        // Looks at 200 people at most, which bounds the search in a large agency; somebody free
        // further back is not found.
        const auto last = line.begin() + std::ptrdiff_t(std::min<std::size_t>(line.size(), 200));
        const auto free = std::find_if(line.begin(), last, [&](const Employee* e) { return e->freeFrom <= start; });
        if (free == last) return nullptr;
        Employee* const person = *free;
        line.erase(free);
        line.push_back(person);
        person->freeFrom = end + days(1);
        return person;
    }
    std::map<std::string, Line> lines_;
};

class Desk {
public:
    explicit Desk(Agency& agency) : agency_(agency), waiting_(agency) {
        // The rates must be in the database before a Desk is made. lround() is needed because
        // 19.99 * 100 comes out just below 1999 and would lose a cent if cut off.
        for (const auto& row : agency.db.rows("SELECT Billing_Code, Branch_ID, Pay_Rate_A, Bill_Rate_A, WCCode FROM JobBillRate"))
            rates_[row[0] + row[1]] = {std::lround(std::stod(row[2]) * 100), std::lround(std::stod(row[3]) * 100), row[4]};
    }
    void take(const Plan& plan);
    void send(Assignment assignment);
    Employee* find(const Order& order, Moment start, Moment end) { return waiting_.take(*order.trade, order.division->branch, start, end); }

private:
    void fill(const Order& order, const Plan& plan);
    void place(Order& order);

    struct Rate {
        long pay, bill;
        std::string workClass;
    };
    Agency& agency_;
    Waiting waiting_;
    std::map<std::string, Rate> rates_; // by billing code and branch
};

void Desk::take(const Plan& plan) {
    const Division& division = agency_.division(plan.customer, plan.division);
    // Assignments and sendCast() keep addresses of stored orders while more are added, so
    // agency.orders must not move its elements as it grows.
    Order& order = agency_.orders.emplace_back(
        Order{.id = agency_.db.newKey("OrderMaster"), .division = &division, .trade = &tradeOf(plan.trade), .needed = plan.needed});
    Chance chance = agency_.chanceFor("order " + order.id);
    order.isCareer = plan.weeks == 0;
    order.days = plan.days;
    order.hour = plan.hour;
    // The first digit gives the weekday: "4567" begins on day 3, a Thursday, and a plain schedule
    // on Monday.
    order.start = agency_.week(plan.start, plan.days.empty() ? 0 : plan.days.front() - '1', plan.hour);
    // The first week counts, hence the - 1: a start at -3 with 8 weeks ends in week 4. A permanent
    // place gets 208 weeks, which keeps its person from being taken for other work.
    order.end = agency_.week(plan.start + (plan.weeks ? plan.weeks : 208) - 1, plan.days.size() > 5 ? 6 : 4, 17);
    if (order.id == cast::beginsNext) order.start = agency_.workday(1, plan.hour);
    if (order.id == cast::endsNext) order.end = agency_.workday(3, 17);

    const int lead = order.id == cast::beginsNext ? 1 : chance.between(2, 12);
    // Counted back from the start or from today, whichever is earlier, so an order for the future
    // has already been taken. The next line then keeps it from being older than the customer.
    order.taken = agency_.inOffice(chance, std::min(order.start, agency_.today) - days(lead));
    order.taken = std::max(order.taken, order.customer().since + days(1));

    // A code and branch without a row give a new entry with zero amounts and an empty work class.
    const Rate& rate = rates_[std::string(plan.trade) + division.branch];
    // Half of the orders pay a dollar more and bill 1.50 more: 16.00 and 24.00 become 17.00 and
    // 25.50.
    const int grade = chance.below(2);
    order.pay = rate.pay + grade * 100;
    order.bill = rate.bill + grade * 150;
    const bool isInquiry = chance.percent(30);
    order.isInquiry = isInquiry && plan.start > 0 && plan.filled < 0 && !order.isCareer;
    if (order.id == cast::cancelled)
        order.closed = "CAN";
    else if (!order.isCareer && order.end < agency_.week(0) && order.id != cast::endsNext)
        order.closed = "FIL";
    // Comes before the writing, because the record shows who was placed and whether the order is
    // closed. fill() comes after it, so that the order's row is gathered ahead of its assignments.
    if (order.isCareer) place(order);
    writeOrder(agency_, order, rate.workClass);
    if (!order.isCareer && !order.isInquiry) fill(order, plan);
}

// Some permanent places are filled; those of last winter are closed by now.
void Desk::place(Order& order) {
    // Two orders of the cast stay open whatever their dates, as does any place that starts after
    // the beginning of week -2.
    if (order.id == cast::careerOpen || order.id == cast::careerFellOff || order.start > agency_.week(-2)) return;
    Employee* const candidate = order.id == cast::careerBilled ? &agency_.person(cast::placed) : find(order, order.start, order.end);
    if (candidate && candidate->trade->serviceArea == order.trade->serviceArea) order.placed = candidate;
    if (order.start < agency_.week(-16)) order.closed = order.placed ? "FIL" : "INT";
}

// Each place is a chain of people: one works to the end of the order or leaves early, and then the
// next may follow.
void Desk::fill(const Order& order, const Plan& plan) {
    static constexpr const char* ways[] = {"QN", "QT", "AT", "PF", "HR"};
    Chance chance = agency_.chanceFor("people of order " + order.id);
    const int some = chance.below(order.needed + 1), most = order.needed - (chance.percent(12) && order.needed > 1 ? 1 : 0);
    // A fixed number wins. Orders begun before week -1 get all their people, or now and then one
    // fewer; newer ones get any number from none to all.
    const int places = plan.filled >= 0 ? plan.filled : plan.start < -1 ? most : some;
    for (int place = 0; place < places; ++place)
        for (int week = plan.start;;) { // one in eight leaves early; mostly somebody else takes over
            const int left = week + chance.between(2, 8);
            const Moment start = std::max(order.start, agency_.week(week, 0, order.hour)), early = agency_.week(left, 4, 17);
            // Leaving early must lie before week 0 and before the order's end, so nobody has left
            // in the future. This also ends the chain, as week grows with each turn.
            const bool isEarly = chance.percent(12) && early < std::min(order.end, agency_.week(0));
            const char *const way = chance.pick(ways), *const usual = chance.percent(85) ? "AC" : "LK";
            const Moment end = isEarly ? early : order.end;
            // If nobody is free, the place stays empty from this week on.
            Employee* const person = start < order.end ? find(order, start, end) : nullptr;
            if (!person) break;
            send({.id = {},
                  .order = &order,
                  .employee = person,
                  .start = start,
                  .end = end,
                  .ended = isEarly        ? way
                           : order.closed ? usual
                                          : nullptr});
            if (!isEarly || !chance.percent(70)) break;
            // Somebody who began in week -11 and left on Friday of week -7 is followed on Monday
            // of week -6.
            week = left + 1;
        }
    const Moment next = agency_.week(1, 0, order.hour);
    for (int place = 0; place < plan.soft; ++place)
        if (Employee* const person = find(order, next, order.end))
            send({.id = {}, .order = &order, .employee = person, .start = next, .end = order.end, .isSoft = true});
}

// Gives the assignment its id, so callers leave that empty, but employee and order must be set.
// max() is there for people sent by name: an older job sent later must not free them too early.
// The row is written from the stored element, which already has the id.
void Desk::send(Assignment assignment) {
    assignment.id = agency_.db.newKey("OrderAssignment");
    assignment.employee->freeFrom = std::max(assignment.employee->freeFrom, assignment.end + days(1));
    writeAssignment(agency_, agency_.assignments.emplace_back(std::move(assignment)));
}

// Whose work is told in cast.h.
void sendCast(Agency& agency, Desk& desk) {
    // Sends a person by name, past the lines and without asking whether they are free. The start
    // is never before the order's own, and end counts only if an ending code is given.
    const auto send = [&](std::string_view person, const char* order, int start, Moment end = {}, const char* ended = nullptr) {
        const Order& to = agency.order(order);
        desk.send({.id = {},
                   .order = &to,
                   .employee = &agency.person(person.data()),
                   .start = std::max(to.start, agency.week(start, 0, to.hour)),
                   .end = ended ? end : to.end,
                   .ended = ended,
                   .isSoft = person == cast::softBooked,
                   .notAgain = person == cast::noShow ? 2 : 0});
    };
    send(cast::fullRecord, cast::yearOrder, -60);
    send(cast::overtime, cast::yearOrder, -60);
    send(cast::voidCheck, cast::yearOrder, -55);
    send(cast::reissuedCheck, cast::yearOrder, -50);
    send(cast::noNetPay, cast::yearOrder, -44);
    send(cast::injured, cast::yearOrder, -36, agency.week(-7, 2, 11), "OT");
    const Order& year = agency.order(cast::yearOrder);
    // The injured person leaves on Wednesday of week -7; somebody from the line takes over on
    // Monday of the next week.
    const Moment after = agency.week(-6, 0, year.hour);
    desk.send({.id = {}, .order = &year, .employee = desk.find(year, after, year.end), .start = after, .end = year.end});

    const Order& missed = agency.order(cast::withoutProfile);
    // The end is counted from the order's start, so the order must not begin before week -2, or
    // the end would lie ahead of the beginning.
    send(cast::noShow, cast::withoutProfile, -2, missed.start + hours(3), "NS");
    const Order& dock = agency.order("00000017"); // with somebody whom a partner pays
    const Moment joined = agency.week(-10, 0, dock.hour);
    desk.send(
        {.id = {}, .order = &dock, .employee = desk.find(dock, joined, dock.end), .start = joined, .end = dock.end, .vendor = "00000001"});
    send(cast::nights, cast::nightOrder, -20);
    send(cast::softBooked, cast::openOrder, 1);
    send(cast::startsNext, cast::beginsNext, 0);
    send(cast::endsSoon, cast::endsNext, -8);
    // Week -99 lies before these orders, so the person works from the order's first day to its
    // last.
    const auto former = [&](std::string_view person, const char* order) { send(person, order, -99, agency.order(order).end, "AC"); };
    former(cast::bouncedMail, "00000014"); // for the Wisconsin company
    former(cast::bouncedMail, "00000015");
    former(cast::expiredCredential, "00000016");
}

} // namespace

void addOrders(Agency& agency) {
    Desk desk(agency);
    for (const Plan& plan : known) desk.take(plan);
    // Needs the orders of the table above, and comes before the plans by chance so that those
    // cannot take the people it looks for.
    sendCast(agency, desk);

    // From the oldest to the newest, so that people move from one to the next. Three customers give a third of the
    // work; the largest has most of its orders already.
    static constexpr const char* largest[] = {cast::overdrawnPO, "00000034"};
    const int count = agency.isLarge() ? agency.people / 5 : 265;
    for (int i = 0; i < count; ++i) {
        Chance chance = agency.chanceFor("plan " + std::to_string(i));
        const Customer* customer = &chance.pick(agency.customers);
        const std::string_view large = chance.pick(largest);
        // One plan in five goes to a customer from the short table; the others go to the customer
        // drawn above. The skipped customers below make the number of orders smaller than count.
        const std::string by(chance.percent(20) ? std::string(large) : customer->id);
        if (by == cast::smallCustomer || by == cast::prospect) continue;
        const auto divisions = std::size_t(std::ranges::count(agency.divisions, by, [](const Division& d) { return d.customer->id; }));
        const std::size_t division = std::size_t(chance.below(int(divisions)));
        const Division& from = agency.division(by, division);
        const Habit& habit = habits.at(from.business);
        // Spreads the starts evenly from week -58 to week 2. Multiplying first matters: with 265
        // plans, i = 264 gives 16104 / 265 = 60 and so week 2, while i / count would always be 0.
        // Going forward in time lets freeFrom pass people on to later orders.
        const int start = -58 + i * 61 / count;
        Plan plan{by.c_str(),
                  division,
                  chance.pick(habit.trades),
                  start,
                  chance.between(habit.shortest, habit.longest),
                  chance.between(1, habit.mostPeople)};
        const bool isByDays = chance.percent(50);
        if (from.business == "hotel") plan.days = "34567", plan.hour = 14;
        if (from.business == "clinic" && plan.trade == "CNAS") plan.days = "1234567", plan.hour = chance.percent(50) ? 7 : 15;
        if (from.business == "plant" && isByDays) plan.days = "12345", plan.hour = 6;
        // Replaces the whole plan, so days and hour set above fall back to their defaults. Zero
        // weeks make it a permanent place for one person.
        if ((from.business == "plant" || from.business == "office") && chance.percent(17))
            plan = {by.c_str(), division, chance.pick(careers).billingCode, start, 0, 1};
        desk.take(plan);
    }
}

} // namespace demo
