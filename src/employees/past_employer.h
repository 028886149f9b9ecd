#pragma once

#include "employees/employee_form.h"

void LoadPastEmployerForm(const EmployeeRef& employee, const QString& pastEmployerID = {}); // without an ID: a new one
