/*
 * Lists the groups of invoices that wait to leave the office and prints or mails the one chosen.
 * Opened with the detail of a range, the dialog first asks for two invoice numbers, has the
 * database mark what lies between them, and then turns into the list. The field range_ says which
 * of the two faces is up, and the save button, a double click and the captions follow it. Sending
 * takes a lock on the group, reads its invoices again, stores their PDFs, and then prints here or
 * hands over to the mail window. Printed invoices are marked as sent after the printer has
 * accepted the pages.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/label.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/row_lock.h"
#include "papers/paper_preview.h"
#include "payroll/invoices/invoice_group.h"
#include "payroll/invoices/mail_preview.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/printer.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QPrinter>
#include <QRegularExpression>

namespace {

// What is said while a range of invoices is marked to go out again.
struct RangeMode {
    // The detail is matched against what the window is opened with and also goes to the database
    // as the first argument. The other texts are wording: verb captions the save button, and wish
    // fills the gap in the instructions.
    const char *detail, *verb, *title, *subtitle, *wish;
};
// The order counts: showPage() compares with the first entry to decide whether the explanation of
// the groups is shown.
constexpr RangeMode ranges[] = {
    {"REPRINT", "Reprint", "Reprint Enhanced Invoices", "This will designate the given range of enhanced invoices for printing.", "print"},
    {"RECAST", "Recast", "Recast Enhanced Invoice Line Items", "This will recast all line items for a given range of invoices.", "recast"}};

// Brings the invoices out of the office, group by group. A range of old ones can be put among them first.
class TDlgDynamicsBackOffice : public TBaseOKCancelForm {
public:
    // A detail that matches no entry leaves range_ null, and the window starts with the groups.
    // The pointer aims into the static table, so it stays valid for as long as the dialog lives.
    explicit TDlgDynamicsBackOffice(const QString& detail) : TBaseOKCancelForm("BO01") {
        for (const RangeMode& range : ranges)
            if (detail == range.detail) range_ = &range;
        lbTitle.setProperty("heading", true);
        lbRecast.setWordWrap(true);
        for (QLabel* text : {&lbSubtitle, &lbExplain}) text->setProperty("quiet", true);
    }

private:
    const RangeMode* range_ = nullptr; // none: the groups are shown
    QAction* save_ = nullptr;

    QLabel& lbTitle = widget("lbTitle", new QLabel);
    QLabel& lbSubtitle = widget("lbSubtitle", new QLabel);
    QLabel& lbExplain = widget("lbExplain", new QLabel);
    TQORLabel& lbLastTotal = field<TQORLabel>("lbLastTotal", "Last Total and Transfer Date");

    QGroupBox& tsRecastReprint = group(" Range ");
    QLabel& lbRecast = widget("lbRecast", new QLabel);
    TQORxEdit& dfInvoiceBegin = field<TQORxEdit>("dfInvoiceBegin", "Beginning Invoice Number").length(20);
    TQORxEdit& dfInvoiceEnd = field<TQORxEdit>("dfInvoiceEnd", "Ending Invoice Number").length(20);

    QGroupBox& tsPrint = group(" Invoices ");
    TQORGridSQL& GridInvoicePrint = widget("GridInvoicePrint", new TQORGridSQL("GRID_INVOICE_PRINT_EX"));
    TQORCombo& pdcmbPrinters = field<TQORCombo>("pdcmbPrinters", "Print To").left();
    TQORCheckbox& pdckPreview = field<TQORCheckbox>("pdckPreview", "Preview").right();
    QGroupBox& grpOrientation = group(" Orientation ");
    TQORRadioButton& rbPortrait = field<TQORRadioButton>("rbPortrait", "Portrait", "Orientation").left();
    TQORRadioButton& rbLandscape = field<TQORRadioButton>("rbLandscape", "Landscape", "Orientation").beside();

    void FormCreate() override {
        save_ = menu().SaveMenu();
        QStringList printers = QPrinterInfo::availablePrinterNames();
        printers.sort(Qt::CaseInsensitive);
        pdcmbPrinters.SetItems(printers);
        resize(1080, 660); // for the groups, which follow a range
        GridInvoicePrint.SetEmptyText("No invoice is waiting to be printed or mailed");
        // Rows count from 1, so a row of 0 or less means that none is selected and there is
        // nothing to mark.
        GridInvoicePrint.SetRowMenu([this](QMenu& items) {
            items.addAction("Mark as Printed/Emailed", this, handler([this] { mark(); }))
                ->setEnabled(MaySave() && GridInvoicePrint.GetRow() > 0);
        });
        connect(&GridInvoicePrint, &TQORGridSQL::clicked, this, handler([this] { fitToGroup(); }));
        // A double click calls bSaveClick() directly, past the button, so the button's state has
        // to be asked for here. Otherwise a group could be sent by a user who may not save.
        connect(&GridInvoicePrint, &TQORGridSQL::doubleClicked, this, handler([this] {
            if (save_->isEnabled()) bSaveClick();
        }));
    }

    void FormShow() override {
        setWindowTitle("Calvane Back Office");
        lbLastTotal.Load(db1.Config(Key::BackofficeUpdated));
        pdcmbPrinters.SetEditText(usualPrinter().printerName());
        rbPortrait.SetChecked(true);
        range_ ? askForRange() : begin();
    }

    // Visibility hangs on range_ alone, so this has to run again whenever range_ changes.
    void showPage() {
        tsRecastReprint.setVisible(range_);
        tsPrint.setVisible(!range_);
        grpOrientation.setVisible(!range_);
        lbExplain.setVisible(!range_ || range_ == &ranges[0]);
        lbExplain.setText(
            "Invoices are grouped together by the handling code and the type\nof form specified in the template so that there is "
            "no need to\nchange paper forms during the printing of the group of invoices.\nIf the Billing Profile’s delivery "
            "code is set to EML - Email\nInvoice, the invoices will be sent via email.");
    }

    // --- A range

    void askForRange() {
        showPage();
        save_->setText(range_->verb);
        lbTitle.setText(range_->title);
        lbSubtitle.setText(range_->subtitle);
        lbRecast.setText(QString("Enter the range of invoices you would like to %1.  After entering and accepting this "
                                 "range, you will be taken to the Print Enhanced Invoice screen.")
                             .arg(range_->wish));
        dfInvoiceBegin.FocusEdit();
    }

    void acceptRange() {
        const WaitCursor wait;
        // The first empty number gets the focus and ends the attempt before anything reaches the
        // database. As range_ is still set, the user can complete the range and accept again.
        for (TQORxEdit* number : {&dfInvoiceBegin, &dfInvoiceEnd}) {
            number->SetEditText(number->GetEditText().toUpper());
            if (number->GetEditText().isEmpty()) return number->FocusEdit();
        }
        const QString first = dfInvoiceBegin.GetEditText(), last = dfInvoiceEnd.GetEditText();
        // Drops whatever is not a digit: IVC0000010 gives 10. A text without digits, or with more
        // than a 64-bit number holds, gives 0.
        const auto numberOf = [](QString text) { // 9 comes before 10, and IVC9 before IVC0000010, though not as a text
            static const QRegularExpression other("\\D");
            return text.remove(other).toLongLong();
        };
        // From IVC9 to IVC0000010 is 9 to 10 and passes, though as text IVC9 would come last. When
        // either number is 0, the texts are compared instead. Equal ends are allowed and mean a
        // single invoice.
        const bool areNumbers = numberOf(first) > 0 && numberOf(last) > 0;
        if (areNumbers ? numberOf(first) > numberOf(last) : first > last) return dfInvoiceBegin.FocusEdit();
        // One call fills in the four values together, so that a percent sign typed into a number
        // is not taken for a placeholder by a later replacement.
        db1.Execute(QString("EXECUTE DYN_EINV_RANGESET '%1', %2, %3, %4")
                        .arg(range_->detail, dfInvoiceBegin.GetSQLText(), dfInvoiceEnd.GetSQLText(), QuotedStr(db1.UserName())));
        // Cleared after the database has accepted the range, so an error leaves the user on the
        // range page. It must happen before begin(), because showPage(), fitToGroup() and
        // bSaveClick() branch on it.
        range_ = nullptr;
        begin();
    }

    // --- The groups

    // With the invoices that were marked last, not with those that others have yet to send.
    void begin() {
        showGroups();
        const auto keyOf = [this](int row) { return GridInvoicePrint.CellText("Reprint Key", row).toInt(); };
        // Only a greater key replaces the row, so the first of equals wins: keys 3, 7, 7 select
        // row 2. With fewer than two rows the loop does not run and row 1 is set.
        int newest = 1;
        for (int row = 2; row <= GridInvoicePrint.GetRowCount(); ++row)
            if (keyOf(row) > keyOf(newest)) newest = row;
        GridInvoicePrint.SetRow(newest);
    }

    // Called after each attempt to send and after marking, also from an open preview, so that the
    // grid is read again and does not offer what has just gone out.
    void showGroups() {
        showPage();
        lbTitle.setText("Print Enhanced Invoices");
        lbSubtitle.setText("Prints dazzling customer-specific invoices using Crystal Reports");
        GridInvoicePrint.RefreshSQL();
        GridInvoicePrint.setFocus();
    }

    // The delivery is what stands before the first colon, so a cell like "PRT: Print" gives PRT.
    // Without a selected row the group is empty, and its empty delivery is what fitToGroup() goes
    // by to switch the button off.
    InvoiceGroup chosen() const {
        if (GridInvoicePrint.GetRow() < 1) return {};
        return {GridInvoicePrint.CellText("Delivery Method").section(':', 0, 0).trimmed(),
                GridInvoicePrint.CellText("Template Key").trimmed(), GridInvoicePrint.CellText("Reprint Key").toInt()};
    }

    // While a range is asked for, the button carries the verb of that range and must keep it. With
    // no group chosen the form looks as it does for printing, but the button is disabled.
    void fitToGroup() {
        if (range_) return;
        const InvoiceGroup group = chosen();
        const bool isPrinted = group.delivery.isEmpty() || group.IsPrinted();
        save_->setText(isPrinted ? "Print" : "Send<br>Email");
        save_->setEnabled(!group.delivery.isEmpty() && MaySave());
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdcmbPrinters, &pdckPreview, &rbPortrait, &rbLandscape})
            field->SetEn(isPrinted);
    }

    // The steps depend on their order. The lock comes first, then the invoices are read anew,
    // since the grid may be out of date. The PDFs are stored before mailing because the mails
    // attach them.
    void bSaveClick() override {
        if (range_) return acceptRange();
        const InvoiceGroup group = chosen();
        // Shared, because an open preview keeps its own copy after this function has returned. For
        // mails, this copy holds the group until the mail window is closed.
        const auto lock = std::make_shared<RowLock>(); // until they count as sent, so that no customer gets them twice
        // Delivery, format and reprint key together name the group, as in "PRT A 7", so colleagues
        // can work on different groups at the same time.
        lock->CheckOut("Invoice group", QString("%1 %2 %3").arg(group.delivery, group.format).arg(group.reprintKey), 0, 1);
        // Filled as the last step of the work below. If anything throws before that, it stays
        // empty and no mail window opens.
        QStringList toMail;
        tellingProblems([&] {
            const QStringList invoices = group.Invoices();
            if (invoices.isEmpty()) throw std::runtime_error("Somebody else has already printed or mailed these invoices.");
            const Papers papers = InvoicePapers(group.format);
            StorePDFs(papers, invoices);
            if (group.IsPrinted())
                print(papers, invoices, group, lock);
            else
                toMail = invoices;
        });
        // Stands outside tellingProblems(), so the wait cursor and the silenced errors are over
        // before the user works in the mail window.
        if (!toMail.isEmpty()) MailInvoices(toMail, group.reprintKey);
        showGroups();
    }

    static void tellingProblems(const std::function<void()>& work) {
        QString reason;
        try {
            // Both guards live inside the try block, so they are gone by the time the message at
            // the end is shown.
            const WaitCursor wait;
            const QuietErrors quiet;
            return work();
        } catch (const ESQLError& error) {
            reason = error.text;
        } catch (const EAbort&) { // the user knows
            return;
        } catch (const std::exception& error) {
            reason = QString::fromUtf8(error.what());
        }
        inform("Problem encountered while processing invoices for printing/emailing.\r\r" + reason);
    }

    // They count as sent once a printer has taken them. Those that are only looked at wait on.
    void print(const Papers& papers, const QStringList& invoices, const InvoiceGroup& group, const std::shared_ptr<RowLock>& lock) {
        const QString title = "Enhanced Invoicing - " + GridInvoicePrint.CellText("Crystal Report Template").trimmed();
        const auto draw = [&](PageDocument& document) {
            return DrawInvoices(papers, invoices, document, rbPortrait.GetChecked() ? PageTurn::Portrait : PageTurn::Landscape);
        };
        // Captures by value, since a preview may call it after print() has returned. The printer
        // is the one selected when the work began; a later change in the form does not reach it.
        auto toPrinter = [=, printer = pdcmbPrinters.GetEditText(), isOut = false](const PageDocument& document) mutable {
            // A preview can stay open for long, so the group is read again and must still hold the
            // same invoices. After the first printing the test is skipped, because marking them
            // has itself changed the group.
            if (!isOut && group.Invoices() != invoices)
                throw std::runtime_error("A colleague has credited, printed or mailed some of these invoices. Please open them again.");
            const QPrinterInfo info = QPrinterInfo::printerInfo(printer);
            if (info.isNull())
                throw std::runtime_error(printer.isEmpty()
                                             ? "No printer is set up on this workstation."
                                             : "The printer \"" + printer.toStdString() + "\" can't be reached, or isn't set up any more.");
            QPrinter device(info, QPrinter::HighResolution);
            device.setDocName(title);
            LongWork work("Printing", document.pageCount());
            // A failure throws here, so MarkSent() is not reached and the invoices go on waiting.
            if (!printPages(document, device, [&work] { return work.Step(); }))
                throw std::runtime_error("The printer \"" + printer.toStdString() + "\" could not print this document.");
            MarkSent(invoices, group.reprintKey);
            isOut = true; // he may need them once more
        };
        if (pdckPreview.GetChecked()) { // it stays open longer than this function, and keeps the lock
            // This runs after the tellingProblems() of bSaveClick() has ended and therefore needs
            // its own. The dialog may be closed by then, which the QPointer shows by being null.
            // The lambda is mutable so that isOut can be set in its copy of toPrinter.
            ShowPaper(title, draw, [toPrinter, lock, window = QPointer(this)](const PageDocument& document) mutable {
                tellingProblems([&] { toPrinter(document); });
                if (window) window->showGroups();
            });
        } else {
            PageDocument document;
            // When drawing is cancelled, nothing is printed or marked. Errors from here are
            // reported by bSaveClick(), which calls print() inside tellingProblems().
            if (draw(document)) toPrinter(document);
        }
    }

    // Marks without sending anything. It takes Documents() rather than Invoices(), so the credit
    // memos of the group are marked along with them.
    void mark() {
        const InvoiceGroup group = chosen();
        MarkSent(group.Documents(), group.reprintKey);
        showGroups();
    }
};

} // namespace

void RegisterInvoicing() {
    RegisterOpener("BO01", [](const Opening& opening) {
        // The dialog is a temporary and is destroyed once ShowModal() returns, while a preview
        // opened from it may live on.
        if (g_wq.NewWindow() > 0) TDlgDynamicsBackOffice(opening.detail).ShowModal();
    });
}
