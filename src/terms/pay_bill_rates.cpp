/*
 * Keeps a table of regular, overtime and double rates in which a changed amount can carry the
 * others along. before_ holds the rates as last set or loaded; on leaving a field, follow compares
 * the table with it, lets FollowingRates work out the rest and writes the result back through Set,
 * which renews before_. The terms are asked for afresh at each use, so ShowMargin has to be called
 * when they change elsewhere. stored_ is a second copy, from loading or saving, and serves Refuses
 * alone.
 */
#include "terms/pay_bill_rates.h"

#include "controls/fields/field_button.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/late_label.h"
#include "core/handler.h"
#include "core/messages.h"
#include "screens/session/settings.h"
#include "terms/rate_calculator.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QPushButton>
#include <string>

void RefuseNegative(TQORNumEdit& amount, const char* what) {
    amount.SetRule([&amount, what] { return amount.GetValue() < 0 ? QString("%1 can't be negative.").arg(what) : QString(); });
}

PayBillRates::PayBillRates(FormFields& form, const Names& names, std::function<RateTerms()> terms, Work work)
    : FormPart(form), group(form.group("Pay and Bill Rates", {"Pay", "Bill"})),
      terms_(std::move(terms)), rows_{row(form, "Regular", "RG", names.regularPay, names.regularBill),
                                      row(form, "Overtime", "OT", names.overtimePay, names.overtimeBill),
                                      row(form, "Double", "DT", names.doublePay, names.doubleBill)},
      verdict_(form.widget("lblMargin", new LateLabel([this](QLabel& label) { judge(label); }))), work_(work) {
    verdict_.SetLines(2);
    verdict_.setTextFormat(Qt::RichText);
    verdict_.setToolTip("Rate calculations based on regular pay and bill.");
    QPushButton& calculator = form.button("btnRateCalculator", "Rate Calculator", [this] { calculate(); });
    calculator.setToolTip("Use the Rate Calculator");
    QPushButton& clear = form.button("btnRateClear", "Clear Rates", [this] { Clear(); });
    clear.setToolTip("Reset all pay and bill rates to zero");
    EnableWith(clear, rows_[RG].pay);
    rows_[RG].pay.OnLeave([this] { follow(RateLeft::RegularPay); });
    rows_[RG].bill.OnLeave([this] { follow(RateLeft::RegularBill); });
    for (const RateBand band : {OT, DT})
        for (TQORNumEdit* rate : {&rows_[band].pay, &rows_[band].bill}) rate->OnLeave([this] { follow(RateLeft::Other); });
}

PayBillRates::Row PayBillRates::row(FormFields& form, const char* caption, const char* band, const char* pay, const char* bill) {
    const std::string column = std::string("Rate") + band;
    TQORNumEdit& left = form.field<TQORNumEdit>(pay, caption, (column + "Pay").c_str()).decimals(2).length(10).required();
    TQORNumEdit& right = form.field<TQORNumEdit>(bill, "", (column + "Bill").c_str()).decimals(2).length(10).beside();
    for (TQORNumEdit* rate : {&left, &right}) {
        // The filter sits on the inner edit, because that is where the keys arrive.
        rate->edit()->installEventFilter(this);
        RefuseNegative(*rate);
    }
    return {left, right};
}

Rates PayBillRates::Get() const {
    Rates rates;
    for (const RateBand band : {RG, OT, DT})
        rates[band] = {Currency::from(rows_[band].pay.GetValue()), Currency::from(rows_[band].bill.GetValue())};
    return rates;
}

void PayBillRates::Set(const Rates& rates) {
    for (const RateBand band : {RG, OT, DT}) {
        rows_[band].pay.SetValue(rates[band].pay.toDouble());
        rows_[band].bill.SetValue(rates[band].bill.toDouble());
    }
    // Without this the next follow would take these rates for typed ones and derive the others
    // again.
    before_ = rates;
    ShowMargin();
}

void PayBillRates::Clear() {
    if (rows_[RG].pay.IsReadOnly()) return;
    Set({});
    rows_[RG].pay.FocusEdit();
}

void PayBillRates::Loaded(const QString& key) {
    before_ = Get();
    // A new record has no key and so nothing stored: a bill of 0.00 in it can be asked about even
    // if untouched.
    stored_ = key.isEmpty() ? std::nullopt : std::optional(before_);
    ShowMargin();
}

bool PayBillRates::Refuses() {
    const Rates now = Get();
    // No question for rates that are as stored, so an old record with a bill of 0.00 can be saved
    // again. Planned work without pay passes too: there, pay 0 and bill 0 ask nothing, pay 15 and
    // bill 0 do.
    if (now == stored_ || now[RG].bill != Currency{} || (work_ == Planned && now[RG].pay <= Currency{}) ||
        confirm("The regular bill rate is 0.00, so nobody is billed for these hours.\r\rSave it all the same?"))
        return false;
    rows_[RG].bill.FocusEdit();
    return true;
}

void PayBillRates::follow(RateLeft left) {
    const Rates now = Get();
    // Merely passing through a field must leave the table alone.
    if (now == before_) return;
    const RateBasis basis{Currency::from(Settings.rateBasisOT), Currency::from(Settings.rateBasisDT)};
    Set(FollowingRates(now, before_, left, basis, [this](Rates& rates) { BillFromPay(rates, terms_()); }));
}

void PayBillRates::ShowMargin() { verdict_.Refresh(); }

void PayBillRates::judge(QLabel& label) const { label.setText(Verdict(JudgeRates(terms_(), Get())[RG])); }

void PayBillRates::calculate() {
    const auto rates = CalculateRates(terms_(), Get()); // a reader may try them, too
    if (rates && !rows_[RG].pay.IsReadOnly()) Set(*rates);
}

bool PayBillRates::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return false;
    const auto& press = static_cast<QKeyEvent&>(*event);
    // The asterisk of the main keyboard comes without KeypadModifier and goes on to the field.
    const bool clears = press.key() == Qt::Key_Asterisk && press.modifiers() & Qt::KeypadModifier;
    if (!clears && press.key() != Qt::Key_F2) return false;
    runHandler([&] { clears ? Clear() : calculate(); });
    // Returning true keeps the key from the edit, so no asterisk gets into the number.
    return true;
}
