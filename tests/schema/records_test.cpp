#include "every_list.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

namespace {

std::string shown(const std::string& value) { return value == "NULL" ? "" : value.substr(0, value.find_last_not_of(' ') + 1); }

} // namespace

// Where a view or a procedure names a record, what is called like one of the record's columns says the same. New ones are found in
// the catalogue.
TEST(Records, AreToldAsTheyAre) {
    const std::map<std::string, std::string> tables{{"Employee_ID", "EmployeeMaster"}, {"Customer_ID", "CustomerMaster"},
                                                    {"Division_ID", "DivisionMaster"}, {"Contact_ID", "ContactMaster"},
                                                    {"Order_ID", "OrderMaster"},       {"Assignment_ID", "OrderAssignment"},
                                                    {"PRHistoryKey", "PRHist"},        {"TimecardKey", "AIM_Timecard"},
                                                    {"LineKey", "AIM_TimecardLine"},   {"BatchKey", "AIM_Batch"},
                                                    {"History_ID", "History"},         {"PlannerKey", "Planner"},
                                                    {"User_ID", "CFG_UserProfile"},    {"BillingProfileKey", "CustomerBillingProfile"}};
    // What they name in passing: an order's single days, who waits for approval since when, who else gets invoices.
    const std::set<std::string> ofSomethingElse{"Start_DateTime", "Quantity_Needed", "CreateDatetime", "ModifyDatetime", "CreateUser"};
    const std::set<std::string> aboutOthers{"ApprovalQueue", "WaitingTimecard", "V_INVOICE_EMAIL_CANDIDATES",
                                            "CUST_BILL_PROFILE_RECIPIENTS_SELECT"};
    const std::set<std::string> repeats{"V_INVOICE_QUOVA",    "BilledWork",     "SlipFigures", // hours without a key of their own
                                        "QOR_CONTEXTBROWSER", "PR_GREENSHADES", "QORAIM_CARD_FORMAT2"};

    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "");
    using Record = std::map<std::string, std::string>;
    std::map<std::string, std::map<std::string, Record>> records; // by the name of their key, and the key
    for (const auto& [key, table] : tables)
        for (const auto& row : client.rows("SELECT " + key + " AS RecordKey, * FROM " + table))
            for (std::size_t i = 1; i < row.size(); ++i) records[key][shown(row[0])][client.columns[i]] = shown(row[i]);

    int compared = 0;
    std::set<std::string> wrong;
    const auto compare = [&](const std::string& source, const Rows& rows, const Record& asked) {
        std::set<Rows::value_type> before;
        for (const auto& row : rows) {
            if (!before.insert(row).second && !repeats.contains(source) && wrong.insert(source).second)
                ADD_FAILURE() << source << " says " << row[0] << " twice";
            Record keys = asked;
            for (std::size_t i = 0; i < row.size(); ++i)
                if (tables.contains(client.columns[i])) keys[client.columns[i]] = shown(row[i]);
            for (std::size_t i = 0; i < row.size(); ++i) {
                const std::string& column = client.columns[i];
                static const std::regex same(R"(([A-Z][a-z']+),? \1)");
                if (std::regex_match(row[i], same) && wrong.insert(source + column).second)
                    ADD_FAILURE() << source << '.' << column << " is " << row[i];
                if (tables.contains(column) || ofSomethingElse.contains(column)) continue;
                std::set<std::string> own; // a branch may be the order's or the employee's
                for (const auto& [key, value] : keys)
                    if (const auto record = records[key].find(value); record != records[key].end())
                        if (const auto said = record->second.find(column); said != record->second.end()) own.insert(said->second);
                compared += !own.empty();
                if (!own.empty() && !own.contains(shown(row[i])) && wrong.insert(source + column).second)
                    ADD_FAILURE() << source << '.' << column << " is " << row[i] << ", not " << *own.begin();
            }
        }
    };
    for (const auto& view : client.rows("SELECT name FROM sysobjects WHERE type = 'V'"))
        if (!aboutOthers.contains(view[0])) compare(view[0], client.rows("SELECT TOP 300 * FROM [" + view[0] + "]"), {});
    for (const auto& procedure : client.rows(R"(
             SELECT O.name FROM sysobjects O INNER JOIN sys.sql_modules M ON M.object_id = O.id
             WHERE O.type = 'P' AND O.name NOT LIKE 'GRID%' AND M.definition NOT LIKE '%UPDATE [A-Za-z]%' AND M.definition NOT LIKE '%DELETE %'
               AND M.definition NOT LIKE '%INSERT INTO [^#]%')")) {
        if (aboutOthers.contains(procedure[0])) continue;
        const Rows keys = keysOf(client, procedure[0]);
        for (int record = 1; record <= (keys.empty() ? 1 : 15); ++record) try {
                const std::string value = (record < 10 ? "0000000" : "000000") + std::to_string(record);
                std::string arguments;
                Record asked;
                for (const auto& key : keys) {
                    arguments += (arguments.empty() ? "" : ", ") + key[0] + " = '" + value + "'";
                    if (tables.contains(key[0].substr(1))) asked[key[0].substr(1)] = value;
                }
                compare(procedure[0], listed(client, procedure[0], arguments), asked);
            } catch (const engine::Error&) { // it wants something else
                break;
            }
    }
    EXPECT_GT(compared, 50000);
}
