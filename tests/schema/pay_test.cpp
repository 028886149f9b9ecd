/*
 * Checks what the database's own procedures compute for pay and billing: the week that imported
 * hours fall in, a check's shares, the split of slips into invoices and the ageing of what
 * customers owe. Each test works on a fresh database and reads the result back from tables or
 * views. Amounts are mostly powers of two, so a sum tells exactly which rows went into it.
 */
#include "client.h"

#include <gtest/gtest.h>

// A file may name any day of the week.
TEST(ImportedHours, BelongToTheWeekThatEndsAsTheOfficeWants) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    const std::string last =
        client.value("SELECT CONVERT(varchar(5), ValueString) FROM QORSysConfig WHERE ConfigKey = 'TimecardManager\\DayWeekending'");
    // A Monday, a Thursday and a Sunday of the same week, each imported on its own after the
    // former rows are cleared.
    for (const char* day : {"21", "24", "27"})
        client.rows(std::string("DELETE FROM IMPORT_IIF INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding) VALUES "
                                "('A0000001', 'REG', 8, '2026-12-") +
                    day + "') EXEC IMPORT_IIF_BATCHES NULL");
    // DISTINCT leaves one row only if each of the batches ends on the configured weekday.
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
    // Each key is also the slip's amount: slip 2 has another order number, 4 another week, 8
    // another employee, and 16, 32 and 64 another invoice field.
    client.rows(R"(
        INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, InvoiceDate) VALUES (1, 'T', '1', '1', '2026-12-28')
        INSERT INTO AIM_Timecard (TimecardKey, BatchKey, AssignmentKey, EmployeeKey, WeekEnding, PONumber, InvoiceField01Data, InvoiceField02Data, InvoiceField03Data)
        VALUES (1, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'A', 'A'), (2, 1, 'A0000001', 'E1', '2026-12-27', 'B', 'A', 'A', 'A'),
               (4, 1, 'A0000001', 'E1', '2026-12-20', 'A', 'A', 'A', 'A'), (8, 1, 'A0000001', 'E2', '2026-12-27', 'A', 'A', 'A', 'A'),
               (16, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'B', 'A', 'A'), (32, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'B', 'A'),
               (64, 1, 'A0000001', 'E1', '2026-12-27', 'A', 'A', 'A', 'B')
        INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, BillAmount) SELECT TimecardKey, 'REG', TimecardKey FROM AIM_Timecard)");
    // All seven slips add up to 127. With a break on the week, slip 4 stands alone and the others
    // make 123. The lower sum comes first, so the last field gives 63 before 64.
    for (const auto& [broken, invoices] : {std::pair{"InvoiceIsSeparateWE = 0", "127"},
                                           {"PurchaseOrderBreak = 1", "2, 125"},
                                           {"InvoiceIsSeparateWE = 1", "4, 123"},
                                           {"InvoiceIsOneTemp = 1", "8, 119"},
                                           {"InvoiceField01Break = 1", "16, 111"},
                                           {"InvoiceField02Break = 1", "32, 95"},
                                           {"InvoiceField03Break = 1", "63, 64"}}) {
        // The transaction is rolled back after each case, so the next one finds the slips unbilled
        // and only its own break switched.
        client.rows(std::string("BEGIN TRANSACTION UPDATE CustomerBillingProfile SET ") + broken + " EXEC BACKOFFICE_INVOICE 1");
        EXPECT_EQ(client.value("SELECT STRING_AGG(CONVERT(int, Amount), ', ') WITHIN GROUP (ORDER BY Amount) FROM AR_DOCUMENT"), invoices)
            << broken;
        client.rows("ROLLBACK TRANSACTION");
    }
}

// 1 is not due yet, 2 since yesterday, 4 for 30 days, 8 for 31 and so on: the sum of a column names its documents. As much has been paid.
TEST(Invoices, AgeByTheDay) {
    const TestDatabase seed;
    Client client(seed.file());
    hireAnn(client);
    // Twice the amount is owed and half of it paid, so each document leaves its own power of two
    // open. The bins end at 0, 30, 60, 90, 120 and 180 days: 2 + 4 makes 6, 8 + 16 makes 24, and
    // only 181 days reach the last.
    client.rows(R"(
        INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount, PaidAmount)
        SELECT 'IVC' + CONVERT(varchar(7), 1000000 + Days), 'B0000001', GETDATE(), DATEADD(day, -Days, CONVERT(date, GETDATE())), 2 * Amount, Amount
        FROM (VALUES (0, 1), (1, 2), (30, 4), (31, 8), (60, 16), (61, 32), (90, 64), (91, 128), (120, 256), (121, 512), (180, 1024), (181, 2048)) AGE (Days, Amount))");
    EXPECT_EQ(client.rows("SELECT CONVERT(int, AgingBin1), CONVERT(int, AgingBin2), CONVERT(int, AgingBin3), CONVERT(int, AgingBin4), "
                          "CONVERT(int, AgingBin5), CONVERT(int, AgingBin6), "
                          "CONVERT(int, AgingBin7) FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER"),
              (std::vector<std::vector<std::string>>{{"1", "6", "24", "96", "384", "1536", "2048"}}));
}
