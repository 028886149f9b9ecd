#pragma once

#include "papers/paper.h"

class PageDocument;

// Invoices that leave the office together: the same way, on the same form, marked for it in the same run.
struct InvoiceGroup {
    QString delivery; // "PRT", or how else they go out
    QString format;   // the code of their template
    int reprintKey = 0;

    bool IsPrinted() const { return delivery == "PRT"; }
    QStringList Invoices() const;  // without those that hold a line of a branch which the user may not see
    QStringList Documents() const; // credit memos too
};

// On which template an invoice or a memo is printed; empty when the user may not see all of it.
QString FormatOf(const QString& document);

// They have gone out.
void MarkSent(const QStringList& documents, int reprintKey);

// The template of a format as the office keeps it. Tells the user when it is missing or made for another billing, and
// aborts then.
Papers InvoicePapers(const QString& format);

void TryInvoicePapers(const Papers& papers); // throws what would stop them when invoices are printed

enum class PageTurn { Portrait, Landscape };
bool DrawInvoices(const Papers& papers, const QStringList& invoices, PageDocument& document,
                  PageTurn turn = PageTurn::Portrait); // false: cancelled

// One PDF for each invoice, in the user's folder and with the customer's documents.
void StorePDFs(const Papers& papers, const QStringList& invoices);
QString PDFOfInvoice(const QString& invoice);
