#include "shell/screens.h"

#include "admin/screens.h"
#include "customers/screens.h"
#include "employees/screens.h"
#include "history/screens.h"
#include "letters/screens.h"
#include "matching/screens.h"
#include "orders/screens.h"
#include "payroll/screens.h"
#include "printing/screens.h"
#include "screens/external_programs.h"
#include "screens/lookup_list.h"
#include "screens/openers.h"
#include "timeslips/screens.h"

void RegisterAllScreens() {
    RegisterOpener(QStringLiteral("PROGRAMS"), [](const Opening&) { LoadExternalPrograms(); });
    RegisterLookups();
    RegisterEmployeeScreens();
    RegisterCustomerScreens();
    RegisterOrderScreens();
    RegisterMatchingScreens();
    RegisterTimeslipScreens();
    RegisterPayrollScreens();
    RegisterHistoryScreens();
    RegisterPrintingScreens();
    RegisterLetterScreens();
    RegisterAdminScreens();
}
