#include "employees/screens.h"

#include "employees/lookup.h"
#include "employees/master.h"
#include "screens/openers.h"

void RegisterEmployeeScreens() {
    RegisterOpener(QStringLiteral("EM01"), [](const Opening& o) {
        if (o.detail == QLatin1String("DIRECTED")) return LoadDirectedAdd();
        LoadEmployeeMasterForm(o.record, o.detail);
    });
    RegisterOpener(QStringLiteral("EM02"), [](const Opening&) { LoadEmployeeLookup(); });
    RegisterEducation();
    RegisterPastEmployers();
}
