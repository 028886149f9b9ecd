#pragma once

#include <QStringList>

// Shows the mails that will carry these invoices, one at a time, and sends them when the user wants it. Each is
// marked as soon as it has gone out.
void MailInvoices(const QStringList& invoices, int reprintKey);
