#pragma once

#include <QString>

#include <optional>

// The standard rates of a billing code in a branch, as screens show them.
QString GetBillingOfferLabel(const QString& branchID, const QString& billingCode,
                             bool showBilling);                                 // one or two lines
QString GetBillingCodeAll(const QString& billingCode, const QString& branchID); // a rate sheet
QString GetBillingCodeDescription(const QString& billingCode);

// The probabilities, in percent, that a stage of the sales pipeline allows.
struct ProbabilityRange {
    int minimum = 0;
    int maximum = 0;
};
std::optional<ProbabilityRange> PipelineProbability(const QString& stageCode);
bool InvalidPipelineProbability(double probability, const QString& stageCode); // tells the user why
