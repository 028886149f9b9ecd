/*
 * Follows weekly hours from entry to checks and invoices, and then corrects them: hours are taken
 * back, checks voided, placements billed anew. The fixture makes an agency and one client on it; a
 * test enters a batch, adds deductions if it wants them, posts it, and compares the messages of
 * the proof and the amounts read back. Money owed passes from one posted batch to the next, so the
 * order of the calls decides the expected numbers.
 */
#include "agency_rules.h"
#include "support/files.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

using Rows = std::vector<std::vector<std::string>>;

namespace {

// Ann and Ben work at Acme's plant, Ann also at Zeta's, in an agency that has been at work for a year.
class Corrections : public testing::Test {
protected:
    explicit Corrections(TestDatabase::Content content = TestDatabase::Content::Demo) : agency(content) {
        // Read before any batch is entered, so that it stays put while the tests add weeks. If it
        // is 12/27/2026, enter(-3) means the week that ends on 12/6/2026.
        lastSunday = client.value("SELECT ISNULL(CONVERT(varchar(10), MAX(LastWeekEnding), 101), '12/27/2026') FROM AIM_Batch");
        // Has to come first, because the rows below hang on its plant, order and assignment.
        // A0000003 gives Ann a second customer, so her hours of one week can be spread over two
        // slips.
        hireAnn(client);
        client.rows(R"(
            UPDATE OrderAssignment SET Start_DateTime = '2026-01-05' WHERE Assignment_ID = 'A0000001'
            INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C0000002', 'Zeta')
            INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription) VALUES ('B0000002', 'C0000002', 'Zeta')
            INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, Branch_ID) VALUES ('D0000002', 'C0000002', 'Yard', 'SCH')
            INSERT INTO OrderMaster (Order_ID, Division_ID, Branch_ID, BillingProfileKey, WCState, WCCode, UCState)
            VALUES ('O0000002', 'D0000002', 'SCH', 'B0000002', 'IL', '8810', 'IL')
            INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID) VALUES ('E0000002', 'Ben', 'Ray', 'CHI')
            INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode) VALUES ('E0000001', 'DD'), ('E0000002', 'MAIL')
            INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, RateRGPay, RateRGBill)
            VALUES ('A0000002', 'O0000001', 'E0000002', '2026-01-05', 20, 30), ('A0000003', 'O0000002', 'E0000001', '2026-01-05', 15, 24))");
    }

    struct Line {
        const char *assignment, *code;
        double units, pay, bill;
        // Added on the billing side only: 40 units with 8 more are paid as 40 and billed as 48.
        double billedMore = 0; // units
        bool isVendors = false;
    };

    // Lines of one assignment that follow one another are one slip.
    int enter(int week, const std::vector<Line>& lines) {
        const std::string sunday =
            client.value("SELECT CONVERT(varchar(10), DATEADD(week, " + std::to_string(week) + ", '" + lastSunday + "'), 101)");
        const std::string batch = client.value("DECLARE @Batch int = 0 EXEC QORAIM_BatchMaintain @Batch, '" + sunday +
                                               "', 'Test', 'T', '', '', '" + sunday + "', 0, 'TEST', 'CHI'");
        std::string slip = "-1";
        const char* before = "";
        for (const Line& line : lines) {
            // -1 stands for a slip that doesn't exist yet; the number that comes back goes into
            // the next line of the same assignment. Lines for A, B and A again therefore make
            // three slips, not two.
            if (line.assignment != std::string(before)) slip = "-1";
            before = line.assignment;
            // Units, rate and amount. A rate of zero also clears the units: 40 units at 0 to pay
            // and .45 to bill are written as 0, 0, 0 and 40, 0.45, 18. The default of six digits
            // would cut 7.33 * 21.37 = 156.6421 to 156.642, hence the twelve.
            const auto side = [](double units, double rate) {
                std::ostringstream text;
                text << std::setprecision(12) << ", " << (rate == 0 ? 0 : units) << ", " << rate << ", " << units * rate;
                return text.str();
            };
            slip = client.value("EXEC QORAIM_CARD_WRITE 'TEMP', " + slip + ", 0, " + batch + ", NULL, '" + sunday + "', NULL, 5, 1, '" +
                                line.assignment + "', '" + line.code + "'" + side(line.units, line.pay) +
                                side(line.units + line.billedMore, line.bill) +
                                (line.isVendors ? ", 'V0000001'" + side(line.units, line.pay) : ""));
        }
        return std::stoi(batch);
    }

    // What the proof says of it, besides that the week has a slip already.
    std::string post(int batch) {
        const std::string key = std::to_string(batch);
        client.rows("EXEC QORAIM_BatchProof " + key);
        const std::string found = client.value("SELECT ISNULL(STRING_AGG(Message, '; ') WITHIN GROUP (ORDER BY Message), '') "
                                               "FROM AID_BatchError WHERE Message NOT LIKE 'Slip %' AND BatchKey = " +
                                               key);
        client.rows("EXEC QORAIM_BatchChangeStatus " + key + ", '1' EXEC QORAIM_DEBUG2");
        return found;
    }

    // Oldest check first. A void one keeps its row and is only marked, so it still counts in the
    // comparisons.
    Rows checks(const char* person) {
        return client.rows(
            "SELECT CONVERT(varchar(12), Gross), CONVERT(varchar(12), CheckAmount), CASE WHEN VoidDateTime IS NULL THEN '' ELSE 'void' END "
            "FROM PRHist WHERE EmployeeKey = '" +
            std::string(person) + "' ORDER BY PRHistoryKey");
    }
    // Within one batch and date the keys run backwards, which puts an IVC before a CRM.
    Rows documents(const char* profile) {
        return client.rows("SELECT LEFT(DocumentKey, 3), CONVERT(varchar(12), Amount) FROM AR_DOCUMENT WHERE BillingProfileKey = '" +
                           std::string(profile) + "' ORDER BY BatchKey, DocumentDate, DocumentKey DESC");
    }

    // The order of these members matters: the client opens the file of the agency, so the agency
    // has to be made first and go last.
    const TestDatabase agency;
    Client client{agency.file()};
    std::string lastSunday;
};

} // namespace

class Month : public Corrections {
protected:
    // The order of the updates matters: every profile gets STD first, and then Zeta's gets DET.
    // Zeta's orders are found by Customer_ID, which the inserts don't give, as the database takes
    // it from the division. The CASE has no ELSE, so the other orders get NULL for a purchase
    // order.
    Month() : Corrections(TestDatabase::Content::Seeded) {
        client.rows(R"(
            INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID)
            VALUES ('E0000003', 'Cyd', 'Orr', 'MKE'), ('E0000004', 'Dan', 'Poe', 'CHI')
            INSERT INTO EmployeePRMaster (Employee_ID, CheckHandlingCode, FedExemptions) VALUES ('E0000003', 'MAIL', 1)
            INSERT INTO EmployeePRState (Employee_ID, StateCode, AdditionalAmount, Inactive) VALUES ('E0000003', 'WI', 5, 0), ('E0000003', 'IL', 9, 1)
            INSERT INTO EmployeePRLocal (Employee_ID, LocalCode, IsAutomatic) VALUES ('E0000003', 'MKE', 1)
            INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('V0000001', 'Temps & Co')
            INSERT INTO OrderMaster (Order_ID, Division_ID, Branch_ID, BillingProfileKey, WCState, WCCode, UCState, OrderType)
            VALUES ('O0000003', 'D0000001', 'MKE', 'B0000001', 'WI', '8292', 'WI', 'T'), ('O0000004', 'D0000002', 'SCH', 'B0000002', 'IL', '8810', 'IL', 'C')
            INSERT INTO OrderCareer (Order_ID, Employee_ID, ActualFee) VALUES ('O0000004', 'E0000004', 15000)
            UPDATE OrderMaster SET Billing_Code = 'PACK', PurchaseOrder = CASE Customer_ID WHEN 'C0000002' THEN 'Z-7' END
            UPDATE CustomerBillingProfile SET InvoiceFormat = 'STD'
            UPDATE CustomerBillingProfile SET CreditTerms = 'NET30', InvoiceFormat = 'DET', InvoiceIsSeparateWE = 1 WHERE CustomerKey = 'C0000002'
            INSERT INTO CUSTOMER_PO_TRACKING (CustomerKey, PurchaseOrder, LimitAmount) VALUES ('C0000002', 'Z-7', 30000)
            INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Start_DateTime, RateRGPay, RateRGBill, VendorKey, RateRGVendor)
            VALUES ('A0000004', 'O0000003', 'E0000003', '2026-01-05', 17.35, 26.05, NULL, 0),
                   ('A0000005', 'O0000001', 'E0000003', '2026-01-05', 18, 27, NULL, 0),
                   ('A0000006', 'O0000002', 'E0000004', '2026-01-05', 0, 30, 'V0000001', 21.37)
            UPDATE OrderAssignment SET EmployeeTaxState = 'IN' WHERE Assignment_ID = 'A0000003')");
    }

    // Belongs between enter and post, since the proof looks at the deductions. The amount is text,
    // so that 644.20 reaches the statement without passing through a double.
    void deduct(int batch, const char* person, const char* code, const char* method, const char* amount) {
        client.rows("INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (" +
                    std::to_string(batch) + ", '" + person + "', '" + code + "', '" + method + "', " + amount + ')');
    }
};

// Overtime, sick days, expenses, a vendor, two companies in three states, deductions up to the last cent, and all that goes wrong.
TEST_F(Month, ComesOutToTheCent) {
    const Line ann{"A0000001", "REG", 40, 15, 22.5}, ben{"A0000002", "REG", 40, 20, 30}, fee{"A0000002", "ACA", 40, 0, .45},
        dan{"A0000006", "REG", 7.33, 21.37, 30, 0, true};
    // Takes the line by value and changes the copy, so ann, ben and dan keep their own units for
    // the later batches.
    const auto hours = [](Line line, double units) { return line.units = units, line; };

    const int first = enter(-3, {ann,
                                 {"A0000001", "OT", 5, 22.5, 33.75},
                                 {"A0000001", "SICK", 8, 15, 0},
                                 ben,
                                 fee,
                                 {"A0000004", "REG", 33.33, 17.35, 26.05},
                                 {"A0000005", "REG", 17.67, 18, 27},
                                 {"A0000005", "EXP", 1, 31.17, 31.17},
                                 dan});
    deduct(first, "E0000003", "GARNISH", "1", "15");
    deduct(first, "E0000003", "CHILD", "2", "25");
    deduct(first, "E0000002", "ADVANCE", "3", "644.20"); // all that he gets
    // The 51.00 hours are Cyd's, 33.33 + 17.67; neither of the two assignments has that many by
    // itself.
    EXPECT_EQ(post(first), "51.00 regular hours in the week, over all assignments");
    const int friday = enter(-3, {hours(ann, -8)}); // she went home on Friday, and owes her advance
    deduct(friday, "E0000001", "ADVANCE", "3", "50");
    // -8 hours at 15 and 22.50 make -120.00 and -180.00. There is no pay to take it from, so the
    // 120.00 and the advance wait for her next batch.
    EXPECT_EQ(post(friday),
              "Ann Smith has a deduction (ADVANCE), but no pay in this batch; The slip is below zero: -120.00 to pay, -180.00 to bill");
    // 3 hours earn 45.00, and all of it goes against the 120.00. That leaves 75.00 and the whole
    // advance for the batch of the next week.
    EXPECT_EQ(post(enter(-3, {hours(ann, 3)})),
              "120.00 that Ann Smith was paid too much before will be held back; Ann Smith earns 45.00, but "
              "50.00 are to be deducted or withheld: the rest is not carried over; "
              "Ann Smith has a deduction (ADVANCE) from before")
        << "but only at eleven";
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM PRHist WHERE EmployeeKey = 'E0000001'"), "1") << "nobody gets a check below zero";
    EXPECT_EQ(post(enter(-2, {ann, {"A0000002", "REG", 40, 20, 30, 8}, hours(dan, 40)})),
              "75.00 that Ann Smith was paid too much before will be held back; Ann Smith has a deduction (ADVANCE) from before; REG: "
              "40.00 units are paid, 48.00 are billed");
    // Takes back the 8 units that Ben's line above billed but didn't pay, at 30 each.
    EXPECT_EQ(post(enter(-2, {{"A0000002", "REG", 0, 20, 30, -8}})),
              "REG: 0.00 units are paid, -8.00 are billed; The slip is below zero: 0.00 to pay, -240.00 to bill");
    // Ben has 40 hours in this week already, so 8 more make 48. Ann owes 120.00 once again.
    EXPECT_EQ(post(enter(-2, {hours(ann, -8), hours(ben, 8)})), // it was Ben who worked on Monday
              "48.00 regular hours in the week, over all assignments; The slip is below zero: -120.00 to pay, -180.00 to bill");
    // In pay, -10 and 10 hours at 15 cancel out, so nothing is earned to settle the 120.00, and
    // the next batch reports the same sum. The billing differs: -225.00 at Acme's and 240.00 at
    // Zeta's.
    EXPECT_EQ(post(enter(-2, {hours(ann, -10), {"A0000003", "REG", 10, 15, 24}})), // and Ann was at Zeta's
              "120.00 that Ann Smith was paid too much before will be held back; The slip is below zero: -150.00 to pay, -225.00 to bill");
    EXPECT_EQ(post(enter(-1, {{"A0000001", "BON", 1, 40, 60}, {"A0000003", "REG", 40, 15, 24}, ben, fee})),
              "120.00 that Ann Smith was paid too much before will be held back")
        << "a raise, agreed on too late";
    // @Placement is passed without OUTPUT and so stays 0 after QORAIM_BatchMaintain; the key of
    // the new batch is fetched as the highest one. The checks to be voided are Ben's newest and
    // Ann's oldest.
    client.rows(R"(
        DECLARE @Wrong int, @Lost int, @Placement int = 0, @Today datetime = CONVERT(date, GETDATE())
        SELECT @Wrong = MAX(PRHistoryKey) FROM PRHist WHERE EmployeeKey = 'E0000002'
        SELECT @Lost = MIN(PRHistoryKey) FROM PRHist WHERE EmployeeKey = 'E0000001'
        EXEC GL_CHECK_VOID @Wrong, @Today, 'He was ill', 0, 1
        EXEC GL_CHECK_VOID @Lost, @Today, 'Lost in the mail', 1, 0, NULL, 25, 'CHI'
        EXEC QORAIM_BatchMaintain @Placement, '12/27/2026', 'Test', 'C', '', '', '12/27/2026', 0, 'TEST', 'SCH'
        SELECT @Placement = MAX(BatchKey) FROM AIM_Batch
        EXEC QORAIM_CARD_WRITE 'CAREER', -1, 0, @Placement, NULL, '12/27/2026', NULL, 0, 0, 'O0000004', 'CAREER', 0, 0, 0, 1, 15000, 0
        EXEC QORAIM_BatchProof @Placement
        EXEC QORAIM_BatchChangeStatus @Placement, '1', 'RM'
        EXEC QORAIM_DEBUG2
        EXEC QORAIM_BatchMaintain 1, '1/1/2030', 'Its invoices have a date', 'T', '', '', '12/6/2026', 5, 'TEST', 'CHI')");

    std::string books;
    // Client::rows keeps just the last result set, and only its first column is used here, so
    // books.sql has to give its whole report there. The comparison covers the text down to the
    // line ends.
    for (const auto& line : client.rows(testFileContent("schema/books.sql").toStdString())) books += line[0] + '\n';
    EXPECT_EQ(books, testFileContent("schema/month.txt").toStdString());
}

TEST_F(Corrections, TakeBackNoMoreThanTheWeekHad) {
    post(enter(-6, {{"A0000001", "REG", 40, 15, 22.5}}));
    // The batches build on each other: 40 - 38 leaves 2 hours, the next -2 leaves none, and one
    // more -2 is 2.00 too many. Overtime is counted by itself, so -4 in a week without any is 4.00
    // too many.
    for (const auto& [back, said] : {std::pair{Line{"A0000001", "REG", -38, 15, 22.5}, ""},
                                     {Line{"A0000001", "REG", -2, 15, 22.5}, ""},
                                     {Line{"A0000001", "REG", -2, 15, 22.5}, "REG: 2.00 hours more"},
                                     {Line{"A0000001", "OT", -4, 22.5, 33.75}, "OT: 4.00 hours more"}}) {
        const std::string found = post(enter(-6, {back}));
        // The phrase must be there exactly when a text is expected. An empty text is found in any
        // string, so for the first two cases this line alone does the checking.
        EXPECT_EQ(found.find("are taken back than") != found.npos, *said != 0) << found;
        EXPECT_NE(found.find(said), found.npos) << found;
    }
}

// A void check pays nobody. But what it took back of other weeks is owed still, and what isn't billed yet isn't billed any more.
TEST_F(Corrections, OutliveAVoidCheck) {
    const Line ann{"A0000001", "REG", 40, 15, 22.5}, back{"A0000001", "REG", -8, 15, 22.5}, ben{"A0000002", "REG", 40, 20, 30};
    const auto voidLast = [&](const char* person, const char* lineItems) {
        client.rows("DECLARE @Last int, @Today datetime = CONVERT(date, GETDATE()) SELECT @Last = MAX(PRHistoryKey) FROM PRHist WHERE "
                    "EmployeeKey = '" +
                    std::string(person) + "' EXEC GL_CHECK_VOID @Last, @Today, 'Never came', 0, " + lineItems);
    };
    // Only rules whose text starts with "money" count here; another broken one doesn't fail the
    // test.
    const auto expectSound = [&] {
        for (const std::string& fault : brokenRules(client)) EXPECT_FALSE(fault.starts_with("money")) << fault;
    };
    post(enter(-6, {ann}));
    post(enter(-6, {back}));
    post(enter(-6, {ann})); // the same slip again, by mistake
    EXPECT_EQ(checks("E0000001").back()[0], "480.00");
    voidLast("E0000001", "1");
    // The cost was 600 - 120 + 600 = 1080. The void takes off the 600.00 of the repeated slip, not
    // the 480.00 of the check, because the 8 hours taken back remain so.
    EXPECT_EQ(client.value("SELECT HTDCost FROM DYNCLONE_SUMMARY_BILLINGCUSTOMER WHERE CustomerKey = 'C0000001'"), "480.0000");
    expectSound();
    post(enter(-5, {ann}));
    // The void check had settled the 120.00, so that is owed again and brings the next 600.00 down
    // to 480.00.
    EXPECT_EQ(checks("E0000001"), (Rows{{"600.00", "489.40", ""}, {"480.00", "396.52", "void"}, {"480.00", "396.52", ""}}));

    const std::string batch = std::to_string(enter(-3, {ben}));
    // Goes in two steps, PR here and RM below, so that the check can be voided while nothing is
    // billed. Ben's 40 * 30 = 1200.00 must therefore be missing from the documents.
    client.rows("EXEC QORAIM_BatchProof " + batch + " EXEC QORAIM_BatchChangeStatus " + batch + ", '1', 'PR' EXEC QORAIM_DEBUG2");
    voidLast("E0000002", "1");
    client.rows("EXEC QORAIM_BatchChangeStatus " + batch + ", '1', 'RM' EXEC QORAIM_DEBUG2");
    EXPECT_EQ(documents("B0000001"),
              (Rows{{"IVC", "900.00"}, {"CRM", "-180.00"}, {"IVC", "900.00"}, {"CRM", "-900.00"}, {"IVC", "900.00"}}));
    expectSound();
}

// An advance that a void check had taken back is owed still; a share of its wages isn't.
TEST_F(Corrections, TakeAnAdvanceBack) {
    const Line ann{"A0000001", "REG", 40, 15, 22.5};
    const auto deduct = [&](int batch, const char* what) {
        client.rows("INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (" +
                    std::to_string(batch) + ", 'E0000001', " + what + ")");
    };
    // All four are entered before the first is posted, so the second one exists already when its
    // pending deductions are asked for.
    const int before = enter(-7, {ann}), first = enter(-6, {ann}), second = enter(-5, {ann}), third = enter(-4, {ann});
    deduct(before, "'ADVANCE', '3', 50"); // taken for good
    EXPECT_EQ(post(before), "");
    deduct(first, "'ADVANCE', '3', 50");
    deduct(first, "'GARNISH', '1', 10");
    deduct(first, "'CHILD', '2', 10");
    EXPECT_EQ(post(first), "");
    // No employee is named, so this voids the newest check in the whole table. It is the one of
    // the first batch only as long as nothing else is posted in between.
    client.rows("DECLARE @Last int, @Today datetime = CONVERT(date, GETDATE()) SELECT @Last = MAX(PRHistoryKey) FROM PRHist "
                "EXEC GL_CHECK_VOID @Last, @Today, 'Wrong week', 0, 1");
    for (const int batch : {before, second}) // one that is paid has its own, and the next one what waits, which can be changed
        EXPECT_EQ(client.rows("EXEC GRID_AIM_DEDUCTION_PENDING '1', " + std::to_string(batch) + ", 'E0000001'").size(), 1) << batch;
    EXPECT_EQ(post(second), "Ann Smith has a deduction (ADVANCE) from before");
    deduct(third, "'ADVANCE', '3', 1000");
    EXPECT_EQ(post(third), "Ann Smith earns 600.00, but 1000.00 are to be deducted or withheld: the rest is not carried over");
    // Without deductions, 600.00 pays 489.40, and 439.40 after an advance of 50.00. The third
    // check has the same amount as the first: it takes over the advance of the void one, but not
    // its GARNISH and CHILD. The last one stops at 0.00, although 1000.00 was asked for.
    EXPECT_EQ(checks("E0000001"),
              (Rows{{"600.00", "439.40", ""}, {"600.00", "341.46", "void"}, {"600.00", "439.40", ""}, {"600.00", "0.00", ""}}));
}

TEST_F(Corrections, TakeAnAdvanceFromTheCompanyThatPaysMore) {
    // With Zeta's order in another branch, a single batch gives Ann two checks: 10 * 15 = 150.00
    // and 30 * 15 = 450.00.
    client.rows("UPDATE OrderMaster SET Branch_ID = 'MKE' WHERE Order_ID = 'O0000002'");
    const int both = enter(-5, {{"A0000001", "REG", 10, 15, 22.5}, {"A0000003", "REG", 30, 15, 24}});
    client.rows("INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, DeductionKey, DeductionMethod, Amount) VALUES (" + std::to_string(both) +
                ", 'E0000001', 'ADVANCE', '3', 200)");
    post(both);
    // The 200.00 comes whole out of the larger check, which would be 373.29 without it. The
    // smaller one, at 131.09, couldn't have covered it.
    EXPECT_EQ(checks("E0000001"), (Rows{{"150.00", "131.09", ""}, {"450.00", "173.29", ""}}));
}

// Its fee was agreed on anew after it had been billed.
TEST_F(Corrections, ReplaceAPlacementsInvoice) {
    const std::string order = "00000006",
                      profile = client.value("SELECT BillingProfileKey FROM OrderMaster WHERE Order_ID = '" + order + "'");
    const std::string approved = "UPDATE OrderCareer SET InvoicePrintDate = NULL, InvoiceDYNInvcNmbr = NULL WHERE Order_ID = '" + order +
                                 "'"; // anew, as its screen does
    // The fee goes on the slip and the agreed amount on the placement; the proof reports it where
    // the two differ. What comes back are the messages of the batch.
    const auto bill = [&](const std::string& fee, const std::string& agreed) {
        client.rows("UPDATE OrderCareer SET InvoiceAmount = " + agreed + " WHERE Order_ID = '" + order + "'");
        const std::string batch = client.value(
            "DECLARE @Batch int = 0 EXEC QORAIM_BatchMaintain @Batch, '1/6/2027', 'Test', 'C', '', '', '1/3/2027', 0, 'TEST', 'CHI'");
        const std::string slip = "EXEC QORAIM_CARD_WRITE 'CAREER', -1, 0, " + batch + ", NULL, '1/3/2027', NULL, 0, 0, '" + order +
                                 "', 'CAREER', 0, 0, 0, 1, " + fee + ", 0";
        client.rows(slip);
        // Clears the invoice's date and number before the second try, so that the refusal can't
        // come from them, but from the slip that is already entered.
        client.rows(approved);
        EXPECT_THROW(client.rows(slip), engine::Error) << "it would be billed twice";
        client.rows("EXEC QORAIM_BatchProof " + batch + " EXEC QORAIM_BatchChangeStatus " + batch + ", '1', 'RM' EXEC QORAIM_DEBUG2");
        EXPECT_EQ(client.value("SELECT COUNT(InvoicePrintDate) FROM OrderCareer WHERE Order_ID = '" + order + "'"), "1");
        return client.value("SELECT ISNULL(STRING_AGG(Message, '; '), '') FROM AID_BatchError WHERE BatchKey = " + batch);
    };
    client.rows("EXEC QORAIM_DEBUG2"); // what the others have approved
    const std::size_t before = documents(profile.c_str()).size();
    EXPECT_EQ(bill("20000", "20000"), "");
    client.rows(approved);
    EXPECT_EQ(bill("18000", "18000"), "The placement was billed before: its invoice will be credited");
    // With another employee it is a different placement, so the invoice over 18000.00 stands. That
    // is why only one CRM is expected, for the 20000.00.
    client.rows(approved + " UPDATE OrderCareer SET Employee_ID = '00000001' WHERE Order_ID = '" + order + "'");
    EXPECT_EQ(bill("15000", "15500"), "The fee is 15000.00, but 15500.00 was agreed") << "somebody else's placement has its own";
    Rows now = documents(profile.c_str());
    // The documents are ordered by batch, and the new batches come after the old ones, so what was
    // there before is at the front. The sort then goes by text, which suits these amounts because
    // they are equally long.
    now.erase(now.begin(), now.begin() + std::ptrdiff_t(before));
    std::ranges::sort(now);
    EXPECT_EQ(client.value("SELECT COUNT(*) FROM V_EnhancedInvoiceDYN WHERE Position_Title IS NULL"), "0") << "also of the first one";
    EXPECT_EQ(now, (Rows{{"CRM", "-20000.00"}, {"IVC", "15000.00"}, {"IVC", "18000.00"}, {"IVC", "20000.00"}}));
    for (const std::string& fault : brokenRules(client)) EXPECT_FALSE(fault.starts_with("money")) << fault;
}
