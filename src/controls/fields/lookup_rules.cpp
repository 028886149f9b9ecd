/*
 * Turns a lookup's name and options into SQL and keeps the lists that come back, so that equal
 * lookups share one reading. lookupItems searches the cache and on a miss calls read, which tries
 * the fixed statements first and then resolved, whose Source listCommand writes out as a SELECT.
 * lookupText finds the text of one stored code, in the list or else by a query without the
 * filters. renewLookup and forgetLookups erase lists from the same cache, which ends the
 * references that lookupItems gave out for them. The keys of single records have a table of their
 * own, searched by keyRule.
 */
#include "controls/fields/lookup_rules.h"

#include "controls/session.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "database/configuration.h"

#include <map>

namespace {

// Bits, tested with &. HasDefault makes listCommand select IsDefault, so the table of such a rule
// needs that column. NeedsKeyType empties the list when the lookup gives no key type.
enum Flag { None = 0, HasDefault = 1, NeedsKeyType = 2 };

// The strings are pasted into the SQL as they stand, so key and text may be whole expressions as
// well as columns. The text then serves twice, in the SELECT and, if there is no order, in the
// ORDER BY.
struct Rule {
    const char* name; // of the lookup, as screens give it
    const char* from; // the table; empty: the name
    const char* key;  // what is stored
    const char* text; // what people read
    struct {
        const char* filter = ""; // of what is offered; stored values are found without it. %1: the key type
        const char* order = "";  // empty: by the text
        const char* branch = ""; // under branch security: the branch column, or a whole condition
        // Code and text alternate between the bars. Neither may be empty or hold a bar itself,
        // because read drops empty parts and the pairs behind would shift.
        const char* extra = "";  // items that are no rows: "(ALL)|All Tax Groups"
        int flags = None;
    } more = {};
};

// Begins with IN so that a column set before it makes a complete condition.
constexpr char branchKeys[] = "IN (SELECT BranchKey FROM SecurityFilterUserBranches)";
// A whole condition, since the tax group table is tied to branches only by way of the branch
// profiles. Its blanks tell resolved not to put it behind a column name.
constexpr char taxGroups[] = "PRTaxGroupKey IN (SELECT PRTaxGroupKey FROM CFG_BRANCHPROFILE WHERE Branch_ID IN "
                             "(SELECT BranchKey FROM SecurityFilterUserBranches))";
constexpr char userName[] = "RTRIM(First_Name) + ' ' + RTRIM(Last_Name)";

// clang-format off
const Rule rules[] = {
    // name                             from                      key                     text                    filter, order, ...
    {"ADMINISTRATIVE_PROCESSES",          "",                        "process_id",           "Description"},
    {"CONTACTEVENTMASTER",                "",                        "Event_ID",             "Description"},
    {"ONBOARDING_STATUS_CODES",           "",                        "onboarding_status_id", "name", {.order = "onboarding_status_id", .extra = "*|(ALL)"}},
    {"JOBBILLCODE",                       "",                        "Billing_Code",         "Billing_description", {.filter = "IsVisible = 1", .order = "Billing_Code"}},
    {"IO_SERVICEAREA",                    "",                        "Code",                 "Description", {.filter = "Type LIKE '%1%'", .flags = HasDefault}}, // T: temporary, P: permanent
    {"IO_INTERVIEWCATEGORY",              "",                        "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"IO_MONTH",                          "",                        "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"IO_WORKFORCESIZE",                  "",                        "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"CODEABLEMPLOYEESIZE",               "",                        "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"CODEABLSALESSIZE",                  "",                        "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"CODEGEOSTATE",                      "",                        "StateCode",            "Description", {.order = "StateCode"}},
    {"CODEFIPS",                          "",                        "Code",                 "Description", {.filter = "Code LIKE '%1%'", .order = "Code", .flags = NeedsKeyType}},
    {"COMPANY",                           "",                        "CompanyKey",           "Description50", {.order = "CompanyKey"}},
    {"DAYOFWEEK",                         "",                        "Code",                 "Description", {.order = "Code"}},
    {"HISTORYTEMPLATE",                   "",                        "TemplateKey",          "DescriptionShort", {.filter = "template_type = 'INV'"}},
    {"portal_site",                       "",                        "site_id",              "Description"},
    {"SS_REPORT",                         "PHYSICAL_OB_REPORT",      "ReportKey",            "Title1", {.filter = "SQLCommand IS NOT NULL"}},

    {"CFG_BRANCHPROFILE",                 "",                        "Branch_ID",            "Branch_Name", {.filter = "IsVisible = 1", .order = "Branch_ID", .branch = "Branch_ID"}},
    {"CFG_USERPROFILE_ACTIVE",            "CFG_UserProfile",         "User_ID",              userName, {.filter = "Active = 1 AND IsVisible = 1", .order = "User_ID"}},

    {"CODEPAYBILLWITHOCCURRENCES",        "CodePayBill",             "Code",                 "Description", {.filter = "Occurrences > 0"}},
    {"CodePayBillNoACAFee",               "CodePayBill",             "Code",                 "Description", {.filter = "is_aca_fee_related = 0"}},
    {"CodePayBillHourlyTypesOnlyLintor",  "CodePayBill",             "Code",                 "Description", {.filter = "EarningsType IN ('RG', 'OT', 'DT')"}},
    {"CodePayBillHourlyTypesOnlyQuova",   "DYNCLONE_UPR40600_UPR_SETP_Pay_Type","PAYRCORD",             "DSCRIPTN", {.filter = "PAYTYPE IN (1, 6, 7)"}},
    {"VacSickPayoutCodes",                "CodePayBill",             "Code",                 "Description", {.filter = "EarningsType = 'MSC'"}},
    {"IMPORT_TC_PAYCODE_FORMAT",          "",                        "Format_ID",            "Format_Name", {.order = "Format_ID", .extra = "0|(None)"}},

    {"CODESICK",                          "",                        "Code",                 "Description50", {.order = "Code", .flags = HasDefault}},
    {"CODEVACATION",                      "",                        "Code",                 "Description50", {.order = "Code", .flags = HasDefault}},
    {"CODESICK_ACTIVE_ONLY",              "CodeSick",                "Code",                 "Description50", {.filter = "Inactive = 0", .order = "Code", .flags = HasDefault}},
    {"CODEVACATION_ACTIVE_ONLY",          "CodeVacation",            "Code",                 "Description50", {.filter = "Inactive = 0", .order = "Code", .flags = HasDefault}},
    {"CODEPRCHECKHANDLING_VISIBLE_ONLY",  "CodePRCheckHandling",     "Code",                 "Description", {.filter = "IsVisible = 1", .flags = HasDefault}},
    {"CODEPRFILINGFED_W42019",            "CodePRFilingFED",         "Code",                 "Description", {.filter = "W42020_FederalTaxMethodOnly = 0", .order = "Code", .flags = HasDefault}},
    {"CODEPRFILINGFED_W42020",            "CodePRFilingFED",         "Code",                 "Description", {.order = "Code", .flags = HasDefault}},
    {"PR_GREENSHADES_OPTION",             "",                        "Code",                 "Description", {.filter = "IsVisible = 1"}},

    {"PR_TAX_GROUP",                      "",                        "PRTaxGroupKey",        "CompanyName1", {.filter = "IsVisible = 1", .order = "PRTaxGroupKey", .branch = taxGroups}},
    {"PR_TAX_GROUP_ALL",                  "PR_TAX_GROUP",            "PRTaxGroupKey",        "CompanyName1", {.filter = "IsVisible = 1", .order = "PRTaxGroupKey", .extra = "(ALL)|All Tax Groups"}},
    {"PR_TAX_GROUP_ALL_COMBINED",         "PR_TAX_GROUP",            "PRTaxGroupKey",        "CompanyName1", {.filter = "IsVisible = 1", .order = "PRTaxGroupKey", .extra = "(ALL)|All Tax Groups|(CMB)|Combined Tax Group"}},
    {"PR_TAX_GROUP_COMBINED",             "PR_TAX_GROUP",            "PRTaxGroupKey",        "CompanyName1", {.filter = "IsVisible = 1", .order = "PRTaxGroupKey", .extra = "(CMB)|Combined Tax Group"}},
    {"PR_DEDUCTION",                      "",                        "DeductionKey",         "Description50", {.filter = "Classification = 'O' AND IsVisible = 1", .order = "DeductionKey"}},
    {"PR_DEDUCTION_CALCULATION",          "",                        "CalculationKey",       "Description50", {.filter = "CalculationKey IN (SELECT CalculationKey FROM PR_DEDUCTION_CLASSIFICATION_CALCULATION WHERE Classification = '%1')", .order = "CalculationKey"}},
    {"PR_DEDUCTION_CLASSIFICATION",       "",                        "Code",                 "Description", {.filter = "IsVisible = 1", .order = "Code"}},
    {"PR_DEDUCTION_EMPLOYEE_ARREARS",     "PR_DEDUCTION",            "DeductionKey",         "Description50", {.filter = "DeductionKey IN (SELECT DEDUCTIONKEY FROM PR_DEDUCTION_EMPLOYEE_ARREARS)", .order = "DeductionKey", .extra = "(ALL)|All Deductions"}},
    {"DYNCLONE_UPR40900_UPR_SETP_DEDUCTION","",                        "DEDUCTON",             "DSCRIPTN", {.filter = "VARDEDTN = 1", .order = "DEDUCTON"}},
    {"WCCODE",                            "",                        "WCCode",               "Description50", {.order = "WCCode"}},
    {"WCPOLICY",                          "",                        "WCPolicyKey",          "DescriptionShort", {.order = "WCPolicyKey"}},

    {"AR_DISCOUNT_TYPE",                  "",                        "Code",                 "Description", {.order = "Code"}},
    {"AR_DISTRIBUTION_TYPE",              "",                        "Code",                 "Description", {.order = "Code"}},
    {"AR_INVOICE_DELIVERY_METHODS",       "",                        "delivery_method",      "delivery_method_description", {.order = "delivery_method"}},
    {"AccountingSummaryAdjustmentReasons","",                        "Reason_ID",            "Reason"},
    {"BATCH_TYPE",                        "",                        "Source",               "Description50", {.filter = "IsCreatable = 1 AND Source LIKE '%1%'"}},
    {"GL_ACCOUNT_CATEGORY",               "",                        "Code",                 "RTRIM(Description) + '   [' + gl_closing_type + ']'", {.order = "Code"}},
    {"GL_BATCH_FREQUENCY",                "",                        "Code",                 "Description", {.order = "Code"}},
    {"GL_BATCH_STATUS",                   "",                        "Code",                 "Description", {.order = "Code"}},
    {"GL_CHECKBOOK",                      "",                        "CheckbookKey",         "Description50", {.filter = "IsVisible = 1", .order = "CheckbookKey", .branch = "BranchKey"}},
    {"GL_CHECKBOOK DD",                   "GL_CHECKBOOK",            "CheckbookKey",         "Description50", {.filter = "IsVisible = 1 AND ACH_ActivateDD = 1", .order = "CheckbookKey", .branch = "BranchKey"}},
    {"GL_CHECKBOOK PC",                   "GL_CHECKBOOK",            "CheckbookKey",         "Description50", {.filter = "IsVisible = 1 AND ACH_ActivateDD = 1", .order = "CheckbookKey", .branch = "BranchKey"}},
    {"GL_CHECKBOOK_CATEGORY",             "",                        "Code",                 "Description", {.filter = "Code > 0"}},
    {"GL_CORPORATION",                    "",                        "dbo.fmt_corporation(corporation)","Description", {.order = "Corporation"}},
    {"GL_DEPARTMENT",                     "",                        "dbo.fmt_department(department)","Description", {.order = "Department"}},
};

// Read by a statement that gives one column, "CODE - Description".
const struct {
    // The command is sent unchanged: filters, branch security, key type and shown type of the
    // lookup have no effect on it. Both read and lookupQuestion look here before the rules, so a
    // name listed here would hide a rule of the same name.
    const char *name, *command;
} statements[] = {
    {"CFG_USERPROFILE", "EXECUTE QORCOMBO_CFG_USERPROFILE"},
    {"GL_ACCOUNT", "EXECUTE GL_ACCOUNT_LIST"},
    {"CodePRLocal", "SELECT RTRIM(DeductionKey) + ' - ' + RTRIM(Description50) FROM PR_DEDUCTION WHERE Classification LIKE 'L%' AND IsVisible = 1 "
                    "UNION SELECT RTRIM(Code) + ' - ' + RTRIM(Description) FROM CodePRLocal "
                    "WHERE Code NOT IN (SELECT DeductionKey FROM PR_DEDUCTION WHERE Classification LIKE 'L%' AND IsVisible = 0)"},
};

// The last string of each entry asks for the description of one record, with %1 where the key
// goes. Some, such as the one for ORDERMASTER, select the key itself, so that a row still comes
// back for a record that exists. Names have to be unique, as keyRule stops at the first match.
const KeyRule keyRules[] = {
    {"IO_DOTCODE", "IOD", "", "DOT Code", "a standard DOT code", "SELECT DOT_Title FROM IO_DOTCode WHERE DOT_Code = %1"},
    {"IO_INDUSTRYCODE", "IIN", "", "Industry Code", "a standard industry code", "SELECT Description FROM IO_IndustryCode WHERE Code = %1"},
    {"IO_SOCCODE", "IIN", "", "SOC Code", "a standard SOC code", "SELECT Description FROM IO_SOCCode WHERE Code = %1"},
    {"IO_SKILL", "IIN", "", "Skill Code", "a standard skill code", "SELECT Description FROM IO_Skill WHERE Code = %1"},
    {"IO_CREDENTIAL", "IIN", "", "Credential Code", "a credential code", "SELECT Description FROM IO_Credential WHERE Code = %1"},
    {"IO_ASSIGNMENTREQUIREMENTS", "IIN", "", "Requirement Code", "a requirement code", "SELECT Description FROM IO_AssignmentRequirements WHERE Code = %1"},
    {"CUSTOMERMASTER", "CM", "", "Customer identifier", "a Customer identifier", "SELECT Customer_Name FROM CustomerMaster WHERE Customer_ID = %1"},
    {"DIVISIONMASTER", "DM", "", "Division identifier", "a Division identifier", "SELECT Division_Name FROM DivisionMaster WHERE Division_ID = %1"},
    {"CONTACTMASTER", "CT", "", "Contact identifier", "a Contact identifier", "SELECT RTRIM(Last_Name) + ', ' + First_Name FROM ContactMaster WHERE Contact_ID = %1"},
    {"CONTACTMASTER-NAMEPHONE", "CT", "CONTACTMASTER", "Contact identifier", "a Contact identifier", "SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) + ISNULL('  ' + dbo.fmt_phone(NULLIF(Phone, '')), '') FROM ContactMaster WHERE Contact_ID = %1"},
    {"ORDERMASTER", "OM", "", "Order identifier", "an Order identifier", "SELECT Order_ID FROM OrderMaster WHERE Order_ID = %1"},
    {"ORDERMASTER-DESCRIPTION", "OMD", "", "Order identifier", "an Order identifier", "SELECT ISNULL(Job_Description, Order_ID + ' - No Job Description Available ') FROM OrderMaster WHERE Order_ID = %1"},
    {"ORDERMASTER-CUST/DIV/DESC", "OMCDD", "ORDERMASTER", "Order identifier", "an Order identifier", "SELECT RTRIM(CM.Customer_Name) + ' / ' + RTRIM(DM.Division_Name) + ' - ' + RTRIM(CONVERT(VARCHAR(30), OM.Job_Description)) FROM OrderMaster OM, DivisionMaster DM, CustomerMaster CM WHERE OM.Order_ID = %1 AND OM.Division_ID = DM.Division_ID AND OM.Customer_ID = CM.Customer_ID"},
    {"EMPLOYEEMASTER", "EM", "", "Employee identifier", "an Employee identifier", "SELECT Employee_ID FROM EmployeeMaster WHERE Employee_ID = %1"},
    {"EMPLOYEEMASTER-NAME", "EMN", "EMPLOYEEMASTER", "Employee identifier", "an Employee identifier", "SELECT RTRIM(First_Name) + ' ' + RTRIM(Middle_Name) + ' ' + RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = %1"},
    {"EMPLOYEEMASTER-LASTNAMEFIRST", "EMN", "EMPLOYEEMASTER", "Employee identifier", "an Employee identifier", "SELECT RTRIM(Last_Name) + ', ' + RTRIM(First_Name) + ' ' + RTRIM(Middle_Name) FROM EmployeeMaster WHERE Employee_ID = %1"},
    {"CUSTOMERBILLINGPROFILE", "BP", "", "Customer Billing Profile identifier", "a Billing Profile identifier", "SELECT ProfileDescription FROM CustomerBillingProfile WHERE BillingProfileKey = %1"},
    {"WORKSITESUPPLEMENT", "WS", "", "Supplement identifier", "a Worksite Supplement identifier", "SELECT Description FROM WorksiteSupplement WHERE Supplement_ID = %1"},
    {"EMPLOYEEPASTEMPLOYER", "EMPE", "", "Past Employer identifier", "a Past Employer identifier", "SELECT Past_Employer_ID FROM EmployeePastEmployer WHERE Past_Employer_ID = %1"},
    {"EMPLOYEEPASTEMPLOYER-NAME", "EMPE", "", "Past Employer identifier", "a Past Employer identifier", "SELECT Company_Name FROM EmployeePastEmployer WHERE Past_Employer_ID = %1"},
    {"ORDERASSIGNMENT", "OA", "", "Assignment identifier", "an Assignment identifier", "SELECT Assignment_ID FROM OrderAssignment WHERE Assignment_ID = %1"},
    {"ORDERASSIGNMENT-CUSTOMERNAME", "OACN", "ORDERASSIGNMENT", "Assignment identifier", "an Assignment identifier", "SELECT RTRIM(Customer_Name) FROM OrderAssignment OA, CustomerMaster CM WHERE OA.Assignment_ID = %1 AND OA.Customer_ID = CM.Customer_ID"},
    {"ORDERASSIGNMENT-EMPLOYEENAME", "OAEN", "ORDERASSIGNMENT", "Assignment identifier", "an Assignment identifier", "SELECT RTRIM(Last_Name) + ', ' + RTRIM(First_Name) + ' ' + RTRIM(Middle_Name) FROM OrderAssignment OA, EmployeeMaster EM WHERE OA.Assignment_ID = %1 AND OA.Employee_ID = EM.Employee_ID"},
    {"JOBBILLCODE", "JB", "", "Billing Code", "a billing code", "SELECT Billing_Description FROM JobBillCode WHERE Billing_Code = %1"},
    {"VENDORAFFILIATED", "VA", "", "Vendor identifier", "a Vendor identifier", "SELECT Vendor_Name FROM VendorAffiliated WHERE Vendor_ID = %1"},
    {"BANKMASTER", "BK", "", "Bank Routing Transit Number", "a bank routing transit number", "SELECT Bank_Name FROM BankMaster WHERE Bank_RTN = %1"},
};
// clang-format on

bool same(const QString& text, const char* name) { return text.compare(QLatin1String(name), Qt::CaseInsensitive) == 0; }

// Empty means that the table has no fixed statement, which callers take as the sign to go on with
// the rules.
QString statementOf(const QString& table) {
    for (const auto& statement : statements)
        if (same(table, statement.name)) return QString::fromLatin1(statement.command);
    return {};
}

// A lookup's rule with its places filled in.
struct Source {
    // An empty filter means all rows and an empty order means by the text; listCommand leaves out
    // or replaces the clause accordingly.
    QString from, key, text, filter, order, branch, extra;
    int flags = None;
    // If false, listCommand selects all columns and read has to find Code, Description and
    // IsDefault by their names.
    bool known = true; // else a plain code table, which may have a default
};

// Finds the rule by its name, in any case, and fills the key type into its filter. Branch security
// is not applied here but in resolved, so lookupSource and forgetLookups can use this just to
// learn the table.
Source sourceOf(const Lookup& lookup) {
    QString name = lookup.table, keyType = lookup.keyType;
    // The letter after the blank replaces the key type: "BATCH_TYPE P" is read as BATCH_TYPE with
    // the key type "P", and its filter ends in Source LIKE 'P%'.
    if (name.startsWith("BATCH_TYPE ", Qt::CaseInsensitive)) { // the sources of this letter
        keyType = name.section(u' ', 1).trimmed();
        name = "BATCH_TYPE";
    }
    for (const Rule& rule : rules) {
        if (!same(name, rule.name)) continue;
        const auto text = [](const char* part) { return QString::fromLatin1(part); };
        // An empty from stands for a table that is called like the lookup. Variants such as
        // CODESICK_ACTIVE_ONLY name their table, so that several lookups can read the same one.
        Source source{text(*rule.from ? rule.from : rule.name),
                      text(rule.key),
                      text(rule.text),
                      text(rule.more.filter),
                      text(rule.more.order),
                      text(rule.more.branch),
                      text(rule.more.extra),
                      rule.more.flags};
        // Without this, CODEFIPS with no key type would become Code LIKE '%' and offer the codes
        // of all places. A condition that is never true gives an empty list instead.
        if (source.flags & NeedsKeyType && keyType.isEmpty()) source.filter = "1 = 0";
        // The rules write %1 between quotes of their own, so the bare key type goes in and not a
        // QuotedStr. In '%1%' only the last percent sign remains as a wildcard, which makes it a
        // search by the beginning; an empty key type then leaves '%'.
        source.filter.replace("%1", dquote(keyType));
        return source;
    }
    // A name without a rule is taken as the name of a table with the columns Code and Description.
    // HasDefault alone does not add IsDefault to the SELECT here, because known is false and all
    // columns are read anyway.
    return {name, "Code", "Description", {}, {}, {}, {}, HasDefault, false};
}

// Which events a person may add by hand depends on whom they are about and on the events that the system adds itself.
Source historyEvents(const Lookup& lookup) {
    // The key type is a class of events here. "ALL" leaves out the classes DND and EM, "EM" leaves
    // out only DND, and another value has to equal the class. Each case sets a filter, so the
    // conditions below can begin with AND.
    const QString classes = lookup.keyType.toUpper();
    Source source{"IO_HistoryEvent", "Code", "Description"};
    if (classes == "ALL")
        source.filter = "CodeClass <> 'DND' AND CodeClass <> 'EM'";
    else if (classes == "EM")
        source.filter = "CodeClass <> 'DND'";
    else
        source.filter = QString("CodeClass = ") + QuotedStr(lookup.keyType);

    // This variant drops every event named under the Healthcare\Events keys of the configuration.
    // The other names drop at most one, the classification event, and only if it is configured.
    if (same(lookup.table, "IO_HISTORYEVENT_NOHC")) {
        source.filter += " AND Code NOT IN (SELECT ValueString FROM QORSysConfig WHERE ConfigKey LIKE "
                         "'Healthcare\\Events\\%')";
    } else if (const QString event = db1.Config(Key::HealthcareClassificationEvent); !event.isEmpty()) {
        source.filter += QString(" AND Code <> ") + QuotedStr(event);
    }
    // Without the flag IsDefault is not even selected, so no event is preselected.
    if (db1.Config(Key::DefaultEventOK)) source.flags = HasDefault;
    return source;
}

// The users of the branch that a configuration key names, or of the user's own branches.
Source fundingUsers(const Lookup& lookup) {
    // The five values fill from, key, text, filter and order; known stays true. As the filter is
    // never empty, each addition below can begin with AND.
    Source source{"CFG_UserProfile", "User_ID", QString::fromLatin1(userName), "IsVisible = 1", "User_ID"};
    // For this lookup the key type holds the name of a configuration key, whose value is the
    // branch.
    const QString branch = lookup.keyType.isEmpty() ? QString() : db1.ConfigString(lookup.keyType).trimmed();
    // A branch that is not configured, or has no row in CFG_BranchProfile, does not narrow the
    // list to nobody: the choice falls through to branch security, and without that to all visible
    // users.
    if (!branch.isEmpty() && db1.DoesTableRowExist("CFG_BranchProfile", QString("Branch_ID = ") + QuotedStr(branch))) {
        source.filter += QString(" AND Branch_ID = ") + QuotedStr(branch);
    } else if (db1.UsesBranchSecurity()) {
        // With the advanced filter a user counts if he has access to one of the branches, whatever
        // his own branch is; otherwise the branch in his profile decides.
        source.filter += db1.Config(Key::AdvancedUserFilter)
                             ? QString(" AND User_ID IN (SELECT UserKey FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE "
                                       "IsAccessList <> 0 AND BranchKey %1)")
                                   .arg(QLatin1String(branchKeys))
                             : QString(" AND Branch_ID %1").arg(QLatin1String(branchKeys));
    }
    return source;
}

// The two special lookups return at once, so nothing below applies to them: a restriction by
// branch has to be built in their own functions, as fundingUsers does. All others take their rule
// and then get the changes that depend on the lookup's type, the session and branch security.
Source resolved(const Lookup& lookup) {
    if (lookup.table.startsWith("IO_HISTORYEVENT", Qt::CaseInsensitive)) return historyEvents(lookup);
    if (same(lookup.table, "CFG_UserProfile Funding")) return fundingUsers(lookup);
    Source source = sourceOf(lookup);
    // The codes of this type stand in FilingStatus instead of the rule's key. known is set so that
    // this column is selected by position; with a plain code table read would otherwise search for
    // Code. A key type is a tax code here and replaces the rule's filter instead of adding to it.
    if (lookup.type == ioFilingStatusDescription) {
        source.key = "FilingStatus";
        source.flags = None;
        source.known = true;
        if (!lookup.keyType.isEmpty()) source.filter = QString("TaxCode = ") + QuotedStr(lookup.keyType);
    }
    // The deductions then depend on the company that the branch belongs to, and the key type
    // carries the branch. The rule for this table has a filter already, so AND can follow it.
    if (fieldSession().payrollByCompany && same(source.from, "DYNCLONE_UPR40900_UPR_SETP_DEDUCTION"))
        source.filter += QString(" AND CompanyID IN (SELECT CompanyID FROM NARB_QUEL_COMPANY_BRANCH_LINK WHERE BranchID = ") +
                         QuotedStr(lookup.keyType) + u')';
    // ignoreSecurity lets a caller see rows of all branches; lookupText uses it for values that
    // are already stored.
    if (!source.branch.isEmpty() && !lookup.ignoreSecurity && db1.UsesBranchSecurity()) {
        if (!source.filter.isEmpty()) source.filter += " AND ";
        // A blank marks a whole condition, like that of the tax groups; otherwise it is a column.
        // CFG_BRANCHPROFILE ends up with "IsVisible = 1 AND Branch_ID IN (SELECT BranchKey ...)".
        source.filter += source.branch.contains(u' ') ? source.branch : source.branch + u' ' + QLatin1String(branchKeys);
    }
    return source;
}

// Every type besides the four named here shows code and text together, also
// ioFilingStatusDescription.
QString shown(const Lookup& lookup, const QString& code, const QString& text) {
    switch (lookup.type) {
    case ioNone:
    case ioCode: return code;
    case ioDescription: return text;
    default: return CodeDashDescription(code, text);
    }
}

// The one column holds code and text, so CodeOf takes the code from the front and the whole text
// is shown, whatever type the lookup asked for.
LookupList readShownItems(const QString& command) {
    LookupList list;
    for (const QString& text : db1.Query(command).texts()) list.add(CodeOf(text), text.trimmed());
    return list;
}

// IO_MONTH, which has a default, gives "SELECT Code, Description, IsDefault FROM IO_MONTH ORDER BY
// Code". The order of the columns is fixed, because read takes the first as the key and the second
// as the text.
QString listCommand(const Source& source) {
    // A plain code table may or may not know a default.
    QString command = source.known ? QString("SELECT %1, %2%3 FROM %4")
                                         .arg(source.key, source.text, source.flags & HasDefault ? ", IsDefault" : QString(), source.from)
                                   : QString("SELECT * FROM ") + source.from;
    if (!source.filter.isEmpty()) command += QString(" WHERE ") + source.filter;
    return command + " ORDER BY " + (source.order.isEmpty() ? source.text : source.order);
}

// The order of the tests matters: special names and fixed statements have no usable rule and would
// otherwise be taken for plain tables by sourceOf. Whatever comes back is cached by lookupItems,
// an empty list included.
LookupList read(const Lookup& lookup) {
    LookupList list;
    if (lookup.type == ioNone) {
        // Without a type there is nothing to read, except for the groups of screen labels.
        if (!same(lookup.table, "QORSCREENLABELS")) return list;
        for (const QString& group : db1.Query("SELECT DISTINCT LabelGroup FROM QORScreenLabels ORDER BY LabelGroup").texts())
            list.add(group.isEmpty() ? "DEFAULT" : group, group.isEmpty() ? "DEFAULT" : group);
        // Labels without a group are listed as DEFAULT. It is offered even if all labels have a
        // group.
        if (!list.texts.contains("DEFAULT")) list.add("DEFAULT", "DEFAULT");
        return list;
    }
    if (const QString own = statementOf(lookup.table); !own.isEmpty()) return readShownItems(own);
    if (same(lookup.table, "GL_POSTING_DEFAULT")) {
        // The categories of bank files only matter where such files are read.
        const bool bankFiles = db1.Config(Key::BAIFileImportActive);
        // Categories have no description, so each serves as code and as text for all types.
        for (const QString& category : db1.Query("SELECT DISTINCT Category FROM GL_POSTING_DEFAULT "
                                                 "ORDER BY Category")
                                           .texts())
            if (bankFiles || !category.startsWith("BAI", Qt::CaseInsensitive)) list.add(category, category);
        return list;
    }

    const Source source = resolved(lookup);
    // "(ALL)|All Tax Groups|(CMB)|Combined Tax Group" splits into four parts and gives two items,
    // at i = 0 and i = 2. They are added before the rows and so stand on top, outside the ORDER
    // BY.
    const QStringList extra = source.extra.split(u'|', Qt::SkipEmptyParts);
    for (qsizetype i = 0; i + 1 < extra.size(); i += 2) list.add(extra[i], shown(lookup, extra[i], extra[i + 1]));

    const ResultSet rows = db1.Query(listCommand(source));
    // A known source is read by position, since its key or text may be an expression that has no
    // column name, such as dbo.fmt_corporation(corporation). A plain table was read with SELECT *,
    // where only the names tell the columns apart.
    const int key = source.known ? 0 : rows.indexOf(u"Code"), text = source.known ? 1 : rows.indexOf(u"Description");
    const int isDefault = rows.indexOf(u"IsDefault");
    // A plain table without Code or Description gives an empty list instead of an error.
    if (key < 0 || text < 0) return list;
    for (int row = 0; row < rows.rowCount(); ++row) {
        const QString code = rows.value(row, key);
        // The first row marked with 1 wins and later ones are ignored. The size before the add is
        // the index that this row is about to get, counting the extra items above it.
        if (isDefault >= 0 && list.defaultIndex < 0 && rows.value(row, isDefault) == "1") list.defaultIndex = int(list.texts.size());
        list.add(code, shown(lookup, code, rows.value(row, text)));
    }
    // The fallback has another name, so this calls itself only once. The caller caches the result
    // under the name that was asked for.
    if (list.texts.isEmpty() && same(lookup.table, "CodePayBillHourlyTypesOnlyQuova")) return read({"CodePayBillNoACAFee", lookup.type});
    return list;
}

using Asked = std::pair<QString, QString>;
// Everything that changes the list has to be part of this key, or two lookups would share a wrong
// one. Capitals make spellings equal: type 2 with security and key type "ab" becomes "2 0 AB". The
// table stands apart so that forgetLookups can compare it alone.
Asked keyOf(const Lookup& lookup) {
    return {lookup.table.toUpper(), QString("%1 %2 %3").arg(lookup.type).arg(int(lookup.ignoreSecurity)).arg(lookup.keyType.toUpper())};
}

// A std::map leaves its entries in place when others are added, which the references given out by
// lookupItems depend on. A container that moves its entries would break them.
std::map<Asked, LookupList>& cache() {
    static std::map<Asked, LookupList> lists;
    return lists;
}

} // namespace

// byCode keeps the first position of a code, trimmed and in capitals, so " ab" and "AB" are found
// as the same one. A repeated code still gets its own line in the list, while codes holds it as it
// was read. codes and texts have to grow together, because one index serves both.
void LookupList::add(const QString& code, const QString& text) {
    if (const QString capitals = code.trimmed().toUpper(); !byCode.contains(capitals)) byCode.insert(capitals, int(texts.size()));
    codes.append(code);
    texts.append(text);
    if (text.size() > longest.size()) longest = text;
}

// The reference holds until renewLookup or forgetLookups erases this list, so it should not be
// kept across them. No table and CUSTOMITEMS share one empty list and ask the server nothing.
const LookupList& lookupItems(const Lookup& lookup) {
    static const LookupList nothing;
    if (lookup.table.isEmpty() || same(lookup.table, "CUSTOMITEMS")) return nothing;
    const Asked key = keyOf(lookup);
    const auto known = cache().find(key);
    if (known != cache().end()) return known->second;
    // read runs before the entry is made: if it throws, nothing is cached and the next call tries
    // again.
    LookupList& list = cache().emplace(key, read(lookup)).first->second;
    // Started after the query, so the time that the server took does not count towards the age.
    list.age.start();
    return list;
}

// Erases only; the next lookupItems reads the list again. elapsed gives milliseconds, hence the
// factor of 1000. A younger list stays, so that calling this often does not mean a query each
// time.
void renewLookup(const Lookup& lookup) {
    const auto known = cache().find(keyOf(lookup));
    if (known != cache().end() && known->second.age.elapsed() >= 1000 * lookupSeconds) cache().erase(known);
}

// The statement that read would send for this lookup, without sending it. Empty if the list is
// cached already or is not read by one plain statement. The tests have to agree with those in
// read, or the text would differ from the query that follows.
QString lookupQuestion(const Lookup& lookup) {
    if (lookup.table.isEmpty() || lookup.type == ioNone || cache().contains(keyOf(lookup))) return {};
    if (const QString own = statementOf(lookup.table); !own.isEmpty()) return own;
    // Neither has a rule, so resolved would take them for plain code tables and give a SELECT that
    // read never sends.
    for (const char* other : {"CUSTOMITEMS", "GL_POSTING_DEFAULT"})
        if (same(lookup.table, other)) return {};
    return listCommand(resolved(lookup));
}

// Tries the cached list first, then asks for the single row, and falls back to the code itself, so
// that a stored value does not vanish from the screen. Only an empty code or table gives an empty
// text.
QString lookupText(const Lookup& lookup, const QString& code) {
    if (code.trimmed().isEmpty() || lookup.table.isEmpty()) return {};
    const LookupList& list = lookupItems(lookup);
    if (const int index = list.indexOfCode(code); index >= 0) return list.texts[index];
    // For these types the code is what would be shown, so a query could add nothing.
    if (lookup.type == ioNone || lookup.type == ioCode) return code;

    // It may have been taken out of use since it was stored.
    const QString table = same(lookup.table, "CFG_USERPROFILE") ? "CFG_USERPROFILE_ACTIVE" : lookup.table;
    if (same(table, "GL_POSTING_DEFAULT") || !statementOf(table).isEmpty()) return code;
    // Only key, text and table of the source go into the query. With CODESICK_ACTIVE_ONLY it reads
    // CodeSick by Code alone and so finds an inactive code as well. The last argument skips branch
    // security. The answer is not added to the cache, so the next call for such a code asks again.
    const Source source = resolved({table, lookup.type, lookup.keyType, true});
    const ResultSet row =
        db1.Query(QString("SELECT %1, %2 FROM %3 WHERE %1 = %4").arg(source.key, source.text, source.from, QuotedStr(code.trimmed())));
    return row.isEmpty() ? code : shown(lookup, row.value(0, 0), row.value(0, 1));
}

QStringList knownLookups() {
    QStringList names;
    for (const Rule& rule : rules) names.append(QString::fromLatin1(rule.name));
    for (const auto& statement : statements) names.append(QString::fromLatin1(statement.name));
    // These are handled by name in the functions above and stand in neither table, so a new
    // special case has to be added here by hand.
    for (const char* name : {"GL_POSTING_DEFAULT", "IO_HISTORYEVENT", "IO_HISTORYEVENT_NOHC", "CFG_UserProfile Funding"})
        names.append(QLatin1String(name));
    return names;
}

// The variants of the history events have no rules and all read one table. For other names the
// rule decides, and a name without one is its own table.
QString lookupSource(const QString& table) {
    return table.startsWith("IO_HISTORYEVENT", Qt::CaseInsensitive) ? QString("IO_HistoryEvent") : sourceOf({table}).from;
}

// An empty name drops everything. Otherwise a list goes if it was asked for under this name or if
// its rule reads this table, for all types and key types: "CodeSick" drops CODESICK and
// CODESICK_ACTIVE_ONLY.
void forgetLookups(const QString& table) {
    if (table.isEmpty()) return cache().clear();
    std::erase_if(cache(), [&](const auto& entry) {
        return entry.first.first == table.toUpper() || sourceOf({entry.first.first}).from.compare(table, Qt::CaseInsensitive) == 0;
    });
}

// Compares the whole name in any case, so EMPLOYEEMASTER does not find EMPLOYEEMASTER-NAME. The
// pointer leads into the constant table and stays valid; callers have to expect null for a lookup
// that is no record key.
const KeyRule* keyRule(const QString& lookupTable) {
    for (const KeyRule& rule : keyRules)
        if (same(lookupTable, rule.name)) return &rule;
    return nullptr;
}
