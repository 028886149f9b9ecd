#include "every_list.h"
#include "support/changes.h"
#include "support/files.h"

#include <gtest/gtest.h>

#include <numeric>
#include <regex>
#include <set>

namespace {

std::string lower(std::string text) {
    for (char& letter : text) letter = char(std::tolower(letter));
    return text;
}

bool isKey(const std::string& name) { return lower(name).ends_with("key") || lower(name).ends_with("id"); }

// The record that a column or parameter names first. There is one of each kind.
std::string keyNamed(const std::string& name) {
    std::pair<std::size_t, char> first{std::string::npos, 'K'};
    for (const auto& [word, letter] : {std::pair{"assignment", 'A'},
                                       {"billingprofile", 'B'},
                                       {"customer", 'C'},
                                       {"division", 'D'},
                                       {"employee", 'E'},
                                       {"order", 'O'},
                                       {"contact", 'T'},
                                       {"vendor", 'V'}})
        if (const std::size_t at = lower(name).find(word); at < first.first) first = {at, letter};
    return std::string("'") + first.second + "0000001'";
}

// "Em.Phone" in EmployeeMaster, or a number or day that no other column of the table has. Short texts and marks keep their defaults.
std::string ownValue(const std::string& table, const std::string& name, const std::string& type, std::size_t length,
                     const std::string& place) {
    const auto names = [&](const char* word) { return lower(name).find(word) != std::string::npos; };
    if (names("end_actual") || names("checknumber") || names("void") || names("person_id") || names("sortpriority")) return "";
    if (type.find("date") != std::string::npos)
        return "DATEADD(day, " + place + (names("end") || names("expir") || names("due") ? ", '2079-01-01')" : ", '2021-01-01')");
    if (isKey(name) && length == 8 && type.ends_with("char")) return keyNamed(name);
    if (type.ends_with("char")) {
        const std::string whose = length > 7 ? table.substr(0, 2) + '.' : "";
        return length > 3 ? '\'' + whose + name.substr(name.size() - std::min(name.size(), length - whose.size())) + '\'' : "";
    }
    if (type == "tinyint" || (isKey(name) && type.ends_with("int"))) return "1";
    return type == "bit" || type.ends_with("binary") ? "" : place;
}

void fillEveryTable(Client& client) {
    std::map<std::string, std::string> codes;
    for (const auto& use : client.rows("SELECT TableName + '.' + ColumnName, C.name, CodeTable FROM CodeUse, syscolumns C "
                                       "WHERE C.id = OBJECT_ID(CodeTable) AND C.colid = 1"))
        codes[use[0]] = "(SELECT MIN(" + use[1] + ") FROM " + use[2] + " WHERE " + use[1] + " > '')";
    std::map<std::string, std::pair<std::string, std::string>> tables;
    for (const auto& column : client.rows("SELECT O.name, C.name, T.name, C.length, C.colid FROM sysobjects O, syscolumns C, systypes T "
                                          "WHERE O.type = 'U' AND C.id = O.id AND T.xusertype = C.xusertype "
                                          "AND COLUMNPROPERTY(C.id, C.name, 'IsIdentity') = 0")) {
        const auto code = codes.find(column[0] + '.' + column[1]);
        const std::string own = ownValue(column[0], column[1], column[2], std::stoul(column[3]), column[4]);
        if (own.empty()) continue;
        auto& [names, values] = tables[column[0]];
        names += (names.empty() ? "[" : ", [") + column[1] + ']';
        values += (values.empty() ? "" : ", ") + (code == codes.end() ? own : code->second);
    }
    std::erase_if(tables, [&](const auto& table) { return client.value("SELECT COUNT(*) FROM [" + table.first + "]") != "0"; });
    for (std::size_t left = tables.size() + 1; tables.size() < left;) { // those that others refer to come first
        left = tables.size();
        std::erase_if(tables, [&](const auto& table) {
            try {
                client.rows("INSERT INTO [" + table.first + "] (" + table.second.first + ") VALUES (" + table.second.second + ')');
                return true;
            } catch (const engine::Error&) {
                return false;
            }
        });
    }
}

} // namespace

// Each value stands where it belongs. Every table has a row whose columns hold their own names; values.txt tells the first row of
// whatever reads them: lists and other procedures that change nothing, and views.
TEST(Values, StandInTheirColumns) {
    const TestDatabase database;
    Client owner(database.file(), ""), client(database.file());
    fillEveryTable(owner);
    owner.rows(R"(
        INSERT INTO HISTORY_SYSTEM (Context, RecordKey, Change_DateTime, Change_User, Changes)
        VALUES ('EM', 'E0000001', '2021-01-01', 'Change_User', 'Changes;')
        INSERT INTO HEALTHCARE_EMPLOYEE_SUMMARIES (Employee_ID, Tax_Group, ACA_Report_Period, ACA_Hire_Date, Eligibility_Hours, Stability_Period_End, Measurement_Period_End)
        VALUES ('E0000001', 'CALV', 'C', '2021-01-01', 1, '2079-01-01', '2079-01-02'), ('E0000001', 'CALV', 'T', '2021-01-02', 2, '2079-01-03', '2079-01-04')
        UPDATE OrderMaster SET WebIsPublished = 1
        UPDATE WEB_TIMECARD SET BatchKey = NULL
        UPDATE EINVLineCastDYN SET DYNInvcNmbr = (SELECT DocumentKey FROM AR_DOCUMENT)
        UPDATE CustomerBillingProfile SET InvoiceField01Break = 1, InvoiceField02Break = 1, InvoiceField03Break = 1
        UPDATE ORDER_ASSIGNMENT_SCHEDULE SET Start_DateTime = (SELECT Start_DateTime FROM ORDER_SCHEDULE)
        INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Responsible, Amount, Comment50, WeekEnding)
        SELECT PRHistoryKey, 2, 'HEALTH', 'E', 1, 'Comment50', '2021-01-01' FROM PRHistDed
        UPDATE PRHistDed SET Responsible = 'E'
        UPDATE EINVLineCastDYN SET DYNDocType = 1, OMProfitCenterKey = 'CHI'
        UPDATE WORK_ZentraSearchResults SET Kind = 'COM'
        INSERT INTO OrderMaster (Order_ID, Division_ID, OrderType, Start_DateTime, Position_Title)
        VALUES ('O0000002', 'D0000001', 'C', '2079-01-01', 'Or.Position_Title')
        UPDATE Planner SET OrderKey = 'O0000002' WHERE PlannerKey = 'K0000001')");

    std::map<std::string, std::string> readers; // of the same values
    const auto tell = [&](Client& reader, const std::string& name, const Rows& rows) {
        std::string values;
        for (std::size_t i = 0; !rows.empty() && i < rows[0].size(); ++i) {
            const std::string value = std::regex_replace(rows[0][i], std::regex("\\.0+$| 00:00:00(\\.000)?| +$|\\r?\\n"), "");
            if (value != "NULL" && value != "0" && value != "") values += (values.empty() ? "" : ", ") + reader.columns[i] + " = " + value;
        }
        if (!values.empty()) readers[values] += (readers[values].empty() ? "" : " ") + name;
    };
    for (const auto& procedure :
         client.rows("SELECT O.name FROM sys.objects O, sys.sql_modules M WHERE M.object_id = O.object_id AND O.type = 'P' "
                     "AND M.definition NOT LIKE '%UPDATE %' AND M.definition NOT LIKE '%DELETE %' "
                     "AND M.definition NOT LIKE '%INSERT INTO [A-Z]%' ORDER BY O.name")) {
        std::string arguments;
        for (const auto& key : client.rows("SELECT C.name, T.name FROM syscolumns C, systypes T "
                                           "WHERE C.id = OBJECT_ID('" +
                                           procedure[0] + "') AND T.xusertype = C.xusertype AND C.length IN (4, 8)"))
            if (isKey(key[0]))
                arguments +=
                    (arguments.empty() ? "" : ", ") + key[0] + " = " + (key[1].ends_with("char") ? keyNamed(key[0] + procedure[0]) : "1");
        client.rows("BEGIN TRANSACTION");
        try {
            tell(client, procedure[0], listed(client, procedure[0], arguments));
        } catch (const engine::Error&) { // it wants more than that
        }
        client.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
    }
    for (const auto& view :
         client.rows("SELECT name FROM sysobjects WHERE type = 'V' AND name NOT IN ('WorkingDay', 'WorkAnniversary') ORDER BY name"))
        tell(owner, view[0], owner.rows("SELECT TOP 1 * FROM [" + view[0] + ']'));
    std::set<std::string> told;
    for (const auto& [values, names] : readers) told.insert(names + ": " + values + '\n');
    EXPECT_EQ(std::accumulate(told.begin(), told.end(), std::string()), unwrapped(testFileContent("schema/values.txt").toStdString()));
}
