#include "orders/screens.h"

#include "orders/lookup.h"
#include "screens/openers.h"

void RegisterOrderScreens() {
    RegisterOpener(QStringLiteral("OM02"), [](const Opening& opening) {
        if (opening.added)
            PickOrder(opening.added);
        else
            LoadOrderAssignmentLookup(opening.detail == QLatin1String("ASSIGNMENT"));
    });
    RegisterOrderMaster();
}
