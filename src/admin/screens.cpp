#include "admin/screens.h"

#include "screens/openers.h"

void RegisterAdminScreens() {}
