/*
 * Asks for an appointment in a modal dialog and inserts it as a planner item for the given user.
 * The planner right is checked before the form is built. The form then proposes a start and an
 * end, and leaving the start field moves the end along, with start_ and end_ remembering the pair
 * before the change. On saving, the times are compared, passed through WithinItsDay and stored
 * before the base form finishes its own part of the save.
 */
#include "agenda/add_appointment.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_time.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "core/dates.h"
#include "core/messages.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/appointment_time.h"
#include "screens/history/planned_item.h"
#include "screens/session/user.h"

namespace {

class TAddApp : public TBaseOKCancelForm {
public:
    TAddApp(const QString& user, const QDateTime& start) : TBaseOKCancelForm("AA01"), target_(user), start_(start) {
        setWindowTitle("Add New Appointment");
    }

private:
    TQORxEdit& subject = field<TQORxEdit>("subject", "Subject").length(254).wide();
    TQORDateTime& dtStart = field<TQORDateTime>("dtStart", "Appointment Start").required().left();
    TQORDateTime& dtEnd = field<TQORDateTime>("dtEnd", "Appointment End").required().right();
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event").codes("IO_HistoryEvent").keyType("GEN").left();
    TQORCombo& alarm = field<TQORCombo>("alarm", "Alarm").items(AlarmChoices()).right();
    TQORxMemo& Comment = field<TQORxMemo>("Comment", "Comment").length(4096).lines(6).wide();

    void FormCreate() override {
        FCheckForChanges = true;
        const QDateTime lastOfDay(start_.date(), QTime(23, 59));
        // A late start gets a shorter proposal: with a default length of 60 minutes, 23:30 leads
        // to 23:59 of the same day and not to 00:30 of the next.
        end_ = std::min(MinutesLater(start_, DefaultAppointmentLength()), lastOfDay);
        dtStart.SetEditText(DateTimeText(start_));
        dtEnd.SetEditText(DateTimeText(end_));
        dtEnd.SetEnableDateField(false);
        alarm.SetItemIndex(0);
        dtStart.OnLeave([this] { moveEnd(); });
        dtEnd.OnLeave([this] { end_ = dtEnd.dateTime(); });
    }

    void moveEnd() { // it keeps its distance from the beginning
        const QDateTime start = dtStart.dateTime();
        if (!start.isValid() || start == start_) return; // an end that is too early stays, to be told of
        // MovedEnd needs the old start as well as the new one, so start_ may only be overwritten
        // after this call.
        if (end_.isValid()) dtEnd.SetEditText(DateTimeText(MovedEnd(start_, end_, start)));
        start_ = start;
        // Read back from the field and not computed, so that the next move begins from the end
        // that is displayed.
        end_ = dtEnd.dateTime();
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const QDateTime start = dtStart.dateTime(), end = dtEnd.dateTime();
        if (start > end) return dtEnd.Reject("The Appointment Start Date/Time must be before the Appointment End Date/Time");
        store(WithinItsDay(start, end));
        TBaseOKCancelForm::bSaveClick();
    }

    void store(const AppointmentTime& time) {
        InsertPlannedItem({.subject = subject.GetEditText(),
                           .comment = Comment.GetEditText(),
                           .event = pdcbEvent.GetCDCode(),
                           .user = target_,
                           .suggested = time.start,
                           .actual = time.start,
                           .minutes = time.minutes,
                           .alarm = AlarmTime(time.start, alarm.GetItemIndex())});
    }

    QString target_;
    QDateTime start_, end_; // as they were before the beginning was changed
};

} // namespace

void AddAppointment(const QString& user, const QDateTime& start) {
    const bool own = user.compare(User.ID, Qt::CaseInsensitive) == 0;
    // Higher security types grant less: whatever lies above ReadWriteChange is turned away here,
    // but only from the calendars of others.
    if (!own && QORSecurityManager.GetObjSecurity("PLANNER") > TQORSecurityType::ReadWriteChange)
        return inform("Adding appointments to calendars other than your own is not permitted. \r\r"
                      "Please contact your system administrator.");
    TAddApp(user, start).ShowModal();
}
