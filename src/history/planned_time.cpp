/*
 * Ties a start, an end and an alarm field together and translates between them and a planned item.
 * Load fills the fields, SetAppointment then says whether end and alarm apply and notes the times
 * from which moveEnd() measures, and Store writes the result back. Leaving the start field shifts
 * the end.
 */
#include "history/planned_time.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_time.h"
#include "core/dates.h"
#include "screens/history/planned_item.h"

PlannedTime::PlannedTime(TQORDateTime& start, TQORDateTime& end, TQORCombo& alarm) : start_(start), end_(end), alarm_(alarm) {
    start_.OnLeave([this] { moveEnd(); });
    end_.OnLeave([this] { remember(); });
    end_.SetEnableDateField(false);
}

void PlannedTime::Load(const PlannedItem& item) {
    const QDateTime start = item.actual.isValid() ? item.actual : item.suggested;
    start_.SetEditText(DateTimeText(start));
    end_.SetEditText(DateTimeText(MinutesLater(start, item.minutes > 0 ? item.minutes : DefaultAppointmentLength())));
    stored_ = {item.actual, item.minutes};
    // Read back from the fields, so that Store compares like with like when it looks for a change.
    shownStart_ = start_.dateTime();
    shownEnd_ = end_.dateTime();
    QStringList choices = AlarmChoices();
    int choice = AlarmChoice(start, item.alarm);
    // An alarm outside the list becomes an extra last choice. For a start at 10:00, an alarm at
    // 9:23 gives a lead of 37 and "37 Minutes"; one at 10:05 gives -5 and "5 Minutes Later".
    if (choice == 0 && item.alarm.isValid()) {
        lead_ = MinutesBetween(item.alarm, start);
        choice = int(choices.size());
        choices.append(lead_ < 0 ? QString("%1 Minutes Later").arg(-lead_) : QString("%1 Minutes").arg(lead_));
    }
    alarm_.SetItems(choices);
    alarm_.SetItemIndex(choice);
}

void PlannedTime::SetAppointment(bool isAppointment) {
    isAppointment_ = isAppointment;
    end_.SetEn(isAppointment);
    alarm_.SetEn(isAppointment);
    if (!isAppointment)
        end_.Clear();
    else if (!end_.HasValue())
        end_.SetEditText(DateTimeText(MinutesLater(start_.dateTime(), DefaultAppointmentLength())));
    remember();
}

void PlannedTime::Store(PlannedItem& item) const {
    item.suggested = start_.dateTime();
    // A task gets its suggested time only; actual time, length and alarm of the item stay as they
    // were.
    if (!isAppointment_) return;
    const bool isUntouched = stored_.start.isValid() && item.suggested == shownStart_ && end_.dateTime() == shownEnd_;
    const AppointmentTime time =
        isUntouched ? stored_ : WithinItsDay(item.suggested, end_.HasValue() ? end_.dateTime() : MinutesLater(item.suggested, 30));
    item.actual = time.start;
    item.minutes = time.minutes;
    const int choice = alarm_.GetItemIndex();
    // An index past the standard choices can only be the one that Load appended. The lead counts
    // from the new start: 37 minutes before 11:00 is 10:23.
    item.alarm = choice < AlarmChoices().size() ? AlarmTime(time.start, choice) : MinutesLater(time.start, -lead_);
}

void PlannedTime::remember() {
    const QDateTime start = start_.dateTime(), end = end_.dateTime();
    // With 9:00 to 10:00, emptying the start keeps 9:00 here, so typing 11:00 next still moves the
    // end. If the end was changed meanwhile, the old distance is void and the empty start is taken
    // over.
    if (start.isValid() || end != oldEnd_) oldStart_ = start; // one that was only emptied is typed anew
    oldEnd_ = end;
}

// The end keeps its distance from the beginning.
void PlannedTime::moveEnd() {
    const QDateTime start = start_.dateTime();
    if (start.isValid() && oldStart_.isValid() && oldEnd_.isValid() && start != oldStart_)
        end_.SetEditText(DateTimeText(MovedEnd(oldStart_, oldEnd_, start)));
    remember();
}
