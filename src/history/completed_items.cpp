/*
 * Marks planned items as done, through a history entry that carries the item's key or, when there
 * is no record to link, on the item itself. CompleteToo decides between the two by the links of
 * the item it has read, and hands over to CompleteAlone if there are none. CompleteCareerStep
 * leaves the work to a stored procedure and then announces the changed order.
 */
#include "history/completed_items.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/history/planned_item.h"
#include "screens/records/record_changes.h"

void CompleteToo(const QString& planner, NewEntry entry) {
    const std::optional<PlannedItem> item = ReadPlannedItem(planner);
    if (!item || item->isCompleted) return; // somebody else was faster
    // The entry is a copy, so this item's links can replace those of the item it was done with.
    entry.links = item->links;
    entry.planner = planner;
    if (entry.comment.isEmpty()) entry.comment = item->comment;
    if (entry.subject.isEmpty()) entry.subject = item->subject;
    if (entry.links.IsEmpty()) return CompleteAlone(planner, entry);
    entry.Insert();
}

void CompleteAlone(const QString& planner, const NewEntry& entry) {
    if (std::optional<PlannedItem> item = ReadPlannedItem(planner)) {
        item->subject = entry.subject;
        item->comment = entry.comment;
        item->event = entry.event;
        ChangePlannedItem(planner, *item);
    }
    CompletePlannedItem(planner);
}

void CompleteCareerStep(const NewEntry& entry) {
    const QString& order = entry.links[TQORContext::Order];
    db1.Execute(QString("EXECUTE QORSYS_CompleteCareerAgenda %1, %2, %3, %4")
                    .arg(QuotedStr(order), QuotedStr(entry.links[TQORContext::Employee]), QuotedStr(entry.event), SQLDateTime(entry.when)));
    recordChanges.Tell("OrderCareer", order);
}
