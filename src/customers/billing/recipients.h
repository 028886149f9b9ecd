#pragma once

#include <QStringList>

// Who gets the invoices of a billing profile by mail besides its own address. They are stored at once, not with the
// profile.
QStringList InvoiceRecipients(const QString& billingProfileKey);
void PickInvoiceRecipients(const QString& billingProfileKey, const QString& customerID);
