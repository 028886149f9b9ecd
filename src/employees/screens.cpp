#include "employees/screens.h"

#include "employees/education.h"
#include "employees/past_employer.h"
#include "screens/openers.h"

void RegisterEmployeeScreens() {
    RegisterOpener(QStringLiteral("EM11"), [](const Opening& o) { LoadEducationForm(EmployeeRef::Read(o.owner), o.record); });
    RegisterOpener(QStringLiteral("EM04"), [](const Opening& o) { LoadPastEmployerForm(EmployeeRef::Read(o.owner), o.record); });
}
