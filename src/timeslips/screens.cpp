#include "timeslips/screens.h"

#include "screens/openers.h"
#include "timeslips/batches/batch_list.h"
#include "timeslips/entry/select_assignment.h"
#include "timeslips/imports/iif_import.h"
#include "timeslips/imports/mapped_file.h"
#include "timeslips/imports/waiting_cards.h"

void RegisterTimeslipScreens() {
    RegisterAssignmentChoice();
    RegisterOpener("TC02", [](const Opening&) { LoadTimecardEntry(); });
    RegisterOpener("IMPORTIIF", [](const Opening&) { ShowInterchangeImport(); });
    RegisterOpener("IMPORTCSV", [](const Opening&) { ShowMappedImport(); });
    RegisterOpener("LQ02", [](const Opening&) { ShowWebTimecards(); });
    RegisterOpener("TC12", [](const Opening&) { ShowPayslips(); });
}
