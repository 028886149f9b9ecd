#include "every_list.h"

#include <gtest/gtest.h>

#include <charconv>
#include <cmath>
#include <regex>
#include <set>

// Whoever asks for some days gets what he would get for each of them, also for the first and the last: the same records, or amounts
// that add up. New lists and reports are found in the catalogue.
TEST(Ranges, HaveTheirFirstAndTheirLastDay) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file(), "sa");
    client.rows("INSERT INTO CFG_UserProfile (User_ID, IsDynamicsControl) VALUES ('sa', 1)");
    constexpr int before = 32, after = 4;
    std::vector<std::string> days;
    for (int day = -before; day <= after; ++day)
        days.push_back("'" + client.value("SELECT CONVERT(varchar(10), DATEADD(day, " + std::to_string(day) + ", GETDATE()), 101)") + "'");
    const std::set<std::string> endBeforeTheLast{"PLANNER_COUNTALL_RANGE"};

    int filled = 0;
    for (const auto& range : client.rows(R"(
             SELECT O.name, A.name, B.name
             FROM SYSOBJECTS O INNER JOIN SYSCOLUMNS A ON A.id = O.id INNER JOIN SYSCOLUMNS B ON B.id = O.id AND B.colid = A.colid + 1
                  INNER JOIN SYSTYPES T ON T.xusertype = A.xusertype AND T.xusertype = B.xusertype
                  INNER JOIN sys.sql_modules M ON M.object_id = O.id
             WHERE O.type = 'P' AND T.name = 'datetime' AND M.definition NOT LIKE '%UPDATE %' AND M.definition NOT LIKE '%INSERT INTO [^#]%')")) {
        std::string more;
        for (const auto& key : keysOf(client, range[0])) more += ", " + key[0] + " = '00000001'";
        if (range[0].find("CHECKDEDUCTIONS") != std::string::npos) more += ", @DeductionKey = 'FIT'";
        struct Answer {
            std::set<Rows::value_type> records;
            double amounts = 0;
        };
        const auto number = [](const std::string& text) { // whatever the desktop's comma is
            double value = 0;
            std::from_chars(text.data(), text.data() + text.size(), value);
            return value;
        };
        const auto ask = [&](int first, int last, Answer& answer) {
            last += endBeforeTheLast.contains(range[0]);
            for (const auto& row : listed(client, range[0], range[1] + " = " + days[first] + ", " + range[2] + " = " + days[last] + more)) {
                Rows::value_type keys;
                static const std::regex amount(R"(\d+\.\d\d+)");
                for (std::size_t i = 0; i < row.size(); ++i) {
                    if (client.columns[i].ends_with(" ID")) keys.push_back(row[i]);
                    for (std::sregex_iterator each(row[i].begin(), row[i].end(), amount), end; each != end; ++each)
                        answer.amounts += number(each->str());
                }
                answer.records.insert(keys.empty() ? row : keys);
            }
        };
        Answer each, whole;
        for (int day = 0; day < before + after; ++day) ask(day, day, each);
        ask(0, before + after - 1, whole);
        filled += !whole.records.empty();
        EXPECT_TRUE(each.records == whole.records || (whole.amounts > 0 && std::abs(each.amounts - whole.amounts) < 0.01))
            << range[0] << ": " << each.records.size() << " for each day, " << whole.records.size() << " for all; " << each.amounts << ", "
            << whole.amounts;
    }
    EXPECT_GT(filled, 10);
}
