/*
 * Lets the user tick which addresses receive the invoices of a billing profile in addition. The
 * list joins the addresses stored for the profile with the candidates of the customer, and saving
 * sends the ticked ones as one comma-separated text to a stored procedure. The same text, kept
 * from the last load or save, tells whether something changed.
 */
#include "customers/billing/recipients.h"

#include "controls/fields/check_list.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"

#include <QAction>
#include <QLabel>

namespace {

class TfrmEmailRecipients : public TBaseOKCancelForm {
public:
    TfrmEmailRecipients(const QString& billingProfileKey, const QString& customerID) : key_(billingProfileKey) {
        setWindowTitle("Additional Recipients");
        const QStringList chosen = InvoiceRecipients(key_);
        const QStringList candidates = db1.Query(QString("SELECT InternetSMTPEmail FROM V_INVOICE_EMAIL_CANDIDATES "
                                                         "WHERE CUSTOMER_ID = %1 ORDER BY InternetSMTPEmail")
                                                     .arg(QuotedStr(customerID)))
                                           .texts();
        // With a and b stored and b and c as candidates, a is added first and ticked, then b
        // ticked and c unticked. Without this loop the next save would drop a unnoticed.
        for (const QString& address : chosen) // nobody has it any more, but invoices still go there
            if (!candidates.contains(address)) list.Add(address, true);
        for (const QString& address : candidates) list.Add(address, chosen.contains(address));
        list.setSelectionMode(QAbstractItemView::ExtendedSelection);
        list.setContextMenuPolicy(Qt::ActionsContextMenu);
        FCheckForChanges = true;
        // Taken from the filled list rather than from chosen, so that order and separators match
        // what ChangesMade() compares.
        stored_ = list.CheckedItems(u',');
        // Unequal means flipped for a selected row: ticked and selected gives false. A row that is
        // not selected keeps its tick.
        addCommand("&Toggle Check for Selected Recipients", Qt::Key_T,
                   [this](int row) { return list.GetChecked(row) != list.item(row)->isSelected(); });
        addCommand("Check &All", Qt::Key_A, [](int) { return true; });
        addCommand("&Uncheck All", Qt::Key_U, [](int) { return false; });
    }

private:
    TQORCheckListBox& list = widget("clbRecipients", new TQORCheckListBox);
    QLabel& lblNote = widget("lblNote", new QLabel("Note: a maximum of nine additional recipients may be specified"));
    const QString key_;
    QString stored_;

    bool ChangesMade() override { return list.CheckedItems(u',') != stored_; }

    // Adds a command to the context menu of the list, which shows the list's actions. The function
    // is asked for each row and returns the new tick.
    void addCommand(const char* caption, Qt::Key key, std::function<bool(int row)> checked) {
        auto* command = new QAction(QLatin1String(caption), &list);
        command->setShortcut(Qt::CTRL | key);
        // The shortcut works while the list itself has the focus.
        command->setShortcutContext(Qt::WidgetShortcut);
        connect(command, &QAction::triggered, this, handler([this, checked = std::move(checked)] {
                    for (int row = 0; row < list.count(); ++row) list.SetChecked(row, checked(row));
                }));
        list.addAction(command);
    }

    void bSaveClick() override {
        // Checked before anything is written: nine pass, and with ten the dialog stays open with
        // its ticks.
        if (list.CheckedCount() > 9)
            return inform("More than 9 additional recipients have been selected. \r\n\r\n"
                          "Please inpsect your selections, then try again.");
        const QString chosen = list.CheckedItems(u',');
        db1.Execute(QString("EXEC CUST_BILL_PROFILE_RECIPIENTS_UPDATE %1,%2").arg(QuotedStr(chosen), QuotedStr(key_)));
        // Set after the statement, so if that throws, the ticks still count as unsaved.
        stored_ = chosen;
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

QStringList InvoiceRecipients(const QString& billingProfileKey) {
    return db1.Query(QString("EXEC CUST_BILL_PROFILE_RECIPIENTS_SELECT ") + QuotedStr(billingProfileKey)).texts();
}

void PickInvoiceRecipients(const QString& billingProfileKey, const QString& customerID) {
    TfrmEmailRecipients(billingProfileKey, customerID).ShowModal();
}
