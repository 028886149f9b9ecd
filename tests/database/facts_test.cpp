#include "core/screen_table.h"
#include "database/code_texts.h"
#include "database/record_facts.h"
#include "database/screen_rows.h"

#include <gtest/gtest.h>

#include "support/print_text.h"
#include "support/test_database.h"

namespace {

class Facts : public testing::Test {
protected:
    Facts() { db1.DSNConnect(QString::fromStdString(server.source()), "demo", "demo"); }
    ~Facts() override { db1.SetActive(false); }

    TestDatabase server;
};

} // namespace

TEST_F(Facts, AreAskedInWordsThatTheSchemaKnows) {
    for (const char* context : {"EM", "CBP", "DV", "CT", "OM", "OA"}) EXPECT_TRUE(CheckBranchSecurity(context, "x"));
    EXPECT_FALSE(EmployeeHasPayrollHistory("x") || AnyBillingDataForCust("x"));
    EXPECT_EQ(PRTaxGroupKeyFromBranchID("x"), "");
    EXPECT_EQ(WCCodeDescription("x", "x"), "");
    EXPECT_EQ(GetCodeDescription("TX", "CodeGeoState"), "Texas");
    ReadScreenIDs();
    EXPECT_TRUE(ScreenInfo.Find("AA01"));
}

// BOB works in Schaumburg. The first record of each pair belongs to another branch.
TEST(BranchFacts, AreOpenToTheirBranch) {
    TestDatabase agency(TestDatabase::Content::Demo);
    db1.DSNConnect(QString::fromStdString(agency.source()), "sa", "demo");
    db1.Execute("EXECUTE QORConfigWriteString 'Security\\BranchFilter', 'USER'");
    const QString profile = db1.ExecuteCommand("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE "
                                               "dbo.IsHidden('CUSTOMERBILLINGPROFILE', 'BOB', BillingProfileKey) <> 1");
    db1.DSNConnect(QString::fromStdString(agency.source()), "BOB", "demo");
    const std::tuple<const char*, const char*, QString> cases[] = {
        {"EM", "00000001", "00000002"}, {"DV", "00000001", "00000014"}, {"CT", "00000001", "00000026"}, {"OM", "00000002", "00000007"},
        {"OC", "00000002", "00000007"}, {"OA", "00000001", "00000053"}, {"CBP", "00000001", profile}};
    for (const auto& [kind, other, own] : cases) {
        EXPECT_TRUE(IsOfAnotherBranch(kind, other)) << kind;
        EXPECT_FALSE(IsOfAnotherBranch(kind, own)) << kind;
    }
    db1.SetActive(false);
}
