#pragma once

#include "terms/rates.h"

#include <QString>
#include <vector>

// What the rates of an order are judged by.
struct RateTerms {
    QString billingProfile, branch, billingCode, wcPolicy, wcCode;
    bool operator==(const RateTerms&) const = default;
};
RateTerms TermsOfOrder(const QString& orderID); // for its assignments and offers

// How a pay and a bill rate go together, as the server reckons it.
struct RateJudgement {
    Currency markup, margin, cost;  // a factor, percent, money an hour
    QString markupSign, marginSign; // G, Y, R; empty: nothing to judge by
    QString message;
};
std::array<RateJudgement, 3> JudgeRates(const RateTerms& terms, const Rates& rates);
QString Verdict(const RateJudgement& judged);                                                 // as a label shows it, with coloured signs
std::vector<RateJudgement> JudgeEach(const RateTerms& terms, const std::vector<Rate>& rates); // as regular time

// The markups and margins that are agreed with the customer, and those of the branch for the billing code. 0: none.
struct AgreedRates {
    Factors markups{}, margins{};
    QString markupComment, marginComment;
};
struct RateStandards {
    AgreedRates profile, branch;
};
RateStandards StandardsFor(const RateTerms& terms);

Factors ForAllHours(Factors factors); // who tells only the one for regular time means overtime, too

// The bill rates that the billing profile, or else the branch, asks for these pay rates.
void BillFromPay(Rates& rates, const RateTerms& terms);
