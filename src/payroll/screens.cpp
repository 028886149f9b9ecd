#include "payroll/screens.h"

// Each stands in the file of its screen.
void RegisterPayrollMaster();

void RegisterPayrollScreens() { RegisterPayrollMaster(); }
