#pragma once

#include "employees/employee_form.h"

#include <optional>

// How employees are found: a name, a phone number or an ID, a list of hits, and everything one does with them.
void LoadEmployeeLookup();
std::optional<EmployeeRef> LookupEmployee(); // the user picks one

// An open lookup shows what was saved or deleted: it searches again and stands on the employee.
void RefreshEmployeeLookup(bool always, const QString& employeeID = {}, const QString& firstName = {}, const QString& lastName = {});
