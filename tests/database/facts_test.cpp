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
