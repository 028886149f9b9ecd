/*
 * Shows and edits one billing profile of a customer on four pages, and registers the opener that
 * checks access and finds the customer first. The members build the fields as they are
 * initialised; FormCreate then adds what needs all of them, and AfterLoad fills in defaults or the
 * balance and brings dependent fields into line. After that, handlers keep three sets of fields
 * consistent: the chain of invoice fields, the parts that matter only for mailed invoices, and the
 * compensation code, which is typed in one field but stored in two hidden ones. CC recipients are
 * kept apart from the record.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "customers/billing/bank.h"
#include "customers/billing/recipients.h"
#include "customers/customer_form.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "screens/forms/record_use.h"
#include "screens/forms/show_record.h"
#include "screens/lists/compensation_codes.h"
#include "screens/lists/record_picks.h"
#include "screens/places/postal_address.h"
#include "screens/records/named_fields.h"
#include "screens/session/user.h"
#include "terms/health_care_fee.h"
#include "terms/markup_question.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

const QString profileScreen = "BP03";

// "1,234.5": no more decimals than there are.
QString balanceText(const QString& balance) {
    // Text that is no number, an empty one included, becomes 0 here and is shown as "0.00", the
    // one amount that keeps both its decimals.
    const double amount = balance.toDouble();
    if (amount == 0) return "0.00";
    // 1234.5 starts as "1,234.50" and loses one zero. 1200 starts as "1,200.00" and loses two; the
    // point then stops the loop, so the zeros of the whole part stay, and the point itself goes
    // next.
    QString text = houseLocale.toString(amount, 'f', 2);
    while (text.endsWith(u'0')) text.chop(1);
    if (text.endsWith(u'.')) text.chop(1);
    // An amount such as 0.25 loses the zero before its point and is shown as ".25", and -0.5 as
    // "-.5".
    if (std::abs(amount) < 1) text.remove(text.indexOf(u'0'), 1);
    return text;
}

// How a customer gets his invoices, and on what terms.
class TfrmBillingProfile : public TBaseCustomerForm {
public:
    // The base takes the customer first and the record second, the reverse of the order here. Both
    // are strings, so the compiler would not notice a mix-up.
    TfrmBillingProfile(const QString& profileKey, const QString& customerID)
        : TBaseCustomerForm("BP03", {"CustomerBillingProfile", "BillingProfileKey", "CustomerKey"}, customerID, profileKey) {
        FFormName = "frmBillingProfile";
    }

private:
    // Members are initialised in the order of their declaration, whatever a constructor lists, so
    // the calls of page, group and field below run from top to bottom. Moving a declaration
    // changes the order in which the form is built, and a member may use only those above it while
    // it is being initialised.
    QWidget& tsDetails = page("Details");
    QGroupBox& profileGroup = group("Billing Profile");
    TQORxEdit& pdeBillingProfileDescription =
        field<TQORxEdit>("pdeBillingProfileDescription", "Billing Profile Description", "ProfileDescription").required().wide();
    TQORCombo& pdcbPrimarySalesUser =
        field<TQORCombo>("pdcbPrimarySalesUser", "Primary Sales User", "UserSales").codes("cfg_userprofile").required().wide();
    TQORCombo& pdcbPrimaryProfitCenter = field<TQORCombo>("pdcbPrimaryProfitCenter", "Primary Profit Center", "ProfitCenterKey")
                                             .codes("cfg_branchprofile")
                                             .required()
                                             .wide();
    // Despite the name of the field, a tick means hidden: caption and column both say so.
    TQORCheckbox& pdckIsVisibleBP = field<TQORCheckbox>("pdckIsVisibleBP", "Hidden", "Is_Hidden");

    QGroupBox& addressGroup = group("Address");
    PostalAddress address{*this};
    TQORxEdit& pdeContactName =
        field<TQORxEdit>("pdeContactName", "Contact Name", "ContactName").left().lookup([this] { lookUpContact(); });
    TQORLinkEdit& pdeInternetSMTPEmail = field<TQORLinkEdit>("pdeInternetSMTPEmail", "Email", "InternetSMTPEmail").mail().wide();
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone").left();
    TQORxFax& pdmeFacsimile = field<TQORxFax>("pdmeFacsimile", "Facsimile", "Facsimile").right();
    TQORLinkEdit& pdeInternetHTTPWeb = field<TQORLinkEdit>("pdeInternetHTTPWeb", "WWW", "InternetHTTPWeb").wide();

    QGroupBox& taxGroup = group("Tax and Worker Compensation");
    TQORCombo& pdcbTaxSchedule =
        field<TQORCombo>("pdcbTaxSchedule", "Tax Schedule", "TaxSchedule").codes("CodeRMSalesTax").required().wide();
    TQORxEdit& pdeTaxRegistrationNumber = field<TQORxEdit>("pdeTaxRegistrationNumber", "Tax Registration", "TaxRegistrationNumber");
    TQORxEdit& pdeTaxExemptNumber = field<TQORxEdit>("pdeTaxExemptNumber", "Exempt Number", "TaxExemptNumber");
    // This is only the readable form of the code, such as "CA - 8810". It is notSaved because
    // wcCodeLeft splits it into pdeWCState and pdeWCCode2, which have the columns.
    TQORxEdit& pdeWCCode =
        field<TQORxEdit>("pdeWCCode", "WC Code").notSaved().length(33).left().lookup([this] { lookUpWCCode(); }).onLeave([this] {
            wcCodeLeft();
        });
    // More than a display: wcCodeLeft takes an empty description to mean that the code does not
    // exist.
    TQORLabel& lblWCDescription = field<TQORLabel>("lblWCDescription", "").notSaved().right();

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUserDefined1 = field<TQORxEdit>("pdeUserDefined1", "UD 1", "UserDefined1");
    TQORxEdit& pdeUserDefined2 = field<TQORxEdit>("pdeUserDefined2", "UD 2", "UserDefined2");
    TQORxEdit& pdeUserDefined3 = field<TQORxEdit>("pdeUserDefined3", "UD 3", "UserDefined3");
    TQORxEdit& pdeUserDefined4 = field<TQORxEdit>("pdeUserDefined4", "UD 4", "UserDefined4");
    TQORxEdit& pdeUserDefined5 = field<TQORxEdit>("pdeUserDefined5", "UD 5", "UserDefined5");
    TQORxEdit& pdeUserDefined6 = field<TQORxEdit>("pdeUserDefined6", "UD 6", "UserDefined6");

    QWidget& tsInvoicing = page("Invoicing");
    QGroupBox& invoiceGroup = group("Invoice");
    TQORCombo& pdcbDeliveryMethod = field<TQORCombo>("pdcbDeliveryMethod", "Invoice Delivery", "Invoice_Delivery_Method")
                                        .codes("AR_INVOICE_DELIVERY_METHODS")
                                        .required()
                                        .onChange([this] { deliveryChanged(); });
    TQORCombo& pdcbEmailTemplate = field<TQORCombo>("pdcbEmailTemplate", "Email Template", "Email_Template_Key").codes("HISTORYTEMPLATE");
    // The list cannot be typed into; it changes only when pickRecipients reads the stored
    // recipients again.
    TQORxEdit& pdeAdditionalRecipients = field<TQORxEdit>("pdeAdditionalRecipients", "CC Recipients").notSaved().readOnly().wide();
    QPushButton& cmdRecipients = button("cmdRecipients", "Choose CC Recipients...", [this] { pickRecipients(); });
    QPushButton& cmdHistTemplates =
        button("cmdHistTemplates", "Configure templates...", [] { OpenScreen({.screen = "HISTORYTEMPLATES"}); });
    TQORCombo& pdcbInvoiceFormat =
        field<TQORCombo>("pdcbInvoiceFormat", "Invoice Format", "InvoiceFormat").codes("CodeRMInvoiceFormat").required().wide();
    TQORCombo& pdcbInvoiceHandlingCode =
        field<TQORCombo>("pdcbInvoiceHandlingCode", "Invoice Handling", "InvoiceHandlingCode").codes("CodeRMInvoiceHandling").required();
    TQORNumEdit& pdeInvoiceCopies = field<TQORNumEdit>("pdeInvoiceCopies", "Copies", "InvoiceCopies").required().whole().range(0, 32767);
    TQORCombo& pdcbInvoiceSortField1 =
        field<TQORCombo>("pdcbInvoiceSortField1", "Sort Options A", "InvoiceSortField1").codes("CodeRMInvoiceSort").required();
    TQORCombo& pdcbInvoiceSortField2 =
        field<TQORCombo>("pdcbInvoiceSortField2", "Sort Options B", "InvoiceSortField2").codes("CodeRMInvoiceSort").required();
    TQORCombo& pdcbInvoiceSortField3 =
        field<TQORCombo>("pdcbInvoiceSortField3", "Sort Options C", "InvoiceSortField3").codes("CodeRMInvoiceSort").required();
    TQORxEdit& pdeStatementName = field<TQORxEdit>("pdeStatementName", "Statement Name", "StatementName");
    TQORCombo& pdcbStatementCycle =
        field<TQORCombo>("pdcbStatementCycle", "Statement Cycle", "StatementCycle").codes("CodeRMStatementCycle").required();
    TQORCheckbox& pdckbIsInvoiceOneTemp = field<TQORCheckbox>("pdckbIsInvoiceOneTemp", "One Temp", "InvoiceIsOneTemp");
    TQORCheckbox& pdckbIsInvoiceSeparateWE =
        field<TQORCheckbox>("pdckbIsInvoiceSeparateWE", "Separate By Week Ending", "InvoiceIsSeparateWE");
    TQORCheckbox& pdckbIsInvoiceTimeAttach = field<TQORCheckbox>("pdckbIsInvoiceTimeAttach", "Attach Timecard", "InvoiceIsTimeAttach");
    TQORxMemo& pdmInvoiceHandlingComment =
        field<TQORxMemo>("pdmInvoiceHandlingComment", "Invoice Handling Comment", "InvoiceHandlingComment").lines(2).wide();

    QGroupBox& orderGroup = group("Purchase Order and Invoice Fields");
    TQORxEdit& pdePODefault = field<TQORxEdit>("pdePODefault", "Default PO", "PurchaseOrder").wide();
    TQORCheckbox& pdckbisporequired = field<TQORCheckbox>("pdckbisporequired", "PO Required", "PurchaseOrderRequired").left();
    TQORCheckbox& pdckbPurchseOrderBreak =
        field<TQORCheckbox>("pdckbPurchseOrderBreak", "Break on PO Change", "PurchaseOrderBreak").right();
    // An invoice has the second field only where it has the first, and the third only with the second.
    struct InvoiceField {
        // References to fields that the form has created; the struct owns nothing and only keeps
        // together the three that share a number.
        TQORxEdit& data;
        TQORCheckbox &required, &breaks;
    };
    // The index is one less than the number: invoiceFields[0] has the columns of InvoiceField01.
    // The entries of a braced list are evaluated from left to right, so the fields are created in
    // the order 1, 2, 3.
    InvoiceField invoiceFields[3] = {invoiceField(1), invoiceField(2), invoiceField(3)};

    QGroupBox& markupGroup = group("Markup (factor) and Margin (%)");
    TQORNumEdit& MarkupRG = field<TQORNumEdit>("MarkupRG", "Markup - Regular", "MarkupRG").required().decimals(4).left();
    TQORNumEdit& MarginRG = field<TQORNumEdit>("MarginRG", "Margin - Regular", "MarginRG").required().decimals(4).right();
    TQORNumEdit& MarkupOT = field<TQORNumEdit>("MarkupOT", "Markup - Overtime", "MarkupOT").required().decimals(4).left();
    TQORNumEdit& MarginOT = field<TQORNumEdit>("MarginOT", "Margin - Overtime", "MarginOT").required().decimals(4).right();
    TQORNumEdit& MarkupDT = field<TQORNumEdit>("MarkupDT", "Markup - Double", "MarkupDT").required().decimals(4).left();
    TQORNumEdit& MarginDT = field<TQORNumEdit>("MarginDT", "Margin - Double", "MarginDT").required().decimals(4).right();
    TQORxEdit& MarkupComment = field<TQORxEdit>("MarkupComment", "Markup Comment", "MarkupComment").left();
    TQORxEdit& MarginComment = field<TQORxEdit>("MarginComment", "Margin Comment", "MarginComment").right();

    QGroupBox& feeGroup = group("ACA Fee");
    HealthCareFee fee{*this};

    QWidget& tsCredit = page("Credit");
    QGroupBox& creditGroup = group("Credit");
    TQORCombo& pdcbCreditStatus = field<TQORCombo>("pdcbCreditStatus", "Status", "CreditStatus").codes("IO_CreditStatus").required();
    TQORCombo& pdcbCreditTerms = field<TQORCombo>("pdcbCreditTerms", "Terms", "CreditTerms").codes("CodeRMPaymentTerms").required();
    TQORNumEdit& pdnumCreditLimit = field<TQORNumEdit>("pdnumCreditLimit", "Limit", "CreditLimit").required().money();
    TQORNumEdit& pdnumFinanceCharge = field<TQORNumEdit>("pdnumFinanceCharge", "Finance APR", "FinanceChargeAPR").required().decimals(2);
    TQORxMemo& pdeCreditCheckComment =
        field<TQORxMemo>("pdeCreditCheckComment", "Credit Check Comment", "CreditCheckComment").lines(3).wide();
    // A plain label without a column: AfterLoad or newProfile writes its text, and it is no part
    // of the record.
    QLabel& lblOutstandingBalance = widget("lblOutstandingBalance", new QLabel);
    QGroupBox& bankGroup = group("Bank Account");
    TQORxEditBankRTN& pdeBankRTN = field<TQORxEditBankRTN>("pdeBankRTN", "Bank RTN", "BankRTN").wide();
    TQORxEdit& pdeBankAccountNumber = field<TQORxEdit>("pdeBankAccountNumber", "Account Number", "BankAccountNumber");
    TQORCombo& pdcbBankAccountType =
        field<TQORCombo>("pdcbBankAccountType", "Account Type", "BankAccountType").codes("IO_BankAccountType").required();
    TQORMaskEdit& pdmeBankAccountOpened =
        field<TQORMaskEdit>("pdmeBankAccountOpened", "Date Opened", "BankAccountOpenMonthYear").monthYear();
    TQORxEdit& pdeBankContactName = field<TQORxEdit>("pdeBankContactName", "Contact", "BankContactName");
    QGroupBox& ratingGroup = group("Dun && Bradstreet");
    TQORCombo& pdcbDBRating = field<TQORCombo>("pdcbDBRating", "Rating", "DunnRating").codes("IO_DBRating").required();
    TQORCombo& pdcbDBPaydex = field<TQORCombo>("pdcbDBPaydex", "Paydex", "DunnPaydex").codes("IO_DBPaydex").required();
    TQORxEdit& pdeDBIdentifier = field<TQORxEdit>("pdeDBIdentifier", "Identifier", "DunnIdentifier");
    TQORxEdit& pdeDBVoice = field<TQORxEdit>("pdeDBVoice", "Voice", "DunnVoice");

    QWidget& tsInternet = page("Internet");
    QGroupBox& talxGroup = group("TALX Web Timecard Entry Settings");
    TQORCombo& pdcbTemplateID =
        field<TQORCombo>("pdcbTemplateID", "TALX Timecard Entry Template", "QX4TemplateID").codes("CodeQX4TemplateID").wide();
    TQORCombo& pdcbCollectionFormat = field<TQORCombo>("pdcbCollectionFormat", "TALX Timecard Collection Format", "QX4CollectionFormat")
                                          .codes("CodeQX4CollectionFormat")
                                          .wide();
    QGroupBox& gbLinqo = group("Linqo");
    TQORCombo& pdcmbLinqoTCEmployee = field<TQORCombo>("pdcmbLinqoTCEmployee", "Employee Timecard Format", "TimecardEmployeeFormat")
                                          .codes("WebTimecardEmployeeFormat")
                                          .required()
                                          .wide();

    // Columns that follow from other fields.
    TQORxEdit& pdeWCState = field<TQORxEdit>("pdeWCState", "", "OverrideWCState").hidden();
    // This and pdeWCState are what the record holds of the code. Whoever changes pdeWCCode has to
    // bring both up to date, as wcCodeLeft does, or the old code stays in the record.
    TQORxEdit& pdeWCCode2 = field<TQORxEdit>("pdeWCCode2", "", "OverrideWC").hidden();

    bool StaysOnceAdded() const override { return true; } // there is more to a profile than its first page
    void FormCreate() override;
    void AfterLoad() override;
    void SecurityChanged() override;
    QString HistoryContext() const override { return "CM"; }
    // The check for whether the profile may go comes first, so the base is not asked to confirm a
    // deletion that is refused anyway.
    bool ConfirmDelete() override { return MayBeDeleted("BP", PrimaryID()) && TBaseCustomerForm::ConfirmDelete(); }
    void bPrintClick() override;

    InvoiceField invoiceField(int number);
    void newProfile();
    void showInvoiceFields();
    // Everything that depends on mailing asks here, so the code EML is compared in one place.
    bool isMailed() const { return pdcbDeliveryMethod.GetCDCode() == "EML"; }
    void showDelivery();
    void deliveryChanged();
    void pickRecipients();
    void pickPurchaseOrder();
    void lookUpContact();
    void lookUpWCCode();
    void wcCodeLeft();
    // Reads the two hidden fields and not pdeWCCode, so they have to be set before this is called.
    QString wcDescription() const { return WCCodeDescription(pdeWCState.GetEditText(), pdeWCCode2.GetEditText()); }
};

TfrmBillingProfile::InvoiceField TfrmBillingProfile::invoiceField(int number) {
    // For number 2 this gives the columns InvoiceField02Data, InvoiceField02Required and
    // InvoiceField02Break, and the fields pdeInvoiceCode2, iid2 and inb2. The zero is fixed, so
    // the scheme holds for single digits.
    const QByteArray digit = QByteArray::number(number), column = "InvoiceField0" + digit;
    const QByteArray dataColumn = column + "Data", requiredColumn = column + "Required", breakColumn = column + "Break";
    const QByteArray caption = "Invoice Field " + digit, dataName = "pdeInvoiceCode" + digit, requiredName = "iid" + digit,
                     breakName = "inb" + digit;
    TQORxEdit& data = field<TQORxEdit>(dataName.constData(), caption.constData(), dataColumn.constData()).wide();
    // The handler goes through all of invoiceFields, so it must not run before the third field has
    // been created.
    TQORCheckbox& required = field<TQORCheckbox>(requiredName.constData(), "Required", requiredColumn.constData()).left().onChange([this] {
        showInvoiceFields();
    });
    TQORCheckbox& breaks = field<TQORCheckbox>(breakName.constData(), "Invoice Field Break", breakColumn.constData()).right();
    return {data, required, breaks};
}

void TfrmBillingProfile::FormCreate() {
    // The pointer is captured by value: the loop variable is gone long before a field is left, and
    // a reference to it would dangle. Only the markups ask; the margins have no such handler.
    for (TQORNumEdit* markup : {&MarkupRG, &MarkupOT, &MarkupDT}) markup->OnLeave([markup] { AskAboutMarkup(*markup); });
    address.postalCode.SetRequired(true);
    // The button opens another screen, so it is of use only to someone who can open that one.
    cmdHistTemplates.setEnabled(CanOpen("HISTORYTEMPLATES"));
    NameFields({{pdeUserDefined1, "BillingMaster_UD_1"},
                {pdeUserDefined2, "BillingMaster_UD_2"},
                {pdeUserDefined3, "BillingMaster_UD_3"},
                {pdeUserDefined4, "BillingMaster_UD_4"},
                {pdeUserDefined5, "BillingMaster_UD_5"},
                {pdeUserDefined6, "BillingMaster_UD_6"}});
}

// The base goes first, since all that follows reads loaded fields or FWasNew. The two show calls
// stand last because they depend on the check boxes and the delivery method, which newProfile may
// just have set.
void TfrmBillingProfile::AfterLoad() {
    TBaseCustomerForm::AfterLoad();
    if (FWasNew) {
        newProfile();
    } else {
        setWindowTitle(FCaptionHeader + " - " + pdeBillingProfileDescription.GetEditText());
        // The balance comes from a summary table and not from the profile's own row. ISNULL covers
        // a row without a balance, and balanceText shows an empty answer as 0.00 too.
        lblOutstandingBalance.setText(
            QString("Outstanding Balance: $") +
            balanceText(db1.ExecuteCommand(QString("SELECT ISNULL(Balance, 0.00) FROM DYNCLONE_SUMMARY_BILLINGPROFILE "
                                                   "WHERE BillingProfileKey = ") +
                                           QuotedStr(PrimaryID()))));
    }
    // The lookup hands over the key of the profile, so it is offered only once the profile is
    // stored, and only to someone who can open BP05.
    if (!FWasNew && CanOpen("BP05")) pdePODefault.SetLookup([this] { pickPurchaseOrder(); });
    pdeAdditionalRecipients.Load(FWasNew ? QString() : InvoiceRecipients(PrimaryID()).join(u';'));
    const QString code = pdeWCCode2.GetEditText();
    // Puts the two stored parts together the way wcCodeLeft takes them apart: CA and 8810 become
    // "CA - 8810". With an empty state the hyphen still stands in front, and splitting gives the
    // same empty state and code again. Leaving the field untouched therefore changes nothing.
    pdeWCCode.Load(code.isEmpty() ? QString() : pdeWCState.GetEditText() + " - " + code);
    lblWCDescription.Load(code.isEmpty() ? QString() : wcDescription());
    showInvoiceFields();
    showDelivery();
}

void TfrmBillingProfile::SecurityChanged() {
    TBaseCustomerForm::SecurityChanged();
    // The recipients are stored at once and not with the record, so the button has to follow the
    // lock itself.
    cmdRecipients.setEnabled(FbLocked);
}

// Defaults for a profile that has no row yet. Branch and user come from whoever is signed on, and
// the finance charge from the configuration. PRT is not a mailed method, so neither an email
// address nor a template is required at the start.
void TfrmBillingProfile::newProfile() {
    User.SelectBranch(pdcbPrimaryProfitCenter);
    User.SelectUser(pdcbPrimarySalesUser);
    pdcbInvoiceSortField1.SelectCode("WE");
    pdcbInvoiceSortField2.SelectCode("LN");
    pdcbInvoiceSortField3.SelectCode("JOB");
    pdcbDeliveryMethod.SelectCode("PRT");
    pdnumFinanceCharge.Load(db1.Config(Key::FinanceCharge));
    lblOutstandingBalance.setText("No Outstanding Balances");
}

void TfrmBillingProfile::showInvoiceFields() {
    // The order matters, for each field looks at the one before it. If the first loses its tick,
    // the second is cleared in the first round; the next round then finds the second without a
    // tick and clears the third as well. The first field depends on none and is left alone.
    for (int i = 1; i < 3; ++i) {
        const bool possible = invoiceFields[i - 1].required.GetChecked();
        for (TQORCheckbox* box : {&invoiceFields[i].required, &invoiceFields[i].breaks}) {
            // Without an event, because onChange of these boxes calls this very method. Only the
            // boxes are cleared; the text in data stays as it is.
            if (!possible) box->SetStateWithNoEvent(false);
            box->SetEn(possible);
        }
    }
}

// Called after loading and after each change of the method, so it has to set both states: what is
// required for a mailed invoice must become optional again for the others.
void TfrmBillingProfile::showDelivery() {
    pdcbEmailTemplate.SetEn(isMailed());
    pdcbEmailTemplate.SetRequired(isMailed());
    pdeInternetSMTPEmail.SetRequired(isMailed());
    for (QWidget* part : QList<QWidget*>{&pdeAdditionalRecipients, &cmdRecipients})
        part->setVisible(isMailed() && !FWasNew); // they are stored by themselves, under its key
}

void TfrmBillingProfile::pickRecipients() {
    PickInvoiceRecipients(PrimaryID(), ownerKey());
    // Read back from the database and not from the dialog, so the field shows what is stored,
    // whether or not anything was picked.
    pdeAdditionalRecipients.Load(InvoiceRecipients(PrimaryID()).join(u';'));
}

void TfrmBillingProfile::pickPurchaseOrder() {
    // BP05 gets the current number as its detail and returns the one to use through added. That
    // callback holds a pointer to this form, so the form has to exist for as long as it can be
    // called.
    OpenScreen({.screen = "BP05",
                .record = PrimaryID(),
                .owner = ownerKey(),
                .detail = pdePODefault.GetEditText(),
                .added = [this](const QString& number) { pdePODefault.SetEditText(number); }});
}

void TfrmBillingProfile::deliveryChanged() {
    // Only a change of the method brings this message. AfterLoad calls showDelivery directly, so
    // it does not raise it for a mailed profile that is merely opened.
    if (isMailed() && pdeInternetSMTPEmail.GetEditText().isEmpty())
        inform("Please inspect this billing profile's email address prior to any invoicing.\n\n"
               "A blank email address will halt any invoice transmission.");
    showDelivery();
    // With exactly one template and none chosen yet, that one is taken. With two or more the field
    // stays empty and, being required by now, waits for the user.
    if (isMailed() && pdcbEmailTemplate.GetCDCode().isEmpty() && pdcbEmailTemplate.Items().size() == 1)
        pdcbEmailTemplate.SetItemIndex(0); // there is no choice
}

void TfrmBillingProfile::lookUpContact() {
    // The contacts are looked up by division, so one has to stand for the customer: the lowest ID,
    // A1 where there are A1 and B2. For a customer without divisions MIN gives null, which arrives
    // as empty text and ends the lookup with a message.
    const QString division =
        db1.ExecuteCommand(QString("SELECT MIN(Division_ID) FROM DivisionMaster WHERE Customer_ID = ") + QuotedStr(ownerKey()));
    if (division.isEmpty()) return inform("This customer has no contacts yet.");
    const auto contact = LookUpContactNamePerCustomer(pdeContactName, division);
    // Nothing picked, or a contact without an address, leaves the text empty, and the email
    // already in the profile is then kept.
    const QString address = contact ? contact->further.value("Email Address") : QString();
    if (!address.isEmpty()) pdeInternetSMTPEmail.SetEditText(address); // invoices need one
}

// --- The code that replaces the orders' own: "CA - 8810", the policy and its code

void TfrmBillingProfile::lookUpWCCode() {
    // A code that was picked has to be split and described just like one that was typed, so this
    // takes the same path as leaving the field.
    if (LookUpWCCode(pdeWCCode)) wcCodeLeft();
}

void TfrmBillingProfile::wcCodeLeft() {
    const QString text = pdeWCCode.GetEditText();
    const bool hasPolicy = text.contains(u'-');
    // "CA - 8810" gives the state CA and the code 8810. Only the first hyphen divides, so "CA -
    // 88-10" gives 88-10 as the code. Text without a hyphen is all code, and its state is empty.
    const QString state = hasPolicy ? text.section(u'-', 0, 0).trimmed() : QString(),
                  code = hasPolicy ? text.section(u'-', 1).trimmed() : text;
    if (state == pdeWCState.GetEditText() && code == pdeWCCode2.GetEditText()) return; // only passed, also one that no longer exists
    // Both parts are set before the description is asked for, because wcDescription reads them
    // from these fields.
    pdeWCState.SetEditText(state);
    pdeWCCode2.SetEditText(code);
    lblWCDescription.Load(text.isEmpty() ? QString() : wcDescription());
    // An empty field is allowed, and the hidden fields have been emptied with it by now. For any
    // other text a missing description means that the code is unknown.
    if (text.isEmpty() || !lblWCDescription.GetEditText().isEmpty()) return;
    // All three are emptied together, so the rejected code cannot stay behind in the hidden fields
    // and be saved from there.
    for (TQORxEdit* field : {&pdeWCCode, &pdeWCState, &pdeWCCode2}) field->SetEditText({});
    pdeWCCode.Reject("WCCode code does not exist. Please use the lookup button for a valid \r\nWC code.");
}

// The owner is made of two keys with an asterisk between them: profile 12 of customer C7 goes out
// as "12*C7". FFormName, set in the constructor, tells the dossier which form asks.
void TfrmBillingProfile::bPrintClick() { OpenScreen({.screen = "DOSSIER", .owner = PrimaryID() + u'*' + ownerKey(), .detail = FFormName}); }

void openBillingProfile(const Opening& opening) {
    const QString& key = opening.record;
    QString customer = opening.owner;
    // With a key the customer is read from the profile itself, and the owner named in the opening
    // is not used. Without one a new profile is meant, and that owner is the only source for its
    // customer.
    if (!key.isEmpty()) {
        if (!CheckBranchSecurity("CBP", key)) return;
        if (!User.IsBillingEdit) return showError("You are not allowed to edit billing profiles.");
        customer =
            db1.ExecuteCommand(QString("SELECT CustomerKey FROM CustomerBillingProfile WHERE BillingProfileKey = ") + QuotedStr(key));
    }
    ShowRecord<TfrmBillingProfile>(opening, key, customer);
}

} // namespace

// profileScreen is a global with a constructor, and the order among globals of different files is
// not fixed. Call this once main has started, not while another global is being initialised.
void RegisterBillingProfile() { RegisterOpener(profileScreen, openBillingProfile); }
