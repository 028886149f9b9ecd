#include "timeslips/screens.h"

#include "screens/openers.h"
#include "timeslips/imports/mapped_file.h"

// Each stands in the file of its screen.
void LoadTimecardEntry();        // all batches of time slips
void RegisterAssignmentChoice(); // ChooseAssignment, for all who need one
void ShowInterchangeImport();    // of time-activity files, and of all that can be converted to them
void ShowWebTimecards();         // that employees have entered on the portal
void ShowPayslips();             // of the time-sheet service

void RegisterTimeslipScreens() {
    RegisterAssignmentChoice();
    RegisterOpener("TC02", [](const Opening&) { LoadTimecardEntry(); });
    RegisterOpener("IMPORTIIF", [](const Opening&) { ShowInterchangeImport(); });
    RegisterOpener("IMPORTCSV", [](const Opening&) { ShowMappedImport(); });
    RegisterOpener("LQ02", [](const Opening&) { ShowWebTimecards(); });
    RegisterOpener("TC12", [](const Opening&) { ShowPayslips(); });
}
