/*
 * Takes invoices through drawing, printing, mailing and reprinting, and covers the windows for
 * their templates and for career bills. Invoices are handled in groups made of a delivery method
 * and a template key: on opens the window at such a group and runs the work of a test in it, while
 * waiting asks the database which invoices the group still has to send. An invoice leaves its
 * group once it counts as sent, so many tests compare waiting before and after. A print server and
 * a mail server that run inside the test receive the output. As the windows are modal, handlers
 * and expected messages are set up before the click that needs them.
 */
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/errors.h"
#include "core/sql.h"
#include "payroll/invoices/invoice_group.h"
#include "payroll/screens.h"
#include "platform/mail_account.h"
#include "platform/mime.h"
#include "platform/office/office.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/rich_text/rich_text.h"
#include "screens/records/attachments.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/mail_servers.h"
#include "support/person.h"
#include "support/print_server.h"
#include "support/row_menu.h"

#include <QFileInfo>
#include <QLabel>
#include <QProcess>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QTemporaryDir>

namespace {

// An agency whose newest invoices wait: to be printed and to be mailed.
class Invoicing : public testing::Test {
protected:
    Invoicing() { RegisterPayrollScreens(); }

    // Opens the window on a group and works there; closes it then.
    static void on(const char* delivery, const char* format, const std::function<void(TBForm&, TQORGridSQL&)>& work,
                   const char* mode = "PRINT") {
        // The handler can hold references to the arguments because OpenScreen returns after the
        // window has closed, which the handler does itself once the work is done.
        const InNextDialog window([&](QDialog& dialog) {
            auto& groups = *dialog.findChild<TQORGridSQL*>("GridInvoicePrint");
            // An empty delivery skips the selection. The modes for a range need this, because
            // their window has no group to select until a range has been entered.
            EXPECT_TRUE(!*delivery || groups.SelectRow({"Delivery Method", "Template Key"}, {delivery, format}));
            work(dynamic_cast<TBForm&>(dialog), groups);
            dialog.close();
        });
        OpenScreen({.screen = "BO01", .detail = mode});
    }
    // Builds the group anew at each call, so the answer follows the current state of the database.
    // It takes the bare code such as PRT, whereas the grid is searched for "PRT: Print".
    static QStringList waiting(const char* delivery, const char* format) { return InvoiceGroup{delivery, format, 1}.Invoices(); }

    DemoSession session;
};

} // namespace

// SHOTS=<folder> keeps the PDF.
TEST_F(Invoicing, EveryFormatHasItsPaper) {
    // Reads the formats from the table instead of naming them, so a format that is added there is
    // drawn here too. The trace puts its code into any failure message.
    for (const QString& format : db1.Query("SELECT Code FROM CodeRMInvoiceFormat").texts()) {
        SCOPED_TRACE(format.toStdString());
        const QStringList invoices = waiting("PRT", qPrintable(format));
        for (const PageTurn turn : {PageTurn::Portrait, PageTurn::Landscape}) {
            PageDocument document;
            EXPECT_TRUE(DrawInvoices(InvoicePapers(format), invoices, document, turn));
            // Three invoices need at least three pages; long ones may take more. A format with
            // nothing waiting passes with zero.
            EXPECT_GE(document.pageCount(), invoices.size()) << "each begins on a page of its own";
            // The suffix keeps the landscape file from replacing the portrait one of the same
            // format.
            if (const QString folder = qEnvironmentVariable("SHOTS"); !folder.isEmpty())
                writePdf(document, folder + "/invoice" + format + (turn == PageTurn::Portrait ? "" : "wide") + ".pdf", format);
        }
    }
    // Three ways in which a template can be refused, each with a message followed by EAbort: wrong
    // billing type, unknown code, and a template whose file is empty in the database. The billing
    // type stays DYN to the end, so the last case also shows that a missing file is reported ahead
    // of the wrong type.
    session.answers.expect("This invoice template is not compatible");
    Configure(Key::BillingType, "DYN");
    EXPECT_THROW(InvoicePapers("STD"), EAbort);
    session.answers.expect("is not available in your database");
    EXPECT_THROW(InvoicePapers("NONE"), EAbort);
    db1.Execute("UPDATE QORSysWorkstationFiles SET BinaryImage = NULL");
    session.answers.expect("is not available in your database");
    EXPECT_THROW(InvoicePapers("STD"), EAbort);
}

TEST_F(Invoicing, NamesEverybodyAndTheDepartment) { // also after an import, whose slips have no numbers of their own
    // Picks the invoice with the largest number of different last names, as an invoice for one
    // person could not show that everybody is named. The second variable is built from the first
    // and serves as the tail of the queries below.
    const QString invoice = db1.ExecuteCommand("SELECT TOP 1 DYNInvcNmbr FROM V_EnhancedInvoiceDYN WHERE BPTemplateCode = 'DET' GROUP BY "
                                               "DYNInvcNmbr ORDER BY COUNT(DISTINCT Last_Name) DESC"),
                  ofInvoice = " FROM V_EnhancedInvoiceDYN WHERE DYNInvcNmbr = '" + invoice + "'";
    // Recreates the state after an import by removing the slip numbers, and has the profiles break
    // the invoice by a field that holds the department. Both statements go to the server as one
    // batch.
    db1.Execute("UPDATE AIM_Timecard SET DocumentNumber = NULL, InvoiceField01Data = 'Dock 7' WHERE TimecardKey IN (SELECT TimecardKey" +
                ofInvoice + ") UPDATE CustomerBillingProfile SET InvoiceField01Break = 1");
    PageDocument document;
    EXPECT_TRUE(DrawInvoices(InvoicePapers("DET"), {invoice}, document));
    const QString file = session.folder() + "/invoice.pdf";
    EXPECT_TRUE(writePdf(document, file, invoice));
    QProcess reader;
    // Needs the pdftotext program on the machine. The final dash sends the text to standard
    // output, where it can be read without a second file.
    reader.start("pdftotext", {"-layout", file, "-"});
    EXPECT_TRUE(reader.waitForFinished());
    // The layout option pads columns with spaces. simplified reduces each run of white space to
    // one space, so that a first and a last name are found side by side.
    const QString text = QString::fromUtf8(reader.readAllStandardOutput()).simplified();
    const QStringList people = db1.Query("SELECT DISTINCT RTRIM(First_Name) + ' ' + RTRIM(Last_Name)" + ofInvoice).texts();
    // Makes sure that the invoice chosen above really has more than one person on it.
    EXPECT_GT(people.size(), 1);
    for (const QString& shown : people + QStringList{"Dock 7"}) EXPECT_TRUE(text.contains(shown)) << shown.toStdString();
}

TEST_F(Invoicing, LetterheadComesInParts) {
    // The name is cut at its slashes into four parts: Staff, 1 Main St, an empty second address
    // line, and Gary, IN. The empty part has to keep its place, or the city would move up into the
    // address.
    Configure(Key::InvoiceName, "Staff / 1 Main St / / Gary, IN");
    Configure(Key::InvoicePhoneFax, "555-0100/555-0101");
    // The conditions do the checking: the query gives its single row when all six parts have the
    // expected values. If one differs there is no row, thus no page, and drawing throws.
    const Papers papers = Papers::Read("paper A A\n"
                                       "  rows SELECT :InvoiceName AS Name WHERE :InvoiceName = 'Staff' AND "
                                       ":InvoiceAddress1 = '1 Main St' AND :InvoiceAddress2 = '' AND "
                                       ":InvoiceCSZ = 'Gary, IN' AND :InvoicePhone = '555-0100' AND "
                                       ":InvoiceFax = '555-0101';\n"
                                       "    text\n"
                                       "      | {Name}\n");
    PageDocument document;
    EXPECT_TRUE(DrawInvoices(papers, {"IVC0000001"}, document)); // throws when it has no page
}

// No run prints a memo: it is looked at by itself. The office may leave out the zeros of the documents' numbers.
TEST_F(Invoicing, MemosAreLookedAtAndPrinted) {
    const QString memo = db1.ExecuteCommand("SELECT MAX(DocumentKey) FROM AR_DOCUMENT WHERE DocumentKey LIKE 'CRM%'");
    // Style 1 of CONVERT writes money with commas and two decimals, like -1,234.50, which is the
    // form to look for on the paper.
    const QString amount = db1.ExecuteCommand("SELECT CONVERT(varchar(30), Amount, 1) FROM AR_DOCUMENT WHERE "
                                              "DocumentKey = '" +
                                              memo + "'");
    ASSERT_TRUE(amount.startsWith('-'));
    QTemporaryDir folder;
    // Both settings are tried on the same memo, with the window closed at the end of each round so
    // that the next one finds its own preview as the current form.
    for (const bool trims : {false, true}) {
        Configure(Key::InvoiceTrimZeros, trims ? "Yes" : "No");
        OpenScreen({.screen = "INVOICE", .record = memo});
        TBForm& preview = *g_wq.CurrentForm();
        EXPECT_EQ(preview.windowTitle(), "Credit Memo " + memo);
        shoot(preview, "memo");
        // The document is written as a PDF and read back as text, so the test sees what would be
        // on the paper and not what the preview was given.
        ASSERT_TRUE(writePdf(*preview.findChild<PagePreview*>()->document(), folder.filePath("a.pdf"), "x"));
        const QString text = plainText(readRichTextFile(folder.filePath("a.pdf")).content).simplified();
        // With trimming, CRM0000012 is expected as CRM12. The look-behind limits the removal to
        // zeros that directly follow the letters, so zeros further on are kept. The title of the
        // window has the full number in both rounds.
        for (const QString& part :
             {QString("Credit Memo"), amount, trims ? QString(memo).replace(QRegularExpression("(?<=CRM)0+"), "") : memo})
            EXPECT_TRUE(text.contains(part)) << part.toStdString() << " in " << text.toStdString();
        preview.close();
    }
    session.answers.expect("There is nothing on CRM9999999 that you may see.");
    OpenScreen({.screen = "INVOICE", .record = "CRM9999999"});
}

TEST_F(Invoicing, ArePrintedAndKept) {
    const QStringList invoices = waiting("PRT", "DET");
    ASSERT_GT(invoices.size(), 1);
    // Counts the invoices of this group that are marked as done and were printed within the last
    // day, GETDATE() - 1 being 24 hours ago. It is a function because it is asked again after each
    // step.
    const auto printed = [&] {
        return db1
            .ExecuteCommand("SELECT COUNT(DISTINCT DYNInvcNmbr) FROM EINVLineCastDYN WHERE IsPrintNeeded = 0 AND "
                            "PrintDate > GETDATE() - 1 AND DYNInvcNmbr IN (" +
                            BuildSQLInList(invoices) + ")")
            .toInt();
    };
    // Goes through the failures in turn: no printer from the main window, no printer from the
    // preview, and then a colleague who was faster. In none of them may this user's attempt mark
    // an invoice.
    on("PRT: Print", "DET", [&](TBForm& form, TQORGridSQL& groups) {
        shoot(form, "invoicing");
        session.answers.expect("No printer is set up on this workstation.");
        Click(form, "Print");
        EXPECT_EQ(printed(), 0) << "nothing came out";
        // The failed attempt must leave the group in the list. It is selected again so that the
        // next Print has it as its target.
        EXPECT_TRUE(groups.SelectRow({"Delivery Method", "Template Key"}, {"PRT: Print", "DET"}));
        for (const char16_t* choice : {u"pdckPreview", u"rbLandscape"}) form.fieldNamed(choice)->SetEditText("1");
        const InNextDialog preview([&](QDialog& pages) {
            shoot(pages, "invoice_pages");
            // Landscape was ticked in the main window, so the pages have to arrive wider than they
            // are high.
            const QSize paper = pages.findChild<PagePreview*>()->document()->paper();
            EXPECT_GT(paper.width(), paper.height());
            session.answers.expect("No printer is set up on this workstation.");
            Click(dynamic_cast<TBForm&>(pages), "Print");
            // Plays the colleague: one invoice is marked as sent while the preview is open, so
            // printing the same pages has to be refused.
            MarkSent({invoices.last()}, 1);
            session.answers.expect("A colleague has credited, printed or mailed some of these invoices.");
            Click(dynamic_cast<TBForm&>(pages), "Print");
            pages.close();
        });
        Click(form, "Print");
        // Waits until the main window is the active one again, before its state is examined.
        EXPECT_SOON(QApplication::activeModalWidget() == &form);
        // The one invoice is that of the colleague, marked through MarkSent above.
        EXPECT_EQ(printed(), 1) << "the others were only looked at";
        EXPECT_TRUE(groups.SelectRow({"Delivery Method", "Template Key"}, {"PRT: Print", "DET"}));
        // The group is locked while somebody works on it. The lock has to go when the preview is
        // done, or the group would stay blocked for other desks.
        EXPECT_SOON(db1.ExecuteCommand("SELECT COUNT(*) FROM CFG_Lock WHERE Table_Name = 'Invoice group'") == "0");
    });
    // The PDF is kept as an attachment although no printer took the pages. Its content has to
    // begin with the signature that PDF files start with.
    const QString kept = db1.ExecuteCommand("SELECT MAX(Attachment_ID) FROM ATTACHMENTS WHERE Type = 'IVC' AND FileName = " +
                                            QuotedStr(invoices.first() + ".pdf"));
    EXPECT_TRUE(ReadAttachment(kept).content.startsWith("%PDF"));
}

// Nobody prints them a second time, but he who still has them before him.
TEST_F(Invoicing, CountAsSentOnceAPrinterHasThem) {
    const PrintServer printer("Desk", PrintServer::Taken);
    for (const char* format : {"DET", "STD"}) {
        EXPECT_FALSE(waiting("PRT", format).isEmpty());
        on("PRT: Print", format, [&](TBForm& form, TQORGridSQL& groups) {
            // The first letter tells the two rounds apart: STD goes through the preview, DET goes
            // straight to the printer.
            form.fieldNamed(u"pdckPreview")->SetEditText(*format == 'S' ? "1" : "0");
            // The handler is created for the round with a preview only. The optional keeps it
            // alive beyond the if statement, until the click below has opened the window.
            std::optional<InNextDialog> preview;
            if (*format == 'S')
                preview.emplace([](QDialog& pages) {
                    const QSize paper = pages.findChild<PagePreview*>()->document()->paper();
                    EXPECT_GT(paper.height(), paper.width());
                    // Prints twice from the same preview. The first copy makes the invoices count
                    // as sent, and the second must still come out, without the refusal that a
                    // colleague's change would cause.
                    for (int copy = 0; copy < 2; ++copy) Click(dynamic_cast<TBForm&>(pages), "Print");
                    pages.close();
                });
            Click(form, "Print");
            // Once the printer has taken the pages nothing waits any more, and the group is gone
            // from the list as well.
            EXPECT_SOON(waiting("PRT", format).isEmpty());
            EXPECT_FALSE(groups.SelectRow({"Delivery Method", "Template Key"}, {"PRT: Print", format}));
        });
    }
}

TEST_F(Invoicing, GoOutFromOneDeskAtATime) {
    const QStringList before = waiting("PRT", "DET");
    on("PRT: Print", "DET", [&](TBForm& window, TQORGridSQL&) {
        // Holds the lock of the same group under another user's name until the end of this
        // function, so it covers the click. The name consists of the delivery, the format and the
        // 1 that waiting uses too.
        const OtherDesk anna("Invoice group", "PRT DET 1");
        session.answers.expect("Invoice group PRT DET 1 is in use by ANNA since ");
        Click(window, "Print");
    });
    EXPECT_EQ(waiting("PRT", "DET"), before);
}

// An invoice of a branch that the user may not see is left to others.
TEST_F(Invoicing, LeaveForeignBranchesAlone) {
    const QStringList invoices = waiting("PRT", "STD");
    Configure(Key::BranchFilter, "BRANCH");
    // The order matters: every invoice goes to the user's own branch first and the second one is
    // then moved to another. The other way round, the general update would undo the exception. The
    // privileges are deleted so that the user is left with his own branch.
    db1.Execute("DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE UPDATE CFG_UserProfile SET Branch_ID = 'JOL' "
                "UPDATE EINVLineCastDYN SET OMProfitCenterKey = 'JOL' "
                "UPDATE EINVLineCastDYN SET OMProfitCenterKey = 'MKE' WHERE DYNInvcNmbr = " +
                QuotedStr(invoices[1]));
    QStringList own = invoices;
    own.removeAt(1);
    EXPECT_EQ(waiting("PRT", "STD"), own);
    on("PRT: Print", "STD", [&](TBForm&, TQORGridSQL& groups) {
        // The number shown in the list has to leave out the foreign invoice, too, and not just the
        // work that is done on the group.
        EXPECT_EQ(groups.CellText("Invoices").toInt(), own.size());
        Choose(groups.view(), "Mark as Printed/Emailed");
        EXPECT_FALSE(groups.SelectRow({"Delivery Method", "Template Key"}, {"PRT: Print", "STD"}));
    });
    db1.Execute("EXECUTE DYN_EINV_RANGESET 'REPRINT', " + QuotedStr(invoices.first()) + ", " + QuotedStr(invoices.last()) + ", 'demo'");
    // The foreign invoice lies inside the range and was in the marked group before it changed
    // branch. It must still have its 1 after both operations.
    EXPECT_EQ(db1.ExecuteCommand("SELECT MAX(IsPrintNeeded) FROM EINVLineCastDYN WHERE DYNInvcNmbr = " + QuotedStr(invoices[1])), "1");
}

TEST_F(Invoicing, RangesGoOutAgain) {
    // Gives one invoice an outdated template and delivery method, to see whether RECAST replaces
    // them with current ones.
    db1.Execute("UPDATE EINVLineCastDYN SET BPTemplateCode = 'OLD', Invoice_Delivery_Method = 'OLD' WHERE DYNInvcNmbr = 'IVC0000002'");
    // An empty start and letters without a usable number are refused. The accepted case starts at
    // crm1, in small letters and without zeros, and runs from the credit memos to the third
    // invoice.
    const struct {
        const char *first, *last;
        bool accepted;
    } cases[] = {{"", "IVC0000003", false}, {"b", "a", false}, {"b", "1a", false}, {"crm1", "IVC0000003", true}};
    on(
        "", "",
        [&](TBForm& form, TQORGridSQL& groups) {
            shoot(form, "invoice_range");
            for (const auto& [first, last, accepted] : cases) {
                form.fieldNamed(u"dfInvoiceBegin")->SetEditText(first);
                form.fieldNamed(u"dfInvoiceEnd")->SetEditText(last);
                Press(Qt::Key_F9);
                // The list of groups appears when the range is accepted and stays hidden
                // otherwise. The accepted case is the last one, because the checks after the loop
                // need the list.
                EXPECT_EQ(groups.isVisible(), accepted) << first;
            }
            EXPECT_EQ(groups.CellText("Reprint Key"), "2") << "not the invoices that others have yet to send";
            shoot(form, "invoice_range_done");
        },
        "RECAST");
    db1.Execute("EXECUTE AR_INVOICE_PRINTNEEDED_UPDATE 'IVC0000001, IVC0000002', 1"); // a colleague's printer has finished the old ones
    // The range takes in IVC0000001 to IVC0000003, so three are expected although it begins among
    // the memos. The late report of a finished print must not take the first two out again.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(DISTINCT DYNInvcNmbr) FROM EINVLineCastDYN WHERE IsPrintNeeded = 2"), "3") << "no memo";
    // No row may have the outdated value in either column, which shows that RECAST set both
    // template and delivery anew.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM EINVLineCastDYN WHERE 'OLD' IN (BPTemplateCode, Invoice_Delivery_Method)"), "0");
    db1.Execute("UPDATE EINVLineCastDYN SET BPTemplateCode = 'OLD' WHERE DYNInvcNmbr = 'IVC0000005'");
    on(
        "", "",
        [&](TBForm& form, TQORGridSQL& groups) { // a single one, as it was
            // The same short number at both ends makes a range of one invoice, IVC5 standing for
            // IVC0000005.
            for (const char* field : {"dfInvoiceBegin", "dfInvoiceEnd"}) form.fieldNamed(QString(field))->SetEditText("IVC5");
            Press(Qt::Key_F9);
            // Joined text again: one invoice, and the template OLD. Unlike RECAST, REPRINT keeps
            // the template that the invoice had.
            EXPECT_EQ(groups.CellText("Invoices") + groups.CellText("Template Key"), "1OLD");
        },
        "REPRINT");
}

// Each goes to its customer, with its PDF. One that isn't taken waits on with those behind it, and no other goes
// twice.
TEST_F(Invoicing, AreMailed) {
    // Receives the mails, and lets the test look at them through taken. The account stored next
    // directs the program to it.
    const OutgoingServer server;
    storeMailAccount(server.account());
    const QStringList invoices = waiting("EML", "STD");
    const auto profileOf = [](const QString& invoice) {
        return db1.ExecuteCommand("SELECT BillingProfileKey FROM AR_DOCUMENT WHERE DocumentKey = " + QuotedStr(invoice));
    };
    // Changes the address in the billing profile behind an invoice, since the invoice itself has
    // none.
    const auto address = [&](const QString& invoice, const char* mail) {
        db1.Execute(QString("UPDATE CustomerBillingProfile SET InternetSMTPEmail = '%1' WHERE BillingProfileKey = ").arg(mail) +
                    QuotedStr(profileOf(invoice)));
    };
    // Has to run as one batch in this order. SCOPE_IDENTITY gives the key of the latest insert, so
    // the profiles are tied to the first template before the second one is added. The nine
    // recipients at the end belong to the profile of the first invoice.
    db1.Execute(
        "DELETE FROM CustomerBillingProfileRecipient "
        "INSERT INTO HistoryTemplate (DescriptionShort, Template_Type, HistorySubject, TemplateText) VALUES "
        "('No longer for invoices', 'EMP', 'Old', 'Old') "
        "UPDATE CustomerBillingProfile SET Email_Template_Key = SCOPE_IDENTITY() "
        "INSERT INTO HistoryTemplate (DescriptionShort, Template_Type, HistorySubject, TemplateText) VALUES "
        "('Reminder', 'INV', 'For $$$CustomerName$$$', 'Please pay.$$$InvoiceNumber$$$') "
        "INSERT INTO CustomerBillingProfileRecipient (BillingProfileKey, InternetSMTPEmail) SELECT '" +
        profileOf(invoices[0]) +
        "', 'copy' + Number + '@example.com' FROM (VALUES ('1'), ('2'), ('3'), ('4'), ('5'), ('6'), ('7'), ('8'), ('9')) COPY (Number)");
    // Opens the group, starts mailing with F9, lets the caller work in the mail window and then
    // clicks Send All. Afterwards the group has to be listed exactly when something in it still
    // waits.
    const auto send = [&](const std::function<void(TBForm&)>& before = {}) {
        on("EML: E-mail", "STD", [&](TBForm&, TQORGridSQL& groups) {
            {
                const InNextDialog mails([&](QDialog& dialog) {
                    if (before) before(dynamic_cast<TBForm&>(dialog));
                    Click(dynamic_cast<TBForm&>(dialog), "Send All");
                });
                Press(Qt::Key_F9);
            }
            const bool isListed = groups.SelectRow({"Delivery Method", "Template Key"}, {"EML: E-mail", "STD"});
            EXPECT_EQ(isListed, !waiting("EML", "STD").isEmpty());
        });
    };
    // A missing address is found before the sending begins: it concerns the third invoice, yet not
    // even the first two may go out.
    address(invoices[2], "");
    session.answers.expect(
        db1.ExecuteCommand("SELECT 'Document: " + invoices[2] +
                           "' + CHAR(13) + CHAR(10) + 'Billing profile: ' + "
                           "ProfileDescription + CHAR(13) + CHAR(10) + 'Customer: ' + Customer_Name FROM "
                           "CustomerBillingProfile, CustomerMaster WHERE Customer_ID = CustomerKey AND BillingProfileKey = " +
                           QuotedStr(profileOf(invoices[2]))));
    send();
    EXPECT_TRUE(server.taken().isEmpty());

    address(invoices[2], "refused@example.com");
    // Takes the place of the template window. Each opening changes the stored text to "Please pay
    // soon", which shows later whether the mail window picks up the change.
    RegisterOpener("HISTORYTEMPLATES", [](const Opening&) { // somebody corrects the text there
        db1.Execute("UPDATE HistoryTemplate SET TemplateText = 'Please pay soon.$$$InvoiceNumber$$$' WHERE DescriptionShort = 'Reminder'");
    });
    // Queued in the order in which the steps below lead to them. The first belongs to the click on
    // btnNext while a newly chosen template has not been applied, the second to the Apply that the
    // trigger stops.
    session.answers.expect("Please save before navigating");
    session.answers.expect("Problems encountered during save operation:\r\n\r\nNot now");
    session.answers.expect(": InvoiceNumber\r", Answer::Yes);
    session.answers.expect("Related email address: refused@example.com\r\n\r\nThe mail server refuses this address");
    send([&](TBForm& mail) {
        shoot(mail, "invoice_mail");
        const int all = int(invoices.size());
        // With five invoices the label runs through 5 of 5, 4 of 5, 5 of 5 and 1 of 5. The steps
        // build on each other, as every button starts from where the previous one ended.
        for (const auto& [way, row] : {std::pair{"btnLast", all}, {"btnPrevious", all - 1}, {"btnNext", all}, {"btnFirst", 1}}) {
            ClickButton(mail, way);
            EXPECT_EQ(mail.findChild<QLabel*>("lblViewing")->text(), QString("Viewing %1 of %2").arg(row).arg(all));
        }
        // The reminder was inserted last and therefore has the highest key.
        const QString reminder = db1.ExecuteCommand("SELECT MAX(TemplateKey) FROM HistoryTemplate");
        const QAction& apply = *mail.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Apply");
        EXPECT_FALSE(apply.isEnabled()) << "nothing has changed";
        mail.fieldNamed(u"pdcmbTemplate")->SetEditText(reminder);
        ClickButton(mail, "btnNext");
        // Visiting the templates must not lose the choice that is still open.
        ClickButton(mail, "cmdHistTemplates");
        EXPECT_TRUE(mail.fieldNamed(u"pdcmbTemplate")->GetEditText().startsWith(reminder + " - ")) << "still to be applied";
        // The visit has changed the stored text, so the original is put back. Otherwise the last
        // check could not tell a refreshed body from an old one.
        db1.Execute("UPDATE HistoryTemplate SET TemplateText = 'Please pay.$$$InvoiceNumber$$$' WHERE DescriptionShort = 'Reminder'");
        // The trigger makes the update of the profile fail. Apply has to stay enabled then, so
        // that the same click works once the trigger is dropped.
        Define("CREATE TRIGGER NotNow ON CustomerBillingProfile FOR UPDATE AS THROW 50000, 'Not now', 1");
        Click(mail, "Apply");
        EXPECT_TRUE(apply.isEnabled());
        Define("DROP TRIGGER NotNow");
        Click(mail, "Apply");
        EXPECT_EQ(mail.fieldNamed(u"pdmemoBody")->GetEditText(), "Please pay.$$$InvoiceNumber$$$");
        // With the template applied, coming back from its window brings the corrected text into
        // the body at once.
        ClickButton(mail, "cmdHistTemplates");
        EXPECT_EQ(mail.fieldNamed(u"pdmemoBody")->GetEditText(), "Please pay soon.$$$InvoiceNumber$$$");
    });
    // The first two are sent and the third is refused, which stops the run. The third and all
    // behind it go on waiting, which is what mid(2) describes.
    EXPECT_EQ(server.taken().size(), 2);
    const QByteArray first = server.taken().value(0);
    EXPECT_TRUE(first.contains(invoices[0].toUtf8() + ".pdf"));
    // All nine further recipients have to be on the one mail for the first invoice.
    for (int copy = 1; copy <= 9; ++copy) EXPECT_TRUE(first.contains("copy" + QByteArray::number(copy) + "@example.com")) << copy;
    EXPECT_FALSE(first.contains("$$$"));
    EXPECT_EQ(waiting("EML", "STD"), invoices.mid(2));

    // With a good address the run goes on from the third invoice. The last one is marked by a
    // colleague while the window is open, so it is reported and left out: of five invoices the
    // server has four in the end, counting the two from before.
    address(invoices[2], "pay@example.com");
    session.answers.expect("Not sent, because a colleague has credited, printed or mailed them:\r\n" + invoices.last());
    session.answers.expect("Invoice emails sent");
    send([&](TBForm& mail) {
        ClickButton(mail, "btnLast"); // whichever is looked at
        MarkSent({invoices.last()}, 1);
    });
    EXPECT_EQ(server.taken().size(), invoices.size() - 1);
    EXPECT_TRUE(waiting("EML", "STD").isEmpty());
}

// Stops the work that he is shown, once that holds.
class Impatient : public QObject {
public:
    // A filter on the application sees the events of every object, so the window needn't be known
    // beforehand. Qt removes the filter when this object is destroyed.
    explicit Impatient(std::function<bool()> condition) : condition_(std::move(condition)) { qApp->installEventFilter(this); }
    // Acts when the progress window is shown: it waits for the condition while events go on being
    // processed, then cancels the window. If the condition isn't met in time, nothing is
    // cancelled. Returning false lets each event take its normal course.
    bool eventFilter(QObject* window, QEvent* event) override {
        if (window->objectName() == "LongWork" && event->type() == QEvent::Show && QTest::qWaitFor(condition_))
            dynamic_cast<QDialog&>(*window).reject();
        return false;
    }

private:
    const std::function<bool()> condition_;
};

// Nobody gets an invoice twice, and none is forgotten: the user decides.
TEST_F(Invoicing, MayHaveArrivedWhenSomebodyStopsWaiting) {
    const OutgoingServer server;
    storeMailAccount(server.account());
    db1.Execute("UPDATE CustomerBillingProfile SET InternetSMTPEmail = 'slow@example.com'");
    // No comes first because it leaves the group waiting, which gives the second round something
    // to send. After Yes the group is empty.
    for (const bool counts : {false, true}) {
        // The number of mails is captured when the object is created, so the condition means that
        // one more has reached the server. The user thus gives up after the server has the mail
        // and before the program has heard of it.
        const Impatient user([&, before = server.taken().size()] { return server.taken().size() > before; });
        session.answers.expect("Count it as sent?", counts ? Answer::Yes : Answer::No);
        session.answers.expect(counts ? "Invoice emails sent" : "Problem encountered during email transmission.");
        on("EML: E-mail", "SUM", [](TBForm&, TQORGridSQL&) {
            const InNextDialog mails([](QDialog& dialog) { Click(dynamic_cast<TBForm&>(dialog), "Send All"); });
            Press(Qt::Key_F9);
        });
        EXPECT_EQ(waiting("EML", "SUM").isEmpty(), counts);
    }
}

TEST_F(Invoicing, TemplatesAreKeptInTheDatabase) {
    // The name has two dots on purpose. The database is expected to keep BILL.V2, so the last
    // extension alone is cut off and the rest is put into capitals.
    const QString path = session.folder() + "/bill.v2.rpt";
    const QByteArray paper = "paper BILL Bill\n  rows SELECT * FROM V_EnhancedInvoiceMAN WHERE :selection AND :TrimZeros <> '2';\n    "
                             "text\n      | {DYNInvcNmbr}\n";
    writeFile(path, paper);
    const InNextDialog window([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        shoot(form, "invoice_templates");
        // The first round adds the template, the second enters the same code again and declines to
        // replace it.
        for (const bool again : {false, true}) {
            Click(form, "New");
            EXPECT_SOON(!form.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled()); // nothing was entered
            form.fieldNamed(u"pdedIdentification")->SetEditText("BILL");
            form.fieldNamed(u"pdedDescription")->SetEditText(again ? "Bob's bill" : "Ann's bill");
            form.fieldNamed(u"pdedInvoiceFormat")->SetEditText("Plain paper");
            const InNextDialog choice(File(path));
            Front(form);
            form.fieldNamed(u"pdedFormDescription")->FocusEdit();
            Press(Qt::Key_F2);
            if (!again) { // it would stop the printing of its whole group
                // The file changes after it has been chosen, so Update has to read and check it at
                // that moment. The message names the unknown part, and the good file is put back
                // for the next attempt.
                writeFile(path, paper + "    use Letterhed\n");
                session.answers.expect("Letterhed");
                Click(form, "Update");
                writeFile(path, paper);
            }
            session.answers.expect(again ? "There is already a template BILL" : "Successfully Uploaded", again ? Answer::No : Answer::OK);
            Click(form, "Update");
            if (!again) {
                EXPECT_EQ(shown(form, "pdedIdentification"), "") << "the next one can be entered";
            }
            EXPECT_TRUE(again || form.findChild<TQORGridSQL*>()->SelectRow({"Identification"}, {"BILL"})) << "it is listed at once";
        }
        Click(form, "New");
        // Leaving an entry that is still empty asks nothing. Selecting the row also loads the
        // values that the colleague changes right after.
        EXPECT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({"Identification"}, {"BILL"}));
        db1.Execute("UPDATE CodeRMInvoiceFormat SET Description = 'Eve''s bill' WHERE Code = 'BILL'"); // by a colleague
        {
            const InNextDialog choice(File(path));
            form.fieldNamed(u"pdedFormDescription")->FocusEdit();
            Press(Qt::Key_F2);
        }
        Type(form, "pdedDescription", "Ann's new bill");
        // The form still has the old description, so Update has to notice the colleague's change
        // and show his text instead of overwriting it unasked.
        session.answers.expect("Eve's bill");
        EXPECT_SOON(form.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled());
        Click(form, "Update");
        Type(form, "pdedDescription", "Bill");
        // Going to another row with unsaved changes asks first. After Yes the upload comes before
        // the move, and the row that was asked for is selected in the end.
        session.answers.expect("Save them before switching?", Answer::Yes);
        session.answers.expect("Successfully Uploaded");
        EXPECT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({"Identification"}, {"DET"}));
        EXPECT_EQ(shown(form, "pdedIdentification"), "DET") << "the one that he went to";
        dialog.close();
    });
    OpenScreen({.screen = "INVOICETEMPLATES"});
    EXPECT_EQ(rowOf("SELECT Description, CrystalRPT FROM CodeRMInvoiceFormat WHERE Code = 'BILL'"), "Bill|BILL.V2|");
    PageDocument document;
    // Draws an invoice with the uploaded template, which shows that it comes back from the
    // database in usable form.
    EXPECT_TRUE(DrawInvoices(InvoicePapers("BILL"), {"IVC0000001"}, document));
}

TEST_F(Invoicing, PlacementsWaitForTheirBill) {
    for (const bool writes : {false, true}) {
        // The user is shared by the whole program, so his permission is put back at the end of
        // each scope, even when the test leaves it early.
        const QScopedValueRollback letters(User.MSWordAccessOK, writes);
        OpenScreen({.screen = "OM10"});
        TBForm& form = *OpenScreenWithID("OM10");
        EXPECT_EQ(form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Print Invoice")->isEnabled(), writes);
        form.close();
        // A closed form is deleted through a posted event, which waits for the event loop. Sending
        // it by hand clears the form away, so the next search for OM10 can't find the old one.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    const QScopedValueRollback letters(User.MSWordAccessOK, true);
    OpenScreen({.screen = "OM10"});
    TBForm& list = *OpenScreenWithID("OM10");
    Front(list);
    shoot(list, "career_billing");
    auto& rows = *list.findChild<TQORGridSQL*>("viewGridSQL");
    EXPECT_EQ(rows.GetRowCount(), 1);
    // Withdraws the approval behind the window's back, and F5 has to bring the list up to date.
    // With no row left there is nothing to print, although the user has the permission.
    db1.Execute("UPDATE OrderCareer SET InvoiceIsApproved = 0");
    Press(Qt::Key_F5);
    EXPECT_EQ_SOON(rows.GetRowCount(), 0);
    EXPECT_FALSE(list.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Print Invoice")->isEnabled());
    db1.Execute("UPDATE OrderCareer SET InvoiceIsApproved = 1");
    // This time no key is pressed: the list has to reload because it is told that the table has
    // changed.
    recordChanges.Tell("OrderCareer"); // as whoever deletes its slip does
    EXPECT_SOON(rows.GetRowCount() > 0);
}
