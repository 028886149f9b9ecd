/*
 * Reads the lists of the catalogue, and in one test its views, and holds them to rules that no
 * single list can show to be broken by itself. Lists are found by their first parameter,
 * @SortOrder, so new ones are covered at once; mostly forEachList supplies the keys and listed
 * fills in what a procedure insists on. The tests compare two readings of the same data, or a
 * reading with the record, a layout or expected keys. The column names in client.columns belong to
 * the latest result, so they must be used before the next query. Several tests also demand a least
 * number of filled lists, since empty ones would pass unseen.
 */
#include "every_list.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

// Clients read text + NULL as the text. A list that leaves a label without its value shows ", " for a city.
TEST(Lists, ShowNoLabelWithoutItsValue) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    // Takes away the values that lists like to join with a label or a comma, so that an unguarded
    // one shows.
    client.rows(R"(
        UPDATE EmployeeMaster SET GeoLocationKey = NULL, PostalCode = NULL, SMSCarrier = NULL
        UPDATE EmployeeMaster SET City = NULL, StateCode = NULL
        UPDATE DivisionMaster SET GeoLocationKey = NULL, PostalCode = NULL
        UPDATE DivisionMaster SET City = NULL, StateCode = NULL
        UPDATE VendorAffiliated SET City = NULL, StateCode = NULL
        UPDATE CFG_BranchProfile SET City = NULL, StateCode = NULL
        UPDATE BankMaster SET GeoLocationKey = NULL
        UPDATE EmployeeSkill SET Confidence = NULL
        UPDATE EmployeeDOT SET Confidence = NULL
        UPDATE OrderSkill SET Confidence = NULL
        UPDATE Planner SET EmployeeKey = NULL)");

    std::map<std::string, std::vector<std::vector<std::string>>> keys;
    // The query wraps each key in quotes, so that it can go into the text of a call as it is.
    for (const auto& [parameter, table] : std::map<std::string, std::string>{{"Employee_ID", "EmployeeMaster"},
                                                                             {"Customer_ID", "CustomerMaster"},
                                                                             {"Division_ID", "DivisionMaster"},
                                                                             {"Order_ID", "OrderMaster"}})
        keys['@' + parameter] = client.rows("SELECT TOP 20 '''' + " + parameter + " + '''' FROM " + table);
    keys["@Search"] = {{"'S'"}};
    keys["@PrettyName"] = {{"'Activity Level'"}};

    std::map<std::string, std::vector<std::vector<std::string>>> lists; // each with its parameters and their types
    for (const auto& row : client.rows(R"(
             SELECT O.name, C.name, C.xtype FROM SYSOBJECTS O, SYSCOLUMNS C
             WHERE O.Type = 'P' AND C.id = O.id
               AND EXISTS (SELECT * FROM SYSCOLUMNS S WHERE S.id = O.id AND S.colid = 1 AND S.name = '@SortOrder')
             ORDER BY O.name, C.colid)"))
        lists[row[0]].push_back({row[1], row[2] == "61" ? "NULL" : "''"}); // 61 is a datetime

    // Runs a call under either meaning of text + NULL. With City and StateCode both NULL, City +
    // ', ' + StateCode gives ", " under OFF and NULL under ON, so the two readings differ. A list
    // that guards against NULL itself reads the same both ways. NULL and a lone space both count
    // as empty, so a first and last name joined by a space are no difference.
    const auto shown = [&](const std::string& setting, const std::string& call) {
        auto rows = client.rows("SET CONCAT_NULL_YIELDS_NULL " + setting + ' ' + call);
        for (auto& row : rows)
            for (std::string& value : row)
                if (value == "NULL" || value == " ") value.clear();
        return rows;
    };
    int filled = 0;
    for (const auto& [name, parameters] : lists) {
        // One call for each record of the first key that the list takes.
        std::vector<std::string> calls = {"EXECUTE " + name + " '1'"};
        // Starts at 1 because '1' is already there for @SortOrder. Calls multiply only while there
        // is a single one: @Employee_ID turns it into up to 20, and an @Order_ID after it then
        // gets '' in each of them. @Search has just one value, so a key that follows it can still
        // multiply the calls.
        for (std::size_t i = 1; i < parameters.size(); ++i) {
            const auto known = keys.find(parameters[i][0]);
            std::vector<std::string> longer;
            for (const std::string& call : calls)
                if (known == keys.end() || calls.size() > 1)
                    longer.push_back(call + ", " + parameters[i][1]);
                else
                    for (const auto& key : known->second) longer.push_back(call + ", " + key[0]);
            calls = longer;
        }
        bool any = false;
        for (const std::string& call : calls) {
            const auto rows = shown("OFF", call);
            any |= !rows.empty();
            const auto expected = shown("ON", call);
            EXPECT_EQ(rows, expected) << call;
            // One differing call is enough to report a list.
            if (rows != expected) break;
        }
        filled += any;
    }
    // Two empty results are equal as well, so this makes sure that enough lists had something to
    // compare.
    EXPECT_GT(filled, 90);
}

// The layouts say which columns are drawn as boxes.
TEST(Lists, TickABoxWithAOne) {
    // For each list the captions of its box columns, gathered from the layouts before any list is
    // read.
    std::map<std::string, std::set<std::string>> boxes;
    for (const auto& file : std::filesystem::directory_iterator(GRID_LAYOUTS)) {
        std::ifstream layouts(file.path());
        std::string lists; // that have the same columns
        for (std::string line; std::getline(layouts, line);)
            if (line.starts_with('[')) {
                // A section's header may name several lists, parted by spaces; the columns below
                // it go to each of them.
                lists = line.substr(1, line.find(']') - 1);
            } else if (line.size() > 29 && (line[7] == 'C' || line[7] == 'Q')) {
                std::istringstream names(lists);
                // The caption starts at character 29. The check of the length above also keeps
                // line[7] within the line.
                for (std::string list; names >> list;) boxes[list].insert(line.substr(29));
            }
    }
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    // Has to run before the lists are read, so that what it adds can be seen in them.
    client.rows("EXECUTE QORZS_EXEC_CRITERIA '00000001' EXECUTE ZSListExecute 1 "
                "INSERT INTO ONBOARDING_INBOUND_OBJECTS (Inbound_Filename, Is_Processed) VALUES ('00000001 W-4.pdf', 1)");
    std::set<std::string> filled, wrong;
    forEachList(client, 30, [&](const std::string& list, const std::string& arguments) {
        if (!boxes.contains(list)) return;
        for (const auto& row : listed(client, list, arguments)) {
            filled.insert(list);
            // The insertion comes last in the condition, so it is reached only by a wrong value,
            // and a column of a list is reported once however many rows are wrong.
            for (std::size_t i = 0; i < row.size(); ++i)
                if (boxes[list].contains(client.columns[i]) && row[i] != "0" && row[i] != "1" && row[i] != "" && row[i] != "NULL" &&
                    row[i] != "NOCHECK" && wrong.insert(list + client.columns[i]).second)
                    ADD_FAILURE() << list << ", " << client.columns[i] << ": " << row[i];
        }
    });
    EXPECT_GT(filled.size(), 30u);
}

// A column says the same of a record wherever it stands, and what the record says. Lists are found in the catalogue.
TEST(Lists, TellTheSameOfARecord) {
    // What the tables themselves say, under the captions that the lists use. MAX('Yes') gives NULL
    // where no assignment matches, which read takes for an empty mark.
    const char* const records[] = {
        R"(SELECT EM.Employee_ID AS [Employee ID], RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS [Employee Name], Phone, MobilePhone AS Cell, Branch_ID AS Branch,
                  UserOwner AS Owner, InternetSMTPEmail AS [Email Address], HotDate AS [Hot Date], Specialty,
                  (SELECT MAX('Yes') FROM AssignmentToday OA WHERE OA.Employee_ID = EM.Employee_ID AND IsOpen = 1 AND IsBookedSoft = 0) AS [On Assignment],
                  (SELECT MAX('Yes') FROM AssignmentToday OA WHERE OA.Employee_ID = EM.Employee_ID AND IsOpen = 1 AND IsBookedSoft = 1) AS [Soft Booked]
           FROM EmployeeMaster EM)",
        R"(SELECT Assignment_ID AS [Assignment ID], OA.Start_DateTime AS Start, OA.End_Estimate_Date AS [Estimated End], OA.End_Actual_Date AS [End], OA.RateRGPay AS [Pay Rate],
                  OA.RateRGBill AS [Bill Rate], IsBookedSoft AS [Soft Booked], OwnerUser AS Owner, Position_Title AS Position, Branch_ID AS Branch
           FROM OrderAssignment OA INNER JOIN OrderMaster OM ON OM.Order_ID = OA.Order_ID)",
        R"(SELECT Order_ID AS [Order ID], Start_DateTime AS Start, Position_Title AS Position, Quantity_Needed AS Needed, Branch_ID AS Branch, User_Owner AS Owner FROM OrderMaster)",
        R"(SELECT Division_ID AS [Division ID], Division_Name AS [Division Name], Phone, Branch_ID AS Branch FROM DivisionMaster)",
        R"(SELECT Contact_ID AS [Contact ID], Phone, Phone_Extension AS Extension, MobilePhone AS Cell, InternetSMTPEmail AS [Email Address], UserOwner AS Owner FROM ContactMaster)",
        R"(SELECT History_ID AS [History ID], Actual_DateTime AS [Date], Actual_User AS [User] FROM History)",
        R"(SELECT Merit_ID AS [Merit ID], RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS [Employee Name], Customer_Name AS [Customer Name], Score, Appraisal_Date AS Appraised
           FROM RAVL_AssignmentMerit MERIT INNER JOIN OrderAssignment OA ON OA.Assignment_ID = MERIT.Assignment_ID
                INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID INNER JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID)",
        R"(SELECT Satisfaction_ID AS [Satisfaction ID], RTRIM(Last_Name) + ', ' + RTRIM(First_Name) AS [Employee Name], Customer_Name AS [Customer Name], Score, Appraisal_Date AS Appraised
           FROM RAVL_EmployeeSatisfaction SATISFACTION INNER JOIN OrderAssignment OA ON OA.Assignment_ID = SATISFACTION.Assignment_ID
                INNER JOIN EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID INNER JOIN CustomerMaster CM ON CM.Customer_ID = OA.Customer_ID)",
        R"(SELECT PlannerKey AS [Planner ID], UserOwner AS [User], EmployeeKey AS [Employee ID], OrderKey AS [Order ID], EventCode AS [Event Code],
                  ISNULL(DatetimeActual, DatetimeSuggested) AS [Date / Time] FROM Planner)",
        R"(SELECT PRHistoryKey AS [History Key], Gross, Gross - CheckAmount - Deductions AS Taxes, Deductions, CheckAmount AS [Net Amount] FROM PRHist)"};
    // What a row is about: the first of them that it has.
    const char* const keys[] = {"History ID", "History Key", "Planner ID",  "Merit ID",    "Satisfaction ID", "Assignment ID",
                                "Order ID",   "Contact ID",  "Division ID", "Employee ID", "Customer ID"};
    // These lists aren't read at all: read puts a row's values down to a single key, which doesn't
    // fit a row about two things.
    const std::set<std::string> aboutTwo{"GRID_EMPRESUMESTATUS",
                                         "GRID_RESUMESTATUS",
                                         "GRID_SANCTRA",
                                         "GRID_vwEmployeeZentraMATCH",
                                         "GRID_vwOrderApplied",
                                         "GRID_vwEmpBackgroundCheckRequests",
                                         "ONBOARDING_GRID_SHOW_EMPLOYEES_ON_REQUEST"};
    // Written like the start of the entries in told, key and column, because this set is compared
    // with them below.
    const std::set<std::string> ofSomethingElse{
        "Assignment ID: Email Address", "Assignment ID: Employee Name",      "Employee ID: Available",
        "Employee ID: Call Detail",     "Employee ID: Call Result",          "Employee ID: Response",
        "Employee ID: Classification",  "Employee ID: Missing Requirements", "Order ID: Type",
        "Order ID: Job Description"};
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    std::map<std::string, std::map<std::string, std::string>> told; // record and column: values, and who says so
    // Files each value of a result under its record and column, such as "Order ID: Branch of
    // 00000004". A missing column has a place equal to the number of columns, which is how the
    // first key that is present gets chosen. A result without any of the keys is passed over.
    const auto read = [&](const Rows& rows, const std::string& list) {
        const auto place = [&](const char* key) { return std::ranges::find(client.columns, key) - client.columns.begin(); };
        const auto key = std::ranges::find_if(keys, [&](const char* one) { return place(one) < std::ssize(client.columns); });
        if (key == std::end(keys)) return;
        for (const auto& row : rows)
            for (std::size_t i = 0; i < row.size(); ++i) {
                // For an empty or blank value find_last_not_of gives npos, and npos + 1 is 0, so
                // the value becomes empty.
                std::string value = row[i].substr(0, row[i].find_last_not_of(' ') + 1);
                if (value == "Yes") value = "1"; // marks
                // Together with the line above, a column that shows Yes or NULL agrees with one
                // that shows 1 or 0.
                if (value == "0" || value == "NULL") value.clear();
                // Keeps the first list that gave a value; later ones with the same value change
                // nothing.
                told[*key + (": " + client.columns[i]) + " of " + row[place(*key)]].try_emplace(value, list);
            }
    };
    // Read before the lists, so that a value found in the tables is put down to "the record" in
    // the message.
    for (const char* record : records) read(client.rows(record), "the record");
    forEachList(client, 30, [&](const std::string& list, const std::string& arguments) {
        if (!aboutTwo.contains(list)) read(listed(client, list, arguments), list);
    });
    std::set<std::string> known = ofSomethingElse; // one record tells enough
    for (const auto& [what, values] : told) {
        // A single value means that all agree. Otherwise the text before " of " is noted, so that
        // "Order ID: Branch" is reported for one order and not for thirty. The order of the two
        // conditions matters: a column on which the lists agree for one record must stay open for
        // the next.
        if (values.size() < 2 || !known.insert(what.substr(0, what.find(" of "))).second) continue;
        std::string all;
        for (const auto& [value, list] : values) all += "\n    '" + value + "' in " + list;
        ADD_FAILURE() << what << all;
    }
}

// Each record once, and also where it names no code, contact, vendor or branch.
TEST(Lists, ShowARecordOnceWhateverItLacks) {
    const std::set<std::string> ofWhatMayLack{"GRID_INVOICE_PRINT_EX",
                                              "GRID_vwGetEmailAddressesForWEB",
                                              "GPS_Timeslip",
                                              "PayrollAccount",
                                              "SlipFault",
                                              "GRID_QORCT_GET_CALENDAR",
                                              "CodeList",
                                              "OurObject",
                                              "QORSysFileIOIni"}; // forms, addresses, hours by their code, companies that pay, codes
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "");
    // Counts the rows of each list over its calls, and of each view, and checks on the way that no
    // call shows a record twice. It runs before and after the columns are emptied, so the check
    // for repeated records covers both states.
    const auto count = [&] {
        std::map<std::string, std::size_t> rows;
        forEachList(client, 18, [&](const std::string& list, const std::string& arguments) {
            if (ofWhatMayLack.contains(list)) return;
            // Starts afresh with each call, since the same record may rightly turn up under
            // different keys.
            std::set<Rows::value_type> seen;
            for (const auto& row : listed(client, list, arguments)) {
                ++rows[list];
                Rows::value_type own;
                // A record is known by its columns that end in ID or Key. Other columns are
                // ignored, so two rows that differ only in a joined description count as the same
                // record. Without such columns the whole row is compared.
                for (std::size_t i = 0; i < row.size(); ++i)
                    if (client.columns[i].ends_with("ID") || client.columns[i].ends_with("Key")) own.push_back(row[i]);
                if (!seen.insert(own.empty() ? row : own).second) ADD_FAILURE() << list << ' ' << arguments << ": " << row[0];
            }
        });
        // Views take no arguments, so their rows are simply counted.
        for (const auto& view : client.rows("SELECT name FROM SYSOBJECTS WHERE type = 'V'"))
            if (!ofWhatMayLack.contains(view[0])) rows[view[0]] = std::stoul(client.value("SELECT COUNT(*) FROM [" + view[0] + "]"));
        return rows;
    };
    const auto before = count();
    EXPECT_GT(before.size(), 100u);
    std::map<std::string, std::string> emptied;
    // Picks the nullable columns that CodeUse names, and some others by name. They are gathered by
    // table into one SET list, such as "Branch_ID = NULL, VendorKey = NULL", and then emptied in
    // all rows.
    for (const auto& column : client.rows(R"(
             SELECT O.name, C.name FROM sysobjects O INNER JOIN syscolumns C ON C.id = O.id
             WHERE O.type = 'U' AND C.isnullable = 1 AND O.name NOT LIKE 'Code%' AND O.name <> 'AR_DOCUMENT'
               AND C.name NOT IN ('Status', 'Event', 'EventCode', 'SalesClassification', 'Skill_ID', 'DOT_Code', 'OrderType', 'Auto_Planning', 'Sales_Level') -- it would be another one
               AND (EXISTS (SELECT * FROM CodeUse U WHERE U.TableName = O.name AND U.ColumnName = C.name)
                    OR C.name IN ('Branch_ID', 'BillingProfileKey', 'VendorKey', 'Supplement_ID', 'PurchaseOrder', 'TakenContactKey', 'StartContactKey',
                                  'SupervisorContactKey', 'ResumeTo_Contact_ID', 'ContactKey')))"))
        emptied[column[0]] += (emptied[column[0]].empty() ? "" : ", ") + column[1] + " = NULL";
    for (const auto& [table, columns] : emptied) client.rows("UPDATE " + table + " SET " + columns);
    // The trigger goes first, so that it doesn't run when the codes are deleted. Records then
    // still hold codes that their table no longer has, and lists must show them all the same.
    for (const std::string codes : {"IO_AssignmentRequirements", "IO_ContactCallClass", "IO_HistoryEvent"}) // records may be older
        client.rows("DROP TRIGGER " + codes + "_Used DELETE FROM " + codes);
    auto after = count();
    // Only lists that had rows before are compared. One that shows none any more has no entry in
    // after, and the index makes that a 0.
    for (const auto& [list, rows] : before) EXPECT_EQ(after[list], rows) << list;
}

// Reads a list once without a filter and once for each branch or user, and expects the parts to
// add up to the whole. A row without a branch is missing from the parts, and one shown for two
// branches is there twice: with five rows, one of no branch, the message says "4 instead of 5".
TEST(Lists, OfEachBranchOrUserMakeTheWholeList) {
    const std::set<std::string> ofOne{"GRID_PERFORMANCE_SNAPSHOT", "GRID_vwZentraSearchRecentList", "GRID_LOOKUP_BILLCODE",
                                      "GRID_USER_SECURITY",        "GRID_LIST_USERGROUPS",          "GRID_CUSTOMQUERIES"};
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "");
    const Rows branches = client.rows("SELECT Branch_ID FROM CFG_BranchProfile"),
               users = client.rows("SELECT User_ID FROM CFG_UserProfile");
    int filled = 0;
    // Gives a row for each pair of list and filter, so a list with both a branch and a user is
    // tested with each separately.
    for (const auto& list :
         client.rows("SELECT O.name, C.name FROM SYSOBJECTS O INNER JOIN SYSCOLUMNS S ON S.id = O.id AND S.colid = 1 INNER JOIN SYSCOLUMNS "
                     "C ON C.id = O.id "
                     "WHERE O.type = 'P' AND S.name = '@SortOrder' AND C.name IN ('@Branch_ID', '@BatchBranch', '@User_ID', '@Owner')")) {
        if (ofOne.contains(list[0])) continue;
        const Rows keys = keysOf(client, list[0]);
        // Nine at most, because seven zeros and one digit make a key of eight characters.
        for (int record = 1; record <= (keys.empty() ? 1 : 9); ++record) {
            std::string arguments = "@SortOrder = '1'";
            for (const auto& key : keys) arguments += ", " + key[0] + " = '0000000" + std::to_string(record) + "'";
            const Rows rows = listed(client, list[0], arguments);
            // Multisets ignore the order of rows but keep their number; plain sets would hide a
            // row that comes twice.
            std::multiset<Rows::value_type> whole(rows.begin(), rows.end()), parts;
            for (const auto& part : list[1] == "@User_ID" || list[1] == "@Owner" ? users : branches)
                for (const auto& row : listed(client, list[0], arguments + ", " + list[1] + " = '" + part[0] + "'")) parts.insert(row);
            filled += !whole.empty();
            EXPECT_TRUE(parts == whole) << list[0] << ' ' << list[1] << ": " << parts.size() << " instead of " << whole.size();
        }
    }
    // Nothing equals nothing, so enough lists must have shown rows.
    EXPECT_GT(filled, 25);
}

// Each switch of a lookup chooses by what it says, whatever others there are.
TEST(Lists, HeedEachSwitch) {
    struct Case {
        const char* list;
        const char* key;
        // Compared as one text, so the order and number of rows count too. Without switches the
        // lookup must give these.
        const char* rows; // the last digits of their keys
        // The arguments to add, and the digits that must then be left.
        std::vector<std::pair<const char*, const char*>> switched;
    };
    // Follows from the orders made below. Those with status 2 are 2 and 6, so "@Active = 0" leaves
    // 13457; 3 and 7 have status 3, and the rest have 1. Order 7 alone has type C, so "@OrderTypes
    // = 2" drops it. Orders 3 and 5 are both posted with P, but the end date of 3 lies ahead and
    // that of 5 has passed: "@Posted = 0" drops 3, and "@Expired = 0" drops 5.
    const decltype(Case::switched) orders = {{"@Unfilled = 0", "2367"},     {"@Active = 0", "13457"},   {"@Inquiry = 0", "12456"},
                                             {"@OrderTypes = 2", "123456"}, {"@NotPosted = 0", "2345"}, {"@Submitted = 0", "134567"},
                                             {"@Posted = 0", "124567"},     {"@Removed = 0", "123567"}, {"@Expired = 0", "123467"}};
    // Assignment 1 ended nine days ago, and only 2 is booked soft.
    const decltype(Case::switched) assignments = {{"@ExpiredOnly = 1", "1"}, {"@SoftBooked = 0", "13"}, {"@HardBooked = 0", "2"}};
    // Item 4, with an actual date and no suggested one, appears only with "@TasksOnly = 0", so the
    // other two cases include that. Among all four, "@AutoPlan = 0" drops the timeless item 3, and
    // "@PastDue = 1" drops 2, which is due in nine days.
    const decltype(Case::switched) items = {
        {"@AutoPlan = 0, @TasksOnly = 0", "124"}, {"@PastDue = 1, @TasksOnly = 0", "134"}, {"@TasksOnly = 1", "123"}};
    const Case cases[] = {{"GRID_LOOKUP_ORDER", "Order ID", "1234567", orders},
                          {"GRID_LOOKUP_ALTERNATE_ORDER", "Order ID", "1234567", orders},
                          {"GRID_LOOKUP_DATAFRENZY_ORDER", "Order ID", "1234567", orders},
                          {"GRID_LOOKUP_ASAPORDER", "Order ID", "1234567", {{"@LibraryOnly = 1", "17"}, {"@OrderTypes = 1", "7"}}},
                          {"GRID_LOOKUP_ASSIGNMENT", "Assignment ID", "123", assignments},
                          {"GRID_LOOKUP_ASSIGNMENT_COMMISSION_PLAN", "Assignment ID", "123", assignments},
                          {"GRID_PLANNER_PENDING", "Planner ID", "123", items},
                          {"GRID_PLANNER_PENDING_EXTRA_NUMBERS", "Planner ID", "123", items}};
    const TestDatabase seed;
    Client client(seed.file(), "sa");
    // Comes before the statements below, which refer to order, employee and assignment number 1
    // without inserting them.
    hireAnn(client);
    // Gives each switch at least one row to tell apart. A CASE without ELSE gives NULL, so orders
    // 1, 6 and 7 have no posting status; these are the ones that "@NotPosted = 0" drops. Dates lie
    // nine days away on either side, so the time of day makes no difference.
    client.rows(R"(
        INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType)
        VALUES ('O0000002', 'D0000001', 'T'), ('O0000003', 'D0000001', 'T'), ('O0000004', 'D0000001', 'T'), ('O0000005', 'D0000001', 'T'),
               ('O0000006', 'D0000001', 'T'), ('O0000007', 'D0000001', 'C')
        INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, IsBookedSoft, End_Estimate_Date)
        VALUES ('A0000002', 'O0000001', 'E0000001', 1, GETDATE() + 9), ('A0000003', 'O0000001', 'E0000001', 0, GETDATE() + 9)
        UPDATE OrderAssignment SET End_Estimate_Date = GETDATE() - 9 WHERE Assignment_ID = 'A0000001'
        UPDATE OrderMaster
        SET Status = CASE WHEN Order_ID IN ('O0000002', 'O0000006') THEN '2' WHEN Order_ID IN ('O0000003', 'O0000007') THEN '3' ELSE '1' END,
            Linqo_Posting_Status = CASE Order_ID WHEN 'O0000002' THEN 'S' WHEN 'O0000003' THEN 'P' WHEN 'O0000004' THEN 'R' WHEN 'O0000005' THEN 'P' END,
            Linqo_Posting_End_Date = CASE Order_ID WHEN 'O0000003' THEN GETDATE() + 9 WHEN 'O0000005' THEN GETDATE() - 9 END,
            IsJobLibrary = CASE WHEN Order_ID IN ('O0000001', 'O0000007') THEN 1 ELSE 0 END
        INSERT INTO Planner (PlannerKey, UserOwner, EventCode, DatetimeSuggested, DatetimeActual, IsTimeless)
        VALUES ('P0000001', 'ANNA', 'PC', GETDATE() - 9, NULL, 0), ('P0000002', 'ANNA', 'PC', GETDATE() + 9, NULL, 0),
               ('P0000003', 'ANNA', 'PC', GETDATE() - 9, NULL, 1), ('P0000004', 'ANNA', 'PC', NULL, GETDATE() - 9, 0))");
    for (const Case& c : cases) {
        // Sorts by the key column itself, so the last digits come in a fixed order: O0000002 and
        // O0000003 give "23". The column must be among the results, since its place is used
        // without a check.
        const auto shown = [&](const std::string& switched) {
            const Rows rows = listed(client, c.list, "@SortOrder = '[" + std::string(c.key) + "]'" + switched);
            const auto key = std::ranges::find(client.columns, c.key) - client.columns.begin();
            std::string digits;
            for (const auto& row : rows) digits += row[key].back();
            return digits;
        };
        EXPECT_EQ(shown(""), c.rows) << c.list;
        // One entry at a time is added to the plain call, so a wrong result points to the switches
        // in that entry.
        for (const auto& [one, rows] : c.switched) EXPECT_EQ(shown(", " + std::string(one)), rows) << c.list << ' ' << one;
    }
}
