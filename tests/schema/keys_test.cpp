/*
 * Calls the procedures found in the catalogue with a key that belongs to no record, and checks
 * that such a call shows no rows and leaves the tables' old rows as they were. parametersOf turns
 * the catalogue's description of a procedure into ready SQL literals, an unknown and a known one
 * for each parameter. Both tests then make one key unknown at a time while the other keys stay
 * known. The first looks at what each call returns, the second compares the tables before and
 * after the whole run.
 */
#include "every_list.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <set>

namespace {

struct Parameter {
    std::string name, unknown, known;
    bool isKey, isText, isDate;
};

// The values are SQL literals, quotes included, because callers paste them into the text of
// EXECUTE. The order by colid matters too: the second test passes its arguments by position.
std::vector<Parameter> parametersOf(Client& client, const std::string& procedure) {
    std::vector<Parameter> all;
    for (const auto& row : client.rows("SELECT C.name, T.name FROM syscolumns C INNER JOIN systypes T ON T.xusertype = C.xusertype "
                                       "WHERE C.id = OBJECT_ID('" +
                                       procedure + "') ORDER BY C.colid")) {
        const bool isText = row[1].ends_with("char");
        const auto names = [&](const char* record) { return row[0].find(record) != std::string::npos; };
        // The first match decides: a number gets 1, then @Branch_ID gets 'SCH', @User_ID gets
        // 'BOB', and other text, such as @Employee_ID, gets '00000001'.
        all.push_back({.name = row[0],
                       .unknown = isText ? "'99999999'" : "99999999",
                       .known = !isText           ? "1"
                                : names("Branch") ? "'SCH'"
                                : names("User_")  ? "'BOB'"
                                                  : "'00000001'",
                       .isKey = row[0].ends_with("ID") || row[0].ends_with("_id") || row[0].ends_with("Key"),
                       .isText = isText,
                       .isDate = row[1].find("date") != std::string::npos});
    }
    return all;
}

} // namespace

// Whoever asks for one record gets nothing of others: here one of the keys is nobody's. New lists and procedures are found in the
// catalogue.
TEST(Keys, OfNobodyShowNothing) {
    // These lists show rows even for an unknown key, so they are left out.
    const std::set<std::string> tellMore{
        "GRID_AllTimecards",         "GRID_CUSTOMQUERIES", "GRID_LIST_CONTACT",  "GRID_LIST_CONTACTEVENT",   "GRID_LOOKUP_SPECIALTY",
        "GRID_PERFORMANCE_SNAPSHOT", "GRID_ROLE_SECURITY", "GRID_USER_SECURITY", "GRID_vwCustomerOrderPast", "GRID_vwZentraMATCH"};
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    for (const auto& list : client.rows("SELECT O.name FROM SYSOBJECTS O INNER JOIN SYSCOLUMNS C ON C.id = O.id AND C.colid = 1 "
                                        "WHERE O.type = 'P' AND C.name = '@SortOrder'")) {
        if (tellMore.contains(list[0])) continue;
        const std::vector<Parameter> parameters = parametersOf(client, list[0]);
        for (const Parameter& nobody : parameters) {
            if (!nobody.isKey) continue;
            std::string arguments;
            // Only keys are named here; listed adds whatever else the procedure insists on. With
            // two keys this makes two calls: unknown and known, then known and unknown.
            for (const Parameter& one : parameters)
                if (one.isKey)
                    arguments += (arguments.empty() ? "" : ", ") + one.name + " = " + (&one == &nobody ? one.unknown : one.known);
            EXPECT_EQ(listed(client, list[0], arguments).size(), 0u) << list[0] << ' ' << arguments;
        }
    }
}

// All calls run against the same database and the tables are compared once at the end, so a
// failure names the table but not the procedure that changed it.
TEST(Keys, OfNobodyChangeNothing) {
    const std::set<std::string> changeMore{
        "ATTACHMENT_INSERT", "HISTORY_INSERT", "PR_NUMBER_CHECKS", "QORAIM_CARD_WRITE", "QORZS_ADDUPDATE_ZENTRASEARCH_LIBRARY",
        "QORSharedKey"};
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "");
    const auto tables = client.rows("SELECT name FROM SYSOBJECTS WHERE type = 'U' AND name NOT IN ('KeySequence', 'CodeGeoLocation')");
    const auto everything = [&] {
        std::map<std::string, Rows> all;
        // Sorted because set_difference below needs both sides in order, and a SELECT without
        // ORDER BY promises none.
        for (const auto& table : tables) std::ranges::sort(all[table[0]] = client.rows("SELECT * FROM [" + table[0] + "]"));
        return all;
    };
    const auto before = everything();
    for (const auto& procedure : client.rows("SELECT O.name FROM sys.objects O INNER JOIN sys.sql_modules M ON M.object_id = O.object_id "
                                             "WHERE O.type = 'P' AND (M.definition LIKE '%UPDATE %' OR M.definition LIKE '%DELETE %')")) {
        if (changeMore.contains(procedure[0])) continue;
        const std::vector<Parameter> parameters = parametersOf(client, procedure[0]);
        // Numbers that aren't keys are often switches, so each unknown key is tried with them at 0
        // and at 1.
        for (const Parameter& nobody : parameters)
            for (const char* number : {"0", "1"}) {
                if (!nobody.isKey) continue;
                std::string arguments;
                // The order of these choices counts: a text key must get its known value, not the
                // '1' of other texts.
                for (const Parameter& one : parameters)
                    arguments += (arguments.empty() ? " " : ", ") + (&one == &nobody ? one.unknown
                                                                     : one.isKey     ? one.known
                                                                     : one.isDate    ? "'01/05/2027'"
                                                                     : one.isText    ? "'1'"
                                                                                     : number);
                try {
                    client.rows("EXECUTE " + procedure[0] + arguments);
                } catch (const engine::Error&) { // it says that there is no such record
                }
                // A call that failed halfway may leave its transaction open, and later calls would
                // then run inside it. The condition is needed because a rollback without a
                // transaction is an error itself.
                client.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
            }
    }
    for (const auto& [table, after] : everything()) {
        Rows gone;
        // Finds rows that were there before and aren't now, whether changed or deleted. Added rows
        // don't count.
        std::ranges::set_difference(before.at(table), after, std::back_inserter(gone));
        // gone[0][0] is read only when the expectation fails, so there is a first row by then.
        EXPECT_TRUE(gone.empty()) << gone.size() << " rows of " << table << " aren't as they were, such as " << gone[0][0];
    }
}
