#include "customers/screens.h"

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
}
