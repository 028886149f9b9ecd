/*
 * Finds the invoices and memos that wait to be sent, loads the templates they are printed with and
 * draws them. The lookups of documents share the branch restriction of whatUserMaySee.
 * InvoicePapers turns a format into Papers, which DrawInvoices fills for a preview or for
 * StorePDFs, where each invoice is drawn alone, written to disk and attached. Where the user has
 * already been told of a failure, it travels as an EAbort without text.
 */
#include "payroll/invoices/invoice_group.h"

#include "controls/long_work.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/configuration.h"
#include "papers/paper_run.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "screens/records/attachments.h"

#include <QFile>

// Nobody sees what is billed for branches that aren't his.
static QString whatUserMaySee() {
    // The text is appended to a WHERE clause on V_INVOICE_QUOVA. A single line of a branch that
    // isn't the user's hides the whole document.
    return !db1.UsesBranchSecurity() ? QString()
                                     : " AND NOT EXISTS (SELECT * FROM EINVLineCastDYN LINE WHERE LINE.DYNInvcNmbr = "
                                       "V_INVOICE_QUOVA.DYNInvcNmbr AND LINE.OMProfitCenterKey NOT IN (SELECT BranchKey FROM "
                                       "SecurityFilterUserBranches))";
}

// The print state must equal the group's reprintKey and differ from 0, so a group with key 0 finds
// nothing. What is passed as further has to begin with AND.
static QStringList waiting(const InvoiceGroup& group, const QString& further) {
    const QString sql = QString("SELECT DISTINCT DYNInvcNmbr FROM V_INVOICE_QUOVA WHERE IsPrintNeeded <> 0 AND "
                                "BPTemplateCode = %1 AND invoice_delivery_method = %2 AND IsPrintNeeded = %3")
                            .arg(QuotedStr(group.format), QuotedStr(group.delivery))
                            .arg(group.reprintKey) +
                        further + whatUserMaySee();
    return db1.Query(sql + " ORDER BY DYNInvcNmbr").texts();
}

QStringList InvoiceGroup::Invoices() const { return waiting(*this, " AND DYNDocType = 1"); }
QStringList InvoiceGroup::Documents() const { return waiting(*this, {}); }

QString FormatOf(const QString& document) {
    // MAX gives one row even when nothing matches, so an unknown document and a hidden one both
    // come out empty, which showDocument reports.
    return db1
        .ExecuteCommand("SELECT MAX(BPTemplateCode) FROM V_INVOICE_QUOVA WHERE DYNInvcNmbr = " + QuotedStr(document) + whatUserMaySee())
        .trimmed();
}

void MarkSent(const QStringList& documents, int reprintKey) {
    // The documents travel as one text with commas between them, so a number must not contain a
    // comma.
    db1.Execute(QString("EXECUTE AR_INVOICE_PRINTNEEDED_UPDATE %1, %2").arg(QuotedStr(documents.join(','))).arg(reprintKey));
}

// Invoices that the back office builds and those of this program are read from views of their own.
static void refuseOtherBilling(const QString& paper) {
    const QString own = "V_EnhancedInvoiceDYN", manual = "V_EnhancedInvoiceMAN";
    const bool isManual = db1.Config(Key::BillingType).compare(u"INVMAN", Qt::CaseInsensitive) == 0;
    const auto reads = [&paper](const QString& view) { return paper.contains(view, Qt::CaseInsensitive); };
    // Refused only when the paper names the other view and not the fitting one; a paper that names
    // both or neither passes. With INVMAN, a paper that names only V_EnhancedInvoiceDYN is
    // refused.
    if (reads(isManual ? manual : own) || !reads(isManual ? own : manual)) return;
    showError("This invoice template is not compatible with the setting of the\r\n\r\n"
              "'Accounting\\BillingType'\r\n\r\n"
              "System Configuration key.\r\n\r\n"
              "Please either select a compatible template in the billing profile for this order\r\n"
              "or change the setting of the Calvane system configuration key.");
    throw EAbort();
}

Papers InvoicePapers(const QString& format) {
    // The format's code leads to a template name, and that to the stored file: a CrystalRPT of X
    // looks for INVOICING TEMPLATE:X.RPT.
    const ResultSet stored = db1.QueryWith("SELECT BinaryImage FROM QORSysWorkstationFiles, CodeRMInvoiceFormat WHERE "
                                           "Code = ? AND OSFileName = 'INVOICING TEMPLATE:' + RTRIM(CrystalRPT) + '.RPT'",
                                           {format});
    if (stored.isEmpty() || stored.isNull(0, 0)) {
        showError("An invoicing template that is required for printing is not available in your database.\r\n\r\n"
                  "Contact your system administrator for assistance.");
        throw EAbort();
    }
    const QString text = QString::fromUtf8(stored.bytes(0, 0));
    // Checked on the plain text, before it is parsed.
    refuseOtherBilling(text);
    return Papers::Read(text);
}

// An office writes its letterhead as "Name / Address / Address / City" and "Phone / Fax"; what it leaves out stays
// empty.
static void giveLetterhead(PaperRun& run) {
    // The text is a copy because each GetToken takes the next part off it. A/B/C fills
    // InvoiceName, InvoiceAddress1 and InvoiceAddress2, and InvoiceCSZ stays empty.
    const auto give = [&run](QString text, std::initializer_list<const char*> names) {
        for (const char* name : names) run.give(name, GetToken(text, '/'));
    };
    give(db1.Config(Key::InvoiceName), {"InvoiceName", "InvoiceAddress1", "InvoiceAddress2", "InvoiceCSZ"});
    give(db1.Config(Key::InvoicePhoneFax), {"InvoicePhone", "InvoiceFax"});
    run.give("TrimZeros", db1.Config(Key::InvoiceTrimZeros) ? "1" : "0"); // of the documents' numbers
}

// Runs the papers without an invoice and drops the document. The result of draw isn't looked at,
// so a problem shows only as an exception.
void TryInvoicePapers(const Papers& papers) {
    PageDocument document;
    PaperRun run(papers, document);
    giveLetterhead(run);
    run.select("DYNInvcNmbr", {});
    run.tryEverything();
    run.draw(papers.First()->name);
}

// False means that the run was stopped; a run that ends without a page throws instead. Letterhead
// and selection must be given before draw.
bool DrawInvoices(const Papers& papers, const QStringList& invoices, PageDocument& document, PageTurn turn) {
    PaperRun run(papers, document);
    run.setLandscape(turn == PageTurn::Landscape);
    giveLetterhead(run);
    run.select("DYNInvcNmbr", invoices);
    if (!run.draw(papers.First()->name)) return false;
    if (document.pageCount() == 0) throw std::runtime_error("Nothing is billed on " + invoices.join(", ").toStdString() + '.');
    return true;
}

QString PDFOfInvoice(const QString& invoice) { return GetReadWritePathConfigUserDSN(db1) + SafeFileName(invoice + ".pdf"); }

// Invoices are finished one by one, so those before a stop or failure keep their attachments.
void StorePDFs(const Papers& papers, const QStringList& invoices) {
    LongWork work("Invoicing", int(invoices.size()));
    for (const QString& invoice : invoices) {
        PageDocument document;
        // The order matters: each step runs only if the one before it succeeded.
        if (!work.Step("Processing.  Invoice = " + invoice) || !DrawInvoices(papers, {invoice}, document) ||
            !writePdf(document, PDFOfInvoice(invoice), "Invoice " + invoice))
            throw EAbort(); // the user has stopped it, or knows why it failed
        // The attachment takes its bytes from the file just written, which stays on disk.
        QFile file(PDFOfInvoice(invoice));
        if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
        StoreAttachment(attachments::Invoice, invoice, "Title:" + invoice, {invoice + ".pdf", file.readAll()});
    }
}
