#include "timeslips/screens.h"

#include "screens/openers.h"
#include "timeslips/batches/batch_list.h"

void RegisterTimeslipScreens() {
    RegisterOpener("TC02", [](const Opening&) { LoadTimecardEntry(); });
}
