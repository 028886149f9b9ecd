#pragma once

#include <QString>

// The standard rates of a billing code in a branch, as screens show them.
QString GetBillingOfferLabel(const QString& branchID, const QString& billingCode, bool showBilling); // one or two lines
QString GetBillingCodeAll(const QString& billingCode, const QString& branchID);                      // a rate sheet
