#include "agency.h"

#include <algorithm>
#include <array>

namespace demo {

namespace {

std::string mailName(std::string_view company) {
    std::string name;
    for (const char c : company)
        if (std::isalnum(static_cast<unsigned char>(c))) name += char(std::tolower(static_cast<unsigned char>(c)));
    return name;
}

void addContacts(Agency& agency, Division& division, const Place& place, const std::string& street) {
    static constexpr const char* titles[] = {"Human Resources Manager", "Office Manager",   "Shift Supervisor",
                                             "Operations Manager",      "Purchasing Agent", "Controller",
                                             "Production Supervisor"};
    Chance& chance = agency.chance;
    for (int n = chance.between(1, 3); n > 0; --n) {
        const bool isWoman = chance.percent(50);
        const std::string first(chance.pick(isWoman ? womenNames : menNames));
        const std::string last(chance.pick(lastNames));
        Contact contact{agency.db.newKey("ContactMaster"), first + " " + last};
        std::string mail = first + "." + last + "@" + mailName(division.customerName) + ".example.com";
        std::erase(mail, '\'');
        agency.db.insert("ContactMaster", {{"Contact_ID", contact.id},
                                           {"Division_ID", division.id},
                                           {"Salutation", isWoman ? "Ms." : "Mr."},
                                           {"First_Name", first},
                                           {"Last_Name", last},
                                           {"Title", chance.pick(titles)},
                                           {"Phone", agency.phone(division.branch)},
                                           {"Phone_Extension", std::to_string(chance.between(100, 799))},
                                           {"MobilePhone", agency.phone(division.branch)},
                                           {"InternetSMTPEmail", mail},
                                           {"Address1", street},
                                           {"PostalCode", place.postalCode},
                                           {"GeoLocationKey", place.key},
                                           {"UserOwner", division.sales},
                                           {"IsPrimaryContact", division.contacts.empty()},
                                           {"Best_Call_Time", chance.percent(50) ? "AM" : "ANY"},
                                           {"Auto_Planning", "N"}});
        division.contacts.push_back(std::move(contact));
    }
}

void addWorkSite(Agency& agency, const Division& division) {
    const bool isOffice = division.business == "office" || division.business == "clinic";
    agency.db.insert(
        "WorkSite",
        {{"Division_ID", division.id},
         {"Contact_Name", division.contacts.front().name},
         {"Inspection_User", division.service},
         {"Inspection_Date", agency.day(-agency.chance.between(30, 500))},
         {"Smoking_Policy", isOffice ? "N" : "D"},
         {"Activity_Level", isOffice ? "L" : "M"},
         {"Travel_Directions", isOffice
                                   ? "Take the elevator to the front desk."
                                   : "Enter by the employee gate behind the loading docks. Park in the second row."},
         {"Dress_Code", isOffice ? "Business casual, no jeans." : "Long pants, steel-toed shoes, no jewelry."},
         {"Reporting_Procedure",
          "Ask for " + division.contacts.front().name + ". Arrive fifteen minutes early on the first day."},
         {"Bus_Route", agency.chance.percent(50)},
         {"Cafeteria", isOffice},
         {"Refrigerator", true},
         {"Vending_Machines", true},
         {"Microwave", true},
         {"Hours_Shift_1", isOffice ? "8:30 AM to 5:00 PM" : "6:00 AM to 2:30 PM"},
         {"Lunch_Break_Shift_1", "30 minutes"}});
}

std::string addBillingProfile(Agency& agency, const std::string& customer, const std::string& name,
                              const std::string& sales, const Place& home, const std::string& street) {
    Chance& chance = agency.chance;
    const std::string profile = agency.db.newKey("CustomerBillingProfile");
    const bool byMail = chance.percent(40);
    agency.db.insert("CustomerBillingProfile", {{"BillingProfileKey", profile},
                                                {"CustomerKey", customer},
                                                {"ProfileDescription", name.substr(0, 36) + " - Main"},
                                                {"ProfitCenterKey", home.branch},
                                                {"PRTaxGroupKey", home.branch == "MKE" ? "CALVWI" : "CALV"},
                                                {"UserSales", sales},
                                                {"ContactName", "Accounts Payable"},
                                                {"Address1", street},
                                                {"PostalCode", home.postalCode},
                                                {"GeoLocationKey", home.key},
                                                {"Phone", agency.phone(home.branch)},
                                                {"InternetSMTPEmail", "invoices@" + mailName(name) + ".example.com"},
                                                {"Invoice_Delivery_Method", byMail ? "EML" : "PRT"},
                                                {"Email_Template_Key", byMail ? Cell(5) : Cell(nullptr)},
                                                {"InvoiceFormat", "STD"},
                                                {"InvoiceHandlingCode", "MAIL"},
                                                {"InvoiceCopies", 1},
                                                {"InvoiceSortField2", "LN"},
                                                {"InvoiceSortField3", "JOB"},
                                                {"PurchaseOrderRequired", chance.percent(20)},
                                                {"StatementCycle", "M"},
                                                {"MarkupRG", 1.5},
                                                {"MarkupOT", 1.5},
                                                {"MarkupDT", 1.5},
                                                {"MarginRG", 33.3333},
                                                {"MarginOT", 33.3333},
                                                {"MarginDT", 33.3333},
                                                {"TaxSchedule", "NONE"},
                                                {"CreditStatus", chance.percent(85) ? "A" : "N"},
                                                {"CreditTerms", "NET30"},
                                                {"CreditLimit", double(chance.between(2, 20) * 10000)},
                                                {"FinanceChargeAPR", 1.5},
                                                {"BankAccountType", "U"},
                                                {"DunnRating", "NR"},
                                                {"DunnPaydex", "0"},
                                                {"QX4TemplateID", "0"},
                                                {"QX4CollectionFormat", "NONE"},
                                                {"TimecardEmployeeFormat", "N"}});
    return profile;
}

void addDivision(Agency& agency, Division division, const Place& place, const std::string& street) {
    static constexpr const char* levels[] = {"A", "B", "B", "C", "C"};
    Chance& chance = agency.chance;
    agency.db.insert(
        "DivisionMaster",
        {{"Division_ID", division.id},
         {"Customer_ID", division.customer},
         {"Division_Name", division.name},
         {"Branch_ID", division.branch},
         {"BillingProfileKey", division.profile},
         {"User_Service", division.service},
         {"User_Sales", division.sales},
         {"Sales_Level", chance.pick(levels)},
         {"Industry_Code", division.industry},
         {"Pipeline_Stage", "WON"},
         {"Pipeline_Probability", 100},
         {"Alert_Message",
          chance.percent(6) ? Cell("New people need a badge. Order it two days before the start.") : Cell(nullptr)},
         {"Address1", street},
         {"PostalCode", place.postalCode},
         {"GeoLocationKey", place.key},
         {"Phone", agency.phone(division.branch)},
         {"InternetSMTPEmail", "office@" + mailName(division.customerName) + ".example.com"},
         {"StateTaxCode", place.state},
         {"DefaultCommissionPlan", "STD"}});
    addContacts(agency, division, place, street);
    if (chance.percent(70)) addWorkSite(agency, division);
    for (const Contact& contact : division.contacts)
        for (int n = chance.between(0, 3); n > 0; --n)
            addNote(agency,
                    {.text = chance.pick(customerCalls),
                     .event = "CR",
                     .method = chance.percent(40) ? "P" : "V",
                     .user = division.sales,
                     .when = agency.workday(-chance.between(1, 240), chance.between(9, 16), chance.below(4) * 15),
                     .division = &division,
                     .contact = &contact,
                     .salesClass = chance.percent(50) ? "SRV" : "VIS"});
    agency.divisions.push_back(std::move(division));
}

// What else is known of a customer: a competitor, a purchase order, what its people need.
void addDealings(Agency& agency, const Company& company, const std::string& customer) {
    Chance& chance = agency.chance;
    if (chance.percent(40))
        agency.db.insert("CustomerCompetitor", {{"Competitor_ID", agency.db.newKey("CustomerCompetitor")},
                                                {"Customer_ID", customer},
                                                {"ActualDate", agency.day(-chance.between(20, 400))},
                                                {"Competitor", "NAT"},
                                                {"Information", "RATE"},
                                                {"Bill_Rate", 24.5},
                                                {"Pay_Rate", 16.0},
                                                {"Comment", "Same rate for all shifts. No one on site."}});
    if (chance.percent(35))
        agency.db.insert("CUSTOMER_PO_TRACKING",
                         {{"CustomerKey", customer},
                          {"PurchaseOrder", "PO-" + std::to_string(chance.between(10000, 99999))},
                          {"Description30", "Temporary staff"},
                          {"ValidDateBegin", agency.day(-120)},
                          {"ValidDateEnd", agency.day(245)},
                          {"LimitAmount", 75000.0},
                          {"RemainingAmount", 75000.0}});
    if (company.business == "plant" || company.business == "warehouse")
        agency.db.insert("CustomerAssignmentRequirements", {{"Customer_ID", customer},
                                                            {"Assignment_Requirement", "O02"},
                                                            {"Comment", "The customer sells them at cost"}});
}

} // namespace

void addCustomers(Agency& agency) {
    static constexpr const char* branches[] = {"CHI", "CHI", "SCH", "NAP", "JOL", "MKE", "CHI", "HAM"};
    Chance& chance = agency.chance;
    Database& db = agency.db;
    int number = 0;

    for (const Company& company : companies) {
        const std::string customer = db.newKey("CustomerMaster");
        const std::string name(company.name);
        const Place& home = agency.placeOf(name + " " + std::string(company.divisions.front()),
                                           branches[std::size_t(number++) % std::size(branches)]);
        const std::string branch = home.branch;
        const std::string sales = branch == "MKE" ? "DAVID" : chance.percent(70) ? "CARLA" : "DAVID";
        const std::string office = "office@" + mailName(company.name) + ".example.com";
        const Moment since = agency.day(-chance.between(300, 3000), 10);
        db.insert("CustomerMaster", {{"Customer_ID", customer},
                                     {"Customer_Name", name},
                                     {"Legal_Name", name + (chance.percent(60) ? ", Inc." : ", LLC")},
                                     {"Business_Entity", chance.percent(60) ? "C" : "L"},
                                     {"Industry_Code", std::string(company.industry)},
                                     {"Workforce_Size", chance.percent(50) ? "C" : "B"},
                                     {"Year_Established", std::to_string(chance.between(1921, 2015))},
                                     {"InternetSMTPEmail", office},
                                     {"InternetHTTPWeb", "www." + mailName(company.name) + ".example.com"},
                                     {"Source", chance.percent(50) ? "CALL" : "REF"},
                                     {"SourceDate", since},
                                     {"CreateDatetime", since},
                                     {"CreateUser", sales}});

        const std::string street = agency.street();
        const std::string profile = addBillingProfile(agency, customer, name, sales, home, street);

        for (const auto& divisionName : company.divisions) {
            const bool isHome = divisionName == company.divisions.front();
            const Place& place = isHome ? home : agency.placeOf(std::string(divisionName), branch);
            const std::string own = isHome ? street : agency.street();
            Division division{.id = db.newKey("DivisionMaster"),
                              .customer = customer,
                              .customerName = name,
                              .name = std::string(divisionName),
                              .business = std::string(company.business),
                              .industry = std::string(company.industry),
                              .branch = place.branch,
                              .state = place.state,
                              .profile = profile,
                              .service = chance.percent(45)   ? "demo"
                                         : chance.percent(60) ? "ANNA"
                                                              : "BOB",
                              .sales = sales,
                              .contacts = {}};
            addDivision(agency, std::move(division), place, own);
        }
        addDealings(agency, company, customer);
    }
}

} // namespace demo
