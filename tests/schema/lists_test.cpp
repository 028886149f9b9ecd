#include "every_list.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

// Clients read text + NULL as the text. A list that leaves a label without its value shows ", " for a city.
TEST(Lists, ShowNoLabelWithoutItsValue) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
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
            if (rows != expected) break;
        }
        filled += any;
    }
    EXPECT_GT(filled, 90);
}

// The layouts say which columns are drawn as boxes.
TEST(Lists, TickABoxWithAOne) {
    std::map<std::string, std::set<std::string>> boxes;
    for (const auto& file : std::filesystem::directory_iterator(GRID_LAYOUTS)) {
        std::ifstream layouts(file.path());
        std::string list;
        for (std::string line; std::getline(layouts, line);)
            if (line.starts_with('['))
                list = line.substr(1, line.find(']') - 1);
            else if (line.size() > 29 && (line[7] == 'C' || line[7] == 'Q'))
                boxes[list].insert(line.substr(29));
    }
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    client.rows("EXECUTE QORZS_EXEC_CRITERIA '00000001' EXECUTE ZSListExecute 1 "
                "INSERT INTO ONBOARDING_INBOUND_OBJECTS (Inbound_Filename, Is_Processed) VALUES ('00000001 W-4.pdf', 1)");
    int filled = 0;
    for (const auto& [list, columns] : boxes) {
        if (client.value("SELECT OBJECT_ID('" + list + "')") == "NULL") continue; // filled by the program itself
        const Rows keys = keysOf(client, list);
        bool any = false;
        std::set<std::string> wrong;
        for (int record = 1; record <= (keys.empty() ? 1 : 30); ++record) {
            std::string arguments;
            for (const auto& key : keys)
                arguments +=
                    (arguments.empty() ? "" : ", ") + key[0] + " = '" + (record < 10 ? "0000000" : "000000") + std::to_string(record) + "'";
            for (const auto& row : listed(client, list, arguments)) {
                any = true;
                for (std::size_t i = 0; i < row.size(); ++i)
                    if (columns.contains(client.columns[i]) && row[i] != "0" && row[i] != "1" && row[i] != "" && row[i] != "NULL" &&
                        row[i] != "NOCHECK")
                        wrong.insert(client.columns[i] + ": " + row[i]);
            }
        }
        filled += any;
        EXPECT_EQ(wrong, std::set<std::string>()) << list;
    }
    EXPECT_GT(filled, 30);
}
