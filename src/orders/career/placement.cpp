/*
 * Keeps the fields that tell who is placed on a career order and how the order ended. The employee
 * isn't saved with the order: a new one, typed or picked, becomes an offer request while the field
 * goes back to whoever is placed. placed_ is the person last seen by Show, and the enabling, the
 * offer and the fall-off go by it, so Show has to run after the fields were filled.
 */
#include "orders/career/placement.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/field_button.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/dates.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "terms/requests.h"

#include <QPushButton>

Placement::Placement(FormFields& form)
    : FormPart(form), employee(form.field<TQORxEditKey>("pdePlaced", "Placed", "Employee_ID")
                                   .table("OrderCareer")
                                   .keyOf("EMPLOYEEMASTER-NAME")
                                   .notSaved()
                                   .wide()
                                   .lookup([this] { lookUp(); })
                                   .jump([this] { OpenScreen({.screen = "EM01", .record = employee.GetEditText()}); })
                                   .onLeave([this] { offer(); })),
      start(form.field<TQORxDate>("pdmeStartedOn", "Started On Date", "StartDate").table("OrderCareer")),
      salary(form.field<TQORNumEdit>("pdnumSalaryAccepted", "Salary Accepted", "SalaryAccepted")
                 .table("OrderCareer")
                 .money()
                 .nullable()
                 .left()),
      fee(form.field<TQORNumEdit>("pdnumActualFee", "Actual Fee", "ActualFee").table("OrderCareer").money().nullable().right()),
      completed(form.field<TQORxDate>("pdmeCompletion", "Completion Date", "End_Actual_Date").left()),
      reason(form.field<TQORCombo>("pdcbCompletionReason", "Completion Reason", "End_Actual_Reason").codes("IO_OrderClose")),
      comment(form.field<TQORxMemo>("pdmemoCompletion", "Completion Comment", "End_Actual_Comment").lines(3).wide()),
      fallOff_(form.button("btnFallOff", "Fall Off...", [this] { fallOff(); })) {
    employee.ValidationErrorMessage = "Invalid employee identifier. Please reenter.";
    fallOff_.setToolTip("Remove Employee From Career Order");
    EnableWith(fallOff_, start);
    // Choosing a reason proposes today as the completion date, but a date already entered stays.
    reason.OnChange([this] {
        if (!reason.GetCDCode().isEmpty() && !completed.HasValue()) completed.Propose(DateText(QDate::currentDate()));
    });
}

// The key is set first because Show reads it to decide whether somebody can be entered.
void Placement::Loaded(const QString& key) {
    order_ = key;
    Show();
}

bool Placement::Any() const { return !placed_.isEmpty(); }

void Placement::Show() {
    placed_ = employee.GetEditText();
    // Once somebody is placed the field is read-only, and he leaves through fallOff. With nobody
    // placed it takes an entry, but only if the order has a key to make the offer for.
    employee.SetIsReadOnly(Any());
    employee.SetEn(Any() || !order_.isEmpty());
    for (TQORPanel* term : std::initializer_list<TQORPanel*>{&start, &salary, &fee}) term->SetEn(Any());
    fallOff_.setVisible(!order_.isEmpty());
    OnShown();
}

// order_ and the employee are emptied before Show, which derives placed_ and the enabled states
// from them.
void Placement::Clear() {
    order_.clear();
    employee.Load({});
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&start, &salary, &fee, &completed, &reason, &comment}) field->Clear();
    Show();
}

void Placement::lookUp() {
    if (Any()) return;
    if (const auto picked = PickRecord({.screen = "EM02"})) {
        employee.SetEditText(picked->id);
        offer();
    }
}

// He stands here once he has accepted.
void Placement::offer() {
    const QString candidate = employee.GetEditText();
    if (candidate.isEmpty() || candidate == placed_) return;
    // A name in this field means a placed person, so it is put back before the request goes out.
    // With nobody placed, typing 123 empties the field again and requests an offer for 123.
    employee.Load(placed_);
    Request(OfferPosition{.order = order_, .employee = candidate});
}

void Placement::fallOff() {
    if (Any()) Request(CareerStep{.order = order_, .employee = placed_, .event = "FO"});
}
