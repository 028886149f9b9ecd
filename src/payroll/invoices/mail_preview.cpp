/*
 * Shows the mails for one group of invoices, a row of the result set for each, and sends them on
 * request. The shown row is current_, and the fields, the navigation buttons and the test for an
 * unsaved template are worked out from it. Changing or configuring a template leads to reading the
 * rows again, since subject and text come from there. Sending goes in three steps: check the
 * addresses, write the letters, and send them one by one, marking each as it goes out. The window
 * closes after an attempt, whatever came of it, and what was not marked goes on waiting.
 */
#include "payroll/invoices/mail_preview.h"

#include "controls/fields/combo.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "papers/values/missing_values.h"
#include "papers/values/record_values.h"
#include "payroll/invoices/invoice_group.h"
#include "platform/desktop.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QBoxLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// The invoices and the reprint key are fixed for the life of the window, while rows_ is fetched
// again for them and may shrink when colleagues send or credit some.
class TfrmInvoiceEmailPreview : public TBaseOKCancelForm {
public:
    TfrmInvoiceEmailPreview(const QStringList& invoices, int reprintKey) : invoices_(invoices), reprintKey_(reprintKey) {
        setWindowTitle("Preview Email");
        addSaveItem("Apply");
        auto* row = new QHBoxLayout(&navigation);
        row->setContentsMargins(0, 0, 0, 0);
        // The target is a function, so that it is worked out at the click, from the row and the
        // count of that moment. It does not check its range; EnableDisable() keeps the buttons off
        // where they would lead outside the rows.
        const auto button = [&](const char* name, const char* caption, std::function<int()> target) {
            auto* made = new QPushButton(caption);
            made->setObjectName(name);
            // Qt makes push buttons in a dialog auto-default, and Enter could then turn to another
            // mail.
            made->setAutoDefault(false);
            connect(made, &QPushButton::clicked, this, handler([this, target] { moveTo(target()); }));
            row->addWidget(made);
            return made;
        };
        btnFirst = button("btnFirst", "<<", [] { return 0; });
        btnPrevious = button("btnPrevious", "<", [this] { return current_ - 1; });
        btnNext = button("btnNext", ">", [this] { return current_ + 1; });
        btnLast = button("btnLast", ">>", [this] { return rows_.rowCount() - 1; });
        row->addWidget(lblViewing = new QLabel);
        row->addStretch(1);
        lblViewing->setObjectName("lblViewing");
    }

private:
    const QStringList invoices_;
    const int reprintKey_;
    ResultSet rows_; // a mail each
    int current_ = 0;
    // Runs parallel to rows_: the letter at an index belongs to the row with the same index. It is
    // filled by write(), which must therefore come before send().
    QList<std::pair<QString, QString>> letters_; // subject and text of each, as they are sent

    QGroupBox& profile = group(" Customer Billing Profile ");
    TQORxEdit& pdeBillingProfile = field<TQORxEdit>("pdeBillingProfile", "Billing Profile").readOnly();
    TQORxEdit& pdeContactName = field<TQORxEdit>("pdeContactName", "Contact Name").readOnly();
    TQORxEdit& pdeCompany = field<TQORxEdit>("pdeCompany", "Company").readOnly();
    TQORxPhone& pdeContactPhone = field<TQORxPhone>("pdeContactPhone", "Contact Phone").readOnly();

    QGroupBox& detail = group(" Email Detail ");
    TQORxEdit& pdeTo = field<TQORxEdit>("pdeTo", "To").readOnly().wide();
    TQORxEdit& pdeCC = field<TQORxEdit>("pdeCC", "CC").readOnly().wide();
    TQORxEdit& pdeSubject = field<TQORxEdit>("pdeSubject", "Subject").readOnly().wide();
    TQORCombo& pdcmbTemplate =
        field<TQORCombo>("pdcmbTemplate", "Email Template").codes("HISTORYTEMPLATE").required().wide().onChange([this] {
            EnableDisable();
        });
    TQORxMemo& pdmemoBody = field<TQORxMemo>("pdmemoBody", "Body").readOnly().lines(10).wide();
    TQORxEdit& lblPDFLink = field<TQORxEdit>("lblPDFLink", "Attachment").readOnly().wide();
    QPushButton& btnShellToPDF = button("btnShellToPDF", "Invoice As PDF...", [this] { openFile(PDFOfInvoice(value("DocumentKey"))); });
    QPushButton& cmdHistTemplates = button("cmdHistTemplates", "Configure templates...", [this] { configureTemplates(); });

    QGroupBox& moves = group("");
    QWidget& navigation = widget("navigation", new QWidget);
    QPushButton *btnFirst, *btnPrevious, *btnNext, *btnLast;
    QLabel* lblViewing;

    void FormCreate() override {
        setMinimumWidth(760); // for the lines of the mail
        menu().insertAfter("Close", "Send All", [this] { sendAll(); });
    }

    void FormShow() override { refreshFromDB(); }

    // A negative row stands for the mail on show, so the fields can leave it out while the loops
    // over the mails pass their own.
    QString value(const char* column, int row = -1) const { return rows_.value(row < 0 ? current_ : row, QString(column)); }

    // What the office has written for all customers names values of this one. What is missing is seen here, but not sent.
    QString filled(const char* column, int row = -1, QStringList* missing = nullptr) const {
        // The list decides the mode. Without one, as for the screen, a gap is filled with
        // MissingValue so that it catches the eye. With one, as for sending, the gap stays empty
        // and its name is collected for the question in write().
        return ReplaceRecordValues(value(column, row), KeysAround(TQORContext::Customer, value("CustomerKey", row)), missing,
                                   missing ? QString() : MissingValue);
    }

    QStringList copies(int row = -1) const {
        QStringList all;
        // The addresses lie in nine numbered columns, of which some may be empty. If just the
        // first and third are filled, two remain, in that order.
        for (int i = 1; i <= 9; ++i) all.append(value(qPrintable(QString("InternetSMTPEmailCC%1").arg(i)), row));
        all.removeAll(QString());
        return all;
    }

    ResultSet mails(const QStringList& invoices) const { // of those that still wait
        // The numbers travel as one quoted text with commas between them. Called with the whole
        // list it fills the window; called with a single invoice it tells send() whether that one
        // still waits.
        return db1.Query(QString("EXECUTE INVOICE_EMAILABLE_SELECT_QUOVA %1, %2").arg(QuotedStr(invoices.join(','))).arg(reprintKey_));
    }

    void refreshFromDB(int row = 0) {
        rows_ = mails(invoices_);
        // The row is kept within what is left: if row 4 was shown and three mails remain, it
        // becomes 2. With no rows the inner qMax gives 0 instead of -1.
        show(qBound(0, row, qMax(0, rows_.rowCount() - 1)));
    }

    // What he has written there is what is sent.
    void configureTemplates() {
        // Reading the rows again puts the saved template back into the field, so a choice not yet
        // applied is remembered here and restored afterwards.
        const QString chosen = isTemplateChanged() ? pdcmbTemplate.GetCDCode() : QString();
        OpenScreen({.screen = "HISTORYTEMPLATES"});
        refreshFromDB(current_);
        if (!chosen.isEmpty()) pdcmbTemplate.SetEditText(chosen);
    }

    void show(int row) {
        // Must come first, because value(), filled() and copies() read the current row when none
        // is given.
        current_ = row;
        const std::pair<TQORPanel*, QString> shown[] = {{&pdeBillingProfile, value("ProfileDescription")},
                                                        {&pdeCompany, value("Customer_Name")},
                                                        {&pdeContactPhone, value("Phone")},
                                                        {&pdeContactName, value("ContactName")},
                                                        {&pdeTo, value("InternetSMTPEmail")},
                                                        {&pdeCC, copies().join(';')},
                                                        {&pdeSubject, filled("HistorySubject")},
                                                        {&pdmemoBody, filled("TemplateText")},
                                                        {&lblPDFLink, value("DocumentKey") + ".pdf"}};
        for (const auto& [field, text] : shown) field->Load(text);
        // From here on the field agrees with the row, so isTemplateChanged() is false until the
        // user picks another template.
        pdcmbTemplate.Load(value("TemplateKey"));
        lblViewing->setText(QString("Viewing %1 of %2").arg(current_ + 1).arg(rows_.rowCount()));
        EnableDisable();
    }

    bool isTemplateChanged() const { return pdcmbTemplate.GetCDCode() != value("TemplateKey"); }

    // With three mails, row 0 allows only forward moves, and row 2 only backward ones, as 2 + 1 is
    // not below 3. Without mails all four buttons are off.
    void EnableDisable() {
        for (QPushButton* button : {btnFirst, btnPrevious}) button->setEnabled(current_ > 0);
        for (QPushButton* button : {btnNext, btnLast}) button->setEnabled(current_ + 1 < rows_.rowCount());
        menu().SaveMenu()->setEnabled(isTemplateChanged());
        menu().Enable("Send All", !rows_.isEmpty()); // a colleague may have been faster
    }

    void moveTo(int row) {
        // show() would load the template of the other row over the choice, so the move is refused
        // until that choice is applied.
        if (isTemplateChanged())
            return inform("Changes detected for the email template of this invoice. \r\n\r\n"
                          "Please save before navigating away from this email.");
        show(row);
    }

    // The template belongs to the billing profile: its later invoices are mailed with it, too.
    bool saveTemplate() {
        // The result tells the callers whether to go on: after a failure bSaveClick() leaves the
        // choice on screen and FormCloseQuery() keeps the window open.
        const WaitCursor wait;
        const QuietErrors quiet;
        try {
            db1.Execute(
                QString("EXECUTE INVOICE_EMAILABLE_UPDATE %1, %2").arg(pdcmbTemplate.GetCDCode(), QuotedStr(value("BillingProfileKey"))));
            return true;
        } catch (const ESQLError& error) {
            inform("Problems encountered during save operation:\r\n\r\n" + error.text);
            return false;
        }
    }

    void bSaveClick() override {
        // Other mails of the same billing profile may change as well, so the rows are read again
        // as a whole. The view then goes back to the first mail.
        if (saveTemplate()) refreshFromDB();
    }

    bool FormCloseQuery() override {
        // The window may close when the user declines to save, or when he agrees and saving works.
        // If saving fails it stays open, with the choice still there.
        if (isHidden() || !isTemplateChanged()) return true;
        return !confirm("Changes detected for the email template of one or more invoices in this batch.  \r\n\r\n"
                        "Save changes before exiting?") ||
               saveTemplate();
    }

    void sendAll() {
        // Each step runs only if the one before succeeded, and the message appears only when
        // send() returns true.
        if (hasAllAddresses() && write() && send()) inform("Invoice emails sent");
        // Puts the saved template back so that close() does not ask about a changed one. The mails
        // were written from the rows, so a choice that was not applied had no part in them.
        pdcmbTemplate.Load(value("TemplateKey"));
        close();
    }

    // Looks through the whole batch before the first mail goes out, so that a blank address does
    // not stop it halfway. Spaces alone count as blank. The copies are not checked.
    bool hasAllAddresses() const {
        for (int row = 0; row < rows_.rowCount(); ++row) {
            if (!value("InternetSMTPEmail", row).trimmed().isEmpty()) continue;
            ask({.text = "Blank email address detected, billing profile.  Cancelling send.\r\n\r\nDocument: " + value("DocumentKey", row) +
                         "\r\nBilling profile: " + value("ProfileDescription", row) + "\r\nCustomer: " + value("Customer_Name", row),
                 .type = MessageType::Warning});
            return false;
        }
        return true;
    }

    bool write() {
        QList<MissingValues> missing;
        letters_.clear();
        for (int row = 0; row < rows_.rowCount(); ++row) {
            // Subject and text add to the same list, so the user is asked once for a customer's
            // mail and not for each part.
            QStringList names;
            letters_.append({filled("HistorySubject", row, &names), filled("TemplateText", row, &names)});
            missing.append({value("Customer_Name", row), names});
        }
        // The letters are complete at this point, but nothing has been sent, so a refusal here
        // leaves the whole batch waiting.
        return MayBeSentWithout(missing);
    }

    bool send() {
        const WaitCursor wait;
        const QuietErrors quiet;
        LongWork work("Sending invoices", rows_.rowCount());
        QStringList gone;
        for (int row = 0; row < rows_.rowCount(); ++row) {
            const QString invoice = value("DocumentKey", row);
            // Asked before the mail is touched. A cancel ends the run without the closing message,
            // and the mails sent earlier keep their mark.
            if (!work.Step(value("InternetSMTPEmail", row))) return false;
            QString problem;
            try {
                // Asks again right before sending, because rows_ dates from when the window was
                // last filled. An invoice that no longer waits is skipped and named at the end.
                if (mails({invoice}).isEmpty()) {
                    gone.append(invoice);
                    continue;
                }
                mailOut(InStationery({.to = {value("InternetSMTPEmail", row)},
                                      .copies = copies(row),
                                      .subject = letters_[row].first,
                                      .body = letters_[row].second,
                                      .attachments = {PDFOfInvoice(invoice)}}),
                        true, [&work] { return work.Wait(); });
                MarkSent({invoice}, reprintKey_); // at once: nobody gets it twice when a later one fails
                continue;
            } catch (const MailUnconfirmed& error) {
                // It is not known whether this mail went out, so the user decides. If he counts it
                // as sent, it is marked and the run goes on. If not, it is treated like a failure
                // and stays waiting.
                if (confirm(error.text + "\r\rInvoice " + invoice + " to " + value("InternetSMTPEmail", row) +
                            "\r\rCount it as sent? Otherwise it waits for the next time.")) {
                    MarkSent({invoice}, reprintKey_);
                    continue;
                }
                problem = error.text;
            } catch (const MailError& error) {
                problem = error.text;
            } catch (const ESQLError& error) {
                problem = error.text;
            }
            // Reached after a failure only, since the other ways through the loop continue or
            // return. The rest of the batch is not tried and stays unmarked.
            inform("Problem encountered during email transmission.\r\nRelated billing profile: " + value("ProfileDescription", row) +
                   "\r\nRelated email address: " + value("InternetSMTPEmail", row) + "\r\n\r\n" + problem);
            return false;
        }
        if (!gone.isEmpty()) inform("Not sent, because a colleague has credited, printed or mailed them:\r\n" + gone.join(", "));
        // If colleagues took the whole batch, nothing was sent: with 3 rows and 3 gone, 3 < 3 is
        // false and sendAll() does not report success. With 2 gone it does.
        return gone.size() < rows_.rowCount();
    }
};

} // namespace

// Returns when the window is closed, so a lock that the caller holds covers the whole sending.
void MailInvoices(const QStringList& invoices, int reprintKey) { TfrmInvoiceEmailPreview(invoices, reprintKey).ShowModal(); }
