/*
 * Plans tasks and appointments, moves and converts them, and picks the editor for any EntryWork.
 * Fill loads the stored item or the proposals of the work, then scheduleClicked fits time and user
 * to a task or an appointment. Store gathers the fields into a PlannedItem: a new one is inserted
 * for each record, a stored one passes through change(), which compares it with what was seen
 * before. Mail is sent only after the item is stored.
 */
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "history/entry_form.h"
#include "history/planned_time.h"
#include "screens/history/appointment_time.h"
#include "screens/history/planned_item.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"

#include <QGroupBox>
#include <tuple>

namespace {

using Job = EntryWork::Job;

// Plans what is to be done, or changes what is planned: a task gets another time or becomes an appointment.
class TfrmCalendarItem : public EntryForm {
public:
    explicit TfrmCalendarItem(const EntryWork& work) : EntryForm(work, "Planner") {}

private:
    // In the order of the choices in gbScheduleAs, because Choice() is compared with them.
    enum Schedule { Task, Appointment };

    ChoiceRow& gbScheduleAs = widget("gbScheduleAs", new ChoiceRow("Schedule As", {"&Task", "&Appointment"}));
    TQORDateTime& etime = field<TQORDateTime>("etime", "Appointment End").notSaved().left();
    TQORCombo& alarm = field<TQORCombo>("alarm", "Alarm").items(AlarmChoices()).notSaved().right();

    QGroupBox& linked = group(" Linked Records ");
    LinkedRecords& lcbHistoryCallReport = widget("lcbHistoryCallReport", new LinkedRecords);
    QLabel& noBrowser = widget("lblNoContextBrowser", new QLabel(notForMany));
    MailRecipients EmailTab{*this};
    // Has to stand below etime and alarm: members are initialised in the order of their
    // declaration.
    PlannedTime time_{pddtActualDateTime, etime, alarm};
    bool hasMoreLinks_ = false;
    std::optional<PlannedItem> seen_; // as it was when it was opened

    MailRecipients& recipients() override { return EmailTab; }
    LinkedRecords& linkedRecords() const override { return lcbHistoryCallReport; }

    void FormCreate() override {
        gbScheduleAs.OnChoice([this] { scheduleClicked(); });
        gbScheduleAs.AlignWith(pdcbEvent);
        gbScheduleAs.setVisible(work_.job == Job::Agenda); // elsewhere the job says which
        for (QWidget* widget : std::initializer_list<QWidget*>{&etime, &alarm}) widget->setVisible(work_.job != Job::RescheduleTask);
        noBrowser.setVisible(isForMany());
        if (work_.job == Job::Agenda) OfferLinks([this] { hasMoreLinks_ = true; });
        resize(900, 600);
    }

    void FormShow() override {
        if (work_.job == Job::RescheduleTask || work_.job == Job::ScheduleAppointment) pddtActualDateTime.FocusEdit();
    }

    bool FormCloseQuery() override {
        // A new item closes without a question when nothing was entered. Added links are counted
        // apart, through hasMoreLinks_.
        const bool untouched = FWasNew && work_.job == Job::Agenda && !hasMoreLinks_ && !AnyChangesInsertModeOnly();
        return untouched || EntryForm::FormCloseQuery();
    }

    void SecurityChanged() override {
        EntryForm::SecurityChanged();
        gbScheduleAs.setEnabled(isOpen());
    }

    QString title() const override {
        switch (work_.job) {
        case Job::ScheduleAppointment: return QString("Convert task to appointment") + aboutWhom();
        case Job::OpenAppointment: return QString("Edit Appointment Item") + aboutWhom();
        case Job::RescheduleTask: return QString("Reschedule Task") + aboutWhom();
        default: return (isForMany() ? "Add Calendar Item" : FCaptionHeader) + aboutWhom();
        }
    }

    void Fill() override {
        LoadNothing();
        FWasNew = work_.planner.isEmpty();
        text.WithoutTemplate();
        alarm.SetItemIndex(0);
        // The read that fills the fields also sets seen_, so change() compares with just what the
        // user was shown.
        const std::optional<PlannedItem> item = seen_ = FWasNew ? std::nullopt : ReadPlannedItem(work_.planner);
        if (item) {
            text.Load(item->subject, item->comment);
            if (!item->event.isEmpty()) selectEvent(item->event); // else the usual one is proposed
            pdcbActualUser.Load(item->user);                      // perhaps a former colleague
            time_.Load(*item);
        } else {
            text.pdeEmailSubject.SetEditText(work_.subject);
            text.pdmemoComment.SetEditText(work_.comment);
            if (!work_.event.isEmpty()) pdcbEvent.SetEditText(work_.event);
            // The event of a career step is locked when one came with it; without one the user has
            // to choose.
            pdcbEvent.SetEn(!work_.careerStep || work_.event.isEmpty());
            User.SelectUser(pdcbActualUser);
            pddtActualDateTime.SetEditText(DateTimeText(QDateTime::currentDateTime()));
        }
        EmailTab.Load(item ? item->mailed : MailedTo());
        gbScheduleAs.Choose(work_.appointment ? Appointment : Task);
        // Called outright, so that time and user fit whether or not Choose has set it off. It
        // comes after the user is loaded, since it may select another.
        scheduleClicked();
    }

    void scheduleClicked() {
        const bool appointment = gbScheduleAs.Choice() == Appointment;
        time_.SetAppointment(appointment);
        if (appointment && work_.job == Job::Agenda) User.SelectUser(pdcbActualUser);
        // A task may be given to anybody, and so may a task that is just becoming an appointment.
        pdcbActualUser.SetEn(!appointment || work_.job == Job::ScheduleAppointment); // an appointment stays in its calendar
    }

    void mail(const RecordLinks& links, Mailing& mailing) { EmailTab.Send(message(), links, mailing); }

    // What others have made of it since it was opened stays, unless he saves again. False: the user knows why.
    bool change(const PlannedItem& item) {
        // Links and mail recipients do not count here; a difference in them alone does not stop
        // the save.
        const auto agree = [](const PlannedItem& a, const PlannedItem& b) {
            const auto texts = [](const PlannedItem& one) { return std::tie(one.subject, one.comment, one.event, one.user, one.minutes); };
            return texts(a) == texts(b) && a.suggested == b.suggested && a.actual == b.actual;
        };
        std::optional<PlannedItem> now;
        {
            // The block ends the transaction before any message appears, so no lock is held while
            // the user reads.
            Transaction transaction;
            // Only the lock matters, not the result: it lasts until the transaction ends, so
            // nobody can change the row between the reading and the writing below.
            db1.Query(QString("SELECT PlannerKey FROM Planner WITH (UPDLOCK) WHERE PlannerKey = ") + QuotedStr(work_.planner));
            now = ReadPlannedItem(work_.planner);
            if (now && (!seen_ || agree(*now, *seen_))) {
                ChangePlannedItem(work_.planner, item);
                transaction.commit();
                return true;
            }
        }
        // The next save is compared with what the message tells. Opened at 10:00 and moved to
        // 11:00 by somebody else, the first save is refused and names 11:00; a second one goes
        // through, unless it was changed once more. An item that is gone is refused each time.
        seen_ = now;
        showError(
            now ? ChangedByOthers(QString("\r     %1, %2: \"%3\"")
                                      .arg(DateTimeText(now->actual.isValid() ? now->actual : now->suggested), now->user, now->subject))
                : "This calendar item no longer exists. Another user may have deleted it.");
        return false;
    }

    bool Store() override {
        PlannedItem item{.subject = text.pdeEmailSubject.GetEditText(),
                         .comment = text.pdmemoComment.GetEditText(),
                         .event = pdcbEvent.GetCDCode(),
                         .mailed = EmailTab.Chosen()};
        // When an appointment is edited its user field is locked, so no user is handed on.
        if (work_.job != Job::OpenAppointment) item.user = pdcbActualUser.GetCDCode();
        time_.Store(item);
        Mailing mailing;
        if (work_.job == Job::Agenda) {
            // One item serves all records, with only its links exchanged: three records give three
            // calendar items that are otherwise alike. Each is mailed right after it is inserted.
            const bool stored = ForEachRecord([&](const RecordLinks& links) {
                item.links = links;
                InsertPlannedItem(item);
                if (EmailTab.Added()) mail(links, mailing);
            });
            if (!stored) return false;
        } else if (!change(item)) {
            return false;
        }
        // New items have been mailed one by one above and would go out twice without this test.
        if (work_.job != Job::Agenda && EmailTab.Added()) mail(work_.links, mailing);
        // Failed mail is told but does not make the result false: the item is stored, and a form
        // left open could insert it a second time.
        mailing.TellFailures("The calendar item has been saved.");
        return true;
    }
};

} // namespace

void ShowHistoryEditor(const EntryWork& work); // what was done

// Doing a planned item also goes to the history editor, since its job is History although planner
// is set.
void ShowEntryEditor(const EntryWork& work) {
    if (!work.isPlanned()) return ShowHistoryEditor(work);
    ShowScreen<TfrmCalendarItem>(work.key(), work);
}
