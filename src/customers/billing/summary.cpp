/*
 * Shows the sales totals, payment history and documents of a customer, either for one billing
 * profile or for all of them. openSummary() turns a customer, profile or division into the keys of
 * the window; ReadRecord() then fetches the totals and AfterLoad() sets the captions and fills the
 * document grid. The pair profile_ and ofProfile_ steers all of this, so a switch sets it first
 * and then calls Load(). From the grid an invoice can be viewed or marked for reprint.
 */
#include "customers/billing/summary.h"

#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "platform/office/document_session.h"
#include "screens/forms/record_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/records/attachments.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QTableView>

namespace {

const QString documentColumn = "Document";

// What a customer has bought and owes, with every document: for one billing profile or for all of them. Nothing is
// stored here.
class TfrmCustomerBillingProfileSummary : public TBaseForm {
public:
    TfrmCustomerBillingProfileSummary(const QString& customerID, const QString& profile, bool ofProfile)
        : TBaseForm("CM08", {"DYNCLONE_SUMMARY_BILLINGCUSTOMER", "CustomerKey"}, customerID, customerID), profile_(profile),
          ofProfile_(ofProfile) {}

    // The prefix keeps a customer and a profile with the same key apart: 100 becomes "CM100" or
    // "BP100". It follows ofProfile_ and profile_, so it changes when the user switches.
    // openSummary() builds its key with the same function.
    QString Key() const override { return KeyOf(ofProfile_ ? profile_ : PrimaryID(), ofProfile_); }
    static QString KeyOf(const QString& key, bool ofProfile) { return (ofProfile ? "BP" : "CM") + key; }

    // Without a matching row the selection and the scroll position are left alone.
    void SelectDocument(const QString& number) {
        if (!documents.SelectRow({documentColumn}, {number})) return;
        QTableView& list = documents.view();
        list.scrollTo(list.currentIndex(), QAbstractItemView::PositionAtCenter);
    }

private:
    TQORxEditKey& pdeCustomer_ID =
        field<TQORxEditKey>("pdeCustomer_ID", "Customer ID").keyOf("CustomerMaster").readOnly().notSaved().wide().jump([this] {
            OpenScreen({.screen = "CM02", .record = PrimaryID()});
        });
    TQORCheckbox& ckUseBillingProfile =
        field<TQORCheckbox>("ckUseBillingProfile", "&Use Billing Profile").notSaved().wide().onChange([this] {
            // Set before Load(), which reads it to choose the table and the condition.
            ofProfile_ = ckUseBillingProfile.GetChecked();
            Load();
        });
    TQORxEditKey& CurrentBillingProfile = field<TQORxEditKey>("CurrentBillingProfile", "Billing Profile")
                                              .keyOf("CustomerBillingProfile")
                                              .notSaved()
                                              .wide()
                                              .lookup([this] { lookUpProfile(); })
                                              .onLeave([this] { showProfile(CurrentBillingProfile.GetEditText()); })
                                              .jump([this] { OpenScreen({.screen = "BP03", .record = profile_, .owner = PrimaryID()}); });
    // No `added` callback is given, so the purchase orders open for looking only.
    QPushButton& sbPO =
        button("sbPO", "View PO Tracking", [this] { OpenScreen({.screen = "BP05", .record = profile_, .owner = PrimaryID()}); });

    // Each row holds two fields, the year's value with the caption and the history's value beside
    // it without one.
    QGroupBox& summaryGroup = group("Summary Information", {"Year To Date", "History To Date"});
    TQORNumEdit& pdneCalcYTDHours = amount("pdneCalcYTDHours", "Hours", "YTDHours").whole();
    TQORNumEdit& pdneCalcHTDHours = amount("pdneCalcHTDHours", "", "HTDHours").whole().beside();
    TQORNumEdit& pdneCalcYTDSales = amount("pdneCalcYTDSales", "Sales", "YTDSales").money();
    TQORNumEdit& pdneCalcHTDSales = amount("pdneCalcHTDSales", "", "HTDSales").money().beside();
    TQORNumEdit& pdneCalcYTDCost = amount("pdneCalcYTDCost", "Cost", "YTDCost").money();
    TQORNumEdit& pdneCalcHTDCost = amount("pdneCalcHTDCost", "", "HTDCost").money().beside();

    QGroupBox& historyGroup = group("Invoicing and Payment History");
    TQORNumEdit& pdneCalcBalance = amount("pdneCalcBalance", "Outstanding Balance", "Balance").money();
    // Has no column, because the summary tables do not supply it; ReadRecord() loads it with a
    // query of its own.
    TQORNumEdit& pdneTotalCreditLimit = amount("pdneTotalCreditLimit", "Total Customer Credit Limit", "").money();
    TQORNumEdit& pdneCalcLastPaymentAmount = amount("pdneCalcLastPaymentAmount", "Last Payment Amount", "LastPaymentAmount").money();
    TQORxDate& pdeCalcLastPaymentDate = day("pdeCalcLastPaymentDate", "Last Payment Date", "LastPaymentDate");
    TQORxDate& pdeCalcInvoiceFirstDate = day("pdeCalcInvoiceFirstDate", "First Invoice Date", "FirstInvoiceDate");
    TQORxDate& pdeCalcTransactionLastDate = day("pdeCalcTransactionLastDate", "Last Transaction Date", "LastTransactionDate");
    QPushButton& pbAging = button("pbAging", "Aging Summary", [this] {
        // An empty record asks for the aging of the whole customer.
        OpenScreen({.screen = "AR01", .record = ofProfile_ ? profile_ : QString(), .owner = PrimaryID()});
    });
    TQORGridSQL& documents = widget("QORGridSQL1", new TQORGridSQL("GRID_CM_GetInvoiceDetails"));

    // Kept while all profiles are shown, so that ticking the box again returns to the same one.
    QString profile_; // that is shown, or would be
    bool ofProfile_;
    // A member, so that the session outlives viewInvoice(). Viewing the next invoice replaces it
    // and ends the one before.
    std::unique_ptr<DocumentSession> invoice_;

    // These values are calculated elsewhere, so the fields can be neither edited nor saved.
    Field<TQORNumEdit> amount(const char* name, const char* caption, const char* column) {
        return field<TQORNumEdit>(name, caption, column).readOnly().notSaved();
    }
    Field<TQORxDate> day(const char* name, const char* caption, const char* column) {
        return field<TQORxDate>(name, caption, column).readOnly().notSaved();
    }

    void FormCreate() override;
    void MakeMenu() override;
    void LockRow() override { FbLocked = true; } // everybody may look at the same time
    bool ReadRecord() override;
    void AfterLoad() override;
    void SecurityChanged() override;
    bool ChangesMade() override { return false; }

    void lookUpProfile();
    void showProfile(const QString& key); // another one of the same customer
    void fillRowMenu(QMenu& items);
    void markForReprint();
    void viewInvoice();
};

void TfrmCustomerBillingProfileSummary::FormCreate() {
    documents.SetEmptyText("Nothing has been invoiced yet");
    // A cell with text, such as 12, colours the row; an empty one leaves it plain.
    documents.SetRowColour([this](int row) {
        return documents.CellText("Days Past Due", row).isEmpty() ? QColor() : house::missing; // who has to be called
    });
    documents.SetRowMenu([this](QMenu& items) { fillRowMenu(items); });
    connect(&documents, &TQORGridSQL::doubleClicked, this, handler([this] { viewInvoice(); }));
}

void TfrmCustomerBillingProfileSummary::MakeMenu() {
    TBaseForm::MakeMenu();
    // The base has to build its menu first, as the items are looked up by caption.
    for (const char* item : {"Save", "Delete", "Print", "Audit Trail"}) menu().MenuItemByCaption(item)->setVisible(false);
}

// A customer who was never invoiced shows nothing but his credit limit.
bool TfrmCustomerBillingProfileSummary::ReadRecord() {
    // Has to come before SelectStatement(), which is given table().
    setTable(ofProfile_ ? "DYNCLONE_SUMMARY_BILLINGPROFILE" : record().name);
    const QString what = ofProfile_ ? "BillingProfileKey = " + QuotedStr(profile_) : "CustomerKey = " + QuotedStr(PrimaryID());
    GetFields(SelectStatement(table(), what));
    // Adds up the limits: two profiles of 1000 and 500 show 1500 for the customer and one of them
    // for itself. ISNULL turns the missing sum of a customer without profiles into 0.
    pdneTotalCreditLimit.Load(db1.ExecuteCommand("SELECT ISNULL(SUM(CreditLimit), 0) FROM CustomerBillingProfile WHERE " + what));
    return true;
}

// Brings everything that depends on the choice between profile and customer into line with
// ofProfile_, so a new caption or button that differs between the two belongs here.
void TfrmCustomerBillingProfileSummary::AfterLoad() {
    const bool one = ofProfile_;
    TQORxEditKey::Together([this] {
        pdeCustomer_ID.Load(PrimaryID());
        CurrentBillingProfile.Load(profile_);
    });
    ckUseBillingProfile.Load(SQLBit(one));
    // Without a profile there is nothing to switch to, so the box stays grey.
    ckUseBillingProfile.SetEn(!profile_.isEmpty());
    CurrentBillingProfile.setVisible(one);
    sbPO.setVisible(one);
    sbPO.setEnabled(CanOpen("BP05"));
    pdneTotalCreditLimit.SetLabel(one ? "Billing Profile Credit Limit" : "Total Customer Credit Limit");
    summaryGroup.setTitle(one ? "Summary Information for Current Profile" : "Summary Information for Current Customer");
    // Comes after the key fields are loaded, since the title takes its description from one of
    // them.
    setWindowTitle(FCaptionHeader + " - " + (one ? CurrentBillingProfile : pdeCustomer_ID).KeyDescription());

    // The letters tell the query what kind of key it gets: 'X','BP' for a profile X and 'Y','CM'
    // for a customer Y.
    documents.RefreshSQL(one ? QuotedStr(profile_) + ",'BP'" : QuotedStr(PrimaryID()) + ",'CM'");
    documents.view().setFocus();
}

void TfrmCustomerBillingProfileSummary::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // After the base call, which could enable them again.
    for (const char* item : {"Save", "Delete"}) menu().Enable(item, false); // nor by their keys
}

void TfrmCustomerBillingProfileSummary::lookUpProfile() {
    // Used twice: for a profile that is made during the lookup and for the one picked at the end.
    // The window may be closed before the callback comes, so it is held by a QPointer, which turns
    // null then. A second call with the same key does no harm, as showProfile() returns at once.
    const auto show = [window = QPointer(this)](const QString& key) { // also one that is made now
        if (window) window->showProfile(key);
    };
    if (const auto picked = PickRecord({.screen = "BP01", .record = profile_, .owner = PrimaryID(), .added = show})) show(picked->id);
}

void TfrmCustomerBillingProfileSummary::showProfile(const QString& key) {
    // Leaving the field without a change ends here and does not load everything again.
    if (key == profile_) return;
    const QString ofCustomer = "CustomerKey = " + QuotedStr(PrimaryID()) + " AND BillingProfileKey = " + QuotedStr(key);
    // A key that is unknown or belongs to another customer is not taken, and the field goes back
    // to the profile that is shown.
    if (!db1.DoesTableRowExist("CustomerBillingProfile", ofCustomer)) return CurrentBillingProfile.Load(profile_);
    profile_ = key;
    Load();
}

// --- The documents

void TfrmCustomerBillingProfileSummary::fillRowMenu(QMenu& items) {
    if (documents.GetRowCount() == 0) return;
    const QString document = documents.CellText(documentColumn);
    // A document "CRM0012" or "DRM0012" gets just the view item. For the others the reprint item
    // is shown to everybody but is grey without the right to edit billing.
    if (!document.startsWith("CRM") && !document.startsWith("DRM")) // no run prints a memo
        items.addAction("Mark for Reprint", this, handler([this] { markForReprint(); }))->setEnabled(User.IsBillingEdit);
    items.addAction("View Invoice", this, handler([this] { viewInvoice(); }));
}

void TfrmCustomerBillingProfileSummary::markForReprint() {
    const QString number = QuotedStr(documents.CellText(documentColumn).trimmed());
    try {
        const QuietErrors quiet;
        // %1 stands for both ends of the range, so exactly one document is marked.
        db1.Execute(QString("EXECUTE DYN_EINV_RANGESET 'REPRINT', %1, %1, %2").arg(number, QuotedStr(db1.UserName())));
    } catch (const ESQLError& error) {
        // quiet has ended with the try block by now, so it does not cover this message.
        return showError("Problem encountered with reprint marking. \r\n\r\n" + error.text);
    }
    inform("Item successfully marked for reprint.");
}

void TfrmCustomerBillingProfileSummary::viewInvoice() {
    const WaitCursor wait;
    const QString document = documents.CellText(documentColumn).trimmed(), file = document + ".pdf";
    // MAX returns a row even if no file has this name, and its null arrives as empty text. Of
    // several files with the same name the highest ID is taken.
    const QString attachment = db1.ExecuteCommand("SELECT MAX(Attachment_ID) FROM ATTACHMENTS WHERE FileName = " + QuotedStr(file));
    if (attachment.isEmpty()) return (void)OpenScreen({.screen = "INVOICE", .record = document}); // drawn anew
    invoice_ = std::make_unique<DocumentSession>(ReadAttachment(attachment).content, file);
    invoice_->start();
}

// From a billing profile, a customer (with a document to be shown) or a division, whose own profile it is then.
void openSummary(const Opening& opening) {
    // Checked before the queries, so nothing is read for a user without the right.
    if (!User.IsBillingView) return showError("You are not allowed to see what customers were billed.");
    // Every context but CM counts as a profile, a division too, since its key is replaced by that
    // of its profile below.
    const bool ofProfile = opening.context != "CM";
    const QString column = ofProfile ? "BillingProfileKey" : "CustomerKey";
    const QString key =
        opening.context != "DV"
            ? opening.owner
            : db1.ExecuteCommand("SELECT BillingProfileKey FROM DivisionMaster WHERE Division_ID = " + QuotedStr(opening.owner));
    // For a division the lookup gives nothing if no profile is set there.
    if (key.isEmpty()) return inform("This division has no billing profile yet.");
    // For a profile the row holds that profile and its customer. For a customer the first value is
    // the lowest of its profiles, which the window keeps for when the box is ticked; it is empty
    // if there is none. As an aggregate without grouping the query returns one row in either case,
    // so value(0, ...) can be read.
    const ResultSet profile = db1.Query("SELECT MIN(BillingProfileKey), MIN(CustomerKey) FROM CustomerBillingProfile "
                                        "WHERE " +
                                        column + " = " + QuotedStr(key));
    using Summary = TfrmCustomerBillingProfileSummary;
    auto* summary =
        ShowScreen<Summary>(Summary::KeyOf(key, ofProfile), ofProfile ? profile.value(0, 1) : key, profile.value(0, 0), ofProfile);
    // ShowScreen() may give no window, and then there is nothing to select in.
    if (summary) summary->SelectDocument(opening.detail);
}

} // namespace

// Whether the item is enabled is worked out each time the Options menu opens. The customer is
// therefore passed as a function: the form may show another one by then.
void OfferBillingSummary(TQORSmoothMenu& menu, std::function<QString()> customer) {
    QAction* summary = menu.SubItemByCaption("Options", "Billing Summary");
    // The action is the context of the connection, so the connection ends with it and the handler
    // does not touch a deleted action.
    QObject::connect(menu.OptionsMenu()->menu(), &QMenu::aboutToShow, summary,
                     handler([summary, customer] { summary->setEnabled(CanOpen("CM08") && AnyBillingDataForCust(customer())); }));
}

void RegisterBillingSummary() {
    RegisterOpener("CM08", openSummary, [] { return User.IsBillingView; });
}
