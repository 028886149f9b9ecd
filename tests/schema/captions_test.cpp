/*
 * Makes the data tell where it comes from: text columns are overwritten with their own names, so a
 * list that shows one of them gives away which column stands below a caption. The test first
 * builds these updates from the catalogue, then adds rows for lists that would stay empty, and at
 * last reads the lists and gathers what they show. It reports captions that don't fit, captions
 * without any value, and key captions whose values take two forms. A new list may need an entry in
 * questions, mayBeEmpty or otherwiseCalled.
 */
#include "every_list.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <sstream>

namespace {

// What a list is asked for, where the keys of the first records find nothing.
const std::map<std::string, std::string> questions{
    {"GRID_AIM_DEDUCTION_PENDING",
     "SELECT TOP 1 '@BatchKey = ' + CONVERT(varchar(9), BatchKey) + ', @EmployeeKey = ''' + EmployeeKey + '''' FROM AIM_Deduction"},
    {"GRID_EMP_PRLISTCHECKDEDUCTIONS",
     "SELECT TOP 1 '@Employee_ID = ''' + EmployeeKey + ''', @DeductionKey = ''' + DeductionKey + ''', @From = ''01/01/2020'', @To = "
     "''12/31/2079''' FROM PRHist CHK INNER JOIN PRHistDed DED ON DED.PRHistoryKey = CHK.PRHistoryKey WHERE CHK.VoidDateTime IS NULL"},
    {"GRID_EMP_PRLISTCHECKDEDUCTIONS_VENDORNAME",
     "SELECT TOP 1 '@Employee_ID = ''' + EmployeeKey + ''', @DeductionKey = ''' + DeductionKey + ''', @From = ''01/01/2020'', @To = "
     "''12/31/2079''' FROM PRHist CHK INNER JOIN PRHistDed DED ON DED.PRHistoryKey = CHK.PRHistoryKey WHERE CHK.VoidDateTime IS NULL"},
    {"GRID_EMP_PR_CheckDeductions",
     "SELECT '@PRHistoryKey = ' + CONVERT(varchar(9), MIN(PRHistoryKey)) FROM LineOnCheck WHERE Kind = 'Deduction'"},
    {"GRID_EMP_PR_CheckDetails",
     "SELECT '@PRHistoryKey = ' + CONVERT(varchar(9), MIN(PRHistoryKey)) FROM LineOnCheck WHERE Kind = 'Deduction'"},
    {"GRID_EMP_PR_CheckEarnings",
     "SELECT '@PRHistoryKey = ' + CONVERT(varchar(9), MIN(PRHistoryKey)) FROM LineOnCheck WHERE Kind = 'Deduction'"},
    {"GRID_EMP_PR_CheckTaxes",
     "SELECT '@PRHistoryKey = ' + CONVERT(varchar(9), MIN(PRHistoryKey)) FROM LineOnCheck WHERE Kind = 'Deduction'"},
    {"GRID_LIST_INSERVICEAREA", "SELECT '@ServiceArea = ''' + MIN(ServiceArea) + '''' FROM ChartToServiceArea"},
    {"GRID_LIST_IOInterview", "SELECT '@Category = ''' + MIN(Category) + '''' FROM CFG_EmployeeInterview"},
    {"GRID_LIST_IOSKILL", "SELECT '@SkillCode = ''' + MIN(SkillCode) + '''' FROM IO_CodeKeyword"},
    {"GRID_LIST_RESUMENAMES", "SELECT '@Type = ''' + MIN(Type) + ''', @Start = ''A''' FROM ResumeLex"},
    {"GRID_LIST_SKILLGROUP", "SELECT '@SkillChart = ''' + MIN(SkillChart) + '''' FROM SkillToChart"},
    {"GRID_LIST_USERGROUPS", "SELECT '@User_ID = ''BOB'''"},
    {"GRID_LOOKUP_BILLPROFILE_PO_INVOICEID",
     "SELECT TOP 1 '@BillingProfileKey = ''' + BillingProfileKey + ''', @PurchaseOrder = ''' + PurchaseOrder + '''' FROM EINVLineCastDYN "
     "INNER JOIN AR_DOCUMENT ON DocumentKey = DYNInvcNmbr WHERE PurchaseOrder > ''"},
    {"GRID_ORDER_SCHEDULE_ALL_DATE", "SELECT '@Day = ''' + CONVERT(varchar(10), MAX(Start_Date), 101) + '''' FROM ORDER_SCHEDULE"},
    {"GRID_ORDER_SCHEDULE_DATE",
     "SELECT TOP 1 '@Order_ID = ''' + Order_ID + ''', @Day = ''' + CONVERT(varchar(10), Start_Date, 101) + '''' FROM EmployeeShift"},
    {"GRID_QORCT_GET_CAREERAGENDA",
     "SELECT TOP 1 '@Contact_ID = ''' + [Contact ID] + '''' FROM CareerAgendaItem WHERE [Contact ID] > '' AND [Employee ID] > ''"},
    {"GRID_QOREM_GET_CAREERAGENDA",
     "SELECT TOP 1 '@Employee_ID = ''' + [Employee ID] + '''' FROM CareerAgendaItem WHERE [Contact ID] > '' AND [Employee ID] > ''"},
    {"GRID_TEMPBUDDY_PAYSLIP_DETAIL", "SELECT '@CardKey = ' + CONVERT(varchar(9), MIN(CardKey)) FROM WEB_TIMECARD_LINE"},
    {"GRID_TIMECARD_IMPORT_PAYCODE_MAPPINGS",
     "SELECT '@Format_ID = ' + CONVERT(varchar(9), MIN(Format_ID)) FROM IMPORT_TC_PAYCODE_MAPPING"},
    {"GRID_UPLOADADMIN_DOWNLOADS", "SELECT '@Build = ''27-01'''"},
    {"GRID_WEB_TIMECARD_DETAIL", "SELECT TOP 1 '@Branch_ID = ''' + Branch_ID + ''', @Customer_ID = ''' + Customer_ID + ''', @WeekEnding = "
                                 "''' + CONVERT(varchar(10), WeekEnding, 101) + '''' FROM WaitingTimecard WHERE Source = 'W'"},
    {"GRID_vwAttachments", "SELECT '@Type = ''ECR'', @Context_ID = ''' + MIN(Context_ID) + '''' FROM ATTACHMENTS WHERE Type = 'ECR'"},
    {"GRID_vwHistoryCallReport", "SELECT '@Key = ''' + MIN(History_ID) + '''' FROM History WHERE SalesClassification IS NOT NULL"},
    {"GRID_vwHistorySystem", "SELECT '@Context = ''EM'', @Key = ''' + MIN(RecordKey) + '''' FROM HISTORY_SYSTEM WHERE Context = 'EM'"},
    {"GRID_vwZentraSearchRecentList", "SELECT '@User_ID = ''BOB'''"},
    {"ONBOARDING_GRID_SHOW_EMPLOYEE_LOG", "SELECT '@Employee_ID = ''' + MIN(Employee_ID) + '''' FROM ONBOARDING_LOG"},
};

// They are for other cases, or the agency has none.
const std::set<std::string> mayBeEmpty{"GRID_vwCriteriaAdvanced Bitmap", "GRID_vwOrderCareerInvoicing Printed",
                                       "GRID_vwOrderSearchCriteriaAdvanced Lookup", "GRID_ZENTRASOURCE Order Key",
                                       "GRID_EMP_PRLISTCHECKDEDUCTIONS_VENDORNAME Vendor"};

// What stands below a caption that has no word in common with it.
const std::set<std::pair<std::string, std::string>> otherwiseCalled{{"Cell", "MobilePhone"},
                                                                    {"ChangeColumn A", "Value"},
                                                                    {"ChangeColumn B", "Value"},
                                                                    {"ChangeColumn C", "Value"},
                                                                    {"Changes", "Action_Performed"},
                                                                    {"Classification", "IO_ContactCallClass"},
                                                                    {"Comment", "CMName"},
                                                                    {"County", "CodeFIPS"},
                                                                    {"Customer", "CMName"},
                                                                    {"Expired Credentials", "IO_Credential"},
                                                                    {"File Name", "AttachType"},
                                                                    {"Form Description", "CrystalRPT"},
                                                                    {"Invoice Format", "FormDescription"},
                                                                    {"Occupation", "DOT_Title"},
                                                                    {"Order", "Customer_Name"},
                                                                    {"Order", "Position_Title"},
                                                                    {"PO Number", "PurchaseOrder"},
                                                                    {"Reason", "HotComment"},
                                                                    {"Reason", "IO_TerminationCode"},
                                                                    {"Response", "State"},
                                                                    {"Status", "Name"},
                                                                    {"Summary", "Comment"},
                                                                    {"User", "Requested_By"}};

// Whether a word of the caption is part of the column's name. Each thing has a name and a description.
bool names(const std::string& caption, const std::string& column) {
    // These words would fit too much: with "Name" allowed, the caption "Customer Name" would match
    // CMName. They are compared with their case, unlike the search below.
    static const std::set<std::string> ofEverything{"Name", "Description"};
    const auto isSame = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
    std::istringstream words(caption);
    bool isSpecial = false;
    for (std::string word; words >> word;) {
        // Words of one or two letters are passed over, since they turn up in many names by chance.
        // So "PO Number" is judged by "Number" alone, which isn't in PurchaseOrder, and the pair
        // has to stand in otherwiseCalled.
        if (word.size() < 3 || ofEverything.contains(word)) continue;
        isSpecial = true;
        // The whole word must occur in the column's name, not the other way round. "Credentials"
        // isn't found in IO_Credential because of its last letter, so a plural in a caption can
        // need an exception.
        if (!std::ranges::search(column, word, isSame).empty()) return true;
    }
    // A caption such as "Name" or "ID" has no word left to judge by and is accepted for any
    // column.
    return !isSpecial;
}

} // namespace

// Each text in the demo agency is replaced by the name of its column, and each code's description by that of its table. So all lists
// tell what they show under which caption, and whether a column stays empty. New lists are found in the catalogue.
TEST(Captions, TellWhatStandsBelowThem) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client owner(database.file(), ""), client(database.file());
    std::map<std::string, std::string> texts; // by table
    std::set<std::string> columns;
    // Picks the varchar columns of user tables that have room for at least 12 characters; a length
    // of -1 means varchar(max) and is taken as 100. Columns that look like keys, codes or users
    // keep their values, as do those in CodeUse, so that joins on them still find their records.
    for (const auto& column : owner.rows(R"(
             SELECT O.name, C.name, CASE C.length WHEN -1 THEN 100 ELSE C.length END
             FROM sysobjects O INNER JOIN syscolumns C ON C.id = O.id INNER JOIN systypes T ON T.xusertype = C.xusertype
             WHERE O.type = 'U' AND T.name = 'varchar' AND (C.length >= 12 OR C.length = -1) AND C.iscomputed = 0
               AND O.name NOT LIKE 'CFG%' AND O.name NOT LIKE 'QORSys%' AND O.name NOT LIKE 'Security%'
               AND O.name NOT IN ('ZMColumn', 'OSColumn', 'ZSCriteria', 'CodeGeoLocation', 'EINVLineCastDYN', 'PR_TAX_GROUP', 'KeySequence', 'PHYSICAL_OB_TABLE', 'PR_DEDUCTION', 'ResumeLex', 'ZSListCriteria',
                                  'ZentraSearchRecentSearches')
               AND C.name NOT LIKE '%Key' AND C.name NOT LIKE '%ID' AND C.name NOT LIKE '%Code' AND C.name NOT LIKE '%User%'
               AND C.name NOT IN ('Status', 'CheckNumber', 'SearchType')
               AND NOT EXISTS (SELECT * FROM CodeUse U WHERE U.TableName = O.name AND U.ColumnName = C.name))")) {
        if (column[1] == "First_Name" || column[1] == "Last_Name") continue; // whose they are is told by their captions
        const std::string name = column[1] == "Description" ? column[0] : column[1];
        // Builds one SET list per table, such as "Position_Title = LEFT('Position_Title', 50)".
        // LEFT makes the name fit: in a varchar(12) it would become 'Position_Tit'. As columns
        // holds the full name, a value cut like this isn't recognized below and isn't judged.
        texts[column[0]] += (texts[column[0]].empty() ? "" : ", ") + column[1] + " = LEFT('" + name + "', " + column[2] + ")";
        columns.insert(name);
    }
    // Each table is changed by a single statement, so one that is refused leaves that table with
    // its old texts, and the loop goes on with the next.
    for (const auto& [table, changes] : texts) try {
            owner.rows("UPDATE " + table + " SET " + changes);
        } catch (const engine::Error&) { // they differ in one of these
        }

    // This has to come after the renaming, which would overwrite the texts written here. The
    // filler 'A' makes a caption count as filled without being judged, because words of one letter
    // are dropped below.
    client.rows(R"(
        EXECUTE ZSListExecute 1 EXECUTE QORZS_EXEC_CRITERIA '00000001' EXECUTE InitializeCriteriaWorkTable '00000001'
        INSERT INTO WORK_ZentraSearchResults (SearchKey, ObjectKey, Kind, RecordKey) SELECT '00000001', History_ID, 'COM', History_ID FROM History
        INSERT INTO Ferrow_MultiChoice VALUES ('IO_Skill', 'A', 'A', 1)
        INSERT INTO HISTORY_SYSTEM_SM (SMIdentifier, SQLCommand) VALUES ('PC-1', '27-01SETUP.EXE: 50 (50%)')
        INSERT INTO QORSysWorkstationFiles (OSFileName) VALUES ('27-01SETUP.EXE')
        INSERT INTO ONBOARDING_INBOUND (Employee_ID) VALUES ('00000001') 
        INSERT INTO ONBOARDING_INBOUND_VALUES (Onboarding_Inbound_ID, Field_Name, Value) VALUES (1, 'A', 'A')
        INSERT INTO ONBOARDING_INBOUND_OBJECTS (Inbound_Filename, Is_Processed) VALUES ('00000001 W-4.pdf', 1)
        UPDATE EmployeeCredentials SET ExpirationDate = GETDATE() - 1 UPDATE EmployeePRLocal SET Exemptions = 1 UPDATE EINVLineCastDYN SET PurchaseOrder = 'A'
        UPDATE OrderAssignment SET DNSBCode = 2, RAVL_Merit_Printed = GETDATE(), RAVL_Satisfaction_Printed = GETDATE()
        UPDATE OrderMaster SET UserDefined3 = 'A', DF_JobPublishCreateDate = GETDATE(), DF_JobPublishLastUpdated = GETDATE(), DF_JobAutoExpireDate = GETDATE() + 9
        UPDATE EmployeeDOT SET Industry_Code = (SELECT MIN(Code) FROM IO_IndustryCode)
        UPDATE ContactMaster SET ApprovalPending = GETDATE() UPDATE EmployeeMaster SET HotDate = GETDATE()
        UPDATE CFG_EmployeeInterview SET Choice_List = 'A')");

    // All three outlive the single calls: empty holds the captions of each list that have shown no
    // value yet, wrong the pairs already reported, and keys the forms in which the values of a key
    // caption came, each with the last list that showed it.
    std::map<std::string, std::set<std::string>> empty;
    std::set<std::string> wrong;
    std::map<std::string, std::map<bool, std::string>> keys; // a record's, or another
    forEachList(client, 40, [&](const std::string& list, const std::string& arguments) {
        // Returning here also keeps these lists out of empty, so their captions needn't show
        // anything.
        if (list == "GRID_LOOKUP_ALL" || list == "GRID_LIST_IOCodeTable" || list == "GRID_LIST_UDEF") return; // each row is of another kind
        const auto question = questions.find(list);
        // The query in questions doesn't give rows to check but the text of the arguments, for
        // instance @User_ID = 'BOB'. It replaces the arguments of each call, so such a list gets
        // the same ones whichever record it is called for.
        const Rows rows = listed(client, list, question == questions.end() ? arguments : owner.value(question->second));
        // The captions are noted only at a list's first call. Doing so again would bring back
        // those that an earlier record has already filled.
        if (!empty.contains(list)) empty[list] = {client.columns.begin(), client.columns.end()};
        for (const auto& row : rows)
            for (std::size_t i = 0; i < row.size(); ++i) {
                const std::string& caption = client.columns[i];
                // Empty texts and NULL don't count as shown, so the caption stays in empty until
                // some row has a real value.
                if (row[i] == "" || row[i] == "NULL") continue;
                empty[list].erase(caption);
                // The form is whether the value consists of exactly eight digits: 00000012 is
                // filed under true, 12 under false. A caption that gets both entries fails at the
                // end.
                if (caption.ends_with("Key") || caption.ends_with("ID"))
                    keys[caption][row[i].size() == 8 && std::ranges::all_of(row[i], isdigit)] = list;
                // A value may be put together from several columns, so it is split at blanks and
                // each word is cut at its first comma: "City, State" gives City and State.
                std::vector<std::string> words;
                std::istringstream text(row[i]);
                for (std::string word; text >> word;)
                    if (word.size() > 1) words.push_back(word.substr(0, word.find(',')));
                // One word that isn't a column's name marks the value as ordinary data, and all of
                // it is passed over. A value with no words left passes this test, but gives the
                // loop below nothing to do.
                if (!std::ranges::all_of(words, [&](const std::string& word) { return columns.contains(word); })) continue;
                // The insertion comes last, so that it takes place only for a mismatch without an
                // exception. It succeeds once for each caption and word, and thus a mismatch found
                // in many lists is reported only for the first.
                for (const std::string& word : words)
                    if (!names(caption, word) && !otherwiseCalled.contains({caption, word}) && wrong.insert(caption + word).second)
                        ADD_FAILURE() << list << " shows " << word << " as " << caption;
            }
    });
    // A list that returned no rows still has all its captions here and fails for each of them;
    // usually it needs an entry in questions. The exceptions are written as list, blank and
    // caption, as in "GRID_ZENTRASOURCE Order Key".
    for (const auto& [list, captions] : empty)
        for (const std::string& caption : captions)
            EXPECT_TRUE(mayBeEmpty.contains(list + ' ' + caption)) << list << " shows nobody a " << caption;
    // The loop variable isn't const because operator[] may insert. The message, and with it both
    // lookups, is evaluated only on failure, when both entries exist.
    for (auto& [caption, lists] : keys) // an order's may begin with the letter of its type
        EXPECT_TRUE(lists.size() == 1 || caption == "Order ID") << caption << " differs in " << lists[false] << " and " << lists[true];
}
