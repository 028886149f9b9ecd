/*
 * Gathers the registrations for orders and assignments in one call, and answers OM02 itself,
 * either as a lookup or as a picker.
 */
#include "orders/screens.h"

#include "orders/lookup.h"
#include "screens/openers.h"
#include "screens/requests.h"

void RegisterOrderScreens() {
    RegisterOpener("OM02", [](const Opening& opening) {
        const bool assignments = opening.detail == "ASSIGNMENT";
        // Without a receiver for the choice the lookup is just shown; with one, the picked key is
        // handed over, and an empty pick hands over nothing.
        if (!opening.added) return LoadOrderAssignmentLookup(assignments);
        const auto picked = PickOrder({assignments ? ChooseOrder::Assignment : ChooseOrder::History});
        if (picked) opening.added(assignments ? picked->assignment : picked->order);
    });
    RegisterRequest<ChooseOrder>(PickOrder);
    RegisterOrderMaster();
    RegisterAssignment();
    RegisterPayCodeRates();
    RegisterOffer();
    RegisterQuickAssign();
    RegisterCareerOrders();
    RegisterSkillsAndRequirements();
    RegisterApplicantStatus();
    RegisterForecastExport();
    RegisterScheduling();
    RegisterJobLibrary();
    RegisterOrderSearch();
    RegisterOrderPublishing();
}
