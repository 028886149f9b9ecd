/*
 * Builds two groups of fields that an assignment form can take in as parts: taxes with commission,
 * and fees with invoice fields. Each part creates its controls on the form it is given and keeps
 * references to them. Demand is called separately, once the order is known, to set which invoice
 * fields must be filled.
 */
#include "orders/assignments/agreed_terms.h"

#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/database.h"

#include <QGroupBox>
#include <string>

// The user owner is bound to its column like the others but hidden, so the form carries the value
// without showing it.
TaxesAndCommission::TaxesAndCommission(FormFields& form)
    : FormPart(form), group(form.group("Taxes and Commission")),
      state(form.field<TQORCombo>("pdcbState", "State Tax", "EmployeeTaxState").codes("CodePRState").required().left()),
      local(form.field<TQORCombo>("pdcbLocal", "Local Tax", "EmployeeTaxLocal").codes("CodePRLocal").right()),
      user(form.field<TQORCombo>("pdcbComUser", "Commission User", "CommissionUser").codes("cfg_userprofile").required().left()),
      plan(form.field<TQORCombo>("CommissionPlan", "Commission Plan", "CommissionPlan").codes("CodeCommissionPlan").required().right()),
      owner(form.field<TQORCombo>("pdcbUserOwner", "User Owner", "OwnerUser").codes("cfg_userprofile").hidden()) {}

// Side by side under the caption of the first.
static TQORxEdit& invoiceField(FormFields& form, const std::string& number) {
    // The number goes into all three names: 2 gives the control pdeInvoiceCode2, the caption
    // Invoice Field 2 and the column InvoiceField02Data.
    const auto made = form.field<TQORxEdit>(("pdeInvoiceCode" + number).c_str(), ("Invoice Field " + number).c_str(),
                                            ("InvoiceField0" + number + "Data").c_str());
    return number == "1" ? made.wide() : made.beside();
}

// The invoice fields stand in a braced list, which C++ evaluates from left to right. Number 1 is
// therefore made first, and the others can be put beside it.
FeesAndInvoice::FeesAndInvoice(FormFields& form)
    : FormPart(form), group(form.group("Fees and Invoice")),
      hire(form.field<TQORNumEdit>("pdnumHireFee", "Temp To Hire Fee", "Temptohire_Billing").money().nullable().left()),
      career(form.field<TQORNumEdit>("pdnumCareerFee", "Career Fee", "Career_Fee").money().nullable().right()),
      invoice{&invoiceField(form, "1"), &invoiceField(form, "2"), &invoiceField(form, "3")} {}

void FeesAndInvoice::Demand(const QString& orderID) {
    const ResultSet wanted =
        db1.Query("SELECT InvoiceField01Required, InvoiceField02Required, InvoiceField03Required FROM OrderMaster OM, "
                  "CustomerBillingProfile BILL WHERE BILL.BillingProfileKey = OM.BillingProfileKey AND OM.Order_ID = " +
                  QuotedStr(orderID));
    // Set in both directions, so a field that another order demanded becomes optional again.
    for (int i = 0; i < 3; ++i) invoice[i]->SetRequired(wanted.value(0, i) == "1");
}
