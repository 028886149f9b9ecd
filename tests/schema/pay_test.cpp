#include "client.h"

#include <gtest/gtest.h>

namespace {

// Makes a batch with one slip, whose line is told as the client does: code, units, rate and amount of both sides, and of a vendor.
std::string typed(const std::string& line, const std::string& week = "2026-12-27") {
    return "EXEC QORAIM_BatchMaintain 0, '2026-12-28', 'Week', 'T', '0', '0', '2026-12-27', 0, 'demo', NULL "
           "DECLARE @Batch int SELECT @Batch = MAX(BatchKey) FROM AIM_Batch EXEC QORAIM_CARD_WRITE 'TEMP', -1, 0, @Batch, NULL, '" +
           week + "', NULL, 5, 1, 'A0000001', " + line + ' ';
}
const std::string hours = typed("'REG', 40, 15, 0, 40, 22.5, 0"),
                  approve = "UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' WHERE PayrollStatus = '7' ",
                  transfer = "EXEC QORAIM_DEBUG2 ",
                  paidBefore = hours + "UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' " + transfer,
                  atVendor = "INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co') "
                             "UPDATE OrderAssignment SET VendorKey = 'V0000001', RateRGVendor = 21.37 ";

struct Case {
    const char* name;
    std::string before, slip, approved; // statements: what is so, the slip, what happens between approval and transfer
    const char *told, *came;            // by the proof or a refusal; status, checks, invoices and what vendors get
};
void PrintTo(const Case& each, std::ostream* out) { *out << each.name; }

// Ann has 15 an hour, for which Acme pays 22.50. 6.2, 1.45 and 4.95 % are held back, and 10 % of what is above 250.
const Case cases[] = {
    {"AsAgreed", "", hours, "", "", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"WithheldIsWhatIsLeft", "UPDATE EmployeePRMaster SET FedAdditionalWith = 60", typed("'REG', 2, 15, 0, 2, 22.5, 0"), "",
     "Ann Smith earns 30.00, but 60.00 are to be deducted or withheld: the rest is not carried over",
     "9/9; -: 30.00 - 1.49 IL = 0.00; 45.00"},
    {"WithheldAfterTaxes",
     "INSERT INTO EmployeePRState (Employee_ID, StateCode, AdditionalAmount) VALUES ('E0000001', 'IL', 580) UPDATE EmployeePRMaster SET "
     "FedAdditionalWith = 400",
     hours, "", "Ann Smith earns 600.00, but 980.00 are to be deducted or withheld: the rest is not carried over",
     "9/9; -: 600.00 - 119.10 IL = 0.00; 900.00"},
    {"NothingAddedToTheCheck", "UPDATE EmployeePRMaster SET FedAdditionalWith = -60", hours, "", "",
     "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"ExpensesNotBilled", "", typed("'EXP', 1, 120, 0, 1, 0, 0"), "", "EXP: 120.00 is paid, but not billed",
     "9/9; 10001: 120.00 - 0.00 IL = 120.00; uninsured; unbilled"},
    {"TaxesOfNewPlaces",
     "INSERT INTO CodePRLocal (Code, Description) VALUES ('AUR', 'Aurora') INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, "
     "IsAutomatic) "
     "VALUES ('E0000001', 'AUR', 1) INSERT INTO CodePRState (Code, Description, Withholding) VALUES ('PR', 'Puerto Rico', 10) "
     "UPDATE OrderAssignment SET EmployeeTaxState = 'PR'",
     hours, "", "", "9/9; 10001: 600.00 - 60.00 IL = 453.10; 900.00"},
    {"WithTwoExemptions", "UPDATE EmployeePRMaster SET FedExemptions = 2", hours, "", "", "9/9; 10001: 600.00 - 29.70 IL = 505.40; 900.00"},
    {"TaxesOfFormerPlaces",
     "INSERT INTO CodePRLocal (Code, Description) VALUES ('AUR', 'Aurora') INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, "
     "IsAutomatic, "
     "Inactive) VALUES ('E0000001', 'AUR', 1, 1)",
     hours, "", "", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"PayrollGone", "", hours, "DELETE FROM EmployeePRMaster", "This payroll record is needed: its owner has hours that are not paid yet.",
     "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"CompanyGone", "", hours, "UPDATE CFG_BranchProfile SET PRTaxGroupKey = '?' + PRTaxGroupKey",
     "Branch CHI has no company that pays: new_office.sql among the scripts of the database registers it with its account; then save the "
     "branch again",
     "8/8; unpaid; unbilled"},
    {"AccountGone", "", hours, "UPDATE GL_CHECKBOOK SET ACH_ActivateDD = 0",
     "Branch CHI has no company that pays: new_office.sql among the scripts of the database registers it with its account; then save the "
     "branch again",
     "8/8; unpaid; unbilled"},
    {"BillingProfileGone", "", hours, "UPDATE OrderMaster SET BillingProfileKey = NULL", "Order O0000001 has no billing profile",
     "8/8; unpaid; unbilled"},
    {"OneCauseOfTwoErrors", "UPDATE OrderMaster SET BillingProfileKey = NULL",
     hours + "EXEC QORAIM_CARD_WRITE 'TEMP', -1, 0, @Batch, NULL, '2026-12-20', NULL, 5, 1, 'A0000001', 'REG', 40, 15, 0, 40, 22.5, 0 ", "",
     "Order O0000001 has no billing profile (2 slips)", "8/8; unpaid; unbilled"},
    {"UnknownToTheService", "UPDATE QORSysConfig SET ValueString = 'ADP' WHERE ConfigKey = 'Accounting\\PayrollType'", hours, "",
     "The payroll service does not know Ann Smith", "8/8; unpaid; unbilled"},
    {"DeductionAtTheService",
     "UPDATE QORSysConfig SET ValueString = 'ADP' WHERE ConfigKey = 'Accounting\\PayrollType' UPDATE EmployeePRMaster SET ADPIsActive = 1, "
     "ADPCompanyCode = 'CAL'",
     hours + "INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (@Batch, 'E0000001', "
             "'ADVANCE', '3', 50)",
     "", "Ann Smith has a deduction (ADVANCE), which the payroll service is not told", "1/9; unpaid; 900.00"},
    {"DeductionGivenBack", "",
     hours + "INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (@Batch, 'E0000001', "
             "'ADVANCE', '3', -50)",
     "", "Ann Smith has a deduction (ADVANCE), which is below zero and adds to the pay", "9/9; 10001: 600.00 - 29.70 IL = 539.40; 900.00"},
    {"TaxStateGone", "UPDATE OrderAssignment SET EmployeeTaxState = 'MI'", hours, "DELETE FROM CodePRState WHERE Code = 'MI'",
     "\"MI\" is still used by 1 assignment.", "9/9; 10001: 600.00 - 25.50 IL = 493.60; 900.00"},
    {"PaymentTermsGone", "UPDATE CustomerBillingProfile SET CreditTerms = 'NET30'", hours,
     "DELETE FROM CodeRMPaymentTerms WHERE Code = 'NET30'", "\"NET30\" is still used by 1 billing profile.",
     "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"CompensationRateGone", "INSERT INTO WCRate (WCPolicyKey, WCCode) VALUES ('IL', '1') UPDATE OrderMaster SET WCCode = '1'", hours,
     "DELETE FROM WCRate WHERE WCCode = '1'", "\"IL*1\" is still used by 1 order.", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"WeekAhead", "", typed("'REG', 40, 15, 0, 40, 22.5, 0", "2027-01-04"), "",
     "The week ending 01/04/2027 lies ahead of the batch, which is invoiced on 12/28/2026",
     "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"NumberedByHand",
     "INSERT INTO BATCH (BatchKey, BatchType) VALUES (900, 'PRM') "
     "INSERT INTO PRHist (EmployeeKey, BatchKey, CheckbookKey, CheckNumber, VoidDateTime) SELECT 'E0000001', 900, CheckbookKey, "
     "'000000000020001', '2026-12-28' FROM GL_CHECKBOOK "
     "UNION ALL SELECT 'E0000001', 900, CheckbookKey, '000000000010001', '2026-12-28' FROM GL_CHECKBOOK",
     hours, "", "", "9/9; 10002: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"EnteredTwice", paidBefore, hours, "",
     "80.00 regular hours in the week, over all assignments; Slip 1 in batch 1 is for the same assignment and week",
     "9/9; 10001: 600.00 - 29.70 IL = 489.40, 10002: 600.00 - 29.70 IL = 489.40; 900.00, 900.00"},
    {"HolidayBesideAWeek", "",
     hours + "DECLARE @Slip int SELECT @Slip = MAX(TimecardKey) FROM AIM_Timecard EXEC QORAIM_CARD_WRITE 'TEMP', @Slip, 0, @Batch, NULL, "
             "'2026-12-27', NULL, 5, 1, 'A0000001', 'HOL', 8, 15, 0, 8, 22.5, 0",
     "", "", "9/9; 10001: 720.00 - 35.64 IL = 582.28; 1080.00"},
    {"AllThatHeEarnsDeducted", "",
     hours + "INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (@Batch, 'E0000001', "
             "'ADVANCE', '3', 600)",
     "", "", "9/9; -: 600.00 - 29.70 IL = 0.00; 900.00"},
    {"AfterAVoid", paidBefore + "DECLARE @Today datetime = CONVERT(date, GETDATE()) EXEC GL_CHECK_VOID 1, @Today, 'Wrong rate', 0, 1",
     hours, "", "", "9/9; 10002: 600.00 - 29.70 IL = 489.40; -900.00, 900.00, 900.00"},
    {"FeeAboveTheCheck",
     typed("'REG', 2, 15, 0, 2, 22.5, 0", "2026-12-20") + "UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' " + transfer +
         "DECLARE @Today datetime = CONVERT(date, GETDATE()) EXEC GL_CHECK_VOID 1, @Today, 'Lost', 1, 0, NULL, 50, 'CHI'",
     hours, "", "", "9/9; 10002: 30.00 - 1.49 IL = 0.00, 10003: 600.00 - 29.70 IL = 489.40; 45.00, 900.00"},
    {"RateCorrected", "", hours + "UPDATE OrderAssignment SET RateRGBill = 22.51", "",
     "REG has the rates 15.00 and 22.50, its assignment 15.00 and 22.51", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"RateCorrectedAfterAnImport", "",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 40, '2026-12-27') "
     "EXEC IMPORT_IIF_BATCHES NULL UPDATE OrderAssignment SET RateRGPay = 16",
     "", "REG has the rates 15.00 and 22.50, its assignment 16.00 and 22.50", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 900.00"},
    {"RateOfTheFile", "",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride) VALUES ('A0000001', 'REG', 40, '2026-12-27', "
     "10) "
     "EXEC IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; 10001: 400.00 - 19.80 IL = 334.60; 900.00"},
    {"HalfCentOfAFile", "",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride, BillRateOverride) VALUES ('A0000001', 'REG', "
     "40, "
     "'2026-12-27', 15.495, 22.495) EXEC IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; 10001: 620.00 - 30.69 IL = 504.88; 900.00"},
    {"HealthCareFeeOfAFile", "UPDATE OrderAssignment SET ACAFee_Amount = 2, ACAFee_IsPercentOrAmount = 'P'",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 40, '2026-12-27') EXEC "
     "IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 918.00"},
    {"HealthCareFeeTakenBack", "UPDATE OrderAssignment SET ACAFee_Amount = 2, ACAFee_IsPercentOrAmount = 'P'",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', -8, '2026-12-27') EXEC "
     "IMPORT_IIF_BATCHES NULL",
     "", "REG: 8.00 hours more are taken back than the week had; The slip is below zero: -120.00 to pay, -183.60 to bill",
     "9/9; unpaid; -183.60"},
    {"TakenBackAfterARaise",
     "UPDATE OrderAssignment SET RateRGPay = 14, RateRGBill = 21 " + typed("'REG', 40, 14, 0, 40, 21, 0") +
         "UPDATE AIM_Batch SET PayrollStatus = '1', BillingStatus = '1' " + transfer +
         "UPDATE OrderAssignment SET RateRGPay = 15, RateRGBill = 22.5",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', -8, '2026-12-27') EXEC "
     "IMPORT_IIF_BATCHES NULL",
     "", "Slip 1 in batch 1 is for the same assignment and week; The slip is below zero: -112.00 to pay, -168.00 to bill",
     "9/9; 10001: 560.00 - 27.72 IL = 458.44; -168.00, 840.00"},
    {"TrainingDayBilledByItsFile", "",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, PayRateOverride, BillRateOverride) VALUES ('A0000001', 'TRN', "
     "8, '2026-12-27', 15, 20) EXEC IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; 10001: 120.00 - 5.94 IL = 104.88; 160.00"},
    {"TrainingDayOfAFile",
     "INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, RatePay, RateBill) VALUES ('A0000001', 'O0000001', 'TRN', 15, "
     "22.5)",
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 32, '2026-12-27'), ('A0000001', "
     "'TRN', 8, '2026-12-27') EXEC IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; 10001: 600.00 - 29.70 IL = 489.40; 720.00"},
    {"OfAVendor", atVendor, typed("'REG', 7.33, 21.37, 0, 7.33, 22.5, 0, 'V0000001', 7.33, 21.37, 0"), "", "",
     "9/9; unpaid; 164.93; 156.64 to vendors"},
    {"OfAVendorForTooLong", atVendor, typed("'REG', 170, 21.37, 0, 170, 22.5, 0, 'V0000001', 170, 21.37, 0"), "",
     "170.00 regular hours in the week, over all assignments; A week does not have 170.00 hours",
     "9/9; unpaid; 3825.00; 3632.90 to vendors"},
    {"OfAVendorDayAndNight", atVendor, typed("'REG', 168, 21.37, 0, 168, 22.5, 0, 'V0000001', 168, 21.37, 0"), "",
     "168.00 regular hours in the week, over all assignments", "9/9; unpaid; 3780.00; 3590.16 to vendors"},
    {"BegunOnTheNextDay", "UPDATE OrderAssignment SET Start_DateTime = '2026-12-28'", typed("'REG', 8, 15, 0, 8, 22.5, 0"), "",
     "The assignment begins on 12/28/2026", "9/9; 10001: 120.00 - 5.94 IL = 104.88; 180.00"},
    {"BegunOnTheLastDay", "UPDATE OrderAssignment SET Start_DateTime = '2026-12-27 08:00'", typed("'REG', 8, 15, 0, 8, 22.5, 0"), "", "",
     "9/9; 10001: 120.00 - 5.94 IL = 104.88; 180.00"},
    {"OfAVendorImported", atVendor,
     "INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES ('A0000001', 'REG', 7.33, '2026-12-27') EXEC "
     "IMPORT_IIF_BATCHES NULL",
     "", "", "9/9; unpaid; 164.93; 156.64 to vendors"},
};

class Pay : public testing::TestWithParam<Case> {
protected:
    Pay() {
        hireAnn(client);
        client.rows("UPDATE OrderAssignment SET Start_DateTime = '2026-01-05' "
                    "INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'MAIL')");
    }

    std::string refusal(const std::string& statements) {
        try {
            client.rows(statements);
        } catch (const engine::Error& error) {
            return error.what();
        }
        return {};
    }

    const TestDatabase seed;
    Client client{seed.file()};
};

} // namespace

INSTANTIATE_TEST_SUITE_P(, Pay, testing::ValuesIn(cases), [](const auto& each) { return each.param.name; });

TEST_P(Pay, IsToldRefusedOrRightToTheCent) {
    const Case& now = GetParam();
    client.rows(now.before);
    client.rows(now.slip);
    client.rows("DECLARE @Batch int SELECT @Batch = MAX(BatchKey) FROM AIM_Batch EXEC QORAIM_BatchProof @Batch " + approve);
    const std::string refused = refusal(now.approved);
    client.rows(transfer);
    EXPECT_EQ(refused + client.value("SELECT ISNULL(STRING_AGG(Message, '; ') WITHIN GROUP (ORDER BY Message), '') FROM AID_BatchError"),
              now.told);
    EXPECT_EQ(client.value(R"(
        SELECT PayrollStatus + '/' + BillingStatus
               + ISNULL((SELECT '; ' + STRING_AGG(ISNULL(CONVERT(varchar(15), CONVERT(bigint, CheckNumber)), '-') + ': ' + CONVERT(varchar(12), Gross) + ' - ' + CONVERT(varchar(12), TaxState) + ' IL = ' + CONVERT(varchar(12), CheckAmount), ', ')
                                         WITHIN GROUP (ORDER BY PRHistoryKey) FROM PRHist WHERE VoidDateTime IS NULL), '; unpaid')
               + CASE WHEN EXISTS (SELECT * FROM PRHist CHK WHERE Gross > 0 AND NOT EXISTS (SELECT * FROM PRHistDed DED WHERE DED.PRHistoryKey = CHK.PRHistoryKey AND DeductionKey = 'FUTA')) THEN '; uninsured' ELSE '' END
               + ISNULL((SELECT '; ' + STRING_AGG(CONVERT(varchar(12), Amount), ', ') WITHIN GROUP (ORDER BY DocumentKey) FROM AR_DOCUMENT), '; unbilled')
               + ISNULL((SELECT '; ' + CONVERT(varchar(12), SUM(VendorAmount)) + ' to vendors' FROM AIM_TimecardLine HAVING SUM(VendorAmount) <> 0), '')
        FROM AIM_Batch WHERE BatchKey = (SELECT MAX(BatchKey) FROM AIM_Batch))"),
              now.came);
}

// A file may name any day of the week.
TEST(ImportedHours, BelongToTheWeekThatEndsAsTheOfficeWants) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const std::string last =
        client.value("SELECT CONVERT(varchar(5), ValueString) FROM QORSysConfig WHERE ConfigKey = 'TimecardManager\\DayWeekending'");
    for (const char* day : {"21", "24", "27"})
        client.rows(std::string("DELETE FROM IMPORT_IIF INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES "
                                "('A0000001', 'REG', 8, '2026-12-") +
                    day + "') EXEC IMPORT_IIF_BATCHES NULL");
    EXPECT_EQ(client.rows("SELECT DISTINCT DATEPART(weekday, LastWeekEnding) FROM AIM_Batch"),
              (std::vector<std::vector<std::string>>{{last}}));
}

TEST(Checks, AreSharedByBranchesToTheCent) {
    const TestDatabase seed;
    Client client(seed.file(), "");
    client.rows(
        "INSERT INTO PRHist (EmployeeKey) VALUES ('E0000001') "
        "INSERT INTO PRHistEarn (PRHistoryKey, LineKey, Amount, BranchKey) VALUES (1, 1, 10, 'CHI'), (1, 2, 10, 'MKE'), (1, 3, 10, 'SCH') "
        "INSERT INTO PRHistDed (PRHistoryKey, LineKey, DeductionKey, Responsible, Amount) VALUES (1, 1, 'ADVANCE', 'E', 10) "
        "EXEC PR_TOTAL_CHECKS 1");
    EXPECT_EQ(client.rows("SELECT Branch, CONVERT(varchar(12), Amount) FROM PRHistNet ORDER BY Branch"),
              (std::vector<std::vector<std::string>>{{"CHI", "6.66"}, {"MKE", "6.67"}, {"SCH", "6.67"}}));
}

// Each slip differs from the first in one thing. The sums tell which of them are on one invoice.
TEST(Invoices, BreakWhereTheirProfileWantsIt) {
    const TestDatabase seed;
    Client client(seed.file(), "");
    hireAnn(client);
    client.rows(R"(
        INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, InvoiceDate) VALUES (1, 'T', '1', '1', '2026-12-28')
        INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey, WeekEnding, PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data)
        VALUES (1, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'A', 'A'), (2, 1, 'A0000001', 'E1', '2026-12-27', 'B', 'A', 'A', 'A'),
               (4, 1, 'A0000001', 'E1', '2026-12-20', 'A', 'A', 'A', 'A'), (8, 1, 'A0000001', 'E2', '2026-12-27', 'A', 'A', 'A', 'A'),
               (16, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'B', 'A', 'A'), (32, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'B', 'A'),
               (64, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'A', 'B')
        INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillAmount) SELECT TimecardKey, 'REG', TimecardKey FROM AIM_Timecard)");
    for (const auto& [broken, invoices] : {std::pair{"InvoiceIsSeparateWE = 0", "127"},
                                           {"PurchaseOrderBreak = 1", "2, 125"},
                                           {"InvoiceIsSeparateWE = 1", "4, 123"},
                                           {"InvoiceIsOneTemp = 1", "8, 119"},
                                           {"InvoiceField01Break = 1", "16, 111"},
                                           {"InvoiceField02Break = 1", "32, 95"},
                                           {"InvoiceField03Break = 1", "63, 64"}}) {
        client.rows(std::string("BEGIN TRANSACTION UPDATE CustomerBillingProfile SET ") + broken + " EXEC BACKOFFICE_INVOICE 1");
        EXPECT_EQ(client.value("SELECT STRING_AGG(CONVERT(int, Amount), ', ') WITHIN GROUP (ORDER BY Amount) FROM AR_DOCUMENT"), invoices)
            << broken;
        client.rows("ROLLBACK TRANSACTION");
    }
}

// 1 is not due yet, 2 since yesterday, 4 for 30 days, 8 for 31 and so on: the sum of a column names its documents.
TEST(Invoices, AgeByTheDay) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    client.rows(R"(
        INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount)
        SELECT 'IVC' + CONVERT(varchar(7), 1000000 + Days), 'B0000001', GETDATE(), DATEADD(day, -Days, CONVERT(date, GETDATE())), Amount
        FROM (VALUES (0, 1), (1, 2), (30, 4), (31, 8), (60, 16), (61, 32), (90, 64), (91, 128), (120, 256), (121, 512), (180, 1024), (181, 2048)) AGE (Days, Amount))");
    EXPECT_EQ(client.rows("SELECT CONVERT(int, AgingBin1), CONVERT(int, AgingBin2), CONVERT(int, AgingBin3), CONVERT(int, AgingBin4), "
                          "CONVERT(int, AgingBin5), CONVERT(int, AgingBin6), "
                          "CONVERT(int, AgingBin7) FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER"),
              (std::vector<std::vector<std::string>>{{"1", "6", "24", "96", "384", "1536", "2048"}}));
}
