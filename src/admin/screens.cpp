#include "admin/screens.h"

// Each stands in the file of its screen.
void RegisterDirectedAddSetUp();
void RegisterWCPolicies();

void RegisterAdminScreens() {
    RegisterDirectedAddSetUp();
    RegisterWCPolicies();
}
