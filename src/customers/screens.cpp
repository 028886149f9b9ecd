#include "customers/screens.h"

void RegisterCustomerScreens() {
    RegisterCustomerMaster();
    RegisterCompetitors();
    RegisterCreditDetails();
    RegisterBenefits();
    RegisterContactMaster();
}
