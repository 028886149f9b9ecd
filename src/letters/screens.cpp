#include "letters/screens.h"

// Each stands in the file of its screen.
void RegisterMessageComposer();

void RegisterLetterScreens() { RegisterMessageComposer(); }
