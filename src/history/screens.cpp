#include "history/screens.h"

#include "screens/openers.h"

void RegisterHistoryScreens() {}
