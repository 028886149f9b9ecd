#pragma once

#include "terms/rates.h"

#include <QString>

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

// The bill rates that the billing profile, or else the branch, asks for these pay rates.
void BillFromPay(Rates& rates, const RateTerms& terms);
