/*
 * Connects the signals of a calendar's views to the screens of the records that its items name.
 * Double click, link and pop-up all end in openRecord, which turns a link's type into a kind and
 * calls OpenMaster.
 */
#include "screens/records/planner_links.h"

#include "controls/planner/planner_pages.h"
#include "core/handler.h"
#include "screens/records/record_actions.h"

#include <QMenu>

namespace {

constexpr std::pair<const char*, TQORContext> records[] = {{"Order", TQORContext::Order},
                                                           {"Assignment", TQORContext::Assignment},
                                                           {"Customer", TQORContext::Customer},
                                                           {"Division", TQORContext::Division}};

// A type that isn't in the table opens nothing; case doesn't matter, so "ORDER" finds Order.
void openRecord(const PlannerLink& link) {
    for (const auto& [type, kind] : records)
        if (link.type.compare(QLatin1String(type), Qt::CaseInsensitive) == 0) OpenMaster(kind, link.id);
}

// Stops at the first order, so an item that names two opens one screen.
void openOrder(const PlannerItem& item) {
    for (const PlannerLink& link : planner::links(item))
        if (link.type.compare("Order", Qt::CaseInsensitive) == 0) {
            openRecord(link);
            return;
        }
}

} // namespace

void OfferPlannerLinks(PlannerPages& calendar, const std::function<void(const PlannerItem&)>& availability) {
    for (PlannerView* view : calendar.views()) {
        // The function is captured by value, because the caller's may be gone by the time somebody
        // clicks.
        QObject::connect(view, &PlannerView::itemActivated, &calendar, [availability](const PlannerItem& item) {
            runHandler([&] {
                if (!item.available) return openOrder(item);
                if (availability) availability(item);
            });
        });
        QObject::connect(view, &PlannerView::linkActivated, &calendar, [](const PlannerItem&, const QString& target) {
            // Cut at the first colon only: "Order:12:3" gives the type "Order" and the id "12:3".
            runHandler([&] { openRecord({.type = target.section(u':', 0, 0), .id = target.section(u':', 1), .label = {}}); });
        });
        QObject::connect(view, &PlannerView::menuRequested, &calendar, [availability](const PlannerItem& item, const QPoint& position) {
            QMenu menu;
            const PlannerItem chosen = item; // the view may be filled again meanwhile
            for (const PlannerLink& link : planner::links(chosen))
                menu.addAction(QString("View %1 %2").arg(link.type, link.label), &menu, [link] { runHandler([&] { openRecord(link); }); });
            // References will do here, since exec() below returns only after the choice has run,
            // and `chosen` lives until then.
            if (chosen.available && availability)
                menu.addAction("Update Availability", &menu, [&] { runHandler([&] { availability(chosen); }); });
            if (!menu.isEmpty()) menu.exec(position);
        });
    }
}
