#include "customers/screens.h"

void RegisterCustomerScreens() {
    RegisterCustomerMaster();
    RegisterQuickAdd();
    RegisterCompetitors();
    RegisterCreditDetails();
    RegisterBenefits();
    RegisterContactMaster();
    RegisterBillingProfile();
    RegisterVendorMaster();
    RegisterWorkSite();
}
