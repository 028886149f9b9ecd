/*
 * Turns a request to open a history entry or a calendar item into an EntryWork and hands it to
 * ShowEntryEditor. LoadCompleteCareerPlannerForm chooses the path: a record key leads to
 * LoadPlanned or LoadEntry, which read the row first and stop with a message when it is gone;
 * without a key, a new entry or item is made up from context, owner and mode. Career steps arrive
 * as a request of their own and skip that choice. RegisterEntryEditor has to run first, as the
 * handlers are reached only through what it registers.
 */
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "history/entry_work.h"
#include "history/record_titles.h"
#include "screens/history/planned_item.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "screens/session/user.h"
#include "terms/requests.h"

using Job = EntryWork::Job;

namespace {

// A list that still shows it reads anew.
void tellThatItWent(const char* table, const QString& message) {
    recordChanges.Tell(QLatin1String(table));
    inform(message);
}

// An item of the calendar: it is done, unless it shall only be changed.
void LoadPlanned(const Opening& opening) {
    // "A1,A2,A3" makes A1 the item that is read and shown, while A2 and A3 go along in alsoDone.
    QStringList items = opening.record.split(u','); // several are done at once
    const QString first = items.takeFirst();
    const std::optional<PlannedItem> item = ReadPlannedItem(first);
    if (!item) return tellThatItWent("Planner", "This calendar item no longer exists. Another user may have deleted it.");
    EntryWork work{.planner = first, .alsoDone = items, .links = item->links, .told = opening.added};
    static constexpr std::pair<const char*, Job> changes[] = {{"SCHEDULEAPPOINTMENT", Job::ScheduleAppointment},
                                                              {"OPENAPPOINTMENT", Job::OpenAppointment},
                                                              {"RESCHEDULETASK", Job::RescheduleTask}};
    // A mode that matches none of these leaves the job at History, and so the item is done and not
    // changed.
    for (const auto& [mode, job] : changes)
        if (opening.detail.compare(QLatin1String(mode), Qt::CaseInsensitive) == 0) {
            work.job = job;
            work.appointment = job != Job::RescheduleTask;
        }
    if (!work.isPlanned() && item->isCompleted) // it would stand in the history twice
        return tellThatItWent("Planner", "This calendar item is done already. Another user may have completed it.");
    const QString& order = item->links[TQORContext::Order];
    // IsCareerOrder is asked last, only for an MO item that has an order and when OfferPosition
    // can be requested. In every other case the usual editor opens.
    if (item->event == "MO" && !work.isPlanned() && !order.isEmpty() && CanRequest<OfferPosition>() && IsCareerOrder(order)) {
        Request(
            OfferPosition{.order = order, .employee = item->links[TQORContext::Employee], .item = first}); // his answer is what came of it
        return;
    }
    ShowEntryEditor(work);
}

void LoadEntry(const Opening& opening) {
    const ResultSet entry =
        db1.Query(QString("SELECT Employee_ID, Customer_ID, Division_ID, Contact_ID, Order_ID, Assignment_ID, SalesClassification, "
                          "IsPayrollRelated FROM History WHERE History_ID = ") +
                  QuotedStr(opening.record));
    if (entry.isEmpty()) return tellThatItWent("History", "This record no longer exists. Another user may have deleted it.");
    // The right is tested on the stored row, before anything of it reaches the editor.
    if (entry.value(0, u"IsPayrollRelated") == "1" && !User.IsPayrollEdit) return showError(TQORSecurityManager::ErrorMessage("HT02"));
    EntryWork work{.history = opening.record, .told = opening.added};
    work.links.Read(entry);
    // The stored classification decides whether it opens as a call report, not the screen that was
    // asked for.
    work.callReport = !entry.value(0, u"SalesClassification").trimmed().isEmpty();
    ShowEntryEditor(work);
}

// One entry for each of many records, whose keys stand with ";" between them; "CT-00000003" says of which kind it is.
QList<RecordLinks> recordsOf(const Opening& opening) {
    QList<RecordLinks> records;
    for (const QString& each : opening.owner.split(u';', Qt::SkipEmptyParts)) {
        // "CT-00000003" has its dash at index 2, so the kind is "CT" and the key "00000003". A key
        // without such a start takes the context of the opening.
        const bool saysKind = each.size() > 3 && each[2] == u'-';
        RecordLinks links;
        links[HistoryContext(saysKind ? each.left(2) : opening.context)] = saysKind ? each.mid(3) : each;
        if (!links.IsEmpty()) records.append(links);
    }
    return records;
}

// The owner of an order is told something about it.
void writeToOwner(EntryWork& work) {
    const QString order = work.links[TQORContext::Order];
    work.event = "FU";
    work.subject = QString("Re: ") + order;
    work.mailTo = db1.ExecuteCommand(
        QString("SELECT OWNER.InternetSMTPEmail FROM OrderMaster OM JOIN CFG_UserProfile OWNER ON OWNER.User_ID = OM.User_Owner "
                "WHERE OM.Order_ID = ") +
        QuotedStr(order));
}

void LoadCompleteCareerPlannerForm(const Opening& opening) {
    const bool callReport = opening.screen.compare("CR01", Qt::CaseInsensitive) == 0;
    // With a record key, an empty context means a calendar item; a context or the screen CR01
    // means an entry of the history.
    if (!opening.record.isEmpty()) return opening.context.isEmpty() && !callReport ? LoadPlanned(opening) : LoadEntry(opening);

    EntryWork work{.callReport = callReport, .told = opening.added};
    const QString mode = opening.detail.toUpper();
    // The ";" alone makes it many: then records is filled and links stays empty.
    if (opening.owner.contains(u';'))
        work.records = recordsOf(opening);
    else if (const TQORContext context = HistoryContext(opening.context); context != TQORContext::Link)
        work.links[context] = opening.owner;
    // Has to follow the lines above, because it reads the order from links.
    if (mode == "L3OOHISTORY") writeToOwner(work);
    if (mode.endsWith("HISTORY") && work.links.Closest() == TQORContext::Order) // the one who was placed
        work.links[TQORContext::Employee] =
            db1.ExecuteCommand(QString("SELECT Employee_ID FROM OrderCareer WHERE Order_ID = ") + QuotedStr(opening.owner));
    // No mode, a mode that ends in HISTORY, or a call report keeps the job at History. Any other
    // mode plans something new, and APPOINTMENT chooses the appointment beforehand.
    if (!callReport && !mode.isEmpty() && !mode.endsWith("HISTORY")) {
        work.job = Job::Agenda;
        work.appointment = mode == "APPOINTMENT";
    }
    ShowEntryEditor(work);
}

void WriteCareerStep(const CareerStep& step) {
    // The order itself decides whether this counts as a career step; for another order the editor
    // opens with the event as a mere proposal.
    EntryWork work{.job = step.isPlanned ? Job::Agenda : Job::History, .careerStep = IsCareerOrder(step.order), .event = step.event};
    work.links[TQORContext::Order] = step.order;
    work.links[TQORContext::Employee] = step.employee;
    work.links[TQORContext::Contact] = step.contact;
    ShowEntryEditor(work);
}

} // namespace

void RegisterEntryEditor() {
    RegisterRequest<CareerStep>(WriteCareerStep);
    for (const char* screen : {"HT02", "CR01"}) RegisterOpener(QLatin1String(screen), LoadCompleteCareerPlannerForm);
}
