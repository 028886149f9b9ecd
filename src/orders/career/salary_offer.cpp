#include "orders/career/salary_offer.h"

#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"

Currency TotalCompensation(Currency lower, Currency upper, Currency additional) { return std::max(lower, upper) + additional; }

Currency ExpectedFee(Currency compensation, Currency percent) { return NearestCent(compensation * (percent.toDouble() / 100)); }

SalaryOffer::SalaryOffer(FormFields& form)
    : FormPart(form), lower_(amount("pdnumLowerSalary", "Salary Range", "Lower_SalaryRange")),
      upper_(amount("pdnumUpperSalary", "to", "Upper_SalaryRange")),
      additional_(form.field<TQORNumEdit>("pdnumAdditionalComp", "Additional Compensation", "AdditionalCompensation")
                      .table("OrderCareer")
                      .required()
                      .money()
                      .onLeave([this] { show(); })),
      total_(form.field<TQORLabel>("lblTotalComp", "").notSaved()) {
    lower_.SetRequired(true);
    upper_.A_QORSColumn = TQORPanel::ColBeside;
    upper_.A_QORErrorLabel = "Salary Range to";
}

TQORNumEdit& SalaryOffer::amount(const char* name, const char* caption, const char* column) {
    TQORNumEdit& edit = form().field<TQORNumEdit>(name, caption, column).money(0).onLeave([this] { show(); });
    edit.SetRule([&edit] { return edit.GetValue() < 0 ? QString("The salary cannot be negative") : QString(); });
    return edit;
}

Currency SalaryOffer::Total() const {
    const auto value = [](const TQORNumEdit& edit) { return Currency::from(edit.GetValue()); };
    return TotalCompensation(value(lower_), value(upper_), value(additional_));
}

void SalaryOffer::show() {
    total_.Load("(Total Comp: $" + QORFormatCurr(Total()) + ')');
    OnChanged();
}
