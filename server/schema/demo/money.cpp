/*
 * Runs the payroll and billing procedures of the database and then adjusts what is in the tables,
 * so that dates and payments look like those of a running office. addMoney sets the order, and the
 * order matters: check dates are set first, because choosing the checks to void and dating the
 * runs both rely on them. Most of the work is SQL text; checkOf and with only build pieces of it.
 * At the end storeInvoices turns the documents of one customer into PDF attachments.
 */
#include "agency.h"
#include "invoice_copy.h"

namespace demo {

namespace {

// Old invoices are paid, some by half, a few not at all. One customer pays nothing of his own accord.
const char* const payments = R"(
UPDATE AR_DOCUMENT
SET PaidAmount = CASE WHEN BP.CustomerKey = '{overdue}' THEN CASE CONVERT(int, RIGHT(DocumentKey, 7)) % 3 WHEN 0 THEN Amount ELSE 0 END
                      WHEN CONVERT(int, RIGHT(DocumentKey, 7)) % 31 = 0 THEN 0
                      WHEN CONVERT(int, RIGHT(DocumentKey, 7)) % 17 = 0 THEN ROUND(Amount / 2, 2) ELSE Amount END,
    PaidDate = DATEADD(day, CONVERT(int, RIGHT(DocumentKey, 7)) % 12 - 4, DueDate)
FROM AR_DOCUMENT DOC INNER JOIN CustomerBillingProfile BP ON BP.BillingProfileKey = DOC.BillingProfileKey
WHERE DOC.DocumentDate < DATEADD(week, -6, GETDATE())
UPDATE AR_DOCUMENT SET PaidDate = NULL WHERE PaidAmount = 0
UPDATE AR_DOCUMENT SET PaidDate = DATEADD(day, -1, CONVERT(date, GETDATE())) WHERE PaidDate > GETDATE()

UPDATE EINVLineCastDYN SET IsPrintNeeded = 0, PrintDate = InvoiceDate
WHERE InvoiceDate < (SELECT MAX(InvoiceDate) FROM AIM_Batch WHERE BatchType = 'T' AND BillingStatus = '9')
)";

// Each week was paid on its Friday.
const char* const paydays = R"(
UPDATE PRHist SET CheckDate = DATEADD(day, 5, HEAD.LastWeekEnding)
FROM PRHist INNER JOIN BATCH RUN ON RUN.BatchKey = PRHist.BatchKey INNER JOIN AIM_Batch HEAD ON RUN.Description50 = 'Time slips ' + CONVERT(varchar(10), HEAD.BatchKey)
)";

// Posted runs are as old as their checks and invoices. Whoever works a lot has earned sick time.
const char* const runs = R"(
UPDATE BATCH SET CreateUser = 'ERIN',
    CreateDatetime = COALESCE((SELECT MAX(CheckDate) FROM PRHist CHK WHERE CHK.BatchKey = BATCH.BatchKey), (SELECT MAX(DocumentDate) FROM AR_DOCUMENT DOC WHERE DOC.BatchKey = BATCH.BatchKey), CreateDatetime)
INSERT INTO PRVacSic (EmployeeKey, PRTaxGroupKey, BranchKey, PlanType, PlanCode, Source, EarnedAmount, UnearnedAmount, EarningsDate, EntryDate)
SELECT EmployeeKey, PRTaxGroupKey, MIN(BranchKey), 'SICK', 'S40', 'ACCRUAL', FLOOR(COUNT(*) * 40 / 30), 0, MAX(CheckDate), MAX(CheckDate)
FROM PRHist WHERE VoidDateTime IS NULL GROUP BY EmployeeKey, PRTaxGroupKey HAVING COUNT(*) > 12
)";

// The text with names in place of {marks}.
std::string with(std::string text, std::initializer_list<std::pair<std::string_view, std::string>> values) {
    // The search goes on at the place of the replacement, so a value must not contain its own
    // mark, or the loop would not end.
    for (const auto& [mark, value] : values)
        for (std::size_t at = text.find(mark); at != text.npos; at = text.find(mark, at)) text.replace(at, mark.size(), value);
    return text;
}

// The check of that person's last posted week but some.
std::string checkOf(const char* person, int back) {
    // A subquery in brackets, to be used as a value. 1 is the latest check by CheckDate and 3 the
    // third latest; with fewer checks the result is NULL.
    return "(SELECT PRHistoryKey FROM (SELECT PRHistoryKey, ROW_NUMBER() OVER (ORDER BY CheckDate DESC) AS Back FROM "
           "PRHist WHERE EmployeeKey = '" +
           std::string(person) + "') OWN WHERE Back = " + std::to_string(back) + ")";
}

// What was sent to the customer who doesn't pay, to be looked at while he is called.
void storeInvoices(Database& db) {
    // The columns are used by position below: key, date, due date, amount, customer.
    const auto documents = db.rows("SELECT DOC.DocumentKey, CONVERT(varchar(10), DocumentDate, 101), "
                                   "CONVERT(varchar(10), DueDate, 101), CONVERT(varchar(20), Amount, 1), Customer_Name "
                                   "FROM AR_DOCUMENT DOC, CustomerBillingProfile BP, CustomerMaster CM "
                                   "WHERE BP.BillingProfileKey = DOC.BillingProfileKey AND "
                                   "CM.Customer_ID = BP.CustomerKey AND CM.Customer_ID = '" +
                                   std::string(cast::overdue) + "'");
    for (const auto& document : documents) {
        std::vector<std::string> page{"INVOICE " + document[0],    "", document[4], "", "Date       " + document[1],
                                      "Due        " + document[2], ""};
        const auto lines = db.rows("SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name), CONVERT(varchar(20), BillUnits), "
                                   "CONVERT(varchar(20), BillAmount, 1) FROM V_EnhancedInvoiceDYN WHERE DYNInvcNmbr = '" +
                                   document[0] + "'");
        for (const auto& line : lines) {
            char text[80];
            // Names are cut to 30 characters to keep the columns straight. The numbers have at
            // most 20 characters each, so a line takes no more than 78 and fits.
            std::snprintf(text, sizeof text, "%-30.30s %10s hours %14s", line[0].c_str(), line[1].c_str(), line[2].c_str());
            page.push_back(text);
        }
        page.insert(page.end(), {"", "Total      $" + document[3]});
        db.gather("ATTACHMENTS", {{"Type", "IVC"},
                                  {"Context_ID", document[0]},
                                  {"Title", "Invoice"},
                                  {"FileName", document[0] + ".pdf"},
                                  {"Blob", writePdf(page)}});
    }
}

} // namespace

// Pays and bills all approved batches as the office does, and then lives with the result.
void addMoney(Agency& agency) {
    Database& db = agency.db;
    db.run("EXECUTE QORAIM_DEBUG2");
    // Must come before checkOf and runs, which sort by CheckDate or take the latest. A week that
    // ended on Sunday the 7th is paid on Friday the 12th.
    db.run(paydays);
    // Stops at week -2, so the batch of last week gets no proof here. The first open week is then
    // set to status '1'.
    for (int week = Agency::firstOpenWeek; week < -1; ++week) db.run("EXECUTE QORAIM_BatchProof " + std::to_string(agency.batchOf(week)));
    db.run("EXECUTE QORAIM_BatchChangeStatus " + std::to_string(agency.batchOf(Agency::firstOpenWeek)) + ", '1'");

    const std::string day = "'" + dateText(agency.workday(-8, 0)) + "'";
    // Both voids come before runs, which counts only checks without a VoidDateTime towards sick
    // time.
    db.run("DECLARE @Check int SET @Check = " + checkOf(cast::voidCheck, 3) + " EXECUTE GL_CHECK_VOID @Check, " + day +
           ", 'Hours of another week', 0, 1");
    db.run("DECLARE @Check int SET @Check = " + checkOf(cast::reissuedCheck, 4) + " EXECUTE GL_CHECK_VOID @Check, " + day +
           ", 'Lost in the mail', 1, 0, NULL, 25, 'SCH'");
    // The number of the document decides: 62 is a multiple of 31 and stays unpaid, 34 is a
    // multiple of 17 and is half paid, and 527, a multiple of both, stays unpaid because 31 is
    // tested first. The overdue customer pays only multiples of 3. Payment falls 4 days before to
    // 7 days after the due date: 34 gives 10 - 4, six days late.
    db.run(with(payments, {{"{overdue}", cast::overdue}}));
    // Sick time needs at least 13 checks in a tax group, which give 13 * 40 / 30, rounded down to
    // 17.
    db.run(runs);
    storeInvoices(db);
}

} // namespace demo
