/*
 * Brings an order and an employee together and requests an offer for them. The registered opener
 * finds out which of the two is known, lets the user pick the other and hands both to
 * QuickAssign().
 */
#include "orders/assignments/quick_assign.h"

#include "database/record_facts.h"
#include "orders/lookup.h"
#include "orders/screens.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "terms/requests.h"

bool QuickAssign(const QString& orderID, const QString& employeeID) {
    const AssignmentFindings findings = LookAtAssignment(orderID, employeeID);
    // The findings travel with the request, so the offer rests on the same look that allowed it.
    return MayBeOffered(findings, employeeID) && Request(OfferAssignment{orderID, employeeID, findings});
}

// From an employee somebody looks for an order, unless it is known, from an order for an employee.
void RegisterQuickAssign() {
    RegisterOpener("QUICKASSIGN", [](const Opening& opening) {
        // With context "EM" the owner is the employee and the record the order; otherwise the
        // owner is the order.
        const QString order = opening.context == "EM" ? opening.record : opening.owner;
        if (order.isEmpty()) {
            if (const auto picked = PickOrder({ChooseOrder::Offer})) QuickAssign(picked->order, opening.owner);
        } else if (!OrderTakesPeople(order)) {
            // Ends before the user is asked for an employee.
            return;
        } else if (opening.context == "EM") {
            QuickAssign(order, opening.owner);
        } else if (const auto employee = PickRecord({.screen = "EM02"})) {
            QuickAssign(order, employee->id);
        }
    });
}
