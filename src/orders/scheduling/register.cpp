/*
 * Connects the scheduling requests and an opener with the screens that plan days, so callers need
 * only send a request.
 */
#include "core/sql.h"
#include "database/database.h"
#include "orders/scheduling/schedule_windows.h"
#include "orders/screens.h"
#include "screens/forms/window_queue.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "terms/requests.h"

void RegisterScheduling() {
    RegisterRequest<ScheduleDays>([](const ScheduleDays& days) {
        if (g_wq.NewWindow() < 0) return;
        if (days.assignment.isEmpty())
            PlanOrder(days.order, days.from);
        else
            PlanPerson(days);
    });
    RegisterRequest<ScheduleMatch>([](const ScheduleMatch& match) {
        if (g_wq.NewWindow() < 0) return false;
        PlanMatch(match.order);
        // Looked up after PlanMatch returns, so the answer tells whether the order has custom days
        // now, not whether the user changed them.
        return db1.DoesTableRowExist("ZM_CUSTOM_SCHEDULE", "Order_ID = " + QuotedStr(match.order));
    });
    RegisterOpener("ASSIGNMENTDAYS", [](const Opening& opening) { ShowDaysOfAssignment(opening.record); });
    RegisterSchedulingOverview();
}
