/*
 * Disables entries of an employee list's menu by caption, and tells whether the user may change
 * employee masters. Captions are compared after conversion, so callers pass the converted form;
 * one that isn't found changes nothing.
 */
#include "employees/row_actions.h"

#include "controls/widgets/side_menu.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QMenu>

void GreyAction(QMenu& menu, const char* caption) {
    for (QAction* action : menu.actions())
        if (QORConvertMenuCaption(action->text()) == QLatin1String(caption)) action->setEnabled(false);
}

bool MayChangeEmployees() { return MayWriteIn("EM01"); }

void GreyEmployeeActions(QMenu& menu, const QString& status, bool hasPayroll) {
    // A status other than "1" blocks the hot list only while HotListFilterInactive is on.
    if (status != "1" && db1.Config(Key::HotListFilterInactive)) GreyAction(menu, "add to hot list");
    if (!hasPayroll) GreyAction(menu, "payroll inquiry");
}
