#include "timeslips/screens.h"

#include "screens/openers.h"
#include "timeslips/batches/batch_list.h"
#include "timeslips/entry/select_assignment.h"

void RegisterTimeslipScreens() {
    RegisterAssignmentChoice();
    RegisterOpener("TC02", [](const Opening&) { LoadTimecardEntry(); });
}
