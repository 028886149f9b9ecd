/*
 * Fills the demo office's weeks up to last week with batches of time slips, fees for permanent
 * places, deductions and portal cards, and writes a file of hours from the rejected cards. Slips
 * remembers the batch and the slip opened last, so a batch must be opened before its slips and a
 * slip before its lines. While the weeks are run through, some assignments of last week are set
 * aside without a slip, and these become the cards. Rows are gathered first and inserted before
 * the SQL that reads them runs. writeHoursFile takes its cards from the database, so it has to
 * come after addTimeslips.
 */
#include "agency.h"

#include <filesystem>
#include <fstream>

namespace demo {

namespace {

constexpr int firstOpenWeek = Agency::firstOpenWeek;

class Slips {
public:
    explicit Slips(Agency& agency) : agency_(agency) {}

    void addWeek(int week);
    void addPlacements();
    void addDeductions();
    void addCards(); // from the portal, for the slips that last week lacks

private:
    void open(const char* type, Moment ending, bool isApproved, const std::string& comment);
    void add(const Assignment& one, Moment monday);
    void addSlip(const Employee& employee, Moment ending, int days, const Assignment* assignment, const Order* order);
    void line(const char* code, int units, long pay, long bill, const std::string& vendor = {});

    Agency& agency_;
    // Keys as newKey gives them, turned into numbers for the rows. open replaces batch_ and
    // addSlip replaces slip_; what is gathered afterwards belongs to them.
    std::string batch_, slip_;
    // Points into agency_.assignments, which must not be moved or resized between addWeek and
    // addCards.
    std::vector<const Assignment*> late_;
};

// Counts the days of one week, from the given Monday on, that have work. With days of its own an
// order is judged by its shifts, and a day counts once however many shifts start on it; without
// them Monday to Friday count.
int daysWorked(const Assignment& one, Moment monday) {
    int worked = 0;
    for (int i = 0; i < 7; ++i) {
        const Moment day = monday + days(i);
        // The start is taken back to midnight so that the first day counts although work begins
        // later in it: a start on Wednesday at 8:00 gives Wednesday, Thursday and Friday, so 3.
        if (one.order->days.empty())
            worked += i < 5 && day >= midnight(one.start) && day <= one.end;
        else
            worked += std::ranges::any_of(one.shifts, [&](Moment shift) { return shift >= day && shift < day + days(1); });
    }
    return worked;
}

void Slips::open(const char* type, Moment ending, bool isApproved, const std::string& comment) {
    const char* const status = isApproved ? "1" : "0";
    batch_ = agency_.db.newKey("AIM_Batch");
    // The invoice date is three days after the end of the week but no later than agency_.day(-1).
    // Batches of type C hold fees without pay, so payroll gets N/A while billing still follows
    // isApproved.
    agency_.db.gather("AIM_Batch", {{"BatchKey", std::stoi(batch_)},
                                    {"BatchType", type},
                                    {"PayrollStatus", *type == 'C' ? "N/A" : status},
                                    {"BillingStatus", status},
                                    {"InvoiceDate", std::min(ending + days(3), agency_.day(-1))},
                                    {"Comment", comment},
                                    {"ProfitCenterKey", "CHI"},
                                    {"CreateUser", "ERIN"},
                                    {"LastWeekEnding", ending}});
}

// A slip for work names an assignment and no order, one for a placement an order and no
// assignment. The parameter hides the type days in here, so a span of days can't be written in
// this function. Key 7 gives document number 20007.
void Slips::addSlip(const Employee& employee, Moment ending, int days, const Assignment* assignment, const Order* order) {
    slip_ = agency_.db.newKey("AIM_Timecard");
    agency_.db.gather("AIM_Timecard", {{"TimecardKey", std::stoi(slip_)},
                                       {"BatchKey", std::stoi(batch_)},
                                       {"DocumentNumber", std::to_string(20000 + std::stoi(slip_))},
                                       {"WeekEnding", ending},
                                       {"DaysWorked", days},
                                       {"WeeksWorked", 1},
                                       {"AssignmentKey", keyOf(assignment)},
                                       {"EmployeeKey", employee.id},
                                       {"OrderKey", keyOf(order)}});
}

// Takes pay and bill in cents per unit and multiplies in whole cents; only the finished amounts
// are turned into fractions for the database.
void Slips::line(const char* code, int units, long pay, long bill, const std::string& vendor) {
    // With a vendor the employee gets no wage; the vendor gets the pay plus 3.00 a unit instead. A
    // pay of 2000 cents for 40 units then gives 0 pay units, a vendor rate of 23.00 and a vendor
    // amount of 920.00.
    const long wage = vendor.empty() ? pay : 0, fee = vendor.empty() ? 0 : pay + 300;
    const auto money = [](long cents) { return double(cents) / 100; };
    agency_.db.gather("AIM_TimecardLine", {{"TimecardKey", std::stoi(slip_)},
                                           {"PayBillCode", code},
                                           {"PayUnits", wage ? units : 0},
                                           {"PayRate", money(wage)},
                                           {"PayAmount", money(units * wage)},
                                           {"BillUnits", units},
                                           {"BillRate", money(bill)},
                                           {"BillAmount", money(units * bill)},
                                           {"VendorKey", orNull(vendor)},
                                           {"VendorUnits", fee ? units : 0},
                                           {"VendorRate", money(fee)},
                                           {"VendorAmount", money(units * fee)}});
}

// Writes the slip of one assignment for one week, or none if no day was worked or the assignment
// is soft or marked notAgain.
void Slips::add(const Assignment& one, Moment monday) {
    const Moment ending = monday + days(6);
    const int worked = daysWorked(one, monday);
    if (worked == 0 || one.isSoft || one.notAgain) return;
    // The draws are asked for by week of the assignment and its id, not taken from a source shared
    // by all. Whole weeks are counted: a start ten days before the end of the week gives week 1.
    Chance chance = agency_.chanceFor("week " + std::to_string((ending - one.start) / days(7)) + " of " + one.id);
    // Only last week can lack slips, and the people that isCase knows keep theirs, as the rest of
    // the demo data leans on them.
    if (ending == agency_.week(-1, 6) && chance.percent(33) && !one.employee->isCase()) {
        late_.push_back(&one);
        return;
    }
    const bool isBusy = chance.percent(one.employee->id == cast::overtime ? 88 : 15);
    // Overtime is drawn only for a week of exactly five days. Someone whose shifts fall on six
    // days gets past 40 through the regular hours alone.
    const int regular = worked * 8 - (chance.percent(6) ? 4 : 0), overtime = worked == 5 && isBusy ? chance.between(5, 10) : 0;
    // Splits the total at 40 hours. Five days less 4 hours with 7 of overtime are 36 + 7 = 43, so
    // 40 regular and 3 beyond; six full days are 48, so 40 and 8.
    const int hours = std::min(regular, 40), beyond = regular + overtime - hours;
    const Order& order = *one.order;
    addSlip(*one.employee, ending, worked, &one, nullptr);
    line("REG", hours, order.pay, order.bill, one.vendor);
    // Time and a half stays in whole cents: 1525 becomes 2287, and the half cent is dropped.
    if (beyond > 0) line("OT", beyond, order.pay * 3 / 2, order.bill * 3 / 2, one.vendor);
    if (order.customer().id == cast::largeCustomer) line("ACA", hours, 0, 45); // its share in health care
}

// Opens the batch even if no slip follows. Weeks before firstOpenWeek are approved, the later ones
// stay open.
void Slips::addWeek(int week) {
    const Moment ending = agency_.week(week, 6);
    open("T", ending, week < firstOpenWeek, "Week ending " + dateText(ending));
    // This is only a rough choice by dates, with the whole Sunday included; add then counts the
    // days really worked.
    for (const Assignment& one : agency_.assignments)
        if (one.start <= ending + days(1) && one.end >= agency_.week(week)) add(one, agency_.week(week));
}

// Fees of permanent places, a few in each month. The last batch isn't billed yet, and one fee is on no slip at all.
void Slips::addPlacements() {
    // Holds pointers to the orders themselves, so a reference to one stays good after its entry is
    // erased.
    std::vector<const Order*> filled; // the latest first
    for (const Order& order : agency_.orders)
        if (order.placed && order.id != cast::careerApproved && order.id != cast::careerOnSlip) filled.push_back(&order);
    std::ranges::sort(filled, std::greater(), &Order::start);
    // Put in front in spite of its start, because the front is what the last week takes.
    filled.insert(filled.begin(), &agency_.order(cast::careerOnSlip));
    int month = 0;
    for (int week = agency_.firstWeek(); week < 0 && !filled.empty(); ++week) {
        // At most one fee falls in a week. Earlier weeks take the oldest place from the back, if
        // it has started by then, and last week takes the front.
        const Order& order = week == -1 ? *filled.front() : *filled.back();
        if (order.start > agency_.week(week, 6) || (order.id == cast::careerOnSlip && week < -1)) continue;
        const Moment ending = agency_.week(week, 6);
        // Months are blocks of four weeks from firstWeek on: with firstWeek at -10, weeks -10 to
        // -7 are 1 and -6 to -3 are 2. A batch is opened only when a fee turns up, so a month
        // without one has none.
        if (const int current = (week - agency_.firstWeek()) / 4 + 1; current != month) {
            const Moment last = agency_.week(std::min(week + 3, -1), 6);
            open("C", last, week < firstOpenWeek, "Placements until " + dateText(last));
            month = current;
        }
        addSlip(*order.placed, ending, 0, nullptr, &order);
        // The fee is a fifth of a year of 2080 hours, in cents: a trade's pay of 25 gives 25 *
        // 2080 * 20 = 1,040,000, or 10,400.00.
        line("CAREER", 1, 0, order.trade->pay * 2080L * 20);
        filled.erase(std::ranges::find(filled, &order));
    }
}

// Needs the batches of the weeks it names, so addWeek comes first. The week firstOpenWeek - 1 is
// the latest approved one. These rows are only gathered here; addCards inserts them along with its
// own.
void Slips::addDeductions() {
    struct {
        const char* person;
        const char* kind;
        double amount;
        int week;
        const char* comment;
    } static const asked[] = {{cast::noNetPay, "GARNISH", 4000, firstOpenWeek - 1, "Court order, all arrears at once"},
                              {cast::fullRecord, "UNIFORM", 12.5, -1, "Second set of work clothes"},
                              {cast::overtime, "CHILD", 85, -1, "Each week"},
                              {cast::overtime, "CHILD", 85, -2, "Each week"},
                              {cast::voidCheck, "ADVANCE", 50, -1, "Paid on the first day"},
                              {cast::reissuedCheck, "401K", 30, -1, "Each week"}};
    for (const auto& each : asked)
        agency_.db.gather("AIM_Deduction", {{"BatchKey", agency_.batchOf(each.week)},
                                            {"EmployeeKey", each.person},
                                            {"DeductionKey", each.kind},
                                            {"DeductionMethod", "3"},
                                            {"Amount", each.amount},
                                            {"WeekEnding", agency_.week(each.week, 6)},
                                            {"Comment50", each.comment}});
}

void Slips::addCards() {
    static constexpr const char* states[] = {"0", "P", "A", "R"};
    // Every sixth card has source T and is always A; the others go through the states in turn.
    // Cards 0 to 5 get 0, P, A, R, 0 and A, so it takes four late slips before there is a rejected
    // card for writeHoursFile.
    for (std::size_t i = 0; i < late_.size(); ++i)
        agency_.db.gather("WEB_TIMECARD", {{"Source", i % 6 == 5 ? "T" : "W"},
                                           {"AssignmentKey", late_[i]->id},
                                           {"WeekEnding", agency_.week(-1, 6)},
                                           {"Status", i % 6 == 5 ? "A" : states[i % 4]}});
    // The next statement reads WEB_TIMECARD, so the cards must be in the table by now.
    agency_.db.insertGathered();
    agency_.db.run("INSERT INTO WEB_TIMECARD_LINE (CardKey, PayBillCode, Units) SELECT CardKey, 'REG', 40 FROM WEB_TIMECARD");
}

} // namespace

void addTimeslips(Agency& agency) {
    Slips slips(agency);
    for (int week = agency.firstWeek(); week < 0; ++week) slips.addWeek(week);
    slips.addPlacements();
    // The procedure works on the batches in the database, so slips and lines have to be inserted
    // before it runs.
    agency.db.insertGathered();
    agency.db.run("EXECUTE QORAIM_BATCHRECALC");
    slips.addDeductions();
    slips.addCards();
    // The mappings name their formats by the numbers 1 and 2, so the two formats must be the first
    // in their table and stay in this order.
    agency.db.run("INSERT INTO IMPORT_TC_PAYCODE_FORMAT (Format_Name, Format_Description) VALUES ('Lakeshore', 'Weekly file of "
                  "the warehouse'), ('Hospital', 'Hours of the nursing office') "
                  "INSERT INTO IMPORT_TC_PAYCODE_MAPPING (Format_ID, PayCode_ToMap, Calvane_PayCode) VALUES (1, 'Straight', "
                  "'REG'), (1, 'Time and a half', 'OT'), (1, 'Sunday', 'DT'), (2, '01', 'REG'), (2, '02', 'OT')");
}

// Customers send the hours of cards that were rejected once more, as a file. One of them has a code of its own.
void writeHoursFile(Agency& agency, const std::string& file) {
    // A bare file name has an empty parent path; made absolute first, it always has a directory to
    // create.
    std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
    // Binary mode keeps the line ends as the \r\n written here on every platform.
    std::ofstream out(file, std::ios::binary);
    out << "!TIMEACT\tEMP\tDATE\tJOB\tITEM\tNOTE\tPROJ\tDURATION\tBILLINGSTATUS\tPITEM\r\n";
    const auto cards =
        agency.db.rows("SELECT RTRIM(EM.Last_Name) + ', ' + RTRIM(EM.First_Name), CONVERT(varchar(10), CARD.WeekEnding, 101), "
                       "RTRIM(CM.Customer_Name), OA.AssignmentNumber FROM WEB_TIMECARD CARD INNER JOIN OrderAssignment OA ON "
                       "OA.Assignment_ID = CARD.AssignmentKey INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID INNER "
                       "JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID WHERE CARD.Status = 'R' ORDER BY CARD.CardKey");
    for (const auto& card : cards) {
        // The fields follow the header: ITEM and NOTE stay empty, and the assignment number stands
        // under PROJ.
        const auto line = [&](const char* hours, const char* code) {
            out << "TIMEACT\t" << card[0] << '\t' << card[1] << '\t' << card[2] << "\t\t\t" << card[3] << '\t' << hours << "\t1\t" << code
                << "\r\n";
        };
        line("40", "REG");
        // The first and last cards are known by their addresses in cards. A single card is both
        // and gets all three lines; without cards only the header is written.
        if (&card == &cards.front()) line("2.5", "OT");
        if (&card == &cards.back()) line("4", "NIGHT");
    }
}

} // namespace demo
