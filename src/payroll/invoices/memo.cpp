#include "core/messages.h"
#include "papers/paper_preview.h"
#include "payroll/invoices/invoice_group.h"
#include "screens/openers.h"

// Credit and debit memos wait in no group: each is looked at, and printed from there.
static void showMemo(const QString& number) {
    const QString format = FormatOf(number);
    if (format.isEmpty()) return showError("There is nothing on " + number + " that you may see.");
    const Papers papers = InvoicePapers(format);
    const QString title = (number.startsWith("CRM") ? "Credit Memo " : "Debit Memo ") + number;
    ShowPaper(
        title, [&](PageDocument& document) { return DrawInvoices(papers, {number}, document); },
        [title](const PageDocument& document) { PrintPaper(document, title); });
}

void RegisterMemos() {
    RegisterOpener("MEMO", [](const Opening& opening) { showMemo(opening.record); });
}
