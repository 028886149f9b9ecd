#include "letters/screens.h"

#include "screens/openers.h"

void RegisterLetterScreens() {}
