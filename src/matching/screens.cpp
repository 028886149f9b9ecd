#include "matching/screens.h"

#include "matching/follow_up.h"

void RegisterMatchingScreens() {
    RegisterMatchWindow();
    RegisterQuickView();
    RegisterOrderKindChoice();
}
