/*
 * Puts the same hours on a series of days and lets the user choose both. The dialog starts from
 * the latest run, and saving fills that run anew before applying it to the hours. As the run holds
 * a pattern, a length and two times but no date, its Put() can repeat it from another first day.
 */
#include "employees/pages/availability_run.h"

#include "core/messages.h"
#include "screens/forms/dialog_form.h"
#include "terms/hours.h"
#include "terms/recurrence.h"
#include "terms/shift_hours.h"

#include <QGroupBox>

void AvailabilityRun::Put(DeclaredHours& hours, const QDate& first) const {
    // 22:00 to 6:00 ends at 6:00 on the next day, 8:00 to 17:00 on the same one.
    for (const QDate& day : days.Days(first, first.addDays(span)))
        hours.Put({day, from}, {to > from ? day : day.addDays(1), to}, true); // it may pass midnight
}

namespace {

class TfrmRecurringAvailability : public TBaseOKCancelForm {
public:
    TfrmRecurringAvailability(DeclaredHours& hours, const QDate& day, AvailabilityRun& latest) : hours_(hours), day_(day), latest_(latest) {
        setWindowTitle("Employee Availability");
    }

private:
    DeclaredHours& hours_;
    const QDate day_;
    AvailabilityRun& latest_;

    QGroupBox& timeGroup = group("Employee Availability");
    ShiftHours hours{*this};
    RecurrenceFields days{*this};

    void FormCreate() override {
        hours.Set(latest_.from.isValid() ? latest_.from : QTime(8, 0), latest_.to.isValid() ? latest_.to : QTime(17, 0));
        days.Begin(day_, latest_.days);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || days.Refuses()) return;
        if (!hours.From().isValid() || !hours.To().isValid()) return showError("Please enter a start time and an end time.");
        // Equal times put no hours and leave the latest run as it was.
        if (hours.From() != hours.To()) {
            // The span counts the steps between the days: Monday to Friday is 4.
            latest_ = {days.Pattern(), int(days.First().daysTo(days.Last())), hours.From(), hours.To()};
            latest_.Put(hours_, days.First());
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

bool SetAvailability(DeclaredHours& hours, const QDate& day, AvailabilityRun& latest) {
    return TfrmRecurringAvailability(hours, day, latest).ShowModal() == QDialog::Accepted;
}
