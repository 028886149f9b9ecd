#include "core/messages.h"
#include "papers/paper_preview.h"
#include "payroll/invoices/invoice_group.h"
#include "screens/openers.h"

// One invoice or memo as it is printed. Memos wait in no group: they are printed from here.
static void showDocument(const QString& number) {
    const QString format = FormatOf(number);
    if (format.isEmpty()) return showError("There is nothing on " + number + " that you may see.");
    const Papers papers = InvoicePapers(format);
    const QString title = (number.startsWith("CRM") ? "Credit Memo " : number.startsWith("DRM") ? "Debit Memo " : "Invoice ") + number;
    ShowPaper(
        title, [&](PageDocument& document) { return DrawInvoices(papers, {number}, document); },
        [title](const PageDocument& document) { PrintPaper(document, title); });
}

void RegisterInvoiceDocuments() {
    RegisterOpener("INVOICE", [](const Opening& opening) { showDocument(opening.record); });
}
