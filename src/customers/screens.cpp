#include "customers/screens.h"

void RegisterCustomerScreens() {
    RegisterCustomerMaster();
    RegisterContactMaster();
}
