/*
 * Fetches the two answers that describe a slip and turns them into one SlipSubject. The two entry
 * points differ in the procedure that resolves the key and in the parameter that names it; read()
 * does the rest. From the first answer only row 0 is used, for the person, customer and placement;
 * from the second each row becomes a line.
 */
#include "timeslips/entry/slip_subject.h"

#include "core/sql.h"
#include "database/database.h"

// Text that is no plain number becomes 0, and a flag is set only by the text "1". billIsOwn keeps
// its default.
static SlipLine lineOf(const ResultSet& rows, int row) {
    const auto text = [&](QStringView column) { return rows.value(row, column); };
    const auto number = [&](QStringView column) { return PlainCurrency(text(column)).value_or(Currency{}); };
    return {.key = text(u"LineKey").toInt(),
            .code = text(u"Code"),
            .description = text(u"Description"),
            .payUnits = number(u"PayUnits"),
            .payRate = number(u"PayRate"),
            .billUnits = number(u"BillUnits"),
            .billRate = number(u"BillRate"),
            .isAmount = text(u"IsAmountOnly") == "1",
            .copiesPay = text(u"IsCopyPay") == "1",
            .feeCode = text(u"FeeCode"),
            .feeIsPercent = text(u"FeeIsPercent") == "1",
            .feeRate = number(u"FeeRate")};
}

static SlipSubject read(const QString& questions) {
    std::vector<ResultSet> answers = db1.QueryAll(questions);
    // Makes both answers exist, even when the server sent fewer, so that indexing them stays
    // within bounds.
    answers.resize(2);
    const auto about = [&known = answers[0]](QStringView column) { return known.value(0, column); };
    SlipSubject subject{.name = about(u"Employee"),
                        .employee = about(u"Employee_ID"),
                        .payrollID = about(u"Payroll"),
                        .customer = about(u"Customer"),
                        .position = about(u"Position_Title"),
                        .billingCode = about(u"Billing_Code"),
                        .comment = about(u"Processing_Comment"),
                        .checkHandling = about(u"CheckHandlingCode"),
                        .vendor = about(u"VendorKey"),
                        .vendorName = about(u"Vendor_Name"),
                        .fee = CurrencyFormat(about(u"ActualFee")),
                        .division = about(u"Division_Name"),
                        .start = about(u"Start_DateTime")};
    for (int row = 0; row < answers[1].rowCount(); ++row) subject.lines.push_back(lineOf(answers[1], row));
    return subject;
}

SlipSubject SlipSubject::OfAssignment(const QString& assignment, int slip) {
    // The order of the two statements fixes which answer is which in read(). Both values go into
    // one arg() call, so a "%2" within the key is not replaced.
    return read(QString("EXECUTE QORAIM_CARD_OA_RESOLVE %1; EXECUTE QORAIM_CARD_FORMAT2 @TimecardKey = %2, @Assignment_ID = %1")
                    .arg(QuotedStr(assignment), QString::number(slip)));
}

SlipSubject SlipSubject::OfPlacement(const QString& order, int slip) {
    return read(QString("EXECUTE QORAIM_CARD_OC_RESOLVE %1; EXECUTE QORAIM_CARD_FORMAT2 @TimecardKey = %2, @Order_ID = %1")
                    .arg(QuotedStr(order), QString::number(slip)));
}
