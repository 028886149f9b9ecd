/*
 * Asks for a quantity, hours and days, and puts them on the days of an order. The dialog starts
 * from the caller's plan and writes the accepted answers back to it, so the next dialog can begin
 * with them. Saving checks the fields first, then the hours, and only then hands the days to
 * PutOnDays.
 */
#include "orders/scheduling/schedule_dialog.h"

#include "controls/fields/number_edit.h"
#include "core/messages.h"
#include "screens/forms/dialog_form.h"
#include "terms/shift_hours.h"

#include <QGroupBox>
#include <QLabel>

namespace {

class TfrmRecurringSchedule : public TBaseOKCancelForm {
public:
    TfrmRecurringSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan) : whose_(whose), day_(day), plan_(plan) {
        setWindowTitle("Schedule One or More Dates");
    }

private:
    // Held by reference like plan_, so the caller's objects must outlive the dialog.
    const PlannedDays& whose_;
    const QDate day_;
    ShiftPlan& plan_;

    QGroupBox& timeGroup = group("Assignment Quantity and Time");
    TQORNumEdit& quantity = field<TQORNumEdit>("neQuantity", "Quantity Needed")
                                .whole()
                                .range(0, 9999)
                                .notSaved()
                                .status("Number of people needed")
                                .left()
                                .onChange([this] { hours.Enable(quantity.GetValue() >= 1); });
    QLabel& instructions = widget("lblInstructions", new QLabel("Use a Quantity Needed of zero to clear a day's schedule"));
    ShiftHours hours{*this};
    RecurrenceFields days{*this};

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        instructions.setProperty("quiet", true);
        // For a match the quantity is hidden, yet its value from plan_ is still saved below.
        quantity.setVisible(!whose_.ofMatch);
        instructions.setVisible(!whose_.ofMatch);
        days.OfferAnyWeek();
        hours.Set(plan_.from, plan_.to);
        quantity.SetValue(plan_.needed);
        hours.Enable(plan_.needed >= 1);
        days.Begin(day_, plan_.days);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || days.Refuses() || MissingRequired()) return;
        // Built aside, so that a refused entry leaves the caller's plan as it was.
        const ShiftPlan plan{int(quantity.GetValue()), hours.From(), hours.To(), days.Pattern(), days.HasRange()};
        if (!plan.IsDefined()) return showError("Please enter an end time that differs from the start time");
        plan_ = plan;
        // Without a range there are no dates to write, and the caller only gets the plan.
        if (plan_.hasRange) PutOnDays(whose_, plan_, plan_.days.Days(days.First(), days.Last()));
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

void AskForSchedule(const PlannedDays& whose, const QDate& day, ShiftPlan& plan) { TfrmRecurringSchedule(whose, day, plan).ShowModal(); }
