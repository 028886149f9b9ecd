/*
 * Keeps planner items and the user's own calendar in step. An appointment belongs to a planner
 * item through the key in its location, while its categories say whether it is tied, completed or
 * to be classed as sales. A run asked for by the user goes through six steps in a fixed order; a
 * notice about a changed planner item triggers only the quick part, adding what is new and
 * removing what was deleted. Nothing about progress is stored: the steps compare the two sides
 * again each time.
 */
#include "controls/long_work.h"
#include "core/local_settings.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "platform/calendar.h"
#include "screens/history/new_entry.h"
#include "screens/history/planned_item.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"

#include <QCoreApplication>

namespace {

// What ties an appointment of the user's own calendar to an item of the planner.
const QString ours = "Calvane Appointment", completed = "Calvane Appointment Complete", sales = "Calvane Appointment Sales";
const QString place = "Calvane Appointment for Agenda item [";
const QString hint = "Enter your history comments here.  Then check the 'Calvane Appointment Complete' category in the categories below "
                     "to synchronize this entry with Calvane. ";

QString placeOf(const QString& planner) { return place + planner + u']'; }
QString plannerOf(const Appointment& appointment) {
    // The key is taken as the eight characters after the bracket, without padding: "... item
    // [00001234]" gives "00001234". An empty result means that the appointment has no tie to the
    // planner.
    return appointment.location.startsWith(place, Qt::CaseInsensitive) ? appointment.location.mid(place.size(), 8).trimmed() : QString();
}

// Texts that have been through a calendar may come back with other line ends. Without carriage
// returns and outer blanks both sides compare equal.
QString lines(QString text) { return text.remove(u'\r').trimmed(); }
// The hint is searched for without its last blank, since a body may have lost it at its end. What
// remains is what the user or the planner wrote.
QString commentOf(const Appointment& appointment) { return lines(QString(appointment.body).remove(hint.trimmed())); }

// Carries appointments between the planner and the calendar that the user has on his desktop or telephone. Each step
// finds out anew what is still to be done: it may break off anywhere and be run again.
class CalendarSync {
public:
    void Run() {
        // The order matters. Comments are transferred before anything is removed, and items are
        // marked completed before removeCompleted looks for that category. takeOver runs before
        // addNew: it writes the location into the appointments it adopts, so addNew finds them and
        // doesn't add them a second time.
        static constexpr struct {
            const char* status;
            void (CalendarSync::*run)();
        } steps[] = {{"Transferring completed Calvane appointments from Outlook", &CalendarSync::transferCompleted},
                     {"Marking completed Calvane appointments in Outlook ", &CalendarSync::markCompleted},
                     {"Removing old Calvane appointments from Outlook", &CalendarSync::removeOld},
                     {"Removing completed Calvane appointments from Outlook", &CalendarSync::removeCompleted},
                     {"Adding new Outlook appointments to Calvane ", &CalendarSync::takeOver},
                     {"Adding new Calvane appointments to Outlook ", &CalendarSync::addNew}};
        LongWork work("Outlook Integration", int(std::size(steps)));
        for (const auto& [status, run] : steps) {
            if (!work.Step(QLatin1String(status))) break;
            (this->*run)();
        }
        // Sent after a run that was broken off as well, because the steps before may have changed
        // the planner already.
        recordChanges.Tell("Planner");
    }

    // As soon as something is planned or deleted here, if the user wants it so.
    void Follow(const QString& planner) {
        if (LocalConfig(Local::SynchNewAppointments)) addNew();
        // A notice without a key says only that something changed, so there is no single
        // appointment to look for.
        if (LocalConfig(Local::DeleteAppointments) && !planner.isEmpty()) removeDeleted(planner);
    }

private:
    // What the user reports as done becomes an entry.
    void transferCompleted() {
        for (const Appointment& each : calendar_->withCategory(completed)) {
            const std::optional<PlannedItem> item = itemOf(each);
            // An item that is already completed needs no entry, and without an item there are no
            // links or event to build one from.
            if (!item || item->isCompleted) continue;
            const QString planner = plannerOf(each);
            NewEntry entry{.links = item->links,
                           .planner = planner,
                           .subject = each.subject,
                           .comment = commentOf(each),
                           .event = item->event,
                           .method = "P",
                           .autoPlanning = each.has(ours) ? "YES" : "NO",
                           .when = each.start};
            // Falls back on an event of class GEN: those marked as default sort first, and without
            // any the lowest code is taken.
            if (entry.event.isEmpty())
                entry.event =
                    db1.ExecuteCommand("SELECT TOP 1 Code FROM IO_HistoryEvent WHERE CodeClass = 'GEN' ORDER BY IsDefault DESC, Code");
            if (each.has(sales)) entry.classification = db1.Config(Key::CalendarSalesClassification);
            if (entry.links.IsEmpty()) // about nobody: the words stay with the item
                db1.ExecuteWith("UPDATE Planner SET IsCompleted = 1, Comment = ? WHERE PlannerKey = ?", {entry.comment, planner});
            else
                entry.Insert();
        }
    }

    void markCompleted() {
        for (Appointment& each : calendar_->withCategory(ours)) {
            const std::optional<PlannedItem> item = itemOf(each);
            // The category added here is the one by which removeCompleted finds the appointment
            // later in the same run.
            if (!item || !item->isCompleted || each.has(completed)) continue;
            each.categories.append(completed);
            calendar_->save(each);
        }
    }

    // Only the one that was deleted just now: others may be of another office.
    void removeDeleted(const QString& planner) {
        const std::optional<Appointment> each = calendar_->withLocation(placeOf(planner));
        // A completed appointment may hold a comment that has yet to be transferred, so it stays.
        if (!each || each->has(completed)) return;
        const std::optional<PlannedItem> item = ReadPlannedItem(planner);
        // The planner is read again, as the notice doesn't say what happened. The appointment goes
        // if the row is gone or has lost its time, as a managed item does when it is deleted in
        // the calendar screen; after any other change it stays.
        if (!item || !item->actual.isValid()) calendar_->remove(each->id);
    }

    void removeOld() {
        if (!LocalConfig(Local::RemoveOldAppointments)) return;
        for (const Appointment& each : calendar_->withCategory(ours))
            if (each.start.date() < QDate::currentDate() && isKept(each)) calendar_->remove(each.id);
    }

    void removeCompleted() {
        if (!LocalConfig(Local::RemoveCompletedAppointments)) return;
        for (const Appointment& each : calendar_->withCategory(completed)) {
            const std::optional<PlannedItem> item = itemOf(each); // none: it may be of another office
            if (item && item->isCompleted && isKept(each)) calendar_->remove(each.id);
        }
    }

    static std::optional<PlannedItem> itemOf(const Appointment& each) {
        const QString planner = plannerOf(each);
        return planner.isEmpty() ? std::nullopt : ReadPlannedItem(planner);
    }

    // What the user has written there stands in the planner or in the history as well. Else it would be lost.
    static bool isKept(const Appointment& each) {
        if (each.isSeries) return false; // its other days
        const std::optional<PlannedItem> item = itemOf(each);
        const QString comment = commentOf(each);
        // Without an item there is nothing to compare with, so an appointment with a comment
        // stays. One without a key was never tied to the planner and stays too.
        if (!item) return comment.isEmpty() && !plannerOf(each).isEmpty(); // deleted in the planner
        if (comment == lines(item->comment)) return true;
        // transferCompleted enters what was reported with method P and the start of the
        // appointment, so the comment is looked for under the same two.
        const QStringList entries =
            db1.Query(QString("SELECT Comment FROM History WHERE Event_Method = 'P' AND Actual_DateTime = ") + SQLDateTime(each.start))
                .texts();
        return std::any_of(entries.begin(), entries.end(), [&](const QString& entry) { return lines(entry) == comment; });
    }

    void addNew() {
        // Compares with the beginning of today, so appointments from earlier today are still
        // carried over. Items without a time don't match.
        const QStringList planned = db1.Query(QString("SELECT PlannerKey FROM Planner WHERE UserOwner = %1 AND IsCompleted = 0 AND "
                                                      "DatetimeActual >= %2 ORDER BY DatetimeActual")
                                                  .arg(QuotedStr(User.ID), SQLDate(QDate::currentDate())))
                                        .texts();
        for (const QString& planner : planned) {
            // Looked up by location and not by subject, so an appointment that the user has
            // renamed there isn't added twice.
            if (calendar_->withLocation(placeOf(planner))) continue;
            const std::optional<PlannedItem> item = ReadPlannedItem(planner);
            if (!item) continue; // deleted meanwhile
            Appointment appointment{.subject = item->subject,
                                    .body = lines(item->comment) + "\n\n" + hint,
                                    .location = placeOf(planner),
                                    .categories = {ours},
                                    .start = item->actual,
                                    .end = item->actual.addSecs(60 * item->minutes),
                                    .outOfOffice = true};
            // Rounds to the nearest minute: an alarm 14 minutes and 40 seconds ahead is 880
            // seconds, and 910 / 60 gives 15 where plain division would give 14.
            if (item->alarm.isValid()) appointment.reminderMinutes = int((item->alarm.secsTo(item->actual) + 30) / 60);
            calendar_->save(appointment);
        }
    }

    // Appointments that the user has made there with somebody from his address book.
    void takeOver() {
        for (Appointment& each : calendar_->withCategory(ours)) {
            // A location of the planner's form means that the appointment is tied already. Without
            // people there is nobody to link the new item to.
            if (each.location.startsWith(place, Qt::CaseInsensitive) || each.people.isEmpty()) continue;
            PlannedItem item{.subject = each.subject,
                             .comment = each.body,
                             .event = "?",
                             .user = User.ID,
                             .suggested = each.start,
                             .actual = each.start,
                             .minutes = std::max(0, int(each.start.secsTo(each.end) / 60))};
            const QString card = customerIdOf(each.people.first());
            // The key follows the prefix, which is 11 characters long for an employee and 9 for a
            // contact: "[Calvane:00001234]" gives "00001234". Only the first person counts, and
            // with any other card the appointment is left alone.
            if (card.startsWith("[Calvane-E:"))
                item.links[TQORContext::Employee] = card.mid(11, 8);
            else if (card.startsWith("[Calvane:"))
                item.links[TQORContext::Contact] = card.mid(9, 8);
            else
                continue;
            if (each.reminderMinutes) item.alarm = each.start.addSecs(-60 * *each.reminderMinutes);
            const QString before = takenBefore(item);
            const QString planner = before.isEmpty() ? InsertPlannedItem(item) : before;
            // From here on the appointment is tied, and later runs pass over it.
            each.location = placeOf(planner);
            calendar_->save(each);
        }
    }

    // The last run may have ended before the calendar learned of it.
    static QString takenBefore(const PlannedItem& item) {
        // takeOver sets exactly one link, to an employee or a contact, and this picks the column
        // to compare. The event '?' and the other values are those that takeOver gives a new item.
        const TQORContext who = item.links.Closest();
        return db1.ExecuteCommand(QString("SELECT MAX(PlannerKey) FROM Planner WHERE UserOwner = %1 AND EventCode = '?' AND "
                                          "DatetimeActual = %2 AND Subject = %3 AND %4 = %5")
                                      .arg(QuotedStr(item.user), SQLDateTime(item.actual), QuotedStr(item.subject),
                                           who == TQORContext::Employee ? "EmployeeKey" : "ContactKey", QuotedStr(item.links[who])));
    }

    const std::unique_ptr<UserCalendar> calendar_ = openCalendar();
};

} // namespace

void RegisterCalendarSync() {
    RegisterOpener("CALENDARSYNC", [](const Opening&) { CalendarSync().Run(); });
    recordChanges.Listen(qApp, "Planner", [](const QString& planner, QObject*) {
        // The settings are asked before the object is made, since making it opens the calendar.
        // Follow sends no notice itself, so this listener doesn't set itself off again.
        if (LocalConfig(Local::SynchNewAppointments) || LocalConfig(Local::DeleteAppointments)) CalendarSync().Follow(planner);
    });
}
