#include "matching/screens.h"

#include "screens/openers.h"

void RegisterMatchingScreens() {}
