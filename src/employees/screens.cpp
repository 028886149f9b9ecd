#include "employees/screens.h"

#include "screens/openers.h"

void RegisterEmployeeScreens() {}
