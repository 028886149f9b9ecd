#pragma once

#include "client.h"

#include <map>

// For tests that read all lists there are, new ones too: they are found in the catalogue.

using Rows = std::vector<std::vector<std::string>>;

// What a list is given for a parameter that it insists on.
inline std::string valueFor(const std::string& parameter) {
    static const std::map<std::string, std::string> known{
        {"@SortOrder", "'1'"},       {"@User_ID", "'*'"},      {"@UserID", "'BOB'"},
        {"@Last_Name", "'Foreign'"}, {"@First_Name", "'M'"},   {"@TableName", "'IO_Skill'"},
        {"@ZSListKey", "1"},         {"@TaxGroup", "'(ALL)'"}, {"@GroupName", "'Recruiting'"},
        {"@Branch_ID", "'CHI'"},     {"@WCPolicyKey", "'IL'"}, {"@PrettyName", "'Activity Level'"},
        {"@Search", "'m'"}};
    if (const auto found = known.find(parameter); found != known.end()) return found->second;
    for (const char* first : {"@Start", "@From", "@First", "@Day"})
        if (parameter == first) return "'01/01/2020'";
    for (const char* last : {"@End", "@To", "@Last", "@WeekEnding"})
        if (parameter == last) return "'12/31/2079'";
    return "''";
}

// The list's rows, whatever it wants to know.
inline Rows listed(Client& client, const std::string& list, std::string arguments) {
    while (true) try {
            return client.rows("EXECUTE " + list + ' ' + arguments);
        } catch (const engine::Error& error) {
            const std::string& text = error.message.text;
            const std::size_t at = text.find("expects parameter '");
            if (at == std::string::npos) throw;
            const std::string missing = text.substr(at + 19, text.find('\'', at + 19) - at - 19);
            arguments += (arguments.empty() ? "" : ", ") + missing + " = " + valueFor(missing);
        }
}

// The parameters that want the key of a record.
inline Rows keysOf(Client& client, const std::string& list) {
    return client.rows("SELECT C.name FROM SYSOBJECTS O, SYSCOLUMNS C WHERE O.name = '" + list +
                       "' AND C.id = O.id AND C.length = 8 AND (C.name LIKE '%[_]ID' OR C.name LIKE '%Key')");
}

// Calls `use` with each list that there is and its arguments: the keys of the first records, if it wants any.
template <class Use>
void forEachList(Client& client, int records, Use&& use) {
    for (const auto& list : client.rows("SELECT O.name FROM SYSOBJECTS O INNER JOIN SYSCOLUMNS C ON C.id = O.id AND C.colid = 1 "
                                        "WHERE O.type = 'P' AND C.name = '@SortOrder'")) {
        const Rows keys = keysOf(client, list[0]);
        for (int record = 1; record <= (keys.empty() ? 1 : records); ++record) {
            std::string arguments;
            for (const auto& key : keys)
                arguments +=
                    (arguments.empty() ? "" : ", ") + key[0] + " = '" + (record < 10 ? "0000000" : "000000") + std::to_string(record) + "'";
            use(list[0], arguments);
        }
    }
}
