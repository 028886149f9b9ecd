/*
 * Shows the schedule of an order as a group of labels. The constructor decides how many there are:
 * in short form the two on open and assigned places are left out, and Show leaves them out too.
 * Show only formats what the schedule holds, with words in place of dates that aren't valid.
 */
#include "terms/scheduled_days.h"

#include "controls/fields/label.h"
#include "controls/form/form_fields.h"
#include "core/house_locale.h"
#include "terms/hours.h"

#include <QGroupBox>

ScheduledDays::ScheduledDays(FormFields& form, What what)
    : FormPart(form), group(form.group("Scheduled Days")), start_(form.field<TQORLabel>("lblAdvancedStart", "Start Date:")),
      last_(form.field<TQORLabel>("lblAdvancedLast", "Last Scheduled Date:")),
      needed_(form.field<TQORLabel>("lblAdvancedQuantity", "Quantity Needed:")),
      nextOpen_(form.field<TQORLabel>("lblAdvancedNextOpen", "Next Open Assignment:")) {
    // The two pointers are set together or not at all, so Show needs to test only open_.
    if (what == InShort) return;
    open_ = &static_cast<TQORLabel&>(form.field<TQORLabel>("lblAdvancedShort", "Today and Future Short:").wide());
    assigned_ = &static_cast<TQORLabel&>(form.field<TQORLabel>("lblAdvancedAssigned", "Today and Future Assigned:").wide());
}

void ScheduledDays::Show(const OrderSchedule& schedule) {
    const auto day = [](const QDate& date, const char* none) { return date.isValid() ? date.toString("M/d/yyyy") : QString(none); };
    // Without a valid start the whole group disappears.
    group.setVisible(schedule.start.isValid());
    start_.Load(schedule.start.isValid() ? houseLocale.toString(schedule.start, "MM/dd/yyyy  h:mm AP") : QString("Unknown"));
    last_.Load(day(schedule.last, "Unknown"));
    needed_.Load(QString(schedule.varies ? "Varies - %1 Max" : "%1").arg(schedule.needed));
    nextOpen_.Load(day(schedule.nextOpen, "None"));
    if (!open_) return;
    // Without places there is nothing to divide by, and more assignments than places still show
    // 100. With 5 of 8 assigned, 62.5 is rounded to 63.
    const int percent = schedule.places > 0 ? std::min(100, qRound(100. * schedule.assigned / schedule.places)) : 0;
    open_->Load(QString("%1 of %2 Opportunities").arg(houseLocale.toString(schedule.open), houseLocale.toString(schedule.places)));
    assigned_->Load(QString("%1  (%2 %)").arg(schedule.assigned).arg(percent));
}
