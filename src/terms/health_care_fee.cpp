/*
 * Edits a health care fee whose kind, A or P, lives in a hidden field while two radio buttons
 * display it. A click goes through pick into that field, and show then derives the buttons, the
 * label and the entry type from it. Loading a record and copying a profile's fee end in show as
 * well.
 */
#include "terms/health_care_fee.h"

#include "controls/fields/check_box.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/session/user.h"

HealthCareFee::HealthCareFee(FormFields& form)
    : FormPart(form), isAmount_(form.field<TQORRadioButton>("rbAmount", "Amount").notSaved().left().onChange([this] {
          // Reacts only to being checked, so a button that is switched off doesn't write its own
          // kind.
          if (isAmount_.GetChecked()) pick("A");
      })),
      isPercent_(form.field<TQORRadioButton>("rbPercent", "Percent").notSaved().beside().onChange([this] {
          if (isPercent_.GetChecked()) pick("P");
      })),
      amount_(form.field<TQORNumEdit>("pdnumAmount", "Amount", "ACAFee_Amount").required().length(10).left()),
      kind_(form.field<TQORxEdit>("pdeACAFee_IsPercentOrAmount", "", "ACAFee_IsPercentOrAmount")) {
    kind_.hide();
}

void HealthCareFee::Loaded(const QString& key) {
    // A new record without a kind starts as an amount.
    if (key.isEmpty() && kind_.GetEditText().isEmpty()) kind_.Load("A");
    show();
}

void HealthCareFee::TakeFrom(const QString& billingProfile) {
    const ResultSet fee = db1.Query("SELECT ACAFee_IsPercentOrAmount, ACAFee_Amount FROM CustomerBillingProfile "
                                    "WHERE BillingProfileKey = " +
                                    QuotedStr(billingProfile));
    // Any kind but P is taken as an amount.
    kind_.SetEditText(fee.value(0, 0) == "P" ? "P" : "A");
    amount_.SetEditText(fee.value(0, 1));
    show();
}

void HealthCareFee::pick(const char* kind) {
    kind_.SetEditText(kind);
    show();
}

void HealthCareFee::show() {
    const bool percent = kind_.GetEditText() == "P";
    // Setting the buttons without an event keeps show from calling pick, which would call show
    // again.
    isPercent_.SetStateWithNoEvent(percent);
    isAmount_.SetStateWithNoEvent(!percent);
    amount_.SetEntry(percent ? ntFloat : ntCurrency);
    amount_.SetLabel(percent ? "Rate %" : "Amount");
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&isAmount_, &isPercent_, &amount_}) field->SetEn(User.IsACAFeeEdit);
}
