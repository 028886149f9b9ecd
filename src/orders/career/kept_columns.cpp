/*
 * Carries order columns in hidden fields, so that their values are loaded and stored with the form
 * although nobody sees them. Begin() fills in the defaults; the other methods adjust single groups
 * afterwards.
 */
#include "orders/career/kept_columns.h"

#include "controls/fields/date_edit.h"
#include "controls/form/form_fields.h"
#include "database/configuration.h"
#include "database/database.h"

#include <string>

KeptColumns::KeptColumns(FormFields& form)
    : FormPart(form), end_(form.field<TQORxDate>("keptEnd", "", "End_Estimate_Date").hidden()), type_(kept("OrderType", false)),
      stateTax_(kept("UCState", false)), performance_(kept("Performance_Call_Frequency", false)),
      weeklyHours_(kept("Schedule_Weekly_Hours")), quantity_(kept("Quantity_Needed")), minimumWaived_(kept("Minumum_Hours_Waived")),
      expenses_(kept("QX4IsExpenseAllowed")) {
    for (const char* rate : {"RateRGPay", "RateOTPay", "RateDTPay", "RateRGBill", "RateOTBill", "RateDTBill"})
        rates_.push_back(&kept(rate));
    // These need no member, because nothing here changes them later.
    for (const char* number : {"ScheduleHoursTotal", "QX4GroupID"}) kept(number);
    kept("BridgePathLinkage", false);
}

TQORxEdit& KeptColumns::kept(const char* column, bool isNumber) {
    TQORxEdit& edit = form().field<TQORxEdit>((std::string("kept") + column).c_str(), "", column).hidden();
    edit.A_QORNumeric = isNumber;
    return edit;
}

void KeptColumns::Begin() {
    stateTax_.Load(db1.Config(Key::DefaultStateUC));
    performance_.Load("N");
    weeklyHours_.Load("40");
    for (TQORxEdit* no : {&minimumWaived_, &expenses_}) no->Load("0");
    // Kept separate so that a conversion can set these two again after loading the temp order's
    // values.
    ForOnePerson();
}

void KeptColumns::ForOnePerson() {
    type_.Load("C");
    quantity_.Load("1");
}

void KeptColumns::BeginsOn(const QDate& start) {
    // A start of 1 March 2025 gives an end of 1 March 2029; an invalid start leaves the end as it
    // was.
    if (start.isValid()) end_.SetDate(start.addYears(4));
}

void KeptColumns::ClearRates() {
    for (TQORxEdit* rate : rates_) rate->SetEditText("0");
}
