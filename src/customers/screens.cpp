#include "customers/screens.h"

#include "screens/openers.h"

void RegisterCustomerScreens() {}
