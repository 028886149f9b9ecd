#include "employees/screens.h"

#include "employees/lookup.h"
#include "screens/openers.h"

void RegisterEmployeeScreens() {
    RegisterEmployeeMaster();
    RegisterOpener(QStringLiteral("EM02"), [](const Opening&) { LoadEmployeeLookup(); });
    RegisterEducation();
    RegisterPastEmployers();
    RegisterAvailability();
    RegisterApplication();
    RegisterTestScores();
    RegisterCodes();
    RegisterCredentials();
    RegisterRequirements();
    RegisterHotList();
    RegisterQuickLookup();
}
