/*
 * Gathers the registrations of the customer screens behind one call. The functions are declared
 * here by hand, so a name or parameter list that doesn't match its definition shows up only when
 * linking.
 */
#include "customers/screens.h"

// Each stands in the file of its screen.
void RegisterCustomerMaster();
void RegisterQuickAdd();
void RegisterCompetitors();
void RegisterCreditDetails();
void RegisterBenefits();
void RegisterDivisionMaster();
void RegisterContactMaster();
void RegisterBillingProfile();
void RegisterVendorMaster();
void RegisterWorkSite();
void RegisterWorkSiteSupplement();
void RegisterAssignmentRequirements();
void RegisterDivisionTargets();
void RegisterDivisionCareer();
void RegisterContactEvents();
void RegisterBanks();
void RegisterBillingSummary();
void RegisterReceivableAging();
void RegisterPurchaseOrders();

// A new screen needs two entries in this file, its declaration above and its call here. With the
// declaration alone everything still builds, but this function won't register the screen.
void RegisterCustomerScreens() {
    RegisterCustomerMaster();
    RegisterQuickAdd();
    RegisterCompetitors();
    RegisterCreditDetails();
    RegisterBenefits();
    RegisterDivisionMaster();
    RegisterContactMaster();
    RegisterBillingProfile();
    RegisterVendorMaster();
    RegisterWorkSite();
    RegisterWorkSiteSupplement();
    RegisterAssignmentRequirements();
    RegisterDivisionTargets();
    RegisterDivisionCareer();
    RegisterContactEvents();
    RegisterBanks();
    RegisterBillingSummary();
    RegisterReceivableAging();
    RegisterPurchaseOrders();
}
