#include "agency.h"

#include <algorithm>

namespace demo {

namespace {

struct Rates {
    double pay;
    double bill;
};

// What each kind of business asks for, by billing code.
const std::map<std::string, std::vector<std::string_view>> wanted = {
    {"warehouse", {"WHSE", "FORK", "WHSE", "GCLK", "DATA", "CSRP", "DRVA"}},
    {"plant", {"ASSM", "MACH", "WELD", "CNCO", "MAIN", "QUAL", "WHSE", "ACCT"}},
    {"office", {"GCLK", "RCPT", "DATA", "ADMN", "ACCT", "BOOK", "CSRP", "HELP"}},
    {"clinic", {"CNAS", "MEDB", "RCPT", "DATA", "COOK"}},
    {"hotel", {"COOK", "HSKP", "RCPT"}}};

const Trade& tradeOf(std::string_view billingCode) {
    return *std::find_if(trades.begin(), trades.end(),
                         [&](const Trade& trade) { return trade.billingCode == billingCode; });
}

std::string description(Agency& agency, const Trade& trade, const Division& division) {
    std::string text = division.customerName + " is looking for a " + std::string(trade.title) + ". ";
    text += division.business == "office" ? "Friendly office, business casual. "
                                          : "Clean, well-lit building, steel-toed shoes needed. ";
    text += "You will do what you know from your last job: " + std::string(agency.chance.pick(trade.duties));
    return text + (agency.chance.percent(40) ? " May become permanent." : "");
}

void addAssignment(Agency& agency, const std::string& order, const Division& division, Employee& employee,
                   const Trade& trade, Rates rates, Moment start, Moment end, bool isOver) {
    Chance& chance = agency.chance;
    const std::string key = agency.db.newKey("OrderAssignment");
    static constexpr const char* endings[] = {"AC", "AC", "AC", "LK", "QN", "HR", "AT"};
    agency.db.insert("OrderAssignment", {{"Assignment_ID", key},
                                         {"AssignmentNumber", agency.db.newNumber("OrderAssignment")},
                                         {"Order_ID", order},
                                         {"Employee_ID", employee.id},
                                         {"Customer_ID", division.customer},
                                         {"Division_ID", division.id},
                                         {"OwnerUser", division.service},
                                         {"Start_DateTime", start},
                                         {"End_Estimate_Date", end},
                                         {"End_Actual_Date", isOver ? Cell(end) : Cell(nullptr)},
                                         {"End_Actual_Reason", isOver ? Cell(chance.pick(endings)) : Cell(nullptr)},
                                         {"Schedule", "Monday to Friday, 8 hours"},
                                         {"Schedule_Weekly_Hours", 40},
                                         {"ScheduleHoursTotal", int((end - start) / days(7)) * 40 + 40},
                                         {"RateRGPay", rates.pay},
                                         {"RateOTPay", rates.pay * 1.5},
                                         {"RateDTPay", rates.pay * 2},
                                         {"RateRGBill", rates.bill},
                                         {"RateOTBill", rates.bill * 1.5},
                                         {"RateDTBill", rates.bill * 2},
                                         {"EmployeeTaxState", division.state},
                                         {"CommissionUser", division.sales},
                                         {"CommissionPlan", "STD"},
                                         {"CreateDatetime", agency.known(start - days(2))},
                                         {"CreateUser", division.service}});
    employee.freeFrom = end + days(1);
    if (chance.percent(60))
        agency.db.insert("ResumeStatus", {{"EmployeeKey", employee.id},
                                          {"OrderKey", order},
                                          {"Status", chance.percent(60) ? "INT" : "REC"},
                                          {"ContactKey", division.contacts.front().id},
                                          {"CreateDatetime", agency.known(start - days(3))},
                                          {"CreateUser", division.service}});
    if (start < agency.today && chance.percent(60))
        addNote(agency, {.text = chance.pick(assignmentCalls),
                         .event = "PC",
                         .user = division.service,
                         .when = start + hours(8),
                         .employee = &employee,
                         .division = &division,
                         .contact = &division.contacts.front(),
                         .order = order,
                         .assignment = key,
                         .title = trade.title});
}

Employee* findFree(Agency& agency, const Trade& trade, const Division& division, Moment start) {
    Employee* best = nullptr;
    for (Employee& employee : agency.employees) {
        if (!employee.isActive || employee.isCareer || !employee.isHired || employee.freeFrom > start) continue;
        const int points = (employee.trade == &trade                           ? 4
                            : employee.trade->serviceArea == trade.serviceArea ? 2
                                                                               : 0) +
                           (employee.branch == division.branch ? 1 : 0);
        if (points >= 3 || (points == 2 && agency.chance.percent(10))) {
            best = &employee;
            if (points == 5) break;
        }
    }
    return best;
}

void addOrder(Agency& agency, const Division& division, const Trade& trade, int startOffset,
              std::map<std::string, Rates>& rates, bool isCareer) {
    static constexpr const char* reasons[] = {"ADD", "VAC", "ILL", "REP", "PRO", "SEA"};
    Chance& chance = agency.chance;
    Database& db = agency.db;
    const std::string key = db.newKey("OrderMaster");
    const Moment start = agency.workday(startOffset, 8);
    const Moment end = isCareer ? start + days(4 * 365) : agency.workday(startOffset + chance.between(2, 20) * 7, 17);
    const bool isOver = !isCareer && end < agency.today;
    const bool isInquiry = !isOver && !isCareer && chance.percent(5);
    const int needed = isCareer ? 1 : trade.serviceArea == "IN" ? chance.between(1, 5) : chance.between(1, 2);
    const Rates rate = rates[std::string(trade.billingCode)];
    const Contact& caller = division.contacts.front();
    const Contact& supervisor = division.contacts.back();
    const Moment taken =
        agency.workday(std::min(startOffset, 0) - chance.between(2, 10), chance.between(8, 16), chance.below(12) * 5);

    db.insert("OrderMaster", {{"Order_ID", key},
                              {"OrderType", isCareer ? "C" : "T"},
                              {"Customer_ID", division.customer},
                              {"Division_ID", division.id},
                              {"Branch_ID", division.branch},
                              {"BillingProfileKey", division.profile},
                              {"Status", isInquiry ? "3" : "1"},
                              {"Position_Title", std::string(trade.title)},
                              {"Client_Job_Title", std::string(trade.title)},
                              {"Job_Description", description(agency, trade, division)},
                              {"Quantity_Needed", needed},
                              {"Order_Reason", chance.pick(reasons)},
                              {"Sales_Type", "R"},
                              {"IsJobLibrary", chance.percent(15)},
                              {"User_Taken", division.service},
                              {"User_Owner", division.service},
                              {"Taken_DateTime", taken},
                              {"TakenContactKey", caller.id},
                              {"StartContactKey", supervisor.id},
                              {"SupervisorContactKey", supervisor.id},
                              {"Start_DateTime", start},
                              {"End_Estimate_Date", end},
                              {"Schedule", "Monday to Friday, 8 hours"},
                              {"Schedule_Weekly_Hours", 40},
                              {"ScheduleHoursTotal", isCareer ? 2080 : int((end - start) / days(7)) * 40 + 40},
                              {"Billing_Code", std::string(trade.billingCode)},
                              {"RateRGPay", isCareer ? Cell(nullptr) : Cell(rate.pay)},
                              {"RateOTPay", isCareer ? Cell(nullptr) : Cell(rate.pay * 1.5)},
                              {"RateDTPay", isCareer ? Cell(nullptr) : Cell(rate.pay * 2)},
                              {"RateRGBill", isCareer ? Cell(nullptr) : Cell(rate.bill)},
                              {"RateOTBill", isCareer ? Cell(nullptr) : Cell(rate.bill * 1.5)},
                              {"RateDTBill", isCareer ? Cell(nullptr) : Cell(rate.bill * 2)},
                              {"Lower_SalaryRange", isCareer ? Cell(trade.pay * 1900.0) : Cell(nullptr)},
                              {"Upper_SalaryRange", isCareer ? Cell(trade.pay * 2300.0) : Cell(nullptr)},
                              {"CommissionUser", division.sales},
                              {"CommissionPlan", "STD"},
                              {"TaxSchedule", "NONE"},
                              {"WCState", division.state},
                              {"UCState", division.state},
                              {"Service_Area", std::string(trade.serviceArea)},
                              {"Specialty", std::string(trade.specialty)},
                              {"Industry_Code", division.industry},
                              {"DOT_Code", std::string(trade.occupation)},
                              {"Years_Experience", chance.below(4)},
                              {"PlacementTemporary", !isCareer},
                              {"PlacementCareer", isCareer},
                              {"Pipeline_Stage", "WON"},
                              {"Pipeline_Probability", 100},
                              {"Performance_Call_Frequency", isCareer ? "N" : "1"},
                              {"CreateDatetime", taken},
                              {"CreateUser", division.service}});
    db.run("UPDATE OrderMaster SET WCCode = RATE.WCCode FROM OrderMaster OM, JobBillRate RATE WHERE OM.Order_ID = '" +
           key + "' AND RATE.Billing_Code = OM.Billing_Code AND RATE.Branch_ID = OM.Branch_ID");
    db.insert("OrderSpecialty", {{"OrderKey", key}, {"SpecialtyCode", std::string(trade.specialty)}, {"Years", 1}});
    for (std::size_t i = 0; i < std::min<std::size_t>(2, trade.skills.size()); ++i)
        db.insert("OrderSkill", {{"Order_ID", key},
                                 {"Skill_ID", std::string(trade.skills[i])},
                                 {"Years_Experience", 1},
                                 {"Actual_Job_Experience", i == 0},
                                 {"Confidence", "2"}});
    if (chance.percent(30))
        db.insert(
            "OrderMasterAssignmentRequirements",
            {{"Order_ID", key}, {"Assignment_Requirement", chance.percent(50) ? "D01" : "B01"}, {"Comment", ""}});
    if (chance.percent(60))
        addNote(agency, {.text = chance.pick(orderNotes),
                         .user = division.service,
                         .when = agency.known(taken + hours(20)),
                         .division = &division,
                         .contact = &caller,
                         .order = key,
                         .title = trade.title});

    if (isCareer) {
        const auto candidate = std::find_if(agency.employees.begin(), agency.employees.end(), [&](const Employee& e) {
            return e.isActive && e.trade == &trade && e.freeFrom <= start;
        });
        const bool isPlaced = startOffset < -30 && candidate != agency.employees.end();
        const double salary = trade.pay * 2080.0;
        db.insert("OrderCareer", {{"Order_ID", key},
                                  {"OpenedSince", taken},
                                  {"RequiredSpecifications",
                                   "Five years in a similar position. References from two former employers."},
                                  {"OrderSource", "CALL"},
                                  {"Employee_ID", isPlaced ? Cell(candidate->id) : Cell(nullptr)},
                                  {"StartDate", isPlaced ? Cell(start) : Cell(nullptr)},
                                  {"SalaryAccepted", isPlaced ? Cell(salary) : Cell(nullptr)},
                                  {"PlacementFee", 20.0},
                                  {"ActualFee", isPlaced ? Cell(salary * 0.2) : Cell(nullptr)},
                                  {"Recruiter1", division.service},
                                  {"Recruit1Branch", division.branch},
                                  {"Recruit1Pct", 50.0},
                                  {"Sales1", division.sales},
                                  {"Sales1Branch", division.branch},
                                  {"Sales1Pct", 50.0}});
        db.insert("OrderCareerSupplement", {{"Order_ID", key},
                                            {"Division_ID", division.id},
                                            {"Fee_Schedule", "20"},
                                            {"Guarantee", "90"},
                                            {"ResumeTo_Contact_ID", caller.id},
                                            {"ReferenceCheckBy", "A"},
                                            {"Extend_Offer", "A"}});
        if (isPlaced) {
            candidate->freeFrom = end;
            db.run("UPDATE OrderMaster SET Status = '4', End_Actual_Date = Start_DateTime, End_Actual_Reason = 'FIL' "
                   "WHERE Order_ID = '" +
                   key + "'");
        }
        return;
    }

    const int filled = isInquiry ? 0 : isOver || startOffset < -7 ? needed : chance.below(needed + 1);
    for (int i = 0; i < filled; ++i)
        if (Employee* employee = findFree(agency, trade, division, start))
            addAssignment(agency, key, division, *employee, trade, rate, start, end, isOver);
    if (isOver)
        db.run("UPDATE OrderMaster SET Status = '4', End_Actual_Date = End_Estimate_Date, End_Actual_Reason = 'FIL' "
               "WHERE Order_ID = '" +
               key + "'");
}

} // namespace

void addOrders(Agency& agency, int count) {
    std::map<std::string, Rates> rates;
    for (const auto& row :
         agency.db.rows("SELECT Billing_Code, Pay_Rate_A, Bill_Rate_A FROM JobBillRate WHERE Branch_ID = 'CHI'"))
        rates[row[0]] = {std::stod(row[1]), std::stod(row[2])};
    for (int i = 0; i < count; ++i) { // from the oldest to the newest, so that people move from one to the next
        const Division& division = agency.chance.pick(agency.divisions);
        const std::string business = division.name.find("Office") != std::string::npos ? "office" : division.business;
        const bool isCareer = i % 8 == 5;
        const int start = i < count * 3 / 4 ? -280 + i * 350 / count : -18 + (i - count * 3 / 4) * 160 / count;
        const Trade& trade =
            isCareer ? agency.chance.pick(careers) : tradeOf(agency.chance.pick(wanted.at(business)));
        addOrder(agency, division, trade, start, rates, isCareer);
    }
}

} // namespace demo
