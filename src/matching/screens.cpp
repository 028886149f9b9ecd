#include "matching/screens.h"

void RegisterMatchingScreens() {
    RegisterMatchWindow();
    RegisterQuickView();
    RegisterOrderKindChoice();
}
