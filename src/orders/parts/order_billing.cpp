/*
 * Handles the billing terms of an order: profile, billing code, workers' compensation code, sales
 * tax, purchase order and invoice fields. A profile or code that is picked or typed passes through
 * its "left" method, which compares it with the last accepted value, reads what depends on it and
 * calls OnTerms. A profile can fix the compensation code, and then the standard one of the billing
 * code no longer applies. Loaded must run first, since it sets the accepted values that later
 * changes are measured against.
 */
#include "orders/parts/order_billing.h"

#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/late_label.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "database/database.h"
#include "screens/lists/compensation_codes.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "terms/billing_code_lookup.h"
#include "terms/billing_profile.h"

#include <QPointer>

namespace {

// "Rate A: 16.50 / 25.00  Rate B: ...": pay and bill of the grades.
void showStandardRates(QLabel& label, const QString& branch, const QString& code) {
    const ResultSet rates = db1.Query(QString("SELECT Pay_Rate_A, Bill_Rate_A, Pay_Rate_B, Bill_Rate_B, Pay_Rate_C, "
                                              "Bill_Rate_C FROM JobBillRate WHERE Branch_ID = %1 AND Billing_Code = %2")
                                          .arg(QuotedStr(branch), QuotedStr(code)));
    QStringList grades;
    // A branch and code without rates give no grades, so the label becomes empty.
    for (int grade = 0; !rates.isEmpty() && grade < 3; ++grade) {
        // The columns come in pairs of pay and bill: grade 1, shown as B, reads columns 2 and 3.
        // An amount that cannot be read counts as zero.
        const auto rate = [&](int column) { return FixedText(PlainCurrency(rates.value(0, column)).value_or(Currency{}), false); };
        grades += QString("Rate %1: %2 / %3").arg("ABC"[grade]).arg(rate(2 * grade), rate(2 * grade + 1));
    }
    label.setText(grades.join("  "));
}

} // namespace

// Customer and branch are asked for through given_ at the moment of use, so the lookups follow a
// change of the order's division.
OrderBilling::OrderBilling(FormFields& form, Given given)
    : FormPart(form),
      profile(form.field<TQORxEditKey>("defbillprofile", "Billing Profile", "BillingProfileKey")
                  .keyOf("CUSTOMERBILLINGPROFILE")
                  .required()
                  .wide()
                  .lookup([this] { lookUpProfile(); })
                  .jump([this] { OpenScreen({.screen = "BP03", .record = profile.GetEditText(), .owner = given_.customer()}); })
                  .onLeave([this] { profileLeft(); })),
      code(form.field<TQORxEditKey>("pdeBillingCode", "Billing Code", "Billing_Code")
               .keyOf("JOBBILLCODE")
               .required()
               .wide()
               .lookup([this] { lookUpCode(); })
               .jump([this] { OpenScreen({.screen = "BC02", .record = code.GetEditText(), .owner = given_.branch()}); })
               .onLeave([this] { codeLeft(); })),
      given_(std::move(given)),
      standardRates_(form.widget("lblPayGrade",
                                 new LateLabel([this](QLabel& label) { showStandardRates(label, given_.branch(), code.GetEditText()); }))),
      risk_(form.field<TQORxEdit>("pdeWCCode", "WC Code")
                .notSaved()
                .length(33)
                .left()
                .lookup([this] {
                    if (LookUpWCCode(risk_)) riskLeft();
                })
                .onLeave([this] { riskLeft(); })),
      riskDescription_(form.widget("lblWCDescription", new LateLabel([this](QLabel& label) {
                                       label.setText(WCCodeDescription(policy_.GetEditText(), riskCode_.GetEditText()));
                                   }))),
      policy_(form.field<TQORxEdit>("pdeWCState", "", "WCState").hidden()),
      riskCode_(form.field<TQORxEdit>("pdeWCCode2", "", "WCCode").hidden()),
      salesTax_(form.field<TQORCombo>("pdcbSalesTax", "Sales Tax", "TaxSchedule").codes("codeRMsalestax").required()),
      purchaseOrder_(form.field<TQORxEdit>("pdePONumber", "PO Number", "PurchaseOrder")) {
    // Without access to the screen the field has no lookup, but a number can still be typed.
    if (CanOpen("BP05")) purchaseOrder_.SetLookup([this] { choosePurchaseOrder(); });
    // The order matters: readProfile matches these fields to its columns by position. "2" makes
    // pdeInvoiceField2 on the column InvoiceField02Data.
    for (const char* number : {"1", "2", "3"})
        invoiceFields_.push_back(&static_cast<TQORxEdit&>(form.field<TQORxEdit>((std::string("pdeInvoiceField") + number).c_str(),
                                                                                (std::string("Invoice Field ") + number).c_str(),
                                                                                (std::string("InvoiceField0") + number + "Data").c_str())));
    if (!User.IsBillingEdit) profile.SetJumpAlwaysDisable();
    // Career orders do not show the compensation code, and Refuses checks their billing code
    // instead.
    risk_.setVisible(!given_.career);
    riskDescription_.setVisible(!given_.career);
}

RateTerms OrderBilling::Terms() const {
    return {profile.GetEditText(), given_.branch(), code.GetEditText(), policy_.GetEditText(), riskCode_.GetEditText()};
}

void OrderBilling::Loaded(const QString&) {
    // The visible text is not saved, so it is put together from the two hidden columns.
    setRisk(policy_.GetEditText(), riskCode_.GetEditText());
    acceptedProfile_ = profile.GetEditText();
    acceptedCode_ = code.GetEditText();
    loadedFor_ = given_.customer();
    // The terms are taken before and after the profile is read. Without defaults that step can
    // change only the compensation code, so a difference means that the profile overrides what was
    // stored: "P1 - 100" on the order against "P1 - 200" in the profile sets hasOtherRisk_, and
    // Refuses then has both columns written.
    const RateTerms stored = Terms();
    readProfile(false);
    hasOtherRisk_ = stored != Terms();
    standardRates_.Refresh();
}

// --- The billing profile

void OrderBilling::TakeProfile(const QString& key) {
    profile.SetEditText(key);
    // Setting the text is followed by the same step as leaving the field, so a picked profile
    // brings its terms like a typed one.
    profileLeft();
}

void OrderBilling::lookUpProfile() {
    // The callback may come after the form has closed; the QPointer is then null and nothing is
    // touched.
    const auto take = [this, field = QPointer(&profile)](const QString& key) { // also one that is made now
        if (field && !key.isEmpty()) TakeProfile(key);
    };
    if (const auto picked = PickRecord({.screen = "BP01", .record = profile.GetEditText(), .owner = given_.customer(), .added = take}))
        take(picked->id);
}

void OrderBilling::profileLeft() {
    // Leaving the field unchanged must not read the defaults again, as that would overwrite what
    // the user has entered since.
    if (profile.GetEditText() == acceptedProfile_) return;
    acceptedProfile_ = profile.GetEditText();
    readProfile(true);
    OnProfile();
    if (OnTerms) OnTerms();
}

// What the profile demands is asked for on every order. What it proposes is taken over once.
void OrderBilling::readProfile(bool withDefaults) {
    const ResultSet terms = db1.Query("SELECT InvoiceField01Required, InvoiceField02Required, InvoiceField03Required, InvoiceField01Data, "
                                      "InvoiceField02Data, InvoiceField03Data, PurchaseOrderRequired, PurchaseOrder, TaxSchedule, "
                                      "QX4TemplateID, OverrideWCState, OverrideWC FROM CustomerBillingProfile WHERE BillingProfileKey = " +
                                      QuotedStr(profile.GetEditText()));
    // These demands are set before the test for an empty result, so they are also renewed for a
    // profile that has no row.
    webTimecard_ = terms.value(0, u"QX4TemplateID");
    for (int i = 0; i < 3; ++i) invoiceFields_[i]->SetRequired(terms.value(0, i) == "1");
    purchaseOrder_.SetRequired(terms.value(0, u"PurchaseOrderRequired") == "1");
    // Without a profile there is no agreement, so the compensation code is open to the user again
    // and keeps its value.
    if (terms.isEmpty()) return risk_.SetEn(true);
    if (withDefaults) {
        // The first three columns hold the demands and the next three the values, so the second
        // field, i = 1, takes column 4.
        for (int i = 0; i < 3; ++i) invoiceFields_[i]->SetEditText(terms.value(0, 3 + i));
        purchaseOrder_.SetEditText(terms.value(0, u"PurchaseOrder"));
        salesTax_.SetEditText(terms.value(0, u"TaxSchedule"));
    }
    const QString agreed = terms.value(0, u"OverrideWC");
    // An agreed code locks the field and replaces the order's code, on loading as well as on a
    // change of profile.
    risk_.SetEn(agreed.isEmpty());
    if (!agreed.isEmpty()) setRisk(terms.value(0, u"OverrideWCState"), agreed);
}

// --- The billing code

void OrderBilling::lookUpCode() {
    const auto picked = PickBillingCode(given_.branch(), given_.career, code.GetEditText());
    if (picked) TakeCode(*picked);
}

void OrderBilling::TakeCode(const QString& billingCode) {
    code.SetEditText(billingCode);
    codeLeft();
}

void OrderBilling::codeLeft() {
    const QString entered = code.GetEditText();
    // A code that was put back after a refusal equals the accepted one, so leaving the field again
    // asks nothing.
    if (entered == acceptedCode_) return;
    const QString rates = QString("Billing_Code = %1 AND Branch_ID = %2").arg(QuotedStr(entered), QuotedStr(given_.branch()));
    // The code must have a rate in the order's branch. If "A1" was accepted and "Z9" has none
    // there, the message appears, the field returns to "A1", and risk and terms stay untouched.
    if (!entered.isEmpty() && !db1.DoesTableRowExist("JobBillRate", rates)) {
        showError("This billing code is not valid for this branch.\r"
                  "Please use the lookup to find a correct billing code.");
        code.SetEditText(acceptedCode_);
        return code.FocusEdit();
    }
    acceptedCode_ = entered;
    standardRates_.Refresh();
    // An empty code is accepted and clears the rates, but the compensation code stays and OnTerms
    // is not called.
    if (entered.isEmpty()) return;
    // Comes before OnTerms, so that whoever listens finds the new compensation code in Terms().
    takeStandardRisk();
    if (OnTerms) OnTerms();
}

// --- Workers' compensation

void OrderBilling::takeStandardRisk() {
    // The locked field is itself the record of the agreement: readProfile sets that state, and no
    // separate flag exists.
    if (!risk_.edit()->isEnabled()) return; // agreed with the customer
    const ResultSet row = db1.Query(QString("SELECT WCPolicyKey, WCCode FROM JobBillRate "
                                            "WHERE Branch_ID = %1 AND Billing_Code = %2")
                                        .arg(QuotedStr(given_.branch()), QuotedStr(code.GetEditText())));
    setRisk(row.value(0, 0), row.value(0, 1));
}

void OrderBilling::setRisk(const QString& policy, const QString& riskCode) {
    // The hidden columns and the visible text are set together here, because Terms() and the
    // checks read the columns and the user sees only the text. "P1" and "100" show as "P1 - 100";
    // without a code the text is empty even if there is a policy. The description reads the
    // columns, so it is refreshed last.
    policy_.SetEditText(policy);
    riskCode_.SetEditText(riskCode);
    risk_.SetEditText(riskCode.isEmpty() ? QString() : policy + " - " + riskCode);
    riskDescription_.Refresh();
}

void OrderBilling::riskLeft() {
    // The text is split at the first hyphen: "P1 - 100" gives "P1" and "100", and "P1 - 100-A"
    // keeps "100-A" whole as the code.
    const QString text = risk_.GetEditText(), policy = text.section('-', 0, 0).trimmed(), risk = text.section('-', 1).trimmed();
    // Compared by parts, so a mere difference in spacing changes nothing.
    if (policy == policy_.GetEditText() && risk == riskCode_.GetEditText()) return;
    setRisk(policy, risk);
    if (OnTerms) OnTerms();
    // An emptied field is accepted here without a message. The text was copied before setRisk
    // rewrote the field, so this tests what the user entered.
    if (text.isEmpty() || !WCCodeDescription(policy, risk).isEmpty()) return;
    risk_.Reject("This WC code was not found.\rPlease use the lookup button to select a valid code.");
}

bool OrderBilling::Refuses() {
    // The profile is checked only if it was changed or the customer is no longer the one on
    // loading, so an old order can be saved with the profile it has.
    const bool isTouched = profile.GetDataValueChanged() || given_.customer() != loadedFor_;
    if (isTouched && IsProfileOfAnother(profile, given_.customer())) return true;
    // The two kinds of order have different checks, and the first refusal ends the method before
    // the columns are marked.
    if (given_.career ? refusesCareerCode() : refusesRisk()) return true;
    if (hasOtherRisk_)
        for (TQORxEdit* column : {&policy_, &riskCode_}) column->SetDataValueChanged(true);
    return false;
}

bool OrderBilling::hasWrongCareerCode() const {
    // With the setting off, no query is made and any code passes.
    return db1.Config(Key::StopWrongCareerBillCode) &&
           !db1.DoesTableRowExist("JobBillRate", QString("IsCareer = 1 AND Billing_Code = %1 AND Branch_ID = %2")
                                                     .arg(QuotedStr(code.GetEditText()), QuotedStr(given_.branch())));
}

void OrderBilling::ForgetTemporaryCode() {
    // Taking an empty code passes through codeLeft, which accepts it without a message.
    if (hasWrongCareerCode()) TakeCode({});
}

bool OrderBilling::refusesCareerCode() const {
    if (!hasWrongCareerCode()) return false;
    code.Reject("This billing code is not a valid career billing code. \r"
                "Please use the lookup to find a correct billing code.");
    return true;
}

bool OrderBilling::refusesRisk() {
    // Both the policy and its rate must be visible. A code can thus be found by its description in
    // riskLeft and still be refused here.
    if (db1.DoesTableRowExist("WCPolicy, WCRate", QString("WCRate.WCPolicyKey = WCPolicy.WCPolicyKey AND WCPolicy.IsVisible = 1 "
                                                          "AND WCRate.IsVisible = 1 AND WCRate.WCPolicyKey = %1 AND WCCode = %2")
                                                      .arg(QuotedStr(policy_.GetEditText()), QuotedStr(riskCode_.GetEditText()))))
        return false;
    risk_.Reject("The Worker's Comp code for this order is not active.  The inactive code is " + risk_.GetEditText() +
                 "\r\n\r\nPlease choose an active Worker's Comp code before saving the order.");
    return true;
}

void OrderBilling::SetInvoiceFields(const QStringList& values) {
    // Values missing from a short list read as empty, so one value fills the first field and
    // clears the other two.
    for (std::size_t i = 0; i < invoiceFields_.size(); ++i) invoiceFields_[i]->SetEditText(values.value(int(i)));
}

void OrderBilling::choosePurchaseOrder() {
    // The purchase order number comes back through the added callback, which puts it in the field.
    OpenScreen({.screen = "BP05",
                .record = profile.GetEditText(),
                .owner = given_.customer(),
                .detail = purchaseOrder_.GetEditText(),
                .added = [this](const QString& number) { purchaseOrder_.SetEditText(number); }});
}
