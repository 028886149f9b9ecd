#include "timeslips/entry/slip_subject.h"

#include "core/sql.h"
#include "database/database.h"

static Currency rate(const QString& text) { return NearestCent(PlainCurrency(text).value_or(Currency{})); }

static SlipSubject read(const QString& questions) {
    std::vector<ResultSet> answers = db1.QueryAll(questions);
    answers.resize(3);
    const ResultSet &known = answers[1], &others = answers[2];
    const auto at = [&known](int column) { return known.value(0, column); };
    SlipSubject subject{.name = at(0),
                        .employee = at(18),
                        .payrollID = at(1),
                        .customer = at(2),
                        .position = at(3),
                        .billingCode = at(4),
                        .comment = at(5),
                        .checkHandling = at(6),
                        .vendor = at(14),
                        .vendorName = at(17),
                        .lines = answers[0]};

    static constexpr struct {
        int code, pay, bill, vendor;
    } usual[] = {{8, 9, 10, 15}, {11, 12, 13, 16}, {19, 20, 21, 22}}; // regular, overtime, doubletime
    for (const auto& [code, pay, bill, vendor] : usual)
        subject.rates.append({at(code), rate(at(subject.vendor.isEmpty() ? pay : vendor)), rate(at(bill))});
    for (int row = 0; row < others.rowCount(); ++row)
        subject.rates.append({others.value(row, 0), rate(others.value(row, 1)), rate(others.value(row, 2))});
    return subject;
}

SlipSubject SlipSubject::OfAssignment(const QString& assignment, int slip) {
    return read(QString("EXECUTE QORAIM_CARD_FORMAT2 %1, NULL, %2; EXECUTE QORAIM_CARD_OA_RESOLVE %2, %1; "
                        "EXECUTE QOR_GETPAYCODES_TIMECARD %2")
                    .arg(QString::number(slip), QuotedStr(assignment)));
}

SlipSubject SlipSubject::OfPlacement(const QString& order, int slip) {
    return read(QString("EXECUTE QORAIM_CARD_FORMAT2 %1, NULL, ''; EXECUTE QORAIM_CARD_OC_RESOLVE %2, %1")
                    .arg(QString::number(slip), QuotedStr(order)));
}
