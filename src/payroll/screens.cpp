#include "payroll/screens.h"

#include "screens/openers.h"

void RegisterPayrollScreens() {}
