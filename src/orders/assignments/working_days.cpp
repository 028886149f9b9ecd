#include "orders/assignments/working_days.h"

#include "controls/fields/label.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/hover_label.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "database/schedule_facts.h"
#include "screens/openers.h"
#include "screens/requests.h"

#include <QGroupBox>
#include <QPushButton>

WorkingDays::WorkingDays(FormFields& form, std::function<ScheduleDays()> whichDays, QGroupBox* in)
    : FormPart(form), group(in ? *in : form.group("Assigned Days")),
      open(form.button("btnCalendar", "Calendar", [this] { openCalendar(); })), whichDays_(std::move(whichDays)),
      first_(form.field<TQORLabel>("lblFirstScheduled", "First Date Scheduled:").left()),
      last_(form.field<TQORLabel>("lblLastScheduled", "Last Date Scheduled:").right()),
      all_(form.widget("lblShowSchedule", new TQORHoverLabel("Show Assignment Schedule"))) {
    QObject::connect(&all_, &TQORHoverLabel::clicked, &all_,
                     handler([this] { OpenScreen({.screen = "ASSIGNMENTDAYS", .record = assignment_}); }));
}

void WorkingDays::openCalendar() {
    const ScheduleDays days = whichDays_();
    if (days.order.isEmpty()) return;
    Request(days);
    if (OnPlanned) OnPlanned();
}

void WorkingDays::Show(const QString& assignmentID, const QString& employeeID) {
    assignment_ = assignmentID;
    const ScheduleSpan span =
        assignmentID.isEmpty() ? ScheduleSpan{} : GetFirstLastAdvancedScheduleAssignmentDates(assignmentID, employeeID);
    firstShift = span.first;
    lastShift = span.last;
    for (const auto& [label, day] : {std::pair{&first_, span.first}, {&last_, span.last}})
        label->Load(day.isValid() ? houseLocale.toString(day, "MM/dd/yyyy  h:mm AP") : QString("(Not yet assigned)"));
    all_.setVisible(HasDays() && CanOpen("ASSIGNMENTDAYS"));
}
