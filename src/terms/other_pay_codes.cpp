/*
 * Shows how many additional pay codes have rates and opens the window that keeps them. The label's
 * callback, count, does the work for both controls: it asks keys_ for the current order,
 * assignment and vendor, sets the text and decides whether the button may be used. Loading,
 * Refresh and an announced change of either table all lead there.
 */
#include "terms/other_pay_codes.h"

#include "controls/form/form_fields.h"
#include "controls/widgets/late_label.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"

#include <QPushButton>

static const char* screenOf(const OtherPayCodes::Keys& keys) { return keys.assignment.isEmpty() ? "OM17" : "OA03"; }

OtherPayCodes::OtherPayCodes(FormFields& form, std::function<Keys()> keys, Rates rates)
    : FormPart(form), keys_(std::move(keys)), rates_(rates),
      open_(form.button(rates ? "btnVendorPayCodes" : "btnPayCodes", "Other Pay Codes...", [this] { open(); })),
      text_(form.widget(rates ? "lblVendorPayCodeCount" : "lblPayCodeCount", new LateLabel([this](QLabel&) { count(); }))) {
    open_.setToolTip("Assign Default Rates to Pay Codes");
    recordChanges.Listen(&text_, "OrderMasterPayCodes OrderAssignmentPayCodes", [this] { text_.Refresh(); });
}

void OtherPayCodes::open() const {
    const Keys about = keys_();
    OpenScreen({.screen = screenOf(about), .record = about.assignment, .owner = about.order, .detail = rates_ ? "VENDOR" : ""});
}

void OtherPayCodes::Refresh() { text_.Refresh(); }
void OtherPayCodes::Loaded(const QString&) { Refresh(); }

void OtherPayCodes::count() {
    const Keys about = keys_();
    // Without a vendor the employee's part applies, with one the vendor's. The employee's part
    // still counts when it doesn't apply; the vendor's then skips the query and reads as "No".
    const bool applies = about.hasVendor == (rates_ == OfVendor);
    ResultSet counts;
    if (applies || rates_ != OfVendor)
        counts = db1.Query(
            QString("SELECT (SELECT COUNT(*) FROM CodePayBill WHERE IsShowOnOMAndOA = 1 AND Code NOT IN (%3)), "
                    "(SELECT COUNT(*) FROM OrderAssignmentPayCodes WHERE Assignment_ID = %1 "
                    "AND ISNULL(RatePay, 0) + ISNULL(RateBill, 0) + ISNULL(VendorPay, 0) > 0), "
                    "(SELECT COUNT(*) FROM OrderMasterPayCodes WHERE Order_ID = %2 "
                    "AND ISNULL(RatePay, 0) + ISNULL(RateBill, 0) > 0)")
                .arg(QuotedStr(about.assignment), QuotedStr(about.order),
                     BuildSQLInList({db1.Config(Key::RegularCode), db1.Config(Key::OvertimeCode), db1.Config(Key::DoubletimeCode)})));
    // An assignment's own codes hide those of the order rather than add to them: 2 own and 5 of
    // the order show 2, none and 5 show 5.
    const int own = counts.value(0, 1).toInt(), count = own ? own : counts.value(0, 2).toInt();
    text_.setText(QString("Additional Pay Bill Codes: %1 Other Non-Zero Pay %2")
                      .arg(count ? QString::number(count) : QString("No"), count == 1 ? "Code" : "Codes"));
    open_.setEnabled(applies && !about.order.isEmpty() && counts.value(0, 0) != "0" && CanOpen(screenOf(about)));
}
