#include "payroll/screens.h"

// Each stands in the file of its screen.
void RegisterPayrollMaster();
void RegisterPayrollInquiry();
void RegisterChecks();
void RegisterBillingCode();

void RegisterPayrollScreens() {
    RegisterPayrollMaster();
    RegisterPayrollInquiry();
    RegisterChecks();
    RegisterBillingCode();
}
