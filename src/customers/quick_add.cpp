/*
 * Takes in a new customer on one dialog and stores him with a division, a billing profile and, if
 * wanted, a contact. While the user types, lookForHim() searches for similar customers, and
 * bSaveClick() repeats that search before it lets store() write the rows in a transaction. The
 * keys drawn in store() travel in a NewCustomer, which the row builders use to link the rows.
 * After the commit other screens are told of the new records, and the follow-up work waits until
 * the dialog is done.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/warning_label.h"
#include "core/afterwards.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "customers/quick_add_next.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QApplication>
#include <QGroupBox>

namespace {

// The literal is finished SQL, such as 'Rome' with its quotes, NULL or 1. insertRow() puts it into
// the statement unchanged, so whoever fills a Value has to do the quoting.
struct Value {
    const char* column;
    QString literal;
};

// Names and literals are gathered in one pass and so stay paired: City with 'Rome' and
// IsPrimaryContact with 1 give "(City, IsPrimaryContact) VALUES ('Rome', 1)". A column must not
// occur twice in the row, as SQL refuses that.
void insertRow(const char* table, const QList<Value>& row) {
    QStringList columns, literals;
    for (const Value& value : row) {
        columns.append(QLatin1String(value.column));
        literals.append(value.literal);
    }
    db1.Execute(QString("INSERT INTO %1 (%2) VALUES (%3)").arg(QLatin1String(table), columns.join(", "), literals.join(", ")));
}

// Supplies codes that this dialog does not ask for, already quoted for use as a Value's literal.
QString defaultOf(const char* codeTable) { return QuotedStr(GetDefaultOrMin(QLatin1String(codeTable))); }

// A customer with his first division, its billing profile and a contact, all at once.
class TfrmASAPCustomer : public TBaseOKCancelForm {
public:
    explicit TfrmASAPCustomer(const Opening& opening)
        : TBaseOKCancelForm("CM05"), added_(opening.added), forDivision_(opening.detail == "DIVISION") {
        setTable("DivisionMaster"); // the address goes there
    }

private:
    QGroupBox& customerGroup = group("Customer");
    // Name, phone and email each start the search on leaving, since any of them may give a known
    // customer away.
    TQORxEdit& pdeCustomer_Name =
        field<TQORxEdit>("pdeCustomer_Name", "Customer Name", "Customer_Name").required().length(50).onLeave([this] { lookForHim(); });
    TQORxEdit& pdeDivision_Name = field<TQORxEdit>("pdeDivision_Name", "Division Name", "Division_Name").required();
    TQORxEditKey& pdeIndustry_Code =
        field<TQORxEditKey>("pdeIndustry_Code", "Industry Code", "Industry_Code").keyOf("IO_IndustryCode").required().wide().lookup([this] {
            LookUpCode(CodeTree::Industry, pdeIndustry_Code);
        });
    // Stands between the other members on purpose: it is constructed with the form at this point
    // in the order of declaration.
    PostalAddress address{*this};
    TQORLinkEdit& pdleWWW = field<TQORLinkEdit>("pdleWWW", "Web", "InternetHTTPWeb");
    TQORCombo& pdcbAuto_Planning =
        field<TQORCombo>("pdcbAuto_Planning", "Auto Planning", "auto_planning").codes("IO_ContactAutoPlan").required();
    QLabel& lblOnFile = widget("lblOnFile", new WarningLabel(""));

    QGroupBox& contactGroup = group("Contact");
    // Not saved itself; store() reads it to decide whether a contact is written at all.
    TQORCheckbox& pdcbAddContactInformation =
        field<TQORCheckbox>("pdcbAddContactInformation", "Add Contact Information").notSaved().wide().onChange([this] { contactTicked(); });
    TQORxEdit& pdeFirst_Name = field<TQORxEdit>("pdeFirst_Name", "First Name", "First_Name").required().length(20).left();
    TQORxEdit& pdeLast_Name = field<TQORxEdit>("pdeLast_Name", "Last Name", "Last_Name").required().length(25).right();
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone / Ext", "Phone").left().onLeave([this] { lookForHim(); });
    TQORxEdit& pdePhone_Extension = field<TQORxEdit>("pdePhone_Extension", "", "phone_extension").length(5).beside();
    TQORxFax& pdmeFacsimile = field<TQORxFax>("pdmeFacsimile", "Facsimile", "Facsimile").right();
    TQORLinkEdit& pdleEmail =
        field<TQORLinkEdit>("pdleEmail", "EMail", "InternetSMTPEmail").mail().left().onLeave([this] { lookForHim(); });
    TQORCombo& pdcmbLinqoSiteID = field<TQORCombo>("pdcmbLinqoSiteID", "Linqo Site").codes("portal_site").notSaved().right();

    QGroupBox& creditGroup = group("Credit");
    TQORNumEdit& pdnumFinanceCharge = field<TQORNumEdit>("pdnumFinanceCharge", "Finance %", "FinanceChargeAPR")
                                          .required()
                                          .decimals(3)
                                          .status("Enter a percentage a year");
    TQORNumEdit& pdnumCreditLimit = field<TQORNumEdit>("pdnumCreditLimit", "Limit", "CreditLimit").required().money();
    TQORCombo& pdcbCredit_Terms = field<TQORCombo>("pdcbCredit_Terms", "Terms", "CreditTerms").codes("CodeRMPaymentTerms").required();
    TQORCombo& pdcbCredit_Status = field<TQORCombo>("pdcbCredit_Status", "Status", "CreditStatus").codes("IO_CreditStatus").required();

    QGroupBox& servicingGroup = group("Servicing");
    TQORCombo& pdcbUser_Service = field<TQORCombo>("pdcbUser_Service", "User Service", "User_service").codes("cfg_userprofile").required();
    TQORCombo& pdcbUser_Sales = field<TQORCombo>("pdcbUser_Sales", "User Sales", "User_Sales").codes("cfg_userprofile").required();
    TQORCombo& pdcbBranch_ID = field<TQORCombo>("pdcbBranch_ID", "Branch ID", "Branch_ID").codes("cfg_branchprofile").required();

    // Copied from the opening and called with the new key after the save. It may be empty, unless
    // a division was asked for.
    std::function<void(const QString& key)> added_;
    // The name, phone and email of the last search. It starts out empty, and no texts at all
    // differ from three texts, even blank ones, so the first search is not skipped.
    std::vector<QString> lookedFor_;
    bool forDivision_; // who asks needs the division, and goes on with it himself

    void FormCreate() override;
    void SecurityChanged() override;
    void bSaveClick() override;
    void contactTicked();
    void lookForHim();
    NewCustomer store() const;
    QList<Value> whereabouts() const;
    QList<Value> customerRow(const NewCustomer& added) const;
    QList<Value> profileRow(const NewCustomer& added) const;
    void insertDivision(const NewCustomer& added) const;
    QList<Value> contactRow(const NewCustomer& added) const;
};

void TfrmASAPCustomer::FormCreate() {
    FCheckForChanges = true;
    address.postalCode.SetRequired(true);
    // The extension has no caption of its own because it stands beside the phone, so messages need
    // this name for it.
    pdePhone_Extension.A_QORErrorLabel = "Extension";

    // The defaults below are set after this call, so that nothing it does to the fields can undo
    // them.
    LoadNothing();
    User.SelectUser(pdcbUser_Service);
    User.SelectUser(pdcbUser_Sales);
    User.SelectBranch(pdcbBranch_ID);
    pdnumFinanceCharge.Load(db1.Config(Key::FinanceCharge));
    // A configured site that is not in the list gives a negative index, which becomes 0 and so
    // selects the first entry.
    pdcmbLinqoSiteID.SetItemIndex(std::max(0, pdcmbLinqoSiteID.IndexOfCode(db1.Config(Key::LinqoSite))));
    pdcbAddContactInformation.SetChecked(true);
    // Where the configuration insists on a contact, the box is locked after it was ticked, so it
    // can't be unticked.
    pdcbAddContactInformation.SetEn(!db1.Config(Key::ForceContactInformationOnInsert));
}

// Who may not add a customer doesn't type one in vain.
void TfrmASAPCustomer::SecurityChanged() {
    // Works both ways: the fields are frozen without the right to save and released again with it.
    for (TQORPanel* field : fields()) field->SetFrozen(!MaySave());
    TBaseOKCancelForm::SecurityChanged();
}

// Without a contact the names must stop being required, or MissingRequired() would hold up the
// save over fields that can't be filled in. Email, phone and facsimile are switched along with
// them but are not made required here.
void TfrmASAPCustomer::contactTicked() {
    const bool wanted = pdcbAddContactInformation.GetChecked();
    pdeFirst_Name.SetRequired(wanted);
    pdeLast_Name.SetRequired(wanted);
    for (TQORPanel* field : QList<TQORPanel*>{&pdeFirst_Name, &pdeLast_Name, &pdleEmail, &pdmePhone, &pdePhone_Extension, &pdmeFacsimile})
        field->SetEn(wanted);
    // With a single site there is nothing to choose. The box is then disabled, but keeps the entry
    // that FormCreate() selected, and the welcome letter uses it.
    pdcmbLinqoSiteID.SetEn(wanted && pdcmbLinqoSiteID.Items().size() > 1);
}

// He may be on file already, under another of his names, too.
void TfrmASAPCustomer::lookForHim() {
    const std::vector<QString> told{pdeCustomer_Name.GetEditText(), pdmePhone.GetEditText(), pdleEmail.GetEditText()};
    // Leaving a field without changing anything costs no query.
    if (told == lookedFor_) return;
    // The texts go in as parameters and therefore need no quoting.
    const ResultSet found = db1.QueryWith("EXECUTE FindSimilarCustomer ?, ?, ?", {told[0], told[1], told[2]});
    // Noted after the query, so that a search that throws is tried again next time.
    lookedFor_ = told;
    // The label's visibility is also the search's result for bSaveClick(). If several customers
    // are found, the first row alone is named.
    lblOnFile.setVisible(found.rowCount() > 0);
    if (found.rowCount() > 0) lblOnFile.setText(QString("Already on file: %1 (%2)").arg(found.value(0, 0), found.value(0, 1)));
}

// The checks come before any writing, and each way out before the commit leaves the dialog open
// with its input. Only after store() has returned are others told.
void TfrmASAPCustomer::bSaveClick() {
    // Evaluated from left to right: the first check that objects ends the save, and the later ones
    // are not asked.
    if (!InitializeSaveVariables() || MissingRequired() || address.Refuses()) return;
    // Emptying the list makes the comparison in lookForHim() fail, so the query runs even if the
    // texts are unchanged.
    lookedFor_.clear(); // a colleague may have been quicker
    lookForHim();
    // isHidden() tells whether the label itself was hidden. isVisible() would also be false when
    // merely the window around it is not shown, and the warning would be lost.
    if (!lblOnFile.isHidden() && !confirm(lblOnFile.text() + ".\r\rAdd a new customer anyway?")) return;
    NewCustomer customer;
    try {
        const WaitCursor wait;
        customer = store();
    } catch (const ESQLError&) { // the user has been told why
        return;
    }
    // These calls follow the commit, so whoever reads the records in response finds them complete.
    recordChanges.Tell("CustomerMaster", customer.customerID, this);
    recordChanges.Tell("DivisionMaster", customer.divisionID, this);
    recordChanges.Tell("CustomerBillingProfile", customer.billingProfileKey, this);
    // An empty contact key means that no contact was stored; then there is neither a change to
    // tell nor a letter to open.
    if (!customer.contactID.isEmpty()) recordChanges.Tell("ContactMaster", customer.contactID, this);
    if (!customer.contactID.isEmpty())
        OpenScreen({.screen = "WELCOMELETTER", .owner = customer.contactID, .detail = pdcmbLinqoSiteID.GetCDCode(), .context = "CT"});
    // Once this window is gone, however it was told to save.
    afterwards(qApp, [customer, added = added_, forDivision = forDivision_] {
        // The lambda works on copies, since the dialog and its members may be gone by now. Whoever
        // asked for a division gets its key and carries on himself, so ContinueWithNewCustomer()
        // is left out; this path calls the function untested and relies on one having been given.
        if (forDivision) return added(customer.divisionID);
        if (added) added(customer.customerID);
        ContinueWithNewCustomer(customer);
    });
    TBaseOKCancelForm::bSaveClick();
}

NewCustomer TfrmASAPCustomer::store() const {
    // Before the transaction: until its end nobody else would get a key.
    NewCustomer added;
    added.customerID = FetchNextSequence("CustomerMaster");
    added.divisionID = FetchNextSequence("DivisionMaster");
    // Left empty without the tick. That emptiness is what store() and bSaveClick() later test.
    if (pdcbAddContactInformation.GetChecked()) added.contactID = FetchNextSequence("ContactMaster");
    added.billingProfileKey = FetchNextSequence("CustomerBillingProfile");
    Transaction transaction;
    // Parents go before children: the profile names the customer, the division names both, and the
    // contact names the division. Changing the order could break references between the tables.
    insertRow("CustomerMaster", customerRow(added));
    // The joined lists must not share a column. That is why the address, phone and email columns
    // are absent from profileRow() and contactRow().
    insertRow("CustomerBillingProfile", whereabouts() + profileRow(added));
    insertDivision(added);
    if (!added.contactID.isEmpty()) insertRow("ContactMaster", whereabouts() + contactRow(added));
    // Reached only if every insert went through; an exception on the way leaves the transaction
    // uncommitted.
    transaction.commit();
    return added;
}

// Where the division is, its invoices go and its contact sits. The database itself names the county and the country of a place.
QList<Value> TfrmASAPCustomer::whereabouts() const {
    // The order matters here, not just the names: insertDivision() passes these literals by
    // position. A column added, removed or moved shifts the arguments of its procedure, even
    // though the plain inserts would still work.
    return {{"Address1", address.address1.GetSQLText()},
            {"Address2", address.address2.GetSQLText()},
            {"City", QuotedStr(address.place().city)},
            {"StateCode", QuotedStr(address.place().state)},
            {"PostalCode", address.postalCode.GetSQLText()},
            {"PostalCodePlus", address.postalPlus.GetSQLText()},
            {"County", "NULL"},
            {"Country", "NULL"},
            {"GeoLocationKey", QString::number(QORStrToInt(address.place().key))},
            {"Phone", pdmePhone.GetSQLText()},
            {"Facsimile", pdmeFacsimile.GetSQLText()},
            {"InternetSMTPEmail", QuotedStr(pdleEmail.GetEditText())},
            {"InternetHTTPWeb", QuotedStr(pdleWWW.GetEditText())}};
}

QList<Value> TfrmASAPCustomer::customerRow(const NewCustomer& added) const {
    // Business entity and work force size are required on the full customer form but are not asked
    // for here, so they start with default codes that can be changed there.
    QList<Value> row{{"Customer_ID", QuotedStr(added.customerID)},
                     {"Customer_Name", pdeCustomer_Name.GetSQLText()},
                     {"InternetSMTPEmail", QuotedStr(pdleEmail.GetEditText())},
                     {"InternetHTTPWeb", QuotedStr(pdleWWW.GetEditText())},
                     {"Industry_Code", pdeIndustry_Code.GetSQLText()},
                     {"Business_Entity", defaultOf("IO_BusinessEntity")},
                     {"Workforce_Size", defaultOf("IO_WorkforceSize")}};
    // The customer's own row gets a branch under this setting alone; the billing profile and the
    // division get it in any case.
    if (db1.Config(Key::UsesPEO)) row.append({"Branch_ID", pdcbBranch_ID.GetSQLText()});
    return row;
}

QList<Value> TfrmASAPCustomer::profileRow(const NewCustomer& added) const {
    // Cut to 50 characters below: a customer name of 30 and the separator of 3 leave 17 for the
    // division. A customer name of the full 50 leaves nothing of it.
    const QString description = pdeCustomer_Name.GetEditText() + " - " + pdeDivision_Name.GetEditText();
    // Trimming the contact name removes the joining blank: " Smith" becomes "Smith", and two empty
    // names become an empty text instead of a single blank. The sort fields carry their own quotes
    // because the literals go into the statement as they are.
    return {
        {"BillingProfileKey", QuotedStr(added.billingProfileKey)},
        {"CustomerKey", QuotedStr(added.customerID)},
        {"ProfileDescription", QuotedStr(description.left(50))}, // two long names don't fit
        {"ContactName", NULLorQuotedStr((pdeFirst_Name.GetEditText() + u' ' + pdeLast_Name.GetEditText()).trimmed())},
        {"CreditLimit", pdnumCreditLimit.GetSQLText()},
        {"CreditStatus", pdcbCredit_Status.GetSQLText()},
        {"CreditTerms", pdcbCredit_Terms.GetSQLText()},
        {"FinanceChargeAPR", pdnumFinanceCharge.GetSQLText()},
        {"ProfitCenterKey", pdcbBranch_ID.GetSQLText()},
        {"UserSales", pdcbUser_Sales.GetSQLText()},
        {"TaxSchedule", defaultOf("CodeRMSalesTax")},
        {"StatementCycle", defaultOf("CodeRMStatementCycle")},
        {"InvoiceHandlingCode", defaultOf("CodeRMInvoiceHandling")},
        {"InvoiceFormat", defaultOf("CodeRMInvoiceFormat")},
        {"InvoiceSortField1", "'WE'"},
        {"InvoiceSortField2", "'JOB'"},
        {"InvoiceSortField3", "'LN'"},
        {"DunnRating", defaultOf("IO_DBRating")},
        {"DunnPaydex", defaultOf("IO_DBPaydex")},
        {"BankAccountType", defaultOf("IO_BankAccountType")},
        {"QX4TemplateID", defaultOf("CodeQX4TemplateID")},
        {"QX4CollectionFormat", defaultOf("CodeQX4CollectionFormat")},
        {"TimecardEmployeeFormat", defaultOf("WebTimecardEmployeeFormat")},
    };
}

void TfrmASAPCustomer::insertDivision(const NewCustomer& added) const {
    // The procedure takes its arguments by position, so there are no column names to catch a
    // mistake: 8 here, 13 from whereabouts() and 4 more at the end make 25.
    QStringList division{QuotedStr(added.divisionID),   QuotedStr(added.customerID),  QuotedStr(added.billingProfileKey),
                         pdeDivision_Name.GetSQLText(), pdcbBranch_ID.GetSQLText(),   pdcbUser_Service.GetSQLText(),
                         pdcbUser_Sales.GetSQLText(),   defaultOf("IO_DivisionLevel")};
    for (const Value& value : whereabouts()) division.append(value.literal);
    const QString none = "NULL";
    // The state is passed a second time as the last argument; its first place is the twelfth,
    // within the address.
    division << pdeIndustry_Code.GetSQLText() << none << none << QuotedStr(address.place().state);
    db1.Execute(QString("EXEC DIVISIONMASTER_BASIC_INSERT ") + division.join(", "));
}

QList<Value> TfrmASAPCustomer::contactRow(const NewCustomer& added) const {
    // Where the contact sits comes from whereabouts(), so just his own columns are listed. He
    // becomes the primary contact, is owned by the service user and gets a fresh registration
    // code.
    return {{"Contact_ID", QuotedStr(added.contactID)},           {"Division_ID", QuotedStr(added.divisionID)},
            {"First_Name", pdeFirst_Name.GetSQLText()},           {"Last_Name", pdeLast_Name.GetSQLText()},
            {"Phone_Extension", pdePhone_Extension.GetSQLText()}, {"Auto_Planning", pdcbAuto_Planning.GetSQLText()},
            {"Best_Call_Time", defaultOf("IO_ContactCallTime")},  {"IsPrimaryContact", "1"},
            {"UserOwner", pdcbUser_Service.GetSQLText()},         {"WebRegistrationCode", QuotedStr(NewRegistrationCode(false))}};
}

} // namespace

void RegisterQuickAdd() {
    RegisterOpener("CM05", [](const Opening& opening) {
        // The dialog is not created if NewWindow() answers with a negative number. The pointer is
        // not kept, so nothing here deletes the form afterwards.
        if (g_wq.NewWindow() >= 0) (new TfrmASAPCustomer(opening))->Open();
    });
}
