#pragma once

class QLabel;
class QString;

// How a customer stands with his invoices, in one line; resting on it tells the details.
void ReceivableSummaryOneLine(const QString& key, bool isBillingProfileKey, QLabel& label);
