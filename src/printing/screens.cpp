/*
 * Defines the registration function for this folder's screens with an empty body.
 */
#include "printing/screens.h"

#include "screens/openers.h"

void RegisterPrintingScreens() {}
