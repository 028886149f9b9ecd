/*
 * Makes the payroll screens known to the program through one call that runs their registering
 * functions in turn; a new screen needs both a declaration and a call here.
 */
#include "payroll/screens.h"

// Each stands in the file of its screen.
void RegisterPayrollMaster();
void RegisterPayrollInquiry();
void RegisterChecks();
void RegisterBillingCode();
void RegisterInvoicing();
void RegisterInvoiceTemplates();
void RegisterInvoiceDocuments();
void RegisterCareerBilling();
void RegisterPayrollReporting();

void RegisterPayrollScreens() {
    RegisterPayrollMaster();
    RegisterPayrollInquiry();
    RegisterChecks();
    RegisterBillingCode();
    RegisterInvoicing();
    RegisterInvoiceTemplates();
    RegisterInvoiceDocuments();
    RegisterCareerBilling();
    RegisterPayrollReporting();
}
