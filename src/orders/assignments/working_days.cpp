/*
 * Shows an assignment's first and last shift and opens the calendar where its days are chosen.
 * Show() sets the assignment and both shifts; openCalendar() reports back through OnPlanned, which
 * TakeAgain() repeats until the next save.
 */
#include "orders/assignments/working_days.h"

#include "controls/fields/label.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "database/database.h"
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
    // assignment_ is read at the click, so the link follows the latest Show().
    QObject::connect(&all_, &TQORHoverLabel::clicked, &all_,
                     handler([this] { OpenScreen({.screen = "ASSIGNMENTDAYS", .record = assignment_}); }));
}

void WorkingDays::openCalendar() {
    const ScheduleDays days = whichDays_();
    if (days.order.isEmpty()) return;
    Request(days);
    // Set whenever the calendar was requested, whether or not days changed in it. OnPlanned is
    // called untested and has to be set by then.
    wereChosen_ = true;
    OnPlanned();
}

void WorkingDays::Show(const QString& assignmentID, const QString& employeeID) {
    assignment_ = assignmentID;
    ResultSet shifts;
    // Without an assignment there is no query, and both times are read from an empty result.
    if (!assignmentID.isEmpty())
        shifts = db1.Query("EXECUTE ORDER_ASSIGNMENT_SCHEDULE_GET_FIRST_LAST " + QuotedStr(assignmentID) + "," + QuotedStr(employeeID));
    firstShift = QORStrToDateTime(shifts.value(0, 0));
    lastShift = QORStrToDateTime(shifts.value(0, 1));
    for (const auto& [label, day] : {std::pair{&first_, firstShift}, {&last_, lastShift}})
        label->Load(day.isValid() ? houseLocale.toString(day, "MM/dd/yyyy  h:mm AP") : QString("(Not yet assigned)"));
    // HasDays() looks at firstShift, so this has to come after it was set.
    all_.setVisible(HasDays());
}
