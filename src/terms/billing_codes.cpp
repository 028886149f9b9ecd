/*
 * Formats the standard bill and pay rates of a billing code in a branch as text for screens. Both
 * public functions read the same row through rates and pick their figures by column number, so the
 * order of its SELECT list matters to each. Without such a row they return an empty text.
 */
#include "terms/billing_codes.h"

#include "core/money.h"
#include "core/sql.h"
#include "database/custom_captions.h"
#include "database/database.h"

// Column 0 is the title, 1 the branch name, 2 to 4 the bill rates and 5 to 7 the pay rates. The
// joins drop a code that has no rates in this branch.
static ResultSet rates(const QString& billingCode, const QString& branchID) {
    return db1.Query("SELECT Billing_Description, Branch_Name, Bill_Rate_A, Bill_Rate_B, Bill_Rate_C, Pay_Rate_A, "
                     "Pay_Rate_B, Pay_Rate_C FROM JobBillCode JBC, JobBillRate JBR, CFG_BranchProfile CFG "
                     "WHERE JBR.Billing_Code = JBC.Billing_Code AND CFG.Branch_ID = JBR.Branch_ID "
                     "AND JBR.Billing_Code = " +
                     QuotedStr(billingCode.trimmed()) + " AND JBR.Branch_ID = " + QuotedStr(branchID.trimmed()));
}

// " A = $1.00  B = $2.00  C = $3.00 "
static QString threeRates(const ResultSet& found, int column) {
    // Starts at the given column and takes three in a row. A value that gives no currency is shown
    // as zero.
    QString text;
    for (const char* grade : {" A = ", " B = ", " C = "})
        text += grade + ('$' + FixedText(PlainCurrency(found.value(0, column++)).value_or(Currency{}))) + ' ';
    return text;
}

QString GetBillingOfferLabel(const QString& branchID, const QString& billingCode, bool showBilling) {
    const ResultSet found = rates(billingCode, branchID);
    if (found.isEmpty()) return {};
    // The last character cut off is the blank that threeRates leaves before the line break.
    const QString bill = showBilling ? "Standard Bill : " + threeRates(found, 2).chopped(1) + '\n' : QString();
    return bill + "Standard Pay : " + threeRates(found, 5) + " ( " + billingCode.trimmed() + ' ' + found.value(0, 0) + ')';
}

QString GetBillingCodeAll(const QString& billingCode, const QString& branchID) {
    const ResultSet found = rates(billingCode, branchID);
    if (found.isEmpty()) return {};
    QStringList lines{"Bill Code       " + billingCode.trimmed() + "    in Branch " + branchID.trimmed() + ' ' + found.value(0, 1), "", "",
                      "", "Title           " + found.value(0, 0)};
    const char* const captions[] = {"       Bill Rate A ",
                                    "       Bill Rate B ",
                                    "       Bill Rate C ",
                                    "       Pay Rate A (PayGrade A)",
                                    "       Pay Rate B (PayGrade B)",
                                    "       Pay Rate C (PayGrade C)"};
    // Caption i belongs to column 2 + i, so both orders must agree. The blank line falls before i
    // = 0 and i = 3, ahead of each group of three.
    for (int i = 0; i < 6; ++i) {
        if (i % 3 == 0) lines += "";
        lines += FixedText(PlainCurrency(found.value(0, 2 + i)).value_or(Currency{}), false) + captions[i];
    }
    for (const QString number : {"1", "2", "3"}) lines += "User " + number + ' ' + CustomLabel("BillingCode_UD_" + number);
    return lines.join('\n');
}
