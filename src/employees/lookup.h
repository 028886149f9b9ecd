#pragma once

#include <QString>

// How employees are found: a name, a phone number or an ID, a list of hits, and everything one does with them. To pick
// one for another screen, see screens/lists/lookup_list.h.
void LoadEmployeeLookup();

// An open lookup shows what was saved or deleted: it searches again and stands on the employee.
void RefreshEmployeeLookup(bool always, const QString& employeeID, const QString& firstName, const QString& lastName);
