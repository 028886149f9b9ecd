/*
 * Has the database judge pay and bill rates, and works out bill rates from agreed markups or
 * margins. The terms of an order become arguments of a stored procedure, whose rows come back as
 * judgements that Verdict turns into label text. BillFromPay joins both halves: it looks up the
 * agreed factors and, when the office reckons by margin, also has the rates judged, because a
 * margin is applied to the cost of an hour.
 */
#include "terms/rate_terms.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/session/settings.h"

// The columns are selected in the order in which RateTerms declares its fields, since the values
// fill it by position. An order that isn't found gives empty terms.
RateTerms TermsOfOrder(const QString& orderID) {
    const ResultSet order = db1.Query("SELECT BillingProfileKey, Branch_ID, Billing_Code, WCState, WCCode "
                                      "FROM OrderMaster WHERE Order_ID = " +
                                      QuotedStr(orderID));
    if (order.isEmpty()) return {};
    return {order.value(0, 0), order.value(0, 1), order.value(0, 2), order.value(0, 3), order.value(0, 4)};
}

// Arguments go by position: NULL, the five terms, an empty string, then pay and bill of each band.
// Even a single rate, as JudgeEach passes it, fills six amounts, because the bands left out of the
// array are 0.
static QString question(const RateTerms& terms, const Rates& rates) {
    QStringList arguments = {"NULL"};
    for (const QString& key : {terms.billingProfile, terms.branch, terms.billingCode, terms.wcPolicy, terms.wcCode, QString()})
        arguments += QuotedStr(key);
    for (const Rate& rate : rates) arguments += {FixedText(rate.pay, false), FixedText(rate.bill, false)};
    return "EXECUTE PAYBILL_RATE_CALCULATOR " + arguments.join(", ");
}

static RateJudgement judgement(const ResultSet& judged, int band) {
    // An amount that can't be read as money counts as 0.
    const auto amount = [&](int column) { return PlainCurrency(judged.value(band, column)).value_or(Currency{}); };
    return {amount(1), amount(2), amount(3), judged.value(band, 5), judged.value(band, 6), judged.value(band, 7)};
}

std::array<RateJudgement, 3> JudgeRates(const RateTerms& terms, const Rates& rates) {
    const ResultSet judged = db1.Query(question(terms, rates));
    // The bands are used as row numbers, so all three rows must be there. Otherwise the judgements
    // have zero amounts and empty signs.
    if (judged.rowCount() <= DT) return {};
    return {judgement(judged, RG), judgement(judged, OT), judgement(judged, DT)};
}

QString Verdict(const RateJudgement& judged) {
    const auto shown = [](const char* what, Currency value, const QString& sign) {
        const char* colour = sign == "G" ? "#2e7d4f" : sign == "Y" ? "#a87b00" : sign == "R" ? "#b42318" : "#b3bac1";
        return QString("<span style='color:%1'>\u25cf</span> %2 : %3").arg(colour, what, QString::number(value.toDouble(), 'f', 4));
    };
    QString text = shown("Markup", judged.markup, judged.markupSign) + "&nbsp;&nbsp;&nbsp;&nbsp; " +
                   shown("Estimated Margin", judged.margin, judged.marginSign);
    // The label text is HTML, so a "<" in the server's message has to be escaped to appear as
    // such.
    if (!judged.message.isEmpty()) text += "<br>" + judged.message.toHtmlEscaped();
    return text;
}

std::vector<RateJudgement> JudgeEach(const RateTerms& terms, const std::vector<Rate>& rates) {
    QStringList questions;
    // Every rate takes the place of regular time in a statement of its own. They are sent
    // together, and row RG of each result is its judgement.
    for (const Rate& rate : rates) questions += question(terms, {rate});
    std::vector<RateJudgement> judgements;
    if (!questions.isEmpty())
        for (const ResultSet& judged : db1.QueryAll(questions.join('\n'))) judgements.push_back(judgement(judged, RG));
    return judgements;
}

RateStandards StandardsFor(const RateTerms& terms) {
    const QString columns = "SELECT MarkupRG, MarkupOT, MarkupDT, MarginRG, MarginOT, MarginDT";
    const ResultSet found =
        db1.Query(QString("%1, MarkupComment, MarginComment, 0 FROM CustomerBillingProfile WHERE BillingProfileKey = %2 "
                          "UNION ALL %1, '', '', 1 FROM JobBillRate WHERE Branch_ID = %3 AND Billing_Code = %4")
                      .arg(columns, QuotedStr(terms.billingProfile), QuotedStr(terms.branch), QuotedStr(terms.billingCode)));
    RateStandards standards;
    // The last column tells the profile's row (0) from the branch's (1), so neither their order
    // nor a missing row matters: what isn't found stays 0.
    for (int row = 0; row < found.rowCount(); ++row) {
        const auto factor = [&](int column) { return PlainCurrency(found.value(row, column)).value_or(Currency{}); };
        (found.value(row, 8) == "0" ? standards.profile : standards.branch) = {
            {factor(0), factor(1), factor(2)}, {factor(3), factor(4), factor(5)}, found.value(row, 6), found.value(row, 7)};
    }
    return standards;
}

// Markups of 1.45, 0 and 1.6 become 1.45, 1.45 and 1.6.
Factors ForAllHours(Factors factors) {
    for (const RateBand band : {OT, DT})
        if (factors[band] == Currency{}) factors[band] = factors[RG];
    return factors;
}

void BillFromPay(Rates& rates, const RateTerms& terms) {
    const auto [profile, branch] = StandardsFor(terms);
    Factors asked = Settings.markup ? profile.markups : profile.margins;
    // The branch fills gaps band by band before regular time does. With 1.45, 0, 0 from the
    // profile and 1.5, 1.4, 0 from the branch, the result is 1.45, 1.4, 1.45.
    for (const RateBand band : {RG, OT, DT})
        if (asked[band] == Currency{}) asked[band] = (Settings.markup ? branch.markups : branch.margins)[band];
    asked = ForAllHours(asked);
    const Rates before = rates;
    if (Settings.markup) {
        BillByMarkup(rates, asked);
    } else {
        // Only the costs are used from this judgement; the bill rates are about to be replaced.
        const auto judged = JudgeRates(terms, rates);
        BillByMargin(rates, asked, {judged[RG].cost, judged[OT].cost, judged[DT].cost});
    }
    // A factor of 0 has just billed the band at 0 by markup, or at bare cost by margin, so the
    // earlier bill is put back unless it was 0 itself.
    for (const RateBand band : {RG, OT, DT}) // where nothing was agreed, what somebody has said counts
        if (asked[band] == Currency{} && before[band].bill != Currency{}) rates[band].bill = before[band].bill;
}
