/*
 * Describes each lookup list as a row of data, so that one form class can show them all. A row
 * names the procedure that fills the grid, the screens that open or add a record, what may be
 * deleted and which actions are offered; small functions turn an Opening into the extra SQL
 * arguments that some procedures take. FindLookupKind() finds the row by its screen, and TvwL
 * reads everything else from it. A new list is thus mostly a new row here, with a function only if
 * its procedure needs arguments of its own.
 */
#include "core/sql.h"
#include "screens/lists/lookup_list.h"

namespace {

// For lists that are opened for an owner; the argument is quoted as it comes, unlike in the next
// function.
QString owner(const Opening& opening) { return QuotedStr(opening.owner); }
QString ownerIfAny(const Opening& opening) { return NULLorQuotedStr(opening.owner); }

// "1": only affiliated vendors
QString affiliated(const Opening& opening) { return opening.detail.isEmpty() ? "0" : opening.detail; }

// The field that asks, 'TABLE', 'COLUMN'; then whose contacts; last the one that is chosen already.
QString contactsOfDivision(const Opening& opening) {
    // A division "D1" of customer "C1", with neither detail nor record, gives "NULL, NULL, 'C1',
    // 'D1', NULL". A detail fills the first two places at once, so it must bring both arguments,
    // already quoted and separated by a comma.
    const QString customer = RelatedKey(TQORContext::Division, opening.owner, TQORContext::Customer);
    return QStringList{opening.detail.isEmpty() ? "NULL, NULL" : opening.detail, NULLorQuotedStr(customer), NULLorQuotedStr(opening.owner),
                       NULLorQuotedStr(opening.record)}
        .join(", ");
}

// Of a user, as the planner shows a day.
QString tasksOfDay(const Opening& opening) { return QString("%1,1,0,%2,1").arg(QuotedStr(opening.owner), NULLorQuotedStr(opening.detail)); }

// The values after the function are a screen and a right that the user needs, empty where none is
// asked for. Side puts an entry into the side menu, where EnableDisable() finds it again by its
// caption; so a caption may not occur twice there.
constexpr ListAction customerActions[] = {
    {"Select All for Email", &TvwL::tickForEmail},
    {"Unselect All for Email", &TvwL::untickForEmail},
    {"Email All Selected", &TvwL::emailTicked, "EMAIL", "", ListAction::Side},
};
// TempBuddy stands here twice, for the menu of the rows and for the side menu. TvwL leaves out
// both where the office doesn't use it.
constexpr ListAction divisionActions[] = {
    {"Send To TempBuddy Selected", &TvwL::sendTickedToTempBuddy, "TEMPBUDDY"},
    {"Send to TempBuddy Selected", &TvwL::sendTickedToTempBuddy, "TEMPBUDDY", "", ListAction::Side},
    {"Select All for Email", &TvwL::tickForEmail},
    {"Unselect All for Email", &TvwL::untickForEmail},
    {"Email All Selected", &TvwL::emailTicked, "EMAIL", "", ListAction::Side},
};
// Copying an address names neither screen nor right, so it is open to everybody who sees the list.
constexpr ListAction contactActions[] = {
    {"Travel Directions", &TvwL::travelDirections, "ROUTEMAP"},
    {"Send To TempBuddy Selected", &TvwL::sendTickedToTempBuddy, "TEMPBUDDY"},
    {"Send to TempBuddy Selected", &TvwL::sendTickedToTempBuddy, "TEMPBUDDY", "", ListAction::Side},
    {"Copy Email Address To Clipboard", &TvwL::copyAddress},
    {"Copy All Selected Email Address To Clipboard", &TvwL::copyTickedAddresses},
    {"Select All for Email", &TvwL::tickForEmail},
    {"Unselect All for Email", &TvwL::untickForEmail},
    {"Email All Selected", &TvwL::emailTicked, "EMAIL", "", ListAction::Side},
};
constexpr ListAction vendorActions[] = {{"Master", &TvwL::openRow, "AV01"}};
// Billing Summary names the screen that billingSummary() opens, so the entry is disabled for a
// user who can't open it.
constexpr ListAction billingProfileActions[] = {{"Master", &TvwL::openRow, "BP03"}, {"Billing Summary", &TvwL::billingSummary, "CM08"}};
constexpr ListAction taskActions[] = {{"Complete Suggested Task", &TvwL::openRow, "HT02"},
                                      {"Reschedule Task", &TvwL::rescheduleTask, "HT02"},
                                      {"Schedule as Appointment", &TvwL::scheduleAppointment, "HT02"}};
// Changing the owner needs a right but no screen. Rename needs neither; EnableDisable() shows it
// under the same condition as Delete.
constexpr ListAction matchActions[] = {{"Change User Owner All Selected", &TvwL::changeOwner, "", "ZM09-CHANGE-USEROWNER"},
                                       {"Rename", &TvwL::rename, "", "", ListAction::Side}};

// The initializers must keep the order in which LookupKind declares its members, or they don't
// compile. A row with `kind` takes its table from that context, others name it in `table`. `name`
// and `further` are captions of grid columns whose texts are handed to whoever picks a row; they
// have to match what the procedure returns, and `further` is split at semicolons. Rows may share a
// procedure: ZM10 and ZS04 differ only in screen and caption. The form's menus keep references to
// the actions, which therefore stay in arrays that live as long as the program.
const LookupKind kinds[] = {
    {.screen = "CM01",
     .caption = "Customer Lookup",
     .procedure = "GRID_LOOKUP_CUSTOMER",
     .record = "CM02",
     .newRecord = "CM05",
     .kind = TQORContext::Customer,
     .others = "DivisionMaster",
     .actions = customerActions,
     .name = "Customer Name"},
    {.screen = "DV01",
     .caption = "Division Lookup",
     .procedure = "GRID_LOOKUP_DIVISION",
     .record = "DV02",
     .newRecord = "DV02",
     .kind = TQORContext::Division,
     .others = "CustomerMaster",
     .actions = divisionActions,
     .box = LookupKind::Hidden,
     .asksBeforeAll = false,
     .name = "Customer Name",
     .further = "Division Name"},
    {.screen = "CT02",
     .caption = "Contact Lookup",
     .procedure = "GRID_LOOKUP_CONTACT",
     .record = "CT03",
     .newRecord = "CT03",
     .kind = TQORContext::Contact,
     .others = "CustomerMaster DivisionMaster",
     .actions = contactActions,
     .box = LookupKind::Hidden,
     .name = "Contact Name",
     .further = "Phone"},
    {.screen = "CT01",
     .caption = "Lookup Contact Name",
     .procedure = "GRID_LIST_CONTACT",
     .record = "CT03",
     .newRecord = "CT03",
     .finds = false,
     .arguments = contactsOfDivision,
     .box = LookupKind::Hidden,
     .name = "Name",
     .further = "Phone;Extension;Email Address"},
    {.screen = "AV02",
     .caption = "Vendor Lookup",
     .procedure = "GRID_LOOKUP_VENDOR",
     .record = "AV01",
     .newRecord = "AV01",
     .table = "VendorAffiliated",
     .actions = vendorActions,
     .arguments = affiliated,
     .deleteProcedure = "DELETE_VENDOR",
     .deleteName = "Vendor",
     .name = "Vendor Name"},
    {.screen = "OS01",
     .caption = "Order Search",
     .procedure = "GRID_LOOKUP_ORDERSEARCH",
     .record = "OS02",
     .newRecord = "OS02",
     .table = "OrderSearches",
     .none = "None yet: New searches orders and saves the search here",
     .box = LookupKind::MineOnly,
     .boxCaption = "&My Order Searches Only",
     .deleteProcedure = "DELETE_ORDERSEARCH",
     .deleteName = "Order Search"},
    {.screen = "ZM09",
     .caption = "ZentraMATCH Lookup",
     .procedure = "GRID_LOOKUP_ZENTRAMATCH",
     .record = "ZM01",
     .newRecord = "ZM01",
     .table = "ZentraMATCHSearches",
     .actions = matchActions,
     .none = "None yet: New finds people for the order",
     .box = LookupKind::MineOnly,
     .boxCaption = "&My ZentraMATCHes Only",
     .asksBeforeAll = false,
     .deleteProcedure = "DELETE_ZENTRAMATCH",
     .deleteName = "ZentraMATCH Library",
     .deletes = LookupKind::AdministratorsAll},
    {.screen = "ZM10",
     .caption = "ZentraMATCH - Create Order for Division",
     .procedure = "GRID_LOOKUP_DIVISION",
     .record = "ZS06",
     .newRecord = "ZS06"},
    {.screen = "ZS04",
     .caption = "ZentraSEARCH - Create Order for Division",
     .procedure = "GRID_LOOKUP_DIVISION",
     .record = "ZS06",
     .newRecord = "ZS06"},
    {.screen = "BP01",
     .caption = "Billing Profile Lookup",
     .procedure = "GRID_VWCUSTOMERBILLINGPROFILE",
     .record = "BP03",
     .newRecord = "BP03",
     .actions = billingProfileActions,
     .finds = false,
     .arguments = owner,
     .box = LookupKind::Hidden,
     .name = "Profile Description"},
    {.screen = "BK01",
     .caption = "Lookup Bank",
     .procedure = "GRID_LOOKUP_BANK",
     .record = "BK02",
     .found = {"bank", "banks"},
     .finds = false,
     .name = "Bank Name"},
    {.screen = "WS03",
     .caption = "Lookup Worksite Supplement",
     .procedure = "GRID_LOOKUP_SUPPLEMENT",
     .record = "WS01",
     .finds = false,
     .arguments = owner,
     .name = "Description"},
    {.screen = "OC01",
     .caption = "Career Order Lookup",
     .procedure = "GRID_vwOrderCareerInvoicing",
     .record = "OM08",
     .finds = false,
     .arguments = ownerIfAny,
     .name = "Customer Name",
     .further = "Division Name;Employee Name;Start;Job Description;Fee"},
    {.screen = "EM02",
     .caption = "Employee Lookup",
     .procedure = "GRID_LOOKUP_EMPLOYEE",
     .record = "EM01",
     .newRecord = "EN02",
     .addsWhenPicking = true,
     .kind = TQORContext::Employee,
     .others = "OrderAssignment",
     .name = "Name"},
    {.screen = "EMREF",
     .caption = "Past Employer Lookup",
     .procedure = "GRID_vwEmployeePastEmployer",
     .record = "EM04",
     .finds = false,
     .arguments = owner,
     .name = "Company Name"},
    {.screen = "TS01",
     .caption = "Suggested Tasks for Today",
     .procedure = "GRID_PLANNER_PENDING",
     .record = "HT02",
     .table = "Planner",
     .actions = taskActions,
     .finds = false,
     .arguments = tasksOfDay,
     .deleteProcedure = "DELETE_PLANNER",
     .deleteName = "Task",
     .deletes = LookupKind::Ticked},
};

} // namespace

// The span looks into the table itself and stays valid while the program runs.
std::span<const LookupKind> LookupKinds() { return kinds; }

// Upper and lower case count as the same, so "cm01" finds "CM01". The result points into the table
// and is not to be deleted.
const LookupKind* FindLookupKind(const QString& screen) {
    for (const LookupKind& kind : kinds)
        if (screen.compare(QLatin1String(kind.screen), Qt::CaseInsensitive) == 0) return &kind;
    // Callers have to check for this: ShowLookup() then opens nothing, and PickRecord() returns no
    // record.
    return nullptr;
}
