/*
 * Calls the registration functions of the administration screens from one place; they are declared
 * here by hand instead of through headers, so a further screen needs both a declaration and a
 * call, and a declaration alone leaves it unregistered.
 */
#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterAdministrationWindow();
void RegisterAppearance();
void RegisterBillCodes();
void RegisterBranches();
void RegisterCodeTables();
void RegisterDirectedAddSetUp();
void RegisterIntake();
void RegisterRecordLocks();
void RegisterRoleTabs();
void RegisterRoles();
void RegisterSecurityOptions();
void RegisterSystemKeys();
void RegisterUsers();
void RegisterWCPolicies();
void RegisterWorkstation();

void RegisterAdminScreens() {
    RegisterAdministrationWindow();
    RegisterAppearance();
    RegisterBillCodes();
    RegisterBranches();
    RegisterCodeTables();
    RegisterDirectedAddSetUp();
    RegisterIntake();
    RegisterRecordLocks();
    RegisterRoleTabs();
    RegisterRoles();
    RegisterSecurityOptions();
    RegisterSystemKeys();
    RegisterUsers();
    RegisterWCPolicies();
    RegisterWorkstation();
}
