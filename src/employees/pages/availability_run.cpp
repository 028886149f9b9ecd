#include "employees/pages/availability_run.h"

#include "controls/date_time.h"
#include "controls/label.h"
#include "screens/dialog_form.h"
#include "terms/hours.h"
#include "terms/recurrence.h"

#include <QGroupBox>

void AvailabilityRun::Put(DeclaredHours& hours, const QDate& first) const {
    for (const QDate& day : days.Days(first, first.addDays(span))) hours.Put({day, from}, {to > from ? day : day.addDays(1), to}, true); // it may pass midnight
}

namespace {

class TfrmRecurringAvailability : public TBaseOKCancelForm {
public:
    TfrmRecurringAvailability(DeclaredHours& hours, const QDate& day, AvailabilityRun& latest) : hours_(hours), day_(day), latest_(latest) {
        setWindowTitle(QStringLiteral("Employee Availability"));
    }

private:
    DeclaredHours& hours_;
    const QDate day_;
    AvailabilityRun& latest_;

    QGroupBox& timeGroup = group("Employee Availability");
    TQORDateTime& start = field<TQORDateTime>("pdcbxStartTime", "Start Time").timeOnly().notSaved().left().onChange([this] { showDuration(); });
    TQORDateTime& end = field<TQORDateTime>("pdcbxEndTime", "End Time").timeOnly().notSaved().right().onChange([this] { showDuration(); });
    TQORLabel& duration = field<TQORLabel>("lblDuration", "Duration").notSaved();
    RecurrenceFields days{*this};

    void FormCreate() override {
        TBaseOKCancelForm::FormCreate();
        start.SetTime(latest_.from.isValid() ? latest_.from : QTime(8, 0));
        end.SetTime(latest_.to.isValid() ? latest_.to : QTime(17, 0));
        days.Begin(day_);
        showDuration();
    }

    int minutes() const {
        const int minutes = int(start.time().secsTo(end.time()) / 60);
        return minutes < 0 ? minutes + 24 * 60 : minutes;
    }
    void showDuration() { duration.SetEditText(QStringLiteral("%1:%2").arg(minutes() / 60).arg(minutes() % 60, 2, 10, QLatin1Char('0'))); }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || days.Refuses()) return;
        if (start.time() != end.time()) {
            latest_ = {days.Pattern(), int(days.First().daysTo(days.Last())), start.time(), end.time()};
            latest_.Put(hours_, days.First());
        }
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

bool SetAvailability(DeclaredHours& hours, const QDate& day, AvailabilityRun& latest) {
    return TfrmRecurringAvailability(hours, day, latest).ShowModal() == QDialog::Accepted;
}
