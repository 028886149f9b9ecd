/*
 * Keeps a schedule's start, estimated end, weekly hours and total in step. Leaving one of the
 * first three fields leads to Recalculate(), which compares them with a remembered basis and stops
 * when nothing differs. Loaded() sets that basis to what was read, so stepping through the fields
 * of a stored record leaves its total alone.
 */
#include "terms/scheduled_time.h"
#include "database/configuration.h"

#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/money.h"
#include "database/database.h"

#include <cmath>
#include <utility>

ScheduledTime::ScheduledTime(FormFields& form, const Names& names)
    : FormPart(form), start(form.field<TQORDateTime>(names.start, "Start Date/Time", "Start_DateTime").required().left()),
      end(form.field<TQORxDate>(names.end, "End Estimate", "End_Estimate_Date").ahead().required().right()),
      endComment(form.field<TQORxEdit>(names.endComment, "End Comment", "End_Estimate_Comment").length(50).left()),
      weekly(form.field<TQORNumEdit>(names.weekly, "Scheduled Hours", "Schedule_Weekly_Hours").required().whole().left()),
      total(form.field<TQORNumEdit>(names.total, "Hours Total", "ScheduleHoursTotal").required().whole().right()),
      comment(form.field<TQORxEdit>(names.comment, "Schedule Comment", "Schedule").required().wide()) {
    start.OnLeave([this] { Recalculate(); });
    end.OnChange([this] { hasEndYear_ = !end.IsHalfTyped(); });
    end.OnLeave([this] {
        // Without a typed year, an end before the start moves on by one year: 15 January 2024
        // beside a start of 1 December 2024 becomes 15 January 2025. exchange() sets the flag
        // back, so leaving the field again adds no further year.
        if (!std::exchange(hasEndYear_, true) && end.GetDate() < start.date()) end.SetDate(end.GetDate().addYears(1));
        Recalculate();
    });
    weekly.OnLeave([this] { Recalculate(); });
}

ScheduledTime::Basis ScheduledTime::basis() const { return {start.date(), end.GetDate(), weekly.GetValue()}; }

void ScheduledTime::Loaded(const QString&) { before_ = basis(); }

// The order of the dates is checked only once one of them has changed; a stored record with its
// end before its start isn't refused for other edits.
bool ScheduledTime::Refuses() { return (start.CheckChange() || end.CheckChange()) && end.RefusesToEndBefore(start.date()); }

void ScheduledTime::UseDays(bool days) {
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&start, &end, &endComment, &weekly}) field->setVisible(!days);
    total.A_QORSColumn = days ? TQORPanel::ColLeft : TQORPanel::ColRight; // alone, or beside the weekly hours
    total.SetIsReadOnly(days);
}

void ScheduledTime::TakeDays(const QDateTime& first, const QDateTime& last, double hours) {
    // Without a valid first shift both dates stay as they are, but the total is still taken over.
    if (first.isValid()) {
        start.SetEditText(DateTimeText(first));
        end.SetDate(last.date());
    }
    total.SetValue(hours);
}

void ScheduledTime::Restart() {
    end.Clear();
    endComment.Clear();
    total.SetValue(0);
    // An empty basis differs from two filled dates, so the next Recalculate() works the total out
    // again, and without asking, because the total is 0 now.
    before_ = {};
}

double ScheduledTime::JustCalcScheduledHours() const {
    const Basis now = basis();
    if (!now.start.isValid() || !now.end.isValid()) return 0;
    // Weeks are rounded to the nearest whole one, with one as the least: 10 days are 1.43 weeks
    // and count as 1, 11 days are 1.57 and count as 2, so 40 weekly hours give 80.
    return now.weekly * std::max(1L, std::lround(now.start.daysTo(now.end) / 7.0));
}

void ScheduledTime::Recalculate(bool asks) {
    const Basis now = basis();
    if (now == before_ || !now.start.isValid() || !now.end.isValid()) return;
    // Remembered before the question, so that a No holds until one of the three values changes
    // again.
    before_ = now;
    const double calculated = JustCalcScheduledHours(), current = total.GetValue();
    if (calculated == 0 || calculated == current) return;
    const auto text = [](double hours) { return FixedText(Currency::from(hours)); };
    // Only a total that would be overwritten is worth a question; one of 0 is filled in silently.
    if (asks && current != 0 && db1.Config(Key::AskTotalHoursUpdate) &&
        !confirm(QString("The total number of hours for this order might need to be changed.\r\n\r\n"
                         "\tCurrent\t\t%1\r\n\tCalculated\t%2\r\n\r\n"
                         "Do you want to change the total number of hours on this order to the calculated value?")
                     .arg(text(current), text(calculated))))
        return;
    total.SetValue(calculated);
}
