/*
 * Fills the customer side of the demo data: customers with billing profiles, their divisions and
 * contacts, and a few vendors. addCustomers drives it; addCustomer and addDivision append to the
 * agency's lists and hand rows to agency.db.gather as they go. Each function holds its own Chance,
 * taken by name, except addManualWork, which goes on with its caller's. An id has to exist before
 * the Chance named after it, and a division needs its contacts before its work site or wishes are
 * written. Customers and divisions that are not well known to the agency stop early and get fewer
 * tables.
 */
#include "agency.h"

namespace demo {

namespace {

// Keeps letters and digits in lower case and drops the rest, so "Clearview Screening" becomes
// "clearviewscreening". The result serves as part of a host name, where spaces and punctuation
// would not do.
std::string mailName(std::string_view company) {
    std::string name;
    // The cast matters where char is signed: a negative value passed to isalnum or tolower is
    // undefined behaviour.
    for (const char c : company)
        if (std::isalnum(static_cast<unsigned char>(c))) name += char(std::tolower(static_cast<unsigned char>(c)));
    return name;
}

// Writes one to three contacts and also appends them to division.contacts. Later steps take
// contacts.front() as the person to ask for, so this has to run before them, and the lower bound
// of one keeps that list from being empty.
void addContacts(Agency& agency, Division& division, const Place& place, const std::string& street) {
    static constexpr const char* titles[] = {"Human Resources Manager", "Office Manager", "Shift Supervisor",     "Operations Manager",
                                             "Purchasing Agent",        "Controller",     "Production Supervisor"};
    // Repeated entries are weights: "N" stands here four times, so it comes up in about 4 of 7
    // picks. Contacts that are not well known get "N" without a draw.
    static constexpr const char* plans[] = {"N", "N", "N", "N", "L", "30", "90"};
    // A local Chance, so however many contacts are made here, the draws of addDivision are not
    // shifted.
    Chance chance = agency.chanceFor("contacts " + division.id);
    for (int n = chance.between(1, 3); n > 0; --n) {
        const bool isWoman = chance.percent(50);
        // Both arms of the choice are lists, so one draw is used for the first name whichever way
        // isWoman fell.
        const std::string first(chance.pick(isWoman ? womenNames : menNames)), last(chance.pick(lastNames));
        Contact contact{agency.db.newKey("ContactMaster"), first + " " + last, agency.phone(chance, division.branch)};
        std::string mail = first + "." + last + "@" + mailName(division.customer->name) + ".example.com";
        // Apostrophes are taken out of the address alone; First_Name and Last_Name keep theirs. A
        // last name O'Hara is mailed as OHara, with its capitals left as they are.
        std::erase(mail, '\'');
        // Values in braces are evaluated from left to right, so the draws for title, extension,
        // call time and plan happen in column order. Moving one of these lines, or adding a draw
        // between them, changes the later columns and also the contacts that follow in this loop.
        agency.db.gather("ContactMaster", {{"Contact_ID", contact.id},
                                           {"WebRegistrationCode", agency.registrationCode("C" + contact.id)},
                                           {"Division_ID", division.id},
                                           {"Salutation", isWoman ? "Ms." : "Mr."},
                                           {"First_Name", first},
                                           {"Last_Name", last},
                                           {"Title", chance.pick(titles)},
                                           {"Phone", contact.phone},
                                           {"Phone_Extension", std::to_string(chance.between(100, 799))},
                                           {"MobilePhone", agency.mobile(division.branch)},
                                           {"InternetSMTPEmail", mail},
                                           {"Address1", street},
                                           {"PostalCode", place.postalCode},
                                           {"GeoLocationKey", place.key},
                                           {"UserOwner", division.customer->sales},
                                           {"IsPrimaryContact", division.contacts.empty()},
                                           {"Best_Call_Time", chance.percent(50) ? "AM" : "ANY"},
                                           {"Auto_Planning", agency.isWellKnown(contact.id) ? chance.pick(plans) : "N"}});
        // The draw stands before the test, so it is used up for each contact. The choice between
        // the two events costs a further draw, but just for those who pass both.
        if (chance.percent(25) && agency.isWellKnown(contact.id))
            agency.db.gather("ContactEventDetail",
                             {{"Contact_ID", contact.id}, {"Event_ID", chance.percent(60) ? "00000001" : "00000002"}, {"Unit_Count", 1}});
        // This must follow the rows above: IsPrimaryContact is true while the list is still empty,
        // which marks the first contact and no other. The move also empties contact, so its id may
        // not be read afterwards.
        division.contacts.push_back(std::move(contact));
    }
}

// Describes the place of work in one of two sets of texts, office or shop floor. It reads
// contacts.front() twice, so the division must already have a contact; front() of an empty vector
// is undefined.
void addWorkSite(Agency& agency, const Division& division) {
    Chance chance = agency.chanceFor("site " + division.id);
    // A clinic counts as an office here, so it gets the front desk, the cafeteria and the hours
    // from 8:30. Any other business gets the gate, the steel-toed shoes and the shift that starts
    // at six.
    const bool isOffice = division.business == "office" || division.business == "clinic";
    agency.db.gather(
        "WorkSite",
        {{"Division_ID", division.id},
         {"Contact_Name", division.contacts.front().name},
         {"Inspection_User", division.service},
         {"Inspection_Date", agency.workday(-chance.between(30, 350), 10)},
         {"Smoking_Policy", isOffice ? "N" : "D"},
         {"Activity_Level", isOffice ? "L" : "M"},
         {"Travel_Directions", isOffice ? "Take the elevator to the front desk."
                                        : "Enter by the employee gate behind the loading docks. Park in the second row."},
         {"Dress_Code", isOffice ? "Business casual, no jeans." : "Long pants, steel-toed shoes, no jewelry."},
         {"Reporting_Procedure", "Ask for " + division.contacts.front().name + ". Arrive fifteen minutes early on the first day."},
         {"Bus_Route", chance.percent(50)},
         {"Cafeteria", isOffice},
         {"Refrigerator", true},
         {"Vending_Machines", true},
         {"Microwave", true},
         {"Hours_Shift_1", isOffice ? "8:30 AM to 5:00 PM" : "6:00 AM to 2:30 PM"},
         {"Lunch_Break_Shift_1", "30 minutes"}});
}

// Who is paid, and how it is to look.
void addBillingProfile(Agency& agency, const Customer& customer, const Place& home, const std::string& street) {
    // "STD" fills three of five places and so comes up in about 60 of 100 picks. The largest
    // customer gets it without a draw.
    static constexpr const char* formats[] = {"STD", "STD", "STD", "DET", "SUM"};
    Chance chance = agency.chanceFor("profile " + customer.id);
    const bool isLargest = customer.id == cast::largeCustomer, isOverdue = customer.id == cast::overdue;
    // With the draw on the left of the || it is made for the largest customer too, although that
    // one gets "EML" in any case.
    const bool byMail = chance.percent(40) || isLargest;
    const bool hasFee = isLargest || customer.id == "00000021"; // for health care, on each billed hour
    // From 40000 to 200000 in steps of 10000; a draw of 7 gives 70000. It is drawn for the overdue
    // customer as well, whose row then takes 5000 instead.
    const double limit = chance.between(4, 20) * 10000.0;
    // Several columns have to agree with each other. The fee is 0.45 with "A" for the largest
    // customer, 2.0 with "P" for customer 00000021, and 0.0 with "A" for the rest. The overdue
    // customer is fixed at "H", "NET30" and 5000. The chains test these roles first, so such a
    // customer skips the draws for status or terms. The description is cut to 36 characters before
    // " - Main" is added, which keeps it within 43.
    agency.db.gather("CustomerBillingProfile", {{"BillingProfileKey", customer.profile},
                                                {"CustomerKey", customer.id},
                                                {"ProfileDescription", customer.name.substr(0, 36) + " - Main"},
                                                {"ProfitCenterKey", customer.branch},
                                                {"PRTaxGroupKey", customer.branch == "MKE" ? "CALVWI" : "CALV"},
                                                {"UserSales", customer.sales},
                                                {"ContactName", "Accounts Payable"},
                                                {"Address1", street},
                                                {"PostalCode", home.postalCode},
                                                {"GeoLocationKey", home.key},
                                                {"Phone", agency.phone(chance, customer.branch)},
                                                {"InternetSMTPEmail", "invoices@" + mailName(customer.name) + ".example.com"},
                                                {"Invoice_Delivery_Method", byMail ? "EML" : "PRT"},
                                                {"Email_Template_Key", byMail ? Cell(5) : Cell(nullptr)},
                                                {"InvoiceFormat", isLargest ? "STD" : chance.pick(formats)},
                                                {"InvoiceHandlingCode", customer.id == "00000004" ? "48" : "MAIL"},
                                                {"InvoiceCopies", 1},
                                                {"InvoiceSortField2", "LN"},
                                                {"InvoiceSortField3", "JOB"},
                                                {"PurchaseOrder", orNull(customer.purchaseOrder)},
                                                {"PurchaseOrderRequired", customer.id == cast::overdrawnPO},
                                                {"StatementCycle", "M"},
                                                {"MarkupRG", 1.45},
                                                {"MarkupOT", 1.45},
                                                {"MarkupDT", 1.45},
                                                {"MarginRG", 22},
                                                {"MarginOT", 22},
                                                {"MarginDT", 22},
                                                {"ACAFee_Amount", !hasFee     ? 0.0
                                                                  : isLargest ? 0.45
                                                                              : 2.0},
                                                {"ACAFee_IsPercentOrAmount", hasFee && !isLargest ? "P" : "A"},
                                                {"TaxSchedule", "NONE"},
                                                {"CreditStatus", isOverdue            ? "H"
                                                                 : chance.percent(85) ? "A"
                                                                                      : "N"},
                                                {"CreditTerms", isLargest                         ? "NET45"
                                                                : isOverdue || chance.percent(70) ? "NET30"
                                                                                                  : "NET10"},
                                                {"CreditLimit", isOverdue ? 5000.0 : limit},
                                                {"FinanceChargeAPR", 1.5},
                                                {"BankAccountType", "U"},
                                                {"DunnRating", "NR"},
                                                {"DunnPaydex", "0"},
                                                {"QX4TemplateID", "0"},
                                                {"QX4CollectionFormat", "NONE"},
                                                {"TimecardEmployeeFormat", "N"}});
    // For the largest customer byMail is true, so these two further recipients go with a profile
    // that is delivered as "EML".
    if (isLargest)
        for (const char* name : {"ap.team", "warehouse.office"})
            agency.db.gather("CustomerBillingProfileRecipient",
                             {{"BillingProfileKey", customer.profile},
                              {"InternetSMTPEmail", std::string(name) + "@" + mailName(customer.name) + ".example.com"}});
}

// What the division likes to hear about, and how it hires.
void addWishes(Agency& agency, const Division& division) {
    // Each block below is decided by its own draw, so a division may get all of these tables or
    // none. The order of the blocks matters, since a block that is entered uses up more draws than
    // one that is skipped.
    Chance chance = agency.chanceFor("wishes " + division.id);
    const std::string& contact = division.contacts.front().id;
    // Skill and occupation are both read from this one trade, so the two target rows fit together.
    // It is picked even if the next draw skips them, and its skills must not be empty.
    const Trade& trade = chance.pick(trades);
    if (chance.percent(50)) {
        agency.db.gather("DivisionTargetSkill", {{"Target_Skill_ID", agency.db.newKey("DivisionTargetSkill")},
                                                 {"Division_ID", division.id},
                                                 {"Skill_ID", trade.skills.front()},
                                                 {"ContactKey", contact},
                                                 {"Comment", "Call whenever somebody good is free"}});
        agency.db.gather("DivisionTargetDOT", {{"Target_DOT_ID", agency.db.newKey("DivisionTargetDOT")},
                                               {"Division_ID", division.id},
                                               {"DOT_Code", trade.occupation},
                                               {"ContactKey", contact}});
    }
    if (chance.percent(30)) {
        // Two digits and the closing zero: between(1, 12) gives "01" to "12", which fills the
        // array exactly. A wider range would be cut off by snprintf.
        char month[3];
        std::snprintf(month, sizeof month, "%02d", chance.between(1, 12));
        static constexpr const char* projects[] = {"Stocktaking, ten people for three days", "Move to the new building",
                                                   "Year end, two clerks for six weeks", "Summer shutdown and overhaul"};
        agency.db.gather("DivisionProject", {{"Project_ID", agency.db.newKey("DivisionProject")},
                                             {"Division_ID", division.id},
                                             {"ProjectMonth", month},
                                             {"ContactKey", contact},
                                             {"Comment", chance.pick(projects)}});
    }
    if (chance.percent(25))
        agency.db.gather("DivisionAssignmentRequirements", {{"Division_ID", division.id},
                                                            {"Assignment_Requirement", chance.percent(50) ? "D01" : "B01"},
                                                            {"Comment", "Before the first day"}});
    // The schedule is dated as sent at week -40 and signed at week -38, so the signature comes two
    // weeks after the sending.
    if (chance.percent(20))
        agency.db.gather("DivisionCareerMaster", {{"Division_ID", division.id},
                                                  {"Fee_Schedule", "20"},
                                                  {"Fee_Schedule_Sent", agency.week(-40)},
                                                  {"Fee_Schedule_Signed", agency.week(-38)},
                                                  {"Guarantee", "90"},
                                                  {"ReferenceCheckBy", "A"},
                                                  {"Extend_Offer", "A"},
                                                  {"Hire_Process_Comment", "Two interviews, then a day on the job"},
                                                  {"ResumeTo_Contact_ID", contact}});
}

// Appends a division to agency.divisions, writes its master row and then the rows that hang on it.
// The branch comes from the place, not from the customer. A division that is not well known ends
// up with the master row and its contacts.
void addDivision(Agency& agency, const Customer& customer, const std::string& name, const Place& place, const std::string& street) {
    static constexpr const char* levels[] = {"A", "B", "B", "C", "C"};
    // The name overrides the company's business: a division with "Office" in its name counts as an
    // office even if the company is a plant. The search minds capitals.
    const bool isOffice = name.find("Office") != std::string::npos;
    // The record keeps the address of the customer, and the reference to the record is used until
    // the end of this function. Both hold as long as the lists do not move their elements, so no
    // other division may be added in between unless the container keeps its elements in place.
    Division& division = agency.divisions.emplace_back(Division{.id = agency.db.newKey("DivisionMaster"),
                                                                .name = name,
                                                                .branch = place.branch,
                                                                .state = place.state,
                                                                .service = {},
                                                                .customer = &customer,
                                                                .business = std::string(isOffice ? "office" : customer.company->business),
                                                                .contacts = {}});
    Chance chance = agency.chanceFor("division " + division.id);
    // Filled in afterwards, because the recruiter is drawn from a Chance named after the id, and
    // the id is made with the record above.
    division.service = agency.recruiter(chance, place.branch);
    const bool isProspect = customer.id == cast::prospect;
    // This row goes out before the contacts, since tables are stored in the order of their first
    // rows and contacts refer to the division. The prospect gets "P", "PRO" and 40, the others
    // "WON" and 100. Alert_Message needs Cell around both arms: a bare text and nullptr would meet
    // as a null const char*, and building a string from that is undefined.
    agency.db.gather(
        "DivisionMaster",
        {{"Division_ID", division.id},
         {"Customer_ID", customer.id},
         {"Division_Name", name},
         {"Branch_ID", division.branch},
         {"BillingProfileKey", customer.profile},
         {"User_Service", division.service},
         {"User_Sales", customer.sales},
         {"Sales_Level", isProspect                           ? "P"
                         : customer.id == cast::largeCustomer ? "A"
                                                              : chance.pick(levels)},
         {"Industry_Code", customer.company->industry},
         {"Pipeline_Stage", isProspect ? "PRO" : "WON"},
         {"Pipeline_Probability", isProspect ? 40 : 100},
         {"Alert_Message", chance.percent(6) ? Cell("New people need a badge. Order it two days before the start.") : Cell(nullptr)},
         {"Address1", street},
         {"PostalCode", place.postalCode},
         {"GeoLocationKey", place.key},
         {"Phone", agency.phone(chance, division.branch)},
         {"InternetSMTPEmail", "office@" + mailName(customer.name) + ".example.com"},
         {"StateTaxCode", place.state},
         {"DefaultCommissionPlan", "STD"}});
    // Contacts come first because addWorkSite and addWishes both read contacts.front(). The work
    // site is drawn from the division's own Chance, so about 30 of 100 well known divisions have
    // none.
    addContacts(agency, division, place, street);
    if (!agency.isWellKnown(division.id)) return;
    if (chance.percent(70)) addWorkSite(agency, division);
    addWishes(agency, division);
}

// What people need who lift and carry there.
void addManualWork(Agency& agency, const Customer& customer, Chance& chance) {
    // The requirement is written in any case, the supplement in about 70 of 100. The texts know
    // "plant" and otherwise speak of picking and loading, which fits because addDealings calls
    // this for plants and warehouses alone. The Chance is a reference, so the draws here continue
    // the caller's.
    agency.db.gather("CustomerAssignmentRequirements",
                     {{"Customer_ID", customer.id}, {"Assignment_Requirement", "O02"}, {"Comment", "The customer sells them at cost"}});
    if (chance.percent(70))
        agency.db.gather("WorksiteSupplement",
                         {{"Supplement_ID", agency.db.newKey("WorksiteSupplement")},
                          {"Description", customer.company->business == "plant" ? "Production line" : "Picking and loading"},
                          {"Customer_ID", customer.id},
                          {"ActualDate", agency.workday(-chance.between(30, 240), 0)},
                          {"Job_Description", customer.company->business == "plant"
                                                  ? "Feeds a line and packs what comes off it."
                                                  : "Picks orders and loads trailers, on foot and with a pallet jack."},
                          {"Lifting_Weight", "50"},
                          {"Pushing_Pulling", "F"},
                          {"Simple_Grasp", "C"},
                          {"Firm_Grasp", "F"},
                          {"Standing", "C"},
                          {"Sitting", "N"},
                          {"Bending", "F"},
                          {"Reaching", "F"},
                          {"Head_Protection", "N"},
                          {"Eye_Face_Protection", "C"},
                          {"Hearing_Protection", "C"},
                          {"Safety_Shoes", "E"},
                          {"Work_Gloves", "C"},
                          {"Respirator", "N"},
                          {"Equipment_Used", "Pallet jack, scanner, box cutter"}});
}

// What else is known: competitors, references, benefits, purchase orders.
void addDealings(Agency& agency, const Customer& customer) {
    static constexpr struct {
        const char* competitor;
        const char* comment;
    } rivals[] = {{"NAT", "Same rate for all shifts. No one on site."},
                  {"LOC", "Ten cents cheaper, but no replacements on the same day."},
                  {"REG", "Has the contract of the other plant until June."}};
    // The purchase order further down depends on no draw, while the blocks before it each make one
    // to decide whether they are written.
    Chance chance = agency.chanceFor("dealings " + customer.id);
    if (chance.percent(40)) {
        // One pick supplies both the code and the remark, so that a remark stays with its
        // competitor.
        const auto& rival = chance.pick(rivals);
        agency.db.gather("CustomerCompetitor", {{"Competitor_ID", agency.db.newKey("CustomerCompetitor")},
                                                {"Customer_ID", customer.id},
                                                {"ActualDate", agency.workday(-chance.between(20, 240), 0)},
                                                {"Competitor", rival.competitor},
                                                {"Information", "RATE"},
                                                {"Bill_Rate", 24.5},
                                                {"Pay_Rate", 16.0},
                                                {"Comment", rival.comment}});
    }
    if (chance.percent(30))
        agency.db.gather("CustomerCreditDetail", {{"Credit_Detail_ID", agency.db.newKey("CustomerCreditDetail")},
                                                  {"Customer_ID", customer.id},
                                                  {"ActualDate", customer.since + days(7)},
                                                  {"Information", chance.percent(50) ? "BNK" : "TRD"},
                                                  {"Source", "Reference by telephone"},
                                                  {"Amount", chance.between(10, 60) * 1000.0},
                                                  {"Comment", "Pays within terms"}});
    if (chance.percent(25))
        agency.db.gather("CustomerBenefitMaster", {{"Customer_ID", customer.id},
                                                   {"Major_Medical", "After 90 days, 70 percent paid"},
                                                   {"Dental", "Employee only"},
                                                   {"Holidays", "Eight days"},
                                                   {"Vacation", "Ten days, fifteen after five years"},
                                                   {"Retire_Fund", "Matches 3 percent"}});
    // A number given in addCustomer is what leads to this row, so no customer has a tracked order
    // that its billing profile lacks. The limit of 20000 instead of 750000 sets the overdrawnPO
    // customer apart; it is sure to have a number, because addCustomer gives it one without a
    // draw.
    if (!customer.purchaseOrder.empty())
        agency.db.gather("CUSTOMER_PO_TRACKING", {{"CustomerKey", customer.id},
                                                  {"PurchaseOrder", customer.purchaseOrder},
                                                  {"Description30", "Temporary staff"},
                                                  {"ValidDateBegin", agency.week(-60)},
                                                  {"ValidDateEnd", agency.week(26)},
                                                  {"LimitAmount", customer.id == cast::overdrawnPO ? 20000.0 : 750000.0}});
    // Comes last, since it hands on the Chance and the draws made there would otherwise shift the
    // blocks above.
    if (customer.company->business == "plant" || customer.company->business == "warehouse") addManualWork(agency, customer, chance);
}

// Creates one customer with all that belongs to it. The record has to be complete down to
// purchaseOrder before addBillingProfile and addDivision run, as they read it. Special roles hang
// on the id, and ids are counted up, so putting a new company in the middle of the list passes
// those roles on to other companies.
void addCustomer(Agency& agency, const Company& company, const std::string& town) {
    static constexpr const char* branches[] = {"CHI", "CHI", "SCH", "NAP", "JOL", "MKE", "CHI", "HAM"};
    // The reference is used to the end, and divisions keep its address. The list must not move its
    // elements when later customers are appended.
    Customer& customer = agency.customers.emplace_back();
    customer.id = agency.db.newKey("CustomerMaster");
    customer.profile = agency.db.newKey("CustomerBillingProfile");
    // An empty town leaves the plain company name; with a town of "Gary" the name ends in " of
    // Gary".
    customer.name = std::string(company.name) + (town.empty() ? "" : " of " + town);
    customer.company = &company;
    Chance chance = agency.chanceFor("customer " + customer.id);
    // The customer is already in the list, so size() - 1 is its own index. The branches repeat
    // after eight: index 0 and index 8 both ask for "CHI". What counts afterwards is the branch of
    // the place that comes back.
    const Place& home = agency.placeOf(chance, town + " " + customer.name + " " + std::string(company.divisions.front()),
                                       branches[(agency.customers.size() - 1) % std::size(branches)]);
    customer.branch = home.branch;
    // "MKE" goes to DAVID without a draw; elsewhere he gets about 30 of 100.
    customer.sales = home.branch == "MKE" || chance.percent(30) ? "DAVID" : "CARLA";
    // The week is -62 at the latest, which lies before week -60, where addDealings lets the
    // purchase order begin. Whoever changes one of these numbers should keep the customer older
    // than the order.
    customer.since = agency.week(-chance.between(62, 450), chance.below(5), 10);
    // The overdrawnPO customer gets a number for certain, the others in about 35 of 100 cases. An
    // empty string stands for no order and is stored as NULL by orNull.
    if (customer.id == cast::overdrawnPO || chance.percent(35))
        customer.purchaseOrder = "PO-" + std::to_string(chance.between(10000, 99999));
    const bool isCorporation = chance.percent(60);
    const std::string office = "office@" + mailName(customer.name) + ".example.com";
    // The names are cut to 50 characters in the row alone; customer.name stays whole, and the mail
    // addresses are built from the whole name. The row comes ahead of the profile and the
    // divisions so that its table is stored before theirs.
    agency.db.gather("CustomerMaster", {{"Customer_ID", customer.id},
                                        {"Customer_Name", customer.name.substr(0, 50)},
                                        {"Legal_Name", (customer.name + (isCorporation ? ", Inc." : ", LLC")).substr(0, 50)},
                                        {"Business_Entity", isCorporation ? "C" : "L"},
                                        {"Industry_Code", company.industry},
                                        {"Workforce_Size", chance.percent(50) ? "C" : "B"},
                                        {"Year_Established", std::to_string(chance.between(1921, 2015))},
                                        {"Branch_ID", customer.branch},
                                        {"InternetSMTPEmail", office},
                                        {"InternetHTTPWeb", "www." + mailName(customer.name) + ".example.com"},
                                        {"Source", chance.percent(50) ? "CALL" : "REF"},
                                        {"SourceDate", customer.since},
                                        {"UserDefined1", customer.branch == "MKE"   ? "North"
                                                         : customer.branch == "CHI" ? "City"
                                                                                    : "Suburbs"},
                                        {"UserDefined2", chance.percent(70) ? "A" : "B"}, // safety
                                        {"UserDefined3", chance.percent(40) ? Cell("Yearly, ends in June") : Cell(nullptr)},
                                        {"CreateDatetime", customer.since},
                                        {"CreateUser", customer.sales}});
    // Drawn once and used twice, so the billing address and the first division share a street.
    const std::string street = agency.street(chance);
    addBillingProfile(agency, customer, home, street);
    for (const auto& name : company.divisions) {
        // The first division sits at the customer's own address, and the rest look for a place of
        // their own, starting from the home branch. The test compares names, not positions, and
        // company.divisions must not be empty.
        const bool isHome = name == company.divisions.front();
        addDivision(agency, customer, std::string(name), isHome ? home : agency.placeOf(chance, std::string(name), home.branch),
                    isHome ? street : agency.street(chance));
    }
    if (agency.isWellKnown(customer.id)) addDealings(agency, customer);
}

void addVendors(Agency& agency) {
    static constexpr struct {
        const char* name;
        const char* kind;
        const char* branch;
    } vendors[] = {
        {"Quarry Street Staffing", "STF", "JOL"}, {"Clearview Screening", "BGC", "CHI"}, {"Bridgeport Safety Training", "TRN", "HAM"}};
    // The third party flag compares through string_view, because == on two const char* would
    // compare addresses instead of letters. It is given as 1 or 0 and so travels as an Int, where
    // a bool would become a Bit.
    for (const auto& each : vendors) {
        const std::string key = agency.db.newKey("VendorAffiliated");
        Chance chance = agency.chanceFor("vendor " + key);
        const Place& place = agency.placeNear(chance, each.branch);
        agency.db.gather("VendorAffiliated",
                         {{"Vendor_ID", key},
                          {"Vendor_Name", each.name},
                          {"Contact_Name", std::string(chance.pick(womenNames)) + " " + std::string(chance.pick(lastNames))},
                          {"Classification", each.kind},
                          {"IsThirdParty", std::string_view(each.kind) == "STF" ? 1 : 0}, // only they lend people
                          {"Address1", agency.street(chance)},
                          {"PostalCode", place.postalCode},
                          {"GeoLocationKey", place.key},
                          {"Phone", agency.phone(chance, each.branch)},
                          {"InternetSMTPEmail", "office@" + mailName(each.name) + ".example.com"}});
    }
}

} // namespace

// Runs through all companies once without a town and then once more for each drawn town. As the
// plain round comes first, its customers take the same keys in a small and in a large database
// that start from the same counters.
void addCustomers(Agency& agency) {
    std::vector<std::string> towns{""};
    if (agency.isLarge()) {
        Chance chance = agency.chanceFor("towns");
        // One more town for each full 2000 people: 10000 people give five towns and so six rounds,
        // while 1999 give none. A town may be drawn twice, which yields customers with equal names
        // but different ids.
        for (int i = 0; i < agency.people / 2000; ++i) towns.push_back(chance.pick(agency.places).city);
    }
    for (const std::string& town : towns)
        for (const Company& company : companies) addCustomer(agency, company, town);
    addVendors(agency);
}

} // namespace demo
