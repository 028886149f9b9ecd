#include "core/messages.h"
#include "core/screen_table.h"
#include "database/billing_codes.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "database/general_ledger.h"
#include "database/record_facts.h"
#include "database/schedule_facts.h"
#include "database/screen_rows.h"

#include <gtest/gtest.h>

#include "support/heard.h"
#include "support/print_text.h"
#include "support/test_database.h"

namespace {

class Facts : public testing::Test {
protected:
    Facts() {
        db1.DSNConnect(QString::fromStdString(server.source()), "demo", "demo");
        branch = db1.ExecuteCommand("SELECT MIN(Branch_ID) FROM CFG_BranchProfile");
    }
    ~Facts() override { db1.SetActive(false); }

    TestDatabase server;
    QString branch;
};

} // namespace

TEST_F(Facts, AreAskedInWordsThatTheSchemaKnows) {
    for (const char* context : {"EM", "CBP", "DV", "CT", "OM", "OA"}) EXPECT_TRUE(CheckBranchSecurity(context, "x"));
    EXPECT_FALSE(EmployeeHasPayrollHistory("x") || EmployeeHasPayrollMaster("x") || AnyBillingDataForDiv("x"));
    EXPECT_EQ(PRTaxGroupKeyFromBranchID("x") + EmployeeNameFromID("x"), "");
    for (const char* search : {"Industry", "SOC", "DOT", "Supplement", "WCCode"}) EXPECT_EQ(GetCodeInfo("?", search), "");
    EXPECT_EQ(GetCodeDescription("TX", "CodeGeoState"), "Texas");
    EXPECT_FALSE(GetFirstLastAdvancedScheduleAssignmentDates("x", "x").first.isValid());
    ReadScreenIDs();
    EXPECT_TRUE(ScreenInfo.Find("AA01"));
    TGLBranchList branches;
    branches.ReadFromDatabase();
    EXPECT_TRUE(branches.BranchByID(branch + " Main Office"));
}

TEST_F(Facts, RatesOfABillingCode) {
    db1.Execute("INSERT INTO JobBillCode (Billing_Code, Billing_Description) VALUES ('LIFT', 'Fork lift')");
    db1.ExecuteWith("INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, "
                    "Bill_Rate_A, Bill_Rate_B, Bill_Rate_C) VALUES ('LIFT', ?, 10, 11, 12.5, 20, 21, 1022)",
                    {branch});
    EXPECT_EQ(GetBillingOfferLabel(branch, "LIFT", true), "Standard Bill :  A = $20.00  B = $21.00  C = $1,022.00\n"
                                                          "Standard Pay :  A = $10.00  B = $11.00  C = $12.50  ( LIFT Fork lift)");
    EXPECT_TRUE(GetBillingCodeAll("LIFT", branch).contains("\n12.50       Pay Rate C (PayGrade C)\n"));
}

TEST_F(Facts, AWeekEndsOnTheDayThatTheOfficeNames) {
    const QDate today = QDate::currentDate();
    for (int day = 1; day <= 7; ++day) { // 1 is Sunday
        StoreSetting(Key::DayWeekending.key, QString::number(day));
        const QDate last = LastDayOfPreviousTimecardWeek();
        EXPECT_EQ(last.dayOfWeek() % 7 + 1, day);
        EXPECT_TRUE(last <= today && last.daysTo(today) < 7) << day;
    }
}

TEST_F(Facts, AStageIsAsProbableAsTheOfficeSays) {
    Heard heard;
    db1.Execute("INSERT INTO CodeOrderPipelineStage (Code, probability_min, probability_max) VALUES ('ZZ', 20, 40)");
    QList<int> wrong;
    for (const int percent : {19, 20, 40, 41})
        if (InvalidPipelineProbability(percent, "ZZ")) wrong += percent;
    EXPECT_EQ(wrong, (QList<int>{19, 41}));
}

TEST_F(Facts, PostingToTheLedgerNeedsItsAccounts) {
    Heard heard;
    db1.Execute("DELETE FROM GL_POSTING_DEFAULT WHERE Posting_ID = 'PR_CASH'");
    const auto post = [] { ExecuteGLBatchPrepare({}, "CHI", "1", BatchImport::Payroll); };
    post(); // the office doesn't want it
    StoreSetting(Key::AutoPostPR.key, "Yes");
    post();
    EXPECT_EQ(heard.texts, QStringList("Error posting to General Ledger: \n\nAn account for payroll is missing."));
}
