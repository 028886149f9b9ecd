#include "orders/screens.h"

#include "screens/openers.h"

void RegisterOrderScreens() {}
