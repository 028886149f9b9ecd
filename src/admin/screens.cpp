#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterAdministrationDesk();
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
