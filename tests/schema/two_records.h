#pragma once

#include "every_list.h"
#include "support/files.h"

#include <algorithm>
#include <set>

// Two records of each kind, whose columns hold their own names, so that whatever stands in the wrong place is noticed. A third employee,
// customer, division, contact, order and vendor has what belongs to him alone: he can be deleted.

inline std::string lower(std::string text) {
    for (char& letter : text) letter = char(std::tolower(letter));
    return text;
}

inline bool isKey(const std::string& name) { return lower(name).ends_with("key") || lower(name).ends_with("id"); }

// The record that a column or parameter names first.
inline std::string keyNamed(const std::string& name, int number) {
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
    return std::string("'") + first.second + "000000" + std::to_string(number) + "'";
}

// "Em.Phone" in EmployeeMaster, "Em2.Phone" in its second row, or a number or day that no other column of the table has. Short texts
// and marks keep their defaults.
inline std::string ownValue(const std::string& table, const std::string& name, const std::string& type, std::size_t length,
                            const std::string& place, int number) {
    const auto names = [&](const char* word) { return lower(name).find(word) != std::string::npos; };
    if (names("end_actual") || names("checknumber") || names("void") || names("person_id") || names("sortpriority")) return "";
    if (type.find("date") != std::string::npos)
        return "DATEADD(day, " + place + (names("end") || names("expir") || names("due") ? ", '2079-01-0" : ", '2021-01-0") +
               std::to_string(number) + "')";
    if (isKey(name) && length == 8 && type.ends_with("char")) return keyNamed(name, number);
    if (type.ends_with("char")) {
        const std::string whose = length > 7 ? table.substr(0, 2) + (number == 1 ? "." : "2.") : number == 1 ? "" : "2";
        return length > 3 ? '\'' + whose + name.substr(name.size() - std::min(name.size(), length - whose.size())) + '\'' : "";
    }
    if (type == "tinyint" || (isKey(name) && type.ends_with("int"))) return std::to_string(number);
    return type == "bit" || type.ends_with("binary") ? "" : number == 1 ? place : place + " + 100";
}

inline void fillEveryTable(Client& client) {
    std::map<std::string, std::string> codes;
    for (const auto& use : client.rows("SELECT TableName + '.' + ColumnName, C.name, CodeTable FROM CodeUse, syscolumns C "
                                       "WHERE C.id = OBJECT_ID(CodeTable) AND C.colid = 1"))
        codes[use[0]] = "(SELECT MIN(" + use[1] + ") FROM " + use[2] + " WHERE " + use[1] + " > '')";
    std::map<std::pair<std::string, int>, std::pair<std::string, std::string>> rows;
    std::set<std::string> thirds;
    for (const auto& column : client.rows("SELECT O.name, C.name, T.name, C.length, C.colid FROM sysobjects O, syscolumns C, systypes T "
                                          "WHERE O.type = 'U' AND C.id = O.id AND T.xusertype = C.xusertype "
                                          "AND COLUMNPROPERTY(C.id, C.name, 'IsIdentity') = 0"))
        for (int number = 1; number <= 3; ++number) {
            const auto code = codes.find(column[0] + '.' + column[1]);
            std::string own = ownValue(column[0], column[1], column[2], std::stoul(column[3]), column[4], number);
            if (number == 3 && column[4] == "1" && own.ends_with("0000003'") && std::string("ACDETOV").find(own[1]) != std::string::npos)
                thirds.insert(column[0]);
            else if (number == 3 && isKey(column[1])) // an assignment keeps its order and employee from being deleted
                own = ownValue(column[0], column[1], column[2], std::stoul(column[3]), column[4], column[0] == "OrderAssignment" ? 2 : 1);
            if (own.empty() && (code == codes.end() || lower(column[1]).starts_with("end_actual"))) continue; // all work goes on
            auto& [names, values] = rows[{column[0], number}];
            names += (names.empty() ? "[" : ", [") + column[1] + ']';
            values += (values.empty() ? "" : ", ") + (code == codes.end() ? own : code->second);
        }
    std::erase_if(rows, [&](const auto& row) { return row.first.second == 3 && !thirds.contains(row.first.first); });
    std::erase_if(rows, [&](const auto& row) { return client.value("SELECT COUNT(*) FROM [" + row.first.first + "]") != "0"; });
    for (std::size_t left = rows.size() + 1; rows.size() < left;) { // those that others refer to come first
        left = rows.size();
        std::erase_if(rows, [&](const auto& row) {
            try {
                client.rows("INSERT INTO [" + row.first.first + "] (" + row.second.first + ") VALUES (" + row.second.second + ')');
                return true;
            } catch (const engine::Error&) {
                return false;
            }
        });
    }
    client.rows(testFileContent("schema/two_records.sql").toStdString());
}
