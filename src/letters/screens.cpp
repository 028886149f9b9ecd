#include "letters/screens.h"

// Each stands in the file of its screen.
void RegisterMessageComposer();
void RegisterMailBrowser();

void RegisterLetterScreens() {
    RegisterMessageComposer();
    RegisterMailBrowser();
}
