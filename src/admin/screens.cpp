#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterCodeTables();
void RegisterDirectedAddSetUp();
void RegisterSystemKeys();
void RegisterWCPolicies();

void RegisterAdminScreens() {
    RegisterCodeTables();
    RegisterDirectedAddSetUp();
    RegisterSystemKeys();
    RegisterWCPolicies();
}
