#include "employees/row_actions.h"

#include "controls/side_menu.h"
#include "database/record_facts.h"
#include "screens/user.h"

#include <QAction>
#include <QMenu>

void GreyAction(QMenu& menu, const char* caption) {
    for (QAction* action : menu.actions())
        if (QORConvertMenuCaption(action->text()) == QLatin1String(caption)) action->setEnabled(false);
}

void GreyEmployeeActions(QMenu& menu, const QString& status, bool hasPayroll) {
    if (status != QLatin1String("1") && RemoveInactivesFromHotList()) GreyAction(menu, "add to hot list");
    if (!User.IsPayrollView || !hasPayroll) GreyAction(menu, "payroll inquiry");
}
