/*
 * Builds the vendor field and its three charge rates on a form. Looking up a vendor and leaving
 * the field both end in OnVendor, which the owner of this part has to set before either can
 * happen, as it is called without a test.
 */
#include "orders/assignments/vendor_rates.h"

#include "controls/fields/key_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "terms/pay_bill_rates.h"

#include <QGroupBox>

VendorRates::VendorRates(FormFields& form, const Names& names)
    : FormPart(form), group(form.group("Vendor Information and Charge Rates")),
      vendor(form.field<TQORxEditKey>("pdeVendorID", "Vendor", "VendorKey")
                 .keyOf("VENDORAFFILIATED")
                 .wide()
                 .lookup([this] {
                     // The reference vendor is still being initialised here; the callbacks may use
                     // it because they run later.
                     if (LookUpVendor(vendor)) OnVendor();
                 })
                 .jump([this] { OpenScreen({.screen = "AV01", .record = vendor.GetEditText()}); })
                 .onLeave([this] { OnVendor(); })) {
    // The captions and columns are fixed; only the names of two fields come from the caller.
    const auto rate = [&](const char* name, const char* caption, const char* column) {
        Field<TQORNumEdit> field = form.field<TQORNumEdit>(name, caption, column).decimals(2);
        RefuseNegative(field);
        return field;
    };
    rate(names.regular, "Regular Charge", "RateRGVendor").left();
    rate(names.overtime, "Overtime Charge", "RateOTVendor").right();
    rate("RateDTVendor", "Double Charge", "RateDTVendor").left();
}

bool VendorRates::HasVendor() const { return !vendor.GetEditText().isEmpty(); }
