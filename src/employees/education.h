#pragma once

#include "employees/employee_form.h"

void LoadEducationForm(const EmployeeRef& employee, const QString& educationID = {}); // without an ID: a new one
