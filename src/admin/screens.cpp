#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterAdministrationDesk();
void RegisterBillCodes();
void RegisterBranches();
void RegisterCodeTables();
void RegisterDirectedAddSetUp();
void RegisterRecordLocks();
void RegisterRoles();
void RegisterSecurityOptions();
void RegisterSystemKeys();
void RegisterUsers();
void RegisterWCPolicies();

void RegisterAdminScreens() {
    RegisterAdministrationDesk();
    RegisterBillCodes();
    RegisterBranches();
    RegisterCodeTables();
    RegisterDirectedAddSetUp();
    RegisterRecordLocks();
    RegisterRoles();
    RegisterSecurityOptions();
    RegisterSystemKeys();
    RegisterUsers();
    RegisterWCPolicies();
}
