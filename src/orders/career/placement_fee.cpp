/*
 * Shows the fee percentage of a career order, the income it promises and the fee schedule agreed
 * with the customer. The income is worked out from the salary's total and the percentage, and has
 * to be shown again when either changes. The schedule comes from the database through a late
 * label. The order and division are given as functions, so each description uses their current
 * values.
 */
#include "orders/career/placement_fee.h"

#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/late_label.h"
#include "core/sql.h"
#include "database/code_texts.h"
#include "database/database.h"
#include "screens/records/record_changes.h"

PlacementFee::PlacementFee(FormFields& form, Given given)
    : FormPart(form),
      percent(form.field<TQORNumEdit>("pdnumPlacementFee", "Placement Fee (%)", "PlacementFee")
                  .table("OrderCareer")
                  .required()
                  .decimals(2)
                  .refuses([this] { return percent.GetValue() < 0 ? QString("Please enter a percentage that isn't negative") : QString(); })
                  .onLeave([this] { Show(); })),
      given_(std::move(given)), income_(form.field<TQORLabel>("lblIncome", "Potential Income").notSaved().wide()),
      schedule_(form.widget("lblFeeSchedule", new LateLabel([this](QLabel&) { describeSchedule(); }))) {
    // These are the two tables describeSchedule reads, so a change to either one renews the label.
    recordChanges.Listen(&schedule_, "OrderCareerSupplement DivisionCareerMaster", [this] { ShowSchedule(); });
}

void PlacementFee::Loaded(const QString&) { ShowSchedule(); }

void PlacementFee::Show() {
    // Works with the percentage as it stands in the field, saved or not.
    const Currency total = given_.salary.Total();
    income_.Load('$' + QORFormatCurr(ExpectedFee(total, Currency::from(percent.GetValue()))) + " of Total Comp: $" + QORFormatCurr(total));
}

void PlacementFee::ShowSchedule() { schedule_.Refresh(); }

// An order may have terms of its own; else those of its division hold.
void PlacementFee::describeSchedule() const {
    ResultSet agreed =
        db1.Query("SELECT Fee_Schedule, Fee_Schedule_Signed FROM OrderCareerSupplement WHERE ORDER_ID = " + QuotedStr(given_.order()));
    // The division is asked only where the order has no row of its own; a row decides even if its
    // schedule is empty.
    if (agreed.isEmpty())
        agreed = db1.Query("SELECT Fee_Schedule, Fee_Schedule_Signed FROM DivisionCareerMaster WHERE DIVISION_ID = " +
                           QuotedStr(given_.division()));
    const QString code = agreed.value(0, 0), letter = agreed.value(0, 1);
    schedule_.setText(code.isEmpty() ? QString("No Fee Schedule found\nNo letter received")
                                     : "Schedule " + code + " - " + GetCodeDescription(code, "CodeCareerFeeSchedule") + '\n' +
                                           (letter.isEmpty() ? QString("No letter received") : "Signed Letter Received " + letter));
}
