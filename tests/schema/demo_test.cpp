#include "agency_rules.h"

// The agency's own rules, and everything that its screens want to show: see agency.sql.
TEST(Demo, IsALivingAgency) {
    const TestDatabase database(TestDatabase::Content::Demo);
    Client client(database.file());
    EXPECT_EQ(brokenRules(client), std::vector<std::string>());
}
