#include "client.h"

#include <gtest/gtest.h>

#include <fstream>

// The agency's own rules, and everything that its screens want to show: see agency.sql.
TEST(Demo, IsALivingAgency) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    std::ifstream rules(AGENCY_RULES);
    std::string faults, text, line;
    while (std::getline(rules, line)) {
        if (line != "GO") {
            text += line + '\n';
            continue;
        }
        const auto rows = client.rows(text);
        text.clear();
        if (client.columns.size() != 4) continue; // only the last statement answers
        for (const auto& row : rows) faults += row[0] + ": " + row[1] + ", " + row[2] + " times, such as " + row[3] + '\n';
    }
    ASSERT_EQ(client.columns.size(), 4u);
    EXPECT_EQ(faults, "");
}
