/*
 * Stores searches together with their results, as if users had run them. addMatch writes the
 * criteria of a search for people and then finds the hits with SQL of its own; addSearches does
 * the same for orders and adds text searches. Criteria and SQL are two separate statements of one
 * question, so a change to one has to be made in the other. addMatches runs all of it, and ends
 * with two scripts, the last of which needs the matches to be in the tables already.
 */
#include "agency.h"

namespace demo {

namespace {

// One search for people. The order, if there is one, brings the branch and three more criteria;
// the other members choose between criteria in addMatch.
struct Match {
    const char* order; // none: a search of its own
    const char* title;
    const char* user;
    // The start of a skill code, since the query compares with LIKE and a trailing '%'.
    std::string_view skill; // none: everybody who is at work
    // Leaves out people with a current assignment. Together with an empty skill it would find
    // nobody, because that asks for more than zero assignments.
    bool onlyFree;
};

// Matches look for status (129), skill (87) and current assignments (59); then for people of the branch (62) or not
// too dear (22), who want to work (21). They show wage, city and miles.
void addMatch(Agency& agency, const Match& match) {
    // Works in two halves: first the search and its criteria are gathered and inserted, then SQL
    // fills the hits under the same key and the first of them get an answer.
    Database& db = agency.db;
    const std::string key = db.newKey("ZentraMATCH"), skill(match.skill);
    // A search of its own has no division to take the branch from, so it is filed under CHI.
    const std::string branch = match.order ? agency.order(match.order).division->branch : "CHI";
    db.gather("ZentraMATCHSearches", {{"ZentraMATCHKey", key},
                                      {"ZentraMATCHDescription", match.title},
                                      {"OrderKey", orNull(match.order)},
                                      {"UserKey", match.user},
                                      {"Branch_ID", branch}});
    int sequence = 0;
    // Both criteria tables share one sequence. For the machine operators the skill is 1, status 2,
    // assignments 3, and the three advanced criteria are 4 to 6.
    const auto ask = [&](const char* table, int column, const char* condition, const std::string& value, int group) {
        db.gather(table, {{"ZentraMATCHKey", key},
                          {"Sequence", ++sequence},
                          {"Column_ID", column},
                          {"Group_Number", group},
                          {"Condition", condition},
                          {"DataValue", value}});
    };
    const auto quick = [&](int column, const char* condition, const std::string& value) {
        ask("ZMCriteriaQuick", column, condition, value, 0);
    };
    if (!skill.empty()) quick(87, "LIKE", skill);
    quick(129, "=", "1");
    if (match.onlyFree) quick(59, "=", "0");
    if (skill.empty()) ask("ZMCriteriaAdvance", 59, ">", "0", 0);
    // Group 0 holds what everyone must meet. The two criteria of group 1 are alternatives: the
    // query below joins them with OR, so someone of another branch still fits if the wage is 30 or
    // less.
    if (match.order) {
        ask("ZMCriteriaAdvance", 21, ">=", "20", 0);
        ask("ZMCriteriaAdvance", 62, "=", branch, 1);
        ask("ZMCriteriaAdvance", 22, "<=", "30", 1);
    }
    // The position is spelled out for each column: 22 comes first, 66 second and 24 third.
    for (const int column : {22, 66, 24})
        db.gather("ZMColumnMaster", {{"ZentraMATCHKey", key},
                                     {"Column_Number", column == 22   ? 1
                                                       : column == 66 ? 2
                                                                      : 3},
                                     {"ColumnKey", column}});
    db.gather("ZMAuditTrail", {{"ZentraMATCHKey", key},
                               {"Change_DateTime", agency.workday(-3, 10)},
                               {"Change_User", match.user},
                               {"Action_Performed", "Match executed"}});
    // The statements below read and change these rows, so they have to be in the database first.
    db.insertGathered();
    // No 'Created' row is gathered here; the update changes one that is already there, and does
    // nothing if there is none. It gets the user of the match and a time five minutes before the
    // earliest entry, so that creation comes before execution.
    db.run("UPDATE ZMAuditTrail SET Change_User = '" + std::string(match.user) +
           "', Change_DateTime = (SELECT DATEADD(minute, -5, MIN(Change_DateTime)) FROM ZMAuditTrail FIRST WHERE "
           "FIRST.ZentraMATCHKey = '" +
           key + "') WHERE ZentraMATCHKey = '" + key + "' AND Action_Performed = 'Created'");
    // The two cast members get 100, the others 60 to 99 from the last two digits of their number:
    // 57 gives 60 + 17 = 77. Those two characters must therefore be digits. The LEFT JOIN keeps
    // people without a row of availability, but with an order the test of weekly hours drops them,
    // as NULL is never >= 20.
    db.run("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) SELECT '" + key +
           "', EM.Employee_ID, CASE WHEN EM.Employee_ID IN ('" + cast::hot + "', '" + cast::fullRecord +
           "') THEN 100 ELSE 60 + CONVERT(int, RIGHT(EM.Employee_ID, 2)) % 40 END "
           "FROM EmployeeMaster EM LEFT JOIN EmployeeAvailability A ON A.Employee_ID = EM.Employee_ID WHERE "
           "EM.Status = '1'" +
           (match.onlyFree ? " AND EM.Assignment_Active_Count = 0" : "") +
           (match.order ? " AND A.Weekly_Hour_Preference >= 20 AND (EM.Branch_ID = '" + branch + "' OR A.Wage_Required <= 30)"
                        : std::string()) +
           (skill.empty() ? " AND EM.Assignment_Active_Count > 0"
                          : " AND EXISTS (SELECT * FROM EmployeeSkill S WHERE S.Employee_ID = EM.Employee_ID AND "
                            "S.Skill_ID LIKE '" +
                                skill + "%')"));
    db.run("EXECUTE EW_ZM_ChangeColumn '" + key + "'");
    static constexpr const char* words[] = {"Accepted", "Considering", "Declined Too far", "Present candidate"};
    int answer = 0;
    // The sort is ascending, so the answers go to the four lowest percentages, and the number
    // settles ties. The lowest gets "Accepted"; with fewer than four hits the last words go
    // unused. These rows wait for the next insertGathered.
    for (const auto& row :
         db.rows("SELECT TOP 4 Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = '" + key + "' ORDER BY PercentMatch, Employee_ID"))
        db.gather("ZMResponse", {{"ZentraMATCHKey", key}, {"Employee_ID", row[0]}, {"State", words[answer++ % 4]}});
}

void addSearches(Agency& agency) {
    Database& db = agency.db;
    // The criteria are stored as rows, while found is the condition that really selects the
    // orders. Both must say the same.
    const struct {
        const char* title;
        const char* user;
        std::vector<std::pair<int, const char*>> criteria; // column and value
        const char* found;
    } searches[] = {
        {"Unfilled in Chicago", "ANNA", {{2, "('1')"}, {4, "CHI"}}, "Status = '1' AND Branch_ID = 'CHI'"},
        {"Open forklift jobs", "FRANK", {{2, "('1','2')"}, {3, "T"}, {12, "FORK"}}, "Status IN ('1', '2') AND Billing_Code = 'FORK'"},
        {"Permanent places", "CARLA", {{2, "('1','2','3','4')"}, {3, "C"}}, "OrderType = 'C'"}};
    for (const auto& search : searches) {
        const std::string key = db.newKey("OrderSearch");
        db.gather("OrderSearches",
                  {{"SearchKey", key}, {"SearchDescription", search.title}, {"UserKey", search.user}, {"Branch_ID", "CHI"}});
        int sequence = 0;
        for (const auto& [column, value] : search.criteria) {
            const bool isUsual = column <= 5; // else it was added to the list
            // Usual columns count from 0, added ones jump ahead by 21. In the forklift search,
            // columns 2 and 3 get 0 and 1, which leaves the counter at 2, and column 12 gets 23.
            db.gather("OrderSearchCriteria", {{"SearchKey", key},
                                              {"Sequence", isUsual ? sequence++ : sequence += 21},
                                              {"Column_ID", column},
                                              {"Criteria_Type", isUsual ? "Q" : "A"},
                                              {"Group_Number", 0},
                                              {"Condition", column == 2 ? "IN" : "="},
                                              {"DataValue", value}});
        }
        // Reads the orders as they are now, so they must have been inserted before.
        for (const auto& row : db.rows("SELECT Order_ID FROM OrderMaster WHERE " + std::string(search.found)))
            db.gather("OrderSearchResults", {{"SearchKey", key}, {"OrderKey", row[0]}});
    }

    const struct {
        const char* title;
        const char* text;
        const char* user;
    } texts[] = {{"Warehouse people who know scanners", "warehouse and scanner", "demo"},
                 {"Bilingual drivers", "driver and Spanish", "FRANK"},
                 {"Clean rooms", "\"clean room\" or soldering", "BOB"},
                 {"Board experience", "board near presentations", "CARLA"}};
    for (const auto& text : texts) {
        // The same key goes into the library and the recent searches, which ties the two rows
        // together.
        const std::string library = db.newKey("ZentraSEARCHLibrary");
        db.gather("ZentraSEARCHLibrary", {{"LibraryKey", library},
                                          {"Description", text.title},
                                          {"PrettySearchText", text.text},
                                          {"BooleanSearchText", text.text},
                                          {"SearchType", "/ACTRES/"},
                                          {"FreeTextQuery", 0},
                                          {"AdvancedQuery", 1},
                                          {"UserID", text.user}});
        db.gather("ZentraSearchRecentSearches", {{"SearchKey", db.newKey("ZentraSEARCH")},
                                                 {"LibraryKey", library},
                                                 {"PrettySearchText", text.text},
                                                 {"BooleanSearchText", text.text},
                                                 {"SearchType", "/ACTRES/"},
                                                 {"FreeTextQuery", 0},
                                                 {"AdvancedQuery", 1},
                                                 {"UserID", text.user},
                                                 {"SearchDatetime", agency.workday(-2, 11)}});
    }
}

// Whom to call for new business.
const char* const prospects = R"(
EXECUTE FetchNextSequence 'ZSList'
EXECUTE FetchNextSequence 'ZSList'
INSERT INTO ZSList (ZSListKey, ListName, IsPublic, IsExpanded, UserOwner) VALUES (1, 'Plants and warehouses around O''Hare', 1, 1, 'CARLA'), (2, 'Large customers and proposals', 1, 0, 'DAVID')
INSERT INTO ZSListCriteria (ZSListKey, ZSCriteriaKey, Grouping, Condition, ConditionValue) VALUES
    (1, 28, 0, 'EQUAL TO', 'IL'), (2, 28, 0, 'EQUAL TO', 'IL'), (1, 21, 1, 'EQUAL TO', 'SCH'), (1, 21, 1, 'EQUAL TO', 'CHI'), (2, 20, 1, 'EQUAL TO', 'A'), (2, 20, 1, 'EQUAL TO', 'P')
EXECUTE ZSListExecute 1
EXECUTE ZSListExecute 2
)";

// Some of them were telephoned yesterday.
const char* const calls = R"(
DECLARE @Export int
INSERT INTO EXPORT_LIST (Format_Code, Description, ZentraMATCHKey, Created, Broadcast_ID)
SELECT 'C05', 'Saturday shift', ZentraMATCHKey, DATEADD(day, -1, GETDATE()), '48213' FROM ZentraMATCHSearches WHERE ZentraMATCHDescription = 'Order pickers, any shift'
SET @Export = SCOPE_IDENTITY()
INSERT INTO EXPORT_LIST_MEMBERSHIP (Export_ID, Employee_ID, Call_Result, Call_Detail)
SELECT @Export, Employee_ID, CASE CONVERT(int, Employee_ID) % 4 WHEN 0 THEN 'Coming' WHEN 1 THEN 'Voice mail' WHEN 2 THEN 'No answer' ELSE 'Declined' END,
       CASE CONVERT(int, Employee_ID) % 4 WHEN 0 THEN 'Pressed 1 after 22 seconds' ELSE '' END
FROM ZMDetail D INNER JOIN EXPORT_LIST E ON E.ZentraMATCHKey = D.ZentraMATCHKey WHERE E.Export_ID = @Export
)";

} // namespace

void addMatches(Agency& agency) {
    // Order, title, user, skill and onlyFree. The script of calls looks up 'Order pickers, any
    // shift' by its title, so a new title here needs the same change there, or nobody is exported.
    const Match matches[] = {{cast::openOrder, "Machine operators for Midway Plastics", "BOB", "E02", true},
                             {cast::careerOpen, "Controller for Northfield Insurance", "CARLA", "B04", true},
                             {cast::careerBilled, "Plant manager for Marlow Foods", "ANNA", "E04", false},
                             {cast::careerFellOff, "Human resources for First Prairie Bank", "ANNA", "A08", true},
                             {nullptr, "Order pickers, any shift", "FRANK", "D03", false},
                             {nullptr, "Everybody who works for us", "ANNA", "", false}};
    for (const Match& match : matches) addMatch(agency, match);
    addSearches(agency);
    // Writes its lists under the fixed keys 1 and 2, so those numbers must still be free.
    agency.db.run(prospects);
    // Copies the hits of one match from ZMDetail, so it has to follow addMatch. The result of a
    // call depends on the employee number modulo 4: 1000 is 'Coming', 1002 'No answer'.
    agency.db.run(calls);
}

} // namespace demo
