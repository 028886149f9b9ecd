#include "terms/rate_terms.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/settings.h"

RateTerms TermsOfOrder(const QString& orderID) {
    const ResultSet order = db1.Query("SELECT BillingProfileKey, Branch_ID, Billing_Code, WCState, WCCode "
                                      "FROM OrderMaster WHERE Order_ID = " +
                                      QuotedStr(orderID));
    if (order.isEmpty()) return {};
    return {order.value(0, 0), order.value(0, 1), order.value(0, 2), order.value(0, 3), order.value(0, 4)};
}

std::array<RateJudgement, 3> JudgeRates(const RateTerms& terms, const Rates& rates) {
    QStringList arguments = {"NULL"};
    for (const QString& key :
         {terms.billingProfile, terms.branch, terms.billingCode, terms.wcPolicy, terms.wcCode, QString()})
        arguments += QuotedStr(key);
    for (const Rate& rate : rates) arguments += {FixedText(rate.pay, false), FixedText(rate.bill, false)};
    const ResultSet judged = db1.Query("EXECUTE PAYBILL_RATE_CALCULATOR " + arguments.join(", "));

    std::array<RateJudgement, 3> judgements;
    for (int band = RG; band < judged.rowCount() && band <= DT; ++band) {
        const auto amount = [&](int column) {
            return PlainCurrency(judged.value(band, column)).value_or(Currency{});
        };
        judgements[band] = {
            amount(1), amount(2), amount(3), judged.value(band, 5), judged.value(band, 6), judged.value(band, 7)};
    }
    return judgements;
}

// The markups or margins that are agreed with the customer, and the branch's own where there are none.
static Factors asked(const QString& what, const RateTerms& terms) {
    const ResultSet found = db1.Query(
        QString("SELECT %1RG, %1OT, %1DT FROM CustomerBillingProfile WHERE BillingProfileKey = %2 "
                "UNION ALL SELECT %1RG, %1OT, %1DT FROM JobBillRate WHERE Branch_ID = %3 AND Billing_Code = %4")
            .arg(what, QuotedStr(terms.billingProfile), QuotedStr(terms.branch), QuotedStr(terms.billingCode)));
    Factors factors{};
    for (int row = 0; row < found.rowCount(); ++row)
        for (const RateBand band : {RG, OT, DT})
            if (factors[band] == Currency{})
                factors[band] = PlainCurrency(found.value(row, band)).value_or(Currency{});
    return factors;
}

void BillFromPay(Rates& rates, const RateTerms& terms) {
    if (Settings.markup) return BillByMarkup(rates, asked("Markup", terms));
    const auto judged = JudgeRates(terms, rates);
    BillByMargin(rates, asked("Margin", terms), {judged[RG].cost, judged[OT].cost, judged[DT].cost});
}
