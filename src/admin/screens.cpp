#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterAdministrationDesk();
void RegisterCodeTables();
void RegisterDirectedAddSetUp();
void RegisterRecordLocks();
void RegisterSystemKeys();
void RegisterUsers();
void RegisterWCPolicies();

void RegisterAdminScreens() {
    RegisterAdministrationDesk();
    RegisterCodeTables();
    RegisterDirectedAddSetUp();
    RegisterRecordLocks();
    RegisterSystemKeys();
    RegisterUsers();
    RegisterWCPolicies();
}
