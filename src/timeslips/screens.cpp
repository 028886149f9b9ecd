#include "timeslips/screens.h"

#include "screens/openers.h"

void RegisterTimeslipScreens() {}
