/*
 * Turns finished Order and Assignment objects into rows for the order tables. writeOrder() gathers
 * the master row with its specialty, skills and occasional extras, and calls writeCareer() for a
 * permanent place; writeAssignment() does the like for one person's work on an order. They read
 * the objects as they stand, so ids, dates, closing codes and the person placed must be set before
 * the call. Hourly rates arrive as whole cents and leave through money(), while salaries are
 * worked out from the trade's own pay. describe() and scheduleOf() supply the readable text.
 */
#include "agency.h"

namespace demo {

namespace {

// Rates stay whole cents up to this point. The cast comes before the division, so 1850 gives 18.5;
// dividing the integers would give 18.
Cell money(long cents) { return double(cents) / 100; }

// Takes two draws from the caller's chance, first the duty and then the 40 percent. A draw added
// here shifts those that writeOrder() takes afterwards for the same order.
std::string describe(Chance& chance, const Order& order) {
    static const std::map<std::string_view, const char*> places = {
        {"IN", "Clean, well-lit building. Steel-toed shoes needed, gloves are provided. "},
        {"TE", "Well-kept tools and machines. Steel-toed shoes needed. "},
        {"ME", "Small teams and a good handover. Proof of vaccination needed. "},
        {"HO", "Uniform and meals are provided. "}};
    // "CL" is not a key of the table, so a trade with the specialty IT gets the office sentence
    // whatever its service area is. An area without an entry ends there too.
    const auto place = places.find(order.trade->specialty == "IT" ? "CL" : order.trade->serviceArea);
    std::string experience(chance.pick(order.trade->duties));
    // The duty follows a colon, so its first letter is lowered, unless the second character shows
    // that the word is an abbreviation: "Packing boxes" becomes "packing boxes", while "CNC work"
    // stays. A duty must not be empty, because index 1 may be read for a text of one letter but
    // not for a text of none.
    if (std::islower(static_cast<unsigned char>(experience[1]))) experience[0] = char(std::tolower(experience[0]));
    return order.customer().name + ", " + order.division->name + ": " + std::string(order.trade->title) +
           (order.needed == 1 ? "" : " (" + std::to_string(order.needed) + " places)") + ". " +
           (place == places.end() ? "Friendly office, business casual. " : place->second) + "Ideal background: " + experience +
           (chance.percent(40) ? " May become permanent." : "");
}

std::string scheduleOf(const Order& order) {
    // Hours 0 and 12 both leave no remainder and are shown as 12: 0 gives 12 AM, 12 gives 12 PM,
    // 14 gives 2 PM and 22 gives 10 PM. The hour has to lie between 0 and 23.
    const std::string from = std::to_string(order.hour % 12 ? order.hour % 12 : 12) + (order.hour < 12 ? " AM" : " PM");
    // No days means a plain weekly schedule and reads like "12345". Otherwise the number of days
    // decides: seven make "Every day", and a choice such as "4567" becomes "Single days".
    const char* const which = order.days.empty() || order.days == "12345" ? "Monday to Friday"
                              : order.days.size() == 7                    ? "Every day"
                                                                          : "Single days";
    return which + std::string(", 8 hours from ") + from;
}

// What a permanent place is about: the person sought or found, the fee and who shares it.
void writeCareer(Agency& agency, const Order& order) {
    const Division& division = *order.division;
    // 2080 is 52 weeks of 40 hours. A trade pay of 20 makes a salary of 41600, and a fifth of
    // that, 8320, is the fee.
    const double salary = order.trade->pay * 2080.0;
    // Gives null for whatever exists only once somebody is placed. The argument is worked out
    // before the call in either case, which is why the value for Employee_ID tests order.placed
    // itself before it reads the id.
    const auto ifPlaced = [&](Cell cell) { return order.placed ? std::move(cell) : Cell(nullptr); };
    // The fee is stated in several places that must agree: salary / 5, PlacementFee of 20.0 and
    // the Fee_Schedule of "20" in the supplement. The shares of recruiter and sales, 50 each, have
    // to add up to 100. The invoice reference cuts three characters off the order id, and substr()
    // throws if the id is shorter than that.
    agency.db.gather("OrderCareer", {{"Order_ID", order.id},
                                     {"OpenedSince", order.taken},
                                     {"RequiredSpecifications", "Five years in a similar position. References from two former employers."},
                                     {"OrderSource", "CALL"},
                                     {"InvoiceIsApproved", order.placed != nullptr},
                                     {"InvoiceDate", ifPlaced(order.start)},
                                     {"InvoiceReference", ifPlaced("FEE" + order.id.substr(3))},
                                     {"InvoiceAmount", ifPlaced(salary / 5)},
                                     {"Employee_ID", ifPlaced(order.placed ? order.placed->id : "")},
                                     {"StartDate", ifPlaced(order.start)},
                                     {"SalaryAccepted", ifPlaced(salary)},
                                     {"PlacementFee", 20.0},
                                     {"ActualFee", ifPlaced(salary / 5)},
                                     {"Recruiter1", division.service},
                                     {"Recruit1Branch", division.branch},
                                     {"Recruit1Pct", 50.0},
                                     {"Sales1", order.customer().sales},
                                     {"Sales1Branch", division.branch},
                                     {"Sales1Pct", 50.0}});
    // Gathered for an open place as well as for a filled one. The division needs at least one
    // contact, since front() of an empty list is undefined.
    agency.db.gather("OrderCareerSupplement", {{"Order_ID", order.id},
                                               {"Division_ID", division.id},
                                               {"Fee_Schedule", "20"},
                                               {"Guarantee", "90"},
                                               {"ResumeTo_Contact_ID", division.contacts.front().id},
                                               {"ReferenceCheckBy", "A"},
                                               {"Extend_Offer", "A"}});
}

} // namespace

// Gathers the rows of one order. Desk::take() must have set dates, rates and closing code by now,
// and Desk::place() the person, because status, end and fee are derived from them. The work class
// is handed in since it belongs to the rate for trade and branch and is not kept in the order.
void writeOrder(Agency& agency, const Order& order, const std::string& workClass) {
    static constexpr const char* reasons[] = {"ADD", "VAC", "ILL", "REP", "PRO", "SEA"};
    Database& db = agency.db;
    // Made from the order id and a text that take() and fill() do not use, so the draws for the
    // record are kept apart from theirs.
    Chance chance = agency.chanceFor("record of order " + order.id);
    const Division& division = *order.division;
    const Customer& customer = order.customer();
    const Trade& trade = *order.trade;
    const auto rate = [&](long cents) { return order.isCareer ? Cell(nullptr) : money(cents); };
    // A cancelled order can be closed well before its planned end, so the actual end is held to
    // day(-1) at the latest. The value counts only if order.closed is set.
    const Moment closed = std::min(midnight(order.end), agency.day(-1));
    const bool hasNoProfile = order.id == cast::withoutProfile;
    // Braced lists are evaluated from left to right, so the draws fall in the order of these rows:
    // description, reason, sales type, library flag, years. Moving one of them changes what the
    // others get. Status tests closed first, so a filled and closed place gets 4, not 2. Ten weeks
    // from a Monday to a Friday hold nine full weeks and a rest; adding 1 gives 10, times 40 makes
    // 400 hours. Overtime drops half cents: 1825 * 3 / 2 is 2737.
    db.gather("OrderMaster", {{"Order_ID", order.id},
                              {"OrderType", order.isCareer ? "C" : "T"},
                              {"Customer_ID", customer.id},
                              {"Division_ID", division.id},
                              {"Branch_ID", division.branch},
                              {"BillingProfileKey", hasNoProfile ? Cell(nullptr) : Cell(customer.profile)},
                              {"Status", order.closed      ? "4"
                                         : order.isInquiry ? "3"
                                         : order.placed    ? "2"
                                                           : "1"},
                              {"Position_Title", trade.title},
                              {"Client_Job_Title", trade.title},
                              {"Job_Description", describe(chance, order)},
                              {"Quantity_Needed", order.needed},
                              {"Order_Reason", chance.pick(reasons)},
                              {"Sales_Type", chance.percent(20) ? "N" : "R"},
                              {"IsJobLibrary", chance.percent(15)},
                              {"User_Taken", division.service},
                              {"User_Owner", division.service},
                              {"Taken_DateTime", order.taken},
                              {"TakenContactKey", division.contacts.front().id},
                              {"StartContactKey", division.contacts.back().id},
                              {"SupervisorContactKey", division.contacts.back().id},
                              {"Start_DateTime", order.start},
                              {"End_Estimate_Date", order.isCareer ? Cell(nullptr) : Cell(midnight(order.end))},
                              {"End_Actual_Date", order.closed ? Cell(closed) : Cell(nullptr)},
                              {"End_Actual_Reason", orNull(order.closed)},
                              {"Schedule", scheduleOf(order)},
                              {"Schedule_Weekly_Hours", 40},
                              {"ScheduleHoursTotal", order.isCareer ? 2080 : (int((order.end - order.start) / days(7)) + 1) * 40},
                              {"Billing_Code", trade.billingCode},
                              {"RateRGPay", rate(order.pay)},
                              {"RateOTPay", rate(order.pay * 3 / 2)},
                              {"RateDTPay", rate(order.pay * 2)},
                              {"RateRGBill", rate(order.bill)},
                              {"RateOTBill", rate(order.bill * 3 / 2)},
                              {"RateDTBill", rate(order.bill * 2)},
                              {"Lower_SalaryRange", order.isCareer ? Cell(trade.pay * 1900.0) : Cell(nullptr)},
                              {"Upper_SalaryRange", order.isCareer ? Cell(trade.pay * 2300.0) : Cell(nullptr)},
                              {"PurchaseOrder", orNull(customer.purchaseOrder)},
                              {"CommissionUser", customer.sales},
                              {"CommissionPlan", "STD"},
                              {"TaxSchedule", "NONE"},
                              {"WCState", division.state},
                              {"WCCode", workClass},
                              {"UCState", division.state},
                              {"Service_Area", trade.serviceArea},
                              {"Specialty", trade.specialty},
                              {"Industry_Code", customer.company->industry},
                              {"DOT_Code", trade.occupation},
                              {"Years_Experience", chance.below(4)},
                              {"PlacementTemporary", !order.isCareer},
                              {"PlacementCareer", order.isCareer},
                              {"Pipeline_Stage", "WON"},
                              {"Pipeline_Probability", 100},
                              {"Performance_Call_Frequency", order.isCareer ? "N" : "1"},
                              {"CreateDatetime", order.taken},
                              {"CreateUser", division.service}});
    db.gather("OrderSpecialty", {{"OrderKey", order.id}, {"SpecialtyCode", trade.specialty}, {"Years", 1}});
    // Takes two skills, or fewer if the trade has fewer. The first one in the trade's list is the
    // one marked as real job experience.
    for (std::size_t i = 0; i < std::min<std::size_t>(2, trade.skills.size()); ++i)
        db.gather("OrderSkill", {{"Order_ID", order.id},
                                 {"Skill_ID", trade.skills[i]},
                                 {"Years_Experience", 1},
                                 {"Actual_Job_Experience", i == 0},
                                 {"Confidence", "2"}});
    // The second draw is made only if the first succeeds, so each of the two codes falls to about
    // 15 of 100 orders.
    if (chance.percent(30))
        db.gather("OrderMasterAssignmentRequirements",
                  {{"Order_ID", order.id}, {"Assignment_Requirement", chance.percent(50) ? "D01" : "B01"}});
    // The draw stands before the test and is therefore taken for permanent places too, although
    // they get no row.
    if (chance.percent(6) && !order.isCareer)
        db.gather(
            "OrderMasterPayCodes",
            {{"Order_ID", order.id}, {"PayCode", "HOL"}, {"SortOrder", 1}, {"RatePay", money(order.pay)}, {"RateBill", money(order.bill)}});
    if (order.isCareer) writeCareer(agency, order);
}

// Id, order and employee must be set, as the pointers are followed without a test. Start and end
// are the person's own, while rates, schedule and division come from the order.
void writeAssignment(Agency& agency, const Assignment& one) {
    const Order& order = *one.order;
    const Division& division = *order.division;
    const bool hasFee = order.customer().id == cast::largeCustomer;
    // End_Estimate_Date keeps the order's planned end even for somebody who left early; the
    // person's own end appears in End_Actual_Date, and only together with an ending code.
    // ScheduleHoursTotal likewise runs from the person's start to the order's end. With a vendor,
    // the rate is the pay plus 300 cents, so 1500 gives 18.00; without one it is null.
    agency.db.gather("OrderAssignment", {{"Assignment_ID", one.id},
                                         {"AssignmentNumber", agency.db.newNumber("OrderAssignment")},
                                         {"Order_ID", order.id},
                                         {"Employee_ID", one.employee->id},
                                         {"Customer_ID", order.customer().id},
                                         {"Division_ID", division.id},
                                         {"OwnerUser", division.service},
                                         {"IsBookedSoft", one.isSoft},
                                         {"DNSBCode", one.notAgain},
                                         {"Start_DateTime", one.start},
                                         {"End_Estimate_Date", midnight(order.end)},
                                         {"End_Actual_Date", one.ended ? Cell(midnight(one.end)) : Cell(nullptr)},
                                         {"End_Actual_Reason", orNull(one.ended)},
                                         {"Schedule", scheduleOf(order)},
                                         {"Schedule_Weekly_Hours", 40},
                                         {"ScheduleHoursTotal", (int((order.end - one.start) / days(7)) + 1) * 40},
                                         {"RateRGPay", money(order.pay)},
                                         {"RateOTPay", money(order.pay * 3 / 2)},
                                         {"RateDTPay", money(order.pay * 2)},
                                         {"RateRGBill", money(order.bill)},
                                         {"RateOTBill", money(order.bill * 3 / 2)},
                                         {"RateDTBill", money(order.bill * 2)},
                                         {"ACAFee_Amount", hasFee ? 0.45 : 0.0},
                                         {"VendorKey", orNull(one.vendor)},
                                         {"RateRGVendor", one.vendor.empty() ? Cell(nullptr) : money(order.pay + 300)},
                                         {"PurchaseOrder", orNull(order.customer().purchaseOrder)},
                                         {"EmployeeTaxState", division.state},
                                         {"CommissionUser", order.customer().sales},
                                         {"CommissionPlan", "STD"},
                                         {"UserDefined1", "W" + one.id.substr(3)}, // the customer's own number for him
                                         {"CreateDatetime", agency.known(one.start - days(2))},
                                         {"CreateUser", division.service}});
    // Named after the assignment, so that people on the same order get draws of their own.
    Chance chance = agency.chanceFor("codes of " + one.id);
    if (chance.percent(4))
        agency.db.gather("OrderAssignmentPayCodes", {{"Assignment_ID", one.id},
                                                     {"Order_ID", order.id},
                                                     {"PayCode", "TRN"},
                                                     {"SortOrder", 1},
                                                     {"RatePay", money(order.pay)},
                                                     {"RateBill", money(order.bill)}});
}

} // namespace demo
